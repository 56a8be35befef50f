// The states of a match, from the wait for players to the next map. Every change is told to all clients.

#include "Multiplayer/Tovak_Game_Server_Network.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Mireo_LevelRecords.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_ServerEntity_Event.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Spawn_System.h"
#include "Game/Tovak_Mission_System.h"
#include "Multiplayer/Mireo_GameSpy_QR2.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Multiplayer/Tovak_Game_Server_State.h"
#include "Multiplayer/Tovak_Match_Console.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Scoring/Tovak_Score_System.h"

namespace
{
using Server = Tovak_Game_Server_Network;

// Seconds in a state.
constexpr float MATCH_WARM_UP_TIME = 3.0f;
// Between two games of an unfinished match these add up to 2 + 4 + 40 + 5 and the warm-up's 3,
// about 54 seconds when nobody shortens the scoreboard.
constexpr float MATCH_GAME_ENDED_TIME = 2.0f;
constexpr float MATCH_AWARDS_TIME = 4.0f;
constexpr float MATCH_NEXT_GAME_TIME = 5.0f;
constexpr float MATCH_NEXT_MAP_TIME = 3.0f;
constexpr float MATCH_RESTART_TIME = 4.0f;

// The more players have seen enough, the faster a wait runs: this many times faster when all have.
constexpr float MATCH_READY_HASTE = 2.0f;
constexpr float MATCH_CONTINUE_HASTE = 4.0f;

int Match_CountClients()
{
    return Tovak_Game_Server::GetClients().GetNumberOfClients();
}

void Match_SetAllPlayersTo( Tovak_MultiplayerPlayerState eState )
{
    Tovak_ServerEntity_Player::s_xPlayerList.ForEach(
        [=]( Tovak_ServerEntity_Player& xPlayer ) { xPlayer.SetMultiplayerState( eState ); } );
}

// True at the end of a wait that the players may shorten, at once when all of them want that.
bool Match_UpdateWait( float fSeconds, size_t uPlayers, float fHaste )
{
    const int iClients = Match_CountClients();
    // Without clients the share is 0, which avoids a division by zero and keeps the wait from
    // ending at once. ForgetPlayer takes leavers out of the lists, so they don't raise the share.
    const float fShare = iClients > 0 ? static_cast<float>( uPlayers ) / static_cast<float>( iClients ) : 0.0f;
    // With 4 of 8 ready and a haste of 2 the timer runs at 1 + 2 * 0.5 = 2, so the wait of 20
    // seconds takes 10.
    g_xServerState.m_fStateTimer += Mireo_Timers::GetFrameTime() * ( 1.0f + fHaste * fShare );
    return g_xServerState.m_fStateTimer >= fSeconds || fShare >= 1.0f;
}

// ---- Waiting for players

void Match_EnterWaiting()
{
    // Each wait starts with nobody ready. The list then lasts through all the games of the match,
    // since Match_EnterPlay brings in those on it every time.
    g_xServerState.m_auReadyPlayers.clear();
    Match_SetAllPlayersTo( TovakPlayer_Spectate );
    Tovak_Game_Info::Log( "GAME SERVER: Player set to SPECTATING state" );
    Tovak_Game_Server::SelectStrategy();
    Server::ResetGameValues( true );
    // Also switches off sudden death, which would otherwise reach into the next match.
    Server::ResetAnnouncements();
    Tovak_Score_System::ResetServer();
    Tovak_Game_Info::Log( "GAME SERVER: Score system INITIALISED" );
    if ( Tovak_Game_Mode::IsTeamDeathmatch() )
    {
        Tovak_ServerEntity_Player::s_xPlayerList.ForEach(
            []( Tovak_ServerEntity_Player& xPlayer ) { Tovak_Game_Server::SetPlayerTeam( xPlayer, TOVAK_TEAM_NEUTRAL ); } );
    }
    Tovak_Game_Info::Log( "GAME SERVER: waiting for players STARTED." );
}

void Match_UpdateWaiting()
{
    // The order matters: while there are too few players the second test isn't reached and the
    // timer stands still. It goes on from where it stopped when enough are there again.
    if ( Tovak_Game_Server::GetStrategy().HasEnoughPlayers( Match_CountClients() ) &&
         Match_UpdateWait( Server::WAITING_TIME, g_xServerState.m_auReadyPlayers.size(), MATCH_READY_HASTE ) )
        Server::SetGameState( TOVAK_MATCH_WARM_UP );
}

// ---- Warm-up

void Match_EnterWarmUp()
{
    Server::ResetLevelEntities();
    // Not a full reset: the leaders, the game number and the turns in the special role carry over
    // from game to game within a match.
    Server::ResetGameValues( false );
    Server::ResetAnnouncements(); // each round of a match has its own
    Tovak_Game_Server::GetStrategy().OnWarmUp();
    Match_SetAllPlayersTo( TovakPlayer_Spectate );
    if ( Tovak_Game_Mode::IsTeamDeathmatch() )
    {
        // After everybody was set to spectate, because PutPlayerInGame starts from the player's
        // present state and team and lets the strategy adjust them. In the other modes players
        // come in when play starts.
        for ( const Tovak_Client_Record& xClient : Tovak_Game_Server::GetClients().GetActiveClients() )
            Server::PutPlayerInGame( xClient.m_uGuid );
    }
    Tovak_Game_Info::Log( "GAME SERVER: Warmp up STARTED." );
}

// ---- Play

void Match_EnterPlay()
{
    // One who isn't on the list yet stays a spectator; AddReadyPlayer lets him in when he reports
    // during play.
    for ( const uint32_t uPlayer : g_xServerState.m_auReadyPlayers )
    {
        if ( Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( uPlayer ) )
            pxPlayer->EnterMatch();
    }
    // Puts the clock back to zero, so that the warm-up doesn't count against the time limit.
    Server::ResetGameValues( false );
    Tovak_Game_Server::GetStrategy().OnPlayStart();
    // Counts from 1, since a full reset sets it to 0. OnPlayStart above still sees the number of
    // the game before.
    ++g_xServerState.m_iGameNumber;
    // Zero means no limit, which is how the tests of the outcome read it.
    g_xServerState.m_fTimeLimit = static_cast<float>( Tovak_Game_Mode::GetRoundTimeLimit() );
    Server::BriefAllClients();
    Tovak_Game_Info::Log( "GAME SERVER: game STARTED." );
}

void Match_UpdatePlay()
{
    Tovak_Game_Mode_Strategy_Server& xStrategy = Tovak_Game_Server::GetStrategy();
    xStrategy.Update();
    g_xServerState.m_fElapsedTime += Mireo_Timers::GetFrameTime();
    // Comes before the test for the end: when too many have left, the match goes back to waiting,
    // without awards or a scoreboard.
    if ( !xStrategy.HasEnoughPlayers( Match_CountClients() ) )
        Server::SetGameState( TOVAK_MATCH_WAITING_FOR_PLAYERS );
    else if ( Server::IsGameOver() )
        Server::SetGameState( TOVAK_MATCH_GAME_ENDED );
    else
        Server::UpdateAnnouncements();
}

void Match_LeavePlay()
{
    // Runs however play is left: by a limit, too few players, a restart, a map change or
    // StopPlaying. SetGameState ignores state changes asked for in here.
    Tovak_Game_Server::GetStrategy().OnPlayEnd();
}

// ---- The end of a game

void Match_EnterGameEnded()
{
    Tovak_Game_Info::SendToClients( Tovak_Score_System::CreateMPStatsMessage(), MIREO_DEST_ALL_CLIENTS, true );
    Tovak_Game_Info::Log( "GAME SERVER: MP Stats Update Message Sent to client." );
    // Decided once and kept. The awards, the scoreboard and TellOfEarlierGames read the stored
    // answer, so a player who joins or leaves meanwhile can't change it halfway.
    g_xServerState.m_bMatchComplete = Server::IsMatchComplete();
    if ( g_xServerState.m_bMatchComplete )
        Tovak_Game_Info::SendToClients( Mireo_Network::AllocateMessage( TOVAK_MSG_GAME_ENDED ), MIREO_DEST_ALL_CLIENTS, true );
    Tovak_Game_Info::Log( "GAME SERVER: game ENDED." );
}

void Match_EnterAwards()
{
    Server::ResetGameValues( false );
    // An objective mode gives awards of its own after each game; the common ones come only when
    // its whole match is complete.
    if ( !Tovak_Game_Mode::IsObjectiveMode() || g_xServerState.m_bMatchComplete )
        Server::SendAwardMessages();
    else
        Tovak_Game_Server::GetStrategy().SendGameAwards();
    Tovak_Game_Info::Log( "GAME SERVER: Awards STARTED." );
}

void Match_EnterNextGame()
{
    Tovak_ConsoleMessage_System::SendToAllPlayers( TOVAK_CONSOLE_NEXT_GAME );
    // Left until the scoreboard is over, as the awards are worked out from these scores.
    Tovak_Score_System::ResetServerFragCounts();
}

// ---- The scoreboard

void Match_EnterScoreboard()
{
    // Otherwise those who pressed on at the last scoreboard would shorten this one too.
    g_xServerState.m_auContinuedPlayers.clear();
}

void Match_UpdateScoreboard()
{
    const bool bComplete = g_xServerState.m_bMatchComplete;
    g_xServerState.m_fElapsedTime = g_xServerState.m_fStateTimer; // for those who join now
    if ( !Match_UpdateWait( Server::GetScoreboardTime( bComplete ), g_xServerState.m_auContinuedPlayers.size(),
                            MATCH_CONTINUE_HASTE ) )
        return;

    // The match goes on with the same settings and with the turns in the special role kept.
    if ( !bComplete )
        return Server::SetGameState( TOVAK_MATCH_NEXT_GAME );

    // Between matches is where settings accepted meanwhile take effect. It stands before the count
    // below, so a new number of games per map is already used there.
    Server::ChangeServerSettings( Tovak_Game_Mode::GetPreviousSettings() );
    g_xServerState.m_iGameNumber = 0;
    // With 2 games per map the first complete match makes this 1 and leads back to waiting on the
    // same map, and the second makes it 2 and leads to the next map. A value of 0 or 1 changes the
    // map after each match.
    const bool bMapDone = ++g_xServerState.m_iGamesPlayed >= Tovak_Game_Mode::GetGameOptions().m_iGamesPerMap;
    Server::SetGameState( bMapDone ? TOVAK_MATCH_NEXT_MAP : TOVAK_MATCH_WAITING_FOR_PLAYERS );
}

// ---- The next map

bool Match_IsAvailable( int eMission )
{
    return Tovak_Mission_System::IsMission( eMission ) &&
           ( Tovak_Mission_System::GetMissionFlags( eMission ) & TOVAK_MISSION_PLATFORM_PC );
}

// Passes over what this game folder lacks; the same map again when there is no other.
int Match_ChooseNextMission( Tovak_Mission_Rotation& xRotation )
{
    // An available voted map goes first and leaves the rotation where it stands, so the rotation
    // later continues as if there had been no vote.
    if ( Match_IsAvailable( g_xServerState.m_eVotedMission ) )
        return g_xServerState.m_eVotedMission;

    for ( int iTry = 0; iTry < xRotation.m_iCount; ++iTry )
    {
        // Tries each slot once, starting after the current one and coming to the current one last:
        // with 3 maps and current 2 it looks at 0, 1, 2. The position is written to the caller's
        // rotation, so the next change goes on from there. With an empty rotation the loop doesn't
        // run and there is no division by zero.
        xRotation.m_iCurrent = ( xRotation.m_iCurrent + 1 ) % xRotation.m_iCount;
        if ( const int eMission = xRotation.m_aiMissions[xRotation.m_iCurrent]; Match_IsAvailable( eMission ) )
            return eMission;
    }
    return Tovak_Mission_System::GetCurrentMission();
}

// The settings are those of the next map before anybody is told of it: whoever loads it will join by them.
void Match_EnterNextMap()
{
    g_xServerState.m_iGamesPlayed = 0;
    // A reference to the stored settings: the mission and the rotation position are changed in
    // place and last beyond this function.
    Tovak_Game_Mode_Data& xNext = Tovak_Game_Mode::GetPreviousSettings();
    xNext.m_iMission = Match_ChooseNextMission( xNext.m_xRotation );
    Tovak_Mission_System::SetCurrentMissionId( xNext.m_iMission );
    Tovak_Game_Info::Log( "GAME SERVER: Mission ADVANCED" );
    Server::ResetGameValues( true );
    Match_SetAllPlayersTo( TovakPlayer_Spectate );
    Server::ChangeServerSettings( xNext );
    Tovak_Game_Info::Log( "GAME SERVER: Next Mission Requested" );
    Tovak_Game_Server::SendNextMission( xNext.m_iMission );
}

void Match_UpdateNextMap()
{
    g_xServerState.m_fStateTimer += Mireo_Timers::GetFrameTime();
    // There is no next state to go to from here. The flag asks the core to load, and the state
    // lasts until it calls StopPlaying.
    g_xServerState.m_bLevelChangeRequested = g_xServerState.m_fStateTimer >= MATCH_NEXT_MAP_TIME;
}

void Match_LeaveNextMap()
{
    // A vote holds for one map change only; kept, it would win over the rotation at the next one.
    g_xServerState.m_eVotedMission = TOVAK_MISSION_NULL;
}

// ---- Restart

void Match_EnterRestart()
{
    const Tovak_Game_Mode_Data& xNext = Tovak_Game_Mode::GetPreviousSettings();
    // Takes the mode from the coming settings, which may differ from the one just played.
    Tovak_ConsoleMessage_System::SendToAllPlayers( TOVAK_CONSOLE_RESTART, xNext.GetGameModeType() );
    Server::ChangeServerSettings( xNext );
    Mireo_GameSpy_QR2::SendStateChanged();
}

// ---- The table

struct Match_Handlers
{
    // One row for each state, found by the enum's value. A null pointer means that the step does
    // nothing.
    void ( *m_pfnEnter )();
    void ( *m_pfnUpdate )();
    void ( *m_pfnLeave )();
};

// The time and the next state are template arguments, so each use in the table is a plain function
// without parameters and fits m_pfnUpdate.
template <float fSECONDS, Tovak_Match_State eNEXT> void Match_Pass()
{
    g_xServerState.m_fStateTimer += Mireo_Timers::GetFrameTime();
    if ( g_xServerState.m_fStateTimer > fSECONDS )
        Server::SetGameState( eNEXT );
}

// clang-format off
constexpr Match_Handlers s_axMatchHandlers[] =
{
    { nullptr,               nullptr,                                                           nullptr },
    { Match_EnterWaiting,    Match_UpdateWaiting,                                               nullptr },
    { Match_EnterWarmUp,     Match_Pass<MATCH_WARM_UP_TIME, TOVAK_MATCH_PLAYING>,               nullptr },
    { Match_EnterPlay,       Match_UpdatePlay,                                                  Match_LeavePlay },
    { nullptr,               nullptr,                                                           nullptr }, // nobody asks for it
    { Match_EnterGameEnded,  Match_Pass<MATCH_GAME_ENDED_TIME, TOVAK_MATCH_AWARDS>,             nullptr },
    { Match_EnterAwards,     Match_Pass<MATCH_AWARDS_TIME, TOVAK_MATCH_SCOREBOARD>,             nullptr },
    { Match_EnterNextGame,   Match_Pass<MATCH_NEXT_GAME_TIME, TOVAK_MATCH_WARM_UP>,             nullptr },
    { Match_EnterScoreboard, Match_UpdateScoreboard,                                            nullptr },
    { Match_EnterNextMap,    Match_UpdateNextMap,                                               Match_LeaveNextMap },
    { Match_EnterRestart,    Match_Pass<MATCH_RESTART_TIME, TOVAK_MATCH_WAITING_FOR_PLAYERS>,   nullptr },
};
// clang-format on
static_assert( std::size( s_axMatchHandlers ) == TOVAK_MATCH_RESTART + 1, "one row per state, in enum order" );

void Match_Run( void ( *pfnHandler )() )
{
    if ( pfnHandler )
        pfnHandler();
}
}

// ---- The state

// Leaving may score points that would end the game once more.
void Tovak_Game_Server_Network::SetGameState( Tovak_Match_State eState )
{
    // A reference, so it shows the old state up to the assignment below and the new one after it.
    Tovak_Match_State& eCurrent = g_xServerState.m_eMatchState;
    // Asking for the present state does nothing: no enter step runs and the timer isn't reset. A
    // request made during a leave step is dropped, not kept for later. The range check guards the
    // index into the table.
    if ( eState == eCurrent || g_xServerState.m_bLeavingState ||
         !MIREO_VERIFY( eState >= TOVAK_MATCH_NONE && eState <= TOVAK_MATCH_RESTART, "Invalid game state." ) )
        return;

    g_xServerState.m_bLeavingState = true;
    Match_Run( s_axMatchHandlers[eCurrent].m_pfnLeave );
    g_xServerState.m_bLeavingState = false;

    // Set before the enter step runs, so what that step calls already finds the new state and a
    // timer at zero.
    eCurrent = eState;
    g_xServerState.m_fStateTimer = 0.0f;
    Match_Run( s_axMatchHandlers[eState].m_pfnEnter );
    // After the enter step, so the clients are told of the state with its values already in place.
    Tovak_Game_Server::SendServerMessage( MIREO_DEST_ALL_CLIENTS, TOVAK_MSG_GAME_STATE, true );
}

void Tovak_Game_Server_Network::UpdateGameState()
{
    Match_Run( s_axMatchHandlers[g_xServerState.m_eMatchState].m_pfnUpdate );
}

bool Tovak_Game_Server_Network::IsGameInProgress()
{
    MIREO_ASSERT( Tovak_Game_Mode::IsGameNetworked(), "Wrong game mode." );
    return g_xServerState.m_eMatchState == TOVAK_MATCH_PLAYING;
}

void Tovak_Game_Server_Network::ResetLevelEntities()
{
    for ( Mireo_Entity_System::Iterator xAt; !xAt.IsDone(); xAt.Next() )
    {
        Mireo_ServerEntity* const pxEntity = xAt.GetCurrent();
        if ( pxEntity->IsMarkedForDeletion() )
            continue;
        // The guid tells the two kinds apart: from this value up an entity was created during the
        // game and goes, below it the entity belongs to the level and is put back.
        if ( pxEntity->GetGuid() >= MIREO_GUID_GAMECREATEDENTITY_START )
            pxEntity->Destroy();
        else
            pxEntity->ResetForMultiplayer();
    }
    Tovak_Game_Info::Log( "GAME SERVER: Game Entities DESTROYED" );
    // After the loop, so that what is built here isn't visited by it.
    Mireo_LevelRecords::BuildLost();
    Tovak_ServerEntity_Event::UpdateAll();
    Tovak_Game_Core::StartLevel();
    Tovak_Game_Info::Log( "GAME SERVER : level RESTARTED" );
}

void Tovak_Game_Server_Network::ResetGameValues( bool bFull )
{
    g_xServerState.m_fScoreTimer = g_xServerState.m_fElapsedTime = 0.0f;
    Tovak_Game_Spawn_System::Reset();
    // The respawn time comes from the mode data, which must therefore be in place before this is
    // called.
    Tovak_Game_Spawn_System::SetRespawnTime( Tovak_Game_Mode::GetRespawnTime() );
    Tovak_Game_Info::Log( "GAME SERVER: Respawning time set to %3.1fs", Tovak_Game_Mode::GetRespawnTime() );
    if ( !bFull )
        return;

    // From here on come the values that last for a whole match, so the calls between its games
    // pass false and stop above.
    ResetLeaders();
    g_xServerState.m_iGameNumber = 0;
    for ( int iClient = 0; iClient < TOVAK_MAX_CLIENTS; ++iClient )
    {
        // The game number and each client's m_iLastRoleGame go back to 0 together; a number left
        // from the old count would mean nothing in the new one.
        if ( Tovak_Client_Record* const pxClient = Tovak_Game_Server::GetClients().GetClientInfo( iClient, false ) )
            pxClient->m_iRoleTurns = pxClient->m_iLives = pxClient->m_iLastRoleGame = 0;
    }
}

bool Tovak_Game_Server_Network::ChangeServerSettings( const Tovak_Game_Mode_Data& xSettings )
{
    // Equal settings end it here, so callers may pass the stored ones at any change of state
    // without a needless message to the clients.
    if ( xSettings == Tovak_Game_Mode::GetGameOptions() )
        return false;

    // Compared before the data is replaced; afterwards both sides would be the same mode.
    const bool bOtherMode = xSettings.GetGameModeType() != Tovak_Game_Mode::GetGameModeType();
    Tovak_Game_Mode::ReplaceGameModeData( xSettings );
    // After the replacement, so that the strategy is chosen by the new settings.
    Tovak_Game_Server::SelectStrategy();
    if ( bOtherMode )
        Tovak_Score_System::ResetServer(); // it keeps other scores
    Tovak_Game_Server::SendServerMessage( MIREO_DEST_ALL_CLIENTS, TOVAK_MSG_SERVER_SETTINGS, true );
    Tovak_Game_Info::Log( "GAME SERVER : Server Settings changed. Broadcasting the new settings." );
    return true;
}

// ---- The host's commands, and that of a vote

bool Tovak_Game_Server_Network::RotateMap()
{
    // Read first, because after the next line the old state is gone. If the map is already
    // changing, SetGameState does nothing and the answer is false.
    const bool bMay = g_xServerState.m_eMatchState != TOVAK_MATCH_NEXT_MAP;
    SetGameState( TOVAK_MATCH_NEXT_MAP );
    Tovak_Game_Info::Log( bMay ? "GAME SERVER: RotateMap Request succeeded" : "GAME SERVER: RotateMap Request failed" );
    return bMay;
}

bool Tovak_Game_Server_Network::SetVotedMap( int eMission )
{
    if ( g_xServerState.m_eMatchState == TOVAK_MATCH_NEXT_MAP ) // the clients have been told of another
        return false;
    // Before the change of state, as Match_EnterNextMap runs inside it and reads the vote there.
    g_xServerState.m_eVotedMission = eMission;
    SetGameState( TOVAK_MATCH_NEXT_MAP );
    Tovak_Game_Info::Log( "GAME SERVER: VotedMap Request succeeded" );
    return true;
}

bool Tovak_Game_Server_Network::RestartMap()
{
    if ( g_xServerState.m_eMatchState == TOVAK_MATCH_NEXT_MAP )
        return false;
    // The count of matches on this map starts again. RestartGame leaves it as it is and works only
    // during play, while this one works in any state but the map change.
    g_xServerState.m_iGamesPlayed = 0;
    SetGameState( TOVAK_MATCH_RESTART );
    Tovak_Game_Info::Log( "GAME SERVER : Map Restarted" );
    return true;
}

bool Tovak_Game_Server_Network::RestartGame()
{
    if ( !IsGameInProgress() )
        return false;
    SetGameState( TOVAK_MATCH_RESTART );
    Tovak_Game_Info::Log( "GAME SERVER : Game Restarted" );
    return true;
}
