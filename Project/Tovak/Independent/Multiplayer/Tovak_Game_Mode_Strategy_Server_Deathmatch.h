/*
 * Server rules for a match without sides, in which a single client is enough to play. The class
 * adds no fields: its overrides work on the player or the entry request handed to them, or read
 * the mode's options.
 */
#pragma once

// Everybody against everybody.

#include "Multiplayer/Tovak_Game_Mode_Strategy_Server.h"

class Tovak_Game_Mode_Strategy_Server_Deathmatch final : public Tovak_Game_Mode_Strategy_Server
{
public:
    bool HasEnoughPlayers( int iClients ) const override { return iClients > 0; }

    void OnPlayerJoined( Tovak_ServerEntity_Player& xPlayer ) override;
    void AdjustEntry( Tovak_MultiplayerPlayerState& eState, Tovak_Team& eTeam ) const override;
    void OnSkinChanged( int eSkin, Tovak_ServerEntity_Player& xPlayer ) override;
    std::optional<Tovak_Spawn_Kit> GetSpawnKit( const Tovak_ServerEntity_Player& xPlayer ) const override;

    int GetPickupPoints( uint32_t uPlayer, const Tovak_ServerEntity_PhysicalObject& xTag ) const override;
};
