#pragma once

// Two teams, which the players choose. The server keeps them even: it refuses changes that would make them more uneven, and moves
// the latest comers when somebody's leaving has done so.

#include "Multiplayer/Tovak_Game_Mode_Strategy_Server.h"

class Tovak_Game_Mode_Strategy_Server_TeamDeathmatch final : public Tovak_Game_Mode_Strategy_Server
{
public:
    static constexpr int EITHER_TEAM = TOVAK_NUMBER_OF_TEAMS; // as a request

    // May one of eFrom go to eTo, while the two teams have that many players?
    static bool IsChangeAllowed( int eFrom, int eTo, int iGermans, int iRussians );
    static bool MayJoin( const Tovak_ServerEntity_Player& xPlayer, int eTeam );
    static Tovak_Team ChooseSmallerTeam(); // by lot when they are even

    bool HasEnoughPlayers( int iClients ) const override { return iClients > 0; }
    void OnWarmUp() override;
    void Update() override;

    void OnPlayerJoined( Tovak_ServerEntity_Player& xPlayer ) override;
    void AdjustEntry( Tovak_MultiplayerPlayerState& eState, Tovak_Team& eTeam ) const override;
    void OnSkinChanged( int eSkin, Tovak_ServerEntity_Player& xPlayer ) override;
    std::optional<Tovak_Spawn_Kit> GetSpawnKit( const Tovak_ServerEntity_Player& xPlayer ) const override;

    int GetPickupPoints( uint32_t uPlayer, const Tovak_ServerEntity_PhysicalObject& xTag ) const override;

private:
    std::optional<float> m_fBalanceCountdown; // seconds, while the teams are uneven
    bool m_bBalanceWarned = false;
};
