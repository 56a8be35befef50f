#pragma once

// Conditions that stop the player with a message. Kinds that are raised wait in a queue; one at a time is current, and the menu
// system shows it until its condition ends or the player answers. Menus, briefing and game each call Update once a frame. A kind
// that doesn't exist is reported, and the call does nothing. Main thread only.

#include "Core/Mireo_Types.h"

enum Tovak_Interrupt_Id : int
{
    TOVAK_INTERRUPT_NONE = -1,
    TOVAK_INTERRUPT_CHAT_LOST, // raised by the online lobby
    TOVAK_INTERRUPT_PLATFORM_CHECK,
    TOVAK_INTERRUPT_FIRST_CONTROLLER,
    TOVAK_INTERRUPT_SECOND_CONTROLLER,
    TOVAK_INTERRUPT_START_UP_CHECK,
    TOVAK_INTERRUPT_UNUSED_5, // these two exist on other platforms only
    TOVAK_INTERRUPT_UNUSED_6,
    TOVAK_INTERRUPT_MESSAGE_BOX, // asked for by the level
    TOVAK_INTERRUPT_NEAR_ORIGIN, // the first player stands there
    TOVAK_INTERRUPT_COUNT
};

class Tovak_Interrupt
{
public:
    static void Initialise(); // all kinds start disabled
    static void Shutdown();
    static bool IsInitialised();

    static void Update();

    // Only an enabled kind watches its condition and can be raised. The last two leave the queue as it is.
    static void Enable( Tovak_Interrupt_Id eKind, bool bOn ); // the current one can't be disabled
    static void EnableMenuInterrupts();
    static void DisableAll();

    static void Raise( Tovak_Interrupt_Id eKind );
    static void Remove( Tovak_Interrupt_Id eKind ); // from the queue
    static void Clear( Tovak_Interrupt_Id eKind );  // ends it when it is current; it stays enabled
    static bool CanClear( Tovak_Interrupt_Id eKind );

    static void ClearCurrent();
    static bool CanClearCurrent();
    static Tovak_Interrupt_Id DismissCurrent(); // ends and disables it, whatever its condition; gives its kind
    static void ReactivateCurrent();            // shows its message again

    static bool IsInterruptActive();
    static bool IsQueued( Tovak_Interrupt_Id eKind );
    static bool IsConditionMet( Tovak_Interrupt_Id eKind );

    // Set together by the player's entity. The text is not copied; the request is cleared when the box closes.
    static inline const Mireo_UnicodeChar* s_pwszMessageBoxText = nullptr;
    static inline bool s_bMessageBoxRequested = false;
};
