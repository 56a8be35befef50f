#pragma once

// A text that can't be selected and keeps its own characters: a number, or a name that may change.

#include "Core/Mireo_String.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Menus/Mireo_Menu_Item_Text.h"

class Tovak_Menu_Item_Value : public Mireo_Menu_Item_Text
{
public:
    Tovak_Menu_Item_Value( const Mireo_Vector_2& xPosition, float fSize, int iFormat )
    {
        Tovak_Menu_System::StyleText( *this, fSize, iFormat );
        m_xPosition = xPosition;
        m_bSelectable = false;
    }

    template <class... Args> void Print( const Mireo_UnicodeChar* wszFormat, Args&&... axArguments )
    {
        Mireo_String::Format( m_wszValue, wszFormat, axArguments... );
        SetText( m_wszValue );
    }

private:
    Mireo_UnicodeChar m_wszValue[80] = {};
};
