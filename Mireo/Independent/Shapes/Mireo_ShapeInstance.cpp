#include "Shapes/Mireo_ShapeInstance.h"

#include "Core/Mireo_Assert.h"

void Mireo_ShapeInstance::Render( uint32_t )
{
    MIREO_PENDING( "draw or queue a placed shape" );
}

int Mireo_ShapeInstance::GetMaterialID() const
{
    MIREO_PENDING( "the material of a shape" );
    return MIREO_MATERIAL_NONE;
}

void Mireo_ShapeInstance::SetShape( uint32_t )
{
    MIREO_PENDING( "look an instance's shape up" );
}

void Mireo_ShapeInstance::SetPositionAndOrientation( const Mireo_Vector_3&, const Mireo_Matrix_3x3& )
{
    MIREO_PENDING( "place a shape" );
}

uint32_t Mireo_ShapeInstance::GetShapeHashID() const
{
    return MIREO_PENDING( "the hash id of an instance's shape or skin" );
}

bool Mireo_ShapeInstance::LOSTest( const Mireo_Vector_3&, const Mireo_Matrix_3x3&, const Mireo_LOS_InputData&,
                                   Mireo_LOS_OutputData& ) const
{
    return MIREO_PENDING( "test a ray against a placed shape" );
}
