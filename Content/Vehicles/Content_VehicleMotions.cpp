// Stored turns below five degrees are lost, so whatever is slight is a shift.

#include "Vehicles/Content_VehicleModel.h"

#include "Animation/Tovak_AnimStates.h"

namespace Content_Vehicles
{
namespace
{
using Pose = Mireo_BonePose;

Pose Turned( float fYaw, float fPitch = 0, float fRoll = 0 )
{
    return { {}, Turn( fYaw, fPitch, fRoll ) };
}

// With whole cycles it ends as it began, so a ride can repeat without a jolt. Four cycles still
// fit the 17 keys, which then fall on 0, 1, 0 and -1.
float Sway( float fTime, float fCycles )
{
    return std::sin( fTime * fCycles * Mireo_Maths::Deg360 );
}

// Quickly to 1, and slowly back.
float Kick( float fTime )
{
    // It peaks at 0.125, the third of the 17 keys, so its full strength is stored, and is back at
    // 0 from 0.9 on.
    return Content_SmoothStep( 0, 0.125f, fTime ) - Content_SmoothStep( 0.125f, 0.9f, fTime );
}

// The blast throws it up, and it comes down askew. It must not tip lengthwise on wheels: it would hang above its rear axle.
Pose Collapse( float fTime, float fPitch, float fRoll )
{
    const float fDown = Content_SmoothStep( 0.2f, 0.6f, fTime );
    // In metres: 0.4 up at 0.125, and 0.22 below rest at the end, where Kick is 0 and fDown 1.
    return { At( 0, 0.4f * Kick( fTime ) - 0.22f * fDown, 0 ), Turn( 0, fPitch * fDown, fRoll * fDown ) };
}

// Pose{} and {} differ: the first gives keys that hold the body at rest, the second gives none.
std::optional<Pose> GetBodyMotion( int eState, float fTime, bool bTank )
{
    constexpr float ROCK = 0.14f, TILT = 7;
    switch ( eState )
    {
    case TOVAK_ANIM_NEST_REST:
    case TOVAK_ANIM_VEHICLE_REST: return Pose{};
    case TOVAK_ANIM_VEHICLE_FORWARD: return Pose{ At( 0.006f * Sway( fTime, 1 ), 0.012f * Sway( fTime, 2 ), 0 ) };
    case TOVAK_ANIM_VEHICLE_FORWARD_SHAKE: return Pose{ At( 0.03f * Sway( fTime, 2 ), 0.05f * Sway( fTime, 4 ) - 0.04f, 0 ) };
    case TOVAK_ANIM_VEHICLE_DEATH:
        // A tank's 0.8 and 0.6 make one slanting tilt of about 7 degrees, as their squares add up
        // to 1.
        return bTank ? Collapse( fTime, TILT * 0.8f, TILT * 0.6f ) : Collapse( fTime, 0, -TILT * 0.8f );
    case TOVAK_ANIM_TANK_DEATH_BACK: return Collapse( fTime, -TILT, 0 );
    case TOVAK_ANIM_TANK_DEATH_LEFT: return Collapse( fTime, 0, -TILT );
    case TOVAK_ANIM_TANK_DEATH_RIGHT: return Collapse( fTime, 0, TILT );
    case TOVAK_ANIM_NEST_DEATH: return Collapse( fTime, 20, 65 );
    // The body is pushed away from the shot: back by 14 centimetres for one to the front, to the
    // right for one to the left.
    case TOVAK_ANIM_VEHICLE_RECOIL_FRONT: return Pose{ At( 0, 0, -ROCK * Kick( fTime ) ) };
    case TOVAK_ANIM_TANK_RECOIL_BACK: return Pose{ At( 0, 0, ROCK * Kick( fTime ) ) };
    case TOVAK_ANIM_TANK_RECOIL_LEFT: return Pose{ At( ROCK * Kick( fTime ), 0, 0 ) };
    case TOVAK_ANIM_TANK_RECOIL_RIGHT: return Pose{ At( -ROCK * Kick( fTime ), 0, 0 ) };
    default: return {};
    }
}
}

std::optional<Pose> GetMotion( int eState, Role eRole, float fTime )
{
    const auto fnIn = [eState]( std::initializer_list<int> aeStates, const Pose& xPose ) {
        return std::ranges::count( aeStates, eState ) ? std::optional( xPose ) : std::nullopt;
    };
    // From -90 through 0 in the middle to 90, so that a time stands for an angle.
    const float fHalfCircle = 180 * fTime - 90;
    // Opens in the first quarter and shuts in the last: half a second each, of a door's two.
    const float fSwing = Content_SmoothStep( 0, 0.25f, fTime ) - Content_SmoothStep( 0.75f, 1, fTime );

    // clang-format off
    switch ( eRole )
    {
    case FIXED:
    case BURNS:       return {};
    case BODY:        return GetBodyMotion( eState, fTime, false );
    case TANKS_BODY:  return GetBodyMotion( eState, fTime, true );
    case STEERS:      return fnIn( { TOVAK_ANIM_VEHICLE_SECONDARY_WHEEL_TURN }, Turned( fHalfCircle / 2 ) );
    // One turn in the animation's length; the movement speed in WriteAnimation counts on it.
    case ROLLS:       return fnIn( { TOVAK_ANIM_VEHICLE_SECONDARY_WHEEL_FORWARD }, Turned( 0, 360 * fTime ) );
    case ROLLS_LEFT:  return fnIn( { TOVAK_ANIM_VEHICLE_SECONDARY_WHEEL_LEFT }, Turned( 0, 360 * fTime ) );
    case ROLLS_RIGHT: return fnIn( { TOVAK_ANIM_VEHICLE_SECONDARY_WHEEL_RIGHT }, Turned( 0, 360 * fTime ) );
    case TURRET:      return fnIn( { TOVAK_ANIM_TANK_SECONDARY_TURRET_ROTATE, TOVAK_ANIM_ARMOUREDCAR_SECONDARY_TURRET_ROTATE }, Turned( 360 * fTime ) );
    // A negative pitch points up, so the barrel goes from straight down to straight up.
    case BARREL:      return fnIn( { TOVAK_ANIM_TANK_SECONDARY_TURRET_PITCH, TOVAK_ANIM_ARMOUREDCAR_SECONDARY_TURRET_PITCH }, Turned( 0, -fHalfCircle ) );
    case GUN_TURNS:   return fnIn( { TOVAK_ANIM_TANK_SECONDARY_MACHGUN_ROTATE, TOVAK_ANIM_NEST_GUNROTATE }, Turned( fHalfCircle ) );
    case GUN_PITCHES: return fnIn( { TOVAK_ANIM_TANK_SECONDARY_MACHGUN_PITCH, TOVAK_ANIM_NEST_GUNPITCH }, Turned( 0, -fHalfCircle ) );
    // The barrel slides back along its own axis in all four states, whichever way the turret
    // points; the sideways push is the body's.
    case RECOILS:     return fnIn( { TOVAK_ANIM_VEHICLE_RECOIL_FRONT, TOVAK_ANIM_TANK_RECOIL_BACK, TOVAK_ANIM_TANK_RECOIL_LEFT, TOVAK_ANIM_TANK_RECOIL_RIGHT },
                                   { At( 0, 0, -0.45f * Kick( fTime ) ) } );
    case ROTOR:       return fnIn( { TOVAK_ANIM_PLANE_SECONDARY_ROTOR_TURN }, Turned( 0, 0, 360 * fTime ) );
    case HATCH:       return fnIn( { TOVAK_ANIM_TANK_SECONDARY_HATCH_OPEN }, Turned( 0, -110 * fTime ) );
    case TAILGATE:    return fnIn( { TOVAK_ANIM_VEHICLE_SECONDARY_BACKDOOR_OPEN }, Turned( 0, -160 * fTime ) );
    case LEFT_DOOR:   return fnIn( { TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_DRIVER_ENTER, TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_DRIVER_EXIT }, Turned( 65 * fSwing ) );
    case RIGHT_DOOR:  return fnIn( { TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_PASSENGER_ENTER, TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_PASSENGER_EXIT }, Turned( -65 * fSwing ) );
    }
    // clang-format on
    return {};
}

// Those that the game runs to a place last one second.
float GetSeconds( int eState )
{
    // A state added between these two bounds would count as a door here and in WriteAnimation.
    const bool bDoor = eState >= TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_DRIVER_ENTER && eState < TOVAK_ANIM_VEHICLE_END;
    return bDoor ? 2.0f : eState == TOVAK_ANIM_PLANE_SECONDARY_ROTOR_TURN ? 0.23f : 1.0f;
}
}
