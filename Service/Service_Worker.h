#pragma once

// Threads for slow work, so that nobody's chat waits for somebody's log-in. What comes of it is handed back to the loop.

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

struct event_base;

class Service_Worker
{
public:
    explicit Service_Worker( event_base* pxLoop );
    ~Service_Worker(); // what has not begun is dropped

    // fnWork runs on one of them, fnThen afterwards on the loop, unless fnWork has thrown. False, and neither runs, when too much
    // is waiting.
    bool Add( std::function<void()> fnWork, std::function<void()> fnThen );

private:
    struct Job
    {
        std::function<void()> m_fnWork, m_fnThen;
    };

    static constexpr size_t MAX_WAITING = 50; // on one slow thread some 8 seconds of log-ins: later ones would have been given up

    void Run();

    event_base* m_pxLoop;
    std::mutex m_xMutex;
    std::condition_variable m_xWake;
    std::deque<Job> m_axJobs;
    bool m_bEnding = false;
    std::vector<std::jthread> m_axThreads; // last: they use the rest
};
