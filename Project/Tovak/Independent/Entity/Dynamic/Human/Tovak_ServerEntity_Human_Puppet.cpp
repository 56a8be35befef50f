// A human whom a director leads.

#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"

#include "Ai/Tovak_AI_Movement.h"
#include "Ai/Tovak_AI_System.h"
#include "Core/Mireo_Timers.h"
#include "Director/Tovak_Director.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Network/Mireo_Network.h"
#include "Weapons/Tovak_Weapon_System.h"

#include <utility>

namespace
{
// Metres. Within the first two he is there, unless he is to walk the last steps.
constexpr float PUPPET_NEAR_DISTANCE = 1.5f;
constexpr float PUPPET_NEAR_HEIGHT = 1.0f;
// Serves twice: as the end of a slow approach, and as how far a goal may shift before a new route
// is asked for.
constexpr float PUPPET_EXACT_DISTANCE = 0.1f;

constexpr float PUPPET_APPROACH_SPEED = 2.0f;  // metres a second
constexpr float PUPPET_REQUEST_SECONDS = 1.0f; // between two requests for a route

// Radians in the level plane, from +x towards +z, so facing +z is a quarter turn. TurnPuppet turns
// it back into a direction with the cosine as x and the sine as z, and the two must agree.
float GetPuppetHeading( const Mireo_Matrix_3x3& xOrientation )
{
    const Mireo_Vector_3 xForward = xOrientation.GetColumn( 2 );
    return std::atan2( xForward.z, xForward.x );
}

// Null for an actor without an AI system; MovePuppet then sets his velocity directly.
Tovak_AI_Movement* GetPuppetsMovement( const Tovak_ServerEntity_Actor& xActor )
{
    return xActor.GetAISystem() ? xActor.GetAISystem()->GetMovement() : nullptr;
}
}

// ---- Attaching ----

bool Tovak_ServerEntity_Human::RequestAttachToDirector( uint32_t uOwner, int iArgument )
{
    // Asking again for the owner he already has is refused quietly; asking for another while he is
    // locked is reported.
    if ( uOwner == MIREO_GUID_UNREGISTERED || uOwner == m_uLockingGuid ||
         !MIREO_VERIFY( !IsLocked(), "Called RequestAttachToDirector whilst attached to another entity." ) )
        return false;

    const Tovak_ServerEntity_PhysicalObject* const pxOwner = Tovak_ServerEntity_PhysicalObject::FindByGuid( uOwner );
    if ( !MIREO_VERIFY( pxOwner, "Couldn't find entity to attach to." ) )
        return false;
    Tovak_Director* const pxDirector = pxOwner->GetSecondaryDirector();
    if ( !MIREO_VERIFY( pxDirector, "Entity claimed to be operable yet is returning no director." ) ||
         !pxDirector->RequestAttach( m_uGuid, iArgument ) )
        return false;

    // Nothing of his own has changed before this point, so a refusal by the director leaves him as
    // he was.
    m_uLockingGuid = uOwner;
    // Left set from an earlier detachment, this would make RequestDetachFromDirector refuse the
    // next one.
    m_bAITuneE = false;
    pxDirector->GetPuppetInstructions( *this, m_xCurrentPuppetInstructions );
    return true;
}

bool Tovak_ServerEntity_Human::RequestDetachFromDirector( uint32_t uOwner, int iArgument )
{
    if ( uOwner == MIREO_GUID_UNREGISTERED || m_bAITuneE || !IsLocked() ||
         !MIREO_VERIFY( uOwner == m_uLockingGuid, "RequestDetachFromDirector: attempted to detach from wrong director." ) ||
         !MIREO_VERIFY( Tovak_ServerEntity_PhysicalObject::FindByGuid( uOwner ), "Couldn't find entity to detach from." ) )
        return false;

    Tovak_Director* const pxDirector = GetLeadingDirector();
    if ( !MIREO_VERIFY( pxDirector, "Couldn't find director." ) )
        return false;
    // A yes is only remembered, so that the director is not asked twice. The lock itself stays
    // until his orders carry TOVAK_PUPPET_RELEASE and SubmitPuppetInstructions clears it.
    return m_bAITuneE = pxDirector->RequestDetach( m_uGuid, iArgument );
}

Tovak_Director* Tovak_ServerEntity_Human::GetLeadingDirector() const
{
    // Looked up by GUID on each call, so no pointer to the owner is kept. Callers have to deal
    // with null.
    const Tovak_ServerEntity_PhysicalObject* const pxOwner = Tovak_ServerEntity_PhysicalObject::FindByGuid( m_uLockingGuid );
    return pxOwner ? pxOwner->GetSecondaryDirector() : nullptr;
}

// ---- Frame ----

void Tovak_ServerEntity_Human::FollowDirector()
{
    if ( IsLocked() )
    {
        SubmitPuppetInstructions();
        StopMovement();
    }
    // Runs after a release too, so the animation in those last orders still replaces the old one
    // in m_ePuppetAnim.
    UpdatePuppet();

    // Asked a second time because SubmitPuppetInstructions may have released him. His orders are
    // then wiped, so that none carries over to the next director.
    if ( IsLocked() )
        NotifyPuppetProgress();
    else
        m_xCurrentPuppetInstructions = {};
}

void Tovak_ServerEntity_Human::SubmitPuppetInstructions()
{
    PuppetStruct& xOrders = m_xCurrentPuppetInstructions;
    // The director writes into the orders of the last call, in which UpdatePuppet has cleared the
    // flags he has carried out.
    if ( Tovak_Director* const pxDirector = GetLeadingDirector() )
        pxDirector->GetPuppetInstructions( *this, xOrders );
    else
        xOrders = { .m_uFlags = TOVAK_PUPPET_RELEASE }; // he has gone, with his owner

    if ( xOrders.HasFlag( TOVAK_PUPPET_RELEASE ) )
    {
        m_uLockingGuid = MIREO_GUID_UNREGISTERED;
        return;
    }

    MIREO_ASSERT( !xOrders.HasFlag( TOVAK_PUPPET_ALLOW_POSITION_CONTROL ) || !xOrders.HasFlag( TOVAK_PUPPET_USE_POSITION ),
                  "Error in PuppetStruct: Allowing entity control over position yet asking them to move to a certain position" );
    MIREO_ASSERT(
        !xOrders.HasFlag( TOVAK_PUPPET_ALLOW_ORIENTATION_CONTROL ) || !xOrders.HasFlag( TOVAK_PUPPET_USE_ORIENTATION ),
        "Error in PuppetStruct: Allowing entity control over orientation yet asking them to turn to a certain orientation" );
}

void Tovak_ServerEntity_Human::UpdatePuppet()
{
    PuppetStruct& xOrders = m_xCurrentPuppetInstructions;
    m_ePuppetAnim = xOrders.m_eAnim;
    // Once set it outlasts the orders that brought it; nothing here clears it.
    m_bPuppetFlagLatched |= xOrders.HasFlag( TOVAK_PUPPET_LATCHED );
    if ( xOrders.HasFlag( TOVAK_PUPPET_EMPTY_HANDS ) && GetWeaponSystem() && !IsPlayer() )
        GetWeaponSystem()->SelectItem( TOVAK_ITEM_EMPTYHANDS, false );
    // Without a physics object none of the flags below is worked off.
    if ( !m_pxDynamicObject )
        return;

    // He may move only if he has a place to go to or control over his own position, and not during
    // a landing. The asserts in SubmitPuppetInstructions rule out both flags at once.
    if ( !xOrders.HasFlag( TOVAK_PUPPET_USE_POSITION | TOVAK_PUPPET_ALLOW_POSITION_CONTROL ) || m_bPlayingLandAnim )
        StopBody();
    if ( xOrders.HasFlag( TOVAK_PUPPET_USE_ORIENTATION ) )
        TurnPuppet();
    if ( xOrders.HasFlag( TOVAK_PUPPET_USE_POSITION ) )
        MovePuppet();
    if ( xOrders.HasFlag( TOVAK_PUPPET_WAIT_FOR_ANIM | TOVAK_PUPPET_WAIT_FOR_IDLE ) )
        WaitForClientHalf();
}

bool Tovak_ServerEntity_Human::IsNearPuppetPosition() const
{
    const Mireo_Vector_3 xWay = m_xCurrentPuppetInstructions.m_xPosition - GetPosition();
    // Height is judged apart, so a man on the floor above is not near. Level offsets of 1.2 and
    // 0.5 give 1.44 + 0.25 = 1.69, which is less than 1.5 squared, 2.25.
    return std::abs( xWay.y ) < PUPPET_NEAR_HEIGHT &&
           xWay.Horizontal().MagnitudeSquared() < PUPPET_NEAR_DISTANCE * PUPPET_NEAR_DISTANCE;
}

void Tovak_ServerEntity_Human::TurnPuppet()
{
    PuppetStruct& xOrders = m_xCurrentPuppetInstructions;
    // A dying man is turned only if his body is to be snapped, and a living one who is no player
    // must first be near his place. The flag stays set on this return, so the turn is still owed.
    if ( IsDying() ? !xOrders.HasFlag( TOVAK_PUPPET_SNAP_BODY ) : !IsPlayer() && !IsNearPuppetPosition() )
        return;

    const float fHeading = GetPuppetHeading( GetOrientation() );
    // The remainder picks the shorter way round: from 170 to -170 degrees the difference of -340
    // becomes 20.
    float fTurn = std::remainder( GetPuppetHeading( xOrders.m_xOrientation ) - fHeading, Mireo_Maths::Deg360 );
    const float fLargestStep = GetMaxTurnRate() * Mireo_Timers::GetGameFrameTime();
    // A dying man takes the whole turn at once. Others finish when less than one step is left, and
    // until then turn by a full step.
    if ( IsDying() || std::abs( fTurn ) < fLargestStep )
        xOrders.ClearFlags( TOVAK_PUPPET_USE_ORIENTATION );
    else
        fTurn = std::copysign( fLargestStep, fTurn );
    m_pxDynamicObject->SetOrientationFromDirection( { std::cos( fHeading + fTurn ), 0.0f, std::sin( fHeading + fTurn ) } );
}

void Tovak_ServerEntity_Human::MovePuppet()
{
    PuppetStruct& xOrders = m_xCurrentPuppetInstructions;
    if ( IsDying() )
    {
        if ( xOrders.HasFlag( TOVAK_PUPPET_SNAP_BODY ) )
            MoveByHand( xOrders.m_xPosition );
        // Cleared whether or not he was moved, so that a dying man does not keep his director
        // waiting for an arrival.
        xOrders.ClearFlags( TOVAK_PUPPET_USE_POSITION | TOVAK_PUPPET_WAIT_FOR_ARRIVAL );
        m_xPuppetVelocity = {};
        return;
    }

    Tovak_AI_Movement* const pxMovement = GetPuppetsMovement( *this );
    // Farther off, he is sent by a route if he has a movement system. If not, his velocity is the
    // whole way that is left: 3 metres a second at 3 metres, and less as he comes closer.
    if ( IsNearPuppetPosition() )
        WalkPuppetsLastSteps( pxMovement );
    else if ( pxMovement )
        RequestPuppetRoute( *pxMovement );
    else
        m_xPuppetVelocity = xOrders.m_xPosition - GetPosition();
}

void Tovak_ServerEntity_Human::WalkPuppetsLastSteps( Tovak_AI_Movement* pxMovement )
{
    PuppetStruct& xOrders = m_xCurrentPuppetInstructions;
    Mireo_Vector_3 xDirection = ( xOrders.m_xPosition - GetPosition() ).Horizontal();
    const float fDistance = xDirection.Normalise();
    // These two are read before the flags are cleared below, because the tests at the end still
    // need them.
    const bool bSlowApproach = xOrders.HasFlag( TOVAK_PUPPET_SLOW_APPROACH );
    const bool bEndsRoute = xOrders.HasFlag( TOVAK_PUPPET_WAIT_FOR_ARRIVAL ) && xOrders.HasFlag( TOVAK_PUPPET_END_ROUTE );

    if ( bSlowApproach && fDistance > PUPPET_EXACT_DISTANCE )
    {
        // No farther than to the place, however long the frame.
        const float fSeconds = Mireo_Timers::GetGameFrameTime();
        // With 0.15 metres left and a frame of 0.1 seconds, full speed would cover 0.2, so it
        // drops to 0.15 / 0.1 = 1.5 metres a second.
        m_xPuppetVelocity =
            xDirection * ( PUPPET_APPROACH_SPEED * fSeconds > fDistance ? fDistance / fSeconds : PUPPET_APPROACH_SPEED );
    }
    else
    {
        // Without a slow approach he counts as arrived as soon as he is near, up to 1.5 metres
        // off.
        xOrders.ClearFlags( TOVAK_PUPPET_USE_POSITION | TOVAK_PUPPET_SLOW_APPROACH | TOVAK_PUPPET_WAIT_FOR_ARRIVAL );
        m_xPuppetVelocity = {};
        m_bRouteNotEnded = true;
    }

    // On a slow approach his velocity is set by hand, so a route must not steer him as well.
    if ( pxMovement && ( bSlowApproach || bEndsRoute ) )
        pxMovement->ClearRoute();
    if ( bSlowApproach || ( pxMovement && bEndsRoute ) )
        ApplyToDynamicObject( m_xPuppetVelocity );
}

void Tovak_ServerEntity_Human::RequestPuppetRoute( Tovak_AI_Movement& xMovement )
{
    m_fRouteRequestTimer -= Mireo_Timers::GetGameFrameTime();
    if ( m_fRouteRequestTimer >= 0.0f )
        return;
    // Added and not set, so that an overshoot counts towards the next wait: -0.02 becomes 0.98.
    m_fRouteRequestTimer += PUPPET_REQUEST_SECONDS;

    const Mireo_Vector_3& xTarget = m_xCurrentPuppetInstructions.m_xPosition;
    Tovak_AI_MovementRequest xRequest( xTarget, TOVAK_MOVE_DEFAULT, TOVAK_UPDATE_PUPPET, TOVAK_ARRIVAL_PUPPET );
    // Afresh only if OnPuppetRouteEnded has reported the end of the last route. The exchange sets
    // the flag again in the same step, even if no move is started below.
    xRequest.m_bAfresh = !std::exchange( m_bRouteNotEnded, true );
    // A move already under way to within 0.1 metres of the target is left alone.
    if ( !xMovement.IsMoving() ||
         !xTarget.IsWithinDistanceSquared( xMovement.GetGoalPosition(), PUPPET_EXACT_DISTANCE * PUPPET_EXACT_DISTANCE ) )
        xMovement.StartMove( xRequest );
}

void Tovak_ServerEntity_Human::WaitForClientHalf()
{
    // Where nothing is shown there is nothing to wait for.
    PuppetStruct& xOrders = m_xCurrentPuppetInstructions;
    const Tovak_ClientEntity_Human* const pxClient = GetClientHuman();
    if ( xOrders.m_eAnim == TOVAK_ANIM_NULL || HasShownToEnd( xOrders.m_eAnim ) )
        xOrders.ClearFlags( TOVAK_PUPPET_WAIT_FOR_ANIM );
    if ( !pxClient || pxClient->IsUpperBodyFree() )
        xOrders.ClearFlags( TOVAK_PUPPET_WAIT_FOR_IDLE );
}

bool Tovak_ServerEntity_Human::HasShownToEnd( int eAnim ) const
{
    const Tovak_ClientEntity_Human* const pxClient = GetClientHuman();
    // Where no local player can watch, the animation counts as shown, or the orders would wait for
    // ever.
    if ( !pxClient )
        return !Mireo_Network::HasLocalPlayers(); // else it is about to be made
    // Both halves are needed, since the client half may still be showing the end of another
    // animation.
    return pxClient->GetPrimaryAnim() == eAnim && pxClient->IsPrimaryAnimFinished();
}

void Tovak_ServerEntity_Human::NotifyPuppetProgress()
{
    // Repeated in each call for as long as the orders stay complete.
    if ( Tovak_Director* const pxDirector = GetLeadingDirector(); pxDirector && m_xCurrentPuppetInstructions.IsComplete() )
        pxDirector->OnPuppetInstructionsDone( m_uGuid );
}

// ---- The callbacks of his move ----

bool Tovak_ServerEntity_Human::UpdateGenericGotoFollowGoal( Tovak_ServerEntity_Actor* pxActor )
{
    // This checks and does no more; the goal is not moved here. The tests stand in this order
    // because the later ones use the pointer that the first has checked.
    return MIREO_VERIFY( pxActor, "Passed a NULL this to Tovak_ServerEntity_Human::UpdateGenericGotoFollowGoal" ) &&
           MIREO_VERIFY( pxActor->IsHuman(), "Passed a non-Human to Tovak_ServerEntity_Human::UpdateGenericGotoFollowGoal" ) &&
           MIREO_VERIFY( GetPuppetsMovement( *pxActor ), "AI system or goto data invalid" );
}

bool Tovak_ServerEntity_Human::OnPuppetRouteEnded( Tovak_ServerEntity_Actor* pxActor )
{
    // Makes the next request in RequestPuppetRoute an afresh one. The cast relies on the check
    // above it.
    if ( MIREO_VERIFY( pxActor && pxActor->IsHuman(), "Actor wasn't Human" ) )
        static_cast<Tovak_ServerEntity_Human*>( pxActor )->m_bRouteNotEnded = false;
    return true;
}
