// Every level as the program loads it, seen from wherever a man can stand. Matches are played in the same shapes.

#include "Ai/Mireo_AI_Navigation_System.h"
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "ChunkSystem/Tovak_Chunk_Loader.h"
#include "Rendering/Mireo_Module_System.h"
#include "Support/Test_Engine.h"
#include "Support/Test_GameTemplates.h"
#include "Toolkit/Content_Noise.h"

namespace
{
class Levels : public testing::TestWithParam<const char*>, private Test_GameTemplates, private Test_Engine
{
protected:
    Levels()
    {
        Tovak_Chunk_Loader::Register();
        EXPECT_TRUE( Mireo_Chunk_Loaders::LoadFile( GetParam() ) );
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
}

INSTANTIATE_TEST_SUITE_P(, Levels,
                         testing::Values( "environments\\level01a.pc", "environments\\level02b.pc",
                                          "environments\\level02e.pc" ) );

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
