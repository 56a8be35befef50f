// Both halves of the game's physical object, in the smallest class that is whole.

#include "Animation/Tovak_Vehicle_Type.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Dynamics/Mireo_Dynamic_Extents.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Mireo_LevelRecords.h"
#include "Entity/Test_Wiring.h"
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"
#include "Entity/Tovak_Message_PhysicalObject.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"
#include "Los/Tovak_LOS.h"
#include "Los/Tovak_Space_Partitioning_LOS.h"
#include "Network/Tovak_MsgID.h"
#include "Shapes/Mireo_Shape_System.h"
#include "SpecialFX/Mireo_Fragment_System.h"
#include "Support/Test_Barrel.h"
#include "Support/Test_Bytes.h"
#include "Support/Test_Vectors.h"

namespace
{
// Both halves of the barrel go by this one GUID: the server half is constructed with it, Receive
// stamps it on messages as their sender, and GetClient looks the client half up by it.
constexpr uint32_t BARREL = MIREO_GUID_TOOLSCREATEDENTITY_START;
constexpr uint32_t WHOLE_SHAPE = 11, BROKEN_SHAPE = 12, FRAGMENT_KEY = 13;
// The order is min and max of x, then y, then z. Heights count downwards, so MinY is the top: the
// box reaches 1.2 above the origin and stands on it.
constexpr Mireo_AABB WHOLE_BOX = { -0.5f, 0.5f, -1.2f, 0, -0.5f, 0.5f };

// The sending half. Each Update packs the whole state into one client update, so m_iUpdates tells
// how many updates went out as well as how often the entity system called it.
class ServerBarrel : public Tovak_ServerEntity_PhysicalObject
{
public:
    // The GUID goes straight to Mireo_ServerEntity, which is a virtual base and so has to be
    // initialised by the most derived class.
    ServerBarrel() : Mireo_ServerEntity( BARREL )
    {
        Mireo_Dynamics_System::CreateBlock( m_pxDynamicObject, MIREO_DYNAMIC_BLOCK_EXTERNAL );
        SetObjectFlag( OBJECT_SOLID, true );
        SetShape( WHOLE_SHAPE );
    }

    void Update() override
    {
        ++m_iUpdates;
        SendClientUpdate( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, Tovak_Message_PhysicalObject::Pack( *this ) ) );
    }
    // At exactly 50 it still counts as whole. The first test sets 10 and expects the client half
    // to report the wound too, once an update has reached it.
    bool IsWounded() const override { return GetHealth() < 50.0f; }

    int m_iUpdates = 0;
};

// The receiving half, built by the entity system through Create when an update arrives. Its
// callbacks write into m_xLog, so a test can check which of them ran and in what order.
class ClientBarrel : public Tovak_ClientEntity_PhysicalObject
{
public:
    // Installed as the hook that makes client entities. Just a client update carries the state
    // needed to build a barrel; for another message it makes nothing and still returns true. The
    // pointer isn't kept here, so tests reach the barrel through GetClient.
    static bool Create( const Mireo_Message* pxMessage )
    {
        if ( pxMessage->GetMsgID() == MIREO_MSG_CLIENTUPDATE )
        {
            ClientBarrel* const pxBarrel = new ClientBarrel;
            // The message is handled first, so that the state is in place when the dynamics are
            // created from it.
            pxBarrel->HandleMessage( pxMessage );
            pxBarrel->CreateDynamics();
        }
        return true;
    }

    // The space at the end keeps successive events apart: off and on again reads "hide show ".
    void OnHide() override { m_xLog += "hide "; }
    void OnShow() override { m_xLog += "show "; }
    void OnDamage( const Tovak_ImpactData& xImpact ) override { m_xLog += "hit by " + std::to_string( xImpact.m_uAttacker ); }
    void OnDestroyed() override {}

    std::string m_xLog;
};

// Sets up what both halves lean on: dynamics, extents, map bounds, the hook for client entities,
// and two shapes. Whole and broken shape are joined by a fragment type, so a killing hit has
// something to turn the barrel into. Worlds, playing and probes come from Test_Wiring.
class GameObjects : public Test_Wiring
{
protected:
    GameObjects()
    {
        Mireo_Dynamics_System::Initialise();
        Mireo_Dynamic_Extents::SetHandler( Tovak_Extents::GetEntityExtents );
        Tovak_Space_Partitioning_LOS::SetMapBounds( { -64, 64, 0, 0, -64, 64 } );
        Mireo_Entity_System::s_xProjectHooks.m_pfnCreateClientEntity = ClientBarrel::Create;

        Mireo_Fragment_System::Initialise();
        Mireo_FragmentType* pxPieces = nullptr;
        Mireo_Fragment_System::FindOrAddFragmentType( FRAGMENT_KEY, pxPieces );
        // The single piece is flagged as remains, and it is the shape that the barrel has after a
        // killing hit.
        pxPieces->m_axPieces = { { .m_uPieceID = BROKEN_SHAPE, .m_uFlags = Mireo_FragmentPiece::FLAG_REMAINS } };

        Test_Barrels::AddShape( WHOLE_SHAPE, FRAGMENT_KEY ).SetFlags( MIREO_SHAPE_DATA_FLAGS_HAS_CUSTOM_BB, &WHOLE_BOX );
        // Without collision, so a broken barrel's block is ignored even while the barrel is
        // active.
        Test_Barrels::AddShape( BROKEN_SHAPE ).SetFlags( MIREO_SHAPE_DATA_FLAGS_NO_COLLISION );
    }
    ~GameObjects() override
    {
        // The world belongs to a base class and would otherwise outlive this destructor's body. It
        // has to go first, while the shapes and fragment types that its entities use still exist.
        m_xWorld.reset();
        Mireo_Shape_System::Reset();
        Mireo_Fragment_System::Shutdown();
        Mireo_Dynamic_Extents::SetHandler( nullptr );
        Mireo_Dynamics_System::Initialise();
    }

    // Needs a client half that exists, so an update must have been played or received before. An
    // entity of another class would make the cast throw.
    static ClientBarrel& GetClient() { return dynamic_cast<ClientBarrel&>( *ClientBarrel::FindByGuid( BARREL ) ); }

    // As if from a host.
    template <class Record> static void Receive( uint16_t usMsgID, const Record& xRecord, float fTime = 0.0f )
    {
        // Sender and time are filled in by hand and the message is delivered at once, past any
        // server half. That lets a test send updates late, out of order or from the future. The
        // message goes back to the network here, after delivery.
        Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( usMsgID, xRecord );
        pxMessage->m_uFrom = BARREL;
        pxMessage->m_fSentTime = fTime;
        Mireo_Entity_System::DeliverToClientEntity( pxMessage );
        Mireo_Network::FreeMessage( pxMessage );
    }

    static void Break( ServerBarrel& xBarrel )
    {
        // The plain number takes the health away; the second call says who did it and that the hit
        // kills. The flag matters: a hit without it leaves the shape whole, as the alarm test
        // checks.
        xBarrel.ApplyDamage( 100.0f );
        xBarrel.ApplyDamage( { .m_uAttacker = 1001, .m_usFlags = TOVAK_IMPACT_KILLING }, MIREO_GUID_UNREGISTERED );
    }
};
}

TEST_F( GameObjects, SwitchedOffItIsHiddenAndInNobodysWay )
{
    ServerBarrel& xBarrel = *new ServerBarrel;
    xBarrel.m_eTeam = TOVAK_TEAM_RUSSIAN;
    xBarrel.SetHealth( 10.0f );
    // With false the barrel isn't updated every frame: 72 frames are played below, yet m_iUpdates
    // ends at 3, for the start, switching off and switching on.
    xBarrel.AddToUpdateList( false );
    Play( 12 );
    EXPECT_EQ( GetClient().GetTeam(), TOVAK_TEAM_RUSSIAN );
    EXPECT_TRUE( GetClient().IsWounded() );
    // With both halves in one process the client half uses the server's block instead of making
    // one of its own.
    EXPECT_EQ( GetClient().GetDynamicObject(), xBarrel.GetDynamicObject() );
    EXPECT_EQ( *GetClient().GetWorldBox(), WHOLE_BOX );

    for ( const bool bOff : { true, false } )
    {
        Send( BARREL, { bOff ? MIREO_MSG_DEACTIVATE : MIREO_MSG_ACTIVATE } );
        Play( 30 );
        EXPECT_EQ( GetClient().IsHidden(), bOff );
        EXPECT_EQ( xBarrel.GetDynamicObject()->m_bIgnore, bOff );
    }
    EXPECT_EQ( GetClient().m_xLog, "hide show " );
    EXPECT_EQ( xBarrel.m_iUpdates, 3 ) << "one for each change";

    // What was never solid doesn't become so.
    xBarrel.SetShape( BROKEN_SHAPE );
    Send( BARREL, { MIREO_MSG_DEACTIVATE, MIREO_MSG_ACTIVATE } );
    // The broken shape has no collision, so activating the barrel leaves its block ignored, unlike
    // in the loop above.
    EXPECT_TRUE( xBarrel.GetDynamicObject()->m_bIgnore );
}

TEST_F( GameObjects, RaysHitItWhereItIsShownAndATeleportDoesNotGlide )
{
    ServerBarrel& xBarrel = *new ServerBarrel;
    Play( 12 );
    for ( int iFrame = 0; iFrame < 60; ++iFrame )
    {
        xBarrel.GetDynamicObject()->SetPosition( { 0.5f * iFrame, 0, 0 } );
        Play( 1 );
        // The ray test looks in the object map, which has to catch up with the frame just played.
        Tovak_Space_Partitioning_ObjectMap::Update();
        Mireo_LOS_OutputData xHit;
        // The ray starts 9 in front of the shown barrel and 0.5 above its foot, well within a box
        // 1.2 high. It is aimed at where the client half is drawn, not at the server's body.
        Tovak_LOS::TestEntities( { GetClient().GetPosition() + Mireo_Vector_3{ 0, -0.5f, -9 }, { 0, 0, 1 } }, xHit, 0, false );
        ASSERT_EQ( xHit.m_uHitEntity, BARREL ) << iFrame;
    }
    // The box reaches 0.5 to each side, so with a lag of over 2 the rays would have missed the
    // body itself. At 0.5 a frame that is more than four frames of movement.
    EXPECT_GT( xBarrel.GetPosition().x - GetClient().GetPosition().x, 2.0f ) << "it should have trailed its body by whole cells";

    xBarrel.SetPositionAndDirection( { -20, 0, 5 }, { 1, 0, 0 } );
    for ( int iFrame = 0; iFrame < 20; ++iFrame, Play( 1 ) )
    {
        // The first check comes before any frame is played, so the jump has to reach the client
        // half within the call. The later ones would catch it gliding or being drawn back by older
        // samples.
        ASSERT_THAT( GetClient().GetPosition(), Test_IsNear( { -20, 0, 5 } ) ) << iFrame;
        ASSERT_THAT( GetClient().GetOrientation().GetColumn( 2 ), Test_IsNear( { 1, 0, 0 } ) ) << iFrame;
    }
}

TEST_F( GameObjects, AKillingHitBreaksItAndTheAlarmGoesOffOnce )
{
    ServerBarrel& xBarrel = *new ServerBarrel;
    // Taken off the list, so that the one update counted below is the one that the break itself
    // brings about.
    xBarrel.RemoveFromUpdateList();
    xBarrel.m_uNotifyGuid = PROBE + 1;
    xBarrel.AddStateMessage( { .m_usBlockID = ProbeBlock( 2 ) } );

    xBarrel.NotifyAndClear();
    // The first call sends probe 1 and clears the GUID, so this one has nobody to tell. Breaking
    // the barrel later adds probe 2 from the state message but no second 1.
    xBarrel.NotifyAndClear();
    xBarrel.ApplyDamage( { .m_uAttacker = 1000 }, MIREO_GUID_UNREGISTERED );
    EXPECT_EQ( xBarrel.GetShapeID(), WHOLE_SHAPE );

    Break( xBarrel );
    EXPECT_EQ( Play( 60 ), "1 2" );
    // Whoever dealt the killing blow is remembered, not the 1000 of the harmless hit before.
    EXPECT_EQ( xBarrel.GetLinkedGuid(), 1001u );
    EXPECT_EQ( GetClient().GetShapeInstance().GetShapeHashID(), BROKEN_SHAPE );
    EXPECT_EQ( xBarrel.m_iUpdates, 1 );

    Receive( TOVAK_MSG_IMPACT, Tovak_Damage_Message{ { .m_uAttacker = 1001 } } );
    EXPECT_EQ( GetClient().m_xLog, "hit by 1001" );

    // Killing what is already broken and marked for deletion sets off neither the alarm nor the
    // state message again.
    xBarrel.MarkForDeletion();
    xBarrel.Kill();
    EXPECT_EQ( TakeProbes(), "" );
}

TEST_F( GameObjects, ItsRecordHoldsAllItsStateAndDamagedOnesDoNoHarm )
{
    std::vector<uint8_t> aucRecord;
    {
        // Saved and loaded barrel have the same GUID, so the block ends the first before the
        // second is made.
        ServerBarrel xSaved;
        xSaved.m_eTeam = TOVAK_TEAM_GERMAN;
        xSaved.m_uNotifyGuid = PROBE;
        xSaved.m_iResistanceType = 26;
        xSaved.SetLinkedGuid( 1000 );
        xSaved.SetPosition( { 1, 2, 3 } );
        xSaved.SetInactive( true );
        aucRecord = Test_Save( xSaved );
    }
    // 108 bytes in all. A field added to the record or dropped from it shows up here.
    EXPECT_EQ( aucRecord.size(), 32u + 76u );

    ServerBarrel xLoaded;
    Test_Load( xLoaded, aucRecord );
    EXPECT_EQ( xLoaded.m_eTeam, TOVAK_TEAM_GERMAN );
    EXPECT_EQ( xLoaded.m_uNotifyGuid, PROBE );
    EXPECT_EQ( xLoaded.GetMaterialIDForDirection( {} ), 26 );
    EXPECT_EQ( xLoaded.GetLinkedGuid(), 1000u );
    // Loading has to carry the inactive state over to the block as well, or an absent barrel would
    // still be in the way.
    EXPECT_TRUE( xLoaded.IsInactive() && xLoaded.GetDynamicObject()->m_bIgnore );
    // The target is the middle of the box: 1.2 high and standing at y = 2, so 2 - 0.6 = 1.4.
    EXPECT_THAT( xLoaded.GetTargetPosition(), Test_IsNear( { 1, 1.4f, 3 } ) );

    // The client's constructor takes no GUID, so this provides one and has to be there before
    // xClient is made.
    const Mireo_Entity_System::PendingClientGuid xPending( BARREL );
    ClientBarrel xClient;
    Test_Load( xClient, aucRecord );
    EXPECT_EQ( xClient.GetLastReportedPosition(), ( Mireo_Vector_3{ 1, 2, 3 } ) );
    EXPECT_NO_REPORTS();

    Test_Fuzz( aucRecord, 500, [&]( std::span<const uint8_t> aucDamaged ) {
        Test_Load( xLoaded, aucDamaged );
        // As unsigned, a negative value becomes a huge one, so this one comparison checks both
        // ends of the range.
        ASSERT_LT( static_cast<unsigned>( xLoaded.m_eTeam ), unsigned{ TOVAK_NUMBER_OF_TEAMS } );
        ASSERT_LT( static_cast<unsigned>( xLoaded.GetMaterialID() ), unsigned{ TOVAK_NUM_RESISTANCE_TYPES } );
        // Lets the object map deal with whatever position the damaged record has left in the
        // barrel.
        Tovak_Space_Partitioning_ObjectMap::Update();
    } );
}

TEST_F( GameObjects, ANewRoundMakesItWhatTheLevelMadeIt )
{
    m_xWorld.emplace( Test_EntityWorld::HOST );
    ServerBarrel xBarrel;
    // No level record has been kept yet, so there is nothing to go back to.
    EXPECT_FALSE( xBarrel.ResetForMultiplayer() );

    const std::vector<uint8_t> aucLevel = Test_Save( xBarrel );
    Mireo_LevelRecords::Keep( BARREL, 0, Mireo_RecordCursor::Reader( aucLevel ) );
    for ( int iRound = 0; iRound < 2; ++iRound )
    {
        Break( xBarrel );
        // The first round leaves it broken, the second broken and inactive as well.
        xBarrel.SetInactive( iRound == 1 );
        EXPECT_TRUE( xBarrel.ResetForMultiplayer() );
        EXPECT_EQ( Test_Save( xBarrel ), aucLevel );
        // Checked apart from the record, since the broken shape and being inactive each make the
        // block ignored.
        EXPECT_FALSE( xBarrel.GetDynamicObject()->m_bIgnore );
    }
}

TEST_F( GameObjects, ItsAnimationWaitsForACutscene )
{
    ServerBarrel xBarrel;
    xBarrel.RemoveFromUpdateList();
    xBarrel.SetSkinAndAnimation( 1, 2 );
    // 30 frames are half a second. Played with the cutscene and again without, they add up to 0.5
    // rather than 1, so the animation stood still in the first half. The loop ends with the static
    // flag off again.
    for ( const bool bCutscene : { true, false } )
    {
        Mireo_Cutscene_System::s_bCameraCutsceneActive = bCutscene;
        Play( 30 );
    }
    EXPECT_NEAR( xBarrel.FillClientUpdate().m_fAnimTime, 0.5f, 0.001f );
}

TEST_F( GameObjects, WithoutItsServerHalfItHasABlockThatFollowsAndHeedsNoOldUpdates )
{
    Tovak_Message_PhysicalObject xOld, xNew;
    {
        // The server half lives just long enough to pack two states, off at the origin and on at x
        // = 8. With it gone, the client half must make a block of its own.
        ServerBarrel xBarrel;
        xBarrel.SetInactive( true );
        xOld = Tovak_Message_PhysicalObject::Pack( xBarrel );
        xBarrel.SetInactive( false );
        xBarrel.SetPosition( { 8, 0, 0 } );
        xBarrel.m_eTeam = TOVAK_TEAM_PLAYER;
        xNew = Tovak_Message_PhysicalObject::Pack( xBarrel );
    }
    Receive( MIREO_MSG_CLIENTUPDATE, xOld, 0.0f );
    const Mireo_Dynamic_Object& xBlock = *GetClient().GetDynamicObject();
    EXPECT_TRUE( xBlock.m_bIgnore && GetClient().IsNotYetUpdated() );

    Play( 120 );
    // The clock now stands at 2 seconds. The old state sent at 1.0 is ignored silently, being one
    // second behind the newest; the one sent at 0.4 is 1.6 behind and is reported too. Neither may
    // undo the new team or switch the barrel off.
    Receive( MIREO_MSG_CLIENTUPDATE, xNew, 2.0f );
    Receive( MIREO_MSG_CLIENTUPDATE, xOld, 1.0f );
    EXPECT_NO_REPORTS();
    Receive( MIREO_MSG_CLIENTUPDATE, xOld, 0.4f );
    EXPECT_REPORT( "Old Update Received." );

    Play( 30 );
    EXPECT_EQ( GetClient().GetTeam(), TOVAK_TEAM_PLAYER );
    EXPECT_FALSE( xBlock.m_bIgnore || GetClient().IsNotYetUpdated() );
    EXPECT_THAT( xBlock.GetWorldBox().GetMax(), Test_IsNear( { 8.5f, 0, 0.5f } ) );

    // Also when the host's clock is ahead of ours.
    Receive( TOVAK_MSG_TELEPORT, Tovak_Message_Teleport{ { -9, 0, 0 }, { 0, 0, 1 } }, 2.8f );
    // It is 2.5 seconds by our clock, so both times lie ahead. What counts is that this update was
    // sent before the teleport at 2.8, so it may not pull the barrel back to x = 8.
    Receive( MIREO_MSG_CLIENTUPDATE, xNew, 2.7f );
    Play( 3 );
    EXPECT_THAT( GetClient().GetPosition(), Test_IsNear( { -9, 0, 0 } ) );

    // One that was lost comes when he has long moved on.
    Receive( TOVAK_MSG_TELEPORT, Tovak_Message_Teleport{ { 50, 0, 0 }, { 0, 0, 1 } }, 1.5f );
    EXPECT_THAT( GetClient().GetPosition(), Test_IsNear( { -9, 0, 0 } ) );

    Receive( TOVAK_MSG_TELEPORT, Tovak_Message_Teleport{ { std::nanf( "" ), 0, 0 }, {} } );
    EXPECT_REPORT( "no data" );
}

TEST_F( GameObjects, ExtentsComeFromTheBoxThenTheShapeThenTheStandingMan )
{
    const auto GetTop = []( int iBox, uint32_t uShape ) {
        // Heights count downwards, so the top of a box is its MinY.
        return Tovak_Extents::GetEntityExtents( iBox, uShape, MIREO_GUID_UNREGISTERED )->m_xAABB.MinY;
    };
    // A box index takes precedence over the shape: the answer is 0.45 high although the shape's
    // own box is 1.2.
    EXPECT_EQ( GetTop( Tovak_Extents::GetPostureBoxIndex( 2 ), WHOLE_SHAPE ), -0.45f );
    EXPECT_EQ( GetTop( TOVAK_BOX_NONE, WHOLE_SHAPE ), -1.2f );
    EXPECT_EQ( GetTop( TOVAK_BOX_NONE, BROKEN_SHAPE ), -1.0f );
    // With neither a box nor a known shape it is the standing man, 1.8 high. Falling back like
    // this is no error, so nothing is reported up to here.
    EXPECT_EQ( GetTop( TOVAK_BOX_NONE, 99 ), -1.8f );
    EXPECT_EQ( Tovak_Extents::GetVehicleBoxIndex( TOVAK_VEHICLE_TIGER_DEAD_LEFT ), 18 );
    EXPECT_NO_REPORTS();

    // One past the last box. A bad index goes to the standing man at once, even though the shape
    // given has a box.
    EXPECT_EQ( GetTop( TOVAK_NUM_BOXES, WHOLE_SHAPE ), -1.8f );
    EXPECT_REPORT( "Invalid iBBIndex" );
    EXPECT_EQ( Tovak_Extents::GetVehicleBoxIndex( TOVAK_VEHICLE_NULL ), TOVAK_BOX_NONE );
    EXPECT_REPORT( "No BB defined for vehicle" );
}
