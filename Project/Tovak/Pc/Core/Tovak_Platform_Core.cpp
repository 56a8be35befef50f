#include "Core/Tovak_Platform_Core.h"

#include "Core/Mireo_Assert.h"

void Platform_LoadFonts()
{
    MIREO_PENDING( "load the menu font" );
}

void Tovak_Platform_Core::OnDirect3DFailed()
{
    MIREO_PENDING( "say that there is no graphics device" );
    std::exit( EXIT_FAILURE );
}

void Tovak_Platform_Core::OnDirectSoundFailed()
{
    MIREO_PENDING( "say that there is no sound device" );
    std::exit( EXIT_FAILURE );
}

void Tovak_Platform_Core::LoadFrontEndGraphics()
{
    MIREO_PENDING( "load the menus' pictures" );
}

void Tovak_Platform_Core::InitialiseGameResources()
{
    MIREO_PENDING( "load the shared textures and start the movies" );
}

void Tovak_Platform_Core::ShutdownGameResources()
{
    MIREO_PENDING( "stop the movies" );
}

void Tovak_Platform_Core::RequestUpdateQuit()
{
    MIREO_PENDING( "ask the game core to quit" );
}

void Tovak_Platform_Core::HandleVideoModeKeys()
{
    MIREO_PENDING( "change the video mode by keys" );
}
