/*
 * Paints the still screens of the menus and hands them to the output under fixed names. Full
 * posters pass through Content_Screens_Finish, which ages, narrows and encodes them; the overlays,
 * the loading bar and the sign skip that step and keep their own size and transparency. Three
 * public functions start the work, for the title, menu and mission screens. Their inner order
 * matters: a picture is copied or written before it is darkened for the next use, and a repeated
 * texture directly follows the one it repeats.
 */
#include "Posters/Content_Screens.h"

#include "Content_Output.h"
#include "Menus/Content_Palette.h"
#include "Posters/Content_Print.h"
#include "Posters/Content_Views.h"
#include "Toolkit/Content_Noise.h"

namespace
{
constexpr float SCREEN_MIDDLE = CONTENT_POSTER_WIDTH / 2;

// A part of the screen, in fractions of it, as the menus place their items.
struct Content_Area
{
    float m_fX, m_fY, m_fWidth, m_fHeight;

    // In texels, with a margin around it.
    Content_Shape GetShape( float fMargin = 0, float fCornerRadius = 0 ) const
    {
        // Margins are in texels, unlike the area itself, and grow it on all sides; a negative one
        // shrinks it.
        return Content_Shape().Rectangle( m_fX * CONTENT_POSTER_WIDTH - fMargin, m_fY * CONTENT_POSTER_HEIGHT - fMargin,
                                          ( m_fX + m_fWidth ) * CONTENT_POSTER_WIDTH + fMargin,
                                          ( m_fY + m_fHeight ) * CONTENT_POSTER_HEIGHT + fMargin, fCornerRadius );
    }
    Content_Shape GetBorder( float fMargin, float fWidth ) const
    {
        return GetShape( fMargin + fWidth ).Cut( GetShape( fMargin ) );
    }
};

// clang-format off
constexpr Content_Area AREA_MISSION_PREVIEW = { 0.252f, 0.205f, 0.496f, 0.496f };
constexpr Content_Area AREA_PROFILE_LIST =    { 0.080f, 0.250f, 0.235f, 0.500f };
constexpr Content_Area AREA_PROFILE_DETAILS = { 0.342f, 0.250f, 0.280f, 0.500f };
// Overlaps the list and the details, whose right side it shares (0.298 + 0.324 = 0.342 + 0.280),
// so it belongs on a page without them.
constexpr Content_Area AREA_PROFILE_SUMMARY = { 0.298f, 0.250f, 0.324f, 0.500f };
constexpr Content_Area AREA_PROFILE_PHOTO =   { 0.675f, 0.250f, 0.248f, 0.500f };
constexpr Content_Area AREA_SKIN_PHOTO =      { 0.518f, 0.173f, 0.313f, 0.628f };
constexpr Content_Area AREA_BRIEFING =        { 0.165f, 0.110f, 0.660f, 0.790f };
// Taken from a grid of 512. The f keeps the divisions from being done in integers, where 99 / 512
// is 0.
constexpr Content_Area AREA_MAP =             { 99 / 512.0f, 51.5f / 512, 186 / 512.0f, 248 / 512.0f };
constexpr Content_Area AREA_MAP_OBJECTIVES =  { 0.625f, 0.100f, 0.310f, 0.540f };
constexpr Content_Area AREA_MAP_NOTES =       { 0.070f, 0.710f, 0.905f, 0.165f };

// A place has a preview in the menus, and a picture for each of its levels while that is loaded.
constexpr struct
{
    const Content_View& m_xView;
    const char* m_szPreview;
    // Names left out are null and get skipped. Fill the first before the second, because the
    // second repeats the texture written for the first.
    std::array<const char*, 2> m_aszLoading;
} s_axPlaceScreens[] =
{
    { CONTENT_VIEW_VILLAGE, "level01", { "level01a" } },
    { CONTENT_VIEW_SAWMILL, "level02", { "level02b", "level02a" } },
    { CONTENT_VIEW_PASS,    "level08", { "level02e", "level08c" } },
    { CONTENT_VIEW_PROVING, "level00", {} },
};

// The menus load these too, though no level here belongs to them.
constexpr const char* s_aszSparePreviews[] = { "level03", "level04", "level05", "level06", "level07" };
// clang-format on
}

static std::vector<uint8_t> Content_Screens_Finish( Content_Image xPoster, Content_TextureFormat eFormat = CONTENT_TEXTURE_DXT1 )
{
    // Ageing comes first, while the picture still has the texels it was painted in. The width is
    // then squeezed to 4:3 with nothing cut off: from 1184 to 1024 at a height of 768, and from
    // 592 to 512 for a halved one.
    Content_AgePoster( xPoster );
    const int iHeight = xPoster.GetHeight();
    return Content_EncodeDds( xPoster.Resized( iHeight * 4 / 3, iHeight ), eFormat, CONTENT_MIPS_NONE );
}

static Content_Image Content_Screens_PaintLegal()
{
    Content_Image xPoster( CONTENT_POSTER_WIDTH, CONTENT_POSTER_HEIGHT, CONTENT_INK );
    xPoster.Glow( { SCREEN_MIDDLE, 300 }, 520, Content_Rgb( 0x2A4058, 0.5f ) );
    Content_PrintTitle( xPoster, { SCREEN_MIDDLE, 300 }, 58 );
    Content_PrintLine( xPoster, u"The valley, its people and its war are invented.", { SCREEN_MIDDLE, 410 }, 22, 0.85f );
    Content_PrintLine( xPoster, u"Any likeness to real places or persons is chance.", { SCREEN_MIDDLE, 444 }, 22, 0.85f );
    Content_PrintLine( xPoster, u"This program uses SDL and the libraries of FFmpeg.", { SCREEN_MIDDLE, 660 }, 16, 0.5f );
    Content_PrintLine( xPoster, u"Lettering from the DejaVu fonts, after Bitstream Vera, © 2003 Bitstream, Inc.",
                       { SCREEN_MIDDLE, 686 }, 16, 0.5f );
    return xPoster;
}

static Content_Image Content_Screens_PaintTitle()
{
    Content_Image xPoster = Content_PaintLandscape( CONTENT_VIEW_TITLE );
    Content_PrintTitle( xPoster, { SCREEN_MIDDLE, 160 }, 98 );
    Content_PrintHeading( xPoster, u"ONE VALLEY · ONE BREATH", { SCREEN_MIDDLE, 246 }, 17 );
    return xPoster;
}

static Content_Image Content_Screens_PaintMainMenu()
{
    Content_Image xPoster = Content_PaintLandscape( CONTENT_VIEW_MAIN_MENU );
    xPoster.Fill(
        []( float fX, float ) { return CONTENT_INK.WithAlpha( 0.62f * Content_SmoothStep( 740, 300, fX ) ); } ); // buttons
    Content_PrintTitle( xPoster, { 853, 150 }, 54 );
    return xPoster;
}

// The program draws the upper 168 rows, and on them the bar and its number.
static Content_Image Content_Screens_PaintLoadBar()
{
    const auto fnAroundBar = []( float fMargin ) {
        return Content_Shape().Rectangle( 77 - fMargin, 65 - fMargin, 486 + fMargin, 97 + fMargin );
    };
    Content_Image xFrame( 512, 512, CONTENT_INK.WithAlpha( 0 ) );
    xFrame.Fill( fnAroundBar( 8 ), Content_Grey( 0, 0.85f ) );
    // The upright line is added after the cut, which would otherwise remove it. Its rows 61 to 101
    // are those of the bar with a margin of 4, so it meets the frame at both ends.
    xFrame.Fill( fnAroundBar( 5 ).Cut( fnAroundBar( 4 ) ).Rectangle( 441, 61, 442, 101 ), CONTENT_BRASS );
    return xFrame;
}

// A globe, for the pages of the online service.
static Content_Image Content_Screens_PaintOnlineSign()
{
    // Cut takes away from what was added before it, so the bars of the next line, added later,
    // stay whole inside the globe.
    Content_Shape xGlobe = Content_Shape().Ring( {}, 50, 5 ).Ellipse( {}, 26, 50 ).Cut( Content_Shape().Ellipse( {}, 22, 48 ) );
    xGlobe.Rectangle( -1.5f, -50, 1.5f, 50 ).Rectangle( -46, -20, 46, -17 ).Rectangle( -46, 17, 46, 20 );
    Content_Image xSign( 128, 128, CONTENT_BRASS.WithAlpha( 0 ) );
    xSign.Fill( xGlobe.Move( { 64, 64 } ), CONTENT_BRASS );
    return xSign;
}

void Content_WriteTitleScreens( Content_Output& xOutput )
{
    xOutput.WriteTexture( "\\splash\\legal", Content_Screens_Finish( Content_Screens_PaintLegal() ) );
    xOutput.WriteTexture( "\\splash\\frontscr", Content_Screens_Finish( Content_Screens_PaintTitle() ) );
    xOutput.WriteTexture( "\\splash\\frontsc2", Content_Screens_Finish( Content_Screens_PaintMainMenu() ) );
    xOutput.WriteTexture( "\\splash\\Loadbar", Content_Screens_PaintLoadBar(), CONTENT_TEXTURE_DXT5, CONTENT_MIPS_NONE );
    xOutput.WriteTexture( "\\frontend\\gamespy", Content_Screens_PaintOnlineSign(), CONTENT_TEXTURE_ARGB );
}

// The menus write on it in dark ink.
static void Content_Screens_LayPaper( Content_Image& xPoster, const Content_Area& xArea, float fMargin )
{
    for ( const float fSpread : { 2.0f, 5.0f, 9.0f } )
    {
        // Three shadows of 0.2 overlap next to the paper and make about 0.49 together (1 - 0.8 *
        // 0.8 * 0.8), thinning outwards. The hole cut in them moves along by 2 and 4, which stays
        // hidden under the paper's margin of 11.
        xPoster.Fill( xArea.GetShape( fMargin + fSpread, fSpread ).Cut( xArea.GetShape() ).Move( { 2, 4 } ),
                      Content_Grey( 0, 0.2f ) );
    }
    xPoster.Fill( xArea.GetShape( fMargin, 2 ), []( float fX, float fY ) {
        const float fStain = Content_SmoothStep( 0.3f, 1, Content_Noise{}.Fractal( fX / 110, fY / 110, 3 ) );
        return Content_Mix( CONTENT_PAPER, CONTENT_BRASS, 0.16f * fStain );
    } );
}

static void Content_Screens_LayCard( Content_Image& xPoster, const Content_Area& xArea )
{
    Content_Screens_LayPaper( xPoster, xArea, 11 );
    xPoster.Fill( xArea.GetBorder( 5, 1 ), CONTENT_INK.WithAlpha( 0.3f ) );
}

// The program stands a character before it.
static void Content_Screens_LayPhoto( Content_Image& xPoster, const Content_Area& xArea )
{
    Content_Screens_LayPaper( xPoster, xArea, 11 );
    xPoster.Fill( xArea.GetShape(), [&]( float fX, float fY ) {
        // Measured in fractions of the area, from a point in the middle and 35% down. The backdrop
        // is lightest there and evenly dark from 0.8 on.
        const Mireo_Vector_2 xFromHead{ ( fX / CONTENT_POSTER_WIDTH - xArea.m_fX ) / xArea.m_fWidth - 0.5f,
                                        ( fY / CONTENT_POSTER_HEIGHT - xArea.m_fY ) / xArea.m_fHeight - 0.35f };
        return Content_Mix( Content_Rgb( 0x7C7A6A ), Content_Rgb( 0x232A2C ),
                            Content_SmoothStep( 0, 0.8f, xFromHead.Magnitude() ) );
    } );
}

// Lies over the character; its foot is dark for the caption.
static Content_Image Content_Screens_PaintPhotoShade()
{
    constexpr float SIZE = 128;
    Content_Image xShade( SIZE, SIZE );
    xShade.Change( []( float fX, float fY, Content_Colour ) {
        const float fFromEdge = std::min( { fX, fY, SIZE - fX, SIZE - fY } );
        // The larger of the two is taken, not the sum, so the lower corners get no darker than
        // 0.7.
        return CONTENT_INK.WithAlpha(
            std::max( 0.35f * Content_SmoothStep( 10, 0, fFromEdge ), 0.7f * Content_SmoothStep( 96, SIZE, fY ) ) );
    } );
    return xShade;
}

// Lies over the scene behind the menus. The middle is where it shows most.
static Content_Image Content_Screens_PaintShade()
{
    constexpr float SIZE = 256;
    Content_Image xShade( SIZE, SIZE );
    xShade.Change( []( float fX, float fY, Content_Colour ) {
        // Runs from -1 to 1 both ways, so a corner is 1.41 from the middle. Opacity is 0.1 up to a
        // distance of 0.4, about 0.36 at the middle of an edge and 0.5 in the corners.
        const Mireo_Vector_2 xFromMiddle = Mireo_Vector_2{ fX, fY } / ( SIZE / 2 ) - Mireo_Vector_2{ 1, 1 };
        return CONTENT_INK.WithAlpha( 0.1f + 0.4f * Content_SmoothStep( 0.4f, 1.4f, xFromMiddle.Magnitude() ) );
    } );
    return xShade;
}

static void Content_Screens_PaintMissionPage( Content_Image& xPoster )
{
    xPoster.Fill( AREA_MISSION_PREVIEW.GetShape( 7 ), CONTENT_INK );
    xPoster.Fill( AREA_MISSION_PREVIEW.GetBorder( 4, 1.5f ), CONTENT_BRASS );
}

static void Content_Screens_PaintProfilesPage( Content_Image& xPoster )
{
    Content_Screens_LayCard( xPoster, AREA_PROFILE_LIST );
    Content_Screens_LayCard( xPoster, AREA_PROFILE_DETAILS );
    Content_Screens_LayPhoto( xPoster, AREA_PROFILE_PHOTO );
}

static void Content_Screens_PaintProfilePage( Content_Image& xPoster )
{
    Content_Screens_LayCard( xPoster, AREA_PROFILE_SUMMARY );
    Content_Screens_LayPhoto( xPoster, AREA_PROFILE_PHOTO );
}

static void Content_Screens_PaintSkinPage( Content_Image& xPoster )
{
    Content_Screens_LayPhoto( xPoster, AREA_SKIN_PHOTO );
}

static void Content_Screens_PaintBriefingPage( Content_Image& xPoster )
{
    Content_Screens_LayCard( xPoster, AREA_BRIEFING );
    // The lettering gets a sheet of its own because Content_PrintHeading has a fixed pale colour.
    // Change then swaps the colour of the whole sheet for rust and keeps only the alpha, which
    // carries the shapes.
    Content_Image xLetterhead( 400, 60, CONTENT_INK.WithAlpha( 0 ) );
    Content_PrintHeading( xLetterhead, u"ORDERS", { 200, 36 }, 24 );
    xLetterhead.Fill( Content_Shape().Rectangle( 0, 52, 400, 54 ).Rectangle( 0, 56, 400, 57 ), CONTENT_INK );
    xLetterhead.Change(
        []( float, float, const Content_Colour& xColour ) { return CONTENT_RUST.Lit( 0.6f ).WithAlpha( xColour.a ); } );
    const float fMiddle = ( AREA_BRIEFING.m_fX + AREA_BRIEFING.m_fWidth / 2 ) * CONTENT_POSTER_WIDTH;
    // The sheet is 400 wide with its heading centred at 200, so half of that is taken off: 586 -
    // 200 = 386.
    xPoster.Draw( xLetterhead, int( fMiddle ) - 200, 96, 0.85f );
}

// Drawn over the map, which shows through a hole.
static void Content_Screens_PaintMapPage( Content_Image& xPoster )
{
    Content_Screens_LayCard( xPoster, AREA_MAP );
    Content_Screens_LayCard( xPoster, AREA_MAP_OBJECTIVES );
    Content_Screens_LayCard( xPoster, AREA_MAP_NOTES );
    // Comes last, or a card would fill the hole again. The hole is one texel smaller than the area
    // on each side, so the paper overlaps its edge.
    xPoster.Erase( AREA_MAP.GetShape( -1 ) );
}

void Content_WriteMenuScreens( Content_Output& xOutput )
{
    Content_Image xBackdrop = Content_PaintLandscape( CONTENT_VIEW_BACKDROP );
    // Holds the backdrop by reference and copies it at each call, so a page shows it as it is at
    // that moment.
    const auto fnPage = [&]( void ( *pfnPaint )( Content_Image& ), Content_TextureFormat eFormat = CONTENT_TEXTURE_DXT1 ) {
        Content_Image xPoster = xBackdrop;
        pfnPaint( xPoster );
        return Content_Screens_Finish( std::move( xPoster ), eFormat );
    };
    xOutput.WriteTexture( "\\splash\\backscr", fnPage( []( Content_Image& x ) { Content_PrintTitle( x, { 647, 290 }, 64 ); } ) );

    // Changes the backdrop for all the pages that follow. The title page above has to be written
    // before this to keep the brighter one.
    xBackdrop.Fill( []( float, float ) { return CONTENT_INK.WithAlpha( 0.3f ); } ); // grey texts stand on it without a panel
    xOutput.WriteTexture( "\\splash\\oldmenu1", Content_Screens_Finish( xBackdrop ) );
    xOutput.WriteTexture( "\\splash\\Menu1", Content_Screens_PaintShade(), CONTENT_TEXTURE_DXT5, CONTENT_MIPS_NONE );
    xOutput.WriteTexture( "\\splash\\Menu25", fnPage( Content_Screens_PaintMissionPage ) );
    xOutput.WriteTexture( "\\splash\\profsel", fnPage( Content_Screens_PaintProfilesPage ) );
    xOutput.WriteTexture( "\\splash\\profedit", fnPage( Content_Screens_PaintProfilePage ) );
    xOutput.WriteTexture( "\\splash\\profskin", fnPage( Content_Screens_PaintSkinPage ) );
    xOutput.WriteTexture( "\\splash\\profover", Content_Screens_PaintPhotoShade(), CONTENT_TEXTURE_ARGB );
    xOutput.WriteTexture( "\\frontend\\Briefing", fnPage( Content_Screens_PaintBriefingPage ) );
    // The hole for the map needs an alpha channel, hence DXT5 instead of the default.
    xOutput.WriteTexture( "\\frontend\\Intel", fnPage( Content_Screens_PaintMapPage, CONTENT_TEXTURE_DXT5 ) );
}

// A view without its colours.
static Content_Image Content_Screens_PaintSecret( Content_Image xPreview )
{
    // Green alone stands for the brightness, and at most 60% steel is mixed into the ink.
    xPreview.Change(
        []( float, float, const Content_Colour& x ) { return Content_Mix( CONTENT_INK, CONTENT_STEEL, x.g * 0.6f ); } );
    // The preview is half the poster's size, so its middle is at half of SCREEN_MIDDLE: 592 / 2 =
    // 296.
    Content_PrintLine( xPreview, u"?", { SCREEN_MIDDLE / 2, 250 }, 170, 0.8f );
    return xPreview;
}

void Content_WriteMissionScreens( Content_Output& xOutput )
{
    const std::string xPreviews = "\\splash\\levels\\", xLoading = "\\splash\\loading\\";
    for ( const auto& [xView, szPreview, aszLoading] : s_axPlaceScreens )
    {
        Content_Image xPoster = Content_PaintLandscape( xView );
        // The preview is taken before the lower part is darkened for the name, which only the
        // loading picture gets.
        xOutput.WriteTexture( xPreviews + szPreview, Content_Screens_Finish( xPoster.Halved() ) );
        xPoster.Fill(
            []( float, float fY ) { return CONTENT_INK.WithAlpha( 0.55f * Content_SmoothStep( 490, 640, fY ) ); } ); // name
        if ( aszLoading[0] )
            xOutput.WriteTexture( xLoading + aszLoading[0], Content_Screens_Finish( std::move( xPoster ) ) );
        // RepeatTexture gets a name but no picture: it relies on the WriteTexture just before it.
        if ( aszLoading[1] )
            xOutput.RepeatTexture( xLoading + aszLoading[1] );
    }

    Content_Image xSecret = Content_Screens_PaintSecret( Content_PaintLandscape( CONTENT_VIEW_BACKDROP ).Halved() );
    xOutput.WriteTexture( xPreviews + "secret", Content_Screens_Finish( std::move( xSecret ) ) );
    // The spare previews repeat the secret one, so nothing else may be written in between.
    for ( const char* szSpare : s_aszSparePreviews )
        xOutput.RepeatTexture( xPreviews + szSpare );
}
