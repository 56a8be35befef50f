/*
 * Plays the soldier for a script: he walks, aims, shoots, fights, takes postures and picks items,
 * and does so through the keys and mouse of Driver_Hands. Patience runs the frames between his
 * actions, limits their time and throws Driver_Death when he dies. Wrist turns the view, Route
 * keeps the steps still ahead, FindOpenPoint chooses what to aim at, and FireOnce takes one shot
 * from raising the scope to the trigger. Walk and Fight call Defend again and again, which shoots
 * at the nearest enemy in sight or else heals him. A won mission ends their loops early.
 */
#include "Driver/Driver_Marksman.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Mireo_AI_Path_Search.h"
#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_Hierarchy.h"
#include "Camera/Tovak_Camera_System.h"
#include "Core/Mireo_LOS.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "Driver/Driver_Hands.h"
#include "Driver/Driver_Player.h"
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"
#include "Entity/Event/Tovak_BulletCamera.h"
#include "Entity/Event/Volume/Tovak_ClientEntity_Wind.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_State.h"
#include "Interface/Tovak_Inventory_Mode.h"
#include "Los/Tovak_LOS.h"
#include "Weapons/Tovak_Weapon_System_Client.h"

namespace
{
using Marksman = Driver_Marksman;
using Navigation = Mireo_AI_Navigation_System;

// Limits of how near he must come to a step. Steps with less room than RUNNING_ROOM are also those
// that he approaches at a walk.
constexpr float STEP_REACHED = 0.5f, RUNNING_ROOM = 1.3f; // metres
constexpr float WAYPOINT_RANGE = 12.0f;
constexpr float GOOD_AIM = 0.07f;                 // metres beside the point
constexpr float FINEST_TURN = 0.0004f;            // radians: the mouse can't be finer through a scope
constexpr float WALKING_ERROR = 0.35f;            // radians: with more he turns on the spot
constexpr float DROP_PER_SQUARE_METRE = 5.08e-5f; // times the tangent of half the view: what a marksman knows by heart
constexpr float CURVED_FLIGHT = 250;              // metres, after which a bullet flies straight on
constexpr float WOUNDED = 50.0f;                  // health

// Game time: the bullet camera's flight doesn't count, nor do cutscenes.
class Patience
{
public:
    // Seconds become whole frames, rounded down: 0.25 s is 15 frames at 60 a second, and 0 s is
    // none.
    explicit Patience( float fSeconds ) : m_iFrames( int( fSeconds * float( Driver::GetFramesPerSecond() ) ) ) {}

    // Runs a frame. False when the time is over, or the mission won.
    bool Step()
    {
        // Callers that treat the end of time as a failure must ask IsWon as well, because a win
        // gives the same false.
        if ( m_iFrames-- <= 0 || IsWon() )
            return false;
        Driver::Frame();
        // These frames aren't taken from m_iFrames. A flight or cutscene of more than 60 seconds
        // is a failure.
        Driver::RunUntil( 60 * Driver::GetFramesPerSecond(),
                          [] { return !Tovak_BulletCamera::IsRunning() && !Mireo_Cutscene_System::s_bCameraCutsceneActive; } );
        // Tested after the cutscenes, so that a death during them is noticed too. As an exception
        // it leaves however many loops he is in.
        if ( !Driver_GetPlayer().IsAlive() )
            throw Driver_Death();
        return true;
    }

    // A mission that ends with his death isn't won.
    static bool IsWon() { return Tovak_Mission_State::IsMissionEnding() && Driver_GetPlayer().IsAlive(); }

private:
    int m_iFrames;
};

// Ends early when the mission is won, and throws when he dies, as Step does.
void Pause( float fSeconds )
{
    for ( Patience xTime( fSeconds ); xTime.Step(); )
    {
    }
}

// Turns the view by the mouse. How far one count turns it is learnt from what the view does.
class Wrist
{
public:
    // Once a frame, with what is still missing in radians: to the right, and upwards.
    void Turn( Mireo_Vector_2 xMissing )
    {
        const Tovak_PlayerEntity& xPlayer = Driver_GetPlayer();
        const float fYaw = xPlayer.GetView().m_fYaw;
        // The exchange gives the yaw of the last call and stores this one. The remainder takes the
        // short way round: from 359 to 1 degree is +2, not -358.
        const float fTurned = std::remainder( fYaw - std::exchange( m_fYaw, fYaw ), Mireo_Maths::Deg360 );
        // Fewer than 4 counts say too little, and a turn against the mouse has another cause. On
        // the first call m_iLastCounts is 0, so the meaningless difference to the initial yaw
        // isn't learnt. A sample moves the estimate by 0.3 of the difference: if 10 counts turned
        // 0.02, then 0.003 becomes 0.0027.
        if ( std::abs( m_iLastCounts ) >= 4 && fTurned / float( m_iLastCounts ) > 0.0f )
            m_fRadiansPerCount = Mireo_Maths::Lerp( m_fRadiansPerCount, fTurned / float( m_iLastCounts ), 0.3f );

        constexpr float SHARE = 0.4f, MOST_COUNTS = 80.0f;
        const auto fnCounts = [&]( float fAngle, float& fOwed ) {
            // He goes 0.4 of the remaining angle a frame, so that he slows down as he gets near.
            // The mouse knows whole counts only, so the fraction is kept for later: 0.001 radians
            // at 0.003 a count is 0.13 counts, which adds up to 0.53 in the fourth frame and sends
            // one count. Without that he would never close the last small angle.
            fOwed += std::clamp( SHARE * fAngle / m_fRadiansPerCount, -MOST_COUNTS, MOST_COUNTS );
            const float fWhole = std::round( fOwed );
            fOwed -= fWhole;
            return int( fWhole );
        };
        m_iLastCounts = fnCounts( xMissing.x, m_xOwed.x );
        // The angle counts upwards and the mouse downwards, hence the minus. The rate learnt from
        // the yaw serves for both directions.
        Driver_Hands::MoveMouse( m_iLastCounts, fnCounts( -xMissing.y, m_xOwed.y ) );
    }

private:
    // A first guess, which shrinks with the zoom at the moment when the Wrist is made.
    float m_fRadiansPerCount = 0.003f / Driver_GetPlayer().GetZoomFactor();
    float m_fYaw = 0.0f;
    int m_iLastCounts = 0;
    Mireo_Vector_2 m_xOwed = {};
};

// To the right and upwards, in radians. Yaw 0 is along +z and grows towards +x; up is -y. From (0,
// 0, 1) to (1, -1, 0) it is 90 degrees right and 45 up.
Mireo_Vector_2 GetAnglesBetween( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo )
{
    const auto fnElevation = []( const Mireo_Vector_3& x ) { return std::atan2( -x.y, x.Horizontal().Magnitude() ); };
    return { std::remainder( std::atan2( xTo.x, xTo.z ) - std::atan2( xFrom.x, xFrom.z ), Mireo_Maths::Deg360 ),
             fnElevation( xTo ) - fnElevation( xFrom ) };
}

Mireo_Vector_3 GetEye()
{
    const Tovak_PlayerEntity& xPlayer = Driver_GetPlayer();
    // In third person the camera isn't where his eyes are, so the head of his body is taken.
    return xPlayer.IsInFirstPersonMode() ? xPlayer.GetCameraSystem()->GetPosition() : xPlayer.GetClientEntity()->GetHeadPoint();
}

Mireo_Vector_3 AllowForFlight( const Mireo_Vector_3& xLine )
{
    const Tovak_Difficulty_Options* const pxOptions = Tovak_Game_Mode::GetDifficultyOptions();
    if ( !Driver_GetPlayer().IsInScopeMode() || !pxOptions || !pxOptions->m_bBulletDrop )
        return xLine;

    const float fRange = xLine.Magnitude();
    // The drop grows with the square of the range up to 250 m and in proportion beyond. With a
    // half view of 45 degrees, whose tangent is 1, it is 0.51 m at 100 m and 5.08 m at 400 m. A
    // narrower view makes it smaller.
    const float fDrop =
        DROP_PER_SQUARE_METRE * std::tan( Tovak_Game_Core::GetFieldOfView() / 2 ) * fRange * std::min( fRange, CURVED_FLIGHT );
    const Mireo_Vector_3 xWind =
        pxOptions->m_bWind ? Tovak_ClientEntity_Wind::GetLocalWind( Driver_GetPlayer().GetPosition() ) : Mireo_Vector_3{};
    // +y is down, so taking the drop away aims higher. The wind carries the bullet by the same
    // measure, and he aims against it.
    return xLine - ( Mireo_Vector_3{ 0, 1, 0 } + xWind.Horizontal() ) * fDrop;
}

// Gives by how many metres he would miss now.
float TurnTowards( Wrist& xWrist, const Mireo_Vector_3& xPoint )
{
    const Tovak_Camera_System& xCamera = *Driver_GetPlayer().GetCameraSystem();
    const Mireo_Vector_3 xLine = AllowForFlight( xPoint - xCamera.GetPosition() );
    // Column 2 of the orientation is the direction in which the camera looks.
    const Mireo_Vector_2 xMissing = GetAnglesBetween( xCamera.GetOrientation().GetColumn( 2 ), xLine );
    xWrist.Turn( xMissing );
    // Angle times distance, which is close enough for small angles: 0.001 radians at 200 m is 0.2
    // m. It is the miss before this frame's turn has had its effect.
    return xMissing.Magnitude() * xLine.Magnitude();
}

// A charge stands a hand beside its origin.
Mireo_Vector_3 GetMiddle( const Tovak_ClientEntity_PhysicalObject& xThing )
{
    const Mireo_ShapeInstance& xShown = xThing.GetShapeInstance();
    const Mireo_Animation* const pxAnimation = xShown.GetAnimation();
    const Mireo_AABB xBox = pxAnimation && pxAnimation->Skin
                                ? pxAnimation->Skin->m_xBoundingBox.Transformed( xThing.GetOrientation(), xThing.GetPosition() )
                                : xShown.GetWorldBox();
    return xBox.GetCentre();
}

// The marker; or the head of who stands still, else the chest, or whichever can be seen.
std::optional<Mireo_Vector_3> FindOpenPoint( uint32_t uTarget, uint32_t uMarkerHash = MIREO_HASH_ID_UNSET )
{
    const Tovak_ClientEntity_PhysicalObject* const pxTarget = Tovak_ClientEntity_PhysicalObject::FindByGuid( uTarget );
    if ( !pxTarget || pxTarget->IsHidden() )
        return std::nullopt;

    // The order is the preference: the first point that can be seen is taken.
    std::array axPoints = { pxTarget->GetHeadPoint(), pxTarget->GetTargetPoint() };
    if ( axPoints[0] == axPoints[1] ) // a thing's are both at its origin
        axPoints.fill( GetMiddle( *pxTarget ) );
    // The marker replaces both points, so that he never falls back on head or chest. A missing
    // marker is a failure and not an empty result, for which Shoot would go on waiting.
    if ( uMarkerHash != MIREO_HASH_ID_UNSET )
    {
        const Tovak_ClientEntity_Actor* const pxActor = Tovak_ClientEntity_Actor::FindByGuid( uTarget );
        if ( Mireo_Vector_3 xMarker; pxActor && pxActor->GetMarkerPosition( uMarkerHash, xMarker ) )
            axPoints.fill( xMarker );
        else
            throw Driver_Failure( "it has no such marker" );
    }
    constexpr float FAR_AWAY = 200; // metres: a head is small there
    // For a target that moves or is far away the chest comes first and the head second.
    if ( pxTarget->GetVelocity().Magnitude() > 0.5f || ( pxTarget->GetPosition() - GetEye() ).Magnitude() > FAR_AWAY )
        std::swap( axPoints[0], axPoints[1] );
    for ( const Mireo_Vector_3& xPoint : axPoints )
    {
        Mireo_LOS_InputData xRay = { GetEye(), xPoint - GetEye(), Driver_GetPlayer().GetGuid() };
        // Normalise gives the length from before, so the ray reaches as far as the point.
        xRay.m_fMaxLength = xRay.m_xDirection.Normalise();
        // The point is open only if the ray meets the target itself. With a wall or another body
        // in front, the next point is tried.
        if ( Tovak_LOS::TestWorldAndEntities( xRay, uTarget, true ).m_uHitEntity == uTarget )
            return xPoint;
    }
    return std::nullopt;
}

// False for a GUID that no shown object has.
bool IsEnemy( uint32_t uGuid )
{
    const Tovak_ClientEntity_PhysicalObject* const pxOther = Tovak_ClientEntity_PhysicalObject::FindByGuid( uGuid );
    return pxOther && Tovak_Game_Mode::AreOpponents( pxOther->GetTeam(), Driver_GetPlayer().GetClientEntity()->GetTeam() );
}

uint32_t FindEnemyInSight()
{
    const Tovak_ClientEntity_Player& xBody = *Driver_GetPlayer().GetClientEntity();
    uint32_t uNearest = MIREO_GUID_UNREGISTERED;
    float fNearest = Mireo_Maths::LargeFloat;
    Tovak_ServerEntity_BadGuy::s_xBadGuyList.ForEach( [&]( const Tovak_ServerEntity_BadGuy& xSoldier ) {
        const float fDistance = ( xSoldier.GetPosition() - xBody.GetPosition() ).Magnitude();
        // The distance is compared first and the rays come last, so they are cast only for a
        // soldier who would become the nearest. One who is hidden doesn't change fNearest, and
        // those further away still get their chance.
        if ( fDistance < fNearest && IsEnemy( xSoldier.GetGuid() ) && !xSoldier.IsInactive() &&
             !Marksman::IsDown( xSoldier.GetGuid() ) && FindOpenPoint( xSoldier.GetGuid() ) )
        {
            uNearest = xSoldier.GetGuid();
            fNearest = fDistance;
        }
    } );
    return uNearest;
}

// Returns when the scope is as wanted, or the mission is won. There are five tries of up to two
// seconds each.
void SetScope( bool bRaised )
{
    const auto fnIsSo = [&] { return Driver_GetPlayer().IsInScopeMode() == bRaised; };
    for ( int iTry = 0; !fnIsSo() && !Patience::IsWon(); ++iTry )
    {
        if ( iTry == 5 )
            throw Driver_Failure( "the scope key does nothing" );
        // The key is tapped only while the optics are in the opposite state. If they have changed
        // already but the scope isn't there yet, a second tap would undo the first, so he just
        // waits.
        if ( ( Driver_GetPlayer().GetOptics().m_eFPMode == TovakFirstPerson_None ) == bRaised )
            Driver_Hands::Tap( TOVAK_ACTION_SCOPE );
        for ( Patience xTime( 2 ); !fnIsSo() && xTime.Step(); )
        {
        }
    }
}

// False when he has lost sight of the target, or found no moment to fire.
bool FireOnce( uint32_t uTarget, const Marksman::Condition& fnMayFire, float fSeconds,
               uint32_t uMarkerHash = MIREO_HASH_ID_UNSET )
{
    const Tovak_Weapon_System& xWeapons = *Driver_GetPlayer().GetWeaponSystem();
    // Rounds in the rifle and in the pockets count together; he fails only when both are gone.
    if ( xWeapons.GetLoadedRoundsOf( Driver_GetPlayer().GetScopedRifleType() ) + xWeapons.GetNumber( TOVAK_ITEM_AMMO_RIFLE ) ==
         0 )
        throw Driver_Failure( "he has no round left" );

    SetScope( true );
    // Made after the scope is up, because its first guess depends on the zoom.
    Wrist xWrist;
    bool bFired = false;
    Patience xTime( fSeconds );
    // The frame runs first and the target is looked at after it, so each turn of the wrist is
    // followed by a frame.
    while ( !bFired && xTime.Step() && !Marksman::IsDown( uTarget ) && Driver_GetPlayer().IsInScopeMode() )
    {
        const std::optional<Mireo_Vector_3> xPoint = FindOpenPoint( uTarget, uMarkerHash );
        if ( !xPoint )
            break;
        const float fMiss = TurnTowards( xWrist, *xPoint );
        const bool bReady = fnMayFire() && !xWeapons.IsEquippedWeaponReloading() && !xWeapons.IsEquippedWeaponFiring();
        // He zooms in only when the point is within 3 m of his aim, and not on targets nearer than
        // 30 m. The key is let go as soon as either no longer holds.
        Driver_Hands::Hold( TOVAK_ACTION_ZOOM_IN, fMiss < 3.0f && ( *xPoint - GetEye() ).Magnitude() > 30.0f );
        Driver_Hands::Hold( TOVAK_ACTION_HOLD_BREATH, bReady && fMiss < 1.0f );

        // No null test is needed: FindOpenPoint has just found this object, and no frame has run
        // since.
        const bool bMoves = Tovak_ClientEntity_PhysicalObject::FindByGuid( uTarget )->GetVelocity().Magnitude() > 0.5f;
        // Up to 175 m the 7 cm decide, beyond that the finest step of the mouse: 0.12 m at 300 m.
        // For a moving target the limit is 2.5 times as wide, there 0.3 m.
        const float fGoodAim = std::max( GOOD_AIM, FINEST_TURN * ( *xPoint - GetEye() ).Magnitude() );
        bFired = bReady && fMiss < ( bMoves ? 2.5f : 1.0f ) * fGoodAim;
    }
    // True means that he pulled the trigger, not that he hit. Callers look at IsDown for that.
    if ( bFired )
    {
        Driver_Hands::Tap( TOVAK_ACTION_FIRE );
        Pause( 0.3f );
    }
    // Zoom and breath may still be held, also when the loop was left without a shot.
    Driver_Hands::LetGo();
    return bFired;
}

// True when he has done something.
bool Defend()
{
    // An enemy comes before any wound: he heals only while none is in sight.
    if ( const uint32_t uEnemy = FindEnemyInSight(); uEnemy != MIREO_GUID_UNREGISTERED )
    {
        Driver_Hands::LetGo();
        return FireOnce(
            uEnemy, [] { return true; }, 5 );
    }
    // The medkit is tried first, a bandage only when he has no medkit. One is used a call.
    for ( const Tovak_Item_Type eCure : { TOVAK_ITEM_MEDKIT, TOVAK_ITEM_BANDAGE } )
    {
        if ( Driver_GetPlayer().GetHealth() < WOUNDED && Driver_GetPlayer().GetWeaponSystem()->GetNumber( eCure ) > 0 )
        {
            Driver_Hands::LetGo();
            Marksman::Select( eCure );
            Pause( 3 );
            return true;
        }
    }
    return false;
}

struct Step
{
    Mireo_Vector_3 m_xPoint;
    float m_fRoom; // metres round it that are free
};

// Vehicles stand on the waypoints' links.
float GetDetourWorth( int iFrom, int iTo )
{
    // A blocked link is given 30 and a free one 0; none is forbidden here. The vehicle's box is
    // grown by 0.6 m to leave room for his body.
    constexpr float ELBOW_ROOM = 0.6f, DETOUR = 30.0f;
    const Mireo_Vector_3 xFrom = Navigation::GetWaypoint( iFrom )->m_xPosition;
    const Mireo_Vector_3 xWay = Navigation::GetWaypoint( iTo )->m_xPosition - xFrom;
    const bool bBlocked = Tovak_ServerEntity_Vehicle::s_xVehicleList.FindIf( [&]( const Tovak_ServerEntity_Vehicle& xVehicle ) {
        const Mireo_AABB xBox = xVehicle.GetDynamicObject()->GetWorldBox().Grown( ELBOW_ROOM );
        // A fresh length for each vehicle, since the test gets its address and could change it.
        float fDistance = xWay.Magnitude();
        return !xVehicle.IsInactive() && ( xBox.ContainsPoint( xFrom + xWay ) ||
                                           Mireo_LOS::IntersectSegmentBox( xBox, xFrom, xWay.Normalised(), &fDistance ) );
    } );
    return bBlocked ? DETOUR : 0.0f;
}

// The next step is the last.
std::vector<Step> FindRoute( const Mireo_Vector_3& xGoal )
{
    // Room for every waypoint once, which is as long as a path without repeats can be.
    std::vector<int16_t> asRoute( Navigation::GetNumWaypoints() );
    const Mireo_AI_Path xPath =
        Mireo_AI_Path_Search::Find( Navigation::FindNearestWaypoint( Driver_GetPlayer().GetPosition(), WAYPOINT_RANGE ),
                                    Navigation::FindNearestWaypoint( xGoal, WAYPOINT_RANGE ), GetDetourWorth, asRoute );
    // A way that leads only part of the distance is refused as well.
    if ( xPath.m_iLength == 0 || xPath.m_bPartial )
        throw Driver_Failure( "no way leads there" );

    // Built from the goal backwards, so that passing a step is a cheap pop_back: waypoints 4, 7, 9
    // give goal, 9, 7, 4. The goal's room of 0 makes him walk up to it and come within
    // STEP_REACHED.
    std::vector<Step> axRoute = { { xGoal, 0.0f } };
    for ( int iStep = xPath.m_iLength - 1; iStep >= 0; --iStep )
    {
        const Mireo_AI_Waypoint& xWaypoint = *Navigation::GetWaypoint( asRoute[iStep] );
        axRoute.push_back( { xWaypoint.m_xPosition, xWaypoint.m_fRadius } );
    }
    return axRoute;
}

// The steps to a goal. They are sought anew when the goal has moved, and when he is stuck.
class Route
{
public:
    explicit Route( const Marksman::Place& fnGoal ) : m_fnGoal( fnGoal ), m_axSteps( FindRoute( fnGoal() ) ) {}

    bool HasEnded() const { return m_axSteps.empty(); }
    // Only valid while HasEnded is false.
    const Step& GetNextStep() const { return m_axSteps.back(); }
    // Whole seconds, rounded down: 59 frames at 60 a second are still 0.
    int GetSecondsWithoutProgress() const { return m_iFramesWithoutProgress / Driver::GetFramesPerSecond(); }

    // True when he has come to the next step, which then is the one behind it. Through the goal he doesn't run: he would stop two
    // metres behind it.
    bool PassStep()
    {
        constexpr float GOAL_MOVED = 4.0f, FASTEST_WALK = 4.0f;
        constexpr size_t LAST_STEPS = 3;
        // A step counts as reached at 0.6 of its room, between 0.5 and 1.3 m: room 1 gives 0.6 m,
        // room 5 gives 1.3 m.
        if ( GetDistance() >= std::clamp( 0.6f * GetNextStep().m_fRoom, STEP_REACHED, RUNNING_ROOM ) ||
             ( m_axSteps.size() == 1 &&
               Driver_GetPlayer().GetClientEntity()->GetVelocity().Horizontal().Magnitude() > FASTEST_WALK ) )
            return false;
        m_axSteps.pop_back();
        // A goal that moves is looked at only when three steps or fewer are left, which spares a
        // search at every waypoint of a long way.
        if ( !m_axSteps.empty() && m_axSteps.size() <= LAST_STEPS &&
             ( m_fnGoal() - m_axSteps.front().m_xPoint ).Magnitude() > GOAL_MOVED )
            m_axSteps = FindRoute( m_fnGoal() );
        // The old distance belongs to the step just passed. With the large value the next
        // CountProgress sees progress and starts its count anew.
        m_fNearest = Mireo_Maths::LargeFloat;
        return true;
    }

    // Once a frame.
    void CountProgress()
    {
        constexpr float PROGRESS = 0.3f, STUCK_SECONDS = 3.0f;
        // He must be 0.3 m nearer than ever before on this step, so swaying to and fro doesn't
        // count: after 5.0 m, 4.8 is no progress and 4.6 is.
        if ( GetDistance() < m_fNearest - PROGRESS )
        {
            m_fNearest = GetDistance();
            m_iFramesWithoutProgress = 0;
        }
        if ( float( ++m_iFramesWithoutProgress ) > STUCK_SECONDS * float( Driver::GetFramesPerSecond() ) )
            MakeDetour();
    }

private:
    float GetDistance() const { return ( GetNextStep().m_xPoint - Driver_GetPlayer().GetPosition() ).Horizontal().Magnitude(); }

    // A vehicle may have come in his way since, and may stand on the very point.
    void MakeDetour()
    {
        constexpr int MOST_DETOURS = 3;
        constexpr float BURIED = 4.0f;
        // Three detours for the whole route; progress doesn't give them back, and the fourth is a
        // failure.
        if ( m_iDetours++ == MOST_DETOURS )
            throw Driver_Failure( "he is stuck on his way to " + Driver::ToText( GetNextStep().m_xPoint ) );
        // Measured before the new search, which replaces the step that the distance refers to.
        const bool bNear = GetDistance() < BURIED;
        m_axSteps = FindRoute( m_fnGoal() );
        // The new route may begin with the same point that he can't reach, so its first step is
        // left out. The goal itself is never dropped.
        if ( m_axSteps.size() > 1 && bNear )
            m_axSteps.pop_back();
        m_fNearest = Mireo_Maths::LargeFloat;
        m_iFramesWithoutProgress = 0;
    }

    // A reference: the caller's Place must outlive the route.
    const Marksman::Place& m_fnGoal;
    std::vector<Step> m_axSteps;                // the next is the last
    float m_fNearest = Mireo_Maths::LargeFloat; // to the next step, so far
    int m_iFramesWithoutProgress = 0, m_iDetours = 0;
};

// One frame's keys. Where there is little room he walks, for a runner needs two metres to stop.
void SteerTo( Wrist& xWrist, const Step& xStep )
{
    const Tovak_PlayerEntity& xPlayer = Driver_GetPlayer();
    const Mireo_Vector_3 xWay = ( xStep.m_xPoint - xPlayer.GetPosition() ).Horizontal();
    const float fYaw = std::remainder( std::atan2( xWay.x, xWay.z ) - xPlayer.GetView().m_fYaw, Mireo_Maths::Deg360 );
    // The way is horizontal, so the second angle brings his view back to level, more gently than
    // he turns sideways.
    xWrist.Turn( { fYaw, 0.3f * GetAnglesBetween( xPlayer.GetCameraSystem()->GetOrientation().GetColumn( 2 ), xWay ).y } );
    // Within about 20 degrees he goes forward while turning. Further off he would run in an arc
    // and could circle round the point.
    Driver_Hands::Hold( TOVAK_ACTION_FORWARD, std::abs( fYaw ) < WALKING_ERROR );
    Driver_Hands::Hold( TOVAK_ACTION_WALK, xStep.m_fRoom < RUNNING_ROOM && xWay.Magnitude() < 4.0f );
}
}

bool Driver_Marksman::IsDown( uint32_t uGuid )
{
    // Where the server's object is known it decides, and a wounded human counts as down even with
    // health left.
    if ( const Tovak_ServerEntity_PhysicalObject* const pxBody = Tovak_ServerEntity_PhysicalObject::FindByGuid( uGuid ) )
        return pxBody->GetHealth() <= 0.0f ||
               ( pxBody->IsWounded() && pxBody->HasObjectFlag( Tovak_ServerEntity_PhysicalObject::OBJECT_HUMAN ) );
    const Tovak_ClientEntity_PhysicalObject* const pxShown =
        Tovak_ClientEntity_PhysicalObject::FindByGuid( uGuid ); // he has joined
    // An object that is gone altogether counts as down, which lets Shoot end.
    return !pxShown || pxShown->GetHealth() <= 0.0f;
}

// The condition is tested before the first frame, so one that is met already costs no time.
void Driver_Marksman::Wait( float fSeconds, const Condition& fnMet )
{
    for ( Patience xTime( fSeconds ); !fnMet(); )
    {
        if ( !xTime.Step() )
            throw Driver_Failure( "not met in time" );
    }
}

void Driver_Marksman::TakePosture( TovakPosture ePosture )
{
    for ( int iTry = 0; Driver_GetPlayer().GetClientEntity()->GetPosture() != ePosture && !Patience::IsWon(); ++iTry )
    {
        if ( iTry == 4 )
            throw Driver_Failure( "he can't take that posture here" );
        Driver_Hands::Hold( TOVAK_ACTION_POSTURE );
        // The length of the press matters: a full second for prone, and for the other postures a
        // short one, 3 frames at 60 a second.
        Pause( ePosture == TovakPosture_Prone ? 1.0f : 0.05f );
        Driver_Hands::LetGo();
        // Gives the change time to finish before the posture is looked at again; otherwise he
        // would press once too often.
        Pause( 1 );
    }
}

void Driver_Marksman::Select( Tovak_Item_Type eItem )
{
    const Tovak_Weapon_System& xWeapons = *Driver_GetPlayer().GetWeaponSystem();
    if ( xWeapons.GetNumber( eItem ) == 0 )
        throw Driver_Failure( "he has none" );

    // The scope goes down before any inventory key is pressed.
    SetScope( false );
    const bool bWeapon = Tovak_Inventory::GetList( eItem ) == TOVAK_LIST_WEAPONS;
    const Tovak_Inventory_Mode& xMenu = Driver_GetPlayer().GetInventoryMode();
    // Weapons are changed with the menu closed, other things are picked in the open menu, so the
    // two need opposite states.
    const auto fnIsMenuReady = [&] { return bWeapon ? !xMenu.IsOpen() : xMenu.IsOpen() && !xMenu.IsArmed(); };
    for ( int iTry = 0; iTry < 3 && !fnIsMenuReady(); ++iTry ) // an armed bomb gives way to the menu, other things to nothing
        Driver_Hands::Tap( TOVAK_ACTION_INVENTORY );
    const auto fnChosen = [&] {
        return bWeapon ? xWeapons.GetHeldItemType() : xWeapons.GetInventory().GetPointerItemType( TOVAK_PTR_ITEM );
    };
    // One step for each type of item is enough to come round once; after that the item can't be
    // reached.
    for ( int iTry = 0; fnChosen() != eItem; ++iTry )
    {
        if ( iTry == TOVAK_NUMBER_OF_ITEM_TYPES )
            throw Driver_Failure( "it never comes up" );
        Driver_Hands::Tap( bWeapon ? TOVAK_ACTION_INVENTORY_NEXT : TOVAK_ACTION_LEAN_RIGHT );
    }
    // A weapon is only taken in hand, and he waits until it is there. Anything else is used at
    // once, which is how Defend applies a bandage.
    if ( bWeapon )
        Wait( 5, [&] { return xWeapons.GetEquippedType() == eItem; } );
    else
        Driver_Hands::Tap( TOVAK_ACTION_USE_ITEM );
}

void Driver_Marksman::Walk( const Place& fnGoal, bool bFighter, const Condition& fnEnough )
{
    constexpr float LONGEST_WALK = 240.0f;
    const int iFramesToLookAround = Driver::GetFramesPerSecond() / 4;

    Route xRoute( fnGoal );
    int iFramesToNextLook = 0;
    Wrist xWrist;
    // Only walking uses up these 240 seconds. The frames of a fight are counted by the Patience
    // objects of its own.
    for ( Patience xTime( LONGEST_WALK ); !xRoute.HasEnded() && !fnEnough() && !Patience::IsWon(); )
    {
        if ( bFighter && --iFramesToNextLook < 0 )
        {
            // The counter stays below zero here, so he looks again at once, until there is nothing
            // left to do.
            if ( Defend() )
                continue;
            // If the scope is still up from a shot he looks again after a second instead of a
            // quarter, and so gets some way before he raises it anew.
            iFramesToNextLook = ( Driver_GetPlayer().IsInScopeMode() ? 4 : 1 ) * iFramesToLookAround;
        }
        SetScope( false );
        // No frame runs here, and the loop's condition has to see whether that was the last step
        // before the next one is asked for.
        if ( xRoute.PassStep() )
            continue;

        xRoute.CountProgress();
        SteerTo( xWrist, xRoute.GetNextStep() );
        // Round whoever stands in his way: to the right, then to the left.
        Driver_Hands::Hold( TOVAK_ACTION_STEP_RIGHT, xRoute.GetSecondsWithoutProgress() == 1 );
        // Each side has one second; soon after the third the route makes a detour.
        Driver_Hands::Hold( TOVAK_ACTION_STEP_LEFT, xRoute.GetSecondsWithoutProgress() == 2 );
        if ( !xTime.Step() && !Patience::IsWon() )
            throw Driver_Failure( "the way is too long" );
    }
    Driver_Hands::LetGo();
}

void Driver_Marksman::AimAt( const Place& fnPoint )
{
    Wrist xWrist;
    // First person has to come within 7 cm. In third person 1 percent of the distance will do: 0.5
    // m at 50 m.
    const float fGood = Driver_GetPlayer().IsInFirstPersonMode() ? GOOD_AIM : 0.01f * ( fnPoint() - GetEye() ).Magnitude();
    // The condition itself moves the mouse. Wait tests it once before each frame, which is the
    // rhythm that Wrist needs.
    Wait( 10, [&] { return TurnTowards( xWrist, fnPoint() ) < fGood; } );

    // In third person the picture follows his hand late, and would glide on past the point.
    for ( Patience xTime( Driver_GetPlayer().IsInFirstPersonMode() ? 0.0f : 0.5f ); xTime.Step(); )
        TurnTowards( xWrist, fnPoint() );
}

void Driver_Marksman::Shoot( uint32_t uTarget, const Condition& fnMayFire, uint32_t uMarkerHash )
{
    constexpr float LONGEST_WAIT = 60.0f, LONGEST_DUEL = 180.0f;
    // Counted in the driver's frames and not by a Patience: 180 seconds are 10800 frames at 60 a
    // second.
    const long long llEnd = Driver::GetFrameCount() + std::lround( LONGEST_DUEL * float( Driver::GetFramesPerSecond() ) );
    while ( !IsDown( uTarget ) && !Patience::IsWon() )
    {
        if ( Driver::GetFrameCount() > llEnd )
            throw Driver_Failure( "the target is still up" );
        // He stays where he is until the target shows itself; after 60 seconds that is a failure.
        Wait( LONGEST_WAIT, [&] { return IsDown( uTarget ) || FindOpenPoint( uTarget, uMarkerHash ); } );
        // The result doesn't matter: after a miss or a lost sight the loop waits for the next
        // chance.
        FireOnce( uTarget, fnMayFire, LONGEST_WAIT, uMarkerHash );
    }
}

// The end is looked at only between actions, so a shot or a cure that has begun is finished even
// if it takes longer.
void Driver_Marksman::Fight( float fSeconds )
{
    const long long llEnd = Driver::GetFrameCount() + std::lround( fSeconds * float( Driver::GetFramesPerSecond() ) );
    while ( Driver::GetFrameCount() < llEnd && !Patience::IsWon() )
    {
        // Without the pause no frame would run while there is nothing to do, and the loop would
        // never end.
        if ( !Defend() )
            Pause( 0.25f );
    }
}
