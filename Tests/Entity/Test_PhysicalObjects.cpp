// Both halves of the things that have a body.

#include "Core/Mireo_LOS.h"
#include "Dynamics/Mireo_Dynamic_Extents.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Event/Mireo_ClientEntity_Switch.h"
#include "Entity/Object/Mireo_ClientEntity_PickupObject.h"
#include "Entity/Object/Mireo_ServerEntity_Actor.h"
#include "Shapes/Mireo_Shape_System.h"
#include "SpecialFX/Mireo_Fragment_System.h"
#include "Support/Test_Barrel.h"
#include "Support/Test_Bodies.h"
#include "Support/Test_Bytes.h"
#include "Support/Test_Vectors.h"
#include "Support/Test_World.h"
#include "Test_Wiring.h"

using testing::ElementsAre;

namespace
{
using Bytes = std::vector<uint8_t>;
using Object = Mireo_ServerEntity_PhysicalObject;
using Update = Mireo_Message_PhysicalObject_Update;

constexpr uint32_t SHAPE = 0x5151;
constexpr uint32_t RUINED_SHAPE = 0x5252;

// Wraps the raw bytes of a record in a message and gives it straight to one entity, past the
// network, so that a test can choose the sent time and see whether the message was accepted. The
// record must be plain data, because it is read as bytes.
template <class Record> bool Hand( Mireo_Entity& xEntity, uint16_t usMsgID, const Record& xRecord, float fTime )
{
    Mireo_Message xMessage( usMsgID, 0, { reinterpret_cast<const uint8_t*>( &xRecord ), sizeof( xRecord ) } );
    xMessage.m_fSentTime = fTime;
    return xEntity.HandleMessage( &xMessage );
}

// Along +z, from a metre above the origin.
Mireo_LOS_OutputData CastRay( uint32_t uIgnored = MIREO_GUID_UNREGISTERED )
{
    // A GUID passed as uIgnored is left out of the check, which lets a test look past the nearest
    // object to the one behind it.
    Mireo_LOS_OutputData xOutput;
    Mireo_Entity_System::LineCheckAllEntities( { { 0, -0.9f, 0 }, { 0, 0, 1 }, uIgnored }, xOutput );
    return xOutput;
}

class PhysicalObjects : public Test_Wiring
{
protected:
    PhysicalObjects() { Test_Barrels::AddShape( SHAPE, SHAPE ); }

    // Both halves of an object share one GUID, so the server half is enough to find the client
    // half, which must exist by then.
    static Test_ClientBarrel& Shown( const Mireo_Entity& xServerHalf )
    {
        return *Test_ClientBarrel::Find( xServerHalf.GetGuid() );
    }

    Test_Bodies m_xBodies;
    Test_Barrels m_xBarrels;
};
}

TEST_F( PhysicalObjects, DamageKillsWhatIsSolidOnce )
{
    const struct
    {
        // The first three values are the barrel before the damage and the damage itself, the last
        // two what must come of it. Health stops at 0: 5 less 10 leaves 0 and sends probe 2. A
        // barrel that is not solid loses nothing, yet a damage of -20 still heals it from 0 to 20.
        // One that starts at 0 is dead already and sends nothing.
        float m_fHealth;
        bool m_bSolid;
        float m_fDamage, m_fHealthLeft;
        const char* m_szProbes;
    } axCases[] = {
        { 50, true, 10, 40, "" }, { 5, true, 10, 0, "2" },   { 10, true, 10, 0, "2" }, { 5, false, 10, 5, "" },
        { 0, true, 10, 0, "" },   { 0, false, -20, 20, "" }, { 0, true, 0, 0, "" },
    };
    for ( const auto& xCase : axCases )
    {
        Test_ServerBarrel xBarrel;
        // Probe 1 belongs to another state and must stay silent. The empty block is there to show
        // that an entry without messages is passed over without a report or a probe.
        xBarrel.AddStateMessage( { 1, ProbeBlock( 1 ) } );
        xBarrel.AddStateMessage( { Object::DAMAGE_STATE_DESTROYED, ProbeBlock( 2 ) } );
        xBarrel.AddStateMessage( { Object::DAMAGE_STATE_DESTROYED, MIREO_STATICMESSAGE_EMPTYBLOCK } );
        xBarrel.SetHealth( xCase.m_fHealth );
        xBarrel.SetObjectFlag( Object::OBJECT_SOLID, xCase.m_bSolid );

        xBarrel.ApplyDamage( xCase.m_fDamage );
        EXPECT_EQ( xBarrel.GetHealth(), xCase.m_fHealthLeft );
        // A barrel without health does not count as solid, even where the flag was set just
        // before.
        EXPECT_EQ( xBarrel.IsSolid(), xCase.m_bSolid && xCase.m_fHealthLeft > 0 );
        EXPECT_EQ( TakeProbes(), xCase.m_szProbes );
    }
}

TEST_F( PhysicalObjects, OneThatIsWiredToRemoveItselfWhenKilledDoesNotRunInCircles )
{
    // On the heap, because the destruct message makes the world delete it.
    auto* pxBarrel = new Test_ServerBarrel;
    // The kill sends this block, whose second message destroys the barrel, which sends the block
    // once more. The chain has to end there, so the probe is heard twice and not for ever.
    pxBarrel->AddStateMessage( { .m_usBlockID = MakeBlock( { Probe( 1 ), { MIREO_MSG_DESTRUCT, pxBarrel->GetGuid() } } ) } );
    Play( 7 );

    pxBarrel->Kill();
    EXPECT_EQ( Play( 1 ), "1 1" ); // for the kill, and for the destruct
    // A sum of zero means that both lists are empty, so neither half outlives the other. The body
    // has to give its block back as well.
    EXPECT_EQ( Object::s_xPhysicalObjectList.GetCount() + Mireo_Entity_System::s_xClientEntities.GetCount(), 0 );
    EXPECT_EQ( Mireo_Dynamics_System::GetNumberOfUsedBlocks( MIREO_DYNAMIC_BLOCK_EXTERNAL ), 0 );
}

TEST_F( PhysicalObjects, ARecordHoldsTheWholeObjectForBothHalves )
{
    Test_ServerBarrel xOriginal( { 1, 2, 3 } );
    xOriginal.GetDynamicObject()->SetOrientationFromEuler( { 0.0f, 0.5f, 0.0f } );
    xOriginal.SetShape( SHAPE );
    xOriginal.SetExtentsIndex( 12 );
    xOriginal.SetHealth( 42.0f );
    xOriginal.SetObjectFlag( Object::OBJECT_PICKUP, true );
    for ( uint32_t uProbe : { 1, 2, 3 } )
        xOriginal.AddStateMessage( { .m_usBlockID = ProbeBlock( uProbe ) } );

    // The record is 19 words, or 76 bytes, followed by 4 bytes for each of the three state
    // messages, which makes 88.
    Bytes aucRecord = Test_Save( xOriginal );
    ASSERT_EQ( aucRecord.size(), 88u );
    const auto auWords = Mireo_RecordCursor::Reader( aucRecord ).Read<std::array<uint32_t, 19>>();
    // Word 0 is the version. From word 8 on come the health, with 0x42280000 being the bits of the
    // float 42, and the shape. The extents index 12 is word 14, and the last word counts the state
    // messages that follow.
    EXPECT_EQ( auWords[0], 7u );
    EXPECT_THAT( std::span( auWords ).subspan( 8 ), ElementsAre( 0x42280000, SHAPE, 0, 0, 0, 1, 12, 0x81, 0, 0, 3 ) );

    Test_ServerBarrel xCopy;
    // The copy starts with flags that differ from the original, to show which of them a load
    // changes: it becomes solid again, keeps its own static flag, and does not take over the
    // pickup flag.
    xCopy.SetObjectFlag( Object::OBJECT_SOLID, false );
    xCopy.SetObjectFlag( Object::OBJECT_STATIC, true );
    EXPECT_EQ( Test_Load( xCopy, aucRecord ).GetBytesLeft(), 0u );
    // Turning the position by the orientation gives one vector that is wrong if either of the two
    // was lost.
    EXPECT_THAT( xCopy.GetOrientation() * xCopy.GetPosition(),
                 Test_IsNear( xOriginal.GetOrientation() * xOriginal.GetPosition() ) );
    EXPECT_TRUE( xCopy.IsSolid() && !xCopy.HasObjectFlag( Object::OBJECT_PICKUP ) );
    EXPECT_EQ( xCopy.GetExtentsIndex(), 12 );
    EXPECT_EQ( xCopy.FillClientUpdate().m_uStateFlags, MIREO_OBJECT_STATE_STATIC );
    xCopy.Kill();
    EXPECT_EQ( TakeProbes(), "1 2 3" );

    Test_ClientBarrel xShown;
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucRecord );
    // The qualified call skips any override and reads just the part that the two halves have in
    // common, from the same bytes.
    xShown.Mireo_ClientEntity_PhysicalObject::ReadChunk( xReader );
    EXPECT_THAT( xShown.GetPosition(), Test_IsNear( { 1, 2, 3 } ) );
    EXPECT_EQ( xShown.GetHealth(), 42.0f );
    EXPECT_EQ( xShown.GetShapeInstance().GetShapeHashID(), SHAPE );

    // The version word is little-endian, so its first byte is enough to change it. Version 6 is
    // still read, but the object then tells its client that it came from an old record.
    aucRecord[0] = 6;
    Test_Load( xCopy, aucRecord );
    // The kill above had taken the health to 0, so 42 can only come from this second load.
    EXPECT_EQ( xCopy.GetHealth(), 42.0f );
    EXPECT_EQ( xCopy.FillClientUpdate().m_uStateFlags, MIREO_OBJECT_STATE_STATIC | MIREO_OBJECT_STATE_OLD_RECORD );
    EXPECT_NO_REPORTS();

    for ( const uint8_t ucVersion : { 5, 8 } )
    {
        Test_ServerBarrel xUntouched;
        aucRecord[0] = ucVersion;
        // Of the 88 bytes only the version word is consumed before the load gives up, which leaves
        // 84, and the barrel keeps the health it was built with.
        EXPECT_EQ( Test_Load( xUntouched, aucRecord ).GetBytesLeft(), 84u );
        EXPECT_EQ( xUntouched.GetHealth(), 100.0f );
        EXPECT_REPORT( "Unknown version number" );
    }
}

TEST_F( PhysicalObjects, DamagedRecordsAndUpdatesAreSurvived )
{
    // A skin and an animation are set so that the damage can also fall on the animated part of the
    // record.
    Test_AddBendAnim( "bend", Test_AddChainSkin( "chain", 3 ), 1, 1.0f );
    Test_ServerBarrel xOriginal( { 0, 0, 5 } );
    xOriginal.SetShape( SHAPE );
    xOriginal.SetSkinAndAnimation( Mireo_CalculateHashID( "chain" ), Mireo_CalculateHashID( "bend" ) );
    xOriginal.AddStateMessage( { .m_usBlockID = ProbeBlock( 1 ) } );

    Test_Fuzz( Test_Save( xOriginal ), 1000, [&]( std::span<const uint8_t> aucRecord ) {
        // Each damaged record gets a new barrel, which then goes through its whole life: update,
        // drawing, a ray and its destruction. A bad value that the load lets through has to be
        // survived by all of these, not just by the reader.
        auto* pxBarrel = new Test_ServerBarrel;
        Test_Load( *pxBarrel, aucRecord );
        pxBarrel->Update();
        Shown( *pxBarrel ).Render();
        CastRay();
        Send( pxBarrel->GetGuid(), { MIREO_MSG_DESTRUCT } );
        Play( 1 );
    } );

    Test_ClientBarrel xShown;
    // One impossible number spoils the whole update. The health of 5 is valid by itself and still
    // must not arrive.
    xShown.ApplyUpdate( { .m_xPosition = { NAN, 0, 0 }, .m_fHealth = 5.0f }, 1.0f );
    EXPECT_REPORT( "impossible numbers" );
    EXPECT_EQ( xShown.GetHealth(), 0.0f );
}

TEST_F( PhysicalObjects, TheGameSuppliesCollisionShapes )
{
    // Static, because the bodies keep a pointer to it and because the handler, a lambda without
    // captures, can then use it.
    static const Mireo_Collision_Box s_xBox( -1, 1, -1, 0, -1, 1 );
    Test_ServerBarrel xPlain, xAnimated, xGhost;
    xPlain.SetShape( SHAPE );
    xAnimated.SetShape( SHAPE );
    xAnimated.SetSkinAndAnimation( 1, 2 );
    xGhost.SetShape( RUINED_SHAPE );
    // No shape is registered under this ID yet, so its flags are unknown and the body takes part
    // in collisions.
    EXPECT_FALSE( xGhost.GetDynamicObject()->m_bIgnore );

    Test_Barrels::AddShape( RUINED_SHAPE ).SetFlags( MIREO_SHAPE_DATA_FLAGS_NO_COLLISION );
    Mireo_Dynamic_Extents::SetHandler( []( int, uint32_t uShapeID, uint32_t ) -> const Mireo_Collision_Object* {
        return uShapeID != MIREO_HASH_ID_UNSET ? &s_xBox : Mireo_Dynamic_Extents::GetDefault();
    } );
    // Bodies that exist already take up the new handler and the new shape flags here, and not when
    // those are set.
    Mireo_Shape_System::RefreshShapes();
    EXPECT_EQ( xPlain.GetDynamicObject()->GetCollisionObject(), &s_xBox );
    // The handler answers with the box for any set shape ID, so an animated barrel must not be
    // presented under the SHAPE it had before.
    EXPECT_NE( xAnimated.GetDynamicObject()->GetCollisionObject(), &s_xBox );
    EXPECT_TRUE( xGhost.GetDynamicObject()->m_bIgnore );

    Mireo_Dynamic_Extents::SetHandler( nullptr );
    // Without a handler the body falls back to the default extents, so the pointer to the box is
    // dropped.
    xPlain.UpdateCollisionExtents();
    EXPECT_REPORT( "No project extents handler" );
    EXPECT_EQ( xPlain.GetDynamicObject()->GetCollisionObject(), Mireo_Dynamic_Extents::GetDefault() );
}

TEST_F( PhysicalObjects, RaysHitTheShownShapesOrWithoutAClientTheBodies )
{
    // Built out of order on purpose, so that the nearest is neither the first nor the last: 200000
    // stands at z 9, 200001 at 3 and 200002 at 6.
    const auto fnBuild = [] {
        for ( const float fZ : { 9.0f, 3.0f, 6.0f } )
            ( new Test_ServerBarrel( { 0, 0, fZ } ) )->SetShape( SHAPE );
        Play( 7 );
    };

    fnBuild();
    EXPECT_EQ( CastRay().m_uHitEntity, 200001u );
    // With a client the ray meets the drawn shape, here at z 6. Hiding 200001 takes it out of the
    // check just as ignoring it does, so with 200002 ignored too only 200000 is left.
    EXPECT_NEAR( CastRay( 200001 ).m_fDistanceToIntersection, 6.0f, 1e-4f );
    Test_ClientBarrel::Find( 200001 )->SetRenderableFlag( Test_ClientBarrel::RENDERABLE_HIDDEN, true );
    EXPECT_EQ( CastRay( 200002 ).m_uHitEntity, 200000u );

    // The new world has no client handler, so there are no shapes to hit. Its GUIDs start at
    // 200000 again, which is why the numbers below are the same.
    m_xWorld.emplace( Mireo_NetworkSettings{ .m_pfnServerHandler = []( const Mireo_Message* ) {}, .m_uLocalPlayers = 0 } );
    fnBuild();
    EXPECT_EQ( CastRay().m_uHitEntity, 200001u );
    // The surface of a body lies 0.3 before its centre, so the one at z 6 is hit at 5.7.
    EXPECT_NEAR( CastRay( 200001 ).m_fDistanceToIntersection, 5.7f, 1e-4f );
    Mireo_Entity_System::FindEntity( 200001 )->MarkForDeletion();
    // No frame has run since the mark, so the entity still exists, but rays pass through it
    // already.
    EXPECT_EQ( CastRay( 200002 ).m_uHitEntity, 200000u );
}

TEST_F( PhysicalObjects, ALineOfSightEndsAtTheNearerOfWallAndObject )
{
    Test_World xLevel;
    // The wall fills z 5 to 6. The barrels stand 4 apart in x, one at z 3 before it and one at z 8
    // behind it, so each ray meets one barrel and the wall, in opposite order.
    xLevel.AddFloor( -10, 10, -10, 10 ).AddBox( { -5, 5, -3, 0, 5, 6 } ).Build();
    Test_ServerBarrel xBefore( { -2, 0, 3 } ), xBehind( { 2, 0, 8 } );
    xBefore.SetShape( SHAPE );
    xBehind.SetShape( SHAPE );
    Play( 7 );

    const Mireo_LOS_OutputData xObject = Mireo_LOS::TestLOS( { { -2, -0.9f, 0 }, { 0, 0, 1 } } );
    EXPECT_EQ( xObject.m_uHitEntity, xBefore.GetGuid() );
    EXPECT_FALSE( xObject.m_bHitWorld );

    const Mireo_LOS_OutputData xWall = Mireo_LOS::TestLOS( { { 2, -0.9f, 0 }, { 0, 0, 1 } } );
    // A hit names either an entity or the world. The barrel at z 8 is on this ray too, but the
    // wall at 5 is nearer and clears it from the result.
    EXPECT_EQ( xWall.m_uHitEntity, 0u );
    EXPECT_TRUE( xWall.m_bHitWorld );
    EXPECT_NEAR( xWall.m_fDistanceToIntersection, 5.0f, 1e-4f );
}

TEST_F( PhysicalObjects, ABrokenObjectShowsItsRemains )
{
    Mireo_Fragment_System::Initialise();
    Test_ServerBarrel xBarrel;
    xBarrel.AddToUpdateList( false );
    xBarrel.SetShape( SHAPE );
    // There is no fragment type for the shape yet, so there is nothing to switch to.
    EXPECT_FALSE( xBarrel.SwitchToBrokenShape() );
    Play( 14 );

    Mireo_FragmentType* pxType = nullptr;
    Mireo_Fragment_System::FindOrAddFragmentType( SHAPE, pxType );
    // Only the piece flagged as remains may replace the shape. The other one comes first in the
    // list, so simply taking the first piece would show.
    pxType->m_axPieces = { { .m_uPieceID = 1 }, { .m_uPieceID = RUINED_SHAPE, .m_uFlags = Mireo_FragmentPiece::FLAG_REMAINS } };
    xBarrel.ApplyDamage( 500.0f );
    EXPECT_TRUE( xBarrel.SwitchToBrokenShape() );
    Play( 14 );
    EXPECT_EQ( Shown( xBarrel ).GetShapeInstance().GetShapeHashID(), RUINED_SHAPE );
    EXPECT_EQ( Shown( xBarrel ).m_iTimesDestroyed, 1 );
    Mireo_Fragment_System::Shutdown();
}

TEST_F( PhysicalObjects, AnimationsStartWhereTheServerIsAndChangeByMessage )
{
    const Mireo_Hierarchy& xSkin = Test_AddChainSkin( "chain", 3 );
    Test_AddBendAnim( "bend", xSkin, 1, 1.0f );
    Test_AddRestAnim( "rest", xSkin );

    Test_ServerBarrel xFlag;
    xFlag.RemoveFromUpdateList();
    xFlag.SetSkinAndAnimation( Mireo_CalculateHashID( "chain" ), Mireo_CalculateHashID( "bend" ) );
    Play( 89 );
    xFlag.Update();
    Shown( xFlag ).Render();
    const Mireo_Animation& xAnimation = *Shown( xFlag ).GetShapeInstance().GetAnimation();
    EXPECT_TRUE( xAnimation.IsLooped() );
    // The client half has to join the animation at the time the server has reached, 0.5 s, and not
    // begin at zero.
    EXPECT_NEAR( xAnimation.GetStatus( MIREO_PRIMARY_ANIM_HANDLE )->m_fTime, 0.5f, 0.01f );

    // A single word does not have the size of the record, so the message is refused and the old
    // animation stays.
    m_xWorld->SendWord( MIREO_MSG_CHANGE_ANIMATION, xFlag.GetGuid(), Mireo_CalculateHashID( "rest" ) );
    EXPECT_REPORT( "data size has changed" );
    EXPECT_EQ( xFlag.FillClientUpdate().m_uAnimID, Mireo_CalculateHashID( "bend" ) );

    Hand( xFlag, MIREO_MSG_CHANGE_ANIMATION, Mireo_Message_PhysicalObject_ChangeAnimation{ Mireo_CalculateHashID( "rest" ) },
          0.0f );
    // No frame has run since the message, so the server half passes the change on at once. The
    // client keeps its animation object, which is why the reference from above still holds.
    // Looping was not asked for in this record, and the time starts again at 0.
    EXPECT_EQ( xAnimation.GetPrimaryAnimationHash(), Mireo_CalculateHashID( "rest" ) );
    EXPECT_FALSE( xAnimation.IsLooped() );
    EXPECT_EQ( xFlag.FillClientUpdate().m_fAnimTime, 0.0f );
}

TEST_F( PhysicalObjects, AClientHalfIgnoresOlderValuesAndIsDestroyedOnce )
{
    Test_ClientBarrel xShown;
    const struct
    {
        // An update as old as the last one still counts, an older one does not: 20 and 10 arrive,
        // 99 is dropped. The -5 destroys the object, and the -8 finds it destroyed already. The 30
        // revives it with shape 6, and the 0 at 3.5 s comes too late to destroy it again.
        float m_fTime, m_fHealth;
        uint32_t m_uShapeID;
    } axUpdates[] = { { 1, 20, 1 }, { 1, 10, 2 }, { 0.5f, 99, 3 }, { 2, -5, 4 }, { 3, -8, 5 }, { 4, 30, 6 }, { 3.5f, 0, 7 } };
    for ( const auto& xUpdate : axUpdates )
        xShown.ApplyUpdate( { .m_fHealth = xUpdate.m_fHealth, .m_uShapeOrSkinID = xUpdate.m_uShapeID }, xUpdate.m_fTime );

    EXPECT_THAT( xShown.m_afOtherHealthChanges, ElementsAre( 20, 10, 30 ) );
    EXPECT_EQ( xShown.m_iTimesDestroyed, 1 );
    EXPECT_EQ( xShown.GetShapeInstance().GetShapeHashID(), 6u );
}

TEST_F( PhysicalObjects, TheShapeFollowsItsEntityThroughRestsAndLeaps )
{
    Test_ServerBarrel xBarrel( {}, { 2, 0, 0 } );
    xBarrel.SetShape( SHAPE );
    // The shape is moved when it is rendered, so its position is only current after a Render.
    const auto fnGetDrawnPosition = [&] {
        Shown( xBarrel ).Render();
        return Shown( xBarrel ).GetShapeInstance().m_xPosition;
    };

    for ( int iLeg = 0; iLeg < 2; ++iLeg )
    {
        xBarrel.m_xVelocity = { 2, 0, 0 };
        Play( 30 );
        // The shape is drawn a tenth of a second behind the server, which at 2 m/s is 0.2 m.
        EXPECT_THAT( fnGetDrawnPosition(), Test_IsNear( xBarrel.GetPosition() - Mireo_Vector_3{ 0.2f, 0, 0 }, 0.002f ) );

        xBarrel.m_xVelocity = {};
        Play( 30 );
        EXPECT_FALSE( Shown( xBarrel ).HasRenderableFlag( Test_ClientBarrel::RENDERABLE_MOVING ) );
        // At rest the shape must catch up completely, so this compares exactly. The second leg
        // shows that an object at rest starts to follow again.
        EXPECT_EQ( fnGetDrawnPosition(), xBarrel.GetPosition() );
    }

    Shown( xBarrel ).SetPositionAndOrientation( { 0, 0, 50 }, MIREO_IDENTITY_3X3 );
    // A leap of this size is drawn at its end at once, in the first Render, without sliding there.
    EXPECT_THAT( fnGetDrawnPosition(), Test_IsNear( { 0, 0, 50 } ) );
}

TEST_F( PhysicalObjects, AStaticObjectMovesOnlyWithAChangeOfAnimation )
{
    Test_AddRestAnim( "rest", Test_AddChainSkin( "chain", 3 ) );
    Update xUpdate = { .m_xPosition = { 1, 0, 0 },
                       .m_uShapeOrSkinID = Mireo_CalculateHashID( "chain" ),
                       .m_uAnimID = Mireo_CalculateHashID( "rest" ),
                       .m_uStateFlags = MIREO_OBJECT_STATE_STATIC };
    Test_ClientBarrel xShown;
    xShown.ApplyUpdate( xUpdate, 1.0f, false );
    xUpdate.m_xPosition.x = 2.0f;
    // The update is newer than the first, yet the shape stays at 1, because a static object does
    // not follow a changed position.
    xShown.ApplyUpdate( xUpdate, 2.0f );
    EXPECT_EQ( xShown.GetShapeInstance().m_xPosition.x, 1.0f );

    // A change of animation opens the way for the next update, even if the animation is the same
    // one. The times must keep rising, or the update would be dropped for its age.
    Hand( xShown, MIREO_MSG_CHANGE_ANIMATION, Mireo_Message_PhysicalObject_ChangeAnimation{ xUpdate.m_uAnimID }, 2.5f );
    xShown.ApplyUpdate( xUpdate, 3.0f );
    EXPECT_EQ( xShown.GetShapeInstance().m_xPosition.x, 2.0f );
    EXPECT_EQ( xShown.GetPosition().x, 2.0f );
}

TEST_F( PhysicalObjects, PickupsAndSwitchesTakeTheirOwnRecordsOnly )
{
    Mireo_ClientEntity_PickupObject xPickup;
    Hand( xPickup, MIREO_MSG_PICKUP_CLIENTUPDATE, Mireo_Message_PickupObject_Update{ { .m_fHealth = 1 }, 17 }, 2.0f );
    // The record is a second older than the one before, so neither its health nor its item may be
    // taken.
    Hand( xPickup, MIREO_MSG_PICKUP_CLIENTUPDATE, Mireo_Message_PickupObject_Update{ { .m_fHealth = 2 }, 18 }, 1.0f );
    EXPECT_FALSE( Hand( xPickup, MIREO_MSG_CLIENTUPDATE, Update{ .m_fHealth = 3 }, 3.0f ) );
    EXPECT_EQ( xPickup.GetItem(), 17u );
    EXPECT_EQ( xPickup.GetHealth(), 1.0f );

    Mireo_ClientEntity_Switch xSwitch;
    Hand( xSwitch, MIREO_MSG_SWITCH_CLIENTCREATE, Mireo_Message_Switch_Create{ { { .m_fHealth = 4 } } }, 1.0f );
    EXPECT_EQ( xSwitch.GetHealth(), 4.0f );
    Hand( xSwitch, MIREO_MSG_CLIENTUPDATE, Mireo_Message_Switch_Update{ { .m_fHealth = 5 } }, 2.0f );
    // It has the same message ID as the one before, but the plain record lacks the part that
    // belongs to a switch. It is reported, and the health stays at 5.
    Hand( xSwitch, MIREO_MSG_CLIENTUPDATE, Update{ .m_fHealth = 6 }, 3.0f );
    EXPECT_REPORT( "no data" );
    EXPECT_EQ( xSwitch.GetHealth(), 5.0f );
}

TEST_F( PhysicalObjects, AnActorHasAMovingBodyAndAOneWordRecord )
{
    struct Walker : virtual Mireo_ServerEntity_Actor
    {
        // The server entity is a virtual base, so the most derived class has to construct it and
        // choose its GUID.
        Walker() : Mireo_ServerEntity( 123456 ) {}
    };
    {
        // The block ends the walker's life before the last check, which expects the actor list to
        // be empty.
        Walker xWalker;
        EXPECT_EQ( Mireo_ServerEntity_Actor::s_xActorList.FindObject( 123456 ), &xWalker );
        EXPECT_EQ( Object::s_xPhysicalObjectList.FindObject( 123456 ), &xWalker );
        EXPECT_EQ( xWalker.GetDynamicObject()->GetType(), MIREO_DYNAMIC_BLOCK_DYNAMIC );
        // The record is one word, the version 0, and a load of version 1 is reported.
        EXPECT_EQ( Test_Save( xWalker ), Bytes( 4, 0 ) );
        Test_Load( xWalker, Bytes{ 1, 0, 0, 0 } );
        EXPECT_REPORT( "CURRENT_VERSION" );
    }
    EXPECT_EQ( Mireo_ServerEntity_Actor::s_xActorList.GetCount(), 0 );
}
