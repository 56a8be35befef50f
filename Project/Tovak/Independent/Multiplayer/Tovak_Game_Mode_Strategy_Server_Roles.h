#pragma once

// What manhunt and assassination have in common: in each round a share of the players, the hunted or the assassins, has a special
// role, and they all take turns in it. Who has lost his last life in it is out until the next warm-up.

#include "Multiplayer/Tovak_Game_Mode_Strategy_Server.h"

struct Tovak_Client_Record;

class Tovak_Game_Mode_Strategy_Server_Roles : public Tovak_Game_Mode_Strategy_Server
{
public:
    // Of that many players; at least one of any.
    static int GetNumberOfTurns( int iPlayers, float fShare );

    bool HasEnoughPlayers( int iClients ) const override { return iClients > 0; }
    void OnWarmUp() override;

    void OnPlayerJoined( Tovak_ServerEntity_Player& xPlayer ) override;
    void AdjustEntry( Tovak_MultiplayerPlayerState& eState, Tovak_Team& eTeam ) const override;
    bool CanRespawn( uint32_t uPlayer ) const override;
    std::optional<Tovak_Spawn_Kit> GetSpawnKit( const Tovak_ServerEntity_Player& xPlayer ) const override;

protected:
    struct Teams
    {
        int m_eCommon;
        int m_eSpecial;
    };

    explicit Tovak_Game_Mode_Strategy_Server_Roles( Tovak_Game_Mode_Type eMode ) : m_eMode( eMode ) {}

    virtual Teams GetTeams() const = 0;
    virtual int GetCommonLives() const = 0;
    // The first comes before the other.
    virtual bool IsNextInTurn( const Tovak_Client_Record& xClient, const Tovak_Client_Record& xOther ) const = 0;

    bool HasSpecialRole( const Tovak_ServerEntity_PhysicalObject& xPlayer ) const;
    int CountPlayersLeft( int eTeam ) const; // who aren't out
    static Tovak_Client_Record* FindClient( const Tovak_ServerEntity_Player& xPlayer );
    static int GetScore( const Tovak_Client_Record& xClient );

private:
    void GiveRole( Tovak_Client_Record& xClient, bool bSpecial ) const;

    const Tovak_Game_Mode_Type m_eMode;
};
