/*
 * Saves the running game to a slot or loads one from it, and opens a dialog when a save ends or a
 * load fails. Both ways of loading go through RequestSave, which is given the game data to fill,
 * and differ in whose data that is and in how the menus are closed.
 */
#include "FrontEnd/Tovak_Platform_Menu.h"

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_ProfileData.h"
#include "LoadAndSave/Tovak_Save_Game.h"

namespace
{
constexpr int TEXT_SAVED_TITLE = 599;
constexpr int TEXT_SAVED_BODY = 600;
constexpr int TEXT_SAVE_FAILED_TITLE = 601;
constexpr int TEXT_SAVE_FAILED_BODY = 602;
constexpr int TEXT_LOAD_FAILED_TITLE = 610;
constexpr int TEXT_LOAD_FAILED_BODY = 611;

int GetProfileIndex()
{
    // Saves belong to the first player's profile, in a game for several players too.
    return Tovak_Menu_System::GetOptionsForMenu().m_aiProfileIndex[0];
}

// Nothing when it can't be had, and the player is told. The mission's saves are counted on from those of that game, which a load
// by key doesn't do.
std::optional<Tovak_Save_Game_Info> RequestSave( int iSlot, Tovak_Game_Mode_Data& xGame )
{
    const std::optional<Tovak_Save_Game_Info> xInfo = Tovak_Save_Game::RequestSavedGame( GetProfileIndex(), iSlot, xGame );
    if ( xInfo )
        Tovak_Game_Profile_Manager::GetProfile( GetProfileIndex() )->m_iSavesInMission = xInfo->m_iSavesInMission;
    else
        Tovak_Menu_System::StartDialogById( TEXT_LOAD_FAILED_TITLE, TEXT_LOAD_FAILED_BODY,
                                            Tovak_Platform_Menu::DIALOG_LOAD_FAILED, TOVAK_MENU_DIALOG_OK );
    return xInfo;
}
}

void Tovak_Platform_Menu::SaveToSlot( int iSlot, bool bMissionOver )
{
    if ( Tovak_Save_Game::SaveRunningGame( GetProfileIndex(), iSlot, bMissionOver ) )
        Tovak_Menu_System::StartDialogById( TEXT_SAVED_TITLE, TEXT_SAVED_BODY, DIALOG_SAVED, TOVAK_MENU_DIALOG_OK );
    else
        Tovak_Menu_System::StartDialogById( TEXT_SAVE_FAILED_TITLE, TEXT_SAVE_FAILED_BODY, DIALOG_SAVE_FAILED,
                                            TOVAK_MENU_DIALOG_OK );
}

void Tovak_Platform_Menu::LoadFromSlot( int iSlot )
{
    // Works on the running game's own options. After a failure the menus stay open beneath the
    // dialog.
    if ( RequestSave( iSlot, Tovak_Game_Mode::GetGameOptions() ) )
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_LEAVE_ALL );
}

void Tovak_Platform_Menu::LoadFromSlotFrontEnd( int iSlot )
{
    // In the front end no game is running yet, so the save goes into the options that the menus
    // are preparing.
    Tovak_Game_Mode_Data& xGame = Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions;
    if ( const std::optional<Tovak_Save_Game_Info> xInfo = RequestSave( iSlot, xGame ) )
    {
        // Has to be set before the operation below, which accepts the prepared options.
        xGame.m_iMission = xInfo->m_iMission;
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_ACCEPT_ALL );
    }
}
