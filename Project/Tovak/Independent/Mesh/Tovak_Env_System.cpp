#include "Mesh/Tovak_Env_System.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Mireo_Env.h"
#include "Rendering/Mireo_Module_System.h"

void Tovak_Env_System::GetEnvironmentBounds( const Mireo_Env* pxEnvironment, Mireo_AABB& xBounds )
{
    if ( !MIREO_VERIFY( pxEnvironment, "No Environment loaded" ) )
        return;

    xBounds = MIREO_EMPTY_AABB;
    for ( int iModule = 0; iModule < pxEnvironment->GetNumberOfModules(); ++iModule )
    {
        if ( !pxEnvironment->IsModuleExcluded( iModule ) )
            xBounds.Extend( Mireo_Module_System::GetModule( iModule ).m_xWorldBox );
    }
}
