#pragma once

// Turns the two lean keys into a smooth value from -1 (fully left) to 1 (fully right). The local player keeps one for his view,
// and his server half one that follows his commands.

class Tovak_Lean_State
{
public:
    void Clear() { *this = {}; }
    void SetFromFlags( bool bLeaning, bool bLeft, bool bRight ); // from a saved game: all the way, or not at all

    void Update( bool bLeft, bool bRight, float fSeconds ); // left wins

    float GetValue() const { return m_fValue; }
    bool IsLeaning() const { return IsLeft() || IsRight(); }
    bool IsLeft() const { return m_fValue < -UPRIGHT; }
    bool IsRight() const { return m_fValue > UPRIGHT; }
    bool IsInTransition() const { return IsLeaning() && m_fValue > -FULLY_OUT && m_fValue < FULLY_OUT; }
    bool IsLeftHeld() const { return m_bLeftHeld; }
    bool IsRightHeld() const { return m_bRightHeld; }

private:
    static constexpr float UPRIGHT = 0.0001f;
    static constexpr float FULLY_OUT = 0.9999f;

    float m_fValue = 0.0f;
    bool m_bLeftHeld = false;
    bool m_bRightHeld = false;
};
