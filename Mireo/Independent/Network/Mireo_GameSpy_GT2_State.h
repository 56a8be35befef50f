#pragma once

// What the source files of Mireo_GameSpy_GT2 share. Nobody else includes this.

#include "Network/Mireo_GameSpy_GT2.h"
#include "Network/Mireo_NetSocket.h"

#include <array>
#include <atomic>

struct Mireo_GT2_Machine
{
    std::atomic<Mireo_NetSocket::Connection> m_uConnection = Mireo_NetSocket::NO_CONNECTION; // other threads send on it
    std::array<uint32_t, 4> m_auPings = {};                                                  // milliseconds, a ring
    uint32_t m_uNextPing = 0;
    uint32_t m_uLastPingTime = 0;
    int m_iUnansweredPings = 0; // in a row

    uint32_t m_uIP = Mireo_NetAddress::ANY; // of a server's client

    bool IsConnected() const { return m_uConnection != Mireo_NetSocket::NO_CONNECTION; }
    void Attach( Mireo_NetSocket::Connection uConnection, uint32_t uLatency );
    Mireo_NetSocket::Connection Detach() { return m_uConnection.exchange( Mireo_NetSocket::NO_CONNECTION ); }
};

struct Mireo_GT2_PasswordFailures
{
    uint32_t m_uIP = Mireo_NetAddress::ANY;
    uint32_t m_uLastHash = 0;
    uint32_t m_uCount = 0;
    uint32_t m_uFirstTime = 0; // milliseconds
};

// From the making of the socket to Shutdown.
struct Mireo_GT2_Session
{
    std::shared_ptr<Mireo_NetSocket> m_pxSocket; // shared with a running Think, whose callbacks may end the session
    std::vector<Mireo_GT2_Machine> m_axMachines; // by machine handle

    std::array<Mireo_GT2_PasswordFailures, 64> m_axPasswordFailures;

    Mireo_ClientConnectionState m_eClientState = CCS_Idle;
    std::optional<Mireo_NetLookup> m_xServerLookup;
    Mireo_NetSocket::Connection m_uAttempt = Mireo_NetSocket::NO_CONNECTION;

    uint32_t m_uBandwidthTime = 0; // milliseconds, of the last sample
    Mireo_Bandwidth m_xBandwidth;
    Mireo_Bandwidth m_xMaxBandwidth;
};

struct Mireo_GT2_State
{
    uint16_t m_usLocalPort = Mireo_GameSpy_GT2::DEFAULT_PORT;
    uint16_t m_usServerPort = Mireo_GameSpy_GT2::DEFAULT_PORT;
    uint32_t m_uPasswordHash = 0;
    uint8_t m_ucServerFlag = 0;
    bool m_bUseNatNegotiation = false;
    Mireo_TransportError m_eErrorKind = MIREO_TRANSPORT_NO_ERROR;
    Mireo_GT2_Session m_xSession;

    bool HasMachine( int iMachine ) const { return iMachine >= 0 && iMachine < std::ssize( m_xSession.m_axMachines ); }
    int FindMachine( Mireo_NetSocket::Connection uConnection ) const;
    void Fail( Mireo_TransportError eKind );

    // The server's side
    void OnConnectAttempt( Mireo_NetSocket::Connection uConnection, Mireo_NetAddress xFrom, uint32_t uLatency,
                           Mireo_NetSocket::Bytes aucRecord );
    void OnClientClosed( Mireo_NetSocket::Connection uConnection, GT2CloseReason eReason );

    // The client's side
    void ConnectWhenReady();
    void OnConnected( Mireo_NetSocket::Connection uConnection, GT2Result eResult, Mireo_NetSocket::Bytes aucReply );
    void OnServerClosed( Mireo_NetSocket::Connection uConnection, GT2CloseReason eReason );
};

extern Mireo_GT2_State g_xGT2;
