#include "Levels/Content_Ground.h"

#include "Content_Output.h"
#include "Levels/Content_Daylight.h"
#include "Levels/Content_Land.h"
#include "Levels/Content_Surfaces.h"
#include "Levels/Content_Weather.h"
#include "Rendering/Mireo_Material_System.h"
#include "Toolkit/Content_Image.h"
#include "Toolkit/Content_Noise.h"

namespace
{
constexpr int GROUND_FAR_SIZE = 512;
constexpr int GROUND_COVER_SIZE = 128, GROUND_LIGHT_SIZE = 256; // what changes slowly is worked out at fewer places
constexpr int GROUND_PATTERN_SIZE = 256;

// What the textures of the smallest things are made from, as they lie in a fine map.
struct Patterns
{
    Patterns Halved() const { return { m_xGrass.Halved(), m_xEarth.Halved(), m_xCobbles.Halved(), m_xRock.Halved() }; }

    // Cobbles are a colour, the others tints. The alphas make the borders ragged: the higher, the further it reaches.
    Content_Image m_xGrass, m_xEarth, m_xCobbles, m_xRock;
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
    const float fTufts = Content_Noise{ 311, 24, 24 }.Fractal( fU * 24, fV * 24, 3 );
    const float fBlades = Content_Noise{ 312, 128, 128 }.Smooth( fU * 128, fV * 128 );
    const float fLight = 0.76f + 0.3f * fTufts + 0.18f * fBlades;
    return { fLight * fLight, fLight, fLight, 0.7f * fTufts + 0.3f * fBlades };
}

Content_Colour PaintEarth( float fU, float fV )
{
    const Content_Noise::Cell xPebble = Content_Noise{ 313, 56, 56 }.Cells( fU * 56, fV * 56 );
    const float fStone = xPebble.m_fValue > 0.7f ? Content_SmoothStep( 0.4f, 0.2f, xPebble.m_fDistance ) : 0;
    return Content_Grey( 0.86f + 0.28f * Content_Noise{ 314, 16, 16 }.Fractal( fU * 16, fV * 16, 4 ) +
                         fStone * ( xPebble.m_fValue - 0.8f ) * 1.3f );
}

Content_Colour PaintCobbles( float fU, float fV )
{
    const Content_Noise::Cell xStone = Content_Noise{ 315, 28, 28 }.Cells( fU * 28, fV * 28 );
    const float fHue = xStone.m_fValue * 17 - std::floor( xStone.m_fValue * 17 );
    const Content_Colour xFace = Content_Mix( Content_Rgb( 0x928E86 ), Content_Rgb( 0xA09078 ), fHue )
                                     .Lit( 0.92f + 0.24f * xStone.m_fValue - 0.2f * xStone.m_fDistance );
    return Content_Mix( Content_Rgb( 0x5C5646 ), xFace, Content_SmoothStep( 0, 0.2f, xStone.m_fBorder ) ).WithAlpha( fHue );
}

// Edges of worn beds, as they come out of a slope.
Content_Colour PaintRock( float fU, float fV )
{
    const float fRough = Content_Noise{ 316, 9, 9 }.Fractal( fU * 9, fV * 9, 5 );
    const float fBeds = fRough * 9 - std::floor( fRough * 9 );
    const float fGrain = Content_Noise{ 317, 70, 70 }.Fractal( fU * 70, fV * 70, 2 );
    return Content_Grey( 0.62f + 0.5f * fBeds * Content_SmoothStep( 1, 0.8f, fBeds ) + 0.45f * fGrain, fRough );
}

float GetPatches( uint32_t uSeed, Mireo_Vector_2 xPlace, float fSize )
{
    return Content_Noise{ uSeed }.Fractal( 100 + xPlace.x / fSize, 100 + xPlace.y / fSize, 3 ) - 0.5f;
}

// The alpha tells how bare the ground is.
Content_Colour GetEarth( const Content_Region& xRegion, Mireo_Vector_2 xPlace )
{
    const float fToRoad = xRegion.GetDistanceToRoad( xPlace ), fWaver = GetPatches( 321, xPlace, 3.5f );
    const float fRut = Content_SmoothStep( 0.4f, 0.1f, std::abs( fToRoad + 1.05f + 0.5f * fWaver ) );
    const float fRoad =
        Content_SmoothStep( 1.1f, -0.9f, std::min( fToRoad, xRegion.GetDistanceToPaving( xPlace ) - 0.9f ) + 1.5f * fWaver );
    const float fToWater = xRegion.GetDistanceToWater( xPlace );
    const float fBank = Content_SmoothStep( 1.7f, -0.3f, fToWater + 2 * fWaver ),
                fWet = Content_SmoothStep( 0.9f, -0.1f, fToWater + fWaver );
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
    Content_Colour xGrowth = Content_Mix( xRegion.m_xColours.m_xLush, xRegion.m_xColours.m_xDry,
                                          Content_Saturate( 0.45f + 1.3f * GetPatches( 322, xPlace, 11 ) - 0.4f * fWet ) );
    for ( const Content_Field& xField : xRegion.m_axFields )
    {
        if ( const float fInside = Content_SmoothStep( 0.5f, -0.5f, xField.m_xArea.GetDistance( xPlace ) ); fInside > 0 )
        {
            const float fFurrow = 0.4f + 0.4f * std::sin( xPlace.y * Mireo_Maths::Deg360 / FURROW_WIDTH );
            xGrowth = Content_Mix( xGrowth, Content_Mix( xField.m_xRidge, xField.m_xFurrow, fFurrow ), fInside );
        }
    }
    if ( const float fFar = Content_SmoothStep( 8, 20, xRegion.m_xGround.GetDistance( xPlace ) ); fFar > 0 )
    {
        const Content_Noise::Cell xMeadow =
            Content_Noise{ 323 }.Cells( 20 + xPlace.x / MEADOW_SIZE, 20 + xPlace.y / MEADOW_SIZE );
        const Content_Colour xCrop =
            Content_Mix( xRegion.m_xColours.m_xLush, xRegion.m_xColours.m_xStubble, xMeadow.m_fValue * xMeadow.m_fValue );
        xGrowth =
            Content_Mix( xGrowth, xCrop.Lit( 0.6f + 0.4f * Content_SmoothStep( 0, 0.08f, xMeadow.m_fBorder ) ), 0.75f * fFar );
    }
    return xGrowth.WithAlpha(
        Content_SmoothStep( 0.9f, -0.9f, xRegion.GetDistanceToPaving( xPlace ) + 2 * GetPatches( 324, xPlace, 4 ) ) );
}

// The alpha tells how bare it lies. On the fine ground it is for the cliffs to show, for a map would only be a blur there.
Content_Colour GetRock( const Content_Region& xRegion, Mireo_Vector_2 xPlace )
{
    return xRegion.m_pfnGetRock && !xRegion.m_xCliffs ? xRegion.m_pfnGetRock( xPlace ) : Content_Grey( 0, 0 );
}

// A picture of an area; its rows run from the south to the north.
Content_Image Survey( const Content_Rectangle& xArea, int iSize, auto fnColour )
{
    const float fTexel = ( xArea.m_fRight - xArea.m_fLeft ) / float( iSize );
    Content_Image xImage( iSize, iSize );
    xImage.Change( [&]( float fX, float fY, Content_Colour ) {
        return fnColour( Mireo_Vector_2{ xArea.m_fLeft + fX * fTexel, xArea.m_fBottom + fY * fTexel }, fX, fY );
    } );
    return xImage;
}

Content_Image SurveyLight( const Content_Rectangle& xArea, const Content_Land& xLand, const Content_Daylight& xDaylight )
{
    constexpr float SOFTNESS = 0.13f, ABOVE_GROUND = 0.03f, TO_COVER = float( GROUND_COVER_SIZE ) / GROUND_LIGHT_SIZE;
    const auto fnPoint = [&]( Mireo_Vector_2 xPlace ) {
        return xLand.GetRegion().GetWorldPoint( xPlace, xLand.GetHeight( xPlace ) + ABOVE_GROUND );
    };
    const Content_Image xNormals = Survey( xArea, GROUND_COVER_SIZE, [&]( Mireo_Vector_2 xPlace, float, float ) {
        const auto [fX, fY, fZ] = xLand.GetNormal( xPlace );
        return Content_Colour{ fX, fY, fZ };
    } );
    const auto fnNormal = [&]( float fX, float fY ) {
        const Content_Colour xNormal = xNormals.Sample( fX, fY );
        return Mireo_Vector_3{ xNormal.r, xNormal.g, xNormal.b };
    };

    Content_Image xAmbient = Survey( xArea, GROUND_COVER_SIZE, [&]( Mireo_Vector_2 xPlace, float fX, float fY ) {
        return xDaylight.GetAmbientLight( fnPoint( xPlace ), fnNormal( fX, fY ) ).WithAlpha( 1 );
    } );
    xAmbient.Blur( 1 );
    return Survey( xArea, GROUND_LIGHT_SIZE, [&]( Mireo_Vector_2 xPlace, float fX, float fY ) {
        return Content_Daylight::GetBrightness(
            xAmbient.Sample( fX * TO_COVER, fY * TO_COVER ) +
            xDaylight.GetSunlight( fnPoint( xPlace ), fnNormal( fX * TO_COVER, fY * TO_COVER ), SOFTNESS ) );
    } );
}

Content_Image PaintMap( const Content_Region& xRegion, const Content_Rectangle& xArea, int iSize, const Content_Image& xLight,
                        const Patterns& xPatterns )
{
    const Content_Image xEarth =
        Survey( xArea, GROUND_COVER_SIZE, [&]( Mireo_Vector_2 xPlace, float, float ) { return GetEarth( xRegion, xPlace ); } );
    const Content_Image xGrowth =
        Survey( xArea, GROUND_COVER_SIZE, [&]( Mireo_Vector_2 xPlace, float, float ) { return GetGrowth( xRegion, xPlace ); } );
    const Content_Image xRock =
        Survey( xArea, GROUND_COVER_SIZE, [&]( Mireo_Vector_2 xPlace, float, float ) { return GetRock( xRegion, xPlace ); } );
    const float fToCover = GROUND_COVER_SIZE / float( iSize ), fToLight = GROUND_LIGHT_SIZE / float( iSize );

    // The patterns are laid from the land's corner, and so run on from map to map.
    const float fTexel = ( xArea.m_fRight - xArea.m_fLeft ) / float( iSize );
    const Content_Rectangle xLand = xRegion.GetMapArea( xRegion.GetNumberOfSquares() );
    const int iLeft = int( std::lround( ( xArea.m_fLeft - xLand.m_fLeft ) / fTexel ) );
    const int iBottom = int( std::lround( ( xArea.m_fBottom - xLand.m_fBottom ) / fTexel ) );
    const int iWrap = xPatterns.m_xGrass.GetWidth() - 1;
    return Survey( xArea, iSize, [&]( Mireo_Vector_2, float fX, float fY ) {
        const int iX = ( iLeft + int( fX ) ) & iWrap, iY = ( iBottom + int( fY ) ) & iWrap;
        const Content_Colour xGreen = xGrowth.Sample( fX * fToCover, fY * fToCover ),
                             xBrown = xEarth.Sample( fX * fToCover, fY * fToCover ),
                             xBare = xRock.Sample( fX * fToCover, fY * fToCover );
        const Content_Colour &xBlades = xPatterns.m_xGrass.At( iX, iY ), &xCobble = xPatterns.m_xCobbles.At( iX, iY );
        Content_Colour xGround = xGreen.Tinted( Content_Mix( Content_Grey( 1 ), xBlades, xRegion.m_xColours.m_fBlades ) );
        if ( xBare.a > 0 )
        {
            const Content_Colour& xBeds = xPatterns.m_xRock.At( iX, iY );
            xGround = Content_Mix( xGround, xBare.Tinted( xBeds ), Content_SmoothStep( -0.2f, 0.2f, xBare.a - xBeds.a ) );
        }
        if ( xBrown.a > 0 )
        {
            xGround = Content_Mix( xGround, xBrown.Tinted( xPatterns.m_xEarth.At( iX, iY ) ),
                                   Content_SmoothStep( -0.2f, 0.2f, xBrown.a - xBlades.a ) );
            xGround = Content_Mix( xGround, xCobble.Lit( 0.55f + 0.8f * xBrown.r ),
                                   Content_Saturate( 8 * ( 1.13f * xGreen.a - xCobble.a ) ) );
        }
        return xGround.Tinted( xLight.Sample( fX * fToLight, fY * fToLight ) ).WithAlpha( 1 );
    } );
}

// Far land fades into the mist of the sky's hills. The alpha tells how far.
Content_Colour GetHaze( const Content_Region& xRegion, Mireo_Vector_2 xPlace )
{
    constexpr float CLEAR_WIDTH = 16; // beyond the fine ground
    const Content_Rectangle xLand = xRegion.GetMapArea( xRegion.GetNumberOfSquares() );
    const float fReach = xLand.GetSize().x / 2, fOut = ( xPlace - xLand.GetCentre() ).Magnitude();
    return xRegion.m_xAir.m_xMist.Lit( 0.85f ).WithAlpha(
        0.6f * Content_SmoothStep( fReach - Content_Region::HILLS_WIDTH + CLEAR_WIDTH, fReach, fOut ) );
}

Content_Material GetGroundMaterial( const Content_Region& xRegion, int iMap )
{
    const bool bSnow = !xRegion.m_xColours.m_bGrit;
    return { CONTENT_ENVIRONMENT_TEXTURES + "\\" + xRegion.m_szFolder + "\\ground" + std::to_string( iMap ) + ".dds",
             bSnow ? 0 : uint32_t( MIREO_MATERIAL_FLAG_DETAIL ),
             bSnow ? CONTENT_GAME_MATERIAL_SNOW : CONTENT_GAME_MATERIAL_EARTH };
}
}

Content_Colour Content_GetGroundColour( const Content_Region& xRegion, Mireo_Vector_2 xPlace )
{
    const Content_Colour xEarth = GetEarth( xRegion, xPlace ), xHaze = GetHaze( xRegion, xPlace );
    const Content_Colour xRock = GetRock( xRegion, xPlace );
    const Content_Colour xGround = Content_Mix( Content_Mix( GetGrowth( xRegion, xPlace ), xRock, xRock.a ), xEarth,
                                                Content_SmoothStep( 0.3f, 0.7f, xEarth.a ) );
    return Content_Mix( xGround, xHaze, xHaze.a ).WithAlpha( 1 );
}

std::vector<Content_Material> Content_GetLevelMaterials( const Content_Region& xRegion )
{
    std::vector<Content_Material> axMaterials = Content_GetSurfaceMaterials( xRegion.m_axChanges );
    for ( int i = 0; i <= xRegion.GetNumberOfSquares(); ++i )
        axMaterials.push_back( GetGroundMaterial( xRegion, i ) );
    axMaterials.push_back( { CONTENT_HALO_TEXTURE } );
    return axMaterials;
}

int Content_GetHaloTextureIndex( const Content_Region& xRegion )
{
    return CONTENT_SURFACE_GROUND + xRegion.GetNumberOfSquares() + 1;
}

void Content_WriteGroundMaps( Content_Output& xOutput, const Content_Land& xLand, const Content_Daylight& xDaylight )
{
    const Content_Region& xRegion = xLand.GetRegion();
    const Patterns xFine{ PaintPattern( PaintGrass ), PaintPattern( PaintEarth ), PaintPattern( PaintCobbles ),
                          PaintPattern( PaintRock ) };
    const Patterns xCoarse = xFine.Halved(), xFar = xCoarse.Halved().Halved();
    for ( int iMap = 0; iMap <= xRegion.GetNumberOfSquares(); ++iMap )
    {
        const Content_Rectangle xArea = xRegion.GetMapArea( iMap );
        const Content_Image xLight = SurveyLight( xArea, xLand, xDaylight );
        const bool bFar = iMap == xRegion.GetNumberOfSquares(), bFine = !bFar && xArea.GetDistance( { 0, 0 } ) < 0;
        Content_Image xMap = bFar    ? PaintMap( xRegion, xArea, GROUND_FAR_SIZE, xLight, xFar )
                             : bFine ? PaintMap( xRegion, xArea, 2 * xRegion.m_iMapSize, xLight, xFine )
                                     : PaintMap( xRegion, xArea, xRegion.m_iMapSize, xLight, xCoarse );
        if ( bFar )
        {
            const float fTexel = ( xArea.m_fRight - xArea.m_fLeft ) / GROUND_FAR_SIZE;
            xMap.Fill( [&]( float fX, float fY ) {
                return GetHaze( xRegion, { xArea.m_fLeft + fX * fTexel, xArea.m_fBottom + fY * fTexel } );
            } );
        }
        xOutput.WriteTexture( GetGroundMaterial( xRegion, iMap ).m_xTexture, xMap, CONTENT_TEXTURE_DXT1 );
    }
}
