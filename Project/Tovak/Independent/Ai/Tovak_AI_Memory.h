#pragma once

// What an actor knows of others: six that he has seen, six things that he has heard or been told, and the current record, which
// is the most alarming of them that he has not yet answered. An entry stays for a minute, or until a weightier one needs its
// place.

#include "Ai/Tovak_AI_MemoryRecord.h"

#include <array>

class Tovak_AI_System;

// How ChooseBestTarget weighs the enemies: the one with the highest sum of weights wins.
struct Tovak_AI_TargetParams
{
    static constexpr float NEVER = -Mireo_Maths::LargeFloat; // as a weight

    bool m_bAllowRemembered = true; // else only those in sight
    uint32_t m_uCurrentTarget = MIREO_GUID_UNREGISTERED;
    float m_fCurrentTargetWeight = 0.0f;
    float m_fNearnessWeight = 100.0f; // in full at no distance, and not at all from m_fNearnessRange on
    float m_fNearnessRange = 100.0f;
    float m_fInFrontWeight = 0.0f;
    float m_fVehicleWeight = 0.0f; // gun nests too
    float m_fTankWeight = 0.0f;
    float m_fPlayerWeight = 0.0f;
    float m_fHumanWeight = 0.0f;    // on foot
    float m_fLauncherWeight = 0.0f; // a human who can hurt a tank
    float m_fLastAttackerWeight = 0.0f;
    bool m_bIgnorePlayers = false;
    bool m_bIgnoreSoldiers = false;
};

class Tovak_AI_Memory
{
public:
    static constexpr int NUM_ENTRIES = 6; // of each list

    // ---- Life ----

    explicit Tovak_AI_Memory( Tovak_AI_System& xSystem ) : m_xSystem( xSystem ) {}

    void Clear(); // the system's target record too
    void Fields( Mireo_RecordCursor& xRecord );

    // ---- Frame ----

    void Update(); // what is no longer seen counts as lost, and what is old goes

    // ---- Events ----

    // An alarming one becomes the current record, unless the owner has something better to do; a faint one makes him wonder.
    void AddStimulus( uint32_t uGuid, const Mireo_Vector_3& xPosition, Tovak_AI_RecordKind eKind );
    void NoteSighting( uint32_t uGuid, const Mireo_Vector_3& xPosition, uint32_t uFlags = 0 ); // of the record
    void NoteHidden( uint32_t uGuid );                                       // the owner has looked there in vain
    void NoteShot( uint32_t uGuid, const Mireo_Vector_3& xPosition );        // an enemy's
    void NoteUnheardShot( uint32_t uGuid, const Mireo_Vector_3& xPosition ); // its smoke shows the owner whom he has heard before
    void LearnOfShot( const Tovak_AI_MemoryRecord& xShot );                  // from a comrade, who points
    void NoteProjectile( uint32_t uGuid, const Mireo_Vector_3& xPosition );

    void ShareRecord( const Tovak_AI_MemoryRecord& xRecord ); // a team-mate's, if it is newer than his own

    bool ForgetActor( uint32_t uGuid ); // as a target too; true when he was known

    // Each gives the record, and clears it: it is answered.
    Tovak_AI_MemoryRecord TakeCurrentRecord();
    Tovak_AI_MemoryRecord TakeSuspicion();

    // ---- Questions ----

    const Tovak_AI_MemoryRecord& GetCurrentRecord() const { return m_xCurrent; }
    const Tovak_AI_MemoryRecord& GetSuspicion() const { return m_xSuspicion; } // the last faint stimulus
    const Tovak_AI_MemoryRecord& GetLastProjectile() const { return m_xLastProjectile; }
    const Tovak_AI_MemoryRecord& GetLastShot() const { return m_xHide; } // of an enemy's that he has noticed, of late

    // The newest record of that actor. Without one xRecord is invalid.
    bool GetActorRecord( uint32_t uGuid, Tovak_AI_MemoryRecord& xRecord ) const;
    bool HoldsActor( uint32_t uGuid ) const;
    bool HasSeenOtherThan( uint32_t uGuid ) const;
    bool IsInSight( uint32_t uGuid ) const;
    int CountShotsFromOnePlace( uint32_t uGuid ) const; // of late, if the last shot that he heard was that one's
    const Tovak_AI_MemoryRecord* GetKnownHide() const;  // from which so many have come that he knows the place; or null
    bool KnowsHideOf( uint32_t uGuid, const Mireo_Vector_3& xPosition ) const; // he has fired there again, and not moved on

    // Anybody in sight comes before anybody remembered. False, with an invalid result, when there is no enemy to choose.
    bool ChooseBestTarget( const Tovak_AI_TargetParams& xParams, bool& bVisible, Tovak_AI_MemoryRecord& xResult,
                           uint32_t uLeaveOut = MIREO_GUID_UNREGISTERED );

private:
    using List = std::array<Tovak_AI_MemoryRecord, NUM_ENTRIES>;

    static void Store( List& axList, const Tovak_AI_MemoryRecord& xRecord );
    static const Tovak_AI_MemoryRecord* Find( const List& axList, uint32_t uGuid );
    bool IsInHide( uint32_t uGuid, const Mireo_Vector_3& xPosition ) const; // from which he last fired
    bool IsAlarming( const Tovak_AI_MemoryRecord& xRecord ) const;
    float ScoreTarget( const Tovak_AI_TargetParams& xParams, const Tovak_AI_MemoryRecord& xRecord ) const;

    Tovak_AI_System& m_xSystem;
    List m_axSeen;
    List m_axHeard;
    Tovak_AI_MemoryRecord m_xCurrent;
    Tovak_AI_MemoryRecord m_xSuspicion;
    Tovak_AI_MemoryRecord m_xLastProjectile;
    Tovak_AI_MemoryRecord m_xHide; // where an enemy fires from, and when he last did
    int32_t m_iShotsFromHide = 0;
};
