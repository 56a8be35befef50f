#pragma once

// Houses, the bell tower and a ruin. Each stands about its site, on level ground.

#include "Levels/Content_Site.h"

#include <string_view>

inline constexpr float CONTENT_FLOOR_HEIGHT = 0.3f; // of every ground floor

enum Content_Roof
{
    CONTENT_ROOF_GABLED,
    CONTENT_ROOF_HALF_HIPPED,
    CONTENT_ROOF_HIPPED,
    CONTENT_ROOF_FLAT, // with stairs up the right wall
};

enum Content_Interior
{
    CONTENT_INTERIOR_NONE, // its doors and windows are closed
    CONTENT_INTERIOR_HOME,
    CONTENT_INTERIOR_INN, // two storeys
    CONTENT_INTERIOR_STORE,
    CONTENT_INTERIOR_BARN,
    CONTENT_INTERIOR_NAVE,
};

struct Content_House
{
    float m_fWidth, m_fDepth, m_fStoreyHeight; // the ridge runs along the width
    Content_Finish m_xWalls;
    bool m_bHalfTimbered; // above the ground floor
    Content_Roof m_eRoof;
    Content_Finish m_xRoofing;
    Content_Colour m_xPaint;
    Content_Interior m_eInterior;

    // Front, right, back and left as they are seen from outside: a letter for each bay, and a '/' before each upper storey.
    //     . blank    w window    f window with flowers    l lit window    d door    g gate    a arched window    p arched portal
    std::array<std::string_view, 4> m_axFacades;
};

void Content_AddHouse( const Content_Site& xSite, const Content_House& xHouse );
void Content_AddBellTower( const Content_Site& xSite ); // stairs lead up to the bell
inline constexpr float CONTENT_TOWER_BELL = 16.85f;     // from where that hangs: only its solid does, for it is an object
inline constexpr float CONTENT_TOWER_TIP = 32.8f;       // of the rod on its spire, on which a vane may turn
void Content_AddRuin( const Content_Site& xSite );
