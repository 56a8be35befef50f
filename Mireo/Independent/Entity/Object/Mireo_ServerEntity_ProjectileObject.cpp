/*
 * Moves a projectile's spin and fuse on by one frame and reports collisions through two hooks,
 * OnFuseExpired and OnCollision. The spin adds up in m_xAngles and is written over the block's
 * orientation, so SetAnglesFromBlock has to follow any turn given to the block directly.
 */
#include "Entity/Object/Mireo_ServerEntity_ProjectileObject.h"

#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamics_System.h"

namespace
{
constexpr uint32_t ENGINE_PROJECTILE_VERSION = 0;
}

Mireo_ServerEntity_ProjectileObject::Mireo_ServerEntity_ProjectileObject() : Mireo_ServerEntity( MIREO_GUID_UNREGISTERED )
{
    SetObjectFlag( OBJECT_PROJECTILE, true );
    Mireo_Dynamics_System::CreateBlock( m_pxDynamicObject, MIREO_DYNAMIC_BLOCK_DYNAMIC );
}

void Mireo_ServerEntity_ProjectileObject::SetAnglesFromBlock()
{
    if ( m_pxDynamicObject )
        m_xAngles = Mireo_Euler_3::FromMatrix( m_pxDynamicObject->GetOrientation() );
}

void Mireo_ServerEntity_ProjectileObject::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( ENGINE_PROJECTILE_VERSION );
    MIREO_ASSERT( uVersion <= ENGINE_PROJECTILE_VERSION, "xData.m_iVersion == ChunkData::CURRENT_VERSION" );

    // The velocity lives in the block, so it passes through a local. It is read even without a
    // block, to keep the fields after it in place.
    Mireo_Vector_3 xVelocity = m_pxDynamicObject ? m_pxDynamicObject->GetVelocity() : Mireo_Vector_3{};
    xRecord.Field( m_uOwnerGuid, xVelocity, m_xAngularVelocity, m_xAngles, m_fFuse );
    if ( xRecord.IsReading() && m_pxDynamicObject )
        m_pxDynamicObject->SetVelocity( xVelocity );
}

void Mireo_ServerEntity_ProjectileObject::Process()
{
    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    // Without spin the block keeps its own orientation.
    if ( m_xAngularVelocity != Mireo_Vector_3{} )
    {
        const Mireo_Vector_3 xTurn = m_xAngularVelocity * fSeconds;
        m_xAngles = { m_xAngles.x + xTurn.x, m_xAngles.y + xTurn.y, m_xAngles.z + xTurn.z };
        if ( m_pxDynamicObject )
            m_pxDynamicObject->SetOrientation( m_xAngles.ToMatrix() );
    }

    if ( m_fFuse != 0.0f )
    {
        // Stopping at exactly 0 makes the fuse fire once: 0.05 left in a frame of 0.1 gives 0, and
        // later frames skip this branch.
        m_fFuse = std::max( m_fFuse - fSeconds, 0.0f );
        if ( m_fFuse == 0.0f )
            OnFuseExpired();
    }

    // Comes after the fuse, whose hook may already have destroyed the projectile.
    if ( m_pxDynamicObject && m_pxDynamicObject->m_bCollided && !IsMarkedForDeletion() && !IsDestroyed() )
        OnCollision();
}
