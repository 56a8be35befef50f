#pragma once

// A team's score in a team deathmatch. Only the server's record may change; both counts travel in 16 bits.

#include "Game/Tovak_Game_Types.h"

class Mireo_RecordCursor;

class Tovak_Team_Score
{
public:
    explicit Tovak_Team_Score( Tovak_Team eTeam = TOVAK_TEAM_PLAYER, bool bServer = false )
        : m_eTeam( eTeam ), m_bServer( bServer )
    {
    }
    void Fields( Mireo_RecordCursor& xRecord );

    void AddFrags( int iFrags );
    void AddDeaths( int iDeaths );

    Tovak_Team GetTeam() const { return m_eTeam; }
    int GetFrags() const { return m_iFragCount; }
    int GetDeaths() const { return m_iDeathCount; }

private:
    Tovak_Team m_eTeam;
    int32_t m_iFragCount = 0;
    int32_t m_iDeathCount = 0;
    bool m_bServer;
};
