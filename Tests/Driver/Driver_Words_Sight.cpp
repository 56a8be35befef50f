// What it costs to look through the running mission.

#include "Driver/Driver.h"

#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Los/Tovak_LOS.h"

#include <chrono>
#include <random>

// Measures how long Tovak_LOS takes to test rays between soldiers of the running mission. Each
// frame gathers the soldiers anew, makes all rays and only then starts the clock, so neither the
// frame nor the making of rays is in the result. The frame times are sorted at the end for the
// median and the longest.
DRIVER_WORD( "bench rays", "N", "times N rays in each of a hundred frames, from one soldier's eyes to the chest of another" )
{
    constexpr int FRAMES = 100;
    // Negative y is up.
    constexpr Mireo_Vector_3 EYES = { 0, -1.6f, 0 }, CHEST = { 0, -1.3f, 0 };
    // At least one ray, or the share of hits would divide by zero.
    std::vector<Mireo_LOS_InputData> axRays( std::max( xArguments.Int(), 1 ) );
    // The same seed gives the same sequence of numbers.
    std::mt19937 xRandom( Driver::GetSeed() );

    std::vector<double> adMilliseconds;
    size_t uSoldiers = 0, uHits = 0;
    for ( int iFrame = 0; iFrame < FRAMES; ++iFrame )
    {
        Driver::Frame();
        std::vector<const Tovak_ServerEntity_BadGuy*> apxSoldiers;
        Tovak_ServerEntity_BadGuy::s_xBadGuyList.ForEach( [&]( auto& xSoldier ) { apxSoldiers.push_back( &xSoldier ); } );
        uSoldiers = apxSoldiers.size();
        if ( uSoldiers < 2 )
            throw Driver_Failure( "there are no two soldiers" );

        // New ones in every frame, or the processor would learn their branches.
        for ( Mireo_LOS_InputData& xRay : axRays )
        {
            // The second part adds 1 to n - 1, so nobody looks at himself: of 5 soldiers, number 3
            // with a remainder of 2 looks at (3 + 1 + 2) % 5 = 1.
            const size_t uFrom = xRandom() % uSoldiers, uTo = ( uFrom + 1 + xRandom() % ( uSoldiers - 1 ) ) % uSoldiers;
            const Mireo_Vector_3 xEyes = apxSoldiers[uFrom]->GetPosition() + EYES;
            const Mireo_Vector_3 xWay = apxSoldiers[uTo]->GetPosition() + CHEST - xEyes;
            // One unit longer than the way, so that the ray doesn't end just at the chest.
            xRay = { xEyes, xWay.Normalised(), apxSoldiers[uFrom]->GetGuid(), xWay.Magnitude() + 1 };
        }
        const auto xStart = std::chrono::steady_clock::now();
        for ( const Mireo_LOS_InputData& xRay : axRays )
            uHits += Tovak_LOS::TestWorldAndEntities( xRay, 0, false ).m_uHitEntity != 0;
        adMilliseconds.push_back(
            std::chrono::duration<double, std::milli>( std::chrono::steady_clock::now() - xStart ).count() );
    }

    std::ranges::sort( adMilliseconds );
    Driver::Print( "%zu rays among %zu soldiers: median %.2f ms, longest %.2f; %zu of 100 hit somebody", axRays.size(), uSoldiers,
                   adMilliseconds[FRAMES / 2], adMilliseconds.back(), uHits * 100 / ( FRAMES * axRays.size() ) );
}
