/*
 * Exercises messages and their delivery while all players share one machine, and at the end the
 * online heap by itself. The fixture starts a session for two players and checks after each test
 * that the pool is full again, so each message that a test allocates must be freed or sent by the
 * time it ends. What the session delivers is recorded and can be counted or inspected.
 */
#include "Network/Mireo_GameSpy.h"
#include "Network/Mireo_MessageRecords.h"
#include "Support/Test_Support.h"
#include "Test_Session.h"

namespace
{
class OneMachine : public testing::Test
{
    void SetUp() override { Test_Session::PlayAlone( 2 ); }
    void TearDown() override
    {
        EXPECT_EQ( Mireo_Network::GetNumFreeMessages(), 1000u );
        Test_Session::End();
    }
};
}

TEST_F( OneMachine, ThePoolHoldsAThousandAndNeverGivesOneOutTwice )
{
    std::vector<Mireo_Message*> apxMessages;
    // The sizes run from 0 to 2997 bytes, so the pool has to serve empty and large messages alike.
    for ( uint32_t uMessage = 0; uMessage < 1000; ++uMessage )
        apxMessages.push_back( Mireo_Network::AllocateMessage( TEST_MSG_NOTE, uMessage * 3 ) );
    EXPECT_EQ( Mireo_Network::AllocateMessage( TEST_MSG_NOTE ), nullptr );
    EXPECT_REPORT( "failed to allocate network message" );

    // Leaves a trace in the bytes. As this is then the only free message, the next allocation must
    // give it out again, and the trace must be gone.
    apxMessages[7]->Write( UINT32_MAX );
    Mireo_Network::FreeMessage( apxMessages[7] );
    Mireo_Network::FreeMessage( apxMessages[7] );
    EXPECT_REPORT( "freed twice" );
    EXPECT_EQ( Mireo_Network::GetNumFreeMessages(), 1u );

    apxMessages[7] = Mireo_Network::AllocateMessage( TEST_MSG_NOTE, 4 );
    EXPECT_THAT( apxMessages[7]->GetBytes(), testing::Each( 0 ) ) << "an earlier message would leak to peers";
    std::ranges::for_each( apxMessages, Mireo_Network::FreeMessage );
}

TEST_F( OneMachine, AMessageGivesOnlyTheRecordThatItHolds )
{
    Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( MIREO_MSG_MUSIC, Mireo_Message_Music{ 1.5f, 9, true } );
    // 1.5f is 0x3FC00000 with its lowest byte first, then come 9 and true. The last two bytes are
    // padding and must be zero.
    EXPECT_THAT( pxMessage->GetBytes(), testing::ElementsAre( 0, 0, 0xC0, 0x3F, 9, 1, 0, 0 ) );

    Mireo_Message_Music xMusic;
    uint32_t uShorter = 0;
    Mireo_Message_Chat xLonger;
    EXPECT_TRUE( pxMessage->Read( xMusic ) );
    // A record is read only if its size fits the message, so neither a shorter nor a longer one is
    // accepted.
    EXPECT_FALSE( pxMessage->Read( uShorter ) );
    EXPECT_FALSE( pxMessage->Read( xLonger ) );
    // The size still fits, but a float that is not a number makes the record invalid.
    pxMessage->Write( NAN );
    EXPECT_FALSE( pxMessage->Read( xMusic ) );
    Mireo_Network::FreeMessage( pxMessage );

    const uint8_t aucBorrowed[] = { 1 };
    Mireo_Message( TEST_MSG_NOTE, 0, aucBorrowed ).GetData();
    EXPECT_REPORT( "data we don't own" );
}

TEST_F( OneMachine, AMessageThatCausesItselfComesToAnEnd )
{
    // Static because the handler is a plain function pointer and can't capture. It is set to 0
    // separately so that a repeated run starts afresh.
    static int s_iDeliveries;
    s_iDeliveries = 0;
    Mireo_Network::Shutdown();
    Mireo_Network::Initialise( { .m_pfnServerHandler = []( const Mireo_Message* pxMessage ) {
        ++s_iDeliveries;
        // Each delivery sends the message to the server again, which would go on forever if the
        // network did not stop after 64.
        Mireo_Network::CopyAndSendMessage( pxMessage, MIREO_DEST_SERVER );
    } } );

    Test_Send( TEST_MSG_NOTE, MIREO_DEST_SERVER );
    EXPECT_EQ( s_iDeliveries, 64 );
    EXPECT_REPORT( "circle" );
}

TEST_F( OneMachine, LocalPlayersGetTheSameGuidsInEveryMission )
{
    for ( int iMission = 0; iMission < 40; ++iMission )
    {
        const Test_Player xFirst, xSecond;
        ASSERT_EQ( xFirst.GetGuid(), 1000u );
        ASSERT_EQ( Mireo_Network::GetPlayerGuid( 1 ), 1001u );
        ASSERT_EQ( Mireo_Network::GetPlayerGuid( 2 ), MIREO_GUID_UNREGISTERED );
        // Makes the next mission start again at 1000. 40 missions with two players each give the
        // 80 messages counted below.
        Mireo_Network::ResetLocalPlayers();
    }
    EXPECT_EQ( Test_Session::Count( MIREO_MSG_PLAYER_CREATED ), 80u );
}

TEST_F( OneMachine, PrivateChatReachesItsRecipientAlone )
{
    const Test_Player xFirst, xSecond;
    // Creating the players has already delivered messages, which must not be counted here.
    Test_Session::s_axDelivered.clear();
    // Without a record there is no recipient to read, so this one must reach nobody. Only the
    // second is delivered, and only to 1001.
    Test_Send( MIREO_MSG_CHAT_PRIVATE, MIREO_DEST_SERVER, 1000 );
    Test_Send( MIREO_MSG_CHAT_PRIVATE, MIREO_DEST_SERVER, 1000,
               Test_Pack( Mireo_Message_PrivateChat{ { 1000, u"psst" }, 1001 } ) );
    ASSERT_EQ( Test_Session::s_axDelivered.size(), 1u );
    EXPECT_EQ( Test_Session::s_axDelivered[0].m_xReceiver, "1001" );
}

TEST( OnlineHeap, ReallocKeepsTheContentsOrTheOldBlock )
{
    Mireo_GameSpy::Initialise( 4096 );
    void* const pSmall = std::memset( Mireo_GameSpy::Alloc( 24 ), 7, 24 );
    // More than the whole heap of 4096 bytes. The old block must survive the failure, as it is
    // used again below.
    EXPECT_EQ( Mireo_GameSpy::Realloc( pSmall, 5000 ), nullptr );
    Mireo_Reports::Clear();

    auto* const pucLarge = static_cast<uint8_t*>( Mireo_GameSpy::Realloc( pSmall, 2000 ) );
    EXPECT_THAT( std::vector( pucLarge, pucLarge + 24 ), testing::Each( 7 ) );
    Mireo_GameSpy::Free( pucLarge );

    Mireo_GameSpy::HeapStatistics xHeap;
    EXPECT_TRUE( Mireo_GameSpy::GetHeapStatistics( xHeap ) );
    // A single free block shows that the freed memory has been joined together again and nothing
    // is left allocated in between.
    EXPECT_EQ( xHeap.m_iFreeBlocks, 1 );
    Mireo_GameSpy::Shutdown();
    EXPECT_FALSE( Mireo_GameSpy::GetHeapStatistics( xHeap ) );
}
