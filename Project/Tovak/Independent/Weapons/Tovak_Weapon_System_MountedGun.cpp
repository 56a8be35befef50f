/*
 * Turns a mounted gun towards its aim point, a little each frame, and scatters the shells it
 * fires. Its state is two angles relative to the mount, m_fRotation and m_fElevation, which have
 * to stay within their limits. PlaceMuzzle derives the muzzle from them, at most once a frame;
 * TurnTowards measures from that muzzle and changes the angles, so a turn shows in the barrel only
 * at the next placing. IsAimedAtTarget needs a muzzle placed in the same frame.
 */
#include "Weapons/Tovak_Weapon_System_MountedGun.h"

#include "Ai/Tovak_AI_System.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Dynamic/Tovak_ServerEntity_Actor.h"

namespace
{
constexpr uint32_t MOUNTED_GUN_VERSION = 0x234ABCD; // a record that doesn't begin with it holds no angles
constexpr float MOUNTED_GUN_PIVOT_BACK = 0.4f;      // metres behind the muzzle
constexpr float MOUNTED_GUN_LEAST_REACH = 0.001f;   // across: straight up or down there is no way to turn

// It doesn't turn for less than so many radians, so as not to tremble.
constexpr float MOUNTED_GUN_DEAD_ZONE = 0.0175f;
constexpr float MOUNTED_GUN_NEAR_DEAD_ZONE = 0.052f;
constexpr float MOUNTED_GUN_NEAR = 3.0f; // metres

constexpr float MOUNTED_GUN_AIMED_COSINE = 0.9962f;            // 5 degrees
constexpr float MOUNTED_GUN_AIMED_AT_VEHICLE_COSINE = 0.9848f; // 10

constexpr float s_afShellSpreadOfAccuracyType[TOVAK_NUM_ACCURACY_TYPES] = { 0.2616f, 0.1744f, 0.0436f, 0.0218f };
constexpr float MOUNTED_GUN_SHARE_KEPT_UP = 0.75f; // of its shells, which never point down

float LimitStep( float fStep, float fReach, float fRate )
{
    const float fMost = fRate * Mireo_Timers::GetGameFrameTime();
    const float fDeadZone = fReach < MOUNTED_GUN_NEAR ? MOUNTED_GUN_NEAR_DEAD_ZONE : MOUNTED_GUN_DEAD_ZONE;
    // At 1 radian a second and 0.02 seconds a frame, a step of -0.5 becomes -0.02. One of 0.03 is
    // dropped at 2 metres, but cut to 0.02 at 10. A step smaller than the frame allows is taken
    // whole, so the gun doesn't overshoot.
    return std::abs( fStep ) < fDeadZone ? 0.0f : std::copysign( std::min( std::abs( fStep ), fMost ), fStep );
}
}

// ---- Life ----

void Tovak_Weapon_System_MountedGun::Fields( Mireo_RecordCursor& xRecord )
{
    // The version is only peeked at, so a record without it is left for the base class to read
    // from the same place.
    if ( !xRecord.IsReading() || MIREO_VERIFY( xRecord.Peek<uint32_t>() == MOUNTED_GUN_VERSION, "Wrong chunk version" ) )
    {
        xRecord.Version( MOUNTED_GUN_VERSION );
        xRecord.Field( m_fRotation, m_fElevation );
        // The limits aren't read here: they have to be set before the record is, or the angles are
        // clamped to whatever stands then.
        m_fRotation = std::clamp( m_fRotation, m_fMinRotation, m_fMaxRotation );
        m_fElevation = std::clamp( m_fElevation, m_fMinElevation, m_fMaxElevation );
    }
    Tovak_Weapon_System_AI::Fields( xRecord );
}

void Tovak_Weapon_System_MountedGun::SetRotationLimits( float fMin, float fMax )
{
    // std::clamp is undefined for a minimum above the maximum, so a bad range is refused and the
    // old one stays.
    if ( !MIREO_VERIFY( fMin <= fMax, "Bad range" ) )
        return;
    m_fMinRotation = fMin;
    m_fMaxRotation = fMax;
}

void Tovak_Weapon_System_MountedGun::SetElevationLimits( float fMin, float fMax )
{
    if ( !MIREO_VERIFY( fMin <= fMax, "Bad range" ) )
        return;
    m_fMinElevation = fMin;
    m_fMaxElevation = fMax;
}

// ---- Frame ----

void Tovak_Weapon_System_MountedGun::MarkMuzzleUpdated()
{
    m_iMuzzleFrame = Mireo_Timers::GetFrameCounter();
}

void Tovak_Weapon_System_MountedGun::PlaceMuzzle( const Tovak_ServerEntity_Actor& xOwner )
{
    constexpr float UNSEEN_HEIGHT = 1.3f; // metres, where there is no model to ask
    if ( !IsMuzzleStale() )
        return;
    // Y points down, so subtracting the height puts the muzzle above the owner's position.
    if ( !xOwner.GetMuzzlePointFromClient( m_xMuzzlePosition ) )
        m_xMuzzlePosition = xOwner.GetPosition() - Mireo_Vector_3{ 0.0f, UNSEEN_HEIGHT, 0.0f };

    const Mireo_Euler_3 xMount = Mireo_Euler_3::FromMatrix( xOwner.GetOrientation() );
    m_xMuzzleOrientation = Mireo_Euler_3{ xMount.x + m_fElevation, xMount.y + m_fRotation, xMount.z }.ToMatrix();
    MarkMuzzleUpdated();
}

void Tovak_Weapon_System_MountedGun::Update()
{
    Tovak_Weapon_System_AI::Update();

    Mireo_Vector_3 xAimPoint;
    bool bVehicle;
    if ( GetEquippedType() != TOVAK_ITEM_SHELL && GetAimPoint( xAimPoint, bVehicle ) )
        TurnTowards( xAimPoint );
}

void Tovak_Weapon_System_MountedGun::TurnTowards( const Mireo_Vector_3& xAimPoint )
{
    const Mireo_Vector_3 xBarrel = m_xMuzzleOrientation.GetColumn( 2 ).Normalised();
    // The way is measured from a pivot behind the muzzle. Measured from the muzzle itself, a near
    // target off to one side would seem to need a larger turn.
    const Mireo_Vector_3 xWay = xAimPoint - ( m_xMuzzlePosition - xBarrel * MOUNTED_GUN_PIVOT_BACK );
    const float fReach = xWay.Horizontal().Magnitude();
    const float fBarrelReach = xBarrel.Horizontal().Magnitude();

    if ( std::min( fReach, fBarrelReach ) >= MOUNTED_GUN_LEAST_REACH )
    {
        // The signed angle from barrel to target, seen from above, by the shorter way round. With
        // the barrel along z and the target as far along x as along z, it is atan2(1, 1), or 45
        // degrees.
        const float fTurn = std::atan2( xBarrel.z * xWay.x - xBarrel.x * xWay.z, xBarrel.x * xWay.x + xBarrel.z * xWay.z );
        const float fRotation = m_fRotation + LimitStep( fTurn, fReach, m_fRotationRate );

        // Past one limit it comes round to the other, if the two close the circle.
        m_fRotation = std::clamp( fRotation, m_fMinRotation, m_fMaxRotation );
        // With limits of -180 and 180 degrees, 181 is clamped to 180 but comes round to -179,
        // which is allowed and so taken. With limits of -60 and 60 it would come round from 61 to
        // -299, so it stays at 60.
        const float fComeRound = fRotation + ( fRotation < m_fMinRotation ? Mireo_Maths::Deg360 : -Mireo_Maths::Deg360 );
        if ( m_fRotation != fRotation && fComeRound >= m_fMinRotation && fComeRound <= m_fMaxRotation )
            m_fRotation = fComeRound;
    }

    // Both are angles above the horizontal, hence the minus signs before y; a positive difference
    // raises the barrel.
    const float fRise = std::atan2( -xWay.y, fReach ) - std::atan2( -xBarrel.y, fBarrelReach );
    m_fElevation = std::clamp( m_fElevation + LimitStep( fRise, fReach, m_fElevationRate ), m_fMinElevation, m_fMaxElevation );
}

void Tovak_Weapon_System_MountedGun::LaunchProjectile( const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection,
                                                       float fSpeed, uint16_t usProjectileClass )
{
    float fSpread = 0.0f;
    if ( const Tovak_ServerEntity_Actor* const pxActor = Tovak_ServerEntity_Actor::FindByGuid( m_uOwner ) )
    {
        const int eType = pxActor->m_eAccuracyType;
        fSpread =
            s_afShellSpreadOfAccuracyType[MIREO_VERIFY( eType >= 0 && eType < TOVAK_NUM_ACCURACY_TYPES, "Unknown accuracy type" )
                                              ? eType
                                              : 1];
    }
    fSpread = ModifyAccuracy( fSpread );

    Mireo_Vector_3 xFlight = ChooseRandomDirectionInCone( xDirection, fSpread, fSpread / 2.0f );
    // Three times in four a shell drawn below the horizontal is mirrored to the same angle above
    // it. The rest keep the direction drawn, up or down.
    if ( Mireo_Platform_Maths::RandomUnit() < MOUNTED_GUN_SHARE_KEPT_UP )
        xFlight.y = -std::abs( xFlight.y );
    Tovak_Weapon_System_AI::LaunchProjectile( xOrigin, xFlight, fSpeed, usProjectileClass );
}

// ---- Questions ----

bool Tovak_Weapon_System_MountedGun::IsMuzzleStale() const
{
    return m_iMuzzleFrame != Mireo_Timers::GetFrameCounter();
}

bool Tovak_Weapon_System_MountedGun::GetAimPoint( Mireo_Vector_3& xPoint, bool& bVehicle ) const
{
    bVehicle = false;
    // A set position goes before the target and doesn't count as a vehicle, so IsAimedAtTarget
    // holds it to the narrower angle.
    if ( m_xTargetPosition )
    {
        xPoint = *m_xTargetPosition;
        return true;
    }

    const Tovak_ServerEntity_PhysicalObject* const pxTarget = Tovak_ServerEntity_PhysicalObject::FindByGuid( m_uTarget );
    if ( !pxTarget )
        return false;

    const Tovak_Weapon* const pxWeapon = GetEquippedWeapon();
    xPoint =
        pxWeapon && pxWeapon->GetRoundType() == TOVAK_ROUND_PROJECTILE ? pxTarget->GetPosition() : pxTarget->GetTargetPosition();
    bVehicle = pxTarget->IsVehicle();
    return true;
}

bool Tovak_Weapon_System_MountedGun::IsAimedAtTarget() const
{
    MIREO_ASSERT( !IsMuzzleStale(), "Stale muzzle data" );
    Mireo_Vector_3 xAimPoint;
    bool bVehicle;
    // A larger cosine is a smaller angle: 7 degrees off gives 0.9925, enough for a vehicle but for
    // nothing else. Both limits are wider than the dead zones of LimitStep, about 1 and 3 degrees;
    // otherwise a gun that has stopped turning might not count as aimed.
    return GetAimPoint( xAimPoint, bVehicle ) &&
           Mireo_Vector_3::DotProduct( m_xMuzzleOrientation.GetColumn( 2 ).Normalised(),
                                       ( xAimPoint - m_xMuzzlePosition ).Normalised() ) >=
               ( bVehicle ? MOUNTED_GUN_AIMED_AT_VEHICLE_COSINE : MOUNTED_GUN_AIMED_COSINE );
}

bool Tovak_Weapon_System_MountedGun::IsFriendInLineOfFire( const Tovak_AI_System* pxAI ) const
{
    return pxAI && pxAI->IsFriendInLineOfFire( m_xMuzzlePosition, m_uTarget );
}
