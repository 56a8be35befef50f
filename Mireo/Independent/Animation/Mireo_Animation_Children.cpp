// Hanging child animations on an object. Every attachment made here is handed over: it deletes itself if it finds no place.

#include "Animation/Mireo_Animation.h"

#include "Animation/Mireo_AnimationAttachment_Animation.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"

namespace
{
template <class Attachment> Attachment* NewChildAttachment( Mireo_Animation* pxChild, bool bOwns, int iType )
{
    Attachment* pxAttachment = new Attachment( pxChild, bOwns );
    pxAttachment->SetType( iType );
    return pxAttachment;
}

bool CheckChild( const Mireo_Animation* pxChild )
{
    return MIREO_VERIFY( pxChild, "Null Child Animation" );
}
}

bool Mireo_Animation::AttachChildAtMarker( Mireo_Animation* pxChild, const char* pszMarkerName, bool bOwns, int iType )
{
    return MIREO_VERIFY( pszMarkerName, "" ) &&
           AttachChildAtMarkerHash( pxChild, Mireo_CalculateHashID( pszMarkerName ), bOwns, iType );
}

bool Mireo_Animation::AttachChildAtMarkerHash( Mireo_Animation* pxChild, uint32_t uMarkerHash, bool bOwns, int iType )
{
    return MIREO_VERIFY( pxChild, "pxChildAnimation" ) &&
           NewChildAttachment<Mireo_AnimationAttachment_Animation>( pxChild, bOwns, iType )
               ->AttachToMarker( this, uMarkerHash, true );
}

bool Mireo_Animation::AttachChildAtTransform( Mireo_Animation* pxChild, const Mireo_Vector_3& xPosition,
                                              const Mireo_Quat& xRotation, int iBone, bool bOwns, int iType )
{
    return CheckChild( pxChild ) && NewChildAttachment<Mireo_AnimationAttachment_AnimationAtBone>( pxChild, bOwns, iType )
                                        ->AttachToBone( this, xPosition, xRotation, iBone, true );
}

bool Mireo_Animation::AttachChildAtModelTransform( Mireo_Animation* pxChild, const Mireo_Vector_3& xPosition,
                                                   const Mireo_Quat& xRotation, int iBone, bool bOwns, int iType )
{
    Mireo_BonePose xInBone;
    return GetBoneRelativeTransform( xPosition, xRotation, iBone, &xInBone.m_xPosition, &xInBone.m_xRotation ) &&
           AttachChildAtTransform( pxChild, xInBone.m_xPosition, xInBone.m_xRotation, iBone, bOwns, iType );
}

bool Mireo_Animation::AttachChildAtBone( Mireo_Animation* pxChild, const Mireo_Quat& xRotation, int iBone, int iSection,
                                         bool bOwns, int iType )
{
    return CheckChild( pxChild ) && NewChildAttachment<Mireo_AnimationAttachment_AnimationSkinned>( pxChild, bOwns, iType )
                                        ->AttachToSection( this, xRotation, iBone, iSection, true );
}

bool Mireo_Animation::AttachChildAtModelBone( Mireo_Animation* pxChild, const Mireo_Quat& xRotation, int iBone, int iSection,
                                              bool bOwns, int iType )
{
    Mireo_Quat xInBone;
    return GetBoneRelativeTransform( {}, xRotation, iBone, nullptr, &xInBone ) &&
           AttachChildAtBone( pxChild, xInBone, iBone, iSection, bOwns, iType );
}

void Mireo_Animation::DetachChildAnimation( Mireo_Animation* pxChildAnimation )
{
    if ( !MIREO_VERIFY( pxChildAnimation, "" ) )
        return;
    if ( Mireo_AnimationAttachment* pxAttachment = FindAttachmentOfChild( pxChildAnimation ) )
        pxAttachment->Detach();
}

Mireo_AnimationAttachment* Mireo_Animation::FindAttachment( int iMarkerPointIndex ) const
{
    Mireo_AnimationAttachment* pxAttachment = m_pxAttachments;
    while ( pxAttachment && pxAttachment->m_iMarkerPointIndex != iMarkerPointIndex )
        pxAttachment = pxAttachment->m_pxNextAttachment;
    return pxAttachment;
}

Mireo_AnimationAttachment* Mireo_Animation::FindAttachmentOfChild( const Mireo_Animation* pxChild ) const
{
    Mireo_AnimationAttachment* pxAttachment = m_pxAttachments;
    while ( pxAttachment && pxAttachment->GetChildAnimation() != pxChild )
        pxAttachment = pxAttachment->m_pxNextAttachment;
    return pxAttachment;
}
