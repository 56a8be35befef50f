// Where the camera stands in each of its modes.

#include "Camera/Tovak_Camera_System.h"

#include "Camera/Mireo_Camera.h"
#include "Camera/Tovak_Camera_Curves.h"
#include "Camera/Tovak_Camera_Subject.h"
#include "Core/Mireo_Approach.h"
#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Event/Tovak_ClientEntity_BulletCam.h"
#include "Entity/Event/Tovak_ServerEntity_SpawnPoint.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Spawn_System.h"
#include "Game/Tovak_ProfileData.h"

#include <utility>

namespace
{
constexpr float PLACE_SMOOTHING = 0.1f;       // the rate of Mireo_Approach
constexpr float PLACE_INSIDE_BODY = 0.2f;     // metres from the target point: nearer, the body isn't drawn
constexpr float PLACE_SWEEP_BELOW_EYE = 0.2f; // there the camera's box fits into the body's
constexpr float PLACE_STUCK = 0.01f;          // a sweep that got no farther
constexpr float PLACE_STILL = 0.001f;         // metres a frame; who moves less stands
constexpr float PLACE_LEFT_BEHIND = 20.0f;    // from his head: he was put elsewhere, and the camera follows at once
constexpr float PLACE_CHEST = 0.65f;          // of his eyes' height
constexpr float PLACE_NECK = 0.85f;
constexpr float PLACE_TRUNK_SECONDS = 0.4f; // for longer it doesn't hide him
constexpr float PLACE_LONGEST_GLIDE = 5.0f; // metres: farther, he was put elsewhere
constexpr float PLACE_GLIDING = 0.16f;      // the rate of both its approaches: two, one after the other, set off gently
constexpr float PLACE_LEAST_GLIDE = 0.5f;   // of a step; with less it is stuck
constexpr float PLACE_STUCK_SECONDS = 0.2f; // turning, it comes past a corner in that time, or never
constexpr float PLACE_BLIND_SECONDS = 0.1f; // a corner that hides him for longer it passes at once
constexpr float PLACE_HURRY = 20.0f;        // metres a second, to a place that shows him
constexpr float PLACE_VIEWPOINT_HEIGHT = -1.5f;
constexpr float PLACE_LEAN_ROLL = 0.4725f;

// Metres before his eyes, and beyond his body, up to which leaves make way: those of the bush that he hides in.
constexpr float PLACE_CLEAR_BEFORE_EYES = 1.8f;
constexpr float PLACE_CLEAR_BEYOND_BODY = 1.2f;
constexpr float PLACE_BEHIND_BODY = 0.25f;                  // what is built makes way up to there; what he stands behind stays
constexpr float PLACE_MIDDLE = 0.25f, PLACE_BESIDE = 0.45f; // metres from the middle of the picture to him

// Behind a body.
constexpr float PLACE_LEAST_DISTANCE = 2.0f;
constexpr float PLACE_INDOOR_SHORTENING = 0.4f;
constexpr float PLACE_FIRST_DOWNWARD_VIEW = 0.3f; // of a spectator, per unit ahead

// Looking down, the camera comes closer and moves forwards over his head. Per unit that the view falls.
constexpr float PLACE_CLOSER = 0.423f;
constexpr float PLACE_CLOSEST = 0.7f;
constexpr float PLACE_FORWARDS = 0.39f;
constexpr float PLACE_MOST_FORWARDS = 0.3f;

// Behind one who lies it keeps away from his boots, which would fill the picture; and looking up, it stays above him. But looking
// far up he would leave the picture: then it sinks a little.
constexpr float PLACE_LYING_FARTHER = 0.7f;        // metres
constexpr float PLACE_LYING_LOWEST_PITCH = -0.05f; // radians: it stands as high as if he looked that far down
constexpr float PLACE_LYING_SINKS_FROM = 0.12f;    // radians up
constexpr float PLACE_LYING_SINKING = 0.8f;        // per radian
constexpr float PLACE_LYING_MOST_SINKING = 0.2f;
constexpr float PLACE_LEGS_LENGTH = 1.2f;
constexpr float PLACE_LEGS_HEIGHT = 0.15f;
constexpr float PLACE_AMONG_LEGS = 0.3f;

// Where it gets no farther than this share of its distance, it looks over his cap.
constexpr float PLACE_CRAMPED = 0.6f;
constexpr float PLACE_CAP_ABOVE_EYES = 0.13f; // metres
constexpr float PLACE_CAP_BELOW_VIEW = 0.33f; // at most: who runs crouched is nearly upright

// It comes closer before an edge between him and it reaches into the middle of the picture.
constexpr float PLACE_EDGE_SECONDS = 0.3f; // it goes back so long after the edge has gone, or along a wall it would tremble
constexpr float PLACE_EDGE_CLOSER = 0.9f;  // metres, at most: he would hide more than the edge does

// Where a wall pushes it aside or up, his head stays within this share of the picture's half width, and of its lower half.
constexpr float PLACE_PICTURE_ASIDE = 0.6f;
constexpr float PLACE_PICTURE_BELOW = 0.8f;
constexpr float PLACE_PICTURE_NEAR = 0.8f;   // metres from his cap; nearer, he fades, and is better seen at the picture's edge
constexpr float PLACE_PICTURE_SLACK = 0.02f; // where it couldn't be better, or it would tremble
constexpr int PLACE_PICTURE_HALVINGS = 7;    // of a search

// He looks over the low wall before him from nearby. It rises so that its picture shows as much of what is below.
constexpr float PLACE_COVER_WITHIN = 1.6f;   // metres ahead of him
constexpr float PLACE_COVER_LOWEST = 0.65f;  // per metre ahead, from his eyes
constexpr float PLACE_COVER_BELOW = 0.2f;    // likewise; farther down it needn't look over it
constexpr float PLACE_COVER_RISE = 0.4f;     // metres, at most
constexpr float PLACE_COVER_UPWARDS = 0.15f; // radians; looking farther up it sinks again
constexpr float PLACE_COVER_SINKING = 0.2f;  // over so many more

// Over a low wall it rises so far, at most. Metres.
constexpr float PLACE_HIGHEST_RISE = 1.28f;

// Winding up a throw, it rises so that the arc is seen.
constexpr float PLACE_THROW_PITCH = 0.1f;
constexpr float PLACE_THROW_LIFT = 1.1f;

constexpr float LOOK_FOLLOW_RATE = 5.0f; // a second
constexpr float LOOK_BLEND_SECONDS = 4.0f;
constexpr float LOOK_ZOOM_FROM = 0.4f;     // of the turn
constexpr float LOOK_FRAMED_METRES = 3.0f; // the target looks as if it were that near

Mireo_Vector_3 Place_Above( const Mireo_Vector_3& xPoint, float fY )
{
    return { xPoint.x, xPoint.y + fY, xPoint.z };
}

template <class T> T Place_Smooth( const T& xLast, const T& xWanted )
{
    return Mireo_Approach( xLast, xWanted, PLACE_SMOOTHING, Mireo_Timers::GetFrameTime() );
}

// Where its ragdoll lies, if it has one.
std::optional<Mireo_Vector_3> Place_FindRagdoll( uint32_t uGuid )
{
    const Tovak_ClientEntity_Human* const pxHuman = Tovak_ClientEntity_Human::FindByGuid( uGuid );
    Mireo_Vector_3 xPosition;
    return pxHuman && pxHuman->GetRagdollPosition( xPosition ) ? std::optional( xPosition ) : std::nullopt;
}

// How far his animation has taken him from his place, as when he leans out of cover.
Mireo_Vector_3 Place_GetAnimationOffset( const Tovak_ClientEntity_Human& xBody )
{
    Mireo_Vector_3 xOffset;
    return xBody.GetAnimRootOffset( xOffset ) ? xBody.GetOrientation() * xOffset : Mireo_Vector_3{};
}

// From the target point to the camera.
Mireo_Vector_3 Place_GetOffsetBehind( const Mireo_Euler_3& xAngles, float fDistance )
{
    const float fDownwards = std::max( -std::sin( xAngles.x ), 0.0f );
    const float fBack = std::max( fDistance, PLACE_LEAST_DISTANCE ) * std::max( 1.0f - PLACE_CLOSER * fDownwards, PLACE_CLOSEST );
    const float fForwards = std::min( PLACE_FORWARDS * fDownwards, PLACE_MOST_FORWARDS );
    const Mireo_Vector_3 xHeading = { std::sin( xAngles.y ), 0.0f, std::cos( xAngles.y ) };
    return xHeading * fForwards - xAngles.ToMatrix().GetColumn( 2 ) * fBack;
}

// One who lies takes more room behind his place than one who stands.
bool Place_IsAmongLegs( const Mireo_Vector_3& xCamera, const Tovak_ClientEntity_Player& xBody )
{
    const Mireo_Vector_3 xHips = Place_Above( xBody.GetPosition(), -PLACE_LEGS_HEIGHT );
    const Mireo_Vector_3 xBack = -xBody.GetBodyOrientation().GetColumn( 2 );
    const float fAlong = std::clamp( Mireo_Vector_3::DotProduct( xCamera - xHips, xBack ), 0.0f, PLACE_LEGS_LENGTH );
    return xCamera.IsWithinDistanceSquared( xHips + xBack * fAlong, PLACE_AMONG_LEGS * PLACE_AMONG_LEGS );
}

// Of the shares of a way, the least at which that is so; it is at its end.
template <class Test> float Place_FindFirst( const Test& fnTest )
{
    float fNot = 0.0f;
    float fFirst = 1.0f;
    for ( int i = 0; i < PLACE_PICTURE_HALVINGS; ++i )
    {
        const float fMiddle = ( fNot + fFirst ) / 2.0f;
        ( fnTest( fMiddle ) ? fFirst : fNot ) = fMiddle;
    }
    return fFirst;
}

// From the middle of the picture, in shares of its half height and of the half width of a 4:3 screen; z is the distance ahead.
Mireo_Vector_3 Place_GetInPicture( const Mireo_Vector_3& xCamera, const Mireo_Matrix_3x3& xOrientation,
                                   const Mireo_Vector_3& xPoint )
{
    const Mireo_Vector_3 xSeen = xOrientation.InverseRotate( xPoint - xCamera );
    const float fHalfWidth = xSeen.z * Mireo_Camera::GetCurrentCamera().GetStandardTangent();
    return { xSeen.x / fHalfWidth, xSeen.y / fHalfWidth * Mireo_Camera::fASPECT_STANDARD, xSeen.z };
}

bool Place_IsInPicture( const Mireo_Vector_3& xCamera, const Mireo_Matrix_3x3& xOrientation, const Mireo_Vector_3& xHead,
                        float fAside, float fLowest )
{
    const Mireo_Vector_3 xSeen = Place_GetInPicture( xCamera, xOrientation, xHead );
    return xSeen.z > 0.0f && std::abs( xSeen.x ) <= fAside && xSeen.y <= fLowest;
}

bool Place_IsNearer( const Mireo_Vector_3& xPlace, const Mireo_Vector_3& xThan, const Mireo_Vector_3& xGoal )
{
    return ( xPlace - xGoal ).MagnitudeSquared() < ( xThan - xGoal ).MagnitudeSquared();
}

// On the line from him to that place, and not too near to him: there it shows the same, only larger.
bool Place_IsOnWay( const Mireo_Vector_3& xCamera, const Mireo_Vector_3& xCap, const Mireo_Vector_3& xPlace )
{
    Mireo_Vector_3 xWay = xPlace - xCap;
    const float fLength = xWay.Normalise();
    const float fAlong = Mireo_Vector_3::DotProduct( xCamera - xCap, xWay );
    constexpr float ASIDE = Tovak_Camera_System::HALF_SIZE;
    return fAlong > PLACE_PICTURE_NEAR && fAlong < fLength &&
           ( xCap + xWay * fAlong ).IsWithinDistanceSquared( xCamera, ASIDE * ASIDE );
}

Mireo_Vector_3 Place_Hurry( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo )
{
    const float fWay = ( xTo - xFrom ).Magnitude(), fStep = PLACE_HURRY * Mireo_Timers::GetFrameTime();
    return fWay <= fStep ? xTo : Mireo_Maths::Lerp( xFrom, xTo, fStep / fWay );
}

float Place_GetRiseBeforeCover( const Mireo_Vector_3& xCamera, const Mireo_Vector_3& xEyes, float fPitch )
{
    Mireo_Vector_3 xAhead = ( xEyes - xCamera ).Horizontal();
    const float fBack = xAhead.Normalise();

    // How far ahead a view that falls so much per metre meets something.
    const auto fnTrace = [&]( float fFall ) {
        Mireo_LOS_InputData xRay = { .m_xStart = xEyes, .m_xDirection = Place_Above( xAhead, fFall ) };
        const float fLengthening = xRay.m_xDirection.Normalise();
        xRay.m_fMaxLength = PLACE_COVER_WITHIN * fLengthening;
        return Mireo_LOS::TestStaticLOS( xRay ).m_fDistanceToIntersection / fLengthening;
    };
    const auto fnMeets = [&]( float fShare ) { return fnTrace( fShare * PLACE_COVER_LOWEST ) < PLACE_COVER_WITHIN; };
    if ( fnMeets( 0.0f ) || !fnMeets( 1.0f ) )
        return 0.0f;

    const float fFall = PLACE_COVER_LOWEST * Place_FindFirst( fnMeets );
    const float fEdge = fnTrace( fFall );
    const float fHeight = xEyes.y + fFall * fEdge - std::min( fFall, PLACE_COVER_BELOW ) * ( fEdge + fBack );
    const float fSunk = std::clamp( ( fPitch - PLACE_COVER_UPWARDS ) / PLACE_COVER_SINKING, 0.0f, 1.0f );
    return std::clamp( xCamera.y - fHeight, 0.0f, PLACE_COVER_RISE ) * ( 1.0f - fSunk );
}

void Place_AtViewpoint()
{
    if ( const Tovak_ServerEntity_SpawnPoint* const pxPoint = Tovak_Game_Spawn_System::ChooseSpawnPoint() )
    {
        Mireo_Camera::SetPosition( Place_Above( pxPoint->m_xPosition, PLACE_VIEWPOINT_HEIGHT ) );
        Mireo_Camera::SetOrientation( Mireo_Platform_Maths::MatrixFromDirection( pxPoint->m_xDirection ) );
        Mireo_Camera::SetClearReach( 0.0f );
    }
}

// Both run from 0 to 1, quickly at first and then ever more gently.
float Place_TurnCurve( float fT )
{
    float fSum = 0.0f;
    for ( const float fCoefficient : { -6.0f, 60.0f, -255.0f, 600.0f, -850.0f, 732.0f, -360.0f, 80.0f } )
        fSum = fSum * fT + fCoefficient;
    return fT * fT * fT * fSum;
}

float Place_ZoomCurve( float fT )
{
    return fT * fT * ( 12.0f + fT * ( -28.0f + fT * ( 27.0f + fT * ( -12.0f + fT * 2.0f ) ) ) );
}
}

void Tovak_Camera_System::PlaceFirstPerson( const Tovak_ClientEntity_Player& xBody )
{
    const Tovak_ZoomLimits xLimits = GetZoomLimits(); // he may have changed his rifle
    SetZoomFactor( std::clamp( GetZoomFactor(), xLimits.m_fMinimum, xLimits.m_fMaximum ) );
    SetFieldOfView();

    // He tilts his head only on the way out and back.
    const float fLean = m_xOwner.GetLeanValue();
    const float fWayLeft = 1.0f - std::abs( fLean );
    const Tovak_View& xView = m_xOwner.GetView();
    Mireo_Camera::SetPosition( Place_Above( xBody.GetPosition(), m_fEyeHeight ) + Place_GetAnimationOffset( xBody ) );
    Mireo_Camera::SetOrientation( Mireo_Euler_3{ xView.m_fPitch, xView.m_fYaw, fLean * fWayLeft * fWayLeft * PLACE_LEAN_ROLL } );
    Mireo_Camera::SetViewingEntity( m_xOwner.GetGuid() );
    Mireo_Camera::SetClearReach( PLACE_CLEAR_BEFORE_EYES );
}

Mireo_Vector_3 Tovak_Camera_System::GetOffsetBehindOwner( Mireo_Euler_3 xAngles, bool bLies ) const
{
    float fDistance = m_fDistance * ( 1.0f - PLACE_INDOOR_SHORTENING * Tovak_SmoothStep( m_xOwner.GetIndoorFactor() ) );
    if ( bLies )
    {
        fDistance += PLACE_LYING_FARTHER;
        const float fSinking = ( xAngles.x - PLACE_LYING_SINKS_FROM ) * PLACE_LYING_SINKING;
        xAngles.x = std::min( xAngles.x, PLACE_LYING_LOWEST_PITCH + std::clamp( fSinking, 0.0f, PLACE_LYING_MOST_SINKING ) );
    }
    return Place_GetOffsetBehind( xAngles, fDistance );
}

// Behind a low wall it rises until that hides nothing of him from the chest upwards. Where he would leave the picture before, it
// rises as far as he doesn't, if that shows his neck.
void Tovak_Camera_System::RiseOverWall( Mireo_Vector_3& xGoal, Tovak_Camera_Subject& xSubject, const Mireo_Euler_3& xAngles )
{
    if ( xSubject.IsShownTo( xGoal, false ) )
        return;

    const Mireo_Matrix_3x3 xView = xAngles.ToMatrix();
    const auto fnIsOut = [&]( float fShare ) {
        return !Place_IsInPicture( Place_Above( xGoal, -fShare * PLACE_HIGHEST_RISE ), xView, xSubject.m_xEyes,
                                   PLACE_PICTURE_ASIDE, PLACE_PICTURE_BELOW );
    };
    const float fHighest = PLACE_HIGHEST_RISE * Place_FindFirst( fnIsOut );
    const auto fnShows = [&]( float fShare ) { return xSubject.IsShownTo( Place_Above( xGoal, -fShare * fHighest ), false ); };
    if ( fnShows( 1.0f ) )
    {
        xGoal.y -= fHighest * Place_FindFirst( fnShows );
        return;
    }

    const Mireo_Vector_3 xChest = std::exchange( xSubject.m_xChest, xSubject.m_xNeck );
    if ( fnShows( 1.0f ) )
        xGoal.y -= fHighest;
    else
        xSubject.m_xChest = xChest;
}

// As far as a sweep from his head finds a way. How far that slides past an edge depends on where it leads: the camera would fall
// back there and come out again for ever. So before it falls back, or no longer sees him, it tries to go on from where it was,
// and to stay. Where he walks on, it can't: there it comes out no further than a way leads straight from his head.
Mireo_Vector_3 Tovak_Camera_System::StepTowards( Mireo_Vector_3 xGoal, const Mireo_Vector_3& xBefore,
                                                 const Tovak_Camera_Subject& xSubject ) const
{
    const Mireo_Vector_3& xHead = xSubject.m_xHead;
    const uint32_t uBody = xSubject.m_uGuid;
    const bool bPasses = m_xLast.m_fHiddenSeconds < PLACE_TRUNK_SECONDS;
    const bool bHeWalks = !xBefore.IsWithinDistanceSquared( m_xLast.m_xPosition, PLACE_STILL * PLACE_STILL );
    if ( bHeWalks && !xSubject.IsShownTo( Sweep( xBefore, xGoal, uBody ), bPasses ) )
        xGoal = Sweep( xHead, xGoal, uBody );

    const Mireo_Vector_3 xWanted = Place_Smooth( xBefore, xGoal );
    const Mireo_Vector_3 xFree = Sweep( xHead, xWanted, uBody );
    const bool bStuck = xFree.IsWithinDistanceSquared( xHead, PLACE_STUCK * PLACE_STUCK );
    const bool bBlind = bStuck || !xSubject.IsShownTo( xFree, bPasses );
    if ( !bBlind && !Place_IsNearer( xBefore, xFree, xGoal ) )
        return xFree;

    for ( const Mireo_Vector_3& xTo : { xWanted, xBefore } )
    {
        const Mireo_Vector_3 xOn = Sweep( m_xLast.m_xPosition, xTo, uBody );
        if ( ( bBlind || Place_IsNearer( xOn, xFree, xGoal ) ) && xSubject.IsShownTo( xOn, bPasses ) )
            return xOn;
    }
    return bStuck ? Sweep( m_xLast.m_xPosition, xWanted, uBody ) : xFree;
}

// Before a wall it has slid up as he looks down, and down as he looks up: either way he is out of the picture. So it comes closer
// in the line in which it looks at him. But lower down, a parapet may hide him.
void Tovak_Camera_System::LookOverCap( const Tovak_Camera_Subject& xSubject ) const
{
    const Mireo_Vector_3 xSlid = GetPosition();
    const Mireo_Vector_3& xOffset = m_xLast.m_xFreeOffset;
    const float fRoom = ( xSlid - xSubject.m_xCap ).Horizontal().Magnitude();
    const float fReached = std::min( fRoom / std::max( xOffset.Horizontal().Magnitude(), PLACE_STUCK ), 1.0f );
    const float fShare = std::min( ( 1.0f - fReached ) / ( 1.0f - PLACE_CRAMPED ), 1.0f );
    if ( fShare == 0.0f )
        return;

    const float fHeight = xSubject.m_xCap.y + xOffset.y * fReached;
    const Mireo_Vector_3 xWanted = { xSlid.x, Mireo_Maths::Lerp( xSlid.y, fHeight, fShare ), xSlid.z };
    const Mireo_Vector_3 xOver = Sweep( xSlid, xWanted, xSubject.m_uGuid );
    if ( xSubject.IsShownTo( xOver, false ) )
        Mireo_Camera::SetPosition( xOver );
}

// How far from him it may stand before an edge would reach into the picture. Once that has gone it waits for a moment.
void Tovak_Camera_System::LimitReach( const LastFrame& xLast, const Tovak_Camera_Subject& xSubject, bool bFollows )
{
    const float fWay = ( m_xLast.m_xPosition - xSubject.m_xTarget ).Magnitude();
    const float fReach = std::max( xSubject.GetReach( m_xLast.m_xPosition ), fWay - PLACE_EDGE_CLOSER );
    const bool bWaits = bFollows && fReach > xLast.m_fReach && xLast.m_fFreeSeconds < PLACE_EDGE_SECONDS;
    m_xLast.m_fReach = bWaits ? xLast.m_fReach : fReach;
    m_xLast.m_fFreeSeconds = bWaits ? xLast.m_fFreeSeconds + Mireo_Timers::GetFrameTime() : 0.0f;
}

// In the line in which it looks at him. Behind the bars of a railing there is no way back: then it gets there from him.
void Tovak_Camera_System::ComeCloser( const Tovak_Camera_Subject& xSubject ) const
{
    const Mireo_Vector_3 xPlace = GetPosition();
    const Mireo_Vector_3 xWay = xPlace - xSubject.m_xTarget;
    if ( m_xLast.m_fReach >= xWay.Magnitude() )
        return;

    const Mireo_Vector_3 xCloser = xSubject.m_xTarget + xWay.Normalised() * m_xLast.m_fReach;
    const Mireo_Vector_3 xBack = Sweep( xPlace, xCloser, xSubject.m_uGuid );
    if ( xBack.IsWithinDistanceSquared( xCloser, PLACE_STUCK * PLACE_STUCK ) )
        return Mireo_Camera::SetPosition( xBack );

    const Mireo_Vector_3 xOut = Sweep( xSubject.m_xTarget, xCloser, xSubject.m_uGuid );
    Mireo_Camera::SetPosition( Place_IsNearer( xOut, xBack, xCloser ) ? xOut : xBack );
}

// Along a wall, or over one, it may slide until he has left the picture. Then it comes back, towards the line in which it would
// look over his cap, until he is in it. But one who looks up from the ground is lower in it also where nothing is in the way.
void Tovak_Camera_System::KeepInPicture( const Tovak_Camera_Subject& xSubject ) const
{
    const Mireo_Vector_3& xCap = xSubject.m_xCap;
    const Mireo_Vector_3 xPlace = GetPosition();
    const float fFree = Place_GetInPicture( m_xLast.m_xFree, GetOrientation(), xCap ).y;
    const float fLowest = std::max( PLACE_PICTURE_BELOW, fFree + PLACE_PICTURE_SLACK );
    if ( Place_IsInPicture( xPlace, GetOrientation(), xCap, PLACE_PICTURE_ASIDE, fLowest ) )
        return;

    const Mireo_Vector_3 xStraight = Sweep( xCap, xCap + m_xLast.m_xFreeOffset, xSubject.m_uGuid, false );
    const float fRoom = std::min( ( xStraight - xCap ).Magnitude() / PLACE_PICTURE_NEAR, 1.0f );
    const float fAside = Mireo_Maths::Lerp( 1.0f, PLACE_PICTURE_ASIDE, fRoom );
    if ( Place_IsInPicture( xPlace, GetOrientation(), xCap, fAside, fLowest ) )
        return;

    const float fShare = Place_FindFirst( [&]( float fTried ) {
        return Place_IsInPicture( Mireo_Maths::Lerp( xPlace, xStraight, fTried ), GetOrientation(), xCap, fAside, fLowest );
    } );
    const Mireo_Vector_3 xWanted = Mireo_Maths::Lerp( xPlace, xStraight, fShare );
    const Mireo_Vector_3 xBack = Sweep( xPlace, xWanted, xSubject.m_uGuid );
    const bool bReached = xBack.IsWithinDistanceSquared( xWanted, PLACE_STUCK * PLACE_STUCK );
    Mireo_Camera::SetPosition( bReached ? xBack : Sweep( xStraight, xWanted, xSubject.m_uGuid, false ) );
}

// Round an edge, and before one, its place leaps. It is shown gliding there, carried along as he walks and turns; but what stands
// in the way for longer than a moment, or hides him, it passes at once, unless that is a trunk. What does both is none. With
// nothing in the way it only hurries; and where it would just get farther away from him, it stays before what is in the way.
void Tovak_Camera_System::GlideFrom( const LastFrame& xLast, const Tovak_Camera_Subject& xSubject )
{
    const Mireo_Vector_3 xPlace = GetPosition();
    const Mireo_Vector_3 xCarried = xLast.IsRelativeTo( xSubject ) ? m_xLast.m_xFree - xLast.m_xFree : Mireo_Vector_3{};
    const auto fnGlide = []( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo ) {
        return Mireo_Approach( xFrom, xTo, PLACE_GLIDING, Mireo_Timers::GetFrameTime() );
    };
    const Mireo_Vector_3 xBefore = xLast.m_xShown + xCarried;
    m_xLast.m_xGlide = fnGlide( xLast.m_xGlide + xCarried, xPlace );
    const Mireo_Vector_3 xWanted = fnGlide( xBefore, m_xLast.m_xGlide );

    Mireo_Vector_3 xNext = Sweep( xLast.m_xShown, xWanted, xSubject.m_uGuid );
    const float fMissed = ( xPlace - xNext ).Magnitude() - ( xPlace - xWanted ).Magnitude();
    const bool bHeld = fMissed > PLACE_STUCK && fMissed > ( xWanted - xBefore ).Magnitude() * PLACE_LEAST_GLIDE;
    const bool bStuck = bHeld && !Place_IsOnWay( xNext, xSubject.m_xCap, xPlace );
    const bool bBlind = !xSubject.IsShownTo( xNext, !bStuck );
    m_xLast.m_fStuckSeconds = bStuck ? xLast.m_fStuckSeconds + Mireo_Timers::GetFrameTime() : 0.0f;
    m_xLast.m_fBlindSeconds = bBlind ? xLast.m_fBlindSeconds + Mireo_Timers::GetFrameTime() : 0.0f;
    if ( bHeld ) // or it would shoot forwards once it is free
        m_xLast.m_xGlide = xNext;
    if ( m_xLast.m_fStuckSeconds > PLACE_STUCK_SECONDS || m_xLast.m_fBlindSeconds > PLACE_BLIND_SECONDS )
    {
        xNext = Sweep( xPlace, xWanted, xSubject.m_uGuid );
        if ( !xSubject.IsShownTo( xNext, true ) )
            xNext = xPlace;
        const Mireo_Vector_3 xStep = Place_Hurry( xLast.m_xShown, xNext );
        const Mireo_Vector_3 xReached = Sweep( xLast.m_xShown, xStep, xSubject.m_uGuid, false );
        if ( xReached.IsWithinDistanceSquared( xStep, PLACE_STUCK * PLACE_STUCK ) )
            xNext = xStep;
        m_xLast.m_xGlide = xNext;
    }
    Mireo_Camera::SetPosition( xNext );
}

Tovak_Camera_Subject Tovak_Camera_System::Describe( const Tovak_ClientEntity_Player& xBody, float fThrowLift ) const
{
    const std::optional<Mireo_Vector_3> xRagdoll = Place_FindRagdoll( xBody.GetGuid() );
    const Mireo_Vector_3 xFeet = xRagdoll.value_or( xBody.GetPosition() );
    const float fEyeHeight = GetEyeHeight( xBody.GetPosture() );
    const float fCapHeight = std::min( m_fEyeHeight - PLACE_CAP_ABOVE_EYES, m_fFollowHeight + PLACE_CAP_BELOW_VIEW );
    return { .m_uGuid = xBody.GetGuid(),
             .m_bRagdoll = xRagdoll.has_value(),
             .m_xFeet = xFeet,
             .m_xTarget = Place_Above( xFeet, m_fFollowHeight - fThrowLift ) + Place_GetAnimationOffset( xBody ),
             .m_xHead = Place_Above( xFeet, fEyeHeight + PLACE_SWEEP_BELOW_EYE ),
             .m_xEyes = Place_Above( xFeet, fEyeHeight ),
             .m_xChest = Place_Above( xFeet, fEyeHeight * PLACE_CHEST ),
             .m_xNeck = Place_Above( xFeet, fEyeHeight * PLACE_NECK ),
             .m_xCap = Place_Above( xFeet, fCapHeight - fThrowLift ) };
}

// But a ragdoll's place is its chest: in the frame in which he becomes one that would be a jolt.
bool Tovak_Camera_System::LastFrame::IsRelativeTo( const Tovak_Camera_Subject& xSubject ) const
{
    return m_bRelativeValid && m_bRagdoll == xSubject.m_bRagdoll;
}

// Smoothed relative to the body, it doesn't trail behind a runner.
void Tovak_Camera_System::FollowSubject( const Tovak_Camera_Subject& xSubject, const Mireo_Vector_3& xGoal,
                                         const Mireo_Vector_3& xOffset, const Mireo_Euler_3& xAngles, bool bFollows )
{
    const LastFrame xLast = m_xLast;
    const Mireo_Vector_3 xBefore =
        xLast.IsRelativeTo( xSubject ) ? xSubject.m_xFeet + xLast.m_xRelativeOffset : xLast.m_xPosition;
    const Mireo_Vector_3 xPosition =
        bFollows ? StepTowards( xGoal, xBefore, xSubject ) : Sweep( xSubject.m_xHead, xGoal, xSubject.m_uGuid );

    Commit( xPosition, SmoothAngles( xAngles ) );
    if ( !xSubject.IsShownTo( xGoal, false ) )
        m_xLast.m_fHiddenSeconds = xLast.m_fHiddenSeconds + Mireo_Timers::GetFrameTime();
    // A loaded game hasn't kept it: smoothed from nothing, the picture would lunge.
    m_xLast.m_xFreeOffset = bFollows && xLast.m_bRelativeValid ? Place_Smooth( xLast.m_xFreeOffset, xOffset ) : xOffset;
    m_xLast.m_xFree = xSubject.m_xTarget + m_xLast.m_xFreeOffset;
    m_xLast.m_xRelativeOffset = xPosition - xSubject.m_xFeet;
    m_xLast.m_bRelativeValid = true;
    m_xLast.m_bRagdoll = xSubject.m_bRagdoll;
}

void Tovak_Camera_System::PlaceThirdPerson( const Tovak_ClientEntity_Player& xBody )
{
    if ( Tovak_Game_Mode::IsGameNetworked() && ( m_xOwner.GetMultiplayerState() == TovakPlayer_Spectate || IsWaitingForMatch() ) )
        return Place_AtViewpoint();

    SetFieldOfView();
    m_xBodyLean.Update( xBody, Mireo_Timers::GetGameFrameTime() );
    const bool bTilt = IsTiltWanted();
    const Mireo_Euler_3 xAngles = { m_xView.m_fPitch, m_xView.m_fYaw, bTilt ? m_xBodyLean.GetRoll() : 0.0f };

    const bool bLies = xBody.GetPosture() == TovakPosture_Prone;
    const Mireo_Vector_3 xOffset = Place_Above( GetOffsetBehindOwner( xAngles, bLies ), bTilt ? m_xBodyLean.GetLift() : 0.0f );
    const float fThrowLift = m_xOwner.GetThrowPower() * xOffset.Magnitude() * PLACE_THROW_LIFT *
                             std::max( std::sin( m_xLast.m_xAngles.x + PLACE_THROW_PITCH ), 0.0f );

    Tovak_Camera_Subject xSubject = Describe( xBody, fThrowLift );
    Mireo_Vector_3 xGoal = xSubject.m_xTarget + xOffset;
    if ( xBody.GetPosture() == TovakPosture_Crouched )
    {
        xGoal.y -= Place_GetRiseBeforeCover( xGoal, xSubject.m_xEyes, xAngles.x );
        RiseOverWall( xGoal, xSubject, xAngles );
    }

    const LastFrame xLast = m_xLast;
    const bool bFollows =
        xLast.m_bPlaced && xLast.m_xPosition.IsWithinDistanceSquared( xSubject.m_xHead, PLACE_LEFT_BEHIND * PLACE_LEFT_BEHIND );
    FollowSubject( xSubject, xGoal, xOffset, xAngles, bFollows );
    LimitReach( xLast, xSubject, bFollows );
    ComeCloser( xSubject );
    LookOverCap( xSubject );
    KeepInPicture( xSubject );

    // What is shown may still be on its way there.
    m_xLast.m_xGlide = GetPosition();
    if ( bFollows && GetPosition().IsWithinDistanceSquared( xLast.m_xShown, PLACE_LONGEST_GLIDE * PLACE_LONGEST_GLIDE ) )
        GlideFrom( xLast, xSubject );
    m_xLast.m_xShown = GetPosition();

    AdjustForProne( xBody );
    HideWhatIsInTheWay( xSubject.m_xTarget, xSubject.m_xFeet, xSubject.m_uGuid );
    if ( bLies && Place_IsAmongLegs( GetPosition(), xBody ) )
        Mireo_Camera::SetViewingEntity( xSubject.m_uGuid );
}

void Tovak_Camera_System::PlaceSpectator( const Tovak_ClientEntity_Player& xOwnBody )
{
    const Tovak_ClientEntity_PhysicalObject* const pxFollowed =
        Tovak_ClientEntity_PhysicalObject::FindByGuid( m_uFollowedEntity );
    if ( !pxFollowed )
        return;

    if ( !m_xLast.m_bPlaced )
    {
        const Mireo_Vector_3 xFacing = pxFollowed->GetOrientation().GetColumn( 2 );
        const Mireo_Vector_3 xView = Mireo_Vector_3{ xFacing.x, PLACE_FIRST_DOWNWARD_VIEW, xFacing.z }.Normalised();
        m_xView = { .m_fPitch = std::asin( -xView.y ), .m_fYaw = std::atan2( xView.x, xView.z ) };
    }

    SetFieldOfView();
    m_xBodyLean.Update( xOwnBody, Mireo_Timers::GetGameFrameTime() );
    const Mireo_Euler_3 xAngles = { m_xView.m_fPitch, m_xView.m_fYaw, m_xBodyLean.GetRoll() };

    const Tovak_ClientEntity_Player* const pxBody = GetFollowedBody();
    const Mireo_Vector_3 xFeet = Place_FindRagdoll( m_uFollowedEntity ).value_or( pxFollowed->GetPosition() );
    const Mireo_Vector_3 xTarget = Place_Above( xFeet, m_fFollowHeight );
    const float fEyeHeight = GetEyeHeight( pxBody ? pxBody->GetPosture() : TovakPosture_Standing );
    const Mireo_Vector_3 xWanted = Place_Above( xTarget + Place_GetOffsetBehind( xAngles, m_fDistance ), m_xBodyLean.m_xLean.y );
    const Mireo_Vector_3 xFree = Sweep( Place_Above( xFeet, fEyeHeight + PLACE_SWEEP_BELOW_EYE ), xWanted, m_uFollowedEntity );

    Commit( m_xLast.m_bPlaced ? Place_Smooth( m_xLast.m_xPosition, xFree ) : xFree, SmoothAngles( xAngles ) );
    HideWhatIsInTheWay( xTarget, xFeet, m_uFollowedEntity );
}

void Tovak_Camera_System::PlaceLookAt( const Tovak_ClientEntity_Player& xBody )
{
    const uint32_t uTarget = m_xLookAt.m_uTarget;
    const Tovak_ClientEntity_PhysicalObject* const pxTarget = Tovak_ClientEntity_PhysicalObject::FindByGuid( uTarget );
    if ( !pxTarget && Tovak_Game_Mode::IsGameNetworked() ) // his killer has left the game: the camera stays where it is
        return;
    if ( !MIREO_VERIFY( uTarget != MIREO_GUID_UNREGISTERED, "Trying to look at an unregistered Guid!" ) ||
         !MIREO_VERIFY( pxTarget, "Couldn't find server object to look at!" ) )
        return;

    // Of his own ragdoll, too: between its steps the server's updates put his place elsewhere.
    const Mireo_Vector_3 xTarget = Place_FindRagdoll( uTarget ).value_or( pxTarget->GetTargetPoint() );
    const Mireo_Vector_3 xFeet = Place_FindRagdoll( xBody.GetGuid() ).value_or( xBody.GetPosition() );
    const Mireo_Vector_3 xEye = Place_Above( xFeet, GetFollowHeight( TovakPosture_Standing, false ) );
    if ( m_xLookAt.m_bStarting )
    {
        // Else he would see the rock that is between them, and no longer himself.
        if ( !Tovak_Camera_Subject::IsInSight( xEye, xTarget ) )
            return PlaceThirdPerson( xBody );
        m_xLookAt = { .m_uTarget = uTarget,
                      .m_xPoint = xTarget,
                      .m_xStartOrientation = Mireo_Quat::FromMatrix( GetOrientation() ) };
    }
    const Mireo_Matrix_3x3 xOrientation = TurnTowards( xEye, xTarget );
    ZoomTowardsLookPoint( ( m_xLookAt.m_xPoint - xEye ).Magnitude() );
    SetFieldOfView();

    // From wherever the camera is: after a first-person view, the last placement is long ago and far away.
    const Mireo_Vector_3 xFree = Sweep( xEye, xEye - xOrientation.GetColumn( 2 ) * m_fDistance, uTarget );
    Commit( Place_Smooth( m_xLast.m_bPlaced ? m_xLast.m_xPosition : GetPosition(), xFree ),
            Mireo_Euler_3::FromMatrix( xOrientation ) );
    AdjustForProne( xBody );
    HideWhatIsInTheWay( xEye, xFeet, xBody.GetGuid() );
}

// The look point follows the target for as long as that can be seen.
Mireo_Matrix_3x3 Tovak_Camera_System::TurnTowards( const Mireo_Vector_3& xEye, const Mireo_Vector_3& xTarget )
{
    if ( Tovak_Camera_Subject::IsInSight( xEye, xTarget ) )
    {
        const float fShare = std::clamp( LOOK_FOLLOW_RATE * Mireo_Timers::GetFrameTime(), 0.01f, 0.99f );
        m_xLookAt.m_xPoint += ( xTarget - m_xLookAt.m_xPoint ) * fShare;
    }

    const Mireo_Matrix_3x3 xWanted =
        m_xLookAt.m_xPoint == xEye ? GetOrientation() : Mireo_Platform_Maths::MatrixFromDirection( m_xLookAt.m_xPoint - xEye );
    m_xLookAt.m_fTurnBlend = std::min( m_xLookAt.m_fTurnBlend + Mireo_Timers::GetGameFrameTime() / LOOK_BLEND_SECONDS, 1.0f );
    if ( m_xLookAt.m_fTurnBlend == 1.0f )
        return xWanted;
    return Mireo_Quat::Slerp( m_xLookAt.m_xStartOrientation, Mireo_Quat::FromMatrix( xWanted ),
                              Place_TurnCurve( m_xLookAt.m_fTurnBlend ) )
        .ToMatrix();
}

void Tovak_Camera_System::ZoomTowardsLookPoint( float fDistance )
{
    if ( m_xLookAt.m_fTurnBlend <= LOOK_ZOOM_FROM || m_xLookAt.m_fZoomBlend >= 1.0f )
        return;

    const float fFinalWidth = std::clamp( LOOK_FRAMED_METRES / std::max( fDistance, LOOK_FRAMED_METRES ), 0.25f, 0.99f );
    m_xLookAt.m_fZoomBlend = std::min( m_xLookAt.m_fZoomBlend + Mireo_Timers::GetGameFrameTime() / LOOK_BLEND_SECONDS, 1.0f );
    m_xLookAt.m_fZoom = 1.0f / Mireo_Maths::Lerp( 1.0f, fFinalWidth, Place_ZoomCurve( m_xLookAt.m_fZoomBlend ) );
}

void Tovak_Camera_System::PlaceExternal()
{
    const Tovak_ClientEntity_BulletCam* const pxBulletCam = Tovak_ClientEntity_BulletCam::s_pxBulletCamInstance;
    if ( !pxBulletCam )
        return;

    Mireo_Camera::SetStandardFieldOfView( pxBulletCam->GetFieldOfView() );
    Commit( pxBulletCam->GetCameraPosition(),
            Mireo_Euler_3::FromMatrix( Mireo_Platform_Maths::MatrixFromDirection( pxBulletCam->GetDirection() ) ) );
    HideWhatIsInTheWay( m_xOwner.GetPosition(), m_xOwner.GetPosition(),
                        Tovak_Game_Mode::IsGameNetworked() ? 0 : m_xOwner.GetGuid() );
    m_xLast.m_fDistance = 0.0f;
}

bool Tovak_Camera_System::IsTiltWanted() const
{
    const Tovak_ProfileData* const pxProfile =
        Tovak_Game_Mode::GetPlayerProfile( Tovak_Game_Mode::IsGameNetworked() ? 0 : m_xOwner.GetLocalIndex() );
    return pxProfile && pxProfile->m_bCameraTilt;
}

// The heading takes the shorter way round.
Mireo_Euler_3 Tovak_Camera_System::SmoothAngles( const Mireo_Euler_3& xAngles ) const
{
    if ( !m_xLast.m_bPlaced )
        return xAngles;

    const Mireo_Euler_3& xLast = m_xLast.m_xAngles;
    const float fLastYaw = xAngles.y + std::remainder( xLast.y - xAngles.y, Mireo_Maths::Deg360 );
    return { Place_Smooth( xLast.x, xAngles.x ), Place_Smooth( fLastYaw, xAngles.y ), Place_Smooth( xLast.z, xAngles.z ) };
}

// It swings round him. What might keep it back on so short a way wouldn't be noticed.
Tovak_CameraPose Tovak_Camera_System::GetNextPose() const
{
    if ( !m_xLast.m_bPlaced )
        return { GetPosition(), GetOrientation().GetColumn( 2 ) };

    const Mireo_Euler_3 &xShown = GetCameraRecord().m_xAngles, &xLast = m_xLast.m_xAngles;
    const Mireo_Euler_3 xNext = SmoothAngles( { m_xView.m_fPitch, m_xView.m_fYaw, xLast.z } );
    const float fTurn = std::remainder( xNext.y - xLast.y, Mireo_Maths::Deg360 );
    const Mireo_Vector_3& xHim = m_xOwner.GetPosition();
    return { xHim + Mireo_Euler_3{ 0.0f, fTurn, 0.0f }.ToMatrix() * ( GetPosition() - xHim ),
             Mireo_Euler_3{ xShown.x + xNext.x - xLast.x, xShown.y + fTurn, 0.0f }.ToMatrix().GetColumn( 2 ) };
}

void Tovak_Camera_System::Commit( const Mireo_Vector_3& xPosition, const Mireo_Euler_3& xAngles )
{
    Mireo_Camera::SetPosition( xPosition );
    Mireo_Camera::SetOrientation( xAngles );
    m_xLast = { .m_bPlaced = true, .m_xPosition = xPosition, .m_xShown = xPosition, .m_xGlide = xPosition, .m_xAngles = xAngles };
}

void Tovak_Camera_System::AdjustForProne( const Tovak_ClientEntity_Player& xBody )
{
    if ( xBody.GetPosture() != TovakPosture_Prone )
        return m_xLocalCamera.Reset(); // or it would finish an old blend when he next lies down, anywhere

    Tovak_CameraVolumeData xVolume;
    const bool bInVolume = xBody.GetCameraVolume( xVolume.m_xViewVector, xVolume.m_fHeight );
    const Tovak_CameraPose xPose = m_xLocalCamera.Place( { GetPosition(), GetOrientation().GetColumn( 2 ) }, xBody.GetPosition(),
                                                         bInVolume ? &xVolume : nullptr, Mireo_Timers::GetGameFrameTime() );
    Mireo_Camera::SetPosition( xPose.m_xPosition );
    Mireo_Camera::SetOrientation( Mireo_Platform_Maths::MatrixFromDirection( xPose.m_xDirection ) );
}

void Tovak_Camera_System::HideWhatIsInTheWay( const Mireo_Vector_3& xTarget, const Mireo_Vector_3& xFeet, uint32_t uBody )
{
    m_xLast.m_fDistance = ( GetPosition() - xTarget ).Magnitude();
    Mireo_Camera::SetViewingEntity( m_xLast.m_fDistance < PLACE_INSIDE_BODY ? uBody : 0 );
    const float fBack = m_eMode == TovakCamera_External ? 0.0f : ( GetPosition() - xTarget ).Horizontal().Magnitude();

    // What is built makes way in the middle of the picture. Where something keeps the camera beside him he isn't there, and one
    // would look through a wall.
    const float fAside = std::abs( GetCameraRecord().ToCameraSpace( xTarget ).x );
    const float fShare = std::clamp( ( PLACE_BESIDE - fAside ) / ( PLACE_BESIDE - PLACE_MIDDLE ), 0.0f, 1.0f );
    Mireo_Camera::SetClearReach( m_xLast.m_fDistance + PLACE_CLEAR_BEYOND_BODY,
                                 fShare * std::max( fBack - PLACE_BEHIND_BODY, 0.0f ), xFeet.y - GetPosition().y );
}
