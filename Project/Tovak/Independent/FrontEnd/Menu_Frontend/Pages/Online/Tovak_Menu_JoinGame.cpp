/*
 * Shows the games found by the shared server browser in a list of five columns, and sends the
 * player on to the details or the password page of the selected one. OnEnter starts the browser
 * and ExitItems stops it. In between, Update lets it work and rebuilds the rows whenever its
 * revision differs from the one shown. Rebuilding discards the rows, so the selection is
 * remembered by network address and found again afterwards. Buttons and headings report through
 * HandleDataElement with the numbers of Join_Element.
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_JoinGame.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Timers.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Button.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_ServerChoice.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_ServerDetails.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_ServerFilter.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_System.h"
#include "Multiplayer/Mireo_GameSpy_ServerBrowsingSDK.h"

using Browser = Mireo_GameSpy_ServerBrowsingSDK;

namespace
{
constexpr int JOIN_QUERIES = 10;
constexpr size_t JOIN_MAX_SERVERS = 256;

// One range of numbers serves the buttons and the headings. JOIN_SORT is 4, so with five columns
// the headings use 4 to 8, and anything added must stay out of that range.
enum Join_Element : int
{
    JOIN_REFRESH = 1,
    JOIN_DETAILS,
    JOIN_SELECTED,
    JOIN_SORT, // by the first column; then one for each
    JOIN_SORT_LAST = JOIN_SORT + int( Tovak_Menu_JoinGame::NUMBER_OF_COLUMNS ) - 1
};

struct Join_Column
{
    int m_iHeading;
    Browser::KeyType m_eKey;
};
// The position in this table is the column's number everywhere: for its heading, its sort key and
// its flag in m_abAscending.
constexpr Join_Column s_axJoinColumns[Tovak_Menu_JoinGame::NUMBER_OF_COLUMNS] = { { 155, Browser::KeyType_HostName },
                                                                                  { 156, Browser::KeyType_Ping },
                                                                                  { 157, Browser::KeyType_NumPlayers },
                                                                                  { 159, Browser::KeyType_MapName },
                                                                                  { 160, Browser::KeyType_GameType } };

// clang-format off
constexpr Tovak_Menu_Button s_axJoinButtons[] =
{   // from left to right
    TOVAK_MENU_BACK_BUTTON,
    { PLACE_POSITION, BUTTON_POSITION_CENTRE_LEFT,  2, Tovak_Menu_Operation::Data( JOIN_REFRESH ),  AS_ACTION_2 },
    { PLACE_POSITION, BUTTON_POSITION_CENTRE_RIGHT, 1, Tovak_Menu_Operation::Data( JOIN_DETAILS ),  AS_ACTION_3 },
    { PLACE_POSITION, BUTTON_POSITION_RIGHT,        6, Tovak_Menu_Operation::Data( JOIN_SELECTED ) },
};
// clang-format on

constexpr Mireo_Vector_2 JOIN_LIST_POSITION = { 0.1f, 0.28f }, JOIN_LIST_SIZE = { 0.8f, 0.4f };
constexpr Mireo_Vector_2 JOIN_FRAME_POSITION = { 0.05f, 0.15f }, JOIN_FRAME_SIZE = { 0.9f, 0.6f };
constexpr Mireo_Vector_2 JOIN_STATUS_POSITION = { TOVAK_MENU_COLUMN_CENTRE, 0.695f };
constexpr int JOIN_TEXT_SEARCHING = 1703, JOIN_TEXT_NOTHING_FOUND = 1704;
constexpr float JOIN_SEARCH_SECONDS = 3.0f; // by then a game on the local network has answered
constexpr float JOIN_HEADINGS_TOP = 0.2f, JOIN_HEADINGS_BOTTOM = 0.27f;
}

Tovak_Menu_JoinGame::~Tovak_Menu_JoinGame()
{
    // ExitItems normally stops the browser, so this acts only when the page is destroyed without
    // having been left.
    if ( Browser::IsInitialised() )
        Browser::Shutdown();
}

// ---- Layout ----

void Tovak_Menu_JoinGame::Build()
{
    m_pxList = m_pxMenu->Add<Tovak_Menu_ListBox_Divided>( JOIN_LIST_POSITION, JOIN_LIST_SIZE );
    m_pxList->m_bFiveColumns = true;
    m_pxList->m_bAlwaysShowSelection = true; // the buttons act on it
    m_pxList->SetFlashing( true, true, TOVAK_MENU_FLASH_SECONDS );
    m_pxStatus = Tovak_Menu_System::AddText( *this, nullptr, JOIN_STATUS_POSITION, TOVAK_MENU_TEXT_SIZE_COMPACT,
                                             TOVAK_MENU_FORMAT_CENTRE );
    AddHeadings();

    const std::vector<Mireo_Menu_Item_Button*> apxButtons = AddButtons( s_axJoinButtons );
    Tovak_Menu_Elements axRing = apxButtons; // up and down belong to the list
    // The ring runs through the four buttons from left to right and then through the five
    // headings.
    axRing.insert( axRing.end(), m_apxHeadings.begin(), m_apxHeadings.end() );
    LinkLeftAndRight( axRing, RING );
    // Takes the last button of s_axJoinButtons, so the one for JOIN_SELECTED has to stay at the
    // end of that table.
    m_pxJoinButton = apxButtons.back();
    m_pxList->SetLinks( nullptr, nullptr, apxButtons.front(), m_pxJoinButton );

    AddList( *m_pxList, m_pxJoinButton );
    Tovak_Menu_System::AddListScrollBar( *this, *m_pxList );
    Tovak_Menu_System::AddTitle( *this );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( JOIN_FRAME_POSITION, JOIN_FRAME_SIZE );
}

void Tovak_Menu_JoinGame::AddHeadings()
{
    // The stops are fractions of the list's width. With the list starting at 0.1 and 0.8 wide, a
    // stop of 0.5 lies at 0.1 + 0.8 * 0.5 = 0.5 on the screen. A column ends at the next one's
    // stop, so there must be one stop more than there are columns.
    const auto fnGetX = []( size_t uStop ) {
        return JOIN_LIST_POSITION.x + JOIN_LIST_SIZE.x * Tovak_Menu_ListRow_Server::WIDE_STOPS[uStop];
    };
    for ( size_t u = 0; u < NUMBER_OF_COLUMNS; ++u )
    {
        const float fLeft = fnGetX( u ) + Tovak_Menu_ListRow_Server::INSET;
        const float fRight = fnGetX( u + 1 ) - Tovak_Menu_ListRow_Server::INSET;
        auto* const pxHeading = m_pxMenu->Add<Tovak_Menu_Item_Button>( Tovak_Menu_Operation::Data( JOIN_SORT + int( u ) ) );
        Tovak_Menu_System::StyleText( *pxHeading, TOVAK_MENU_TEXT_SIZE_LIST,
                                      u == 0 ? TOVAK_MENU_FORMAT_LEFT : TOVAK_MENU_FORMAT_CENTRE );
        // The first heading starts at its left edge and the others are centred between their
        // edges, to suit the formats set above. The height is halfway between 0.2 and 0.27, at
        // 0.235.
        pxHeading->m_xPosition = { u == 0 ? fLeft : ( fLeft + fRight ) / 2, ( JOIN_HEADINGS_TOP + JOIN_HEADINGS_BOTTOM ) / 2 };
        pxHeading->SetExtents( { fLeft, JOIN_HEADINGS_TOP, fRight, JOIN_HEADINGS_BOTTOM } );
        pxHeading->SetText( Mireo_LocalisedText::GetText( s_axJoinColumns[u].m_iHeading ) );
        // The third heading, for example, sends 4 + 2 = 6, from which HandleDataElement takes
        // JOIN_SORT to get column 2 back.
        pxHeading->m_xCallback = Tovak_Menu_System::MakeOperation( Tovak_Menu_Operation::Data( JOIN_SORT + int( u ) ) );
        m_apxHeadings.push_back( pxHeading );
    }
}

// ---- A visit ----

void Tovak_Menu_JoinGame::OnEnter( bool bBack )
{
    Tovak_Menu_ServerChoice::Forget(); // whoever comes back from a game's page hasn't joined it
    m_bLan = Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions.IsLANGame();
    Browser::Initialise( m_bLan, JOIN_QUERIES, JOIN_MAX_SERVERS );
    // The filter is applied only to online searches, and before the refresh requested below is
    // carried out.
    if ( !m_bLan )
        Tovak_Menu_ServerFilter::ApplyToBrowser();
    // Only a request: UpdateServerList starts the search once the fade is over. m_xSelected is
    // left as it was, so a player who returns gets the same game selected if it answers again.
    m_bRefresh = true;
    m_pxMenu->SetDefaultItem( m_pxList );
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_JoinGame::Update()
{
    // Comes before ShowStatus, which decides by the number of rows whether to show its text.
    UpdateServerList();
    ShowStatus();
    Tovak_Menu::Update();
}

void Tovak_Menu_JoinGame::ExitItems( bool bBack )
{
    m_pxList->Clear();
    Browser::Shutdown();
    Tovak_Menu::ExitItems( bBack );
}

void Tovak_Menu_JoinGame::UpdateServerList()
{
    // The page stands still while it fades in: an answer that waits for that would make a slow ping.
    if ( m_bRefresh && !Tovak_Menu_System::IsFading() )
    {
        Browser::Refresh();
        m_bRefresh = false;
        m_fSearched = 0.0f;
        m_xStandIn = {}; // whichever is selected now is his choice
    }
    // Think comes before the comparison, so that a change it makes to the list is shown in the
    // same frame.
    Browser::Think();
    if ( m_uShownRevision != Browser::GetRevision() )
        ListServers();
}

void Tovak_Menu_JoinGame::ShowStatus()
{
    m_fSearched += Mireo_Timers::GetFrameTime();
    // The text appears only over an empty list. It says that the search goes on for the first 3
    // seconds after a refresh, and that nothing was found from then on.
    m_pxStatus->m_bHidden = m_pxList->GetNumberOfItems() > 0;
    m_pxStatus->SetText(
        Mireo_LocalisedText::GetText( m_fSearched < JOIN_SEARCH_SECONDS ? JOIN_TEXT_SEARCHING : JOIN_TEXT_NOTHING_FOUND ) );
}

void Tovak_Menu_JoinGame::ListServers()
{
    const Tovak_Menu_ListRow_Server* const pxSelected = GetSelectedRow();
    if ( pxSelected && pxSelected->m_xAddress != m_xStandIn )
        m_xSelected = pxSelected->m_xAddress;
    m_uShownRevision = Browser::GetRevision();
    const int iFirstInView = m_pxList->GetStartingItem();
    m_pxList->Clear();
    for ( int iServer = 0; iServer < Browser::GetNumberOfServers(); ++iServer )
    {
        // Skipped servers make rows and servers count differently: if only servers 0 and 2 are
        // known games, the second row has m_iServer 2.
        if ( !Tovak_Menu_ServerChoice::IsKnownGame( iServer ) )
            continue;
        Mireo_UnicodeChar wszName[Tovak_Menu_ServerDetails::MAX_GAME_NAME_LENGTH + 1];
        Browser::GetServerNameW( iServer, wszName );
        auto* const pxRow = m_pxList->AddRow<Tovak_Menu_ListRow_Server>();
        pxRow->Set(
            wszName, Browser::GetServerPing( iServer ), Browser::GetServerNumPlayers( iServer ),
            Browser::GetServerMaxPlayers( iServer ), Tovak_Menu_Text_System::GetMissionName( Browser::GetServerMapId( iServer ) ),
            Mireo_LocalisedText::GetText( Tovak_Menu_ServerDetails::FindModeText( Browser::GetServerGameTypeId( iServer ) ) ) );
        // This index holds only for the revision shown, which is why JoinSelected compares
        // revisions before using it. The address is what identifies the game from one rebuild to
        // the next.
        pxRow->m_iServer = iServer;
        pxRow->m_xAddress = Browser::GetServerAddress( iServer );
    }
    RestoreSelection();
    m_pxList->ScrollTo( iFirstInView );
}

// After a refresh the chosen game need not be the first to answer.
void Tovak_Menu_JoinGame::RestoreSelection()
{
    if ( SelectGame( m_xSelected ) )
    {
        m_xStandIn = {};
    }
    else if ( !SelectGame( m_xStandIn ) && m_pxList->GetNumberOfItems() > 0 )
    {
        m_pxList->SetSelectedIndex( 0 );
        m_xStandIn = GetSelectedRow()->m_xAddress;
    }
}

// Searches by address, because positions change with each answer and each sort. The selection
// stays untouched when nothing matches, so the caller can try another address.
bool Tovak_Menu_JoinGame::SelectGame( Mireo_NetAddress xGame )
{
    for ( int iRow = 0; iRow < m_pxList->GetNumberOfItems(); ++iRow )
    {
        if ( static_cast<const Tovak_Menu_ListRow_Server*>( m_pxList->GetItem( iRow ) )->m_xAddress == xGame )
        {
            m_pxList->SetSelectedIndex( iRow );
            return true;
        }
    }
    return false;
}

// ---- Input ----

void Tovak_Menu_JoinGame::HandleDataElement( int iData )
{
    if ( iData >= JOIN_SORT && iData <= JOIN_SORT_LAST )
        return SortByColumn( iData - JOIN_SORT );
    switch ( iData )
    {
    case JOIN_REFRESH: m_bRefresh = true; break;
    case JOIN_DETAILS: JoinSelected( TOVAK_MENU_SERVER_DETAILS ); break;
    case JOIN_SELECTED: JoinSelected( TOVAK_MENU_JOIN_PASSWORD ); break;
    default: MIREO_FAIL( "No action set for this button" );
    }
}

// From the last row to the first, and back.
void Tovak_Menu_JoinGame::HandleInput( uint32_t uAction )
{
    const int iRows = m_pxList->GetNumberOfItems();
    // Up and down move through the rows whatever item has the focus, and do nothing in an empty
    // list, where the remainder would divide by zero. Adding iRows - 1 steps back without going
    // negative: with 5 rows, up from row 0 gives 4 % 5 = 4, and down from row 4 gives 5 % 5 = 0.
    if ( uAction != MIREO_MENU_INPUT_UP && uAction != MIREO_MENU_INPUT_DOWN )
        Tovak_Menu::HandleInput( uAction );
    else if ( iRows > 0 )
        m_pxList->SetSelectedIndex( ( m_pxList->GetSelectedIndex() + ( uAction == MIREO_MENU_INPUT_UP ? iRows - 1 : 1 ) ) %
                                    iRows );
}

// Escape leads from a heading to the list, from the list to the buttons, and from those out of the page.
bool Tovak_Menu_JoinGame::RunStandardCallback( Tovak_Menu_Callback eCallback )
{
    const Mireo_Menu_Item* const pxSelected = m_pxMenu->GetSelectedItem();
    const bool bHeading = std::ranges::count( m_apxHeadings, pxSelected ) > 0;
    // Only a step back from a heading or the list is handled here. The base class gets everything
    // else, including a step back from the buttons or while input isn't accepted.
    if ( eCallback != TOVAK_MENU_CALLBACK_BACK || !m_bAcceptInput || !( bHeading || pxSelected == m_pxList ) )
        return Tovak_Menu::RunStandardCallback( eCallback );
    if ( bHeading )
        m_pxList->SetSelectedIndex( 0 );
    m_pxMenu->SetDefaultItem( bHeading ? m_pxList : m_pxJoinButton );
    return true;
}

void Tovak_Menu_JoinGame::SortByColumn( int iColumn )
{
    // Each column keeps its own direction. All flags start as false and are flipped before use, so
    // the first press sorts in ascending order and the next in descending. The rows follow when
    // ListServers next runs for a new revision.
    m_abAscending[iColumn] = !m_abAscending[iColumn];
    Browser::SortServers( s_axJoinColumns[iColumn].m_eKey, m_abAscending[iColumn] );
}

// ---- Joining ----

const Tovak_Menu_ListRow_Server* Tovak_Menu_JoinGame::GetSelectedRow() const
{
    // Null when no row is selected, so callers have to check unless they have just selected one.
    return static_cast<const Tovak_Menu_ListRow_Server*>( m_pxList->GetSelectedItem() );
}

void Tovak_Menu_JoinGame::JoinSelected( Tovak_Menu_Id eNextPage )
{
    // The browser's list may have changed since the last Update, and then m_iServer could point to
    // another game. Rebuilding first keeps the selection on the same address with a current index.
    if ( m_uShownRevision != Browser::GetRevision() )
        ListServers();
    const Tovak_Menu_ListRow_Server* const pxRow = GetSelectedRow();
    if ( !pxRow )
        return;

    const int iServer = pxRow->m_iServer;
    Tovak_Menu_ServerChoice::Choose( iServer );
    // Remembered so that the same game is selected again when the player comes back.
    m_xSelected = pxRow->m_xAddress;
    // The details page has to be given its server before it is opened below.
    if ( eNextPage == TOVAK_MENU_SERVER_DETAILS )
        static_cast<Tovak_Menu_ServerDetails*>( Tovak_Menu_System::GetMenu( eNextPage ) )->ShowServer( iServer );
    // The next page can be reached from elsewhere too, so its way back is set each time.
    Tovak_Menu_System::GetMenu( eNextPage )->m_eBackMenu = m_eMenuId;
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, eNextPage } );
}
