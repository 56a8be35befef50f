#include "Core/Mireo_Assert.h"
#include "Core/Tovak_Windows.h"

int main( int iArguments, char** pszArguments )
{
    Mireo_AssertSetSilent( true );
    Tovak_Windows::SetStartupData( { pszArguments + 1, pszArguments + iArguments } );
    Tovak_Windows::ParseCommandLine();
    Tovak_Windows::Initialise();
    Tovak_Windows::MainLoop();
    Tovak_Windows::Shutdown();
    return 0;
}
