/*
 * Turns server updates into a client vehicle and keeps its model, parts and passengers in step
 * with them. Create finds the kind from the message's sub id, makes the object and lets it read
 * that same message. ReadClientUpdate then hands each piece of an update, with the time it was
 * sent, to a setter that drops what is older than it has already taken. The type goes first
 * because it decides the model: attachments and passengers hang on the primary animation, so both
 * are let go before that is replaced. Damage and death only add effects, sounds and animations.
 */
#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Vehicle.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Tovak_Animation.h"
#include "Animation/Tovak_Animation_Vehicle.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_ArmouredCar.h"
#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Artillery.h"
#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Tank.h"
#include "Entity/Tovak_Message_Vehicle.h"
#include "Mesh/Mireo_CollisionMesh.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Network/Tovak_MsgID.h"
#include "Sound/Tovak_Sound.h"
#include "SpecialFX/Mireo_ParticleEffect.h"
#include "SpecialFX/Tovak_Material_System.h"
#include "SpecialFX/Tovak_SpecialFX.h"

namespace
{
using VehicleModels = Tovak_Animation_Vehicle;

constexpr int VEHICLE_TYRE_BURST_SOUND = 6070;
constexpr int VEHICLE_FIRST_BULLET_SOUND = 4304, VEHICLE_LAST_BULLET_SOUND = 4307;
constexpr int VEHICLE_FIRST_KNIFE_SOUND = 4800, VEHICLE_LAST_KNIFE_SOUND = 4802;
constexpr float VEHICLE_HIT_PITCH_VARIATION = 0.15f;

// The default class serves several kinds and so is told which one it is; the others know their
// own. The constructor enters the new vehicle in s_xVehicleList, where FindByGuid looks for it.
Tovak_ClientEntity_Vehicle* Vehicle_Make( Tovak_Vehicle_Class eKind )
{
    switch ( eKind )
    {
    case TOVAK_VEHICLE_CLASS_TANK: return new Tovak_ClientEntity_Tank;
    case TOVAK_VEHICLE_CLASS_HALFTRACK: return new Tovak_ClientEntity_Halftrack;
    case TOVAK_VEHICLE_CLASS_PLANE: return new Tovak_ClientEntity_TaxiPlane;
    case TOVAK_VEHICLE_CLASS_ARMOURED_CAR: return new Tovak_ClientEntity_ArmouredCar;
    case TOVAK_VEHICLE_CLASS_TOWED_GUN: return new Tovak_ClientEntity_Artillery;
    default: return new Tovak_ClientEntity_WheeledVehicle( eKind );
    }
}

// Each entry has the same chance. The upper bound is itself drawn, hence the minus one: four
// entries give an index from 0 to 3. The choice must not be empty, and callers take an entry of 0
// as no effect.
int Vehicle_Draw( const Tovak_VehiclePresentation::Choice& aiChoice )
{
    return aiChoice[Mireo_Maths::RandomIntInRange( 0, static_cast<int>( aiChoice.size() ) - 1 )];
}
}

// ---- Life ----

void Tovak_ClientEntity_Vehicle::Create( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || !MIREO_VERIFY( pxMessage->GetMsgID() == MIREO_MSG_CLIENTUPDATE, "Wrong message type" ) )
        return;
    // The place of the sub id in the table is the kind: found at index 2, it gives the enum value
    // 2. The constructor reads the same table the other way, so its order must follow the enum.
    const auto pusFound = std::ranges::find( g_ausVehicleClassifications, pxMessage->GetSubID() );
    if ( !MIREO_VERIFY( pusFound != g_ausVehicleClassifications.end(), "Unknown vehicle type" ) )
        return;
    const auto eKind = static_cast<Tovak_Vehicle_Class>( pusFound - g_ausVehicleClassifications.begin() );
    // These two kinds need the client game; without it the message is dropped, not kept for later.
    if ( ( eKind == TOVAK_VEHICLE_CLASS_TRUCK || eKind == TOVAK_VEHICLE_CLASS_ARMOURED_CAR ) &&
         !Tovak_Game_Client::IsInitialised() )
        return;

    Tovak_ClientEntity_Vehicle* const pxVehicle = Vehicle_Make( eKind );
    // The update is read before the dynamics are made, so that the type and model, on which
    // GetExtentsIndex and GetExtents depend, are set by then.
    pxVehicle->HandleMessage( pxMessage );
    pxVehicle->CreateDynamics();
    if ( Mireo_Dynamic_Object* const pxBlock = pxVehicle->GetDynamicObject() )
        pxBlock->SetOwnPolygons( true );
    // Whoever arrives already dead is shown as a finished wreck, without the blast that OnKilled
    // makes.
    if ( pxVehicle->IsDead() )
        pxVehicle->SetDead();
}

// These arrays have no initialisers in the class, so each is filled with its own value for none
// before anything looks an id or a handle up.
Tovak_ClientEntity_Vehicle::Tovak_ClientEntity_Vehicle( Tovak_Vehicle_Class eKind )
    : m_eKind( eKind ), m_xPresentation( Tovak_VehiclePresentation::Get( eKind ) ), m_uBurningEffect( MIREO_NO_EFFECT )
{
    m_usClassification = g_ausVehicleClassifications[eKind];
    m_auPassengers.fill( MIREO_GUID_UNREGISTERED );
    m_aiSounds.fill( MIREO_INVALID_HANDLE );
    m_auGenerators.fill( MIREO_NO_EFFECT );
    s_xVehicleList.Add( this );
}

// The seats are emptied while the model still exists. The attachments go after this body has run,
// and the primary animation, which belongs to a base class, after them.
Tovak_ClientEntity_Vehicle::~Tovak_ClientEntity_Vehicle()
{
    for ( int iSeat = 0; iSeat < TOVAK_MAX_SEATS; ++iSeat )
        EmptySeat( iSeat );
    StopBurning();
    KillGenerators();
    DestroySounds();
    s_xVehicleList.Remove( this );
}

// ---- Events ----

bool Tovak_ClientEntity_Vehicle::HandleMessage( const Mireo_Message* pxMessage )
{
    // A null message counts as MIREO_MSG_NONE and so goes on to the base class.
    switch ( pxMessage ? pxMessage->GetMsgID() : uint16_t{ MIREO_MSG_NONE } )
    {
    case MIREO_MSG_CLIENTUPDATE:
        ReadClientUpdate( *pxMessage );
        UpdateSounds();
        return true;
    case TOVAK_MSG_VEHICLE_PASSENGER: OnPassengerMessage( *pxMessage ); return true;
    default: return Tovak_ClientEntity_Machine::HandleMessage( pxMessage );
    }
}

void Tovak_ClientEntity_Vehicle::ReadClientUpdate( const Mireo_Message& xMessage )
{
    // An update that can't be read changes nothing.
    if ( Tovak_Message_Vehicle xUpdate; ReadUpdate( xMessage, xUpdate ) )
        ApplyVehicleUpdate( xUpdate, xMessage.m_fSentTime );
}

// The type first: a death that the actor's part brings is played on the wreck.
void Tovak_ClientEntity_Vehicle::ApplyVehicleUpdate( const Tovak_Message_Vehicle& xUpdate, float fTime )
{
    SetVehicleType( xUpdate.m_iVehicleType, fTime );
    xUpdate.m_xActor.Apply( *this, fTime );
    SetSpeed( xUpdate.m_fSpeed, fTime );
    SetAttachmentFlags( xUpdate.m_uBrokenParts, fTime );
    SetPassengers( xUpdate.m_auPassengers, fTime );
    // The flags come after the passengers: a change of the escaping flag empties the driver's
    // seat, whatever SetPassengers has just done there.
    SetStateFlags( xUpdate.m_uStateFlags, fTime );
}

void Tovak_ClientEntity_Vehicle::SetVehicleType( int iType, float fTime )
{
    // The type is checked before its time is taken, so a bad one doesn't shut out a good one that
    // was sent earlier.
    if ( !MIREO_VERIFY( iType >= 0 && iType < TOVAK_NUM_VEHICLE_TYPES && VehicleModels::GetVehicleName( iType ),
                        "Invalid vehicle type" ) ||
         !TakeIfNewer( m_fTypeTime, fTime ) )
        return;

    if ( iType == m_iVehicleType )
        return;

    // The parts are children of the primary animation or of one another, so they go before it can
    // be dropped. They are made anew below even if the model stays, since the new type may have
    // others.
    m_ppxAttachments = {};
    // m_iVehicleType is still the old type here; it changes only once the old model has been let
    // go.
    if ( VehicleModels::IsDifferentVehicleModel( m_iVehicleType, iType ) )
        DropModel();
    m_iVehicleType = iType;
    SetBodySkin( VehicleModels::GetVehicleName( iType ) );
    // No animation is set on a first model or after DropModel. A type that shares the old model
    // keeps what it was playing.
    if ( m_ePrimaryAnim == TOVAK_ANIM_NULL )
        PlayVehicleAnim( TOVAK_ANIM_VEHICLE_REST, true );
    if ( VehicleModels::IsDeadVehicleType( iType ) )
    {
        PlayVehicleAnim( VehicleModels::GetVehicleDeathAnim( iType ), false );
        StartBurning();
    }
    CreateAttachments();
}

// The passengers leave first, as their bodies ride on the model. ResetAnims must follow, because
// the handles of doors and tracks belong to the animation that has gone and would mean nothing in
// the next one.
void Tovak_ClientEntity_Vehicle::DropModel()
{
    for ( int iSeat = 0; iSeat < TOVAK_MAX_SEATS; ++iSeat )
        EmptySeat( iSeat );
    m_pxPrimaryAnim.reset();
    m_ePrimaryAnim = TOVAK_ANIM_NULL;
    ResetAnims();
}

void Tovak_ClientEntity_Vehicle::SetSpeed( float fSpeed, float fTime )
{
    // An infinite or NaN speed is refused before its time is taken, so the last good speed and its
    // time both stay.
    if ( std::isfinite( fSpeed ) && TakeIfNewer( m_fSpeedTime, fTime ) )
        m_fSpeed = fSpeed;
}

void Tovak_ClientEntity_Vehicle::SetStateFlags( uint32_t uFlags, float fTime )
{
    if ( !TakeIfNewer( m_fStateTime, fTime ) )
        return;
    // Only a first update that already carries the flag can set this; later ones never clear it.
    m_bArrivedEscaping |= IsNotYetUpdated() && ( uFlags & TOVAK_VEHICLE_ESCAPING );

    // He moves from his seat to the hatch, with the next update.
    if ( ( std::exchange( m_xVehicleStateFlags, uFlags ) ^ uFlags ) & TOVAK_VEHICLE_ESCAPING )
        EmptySeat( TOVAK_DRIVERS_SEAT );
    // Each door has two neighbouring states, enter and then exit, hence the step of two.
    // UpdateSideDoor starts nothing for a door with both bits set.
    for ( int eEnter = TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_DRIVER_ENTER; eEnter < TOVAK_ANIM_VEHICLE_END; eEnter += 2 )
        MIREO_ASSERT( !Tovak_Message_Vehicle::GetDoorAnimBit( uFlags, eEnter ) ||
                          !Tovak_Message_Vehicle::GetDoorAnimBit( uFlags, eEnter + 1 ),
                      "Invalid combination of door flags" );
}

void Tovak_ClientEntity_Vehicle::SetAttachmentFlags( uint32_t uBrokenParts, float fTime )
{
    if ( !TakeIfNewer( m_fPartsTime, fTime ) )
        return;
    // The exclusive or leaves the bits that differ: 0101 before and 0110 now give 0011, so only
    // parts 0 and 1 are looked at. Without a model the new bits are still stored, and
    // SetVehicleType builds from them later.
    const uint32_t uChanged = std::exchange( m_uBrokenParts, uBrokenParts ) ^ uBrokenParts;
    if ( uChanged == 0 || !m_pxPrimaryAnim )
        return;

    for ( int iPart = 0; iPart < GetNumParts(); ++iPart )
    {
        // A part that looks the same whole and broken is left in place.
        if ( !( uChanged >> iPart & 1 ) || VehicleModels::GetPartAttachment( m_iVehicleType, iPart, true ) ==
                                               VehicleModels::GetPartAttachment( m_iVehicleType, iPart, false ) )
            continue;
        // A tyre bursts aloud only if the wheel was there and has now broken. Wheels already
        // broken in the first update make no sound.
        if ( m_ppxAttachments[iPart] && ( uBrokenParts >> iPart & 1 ) && !IsNotYetUpdated() &&
             VehicleModels::IsWheelHitId( VehicleModels::GetPartHitId( m_iVehicleType, iPart ) ) )
            Tovak_Sound::PlaySoundAtPosition( VEHICLE_TYRE_BURST_SOUND, GetPosition(),
                                              { .m_iRangeClass = TOVAK_SOUND_RANGE_BODIES } );
        m_ppxAttachments[iPart].reset();
    }
    CreateAttachments();
}

// Only empty places are filled, so this can be called again after any change. Going upwards makes
// a parent before its children.
void Tovak_ClientEntity_Vehicle::CreateAttachments()
{
    for ( int iPart = 0; iPart < GetNumParts(); ++iPart )
    {
        if ( !m_ppxAttachments[iPart] )
            CreateAttachment( iPart );
    }
}

void Tovak_ClientEntity_Vehicle::CreateAttachment( int iPart )
{
    const int iAttachable = VehicleModels::GetPartAttachment( m_iVehicleType, iPart, m_uBrokenParts >> iPart & 1 );
    if ( iAttachable == TOVAK_ATTACHMENT_NULL )
        return;

    auto pxPart = std::make_unique<Mireo_Animation>( Tovak_Animation::GetAttachableHash( iAttachable ) );
    pxPart->SetOwnerId( GetGuid() );
    pxPart->PlayPrimary( Tovak_Animation::GetAttachmentRestAnim( iAttachable ), MireoAnimationFlag_Loop );

    const int iParent = VehicleModels::GetParentPart( m_iVehicleType, iPart );
    MIREO_ASSERT( iParent < iPart, "Bad ordering of attachments" );
    Mireo_Animation* const pxParent =
        iParent == TOVAK_VEHICLE_PART_NONE ? m_pxPrimaryAnim.get() : m_ppxAttachments[iParent].get();
    // The part is kept only once it hangs on its parent. Otherwise it is destroyed on return, and
    // its place stays empty for the next CreateAttachments to try.
    if ( MIREO_VERIFY( pxParent &&
                           pxParent->AttachChildAtMarker( pxPart.get(), VehicleModels::GetPartMarkerName( m_iVehicleType, iPart ),
                                                          false, VehicleModels::GetPartHitId( m_iVehicleType, iPart ) ),
                       "Failed to attach to vehicle. Missing marker?" ) )
        m_ppxAttachments[iPart] = std::move( pxPart );
}

void Tovak_ClientEntity_Vehicle::OnDamage( const Tovak_ImpactData& xImpact )
{
    if ( xImpact.HasFlag( TOVAK_IMPACT_MISSED ) )
        return;
    // A tank sparks as metal, whatever material the impact names.
    Tovak_SpecialFX::CreateImpactExplosion( xImpact.m_xPosition, xImpact.m_xDirection,
                                            IsTank() ? TOVAK_MATERIAL_METAL : Tovak_Material_Type{ xImpact.m_ucMaterial } );
    // Half of the hits, drawn at random, make no sound unless they are marked as always audible;
    // the visible effect has been made by then.
    if ( !xImpact.HasFlag( TOVAK_IMPACT_ALWAYS_AUDIBLE ) && Mireo_Maths::RandomIntInRange( 0, 1 ) )
        return;

    if ( xImpact.HasFlag( TOVAK_IMPACT_BULLET ) )
        Tovak_Sound::PlayRandomSoundAtPosition( VEHICLE_FIRST_BULLET_SOUND, VEHICLE_LAST_BULLET_SOUND, xImpact.m_xPosition,
                                                VEHICLE_HIT_PITCH_VARIATION );
    else if ( xImpact.HasFlag( TOVAK_IMPACT_KNIFE ) )
        Tovak_Sound::PlayKnifeSound( VEHICLE_FIRST_KNIFE_SOUND, VEHICLE_LAST_KNIFE_SOUND, xImpact.m_xPosition,
                                     xImpact.m_uAttacker, VEHICLE_HIT_PITCH_VARIATION );
}

// For a death that happens now: the animation runs from its start, with a blast unless the draw
// gave 0. SetDead is for one that is already over.
void Tovak_ClientEntity_Vehicle::OnKilled()
{
    if ( !m_pxPrimaryAnim )
        return;
    PlayVehicleAnim( VehicleModels::GetVehicleDeathAnim( m_iVehicleType ), false );
    if ( const int iExplosion = GetDeathExplosionId() )
        Tovak_SpecialFX::CreateExplosion( GetPosition(), iExplosion, MIREO_EFFECT_UPWARDS, true );
}

void Tovak_ClientEntity_Vehicle::SetDead()
{
    if ( !m_pxPrimaryAnim )
        return;
    PlayVehicleAnim( VehicleModels::GetVehicleDeathAnim( m_iVehicleType ), false );
    SkipToEndOfAnim();
}

// ---- Questions ----

// By its type, which a peer may have chosen from another kind.
int Tovak_ClientEntity_Vehicle::GetNumParts() const
{
    // CreateAttachments and SetAttachmentFlags index m_ppxAttachments by this count, so it must
    // not exceed MAX_PARTS.
    return VehicleModels::GetVehiclePartCount( VehicleModels::GetVehicleAnimClass( m_iVehicleType ) );
}

int Tovak_ClientEntity_Vehicle::GetDeathExplosionId() const
{
    return Vehicle_Draw( m_xPresentation.m_aiDeath );
}

int Tovak_ClientEntity_Vehicle::GetBurningExplosionId() const
{
    // Each call draws afresh, so a fire that is lit again may look different.
    return Vehicle_Draw( m_xPresentation.m_aiBurning );
}

int Tovak_ClientEntity_Vehicle::GetExtentsIndex() const
{
    return m_iVehicleType == TOVAK_VEHICLE_NULL ? TOVAK_BOX_NONE : Tovak_Extents::GetVehicleBoxIndex( m_iVehicleType );
}

const Mireo_Collision_Object* Tovak_ClientEntity_Vehicle::GetExtents() const
{
    const Mireo_CollisionMesh* const pxMesh =
        m_pxPrimaryAnim && m_pxPrimaryAnim->Skin ? m_pxPrimaryAnim->Skin->GetCollisionObject() : nullptr;
    // Without a model, a skin or a mesh, the base class answers instead.
    return MIREO_VERIFY( pxMesh, "No collision mesh for vehicle" ) ? pxMesh : Tovak_ClientEntity_Machine::GetExtents();
}
