/*
 * Shows one listed game in full, with its settings in two columns and its players in a list below,
 * and leads on to joining it. Build() lays out the labels and empty values; ShowServer() then
 * fills them from the browser's entry and rebuilds the player list, so it has to come after
 * Build(). The index isn't kept, so a later change in the browser shows only after another
 * ShowServer(). Joining passes through the password page.
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_ServerDetails.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Value.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Types.h"
#include "Game/Tovak_Mission_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Multiplayer/Mireo_GameSpy_ServerBrowsingSDK.h"

using Browser = Mireo_GameSpy_ServerBrowsingSDK;

namespace
{
// The order decides both text and place: a row's label is DETAILS_TEXT_FIRST_LABEL plus its value,
// and all from DETAILS_TEAMS on stand on the right. DETAILS_PASSWORD is 8 and so gets text 278. A
// row put in between shifts the labels after it.
enum Details_Row : size_t
{
    DETAILS_NAME,
    DETAILS_PING,
    DETAILS_PLAYERS,
    DETAILS_MAP,
    DETAILS_MODE,
    DETAILS_TEAMS, // the first on the right
    DETAILS_TIME_LIMIT,
    DETAILS_SCORE_LIMIT,
    DETAILS_PASSWORD
};

// Both are the first of a run of consecutive texts. The headings have room for six, 264 to 269,
// before the labels begin.
constexpr int DETAILS_TEXT_FIRST_LABEL = 270, DETAILS_TEXT_FIRST_HEADING = 264;
constexpr int DETAILS_TEXT_YES = 379, DETAILS_TEXT_NO = 380, DETAILS_TEXT_NO_LIMIT = 471, DETAILS_TEXT_MILLISECONDS = 472;
constexpr int DETAILS_TEXT_NORTH = 613, DETAILS_TEXT_SOUTH = 614;
constexpr int DETAILS_JOIN = 0;
constexpr size_t DETAILS_MAX_PLAYER_NAME_LENGTH = 32;

struct Details_Mode
{
    int m_iMode, m_iText;
};
// A mode missing here has no name on this page: FindModeText() gives 0 for it.
constexpr Details_Mode s_axDetailsModes[] = { { TOVAK_GAME_MODE_DEATHMATCH, 383 },
                                              { TOVAK_GAME_MODE_TEAM_DEATHMATCH, 384 },
                                              { TOVAK_GAME_MODE_ASSASSINATION, 385 },
                                              { TOVAK_GAME_MODE_MANHUNT, 1538 } };

struct Details_Column
{
    float m_fLabels, m_fValues; // where the ones begin and the others end
};
// Left column first, as AddDetails() uses a bool as the index.
constexpr Details_Column s_axDetailsColumns[] = { { 0.11f, 0.475f }, { 0.59f, 0.9f } };
constexpr float DETAILS_FIRST_ROW_Y = 0.215f, DETAILS_ROW_HEIGHT = 0.05f;

// The list and its two strips join without a gap: headings from 0.48 to 0.55, list to 0.8, edge to
// 0.82. A change to one height moves the others.
constexpr Mireo_Vector_2 DETAILS_LIST_POSITION = { 0.1f, 0.55f }, DETAILS_LIST_SIZE = { 0.8f, 0.25f };
constexpr Mireo_Vector_2 DETAILS_HEADINGS_POSITION = { 0.1f, 0.48f }, DETAILS_HEADINGS_SIZE = { 0.8f, 0.07f };
constexpr Mireo_Vector_2 DETAILS_EDGE_POSITION = { 0.1f, 0.8f }, DETAILS_EDGE_SIZE = { 0.8f, 0.02f };

const Mireo_UnicodeChar* Details_GetYesOrNo( bool bYes )
{
    return Mireo_LocalisedText::GetText( bYes ? DETAILS_TEXT_YES : DETAILS_TEXT_NO );
}

// Nothing for who has none: he plays for himself, or hasn't chosen yet.
const Mireo_UnicodeChar* Details_GetTeamName( int iTeam )
{
    switch ( iTeam )
    {
    case TOVAK_TEAM_GERMAN: return Mireo_LocalisedText::GetText( DETAILS_TEXT_NORTH );
    case TOVAK_TEAM_RUSSIAN: return Mireo_LocalisedText::GetText( DETAILS_TEXT_SOUTH );
    default: return u"";
    }
}

// A limit of 0 or below counts as none. The format has to take exactly one int: u"%d s" with 600
// prints "600 s".
void Details_PrintLimit( Tovak_Menu_Item_Value& xValue, const Mireo_UnicodeChar* wszFormat, int iLimit )
{
    if ( iLimit > 0 )
        xValue.Print( wszFormat, iLimit );
    else
        xValue.Print( u"%s", Mireo_LocalisedText::GetText( DETAILS_TEXT_NO_LIMIT ) );
}
}

// Looks the mode up in the table by its m_iMode. The end of the table means not found, and
// ShowServer() hands the resulting 0 to GetText() like any other number.
int Tovak_Menu_ServerDetails::FindModeText( int iMode )
{
    const auto* const pxFound = std::ranges::find( s_axDetailsModes, iMode, &Details_Mode::m_iMode );
    return pxFound != std::end( s_axDetailsModes ) ? pxFound->m_iText : 0;
}

void Tovak_Menu_ServerDetails::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    AddPlayers();
    AddDetails();
    Mireo_Menu_Item* const pxBack = AddButton( TOVAK_MENU_BACK_BUTTON );
    Mireo_Menu_Item* const pxJoin = AddButton(
        { PLACE_STANDARD, STANDARD_BUTTON_JOIN, CAPTION_OF_ITS_TYPE, Tovak_Menu_Operation::Data( DETAILS_JOIN ), AS_FORWARD } );
    LinkLeftAndRight( { pxBack, pxJoin }, RING );
    // Join has the focus from the start, so the player can accept without moving.
    SetFocusedGadget( pxJoin );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( Mireo_Vector_2{ 0.04f, 0.115f }, Mireo_Vector_2{ 0.5f, 0.4f } );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( Mireo_Vector_2{ 0.5f, 0.115f }, Mireo_Vector_2{ 0.5f, 0.35f } );
}

void Tovak_Menu_ServerDetails::AddPlayers()
{
    m_pxPlayers = m_pxMenu->Add<Tovak_Menu_ListBox_Shaded>( DETAILS_LIST_POSITION, DETAILS_LIST_SIZE );
    // The list is for reading only: it can't be selected, and the same colour is given for all
    // four uses.
    m_pxPlayers->m_bSelectable = false;
    m_pxPlayers->SetColours( TOVAK_MENU_COLOUR_NORMAL, TOVAK_MENU_COLOUR_NORMAL, TOVAK_MENU_COLOUR_NORMAL,
                             TOVAK_MENU_COLOUR_NORMAL );
    // The stops are the edges of the columns, one more than there are columns, so the loop ends
    // one short of the last; u + 1 would otherwise run past the array.
    for ( size_t u = 0; u + 1 < std::size( Tovak_Menu_ListRow_Summary::STOPS ); ++u )
    {
        // Stops are fractions of the list's width. Between 0.4 and 0.6 the middle is 0.5, which
        // lands at 0.1 + 0.8 * 0.5 = 0.5 on the screen.
        const float fMiddle = ( Tovak_Menu_ListRow_Summary::STOPS[u] + Tovak_Menu_ListRow_Summary::STOPS[u + 1] ) / 2;
        Tovak_Menu_System::AddText( *this, Mireo_LocalisedText::GetText( DETAILS_TEXT_FIRST_HEADING + int( u ) ),
                                    { DETAILS_LIST_POSITION.x + DETAILS_LIST_SIZE.x * fMiddle,
                                      DETAILS_HEADINGS_POSITION.y + DETAILS_HEADINGS_SIZE.y / 2 },
                                    TOVAK_MENU_TEXT_SIZE_LIST, TOVAK_MENU_FORMAT_CENTRE );
    }
    Tovak_Menu_System::AddStrip( *this, DETAILS_HEADINGS_POSITION, DETAILS_HEADINGS_SIZE, TOVAK_MENU_COLOUR_BLACK );
    Tovak_Menu_System::AddStrip( *this, DETAILS_EDGE_POSITION, DETAILS_EDGE_SIZE, TOVAK_MENU_COLOUR_BLACK );
}

// Places a fixed label and an empty value for each row, and keeps the value in m_apxValues under
// its Details_Row, where ShowServer() finds it.
void Tovak_Menu_ServerDetails::AddDetails()
{
    for ( size_t u = 0; u < NUMBER_OF_DETAILS; ++u )
    {
        const bool bRight = u >= DETAILS_TEAMS;
        // The right column counts from its own first row: DETAILS_TEAMS, which is 5, starts again
        // at 0.215, level with the name, and DETAILS_PASSWORD comes to 0.215 + 3 * 0.05 = 0.365.
        const float fY = DETAILS_FIRST_ROW_Y + DETAILS_ROW_HEIGHT * float( bRight ? u - DETAILS_TEAMS : u );
        Tovak_Menu_System::AddText( *this, Mireo_LocalisedText::GetText( DETAILS_TEXT_FIRST_LABEL + int( u ) ),
                                    { s_axDetailsColumns[bRight].m_fLabels, fY }, TOVAK_MENU_TEXT_SIZE_SMALL,
                                    TOVAK_MENU_FORMAT_LEFT );
        m_apxValues[u] = m_pxMenu->Add<Tovak_Menu_Item_Value>( Mireo_Vector_2{ s_axDetailsColumns[bRight].m_fValues, fY },
                                                               TOVAK_MENU_TEXT_SIZE_SMALL, TOVAK_MENU_FORMAT_RIGHT );
    }
}

void Tovak_Menu_ServerDetails::ShowServer( int iServer )
{
    Mireo_UnicodeChar wszName[MAX_GAME_NAME_LENGTH + 1];
    Browser::GetServerNameW( iServer, wszName );
    const int iMode = Browser::GetServerGameTypeId( iServer );

    // The name goes in as an argument, so a percent sign in it is printed and not read as a
    // format.
    m_apxValues[DETAILS_NAME]->Print( u"%s", wszName );
    m_apxValues[DETAILS_PING]->Print( u"%d %s", Browser::GetServerPing( iServer ),
                                      Mireo_LocalisedText::GetText( DETAILS_TEXT_MILLISECONDS ) );
    m_apxValues[DETAILS_PLAYERS]->Print( u"%d / %d", Browser::GetServerNumPlayers( iServer ),
                                         Browser::GetServerMaxPlayers( iServer ) );
    m_apxValues[DETAILS_MAP]->Print( u"%s", Tovak_Mission_System::GetMissionNameText( Browser::GetServerMapId( iServer ) ) );
    m_apxValues[DETAILS_MODE]->Print( u"%s", Mireo_LocalisedText::GetText( FindModeText( iMode ) ) );
    // Every mode but deathmatch is shown with two teams, also one that the table of modes doesn't
    // know.
    if ( iMode == TOVAK_GAME_MODE_DEATHMATCH )
        m_apxValues[DETAILS_TEAMS]->Print( u"%s", Details_GetYesOrNo( false ) );
    else
        m_apxValues[DETAILS_TEAMS]->Print( u"%d", 2 );
    Details_PrintLimit( *m_apxValues[DETAILS_TIME_LIMIT], u"%d s", Browser::GetServerTimeLimit( iServer ) );
    Details_PrintLimit( *m_apxValues[DETAILS_SCORE_LIMIT], u"%d", Browser::GetServerFragLimit( iServer ) );
    m_apxValues[DETAILS_PASSWORD]->Print( u"%s", Details_GetYesOrNo( Browser::IsServerPassworded( iServer ) ) );
    ShowPlayers( iServer );
}

void Tovak_Menu_ServerDetails::ShowPlayers( int iServer )
{
    // Otherwise the players of the game shown before would stay above the new ones.
    m_pxPlayers->Clear();
    // The number is the server's own word, so it is capped at what a game can hold; one of 0 or
    // below gives no rows. The players' line above prints it uncapped and may therefore name more
    // than are listed.
    const int iPlayers = std::min( Browser::GetServerNumPlayers( iServer ), TOVAK_MAX_CLIENTS );
    for ( int iPlayer = 0; iPlayer < iPlayers; ++iPlayer )
    {
        // One more than the longest name, for the ending zero.
        Mireo_UnicodeChar wszName[DETAILS_MAX_PLAYER_NAME_LENGTH + 1];
        Browser::GetServerPlayerName( iServer, iPlayer, wszName );
        m_pxPlayers->AddRow<Tovak_Menu_ListRow_Summary>()->Set(
            wszName, Details_GetTeamName( Browser::GetServerPlayerTeam( iServer, iPlayer ) ),
            Browser::GetServerPlayerFrags( iServer, iPlayer ), Browser::GetServerPlayerDeaths( iServer, iPlayer ),
            Browser::GetServerPlayerPing( iServer, iPlayer ) );
    }
}

void Tovak_Menu_ServerDetails::HandleDataElement( int iData )
{
    if ( !MIREO_VERIFY( iData == DETAILS_JOIN, "No action set for this button" ) )
        return;
    // Set before the page is entered, so that its way back leads here and not to another page that
    // uses it. It is entered for each join, whether or not the game has a password.
    Tovak_Menu_System::GetMenu( TOVAK_MENU_JOIN_PASSWORD )->m_eBackMenu = m_eMenuId;
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, TOVAK_MENU_JOIN_PASSWORD } );
}
