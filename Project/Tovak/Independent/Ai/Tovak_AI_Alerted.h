#pragma once

// A soldier who knows that there is an enemy. With him in sight he fights: from cover if there is any, and now and then round his
// side. Without, he goes to where the last news came from and searches there, and in the end he gives up.
//
// Each sub-state has one Update function, which runs while he stands and counts its own steps. BreakIn runs while he moves too.

#include "Ai/Tovak_AI_Clock.h"
#include "Ai/Tovak_AI_Firing.h"
#include "Ai/Tovak_AI_MemoryRecord.h"
#include "Ai/Tovak_AI_MovementRequest.h"
#include "Ai/Tovak_AI_Part.h"
#include "Entity/Dynamic/Human/Tovak_BadGuy_States.h"

#include <optional>

struct Tovak_AI_CoverSpot;

class Tovak_AI_Alerted : public Tovak_AI_Part
{
public:
    using SubState = Tovak_BadGuyAIAlertedState;

    // ---- Life ----

    using Tovak_AI_Part::Tovak_AI_Part;

    void Fields( Mireo_RecordCursor& xRecord );

    void Enter();
    void EnterSubState( SubState eState ); // one who can't fight cowers instead

    // ---- Frame ----

    void BreakIn();
    void Update();

    // ---- Events, in any state ----

    bool Investigate( const Tovak_AI_MemoryRecord& xStimulus ); // true when he sets off
    void OnGrenadeSeen( const Tovak_AI_MemoryRecord& xGrenade );
    void OnBlastNearby();

    // ---- Questions ----

    bool IsIn( SubState eState ) const;
    bool IsAboutToThrow() const { return IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_THROW_GRENADE ) && m_iStep == 0; }
    bool WantsToAnswer( const Tovak_AI_MemoryRecord& xStimulus ) const;
    int FindFlankWaypoint( const Mireo_Vector_3& xEnemy ) const; // beside him, as seen from here; or MIREO_AI_NO_WAYPOINT

private:
    // Tovak_AI_Alerted.cpp
    void UpdateDecide();
    void UpdateUnknownEnemy();
    void UpdateSearch();
    void UpdateLookAround();
    void UpdateAvoidProjectile();
    void UpdateCower();

    void WakeUp() const;
    void BeStartled();
    void StartSearch( float fPauseSeconds );
    void KeepOff();
    void SearchFurther();
    void KeepItInSight();
    void Glance();
    void TakePostureToLook() const;
    bool IsSearching() const;
    Mireo_Vector_3 FindPlaceFarFrom( const Mireo_Vector_3& xDanger ) const;
    bool IsDeathTrap( const Mireo_Vector_3& xPlace ) const;
    bool IsBeforeDeathTrap() const;
    bool IsAsNearAsHeMay( const Mireo_Vector_3& xPlace ) const; // for it lies beyond his bounds
    bool MustKeepOff() const;                                   // from what he searches for: he waits for who comes out
    bool IsShotFromAfar( const Tovak_AI_MemoryRecord& xStimulus ) const;
    bool IsFaceToFace() const; // with his enemy: neither runs for cover, and whoever stands still is hit
    bool CanFight() const;
    bool MustStand() const;            // so he shows by raising his gun, not by ducking, that he has noticed a shot
    float GetSecondsSinceFire() const; // at him, or that he has noticed
    // He has just been hit, or learnt where shots come from; the twitches of an old wound count as hits, but not as this.
    bool IsThreatFresh() const;
    bool IsTargetLatestNews() const;
    Mireo_Vector_3 GetThreatPosition() const;
    Mireo_Vector_3 GetPlaceToWatch() const; // from cover: each bullet shows its line, and where his cover must look
    void Move( const Mireo_Vector_3& xTo, Tovak_AI_Gait eGait, Tovak_AI_MoveCallback eOnTheWay,
               Tovak_AI_MoveMode eMode = TOVAK_MOVE_DEFAULT );
    bool TakeFirstStep() { return m_iStep == 0 && ++m_iStep; }

    // Tovak_AI_Alerted_Fight.cpp
    void UpdateKnownEnemy();
    void UpdateFireInTheOpen();
    void UpdateChase();
    void UpdateThrowGrenade();
    void UpdateFlank();
    void UpdateHeadForCover();
    void UpdateInCover();
    void UpdateFireFromCover();
    void UpdateLimpToCover();

    SubState ChooseTactic();
    SubState ChooseTacticUnseeing(); // he knows only where the enemy is
    bool SetOffForCover();           // false when there is none
    bool SetOffForView();            // of the hide that he is fired at from; false when he has it, or there is none
    void RunToCover( const Tovak_AI_CoverSpot& xSpot );
    void MoveToCover( const Tovak_AI_CoverSpot& xSpot, Tovak_AI_Gait eGait, Tovak_AI_MoveCallback eOnTheWay );
    bool IsExposedToHide() const;
    bool StandsUpToSee() const; // false once the enemy is lost
    void ChoosePostureToFire() const;
    bool LiesDownBefore( const Mireo_Vector_3& xThreat ) const; // if nothing stands between
    void FindRoomToFire();
    bool MustStepUpToFire() const;  // his eyes are past an edge, and his gun isn't
    bool StepAside( bool bToFire ); // false where there is no room, or none from which he could
    bool StaysDown() const;
    void ActFromCover( const Mireo_Vector_3& xThreat );
    void LeaveCoverToSearch();
    Tovak_AI_Firing::Result FireLeaningOut();
    void StartBursts( int iLeast, int iMost );
    bool AreBurstsDone() const;
    bool FiresAtHide() const;
    bool DaresWithChance( float fChance ) const; // so often for one of average skill, and never when he is badly hurt
    bool IsBadlyHurt() const;
    bool IsGunEmpty() const;
    bool MayCloseIn( float fDistance ) const;
    bool MayGoNearer() const;
    bool SetOffForNextCover(); // one that is nearer to the enemy; false when there is none
    bool IsRushOver() const;   // in the open he gets down before anybody has taken aim
    bool MayStopToFire() const;
    float GetChaseEndRange() const;
    bool IsChasing() const;
    bool IsGrenadeCalledFor() const;
    bool CanThrowFrom( const Mireo_Vector_3& xPlace ) const;
    bool MayThrowGrenade() const { return IsGrenadeCalledFor() && CanThrowFrom( GetPosition() ); }
    std::optional<Mireo_Vector_3> FindPlaceToThrowFrom() const; // the nearest
    bool PlanFlank();                                           // false when he may not, or sees no way
    bool HasEnemyKeptToHisHide() const;

    Tovak_AI_MemoryRecord m_xInterest; // the last news that he has answered
    int32_t m_iStep = 0;
    int32_t m_iLastBurst = 0; // of the present exchange of fire
    Tovak_AI_Timer m_xStepTimer;

    bool m_bHasSeenEnemy = false; // since he was last calm
    Tovak_AI_Timer m_xSurprise;
    Tovak_AI_Timer m_xNoCover; // he has just looked for some, or been driven out
    Tovak_AI_Timer m_xNoView;  // the last search has shown none of where he is fired at from
    Tovak_AI_Timer m_xNoFlank;
    Tovak_AI_Stopwatch m_xSinceUseOfCover; // he has set off for it, or fired from there
    int16_t m_sFlankWaypoint = -1;
    Tovak_AI_Stopwatch m_xSinceThrow;
};
