/*
 * Checks rays, camera visibility and the search for the module of a point or a box, on small
 * levels whose answers can be worked out by hand. A test describes its level module by module
 * through Test_World and ends with Build before it asks anything. Most tests share a row of five
 * modules: Look places a camera and updates what it sees, and Select turns a yes-or-no question
 * into a list of module numbers. Cameras, link switches and the filter are static, so they outlast
 * a test and have to be put back.
 */
#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_LOS.h"
#include "Mesh/Tovak_Env_System.h"
#include "Rendering/Mireo_Env_System.h"
#include "Rendering/Mireo_Module_System.h"
#include "Support/Test_Support.h"
#include "Support/Test_World.h"

using testing::ElementsAre;
using testing::IsEmpty;
using Modules = Mireo_Module_System;

namespace
{
// A ray that meets nothing reports this very distance, so a miss is compared exactly.
constexpr float MISS = MIREO_LOS_MAX_DISTANCE;

// The direction is normalised here, so callers may pass one of any length and still get the
// distance in world units.
float Cast( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xDirection )
{
    return Mireo_LOS::TestStaticLOS( { xStart, xDirection.Normalised() } ).m_fDistanceToIntersection;
}

// Five modules in a row along x, each 100 long and in a region of its number. The first three are linked to their neighbours
// among them, the fourth to none; the last is excluded and has a wall.
class ModuleRow : public testing::Test, public Test_World
{
protected:
    void SetUp() override
    {
        // Module 2 also leads to 4, but 4 doesn't lead back. Several expectations below depend on
        // this one-way link.
        const std::vector<uint16_t> aausLinks[] = { { 1 }, { 0, 2 }, { 1, 4 }, {}, {} };
        for ( uint32_t uModule = 0; uModule < 5; ++uModule )
        {
            const float fX = 100.0f * uModule;
            // The region's number and its bit in the required mask differ, 1 and 0x200 for module
            // 1, so that a test can tell which of the two was collected.
            BeginModule( { fX, 1, 2 }, { uModule, 0x100u << uModule, uModule == 4 ? MIREO_MODULE_FLAG_EXCLUDED : 0 } );
            AddFloor( fX, fX + 100, -10, 10 ).LinkTo( aausLinks[uModule] );
        }
        // It belongs to module 4, the last one begun.
        AddWall( 450, -10, 10, 5 ).Build();
    }

    void TearDown() override
    {
        // The switch for visibility isn't put back here; the test that clears it sets it again
        // itself.
        Modules::s_bUseModuleLinksForLOS = true;
        Modules::SetLOSModuleFilter( nullptr );
        Mireo_Camera::SetNumberOfCameras( 1 );
        // Camera 0 comes last so that it is the current one when the next test begins.
        for ( const int iCamera : { 1, 0 } )
        {
            Mireo_Camera::SetCurrentCamera( iCamera );
            Mireo_Camera::GetCurrentCamera() = {};
        }
    }

    // Along +x; gives the modules that are seen.
    static std::vector<int> Look( const Mireo_Vector_3& xFrom, int iCamera = 0, const int* piModule = nullptr )
    {
        // The order matters: the defaults, the position and the update all apply to the current
        // camera, and so does the bit asked for at the end. A number in piModule takes the place
        // of the module the camera stands in.
        Mireo_Camera::SetCurrentCamera( iCamera );
        Mireo_Camera::SetDefaults();
        Mireo_Camera::SetPosition( xFrom );
        Mireo_Camera::SetOrientation( Mireo_Euler_3{ 0, Mireo_Maths::Deg90, 0 } );
        Modules::UpdateVisibleModules( nullptr, piModule );
        return Select( []( int iModule ) { return Modules::IsModuleVisible( iModule, Mireo_Camera::GetCurrentCameraBit() ); } );
    }

    // The numbers stay in ascending order, so results can be compared with ElementsAre. It takes a
    // plain function pointer, so a lambda given to it can't capture anything.
    static std::vector<int> Select( bool ( *pfnTest )( int ) )
    {
        std::vector<int> aiModules = { 0, 1, 2, 3, 4 };
        std::erase_if( aiModules, std::not_fn( pfnTest ) );
        return aiModules;
    }

    // Up is negative y, so this box floats between 1 and 2 above the floor.
    static Mireo_AABB Stretch( float fMinX, float fMaxX ) { return { fMinX, fMaxX, -2, -1, 0, 1 }; }
};
}

TEST( WorldRays, AWallAnswersAndAWindowLetsThemThrough )
{
    Test_World xWorld;
    // The module has an origin of its own, but its parts are given in world coordinates: the box
    // at x = 5 is hit after 5, not after 12.
    xWorld.BeginModule( { 7, 8, 9 } ).AddFloor( -10, 30, -10, 10 );
    xWorld.AddBox( { 5, 6, -1, 0, -5, 5 }, { 1, 1003 } ).AddBox( { 5, 6, -3, -2, -5, 5 } ); // below and above the window
    xWorld.AddWall( 8, -5, 5, 3, { MIREO_POLY_NO_LOS } ).AddWall( 9, -5, 5, 3, { MIREO_POLY_BARRIER } );
    xWorld.AddWall( 12, -5, 5, 3 ).AddWall( 20, -5, 5, 3, { MIREO_POLY_DOUBLE_SIDED } ).Build();

    // At half a unit above the floor the ray meets the lower box, whose flags and material must
    // come back with the hit.
    const Mireo_LOS_OutputData xHit = Mireo_LOS::TestStaticLOS( { { 0, -0.5f, 1 }, { 1, 0, 0 } } );
    EXPECT_TRUE( xHit.m_bHitWorld );
    EXPECT_FLOAT_EQ( xHit.m_fDistanceToIntersection, 5 );
    EXPECT_EQ( xHit.m_xHitNormal, ( Mireo_Vector_3{ -1, 0, 0 } ) );
    EXPECT_EQ( xHit.m_sMaterialID, 1003 );
    EXPECT_EQ( xHit.m_usPolyFlags, 1 );

    // At 1.5 above the floor it goes through the window, then through the walls at 8 and 9, whose
    // flags let rays pass, and stops at 12.
    EXPECT_FLOAT_EQ( Cast( { 0, -1.5f, 1 }, { 1, 0, 0 } ), 12 );
    EXPECT_EQ( Cast( { 15, -1.5f, 1 }, { -1, 0, 0 } ), MISS ); // the back of a wall
    EXPECT_FLOAT_EQ( Cast( { 25, -1.5f, 1 }, { -1, 0, 0 } ), 5 );

    // The box is 5 away and the ray ends at 4.9. A miss keeps the ray's own length as its
    // distance, not MISS.
    const Mireo_LOS_OutputData xShort = Mireo_LOS::TestLOS( { { 0, -0.5f, 1 }, { 1, 0, 0 }, MIREO_GUID_UNREGISTERED, 4.9f } );
    EXPECT_FALSE( xShort.m_bHitWorld );
    EXPECT_EQ( xShort.m_fDistanceToIntersection, 4.9f );
    EXPECT_EQ( xShort.m_sMaterialID, MIREO_MATERIAL_NONE );

    EXPECT_EQ( Cast( { 0, -1, 0 }, {} ), MISS );
    EXPECT_REPORT( "direction is zero" );
}

TEST( WorldRays, TheyHitFromWhereFourModulesMeetAndAlongTheirBorders )
{
    Test_World xWorld;
    for ( const float fX : { -10.0f, 0.0f } )
    {
        for ( const float fZ : { -10.0f, 0.0f } )
        {
            // The boxes stand along the outer edges: from -10 to -9 on the negative side and from
            // 9 to 10 on the positive, so both inner faces are 9 from the middle.
            const float fFarX = fX < 0 ? -10 : 9, fFarZ = fZ < 0 ? -10 : 9;
            xWorld.BeginModule().AddFloor( fX, fX + 10, fZ, fZ + 10 );
            xWorld.AddBox( { fFarX, fFarX + 1, -3, 0, fZ, fZ + 10 } ).AddBox( { fX, fX + 10, -3, 0, fFarZ, fFarZ + 1 } );
        }
    }
    xWorld.Build();

    for ( const Mireo_Vector_3& xDirection : { Mireo_Vector_3{ 1, 0, 0 }, { -1, 0, 0 }, { 0, 0, 1 }, { 0, 0, -1 } } )
        EXPECT_FLOAT_EQ( Cast( { 0, -1, 0 }, xDirection ), 9 );
    EXPECT_FLOAT_EQ( Cast( { 0, -1, 0 }, { 0, 1, 0 } ), 1 );
    // From -4 to the corner at 9 is 13 along both axes, and the ray goes exactly through the point
    // where the four modules meet.
    EXPECT_NEAR( Cast( { -4, -1, -4 }, { 1, 0, 1 } ), 13 * std::sqrt( 2.0f ), 0.001f );
}

TEST_F( ModuleRow, ARayMeetsOnlyWhatIsLinkedToItsStartAndNotFilteredOut )
{
    // The ray starts 40 above the floor and comes down to it at x = fToX, so that is the module it
    // hits if it is allowed to. Without a hit iModule keeps its first value.
    const auto fnHitModule = []( float fFromX, float fToX ) {
        int iModule = MIREO_NO_MODULE;
        Modules::FindModuleHitByRay( { fFromX, -40, 0 }, Mireo_Vector_3{ fToX - fFromX, 40, 0 }.Normalised(), iModule );
        return iModule;
    };
    EXPECT_EQ( fnHitModule( 50, 150 ), 1 );
    // Module 0 has no link to 2, so the floor there doesn't count. The next ray fails because it
    // starts outside the level and has no module whose links it could follow.
    EXPECT_EQ( fnHitModule( 50, 250 ), MIREO_NO_MODULE );
    EXPECT_EQ( fnHitModule( -50, 50 ), MIREO_NO_MODULE );
    EXPECT_EQ( fnHitModule( 250, 420 ), 4 ); // excluded, but solid
    // This search heeds neither links nor the side it comes from: the ray starts outside and
    // below, and rises to the floor at x = 350.
    EXPECT_EQ( Modules::FindNearestPolygonModule( { -50, 40, 0 }, Mireo_Vector_3{ 400, -40, 0 }.Normalised() ), 3 );

    Modules::s_bUseModuleLinksForLOS = false;
    EXPECT_EQ( fnHitModule( -50, 250 ), 2 );
    int iModule = MIREO_NO_MODULE;
    // The distance goes in as the ray's limit and comes out as the hit. The wall at 450 is beyond
    // 449, which stays as it is, but shortens 500 to 450.
    for ( auto [fDistance, fAfterwards] : { std::pair{ 449.0f, 449.0f }, { 500.0f, 450.0f } } )
    {
        Modules::FindModuleHitByRay( { 0, -1, 0 }, { 1, 0, 0 }, iModule, &fDistance );
        EXPECT_FLOAT_EQ( fDistance, fAfterwards );
    }
    // The filter names what to leave out: where it answers true, the ray goes through.
    Modules::SetLOSModuleFilter( []( int iAsked ) { return iAsked == 2; } );
    EXPECT_EQ( fnHitModule( -50, 250 ), MIREO_NO_MODULE );
}

TEST_F( ModuleRow, ACameraSeesTheLinkedModulesInFrontOfIt )
{
    EXPECT_THAT( Look( { 190, -2, 0 } ), ElementsAre( 1, 2 ) );
    // Module 0 is linked and so in the view, but it lies behind the camera and isn't visible.
    EXPECT_THAT( Select( Modules::IsModuleInCurrentView ), ElementsAre( 0, 1, 2 ) );
    const Mireo_Env& xEnvironment = *Mireo_Env_System::GetEnvironment();
    // The required mask comes from module 1, where the camera is. The other word has the bits of
    // regions 0 and 2, its linked neighbours, even though 0 is out of sight.
    EXPECT_EQ( xEnvironment.m_uRequiredRegionsSeen, 0x200u );
    EXPECT_EQ( xEnvironment.m_uRegionsSeen, 0b101u );
    Mireo_Env_System::Update();
    EXPECT_EQ( xEnvironment.m_uRequiredRegionsSeen | xEnvironment.m_uRegionsSeen, 0u );

    // The camera stands in module 0 but is told that it is in 2, so it sees 2 and its links 1 and
    // 4, and not the module around it.
    const int iModule = 2;
    EXPECT_THAT( Look( { 10, -2, 0 }, 0, &iModule ), ElementsAre( 1, 2, 4 ) );
    Modules::s_bUseModuleLinksForVisibility = false;
    EXPECT_THAT( Look( { 190, -2, 0 } ), ElementsAre( 1, 2, 3, 4 ) );
    Modules::s_bUseModuleLinksForVisibility = true;
}

TEST_F( ModuleRow, OutsideTheLevelACameraSeesWhatItLastSawOrEverything )
{
    EXPECT_THAT( Look( { -50, -2, 0 } ), ElementsAre( 0, 1, 2, 3, 4 ) );
    Look( { 190, -2, 0 } );
    // The camera still goes by module 1, where it last was, and from here all its links are in
    // front. Camera 1 has a memory of its own and was never inside, so it sees everything.
    EXPECT_THAT( Look( { -50, -2, 0 } ), ElementsAre( 0, 1, 2 ) );
    EXPECT_THAT( Look( { -50, -2, 0 }, 1 ), ElementsAre( 0, 1, 2, 3, 4 ) );
}

TEST_F( ModuleRow, TheFrustumHasFourSidesAndNoFarEnd )
{
    Look( {} ); // 90 degrees across, at 4:3
    // The spheres have radius 1. At x = 10 the side is at z = 10, and its slant adds 1.41, so the
    // limit is 11.41. Upwards it is 7.5 + 1.25 = 8.75. The sphere at -1.1 is within 1 of all four
    // sides, yet is out because it lies wholly behind the camera.
    const std::pair<Mireo_Vector_3, bool> axCases[] = {
        { { 1e6f, 0, 0 }, true },    { { -0.9f, 0, 0 }, true },    { { -1.1f, 0, 0 }, false }, { { 10, 0, 11.3f }, true },
        { { 10, 0, 11.5f }, false }, { { 10, 0, -11.5f }, false }, { { 10, 8.7f, 0 }, true },  { { 10, -8.8f, 0 }, false },
    };
    for ( const auto& [xCentre, bInside] : axCases )
        EXPECT_EQ( Modules::IsSphereInCameraFrustum( xCentre, 1 ), bInside ) << testing::PrintToString( xCentre );
}

TEST_F( ModuleRow, AnyActiveCameraOrOnAHostAnyPlayerMakesAModuleVisible )
{
    Mireo_Camera::SetNumberOfCameras( 2 );
    Look( { 10, -2, 0 }, 0 );
    Look( { 350, -2, 0 }, 1 );
    EXPECT_THAT( Select( Modules::IsModuleVisibleToAnyCamera ), ElementsAre( 0, 1, 3 ) );
    // Asking about all cameras must not change the current one, or the next line would switch off
    // the wrong camera.
    EXPECT_EQ( Mireo_Camera::GetCurrentCameraIndex(), 1 );
    Mireo_Camera::SetActive( false );
    EXPECT_THAT( Select( Modules::IsModuleVisibleToAnyCamera ), ElementsAre( 0, 1 ) );

    // The players' view replaces that of the cameras, so module 0 is gone. Module 4 stays out
    // although 2 links to it.
    Modules::UpdateNetworkVisibleModules( std::array{ Mireo_Vector_3{ 250, -1, 0 }, Mireo_Vector_3{ 350, -1, 0 } } );
    EXPECT_THAT( Select( Modules::IsModuleVisibleToAnyCamera ), ElementsAre( 1, 2, 3 ) );
    Modules::UpdateNetworkVisibleModules( {} );
    EXPECT_THAT( Select( Modules::IsModuleVisibleToAnyCamera ), IsEmpty() );
}

TEST_F( ModuleRow, FindsTheModuleOfAPoint )
{
    // The hint is wrong, and the search goes on to the right module. The next point lies in the
    // excluded module, which isn't found.
    EXPECT_EQ( Modules::GetModuleOfPoint( { 350, -1, 0 }, 0 ), 3 );
    EXPECT_EQ( Modules::GetModuleOfPoint( { 450, -1, 0 } ), MIREO_NO_MODULE );
    EXPECT_THAT( Modules::GetModuleOfPoint( { 100, 0, 0 } ), testing::AnyOf( 0, 1 ) );
    // On the border both modules contain the point, so the hint decides.
    for ( const int iHint : { 0, 1 } )
        EXPECT_EQ( Modules::GetModuleOfPoint( { 100, 0, 0 }, iHint ), iHint );

    Look( { 10, -2, 0 } );
    int iModule = 0;
    EXPECT_TRUE( Modules::FindModuleOfPoint( { 150, -1, 0 }, &iModule ) );
    EXPECT_EQ( iModule, 1 );
    // Unlike GetModuleOfPoint, this one searches what the camera has in view, and module 2 isn't
    // linked to 0.
    EXPECT_FALSE( Modules::FindModuleOfPoint( { 250, -1, 0 } ) );
    iModule = 99;
    EXPECT_TRUE( Modules::FindModuleOfPoint( { 150, -1, 0 }, &iModule ) );
    EXPECT_REPORT( "Module number is out of bounds" );
}

TEST_F( ModuleRow, FindsTheModuleOfABox )
{
    Look( { 190, -2, 0 } );
    const struct
    {
        Mireo_AABB m_xBox;
        int m_iHint, m_iModule;
        bool m_bTouched, m_bInside;
    } axCases[] = {
        { Stretch( 90, 110 ), MIREO_NO_MODULE, 1, true, true },
        { Stretch( 190, 210 ), 1, 1, true, true },
        { Stretch( 190, 210 ), 2, 2, true, true },
        { Stretch( 10, 20 ), 0, MIREO_NO_MODULE, true, true }, // behind the camera
        { Stretch( 310, 320 ), 2, MIREO_NO_MODULE, true, false },
        { Stretch( 410, 420 ), 2, MIREO_NO_MODULE, false, false },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( &xCase - axCases );
        int iModule = xCase.m_iHint;
        // It starts with the wrong answer, so the call has to write it.
        bool bTouched = !xCase.m_bTouched;
        EXPECT_EQ( Modules::IsBoxInsideModulesFromHint( xCase.m_xBox, &iModule ), xCase.m_bInside );
        EXPECT_EQ( Modules::FindModuleOfBox( xCase.m_xBox, &iModule, &bTouched ), xCase.m_iModule != MIREO_NO_MODULE );
        EXPECT_EQ( iModule, xCase.m_iModule );
        EXPECT_EQ( bTouched, xCase.m_bTouched );
    }
}

TEST_F( ModuleRow, GatheredListsEndWithNoModuleAndBeginWithItWhenTheyOverflow )
{
    int16_t asFixed[Modules::FIXED_LENGTH_CLIPPING_COUNT];
    Modules::QueryModuleTree( Stretch( 0, 500 ), Modules::GatherModules );
    // Four modules fill the list to its end, which leaves no room for an end mark.
    Modules::GetGatheredModules( asFixed );
    EXPECT_THAT( asFixed, testing::UnorderedElementsAre( 0, 1, 2, 3 ) );
    Modules::QueryModuleTree( Stretch( 310, 500 ), Modules::GatherModules );
    Modules::GetGatheredModules( asFixed );
    EXPECT_THAT( asFixed, ElementsAre( 3, -1, -1, -1 ) );

    int16_t asVariable[Modules::MAX_VARIABLE_LENGTH_CLIPPING_COUNT];
    for ( const int iLength : { 3, 17 } )
    {
        Modules::SetVariableListLength( iLength );
        // Four modules don't fit into three entries, so the query gives false and the list begins
        // with no module. Callers have to look at the first entry before they use the rest.
        EXPECT_EQ( Modules::QueryModuleTree( Stretch( 0, 500 ), Modules::GatherModulesVariable ), iLength > 3 );
        Modules::GetGatheredModulesVariable( asVariable );
        EXPECT_EQ( asVariable[0] == MIREO_NO_MODULE, iLength == 3 );
    }
    EXPECT_REPORT( "attempt to set variable length culling list over bounds" );
}

TEST_F( ModuleRow, TheBoundsLeaveOutExcludedModules )
{
    Mireo_AABB xBounds = {};
    Tovak_Env_System::GetEnvironmentBounds( Mireo_Env_System::GetEnvironment(), xBounds );
    EXPECT_THAT( xBounds.GetMin(), Test_IsNear( { 0, -SKY_HEIGHT, -10 } ) );
    EXPECT_THAT( xBounds.GetMax(), Test_IsNear( { 400, 0, 10 }, 0.002f ) );

    Mireo_Env_System::Reset(); // it goes before the modules do
    // Without the environment nothing is excluded any more, so module 4 is found where
    // FindsTheModuleOfAPoint gets none. Links still hold.
    EXPECT_EQ( Modules::GetModuleOfPoint( { 450, -1, 0 } ), 4 );
    EXPECT_THAT( Look( { 10, -2, 0 } ), ElementsAre( 0, 1 ) );
    Tovak_Env_System::GetEnvironmentBounds( Mireo_Env_System::GetEnvironment(), xBounds );
    EXPECT_REPORT( "No Environment loaded" );
}
