#include "Entity/Player/Tovak_ServerEntity_Player.h"

#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Event/Tovak_ServerEntity_SpawnPoint.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Spawn_System.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"

namespace
{
// Seconds in a state.
constexpr float STATE_EARLIEST_JOIN = 1.0f;
constexpr float STATE_EARLIEST_NEXT_VIEW = 0.5f;
constexpr float STATE_LONGEST_DYING = 3.0f;
constexpr float STATE_EARLIEST_RESPAWN = 1.0f;
constexpr float STATE_LONGEST_DEADCAM = 15.0f;

constexpr int STATE_SKINS_A_TEAM = 4;

bool State_IsArmy( int iTeam )
{
    return iTeam == TOVAK_TEAM_GERMAN || iTeam == TOVAK_TEAM_RUSSIAN;
}
}

void Tovak_ServerEntity_Player::SetMultiplayerState( Tovak_MultiplayerPlayerState eState )
{
    if ( eState != m_eMultiplayerState &&
         MIREO_VERIFY( eState < TovakPlayer_NumberOfStates, "Unhandle multiplayer player state." ) )
        EnterMultiplayerState( eState );
}

void Tovak_ServerEntity_Player::EnterMultiplayerState( Tovak_MultiplayerPlayerState eState )
{
    if ( std::exchange( m_eMultiplayerState, eState ) == TovakPlayer_Respawning )
        m_bRespawnNoticeSent = m_bSwapTeam = m_bRespawnRequested = false;
    m_fStateTime = 0.0f;
    m_bUpdateDue = true;
    m_bActionKeyTapped = false;

    switch ( eState )
    {
    case TovakPlayer_Limbo: // only a passage
        EnterMultiplayerState( TovakPlayer_Spectate );
        m_bAwaitingSpawn = true;
        break;
    case TovakPlayer_Spectate:
        RespawnAtSpawnPoint();
        m_bSwapTeam = false;
        CheckTeamSkin();
        break;
    case TovakPlayer_Playing:
        m_bSwapTeam = false;
        SetInactive( false );
        break;
    case TovakPlayer_Dying:
        if ( const Tovak_Mode_Options& xOptions = Tovak_Game_Mode::GetModeOptions();
             xOptions.m_eDogTagMode != TOVAK_DOG_TAGS_OFF )
            DropDogtag();
        break;
    case TovakPlayer_Deadcam:
        DropDogtag();
        m_bPermissionNoticeSent = false;
        break;
    default:
        if ( m_bSwapTeam )
            SwapTeam();
        CheckTeamSkin();
        m_bRespawnRequested = m_bRespawnNoticeSent = false;
        SetInactive( true );
    }
}

void Tovak_ServerEntity_Player::SwapTeam()
{
    MIREO_ASSERT( State_IsArmy( m_eTeam ), "Should not swap team unless in some kind of team game and already in a team." );
    m_eTeam = m_eTeam == TOVAK_TEAM_GERMAN ? TOVAK_TEAM_RUSSIAN : TOVAK_TEAM_GERMAN;
}

void Tovak_ServerEntity_Player::CheckTeamSkin()
{
    if ( !Tovak_Game_Mode::IsTeamGame() || !State_IsArmy( m_eTeam ) ||
         Tovak_Animation::IsSkinValidForTeam( m_eCharacterType, m_eTeam ) )
        return;

    const int iFirst = m_eTeam == TOVAK_TEAM_GERMAN ? 0 : STATE_SKINS_A_TEAM;
    m_eCharacterType = static_cast<Tovak_Skin_Type>(
        Tovak_Animation::GetMultiplayerTeamSkin( Mireo_Maths::RandomIntInRange( iFirst, iFirst + STATE_SKINS_A_TEAM - 1 ) ) );
}

void Tovak_ServerEntity_Player::SetTeam( Tovak_Team eTeam )
{
    m_eTeam = eTeam;
    CheckTeamSkin();
    m_bUpdateDue = true;
}

void Tovak_ServerEntity_Player::EnterMatch()
{
    if ( !Tovak_Game_Mode::IsTeamAllowed( m_eTeam ) )
        return;
    SetMultiplayerState( TovakPlayer_Respawning );
    m_bAwaitingSpawn = true;
}

void Tovak_ServerEntity_Player::RespawnAtSpawnPoint()
{
    RemoveDogtag();
    SetInactive( true );
    if ( const Tovak_ServerEntity_SpawnPoint* const pxPoint = Tovak_Game_Spawn_System::ChooseSpawnPoint() )
        Respawn( pxPoint->m_xPosition, pxPoint->m_xDirection, pxPoint->m_iStance );
}

void Tovak_ServerEntity_Player::UpdateMultiplayerState()
{
    m_fStateTime += Mireo_Timers::GetGameFrameTime();
    switch ( m_eMultiplayerState )
    {
    case TovakPlayer_Limbo: return SetMultiplayerState( TovakPlayer_Spectate );
    case TovakPlayer_Spectate: return UpdateSpectate();
    case TovakPlayer_Playing: return SetMultiplayerState( IsDestroyed() ? TovakPlayer_Dying : TovakPlayer_Playing );
    case TovakPlayer_Dying: return UpdateDying();
    case TovakPlayer_Deadcam: return UpdateDeadcam();
    default: return UpdateRespawning();
    }
}

void Tovak_ServerEntity_Player::UpdateSpectate()
{
    if ( !std::exchange( m_bActionKeyTapped, false ) )
        return;

    if ( !Tovak_Game_Server_Network::IsGameInProgress() )
    {
        if ( m_fStateTime <= STATE_EARLIEST_NEXT_VIEW )
            return;
        RespawnAtSpawnPoint();
        m_fStateTime = 0.0f;
    }
    else if ( m_fStateTime > STATE_EARLIEST_JOIN && Tovak_Game_Spawn_System::CanRespawn( *this ) )
    {
        EnterMatch();
    }
}

void Tovak_ServerEntity_Player::UpdateDying()
{
    const Tovak_ClientEntity_Human* const pxShown = GetClientHuman();
    if ( m_fStateTime > STATE_LONGEST_DYING || ( pxShown && pxShown->IsPrimaryAnimFinished() ) )
        SetMultiplayerState( TovakPlayer_Deadcam );
}

void Tovak_ServerEntity_Player::UpdateDeadcam()
{
    const bool bAllowed = Tovak_Game_Server::IsRespawnAllowed( GetGuid() );
    if ( !std::exchange( m_bPermissionNoticeSent, true ) )
        SendToOwnMachine( Mireo_Network::CreateMessage( TOVAK_MSG_RESPAWN_REFUSED, uint8_t{ !bAllowed } ), MIREO_DEST_PLAYER );

    const bool bPressed = std::exchange( m_bActionKeyTapped, false );
    const bool bWanted = m_fStateTime > STATE_LONGEST_DEADCAM || ( bPressed && m_fStateTime >= STATE_EARLIEST_RESPAWN );
    if ( bAllowed && bWanted && Tovak_Game_Spawn_System::CanRespawn( *this ) )
        SetMultiplayerState( TovakPlayer_Respawning );
}

// His machine must have emptied its side of the inventory before he gets a new one.
void Tovak_ServerEntity_Player::UpdateRespawning()
{
    SendRespawnNoticeOnce();
    if ( !m_bRespawnRequested || !Tovak_Game_Spawn_System::CanRespawn( *this ) ||
         !Tovak_Game_Spawn_System::SpawnActor( *this, false ) )
        return;

    SetMultiplayerState( TovakPlayer_Playing );
    m_bAwaitingSpawn = false;
}

void Tovak_ServerEntity_Player::SendRespawnNoticeOnce()
{
    if ( !std::exchange( m_bRespawnNoticeSent, true ) )
        SendToOwnMachine( Mireo_Network::AllocateMessage( TOVAK_MSG_RESPAWN_RESET ) );
}

bool Tovak_ServerEntity_Player::CanRequestRespawn() const
{
    return Tovak_Game_Mode::IsGameNetworked() || ( IsDestroyed() && m_fDeadTime > EARLIEST_GIVING_UP && m_bActionKey );
}

bool Tovak_ServerEntity_Player::IsAwaitingFirstSpawn() const
{
    return m_bAwaitingSpawn && Tovak_Game_Mode::IsGameNetworked();
}
