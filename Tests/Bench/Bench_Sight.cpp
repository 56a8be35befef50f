#include "Animation/Tovak_AnimStates.h"
#include "Bench/Bench.h"
#include "Core/Mireo_LOS.h"
#include "Los/Tovak_LOS.h"
#include "Support/Test_PeopledVillage.h"
#include "Village/Content_Village.h"

#include <random>

// The sample village with 60 posed soldiers and 300 crates.
TEST( Bench, SightInTheVillage )
{
    const Test_PeopledVillage xVillage;
    std::mt19937 xRandom( 1 );
    const auto Pick = [&]( float fLeast, float fMost ) { return std::uniform_real_distribution( fLeast, fMost )( xRandom ); };
    const auto PickGround = [&] {
        for ( ;; )
        {
            const Mireo_LOS_InputData xDown = { CONTENT_VILLAGE_MIDDLE + Mireo_Vector_3{ Pick( -55, 55 ), -20, Pick( -55, 55 ) },
                                                { 0, 1, 0 } };
            const Mireo_Vector_3 xPlace = xDown.GetPointAt( Mireo_LOS::TestStaticLOS( xDown ).m_fDistanceToIntersection );
            if ( std::abs( xPlace.y ) < 2 )
                return xPlace;
        }
    };

    std::vector<Test_Target*> apxSoldiers;
    for ( int iSoldier = 0; iSoldier < 60; ++iSoldier )
        apxSoldiers.push_back( &xVillage.AddSoldier( PickGround(), Pick( 0, Mireo_Maths::Deg360 ), TOVAK_ANIM_STAND_MACH_REST ) );
    for ( int iCrate = 0; iCrate < 300; ++iCrate )
        Test_Target::Add( MireoEntityClass_StaticObject, PickGround(), { -0.4f, 0.4f, -0.8f, 0, -0.4f, 0.4f } );
    Tovak_Space_Partitioning_ObjectMap::Update();

    // From anywhere at some soldier's chest; new ones in every run, or the processor would learn their branches.
    constexpr int RUNS = 101, RAYS = 500;
    std::vector<Mireo_LOS_InputData> axRays;
    for ( int iRay = 0; iRay < ( RUNS + 1 ) * RAYS; ++iRay )
    {
        const Mireo_Vector_3 xEye = PickGround() - Mireo_Vector_3{ 0, 1.6f, 0 };
        const Mireo_Vector_3 xWay = apxSoldiers[iRay % 60]->GetPosition() - Mireo_Vector_3{ 0, 1.3f, 0 } - xEye;
        axRays.push_back( { xEye, xWay.Normalised(), MIREO_GUID_UNREGISTERED, xWay.Magnitude() + 1 } );
    }
    const auto Measure = [&]( const char* szWhat, auto&& fnHitsObject ) {
        size_t uCast = 0, uHits = 0;
        uint64_t uAllocations = 0;
        Bench_Measure( szWhat, RUNS, [&] {
            uAllocations -= Test_CountAllocations();
            for ( int iRay = 0; iRay < RAYS; ++iRay )
                uHits += fnHitsObject( axRays[uCast++ % axRays.size()] );
            uAllocations += Test_CountAllocations();
        } );
        std::printf( "    %zu of %zu hit an object; %lu allocations\n", uHits, uCast, uAllocations );
    };
    const auto Look = []( const Mireo_LOS_InputData& xRay, bool bBlockersOnly ) {
        return Tovak_LOS::TestWorldAndEntities( xRay, 0, bBlockersOnly ).m_uHitEntity != 0;
    };
    Measure( "500 rays, the level alone", []( const auto& xRay ) { return Mireo_LOS::TestStaticLOS( xRay ).m_uHitEntity != 0; } );
    Measure( "500 rays, blockers only", [&]( const auto& xRay ) { return Look( xRay, true ); } );
    Measure( "500 rays, everything", [&]( const auto& xRay ) { return Look( xRay, false ); } );
    Measure( "500 rays, everything, turned aside and unlimited", [&]( const auto& xRay ) {
        return Look( { xRay.m_xStart, { xRay.m_xDirection.z, xRay.m_xDirection.y, -xRay.m_xDirection.x } }, false );
    } );
    Measure( "500 bullets, unlimited", []( const auto& xRay ) {
        Tovak_LOS::BulletLOSTest( { xRay.m_xStart, xRay.m_xDirection }, false, false, MIREO_GUID_UNREGISTERED );
        return Tovak_LOS::s_axBulletHit[0].m_uEntity > MIREO_GUID_UNREGISTERED;
    } );
    Tovak_LOS::s_bUsePartition = false;
    Measure( "500 rays, everything, without the map", [&]( const auto& xRay ) { return Look( xRay, false ); } );
    Tovak_LOS::s_bUsePartition = true;

    Bench_Measure( "move 60 running soldiers, and update the map", 1001, [&] {
        for ( Test_Target* const pxSoldier : apxSoldiers )
            pxSoldier->MoveTo( pxSoldier->GetPosition() + Mireo_Vector_3{ Pick( -0.1f, 0.1f ), 0, Pick( -0.1f, 0.1f ) } );
        Tovak_Space_Partitioning_ObjectMap::Update();
    } );
}
