#pragma once

// What the menus ask of the PC: their keys and pointer, the online service's state, a game to join from the command line, the
// characters that pages show, and saving and loading. Main thread only.

#include "Core/Mireo_Types.h"
#include "Network/Mireo_GameSpy_Available.h"

#include <span>

class Mireo_Menu_Item;
class Tovak_Menu;
class Tovak_Menu_Gadget_TextEntry;
class Tovak_Menu_Item_TextEntry;

class Tovak_Platform_Menu
{
public:
    // When a set of menus is opened
    static void SetMenuKeys();
    static void SetUpPlatformMenus();

    // For a page's Build (_TextEntry.cpp): the entry stands in that row, with the page's text of the same number as its label if
    // one is wanted, and has the focus. The buffer's last place is the terminator's.
    static Tovak_Menu_Gadget_TextEntry* CreateTextEntryGadget( Tovak_Menu& xMenu, Tovak_Menu_Item_TextEntry* pxTextItem, int iRow,
                                                               Mireo_Menu_Item* pxFwdItem, std::span<Mireo_UnicodeChar> awcBuffer,
                                                               bool bLabel );

    static bool IsAttractMovieDue( float /*fIdleSeconds*/ ) { return false; } // a PC has a screen saver for that
    static void WriteProfileLabel( std::span<Mireo_UnicodeChar> awcLabel );   // who is chosen in the current layer

    // The main menu's: the hook in its OnEnter, which may leave the menus; the other for a data element or dialog it doesn't
    // know.
    static void MainMenuEntryHook();
    static void ReportUnhandledCase();

    // Whether the online service is up is asked once in a run, while the player is still in the first menus.
    static void StartAvailabilityCheck(); // nothing while one runs, or once it is answered
    static void UpdateAvailabilityCheck();
    static void CancelAvailabilityCheck(); // an answer stays
    static Mireo_Availability GetAvailability();

    static bool IsInternetConnected(); // the machine is, and there is a service to talk to
    static void GotoNetworkEntry();

    // The multiplayer characters, read by the file loader's thread (_Characters.cpp). Start waits for it.
    static void StartFrontEndCharacterLoad();
    static void PollFrontEndCharacterLoad();
    static void AbortFrontEndCharacterLoad();
    static bool AreCharactersAvailable();

    // For the save and load pages (_Saves.cpp); a load's slot may be TOVAK_QUICK_SAVE_SLOT. A failure, and a save that has
    // worked, open a message whose dialog number is one of these; a load that has worked leaves the menus.
    static constexpr int DIALOG_SAVED = 1;
    static constexpr int DIALOG_SAVE_FAILED = 2;
    static constexpr int DIALOG_LOAD_FAILED = 1;
    static void SaveToSlot( int iSlot, bool bMissionOver );
    static void LoadFromSlot( int iSlot );
    static void LoadFromSlotFrontEnd( int iSlot );
};
