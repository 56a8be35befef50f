#pragma once

// The numbered console messages by which the server tells the players how a match goes. They reach peers.

#include <cstdint>

enum Tovak_Match_Console : int32_t
{
    TOVAK_CONSOLE_RESTART = 32, // the value is the mode
    TOVAK_CONSOLE_NEXT_GAME = 33,
    TOVAK_CONSOLE_YOU_HAVE_WON = 37,
    TOVAK_CONSOLE_YOU_HAVE_LOST = 38,
    TOVAK_CONSOLE_YOU_LEAD = 39,
    TOVAK_CONSOLE_LEAD_LOST = 40,
    TOVAK_CONSOLE_LEAD_SHARED = 41,
    TOVAK_CONSOLE_GERMANS_LEAD = 46,
    TOVAK_CONSOLE_RUSSIANS_LEAD = 48,
    TOVAK_CONSOLE_YOU_ARE_GERMAN = 51,
    TOVAK_CONSOLE_YOU_ARE_RUSSIAN = 52,
    TOVAK_CONSOLE_20_POINTS_LEFT = 53,
    TOVAK_CONSOLE_10_POINTS_LEFT = 54,
    TOVAK_CONSOLE_5_MINUTES_LEFT = 58,
    TOVAK_CONSOLE_1_MINUTE_LEFT = 59,
    TOVAK_CONSOLE_10_SECONDS_LEFT = 60,
    TOVAK_CONSOLE_SUDDEN_DEATH = 61,
    TOVAK_CONSOLE_TEAMS_UNEVEN = 62, // the value is the seconds until they are evened out
    TOVAK_CONSOLE_TEAMS_EVENED_OUT = 63,

    // Manhunt
    TOVAK_CONSOLE_HUNTED_IS_OUT = 100, // the value is he
    TOVAK_CONSOLE_HUNTED_YOU_ARE_OUT = 101,
    TOVAK_CONSOLE_HUNTERS_WON = 102,
    TOVAK_CONSOLE_HUNTED_WON = 103,

    // Assassination. The value is a player in its upper half, and points in its lower: Tovak_PackNameAndPoints.
    TOVAK_CONSOLE_ON_PATROL = 104,
    TOVAK_CONSOLE_TOO_CLOSE_TO_TARGET = 105,
    TOVAK_CONSOLE_YOU_STOPPED_ASSASSIN = 106,
    TOVAK_CONSOLE_ASSASSIN_STOPPED = 107,
    TOVAK_CONSOLE_ASSASSIN_YOU_ARE_OUT = 108,
    TOVAK_CONSOLE_YOUR_DOGTAG_POINTS = 111,
    TOVAK_CONSOLE_ASSASSINS_DOGTAG_POINTS = 112,
    TOVAK_CONSOLE_BODYGUARDS_DOGTAG_POINTS = 113,
    TOVAK_CONSOLE_TARGETS_DEAD_STOP_THEM = 114,
    TOVAK_CONSOLE_TARGETS_DEAD_ESCAPE = 115,
    TOVAK_CONSOLE_YOU_KILLED_TARGET = 116,
    TOVAK_CONSOLE_TEAM_KILLED_TARGET = 117,
    TOVAK_CONSOLE_TARGET_KILLED = 118,
    TOVAK_CONSOLE_YOU_ESCAPED = 119,
    TOVAK_CONSOLE_ASSASSIN_ESCAPED = 120,
    TOVAK_CONSOLE_NO_ASSASSIN_LEFT = 121,
    TOVAK_CONSOLE_ASSASSIN_AT_LARGE = 122
};

// How such a line is shown.
struct Tovak_Match_LineStyle
{
    float m_fSeconds;
    uint32_t m_uStyle; // of Tovak_Console_Style
};

Tovak_Match_LineStyle Tovak_GetMatchLineStyle( int iType );

constexpr uint32_t Tovak_PackNameAndPoints( uint32_t uPlayer, int iPoints )
{
    return uPlayer << 16 | static_cast<uint16_t>( iPoints );
}
