#pragma once

// What the files of Tovak_Menu_System share; nobody else includes this. Closing a set of menus assigns {} to all of it.

#include "Core/Mireo_Maths.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Options.h"

struct Tovak_Menu_Layer
{
    Tovak_Menu_Id m_eMenu = TOVAK_MENU_NONE;
    Tovak_Menu_Id m_eNextMenu = TOVAK_MENU_NONE; // as they were when the page was entered
    Tovak_Menu_Id m_eBackMenu = TOVAK_MENU_NONE;
    Tovak_Game_Options m_xOptionsSnapshot; // what the layer has accepted
    Tovak_Game_Options m_xWorkingOptions;  // what its page edits
    int m_iOnReturn = TOVAK_MENU_RETURN_STAY;
    int m_iDialog = 0;                // when the page is a dialog: the number that its opener gave it
    bool m_bUpdated = false;          // the page has had its first update
    bool m_bConfirmingCancel = false; // the dialog above asks whether this layer's changes are to be discarded
};

struct Tovak_Menu_State
{
    static constexpr float FADE_START = -1.0f; // the level runs through 0, which is black,
    static constexpr float FADE_END = 1.0f;    // to this, where it rests

    Tovak_Menu_Layer& Top() { return m_axLayers[m_iLayer]; }
    Tovak_Menu* GetTopMenu() { return m_apxMenus[Top().m_eMenu].get(); } // null below an interrupt that was raised in play
    bool HasLeft() const { return m_bQuitRequested || m_bGameStartRequested; }

    // Layers (Tovak_Menu_System.cpp)
    void InitialiseBottomLayer();
    void PushLayer();
    void CommitLayer();
    void LeaveTopMenu( bool bBack );
    bool CloseTopLayer( bool bBack, bool bCommit ); // and shows the page below; false, with a report, on the bottom layer
    void CloseLayersAbove( int iLayer, bool bBack, bool bCommit );

    // _Operations.cpp
    void RunDeferredOperation();
    static void MarkDeadEnds( Tovak_Menu& xTopMenu ); // once a visit, when the page has said where its roads lead

    // _Dialogs.cpp
    void OpenDialog( Tovak_Menu_Id eDialogMenu );
    void ReturnFromDialog( Tovak_Menu_Answer eAnswer );
    void ShowQueuedNotice();
    void CloseBackgroundDialog();
    void SwitchBackgroundDialog( Tovak_Menu_Id eDialogMenu );
    void OpenInterrupt( Tovak_Menu_Id eDialogMenu, bool bForwardOnReturn );
    void EndInterrupt( int iHow );

    // _Movies.cpp. UpdateMovies is true when a movie or the splash has had the frame.
    bool UpdateMovies();
    bool StartWaitingMovie();
    void StopMovies();

    Tovak_Menu_Set m_eSet = TOVAK_MENU_SET_NONE;
    Tovak_Menu_Id m_eFirstMenu = TOVAK_MENU_NONE;
    std::array<std::unique_ptr<Tovak_Menu>, TOVAK_MENU_COUNT> m_apxMenus;
    std::array<bool, TOVAK_MENU_COUNT> m_abMenuFlags{};

    std::array<Tovak_Menu_Layer, Tovak_Menu_System::MAX_LAYERS> m_axLayers;
    int m_iLayer = 0;

    // Counts every change of the shown page, and every operation that waits for the fade. Whoever calls into a page compares it
    // before and after, to learn whether the page has moved on.
    unsigned int m_uMoves = 0;

    bool m_bQuitRequested = false;
    bool m_bGameStartRequested = false;
    int m_iLastOperationData = 0;

    float m_fFadeLevel = FADE_END;
    std::optional<Tovak_Menu_Operation> m_xDeferredOperation; // runs at black

    int m_iNextDialog = 0; // the number and kind of the dialog that is about to open
    bool m_bNextDialogModal = true;
    std::optional<int> m_iBackgroundDialogLayer;

    std::optional<int> m_iInterruptLayer;
    bool m_bInterruptFromMenus = false; // else the menus were opened for it, over a running game
    bool m_bEndingInterrupt = false;
    Tovak_Menu_Id m_eInterruptReturnMenu = TOVAK_MENU_NONE;

    bool m_bSplashRunning = false;
    float m_fIdleTime = 0.0f; // game seconds without input in the front end
    bool m_bPointerMoved = false;
    std::optional<Mireo_Vector_2> m_xPointer; // as last read; in fractions, so that a new screen size is no movement
};

extern Tovak_Menu_State g_xMenuState;
