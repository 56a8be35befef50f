#pragma once

// The hunted must outlive the round; the hunters end it when nobody of them is left.

#include "Multiplayer/Tovak_Game_Mode_Strategy_Server_Roles.h"

class Tovak_Game_Mode_Strategy_Server_Manhunt final : public Tovak_Game_Mode_Strategy_Server_Roles
{
public:
    Tovak_Game_Mode_Strategy_Server_Manhunt() : Tovak_Game_Mode_Strategy_Server_Roles( TOVAK_GAME_MODE_MANHUNT ) {}

    bool IsGameOver() const override { return CountPlayersLeft( GetTeams().m_eSpecial ) == 0; }
    void SendGameAwards() override;
    void OnPlayerKilled( uint32_t uKiller, uint32_t uVictim ) override;

private:
    Teams GetTeams() const override;
    int GetCommonLives() const override { return 0; }
    bool IsNextInTurn( const Tovak_Client_Record& xClient, const Tovak_Client_Record& xOther ) const override;
};
