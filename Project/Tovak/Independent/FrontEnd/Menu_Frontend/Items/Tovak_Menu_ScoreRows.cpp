/*
 * Writes an online score into three columns once, when the row is made, and draws a thin rule
 * below the row's first line.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ScoreRows.h"

namespace
{
// The headings of the pages stand over these.
constexpr float s_afScoreStops[] = { 0.0f, 0.1875f, 0.5625f, 0.875f };
// The base class keeps a reference to this layout, so it must outlive the rows. Four stops bound
// three columns: in a list 0.4 wide that begins at 0.3, the nickname runs from 0.375 to 0.525.
constexpr Tovak_Menu_ListRow_Columns::Layout s_xScoreLayout = { s_afScoreStops,
                                                                0.0f,
                                                                { TOVAK_MENU_FORMAT_TOP_CENTRE, TOVAK_MENU_FORMAT_TOP_LEFT,
                                                                  TOVAK_MENU_FORMAT_TOP_CENTRE },
                                                                Tovak_Menu_ScoreRow::TEXT_SIZE };

constexpr float SCORE_RULE_OUTSET = 0.015f, SCORE_RULE_WIDTH = 0.75f, SCORE_RULE_HEIGHT = 0.003f;
constexpr uint32_t SCORE_RULE_COLOUR = 0xFF2F2F2C;
}

Tovak_Menu_ScoreRow::Tovak_Menu_ScoreRow( const Tovak_OnlineScore& xScore )
    : Tovak_Menu_ListRow_Columns( s_xScoreLayout ), m_xScore( xScore )
{
    m_axColumns[0].Print( u"%d", xScore.m_iRank );
    m_axColumns[1].Print( u"%S", xScore.m_xNickname );
    m_axColumns[2].Print( u"%d", xScore.m_iTotal );
}

void Tovak_Menu_ScoreRow::Draw( const Mireo_ScreenRectangle& xBox, bool bLayoutFlag, uint32_t uColour )
{
    Tovak_Menu_ListRow_Columns::Draw( xBox, bLayoutFlag, uColour );
    // The rule's width is fixed and does not follow the box: with the box's left at 0.2 it runs
    // from 0.185 to 0.935.
    const float fLeft = xBox.m_fLeft - SCORE_RULE_OUTSET;
    const float fY = xBox.m_fTop + Tovak_Menu_Cell::GetLineHeight( TEXT_SIZE );
    Mireo_Menu_Screen::DrawRectangle( { fLeft, fY, fLeft + SCORE_RULE_WIDTH, fY + SCORE_RULE_HEIGHT }, SCORE_RULE_COLOUR );
}
