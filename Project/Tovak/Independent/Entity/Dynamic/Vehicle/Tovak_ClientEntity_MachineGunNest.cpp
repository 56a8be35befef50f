/*
 * Builds a gun nest from its first client update and keeps it in step with later ones. An update
 * passes through ApplyNestUpdate, which picks the body and gun, then the actor state, then the
 * mount's angles. Update turns these into animation: a requested one if the nest lives, else the
 * mount's angles and the rest pose. A dead nest keeps its death animation.
 */
#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_MachineGunNest.h"

#include "Animation/Mireo_Animation.h"
#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Entity/Tovak_Message_Vehicle.h"
#include "SpecialFX/Tovak_SpecialFX.h"

Tovak_ClientEntity_MachineGunNest::Tovak_ClientEntity_MachineGunNest()
{
    m_usClassification = TovakEntityClass_MachineGunNest;
}

Tovak_ClientEntity_MachineGunNest::~Tovak_ClientEntity_MachineGunNest() = default;

void Tovak_ClientEntity_MachineGunNest::Create( const Mireo_Message* pxMessage )
{
    if ( !MIREO_VERIFY( pxMessage->GetSubID() == TovakEntityClass_MachineGunNest, "Wrong class" ) ||
         !MIREO_VERIFY( pxMessage->GetMsgID() == MIREO_MSG_CLIENTUPDATE, "Wrong message type" ) )
        return;

    auto* const pxNest = new Tovak_ClientEntity_MachineGunNest;
    // The update comes first because it supplies the nest type, and with it the body and the box,
    // as well as whether the nest is dead.
    pxNest->HandleMessage( pxMessage );
    pxNest->CreateDynamics();
    if ( pxNest->IsDead() && pxNest->m_pxPrimaryAnim )
    {
        // A nest that arrives dead shows the end of its death at once, instead of collapsing in
        // front of the player.
        pxNest->OnKilled();
        pxNest->SkipToEndOfAnim();
    }
}

void Tovak_ClientEntity_MachineGunNest::Update()
{
    // The mount is left alone for as long as a request stands.
    if ( !IsDead() && m_eRequestedAnim != TOVAK_ANIM_NULL )
        return PlayNestAnim( m_eRequestedAnim, Tovak_Animation::IsAnimToPlayLooped( m_eRequestedAnim ) );

    m_xMount.UpdateAnimations( *m_pxPrimaryAnim, Tovak_Animation::GetGunNestAnimHash( m_eNestType, TOVAK_ANIM_NEST_GUNROTATE ),
                               Tovak_Animation::GetGunNestAnimHash( m_eNestType, TOVAK_ANIM_NEST_GUNPITCH ) );
    if ( !IsDead() )
        PlayNestAnim( TOVAK_ANIM_NEST_REST, true );
}

void Tovak_ClientEntity_MachineGunNest::PlayNestAnim( int eState, bool bLooped )
{
    // Update asks for the rest animation every frame; ignoring the one already playing keeps it
    // from restarting each time.
    if ( !MIREO_VERIFY( eState > TOVAK_ANIM_NEST_START && eState < TOVAK_ANIM_NEST_END, "Invalid anim" ) || !m_pxPrimaryAnim ||
         eState == m_ePrimaryAnim )
        return;

    const char* const szName = Tovak_Animation::GetGunNestAnimName( m_eNestType, eState );
    if ( !MIREO_VERIFY( szName, "Couldn't find animation" ) )
        return;
    // The last argument is false only while no nest animation has been played yet.
    m_pxPrimaryAnim->PlayPrimaryByName( szName, bLooped, m_ePrimaryAnim != TOVAK_ANIM_NULL );
    m_ePrimaryAnim = eState;
}

bool Tovak_ClientEntity_MachineGunNest::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_CLIENTUPDATE )
        return Tovak_ClientEntity_Machine::HandleMessage( pxMessage );

    if ( Tovak_Message_MachineGunNest xUpdate; ReadUpdate( *pxMessage, xUpdate ) )
    {
        ApplyNestUpdate( xUpdate.m_cNestType, xUpdate.m_ucGunType, pxMessage->m_fSentTime );
        xUpdate.m_xActor.Apply( *this, pxMessage->m_fSentTime );
        m_xMount.SetAngles( xUpdate.m_fRotation, xUpdate.m_fElevation, pxMessage->m_fSentTime );
    }
    // An unreadable update still counts as handled and does not go on to the base class.
    return true;
}

void Tovak_ClientEntity_MachineGunNest::ApplyNestUpdate( int iNestType, int iGunType, float fTime )
{
    // The type is checked before the time is taken, so an invalid update cannot make a valid older
    // one look stale.
    if ( !MIREO_VERIFY( iNestType >= 0 && iNestType < TOVAK_NUM_NEST_TYPES, "Invalid nest type" ) ||
         !TakeIfNewer( m_fNestTime, fTime ) )
        return;

    // The new type is stored even when it has no skin name; only the body then stays as it was.
    if ( const char* const szSkin = Tovak_Animation::GetGunNestName( iNestType );
         std::exchange( m_eNestType, iNestType ) != iNestType && szSkin )
    {
        SetBodySkin( szSkin );
        PlayNestAnim( TOVAK_ANIM_NEST_REST, true );
    }
    // The gun comes after the skin because it hangs on the body that SetBodySkin makes.
    if ( std::exchange( m_eGunType, iGunType ) != iGunType )
        LinkGun();
}

void Tovak_ClientEntity_MachineGunNest::LinkGun()
{
    // The old gun goes first, so changing to a type without a model here leaves the mount bare.
    m_pxLinkedGun.reset();
    if ( m_eGunType != TOVAK_ITEM_MG42 || !m_pxPrimaryAnim )
        return;

    auto pxGun = std::make_unique<Mireo_Animation>( Tovak_Animation::GetAttachableHash( TOVAK_ATTACHMENT_MG42 ) );
    if ( !MIREO_VERIFY( pxGun->Skin, "failed to create gun" ) )
        return;
    pxGun->SetOwnerId( GetGuid() );
    pxGun->PlayPrimary( Tovak_Animation::GetAttachmentRestAnim( TOVAK_ATTACHMENT_MG42 ), MireoAnimationFlag_Loop );
    // The body gets a plain pointer, while ownership stays with the nest. If attaching fails, the
    // gun is destroyed on return.
    if ( MIREO_VERIFY( m_pxPrimaryAnim->AttachChildAtMarker( pxGun.get(), "gun", false, TOVAK_ATTACHMENT_MG42 ),
                       "failed to link gun to nest" ) )
        m_pxLinkedGun = std::move( pxGun );
}

void Tovak_ClientEntity_MachineGunNest::SetGunAngles( float fRotation, float fElevation )
{
    // Network time lets these angles compete with those of updates, which carry their sending
    // time.
    m_xMount.SetAngles( fRotation, fElevation, Mireo_Timers::GetNetworkTime() );
}

void Tovak_ClientEntity_MachineGunNest::OnDamage( const Tovak_ImpactData& xImpact )
{
    if ( !xImpact.HasFlag( TOVAK_IMPACT_MISSED ) )
        Tovak_SpecialFX::CreateImpactExplosion( xImpact.m_xPosition, xImpact.m_xDirection, xImpact.m_ucMaterial );
}

void Tovak_ClientEntity_MachineGunNest::OnKilled()
{
    PlayNestAnim( TOVAK_ANIM_NEST_DEATH, false );
}

int Tovak_ClientEntity_MachineGunNest::GetExtentsIndex() const
{
    // Until a type is known there is no box, so LineCheck lets rays pass.
    return m_eNestType == TOVAK_NEST_NULL ? TOVAK_BOX_NONE : Tovak_Extents::GetGunNestBoxIndex( m_eNestType );
}

bool Tovak_ClientEntity_MachineGunNest::GetEjectPoint( Mireo_Vector_3& xPosition, Mireo_Matrix_3x3* pxOrientation ) const
{
    return FindMarker( "eject", xPosition, pxOrientation ) ||
           Tovak_ClientEntity_Machine::GetEjectPoint( xPosition, pxOrientation );
}
