#pragma once

// What frames the view through a scope or the binoculars.

#include "Core/Mireo_Maths.h"
#include "Hud/Tovak_HUD_Item.h"

// A 4:3 picture over the whole view, and the mask that says where the view is blurred. On a wide screen the picture keeps its
// shape in the middle, and its outer columns are drawn out to both sides.
class Tovak_HUD_OpticsOverlay : public Tovak_HUD_Item
{
public:
    static Tovak_HUD_Rect FitToScreen( const Tovak_HUD_Rect& xOnPicture );

protected:
    bool Draw() override;
    void DrawQuad() override;

    int m_iMask = MIREO_TEXTURE_NONE;
};

class Tovak_HUD_BinocularOverlay final : public Tovak_HUD_OpticsOverlay
{
public:
    void Update() override;
};

// Its picture is loaded as soon as the player has another rifle, so that raising it never waits.
class Tovak_HUD_RifleScope final : public Tovak_HUD_OpticsOverlay
{
public:
    void Update() override;

protected:
    bool Draw() override;

private:
    void LoadPicture();

    Tovak_Item_Type m_eRifle = TOVAK_ITEM_NULL;
};

// The two below show cells of their parent's picture: how far the wind will carry a bullet across the zoomed view.
class Tovak_HUD_WindCell : public Tovak_HUD_Item
{
public:
    // In frames of the direction's cell; to the right above 0.
    static float GetDrift( const Mireo_Vector_3& xForward, const Mireo_Vector_3& xWind, float fZoom );

protected:
    float MeasureDrift() const; // 0 where the difficulty knows no wind
};

class Tovak_HUD_WindDirection final : public Tovak_HUD_WindCell
{
public:
    static int GetFrame( float fDrift );

protected:
    bool Draw() override;
};

class Tovak_HUD_WindStrength final : public Tovak_HUD_WindCell
{
public:
    static int GetFrame( float fDrift );

protected:
    bool Draw() override;
};
