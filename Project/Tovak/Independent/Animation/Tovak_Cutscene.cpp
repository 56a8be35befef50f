/*
 * Plays the game's cutscenes on top of the engine's, silencing other sounds and drawing subtitles.
 * Install() makes the cutscene system create this class. Start() pauses the sounds, Update()
 * pauses them again at each step, and Stop() lets them go on; all of that is done only for a
 * cutscene with a soundtrack. Start() also notes whether the track needs subtitles, which
 * ShowSubtitle() reads later.
 */
#include "Animation/Tovak_Cutscene.h"

#include "Ai/Tovak_AI_Speech.h"
#include "Camera/Tovak_Camera_Effects_System.h"
#include "Core/Mireo_CharString.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_ProfileData.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Sound/Mireo_Sound_System.h"

namespace
{
constexpr const char* CUTSCENE_ALWAYS_SUBTITLED_TRACKS[] = { "m2e02", "m2e03", "m4a01", "m4c04", "m4c05", "m4c06",
                                                             "m6a01", "m6e01", "m6e03", "m6e05", "m8a02" };

// In the lower bar. A wide screen's bar is lower than that place: the text then takes the bar itself, two lines at least.
constexpr Mireo_ScreenRectangle CUTSCENE_SUBTITLES = { 0.075f, 0.8f, 0.925f, 0.925f }; // fractions of the screen
constexpr float CUTSCENE_SUBTITLES_LEAST_HEIGHT = 0.1f;
constexpr float CUTSCENE_SUBTITLE_SCALE = 0.65f; // at 1024 x 768

// With a bar of 0.25 its top is at 0.75, above the usual place, which is kept. With 0.15 the text
// runs from 0.85 to 1, and with 0.05 from 0.9, as the least height wins.
Mireo_ScreenRectangle Cutscene_PlaceSubtitles()
{
    Mireo_ScreenRectangle xRectangle = CUTSCENE_SUBTITLES;
    const float fBar = Tovak_Camera_Effects_System::GetCinemaBarShare();
    if ( 1.0f - fBar > xRectangle.m_fTop )
    {
        xRectangle.m_fTop = 1.0f - std::max( fBar, CUTSCENE_SUBTITLES_LEAST_HEIGHT );
        xRectangle.m_fBottom = 1.0f;
    }
    return xRectangle;
}
}

void Tovak_Cutscene::Install()
{
    Mireo_Cutscene_System::s_pfnCreateCutscene = []( const char* szName ) -> std::unique_ptr<Mireo_Cutscene> {
        return std::make_unique<Tovak_Cutscene>( szName );
    };
}

void Tovak_Cutscene::Start()
{
    Mireo_Cutscene::Start();
    // If the base class did not get it going, nothing may be paused here.
    if ( !IsPlaying() || !HasSoundTrack() )
        return;

    m_bAlwaysSubtitled = IsAlwaysSubtitled( SoundTrackName.c_str() );
    Tovak_AI_Speech::Reset();
    Mireo_Sound_System::PauseAllSounds();
    Mireo_Sound_System::s_bAmbientSoundsSuppressed = true;
}

void Tovak_Cutscene::Update( float fStep )
{
    if ( HasSoundTrack() )
        Mireo_Sound_System::PauseAllSounds(); // also those that have started since
    Mireo_Cutscene::Update( fStep );
}

void Tovak_Cutscene::Stop()
{
    // Has to be read before the base class stops, as Stop() must only undo what a playing cutscene
    // has done.
    const bool bPlayed = IsPlaying();
    Mireo_Cutscene::Stop();
    // While a soundtrack still plays, the sounds stay paused and the ambient ones suppressed.
    if ( !bPlayed || !HasSoundTrack() || Mireo_Cutscene_System::IsPlayingSoundTrack() )
        return;

    if ( !Tovak_Game_Core::IsCutscenePlaying() )
        Tovak_Camera_Effects_System::OnCutsceneOver();
    Mireo_Sound_System::ResumeAllSounds();
    Mireo_Sound_System::s_bAmbientSoundsSuppressed = false;
}

// Directory and extension are dropped and case is ignored, so the list holds bare names.
bool Tovak_Cutscene::IsAlwaysSubtitled( const char* szSoundTrack )
{
    Mireo_CharString xName;
    Mireo_CharString( szSoundTrack ).SplitPath( nullptr, &xName, nullptr );
    return std::ranges::any_of( CUTSCENE_ALWAYS_SUBTITLED_TRACKS,
                                [&]( const char* szTrack ) { return xName.EqualsIgnoreCase( szTrack ); } );
}

void Tovak_Cutscene::ShowSubtitle( const Mireo_UnicodeChar* wszText )
{
    // Without a profile the subtitles are shown.
    const Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 );
    if ( pxProfile && !pxProfile->m_bSubtitles && !m_bAlwaysSubtitled )
        return;

    const Mireo_Vector_2 xScreen = { Mireo_PlatformRender::GetScreenWidth() / 1024.0f,
                                     Mireo_PlatformRender::GetScreenHeight() / 768.0f };
    const Mireo_ScreenRectangle xRectangle = Cutscene_PlaceSubtitles();
    Mireo_Font_System::SelectFontByName( TOVAK_MENU_FONT );
    // The scale follows the root mean square of both screen ratios: 0.65 at 1024 x 768 and 1.3 at
    // 2048 x 1536.
    Mireo_Font_System::DrawTextInRectangle( wszText, &xRectangle, 0.0f, 0.0f, 1.0f,
                                            CUTSCENE_SUBTITLE_SCALE * std::sqrt( xScreen.MagnitudeSquared() / 2.0f ), 0xFFFFFFFF,
                                            SUBTITLE_FORMAT );
}
