#pragma once

// The rows of the online score tables: a player's rank, nickname and score. The row keeps all that came with them.

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "Multiplayer/Tovak_OnlineScore.h"

class Tovak_Menu_ScoreRow : public Tovak_Menu_ListRow_Columns
{
public:
    static constexpr float TEXT_SIZE = 1.0f; // for the list

    explicit Tovak_Menu_ScoreRow( const Tovak_OnlineScore& xScore );

    const Tovak_OnlineScore& GetScore() const { return m_xScore; }

    void Draw( const Mireo_ScreenRectangle& xBox, bool bLayoutFlag, uint32_t uColour ) override;

private:
    Tovak_OnlineScore m_xScore;
};
