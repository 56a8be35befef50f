// The server half of a soldier, by itself.

#include "Ai/Tovak_AI_Memory.h"
#include "Ai/Tovak_AI_Movement.h"
#include "Ai/Tovak_AI_System.h"
#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "ChunkSystem/Tovak_Chunk_Entity.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_Entity_System.h"
#include "Entity/Tovak_Message_BadGuy.h"
#include "LoadAndSave/Tovak_PackedFields.h"
#include "Network/Mireo_NetMsg.h"
#include "Network/Tovak_MsgID.h"
#include "Soldiers/Test_Yard.h"
#include "Support/Test_Bytes.h"
#include "Support/Test_Guide.h"
#include "Weapons/Tovak_Weapon_System.h"

namespace
{
class Soldiers : public Test_Yard
{
protected:
    template <class Record>
    static void Tell( Soldier& xSoldier, uint16_t usMsgID, const Record& xRecord, uint32_t uFrom = 100500,
                      int iMachine = MIREO_LOCAL_MACHINE )
    {
        Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( usMsgID, xRecord );
        pxMessage->m_uFrom = uFrom;
        pxMessage->m_iSourceMachine = iMachine;
        EXPECT_TRUE( xSoldier.HandleMessage( pxMessage ) );
        Mireo_Network::FreeMessage( pxMessage );
    }

    static Soldier* Reload( Soldier& xSoldier, std::span<const uint8_t> aucRecord )
    {
        const uint32_t uGuid = xSoldier.GetGuid();
        delete &xSoldier;
        return Mireo_Chunk_Entity::Create<Soldier>( uGuid, Mireo_RecordCursor::Reader( aucRecord ) );
    }

    static Test_Guide& Lead( Soldier& xSoldier, const PuppetStruct& xOrders )
    {
        Test_Guide& xGuide = *new Test_Guide;
        xGuide.Give( xOrders );
        EXPECT_TRUE( xSoldier.RequestAttachToDirector( xGuide.GetGuid(), 0 ) );
        return xGuide;
    }

    // For one who is to die: only a client half knows where his gun would fall.
    static Soldier& Disarm( Soldier& xSoldier )
    {
        xSoldier.Equip( TOVAK_ITEM_NULL );
        return xSoldier;
    }

    // Where the actor's part begins.
    static size_t FindActorPart( const std::vector<uint8_t>& aucRecord )
    {
        const uint8_t aucVERSION_AND_NO_ANIMS[16] = { 30 };
        return std::ranges::search( aucRecord, aucVERSION_AND_NO_ANIMS ).begin() - aucRecord.begin();
    }
};

float GetDegrees( const Tovak_ServerEntity_Actor& xActor )
{
    const Mireo_Vector_3 xForward = xActor.GetOrientation().GetColumn( 2 );
    return Mireo_Maths::RadToDeg( std::atan2( xForward.x, xForward.z ) );
}

Mireo_Matrix_3x3 Heading( float fDegrees )
{
    return Mireo_Euler_3{ 0, Mireo_Maths::DegToRad( fDegrees ), 0 }.ToMatrix();
}
}

// ---- Records ----

TEST( PackedFields, EveryStoredNumberIsWrittenAgainAsItWasRead )
{
    for ( const auto& [fLow, fHigh] : { std::pair{ -2047.0, 2047.0 }, { 0.0, 4095.0 }, { -64.0, 63.0 } } )
    {
        for ( uint32_t uStored = 0; uStored <= UINT16_MAX; ++uStored )
        {
            uint16_t usStored = static_cast<uint16_t>( uStored );
            float fValue = 0.0f;
            Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( &usStored, 2 ),
                               xWriter = Mireo_RecordCursor::Writer( &usStored, 2 );
            Tovak_PackedFloat<uint16_t>( xReader, fValue, fLow, fHigh );
            Tovak_PackedFloat<uint16_t>( xWriter, fValue, fLow, fHigh );
            ASSERT_TRUE( usStored == uStored || fValue == 0.0f ) << uStored << " from " << fLow;
        }
    }
}

TEST( PackedFields, AGuidComesBackAsItselfOrAsNobody )
{
    uint32_t aauCases[][3] = { { 999, 999, 999 },        { 1023, 1023, 1023 },      { 1024, 999, 999 },
                               { 100000, 1024, 100000 }, { 108191, 9215, 108191 },  { 108192, 999, 999 },
                               { 150000, 9216, 150000 }, { 200000, 17408, 200000 }, { 248127, 65535, 248127 },
                               { 248128, 999, 999 } };
    for ( auto [uGuid, uStored, uRead] : aauCases )
    {
        uint16_t usStored = 0;
        Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( &usStored, 2 ),
                           xWriter = Mireo_RecordCursor::Writer( &usStored, 2 );
        Tovak_PackedGuid( xWriter, uGuid );
        Tovak_PackedGuid( xReader, uGuid );
        EXPECT_EQ( usStored, uStored );
        EXPECT_EQ( uGuid, uRead );
    }
}

TEST_F( Soldiers, HeComesBackAsHeWasSavedHoweverOften )
{
    Soldier* pxSoldier = &AddSoldier( { 4.3f, 0, 0.7f }, TOVAK_HUMAN_POSTURE_PRONE );
    pxSoldier->GetDynamicObject()->SetOrientation( Heading( 37 ) );
    pxSoldier->m_eCharacterType = TOVAK_SKIN_RUSSIAN_SOLDIER2;
    pxSoldier->m_iRunSpeed = 1040;
    pxSoldier->m_iAITuneFrames = 3;
    pxSoldier->m_xVision.SetAngles( 33, 77 );
    pxSoldier->SetMissedShotPercent( TOVAK_MISSED_SHOT_20M, 40 );
    pxSoldier->m_fSphereOfInfluenceRadius = 5;
    pxSoldier->AddPatrolPoint( { .xPosition = { 20, 0, 0.7f },
                                 .fMinTime = 2.1f,
                                 .fMaxTime = 7.3f,
                                 .eMoveModeB = 1,
                                 .eAnim = TOVAK_ANIM_SPECIAL_STAND_COWER } );
    pxSoldier->m_abBehaviourFlag[TOVAK_BEHAVIOUR_SENTRY] = pxSoldier->m_abBehaviourFlag[TOVAK_BEHAVIOUR_LEANING] = true;
    pxSoldier->m_iLimpBone = TOVAK_BONE_LEFT_SHIN;
    const int16_t asRoute[] = { 2, 3, 4 };
    ASSERT_TRUE( pxSoldier->FollowRoute( asRoute ) );

    std::vector<uint8_t> aucSettled;
    for ( int iLoad = 0; iLoad < 30; ++iLoad )
    {
        const std::vector<uint8_t> aucRecord = Test_Save( *pxSoldier );
        ASSERT_EQ( aucRecord.size(), pxSoldier->GetChunkSize() );
        if ( iLoad <= 2 )
            aucSettled = aucRecord;
        ASSERT_EQ( aucRecord, aucSettled ) << iLoad;
        ASSERT_TRUE( pxSoldier = Reload( *pxSoldier, aucRecord ) );
    }

    EXPECT_EQ( pxSoldier->GetPosture(), TOVAK_HUMAN_POSTURE_PRONE );
    EXPECT_EQ( pxSoldier->GetExtentsIndex(), TOVAK_BOX_PRONE );
    EXPECT_NEAR( GetDegrees( *pxSoldier ), 37, 0.01 );
    EXPECT_EQ( pxSoldier->m_eCharacterType, TOVAK_SKIN_RUSSIAN_SOLDIER2 );
    EXPECT_EQ( pxSoldier->m_iRunSpeed, 1035 );
    EXPECT_EQ( pxSoldier->m_iAITuneFrames, 90 );
    EXPECT_NEAR( pxSoldier->m_xVision.fCosWideAngle, std::cos( Mireo_Maths::DegToRad( 77 ) ), 0.03 );
    EXPECT_FLOAT_EQ( pxSoldier->m_afMissedShotValue[TOVAK_MISSED_SHOT_20M], 36 );
    ASSERT_EQ( pxSoldier->m_axPatrolPoints.size(), 1u );
    EXPECT_NEAR( pxSoldier->m_axPatrolPoints[0].fMaxTime, 7.3, 0.25 );
    EXPECT_EQ( pxSoldier->m_axPatrolPoints[0].eAnim, TOVAK_ANIM_SPECIAL_STAND_COWER );
    EXPECT_TRUE( pxSoldier->IsInSphereOfInfluence( pxSoldier->m_axPatrolPoints[0].xPosition ) );
    EXPECT_TRUE( pxSoldier->m_abBehaviourFlag[TOVAK_BEHAVIOUR_SENTRY] );
    EXPECT_FALSE( pxSoldier->m_abBehaviourFlag[TOVAK_BEHAVIOUR_LEANING] );
    EXPECT_EQ( pxSoldier->m_iLimpBone, TOVAK_BONE_LEFT_SHIN );
    EXPECT_TRUE( pxSoldier->IsUnderTeamOrders() );
    EXPECT_THAT( pxSoldier->m_xTeamOrders.m_asRoute, testing::ElementsAreArray( asRoute ) );
    EXPECT_EQ( pxSoldier->GetEquippedItemType(), TOVAK_ITEM_MP40 );
    EXPECT_EQ( pxSoldier->GetNavigationNode(), 1 );
}

TEST_F( Soldiers, OlderRecordsOfActorAndPatrolAreRead )
{
    constexpr size_t PACKED_SIZE = 96;
    Soldier* pxSoldier = &AddSoldier();
    const std::vector<uint8_t> aucNew = Test_Save( *pxSoldier );
    const size_t uActor = FindActorPart( aucNew );

    const struct
    {
        uint32_t m_uVersion, m_uWords, m_uShift; // of the words behind the velocity
    } axCases[] = { { 29, 57, 0 }, { 28, 53, 0 }, { 27, 54, 1 } };
    for ( const auto& [uVersion, uWords, uShift] : axCases )
    {
        SCOPED_TRACE( uVersion );
        std::vector<uint32_t> auBody( uWords );
        auBody[13 + uShift] = 2;   // patrol points
        auBody[25 + uShift] = 123; // run speed
        auBody.back() = 1 << 2 | 1 << 8 | 1 << 11;

        std::vector<uint8_t> aucOld( aucNew.begin(), aucNew.begin() + uActor );
        Mireo_RecordCursor xOld = Mireo_RecordCursor::Writer( aucOld );
        xOld.Write( uVersion );
        xOld.WriteArray( auBody );
        xOld.WriteArray( std::array{ 1.0f, 0.0f, 2.0f, 5.0f, 99.0f, 0.0f, 1.0f } );
        xOld.WriteArray( std::array{ 1, 0, int{ TOVAK_ANIM_SPECIAL_STAND_COWER } } );
        xOld.WriteArray( std::array<uint16_t, 2>{ 0xB9DF, 1 } );
        xOld.WriteArray( std::array{ 3.0f, 0.0f, 4.0f, 1.0f, 2.0f, 0.5f, 0.0f, 0.0f } );
        xOld.WriteArray( std::array<uint16_t, 2>{ 1, 0 } );
        xOld.WriteBytes( std::span( aucNew ).subspan( uActor + PACKED_SIZE ) );

        ASSERT_TRUE( pxSoldier = Reload( *pxSoldier, aucOld ) );
        EXPECT_EQ( pxSoldier->m_iRunSpeed, 123 );
        EXPECT_TRUE( pxSoldier->m_abAIFlag[TOVAK_AIFLAG_NO_CHASE] );
        EXPECT_EQ( pxSoldier->m_abAIFlag2[1], uVersion > 27 );
        EXPECT_EQ( pxSoldier->GetExtentsIndex(), TOVAK_BOX_PRONE ) << "the lock comes after the posture";

        ASSERT_EQ( pxSoldier->m_axPatrolPoints.size(), 2u );
        const Tovak_PatrolPoint &xFirst = pxSoldier->m_axPatrolPoints[0], &xSecond = pxSoldier->m_axPatrolPoints[1];
        EXPECT_EQ( std::tuple( xFirst.fMaxTime, xFirst.eMoveModeB, xFirst.bPassThrough, xFirst.eAnim ),
                   std::tuple( 60.0f, 1, true, TOVAK_ANIM_SPECIAL_STAND_COWER ) );
        EXPECT_EQ( std::tuple( xSecond.xPosition.z, xSecond.eMoveModeA, xSecond.eMoveModeB, xSecond.bPassThrough ),
                   std::tuple( 4.0f, 1, 2, false ) );
    }

    std::vector<uint8_t> aucUnknown = aucNew;
    aucUnknown[uActor] = 26;
    EXPECT_FALSE( Reload( *pxSoldier, aucUnknown ) );
    EXPECT_REPORT( "Unknown version number" );
}

TEST_F( Soldiers, ADamagedRecordMakesNobodyOrSomebodyWhoCanLive )
{
    Soldier& xModel = AddSoldier();
    xModel.AddPatrolPoint( { .xPosition = { 8, 0, 0 } } );
    const int16_t asRoute[] = { 1, 2 };
    xModel.FollowRoute( asRoute );
    const std::vector<uint8_t> aucSound = Test_Save( xModel );
    delete &xModel;

    Test_Fuzz( aucSound, 1500, []( std::span<const uint8_t> aucRecord ) {
        if ( Soldier* const pxSoldier = Mireo_Chunk_Entity::Create<Soldier>( 100001, Mireo_RecordCursor::Reader( aucRecord ) ) )
        {
            Run( 0.05f );
            Test_Save( *pxSoldier );
        }
        Mireo_Entity_System::Reset();
    } );
}

TEST( ActorAnims, TheRequestedOneTravelsOnlyAloneAndNoStrangerArrives )
{
    const Tovak_ActorAnims aaxCases[][2] = { { { -1, 12, -1, false }, { -1, 12, -1, false } },
                                             { { 122, 12, -1, true }, { 122, -1, -1, true } },
                                             { { -1, 12, 454, true }, { -1, -1, 454, true } },
                                             { { 0, -1, 567, false }, { 0, -1, 567, false } },
                                             { { -1, 600, -1, false }, {} },
                                             { { 568, -1, 568, false }, {} } };
    for ( const auto& [xSent, xArrived] : aaxCases )
        EXPECT_EQ( Tovak_ActorAnims::Unpack( xSent.Pack() ), xArrived ) << &xSent - aaxCases[0];
}

// ---- What the level tells him ----

TEST_F( Soldiers, AModifierChangesHisTuningWithinBoundsButNotWhenAClientSendsIt )
{
    Soldier& xSoldier = AddSoldier();
    Tovak_Message_ModifyAI xChange = { .m_fAggression = 2.9f,
                                       .m_fSphereRadius = 2000,
                                       .m_fViewRange = 1e30f,
                                       .m_eNoChase = Tovak_Message_ModifyAI::SWITCH_ON,
                                       .m_fSkill = 70,
                                       .m_fHealth = -30,
                                       .m_fDelayScale = 99,
                                       .m_xSphereCentre = { 1, 2, 3 },
                                       .m_bSetSphere = true };
    xChange.m_aiItems[TOVAK_ITEM_STICK_GRENADE] = 3;
    xChange.m_aiItems[TOVAK_ITEM_AMMO_MP40] = INT32_MIN;
    ASSERT_EQ( Mireo_Message::GetRecordSize( xChange ), 236u );

    Tell( xSoldier, TOVAK_MSG_MODIFY_AI, xChange, 1001, 1 );
    EXPECT_REPORT( "A client may not" );
    EXPECT_EQ( xSoldier.GetHealth(), 100 );

    Tell( xSoldier, TOVAK_MSG_MODIFY_AI, xChange );
    EXPECT_EQ( std::tuple( xSoldier.m_iAggression, xSoldier.m_iAITuneC, xSoldier.GetHealth(), xSoldier.m_fDelayScale ),
               std::tuple( 2, 100, 70.0f, 10.0f ) );
    EXPECT_EQ( xSoldier.m_fSphereOfInfluenceRadius, 1000 );
    EXPECT_GT( xSoldier.m_iViewRange, 100 );
    EXPECT_TRUE( xSoldier.m_abAIFlag[TOVAK_AIFLAG_NO_CHASE] && xSoldier.m_abAIFlag[TOVAK_AIFLAG_EVENT_SWITCH] );
    EXPECT_EQ( xSoldier.GetWeaponSystem()->GetNumber( TOVAK_ITEM_STICK_GRENADE ), 3 );
    EXPECT_EQ( xSoldier.GetWeaponSystem()->GetNumber( TOVAK_ITEM_AMMO_MP40 ), 0 );

    Tell( xSoldier, TOVAK_MSG_MODIFY_AI,
          Tovak_Message_ModifyAI{ .m_fSphereRadius = -1500, .m_iAccuracyType = 3, .m_fRunSpeed = -101 } );
    EXPECT_THAT( Test_TakeReports(), testing::SizeIs( 3 ) );
    EXPECT_EQ( std::tuple( xSoldier.m_fSphereOfInfluenceRadius, xSoldier.m_eAccuracyType, xSoldier.m_iRunSpeed ),
               std::tuple( 0.0f, 0, 0 ) );
}

TEST_F( Soldiers, AGoalCountsOnceAndOneOfTeamsIsNoNewGoal )
{
    Soldier& xSoldier = AddSoldier();
    Tell( xSoldier, TOVAK_MSG_GOALUPDATE,
          GenericGoalData{ .m_eKind = TovakGoalKind_GoTo, .m_eMode = TovakGoalMode_FightOnTheWay, .m_xPosition = { 8, 0, 0 } } );
    EXPECT_TRUE( xSoldier.IsNewGoal() && xSoldier.m_bGoalCanInterrupt && xSoldier.ShouldFollowGoal() );

    Tell( xSoldier, TOVAK_MSG_GOALUPDATE, GenericGoalData{ .m_eKind = TovakGoalKind_Halt } );
    EXPECT_EQ( xSoldier.m_xGenericGoalData.m_eKind, TovakGoalKind_GoTo );

    Tell( xSoldier, TOVAK_MSG_GOALUPDATE,
          GenericGoalData{ .m_eKind = TovakGoalKind_ChangeTeam,
                           .m_uFlags = GenericGoalData::FLAG_VALUE_IS_TEAM,
                           .m_iValue = TOVAK_TEAM_RUSSIAN },
          100501 );
    EXPECT_FALSE( xSoldier.IsNewGoal() );
    EXPECT_EQ( xSoldier.m_eTeam, TOVAK_TEAM_RUSSIAN );
}

// ---- His body ----

TEST_F( Soldiers, HeKeepsAPostureForTwoSecondsAndRisesOnlyWhereThereIsRoom )
{
    Soldier& xSoldier = AddSoldier( UNDER_TABLE, TOVAK_HUMAN_POSTURE_PRONE );
    const auto fnAsk = [&]( int ePosture, bool bCheck = true ) {
        xSoldier.SetPosture( ePosture, bCheck );
        EXPECT_EQ( xSoldier.GetExtentsIndex(), xSoldier.GetPosture() );
        return xSoldier.GetPosture();
    };

    Run( 0.5f );
    EXPECT_EQ( fnAsk( TOVAK_HUMAN_POSTURE_STAND ), TOVAK_HUMAN_POSTURE_PRONE );
    EXPECT_EQ( fnAsk( TOVAK_HUMAN_POSTURE_CROUCH ), TOVAK_HUMAN_POSTURE_CROUCH );
    Run( 1.9f );
    EXPECT_EQ( fnAsk( TOVAK_HUMAN_POSTURE_PRONE ), TOVAK_HUMAN_POSTURE_CROUCH );
    Run( 0.2f );
    xSoldier.m_abAIFlag[TOVAK_AIFLAG_PRONE_LOCK] = true;
    EXPECT_EQ( fnAsk( TOVAK_HUMAN_POSTURE_STAND ), TOVAK_HUMAN_POSTURE_PRONE );

    Run( 2.1f );
    xSoldier.m_abAIFlag[TOVAK_AIFLAG_PRONE_LOCK] = false;
    xSoldier.m_eRequestedAnim = TOVAK_ANIM_SPECIAL_STAND_COWER;
    EXPECT_EQ( fnAsk( TOVAK_HUMAN_POSTURE_STAND, false ), TOVAK_HUMAN_POSTURE_CROUCH );
}

TEST_F( Soldiers, OnASlopeHeRisesToo )
{
    Soldier& xSoldier = AddSoldier( ON_SLOPE - Mireo_Vector_3{ 0, 0.3f, 0 }, TOVAK_HUMAN_POSTURE_PRONE );
    Run( 1 );
    xSoldier.SetPosture( TOVAK_HUMAN_POSTURE_STAND, true );
    EXPECT_EQ( xSoldier.GetPosture(), TOVAK_HUMAN_POSTURE_STAND );
}

TEST_F( Soldiers, AFallCostsByItsHeightAtAnyFrameRate )
{
    const struct
    {
        float m_fHeight, m_fLoss;
    } axCases[] = { { 3, 0 }, { 6, 23 }, { 10, 46 }, { 25, 100 } };
    for ( const int iRate : { 20, 60, 144 } )
    {
        for ( const auto& [fHeight, fLoss] : axCases )
        {
            Soldier& xSoldier = Disarm( AddSoldier( { 20, 0, 20 } ) );
            Run( 0.3f, iRate );
            xSoldier.GetDynamicObject()->SetPosition( { 20, -fHeight, 20 } );
            Run( 2.5f, iRate );
            EXPECT_NEAR( 100 - xSoldier.GetHealth(), fLoss, fLoss == 0 ? 0 : 6 ) << fHeight << " m at " << iRate;
            EXPECT_NE( xSoldier.m_eRequestedAnim, TOVAK_ANIM_STAND_MACH_LAND );
            delete &xSoldier;
        }
    }

    Soldier& xPlaced = AddSoldier( { 20, 0, 20 } );
    Run( 0.3f );
    xPlaced.SetPosition( { 20, -25, 20 } );
    Run( 2.5f );
    EXPECT_EQ( xPlaced.GetHealth(), 100 ) << "whom the level puts into the air lands unhurt";
}

TEST_F( Soldiers, HisWaypointFollowsHim )
{
    Soldier& xSoldier = AddSoldier();
    for ( const int iWaypoint : { 1, 3, 0, -1, 5 } )
    {
        xSoldier.GetDynamicObject()->SetPosition( { iWaypoint * WAYPOINT_SPACING, -0.01f, 0 } );
        Run( 0.1f );
        EXPECT_EQ( xSoldier.GetNavigationNode(), iWaypoint );
    }
}

TEST_F( Soldiers, ADirectorWalksHimToThePlaceAndTurnsHimTheShortWay )
{
    for ( const int iRate : { 5, 60 } )
    {
        Soldier& xSoldier = AddSoldier();
        xSoldier.GetDynamicObject()->SetOrientation( Heading( -100 ) );
        Test_Guide& xGuide = Lead( xSoldier, { { 1.4f, 0.9f, 0 },
                                               Heading( -80 ),
                                               TOVAK_ANIM_NULL,
                                               TOVAK_PUPPET_USE_POSITION | TOVAK_PUPPET_USE_ORIENTATION |
                                                   TOVAK_PUPPET_SLOW_APPROACH | TOVAK_PUPPET_WAIT_FOR_ARRIVAL } );
        Run( 0, iRate );
        EXPECT_GT( GetDegrees( xSoldier ), -100 );
        EXPECT_EQ( xGuide.m_iTimesDone, 0 );

        Run( 1.5f, iRate );
        EXPECT_GT( xGuide.m_iTimesDone, 0 );
        EXPECT_NEAR( xSoldier.GetPosition().x, 1.4, 0.1 );
        EXPECT_NEAR( GetDegrees( xSoldier ), -80, 0.1 );
        delete &xSoldier;
    }
}

TEST_F( Soldiers, HisSpeedIsTheSameInLongAndShortFrames )
{
    constexpr float SPEED = 3.0f;
    Soldier& xSoldier = AddSoldier();
    Run( 0 );
    for ( int iLastRate = 60; const int iRate : { 10, 60, 144, 20, 60 } )
    {
        const Mireo_Vector_3 xStep = { SPEED / float( iLastRate ), 0, 0 }; // as the dynamics take it, after his update
        xSoldier.GetDynamicObject()->SetPosition( xSoldier.GetPosition() + xStep );
        Run( 0, iRate );
        EXPECT_NEAR( xSoldier.GetVelocity().x, SPEED, 0.01f ) << iRate;
        iLastRate = iRate;
    }
}

TEST_F( Soldiers, HeIsLetGoByHisOwnDirectorOrWhenThatOneVanishes )
{
    Soldier& xSoldier = Disarm( AddSoldier() );
    Test_Guide& xFirst = Lead( xSoldier, { .m_eAnim = TOVAK_ANIM_SPECIAL_STAND_COWER, .m_uFlags = 0 } );
    Test_Guide& xSecond = *new Test_Guide;
    EXPECT_FALSE( xSoldier.RequestAttachToDirector( xSecond.GetGuid(), 0 ) );
    EXPECT_REPORT( "whilst attached" );
    EXPECT_FALSE( xSoldier.RequestDetachFromDirector( xSecond.GetGuid(), 0 ) );
    EXPECT_REPORT( "wrong director" );

    EXPECT_TRUE( xSoldier.RequestDetachFromDirector( xFirst.GetGuid(), 0 ) );
    EXPECT_FALSE( xSoldier.RequestDetachFromDirector( xFirst.GetGuid(), 0 ) );
    Run( 0.1f );
    EXPECT_FALSE( xSoldier.IsLocked() );

    Lead( xSoldier, { .m_eAnim = TOVAK_ANIM_SPECIAL_STAND_COWER, .m_uFlags = 0 } ).MarkForDeletion();
    Run( 0.1f );
    EXPECT_FALSE( xSoldier.IsLocked() );
    EXPECT_EQ( xSoldier.m_ePuppetAnim, TOVAK_ANIM_NULL );

    Test_Guide& xLast = Lead( xSoldier, {} );
    xSoldier.ApplyDamage( 200 );
    EXPECT_EQ( xLast.m_iTimesLost, 1 );
}

// ---- Wounds and death ----

TEST_F( Soldiers, HeFallsTheWayTheBulletPushesHim )
{
    const struct
    {
        Mireo_Vector_3 m_xPush;
        int m_ePosture;
        uint32_t m_uRowFlags;
    } axCases[] = { { { 0, 0, 1 }, TOVAK_HUMAN_POSTURE_STAND, TOVAK_ANIMFLAG_FORWARD | TOVAK_ANIMFLAG_STAND },
                    { { 0.6f, 0, -0.8f }, TOVAK_HUMAN_POSTURE_STAND, TOVAK_ANIMFLAG_BACK | TOVAK_ANIMFLAG_STAND },
                    { { 0.8f, 0, -0.6f }, TOVAK_HUMAN_POSTURE_STAND, TOVAK_ANIMFLAG_RIGHT | TOVAK_ANIMFLAG_STAND },
                    { { -1, 0, 0 }, TOVAK_HUMAN_POSTURE_CROUCH, TOVAK_ANIMFLAG_LEFT | TOVAK_ANIMFLAG_CROUCH },
                    { { -1, 0, 0 }, TOVAK_HUMAN_POSTURE_PRONE, TOVAK_ANIMFLAG_PRONE } };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( &xCase - axCases );
        Soldier& xSoldier = Disarm( AddSoldier( {}, xCase.m_ePosture ) );
        Hit( xSoldier, { .m_xDirection = xCase.m_xPush, .m_fDamage = 100 } );
        Run( 0.2f );
        EXPECT_TRUE( Tovak_Animation_Table::IsDeathAnim( xSoldier.m_eDeathAnimToPlay ) );
        EXPECT_EQ( Tovak_Animation_Table::GetAnimFlags( xSoldier.m_eDeathAnimToPlay ) & xCase.m_uRowFlags, xCase.m_uRowFlags );
        delete &xSoldier;
    }
}

TEST_F( Soldiers, TheWoundedLieAndBleedToDeathUnlessTheyMayNotBeWounded )
{
    Soldier& xWounded = AddSoldier( {}, TOVAK_HUMAN_POSTURE_CROUCH );
    Soldier& xTough = AddSoldier( { 30, 0, 30 } );
    xTough.m_abAIFlag[TOVAK_AIFLAG_MAY_BE_WOUNDED] = false;
    xWounded.ApplyDamage( 98 );
    xTough.ApplyDamage( 98 );

    Run( 7.5f );
    EXPECT_TRUE( xWounded.IsWounded() && xWounded.IsNonSolid() && xWounded.GetDirector() );
    EXPECT_EQ( xWounded.m_eDeathAnimToPlay, TOVAK_ANIM_SPECIAL_CROUCH_WOUNDED_LOOP );
    EXPECT_EQ( xWounded.GetEquippedItemType(), TOVAK_ITEM_EMPTYHANDS );
    Run( 1.0f );
    EXPECT_TRUE( xWounded.IsDestroyed() );
    EXPECT_EQ( xWounded.m_eDeathAnimToPlay, TOVAK_ANIM_SPECIAL_CROUCH_WOUNDED_DEATH );
    EXPECT_TRUE( Mireo_AI_Navigation_System::HasCorpseMark( 0 ) );

    EXPECT_EQ( xTough.GetHealth(), 2 );
    EXPECT_EQ( xTough.m_eDeathAnimToPlay, TOVAK_ANIM_NULL );
}

TEST_F( Soldiers, OfTwoWoundedSideBySideTheWeakerDies )
{
    Soldier &xWeak = AddSoldier(), &xNear = AddSoldier( { 1.5f, 0, 0 } ), &xFar = AddSoldier( { 4, 0, 0 } );
    xWeak.ApplyDamage( 92 );
    xNear.ApplyDamage( 90 );
    xFar.ApplyDamage( 88 );
    Run( 0.1f );
    EXPECT_TRUE( xWeak.IsDestroyed() );
    EXPECT_TRUE( xNear.IsWounded() && xFar.IsWounded() );
}

TEST_F( Soldiers, ALoadFallsWhenItsCarrierGoesAndARespawnFreesBoth )
{
    const auto fnCarry = []( Soldier& xCarrier, Soldier& xLoad ) {
        xCarrier.m_uCarriedCorpseGuid = xLoad.GetGuid();
        xLoad.m_uCarriedByGuid = xCarrier.GetGuid();
    };
    Soldier& xLoad = AddSoldier();
    xLoad.ApplyDamage( 90 );
    Run( 0.5f );
    ASSERT_TRUE( xLoad.GetDynamicObject()->m_bIgnore );

    Soldier& xOnTable = AddSoldier( UNDER_TABLE - Mireo_Vector_3{ 0, 1.6f, 0 } );
    fnCarry( xOnTable, xLoad );
    Run( 0.5f );
    EXPECT_THAT( xLoad.GetPosition(), Test_IsNear( xOnTable.GetPosition(), 0.01f ) );

    xOnTable.GetDynamicObject()->SetPosition( { -7, -1.6f, -10 } );
    Run( 0 );
    xOnTable.MarkForDeletion();
    Run( 1.0f );
    EXPECT_FALSE( xLoad.IsCarried() );
    EXPECT_THAT( xLoad.GetPosition(), Test_IsNear( { -7, 0, -10 }, 0.05f ) );

    Soldier& xCarrier = AddSoldier();
    fnCarry( xCarrier, xLoad );
    xLoad.m_iLimpBone = TOVAK_BONE_LEFT_SHIN;
    xLoad.Respawn( { 8, -0.01f, 0 }, { 1, 0, 0 }, TOVAK_HUMAN_POSTURE_CROUCH );
    Run( 0.2f );
    EXPECT_EQ( xCarrier.m_uCarriedCorpseGuid, MIREO_GUID_UNREGISTERED );
    EXPECT_FALSE( xLoad.IsCarried() || xLoad.IsDying() || xLoad.IsLimping() || xLoad.GetDynamicObject()->m_bIgnore );
    EXPECT_EQ( xLoad.GetPosture(), TOVAK_HUMAN_POSTURE_CROUCH );
    EXPECT_NEAR( xLoad.GetPosition().x, 8, 0.01 );
}

TEST_F( Soldiers, AHitAlertsEvenASleeperButNotOneUnderOrdersNorDoesAnOldWound )
{
    Soldier &xSleeper = AddSoldier(), &xUnderOrders = AddSoldier( { 8, 0, 0 } ), &xMissed = AddSoldier( { -30, 0, 30 } ),
            &xHurt = AddSoldier( { 30, 0, 30 } );
    xHurt.NotePainTwitch();
    xUnderOrders.HoldPosition();
    Hit( xSleeper, { .m_xDirection = { 1, 0, 0 }, .m_fDamage = 10 } );
    Hit( xUnderOrders, { .m_xDirection = { 1, 0, 0 }, .m_fDamage = 10 } );
    Hit( xMissed, { .m_xDirection = { 1, 0, 0 }, .m_usFlags = TOVAK_IMPACT_MISSED } );
    EXPECT_FALSE( xMissed.HasBeenHit() );
    Run( 0.05f );

    EXPECT_EQ( xSleeper.m_eAIAliveState, BADGUY_AI_ALIVE_STATE_ALERTED );
    EXPECT_THAT( xSleeper.GetAISystem()->GetThreatDirection(), Test_IsNear( { -1, 0, 0 } ) );
    EXPECT_TRUE( xHurt.IsIdle() && !xHurt.HasBeenHit() );
    EXPECT_TRUE( xUnderOrders.IsUnderTeamOrders() && xUnderOrders.WasHurtDuringOrder() && !xUnderOrders.HasBeenHit() );
}

TEST_F( Soldiers, HeComesToAnEndWithANoiseThoughNoPlayerIsNear )
{
    Soldier& xSoldier = AddSoldier();
    xSoldier.m_axPatrolPoints.emplace_back(); // for his round he is awake
    xSoldier.GetAISystem()->GetMemory()->AddStimulus( MIREO_GUID_UNREGISTERED, { 6, 0, 0 }, TOVAK_AI_RECORD_NOISE );
    Run( 0.1f );
    EXPECT_EQ( xSoldier.m_eAIAliveState, BADGUY_AI_ALIVE_STATE_SUSPICIOUS );
    Run( 20 );
    EXPECT_TRUE( xSoldier.IsIdle() );
}

// ---- A team's commands ----

TEST_F( Soldiers, HeGoesWhereHisTeamSendsHim )
{
    Soldier& xSoldier = AddSoldier();
    xSoldier.Lock();
    xSoldier.ResetOrders();
    xSoldier.SetOrderTolerance( 1.0f );
    EXPECT_TRUE( xSoldier.GotoWaypoint( 3 ) );
    Run( 1.0f );
    EXPECT_FALSE( xSoldier.IsOrderReached() );
    Run( 8.0f );
    EXPECT_TRUE( xSoldier.IsOrderReached() && xSoldier.HasOrderSucceeded() );
    EXPECT_NEAR( xSoldier.GetPosition().x, 3 * WAYPOINT_SPACING, 1.0 );

    // Without cover he steps aside, as seen from the target.
    Soldier& xTarget = AddSoldier( { 30, 0, 20 } );
    xSoldier.SetOrderTarget( xTarget.GetGuid() );
    EXPECT_TRUE( xSoldier.GotoCoverNearTarget() );
    EXPECT_LE( ( xSoldier.m_xTeamOrders.m_xPosition - xSoldier.GetPosition() ).Magnitude(), 5.001f );
    EXPECT_FALSE( xSoldier.m_bOrderFollowTarget );

    xSoldier.ReleaseToAlerted();
    EXPECT_EQ( xSoldier.m_eAIAliveState, BADGUY_AI_ALIVE_STATE_ALERTED );

    // Sent on from his cover, he is out of it: a wound may make him limp.
    xSoldier.EnterAlertedState( BADGUY_AI_ALIVE_ALERTED_STATE_IN_COVER );
    xSoldier.GotoWaypoint( 0 );
    xSoldier.m_iLimpBone = TOVAK_BONE_PELVIS;
    Hit( xSoldier, { .m_xDirection = { 1, 0, 0 }, .m_fDamage = 10 } );
    Run( 0.05f );
    EXPECT_EQ( xSoldier.m_eAIAliveAlertedState, BADGUY_AI_ALIVE_ALERTED_STATE_LIMP_TO_COVER );
}

TEST_F( Soldiers, OnlyAGoalForWhenHeIsIdleLeavesHimToAFight )
{
    Soldier& xSoldier = AddSoldier();
    xSoldier.m_abAIFlag2[TOVAK_AIFLAG2_ALWAYS_AWAKE] = true;
    for ( const auto& [eMode, bHolds] : { std::pair( TovakGoalMode_IgnoreEnemy, true ),
                                          { TovakGoalMode_FightOnTheWay, true },
                                          { TovakGoalMode_WhenIdle, false } } )
    {
        Tell( xSoldier, TOVAK_MSG_GOALUPDATE, GenericGoalData{ .m_eKind = TovakGoalKind_Hold, .m_eMode = eMode },
              100500 + eMode );
        Run( 0.5f );
        Hit( xSoldier, { .m_xDirection = { 1, 0, 0 }, .m_fDamage = 10 } );
        Run( 0.1f );
        EXPECT_EQ( xSoldier.IsFollowingGoal(), bHolds );
        xSoldier.EnterAlerted();
        EXPECT_EQ( xSoldier.ShouldFollowGoal(), bHolds );
    }
}

TEST_F( Soldiers, ACommandThatFailsLeavesHimAsHeWas )
{
    const int16_t asStray[] = { 1, 99 };
    const struct
    {
        std::function<bool( Soldier& )> m_fnCommand;
        const char* m_szReport;
    } axCases[] = { { []( Soldier& xSoldier ) { return xSoldier.GotoWaypoint( 99 ); }, "Vertex not found" },
                    { []( Soldier& xSoldier ) { return xSoldier.FollowRoute( {} ); }, "No Route" },
                    { [&]( Soldier& xSoldier ) { return xSoldier.FollowRoute( asStray ); }, "Invalid destination WP" },
                    { []( Soldier& xSoldier ) { return xSoldier.GotoCoverNearTarget(); }, "because no target" },
                    { []( Soldier& xSoldier ) { return xSoldier.GotoTeamTarget(); }, "Should be locked" },
                    { []( Soldier& xSoldier ) { return xSoldier.Kill(), xSoldier.GotoWaypoint( 1 ); }, "because dead" } };
    Soldier& xSoldier = AddSoldier();
    for ( const auto& [fnCommand, szReport] : axCases )
    {
        xSoldier.ResetOrders();
        EXPECT_FALSE( fnCommand( xSoldier ) );
        EXPECT_REPORT( szReport );
        EXPECT_FALSE( xSoldier.HasOrderSucceeded() || xSoldier.IsUnderTeamOrders() || xSoldier.GetAISystem()->IsMoving() );
    }
    EXPECT_TRUE( xSoldier.WasKilledDuringOrder() );
}

// ---- The factory ----

TEST_F( Soldiers, TheFactoryKnowsItsClassesAndMakesNoneOfThemFromAnEmptyRecord )
{
    for ( uint16_t usClass = 0; usClass <= 0x8060; ++usClass )
    {
        const bool bEngines = std::ranges::count( std::array{ 6, 7, 8, 9, 0x11, 0x13, 0x15 }, usClass ) > 0;
        const bool bGames = usClass >= 0x8000 && usClass <= 0x8054 && usClass != 0x801E && usClass != 0x8024 && usClass != 0x8038;
        EXPECT_EQ( Tovak_Chunk_Entity::CreateEntity( 100001, usClass, Mireo_RecordCursor::Reader( {} ) ), bEngines || bGames )
            << usClass;
        Mireo_Entity_System::FlushDeletions();
        ASSERT_EQ( Mireo_Entity_System::s_xServerEntities.GetCount(), 0 ) << usClass;
    }
    EXPECT_REPORT( "Doors no longer supported" );
}

TEST_F( Soldiers, TheFieldsOfHisUpdateAreRegisteredWithoutAComplaint )
{
    ASSERT_TRUE( Tovak_Entity_System::RegisterUpdateMessage( MIREO_MSG_CLIENTUPDATE, TovakEntityClass_NPC ) );
    const Mireo_NetMsg* const pxType = Mireo_NetMsg::FindNetMsgObject( MIREO_MSG_CLIENTUPDATE, TovakEntityClass_NPC );
    ASSERT_TRUE( pxType );
    EXPECT_EQ( pxType->GetFields().size(), 21u ) << "one that doesn't fit the record is left out";
    delete pxType;
}
