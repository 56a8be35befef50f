/*
 * Reports a game to the online service at intervals and handles what the service sends back. Start
 * looks up the service, Think sends a report when one is due, and Process reads the answers and
 * moves the time of the next report. The tokens that the service hands out travel back in the
 * following reports. Both the sending and the due times depend on Think being called regularly,
 * since Process uses the time that Think has stored.
 */
#include "Multiplayer/Mireo_GameSpy_Heartbeat.h"

#include "Core/Mireo_Os.h"
#include "Network/Mireo_GameSpy_GT2.h"
#include "Network/Mireo_UdpSocket.h"
#include "Service/Service_Protocol.h"

namespace
{
constexpr uint32_t HEARTBEAT_INTERVAL_MS = 1000 * Service_Protocol::HEARTBEAT_S;
constexpr uint32_t HEARTBEAT_RETRY_MS = 1000; // until a receipt comes
constexpr uint32_t HEARTBEAT_PATIENCE_MS = 10000;
}

void Mireo_GameSpy_Heartbeat::Start( GetKeys pfnGetKeys, OnCall pfnOnCall )
{
    // Stop comes first, because the reset would wipe the token and the address that its farewell
    // needs.
    Stop();
    *this = {};
    m_pfnGetKeys = pfnGetKeys;
    m_pfnOnCall = pfnOnCall;
    m_uNow = m_uStarted = m_uNextReport = Mireo_GameSpy_GT2::GetRealTime();
    if ( const std::string xService = Mireo_Os::GetSetting( "OnlineService" ); !xService.empty() )
        m_xService.emplace( xService );
}

void Mireo_GameSpy_Heartbeat::Stop()
{
    // A token comes only from the service's receipt, so by then m_xService holds a finished
    // lookup. The empty keys are the farewell.
    if ( IsRunning() && m_uToken != 0 )
        Send( {} );
    m_pfnGetKeys = nullptr;
}

void Mireo_GameSpy_Heartbeat::Think()
{
    m_uNow = Mireo_GameSpy_GT2::GetRealTime();
    // The signed difference survives the clock's wrapping: at 5, a report due at 0xFFFFFFF0 is 21
    // ms late, not far in the future.
    const bool bDue = m_bChanged || static_cast<int32_t>( m_uNow - m_uNextReport ) >= 0;
    if ( !IsRunning() || !m_xService || !m_xService->IsDone() || !bDue )
        return;
    m_bChanged = false;
    // Assumes that the report gets lost. Only its receipt, in Process, puts the next one off by
    // the whole interval.
    m_uNextReport = m_uNow + HEARTBEAT_RETRY_MS;
    Send( m_pfnGetKeys() );
}

void Mireo_GameSpy_Heartbeat::Send( Mireo_NetQuery::Keys axKeys )
{
    const Mireo_NetReport xReport = { Mireo_NetReport::REPORT,
                                      m_uToken,
                                      m_uSecondToken,
                                      { Mireo_UdpSocket::GetOwnAddress(), Mireo_GameSpy_GT2::GetLocalPort() },
                                      std::move( axKeys ) };
    const std::vector<uint8_t> aucDatagram = xReport.Write();
    m_uLastReport = Mireo_NetReport::GetDigest( aucDatagram );
    Mireo_GameSpy_GT2::SendRaw( m_xService->GetAddress(), aucDatagram );
}

bool Mireo_GameSpy_Heartbeat::Process( Mireo_NetAddress xFrom, Mireo_NetQuery::Bytes aucDatagram )
{
    // Only the IP is compared here: a TEST or a CALL may come from another port of the service,
    // while a RECEIPT must match the port too.
    const bool bExpected = IsRunning() && m_xService && m_xService->IsDone() && xFrom.m_uIP == m_xService->GetAddress().m_uIP;
    const std::optional<Mireo_NetReport> xReport = bExpected ? Mireo_NetReport::Read( aucDatagram ) : std::nullopt;
    if ( !xReport || xReport->m_eKind == Mireo_NetReport::REPORT )
        return false;

    if ( xReport->m_eKind == Mireo_NetReport::RECEIPT && xFrom == m_xService->GetAddress() )
    {
        // A new token counts only when it is repeated: the service may have been started again. The receipt of an earlier report
        // says nothing of the last one, which may be lost with the change that it told of.
        if ( std::exchange( m_uToken, xReport->m_uToken ) != xReport->m_uToken )
            m_uNextReport = m_uNow;
        else if ( xReport->m_uNumber == m_uLastReport )
            m_uNextReport = m_uNow + HEARTBEAT_INTERVAL_MS;
    }
    else if ( xReport->m_uToken == m_uToken && xReport->m_eKind == Mireo_NetReport::TEST )
    {
        // The number goes back as the second token of the next report. A repeated TEST brings the
        // same number and causes no further report.
        if ( std::exchange( m_uSecondToken, xReport->m_uNumber ) != xReport->m_uNumber )
            StateChanged();
    }
    else if ( xReport->m_uToken == m_uToken && xReport->m_eKind == Mireo_NetReport::CALL && m_pfnOnCall )
    {
        m_pfnOnCall( xReport->m_uNumber );
    }
    return true;
}

bool Mireo_GameSpy_Heartbeat::IsRefused() const
{
    // Without a service the token stays 0, so this becomes true after 10000 ms. Once a token has
    // come, later silence doesn't count.
    return IsRunning() && m_uToken == 0 && m_uNow - m_uStarted >= HEARTBEAT_PATIENCE_MS;
}
