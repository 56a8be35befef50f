#include "ChunkSystem/Tovak_Platform_Chunk_Profile.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"
#include "Core/Tovak_Platform_Core.h"
#include "Core/Tovak_Windows.h"

#include <cstdlib>

namespace
{
bool s_bRunning = false;

// When a user logs out, Xlib ends the program from within a frame. Static objects must not be destroyed then, for the world still
// uses them; but what is being saved is written to its end.
void OnExit()
{
    if ( !s_bRunning )
        return;
    Tovak_Platform_Chunk_Profile::FinishSaving();
    std::_Exit( EXIT_FAILURE );
}
}

int main( int iArguments, char** pszArguments )
{
    Mireo_AssertSetSilent( true );
    Tovak_Windows::SetStartupData( { pszArguments + 1, pszArguments + iArguments } );
    Tovak_Windows::ParseCommandLine();
    if ( !Mireo_Os::TakeUserFolder() )
        Tovak_Platform_Core::OnAlreadyRunning();
    Tovak_Windows::Initialise();
    s_bRunning = std::atexit( OnExit ) == 0;
    Tovak_Windows::MainLoop();
    s_bRunning = false;
    Tovak_Windows::Shutdown();
    return 0;
}
