#include "Animation/Mireo_TweenStorage.h"

#include "Core/Mireo_Assert.h"

void Mireo_TweenStorage::Copy( const Mireo_TweenStorage& xSource )
{
    MIREO_ASSERT( m_iNumberOfBones == xSource.m_iNumberOfBones, "m_iNumberOfBones == pxTween->m_iNumberOfBones" );
    const int iNumberOfBones = m_iNumberOfBones;
    *this = xSource;
    m_iNumberOfBones = iNumberOfBones;
}

Mireo_BonePose Mireo_TweenStorage::GetModelSpaceBone( const Mireo_Hierarchy& xSkin, int iBone ) const
{
    Mireo_BonePose xBone;
    for ( ; iBone != MIREO_BONE_NONE; iBone = GetPoseParent( xSkin, iBone ) )
        xBone = m_pxPose[iBone] * xBone;
    return xBone;
}

void Mireo_TweenStorage::GetModelSpaceBones( const Mireo_Hierarchy& xSkin, std::span<Mireo_BonePose> axBones ) const
{
    for ( int iBone = 0; iBone < xSkin.NumberOfBones; ++iBone )
    {
        const int iParent = GetPoseParent( xSkin, iBone );
        axBones[iBone] = iParent == MIREO_BONE_NONE ? m_pxPose[iBone] : axBones[iParent] * m_pxPose[iBone];
    }
}

void Mireo_TweenStorage::GetBoneMatrices( const Mireo_Hierarchy& xSkin, const Mireo_Vector_3& xPosition,
                                          const Mireo_Matrix_3x3& xOrientation, std::span<Mireo_Vector_3> axPositions,
                                          std::span<Mireo_Matrix_3x3> axMatrices ) const
{
    for ( int iBone = 0; iBone < xSkin.NumberOfBones; ++iBone )
    {
        const int iParent = GetPoseParent( xSkin, iBone );
        const Mireo_Matrix_3x3& xParent = iParent == MIREO_BONE_NONE ? xOrientation : axMatrices[iParent];
        const Mireo_Vector_3& xOrigin = iParent == MIREO_BONE_NONE ? xPosition : axPositions[iParent];
        axPositions[iBone] = xParent * m_pxPose[iBone].m_xPosition + xOrigin;
        axMatrices[iBone] = xParent * m_pxPose[iBone].m_xRotation.ToMatrix();
    }
}
