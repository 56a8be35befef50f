/*
 * Runs the player's stay in the online lobby: connecting under a free nickname, choosing a group
 * room, and hosting or joining a staging room there. Commands go out over one link and events come
 * in over another; Think pumps both, and each event runs its handler from a table, which moves
 * s_eConnectionState on. Nearly all methods check that state first, so the pages must wait for it
 * between their calls. A host also owns the game's socket and a heartbeat, until StartGame leaves
 * the socket to the running server.
 */
#include "Multiplayer/Mireo_GameSpy_Peer.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_String.h"
#include "Multiplayer/Mireo_GameSpy_Heartbeat.h"
#include "Multiplayer/Mireo_GameSpy_ServerBrowsingSDK.h"
#include "Multiplayer/Mireo_LobbyChat.h"
#include "Network/Mireo_GameSpy.h"
#include "Network/Mireo_GameSpy_GT2.h"
#include "Network/Mireo_NetDirectory.h"
#include "Network/Mireo_NetLink.h"
#include "Network/Mireo_PeerCheck.h"
#include "Service/Service_LobbyProtocol.h"
#include "Service/Service_Protocol.h"

#include <chrono>

using Peer = Mireo_GameSpy_Peer;
using namespace Service_LobbyProtocol;

namespace
{
using Browser = Mireo_GameSpy_ServerBrowsingSDK;
using Json = Service_Json::Json;

constexpr size_t PEER_MAX_GAMES = 256;
constexpr int PEER_MAX_NICKNAME_TRIES = 10;
constexpr std::chrono::seconds PEER_START_PATIENCE{ 2 };

// Holds all that belongs to one connection. Connect makes it anew and Shutdown drops it whole, so
// nothing carries over from one to the next; only s_eConnectionState lives outside.
struct Peer_State
{
    Mireo_NetLink m_xEvents, m_xCommands;
    std::string m_xToken; // of his commands
    std::string m_xNickname;
    int m_iNicknameTries = 0;

    int m_iLastCommand = 0;
    int m_iRoomCommand = 0; // the last that led into a room: older answers are of no interest any more
    bool m_bInRoom = false; // what is said in the last one may arrive until he is in the next

    std::vector<Mireo_GroupRoom> m_axGroupRooms;
    int m_iGroupRoom = 0;                // the last one that he chose
    std::list<Mireo_NetServer> m_xGames; // the browser's list points at them
    Mireo_NetPing m_xPings;

    // In a staging room
    std::u16string m_xHost;
    std::string m_xTicket;
    Mireo_StagedGame m_xGame; // as it was last told: the pages may be editing another
    Mireo_GameSpy_Heartbeat m_xHeartbeat;
    bool m_bOwnsSocket = false; // until the game starts
};

std::optional<Peer_State> s_xPeer;
Peer::ConnectionState s_eConnectionState = Peer::PCN_None;

bool Peer_IsThere()
{
    return MIREO_VERIFY( s_xPeer, "not initialised" );
}

bool Peer_IsIn( Peer::ConnectionState eState )
{
    return Peer_IsThere() && MIREO_VERIFY( s_eConnectionState == eState, "unexpected state" );
}

// The buffer limits a text to MAX_LINE_LENGTH characters, and the cleaning works in place. Names
// of users, hosts and leavers all pass through here, so that two copies of one name still compare
// equal afterwards.
std::u16string Peer_DecodeText( const std::string& xText )
{
    Mireo_UnicodeChar wszText[Mireo_LobbyChat::MAX_LINE_LENGTH + 1];
    Mireo_String::DecodeUTF8( xText.c_str(), wszText, std::size( wszText ) );
    Mireo_PeerCheck::CleanText( wszText );
    return wszText;
}

std::u16string Peer_ReadText( const Json& xEvent, const char* szName )
{
    return Peer_DecodeText( Service_Json::GetText( xEvent, szName ) );
}

// ---- What he tells the service

void Peer_EnterLobby()
{
    s_eConnectionState = Peer::PCN_Connecting;
    // The first try has no number; "Anna" then becomes "[1]Anna" and so on up to "[9]Anna", the
    // tenth try. The number stands in front so that the cut at MAX_NICKNAME shortens the name and
    // not the number, which would make the tries alike.
    const std::string xNumber = s_xPeer->m_iNicknameTries > 0 ? "[" + std::to_string( s_xPeer->m_iNicknameTries ) + "]" : "";
    ++s_xPeer->m_iNicknameTries;
    s_xPeer->m_xEvents.Listen( Service_Protocol::LOBBY,
                               { { "nickname", ( xNumber + s_xPeer->m_xNickname ).substr( 0, MAX_NICKNAME ) } } );
}

void Peer_Do( const char* szCommand, Json xCommand = Json::object() )
{
    xCommand["command"] = szCommand;
    // Numbers rise by one with each command. The answer to a room command carries its number back,
    // which is how Peer_TakeEntry recognises it.
    xCommand["number"] = ++s_xPeer->m_iLastCommand;
    xCommand["token"] = s_xPeer->m_xToken;
    s_xPeer->m_xCommands.Ask( Service_Protocol::LOBBY_DO, xCommand );
}

void Peer_StopHosting()
{
    // The exchange makes a second call do nothing. After StartGame it does nothing either, so
    // leaving the lobby doesn't close the socket under the running server.
    if ( !std::exchange( s_xPeer->m_bOwnsSocket, false ) )
        return;
    // The heartbeat goes first, because its farewell still needs the socket.
    s_xPeer->m_xHeartbeat.Stop();
    Mireo_GameSpy_GT2::Shutdown();
    Mireo_GameSpy_QR2::s_iGroupRoom = Mireo_GameSpy_QR2::NO_GROUP_ROOM;
}

// The service takes him out of the room that he was in.
void Peer_GoToRoom( Peer::ConnectionState eState, const char* szCommand, const Json& xCommand = Json::object() )
{
    Mireo_LobbyChat::Clear();
    // From here until the service lets him in, events that belong to a room are dropped, so late
    // ones from the old room can't reach the new one.
    s_xPeer->m_bInRoom = false;
    s_xPeer->m_xHost.clear();
    s_eConnectionState = eState;
    Peer_Do( szCommand, xCommand );
    // Peer_Do has just counted this command, so its number is the one that the answer must carry.
    s_xPeer->m_iRoomCommand = s_xPeer->m_iLastCommand;
}

// ---- The games

void Peer_ForgetGames()
{
    // The browser's list must let go of the games before they are destroyed.
    Browser::ClearList();
    s_xPeer->m_xPings.Clear();
    s_xPeer->m_xGames.clear();
}

std::list<Mireo_NetServer>::iterator Peer_FindGame( const Json& xEvent )
{
    const auto uID = static_cast<uint32_t>( Service_Json::GetNumber( xEvent, "id" ) );
    return std::ranges::find( s_xPeer->m_xGames, uID, &Mireo_NetServer::m_uInstance );
}

// Adds a game or renews a known one. The entry is overwritten in place, so its address in the list
// stays the same for those who point at it.
void Peer_TakeGame( const Json& xEvent )
{
    Mireo_NetServer xRead;
    if ( !Mireo_NetDirectory::ReadServer( xEvent, xRead ) )
        return;
    std::list<Mireo_NetServer>& xGames = s_xPeer->m_xGames;
    auto xGame = Peer_FindGame( xEvent );
    if ( xGame == xGames.end() )
    {
        // Peer_ForgetGames empties the list, but the end iterator of a std::list stays valid, so
        // xGame can still be used for the insertion below.
        if ( !s_xPeer->m_xHost.empty() ) // a staging room has one game, which has been listed anew
            Peer_ForgetGames();
        // Only new games are turned away when the list is full; known ones are still renewed.
        if ( xGames.size() >= PEER_MAX_GAMES )
            return;
        xGame = xGames.insert( xGame, Mireo_NetServer{ .m_xAddress = xRead.m_xAddress, .m_xKeys = {} } );
        s_xPeer->m_xPings.Add( *xGame );
    }
    // The assignment replaces the whole entry, so the ping so far is carried over first.
    xRead.m_iPing = xGame->m_iPing;
    *xGame = std::move( xRead );
    Browser::AddServer( *xGame );
}

void Peer_DropGame( const Json& xEvent )
{
    const auto xGame = Peer_FindGame( xEvent );
    if ( xGame == s_xPeer->m_xGames.end() )
        return;
    // Taken from the browser's list and the pings first: after the erase the reference would be
    // dangling.
    Browser::RemoveServer( *xGame );
    s_xPeer->m_xPings.Remove( *xGame );
    s_xPeer->m_xGames.erase( xGame );
}

// ---- What the service tells him

void Peer_Welcome( const Json& xEvent )
{
    // Peer_Do puts this token into each command, so no command can be of use before the welcome.
    // Think sees the new state in the same call and asks for the rooms.
    s_xPeer->m_xToken = Service_Json::GetText( xEvent, "token" );
    s_eConnectionState = Peer::PCN_Connected;
    Mireo_DebugPrintf( "Connected to chat server\n" );
}

void Peer_TryNextNickname( const Json& )
{
    s_xPeer->m_xEvents.Close(); // its end may still be on its way, and isn't that of the next try
    if ( s_xPeer->m_iNicknameTries < PEER_MAX_NICKNAME_TRIES )
        Peer_EnterLobby();
    else
        s_eConnectionState = Peer::PCN_ConnectFailed;
}

// Replaces the whole list of rooms. Only the first list, which he is waiting for, moves the state
// on; in any other state the numbers are refreshed and he stays where he is.
void Peer_TakeRooms( const Json& xEvent )
{
    std::vector<Mireo_GroupRoom>& axRooms = s_xPeer->m_axGroupRooms;
    axRooms.clear();
    for ( const Json& xRoom : Service_Json::GetList( xEvent, "rooms" ) )
    {
        if ( !MIREO_VERIFY( axRooms.size() < MAX_ROOMS, "too many group rooms" ) )
            break;
        // Negative numbers become 0, and JoinGroupRoom refuses an id of 0.
        const auto fnRead = [&]( const char* szName ) { return std::max( Service_Json::GetNumber( xRoom, szName ), 0 ); };
        axRooms.push_back( { fnRead( "id" ), Peer_ReadText( xRoom, "name" ), fnRead( "waiting" ), fnRead( "capacity" ),
                             fnRead( "games" ), fnRead( "playing" ) } );
    }
    if ( s_eConnectionState == Peer::PCN_GettingListOfGroupRooms )
        s_eConnectionState = Peer::PCN_WaitingToJoinGroupRoom;
}

// Describes the staged game from the copy in m_xGame, while the number of players is counted
// afresh from the chat at each call. The answers to players' queries use this as it is, without
// the ticket.
Mireo_NetQuery::Keys Peer_DescribeStagedGame()
{
    const auto fnNumber = []( int iValue ) { return std::to_string( iValue ); };
    const Mireo_StagedGame& xGame = s_xPeer->m_xGame;
    return { { "hostname", Mireo_NetQuery::EncodeText( xGame.m_xName ) },
             { "gamever", fnNumber( Mireo_GameSpy::GetGameVersion() ) },
             { "mapname", Mireo_NetQuery::EncodeText( xGame.m_xGame.m_xMissionName ) },
             { "gametype", Mireo_NetQuery::EncodeText( xGame.m_xGame.m_xModeName ) },
             { KEY_PLAYERS, fnNumber( Mireo_LobbyChat::GetNumUsers() ) },
             { KEY_MAX_PLAYERS, fnNumber( xGame.m_iMaxPlayers ) },
             { KEY_STATE, STATE_STAGING },
             { "fraglimit", fnNumber( xGame.m_xGame.m_iScoreLimit ) },
             { "timelimit", fnNumber( xGame.m_xGame.m_iTimeLimit ) },
             { "password", fnNumber( xGame.m_bPassword ) },
             { "mapid", fnNumber( xGame.m_xGame.m_iMission ) },
             { "gametypeid", fnNumber( xGame.m_xGame.m_iMode ) },
             { KEY_ROOM, fnNumber( Mireo_GameSpy_QR2::s_iGroupRoom ) } };
}

// For the service only: the ticket proves that the staging room is his.
Mireo_NetQuery::Keys Peer_DescribeToService()
{
    Mireo_NetQuery::Keys axKeys = Peer_DescribeStagedGame();
    axKeys.emplace_back( KEY_TICKET, s_xPeer->m_xTicket );
    return axKeys;
}

// What becomes of an attempt to enter a room.
constexpr struct
{
    // The state while waiting for the answer, and the two that may follow. A host is in his room
    // at once; the others still wait for the list of users.
    Peer::ConnectionState m_eTrying, m_eEntered, m_eRefused;
} s_axPeerEntries[] = {
    { Peer::PCN_JoiningGroupRoom, Peer::PCN_GettingGroupRoomUsers, Peer::PCN_JoinGroupRoomFailed },
    { Peer::PCN_CreatingStagingRoom, Peer::PCN_HostingStagingRoom, Peer::PCN_CreateStagingRoomFailed },
    { Peer::PCN_JoiningStagingRoom, Peer::PCN_GettingStagingRoomUsers, Peer::PCN_JoinStagingRoomFailed },
};

// Takes the answer to a JOIN, STAGE or ENTER, but only to the latest. If command 4 joined a room
// and command 5 another, a late answer to 4 is passed over, since 4 isn't m_iRoomCommand.
void Peer_TakeEntry( const Json& xEvent, bool bEntered )
{
    const auto* const pxEntry =
        std::ranges::find( s_axPeerEntries, s_eConnectionState, []( const auto& x ) { return x.m_eTrying; } );
    if ( pxEntry == std::end( s_axPeerEntries ) || Service_Json::GetNumber( xEvent, "number" ) != s_xPeer->m_iRoomCommand )
        return;
    // Must be set before the list of users comes, as Peer_TakeEvent drops that event outside a
    // room.
    s_xPeer->m_bInRoom = bEntered;
    s_eConnectionState = bEntered ? pxEntry->m_eEntered : pxEntry->m_eRefused;
    if ( s_eConnectionState == Peer::PCN_HostingStagingRoom )
    {
        // The heartbeat's reports include the ticket, so it is stored before they begin.
        s_xPeer->m_xTicket = Service_Json::GetText( xEvent, "ticket" );
        s_xPeer->m_xHeartbeat.Start( Peer_DescribeToService );
    }
}

// Completes the entry into a room. A list that leaves the chat without a single user counts as a
// failure. In the host's own state nothing changes.
void Peer_TakeUsers( const Json& xEvent )
{
    s_xPeer->m_xHost = Peer_ReadText( xEvent, "host" );
    for ( const Json& xName : Service_Json::GetList( xEvent, "users" ) )
    {
        if ( xName.is_string() )
            Mireo_LobbyChat::AddUser( Peer_DecodeText( xName.get<std::string>() ), false );
    }
    if ( Mireo_LobbyChat::GetNumUsers() == 0 ) // he is there himself
        s_eConnectionState = Peer::PCN_GetUsersFailed;
    else if ( s_eConnectionState == Peer::PCN_GettingGroupRoomUsers )
        s_eConnectionState = Peer::PCN_InGroupRoom;
    else if ( s_eConnectionState == Peer::PCN_GettingStagingRoomUsers )
        s_eConnectionState = Peer::PCN_ClientInStagingRoom;
}

void Peer_TakeLeaver( const Json& xEvent )
{
    // The host's name was read in the same way, so the two can be compared directly. His leaving
    // ends the staging room for a client.
    const std::u16string xName = Peer_ReadText( xEvent, "name" );
    Mireo_LobbyChat::RemoveUser( xName );
    if ( xName == s_xPeer->m_xHost )
        s_eConnectionState = Peer::PCN_HostLeftStagingRoom;
}

void Peer_TakeStart( const Json& )
{
    // In any other state the event changes nothing; the host himself starts through StartGame.
    if ( s_eConnectionState == Peer::PCN_ClientInStagingRoom )
        s_eConnectionState = Peer::PCN_GameStarted;
}

// Links each event's name to its handler. Those marked as of a room are handled only while
// m_bInRoom is set; the others get through outside a room as well, as the entry itself must.
constexpr struct
{
    const char* m_szEvent;
    bool m_bOfRoom;
    void ( *m_pfnTake )( const Json& xEvent );
} s_axPeerEvents[] = {
    { WELCOME, false, Peer_Welcome },
    { NAME_USED, false, Peer_TryNextNickname },
    { ROOMS, false, Peer_TakeRooms },
    { JOINED, false, []( const Json& xEvent ) { Peer_TakeEntry( xEvent, true ); } },
    { REFUSED, false, []( const Json& xEvent ) { Peer_TakeEntry( xEvent, false ); } },
    { USERS, true, Peer_TakeUsers },
    { CAME, true, []( const Json& xEvent ) { Mireo_LobbyChat::AddUser( Peer_ReadText( xEvent, "name" ) ); } },
    { LEFT, true, Peer_TakeLeaver },
    { SAID, true,
      []( const Json& xEvent ) {
          Mireo_LobbyChat::AddMessage( Peer_ReadText( xEvent, "name" ), Peer_ReadText( xEvent, "text" ) );
      } },
    { TOLD, true,
      []( const Json& xEvent ) {
          Peer::s_xHooks.m_pfnOnRoomMessage( Service_Json::GetText( xEvent, "what" ),
                                             Service_Json::GetText( xEvent, "parameters" ) );
      } },
    { GAME, true, Peer_TakeGame },
    { GONE, true, Peer_DropGame },
    { STARTED, true, Peer_TakeStart },
};

// What has started is not undone by the host's leaving the lobby.
void Peer_TakeEvent( const Json& xEvent )
{
    const std::string xName = Service_Json::GetText( xEvent, "event" );
    // xName is a std::string, so the comparison is by content and not by pointer. A name that
    // isn't in the table is ignored.
    const auto* const pxFound = std::ranges::find( s_axPeerEvents, xName, []( const auto& x ) { return x.m_szEvent; } );
    if ( pxFound != std::end( s_axPeerEvents ) && ( s_xPeer->m_bInRoom || !pxFound->m_bOfRoom ) &&
         s_eConnectionState != Peer::PCN_GameStarted )
        pxFound->m_pfnTake( xEvent );
}

void Peer_TakeFailure()
{
    // A failure before the welcome is told by the state alone. Only a connection that had been
    // made calls the hook.
    if ( s_eConnectionState == Peer::PCN_Connecting )
    {
        Mireo_DebugPrintf( "Failed to connect to chat server\n" );
        s_eConnectionState = Peer::PCN_ConnectFailed;
        return;
    }
    Mireo_DebugPrintf( "Peer chat Disconnected\n" );
    Peer_StopHosting();
    s_xPeer->m_bInRoom = false;
    s_eConnectionState = Peer::PCN_None;
    // The hook comes last, when the state is already PCN_None: nothing here touches s_xPeer
    // afterwards, should the hook shut it down.
    Peer::s_xHooks.m_pfnOnDisconnected();
}

// In these states Think does nothing more, and the links are no longer read. Only Connect leads
// out of them.
bool Peer_IsOver()
{
    return s_eConnectionState == Peer::PCN_None || s_eConnectionState == Peer::PCN_ConnectFailed ||
           s_eConnectionState == Peer::PCN_GameStarted;
}
}

// ---- Life ----

void Peer::Connect( std::u16string_view xNickname )
{
    // Drops an earlier connection with its socket and lists, so Connect may be called in any
    // state.
    Shutdown();
    s_xPeer.emplace();
    Mireo_LobbyChat::Initialise();
    Browser::InitialiseList( PEER_MAX_GAMES );
    for ( const char16_t wc : xNickname )
        s_xPeer->m_xNickname += wc >= u' ' && wc < 127 ? static_cast<char>( wc ) : '_';
    Peer_EnterLobby();
}

void Peer::Shutdown()
{
    if ( !s_xPeer )
        return;
    // Hosting ends first, while the heartbeat and the socket are still there. The browser's list
    // is shut down before the reset, because the reset destroys the games that it points at.
    Peer_StopHosting();
    Browser::ShutdownList();
    Mireo_LobbyChat::Shutdown();
    s_xPeer.reset();
    s_eConnectionState = PCN_None;
}

void Peer::Think()
{
    if ( !Peer_IsThere() || Peer_IsOver() )
        return;
    Mireo_GameSpy_GT2::ThinkSocket();
    s_xPeer->m_xHeartbeat.Think();
    s_xPeer->m_xPings.Think( Mireo_GameSpy_GT2::GetRealTime() );

    s_xPeer->m_xEvents.Think();
    // A handler may change the state, and the next event in the same loop is judged by the new
    // one.
    while ( const std::optional<Json> xEvent = s_xPeer->m_xEvents.Receive() )
        Peer_TakeEvent( *xEvent );
    s_xPeer->m_xCommands.Think();
    while ( s_xPeer->m_xCommands.Receive() ) // only that it was heard
        continue;

    // Looked at only after all events have been taken, and with the state checked again: a link
    // that ends just after STARTED must not turn a started game into a lost connection.
    if ( !Peer_IsOver() && ( s_xPeer->m_xEvents.HasFailed() || s_xPeer->m_xCommands.HasFailed() ) )
        return Peer_TakeFailure();
    if ( s_eConnectionState == PCN_Connected )
    {
        // Changing the state here makes sure that the rooms are asked for once and not in every
        // frame.
        s_eConnectionState = PCN_GettingListOfGroupRooms;
        Peer_Do( ROOMS );
    }
}

bool Peer::IsInitialised()
{
    return s_xPeer.has_value();
}

Peer::ConnectionState Peer::GetConnectionState()
{
    return s_eConnectionState;
}

// ---- Group rooms ----

int Peer::GetNumGroupRooms()
{
    return s_xPeer ? static_cast<int>( s_xPeer->m_axGroupRooms.size() ) : 0;
}

const Mireo_GroupRoom& Peer::GetGroupRoom( int iRoom )
{
    // The caller gets a reference, so a wrong index needs a room that outlives the call.
    static const Mireo_GroupRoom s_xNone;
    const bool bExists = MIREO_VERIFY( iRoom >= 0 && iRoom < GetNumGroupRooms(), "invalid group room index" );
    return bExists ? s_xPeer->m_axGroupRooms[iRoom] : s_xNone;
}

void Peer::JoinGroupRoom( int iRoom )
{
    if ( !Peer_IsIn( PCN_WaitingToJoinGroupRoom ) || GetGroupRoom( iRoom ).m_iID == 0 )
        return;
    // Kept as an index into the list of rooms, so that RejoinGroupRoom can find the way back from
    // a staging room.
    s_xPeer->m_iGroupRoom = iRoom;
    RejoinGroupRoom();
}

void Peer::RejoinGroupRoom()
{
    if ( !Peer_IsThere() || Peer_IsOver() )
        return;
    // Runs before the new command, so a host's heartbeat has said farewell and his socket is
    // closed by the time he asks for the room. For a client it does nothing.
    Peer_StopHosting();
    Peer_ForgetGames();
    Peer_GoToRoom( PCN_JoiningGroupRoom, JOIN, { { "room", GetGroupRoom( s_xPeer->m_iGroupRoom ).m_iID } } );
}

// ---- Staging rooms ----

void Peer::CreateStagingRoom()
{
    if ( !Peer_IsIn( PCN_InGroupRoom ) )
        return;
    // The socket is opened before the service hears of the staging room. If that fails, no command
    // is sent and he hasn't left the group room.
    if ( !Mireo_GameSpy_GT2::CreateSocket() )
    {
        s_eConnectionState = PCN_CreateStagingRoomFailed;
        return;
    }
    // From here on Peer_StopHosting has to close the socket, whether the attempt is refused, given
    // up or cut off.
    s_xPeer->m_bOwnsSocket = true;
    s_xPeer->m_xGame = s_xHooks.m_pfnDescribeStagedGame();
    // The description of the game contains this id. Peer_StopHosting sets it back.
    Mireo_GameSpy_QR2::s_iGroupRoom = GetGroupRoom( s_xPeer->m_iGroupRoom ).m_iID;
    Peer_ForgetGames();
    // The heartbeat isn't running yet: it starts when the service lets him in and gives him the
    // ticket.
    Peer_GoToRoom( PCN_CreatingStagingRoom, STAGE );
}

void Peer::StateChanged()
{
    if ( !Peer_IsIn( PCN_HostingStagingRoom ) )
        return;
    Mireo_DebugPrintf( "Sending peer state change\n" );
    // The copy is renewed before the heartbeat is told, since its next report is written from that
    // copy.
    s_xPeer->m_xGame = s_xHooks.m_pfnDescribeStagedGame();
    s_xPeer->m_xHeartbeat.StateChanged();
}

void Peer::SendRoomMessage( const std::string& xCommand, const std::string& xParameters )
{
    if ( Peer_IsIn( PCN_HostingStagingRoom ) )
        Peer_Do( TELL, { { "what", xCommand }, { "parameters", xParameters } } );
}

bool Peer::StartGame()
{
    if ( !Peer_IsIn( PCN_HostingStagingRoom ) )
        return false;
    s_xPeer->m_xHeartbeat.Stop(); // the running server reports from now on, through the same socket
    // Gives the socket up, so that a later Shutdown of the lobby leaves it open for the server.
    s_xPeer->m_bOwnsSocket = false;
    Peer_Do( START );
    Mireo_NetLink& xCommands = s_xPeer->m_xCommands;
    const auto xDeadline = std::chrono::steady_clock::now() + PEER_START_PATIENCE;
    // Blocks for about 2 seconds at most, because Think may not run again before the lobby is left
    // and START must still get out. Commands sent earlier are waited for as well.
    while ( xCommands.IsBusy() && std::chrono::steady_clock::now() < xDeadline )
    {
        xCommands.Wait( 100 );
        xCommands.Receive();
    }
    // False when the time ran out or the link failed. The heartbeat has stopped and the socket has
    // been given up in that case too.
    return !xCommands.IsBusy() && !xCommands.HasFailed();
}

bool Peer::IsAdvertisingRefused()
{
    return s_xPeer && s_xPeer->m_xHeartbeat.IsRefused();
}

bool Peer::JoinStagingRoom( int iServer )
{
    if ( !Peer_IsIn( PCN_InGroupRoom ) ||
         !MIREO_VERIFY( IsInStaging( iServer ), "can't join staging room, game already running" ) )
        return false;

    // Fetched before the list is cleared, as the index means nothing afterwards.
    const Mireo_NetServer* const pxChosen = Browser::GetServer( iServer );
    Browser::ClearList();
    s_xPeer->m_xPings.Clear();
    // Removing the other elements of a std::list doesn't move this one, so pxChosen stays valid.
    // The chosen game alone goes back into the browser's list.
    s_xPeer->m_xGames.remove_if( [=]( const Mireo_NetServer& xGame ) { return &xGame != pxChosen; } );
    Browser::AddServer( *pxChosen );
    Peer_GoToRoom( PCN_JoiningStagingRoom, ENTER, { { "game", pxChosen->m_uInstance } } );
    return true;
}

bool Peer::IsInStaging( int iServer )
{
    return std::strcmp( Browser::GetServerGameMode( iServer ), STATE_STAGING ) == 0;
}

void Peer::SendChatMessage( std::u16string_view xText )
{
    // Outside a room the text is dropped without an assertion, unlike the calls that go through
    // Peer_IsIn.
    if ( s_xPeer && s_xPeer->m_bInRoom )
        Peer_Do( SAY, { { "text", Mireo_NetQuery::EncodeText( xText ) } } );
}

// ---- For the game's socket ----

bool Peer::IsActive()
{
    // Must be true before ParseQuery is called, which uses s_xPeer without looking whether it is
    // there.
    return s_xPeer && s_xPeer->m_xHeartbeat.IsRunning();
}

void Peer::ParseQuery( Mireo_NetAddress xFrom, std::span<const uint8_t> aucDatagram )
{
    // The service's own datagrams are taken first, so MayAnswer isn't asked about them and they
    // get no answer from here.
    if ( s_xPeer->m_xHeartbeat.Process( xFrom, aucDatagram ) || !Mireo_GameSpy_QR2::MayAnswer( xFrom.m_uIP ) )
        return;
    const std::vector<uint8_t> aucAnswer = Mireo_NetQuery::WriteAnswer( aucDatagram, 0, Peer_DescribeStagedGame() );
    // An empty answer means that there is nothing to send back.
    if ( !aucAnswer.empty() )
        Mireo_GameSpy_GT2::SendRaw( xFrom, aucAnswer );
}
