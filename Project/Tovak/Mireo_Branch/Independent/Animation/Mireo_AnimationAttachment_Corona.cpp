#include "Animation/Mireo_AnimationAttachment_Corona.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Types.h"
#include "SpecialFX/Mireo_GlowSprite_System.h"

Mireo_AnimationAttachment_Corona::Mireo_AnimationAttachment_Corona( int iCoronaHandle, bool bOwns )
    : Mireo_AnimationAttachment( bOwns ), m_iCoronaHandle( iCoronaHandle )
{
    MIREO_ASSERT( iCoronaHandle != MIREO_INVALID_HANDLE, "" );
}

void Mireo_AnimationAttachment_Corona::Place( const Mireo_Vector_3& xWorldPosition, const Mireo_Matrix_3x3& xWorldOrientation,
                                              uint32_t )
{
    if ( m_iCoronaHandle == MIREO_INVALID_HANDLE )
        return;
    if ( Mireo_GlowSprite* pxSprite = Mireo_GlowSprite_System::GetGlowSprite( m_iCoronaHandle ) )
    {
        pxSprite->SetPosition( xWorldPosition );
        pxSprite->m_xDirection = xWorldOrientation.GetColumn( 2 );
    }
}

void Mireo_AnimationAttachment_Corona::ReleaseContent()
{
    if ( OwnsContent() )
        Mireo_GlowSprite_System::Release( m_iCoronaHandle );
}

Mireo_AnimationAttachment* Mireo_AnimationAttachment_Corona::Clone() const
{
    // Released twice, the handle would be somebody else's by the second time.
    auto* pxClone = new Mireo_AnimationAttachment_Corona( *this );
    pxClone->SetFlag( FLAG_OWNS_CONTENT, false );
    return pxClone;
}
