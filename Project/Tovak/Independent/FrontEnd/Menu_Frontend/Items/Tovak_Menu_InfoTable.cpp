/*
 * Builds one row per entry of a table of facts, with the label on the left and the value on the
 * right. Each entry pairs the number of a localised label with a function that gets the value's
 * text from the game's record, so Refresh treats all facts alike. Values change only when Refresh
 * is called again.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_InfoTable.h"

#include "Core/Mireo_LocalisedText.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"

namespace
{
using Info_Record = const Tovak_Game_Mode_Data&;

// The functions share one signature, which lets those of Tovak_Game_Options stand in the table
// directly.
struct Info_Fact
{
    int m_iLabelText;
    const Mireo_UnicodeChar* ( *m_pfnGetValue )( Info_Record xGame );
};

const Mireo_UnicodeChar* Info_GetName( Info_Record xGame )
{
    return xGame.m_wszGameName;
}

const Mireo_UnicodeChar* Info_GetMode( Info_Record xGame )
{
    return Tovak_Game_Options::GetGameModeTypeName( xGame.m_eGameModeType );
}

// The rows appear in this order, and the number of entries also goes to the base constructor, so a
// new fact needs only a new line.
constexpr Info_Fact s_axInfoFacts[] = {
    { 270, Info_GetName },
    { 274, Info_GetMode },
    { 273, Tovak_Game_Options::GetMissionText },
    { 269, Tovak_Game_Options::GetPlayersText },
    { 276, Tovak_Game_Options::GetTimeLimitText },
    { 277, Tovak_Game_Options::GetFragLimitText },
};

constexpr float INFO_LABEL_WIDTH = 0.55f, INFO_ROOM = 0.9f, INFO_INSET = 0.004f;
}

Tovak_Menu_InfoTable::Tovak_Menu_InfoTable( const Mireo_ScreenRectangle& xBox )
    : Tovak_Menu_Table( xBox, std::ssize( s_axInfoFacts ) )
{
}

void Tovak_Menu_InfoTable::Refresh()
{
    // Without this, each refresh would add its rows to the earlier ones.
    Clear();
    for ( const auto& [iLabelText, pfnGetValue] : s_axInfoFacts )
    {
        // Read before the row is added. An even count gives 192 for the label and 96 for the
        // value, an odd one 96 and 48, so that neighbouring rows differ.
        const uint32_t uGrey = GetNumberOfItems() % 2 ? 96 : 192;
        Tovak_Menu_TableRow& xRow = AddTableRow<Tovak_Menu_TableRow>();
        // The two widths add up to 1: 0.55 and 0.45.
        xRow.m_axCells = { { .m_fWidth = INFO_LABEL_WIDTH, .m_uBackground = xRow.GetGrey( uGrey, 0x40 ) },
                           { .m_fWidth = 1 - INFO_LABEL_WIDTH, .m_uBackground = xRow.GetGrey( uGrey / 2, 0x40 ) } };
        xRow.m_axCells[0].m_xText.Set( Mireo_LocalisedText::GetText( iLabelText ) );
        xRow.m_axCells[1].m_xText.Set( pfnGetValue( Tovak_Game_Mode::GetGameOptions() ) );
        for ( Tovak_Menu_TableRow::Cell& xCell : xRow.m_axCells )
        {
            xCell.m_iFormat = TOVAK_MENU_FORMAT_LEFT;
            xCell.m_fRoom = INFO_ROOM;
            xCell.m_fInset = INFO_INSET;
        }
    }
}
