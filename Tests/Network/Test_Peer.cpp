/*
 * Plays another machine for a test: the socket calls back into the peer, which accepts each
 * attempt and stores connections, results, messages and raw datagrams in public members for the
 * test to read.
 */
#include "Test_Peer.h"

#include "Core/Mireo_RecordCursor.h"
#include "Support/Test_Support.h"

#include <chrono>
#include <thread>

bool Test_RunUntil( const std::function<void()>& fnStep, const std::function<bool()>& fnDone )
{
    const auto xDeadline = std::chrono::steady_clock::now() + std::chrono::seconds( 30 );
    // The condition is asked before the first step, so one that already holds costs nothing. Steps
    // 0 to 8 follow without a pause, later ones at least a millisecond apart.
    for ( int iStep = 0; !fnDone(); ++iStep )
    {
        if ( std::chrono::steady_clock::now() > xDeadline )
            return false;
        if ( iStep > 8 )
            std::this_thread::sleep_for( std::chrono::milliseconds( 1 ) );
        fnStep();
    }
    return true;
}

Test_Peer::Test_Peer( uint16_t usPort, uint32_t uIP )
{
    EXPECT_TRUE( m_xSocket.Open( { uIP, usPort } ) );
}

void Test_Peer::Connect( uint16_t usPort, Bytes aucRecord )
{
    // Forgotten here, so that a result found later belongs to this attempt and not to an earlier
    // one.
    m_xResult.reset();
    EXPECT_EQ( m_xSocket.Connect( { Mireo_NetAddress::LOOPBACK, usPort }, aucRecord, m_uConnection ), GT2Success );
}

void Test_Peer::OnConnectAttempt( Connection uConnection, Mireo_NetAddress, uint32_t, Bytes )
{
    ++m_iAttempts;
    m_uConnection = uConnection;
    EXPECT_TRUE( m_xSocket.Accept( uConnection ) );
}

void Test_Peer::OnConnected( Connection, GT2Result eResult, Bytes aucReply )
{
    m_xResult = eResult;
    m_uReply = Mireo_RecordCursor::Reader( aucReply ).Read<uint32_t>();
}

bool Test_Peer::OnReceived( Connection, Bytes aucMessage, bool bReliable )
{
    m_axReceived.push_back( { { aucMessage.begin(), aucMessage.end() }, bReliable } );
    return true;
}

bool Test_Peer::OnRawDatagram( Mireo_NetAddress, Bytes aucDatagram )
{
    m_aaucDatagrams.emplace_back( aucDatagram.begin(), aucDatagram.end() );
    return m_bDeaf;
}
