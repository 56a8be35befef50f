// The pictures and movies before the first menu. All are drawn over the whole screen, so its size stays as it is.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"

#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Timers.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Movie.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Scene.h"
#include "Menus/Mireo_Menu_Screen.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextureManagement.h"

#include <algorithm>

namespace
{
// Plays the entries of s_axSplashEntries in turn, timed pictures first and then movies.
// PrepareSplash goes to the first entry; each UpdateSplash call then starts the current entry or
// draws a frame of it, and moves on when it is over. All progress is in s_xSplash, which
// GoToSplashEntry resets as a whole, so no time or picture number reaches the next entry. An index
// past the table means that nothing is left to show.
enum Tovak_SplashKind
{
    SPLASH_PICTURE,           // runs its full time
    SPLASH_PICTURE_WITH_LOAD, // and the front end's scene is loaded while it shows
    SPLASH_MOVIE,             // any key ends it
    SPLASH_INTRO              // the movie of the language
};

struct Tovak_SplashEntry
{
    Tovak_SplashKind m_eKind;
    const char* m_szName = nullptr;
    float m_fSeconds = 0.0f;
    // RenderSplashPicture divides by this, so a picture needs a value above 0. The movies leave it
    // at 0 and don't get there.
    float m_fFadeSeconds = 0.0f; // in, and again out

    bool IsPicture() const { return m_eKind == SPLASH_PICTURE || m_eKind == SPLASH_PICTURE_WITH_LOAD; }
};

// clang-format off
constexpr Tovak_SplashEntry s_axSplashEntries[] =
{   // kind                     name               seconds  fade
    { SPLASH_PICTURE_WITH_LOAD, "\\splash\\legal", 7.0f,    1.0f   },
    { SPLASH_PICTURE,           "\\splash\\legal", 0.01f,   100.0f }, // these two leave every buffer black
    { SPLASH_PICTURE,           "\\splash\\legal", 0.01f,   100.0f },
    { SPLASH_MOVIE,             "Quorl" },
    { SPLASH_INTRO },
};
// clang-format on

constexpr const char* s_aszIntroMovies[] = { "IntroEng", "IntroUS",  "IntroFre", "IntroGer", "IntroIta",
                                             "IntroSpa", "IntroJap", "IntroRus", "IntroRus" };
// The language number is the index into the names, so their order matters too; only the count is
// checked here.
static_assert( std::size( s_aszIntroMovies ) == MIREO_LT_L_NUM_LANGUAGES, "one name per language" );

struct Tovak_SplashState
{
    // Past the table, so that UpdateSplash returns false until PrepareSplash has been called.
    size_t m_uEntry = std::size( s_axSplashEntries );
    bool m_bStarted = false; // that entry
    float m_fElapsed = 0.0f; // seconds
    int m_iPicture = MIREO_TEXTURE_NONE;
    Tovak_Menu_Movie m_xMovie;
};
Tovak_SplashState s_xSplash;

void GoToSplashEntry( size_t uEntry )
{
    s_xSplash.m_xMovie.Finish();
    s_xSplash = {};
    s_xSplash.m_uEntry = uEntry;
}

bool StartSplashMovie( const Tovak_SplashEntry& xEntry )
{
    const unsigned int uLanguage = Mireo_LocalisedText::GetLanguage();
    const char* const szIntro = s_aszIntroMovies[uLanguage < std::size( s_aszIntroMovies ) ? uLanguage : 0];
    return s_xSplash.m_xMovie.Start( xEntry.m_eKind == SPLASH_INTRO ? szIntro : xEntry.m_szName );
}

void RenderSplashPicture( const Tovak_SplashEntry& xEntry )
{
    // With 7 seconds and a fade of 1, the grey is 127 at 0.5 seconds, 255 at 3.0 and 63 at 6.75.
    // With 0.01 seconds and a fade of 100 the quotient is at most 0.00005, so the grey stays 0.
    const float fToNearerEnd = std::min( s_xSplash.m_fElapsed, xEntry.m_fSeconds - s_xSplash.m_fElapsed );
    const auto uGrey = static_cast<uint32_t>( std::clamp( fToNearerEnd / xEntry.m_fFadeSeconds, 0.0f, 1.0f ) * 255.0f );

    Mireo_PlatformRender::BeginFrame();
    Mireo_PlatformRender::SetFullScreenViewport();
    Mireo_Menu_Screen::DrawRectangle( Mireo_Menu_Screen::WHOLE_SCREEN, 0xFF000000 | uGrey * 0x010101, s_xSplash.m_iPicture );
    Mireo_PlatformRender::EndFrame();
}

// The loading counts as time shown, but leaves the fade-out whole.
void LoadSceneBehindPicture( const Tovak_SplashEntry& xEntry )
{
    const int iStart = Mireo_Timers::GetMSecsSinceStart();
    Tovak_Menu_Scene::Load();
    Mireo_Timers::Update();
    const float fLoadSeconds = static_cast<float>( Mireo_Timers::GetMSecsSinceStart() - iStart ) / 1000.0f;
    // At 1.02 seconds, a load of 3 seconds leads to 4.02; one of 9 seconds is cut from 10.02 to
    // 6.0, where the fade-out begins.
    s_xSplash.m_fElapsed = std::min( s_xSplash.m_fElapsed + fLoadSeconds, xEntry.m_fSeconds - xEntry.m_fFadeSeconds );
}

// These two are false once their entry is over.
bool UpdateSplashPicture( const Tovak_SplashEntry& xEntry )
{
    if ( s_xSplash.m_fElapsed > xEntry.m_fSeconds )
        return false;

    RenderSplashPicture( xEntry );
    s_xSplash.m_fElapsed += Mireo_Timers::GetFrameTime();
    // The load blocks this call, so it waits until the fade-in time has passed and the picture
    // left on the screen is at or near full brightness.
    if ( xEntry.m_eKind == SPLASH_PICTURE_WITH_LOAD && s_xSplash.m_fElapsed > xEntry.m_fFadeSeconds &&
         Tovak_Menu_Scene::IsWaitingToLoad() )
        LoadSceneBehindPicture( xEntry );
    return true;
}

bool UpdateSplashMovie()
{
    if ( s_xSplash.m_xMovie.IsFinished() )
        return false;

    s_xSplash.m_xMovie.Render();
    return true;
}
}

void Tovak_Menu_Splash_Screen_System::PrepareSplash()
{
    GoToSplashEntry( 0 );
}

bool Tovak_Menu_Splash_Screen_System::UpdateSplash()
{
    if ( s_xSplash.m_uEntry >= std::size( s_axSplashEntries ) )
        return false;

    const Tovak_SplashEntry& xEntry = s_axSplashEntries[s_xSplash.m_uEntry];
    bool bGoesOn = true;
    // The first call for an entry only loads its picture or starts its movie; drawing begins with
    // the next call. A movie whose start returns false is skipped.
    if ( std::exchange( s_xSplash.m_bStarted, true ) )
        bGoesOn = xEntry.IsPicture() ? UpdateSplashPicture( xEntry ) : UpdateSplashMovie();
    else if ( xEntry.IsPicture() )
        s_xSplash.m_iPicture = LoadPicture( xEntry.m_szName, MIREO_TEXTURE_GROUP_DEFAULT );
    else
        bGoesOn = StartSplashMovie( xEntry );

    if ( !bGoesOn )
        GoToSplashEntry( s_xSplash.m_uEntry + 1 );
    // Also true when the last entry has just ended; the next call finds the index past the table
    // and returns false.
    return true;
}

void Tovak_Menu_Splash_Screen_System::StopSplash()
{
    GoToSplashEntry( std::size( s_axSplashEntries ) );
}
