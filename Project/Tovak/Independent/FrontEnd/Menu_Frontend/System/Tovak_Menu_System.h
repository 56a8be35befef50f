#pragma once

// The game's menu manager. While a set of menus is open it owns one page per id of the set, and shows them on a stack of layers.
// Each layer has its own copy of the options, so a page on a new layer edits a copy that is handed down or thrown away. All
// movement between pages is an operation (Tovak_Menu_Operation.h); most run behind a short fade to black.
//
// The game core opens a set through an entry point, calls Update and Render once a frame until the menus ask to be left, and
// then calls Exit. Pages are deleted only by an entry point and by Exit, never by an operation. Main thread only.

#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Button.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Catalogue.h"

#include "Core/Mireo_Types.h"

class Mireo_Menu;
class Mireo_Menu_Item_Text;
class Mireo_Menu_Item_TextBox;
class Mireo_Menu_ListBox;
class Mireo_Menu_ScrollList;
class Tovak_Menu_Item_Arrow;
class Tovak_Menu_Item_Button;
class Tovak_Menu_Item_ButtonBar;
class Tovak_Menu_Item_ScrollBar;
struct Mireo_Menu_Callback;
struct Tovak_Game_Options;

enum Tovak_Menu_Sound : int
{
    TOVAK_MENU_SOUND_ACCEPT = 2000, // the menus are left for the game
    TOVAK_MENU_SOUND_MOVE = 2001,
    TOVAK_MENU_SOUND_SELECT = 2002, // also: a value has changed
    TOVAK_MENU_SOUND_BACK = 2003
};

class Tovak_Menu_System
{
public:
    static constexpr int MAX_LAYERS = 8;

    // Entry points and the end (_Entry.cpp)
    static void EnterFrontEnd( Tovak_Menu_Id eFirstMenu ); // the title, which follows the splash; the main menu; the credits
    static void OpenInGameMenu( Tovak_Menu_Id eMenu );     // or, in its place, the interrupt that is pending
    static void OpenIntermapMenus();
    static void EnterPostMission();
    static void ReenterFrontEnd( Tovak_Menu_Id eFirstMenu );
    static void OpenSet( Tovak_Menu_Set eSet ); // what all entry points share; no page is entered yet
    static void Exit();                         // harmless when no menus are open

    // A frame (_Frame.cpp). Over a paused game the caller updates the input, and begins and ends the drawing.
    static void Update();
    static void Render();
    static bool IsActionPressed( uint32_t uAction ); // with key repeat
    static bool IsActionHeld( uint32_t uAction );

    // For the game core. Exit clears them all.
    static Tovak_Menu_Set GetOpenSet();
    static Tovak_Menu_Id GetFirstMenu(); // the page that the game core asked for; none in the front end
    static bool AreMenusActive() { return GetOpenSet() != TOVAK_MENU_SET_NONE; }
    static bool AreInGameMenusActive();
    static bool IsQuitRequested();      // left with TOVAK_MENU_OP_LEAVE_ALL, or by the end of an interrupt in play
    static bool IsGameStartRequested(); // left with TOVAK_MENU_OP_ACCEPT_ALL
    static int GetLastOperationData();

    // Pages
    static Tovak_Menu* CreateMenu( Tovak_Menu_Id eMenu ); // of the catalogue's class, not yet built; null when it has none
    static Tovak_Menu* AddMenu( Tovak_Menu_Id eMenu, std::unique_ptr<Tovak_Menu> pxMenu );
    static Tovak_Menu* FindMenu( Tovak_Menu_Id eMenu );      // null when the open set has no such page
    static Tovak_Menu* GetMenu( Tovak_Menu_Id eMenu );       // the same, and reports it
    static Mireo_Menu* GetEngineMenu( Tovak_Menu_Id eMenu ); // likewise
    static void SetMenuFlag( Tovak_Menu_Id eMenu, bool bFlag );
    static void SetTransit( Tovak_Menu_Id eBack, Tovak_Menu_Id eNext ); // of TOVAK_MENU_PC_TRANSIT

    // For building a page (_Items.cpp): texts. Sizes and formats are those of Tovak_Menu_Look.h.
    static void StyleText( Mireo_Menu_Item_Text& xItem, float fSize, int iFormat ); // font, greys, shadow and pulse
    static Mireo_Menu_Item_Text* AddText( Tovak_Menu& xMenu, const Mireo_UnicodeChar* wszText, const Mireo_Vector_2& xPosition,
                                          float fSize, int iFormat ); // so styled, and not selectable
    static Mireo_Menu_Item_Text* AddTitle( Tovak_Menu& xMenu );       // the page's text 0
    static void StyleMenuTitle( Mireo_Menu_Item_Text& xItem, const Tovak_Menu& xMenu );
    static void CreateMenuTitle( Tovak_Menu& xMenu ); // its help lines, empty
    static void StyleTextBox( Mireo_Menu_Item_TextBox& xItem );
    static Mireo_Menu_Item_TextBox* AddMessage( Tovak_Menu& xMenu, const Mireo_UnicodeChar* wszText,
                                                const Mireo_Vector_2& xPosition,
                                                const Mireo_Vector_2& xSize ); // white, wrapped and centred in that box
    static void AddStrip( Tovak_Menu& xMenu, const Mireo_Vector_2& xPosition, const Mireo_Vector_2& xSize, uint32_t uColour );
    static Mireo_Menu_Item* AddOnlineLogo( Tovak_Menu& xMenu );

    // Buttons. A row counts from 1, and shows the page's text of its own number unless another is given. A style is made of
    // Tovak_Menu_Style.
    static void StyleButtonText( Mireo_Menu_Item_Text& xItem, Tovak_Menu& xMenu, int iRow, unsigned int uStyle );
    static void StyleListText( Mireo_Menu_Item_Text& xItem, Tovak_Menu& xMenu, int iText, int iRow, unsigned int uStyle );
    static Tovak_Menu_Item_Button* CreateStandardButton( Tovak_Menu& xMenu, Tovak_Menu_StandardButton eType, bool bFrame = true );
    static Tovak_Menu_Item_Button* CreatePositionedButton( Tovak_Menu& xMenu, Tovak_Menu_ButtonPosition ePosition,
                                                           Tovak_Menu_Operation xOperation, const Mireo_UnicodeChar* wszCaption,
                                                           bool bFrame = true );
    static Tovak_Menu_Item_ButtonBar* CreateButtonFrame( Mireo_Menu_Item_Text& xItem, Tovak_Menu& xMenu,
                                                         Tovak_Menu_BarKind eKind );

    // Gadgets whose item is a text: set one up, move it, and then give it its arrows. The width that those leave free is the
    // item's own when it is 0; it ends at the item's position, or for a centred item hangs from it.
    static void SetUpButtonGadget( Tovak_Menu_Gadget& xGadget, Tovak_Menu& xMenu, int iRow, unsigned int uStyle );
    static void SetUpListGadget( Tovak_Menu_Gadget& xGadget, Tovak_Menu& xMenu, int iText, int iRow, unsigned int uStyle );
    static void MoveGadget( Tovak_Menu_Gadget& xGadget, float fBy );      // the value to the right, the label to the left
    static void MoveGadgetApart( Tovak_Menu_Gadget& xGadget, float fBy ); // and the label's click area with them
    static Tovak_Menu_Item_Arrow* CreateGadgetArrow( Tovak_Menu_Gadget& xGadget, Tovak_Menu& xMenu,
                                                     Tovak_Menu_Direction eDirection, int iData, float fWidth = 0.0f,
                                                     bool bCentred = false );
    static void CreateGadgetArrows( Tovak_Menu_Gadget& xGadget, Tovak_Menu& xMenu, float fWidth = 0.0f,
                                    bool bCentred = false ); // left and right

    // Scroll bars, with their arrows and their gadget: at the right edge of an item that has its place and size, or anywhere.
    static Tovak_Menu_Gadget* AddListScrollBar( Tovak_Menu& xMenu, Mireo_Menu_ListBox& xListBox );
    static Tovak_Menu_Gadget* AddListScrollBar( Tovak_Menu& xMenu, Mireo_Menu_ScrollList& xList );
    static Tovak_Menu_Gadget* AddTextAreaScrollBar( Tovak_Menu& xMenu, Mireo_Menu_Item_TextBox& xTextArea );
    static Tovak_Menu_Gadget* SetUpScrollBar( Tovak_Menu& xMenu, Tovak_Menu_Item_ScrollBar& xBar, const Mireo_Vector_2& xPosition,
                                              const Mireo_Vector_2& xSize ); // the arrows stand above and below that

    // Layers
    static void EnterMenu( Tovak_Menu_Id eMenu, bool bBack ); // on the top layer
    static void ExitMenu( Tovak_Menu_Id eMenu, bool bBack );
    static int GetCurrentLayer();
    static Tovak_Menu_Id GetMenuOnLayer( int iLayer );
    static Tovak_Menu_Id GetCurrentMenuId() { return GetMenuOnLayer( GetCurrentLayer() ); }
    static Tovak_Game_Options& GetOptionsForMenu(); // the top layer's working copy
    static void RevertOptionsForMenu();             // to what the layer last accepted

    // Operations (_Operations.cpp). One that fades has not run yet when DoOperation returns; one whose target has no page is
    // reported and changes nothing.
    static void DoOperation( Tovak_Menu_Operation xOperation );
    static Mireo_Menu_Callback MakeOperation( Tovak_Menu_Operation xOperation ); // for a button
    static bool IsFading();
    static inline bool s_bTransitionsEnabled = true; // off around a dialog that must open at once

    // Dialogs (_Dialogs.cpp). The texts are copied. The answer comes to the opening page's HandleDialogReturn, with iDialog.
    static void StartDialog( const Mireo_UnicodeChar* wszTitle, const Mireo_UnicodeChar* wszBody, int iDialog,
                             Tovak_Menu_Id eDialogMenu );
    static void StartDialogById( int iTitleTextID, int iBodyTextID, int iDialog, Tovak_Menu_Id eDialogMenu );

    // A background dialog stays open when it is answered, until its opener closes it or starts another in its place.
    static void StartBackgroundDialog( const Mireo_UnicodeChar* wszTitle, const Mireo_UnicodeChar* wszBody, int iDialog,
                                       Tovak_Menu_Id eDialogMenu );
    static void CloseBackgroundDialog();

    // Tells the player of a failure, from anywhere: a dialog opens over the next page that has come to rest, also when no menus
    // are open now. No page hears of it. The detail, such as a file's name, goes below the text.
    static void QueueNotice( int iTitleTextID, int iBodyTextID, std::string_view xDetail = {} );

    // Whether to quit the mission, and the game with it: over whatever is shown, once that is at rest.
    static void AskToClose();

    // For the interrupt system. During play the request waits until the game core has opened the in-game menus for it.
    static void StartInterruptDialog( const Mireo_UnicodeChar* wszTitle, const Mireo_UnicodeChar* wszBody,
                                      Tovak_Menu_Id eDialogMenu );
    static void StartInterruptDialogById( int iTitleTextID, int iBodyTextID, Tovak_Menu_Id eDialogMenu );
    static void EndInterrupt(); // does nothing while the menus themselves are ending the interrupt
    static bool IsInterruptPending();
    static void ShowPendingInterrupt();

    // Movies and music (_Movies.cpp)
    static void PlayTutorial( bool bFromOptions ); // from the difficulty page the game starts when it is over
    static void RequestOutro();                    // plays when the front end is next updated
    static bool IsMoviePlaying();                  // the splash counts
    static void ChooseMusic( bool bFirstEntry );

    static void ShowPlayerModel( bool bShow ); // in the scene behind the front end
};
