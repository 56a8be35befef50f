#pragma once

// Brings players and servers together that can't reach each other through their routers (Network/Mireo_NatMessage.h).

#include "Network/Mireo_NatMessage.h"
#include "Service/Service_Games.h"

class Service_Negotiation
{
public:
    Service_Negotiation( Service_Server& xServer, Service_Games& xGames );

private:
    struct Meeting
    {
        Mireo_NetAddress m_xPlayer, m_xServer;
        bool m_bServerThere = false;
        std::chrono::steady_clock::time_point m_xBegan;
    };

    void Take( Mireo_NetAddress xFrom, const Mireo_NatMessage& xMessage );
    void TakePlayer( Mireo_NetAddress xFrom, const Mireo_NatMessage& xMessage );
    void Introduce( uint32_t uCookie, const Meeting& xMeeting );

    Service_Server& m_xServer;
    Service_Games& m_xGames;
    std::map<uint32_t, Meeting> m_xMeetings; // by their cookies
};
