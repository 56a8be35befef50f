#pragma once

// Shell fire, thunder, a passing train. While it is active it plays one of its sounds after each random pause; triggering plays
// one at once. It "runs" for the length of that sound. Under a masking one that runs, soldiers miss what is quieter than a blast,
// but for a shot close by and a longer volley from one place.

#include "Entity/Tovak_ServerEntity_Event.h"

#include <array>

class Tovak_ServerEntity_Event_IntermittentSound : public Tovak_ServerEntity_Event
{
public:
    explicit Tovak_ServerEntity_Event_IntermittentSound( uint32_t uGuid, bool bActive = true );
    ~Tovak_ServerEntity_Event_IntermittentSound() override;

    static bool IsActive(); // any of them runs

    void Process() override;
    void Update() override; // the clients save nothing of it, so after a load it sounds again

    bool IsRunning() const { return m_bRunning; }

    std::array<int32_t, 4> m_aiSoundIDs = {}; // 0: none
    float m_fMinPause = 0.0f;                 // seconds
    float m_fMaxPause = 0.0f;
    float m_fLength = 0.0f; // seconds for which each runs
    float m_fRange = 0.0f;  // metres within which it masks
    bool m_bLoud = false;   // it is heard everywhere

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    bool WantsUpdate() const override { return m_bRunning; }
    bool Fire() override;

    static inline Mireo_HashedList<Tovak_ServerEntity_Event_IntermittentSound, 1> s_xSoundList;

private:
    int ChooseSound() const;

    float m_fSecondsLeft = 0.0f; // of the sound, or of the pause
    bool m_bRunning = false;
    bool m_bPausing = false;
};

class Tovak_ServerEntity_Event_MaskingSound : public Tovak_ServerEntity_Event_IntermittentSound
{
public:
    explicit Tovak_ServerEntity_Event_MaskingSound( uint32_t uGuid, bool bActive = true );

    static bool IsMasked( const Mireo_Vector_3& xPosition );
};
