/*
 * Measures frames with a tick counter and keeps the clocks that follow from them. Update reads the
 * counter once and gives the same real seconds to UpdateFrameTimes and then to UpdateNetworkTime;
 * the getters only hand out the results. SetNetworkTime takes in samples of the host's time, and
 * later updates work off the difference little by little. What a level starts afresh lies in
 * s_xClocks, while the tick sum and the frame counter lie outside it and survive Reset. Initialise
 * or Reset has to come before the first Update, to give it a counter value to measure from.
 */
#include "Core/Mireo_Timers.h"

#include "Core/Mireo_Os.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>

namespace
{
constexpr float TIMERS_USUAL_FRAME_RATE = 60.0f;
constexpr float TIMERS_LOWEST_FRAME_RATE = 5.0f;
constexpr long long TIMERS_TICKS_PER_MSEC = Mireo_Os::COUNTER_FREQUENCY / 1000;

// Smaller differences cause no steering, so the clock doesn't chase the jitter of the samples.
constexpr double NETWORK_CLOCK_TOLERANCE = 0.01;   // seconds that are left alone
constexpr double NETWORK_CLOCK_MOST_SLOWER = 0.99; // of a frame
constexpr double NETWORK_CLOCK_MOST_FASTER = 1.01;

// The last few values.
template <class T, size_t uCOUNT> struct Mireo_TimerHistory
{
    // Filling every place makes the mean usable before uCOUNT values have come in.
    constexpr explicit Mireo_TimerHistory( T xAll ) { m_axValues.fill( xAll ); }

    void Add( T xValue )
    {
        // The newest value takes the place of the oldest; the mean doesn't care about their order.
        m_axValues[m_uOldest] = xValue;
        m_uOldest = ( m_uOldest + 1 ) % uCOUNT;
    }
    T GetMean() const { return std::accumulate( m_axValues.begin(), m_axValues.end(), T{} ) / uCOUNT; }

    std::array<T, uCOUNT> m_axValues = {};
    size_t m_uOldest = 0;
};

// Sums are doubles: floats would be seconds off after an hour.
struct Mireo_LevelClocks
{
    float m_fFrameRate = TIMERS_USUAL_FRAME_RATE;
    float m_fFrameTime = 1.0f / TIMERS_USUAL_FRAME_RATE;
    float m_fPreviousFrameTime = 1.0f / TIMERS_USUAL_FRAME_RATE;
    float m_fGameFrameTime = 0.0f;
    double m_dTotalRealTime = 0.0;
    double m_dTotalGameTime = 0.0;
    Mireo_TimerHistory<float, 10> m_xFrameRates{ TIMERS_USUAL_FRAME_RATE };

    double m_dNetworkTime = 0.0;
    // Above 0 the local clock is ahead of the host, below 0 behind it.
    double m_dNetworkOffset = 0.0;
    Mireo_TimerHistory<double, 30> m_xHostTimes{ 0.0 }; // each aged to the present
    bool m_bNetworkTimeValid = false;
};

constinit Mireo_LevelClocks s_xClocks;
long long s_llLastCounter = 0;
long long s_llTicksSinceStart = 0;
// Unsigned, so that it wraps round instead of overflowing.
unsigned int s_uFrameCounter = 0;

void UpdateFrameTimes( double dRealSeconds, float fTimeScale )
{
    // Two readings on the same tick would divide by zero, so they count as a usual frame.
    const float fMeasuredRate = dRealSeconds > 0.0 ? static_cast<float>( 1.0 / dRealSeconds ) : TIMERS_USUAL_FRAME_RATE;
    // A stall of 0.5 seconds measures as a rate of 2, is raised to 5, and so moves the game by 0.2
    // seconds. The totals below add those 0.2 as well.
    s_xClocks.m_fFrameRate = std::max( fMeasuredRate, TIMERS_LOWEST_FRAME_RATE );
    s_xClocks.m_xFrameRates.Add( s_xClocks.m_fFrameRate );

    // Has to come before the new frame time overwrites the old one.
    s_xClocks.m_fPreviousFrameTime = s_xClocks.m_fFrameTime;
    s_xClocks.m_fFrameTime = 1.0f / s_xClocks.m_fFrameRate;
    s_xClocks.m_fGameFrameTime = fTimeScale * s_xClocks.m_fFrameTime;
    s_xClocks.m_dTotalRealTime += s_xClocks.m_fFrameTime;
    s_xClocks.m_dTotalGameTime += s_xClocks.m_fGameFrameTime;
}

// The seconds that the network clock gains in this frame; below 0 it loses them.
double GetNetworkCorrection( double dRealSeconds )
{
    const double dOffset = s_xClocks.m_dNetworkOffset;
    const double dGameSeconds = s_xClocks.m_fGameFrameTime;
    // The clock has already gained dRealSeconds, and may lose at most 99% of it, or it could run
    // backwards; the game time alone won't do as a limit, since a time scale above 1 makes it
    // larger. At 60 frames a second an offset of 0.5 shrinks by 0.0165 in a frame.
    if ( dOffset > NETWORK_CLOCK_TOLERANCE )
        return -std::min( dOffset, std::min( dGameSeconds, dRealSeconds ) * NETWORK_CLOCK_MOST_SLOWER );
    // Behind the host it gains up to 1.01 game frames on top of the real time, and so runs about
    // twice as fast at normal scale. While the game is paused there is no correction either way.
    if ( dOffset < -NETWORK_CLOCK_TOLERANCE )
        return std::min( -dOffset, dGameSeconds * NETWORK_CLOCK_MOST_FASTER );
    return 0.0;
}

void UpdateNetworkTime( double dRealSeconds )
{
    s_xClocks.m_dNetworkTime += dRealSeconds;
    if ( !s_xClocks.m_bNetworkTimeValid )
        return;

    // The samples grow at the pace of the clock, so old and new ones can be averaged as if all had
    // been taken now.
    for ( double& dHostTime : s_xClocks.m_xHostTimes.m_axValues )
        dHostTime += dRealSeconds;
    const double dCorrection = GetNetworkCorrection( dRealSeconds );
    // Offset and clock move by the same amount, so the offset stays true until the next sample
    // works it out again.
    s_xClocks.m_dNetworkOffset += dCorrection;
    s_xClocks.m_dNetworkTime += dCorrection;
}
}

void Mireo_Timers::Initialise()
{
    s_uFrameCounter = 0;
    s_llTicksSinceStart = 0;
    Reset();
}

void Mireo_Timers::Reset()
{
    // A fresh reading keeps the time since the last Update, such as loading, out of the next
    // frame.
    s_llLastCounter = Mireo_Os::s_pfnGetCounter();
    // This also makes the network time invalid, so the next sample sets it outright.
    s_xClocks = {};
    s_fTimeScale = 1.0f;
}

void Mireo_Timers::Update()
{
    const long long llCounter = Mireo_Os::s_pfnGetCounter();
    // A counter that steps back counts as no time at all.
    const long long llTicks = std::max( llCounter - s_llLastCounter, 0LL );
    s_llLastCounter = llCounter;
    s_llTicksSinceStart += llTicks;
    ++s_uFrameCounter;

    const double dRealSeconds = static_cast<double>( llTicks ) / Mireo_Os::COUNTER_FREQUENCY;
    UpdateFrameTimes( dRealSeconds, s_fTimeScale );
    UpdateNetworkTime( dRealSeconds ); // last: its correction goes by this frame's game time
}

float Mireo_Timers::GetFrameRate()
{
    return s_xClocks.m_fFrameRate;
}

float Mireo_Timers::GetAverageFrameRate()
{
    return s_xClocks.m_xFrameRates.GetMean();
}

float Mireo_Timers::GetFrameTime()
{
    return s_xClocks.m_fFrameTime;
}

float Mireo_Timers::GetPreviousFrameTime()
{
    return s_xClocks.m_fPreviousFrameTime;
}

float Mireo_Timers::GetGameFrameTime()
{
    return s_xClocks.m_fGameFrameTime;
}

float Mireo_Timers::GetTotalRealTime()
{
    return static_cast<float>( s_xClocks.m_dTotalRealTime );
}

float Mireo_Timers::GetTotalGameTime()
{
    return static_cast<float>( s_xClocks.m_dTotalGameTime );
}

int Mireo_Timers::GetFrameCounter()
{
    return static_cast<int>( s_uFrameCounter );
}

int Mireo_Timers::GetMSecsSinceStart()
{
    // Half a millisecond is added to round to the nearest: 1.5 gives 2.
    return static_cast<int>( ( s_llTicksSinceStart + TIMERS_TICKS_PER_MSEC / 2 ) / TIMERS_TICKS_PER_MSEC );
}

float Mireo_Timers::GetNetworkTime()
{
    return static_cast<float>( s_xClocks.m_dNetworkTime );
}

float Mireo_Timers::GetNetworkOffset()
{
    return static_cast<float>( s_xClocks.m_dNetworkOffset );
}

bool Mireo_Timers::IsNetworkTimeValid()
{
    return s_xClocks.m_bNetworkTimeValid;
}

void Mireo_Timers::SetNetworkTime( float fHostTime, bool bForce )
{
    if ( !std::isfinite( fHostTime ) ) // it comes from a peer, and would spoil the clock for good
        return;

    if ( bForce || !s_xClocks.m_bNetworkTimeValid )
    {
        // With all places filled the mean is this sample at once, and nothing from before the jump
        // pulls at it.
        s_xClocks.m_xHostTimes.m_axValues.fill( fHostTime );
        s_xClocks.m_dNetworkTime = fHostTime;
        s_xClocks.m_dNetworkOffset = 0.0;
        s_xClocks.m_bNetworkTimeValid = true;
    }
    else
    {
        s_xClocks.m_xHostTimes.Add( fHostTime );
        // A mean of 30 softens outliers: one sample that is 0.3 seconds off moves the offset by
        // 0.01.
        s_xClocks.m_dNetworkOffset = s_xClocks.m_dNetworkTime - s_xClocks.m_xHostTimes.GetMean();
    }
}

void Mireo_Timers::ResetNetworkTime()
{
    // The clock itself runs on from where it is; it just isn't steered any more.
    s_xClocks.m_bNetworkTimeValid = false;
}
