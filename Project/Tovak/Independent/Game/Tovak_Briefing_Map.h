#pragma once

// The map on the briefing screen's intel page: a window on the mission's map that can be moved and zoomed, and the icons on it.
// What is drawn may reach beyond the window; the page's paper, which has a hole there, comes over it.

#include "Game/Tovak_Mission_Map.h"
#include "Rendering/Mireo_ScreenQuad.h"

class Tovak_Mission_Goal;

class Tovak_Briefing_Map
{
public:
    static constexpr Mireo_ScreenRectangle PLACE = { 99 / 512.0f, 51.5f / 512, ( 99 + 186 ) / 512.0f, ( 51.5f + 248 ) / 512 };

    explicit Tovak_Briefing_Map( int eMission ); // zoomed out, on its middle
    void FindTextures();                         // each time that the screen opens: a level may have come and gone

    // Each keeps the window on the picture.
    void Zoom( float fBy );
    void Pan( float fEast, float fNorth ) { CentreOn( m_xCentre + Mireo_Vector_3{ fEast, 0.0f, fNorth } ); }
    void CentreOn( const Mireo_Vector_3& xWorld );

    void RenderPicture() const;
    void RenderPlayers( uint32_t uSubjectGuid ); // he comes on top
    void RenderObjective( const Tovak_Mission_Goal& xGoal, bool bFocused );
    // Over a line of the list of objectives; a failed one has no tick.
    void RenderCrossOff( int iLine, float fLineY, bool bTicked ) const;

    int GetMission() const { return m_eMission; }
    Mireo_Vector_2 ToScreen( const Mireo_Vector_3& xWorld ) const; // in fractions of the screen

private:
    struct Icon;

    Mireo_Vector_2 PictureToScreen( Mireo_Vector_2 xOnPicture ) const;
    float GetIconScale() const;
    Mireo_ScreenQuad MakeQuad( const Icon& xIcon ) const;
    void RenderIcon( const Icon& xIcon, Mireo_Vector_2 xOnScreen, float fAngle, float fScale );
    void RenderPointerTo( const Mireo_Vector_3& xWorld );

    int m_eMission;
    const Tovak_Mission_Map& m_xMap;
    int m_iPicture = MIREO_TEXTURE_NONE, m_iIcons = MIREO_TEXTURE_NONE;

    float m_fZoom = 1.0f;
    Mireo_Vector_3 m_xCentre = {};                           // of the window
    Mireo_Vector_2 m_xWindowMiddle = {}, m_xWindowSize = {}; // on the picture
    float m_fBlinkPhase = 0.0f;                              // seconds, but each icon that is drawn moves it on
};
