#include "Game/Tovak_Game_Core.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Platform_Core.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Player/Tovak_PlayerKeyConfig.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Mission_State.h"
#include "Los/Tovak_Space_Partitioning_LOS.h"
#include "Menus/Mireo_Menu_Screen.h"
#include "Mesh/Tovak_Env_System.h"
#include "Network/Mireo_Network.h"
#include "Rendering/Mireo_Env_System.h"
#include "Rendering/Mireo_PlatformRender.h"

static std::vector<std::unique_ptr<Tovak_PlayerEntity>> s_ppxPlayerStorage;

// Over the last picture, which the back buffer keeps.
static void RenderUnplayableNotice()
{
    constexpr Mireo_ScreenRectangle BAND = { 0.0f, 0.8f, 1.0f, 0.92f };

    Mireo_PlatformRender::BeginFrame();
    Mireo_PlatformRender::SetFullScreenViewport();
    Mireo_Menu_Screen::DrawRectangle( BAND, TOVAK_MENU_COLOUR_BLACK );
    Mireo_PlatformRender::FlushScreenQuads();
    Mireo_Font_System::DrawTextInRectangle( u"Missions can't be played yet. Escape leads back to the menu.", &BAND, 0.0f, 0.0f,
                                            1.0f, Mireo_Menu_Screen::GetTextScale() * TOVAK_MENU_TEXT_SIZE_BUTTON,
                                            TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_FORMAT_CENTRE | MIREO_TEXTFORMAT_RECTANGLE );
    Mireo_PlatformRender::EndFrame();
}

static void FitObjectMapToLevel()
{
    const Mireo_Env* const pxEnvironment = Mireo_Env_System::GetEnvironment();
    if ( !pxEnvironment ) // the load has failed, and said so
        return;

    Mireo_AABB xBounds = MIREO_EMPTY_AABB;
    Tovak_Env_System::GetEnvironmentBounds( pxEnvironment, xBounds );
    Tovak_Space_Partitioning_LOS::SetMapBounds( xBounds );
}

void Tovak_Game_Core::Initialise( int iNumberOfPlayers )
{
    Tovak_Platform_Core::SetWaitWhileInactive();
    Mireo_Font_System::SelectFontByName( TOVAK_MENU_FONT );
    for ( int iPlayer = 0; iPlayer < iNumberOfPlayers; ++iPlayer )
        s_ppxPlayerStorage.push_back( std::make_unique<Tovak_PlayerEntity>( iPlayer ) );
    MIREO_PENDING( "set up chat and cutscene cameras" );
    s_bInitialised = true;
}

void Tovak_Game_Core::Start()
{
    Mireo_Network::WaitForClientGuids();
    Tovak_Mission_State::Reset();
    FitObjectMapToLevel();
    MIREO_PENDING( "start the cameras, wind, AI, players, damage and music" );
    s_bStarted = true;
}

void Tovak_Game_Core::Restart()
{
    MIREO_PENDING( "end and start the systems of a running game" );
}

void Tovak_Game_Core::End()
{
    if ( !MIREO_VERIFY( s_bStarted, "Trying to End the game without having Started it" ) )
        return;

    MIREO_PENDING( "end the players, damage, sounds, AI, ragdolls and spawning" );
    Tovak_Menu_System::Exit();
    s_bStarted = false;
}

void Tovak_Game_Core::Reset()
{
    if ( !MIREO_VERIFY( s_bInitialised, "Trying to shutdown without initialising first" ) )
        return;

    if ( s_bStarted )
        End();
    MIREO_PENDING( "clear the pause and its requests" );
}

void Tovak_Game_Core::Shutdown()
{
    Reset();
    MIREO_PENDING( "switch the fog off" );
    s_ppxPlayerStorage.clear();
    s_bInitialised = false;
}

bool Tovak_Game_Core::Update()
{
    MIREO_PENDING( "run and draw a frame of the game, in place of the notice and its way out" );
    Mireo_Input_System::Update();
    if ( Mireo_Input_System::IsKeyPressed( MireoKey_Escape ) )
        Tovak_Mission_State::RequestQuitMission();
    RenderUnplayableNotice();

    Tovak_Mission_State::Update();
    Mireo_Timers::Update();
    return !Tovak_Mission_State::HasMissionEnded();
}

Tovak_PlayerEntity* Tovak_Game_Core::GetPlayer( int iPlayer )
{
    return iPlayer >= 0 && iPlayer < std::ssize( s_ppxPlayerStorage ) ? s_ppxPlayerStorage[iPlayer].get() : nullptr;
}

Tovak_PlayerEntity* Tovak_Game_Core::FindPlayerByGuid( uint32_t )
{
    return MIREO_PENDING( "look among the local players" );
}

void Tovak_Game_Core::RequestResume()
{
    MIREO_PENDING( "leave the pause with the next update" );
}

void Tovak_Game_Core::SetPlayerKeyConfig( int iPlayer, const Tovak_PlayerKeyConfig& xConfig )
{
    if ( MIREO_VERIFY( iPlayer == 0, "Trying to assign keys for multiple players on single-player platform" ) )
        Tovak_PlayerKeyConfig::GetPlayerKeyTable() = xConfig.m_aiKeys;
}

bool Tovak_Game_Core::LoadLevel()
{
    return MIREO_PENDING( "load level" );
}

void Tovak_Game_Core::Render()
{
    MIREO_PENDING( "render" );
}

void Tovak_Game_Core::RequestInGameMenu()
{
    MIREO_PENDING( "request in game menu" );
}

void Tovak_Game_Core::RequestMap()
{
    MIREO_PENDING( "request map" );
}

void Tovak_Game_Core::RequestModePauseMenu( Tovak_Pause_Request )
{
    MIREO_PENDING( "request mode pause menu" );
}

void Tovak_Game_Core::RequestTeamSelectMenu( Tovak_Pause_Request )
{
    MIREO_PENDING( "request team select menu" );
}

void Tovak_Game_Core::RequestGameInfoMenu( Tovak_Pause_Request )
{
    MIREO_PENDING( "request game info menu" );
}

void Tovak_Game_Core::ClearPauseRequests()
{
    MIREO_PENDING( "clear pause requests" );
}

void Tovak_Game_Core::PauseByType( Tovak_Pause_Type )
{
    MIREO_PENDING( "pause by type" );
}

void Tovak_Game_Core::ClosePauseScreen()
{
    MIREO_PENDING( "close pause screen" );
}

void Tovak_Game_Core::Pause()
{
    MIREO_PENDING( "pause" );
}

void Tovak_Game_Core::Unpause()
{
    MIREO_PENDING( "unpause" );
}

bool Tovak_Game_Core::IsPaused()
{
    return MIREO_PENDING( "is paused" );
}

Tovak_Pause_Screen Tovak_Game_Core::GetPauseScreen()
{
    return MIREO_PENDING( "get pause screen" );
}

bool Tovak_Game_Core::IsMissionEndedAwaitingIntermap()
{
    return MIREO_PENDING( "is mission ended awaiting intermap" );
}

bool Tovak_Game_Core::QuickSave()
{
    return MIREO_PENDING( "quick save" );
}

bool Tovak_Game_Core::QuickLoad()
{
    return MIREO_PENDING( "quick load" );
}

int Tovak_Game_Core::GetNumberOfPlayers()
{
    return MIREO_PENDING( "get number of players" );
}

float Tovak_Game_Core::GetFieldOfView()
{
    return MIREO_PENDING( "get field of view" );
}

void Tovak_Game_Core::SetPlayerViewport( int )
{
    MIREO_PENDING( "set player viewport" );
}

bool Tovak_Game_Core::IsCutscenePlaying()
{
    return MIREO_PENDING( "is cutscene playing" );
}

bool Tovak_Game_Core::IsAnyCutsceneRunning()
{
    return MIREO_PENDING( "is any cutscene running" );
}

bool Tovak_Game_Core::IsCameraCutscenePlaying()
{
    return MIREO_PENDING( "is camera cutscene playing" );
}

bool Tovak_Game_Core::IsPlayerInputActive()
{
    return MIREO_PENDING( "is player input active" );
}
