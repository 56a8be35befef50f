#pragma once

// One player's statistics of a mission: shots, hits, kills, and the mission's clock. Tovak_Score_System owns them: the server's
// record takes the events of a local game, and a client's is a copy. Network games count in Tovak_MP_Stats.

#include "Animation/Tovak_Human_Bones.h"
#include "Core/Mireo_Types.h"
#include "Game/Tovak_Game_Types.h"
#include "Weapons/Tovak_Item_Type.h"

#include <array>

class Mireo_RecordCursor;
class Tovak_ServerEntity_PhysicalObject;
struct Tovak_ImpactData;

class Tovak_Stats
{
public:
    // In the order of the chunk.
    enum Counter : int
    {
        SHOTS,
        HITS, // of guns, on people
        KILLS,
        SILENT_KILLS, // with the knife or the silenced pistol
        TIMES_HIT,
        HEAD_HITS,
        TORSO_HITS,
        ARM_HITS,
        LEG_HITS,
        DEATHS,
        SCORE,
        DOGTAGS,
        NUMBER_OF_COUNTERS
    };
    static constexpr int NOT_A_PLAYER = TOVAK_MAX_CLIENTS; // follows the client slots in the tables of kills and deaths

    // ---- Life ----

    explicit Tovak_Stats( bool bServer = false ) : m_bServer( bServer ) {}
    void Reset(); // all but the owner
    void SetOwner( uint32_t uPlayer ) { m_uOwner = uPlayer; }

    // All counters but the shots are stored in 16 bits, the streak not at all. A chunk that is refused changes nothing, and fails
    // the cursor.
    int GetChunkSize() const;
    void WriteChunk( Mireo_RecordCursor& xRecord ) const;
    bool ReadChunk( Mireo_RecordCursor& xRecord );
    void Fields( Mireo_RecordCursor& xRecord ); // whichever of the two the cursor is for

    // ---- The clock: whole seconds of the game time ----

    void StartMissionTimer();
    void StopMissionTimer();
    bool IsMissionTimerRunning() const;
    uint32_t GetMissionTime() const;

    // ---- Events, for the server's records ----

    void CountShot( Tovak_Item_Type eItem );
    bool RegisterHit( Tovak_Item_Type eItem, uint32_t uTarget, Tovak_Body_Region eRegion, bool bScoring ); // true: a kill
    void ScoreHit( const Tovak_ImpactData& xImpact, uint32_t uTarget, Tovak_Body_Region eRegion );
    void TakeHit( uint32_t uAttacker ); // after the health has fallen
    void DogtagTaken( const Tovak_ServerEntity_PhysicalObject& xObject );
    void AddScore( int iPoints ) { m_aiCounters[SCORE] += iPoints; }
    void AddAssassinationScore( int iPoints );

    // ---- Questions ----

    uint32_t GetOwner() const { return m_uOwner; }
    int Get( Counter eCounter ) const { return m_aiCounters[eCounter]; }
    Tovak_Item_Type GetItemWithMostKills() const; // the first of equals
    float GetAccuracy() const { return GetShareOfShots( HITS ); }
    float GetKillRatio() const { return GetShareOfShots( KILLS ); }

private:
    using PerPlayer = std::array<int32_t, NOT_A_PLAYER + 1>;

    bool ChunkFields( Mireo_RecordCursor& xRecord );
    void ItemFields( Mireo_RecordCursor& xRecord, uint32_t uVersion );
    void PlayerFields( Mireo_RecordCursor& xRecord );
    void CountGunHit( Tovak_Body_Region eRegion );
    float GetShareOfShots( Counter eCounter ) const; // 0 to 1

    std::array<int32_t, NUMBER_OF_COUNTERS> m_aiCounters = {};
    int32_t m_iStreak = 0; // scoring kills since the last death
    uint32_t m_uClock = 0;
    std::array<int32_t, TOVAK_NUMBER_OF_ITEM_TYPES> m_aiKillsByItem = {};
    PerPlayer m_aiKillsOf = {};
    PerPlayer m_aiDeathsBy = {};
    uint32_t m_uOwner = MIREO_GUID_UNREGISTERED;
    bool m_bServer;
};
