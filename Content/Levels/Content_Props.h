#pragma once

// The things that stand about in the village, in and out of doors. Each stands on its site and faces the front.

#include "Levels/Content_Site.h"

// clang-format off
inline constexpr Content_Finish CONTENT_STONE =      { CONTENT_SURFACE_MASONRY };
inline constexpr Content_Finish CONTENT_CUT_STONE =  { CONTENT_SURFACE_PLASTER, { 0.86f, 0.84f, 0.78f, 1 } };
inline constexpr Content_Finish CONTENT_PLANKS =     { CONTENT_SURFACE_WOOD };
inline constexpr Content_Finish CONTENT_TIMBER =     { CONTENT_SURFACE_WOOD,    { 0.60f, 0.52f, 0.48f, 1 }, CONTENT_SHADING_COARSE };
inline constexpr Content_Finish CONTENT_JOINERY =    { CONTENT_SURFACE_JOINERY, Content_Grey( 1 ),          CONTENT_SHADING_COARSE };
inline constexpr Content_Finish CONTENT_LAMPLIT =    { CONTENT_SURFACE_JOINERY, Content_Grey( 1.05f ),      CONTENT_SHADING_NONE, false };
inline constexpr Content_Finish CONTENT_BLACK_IRON = { CONTENT_SURFACE_IRON,    Content_Grey( 0.45f ),      CONTENT_SHADING_COARSE };
inline constexpr Content_Finish CONTENT_RED_TILES =  { CONTENT_SURFACE_TILES,   { 0.90f, 0.56f, 0.46f, 1 } };
inline constexpr Content_Finish CONTENT_OLD_TILES =  { CONTENT_SURFACE_TILES,   { 0.78f, 0.56f, 0.46f, 1 } };
inline constexpr Content_Finish CONTENT_SLATES =     { CONTENT_SURFACE_TILES,   { 0.55f, 0.61f, 0.67f, 1 } };
inline constexpr Content_Finish CONTENT_SNOW =       { CONTENT_SURFACE_PLASTER, { 1.34f, 1.42f, 1.56f, 1 }, CONTENT_SHADING_COARSE };
// clang-format on

// These three are shapes too, and so are made of the joinery's pictures alone. A plain one has the fewest faces that will do.
enum Content_Detail
{
    CONTENT_DETAIL_PLAIN,
    CONTENT_DETAIL_FULL,
};
void Content_AddCrate( const Content_Site& xSite, Content_Detail eDetail );
void Content_AddShells( const Content_Site& xSite, Content_Detail eDetail ); // in a crate that is open on its sides
void Content_AddBarrel( const Content_Site& xSite, Content_Detail eDetail );
void Content_AddLantern( const Content_Site& xSite, Content_Detail eDetail );
void Content_AddLanternIron( const Content_Site& xSite, Content_Detail eDetail ); // without its light
void Content_AddBell( const Content_Site& xSite, Content_Detail eDetail ); // hangs from its origin

void Content_AddCrates( const Content_Site& xSite );
void Content_AddBarrels( const Content_Site& xSite );
void Content_AddStreetLamp( const Content_Site& xSite );
void Content_AddInnSign( const Content_Site& xSite ); // out from a wall
void Content_AddWell( const Content_Site& xSite );
void Content_AddCart( const Content_Site& xSite );
void Content_AddStall( const Content_Site& xSite );
void Content_AddHaystack( const Content_Site& xSite );
void Content_AddBales( const Content_Site& xSite );
void Content_AddWoodpile( const Content_Site& xSite );
void Content_AddGrave( const Content_Site& xSite );
void Content_AddTable( const Content_Site& xSite );
void Content_AddBench( const Content_Site& xSite );
void Content_AddBed( const Content_Site& xSite );
void Content_AddStove( const Content_Site& xSite ); // these two with their backs to a wall
void Content_AddShelves( const Content_Site& xSite );
void Content_AddFieldKitchen( const Content_Site& xSite );
void Content_AddStone( const Content_Site& xSite, float fSize );             // nobody stumbles over it
void Content_AddNailedBoards( const Content_Site& xSite, float fDoorWidth ); // no closed door opens, and these say so
void Content_AddRoadblock( const Content_Site& xSite );
void Content_AddHighSandbags( const Content_Site& xSite ); // cover for a crouching man
void Content_AddLowSandbags( const Content_Site& xSite );  // for a lying one
void Content_AddBridge( const Content_Site& xSite );       // from the front to the back, about its site

// Rising away from the front, in steps that a man takes in his stride. With a flare the foot is so much wider on either side, and
// narrows over the length below; along a wall, which is on the left, only its right side is.
inline constexpr float CONTENT_FLARE_LENGTH = 2.6f;
void Content_AddStairs( const Content_Site& xSite, const Content_Finish& xFinish, float fWidth, float fHeight, float fLength,
                        float fFlare = 0, bool bAlongWall = false );

// From one point of the site to another. A bank is a wall that is narrower at the top.
void Content_AddBank( const Content_Site& xSite, const Content_Finish& xFinish, const Mireo_Vector_3& xFrom,
                      const Mireo_Vector_3& xTo, float fHeight, float fFootWidth, float fTopWidth,
                      unsigned uSides = CONTENT_STANDING );

// Its ends may be cut aslant, where the next one joins it.
struct Content_BankEnd
{
    Mireo_Vector_3 m_xFoot, m_xAcross; // as Content_GetAcross tells
};
void Content_AddCutBank( const Content_Site& xSite, const Content_Finish& xFinish, const Content_BankEnd& xFrom,
                         const Content_BankEnd& xTo, float fHeight, float fFootWidth, float fTopWidth,
                         unsigned uSides = CONTENT_STANDING );

// Posts on these points, and bars from each to the next. A man can crawl under those of a fence; a railing stands at a rim, and
// holds players who lie, too, up to that height: beside stairs a runner would get over its own.
inline constexpr float CONTENT_FENCE_BARS[] = { 0.56f, 0.94f }; // heights above the points; the highest is last
void Content_AddBars( const Content_Site& xSite, const Content_Finish& xFinish, std::span<const Mireo_Vector_3> axPosts,
                      std::span<const float> afBars = CONTENT_FENCE_BARS );
void Content_StopPlayersAtBars( const Content_Site& xSite, std::span<const Mireo_Vector_3> axPosts, float fBottom, float fTop );
void Content_AddRailing( const Content_Site& xSite, const Content_Finish& xFinish, std::span<const Mireo_Vector_3> axPosts,
                         float fHeight = 0.94f, std::span<const float> afBars = CONTENT_FENCE_BARS );
