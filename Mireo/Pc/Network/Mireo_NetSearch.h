#pragma once

// Finds the game servers of the local network and of this machine, by a question to everybody. It needs no game socket, and
// nothing blocks. Each server is asked several times, for a datagram may be lost or late: the least ping counts.

#include "Network/Mireo_NetQuery.h"
#include "Network/Mireo_UdpSocket.h"

#include <array>
#include <functional>
#include <list>

struct Mireo_NetServer
{
    Mireo_NetAddress m_xAddress; // the first that it was heard from
    uint32_t m_uInstance = 0;
    int m_iPing = 0; // milliseconds
    std::map<std::string, std::string> m_xKeys;
    bool m_bNatNegotiation = false; // it takes no datagrams of strangers
};

class Mireo_NetSearch
{
public:
    struct Ports
    {
        uint16_t m_usFirst, m_usLast;
    };

    Mireo_NetSearch( const Ports& xPorts, size_t uMaxServers ) : m_xPorts( xPorts ), m_uMaxServers( uMaxServers ) {}

    bool Open();  // false when the system has no socket for it
    void Start(); // forgets all servers, and asks anew

    // Asks and listens. The clock is any that runs in real time; each answer that is taken is told at once.
    void Think( uint32_t uMilliseconds, const std::function<void( Mireo_NetServer& )>& fnOnAnswer );

    std::list<Mireo_NetServer>& GetServers() { return m_xServers; } // they keep their places in memory until Start

    static inline bool s_bThisMachineOnly = false; // for tests: nothing leaves it

private:
    static constexpr size_t QUESTIONS = 3;
    static constexpr uint32_t QUESTION_INTERVAL_MS = 250;

    void Ask( uint32_t uMilliseconds );
    Mireo_NetServer* TakeAnswer( Mireo_NetAddress xFrom, Mireo_NetQuery::Bytes aucDatagram, uint32_t uMilliseconds );

    struct Question
    {
        uint32_t m_uNumber, m_uTime;
    };

    Ports m_xPorts;
    size_t m_uMaxServers;
    Mireo_UdpSocket m_xSocket;
    std::array<Question, QUESTIONS> m_axQuestions = {};
    size_t m_uAsked = QUESTIONS;
    std::list<Mireo_NetServer> m_xServers;
};
