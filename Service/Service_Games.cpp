/*
 * Keeps the list of game servers from the datagrams they send. TakeReport answers a sender with a
 * receipt that holds a token for his address, and passes a report on to List just when it brings
 * that token back, so he must have received at the address he claims. List and Remove announce
 * changes through m_fnOnChanged and m_fnOnGone, which must both be set before the first game is
 * listed. RemoveSilent drops games that have stopped reporting, and AnswerServers describes the
 * rest according to where the caller is.
 */
#include "Service/Service_Games.h"

#include "Service/Service_LobbyProtocol.h"
#include "Service/Service_Protocol.h"

#include <openssl/hmac.h>
#include <openssl/rand.h>

#include <stdexcept>

using Service_LobbyProtocol::KEY_ROOM;

namespace
{
constexpr int SILENCE_CHECK_MS = 1000;
constexpr int MAX_GAMES_OF_ADDRESS = 16;
constexpr int REPORTS_PER_MINUTE = 600; // of an address; its games report when something changes, too
constexpr char SECOND_PURPOSE = 1;

bool IsLoopback( uint32_t uIP )
{
    return uIP >> 24 == 127;
}

std::string GetValue( const std::map<std::string, std::string>& xKeys, const std::string& xKey )
{
    const auto xFound = xKeys.find( xKey );
    return xFound != xKeys.end() ? xFound->second : std::string();
}
}

std::string Service_Games::Game::GetKey( const std::string& xKey ) const
{
    return GetValue( m_xKeys, xKey );
}

Service_Games::Service_Games( Service_Server& xServer ) : m_xServer( xServer )
{
    // The secret is new at each start. Tokens from an earlier run no longer match, and a game is
    // listed again once it has brought back the token of a new receipt.
    if ( RAND_bytes( m_aucSecret.data(), int( m_aucSecret.size() ) ) != 1 || !m_xSecondSocket.Open( {} ) )
        throw std::runtime_error( "no random numbers, or no second socket" );
    xServer.Hear( Mireo_NetReport::FIRST_BYTES,
                  [this]( Mireo_NetAddress xFrom, auto aucBytes ) { TakeReport( xFrom, aucBytes ); } );
    xServer.Serve( Service_Protocol::SERVERS, [this]( const auto& pxCall ) { AnswerServers( *pxCall ); } );
    xServer.Every( SILENCE_CHECK_MS, [this] { RemoveSilent(); } );
}

// ---- Reports ----

uint32_t Service_Games::GetToken( Mireo_NetAddress xAddress, char cPurpose ) const
{
    // The token is computed afresh instead of being kept, so unknown senders need no entry for it.
    // The purpose adds a byte even when it is 0, which gives one address two unrelated tokens.
    const std::string xText = xAddress.ToText() + cPurpose;
    uint8_t aucHash[EVP_MAX_MD_SIZE];
    HMAC( EVP_sha256(), m_aucSecret.data(), int( m_aucSecret.size() ), reinterpret_cast<const uint8_t*>( xText.data() ),
          xText.size(), aucHash, nullptr );
    uint32_t uToken = 0;
    std::memcpy( &uToken, aucHash, sizeof( uToken ) );
    return std::max( uToken, 1u ); // 0 is nobody's
}

void Service_Games::TakeReport( Mireo_NetAddress xFrom, Service_Server::Bytes aucDatagram )
{
    const std::optional<Mireo_NetReport> xReport = Mireo_NetReport::Read( aucDatagram );
    if ( !xReport )
        return;
    // Counted apart, so that whoever forges an address can't use up what its listed games may say.
    const uint32_t uToken = GetToken( xFrom );
    const bool bProven = xReport->m_uToken == uToken;
    if ( !m_xServer.MayTry( xFrom.m_uIP, bProven ? "report" : "first report", REPORTS_PER_MINUTE ) )
        return;
    if ( !Find( xFrom ) && !HasRoomFor( xFrom ) ) // without a receipt the host is told that nobody finds his game
        return;

    m_xServer.SendDatagram(
        xFrom,
        Mireo_NetReport{ Mireo_NetReport::RECEIPT, uToken, Mireo_NetReport::GetDigest( aucDatagram ), xFrom, {} }.Write() );
    if ( bProven )
        List( xFrom, *xReport );
}

bool Service_Games::HasRoomFor( Mireo_NetAddress xAddress ) const
{
    // Ports don't count here: with 16 games on one IP a 17th is turned away. Without limits that
    // rule falls away, but MAX_SERVERS still holds.
    const auto iOfAddress = std::ranges::count( m_axGames, xAddress.m_uIP, []( const Game& x ) { return x.m_xAddress.m_uIP; } );
    return m_axGames.size() < Service_Protocol::MAX_SERVERS &&
           ( iOfAddress < MAX_GAMES_OF_ADDRESS || !m_xServer.GetOptions().m_bLimits );
}

void Service_Games::List( Mireo_NetAddress xFrom, const Mireo_NetReport& xReport )
{
    const std::map<std::string, std::string> xKeys( xReport.m_axKeys.begin(), xReport.m_axKeys.end() );
    auto xFound = std::ranges::find( m_axGames, xFrom, &Game::m_xAddress );
    // In another room it is another game, so that those in the first hear that it has gone.
    const bool bMoves = xFound != m_axGames.end() && xFound->GetKey( KEY_ROOM ) != GetValue( xKeys, KEY_ROOM );
    if ( bMoves || ( xFound != m_axGames.end() && xKeys.empty() ) )
    {
        // Removing makes the iterator invalid; with end() in its place, a game that changes its
        // room also gets a new ID below.
        Remove( xFound - m_axGames.begin() );
        xFound = m_axGames.end();
    }
    if ( xKeys.empty() )
        return;

    // This number goes out from the second socket, not the one that takes the reports. When a
    // later report brings it back, datagrams of strangers get through and m_bDirect becomes true;
    // until then each report sets off another test.
    const uint32_t uSecondToken = GetToken( xFrom, SECOND_PURPOSE );
    if ( xReport.m_uNumber != uSecondToken )
        m_xSecondSocket.Send( xFrom, Mireo_NetReport{ Mireo_NetReport::TEST, xReport.m_uToken, uSecondToken, {}, {} }.Write() );

    Game xGame = { xFrom,
                   xFound != m_axGames.end() ? xFound->m_iID : ++m_iLastID,
                   xReport.m_uToken,
                   xReport.m_xAddress,
                   xReport.m_uNumber == uSecondToken,
                   xKeys,
                   std::chrono::steady_clock::now() };
    if ( xFound != m_axGames.end() )
    {
        *xFound = std::move( xGame );
        return m_fnOnChanged( *xFound );
    }
    m_fnOnChanged( m_axGames.emplace_back( std::move( xGame ) ) );
}

void Service_Games::Remove( size_t uGame )
{
    // Out of the list before m_fnOnGone is called, so that whoever is told no longer finds it
    // there.
    const Game xGone = std::move( m_axGames[uGame] );
    m_axGames.erase( m_axGames.begin() + uGame );
    m_fnOnGone( xGone );
}

void Service_Games::RemoveSilent()
{
    const auto xLongAgo = std::chrono::steady_clock::now() - m_xServer.GetOptions().m_xGameLifetime;
    // From the back, as Remove shifts the games behind: when 1 of 0 to 2 goes, the old 2 moves to
    // 1, but it has been checked already.
    for ( size_t uGame = m_axGames.size(); uGame-- > 0; )
    {
        if ( m_axGames[uGame].m_xHeard < xLongAgo )
            Remove( uGame );
    }
}

void Service_Games::Call( const Game& xGame, uint32_t uCookie )
{
    m_xServer.SendDatagram( xGame.m_xAddress, Mireo_NetReport{ Mireo_NetReport::CALL, xGame.m_uToken, uCookie, {}, {} }.Write() );
}

// ---- Questions ----

const Service_Games::Game* Service_Games::Find( int iID ) const
{
    const auto xFound = std::ranges::find( m_axGames, iID, &Game::m_iID );
    return xFound != m_axGames.end() ? &*xFound : nullptr;
}

// The pointer holds until the list next changes, as m_axGames may then move its elements.
const Service_Games::Game* Service_Games::Find( Mireo_NetAddress xAddress ) const
{
    const auto xFound = std::ranges::find( m_axGames, xAddress, &Game::m_xAddress );
    return xFound != m_axGames.end() ? &*xFound : nullptr;
}

// Behind one router its players meet on their own network. A server on the service's machine is seen there as nobody else can.
Service_Games::Json Service_Games::Describe( const Game& xGame, uint32_t uCaller )
{
    const uint32_t uServer = xGame.m_xAddress.m_uIP;
    // Near is a server with the caller's own address, or one seen as loopback: its m_xOwnAddress
    // is given out. If both are on loopback, the seen address will do. Callers elsewhere get the
    // seen address too, marked as nat unless the server has passed the test.
    const bool bNear = uServer == uCaller || IsLoopback( uServer );
    const bool bAllHere = IsLoopback( uServer ) && IsLoopback( uCaller );
    return { { "id", xGame.m_iID },
             { "address", ( bNear && !bAllHere ? xGame.m_xOwnAddress : xGame.m_xAddress ).ToText() },
             { "nat", !bNear && !xGame.m_bDirect },
             { "keys", xGame.m_xKeys } };
}

void Service_Games::AnswerServers( Service_Call& xCall )
{
    // Versions are compared as texts; a question without one looks for version 0.
    const std::string xVersion = std::to_string( Service_Json::GetNumber( xCall.GetQuestion(), "version" ) );
    Json xServers = Json::array();
    for ( const Game& xGame : m_axGames )
    {
        if ( xGame.GetKey( "gamever" ) == xVersion && xGame.GetKey( "gamemode" ) == "openplaying" )
            xServers.push_back( Describe( xGame, xCall.GetCaller() ) );
    }
    xCall.Answer( { { "code", Service_Protocol::DONE }, { "servers", std::move( xServers ) } } );
}
