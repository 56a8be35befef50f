// The sample game's people, played as the game plays them.

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_AnimationAttachment_Shape.h"
#include "Animation/Mireo_Animation_System.h"
#include "Animation/Tovak_Animation.h"
#include "Animation/Tovak_Animation_Blended.h"
#include "Animation/Tovak_Animation_Hooks.h"
#include "Animation/Tovak_Animation_Posable.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Camera/Mireo_Camera.h"
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Core.h"
#include "Entity/Tovak_Extents.h"
#include "Light/Mireo_Lighting_System.h"
#include "People/Content_People.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Shapes/Mireo_Shape_System.h"
#include "Support/Test_Engine.h"
#include "Support/Test_Render.h"
#include "Support/Test_World.h"

#include <fstream>
#include <numeric>

namespace
{
using Joints = std::array<Mireo_Vector_3, TOVAK_NUM_HUMAN_BONES>;

class SampleBodies : public testing::Test
{
protected:
    SampleBodies()
    {
        Tovak_Animation_Hooks::Install();
        Mireo_Camera::SetDefaults();
        Mireo_Camera::SetPosition( { 0, -1, -2 } );
        Load( CONTENT_PEOPLE_FILE, "player" );
    }
    ~SampleBodies() override
    {
        Mireo_Hierarchy_System::s_pfnRenderSkinnedHierarchy = Mireo_Hierarchy_System::s_pfnRenderRigidHierarchy = nullptr;
    }

    void Load( const char* szFile, const char* szSkin )
    {
        m_pxMan.reset();
        Mireo_Core::Reset();
        Mireo_Chunk_Loaders::LoadFile( szFile );
        Mireo_Lighting_System::SetAmbientColour( { 0.5f, 0.5f, 0.5f, 1 } );
        m_pxMan = std::make_unique<Mireo_TrackedAnimation>( szSkin );
        m_pxMan->PlayPrimaryDefaultTween( Tovak_Animation_Table::GetAnimHash( TOVAK_ANIM_STAND_MACH_REST ), true, false );
    }

    void Play( int iState ) { m_pxMan->PlayPrimaryDefaultTween( Tovak_Animation_Table::GetAnimHash( iState ), true, true ); }

    void GiveRifle( int iType = TOVAK_ATTACHMENT_SPRINGFIELD )
    {
        auto* pxRifle = new Mireo_Animation( "springfield" );
        pxRifle->PlayPrimaryByName( "springfield_rest", true, false );
        ASSERT_TRUE( m_pxMan->AttachChildAtMarker( pxRifle, "gun", true, iType ) );
    }

    // A sixtieth of a second each.
    Joints Step( int iFrames = 1, uint32_t uPoseFlags = MIREO_POSE_ALWAYS | MIREO_POSE_NO_RENDER )
    {
        while ( iFrames-- > 0 )
        {
            m_xClock.Step();
            m_xArms.Request( m_pxMan.get(), m_iArmsState, 0 );
            m_xArms.Update( m_pxMan.get(), m_iArmsState );
            m_pxMan->Update( {}, MIREO_IDENTITY_3X3, MIREO_ANIM_STEP_FRAME_TIME, uPoseFlags );
        }
        Joints axJoints;
        m_pxMan->GetModelSpaceBones( axJoints.data(), nullptr, TOVAK_NUM_HUMAN_BONES );
        return axJoints;
    }

    Test_Picture StepAndDraw()
    {
        Mireo_Direct3D::D3DDevice->SetDropDraws( false );
        Mireo_PlatformRender::s_bClearColour = true;
        Mireo_PlatformRender::BeginFrame();
        Step( 1, 0 );
        Mireo_PlatformRender::EndFrame();
        return Test_Picture::FromScreen();
    }

    float GetHeading( const char* szMarker ) const
    {
        Mireo_Matrix_3x3 xOrientation;
        m_pxMan->GetMarkerPointPosition( szMarker, nullptr, &xOrientation );
        return Mireo_Maths::RadToDeg( std::atan2( xOrientation.m[0][2], xOrientation.m[2][2] ) );
    }

    std::optional<Mireo_LOS_OutputData> Shoot( const Mireo_Vector_3& xAt, const Mireo_Vector_3& xDirection = { 0, 0, -1 },
                                               float fRange = 10 ) const
    {
        Mireo_LOS_OutputData xHit = { fRange };
        const bool bHit =
            Tovak_Animation_Posable::LOSTest( *m_pxMan, {}, MIREO_IDENTITY_3X3, { xAt - xDirection * 5, xDirection }, xHit );
        return bHit ? std::optional( xHit ) : std::nullopt;
    }

    int ShootBone( const Mireo_Vector_3& xAt ) const { return Shoot( xAt ).value_or( Mireo_LOS_OutputData{} ).m_iHitBoneID; }

    Test_Engine m_xEngine;
    Test_World m_xClock;
    std::unique_ptr<Mireo_TrackedAnimation> m_pxMan;
    Tovak_Animation_BlendedPair m_xArms;
    int m_iArmsState = TOVAK_ANIM_NULL;
};

int CountDifferences( const Test_Picture& xA, const Test_Picture& xB )
{
    return std::inner_product( xA.m_auPixels.begin(), xA.m_auPixels.end(), xB.m_auPixels.begin(), 0, std::plus(),
                               std::not_equal_to() );
}
}

TEST_F( SampleBodies, AWalkEndsInThePictureThatItBeganWith )
{
    constexpr int CYCLE_FRAMES = 60;
    Play( TOVAK_ANIM_STAND_MACH_WALK_F );
    m_pxMan->SetDuration( 1 );
    Step( 20 );
    const Test_Picture xFirst = StepAndDraw();
    Step( CYCLE_FRAMES / 2 - 1 );
    const int iHalfWay = CountDifferences( xFirst, StepAndDraw() );
    Step( CYCLE_FRAMES / 2 - 1 );
    EXPECT_GT( iHalfWay, 2000 );
    EXPECT_LT( CountDifferences( xFirst, StepAndDraw() ), iHalfWay / 50 );
}

TEST_F( SampleBodies, PlantedFeetStayWhereTheyAreAtTheSpeedThatHeIsGiven )
{
    constexpr float SPEED = 1.4f;
    Play( TOVAK_ANIM_STAND_MACH_WALK_F );
    m_pxMan->SetMovementSpeed( SPEED );
    Step( 20 );

    // The ankle is at its lowest while the sole lies flat.
    std::vector<Mireo_Vector_3> axAnkle;
    for ( int iFrame = 0; iFrame < 60 * m_pxMan->m_xPrimary.m_fDuration * 2; ++iFrame )
        axAnkle.push_back( Step()[TOVAK_BONE_LEFT_FOOT] + Mireo_Vector_3{ 0, 0, SPEED * float( iFrame ) / 60 } );
    const float fLowest = std::ranges::max( axAnkle, {}, &Mireo_Vector_3::y ).y;
    Mireo_AABB xFootprint = MIREO_EMPTY_AABB;
    int iPlantedFrames = 0;
    for ( const Mireo_Vector_3& xAnkle : axAnkle )
    {
        if ( xAnkle.y < fLowest - 0.008f )
        {
            xFootprint = MIREO_EMPTY_AABB;
            continue;
        }
        ++iPlantedFrames;
        xFootprint.AddPoint( xAnkle );
        EXPECT_LT( xFootprint.GetSize().Horizontal().Magnitude(), 0.03f );
    }
    EXPECT_GT( iPlantedFrames, std::ssize( axAnkle ) / 5 );
}

TEST_F( SampleBodies, WhoGoesCrouchedKeepsHisEyesWithinACrouchedMansBox )
{
    const float fTop = Tovak_Extents::GetBoxExtents( TOVAK_BOX_CROUCHED ).MinY;
    for ( const int iState : { TOVAK_ANIM_CROUCH_MACH_WALK_F, TOVAK_ANIM_CROUCH_MACH_JOG_B, TOVAK_ANIM_CROUCH_MACH_RUN_R } )
    {
        for ( const int iArmsState : { TOVAK_ANIM_2ND_CROUCH_MOVE_JOG_F_RIFLE, TOVAK_ANIM_2ND_CROUCH_MACH_AIM } )
        {
            Play( iState );
            m_iArmsState = iArmsState;
            Step( 60 );
            for ( int iFrame = 0; iFrame < 60; ++iFrame )
            {
                Step();
                Mireo_Vector_3 xEye;
                ASSERT_TRUE( m_pxMan->GetMarkerPointPosition( "eye", &xEye ) );
                ASSERT_GT( xEye.y, fTop ) << Tovak_Animation_Table::GetAnimName( iState );
            }
        }
    }
}

TEST_F( SampleBodies, NoHandOrFootJumpsWhenTheGaitChanges )
{
    Joints axBefore = Step();
    for ( const int iState : { TOVAK_ANIM_STAND_MACH_WALK_F, TOVAK_ANIM_STAND_MACH_RUN_F, TOVAK_ANIM_STAND_MACH_REST } )
    {
        Play( iState );
        for ( int iFrame = 0; iFrame < 70; ++iFrame )
        {
            const Joints axNow = Step();
            for ( const int iBone : { TOVAK_BONE_LEFT_HAND, TOVAK_BONE_RIGHT_HAND, TOVAK_BONE_LEFT_FOOT, TOVAK_BONE_RIGHT_FOOT } )
                EXPECT_THAT( axNow[iBone], Test_IsNear( axBefore[iBone], 0.2f ) )
                    << Tovak_Animation_Table::GetAnimName( iState ) << " frame " << iFrame;
            axBefore = axNow;
        }
    }
}

TEST_F( SampleBodies, SpineAndHeadTurnOnceWhileTheLegsChange )
{
    for ( const int iArmsState : { TOVAK_ANIM_NULL, TOVAK_ANIM_2ND_STAND_RIFLE_AIM } )
    {
        SCOPED_TRACE( Tovak_Animation_Table::GetAnimName( iArmsState ) );
        m_iArmsState = iArmsState;
        Step( 80 );
        const float fAhead = GetHeading( "eye" );
        for ( int iFrame = 0; iFrame <= 80; ++iFrame )
        {
            if ( iFrame % 20 == 10 )
                Play( iFrame % 40 == 10 ? TOVAK_ANIM_STAND_MACH_WALK_F : TOVAK_ANIM_STAND_MACH_REST );
            const float fDegrees = 80 - std::abs( 2 * float( iFrame ) - 80 );
            m_pxMan->m_xSpineAngles.y = Mireo_Maths::DegToRad( fDegrees * 0.75f );
            m_pxMan->m_xHeadAngles.y = Mireo_Maths::DegToRad( fDegrees * 0.25f );
            Step();
            EXPECT_NEAR( GetHeading( "eye" ) - fAhead, fDegrees, 6 ) << iFrame;
        }
    }
}

TEST_F( SampleBodies, RaysNameWhatTheyHit )
{
    GiveRifle();
    const Joints axJoints = Step( 2 );
    const auto Middle = [&]( int iBone, int iOtherBone ) { return ( axJoints[iBone] + axJoints[iOtherBone] ) / 2; };
    const Mireo_Vector_3 xFace = axJoints[TOVAK_BONE_HEAD] + Mireo_Vector_3{ 0, -0.12f, 0 };

    EXPECT_EQ( ShootBone( xFace ), TOVAK_BONE_HEAD );
    Mireo_Vector_3 xHat;
    ASSERT_TRUE( m_pxMan->GetMarkerPointPosition( "hel", &xHat ) );
    EXPECT_EQ( Shoot( xHat + Mireo_Vector_3{ 0, -0.03f, -0.097f }, { 1, 0, 0 } ).value().m_iHitBoneID, TOVAK_BONE_HEAD )
        << "the back of his cap";
    EXPECT_EQ( ShootBone( axJoints[TOVAK_BONE_NECK] + Mireo_Vector_3{ 0, 0.08f, 0 } ), TOVAK_BONE_CHEST );
    const Mireo_Vector_3 xBelt = axJoints[TOVAK_BONE_LOWER_SPINE] + Mireo_Vector_3{ 0, -0.045f, 0 };
    EXPECT_TRUE( Shoot( xBelt, { 0, 0, 1 } ) ) << "from behind";
    EXPECT_EQ( ShootBone( Middle( TOVAK_BONE_LEFT_SHIN, TOVAK_BONE_LEFT_FOOT ) ), TOVAK_BONE_LEFT_SHIN );
    EXPECT_FALSE( Shoot( Middle( TOVAK_BONE_LEFT_SHIN, TOVAK_BONE_RIGHT_FOOT ) ) ) << "between the legs";
    EXPECT_FALSE( Shoot( xFace, { 0, 0, -1 }, 4 ) ) << "something nearer was hit before";
    for ( float fRange = 4.7f; fRange < 5.0f; fRange += 0.01f )
    {
        const auto xHit = Shoot( Middle( TOVAK_BONE_MIDDLE_SPINE, TOVAK_BONE_CHEST ), { 0, 0, -1 }, fRange );
        EXPECT_TRUE( !xHit || xHit->m_fDistanceToIntersection <= fRange ) << "a ray that ends in his chest, at " << fRange;
    }

    Mireo_Vector_3 xMuzzle, xButt;
    ASSERT_TRUE( m_pxMan->GetMarkerPointPosition( "muz", &xMuzzle ) && m_pxMan->GetMarkerPointPosition( "muzback", &xButt ) );
    const Mireo_Vector_3 xBeforeBelly = Mireo_Maths::Lerp( xButt, xMuzzle, 0.4f );
    EXPECT_EQ( Shoot( xBeforeBelly ).value().m_pxHitAttachment, nullptr ) << "what he holds doesn't shield him";
    EXPECT_EQ( Shoot( xMuzzle ).value().m_pxHitAttachment, m_pxMan->m_pxAttachments ) << "nothing of him is behind it";
    m_pxMan->m_pxAttachments->m_iAttachmentType = TOVAK_ATTACHMENT_STICKGRENADE;
    EXPECT_EQ( Shoot( xBeforeBelly ).value().m_pxHitAttachment, m_pxMan->m_pxAttachments ) << "it goes off";
    EXPECT_EQ( Shoot( xBeforeBelly, { 0, 0, 1 } ).value().m_pxHitAttachment, nullptr ) << "from behind";

    // Through a corner of the head's box.
    const Mireo_Vector_3 xPastTheEar = axJoints[TOVAK_BONE_HEAD] + Mireo_Vector_3{ 0.08f, -0.26f, 0 };
    EXPECT_FALSE( Shoot( xPastTheEar ) );
    Mireo_Shape_System::Reset();
    EXPECT_EQ( ShootBone( xPastTheEar ), TOVAK_BONE_HEAD );
    EXPECT_REPORT( "Couldn't find the low-poly head mesh" );
}

TEST_F( SampleBodies, AnOfficersWideCapIsNotHisHead )
{
    Load( CONTENT_PEOPLE_FILE, "german_officer2" );
    Step( 2 );
    Mireo_Vector_3 xHat;
    ASSERT_TRUE( m_pxMan->GetMarkerPointPosition( "hel", &xHat ) );
    EXPECT_EQ( ShootBone( xHat + Mireo_Vector_3{ 0.095f, -0.07f, 0 } ), -1 );
}

TEST_F( SampleBodies, AShapeRidesOnAMarkerStopsRaysAndIsCopiedWithItsWearer )
{
    auto* pxShape = new Mireo_AnimationAttachment_Shape( Mireo_CalculateHashID( TOVAK_HEAD_SHAPE_NAME ) );
    ASSERT_TRUE( pxShape->AttachToMarkerByName( m_pxMan.get(), "rifle", true ) );
    StepAndDraw();

    Mireo_Vector_3 xSling;
    Mireo_Matrix_3x3 xTurn;
    ASSERT_TRUE( m_pxMan->GetMarkerPointPosition( "rifle", &xSling, &xTurn ) );
    const Mireo_Vector_3 xMiddle = xSling + xTurn * Tovak_Animation_Posable::GetHeadShape()->m_xAABB.GetCentre();
    EXPECT_EQ( Shoot( xMiddle, { 1, 0, 0 } ).value().m_pxHitAttachment, pxShape ) << "nothing of him is behind it";

    const Mireo_Animation xCopy( *m_pxMan );
    m_pxMan.reset();
    constexpr Mireo_Vector_3 FROM_BEHIND = { 0, 0, 1 };
    Mireo_LOS_OutputData xHit;
    ASSERT_TRUE( xCopy.LOSTest( {}, MIREO_IDENTITY_3X3, { xMiddle - FROM_BEHIND * 5, FROM_BEHIND }, xHit ) );
    EXPECT_EQ( xHit.m_pxHitAttachment, xCopy.m_pxAttachments );
}

TEST_F( SampleBodies, AFrameAllocatesNothing )
{
    GiveRifle();
    // The graphics driver allocates when it compiles: for bodies in the warm-up, for showing a frame at the first one.
    Mireo_PlatformRender::WarmUp();
    Mireo_PlatformRender::BeginFrame();
    Mireo_PlatformRender::EndFrame();
    const uint64_t uBefore = Test_CountAllocations();
    Play( TOVAK_ANIM_STAND_MACH_WALK_F );
    m_iArmsState = TOVAK_ANIM_2ND_STAND_RIFLE_AIM;
    Mireo_PlatformRender::BeginFrame();
    for ( const float fAlpha : { 1.0f, 0.5f } )
    {
        m_pxMan->SetAlpha( fAlpha );
        Step( 1, 0 );
    }
    EXPECT_TRUE( Shoot( { 0, -1, 0 } ) );
    Mireo_PlatformRender::EndFrame();
    EXPECT_EQ( Test_CountAllocations(), uBefore );
}

TEST_F( SampleBodies, WithOneBrokenSkinEverybodyElseStands )
{
    const int iSkins = Mireo_Animation_System::GetNumberOfSkins();
    std::ifstream xFile( Test_GetSampleGame() / "misc/mpchars/people.mro", std::ios::binary );
    std::string xBytes( std::istreambuf_iterator<char>( xFile ), {} );
    constexpr size_t BONE_COUNT_OFFSET = 20;
    xBytes.at( xBytes.find( "HSKN" ) + BONE_COUNT_OFFSET ) = 33;
    m_xEngine.m_xFolders.m_xUser.Write( "broken.mro", Test_ToBytes( xBytes ) );

    Load( "broken.mro", "german_soldier1" );
    EXPECT_THAT( Test_TakeReports(), testing::ElementsAre( testing::HasSubstr( "Fix this model" ) ) );
    EXPECT_EQ( Mireo_Animation_System::GetNumberOfSkins(), iSkins - 1 );
    EXPECT_EQ( Mireo_Animation_System::FindSkin( "player" ), nullptr );
    const Test_Picture xPicture = StepAndDraw();
    EXPECT_THAT( xPicture.At( xPicture.m_iWidth / 2, xPicture.m_iHeight / 2 ), testing::Not( Test_IsColour( 0xFF000000 ) ) );
}
