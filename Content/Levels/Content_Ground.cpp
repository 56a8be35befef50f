/*
 * Paints the textures of a level's ground and lists the materials that show them. Patterns of
 * grass, earth and cobbles are painted once, in three finenesses. For each map, what changes
 * slowly is worked out on smaller pictures, and then every pixel is built up in layers: growth,
 * rock, bare earth, cobbles, light and haze. Maps are numbered with the squares first and the
 * hills after them, and the materials, the halo's index and the written files all count on that.
 */
#include "Levels/Content_Ground.h"

#include "Content_Output.h"
#include "Levels/Content_Daylight.h"
#include "Levels/Content_Land.h"
#include "Levels/Content_Rock.h"
#include "Levels/Content_Surfaces.h"
#include "Levels/Content_Weather.h"
#include "Rendering/Mireo_Material_System.h"
#include "Toolkit/Content_Image.h"
#include "Toolkit/Content_Noise.h"

namespace
{
// Must be a power of two, and stay one when halved, because the painter wraps its places with a
// bit mask.
constexpr int GROUND_PATTERN_SIZE = 256;

// What the textures of the smallest things are made from, as they lie in a fine map.
struct Patterns
{
    Patterns Halved() const { return { m_xGrass.Halved(), m_xEarth.Halved(), m_xCobbles.Halved() }; }

    // Cobbles are a colour, the others tints. The alphas make the borders ragged: the higher, the further it reaches.
    Content_Image m_xGrass, m_xEarth, m_xCobbles;
};

Content_Image PaintPattern( Content_Colour ( *pfnPaint )( float fU, float fV ) )
{
    Content_Image xImage( GROUND_PATTERN_SIZE, GROUND_PATTERN_SIZE );
    xImage.Change(
        [&]( float fX, float fY, Content_Colour ) { return pfnPaint( fX / GROUND_PATTERN_SIZE, fY / GROUND_PATTERN_SIZE ); } );
    return xImage;
}

Content_Colour PaintGrass( float fU, float fV )
{
    // The numbers after the seed match the factors of fU and fV; change them together, as the
    // pattern is repeated over the land.
    const float fTufts = Content_Noise{ 311, 24, 24 }.Fractal( fU * 24, fV * 24, 3 );
    const float fBlades = Content_Noise{ 312, 128, 128 }.Smooth( fU * 128, fV * 128 );
    const float fLight = 0.76f + 0.3f * fTufts + 0.18f * fBlades;
    // Red is squared, so dark blades lose it first: a light of 0.8 leaves 0.64 of red, while 1.1
    // raises it to 1.21.
    return { fLight * fLight, fLight, fLight, 0.7f * fTufts + 0.3f * fBlades };
}

Content_Colour PaintEarth( float fU, float fV )
{
    const Content_Noise::Cell xPebble = Content_Noise{ 313, 56, 56 }.Cells( fU * 56, fV * 56 );
    // Only cells with a value above 0.7 hold a pebble. Below, a value of 0.7 darkens the earth by
    // 0.13 and one of 1 lightens it by 0.26, with no change at 0.8.
    const float fStone = xPebble.m_fValue > 0.7f ? Content_SmoothStep( 0.4f, 0.2f, xPebble.m_fDistance ) : 0;
    return Content_Grey( 0.86f + 0.28f * Content_Noise{ 314, 16, 16 }.Fractal( fU * 16, fV * 16, 4 ) +
                         fStone * ( xPebble.m_fValue - 0.8f ) * 1.3f );
}

Content_Colour PaintCobbles( float fU, float fV )
{
    const Content_Noise::Cell xStone = Content_Noise{ 315, 28, 28 }.Cells( fU * 28, fV * 28 );
    // Draws a second number from the first, so that a stone's hue doesn't simply follow its
    // brightness: 0.5 gives 0.5, but 0.52 gives 0.84.
    const float fHue = xStone.m_fValue * 17 - std::floor( xStone.m_fValue * 17 );
    const Content_Colour xFace = Content_Mix( Content_Rgb( 0x928E86 ), Content_Rgb( 0xA09078 ), fHue )
                                     .Lit( 0.92f + 0.24f * xStone.m_fValue - 0.2f * xStone.m_fDistance );
    // One alpha for the whole stone, so that paving ends between stones and not across them.
    return Content_Mix( Content_Rgb( 0x5C5646 ), xFace, Content_SmoothStep( 0, 0.2f, xStone.m_fBorder ) ).WithAlpha( fHue );
}

float GetPatches( uint32_t uSeed, Mireo_Vector_2 xPlace, float fSize )
{
    // Less a half, it swings to both sides of 0 and can push a border in or out. The 100 keeps the
    // noise's places positive, with a size of 3.5 down to 350 metres below the origin.
    return Content_Noise{ uSeed }.Fractal( 100 + xPlace.x / fSize, 100 + xPlace.y / fSize, 3 ) - 0.5f;
}

// The alpha tells how bare the ground is.
Content_Colour GetEarth( const Content_Region& xRegion, Mireo_Vector_2 xPlace )
{
    // One waver serves road, ruts and banks. Distances are negative inside, so the ruts lie about
    // a metre within the road's border.
    const float fToRoad = xRegion.GetDistanceToRoad( xPlace ), fWaver = GetPatches( 321, xPlace, 3.5f );
    const float fRut = Content_SmoothStep( 0.4f, 0.1f, std::abs( fToRoad + 1.05f + 0.5f * fWaver ) );
    // Without waver the ground is half bare 0.1 metres outside the road and wholly so 0.9 inside.
    // Around paving the same happens 0.9 metres further out.
    const float fRoad =
        Content_SmoothStep( 1.1f, -0.9f, std::min( fToRoad, xRegion.GetDistanceToPaving( xPlace ) - 0.9f ) + 1.5f * fWaver );
    const float fToWater = xRegion.GetDistanceToWater( xPlace );
    const float fBank = Content_SmoothStep( 1.7f, -0.3f, fToWater + 2 * fWaver ),
                fWet = Content_SmoothStep( 0.9f, -0.1f, fToWater + fWaver );
    // The waver alone could make the share negative, -0.14 at -0.5; taking the larger of it and
    // the bank prevents that.
    return Content_Mix( xRegion.m_xColours.m_xDust, xRegion.m_xColours.m_xSoil,
                        std::max( fBank, 0.16f + 0.3f * fRut + 0.6f * fWaver ) )
        .Lit( 1 - 0.28f * fWet )
        .WithAlpha( std::max( fRoad, fBank ) );
}

// The alpha tells how much of it is paved.
Content_Colour GetGrowth( const Content_Region& xRegion, Mireo_Vector_2 xPlace )
{
    constexpr float FURROW_WIDTH = 1.1f, MEADOW_SIZE = 46;
    const float fWet = Content_SmoothStep( 8, 1, xRegion.GetDistanceToWater( xPlace ) );
    // Close to water the dry share drops by up to 0.4, so the middle value of 0.45 becomes 0.05.
    Content_Colour xGrowth = Content_Mix( xRegion.m_xColours.m_xLush, xRegion.m_xColours.m_xDry,
                                          Content_Saturate( 0.45f + 1.3f * GetPatches( 322, xPlace, 11 ) - 0.4f * fWet ) );
    for ( const Content_Field& xField : xRegion.m_axFields )
    {
        // Where fields overlap, the later one covers the earlier. The rim fades over one metre.
        if ( const float fInside = Content_SmoothStep( 0.5f, -0.5f, xField.m_xArea.GetDistance( xPlace ) ); fInside > 0 )
        {
            // Only y counts, so furrows run along x. The share goes from 0 to 0.8, so some of the
            // ridge's colour is left even in the deepest place.
            const float fFurrow = 0.4f + 0.4f * std::sin( xPlace.y * Mireo_Maths::Deg360 / FURROW_WIDTH );
            xGrowth = Content_Mix( xGrowth, Content_Mix( xField.m_xRidge, xField.m_xFurrow, fFurrow ), fInside );
        }
    }
    const float fFar = Content_SmoothStep( 8, 20, xRegion.m_xGround.GetDistance( xPlace ) );
    if ( fFar > 0 && xRegion.m_xColours.m_bGrit ) // snow covers meadows, and the lines between them
    {
        const Content_Noise::Cell xMeadow =
            Content_Noise{ 323 }.Cells( 20 + xPlace.x / MEADOW_SIZE, 20 + xPlace.y / MEADOW_SIZE );
        // Squaring favours the lush colour: a value of 0.5 gives just a quarter of stubble.
        const Content_Colour xCrop =
            Content_Mix( xRegion.m_xColours.m_xLush, xRegion.m_xColours.m_xStubble, xMeadow.m_fValue * xMeadow.m_fValue );
        xGrowth =
            Content_Mix( xGrowth, xCrop.Lit( 0.6f + 0.4f * Content_SmoothStep( 0, 0.08f, xMeadow.m_fBorder ) ), 0.75f * fFar );
    }
    return xGrowth.WithAlpha(
        Content_SmoothStep( 0.9f, -0.9f, xRegion.GetDistanceToPaving( xPlace ) + 2 * GetPatches( 324, xPlace, 4 ) ) );
}

// Far land fades into the mist of the sky's hills. The alpha tells how far.
Content_Colour GetHaze( const Content_Region& xRegion, Mireo_Vector_2 xPlace )
{
    constexpr float CLEAR_WIDTH = 16; // beyond the fine ground
    const Mireo_Vector_2 xGround = xRegion.m_xGround.GetSize();
    // Measured in a circle around the centre. With fine ground 100 metres wide, the haze begins at
    // 66 and is at its thickest, 0.6, at 50 plus the hills' width.
    const float fReach = std::max( xGround.x, xGround.y ) / 2 + Content_Region::HILLS_WIDTH,
                fOut = ( xPlace - xRegion.m_xGround.GetCentre() ).Magnitude();
    return xRegion.m_xAir.m_xMist.Lit( 0.85f ).WithAlpha(
        0.6f * Content_SmoothStep( fReach - Content_Region::HILLS_WIDTH + CLEAR_WIDTH, fReach, fOut ) );
}

// Makes pictures of one of the land's sheets, of a certain size.
class Survey
{
public:
    // The places are found once and serve for several pictures of this size.
    Survey( const Content_Sheet& xSheet, int iWidth, int iHeight )
        : m_iWidth( iWidth ), m_iHeight( iHeight ), m_axPlaces( xSheet.FindPlaces( iWidth, iHeight ) )
    {
    }

    Content_Image Paint( auto fnColour ) const
    {
        Content_Image xImage( m_iWidth, m_iHeight );
        // Relies on the places being in the order in which Change goes through the pixels, one for
        // each.
        const Mireo_Vector_2* pxPlace = m_axPlaces.data();
        xImage.Change( [&]( float fX, float fY, Content_Colour ) { return fnColour( *pxPlace++, fX, fY ); } );
        return xImage;
    }

private:
    int m_iWidth, m_iHeight;
    std::vector<Mireo_Vector_2> m_axPlaces;
};

class Painter
{
public:
    Painter( const Content_Land& xLand, const Content_Daylight& xDaylight ) : m_xLand( xLand ), m_xDaylight( xDaylight ) {}

    // The patterns lie as finely as the map does.
    Content_Image Paint( int iMap, int iWidth, int iHeight, const Patterns& xPatterns ) const;

private:
    // What changes slowly is worked out on smaller pictures.
    static constexpr int TO_COVER = 4, TO_LIGHT = 2;

    Content_Image PaintLight( const Content_Sheet& xSheet, int iWidth, int iHeight, const Content_Image& xNormals ) const;

    const Content_Land& m_xLand;
    const Content_Daylight& m_xDaylight;
    // Has to be declared after m_xLand, since members are initialised in that order. The land and
    // the daylight are only referred to, and must outlive the painter.
    const Content_Region& m_xRegion = m_xLand.GetRegion();
    const Content_Cliff m_xCliff;
};

Mireo_Vector_3 SampleNormal( const Content_Image& xNormals, float fX, float fY )
{
    const Content_Colour xNormal = xNormals.Sample( fX, fY );
    // A blend of several normals is shorter than 1.
    return Mireo_Vector_3{ xNormal.r, xNormal.g, xNormal.b }.Normalised();
}

Content_Image Painter::PaintLight( const Content_Sheet& xSheet, int iWidth, int iHeight, const Content_Image& xNormals ) const
{
    // TO_NORMALS leads from a pixel of the light to one of the normals, which are half as fine:
    // 100 becomes 50.
    constexpr float SOFTNESS = 0.13f, ABOVE_GROUND = 0.03f, TO_NORMALS = float( TO_LIGHT ) / TO_COVER;
    const auto fnPoint = [&]( Mireo_Vector_2 xPlace ) {
        return m_xRegion.GetWorldPoint( xPlace, m_xLand.GetHeight( xPlace ) + ABOVE_GROUND );
    };
    // Ambient light is worked out at the size of the normals, a quarter of the map's, and
    // smoothed. Sunlight has sharper borders and gets twice that fineness.
    Content_Image xAmbient =
        Survey( xSheet, xNormals.GetWidth(), xNormals.GetHeight() ).Paint( [&]( Mireo_Vector_2 xPlace, float fX, float fY ) {
            return m_xDaylight.GetAmbientLight( fnPoint( xPlace ), SampleNormal( xNormals, fX, fY ) ).WithAlpha( 1 );
        } );
    xAmbient.Blur( 1 );
    return Survey( xSheet, iWidth / TO_LIGHT, iHeight / TO_LIGHT ).Paint( [&]( Mireo_Vector_2 xPlace, float fX, float fY ) {
        fX *= TO_NORMALS;
        fY *= TO_NORMALS;
        // The two lights are added first, and only their sum is turned into a brightness.
        return Content_Daylight::GetBrightness(
            xAmbient.Sample( fX, fY ) +
            m_xDaylight.GetSunlight( fnPoint( xPlace ), SampleNormal( xNormals, fX, fY ), SOFTNESS ) );
    } );
}

Content_Image Painter::Paint( int iMap, int iWidth, int iHeight, const Patterns& xPatterns ) const
{
    const Content_Sheet& xSheet = m_xLand.GetSheet( iMap );
    // With a map 1024 wide, these pictures are 256 wide and need a sixteenth of the work.
    const Survey xCover( xSheet, iWidth / TO_COVER, iHeight / TO_COVER );
    const Content_Image xEarth =
        xCover.Paint( [&]( Mireo_Vector_2 xPlace, float, float ) { return GetEarth( m_xRegion, xPlace ); } );
    const Content_Image xGrowth =
        xCover.Paint( [&]( Mireo_Vector_2 xPlace, float, float ) { return GetGrowth( m_xRegion, xPlace ); } );
    const Content_Image xNormals = xCover.Paint( [&]( Mireo_Vector_2 xPlace, float, float ) {
        const auto [fX, fY, fZ] = m_xLand.GetNormal( xPlace );
        return Content_Colour{ fX, fY, fZ };
    } );
    Content_Image xRock =
        xCover.Paint( [&]( Mireo_Vector_2 xPlace, float, float ) { return Content_Grey( m_xRegion.GetRockShare( xPlace ) ); } );
    xRock.Blur( 1 );
    const Content_Image xLight = PaintLight( xSheet, iWidth, iHeight, xNormals );

    constexpr float STRENGTH = 1;  // of the cracks and edges close by
    constexpr float RAGGED = 0.4f; // more, and a cliff's foot would be a comb to whoever looks along it

    // The patterns are laid from the land's corner, and so run on from map to map.
    const bool bHills = iMap >= m_xRegion.GetNumberOfSquares();
    const int iWrap = xPatterns.m_xGrass.GetWidth() - 1;
    // The width of a pixel in metres on the squares; the hills take a fixed one.
    const float fTexel = bHills ? 0.4f : m_xRegion.m_fSquareSize / float( iHeight );
    // A step is 15/16 of a map. With 512 pixels the next one starts 480 further on, so the last 32
    // columns of one and the first 32 of its neighbour show the same part of the pattern.
    const int iLeft = iMap % m_xRegion.GetSquaresAcross() * ( iWidth - iWidth / 16 ),
              iBottom = iMap / m_xRegion.GetSquaresAcross() * ( iHeight - iHeight / 16 );
    return Survey( xSheet, iWidth, iHeight ).Paint( [&]( Mireo_Vector_2 xPlace, float fX, float fY ) {
        const int iX = ( iLeft + int( fX ) ) & iWrap, iY = ( iBottom + int( fY ) ) & iWrap;
        const float fCoverX = fX / TO_COVER, fCoverY = fY / TO_COVER;
        const Content_Colour xGreen = xGrowth.Sample( fCoverX, fCoverY ), xBrown = xEarth.Sample( fCoverX, fCoverY );
        const Content_Colour &xBlades = xPatterns.m_xGrass.At( iX, iY ), &xCobble = xPatterns.m_xCobbles.At( iX, iY );
        // With m_fBlades at 0 the growth keeps its plain colour.
        Content_Colour xGround = xGreen.Tinted( Content_Mix( Content_Grey( 1 ), xBlades, m_xRegion.m_xColours.m_fBlades ) );

        const bool bRough = m_xLand.IsRocky( xPlace );
        float fRock = 0;
        // The cliff's face is asked for only where some rock shows, and on the squares only where
        // the land is rocky.
        if ( const float fBare = xRock.Sample( fCoverX, fCoverY ).r; fBare > 0 && ( bRough || bHills ) )
        {
            const Content_Colour xFace = m_xCliff.GetFace( m_xRegion.GetWorldPoint( xPlace, m_xLand.GetHeight( xPlace ) ),
                                                           SampleNormal( xNormals, fCoverX, fCoverY ), fTexel );
            // The face's alpha moves the threshold between 0.3 and 0.7, so that the rock's border
            // follows its shape: a share of 0.5 shows rock where the alpha is 0, and none where it
            // is 1.
            fRock = Content_SmoothStep( -0.04f, 0.04f, fBare - Content_Mix( 0.5f, xFace.a, RAGGED ) );
            xGround = Content_Mix( xGround, xFace, fRock );
        }
        if ( xBrown.a > 0 )
        {
            // Blades make a border ragged. One trodden into snow is clean: seen along, shreds would be the teeth of a comb.
            const float fSoftness = Content_Mix( 0.05f, 0.2f, m_xRegion.m_xColours.m_fBlades );
            xGround =
                Content_Mix( xGround, xBrown.Tinted( xPatterns.m_xEarth.At( iX, iY ) ),
                             Content_SmoothStep( -fSoftness, fSoftness,
                                                 xBrown.a - Content_Mix( 0.5f, xBlades.a, m_xRegion.m_xColours.m_fBlades ) ) );
            // Without the 1.13, stones with an alpha near 1 would be missing even in full paving;
            // with it, the factor there is 8 * 0.13, just over 1. The earth's red dims the cobbles
            // where it is dark or wet.
            xGround = Content_Mix( xGround, xCobble.Lit( 0.55f + 0.8f * xBrown.r ),
                                   Content_Saturate( 8 * ( 1.13f * xGreen.a - xCobble.a ) ) );
        }
        const Content_Colour xHaze = GetHaze( m_xRegion, xPlace );
        // Haze comes after the light, so that the ground's shadows don't darken the mist. Exposure
        // comes last and applies to both.
        xGround = Content_Mix( xGround.Tinted( xLight.Sample( fX / TO_LIGHT, fY / TO_LIGHT ) ), xHaze, xHaze.a )
                      .Lit( m_xRegion.GetExposure() );

        // The renderer gives back as much as is taken away here, but with cracks and edges.
        const float fRoughness = bRough ? STRENGTH * fRock * xGround.g : 0;
        // Without rock the roughness is 0, the colour stays and the alpha is 1. With full rock and
        // a green of 0.4 the alpha is 0.6. Scaling by green takes less from dark rock.
        return ( xGround - Content_Grey( CONTENT_ROUGHNESS_MEAN * fRoughness ) ).WithAlpha( 1 - fRoughness );
    } );
}

// Materials and written files both take their names from here, so that they agree.
std::string GetMapName( const Content_Region& xRegion, int iMap )
{
    return CONTENT_ENVIRONMENT_TEXTURES + "\\" + xRegion.m_szFolder + "\\ground" + std::to_string( iMap ) + ".dds";
}
}

// The order is fixed: surfaces, all maps, the squares once more, and the halo.
// Content_GetHaloTextureIndex counts on it, so with 4 squares among 6 maps the halo comes 10 after
// the first ground map.
std::vector<Content_Material> Content_GetLevelMaterials( const Content_Region& xRegion )
{
    std::vector<Content_Material> axMaterials = Content_GetSurfaceMaterials( xRegion.m_axChanges );
    const bool bSnow = !xRegion.m_xColours.m_bGrit;
    const uint32_t uGameMaterial = bSnow ? CONTENT_GAME_MATERIAL_SNOW : CONTENT_GAME_MATERIAL_EARTH;
    for ( int i = 0; i < xRegion.GetNumberOfMaps(); ++i )
        axMaterials.push_back( { GetMapName( xRegion, i ), bSnow ? 0 : uint32_t( MIREO_MATERIAL_FLAG_DETAIL ), uGameMaterial } );
    // The same textures a second time, now flagged rough, so that a square can be shown either
    // way.
    for ( int i = 0; i < xRegion.GetNumberOfSquares(); ++i )
        axMaterials.push_back( { GetMapName( xRegion, i ), MIREO_MATERIAL_FLAG_ROUGH, uGameMaterial } );
    axMaterials.push_back( { CONTENT_HALO_TEXTURE } );
    return axMaterials;
}

int Content_GetHaloTextureIndex( const Content_Region& xRegion )
{
    return CONTENT_SURFACE_GROUND + xRegion.GetNumberOfMaps() + xRegion.GetNumberOfSquares();
}

void Content_WriteGroundMaps( Content_Output& xOutput, const Content_Land& xLand, const Content_Daylight& xDaylight )
{
    const Content_Region& xRegion = xLand.GetRegion();
    const Patterns xFine{ PaintPattern( PaintGrass ), PaintPattern( PaintEarth ), PaintPattern( PaintCobbles ) };
    // Each map size has its own patterns: a fine map has twice the pixels of a coarse one each way
    // and a pattern twice as wide, so blades and stones are equally large on both.
    const Patterns xCoarse = xFine.Halved(), xFar = xCoarse.Halved().Halved();
    const Painter xPainter( xLand, xDaylight );
    const int iSize = xRegion.m_iMapSize;
    for ( int iMap = 0; iMap < xRegion.GetNumberOfMaps(); ++iMap )
    {
        const bool bFar = iMap >= xRegion.GetNumberOfSquares();
        // The square at the origin is fine, and so are those that only touch it there.
        const bool bFine = !bFar && xRegion.GetSquare( iMap ).GetDistance( { 0, 0 } ) <= 0;
        const Content_Image xMap = bFar    ? xPainter.Paint( iMap, 2 * iSize, iSize, xFar )
                                   : bFine ? xPainter.Paint( iMap, 2 * iSize, 2 * iSize, xFine )
                                           : xPainter.Paint( iMap, iSize, iSize, xCoarse );
        // Where there may be rock the alpha holds the roughness in many steps, which DXT1 can't
        // keep, as its alpha is one bit at most.
        xOutput.WriteTexture( GetMapName( xRegion, iMap ), xMap,
                              xRegion.m_pfnGetRockShare && !bFar ? CONTENT_TEXTURE_ARGB : CONTENT_TEXTURE_DXT1 );
    }
}
