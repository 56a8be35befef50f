#pragma once

// The AI of one actor, who owns it. Everybody has memory, vision and hearing; a soldier has the rest of his parts in a
// Tovak_AI_Mind. The parts are reached through it, and reach each other and the owner through it. Server only.
//
// A soldier's frame: UpdateMood, BeforeWeaponUpdate and his weapons; then, if he is awake, Investigate, UpdateWeaponSelection,
// UpdateFidget, Update and UpdateSenses; last either Tovak_AI_Movement::Update while he moves, or his state and
// Tovak_AI_Movement::Step. So a state does not run while he moves: what he is to do on the way is the business of the move's
// callbacks.

#include "Ai/Tovak_AI_Clock.h"
#include "Ai/Tovak_AI_MemoryRecord.h"

#include <memory>

class Tovak_AI_Cover;
class Tovak_AI_Hearing;
class Tovak_AI_Memory;
class Tovak_AI_Mind;
class Tovak_AI_Movement;
class Tovak_AI_Vision;
class Tovak_AI_WeaponSelection;
class Tovak_ServerEntity_Actor;

class Tovak_AI_System
{
public:
    enum Kind
    {
        VEHICLE,
        ON_FOOT // the owner is a soldier or a civilian
    };

    static inline bool s_bStopAll = false;   // no soldier is updated at all
    static inline bool s_bShowNames = false; // debug names are kept

    // ---- Life ----

    explicit Tovak_AI_System( uint32_t uOwnerGuid, Kind eKind = VEHICLE ); // the owner is in the list of actors already
    Tovak_AI_System( const Tovak_AI_System& ) = delete;
    Tovak_AI_System& operator=( const Tovak_AI_System& ) = delete;
    virtual ~Tovak_AI_System();

    // Its part of the actor's record. A part of another version is reported and stepped over.
    void Fields( Mireo_RecordCursor& xRecord );

    // ---- Frame ----

    void UpdateMood();
    void BeforeWeaponUpdate(); // tells the weapon system where the muzzle is, and where it points
    bool Investigate();        // answers the memory's current record; true when that has started a move
    void UpdateWeaponSelection();
    void UpdateFidget();
    void Update();
    virtual void UpdateSenses(); // along the owner's aim; a vehicle may call it once for each weapon
    void UpdateIdle();           // the state of an idle soldier: his patrol, or his post

    // ---- Events ----

    virtual void ResetMemory();
    void SetTargetRecord( const Tovak_AI_MemoryRecord& xRecord ) { m_xTarget = xRecord; }
    void SetThreatDirection( const Mireo_Vector_3& xDirection );        // from him towards it
    void NoteLineOfFire( const Mireo_Vector_3& xTowardsShooter );       // all that one bullet tells of who has fired it
    void NoteFireOn( const Tovak_AI_System& xComrade );                 // a soldier's, who shows or tells where it came from
    void SetDebugName( const char* szName ) { m_szDebugName = szName; } // a literal

    // ---- Questions ----

    static int GetDifficulty(); // 0 to 3; -1 while no game mode is set

    template <class T> static T ByDifficulty( const T ( &aValues )[4] )
    {
        const int iDifficulty = GetDifficulty();
        return aValues[iDifficulty >= 0 && iDifficulty < 4 ? iDifficulty : USUAL_DIFFICULTY];
    }

    Tovak_ServerEntity_Actor& GetOwner() const { return m_xOwner; }
    bool IsEnemy( const Tovak_ServerEntity_Actor& xActor ) const;   // and still able to fight
    bool IsComrade( const Tovak_ServerEntity_Actor& xActor ) const; // another of his side, in whatever state

    // The one whom his team has ordered him to fight, else the enemy in sight, else MIREO_GUID_UNREGISTERED.
    uint32_t GetTargetGuid() const;
    const Tovak_AI_MemoryRecord& GetTargetRecord() const { return m_xTarget; } // lasts for a while when he is out of sight

    bool IsFriendInLineOfFire( const Mireo_Vector_3& xMuzzle, uint32_t uTargetGuid ) const;
    bool IsMoving() const;
    bool IsSqueezing() const;        // past a comrade: meanwhile his body is not to collide with others
    bool WantsNoHitReaction() const; // a hit is not to make him limp
    const Mireo_Vector_3& GetThreatDirection() const { return m_xThreatDirection; }
    float GetThreatAge() const { return m_xSinceThreat.GetSeconds(); }
    const char* GetDebugName() const { return m_szDebugName; }

    Tovak_AI_Memory* GetMemory() const { return m_pxMemory.get(); } // never null
    Tovak_AI_Vision* GetVision() const { return m_pxVision.get(); } // never null

    // Null for a vehicle.
    Tovak_AI_Mind* GetMind() const { return m_pxMind.get(); }
    Tovak_AI_Movement* GetMovement() const;
    Tovak_AI_Cover* GetCover() const;
    Tovak_AI_WeaponSelection* GetWeaponSelection() const;

    // 0 to 1. Every sighting of an enemy sets it to 1; a tank lowers it, and keeps its target until it has run out.
    float m_fKeepTargetTimer = 0.0f;

private:
    static constexpr int USUAL_DIFFICULTY = 2; // without a game mode

    Tovak_ServerEntity_Actor& m_xOwner;
    std::unique_ptr<Tovak_AI_Memory> m_pxMemory;
    std::unique_ptr<Tovak_AI_Vision> m_pxVision;
    std::unique_ptr<Tovak_AI_Hearing> m_pxHearing;
    std::unique_ptr<Tovak_AI_Mind> m_pxMind;

    Tovak_AI_MemoryRecord m_xTarget;
    Mireo_Vector_3 m_xThreatDirection = { 0.0f, 0.0f, 1.0f };
    Tovak_AI_Stopwatch m_xSinceThreat;
    const char* m_szDebugName = "";
};
