// Two ends of a connection over a bad line, in made-up time.

#include "Core/Mireo_RecordCursor.h"
#include "Network/Mireo_NetChannel.h"
#include "Support/Test_Support.h"

#include <map>
#include <random>
#include <set>

namespace
{
constexpr uint32_t FRAME_MS = 20;
constexpr uint32_t START_MS = UINT32_MAX - 3000; // the clock wraps in every run

// The number fills the first four bytes and its low byte the rest, so a message cut short or mixed
// up shows at its last byte. uSize must be at least 4, or the copy would write past the end.
std::vector<uint8_t> MakeMessage( uint32_t uNumber, size_t uSize )
{
    std::vector<uint8_t> aucMessage( uSize, static_cast<uint8_t>( uNumber ) );
    std::memcpy( aucMessage.data(), &uNumber, sizeof( uNumber ) );
    return aucMessage;
}

// One end of the connection, with its channel, the datagrams still travelling towards it and a
// tally of what arrived.
struct End final : Mireo_NetChannel::Receiver
{
    bool OnMessage( std::span<const uint8_t> aucMessage, bool bReliable ) override
    {
        // A refusal comes before any counter changes, so the same message can be offered again
        // later and still count as the next one.
        if ( m_bBusy )
            return false;
        const auto uNumber = Mireo_RecordCursor::Reader( aucMessage ).Read<uint32_t>();
        // A message of four bytes is all number and has no filler to check: number 1 ends in a
        // zero byte on a little-endian machine.
        const bool bWhole = aucMessage.size() <= sizeof( uNumber ) || aucMessage.back() == static_cast<uint8_t>( uNumber );
        // A reliable message must carry exactly the next number, so a gap, a repeat or a swap
        // counts as wrong. An unreliable one may be missing or late, but not come twice.
        m_iWrong += !bWhole || ( bReliable ? uNumber != m_uReliable++ : !m_xUnreliable.insert( uNumber ).second );
        return true;
    }
    void OnPing( uint32_t uMilliseconds ) override { m_uPing = uMilliseconds; }

    // Empty when the channel has nothing to send now, which is what ends the sending loop in
    // Line::Run.
    std::vector<uint8_t> TakeDatagram( uint32_t uNow )
    {
        std::vector<uint8_t> aucDatagram;
        Mireo_RecordCursor xWriter = Mireo_RecordCursor::Writer( aucDatagram );
        m_xChannel.WriteDatagram( xWriter, uNow );
        return aucDatagram;
    }

    Mireo_NetChannel m_xChannel{ START_MS, 100 };
    std::multimap<uint32_t, std::vector<uint8_t>> m_xOnTheWay; // to this end, by the time since the start
    bool m_bBusy = false;
    uint32_t m_uReliable = 0;
    std::set<uint32_t> m_xUnreliable;
    int m_iWrong = 0;
    uint32_t m_uPing = 0;
};

struct Line
{
    uint32_t m_uLossPercent = 0; // as many again arrive twice
    uint32_t m_uDelay = 40;      // and up to m_uJitter more
    uint32_t m_uJitter = 0;
    uint32_t m_uElapsed = 0;
    size_t m_uBytesCarried = 0;
    std::minstd_rand m_xRandom{};

    void Run( End& xEnd, End& xOther )
    {
        // Arrival times are kept in m_uElapsed, since uNow wraps to 0 after 3001 ms and would
        // upset the order of the map.
        const uint32_t uNow = START_MS + m_uElapsed;
        // The extracted node lives until the end of the whole statement, so the bytes remain valid
        // while the channel reads them.
        while ( !xEnd.m_xOnTheWay.empty() && xEnd.m_xOnTheWay.begin()->first <= m_uElapsed )
            xEnd.m_xChannel.ReadDatagram(
                Mireo_RecordCursor::Reader( xEnd.m_xOnTheWay.extract( xEnd.m_xOnTheWay.begin() ).mapped() ), uNow, xEnd );
        // Done on every run, even when no datagram came, so that messages refused by a busy end
        // are offered again.
        xEnd.m_xChannel.DeliverHeld( xEnd );

        for ( std::vector<uint8_t> aucDatagram; !( aucDatagram = xEnd.TakeDatagram( uNow ) ).empty(); )
        {
            m_uBytesCarried += aucDatagram.size();
            // The second roll is made only for datagrams that survive the first. At 20 percent, 20
            // of 100 are lost, 16 arrive twice and 64 once.
            const int iCopies = m_xRandom() % 100 < m_uLossPercent ? 0 : m_xRandom() % 100 < m_uLossPercent ? 2 : 1;
            // Each copy draws its own delay, so with jitter a copy or a later datagram can
            // overtake an earlier one.
            for ( int iCopy = 0; iCopy < iCopies; ++iCopy )
                xOther.m_xOnTheWay.emplace( m_uElapsed + m_uDelay + m_xRandom() % ( m_uJitter + 1 ), aucDatagram );
        }
    }

    void RunFrame( End& xA, End& xB )
    {
        Run( xA, xB );
        Run( xB, xA );
        m_uElapsed += FRAME_MS;
    }

    void RunFor( uint32_t uMilliseconds, End& xA, End& xB )
    {
        for ( uint32_t uFrame = 0; uFrame < uMilliseconds / FRAME_MS; ++uFrame )
            RunFrame( xA, xB );
    }
};
}

TEST( NetChannel, ReliableMessagesArriveOnceAndInOrderOverAnyLine )
{
    struct Case
    {
        Line m_xLine;
        uint32_t m_uCatchUpMs;
    };
    // Each case is copied, which gives it a line with its own clock and random numbers. The worst
    // one loses half of all datagrams and delays the others by 250 to 500 ms each way, hence its
    // 20 seconds to catch up.
    for ( auto [xLine, uCatchUpMs] :
          { Case{ { 2, 30, 10 }, 500 }, Case{ { 20, 100, 100 }, 3000 }, Case{ { 50, 250, 250 }, 20000 } } )
    {
        SCOPED_TRACE( xLine.m_uLossPercent );
        End xA, xB;
        constexpr uint32_t uMESSAGES = 300;
        for ( uint32_t uNumber = 0; uNumber < uMESSAGES; ++uNumber )
        {
            ASSERT_TRUE( xA.m_xChannel.Send( MakeMessage( uNumber, uNumber % 10 == 0 ? 2048 : 600 ), true ) );
            ASSERT_TRUE( xA.m_xChannel.Send( MakeMessage( uNumber, 900 ), false ) );
            ASSERT_TRUE( xB.m_xChannel.Send( MakeMessage( uNumber, 20 ), true ) );
            xLine.RunFor( 100, xA, xB );
        }
        xLine.RunFor( uCatchUpMs, xA, xB );

        EXPECT_EQ( xA.m_uReliable, uMESSAGES );
        EXPECT_EQ( xB.m_uReliable, uMESSAGES );
        EXPECT_EQ( xA.m_iWrong + xB.m_iWrong, 0 );
        // Lost unreliable messages are not sent again, so about the share that the line lets
        // through arrives: 240 of 300 at 20 percent loss.
        EXPECT_NEAR( xB.m_xUnreliable.size(), uMESSAGES * ( 100 - xLine.m_uLossPercent ) / 100, 30 );
        EXPECT_TRUE( xA.m_xChannel.IsDrained() );
    }
}

TEST( NetChannel, IdsWrap )
{
    End xA, xB;
    Line xLine{ 5, 0, 20 };
    // More than the 65536 values of a 16-bit number.
    constexpr uint32_t uMESSAGES = 70000;
    // The limit on time ends the test if the channel gets stuck.
    for ( uint32_t uNumber = 0; xB.m_uReliable < uMESSAGES && xLine.m_uElapsed < 200000; xLine.RunFrame( xA, xB ) )
    {
        // Never runs more than 128 messages ahead of what the other end has received.
        while ( uNumber < std::min( uMESSAGES, xB.m_uReliable + 128 ) )
            xA.m_xChannel.Send( MakeMessage( uNumber++, 4 ), true );
    }
    EXPECT_EQ( xB.m_uReliable, uMESSAGES );
    EXPECT_EQ( xB.m_iWrong, 0 );
}

TEST( NetChannel, APeerWhoStallsOrIsBusyGetsEverythingAfterwards )
{
    // A stalled end does not run at all and so acknowledges nothing, while a busy one reads and
    // answers but takes no message.
    for ( const bool bStalled : { true, false } )
    {
        End xA, xB;
        Line xLine;
        xB.m_bBusy = true;
        constexpr uint32_t uMESSAGES = 350;
        for ( uint32_t uNumber = 0; uNumber < uMESSAGES; ++uNumber, xLine.m_uElapsed += 100 )
        {
            xA.m_xChannel.Send( MakeMessage( uNumber, 600 ), true );
            xLine.Run( xA, xB );
            if ( !bStalled )
                xLine.Run( xB, xA );
        }
        // The messages alone are 350 * 600 = 210000 bytes, which leaves 40000 for headers and
        // repeats.
        EXPECT_LT( xLine.m_uBytesCarried, 250000u ) << "the queue was sent again and again";

        xB.m_bBusy = false;
        xLine.RunFor( 2000, xA, xB );
        EXPECT_EQ( xB.m_uReliable, uMESSAGES );
        EXPECT_EQ( xB.m_iWrong, 0 );
    }
}

TEST( NetChannel, APingMeasuresTheRoundTrip )
{
    End xA, xB;
    xA.m_xChannel.Ping();
    Line().RunFor( 200, xA, xB );
    // 40 ms each way. Both are whole frames, so waiting for the next frame adds nothing.
    EXPECT_EQ( xA.m_uPing, 80u );
}

TEST( NetChannel, SurvivesDamagedDatagrams )
{
    End xSender;
    xSender.m_xChannel.Ping();
    for ( const bool bReliable : { true, true, false } )
        xSender.m_xChannel.Send( MakeMessage( 0, 12 ), bReliable );

    Test_Fuzz( xSender.TakeDatagram( START_MS ), 3000, []( std::span<const uint8_t> aucDatagram ) {
        End xEnd;
        // Gives the end something unacknowledged, so that damaged acknowledgements have a message
        // to act on.
        xEnd.m_xChannel.Send( MakeMessage( 0, 8 ), true );
        xEnd.TakeDatagram( START_MS );
        xEnd.m_xChannel.ReadDatagram( Mireo_RecordCursor::Reader( aucDatagram ), START_MS, xEnd );
        ASSERT_LE( xEnd.TakeDatagram( START_MS + 5000 ).size(), Mireo_NetChannel::MAX_DATAGRAM_SIZE );
    } );
}
