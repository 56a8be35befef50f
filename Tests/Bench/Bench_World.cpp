#include "Bench/Bench.h"
#include "Core/Mireo_LOS.h"
#include "Dynamics/Mireo_Dynamic_Extents.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Rendering/Mireo_Module_System.h"
#include "Support/Test_World.h"

#include <random>

namespace
{
// 128 units square in four modules, 5,600 triangles: ground in tiles, and on every plot a house with stairs and a ramp.
class Bench_Village : public Test_World
{
public:
    Bench_Village()
    {
        for ( int iModule = 0; iModule < 4; ++iModule )
        {
            BeginModule();
            for ( int iPlot = 0; iPlot < 9; ++iPlot )
                AddPlot( PLOT * ( iModule % 2 * 3 + iPlot % 3 - 3 ), PLOT * ( iModule / 2 * 3 + iPlot / 3 - 3 ) );
        }
        for ( const float fSide : { -64.0f, 63.0f } )
            AddBox( { fSide, fSide + 1, -4, 0, -64, 64 } ).AddBox( { -64, 64, -4, 0, fSide, fSide + 1 } );
        Build();
    }

    float Pick( float fLeast, float fMost ) { return std::uniform_real_distribution( fLeast, fMost )( m_xRandom ); }
    Mireo_Vector_3 PickHeading() { return Mireo_Euler_3{ 0, Pick( 0, Mireo_Maths::Deg360 ), 0 }.ToMatrix().GetColumn( 2 ); }

    Mireo_Vector_3 PickFreePlace()
    {
        for ( ;; )
        {
            const Mireo_Vector_3 xPlace = { Pick( -60, 60 ), -0.01f, PLOT * std::round( Pick( -2, 2 ) ) + Pick( -3, 3 ) };
            if ( Mireo_Dynamics_System::CanPlaceCollisionObjectAt( xPlace, *Mireo_Dynamic_Extents::GetDefault() ) )
                return xPlace;
        }
    }

private:
    static constexpr float PLOT = 128.0f / 6;

    void AddPlot( float fX, float fZ )
    {
        constexpr float TILE = PLOT / 5;
        for ( int iTile = 0; iTile < 25; ++iTile )
            AddFloor( fX + iTile % 5 * TILE, fX + ( iTile % 5 + 1 ) * TILE, fZ + iTile / 5 * TILE,
                      fZ + ( iTile / 5 + 1 ) * TILE );
        AddBox( { fX + 5, fX + 17, -0.2f, 0, fZ + 4, fZ + 17 } );
        AddBox( { fX + 9, fX + 15, -4, -0.2f, fZ + 6, fZ + 15 } );
        AddStairs( { fX + 6, fX + 9, -1.4f, -0.2f, fZ + 6, fZ + 9 }, 6 );
        AddRamp( { fX + 5, fX + 9, -1.4f, -0.2f, fZ + 11, fZ + 14 } );
    }

    std::mt19937 m_xRandom{ 1 };
};
}

TEST( Bench, WorldRays )
{
    Bench_Village xVillage;
    Bench_Measure( "build the trees of the level", 21, [] {
        for ( int iModule = 0; iModule < Mireo_Module_System::GetNumberOfModules(); ++iModule )
            Mireo_Module_System::GetModule( iModule ).m_xPolygonTree.Destroy();
        Mireo_Module_System::RebuildTrees();
    } );

    // New rays in every run: the same 500 again and again would teach the processor their branches.
    constexpr int RUNS = 101, RAYS = 500;
    std::vector<Mireo_LOS_InputData> axRays;
    for ( int iRay = 0; iRay < ( RUNS + 1 ) * RAYS; ++iRay )
    {
        const Mireo_Vector_3 xDirection = xVillage.PickHeading() + Mireo_Vector_3{ 0, xVillage.Pick( -0.05f, 0.05f ), 0 };
        axRays.push_back( { xVillage.PickFreePlace() - Mireo_Vector_3{ 0, 1.6f, 0 }, xDirection.Normalised() } );
    }
    size_t uCast = 0, uHits = 0;
    Bench_Measure( "500 rays", RUNS, [&] {
        for ( int iRay = 0; iRay < RAYS; ++iRay )
            uHits += Mireo_LOS::TestStaticLOS( axRays[uCast++ % axRays.size()] ).m_bHitWorld;
    } );
    std::printf( "    %zu of %zu hit\n", uHits, uCast );
}

TEST( Bench, WorldBodies )
{
    Bench_Village xVillage;
    for ( int iCrate = 0; iCrate < 200; ++iCrate )
        xVillage.AddBlock( MIREO_DYNAMIC_BLOCK_STATIC, xVillage.PickFreePlace() );
    std::vector<std::pair<Mireo_Dynamic_Object*, Mireo_Vector_3>> axSoldiers;
    for ( int iSoldier = 0; iSoldier < 60; ++iSoldier )
        axSoldiers.emplace_back( &xVillage.AddSoldier( xVillage.PickFreePlace() ), xVillage.PickHeading() * 3 );

    Bench_Measure( "60 bodies, standing", 301, [&] { xVillage.Step(); } );
    Bench_Measure( "60 bodies, walking", 3001, [&] {
        for ( auto& [pxSoldier, xVelocity] : axSoldiers )
        {
            if ( xVillage.Pick( 0, 180 ) < 1 )
                xVelocity = xVillage.PickHeading() * 3;
            pxSoldier->SetDriveVelocity( xVelocity );
        }
        xVillage.Step();
    } );
}
