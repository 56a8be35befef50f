/*
 * Keeps the models on a client human's body in step with what the server sends. HandleMessage
 * takes an update, passes the models to SetModels, which hangs up only those that changed, and
 * hands the rest to the human entity. SetHeldItem can override one point for a while; the server's
 * model for it is still recorded, and ReleaseHeldPoint brings it back. All of them go through
 * AttachModel, the one place where a child is made or dropped.
 */
#include "Weapons/Tovak_Attachment_Client.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_AnimationAttachment.h"
#include "Animation/Mireo_Animation_System.h"
#include "Animation/Tovak_Animation.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Tovak_Message_Attachment.h"
#include "Entity/Tovak_Message_Human.h"
#include "Los/Tovak_LOS_BulletHit.h"
#include "Network/Tovak_MsgID.h"
#include "Weapons/Tovak_Inventory.h"

static constexpr float ATTACHMENT_BULLET_DEPTH = 0.14f; // metres beyond its hit, within which it still finds a grenade

// At rest. Null for one that the level hasn't got.
static std::unique_ptr<Mireo_Animation> CreateWornModel( int iType, uint32_t uOwner )
{
    const uint32_t uModel = Tovak_Animation::GetAttachableHash( iType );
    if ( !MIREO_VERIFY( Mireo_Animation_System::FindSkinByHash( uModel ), "No model for attachment %d", iType ) )
        return nullptr;

    auto pxModel = std::make_unique<Mireo_Animation>( uModel );
    pxModel->SetOwnerId( uOwner );
    // Without such an animation the model is still used, just not animated.
    const uint32_t uRestAnimHash = Tovak_Animation::GetAttachmentRestAnim( iType );
    if ( MIREO_VERIFY( uRestAnimHash != MIREO_HASH_ID_UNSET, "No rest anim" ) )
        pxModel->PlayPrimary( uRestAnimHash, MireoAnimationFlag_Loop );
    return pxModel;
}

Tovak_Attachment_Client::Tovak_Attachment_Client( uint32_t uOwner ) : Tovak_Attachment( uOwner ) {}

Tovak_Attachment_Client::~Tovak_Attachment_Client() = default;

// ---- Events ----

bool Tovak_Attachment_Client::HandleMessage( const Mireo_Message* pxMessage, Mireo_Animation* pxBody )
{
    if ( !pxMessage || pxMessage->GetMsgID() != TOVAK_MSG_ATTACHMENT_CLIENTUPDATE )
        return false;

    Tovak_Message_Attachment xUpdate;
    const float fTime = pxMessage->m_fSentTime;
    // An update older than the last one is dropped, as it would bring back an earlier state; one
    // of the same time still counts. Both this and an unreadable one return true, since the
    // message was meant for this class.
    if ( !MIREO_VERIFY( pxMessage->Read( xUpdate ), "no data" ) || fTime < m_fLastUpdateTime )
        return true;
    m_fLastUpdateTime = fTime;

    // Done before the human is looked up, so the models are right even if he isn't found.
    SetModels( pxBody, std::to_array( xUpdate.m_auModels ) );

    const auto aiOldEyeColours = m_aiEyeColours;
    // Colours above NO_EYE become the default: 4 stays 4, but 5 becomes 1.
    std::ranges::transform( xUpdate.m_aucEyeColours, m_aiEyeColours.begin(),
                            []( int iColour ) { return iColour <= NO_EYE ? iColour : DEFAULT_EYE_COLOUR; } );
    const bool bNewWounds = std::exchange( m_usGoreBits, xUpdate.m_usGoreBits ) != xUpdate.m_usGoreBits;

    Tovak_ClientEntity_Human* const pxHuman = Tovak_ClientEntity_Human::FindByGuid( m_uOwner );
    if ( !MIREO_VERIFY( pxHuman, "No human found" ) )
        return true;

    // An unknown item is shown as item 0 and not passed on.
    const int eHeldItem = Tovak_Inventory::IsValidType( xUpdate.m_ucHeldItem ) ? xUpdate.m_ucHeldItem : 0;
    pxHuman->SetSkinAndWeapon( pxHuman->GetSkinType(), eHeldItem, xUpdate.m_uHumanFlags & TovakHuman_Armed, fTime );
    pxHuman->SetAnimFlags( xUpdate.m_uHumanFlags, fTime );
    // The old colours were kept for this test, so that the eyes are relinked only on a change.
    if ( m_aiEyeColours != aiOldEyeColours )
        pxHuman->RelinkEyes();
    if ( bNewWounds )
        pxHuman->UpdateGoreDecals( m_usGoreBits );
    return true;
}

void Tovak_Attachment_Client::SetModels( Mireo_Animation* pxBody, const Models& auModels )
{
    for ( int iPoint = 0; iPoint < TOVAK_NUM_ATTACH_POINTS; ++iPoint )
    {
        // The exchange must come first: it records the server's model even for the overridden
        // point, where only the hanging is put off.
        if ( std::exchange( m_auModels[iPoint], auModels[iPoint] ) != auModels[iPoint] && iPoint != m_eModifiedPoint )
            AttachModel( pxBody, Tovak_Attach_Point{ iPoint }, auModels[iPoint] );
    }
}

void Tovak_Attachment_Client::AttachAll( Mireo_Animation* pxBody )
{
    // The overridden point gets the held item's model again, not the server's.
    for ( int iPoint = 0; iPoint < TOVAK_NUM_ATTACH_POINTS; ++iPoint )
        AttachModel( pxBody, Tovak_Attach_Point{ iPoint }, iPoint == m_eModifiedPoint ? m_uSavedModel : m_auModels[iPoint] );
}

// Shows a model without recording it: m_auModels is left to the callers, which lets SetHeldItem
// show something else than the server says.
void Tovak_Attachment_Client::AttachModel( Mireo_Animation* pxBody, Tovak_Attach_Point ePoint, uint32_t uModel )
{
    const char* const szMarker = GetAttachPointName( ePoint );
    if ( !szMarker )
        return;

    // Dropped before the checks, so whatever fails below leaves the point empty; a null body or
    // model 0 is thus the way to clear it.
    m_apxChildren[ePoint].reset();
    if ( !pxBody || !pxBody->Skin || uModel == 0 || pxBody->Skin->FindMarkerPoint( Mireo_CalculateHashID( szMarker ) ) < 0 )
        return;

    const int iType = Tovak_Animation::GetAttachableFromHash( uModel );
    std::unique_ptr<Mireo_Animation> pxModel =
        iType != TOVAK_ATTACHMENT_NULL ? CreateWornModel( iType, pxBody->m_iOwnerId ) : nullptr;
    // On the head the attachment is entered under a special key instead of its own type.
    const int iKey = ePoint == TOVAK_POINT_HEAD ? TOVAK_ATTACHMENT_YIELDS_TO_BODY : iType;
    if ( !pxModel || !pxBody->AttachChildAtMarker( pxModel.get(), szMarker, false, iKey ) )
        return;

    if ( iType == TOVAK_ATTACHMENT_ONESHOT_LAUNCHER )
    {
        // This launcher is worn with its rocket in the muzzle. If that can't be attached, the
        // rocket is deleted here and the launcher is worn without it.
        std::unique_ptr<Mireo_Animation> pxRocket = CreateWornModel( TOVAK_ATTACHMENT_FAUSTROCKET, pxBody->m_iOwnerId );
        if ( pxRocket && pxModel->AttachChildAtMarker( pxRocket.get(), "muz", true, TOVAK_ATTACHMENT_FAUSTROCKET ) )
            pxRocket.release(); // the launcher's now
    }
    // A new model would otherwise stand out on a body that is partly faded.
    pxModel->SetAlpha( pxBody->m_fAlpha );
    m_apxChildren[ePoint] = std::move( pxModel );
}

void Tovak_Attachment_Client::SetHeldItem( Mireo_Animation* pxBody, Tovak_Item_Type eType )
{
    if ( std::exchange( m_eHeldItem, eType ) == eType )
        return;
    // Before the new item claims a point, because only one override can be remembered.
    ReleaseHeldPoint( pxBody );

    const Tovak_Attach_Point ePoint = GetItemAttachPoint( eType );
    if ( ePoint == TOVAK_POINT_NONE )
        return;

    const uint32_t uModel = GetItemAttachModel( eType );
    // What hangs there comes before this item in the point's order, so it stays and nothing is
    // overridden.
    if ( m_apxChildren[ePoint] && IsCompatibleModel( m_auModels[ePoint], uModel ) )
        return;
    // If the right model already hangs there, it is kept, but the point is still claimed below, so
    // that an update can't take it away.
    if ( !m_apxChildren[ePoint] || m_auModels[ePoint] != uModel )
        AttachModel( pxBody, ePoint, uModel );

    m_uSavedModel = uModel;
    m_eModifiedPoint = uModel != 0 ? ePoint : TOVAK_POINT_NONE;
}

void Tovak_Attachment_Client::ReleaseHeldPoint( Mireo_Animation* pxBody )
{
    const Tovak_Attach_Point ePoint = std::exchange( m_eModifiedPoint, TOVAK_POINT_NONE );
    // Hung anew only if the server's model differs from the held one or nothing hangs there;
    // otherwise the child stays as it is.
    if ( ePoint != TOVAK_POINT_NONE && ( m_auModels[ePoint] != m_uSavedModel || !m_apxChildren[ePoint] ) )
        AttachModel( pxBody, ePoint, m_auModels[ePoint] );
    m_uSavedModel = 0;
}

void Tovak_Attachment_Client::UpdateRiflePose( bool bCarryingCorpse, bool bProne )
{
    Mireo_Animation* const pxRifle = m_apxChildren[TOVAK_POINT_RIFLE].get();
    // Asked of the child itself, since during an override m_auModels may name another model.
    const int iType =
        pxRifle && pxRifle->Skin ? Tovak_Animation::GetAttachableFromHash( pxRifle->Skin->m_uNameHash ) : TOVAK_ATTACHMENT_NULL;
    if ( iType == TOVAK_ATTACHMENT_NULL )
        return;

    // Carrying a corpse goes before lying prone.
    const uint32_t uPose = bCarryingCorpse ? Tovak_Animation::GetAttachmentCorpseRestAnim( iType )
                           : bProne        ? Tovak_Animation::GetAttachmentProneRestAnim( iType )
                                           : Tovak_Animation::GetAttachmentRestAnim( iType );
    // Playing the same pose again would restart it, so repeated calls do nothing; a type without
    // the wanted pose keeps its present one.
    if ( uPose != MIREO_HASH_ID_UNSET && uPose != pxRifle->GetPrimaryAnimationHash() )
        pxRifle->PlayPrimary( uPose, MireoAnimationFlag_Loop | MireoAnimationFlag_Tween );
}

void Tovak_Attachment_Client::SetChildAlpha( float fAlpha )
{
    for ( const std::unique_ptr<Mireo_Animation>& pxChild : m_apxChildren )
    {
        if ( pxChild )
            pxChild->SetAlpha( fAlpha );
    }
}

void Tovak_Attachment_Client::SetChildOwnerId( uint32_t uGuid )
{
    for ( const std::unique_ptr<Mireo_Animation>& pxChild : m_apxChildren )
    {
        if ( pxChild )
            pxChild->SetOwnerId( uGuid );
    }
}

// ---- Questions ----

Mireo_Animation* Tovak_Attachment_Client::GetChildAnimation( int iPoint ) const
{
    return iPoint >= 0 && iPoint < TOVAK_NUM_ATTACH_POINTS ? m_apxChildren[iPoint].get() : nullptr;
}

bool Tovak_Attachment_Client::LineCheckExplosives( const Mireo_Animation* pxBody, const Mireo_LOS_InputData& xInput,
                                                   Tovak_LOS_BulletHit& xHit ) const
{
    if ( !pxBody || !MIREO_VERIFY( m_uOwner == xHit.m_uEntity, "Wrong guid" ) ||
         !MIREO_VERIFY( xHit.IsValid(), "Invalid output" ) )
        return false;

    const Tovak_Attachment_Type eFirstHit = xHit.GetAttachmentType();
    // Other attachments keep the hit as it is.
    if ( eFirstHit != TOVAK_ATTACHMENT_NULL && eFirstHit != TOVAK_ATTACHMENT_STICKGRENADE &&
         eFirstHit != TOVAK_ATTACHMENT_TRIPBOMB )
        return false;
    // The search below decides anew, so an earlier grenade must not linger.
    xHit.SetAttachmentType( TOVAK_ATTACHMENT_NULL );

    Mireo_LOS_InputData xRay = xInput;
    // Reaches a little behind the hit: at a distance of 20 it searches up to 20.14.
    xRay.m_fMaxLength = xHit.GetDistance() + ATTACHMENT_BULLET_DEPTH;
    // The first grenade found in the order of the points wins, not the nearest.
    for ( const std::unique_ptr<Mireo_Animation>& pxChild : m_apxChildren )
    {
        Mireo_AnimationAttachment* const pxWorn = pxChild ? pxBody->FindAttachmentOfChild( pxChild.get() ) : nullptr;
        const Tovak_Attachment_Type eType = pxWorn ? Tovak_Attachment_Type{ pxWorn->m_iAttachmentType } : TOVAK_ATTACHMENT_NULL;
        if ( eType != TOVAK_ATTACHMENT_PINEAPPLE && eType != TOVAK_ATTACHMENT_STICKGRENADE && eType != TOVAK_ATTACHMENT_TRIPBOMB )
            continue;

        Mireo_LOS_OutputData xOutput = { xRay.m_fMaxLength };
        if ( pxBody->LOSTestAttachment( *pxWorn, pxBody->m_xLastPosition, pxBody->m_xOrientationQuat.ToMatrix(), xRay, xOutput ) )
        {
            xHit.SetAttachmentType( eType );
            return true;
        }
    }
    // Nothing was found, and the type has been cleared: that is a change only if there was one
    // before.
    return eFirstHit != TOVAK_ATTACHMENT_NULL;
}
