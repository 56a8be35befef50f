#include "Dynamics/Mireo_Dynamic_Object.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Types.h"
#include "Dynamics/Mireo_Collision_Object.h"
#include "Dynamics/Mireo_Dynamic_Extents.h"

void Mireo_Dynamic_Object::Reset()
{
    static_cast<Mireo_Dynamic_Flags&>( *this ) = { .m_bResetFlag = true };
    m_xPosition = {};
    m_xOrientation = MIREO_IDENTITY_3X3;
    m_pxCollisionObject = Mireo_Dynamic_Extents::GetDefault();
    UpdateBoundingBox();
}

void Mireo_Dynamic_Object::SetId( int iHandle )
{
    m_iId = iHandle == MIREO_INVALID_HANDLE ? MIREO_NO_DYNAMIC_ID : GetType() << ID_HANDLE_BITS | iHandle;
}

void Mireo_Dynamic_Object::SetPosition( const Mireo_Vector_3& xPosition )
{
    m_xPosition = xPosition;
    UpdateWorldBox();
}

void Mireo_Dynamic_Object::SetOrientation( const Mireo_Matrix_3x3& xOrientation )
{
    m_xOrientation = xOrientation;
    if ( m_bRotatedBounds )
        UpdateBoundingBox();
}

void Mireo_Dynamic_Object::SetOrientationFromDirection( const Mireo_Vector_3& xDirection )
{
    SetOrientation( Mireo_Platform_Maths::MatrixFromDirection( xDirection ) );
}

void Mireo_Dynamic_Object::SetOrientationFromEuler( const Mireo_Euler_3& xAngles )
{
    SetOrientation( xAngles.ToMatrix() );
}

void Mireo_Dynamic_Object::SetCollisionObject( const Mireo_Collision_Object* pxCollision )
{
    if ( !MIREO_VERIFY( pxCollision, "Null collision object!" ) || pxCollision == m_pxCollisionObject )
        return;

    m_pxCollisionObject = pxCollision;
    UpdateBoundingBox();
}

void Mireo_Dynamic_Object::UpdateBoundingBox()
{
    if ( !MIREO_VERIFY( m_pxCollisionObject, "No collision object defined!" ) )
        return;

    const Mireo_AABB& xShapeBox = m_pxCollisionObject->m_xAABB;
    m_xBoxAtOrigin = m_bRotatedBounds ? xShapeBox.Transformed( m_xOrientation, {} ) : xShapeBox;
    UpdateWorldBox();
}

Mireo_AABB Mireo_Dynamic_Object::GetWorldBoxAt( const Mireo_Vector_3& xPosition ) const
{
    Mireo_AABB xBox = m_xBoxAtOrigin;
    xBox.Translate( xPosition );
    return xBox;
}

void Mireo_Dynamic_Object::UpdateWorldBox()
{
    const Mireo_AABB xFormerBox = std::exchange( m_xWorldBox, GetWorldBoxAt( m_xPosition ) );
    if ( m_xWorldBox != xFormerBox )
        OnWorldBoxChanged();
}

void Mireo_DynamicBlock_Dynamic::Reset()
{
    Mireo_Dynamic_Object::Reset();
    m_xDriveVelocity = m_xVelocity = m_xContactNormal = m_xDisplacement = m_xStepTarget = {};
    m_fMoveLength = m_fBounce = 0.0f;
    m_iIgnoreId = MIREO_NO_DYNAMIC_ID;
}

void Mireo_DynamicBlock_Obstacle::Reset()
{
    Mireo_Dynamic_Object::Reset();
    m_bRotatedBounds = true;
}

void Mireo_DynamicBlock_Obstacle::SetRotatedBounds( bool bRotated )
{
    m_bRotatedBounds = bRotated;
    UpdateBoundingBox();
}

void Mireo_DynamicBlock_Mover::Reset()
{
    Mireo_Dynamic_Object::Reset();
    m_xDriveVelocity = {};
}
