#pragma once

// A heart whose rate follows a target: slowly upwards, and downwards the faster the lower its owner lies. Each beat is followed
// by a softer second one. Rates are beats a minute.

#include "Entity/Player/Tovak_Player_Types.h"

class Mireo_RecordCursor;

class Tovak_HeartRate
{
public:
    static constexpr float RESTING_RATE = 60.0f;
    static constexpr float SECOND_BEAT_RATIO = 0.3f; // of the time between two beats

    Tovak_HeartRate( float fRate, float fSecondBeatRatio, float fResponseSeconds );
    void Fields( Mireo_RecordCursor& xRecord ); // an unknown version fails the cursor

    void SetRate( float fRate, float fSecondBeatRatio ); // the next beat comes when it was due
    void SetRiseTime( float fSeconds );                  // both at least 1
    void SetFallTime( float fSeconds );
    void SetTarget( float fRate ) { m_fTargetRate = fRate; }

    void Update( TovakPosture ePosture, float fSeconds );

    float GetRate() const { return m_fRate; }
    bool HasBeaten() const { return m_bBeat; } // in the last Update
    bool HasBeatenAgain() const { return m_bSecondBeat; }

    static float GetMaxBreathHoldTime(); // seconds, by the difficulty

private:
    bool m_bBeat = false;
    bool m_bSecondBeat = false;
    float m_fSecondBeatRatio;
    float m_fTimeToBeat;
    float m_fTimeToSecondBeat;
    float m_fRiseTime;
    float m_fFallTime;
    float m_fTargetRate;
    float m_fRate;
};
