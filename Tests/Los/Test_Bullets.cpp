/*
 * Fires bullets down the range and checks what they hit, how far away and in which order. A test
 * sets up targets and calls Shoot, which updates the object map, fires and returns the GUIDs by
 * distance; then it may read s_axBulletHit[0], where the last hit lies. Those hits are static, so
 * they are read before the next shot. The last test needs no range and fills a hit record by hand.
 */
#include "Animation/Mireo_AnimationAttachment_Corona.h"
#include "Los/Test_Range.h"
#include "Rendering/Mireo_Material_System.h"
#include "SpecialFX/Tovak_Material_System.h"

using testing::ElementsAre;
using Bullets = Test_Range;

TEST_F( Bullets, ThroughAPaneIntoASoldierGivesTwoHitsInOrder )
{
    const uint32_t uSoldier = AddSoldier( 10 ).GetGuid();
    const uint32_t uPane = AddPane( 5 ).GetGuid();
    AddPane( 10.5f ); // behind him, in his cells

    // With and without the map the same hits must come out. The fixture's destructor turns the map
    // on again, so the false of the last round does not reach the next test.
    for ( const bool bUsePartition : { true, false } )
    {
        Tovak_LOS::s_bUsePartition = bUsePartition;
        EXPECT_THAT( Shoot(), ElementsAre( uPane, uSoldier ) );
        // Slot 0 is the soldier's, the last hit: his front lies 0.3 before his place at 10.
        EXPECT_NEAR( Tovak_LOS::s_axBulletHit[0].GetDistance(), 9.7f, 0.001f );
        EXPECT_EQ( Tovak_LOS::s_axBulletHit[0].m_xNormal, ( Mireo_Vector_3{ -1, 0, 0 } ) );
    }
}

TEST_F( Bullets, HitTheLegsOfAProneMan )
{
    Test_Target& xMan = Test_Target::Add( TovakEntityClass_NPC, {}, Tovak_Extents::GetBoxExtents( TOVAK_BOX_PRONE ) );
    xMan.m_xHitBox.SetAABB( { -0.3f, 0.3f, -0.3f, 0, -1.4f, 0.4f } );
    for ( const float fHeading : { 0.0f, Mireo_Maths::Deg180 } )
    {
        xMan.MoveTo( { 10, 0, 0.35f }, fHeading );
        // His place stays at z = 0.35, but his feet lie at 0.35 - 1.38 = -1.03 or, turned round,
        // at 0.35 + 1.38 = 1.73. The shot runs through cells away from the one he is placed in,
        // and he must be found there too.
        const float fFeet = ( xMan.GetPosition() + xMan.GetOrientation() * Mireo_Vector_3{ 0, 0, -1.38f } ).z;
        EXPECT_THAT( Shoot( { { 0, -0.2f, fFeet }, { 1, 0, 0 } } ), ElementsAre( xMan.GetGuid() ) ) << fHeading;
    }
}

TEST_F( Bullets, EndInTheLevelOrInTheSky )
{
    EXPECT_THAT( Shoot(), ElementsAre( THE_LEVEL ) );
    EXPECT_FLOAT_EQ( Tovak_LOS::s_axBulletHit[0].GetDistance(), WALL );

    // Straight up, as y grows downwards. A shot that meets nothing still leaves one hit, with
    // entity 0, at 1000 or, as below, at the ray's own length of 12, short of the wall.
    EXPECT_THAT( Shoot( { { 0, -1, 0 }, { 0, -1, 0 } } ), ElementsAre( 0 ) );
    EXPECT_EQ( Tovak_LOS::s_axBulletHit[0].GetDistance(), 1000.0f );

    EXPECT_THAT( Shoot( { { 0, -1, 0 }, { 1, 0, 0 }, NOBODY, 12.0f } ), ElementsAre( 0 ) );
    EXPECT_EQ( Tovak_LOS::s_axBulletHit[0].GetDistance(), 12.0f );
}

TEST_F( Bullets, KeepTheNearestFourOfSixPanesInWhateverOrderTheyAreMet )
{
    // All 720 orders of adding the panes. They stand at 5.1 to 5.35, within one metre, so distance
    // alone must choose the four that are kept; the wall comes fifth.
    std::array aiOrder = { 0, 1, 2, 3, 4, 5 };
    do
    {
        std::array<std::unique_ptr<Test_Target>, 6> apxPanes;
        for ( const int iPane : aiOrder )
            apxPanes[iPane].reset( &AddPane( 5.1f + 0.05f * iPane ) );
        ASSERT_THAT( Shoot(), ElementsAre( apxPanes[0]->GetGuid(), apxPanes[1]->GetGuid(), apxPanes[2]->GetGuid(),
                                           apxPanes[3]->GetGuid(), THE_LEVEL ) );
    } while ( std::ranges::next_permutation( aiOrder ).found );
}

TEST_F( Bullets, PassThroughByKindAndMaterial )
{
    Mireo_Material_System::Initialise();
    const int iMaterial = Mireo_Material_System::CreateMaterial();
    // For static objects the material decides: wood stops even a scoped shot, thin wood lets an
    // unscoped one through. A truck of soft cover stops a scoped shot all the same, and a soldier
    // lets only the scoped one through.
    const struct
    {
        uint16_t m_usClass;
        uint32_t m_uGameMaterial;
        bool m_bScoped, m_bPasses;
    } axCases[] = {
        { TovakEntityClass_Rat, TOVAK_MATERIAL_DEFAULT, false, true },
        { MireoEntityClass_StaticObject, TOVAK_MATERIAL_WOOD, true, false },
        { MireoEntityClass_StaticObject, TOVAK_MATERIAL_THIN_WOOD, false, true },
        { MireoEntityClass_StaticObject, 0x100 + TOVAK_MATERIAL_SOFT_COVER, false, true }, // the low byte counts
        { TovakEntityClass_Truck, TOVAK_MATERIAL_SOFT_COVER, true, false },
        { TovakEntityClass_NPC, TOVAK_MATERIAL_DEFAULT, true, true },
        { TovakEntityClass_NPC, TOVAK_MATERIAL_DEFAULT, false, false },
    };
    for ( const auto& xCase : axCases )
    {
        const std::unique_ptr<Test_Target> pxObject( &Test_Target::Add( xCase.m_usClass, { 5, 0, 0 }, CRATE ) );
        pxObject->m_xHitBox.m_sMaterialID = static_cast<int16_t>( iMaterial );
        Mireo_Material_System::GetMaterial( iMaterial )->m_uGameMaterial = xCase.m_uGameMaterial;

        std::vector<uint32_t> auExpected = { pxObject->GetGuid() };
        if ( xCase.m_bPasses )
            auExpected.push_back( THE_LEVEL );
        EXPECT_EQ( Shoot( DOWN_THE_RANGE, xCase.m_bScoped ), auExpected ) << "case " << &xCase - axCases;
    }
    Mireo_Material_System::Shutdown();
}

TEST_F( Bullets, AScopedShotHitsTheDeadSparesTheIgnoredAndDropsGrazes )
{
    const uint32_t uSpared = AddSoldier( 3 ).GetGuid();
    Test_Target& xDead = AddSoldier( 5 );
    xDead.m_bDead = true;
    AddSoldier( 7 ).m_bOnlyGrazed = true;
    const uint32_t uLast = AddSoldier( 9 ).GetGuid();

    // The man at 3 is ignored, the dead one at 5 still counts for a bullet, and the one at 7 gives
    // no hit. That leaves 5, 9 and the wall.
    EXPECT_THAT( Shoot( DOWN_THE_RANGE, true, uSpared ), ElementsAre( xDead.GetGuid(), uLast, THE_LEVEL ) );

    // Nothing of that shot lingers.
    EXPECT_EQ( Look( { { 4, -1, 0 }, { 1, 0, 0 }, NOBODY, 2.0f } ), NOBODY );
    EXPECT_THAT( Shoot(), ElementsAre( uSpared ) );
}

TEST_F( Bullets, AShoulderThatPokesThroughAPlayersCoverIsHitOnlyByBulletsThatEndInPeople )
{
    const struct
    {
        const char* m_szWho;
        uint16_t m_usClass;
        float m_fX, m_fFront; // from the wall
        bool m_bHit;          // through the scope; other bullets end in the shoulder
    } axCases[] = {
        { "a player behind the wall", TovakEntityClass_Player, 0.1f, -0.2f, false },
        { "one who reaches far through it", TovakEntityClass_Player, 0.1f, -0.35f, true },
        { "one before it", TovakEntityClass_Player, -0.1f, -0.2f, true },
        { "a soldier behind it", TovakEntityClass_NPC, 0.1f, -0.2f, true },
    };
    for ( const auto& xCase : axCases )
    {
        Mireo_AABB xBody = TEST_STANDING_MAN;
        // Made relative to his place: -0.2 - 0.1 = -0.3, so his front comes to 20 + 0.1 - 0.3 =
        // 19.8, which is 0.2 before the wall.
        xBody.MinX = xCase.m_fFront - xCase.m_fX;
        const std::unique_ptr<Test_Target> pxMan( &Test_Target::Add( xCase.m_usClass, { WALL + xCase.m_fX, 0, 0 }, xBody ) );
        EXPECT_EQ( Shoot( DOWN_THE_RANGE, true ).front(), xCase.m_bHit ? pxMan->GetGuid() : THE_LEVEL ) << xCase.m_szWho;
        EXPECT_EQ( Shoot( DOWN_THE_RANGE, false ).front(), pxMan->GetGuid() ) << xCase.m_szWho;
    }
}

TEST_F( Bullets, ASlopeIsNoCover )
{
    // He stands 0.1 behind the slope's middle, as the player did behind the wall, but must be hit
    // although the shot is scoped.
    const Mireo_Vector_3 xOnSlope = SLOPE.GetCentre();
    const Test_Target& xMan =
        Test_Target::Add( TovakEntityClass_Player, { xOnSlope.x + 0.1f, 0, xOnSlope.z }, TEST_STANDING_MAN );
    EXPECT_THAT( Shoot( { xOnSlope - Mireo_Vector_3{ 5, 0, 0 }, { 1, 0, 0 } }, true ),
                 testing::ElementsAre( xMan.GetGuid(), THE_LEVEL ) );
}

TEST( BulletHit, KeepsBoneAndAttachmentInAByteEach )
{
    Tovak_LOS_BulletHit xHit;
    xHit.SetFromOutput( { .m_fDistanceToIntersection = 2000.0f, .m_uHitEntity = 1000 } );
    EXPECT_EQ( xHit.GetDistance(), 2000.0f );
    EXPECT_EQ( xHit.GetHitBoneID(), -1 );
    EXPECT_EQ( xHit.GetAttachmentType(), TOVAK_ATTACHMENT_NULL );

    Mireo_AnimationAttachment_Corona xAttachment( 0, false );
    xAttachment.SetType( TOVAK_ATTACHMENT_YIELDS_TO_BODY );
    xHit.SetFromOutput( { .m_iHitBoneID = 254, .m_pxHitAttachment = &xAttachment } );
    EXPECT_EQ( xHit.GetHitBoneID(), 254 );
    EXPECT_EQ( xHit.GetAttachmentType(), TOVAK_ATTACHMENT_YIELDS_TO_BODY );

    // Cut to a byte, this would pass for a stick grenade; it has to be reported and stored as no
    // attachment.
    xHit.SetAttachmentType( Tovak_Attachment_Type{ 256 + TOVAK_ATTACHMENT_STICKGRENADE } );
    EXPECT_REPORT( "Invalid type" );
    EXPECT_EQ( xHit.GetAttachmentType(), TOVAK_ATTACHMENT_NULL );
}
