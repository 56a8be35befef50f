// A network game while it runs: the server's match states and what each means on this machine, and the questions about it.

#include "Multiplayer/Tovak_Game_Client_Network.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Mireo_LevelRecords.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerConsoles.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Client_State.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Client.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Scoring/Tovak_Score_System.h"
#include "Sound/Mireo_Music.h"
#include "SpecialFX/Mireo_Decal_System.h"
#include "SpecialFX/Tovak_SpecialFX.h"

namespace
{
constexpr float MATCH_MUSIC_FADE_SECONDS = 0.5f;
// The same two seconds serve as the gap between tries when the board was asked for but hasn't come
// up; see Match_AwaitScoreboard.
constexpr float MATCH_SCOREBOARD_PAUSE = 2.0f; // seconds from the closing of another page to the scoreboard

constexpr int MATCH_LINE_WARM_UP = 29;
constexpr int MATCH_LINE_PLAY = 30;
constexpr int MATCH_LINE_ENDED = 31;
constexpr int MATCH_LINE_NEXT_MAP = 34;
constexpr int MATCH_LINE_PROTECT_TARGET = 35;
constexpr int MATCH_LINE_KILL_TARGET = 36;

const char* Match_GetModeName( Tovak_Game_Mode_Type eMode )
{
    switch ( eMode )
    {
    case TOVAK_GAME_MODE_DEATHMATCH: return "deathmatch";
    case TOVAK_GAME_MODE_TEAM_DEATHMATCH: return "team deathmatch";
    case TOVAK_GAME_MODE_MANHUNT: return "manhunt";
    case TOVAK_GAME_MODE_ASSASSINATION: return "assassination";
    default: return "non-multiplayer";
    }
}

void Match_ShowLine( int iType )
{
    // Only the first local player's console gets the line. Without a player the line is dropped
    // and not kept for later.
    if ( const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 ) )
        pxPlayer->GetConsoles().ShowLine( iType );
}

void Match_HoldControls( bool bHold )
{
    // Takes in every local player of this machine. Match_Play is the one state that lets go; a
    // state whose entry doesn't call this leaves the controls as the state before had them.
    for ( const auto& pxPlayer : Tovak_Game_Core::GetPlayers() )
        pxPlayer->HoldControls( bHold );
    Tovak_Game_Info::Log( "GAME CLIENT: Player controls overrides SET" );
}

// The request of a page that has led to the change may still run, so nothing is closed at once.
void Match_CloseMenus()
{
    // Requests still waiting are dropped first, so that a page asked for a moment ago can't open
    // after the resume.
    Tovak_Game_Core::ClearPauseRequests();
    Tovak_Game_Core::RequestResume();
}

void Match_ClearEffects()
{
    Mireo_Decal_System::RemoveAllDecals();
    Tovak_SpecialFX::Restart();
    Tovak_Game_Info::Log( "GAME CLIENT : Map Restarted." );
}

void Match_ShowScoreboard()
{
    // Rearmed with each request, so Match_AwaitScoreboard waits the full pause again before it
    // repeats the request.
    g_xClientState.m_fScoreboardPause = MATCH_SCOREBOARD_PAUSE;
    Tovak_Game_Core::RequestModePauseMenu( TOVAK_PAUSE_REQUEST_OPEN );
}

// ---- Entering the states

void Match_Wait()
{
    Match_ClearEffects();
    // The strategy is started here and again in Match_Play. A client that joins during the warm-up
    // or the game never passes through this state, so neither call can stand in for the other.
    Tovak_Game_Client_Network::SelectModeStrategy();
    Match_HoldControls( true );
    Tovak_Score_System::ResetClientFragCounts();
    Mireo_Music::Stop( MATCH_MUSIC_FADE_SECONDS );
    Tovak_Game_Core::RequestGameInfoMenu( TOVAK_PAUSE_REQUEST_OPEN );
    Tovak_Game_Info::Log( "GAME CLIENT : Waiting for players..." );
}

void Match_WarmUp()
{
    Match_ClearEffects();
    if ( !Mireo_Network::IsServer() ) // it has put its own level back
        Mireo_LevelRecords::BuildLost();
    Match_HoldControls( true );
    Match_ShowLine( MATCH_LINE_WARM_UP );
}

// Picks the line by team, but only in assassination; in other modes, or while he has no body yet,
// the team counts as neutral and the general line is shown. In assassination a German gets 35 and
// a Russian 36, while the same German in a team deathmatch gets 30.
int Match_GetPlayLine()
{
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    const Tovak_ClientEntity_Player* const pxBody = pxPlayer ? pxPlayer->GetClientEntity() : nullptr;
    const int iTeam = pxBody && Tovak_Game_Mode::GetGameModeType() == TOVAK_GAME_MODE_ASSASSINATION ? pxBody->GetTeam()
                                                                                                    : int{ TOVAK_TEAM_NEUTRAL };
    return iTeam == TOVAK_TEAM_GERMAN    ? MATCH_LINE_PROTECT_TARGET
           : iTeam == TOVAK_TEAM_RUSSIAN ? MATCH_LINE_KILL_TARGET
                                         : MATCH_LINE_PLAY;
}

void Match_Play()
{
    // Cleared only when the next game begins, since Match_ShowScores and IsMatchComplete still ask
    // about the ended one in the states between.
    g_xClientState.m_bMatchComplete = false;
    Tovak_Game_Client_Network::SelectModeStrategy();
    // UpdatePlaying derives the elapsed time from this clock, so the two are set together. Entered
    // at a real time of 100.0, a frame at 130.5 gives 30.5.
    g_xClientState.m_fStartClock = Mireo_Timers::GetTotalRealTime();
    g_xClientState.m_fElapsedTime = 0.0f;
    Match_HoldControls( false );
    Match_ShowLine( Match_GetPlayLine() );
    Tovak_Game_Info::Log( "GAME CLIENT : Playing the game..." );
}

void Match_End()
{
    Tovak_Game_Info::Log( "GAME CLIENT : Game Ended..." );
    Match_HoldControls( true );
    Match_ShowLine( MATCH_LINE_ENDED );
}

void Match_AwaitNextGame()
{
    Match_HoldControls( true );
    Tovak_Score_System::ShowResults();
}

void Match_ShowScores()
{
    // Only the starting value comes from the server's rules; from here this machine counts down by
    // itself in Match_AwaitScoreboard. Which time applies depends on whether the match is
    // complete, so that flag must be right before this state is entered.
    g_xClientState.m_fScoreboardTimeLeft = Tovak_Game_Server_Network::GetScoreboardTime( g_xClientState.m_bMatchComplete );
    // Both belong to one showing of the board: without the reset SendContinue would stay silent on
    // the second scoreboard, and the board would not be asked for again if its first request
    // failed.
    g_xClientState.m_bContinueSent = g_xClientState.m_bScoreboardShown = false;
    Match_ShowScoreboard();
    Match_HoldControls( true );
}

void Match_AwaitNextMap()
{
    Match_HoldControls( true );
    Mireo_Music::Stop( MATCH_MUSIC_FADE_SECONDS );
    Match_ShowLine( MATCH_LINE_NEXT_MAP );
}

// What a state does once, as it begins. States without a case, such as the awards, change nothing
// here, so the controls remain held or free as before.
void Match_Enter( Tovak_Match_State eState )
{
    switch ( eState )
    {
    case TOVAK_MATCH_WAITING_FOR_PLAYERS: return Match_Wait();
    case TOVAK_MATCH_WARM_UP: return Match_WarmUp();
    case TOVAK_MATCH_PLAYING: return Match_Play();
    case TOVAK_MATCH_GAME_ENDED: return Match_End();
    case TOVAK_MATCH_NEXT_GAME: return Match_AwaitNextGame();
    case TOVAK_MATCH_SCOREBOARD: return Match_ShowScores();
    case TOVAK_MATCH_NEXT_MAP: return Match_AwaitNextMap();
    case TOVAK_MATCH_FINAL_KILL_CAMERA:
    case TOVAK_MATCH_RESTART: return Match_HoldControls( true );
    default: return;
    }
}

// Undoes what the old state has left running, before Match_Enter sets up the new one. By then
// g_xClientState.m_eGameState already names the new state, so the old one must be taken from the
// parameter.
void Match_Leave( Tovak_Match_State eState )
{
    switch ( eState )
    {
    case TOVAK_MATCH_WAITING_FOR_PLAYERS:
        Match_CloseMenus();
        Mireo_Music::Stop( MATCH_MUSIC_FADE_SECONDS );
        break;
    case TOVAK_MATCH_PLAYING: Tovak_Game_Client::StopCountdownSound(); break;
    case TOVAK_MATCH_SCOREBOARD:
        Tovak_Game_Core::ClearPauseRequests(); // the next state may come before the board has opened
        // Resumes only if the scoreboard or the mode's menu is up; another page that the player
        // has opened stays.
        if ( Tovak_Game_Core::GetPauseScreen() == TOVAK_PAUSE_SCREEN_MODE_MENU ||
             Tovak_Menu_System::GetMenuOnLayer( 0 ) == Tovak_Game_Mode::GetScoreboardMenuId() ) // opened from the pause menu
            Tovak_Game_Core::RequestResume();
        break;
    case TOVAK_MATCH_NEXT_MAP: Mireo_Music::Stop( 0.0f ); break;
    default: break;
    }
}

// ---- Their frames

// The pause screen doesn't tell: from a team's scores one goes back to the pause menu, and from there to the scores.
bool Match_IsScoreboardOpen()
{
    return Tovak_Menu_System::GetCurrentMenuId() == Tovak_Game_Mode::GetScoreboardMenuId() && !Tovak_Menu_System::IsFading();
}

// Runs each frame of the scoreboard state. Once the board has been seen open, it isn't forced on
// the player again. Until then the pause is held at its full length while another page is open,
// and runs down afterwards: with frames of 0.5 s it goes 1.5, 1.0, 0.5, 0.0, and the fourth frame
// asks for the board.
void Match_AwaitScoreboard()
{
    const float fSeconds = Mireo_Timers::GetFrameTime();
    g_xClientState.m_fScoreboardTimeLeft = std::max( g_xClientState.m_fScoreboardTimeLeft - fSeconds, 0.0f );
    // Kept once true: closing the board later must not make it count as unseen.
    g_xClientState.m_bScoreboardShown |= Match_IsScoreboardOpen();
    if ( Tovak_Game_Core::IsPaused() )
        g_xClientState.m_fScoreboardPause = MATCH_SCOREBOARD_PAUSE;
    else if ( !g_xClientState.m_bScoreboardShown && ( g_xClientState.m_fScoreboardPause -= fSeconds ) <= 0.0f )
        Match_ShowScoreboard();
}

// True means that the request is done with, not that it was sent: without a player it is given up,
// as trying again each frame would only repeat the complaint. False keeps it in the queue, for
// UpdatePlaying uses this function as the test for erasing.
bool Match_Send( uint16_t usMsgID )
{
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    return !MIREO_VERIFY( pxPlayer, "Failed to find player - player must be created" ) ||
           Tovak_Game_Client::SendToServer( Mireo_Network::AllocateMessage( usMsgID ), pxPlayer->GetGuid(), true );
}

// Now, or else as soon as there is a message for it.
void Match_Request( uint16_t usMsgID )
{
    if ( !Match_Send( usMsgID ) )
        g_xClientState.m_ausUnsentRequests.push_back( usMsgID );
}
}

void Tovak_Game_Client_Network::UpdatePlaying()
{
    // The mode's strategy and the countdown sound run only while playing. The steps below run in
    // every state, so requests and the watch on the connection go on between games too.
    if ( IsGamePlaying() )
    {
        GetStrategy().Update();
        Tovak_Game_Client::UpdateCountdownSound();
    }
    else if ( Tovak_Game_Client::GetGameState() == TOVAK_MATCH_SCOREBOARD )
    {
        Match_AwaitScoreboard();
    }
    // Tries each waiting request once a frame, in the order in which they were asked, and removes
    // those that Match_Send reports as done. The rest keep their order for the next frame.
    std::erase_if( g_xClientState.m_ausUnsentRequests, Match_Send );
    Tovak_Game_Client::WatchConnection();
    g_xClientState.m_fElapsedTime = Mireo_Timers::GetTotalRealTime() - g_xClientState.m_fStartClock;
}

// ---- The match

void Tovak_Game_Client_Network::SetGameState( Tovak_Match_State eState )
{
    // The range is checked before the state is stored. A state that is repeated is ignored, or its
    // entry would run again and, for example, restart the clock of a running game or the time of
    // the scoreboard.
    if ( !MIREO_VERIFY( eState >= TOVAK_MATCH_NONE && eState <= TOVAK_MATCH_RESTART, "Invalid game state." ) ||
         eState == g_xClientState.m_eGameState )
        return;

    // The new state is stored before the old one is left, so code called from either step finds
    // the new one in g_xClientState.
    Match_Leave( std::exchange( g_xClientState.m_eGameState, eState ) );
    Match_Enter( eState );
}

void Tovak_Game_Client_Network::OnFirstGameState( Tovak_Match_State eState )
{
    // When the players are still being waited for, this alone is enough, as Match_Wait asks for
    // the info page itself. The tests below are for those who come in later.
    SetGameState( eState );
    // A warm-up or a running game shows him the info page first. In a later state, such as the
    // scoreboard, there is no such page, so he is reported ready at once.
    if ( eState == TOVAK_MATCH_WARM_UP || eState == TOVAK_MATCH_PLAYING )
        Tovak_Game_Core::RequestGameInfoMenu( TOVAK_PAUSE_REQUEST_OPEN );
    else if ( eState > TOVAK_MATCH_PLAYING )
        SendReady();
}

void Tovak_Game_Client_Network::SelectModeStrategy()
{
    Tovak_Game_Info::Log( "GAME CLIENT : Starting a %s game.", Match_GetModeName( Tovak_Game_Mode::GetGameModeType() ) );
    GetStrategy().Start();
}

Tovak_Game_Mode_Strategy_Client& Tovak_Game_Client_Network::GetStrategy()
{
    // Looked up by the current mode at each call and not kept here, so the mode must be set before
    // a match state arrives that starts its strategy.
    return Tovak_Game_Mode_Strategy_Client::Get( Tovak_Game_Mode::GetGameModeType() );
}

bool Tovak_Game_Client_Network::IsGamePlaying()
{
    return Tovak_Game_Client::GetGameState() == TOVAK_MATCH_PLAYING;
}

float Tovak_Game_Client_Network::GetScoreboardTimeLeft()
{
    return g_xClientState.m_fScoreboardTimeLeft;
}

bool Tovak_Game_Client_Network::IsMatchComplete()
{
    return g_xClientState.m_bMatchComplete;
}

// ---- Requests

void Tovak_Game_Client_Network::SendReady()
{
    Match_Request( TOVAK_MSG_READY );
}

void Tovak_Game_Client_Network::SendContinue()
{
    // The flag is set even if no message could be had, because the request then waits in the
    // queue; a second press would otherwise queue a second one.
    if ( !std::exchange( g_xClientState.m_bContinueSent, true ) )
        Match_Request( TOVAK_MSG_CONTINUE );
}

void Tovak_Game_Client_Network::SendTeamRequest( uint32_t uPlayer, int iTeam )
{
    // An answer to an earlier request that nobody has taken is thrown away, so that the menu can't
    // mistake it for the answer to this one.
    g_xClientState.m_xTeamReply.reset();
    Tovak_Game_Client::SendToServer( Mireo_Network::CreateMessage( TOVAK_MSG_REQUEST_TEAM, int32_t{ iTeam } ), uPlayer, true );
}

std::optional<Tovak_Message_TeamReply> Tovak_Game_Client_Network::TakeTeamReply()
{
    // Taking it leaves nothing behind, so a menu may ask each frame and acts on an answer once.
    return std::exchange( g_xClientState.m_xTeamReply, std::nullopt );
}

// ---- Questions

bool Tovak_Game_Client_Network::IsFriendlyPlayer( uint32_t uPlayer )
{
    const Tovak_PlayerEntity* const pxLocal = Tovak_Game_Core::GetPlayer( 0 );
    const Tovak_ClientEntity_Player* const pxBody = pxLocal ? pxLocal->GetClientEntity() : nullptr;
    const Tovak_ClientEntity_Player* const pxOther = Tovak_ClientEntity_Player::FindByGuid( uPlayer );
    // Both bodies must exist before the strategy gets references to them. A player who is missing
    // or hidden counts as not friendly, whatever the mode says.
    return pxBody && pxOther && !pxOther->IsHidden() && GetStrategy().IsFriendly( *pxBody, *pxOther );
}

const Mireo_UnicodeChar* Tovak_Game_Client_Network::GetObjectiveText()
{
    return GetStrategy().GetObjectiveText();
}

int Tovak_Game_Client_Network::GetMarkerPositions( const Tovak_ClientEntity_Player& xPlayer, Mireo_Vector_3& xFirst,
                                                   Mireo_Vector_3& xSecond )
{
    return GetStrategy().GetMarkerPositions( xPlayer, xFirst, xSecond );
}
