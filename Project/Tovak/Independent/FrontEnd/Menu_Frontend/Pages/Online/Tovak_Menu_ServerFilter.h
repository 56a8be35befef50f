#pragma once

// Which games the matchmaking service should list. It doesn't touch the list of a local network.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_ServerFilter : public Tovak_Menu
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void ExitItems( bool bBack ) override;

    static void ApplyToBrowser();

private:
    enum GameType : int
    {
        GAME_TYPE_ANY,
        GAME_TYPE_DEATHMATCH,
        GAME_TYPE_TEAM_DEATHMATCH
    };

    struct Settings
    {
        bool m_bHideFull = true;
        int m_iMinPlayers = 0;
        int m_iMaxPlayers = 8;
        int m_iMaxPing = 100; // milliseconds; 0: any
        GameType m_eGameType = GAME_TYPE_ANY;
        bool m_bExactHostName = false;
        bool m_bExactMapName = false;
    };

    Settings m_xEdited, m_xAccepted;
    std::array<Mireo_UnicodeChar, 80> m_wszHostName = {}, m_wszMapName = {}; // to look for; empty: any
};
