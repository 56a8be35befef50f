/*
 * Turns the command line into a list of jobs, runs them and prints what failed. Without --only the
 * whole table runs. A wrong argument count or a list that doesn't match leaves no jobs, which
 * leads to the usage text and exit code 2; failures while writing give 1.
 */
#include "Content_Game.h"
#include "Core/Mireo_Assert.h"

#include <algorithm>
#include <cstdio>

static constexpr int CONTENT_EXIT_FAILED = 1, CONTENT_EXIT_USAGE = 2;

// The jobs that a list such as "font,texts" names; none if it holds another word.
static std::vector<Content_Job> Content_Main_ChooseJobs( const std::string& xList )
{
    std::vector<Content_Job> axChosen;
    for ( const Content_Job& xJob : Content_GetJobs() )
    {
        // With commas at both ends only whole words match: "sky" isn't found in "nightsky".
        if ( ( ',' + xList + ',' ).find( ',' + std::string( xJob.m_szName ) + ',' ) != std::string::npos )
        {
            axChosen.push_back( xJob );
        }
    }
    // A list has one word more than it has commas, so "font,texts" needs 2 jobs. A repeated word
    // gives none: "font,font" finds 1 job for 2 words.
    return std::ssize( axChosen ) == std::ranges::count( xList, ',' ) + 1 ? axChosen : std::vector<Content_Job>();
}

static void Content_Main_PrintUsage()
{
    std::fputs( "usage: vantar-content TEXT-FOLDER GAME-FOLDER [--only JOB,JOB...]\njobs:", stderr );
    for ( const Content_Job& xJob : Content_GetJobs() )
    {
        std::fprintf( stderr, " %s", xJob.m_szName );
    }
    std::fputc( '\n', stderr );
}

int main( int iArguments, char** pszArguments )
{
    std::vector<Content_Job> axJobs;
    if ( iArguments == 3 )
    {
        axJobs.assign( Content_GetJobs().begin(), Content_GetJobs().end() );
    }
    else if ( iArguments == 5 && std::string_view( pszArguments[3] ) == "--only" )
    {
        axJobs = Content_Main_ChooseJobs( pszArguments[4] );
    }
    if ( axJobs.empty() )
    {
        Content_Main_PrintUsage();
        return CONTENT_EXIT_USAGE;
    }

    Mireo_AssertSetSilent( true );
    const std::vector<std::string> axFailures = Content_WriteGame( axJobs, pszArguments[1], pszArguments[2] );
    for ( const std::string& xFailure : axFailures )
    {
        std::fprintf( stderr, "vantar-content: %s\n", xFailure.c_str() );
    }
    return axFailures.empty() ? 0 : CONTENT_EXIT_FAILED;
}
