#include "Entity/Player/Tovak_ServerEntity_Player.h"

#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_Timers.h"
#include "Director/Tovak_Director_Corpse.h"
#include "Director/Tovak_Director_Resuscitate.h"
#include "Entity/Tovak_EntityClass.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Spawn_System.h"
#include "Game/Tovak_Mission_System.h"
#include "Game/Tovak_ProfileData.h"
#include "Interface/Tovak_Action_Manager.h"
#include "Interface/Tovak_Auto_Targeting_System.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_Message_Player.h"
#include "Network/Tovak_MsgID.h"
#include "Scoring/Tovak_Score_System.h"
#include "Scoring/Tovak_Stats.h"
#include "Weapons/Tovak_Attachment_Server.h"
#include "Weapons/Tovak_Weapon_System_ServerPlayer.h"

namespace
{
constexpr int SERVER_PLAYER_EYE_COLOUR = 1;
constexpr float SERVER_PLAYER_CREATE_INTERVAL = 2.0f; // seconds; every client asks until it has him
constexpr float SERVER_PLAYER_EARLIEST_RESET = 1.5f;  // seconds after his death

constexpr float SERVER_PLAYER_TARGET_HOLD_SECONDS = 0.5f;
constexpr float SERVER_PLAYER_AIM_HELP_RANGE = 40.0f;
constexpr float SERVER_PLAYER_SCOPE_FINDER_RANGE = 100.0f;

constexpr int SERVER_PLAYER_SECOND_RIFLE_MISSION = 8;
constexpr int SERVER_PLAYER_THIRD_RIFLE_MISSION = 23;

// clang-format off
constexpr struct
{
    Tovak_Item_Type m_eType;
    uint32_t m_uNumber;
    Tovak_Item_Placement m_ePlacement;
} s_axServerPlayerCampaignKit[] =
{
    { TOVAK_ITEM_AMMO_RIFLE,        100, TOVAK_PLACEMENT_NONE },
    { TOVAK_ITEM_PINEAPPLE_GRENADE,   5, TOVAK_PLACEMENT_NONE },
    { TOVAK_ITEM_ROCK,               50, TOVAK_PLACEMENT_NONE },
    { TOVAK_ITEM_MEDKIT,              2, TOVAK_PLACEMENT_SLUNG },
    { TOVAK_ITEM_P38,                 1, TOVAK_PLACEMENT_NONE },
    { TOVAK_ITEM_AMMO_PISTOL,        16, TOVAK_PLACEMENT_NONE },
};
// clang-format on

Tovak_Skin_Type ServerPlayer_ChooseSkin( uint32_t uGuid, std::optional<int> iWanted )
{
    if ( Tovak_Game_Mode::IsGameCoop() )
    {
        MIREO_ASSERT( uGuid == MIREO_GUID_PLAYER_START || uGuid == MIREO_GUID_PLAYER_START + 1, "Unexpected Guid for player" );
        return uGuid == MIREO_GUID_PLAYER_START ? TOVAK_SKIN_PLAYER : TOVAK_SKIN_PLAYER2;
    }

    constexpr uint32_t MODES_WITH_CHOICE =
        TOVAK_GAME_MODE_DEATHMATCH | TOVAK_GAME_MODE_TEAM_DEATHMATCH | TOVAK_GAME_MODE_ASSASSINATION;
    if ( !( Tovak_Game_Mode::GetGameModeType() & MODES_WITH_CHOICE ) )
        return TOVAK_SKIN_PLAYER;

    const Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 );
    const int iSkin = iWanted.value_or( pxProfile ? pxProfile->m_iSkin : TOVAK_SKIN_PLAYER );
    return iSkin > TOVAK_SKIN_NULL && iSkin < TOVAK_NUM_SKIN_TYPES ? static_cast<Tovak_Skin_Type>( iSkin ) : TOVAK_SKIN_PLAYER;
}
}

// ---- Life ----

Tovak_ServerEntity_Player* Tovak_ServerEntity_Player::Create( uint32_t uGuid, std::optional<int> iSkin )
{
    Tovak_ServerEntity_Player* const pxPlayer = new Tovak_ServerEntity_Player( uGuid, iSkin );
    pxPlayer->Begin();
    if ( !Tovak_Game_Mode::IsGameNetworked() ) // there he watches until he enters
        Tovak_Game_Spawn_System::SpawnActor( *pxPlayer, true );
    return pxPlayer;
}

Tovak_ServerEntity_Player::Tovak_ServerEntity_Player( uint32_t uGuid, std::optional<int> iSkin )
    : Mireo_ServerEntity( uGuid ), m_pxWeaponSystem( std::make_unique<Tovak_Weapon_System_ServerPlayer>( uGuid ) ),
      m_pxAimHelp( std::make_unique<Tovak_Auto_Targeting_System>( *this, SERVER_PLAYER_TARGET_HOLD_SECONDS, Mireo_Maths::Pi / 4,
                                                                  SERVER_PLAYER_AIM_HELP_RANGE, true ) ),
      m_pxScopeTargetFinder( std::make_unique<Tovak_Auto_Targeting_System>(
          *this, SERVER_PLAYER_TARGET_HOLD_SECONDS, Mireo_Maths::Pi / 8, SERVER_PLAYER_SCOPE_FINDER_RANGE, false ) ),
      m_pxActionManager( std::make_unique<Tovak_Action_Manager>( *this ) ),
      m_fTimeBombDelay( Tovak_Msg_Player_Commands::DEFAULT_TIME_BOMB_DELAY ), m_fFieldOfView( Tovak_Game_Core::GetFieldOfView() ),
      m_fCreationTime( Mireo_Timers::GetTotalGameTime() )
{
    m_usClassification = TovakEntityClass_Player;
    SetObjectFlag( OBJECT_PLAYER, true );
    SetObjectFlag( OBJECT_SOLID, true );
    s_xPlayerList.Add( this );

    m_eTeam = TOVAK_TEAM_PLAYER;
    m_eCharacterType = ServerPlayer_ChooseSkin( uGuid, iSkin );
    SetEyeColour( SERVER_PLAYER_EYE_COLOUR );
    m_pxDynamicObject->m_bCollisionLayer = true;
    m_pxDynamicObject->m_bWalker = true;

    if ( Tovak_Game_Mode::IsGameCoop() )
        m_pxCorpseDirector = std::make_unique<Tovak_Director_Resuscitate>( uGuid );
    else
        m_pxCorpseDirector = std::make_unique<Tovak_Director_Corpse>( uGuid );

    Tovak_Score_System::CreatePlayerScoreObjects( uGuid );
    ResetEquipment();
}

Tovak_ServerEntity_Player::~Tovak_ServerEntity_Player()
{
    s_xPlayerList.Remove( this );
}

void Tovak_ServerEntity_Player::Begin()
{
    if ( !Tovak_Game_Mode::IsGameNetworked() )
        return;

    if ( Mireo_Network::IsPlayingOnInternet() )
        Tovak_Message_Player::CreateRemoteTrack( *this );
    EnterMultiplayerState( TovakPlayer_Limbo );
}

void Tovak_ServerEntity_Player::ResetEquipment()
{
    m_pxWeaponSystem->Reset();
    if ( !Tovak_Game_Mode::IsGameNetworked() || Tovak_Game_Mode::IsGameCoop() )
    {
        GiveCampaignInventory();
    }
    else if ( const std::optional<Tovak_Spawn_Kit> xKit = Tovak_Game_Server::GetStrategy().GetSpawnKit( *this ) )
    {
        for ( int iType = 0; iType < TOVAK_NUMBER_OF_ITEM_TYPES; ++iType )
        {
            const Tovak_Item_Type eType = static_cast<Tovak_Item_Type>( iType );
            if ( xKit->m_aiCounts[eType] > 0 )
            {
                m_pxWeaponSystem->AddItems( eType, xKit->m_aiCounts[eType],
                                            eType == xKit->m_eHeldItem ? TOVAK_PLACEMENT_EQUIP : TOVAK_PLACEMENT_NONE,
                                            TOVAK_FULL_MAGAZINE );
            }
        }
    }
    m_pxWeaponSystem->AddItems( TOVAK_ITEM_BINOCULARS, 1 );
    m_pxWeaponSystem->AddItems( TOVAK_ITEM_EMPTYHANDS, 1 );
}

void Tovak_ServerEntity_Player::GiveCampaignInventory()
{
    const int eMission = Tovak_Mission_System::GetCurrentMission();
    const Tovak_Item_Type eRifle = eMission < SERVER_PLAYER_SECOND_RIFLE_MISSION  ? TOVAK_ITEM_SPRINGFIELD
                                   : eMission < SERVER_PLAYER_THIRD_RIFLE_MISSION ? TOVAK_ITEM_MAUSER_SCOPE
                                                                                  : TOVAK_ITEM_NAGAN_SCOPE;
    m_pxWeaponSystem->AddItems( eRifle, 1, TOVAK_PLACEMENT_EQUIP, TOVAK_FULL_MAGAZINE );
    for ( const auto& [eType, uNumber, ePlacement] : s_axServerPlayerCampaignKit )
        m_pxWeaponSystem->AddItems( eType, uNumber, ePlacement, TOVAK_FULL_MAGAZINE );
}

bool Tovak_ServerEntity_Player::ResetForMultiplayer()
{
    RemoveDogtag();
    return true;
}

void Tovak_ServerEntity_Player::SendCreateMessage()
{
    if ( const float fNow = Mireo_Timers::GetTotalRealTime(); fNow - m_fLastCreateTime >= SERVER_PLAYER_CREATE_INTERVAL )
    {
        m_fLastCreateTime = fNow;
        SendReliably(
            Mireo_Network::CreateMessage( TOVAK_MSG_CLIENTCREATE, Tovak_Message_Player::Pack( *this ), m_usClassification ) );
        m_pxAttachment->MarkChanged(); // what was sent before found nobody
    }

    if ( Tovak_Game_Mode::IsGameNetworked() && IsDestroyed() && m_fDeadTime > SERVER_PLAYER_EARLIEST_RESET && m_bActionKey &&
         !m_bReady )
        SendRespawnNoticeOnce();
    m_bUpdateDue = true;
}

bool Tovak_ServerEntity_Player::Respawn( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection, int ePosture )
{
    const bool bNetworked = Tovak_Game_Mode::IsGameNetworked();
    m_xLean.Clear();
    ForgetMovement();
    if ( bNetworked )
        RemoveDogtag();

    Tovak_ServerEntity_Human::Respawn( xPosition, xDirection, ePosture );
    Tovak_Message_Player::ResetRemoteTrack( *this );
    if ( !bNetworked )
        SetInactive( false );
    m_fSpawnProtection = bNetworked ? Tovak_Game_Mode::GetModeOptions().m_fSpawnProtectionTime : 0.0f;

    SendFacing();
    StopMovement();
    SendToOwnMachine( Mireo_Network::CreateMessage( TOVAK_MSG_PLAYER_POSTURE, static_cast<TovakPosture>( GetPosture() ) ) );
    return true;
}

void Tovak_ServerEntity_Player::ForgetMovement()
{
    m_xMove = {};
    m_xPuppetVelocity = {};
    StopBody();
}

void Tovak_ServerEntity_Player::ForEachPlayerStatsTiming( bool bStart )
{
    s_xPlayerList.ForEach( [bStart]( const Tovak_ServerEntity_Player& xPlayer ) {
        if ( Tovak_Stats* const pxStats = xPlayer.GetStats() )
            bStart ? pxStats->StartMissionTimer() : pxStats->StopMissionTimer();
    } );
}

// ---- Events ----

void Tovak_ServerEntity_Player::ApplyDamage( const Tovak_ImpactData& xImpact, uint32_t uExceptForPlayer )
{
    Tovak_ServerEntity_Human::ApplyDamage( xImpact, uExceptForPlayer );
    if ( IsDestroyed() )
        m_xLean.Clear();
}

void Tovak_ServerEntity_Player::Kill()
{
    ForgetMovement();
    Tovak_ServerEntity_Human::Kill();
    m_bUpdateDue = true;
    Update();

    if ( ( !Tovak_Game_Mode::IsGameNetworked() || Tovak_Game_Mode::IsGameCoop() ) && !IsAnyPlayerAlive() )
        Tovak_ConsoleMessage_System::SendToAllPlayers( TOVAK_CONSOLE_ALL_FALLEN );
}

bool Tovak_ServerEntity_Player::StopMovement()
{
    m_bFirstPerson = m_bActionKey = m_bReady = m_bReviveRequested = false;
    return Tovak_ServerEntity_Human::StopMovement();
}

void Tovak_ServerEntity_Player::SetHiddenModeFlags( uint32_t uModes )
{
    if ( Tovak_Game_Mode::IsGameNetworked() )
        return;

    m_uHiddenModes = uModes & TovakHiddenMode_All;
    SetObjectFlag( OBJECT_SOLID, !( uModes & TovakHiddenMode_Invulnerable ) );
    m_pxWeaponSystem->m_bUnlimitedBullets = uModes & TovakHiddenMode_UnlimitedAmmo;
    m_pxWeaponSystem->m_bUnlimitedRounds = uModes & TovakHiddenMode_UnlimitedExplosives;
}

void Tovak_ServerEntity_Player::SetHiddenModeFlagsForTeam( uint32_t uModes )
{
    s_xPlayerList.ForEach( [&]( Tovak_ServerEntity_Player& xPlayer ) {
        if ( xPlayer.m_eTeam == m_eTeam )
            xPlayer.SetHiddenModeFlags( uModes );
    } );
}

// ---- Questions ----

bool Tovak_ServerEntity_Player::IsAnyPlayerAlive()
{
    bool bAny = false;
    s_xPlayerList.ForEach( [&bAny]( const Tovak_ServerEntity_Player& xPlayer ) { bAny |= !xPlayer.IsDestroyed(); } );
    return bAny;
}

Tovak_Director* Tovak_ServerEntity_Player::GetDirector() const
{
    return IsDestroyed() ? m_pxCorpseDirector.get() : nullptr;
}

Tovak_Weapon_System* Tovak_ServerEntity_Player::GetWeaponSystem() const
{
    return m_pxWeaponSystem.get();
}

Tovak_PointsOfFame* Tovak_ServerEntity_Player::GetPointsOfFame() const
{
    return Tovak_Score_System::GetPointsOfFame( GetGuid() );
}

Tovak_Stats* Tovak_ServerEntity_Player::GetStats() const
{
    return Tovak_Score_System::GetStats( GetGuid() );
}

Tovak_MP_Stats* Tovak_ServerEntity_Player::GetMPStats() const
{
    return Tovak_Score_System::GetMPStats( GetGuid() );
}

void Tovak_ServerEntity_Player::AddOwnStateFlags( uint32_t& uFlags ) const
{
    if ( m_xCurrentPuppetInstructions.HasFlag( TOVAK_PUPPET_LAYING_WIRE ) )
        uFlags |= TovakHuman_LayingWire;
    if ( m_xCurrentPuppetInstructions.HasFlag( TOVAK_PUPPET_HIDE_ARMED_ITEM ) )
        uFlags &= ~TovakHuman_Armed;
    if ( m_pxActionManager->HasJustTaken() )
        uFlags |= TovakHuman_PickUpLeft;
    if ( m_pxActionManager->HasJustSwapped() )
        uFlags |= TovakHuman_PickUpRight;
}
