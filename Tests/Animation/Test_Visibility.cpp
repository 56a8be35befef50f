/*
 * Checks which cameras an animated object is drawn for, where, and in which pose, without drawing
 * anything. The fixture puts NoteDraw in the two render hooks of the hierarchy system, so that
 * UpdatePose leaves its draws in s_axDraws, which the tests then read. DrawAt does one such round:
 * it begins a frame, empties the list, poses the object and hands back the camera mask. Hooks,
 * cameras and modules are static state that outlives a test, so what a test or the fixture sets
 * has to be put back.
 */
#include "Animation/Test_AnimationFixture.h"
#include "Camera/Mireo_Camera.h"
#include "Rendering/Mireo_Env_System.h"
#include "Rendering/Mireo_Module_System.h"

using testing::IsEmpty;

namespace
{
using System = Mireo_Hierarchy_System;

// What a render hook was told, together with the place of the last bone while it ran.
struct Draw
{
    const Mireo_Animation* m_pxObject;
    bool m_bSkinned;
    uint32_t m_uCameraMask, m_uFlags;
    Mireo_Vector_3 m_xCentre, m_xLastBone;
};
std::vector<Draw> s_axDraws;

// The template argument tells the two hooks apart, as their parameters are the same. Bones are
// read from the system and not from the object, so the last one is copied here, before another
// object is posed.
template <bool bSKINNED>
void NoteDraw( Mireo_Animation* pxObject, uint32_t uMask, uint32_t uFlags, const Mireo_Vector_3& xCentre, float )
{
    s_axDraws.push_back(
        { pxObject, bSKINNED, uMask, uFlags, xCentre, System::GetBonePosition( System::s_pxSkin->NumberOfBones - 1 ) } );
}

class Visibility : public AnimationTest
{
protected:
    Visibility()
    {
        s_axDraws.clear();
        System::s_pfnRenderSkinnedHierarchy = NoteDraw<true>;
        System::s_pfnRenderRigidHierarchy = NoteDraw<false>;
        m_xObject.PlayPrimaryFromTimeByName( "bend", 1, 1, 0, 0 );
    }
    ~Visibility() override
    {
        System::s_pfnRenderSkinnedHierarchy = System::s_pfnRenderRigidHierarchy = nullptr;
        Mireo_Module_System::Shutdown();
        Mireo_Env_System::Shutdown();
    }

    // The cameras that it is drawn for in a new frame.
    uint32_t DrawAt( const Mireo_Vector_3& xPosition, uint32_t uFlags = 0 )
    {
        // An object is drawn once a frame, so without a new frame a second call in a test would
        // find no draw.
        Test_NextFrame();
        s_axDraws.clear();
        m_xObject.UpdatePose( xPosition, MIREO_IDENTITY_3X3, uFlags );
        // The object's own draw comes before those of its children. A mask of 0 stands for no draw
        // at all.
        return s_axDraws.empty() ? 0 : s_axDraws[0].m_uCameraMask;
    }

    // Two floors at y = 2 with room above them: module 0 to z = 10, which the camera sees, and module 1 from there to z = 30.
    static void BuildLevel()
    {
        Mireo_Env_System::CreateEnvironment( "level" )->CreateModuleRecords( 2 );
        Mireo_Module_System::AllocateModules( 2 );
        for ( int iModule = 0; iModule < 2; ++iModule )
        {
            Mireo_Module& xModule = Mireo_Module_System::GetModule( iModule );
            // The floor reaches 10 to each side of its module, so module 1, at z = 20, covers z =
            // 10 to 30.
            xModule.m_xPosition = { 0, 0, 20.0f * iModule };
            xModule.m_pxCollisionMesh = std::make_unique<Mireo_CollisionMesh>();
            // Heights grow downwards. The fifth vertex belongs to no polygon: it only stretches
            // the mesh up to y = -5, which makes the room above the floor.
            xModule.m_pxCollisionMesh->Create( { { { -10, 2, -10 }, { 10, 2, -10 }, { 10, 2, 10 }, { -10, 2, 10 }, { 0, -5, 0 } },
                                                 { { 0, 1, 2, 3 } },
                                                 {},
                                                 {} } );
        }
        Mireo_Module_System::CreateModules();
        // Module 1 is left unseen, and the tests count on that.
        Mireo_Module_System::GetModule( 0 ).m_ucVisible = 1;
    }

    Mireo_Animation m_xObject{ "chain" };
};

TEST_F( Visibility, EachCameraDecidesForItself )
{
    // The second camera stands with the first and looks the other way.
    Mireo_Camera::SetNumberOfCameras( 2 );
    // The setters below act on the current camera, which stays the second one until the end of the
    // test.
    Mireo_Camera::SetCurrentCamera( 1 );
    Mireo_Camera::SetDefaults();
    Mireo_Camera::SetPosition( { 0, 0, -10 } );
    Mireo_Camera::SetOrientation( Mireo_Euler_3{ 0, Mireo_Maths::Deg180, 0 } );
    Mireo_Camera::SetViewingEntity( 1000 );

    // Level with both cameras and far to the side, so it is in neither view.
    EXPECT_EQ( DrawAt( { 100, 0, -10 } ), 0u );
    EXPECT_FALSE( m_xObject.GetRootPosition( nullptr ) ) << "what nobody sees is not posed";
    // The flag has it posed all the same, but does not get it drawn.
    EXPECT_EQ( DrawAt( { 100, 0, -10 }, MIREO_POSE_ALWAYS ), 0u );
    EXPECT_TRUE( m_xObject.GetRootPosition( nullptr ) );

    // Bit 0 of the mask is the first camera and bit 1 the second: 1 is in front, 2 is behind, and
    // 3 is both once the frustum is not asked.
    EXPECT_EQ( DrawAt( {} ), 1u );
    EXPECT_EQ( DrawAt( { 0, 0, -20 } ), 2u );
    EXPECT_EQ( DrawAt( {}, MIREO_POSE_NO_FRUSTUM_TEST ), 3u );

    // Forced visibility would give 3 here. The second camera views from entity 1000, which now
    // owns the object, so its bit falls away and 1 remains.
    System::s_bForceVisible = true;
    m_xObject.SetOwnerId( 1000 );
    EXPECT_EQ( DrawAt( { 0, 0, -20 } ), 1u ) << "nobody sees himself";
    // With the first camera off, only the owner's own is left, and that one does not show him.
    Mireo_Camera::SetCurrentCamera( 0 );
    Mireo_Camera::SetActive( false );
    EXPECT_EQ( DrawAt( {} ), 0u );
    System::s_bForceVisible = false;
}

TEST_F( Visibility, TheHookGetsThePosedBonesOnceAFrame )
{
    const Mireo_Matrix_3x3 xTurned = Mireo_Euler_3{ 0, QUARTER_TURN, 0 }.ToMatrix();
    // A pose without rendering does not use up the frame's one draw: the next call still gets it,
    // and the one after that does not.
    m_xObject.UpdatePose( {}, MIREO_IDENTITY_3X3, MIREO_POSE_NO_RENDER );
    EXPECT_THAT( s_axDraws, IsEmpty() );
    m_xObject.UpdatePose( { 0, 0, 5 }, xTurned, 0x1234 );
    m_xObject.UpdatePose( {}, MIREO_IDENTITY_3X3 );

    ASSERT_EQ( s_axDraws.size(), 1u );
    EXPECT_FALSE( s_axDraws[0].m_bSkinned );
    EXPECT_EQ( s_axDraws[0].m_uFlags, 0x1234u );
    // The bent chain ends at (1, 1, 0). The quarter turn takes x to -z, which gives (0, 1, -1),
    // and with the position (0, 0, 5) that is (0, 1, 4). The skin's centre goes the same way:
    // (1.5, 0, 0) becomes (0, 0, 3.5).
    EXPECT_THAT( s_axDraws[0].m_xLastBone, IsAt( 0, 1, 4 ) );
    EXPECT_THAT( s_axDraws[0].m_xCentre, IsAt( 0, 0, 3.5 ) );

    // From 0 to 2 in x and y and flat in z, so its centre is (1, 1, 0), which cannot be mistaken
    // for the skin's at x = 1.5.
    const Mireo_AABB xBox = { 0, 2, 0, 2, 0, 0 };
    m_xBend.SetBoundingBox( &xBox );
    m_xChain.m_iNumberOfSections = 1;
    DrawAt( {} );
    EXPECT_TRUE( s_axDraws.at( 0 ).m_bSkinned );
    EXPECT_THAT( s_axDraws.at( 0 ).m_xCentre, IsAt( 1, 1, 0 ) ) << "the record's box goes before the skin's";
}

TEST_F( Visibility, ChildrenAreDrawnWhereTheirParentHoldsThem )
{
    Mireo_Animation xChild( "chain" );
    xChild.PlayPrimaryByName( "rest", true, false );
    m_xObject.AttachChildAtMarker( &xChild, "tip", false );

    DrawAt( { 0, 0, 5 } );
    ASSERT_EQ( s_axDraws.size(), 2u );
    EXPECT_EQ( s_axDraws[1].m_pxObject, &xChild );
    // The parent was posed without flags; the child gets this one nevertheless.
    EXPECT_EQ( s_axDraws[1].m_uFlags, MIREO_POSE_GROUND_TEST );
    // The bent parent points the child along y: 1 along x, then 4 along y, at the parent's z of 5.
    EXPECT_THAT( s_axDraws[1].m_xLastBone, IsAt( 1, 4, 5 ) );

    // Posed twice in a frame, and tilted.
    Test_NextFrame();
    // The first pose still has the bent clip. The child has to follow the second one, made in the
    // same frame after the clip was changed.
    m_xObject.UpdatePose( {}, MIREO_IDENTITY_3X3, MIREO_POSE_NO_RENDER );
    m_xObject.PlayPrimaryByName( "rest", true, false );
    m_xObject.UpdatePose( {}, Mireo_Euler_3{ 0.1f, 0, 0 }.ToMatrix() );
    EXPECT_EQ( s_axDraws.back().m_uFlags, MIREO_POSE_GROUND_TEST | MIREO_POSE_TILTED_PARENT );
    // At rest both chains lie along x, so the 1 and the 4 from above add up to 5. A tilt about x
    // does not move points on that axis.
    EXPECT_THAT( s_axDraws.back().m_xLastBone, IsAt( 5, 0, 0 ) );
}

TEST_F( Visibility, AnObjectDrawnLaterBringsItsOwnPose )
{
    DrawAt( {} );
    Mireo_Animation xOther( "chain" );
    Hold( xOther, "rest" );

    // The other object was given its clip in between, yet the bone must be that of the bent chain,
    // (1, 1, 0), moved by z = 7.
    System::RenderPosedSkin( &m_xObject, { 0, 0, 7 }, MIREO_IDENTITY_3X3, 1, 0, {}, 1, true );
    EXPECT_THAT( s_axDraws.back().m_xLastBone, IsAt( 1, 1, 7 ) );
}

TEST_F( Visibility, ModulesHideWhatIsInThem )
{
    BuildLevel();
    EXPECT_EQ( DrawAt( { 0, 0, 50 } ), 0u ) << "outside the level";
    // The middle of module 1, which is not seen: only leaving out the module test gets the object
    // drawn.
    EXPECT_EQ( DrawAt( { 0, 0, 20 }, MIREO_POSE_NO_MODULE_TEST ), 1u );
    EXPECT_EQ( DrawAt( { 0, 0, 20 } ), 0u );

    // Its modules are remembered for up to eight frames; whether they are seen is not.
    Mireo_Module_System::GetModule( 1 ).m_ucVisible = 1;
    EXPECT_EQ( DrawAt( { 0, 0, 20 } ), 1u );
    Mireo_Module_System::GetModule( 1 ).m_ucVisible = 0;
    // Until the memory runs out the object may still count as being in module 1 alone, so these
    // draws are not looked at. After that it is found on the border, and module 0 is seen.
    for ( int iFrame = 0; iFrame < 8; ++iFrame )
        DrawAt( { 0, 0, 10 } );
    EXPECT_EQ( DrawAt( { 0, 0, 10 } ), 1u ) << "in both";
}

TEST_F( Visibility, TheGroundIsLookedForAgainAfterAMove )
{
    BuildLevel();
    Mireo_Animation xChild( "chain" );
    m_xObject.AttachChildAtMarker( &xChild, "tip", false );

    DrawAt( { 0, 0.5f, 0 } );
    EXPECT_EQ( m_xObject.GetGroundHeight(), 0.5f ) << "without the test it stands on the ground";

    // The ground is at 2 and the parent at 0.5, so the offset is 1.5. The child answers with what
    // was found for its parent.
    DrawAt( { 0, 0.5f, 0 }, MIREO_POSE_GROUND_TEST );
    float fOffset;
    EXPECT_NEAR( xChild.GetGroundHeight( &fOffset ), 2, 1e-5f );
    EXPECT_NEAR( fOffset, 1.5f, 1e-5f );

    // So small a move keeps the old offset: 0.5005 + 1.5 = 2.0005. At 0.503 the ground is looked
    // for anew, and the answer is 2 again.
    DrawAt( { 0, 0.5005f, 0 }, MIREO_POSE_GROUND_TEST );
    EXPECT_NEAR( m_xObject.GetGroundHeight(), 2.0005f, 1e-5f );
    DrawAt( { 0, 0.503f, 0 }, MIREO_POSE_GROUND_TEST );
    EXPECT_NEAR( m_xObject.GetGroundHeight(), 2, 1e-5f );

    // No floor lies here, and LargeFloat says so.
    DrawAt( { 0, 0, 50 }, MIREO_POSE_GROUND_TEST );
    EXPECT_EQ( m_xObject.GetGroundHeight(), Mireo_Maths::LargeFloat );
}
}
