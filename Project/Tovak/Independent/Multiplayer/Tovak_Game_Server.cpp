// The life of the game server: its levels, its frame and its part of a saved game.

#include "Multiplayer/Tovak_Game_Server.h"

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Platform_Core.h"
#include "Director/Tovak_Director.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_ServerEntity_Event.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_LoadEnvironment.h"
#include "Game/Tovak_Mission_State.h"
#include "Game/Tovak_Mission_System.h"
#include "Game/Tovak_Record_Parts.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"
#include "Multiplayer/Tovak_Game_Server_State.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_Client.h"
#include "Network/Tovak_MsgID.h"
#include "Network/Tovak_Server.h"
#include "Scoring/Tovak_Score_System.h"

namespace
{
// SendRegularMessages sets its timer back to zero instead of subtracting this interval, so a frame
// that lasts five seconds brings one send of the scores and not two.
constexpr float SERVER_SCORE_INTERVAL = 2.0f; // seconds
// Extra speed of the score timer, added to its normal one. Once the match is complete each second
// counts 1 + 1.5 = 2.5, so the interval of 2 seconds passes in 0.8 seconds of real time.
constexpr float SERVER_COMPLETE_MATCH_HASTE = 1.5f;
constexpr float SERVER_GAME_INFO_INTERVAL = 1.5f;

// Written with the chunk, and the highest version that Server_ChunkFields accepts. A new field
// needs a higher number and a test of the version like that of m_fElapsedTime, or older saves
// would be read out of step.
constexpr uint32_t SERVER_CHUNK_VERSION = 1;
constexpr size_t SERVER_INFO_PATH_LENGTH = 64;

// False when there is none to go on to.
bool Server_ChooseNextMission()
{
    // A mission named by a load request goes before the usual order. Without one the next mission
    // follows, but only in modes up to TOVAK_GAME_MODE_COOP_NETWORK; the comparison relies on the
    // order of that enum.
    if ( Tovak_Core_Save_Data::s_eLoadMission != TOVAK_MISSION_NULL )
        Tovak_Mission_System::SetMissionForPlatform( TOVAK_MISSION_PLATFORM_PC, Tovak_Core_Save_Data::s_eLoadMission );
    else if ( MIREO_VERIFY( Tovak_Game_Mode::GetGameModeType() <= TOVAK_GAME_MODE_COOP_NETWORK,
                            "shouldn't come through this code path anymore for deathmatch" ) )
        Tovak_Mission_System::AdvanceMission( TOVAK_MISSION_PLATFORM_PC );
    else
        return false;

    // SetMissionFromOptions takes the mission from the options. AdvanceMission calls it next, and
    // without this line it would choose the level of the mission just played again.
    Tovak_Game_Mode::GetGameOptions().m_iMission = Tovak_Mission_System::GetCurrentMission();
    return Tovak_Mission_System::GetCurrentMission() != TOVAK_MISSION_NULL;
}

// Once the level's entities exist.
void Server_InitialiseMission()
{
    // Both callers, LoadMission and RestartMission, come here only after their loading has
    // succeeded.
    Tovak_ServerEntity_Event::UpdateAll();
    Tovak_Game_Info::Log( "SERVER: Client Events INITIALISED" );
    Tovak_Mission_System::SetCurrentMission( Tovak_Mission_System::GetCurrentMission() );
    Tovak_Game_Info::Log( "SERVER: Mission INITIALISED" );
}

// The level's path is only written: a save is read into the level that is loaded.
bool Server_ChunkFields( Mireo_RecordCursor& xRecord )
{
    // One function serves both directions: WriteChunk and ReadChunk run the same list of fields,
    // so their order can't drift apart. Moving a field changes the format of the save.
    const uint32_t uVersion = xRecord.Version( SERVER_CHUNK_VERSION );
    if ( !MIREO_VERIFY( uVersion <= SERVER_CHUNK_VERSION, "Unrecognised chunk version" ) )
        return false;

    Tovak_LoadEnvironment::LevelPathField( xRecord );
    xRecord.Field( g_xServerState.m_fLevelTime );
    // Version 0 holds no elapsed time. After reading such a chunk m_fElapsedTime keeps the value
    // that it had.
    if ( uVersion > 0 )
        xRecord.Field( g_xServerState.m_fElapsedTime );
    Tovak_FlagWord( xRecord, { &g_xServerState.m_bNextMissionSent } );
    return !xRecord.HasFailed();
}
}

// ---- Life

void Tovak_Game_Server::Initialise( const Tovak_Game_Mode_Data& xOptions )
{
    if ( !MIREO_VERIFY( !IsInitialised(), "Tried to initialise game server twice" ) )
        return;

    // Nothing of an earlier game may remain here: clients, timers and the strategy all live in
    // this one object.
    g_xServerState = {};
    Tovak_Game_Mode::Reset();
    Tovak_Game_Info::Log( "SERVER: Game Mode RESET" );
    // StartNetwork and SelectStrategy read the player numbers, the mission and the mode from these
    // options, so they must be in place before either is called.
    Tovak_Game_Mode::SetGameModeData( xOptions );
    Tovak_Game_Info::Log( "SERVER: Game Mode Type SET to %d", xOptions.GetGameModeType() );
    StartNetwork();
    SelectStrategy();
    Tovak_Score_System::InitialiseServer();

    MIREO_ASSERT( !Tovak_Game_Mode::IsGameNetworked(), "shouldn't be mp" );
    // When the level can't be loaded, m_bGameRunning stays false and Server_ValidateJoinRequest
    // answers that the server isn't ready. The server still counts as initialised, so that
    // Shutdown does its work.
    g_xServerState.m_bGameRunning = LoadMission();
    // Set last: until then HandleMessage turns away everything but the news that a player has
    // left.
    g_xServerState.m_bInitialised = true;
}

void Tovak_Game_Server::Shutdown()
{
    if ( !MIREO_VERIFY( IsInitialised(), "Tried to shutdown game server without initialisation" ) )
        return;

    Tovak_Score_System::ShutdownServer();
    Tovak_Game_Info::Log( "SERVER: Game Server SHUTDOWN" );
    Tovak_Game_Mode::Shutdown();
    Tovak_Game_Info::Log( "SERVER: Game Mode SHUTDOWN" );
    // Also drops the client records and the strategy, and makes IsInitialised false. From here on
    // GetStrategy returns its fallback object.
    g_xServerState = {};
}

bool Tovak_Game_Server::IsInitialised()
{
    return g_xServerState.m_bInitialised;
}

void Tovak_Game_Server::SelectStrategy()
{
    // Only the address of the object is kept, and nothing here frees it. The choice doesn't follow
    // a later change of mode by itself; this has to be called again.
    g_xServerState.m_pxStrategy = &Tovak_Game_Mode_Strategy_Server::Select( Tovak_Game_Mode::GetGameModeType() );
}

void Tovak_Game_Server::StartNetwork()
{
    const auto uLocalPlayers = static_cast<uint32_t>( Tovak_Game_Mode::GetNumberOfLocalPlayers() );
    Tovak_Game_Info::Log( "SERVER: Number of local players SET" );
    // Must come before PublishServerInfo, which puts the level path and the current mission into
    // the session data.
    SetMissionFromOptions();

    const bool bNetworked = Tovak_Game_Mode::IsGameNetworked();
    const auto uMaxPlayers = static_cast<uint32_t>( Tovak_Game_Mode::GetMaxPlayers() );
    // The network takes its player and machine limits at initialisation, so one that still runs is
    // closed and set up anew for this game.
    if ( Mireo_Network::IsInitialised() )
        Mireo_Network::Shutdown();
    Mireo_Network::SetPlayingOnInternet( bNetworked && Tovak_Game_Mode::GetGameOptions().IsInternetGame() );
    // A networked game allows for one player on each machine: with 8 players at most, 8 machines.
    // A local game has one machine, however many players share it.
    Mireo_Network::Initialise( { .m_bNetworked = bNetworked,
                                 .m_pfnServerHandler = Tovak_Server::HandleServerMessage,
                                 .m_pfnClientHandler = Tovak_Client::HandleClientMessage,
                                 .m_uLocalPlayers = uLocalPlayers,
                                 .m_uMaxPlayers = uMaxPlayers,
                                 .m_uMaxMachines = bNetworked ? uMaxPlayers : 1 } );
    Tovak_Game_Info::Log( "SERVER: Mireo Network INITIALISED" );
    PublishServerInfo();
}

void Tovak_Game_Server::SetMissionFromOptions()
{
    // The mission id is set in every case, even to TOVAK_MISSION_NULL. The two lines about the
    // level are logged only when a level was found for the mission.
    const int eMission = Tovak_Game_Mode::GetGameOptions().m_iMission;
    if ( eMission != TOVAK_MISSION_NULL && Tovak_LoadEnvironment::ChooseLevelOfMission( eMission ) )
    {
        Tovak_Game_Info::Log( "SERVER: Level Name SET to %s", Tovak_Mission_System::GetLevelFileName( eMission ) );
        Tovak_Game_Info::Log( "SERVER: Level path SET to \"%s\"", Tovak_LoadEnvironment::s_szLevelFileName );
    }
    Tovak_Mission_System::SetCurrentMissionId( eMission );
    Tovak_Game_Info::Log( "SERVER: Mission Set to %d", eMission );
}

void Tovak_Game_Server::PublishServerInfo()
{
    std::vector<uint8_t> aucInfo;
    Mireo_RecordCursor xInfo = Mireo_RecordCursor::Writer( aucInfo );
    // The order and widths here are a format that the reader must share: four bytes passed over,
    // the path in a field of fixed length, the mission as 32 bits, then the mode type. The
    // mission's type is spelled out so that its width doesn't depend on what the getter returns.
    xInfo.Skip( 4 );
    xInfo.FixedText( Tovak_LoadEnvironment::s_szLevelFileName, SERVER_INFO_PATH_LENGTH );
    xInfo.Write<int32_t>( Tovak_Mission_System::GetCurrentMission() );
    xInfo.Write( Tovak_Game_Mode::GetGameModeType() );

    Mireo_Network::SetSessionData( aucInfo );

    Mireo_UnicodeChar wszName[Tovak_Game_Mode_Data::MAX_GAME_NAME_LENGTH + 1];
    const Tovak_ProfileData* const pxHost = Tovak_Game_Mode::GetPlayerProfile( 0 );
    // The name may depend on the host's profile. When the first player has none,
    // TOVAK_PROFILE_NONE is passed instead of an index.
    Tovak_Game_Options::GetGameName( Tovak_Game_Mode::GetGameOptions(), wszName, pxHost ? pxHost->m_iIndex : TOVAK_PROFILE_NONE );
    Mireo_Network::SetHostName( wszName );
}

bool Tovak_Game_Server::LoadMission()
{
    Tovak_Menu_Splash_Screen_System::StartLoadingScreen(
        Tovak_Mission_System::GetLoadingCaption( Tovak_Mission_System::GetCurrentMission() ) );
    // The total is one constant for every level, so the bar may stand short of its end when
    // loading is done; that is why it is set to 1.0f afterwards.
    Mireo_Chunk_Loaders::SetTotalLoadSize( Tovak_LoadEnvironment::USUAL_LEVEL_BYTES );
    Tovak_Menu_Splash_Screen_System::AttachLoadingBar( Tovak_LoadEnvironment::LEVEL_FILE_SHARE );
    Tovak_Game_Info::Log( "GAME SERVER: loading bar SET" );
    if ( !Tovak_LoadEnvironment::LoadCurrentLevel() )
        return false;
    Tovak_Game_Info::Log( "SERVER: Environment LOADED" );

    Tovak_Menu_Splash_Screen_System::SetLoadBarProgress( 1.0f );
    Tovak_Menu_Splash_Screen_System::ReleaseLoadingScreen();
    Mireo_Chunk_Loaders::ClearLoadingBar();
    Tovak_Game_Info::Log( "GAME SERVER: loading bar KILLED" );

    // Needs the entities of the level, and so comes only after LoadCurrentLevel has succeeded.
    Server_InitialiseMission();
    return true;
}

// For the players who have joined already.
void Tovak_Game_Server::StartMission()
{
    // AdvanceMission and RestartMission keep the client records while the bodies are made anew
    // from them. Someone who joins later gets his body in AdmitPlayer instead.
    for ( const Tovak_Client_Record& xClient : GetClients().GetActiveClients() )
    {
        Tovak_ServerEntity_Player::Create( xClient.m_uGuid );
        Tovak_Game_Info::Log( "GAME SERVER: Player (%u) created", xClient.m_uGuid );
    }
    Tovak_Game_Info::Log( "SERVER: Server players CREATED" );

    if ( !Tovak_Game_Core::IsStarted() )
    {
        Tovak_Game_Core::Start();
        Tovak_Game_Info::Log( "SERVER: Game Core STARTED" );
    }
    // Arms Update again. If the flag stayed true, the end of this mission would never be
    // announced.
    g_xServerState.m_bNextMissionSent = false;
}

bool Tovak_Game_Server::AdvanceMission()
{
    if ( !Server_ChooseNextMission() )
        return false;
    Tovak_Game_Info::Log( "SERVER: Mission ADVANCED" );

    // GetElapsedTime and the time sent to the clients start from zero with the new mission, and
    // both message timers begin a full interval.
    g_xServerState.m_fElapsedTime = g_xServerState.m_fScoreTimer = g_xServerState.m_fGameInfoTimer = 0.0f;
    SetMissionFromOptions();
    Tovak_Game_Info::Log( "SERVER: Mission SET" );
    g_xServerState.m_bGameRunning = LoadMission();
    // Bodies are created only in a level that has loaded. After a failure the records remain, but
    // no mission is started.
    if ( g_xServerState.m_bGameRunning )
        StartMission();
    return g_xServerState.m_bGameRunning;
}

bool Tovak_Game_Server::RestartMission()
{
    if ( !MIREO_VERIFY( !Tovak_Game_Mode::IsGameNetworked(), "Mission restarts only supported in non-networked games" ) )
        return false;

    Tovak_Game_Info::Log( "SERVER: Entity System RESET" );
    if ( !Tovak_LoadEnvironment::LoadEntityFile() )
        return false;
    Tovak_Game_Info::Log( "SERVER: Entities LOADED" );

    Server_InitialiseMission();
    StartMission();
    g_xServerState.m_fElapsedTime = 0.0f;
    // SendRegularMessages sends when the timer is greater than the interval, so the next frame is
    // enough: 1.5 + 0.016 > 1.5.
    g_xServerState.m_fGameInfoTimer = SERVER_GAME_INFO_INTERVAL; // the client's clock follows at once
    return true;
}

bool Tovak_Game_Server::WriteChunk( Mireo_SaveBlock& xBlock )
{
    // ReadChunk expects the same order: first the server's fields, then the options of the mode.
    return xBlock.AddChunk( CHUNK_TAG, SERVER_CHUNK_VERSION, []( Mireo_RecordCursor& xRecord ) {
        Server_ChunkFields( xRecord );
        Tovak_Game_Options::WriteModeRecord( xRecord, Tovak_Game_Mode::GetGameOptions() );
    } );
}

bool Tovak_Game_Server::ReadChunk( Mireo_RecordCursor& xBody )
{
    // The network and the local players were made for this mode, and the level for this mission.
    Tovak_Game_Mode_Data& xRunning = Tovak_Game_Mode::GetGameOptions();
    // Reading goes into a copy, so a record that is broken or belongs to another mode or mission
    // leaves the running options untouched.
    Tovak_Game_Mode_Data xSaved = xRunning;
    if ( !Server_ChunkFields( xBody ) || !Tovak_Game_Options::ReadModeRecord( xBody, xSaved ) ||
         !MIREO_VERIFY( xSaved.m_eGameModeType == xRunning.m_eGameModeType && xSaved.m_iMission == xRunning.m_iMission,
                        "The save is of another mode or mission" ) )
        return false;

    // A reference to the options in use, so this assignment puts the saved ones into force.
    xRunning = xSaved;
    return true;
}

// ---- Frame

void Tovak_Game_Server::Update()
{
    // The two clocks run on game time, while SendRegularMessages counts frame time, so that
    // messages go on when the game stands still.
    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    Tovak_Score_System::UpdateServer();
    g_xServerState.m_fElapsedTime += fSeconds;
    g_xServerState.m_fLevelTime += fSeconds;

    SendRegularMessages();

    // The exchange is reached only after the mission has ended. It returns false the first time,
    // which sends both messages, and true in later frames, until StartMission clears the flag.
    if ( Tovak_Mission_State::HasMissionEnded() && !std::exchange( g_xServerState.m_bNextMissionSent, true ) )
    {
        SendStatsUpdate();
        SendNextMission();
    }
}

// By the real time, for a paused game's client must not think its server gone.
void Tovak_Game_Server::SendRegularMessages()
{
    g_xServerState.m_fScoreTimer += Mireo_Timers::GetFrameTime();
    if ( Tovak_Game_Server_Network::IsMatchComplete() )
        g_xServerState.m_fScoreTimer += Mireo_Timers::GetFrameTime() * SERVER_COMPLETE_MATCH_HASTE;
    if ( g_xServerState.m_fScoreTimer > SERVER_SCORE_INTERVAL )
    {
        g_xServerState.m_fScoreTimer = 0.0f;
        SendScores( MIREO_DEST_ALL_CLIENTS );
        if ( Tovak_Game_Mode::IsTeamDeathmatch() )
            SendTeamScores( MIREO_DEST_ALL_CLIENTS, false );
    }
    g_xServerState.m_fGameInfoTimer += Mireo_Timers::GetFrameTime();
    if ( g_xServerState.m_fGameInfoTimer > SERVER_GAME_INFO_INTERVAL )
    {
        g_xServerState.m_fGameInfoTimer = 0.0f;
        // May be lost without harm, for the next one follows after the same short interval.
        SendServerMessage( MIREO_DEST_ALL_CLIENTS, TOVAK_MSG_GAME_INFO, false );
        // Runs at the pace of the game info, so a silent client may be noticed about 1.5 seconds
        // after his time is up.
        CheckClientTimeouts();
    }
}

// ---- Players

void Tovak_Game_Server::SetPlayerTeam( Tovak_ServerEntity_Player& xPlayer, int iTeam )
{
    // Without this, choosing his own team again would throw a player out of his vehicle.
    if ( xPlayer.m_eTeam == iTeam )
        return;

    if ( const Tovak_ServerEntity_Actor* const pxVehicle = xPlayer.GetVehicle(); pxVehicle && !xPlayer.IsDestroyed() )
        pxVehicle->GetDirector()->RequestDetach( xPlayer.GetGuid(), 0 );
    xPlayer.SetTeam( static_cast<Tovak_Team>( iTeam ) );
}

// ---- Questions

Tovak_Game_Info& Tovak_Game_Server::GetClients()
{
    return g_xServerState.m_xClients;
}

Tovak_Game_Mode_Strategy_Server& Tovak_Game_Server::GetStrategy()
{
    // Stands in before a strategy is selected and after Shutdown, so callers can use the reference
    // without a test for null.
    static Tovak_Game_Mode_Strategy_Server s_xWithoutGame;
    return g_xServerState.m_pxStrategy ? *g_xServerState.m_pxStrategy : s_xWithoutGame;
}

bool Tovak_Game_Server::IsRespawnAllowed( uint32_t uPlayer )
{
    const Tovak_Match_State eState = g_xServerState.m_eMatchState;
    // Relies on the order of the enum: each state up to and including TOVAK_MATCH_PLAYING allows
    // it, except TOVAK_MATCH_NONE. The strategy has the last word on the single player.
    return eState != TOVAK_MATCH_NONE && eState <= TOVAK_MATCH_PLAYING && GetStrategy().CanRespawn( uPlayer );
}

float Tovak_Game_Server::GetElapsedTime()
{
    return g_xServerState.m_fElapsedTime;
}
