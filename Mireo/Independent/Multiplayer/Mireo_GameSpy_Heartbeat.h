#pragma once

// Keeps a game server, or the staging room of one, listed at the online service that the settings name. It sends through the
// game's socket, and nothing blocks. Without a service nothing is sent, and it counts as refused.

#include "Network/Mireo_NetReport.h"

class Mireo_GameSpy_Heartbeat
{
public:
    using GetKeys = Mireo_NetQuery::Keys ( * )();
    using OnCall = void ( * )( uint32_t uCookie ); // a player wants to join, and waits for a negotiation

    void Start( GetKeys pfnGetKeys, OnCall pfnOnCall = nullptr );
    void Stop(); // takes it off the list; harmless when it isn't running

    void StateChanged() { m_bChanged = true; }
    void Think();
    bool Process( Mireo_NetAddress xFrom, Mireo_NetQuery::Bytes aucDatagram ); // true: it was the service's

    bool IsRunning() const { return m_pfnGetKeys != nullptr; }
    bool IsRefused() const; // the service has said nothing for too long

private:
    void Send( Mireo_NetQuery::Keys axKeys );

    GetKeys m_pfnGetKeys = nullptr;
    OnCall m_pfnOnCall = nullptr;
    std::optional<Mireo_NetLookup> m_xService;

    uint32_t m_uToken = 0; // of the last receipt
    uint32_t m_uSecondToken = 0;
    uint32_t m_uLastReport = 0;                             // its digest
    bool m_bChanged = false;                                // since the last report
    uint32_t m_uNow = 0, m_uStarted = 0, m_uNextReport = 0; // milliseconds
};
