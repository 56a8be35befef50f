#pragma once

// Anything on a menu's page. The page makes it (Mireo_Menu::Add), owns it, and calls it; items may point at others of the same
// page. All positions and sizes are fractions of the screen (Mireo_Menu_Screen.h).

#include "Menus/Mireo_Menu_Screen.h"

struct Mireo_Menu_Callback
{
    void Invoke() const
    {
        if ( m_pfnFunction )
            m_pfnFunction( m_iArgument );
    }

    void ( *m_pfnFunction )( int ) = nullptr;
    int m_iArgument = 0;
};

class Mireo_Menu_Item
{
public:
    Mireo_Menu_Item() = default;
    Mireo_Menu_Item( const Mireo_Menu_Item& ) = delete;
    Mireo_Menu_Item& operator=( const Mireo_Menu_Item& ) = delete;
    virtual ~Mireo_Menu_Item() = default;

    void SetLinks( Mireo_Menu_Item* pxUp, Mireo_Menu_Item* pxDown, Mireo_Menu_Item* pxLeft, Mireo_Menu_Item* pxRight );
    void SetAvailable( bool bAvailable ) // shown and enabled, or neither
    {
        m_bHidden = !bAvailable;
        m_bEnabled = bAvailable;
    }
    virtual void SetExtents( const Mireo_ScreenRectangle& /*xExtents*/ ) {} // for items that take a click area from outside

    // A frame. Hidden items are updated, but not drawn.
    virtual void Update() {}
    virtual void Render() = 0;
    virtual void RenderOverlay() {}

    // Events, from the page
    virtual void Activate() {}
    void SetHighlighted( bool bHighlighted );

    // Questions
    virtual float GetWidth() const = 0;
    virtual float GetHeight() const = 0;
    virtual Mireo_ScreenRectangle GetExtents() const; // where the pointer finds it; by default its size, from its position on
    virtual bool IsOnTop() const { return false; }    // the pointer finds it before all that aren't
    virtual bool IsStepped() const { return false; }  // a mouse button that is held on it activates it again and again
    virtual uint32_t GetColour() const { return 0xFFFFFFFF; }
    bool IsEligible() const { return m_bEnabled && !m_bHidden && m_bSelectable; } // the keys may land on it

    Mireo_Vector_2 m_xPosition{};
    bool m_bHighlighted = false; // it is the selected item; only the page sets this
    bool m_bHidden = false;
    bool m_bEnabled = true;
    bool m_bSelectable = true;

    // Where the arrow keys lead.
    Mireo_Menu_Item* m_pxUp = nullptr;
    Mireo_Menu_Item* m_pxDown = nullptr;
    Mireo_Menu_Item* m_pxLeft = nullptr;
    Mireo_Menu_Item* m_pxRight = nullptr;

    Mireo_Menu_Callback m_xHighlightCallback;
    Mireo_Menu_Callback m_xUnhighlightCallback;

protected:
    virtual void OnHighlight() {} // both after the callback
    virtual void OnUnhighlight() {}
};
