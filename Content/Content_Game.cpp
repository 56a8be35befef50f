/*
 * Runs a list of content jobs on several threads and gathers their failures into one list. Each
 * job gets the Content_Output at its own index, so no two threads touch the same one. The outputs
 * are read once the threads have ended, in the order of the jobs, so the order of their messages
 * doesn't depend on which thread was quicker.
 */
#include "Content_Game.h"

#include "Content_Output.h"
#include "Core/Mireo_Reports.h"

#include <atomic>
#include <thread>

static void Content_Game_RunSideBySide( std::span<const Content_Job> axJobs, std::span<Content_Output> axOutputs )
{
    std::atomic<size_t> uNextJob = 0;
    const auto fnWork = [&] {
        for ( size_t u = uNextJob++; u < axJobs.size(); u = uNextJob++ )
        {
            axJobs[u].m_pfnWrite( axOutputs[u] );
        }
    };
    // Declared after the counter and the lambda and so destroyed before them: the jthreads join
    // while both still exist.
    std::vector<std::jthread> axHelpers;
    // The calling thread works too: 8 cores and 3 jobs make 2 helpers, and an unknown core count,
    // given as 0, makes none.
    while ( axHelpers.size() + 1 < std::min<size_t>( std::thread::hardware_concurrency(), axJobs.size() ) )
    {
        axHelpers.emplace_back( fnWork );
    }
    fnWork();
}

std::vector<std::string> Content_WriteGame( std::span<const Content_Job> axJobs, const std::filesystem::path& xTextFolder,
                                            const std::filesystem::path& xGameFolder )
{
    const size_t uEarlierReports = Mireo_Reports::GetFailures().size();
    std::vector<Content_Output> axOutputs( axJobs.size(), Content_Output( xTextFolder, xGameFolder ) );
    Content_Game_RunSideBySide( axJobs, axOutputs );

    std::vector<std::string> axFailures;
    std::set<std::filesystem::path> axWritten;
    for ( size_t u = 0; u < axJobs.size(); ++u )
    {
        for ( const std::filesystem::path& xPath : axOutputs[u].GetWritten() )
        {
            // Each output holds a set, so a job that writes one name twice doesn't clash with
            // itself.
            if ( !axWritten.insert( xPath ).second )
            {
                axFailures.push_back( axJobs[u].m_szName + ( ": another job writes " + xPath.string() ) );
            }
        }
        for ( const std::string& xFailure : axOutputs[u].GetFailures() )
        {
            axFailures.push_back( axJobs[u].m_szName + ( ": " + xFailure ) );
        }
    }
    const std::vector<Mireo_Report> axReports = Mireo_Reports::GetFailures();
    for ( const Mireo_Report& xReport : std::span( axReports ).subspan( uEarlierReports ) )
    {
        axFailures.push_back( xReport.m_xMessage );
    }
    return axFailures;
}
