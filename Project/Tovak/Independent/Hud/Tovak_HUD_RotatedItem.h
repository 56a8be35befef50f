#pragma once

// An item that is drawn turned about a point.

#include "Core/Mireo_Maths.h"
#include "Hud/Tovak_HUD_Item.h"

class Tovak_HUD_RotatedItem : public Tovak_HUD_Item
{
public:
    explicit Tovak_HUD_RotatedItem( Mireo_Vector_2 xPivot = { 0.5f, 0.5f } ) : m_xPivot( xPivot ) {}

    static Mireo_Vector_2 Turn( Mireo_Vector_2 xOffset, float fAngle ); // clockwise, with y down

    float m_fAngle = 0.0f; // radians, clockwise

protected:
    void DrawQuad() override;
    Mireo_ScreenQuad BuildRotatedQuad() const;
    Mireo_ScreenQuad BuildRotatedTextureQuad() const; // upright, with the texture turned beneath it

    Mireo_Vector_2 m_xPivot; // fractions of its rectangle
};
