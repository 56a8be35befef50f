/*
 * Holds the connection to the online lobby and provides the common parts of the pages that show a
 * room with chat, users and a line to type in. Open and Close work on shared state, so the
 * connection outlasts any single page. A page builds its items with AddRoom before anything else
 * here can use them. Update then relists the users and checks the connection's state, where a
 * failure opens a dialog that leads back.
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_Lobby.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "Core/Tovak_Interrupt.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_ChatWindow.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_System.h"
#include "Multiplayer/Mireo_GameSpy_Peer.h"
#include "Multiplayer/Mireo_LobbyChat.h"

using Peer = Mireo_GameSpy_Peer;

namespace
{
constexpr char16_t LOBBY_DEFAULT_NICKNAME[] = u"player";
constexpr int LOBBY_TEXT_HAS_COME = 1528, LOBBY_TEXT_HAS_LEFT = 1529;
constexpr int LOBBY_TEXT_CHAT = 1063, LOBBY_TEXT_MESSAGE = 1707;

constexpr Mireo_Vector_2 STATUS_SIZE = { 0.6f, 0.4f };

constexpr Mireo_ScreenRectangle LOBBY_CHAT_BOX = { 0.1f, 0.16f, 0.9f, 0.375f };
constexpr Mireo_ScreenRectangle LOBBY_ENTRY_BOX = { 0.1f, 0.73f, 0.9f, 0.79f };
// Three boxes of the same width, one below the other, around the chat, the users and the entry
// line. Neighbours share an edge, at 0.43 and at 0.68.
constexpr Mireo_ScreenRectangle s_axLobbyFrames[] = { { 0.05f, 0.13f, 0.95f, 0.43f },
                                                      { 0.05f, 0.43f, 0.95f, 0.68f },
                                                      { 0.05f, 0.68f, 0.95f, 0.83f } };

// Each leads back when the player has read it.
constexpr struct
{
    // ActOnState looks the current state up here. A state without an entry opens no dialog.
    Peer::ConnectionState m_eState;
    int m_iTitle, m_iBody;
} s_axLobbyFailures[] = {
    { Peer::PCN_JoinGroupRoomFailed, 455, 1280 },   { Peer::PCN_CreateStagingRoomFailed, 455, 1281 },
    { Peer::PCN_JoinStagingRoomFailed, 455, 1282 }, { Peer::PCN_GetUsersFailed, 455, 1283 },
    { Peer::PCN_HostLeftStagingRoom, 1278, 1279 },
};
}

// Has to run before Show, which uses both items unchecked. Text and frame get the same position
// and size, so the frame encloses the message.
void Tovak_Menu_LobbyStatus::Add( Tovak_Menu& xMenu, int iText, const Mireo_Vector_2& xPosition )
{
    m_pxText = Tovak_Menu_System::AddMessage( xMenu, Mireo_LocalisedText::GetText( iText ), xPosition, STATUS_SIZE );
    m_pxText->SetTextFormat( TOVAK_MENU_FORMAT_CENTRE );
    m_pxFrame = xMenu.m_pxMenu->Add<Tovak_Menu_Item_Frame>( xPosition, STATUS_SIZE );
}

void Tovak_Menu_LobbyStatus::Show( bool bShow ) const
{
    m_pxText->m_bHidden = m_pxFrame->m_bHidden = !bShow;
}

// ---- The connection

void Tovak_Menu_Lobby::Open()
{
    // The nickname comes from the first player's profile. Without a profile the assertion reports
    // it, and the connection is still made under the default name.
    const Tovak_ProfileData* const pxProfile =
        Tovak_Game_Profile_Manager::GetProfile( Tovak_Menu_System::GetOptionsForMenu().m_aiProfileIndex[0] );
    MIREO_ASSERT( pxProfile, "no profile data" );
    Tovak_Interrupt::Enable( TOVAK_INTERRUPT_CHAT_LOST, true );
    Peer::Connect( pxProfile ? pxProfile->m_wszName : LOBBY_DEFAULT_NICKNAME );
    Mireo_LobbyChat::s_xJoinedText = Mireo_LocalisedText::GetText( LOBBY_TEXT_HAS_COME );
    Mireo_LobbyChat::s_xLeftText = Mireo_LocalisedText::GetText( LOBBY_TEXT_HAS_LEFT );
    Tovak_Menu_System::SetMenuFlag( TOVAK_MENU_GROUP_ROOM, true ); // it keeps the connection, whatever page is shown
}

void Tovak_Menu_Lobby::Close()
{
    // Makes a second call harmless, as well as a call without Open, as when a game is joined
    // without the lobby.
    if ( !Peer::IsInitialised() )
        return;
    if ( !Tovak_Interrupt::IsInterruptActive() ) // the program may be closed while its notice is shown
        Tovak_Interrupt::Enable( TOVAK_INTERRUPT_CHAT_LOST, false );
    Peer::Shutdown();
    Tovak_Menu_System::SetMenuFlag( TOVAK_MENU_GROUP_ROOM, false );
}

// ---- Layout

void Tovak_Menu_Lobby::AddRoom( int iStatusText, int iListHeading )
{
    m_pxTitle = Tovak_Menu_System::AddTitle( *this );
    m_xStatus.Add( *this, iStatusText, { 0.2f, 0.4f } );
    m_pxChat = m_pxMenu->Add<Tovak_Menu_Item_ChatWindow>( LOBBY_CHAT_BOX );
    m_pxUsers = m_pxMenu->Add<Tovak_Menu_ListBox>( LIST_POSITION, LIST_SIZE, TOVAK_MENU_TEXT_SIZE_SMALL );
    // All the colours are the same, so that a selected name looks like any other: nothing is done
    // with the selection.
    m_pxUsers->SetColours( TOVAK_MENU_COLOUR_NORMAL, TOVAK_MENU_COLOUR_NORMAL, TOVAK_MENU_COLOUR_NORMAL,
                           TOVAK_MENU_COLOUR_NORMAL );

    auto* const pxText = Tovak_Menu_Item_TextEntry::Create( *m_pxMenu );
    Tovak_Menu_System::StyleText( *pxText, TOVAK_MENU_TEXT_SIZE_COMPACT, TOVAK_MENU_FORMAT_LEFT );
    pxText->SetExtents( LOBBY_ENTRY_BOX );
    m_pxEntry = AddGadget<Tovak_Menu_Gadget_TextEntry>( pxText );
    // What is typed ends up in m_awcTyped, where SendChat reads it.
    m_pxEntry->SetBuffer( m_awcTyped );

    const auto fnAddHeading = [this]( int iText, float fY ) {
        Mireo_Menu_Item_Text* const pxHeading =
            Tovak_Menu_System::AddText( *this, Mireo_LocalisedText::GetText( iText ), { LIST_POSITION.x, fY },
                                        TOVAK_MENU_TEXT_SIZE_LIST, TOVAK_MENU_FORMAT_LEFT );
        pxHeading->SetColours( TOVAK_MENU_COLOUR_HEADING, TOVAK_MENU_COLOUR_HEADING, TOVAK_MENU_COLOUR_HEADING );
        return pxHeading;
    };
    // Two of the headings are kept because Update hides them together with their items. The one
    // above the users always stays, so its pointer isn't needed.
    m_pxChatHeading = fnAddHeading( LOBBY_TEXT_CHAT, 0.136f );
    fnAddHeading( iListHeading, 0.434f );
    m_pxEntryHeading = fnAddHeading( LOBBY_TEXT_MESSAGE, 0.684f );
}

void Tovak_Menu_Lobby::AddFrames()
{
    // The table holds edges, while a frame wants a position and a size: 0.05 to 0.95 becomes a
    // width of 0.9.
    for ( const Mireo_ScreenRectangle& xFrame : s_axLobbyFrames )
        m_pxMenu->Add<Tovak_Menu_Item_Frame>( Mireo_Vector_2{ xFrame.m_fLeft, xFrame.m_fTop },
                                              Mireo_Vector_2{ xFrame.GetWidth(), xFrame.GetHeight() } );
}

void Tovak_Menu_Lobby::SetTitle( const Mireo_UnicodeChar* wszFormat, int iText, const Mireo_UnicodeChar* wszName )
{
    // Formatted into a member, so that the text given to the title lasts as long as the page.
    Mireo_String::Format( m_awcTitle, wszFormat, Mireo_LocalisedText::GetText( iText ), wszName );
    m_pxTitle->SetText( m_awcTitle.data() );
}

// ---- A visit

void Tovak_Menu_Lobby::RefreshItems()
{
    m_xStatus.Show( true );
}

void Tovak_Menu_Lobby::Update()
{
    m_pxChatHeading->m_bHidden = m_pxChat->m_bHidden;
    m_pxEntryHeading->m_bHidden = m_pxEntry->m_pxItem->m_bHidden;
    ListUsers();
    ActOnState();
    Tovak_Menu::Update();
}

void Tovak_Menu_Lobby::OnLeave( bool /*bBack*/ )
{
    // Only the page's own contents are emptied. The connection stays open for the next page until
    // Close is called.
    m_pxUsers->Clear();
    m_pxEntry->SetText( u"" );
}

void Tovak_Menu_Lobby::ListUsers()
{
    // Each Update rebuilds the list, so selection and scroll position are saved before it is
    // cleared and restored afterwards. They are kept by position and not by name: when someone
    // higher up leaves, the selection passes to the next name.
    const int iSelected = m_pxUsers->GetSelectedIndex(), iFirstInView = m_pxUsers->GetStartingItem();
    m_pxUsers->Clear();
    for ( int iUser = 0; iUser < Mireo_LobbyChat::GetNumUsers(); ++iUser )
    {
        auto* const pxRow = m_pxUsers->AddRow<Tovak_Menu_ListRow_Text>( Mireo_LobbyChat::GetUser( iUser ) );
        pxRow->m_fSize = TOVAK_MENU_TEXT_SIZE_SMALL;
        pxRow->m_bShadow = true;
    }
    m_pxUsers->SetSelectedIndex( iSelected );
    m_pxUsers->ScrollTo( iFirstInView );
}

void Tovak_Menu_Lobby::ActOnState()
{
    const Peer::ConnectionState eState = Peer::GetConnectionState();
    // A started game is handled first and ends the check, as it is no failure.
    if ( eState == Peer::PCN_GameStarted )
        return JoinStartedGame();
    const auto* const pxFailure = std::ranges::find( s_axLobbyFailures, eState, []( const auto& x ) { return x.m_eState; } );
    // The state doubles as the dialog's number. HandleDialogReturn ignores it, because each of
    // these failures leads back.
    if ( pxFailure != std::end( s_axLobbyFailures ) )
        Tovak_Menu_System::StartDialogById( pxFailure->m_iTitle, pxFailure->m_iBody, eState, TOVAK_MENU_DIALOG_OK );
}

void Tovak_Menu_Lobby::JoinStartedGame()
{
    MIREO_FAIL( "This should only happen in the staging room menu" );
}

// All that there is to say is why this page can't go on.
void Tovak_Menu_Lobby::HandleDialogReturn( int /*iDialog*/, Tovak_Menu_Answer /*eAnswer*/ )
{
    Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_BACK );
}

// ---- Chat

void Tovak_Menu_Lobby::HandleInput( uint32_t uAction )
{
    // Select sends the message only while the entry line is selected. On any other item it keeps
    // its usual meaning.
    if ( uAction == MIREO_MENU_INPUT_SELECT && m_pxEntry->IsSelected() )
        SendChat();
    else
        Tovak_Menu::HandleInput( uAction );
}

void Tovak_Menu_Lobby::SendChat()
{
    // An empty line isn't sent. The message has to go out before the entry is emptied, and the
    // focus then returns there so that the player can go on typing.
    if ( m_awcTyped[0] )
        Peer::SendChatMessage( m_awcTyped.data() );
    m_pxEntry->SetText( u"" );
    SetFocusedGadget( m_pxEntry );
}
