// What the game client asks of the server, and what it makes of the server's word.

#include "Multiplayer/Tovak_Game_Client.h"

#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerConsoles.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_State.h"
#include "Game/Tovak_Mission_System.h"
#include "Game/Tovak_ProfileData.h"
#include "Multiplayer/Tovak_Game_Client_Network.h"
#include "Multiplayer/Tovak_Game_Client_State.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Client.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Multiplayer/Tovak_Message_ServerSettings.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"

namespace
{
// The line is shown to the first local player alone, and only while an external network is active.
// Before that player exists the call does nothing, so a message that comes early is harmless.
void Client_ShowLine( int iType, uint32_t uPlayer )
{
    const Tovak_PlayerEntity* const pxReader = Tovak_Game_Core::GetPlayer( 0 );
    if ( pxReader && Mireo_Network::IsExternalNetworkActive() )
        pxReader->GetConsoles().ShowLine( iType, uPlayer );
}

// A clock that is off by less is led to the server's by a share of the difference each time; another is set.
constexpr float CLIENT_CLOCK_TOLERANCE = 5.0f; // seconds
// With a share of 0.2, a difference of 2 seconds shrinks to 1.6 and then to 1.28, so the clock
// doesn't jump visibly.
constexpr float CLIENT_CLOCK_SHARE = 0.2f;

// This only raises the flag. Client_AwaitAdmission ends the wait when it next looks, and StartGame
// refuses to run until the flag is up. StopGame takes it down again for the next join.
void Client_OnJoinAccepted()
{
    Tovak_Game_Info::Log( "GAME CLIENT: Joingame Response Received" );
    g_xClientState.m_bGameJoined = true;
    Tovak_Game_Info::Log( "GAME CLIENT: Joingame Response Processed" );
    Tovak_Game_Info::Log( "GAME CLIENT : Server accepted the join game request." );
    Tovak_Game_Info::Log( "GAME CLIENT: Game sucessfully joined" );
}

// A server elsewhere has no say in a game that is hosted here, nor can it make its own a local one.
bool Client_CanServerPlay( Tovak_Game_Mode_Type eMode )
{
    // The mode comes as a plain number out of a message, so it has to be a known mode before its
    // bits are tested against the networked ones.
    return !Tovak_Game_Server::IsInitialised() && Tovak_IsGameMode( eMode ) && ( eMode & TOVAK_GAME_MODES_NETWORKED );
}

// Handles a refusal in one of three ways: a wrong mode is corrected here, a server that is full or
// not ready only leaves its reason behind, and everything else but TOVAK_TERMINATED_NONE ends the
// connection.
void Client_OnError( const Tovak_Message_ClientError& xError )
{
    Tovak_Game_Info::Log( "GAME CLIENT: Client Error [%d][%S] RECEIVED.", xError.m_uReason,
                          Tovak_Game_Client::GetTerminationReasonText( xError.m_uReason ) );
    switch ( xError.m_uReason )
    {
    case TOVAK_TERMINATED_NONE: break;
    case TOVAK_TERMINATED_WRONG_GAME_MODE:
        // A mode that Client_CanServerPlay turns down is dropped without a further effect: the
        // connection isn't terminated for it.
        if ( const Tovak_Game_Mode_Type eMode{ xError.m_iValue }; Client_CanServerPlay( eMode ) )
            Tovak_Game_Mode::ReplaceGameModeData( Tovak_Game_Mode_Data( eMode ) );
        break;
    case TOVAK_TERMINATED_SERVER_NOT_READY:
    // The status stays untouched. Client_AwaitAdmission finds a reason other than
    // TOVAK_TERMINATED_NONE and takes it as a cue to send the join request again.
    case TOVAK_TERMINATED_SERVER_FULL: g_xClientState.m_uTerminationReason = xError.m_uReason; break; // worth waiting for
    case TOVAK_TERMINATED_WRONG_MISSION:
        // Stored before the connection is terminated, since the mission outlasts it: Shutdown
        // carries both this and the reason over. A number that isn't a mission becomes
        // TOVAK_MISSION_NULL, which LoadNextMission ignores.
        g_xClientState.m_eNextMission = Tovak_Mission_System::IsMission( xError.m_iValue ) ? xError.m_iValue : TOVAK_MISSION_NULL;
        [[fallthrough]];
    default: Tovak_Game_Client::Terminate( xError.m_uReason );
    }
}

// One message serves for arrival and departure. An active record with a player's GUID is an
// arrival, and any other means that the player is gone. Repeats do no harm: a known player isn't
// added or announced twice, and the departure of an unknown one changes nothing.
void Client_OnClientInfo( const Tovak_Client_Record& xClient )
{
    Tovak_Game_Info::Log( "GAME CLIENT: Client Info Received" );
    Tovak_Game_Info::Log( "GAME CLIENT: Client Info Processed" );
    Tovak_Game_Info& xClients = g_xClientState.m_xClients;
    const bool bKnown = xClients.FindClientInfo( xClient.m_uGuid, true );
    if ( xClient.m_bActive && xClient.m_uGuid >= MIREO_GUID_PLAYER_START )
    {
        Tovak_Game_Info::Log( "GAME CLIENT: Client [%u] has joined the game", xClient.m_uGuid );
        if ( !bKnown )
        {
            // Added before the line is shown, so that his name can be found in the records by
            // then.
            xClients.AddClient( xClient );
            Client_ShowLine( TOVAK_CONSOLE_PLAYER_JOINED, xClient.m_uGuid );
        }
    }
    else if ( bKnown )
    {
        Tovak_Game_Info::Log( "GAME CLIENT: Client [%u] has left the game", xClient.m_uGuid );
        Client_ShowLine( TOVAK_CONSOLE_PLAYER_LEFT, xClient.m_uGuid ); // while his name is known
        xClients.RemoveClient( xClient.m_uGuid );
    }
    Tovak_Game_Info::Log( "GAME CLIENT: Client History [%d] Updated", xClients.FindClientIndex( xClient.m_uGuid, false ) );
}

// Notes what comes next and how the present mission ended, but loads nothing: LoadNextMission
// takes up m_eNextMission later. The flags are tested one by one, so a single message can carry
// several of them.
void Client_OnNextMission( const Tovak_Message_NextMission& xNext )
{
    using enum Tovak_Message_NextMission::Flags;
    Tovak_Game_Info::Log( "GAME CLIENT: Next Mission Message Recieved" );
    Tovak_Game_Info::Log( "GAME CLIENT: Next Mission Request Recieved" );
    Tovak_Game_Info::Log( "GAME CLIENT: loading next mission" );
    g_xClientState.m_bNextMissionRequested = true;
    g_xClientState.m_bNextMissionChosenByServer = xNext.m_uFlags & FROM_ROTATION;
    // An unknown mission still counts as a request, but with TOVAK_MISSION_NULL, for which
    // LoadNextMission keeps the current one.
    g_xClientState.m_eNextMission = Tovak_Mission_System::IsMission( xNext.m_eMission ) ? xNext.m_eMission : TOVAK_MISSION_NULL;

    // The server's verdict on the mission, failed or completed, is taken over in network games
    // only. The two flags further down hold in every game.
    if ( Tovak_Game_Mode::IsGameNetworked() && ( xNext.m_uFlags & FAILED ) )
        Tovak_Mission_State::SetMissionFailed( Tovak_Mission_State::NO_MESSAGE, 0.0f );
    if ( Tovak_Game_Mode::IsGameNetworked() && ( xNext.m_uFlags & COMPLETED ) )
        Tovak_Mission_State::SetMissionCompleted( Tovak_Mission_State::NO_MESSAGE, 0.0f );
    if ( xNext.m_uFlags & QUIT )
        Tovak_Mission_State::RequestQuitMission();
    if ( xNext.m_uFlags & RELAYED_END )
        Tovak_Mission_State::SetRelayedEnd();
}

// The parameter is a reference to const float because Client_Take deduces the type it reads from
// it.
void Client_OnServerTime( const float& fElapsedTime )
{
    const bool bNear = std::abs( fElapsedTime - g_xClientState.m_fElapsedTime ) < CLIENT_CLOCK_TOLERANCE;
    // m_fStartClock is the local real time at which the server's clock stood at zero. With a local
    // time of 100 and 30 seconds elapsed the goal is 70, so a start of 72 moves to 71.6 when the
    // clock is near, and straight to 70 when it isn't.
    g_xClientState.m_fStartClock = std::lerp( g_xClientState.m_fStartClock, Mireo_Timers::GetTotalRealTime() - fElapsedTime,
                                              bNear ? CLIENT_CLOCK_SHARE : 1.0f );
    // Any message that brings the server's time ends its silence, and that includes game states
    // and server settings, which pass through here too.
    g_xClientState.m_fSilenceTimer = 0.0f;
}

// The clock last: a state that is entered starts its own. By how much that is off decides whether it is led or set.
void Client_OnGameState( const Tovak_Message_GameState& xState )
{
    if ( Tovak_Game_Mode::IsGameNetworked() )
        Tovak_Game_Client_Network::SetGameState( xState.m_eMatchState );
    g_xClientState.m_iGamesPlayed = xState.m_iGamesPlayed;
    Client_OnServerTime( xState.m_fElapsedTime );
    // Only now, because Client_OnServerTime compares the new time with the old value. Set earlier,
    // the difference would be zero, and a clock that is far off would merely be led.
    g_xClientState.m_fElapsedTime = xState.m_fElapsedTime;
}

// The first of them tells one who has just joined how far the match is.
void Client_OnServerSettings( const Tovak_Message_ServerSettings& xSettings )
{
    Tovak_Game_Info::Log( "GAME CLIENT: Received NEW SERVER SETTINGS" );
    // When the settings are turned down, as on the host, the mode stays as it is, but the match
    // state in the same message is still used below.
    if ( Client_CanServerPlay( xSettings.m_xMode.m_eGameModeType ) )
    {
        Tovak_Game_Mode::Reset();
        Tovak_Game_Mode::ApplyServerSettings( xSettings.m_xMode );
        Mireo_Network::SetPlayingOnInternet( xSettings.m_xMode.m_bInternetGame );
        Tovak_Game_Info::Log( "GAME CLIENT: Game mode options COPIED" );
    }
    // This asks for the mode after the new settings have been applied, so the first message can
    // itself turn this into a network game.
    if ( Tovak_Game_Mode::IsGameNetworked() && Tovak_Game_Client::GetGameState() == TOVAK_MATCH_NONE )
    {
        Tovak_Game_Client_Network::OnFirstGameState( xSettings.m_xState.m_eMatchState );
        g_xClientState.m_fScoreboardTimeLeft -= xSettings.m_xState.m_fElapsedTime; // the others have seen it for so long
    }
    // Has to follow the test above, which depends on no match state having been taken over yet.
    Client_OnGameState( xSettings.m_xState );
}

// The first reply is kept for as long as it is held, and later ones are dropped rather than put in
// its place.
void Client_OnTeamReply( const Tovak_Message_TeamReply& xReply )
{
    if ( !g_xClientState.m_xTeamReply )
        g_xClientState.m_xTeamReply = xReply;
}

// Reads the payload into the record type that the handler asks for, and calls the handler only if
// that succeeds.
template <class Record> bool Client_Take( const Mireo_Message& xMessage, void ( *pfnHandle )( const Record& ) )
{
    if ( Record xRecord{}; MIREO_VERIFY( xMessage.Read( xRecord ), "The server's message %x is damaged", xMessage.GetMsgID() ) )
        pfnHandle( xRecord );
    // True even for a damaged message: it was meant for the client, so nobody else should be
    // offered it.
    return true;
}
}

bool Tovak_Game_Client::HandleMessage( const Mireo_Message* pxMessage )
{
    // The strategy of the game mode comes first, and a message that it handles never reaches the
    // switch. The pointer is used unchecked, so it must not be null.
    if ( Tovak_Game_Client_Network::GetStrategy().HandleMessage( *pxMessage ) )
        return true;

    switch ( pxMessage->GetMsgID() )
    {
    case TOVAK_MSG_JOINGAME_ACCEPTED: Client_OnJoinAccepted(); return true;
    case TOVAK_MSG_CLIENT_ERROR: return Client_Take( *pxMessage, Client_OnError );
    case TOVAK_MSG_CLIENT_INFO: return Client_Take( *pxMessage, Client_OnClientInfo );
    case TOVAK_MSG_NEXT_MISSION: return Client_Take( *pxMessage, Client_OnNextMission );
    case TOVAK_MSG_GAME_INFO: return Client_Take( *pxMessage, Client_OnServerTime );
    case TOVAK_MSG_GAME_STATE: return Client_Take( *pxMessage, Client_OnGameState );
    case TOVAK_MSG_SERVER_SETTINGS: return Client_Take( *pxMessage, Client_OnServerSettings );

    case TOVAK_MSG_TEAM_REPLY: return Client_Take( *pxMessage, Client_OnTeamReply );
    case TOVAK_MSG_GAME_ENDED: g_xClientState.m_bMatchComplete = true; return true;

    default: return false;
    }
}

// JoinGame sends the first request, and Client_AwaitAdmission repeats it through here, so
// everything in it has to bear being done more than once.
void Tovak_Game_Client::SendJoinRequest()
{
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    if ( !MIREO_VERIFY( pxPlayer, "Failed to find player - player must be created" ) )
        return;

    if ( Tovak_Game_Mode::IsGameNetworked() )
        Tovak_Game_Core::GetPlayer( 0 )->Restart();

    Tovak_Message_JoinRequest xRequest;
    xRequest.m_eGameModeType = Tovak_Game_Mode::GetGameModeType();
    xRequest.m_eMission = Tovak_Mission_System::GetCurrentMission();
    // Without a profile the name and skin keep the defaults of the message, and the request still
    // goes out.
    if ( const Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 ) )
    {
        Mireo_String::Copy( xRequest.m_wszName, pxProfile->m_wszName );
        xRequest.m_iSkin = pxProfile->m_iSkin;
    }
    if ( const Tovak_PlayerEntity* const pxSecondPlayer = Tovak_Game_Core::GetPlayer( 1 ) )
        xRequest.m_uSecondPlayer = pxSecondPlayer->GetGuid();

    Tovak_Game_Info::Log( "GAME CLIENT : Requesting to join the game(%f)....", Mireo_Timers::GetTotalRealTime() );
    // False when no message could be created, which makes Client_AwaitAdmission try again. True
    // means handed to the network, not that it has arrived.
    g_xClientState.m_bJoinRequestSent =
        SendToServer( Mireo_Network::CreateMessage( TOVAK_MSG_REQUEST_JOINGAME, xRequest ), pxPlayer->GetGuid(), true );
}

bool Tovak_Game_Client::SendToServer( Mireo_Message* pxMessage, uint32_t uPlayer, bool bReliable )
{
    if ( !pxMessage )
        return false;

    pxMessage->m_uTo = MIREO_DEST_SERVER;
    pxMessage->m_uFrom = uPlayer;
    pxMessage->m_bReliable = bReliable;
    Mireo_Network::SendMessage( pxMessage );
    return true;
}

void Tovak_Game_Client::RequestNewSkin( int iSkinIndex )
{
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    // As an unsigned number -1 becomes 4294967295, so the one comparison below refuses negative
    // indices as well as those that are too large.
    const auto uSkin = static_cast<uint32_t>( iSkinIndex );
    if ( !MIREO_VERIFY( pxPlayer, "Failed to find player - player must be created" ) || uSkin >= TOVAK_MAX_MP_TEAM_SKINS )
        return;

    // The message carries the character that belongs to the index, not the index itself.
    const int32_t iCharacter = Tovak_Animation::GetMultiplayerTeamSkin( uSkin );
    SendToServer( Mireo_Network::CreateMessage( TOVAK_MSG_REQUEST_SKIN, iCharacter ), pxPlayer->GetGuid(), true );
    Tovak_Game_Info::Log( "GAME CLIENT : Requesting new skin." );
}

void Tovak_Game_Client::RequestSuicide()
{
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    const Tovak_ClientEntity_Player* const pxBody = pxPlayer ? pxPlayer->GetClientEntity() : nullptr;
    // Only a player with a body that is alive and visible can ask, and only in a network game.
    if ( !Tovak_Game_Mode::IsGameNetworked() || !pxBody || pxBody->IsDead() || pxBody->IsHidden() )
        return;

    SendToServer( Mireo_Network::AllocateMessage( TOVAK_MSG_REQUEST_SUICIDE ), pxPlayer->GetGuid(), false );
    Tovak_Game_Info::Log( "GAME CLIENT : Requesting suicide." );
}

void Tovak_Game_Client::RequestShutdown()
{
    if ( Tovak_Game_Server::IsInitialised() )
        return;

    // Only an answer is worth waiting for.
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    const bool bAsks =
        pxPlayer && ( GetConnectionStatus() == TOVAK_CONNECTION_VALID || GetConnectionStatus() == TOVAK_CONNECTION_PROBLEMS );
    g_xClientState.m_bShutdownRequested = true;
    // Starting at the full 5 seconds treats the wait as over from the outset, while 0 gives the
    // server all of that time to answer.
    g_xClientState.m_fShutdownTimer = bAsks ? 0.0f : SHUTDOWN_SECONDS;
    if ( bAsks )
        SendToServer( Mireo_Network::AllocateMessage( TOVAK_MSG_REQUEST_SHUTDOWN ), pxPlayer->GetGuid(), false );
}
