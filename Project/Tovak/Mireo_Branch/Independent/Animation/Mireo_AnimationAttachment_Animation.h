#pragma once

// The three attachments that carry a child animation; Mireo_Animation's AttachChild functions make them. A child hangs in one
// place only, and never below itself.

#include "Animation/Mireo_AnimationAttachment.h"

// What the three share.
class Mireo_AnimationAttachment_Child : public Mireo_AnimationAttachment
{
public:
    ~Mireo_AnimationAttachment_Child() override;

    void AdvanceTime( float fStep ) override;
    void Place( const Mireo_Vector_3& xWorldPosition, const Mireo_Matrix_3x3& xWorldOrientation, uint32_t uPoseFlags ) override;
    void ReleaseContent() override;

    Mireo_Animation* GetChildAnimation() const override { return m_pxChildAnimation; }
    bool HoldsCopyOfChild() const override { return m_bOwnsCopy; }

protected:
    Mireo_AnimationAttachment_Child( Mireo_Animation* pxAnimation, bool bOwns );
    Mireo_AnimationAttachment_Child( const Mireo_AnimationAttachment_Child& xOther ); // with a copy of the child

private:
    bool CanRideOn( const Mireo_Animation& xParent ) const override;
    void OnParentChanging( Mireo_Animation* pxNewParent ) override;

    Mireo_Animation* m_pxChildAnimation;
    bool m_bOwnsCopy = false;
};

// At a marker point: a weapon in the hand, a helmet on the head. The only one of the three that rays hit.
class Mireo_AnimationAttachment_Animation final : public Mireo_AnimationAttachment_Child
{
public:
    Mireo_AnimationAttachment_Animation( Mireo_Animation* pxAnimation, bool bOwns )
        : Mireo_AnimationAttachment_Child( pxAnimation, bOwns )
    {
    }

    bool HasLOSVolume() const override { return true; }
    bool LOSTest( const Mireo_Vector_3& xWorldPosition, const Mireo_Matrix_3x3& xWorldOrientation,
                  const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) override;

private:
    Mireo_AnimationAttachment* Clone() const override { return new Mireo_AnimationAttachment_Animation( *this ); }
};

// At any place within a bone: a wound.
class Mireo_AnimationAttachment_AnimationAtBone final : public Mireo_AnimationAttachment_Child
{
public:
    Mireo_AnimationAttachment_AnimationAtBone( Mireo_Animation* pxAnimation, bool bOwns )
        : Mireo_AnimationAttachment_Child( pxAnimation, bOwns )
    {
    }

    bool AttachToBone( Mireo_Animation* pxParentAnimation, const Mireo_Vector_3& xOffset, const Mireo_Quat& xRotation, int iBone,
                       bool bDeleteWithParent ) override;

    bool IsBoneAttachment() const override { return true; }
    int GetBone() const { return m_iBone; }
    const Mireo_Vector_3& GetOffset() const { return m_xOffset; }
    const Mireo_Quat& GetRotation() const { return m_xRotation; }

private:
    Mireo_AnimationAttachment* Clone() const override { return new Mireo_AnimationAttachment_AnimationAtBone( *this ); }

    int m_iBone = 0;
    Mireo_Vector_3 m_xOffset = {};
    Mireo_Quat m_xRotation = MIREO_IDENTITY_QUAT;
};

// At a point of the surface that follows several bones. The parent's skin must hold its sections, which loaded base skins don't.
class Mireo_AnimationAttachment_AnimationSkinned final : public Mireo_AnimationAttachment_Child
{
public:
    Mireo_AnimationAttachment_AnimationSkinned( Mireo_Animation* pxAnimation, bool bOwns )
        : Mireo_AnimationAttachment_Child( pxAnimation, bOwns )
    {
    }

    bool AttachToSection( Mireo_Animation* pxParentAnimation, const Mireo_Quat& xRotation, int iOrientationBone, int iSection,
                          bool bDeleteWithParent );

    bool IsSkinnedAttachment() const override { return true; }
    const Mireo_HierarchySection& GetSection() const { return m_xSection; }
    int GetOrientationBone() const { return m_iOrientationBone; }
    const Mireo_Quat& GetRotation() const { return m_xRotation; } // within that bone

private:
    Mireo_AnimationAttachment* Clone() const override { return new Mireo_AnimationAttachment_AnimationSkinned( *this ); }

    Mireo_HierarchySection m_xSection;
    Mireo_Quat m_xRotation = MIREO_IDENTITY_QUAT;
    int m_iOrientationBone = 0;
};
