/*
 * Finds the number of players, their statistics and their points of fame for the pages derived
 * from it. During a game it asks for the player entities and live scores, afterwards for the
 * clients and the scores kept for them. m_bInGame, fixed at construction, makes that choice for
 * each lookup.
 */
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Mission_Page.h"

#include "Entity/Player/Tovak_PlayerEntity.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Scoring/Tovak_Score_System.h"

int Tovak_Menu_Mission_Page::GetNumberOfPlayers() const
{
    return m_bInGame ? Tovak_Game_Core::GetNumberOfPlayers() : Tovak_Game_Client::GetNumberOfClients();
}

// The identifier and the table must come from the same side, and both follow m_bInGame. The result
// can be null, so callers test it.
const Tovak_Stats* Tovak_Menu_Mission_Page::FindStats( int iPlayer ) const
{
    const uint32_t uPlayer = GetPlayerGuid( iPlayer );
    return m_bInGame ? Tovak_Score_System::GetStats( uPlayer ) : Tovak_Score_System::GetClientStats( uPlayer );
}

const Tovak_PointsOfFame* Tovak_Menu_Mission_Page::FindPointsOfFame( int iPlayer ) const
{
    const uint32_t uPlayer = GetPlayerGuid( iPlayer );
    return m_bInGame ? Tovak_Score_System::GetPointsOfFame( uPlayer ) : Tovak_Score_System::GetClientPointsOfFame( uPlayer );
}

// iPageText counts within the page's own texts, so one number gives different words on different
// pages.
Mireo_Menu_Item_Text* Tovak_Menu_Mission_Page::AddLabel( int iPageText, const Mireo_Vector_2& xPosition, float fSize,
                                                         int iFormat )
{
    return Tovak_Menu_System::AddText( *this, Tovak_Menu_Text_System::GetMenuText( m_eMenuId, iPageText ), xPosition, fSize,
                                       iFormat );
}

void Tovak_Menu_Mission_Page::AddButtonToSummary()
{
    SetFocusedGadget(
        AddButton( { PLACE_STANDARD, STANDARD_BUTTON_BACK, CAPTION_OF_ITS_TYPE, TOVAK_MENU_OP_ACCEPT_LAYER, AS_BACK } ) );
}

// iPlayer is an index among players during the game and among clients after it. A player who isn't
// there gives the unregistered identifier, not a null access.
uint32_t Tovak_Menu_Mission_Page::GetPlayerGuid( int iPlayer ) const
{
    if ( !m_bInGame )
        return Tovak_Game_Client::GetClients().GetClientGuid( iPlayer );
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( iPlayer );
    return pxPlayer ? pxPlayer->GetGuid() : MIREO_GUID_UNREGISTERED;
}
