#pragma once

// The assassins kill the level's targets, take their dog tags and, when the host wants it, escape. The bodyguards stop them, from
// outside the zones around the targets.

#include "Multiplayer/Tovak_Game_Mode_Strategy_Server_Roles.h"

class Tovak_Game_Mode_Strategy_Server_Assassination final : public Tovak_Game_Mode_Strategy_Server_Roles
{
public:
    Tovak_Game_Mode_Strategy_Server_Assassination() : Tovak_Game_Mode_Strategy_Server_Roles( TOVAK_GAME_MODE_ASSASSINATION ) {}

    void OnWarmUp() override;
    void Update() override;
    bool IsGameOver() const override { return IsDecided() && m_fEndCountdown == 0.0f; }
    void OnPlayEnd() override;
    void SendGameAwards() override;

    void BriefLateJoiner( uint32_t uPlayer ) const override;
    bool CanRespawn( uint32_t uPlayer ) const override;

    void OnPlayerKilled( uint32_t uKiller, uint32_t uVictim ) override;
    void OnTargetKilled( uint32_t uTarget, uint32_t uKiller ) override;

    int GetPickupPoints( uint32_t uPlayer, const Tovak_ServerEntity_PhysicalObject& xTag ) const override;
    int GetPickupTeamPoints( uint32_t uPlayer, const Tovak_ServerEntity_PhysicalObject& xTag ) const override;
    void AnnouncePickupPoints( uint32_t uPlayer, int iPoints, int iTeamPoints ) override;
    bool HandlePickup( uint32_t uPlayer, const Tovak_ServerEntity_PhysicalObject& xTag ) override;

private:
    static constexpr float END_COUNTDOWN = 30.0f; // seconds in which to take the last assassin's dog tag

    Teams GetTeams() const override;
    int GetCommonLives() const override;
    bool IsNextInTurn( const Tovak_Client_Record& xClient, const Tovak_Client_Record& xOther ) const override;

    void UpdateZones();
    void UpdatePatrol( const Tovak_ServerEntity_Player& xBodyguard );
    void Escape( Tovak_ServerEntity_Player& xAssassin );
    void UpdateTargetsDead();
    void UpdateEndCountdown();

    bool IsDecided() const;
    bool IsAssassinsTagLying() const;
    bool IsTargetsTagLying() const;

    void OnAssassinKilled( const Tovak_ServerEntity_Player& xKiller, const Tovak_ServerEntity_Player& xVictim,
                           Tovak_Client_Record& xClient );

    float m_fEndCountdown = END_COUNTDOWN; // runs once the round is decided
    bool m_bTargetsDead = false;           // it was announced: the assassins can escape
};
