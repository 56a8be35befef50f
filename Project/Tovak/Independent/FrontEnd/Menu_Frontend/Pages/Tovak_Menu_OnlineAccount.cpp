#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_OnlineAccount.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Tovak_Platform_Menu.h"
#include "Game/Tovak_Game_Options.h"

void Tovak_Menu_OnlineAccount::OnEnter( bool /*bBack*/ )
{
    Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    if ( Tovak_Platform_Menu::IsInternetConnected() || xOptions.m_bViewingOnlineScores )
    {
        MIREO_PENDING( "stay, no longer a transit page, and ask for the online account" );
    }
    xOptions.m_iOnlineRequest = TOVAK_ONLINE_REQUEST_SCORE_TABLE;
    Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_NEXT );
}
