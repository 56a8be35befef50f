#pragma once

// The button that steps a gadget's value one way. Its position is its top left corner.

#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget.h"
#include "Menus/Mireo_Menu_Flash.h"
#include "Menus/Mireo_Menu_Item.h"

class Tovak_Menu_Item_Arrow : public Mireo_Menu_Item
{
public:
    // When it is pressed the gadget gets the data word.
    Tovak_Menu_Item_Arrow( Tovak_Menu_Gadget& xOwner, Tovak_Menu_Direction eDirection, int iData );

    void SetSize( float fWidth, float fHeight ) { m_xExtents = { fWidth, fHeight }; }
    void SetExtents( const Mireo_ScreenRectangle& xExtents ) override;
    void SetColours( uint32_t uNormal, uint32_t uHighlighted, uint32_t uFlash )
    {
        m_xColours = { uNormal, uHighlighted, uFlash };
    }
    void SetFlashing( bool bFlashing, bool bSmooth, float fPeriod ) { m_xFlash.Set( bFlashing, bSmooth, fPeriod ); }

    void Update() override;
    void Render() override;
    void Activate() override;

    bool IsStepped() const override { return true; }
    bool IsPressed() const { return m_fPressedSeconds > 0.0f; } // for a moment after the gadget has taken a step
    float GetWidth() const override { return m_xExtents.x; }
    float GetHeight() const override { return m_xExtents.y; }
    uint32_t GetColour() const override; // the normal one when the gadget can't step this way

    bool m_bFollowOwner = false; // while not highlighted it pulses against the gadget's value, and is white beside a calm one

private:
    Tovak_Menu_Gadget& m_xOwner;
    Tovak_Menu_Direction m_eDirection;
    int m_iData;
    Mireo_Vector_2 m_xExtents{};
    float m_fPressedSeconds = 0.0f;
    Mireo_Menu_Colours m_xColours;
    Mireo_Menu_Flash m_xFlash;
};
