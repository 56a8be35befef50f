// The entry of every test program.

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Reports.h"
#include "Support/Test_Support.h"

#include <cstdlib>

namespace
{
// A report that the test did not ask for fails it.
class Test_ReportWatcher : public testing::EmptyTestEventListener
{
    void OnTestStart( const testing::TestInfo& ) override { Mireo_Reports::Clear(); }
    void OnTestEnd( const testing::TestInfo& ) override { EXPECT_NO_REPORTS(); }
};
}

int main( int iArguments, char** pszArguments )
{
    setenv( "SDL_VIDEODRIVER", "offscreen", 0 );
    setenv( "SDL_AUDIODRIVER", "dummy", 0 );
    Mireo_AssertSetSilent( true );

    testing::InitGoogleMock( &iArguments, pszArguments );
    testing::UnitTest::GetInstance()->listeners().Append( new Test_ReportWatcher );
    return RUN_ALL_TESTS();
}
