#include "SpecialFX/Mireo_SpecialFX_Manager.h"

#include "Core/Mireo_Assert.h"
#include "SpecialFX/Mireo_Decal_System.h"
#include "SpecialFX/Mireo_Skybox.h"
#include "SpecialFX/Mireo_Weather_System.h"

void Mireo_SpecialFX_Manager::Initialise()
{
    Mireo_Skybox::Initialise();
    Mireo_Weather_System::Initialise();
    MIREO_PENDING( "start the other effect systems" );
}

void Mireo_SpecialFX_Manager::Shutdown()
{
    Mireo_Weather_System::Shutdown();
    Mireo_Skybox::Shutdown();
    MIREO_PENDING( "shut the other effect systems down" );
}

void Mireo_SpecialFX_Manager::Reset()
{
    Mireo_Weather_System::Reset();
    Mireo_Skybox::Reset();
    MIREO_PENDING( "reset the other effect systems" );
}

void Mireo_SpecialFX_Manager::Update()
{
    MIREO_PENDING( "update every effect system" );
}

void Mireo_SpecialFX_Manager::RenderDecals()
{
    Mireo_Decal_System::Render();
}

void Mireo_SpecialFX_Manager::Render()
{
    MIREO_PENDING( "draw every effect system" );
}
