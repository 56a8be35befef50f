/*
 * Runs one human through numbered steps for the derived classes. RequestAttach takes him on at
 * step 0; GetPuppetInstructions then fetches the step's instructions once and times them, and
 * OnPuppetInstructionsDone passes the end of the step to OnStepDone, which begins another step,
 * releases him or breaks off. Process looks after him in every frame. The helpers at the end build
 * approaches and performances, and test whether a body is within reach.
 */
#include "Director/Tovak_Director_Solo.h"

#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_EntityRecord.h"

#include <utility>

namespace
{
// Seconds. A player is never led more than a few paces, and waits at his keys meanwhile.
constexpr float SOLO_LONGEST_WALK_OF_PLAYER = 1.5f;
constexpr float SOLO_LONGEST_WALK = 30.0f;
constexpr float SOLO_LONGEST_PERFORMANCE = 8.0f;

// Metres.
constexpr float SOLO_BODY_REACH = 1.6f;
constexpr float SOLO_EYE_HEIGHT = 0.8f;  // of one who kneels
constexpr float SOLO_BODY_HEIGHT = 0.3f; // above its place, clear of the ground

float Solo_GetTimeLimit( const Tovak_ServerEntity_Human& xActor, const PuppetStruct& xInstructions )
{
    if ( !xInstructions.HasFlag( TOVAK_PUPPET_USE_POSITION | TOVAK_PUPPET_USE_ORIENTATION ) )
        return SOLO_LONGEST_PERFORMANCE;
    return xActor.IsPlayer() && xInstructions.HasFlag( TOVAK_PUPPET_USE_POSITION ) ? SOLO_LONGEST_WALK_OF_PLAYER
                                                                                   : SOLO_LONGEST_WALK;
}

// His place is where his feet were when he fell.
Mireo_Vector_3 Solo_GetMiddleOfBody( const Tovak_ServerEntity_Human& xBody )
{
    const Mireo_Vector_3 xChest = xBody.GetTargetPosition();
    return { xChest.x, xBody.GetPosition().y, xChest.z };
}

bool Solo_IsInSight( const Mireo_Vector_3& xFeet, const Mireo_Vector_3& xPlace, uint32_t uActor )
{
    const Mireo_Vector_3 xEye = xFeet - Mireo_Vector_3{ 0.0f, SOLO_EYE_HEIGHT, 0.0f };
    const Mireo_LOS_InputData xWay =
        Mireo_LOS_InputData::Between( xEye, xPlace - Mireo_Vector_3{ 0.0f, SOLO_BODY_HEIGHT, 0.0f }, uActor );
    // Two points that coincide leave no ray to test, and count as in sight.
    return !std::isnormal( xWay.m_fMaxLength ) || Mireo_LOS::TestStaticLOS( xWay ).m_fDistanceToIntersection >= xWay.m_fMaxLength;
}

// His chest may lie in a wall, and his feet too; hardly both.
bool Solo_ReachesBodyFrom( const Mireo_Vector_3& xFeet, const Tovak_ServerEntity_Human& xBody, uint32_t uActor )
{
    const Mireo_Vector_3 xMiddle = Solo_GetMiddleOfBody( xBody );
    // The nearer of the two places decides on reach, while sight of either is enough.
    const float fDistance = std::min( ( xMiddle - xFeet ).Magnitude(), ( xBody.GetPosition() - xFeet ).Magnitude() );
    return fDistance < SOLO_BODY_REACH &&
           ( Solo_IsInSight( xFeet, xBody.GetPosition(), uActor ) || Solo_IsInSight( xFeet, xMiddle, uActor ) );
}
}

void Tovak_Director_Solo::StepFields( Mireo_RecordCursor& xRecord, int iLastStep )
{
    xRecord.Field( m_uActorGuid );
    Tovak_CheckedField( xRecord, m_iStep, 0, iLastStep );
    // Begins the loaded step afresh, so its instructions are built again and its clock starts at
    // zero.
    if ( xRecord.IsReading() )
        BeginStep( m_iStep );
}

// ---- Frame ----

void Tovak_Director_Solo::Process()
{
    if ( !IsBusy() )
        return;

    Human* const pxActor = FindActor();
    // He is also lost when another owner has locked him in the meantime.
    if ( !pxActor || pxActor->m_uLockingGuid != m_uOwnerGuid || pxActor->IsDying() || pxActor->IsInactive() )
        BreakOff();
    else
        Watch( *pxActor );
}

void Tovak_Director_Solo::GetPuppetInstructions( Human& xHuman, PuppetStruct& xInstructions )
{
    if ( !IsLeading( xHuman.GetGuid() ) )
    {
        xInstructions = { .m_uFlags = TOVAK_PUPPET_RELEASE };
        return;
    }

    // Built once for each step; in later frames the caller's copy is only steered, and keeps the
    // tasks that it has left.
    if ( !std::exchange( m_bInstructed, true ) )
        xInstructions = GetInstructions( xHuman );
    SteerApproach( xHuman, xInstructions );

    m_fStepSeconds += Mireo_Timers::GetGameFrameTime();
    // Without tasks the instructions count as done, and OnStepDone runs wherever he stands. A
    // player who is led against a wall gets there after 1.5 s, so a derived class must check for
    // itself that he has arrived, as with HasReachedBody.
    if ( m_fStepSeconds > Solo_GetTimeLimit( xHuman, xInstructions ) )
        xInstructions.ClearFlags( TOVAK_PUPPET_EVERY_TASK );
}

void Tovak_Director_Solo::OnPuppetInstructionsDone( uint32_t uGuid )
{
    // Until he has fetched the instructions of the present step, a report can only concern the
    // step before, and would skip this one.
    if ( Human* const pxActor = FindActor(); pxActor && IsLeading( uGuid ) && m_bInstructed )
        OnStepDone( *pxActor );
}

// ---- Events ----

bool Tovak_Director_Solo::RequestAttach( uint32_t uGuid, int )
{
    const Human* const pxActor = Human::FindByGuid( uGuid );
    if ( IsBusy() || !pxActor || pxActor->IsDying() || pxActor->IsInactive() || !Accepts( *pxActor ) )
        return false;

    m_uActorGuid = uGuid;
    BeginStep( 0 );
    return true;
}

bool Tovak_Director_Solo::RequestDetach( uint32_t uGuid, int )
{
    // A guid that isn't being led changes nothing, and the answer is still yes.
    OnActorKilled( uGuid );
    return true;
}

void Tovak_Director_Solo::OnActorKilled( uint32_t uGuid )
{
    if ( IsLeading( uGuid ) )
        BreakOff();
}

void Tovak_Director_Solo::BeginStep( int iStep )
{
    m_iStep = iStep;
    m_bInstructed = false;
    m_fStepSeconds = 0.0f;
}

// He learns of it when he next asks for instructions.
void Tovak_Director_Solo::Release()
{
    m_uActorGuid = MIREO_GUID_UNREGISTERED;
    BeginStep( 0 );
}

void Tovak_Director_Solo::BreakOff()
{
    // The hook must run before Release: it finds the player by the guid that Release clears. When
    // nobody is led it isn't called at all.
    if ( IsBusy() )
        OnBrokenOff();
    Release();
}

// ---- Questions ----

Tovak_ServerEntity_Human* Tovak_Director_Solo::FindActor() const
{
    return Human::FindByGuid( m_uActorGuid );
}

Tovak_ServerEntity_Player* Tovak_Director_Solo::FindPlayer() const
{
    return Tovak_ServerEntity_Player::FindByGuid( m_uActorGuid );
}

PuppetStruct Tovak_Director_Solo::MakeApproachToBody( const Human& xActor, const Human& xBody, float fGap )
{
    const Mireo_Vector_3 xMiddle = Solo_GetMiddleOfBody( xBody );
    Mireo_Vector_3 xFacing = ( xMiddle - xActor.GetPosition() ).Horizontal();
    if ( !std::isnormal( xFacing.Normalise() ) )
        xFacing = xActor.GetOrientation().GetColumn( 2 );
    // For a body whose middle is 3 m away and a gap of 0.7 m, he is sent 2.3 m towards it.
    return MakeApproach( xMiddle - xFacing * fGap, xFacing, TOVAK_PUPPET_SLOW_APPROACH );
}

bool Tovak_Director_Solo::HasReachedBody( const Human& xActor, const Human& xBody )
{
    return Solo_ReachesBodyFrom( xActor.GetPosition(), xBody, xActor.GetGuid() );
}

bool Tovak_Director_Solo::WillReachBody( const Human& xActor, const Human& xBody, float fGap )
{
    constexpr int PACES = 4; // he makes for the place anew after each, and so gets past corners

    const Mireo_Dynamic_Object& xBlock = *xActor.GetDynamicObject();
    const Mireo_Vector_3 xPlace = MakeApproachToBody( xActor, xBody, fGap ).m_xPosition;
    Mireo_Vector_3 xFeet = xActor.GetPosition();
    // Each pace starts where the last one was stopped and heads for the same place. It ends early
    // once the body is within reach, so a wall near the goal does no harm if he can reach past it.
    for ( int iPace = 0; iPace < PACES && !Solo_ReachesBodyFrom( xFeet, xBody, xActor.GetGuid() ); ++iPace )
        Mireo_Dynamics_System::TestMove( *xBlock.GetCollisionObject(), xFeet, ( xPlace - xFeet ).Horizontal(), xFeet,
                                         xBlock.GetId() );
    return Solo_ReachesBodyFrom( xFeet, xBody, xActor.GetGuid() );
}

PuppetStruct Tovak_Director_Solo::MakePerformance( int eAnim, uint32_t uMoreFlags )
{
    return { .m_eAnim = eAnim,
             .m_uFlags = TOVAK_PUPPET_WAIT_FOR_ANIM | TOVAK_PUPPET_WAIT_FOR_IDLE | TOVAK_PUPPET_LATCHED |
                         TOVAK_PUPPET_SHOWN_TO_CLIENTS | TOVAK_PUPPET_EMPTY_HANDS | uMoreFlags };
}
