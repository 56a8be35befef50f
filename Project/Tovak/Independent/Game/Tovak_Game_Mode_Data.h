#pragma once

// How a game is to be played: its mode, its mission, the host's settings, and a block of options for each mode. A plain value.
// The menus prepare one (Tovak_Game_Options::m_xServerOptions), Tovak_Game_Mode holds that of the running game, and the
// functions of Tovak_Game_Options work on either.

#include "Core/Mireo_Types.h"
#include "Game/Tovak_Mission_Rotation.h"
#include "Game/Tovak_Mode_Options.h"

// What doesn't depend on the mode.
struct Tovak_Game_Mode_Header
{
    static constexpr size_t MAX_GAME_NAME_LENGTH = 19;
    static constexpr size_t MAX_PASSWORD_LENGTH = 14;
    static constexpr int MAX_PLAYERS = 8;

    Tovak_Game_Mode_Type GetGameModeType() const { return m_eGameModeType; }
    bool IsInternetGame() const { return m_bInternetGame; }
    bool IsLANGame() const { return m_bLANGame; }

    bool operator==( const Tovak_Game_Mode_Header& ) const = default;

    // The setters of Tovak_Game_Options leave zeros behind these texts, so that equal texts compare equal.
    Mireo_UnicodeChar m_wszGameName[21] = {};
    bool m_bPasswordNeeded = false;
    Mireo_UnicodeChar m_wszPassword[16] = {};

    bool m_bHostSwitch = false; // a hidden choice of the host's settings, without effect
    int32_t m_iMaxPlayers = MAX_PLAYERS;
    int32_t m_iGamesPerMap = 1;
    Tovak_Mission_Rotation m_xRotation;
    int32_t m_iMission = TOVAK_MISSION_NULL;
    bool m_bReserved = false;
    bool m_bInternetGame = true; // never both
    bool m_bLANGame = false;
    Tovak_Game_Mode_Type m_eGameModeType = TOVAK_GAME_MODE_SINGLE_PLAYER;
};

struct Tovak_Game_Mode_Data : Tovak_Game_Mode_Header
{
    Tovak_Game_Mode_Data();
    explicit Tovak_Game_Mode_Data( Tovak_Game_Mode_Type eMode ); // with as many players as that mode takes

    // From the block of the record's own mode.
    int GetDifficultyLevel() const;
    const Tovak_Difficulty_Options& GetDifficultyOptions() const;
    const Tovak_Player_Marker_Rules& GetMarkerRules() const;
    bool IsBulletCameraAllowed() const;

    // What manhunt or assassination has beyond its block, when that is this record's mode.
    void CopyRoleOptions( const Tovak_Game_Mode_Data& xFrom );

    bool operator==( const Tovak_Game_Mode_Data& ) const = default;

    std::array<Tovak_Mode_Options, TOVAK_NUMBER_OF_MULTIPLAYER_TYPES> m_axModes;
    Tovak_Manhunt_Options m_xManhunt;
    Tovak_Assassination_Options m_xAssassination;
};

struct Tovak_Settings_Changes
{
    bool m_bAnyChanged = false;
    bool m_bLimitsChanged = false; // the mode, its limits or its dog tags: a running game can't go on with them
};
