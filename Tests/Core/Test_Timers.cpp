/*
 * Checks the frame timers, the network clock and the formatting of dates. Timers puts a Test_Clock
 * in charge of time, and RunFrames steps it by a chosen number of ticks per frame, after which the
 * getters of Mireo_Timers are compared with sums worked out by hand. TimeSystem tests change the
 * static formats of Mireo_Time_System, so its fixture keeps the earlier settings and puts them
 * back.
 */
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_Time_System.h"
#include "Core/Mireo_Timers.h"
#include "Support/Test_Clock.h"
#include "Support/Test_Support.h"

namespace
{
class Timers : public testing::Test
{
protected:
    // The member m_xClock is constructed before this body runs, so Initialise already reads the
    // test clock.
    Timers() { Mireo_Timers::Initialise(); }

    static void RunFrames( int iFrames, double dSecondsEach )
    {
        for ( int iFrame = 0; iFrame < iFrames; ++iFrame )
            Test_Clock::StepTicks( std::llround( dSecondsEach * Mireo_Os::COUNTER_FREQUENCY ) );
    }

    // All that the clock remembers.
    static void HearFromHost( float fHostTime )
    {
        for ( int iSample = 0; iSample < 30; ++iSample )
            Mireo_Timers::SetNetworkTime( fHostTime );
    }

private:
    Test_Clock m_xClock;
};

// The settings are saved when the fixture is constructed, ahead of the test body, and restored
// even if an assertion ends the test early.
class TimeSystem : public testing::Test
{
    void TearDown() override
    {
        Mireo_Time_System::s_eTimeFormat = m_eTimeFormat;
        Mireo_Time_System::s_eDateOrder = m_eDateOrder;
        Mireo_LocalisedText::Shutdown();
    }

    Mireo_TimeFormat m_eTimeFormat = Mireo_Time_System::s_eTimeFormat;
    Mireo_DateOrder m_eDateOrder = Mireo_Time_System::s_eDateOrder;
};

// Months and days count from 0, so 1 and 28 mean February 29th; 5 is Friday, with Sunday as 0.
constexpr Mireo_TimeAndDate LEAP_DAY = { 2008, 1, 28, 5, 13, 5, 59 };
}

TEST_F( Timers, AStallIsAShortFrameButCountsInFullOnTheClocks )
{
    RunFrames( 1, 5000.0 ); // more ticks than 32 bits hold
    EXPECT_FLOAT_EQ( Mireo_Timers::GetFrameTime(), 0.2f );
    EXPECT_FLOAT_EQ( Mireo_Timers::GetTotalGameTime(), 0.2f );
    // The 0.2 second frame counts as 5 frames a second, and 0.9 * 60 + 0.1 * 5 = 54.5.
    EXPECT_FLOAT_EQ( Mireo_Timers::GetAverageFrameRate(), 54.5f );
    EXPECT_EQ( Mireo_Timers::GetMSecsSinceStart(), 5000000 );
    EXPECT_FLOAT_EQ( Mireo_Timers::GetNetworkTime(), 5000.0f );

    // A frame of no length must not lead to a division by zero; the rate is then given as 60.
    RunFrames( 1, 0.0 );
    EXPECT_EQ( Mireo_Timers::GetFrameRate(), 60.0f );
    EXPECT_FLOAT_EQ( Mireo_Timers::GetPreviousFrameTime(), 0.2f );
}

TEST_F( Timers, NoClockDriftsAtAnyFrameRate )
{
    // The second frame is a fifth of a millisecond, so a clock that added whole milliseconds per
    // frame would stand still instead of reaching 40000.
    for ( const double dFrame : { 0.016667, 0.0002 } )
    {
        Mireo_Timers::Initialise();
        RunFrames( 200000, dFrame );
        EXPECT_NEAR( Mireo_Timers::GetMSecsSinceStart(), 200000 * dFrame * 1000, 1 );
        EXPECT_NEAR( Mireo_Timers::GetTotalGameTime(), 200000 * dFrame, 0.001 );
        EXPECT_NEAR( Mireo_Timers::GetNetworkTime(), 200000 * dFrame, 0.001 );
    }
}

TEST_F( Timers, APauseStopsOnlyGameTimeAndAResetEndsIt )
{
    RunFrames( 10, 0.02 );
    Mireo_Timers::SetTimeScale( 0.0f );
    RunFrames( 10, 0.02 );
    EXPECT_EQ( Mireo_Timers::GetGameFrameTime(), 0.0f );
    EXPECT_FLOAT_EQ( Mireo_Timers::GetTotalGameTime(), 0.2f );
    EXPECT_FLOAT_EQ( Mireo_Timers::GetTotalRealTime(), 0.4f );
    EXPECT_FLOAT_EQ( Mireo_Timers::GetNetworkTime(), 0.4f );

    Mireo_Timers::Reset();
    // Reset clears the game time and brings the time scale back to normal, but the frame counter
    // and the milliseconds run on: 10 + 10 + 1 frames of 20 ms make 420.
    RunFrames( 1, 0.02 );
    EXPECT_FLOAT_EQ( Mireo_Timers::GetTotalGameTime(), 0.02f );
    EXPECT_EQ( Mireo_Timers::GetFrameCounter(), 21 );
    EXPECT_EQ( Mireo_Timers::GetMSecsSinceStart(), 420 );
}

TEST_F( Timers, TheNetworkClockCatchesUpWithoutAJumpAndNeverRunsBackwards )
{
    for ( const auto& [fHostAhead, fTimeScale] : { std::pair( 0.5f, 1.0f ), { -0.5f, 1.0f }, { -0.5f, 4.0f } } )
    {
        Mireo_Timers::SetTimeScale( fTimeScale );
        Mireo_Timers::SetNetworkTime( 100.0f, true );
        HearFromHost( 100.0f + fHostAhead );
        EXPECT_EQ( Mireo_Timers::GetNetworkTime(), 100.0f );
        for ( int iFrame = 0; iFrame < 50; ++iFrame )
        {
            const float fBefore = Mireo_Timers::GetNetworkTime();
            RunFrames( 1, 0.02 );
            EXPECT_GT( Mireo_Timers::GetNetworkTime(), fBefore );
            // A frame of 0.02 may at most double while the clock catches up, with a little room
            // for rounding. At time scale 4 a clock run by game time would move 0.08 and fail
            // here.
            EXPECT_LE( Mireo_Timers::GetNetworkTime(), fBefore + 0.0403f );
        }
        EXPECT_NEAR( Mireo_Timers::GetNetworkTime(), 101.0f + fHostAhead, 0.0101f );
    }
}

TEST_F( Timers, HostTimesAreAgedAveragedAndChecked )
{
    Mireo_Timers::SetNetworkTime( 100.0f );
    RunFrames( 50, 0.02 );
    Mireo_Timers::SetNetworkTime( NAN );
    Mireo_Timers::SetNetworkTime( 101.15f );
    // The first host time has aged to 101 and agrees with the clock, so one difference of 0.15
    // among the thirty remembered averages 0.15 / 30 = 0.005. The sign is negative as the clock is
    // behind the host. A NAN taken into the average would have spoilt it.
    EXPECT_NEAR( Mireo_Timers::GetNetworkOffset(), -0.005f, 1e-5f );
    RunFrames( 50, 0.02 );
    EXPECT_FLOAT_EQ( Mireo_Timers::GetNetworkTime(), 102.0f ); // so little is left alone

    Mireo_Timers::ResetNetworkTime();
    // After ResetNetworkTime the next host time is taken at once, without a gradual approach.
    Mireo_Timers::SetNetworkTime( 7.0f );
    EXPECT_EQ( Mireo_Timers::GetNetworkTime(), 7.0f );
}

TEST_F( TimeSystem, DaysOfTheWeek )
{
    // Year, month, day and weekday, with months and days from 1 as on a calendar. 2000 is a leap
    // year and 2100 is not, so a plain rule of four years would miss by a day on the last one.
    const int aaiCases[][4] = {
        { 2004, 1, 1, 4 }, { 2003, 12, 31, 3 }, { 2008, 2, 29, 5 }, { 2000, 3, 1, 3 }, { 2100, 3, 1, 1 }
    };
    for ( const auto& [iYear, iMonth, iDay, iWeekday] : aaiCases )
    {
        Mireo_TimeAndDate xDate = {};
        xDate.m_usYear = iYear;
        xDate.m_ucMonth = iMonth - 1;
        xDate.m_ucDay = iDay - 1;
        EXPECT_EQ( Mireo_Time_System::GetDayOfWeek( xDate ), iWeekday ) << iYear;
    }

    const Mireo_TimeAndDate xNow = Mireo_Time_System::GetCurrentTimeAndDate();
    EXPECT_EQ( Mireo_Time_System::GetDayOfWeek( xNow ), xNow.m_ucWeekday );
}

TEST_F( TimeSystem, TheFormOfThisBuild )
{
    Mireo_LocalisedText::AllocateTable( 700 );
    Mireo_LocalisedText::AddText( 677, u"Friday" );
    EXPECT_EQ( std::u16string( Mireo_Time_System::GetTimeAndDateString( LEAP_DAY, MIREO_DATE_STYLE_DAY_NAME ) ),
               u"13:05 Friday 02/29/2008" );

    Mireo_Time_System::GetDateString( LEAP_DAY, Mireo_DateStyle{ 2 } );
    EXPECT_REPORT( "Unrecognised date string format" );
}

TEST_F( TimeSystem, OtherCustoms )
{
    const char16_t* const awszDates[] = { u"29/02/08", u"29/02/2008", u"02/29/08", u"02/29/2008", u"08/02/29", u"2008/02/29" };
    // The index is also the value of the enumeration, so awszDates must keep the order of
    // Mireo_DateOrder.
    for ( int iOrder = 0; iOrder < std::ssize( awszDates ); ++iOrder )
    {
        Mireo_Time_System::s_eDateOrder = Mireo_DateOrder{ iOrder };
        EXPECT_EQ( std::u16string( Mireo_Time_System::GetDateString( LEAP_DAY, MIREO_DATE_STYLE_NUMBERS ) ), awszDates[iOrder] );
    }

    Mireo_Time_System::s_eTimeFormat = MIREO_TIME_FORMAT_12_HOUR;
    // Midnight and noon both show as 12, and hours lose their leading zero while minutes keep it.
    for ( const auto& [iHour, wszExpected] :
          { std::pair( 0, u"12:05am" ), { 11, u"11:05am" }, { 12, u"12:05pm" }, { 13, u"1:05pm" } } )
    {
        Mireo_TimeAndDate xTime = LEAP_DAY;
        xTime.m_ucHour = iHour;
        EXPECT_EQ( std::u16string( Mireo_Time_System::GetTimeString( xTime ) ), wszExpected );
    }
}
