#pragma once

// The bar of the loading screens.

class Mireo_ProgressBar
{
public:
    bool SetPercentage( float fPercentageComplete ); // 0 .. 1; true when the bar has moved enough to be drawn again
    float GetPercentage() const { return m_fPercentageComplete; }
    void Render();

private:
    float m_fPercentageComplete = 0.0f;
};
