#pragma once

// Time as the AI keeps it: by the game clock, for a soldier may sleep through any number of frames.

#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Timers.h"

// A new one is over.
class Tovak_AI_Timer
{
public:
    void Start( float fSeconds ) { m_fEnd = Mireo_Timers::GetTotalGameTime() + fSeconds; }
    bool IsOver() const { return Mireo_Timers::GetTotalGameTime() >= m_fEnd; }
    float GetSecondsLeft() const { return std::max( m_fEnd - Mireo_Timers::GetTotalGameTime(), 0.0f ); }

    void Fields( Mireo_RecordCursor& xRecord )
    {
        float fSecondsLeft = GetSecondsLeft();
        xRecord.Field( fSecondsLeft );
        if ( xRecord.IsReading() )
            Start( fSecondsLeft );
    }

private:
    float m_fEnd = -Mireo_Maths::LargeFloat;
};

// A new one has run for ever.
class Tovak_AI_Stopwatch
{
public:
    void Restart() { m_fStart = Mireo_Timers::GetTotalGameTime(); }
    float GetSeconds() const { return Mireo_Timers::GetTotalGameTime() - m_fStart; }

private:
    float m_fStart = -Mireo_Maths::LargeFloat;
};

// Something dear that may be done only so often in a frame.
class Tovak_AI_FrameBudget
{
public:
    explicit constexpr Tovak_AI_FrameBudget( int iPerFrame ) : m_iPerFrame( iPerFrame ) {}

    bool Take()
    {
        if ( m_iFrame != Mireo_Timers::GetFrameCounter() )
            m_iLeft = m_iPerFrame;
        m_iFrame = Mireo_Timers::GetFrameCounter();
        return m_iLeft-- > 0;
    }

private:
    int m_iPerFrame;
    int m_iLeft = 0;
    int m_iFrame = -1;
};
