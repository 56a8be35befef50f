/*
 * Asks the service for its servers, pings them and reports each through the callback. Servers wait
 * in m_xAsked until they have a ping or patience runs out, then move to m_xServers. Start must
 * come first, then Think repeatedly.
 */
#include "Network/Mireo_NetDirectory.h"

#include "Service/Service_Protocol.h"

namespace
{
constexpr uint32_t DIRECTORY_PATIENCE_MS = 1500; // for the first answer of a server
}

void Mireo_NetDirectory::Start( int iVersion )
{
    m_xPings.Clear();
    // Keyed by the servers' places in memory, which new servers may be given again, so it has to
    // go with the lists.
    m_xToldPings.clear();
    m_xAsked.clear();
    m_xServers.clear();
    m_xLink.Close();
    m_xLink.Ask( Service_Protocol::SERVERS, { { "version", iVersion } } );
}

void Mireo_NetDirectory::Think( uint32_t uMilliseconds, const std::function<void( const Mireo_NetServer& )>& fnOnServer )
{
    m_xLink.Think();
    if ( const std::optional<Mireo_NetLink::Json> xAnswer = m_xLink.Receive() )
    {
        TakeServers( Service_Json::GetList( *xAnswer, "servers" ) );
        // Patience runs from the service's answer, not from Start.
        m_uAsked = uMilliseconds;
    }

    m_xPings.Think( uMilliseconds );
    const bool bPatient = uMilliseconds - m_uAsked < DIRECTORY_PATIENCE_MS;
    for ( auto x = m_xAsked.begin(); x != m_xAsked.end(); )
    {
        // Steps on before the splice, which carries this node into the other list. The node itself
        // stays put, so pointers to it hold.
        const auto xServer = x++;
        if ( xServer->m_iPing > 0 || !bPatient )
            m_xServers.splice( m_xServers.end(), m_xAsked, xServer );
    }
    for ( const Mireo_NetServer& xServer : m_xServers )
    {
        const auto [xTold, bNew] = m_xToldPings.try_emplace( &xServer, xServer.m_iPing );
        // A new entry already contains the current ping and shows no change, hence bNew. Later,
        // any change of ping is told.
        if ( std::exchange( xTold->second, xServer.m_iPing ) != xServer.m_iPing || bNew )
            fnOnServer( xServer );
    }
}

void Mireo_NetDirectory::TakeServers( const Service_Json::Json& xList )
{
    for ( const Service_Json::Json& xServer : xList )
    {
        Mireo_NetServer xRead;
        // Add gets the element inside the list, not the local xRead that is gone after this round.
        if ( m_xAsked.size() < m_uMaxServers && ReadServer( xServer, xRead ) )
            m_xPings.Add( m_xAsked.emplace_back( std::move( xRead ) ) );
    }
}

bool Mireo_NetDirectory::ReadServer( const Service_Json::Json& xServer, Mireo_NetServer& xRead )
{
    const Mireo_NetLookup xAddress( Service_Json::GetText( xServer, "address" ) );
    // A number is done once constructed, so nothing waits here.
    if ( !xAddress.IsDone() || xAddress.GetAddress().m_uIP == Mireo_NetAddress::ANY ) // it is always a number
        return false;
    xRead.m_xAddress = xAddress.GetAddress();
    xRead.m_uInstance = static_cast<uint32_t>( Service_Json::GetNumber( xServer, "id" ) );
    xRead.m_bNatNegotiation = Service_Json::GetFlag( xServer, "nat" );
    xRead.m_xKeys.clear();
    for ( const auto& [xKey, xValue] : Service_Json::Find( xServer, "keys" ).items() )
    {
        // Keys whose value is not a string are left out.
        if ( xValue.is_string() )
            xRead.m_xKeys[xKey] = xValue.get<std::string>();
    }
    return true;
}
