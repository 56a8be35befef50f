#include "Bench/Bench.h"
#include "LoadAndSave/Mireo_LoadAndSave.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "Network/Mireo_NetMsg_System.h"
#include "Support/Test_Barrel.h"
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

// A host's work for a level's worth of objects, of which forty move; and a client's for what the host then sends.
TEST( Bench, FifteenHundredReplicatedObjects )
{
    static std::vector<uint8_t> s_aucPackage;
    Test_EntityWorld xWorld( Test_EntityWorld::HOST );
    const Test_Barrels xBarrels;
    for ( int iBarrel = 0; iBarrel < 1500; ++iBarrel )
        new Test_ServerBarrel( {}, { iBarrel < 40 ? 1.0f : 0.0f, 0, 0 } );
    xWorld.RunFrames( 1200 );

    Bench_Measure( "a host's frame with 1,500 objects", 600, [] { Test_EntityWorld::RunFrames( 1 ); } );

    Mireo_Network::s_pfnObserveMessage = []( const Mireo_Message* pxMessage ) {
        if ( pxMessage->GetMsgID() == MIREO_MSG_UPDATE_PACKAGE )
            s_aucPackage.assign( pxMessage->GetBytes().begin(), pxMessage->GetBytes().end() );
    };
    xWorld.RunFrames( 6 );
    Mireo_Network::s_pfnObserveMessage = nullptr;
    Bench_Measure( "applying a package", 600, [] { Mireo_NetMsg_System::ProcessPacketOnClient( s_aucPackage, 0.0f ); } );
}
