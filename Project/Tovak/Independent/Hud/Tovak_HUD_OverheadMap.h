#pragma once

// A network game's map: a window at the top right that turns with the player, or, while the map key is held, the whole of it
// with north up. Its markers are found anew in every frame; the mode says which are shown.

#include "Core/Mireo_Maths.h"
#include "Hud/Tovak_HUD_RotatedItem.h"

class Tovak_ClientEntity_PhysicalObject;
class Tovak_ClientEntity_Player;
struct Tovak_Mission_Map;

// From the map's picture, 0 to 1 across and down, to the screen's pixels.
struct Tovak_HUD_MapView
{
    // The window is in pixels of the reference screen.
    static Tovak_HUD_MapView Make( const Tovak_HUD_Rect& xWindow, const Tovak_HUD_Rect& xViewport, float fScreenScale,
                                   Mireo_Vector_2 xCentre, float fHeading );

    Mireo_Vector_2 ToPixels( Mireo_Vector_2 xOnPicture ) const;

    Tovak_HUD_Rect m_xWindow; // pixels
    Mireo_Vector_2 m_xCentre; // on the picture: what lies in the window's middle
    float m_fSize;            // of the picture, in pixels
    float m_fAngle;
};

class Tovak_HUD_MapMarker final : public Tovak_HUD_RotatedItem
{
};

class Tovak_HUD_OverheadMap final : public Tovak_HUD_Item
{
public:
    Tovak_HUD_OverheadMap(); // loads the current mission's map

    bool IsVisible() const override;

protected:
    bool Draw() override;

private:
    struct Marker
    {
        int m_iIcon;
        float m_fSize;      // of the viewport's height
        float m_fPulseSize; // 0: it doesn't pulse
    };

    void ChooseView( const Tovak_ClientEntity_Player& xBody );
    void ClipTo( const Tovak_HUD_Rect& xPixels ) const;
    void DrawArea( std::span<const Mireo_Vector_2, 4> axOnPicture, int iTexture, uint32_t uColour ) const;
    void DrawAreas( const Tovak_ClientEntity_Player& xBody ) const;
    void DrawObjects( const Tovak_ClientEntity_Player& xBody );
    void DrawTargets();
    void DrawPlayers( const Tovak_ClientEntity_Player& xBody );
    bool DrawMarker( const Tovak_ClientEntity_PhysicalObject& xObject, const Marker& xMarker, uint32_t uColour,
                     float fAngle = 0.0f );

    const Tovak_Mission_Map& m_xMap;
    int m_iMapTexture;
    Tovak_HUD_MapView m_xView = {};
    Tovak_HUD_MapMarker m_xMarker; // draws them all
};
