/*
 * On entry, saves the profile in the first slot unless the game is networked or there are no
 * slots, then at once leaves all menus or goes to the next one.
 */
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_PostMissionPass.h"

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Multiplayer/Tovak_Game_Client.h"

void Tovak_Menu_PostMissionPass::OnEnter( bool /*bBack*/ )
{
    if ( Tovak_Game_Client::s_aiProfileSlots && !Tovak_Game_Mode::IsGameNetworked() )
        Tovak_Game_Profile_Manager::SaveProfileOrTell( Tovak_Game_Client::s_aiProfileSlots->front() );
    Tovak_Menu_System::DoOperation( m_bLeaveToFrontEnd ? TOVAK_MENU_OP_LEAVE_ALL : TOVAK_MENU_OP_NEXT );
}
