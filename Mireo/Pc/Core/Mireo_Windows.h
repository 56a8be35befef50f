#pragma once

// The program's one window. It is created before the engine's systems and destroyed after them; PumpMessages runs once per pass
// of the main loop and hands keys, typed text and mouse to the input system. While another window has the focus the sound is
// muted and the mouse is free. Main thread only, but for IsMainThread.

#include "Core/Mireo_Types.h"

struct SDL_Window;

class Mireo_Windows
{
public:
    static constexpr int MAX_TYPED_CHARACTERS = 100; // per pump

    struct Rectangle
    {
        int m_iLeft = 0, m_iTop = 0, m_iWidth = 0, m_iHeight = 0;
    };

    // The size is that of the picture in a window; full screen takes the desktop's. The window is made for OpenGL 3.3 core.
    // Failure leaves no window, and is for the render device to report.
    static void CreateMainWindow( bool bFullScreen, int iWidth, int iHeight );
    static int GetRefreshRate();     // Hz; 0 where the screen doesn't tell
    static float GetPixelsPerUnit(); // of the desktop's units; 1 where it isn't scaled
    static void HideMainWindow();    // gives the screen and the mouse back at once, whatever still has to end
    static void DestroyMainWindow();

    // Why there is no window, or nothing to draw into it with: the machine's own words are added to those given. Empty before.
    static void NoteFailure( const char* szWhat );
    static const char* GetFailure();

    // Handles all waiting messages. While the window is inactive and waiting is on, it goes on doing so and doesn't return.
    // False when a close was requested or waiting is off.
    static bool PumpMessages();
    static bool SetWaitWhileInactive( bool bWait ); // gives the previous value

    // Over menus in a window: the pointer goes where the desktop's does, and may leave for another window. Play, and the whole
    // screen, keep the mouse.
    static void SetMouseFree( bool bFree );

    // Resizes the window and keeps it on the screen; nothing in full screen.
    static void SetWindowSize( int iWidth, int iHeight );

    // Where a picture lies in a window of that size: in its middle, as large as fits with its shape kept.
    static Rectangle FitPicture( int iPictureWidth, int iPictureHeight, int iWidth, int iHeight );

    static SDL_Window* GetWindow(); // null when there is none
    static Rectangle GetRectangle();
    static bool IsFullScreen();
    static bool IsActive();
    static bool IsMainThread();

    // The main loop is then to end in order. It may ask the player first when he has clicked the close box; not when he does so
    // again (a double click counts once), nor when the system wants the end: Ctrl+C, a signal.
    static bool IsCloseRequested();
    static bool IsCloseUrgent();
    static void WithdrawCloseRequest(); // the player stays

    // Typed since the last pump began.
    static const Mireo_UnicodeChar* GetTypedCharacters();
    static int GetTypedCharacterCount();
};
