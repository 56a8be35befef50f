/*
 * Runs the room where a staged game gathers its players, on top of the lobby's user list and text
 * entry. RefreshItems finds out from m_bJoinRequested whether this player is the host, creates the
 * room if need be, and fits buttons, links and focus to the role. The host's two buttons arrive in
 * HandleDataElement, and m_bMapsAreNext leads him through the settings and then the map rotation.
 * A player who joined goes on through JoinStartedGame to the password page. Going back returns to
 * the group room.
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_StagingRoom.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_ServerChoice.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Multiplayer/Mireo_GameSpy_Peer.h"
#include "Multiplayer/Mireo_GameSpy_ServerBrowsingSDK.h"

using Peer = Mireo_GameSpy_Peer;

namespace
{
constexpr int STAGING_TEXT_ENTERING = 1467, STAGING_TEXT_TITLE = 1197, STAGING_TEXT_PLAYERS = 157;
constexpr int STAGING_TEXT_NOT_POSSIBLE = 455, STAGING_TEXT_NOT_ANNOUNCED = 1285;
constexpr int STAGING_DIALOG_NOT_ANNOUNCED = 2;

enum Staging_Element : int
{
    STAGING_SETTINGS = 1,
    STAGING_START
};

constexpr Tovak_Menu_Button s_axStagingButtons[] = {
    TOVAK_MENU_BACK_BUTTON,
    { PLACE_POSITION, BUTTON_POSITION_CENTRE, 10, Tovak_Menu_Operation::Data( STAGING_SETTINGS ) },
    { PLACE_POSITION, BUTTON_POSITION_RIGHT, 1, Tovak_Menu_Operation::Data( STAGING_START ) },
};
}

void Tovak_Menu_StagingRoom::Build()
{
    AddRoom( STAGING_TEXT_ENTERING, STAGING_TEXT_PLAYERS );
    Tovak_Menu_System::AddListScrollBar( *this, *m_pxUsers );
    // The buttons come in the order of s_axStagingButtons, so the three indices below must change
    // with that table.
    const std::vector<Mireo_Menu_Item_Button*> apxButtons = AddButtons( s_axStagingButtons );
    m_pxBack = apxButtons[0];
    m_pxSettings = apxButtons[1];
    m_pxStart = apxButtons[2];
    LinkLeftAndRight( apxButtons, RING );
    // Only a first setting: RefreshItems links the entry again for each role, because a player who
    // joined can't use Start.
    m_pxEntry->SetLinks( m_pxStart, m_pxStart, nullptr, nullptr );
    for ( Mireo_Menu_Item* const pxButton : apxButtons )
        pxButton->m_pxUp = pxButton->m_pxDown = m_pxEntry->GetItem();
    SetFocusedGadget( m_pxStart );
    m_pxMenu->m_bCanLose = true; // when the host leaves, the others lose the room
    AddFrames();
}

// ---- A visit

void Tovak_Menu_StagingRoom::OnEnter( bool /*bBack*/ )
{
    const Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    // A player who joined needs the number of his game; with a negative one there is no room to
    // show, so the page is left at once.
    if ( xOptions.m_bJoinRequested && xOptions.m_iCurrentServer < 0 )
        RunStandardCallback( TOVAK_MENU_CALLBACK_BACK );
}

void Tovak_Menu_StagingRoom::RefreshItems()
{
    // Comes first, because the room, the title, the buttons and the focus below all depend on it.
    m_bIsHost = !Tovak_Menu_System::GetOptionsForMenu().m_bJoinRequested;
    m_bMapsAreNext = false;
    if ( m_bIsHost && Peer::GetConnectionState() == Peer::PCN_InGroupRoom ) // not when a start was cancelled
        Peer::CreateStagingRoom();
    ShowGameName();

    m_pxSettings->SetAvailable( m_bIsHost );
    m_pxStart->SetAvailable( m_bIsHost );
    // Settings and Start are unavailable to a player who joined, so for him up and down lead to
    // Back, the one button he can use.
    m_pxEntry->GetItem()->m_pxUp = m_pxEntry->GetItem()->m_pxDown = m_bIsHost ? m_pxStart : m_pxBack;
    // The host starts on Start, the others on the text entry, ready to chat.
    SetFocusedGadget( m_bIsHost ? Tovak_Menu_Element( m_pxStart ) : Tovak_Menu_Element( m_pxEntry ) );
    Tovak_Menu_Lobby::RefreshItems();
}

void Tovak_Menu_StagingRoom::ShowGameName()
{
    const Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    Mireo_UnicodeChar wszName[Tovak_Game_Mode_Header::MAX_GAME_NAME_LENGTH + 1];
    // The host's name comes from his own options, as he may just have changed it; a player who
    // joined reads it from the browser's entry for his game.
    if ( m_bIsHost )
        Tovak_Game_Options::GetGameName( xOptions.m_xServerOptions, wszName, xOptions.m_aiProfileIndex[0] );
    else
        Mireo_GameSpy_ServerBrowsingSDK::GetServerNameW( xOptions.m_iCurrentServer, wszName );
    SetTitle( u"%s: %s", STAGING_TEXT_TITLE, wszName );
}

void Tovak_Menu_StagingRoom::Update()
{
    // A refusal ends the work of this frame: the dialog is started and the lobby's Update isn't
    // run.
    if ( Peer::IsAdvertisingRefused() )
        return Tovak_Menu_System::StartDialogById( STAGING_TEXT_NOT_POSSIBLE, STAGING_TEXT_NOT_ANNOUNCED,
                                                   STAGING_DIALOG_NOT_ANNOUNCED, TOVAK_MENU_DIALOG_OK );
    const Peer::ConnectionState eState = Peer::GetConnectionState();
    // The status text stays up until the peer reports that it is in the room, in either role.
    if ( eState == Peer::PCN_HostingStagingRoom || eState == Peer::PCN_ClientInStagingRoom )
        m_xStatus.Show( false );
    Tovak_Menu_Lobby::Update();
}

void Tovak_Menu_StagingRoom::OnLeave( bool bBack )
{
    // Only going back gives up the staging room. Going forward, to the countdown or into the game,
    // must keep it.
    if ( bBack && Peer::IsInitialised() )
        Peer::RejoinGroupRoom();
    Tovak_Menu_Lobby::OnLeave( bBack );
}

// The lobby is over for those who play. What the game says of itself now is newer than what it said when it was chosen.
void Tovak_Menu_StagingRoom::JoinStartedGame()
{
    const int iServer = Tovak_Menu_System::GetOptionsForMenu().m_iCurrentServer;
    // A negative number stands for no game, and both the choice and the password page would build
    // on it.
    if ( !MIREO_VERIFY( iServer >= 0, "server number shouldn't be negative" ) )
        return;
    Tovak_Menu_ServerChoice::Choose( iServer );
    Close();
    // The room is closed by now, so going back from the password page must not lead here. This has
    // to be set before that page is opened.
    Tovak_Menu_System::GetMenu( TOVAK_MENU_JOIN_PASSWORD )->m_eBackMenu = TOVAK_MENU_GROUP_ROOM_SELECT;
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, TOVAK_MENU_JOIN_PASSWORD } );
}

// ---- The host's part

void Tovak_Menu_StagingRoom::HandleDataElement( int iData )
{
    // Settings open at any time, but Start is ignored until the peer hosts the room, so pressing
    // it while the room is still being created does nothing.
    if ( iData == STAGING_SETTINGS )
        OpenSettings();
    else if ( MIREO_VERIFY( iData == STAGING_START, "Unhandled data" ) &&
              Peer::GetConnectionState() == Peer::PCN_HostingStagingRoom )
        Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, TOVAK_MENU_START_STAGED_GAME } );
}

void Tovak_Menu_StagingRoom::OpenSettings()
{
    // Takes the old flag and turns it round. The first call finds false, opens the settings and
    // leaves true; the second finds true, opens the maps and leaves false, so that the next press
    // of the button begins with the settings again.
    const bool bMaps = std::exchange( m_bMapsAreNext, !m_bMapsAreNext );
    Tovak_Menu_System::DoOperation(
        { TOVAK_MENU_OP_PUSH_LAYER, bMaps ? TOVAK_MENU_STAGING_MISSION_ROTATION : TOVAK_MENU_STAGING_SETTINGS } );
}

void Tovak_Menu_StagingRoom::OnLayerClosed( bool bCancelled )
{
    // Cancelling either page ends the round. Without the reset, the next press of the button would
    // open the maps instead of the settings.
    if ( bCancelled )
    {
        m_bMapsAreNext = false;
        return;
    }
    ShowGameName();
    // The accepted page may have changed what the room tells of the game. Before the peer hosts,
    // there is no room to bring up to date.
    if ( Peer::GetConnectionState() == Peer::PCN_HostingStagingRoom )
        Peer::StateChanged();
    // Still true only after the settings page; after the maps OpenSettings has already cleared it,
    // which ends the round.
    if ( m_bMapsAreNext )
        OpenSettings();
}
