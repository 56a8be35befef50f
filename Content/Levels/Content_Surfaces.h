#pragma once

// What the levels are made of. Every surface costs draw calls in each module that has it, so there are few, pale ones, and the
// vertices give them their colour.

#include "Core/Mireo_Maths.h"
#include "Toolkit/Content_Geometry.h"

#include <array>
#include <span>
#include <string>
#include <vector>

class Content_Image;
class Content_Output;

// Also the places in a level's list of materials, and the order of drawing: what hides much comes early.
enum Content_Surface : int
{
    CONTENT_SURFACE_PLASTER,
    CONTENT_SURFACE_MASONRY,
    CONTENT_SURFACE_ROCK,
    CONTENT_SURFACE_TILES,
    CONTENT_SURFACE_WOOD,
    CONTENT_SURFACE_JOINERY, // a sheet of pictures
    CONTENT_SURFACE_SANDBAGS,
    CONTENT_SURFACE_STRAW,
    CONTENT_SURFACE_IRON,
    CONTENT_SURFACE_LEAVES,
    CONTENT_SURFACE_SPRIGS, // a sheet of pictures, cut out
    CONTENT_SURFACE_GLASS,  // the joinery's sheet, for what rays find in a closed window
    CONTENT_SURFACE_FLAME,  // the joinery's sheet, shining
    CONTENT_SURFACE_WATER,
    CONTENT_SURFACE_SCORCHED, // these four only on shapes
    CONTENT_SURFACE_SNOW,
    CONTENT_SURFACE_BRASS,
    CONTENT_SURFACE_BEAM,
    CONTENT_SURFACE_GRAVEL, // the roads' in the ground, which is only heard: its maps show them
    CONTENT_SURFACE_BED,    // likewise, of the waters
    CONTENT_SURFACE_WIRE,   // for the cores of ropes: seen as a line from any distance
    CONTENT_SURFACE_GROUND, // the first of the ground's maps; the others follow
};

// Stored in files: it chooses the sounds of steps and hits.
enum Content_GameMaterial : uint32_t
{
    CONTENT_GAME_MATERIAL_STONE = 1,
    CONTENT_GAME_MATERIAL_EARTH = 3,
    CONTENT_GAME_MATERIAL_METAL = 4,
    CONTENT_GAME_MATERIAL_WATER = 5,
    CONTENT_GAME_MATERIAL_WOOD = 6,
    CONTENT_GAME_MATERIAL_GLASS = 7,
    CONTENT_GAME_MATERIAL_SNOW = 11,
    CONTENT_GAME_MATERIAL_GRAVEL = 12,
};

// A part of a sheet, in texels.
struct Content_Picture
{
    static constexpr int SHEET_SIZE = 512;

    float m_fLeft, m_fTop, m_fWidth, m_fHeight;

    // From 0 to 1 across and down the picture. Keeps a texel away from the neighbours.
    constexpr Mireo_Vector_2 GetUV( float fAcross, float fDown ) const
    {
        return Mireo_Vector_2{ m_fLeft + 1 + fAcross * ( m_fWidth - 2 ), m_fTop + 1 + fDown * ( m_fHeight - 2 ) } / SHEET_SIZE;
    }

    // Of its corners, anticlockwise from the bottom left; each moved inwards by a share of the picture.
    constexpr std::array<Mireo_Vector_2, 4> GetUVs( float fInset = 0 ) const
    {
        return { GetUV( fInset, 1 - fInset ), GetUV( 1 - fInset, 1 - fInset ), GetUV( 1 - fInset, fInset ),
                 GetUV( fInset, fInset ) };
    }
};

// clang-format off
inline constexpr Content_Picture // of the joinery
    CONTENT_PICTURE_WINDOW =     {   0,   0, 128, 176 },
    CONTENT_PICTURE_LIT_WINDOW = { 128,   0, 128, 176 },
    CONTENT_PICTURE_SHUTTER =    { 256,   0,  64, 176 },
    CONTENT_PICTURE_LANTERN =    { 320,   0,  64,  88 },
    CONTENT_PICTURE_BLACK_IRON = { 328,  96,  48,  72 },
    CONTENT_PICTURE_LOG_END =    { 256, 176,  64,  80 }, // round its middle
    CONTENT_PICTURE_LEADED =     { 384,   0, 128, 256 },
    CONTENT_PICTURE_DOOR =       {   0, 256, 128, 256 },
    CONTENT_PICTURE_CRATE =      { 128, 256, 128, 128 },
    CONTENT_PICTURE_SHELLS =     {   0, 176, 128,  80 }, // a crate's side, too
    CONTENT_PICTURE_CLOCK =      { 256, 256, 128, 128 },
    CONTENT_PICTURE_RUG =        { 384, 256, 128, 128 },
    CONTENT_PICTURE_INN_SIGN =   { 128, 384, 128, 128 },
    CONTENT_PICTURE_STAVES =     { 256, 384, 256, 128 };

inline constexpr Content_Picture // of the sprigs
    CONTENT_PICTURE_SPRUCE =     {   0,   0, 256, 384 }, // within the triangle from its foot to the middle of its top
    CONTENT_PICTURE_GROVE =      {   0, 384, 256, 128 },
    CONTENT_PICTURE_BOUGH =      { 256,   0, 256, 256 },
    CONTENT_PICTURE_GRASS =      { 256, 256, 256, 128 },
    CONTENT_PICTURE_FLOWERS =    { 256, 384, 256, 128 };
// clang-format on

// Where the world's textures lie. By this name the game knows that the player's option for textures is about them.
inline const std::string CONTENT_ENVIRONMENT_TEXTURES = "\\environments";

// A surface that has another texture in some places. Its tints stay, so a white roof must be a pale one.
struct Content_Change
{
    Content_Surface m_eSurface;
    const char* m_szTexture;
};
inline constexpr Content_Change CONTENT_BY_NIGHT[] = { { CONTENT_SURFACE_WATER, "\\night\\water.dds" } }; // no vertex colours it
inline constexpr Content_Change CONTENT_SNOWED_IN[] = { { CONTENT_SURFACE_TILES, "\\snow\\tiles.dds" },
                                                        { CONTENT_SURFACE_LEAVES, "\\snow\\leaves.dds" },
                                                        { CONTENT_SURFACE_SPRIGS, "\\snow\\sprigs.dds" } };

float Content_GetRepeatLength( Content_Surface eSurface ); // metres after which its texture begins again

// Without the ground's.
std::vector<Content_Material> Content_GetSurfaceMaterials( std::span<const Content_Change> axChanges = {} );

void Content_WriteSurfaces( Content_Output& xOutput );

Content_Image Content_PaintRock();

// A weathered face, as high as many men. The alpha tells how well a cover of snow or grass holds there.
Content_Image Content_PaintCliff();

// What is added to rock that one sees from close by. On the average it is a grey of this brightness.
inline constexpr float CONTENT_ROUGHNESS_MEAN = 0.36f;
Content_Image Content_PaintRoughness();

// The sheets.
Content_Image Content_PaintJoinery();
Content_Image Content_PaintSprigs();
Content_Image Content_PaintSnowySprigs();
