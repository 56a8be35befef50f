/*
 * Keeps the signs of a network game up to date: a pulsing warning of a bad connection, the lives
 * left, and the score. Each Update reads the client, the game's options or the score system and
 * turns the result into text and opacity. The lives and the score remember their last value, and a
 * change makes them blink or flicker for three seconds.
 */
#include "Hud/Tovak_HUD_MultiplayerGroup.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Scoring/Tovak_Score_System.h"

namespace
{
constexpr uint32_t MATCH_HUD_WARNING_COLOUR = 0x808080;
constexpr float MATCH_HUD_WARNING_PERIOD = 2.0f; // seconds: a quarter each for gone, coming, there and going
constexpr float MATCH_HUD_CHANGE_SECONDS = 3.0f;
constexpr float MATCH_HUD_FLICKER_RATE = 64.0f; // sixteenths of the opacity a second
}

void Tovak_HUD_ConnectionWarning::Update()
{
    // Starting from zero lets each new warning fade in from nothing.
    m_fTimer = IsVisible() ? std::fmod( m_fTimer + Mireo_Timers::GetFrameTime(), MATCH_HUD_WARNING_PERIOD ) : 0.0f;
    const float fFromMiddle = std::abs( m_fTimer / MATCH_HUD_WARNING_PERIOD - 0.5f );
    // Clears the opacity too, so SetAlpha has to follow.
    m_uColour = MATCH_HUD_WARNING_COLOUR;
    // SetAlpha's clamp makes the still phases: the factor is -0.5 at 0 seconds, 0 at 0.25, 1 at
    // 0.75 and 1.5 at 1.
    SetAlpha( static_cast<int>( 255.0f * ( 1.5f - 4.0f * fFromMiddle ) ) );
}

bool Tovak_HUD_ConnectionWarning::IsVisible() const
{
    return Tovak_Game_Client::GetConnectionStatus() == TOVAK_CONNECTION_PROBLEMS;
}

void Tovak_HUD_LivesCount::Update()
{
    const Tovak_ClientEntity_Player* const pxBody = GetPlayer().GetClientEntity();
    // A change during this time is noticed only afterwards, so the blinking starts when the player
    // can see it.
    if ( !pxBody || pxBody->IsDead() || pxBody->IsHidden() )
        return;

    const bool bCounted = Tovak_Game_Mode::GetModeOptions().m_xLimits.m_uLives != 0;
    const int iLives = bCounted ? Tovak_Game_Client::GetLivesLeft( GetPlayer().GetGuid() ) : -1;
    m_fBlinkSeconds -= Mireo_Timers::GetGameFrameTime();
    // Follows the countdown, so that a change gets its full three seconds.
    if ( std::exchange( m_iLives, iLives ) != iLives )
        m_fBlinkSeconds = MATCH_HUD_CHANGE_SECONDS;
    SetAlpha( m_fBlinkSeconds > 0.0f ? GetBlinkingAlpha() : 255 );
    FormatText( u"x%d", iLives );
}

void Tovak_HUD_ScoreText::Update()
{
    using Scores = Tovak_Score_System;
    const bool bTeams = Tovak_Game_Mode::IsTeamDeathmatch();
    const uint32_t uPlayer = GetPlayer().GetGuid();
    const std::pair xScores = bTeams ? std::pair( Scores::GetTeamScoreOfPlayer( uPlayer ), Scores::GetHighestTeamScore() )
                                     : std::pair( Scores::GetPlayerScore( uPlayer ), Scores::GetHighestPlayerScore() );
    FormatText( bTeams ? u"%d/%d" : u"%d(%d)", xScores.first, xScores.second );

    if ( std::exchange( m_xScores, xScores ) != xScores )
        m_fChangeTime = Mireo_Timers::GetTotalGameTime();
    const float fSince = Mireo_Timers::GetTotalGameTime() - m_fChangeTime;
    // Rises from 15 to 255 in sixteen steps, four times a second: after 0.125 seconds the step is
    // 8 and the opacity 143.
    SetAlpha( fSince < MATCH_HUD_CHANGE_SECONDS
                  ? static_cast<int>( std::lrint( fSince * MATCH_HUD_FLICKER_RATE ) & 0xF ) << 4 | 0xF
                  : 255 );
}
