/*
 * Poses small test skeletons and checks where bones and markers end up, how secondary animations
 * and tweens mix with the primary, and what rays hit. The usual path is to put animations on a
 * Mireo_Animation, let Hold or Step bring the pose up to date, and only then read positions or
 * rotations in model space. The chain skin has three bones one unit apart along x and a tip marker
 * one unit past the last, so a tip at (3, 0, 0) means an unbent chain. The expected values follow
 * from these lengths and angles.
 */
#include "Animation/Mireo_AnimationAttachment.h"
#include "Animation/Test_AnimationFixture.h"

namespace
{
using Pose = AnimationTest;

// The rotation is in model space, so it includes the turns of the bones above. A bone's own turn
// has to be measured against its parent's.
Mireo_Quat GetBoneRotation( const Mireo_Animation& xObject, int iBone )
{
    Mireo_Quat axRotations[MIREO_MAX_NO_OF_BONES_PER_MODEL] = {};
    EXPECT_TRUE( xObject.GetModelSpaceBones( nullptr, axRotations, std::size( axRotations ) ) );
    return axRotations[iBone];
}

float GetBoneDegrees( const Mireo_Animation& xObject, int iBone )
{
    return DegreesBetween( GetBoneRotation( xObject, iBone ), MIREO_IDENTITY_QUAT );
}

TEST_F( Pose, AMarkerFollowsAllBonesAboveIt )
{
    Mireo_Animation xObject( "chain" );
    EXPECT_FALSE( xObject.GetMarkerPointPosition( "tip", nullptr ) ) << "not posed yet";

    Hold( xObject, "bend", 0.5f );
    // Bone 1 sits at (1, 0, 0) and has turned 45 degrees at half time. It carries two units of
    // chain, so x = 1 + 2 * 0.707 and y = 2 * 0.707.
    EXPECT_THAT( Marker( xObject, "tip" ), IsAt( 2.414, 1.414, 0 ) );

    // Another axis further up, so that the order of the turns shows.
    Hold( xObject, "bend", 1 );
    xObject.AddAnimation( Test_AddBendAnim( "swing", m_xChain, 2, QUARTER_TURN, { 0, 1, 0 } ).m_uNameHash, 1, 1, 1, 0 );
    Step( xObject );
    Mireo_Vector_3 xPosition;
    Mireo_Matrix_3x3 xOrientation;
    // The marker was stored as "tip", so the lookup must ignore case.
    ASSERT_TRUE( xObject.GetMarkerPointPosition( "TIP", &xPosition, &xOrientation ) );
    // Bone 1's quarter turn about z puts bone 2 at (1, 1, 0). Bone 2 first swings its unit offset
    // from +x to -z, which the turn about z leaves alone. Applied the other way round, the turns
    // would give another point.
    EXPECT_THAT( xPosition, IsAt( 1, 1, -1 ) );
    EXPECT_THAT( xOrientation.GetColumn( 2 ), IsAt( 0, 1, 0 ) );

    // The tip's model position, taken back into bone 2's space, must give the marker's own offset
    // again.
    ASSERT_TRUE( xObject.GetBoneRelativeTransform( { 1, 1, -1 }, MIREO_IDENTITY_QUAT, 2, &xPosition, nullptr ) );
    EXPECT_THAT( xPosition, IsAt( 1, 0, 0 ) );

    m_xChain.AddMarkerPoint( "loose", MIREO_BONE_NONE, { 0, 0, 5 } );
    // A marker without a bone stays at its offset in model space, however the chain is bent.
    EXPECT_THAT( Marker( xObject, "loose" ), IsAt( 0, 0, 5 ) );
    EXPECT_FALSE( xObject.GetModelSpaceBones( &xPosition, nullptr, 1 ) );
    EXPECT_REPORT( "Too many bones for array" );
}

TEST_F( Pose, SecondariesBlendOverThePrimary )
{
    // The animation underneath turns the bone 30 degrees and the one on top 90. Weight and tween
    // progress multiply: 30 + 60 * 0.5 * 0.5 = 45. An additive record adds its whole turn, 30 + 90
    // = 120, even at weight 0.3. Bone 1 drops a record below full weight and stays at 30, yet
    // still tweens: 30 + 60 * 0.5 = 60.
    const struct
    {
        const char* m_szWhat;
        int m_iBone;
        bool m_bAdditive;
        float m_fWeight, m_fTweenProgress, m_fDegrees;
    } axCases[] = {
        { "full weight", 2, false, 1, 1, 90 },
        { "half weight", 2, false, 0.5f, 1, 60 },
        { "half weight, half tweened", 2, false, 0.5f, 0.5f, 45 },
        { "additive, whatever the weight", 2, true, 0.3f, 1, 120 },
        { "the pelvis ignores half weight", 1, false, 0.5f, 1, 30 },
        { "but tweens at full weight", 1, false, 1, 0.5f, 60 },
    };
    for ( const auto& xCase : axCases )
    {
        const std::string xUnder = xCase.m_szWhat + std::string( " under" );
        Test_AddBendAnim( xUnder.c_str(), m_xChain, xCase.m_iBone, QUARTER_TURN / 3 );
        Mireo_HierarchyAnim& xOver = Test_AddBendAnim( xCase.m_szWhat, m_xChain, xCase.m_iBone, QUARTER_TURN );
        xOver.m_bAdditive = xCase.m_bAdditive;

        Mireo_Animation xObject( "chain" );
        Hold( xObject, xUnder.c_str(), 1 );
        xObject.AddAnimationRecord( &xOver, xCase.m_fWeight, MireoAnimationFlag_Backwards | MireoAnimationFlag_Tween );
        Step( xObject, xCase.m_fTweenProgress * MIREO_DEFAULT_TWEEN_DURATION );
        EXPECT_NEAR( GetBoneDegrees( xObject, xCase.m_iBone ), xCase.m_fDegrees, 0.5f ) << xCase.m_szWhat;
    }
}

TEST_F( Pose, ANewPrimaryTweensFromTheLastPose )
{
    Test_AddBendAnim( "roll", m_xChain, 0, QUARTER_TURN );
    for ( const bool bNoRootTween : { false, true } )
    {
        Mireo_Animation xObject( "chain" );
        Hold( xObject, "roll", 1 );
        xObject.AddAnimationByName( "bend", 1, 1, 1, 0 );
        Step( xObject );
        xObject.RemoveAllAnimations();

        xObject.PlayPrimaryRaw(
            "rest", MireoAnimationFlag_Tween | ( bNoRootTween ? uint32_t{ MireoAnimationFlag_NoRootTween } : 0 ), 0.3f );
        // A third of the 0.3 second tween has passed, so two thirds of each quarter turn remain:
        // 60 degrees. Without the root tween, bone 0 is at rest at once.
        Step( xObject, 0.1f );
        EXPECT_NEAR( GetBoneDegrees( xObject, 0 ), bNoRootTween ? 0 : 60, 0.5f );
        // Measured against bone 0, because bone 1's model rotation also contains the root's roll.
        // Its own bend must tween the same way in both rounds.
        EXPECT_NEAR( DegreesBetween( GetBoneRotation( xObject, 0 ), GetBoneRotation( xObject, 1 ) ), 60, 0.5f );
    }

    Mireo_Animation xNeverPosed( "chain" );
    // There is no last pose to tween from, so the new animation must show in full after the first
    // short step.
    xNeverPosed.PlayPrimaryByName( "rest", true, true );
    Step( xNeverPosed, 0.01f );
    EXPECT_THAT( Marker( xNeverPosed, "tip" ), IsAt( 3, 0, 0 ) );
}

TEST_F( Pose, OffsetsAreFittedToTheSkinThatPlaysThem )
{
    m_xChain.BoneRestPose[2].m_xPosition = { 2, 0, 0 };
    Mireo_Animation xObject( "chain" );
    Hold( xObject, "rest" );
    EXPECT_THAT( Marker( xObject, "tip" ), IsAt( 3, 0, 0 ) );

    // These are the bone lengths the animation was made for. The skin's last bone is 2 long
    // against 1 here, so its offset is doubled and the tip lands at 1 + 2 + 1 = 4. Without
    // lengths, the offsets were used as they are.
    m_xRest.m_pxBoneLengths = { 0, 1, 1 };
    Step( xObject );
    EXPECT_THAT( Marker( xObject, "tip" ), IsAt( 4, 0, 0 ) );
}

TEST_F( Pose, ARecordWithFewerBonesDrivesOnlyThose )
{
    const Mireo_HierarchyAnim& xShort = Test_AddBendAnim( "short", Test_AddChainSkin( "stub", 2 ), 1, QUARTER_TURN );
    Mireo_Animation xObject( "chain" );
    xObject.AddAnimation( xShort.m_uNameHash, 1, 1, 1, 0 );
    Hold( xObject, "rest" );
    EXPECT_REPORT( "number of bones (3) in skin chain doesn't match number of bones (2) in anim short." );
    // Bone 1 takes the bend from the short record and bone 2 keeps the primary's pose, so the
    // chain runs one unit along x and two along y.
    EXPECT_THAT( Marker( xObject, "tip" ), IsAt( 1, 2, 0 ) );
}

TEST_F( Pose, SpineAndHeadTurnAboutTheModelsAxesAndOnlyOnce )
{
    // A rolled pelvis: the bones' own axes are not the model's.
    Mireo_Hierarchy& xSkin = Test_AddHumanSkin( "man" );
    const Mireo_Quat xRoll = Mireo_Quat::FromAxisAngle( QUARTER_TURN, { 0, 0, 1 } );
    xSkin.BoneRestPose[1].m_xRotation = xRoll;
    Test_AddRestAnim( "stand", xSkin );

    Mireo_TrackedAnimation xMan( "man" );
    xMan.m_xSpineAngles.y = 1.4f;
    xMan.m_xHeadAngles.x = 0.5f;
    const auto fnExpectTurned = [&] {
        // Multiplying from the left turns about the model's y axis after the roll. The shares add
        // up along the spine: bone 2 has a tenth of the 1.4 radians, bone 3 four tenths, bone 5
        // all of it.
        const auto fnHeading = [&]( float fShare ) { return Mireo_Quat::FromAxisAngle( 1.4f * fShare, { 0, 1, 0 } ) * xRoll; };
        EXPECT_LT( DegreesBetween( GetBoneRotation( xMan, 2 ), fnHeading( 0.1f ) ), 0.5f );
        EXPECT_LT( DegreesBetween( GetBoneRotation( xMan, 3 ), fnHeading( 0.4f ) ), 0.5f );
        EXPECT_LT( DegreesBetween( GetBoneRotation( xMan, 5 ), fnHeading( 1 ) ), 0.5f );
        EXPECT_LT( DegreesBetween( GetBoneRotation( xMan, 6 ), Mireo_Quat::FromAxisAngle( 0.5f, { 1, 0, 0 } ) * fnHeading( 1 ) ),
                   0.5f );
    };

    Hold( xMan, "stand" );
    fnExpectTurned();
    // The last pose already contains the spine and head turns. If the tween started from it and
    // they were added again, the angles would be nearly double this early on.
    xMan.PlayPrimaryByName( "stand", true, true );
    Step( xMan, 0.02f );
    fnExpectTurned();

    Mireo_TrackedAnimation xTooShort( "chain" );
    xTooShort.m_xSpineAngles.y = 1;
    Hold( xTooShort, "rest" );
    EXPECT_REPORT( "unexpected number of bones in posable animation" );
    EXPECT_THAT( Marker( xTooShort, "tip" ), IsAt( 3, 0, 0 ) );
}

TEST_F( Pose, RaysNameTheBoneOrAttachmentTheyHit )
{
    Test_AddRestAnim( "stand", Test_AddHumanSkin( "man" ) );
    Mireo_Animation xMan( "man" );
    Mireo_Animation xRifle( "chain" );
    xRifle.PlayPrimaryByName( "rest", true, false );
    ASSERT_TRUE( xMan.AttachChildAtMarker( &xRifle, "gun", false, 19 ) );

    // He stands at x = 10 and faces +x; rays come at his back, so that their z is his left.
    const Mireo_Matrix_3x3 xFacing = Mireo_Euler_3{ 0, QUARTER_TURN, 0 }.ToMatrix();
    // Up is -y, hence the negated height. The range goes in as the distance to beat, and a miss
    // must leave it unchanged.
    const auto fnShoot = [&]( float fRight, float fHeight, float fRange = 100 ) {
        Mireo_LOS_OutputData xOutput = { fRange };
        const bool bHit = xMan.LOSTest( { 10, 0, 0 }, xFacing, { { 0, -fHeight, -fRight }, { 1, 0, 0 } }, xOutput );
        EXPECT_EQ( bHit, xOutput.m_fDistanceToIntersection < fRange );
        return xOutput;
    };

    const float fRadius = xMan.Skin->m_fRadius;
    // The ray at height fRadius passes through the sphere's centre, which therefore lies one
    // radius above the origin, and meets the surface at 10 - fRadius.
    EXPECT_NEAR( fnShoot( 0, fRadius ).m_fDistanceToIntersection, 10 - fRadius, 0.01f ) << "a sphere until he is posed";
    EXPECT_EQ( fnShoot( 0, fRadius ).m_iHitBoneID, -1 );

    Hold( xMan, "stand" );
    EXPECT_EQ( fnShoot( 0, 1.7f ).m_iHitBoneID, 6 );
    EXPECT_EQ( fnShoot( -0.11f, 0.3f ).m_iHitBoneID, 22 );
    EXPECT_EQ( fnShoot( 0, 0.3f ).m_fDistanceToIntersection, 100 ) << "between the legs";
    EXPECT_EQ( fnShoot( 0, 1.7f, 9.5f ).m_iHitBoneID, -1 ) << "something nearer was hit before";

    const Mireo_LOS_OutputData xChest = fnShoot( 0, 1.4f );
    EXPECT_EQ( xChest.m_iHitBoneID, 4 );
    EXPECT_EQ( xChest.m_pxHitAttachment, nullptr );
    EXPECT_NEAR( xChest.m_fDistanceToIntersection, 9.87f, 0.001f );
    EXPECT_THAT( xChest.m_xHitNormal, IsAt( -1, 0, 0 ) );

    const Mireo_LOS_OutputData xOnRifle = fnShoot( 2, 1.45f );
    ASSERT_NE( xOnRifle.m_pxHitAttachment, nullptr );
    EXPECT_EQ( xOnRifle.m_pxHitAttachment->m_iAttachmentType, 19 );
    // The rifle has only bones 0 to 2, so 20 is a bone of the man.
    EXPECT_EQ( xOnRifle.m_iHitBoneID, 20 );
}

TEST_F( Pose, APoseInWorldSpaceIsTakenAsItIs )
{
    Mireo_Animation xObject( "chain" );
    Hold( xObject, "rest" );
    Mireo_TweenStorage& xPose = *Mireo_Hierarchy_System::GetTweenStorage( xObject.TweenHandle );
    // Bone 2 is placed directly, without bone 1 above it: 20 + 1 = 21. Read as an offset from its
    // parent, it would put the tip at 22.
    xPose.m_pxPose[2] = { { 20, 0, 0 } };
    xPose.m_bWorldSpace = true;
    EXPECT_THAT( Marker( xObject, "tip" ), IsAt( 21, 0, 0 ) );

    xObject.PlayPrimaryByName( "rest", true, true );
    // A world space pose must not serve as the start of a tween, or the tip would still be far out
    // after this short step.
    Step( xObject, 0.01f );
    EXPECT_THAT( Marker( xObject, "tip" ), IsAt( 3, 0, 0 ) );
}

TEST_F( Pose, PlayingAllocatesNothing )
{
    Mireo_Animation xObject( "chain" );
    Mireo_Animation xChild( "chain" );
    xObject.AttachChildAtMarker( &xChild, "tip", false );

    // Counted only after both objects exist and are attached, so that setting up may allocate but
    // playing, blending and tweening may not.
    const uint64_t uAllocations = Test_CountAllocations();
    xChild.PlayPrimaryByName( "rest", true, false );
    for ( int iFrame = 0; iFrame < 20; ++iFrame )
    {
        xObject.PlayPrimaryByName( iFrame % 2 ? "bend" : "rest", true, true );
        xObject.AddAnimationRecordWithFlags( "bend", 0.5f, false, true );
        Step( xObject, 0.3f );
    }
    EXPECT_EQ( Test_CountAllocations(), uAllocations );
}
}
