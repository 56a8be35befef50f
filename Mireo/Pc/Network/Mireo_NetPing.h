#pragma once

// Measures the way to game servers whose addresses are known. Each is asked several times, for a datagram may be lost or late:
// the least ping counts. Nothing blocks, and one question a call spreads them.

#include "Network/Mireo_NetSearch.h"

class Mireo_NetPing
{
public:
    void Add( Mireo_NetServer& xServer ); // its ping is 0 until it has answered. It must stay where it is until Remove.
    void Remove( const Mireo_NetServer& xServer );
    void Clear() { m_axQuestions.clear(); }

    void Think( uint32_t uMilliseconds ); // of any clock that runs in real time

private:
    struct Question
    {
        Mireo_NetServer* m_pxServer;
        uint32_t m_uNumber = 0;
        uint32_t m_uTime = 0;
        int m_iAsked = 0;
    };

    void TakeAnswers( uint32_t uMilliseconds );

    Mireo_UdpSocket m_xSocket;
    std::vector<Question> m_axQuestions;
};
