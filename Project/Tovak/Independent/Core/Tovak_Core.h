#pragma once

// The game's top-level state machine. The main loop calls Frame once per pass; all else that the game does runs inside the
// update of the current state. A change of state is a request, carried out at the start of the next frame. Main thread only.

#include "Core/Mireo_Types.h"

enum Tovak_Core_State : int
{
    TOVAK_CORE_STATE_STARTUP,
    TOVAK_CORE_STATE_FRONT_END,
    TOVAK_CORE_STATE_START_GAME,
    TOVAK_CORE_STATE_NETWORK_START,
    TOVAK_CORE_STATE_NETWORK_JOIN,
    TOVAK_CORE_STATE_BRIEFING,
    TOVAK_CORE_STATE_MISSION,
    TOVAK_CORE_STATE_MULTIPLAYER,
    TOVAK_CORE_STATE_POST_MISSION,
    TOVAK_CORE_STATE_NETWORK_POST_GAME,
    TOVAK_CORE_STATE_QUIT
};

class Tovak_Core
{
public:
    static void Initialise();
    static void Shutdown();

    static bool Frame(); // false once the state is quit
    static void SetState( Tovak_Core_State eState );
    static Tovak_Core_State GetState() { return s_eState; }

    static void SetDefaultPlayerName( const Mireo_UnicodeChar* wszName );
    static const Mireo_UnicodeChar* GetDefaultPlayerName() { return s_wszDefaultPlayerName; }

    static inline bool s_bLastMissionCompleted = false;
    static inline bool s_bQuitForUpdate = false; // menus and missions end in order, and the game quits

private:
    static inline Mireo_UnicodeChar s_wszDefaultPlayerName[32] = u"Player";
    static inline Tovak_Core_State s_eState = TOVAK_CORE_STATE_STARTUP;
    static inline Tovak_Core_State s_eNextState = TOVAK_CORE_STATE_STARTUP;
};
