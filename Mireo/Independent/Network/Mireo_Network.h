#pragma once

// The machines and players of the running game, and the messages between them and their entities. It runs in every game: single
// player is one machine that is both server and client. A frame calls DispatchReceivedMessages before the world moves, and Update
// after it. Main thread only, but for allocating, freeing and sending to another machine.
//
//     if ( Mireo_Message* pxMessage = Mireo_Network::CreateMessage( MIREO_MSG_MUSIC, xRecord ) )
//     {
//         pxMessage->m_uTo = MIREO_DEST_ALL_CLIENTS;
//         Mireo_Network::SendMessage( pxMessage );
//     }

#include "Network/Mireo_Message.h"

#include <vector>

class Mireo_MessageHeader;

using Mireo_MessageHandler = void ( * )( const Mireo_Message* pxMessage );

// Why a session ended. Sent to peers.
enum Mireo_TerminationReason : uint32_t
{
    MIREO_TERMINATION_NONE = 0,
    MIREO_TERMINATION_UNKNOWN = 1,
    MIREO_TERMINATION_SERVER_CLOSED = 2,
    MIREO_TERMINATION_SERVER_FULL = 8,
    MIREO_TERMINATION_WRONG_PASSWORD = 9,
    MIREO_TERMINATION_WRONG_VERSION = 10,
    MIREO_TERMINATION_TIMED_OUT = 11,
    MIREO_TERMINATION_TRANSPORT_FAILURE = 12, // Mireo_GameSpy_GT2::GetErrorKind says which
    MIREO_TERMINATION_TOO_MANY_PASSWORDS = 14,
    MIREO_TERMINATION_PROJECT_START = 100
};

// As it is made, it describes a single-player game without its handlers.
struct Mireo_NetworkSettings
{
    bool m_bNetworked = false;
    bool m_bServer = true;
    Mireo_MessageHandler m_pfnServerHandler = nullptr; // set on a server, and only there
    Mireo_MessageHandler m_pfnClientHandler = nullptr;
    uint32_t m_uLocalPlayers = 1; // 0: a server that shows nothing
    uint32_t m_uMaxPlayers = 32;
    uint32_t m_uMaxMachines = 32;
    const char* m_szServerAddress = nullptr; // a client's host, without the port
};

// What only the game knows about its players and messages. Any may be null.
struct Mireo_ProjectNetworkHooks
{
    bool ( *m_pfnMayClientSend )( const Mireo_Message& xMessage ) = nullptr; // chat, or one of the game's own, as it has come in
    const Mireo_UnicodeChar* ( *m_pfnGetPlayerName )( uint32_t uPlayer ) = nullptr; // null for none
    uint32_t ( *m_pfnFindPlayerByName )( const Mireo_UnicodeChar* wszName ) = nullptr;
    bool ( *m_pfnIsPlayerWithoutMachine )( uint32_t uPlayer ) = nullptr;
    bool ( *m_pfnRemovePlayerWithoutMachine )( uint32_t uPlayer, uint32_t uReason ) = nullptr;
};

struct Mireo_SessionRecord
{
    uint32_t m_uGuid = MIREO_GUID_UNREGISTERED;
    std::vector<uint8_t> m_aucData;
};

// Bytes a second, with the headers of IP and UDP.
struct Mireo_Bandwidth
{
    uint32_t m_uSent = 0;
    uint32_t m_uReceived = 0;
};

inline constexpr int MIREO_LOCAL_MACHINE = 0; // on a client, also the way to the server
inline constexpr uint32_t MAX_CLIENT_PER_MACHINE = 8;

class Mireo_Network
{
public:
    // ---- The session ----

    static void Initialise( const Mireo_NetworkSettings& xSettings ); // a networked server listens, a client starts to join
    static void Shutdown();                                           // the termination reason stays
    static void StartServer();
    static void StopServer();
    static void Join( const char* szAddress );
    static void Leave();

    // Starts the session. A client blocks until it has its player GUID; false when the connection failed or ended first.
    static bool WaitForClientGuids();

    static void SetPlayingOnInternet( bool bOnInternet ); // before Initialise
    static void SetHostName( const Mireo_UnicodeChar* wszName );
    static void SetSessionData( std::span<const uint8_t> aucData );
    static void SetServerFlag( uint8_t ucFlag );

    static bool IsInitialised();
    static bool IsServer() { return s_bServer; }
    static bool IsExternalNetworkActive() { return s_bExternalNetworkActive; }
    static bool HasLocalPlayers();
    static bool IsStarted();
    static bool IsJoining();
    static bool IsConnected();
    static bool IsWaitingForClientGuid();
    static bool IsPlayingOnInternet();
    static uint32_t GetTerminationReason();
    static Mireo_MessageHandler GetServerMessageHandler();
    static Mireo_MessageHandler GetClientMessageHandler();
    static const Mireo_UnicodeChar* GetHostName();
    static const Mireo_SessionRecord* GetSessionRecord( uint32_t uRecord ); // null when there is none

    // ---- The frame ----

    static void DispatchReceivedMessages();
    static void Update(); // runs the server's update scheduler, and every 0.1 seconds sends what has gathered
    static void ForceSendNextFrame();
    static void FlushAllBuffers();

    // ---- Messages ----

    // Null when the pool is empty: then there is nothing to send. The data is zeroed and the message's own, unless a block is
    // given, which must then outlive the message.
    static Mireo_Message* AllocateMessage( uint16_t usMsgID, uint32_t uDataSize = 0, uint16_t usSubID = 0,
                                           const void* pBorrowed = nullptr );
    template <class Record> static Mireo_Message* CreateMessage( uint16_t usMsgID, const Record& xRecord, uint16_t usSubID = 0 );
    static void FreeMessage( Mireo_Message* pxMessage );
    static uint32_t GetNumFreeMessages();

    // Delivers at once on this machine, and leaves copies for the others. Whatever bFree says, the message is freed when it goes
    // to client halves or players from a networked server, and when a destination for clients includes this machine.
    static void SendMessage( Mireo_Message* pxMessage, bool bFree = true, bool bStamp = true );
    static void SendReliably( Mireo_Message* pxMessage, uint32_t uTo, uint32_t uFrom ); // nothing for null
    static bool CopyAndSendMessage( const Mireo_Message* pxMessage, uint32_t uTo, uint32_t uFrom = MIREO_GUID_UNREGISTERED,
                                    bool bMakeReliable = false );

    // Into the send buffers as it is; the caller keeps the message.
    static void SendToServer( const Mireo_Message* pxMessage );
    static void SendToAllClients( const Mireo_Message* pxMessage );
    static void SendToMachine( const Mireo_Message* pxMessage, int iMachine );

    // ---- Machines and players ----

    static int AddMachine( uint32_t uMaxNumberOfPlayers ); // MIREO_INVALID_HANDLE when all are taken
    static void RemoveMachine( int iMachine );             // closes its connection, if that is still open
    static uint32_t AddPlayer( int iMachine );             // MIREO_GUID_UNREGISTERED when there is no GUID or no room
    static bool RemovePlayer( uint32_t uPlayer, uint32_t uReason );
    static void ResetLocalPlayers();

    static uint32_t GetNumberOfMachines();
    static uint32_t GetMaxNumberOfMachines();
    static uint32_t GetNumberOfPlayers();
    static uint32_t GetMaxNumberOfPlayers();
    static uint32_t GetPlayerGuid( uint32_t uIndex );
    static int FindMachineOfPlayer( uint32_t uPlayer, bool bAskProject = false ); // only a server knows
    static bool IsPlayerKnown( uint32_t uPlayer, bool bAskProject = false );
    static const Mireo_UnicodeChar* GetPlayerName( uint32_t uPlayer ); // empty for none, null without a session
    static uint32_t FindPlayerByName( const Mireo_UnicodeChar* wszName );

    static uint32_t GetNumberOfMessagesFrom( int iMachine ); // it grows with each: whether he was heard since
    static uint32_t GetPlayerPing( uint32_t uPlayer );       // milliseconds
    static float GetServerPing();                            // seconds
    static Mireo_Bandwidth GetBandwidth();
    static Mireo_Bandwidth GetMaxBandwidth();

    // ---- For the transport and the client handler ----

    static void QueueReceivedMessage( Mireo_Message* pxMessage ); // takes the message over

    // What a peer has sent; whatever he may not send is reported and dropped. False when there is no room for it before the next
    // dispatch: then nothing of it was taken.
    static bool QueueReceivedHeader( const Mireo_MessageHeader& xHeader, const uint8_t* pucData, bool bReliable, int iMachine );

    static void SetConnected( bool bConnected ); // either way, joining is over
    static void SetTerminationReason( uint32_t uReason );
    static void SetFirstPlayerGuid( uint32_t uPlayer );

    static inline Mireo_ProjectNetworkHooks s_xProjectHooks;
    static inline Mireo_MessageHandler s_pfnObserveMessage = nullptr; // sees every message before it is routed; for tests
    static inline bool s_bServer = false;
    static inline bool s_bExternalNetworkActive = false; // the game is played between machines
};

template <class Record> Mireo_Message* Mireo_Network::CreateMessage( uint16_t usMsgID, const Record& xRecord, uint16_t usSubID )
{
    Mireo_Message* const pxMessage = AllocateMessage( usMsgID, Mireo_Message::GetRecordSize( xRecord ), usSubID );
    if ( pxMessage )
        pxMessage->Write( xRecord );
    return pxMessage;
}
