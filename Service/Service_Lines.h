#pragma once

// The callers' connections, as long as they last. So that nobody can take the places of all others, an address may have only so
// many, and each must bring its next question whole within a time: a byte now and then doesn't keep it.

#include <chrono>
#include <cstdint>
#include <list>

struct bufferevent;
struct evconnlistener;
struct event_base;
struct evhttp_request;
struct ssl_ctx_st;

class Service_Lines
{
public:
    Service_Lines( event_base* pxLoop, ssl_ctx_st* pxIdentity, int iMostOfAddress );
    Service_Lines( const Service_Lines& ) = delete;
    Service_Lines& operator=( const Service_Lines& ) = delete;

    void SetListener( evconnlistener* pxListener ) { m_pxListener = pxListener; }
    bufferevent* Add();                                  // one that is about to be given its caller
    static void OnQuestion( evhttp_request* pxRequest ); // it has come whole, and will be answered
    void EndSlow();                                      // to be called every second

private:
    struct Line
    {
        Service_Lines& m_xAll;
        bufferevent* m_pxEvents = nullptr;
        uint32_t m_uCaller = 0; // his address, once it is known
        bool m_bAnswering = false;
        std::chrono::steady_clock::time_point m_xSince = std::chrono::steady_clock::now(); // it waits for a question
    };

    static int GetIndex(); // of a session's Line
    void CheckNew();

    event_base* m_pxLoop;
    ssl_ctx_st* m_pxIdentity;
    evconnlistener* m_pxListener = nullptr;
    int m_iMostOfAddress;
    int m_iNew = 0; // whose callers haven't been looked at
    std::list<Line> m_axLines;
};
