/*
 * Times each run by the steady clock and reports the middle one of the sorted times, so that a few
 * slow runs do not sway the result.
 */
#include "Bench/Bench.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <vector>

double Bench_Measure( const char* szWhat, int iRuns, const std::function<void()>& fnWork )
{
    // There must be at least one run, as the median is read from the list.
    std::vector<double> adMilliseconds( iRuns );
    for ( double& dMilliseconds : adMilliseconds )
    {
        const auto xStart = std::chrono::steady_clock::now();
        fnWork();
        dMilliseconds = std::chrono::duration<double, std::milli>( std::chrono::steady_clock::now() - xStart ).count();
    }
    // An even number of runs has no middle: of 10, the sixth shortest is taken.
    std::ranges::sort( adMilliseconds );
    std::printf( "%-64s %10.3f ms\n", szWhat, adMilliseconds[iRuns / 2] );
    return adMilliseconds[iRuns / 2];
}
