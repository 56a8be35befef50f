#pragma once

// One thing that an actor has seen, heard or been told.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

class Mireo_RecordCursor;

// Stored in records.
enum Tovak_AI_RecordKind : int32_t
{
    TOVAK_AI_RECORD_NONE,
    TOVAK_AI_RECORD_ATTACKER,       // an enemy who has just killed a comrade close by
    TOVAK_AI_RECORD_HEARD_SHOT,     // or anything as alarming
    TOVAK_AI_RECORD_HEARD_MOVEMENT, // or a voice
    TOVAK_AI_RECORD_PROJECTILE,     // the GUID is the projectile's
    TOVAK_AI_RECORD_CORPSE,
    TOVAK_AI_RECORD_NOISE,      // of no known source, or a glimpse
    TOVAK_AI_RECORD_ENEMY_LOST, // where and when he was last seen
    TOVAK_AI_RECORD_HINT,       // from a comrade, or of the captor whom he has escaped
    TOVAK_AI_RECORD_ENEMY_SEEN,
    TOVAK_AI_RECORD_LINE_OF_FIRE, // a bullet's: how far along it the shooter is, is a guess
    TOVAK_AI_NUM_RECORD_KINDS
};

struct Tovak_AI_MemoryRecord
{
    static constexpr uint32_t FLAG_VALID = 0x1;
    static constexpr uint32_t FLAG_HIDDEN = 0x2;    // the last look did not find the enemy
    static constexpr uint32_t FLAG_HEAD_ONLY = 0x4; // the last look that did saw only the head
    static constexpr uint32_t FLAG_FAINT = 0x8;     // it saw no more than that something is there in the dark

    static Tovak_AI_MemoryRecord Now( uint32_t uGuid, const Mireo_Vector_3& xPosition, Tovak_AI_RecordKind eKind );

    void Reset() { *this = {}; }
    void Fields( Mireo_RecordCursor& xRecord ); // its age is stored, not its time

    bool IsValid() const { return m_uFlags & FLAG_VALID; }
    bool IsEnemyInSight() const { return IsValid() && m_eKind == TOVAK_AI_RECORD_ENEMY_SEEN; }
    bool IsEnemyInView() const { return IsEnemyInSight() && !( m_uFlags & FLAG_HIDDEN ); } // this very moment
    float GetAge() const;                                                                  // seconds
    float GetSecondsSinceMadeOut() const;

    uint32_t m_uGuid = MIREO_GUID_UNREGISTERED;
    float m_fTime = 0.0f; // on the game clock
    Tovak_AI_RecordKind m_eKind = TOVAK_AI_RECORD_NONE;
    uint32_t m_uFlags = 0;
    Mireo_Vector_3 m_xPosition = {};                 // on the ground, where it was then
    float m_fTimeMadeOut = -Mireo_Maths::LargeFloat; // when he was last seen more than faintly; not stored
};

using Tovak_AI_SenseRecord = Tovak_AI_MemoryRecord;
