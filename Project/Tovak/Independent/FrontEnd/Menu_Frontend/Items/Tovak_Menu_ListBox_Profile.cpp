/*
 * Fills a list with four facts about a profile. Show clears it and adds an entry for each, and
 * AddEntry turns an entry into three rows: a gap, a heading and a value. GetRowColour finds a
 * row's part in its entry from the index alone, so nothing may add a row outside AddEntry.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox_Profile.h"

#include "Core/Mireo_LocalisedText.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Mission_System.h"
#include "Game/Tovak_ProfileData.h"

#include <numeric>

namespace
{
// The order in which AddEntry adds its rows; the two have to change together.
enum Profile_EntryRow
{
    ENTRY_ROW_GAP,
    ENTRY_ROW_HEADING,
    ENTRY_ROW_VALUE,
    ROWS_PER_ENTRY
};

constexpr float PROFILE_TEXT_SIZE = 1.0f;
constexpr int MISSION_WHEN_NONE_IS_OPEN = 8;

int GetFurthestMission( const Tovak_ProfileData& xProfile )
{
    // Searched from the end, so closed missions in between don't matter: with 0, 1 and 4 open the
    // answer is 4.
    for ( int eMission = Tovak_Mission_System::LAST_CAMPAIGN_ROW; eMission >= 0; --eMission )
    {
        if ( xProfile.m_abMissionOpen[eMission] )
            return eMission;
    }
    return MISSION_WHEN_NONE_IS_OPEN;
}

// The figures come from a file, so their sum may be anything.
int GetTotalFame( const Tovak_ProfileData& xProfile )
{
    // The 64-bit start value makes the whole sum 64-bit. Two figures of 2,000,000,000 add up to
    // 4,000,000,000, which is then shown as 2,147,483,647 instead of wrapping to a negative
    // number.
    const int64_t iSum = std::accumulate( xProfile.m_aiBestFame.begin(), xProfile.m_aiBestFame.end(), int64_t( 0 ) );
    return int( std::clamp<int64_t>( iSum, INT32_MIN, INT32_MAX ) );
}
}

Tovak_Menu_ListBox_Profile::Tovak_Menu_ListBox_Profile( const Mireo_Vector_2& xPosition, const Mireo_Vector_2& xSize,
                                                        const Headings& xHeadings )
    : Tovak_Menu_ListBox( xPosition, xSize, PROFILE_TEXT_SIZE ), m_xHeadings( xHeadings )
{
    m_bSelectable = false;
}

void Tovak_Menu_ListBox_Profile::Show( const Tovak_ProfileData& xProfile )
{
    Tovak_Menu_Cell xFame;
    xFame.Print( u"%d", GetTotalFame( xProfile ) );

    Clear();
    AddEntry( m_xHeadings.m_iName, xProfile.m_wszName );
    AddEntry( m_xHeadings.m_iMission, Tovak_Menu_Text_System::GetMissionName( GetFurthestMission( xProfile ) ) );
    AddEntry( m_xHeadings.m_iLastPlayed,
              Mireo_Time_System::GetTimeAndDateString( xProfile.m_xLastSaved, MIREO_DATE_STYLE_NUMBERS ) );
    AddEntry( m_xHeadings.m_iFame, xFame.Get() );
}

uint32_t Tovak_Menu_ListBox_Profile::GetRowColour( int iIndex ) const
{
    // Rows 2, 5, 8 and 11 are the values.
    return iIndex % ROWS_PER_ENTRY == ENTRY_ROW_VALUE ? TOVAK_MENU_COLOUR_INK : TOVAK_MENU_COLOUR_FADED_INK;
}

void Tovak_Menu_ListBox_Profile::AddEntry( int iHeading, const Mireo_UnicodeChar* wszValue )
{
    for ( const Mireo_UnicodeChar* wszText : { u"", Mireo_LocalisedText::GetText( iHeading ), wszValue } )
    {
        auto* const pxRow = AddRow<Tovak_Menu_ListRow_Text>( wszText );
        // The same size that the constructor gives the box, whose line height follows from it.
        pxRow->m_fSize = PROFILE_TEXT_SIZE;
        pxRow->m_iFormat = TOVAK_MENU_FORMAT_TOP_CENTRE | MIREO_TEXTFORMAT_WORDWRAP;
    }
}
