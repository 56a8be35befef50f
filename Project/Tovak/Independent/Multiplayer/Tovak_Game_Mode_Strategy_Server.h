#pragma once

// The rules of a game mode that the server applies. This class's own answers are those of single player and co-operative play;
// each network mode overrides what it does otherwise. Tovak_Game_Server::GetStrategy gives that of the running game.

#include "Entity/Player/Tovak_Player_Types.h"
#include "Game/Tovak_Game_Types.h"
#include "Multiplayer/Tovak_Spawn_Kit.h"

class Tovak_ServerEntity_PhysicalObject;
class Tovak_ServerEntity_Player;

class Tovak_Game_Mode_Strategy_Server
{
public:
    // The object of that mode, after its Start. Every waiting for players selects anew.
    static Tovak_Game_Mode_Strategy_Server& Select( Tovak_Game_Mode_Type eMode );

    virtual ~Tovak_Game_Mode_Strategy_Server() = default;

    // ---- The course of a match ----

    virtual void Start() {}
    virtual bool HasEnoughPlayers( int /*iClients*/ ) const { return true; }
    virtual void OnWarmUp() {} // deals teams and roles
    virtual void OnPlayStart() {}
    virtual void Update() {} // every frame of play
    virtual bool IsGameOver() const { return false; }
    virtual void OnPlayEnd() {}
    virtual void SendGameAwards() {} // of a round after which others take the role

    // ---- Players ----

    virtual void OnPlayerJoined( Tovak_ServerEntity_Player& /*xPlayer*/ ) {}
    virtual void AdjustEntry( Tovak_MultiplayerPlayerState& /*eState*/, Tovak_Team& /*eTeam*/ ) const {} // of one who enters
    virtual void BriefLateJoiner( uint32_t /*uPlayer*/ ) const {} // repeats what the others were told once
    virtual void OnSkinChanged( int /*eSkin*/, Tovak_ServerEntity_Player& /*xPlayer*/ ) {}
    virtual bool CanRespawn( uint32_t /*uPlayer*/ ) const { return true; }
    virtual std::optional<Tovak_Spawn_Kit> GetSpawnKit( const Tovak_ServerEntity_Player& /*xPlayer*/ ) const { return {}; }

    // ---- Kills and dog tags ----

    virtual void OnPlayerKilled( uint32_t /*uKiller*/, uint32_t /*uVictim*/ ) {}
    virtual void OnTargetKilled( uint32_t uTarget, uint32_t uKiller );

    // What a dog tag earns him who takes it, and each of his team mates.
    virtual int GetPickupPoints( uint32_t /*uPlayer*/, const Tovak_ServerEntity_PhysicalObject& ) const { return 1; }
    virtual int GetPickupTeamPoints( uint32_t /*uPlayer*/, const Tovak_ServerEntity_PhysicalObject& ) const { return 0; }
    virtual void AnnouncePickupPoints( uint32_t /*uPlayer*/, int /*iPoints*/, int /*iTeamPoints*/ ) {}
    virtual bool HandlePickup( uint32_t /*uPlayer*/, const Tovak_ServerEntity_PhysicalObject& ) { return false; } // it has scored
};
