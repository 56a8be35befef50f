// Trouble with the disk. Only the home folder is written to: the program finds its files there before the game's.

#include "Driver/Driver.h"

#include "Core/Mireo_Os.h"

DRIVER_WORD( "cut file", "NAME BYTES", "the program finds only so many bytes of that game file from now on; -1 for all again" )
{
    const std::string xName = xArguments.Word();
    const int iBytes = xArguments.Int();
    Mireo_Os::DeleteFile( xName.c_str() );
    if ( iBytes < 0 )
        return;

    std::vector<unsigned char> aucFile;
    Mireo_Os::CreateFolder( std::filesystem::path( xName ).parent_path().c_str() );
    if ( !Mireo_Os::ReadFile( xName.c_str(), aucFile ) || iBytes > std::ssize( aucFile ) ||
         !Mireo_Os::WriteFile( xName.c_str(), aucFile.data(), iBytes ) )
        throw Driver_Failure( "that file can't be cut so" );
}

DRIVER_WORD( "block folder", "NAME", "puts a file of that name into the home folder, so that nothing can be written below it" )
{
    if ( !Mireo_Os::WriteFile( xArguments.Word().c_str(), "", 0 ) )
        throw Driver_Failure( "it is there already" );
}
