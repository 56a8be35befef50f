#pragma once

// The numbers by which game modes, teams and missions are known. They reach files and peers, so they never change.

#include <array>
#include <bit>
#include <cstdint>

// One bit each, so that several make a mask.
enum Tovak_Game_Mode_Type : int32_t
{
    TOVAK_GAME_MODE_INVALID = -1,
    TOVAK_GAME_MODE_NONE = 0,
    TOVAK_GAME_MODE_SINGLE_PLAYER = 1,
    TOVAK_GAME_MODE_COOP_LOCAL = 2, // two players on a split screen
    TOVAK_GAME_MODE_COOP_NETWORK = 4,
    TOVAK_GAME_MODE_DEATHMATCH = 8,
    TOVAK_GAME_MODE_TEAM_DEATHMATCH = 16,
    TOVAK_GAME_MODE_MANHUNT = 32,
    TOVAK_GAME_MODE_ASSASSINATION = 64
};

inline constexpr uint32_t TOVAK_GAME_MODES_COOP = TOVAK_GAME_MODE_COOP_LOCAL | TOVAK_GAME_MODE_COOP_NETWORK;
inline constexpr uint32_t TOVAK_GAME_MODES_WITH_ROLES = TOVAK_GAME_MODE_MANHUNT | TOVAK_GAME_MODE_ASSASSINATION;
inline constexpr uint32_t TOVAK_GAME_MODES_NETWORKED =
    TOVAK_GAME_MODE_COOP_NETWORK | TOVAK_GAME_MODE_DEATHMATCH | TOVAK_GAME_MODE_TEAM_DEATHMATCH | TOVAK_GAME_MODES_WITH_ROLES;

constexpr bool Tovak_IsGameMode( Tovak_Game_Mode_Type eMode )
{
    return std::has_single_bit( static_cast<uint32_t>( eMode ) ) && eMode > 0 && eMode <= TOVAK_GAME_MODE_ASSASSINATION;
}

// Selects a mode's block of options, and its row in other tables.
enum Tovak_Multiplayer_Type : int
{
    TOVAK_MULTIPLAYER_TYPE_LOCAL, // single player and co-operative
    TOVAK_MULTIPLAYER_TYPE_DEATHMATCH,
    TOVAK_MULTIPLAYER_TYPE_TEAM_DEATHMATCH,
    TOVAK_MULTIPLAYER_TYPE_MANHUNT,
    TOVAK_MULTIPLAYER_TYPE_ASSASSINATION,
    TOVAK_NUMBER_OF_MULTIPLAYER_TYPES
};

enum Tovak_Team : int32_t
{
    TOVAK_TEAM_NEUTRAL,
    TOVAK_TEAM_PLAYER, // every player's in single player and deathmatch
    TOVAK_TEAM_GERMAN,
    TOVAK_TEAM_RUSSIAN,
    TOVAK_NUMBER_OF_TEAMS
};

inline constexpr int TOVAK_MISSION_NULL = -1;
inline constexpr int TOVAK_NUMBER_OF_MISSIONS = 72;

inline constexpr int TOVAK_PROFILE_NONE = -1;
inline constexpr int TOVAK_MAX_LOCAL_PLAYERS = 2;
inline constexpr int TOVAK_MAX_CLIENTS = 8; // players in one game

// The local players' indices in the profile manager. One that isn't in use means no profile.
using Tovak_Profile_Slots = std::array<int32_t, TOVAK_MAX_LOCAL_PLAYERS>;
