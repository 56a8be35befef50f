#pragma once

// A text or a picture that runs a callback when it is activated, unless it is disabled.

#include "Menus/Mireo_Menu_Item_Sprite.h"
#include "Menus/Mireo_Menu_Item_Text.h"

template <class Face> class Mireo_Menu_Item_WithCallback : public Face
{
public:
    // Further arguments are the face's.
    template <class... Args>
    explicit Mireo_Menu_Item_WithCallback( const Mireo_Menu_Callback& xCallback = {}, Args... xArgs )
        : Face( xArgs... ), m_xCallback( xCallback )
    {
    }

    void Activate() override
    {
        if ( this->m_bEnabled )
            m_xCallback.Invoke();
    }

    Mireo_Menu_Callback m_xCallback;
};

class Mireo_Menu_Item_Button : public Mireo_Menu_Item_WithCallback<Mireo_Menu_Item_Text>
{
public:
    using Mireo_Menu_Item_WithCallback::Mireo_Menu_Item_WithCallback;
};

class Mireo_Menu_Item_SpriteButton : public Mireo_Menu_Item_WithCallback<Mireo_Menu_Item_Sprite>
{
public:
    using Mireo_Menu_Item_WithCallback::Mireo_Menu_Item_WithCallback;
};
