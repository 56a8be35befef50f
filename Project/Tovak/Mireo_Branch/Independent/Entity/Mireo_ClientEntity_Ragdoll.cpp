/*
 * Steps a limp body, poses a skeleton from it, draws it and answers rays against it. Process moves
 * the ragdoll and only marks the pose as stale; the next Render that is neither held nor hidden
 * rebuilds it, and drawing, LineCheck and the marker lookup work from that pose. The constructor
 * puts the object on a static list, which FindByKey searches, and the destructor takes it off
 * again.
 */
#include "Entity/Mireo_ClientEntity_Ragdoll.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_AnimationAttachment.h"
#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Ragdoll.h"
#include "Rendering/Mireo_Module_System.h"

namespace
{
constexpr float RAGDOLL_BOX_MARGIN = 0.2f; // metres: the crown, the fingers and the toes reach beyond the spheres
}

Mireo_ClientEntity_Ragdoll::Mireo_ClientEntity_Ragdoll( std::unique_ptr<Mireo_Ragdoll> pxRagdoll,
                                                        std::unique_ptr<Mireo_Animation> pxAnimation, uint32_t uOwner )
    : m_pxRagdoll( std::move( pxRagdoll ) ), m_pxAnimation( std::move( pxAnimation ) ), m_uOwner( uOwner ),
      m_iKey( Mireo_Ragdoll::GetNextID() )
{
    // With no interpolator the base class stores a position as it is given and returns it
    // unchanged, so the entity is exactly where the ragdoll was last put.
    m_xPosAndOriInterpolator.reset();
    // Read through the member: the parameter of nearly the same name has been moved from and is
    // null by now.
    SetPositionAndOrientation( m_pxRagdoll->GetNodeData(), MIREO_IDENTITY_3X3 );
    s_xRagdollList.AddUnchecked( this );
}

Mireo_ClientEntity_Ragdoll::~Mireo_ClientEntity_Ragdoll()
{
    s_xRagdollList.Remove( this );
}

Mireo_ClientEntity_Ragdoll* Mireo_ClientEntity_Ragdoll::FindByKey( int iKey )
{
    for ( decltype( s_xRagdollList )::Iterator xAt( s_xRagdollList ); !xAt.IsDone(); xAt.Next() )
    {
        // Keys are not shared, so the first match ends the search, even when it is marked and the
        // answer is null.
        if ( Mireo_ClientEntity_Ragdoll* const pxEntity = xAt.GetCurrent(); pxEntity->m_iKey == iKey )
            return pxEntity->IsMarkedForDeletion() ? nullptr : pxEntity;
    }
    return nullptr;
}

void Mireo_ClientEntity_Ragdoll::Process()
{
    // Returning here leaves the stale flag alone, so a body at rest keeps its last pose and costs
    // no posing.
    if ( !m_pxRagdoll->IsActive() )
        return;

    if ( m_pxRagdoll->Update() )
        OnImpact();
    m_bPoseIsStale = true;
    SetPositionAndOrientation( m_pxRagdoll->GetNodeData(), MIREO_IDENTITY_3X3 );
}

void Mireo_ClientEntity_Ragdoll::Settle( std::span<const Mireo_Vector_3> axNodes )
{
    m_pxRagdoll->Settle( axNodes );
    // Settle can leave the ragdoll at rest, and Process would then return early, so the pose has
    // to be marked here.
    m_bPoseIsStale = true;
    SetPositionAndOrientation( m_pxRagdoll->GetNodeData(), MIREO_IDENTITY_3X3 );
}

void Mireo_ClientEntity_Ragdoll::Render()
{
    // The exchange stands first so that a hidden body is let go as well. The first call finds
    // true, clears it and leaves; posing can start with the second.
    if ( std::exchange( m_pxRagdoll->m_bHeld, false ) || HasRenderableFlag( RENDERABLE_HIDDEN ) )
        return;

    // Seen or not: rays and blood go by the pose too.
    if ( std::exchange( m_bPoseIsStale, false ) )
    {
        // The bones come first, since the attachments hang on them.
        PoseSkeleton();
        m_pxAnimation->m_iLastPoseFrame = Mireo_Timers::GetFrameCounter();
        m_pxAnimation->UpdateAttachmentTransforms();
        // This is never cleared: from here on rays and marker lookups have a pose to work with, if
        // perhaps an older one.
        m_bPosed = true;
    }

    if ( const uint32_t uCameraMask = FindCameraMask() )
        Draw( uCameraMask );
}

uint32_t Mireo_ClientEntity_Ragdoll::FindCameraMask() const
{
    // The frustum test takes a sphere around the grown box, with half its diagonal as radius: a
    // box of 2 by 1 by 2 metres has a diagonal of 3, so the radius is 1.5. A moving body skips the
    // module search; one at rest is drawn only if a module is found for its box.
    const Mireo_AABB xBox = m_pxRagdoll->GetBox().Grown( RAGDOLL_BOX_MARGIN );
    return Mireo_Camera::FindMask( [&] {
        return Mireo_Camera::IsCameraActive() &&
               Mireo_Module_System::IsSphereInCameraFrustum( xBox.GetCentre(), xBox.GetSize().Magnitude() / 2.0f ) &&
               ( m_pxRagdoll->IsActive() || Mireo_Module_System::FindModuleOfBox( xBox ) );
    } );
}

// The bones are in the world already: the position only chooses the level of detail, and the ground under the shadow.
void Mireo_ClientEntity_Ragdoll::Draw( uint32_t uCameraMask )
{
    const Mireo_AABB& xBox = m_pxRagdoll->GetBox();
    const Mireo_Vector_3 xCentre = xBox.GetCentre();
    m_pxAnimation->SetGroundTest( xCentre, true );
    m_pxAnimation->UpdateLightingForBox( xBox, true );
    Mireo_Hierarchy_System::RenderPosedSkin( m_pxAnimation.get(), xCentre, MIREO_IDENTITY_3X3, uCameraMask,
                                             MIREO_POSE_GROUND_TEST, xCentre, xBox.GetSize().Magnitude() / 2.0f, true );

    for ( Mireo_AnimationAttachment* pxAttachment = m_pxAnimation->m_pxAttachments; pxAttachment;
          pxAttachment = pxAttachment->m_pxNextAttachment )
    {
        Mireo_Vector_3 xPosition;
        Mireo_Matrix_3x3 xOrientation;
        if ( pxAttachment->GetLocalTransform( &xPosition, &xOrientation ) )
            pxAttachment->Place( xPosition, xOrientation, MIREO_POSE_GROUND_TEST );
    }
}

bool Mireo_ClientEntity_Ragdoll::LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput )
{
    float fDistance;
    // The order matters: fDistance has no value until the box test has succeeded. A box that
    // starts at 7 cannot beat a hit already found at 5, so the costly test of the skin is skipped.
    // That test gets a zero position and the identity because the bones are already in the world.
    if ( !m_bPosed || HasRenderableFlag( RENDERABLE_HIDDEN ) || xInput.m_uIgnoreEntity == m_uOwner ||
         !Mireo_LOS::IntersectSegmentBox( m_pxRagdoll->GetBox().Grown( RAGDOLL_BOX_MARGIN ), xInput.m_xStart, xInput.m_xDirection,
                                          &fDistance ) ||
         fDistance >= xOutput.m_fDistanceToIntersection || !m_pxAnimation->LOSTest( {}, MIREO_IDENTITY_3X3, xInput, xOutput ) )
        return false;

    // What he wears is only a copy: a hit on it counts for the bone that it hangs on.
    xOutput.m_pxHitAttachment = nullptr;
    xOutput.m_uHitEntity = m_uOwner;
    return true;
}

void Mireo_ClientEntity_Ragdoll::ApplyHit( int iHitLocation, const Mireo_Vector_3& xPush )
{
    CheckHumanoid();
    // The pose is not touched here; it follows once Process has stepped the ragdoll.
    m_pxRagdoll->InfluenceNode( Mireo_Ragdoll::ConvertHitLocationToNode( iHitLocation ), xPush );
}

void Mireo_ClientEntity_Ragdoll::ApplyForce( const Mireo_Vector_3& xPoint, float fStrength )
{
    CheckHumanoid();
    m_pxRagdoll->ApplyExplosion( xPoint, fStrength );
}

void Mireo_ClientEntity_Ragdoll::CheckHumanoid() const
{
    // Hit locations are bone numbers, so a skin with another number of bones would send a push to
    // the wrong node.
    MIREO_ASSERT( m_pxAnimation->Skin && m_pxAnimation->Skin->NumberOfBones == Mireo_Ragdoll::NUM_HIT_LOCATIONS,
                  "ConvertHitLocationToNode() assumes a humanoid ragdoll" );
}

bool Mireo_ClientEntity_Ragdoll::GetMarkerPointPosition( uint32_t uMarkerHash, Mireo_Vector_3& xPosition ) const
{
    // Until the first pose this returns before the lookup, and xPosition keeps what the caller had
    // in it.
    return m_bPosed && m_pxAnimation->GetMarkerPointTransformByHash( uMarkerHash, &xPosition );
}
