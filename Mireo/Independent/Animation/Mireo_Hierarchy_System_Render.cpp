// Which cameras see an object, and its way to the game's render hooks.

#include "Animation/Mireo_Hierarchy_System.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_HierarchyAnim.h"
#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Rendering/Mireo_Module_System.h"
#include "Rendering/Mireo_SortedRender.h"

#include <utility>

namespace
{
Mireo_Vector_3 s_xObjectPosition = {};
Mireo_Matrix_3x3 s_xObjectOrientation = MIREO_IDENTITY_3X3;

struct BoundingSphere
{
    Mireo_Vector_3 m_xCentre;
    float m_fRadius;
};

// False when there is nothing to pose or draw.
bool MakeCurrent( const Mireo_Hierarchy* pxSkin, int iTweenHandle, const Mireo_Vector_3& xPosition,
                  const Mireo_Matrix_3x3& xOrientation )
{
    Mireo_Hierarchy_System::s_pxSkin = pxSkin;
    Mireo_Hierarchy_System::s_pxTweenStorage = Mireo_Hierarchy_System::GetTweenStorage( iTweenHandle );
    s_xObjectPosition = xPosition;
    s_xObjectOrientation = xOrientation;
    return MIREO_VERIFY( pxSkin, "s_pxSkin" ) &&
           MIREO_VERIFY( Mireo_Hierarchy_System::s_pxTweenStorage, "MIREO_INVALID_HANDLE != iTweenHandle" );
}

// Of the current object, in the world; its root must be posed.
BoundingSphere GetBoundingSphere( const Mireo_HierarchyAnim& xPrimary )
{
    if ( xPrimary.m_pxBoundingBox )
        return { s_xObjectOrientation * xPrimary.m_pxBoundingBox->GetCentre() + s_xObjectPosition, xPrimary.m_fRadius };

    const Mireo_Hierarchy& xSkin = *Mireo_Hierarchy_System::s_pxSkin;
    const Mireo_Vector_3 xRootShift =
        Mireo_Hierarchy_System::s_pxTweenStorage->m_pxPose[0].m_xPosition - xSkin.BoneRestPosition[0];
    return { s_xObjectOrientation * ( xSkin.m_xBoundingBox.GetCentre() + xRootShift ) + s_xObjectPosition, xSkin.m_fRadius };
}

bool IsSeenByCurrentCamera( Mireo_Animation& xAnimation, const BoundingSphere& xSphere, uint32_t uPoseFlags )
{
    const Mireo_CameraRecord& xCamera = Mireo_Camera::GetCurrentCamera();
    if ( !xCamera.m_bActive || xCamera.m_uViewingEntity == static_cast<uint32_t>( xAnimation.m_iOwnerId ) )
        return false;
    if ( !( uPoseFlags & MIREO_POSE_NO_FRUSTUM_TEST ) &&
         !Mireo_Module_System::IsSphereInCameraFrustum( xSphere.m_xCentre, xSphere.m_fRadius ) )
        return false;
    return ( uPoseFlags & MIREO_POSE_NO_MODULE_TEST ) || xAnimation.IsInVisibleModule( s_xObjectPosition, s_xObjectOrientation );
}

bool CheckCurrentBone( int iBoneIdx )
{
    const Mireo_Hierarchy* pxSkin = Mireo_Hierarchy_System::s_pxSkin;
    return MIREO_VERIFY( pxSkin && pxSkin->HasBone( iBoneIdx ), "0 <= iBoneIdx && iBoneIdx < s_pxSkin->NumberOfBones" );
}
}

const Mireo_Vector_3* const Mireo_Hierarchy_System::s_pxObjectPosition = &s_xObjectPosition;
const Mireo_Matrix_3x3* const Mireo_Hierarchy_System::s_pxObjectOrientation = &s_xObjectOrientation;

void Mireo_Hierarchy_System::PoseAndRender( Mireo_Animation& xAnimation, const Mireo_Vector_3& xPosition,
                                            const Mireo_Matrix_3x3& xOrientation, int iTweenHandle, uint32_t uPoseFlags )
{
    s_pxSkin = xAnimation.Skin;
    const Mireo_HierarchyAnim* pxPrimary = xAnimation.m_xPrimary.m_pxAnimation;
    if ( !s_pxSkin || s_pxSkin->NumberOfBones == 0 || !pxPrimary ||
         !MakeCurrent( s_pxSkin, iTweenHandle, xPosition, xOrientation ) )
        return;
    MIREO_ASSERT( s_pxSkin->HasSectionBoxes(), "s_pxSkin->m_pxSectionBoundingBoxData" );

    // What a ragdoll left behind is no pose to put a new root under.
    if ( std::exchange( s_pxTweenStorage->m_bWorldSpace, false ) )
        s_pxTweenStorage->m_bPoseValid = false;

    PoseBones( xAnimation, 0, 0 );
    if ( s_bForceVisible )
        uPoseFlags |= MIREO_POSE_NO_MODULE_TEST | MIREO_POSE_NO_FRUSTUM_TEST;
    const BoundingSphere xSphere = GetBoundingSphere( *pxPrimary );
    const uint32_t uCameraMask =
        Mireo_Camera::FindMask( [&] { return IsSeenByCurrentCamera( xAnimation, xSphere, uPoseFlags ); } );
    if ( uCameraMask == 0 && !( uPoseFlags & MIREO_POSE_ALWAYS ) )
        return;

    if ( s_pxSkin->NumberOfBones > 1 )
        PoseBones( xAnimation, 1, s_pxSkin->NumberOfBones - 1 );
    const int iFrame = Mireo_Timers::GetFrameCounter();
    xAnimation.m_iLastPoseFrame = iFrame;
    s_pxTweenStorage->m_bPoseValid = true;

    // Counted apart from the pose: one that was only for a hit test must not keep the object from being drawn later on.
    if ( uCameraMask == 0 || ( uPoseFlags & MIREO_POSE_NO_RENDER ) || xAnimation.m_iLastRenderFrame == iFrame )
        return;
    xAnimation.m_iLastRenderFrame = iFrame;
    RenderPosedSkin( &xAnimation, xPosition, xOrientation, uCameraMask, uPoseFlags, xSphere.m_xCentre, xSphere.m_fRadius, false );
}

void Mireo_Hierarchy_System::RenderPosedSkin( Mireo_Animation* pxAnimation, const Mireo_Vector_3& xPosition,
                                              const Mireo_Matrix_3x3& xOrientation, uint32_t uCameraMask, uint32_t uPoseFlags,
                                              const Mireo_Vector_3& xCentre, float fRadius, bool bSetUp )
{
    if ( !MIREO_VERIFY( pxAnimation, "" ) )
        return;
    if ( bSetUp && !MakeCurrent( pxAnimation->Skin, pxAnimation->TweenHandle, xPosition, xOrientation ) )
        return;

    if ( Mireo_SortedRender::IsActive() )
        return Mireo_SortedRender::AddAnimatedSkin( pxAnimation, xPosition, xOrientation, uCameraMask, uPoseFlags, xCentre,
                                                    fRadius );

    BuildModelSpaceBones();
    if ( Mireo_HierarchyRenderHook* pfnRender = s_pxSkin->IsSkinned() ? s_pfnRenderSkinnedHierarchy : s_pfnRenderRigidHierarchy )
        pfnRender( pxAnimation, uCameraMask, uPoseFlags, xCentre, fRadius );
}

bool Mireo_Hierarchy_System::IsTilted( const Mireo_Matrix_3x3& xOrientation )
{
    constexpr float MIN_SINE_OF_PITCH = 0.001f;
    return std::abs( xOrientation.m[1][2] ) >= MIN_SINE_OF_PITCH;
}

void Mireo_Hierarchy_System::BuildModelSpaceBones()
{
    s_pxTweenStorage->GetBoneMatrices( *s_pxSkin, {}, MIREO_IDENTITY_3X3, s_axBonePosition, s_axBoneMatrix );
    s_bBonesInWorldSpace = s_pxTweenStorage->m_bWorldSpace;
}

Mireo_Matrix_3x3 Mireo_Hierarchy_System::GetBoneMatrix( int iBoneIdx )
{
    if ( !CheckCurrentBone( iBoneIdx ) )
        return s_xObjectOrientation;
    return s_bBonesInWorldSpace ? s_axBoneMatrix[iBoneIdx] : s_xObjectOrientation * s_axBoneMatrix[iBoneIdx];
}

Mireo_Vector_3 Mireo_Hierarchy_System::GetBonePosition( int iBoneIdx )
{
    if ( !CheckCurrentBone( iBoneIdx ) )
        return s_xObjectPosition;
    return s_bBonesInWorldSpace ? s_axBonePosition[iBoneIdx]
                                : s_xObjectOrientation * s_axBonePosition[iBoneIdx] + s_xObjectPosition;
}
