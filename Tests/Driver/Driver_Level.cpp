/*
 * Shows a level by itself and gives scripts the words to load it, look round in it and probe it.
 * The word `level` builds a Driver_Level and hands it to Driver::SetScene; from then on Update
 * moves the level and finds what the cameras see, and Render draws it. Other words reach the scene
 * through Get, which fails unless the current scene is a level. `camera`, `zoom` and `ray` don't
 * ask for a scene: they go straight to the engine's camera 0 and its line test.
 */
#include "Driver/Driver_Level.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Core.h"
#include "Core/Mireo_LOS.h"
#include "Core/Tovak_Platform_Core.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Scene.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_LoadEnvironment.h"
#include "Rendering/Mireo_Env_System.h"
#include "Rendering/Mireo_Material_System.h"
#include "Rendering/Mireo_Module_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_SortedRender.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Shapes/Mireo_Shape_System.h"
#include "SpecialFX/Mireo_Skybox.h"

#include <chrono>

namespace
{
// The y axis points down, so a negative y lifts the eyes above the start position, which is on the
// ground.
constexpr Mireo_Vector_3 EYES_ABOVE_FEET = { 0.0f, -1.7f, 0.0f };

// The defaults come before position and orientation, so that they can't undo them.
void LookFromStartPosition( const Mireo_Env& xEnvironment )
{
    Mireo_Camera::SetNumberOfCameras( 1 );
    Mireo_Camera::SetCurrentCamera( 0 );
    Mireo_Camera::SetDefaults();
    Mireo_Camera::SetPosition( xEnvironment.GetStartPosition( 0 ) + EYES_ABOVE_FEET );
    Mireo_Camera::SetOrientation( xEnvironment.GetStartOrientation( 0 ) );
}

// The constant is there for its initialiser, which enters both counters while the program's static
// objects are set up.
const bool s_bCounted =
    Driver::AddCounter( "visible modules", [] { return Mireo_PlatformRender::GetModuleStatistics().m_uModules; } ) &&
    Driver::AddCounter( "photon passes", [] { return Mireo_PlatformRender::GetModuleStatistics().m_uPhotonPasses; } );
}

Driver_Level::Driver_Level( const std::string& xName )
{
    Tovak_Menu_Scene::Stop(); // its cutscene goes with the reset
    Mireo_Core::Reset();
    Tovak_Game_Mode::SetGameModeType( TOVAK_GAME_MODE_SINGLE_PLAYER ); // its entities ask
    // A failed load throws out of the constructor, so `level` never gets to set the scene. The
    // environment is tested too, because it is dereferenced below.
    if ( !Tovak_LoadEnvironment::LoadEnvironment( Tovak_Platform_Core::GetEnvironmentFileName( xName.c_str() ) ) ||
         !Mireo_Env_System::GetEnvironment() )
        throw Driver_Failure( "there is no such level" );

    Mireo_PlatformRender::s_bClearColour = false;
    LookFromStartPosition( *Mireo_Env_System::GetEnvironment() );
    Mireo_Dynamics_System::Update(); // the first one allocates, for its tree of the level's static things
}

Driver_Level::~Driver_Level()
{
    // By themselves the items would go only after this body, and so after the reset. They are
    // cleared here to keep the promise that they are destroyed before the level.
    m_apxItems.clear();
    Mireo_Core::Reset();
}

Driver_Level& Driver_Level::Get()
{
    // Null when there is no scene, and also when the scene is of another kind.
    auto* pxLevel = dynamic_cast<Driver_Level*>( Driver::GetScene() );
    if ( !pxLevel )
        throw Driver_Failure( "no level is shown" );
    return *pxLevel;
}

void Driver_Level::Update()
{
    Mireo_Env_System::Update();
    for ( const auto& pxItem : m_apxItems )
        pxItem->Update();
    Mireo_Dynamics_System::Update();

    // Counts down, so that camera 0 is the current one when the loop ends and Render begins.
    for ( int iCamera = Mireo_Camera::GetNumberOfCameras() - 1; iCamera >= 0; --iCamera )
    {
        Mireo_Camera::SetCurrentCamera( iCamera );
        Mireo_Module_System::UpdateVisibleModules();
    }
}

void Driver_Level::Render()
{
    Mireo_Skybox::Render();
    Mireo_Module_System::RenderModules();
    Mireo_SortedRender::Begin();
    for ( const auto& pxItem : m_apxItems )
        pxItem->Render();
    Mireo_SortedRender::Flush();
}

DRIVER_WORD( "level", "NAME", "loads a level and shows it without a running game, from its first start position" )
{
    const std::string xName = xArguments.Word();
    // The old level must go before the new one is built. Otherwise its destructor would reset the
    // engine after the new level had been loaded into it.
    Driver::SetScene( nullptr );
    const auto xStart = std::chrono::steady_clock::now();
    Driver::SetScene( std::make_unique<Driver_Level>( xName ) );
    const std::chrono::duration<double, std::milli> xTaken = std::chrono::steady_clock::now() - xStart;
    Driver::Print( "level %s: %d modules, %zu shapes, loaded in %.0f ms", xName.c_str(),
                   Mireo_Module_System::GetNumberOfModules(), Mireo_Shape_System::GetShapes().size(), xTaken.count() );
}

DRIVER_WORD( "leave", "", "ends what `level` or `tools` shows, and the game goes on" )
{
    Driver::SetScene( nullptr );
}

DRIVER_WORD( "camera", "X Y Z HEADING PITCH", "in degrees: heading 0 looks along +z, 90 along +x; pitch 90 straight up (-y)" )
{
    Mireo_Camera::SetCurrentCamera( 0 );
    Mireo_Camera::SetPosition( xArguments.Vector() );
    // Read into a variable first, because the script gives the heading before the pitch and the
    // Euler angles take the pitch first: `90 30` becomes pitch 30, heading 90.
    const float fHeading = Mireo_Maths::DegToRad( xArguments.Float() );
    Mireo_Camera::SetOrientation( Mireo_Euler_3{ Mireo_Maths::DegToRad( xArguments.Float() ), fHeading, 0.0f } );
}

DRIVER_WORD( "zoom", "DEGREES", "the camera's field of view; it starts at 90" )
{
    Mireo_Camera::SetCurrentCamera( 0 );
    Mireo_Camera::SetFieldOfView( Mireo_Maths::DegToRad( xArguments.Float() ) );
}

DRIVER_WORD( "ray", "X Y Z DX DY DZ", "what a ray meets: distance, normal, material, entity" )
{
    // Braces evaluate from left to right, so the start is read before the direction. The direction
    // may have any length but zero: `0 0 5` is the same as `0 0 1`.
    const Mireo_LOS_OutputData& xHit =
        Mireo_LOS::TestLOS( { .m_xStart = xArguments.Vector(), .m_xDirection = xArguments.Vector().Normalised() } );
    if ( xHit.m_fDistanceToIntersection >= MIREO_LOS_MAX_DISTANCE )
        return Driver::Print( "ray: nothing" );

    const Mireo_Material* pxMaterial = Mireo_Material_System::GetMaterial( xHit.m_sMaterialID );
    const char* szTexture = pxMaterial ? Mireo_TextureManagement::GetTextureName( pxMaterial->m_iTextureID ) : nullptr;
    Driver::Print( "ray: distance %.2f, normal %s, material %u %s, entity %u", xHit.m_fDistanceToIntersection,
                   Driver::ToText( xHit.m_xHitNormal ).c_str(), pxMaterial ? pxMaterial->m_uGameMaterial : 0,
                   szTexture ? szTexture : "none", xHit.m_uHitEntity );
}
