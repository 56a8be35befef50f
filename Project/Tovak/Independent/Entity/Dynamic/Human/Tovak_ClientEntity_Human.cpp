#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_Animation_System.h"
#include "Animation/Tovak_Animation.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Ragdoll.h"
#include "Entity/Dynamic/Human/Tovak_Human_Layers.h"
#include "Entity/Tovak_Message_Human.h"
#include "Game/Tovak_Game_Core.h"
#include "Network/Tovak_MsgID.h"
#include "Weapons/Tovak_Attachment_Client.h"
#include "Weapons/Tovak_Inventory.h"

namespace
{
using Table = Tovak_Animation_Table;

constexpr const char* s_aszEyeMarkers[] = { "eyel", "eyer" };

// Wherever it is, so that its markers answer before it has been seen.
constexpr uint32_t HUMAN_POSE_ONLY =
    MIREO_POSE_ALWAYS | MIREO_POSE_NO_RENDER | MIREO_POSE_NO_MODULE_TEST | MIREO_POSE_NO_FRUSTUM_TEST;

constexpr float HUMAN_BOARDING_DELAY = 0.01f; // seconds: it outlasts the update that was sent with it
constexpr float HUMAN_MAX_BOARDING_DISTANCE = 10.0f;
constexpr uint32_t HUMAN_EVENT_HELD_READY = 0x800000;

// They are in his hand only from when he readies them until he lets go.
bool Human_IsShownOnlyArmed( int eItemType )
{
    switch ( eItemType )
    {
    case TOVAK_ITEM_STICK_GRENADE:
    case TOVAK_ITEM_PINEAPPLE_GRENADE:
    case TOVAK_ITEM_SMOKE_GRENADE:
    case TOVAK_ITEM_TNT:
    case TOVAK_ITEM_BOMB:
    case TOVAK_ITEM_TRIPWIRE_GRENADE: return true;
    default: return false;
    }
}
}

// ---- Life ----

Tovak_ClientEntity_Human::Tovak_ClientEntity_Human()
    : m_uAnimFlags( TovakHuman_Armed ), m_pxAttachment( std::make_unique<Tovak_Attachment_Client>( GetGuid() ) ),
      m_pxLayers( std::make_unique<Tovak_Human_Layers>() ), m_fDeadTime( LONG_DEAD )
{
    s_xHumanList.Add( this );
}

Tovak_ClientEntity_Human::~Tovak_ClientEntity_Human()
{
    DropCorpse();
    ReleaseRagdoll();
    s_xHumanList.Remove( this );
}

void Tovak_ClientEntity_Human::ChangeSkin( int eSkinType )
{
    DestroyBody();
    m_eSkinType = eSkinType;
    const char* const szSkin = Tovak_Animation::GetCharacterSkinName( eSkinType );
    if ( !MIREO_VERIFY( szSkin, "Invalid skin" ) )
        return;

    // The animation reports a skin that the level hasn't got.
    m_pxPrimaryAnim = std::make_unique<Mireo_TrackedAnimation>( szSkin );
    if ( !m_pxPrimaryAnim->Skin )
        return m_pxPrimaryAnim.reset();

    m_pxPrimaryAnim->SetOwnerId( GetGuid() );
    m_pxLayers->m_xLook.Play( m_pxPrimaryAnim.get() );
    PlayRestOrDeath();
    if ( IsDead() )
        InstantDeath();
    m_pxPrimaryAnim->UpdatePose( GetPosition(), GetOrientation(), HUMAN_POSE_ONLY );
    m_pxAttachment->AttachAll( m_pxPrimaryAnim.get() );
}

void Tovak_ClientEntity_Human::PlayRestOrDeath()
{
    int eState = m_eRequestedDeathAnim;
    if ( eState == TOVAK_ANIM_NULL )
        eState = Table::SelectHumanAnim( TOVAK_ANIMTYPE_REST, m_ePosture, m_eEquippedWeapon, 0 );
    if ( eState == TOVAK_ANIM_NULL )
        eState = TOVAK_ANIM_STAND_MACH_REST;
    PlayPrimaryAnim( eState, Table::IsAnimLooped( eState ), false, 0.0f );
}

void Tovak_ClientEntity_Human::DestroyBody()
{
    UnlinkGun();
    m_apxLinkedEyes = {};
    m_axGorePoints = {};
    m_pxPrimaryAnim.reset();
    m_pxLayers = std::make_unique<Tovak_Human_Layers>();
    m_ePrimaryAnim = TOVAK_ANIM_NULL;
    ForgetPoints();
}

Tovak_ClientEntity_Human::Model Tovak_ClientEntity_Human::CreateModel( int eAttachmentType ) const
{
    const uint32_t uSkin = Tovak_Animation::GetAttachableHash( eAttachmentType );
    if ( !Mireo_Animation_System::FindSkinByHash( uSkin ) )
        return nullptr;

    Model pxModel = std::make_unique<Mireo_Animation>( uSkin );
    pxModel->SetOwnerId( m_pxPrimaryAnim->m_iOwnerId );
    pxModel->SetAlpha( m_pxPrimaryAnim->m_fAlpha );
    pxModel->PlayPrimary( Tovak_Animation::GetAttachmentRestAnim( eAttachmentType ), MireoAnimationFlag_Loop, 0.0f );
    pxModel->UpdatePose( GetPosition(), GetOrientation(), HUMAN_POSE_ONLY );
    return pxModel;
}

int Tovak_ClientEntity_Human::GetWantedGunType() const
{
    if ( Human_IsShownOnlyArmed( m_eEquippedWeapon ) && !HasAnimFlag( TovakHuman_Armed ) )
        return TOVAK_ATTACHMENT_NULL;
    return Tovak_Attachment::GetItemAttachmentType( Tovak_Item_Type{ m_eEquippedWeapon } );
}

void Tovak_ClientEntity_Human::LinkGun()
{
    if ( !MIREO_VERIFY( m_pxPrimaryAnim, "No primary anim" ) || !MIREO_VERIFY( !m_pxLinkedObj, "Already linked" ) )
        return;

    // Noted also when it fails, so that it isn't tried in every frame.
    m_iLinkedObjType = GetWantedGunType();
    if ( m_iLinkedObjType == TOVAK_ATTACHMENT_NULL )
        return;

    Model pxGun = CreateModel( m_iLinkedObjType );
    if ( !MIREO_VERIFY( pxGun, "failed to create gun" ) ||
         !MIREO_VERIFY( m_pxPrimaryAnim->AttachChildAtMarker( pxGun.get(), "gun", false, m_iLinkedObjType ),
                        "failed to link obj to character" ) )
        return;
    m_pxLinkedObj = std::move( pxGun );
    ForgetPoints();

    if ( m_eEquippedWeapon == TOVAK_ITEM_ONESHOT_LAUNCHER && HasAnimFlag( TovakHuman_Armed ) )
    {
        m_pxLinkedRocket = CreateModel( TOVAK_ATTACHMENT_FAUSTROCKET );
        if ( m_pxLinkedRocket &&
             !m_pxLinkedObj->AttachChildAtMarker( m_pxLinkedRocket.get(), "muz", false, TOVAK_ATTACHMENT_FAUSTROCKET ) )
            m_pxLinkedRocket.reset();
    }
}

void Tovak_ClientEntity_Human::UnlinkGun()
{
    m_pxLinkedRocket.reset();
    m_pxLinkedObj.reset();
    m_iLinkedObjType = TOVAK_ATTACHMENT_NULL;
    ForgetPoints();
}

void Tovak_ClientEntity_Human::LinkEyes()
{
    for ( int iEye = 0; iEye < NUM_EYES; ++iEye )
    {
        const int iColour = m_pxAttachment->GetEyeColour( iEye );
        if ( !m_pxPrimaryAnim || m_apxLinkedEyes[iEye] || iColour == Tovak_Attachment::NO_EYE )
            continue;

        // Of no type: a bullet in the eye is one in the head.
        Model pxEye = CreateModel( Tovak_Animation::GetEyeAttachmentType( iColour ) );
        if ( MIREO_VERIFY( pxEye, "Failed to create eye" ) &&
             MIREO_VERIFY(
                 m_pxPrimaryAnim->AttachChildAtMarker( pxEye.get(), s_aszEyeMarkers[iEye], false, TOVAK_ATTACHMENT_NULL ),
                 "Failed to link eye to human" ) )
            m_apxLinkedEyes[iEye] = std::move( pxEye );
    }
}

void Tovak_ClientEntity_Human::RelinkEyes()
{
    m_apxLinkedEyes = {};
    LinkEyes();
}

// A camera leaves out what belongs to the one who looks through it.
void Tovak_ClientEntity_Human::SetBodyOwner( uint32_t uGuid )
{
    const auto fnSet = [uGuid]( Mireo_Animation* pxModel ) {
        if ( pxModel )
            pxModel->SetOwnerId( uGuid );
    };
    fnSet( m_pxPrimaryAnim.get() );
    fnSet( m_pxLinkedObj.get() );
    fnSet( m_pxLinkedRocket.get() );
    for ( const Model& pxEye : m_apxLinkedEyes )
        fnSet( pxEye.get() );
    for ( const GorePoint& xPoint : m_axGorePoints )
    {
        fnSet( xPoint.m_pxEntry.get() );
        fnSet( xPoint.m_pxExit.get() );
    }
    m_pxAttachment->SetChildOwnerId( uGuid );
}

// ---- Frame ----

void Tovak_ClientEntity_Human::Render()
{
    UpdateFade();
    UpdateGroundDepth();
    UpdateGroundTilt();
    FollowRagdoll();
    m_fDeadTime = IsDead() && !IsCarriedByPlayer() ? m_fDeadTime + Mireo_Timers::GetGameFrameTime() : 0.0f;
    UpdateBleeding();

    // A new ragdoll doesn't draw itself yet.
    if ( !m_pxPrimaryAnim || IsHidden() || ( IsRagdoll() && !std::exchange( m_bRagdollJustStarted, false ) ) )
        return m_pxLayers->m_xLook.Stop();

    UpdateTargetAlpha();
    UpdateCarriedCorpse();
    UpdateRiflePose();

    if ( IsCarried() || !Table::IsVehicleTransferAnim( m_ePrimaryAnim ) )
        m_xBoarding.m_bActive = m_xBoarding.m_bHighSeat = false;

    if ( IsCarried() )
        UpdateCarriedAnims();
    else if ( m_xBoarding.m_bActive )
        PlaceBoarding();
    else
        Tovak_ClientEntity_Actor::Render();
    ForgetPoints();
}

void Tovak_ClientEntity_Human::UpdateFade()
{
    if ( !m_bFading || IsHidden() )
        return;
    m_fFadeTime -= Mireo_Timers::GetGameFrameTime();
    SetFade( m_fFadeTime <= 0.0f ? 0.0f : m_fFadeTime >= m_fFadeDuration ? 1.0f : m_fFadeTime / m_fFadeDuration );
}

void Tovak_ClientEntity_Human::UpdateTargetAlpha()
{
    if ( !m_fTargetAlpha || IsCarriedByPlayer() )
        return;
    if ( m_pxPrimaryAnim->m_fAlpha != *m_fTargetAlpha )
        SetFade( Tovak_ClientEntity_Ragdoll::EaseAlpha( m_pxPrimaryAnim->m_fAlpha, *m_fTargetAlpha ) );
    m_fTargetAlpha.reset();
}

// The rifle on his back makes room for a corpse, and lies flat when he does.
void Tovak_ClientEntity_Human::UpdateRiflePose()
{
    constexpr float HALF_WAY = 0.5f;
    constexpr float JUST_BEGUN = 0.1f;
    const float fProgress = GetPrimaryAnimTime();

    bool bCorpse = IsCarryingCorpse();
    if ( m_ePrimaryAnim == TOVAK_ANIM_SPECIAL_CARRIER_LIFT )
        bCorpse = fProgress > HALF_WAY;
    else if ( m_ePrimaryAnim == TOVAK_ANIM_SPECIAL_CARRIER_DROP || m_ePrimaryAnim == TOVAK_ANIM_SPECIAL_CARRIER_LOWER )
        bCorpse = fProgress < HALF_WAY;

    bool bProne = m_ePosture == TOVAK_HUMAN_POSTURE_PRONE;
    if ( IsInPostureTransition() )
        bProne = m_ePrimaryAnim >= TOVAK_ANIM_SPECIAL_PRONE_TOSTAND ? fProgress < JUST_BEGUN : fProgress > JUST_BEGUN;

    m_pxAttachment->UpdateRiflePose( bCorpse, bProne );
}

void Tovak_ClientEntity_Human::PlaceBoarding()
{
    if ( Tovak_Game_Core::IsCutscenePlaying() )
        return;
    m_xBoarding.m_bActive = MIREO_VERIFY(
        GetPosition().IsWithinDistanceSquared( m_xBoarding.m_xMarker, HUMAN_MAX_BOARDING_DISTANCE * HUMAN_MAX_BOARDING_DISTANCE ),
        "Boarding marker is too far from position" );

    Update();
    PlaceBody( GetBoardingPosition() );
    if ( m_pxPrimaryAnim->GetMarkerFlags() & HUMAN_EVENT_HELD_READY )
        m_bHeldAnimReady = true;
}

// He is at the marker for the half of the animation that is nearer to the seat.
Mireo_Vector_3 Tovak_ClientEntity_Human::GetBoardingPosition() const
{
    if ( !m_xBoarding.m_bActive )
        return GetBodyPosition();
    const float fProgress = Table::IsVehicleLeaveAnim( m_ePrimaryAnim ) ? 1.0f - GetPrimaryAnimTime() : GetPrimaryAnimTime();
    return Mireo_Maths::Lerp( GetBodyPosition(), m_xBoarding.m_xMarker, std::clamp( 2.0f * fProgress, 0.0f, 1.0f ) );
}

// ---- Events ----

bool Tovak_ClientEntity_Human::HandleMessage( const Mireo_Message* pxMessage )
{
    switch ( pxMessage ? pxMessage->GetMsgID() : uint16_t{ MIREO_MSG_NONE } )
    {
    case TOVAK_MSG_ATTACHMENT_CLIENTUPDATE: return m_pxAttachment->HandleMessage( pxMessage, m_pxPrimaryAnim.get() );
    case TOVAK_MSG_CORPSE_CARRIED: OnCorpseCarriedMessage( *pxMessage ); return true;
    case TOVAK_MSG_FIRE_NOTIFY:
    case TOVAK_MSG_FIRE_NOTIFY_TRACER: OnFireMessage( *pxMessage ); return true;
    case TOVAK_MSG_START_BLEEDING: m_bBleeding = true; return true;
    case TOVAK_MSG_STOP_BLEEDING: m_bBleeding = false; return true;
    default: return Tovak_ClientEntity_Actor::HandleMessage( pxMessage );
    }
}

// The shot may come before the update that tells of the weapon.
void Tovak_ClientEntity_Human::OnFireMessage( const Mireo_Message& xMessage )
{
    const int eWeaponType = xMessage.GetBytes().empty() ? int{ TOVAK_ITEM_NULL } : xMessage.GetBytes().front();
    if ( m_pxPrimaryAnim && !IsDead() && eWeaponType != m_eEquippedWeapon && eWeaponType < TOVAK_NUMBER_OF_ITEM_TYPES &&
         Tovak_Inventory::GetList( Tovak_Item_Type{ eWeaponType } ) == TOVAK_LIST_WEAPONS )
        SetSkinAndWeapon( m_eSkinType, eWeaponType, true, xMessage.m_fSentTime );
    HandleFireMessage( xMessage );
}

void Tovak_ClientEntity_Human::SetAnimFlags( uint32_t uFlags, float fTime )
{
    constexpr uint32_t BOTH_SIDES = TovakHuman_CoverLeft | TovakHuman_CoverRight;
    constexpr uint32_t BOTH_WAYS = TovakHuman_Slinging | TovakHuman_Unslinging;
    if ( !TakeIfNewer( m_fAnimFlagsTime, fTime ) )
        return;

    if ( !MIREO_VERIFY( ( uFlags & BOTH_WAYS ) != BOTH_WAYS, "Can't sling and unsling at same time" ) )
        uFlags &= ~BOTH_WAYS;
    if ( !MIREO_VERIFY( ( uFlags & BOTH_SIDES ) != BOTH_SIDES, "Can't set both left and right" ) )
        uFlags &= ~BOTH_SIDES;
    if ( !MIREO_VERIFY( std::popcount( uFlags & TovakHuman_EveryFace ) <= 1, "More than one facial anim set" ) )
        uFlags &= ~TovakHuman_EveryFace;
    m_uAnimFlags = ( uFlags & ~TovakHuman_Armed ) | ( m_uAnimFlags & TovakHuman_Armed );
}

void Tovak_ClientEntity_Human::SetSkinAndWeapon( int eSkinType, int eItemType, bool bArmed, float fTime )
{
    if ( !TakeIfNewer( m_fSkinTime, fTime ) || !MIREO_VERIFY( eSkinType != TOVAK_SKIN_NULL, "Invalid character type" ) ||
         ( eSkinType == m_eSkinType && eItemType == m_eEquippedWeapon && bArmed == HasAnimFlag( TovakHuman_Armed ) ) )
        return;

    const bool bOtherWeapon = std::exchange( m_eEquippedWeapon, eItemType ) != eItemType;
    m_uAnimFlags = bArmed ? m_uAnimFlags | TovakHuman_Armed : m_uAnimFlags & ~TovakHuman_Armed;
    if ( eSkinType != m_eSkinType )
        ChangeSkin( eSkinType );
    if ( !m_pxPrimaryAnim )
        return;

    if ( bOtherWeapon )
        m_pxLayers->m_xReload.FadeOut();
    UnlinkGun();
    LinkGun();
    if ( !m_pxLinkedObj )
        TakeGunOffRagdoll();
    LinkEyes();
}

void Tovak_ClientEntity_Human::SetLookTargetGuid( uint32_t uGuid, bool bLookAtTarget, float fTime )
{
    if ( !TakeIfNewer( m_fLookTargetGuidTime, fTime ) )
        return;
    m_uLookTargetGuid = uGuid;
    m_uAnimFlags = bLookAtTarget ? m_uAnimFlags | TovakHuman_LookAtTarget : m_uAnimFlags & ~TovakHuman_LookAtTarget;
}

void Tovak_ClientEntity_Human::SetShotSide( uint8_t ucShotSide, float fTime )
{
    if ( TakeIfNewer( m_fShotSideTime, fTime ) && std::exchange( m_ucShotSide, ucShotSide ) != ucShotSide )
        m_bShotSideChanged = true;
}

void Tovak_ClientEntity_Human::Revive( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation )
{
    ReleaseRagdoll();
    if ( Table::IsDeathAnim( m_ePrimaryAnim ) || Table::IsCorpseAnim( m_ePrimaryAnim ) )
        PlayRestOrDeath();
    m_fTimeSinceHit = Mireo_Maths::LargeFloat;
    SetPositionAndOrientation( xPosition, xOrientation );
    ForgetPoints();
}

void Tovak_ClientEntity_Human::OnHide()
{
    if ( Tovak_ClientEntity_Ragdoll* const pxRagdoll = GetRagdoll() )
        pxRagdoll->SetRenderableFlag( RENDERABLE_HIDDEN, true );
}

void Tovak_ClientEntity_Human::OnShow()
{
    if ( Tovak_ClientEntity_Ragdoll* const pxRagdoll = GetRagdoll() )
        pxRagdoll->SetRenderableFlag( RENDERABLE_HIDDEN, false );
}

void Tovak_ClientEntity_Human::SetFade( float fAlpha )
{
    if ( !m_pxPrimaryAnim )
        return;

    fAlpha = std::clamp( fAlpha, 0.0f, 1.0f );
    m_pxPrimaryAnim->SetAlpha( fAlpha );
    m_pxAttachment->SetChildAlpha( fAlpha );
    if ( Tovak_ClientEntity_Ragdoll* const pxRagdoll = GetRagdoll() )
        pxRagdoll->SetAnimationAlpha( fAlpha );
    if ( Tovak_ClientEntity_Human* const pxCorpse = FindByGuid( m_uCarriedCorpseGuid );
         pxCorpse && !pxCorpse->IsCarryingCorpse() )
        pxCorpse->SetFade( fAlpha );

    // They would show through the head.
    for ( const Model& pxEye : m_apxLinkedEyes )
    {
        if ( pxEye && fAlpha < 1.0f )
            pxEye->SetAlpha( 0.0f );
    }
}

void Tovak_ClientEntity_Human::SetTargetAlpha( float fAlpha )
{
    m_fTargetAlpha = fAlpha;
}

void Tovak_ClientEntity_Human::StartFade( float fTime, float fDuration )
{
    if ( std::exchange( m_bFading, true ) )
        return;
    m_fFadeTime = fTime;
    m_fFadeDuration = fDuration;
}

void Tovak_ClientEntity_Human::HoldFade()
{
    m_fFadeTime = m_fFadeDuration = Mireo_Maths::LargeFloat;
}

void Tovak_ClientEntity_Human::BoardVehicleSeat( const Mireo_Vector_3& xMarker, const Mireo_Matrix_3x3& xMarkerOrientation,
                                                 int eState, bool bHighSeat, float fSeatYaw, float fTime )
{
    if ( !MIREO_VERIFY( Table::IsHumanAnim( eState ), "Invalid anim" ) )
        return;
    SetAnimRequest( m_eRequestedDeathAnim, m_eRequestedAnim, eState, fTime + HUMAN_BOARDING_DELAY );
    if ( m_ePuppetAnim != eState )
        return;

    m_xBoarding = { true, bHighSeat, xMarker, fSeatYaw };
    const bool bLeaving = Table::IsVehicleLeaveAnim( eState );
    if ( bLeaving )
    {
        m_uCarriedByGuid = MIREO_GUID_UNREGISTERED;
        SetPositionAndOrientation( xMarker, xMarkerOrientation );
    }
    if ( !IsDead() && !IsHidden() && m_eRequestedDeathAnim == TOVAK_ANIM_NULL && !Table::IsSecondaryAnim( eState ) )
        PlayPrimaryAnim( eState, Table::IsAnimLooped( eState ), false, DEFAULT_BLEND_TIME, FROM_THE_BEGINNING, bLeaving );
}

// ---- Questions ----

int Tovak_ClientEntity_Human::GetExtentsIndex() const
{
    return Tovak_Extents::GetPostureBoxIndex( m_ePosture );
}

bool Tovak_ClientEntity_Human::IsCarriedByPlayer() const
{
    const Tovak_ClientEntity_Human* const pxCarrier = FindByGuid( m_uCarriedByGuid );
    return pxCarrier && pxCarrier->IsPlayer();
}
