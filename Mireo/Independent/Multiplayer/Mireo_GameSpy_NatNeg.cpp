/*
 * Runs the negotiations that open a way between two peers, each known by its cookie. A negotiation
 * first asks the service, at intervals, until MEET names the other side; then it greets that side
 * directly until HEARD comes back or its time is up. Join starts the player's one negotiation,
 * while Answer adds one for each caller of a server. Think sends and times out, Process takes the
 * answers, and both work on the list in s_xNatNeg.
 */
#include "Multiplayer/Mireo_GameSpy_NatNeg.h"

#include "Core/Mireo_Os.h"
#include "Network/Mireo_GameSpy_GT2.h"
#include "Network/Mireo_NatMessage.h"
#include "Network/Mireo_UdpSocket.h"

#include <algorithm>

namespace
{
constexpr uint32_t NATNEG_PATIENCE_MS = 5000;
constexpr uint32_t NATNEG_INTERVAL_MS = 200;
constexpr size_t NATNEG_MAX_AT_ONCE = 16; // of a server

struct NatNeg_Negotiation
{
    uint32_t m_uCookie = 0;
    Mireo_NetAddress m_xServer; // whom he joins; none for the server's part
    Mireo_GameSpy_NatNeg::Completion m_pfnCompletion = nullptr;
    uint32_t m_uToken = 0;
    Mireo_NetAddress m_xOther; // once the service has named him
    uint32_t m_uStarted = 0, m_uNextSend = 0;
};

struct NatNeg_State
{
    std::optional<Mireo_NetLookup> m_xService;
    std::vector<NatNeg_Negotiation> m_axNegotiations;
};

NatNeg_State s_xNatNeg;

void NatNeg_Begin( NatNeg_Negotiation xNegotiation )
{
    // Set before the entry is added, so a listed negotiation can rely on m_xService having a
    // value. The lookup is shared: a new one also holds up the negotiations already under way
    // until it is done.
    s_xNatNeg.m_xService.emplace( Mireo_Os::GetSetting( "OnlineService" ) );
    xNegotiation.m_uStarted = xNegotiation.m_uNextSend = Mireo_GameSpy_GT2::GetRealTime();
    s_xNatNeg.m_axNegotiations.push_back( xNegotiation );
}

void NatNeg_Send( const NatNeg_Negotiation& x )
{
    // An address that is still the default one means that the service hasn't named the other side
    // yet.
    const bool bMet = x.m_xOther != Mireo_NetAddress();
    const Mireo_NatMessage xMessage = { bMet ? Mireo_NatMessage::HELLO : Mireo_NatMessage::ASK, x.m_uCookie, x.m_uToken,
                                        x.m_xServer };
    Mireo_GameSpy_GT2::SendRaw( bMet ? x.m_xOther : s_xNatNeg.m_xService->GetAddress(), xMessage.Write() );
}

// The completion may start another.
void NatNeg_End( size_t uNegotiation, bool bSuccess, Mireo_NetAddress xServer )
{
    // Copied and erased before the call: a completion that calls Join replaces the whole state,
    // and a reference into the vector would dangle.
    const NatNeg_Negotiation xEnded = s_xNatNeg.m_axNegotiations[uNegotiation];
    s_xNatNeg.m_axNegotiations.erase( s_xNatNeg.m_axNegotiations.begin() + uNegotiation );
    if ( xEnded.m_pfnCompletion )
        xEnded.m_pfnCompletion( bSuccess, xServer );
}
}

void Mireo_GameSpy_NatNeg::Join( Mireo_NetAddress xServer, Completion pfnCompletion )
{
    Stop();
    NatNeg_Begin( { .m_uCookie = Mireo_UdpSocket::GetUnguessableNumber(),
                    .m_xServer = xServer,
                    .m_pfnCompletion = pfnCompletion,
                    .m_xOther = {} } );
}

void Mireo_GameSpy_NatNeg::Answer( uint32_t uCookie )
{
    const auto& axNegotiations = s_xNatNeg.m_axNegotiations;
    // A cookie that is already listed is passed over, so the negotiation under way keeps its token
    // and its start time. Beyond 16 the call is ignored as well.
    if ( axNegotiations.size() < NATNEG_MAX_AT_ONCE &&
         std::ranges::count( axNegotiations, uCookie, &NatNeg_Negotiation::m_uCookie ) == 0 ) // the service may call twice
        NatNeg_Begin( { .m_uCookie = uCookie, .m_xServer = {}, .m_xOther = {} } );
}

void Mireo_GameSpy_NatNeg::Stop()
{
    s_xNatNeg = {};
}

void Mireo_GameSpy_NatNeg::Think()
{
    const uint32_t uNow = Mireo_GameSpy_GT2::GetRealTime();
    for ( size_t u = s_xNatNeg.m_axNegotiations.size(); u-- > 0; )
    {
        NatNeg_Negotiation& xNegotiation = s_xNatNeg.m_axNegotiations[u];
        // Returns at once, since the completion may have changed the list that the loop walks.
        // Others that have run out of time are ended in the next calls.
        if ( uNow - xNegotiation.m_uStarted >= NATNEG_PATIENCE_MS )
            return NatNeg_End( u, false, {} );
        if ( s_xNatNeg.m_xService->IsDone() && static_cast<int32_t>( uNow - xNegotiation.m_uNextSend ) >= 0 )
        {
            // At 200 ms apart, about 25 messages fit into the 5000 ms.
            xNegotiation.m_uNextSend = uNow + NATNEG_INTERVAL_MS;
            NatNeg_Send( xNegotiation );
        }
    }
}

void Mireo_GameSpy_NatNeg::Process( Mireo_NetAddress xFrom, std::span<const uint8_t> aucDatagram )
{
    const std::optional<Mireo_NatMessage> xMessage = Mireo_NatMessage::Read( aucDatagram );
    auto& axNegotiations = s_xNatNeg.m_axNegotiations;
    const auto xFound = xMessage ? std::ranges::find( axNegotiations, xMessage->m_uCookie, &NatNeg_Negotiation::m_uCookie )
                                 : axNegotiations.end();
    if ( xFound == axNegotiations.end() )
        return;

    const bool bFromService = s_xNatNeg.m_xService->IsDone() && xFrom == s_xNatNeg.m_xService->GetAddress();
    switch ( xMessage->m_eStep )
    {
    case Mireo_NatMessage::TOKEN:
        // A new token is sent back in the next Think instead of after the interval. A repeated one
        // changes nothing.
        if ( bFromService && std::exchange( xFound->m_uToken, xMessage->m_uToken ) != xMessage->m_uToken )
            xFound->m_uNextSend = Mireo_GameSpy_GT2::GetRealTime();
        break;
    case Mireo_NatMessage::MEET:
        // A repeated MEET must not undo the port learnt from a greeting: if the service names port
        // 4000 and his HELLO comes from 4100, then 4100 stays.
        if ( bFromService && xFound->m_xOther.m_uIP != xMessage->m_xAddress.m_uIP )
            xFound->m_xOther = xMessage->m_xAddress;
        break;
    case Mireo_NatMessage::HELLO:
        // Some routers give him another port for each of his peers: the one that the service has seen is then closed to us.
        if ( xFound->m_xOther.m_uIP == xFrom.m_uIP )
            xFound->m_xOther = xFrom;
        // The answer goes to where the greeting came from, even if MEET hasn't named him yet.
        Mireo_GameSpy_GT2::SendRaw( xFrom, Mireo_NatMessage{ Mireo_NatMessage::HEARD, xMessage->m_uCookie, 0, {} }.Write() );
        break;
    case Mireo_NatMessage::HEARD:
        // The server goes on greeting: the player may not have heard it yet.
        if ( xFound->m_pfnCompletion )
            NatNeg_End( xFound - axNegotiations.begin(), true, xFrom );
        break;
    case Mireo_NatMessage::ASK: break;
    }
}
