#pragma once

// A property of a client half. Updates may arrive out of order, so it ignores a value that is older than the last it took.

template <class T> class Tovak_TimeStamped
{
public:
    bool Set( const T& xValue, float fTime ) // false: too old
    {
        if ( fTime < m_fTime )
            return false;
        m_xValue = xValue;
        m_fTime = fTime;
        return true;
    }

    const T& Get() const { return m_xValue; }

private:
    T m_xValue = {};
    float m_fTime = 0.0f; // seconds of the network clock
};
