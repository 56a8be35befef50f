/*
 * Decides whether a deadly shot gets a bullet camera, chooses its path and starts the entity that
 * shows it. Create brings all hits of a shot and Start a single one; both end in StartBulletCam,
 * which flies to the farthest dead actor and lets ChoosePath replace the plain chase. The victim
 * must already be destroyed while his impact still waits in the damage cache, or the chase is all
 * there is.
 */
#include "Entity/Event/Tovak_BulletCamera.h"

#include "Camera/Tovak_Tracking_Camera_Path.h"
#include "Core/Mireo_LOS.h"
#include "Damage/Tovak_Damage_Cache.h"
#include "Entity/Dynamic/Tovak_ServerEntity_Actor.h"
#include "Entity/Event/Tovak_ServerEntity_BulletCam.h"
#include "Game/Tovak_Game_Mode.h"
#include "Weapons/Tovak_Weapon_Message.h"

namespace
{
using Path = Tovak_Tracking_Camera_Path;
using BulletCam = Tovak_ServerEntity_BulletCam;

constexpr float BULLET_CAMERA_LONG_SHOW_DISTANCE = 40.0f; // metres
constexpr float BULLET_CAMERA_END_CLEARANCE = 1.0f;       // the camera is back on the line by then
// Create copies a shot's hits into a fixed array without checking for room, so the two limits must
// agree.
static_assert( BulletCam::MAX_HITS == TOVAK_LOS_MAX_BULLET_HITS );

// Whether the level leaves room for the path's widest swings.
bool IsRoomBesideFlight( const Tovak_Message_BulletCam& xFlight )
{
    // The channels read below are static, so the path must be created first for them to describe
    // this flight.
    xFlight.CreatePath();
    const Mireo_Vector_3 xDirection = xFlight.GetDirection();
    const Mireo_Vector_3 xSide = Mireo_Vector_3::CrossProduct( { 0.0f, -1.0f, 0.0f }, xDirection ).Normalised();
    const Mireo_Vector_3 xAcross = Mireo_Vector_3::CrossProduct( xDirection, xSide );
    const float fTime = xFlight.GetFlightTime();
    // The rays stop 1 m short of the target: a flight of 60 m is tested over 59.
    const float fLength = xFlight.GetDistance() - BULLET_CAMERA_END_CLEARANCE;

    const Mireo_Vector_3 axSwings[] = { xSide * Path::GetChannelMaximum( Path::CHANNEL_SIDEWAYS, 0.0f, fTime ),
                                        xSide * Path::GetChannelMinimum( Path::CHANNEL_SIDEWAYS, 0.0f, fTime ),
                                        xAcross * Path::GetChannelMaximum( Path::CHANNEL_ACROSS, 0.0f, fTime ),
                                        xAcross * Path::GetChannelMinimum( Path::CHANNEL_ACROSS, 0.0f, fTime ) };
    return std::ranges::none_of( axSwings, [&]( const Mireo_Vector_3& xSwing ) {
        // Each ray runs parallel to the bullet, shifted by one extreme swing for its whole length.
        // That is stricter than the real path, which swings so far only for a time.
        const Mireo_LOS_InputData xRay = { xFlight.m_xOrigin + xSwing, xDirection, MIREO_GUID_UNREGISTERED, fLength };
        return Mireo_LOS::TestStaticLOS( xRay ).m_fDistanceToIntersection < fLength;
    } );
}

// The long shows are for a head shot through the scope.
void ChoosePath( Tovak_Message_BulletCam& xFlight, const Tovak_ServerEntity_Actor& xVictim )
{
    const Tovak_ImpactData* const pxImpact = Tovak_Damage_Cache::FindWaitingImpact( xVictim.GetGuid() );
    if ( xFlight.GetDistance() < BULLET_CAMERA_LONG_SHOW_DISTANCE || !pxImpact ||
         !xVictim.HandleImpactWhileDead( *pxImpact, xFlight.m_xOrigin ) )
        return;

    // Must be set before the test for room, which builds the path of this type.
    xFlight.m_iPathType = Mireo_Maths::RandomIntInRange( Path::TYPE_LEAD, Path::TYPE_SWING );
    if ( !IsRoomBesideFlight( xFlight ) )
        xFlight.m_iPathType = Path::TYPE_CHASE;
}

bool StartBulletCam( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection, const BulletCam::Hits& axHits,
                     uint32_t uShooterGuid )
{
    if ( Tovak_Game_Mode::IsGameNetworked() || Tovak_BulletCamera::IsRunning() )
        return false;

    const Tovak_ServerEntity_Actor* pxVictim = nullptr;
    // Starting from the minimum lets one comparison do both jobs. With dead actors at 20, 30 and
    // 45 m and a living one at 60, the one at 45 is taken; with only the one at 20, nobody is.
    float fDistance = Tovak_BulletCamera::MINIMUM_DISTANCE;
    for ( const BulletCam::Hit& xHit : axHits )
    {
        const auto* const pxActor = Tovak_ServerEntity_Actor::FindByGuid( xHit.m_uGuid );
        // Entries without an actor are passed over, so the array needn't be full.
        if ( pxActor && pxActor->IsDestroyed() && xHit.m_fDistance > fDistance )
        {
            pxVictim = pxActor;
            fDistance = xHit.m_fDistance;
        }
    }
    if ( !pxVictim )
        return false;

    // The flight ends on the line of the shot at the victim's distance, not at his position.
    Tovak_Message_BulletCam xFlight = { xOrigin, xOrigin + xDirection * fDistance, Path::TYPE_CHASE,
                                        static_cast<int32_t>( pxVictim->GetGuid() ) };
    ChoosePath( xFlight, *pxVictim );

    // The first update at once: this frame's cameras look for the client half.
    ( new BulletCam( xFlight, axHits, uShooterGuid ) )->Update();
    return true;
}
}

bool Tovak_BulletCamera::Create( const Tovak_Weapon_Message& xShot, uint32_t uShooterGuid )
{
    BulletCam::Hits axHits;
    std::ranges::transform( xShot.GetHits(), axHits.begin(), []( const Tovak_LOS_BulletHit& xHit ) {
        return BulletCam::Hit{ xHit.m_uEntity, xHit.m_fDistance };
    } );
    // The direction must have length 1, as it is multiplied by metres to find the end.
    return StartBulletCam( xShot.m_xOrigin, xShot.m_xDirection.Normalised(), axHits, uShooterGuid );
}

bool Tovak_BulletCamera::Start( const Tovak_ImpactData& xImpact, const Mireo_Vector_3& xOrigin, uint32_t uVictimGuid )
{
    Mireo_Vector_3 xDirection = xImpact.m_xPosition - xOrigin;
    // Normalise shortens the vector in place and returns its former length, here the distance of
    // the hit.
    const float fDistance = xDirection.Normalise();
    return StartBulletCam( xOrigin, xDirection, { { { uVictimGuid, fDistance } } }, xImpact.m_uAttacker );
}

bool Tovak_BulletCamera::IsRunning()
{
    return BulletCam::s_pxBulletCamInstance;
}
