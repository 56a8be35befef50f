/*
 * Joins the parts of a soldier's behaviour: Update lets his present state run, then sees whether
 * something should break into it, and last whether there is news for his comrades. A sighting or a
 * body waits in m_xNews for a delay and then reaches those in earshot; their memories in turn ask
 * WantsToAnswer before a stimulus becomes something to act on. ChangeState is the common step
 * between states, and clears what the old one left behind.
 */
#include "Ai/Tovak_AI_Mind.h"

#include "Ai/Tovak_AI_Hearing.h"
#include "Ai/Tovak_AI_TargetSelection.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"

namespace
{
namespace Tuning = Tovak_AI_Tuning;

// Of his saved flags.
constexpr int MIND_BODY_FOUND_FLAG = 0; // a dead man's
constexpr int MIND_ON_GUARD_FLAG = 1;   // he knows why the level of alarm is above 0
constexpr float MIND_SPHERE_MARGIN = 0.5f;
}

// ---- Life ----

void Tovak_AI_Mind::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xMovement, m_xCover, m_xIdle, m_xSuspicious, m_xAlerted, m_xNews, m_xCallDelay );
    // After a saved game is restored he holds his fire for a random while, between the shortest
    // and the longest truce.
    if ( Tovak_Core_Save_Data::IsRestoringSavedGame() )
        m_xFiring.HoldFire( Mireo_Maths::RandomFloatInRange( Tuning::SHORTEST_TRUCE_SECONDS, Tuning::LONGEST_TRUCE_SECONDS ) );
}

// ---- Frame ----

void Tovak_AI_Mind::Update()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    xSoldier.m_abSavedFlag[MIND_BODY_FOUND_FLAG] = false; // he may have come back to life
    // Once the alarm has sunk to 0, there is no reason left for him to know.
    xSoldier.m_abSavedFlag[MIND_ON_GUARD_FLAG] &= xSoldier.m_fAlarmLevel > 0.0f;
    xSoldier.GetAIObject()->Update();
    m_xIdle.NotePost();
    m_xCover.Update();

    if ( !xSoldier.IsLocked() )
        BreakIn();
    UpdateCall();
}

void Tovak_AI_Mind::BreakIn()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    // Only the first case that fits is taken, so a sighting comes before a suspicion. The
    // suspicion is removed from memory only when it is handed on.
    if ( xSoldier.m_eAIAliveState == BADGUY_AI_ALIVE_STATE_ALERTED )
    {
        m_xAlerted.BreakIn();
    }
    else if ( CanBeDistracted() && GetTarget().IsEnemyInSight() )
    {
        xSoldier.EnterAlerted();
    }
    else if ( CanBeDistracted() && GetMemory().GetSuspicion().IsValid() )
    {
        m_xSuspicious.OnStimulus( GetMemory().TakeSuspicion() );
    }
    else if ( xSoldier.IsFollowingGoal() )
    {
        m_xGoal.BreakIn();
    }
}

void Tovak_AI_Mind::UpdateCall()
{
    // A hostage warns nobody: news that still waits is dropped.
    if ( GetSoldier().m_eAIAliveState == BADGUY_AI_ALIVE_STATE_HOSTAGE )
        return m_xNews.Reset();

    if ( m_xNews.IsValid() && m_xCallDelay.IsOver() )
    {
        WarnComrades();
        m_xNews.Reset();
    }

    if ( !GetTarget().IsEnemyInView() )
        return;

    // He cries out when he finds the enemy, and then goes on to point.
    if ( m_xSinceView.GetSeconds() > Tuning::COVER_LOST_SECONDS )
        Say( TOVAK_SPEECH_ENEMY_SEEN );
    // Restarted whenever the enemy is in view, so the test above measures how long he was out of
    // it.
    m_xSinceView.Restart();
    if ( m_xCallRepeat.IsOver() && !m_xNews.IsValid() )
    {
        // A copy: comrades hear of the place known now, not of the one where the enemy is when the
        // call goes out. News of a body holds this back until it has been told.
        m_xNews = GetTarget();
        m_xCallDelay.Start( Tuning::CALL_DELAY_SECONDS );
        m_xCallRepeat.Start( Tuning::CALL_REPEAT_SECONDS );
    }
}

void Tovak_AI_Mind::WarnComrades() const
{
    if ( m_xNews.m_eKind == TOVAK_AI_RECORD_CORPSE )
    {
        if ( Tovak_ServerEntity_BadGuy* const pxBody = Tovak_ServerEntity_BadGuy::FindByGuid( m_xNews.m_uGuid ) )
            pxBody->m_abSavedFlag[MIND_BODY_FOUND_FLAG] = true;
    }

    // Who has just been shot at, or seen a comrade fall, shows them where it came from.
    const bool bUnderFire =
        m_xNews.m_eKind == TOVAK_AI_RECORD_CORPSE && m_xSystem.GetThreatAge() < Tuning::CALL_UNDER_FIRE_SECONDS;
    ForEachComrade( [&]( const Tovak_ServerEntity_BadGuy& xComrade ) {
        Tovak_AI_System& xTheirs = *xComrade.GetAISystem();
        if ( !Tovak_AI_Hearing::IsInEarshot( xTheirs, GetPosition(), Tuning::CALL_RANGE ) )
            return;
        // Both kinds below are alarming to AddStimulus, so the call also puts the comrades on
        // guard.
        if ( bUnderFire )
            xTheirs.NoteFireOn( m_xSystem );
        else
            xTheirs.GetMemory()->AddStimulus( m_xNews.m_uGuid, m_xNews.m_xPosition,
                                              m_xNews.m_eKind == TOVAK_AI_RECORD_CORPSE ? TOVAK_AI_RECORD_CORPSE
                                                                                        : TOVAK_AI_RECORD_HINT );
    } );
}

// ---- Events ----

void Tovak_AI_Mind::ChangeState( Tovak_BadGuyAIAliveState eState )
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    m_xMovement.ClearRoute();
    m_xCover.Release();
    m_xFiring.Lower();
    LookAhead();

    xSoldier.m_abBehaviourFlag[TOVAK_BEHAVIOUR_SENTRY] = false;
    xSoldier.m_eRequestedAnim = TOVAK_ANIM_NULL;
    // Only a change to the alerted state keeps the limp.
    if ( eState != BADGUY_AI_ALIVE_STATE_ALERTED )
        xSoldier.m_iLimpBone = Tovak_ServerEntity_BadGuy::NO_LIMP;

    xSoldier.m_eAIAliveState = eState;
    xSoldier.m_eAIAliveAlertedState = BADGUY_AI_ALIVE_ALERTED_STATE_DECIDE;
    xSoldier.m_fTimeInState = 0.0f;
}

void Tovak_AI_Mind::BeOnGuard() const
{
    // The two belong together: Update takes the flag away when the level is not above 0.
    GetSoldier().m_fAlarmLevel = Tovak_ServerEntity_NPC::MOST_ALARMED;
    GetSoldier().m_abSavedFlag[MIND_ON_GUARD_FLAG] = true;
}

void Tovak_AI_Mind::OnBodySeen( Tovak_ServerEntity_Actor& xComrade )
{
    // In a fight it is no news.
    if ( GetTarget().IsValid() )
    {
        static_cast<Tovak_ServerEntity_BadGuy&>( xComrade ).m_abSavedFlag[MIND_BODY_FOUND_FLAG] = true;
    }
    else if ( !m_xNews.IsValid() )
    {
        // The body is not marked yet; WarnComrades does that when the call goes out, so news that
        // is dropped before then leaves it unmarked.
        Say( TOVAK_SPEECH_CORPSE_FOUND );
        m_xNews = Tovak_AI_MemoryRecord::Now( xComrade.GetGuid(), xComrade.GetPosition(), TOVAK_AI_RECORD_CORPSE );
        m_xCallDelay.Start( 2 * Tuning::CALL_DELAY_SECONDS );
        GetMemory().AddStimulus( m_xNews.m_uGuid, m_xNews.m_xPosition, m_xNews.m_eKind );
    }
}

void Tovak_AI_Mind::Say( Tovak_AI_SpeechEntry eEntry ) const
{
    Tovak_AI_Speech::Say( eEntry, GetSoldier().GetGuid() );
}

void Tovak_AI_Mind::LookAt( const Mireo_Vector_3& xPlace ) const
{
    GetSoldier().m_xSavedVector = xPlace + Tovak_AI_Ground::TO_EYES;
}

void Tovak_AI_Mind::LookAhead() const
{
    GetSoldier().m_xSavedVector = {};
}

// ---- Questions ----

bool Tovak_AI_Mind::IsCalm() const
{
    const Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    return xSoldier.m_eAIAliveState != BADGUY_AI_ALIVE_STATE_ALERTED && !xSoldier.IsUnderTeamOrders() && !GetTarget().IsValid();
}

bool Tovak_AI_Mind::IsOnGuard() const
{
    return GetSoldier().m_abSavedFlag[MIND_ON_GUARD_FLAG];
}

bool Tovak_AI_Mind::IsOwnMaster() const
{
    // Relies on the order of the enum: the states up to ALERTED are those in which he decides for
    // himself.
    return GetSoldier().m_eAIAliveState <= BADGUY_AI_ALIVE_STATE_ALERTED && !GetSoldier().IsLocked();
}

bool Tovak_AI_Mind::CanBeDistracted() const
{
    const GenericGoalData& xGoal = GetSoldier().m_xGenericGoalData;
    // A valid goal rules out distraction unless its mode is WhenIdle.
    return ( IsOwnMaster() || ( GetSoldier().IsFollowingGoal() && !GetSoldier().IsLocked() ) ) &&
           !( xGoal.m_bValid && xGoal.m_eMode != TovakGoalMode_WhenIdle );
}

Mireo_Vector_3 Tovak_AI_Mind::KeepWithinBounds( const Mireo_Vector_3& xPlace ) const
{
    const Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    // The leashes come first, so the sphere has the last word. With a radius of 10 m, a place 14 m
    // from the centre moves to 9.5 m from it in the same direction; a radius below 0.5 m gives the
    // centre.
    const Mireo_Vector_3 xOnLeash = m_xHostage.KeepWithinLeash( m_xGoal.KeepWithinLeash( xPlace ) );
    if ( xSoldier.IsInSphereOfInfluence( xOnLeash ) )
        return xOnLeash;

    const Mireo_Vector_3& xCentre = xSoldier.m_xSphereOfInfluenceCentre;
    return xCentre +
           ( xOnLeash - xCentre ).Normalised() * std::max( xSoldier.m_fSphereOfInfluenceRadius - MIND_SPHERE_MARGIN, 0.0f );
}

bool Tovak_AI_Mind::WantsToAnswer( const Tovak_AI_MemoryRecord& xStimulus ) const
{
    // With an enemy in sight he answers nothing. The alerted state has a further say of its own,
    // which isn't asked for in other states.
    return CanBeDistracted() && !GetTarget().IsEnemyInSight() && !m_xGoal.GoesOnDespite( xStimulus ) &&
           ( GetSoldier().m_eAIAliveState != BADGUY_AI_ALIVE_STATE_ALERTED || m_xAlerted.WantsToAnswer( xStimulus ) );
}

bool Tovak_AI_Mind::HasComradeFallenAt( const Mireo_Vector_3& xPlace ) const
{
    // Only the recently fallen count, so a place does not stay marked for good.
    return Tovak_ServerEntity_BadGuy::s_xBadGuyList.FindIf( [&]( const Tovak_ServerEntity_BadGuy& xOther ) {
        return xOther.IsDying() && xOther.m_fDeadTime < Tuning::FALLEN_COMRADE_SECONDS && m_xSystem.IsComrade( xOther ) &&
               xOther.GetPosition().IsWithinDistanceSquared( xPlace,
                                                             Tuning::FALLEN_COMRADE_RANGE * Tuning::FALLEN_COMRADE_RANGE );
    } );
}

bool Tovak_AI_Mind::IsBodyFound( const Tovak_ServerEntity_Actor& xSoldier )
{
    // The actor must be a Tovak_ServerEntity_BadGuy, since a static_cast does not check it.
    return static_cast<const Tovak_ServerEntity_BadGuy&>( xSoldier ).m_abSavedFlag[MIND_BODY_FOUND_FLAG];
}
