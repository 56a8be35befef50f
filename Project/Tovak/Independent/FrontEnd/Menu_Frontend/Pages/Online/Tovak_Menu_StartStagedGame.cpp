/*
 * Counts down five seconds before a staged game starts, with Cancel as the way back. RefreshItems
 * sets the time and reports the coming start to the peer and the QR2 side; Update takes off the
 * time of each frame and accepts for the host when it has run out.
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_StartStagedGame.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Timers.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_TextBox.h"
#include "Multiplayer/Mireo_GameSpy_Peer.h"
#include "Multiplayer/Tovak_GameSpy_QR2.h"

namespace
{
constexpr int START_TEXT = 1075;
constexpr float START_SECONDS = 5.0f;
constexpr Mireo_Vector_2 START_TEXT_POSITION = { 0.25f, 0.25f }, START_TEXT_SIZE = { 0.5f, 0.5f };
constexpr Mireo_Vector_2 START_FRAME_POSITION = { 0.2f, 0.2f }, START_FRAME_SIZE = { 0.6f, 0.6f };
}

void Tovak_Menu_StartStagedGame::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    AddButton( { PLACE_STANDARD, STANDARD_BUTTON_CANCEL, CAPTION_OF_ITS_TYPE, TOVAK_MENU_OP_BACK, AS_BACK } );
    Tovak_Menu_System::AddMessage( *this, Mireo_LocalisedText::GetText( START_TEXT ), START_TEXT_POSITION, START_TEXT_SIZE )
        ->SetTextFormat( TOVAK_MENU_FORMAT_CENTRE );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( START_FRAME_POSITION, START_FRAME_SIZE );
}

void Tovak_Menu_StartStagedGame::RefreshItems()
{
    // Set on each refresh, so a start that was cancelled and tried again gets the full time.
    m_fSecondsLeft = START_SECONDS;
    Mireo_GameSpy_Peer::StateChanged();
    Tovak_GameSpy_QR2::SendChosenGame();
}

void Tovak_Menu_StartStagedGame::Update()
{
    Tovak_Menu::Update();
    // Goes on below zero if the peer isn't active; the game then doesn't start, however long the
    // page stays open.
    m_fSecondsLeft -= Mireo_Timers::GetFrameTime();
    if ( m_fSecondsLeft < 0.0f && Mireo_GameSpy_Peer::IsActive() ) // else he is about to hear that the lobby was lost
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_ACCEPT_ALL );
}
