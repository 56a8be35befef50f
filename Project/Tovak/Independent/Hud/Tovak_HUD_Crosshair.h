#pragma once

// The crosshair of the third-person view. It draws nothing itself: it grows with the weapon's spread, and so carries its four
// arms apart, which keep their size. Its children are the dot and the top, bottom, left and right arm.

#include "Core/Mireo_Maths.h"
#include "Hud/Tovak_HUD_Item.h"

class Tovak_HUD_Crosshair final : public Tovak_HUD_Item
{
public:
    bool IsVisible() const override;

protected:
    bool Draw() override;
    void KeepShapeOnWideScreen() override;

private:
    bool IsLocked() const;
    Mireo_Vector_2 FindPosition() const; // in fractions of the viewport
    uint32_t ChooseColour() const;
    void PlaceParts( float fSpread, bool bDotShown );
};

class Tovak_HUD_PixelAlignedItem final : public Tovak_HUD_Item
{
protected:
    void DrawQuad() override;
};
