#pragma once

// The players of a network game with their scores, the best first: all of them, or one team's with its total.

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Table.h"
#include "Game/Tovak_Game_Types.h"

#include <span>

class Tovak_Menu_ScoreTable : public Tovak_Menu_Table
{
public:
    enum Column
    {
        NAME,
        POINTS,
        KILLS,
        DEATHS,
        ROLE_TURNS,
        LIVES,
        TOTAL_POINTS, // of all rounds of the match; so are the next two
        TOTAL_KILLS,
        TOTAL_DEATHS,
        NUMBER_OF_COLUMNS
    };

    static constexpr int PLAYER_ROWS = 8;

    // The columns are not copied. Neutral is everybody's table.
    Tovak_Menu_ScoreTable( const Mireo_ScreenRectangle& xBox, std::span<const Column> aeColumns,
                           Tovak_Team eTeam = TOVAK_TEAM_NEUTRAL );

    void Refresh(); // who has come, who has gone, and their order; the figures are always the latest
    void Render() override;

    // Behind two teams' tables side by side, which fill the box.
    static Tovak_Menu_Item_Frame* AddTeamsFrame( Mireo_Menu& xMenu, const Mireo_ScreenRectangle& xBox );

private:
    void AddHeader();

    const std::span<const Column> m_aeColumns;
    const Tovak_Team m_eTeam;
};
