#pragma once

// What the game asks of the PC: its keys, its fonts and shared pictures, and what to do when the machine fails. Main thread only.

#include "Core/Mireo_Keys.h"

#include <cstdint>

// Loads the menu font into the permanent texture group. A failure is reported, and the game goes on without text.
void Platform_LoadFonts();

class Tovak_Platform_Core
{
public:
    // Tell the player in a box, and end the process with exit code 1.
    [[noreturn]] static void OnDirect3DFailed();
    [[noreturn]] static void OnDirectSoundFailed();

    static void LoadFrontEndGraphics();
    static void InitialiseGameResources();
    static void ShutdownGameResources();
    static const char* GetEnvironmentFileName( const char* szLevel ); // valid until the next call
    static void RequestUpdateQuit();
    static bool SetWaitWhileInactive(); // the window waits unless a network game runs; gives the previous value

    // While the game core holds input back or the chat line is open, keys answer false and axes 0.
    static bool IsInputAllowed();
    static bool IsAnyKeyDown();
    static bool IsAnyKeyNewlyPressed();
    static bool IsKeyDown( int iSlot );
    static bool IsKeyPressed( int iSlot );
    static bool IsKeyReleased( int iSlot );
    static uint8_t GetKeyState( int iSlot );
    static float GetAxis( int iAxis );

    // Tells a tap from a hold; called every frame with a timer of the caller's that starts at 0. bEnded is set for one frame:
    // with bHeld once the key has been down for longer than the threshold (seconds; not positive: 0.5), without when it was let
    // go before.
    static void UpdateTapOrHold( float& fTimer, int iSlot, bool& bEnded, bool& bHeld, float fThreshold );

    static bool IsQuickLoadPressed();
    static bool IsQuickSavePressed();
    static void HandleVideoModeKeys();

    static void SetScreenEffectFlags( bool bTrail, int iTrailAmount ); // off, whatever is asked, when the profile says so
    static void OpenMapMenu();
    static void SetMapScreenKeys();
};
