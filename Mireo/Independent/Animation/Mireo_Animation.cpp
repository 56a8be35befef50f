// The life of an animated object, and its frame.

#include "Animation/Mireo_Animation.h"

#include "Animation/Mireo_AnimationAttachment.h"
#include "Animation/Mireo_Animation_System.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_Timers.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace
{

int s_iNextModuleTestStagger = 0;

// True for the first call in each frame.
bool IsFirstInFrame( int& iLastFrame )
{
    // Asking also marks the frame as used, so a caller must put this last among its conditions.
    const int iFrame = Mireo_Timers::GetFrameCounter();
    return std::exchange( iLastFrame, iFrame ) != iFrame;
}

float WrapPhase( float fPhase )
{
    // Takes 2.3 to 0.3, while exactly 1 stays 1. For -0.3 the line below truncates -1.3 to -1 and
    // gives 0.7.
    if ( fPhase > 1 )
        return fPhase - std::trunc( fPhase );
    return fPhase < 0 ? fPhase - std::trunc( fPhase - 1 ) : fPhase;
}
}

Mireo_Animation::Mireo_Animation( uint32_t uSkinHash ) : Mireo_Animation( uSkinHash, nullptr ) {}

Mireo_Animation::Mireo_Animation( const char* szSkinName ) : Mireo_Animation( Mireo_CalculateHashID( szSkinName ), szSkinName ) {}

// Starting from the other's skin gives the copy pose storage of its own, into which CopyFrom then
// copies the pose. Secondary animations are left out; children are cloned.
Mireo_Animation::Mireo_Animation( const Mireo_Animation& xOther ) : Mireo_Animation( xOther.Skin ? xOther.Skin->m_uNameHash : 0 )
{
    CopyFrom( xOther, false, false, true );
}

// Puts the object at the front of the list of living ones, which ClearAll walks; the initialiser
// has to read the old head before the body replaces it.
Mireo_Animation::Mireo_Animation( uint32_t uSkinHash, const char* szSkinName )
    : m_iModuleTestStagger( s_iNextModuleTestStagger ), m_pxNextLiving( s_pxFirstLiving )
{
    // Objects made one after another get successive numbers, which start again from 0 at
    // MODULE_TEST_INTERVAL.
    s_iNextModuleTestStagger = ( s_iNextModuleTestStagger + 1 ) % MODULE_TEST_INTERVAL;

    if ( m_pxNextLiving )
        m_pxNextLiving->m_pxPreviousLiving = this;
    s_pxFirstLiving = this;

    ChangeSkin( uSkinHash, szSkinName );
    MIREO_ASSERT( Skin, "Mireo_Animation::Initialise() called with no skin." );
}

Mireo_Animation::~Mireo_Animation()
{
    // Leaves the parent first, while this object is still whole, so that the parent keeps no
    // pointer to it.
    if ( m_pxParent )
        m_pxParent->DetachChildAnimation( this );
    Mireo_Hierarchy_System::ReleaseTweenStorage( TweenHandle );
    DestroyAttachments();

    ( m_pxPreviousLiving ? m_pxPreviousLiving->m_pxNextLiving : s_pxFirstLiving ) = m_pxNextLiving;
    if ( m_pxNextLiving )
        m_pxNextLiving->m_pxPreviousLiving = m_pxPreviousLiving;
}

void Mireo_Animation::DestroyAttachments()
{
    // The loop relies on Detach to move m_pxAttachments on to the next one.
    while ( m_pxAttachments )
    {
        m_pxAttachments->ReleaseContent();
        m_pxAttachments->Detach();
    }
}

void Mireo_Animation::CopyFrom( const Mireo_Animation& xOther, bool bSetSkin, bool bCopySecondaries, bool bCopyChildren )
{
    if ( &xOther == this )
        return;

    if ( bSetSkin && Skin != xOther.Skin )
        SetSkin( xOther.Skin ? xOther.Skin->m_uNameHash : 0 );
    MIREO_ASSERT( !Skin || !xOther.Skin || Skin->NumberOfBones == xOther.Skin->NumberOfBones,
                  "Skin->NumberOfBones == pxSrcAnim->Skin->NumberOfBones" );

    // With the frame marks copied, a copy of something already advanced in this frame isn't
    // advanced a second time.
    m_iLastAdvanceFrame = xOther.m_iLastAdvanceFrame;
    m_iLastPoseFrame = xOther.m_iLastPoseFrame;
    m_iLastRenderFrame = xOther.m_iLastRenderFrame;
    m_iLastSoundFrame = xOther.m_iLastSoundFrame;
    m_xPrimary = xOther.m_xPrimary;
    m_fAlpha = xOther.m_fAlpha;
    m_iMaterialOverride = xOther.m_iMaterialOverride;
    std::ranges::copy( xOther.m_afPhase, m_afPhase );
    std::ranges::copy( xOther.m_afPhaseRate, m_afPhaseRate );
    // The position comes from the other object, but whether to test the ground remains this one's
    // own choice.
    SetGroundTest( xOther.m_xLastPosition, m_bGroundTest );
    m_xOrientationQuat = xOther.m_xOrientationQuat;

    Mireo_TweenStorage* pxPose = Mireo_Hierarchy_System::GetTweenStorage( TweenHandle );
    const Mireo_TweenStorage* pxOtherPose = Mireo_Hierarchy_System::GetTweenStorage( xOther.TweenHandle );
    if ( pxPose && pxOtherPose )
        pxPose->Copy( *pxOtherPose );

    if ( bCopySecondaries )
        CopySecondariesFrom( xOther );

    if ( bCopyChildren && xOther.m_pxAttachments )
    {
        // Clone first: the other object may be one of the children that go.
        Mireo_AnimationAttachment* pxClones = xOther.m_pxAttachments->CloneChain( this );
        DestroyAttachments();
        m_pxAttachments = pxClones;
    }
}

void Mireo_Animation::CopySecondariesFrom( const Mireo_Animation& xOther )
{
    std::ranges::copy( xOther.m_pxSecondary, m_pxSecondary );

    // Takes the handles until none is left, then gives back those with empty slots, whatever was
    // taken before. If the other uses slots 0 and 3, those two stay taken and match the statuses
    // just copied.
    for ( int iTaken; m_xHandleList.AllocateHandle( iTaken ); )
    {
    }
    for ( int iHandle = 0; iHandle < MIREO_MAX_SECONDARY_ANIMS; ++iHandle )
    {
        if ( !m_pxSecondary[iHandle].m_pxAnimation )
            m_xHandleList.ReleaseHandle( iHandle );
    }
}

void Mireo_Animation::SetSkin( uint32_t uSkinHash )
{
    ChangeSkin( uSkinHash, nullptr );
}

void Mireo_Animation::SetSkinByName( const char* szSkinName )
{
    ChangeSkin( Mireo_CalculateHashID( szSkinName ), szSkinName );
}

void Mireo_Animation::ChangeSkin( uint32_t uSkinHash, const char* szSkinName )
{
    Skin = uSkinHash != 0 ? Mireo_Animation_System::FindSkinByHash( uSkinHash ) : nullptr;
    // A place worked out from the old skin's bones must not count as current for the new one.
    for ( Mireo_AnimationAttachment* pxAttachment = m_pxAttachments; pxAttachment;
          pxAttachment = pxAttachment->m_pxNextAttachment )
        pxAttachment->m_iPlacementFrame = Mireo_AnimationAttachment::NEVER_PLACED;
    // Leaves the old pose storage in place when there is no skin; Clear releases it separately.
    if ( uSkinHash == 0 || !MIREO_VERIFY( Skin, "Skin '%s' not found", szSkinName ? szSkinName : "unknown" ) )
        return;

    // A pose that is large enough stays, so that a body which changes its clothes doesn't move.
    const Mireo_TweenStorage* pxPose = Mireo_Hierarchy_System::GetTweenStorage( TweenHandle );
    // A pose for 60 bones serves a skin of 50, but a skin of 70 gets new storage.
    if ( !pxPose || pxPose->m_iNumberOfBones < Skin->NumberOfBones )
    {
        Mireo_Hierarchy_System::ReleaseTweenStorage( TweenHandle );
        TweenHandle = Mireo_Hierarchy_System::AllocateTweenStorage( Skin->NumberOfBones );
    }
}

void Mireo_Animation::SetAlpha( float fAlpha )
{
    m_fAlpha = fAlpha;
    for ( Mireo_AnimationAttachment* pxAttachment = m_pxAttachments; pxAttachment;
          pxAttachment = pxAttachment->m_pxNextAttachment )
    {
        // Goes down through the children's children too; an attachment may hold something that
        // isn't an animation.
        if ( Mireo_Animation* pxChild = pxAttachment->GetChildAnimation() )
            pxChild->SetAlpha( fAlpha );
    }
}

int Mireo_Animation::ClearAll()
{
    int iWithSkin = 0;
    for ( Mireo_Animation* pxLiving = s_pxFirstLiving; pxLiving; pxLiving = pxLiving->m_pxNextLiving )
    {
        // Counted before Clear, which sets Skin to null.
        iWithSkin += pxLiving->Skin != nullptr;
        pxLiving->Clear();
    }
    return iWithSkin;
}

// Forgets all that belongs to the level. Attachments stay, but find no place until there is a skin again.
void Mireo_Animation::Clear()
{
    SetSkin( 0 );
    // The handle becomes invalid as it is released, so that the destructor or the next ChangeSkin
    // doesn't release storage that may by then belong to another object.
    Mireo_Hierarchy_System::ReleaseTweenStorage( std::exchange( TweenHandle, MIREO_INVALID_HANDLE ) );
    m_xPrimary = { .m_uPrimary = 1 };
    RemoveAllAnimations();
    m_fGroundOffset.reset();
    m_iNumberOfCachedModules = 0;
    m_pxPhotons.reset();
}

void Mireo_Animation::Update( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation, float fStep,
                              uint32_t uPoseFlags )
{
    // Decides whether the pose shows the time after this step or before it. The sounds come last
    // in both cases, once the step has been made.
    if ( m_bAdvanceBeforePose )
    {
        AdvanceTime( fStep );
        UpdatePose( xPosition, xOrientation, uPoseFlags );
    }
    else
    {
        UpdatePose( xPosition, xOrientation, uPoseFlags );
        AdvanceTime( fStep );
    }
    PlaySounds( xPosition );
}

void Mireo_Animation::AdvanceTime( float fStep )
{
    // A second call in the same frame does nothing, even with another step.
    if ( !IsFirstInFrame( m_iLastAdvanceFrame ) )
        return;
    // Replaced here, so the attachments below get the real step and not the special value.
    if ( fStep == MIREO_ANIM_STEP_FRAME_TIME )
        fStep = Mireo_Timers::GetGameFrameTime();
    MIREO_ASSERT( fStep >= 0, "time>=0" );

    // The primary first: others may follow its time.
    AdvanceStatus( m_xPrimary, fStep, m_xPrimary );
    for ( int iHandle = 0; iHandle < MIREO_MAX_SECONDARY_ANIMS; ++iHandle )
    {
        Mireo_AnimationStatus& xStatus = m_pxSecondary[iHandle];
        if ( !xStatus.m_pxAnimation )
            continue;
        AdvanceStatus( xStatus, fStep, m_xPrimary );
        // A finished animation without m_uAutoRemove keeps its slot.
        if ( xStatus.m_uFinished && xStatus.m_uAutoRemove )
            RemoveAnimation( iHandle );
    }

    for ( Mireo_AnimationAttachment* pxAttachment = m_pxAttachments; pxAttachment;
          pxAttachment = pxAttachment->m_pxNextAttachment )
        pxAttachment->AdvanceTime( fStep );

    for ( size_t uPhase = 0; uPhase < std::size( m_afPhase ); ++uPhase )
    {
        // A phase with no rate is left as it was set, without wrapping.
        if ( m_afPhaseRate[uPhase] != 0 )
            m_afPhase[uPhase] = WrapPhase( m_afPhase[uPhase] + fStep * m_afPhaseRate[uPhase] );
    }
}

void Mireo_Animation::UpdatePose( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation, uint32_t uPoseFlags )
{
    // What the photons hold belongs to the old pose.
    if ( m_pxPhotons )
        m_pxPhotons->Invalidate();
    SetGroundTest( xPosition, uPoseFlags & MIREO_POSE_GROUND_TEST );
    m_xOrientationQuat = Mireo_Quat::FromMatrix( xOrientation );

    // Must come before the attachments, which take their places from the pose it makes.
    Mireo_Hierarchy_System::PoseAndRender( *this, xPosition, xOrientation, TweenHandle, uPoseFlags );
    if ( m_pxAttachments )
        PlaceAttachments( xPosition, xOrientation, uPoseFlags );
}

void Mireo_Animation::PlaceAttachments( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation,
                                        uint32_t uPoseFlags )
{
    // The frame alone doesn't tell them that this is the second pose in it.
    if ( m_iLastPoseFrame == Mireo_Timers::GetFrameCounter() )
        UpdateAttachmentTransforms();

    uPoseFlags |= MIREO_POSE_GROUND_TEST;
    if ( Mireo_Hierarchy_System::IsTilted( xOrientation ) )
        uPoseFlags |= MIREO_POSE_TILTED_PARENT;

    for ( Mireo_AnimationAttachment* pxAttachment = m_pxAttachments; pxAttachment;
          pxAttachment = pxAttachment->m_pxNextAttachment )
    {
        Mireo_Vector_3 xLocalPosition;
        Mireo_Matrix_3x3 xLocalOrientation;
        // The local position is turned by the parent's orientation before the parent's position is
        // added. An attachment that finds no transform isn't placed.
        if ( pxAttachment->GetLocalTransform( &xLocalPosition, &xLocalOrientation ) )
            pxAttachment->Place( xOrientation * xLocalPosition + xPosition, xOrientation * xLocalOrientation, uPoseFlags );
    }
}

// Once a frame, like the step that passes them.
void Mireo_Animation::PlaySounds( const Mireo_Vector_3& xPosition )
{
    // IsFirstInFrame stands last so that a call without a skin or sounds doesn't use up the frame.
    if ( Skin && !Skin->m_pxSounds.empty() && IsFirstInFrame( m_iLastSoundFrame ) )
        ForEachUsedSlot( [&]( const Mireo_AnimationStatus& xStatus ) { PlayStatusSounds( xStatus, *Skin, xPosition ); } );
}
