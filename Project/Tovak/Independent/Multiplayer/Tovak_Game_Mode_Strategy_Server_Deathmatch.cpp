/*
 * Keeps a deathmatch player without a side until he enters: joining leaves him neutral and in
 * limbo, and an entry request passes unchanged only for the one team of this mode. The spawn kit
 * is looked up by mode and team, and the dog tag points come from the mode's options.
 */
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server_Deathmatch.h"

#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_Assert.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"

void Tovak_Game_Mode_Strategy_Server_Deathmatch::OnPlayerJoined( Tovak_ServerEntity_Player& xPlayer )
{
    xPlayer.m_eTeam = TOVAK_TEAM_NEUTRAL;
    xPlayer.SetMultiplayerState( TovakPlayer_Limbo );
}

void Tovak_Game_Mode_Strategy_Server_Deathmatch::AdjustEntry( Tovak_MultiplayerPlayerState& eState, Tovak_Team& eTeam ) const
{
    // Both must hold: TOVAK_TEAM_PLAYER requested in limbo, or another team in whatever state,
    // ends as spectating in TOVAK_TEAM_PLAYER.
    if ( eTeam == TOVAK_TEAM_PLAYER && eState != TovakPlayer_Limbo )
        return;

    eTeam = TOVAK_TEAM_PLAYER;
    eState = TovakPlayer_Spectate;
}

void Tovak_Game_Mode_Strategy_Server_Deathmatch::OnSkinChanged( int eSkin, Tovak_ServerEntity_Player& xPlayer )
{
    // An invalid skin leaves the character type as it was.
    if ( MIREO_VERIFY( Tovak_Animation::IsSkinValidForMultiplayer( eSkin ), "Invalid skin requested" ) )
        xPlayer.m_eCharacterType = Tovak_Skin_Type{ eSkin };
}

std::optional<Tovak_Spawn_Kit> Tovak_Game_Mode_Strategy_Server_Deathmatch::GetSpawnKit(
    const Tovak_ServerEntity_Player& xPlayer ) const
{
    return Tovak_Spawn_Kit::Get( TOVAK_GAME_MODE_DEATHMATCH, xPlayer.m_eTeam, false );
}

int Tovak_Game_Mode_Strategy_Server_Deathmatch::GetPickupPoints( uint32_t /*uPlayer*/,
                                                                 const Tovak_ServerEntity_PhysicalObject& /*xTag*/ ) const
{
    return Tovak_Game_Mode::GetModeOptions().m_iDogTagPoints;
}
