#pragma once

// Something that rides on a Mireo_Animation, its parent, which keeps a list of them. After each pose the parent works out where
// they are and places them; it advances them with its own time, asks them in its ray test, and clones them when it is copied.
//
// Two things can be handed over. The attachment itself (bDeleteWithParent, for one made with new): it is deleted when it is
// detached, and also when attaching fails. And its content (bOwns, in the constructors): that is released if the parent dies
// while it is attached. Attaching one that is attached already is reported and changes nothing.

#include "Animation/Mireo_Hierarchy.h"

class Mireo_Animation;
struct Mireo_LOS_InputData;
struct Mireo_LOS_OutputData;

class Mireo_AnimationAttachment
{
public:
    static constexpr int NEVER_PLACED = -2; // differs from the pose frame of a parent that was never posed

    enum Flag : uint32_t
    {
        FLAG_DELETE_WHEN_DETACHED = 1,
        FLAG_OWNS_CONTENT = 2
    };

    virtual ~Mireo_AnimationAttachment();
    Mireo_AnimationAttachment& operator=( const Mireo_AnimationAttachment& ) = delete;

    void SetType( int iType ) { m_iAttachmentType = iType; }

    // False when the parent's skin has no such marker point.
    bool AttachToMarker( Mireo_Animation* pxParentAnimation, uint32_t uMarkerHash, bool bDeleteWithParent );
    bool AttachToMarkerByName( Mireo_Animation* pxParentAnimation, const char* pszMarkerName, bool bDeleteWithParent );

    // Only for the kind that sits within a bone; for the others it fails.
    virtual bool AttachToBone( Mireo_Animation* pxParentAnimation, const Mireo_Vector_3& xOffset, const Mireo_Quat& xRotation,
                               int iBone, bool bDeleteWithParent );

    void Detach();

    // ---- For the parent ----

    virtual void AdvanceTime( float /*fStep*/ ) {}
    virtual void Place( const Mireo_Vector_3& /*xWorldPosition*/, const Mireo_Matrix_3x3& /*xWorldOrientation*/,
                        uint32_t /*uPoseFlags*/ )
    {
    }
    virtual void ReleaseContent() {}

    virtual bool HasLOSVolume() const { return false; }
    virtual bool LOSTest( const Mireo_Vector_3& /*xWorldPosition*/, const Mireo_Matrix_3x3& /*xWorldOrientation*/,
                          const Mireo_LOS_InputData&, Mireo_LOS_OutputData& )
    {
        return false;
    }

    // Copies of this one and all behind it, in the same order, for the new parent to put in its list. It owns them.
    Mireo_AnimationAttachment* CloneChain( Mireo_Animation* pxNewParent ) const;

    // ---- Questions ----

    virtual bool IsBoneAttachment() const { return false; }
    virtual bool IsSkinnedAttachment() const { return false; }
    virtual Mireo_Animation* GetChildAnimation() const { return nullptr; }
    virtual bool HoldsCopyOfChild() const { return false; } // which dies with it

    // In the parent's model space; false while the parent has no pose. Answers that aren't wanted may be null.
    bool GetLocalTransform( Mireo_Vector_3* pxPosition, Mireo_Matrix_3x3* pxOrientation );

    Mireo_Animation* m_pxParentAnimation = nullptr;
    Mireo_AnimationAttachment* m_pxNextAttachment = nullptr;
    int m_iMarkerPointIndex = -1; // in the parent's skin
    int m_iAttachmentType = 0;    // the game's

    // Written by the parent, with the frame of the pose that they belong to.
    Mireo_Vector_3 m_xLocalPosition = {};
    Mireo_Quat m_xLocalRotation = MIREO_IDENTITY_QUAT;
    int m_iPlacementFrame = NEVER_PLACED;

    uint32_t m_uAttachmentFlags = 0;

protected:
    explicit Mireo_AnimationAttachment( bool bOwnsContent = false );
    Mireo_AnimationAttachment( const Mireo_AnimationAttachment& xOther ); // not attached

    bool OwnsContent() const { return m_uAttachmentFlags & FLAG_OWNS_CONTENT; }
    void SetFlag( Flag eFlag, bool bSet )
    {
        m_uAttachmentFlags = bSet ? m_uAttachmentFlags | eFlag : m_uAttachmentFlags & ~eFlag;
    }

    // The last step of every attach. bPlaceExists: the parent has the marker, bone or section. After false, "this" may be gone.
    bool Link( Mireo_Animation* pxParentAnimation, bool bPlaceExists, bool bDeleteWithParent );

private:
    virtual Mireo_AnimationAttachment* Clone() const = 0;
    virtual bool CanRideOn( const Mireo_Animation& /*xParent*/ ) const { return true; }
    virtual void OnParentChanging( Mireo_Animation* /*pxNewParent*/ ) {}

    void Unlink();
};
