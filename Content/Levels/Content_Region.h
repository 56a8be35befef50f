#pragma once

// What sets one place of the game apart from the others: where it lies, the lie of its land, and its light. Places on the land
// are metres east and north of the region's origin; heights are metres above it.

#include "Levels/Content_Scene.h"

// The light of a time of day, and the sky that goes with it.
struct Content_Air
{
    const char* m_szSkyFolder;
    Mireo_Vector_3 m_xTowardsSun;

    // Amounts of light on the level.
    Content_Colour m_xSunlight;
    Content_Colour m_xSkylight;   // on open, level ground
    Content_Colour m_xGroundGlow; // thrown back on what faces down
    Content_Colour m_xLeastLight;

    // The light on what moves.
    Content_Colour m_xSunColour;
    float m_fSunIntensity;
    Mireo_Vector_3 m_xAmbient;

    Content_Colour m_xMist;
    Content_Colour m_xZenith, m_xMidSky, m_xWarmHorizon, m_xCoolHorizon, m_xSunDisc, m_xHillShade;
    Content_Colour m_xCloudTint = Content_Grey( 1 ); // as they are by day
    float m_fGlare = 0.75f;                          // round the disc
    float m_fCover = 0;                              // of clouds; 1 hides the disc
    float m_fPeaks = 1;                              // heights of the hills beyond the land
    Content_Colour m_xSnow = Content_Grey( 1, 0 );   // on those
    float m_fPlains = 0;                             // how dark those of a moon are

    constexpr bool IsNight() const { return m_xSunlight.g < 0.5f; } // one sees by lamps, and nothing casts a shadow to hide in
};

// A road, or a stretch of water.
struct Content_Course
{
    std::span<const Mireo_Vector_2> m_axPlaces;
    float m_fHalfWidth;
};

struct Content_Field
{
    Content_Rectangle m_xArea;
    Content_Colour m_xRidge, m_xFurrow;
};

struct Content_GroundColours
{
    Content_Colour m_xLush, m_xDry, m_xDust, m_xSoil, m_xStubble;
    float m_fBlades = 1; // how much single blades and pebbles show: less through snow
    bool m_bGrit = true; // a finer texture over the maps; fresh snow has none
};

struct Content_Region
{
    static constexpr float EDGE_WIDTH = 8;    // of the fine ground that one can't go on
    static constexpr float HILLS_WIDTH = 192; // of the coarse land around it
    static constexpr float WATER_LEVEL = -0.8f;

    const char* m_szFolder;   // of the ground's maps
    Mireo_Vector_3 m_xOrigin; // in the world

    // The fine ground, in whole squares. Each has a map of its own, and is a module of the level.
    Content_Rectangle m_xGround;
    float m_fSquareSize;
    int m_iMapSize;            // texels along a square; twice as many for those that meet at the origin
    float m_fShadowDetail;     // metres
    int m_iCellsOfSquare = 12; // of the ground's mesh, along a side
    int m_iCellsOfHills = 16;  // of the coarse land's, along each side of the ground
    float m_fHighestPlace = 0; // that one can get to, roughly; unseen walls and the air of the level reach well above it

    float ( *m_pfnGetHeight )( Mireo_Vector_2 xPlace ); // before the beds of the waters are dug
    std::span<const Content_Course> m_axRoads;
    std::span<const Content_Course> m_axWaters = {};
    std::span<const Content_Rectangle> m_axPavedAreas = {};
    std::span<const Content_Field> m_axFields = {};
    Content_GroundColours m_xColours;
    float ( *m_pfnGetRockShare )( Mireo_Vector_2 xPlace ) = nullptr; // 0 to 1: how much of it comes through the cover
    const Content_Air& m_xAir;
    std::span<const Content_Change> m_axChanges = {};

    Mireo_Vector_3 GetWorldPoint( Mireo_Vector_2 xPlace, float fHeight ) const;
    Mireo_Vector_2 GetPlace( const Mireo_Vector_3& xWorldPoint ) const;
    Content_Rectangle GetPlayArea() const { return m_xGround.Grown( -EDGE_WIDTH ); }

    // Squares are numbered from the south-west, row by row. So are their maps; after them come those of the land around.
    int GetSquaresAcross() const { return int( m_xGround.GetSize().x / m_fSquareSize ); }
    int GetNumberOfSquares() const { return GetSquaresAcross() * int( m_xGround.GetSize().y / m_fSquareSize ); }
    int GetNumberOfMaps() const { return GetNumberOfSquares() + 4; } // a side each
    Mireo_Vector_2 GetSquareCorner( int iSquare ) const;
    Content_Rectangle GetSquare( int iSquare ) const
    {
        const auto [fX, fZ] = GetSquareCorner( iSquare );
        return { fX, fX + m_fSquareSize, fZ, fZ + m_fSquareSize };
    }

    // How much brighter than the ground its maps are; its vertices make up for that. By night a packed map has few colours else.
    float GetExposure() const { return m_xAir.IsNight() ? 2.5f : 1; }

    float GetRockShare( Mireo_Vector_2 xPlace ) const { return m_pfnGetRockShare ? m_pfnGetRockShare( xPlace ) : 0; }

    // Metres from the edge; negative upon it.
    float GetDistanceToRoad( Mireo_Vector_2 xPlace ) const;
    float GetDistanceToPaving( Mireo_Vector_2 xPlace ) const;
    float GetDistanceToWater( Mireo_Vector_2 xPlace ) const;
};
