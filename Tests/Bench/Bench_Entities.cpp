#include "Bench/Bench.h"
#include "LoadAndSave/Mireo_LoadAndSave.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "Support/Test_EntityWorld.h"
#include "Support/Test_Support.h"

// Each crate moves, sends ten updates a second, and has a client half that takes them and is asked to draw.
TEST( Bench, FifteenHundredEntities )
{
    Test_EntityWorld xWorld;
    for ( int iCrate = 0; iCrate < 1500; ++iCrate )
        ( new Test_ServerCrate )->m_xVelocity.x = 1.0f;
    xWorld.RunFrames( 12 );

    Bench_Measure( "a frame of 1,500 pairs of halves", 600, [] {
        Test_EntityWorld::RunFrames( 1 );
        Mireo_Entity_System::RenderAll();
    } );
    Bench_Measure( "a slow frame, which updates them all", 100, [] { Test_EntityWorld::RunFrames( 1, 9 ); } );

    Mireo_SaveBlock xSave;
    Bench_Measure( "saving them", 50, [&] {
        xSave.Reset();
        EXPECT_TRUE( Mireo_LoadAndSave::SaveEntities( xSave ) );
    } );
    Bench_Measure( "loading them", 50, [&] { EXPECT_TRUE( Mireo_LoadAndSave::LoadEntities( xSave.GetBytes() ) ); } );
}
