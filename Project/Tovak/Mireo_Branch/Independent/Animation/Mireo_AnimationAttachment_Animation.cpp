#include "Animation/Mireo_AnimationAttachment_Animation.h"

#include "Animation/Mireo_Animation.h"
#include "Core/Mireo_Assert.h"

#include <utility>

namespace
{
// A missing parent is for Link to report.
bool CheckParentHasBone( const Mireo_Animation* pxParent, int iBone )
{
    return pxParent && MIREO_VERIFY( pxParent->Skin, "Skin is NULL" ) &&
           MIREO_VERIFY( iBone == MIREO_BONE_NONE || pxParent->Skin->HasBone( iBone ), "Invalid bone ID" );
}
}

Mireo_AnimationAttachment_Child::Mireo_AnimationAttachment_Child( Mireo_Animation* pxAnimation, bool bOwns )
    : Mireo_AnimationAttachment( bOwns ), m_pxChildAnimation( pxAnimation )
{
    MIREO_ASSERT( pxAnimation, "" );
}

Mireo_AnimationAttachment_Child::Mireo_AnimationAttachment_Child( const Mireo_AnimationAttachment_Child& xOther )
    : Mireo_AnimationAttachment( xOther ),
      m_pxChildAnimation( xOther.m_pxChildAnimation ? new Mireo_Animation( *xOther.m_pxChildAnimation ) : nullptr ),
      m_bOwnsCopy( true )
{
}

Mireo_AnimationAttachment_Child::~Mireo_AnimationAttachment_Child()
{
    if ( m_pxParentAnimation && m_pxChildAnimation )
        m_pxChildAnimation->m_pxParent = nullptr;
    if ( m_bOwnsCopy )
        delete m_pxChildAnimation;
}

bool Mireo_AnimationAttachment_Child::CanRideOn( const Mireo_Animation& xParent ) const
{
    if ( !m_pxChildAnimation )
        return false;

    for ( const Mireo_Animation* pxAbove = &xParent; pxAbove; pxAbove = pxAbove->m_pxParent )
    {
        if ( !MIREO_VERIFY( pxAbove != m_pxChildAnimation, "An animation can't be attached below itself." ) )
            return false;
    }

    // A copy would be deleted on leaving its present place.
    const Mireo_Animation* pxFormer = m_pxChildAnimation->m_pxParent;
    return !pxFormer || MIREO_VERIFY( !pxFormer->FindAttachmentOfChild( m_pxChildAnimation )->HoldsCopyOfChild(),
                                      "A child animation that belongs to a copy can't be attached elsewhere." );
}

void Mireo_AnimationAttachment_Child::OnParentChanging( Mireo_Animation* pxNewParent )
{
    if ( !m_pxChildAnimation )
        return;
    if ( pxNewParent && m_pxChildAnimation->m_pxParent )
        m_pxChildAnimation->m_pxParent->DetachChildAnimation( m_pxChildAnimation );
    m_pxChildAnimation->m_pxParent = pxNewParent;
}

void Mireo_AnimationAttachment_Child::AdvanceTime( float fStep )
{
    if ( m_pxChildAnimation )
        m_pxChildAnimation->AdvanceTime( fStep );
}

void Mireo_AnimationAttachment_Child::Place( const Mireo_Vector_3& xWorldPosition, const Mireo_Matrix_3x3& xWorldOrientation,
                                             uint32_t uPoseFlags )
{
    if ( m_pxChildAnimation )
        m_pxChildAnimation->UpdatePose( xWorldPosition, xWorldOrientation, uPoseFlags );
}

void Mireo_AnimationAttachment_Child::ReleaseContent()
{
    if ( !OwnsContent() || !m_pxChildAnimation )
        return;

    // Or it would detach, and so delete, this attachment as it dies.
    if ( m_pxParentAnimation )
        m_pxChildAnimation->m_pxParent = nullptr;
    delete std::exchange( m_pxChildAnimation, nullptr );
}

bool Mireo_AnimationAttachment_Animation::LOSTest( const Mireo_Vector_3& xWorldPosition,
                                                   const Mireo_Matrix_3x3& xWorldOrientation, const Mireo_LOS_InputData& xInput,
                                                   Mireo_LOS_OutputData& xOutput )
{
    const Mireo_Animation* pxChild = GetChildAnimation();
    return pxChild && pxChild->LOSTest( xWorldPosition, xWorldOrientation, xInput, xOutput );
}

bool Mireo_AnimationAttachment_AnimationAtBone::AttachToBone( Mireo_Animation* pxParentAnimation, const Mireo_Vector_3& xOffset,
                                                              const Mireo_Quat& xRotation, int iBone, bool bDeleteWithParent )
{
    if ( !Link( pxParentAnimation, CheckParentHasBone( pxParentAnimation, iBone ), bDeleteWithParent ) )
        return false;

    m_iBone = iBone;
    m_xOffset = xOffset;
    m_xRotation = xRotation;
    return true;
}

bool Mireo_AnimationAttachment_AnimationSkinned::AttachToSection( Mireo_Animation* pxParentAnimation, const Mireo_Quat& xRotation,
                                                                  int iOrientationBone, int iSection, bool bDeleteWithParent )
{
    const bool bPlaceExists = CheckParentHasBone( pxParentAnimation, iOrientationBone ) &&
                              MIREO_VERIFY( iSection >= 0 && iSection < std::ssize( pxParentAnimation->Skin->m_pxSections ),
                                            "Skin %s holds no section %d.", pxParentAnimation->Skin->GetName(), iSection );
    if ( !Link( pxParentAnimation, bPlaceExists, bDeleteWithParent ) )
        return false;

    m_xSection = pxParentAnimation->Skin->m_pxSections[iSection];
    m_xRotation = xRotation;
    m_iOrientationBone = iOrientationBone;
    return true;
}
