#include "Entity/Mireo_Entity_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_Entity_System::LineCheckAllEntities( const Mireo_LOS_InputData&, Mireo_LOS_OutputData& )
{
    MIREO_PENDING( "test a ray against every entity" );
}
