#pragma once

// The base of every page. There is one object per menu id while its set of menus is open; it owns the engine's page with the
// items, and the gadgets that bind values to them. The menu system drives it through the virtual functions, whose defaults make a
// plain page work. A page edits Tovak_Menu_System::GetOptionsForMenu(), and moves on with Tovak_Menu_System::DoOperation.
//
// A visit: OnEnter; RefreshItems once; Update every frame; then OnLeave, OnAccept (forwards only), OnExit, ExitItems.

#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Button.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Catalogue.h"

#include "Core/Mireo_Types.h"
#include "Menus/Mireo_Menu_Item_Button.h" // what AddButton gives is an element of the page

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <vector>

class Mireo_Menu;
class Tovak_Menu_ListBox;

class Tovak_Menu
{
public:
    Tovak_Menu();
    virtual ~Tovak_Menu();

    // Lays the page out; once, when all pages of the set exist and know their ids. What lies in front is created first.
    virtual void Build() {}

    // For Build. The buttons come back in the order of the table, each with its bar.
    std::vector<Mireo_Menu_Item_Button*> AddButtons( std::span<const Tovak_Menu_Button> axButtons );
    Mireo_Menu_Item_Button* AddButton( const Tovak_Menu_Button& xButton );
    void AddGadget( std::unique_ptr<Tovak_Menu_Gadget> pxGadget );
    template <class T, class... Args> T* AddGadget( Args&&... xArgs )
    {
        auto pxGadget = std::make_unique<T>( std::forward<Args>( xArgs )... );
        T* const pxResult = pxGadget.get();
        AddGadget( std::move( pxGadget ) );
        return pxResult;
    }

    // Once the list is linked. Up, Down and the wheel move in it, whatever else is selected; only where the keys lead up and down
    // between items does a list wait until it is the selected one. Return on it, or a double click on a row, presses the button,
    // if any.
    void AddList( Tovak_Menu_ListBox& xList, Mireo_Menu_Item* pxButton );

    void SetFocusedGadget( Tovak_Menu_Element xElement ); // also of a plain item: what is selected on entry
    void LeaveHiddenItem( Tovak_Menu_Element xElement );  // from which the keys would lead nowhere, to that one

    // The arrow keys lead from each element to its neighbours in the list; in a ring also from the last to the first.
    enum Linking
    {
        CHAIN,
        RING
    };
    static void LinkUpAndDown( const Tovak_Menu_Elements& axElements, Linking eLinking );
    static void LinkLeftAndRight( const Tovak_Menu_Elements& axElements, Linking eLinking );

    // A visit. OnEnter may move straight on; the page then gets neither RefreshItems nor OnLeave.
    virtual void OnEnter( bool bBack );
    virtual void RefreshItems() {}
    virtual void Update();
    virtual void OnLeave( bool /*bBack*/ ) {}
    virtual void OnAccept() {} // the moment to store the page's values in the options
    virtual void OnExit() {}
    virtual void ExitItems( bool bBack );

    // Layers and dialogs above the page
    virtual void OnSuspend() {} // before the new layer copies the options
    virtual void OnLayerClosed( bool /*bCancelled*/ ) {}
    virtual void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer );
    virtual void HandleBackgroundDialogReturn( int /*iDialog*/, Tovak_Menu_Answer /*eAnswer*/ ) {}
    virtual void OnBackgroundDialogClosed() {}
    virtual void OnInterruptResolved() {}

    // While the page's flag is set (Tovak_Menu_System::SetMenuFlag) it works on, shown or not.
    virtual void OnMenuFlag() {}
    virtual void UpdateFlagged() {}

    // Input
    virtual void HandleDataElement( int /*iData*/ ) {}
    virtual void HandleInput( uint32_t uAction ); // one of the engine's action bits
    virtual Tovak_Menu_BackKey GetBackKeyKind() const;
    virtual bool RunStandardCallback( Tovak_Menu_Callback eCallback ); // false: there is none, or the page takes no input
    void RunAutoOperationOnEnter();
    void RunAutoOperationOnExit();

    // Questions
    virtual Tovak_Menu_Gadget* GetFocusedGadget() const;
    virtual bool IsTransit() const { return false; } // it always passes straight on to its next menu

    Tovak_Menu_Id m_eMenuId = TOVAK_MENU_NONE;
    Tovak_Menu_Id m_eBackMenu = TOVAK_MENU_NONE; // both are read when the page is entered, before its OnEnter
    Tovak_Menu_Id m_eNextMenu = TOVAK_MENU_NONE;
    bool m_bAcceptInput = true;
    const std::unique_ptr<Mireo_Menu> m_pxMenu;
    std::array<std::optional<Tovak_Menu_Operation>, TOVAK_MENU_CALLBACK_COUNT> m_axStandardCallbacks;
    std::optional<Tovak_Menu_Operation> m_xAutoOperationOnEnter, m_xAutoOperationOnExit;
    Mireo_Menu_Item_Text* m_pxHelpText = nullptr;
    Mireo_Menu_Item_Text* m_pxHelpText2 = nullptr;    // of the main menu only
    Mireo_Menu_Item_Text* m_pxProfileLabel = nullptr; // where a page has one, Update keeps the chosen profile's name in it

protected:
    std::vector<std::unique_ptr<Tovak_Menu_Gadget>> m_apxGadgets; // the newest first
    Tovak_Menu_Gadget* m_pxFocusedGadget = nullptr;

private:
    struct List
    {
        Tovak_Menu_ListBox* m_pxList;
        Mireo_Menu_Item* m_pxButton;
        Mireo_Menu_Item *m_pxAbove, *m_pxBelow; // where the keys lead from its first row and from its last
    };

    void UpdatePlatform(); // on a PC: the profile label

    // Tovak_Menu_Lists.cpp
    void UpdateLists();
    bool MoveInList( uint32_t uAction ); // false: the action is for something else
    const List* FindListToMove( bool bByKey ) const;
    static void LinkEnds( const List& xList );

    std::vector<List> m_axLists;
    const Mireo_Menu_Item* m_pxLastSelected = nullptr;
    bool m_bSelectionMoved = false; // in this frame
    std::array<Mireo_UnicodeChar, 80> m_wszProfileLabel{};
};
