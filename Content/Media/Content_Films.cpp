#include "Media/Content_Films.h"

#include "Content_Output.h"
#include "Media/Content_MovieWriter.h"
#include "Menus/Content_Palette.h"
#include "Posters/Content_Print.h"
#include "Posters/Content_Views.h"
#include "Sounds/Content_Score.h"

namespace
{
constexpr int FILM_WIDTH = 640, FILM_HEIGHT = 480;
constexpr float FILM_MIDDLE = FILM_WIDTH / 2;
constexpr int FILM_VIEW_TOP = 56, FILM_VIEW_HEIGHT = 340; // of a landscape, between black bars
constexpr float FILM_FADE_SECONDS = 0.5f;

// What one shot shows. Where it has a view, that drifts by a pixel a frame.
struct Content_Shot
{
    Content_Image m_xCard{ FILM_WIDTH, FILM_HEIGHT, Content_Grey( 0 ) };
    std::optional<Content_Image> m_xView;
};

struct Content_Lesson
{
    std::u16string_view m_wszKeys, m_wszUse;
};
}

static void Content_Films_Expose( const Content_Shot& xShot, int iFrame, float fLight, std::span<uint32_t> auPixels )
{
    for ( int iY = 0; iY < FILM_HEIGHT; ++iY )
    {
        const bool bView = xShot.m_xView && iY >= FILM_VIEW_TOP && iY < FILM_VIEW_TOP + FILM_VIEW_HEIGHT;
        const Content_Colour* pxRow = bView ? &xShot.m_xView->At( iFrame, iY - FILM_VIEW_TOP ) : &xShot.m_xCard.At( 0, iY );
        std::transform( pxRow, pxRow + FILM_WIDTH, &auPixels[size_t( iY ) * FILM_WIDTH],
                        [=]( const Content_Colour& xColour ) { return Content_ToArgb( xColour * fLight ); } );
    }
}

static std::vector<uint8_t> Content_Films_Shoot( std::span<const Content_Shot> axShots, int iFramesPerShot, int iFramesPerSecond,
                                                 const Content_Score& xScore )
{
    Content_Film xFilm;
    xFilm.m_iWidth = FILM_WIDTH;
    xFilm.m_iHeight = FILM_HEIGHT;
    xFilm.m_iFramesPerSecond = iFramesPerSecond;
    xFilm.m_iFrames = int( axShots.size() ) * iFramesPerShot;
    float fLastLight = 0;
    xFilm.m_fnPaint = [&]( int iFrame, std::span<uint32_t> auPixels ) {
        const int iInShot = iFrame % iFramesPerShot;
        const float fFromCut = float( std::min( iInShot + 1, iFramesPerShot - iInShot ) ) / float( iFramesPerSecond );
        const float fLight = Content_SmoothStep( 0, FILM_FADE_SECONDS, fFromCut );
        const Content_Shot& xShot = axShots[iFrame / iFramesPerShot];
        if ( std::exchange( fLastLight, fLight ) != fLight || iInShot == 0 || xShot.m_xView )
        {
            Content_Films_Expose( xShot, iInShot, fLight, auPixels );
        }
    };

    // The music goes out with the last picture.
    constexpr size_t SAMPLES_PER_SECOND = 2 * Content_MovieWriter::SAMPLE_RATE;
    std::vector<int16_t> asSound = xScore.Play();
    asSound.resize( SAMPLES_PER_SECOND * xFilm.m_iFrames / iFramesPerSecond );
    for ( size_t u = 0; u < SAMPLES_PER_SECOND; ++u )
    {
        int16_t& sSample = asSound[asSound.size() - 1 - u];
        sSample = int16_t( float( sSample ) * float( u ) / SAMPLES_PER_SECOND );
    }
    xFilm.m_asSound = asSound;
    return Content_MovieWriter::EncodeAvi( xFilm );
}

// A lantern flame in a ring whose tail makes it a Q.
static Content_Shot Content_Films_MakeMark()
{
    constexpr Mireo_Vector_2 CENTRE{ FILM_MIDDLE, 205 };
    Content_Shot xShot;
    xShot.m_xCard.Glow( CENTRE, 190, Content_Rgb( 0xFF8A30, 0.4f ) );
    xShot.m_xCard.Fill( Content_Shape().Ring( {}, 52, 7 ).Taper( { 28, 30 }, { 64, 64 }, 10, 2 ).Move( CENTRE ), CONTENT_BRASS );
    xShot.m_xCard.Fill( Content_Shape()
                            .Blob( { { 4, -46 }, { 6, -12 }, { 19, 10 }, { 8, 27 }, { -10, 27 }, { -18, 8 }, { -5, -14 } } )
                            .Move( CENTRE ),
                        [&]( float, float fY ) {
                            return Content_Mix( CONTENT_LAMPLIGHT, CONTENT_PAPER, Content_SmoothStep( -15, 25, fY - CENTRE.y ) );
                        } );
    Content_PrintHeading( xShot.m_xCard, u"QUORL", { FILM_MIDDLE, 320 }, 32 );
    return xShot;
}

static Content_Shot Content_Films_MakeScene( const Content_View& xView, int iLeft, std::u16string_view wszCaption )
{
    constexpr int TOP = 250;
    Content_Shot xShot;
    xShot.m_xView = Content_PaintLandscape( xView ).Cropped( iLeft, TOP, CONTENT_POSTER_WIDTH - iLeft, FILM_VIEW_HEIGHT );
    Content_PrintLine( xShot.m_xCard, wszCaption, { FILM_MIDDLE, 442 }, 21 );
    return xShot;
}

static Content_Shot Content_Films_MakeLesson( std::u16string_view wszHeading, std::initializer_list<Content_Lesson> axLessons,
                                              std::initializer_list<std::u16string_view> awszAdvice )
{
    Content_Shot xShot;
    Content_Image& xCard = xShot.m_xCard;
    xCard.Glow( { FILM_MIDDLE, 220 }, 620, Content_Rgb( 0x2A4058, 0.7f ) );
    Content_PrintHeading( xCard, wszHeading, { FILM_MIDDLE, 84 }, 26 );
    float fY = 156;
    for ( const Content_Lesson& xLesson : axLessons )
    {
        const auto fnKey = [&]( float fMargin ) {
            return Content_Shape().Rectangle( 110 - fMargin, fY - 24 - fMargin, 290 + fMargin, fY + 11 + fMargin, 6 + fMargin );
        };
        xCard.Fill( fnKey( 1.5f ), CONTENT_BRASS );
        xCard.Fill( fnKey( 0 ), CONTENT_INK );
        Content_PrintLine( xCard, xLesson.m_wszKeys, { 200, fY }, 19 );
        Content_PrintLine( xCard, xLesson.m_wszUse, { 430, fY }, 21 );
        fY += 52;
    }
    fY = 420 - 24 * float( awszAdvice.size() - 1 );
    for ( const std::u16string_view wszLine : awszAdvice )
    {
        Content_PrintLine( xCard, wszLine, { FILM_MIDDLE, fY }, 18, 0.8f );
        fY += 24;
    }
    Content_PrintLine( xCard, u"These are the keys of a US keyboard; the options show yours. Any key skips this.",
                       { FILM_MIDDLE, 452 }, 14, 0.45f );
    return xShot;
}

static std::vector<uint8_t> Content_Films_ShootMark()
{
    return Content_Films_Shoot( std::array{ Content_Films_MakeMark() }, 24, 12, { 150, "D2,A2,D3,A3", "0123....", ".", "" } );
}

static std::vector<uint8_t> Content_Films_ShootOpening()
{
    const Content_Shot axShots[] = {
        Content_Films_MakeScene( CONTENT_VIEW_PASS, 157, u"In the autumn the war came over the pass." ),
        Content_Films_MakeScene( CONTENT_VIEW_VILLAGE, 370, u"In the spring one man came home." ),
    };
    return Content_Films_Shoot( axShots, 42, 12, { 72, "D2,A2,D3,F3 Bb1,Bb2,D3,F3", "0123.2.1", "X.......", "A4:2 D5 E5 F5:4" } );
}

static std::vector<uint8_t> Content_Films_ShootLessons()
{
    const Content_Shot axShots[] = {
        Content_Films_MakeLesson( u"MOVE",
                                  { { u"W  A  S  D", u"Run; wheel: how fast" },
                                    { u"Mouse", u"Look around" },
                                    { u"Z", u"Crouch; hold: lie down" },
                                    { u"Tab", u"Map and orders" } },
                                  { u"The lower and slower you are, the later they see you.",
                                    u"Leaves and darkness hide you too: see the sign by the compass." } ),
        Content_Films_MakeLesson( u"SHOOT",
                                  { { u"Space", u"Scope; the wheel zooms" },
                                    { u"F", u"Hold your breath" },
                                    { u"Left button", u"Raise your gun, then fire" },
                                    { u"R", u"Reload" },
                                    { u"Left + right", u"Hold, then click: throw" } },
                                  { u"A calm heart steadies the sight. Rest before a long shot." } ),
        Content_Films_MakeLesson( u"LOOK",
                                  { { u"B", u"Binoculars" }, { u"E", u"Act" }, { u"G", u"Take an item" }, { u"I", u"Pack" } },
                                  { u"Count them before you begin." } ),
    };
    return Content_Films_Shoot( axShots, 12, 2, { 54, "D2,A2,F3 Bb1,F2,D3 C2,G2,E3 D2,A2,F3", "0.1.2.1.", ".", "" } );
}

static std::vector<uint8_t> Content_Films_ShootEnding()
{
    const Content_Shot axShots[] = { Content_Films_MakeScene( CONTENT_VIEW_MAIN_MENU, 334,
                                                              u"That evening the lamps were lit again." ) };
    return Content_Films_Shoot( axShots, 48, 8,
                                { 84, "A1,A2,C#3,E3 D2,A2,D3,F#3", "0123.2.10123....", ".", "E5:2 C#5 A4 D5:4" } );
}

void Content_WriteFilms( Content_Output& xOutput )
{
    xOutput.Write( "video/Quorl.avi", Content_Films_ShootMark() );
    xOutput.Write( "video/IntroEng.avi", Content_Films_ShootOpening() );
    xOutput.Repeat( "video/AttractE.avi" );
    xOutput.Write( "video/TutEng.avi", Content_Films_ShootLessons() );
    xOutput.Write( "video/OutroEng.avi", Content_Films_ShootEnding() );
}
