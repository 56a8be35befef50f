#include "Network/Tovak_Message_Player.h"

#include "Core/Mireo_LOS.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_WallRecognition.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"

namespace
{
// Metres, seconds and radians.
constexpr float STEP_SPEED_OF_AXIS = 4.0f;
constexpr float STEP_TOP_SPEED = 9.0f;
constexpr float STEP_INDOOR_SPEED = 5.0f;
constexpr float STEP_CARRYING_SPEED = 6.0f;
constexpr float STEP_HUGGING_SPEED = 2.5f;
constexpr float STEP_STILL_SPEED = 0.01f;
constexpr float STEP_ACCELERATION = 10.0f;
constexpr float STEP_BRAKING = 15.0f; // also how hard he can swerve
constexpr float STEP_FOOTHOLD_SECONDS = 0.04f;
constexpr float STEP_FOOTHOLD_DEPTH = 1.0f;
constexpr float STEP_SLIDE_RATE = 6.0f;
constexpr float STEP_LIMITED_TURN_RATE = Mireo_Maths::Deg270;
constexpr float STEP_INDOOR_RAMP_RATE = 1.25f;

constexpr float STEP_LEAN_REACH = 0.4f;
constexpr float STEP_LEANING_STRAFE = 0.01f; // of the axis
constexpr float STEP_SHORTEST_LEAN_SECONDS = 0.0001f;

constexpr float STEP_WIRE_LENGTH = 15.0f;
constexpr float STEP_WIRE_SLACK = 0.5f; // beyond that it pulls him back
constexpr float STEP_WIRE_NEAREST = 1.0f;
constexpr float STEP_WIRE_STRAFE_PER_METRE = 0.25f;
constexpr float STEP_WIRE_MOST_STRAFE = 0.5f;

constexpr float STEP_CROWD_DISTANCE = 1.01f;
constexpr float STEP_CROWD_LEAST_SPEED = 3.0f;

constexpr float STEP_HUG_ENTRY_SECONDS = 0.5f;
constexpr float STEP_HUG_LEAST_DESIRE_SQUARED = 0.001f;
constexpr float STEP_HUG_SURVEY_HEIGHT = 1.0f;
constexpr float STEP_HUG_SURVEY_RANGE = 4.0f;

using Step_Vector = Mireo_Vector_3;

Step_Vector Step_Limit( const Step_Vector& xVector, float fLength )
{
    return xVector.MagnitudeSquared() > fLength * fLength ? xVector.Normalised() * fLength : xVector;
}

// What the dynamics have left of his last drive shows the way along whatever he has run into: his legs take that way.
void Step_AlignWithSlide( const Mireo_Dynamic_Object& xBody, Step_Vector& xWalking, float fSeconds )
{
    if ( !xBody.m_bCollided || xBody.GetDriveVelocity().MagnitudeSquared() <= STEP_STILL_SPEED * STEP_STILL_SPEED )
        return;

    const Step_Vector xSlide = xBody.GetDriveVelocity().Normalised().Horizontal();
    const float fLevelShare = xSlide.Magnitude();
    const float fAlong =
        fLevelShare > 0.001f ? std::max( Step_Vector::DotProduct( xSlide, xWalking ) / fLevelShare, 0.0f ) : 1.0f;
    const Step_Vector xAligned = { xSlide.x * fAlong, xWalking.y, xSlide.z * fAlong };
    xWalking = Mireo_Maths::Lerp( xWalking, xAligned, std::min( STEP_SLIDE_RATE * fSeconds, 1.0f ) );
}

void Step_Turn( Mireo_Dynamic_Object& xBody, float fYaw, const Tovak_MoveRules& xRules )
{
    if ( xRules.m_xTether )
    {
        const Step_Vector xToTether = ( *xRules.m_xTether - xBody.GetPosition() ).Horizontal();
        if ( xToTether.Magnitude() > 0.00001f )
            xBody.SetOrientationFromDirection( xToTether );
        return;
    }
    if ( !xRules.m_bMayTurn )
        return;

    if ( xRules.m_bLimitedTurn )
    {
        const Step_Vector xForward = xBody.GetOrientation().GetColumn( 2 );
        const float fHeading = std::atan2( xForward.x, xForward.z );
        const float fMostTurn = STEP_LIMITED_TURN_RATE * xRules.m_fSeconds;
        fYaw = fHeading + std::clamp( std::remainder( fYaw - fHeading, Mireo_Maths::Deg360 ), -fMostTurn, fMostTurn );
    }
    xBody.SetOrientationFromEuler( { 0.0f, fYaw, 0.0f } );
}

// The axes are x sideways, y forwards.
Mireo_Vector_2 Step_KeepOnWire( Mireo_Vector_2 xAxes, const Step_Vector& xToTether )
{
    const float fLength = xToTether.Magnitude();
    if ( fLength > STEP_WIRE_LENGTH + STEP_WIRE_SLACK )
        xAxes.y = 1.0f;
    else if ( fLength > STEP_WIRE_LENGTH )
        xAxes.y = std::max( xAxes.y, 0.0f );

    const float fRadius = xToTether.Horizontal().Magnitude();
    if ( fRadius < STEP_WIRE_NEAREST )
        return { 0.0f, std::min( xAxes.y, 0.0f ) };
    const float fMostStrafe = std::min( STEP_WIRE_STRAFE_PER_METRE * fRadius, STEP_WIRE_MOST_STRAFE );
    return { std::clamp( xAxes.x, -fMostStrafe, fMostStrafe ), xAxes.y };
}

float Step_GetTopSpeed( const Tovak_MoveRules& xRules )
{
    float fIndoors = xRules.m_fIndoorFactor;
    if ( Tovak_Game_Mode::IsGameNetworked() )
    {
        const Tovak_Custom_Rules& xCustom = Tovak_Game_Mode::GetModeOptions().m_xCustomRules;
        fIndoors = std::clamp( ( 1.0f - ( xCustom.m_bEnabled ? xCustom.m_fMovementPenalty : 0.0f ) ) * fIndoors, 0.0f, 1.0f );
    }
    const float fSpeed = Mireo_Maths::Lerp( STEP_TOP_SPEED, STEP_INDOOR_SPEED, fIndoors );
    return xRules.m_bCarrying ? std::min( fSpeed, STEP_CARRYING_SPEED ) : fSpeed;
}

void Step_Accelerate( Step_Vector& xWalking, const Step_Vector& xDesired, float fSeconds )
{
    const float fSpeed = xWalking.Magnitude();
    const Step_Vector xChange = xDesired - xWalking;
    if ( ( fSpeed <= STEP_STILL_SPEED && xDesired.Magnitude() <= STEP_STILL_SPEED ) || xChange.Magnitude() <= 0.001f )
        return;

    const Step_Vector xAhead = ( fSpeed < STEP_STILL_SPEED ? xDesired : xWalking ).Normalised();
    const float fWantedAlong = Step_Vector::DotProduct( xChange, xAhead );
    const float fAlong = std::clamp( fWantedAlong, -STEP_BRAKING * fSeconds, STEP_ACCELERATION * fSeconds );
    const Step_Vector xAcross = Step_Limit( xChange - xAhead * fWantedAlong, STEP_BRAKING * fSeconds );

    // Braking must not throw him into reverse, unless that is where he wants to go.
    const bool bOvershoots = fAlong < -fSpeed && Step_Vector::DotProduct( xWalking, xDesired ) > -STEP_STILL_SPEED;
    xWalking = bOvershoots ? Step_Vector{} : xWalking + xAcross + xAhead * fAlong;
}

bool Step_IsInTheWay( const Tovak_ServerEntity_Human& xHuman )
{
    if ( xHuman.IsDying() || xHuman.IsInactive() )
        return false;

    // One who stays with a player doesn't shove him about.
    return !xHuman.IsBadGuy() ||
           !Tovak_Game_Core::FindPlayerByGuid( static_cast<const Tovak_ServerEntity_BadGuy&>( xHuman ).GetLeaderGuid() );
}

// Where he wants to go counts as much as all of them together, or two could hold him at a wall for ever. And it does so even
// before his legs have gathered speed: between two and a wall they never would.
Step_Vector Step_PushOutOfCrowd( uint32_t uGuid, const Step_Vector& xPosition, const Step_Vector& xDrive,
                                 const Tovak_MoveState& xState )
{
    const float fSpeed = xState.m_xWalking.Magnitude();
    const float fPushSpeed = std::max( fSpeed, STEP_CROWD_LEAST_SPEED );
    const bool bSetsOff = fSpeed < fPushSpeed && xState.m_xDesired != Step_Vector{};
    const Step_Vector xWay = bSetsOff ? xState.m_xDesired.Normalised() * fPushSpeed : xDrive;
    Step_Vector xPush = {};
    int iPeople = 0;
    Tovak_ServerEntity_Human::s_xHumanList.ForEach( [&]( const Tovak_ServerEntity_Human& xHuman ) {
        if ( xHuman.GetPosition().IsWithinDistanceSquared( xPosition, STEP_CROWD_DISTANCE * STEP_CROWD_DISTANCE ) &&
             xHuman.GetGuid() != uGuid && Step_IsInTheWay( xHuman ) )
        {
            xPush += ( xPosition - xHuman.GetPosition() ).Horizontal().Normalised() * fPushSpeed;
            ++iPeople;
        }
    } );
    return xPush == Step_Vector{} ? xDrive
                                  : ( xWay * static_cast<float>( iPeople ) + xPush ).Normalised().Horizontal() * fPushSpeed;
}

// Over a ledge or down a steep slope he is in the air for a moment, and yet he must be able to stop and turn there.
bool Step_IsGroundNear( const Mireo_Dynamic_Object& xBody )
{
    Step_Vector xEnd;
    const Step_Vector xDown = { 0.0f, STEP_FOOTHOLD_DEPTH, 0.0f };
    Mireo_Dynamics_System::TestMove( *xBody.GetCollisionObject(), xBody.GetPosition(), xDown, xEnd, xBody.GetId() );
    return xEnd.y < xBody.GetPosition().y + 0.95f * STEP_FOOTHOLD_DEPTH;
}

// Straight ahead, and half right and half left as far as a wall square to that would be.
int Step_CountWallProbes( uint32_t uGuid, const Step_Vector& xPosition, const Step_Vector& xAhead )
{
    const Step_Vector xStart = xPosition - Step_Vector{ 0.0f, Tovak_WallRecognition::REACH_HEIGHT, 0.0f };
    const Step_Vector xSide = Step_Vector{ xAhead.z, 0.0f, -xAhead.x }.Normalised();
    int iHits = 0;
    for ( Step_Vector xWay : { xAhead, xAhead + xSide, xAhead - xSide } )
    {
        const float fLength = xWay.Normalise() * Tovak_WallRecognition::REACH;
        iHits += Mireo_LOS::TestStaticLOS( { xStart, xWay, uGuid, fLength } ).m_bHitWorld;
    }
    return iHits;
}

TovakWallHug Step_FindHug( uint32_t uGuid, const Mireo_Dynamic_Object& xBody, const Mireo_Matrix_3x3& xAxes,
                           const Step_Vector& xDesired )
{
    const Step_Vector xPoint = xBody.GetPosition() - Step_Vector{ 0.0f, STEP_HUG_SURVEY_HEIGHT, 0.0f };
    const auto xWall =
        Tovak_WallRecognition::RecogniseWall( xPoint, uGuid, STEP_HUG_SURVEY_RANGE, Tovak_WallRecognition::MAX_RAYS );
    if ( !xWall )
        return TovakWallHug_None;

    const TovakWallHug eHug =
        Tovak_WallRecognition::GetStandingHug( Tovak_WallRecognition::GetWallAngle( xPoint, xAxes.GetColumn( 2 ), *xWall ) );
    const bool bMoving = xBody.GetDriveVelocity().Magnitude() > Tovak_WallRecognition::MOVING_SPEED;
    return bMoving ? Tovak_WallRecognition::GetMovingHug( eHug, xDesired, xAxes ) : eHug;
}

// He must be found pushing against the wall twice, some time apart, and not have run along it meanwhile.
void Step_TryToHugWall( uint32_t uGuid, const Mireo_Dynamic_Object& xBody, const Mireo_Matrix_3x3& xAxes, bool bProne,
                        float fSeconds, Tovak_MoveState& xState )
{
    Tovak_WallHugEntry& xEntry = xState.m_xWallEntry;
    if ( xEntry.m_bPending )
    {
        xEntry.m_fSeconds += fSeconds;
        if ( xEntry.m_fSeconds < STEP_HUG_ENTRY_SECONDS )
            return;
        if ( ( xBody.GetPosition() - xEntry.m_xPosition ).Magnitude() > STEP_HUGGING_SPEED * xEntry.m_fSeconds )
        {
            xEntry = {};
            return;
        }
    }
    if ( bProne || xState.m_eWallHug != TovakWallHug_None ||
         xState.m_xDesired.MagnitudeSquared() < STEP_HUG_LEAST_DESIRE_SQUARED )
        return;

    const int iHits = Step_CountWallProbes( uGuid, xBody.GetPosition(), xState.m_xDesired.Normalised() );
    if ( iHits == 0 )
        xEntry = {};
    const TovakWallHug eHug = iHits == 3 ? Step_FindHug( uGuid, xBody, xAxes, xState.m_xDesired ) : TovakWallHug_None;
    if ( eHug == TovakWallHug_None )
        return;

    if ( xEntry.m_bPending )
        xState.m_eWallHug = eHug;
    xEntry = { !xEntry.m_bPending, 0.0f, xBody.GetPosition() };
}

// Along the ground: 0 to the right, 2 ahead.
Step_Vector Step_GetAxis( const Mireo_Matrix_3x3& xAxes, int iColumn )
{
    return xAxes.GetColumn( iColumn ).Horizontal().Normalised();
}

void Step_FollowKeys( uint32_t uGuid, const Mireo_Dynamic_Object& xBody, const Mireo_Matrix_3x3& xAxes,
                      const Tovak_Msg_Player_Commands& xCommand, const Tovak_MoveRules& xRules, Tovak_MoveState& xState )
{
    // Who predicts is rooted by his commands: his animations run at another time here.
    const Tovak_ClientEntity_Player* const pxShown = Tovak_ClientEntity_Player::FindByGuid( uGuid );
    if ( ( pxShown && pxShown->IsRootedByAnimation() && !xBody.m_bIsInternetPlayer ) ||
         ( !xRules.m_bMayMove && !xRules.m_bKeepDesired ) )
    {
        xState.m_xDesired = {};
    }
    else if ( xRules.m_bMayMove )
    {
        Mireo_Vector_2 xInput = { xCommand.GetStrafe() * ( xCommand.Has( TovakCommand_Leaning ) ? STEP_LEANING_STRAFE : 1.0f ),
                                  xCommand.GetWalk() };
        if ( xRules.m_xTether )
            xInput = Step_KeepOnWire( xInput, *xRules.m_xTether - xBody.GetPosition() );
        xState.m_xDesired =
            Step_Limit( ( Step_GetAxis( xAxes, 2 ) * xInput.y + Step_GetAxis( xAxes, 0 ) * xInput.x ) * STEP_SPEED_OF_AXIS,
                        Step_GetTopSpeed( xRules ) );
    }
}

// In short frames a walker doesn't sink far enough to touch the ground in each. And who climbs a ledge touches nothing: without a
// foothold he would float up at the speed at which he had met it, whatever the keys say.
void Step_MoveLegs( const Mireo_Dynamic_Object& xBody, float fSeconds, Tovak_MoveState& xState )
{
    const bool bTouching = xBody.m_bOnGround || xBody.m_bCollided || xBody.m_bSteppingUp;
    xState.m_fSecondsInAir = bTouching ? 0.0f : xState.m_fSecondsInAir + fSeconds;
    if ( fSeconds > 0.0f && xState.m_fSecondsInAir < STEP_FOOTHOLD_SECONDS )
        Step_Accelerate( xState.m_xWalking, xState.m_xDesired, fSeconds );
    else if ( fSeconds > 0.0f && Step_IsGroundNear( xBody ) )
        Step_Accelerate( xState.m_xWalking, Step_Limit( xState.m_xDesired, xState.m_xWalking.Magnitude() ), fSeconds );
}
}

float Tovak_MoveRules::RampIndoorFactor( float fFactor, bool bInside, float fSeconds )
{
    return std::clamp( fFactor + ( bInside ? fSeconds : -fSeconds ) * STEP_INDOOR_RAMP_RATE, 0.0f, 1.0f );
}

void Tovak_Message_Player::ExecuteCommand( uint32_t uGuid, Mireo_Dynamic_Object& xBody, const Tovak_Msg_Player_Commands& xCommand,
                                           const Tovak_MoveRules& xRules, Tovak_MoveState& xState )
{
    const float fSeconds = xRules.m_fSeconds;
    Step_AlignWithSlide( xBody, xState.m_xWalking, fSeconds );

    const Mireo_Matrix_3x3 xBeforeTurn = xBody.GetOrientation();
    Step_Turn( xBody, xCommand.GetYaw(), xRules );
    const Mireo_Matrix_3x3& xAxes = xRules.m_bLimitedTurn ? xBeforeTurn : xBody.GetOrientation();

    Step_FollowKeys( uGuid, xBody, xAxes, xCommand, xRules, xState );
    Step_MoveLegs( xBody, fSeconds, xState );

    const bool bNetworked = Tovak_Game_Mode::IsGameNetworked();
    Step_Vector xDrive = xState.m_xWalking;
    if ( fSeconds > STEP_SHORTEST_LEAN_SECONDS )
        xDrive += Step_GetAxis( xAxes, 0 ) * ( STEP_LEAN_REACH * xRules.m_fLeanChange / fSeconds );
    if ( !bNetworked && xState.m_eWallHug != TovakWallHug_None )
        xDrive = Step_Limit( xDrive, STEP_HUGGING_SPEED );
    xBody.SetDriveVelocity( Step_PushOutOfCrowd( uGuid, xBody.GetPosition(), xDrive, xState ) );

    if ( !bNetworked )
        Step_TryToHugWall( uGuid, xBody, xAxes, xCommand.m_ePosture == TovakPosture_Prone, fSeconds, xState );
}
