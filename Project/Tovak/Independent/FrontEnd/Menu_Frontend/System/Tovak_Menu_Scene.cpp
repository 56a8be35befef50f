#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Scene.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"
#include "Game/Tovak_LoadEnvironment.h"

static constexpr char SCENE_FILE[] = "frontend.mro";
static constexpr float SCENE_FIELD_OF_VIEW = Mireo_Maths::Deg90 * ( 75.0f / 90.0f );

void Tovak_Menu_Scene::SetUpCamera()
{
    Mireo_Camera::SetNumberOfCameras( 1 );
    Mireo_Camera::SetCurrentCamera( 0 );
    Mireo_Camera::SetViewport( Mireo_Viewport{} );
    Mireo_Camera::SetFieldOfView( SCENE_FIELD_OF_VIEW );
}

void Tovak_Menu_Scene::Request()
{
    s_eStage = STAGE_REQUESTED;
    MIREO_PENDING( "start the network as a local server with the game's message handlers, for the scene's entities" );
}

void Tovak_Menu_Scene::Load()
{
    if ( !IsWaitingToLoad() )
        return;

    std::string xPath;
    const bool bLoaded = Mireo_Os::FindFile( SCENE_FILE, xPath ) && Tovak_LoadEnvironment::LoadEnvironment( SCENE_FILE );
    s_eStage = bLoaded ? STAGE_LOADED : STAGE_NONE;
}

void Tovak_Menu_Scene::Start()
{
    s_eStage = STAGE_NONE;
    MIREO_PENDING( "play the first cutscene and enter STAGE_RUNNING; report \"Invalid cutscene index.\" when there is none" );
}

void Tovak_Menu_Scene::Stop()
{
    if ( IsRunning() )
    {
        MIREO_PENDING( "stop the scene's cutscene" );
    }
    s_eStage = STAGE_NONE;
}

void Tovak_Menu_Scene::UpdateAndRender()
{
    MIREO_PENDING( "update effects, entities and the network; set the camera up; draw sky, world, entities and effects" );
}

void Tovak_Menu_Scene::ShowPlayerModel( bool /*bShow*/ )
{
    if ( IsRunning() )
    {
        MIREO_PENDING( "show or hide the cutscene's actor \"player\"" );
    }
}
