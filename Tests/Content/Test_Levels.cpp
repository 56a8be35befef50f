// Every level as the program loads it, seen from wherever a man can stand. Matches are played in the same shapes.

#include "Ai/Mireo_AI_Navigation_System.h"
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "ChunkSystem/Tovak_Chunk_Loader.h"
#include "Core/Mireo_LOS.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Pass/Content_PassLand.h"
#include "Rendering/Mireo_Material_System.h"
#include "Rendering/Mireo_Module_System.h"
#include "Sawmill/Content_Sawmill.h"
#include "Support/Test_Engine.h"
#include "Support/Test_GameTemplates.h"
#include "Toolkit/Content_Noise.h"
#include "Village/Content_Village.h"

namespace
{
struct Level
{
    const char* m_szFile;
    const Content_Region* m_pxRegion;
};

class Levels : public testing::TestWithParam<Level>, private Test_GameTemplates, private Test_Engine
{
protected:
    Levels()
    {
        Tovak_Chunk_Loader::Register();
        EXPECT_TRUE( Mireo_Chunk_Loaders::LoadFile( GetParam().m_szFile ) );
        ForgetGameChunks();
    }
};

// A polygon that shows its back, or nothing at all where the ground should be. The engine's own rays pass through backs.
bool IsHole( const Mireo_Vector_3& xEye, const Mireo_Vector_3& xDirection )
{
    constexpr float BELOW_HORIZON = 0.3f;
    float fNearest = MIREO_LOS_MAX_DISTANCE;
    bool bHole = xDirection.y > BELOW_HORIZON;
    for ( int i = 0; i < Mireo_Module_System::GetNumberOfModules(); ++i )
    {
        const Mireo_Module& xModule = Mireo_Module_System::GetModule( i );
        xModule.m_xPolygonTree.TestRay( { xEye, xDirection }, fNearest, [&]( uint32_t uPoly ) {
            const Mireo_CollisionMesh& xMesh = *xModule.m_pxCollisionMesh;
            bool bFront = false;
            if ( !( xMesh.GetPolyFlags( uPoly ) & MIREO_POLY_INVISIBLE_TO_RAYS ) &&
                 xMesh.IntersectPoly( uPoly, xEye - xModule.m_xPosition, xDirection, fNearest, &bFront ) )
                bHole = !bFront;
        } );
    }
    return bHole;
}

// What carries bodies there, and isn't steep. Rays find rock, too, that is only in the way of bullets.
std::optional<Mireo_Vector_3> FindLevelGround( const Mireo_Vector_3& xAbove )
{
    constexpr float LEVEL = 0.85f;
    constexpr Mireo_Vector_3 DOWN = { 0, 1, 0 };
    float fNearest = MIREO_LOS_MAX_DISTANCE;
    bool bLevel = false;
    for ( int i = 0; i < Mireo_Module_System::GetNumberOfModules(); ++i )
    {
        const Mireo_Module& xModule = Mireo_Module_System::GetModule( i );
        xModule.m_xPolygonTree.TestRay( { xAbove, DOWN }, fNearest, [&]( uint32_t uPoly ) {
            const Mireo_CollisionMesh& xMesh = *xModule.m_pxCollisionMesh;
            if ( !( xMesh.GetPolyFlags( uPoly ) & MIREO_POLY_NO_DYNAMICS ) &&
                 xMesh.IntersectPoly( uPoly, xAbove - xModule.m_xPosition, DOWN, fNearest ) )
                bLevel = -xMesh.GetPolyNormal( uPoly ).y > LEVEL;
        } );
    }
    return bLevel ? std::optional( xAbove + DOWN * fNearest ) : std::nullopt;
}
}

INSTANTIATE_TEST_SUITE_P(, Levels,
                         testing::Values( Level{ "environments\\level01a.pc", &g_xContentVillage },
                                          Level{ "environments\\level02b.pc", &g_xContentSawmill },
                                          Level{ "environments\\level02e.pc", &g_xContentPass } ) );

// Else somebody could shoot through a wall that covers him.
TEST_P( Levels, EverythingIsSeenFromItsFront )
{
    constexpr int RAYS = 80; // from each waypoint
    constexpr float EYES = 1.55f, CRACK = 0.02f;
    constexpr Mireo_Vector_3 AROUND[] = {
        {}, { CRACK, 0, 0 }, { -CRACK, 0, 0 }, { 0, CRACK, 0 }, { 0, -CRACK, 0 }, { 0, 0, CRACK }, { 0, 0, -CRACK }
    };
    Content_Random xRandom( 1 );
    for ( int i = 0; i < RAYS * Mireo_AI_Navigation_System::GetNumWaypoints(); ++i )
    {
        const Mireo_Vector_3 xEye =
            Mireo_AI_Navigation_System::GetWaypoint( i / RAYS )->m_xPosition - Mireo_Vector_3{ 0, EYES, 0 };
        const Mireo_Vector_3 xDirection =
            Mireo_Vector_3{ xRandom.Between( -1, 1 ), xRandom.Between( -0.6f, 0.6f ), xRandom.Between( -1, 1 ) }.Normalised();
        EXPECT_FALSE( std::ranges::all_of( AROUND, [&]( const Mireo_Vector_3& x ) { return IsHole( xEye + x, xDirection ); } ) )
            << "from " << xEye.x << ' ' << xEye.y << ' ' << xEye.z << " towards " << xDirection.x << ' ' << xDirection.y << ' '
            << xDirection.z;
    }
}

// A wall, a fence or a steep slope; else he runs on the spot before nothing. On roads there are blocks, between whose beams a ray
// may pass.
TEST_P( Levels, WhoCannotGoOnSeesWhy )
{
    constexpr float STEP = 2, INSIDE = 0.6f, REACH = 2, STEEP = 0.64f, ROADSIDE = 1.5f;
    const Content_Region& xRegion = *GetParam().m_pxRegion;
    const Content_Rectangle xArea = xRegion.GetPlayArea();
    const auto [fEast, fNorth] = xArea.GetSize() / 2 - Mireo_Vector_2{ INSIDE, INSIDE };
    const auto fnIsStopped = [&]( const Mireo_Vector_3& xFeet, const Mireo_Vector_3& xOut ) {
        return std::ranges::any_of( std::array{ 0.35f, 0.56f, 0.75f, 0.94f }, [&]( float fUp ) {
            const Mireo_LOS_OutputData& xHit = Mireo_LOS::TestStaticLOS( { xFeet - Mireo_Vector_3{ 0, fUp, 0 }, xOut } );
            return xHit.m_fDistanceToIntersection < REACH && -xHit.m_xHitNormal.y < STEEP;
        } );
    };
    const auto fnLook = [&]( Mireo_Vector_2 xOffset, const Mireo_Vector_3& xOut ) {
        const Mireo_Vector_2 xPlace = xArea.GetCentre() + xOffset;
        const Mireo_Vector_3 xSky = xRegion.GetWorldPoint( xPlace, xRegion.m_fHighestPlace + 20 );
        const Mireo_Vector_3 xFeet =
            xSky + Mireo_Vector_3{ 0, Mireo_LOS::TestStaticLOS( { xSky, { 0, 1, 0 } } ).m_fDistanceToIntersection, 0 };
        if ( Mireo_AI_Navigation_System::FindWaypoint( xFeet ) != MIREO_AI_NO_WAYPOINT &&
             xRegion.GetDistanceToRoad( xPlace ) > ROADSIDE )
        {
            EXPECT_TRUE( fnIsStopped( xFeet, xOut ) ) << "at " << xPlace.x << ", " << xPlace.y;
        }
    };
    for ( float f = -fEast; f <= fEast; f += STEP )
    {
        fnLook( { f, -fNorth }, { 0, 0, -1 } );
        fnLook( { f, fNorth }, { 0, 0, 1 } );
    }
    for ( float f = -fNorth; f <= fNorth; f += STEP )
    {
        fnLook( { -fEast, f }, { -1, 0, 0 } );
        fnLook( { fEast, f }, { 1, 0, 0 } );
    }
}

// Matches send the places of their players in so many metres; beyond them others would see him stand where he was last.
TEST_P( Levels, MatchesCanTellWhereAManIs )
{
    constexpr Mireo_Vector_3 REACH = { 512, 32, 512 };
    for ( int i = 0; i < Mireo_AI_Navigation_System::GetNumWaypoints(); ++i )
    {
        const Mireo_Vector_3& xPlace = Mireo_AI_Navigation_System::GetWaypoint( i )->m_xPosition;
        for ( const int iAxis : { 0, 1, 2 } )
            EXPECT_LT( std::abs( xPlace[iAxis] ), REACH[iAxis] ) << "at " << xPlace.x << ' ' << xPlace.y << ' ' << xPlace.z;
    }
}

// Bodies pass through the rock that stands out of slopes. Round a man's head it would let him see through the hill.
TEST_P( Levels, NobodyStandsInRock )
{
    constexpr float STEP = 0.8f, KNEES = 0.6f, HEAD = 1.8f;
    const Mireo_Collision_Box xBody( Mireo_AABB::FromMinMax( { -0.3f, -HEAD, -0.3f }, { 0.3f, -KNEES, 0.3f } ) );
    const Content_Region& xRegion = *GetParam().m_pxRegion;
    const Content_Rectangle xArea = xRegion.GetPlayArea();
    for ( float fX = xArea.m_fLeft + STEP / 2; fX < xArea.m_fRight; fX += STEP )
    {
        for ( float fZ = xArea.m_fBottom + STEP / 2; fZ < xArea.m_fTop; fZ += STEP )
        {
            const Mireo_Vector_3 xTop = xRegion.GetWorldPoint( { fX, fZ }, xRegion.m_fHighestPlace );
            const std::optional<Mireo_Vector_3> xFeet = FindLevelGround( xTop );
            if ( !xFeet || !Mireo_Dynamics_System::GetCollisionsAt( *xFeet, xBody, false ) )
                continue;
            const Mireo_LOS_OutputData& xHit = Mireo_LOS::TestStaticLOS( { xTop, { 0, 1, 0 } } );
            const Mireo_Material* const pxMaterial = Mireo_Material_System::GetMaterial( xHit.m_sMaterialID );
            const float fUp = xFeet->y - xTop.y - xHit.m_fDistanceToIntersection;
            EXPECT_FALSE( fUp > KNEES && fUp < HEAD && pxMaterial && pxMaterial->m_uGameMaterial == CONTENT_GAME_MATERIAL_STONE )
                << "at " << xFeet->x << ' ' << xFeet->y << ' ' << xFeet->z;
        }
    }
}
