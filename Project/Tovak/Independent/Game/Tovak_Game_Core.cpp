// The life of a game, and its local players.

#include "Game/Tovak_Game_Core.h"

#include "Ai/Tovak_AI_Hearing.h"
#include "Ai/Tovak_AI_Navigation.h"
#include "Ai/Tovak_AI_Speech.h"
#include "Ai/Tovak_AI_Vision.h"
#include "Camera/Mireo_Camera.h"
#include "Camera/Tovak_Camera_Effects_System.h"
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"
#include "Core/Tovak_Platform_Core.h"
#include "Cutscene/Mireo_Cutscene.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "Damage/Tovak_Damage_System.h"
#include "Director/Tovak_Director_Vehicle.h"
#include "Dynamics/Mireo_Ragdoll.h"
#include "Entity/Event/Tovak_ServerEntity_AIMiscData.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Wind.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Tovak_ServerEntity_Event.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Spawn_System.h"
#include "Game/Tovak_LoadEnvironment.h"
#include "Game/Tovak_Mission_State.h"
#include "Game/Tovak_Mission_System.h"
#include "Los/Tovak_Space_Partitioning_LOS.h"
#include "Mesh/Tovak_Env_System.h"
#include "Multiplayer/Mireo_Multiplayer_Comms_System.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Network/Mireo_Network.h"
#include "Rendering/Mireo_Env_System.h"
#include "Rendering/Mireo_Fog.h"
#include "Sound/Mireo_MetaMusic_System.h"
#include "Sound/Mireo_Music.h"
#include "Sound/Mireo_Sound_System.h"
#include "Sound/Mireo_StreamingBackgroundSound_System.h"
#include "Sound/Tovak_Music_System.h"
#include "Sound/Tovak_Sound.h"

namespace
{
constexpr float GAME_FIELD_OF_VIEW = Mireo_Maths::DegToRad( 75.0f );

// Every level starts with this wind.
constexpr float WIND_MINIMUM = 0.0f;
constexpr float WIND_MEAN = 0.4f;
constexpr float WIND_MAXIMUM = 1.0f;
constexpr Mireo_Vector_3 WIND_DIRECTION = { 1.0f, 0.0f, 1.0f };

constexpr const char* NETWORK_CHARACTERS_FILE = "misc\\MpChars\\MpChars.mro";
constexpr uint32_t NETWORK_CHARACTERS_BYTES = 6'000'000;
constexpr float NETWORK_CHARACTERS_SHARE = 0.2f; // of the loading bar

std::vector<std::unique_ptr<Tovak_PlayerEntity>> s_ppxPlayerStorage;

void FitObjectMapToLevel()
{
    const Mireo_Env* const pxEnvironment = Mireo_Env_System::GetEnvironment();
    if ( !pxEnvironment ) // the load has failed, and said so
        return;

    Mireo_AABB xBounds = MIREO_EMPTY_AABB;
    Tovak_Env_System::GetEnvironmentBounds( pxEnvironment, xBounds );
    Tovak_Space_Partitioning_LOS::SetMapBounds( xBounds );
}

// What a start and a restart share.
void StartSystems()
{
    Tovak_Director_Vehicle::ResetStatics();
    Tovak_AI_Hearing::Reset();
    Mireo_Ragdoll::Initialise();
    Tovak_Game_Spawn_System::Reset();
    Tovak_AI_Speech::Reset();
    Tovak_Sound::ResetAudibleSounds();
    Tovak_Camera_Effects_System::Reset();

    for ( const std::unique_ptr<Tovak_PlayerEntity>& pxPlayer : s_ppxPlayerStorage )
        pxPlayer->Restart();
    Tovak_Damage_System::Initialise();
    Tovak_Music_System::Reset();
}

// What an end and a restart share.
void EndSystems()
{
    Tovak_Damage_System::End();
    Tovak_AI_Hearing::End();
    Mireo_Ragdoll::DestroyAll();
}
}

// ---- Life

void Tovak_Game_Core::Initialise( int iNumberOfPlayers )
{
    Tovak_Platform_Core::SetWaitWhileInactive();
    Mireo_Font_System::SelectFontByName( TOVAK_MENU_FONT );
    for ( int iPlayer = 0; iPlayer < iNumberOfPlayers; ++iPlayer )
        s_ppxPlayerStorage.push_back( std::make_unique<Tovak_PlayerEntity>( iPlayer ) );

    Mireo_Multiplayer_Comms_System::Initialise();
    Mireo_Cutscene_System::SetLetterboxAspect( 4.0f, 3.0f );
    Mireo_Cutscene_System::s_pfnDrawCameraEffects = Tovak_Camera_Effects_System::Update;
    s_bInitialised = true;
    s_bFirstFrameDone = false;
}

void Tovak_Game_Core::Start()
{
    Mireo_Font_System::SelectFontByName( TOVAK_MENU_FONT );
    Mireo_Network::WaitForClientGuids();
    Mireo_Camera::SetNumberOfCameras( GetNumberOfPlayers() );
    Mireo_Sound_System::Update();
    Tovak_Mission_State::Reset();

    Mireo_Cutscene_System::StopAllCutscenes();
    StartLevel();
    Tovak_AI_Vision::ResetFirstPass();
    Tovak_AI_Vision::ResetSecondPass();
    Tovak_AI_Speech::ResetCounters();
    FitObjectMapToLevel();

    s_bStarted = true;
    s_bFirstFrameDone = false;
    StartSystems();
}

void Tovak_Game_Core::StartLevel()
{
    if ( !Mireo_Network::IsServer() )
        return;

    Tovak_ServerEntity_Wind::SetWind( WIND_MINIMUM, WIND_MEAN, WIND_MAXIMUM, WIND_DIRECTION );
    Tovak_ServerEntity_AIMiscData::StartLevel();
}

// Open menus stay until the next frame, for one of them may be the caller.
void Tovak_Game_Core::Restart()
{
    EndSystems();
    Tovak_Mission_State::Reset();
    Mireo_Sound_System::ReleaseFinishedSounds();
    Mireo_Music::Stop( 0.0f );
    Mireo_MetaMusic_System::Stop( true );
    StartSystems();
}

void Tovak_Game_Core::End()
{
    if ( !MIREO_VERIFY( s_bStarted, "Trying to End the game without having Started it" ) )
        return;

    for ( const std::unique_ptr<Tovak_PlayerEntity>& pxPlayer : s_ppxPlayerStorage )
        pxPlayer->Release();
    EndSystems();
    Tovak_Camera_Effects_System::Reset(); // a fade would leave the menus quiet
    Tovak_Menu_System::Exit();
    ResetPause(); // the next game, on another map, is asked for pages before its first frame
    Mireo_StreamingBackgroundSound_System::CloseSlots();
    Mireo_Sound_System::PauseAllSounds();
    Tovak_AI_Navigation::Destroy();
    Tovak_AI_Speech::End();
    s_bStarted = false;
    s_bFirstFrameDone = false;
}

void Tovak_Game_Core::Reset()
{
    if ( !MIREO_VERIFY( s_bInitialised, "Trying to shutdown without initialising first" ) )
        return;

    if ( s_bStarted )
        End();
    ResetPause();
}

void Tovak_Game_Core::Shutdown()
{
    Reset();
    Mireo_Cutscene_System::s_pfnDrawCameraEffects = nullptr;
    Mireo_Fog::SetEnabled( false );
    s_ppxPlayerStorage.clear();
    s_bInitialised = false;
}

bool Tovak_Game_Core::LoadLevel()
{
    const int eMission = Tovak_Mission_System::GetCurrentMission();
    if ( !MIREO_VERIFY( eMission != TOVAK_MISSION_NULL, "Null mission." ) )
        return false;

    Tovak_Menu_Splash_Screen_System::StartLoadingScreen( Tovak_Mission_System::GetLoadingCaption( eMission ) );
    if ( !Tovak_LoadEnvironment::ChooseLevelOfMission( eMission ) )
        return false;
    MIREO_ASSERT( Tovak_Game_Mode::IsGameNetworked(), "I thought this was only used for Multiplayer" );

    Mireo_Chunk_Loaders::SetTotalLoadSize( NETWORK_CHARACTERS_BYTES );
    Tovak_Menu_Splash_Screen_System::AttachLoadingBar( NETWORK_CHARACTERS_SHARE );
    if ( !Mireo_Chunk_Loaders::LoadFile( NETWORK_CHARACTERS_FILE ) )
        return false;
    Mireo_Chunk_Loaders::SetTotalLoadSize( Tovak_LoadEnvironment::USUAL_LEVEL_BYTES );
    Tovak_Menu_Splash_Screen_System::AttachLoadingBar( 1.0f );
    if ( !Tovak_LoadEnvironment::LoadCurrentLevel() )
        return false;

    Tovak_ServerEntity_Event::UpdateAll();
    Tovak_Mission_System::SetCurrentMission( eMission );
    return true;
}

// ---- Players and their views

int Tovak_Game_Core::GetNumberOfPlayers()
{
    return static_cast<int>( s_ppxPlayerStorage.size() );
}

Tovak_PlayerEntity* Tovak_Game_Core::GetPlayer( int iPlayer )
{
    return iPlayer >= 0 && iPlayer < GetNumberOfPlayers() ? s_ppxPlayerStorage[iPlayer].get() : nullptr;
}

std::span<const std::unique_ptr<Tovak_PlayerEntity>> Tovak_Game_Core::GetPlayers()
{
    return s_ppxPlayerStorage;
}

Tovak_PlayerEntity* Tovak_Game_Core::FindPlayerByGuid( uint32_t uGuid )
{
    // One who is being deleted has left a null behind.
    const auto pxFound = std::ranges::find_if( s_ppxPlayerStorage, [=]( const std::unique_ptr<Tovak_PlayerEntity>& pxPlayer ) {
        return pxPlayer && pxPlayer->GetGuid() == uGuid;
    } );
    return pxFound == s_ppxPlayerStorage.end() ? nullptr : pxFound->get();
}

float Tovak_Game_Core::GetFieldOfView()
{
    return s_bInitialised ? GAME_FIELD_OF_VIEW : Mireo_Camera::fDEFAULT_FIELD_OF_VIEW;
}

void Tovak_Game_Core::SetPlayerViewport( int iPlayer )
{
    Mireo_Camera::SetCurrentCamera( iPlayer );
    if ( GetNumberOfPlayers() == 1 )
        Mireo_Camera::SetViewport( {} );
    else if ( GetNumberOfPlayers() == 2 )
        Mireo_Camera::SetViewport( { .m_fHeight = 0.5f, .m_fY = iPlayer % 2 == 0 ? 0.0f : 0.5f } );
    Mireo_Camera::SetStandardFieldOfView( GAME_FIELD_OF_VIEW );
}

void Tovak_Game_Core::SetPlayerKeyConfig( int iPlayer, const Tovak_PlayerKeyConfig& xConfig )
{
    if ( MIREO_VERIFY( iPlayer == 0, "Trying to assign keys for multiple players on single-player platform" ) )
        Tovak_PlayerKeyConfig::GetPlayerKeyTable() = xConfig.GetKeysInPlay();
}

// ---- Cutscenes and input

bool Tovak_Game_Core::IsCutscenePlaying()
{
    return Mireo_Cutscene_System::s_bCameraCutsceneActive;
}

bool Tovak_Game_Core::IsAnyCutsceneRunning()
{
    return !Mireo_Cutscene_System::GetCurrentCutscenes().empty();
}

bool Tovak_Game_Core::IsCameraCutscenePlaying()
{
    return std::ranges::any_of( Mireo_Cutscene_System::GetCurrentCutscenes(), &Mireo_Cutscene::HoldsCamera );
}

bool Tovak_Game_Core::IsPlayerInputActive()
{
    return ( Tovak_Game_Server::IsInitialised() || Tovak_Game_Client::IsClientReady() ) && s_bStarted && s_bFirstFrameDone &&
           !IsPaused() && !IsCutscenePlaying();
}
