#pragma once

// An item that is drawn turned about a point. It is turned as on a 4:3 screen and then stretched, so that it doesn't shear.

#include "Core/Mireo_Maths.h"
#include "Hud/Tovak_HUD_Item.h"

class Tovak_HUD_RotatedItem : public Tovak_HUD_Item
{
public:
    explicit Tovak_HUD_RotatedItem( Mireo_Vector_2 xPivot = { 0.5f, 0.5f } ) : m_xPivot( xPivot ) {}

    // Clockwise, with y down. The stretch is that of the screen's height against its width.
    static Mireo_Vector_2 Turn( Mireo_Vector_2 xOffset, float fAngle, float fStretch = 1.0f );

    float m_fAngle = 0.0f; // radians, clockwise

protected:
    void DrawQuad() override;
    Mireo_ScreenQuad BuildRotatedQuad() const;
    Mireo_ScreenQuad BuildRotatedTextureQuad() const; // upright, with the texture turned beneath it
    float GetStretch() const { return GetContext().m_fScreenScaleY / GetContext().m_fScreenScaleX; }

    Mireo_Vector_2 m_xPivot; // fractions of its rectangle
};
