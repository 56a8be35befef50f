/*
 * Packs what a server human is doing into a record and applies such a record to his client half.
 * Behaviour, body and weapon states are gathered into one word of flags, and the held item is
 * chosen after them because it depends on one. Apply passes the record on piece by piece,
 * replacing a skin, item or posture that is out of range. It notes whether he was dead before the
 * update, since only then can he have come back or been laid down.
 */
#include "Entity/Tovak_Message_Human.h"

#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Ragdoll.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"
#include "Game/Tovak_Game_Mode.h"
#include "Network/Mireo_NetMsg.h"
#include "Network/Mireo_Network.h"
#include "Weapons/Tovak_Weapon_System.h"

namespace
{
// By Tovak_BehaviourFlag.
constexpr TovakHumanFlag s_aeFlagOfBehaviour[] = { TovakHuman_LookAtTarget,  TovakHuman_WeaponRaised, TovakHuman_RockRaised,
                                                   TovakHuman_Binoculars,    TovakHuman_CoverLeft,    TovakHuman_CoverRight,
                                                   TovakHuman_Leaning,       TovakHuman_AimingHigh,   TovakHuman_HandsUp,
                                                   TovakHuman_Sentry,        TovakHuman_FaceAngry,    TovakHuman_FaceScared,
                                                   TovakHuman_FaceSurprised, TovakHuman_FaceGloating, TovakHuman_FaceSuspicious,
                                                   TovakHuman_FacePain };
// Only the number of entries is checked. Their order must follow Tovak_BehaviourFlag, because the
// index of a behaviour picks its flag.
static_assert( std::size( s_aeFlagOfBehaviour ) == TOVAK_NUM_BEHAVIOUR_FLAGS );

// In a match each machine shows a runner a little elsewhere, and lets the dead fall in its own way. They are searched where the
// host has them.
void LeadFallingBody( const Tovak_ClientEntity_Human& xHuman, const Mireo_Vector_3& xPlace )
{
    // The living give no ragdoll here, and a dead man may have none, so both end as null and
    // nothing is led.
    Tovak_ClientEntity_Ragdoll* const pxRagdoll = xHuman.IsDead() ? xHuman.GetRagdoll() : nullptr;
    if ( pxRagdoll && Tovak_Game_Mode::IsGameNetworked() )
        pxRagdoll->LeadTo( xPlace );
}

uint32_t HumanFlagIf( bool bCondition, TovakHumanFlag eFlag )
{
    return bCondition ? eFlag : 0u;
}

uint32_t GetHumansBodyFlags( const Tovak_ServerEntity_Human& xHuman )
{
    uint32_t uFlags = 0;
    // The behaviour's index is used in both arrays: a set entry 0 yields TovakHuman_LookAtTarget.
    for ( int iFlag = 0; iFlag < TOVAK_NUM_BEHAVIOUR_FLAGS; ++iFlag )
        uFlags |= HumanFlagIf( xHuman.m_abBehaviourFlag[iFlag], s_aeFlagOfBehaviour[iFlag] );

    return uFlags | HumanFlagIf( xHuman.m_bPuppetFlagLatched, TovakHuman_PuppetLatched ) |
           HumanFlagIf( xHuman.m_bInVehicle, TovakHuman_Seated ) |
           HumanFlagIf( xHuman.m_xCurrentPuppetInstructions.HasFlag( TOVAK_PUPPET_SHOWN_TO_CLIENTS ), TovakHuman_PuppetBit15 ) |
           HumanFlagIf( xHuman.m_uHostageGuid != MIREO_GUID_UNREGISTERED, TovakHuman_HasHostage ) |
           HumanFlagIf( xHuman.m_uSecondHostageGuid != MIREO_GUID_UNREGISTERED, TovakHuman_HasSecondHostage ) |
           HumanFlagIf( xHuman.IsSteppingUp(), TovakHuman_SteppingUp );
}

uint32_t GetHumansWeaponFlags( const Tovak_ServerEntity_Human& xHuman )
{
    const Tovak_Weapon_System* const pxWeapons = xHuman.GetWeaponSystem();
    const Tovak_Weapon* const pxWeapon = pxWeapons ? pxWeapons->GetEquippedWeapon() : nullptr;
    // No weapon system and no equipped weapon are treated alike: he counts as armed, and all other
    // weapon flags stay clear.
    if ( !pxWeapon )
        return TovakHuman_Armed;

    // Between two updates a slinging may begin and end: then other machines would never see it.
    const bool bSlinging = pxWeapon->IsSlinging() || ( pxWeapon->IsSlung() && Mireo_Network::IsExternalNetworkActive() );
    // With a rock raised, the firing motion is the rock's and not that of the equipped weapon. The
    // rock may not be found, hence the null test where the flag is set. The weapon system itself
    // cannot be null here, as it has just given a weapon.
    const Tovak_Weapon* const pxFiring =
        xHuman.m_abBehaviourFlag[TOVAK_BEHAVIOUR_ROCK_RAISED] ? pxWeapons->FindWeapon( TOVAK_ITEM_ROCK ) : pxWeapon;
    return HumanFlagIf( pxWeapon->IsHeldInHand(), TovakHuman_Armed ) | HumanFlagIf( bSlinging, TovakHuman_Slinging ) |
           HumanFlagIf( pxWeapon->IsUnslinging(), TovakHuman_Unslinging ) |
           HumanFlagIf( pxWeapon->IsPuttingDown(), TovakHuman_PuttingDown ) |
           HumanFlagIf( pxWeapon->IsReloading(), TovakHuman_Reloading ) |
           HumanFlagIf( pxFiring && pxFiring->IsInFiringMotion(), TovakHuman_Firing );
}

// Called by Pack on what it is about to send and by Apply on what has arrived. The values are
// unsigned, so only the upper end and the null skin need a test.
void CheckSkinAndPosture( const Tovak_Message_Human& xRecord )
{
    MIREO_ASSERT( xRecord.m_ucSkin != TOVAK_SKIN_NULL && xRecord.m_ucSkin < TOVAK_NUM_SKIN_TYPES, "Invalid Skin type." );
    MIREO_ASSERT( xRecord.m_ucPosture < TOVAK_NUM_HUMAN_POSTURES, "Invalid Posture type." );
}
}

Tovak_Message_Human Tovak_Message_Human::Pack( const Tovak_ServerEntity_Human& xHuman )
{
    Tovak_Message_Human xRecord = { .m_xActor = Tovak_Message_Actor::Pack( xHuman ),
                                    .m_ucSkin = static_cast<uint8_t>( xHuman.m_eCharacterType ),
                                    .m_ucShotSide = xHuman.m_ucShotSide,
                                    .m_ucPosture = static_cast<uint8_t>( xHuman.GetPosture() ),
                                    .m_uTarget = xHuman.GetTargetGuid(),
                                    .m_uCarrier = xHuman.m_uCarriedByGuid,
                                    .m_uCorpse = xHuman.m_uCarriedCorpseGuid };
    // Fills the flags through the reference and returns the item, so one call sets both members.
    xRecord.m_ucItem = static_cast<uint8_t>( PackStateFlags( xRecord.m_uFlags, xHuman ) );
    CheckSkinAndPosture( xRecord );
    return xRecord;
}

Tovak_Item_Type Tovak_Message_Human::PackStateFlags( uint32_t& uFlags, const Tovak_ServerEntity_Human& xHuman )
{
    // Overwrites whatever the caller had in uFlags.
    uFlags = GetHumansBodyFlags( xHuman ) | GetHumansWeaponFlags( xHuman );
    // Must come before the stake test below: TovakHuman_LayingWire is set by neither of the two
    // functions above, so it can only come from here.
    xHuman.AddOwnStateFlags( uFlags );

    // The grenade stands at the other end of the wire already.
    const Tovak_Item_Type eItem = xHuman.GetEquippedItemType();
    // Either sign is enough: the flag for laying a wire, or one of the two puppet animations that
    // plant a stake, upright or prone.
    const bool bHoldsStake = uFlags & TovakHuman_LayingWire || xHuman.m_ePuppetAnim == TOVAK_ANIM_SPECIAL_TRIPWIRE_PLANT_STAKE ||
                             xHuman.m_ePuppetAnim == TOVAK_ANIM_SPECIAL_TRIPWIRE_PRONE_PLANT_STAKE;
    if ( eItem == TOVAK_ITEM_TRIPWIRE_GRENADE && bHoldsStake )
        return TOVAK_ITEM_STAKE;
    // Empty hands are sent as no item, so the record has one value for both.
    return eItem == TOVAK_ITEM_EMPTYHANDS ? TOVAK_ITEM_NULL : eItem;
}

void Tovak_Message_Human::Apply( Tovak_ClientEntity_Human& xHuman, float fTime ) const
{
    // Read before the actor's part is applied, as that may bring him a new state.
    const bool bWasDead = xHuman.GetHealth() == 0.0f;
    m_xActor.Apply( xHuman, fTime );

    CheckSkinAndPosture( *this );
    xHuman.SetAnimFlags( m_uFlags, fTime );
    // The check above reports a bad value but does not replace it, so numbers past the end become
    // 0 here.
    xHuman.SetSkinAndWeapon( m_ucSkin < TOVAK_NUM_SKIN_TYPES ? m_ucSkin : 0, m_ucItem < TOVAK_NUMBER_OF_ITEM_TYPES ? m_ucItem : 0,
                             m_uFlags & TovakHuman_Armed, fTime );
    // A posture past the end becomes none instead of 0, unlike skin and item.
    xHuman.SetPosture( m_ucPosture < TOVAK_NUM_HUMAN_POSTURES ? int{ m_ucPosture } : int{ TOVAK_HUMAN_POSTURE_NONE }, fTime );
    xHuman.SetLookTargetGuid( m_uTarget, m_uFlags & TovakHuman_LookAtTarget, fTime );
    xHuman.SetCarriedCorpse( m_uCorpse, m_uCarrier, fTime );
    xHuman.SetShotSide( m_ucShotSide, fTime );

    // One who comes back, or has been put down, is there at once. Any other corpse glides on, as the actor's part has told it to.
    const Mireo_Message_PhysicalObject_Update& xObject = m_xActor.m_xObject.m_xObject;
    // The position is used only if the update is sound, here and in the steps below.
    if ( xObject.IsSound() )
        LeadFallingBody( xHuman, xObject.m_xPosition );
    // One who was alive before this record needs nothing more, even if it has just killed him.
    if ( !bWasDead || !xObject.IsSound() )
        return;
    // He was dead before. If he no longer is, he is revived at the record's place; if he still is,
    // he is moved at once only when the death animation is that of a corpse being put down.
    if ( !xHuman.IsDead() )
        xHuman.Revive( xObject.m_xPosition, xObject.m_xOrientation.ToMatrix() );
    else if ( Tovak_ActorAnims::Unpack( m_xActor.m_uAnims ).m_eDeath == TOVAK_ANIM_SPECIAL_CORPSE_DOWN )
        xHuman.SetPositionAndOrientation( xObject.m_xPosition, xObject.m_xOrientation.ToMatrix() );
}

void Tovak_Message_Human::RegisterFields( Mireo_NetMsg& xType )
{
    using Record = Tovak_Message_Human;
    Tovak_Message_Actor::RegisterFields( xType );
    // Members are grouped by type, since one braced list can hold only pointers of the same type.
    // These four bytes and the four words below are the 8 that GetNumFields adds to the actor's
    // fields.
    for ( const auto pucMember : { &Record::m_ucSkin, &Record::m_ucShotSide, &Record::m_ucPosture, &Record::m_ucItem } )
        xType.Register( pucMember, Mireo_Threshold_AnyChange );
    for ( const auto puMember : { &Record::m_uFlags, &Record::m_uTarget, &Record::m_uCarrier, &Record::m_uCorpse } )
        xType.Register( puMember, Mireo_Threshold_AnyChange );
}
