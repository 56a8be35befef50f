#pragma once

// How the network system reaches this machine's transport, its server advertising and its statistics. Machine 0 is a client's
// way to the server; the machines from 1 on are the server's clients.

#include "Network/Mireo_Network.h"

class Mireo_Platform_Network_GT2
{
public:
    static void Initialise();
    static void Shutdown();
    static bool StartServer(); // false without a socket
    static void StopServer();
    static void Join( const char* szAddress );
    static void ConnectOverLan(); // not supported: games on a LAN are found by the browser, and joined like any other
    static void Leave();
    static void CloseMachine( int iMachine );

    static void Think();    // before the received messages are delivered
    static void Transmit(); // after the frame's messages are sent

    static void SendToServer( const Mireo_Message& xMessage );
    static void SendToMachine( const Mireo_Message& xMessage, int iMachine );
    static uint32_t SendToAll( const Mireo_Message& xMessage ); // gives the maximum number of machines

    static void SetServerFlag( uint8_t ucFlag );
    static void SetSessionData( std::span<const uint8_t> aucData );

    // This platform has no messages of its own, and its session data travels in the game's.
    static void HandleSessionDataMessage( std::span<const uint8_t> ) {}
    static bool HandleClientMessage( const Mireo_Message& ) { return false; }
    static bool HandleServerMessage( const Mireo_Message& ) { return false; }

    static float GetServerPing();                      // seconds
    static uint32_t GetPlayerPing( uint32_t uPlayer ); // milliseconds
    static Mireo_Bandwidth GetBandwidth();
    static Mireo_Bandwidth GetMaxBandwidth();

    static void StatsConnect();
    static bool StatsNewGame();
    static void StatsSendSnapshot( bool bFinal );
    static void StatsEndGame();
    static void StatsShutdown();
};
