#include "Animation/Mireo_AnimationAttachment_Shape.h"

#include "Shapes/Mireo_ShapeInstance.h"

Mireo_AnimationAttachment_Shape::Mireo_AnimationAttachment_Shape( uint32_t uShapeHashID )
    : m_pxShapeInstance( std::make_unique<Mireo_ShapeInstance>( uShapeHashID ) )
{
}

Mireo_AnimationAttachment_Shape::Mireo_AnimationAttachment_Shape( const Mireo_AnimationAttachment_Shape& xOther )
    : Mireo_AnimationAttachment( xOther ),
      m_pxShapeInstance( std::make_unique<Mireo_ShapeInstance>( xOther.m_pxShapeInstance->GetShapeHashID() ) )
{
    m_pxShapeInstance->SetPositionAndOrientation( xOther.m_pxShapeInstance->m_xPosition,
                                                  xOther.m_pxShapeInstance->m_xOrientation );
}

Mireo_AnimationAttachment_Shape::~Mireo_AnimationAttachment_Shape() = default;

void Mireo_AnimationAttachment_Shape::SetShape( uint32_t uShapeHashID )
{
    m_pxShapeInstance->SetShape( uShapeHashID );
}

void Mireo_AnimationAttachment_Shape::Place( const Mireo_Vector_3& xWorldPosition, const Mireo_Matrix_3x3& xWorldOrientation,
                                             uint32_t )
{
    m_pxShapeInstance->SetPositionAndOrientation( xWorldPosition, xWorldOrientation );
    m_pxShapeInstance->Render( 0 );
}

bool Mireo_AnimationAttachment_Shape::LOSTest( const Mireo_Vector_3& xWorldPosition, const Mireo_Matrix_3x3& xWorldOrientation,
                                               const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput )
{
    return m_pxShapeInstance->LOSTest( xWorldPosition, xWorldOrientation, xInput, xOutput );
}

Mireo_AnimationAttachment* Mireo_AnimationAttachment_Shape::Clone() const
{
    return new Mireo_AnimationAttachment_Shape( *this );
}
