#pragma once

// The lobby of the online service: its group rooms, the games that are offered there, and the staging rooms where players wait
// for a game to start. Think does the work, every frame; the pages look at the state. The games are in the server browser's list,
// the users and their chat in Mireo_LobbyChat. Main thread only.
//
//     Connect( xName );       until PCN_WaitingToJoinGroupRoom the list of rooms is on its way
//     JoinGroupRoom( 0 );     until PCN_InGroupRoom; then CreateStagingRoom, JoinStagingRoom, or a running game's address
//     Shutdown();             from any state; it also leaves the room

#include "Multiplayer/Mireo_GameSpy_QR2.h"

#include <string_view>

struct Mireo_GroupRoom
{
    int m_iID = 0;
    std::u16string m_xName;
    int m_iWaiting = 0, m_iMaxWaiting = 0; // users in the room
    int m_iGames = 0, m_iPlaying = 0;      // those that were made there, and who plays them
};

// A game that waits in its staging room.
struct Mireo_StagedGame
{
    std::u16string m_xName;
    int m_iMaxPlayers = 0;
    bool m_bPassword = false; // to be asked for when it starts
    Mireo_AdvertisedGame m_xGame;
};

struct Mireo_LobbyHooks
{
    Mireo_StagedGame ( *m_pfnDescribeStagedGame )() = nullptr;
    void ( *m_pfnOnRoomMessage )( const std::string& xCommand, const std::string& xParameters ) = nullptr;
    void ( *m_pfnOnDisconnected )() = nullptr; // not by Shutdown
};

class Mireo_GameSpy_Peer
{
public:
    enum ConnectionState
    {
        PCN_None,
        PCN_Connecting,
        PCN_Connected, // the same Think asks for the rooms
        PCN_GettingListOfGroupRooms,
        PCN_WaitingToJoinGroupRoom,
        PCN_JoiningGroupRoom,
        PCN_GettingGroupRoomUsers,
        PCN_InGroupRoom,
        PCN_CreatingStagingRoom,
        PCN_JoiningStagingRoom,
        PCN_GettingStagingRoomUsers,
        PCN_HostingStagingRoom,
        PCN_ClientInStagingRoom,
        PCN_GameStarted = 14, // for good
        PCN_ConnectFailed,
        PCN_JoinGroupRoomFailed,
        PCN_CreateStagingRoomFailed,
        PCN_JoinStagingRoomFailed,
        PCN_GetUsersFailed,
        PCN_HostLeftStagingRoom
    };

    // ---- Life ----

    static void Connect( std::u16string_view xNickname ); // should it be taken, a number goes before it
    static void Shutdown();                               // harmless when it isn't there
    static void Think();
    static bool IsInitialised();
    static ConnectionState GetConnectionState();

    // ---- Group rooms, by their places in the list ----

    static int GetNumGroupRooms();
    static const Mireo_GroupRoom& GetGroupRoom( int iRoom );
    static void JoinGroupRoom( int iRoom );
    static void RejoinGroupRoom(); // the last one, from wherever he is

    // ---- Staging rooms ----

    static void CreateStagingRoom(); // for the game that the hook describes
    static void StateChanged();      // it describes another now
    static void SendRoomMessage( const std::string& xCommand, const std::string& xParameters );
    [[nodiscard]] static bool StartGame(); // waits for the service, 2 seconds at most, for the lobby is left right afterwards
    static bool IsAdvertisingRefused();

    static bool JoinStagingRoom( int iServer ); // of the browser's list, where it then is the only one
    static bool IsInStaging( int iServer );

    static void SendChatMessage( std::u16string_view xText ); // to the room that he is in

    // ---- For the game's socket ----

    // A staging room is hosted: then the lobby answers the questions that come there, and not the running server.
    static bool IsActive();
    static void ParseQuery( Mireo_NetAddress xFrom, std::span<const uint8_t> aucDatagram );

    static inline Mireo_LobbyHooks s_xHooks;
};
