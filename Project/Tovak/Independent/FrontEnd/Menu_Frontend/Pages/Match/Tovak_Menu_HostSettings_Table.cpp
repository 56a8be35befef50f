/*
 * Describes each row of the host's settings as constant data: its page, its kind, its texts or
 * range, and a pair of functions that read and write one option in a game's record. The templates
 * make these pairs from pointers to members, so a caller sees plain ints whether the option is a
 * bool, an enum, a float or a scaled number. Most pairs first ask for the block of the record's
 * current mode, so the same row reaches other memory once the mode has changed. Callers walk the
 * table through GetAll(), and its order is also the order in which to store.
 */
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_HostSettings_Table.h"

#include "Game/Tovak_Game_Options.h"

#include <cmath>

namespace
{
using Options = Tovak_Game_Options;
using ModeData = Tovak_Game_Mode_Data;
using Rules = Tovak_Game_Mode_Rules;
using Difficulty = Tovak_Difficulty_Options;
using Custom = Tovak_Custom_Rules;
using Limits = Tovak_Mode_Limits;
using Mode = Tovak_Mode_Options;

// ---- Ways to an option

template <float fSHOWN_PER_STORED, class Field> int HostSettings_Show( Field xField )
{
    // Rounds to the nearest whole number, halves away from zero, so the row can differ from what
    // is stored: a limit of 90 seconds is shown as 2 minutes, and writing that back would make it
    // 120.
    return static_cast<int>( std::lround( static_cast<float>( xField ) * fSHOWN_PER_STORED ) );
}

// The inverse of HostSettings_Show for values that it showed without rounding. The field's own
// type decides the conversion, so a bool, an enum, an integer and a float can share this one
// function.
template <float fSHOWN_PER_STORED, class Field> void HostSettings_Store( Field& xField, int iValue )
{
    // Always divided as float, also for integer fields. With a factor of 1/60, which float can't
    // hold exactly, 2 minutes come out just under 120.
    const float fStored = static_cast<float>( iValue ) / fSHOWN_PER_STORED;
    // A float keeps the fraction: 35 percent becomes 0.35. The other types are rounded first, for
    // a plain cast would cut 119.99999 down to 119 and lose a second on the way.
    if constexpr ( std::is_floating_point_v<Field> )
        xField = fStored;
    else
        xField = static_cast<Field>( std::lround( fStored ) );
}

// A field of the record itself.
template <auto pField>
constexpr Tovak_HostSetting::Option HEADER = { []( const ModeData& x ) { return HostSettings_Show<1.0f>( x.*pField ); },
                                               []( ModeData& x, int i ) { HostSettings_Store<1.0f>( x.*pField, i ); } };

// A field of the block of the record's mode, or of what stands in that.
template <float fSHOWN_PER_STORED, auto... apFields>
constexpr Tovak_HostSetting::Option SCALED = {
    []( const ModeData& x ) {
        // The fold applies the pointers from left to right: with m_xLimits and m_uFragLimit it
        // reads ( block.*m_xLimits ).*m_uFragLimit, and with a single pointer just block.*field.
        // Each pointer must therefore belong to the type that the one before it leads to.
        return HostSettings_Show<fSHOWN_PER_STORED>( ( Options::GetModeOptionsConst( x ).*....*apFields ) );
    },
    []( ModeData& x, int i ) { HostSettings_Store<fSHOWN_PER_STORED>( ( Options::GetModeOptions( x ).*....*apFields ), i ); }
};

// Shown as stored. A float field still gets whole numbers only: a respawn time of 2.5 is shown as
// 3, and stored as 3.0 if the row is written.
template <auto... apFields> constexpr Tovak_HostSetting::Option PLAIN = SCALED<1.0f, apFields...>;
// For fractions that the player sees as percent: a damage factor of 2.5 is shown as 250, and 10 is
// stored as 0.1.
template <auto... apFields> constexpr Tovak_HostSetting::Option PERCENT = SCALED<100.0f, apFields...>;
// The factor is what is shown for one stored unit, hence minutes per second: a stored 600 appears
// as 10.
constexpr float MINUTES_PER_SECOND = 1.0f / 60;

// Of what the HUD may show.
template <auto pfnGet, auto pfnSet>
constexpr Tovak_HostSetting::Option HUD = {
    []( const ModeData& x ) { return static_cast<int>( ( Options::GetModeOptionsConst( x ).m_xRules.*pfnGet )() ); },
    []( ModeData& x, int i ) { ( Options::GetModeOptions( x ).m_xRules.*pfnSet )( i ); }
};

// Reads the preset from the markers but writes it through the rules as a whole, the same object
// that the HUD rows change. In the table this row stands ahead of those, so a walk from top to
// bottom applies their values after the preset.
constexpr Tovak_HostSetting::Option MARKERS = {
    []( const ModeData& x ) { return Options::GetModeOptionsConst( x ).m_xRules.m_xMarkers.GetPreset(); },
    []( ModeData& x, int i ) { Options::GetModeOptions( x ).m_xRules.Initialise( i ); }
};

// The class is a template argument because an Option holds bare function pointers: a lambda that
// captured the class couldn't be turned into one. The value is the index into RETURNS.
template <Tovak_Pickup_Class eCLASS>
constexpr Tovak_HostSetting::Option PICKUP = {
    []( const ModeData& x ) { return static_cast<int>( Options::GetModeOptionsConst( x ).m_aiPickupSettings[eCLASS] ); },
    []( ModeData& x, int i ) { Options::GetModeOptions( x ).m_aiPickupSettings[eCLASS] = i; }
};

// These two already have the signature of an Option, so they need no lambda. The index is that of
// Tovak_HostSetting_Mode.
constexpr Tovak_HostSetting::Option MODE = { Options::GetGameTypeIndex, Options::SetGameTypeIndex };

// ---- Texts

constexpr int NO_YES[] = { 380, 379 };
// The text for off comes first, as a switch's value is used as the index; the IDs themselves
// happen to run the other way.
constexpr int OFF_ON[] = { 376, 375 };
// An index of 0, thus a switch that is off, gives 377.
constexpr int SIMPLE_REALISTIC[] = { 377, 378 };
// In the order of Tovak_HostSetting_Mode, not of the IDs: assassination is 2 and has 1539, manhunt
// is 3 and has 1538.
constexpr int MODES[] = { 460, 461, 1539, 1538 };
// Runs downwards: a stored mode of 0 shows text 32, and 2 shows text 30.
constexpr int DOG_TAGS[] = { 32, 31, 30 };
// Shared by the marker preset and by three of the map's rows, so a change here shows in all four.
constexpr int SIDES[] = { 211, 212, 213, 214 };
constexpr int SIZES[] = { 215, 216, 217 };
// Shared by the rows of all pickup classes; the index is what lands in m_aiPickupSettings.
constexpr int RETURNS[] = { 221, 222, 223, 224, 225 };
constexpr int FIRE_RATES[] = { 226, 227, 228, 229 };

// ---- The table

// Short names for the columns.
constexpr Tovak_HostSetting_Page SERVER = TOVAK_HOST_PAGE_SERVER;
constexpr Tovak_HostSetting_Page RULES = TOVAK_HOST_PAGE_RULES;
constexpr Tovak_HostSetting_Page MARKS = TOVAK_HOST_PAGE_MARKERS;
constexpr Tovak_HostSetting_Page COMBAT = TOVAK_HOST_PAGE_COMBAT;
constexpr Tovak_HostSetting_Page PICKUPS = TOVAK_HOST_PAGE_PICKUPS;
// Rows of this kind have an empty option, so both of its function pointers are null. Check the
// kind before calling them.
constexpr auto TEXT = Tovak_HostSetting::TEXT;
// The only kind with a range. It is in shown units, not stored ones: 10 to 400 in steps of 10 for
// a damage means factors from 0.1 to 4.
constexpr auto NUMBER = Tovak_HostSetting::NUMBER;
constexpr auto SWITCH = Tovak_HostSetting::SWITCH;
// The number of texts sets the number of choices, so these rows leave the range empty. Reordering
// a list of texts changes what the stored values mean to the player.
constexpr auto CHOICE = Tovak_HostSetting::CHOICE;

// Gives the key of a pickup's row, which by the rule for keys is also the number of its caption.
constexpr Tovak_HostSetting_Key Pickup( Tovak_Pickup_Class eClass )
{
    // The cast to int avoids adding two different enum types, which C++20 deprecates.
    return Tovak_HostSetting_Key( int( TOVAK_HOST_FIRST_PICKUP ) + eClass );
}
// Keys 74 to 84 leave room for exactly eleven classes. A twelfth would get 85, the key of the
// quick weapon change, so adding one has to stop the build here until the keys are sorted out.
static_assert( Pickup( Tovak_Pickup_Class( TOVAK_NUMBER_OF_PICKUP_CLASSES - 1 ) ) == TOVAK_HOST_LAST_PICKUP );

// clang-format off
constexpr Tovak_HostSetting s_axHostSettings[] =
{   // page    row                                    kind    texts             from to step     option
    { SERVER,  TOVAK_HOST_GAME_NAME,                  TEXT,   {},               {},              {} },
    { SERVER,  TOVAK_HOST_PASSWORD_NEEDED,            SWITCH, NO_YES,           {},              HEADER<&ModeData::m_bPasswordNeeded> },
    { SERVER,  TOVAK_HOST_PASSWORD,                   TEXT,   {},               {},              {} },
    { SERVER,  TOVAK_HOST_MAX_PLAYERS,                NUMBER, {},               { 2,   8,   1 }, HEADER<&ModeData::m_iMaxPlayers> },
    { SERVER,  TOVAK_HOST_GAMES_PER_MAP,              NUMBER, {},               { 1,   100, 1 }, HEADER<&ModeData::m_iGamesPerMap> },

    { MARKS,   TOVAK_HOST_MARKER_SIDES,               CHOICE, SIDES,            {},              MARKERS },
    { MARKS,   TOVAK_HOST_MAP_SHOWN,                  SWITCH, NO_YES,           {},              HUD<&Rules::IsMapShown, &Rules::SetFlagBit0> },
    { MARKS,   TOVAK_HOST_MAP_PICKUPS,                SWITCH, NO_YES,           {},              HUD<&Rules::ArePickupsShown, &Rules::SetFlagBit3> },
    { MARKS,   TOVAK_HOST_MAP_DOG_TAGS,               CHOICE, SIDES,            {},              HUD<&Rules::GetDogTagSides, &Rules::SetFlagBits4To5> },
    { MARKS,   TOVAK_HOST_MAP_PLAYERS,                CHOICE, SIDES,            {},              HUD<&Rules::GetPlayerSides, &Rules::SetFlagBits6To7> },
    { MARKS,   TOVAK_HOST_MAP_CHARGES,                CHOICE, SIDES,            {},              HUD<&Rules::GetChargeSides, &Rules::SetFlagBits11To12> },
    { MARKS,   TOVAK_HOST_MAP_SIZE,                   CHOICE, SIZES,            {},              HUD<&Rules::GetMapSize, &Rules::SetFlagBits8To10> },

    { PICKUPS, TOVAK_HOST_CUSTOM_WEAPONS,             SWITCH, NO_YES,           {},              PLAIN<&Mode::m_bCustomWeapons> },
    { PICKUPS, Pickup( TOVAK_PICKUP_PISTOLS ),        CHOICE, RETURNS,          {},              PICKUP<TOVAK_PICKUP_PISTOLS> },
    { PICKUPS, Pickup( TOVAK_PICKUP_AUTOMATIC_GUNS ), CHOICE, RETURNS,          {},              PICKUP<TOVAK_PICKUP_AUTOMATIC_GUNS> },
    { PICKUPS, Pickup( TOVAK_PICKUP_RIFLES ),         CHOICE, RETURNS,          {},              PICKUP<TOVAK_PICKUP_RIFLES> },
    { PICKUPS, Pickup( TOVAK_PICKUP_GRENADES ),       CHOICE, RETURNS,          {},              PICKUP<TOVAK_PICKUP_GRENADES> },
    { PICKUPS, Pickup( TOVAK_PICKUP_EXPLOSIVES ),     CHOICE, RETURNS,          {},              PICKUP<TOVAK_PICKUP_EXPLOSIVES> },
    { PICKUPS, Pickup( TOVAK_PICKUP_LAUNCHERS ),      CHOICE, RETURNS,          {},              PICKUP<TOVAK_PICKUP_LAUNCHERS> },
    { PICKUPS, Pickup( TOVAK_PICKUP_HEALING ),        CHOICE, RETURNS,          {},              PICKUP<TOVAK_PICKUP_HEALING> },
    { PICKUPS, Pickup( TOVAK_PICKUP_PISTOL_AMMO ),    CHOICE, RETURNS,          {},              PICKUP<TOVAK_PICKUP_PISTOL_AMMO> },
    { PICKUPS, Pickup( TOVAK_PICKUP_AUTOMATIC_AMMO ), CHOICE, RETURNS,          {},              PICKUP<TOVAK_PICKUP_AUTOMATIC_AMMO> },
    { PICKUPS, Pickup( TOVAK_PICKUP_RIFLE_AMMO ),     CHOICE, RETURNS,          {},              PICKUP<TOVAK_PICKUP_RIFLE_AMMO> },
    { PICKUPS, Pickup( TOVAK_PICKUP_ROCKETS ),        CHOICE, RETURNS,          {},              PICKUP<TOVAK_PICKUP_ROCKETS> },

    { COMBAT,  TOVAK_HOST_HITS_BETWEEN_INDICATORS,    NUMBER, {},               { 0,   10,  1 }, PLAIN<&Mode::m_iHitsBetweenIndicators> },
    { COMBAT,  TOVAK_HOST_EXTRA_KIT,                  SWITCH, NO_YES,           {},              PLAIN<&Mode::m_bExtraKit> },
    { COMBAT,  TOVAK_HOST_CUSTOM_RULES,               SWITCH, NO_YES,           {},              PLAIN<&Mode::m_xCustomRules, &Custom::m_bEnabled> },
    { COMBAT,  TOVAK_HOST_FIRE_RULE,                  CHOICE, FIRE_RATES,       {},              PLAIN<&Mode::m_xCustomRules, &Custom::m_iFireRule> },
    { COMBAT,  TOVAK_HOST_RIFLE_DAMAGE,               NUMBER, {},               { 10, 400, 10 }, PERCENT<&Mode::m_xCustomRules, &Custom::m_fRifleDamage> },
    { COMBAT,  TOVAK_HOST_AUTOMATIC_DAMAGE,           NUMBER, {},               { 10, 400, 10 }, PERCENT<&Mode::m_xCustomRules, &Custom::m_fAutomaticDamage> },
    { COMBAT,  TOVAK_HOST_PISTOL_DAMAGE,              NUMBER, {},               { 10, 400, 10 }, PERCENT<&Mode::m_xCustomRules, &Custom::m_fPistolDamage> },
    { COMBAT,  TOVAK_HOST_MARKER_UPGRADE,             SWITCH, NO_YES,           {},              PLAIN<&Mode::m_xCustomRules, &Custom::m_bMarkerUpgrade> },
    { COMBAT,  TOVAK_HOST_HIT_REACTIONS,              SWITCH, NO_YES,           {},              PLAIN<&Mode::m_xCustomRules, &Custom::m_bHitReactions> },

    { RULES,   TOVAK_HOST_QUICK_WEAPON_CHANGE,        SWITCH, OFF_ON,           {},              PLAIN<&Mode::m_xDifficultyOptions, &Difficulty::m_bQuickWeaponChange> },
    { RULES,   TOVAK_HOST_WIDE_BLAST,                 SWITCH, SIMPLE_REALISTIC, {},              PLAIN<&Mode::m_xDifficultyOptions, &Difficulty::m_bWideBlast> },
    { RULES,   TOVAK_HOST_BULLET_DROP,                SWITCH, OFF_ON,           {},              PLAIN<&Mode::m_xDifficultyOptions, &Difficulty::m_bBulletDrop> },
    { RULES,   TOVAK_HOST_DOG_TAG_MODE,               CHOICE, DOG_TAGS,         {},              PLAIN<&Mode::m_eDogTagMode> },
    { RULES,   TOVAK_HOST_KILL_POINTS,                NUMBER, {},               { 1,   10,  1 }, PLAIN<&Mode::m_iKillPoints> },
    { RULES,   TOVAK_HOST_DOG_TAG_POINTS,             NUMBER, {},               { 1,   10,  1 }, PLAIN<&Mode::m_iDogTagPoints> },
    { RULES,   TOVAK_HOST_FRAG_LIMIT,                 NUMBER, {},               { 0,   500, 5 }, PLAIN<&Mode::m_xLimits, &Limits::m_uFragLimit> },
    { RULES,   TOVAK_HOST_TIME_LIMIT,                 NUMBER, {},               { 0,   120, 1 }, SCALED<MINUTES_PER_SECOND, &Mode::m_xLimits, &Limits::m_uTimeLimit> },
    { RULES,   TOVAK_HOST_SUDDEN_DEATH,               SWITCH, NO_YES,           {},              PLAIN<&Mode::m_xLimits, &Limits::m_bSuddenDeath> },
    { RULES,   TOVAK_HOST_FRIENDLY_FIRE,              NUMBER, {},               { 0,   100, 5 }, PERCENT<&Mode::m_fFriendlyFireScale> },
    { RULES,   TOVAK_HOST_ESCAPE_AFTER_KILL,          SWITCH, NO_YES,           {},              PLAIN<&Mode::m_bEscapeAfterKill> },
    { RULES,   TOVAK_HOST_UNLIMITED_LIVES,            SWITCH, NO_YES,           {},              PLAIN<&Mode::m_bUnlimitedLives> },
    { RULES,   TOVAK_HOST_RESPAWN_TIME,               NUMBER, {},               { 0,   60,  1 }, PLAIN<&Mode::m_fRespawnTime> },
    { RULES,   TOVAK_HOST_PROTECTION_TIME,            NUMBER, {},               { 0,   10,  1 }, PLAIN<&Mode::m_fSpawnProtectionTime> },
    { RULES,   TOVAK_HOST_ROLE_SHARE,                 NUMBER, {},               { 10,  100, 5 }, PERCENT<&Mode::m_fRoleShare> },
    { RULES,   TOVAK_HOST_ROLE_TURNS,                 NUMBER, {},               { 0,   10,  1 }, PLAIN<&Mode::m_xLimits, &Limits::m_uRoleTurns> },

    // Last, for it changes the block that the others are stored in.
    { SERVER,  TOVAK_HOST_MODE,                       CHOICE, MODES,            {},              MODE },
};
// clang-format on
}

// The span refers to constant static data, so it stays valid for the whole run and callers may
// keep pointers to rows.
std::span<const Tovak_HostSetting> Tovak_HostSetting::GetAll()
{
    // The rows aren't grouped strictly by page: the mode belongs to the server page but comes at
    // the very end. Go by m_ePage, and keep the order when storing.
    return s_axHostSettings;
}
