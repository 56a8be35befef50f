/*
 * Loads an environment, plays its first cutscene and draws both into the frame that the caller has
 * open. s_eStage carries the scene from requested through loaded to running, and a failed step or
 * Stop takes it back to none. UpdateAndRender uses the cutscene without a test for null, so it may
 * be called only while IsRunning.
 */
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Scene.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Os.h"
#include "Cutscene/Mireo_Cutscene.h"
#include "Cutscene/Mireo_Cutscene_Actor.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "Entity/Event/Mireo_ClientEntity_CutsceneController.h"
#include "Entity/Mireo_Entity_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_LoadEnvironment.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_Client.h"
#include "Network/Tovak_Server.h"
#include "Rendering/Mireo_Module_System.h"
#include "SpecialFX/Mireo_Skybox.h"
#include "SpecialFX/Mireo_SpecialFX_Manager.h"

static constexpr char SCENE_FILE[] = "frontend.mro";
static constexpr char SCENE_PLAYER_ACTOR[] = "player";
static constexpr float SCENE_FIELD_OF_VIEW = Mireo_Maths::Deg90 * ( 75.0f / 90.0f );

void Tovak_Menu_Scene::SetUpCamera()
{
    Mireo_Camera::SetNumberOfCameras( 1 );
    Mireo_Camera::SetCurrentCamera( 0 );
    Mireo_Camera::SetViewport( Mireo_Viewport{} );
    Mireo_Camera::SetStandardFieldOfView( SCENE_FIELD_OF_VIEW );
}

void Tovak_Menu_Scene::Request()
{
    s_eStage = STAGE_REQUESTED;
    s_pxCutscene = nullptr;

    // The handlers are given to Initialise, so a network that is still up is shut down first.
    if ( Mireo_Network::IsInitialised() )
        Mireo_Network::Shutdown();
    Mireo_Network::Initialise(
        { .m_pfnServerHandler = Tovak_Server::HandleServerMessage, .m_pfnClientHandler = Tovak_Client::HandleClientMessage } );
}

void Tovak_Menu_Scene::Load()
{
    // The stage changes below whether the loading works or not, so one request leads to one
    // attempt, however often this is called.
    if ( !IsWaitingToLoad() )
        return;

    std::string xPath;
    // A missing file ends here, before LoadEnvironment is tried.
    const bool bLoaded = Mireo_Os::FindFile( SCENE_FILE, xPath ) && Tovak_LoadEnvironment::LoadEnvironment( SCENE_FILE );
    s_eStage = bLoaded ? STAGE_LOADED : STAGE_NONE;
    if ( bLoaded )
        s_pxCutscene = Mireo_Cutscene_System::GetCutscene( 0 );
}

void Tovak_Menu_Scene::Start()
{
    // An environment without a cutscene goes back to none here. This is what keeps the pointer
    // valid for as long as the stage is running.
    s_eStage = s_pxCutscene ? STAGE_RUNNING : STAGE_NONE;
    if ( s_pxCutscene )
        s_pxCutscene->Start();
}

void Tovak_Menu_Scene::Stop()
{
    if ( s_pxCutscene && s_pxCutscene->IsPlaying() )
        s_pxCutscene->Stop();
    s_pxCutscene = nullptr;
    s_eStage = STAGE_NONE;
}

// A controller in the scene's level may play it; one that has none is played here.
void Tovak_Menu_Scene::UpdateCutscene()
{
    // Without the second test a cutscene that a controller holds would be updated from two places.
    if ( s_pxCutscene->IsPlaying() && !Mireo_ClientEntity_CutsceneController::IsHeld( *s_pxCutscene ) )
        s_pxCutscene->Update();
    // Set anew in every frame, so the player comes back by himself when another page is shown.
    if ( Mireo_Cutscene_Actor* const pxPlayer = s_pxCutscene->FindActor( SCENE_PLAYER_ACTOR ) )
        pxPlayer->m_bHidden = Tovak_Menu_System::GetCurrentMenuId() == s_ePageWithoutPlayer;
}

void Tovak_Menu_Scene::UpdateAndRender()
{
    Mireo_SpecialFX_Manager::Update();
    Mireo_Entity_System::Update();
    UpdateCutscene(); // before the view is taken: it moves the camera
    Mireo_Network::Update();

    Mireo_Camera::SetCurrentCamera( 0 );
    if ( Mireo_Camera::GetCurrentCamera().m_fAspect != Mireo_Camera::GetAspectRatio() )
        SetUpCamera(); // the player has chosen a size of another shape
    // Needs the final camera of this frame, so it follows both the cutscene and the change of
    // aspect.
    Mireo_Module_System::UpdateVisibleModules();
    Mireo_Skybox::Render();
    Mireo_Module_System::RenderModules();
    Mireo_Entity_System::RenderAll();
    if ( !Mireo_ClientEntity_CutsceneController::IsHeld( *s_pxCutscene ) )
        s_pxCutscene->Render();
    Mireo_SpecialFX_Manager::Render();
}

void Tovak_Menu_Scene::ShowPlayerModel( bool bShow )
{
    // Remembers the page and not a flag; UpdateCutscene compares it with the current one.
    s_ePageWithoutPlayer = bShow ? TOVAK_MENU_NONE : Tovak_Menu_System::GetCurrentMenuId();
}
