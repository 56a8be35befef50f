#include "Entity/Object/Mireo_ClientEntity_PhysicalObject.h"

#include "Sound/Mireo_MaterialSound_System.h"

namespace
{
constexpr float CLIENT_OBJECT_RECORD_TIME = 0.01f; // before any update
}

void Mireo_ClientEntity_PhysicalObject::ReadChunk( Mireo_RecordCursor& xRecord )
{
    using ChunkData = Mireo_PhysicalObject_ChunkData;
    if ( ChunkData::Version( xRecord ) != ChunkData::CURRENT_VERSION )
        return;

    const ChunkData xData = xRecord.Read<ChunkData>();
    SetHealthIfNewer( xData.m_fHealth, CLIENT_OBJECT_RECORD_TIME );
    if ( xData.m_uAnimID != MIREO_HASH_ID_UNSET )
        SetAnimationIfNewer( xData.m_uSkinID, xData.m_uAnimID, xData.m_uAnimFlags, 0.0f, CLIENT_OBJECT_RECORD_TIME );
    else
        SetShapeIfNewer( xData.m_uShapeID, CLIENT_OBJECT_RECORD_TIME );
    SetNewPositionAndOrientation( xData.m_xPosition, xData.m_xOrientation, CLIENT_OBJECT_RECORD_TIME );
}

void Mireo_ClientEntity_PhysicalObject::Render()
{
    // Also at rest, so that it has a place to keep when the world stands still.
    const Mireo_Vector_3 xPosition = GetShownPosition();
    const bool bMoving = HasRenderableFlag( RENDERABLE_MOVING );
    if ( bMoving )
        m_xShapeInstance.SetPositionAndOrientation( xPosition, GetOrientation() );
    if ( m_xShapeInstance.HasShape() )
        m_xShapeInstance.SetFlag( Mireo_ShapeInstance::FLAG_FIND_GROUND, bMoving ); // or its shadow would fly with it
    if ( !HasRenderableFlag( RENDERABLE_HIDDEN ) )
        m_xShapeInstance.Render();
}

bool Mireo_ClientEntity_PhysicalObject::LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput )
{
    if ( HasRenderableFlag( RENDERABLE_HIDDEN ) || xInput.m_uIgnoreEntity == m_uGuid ||
         !m_xShapeInstance.LOSTest( GetShownPosition(), GetOrientation(), xInput, xOutput ) )
        return false;

    xOutput.m_uHitEntity = m_uGuid;
    return true;
}

void Mireo_ClientEntity_PhysicalObject::SetPositionAndOrientation( const Mireo_Vector_3& xPosition,
                                                                   const Mireo_Matrix_3x3& xOrientation )
{
    Mireo_Entity_Renderable::SetPositionAndOrientation( xPosition, xOrientation );
    if ( !HasRenderableFlag( RENDERABLE_MOVING ) )
        RestAt( xPosition, xOrientation );
}

void Mireo_ClientEntity_PhysicalObject::SetEntityCurrentlyMoving( bool bMoving )
{
    // A skin has nothing to gain from a rest, and is placed in every frame.
    if ( !m_xShapeInstance.HasShape() && !bMoving )
        return;

    MIREO_ASSERT( bMoving != HasRenderableFlag( RENDERABLE_MOVING ),
                  "Unnecessary call to Mireo_Entity_Renderable::SetEntityCurrentlyMoving" );
    if ( bMoving )
    {
        m_xShapeInstance.ClearModule();
    }
    else
    {
        RestAt( GetLastReportedPosition(), GetLastReportedOrientationMatrix() );
        m_xShapeInstance.m_fHeightAboveGround = m_xShapeInstance.GetWorldBox().MaxY - m_xShapeInstance.m_xPosition.y;
    }
    SetRenderableFlag( RENDERABLE_MOVING, bMoving );
}

void Mireo_ClientEntity_PhysicalObject::RestAt( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation )
{
    m_xShapeInstance.SetPositionAndOrientation( xPosition, xOrientation );
    if ( m_xShapeInstance.HasShape() )
        m_xShapeInstance.UpdateModule();
}

bool Mireo_ClientEntity_PhysicalObject::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_CHANGE_ANIMATION )
        return Mireo_Entity_Renderable::HandleMessage( pxMessage );

    Mireo_Message_PhysicalObject_ChangeAnimation xChange;
    if ( MIREO_VERIFY( pxMessage->Read( xChange ), "MH: serious error. data size has changed" ) )
    {
        m_xShapeInstance.PlayAnimation( xChange.m_uAnimID, xChange.m_uAnimFlags, xChange.m_fTweenTime );
        m_bAnimationChanged = true;
    }
    return true;
}

void Mireo_ClientEntity_PhysicalObject::ApplyUpdate( const Mireo_Message_PhysicalObject_Update& xUpdate, float fTime,
                                                     bool bWithPosition )
{
    if ( !MIREO_VERIFY( xUpdate.IsSound(), "update of entity %d holds impossible numbers", m_uGuid ) )
        return;

    SetHealthIfNewer( xUpdate.m_fHealth, fTime );
    if ( xUpdate.m_uAnimID != MIREO_HASH_ID_UNSET )
        SetAnimationIfNewer( xUpdate.m_uShapeOrSkinID, xUpdate.m_uAnimID, xUpdate.m_iAnimFlags, xUpdate.m_fAnimTime, fTime );
    else
        SetShapeIfNewer( xUpdate.m_uShapeOrSkinID, fTime );

    m_xShapeInstance.SetFlag( Mireo_ShapeInstance::FLAG_NO_SHADOW, xUpdate.m_uStateFlags & MIREO_OBJECT_STATE_OLD_RECORD );
    m_xShapeInstance.SetFlag( Mireo_ShapeInstance::FLAG_OWNERS, xUpdate.m_uStateFlags & MIREO_OBJECT_STATE_OWNERS );

    if ( xUpdate.m_uStateFlags & MIREO_OBJECT_STATE_STATIC )
        ApplyStaticPlace( xUpdate.m_xPosition, xUpdate.m_xOrientation, fTime );
    else if ( bWithPosition )
        SetNewPositionAndOrientation( xUpdate.m_xPosition, xUpdate.m_xOrientation, fTime );
}

void Mireo_ClientEntity_PhysicalObject::ApplyStaticPlace( const Mireo_Vector_3& xPosition, const Mireo_Quat& xOrientation,
                                                          float fTime )
{
    if ( !m_bPlaced || m_bAnimationChanged )
    {
        SetNewPositionAndOrientation( xPosition, xOrientation, fTime );
        RestAt( xPosition, xOrientation.ToMatrix() );
        m_xShapeInstance.EnableLightingRecord( true );
        m_bPlaced = true;
        m_bAnimationChanged = false;
    }

    // With the first update already, for on one machine there is no second.
    SetRenderableFlag( RENDERABLE_MOVING, false );
}

bool Mireo_ClientEntity_PhysicalObject::TakeIfNewer( float& fLastTime, float fTime )
{
    if ( fTime < fLastTime )
        return false;
    fLastTime = fTime;
    return true;
}

void Mireo_ClientEntity_PhysicalObject::SetHealthIfNewer( float fHealth, float fTime )
{
    fHealth = std::max( fHealth, 0.0f );
    if ( !TakeIfNewer( m_fHealthTime, fTime ) || fHealth == m_fHealth )
        return;

    if ( fHealth == 0.0f )
        OnDestroyed();
    else
        OnHealthChanged( fHealth );
    m_fHealth = fHealth;
}

void Mireo_ClientEntity_PhysicalObject::OnDestroyed()
{
    Mireo_MaterialSound_System::PlayFirstSound( m_xShapeInstance.GetShapeHashID(), GetPosition() );
}

void Mireo_ClientEntity_PhysicalObject::SetShapeIfNewer( uint32_t uShapeID, float fTime )
{
    if ( TakeIfNewer( m_fShapeTime, fTime ) )
        m_xShapeInstance.SetShape( uShapeID );
}

void Mireo_ClientEntity_PhysicalObject::SetAnimationIfNewer( uint32_t uShapeID, uint32_t uAnimID, uint32_t uAnimFlags,
                                                             float fAnimTime, float fTime )
{
    if ( TakeIfNewer( m_fShapeTime, fTime ) &&
         MIREO_VERIFY( uShapeID != MIREO_HASH_ID_UNSET, "uShapeID != MIREO_HASH_ID_UNSET" ) &&
         MIREO_VERIFY( uAnimID != MIREO_HASH_ID_UNSET, "uAnimID != MIREO_HASH_ID_UNSET" ) )
        m_xShapeInstance.SetSkinAndAnimation( uShapeID, uAnimID, uAnimFlags, fAnimTime );
}
