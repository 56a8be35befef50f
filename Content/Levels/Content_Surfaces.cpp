/*
 * Paints the repeating surfaces of the levels and lists their materials. A painter turns a place
 * in the texture into a colour, and Repeating runs it over the texels of an image. The rows of
 * s_axSurfaces join a texture and its painter to a game material and flags, and are looked up by
 * Content_Surface. Content_WriteSurfaces writes the textures of this table and of s_axOthers;
 * Content_GetSurfaceMaterials gives the materials in the same order, with other textures where a
 * place asks for them.
 */
#include "Levels/Content_Surfaces.h"

#include "Content_Output.h"
#include "Rendering/Mireo_Material_System.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Toolkit/Content_Image.h"
#include "Toolkit/Content_Noise.h"

namespace
{
// The painters of repeating textures take coordinates from 0 to 1.
float GetMottle( uint32_t uSeed, float fU, float fV, int iAcross, int iDown, int iOctaves )
{
    // Centred on 0, so that painters can add it to a mean. Both counts are also the periods of the
    // noise, which lets opposite edges meet. Unequal counts stretch the spots: 24 by 2 gives long
    // runs down the wall.
    return Content_Noise{ uSeed, iAcross, iDown }.Fractal( fU * float( iAcross ), fV * float( iDown ), iOctaves ) - 0.5f;
}

// A place in a bond of rows, each shifted against the one above.
struct Bond
{
    // The 1 added to both coordinates keeps them positive, since painters shift fV by a little
    // noise. With 11 rows, an fV of -0.01 gives 10.89 and so row 10, the last one; without it, the
    // cut to a whole number would give row 0.
    Bond( float fU, float fV, int iColumns, int iRows, float fIrregularity )
    {
        const float fRow = ( fV + 1 ) * float( iRows );
        const int iRow = int( fRow ) % iRows;
        const float fShift = 0.5f * float( iRow ) + fIrregularity * Content_CellValue( iRow, 0, 1 );
        const float fWaver = fIrregularity * 2 * GetMottle( uint32_t( iRow ), fU + 1, 0, iColumns, 1, 1 );
        // From fU 0 to 1 this grows by exactly iColumns. With the remainder taken below, a piece
        // cut by the right edge goes on at the left with the same chances.
        const float fColumn = ( fU + 1 ) * float( iColumns ) + fShift + fWaver;
        m_fAcross = fColumn - std::floor( fColumn );
        m_fDown = fRow - std::floor( fRow );
        m_fValue = Content_CellValue( int( fColumn ) % iColumns, iRow, 2 );
        m_fHue = Content_CellValue( int( fColumn ) % iColumns, iRow, 3 );
    }

    // To the edge of a piece with rounded corners, in heights of a row.
    float GetInset( float fAspect, float fRounding ) const
    {
        // fAspect is a piece's width divided by its height: about 1.8 for 6 columns and 11 rows in
        // a square. The result is fRounding well inside, 0 on the edge and negative outside a
        // rounded corner: 0.3 - 0.42 = -0.12 at the very corner for a rounding of 0.3.
        const float fX = std::max( fRounding - std::min( m_fAcross, 1 - m_fAcross ) * fAspect, 0.0f );
        const float fY = std::max( fRounding - std::min( m_fDown, 1 - m_fDown ), 0.0f );
        return fRounding - Mireo_Vector_2{ fX, fY }.Magnitude();
    }

    float m_fAcross, m_fDown; // within the piece
    float m_fValue, m_fHue;   // the piece's own chance
};

Content_Colour PaintPlaster( float fU, float fV )
{
    const float fPatches = GetMottle( 11, fU, fV, 4, 4, 5 ), fRuns = GetMottle( 12, fU, fV, 24, 2, 2 );
    // The narrow step gives worn patches a clear edge; within them the grain grows from 0.07 to
    // 0.19.
    const float fWorn = Content_SmoothStep( 0.16f, 0.2f, fPatches ), fGrain = GetMottle( 13, fU, fV, 128, 128, 2 );
    const Content_Colour xCoat = Content_Mix( Content_Rgb( 0xABA79E ), Content_Rgb( 0xA5A094 ), fWorn );
    return xCoat.Lit( 1 + 0.17f * fPatches + 0.07f * fRuns + ( 0.07f + 0.12f * fWorn ) * fGrain );
}

Content_Colour PaintMasonry( float fU, float fV )
{
    const float fRough = GetMottle( 21, fU, fV, 32, 32, 4 );
    const Bond xStone( fU, fV + 0.035f * GetMottle( 22, fU, fV, 5, 8, 1 ), 6, 11, 0.45f );
    // Roughness in the inset frays the edges of the stones, as the mortar gives way to stone
    // between 0.02 and 0.07.
    const float fInset = xStone.GetInset( 1.8f, 0.3f ) + 0.16f * fRough;
    const float fRelief = ( 0.5f - xStone.m_fDown ) * Content_SmoothStep( 0.24f, 0.05f, fInset );
    const Content_Colour xFace = Content_Mix( Content_Rgb( 0x8A8A86 ), Content_Rgb( 0x9C907A ), xStone.m_fHue )
                                     .Lit( 0.8f + 0.3f * xStone.m_fValue + 0.36f * fRough + 0.4f * fRelief );
    return Content_Mix( Content_Rgb( 0x5E5A50 ).Lit( 1 + fRough ), xFace, Content_SmoothStep( 0.02f, 0.07f, fInset ) );
}

// Flat tiles with round ends, each row in the shade of the one above.
Content_Colour PaintTiles( float fU, float fV )
{
    constexpr int COLUMNS = 14, ROWS = 12;
    const Bond xUpper( fU, fV, COLUMNS, ROWS, 0 );
    const float fFromMiddle = 2 * xUpper.m_fAcross - 1;
    // The lower end is an arc: at 0.97 of the row in the middle of the tile and 0.67 at its sides,
    // less up to 0.08 by chance.
    const float fEnd = 0.97f - 0.3f * fFromMiddle * fFromMiddle - 0.08f * xUpper.m_fHue;
    const float fGap = std::max( Content_SmoothStep( -0.03f, 0.04f, xUpper.m_fDown - fEnd ),
                                 0.7f * Content_SmoothStep( 0.86f, 1, std::abs( fFromMiddle ) ) );
    const float fLight = ( 0.74f + 0.3f * Content_SmoothStep( 0, 0.6f, xUpper.m_fDown ) ) * ( 1 - 0.5f * fGap );
    const float fWeather = GetMottle( 31, fU, fV, 4, 4, 5 );
    const Content_Colour xClay = Content_Mix( Content_Rgb( 0xA8A29C ), Content_Rgb( 0xB4A08C ), xUpper.m_fHue );
    return Content_Mix( xClay, Content_Rgb( 0x7C9478 ), 0.6f * Content_SmoothStep( 0.06f, 0.3f, fWeather ) )
        .Lit( fLight * ( 0.86f + 0.28f * xUpper.m_fValue ) );
}

Content_Colour PaintWood( float fU, float fV )
{
    constexpr int PLANKS = 10;
    const int iPlank = int( fU * PLANKS );
    const float fAcross = fU * PLANKS - float( iPlank ), fOwn = Content_CellValue( iPlank, 0, 41 );
    // The plank's number is part of the seed, so the grain breaks off at each joint.
    const float fGrain = GetMottle( 42 + uint32_t( iPlank ), fU, fV, 70, 3, 3 );
    const float fJoint = Content_SmoothStep( 0.08f, 0.01f, std::min( fAcross, 1 - fAcross ) );
    return Content_Mix( Content_Rgb( 0x8E7A62 ), Content_Rgb( 0x887E70 ), Content_CellValue( iPlank, 1, 41 ) )
        .Lit( ( 0.86f + 0.24f * fOwn + 0.5f * fGrain ) * ( 1 - 0.5f * fJoint ) );
}

Content_Colour PaintSandbags( float fU, float fV )
{
    const Bond xBag( fU, fV + 0.05f * GetMottle( 51, fU, fV, 6, 3, 1 ), 3, 8, 0.12f );
    // The root makes a round profile: it rises steeply at the seam, to 0.49 at an inset of 0.1,
    // and is 1 from 0.42 on. Saturating first keeps it from the negative insets beyond the
    // corners.
    const float fBulge = std::sqrt( Content_Saturate( xBag.GetInset( 2.7f, 0.5f ) * 2.4f ) );
    const float fCloth = 0.2f * GetMottle( 52, fU, fV, 128, 128, 1 ) + 0.24f * GetMottle( 53, fU, fV, 8, 24, 3 );
    return Content_Mix( Content_Rgb( 0x8E8468 ), Content_Rgb( 0x807E66 ), xBag.m_fHue )
        .Lit( ( 0.5f + 0.5f * fBulge ) * ( 1.08f - 0.34f * xBag.m_fDown + 0.16f * xBag.m_fValue + fCloth ) );
}

Content_Colour PaintStraw( float fU, float fV )
{
    // The inner noise bends the stalks. The 1 keeps the coordinate positive and changes nothing
    // else, as the pattern repeats after 1.
    const float fStalks = GetMottle( 61, fU + 0.06f * GetMottle( 62, fU, fV, 6, 6, 2 ) + 1, fV, 64, 6, 2 );
    return Content_Mix( Content_Rgb( 0x6E5A2E ), Content_Rgb( 0xBCA25C ),
                        0.55f + 1.1f * fStalks + 0.6f * GetMottle( 63, fU, fV, 4, 8, 2 ) );
}

Content_Colour PaintIron( float fU, float fV )
{
    return Content_Mix( Content_Rgb( 0x74787A ), Content_Rgb( 0x7C6A5A ), 0.4f + 1.6f * GetMottle( 71, fU, fV, 4, 4, 4 ) );
}

// Each cell of the noise is a leaf with its own brightness, full up to 0.3 from its middle and
// gone at 0.7.
Content_Colour PaintLeaves( float fU, float fV )
{
    constexpr int LEAVES = 22;
    const Content_Noise::Cell xLeaf = Content_Noise{ 81, LEAVES, LEAVES }.Cells( fU * LEAVES, fV * LEAVES );
    const float fLight = xLeaf.m_fValue * Content_SmoothStep( 0.7f, 0.3f, xLeaf.m_fDistance ) + GetMottle( 82, fU, fV, 5, 5, 2 );
    return Content_Mix( Content_Rgb( 0x2C4026 ), Content_Rgb( 0x607A3A ), Content_Saturate( 0.1f + 0.8f * fLight ) );
}

// It has slid from some tiles, and lies thick on the others.
Content_Colour PaintSnowyTiles( float fU, float fV )
{
    const float fBare = Content_SmoothStep( 0.16f, 0.26f, GetMottle( 32, fU, fV, 5, 5, 4 ) );
    const Content_Colour xSnow = Content_Rgb( 0xC8CCD0 ).Lit( 1 + 0.16f * GetMottle( 33, fU, fV, 12, 12, 4 ) );
    return Content_Mix( xSnow, PaintTiles( fU, fV ), fBare );
}

Content_Colour PaintSnowyLeaves( float fU, float fV )
{
    return Content_Mix( PaintLeaves( fU, fV ), Content_Rgb( 0xC4CCD2 ),
                        Content_SmoothStep( -0.06f, 0.1f, GetMottle( 84, fU, fV, 9, 9, 4 ) ) );
}

// No light falls on water: it shows the sky. The glints lie on the highest ripples.
Content_Colour PaintRipples( float fU, float fV, float fDensity, float fGlintsFrom, float fGlints )
{
    const float fRipples = GetMottle( 91, fU, fV, 7, 18, 3 );
    // The alpha is the water's density: crests and glints hide a little more of what lies beneath
    // than the troughs do.
    const Content_Colour xWater =
        Content_Mix( Content_Rgb( 0x3E626C, fDensity ), Content_Rgb( 0x6E9098, fDensity + 0.1f ), 0.5f + 1.3f * fRipples );
    return Content_Mix( xWater, Content_Rgb( 0xE6D8B4, fDensity + 0.15f ),
                        fGlints * Content_SmoothStep( fGlintsFrom, fGlintsFrom + 0.1f, fRipples ) );
}

// One sees the bed through it.
Content_Colour PaintWater( float fU, float fV )
{
    return PaintRipples( fU, fV, 0.48f, 0.22f, 0.3f );
}

// Dark but for its glints.
Content_Colour PaintWaterByNight( float fU, float fV )
{
    const Content_Colour xDay = PaintRipples( fU, fV, 0.7f, 0.17f, 0.3f );
    // Tinting the colour with itself squares it: 0.9 becomes 0.81 but 0.3 becomes 0.09, so the
    // glints stay and the rest sinks. The day's alpha is put back at the end, so the tints leave
    // the density as it was.
    return xDay.Tinted( xDay ).Tinted( { 0.5f, 0.52f, 0.58f } ).WithAlpha( xDay.a );
}

Content_Colour PaintScorched( float fU, float fV )
{
    return Content_Mix( Content_Rgb( 0x2A2420 ), Content_Rgb( 0x6A5642 ), 0.45f + 1.8f * GetMottle( 83, fU, fV, 8, 8, 4 ) );
}

// Light goes a long way through snow: it shines a little of its own accord. It lies in the shade of what it has slid from, and
// so is painted as dark as the ground there, with the dirt that it has taken along.
Content_Colour PaintSnow( float fU, float fV )
{
    const Content_Colour xSnow = Content_Colour{ 0.22f, 0.25f, 0.29f, 1 }.Lit( 1 + 0.4f * GetMottle( 85, fU, fV, 3, 3, 6 ) );
    return Content_Mix( xSnow, { 0.1f, 0.095f, 0.09f, 1 },
                        0.8f * Content_SmoothStep( -0.05f, 0.2f, GetMottle( 86, fU, fV, 12, 12, 4 ) ) );
}

// Light in the air: it fades away from its source, at the top, and towards its sides.
Content_Colour PaintBeam( float fU, float fV )
{
    // The surface is additive, so black adds nothing. Halfway down the middle the light is 0.4 *
    // 0.25 = 0.1 of the colour; it reaches 0 at both sides and at the foot.
    const float fNear = Content_SmoothStep( 1, 0, 2 * std::abs( fU - 0.5f ) );
    return Content_Rgb( 0xD8E4FF ).Lit( 0.4f * fNear * fNear * ( 1 - fV ) * ( 1 - fV ) );
}

// With the slanting marks of a barrel's rifling.
Content_Colour PaintBrass( float fU, float fV )
{
    // Whole numbers of turns, 4 across and 1 down, make the marks join at the edges. Just the
    // peaks of the sine, above 0.8, are grooves.
    const float fGroove = Content_SmoothStep( 0.8f, 1, std::sin( Mireo_Maths::Deg360 * ( 4 * fU + fV ) ) );
    return Content_Mix( Content_Rgb( 0xF0BE78 ), Content_Rgb( 0xA8642E ),
                        0.3f + 0.35f * fGroove + 0.3f * GetMottle( 89, fU, fV, 4, 4, 3 ) );
}

// The painter is a template argument, so each one gives a function without parameters, as the
// pointers in the tables need. The texels' middles divided by the size stay half a texel from
// either edge, so that neighbouring repeats are one texel apart.
template <int iSIZE, Content_Colour ( *pfnPaint )( float, float )> Content_Image Repeating()
{
    Content_Image xImage( iSIZE, iSIZE );
    xImage.Change( []( float fX, float fY, Content_Colour ) { return pfnPaint( fX / iSIZE, fY / iSIZE ); } );
    return xImage;
}

// A row's place is the value of its Content_Surface, since the table is indexed with it. The
// static_assert below counts the rows but cannot tell when two have changed places. A row without
// a painter must name the texture of a row that has one.
struct Surface
{
    const char* m_szTexture;
    Content_Image ( *m_pfnPaint )(); // none: another row paints it
    float m_fRepeatLength;
    Content_GameMaterial m_eGameMaterial;
    uint32_t m_uFlags;

    bool IsCutOut() const { return m_uFlags & MIREO_MATERIAL_FLAG_CUT_OUT; }

    // Packed, the dark colours of what shines of its own accord would be blotched with red and green.
    Content_TextureFormat GetFormat() const
    {
        // Self-lit is asked first, so it wins over the others. DXT5 keeps the graded alpha of
        // water and cut-outs, which DXT1 cannot hold.
        return m_uFlags & MIREO_MATERIAL_FLAG_SELF_LIT              ? CONTENT_TEXTURE_ARGB
               : IsCutOut() || m_uFlags & MIREO_MATERIAL_FLAG_WATER ? CONTENT_TEXTURE_DXT5
                                                                    : CONTENT_TEXTURE_DXT1;
    }
};

// clang-format off
constexpr Surface s_axSurfaces[] =
{   // texture                   painter                        metres
    { "\\village\\plaster.dds",  Repeating<512, PaintPlaster>,  5.0f, CONTENT_GAME_MATERIAL_STONE, 0 },
    { "\\village\\masonry.dds",  Repeating<512, PaintMasonry>,  3.0f, CONTENT_GAME_MATERIAL_STONE, 0 },
    { "\\village\\rock.dds",     Content_PaintRock,             5.0f, CONTENT_GAME_MATERIAL_STONE, 0 },
    { "\\village\\tiles.dds",    Repeating<256, PaintTiles>,    3.2f, CONTENT_GAME_MATERIAL_STONE, 0 },
    { "\\village\\wood.dds",     Repeating<256, PaintWood>,     2.0f, CONTENT_GAME_MATERIAL_WOOD,  0 },
    { "\\village\\joinery.dds",  Content_PaintJoinery,          1.0f, CONTENT_GAME_MATERIAL_WOOD,  0 },
    { "\\village\\sandbags.dds", Repeating<256, PaintSandbags>, 1.6f, CONTENT_GAME_MATERIAL_EARTH, 0 },
    { "\\village\\straw.dds",    Repeating<256, PaintStraw>,    2.0f, CONTENT_GAME_MATERIAL_EARTH, 0 },
    { "\\village\\iron.dds",     Repeating<64, PaintIron>,      1.0f, CONTENT_GAME_MATERIAL_METAL, 0 },
    { "\\village\\leaves.dds",   Repeating<256, PaintLeaves>,   2.4f, CONTENT_GAME_MATERIAL_EARTH, 0 },
    { "\\village\\sprigs.dds",   Content_PaintSprigs,           1.0f, CONTENT_GAME_MATERIAL_EARTH, MIREO_MATERIAL_FLAG_TRANSLUCENT | MIREO_MATERIAL_FLAG_CUT_OUT },
    { "\\village\\joinery.dds",  nullptr,                       1.0f, CONTENT_GAME_MATERIAL_GLASS, 0 },
    { "\\village\\joinery.dds",  nullptr,                       1.0f, CONTENT_GAME_MATERIAL_METAL, MIREO_MATERIAL_FLAG_SELF_LIT },
    { "\\village\\water.dds",    Repeating<256, PaintWater>,    4.0f, CONTENT_GAME_MATERIAL_EARTH, MIREO_MATERIAL_FLAG_WATER },
    { "\\village\\scorched.dds", Repeating<128, PaintScorched>, 2.0f, CONTENT_GAME_MATERIAL_EARTH, 0 },
    { "\\snow\\heap.dds",        Repeating<128, PaintSnow>,     2.4f, CONTENT_GAME_MATERIAL_SNOW, MIREO_MATERIAL_FLAG_SELF_LIT },
    { "\\village\\brass.dds",    Repeating<64, PaintBrass>,     0.04f, CONTENT_GAME_MATERIAL_METAL, 0 },
    { "\\village\\beam.dds",    Repeating<64, PaintBeam>,      1.0f, CONTENT_GAME_MATERIAL_METAL, MIREO_MATERIAL_FLAG_ADDITIVE },
    { "\\village\\rock.dds",     nullptr,                       5.0f, CONTENT_GAME_MATERIAL_GRAVEL, 0 },
    { "\\village\\rock.dds",     nullptr,                       5.0f, CONTENT_GAME_MATERIAL_WATER, MIREO_MATERIAL_FLAG_RAIN_SPLASH },
    { "\\village\\plaster.dds",  nullptr,                       5.0f, CONTENT_GAME_MATERIAL_STONE, MIREO_MATERIAL_FLAG_WIRE },
};

// What some places have in their stead.
constexpr struct
{
    // The surface lends its format and its mips. The names must agree with those in
    // CONTENT_BY_NIGHT and CONTENT_SNOWED_IN, or a changed material would ask for a texture that
    // is not written here.
    Content_Surface m_eSurface;
    const char* m_szTexture;
    Content_Image ( *m_pfnPaint )();
} s_axOthers[] =
{
    { CONTENT_SURFACE_WATER,  "\\night\\water.dds", Repeating<256, PaintWaterByNight> },
    { CONTENT_SURFACE_TILES,  "\\snow\\tiles.dds",  Repeating<256, PaintSnowyTiles>   },
    { CONTENT_SURFACE_LEAVES, "\\snow\\leaves.dds", Repeating<256, PaintSnowyLeaves>  },
    { CONTENT_SURFACE_SPRIGS, "\\snow\\sprigs.dds", Content_PaintSnowySprigs          },
};
// clang-format on
static_assert( std::size( s_axSurfaces ) == CONTENT_SURFACE_GROUND, "one row per surface, in enum order" );
}

std::vector<Content_Material> Content_GetSurfaceMaterials( std::span<const Content_Change> axChanges )
{
    std::vector<Content_Material> axMaterials;
    for ( const Surface& xSurface : s_axSurfaces )
    {
        axMaterials.push_back(
            { CONTENT_ENVIRONMENT_TEXTURES + xSurface.m_szTexture, xSurface.m_uFlags, xSurface.m_eGameMaterial,
              xSurface.m_uFlags & MIREO_MATERIAL_FLAG_WATER ? uint32_t( MIREO_TEXTURE_FLAG_ALPHA_BLENDED ) : 0 } );
    }
    // Replaces just the texture: flags and game material stay those of the surface. The list ends
    // before CONTENT_SURFACE_GROUND, so a change must name an earlier surface; if two name the
    // same one, the last counts.
    for ( const auto& [eSurface, szTexture] : axChanges )
        axMaterials[eSurface].m_xTexture = CONTENT_ENVIRONMENT_TEXTURES + szTexture;
    return axMaterials;
}

// Holds for surfaces before CONTENT_SURFACE_GROUND only, as the table has no rows for the ground.
float Content_GetRepeatLength( Content_Surface eSurface )
{
    return s_axSurfaces[eSurface].m_fRepeatLength;
}

void Content_WriteSurfaces( Content_Output& xOutput )
{
    // Name and painter come apart from the surface, so that a row of s_axOthers can use the format
    // of the surface it replaces.
    const auto fnWrite = [&]( const Surface& xSurface, const char* szTexture, Content_Image ( *pfnPaint )() ) {
        xOutput.WriteTexture( CONTENT_ENVIRONMENT_TEXTURES + szTexture, pfnPaint(), xSurface.GetFormat(),
                              xSurface.IsCutOut() ? CONTENT_MIPS_OF_CARDS : CONTENT_MIPS_ALL );
    };
    for ( const Surface& xSurface : s_axSurfaces )
    {
        // Rows that share another's sheet are passed over, so it is painted and written once.
        if ( xSurface.m_pfnPaint )
            fnWrite( xSurface, xSurface.m_szTexture, xSurface.m_pfnPaint );
    }
    for ( const auto& [eSurface, szTexture, pfnPaint] : s_axOthers )
        fnWrite( s_axSurfaces[eSurface], szTexture, pfnPaint );
    // Lies outside CONTENT_ENVIRONMENT_TEXTURES, the name by which the game applies the player's
    // option for textures.
    xOutput.WriteTexture( "\\graphicnovel\\rock.dds", Content_PaintRoughness(), CONTENT_TEXTURE_DXT1, CONTENT_MIPS_OF_GRAIN );
}
