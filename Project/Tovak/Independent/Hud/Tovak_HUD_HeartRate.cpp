/*
 * Simulates and draws a heart monitor. Each beat kicks a damped spring, whose position is sampled
 * into a ring of values; the graph moves this trace on in its Update, and its line and the pen
 * read it through GetOffset. The panel chooses its place by view and rifle, and the breath
 * indicator has no picture, only sounds. Modes are set again in each Update, so the items follow
 * the kind of game.
 */
#include "Hud/Tovak_HUD_HeartRate.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Mode.h"
#include "Hud/Tovak_HUD_Optics.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_ScreenQuad.h"
#include "Sound/Tovak_Sound.h"

namespace
{
// clang-format off
constexpr Tovak_HUD_Rect MONITOR_IN_MATCH        = { 0.2539063f, 0.7942708f, 0.0976563f, 0.0651042f };
constexpr Tovak_HUD_Rect MONITOR_IN_SCOPE        = { 0.7744141f, 0.796875f,  0.1230469f, 0.0807292f };
constexpr Tovak_HUD_Rect MONITOR_IN_SPLIT_SCOPE  = { 0.8105469f, 0.703125f,  0.1230469f, 0.0807292f };
// clang-format on

constexpr float MONITOR_DAMPING = 11.0f;
constexpr float MONITOR_STIFFNESS = 600.0f;
constexpr float MONITOR_KICK = 35.0f;          // of a resting heart
constexpr float MONITOR_KICK_PER_RATE = 0.01f; // share of that, for each beat a minute more
constexpr float MONITOR_LOWEST = -1.5f, MONITOR_HIGHEST = 2.0f;
constexpr float MONITOR_VALUE_SCALE = 10.0f;
constexpr float MONITOR_SAMPLES_PER_SECOND = 50.0f; // at least
constexpr int MONITOR_STEPS_PER_SAMPLE = 9;
constexpr float MONITOR_LONGEST_FRAME = 10.0f; // seconds
constexpr float MONITOR_SLOWEST_TIME_SCALE = 0.1f;

constexpr float MONITOR_SECONDS_SHOWN = 2.0f;
constexpr float MONITOR_RACING_RATE = 75.0f; // from here on he can't hold his breath
constexpr uint32_t MONITOR_CALM_COLOUR = 0xFF000000, MONITOR_RACING_COLOUR = 0xFFFF0000;
constexpr float MONITOR_PEN_HEIGHT = 4.0f; // reference pixels from the base line up to the pen's hinge

constexpr int MONITOR_SOUND_BREATH_DRAWN = 3004, MONITOR_SOUND_BREATH_SHORT = 3005, MONITOR_SOUND_GASP = 3006;
constexpr float MONITOR_WARNING_SECONDS = 1.0f;

bool Monitor_IsDeathmatch()
{
    return Tovak_Game_Mode::GetGameModeType() == TOVAK_GAME_MODE_DEATHMATCH;
}
}

// The place is chosen anew each time, as view and rifle can change during play. The rifle's
// picture is tested first, because it is a special case of the first-person view. Rescale follows
// since the relative rectangle was replaced.
void Tovak_HUD_HeartRatePanel::Update()
{
    const bool bNetworked = Tovak_Game_Mode::IsGameNetworked();
    SetMode( TOVAK_HUD_THIRD_PERSON, bNetworked );

    if ( IsOnRiflePicture() )
        m_xRelative = Tovak_HUD_OpticsOverlay::FitToScreen( Tovak_HUD_Sheets::HEART_FRAME );
    else if ( !GetPlayer().IsInFirstPersonMode() )
        m_xRelative = MONITOR_IN_MATCH;
    else
        m_xRelative = Tovak_Game_Mode::GetNumberOfLocalPlayers() == 1 ? MONITOR_IN_SCOPE : MONITOR_IN_SPLIT_SCOPE;
    Rescale( true );
    Tovak_HUD_Item::Update();
}

// True when the scope picture has a frame for the monitor. The panel is then fitted to that frame,
// and Draw leaves out its own picture. In split screen a different scope file is used, so it
// doesn't apply there.
bool Tovak_HUD_HeartRatePanel::IsOnRiflePicture() const
{
    return GetContext().m_iRifle == Tovak_HUD_Sheets::RIFLE_WITH_HEART_FRAME && GetPlayer().IsInFirstPersonMode() &&
           Tovak_Game_Mode::GetNumberOfLocalPlayers() == 1;
}

bool Tovak_HUD_HeartRatePanel::Draw()
{
    return !IsOnRiflePicture() && Tovak_HUD_Item::Draw();
}

void Tovak_HUD_TeamBadge::Update()
{
    SetMode( TOVAK_HUD_THIRD_PERSON, Tovak_Game_Mode::IsTeamGame() );
    const Tovak_ClientEntity_Player* const pxBody = GetPlayer().GetClientEntity();
    // Without a body, or with any team but the Russian, the German badge is shown.
    m_xRegion =
        pxBody && pxBody->GetTeam() == TOVAK_TEAM_RUSSIAN ? Tovak_HUD_Sheets::RUSSIAN_BADGE : Tovak_HUD_Sheets::GERMAN_BADGE;
}

// Cuts a frame into equal samples, at least 50 a second. A frame of 1/30 second gives 1 + 1 = 2
// samples of 16.7 milliseconds, each worked out in nine steps of 1.85. The 1 that is added means
// there is always a sample, and no division by zero even in a frame without length.
void Tovak_HUD_HeartTrace::Advance( float fSeconds, bool bBeat, float fRate )
{
    const int iSamples = 1 + static_cast<int>( MONITOR_SAMPLES_PER_SECOND * fSeconds );
    const float fSampleSeconds = fSeconds / static_cast<float>( iSamples );
    const float fStep = fSampleSeconds / MONITOR_STEPS_PER_SAMPLE;
    for ( int iSample = 0; iSample < iSamples; ++iSample )
    {
        for ( int iStep = 0; iStep < MONITOR_STEPS_PER_SAMPLE; ++iStep )
        {
            // The steps must stay short: over long ones a spring reckoned like this overshoots
            // further with each swing.
            m_fPosition += fStep * m_fVelocity;
            m_fVelocity += fStep * m_fAcceleration;
            m_fAcceleration = -( MONITOR_DAMPING * m_fVelocity + MONITOR_STIFFNESS * m_fPosition );
            // The exchange clears the flag, so a beat kicks once, in the first step of the frame.
            // At 20 beats above the resting rate the kick is 1.2 * 35 = 42.
            if ( std::exchange( bBeat, false ) )
                m_fVelocity += ( ( fRate - Tovak_HeartRate::RESTING_RATE ) * MONITOR_KICK_PER_RATE + 1.0f ) * MONITOR_KICK;
        }
        m_fPosition = std::clamp( m_fPosition, MONITOR_LOWEST, MONITOR_HIGHEST );
        // Stored as a whole number from -15 to 20. The length goes with it, since frames differ
        // and the graph places samples by their age.
        m_axSamples[m_iNext] = { static_cast<int>( MONITOR_VALUE_SCALE * m_fPosition ), fSampleSeconds };
        m_iNext = ( m_iNext + 1 ) % CAPACITY;
    }
}

void Tovak_HUD_HeartRateGraph::Update()
{
    SetMode( TOVAK_HUD_THIRD_PERSON, Monitor_IsDeathmatch() );
    const Tovak_HeartRate* const pxHeart = GetPlayer().GetHeartRate();
    if ( !pxHeart )
        return;

    m_uColour = pxHeart->GetRate() < MONITOR_RACING_RATE ? MONITOR_CALM_COLOUR : MONITOR_RACING_COLOUR;
    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    // In a frame that is too long, or with time nearly stopped, the trace stands still and a beat
    // isn't passed on. This also limits the work: 10 seconds make 501 samples.
    if ( fSeconds <= MONITOR_LONGEST_FRAME && Mireo_Timers::GetTimeScale() >= MONITOR_SLOWEST_TIME_SCALE )
        m_xTrace.Advance( fSeconds, pxHeart->HasBeaten(), pxHeart->GetRate() );
}

// Pixels above the base line; age 0 is the newest sample.
float Tovak_HUD_HeartRateGraph::GetOffset( int iAge ) const
{
    return static_cast<float>( m_xTrace.GetSample( iAge ).m_iValue ) * GetContext().m_fScreenScaleY * m_xRelative.h;
}

// Goes from the newest sample back, and from the right edge to the left: one that is half a second
// old lies at three quarters of the width. It ends after two seconds or with the last sample in
// the ring. The first point has no newer neighbour and draws no stroke.
bool Tovak_HUD_HeartRateGraph::Draw()
{
    Mireo_Vector_2 xNewer = {};
    float fAge = 0.0f;
    for ( int iAge = 0; iAge < Tovak_HUD_HeartTrace::CAPACITY; ++iAge )
    {
        fAge += m_xTrace.GetSample( iAge ).m_fSeconds;
        if ( fAge > MONITOR_SECONDS_SHOWN )
            break;
        const Mireo_Vector_2 xPoint = { m_xPixels.x + ( 1.0f - fAge / MONITOR_SECONDS_SHOWN ) * m_xPixels.w,
                                        m_xPixels.y - GetOffset( iAge ) };
        if ( iAge > 0 )
            DrawStroke( xPoint, xNewer );
        xNewer = xPoint;
    }
    return true;
}

// As a quad: all of them then make one draw call, and the line grows with the screen.
void Tovak_HUD_HeartRateGraph::DrawStroke( Mireo_Vector_2 xFrom, Mireo_Vector_2 xTo ) const
{
    // Half the thickness of the line, which is never below one pixel. Each stroke is also made
    // longer by this much at both ends, so that neighbours overlap where the line bends.
    const Mireo_Vector_2 xAlong = ( xTo - xFrom ).Normalised() * ( std::max( GetContext().m_fScreenScaleY, 1.0f ) / 2 );
    const Mireo_Vector_2 xAcross = { -xAlong.y, xAlong.x };
    const Mireo_Vector_2 axCorners[] = { xFrom - xAlong - xAcross, xTo + xAlong - xAcross, xTo + xAlong + xAcross,
                                         xFrom - xAlong + xAcross };

    Mireo_ScreenQuad xQuad;
    xQuad.SetColour( m_uColour );
    std::ranges::transform( axCorners, xQuad.m_afX, &Mireo_Vector_2::x );
    std::ranges::transform( axCorners, xQuad.m_afY, &Mireo_Vector_2::y );
    Mireo_PlatformRender::DrawScreenQuad( xQuad );
}

void Tovak_HUD_HeartRatePen::Update()
{
    SetMode( TOVAK_HUD_THIRD_PERSON, Monitor_IsDeathmatch() );
    // When the newest value is as high as the hinge, the first argument below is 0, and the pen
    // lies level at 180 degrees.
    const float fHinge = MONITOR_PEN_HEIGHT * GetContext().m_fScreenScaleY * GetContext().m_fScale;
    m_fAngle = std::atan2( m_xGraph.GetOffset( 0 ) - fHinge, m_xPixels.w ) + Mireo_Maths::Pi;
}

// Each sound plays once for each held breath; the two flags remember which have been heard. The
// gasp follows only if the warning came before it, so letting go early is silent. Both flags are
// cleared on release, ready for the next breath.
bool Tovak_HUD_BreathIndicator::Draw()
{
    if ( !GetPlayer().IsHoldingBreath() )
    {
        m_bStartPlayed = false;
        if ( std::exchange( m_bWarningPlayed, false ) )
            Tovak_Sound::PlaySound( MONITOR_SOUND_GASP );
        return false;
    }

    if ( !std::exchange( m_bStartPlayed, true ) )
        Tovak_Sound::PlaySound( MONITOR_SOUND_BREATH_DRAWN );
    const float fSecondsLeft = Tovak_HeartRate::GetMaxBreathHoldTime() - GetPlayer().GetBreathTimer();
    if ( fSecondsLeft < MONITOR_WARNING_SECONDS && !std::exchange( m_bWarningPlayed, true ) )
        Tovak_Sound::PlaySound( MONITOR_SOUND_BREATH_SHORT );
    return false;
}
