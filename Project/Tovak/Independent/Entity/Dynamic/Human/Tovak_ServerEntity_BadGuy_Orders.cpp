// A soldier as the element of a team.

#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Cover.h"
#include "Ai/Tovak_AI_Movement.h"
#include "Ai/Tovak_AI_System.h"
#include "Ai/Tovak_AI_TargetSelection.h"

#include <optional>

namespace
{
// Metres.
constexpr float ORDERS_COVER_RANGE = 15.0f;
constexpr float ORDERS_LONGEST_SIDESTEP = 5.0f;
constexpr float ORDERS_LEAST_ROOM = 2.0f; // to the edge of his sphere
constexpr float ORDERS_SAME_PLACE = 0.0001f;

constexpr float ORDERS_TARGET_UNKNOWN = -1.0f;

// A few steps towards that neighbour of his waypoint which lies most nearly across the line to the threat.
std::optional<Mireo_Vector_3> FindSidestep( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xThreat )
{
    using Navigation = Mireo_AI_Navigation_System;
    Mireo_Vector_3 xToThreat = xThreat - xFrom;
    if ( xToThreat.Normalise() < ORDERS_SAME_PLACE )
        return std::nullopt;

    std::optional<Mireo_Vector_3> xBest;
    float fBestCosine = Mireo_Maths::LargeFloat;
    for ( const Mireo_AI_Connection& xConnection : Navigation::GetConnections( Navigation::FindWaypoint( xFrom ) ) )
    {
        Mireo_Vector_3 xDirection = Navigation::GetWaypoint( xConnection.m_usWaypoint )->m_xPosition - xFrom;
        const float fDistance = xDirection.Normalise();
        const float fCosine = std::abs( Mireo_Vector_3::DotProduct( xDirection, xToThreat ) );
        if ( fDistance >= ORDERS_SAME_PLACE && fCosine < fBestCosine )
        {
            fBestCosine = fCosine;
            xBest = xFrom + xDirection * std::min( fDistance, ORDERS_LONGEST_SIDESTEP );
        }
    }
    return xBest;
}

Tovak_AI_MovementRequest MakeOrderRequest( const Tovak_AI_Team_Orders& xOrders, Tovak_AI_MoveCallback eArrival )
{
    Tovak_AI_MovementRequest xRequest( xOrders.m_xPosition, Tovak_AI_MoveMode{ xOrders.m_eMoveMode },
                                       xOrders.m_bHoldFire ? TOVAK_CALLBACK_NONE : TOVAK_UPDATE_FIGHT, eArrival );
    xRequest.m_bRun = xOrders.m_bRun;
    xRequest.m_uTargetGuid = xOrders.m_uTargetGuid;
    return xRequest;
}

Tovak_AI_MoveCallback GetFirstArrivalTest( Tovak_TeamOrderKind eKind )
{
    switch ( eKind )
    {
    case TOVAK_ORDER_COVER_NEAR_TARGET: return TOVAK_ARRIVAL_LINE_OF_SIGHT;
    case TOVAK_ORDER_FOLLOW_ROUTE: return TOVAK_CALLBACK_NONE;
    case TOVAK_ORDER_GOTO_TARGET: return TOVAK_ARRIVAL_TEAM_TARGET;
    default: return TOVAK_ARRIVAL_WITHIN_TOLERANCE;
    }
}
}

// ---- Frame ----

// Only while he stands: so the order's last move has ended, or has failed.
void Tovak_ServerEntity_BadGuy::UpdateTeamOrders()
{
    if ( m_bOrderReached || m_xTeamOrders.m_eKind == TOVAK_ORDER_NONE )
        return;

    Tovak_AI_Movement& xMovement = *m_pxAISystem->GetMovement();
    const bool bOnTheWay =
        m_xTeamOrders.m_bActive && ( m_xTeamOrders.m_xPosition - GetPosition() ).Magnitude() > m_fOrderTolerance;
    switch ( m_xTeamOrders.m_eKind )
    {
    case TOVAK_ORDER_GOTO_POSITION:
    case TOVAK_ORDER_COVER_NEAR_TARGET:
        m_bOrderReached = !bOnTheWay || ( m_xTeamOrders.m_eKind == TOVAK_ORDER_COVER_NEAR_TARGET &&
                                          ( m_bOrderTargetBlocked || !m_bOrderFollowTarget ) );
        if ( !m_bOrderReached )
            xMovement.StartMove( MakeOrderRequest( m_xTeamOrders, GetFirstArrivalTest( m_xTeamOrders.m_eKind ) ) );
        return;

    case TOVAK_ORDER_HOLD_POSITION:
        if ( m_xTeamOrders.m_bActive )
            TakeCoverOnOrder();
        m_bOrderReached = true;
        return;

    case TOVAK_ORDER_FOLLOW_ROUTE:
    case TOVAK_ORDER_GOTO_TARGET:
        m_bOrderReached = !bOnTheWay;
        if ( m_bOrderReached )
            xMovement.StartMove( MakeOrderRequest( m_xTeamOrders, TOVAK_ARRIVAL_LINE_OF_SIGHT ) );
        return;

    default: MIREO_FAIL( "Unknown Command" );
    }
}

void Tovak_ServerEntity_BadGuy::TakeCoverOnOrder()
{
    const bool bCrouched = m_pxAISystem->GetCover()->HidesCrouched();
    const bool bStanding = m_pxAISystem->GetCover()->HidesStanding();
    m_abBehaviourFlag[TOVAK_BEHAVIOUR_COVER_LEFT] = bCrouched && !bStanding;
    m_abBehaviourFlag[TOVAK_BEHAVIOUR_COVER_RIGHT] = bStanding && !bCrouched;

    Tovak_AI_MovementRequest xRequest = MakeOrderRequest( m_xTeamOrders, TOVAK_ARRIVAL_COVER );
    if ( bCrouched == bStanding )
        xRequest.m_iCoverKind = Tovak_AI_MovementRequest::COVER_EITHER_POSTURE;
    m_pxAISystem->GetMovement()->StartMove( xRequest );
}

// ---- Commands ----

void Tovak_ServerEntity_BadGuy::EnterTeamOrders()
{
    m_eAIAliveState = BADGUY_AI_ALIVE_STATE_UNDER_TEAM_ORDERS;
    m_eAIAliveAlertedState = BADGUY_AI_ALIVE_ALERTED_STATE_DECIDE; // he has left the cover from which he fired
}

void Tovak_ServerEntity_BadGuy::Lock()
{
    MIREO_ASSERT( !m_bLocked, "Locking an already locked BadGuy!" );
    m_bLocked = true;
}

void Tovak_ServerEntity_BadGuy::Unlock()
{
    MIREO_ASSERT( m_bLocked, "Unlocking an already unlocked BadGuy!" );
    m_bLocked = false;
}

void Tovak_ServerEntity_BadGuy::ResetOrders()
{
    // The route keeps its memory for the next one.
    m_xTeamOrders.m_asRoute.clear();
    m_xTeamOrders = { .m_fHealthAtReset = GetHealth(), .m_asRoute = std::move( m_xTeamOrders.m_asRoute ), .m_bSucceeded = true };

    m_uLastAttackerGuid = MIREO_GUID_UNREGISTERED;
    m_bOrderReached = m_bOrderTargetBlocked = m_bOrderFollowTarget = false;
    m_fOrderTolerance = 0.0f;
    LeaveCover();
}

void Tovak_ServerEntity_BadGuy::ReleaseToAlerted()
{
    ResetOrders();
    EnterAlerted();
}

bool Tovak_ServerEntity_BadGuy::CanTakeOrder() const
{
    return MIREO_VERIFY( !IsDestroyed(), "Could not execute command because dead" );
}

bool Tovak_ServerEntity_BadGuy::FailOrder()
{
    m_xTeamOrders.m_bFailed = true;
    m_xTeamOrders.m_bSucceeded = false;
    return false;
}

bool Tovak_ServerEntity_BadGuy::StartOrder( Tovak_TeamOrderKind eKind, const Mireo_Vector_3& xPosition )
{
    m_xTeamOrders.m_eKind = eKind;
    m_xTeamOrders.m_xPosition = xPosition;
    m_xTeamOrders.m_bActive = true;
    m_xTeamOrders.m_bFailed = m_bOrderReached = false;
    EnterTeamOrders();

    Tovak_AI_MovementRequest xRequest = MakeOrderRequest( m_xTeamOrders, GetFirstArrivalTest( eKind ) );
    if ( eKind == TOVAK_ORDER_FOLLOW_ROUTE )
        xRequest.m_asRoute = m_xTeamOrders.m_asRoute;
    m_pxAISystem->GetMovement()->StartMove( xRequest );
    return true;
}

bool Tovak_ServerEntity_BadGuy::GotoPosition( const Mireo_Vector_3& xPosition )
{
    return CanTakeOrder() ? StartOrder( TOVAK_ORDER_GOTO_POSITION, xPosition ) : FailOrder();
}

bool Tovak_ServerEntity_BadGuy::GotoWaypoint( int iWaypoint )
{
    const Mireo_AI_Waypoint* const pxWaypoint = Mireo_AI_Navigation_System::GetWaypoint( iWaypoint );
    if ( !CanTakeOrder() || !MIREO_VERIFY( pxWaypoint, "Vertex not found?!" ) )
        return FailOrder();

    m_xTeamOrders.m_iWaypoint = iWaypoint;
    return StartOrder( TOVAK_ORDER_GOTO_POSITION, pxWaypoint->m_xPosition );
}

bool Tovak_ServerEntity_BadGuy::FollowRoute( std::span<const int16_t> asWaypoints )
{
    if ( !CanTakeOrder() || !MIREO_VERIFY( !asWaypoints.empty(), "No Route" ) )
        return FailOrder();
    const Mireo_AI_Waypoint* const pxLast = Mireo_AI_Navigation_System::GetWaypoint( asWaypoints.back() );
    if ( !MIREO_VERIFY( pxLast, "Invalid destination WP" ) )
        return FailOrder();

    m_xTeamOrders.m_asRoute.assign( asWaypoints.begin(), asWaypoints.end() );
    return StartOrder( TOVAK_ORDER_FOLLOW_ROUTE, pxLast->m_xPosition );
}

bool Tovak_ServerEntity_BadGuy::GotoTeamTarget()
{
    Mireo_Vector_3 xPosition;
    if ( !CanTakeOrder() || GetTeamTargetPosition( xPosition ) < 0.0f )
        return FailOrder();
    return StartOrder( TOVAK_ORDER_GOTO_TARGET, xPosition );
}

bool Tovak_ServerEntity_BadGuy::GotoCoverNearTarget()
{
    const Tovak_ServerEntity_PhysicalObject* const pxTarget =
        Tovak_ServerEntity_PhysicalObject::FindByGuid( m_xTeamOrders.m_uTargetGuid );
    if ( !CanTakeOrder() || !MIREO_VERIFY( pxTarget, "Could not execute command because no target" ) )
        return FailOrder();

    Tovak_AI_CoverSpot xSpot;
    if ( IsTargetKnown() && Tovak_AI_Movement::FindCoverPoint( pxTarget->GetPosition(), *this, true, ORDERS_COVER_RANGE, xSpot ) )
    {
        m_pxAISystem->GetCover()->Hold( xSpot );
        m_bOrderFollowTarget = true;
        return StartOrder( TOVAK_ORDER_COVER_NEAR_TARGET, xSpot.m_xPosition );
    }

    const std::optional<Mireo_Vector_3> xSidestep = FindSidestep( GetPosition(), pxTarget->GetPosition() );
    if ( !xSidestep )
        return FailOrder();
    m_bOrderFollowTarget = false;
    return StartOrder( TOVAK_ORDER_COVER_NEAR_TARGET, *xSidestep );
}

bool Tovak_ServerEntity_BadGuy::HoldPosition()
{
    return CanTakeOrder() ? StartOrder( TOVAK_ORDER_HOLD_POSITION, GetPosition() ) : FailOrder();
}

bool Tovak_ServerEntity_BadGuy::ForgetActor( uint32_t uGuid )
{
    return m_pxAISystem->GetMemory()->ForgetActor( uGuid );
}

uint32_t Tovak_ServerEntity_BadGuy::ChooseTarget( uint32_t uLeaveOut )
{
    // For the team: the one whom he fights now counts no more than any other.
    Tovak_AI_TargetParams xParams = m_pxTargetSelection->GetSoldierParams();
    xParams.m_bAllowRemembered = true;
    xParams.m_uCurrentTarget = MIREO_GUID_UNREGISTERED;

    bool bVisible = false;
    Tovak_AI_MemoryRecord xBest;
    return m_pxAISystem->GetMemory()->ChooseBestTarget( xParams, bVisible, xBest, uLeaveOut ) ? xBest.m_uGuid
                                                                                              : MIREO_GUID_UNREGISTERED;
}

// ---- Questions ----

bool Tovak_ServerEntity_BadGuy::IsUnavailable() const
{
    return IsInactive() || m_abBehaviourFlag[TOVAK_BEHAVIOUR_HANDS_UP] || IsLocked() || m_iAggression > 0 || IsDefaultVariant() ||
           ShouldFollowGoal() || HasVantarRifle() || IsWeaponBusy() || GetRoomInSphereOfInfluence() <= ORDERS_LEAST_ROOM;
}

bool Tovak_ServerEntity_BadGuy::IsHostileTo( uint32_t uGuid ) const
{
    const Tovak_ServerEntity_PhysicalObject* const pxOther = Tovak_ServerEntity_PhysicalObject::FindByGuid( uGuid );
    return pxOther && IsHostileToTeam( pxOther->m_eTeam );
}

bool Tovak_ServerEntity_BadGuy::KnowsOtherActorThan( uint32_t uGuid ) const
{
    return m_pxAISystem->GetMemory()->HasSeenOtherThan( uGuid );
}

bool Tovak_ServerEntity_BadGuy::IsTargetKnown() const
{
    return MIREO_VERIFY( m_xTeamOrders.m_uTargetGuid != MIREO_GUID_UNREGISTERED, "Team has no target" ) &&
           m_pxAISystem->GetMemory()->HoldsActor( m_xTeamOrders.m_uTargetGuid );
}

float Tovak_ServerEntity_BadGuy::GetTeamTargetPosition( Mireo_Vector_3& xPosition ) const
{
    MIREO_ASSERT( m_bLocked, "Should be locked" );
    Tovak_AI_MemoryRecord xRecord;
    if ( m_xTeamOrders.m_uTargetGuid == MIREO_GUID_UNREGISTERED ||
         !m_pxAISystem->GetMemory()->GetActorRecord( m_xTeamOrders.m_uTargetGuid, xRecord ) )
        return ORDERS_TARGET_UNKNOWN;

    xPosition = xRecord.m_xPosition;
    return std::max( xRecord.m_fTime, 0.0f ); // what he knew before a load may be older than the clock
}
