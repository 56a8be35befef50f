#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"
#include "Core/Tovak_Platform_Core.h"
#include "Core/Tovak_Windows.h"

int main( int iArguments, char** pszArguments )
{
    Mireo_AssertSetSilent( true );
    Tovak_Windows::SetStartupData( { pszArguments + 1, pszArguments + iArguments } );
    Tovak_Windows::ParseCommandLine();
    if ( !Mireo_Os::TakeUserFolder() )
        Tovak_Platform_Core::OnAlreadyRunning();
    Tovak_Windows::Initialise();
    Tovak_Windows::MainLoop();
    Tovak_Windows::Shutdown();
    return 0;
}
