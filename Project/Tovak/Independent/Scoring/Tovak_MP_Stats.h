#pragma once

// One player's statistics of a network game. Tovak_Score_System owns them: the server's record takes the events, and a client's
// is a copy, which reports any attempt to change it.

#include "Core/Mireo_Types.h"

#include <array>

class Mireo_RecordCursor;
class Tovak_ServerEntity_PhysicalObject;
struct Tovak_ImpactData;

// What earns points besides kills. They reach peers.
enum Tovak_MP_Event : int32_t
{
    TOVAK_MP_EVENT_ON_PATROL,
    TOVAK_MP_EVENT_CLOSE_GUARD,
    TOVAK_MP_EVENT_ASSASSIN_KILLED,
    TOVAK_MP_EVENT_TEAM_KILLED_ASSASSIN,
    TOVAK_MP_EVENT_BODYGUARD_KILLED,
    TOVAK_MP_EVENT_TARGET_KILLED,
    TOVAK_MP_EVENT_TEAM_KILLED_TARGET,
    TOVAK_MP_EVENT_DOGTAG,
    TOVAK_MP_EVENT_TEAM_TOOK_DOGTAG,
    TOVAK_MP_EVENT_ESCAPE,
    TOVAK_MP_EVENT_TARGET_SURVIVED,
    TOVAK_NUMBER_OF_MP_EVENTS
};

class Tovak_MP_Stats
{
public:
    static const Mireo_UnicodeChar* GetEventName( int eEvent );
    static bool IsAssassinEvent( int eEvent ); // dog tags belong to both sides
    static bool IsBodyguardEvent( int eEvent );

    // ---- Life ----

    explicit Tovak_MP_Stats( bool bServer = false ) : m_bServer( bServer ) {}
    void Reset(); // all but the owner
    void SetOwner( uint32_t uPlayer ) { m_uOwner = uPlayer; }
    void Add( const Tovak_MP_Stats& xOther ); // all but the streak
    void Fields( Mireo_RecordCursor& xRecord );

    // ---- Events ----

    void AddHits( int eEvent, int iPoints );
    bool RegisterKill( uint32_t uTarget, bool bScoring );               // false when he is no dead player
    void ScoreHit( const Tovak_ImpactData& xImpact, uint32_t uTarget ); // from the damage system: a hit by the owner
    void TakeHit();                                                     // and one on him, after the health has fallen
    void DogtagTaken( const Tovak_ServerEntity_PhysicalObject& xObject );

    // ---- Questions ----

    uint32_t GetOwner() const { return m_uOwner; }
    int GetScore() const { return m_iScore; }
    int GetKills() const { return m_iKills; }
    int GetDeaths() const { return m_iDeaths; }
    int GetEventTotal( Tovak_MP_Event eEvent ) const { return m_aiEventTotals[eEvent]; }
    int GetEventCount( Tovak_MP_Event eEvent ) const { return m_aiEventCounts[eEvent]; }
    int GetAssassinationScore() const; // that of the events alone

private:
    int32_t m_iScore = 0;
    int32_t m_iKills = 0;
    int32_t m_iDeaths = 0;
    int32_t m_iDogtags = 0;
    int32_t m_iStreak = 0; // scoring kills since the last death
    uint32_t m_uOwner = MIREO_GUID_UNREGISTERED;
    std::array<int32_t, TOVAK_NUMBER_OF_MP_EVENTS> m_aiEventTotals = {};
    std::array<int32_t, TOVAK_NUMBER_OF_MP_EVENTS> m_aiEventCounts = {};
    bool m_bServer;
};
