#pragma once

// Picks a target for one server player among the actors in a cone before him. It keeps up to 20 candidates, and spends at most
// one ray a frame on them: in turn on the chosen one, and on the one that has waited longest among those that might be better.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

#include <array>
#include <span>

class Mireo_RecordCursor;
class Tovak_ServerEntity_Actor;

class Tovak_Auto_Targeting_System
{
public:
    static constexpr int MAX_CANDIDATES = 20;

    Tovak_Auto_Targeting_System( const Tovak_ServerEntity_Actor& xPlayer, float fHoldTime, float fCone, float fRange,
                                 bool bHostileOnly );
    void Fields( Mireo_RecordCursor& xRecord ); // only a version: it finds its targets anew

    void Update( const Mireo_Vector_3& xAxis, bool bSuspended ); // once a frame, with the unit axis of the cone

    // While he cycles the choice is locked: it stays, even when a better one comes.
    void StartCycling();
    void CycleNext();
    void StopCycling() { m_bLocked = false; }

    uint32_t GetTarget() const { return m_uCurrent; }
    bool IsLocked() const { return m_bLocked; }

    bool m_bOn = true;
    float m_fHoldTime; // seconds for which a new choice stays at least
    float m_fCone;     // half its angle, in radians
    float m_fRange;

private:
    struct Candidate
    {
        uint32_t m_uGuid = MIREO_GUID_UNREGISTERED;
        float m_fCosine = 0.0f; // of its angle from the axis
        float m_fAge = 0.0f;    // seconds since it was last known whether it can be seen
        bool m_bSeen = false;
        bool m_bVisited = false; // in this round of cycling
    };

    std::span<Candidate> GetCandidates() { return std::span( m_axCandidates ).first( m_uCount ); }
    Candidate* Find( uint32_t uGuid );
    Candidate* FindBestSeen( bool bUnvisitedOnly );

    bool IsValidTarget( const Tovak_ServerEntity_Actor* pxActor ) const;
    bool Measure( Candidate& xCandidate, const Tovak_ServerEntity_Actor* pxActor, const Mireo_Vector_3& xEye ) const;
    bool CheckVisibility( Candidate& xCandidate, int& iStage ) const;
    void Refresh( const Mireo_Vector_3& xEye, float fSeconds );
    void Gather( const Mireo_Vector_3& xEye );
    void UpdateCurrent();
    void UpdateSecond();

    const Tovak_ServerEntity_Actor& m_xPlayer;
    const bool m_bHostileOnly;

    std::array<Candidate, MAX_CANDIDATES> m_axCandidates;
    size_t m_uCount = 0;
    Mireo_Vector_3 m_xAxis = {};
    uint32_t m_uCurrent = MIREO_GUID_UNREGISTERED; // both are GUIDs of candidates
    uint32_t m_uSecond = MIREO_GUID_UNREGISTERED;
    int m_iCurrentStage = 0;
    int m_iSecondStage = 0;
    float m_fHoldTimer = 0.0f;
    bool m_bLocked = false;
    bool m_bCurrentsTurn = false;
};
