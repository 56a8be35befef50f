#include "Support/Test_Program.h"

#include <csignal>
#include <cstdio>
#include <filesystem>

#include <sys/prctl.h>
#include <unistd.h>

pid_t Test_StartProgram( const std::string& xName, std::vector<std::string> axArguments, const std::function<void()>& fnPrepare )
{
    axArguments.insert( axArguments.begin(), std::filesystem::read_symlink( "/proc/self/exe" ).parent_path() / xName );
    std::vector<char*> aszArguments;
    for ( std::string& xArgument : axArguments )
        aszArguments.push_back( xArgument.data() );
    aszArguments.push_back( nullptr );

    std::fflush( nullptr ); // or the new process would print it, too
    const pid_t iProcess = fork();
    if ( iProcess == 0 )
    {
        prctl( PR_SET_PDEATHSIG, SIGKILL );
        fnPrepare();
        execv( aszArguments[0], aszArguments.data() );
        std::perror( aszArguments[0] );
        _exit( 127 );
    }
    return iProcess;
}
