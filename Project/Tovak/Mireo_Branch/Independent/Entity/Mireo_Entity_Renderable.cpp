#include "Entity/Mireo_Entity_Renderable.h"

#include "Entity/Mireo_Entity_System.h"

Mireo_Entity_Renderable::Mireo_Entity_Renderable()
{
    Mireo_Entity_System::AddEntity( Mireo_Entity_System::s_xRenderableEntities, this );
}

Mireo_Entity_Renderable::~Mireo_Entity_Renderable()
{
    Mireo_Entity_System::RemoveEntity( Mireo_Entity_System::s_xRenderableEntities, this );
}

void Mireo_Entity_Renderable::SetNewPositionAndOrientation( const Mireo_Vector_3&, const Mireo_Quat&, float )
{
    MIREO_PENDING( "hand the state to the interpolator" );
}
