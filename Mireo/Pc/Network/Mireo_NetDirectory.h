#pragma once

// Finds the game servers that the online service knows, and measures the way to each. Nothing blocks.

#include "Network/Mireo_NetLink.h"
#include "Network/Mireo_NetPing.h"

#include <functional>
#include <list>
#include <map>

class Mireo_NetDirectory
{
public:
    explicit Mireo_NetDirectory( size_t uMaxServers ) : m_uMaxServers( uMaxServers ) {}

    void Start( int iVersion ); // forgets all servers, and asks for those of this version of the game

    // Tells of a server once it has answered, or stays silent: then a router is between, and its ping is 0. Tells again when the
    // ping turns out to be less. The clock is any that runs in real time.
    void Think( uint32_t uMilliseconds, const std::function<void( const Mireo_NetServer& )>& fnOnServer );

    // Those that were told of. They keep their places in memory until Start.
    std::list<Mireo_NetServer>& GetServers() { return m_xServers; }

    // What the service says of a server: "id", "address", "nat" and "keys". False for what can't be reached.
    static bool ReadServer( const Service_Json::Json& xServer, Mireo_NetServer& xRead );

private:
    void TakeServers( const Service_Json::Json& xList );

    size_t m_uMaxServers;
    Mireo_NetLink m_xLink;
    Mireo_NetPing m_xPings;
    std::list<Mireo_NetServer> m_xAsked, m_xServers;
    std::map<const Mireo_NetServer*, int> m_xToldPings;
    uint32_t m_uAsked = 0; // when
};
