#pragma once

// The rules of a game mode that the server applies. This class's own answers are those of single player and co-operative play;
// each network mode overrides what it does otherwise. Tovak_Game_Server::GetStrategy gives that of the running game.

#include "Weapons/Tovak_Item_Type.h"

#include <array>

class Tovak_ServerEntity_PhysicalObject;
class Tovak_ServerEntity_Player;

struct Tovak_Spawn_Kit
{
    std::array<int32_t, TOVAK_NUMBER_OF_ITEM_TYPES> m_aiCounts = {};
    Tovak_Item_Type m_eHeldItem = TOVAK_ITEM_NULL;
};

struct Tovak_Kill_Scoring
{
    bool m_bBooked = true; // it counts as a kill, or against him who kills a friend or himself
    bool m_bScores = true; // it earns points
};

class Tovak_Game_Mode_Strategy_Server
{
public:
    virtual ~Tovak_Game_Mode_Strategy_Server() = default;

    virtual void Start() {}
    virtual void Update() {}

    virtual void OnPlayerJoined( Tovak_ServerEntity_Player& /*xPlayer*/ ) {}
    virtual void OnSkinChanged( uint32_t /*uSkin*/, Tovak_ServerEntity_Player& /*xPlayer*/ ) {}
    virtual void OnPlayerKilled( uint32_t /*uKiller*/, uint32_t /*uVictim*/ ) {}
    virtual void OnTargetKilled( uint32_t uTarget, uint32_t uKiller );

    // A dog tag: what it earns him who takes it, and each of his team mates.
    virtual int GetPickupPoints( uint32_t /*uPlayer*/, const Tovak_ServerEntity_PhysicalObject& ) const { return 1; }
    virtual int GetPickupTeamPoints( uint32_t /*uPlayer*/, const Tovak_ServerEntity_PhysicalObject& ) const { return 0; }
    virtual void AnnouncePickupPoints( uint32_t /*uPlayer*/, int /*iPoints*/, int /*iTeamPoints*/ ) {}
    virtual bool HandlePickup( uint32_t /*uPlayer*/, const Tovak_ServerEntity_PhysicalObject& ) { return false; }

    virtual bool CanRespawn( uint32_t /*uPlayer*/ ) const { return true; }
    virtual const Tovak_Spawn_Kit* GetSpawnKit( const Tovak_ServerEntity_Player& ) const { return nullptr; }
    virtual Tovak_Kill_Scoring GetKillScoring( const Tovak_ServerEntity_PhysicalObject& /*xKiller*/ ) const { return {}; }
};
