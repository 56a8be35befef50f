#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"

#include "Core/Mireo_Assert.h"

void Tovak_Menu_Splash_Screen_System::PreloadFrontEndTextures()
{
    MIREO_PENDING( "load the texture files of the front end" );
}

void Tovak_Menu_Splash_Screen_System::PreloadTextures()
{
    MIREO_PENDING( "load the backgrounds and previews" );
}

void Tovak_Menu_Splash_Screen_System::PrepareSplash()
{
    MIREO_PENDING( "go to the first entry of the splash" );
}

bool Tovak_Menu_Splash_Screen_System::UpdateSplash()
{
    return MIREO_PENDING( "draw a frame of the splash; its notice calls Tovak_Menu_Scene::Load" );
}

void Tovak_Menu_Splash_Screen_System::StopSplash()
{
    MIREO_PENDING( "end the entry that runs" );
}

void Tovak_Menu_Splash_Screen_System::DrawBackground( Tovak_Menu_Id, float, bool )
{
    MIREO_PENDING( "draw the picture of the page, or the black cover" );
}
