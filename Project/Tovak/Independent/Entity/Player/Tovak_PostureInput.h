#pragma once

// One key for three postures: a tap changes between standing and crouching, a hold lies down, and either gets up from lying.
// The body may refuse (there is no room to rise), so between presses the wish falls back to what the body does.

#include "Entity/Player/Tovak_Player_Types.h"

class Tovak_PostureInput
{
public:
    void Set( TovakPosture ePosture );          // forgets a key that is down
    void Wait() { m_fSecondsSinceSync = 0.0f; } // before Update, while the body can't follow yet: the wish stands
    void Update( bool bPressed, bool bHeld, TovakPosture eBodyPosture, float fSeconds );

    TovakPosture Get() const { return m_ePosture; }
    float GetSecondsSinceChange() const { return m_fStateSeconds; }

private:
    TovakPosture m_ePosture = TovakPosture_Standing;
    bool m_bKeyDown = false;
    float m_fStateSeconds = 0.0f; // since the key went down, or since the last change
    float m_fSecondsSinceSync = 0.0f;
};
