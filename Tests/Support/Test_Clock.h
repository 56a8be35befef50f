#pragma once

// While one lives, the engine's clock moves only when a test says so. Those that live at a time share it.

#include "Core/Mireo_Os.h"
#include "Core/Mireo_Timers.h"

#include <utility>

class Test_Clock
{
public:
    Test_Clock() : m_pfnOuterCounter( std::exchange( Mireo_Os::s_pfnGetCounter, [] { return s_llTicks; } ) )
    {
        Mireo_Timers::Reset();
    }
    ~Test_Clock()
    {
        Mireo_Os::s_pfnGetCounter = m_pfnOuterCounter;
        Mireo_Timers::Reset();
    }
    Test_Clock( const Test_Clock& ) = delete;
    Test_Clock& operator=( const Test_Clock& ) = delete;

    // The next frame begins, so much later. Rounded up, so that three frames of a thirtieth are not just short of a tenth.
    static void Step( int iFramesPerSecond )
    {
        StepTicks( ( Mireo_Os::COUNTER_FREQUENCY + iFramesPerSecond - 1 ) / iFramesPerSecond );
    }
    static void StepTicks( long long llTicks )
    {
        s_llTicks += llTicks;
        Mireo_Timers::Update();
    }

private:
    static inline long long s_llTicks = 0;
    long long ( *m_pfnOuterCounter )();
};
