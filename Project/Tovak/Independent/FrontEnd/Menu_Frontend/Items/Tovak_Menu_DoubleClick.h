#pragma once

// Tells the second click of a pair from a first.

#include "Core/Mireo_Timers.h"

#include <optional>

class Tovak_Menu_DoubleClick
{
public:
    static constexpr float SECONDS = 0.3f;

    // True for a second click on the same thing in time. One on another thing counts for nothing until the time is up.
    bool Click( int iWhat = 0 )
    {
        const float fNow = Mireo_Timers::GetTotalRealTime();
        if ( !m_xFirstTime || fNow < *m_xFirstTime || fNow - *m_xFirstTime >= SECONDS )
        {
            m_xFirstTime = fNow;
            m_iFirst = iWhat;
            return false;
        }
        if ( iWhat != m_iFirst )
            return false;
        m_xFirstTime.reset();
        return true;
    }

private:
    std::optional<float> m_xFirstTime;
    int m_iFirst = 0;
};
