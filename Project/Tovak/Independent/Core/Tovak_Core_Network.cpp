// The states of a network game.

#include "Core/Tovak_Core.h"

#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Platform_Core.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Mission_State.h"
#include "Game/Tovak_Mission_System.h"
#include "Menus/Mireo_Menu_System.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Client_Network.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"
#include "Multiplayer/Tovak_Multiplayer_Voting_System.h"
#include "Network/Mireo_Network.h"
#include "VehicleTracks/Tovak_Vehicle_Tracks.h"

namespace
{
using Server = Tovak_Game_Server_Network;
using Client = Tovak_Game_Client_Network;

// No menus are open, so they don't watch their keys.
bool Network_IsBackKeyPressed()
{
    Mireo_Input_System::Update();
    // Several keys may be bound to going back; one of them is enough.
    return std::ranges::any_of( Tovak_Platform_Core::GetMenuKeys(), []( const Mireo_Menu_Key& xKey ) {
        return xKey.m_uActions == MIREO_MENU_INPUT_BACK && Mireo_Input_System::IsKeyPressed( xKey.m_iKey );
    } );
}

bool Network_IsNextMapDue()
{
    // A machine that hosts asks its own server; one that only plays goes by what its client has
    // been told.
    return Server::IsInitialised() ? Server::IsLevelChangeRequested() : Tovak_Game_Client::IsNextMissionRequested();
}
}

// ---- The way in

// The player may open a page from which he can give up. Meanwhile the connection is kept, but makes no progress.
bool Tovak_Core::UpdateNetworkMenus()
{
    // Three cases: no menus, where the back key may open them; menus with an answer, which closes
    // them; and menus still open, which take the frame. On true, UpdateStateNetworkJoin does no
    // joining in this frame.
    if ( !Tovak_Menu_System::AreMenusActive() )
    {
        Tovak_Menu_Splash_Screen_System::SetLoadBarProgress( Tovak_Menu_Splash_Screen_System::KEEP_PROGRESS );
        const bool bOpens = Network_IsBackKeyPressed();
        if ( bOpens )
            Tovak_Menu_System::ReenterFrontEnd( TOVAK_MENU_REENTRY_NOTICE );
        return bOpens;
    }

    if ( Tovak_Menu_System::IsQuitRequested() )
    {
        // Read before Exit closes the menus. Whatever isn't a plain refusal counts as giving up.
        const bool bGivesUp = Tovak_Menu_System::GetLastOperationData() != TOVAK_MENU_ANSWER_DECLINED;
        Tovak_Menu_System::Exit();
        if ( bGivesUp )
        {
            Tovak_Game_Client::Terminate( TOVAK_TERMINATED_UNABLE_TO_CONNECT );
            SetState( TOVAK_CORE_STATE_NETWORK_POST_GAME );
        }
        else
        {
            // The player goes on waiting, so the loading screen is started again. The result is
            // false, and joining continues in this same frame.
            Tovak_Menu_Splash_Screen_System::StartLoadingScreen( nullptr );
        }
        return bGivesUp;
    }

    // An end of the connection isn't acted on here: UpdateStateNetworkJoin tests for it only after
    // the menus have closed.
    Mireo_Timers::Update();
    Mireo_Network::DispatchReceivedMessages();
    Tovak_Menu_System::Update();
    Tovak_Menu_System::Render();
    Mireo_Network::Update();
    return true;
}

void Tovak_Core::UpdateStateNetworkStart()
{
    // A host loads the level for its server first, and its client isn't tried if that fails. A
    // machine without a server loads just the client's. Either way the state is left after this
    // one update.
    if ( ( !Server::IsInitialised() || Server::LoadLevel() ) && Client::LoadLevel() )
    {
        SetState( TOVAK_CORE_STATE_NETWORK_JOIN );
        return;
    }
    Tovak_Game_Client::Terminate( TOVAK_TERMINATED_LEVEL_NOT_LOADED );
    SetState( TOVAK_CORE_STATE_NETWORK_POST_GAME );
}

void Tovak_Core::EnterStateNetworkJoin()
{
    // The host's server goes first, so that it is ready when the client on the same machine joins.
    if ( Server::IsInitialised() )
        Server::JoinGame();
    Client::JoinGame();
}

void Tovak_Core::UpdateStateNetworkJoin()
{
    if ( UpdateNetworkMenus() )
        return;

    Client::UpdateJoining();
    // An ended connection is tested before a valid one. While neither holds, no state is requested
    // and the next frame tries again.
    if ( Tovak_Game_Client::HasConnectionEnded() )
        SetState( TOVAK_CORE_STATE_NETWORK_POST_GAME );
    else if ( Tovak_Game_Client::GetConnectionStatus() == TOVAK_CONNECTION_VALID )
        SetState( TOVAK_CORE_STATE_MULTIPLAYER );
}

void Tovak_Core::ExitStateNetworkJoin( Tovak_Core_State )
{
    // If the player has given up, UpdateNetworkMenus has already closed the menus, and this is a
    // second call.
    Tovak_Menu_System::Exit();
    Tovak_Menu_Splash_Screen_System::ReleaseLoadingScreen();
}

// ---- The game

void Tovak_Core::EnterStateNetworkGame()
{
    Mireo_Timers::ResetNetworkTime();
    if ( Server::IsInitialised() )
        Server::StartPlaying();
    Client::StartGame();
}

void Tovak_Core::UpdateStateNetworkGame()
{
    if ( Server::IsInitialised() )
        Server::Update();
    Client::UpdatePlaying();
    Tovak_Game_Core::Update();

    // Leaving the game wins over a lost connection, and that over a change of map. Only this
    // branch shuts the network down at once; the other two keep server and client for the states
    // that follow.
    if ( s_bQuitForUpdate || Tovak_Mission_State::IsQuitRequested() || Tovak_Game_Client::IsShutdownComplete() )
    {
        Tovak_Mission_System::FreeMissionData();
        ShutDownNetworkGame();
        Tovak_Multiplayer_Voting_System::ClearVoters();
        SetState( s_bQuitForUpdate ? TOVAK_CORE_STATE_QUIT : TOVAK_CORE_STATE_FRONT_END );
    }
    else if ( Tovak_Game_Client::HasConnectionEnded() )
    {
        SetState( TOVAK_CORE_STATE_NETWORK_POST_GAME );
    }
    else if ( Network_IsNextMapDue() )
    {
        Client::LoadNextMission();
        SetState( TOVAK_CORE_STATE_NETWORK_START );
    }
}

// The clock that all machines share goes on during the next load.
void Tovak_Core::ExitStateNetworkGame( Tovak_Core_State )
{
    // After a quit, UpdateStateNetworkGame has already shut down both ends, so each is tested
    // before it is stopped.
    if ( Server::IsInitialised() )
        Server::StopPlaying();
    if ( Client::IsInitialised() )
        Client::StopGame();
    Tovak_Vehicle_Tracks::FreeTrackData();
    Tovak_Game_Info::Log( "CORE: Vehicle Track System SHUTDOWN" );

    // Taken before ResetLevelState, which resets the engine's state, and put back after it.
    const float fNetworkTime = Mireo_Timers::GetNetworkTime();
    ResetLevelState();
    Mireo_Timers::SetNetworkTime( fNetworkTime, true );
    Mireo_Timers::ResetNetworkTime();
}
