// The movies and the music of the front end.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Parts.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Random.h"
#include "Core/Mireo_Timers.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Movie.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "FrontEnd/Tovak_Platform_Menu.h"
#include "Sound/Mireo_Music.h"
#include "Sound/Mireo_Sound_System.h"

namespace
{
// Both tutorial kinds show the same film. They are kept apart because EndMovie goes on to start
// the game after MOVIE_TUTORIAL_BEFORE_GAME, but not after MOVIE_TUTORIAL.
enum MovieKind
{
    MOVIE_NONE,
    MOVIE_ATTRACT,
    MOVIE_OUTRO,
    MOVIE_TUTORIAL,
    MOVIE_TUTORIAL_BEFORE_GAME
};

struct MovieNames
{
    const char* m_szAttract;
    const char* m_szOutro;
    const char* m_szTutorial;
};

// clang-format off
constexpr MovieNames s_axMovieNames[MIREO_LT_L_NUM_LANGUAGES] =
{   // attract     outro       tutorial
    { "AttractE", "OutroENG", "TutEng" }, // English
    { "Attract",  "OutroUSA", "TutEng" }, // American
    { "AttractF", "OutroFRE", "TutFre" },
    { "AttractG", "OutroGER", "TutGer" },
    { "AttractI", "OutroITA", "TutIta" },
    { "AttractS", "OutroSPA", "TutSpa" },
    { "Attract",  "OutroENG", "TutEng" }, // Japanese
    { "AttractE", "OutroRUS", "TutRus" }, // the two Russian ones
    { "AttractR", "OutroRUS", "TutRus" },
};
// clang-format on

constexpr uint32_t FIRST_TRACK = 15;
constexpr uint32_t s_auMenuTracks[] = { 1, 9, 2, 4, 16, 15 };

Tovak_Menu_Movie s_xMovie;
MovieKind s_ePlaying = MOVIE_NONE;
bool s_bOutroRequested = false; // by the post-mission menus, so it outlasts their closing
bool s_bSplashRunning = false;
float s_fIdleTime = 0.0f; // game seconds without input

// A language number beyond the table takes row 0, the English names, so the index stays inside the
// array.
const MovieNames& GetMovieNames()
{
    const unsigned int uLanguage = Mireo_LocalisedText::GetLanguage();
    return s_axMovieNames[uLanguage < std::size( s_axMovieNames ) ? uLanguage : 0];
}

// Hands back the kind that was playing and leaves MOVIE_NONE, so that EndMovie can still decide
// what follows. Sounds are resumed only if a movie had paused them.
MovieKind StopMovie()
{
    if ( s_ePlaying != MOVIE_NONE )
    {
        s_xMovie.Finish();
        Mireo_Sound_System::ResumeAllSounds();
    }
    return std::exchange( s_ePlaying, MOVIE_NONE );
}

void EndMovie()
{
    // Zeroed so that the time before the movie does not count towards the next attract movie.
    s_fIdleTime = 0.0f;
    if ( StopMovie() == MOVIE_TUTORIAL_BEFORE_GAME )
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_ACCEPT_ALL );
}

// One that can't be played has ended at once.
bool StartMovie( MovieKind eKind, const char* szName )
{
    // Set before the start is tried, because a failed start goes through EndMovie. That resumes
    // the sounds and, for the tutorial before a game, still starts the game.
    s_ePlaying = eKind;
    Mireo_Sound_System::PauseAllSounds();
    if ( s_xMovie.Start( szName ) )
        return true;

    EndMovie();
    return false;
}
}

void Tovak_Menu_System::PlayTutorial( bool bFromOptions )
{
    if ( s_ePlaying == MOVIE_NONE )
        StartMovie( bFromOptions ? MOVIE_TUTORIAL : MOVIE_TUTORIAL_BEFORE_GAME, GetMovieNames().m_szTutorial );
}

void Tovak_Menu_System::RequestOutro()
{
    // Only noted here; StartWaiting plays it when it is next asked.
    if ( MIREO_VERIFY( s_ePlaying != MOVIE_OUTRO, "Already playing outro movie" ) )
        s_bOutroRequested = true;
}

bool Tovak_Menu_System::IsMoviePlaying()
{
    return s_bSplashRunning || s_ePlaying != MOVIE_NONE;
}

void Tovak_Menu_Movies::StartSplash()
{
    s_bSplashRunning = true;
}

bool Tovak_Menu_Movies::IsSplashRunning()
{
    return s_bSplashRunning;
}

void Tovak_Menu_Movies::CountIdleTime( bool bInput )
{
    s_fIdleTime = bInput ? 0.0f : s_fIdleTime + Mireo_Timers::GetGameFrameTime();
}

bool Tovak_Menu_Movies::StartWaiting()
{
    // The request is used up even if the outro can't start; the attract movie is then considered
    // in the same call.
    if ( std::exchange( s_bOutroRequested, false ) && StartMovie( MOVIE_OUTRO, GetMovieNames().m_szOutro ) )
        return true;
    return Tovak_Platform_Menu::IsAttractMovieDue( s_fIdleTime ) && StartMovie( MOVIE_ATTRACT, GetMovieNames().m_szAttract );
}

// True means that the splash or a movie had this frame, including the frame in which it ended. The
// splash goes first, and pointer movement cuts short only the attract movie.
bool Tovak_Menu_Movies::Update( bool bPointerMoved )
{
    if ( s_bSplashRunning )
        s_bSplashRunning = Tovak_Menu_Splash_Screen_System::UpdateSplash();
    else if ( s_ePlaying == MOVIE_NONE )
        return false;
    else if ( s_xMovie.IsFinished() || ( s_ePlaying == MOVIE_ATTRACT && bPointerMoved ) )
        EndMovie();
    else
        s_xMovie.Render();
    return true;
}

void Tovak_Menu_Movies::Stop()
{
    if ( std::exchange( s_bSplashRunning, false ) )
        Tovak_Menu_Splash_Screen_System::StopSplash();
    // StopMovie and not EndMovie, since a tutorial cut off here must not send the operation that
    // starts the game.
    StopMovie();
    s_fIdleTime = 0.0f;
}

void Tovak_Menu_System::ChooseMusic( bool bFirstEntry )
{
    if ( bFirstEntry )
        Mireo_Music::Play( FIRST_TRACK, false, 0.0f );
    else if ( Mireo_Music::GetCurrentTrack() == 0 && !IsMoviePlaying() )
        Mireo_Music::Play( s_auMenuTracks[Mireo_Random::GetSecondaryValue() / 2 % std::size( s_auMenuTracks )], false, 0.0f );
}
