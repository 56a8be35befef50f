#pragma once

// What the files of Tovak_Menu_System offer each other; nobody else includes this. Each part keeps its state to itself, in the
// file that is named with it, and forgets it all when the set of menus is closed.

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

// The pages of the open set, the layers that show them, and whether the player has left them (Tovak_Menu_System.cpp).
class Tovak_Menu_Stack
{
public:
    enum Left
    {
        LEFT_NOT,
        LEFT_TO_QUIT,
        LEFT_FOR_GAME
    };

    static void Clear();
    static void InitialiseBottomLayer();
    static void BuildPages();
    static void UpdateFlaggedPages();
    static void MarkDeadEnds( Tovak_Menu& xTopMenu ); // once a visit, when it is known where its roads lead (_Operations.cpp)

    static Tovak_Menu_Layer& Top();
    static Tovak_Menu_Layer* FindBelow(); // null on the bottom layer
    static Tovak_Menu* GetTopMenu();      // null below an interrupt that was raised in play

    static void PushLayer();
    static void CommitLayer();
    static void LeaveTopMenu( bool bBack );
    static bool CloseTopLayer( bool bBack, bool bCommit ); // and shows the page below; false, with a report, on the bottom layer
    static void CloseLayersAbove( int iLayer, bool bBack, bool bCommit );

    // Counts every change of the shown page, and every operation that waits for the fade. Whoever calls into a page compares it
    // before and after, to learn whether the page has moved on.
    static unsigned int GetMoves();
    static void NoteMove();

    static void Leave( Left eLeft );
    static Left GetLeft();
    static bool HasLeft() { return GetLeft() != LEFT_NOT; }
};

// The short way to black and back that hides every change of the page, and the operation that waits for black (_Operations.cpp).
class Tovak_Menu_Fade
{
public:
    static void Clear();
    static void Update(); // at black the operation runs
    static void Cut();    // it runs now
    static bool IsGoingDark();
    static float GetOpacity();
};

class Tovak_Menu_Dialogs // _Dialogs.cpp
{
public:
    static void Clear();
    static void SetInterruptReturnMenu( Tovak_Menu_Id eMenu );

    // The operations
    static void Open( Tovak_Menu_Id eDialogMenu );
    static void Return( Tovak_Menu_Answer eAnswer );
    static void CloseBackground();
    static void SwitchBackground( Tovak_Menu_Id eDialogMenu );
    static void OpenInterrupt( Tovak_Menu_Id eDialogMenu, bool bForwardOnReturn );
    static void EndInterrupt( int iHow );

    static void ShowQueuedNotice();
    static void OnLayerClosed( int iLayer );
    static bool IsBackgroundOpen();
};

class Tovak_Menu_Movies // _Movies.cpp
{
public:
    static void StartSplash();
    static void Stop();
    static bool Update( bool bPointerMoved ); // these two are true when a movie or the splash has had the frame
    static bool StartWaiting();
    static void CountIdleTime( bool bInput ); // of a frame in the front end: an idle player is shown a movie
    static bool IsSplashRunning();
};

class Tovak_Menu_Frame // _Frame.cpp
{
public:
    static void Clear();
};
