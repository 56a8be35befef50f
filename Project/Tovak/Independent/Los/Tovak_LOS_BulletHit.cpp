/*
 * Packs the answer of a query into the smaller record kept for a bullet hit, and turns the stored
 * attachment type back. Values that mean "none" are mapped to ones that fit a byte.
 */
#include "Los/Tovak_LOS_BulletHit.h"

#include "Animation/Mireo_AnimationAttachment.h"
#include "Core/Mireo_Assert.h"

#include <algorithm>

Tovak_LOS_BulletHit& Tovak_LOS_BulletHit::SetFromOutput( const Mireo_LOS_OutputData& xOutput )
{
    MIREO_ASSERT( xOutput.m_iHitBoneID >= -1 && xOutput.m_iHitBoneID < NO_BONE, "Invalid bone number" );

    m_xNormal = xOutput.m_xHitNormal;
    m_fDistance = xOutput.m_fDistanceToIntersection;
    // The level gives the unregistered GUID, an object its own, and a miss leaves 0, which the cap
    // on the distance below goes by.
    m_uEntity = xOutput.m_bHitWorld ? MIREO_GUID_UNREGISTERED : xOutput.m_uHitEntity;
    m_sMaterialID = xOutput.m_sMaterialID;
    m_usPolyFlags = xOutput.m_usPolyFlags;
    // A bone of -1 becomes 255 in the byte.
    m_ucBone = static_cast<uint8_t>( xOutput.m_iHitBoneID );
    SetAttachmentType( xOutput.m_pxHitAttachment ? Tovak_Attachment_Type{ xOutput.m_pxHitAttachment->m_iAttachmentType }
                                                 : TOVAK_ATTACHMENT_NULL );
    if ( m_uEntity == 0 )
        m_fDistance = std::min( m_fDistance, MAX_MISS_DISTANCE );
    return *this;
}

void Tovak_LOS_BulletHit::SetAttachmentType( Tovak_Attachment_Type eType )
{
    const bool bKnown =
        eType != TOVAK_ATTACHMENT_NULL && MIREO_VERIFY( eType >= 0 && eType <= TOVAK_MAX_ATTACHMENT_TYPE, "Invalid type" );
    // TOVAK_MAX_ATTACHMENT_TYPE stands for no attachment, also after an invalid type;
    // GetAttachmentType turns it back into TOVAK_ATTACHMENT_NULL.
    m_ucAttachmentType = static_cast<uint8_t>( bKnown ? eType : TOVAK_MAX_ATTACHMENT_TYPE );
}

Tovak_Attachment_Type Tovak_LOS_BulletHit::GetAttachmentType() const
{
    const Tovak_Attachment_Type eType{ m_ucAttachmentType };
    MIREO_ASSERT( eType != TOVAK_NUM_ATTACHMENT_TYPES, "Invalid type" );
    return eType < TOVAK_MAX_ATTACHMENT_TYPE ? eType : TOVAK_ATTACHMENT_NULL;
}
