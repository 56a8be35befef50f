/*
 * Helps a player and a game server behind routers to learn each other's address as seen from
 * outside, so that both can send at once. Either side sends ASK datagrams and must first repeat a
 * token. A player's ask opens a meeting under his cookie and has the game server called; when that
 * server asks with the same cookie, Introduce tells each the other's address. The meetings are the
 * only state kept here, and a timer drops them.
 */
#include "Service/Service_Negotiation.h"

namespace
{
// Checked only every MEETING_CHECK_MS, so a meeting lasts between 10 and about 15 seconds.
constexpr std::chrono::seconds MEETING_LIFETIME{ 10 };
constexpr int MEETING_CHECK_MS = 5000;
constexpr size_t MAX_MEETINGS = 1024;
constexpr int MAX_MEETINGS_OF_ADDRESS = 8; // a server has no time for more than twice as many
constexpr int ASKS_PER_MINUTE = 600;       // of an address; it asks several times a second
}

Service_Negotiation::Service_Negotiation( Service_Server& xServer, Service_Games& xGames )
    : m_xServer( xServer ), m_xGames( xGames )
{
    // The limit comes last in the condition, so that only well-formed asks are put to it.
    xServer.Hear( Mireo_NatMessage::FIRST_BYTES, [this]( Mireo_NetAddress xFrom, Service_Server::Bytes aucDatagram ) {
        const std::optional<Mireo_NatMessage> xMessage = Mireo_NatMessage::Read( aucDatagram );
        if ( xMessage && xMessage->m_eStep == Mireo_NatMessage::ASK &&
             m_xServer.MayTry( xFrom.m_uIP, "negotiate", ASKS_PER_MINUTE ) )
            Take( xFrom, *xMessage );
    } );
    xServer.Every( MEETING_CHECK_MS, [this] {
        const auto xLongAgo = std::chrono::steady_clock::now() - MEETING_LIFETIME;
        std::erase_if( m_xMeetings, [=]( const auto& x ) { return x.second.m_xBegan < xLongAgo; } );
    } );
}

// Who can't repeat the token has not been heard from that address: nobody is sent there.
void Service_Negotiation::Take( Mireo_NetAddress xFrom, const Mireo_NatMessage& xMessage )
{
    // Nothing is stored before the token matches. The reply carries the cookie back, and the
    // sender asks again with the token.
    if ( const uint32_t uToken = m_xGames.GetToken( xFrom ); xMessage.m_uToken != uToken )
        return m_xServer.SendDatagram( xFrom,
                                       Mireo_NatMessage{ Mireo_NatMessage::TOKEN, xMessage.m_uCookie, uToken, {} }.Write() );
    // A player names the game's address; an empty one marks the ask of a game server.
    if ( xMessage.m_xAddress != Mireo_NetAddress() )
        return TakePlayer( xFrom, xMessage );

    // The server counts only at the address that the player named; other asks are dropped without
    // an answer.
    const auto xFound = m_xMeetings.find( xMessage.m_uCookie );
    if ( xFound != m_xMeetings.end() && xFound->second.m_xServer == xFrom )
    {
        xFound->second.m_bServerThere = true;
        Introduce( xMessage.m_uCookie, xFound->second );
    }
}

void Service_Negotiation::TakePlayer( Mireo_NetAddress xFrom, const Mireo_NatMessage& xMessage )
{
    const Service_Games::Game* const pxGame = m_xGames.Find( xMessage.m_xAddress );
    const auto iOfAddress =
        std::ranges::count( m_xMeetings, xFrom.m_uIP, []( const auto& x ) { return x.second.m_xPlayer.m_uIP; } );
    // Full stops new meetings only: with eight open, a ninth cookie from that address is ignored,
    // while repeated asks for the eight still go through.
    const bool bFull = m_xMeetings.size() >= MAX_MEETINGS || iOfAddress >= MAX_MEETINGS_OF_ADDRESS;
    if ( !pxGame || ( bFull && !m_xMeetings.contains( xMessage.m_uCookie ) ) )
        return;
    const Meeting xNew = { xFrom, xMessage.m_xAddress, false, std::chrono::steady_clock::now() };
    // emplace leaves an existing meeting as it is, so repeated asks neither prolong it nor forget
    // that the server is there. It may also be another player's with the same cookie, hence the
    // check below.
    const Meeting& xMeeting = m_xMeetings.emplace( xMessage.m_uCookie, xNew ).first->second;
    if ( xMeeting.m_xPlayer != xFrom )
        return;
    if ( xMeeting.m_bServerThere )
        Introduce( xMessage.m_uCookie, xMeeting );
    else
        m_xGames.Call( *pxGame, xMessage.m_uCookie );
}

// Each may miss it, and then asks again.
void Service_Negotiation::Introduce( uint32_t uCookie, const Meeting& xMeeting )
{
    const auto fnSend = [&]( Mireo_NetAddress xTo, Mireo_NetAddress xOther ) {
        m_xServer.SendDatagram( xTo, Mireo_NatMessage{ Mireo_NatMessage::MEET, uCookie, 0, xOther }.Write() );
    };
    fnSend( xMeeting.m_xPlayer, xMeeting.m_xServer );
    fnSend( xMeeting.m_xServer, xMeeting.m_xPlayer );
}
