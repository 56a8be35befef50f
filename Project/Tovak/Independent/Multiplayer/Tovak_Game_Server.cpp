#include "Multiplayer/Tovak_Game_Server.h"

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"
#include "Core/Tovak_Platform_Core.h"
#include "Entity/Tovak_ServerEntity_Event.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_LoadEnvironment.h"
#include "Game/Tovak_Mission_System.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_Client.h"
#include "Network/Tovak_MsgID.h"
#include "Network/Tovak_Server.h"
#include "Scoring/Tovak_Score_System.h"

namespace
{
constexpr uint32_t USUAL_LEVEL_BYTES = 10'000'000; // for the bar, when the file doesn't state its size
constexpr float LEVEL_FILE_SHARE = 0.8f;           // of the bar; the rest is for textures and shaders

bool s_bInitialised = false;
bool s_bGameRunning = false;

void SendToPlayersMachine( Mireo_Message* pxMessage, uint32_t uPlayer )
{
    if ( !pxMessage )
        return;

    pxMessage->m_uTo = MIREO_DEST_PLAYERS_CLIENT;
    pxMessage->m_uFrom = uPlayer;
    pxMessage->m_bReliable = true;
    Mireo_Network::SendMessage( pxMessage );
}
}

void Tovak_Game_Server::SendClientError( uint32_t uPlayer, uint32_t uReason, int iValue )
{
    SendToPlayersMachine( Mireo_Network::CreateMessage( TOVAK_MSG_CLIENT_ERROR, Tovak_Message_ClientError{ uReason, iValue } ),
                          uPlayer );
}

bool Tovak_Game_Server::IsInitialised()
{
    return s_bInitialised;
}

void Tovak_Game_Server::ResetStrategies()
{
    MIREO_PENDING( "give the strategies of the network modes their first values" );
}

void Tovak_Game_Server::Initialise( const Tovak_Game_Mode_Data& xOptions )
{
    if ( !MIREO_VERIFY( !s_bInitialised, "Tried to initialise game server twice" ) )
        return;

    Tovak_Game_Mode::Reset();
    Tovak_Game_Info::Log( "SERVER: Game Mode RESET" );
    Tovak_Game_Mode::SetGameModeData( xOptions );
    Tovak_Game_Info::Log( "SERVER: Game Mode Type SET to %d", xOptions.GetGameModeType() );
    StartNetwork();
    MIREO_PENDING( "clear the client records and the timers; select the mode's strategy" );
    Tovak_Score_System::InitialiseServer();

    MIREO_ASSERT( !Tovak_Game_Mode::IsGameNetworked(), "shouldn't be mp" );
    s_bGameRunning = LoadMission();
    s_bInitialised = true;
}

void Tovak_Game_Server::Shutdown()
{
    if ( !MIREO_VERIFY( s_bInitialised, "Tried to shutdown game server without initialisation" ) )
        return;

    Tovak_Score_System::ShutdownServer();
    Tovak_Game_Info::Log( "SERVER: Game Server SHUTDOWN" );
    Tovak_Game_Mode::Shutdown();
    Tovak_Game_Info::Log( "SERVER: Game Mode SHUTDOWN" );
    s_bInitialised = false;
    s_bGameRunning = false;
}

bool Tovak_Game_Server::AdvanceMission()
{
    return MIREO_PENDING( "load the next mission, create its players and start the game core" );
}

void Tovak_Game_Server::StartNetwork()
{
    const auto uLocalPlayers = static_cast<uint32_t>( Tovak_Game_Mode::GetNumberOfLocalPlayers() );
    Tovak_Game_Info::Log( "SERVER: Number of local players SET" );
    SetMissionFromOptions();

    const bool bNetworked = Tovak_Game_Mode::IsGameNetworked();
    const auto uMaxPlayers = static_cast<uint32_t>( Tovak_Game_Mode::GetMaxPlayers() );
    if ( Mireo_Network::IsInitialised() )
        Mireo_Network::Shutdown();
    Mireo_Network::Initialise( { .m_bNetworked = bNetworked,
                                 .m_pfnServerHandler = Tovak_Server::HandleServerMessage,
                                 .m_pfnClientHandler = Tovak_Client::HandleClientMessage,
                                 .m_uLocalPlayers = uLocalPlayers,
                                 .m_uMaxPlayers = uMaxPlayers,
                                 .m_uMaxMachines = bNetworked ? uMaxPlayers : 1 } );
    Tovak_Game_Info::Log( "SERVER: Mireo Network INITIALISED" );
    MIREO_PENDING( "publish the server's level, mission, mode and name to the network" );
}

void Tovak_Game_Server::SetMissionFromOptions()
{
    const int eMission = Tovak_Game_Mode::GetGameOptions().m_iMission;
    if ( eMission != TOVAK_MISSION_NULL )
    {
        const char* const szLevelName = Tovak_Mission_System::GetLevelFileName( eMission );
        if ( MIREO_VERIFY( szLevelName && szLevelName[0], "No level filename" ) )
        {
            Tovak_LoadEnvironment::s_szLevelFileName = Tovak_Platform_Core::GetEnvironmentFileName( szLevelName );
            Tovak_Game_Info::Log( "SERVER: Level Name SET to %s", szLevelName );
            Tovak_Game_Info::Log( "SERVER: Level path SET to \"%s\"", Tovak_LoadEnvironment::s_szLevelFileName );
        }
    }
    Tovak_Mission_System::SetCurrentMissionId( eMission );
    Tovak_Game_Info::Log( "SERVER: Mission Set to %d", eMission );
}

bool Tovak_Game_Server::LoadMission()
{
    const int eMission = Tovak_Mission_System::GetCurrentMission();
    Tovak_Menu_Splash_Screen_System::StartLoadingScreen( Tovak_Mission_System::GetLoadingCaption( eMission ) );
    Mireo_Chunk_Loaders::SetTotalLoadSize( USUAL_LEVEL_BYTES );
    Tovak_Menu_Splash_Screen_System::AttachLoadingBar( LEVEL_FILE_SHARE );
    Tovak_Game_Info::Log( "GAME SERVER: loading bar SET" );
    if ( !Tovak_LoadEnvironment::LoadCurrentLevel() )
        return false;
    Tovak_Game_Info::Log( "SERVER: Environment LOADED" );

    Tovak_Menu_Splash_Screen_System::SetLoadBarProgress( 1.0f );
    Tovak_Menu_Splash_Screen_System::ReleaseLoadingScreen();
    Mireo_Chunk_Loaders::ClearLoadingBar();
    Tovak_Game_Info::Log( "GAME SERVER: loading bar KILLED" );

    Tovak_ServerEntity_Event::UpdateAll();
    Tovak_Game_Info::Log( "SERVER: Client Events INITIALISED" );
    Tovak_Mission_System::SetCurrentMission( eMission );
    Tovak_Game_Info::Log( "SERVER: Mission INITIALISED" );
    return true;
}

bool Tovak_Game_Server::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( pxMessage->GetMsgID() != TOVAK_MSG_REQUEST_JOINGAME )
        return MIREO_PENDING( "answer the clients' other requests" );

    Tovak_Game_Info::Log( "SERVER: Joingame Request RECEIVED" );
    ProcessJoinRequest( *pxMessage );
    return true;
}

void Tovak_Game_Server::ProcessJoinRequest( const Mireo_Message& xMessage )
{
    const Mireo_Message* const pxMessage = &xMessage;
    const uint32_t uPlayer = pxMessage->m_uFrom;
    const int eMission = Tovak_Mission_System::GetCurrentMission();

    Tovak_Message_JoinRequest xRequest;
    if ( !MIREO_VERIFY( pxMessage->Read( xRequest ), "" ) )
        return SendClientError( uPlayer, TOVAK_TERMINATED_MALFORMED_REQUEST );
    MIREO_PENDING( "check the player's machine, the room left, the match state and the mode" );
    if ( xRequest.m_eMission != eMission )
        return SendClientError( uPlayer, TOVAK_TERMINATED_WRONG_MISSION, eMission );
    if ( !s_bGameRunning )
        return SendClientError( uPlayer, TOVAK_TERMINATED_SERVER_NOT_READY );

    MIREO_PENDING( "add the client records, create the players' entities, and tell the strategy" );
    SendToPlayersMachine( Mireo_Network::AllocateMessage( TOVAK_MSG_JOINGAME_ACCEPTED ), uPlayer );
    Tovak_Game_Info::Log( "GAME SERVER:  Joingame Response sent." );
    MIREO_PENDING( "send the client records and the server's settings" );
}

bool Tovak_Game_Server::RestartMission()
{
    return MIREO_PENDING( "restart mission" );
}

bool Tovak_Game_Server::WriteChunk( Mireo_SaveBlock& )
{
    return MIREO_PENDING( "write chunk" );
}

bool Tovak_Game_Server::ReadChunk( Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read chunk" );
}

void Tovak_Game_Server::Update()
{
    MIREO_PENDING( "update" );
}

void Tovak_Game_Server::SendServerMessage( uint32_t, uint16_t, bool )
{
    MIREO_PENDING( "send server message" );
}

void Tovak_Game_Server::SendScores( uint32_t )
{
    MIREO_PENDING( "send scores" );
}

void Tovak_Game_Server::SendTeamScores( uint32_t, bool )
{
    MIREO_PENDING( "send team scores" );
}

void Tovak_Game_Server::SendClientInfo( uint32_t )
{
    MIREO_PENDING( "send client info" );
}

void Tovak_Game_Server::SendAllClientInfo( uint32_t )
{
    MIREO_PENDING( "send all client info" );
}

Tovak_Game_Info& Tovak_Game_Server::GetClients()
{
    MIREO_PENDING( "get clients" );
    static Tovak_Game_Info s_xNone;
    return s_xNone;
}

Tovak_Game_Mode_Strategy_Server& Tovak_Game_Server::GetStrategy()
{
    MIREO_PENDING( "get strategy" );
    static Tovak_Game_Mode_Strategy_Server s_xNone;
    return s_xNone;
}

bool Tovak_Game_Server::IsRespawnAllowed( uint32_t )
{
    return MIREO_PENDING( "is respawn allowed" );
}

float Tovak_Game_Server::GetElapsedTime()
{
    return MIREO_PENDING( "get elapsed time" );
}
