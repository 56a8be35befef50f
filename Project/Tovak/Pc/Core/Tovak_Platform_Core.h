#pragma once

// What the game asks of the PC: its keys, its fonts and shared pictures, and what to do when the machine fails. Main thread only.

#include "Core/Mireo_Keys.h"
#include "Core/Mireo_Types.h"

#include <array>
#include <cstdint>
#include <optional>
#include <span>

struct Mireo_Menu_Key;

// One local player's key slots and axes on the briefing and map screen. Either key of a pair counts.
struct Tovak_MapScreenKeys
{
    using Pair = std::array<int, 2>;

    Pair m_aiNextPage{}, m_aiPreviousPage{};
    Pair m_aiLeaveInPlay{}, m_aiLeaveInFrontEnd{};
    Pair m_aiZoomOut{}, m_aiZoomIn{}; // by a small step, by a large one
    int m_iZoomAxis = MireoAxis_None;
    Pair m_aiScrollUp{}, m_aiScrollDown{};
    int m_iScrollAxis = MireoAxis_None;
    int m_iPanAxisX = MireoAxis_None, m_iPanAxisZ = MireoAxis_None;
    int m_iCentreOnObjective = MireoKey_None, m_iCentreOnPlayer = MireoKey_None;
};

// The slots that a player has bound to these actions.
struct Tovak_InventoryKeys
{
    int m_iInventory, m_iUse, m_iFire;
};

// Loads the menu font into the permanent texture group. Without it the game ends with a message.
void Platform_LoadFonts();

class Tovak_Platform_Core
{
public:
    // Tell the player in a box, and end the process with exit code 1.
    [[noreturn]] static void OnDirect3DFailed();
    [[noreturn]] static void OnDirectSoundFailed();
    [[noreturn]] static void OnGameFileMissing( const char* szFile ); // one without which no menu can be read
    [[noreturn]] static void OnAlreadyRunning();                      // another copy of the game has the same user folder

    static void LoadFrontEndGraphics();
    static void InitialiseGameResources();
    static void ShutdownGameResources();
    static const char* GetEnvironmentFileName( const char* szLevel ); // valid until the next call
    static const Mireo_UnicodeChar* GetPcText( int iText );           // of the texts that only the PC needs
    static void RequestUpdateQuit();
    static void AnswerCloseRequest( bool bClose ); // the player's answer, when he has been asked whether to close the game
    static bool SetWaitWhileInactive(); // the window waits, unless others count on this machine; gives the previous value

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
    static bool HandleVideoModeKeys(); // Control and 1 to 5; false when that size is refused, and the old one kept

    // While a tripwire grenade is equipped and waits to be planted, the use and fire keys count too.
    static bool IsInventoryKeyPressed( const Tovak_InventoryKeys& xKeys, bool bTripwireWaiting );

    // For one local player, with the slot that is bound to the map; without one when that player doesn't exist.
    static void SetMapScreenKeys( Tovak_MapScreenKeys& xKeys, std::optional<int> iPlayersMapKey );

    static bool AreScreenEffectsWanted();                              // by the first player's profile
    static void SetScreenEffectFlags( bool bTrail, int iTrailAmount ); // off, whatever is asked, when the profile says so
    static std::span<const Mireo_Menu_Key> GetMenuKeys();
    static void OpenMapMenu(); // gives the menu system those of the menu keys that the map leaves to it
};
