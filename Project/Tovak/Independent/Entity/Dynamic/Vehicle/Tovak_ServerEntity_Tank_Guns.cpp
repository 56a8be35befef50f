// Whom a tank's guns choose, how its turret follows them, and when they fire.

#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Tank.h"

#include "Ai/Tovak_AI_Memory.h"
#include "Ai/Tovak_AI_System.h"
#include "Ai/Tovak_AI_Vision.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Director/Tovak_Director_Vehicle.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Mission_System.h"

namespace
{
// Radians, and radians a second.
constexpr float TURRET_RATE = 0.2f;
// Ten degrees down and thirty up. AimTurret clamps the barrel to these after each step, whatever
// angle SolveShot asked for; a target that needs more is never on target, so the gun holds its
// fire.
constexpr float TURRET_LEAST_ELEVATION = -Mireo_Maths::Pi / 18;
constexpr float TURRET_MOST_ELEVATION = Mireo_Maths::Pi / 6;
// About 2.5 degrees, for rotation and for elevation alike.
constexpr float TURRET_ON_TARGET = 0.0436f;
constexpr float TURRET_CENTRED = 0.01f;

// Metres.
constexpr float TURRET_GRAVITY = 9.81f;
constexpr float TURRET_HEIGHT = 2.5f;
constexpr float TURRET_BARREL_LENGTH = 4.0f;
constexpr float TURRET_LEAST_RANGE = 10.0f;
constexpr float TURRET_USUAL_SIGHT = 100.0f;
constexpr float TURRET_SHELL_REACH = 4.0f; // what stands so near before the target doesn't shield him

constexpr float TURRET_MEMORY_SECONDS = 15.0f;
constexpr int TURRET_PROVOKING_HITS = 5;
constexpr float TURRET_WEIGHT_PER_HIT = 10.0f;
constexpr int TURRET_FICKLE_MISSION = 2; // there the main gun changes its target more readily

// Of misses. Between others than players there are many, so that their fight lasts.
constexpr float s_afTurretMissRanges[TOVAK_NUM_MISSED_SHOT_RANGES] = { 5.0f, 10.0f, 20.0f, 30.0f };
// The percentage is divided by these, so a small number means more misses: 40 percent becomes 50
// with 0.8 and about 29 with 1.4.
constexpr float s_afTurretMissDivisors[] = { 0.8f, 1.0f, 1.2f, 1.4f }; // by difficulty
constexpr float TURRET_MOST_MISSES = 98.0f;                            // percent
constexpr float TURRET_WATCHED_MISSES = 50.0f;                         // and one more for each metre to the nearest player
constexpr float TURRET_WATCHED_RANGE = 40.0f;
constexpr float TURRET_SECOND_CHANCE_RANGE = 20.0f;

// One row for each gun, indexed by iGun. The weights set the guns on different prey: the first row
// seeks tanks out at 100, the second shuns them at -100 and favours what is near and on foot.
// ChooseTarget works on a copy, so what it changes for one choice doesn't last.
constexpr Tovak_AI_TargetParams s_axTurretTargetParams[TOVAK_TANK_MAX_NUM_WEAPONS] = { { .m_fCurrentTargetWeight = 10.0f,
                                                                                         .m_fNearnessWeight = 0.0f,
                                                                                         .m_fInFrontWeight = 20.0f,
                                                                                         .m_fVehicleWeight = 25.0f,
                                                                                         .m_fTankWeight = 100.0f,
                                                                                         .m_fHumanWeight = -10.0f,
                                                                                         .m_fLauncherWeight = -10.0f },
                                                                                       { .m_bAllowRemembered = false,
                                                                                         .m_fNearnessWeight = 50.0f,
                                                                                         .m_fInFrontWeight = 20.0f,
                                                                                         .m_fTankWeight = -100.0f,
                                                                                         .m_fPlayerWeight = -80.0f,
                                                                                         .m_fHumanWeight = 10.0f } };
}

// ---- The turret ----

bool Tovak_ServerEntity_Tank::UpdateTurret()
{
    // This comes before AimTurret because FindAimPoint reads the flag: while it is on there is no
    // aim point, and the turret swings home so that the crew can climb out. It goes off once the
    // gun is centred, or at once if the tank is destroyed.
    if ( !IsDestroyed() && m_pxDirectorVehicle->IsAnybodyGettingOut() )
        SetStateFlag( TOVAK_VEHICLE_CENTRE_TURRET, !IsMainGunCentred() );
    else
        SetStateFlag( TOVAK_VEHICLE_CENTRE_TURRET, false );

    // The guns are updated after the aim, so that a shot requested in this frame starts from the
    // angles just set. They are updated for a wreck too, though a wreck no longer aims.
    const bool bTurning = !IsDestroyed() && AimTurret();
    m_xGuns.Update();
    return bTurning;
}

// Turns turret and barrel one frame's step towards the aim point, and requests a shot once they
// are on it. With no aim point both angles wanted stay 0, which brings the gun home. With a point
// that SolveShot can't reach, the turret stays where it is and only the barrel sinks to level.
bool Tovak_ServerEntity_Tank::AimTurret()
{
    Tovak_Weapon_System_MountedGun& xGun = *m_xGuns.GetGun( TOVAK_TANK_MAIN_GUN );
    bool bAtEntity = false;
    float fRotation = 0.0f, fElevation = 0.0f;
    const std::optional<Mireo_Vector_3> xAimPoint = FindAimPoint( bAtEntity );
    const bool bSolved = xAimPoint && SolveShot( *xAimPoint, fRotation, fElevation );
    if ( xAimPoint && !bSolved )
        fRotation = xGun.m_fRotation;

    // The remainder picks the shorter way round. From 0.1 to 6.2 the plain difference is 6.1, but
    // the turn becomes about -0.18, back through zero.
    const float fTurn = std::remainder( fRotation - xGun.m_fRotation, Mireo_Maths::Deg360 );
    const float fRise = fElevation - xGun.m_fElevation;
    const bool bOnTarget = bSolved && std::abs( fTurn ) < TURRET_ON_TARGET && std::abs( fRise ) < TURRET_ON_TARGET;

    // At 30 frames a second a step is at most 0.2 / 30, about 0.0067 radians, for each of the two
    // angles.
    const float fMost = TURRET_RATE * Mireo_Timers::GetGameFrameTime();
    xGun.m_fElevation =
        std::clamp( xGun.m_fElevation + std::clamp( fRise, -fMost, fMost ), TURRET_LEAST_ELEVATION, TURRET_MOST_ELEVATION );
    // The full circle is added before fmod because a step below zero would otherwise leave a
    // negative angle; the rotation stays between 0 and a full circle.
    xGun.m_fRotation =
        std::fmod( xGun.m_fRotation + std::clamp( fTurn, -fMost, fMost ) + Mireo_Maths::Deg360, Mireo_Maths::Deg360 );

    // Only an entity is fired at. A remembered position turns the turret but leaves bAtEntity
    // false, so no shell is spent on an empty place.
    if ( bAtEntity && bOnTarget && m_xGuns.CanFire( TOVAK_TANK_MAIN_GUN ) )
    {
        RollForMiss( TOVAK_TANK_MAIN_GUN );
        if ( IsMainGunDue() && IsShotClear( *xAimPoint ) )
            xGun.RequestPrimaryFire();
    }
    return bAtEntity && !bOnTarget;
}

// Its crew sees past what the barrel doesn't, and a shell flies in an arc.
bool Tovak_ServerEntity_Tank::IsShotClear( const Mireo_Vector_3& xAimPoint ) const
{
    // Eight straight stretches stand in for the curve of the flight, each tested as a line of
    // sight.
    constexpr int STRETCHES = 8;
    const Mireo_Vector_3 xMuzzle = m_xGuns.GetGun( TOVAK_TANK_MAIN_GUN )->GetMuzzlePosition(), xWay = xAimPoint - xMuzzle;
    const float fRange = xWay.Horizontal().Magnitude();
    // The flight time follows from the level part of the launch speed, with the barrel as it now
    // stands.
    const float fSeconds =
        fRange / ( m_xGuns.GetLaunchSpeed( TOVAK_TANK_MAIN_GUN ) * std::cos( GetWeaponElevation( TOVAK_TANK_MAIN_GUN ) ) );
    // The share runs from 0 at the muzzle to a little under 1: at 40 metres the last point has a
    // share of 0.9, which is 4 metres short. The rise is the height of the arc above the straight
    // line, nil at both ends and greatest in the middle: a flight of 2 seconds gives 9.81 / 2 * 4
    // * 0.25, about 4.9 metres. It is subtracted because y points downwards here.
    const auto fnGetPlace = [&]( int iStretch ) {
        const float fShare = static_cast<float>( iStretch ) / STRETCHES * ( 1.0f - TURRET_SHELL_REACH / fRange );
        const float fRise = TURRET_GRAVITY / 2.0f * fSeconds * fSeconds * fShare * ( 1.0f - fShare );
        return xMuzzle + xWay * fShare - Mireo_Vector_3{ 0.0f, fRise, 0.0f };
    };
    for ( int i = 0; i < STRETCHES; ++i )
    {
        if ( !Tovak_AI_Vision::IsLineClear( fnGetPlace( i ), fnGetPlace( i + 1 ), m_uGuid ) )
            return false;
    }
    return true;
}

// Gives the place to aim at, or nothing when the turret should go home. The caller must start
// bAtEntity as false, since the early returns leave it untouched.
std::optional<Mireo_Vector_3> Tovak_ServerEntity_Tank::FindAimPoint( bool& bAtEntity )
{
    Tovak_Weapon_System& xGun = *m_xGuns.GetGun( TOVAK_TANK_MAIN_GUN );
    if ( HasStateFlag( TOVAK_VEHICLE_CENTRE_TURRET ) || !IsManned() ||
         !MIREO_VERIFY( xGun.GetTarget() != m_uGuid, "Tank trying to shoot at itself!" ) )
        return {};
    // A position given by ChooseTarget for somebody out of sight goes first, and is no entity.
    if ( xGun.IsTargetPositionValid() )
        return xGun.GetTargetPosition();

    const Tovak_ServerEntity_PhysicalObject* const pxTarget = Tovak_ServerEntity_PhysicalObject::FindByGuid( xGun.GetTarget() );
    bAtEntity = pxTarget != nullptr;
    if ( pxTarget )
        return pxTarget->GetPosition();
    // The target has ceased to exist, so its guid is dropped and not looked up again.
    xGun.ClearTarget();
    return {};
}

// The flatter of the two flights. False, with the angles untouched, for what is too near or out of reach.
bool Tovak_ServerEntity_Tank::SolveShot( const Mireo_Vector_3& xAimPoint, float& fRotation, float& fElevation ) const
{
    const Mireo_Vector_3 xWay = xAimPoint - GetPosition();
    const float fRange = xWay.Horizontal().Magnitude();
    const float fSpeed = m_xGuns.GetLaunchSpeed( TOVAK_TANK_MAIN_GUN );
    if ( fRange <= TURRET_LEAST_RANGE || fSpeed <= 0.0f )
        return false;

    // With y downwards, -xWay.y is how far the target lies above the hull's origin. Turret height
    // and the rise of the barrel are taken off to measure from the muzzle. The present elevation
    // is used, so the answer settles over the frames as the barrel moves.
    const float fAboveMuzzle =
        -xWay.y - TURRET_HEIGHT - TURRET_BARREL_LENGTH * std::sin( GetWeaponElevation( TOVAK_TANK_MAIN_GUN ) );
    // The drop is how far a level shot falls over this range. With t as the tangent of the
    // elevation, the flight gives drop * t * t - range * t + (drop + height) = 0; a negative
    // discriminant means that no elevation reaches the target.
    const float fDrop = TURRET_GRAVITY * fRange * fRange / ( 2.0f * fSpeed * fSpeed );
    const float fDiscriminant = fRange * fRange - 4.0f * fDrop * ( fDrop + fAboveMuzzle );
    if ( fDiscriminant < 0.0f )
        return false;

    const Mireo_Vector_3 xForward = GetOrientation().GetColumn( 2 );
    // The smaller root is the flatter flight. At 100 metres, 100 metres a second and equal height,
    // the drop is 4.905 and the root about 99.52, so the tangent is 0.48 / 9.81, or 0.049: nearly
    // 3 degrees.
    fElevation = std::atan( ( fRange - std::sqrt( fDiscriminant ) ) / ( 2.0f * fDrop ) );
    // The angle is relative to the hull, about the vertical: 0 straight ahead, and a quarter turn
    // for a target along x when the hull faces along z.
    fRotation = std::atan2( xForward.z * xWay.x - xForward.x * xWay.z, xForward.x * xWay.x + xForward.z * xWay.z );
    return true;
}

// The worst crew takes twice as long as the best.
bool Tovak_ServerEntity_Tank::IsMainGunDue()
{
    const float fNow = Mireo_Timers::GetTotalGameTime();
    if ( m_xGuns.IsEquippedWeaponFiring( TOVAK_TANK_MAIN_GUN ) )
    {
        // The time is renewed for as long as the gun is firing, so the wait counts from the last
        // moment it was seen to fire.
        m_fLastShotTime = fNow;
        return false;
    }
    // A tune value of 100 or more gives 1, 50 gives 1.5, and 0 or less gives 2.
    const float fSlowness = std::clamp( 2.0f - static_cast<float>( m_iAITuneC ) * 0.01f, 1.0f, 2.0f );
    return fNow - m_fLastShotTime >= m_xGuns.GetFireInterval( TOVAK_TANK_MAIN_GUN ) * fSlowness;
}

bool Tovak_ServerEntity_Tank::IsMainGunCentred() const
{
    // The rotation is kept from 0 to a full circle, so one just left of centre reads about 6.28;
    // the remainder turns that into a small negative angle.
    return std::abs( std::remainder( GetWeaponRotation( TOVAK_TANK_MAIN_GUN ), Mireo_Maths::Deg360 ) ) < TURRET_CENTRED &&
           std::abs( GetWeaponElevation( TOVAK_TANK_MAIN_GUN ) ) < TURRET_CENTRED;
}

// ---- Targets ----

Tovak_ServerEntity_Tank::Quarry Tovak_ServerEntity_Tank::ChooseTargets()
{
    // Both guns forget their targets, so AimTurret finds no aim point and centres the turret.
    if ( !IsEngaging() )
    {
        m_xGuns.ClearTargets();
        return {};
    }

    // Both guns choose every time, even if the main gun has found somebody, since each fires at
    // its own target. The machine gun goes last, so m_xGunOrientation is left along its line of
    // sight.
    const Quarry xOfMainGun = ChooseTarget( TOVAK_TANK_MAIN_GUN );
    const Quarry xOfMachineGun = ChooseTarget( TOVAK_TANK_MACHINE_GUN );
    if ( !xOfMainGun.m_bExists && !xOfMachineGun.m_bExists )
    {
        m_pxAISystem->ResetMemory();
        m_xBursts.Wait();
    }
    return xOfMainGun.m_bExists ? xOfMainGun : xOfMachineGun;
}

// Looks along the gun, picks the best of what the shared memory holds and passes it to the gun.
// The main gun only gets its target here and is fired by AimTurret; the machine gun is fired from
// here.
Tovak_ServerEntity_Tank::Quarry Tovak_ServerEntity_Tank::ChooseTarget( int iGun )
{
    Tovak_Weapon_System_MountedGun& xGun = *m_xGuns.GetGun( iGun );
    Tovak_AI_TargetParams xParams = s_axTurretTargetParams[iGun];
    xParams.m_uCurrentTarget = xGun.GetTarget();
    if ( iGun == TOVAK_TANK_MAIN_GUN )
    {
        xParams.m_bIgnorePlayers = !m_bShellsPlayers;
        xParams.m_bIgnoreSoldiers = !m_bShellsSoldiers;
        if ( Tovak_Mission_System::GetCurrentMission() == TURRET_FICKLE_MISSION )
            xParams.m_fCurrentTargetWeight = 2.0f;
    }
    // From the sixth hit on, both guns may choose players, whatever m_bShellsPlayers says. The
    // weight grows with the hits, 60 for six, and replaces the one from the table.
    if ( m_usPlayerHits > TURRET_PROVOKING_HITS )
    {
        xParams.m_bIgnorePlayers = false;
        xParams.m_fPlayerWeight = TURRET_WEIGHT_PER_HIT * m_usPlayerHits;
    }
    LookAlong( iGun );

    bool bVisible = false;
    Tovak_AI_MemoryRecord xRecord;
    // A record of 15 seconds or older counts as no target at all.
    if ( !m_pxAISystem->GetMemory()->ChooseBestTarget( xParams, bVisible, xRecord ) || xRecord.GetAge() >= TURRET_MEMORY_SECONDS )
    {
        xGun.ClearTarget();
        if ( iGun == TOVAK_TANK_MACHINE_GUN )
            m_xBursts = {};
        return {};
    }

    RollForMiss( iGun );
    if ( bVisible )
        xGun.SetTarget( xRecord.m_uGuid );
    else
        xGun.SetTargetPosition( xRecord.m_xPosition );
    // The burst is asked last, so it advances only while the target is in sight and the gun bears
    // on it.
    if ( bVisible && iGun == TOVAK_TANK_MACHINE_GUN && m_xGuns.IsAimedAtTarget( iGun ) &&
         m_xBursts.Advance( xGun, m_pxAISystem.get() ) )
        xGun.RequestPrimaryFire();
    return { true, bVisible, xRecord.m_xPosition };
}

// Points the tank's one set of senses along the given gun and refreshes them. Orientation and
// range must be set before UpdateSenses, or it would look with those of the other gun.
void Tovak_ServerEntity_Tank::LookAlong( int iGun )
{
    const bool bMain = iGun == TOVAK_TANK_MAIN_GUN;
    // The main gun looks out level, however its barrel is raised.
    const Mireo_Euler_3 xAngles = { bMain ? 0.0f : GetWeaponElevation( iGun ),
                                    GetWeaponRotation( iGun ) + m_xGuns.GetTurretYawOffset( iGun ), 0.0f };
    m_xGunOrientation = GetOrientation() * xAngles.ToMatrix();
    // Sight grows with the square root of the setting: 100 gives 100 metres, 25 gives 50, and
    // nothing below 0 reaches the root.
    m_pxAISystem->GetVision()->m_fRange =
        TURRET_USUAL_SIGHT * std::sqrt( static_cast<float>( std::max( m_iViewRange, 0 ) ) * 0.01f );
    m_pxAISystem->UpdateSenses();

    float& fKeepTarget = m_pxAISystem->m_fKeepTargetTimer;
    // Both guns share this timer and come through here in the same frame, so only one of them
    // counts it down.
    if ( bMain )
        fKeepTarget = std::clamp( fKeepTarget - Mireo_Timers::GetGameFrameTime(), 0.0f, 1.0f );
}

void Tovak_ServerEntity_Tank::RollForMiss( int iGun )
{
    const Tovak_ServerEntity_Actor* const pxTarget = Tovak_ServerEntity_Actor::FindByGuid( m_xGuns.GetTarget( iGun ) );
    if ( !pxTarget )
        return;

    const bool bFarPlayer =
        pxTarget->IsPlayer() && ( pxTarget->GetPosition() - GetPosition() ).Magnitude() > TURRET_SECOND_CHANCE_RANGE;
    // Misses owed are used up first, one a call and without a throw of the dice. A gun without a
    // living target has returned above and keeps the debt.
    const bool bOwesMiss = m_iAITuneB > 0;
    m_iAITuneB -= bOwesMiss;
    if ( bOwesMiss || Mireo_Platform_Maths::RandomUnit() < GetMissPercent( *pxTarget ) * 0.01f ||
         ( bFarPlayer && Mireo_Maths::RandomIntInRange( 0, 1 ) ) )
        m_xGuns.RequestMiss( iGun );
}

float Tovak_ServerEntity_Tank::GetMissPercent( const Tovak_ServerEntity_Actor& xTarget ) const
{
    const float fDistance = ( xTarget.GetPosition() - GetPosition() ).Magnitude();
    if ( !xTarget.IsPlayer() && fDistance > s_afTurretMissRanges[TOVAK_MISSED_SHOT_5M] )
    {
        // For a fight between others, what counts is how near a player is to its middle: 10 metres
        // away gives 60 percent, beyond 40 metres it is 98. With no players the distance stays at
        // LargeFloat, which also gives 98.
        const Mireo_Vector_3 xMiddle = ( GetPosition() + xTarget.GetPosition() ) / 2.0f;
        float fToPlayer = Mireo_Maths::LargeFloat;
        Tovak_ServerEntity_Player::s_xPlayerList.ForEach( [&]( const Tovak_ServerEntity_Player& xPlayer ) {
            fToPlayer = std::min( fToPlayer, ( xPlayer.GetPosition() - xMiddle ).Magnitude() );
        } );
        return fToPlayer > TURRET_WATCHED_RANGE ? TURRET_MOST_MISSES : TURRET_WATCHED_MISSES + fToPlayer;
    }

    // Joins the level's values with straight lines, starting from 0 percent at no distance. At 15
    // metres the third round has a share of (15 - 10) / (20 - 10), so the result lies halfway
    // between the values for 10 and 20 metres. Beyond 30 metres the last value holds.
    float fPercent = 0.0f, fNear = 0.0f;
    for ( int iRange = 0; iRange < TOVAK_NUM_MISSED_SHOT_RANGES && fDistance > fNear; fNear = s_afTurretMissRanges[iRange++] )
        fPercent = Mireo_Maths::Lerp( fPercent, m_afMissedShotValue[iRange],
                                      std::min( ( fDistance - fNear ) / ( s_afTurretMissRanges[iRange] - fNear ), 1.0f ) );
    return std::clamp( fPercent / Tovak_AI_System::ByDifficulty( s_afTurretMissDivisors ), 0.0f, TURRET_MOST_MISSES );
}
