/*
 * Takes the player from connecting to the online lobby to choosing one of its group rooms.
 * RefreshItems opens the shared connection and shows only the connecting message. From then on
 * Update polls the peer: it relists when the number of rooms differs from the number of rows,
 * renews the counts and looks for failures. Leaving forward joins the selected room over the open
 * connection, while leaving back closes it. Each row carries its room's number, since sorting
 * separates a row's position from it.
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_GroupRoomSelect.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "Core/Mireo_Timers.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Value.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Multiplayer/Mireo_GameSpy_Peer.h"

using Peer = Mireo_GameSpy_Peer;

namespace
{
constexpr int ROOMS_TEXT_CONNECTING = 1065, ROOMS_TEXT_SELECT = 411;
constexpr int ROOMS_TEXT_USERS = 1453, ROOMS_TEXT_GAMES = 1454, ROOMS_TEXT_PLAYING = 1468, ROOMS_TEXT_CAPACITY = 158,
              ROOMS_TEXT_ALL = 1481;
constexpr int ROOMS_TEXT_SORRY = 1229, ROOMS_TEXT_NO_ROOMS = 1465;
constexpr int ROOMS_TEXT_CANNOT_CONNECT = 1284, ROOMS_TEXT_NO_LOBBY = 1277;
constexpr int ROOMS_DIALOG_FAILED = 0;
constexpr float ROOMS_PATIENCE_SECONDS = 5.0f;

constexpr Mireo_Vector_2 ROOMS_LIST_POSITION = { 0.2f, 0.17f }, ROOMS_LIST_SIZE = { 0.6f, 0.4f };
// The order is that of the numbers ShowCounts prints with: games, waiting users, playing users,
// capacity and, centred below them, the total over all rooms.
constexpr struct
{
    Mireo_Vector_2 m_xPosition;
    int m_iFormat;
} s_axRoomCounts[Tovak_Menu_GroupRoomSelect::NUMBER_OF_COUNTS] = { { { 0.25f, 0.70f }, TOVAK_MENU_FORMAT_LEFT },
                                                                   { { 0.55f, 0.70f }, TOVAK_MENU_FORMAT_LEFT },
                                                                   { { 0.25f, 0.74f }, TOVAK_MENU_FORMAT_LEFT },
                                                                   { { 0.55f, 0.74f }, TOVAK_MENU_FORMAT_LEFT },
                                                                   { { 0.50f, 0.79f }, TOVAK_MENU_FORMAT_CENTRE } };

// Rooms whose names have it stand first.
const char16_t* Rooms_GetLanguageWord()
{
    static constexpr const char16_t* s_awszWords[] = { u"English", u"US -", u"French",  u"German", u"Italian",
                                                       u"Spanish", nullptr, u"Russian", u"Russian" };
    // A negative language turns into a huge number here and fails the range test, which has to
    // come before the array is read. The empty seventh entry fails as well, and in both cases the
    // dash is used.
    const size_t uLanguage = static_cast<size_t>( Mireo_LocalisedText::GetLanguage() );
    const bool bKnown = uLanguage < std::size( s_awszWords ) && s_awszWords[uLanguage];
    return MIREO_VERIFY( bKnown, "Unexpected language" ) ? s_awszWords[uLanguage] : u" - ";
}

class Rooms_Row : public Tovak_Menu_ListRow_Text
{
public:
    explicit Rooms_Row( int iRoom )
    {
        m_iValue = iRoom;
        m_fSize = TOVAK_MENU_TEXT_SIZE_BUTTON;
        m_bShadow = true;
        // Reads m_iValue, so it has to come after the room's number is set.
        Refresh();
    }

    // Waiting and playing users are counted together, so 3 waiting and 2 playing show as 5.
    // ShowCounts calls this to keep the numbers current, but the rows are sorted only when
    // ListRooms rebuilds them.
    void Refresh()
    {
        const Mireo_GroupRoom& xRoom = Peer::GetGroupRoom( m_iValue );
        m_xText.Print( u"%s (%s: %d)", xRoom.m_xName, Mireo_LocalisedText::GetText( ROOMS_TEXT_USERS ),
                       xRoom.m_iWaiting + xRoom.m_iPlaying );
    }

    int Compare( const Mireo_Menu_ListRow& xOther, int ) const override
    {
        // The first half of the key is false when the name holds the language's word, and false
        // sorts before true: in English, "English Chat" comes before "Action". Rows alike in that
        // are ordered by their text. The cast requires every row of the list to be a Rooms_Row.
        const auto fnGetKey = []( const Mireo_Menu_ListRow& xRow ) {
            const std::u16string_view xText = static_cast<const Rooms_Row&>( xRow ).GetText();
            return std::pair( xText.find( Rooms_GetLanguageWord() ) == xText.npos, xText );
        };
        const auto xOrder = fnGetKey( *this ) <=> fnGetKey( xOther );
        return xOrder < 0 ? -1 : xOrder > 0 ? 1 : 0;
    }
};
}

void Tovak_Menu_GroupRoomSelect::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    m_pxBack = AddButton( TOVAK_MENU_BACK_BUTTON );
    m_pxJoin = AddButton( { PLACE_STANDARD, STANDARD_BUTTON_NEXT, Tovak_Menu_Caption::Localised( ROOMS_TEXT_SELECT ),
                            TOVAK_MENU_OP_NEXT, AS_FORWARD | AS_ACTION_1 } );
    LinkLeftAndRight( { m_pxBack, m_pxJoin }, RING );

    m_xStatus.Add( *this, ROOMS_TEXT_CONNECTING, { 0.2f, 0.2f } );
    m_pxList = m_pxMenu->Add<Tovak_Menu_ListBox>( ROOMS_LIST_POSITION, ROOMS_LIST_SIZE, TOVAK_MENU_TEXT_SIZE_BUTTON );
    m_pxList->m_bAlwaysShowSelection = true; // the button acts on it
    Tovak_Menu_System::AddListScrollBar( *this, *m_pxList );
    AddList( *m_pxList, m_pxJoin );
    for ( size_t u = 0; u < NUMBER_OF_COUNTS; ++u )
        m_apxCounts[u] = m_pxMenu->Add<Tovak_Menu_Item_Value>( s_axRoomCounts[u].m_xPosition, TOVAK_MENU_TEXT_SIZE_SMALL,
                                                               s_axRoomCounts[u].m_iFormat );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( Mireo_Vector_2{ 0.15f, 0.12f }, Mireo_Vector_2{ 0.7f, 0.5f } );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( Mireo_Vector_2{ 0.15f, 0.62f }, Mireo_Vector_2{ 0.7f, 0.25f } );
}

// ---- A visit

void Tovak_Menu_GroupRoomSelect::RefreshItems()
{
    m_fWaited = 0.0f;
    ShowRooms( false );
    Tovak_Menu_Lobby::Open();
}

void Tovak_Menu_GroupRoomSelect::Update()
{
    // A visit starts with an empty list, so the first rooms to arrive set this off. So does a fall
    // to none, which brings the status message back.
    if ( Peer::GetNumGroupRooms() != m_pxList->GetNumberOfItems() )
        ListRooms();
    ShowCounts();
    TellWhatFailed();
    Tovak_Menu::Update();
}

void Tovak_Menu_GroupRoomSelect::OnLeave( bool bBack )
{
    // Has to be read before the list is cleared below, because the number is kept in the selected
    // row.
    const int iRoom = bBack ? -1 : GetSelectedRoom();
    Tovak_Menu_System::GetOptionsForMenu().m_iGroupRoom = iRoom;
    if ( bBack )
        Tovak_Menu_Lobby::Close();
    else
        Peer::JoinGroupRoom( iRoom );
    m_pxList->Clear();
}

// ---- The rooms

void Tovak_Menu_GroupRoomSelect::ShowRooms( bool bShow )
{
    // The message and the rooms exclude each other. While it is shown neither button is available,
    // Back included.
    m_xStatus.Show( !bShow );
    m_pxList->m_bSelectable = bShow;
    m_pxBack->SetAvailable( bShow );
    m_pxJoin->SetAvailable( bShow );
    for ( Tovak_Menu_Item_Value* const pxCount : m_apxCounts )
        pxCount->m_bHidden = !bShow;
}

void Tovak_Menu_GroupRoomSelect::ListRooms()
{
    m_pxList->Clear();
    for ( int iRoom = 0; iRoom < Peer::GetNumGroupRooms(); ++iRoom )
        m_pxList->AddRow<Rooms_Row>( iRoom );
    m_pxList->Sort( 0, false );
    m_pxList->SetSelectedIndex( 0 );
    ShowRooms( m_pxList->GetNumberOfItems() > 0 );
    SetFocusedGadget( m_pxJoin );
}

void Tovak_Menu_GroupRoomSelect::ShowCounts()
{
    if ( GetSelectedRoom() < 0 )
        return;
    int iAll = 0;
    for ( int iRow = 0; iRow < m_pxList->GetNumberOfItems(); ++iRow )
    {
        static_cast<Rooms_Row*>( m_pxList->GetItem( iRow ) )->Refresh();
        // The row number serves as a room number here. ListRooms adds one row for each room, so
        // both cover the same range and the sorted order doesn't affect the sum: rooms with 3 + 2
        // and 4 + 0 users give 9.
        iAll += Peer::GetGroupRoom( iRow ).m_iWaiting + Peer::GetGroupRoom( iRow ).m_iPlaying;
    }
    const Mireo_GroupRoom& xRoom = Peer::GetGroupRoom( GetSelectedRoom() );
    const auto fnPrint = [&]( size_t uCount, const Mireo_UnicodeChar* wszFormat, int iText, int iValue ) {
        m_apxCounts[uCount]->Print( wszFormat, Mireo_LocalisedText::GetText( iText ), iValue );
    };
    fnPrint( 0, u"%s: %d", ROOMS_TEXT_GAMES, xRoom.m_iGames );
    // Only those waiting, unlike the row's text, which puts the same word before waiting and
    // playing users together.
    fnPrint( 1, u"%s: %d", ROOMS_TEXT_USERS, xRoom.m_iWaiting );
    fnPrint( 2, u"%s %d", ROOMS_TEXT_PLAYING, xRoom.m_iPlaying );
    fnPrint( 3, u"%s: %d", ROOMS_TEXT_CAPACITY, xRoom.m_iMaxWaiting );
    fnPrint( 4, u"%s: %d", ROOMS_TEXT_ALL, iAll );
}

// Gives the number stored in the row, not the row's position, which differs from it once the list
// is sorted.
int Tovak_Menu_GroupRoomSelect::GetSelectedRoom() const
{
    const Mireo_Menu_ListRow* const pxRow = m_pxList->GetSelectedItem();
    return pxRow ? static_cast<const Rooms_Row*>( pxRow )->m_iValue : -1;
}

// ---- Failures

void Tovak_Menu_GroupRoomSelect::TellWhatFailed()
{
    const Peer::ConnectionState eState = Peer::GetConnectionState();
    // Relies on the states of connecting and listing being declared next to each other. The time
    // adds up across them and returns to zero outside, so the 5 seconds are for the whole way to
    // the list and not for each step.
    const bool bWaiting = eState >= Peer::PCN_Connecting && eState <= Peer::PCN_GettingListOfGroupRooms;
    m_fWaited = bWaiting ? m_fWaited + Mireo_Timers::GetFrameTime() : 0.0f;
    // The connection has succeeded here, but there is no room to choose.
    if ( eState == Peer::PCN_WaitingToJoinGroupRoom && Peer::GetNumGroupRooms() == 0 )
        Tovak_Menu_System::StartDialogById( ROOMS_TEXT_SORRY, ROOMS_TEXT_NO_ROOMS, ROOMS_DIALOG_FAILED, TOVAK_MENU_DIALOG_OK );
    else if ( eState == Peer::PCN_ConnectFailed || m_fWaited > ROOMS_PATIENCE_SECONDS )
        Tovak_Menu_System::StartDialogById( ROOMS_TEXT_CANNOT_CONNECT, ROOMS_TEXT_NO_LOBBY, ROOMS_DIALOG_FAILED,
                                            TOVAK_MENU_DIALOG_OK );
}

void Tovak_Menu_GroupRoomSelect::HandleDialogReturn( int iDialog, Tovak_Menu_Answer /*eAnswer*/ )
{
    // Both failures use this number and offer only OK, so the answer doesn't matter and either one
    // leads back.
    if ( MIREO_VERIFY( iDialog == ROOMS_DIALOG_FAILED, "Unrecognised dialog number in group room select menu" ) )
        RunStandardCallback( TOVAK_MENU_CALLBACK_BACK );
}
