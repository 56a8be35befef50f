/*
 * Paints what is seen through each rifle scope and through the binoculars, with a blur mask for
 * each. The lens is described by a function that gives a place's signed distance from the edge of
 * the glass, negative inside; the picture and the mask are both computed from it, so they agree on
 * where the glass ends. Rifle pictures also carry cells for the wind above the view, and one of
 * them a heart panel.
 */
#include "Hud/Content_Hud.h"

#include "Content_Output.h"
#include "Hud/Content_Signs.h"
#include "Toolkit/Content_Typeface.h"

namespace
{
using Shape = Content_Shape;
using Sheets = Tovak_HUD_Sheets;

// Places are pixels of a screen of 1024 x 768, from its middle.
constexpr float OPTICS_WIDTH = 1024, OPTICS_HEIGHT = 768;
constexpr int OPTICS_SIZE = 2048, OPTICS_SPLIT_SIZE = 1024, OPTICS_MASK_SIZE = 128; // texels across
constexpr float OPTICS_TUBE_WIDTH = 24;
constexpr Content_Colour OPTICS_SURROUND = CONTENT_INK.WithAlpha( 0.86f ); // what the other eye sees
constexpr Mireo_Vector_2 OPTICS_BINOCULAR_LENS = { 175, 0 };
constexpr float OPTICS_BINOCULAR_RADIUS = 300;
}

// By the distance outwards from the lens's edge. The light is 1 where the tube faces the sky.
static Content_Colour Content_Optics_Tube( float fOutside, float fLight, float fTexel )
{
    constexpr float SHADOW_WIDTH = 34;
    // Needed as well as quick: further in, fShade would fall below 0 and its cube would make the
    // alpha negative.
    if ( fOutside < -SHADOW_WIDTH )
    {
        return CONTENT_INK.WithAlpha( 0 );
    }
    if ( fOutside > OPTICS_TUBE_WIDTH + fTexel )
    {
        return OPTICS_SURROUND;
    }

    // A soft step one texel wide: 0.5 on the edge itself, 0 half a texel before it and 1 half a
    // texel after.
    const auto fnBeyond = [&]( float fEdge ) { return Content_Saturate( ( fOutside - fEdge ) / fTexel + 0.5f ); };
    // Rises from 0 at 34 inside the glass to 1 at its edge. The cube keeps the shadow near the
    // rim: halfway, at -17, the alpha is 0.7 * 0.125 = 0.09.
    const float fShade = 1 + std::min( fOutside, 0.0f ) / SHADOW_WIDTH;
    const float fBulge = std::max( std::sin( Mireo_Maths::Pi * fOutside / OPTICS_TUBE_WIDTH ), 0.0f );
    Content_Colour xColour = CONTENT_INK.WithAlpha( 0.7f * fShade * fShade * fShade );
    xColour = Content_Mix( xColour, CONTENT_INK.Lit( 0.7f + 2.2f * fLight * fBulge ), fnBeyond( 0 ) );
    // The difference of two steps is 1 only between them, which makes a brass line from 4 to 6
    // outside the glass.
    xColour = Content_Mix( xColour, CONTENT_BRASS.Lit( 0.4f + 0.45f * fLight ), fnBeyond( 4 ) - fnBeyond( 6 ) );
    return Content_Mix( xColour, OPTICS_SURROUND, fnBeyond( OPTICS_TUBE_WIDTH ) );
}

// The picture shows fHeight of the screen, about its middle. fnOutside gives a place's distance from the glass.
static Content_Image Content_Optics_PaintView( int iWidth, int iHeight, float fHeight, auto fnOutside )
{
    const float fTexelX = OPTICS_WIDTH / float( iWidth ), fTexelY = fHeight / float( iHeight );
    Content_Image xView( iWidth, iHeight );
    xView.Change( [&]( float fX, float fY, Content_Colour ) {
        const Mireo_Vector_2 xPlace = { fX * fTexelX - OPTICS_WIDTH / 2, fY * fTexelY - fHeight / 2 };
        // The light falls from 1.2 at the top of the screen to -0.2 at the bottom. It isn't
        // clamped, but the brightnesses made from it stay above 0: at the least 0.7 - 2.2 * 0.2 =
        // 0.26 for the tube.
        return Content_Optics_Tube( fnOutside( xPlace ), 0.5f - xPlace.y / OPTICS_HEIGHT * 1.4f, fTexelY );
    } );
    return xView;
}

// White stays sharp.
static void Content_Optics_WriteMask( Content_Output& xOutput, const char* szName, auto fnOutside )
{
    Content_Image xMask( OPTICS_MASK_SIZE, OPTICS_MASK_SIZE );
    xMask.Change( [&]( float fX, float fY, Content_Colour ) {
        // The mask covers the whole screen in 128 texels, so each stands for 8 x 6 pixels. It is
        // white up to the edge of the glass, half grey 12 beyond it and black from 24 on.
        const Mireo_Vector_2 xPlace = { ( fX / OPTICS_MASK_SIZE - 0.5f ) * OPTICS_WIDTH,
                                        ( fY / OPTICS_MASK_SIZE - 0.5f ) * OPTICS_HEIGHT };
        return Content_Grey( Content_SmoothStep( OPTICS_TUBE_WIDTH, 0, fnOutside( xPlace ) ) );
    } );
    xOutput.WriteTexture( szName, xMask, CONTENT_TEXTURE_ARGB, CONTENT_MIPS_NONE );
}

// From a shape about the origin, in texels of a picture 1024 wide.
static Shape Content_Optics_InCell( const Content_Image& xImage, const Tovak_HUD_Rect& xRegion, Shape xShape )
{
    const float fWidth = float( xImage.GetWidth() ), fHeight = float( xImage.GetHeight() );
    // Both directions scale by the width, so shapes keep their proportions in the split picture,
    // which is half as high as it is wide. At 2048 texels they double.
    return xShape.Scale( fWidth / OPTICS_WIDTH )
        .Move( { ( xRegion.x + xRegion.w / 2 ) * fWidth, ( xRegion.y + xRegion.h / 2 ) * fHeight } );
}

// A scale that lights up from its middle towards the drift; and the drift as a number.
static void Content_Optics_PaintWindCells( Content_Image& xImage, bool bSplit )
{
    constexpr int STILL = Sheets::LAST_WIND_FRAME / 2;
    constexpr float STEP = 7;
    const Content_Typeface xFace( CONTENT_FACE_SANS_BOLD );
    for ( int iFrame = 0; iFrame <= Sheets::LAST_WIND_FRAME; ++iFrame )
    {
        const Tovak_HUD_Rect xScale = Sheets::GetWindDirection( iFrame, bSplit );
        for ( int iStep = -STILL; iStep <= STILL; ++iStep )
        {
            // A mark is lit if it lies on the side of the drift and no further out than it. With a
            // drift of -2, marks -1 and -2 light up. The middle mark gives a product of 0 and is
            // painted solid by the alpha below.
            const bool bLit = iStep * ( iFrame - STILL ) > 0 && std::abs( iStep ) <= std::abs( iFrame - STILL );
            Shape xMark = iStep == 0 ? Shape().Rectangle( -1, -7, 1, 7 )
                                     : Shape().Stroke( { { -1.5f, -4.5f }, { 1.5f, 0 }, { -1.5f, 4.5f } }, 2.2f );
            // The arrowheads are drawn pointing right; those left of the middle are mirrored
            // before they are moved.
            xMark.Scale( iStep < 0 ? -1.0f : 1.0f, 1 ).Move( { float( iStep ) * STEP, 0 } );
            xImage.Fill( Content_Optics_InCell( xImage, xScale, xMark ),
                         bLit ? CONTENT_LAMPLIGHT : CONTENT_PAPER.WithAlpha( iStep == 0 ? 1 : 0.25f ) );
        }

        if ( iFrame % 2 == 0 ) // there are no odd ones
        {
            // Frame 6 gives the digit 3. One character is enough only while the frames stay below
            // 20.
            const char16_t cDigit = char16_t( u'0' + iFrame / 2 );
            const Tovak_HUD_Rect xNumber = Sheets::GetWindStrength( iFrame, bSplit );
            xImage.Fill( Content_Optics_InCell( xImage, xNumber, Shape().Ring( {}, 11.5f, 1.3f ) ), CONTENT_BRASS );
            xImage.Fill(
                Content_Optics_InCell( xImage, xNumber, xFace.WriteCentred( { &cDigit, 1 }, { 17 } ).Move( { 0, 6.2f } ) ),
                CONTENT_PAPER );
        }
    }
}

// The view is its lower three quarters; a split screen shows the middle half of what the whole screen would.
static Content_Image Content_Optics_PaintRifle( int iRifle, bool bSplit, auto fnOutside )
{
    constexpr int BLEED = 16; // rows by which the view goes on upwards, for filtering
    const int iWidth = bSplit ? OPTICS_SPLIT_SIZE : OPTICS_SIZE, iHeight = bSplit ? iWidth / 2 : iWidth;
    // The whole screen gives 2048 x 1536 texels for 1024 x 768 pixels. The split one gives 1024 x
    // 384 for 1024 x 384, so its texels are twice as large, but still square.
    Content_Image xView =
        Content_Optics_PaintView( iWidth, iHeight * 3 / 4, bSplit ? OPTICS_HEIGHT / 2 : OPTICS_HEIGHT, fnOutside );
    // Painted before the view is pasted, because HEART_FRAME is taken as shares of the view and
    // not of the finished picture.
    if ( iRifle == Sheets::RIFLE_WITH_HEART_FRAME && !bSplit )
    {
        const Tovak_HUD_Rect& xFrame = Sheets::HEART_FRAME;
        const float fWidth = float( xView.GetWidth() ), fHeight = float( xView.GetHeight() );
        Content_PaintHeartPanel( xView, { xFrame.x * fWidth, xFrame.y * fHeight, xFrame.w * fWidth, xFrame.h * fHeight } );
    }

    Content_Image xImage( iWidth, iHeight, CONTENT_INK.WithAlpha( 0 ) );
    // The view's first 16 rows are repeated just above it, at rows 496 to 511 of the large
    // picture, so filtering at the seam meets similar colours and not clear ink.
    xImage.Paste( xView.Cropped( 0, 0, iWidth, BLEED ), 0, iHeight / 4 - BLEED );
    xImage.Paste( xView, 0, iHeight / 4 );
    Content_Optics_PaintWindCells( xImage, bSplit );
    return xImage;
}

void Content_WriteOptics( Content_Output& xOutput )
{
    for ( int iRifle = 0; iRifle < std::ssize( Sheets::RIFLES ); ++iRifle )
    {
        // Lenses and rifles are matched by index. The lens is a share of the screen, and the
        // subtracted half moves its centre to coordinates from the middle. The radius comes from
        // the height alone, so the glass is round whatever the width says.
        const Tovak_HUD_Rect& xLens = Sheets::LENSES[iRifle];
        const Mireo_Vector_2 xCentre = { ( xLens.x + xLens.w / 2 - 0.5f ) * OPTICS_WIDTH,
                                         ( xLens.y + xLens.h / 2 - 0.5f ) * OPTICS_HEIGHT };
        const auto fnOutside = [&]( Mireo_Vector_2 xPlace ) {
            return ( xPlace - xCentre ).Magnitude() - xLens.h * OPTICS_HEIGHT / 2;
        };

        const Tovak_HUD_RifleFiles& xFiles = Sheets::RIFLES[iRifle];
        xOutput.WriteTexture( xFiles.m_szPicture, Content_Optics_PaintRifle( iRifle, false, fnOutside ), CONTENT_TEXTURE_DXT5 );
        xOutput.WriteTexture( xFiles.m_szSplitScreenPicture, Content_Optics_PaintRifle( iRifle, true, fnOutside ),
                              CONTENT_TEXTURE_DXT5 );
        Content_Optics_WriteMask( xOutput, xFiles.m_szBlurMask, fnOutside );
    }

    const auto fnOutside = []( Mireo_Vector_2 xPlace ) {
        // Taking x without its sign folds the left half onto the right, so one circle stands for
        // both. They overlap, as 175 is less than 300, and form a single opening that reaches 475
        // to each side; the tube then ends at 499, within the screen's 512.
        return ( Mireo_Vector_2{ std::abs( xPlace.x ), xPlace.y } - OPTICS_BINOCULAR_LENS ).Magnitude() - OPTICS_BINOCULAR_RADIUS;
    };
    xOutput.WriteTexture( Sheets::FILES[TOVAK_SHEET_BINOCULARS],
                          Content_Optics_PaintView( OPTICS_SIZE, OPTICS_SIZE, OPTICS_HEIGHT, fnOutside ), CONTENT_TEXTURE_DXT5 );
    Content_Optics_WriteMask( xOutput, Sheets::FILES[TOVAK_SHEET_BINOCULAR_MASK], fnOutside );
}
