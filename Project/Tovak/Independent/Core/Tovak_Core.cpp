#include "Core/Tovak_Core.h"

#include "ChunkSystem/Tovak_Chunk_Loader.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_String.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Platform_Core.h"
#include "Entity/Tovak_Entity_System.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Rendering/Mireo_PlatformRender.h"

void Tovak_Core::Initialise()
{
    MIREO_PENDING( "start the game's systems" );
    Tovak_Entity_System::InstallHooks();
    Tovak_Chunk_Loader::Register();
    Tovak_Game_Profile_Manager::Initialise();
    Tovak_Platform_Core::InitialiseGameResources();
}

void Tovak_Core::Shutdown()
{
    MIREO_PENDING( "shut the game's systems down" );
    Tovak_Game_Profile_Manager::Shutdown();
    Tovak_Platform_Core::ShutdownGameResources();
}

bool Tovak_Core::Frame()
{
    MIREO_PENDING( "run the handlers of the states" );
    s_eState = s_eNextState;
    Mireo_Timers::Update();
    Mireo_Input_System::Update();
    Mireo_PlatformRender::BeginFrame();
    Mireo_PlatformRender::EndFrame();
    return s_eState != TOVAK_CORE_STATE_QUIT;
}

void Tovak_Core::SetState( Tovak_Core_State eState )
{
    s_eNextState = eState;
}

void Tovak_Core::SetDefaultPlayerName( const Mireo_UnicodeChar* wszName )
{
    Mireo_String::Copy( s_wszDefaultPlayerName, wszName );
}
