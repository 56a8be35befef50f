#include "Entity/Player/Tovak_PlayerEntity.h"

#include "Camera/Tovak_CameraEffects.h"
#include "Camera/Tovak_Camera_System.h"
#include "Core/Mireo_Assert.h"
#include "Entity/Player/Tovak_PlayerAmbience.h"
#include "Entity/Player/Tovak_PlayerConsoles.h"
#include "Entity/Tovak_EntityClass.h"
#include "Game/Tovak_Game_Mode.h"
#include "Hud/Tovak_HUD.h"
#include "Hud/Tovak_WeaponPickupCache.h"
#include "Interface/Tovak_Action_Prompt.h"
#include "Interface/Tovak_Inventory_Mode.h"
#include "Network/Mireo_MessageRecords.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_Message_Player.h"
#include "SpecialFX/Mireo_Extended_Particle_Rain_System.h"
#include "Weapons/Tovak_Weapon_System_Client.h"

namespace
{
// Fractions of the screen.
constexpr float PLAYER_PROMPT_LEFT = 0.075f;
constexpr float PLAYER_PROMPT_TOP = 0.14f;
constexpr float PLAYER_PROMPT_RIGHT = 0.85f;

constexpr float PLAYER_HEART_RISE_SECONDS = 50.0f;
constexpr float PLAYER_HEART_FALL_SECONDS = 25.0f;

constexpr uint32_t PLAYER_WAITING_RESTRICTIONS =
    TovakRestriction_NoOptics | TovakRestriction_NoActions | TovakRestriction_NoMoving;

constexpr Mireo_RainTemplate s_xPlayerRainTemplate = { .m_iDropsPerLayer = 80,
                                                       .m_iLayers = 3,
                                                       .m_fNearestLayer = 10.0f,
                                                       .m_fFallSpeed = 20.0f,
                                                       .m_fWindFactor = 0.1333f,
                                                       .m_fConeAngle = 0.131f,
                                                       .m_fTilt = Mireo_Maths::Pi / 4,
                                                       .m_afSizeFactors = { 0.04f, 0.04f, 0.04f },
                                                       .m_uFirstGeneratorTemplate = 768 };
}

Tovak_PlayerEntity::Tovak_PlayerEntity( int iLocalIndex )
    : m_iLocalIndex( iLocalIndex ), m_pxCommands( std::make_unique<Tovak_CommandState>() ),
      m_pxConsoles( std::make_unique<Tovak_PlayerConsoles>( *this ) ),
      m_pxCameraEffects( std::make_unique<Tovak_CameraEffects>() ),
      m_pxInventoryMode( std::make_unique<Tovak_Inventory_Mode>( *this ) ),
      m_pxActionPrompt(
          std::make_unique<Tovak_Action_Prompt>( *this, PLAYER_PROMPT_LEFT, PLAYER_PROMPT_TOP, PLAYER_PROMPT_RIGHT ) ),
      m_pxPickupCache( std::make_unique<Tovak_WeaponPickupCache>() )
{
    m_usClassification = TovakEntityClass_PlayerState;
    Reset();
}

Tovak_PlayerEntity::~Tovak_PlayerEntity()
{
    Release();
    --s_iNumberOfPlayerEntities;
    if ( Mireo_Network::IsInitialised() )
        SendReliably( Mireo_Network::CreateMessage( MIREO_MSG_PLAYER_LEFT, Mireo_Message_PlayerLeft{ GetGuid() } ),
                      MIREO_DEST_SERVER );
}

void Tovak_PlayerEntity::Restart()
{
    Release();
    Reset();
}

void Tovak_PlayerEntity::Release()
{
    m_pxConsoles->Clear();
    m_pxHUD.reset();
    m_pxAmbience.reset();
    m_pxRain.reset();
    m_pxCameraSystem.reset();
    m_pxWeaponSystem.reset();
    m_xHeartRate.reset();
}

void Tovak_PlayerEntity::Reset()
{
    const bool bNetworked = Tovak_Game_Mode::IsGameNetworked();
    m_xState = {};
    m_xState.m_uRestrictions = bNetworked ? PLAYER_WAITING_RESTRICTIONS | TovakRestriction_NoFire : 0;
    m_xPosture = {};
    m_xLean.Clear();
    m_xAim = {};
    m_xFire = {};
    m_xWish = {};
    m_xOptics = {};
    m_xViewing = {};
    m_xViewing.m_uSpectateTargetGuid = GetGuid();
    m_bFiredThisFrame = m_bKnifeSoundPending = false;
    m_iObjectiveMarker = NO_OBJECTIVE_MARKER;

    *m_pxCommands = {};
    Tovak_Message_Player::ResetCommandState( *this );
    m_pxCameraEffects->Reset();
    m_pxInventoryMode->Reset();
    m_pxActionPrompt->Reset();
    m_pxPickupCache->Clear();

    m_xHeartRate.emplace( Tovak_HeartRate::RESTING_RATE, Tovak_HeartRate::SECOND_BEAT_RATIO, PLAYER_HEART_RISE_SECONDS );
    m_xHeartRate->SetFallTime( PLAYER_HEART_FALL_SECONDS );
    m_pxWeaponSystem = std::make_unique<Tovak_Weapon_System_Client>( this, GetGuid() );
    m_pxCameraSystem = std::make_unique<Tovak_Camera_System>( *this, GetCameraIndex() );
    m_pxAmbience = std::make_unique<Tovak_PlayerAmbience>();
    if ( !bNetworked )
    {
        m_pxRain = std::make_unique<Mireo_Extended_Particle_Rain_System>( &s_xPlayerRainTemplate );
        m_pxRain->m_iCameraIndex = GetCameraIndex();
    }
    RebuildHUD(); // last: its items look at all the rest
}

void Tovak_PlayerEntity::RebuildHUD()
{
    m_pxHUD.reset();
    if ( m_pxCameraSystem )
        m_pxHUD = Tovak_HUD::Create( *this );
}

void Tovak_PlayerEntity::SetMultiplayerState( Tovak_MultiplayerPlayerState eState )
{
    if ( eState == m_xState.m_eMultiplayerState || !m_pxCameraSystem ||
         !MIREO_VERIFY( eState < TovakPlayer_NumberOfStates, "Unhandle multiplayer player state." ) )
    {
        return;
    }

    m_xViewing.m_fDeadcamSeconds = 0.0f;
    if ( std::exchange( m_xState.m_eMultiplayerState, eState ) == TovakPlayer_Respawning )
    {
        m_pxCameraSystem->SetThirdPersonMode( TovakCamera_ThirdPerson );
        m_pxCameraSystem->RestoreThirdPerson();
        m_pxCameraSystem->m_eStoredMode = TovakCamera_ThirdPerson;
        m_xOptics.m_eFPMode = TovakFirstPerson_None;
    }

    RestrictByState();
    if ( eState == TovakPlayer_Deadcam )
        ChooseSpectateTarget();
}

void Tovak_PlayerEntity::HoldControls( bool bHold )
{
    if ( bHold )
        m_xState.m_uRestrictions = PLAYER_WAITING_RESTRICTIONS | TovakRestriction_NoFire;
    else
        RestrictByState();
}

// One who is dying keeps what he had.
void Tovak_PlayerEntity::RestrictByState()
{
    switch ( GetMultiplayerState() )
    {
    case TovakPlayer_Limbo: m_xState.m_uRestrictions = PLAYER_WAITING_RESTRICTIONS | TovakRestriction_NoFire; break;
    case TovakPlayer_Spectate:
    case TovakPlayer_Respawning: m_xState.m_uRestrictions = PLAYER_WAITING_RESTRICTIONS; break;
    case TovakPlayer_Playing: m_xState.m_uRestrictions = 0; break;
    default: break;
    }
}
