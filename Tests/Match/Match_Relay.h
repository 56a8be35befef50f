#pragma once

// A client's line to its host. The client sends to the relay's port as if it were the host's; the host sees a port of the
// relay as the client's. Datagrams move only in Pass, between the turns, so that the same match loses and delays the same ones.

#include "Network/Mireo_UdpSocket.h"

#include <deque>
#include <random>
#include <vector>

struct Match_LineQuality
{
    int m_iLossPercent = 0; // each way
    int m_iDelaySteps = 0;
};

class Match_Relay
{
public:
    explicit Match_Relay( uint32_t uAddress ); // the client's, as the host sees it

    uint16_t GetPort() const { return m_xToClient.GetPort(); }
    void SetHost( uint16_t usPort ) { m_xHost = { Mireo_NetAddress::LOOPBACK, usPort }; }
    void SetQuality( const Match_LineQuality& xQuality, uint32_t uSeed );

    void Pass( long long llStep ); // takes what has been sent in this step, and hands over what is due

private:
    struct Datagram
    {
        long long m_llDue;
        bool m_bToHost;
        std::vector<uint8_t> m_aucBytes;
    };

    void Take( Mireo_UdpSocket& xFrom, bool bToHost, long long llStep );

    Mireo_UdpSocket m_xToClient, m_xToHost;
    Mireo_NetAddress m_xClient, m_xHost;
    std::deque<Datagram> m_axOnTheWay;
    Match_LineQuality m_xQuality;
    std::mt19937 m_xLots;
};
