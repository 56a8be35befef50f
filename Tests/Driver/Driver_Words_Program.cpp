// Time, the program's state, pictures and measurements.

#include "Driver/Driver.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Reports.h"
#include "Core/Tovak_Core.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Support/Test_Allocations.h"
#include "Support/Test_Picture.h"

#include <chrono>
#include <fstream>
#include <malloc.h>
#include <unistd.h>
#include <utility>

namespace
{
struct Driver_Counter
{
    const char* m_szName;
    std::function<double()> m_fnRead;
};

// Since it was last asked. Unlike the frame's time, it says something on a busy machine too.
double TakeThreadMilliseconds()
{
    static double s_dBefore = 0;
    timespec xNow;
    clock_gettime( CLOCK_THREAD_CPUTIME_ID, &xNow );
    const double dNow = 1e3 * double( xNow.tv_sec ) + 1e-6 * double( xNow.tv_nsec );
    return dNow - std::exchange( s_dBefore, dNow );
}

std::vector<Driver_Counter>& GetCounters()
{
    static std::vector<Driver_Counter> s_axCounters = { { "draw calls", Mireo_PlatformRender::GetNumberOfDrawCalls },
                                                        { "triangles", Mireo_PlatformRender::GetNumberOfTrianglesDrawn },
                                                        { "ms of the main thread's own work", TakeThreadMilliseconds } };
    return s_axCounters;
}

void PrintTimes( const char* szWhat, std::vector<double>& adMilliseconds )
{
    std::ranges::sort( adMilliseconds );
    const size_t uCount = adMilliseconds.size();
    Driver::Print( "%s: median %.2f ms, 95%% %.2f ms, longest %.2f ms", szWhat, adMilliseconds[uCount / 2],
                   adMilliseconds[uCount * 95 / 100], adMilliseconds.back() );
}

void Measure( const std::function<void()>& fnRun )
{
    std::vector<double> adUpdate, adDrawing, adWhole, adSums( GetCounters().size() );
    std::chrono::steady_clock::time_point xStart;
    uint64_t uAllocationsBefore = 0, uAllocations = 0;
    int iFramesThatAllocate = 0;
    Driver::SetFrameObserver( [&]( bool bAfter ) {
        if ( !bAfter )
        {
            for ( const Driver_Counter& xCounter : GetCounters() )
                xCounter.m_fnRead(); // those that count since they were last read start afresh
            uAllocationsBefore = Test_CountAllocations();
            xStart = std::chrono::steady_clock::now();
            return;
        }
        const double dWhole = std::chrono::duration<double, std::milli>( std::chrono::steady_clock::now() - xStart ).count();
        uAllocations += Test_CountAllocations() - uAllocationsBefore;
        iFramesThatAllocate += Test_CountAllocations() != uAllocationsBefore;
        adWhole.push_back( dWhole );
        adDrawing.push_back( Driver::GetDrawingMilliseconds() );
        adUpdate.push_back( dWhole - adDrawing.back() );
        for ( size_t u = 0; u < adSums.size(); ++u )
            adSums[u] += GetCounters()[u].m_fnRead();
    } );
    const std::shared_ptr<void> pxStopWatching( nullptr, []( void* ) { Driver::SetFrameObserver( nullptr ); } );
    fnRun();
    if ( adWhole.empty() )
        throw Driver_Failure( "at least one frame" );

    PrintTimes( "update", adUpdate );
    PrintTimes( "drawing", adDrawing );
    PrintTimes( "frame", adWhole );
    for ( size_t u = 0; u < adSums.size(); ++u )
        Driver::Print( "%s: %.1f a frame", GetCounters()[u].m_szName, adSums[u] / double( adWhole.size() ) );
    Driver::Print( "allocations: %llu in all, in %d of %zu frames", static_cast<unsigned long long>( uAllocations ),
                   iFramesThatAllocate, adWhole.size() );
}
}

bool Driver::AddCounter( const char* szName, std::function<double()> fnRead )
{
    GetCounters().push_back( { szName, std::move( fnRead ) } );
    return true;
}

DRIVER_WORD( "frames", "N", "runs so many frames" )
{
    for ( int iLeft = xArguments.Int(); iLeft > 0; --iLeft )
        Driver::Frame();
}

DRIVER_WORD( "until state", "N FRAMES", "runs until the core is in this state" )
{
    const int iState = xArguments.Int();
    Driver::RunUntil( xArguments.Int(), [iState] { return Tovak_Core::GetState() == iState; } );
}

DRIVER_WORD( "until end", "FRAMES", "runs until the main loop has ended" )
{
    Driver::RunUntil( xArguments.Int(), Driver::HasEnded );
}

DRIVER_WORD( "print state", "", "the state of the core" )
{
    Driver::Print( "state %d", Tovak_Core::GetState() );
}

DRIVER_WORD( "print reports", "", "the checks that have failed" )
{
    const std::vector<Mireo_Report> axFailures = Mireo_Reports::GetFailures();
    Driver::Print( "reports: %zu", axFailures.size() );
    for ( const Mireo_Report& xReport : axFailures )
        Driver::Print( "  %s (%s:%d)", xReport.m_xMessage.c_str(), xReport.m_szFile, xReport.m_iLine );
}

DRIVER_WORD( "take report", "TEXT", "fails unless exactly one check has failed, with this in its message; then forgets it" )
{
    const std::string xText = xArguments.Rest();
    const std::vector<Mireo_Report> axFailures = Mireo_Reports::GetFailures();
    if ( axFailures.size() != 1 || axFailures[0].m_xMessage.find( xText ) == std::string::npos )
        throw Driver_Failure( "that is not the only report" );
    Mireo_Reports::Clear();
}

DRIVER_WORD( "take reports", "TEXT", "the same for a failure that several checks report: one of them must have this text" )
{
    const std::string xText = xArguments.Rest();
    if ( std::ranges::none_of( Mireo_Reports::GetFailures(),
                               [&]( const Mireo_Report& xReport ) { return xReport.m_xMessage.find( xText ) != xText.npos; } ) )
        throw Driver_Failure( "that was not reported" );
    Mireo_Reports::Clear();
}

DRIVER_WORD( "print memory", "", "the memory that the process holds" )
{
    long lPages = 0, lResidentPages = 0;
    std::ifstream( "/proc/self/statm" ) >> lPages >> lResidentPages;
    const struct mallinfo2 xHeap = mallinfo2();
    Driver::Print( "memory: %.1f MB, allocated %.2f MB",
                   static_cast<double>( lResidentPages * sysconf( _SC_PAGESIZE ) ) / ( 1 << 20 ),
                   static_cast<double>( xHeap.uordblks + xHeap.hblkhd ) / ( 1 << 20 ) );
}

DRIVER_WORD( "shot", "NAME", "writes what the player sees to NAME.png in the out folder" )
{
    const std::filesystem::path xPath = Driver::GetOutFolder() / ( xArguments.Word() + ".png" );
    if ( !Driver::TakePicture().SavePng( xPath ) )
        throw Driver_Failure( "can't write " + xPath.string() );
}

DRIVER_WORD( "print screen", "", "whether what the player sees is black or lit, and its mean brightness from 0 to 255" )
{
    const Test_Picture xPicture = Driver::TakePicture();
    double dSum = 0;
    for ( const uint32_t uPixel : xPicture.m_auPixels )
        dSum += ( uPixel >> 16 & 0xFF ) + ( uPixel >> 8 & 0xFF ) + ( uPixel & 0xFF );
    const double dMean = dSum / 3 / static_cast<double>( xPicture.m_auPixels.size() );
    Driver::Print( "screen: %s, %.1f", dMean < 2 ? "black" : "lit", dMean );
}

DRIVER_WORD( "bench", "N", "runs so many frames as fast as they go, and prints their times and what they did" )
{
    Measure( [iFrames = xArguments.Int()] {
        for ( int iFrame = 0; iFrame < iFrames; ++iFrame )
            Driver::Frame();
    } );
}

DRIVER_WORD( "measure", "", "as `bench`, for the frames of the lines up to `end`" )
{
    Measure( [axLines = Driver::ReadBlock()] { Driver::RunBlock( axLines ); } );
}
