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
