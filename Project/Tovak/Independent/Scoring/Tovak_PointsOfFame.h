#pragma once

// One player's list of the events that have earned him points of fame. Tovak_Score_System owns them: the server's list takes the
// events, and a client's is a copy. A list begins with the three bonuses, whose points change as the mission goes on. When it is
// full further events are reported and earn nothing.

#include "Core/Mireo_Types.h"
#include "Weapons/Tovak_Item_Type.h"

#include <array>
#include <optional>
#include <span>

class Mireo_RecordCursor;
class Tovak_ServerEntity_BadGuy;
class Tovak_ServerEntity_PhysicalObject;

// They reach files and peers.
enum Tovak_Fame_Event : int32_t
{
    TOVAK_FAME_TWO_WITH_ONE_SHOT,
    TOVAK_FAME_THREE_WITH_ONE_SHOT,
    TOVAK_FAME_FOUR_WITH_ONE_SHOT,
    TOVAK_FAME_SILENT_KILL,
    TOVAK_FAME_LONG_SHOT,
    TOVAK_FAME_SECOND_LONG_SHOT,
    TOVAK_FAME_LONG_SHOTS_IN_A_ROW,
    TOVAK_FAME_REMARKABLE_SHOT,
    TOVAK_FAME_MOVING_TARGET,
    TOVAK_FAME_HEALTH_BONUS,
    TOVAK_FAME_ACCURACY_BONUS,
    TOVAK_FAME_LONGEST_SHOT,
    TOVAK_FAME_TRAP,
    TOVAK_NUMBER_OF_FAME_EVENTS
};

struct Tovak_PointOfFameEvent
{
    Tovak_Fame_Event m_eType = TOVAK_FAME_TWO_WITH_ONE_SHOT;
    int32_t m_iMessage = 0; // a Tovak_Console_Type
    int32_t m_iPoints = 0;
};

// A hit on an actor, as the damage system reports it.
struct Tovak_Fame_Hit
{
    Tovak_Item_Type m_eWeapon = TOVAK_ITEM_NULL;
    uint32_t m_uTarget = MIREO_GUID_UNREGISTERED;
    bool m_bScoped = false; // only such shots count for accuracy and most awards
    bool m_bHeadShot = false;
    bool m_bExplosiveHit = false; // it has set off something that the target carried
};

class Tovak_PointsOfFame
{
public:
    static constexpr int MAX_EVENTS = 100;
    static constexpr int FREE_SAVES = 6; // of a mission; each further one costs points

    static const Mireo_UnicodeChar* GetEventName( int eEvent );
    static int GetBasePoints( int eEvent );            // negative for an event whose points are worked out each time
    static int GetDifficultyPoints();                  // what base points are multiplied by in the running game; 0 with cheats
    static int GetDifficultyPoints( int iDifficulty ); // a valid one, at its preset
    static Tovak_Fame_Event GetEventInDisplayOrder( int iPosition );

    // ---- Life. It needs a game mode. ----

    explicit Tovak_PointsOfFame( bool bServer );
    void Reset(); // all but the owner
    void SetOwner( uint32_t uPlayer ) { m_uOwner = uPlayer; }

    // Points are stored up to 32,767 an event. A chunk that is refused changes nothing, and fails the cursor.
    int GetChunkSize() const;
    void WriteChunk( Mireo_RecordCursor& xRecord ) const;
    bool ReadChunk( Mireo_RecordCursor& xRecord );
    void Fields( Mireo_RecordCursor& xRecord ); // whichever of the two the cursor is for

    // ---- Frame and events, for the server's lists ----

    void Update();

    bool ScoreKill( const Tovak_Fame_Hit& xHit ); // after the health has fallen; true when the shot is worth watching
    void TakeDamage( float fAmount );
    void ApplySavePenalty();
    void AddEvent( Tovak_Fame_Event eType, int iMessage, int iPoints );

    // ---- Questions ----

    uint32_t GetOwner() const { return m_uOwner; }
    std::span<const Tovak_PointOfFameEvent> GetEvents() const { return { m_axEvents.data(), size_t( m_iNumberOfEvents ) }; }
    int GetEventCount( int eEvent ) const;
    int GetTotalForEvent( int eEvent ) const;
    int GetTotal() const;

private:
    static constexpr int MAX_TARGETS_A_FRAME = 16;

    bool ChunkFields( Mireo_RecordCursor& xRecord );
    void Award( Tovak_Fame_Event eType );
    void NoteTarget( uint32_t uTarget );
    bool ScoreSoldier( const Tovak_Fame_Hit& xHit, const Tovak_ServerEntity_BadGuy& xSoldier, float fDistance );
    bool ScoreScopedKill( const Tovak_Fame_Hit& xHit, const Tovak_ServerEntity_PhysicalObject& xTarget, float fDistance );
    void SetBonus( Tovak_Fame_Event eType, int iPoints );
    void RefreshAccuracyBonus();
    void Announce( int iMessage, uint32_t uValue = 0 ) const;

    std::array<Tovak_PointOfFameEvent, MAX_EVENTS> m_axEvents;
    int32_t m_iNumberOfEvents = 0;
    uint32_t m_uOwner = MIREO_GUID_UNREGISTERED;
    bool m_bServer;

    float m_fStreakTime = 0.0f; // seconds left for the next long shot
    int32_t m_iStreak = 0;
    int32_t m_iShots = 0; // scoped hits, and those of them that killed
    int32_t m_iKills = 0;
    float m_fDamageTaken = 0.0f;

    std::array<uint32_t, MAX_TARGETS_A_FRAME> m_auTargetsThisFrame = {};
    int m_iTargetsThisFrame = 0;
    std::optional<float> m_fLongestShotToAnnounce; // distances
    std::optional<float> m_fRemarkableShotToAnnounce;
};
