#pragma once

// Paints the valley as the menus, loading screens and films show it: a sky, hills behind one another with mist between them,
// something built in the middle distance, and a dark foreground on which texts can stand.

#include "Toolkit/Content_Image.h"

// Every screen shows a poster from edge to edge. So it is painted for a shape between the usual ones, 4:3 and 16:9.
inline constexpr int CONTENT_POSTER_WIDTH = 1184, CONTENT_POSTER_HEIGHT = 768;

enum Content_Hour
{
    CONTENT_HOUR_DAWN,
    CONTENT_HOUR_OVERCAST,
    CONTENT_HOUR_EVENING,
    CONTENT_HOUR_DUSK,
    CONTENT_HOUR_NIGHT,
};

enum Content_Motif
{
    CONTENT_MOTIF_VILLAGE,
    CONTENT_MOTIF_SAWMILL,
    CONTENT_MOTIF_PASS,
    CONTENT_MOTIF_WATCHTOWER,
};

enum Content_Scenery : unsigned
{
    CONTENT_SCENERY_LAKE = 1,
    CONTENT_SCENERY_MOUNTAINS = 2,
    CONTENT_SCENERY_MARKSMAN = 4,
    CONTENT_SCENERY_OAK = 8,
    CONTENT_SCENERY_PINES = 16,
    CONTENT_SCENERY_FENCE = 32,
};

// Places are texels of the poster.
struct Content_View
{
    uint32_t m_uSeed;
    Content_Hour m_eHour;
    Mireo_Vector_2 m_xSun; // or the moon
    Content_Motif m_eMotif;
    float m_fMotifX;
    float m_fKnollX; // where the foreground is highest, and the marksman stands
    unsigned m_uScenery;
};

Content_Image Content_PaintLandscape( const Content_View& xView );

// The last step of a poster: darker corners, and the grain of print on paper.
void Content_AgePoster( Content_Image& xPoster );
