#pragma once

// The service's core: one loop for requests, datagrams and timers, and a few threads beside it for slow work. What the service
// can do is hooked in by classes of their own, each in its file, before Run:
//
//     Service_Scores::Service_Scores( Service_Server& xServer ) : m_xServer( xServer )
//     {
//         xServer.Serve( Service_Protocol::SNAPSHOT, [this]( const auto& pxCall ) { TakeSnapshot( *pxCall ); } );
//     }
//     void Service_Scores::TakeSnapshot( Service_Call& xCall )
//     {
//         const std::string xText = Service_Json::GetText( xCall.GetQuestion(), "text" );
//         ...
//         xCall.AnswerCode( Service_Protocol::DONE );
//     }
//
// All handlers run on the loop, one after the other: one that takes long holds up everybody. An exception that leaves a request's
// handler ends that request only.

#include "Network/Mireo_UdpSocket.h"
#include "Service/Service_Call.h"
#include "Service/Service_Store.h"

#include <chrono>
#include <filesystem>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

class Service_Server
{
public:
    struct Options
    {
        std::string m_xListen = "127.0.0.1";
        uint16_t m_usPort = 0; // 0: any that is free
        std::filesystem::path m_xData;
        std::vector<std::string> m_axRooms;
        bool m_bLimits = true;                      // of each address; a load test comes from one
        std::chrono::seconds m_xGameLifetime{ 60 }; // after its last report
    };
    using Call = std::shared_ptr<Service_Call>;
    using Bytes = std::span<const uint8_t>;

    explicit Service_Server( const Options& xOptions ); // throws std::runtime_error when it can't start
    ~Service_Server();
    Service_Server( const Service_Server& ) = delete;
    Service_Server& operator=( const Service_Server& ) = delete;

    // ---- Hooks, before Run ----

    void Serve( const std::string& xPath, std::function<void( const Call& )> fnHandler );
    void Hear( const std::string& xFirstBytes, std::function<void( Mireo_NetAddress, Bytes )> fnHandler ); // datagrams
    void Every( int iMilliseconds, std::function<void()> fnHandler );

    void Run(); // until the process is told to end. All streams are closed when it returns.

    // ---- For the handlers ----

    const Options& GetOptions() const { return m_xOptions; }
    uint16_t GetPort() const;
    std::string GetFingerprint() const; // of the key that players pin
    Service_Store& GetStore() { return m_xStore; }
    void SendDatagram( Mireo_NetAddress xTo, Bytes aucDatagram );

    // fnWork runs on one of the other threads, and touches nothing but what it was given; fnThen runs on the loop afterwards.
    // False, and neither runs, when too much is waiting already: refuse the request with 503.
    bool WorkAside( std::function<void()> fnWork, std::function<void()> fnThen );

    // Counts, and tells whether the address is still within so many a minute. What it tries is named by a literal.
    bool MayTry( uint32_t uCaller, const char* szWhat, int iPerMinute );
    bool HasTries( uint32_t uCaller, const char* szWhat, int iPerMinute ); // the same, for one more, without counting it

private:
    struct Machine; // the loop, the sockets, the worker, the hooks

    Options m_xOptions;
    Service_Store m_xStore;
    std::unique_ptr<Machine> m_pxMachine;
};
