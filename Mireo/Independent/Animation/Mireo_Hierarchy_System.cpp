// The pool of poses, and the layering of an object's slots into its pose.

#include "Animation/Mireo_Hierarchy_System.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_HierarchyAnim.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Mempool.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr int TWEEN_STORAGE_BLOCK_SIZE = 16;

// Root and pelvis carry the whole body: a slot of less than full weight starts above them.
constexpr int FIRST_BLENDED_BONE = 2;

// How much of the spine's turn each bone from MESHBONE_TURRET up takes.
constexpr float SPINE_TURN_SHARES[] = { 0.1f, 0.3f, 0.6f };

constexpr int MESHBONE_RIGHT_FOOT = MESHBONE_RIGHT_THIGH + 2;

std::unique_ptr<Mireo_Mempool<Mireo_TweenStorage>> s_pxTweenStoragePool;

Mireo_TweenStorage* GetExistingTweenStorage( int iHandle )
{
    Mireo_TweenStorage* pxTween = Mireo_Hierarchy_System::GetTweenStorage( iHandle );
    MIREO_ASSERT( pxTween, "Failed to find tween pointer for handle" );
    return pxTween;
}

// Of one unit vector to another that isn't its opposite.
Mireo_Quat TurnBetween( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo )
{
    const Mireo_Vector_3 xAxis = Mireo_Vector_3::CrossProduct( xFrom, xTo );
    Mireo_Quat xTurn = { xAxis.x, xAxis.y, xAxis.z, 1 + Mireo_Vector_3::DotProduct( xFrom, xTo ) };
    xTurn.Normalise();
    return xTurn;
}

// From the hip to the knee, once the foot is so far from the hip in that direction. The knee bends to the side to which it did.
Mireo_Vector_3 FindKnee( const Mireo_Vector_3& xOldThigh, const Mireo_Vector_3& xOldShin, const Mireo_Vector_3& xToFoot,
                         float fReach )
{
    const float fThigh = xOldThigh.Magnitude(), fShin = xOldShin.Magnitude();
    const float fAlong = ( fReach * fReach + fThigh * fThigh - fShin * fShin ) / ( 2 * fReach );
    const Mireo_Vector_3 xTurned = TurnBetween( ( xOldThigh + xOldShin ).Normalised(), xToFoot ).RotateVector( xOldThigh );
    const Mireo_Vector_3 xOut = ( xTurned - xToFoot * Mireo_Vector_3::DotProduct( xTurned, xToFoot ) ).Normalised();
    return xToFoot * fAlong + xOut * std::sqrt( std::max( fThigh * fThigh - fAlong * fAlong, 0.0f ) );
}

// Turns a bone about the model's axes, given its parent's rotation in model space.
void TurnAboutModelAxes( Mireo_Quat& xBone, const Mireo_Quat& xParent, const Mireo_Vector_3& xAngles )
{
    const Mireo_Quat xModelToBone = ( xParent * xBone ).Conjugate();
    xBone = xBone * Mireo_Quat::FromAxisAngle( xAngles.y, xModelToBone.RotateVector( { 0, 1, 0 } ) ) *
            Mireo_Quat::FromAxisAngle( xAngles.x, xModelToBone.RotateVector( { 1, 0, 0 } ) );
}
}

void Mireo_Hierarchy_System::Initialise()
{
    s_pxTweenStoragePool = std::make_unique<Mireo_Mempool<Mireo_TweenStorage>>( TWEEN_STORAGE_BLOCK_SIZE );
}

void Mireo_Hierarchy_System::Shutdown()
{
    Reset( false );
    s_pxTweenStoragePool.reset();
}

void Mireo_Hierarchy_System::Reset( bool bFreeTweenStorage )
{
    s_pxSkin = nullptr;
    s_pxTweenStorage = nullptr;
    if ( bFreeTweenStorage && s_pxTweenStoragePool )
        s_pxTweenStoragePool->Clear();
}

int Mireo_Hierarchy_System::AllocateTweenStorage( int iNumberOfBones )
{
    const int iHandle = s_pxTweenStoragePool ? s_pxTweenStoragePool->Allocate() : MIREO_INVALID_HANDLE;
    if ( MIREO_VERIFY( iHandle != MIREO_INVALID_HANDLE, "Failed to allocate tween handle. Crash imminent" ) )
    {
        Mireo_TweenStorage& xTween = *GetTweenStorage( iHandle );
        xTween = {};
        xTween.m_iNumberOfBones = iNumberOfBones;
    }
    return iHandle;
}

void Mireo_Hierarchy_System::ReleaseTweenStorage( int iHandle )
{
    if ( iHandle == MIREO_INVALID_HANDLE )
        return;
    const Mireo_TweenStorage* pxTween = GetExistingTweenStorage( iHandle );
    if ( !pxTween )
        return;

    if ( s_pxTweenStorage == pxTween )
        s_pxTweenStorage = nullptr;
    s_pxTweenStoragePool->Free( iHandle );
}

Mireo_TweenStorage* Mireo_Hierarchy_System::GetTweenStorage( int iHandle )
{
    return s_pxTweenStoragePool && s_pxTweenStoragePool->IsInUse( iHandle ) ? s_pxTweenStoragePool->Get( iHandle ) : nullptr;
}

Mireo_TweenStorage* Mireo_Hierarchy_System::SaveTweenPose( int iHandle )
{
    Mireo_TweenStorage* pxTween = GetExistingTweenStorage( iHandle );
    if ( !pxTween )
        return nullptr;

    std::copy_n( pxTween->m_pxPose, pxTween->m_iNumberOfBones, pxTween->m_pxTweenPose );
    if ( pxTween->m_bPoseIsTurned )
    {
        for ( int iBone = MESHBONE_TURRET; iBone < pxTween->m_iNumberOfBones; ++iBone )
            pxTween->m_pxTweenPose[iBone].m_xRotation = pxTween->m_axUnturnedRotations[iBone];
    }
    pxTween->m_pxTweenPose[0].m_xRotation =
        Mireo_Quat::MultiplyConjugate( pxTween->m_pxTweenPose[0].m_xRotation, pxTween->m_xAddedToRoot );
    pxTween->m_bHasTweenPose = pxTween->m_bPoseValid && !pxTween->m_bWorldSpace;
    pxTween->m_fWorldRootProgress.reset();
    return pxTween;
}

void Mireo_Hierarchy_System::PoseBones( const Mireo_Animation& xAnimation, int iFirstBone, int iLastBone )
{
    if ( !MIREO_VERIFY( iFirstBone >= 0, "iFirstBone>=0" ) ||
         !MIREO_VERIFY( iLastBone < xAnimation.Skin->NumberOfBones, "iLastBone<pxAnimation->Skin->NumberOfBones" ) )
        return;

    for ( int iBone = iFirstBone; iBone <= iLastBone; ++iBone )
        s_pxTweenStorage->m_pxPose[iBone] = xAnimation.Skin->BoneRestPose[iBone];
    if ( iLastBone >= MESHBONE_TURRET )
        s_pxTweenStorage->m_bPoseIsTurned = false;
    if ( iFirstBone == 0 )
        s_pxTweenStorage->m_xAddedToRoot = MIREO_IDENTITY_QUAT;

    xAnimation.ForEachUsedSlot( [&]( const Mireo_AnimationStatus& xStatus ) { EvaluateSlot( xStatus, iFirstBone, iLastBone ); } );

    if ( xAnimation.IsPosable() )
        ApplyPosableAngles( xAnimation, iFirstBone, iLastBone );
}

void Mireo_Hierarchy_System::EvaluateSlot( const Mireo_AnimationStatus& xStatus, int iFirstBone, int iLastBone )
{
    const Mireo_HierarchyAnim& xRecord = *xStatus.m_pxAnimation;
    MIREO_ASSERT( s_pxTweenStorage->m_iNumberOfBones >= s_pxSkin->NumberOfBones, "number of bones doesn't match" );
    const bool bSameSkeleton =
        MIREO_VERIFY( s_pxSkin->NumberOfBones == xRecord.NumberOfBones,
                      "number of bones (%d) in skin %s doesn't match number of bones (%d) in anim %s.", s_pxSkin->NumberOfBones,
                      s_pxSkin->GetName(), xRecord.NumberOfBones, xRecord.GetName() );
    if ( !xRecord.HasCompressedKeyFrames() )
        return;

    if ( xStatus.m_fWeight != 1 )
        iFirstBone = std::max( iFirstBone, FIRST_BLENDED_BONE );
    iLastBone = std::min( { iLastBone, s_pxTweenStorage->m_iNumberOfBones - 1, xRecord.NumberOfBones - 1 } );

    // The primary tweens from the saved pose, a secondary by its weight.
    const bool bFromTweenPose = xStatus.IsTweening() && xStatus.m_uPrimary;
    const float fWeight = xStatus.m_fWeight * ( xStatus.IsTweening() && !xStatus.m_uPrimary ? xStatus.m_fTweenProgress : 1 );

    for ( int iBone = iFirstBone; iBone <= iLastBone; ++iBone )
    {
        if ( xRecord.m_pxCompressedBoneAnims[iBone].m_uNumberOfKeyFrames == 0 )
            continue;

        const Mireo_BonePose xLayer = bFromTweenPose ? EvaluateBoneFromTweenPose( xStatus, iBone, bSameSkeleton )
                                                     : EvaluateBone( xStatus, iBone, bSameSkeleton );
        Mireo_BonePose& xPose = s_pxTweenStorage->m_pxPose[iBone];
        if ( xRecord.m_bAdditive )
        {
            xPose = { xPose.m_xPosition + xLayer.m_xPosition, xPose.m_xRotation * xLayer.m_xRotation };
            if ( iBone == 0 )
                s_pxTweenStorage->m_xAddedToRoot = s_pxTweenStorage->m_xAddedToRoot * xLayer.m_xRotation;
        }
        else
            xPose = fWeight == 1 ? xLayer : Mireo_BonePose::Blend( xPose, xLayer, fWeight );
    }
}

void Mireo_Hierarchy_System::ApplyPosableAngles( const Mireo_Animation& xAnimation, int iFirstBone, int iLastBone )
{
    if ( iFirstBone == 0 )
    {
        MIREO_ASSERT( iLastBone == 0, "changed behaviour" );
        return;
    }
    if ( !xAnimation.IsPosable() ||
         !MIREO_VERIFY( iFirstBone <= MESHBONE_TURRET && iLastBone >= MESHBONE_HEAD,
                        "unexpected number of bones in posable animation" ) ||
         !MIREO_VERIFY( s_pxTweenStorage, "ERROR - No valid tween storage!" ) )
        return;

    for ( int iBone = 0; iBone <= iLastBone; ++iBone )
        s_pxTweenStorage->m_axUnturnedRotations[iBone] = s_pxTweenStorage->m_pxPose[iBone].m_xRotation;

    const auto& xTracked = static_cast<const Mireo_TrackedAnimation&>( xAnimation );
    Mireo_Quat xParent = MIREO_IDENTITY_QUAT;
    for ( int iBone = 0; iBone <= MESHBONE_HEAD; ++iBone )
    {
        Mireo_Quat& xBone = s_pxTweenStorage->m_pxPose[iBone].m_xRotation;
        const int iSpineBone = iBone - MESHBONE_TURRET;
        if ( iSpineBone >= 0 && iSpineBone < std::ssize( SPINE_TURN_SHARES ) )
            TurnAboutModelAxes( xBone, xParent, xTracked.m_xSpineAngles * SPINE_TURN_SHARES[iSpineBone] );
        else if ( iBone == MESHBONE_HEAD )
            TurnAboutModelAxes( xBone, xParent, xTracked.m_xHeadAngles );
        xParent = xParent * xBone;
    }
    if ( xTracked.m_xGround != Mireo_Vector_3{} && iLastBone >= MESHBONE_RIGHT_FOOT )
        PlantFeet( xTracked.m_xGround );
    s_pxTweenStorage->m_bPoseIsTurned = true;
}

// Each foot goes up or down with the ground under it and turns along it, and the knee bends or stretches as that needs.
void Mireo_Hierarchy_System::PlantFeet( const Mireo_Vector_3& xGround )
{
    constexpr Mireo_Vector_3 UP = { 0, -1, 0 };
    constexpr float MOST_STEP = 0.3f;      // metres: a body may be far from its origin, as on its way to a seat
    constexpr float UNDER_HIP = 0.2f;      // metres: nearer to it no foot comes from below, or he would sit in his own heel
    constexpr float LOWEST_KNEE = 0.06f;   // metres above the ground
    constexpr float FULL_STRETCH = 0.998f; // of a leg
    const auto fnGetFall = [&]( const Mireo_Vector_3& xAt ) { return xGround.x * xAt.x + xGround.y + xGround.z * xAt.z; };
    const auto fnTurn = []( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, const Mireo_BonePose& xBone ) {
        return TurnBetween( xFrom.Normalised(), xTo.Normalised() ) * xBone.m_xRotation;
    };
    for ( const int iThigh : { MESHBONE_LEFT_THIGH, MESHBONE_RIGHT_THIGH } )
    {
        Mireo_BonePose* const axLeg = &s_pxTweenStorage->m_pxPose[iThigh];
        const Mireo_Quat xPelvis = s_pxTweenStorage->GetModelSpaceBone( *s_pxSkin, s_pxSkin->ParentBone[iThigh] ).m_xRotation;
        const Mireo_BonePose xThigh = s_pxTweenStorage->GetModelSpaceBone( *s_pxSkin, iThigh );
        const Mireo_BonePose xShin = xThigh * axLeg[1], xFoot = xShin * axLeg[2];

        const Mireo_Vector_3 xOldThigh = xShin.m_xPosition - xThigh.m_xPosition, xOldShin = xFoot.m_xPosition - xShin.m_xPosition;
        const Mireo_Vector_3 xOldReach = xOldThigh + xOldShin;
        const float fLeastDrop = UNDER_HIP - xOldReach.Horizontal().Magnitude();
        const float fHighest = std::clamp( fLeastDrop - xOldReach.y, -MOST_STEP, 0.0f );
        const float fStep = std::clamp( fnGetFall( xFoot.m_xPosition ), fHighest, MOST_STEP );
        Mireo_Vector_3 xToFoot = xOldReach - UP * fStep;
        const float fReach = std::min( xToFoot.Normalise(), ( xOldThigh.Magnitude() + xOldShin.Magnitude() ) * FULL_STRETCH );

        Mireo_Vector_3 xToKnee = FindKnee( xOldThigh, xOldShin, xToFoot, fReach );
        const Mireo_Vector_3 xKnee = xThigh.m_xPosition + xToKnee;
        xToKnee.y += std::min( fnGetFall( xKnee ) - LOWEST_KNEE - xKnee.y, 0.0f );

        const Mireo_Quat xNewThigh = fnTurn( xOldThigh, xToKnee, xThigh );
        const Mireo_Quat xNewShin = fnTurn( xOldShin, xToFoot * fReach - xToKnee, xShin );
        axLeg[0].m_xRotation = xPelvis.Conjugate() * xNewThigh;
        axLeg[1].m_xRotation = xNewThigh.Conjugate() * xNewShin;
        axLeg[2].m_xRotation = xNewShin.Conjugate() * fnTurn( UP, UP + Mireo_Vector_3{ xGround.x, 0, xGround.z }, xFoot );
    }
}
