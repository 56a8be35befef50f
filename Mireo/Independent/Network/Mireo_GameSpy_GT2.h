#pragma once

// The network system's connections: one socket for the program, a connection for each other machine, the handshake that admits a
// machine, pings and bandwidth. Server advertising, the lobby and NAT negotiation share the socket. Main thread only, but that
// any thread may send while a session runs.

#include "Network/Mireo_Network.h"

class Mireo_NetSocket;
struct Mireo_NetAddress;

// What a client sends to be let in.
struct Mireo_JoinRecord
{
    int16_t m_sGameVersion = 0;
    uint16_t m_usPlayers = 1;     // any other number is refused
    uint32_t m_uPasswordHash = 0; // 0: none

    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_sGameVersion, m_usPlayers, m_uPasswordHash ); }
};

// The detail of MIREO_TERMINATION_TRANSPORT_FAILURE. The game has a text for each, in this order.
enum Mireo_TransportError : uint32_t
{
    MIREO_TRANSPORT_NO_ERROR,
    MIREO_TRANSPORT_UNKNOWN_RESULT,
    MIREO_TRANSPORT_OUT_OF_MEMORY,
    MIREO_TRANSPORT_NETWORK_ERROR,
    MIREO_TRANSPORT_ADDRESS_ERROR,
    MIREO_TRANSPORT_DUPLICATE_ADDRESS,
    MIREO_TRANSPORT_NEGOTIATION_ERROR,
    MIREO_TRANSPORT_COMMUNICATION_ERROR,
    MIREO_TRANSPORT_SOCKET_ERROR,
    MIREO_TRANSPORT_NOT_ENOUGH_MEMORY
};

enum Mireo_ClientConnectionState
{
    CCS_Idle,
    CCS_WaitingForNatNeg,
    CCS_ConnectPending, // until the server's name is looked up
    CCS_Connecting
};

class Mireo_GameSpy_GT2
{
public:
    static constexpr uint16_t DEFAULT_PORT = 3658;
    static constexpr uint16_t LAST_LAN_PORT = 3708; // browsers ask from the default port to here

    // ---- Settings; they outlive a session ----

    // Ours and the server's; 0 is any. A host whose port is taken uses one where browsers find him, a client any.
    static void SetPort( uint16_t usPort );
    static void SetServerPort( uint16_t usPort );      // of the server to join
    static void SetPassword( const char* szPassword ); // empty for none
    static void SetNatNegotiation( bool bUse );        // the server can't be reached without
    static void SetServerFlag( uint8_t ucFlag );

    // ---- The session ----

    static void Initialise();
    static void Shutdown();
    static Mireo_NetSocket* CreateSocket(); // or the one that there is; null when no port is free

    static bool StartServer( bool bLanOnly );
    static void StopServer();
    static void CloseMachine( int iMachine ); // the network system is not told: this is how it drops a machine
    static void BeginServerNatNegotiation( uint32_t uCookie );

    static void Join( const char* szAddress ); // a name or numbers, without the port
    static void CloseServerConnection();       // or the attempt to make it

    static void Think();       // also without a socket
    static void ThinkSocket(); // only sends and receives

    // Nothing is sent to a machine without a connection.
    static void SendToMachine( int iMachine, const Mireo_Message& xMessage );
    static void SendToServer( const Mireo_Message& xMessage );
    static void SendToAll( const Mireo_Message& xMessage );

    static void SendRaw( Mireo_NetAddress xTo, std::span<const uint8_t> aucDatagram ); // for the socket's other users

    // ---- Questions ----

    static uint32_t GetRealTime();  // milliseconds; unlike the frame's time it runs on inside a frame
    static uint16_t GetLocalPort(); // the one that is really bound; 0 without a socket
    static bool HasPassword();
    static Mireo_TransportError GetErrorKind();
    static uint32_t GetPing( int iMachine );              // milliseconds, the mean of the last four
    static uint32_t GetServerPing();                      // 999 without a connection
    static uint32_t GetPlayerAddress( uint32_t uPlayer ); // IPv4, as his server sees it; 0 for this machine's own players
    static Mireo_Bandwidth GetBandwidth();                // over 5 seconds
    static Mireo_Bandwidth GetMaxBandwidth();
};
