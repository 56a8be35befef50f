/*
 * Runs a group room as one page with four modes. SetMode alone decides which buttons, lists and
 * details can be seen and used, and HandleDataElement moves between the modes. While the peer is
 * in the room, each Update builds the list of games anew, so server numbers hold only until the
 * next listing and the chosen game is remembered by its address in m_xSelected. JoinSelected
 * passes the game to Tovak_Menu_ServerChoice and goes on to the staging room or the password page.
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_GroupRoom.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_ChatWindow.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Value.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_ServerChoice.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_ServerDetails.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Multiplayer/Mireo_GameSpy_Peer.h"
#include "Multiplayer/Mireo_GameSpy_ServerBrowsingSDK.h"
#include "Multiplayer/Mireo_LobbyChat.h"

using Peer = Mireo_GameSpy_Peer;
using Browser = Mireo_GameSpy_ServerBrowsingSDK;

namespace
{
constexpr int GROUP_TEXT_ENTERING = 1466, GROUP_TEXT_TITLE = 1058, GROUP_TEXT_NEW_GAME = 141, GROUP_TEXT_GAMES = 1066;
constexpr int GROUP_TEXT_YES = 379, GROUP_TEXT_NO = 380;
constexpr int GROUP_TEXT_NOT_POSSIBLE = 455, GROUP_TEXT_CANNOT_CONNECT = 1284;
constexpr int GROUP_DIALOG_REFUSED = 1;
constexpr size_t GROUP_MAX_NAME_LENGTH = 40; // of a map or a mode; a longer one would run into its label
constexpr int SECONDS_PER_MINUTE = 60;

enum Group_Element : int
{
    GROUP_HOST,
    GROUP_TO_CHAT,
    GROUP_SELECT,
    GROUP_JOIN,
    GROUP_TO_GAMES,
    GROUP_SEND,
    GROUP_BACK = 7
};

// A button together with its mode. Build adds the buttons in the order of the table, so one index
// serves both the table and m_apxButtons.
struct Group_Button
{
    Tovak_Menu_GroupRoom::Mode m_eMode; // where it is shown
    Tovak_Menu_Button m_xButton;
};

constexpr Group_Button Group_MakeButton( Tovak_Menu_GroupRoom::Mode eMode, Tovak_Menu_ButtonPosition ePosition, int iText,
                                         Group_Element eElement )
{
    return { eMode, { PLACE_POSITION, ePosition, iText, Tovak_Menu_Operation::Data( eElement ) } };
}

// From left to right; Back stands before them. In the chat the entry gets the focus, else the last of its mode.
constexpr Group_Button s_axGroupButtons[] = {
    Group_MakeButton( Tovak_Menu_GroupRoom::TOVAK_MENU_GRF_BUTTONS, BUTTON_POSITION_CENTRE, 5, GROUP_TO_CHAT ),
    Group_MakeButton( Tovak_Menu_GroupRoom::TOVAK_MENU_GRF_BUTTONS, BUTTON_POSITION_RIGHT, 8, GROUP_TO_GAMES ),
    Group_MakeButton( Tovak_Menu_GroupRoom::TOVAK_MENU_GRF_CHAT, BUTTON_POSITION_RIGHT, 9, GROUP_SEND ),
    Group_MakeButton( Tovak_Menu_GroupRoom::TOVAK_MENU_GRF_GAMES, BUTTON_POSITION_CENTRE, 1, GROUP_HOST ),
    Group_MakeButton( Tovak_Menu_GroupRoom::TOVAK_MENU_GRF_GAMES, BUTTON_POSITION_RIGHT, 2, GROUP_SELECT ),
    Group_MakeButton( Tovak_Menu_GroupRoom::TOVAK_MENU_GRF_SERVERS, BUTTON_POSITION_RIGHT, 2, GROUP_JOIN ),
};

constexpr Tovak_Menu_Button s_xGroupBack = { PLACE_STANDARD, STANDARD_BUTTON_BACK, CAPTION_OF_ITS_TYPE,
                                             Tovak_Menu_Operation::Data( GROUP_BACK ), AS_BACK };

// In the order of their rows.
enum Group_Detail : size_t
{
    DETAIL_NAME,
    DETAIL_MAP,
    DETAIL_MODE,
    DETAIL_PASSWORD,
    DETAIL_SCORE_LIMIT,
    DETAIL_TIME_LIMIT
};
// Indexed by Group_Detail; a new detail needs its label at the same place here, and
// NUMBER_OF_DETAILS raised.
constexpr int s_aiGroupLabels[Tovak_Menu_GroupRoom::NUMBER_OF_DETAILS] = { 270, 273, 274, 278, 277, 276 };
constexpr float GROUP_LABELS_X = 0.15f, GROUP_VALUES_X = 0.85f, GROUP_FIRST_ROW_Y = 0.23f, GROUP_ROW_HEIGHT = 0.03f;

// A limit of zero or less counts as none and is shown as dashes.
void Group_PrintLimit( Tovak_Menu_Item_Value& xValue, int iLimit )
{
    if ( iLimit > 0 )
        xValue.Print( u"%d", iLimit );
    else
        xValue.Print( u"--" );
}
}

// ---- Layout

void Tovak_Menu_GroupRoom::Build()
{
    AddRoom( GROUP_TEXT_ENTERING, GROUP_TEXT_GAMES );
    // The lobby's list of users has no place on this page, so it is neither shown nor selectable.
    m_pxUsers->m_bHidden = true;
    m_pxUsers->m_bSelectable = false;

    // Back comes first in the ring but not in m_apxButtons, as it belongs to every mode and
    // SetMode must not switch it off.
    Tovak_Menu_Elements axRing = { AddButton( s_xGroupBack ) };
    for ( const Group_Button& xButton : s_axGroupButtons )
        axRing.push_back( m_apxButtons.emplace_back( AddButton( xButton.m_xButton ) ) );
    LinkLeftAndRight( axRing, RING );
    m_pxBack = axRing.front().GetItem();
    // One half of the link between entry and Back. The other half is set by SetMode, and only in
    // the chat, where the entry is visible.
    m_pxEntry->SetLinks( m_pxBack, m_pxBack, nullptr, nullptr );

    m_pxGames = m_pxMenu->Add<Tovak_Menu_ListBox_Divided>( LIST_POSITION, LIST_SIZE );
    m_pxGames->m_bAlwaysShowSelection = true; // the buttons act on it
    Tovak_Menu_System::AddListScrollBar( *this, *m_pxGames );
    m_pxGames->m_pxLeft = m_pxBack; // the pointer may have left the focus there
    AddList( *m_pxGames, nullptr );
    AddDetails();
    AddFrames();
}

void Tovak_Menu_GroupRoom::AddDetails()
{
    for ( size_t u = 0; u < NUMBER_OF_DETAILS; ++u )
    {
        const float fY = GROUP_FIRST_ROW_Y + GROUP_ROW_HEIGHT * float( u );
        // Labels and values both go into m_apxDetails, so that SetMode can hide them together;
        // m_apxValues keeps the values by their detail for printing. The six rows run from 0.23
        // down to 0.38.
        m_apxDetails.push_back( Tovak_Menu_System::AddText( *this, Mireo_LocalisedText::GetText( s_aiGroupLabels[u] ),
                                                            { GROUP_LABELS_X, fY }, TOVAK_MENU_TEXT_SIZE_SMALL,
                                                            TOVAK_MENU_FORMAT_LEFT ) );
        m_apxValues[u] = m_pxMenu->Add<Tovak_Menu_Item_Value>( Mireo_Vector_2{ GROUP_VALUES_X, fY }, TOVAK_MENU_TEXT_SIZE_SMALL,
                                                               TOVAK_MENU_FORMAT_RIGHT );
        m_apxDetails.push_back( m_apxValues[u] );
    }
}

// ---- A visit

void Tovak_Menu_GroupRoom::OnEnter( bool bBack )
{
    Tovak_Menu_ServerChoice::Forget(); // whoever comes back from a game's page hasn't joined it
    // Only a new visit forgets the announced games. On a return from a later page they are kept,
    // or the chat would announce all of them again.
    if ( !bBack )
        m_axAnnounced.clear();
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_GroupRoom::RefreshItems()
{
    const int iRoom = Tovak_Menu_System::GetOptionsForMenu().m_iGroupRoom;
    // Without a chosen room there is no name to show, so the page goes straight back.
    if ( !MIREO_VERIFY( iRoom >= 0, "No group room selected" ) )
        return Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_BACK );
    SetTitle( u"%s %s", GROUP_TEXT_TITLE, Peer::GetGroupRoom( iRoom ).m_xName.c_str() );
    SetMode( TOVAK_MENU_GRF_BUTTONS );
    Tovak_Menu_Lobby::RefreshItems();
}

void Tovak_Menu_GroupRoom::Update()
{
    Tovak_Menu_Lobby::Update();
    // Until the room has been entered, the status text stays and no games are listed.
    if ( Peer::GetConnectionState() != Peer::PCN_InGroupRoom )
        return;
    m_xStatus.Show( false );
    ListGames();
    // Must follow ListGames, since the details are read through the server number of a freshly
    // made row.
    if ( m_eCurrentMode == TOVAK_MENU_GRF_SERVERS )
        ShowDetails();
}

void Tovak_Menu_GroupRoom::UpdateFlagged()
{
    Peer::Think();
}

void Tovak_Menu_GroupRoom::OnLeave( bool bBack )
{
    // Only the way back closes the lobby's side. The rows are dropped in either case, and Update
    // lists them again after a return.
    if ( bBack )
        Close();
    m_pxGames->Clear();
    Tovak_Menu_Lobby::OnLeave( bBack );
}

void Tovak_Menu_GroupRoom::SetMode( Mode eMode )
{
    m_eCurrentMode = eMode;
    const bool bChats = eMode == TOVAK_MENU_GRF_CHAT, bShowsServer = eMode == TOVAK_MENU_GRF_SERVERS;
    for ( size_t u = 0; u < m_apxButtons.size(); ++u )
    {
        const bool bHere = s_axGroupButtons[u].m_eMode == eMode;
        m_apxButtons[u]->SetAvailable( bHere );
        // Each button of the mode takes the focus and the list's right link from the one before.
        // Among the games Host comes first and Select second, so Select ends up with both.
        if ( bHere )
            SetFocusedGadget( m_pxGames->m_pxRight = m_apxButtons[u] );
    }
    m_pxEntry->SetHidden( !bChats );
    m_pxBack->m_pxUp = m_pxBack->m_pxDown = bChats ? m_pxEntry->GetItem() : nullptr; // else these keys are the list's
    m_pxGames->m_bHidden = bChats;
    // In the first mode the list can be seen but not entered. With the details open it stays
    // selectable, and the chat makes room for them.
    m_pxGames->m_bSelectable = eMode == TOVAK_MENU_GRF_GAMES || bShowsServer;
    m_pxChat->m_bHidden = bShowsServer;
    for ( Mireo_Menu_Item* const pxItem : m_apxDetails )
        pxItem->m_bHidden = !bShowsServer;
    // Comes after the loop, which has just given the focus to Send.
    if ( bChats )
        SetFocusedGadget( m_pxEntry );
}

// ---- The games

void Tovak_Menu_GroupRoom::ListGames()
{
    // The chosen address and the scroll position are read before Clear, which removes the rows
    // they come from.
    if ( const Tovak_Menu_ListRow_Server* const pxSelected = GetSelectedRow() )
        m_xSelected = pxSelected->m_xAddress;
    const int iFirstInView = m_pxGames->GetStartingItem();
    m_pxGames->Clear();
    for ( int iServer = 0; iServer < Browser::GetNumberOfServers(); ++iServer )
    {
        // Servers without basic info are skipped, so row and server numbers can differ: if server
        // 1 has none, rows 0 and 1 stand for servers 0 and 2. That is why each row keeps its
        // m_iServer.
        if ( !Browser::HasServerBasicInfo( iServer ) )
            continue;
        Mireo_UnicodeChar wszName[Tovak_Menu_ServerDetails::MAX_GAME_NAME_LENGTH + 1];
        Browser::GetServerNameW( iServer, wszName );
        const int iMeasured = Browser::GetServerPing( iServer );
        // A measured ping of 0 counts as missing, and that of the first player is taken instead.
        // If this is negative, as with -1, the row gets 0 but is marked as unknown.
        const int iPing = iMeasured != 0 ? iMeasured : Browser::GetServerPlayerPing( iServer, 0 );
        auto* const pxRow = m_pxGames->AddRow<Tovak_Menu_ListRow_Server>();
        pxRow->Set( wszName, std::max( iPing, 0 ), Browser::GetServerNumPlayers( iServer ),
                    Browser::GetServerMaxPlayers( iServer ), u"", u"" ); // the list shows three columns
        pxRow->m_bPingKnown = iPing >= 0;
        pxRow->m_iServer = iServer;
        pxRow->m_xAddress = Browser::GetServerAddress( iServer );
        // The first row is selected as a stand-by, and the remembered game takes over when its row
        // comes. If that game has gone, the first row stays selected while m_xSelected still holds
        // the old address; ShowDetails and JoinSelected notice the loss by this difference.
        if ( pxRow->m_xAddress == m_xSelected || m_pxGames->GetNumberOfItems() == 1 )
            m_pxGames->SetSelectedIndex( m_pxGames->GetNumberOfItems() - 1 );

        // An address is announced once, however often the list is rebuilt.
        if ( std::ranges::count( m_axAnnounced, pxRow->m_xAddress ) == 0 )
        {
            m_axAnnounced.push_back( pxRow->m_xAddress );
            Mireo_LobbyChat::AddMessage( Mireo_LocalisedText::GetText( GROUP_TEXT_NEW_GAME ), wszName );
        }
    }
    m_pxGames->ScrollTo( iFirstInView );
}

void Tovak_Menu_GroupRoom::ShowDetails()
{
    const Tovak_Menu_ListRow_Server* const pxRow = GetSelectedRow();
    if ( !pxRow || pxRow->m_xAddress != m_xSelected ) // the chosen game has gone
        return SetMode( TOVAK_MENU_GRF_GAMES );
    const int iServer = pxRow->m_iServer;
    m_apxValues[DETAIL_NAME]->Print( u"%s", pxRow->GetText( 0 ) );
    Mireo_UnicodeChar wszName[GROUP_MAX_NAME_LENGTH + 1]; // the server's own words: the map or the mode may be missing here
    Browser::GetServerMapNameW( iServer, wszName );
    m_apxValues[DETAIL_MAP]->Print( u"%s", wszName );
    Browser::GetServerGameTypeW( iServer, wszName );
    m_apxValues[DETAIL_MODE]->Print( u"%s", wszName );
    m_apxValues[DETAIL_PASSWORD]->Print(
        u"%s", Mireo_LocalisedText::GetText( Browser::IsServerPassworded( iServer ) ? GROUP_TEXT_YES : GROUP_TEXT_NO ) );
    Group_PrintLimit( *m_apxValues[DETAIL_SCORE_LIMIT], Browser::GetServerFragLimit( iServer ) );
    // The limit comes in seconds and is shown in whole minutes: 1200 gives 20, and 90 gives 1.
    Group_PrintLimit( *m_apxValues[DETAIL_TIME_LIMIT], Browser::GetServerTimeLimit( iServer ) / SECONDS_PER_MINUTE );
}

// Null if nothing is selected, which the callers test. The cast holds because ListGames adds rows
// of this type only.
const Tovak_Menu_ListRow_Server* Tovak_Menu_GroupRoom::GetSelectedRow() const
{
    return static_cast<const Tovak_Menu_ListRow_Server*>( m_pxGames->GetSelectedItem() );
}

// ---- Input

void Tovak_Menu_GroupRoom::HandleDataElement( int iData )
{
    switch ( iData )
    {
    case GROUP_HOST:
        // A game can be hosted only from within the room, so the button does nothing while the
        // connection isn't there.
        if ( Peer::GetConnectionState() == Peer::PCN_InGroupRoom )
            Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, TOVAK_MENU_INTERNET_HOST_SETTINGS } );
        break;
    case GROUP_TO_CHAT: SetMode( TOVAK_MENU_GRF_CHAT ); break;
    case GROUP_TO_GAMES: SetMode( TOVAK_MENU_GRF_GAMES ); break;
    case GROUP_SELECT:
        if ( GetSelectedRow() )
            SetMode( TOVAK_MENU_GRF_SERVERS );
        break;
    case GROUP_JOIN: JoinSelected(); break;
    case GROUP_SEND: SendChat(); break;
    case GROUP_BACK: GoBack(); break;
    default: MIREO_FAIL( "Unhandled data" );
    }
}

// From the details to the games, from the games or the chat to the buttons, and only from there
// out of the page.
void Tovak_Menu_GroupRoom::GoBack()
{
    if ( m_eCurrentMode == TOVAK_MENU_GRF_BUTTONS )
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_BACK );
    else
        SetMode( m_eCurrentMode == TOVAK_MENU_GRF_SERVERS ? TOVAK_MENU_GRF_GAMES : TOVAK_MENU_GRF_BUTTONS );
}

void Tovak_Menu_GroupRoom::JoinSelected()
{
    ListGames(); // one may have gone since, and the others have moved up
    const Tovak_Menu_ListRow_Server* const pxRow = GetSelectedRow();
    // After the new listing another game may be selected in place of the chosen one, and that must
    // not be joined unasked.
    if ( !pxRow || pxRow->m_xAddress != m_xSelected || Peer::GetConnectionState() != Peer::PCN_InGroupRoom )
        return;
    if ( !Tovak_Menu_ServerChoice::IsKnownGame( pxRow->m_iServer ) )
        return Tovak_Menu_System::StartDialogById( GROUP_TEXT_NOT_POSSIBLE, GROUP_TEXT_CANNOT_CONNECT, GROUP_DIALOG_REFUSED,
                                                   TOVAK_MENU_DIALOG_OK );

    Tovak_Menu_ServerChoice::Choose( pxRow->m_iServer );
    // Kept in a variable because joining changes the server list: afterwards the row's number no
    // longer fits, but the last line still needs the answer.
    const bool bStaging = Peer::IsInStaging( pxRow->m_iServer );
    if ( bStaging )
    {
        Peer::JoinStagingRoom( pxRow->m_iServer );
        Tovak_Menu_System::GetOptionsForMenu().m_iCurrentServer = 0; // the only one that is left in the list
    }
    else
    {
        // The password page must come back to this room if the player gives up there.
        Tovak_Menu_System::GetMenu( TOVAK_MENU_JOIN_PASSWORD )->m_eBackMenu = m_eMenuId;
    }
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, bStaging ? TOVAK_MENU_STAGING_ROOM : TOVAK_MENU_JOIN_PASSWORD } );
}

// The refusal needs no more than its OK, and the room stays as it was. Other dialogs belong to the
// lobby.
void Tovak_Menu_GroupRoom::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    if ( iDialog != GROUP_DIALOG_REFUSED ) // he can choose another game
        Tovak_Menu_Lobby::HandleDialogReturn( iDialog, eAnswer );
}
