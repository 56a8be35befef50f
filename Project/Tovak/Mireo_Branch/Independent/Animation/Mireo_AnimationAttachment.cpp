/*
 * Hangs attachments on a parent animation as a singly linked list that runs through the
 * attachments themselves. The attaching methods end in Link, which puts this one at the head;
 * Detach and the destructor take it out through Unlink. With bDeleteWithParent the object deletes
 * itself when it is detached, and also when Link refuses the parent or the place, so a caller must
 * not touch it after a false result.
 */
#include "Animation/Mireo_AnimationAttachment.h"

#include "Animation/Mireo_Animation.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"

Mireo_AnimationAttachment::Mireo_AnimationAttachment( bool bOwnsContent )
{
    SetFlag( FLAG_OWNS_CONTENT, bOwnsContent );
}

// The links to parent and list stay out, because the copy is in no list yet; CloneChain sets them.
Mireo_AnimationAttachment::Mireo_AnimationAttachment( const Mireo_AnimationAttachment& xOther )
    : m_iMarkerPointIndex( xOther.m_iMarkerPointIndex ), m_iAttachmentType( xOther.m_iAttachmentType ),
      m_uAttachmentFlags( xOther.m_uAttachmentFlags )
{
}

Mireo_AnimationAttachment::~Mireo_AnimationAttachment()
{
    // Without this the parent's list would keep a pointer to a dead object. After Detach the
    // parent is already null.
    if ( m_pxParentAnimation )
        Unlink();
}

bool Mireo_AnimationAttachment::AttachToMarker( Mireo_Animation* pxParentAnimation, uint32_t uMarkerHash, bool bDeleteWithParent )
{
    MIREO_ASSERT( uMarkerHash != MIREO_HASH_ID_UNSET, "" );
    const Mireo_Hierarchy* pxSkin = pxParentAnimation ? pxParentAnimation->Skin : nullptr;
    const int iMarker = pxSkin ? pxSkin->FindMarkerPoint( uMarkerHash ) : -1;
    if ( !Link( pxParentAnimation, iMarker >= 0, bDeleteWithParent ) )
        return false;

    // Must come after Link, which resets the index to -1.
    m_iMarkerPointIndex = iMarker;
    return true;
}

bool Mireo_AnimationAttachment::AttachToMarkerByName( Mireo_Animation* pxParentAnimation, const char* pszMarkerName,
                                                      bool bDeleteWithParent )
{
    MIREO_ASSERT( pszMarkerName, "" );
    return AttachToMarker( pxParentAnimation, Mireo_CalculateHashID( pszMarkerName ), bDeleteWithParent );
}

bool Mireo_AnimationAttachment::AttachToBone( Mireo_Animation* pxParentAnimation, const Mireo_Vector_3&, const Mireo_Quat&, int,
                                              bool bDeleteWithParent )
{
    return Link( pxParentAnimation, false, bDeleteWithParent );
}

bool Mireo_AnimationAttachment::Link( Mireo_Animation* pxParentAnimation, bool bPlaceExists, bool bDeleteWithParent )
{
    // Returns without deleting even if bDeleteWithParent is set, since the present parent still
    // holds this one.
    if ( !MIREO_VERIFY( !m_pxParentAnimation, "Attachment already linked to an animation" ) )
        return false;

    if ( !MIREO_VERIFY( pxParentAnimation, "Parent animation is NULL" ) || !bPlaceExists || !CanRideOn( *pxParentAnimation ) )
    {
        if ( bDeleteWithParent )
            delete this;
        return false;
    }

    // Before this one is in the list: a child may have to leave the same list first.
    OnParentChanging( pxParentAnimation );
    m_pxParentAnimation = pxParentAnimation;
    m_pxNextAttachment = pxParentAnimation->m_pxAttachments;
    pxParentAnimation->m_pxAttachments = this;

    m_iMarkerPointIndex = -1;
    m_iPlacementFrame = NEVER_PLACED;
    SetFlag( FLAG_DELETE_WHEN_DETACHED, bDeleteWithParent );
    return true;
}

void Mireo_AnimationAttachment::Detach()
{
    if ( !m_pxParentAnimation )
        return;

    // Called while the old parent is still set; Unlink clears it.
    OnParentChanging( nullptr );
    Unlink();
    if ( m_uAttachmentFlags & FLAG_DELETE_WHEN_DETACHED )
        delete this;
}

void Mireo_AnimationAttachment::Unlink()
{
    // Walks the pointers rather than the objects, so the head needs no case of its own. To take B
    // out of A, B, C, it stops at A's next pointer and writes C there.
    Mireo_AnimationAttachment** ppxLink = &m_pxParentAnimation->m_pxAttachments;
    while ( *ppxLink && *ppxLink != this )
        ppxLink = &( *ppxLink )->m_pxNextAttachment;
    if ( *ppxLink )
        *ppxLink = m_pxNextAttachment;

    m_pxParentAnimation = nullptr;
    m_pxNextAttachment = nullptr;
}

Mireo_AnimationAttachment* Mireo_AnimationAttachment::CloneChain( Mireo_Animation* pxNewParent ) const
{
    // Nobody but the new parent knows of the clone, whoever owns this one.
    Mireo_AnimationAttachment* pxClone = Clone();
    pxClone->SetFlag( FLAG_DELETE_WHEN_DETACHED, true );
    pxClone->OnParentChanging( pxNewParent );
    pxClone->m_pxParentAnimation = pxNewParent;
    // Clones the rest of the chain in the same order. Only the clones are linked up here: the
    // caller has to store the returned head in the new parent.
    pxClone->m_pxNextAttachment = m_pxNextAttachment ? m_pxNextAttachment->CloneChain( pxNewParent ) : nullptr;
    return pxClone;
}

bool Mireo_AnimationAttachment::GetLocalTransform( Mireo_Vector_3* pxPosition, Mireo_Matrix_3x3* pxOrientation )
{
    if ( !m_pxParentAnimation )
        return false;
    if ( m_iPlacementFrame != m_pxParentAnimation->m_iLastPoseFrame )
        m_pxParentAnimation->UpdateAttachmentTransforms();
    // Still out of step after the update, so the parent has set no placement for this pose, and
    // the outputs stay untouched.
    if ( m_iPlacementFrame != m_pxParentAnimation->m_iLastPoseFrame )
        return false;

    if ( pxPosition )
        *pxPosition = m_xLocalPosition;
    if ( pxOrientation )
        *pxOrientation = m_xLocalRotation.ToMatrix();
    return true;
}
