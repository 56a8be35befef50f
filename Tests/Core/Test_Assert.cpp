#include "Core/Mireo_Assert.h"
#include "Support/Test_Support.h"

TEST( Assert, APlaceReportsOnceButKeepsGuarding )
{
    int iRefused = 0;
    for ( int iValue : { 1, -1, -2, 3 } )
        iRefused += !MIREO_VERIFY( iValue > 0, "%d is not positive", iValue );

    EXPECT_EQ( iRefused, 2 );
    EXPECT_THAT( Test_TakeReports(), testing::ElementsAre( "-1 is not positive (iValue > 0)" ) );
}

TEST( Assert, AMessageWithoutArgumentsIsNoFormat )
{
    MIREO_FAIL( "100%s" );
    EXPECT_REPORT( "100%s" );
}
