#pragma once

// All that a soldier's AI has beyond a vehicle's: his legs, his hands, and one part for each state of mind. The mind itself does
// what holds in every state, and whether he moves or not: it breaks in when he notices something, and it warns his comrades.
//
// Only the AI's own source files and its tests include this.

#include "Ai/Tovak_AI_Alerted.h"
#include "Ai/Tovak_AI_Cover.h"
#include "Ai/Tovak_AI_FidgetSystem.h"
#include "Ai/Tovak_AI_Firing.h"
#include "Ai/Tovak_AI_Goal.h"
#include "Ai/Tovak_AI_Ground.h"
#include "Ai/Tovak_AI_Hostage.h"
#include "Ai/Tovak_AI_Idle.h"
#include "Ai/Tovak_AI_Memory.h"
#include "Ai/Tovak_AI_Mood.h"
#include "Ai/Tovak_AI_Movement.h"
#include "Ai/Tovak_AI_Speech.h"
#include "Ai/Tovak_AI_Suspicious.h"
#include "Ai/Tovak_AI_System.h"
#include "Ai/Tovak_AI_Tuning.h"
#include "Ai/Tovak_AI_WeaponSelection.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"

class Tovak_AI_Mind : public Tovak_AI_Part
{
public:
    // ---- Life ----

    using Tovak_AI_Part::Tovak_AI_Part;

    void Fields( Mireo_RecordCursor& xRecord );

    // ---- Frame ----

    void Update();

    // ---- Events ----

    // The one place where the state of mind changes, but for a team's taking him. It undoes what the old one has set; only his
    // posture stays.
    void ChangeState( Tovak_BadGuyAIAliveState eState );

    void BeOnGuard() const; // for some minutes: he has learnt of an enemy, or of a body
    void OnBodySeen( Tovak_ServerEntity_Actor& xComrade );
    void Say( Tovak_AI_SpeechEntry eEntry ) const;
    void LookAt( const Mireo_Vector_3& xPlace ) const; // with his head, at one who would stand there
    void LookAhead() const;

    // ---- Questions ----

    bool IsCalm() const;      // he knows of no enemy
    bool IsOnGuard() const;   // but did a few minutes ago
    bool IsOwnMaster() const; // no goal, team, captor or director tells him where to go
    bool CanBeDistracted() const;

    // Where he goes by himself: to the place, or to what comes nearest to it within his sphere of influence and his leash.
    Mireo_Vector_3 KeepWithinBounds( const Mireo_Vector_3& xPlace ) const;
    bool MayGoTo( const Mireo_Vector_3& xPlace ) const { return KeepWithinBounds( xPlace ) == xPlace; }
    bool WantsToAnswer( const Tovak_AI_MemoryRecord& xStimulus ) const;

    // A comrade, a moment ago: the enemy still has that place in his sights.
    bool HasComradeFallenAt( const Mireo_Vector_3& xPlace ) const;

    // A body raises the alarm once: it is found when its finder has lived to call out.
    static bool IsBodyFound( const Tovak_ServerEntity_Actor& xSoldier );
    bool HasFoundBody( uint32_t uGuid ) const { return m_xNews.IsValid() && m_xNews.m_uGuid == uGuid; }

    // Calls fnVisit( const Tovak_ServerEntity_BadGuy& ) for the others of his side who are on their feet.
    template <class Visit> void ForEachComrade( Visit&& fnVisit ) const
    {
        Tovak_ServerEntity_BadGuy::s_xBadGuyList.ForEach( [&]( const Tovak_ServerEntity_BadGuy& xOther ) {
            if ( !xOther.IsDying() && m_xSystem.IsComrade( xOther ) )
                fnVisit( xOther );
        } );
    }

    // ---- The parts ----

    Tovak_AI_Movement m_xMovement{ m_xSystem };
    Tovak_AI_Cover m_xCover{ m_xSystem };
    Tovak_AI_WeaponSelection m_xWeaponSelection{ m_xSystem };
    Tovak_AI_Firing m_xFiring{ m_xSystem };
    Tovak_AI_Mood m_xMood{ m_xSystem };
    Tovak_AI_FidgetSystem m_xFidget{ m_xSystem };

    Tovak_AI_Idle m_xIdle{ m_xSystem };
    Tovak_AI_Suspicious m_xSuspicious{ m_xSystem };
    Tovak_AI_Alerted m_xAlerted{ m_xSystem };
    Tovak_AI_Goal m_xGoal{ m_xSystem };
    Tovak_AI_Hostage m_xHostage{ m_xSystem };

private:
    void BreakIn();
    void UpdateCall();
    void WarnComrades() const;

    Tovak_AI_MemoryRecord m_xNews; // that he is about to call out
    Tovak_AI_Timer m_xCallDelay;
    Tovak_AI_Timer m_xCallRepeat;
    Tovak_AI_Stopwatch m_xSinceView; // of an enemy
};
