// Which frames stall, and what for.

#include "Driver/Driver.h"

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"

#include <chrono>
#include <fstream>

namespace
{
// Tells apart, for the main thread, the time it worked and the time it waited for something other
// than a processor. Now takes two running totals, and the observer subtracts those of its previous
// call, which it keeps in its own captures.
struct FrameTimes // in milliseconds
{
    double m_dWork = 0;
    double m_dOwnClock = 0; // by the clock, but for the time in which other programs had the processors

    static FrameTimes Now()
    {
        double dWork = 0, dWithoutProcessor = 0; // nanoseconds
        // Linux gives the time on a processor first, then the time spent queueing for one. If the
        // file can't be opened, both stay 0.
        std::ifstream( "/proc/thread-self/schedstat" ) >> dWork >> dWithoutProcessor;
        const std::chrono::nanoseconds xClock = std::chrono::steady_clock::now().time_since_epoch();
        return { dWork * 1e-6, ( double( xClock.count() ) - dWithoutProcessor ) * 1e-6 };
    }
};
}

DRIVER_WORD( "watch frames", "MS",
             "from now on prints each frame in which the main thread works and waits longer than that, and its menus. Its waits "
             "for a processor don't count, so this says something on a busy machine too; best after `draw 0`" )
{
    Driver::SetFrameObserver( [dLimit = xArguments.Float(), xBefore = FrameTimes(), iMenu = 0]( bool bAfter ) mutable {
        const FrameTimes xNow = FrameTimes::Now();
        const double dWork = xNow.m_dWork - xBefore.m_dWork;
        // If 50 ms went by, 10 of them queueing and 25 working, the own clock moved by 40 and the
        // wait is 15.
        const double dWait = xNow.m_dOwnClock - xBefore.m_dOwnClock - dWork;
        if ( bAfter && dWork + dWait > dLimit )
            Driver::Print( "slow frame %lld, menu %d to %d: worked %.0f ms, waited %.0f ms", Driver::GetFrameCount(), iMenu,
                           int( Tovak_Menu_System::GetCurrentMenuId() ), dWork, dWait );
        iMenu = Tovak_Menu_System::GetCurrentMenuId();
        // Taken over at every call, printed or not, so a difference never spans more than one
        // step.
        xBefore = xNow;
    } );
}
