#pragma once

// The rows of the host's settings: where each stands, and the option that it edits. The name of the game and the password are
// texts, and belong to the page.

#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Numbers.h"

#include <span>

struct Tovak_Game_Mode_Data;

enum Tovak_HostSetting_Page : int
{
    TOVAK_HOST_PAGE_SERVER,
    TOVAK_HOST_PAGE_RULES,
    TOVAK_HOST_PAGE_MARKERS,
    TOVAK_HOST_PAGE_COMBAT,
    TOVAK_HOST_PAGE_PICKUPS,
    TOVAK_NUMBER_OF_HOST_PAGES
};

// The values are also the numbers of the captions among the page's texts.
enum Tovak_HostSetting_Key : int
{
    TOVAK_HOST_GAME_NAME = 9,
    TOVAK_HOST_PASSWORD_NEEDED = 10,
    TOVAK_HOST_PASSWORD = 11,
    TOVAK_HOST_MODE = 12,
    TOVAK_HOST_RESPAWN_TIME = 13,
    TOVAK_HOST_PROTECTION_TIME = 14,
    TOVAK_HOST_ROLE_TURNS = 16,
    TOVAK_HOST_FRAG_LIMIT = 20,
    TOVAK_HOST_TIME_LIMIT = 22,
    TOVAK_HOST_ROLE_SHARE = 23,
    TOVAK_HOST_SUDDEN_DEATH = 24,
    TOVAK_HOST_FRIENDLY_FIRE = 25,
    TOVAK_HOST_GAMES_PER_MAP = 26,
    TOVAK_HOST_DOG_TAG_MODE = 27,
    TOVAK_HOST_MARKER_SIDES = 29,
    TOVAK_HOST_MAX_PLAYERS = 31,
    TOVAK_HOST_MAP_SHOWN = 32,
    TOVAK_HOST_MAP_PICKUPS = 34,
    TOVAK_HOST_MAP_DOG_TAGS = 35,
    TOVAK_HOST_MAP_PLAYERS = 36,
    TOVAK_HOST_MAP_CHARGES = 37,
    TOVAK_HOST_MAP_SIZE = 38,
    TOVAK_HOST_CUSTOM_RULES = 60,
    TOVAK_HOST_FIRE_RULE = 64,
    TOVAK_HOST_RIFLE_DAMAGE = 65,
    TOVAK_HOST_AUTOMATIC_DAMAGE = 66,
    TOVAK_HOST_PISTOL_DAMAGE = 67,
    TOVAK_HOST_MARKER_UPGRADE = 70,
    TOVAK_HOST_HIT_REACTIONS = 72,
    TOVAK_HOST_FIRST_PICKUP = 74, // one for each Tovak_Pickup_Class
    TOVAK_HOST_LAST_PICKUP = 84,
    TOVAK_HOST_QUICK_WEAPON_CHANGE = 85,
    TOVAK_HOST_KILL_POINTS = 86,
    TOVAK_HOST_DOG_TAG_POINTS = 87,
    TOVAK_HOST_ESCAPE_AFTER_KILL = 88,
    TOVAK_HOST_UNLIMITED_LIVES = 89,
    TOVAK_HOST_CUSTOM_WEAPONS = 90,
    TOVAK_HOST_EXTRA_KIT = 91,
    TOVAK_HOST_HITS_BETWEEN_INDICATORS = 92,
    TOVAK_HOST_WIDE_BLAST = 191,
    TOVAK_HOST_BULLET_DROP = 193
};

// As the mode's row counts. Manhunt is only for who starts it from the command line.
enum Tovak_HostSetting_Mode : int
{
    TOVAK_HOST_MODE_DEATHMATCH,
    TOVAK_HOST_MODE_TEAM_DEATHMATCH,
    TOVAK_HOST_MODE_ASSASSINATION,
    TOVAK_HOST_MODE_MANHUNT
};

struct Tovak_HostSetting
{
    enum Kind
    {
        TEXT,
        NUMBER,
        SWITCH, // its texts are those of off and on
        CHOICE
    };

    // A value is the number, the choice's index, or 0 and 1.
    struct Option
    {
        int ( *m_pfnGet )( const Tovak_Game_Mode_Data& xGame );
        void ( *m_pfnSet )( Tovak_Game_Mode_Data& xGame, int iValue );
    };

    static std::span<const Tovak_HostSetting> GetAll();

    Tovak_HostSetting_Page m_ePage;
    Tovak_HostSetting_Key m_eKey;
    Kind m_eKind;
    std::span<const int> m_aiTextIDs;
    Tovak_Menu_Gadget_Numerical::Range m_xRange;
    Option m_xOption;
};
