/*
 * Ties a soldier to the human who leads him, through guids kept on both sides, and undoes the tie
 * when either side fails. WatchCaptor decides: it looks for a player who can take a free soldier,
 * and for one already led it checks the links, the distance and the order to wait or follow. Enter
 * and GoFree make and break the tie, and both rely on End to clear the old links first. Update
 * only carries out what the links say, by moving him after his captor or, for an escort, by
 * minding his posture and facing.
 */
#include "Ai/Tovak_AI_Hostage.h"

#include "Ai/Tovak_AI_Mind.h"
#include "Ai/Tovak_AI_Vision.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"

namespace
{
namespace Ground = Tovak_AI_Ground;
namespace Tuning = Tovak_AI_Tuning;

// Measured to either side, so 70 allows an arc of 140 degrees in all.
constexpr float HOSTAGE_BEHIND_DEGREES = 70.0f;
constexpr float HOSTAGE_AIM_DEGREES = 25.0f;
}

void Tovak_AI_Hostage::Enter( uint32_t uCaptorGuid )
{
    Tovak_ServerEntity_Human* const pxCaptor = Tovak_ServerEntity_Human::FindByGuid( uCaptorGuid );
    if ( !pxCaptor )
        return;

    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    // This must come before the new links are set, since it clears the captor's guid and the
    // raised hands.
    End();
    GetMind().ChangeState( BADGUY_AI_ALIVE_STATE_HOSTAGE );
    GetMovement().WantPosture( TOVAK_HUMAN_POSTURE_STAND );

    xSoldier.m_uCaptorGuid = uCaptorGuid;
    xSoldier.m_abBehaviourFlag[TOVAK_BEHAVIOUR_HANDS_UP] = !IsEscort();
    // Only the first link is set, so he starts by waiting. Obey sets the second when he is told to
    // follow.
    pxCaptor->m_uHostageGuid = xSoldier.GetGuid();
    Tovak_AI_Speech::SayScripted( TOVAK_LINE_TAKEN_ALONG, uCaptorGuid );
}

void Tovak_AI_Hostage::End()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    if ( Tovak_ServerEntity_Human* const pxCaptor =
             Tovak_ServerEntity_Human::s_xHumanList.FindObject( xSoldier.m_uCaptorGuid, false ) )
    {
        for ( uint32_t* const puLink : { &pxCaptor->m_uHostageGuid, &pxCaptor->m_uSecondHostageGuid } )
        {
            // Only links that still name him are cleared; the captor may be leading somebody else
            // by now.
            if ( *puLink == xSoldier.GetGuid() )
                *puLink = MIREO_GUID_UNREGISTERED;
        }
    }
    xSoldier.m_uCaptorGuid = MIREO_GUID_UNREGISTERED;
    xSoldier.m_abBehaviourFlag[TOVAK_BEHAVIOUR_HANDS_UP] = false;
    // Makes WatchCaptor start the stopwatch afresh for the next captor, instead of counting on
    // from the last one.
    m_bWatching = false;
}

void Tovak_AI_Hostage::WatchCaptor()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    if ( xSoldier.m_eAIAliveState != BADGUY_AI_ALIVE_STATE_HOSTAGE && !IsFighting() )
    {
        // His state was changed elsewhere while he was led. The stale link has to go first,
        // because CanBeTakenBy refuses anyone who still has a captor; for the same reason a second
        // player can't take him once the first has.
        if ( xSoldier.m_uCaptorGuid != MIREO_GUID_UNREGISTERED )
            End();
        Tovak_ServerEntity_Player::s_xPlayerList.ForEach( [&]( const Tovak_ServerEntity_Player& xPlayer ) {
            if ( CanBeTakenBy( xPlayer ) )
                Enter( xPlayer.GetGuid() );
        } );
        return;
    }

    Tovak_ServerEntity_Human* const pxCaptor = Tovak_ServerEntity_Human::FindByGuid( xSoldier.m_uCaptorGuid );
    // The captor's first link must still name him. An enemy is also released when his captor no
    // longer counts as one.
    if ( !pxCaptor || pxCaptor->IsDestroyed() || pxCaptor->IsInactive() || pxCaptor->m_uHostageGuid != xSoldier.GetGuid() ||
         xSoldier.IsDying() || xSoldier.IsInactive() || ( !IsEscort() && !m_xSystem.IsEnemy( *pxCaptor ) ) )
        return GoFree();

    // The exchange is true on every frame but the first, so the first one restarts the stopwatch
    // at any distance. After that it runs only while the captor is out of range.
    if ( !std::exchange( m_bWatching, true ) || GetDistanceTo( pxCaptor->GetPosition() ) < Tuning::HOSTAGE_ESCAPE_RANGE )
        m_xSinceNear.Restart();
    if ( m_xSinceNear.GetSeconds() > Tuning::HOSTAGE_ESCAPE_SECONDS )
        GoFree();
    else if ( pxCaptor->m_bHostageSlotSwap )
        Obey( *pxCaptor );
    else if ( IsEscort() )
        FightOrFollow( *pxCaptor );
}

void Tovak_AI_Hostage::FightOrFollow( const Tovak_ServerEntity_Human& xFriend )
{
    const bool bIsNear = GetDistanceTo( xFriend.GetPosition() ) < Tuning::ESCORT_LEASH + Tuning::FOLLOW_RANGE.m_fMost;
    // He starts to fight only for an enemy in sight, but keeps on until the record is LOST_SECONDS
    // old, so that a brief loss of sight doesn't switch him back and forth.
    const bool bHasEnemy = GetTarget().IsValid() && GetTarget().GetAge() < Tuning::LOST_SECONDS;
    if ( !IsFighting() && GetTarget().IsEnemyInSight() && bIsNear )
        GetSoldier().EnterAlerted();
    else if ( IsFighting() && !( bHasEnemy && bIsNear ) )
        GetMind().ChangeState( BADGUY_AI_ALIVE_STATE_HOSTAGE );
}

void Tovak_AI_Hostage::Update()
{
    const Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    const Tovak_ServerEntity_Human* const pxCaptor = Tovak_ServerEntity_Human::FindByGuid( xSoldier.m_uCaptorGuid );
    if ( !pxCaptor || xSoldier.IsLocked() )
        return;

    // Without the second link he is waiting and does not move after his captor, however far off
    // that is, until WatchCaptor sets him free.
    if ( pxCaptor->m_uSecondHostageGuid == xSoldier.GetGuid() &&
         GetDistanceTo( pxCaptor->GetPosition() ) > Tuning::FOLLOW_RANGE.m_fMost )
    {
        Tovak_AI_MovementRequest xRequest( pxCaptor->GetPosition(), TOVAK_MOVE_DEFAULT, TOVAK_UPDATE_FOLLOW );
        xRequest.m_uTargetGuid = pxCaptor->GetGuid();
        GetMind().m_xFiring.Lower();
        GetMovement().StartMove( xRequest );
    }
    else if ( IsEscort() )
    {
        // He keeps low when the player does, and under fire.
        const Tovak_AI_MemoryRecord xShot = GetMemory().GetLastShot();
        GetMovement().DuckWith( pxCaptor->GetGuid() );
        GetMovement().KeepClearOf( pxCaptor->GetGuid() );
        if ( xShot.IsValid() )
            GetMovement().WantPosture( TOVAK_HUMAN_POSTURE_CROUCH );
        GetMovement().Face( xShot.IsValid() ? xShot.m_xPosition : pxCaptor->GetPosition() );
    }
}

Mireo_Vector_3 Tovak_AI_Hostage::KeepWithinLeash( const Mireo_Vector_3& xPlace ) const
{
    const Tovak_ServerEntity_Human* const pxFriend =
        IsFighting() ? Tovak_ServerEntity_Human::FindByGuid( GetSoldier().m_uCaptorGuid ) : nullptr;
    // Outside a fight the place comes back unchanged, because then Update leads him and not the
    // leash.
    return pxFriend ? Ground::PullWithin( xPlace, pxFriend->GetPosition(), Tuning::ESCORT_LEASH ) : xPlace;
}

bool Tovak_AI_Hostage::CanBeTakenBy( const Tovak_ServerEntity_Human& xPlayer ) const
{
    const Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    const float fRange = IsEscort() ? Tuning::ESCORT_JOINING_RANGE : Tuning::HOSTAGE_TAKING_RANGE;
    const auto fnIsFree = []( const Tovak_ServerEntity_Human& xHuman ) {
        return !xHuman.IsDying() && !xHuman.IsInactive() && !xHuman.IsLocked();
    };
    // A player leads one at a time, and neither side may be dying, inactive or locked.
    if ( !GetPosition().IsWithinDistanceSquared( xPlayer.GetPosition(), fRange * fRange ) || !fnIsFree( xPlayer ) ||
         xPlayer.m_uHostageGuid != MIREO_GUID_UNREGISTERED || !fnIsFree( xSoldier ) || xSoldier.IsCarried() ||
         xSoldier.m_uCaptorGuid != MIREO_GUID_UNREGISTERED )
        return false;

    const Mireo_Vector_3 xToSoldier = GetPosition() - xPlayer.GetPosition();
    // The direction runs from the player to the soldier. If he faces the same way, the turn is 0
    // and the player is right behind him; if he looks at the player it is 180, and he can't be
    // held up.
    const bool bHeldUp = GetMind().IsCalm() && xPlayer.m_abBehaviourFlag[TOVAK_BEHAVIOUR_WEAPON_RAISED] &&
                         Ground::IsWithinDegrees( GetForward(), xToSoldier, HOSTAGE_BEHIND_DEGREES ) &&
                         Ground::IsWithinDegrees( xPlayer.GetOrientation().GetColumn( 2 ), xToSoldier, HOSTAGE_AIM_DEGREES );
    const bool bWilling = m_xSystem.IsEnemy( xPlayer ) ? bHeldUp && !IsEscort()
                                                       : IsEscort() && xSoldier.m_eAIAliveState == BADGUY_AI_ALIVE_STATE_IDLE;
    return bWilling && Tovak_AI_Vision::IsLineClear( xPlayer.GetHeadPosition(), xSoldier.GetHeadPosition() );
}

bool Tovak_AI_Hostage::IsEscort() const
{
    return GetSoldier().m_abAIFlag[TOVAK_AIFLAG_ESCORT];
}

bool Tovak_AI_Hostage::IsFighting() const
{
    return IsEscort() && GetSoldier().m_eAIAliveState == BADGUY_AI_ALIVE_STATE_ALERTED &&
           GetSoldier().m_uCaptorGuid != MIREO_GUID_UNREGISTERED;
}

void Tovak_AI_Hostage::Obey( Tovak_ServerEntity_Human& xCaptor )
{
    const bool bFollows = xCaptor.m_uSecondHostageGuid == GetSoldier().GetGuid();
    // The same order switches between following and waiting. The flag is lowered below, or he
    // would switch again on the next frame.
    xCaptor.m_uSecondHostageGuid = bFollows ? MIREO_GUID_UNREGISTERED : GetSoldier().GetGuid();
    xCaptor.m_bHostageSlotSwap = false;
    GetMovement().ClearRoute();
}

void Tovak_AI_Hostage::GoFree()
{
    // Looked up before End, which wipes the guid but is needed before his next state is chosen.
    const Tovak_ServerEntity_Human* const pxCaptor = Tovak_ServerEntity_Human::FindByGuid( GetSoldier().m_uCaptorGuid );
    End();
    if ( IsEscort() )
        GetMind().m_xIdle.ForgetPost();
    if ( IsEscort() || GetSoldier().IsDying() )
        return GetSoldier().EnterIdle();

    GetSoldier().EnterAlerted();
    GetMind().BeOnGuard();
    // He remembers where his captor stood at that moment, but only as a hint.
    if ( pxCaptor && m_xSystem.IsEnemy( *pxCaptor ) )
        GetMemory().AddStimulus( pxCaptor->GetGuid(), pxCaptor->GetPosition(), TOVAK_AI_RECORD_HINT );
}
