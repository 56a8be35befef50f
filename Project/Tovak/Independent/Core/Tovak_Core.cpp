// The life of the game layer, and the machine that runs its states.

#include "Core/Tovak_Core.h"

#include "Animation/Tovak_Animation_Hooks.h"
#include "Animation/Tovak_Cutscene.h"
#include "ChunkSystem/Tovak_Chunk_Loader.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Core.h"
#include "Core/Mireo_String.h"
#include "Core/Tovak_Interrupt.h"
#include "Core/Tovak_Platform_Core.h"
#include "Dynamics/Mireo_Dynamic_Extents.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_Entity_System.h"
#include "Entity/Tovak_Extents.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Briefing_Screen.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode_Data.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_Mission_State.h"
#include "Game/Tovak_Mission_System.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"
#include "Multiplayer/Mireo_GameSpy_GP.h"
#include "Multiplayer/Mireo_Multiplayer_Comms_System.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Client_Network.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"
#include "Multiplayer/Tovak_Multiplayer_Comms_System.h"
#include "Network/Mireo_NetMsg_System.h"
#include "Network/Mireo_Network.h"
#include "Rendering/Mireo_TextureManagement.h"

static constexpr float GAME_GRAVITY = 9.81f; // metres a second squared

// Defined here because the header only declares Tovak_Game_Mode_Data, and an inline member would
// need the complete type.
Tovak_Game_Mode_Data Tovak_Core::s_xLastGameModeData( TOVAK_GAME_MODE_SINGLE_PLAYER );

void Tovak_Core::Initialise()
{
    // Shutdown doesn't take the count back, so a second start after it is refused as well.
    if ( !MIREO_VERIFY( s_iNumCalls == 0, "Tovak_Core::Initialise called more than once" ) )
        return;
    ++s_iNumCalls;

    Tovak_Game_Client::InstallNetworkHooks();
    Tovak_Entity_System::InstallHooks();
    Mireo_Dynamic_Extents::SetHandler( Tovak_Extents::GetEntityExtents );
    Mireo_Dynamics_System::s_fGravity = GAME_GRAVITY;
    Mireo_NetMsg_System::SetPlayerEntityClassForProject( TovakEntityClass_Player );

    // The order matters: a font can be selected by its name only after Platform_LoadFonts has
    // brought it in, and a later Reset would undo both.
    Mireo_Font_System::Reset();
    Platform_LoadFonts();
    Mireo_Font_System::SelectFontByName( TOVAK_MENU_FONT );

    Tovak_Multiplayer_Comms_System::Install();
    Tovak_Animation_Hooks::Install();
    Tovak_Cutscene::Install();
    Tovak_Chunk_Loader::Register();
    Mireo_Multiplayer_Comms_System::LoadWordList();
    Tovak_Platform_Core::InitialiseGameResources();
    Tovak_Mission_System::LeaveOutAbsentLevels();
    Tovak_Game_Profile_Manager::Initialise();
    Tovak_Interrupt::Initialise();
    Tovak_Interrupt::Enable( TOVAK_INTERRUPT_START_UP_CHECK, true );
    Tovak_Core_Save_Data::Initialise();
}

// Save data and interrupts go first, in the reverse of their start. The profile manager goes after
// the platform's resources, although Initialise started it after them too, so this is not a plain
// mirror of Initialise.
void Tovak_Core::Shutdown()
{
    Tovak_Core_Save_Data::Shutdown();
    Tovak_Interrupt::Shutdown();
    Tovak_Platform_Core::ShutdownGameResources();
    Tovak_Game_Profile_Manager::Shutdown();
    Mireo_Multiplayer_Comms_System::Shutdown();
    // Initialise doesn't start this one, so it is shut down only if something else has started it
    // meanwhile.
    if ( Mireo_GameSpy_GP::s_bInitialised )
        Mireo_GameSpy_GP::Shutdown();
}

// The enum value is the index into the table. A null entry means that the state has nothing to do
// at that step, so callers test each pointer before the call. The static_assert checks only the
// number of rows: two rows in the wrong order would still compile, and a new state needs its row
// at the same place as in the enum.
const Tovak_Core::Handlers& Tovak_Core::GetHandlers( Tovak_Core_State eState )
{
    constexpr auto LeaveMenus = []( Tovak_Core_State ) { Tovak_Menu_System::Exit(); };
    // Frame returns false in the very frame in which quit becomes the current state, so the main
    // loop should ask for no further frame that could leave it.
    constexpr auto NeverLeft = []( Tovak_Core_State ) {
        MIREO_FAIL( "This should never be possible, because we should have already shut down" );
    };

    // clang-format off
    static constexpr Handlers s_axHandlers[] =
    {   // enter                       update                      exit
        { nullptr,                     UpdateStateStartUp,         nullptr },
        { EnterStateFrontEnd,          UpdateStateFrontEnd,        ExitStateFrontEnd },
        { EnterStateStartGame,         UpdateStateStartGame,       ExitStateStartGame },
        { nullptr,                     UpdateStateNetworkStart,    ExitStateNetworkStart },
        { EnterStateNetworkJoin,       UpdateStateNetworkJoin,     ExitStateNetworkJoin },
        { Tovak_Briefing_Screen::Open, UpdateStateBriefing,        ExitStateBriefing },
        { nullptr,                     UpdateStateMissionRunning,  ExitStateMissionRunning },
        { EnterStateNetworkGame,       UpdateStateNetworkGame,     ExitStateNetworkGame },
        { EnterStatePostMission,       UpdateStatePostMission,     LeaveMenus },
        { EnterStateNetworkPostGame,   UpdateStateNetworkPostGame, ExitStateNetworkPostGame },
        { EnterStateQuit,              nullptr,                    NeverLeft },
    };
    // clang-format on
    static_assert( std::size( s_axHandlers ) == TOVAK_CORE_STATE_QUIT + 1, "one row per state, in enum order" );
    return s_axHandlers[eState];
}

// The state is tested after the update. If quit is requested by a handler in frame 10, that frame
// still returns true; frame 11 runs the exit and enter handlers and returns false.
bool Tovak_Core::Frame()
{
    Update();
    return s_eState != TOVAK_CORE_STATE_QUIT;
}

// A request for the state that is already current is carried out like any other: its exit handler
// runs, then its enter handler. The new state also gets its first update in the same frame.
void Tovak_Core::Update()
{
    // The request is taken first: one that these handlers make is for the next frame.
    if ( const std::optional<Tovak_Core_State> eNext = std::exchange( s_eNextState, std::nullopt ) )
    {
        // The exit handler still sees the old state in s_eState and learns the new one from its
        // argument, so it can keep what the next state goes on using.
        if ( const auto pfnExit = GetHandlers( s_eState ).m_pfnExit )
            pfnExit( *eNext );
        s_eState = *eNext;
        if ( const auto pfnEnter = GetHandlers( s_eState ).m_pfnEnter )
            pfnEnter();
    }
    if ( const auto pfnUpdate = GetHandlers( s_eState ).m_pfnUpdate )
        pfnUpdate();
    // Runs in each frame, whatever the state, and after the state's own handlers, so it sees what
    // they have just done.
    Tovak_Game_Profile_Manager::Update();
}

// One shared object, built on the first call. Callers change it through the reference, and
// StartLocalServer passes on whatever it holds by then.
Tovak_Game_Mode_Data& Tovak_Core::GetGameModeOptions()
{
    static Tovak_Game_Mode_Data s_xOptions;
    return s_xOptions;
}

void Tovak_Core::SetDefaultPlayerName( const Mireo_UnicodeChar* wszName )
{
    Mireo_String::Copy( s_wszDefaultPlayerName, wszName );
}

// Tovak_Mission_State is reset along with the engine's level, so an outcome that is needed later
// must be copied out first, as RememberLastMission does.
void Tovak_Core::ResetLevelState()
{
    Mireo_Core::Reset();
    Tovak_Mission_State::Reset();
}

void Tovak_Core::StartLocalServer()
{
    Mireo_TextureManagement::RemoveTextureGroup( TOVAK_TEXTURE_GROUP_FRONT_END );
    Tovak_Game_Server::Initialise( GetGameModeOptions() );
}

// Each half is tested by itself, so a start that got no further than the server can be undone too,
// and a call with neither running does nothing.
void Tovak_Core::ShutDownLocalGame()
{
    if ( Tovak_Game_Server::IsInitialised() )
        Tovak_Game_Server::Shutdown();
    if ( Tovak_Game_Client::IsInitialised() )
        Tovak_Game_Client::Shutdown();
}

// The players and the entities take their leave over the network, and by the rules of the mode: both go last.
void Tovak_Core::ShutDownNetworkGame()
{
    // Both are noted before anything is shut down, so the later steps go by what was running at
    // the start. With neither, there is no network game to end, and the entities are left alone.
    const bool bHosts = Tovak_Game_Server_Network::IsInitialised();
    const bool bPlays = Tovak_Game_Client_Network::IsInitialised();
    if ( !bHosts && !bPlays )
        return;

    if ( Tovak_Game_Core::IsInitialised() )
        Tovak_Game_Core::Shutdown();
    Mireo_Entity_System::Reset();
    if ( bHosts )
        Tovak_Game_Server_Network::Shutdown();
    if ( bPlays )
        Tovak_Game_Client_Network::Shutdown();
}

// Does nothing on a machine that isn't the server. Those who restart a mission call it after the
// restart data has been restored.
void Tovak_Core::StartMissionClocks()
{
    if ( Mireo_Network::IsServer() )
        Tovak_ServerEntity_Player::ForEachPlayerStatsTiming( true );
}
