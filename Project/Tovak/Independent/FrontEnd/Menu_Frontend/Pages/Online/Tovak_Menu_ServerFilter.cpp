/*
 * Lets the player edit the conditions for the list of online games, and hands them to the GameSpy
 * browser. The gadgets work on m_xEdited. ExitItems then either makes it the accepted copy or puts
 * the accepted one back, and OnEnter has the gadgets show what it holds. ApplyToBrowser is static
 * and finds the page by its id, so its caller needs no pointer to the page.
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_ServerFilter.h"

#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Numbers.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_OptionPage.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Game_Types.h"
#include "Multiplayer/Mireo_GameSpy_ServerBrowsingSDK.h"

namespace
{
using Browser = Mireo_GameSpy_ServerBrowsingSDK;

constexpr Tovak_Menu_Gadget_Toggle::TextIDs FILTER_NO_YES = { 380, 379 };

constexpr Tovak_Menu_Button s_axFilterButtons[] = {
    { PLACE_STANDARD, STANDARD_BUTTON_ACCEPT, CAPTION_OF_ITS_TYPE, TOVAK_MENU_OP_NEXT, AS_FORWARD | AS_ACTION_1 },
    { PLACE_STANDARD, STANDARD_BUTTON_CANCEL, CAPTION_OF_ITS_TYPE, TOVAK_MENU_OP_BACK, AS_BACK }
};
}

void Tovak_Menu_ServerFilter::Build()
{
    using Number = Tovak_Menu_Gadget_Numerical;
    Tovak_Menu_OptionRows xRows( *this, 0.0f,
                                 Tovak_Menu_Text_System::GetWidestText( FILTER_NO_YES, TOVAK_MENU_TEXT_SIZE_COMPACT ) );
    xRows.Add<Tovak_Menu_Gadget_Toggle>( 2, 1, m_xEdited.m_bHideFull, FILTER_NO_YES );
    xRows.Add<Number>( 3, 2, m_xEdited.m_iMinPlayers, Number::Range{ 0, TOVAK_MAX_CLIENTS, 1 } );
    xRows.Add<Number>( 4, 3, m_xEdited.m_iMaxPlayers, Number::Range{ 0, TOVAK_MAX_CLIENTS, 1 } );
    // In milliseconds, by steps of 10; the lowest value, 0, stands for any ping.
    xRows.Add<Number>( 5, 4, m_xEdited.m_iMaxPing, Number::Range{ 0, 500, 10 } );
    xRows.Finish( s_axFilterButtons, 0.13f, 0.6f, 0.8f );
}

void Tovak_Menu_ServerFilter::OnEnter( bool bBack )
{
    // Going back changes m_xEdited after the gadgets have last shown it, so they have to read it
    // anew.
    for ( const auto& pxGadget : m_apxGadgets )
        pxGadget->Refresh();
    Tovak_Menu::OnEnter( bBack );
}

// Leaving makes the two copies equal, in one direction or the other. If the ping was 100 and has
// been set to 150, going back restores 100 in m_xEdited, and accepting stores 150 in m_xAccepted.
void Tovak_Menu_ServerFilter::ExitItems( bool bBack )
{
    ( bBack ? m_xEdited : m_xAccepted ) = bBack ? m_xAccepted : m_xEdited;
    Tovak_Menu::ExitItems( bBack );
}

void Tovak_Menu_ServerFilter::ApplyToBrowser()
{
    const auto* const pxPage =
        static_cast<const Tovak_Menu_ServerFilter*>( Tovak_Menu_System::FindMenu( TOVAK_MENU_SERVER_FILTER ) );
    // Without the page no condition is added, not even a default one.
    if ( !pxPage )
        return;
    const Settings& xFilter = pxPage->m_xEdited;
    if ( xFilter.m_bHideFull )
        Browser::AddNotFullFilter();
    if ( xFilter.m_iMinPlayers > 0 )
        Browser::AddMinPlayersFilter( xFilter.m_iMinPlayers );
    // Added whatever its value, unlike the minimum, where 0 would exclude nothing.
    Browser::AddIntFilter( Browser::KeyType_NumPlayers, Browser::COMPARE_LESS_OR_EQUAL, xFilter.m_iMaxPlayers );
    Browser::SetMaximumPing( xFilter.m_iMaxPing );
    if ( xFilter.m_eGameType != GAME_TYPE_ANY )
        Browser::AddIntFilter( Browser::KeyType_GameTypeId, Browser::COMPARE_EQUAL,
                               xFilter.m_eGameType == GAME_TYPE_DEATHMATCH ? TOVAK_GAME_MODE_DEATHMATCH
                                                                           : TOVAK_GAME_MODE_TEAM_DEATHMATCH );
    // An empty name adds no condition. The last argument is the exact flag turned round.
    if ( pxPage->m_wszHostName[0] )
        Browser::AddStringFilter( Browser::KeyType_HostName, pxPage->m_wszHostName.data(), !xFilter.m_bExactHostName );
    if ( pxPage->m_wszMapName[0] )
        Browser::AddStringFilter( Browser::KeyType_MapName, pxPage->m_wszMapName.data(), !xFilter.m_bExactMapName );
}
