/*
 * Checks the server's trigger entities in two ways. Records given as lists of 32-bit words are
 * read into an entity and written out again, and the result must match word for word. Behaviour is
 * tested by giving entities message blocks that point at probes, then sending messages or running
 * frames: the string of probe numbers shows which blocks went out, how often and in what order.
 * The music triggers are judged by the bytes they send to the clients instead. Camera position and
 * time scale outlive an entity, so a test that changes them puts them back.
 */
#include "Camera/Mireo_Camera.h"
#include "Entity/Event/Mireo_ServerEntity_ActivatableWithPosition.h"
#include "Entity/Event/Mireo_ServerEntity_AdvancedVolumeTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_CountedTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_DamageVolume.h"
#include "Entity/Event/Mireo_ServerEntity_FMVTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_MetaMusicTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_MusicTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_SplitterBlock.h"
#include "Entity/Event/Mireo_ServerEntity_TimeTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_VolumeTrigger.h"
#include "Entity/Test_Wiring.h"

#include <map>

namespace
{
using Triggers = Test_Wiring;
using Splitter = Mireo_ServerEntity_SplitterBlock;
using Words = std::vector<uint32_t>;

// Below PROBE, so messages to the tested entity stay in the log but TakeProbes doesn't count them.
// SELF + 1 is the second entity where a test needs two.
constexpr uint32_t SELF = 100000;
constexpr uint16_t ON = MIREO_MSG_ACTIVATE, OFF = MIREO_MSG_DEACTIVATE, FIRE = MIREO_MSG_TRIGGERED,
                   UNFIRE = MIREO_MSG_UNTRIGGERED, RESET = MIREO_MSG_RESET_TRIGGER;
constexpr uint32_t ONE = std::bit_cast<uint32_t>( 1.0f ), TWO = std::bit_cast<uint32_t>( 2.0f );

Words operator+( Words auFirst, const Words& auSecond )
{
    auFirst.insert( auFirst.end(), auSecond.begin(), auSecond.end() );
    return auFirst;
}

// Reads a record, and writes it as a save would.
template <class T> Words Rewrite( const Words& auRecord )
{
    T xEntity( SELF );
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( auRecord.data(), auRecord.size() * 4 );
    xEntity.ReadChunk( xReader );
    EXPECT_FALSE( xReader.HasFailed() );

    // Sized by the entity's own answer, so a wrong GetChunkSize shows: too small and the writer
    // runs out of room, too large and zero words are left over that the expected record doesn't
    // have.
    Words auSaved( xEntity.GetChunkSize() / 4 );
    Mireo_RecordCursor xWriter = Mireo_RecordCursor::Writer( auSaved.data(), auSaved.size() * 4 );
    xEntity.WriteChunk( xWriter );
    EXPECT_FALSE( xWriter.HasFailed() );
    return auSaved;
}
}

TEST_F( Triggers, RecordsOfEveryVersionAreReadAndSavedAsTheNewest )
{
    // The blocks are 16-bit numbers, two to a word with the lower half first: 0x00020001,
    // 0x00040003, 0x00000005 are blocks 1 to 5 and two bytes of padding. Older records hold four
    // blocks, and the fifth is then saved as 0xFFFF.
    const Words ACTIVE = { 2, 1 }, TRIGGER = ACTIVE + Words{ 4, 0x00020001, 0x00040003, 0x00000005 };
    const Words OLD_BLOCKS = { 0x00020001, 0x00040003 }, FROM_OLD = Words{ 4 } + OLD_BLOCKS + Words{ 0xFFFF };
    const Words BOX = { 0, ONE, 0, TWO, ONE, TWO };
    const auto fnTime = Rewrite<Mireo_ServerEntity_TimeTrigger>, fnVolume = Rewrite<Mireo_ServerEntity_VolumeTrigger>,
               fnCounted = Rewrite<Mireo_ServerEntity_CountedTrigger>, fnMusic = Rewrite<Mireo_ServerEntity_MusicTrigger>,
               fnAdvanced = Rewrite<Mireo_ServerEntity_AdvancedVolumeTrigger>;
    // Values that an old record lacks are filled in on reading. A time trigger of version 0 has
    // one time, TWO, which is saved twice; an advanced volume of version 0 gets 999, and one
    // without a rotation gets 0, 0, 0, 1. In the unpadded case 0x00010005 is block 5 followed by
    // the lower half of the next version number, 1.
    const struct
    {
        Words ( *m_pfnRewrite )( const Words& );
        Words m_auRead;
        // Takes the record read when a case names no other, which works because m_auRead is
        // declared, and so initialised, first.
        Words m_auSaved = m_auRead;
        const char* m_szReport = nullptr;
    } axCases[] = {
        { fnTime, TRIGGER + Words{ 1, TWO, ONE } },
        { fnTime, TRIGGER + Words{ 0, TWO }, TRIGGER + Words{ 1, TWO, TWO } },
        { fnTime, Words{ 2, 0, 2 } + OLD_BLOCKS + Words{ 1, TWO, ONE }, Words{ 2, 0 } + FROM_OLD + Words{ 1, TWO, ONE } },
        { fnTime, Words{ 1 } + OLD_BLOCKS + Words{ 3, 1, TWO, ONE }, ACTIVE + FROM_OLD + Words{ 1, TWO, ONE } },
        { fnTime, Words{ 1 } + OLD_BLOCKS + Words{ 2, 1, TWO, ONE }, Words{ 2, 0 } + FROM_OLD + Words{ 1, TWO, ONE } },
        // Version 3 has no padding: what follows lies across the words.
        { fnCounted, ACTIVE + Words{ 3 } + OLD_BLOCKS + Words{ 0x00010005, 0x00070000, 0x00060000, 0 },
          TRIGGER + Words{ 1, 7, 6 } },
        { fnCounted, TRIGGER + Words{ 0, 3 }, TRIGGER + Words{ 1, 3, 3 } },
        { fnCounted, TRIGGER + Words{ 2, 3, 1 }, TRIGGER + Words{ 1, 3, 1 }, "unknown counted trigger version number" },
        { fnVolume, TRIGGER + Words{ 0 } + BOX },
        { Rewrite<Mireo_ServerEntity_FMVTrigger>, TRIGGER + Words{ 0, 9, 0x64636261, 0 } },
        { Rewrite<Splitter>, ACTIVE + Words{ 2, 3, 2, 0x00030007, 5, 0x00000008, 6 } },
        { Rewrite<Splitter>, { 1, 3, 1, 0x00030007, 5 }, ACTIVE + Words{ 2, 3, 1, 0x00010007, 5 } },
        { fnMusic, ACTIVE + Words{ 1, 7, TWO, 0 } },
        { fnMusic, ACTIVE + Words{ 0, 7, TWO }, ACTIVE + Words{ 1, 7, TWO, 1 } },
        { fnMusic, { 3, 1, 1, 7, TWO, 0 }, ACTIVE + Words{ 1, 7, TWO, 0 }, "ACTIVATABLE_VERSION_NUMBER" },
        { Rewrite<Mireo_ServerEntity_MetaMusicTrigger>, ACTIVE + Words{ 0, 0xABCD, 0x15 } },
        { fnAdvanced, TRIGGER + Words{ 2, 7, 1, 1000, 1 } + BOX + Words{ 0, ONE, 0, 0 } },
        { fnAdvanced, TRIGGER + Words{ 1 } + BOX + Words{ 7, 1, 1000 },
          TRIGGER + Words{ 2, 7, 1, 1000, 1 } + BOX + Words{ 0, 0, 0, ONE } },
        { fnAdvanced, TRIGGER + Words{ 0 } + BOX + Words{ 7, 0 },
          TRIGGER + Words{ 2, 7, 0, 999, 1 } + BOX + Words{ 0, 0, 0, ONE } },
        { Rewrite<Mireo_ServerEntity_DamageVolume>, Words{ 2 } + BOX + Words{ 7, 2, 8, 9 } },
        { Rewrite<Mireo_ServerEntity_ActivatableWithPosition>, ACTIVE + Words{ 0 } + BOX + BOX }
    };

    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( &xCase - axCases );
        EXPECT_EQ( xCase.m_pfnRewrite( xCase.m_auRead ), xCase.m_auSaved );
        if ( xCase.m_szReport )
        {
            // Takes the expected report away, or the check below would fail on it.
            EXPECT_REPORT( xCase.m_szReport );
        }
        EXPECT_NO_REPORTS();
    }
}

TEST_F( Triggers, EachEventSendsItsBlockAndOnlyWhenItIsOne )
{
    ( new Mireo_ServerEntity_FMVTrigger( SELF ) )->m_xBlocks = { ProbeBlock( 1 ), ProbeBlock( 2 ), ProbeBlock( 3 ),
                                                                 ProbeBlock( 4 ), ProbeBlock( 5 ) };
    // A new trigger is inactive, so FIRE and UNFIRE do nothing, and neither does an OFF that
    // changes nothing. For the same reason the second ON and the second OFF further down send no
    // block.
    EXPECT_EQ( Send( SELF, { OFF, FIRE, UNFIRE } ), "" );
    EXPECT_EQ( Send( SELF, { ON, ON, FIRE, FIRE, UNFIRE } ), "1 3 3 5" );
    EXPECT_EQ( Play( 12 ), "" );
    EXPECT_EQ( Send( SELF, { OFF, OFF, FIRE } ), "2" );
    EXPECT_EQ( Send( SELF, { RESET } ), "" );
    EXPECT_REPORT( "Unhandled message!" );
    // The trigger was made with new and is not deleted here: its end is left to DESTRUCT. The
    // second DESTRUCT and the ON find nothing more to send.
    EXPECT_EQ( Send( SELF, { MIREO_MSG_DESTRUCT, MIREO_MSG_DESTRUCT, ON } ), "4" );
}

TEST_F( Triggers, ABlockMaySwitchItsOwnTriggerBack )
{
    Mireo_ServerEntity_FMVTrigger xTrigger( SELF );
    // Holds only if the trigger changes its state before it sends the block. Done the other way
    // round, the OFF would come while it is still inactive, and the trigger would end up active.
    xTrigger.m_xBlocks = { .m_usOnActivate = MakeBlock( { { OFF, SELF } } ) };
    Send( SELF, { ON } );
    EXPECT_FALSE( xTrigger.IsActive() );

    // The whole set is replaced, so the block that answered ON with OFF is gone and the ON below
    // can last.
    xTrigger.m_xBlocks = { .m_usOnDeactivate = MakeBlock( { { ON, SELF } } ) };
    Send( SELF, { ON, OFF } );
    EXPECT_TRUE( xTrigger.IsActive() );
}

TEST_F( Triggers, ABlockThatKeepsTriggeringItselfComesToAnEnd )
{
    Mireo_ServerEntity_FMVTrigger xTrigger( SELF, true );
    // Two messages for each one received: 1, 2, 4, 8 and so on, without end unless something stops
    // it. Afterwards the trigger must still obey OFF, and all messages must be free again.
    xTrigger.m_xBlocks.m_usOnTriggered = MakeBlock( { { FIRE, SELF }, { FIRE, SELF } } );
    xTrigger.m_xBlocks.m_usOnDeactivate = ProbeBlock( 1 );
    Send( SELF, { FIRE } );
    EXPECT_REPORT( "keeps setting itself off" );
    EXPECT_EQ( Send( SELF, { OFF } ), "1" );
    EXPECT_EQ( Mireo_Network::GetNumFreeMessages(), 1000u );
}

TEST_F( Triggers, TwoThatDestructEachOtherSendTheirBlocksOnce )
{
    // Entity 0 sends probe 0 and destructs entity 1, which sends probe 1 and destructs entity 0
    // again. That last message must not start the round anew.
    for ( const uint32_t u : { 0, 1 } )
    {
        ( new Mireo_ServerEntity_FMVTrigger( SELF + u ) )->m_xBlocks.m_usOnDestruct =
            MakeBlock( { Probe( u ), { MIREO_MSG_DESTRUCT, SELF + 1 - u } } );
    }
    EXPECT_EQ( Send( SELF, { MIREO_MSG_DESTRUCT } ), "0 1" );
}

TEST_F( Triggers, ATimerRunsInGameTimeAndStartsAnewWhenActivatedOrReset )
{
    // At 60 frames a second, 59 frames make 0.983 s and 60 make 1 s, so 0.99 s falls clearly
    // between them and rounding can't move the frame in which the timer fires.
    Mireo_ServerEntity_TimeTrigger xTimer( SELF, false, 0.99f );
    xTimer.m_xBlocks = { .m_usOnActivate = ProbeBlock( 1 ), .m_usOnTriggered = ProbeBlock( 2 ) };
    EXPECT_EQ( Play( 70 ), "" );
    EXPECT_EQ( Send( SELF, { ON } ), "1" );
    EXPECT_EQ( Play( 30 ), "" );
    // The 30 frames already played must not count: 59 more pass in silence, and the ten at time
    // scale 0 don't count either.
    EXPECT_EQ( Send( SELF, { OFF, ON } ), "1" );
    EXPECT_EQ( Play( 59 ), "" );
    Mireo_Timers::SetTimeScale( 0.0f );
    EXPECT_EQ( Play( 10 ), "" );
    Mireo_Timers::SetTimeScale( 1.0f );
    EXPECT_EQ( Play( 1 ), "2" );
    EXPECT_EQ( Play( 70 ), "" );

    // Two rounds of 59 frames are far more than the delay, so the second RESET must restart a
    // timer that is still running. The first one restarts a timer that has fired.
    for ( int iTime = 0; iTime < 2; ++iTime )
    {
        EXPECT_EQ( Send( SELF, { RESET } ), "" );
        EXPECT_EQ( Play( 59 ), "" );
    }
    EXPECT_EQ( Play( 1 ), "2" );
}

TEST_F( Triggers, ACounterFiresOnceUntilItIsReset )
{
    Mireo_ServerEntity_CountedTrigger xCounter( SELF, true, 3 );
    xCounter.m_xBlocks.m_usOnTriggered = ProbeBlock( 1 );
    // Two of the three FIREs count, since the one between OFF and ON meets an inactive trigger.
    // Switching off and on keeps the count: the next FIRE is the third.
    EXPECT_EQ( Send( SELF, { FIRE, OFF, FIRE, ON, FIRE } ), "" );
    EXPECT_EQ( Send( SELF, { FIRE } ), "1" );
    EXPECT_EQ( Send( SELF, { FIRE, FIRE, FIRE, RESET, FIRE, FIRE } ), "" );
    EXPECT_EQ( Send( SELF, { FIRE } ), "1" );

    // The result of Send is dropped, so the probe below was reached in the frames that follow: ON
    // lets a spent counter fire once more, even without a RESET.
    Send( SELF, { ON } ); // spent, and not reset
    EXPECT_EQ( Play( 3 ), "1" );
}

TEST_F( Triggers, AVolumeFiresOnceWhenTheCameraTouchesIt )
{
    Mireo_ServerEntity_VolumeTrigger xVolume( SELF, true, { 1, 2, -1, 1, -1, 1 } );
    xVolume.m_xBlocks.m_usOnTriggered = ProbeBlock( 1 );
    Mireo_Camera::SetPosition( { 0.9f, 0, 0 } );
    EXPECT_EQ( Play( 3 ), "" );
    // Exactly on the face at x = 1, which counts as touching. The camera stays there for three
    // frames, yet the block goes out once.
    Mireo_Camera::SetPosition( { 1, 0, 0 } );
    EXPECT_EQ( Play( 3 ), "1" );
    Mireo_Camera::SetPosition( {} );
}

TEST_F( Triggers, AnAdvancedVolumeTellsOfComingAndGoingInItsTurnedBoxes )
{
    struct Watched : Mireo_ServerEntity_AdvancedVolumeTrigger
    {
        // The most derived class has to construct the virtual base Mireo_ServerEntity itself.
        explicit Watched( const Volume& xVolume )
            : Mireo_ServerEntity( SELF ), Mireo_ServerEntity_AdvancedVolumeTrigger( SELF, true, { {}, xVolume } )
        {
        }
        // Puts a point that the test moves in place of whatever would occupy the volume, but keeps
        // the real ContainsPoint.
        bool IsOccupied() override { return ContainsPoint( m_xVisitor ); }
        Mireo_Vector_3 m_xVisitor = {};
    };
    const Mireo_Quat xTurn = Mireo_Quat::FromAxisAngle( 0.7f, { 0, 1, 0 } );
    const Mireo_Vector_3 xCentre = { 20, 0, 0 };
    Watched xTrigger( { Mireo_AABB::FromCentre( xCentre, { 5, 1, 1 } ), xTurn } );
    xTrigger.m_xBlocks = { .m_usOnTriggered = ProbeBlock( 1 ), .m_usOnUntriggered = ProbeBlock( 2 ) };

    // The visitor starts at the origin, 20 units from the centre. Having never been inside, it
    // must not set off the untriggered block.
    EXPECT_EQ( Play( 3 ), "" );
    xTrigger.m_xVisitor = xCentre + xTurn.RotateVector( { 4, 0, 0 } );
    EXPECT_EQ( Play( 3 ), "1" );
    // The same offset without the turn. Seen from the box it lies about 3.1 along x and 2.6 along
    // z, beyond the 1 allowed there. A test that ignored the rotation would get both positions
    // wrong.
    xTrigger.m_xVisitor = xCentre + Mireo_Vector_3{ 4, 0, 0 };
    EXPECT_EQ( Play( 3 ), "2" );
}

TEST_F( Triggers, ASplitterSendsItsEnabledOutputsInOrder )
{
    Splitter xSplitter( SELF, true, 0, { { ProbeBlock( 1 ) }, { ProbeBlock( 2 ), 0 }, {}, { ProbeBlock( 3 ) } } );
    EXPECT_EQ( Send( SELF, { FIRE, FIRE } ), "1 3 1 3" );
    m_xWorld->SendWord( MIREO_MSG_ENABLE_OUTPUT, SELF, 1 );
    m_xWorld->SendWord( MIREO_MSG_DISABLE_OUTPUT, SELF, 3 );
    // Four outputs have the indices 0 to 3, so 4 is the first one refused.
    m_xWorld->SendWord( MIREO_MSG_DISABLE_OUTPUT, SELF, 4 );
    EXPECT_REPORT( "Output index to activate/deactivate is too large" );
    // Send attaches no data, so this DISABLE_OUTPUT lacks its index. It must be reported and leave
    // the outputs as they are.
    EXPECT_EQ( Send( SELF, { MIREO_MSG_DISABLE_OUTPUT, FIRE } ), "1 2" );
    EXPECT_REPORT( "names no output" );
}

TEST_F( Triggers, AOneShotOutputFiresOnceEvenWhenItTriggersItsSplitter )
{
    // An output has to count as spent before its block is sent, or the FIRE inside the first block
    // would send that block again. The second FIRE from outside finds both outputs spent.
    Splitter xSplitter( SELF, true, Splitter::MODE_ONE_SHOT,
                        { { MakeBlock( { Probe( 1 ), { FIRE, SELF } } ) }, { ProbeBlock( 2 ) } } );
    EXPECT_EQ( Send( SELF, { FIRE, FIRE } ), "1 2" );
}

TEST_F( Triggers, ARandomSplitterGoesByTheWeights )
{
    const std::vector<Splitter::Output> axOutputs = {
        { ProbeBlock( 0 ), 1, 0 }, { ProbeBlock( 1 ), 1, 1 }, { ProbeBlock( 2 ), 0, 9 }, { ProbeBlock( 3 ), 1, 3 }
    };
    Splitter xSplitter( SELF, true, Splitter::MODE_RANDOM, axOutputs );
    std::map<std::string, int> xDraws;
    for ( int iDraw = 0; iDraw < 1000; ++iDraw )
        ++xDraws[Send( SELF, { FIRE } )];
    // Output 0 has no weight and output 2 is disabled, so neither may be drawn. The other two
    // share the draws 1 to 3, which makes 250 of 1000 for probe 1; the standard deviation is about
    // 14, so 60 leaves ample room.
    EXPECT_EQ( xDraws["1"] + xDraws["3"], 1000 );
    EXPECT_NEAR( xDraws["1"], 250, 60 );

    Splitter xOneShot( SELF + 1, true, Splitter::MODE_RANDOM | Splitter::MODE_ONE_SHOT, axOutputs );
    // The third FIRE finds just the output of weight 0 left, and sends nothing.
    EXPECT_THAT( Send( SELF + 1, { FIRE, FIRE, FIRE } ), testing::AnyOf( "1 3", "3 1" ) );
}

TEST_F( Triggers, MusicTriggersTellAllClients )
{
    using Bytes = std::vector<uint8_t>;
    using Sent = std::vector<std::pair<int, Bytes>>;
    const auto fnFire = []( Mireo_ServerEntity_Activatable& xTrigger ) {
        xTrigger.OnTriggered();
        Sent axSent;
        for ( const Logged& xLogged : std::exchange( s_axLog, {} ) )
        {
            if ( xLogged.m_uTo == MIREO_DEST_ALL_CLIENTS && xLogged.m_uFrom == xTrigger.GetGuid() )
                axSent.emplace_back( xLogged.m_usMsgID, xLogged.m_aucData );
        }
        return axSent;
    };

    Mireo_ServerEntity_MusicTrigger xMusic( SELF );
    // The first four bytes are the float 0.5, lowest byte first.
    EXPECT_EQ( fnFire( xMusic ), Sent( { { 45, { 0, 0, 0, 0x3F, 0, 1, 0, 0 } } } ) );
    xMusic.m_iTrack = 256;
    EXPECT_EQ( fnFire( xMusic ), Sent() );
    EXPECT_REPORT( "Track index too large to fit in message" );

    Mireo_ServerEntity_MetaMusicTrigger xMetaMusic( SELF + 1 );
    const std::pair<uint32_t, Sent> axCases[] = { { 0x01, {} },
                                                  { 0x0E, { { 47, { 2 } } } },
                                                  { 0x0C, { { 47, { 5 } } } },
                                                  { 0x10, { { 46, Bytes( 8 ) } } },
                                                  { 0x19, { { 46, { 0, 0, 0, 0, 1, 0, 0, 0 } }, { 47, { 8 } } } } };
    for ( const auto& [uFlags, axExpected] : axCases )
    {
        // As the cases show, 0x08 asks for message 47 and 0x10 for message 46. In message 47 the
        // value is 8 by itself, 5 with 0x04, and 2 when 0x02 is set as well. 0x01 sends nothing
        // alone, but sets a byte in message 46.
        xMetaMusic.m_uFlags = uFlags;
        EXPECT_EQ( fnFire( xMetaMusic ), axExpected ) << uFlags;
    }
}
