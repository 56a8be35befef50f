/*
 * Checks for space in the profile table before a name is asked for. Build lays out the message of
 * refusal with Cancel as its one button, and OnEnter decides whether the player gets to read it.
 * The page stores nothing; the page below learns from the way the layer closed whether it may go
 * on.
 */
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_ProfileCreate.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"

namespace
{
constexpr Tovak_Menu_Button s_xCancelButton = { PLACE_STANDARD, STANDARD_BUTTON_CANCEL, CAPTION_OF_ITS_TYPE,
                                                TOVAK_MENU_OP_CANCEL_LAYER, AS_BACK };

constexpr int TEXT_PROFILES = 409;
constexpr int TEXT_NO_ROOM = 1510;
constexpr Mireo_Vector_2 NO_ROOM_POSITION = { 0.2f, 0.35f }, NO_ROOM_SIZE = { 0.6f, 0.3f };
constexpr Mireo_Vector_2 NO_ROOM_FRAME_POSITION = { 0.1f, 0.2f }, NO_ROOM_FRAME_SIZE = { 0.8f, 0.5f };
}

void Tovak_Menu_ProfileCreate::Build()
{
    Tovak_Menu_System::AddTitle( *this )->SetText( Mireo_LocalisedText::GetText( TEXT_PROFILES ) ); // its own asks for a name
    Tovak_Menu_System::AddMessage( *this, Mireo_LocalisedText::GetText( TEXT_NO_ROOM ), NO_ROOM_POSITION, NO_ROOM_SIZE );
    SetFocusedGadget( AddButton( s_xCancelButton ) );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( NO_ROOM_FRAME_POSITION, NO_ROOM_FRAME_SIZE );
}

void Tovak_Menu_ProfileCreate::OnEnter( bool bBack )
{
    Tovak_Menu::OnEnter( bBack );
    // Tested on each entry rather than in Build, since profiles may have been made or deleted
    // since the page was built.
    if ( !Tovak_Game_Profile_Manager::IsTableFull() )
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_ACCEPT_LAYER );
}

// No button here accepts, so this is reached through OnEnter, which has just found room. The
// assertion guards that rule for anyone who adds a button.
void Tovak_Menu_ProfileCreate::OnAccept()
{
    MIREO_ASSERT( !Tovak_Game_Profile_Manager::IsTableFull(), "Should not offer 'accept' option in too many profiles state" );
}
