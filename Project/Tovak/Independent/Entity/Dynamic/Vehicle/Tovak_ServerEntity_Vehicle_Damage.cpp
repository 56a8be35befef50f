// What is done to a vehicle, and what it does to those in its way.

#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"

#include "Animation/Tovak_Animation_Vehicle.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Damage/Tovak_Damage_System.h"
#include "Director/Tovak_Director_Vehicle.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_State.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Sound/Tovak_Sound.h"
#include "Weapons/Tovak_Weapon_System.h"

namespace
{
using VehicleParts = Tovak_Animation_Vehicle;

// Templates of effects.
constexpr int VEHICLE_FUEL_BLAST = 519;
// Smaller blast, which BlowUp picks for a motorbike.
constexpr int VEHICLE_SMALL_FUEL_BLAST = 518;

// Metres from which a player's bullet bursts a tyre.
constexpr float VEHICLE_TYRE_PISTOL_RANGE = 10.0f;
constexpr float VEHICLE_TYRE_RANGE = 15.0f;

// Metres a second.
constexpr float VEHICLE_HARMLESS_SPEED = 0.5f;
constexpr float VEHICLE_DEADLY_PUSH_SPEED = 4.8f;

constexpr float VEHICLE_RESTING_CHECK_CHANCE = 0.01f; // a frame
// Square of a push of 1 cm, so that no root is needed.
constexpr float VEHICLE_LEAST_PUSH_SQUARED = 0.0001f;

// A knife bursts a tyre whoever holds it. A bullet must come from a player with a weapon system,
// with a gun of the right type and from close by.
bool Vehicle_BurstsTyre( const Tovak_ImpactData& xImpact )
{
    if ( xImpact.HasFlag( TOVAK_IMPACT_KNIFE ) )
        return true;
    const Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( xImpact.m_uAttacker );
    if ( !xImpact.HasFlag( TOVAK_IMPACT_BULLET ) || !pxPlayer || !pxPlayer->GetWeaponSystem() )
        return false;

    // Not with a plain rifle.
    const Tovak_Item_Type eGun = pxPlayer->GetWeaponSystem()->GetEquippedType();
    // Relies on the order of Tovak_Item_Type: a type added between these two bursts tyres too. The
    // distance runs from the tyre to where the player is now, under 10 m for a pistol and under 15
    // m for the rest.
    return eGun >= TOVAK_ITEM_SPRINGFIELD && eGun <= TOVAK_ITEM_DP28 &&
           ( xImpact.m_xPosition - pxPlayer->GetPosition() ).Magnitude() <
               ( Tovak_Inventory::IsPistol( eGun ) ? VEHICLE_TYRE_PISTOL_RANGE : VEHICLE_TYRE_RANGE );
}

void Vehicle_FailForPartner()
{
    // A mission already ending keeps the reason it has.
    if ( !Tovak_Game_Mode::IsGameCoop() || Tovak_Mission_State::IsMissionEnding() ) // then it has another reason
        return;
    Tovak_ConsoleMessage_System::SendHashedRecordToAllPlayers(
        { .m_uTextHash = Mireo_CalculateHashID( "mission_fail_buddy_tank" ), .m_bFailureReason = true } );
    // The reason went out in the record above, so no message goes with the failure itself.
    Tovak_Mission_State::SetMissionFailed( Tovak_Mission_State::NO_MESSAGE, Tovak_Mission_State::USUAL_DELAY );
}

// With the blow and a cry.
void Vehicle_RunDown( Tovak_ServerEntity_Actor& xActor )
{
    constexpr int BLOW_SOUND = 4425, FIRST_CRY_SOUND = 8000, LAST_CRY_SOUND = 8004;
    constexpr float INNER_METRES = 5.0f, OUTER_METRES = 60.0f;
    for ( const int iSoundID : { BLOW_SOUND, Mireo_Maths::RandomIntInRange( FIRST_CRY_SOUND, LAST_CRY_SOUND ) } )
        xActor.SendPlaySound( iSoundID, 1.0f, INNER_METRES, OUTER_METRES, TOVAK_SOUND_RANGE_BODIES );
    xActor.Kill();
}

// Who is carried, or gets in or out of any vehicle.
bool Vehicle_IsSafeFromWheels( const Tovak_ServerEntity_Actor& xActor )
{
    // A locking guid protects only if it belongs to a vehicle in the list. IsHuman must be asked
    // before the cast.
    return xActor.IsVehicle() || xActor.IsInactive() || Tovak_ServerEntity_Vehicle::FindByGuid( xActor.m_uLockingGuid ) ||
           ( xActor.IsHuman() && static_cast<const Tovak_ServerEntity_Human&>( xActor ).IsCarried() );
}
}

// ---- Parts ----

void Tovak_ServerEntity_Vehicle::ApplyDamage( const Tovak_ImpactData& xImpact, uint32_t uExceptForPlayer )
{
    // The base class comes first. If the hit kills the vehicle there, Kill has already changed
    // m_eVehicleType, and the part below is looked up for the wreck.
    Tovak_ServerEntity_Actor::ApplyDamage( xImpact, uExceptForPlayer );
    // Stands before the early returns, so a killing impact reaches the passengers even if it hit
    // no part.
    if ( xImpact.HasFlag( TOVAK_IMPACT_KILLING ) )
        m_pxDirectorVehicle->ApplyDamageToPassengers( xImpact );
    SendDamageStateMessages( DAMAGE_STATE_HIT );

    const int iHitId = xImpact.m_eAttachment;
    const int iPart = VehicleParts::GetPartOfHitId( m_eVehicleType, iHitId );
    // A broken part takes no second hit. This also ends the recursion when a cap's blast damages
    // this same vehicle.
    if ( iPart == TOVAK_VEHICLE_PART_NONE || IsPartBroken( iPart ) )
        return;

    // A scoped bullet that didn't miss can break any kind of part but those excepted below; other
    // hits can only burst wheels.
    const bool bAimed = xImpact.HasFlag( TOVAK_IMPACT_BULLET ) && xImpact.HasFlag( TOVAK_IMPACT_SCOPED ) &&
                        !xImpact.HasFlag( TOVAK_IMPACT_MISSED );
    const bool bBreaks = bAimed || ( VehicleParts::IsWheelHitId( iHitId ) && Vehicle_BurstsTyre( xImpact ) );
    // Fuel tanks and drums never break from a direct hit, only as the parent of a broken part.
    // CanLoseViewer comes last, so it is asked only when the viewer would really break.
    if ( !bBreaks || iHitId == TOVAK_HIT_FUEL_TANKS || iHitId == TOVAK_HIT_DRUM ||
         ( iHitId == TOVAK_HIT_VIEWER && !CanLoseViewer() ) )
        return;

    // Before the blast, which comes back here.
    SetPartBroken( iPart, true );
    if ( const int iTank = VehicleParts::GetParentPart( m_eVehicleType, iPart ); iTank != TOVAK_VEHICLE_PART_NONE )
        SetPartBroken( iTank, true );

    // The blast is expected to kill the vehicle by way of its damage; Kill is there for when it
    // doesn't.
    if ( VehicleParts::IsCapHitId( iHitId ) )
    {
        BlowUp( xImpact.m_xPosition, xImpact );
        if ( !MIREO_VERIFY( IsDestroyed(), "Explosion failed to kill vehicle" ) )
            Kill();
    }
    // After a cap's blast the vehicle is destroyed, and SetBurning returns at once.
    if ( HasLostCripplingPart() )
        SetBurning();
}

// Changes nothing in the vehicle itself. The blast carries the weapon and attacker of the shot
// that set it off.
void Tovak_ServerEntity_Vehicle::BlowUp( const Mireo_Vector_3& xPosition, const Tovak_ImpactData& xCause ) const
{
    Tovak_Damage_System::Detonate( xPosition, IsMotorbike() ? TOVAK_BLOCK_SMALL_VEHICLE_EXPLOSION : TOVAK_BLOCK_VEHICLE_EXPLOSION,
                                   IsMotorbike() ? VEHICLE_SMALL_FUEL_BLAST : VEHICLE_FUEL_BLAST, xCause.m_eWeaponType,
                                   xCause.m_uAttacker, m_uGuid, m_uGuid );
}

// Changes only the bit; disabling the vehicle is left to the caller, as in ApplyDamage. Part 3 has
// the bit 1 << 3 = 8, which is set with | 8 and cleared with & ~8. Indices must stay below 32 to
// fit the mask.
void Tovak_ServerEntity_Vehicle::SetPartBroken( int iPart, bool bBroken )
{
    if ( CheckPart( iPart ) )
        m_uBrokenParts = bBroken ? m_uBrokenParts | 1u << iPart : m_uBrokenParts & ~( 1u << iPart );
}

// Does nothing if this type of vehicle has no such part, so callers needn't ask first.
void Tovak_ServerEntity_Vehicle::SetPartOfHitIdBroken( int iHitId, bool bBroken )
{
    if ( const int iPart = VehicleParts::GetPartOfHitId( m_eVehicleType, iHitId ); iPart != TOVAK_VEHICLE_PART_NONE )
        SetPartBroken( iPart, bBroken );
}

void Tovak_ServerEntity_Vehicle::SetDrumsFitted( bool bFitted )
{
    // Missing drums count as broken, so a hit on their cap ends early in ApplyDamage and sets off
    // no blast. Fitting them clears both bits, which also mends shot ones. The type must be set
    // before, as the parts are looked up by it.
    m_bDrumsFitted = bFitted;
    SetPartOfHitIdBroken( TOVAK_HIT_DRUM, !bFitted );
    SetPartOfHitIdBroken( TOVAK_HIT_DRUM_CAP, !bFitted );
}

void Tovak_ServerEntity_Vehicle::SetBurning()
{
    // Happens once. The flag is set before the director hears of it, so a call that comes back
    // here ends at this test.
    if ( IsDestroyed() || HasStateFlag( TOVAK_VEHICLE_DISABLED ) )
        return;
    SetStateFlag( TOVAK_VEHICLE_DISABLED, true );
    m_pxDirectorVehicle->OnVehicleDisabled();
    NotifyAndClear();
}

void Tovak_ServerEntity_Vehicle::Kill()
{
    SetHealth( 0.0f );
    m_bFollowing = false;
    // A wreck keeps its type, so a second Kill looks for no wreck of a wreck. The base class's
    // Kill runs last, when health and type are already those of the wreck.
    if ( !VehicleParts::IsDeadVehicleType( m_eVehicleType ) && m_eVehicleType != TOVAK_VEHICLE_NULL )
        SetVehicleType( VehicleParts::GetDeathModel( m_eVehicleType, TOVAK_VEHICLE_DEATH_FRONT ) );
    Tovak_ServerEntity_Actor::Kill();
}

bool Tovak_ServerEntity_Vehicle::CheckPart( int iPart ) const
{
    // The count goes by the kind, which is constant, so an index stays valid when Kill changes the
    // type.
    return MIREO_VERIFY( iPart >= 0 && iPart < VehicleParts::GetVehiclePartCount( m_eKind ), "Invalid vehicle attachment index" );
}

bool Tovak_ServerEntity_Vehicle::IsPartBroken( int iPart ) const
{
    // An invalid index counts as unbroken.
    return CheckPart( iPart ) && ( m_uBrokenParts >> iPart & 1 );
}

bool Tovak_ServerEntity_Vehicle::HasLostCripplingPart() const
{
    // The mask goes by the type, so the same broken bits may cripple one type and not another.
    // With bits 1 and 2 broken (6) and a mask of 4, 6 & 4 is 4: crippled.
    return m_uBrokenParts != 0 && ( m_uBrokenParts & VehicleParts::GetCripplingPartMask( m_eVehicleType ) );
}

bool Tovak_ServerEntity_Vehicle::IsWounded() const
{
    // The second test covers parts broken through SetPartBroken without a call of SetBurning.
    return !IsDestroyed() && ( HasStateFlag( TOVAK_VEHICLE_DISABLED ) || HasLostCripplingPart() );
}

// ---- Running over ----

// One that stands harms nobody, but now and then it still pushes players out.
void Tovak_ServerEntity_Vehicle::RunOverActors()
{
    const float fSpeed = GetVelocity().Magnitude();
    const bool bMoving = fSpeed > VEHICLE_HARMLESS_SPEED;
    // Below the harmless speed the chance of a check grows with speed: about 0.01 a frame at rest,
    // 0.31 at 0.3 m/s. Above it every frame checks.
    if ( !m_pxDynamicObject->GetCollisionObject() ||
         ( !bMoving && Mireo_Platform_Maths::RandomUnit() >= fSpeed + VEHICLE_RESTING_CHECK_CHANCE ) )
        return;

    s_xGameActorList.ForEach( [&]( Tovak_ServerEntity_Actor& xActor ) {
        const Mireo_Dynamic_Object* const pxBlock = xActor.GetDynamicObject();
        // The cheap test of the boxes comes first. The vehicle never meets itself, since vehicles
        // count as safe, and its own crew is left out by seat.
        if ( !pxBlock || !pxBlock->GetWorldBox().Overlaps( m_pxDynamicObject->GetWorldBox() ) ||
             Vehicle_IsSafeFromWheels( xActor ) || FindSeatOfGuid( xActor.GetGuid() ) != NO_SEAT )
            return;
        // Dead players go in too, as their bodies matter in a cooperative game. Others need the
        // exact test of Touches; for a living player the push takes its place.
        if ( xActor.IsPlayer() )
            RunOverPlayer( xActor, bMoving );
        else if ( bMoving && !xActor.IsDestroyed() && Touches( xActor ) )
            Vehicle_RunDown( xActor );
    } );
}

void Tovak_ServerEntity_Vehicle::RunOverPlayer( Tovak_ServerEntity_Actor& xPlayer, bool bMoving )
{
    if ( xPlayer.IsDestroyed() )
    {
        if ( bMoving && xPlayer.IsSolid() && !xPlayer.IsLocked() && Touches( xPlayer ) )
            Vehicle_FailForPartner(); // nobody can bring him round any more
        return;
    }

    Mireo_Vector_3 xPush;
    // Pushes him out even when the vehicle stands. Only a moving one goes on to hurt him, if he is
    // solid and was really shifted or could not be cleared.
    const bool bClear = Mireo_Dynamics_System::PushObjectOutOf( *xPlayer.GetDynamicObject(), *m_pxDynamicObject, xPush );
    if ( !bMoving || !xPlayer.IsSolid() || ( bClear && xPush.Horizontal().MagnitudeSquared() <= VEHICLE_LEAST_PUSH_SQUARED ) )
        return;

    // The product is the vehicle's speed in the direction of the push. At 10 m/s, someone pushed
    // 70 degrees off its course gets 3.4 and is only crushed; at 60 degrees it is 5.0 and he dies.
    // If he could not be cleared, he dies at any moving speed. The test above keeps a zero push
    // from being normalised.
    if ( bClear && Mireo_Vector_3::DotProduct( xPush.Horizontal().Normalised(), GetVelocity() ) <= VEHICLE_DEADLY_PUSH_SPEED )
        return Tovak_Damage_System::AddVehicleCrush( xPlayer.GetGuid() );
    Vehicle_FailForPartner();
    Vehicle_RunDown( xPlayer );
}

bool Tovak_ServerEntity_Vehicle::Touches( const Tovak_ServerEntity_Actor& xActor ) const
{
    // The actor must have a dynamic object, which RunOverActors has checked. His box is tested,
    // not his exact shape.
    return Mireo_Dynamics_System::ObjectIntersectsBox( xActor.GetDynamicObject()->GetWorldBox(), *m_pxDynamicObject );
}
