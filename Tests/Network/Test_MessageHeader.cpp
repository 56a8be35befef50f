/*
 * Pins down the packed form of a message header, both its exact bytes and what comes back from
 * them. The helpers build a header from plain values, turn it into a message with a filler payload
 * and pack that into a buffer, so a test can compare bytes or unpack them again. A refused header
 * shows as an empty vector. The remaining tests go one step past each limit, offer too little room
 * and feed in damaged bytes.
 */
#include "Network/Mireo_Message.h"
#include "Network/Mireo_MessageHeader.h"
#include "Support/Test_Support.h"

#include <random>

using testing::ElementsAre;

namespace
{
// The 4096 bytes hold even a refused payload of 2048, so an empty result comes from the refusal
// and not from lack of room. Pack returns the number of bytes written, and 0 shrinks the vector to
// nothing.
std::vector<uint8_t> Pack( const Mireo_MessageHeader& xHeader, uint8_t ucFill = 0xAB )
{
    const std::vector<uint8_t> aucData( xHeader.m_uDataSize, ucFill );
    std::vector<uint8_t> aucPacked( 4096 );
    aucPacked.resize( Mireo_MessageHeader::Pack( aucPacked, xHeader.ToMessage( aucData.data(), false ) ) );
    return aucPacked;
}

Mireo_MessageHeader MakeHeader( uint16_t usMsgID, uint16_t usSubID, uint32_t uTo, uint32_t uFrom, float fTime, uint32_t uSize )
{
    Mireo_MessageHeader xHeader;
    xHeader.m_usMsgID = usMsgID;
    xHeader.m_usSubID = usSubID;
    xHeader.m_uTo = uTo;
    xHeader.m_uFrom = uFrom;
    xHeader.m_fSentTime = fTime;
    xHeader.m_uDataSize = uSize;
    return xHeader;
}
}

TEST( MessageHeader, HasTheBytesThatPeersExpect )
{
    EXPECT_THAT( Pack( MakeHeader( 0x8000, 0, 0, 999, 1.5f, 0 ) ), ElementsAre( 0x3A, 0x41, 0x3F, 0xC0, 0, 0, 0 ) );
    EXPECT_THAT( Pack( MakeHeader( 20, 7, 2, 100000, 0.0f, 4 ) ),
                 ElementsAre( 0x14, 0x87, 0x96, 0x61, 0xA8, 0x20, 0, 0, 0, 0x10, 0x08, 0xAB, 0xAB, 0xAB, 0xAB ) );

    // Game IDs follow the built-in ones in the same byte: 58 built-in IDs, so 0x8051 becomes 58 +
    // 81 = 139. Sub-IDs do likewise after 35 of their own: 35 + 84 = 119, with the top bit set
    // because a sub-ID is present.
    const std::vector<uint8_t> aucGame = Pack( MakeHeader( 0x8051, 0x8054, 999, 999, 0.0f, 0 ) );
    EXPECT_EQ( aucGame[0], 139 );
    EXPECT_EQ( aucGame[1], 0x80 | 119 );
}

TEST( MessageHeader, ComesBackAtTheEdgesOfEveryRange )
{
    // 0x80C5 is the last game ID that fits a byte (58 + 197 = 255), and 0x805C the last sub-ID
    // that fits seven bits (35 + 92 = 127).
    const uint16_t ausIDs[] = { 0, 57, 0x8000, 0x80C5 };
    const uint16_t ausSubIDs[] = { 0, 1, 34, 0x8000, 0x805C };
    const uint32_t auGuids[] = { 0, 3, 4, 999, 2047, 2048, 262143, 262144, 16777215 };
    const uint32_t auSizes[] = { 0, 1, 2047 };
    // The default seed gives the same rounds on the next run, so the number of a failing round is
    // enough to find it again.
    std::minstd_rand xRandom;
    const auto fnPick = [&]( const auto& axValues ) { return axValues[xRandom() % std::size( axValues )]; };

    for ( int iRound = 0; iRound < 2000; ++iRound )
    {
        const Mireo_MessageHeader xSent = MakeHeader( fnPick( ausIDs ), fnPick( ausSubIDs ), fnPick( auGuids ), fnPick( auGuids ),
                                                      static_cast<float>( xRandom() ) / 7.0f, fnPick( auSizes ) );
        const std::vector<uint8_t> aucPacked = Pack( xSent );
        Mireo_MessageHeader xRead;
        const uint8_t* const pucData = Mireo_MessageHeader::Unpack( aucPacked, xRead );
        ASSERT_TRUE( xRead == xSent ) << iRound;
        ASSERT_EQ( pucData + xSent.m_uDataSize, aucPacked.data() + aucPacked.size() );
    }
}

TEST( MessageHeader, RefusesWhatWouldArriveAsSomethingElse )
{
    // Each case puts one field one past its highest accepted value. ID 58 would otherwise be read
    // back as 0x8000, and 0x80C6 would need the value 256 in a single byte.
    for ( const Mireo_MessageHeader& xHeader :
          { MakeHeader( 58, 0, 0, 0, 0, 0 ), MakeHeader( 0x80C6, 0, 0, 0, 0, 0 ), MakeHeader( 2, 35, 0, 0, 0, 0 ),
            MakeHeader( 2, 0x805D, 0, 0, 0, 0 ), MakeHeader( 2, 0, 0x1000000, 0, 0, 0 ), MakeHeader( 2, 0, 0, 0x1000000, 0, 0 ),
            MakeHeader( 2, 0, 0, 0, 0, 2048 ) } )
    {
        EXPECT_THAT( Pack( xHeader ), testing::IsEmpty() );
        EXPECT_REPORT( "can't cross the network" );
    }
}

TEST( MessageHeader, LeavesTooSmallADestinationUntouched )
{
    std::vector<uint8_t> aucPacked( 5, 0xEE );
    EXPECT_EQ( Mireo_MessageHeader::Pack( aucPacked, Mireo_Message( MIREO_MSG_DESTRUCT ) ), 0u );
    EXPECT_THAT( aucPacked, testing::Each( 0xEE ) );
}

TEST( MessageHeader, NeverPointsBeyondDamagedBytes )
{
    Test_Fuzz( Pack( MakeHeader( 20, 7, 2, 100000, 3.0f, 40 ) ), 5000, []( std::span<const uint8_t> aucBytes ) {
        Mireo_MessageHeader xHeader;
        // Null is a valid answer to damaged bytes. Whatever is accepted must keep its payload
        // inside the buffer and be a header that could have been sent.
        if ( const uint8_t* const pucData = Mireo_MessageHeader::Unpack( aucBytes, xHeader ) )
        {
            ASSERT_LE( pucData + xHeader.m_uDataSize, aucBytes.data() + aucBytes.size() );
            ASSERT_TRUE( xHeader.CanTravel() );
        }
    } );
}
