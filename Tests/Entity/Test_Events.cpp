/*
 * Checks how events fire, chain, reset and survive a save, with a class that counts its calls. A
 * TRIGGERED message makes an event fire, and if it did, its block of messages goes out and may
 * trigger the next. A one-shot event that has fired ignores further triggers until it is reset.
 */
#include "Entity/Test_Wiring.h"
#include "Entity/Tovak_ServerEntity_Event.h"
#include "Support/Test_Bytes.h"

namespace
{
constexpr uint32_t FIRST = MIREO_GUID_TOOLSCREATEDENTITY_START, SECOND = FIRST + 1;

class CountingEvent : public Tovak_ServerEntity_Event
{
public:
    explicit CountingEvent( uint32_t uGuid ) : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event( true ) {}

    void Update() override { ++m_iUpdates; }
    // An event that is not able counts nothing and returns false, which keeps its block from being
    // sent.
    bool Fire() override { return m_bAble && ++m_iTimesFired; }
    bool WantsUpdate() const override { return HasFired(); }

    bool m_bAble = true;
    int m_iTimesFired = 0;
    int m_iUpdates = 0;
};

using Events = Test_Wiring;
}

TEST_F( Events, AOneShotEventFiresOnceInAChainThatLeadsBackToItUntilItIsReset )
{
    CountingEvent xFirst( FIRST ), xSecond( SECOND );
    xFirst.m_bOneShot = true;
    xFirst.m_xBlocks.m_usOnTriggered = MakeBlock( { { MIREO_MSG_TRIGGERED, SECOND } } );
    xSecond.m_xBlocks.m_usOnTriggered = MakeBlock( { { MIREO_MSG_TRIGGERED, FIRST } } );

    xFirst.m_bAble = false;
    Test_EntityWorld::Send( MIREO_MSG_TRIGGERED, FIRST );
    EXPECT_EQ( xSecond.m_iTimesFired, 0 );

    xFirst.m_bAble = true;
    Test_EntityWorld::Send( MIREO_MSG_TRIGGERED, FIRST );
    Play( 10 );
    EXPECT_EQ( xFirst.m_iTimesFired, 1 );
    EXPECT_EQ( xSecond.m_iTimesFired, 1 );

    Test_EntityWorld::Send( MIREO_MSG_RESET_TRIGGER, FIRST );
    EXPECT_FALSE( xFirst.HasFired() );
    // The second fires, then the first, then the second again, where the spent first ends the
    // loop: 1 + 1 and 1 + 2.
    Test_EntityWorld::Send( MIREO_MSG_TRIGGERED, SECOND );
    EXPECT_EQ( xFirst.m_iTimesFired, 2 );
    EXPECT_EQ( xSecond.m_iTimesFired, 3 );
}

TEST_F( Events, OneThatHasFiredSaysSoAfterASaveAndAloneIsUpdated )
{
    Test_Bytes aucRecord;
    {
        // Lives in its own scope because xLoaded takes the same guid afterwards.
        CountingEvent xSaved( FIRST );
        xSaved.m_xPosition = { 1, 2, 3 };
        xSaved.m_bOneShot = true;
        Test_EntityWorld::Send( MIREO_MSG_TRIGGERED, FIRST );
        aucRecord = Test_Save( xSaved );
    }
    EXPECT_EQ( aucRecord.size(), 44u );

    CountingEvent xLoaded( FIRST ), xUnfired( SECOND );
    Test_Load( xLoaded, aucRecord );
    EXPECT_TRUE( xLoaded.m_bOneShot && !xLoaded.IsActive() );
    EXPECT_EQ( xLoaded.m_xPosition, ( Mireo_Vector_3{ 1, 2, 3 } ) );

    Tovak_ServerEntity_Event::UpdateAll();
    EXPECT_EQ( xLoaded.m_iUpdates, 1 );
    EXPECT_EQ( xUnfired.m_iUpdates, 0 );
}
