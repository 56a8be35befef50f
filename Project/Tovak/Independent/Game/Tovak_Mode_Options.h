#pragma once

// The options of one game mode. Tovak_Game_Mode_Data holds a block for each mode, so that each keeps its own while the host flips
// between them. The values written here are what all modes start from; GetDefaults gives those of one.

#include "Game/Tovak_Difficulty_Options.h"
#include "Game/Tovak_Game_Mode_Rules.h"
#include "Game/Tovak_Game_Types.h"
#include "Game/Tovak_Pickup_Class.h"

// A pick-up setting is one of five choices, 0 to 4.
inline constexpr int TOVAK_PICKUP_SETTING_DEFAULT = 2;
inline constexpr int TOVAK_PICKUP_SETTING_LAST = 4;

enum Tovak_Dog_Tag_Mode : int32_t
{
    TOVAK_DOG_TAGS_OFF,
    TOVAK_DOG_TAGS_AND_KILLS, // a dying player drops his tag
    TOVAK_DOG_TAGS_ONLY       // and kills give no points
};

// When a game ends. A limit of 0 is none.
struct Tovak_Mode_Limits
{
    bool Fields( Mireo_RecordCursor& xRecord ); // the first two only
    bool operator==( const Tovak_Mode_Limits& ) const = default;

    uint16_t m_uTimeLimit = 5; // seconds
    uint16_t m_uFragLimit = 5;
    uint16_t m_uRoleTurns = 0;  // how often every player takes the special role before the match is over
    uint16_t m_uLives = 0;      // in that role
    bool m_bSuddenDeath = true; // a tie at the limit plays on
};

// How networked games feel. The game asks Tovak_Mode_Options::GetRulesInForce, which heeds the switch.
struct Tovak_Custom_Rules
{
    bool operator==( const Tovak_Custom_Rules& ) const = default;

    bool m_bEnabled = true;
    float m_fRifleDamage = 1.2f; // factors; 0 or less counts as 1
    float m_fAutomaticDamage = 0.7f;
    float m_fPistolDamage = 1.0f;
    float m_fOtherDamage = 1.0f;  // damage of type 1
    float m_fLookResponse = 1.0f; // 0 to 1: slows the turning scope
    int32_t m_iFireRule = 0;      // rifles fire every 0.5 s (0), at their own pace (1), every 1 s (2) or 1.5 s (3)
    float m_fLookPenalty = 0.0f;  // slows looking while running
    float m_fMovementPenalty = 0.6f;
    std::array<float, 2> m_afSpare = { 1.0f, 0.7f }; // without effect
    bool m_bMarkerUpgrade = false;                   // binoculars mark all whom they see, not just him under the crosshair
    bool m_bHitReactions = true;
};

struct Tovak_Mode_Options
{
    static Tovak_Mode_Options GetDefaults( Tovak_Multiplayer_Type eType );

    Tovak_Custom_Rules GetRulesInForce() const; // neutral ones while they are switched off

    bool operator==( const Tovak_Mode_Options& ) const = default;

    int32_t m_iDifficulty = 2; // the preset that was applied, or TOVAK_DIFFICULTY_CUSTOM
    Tovak_Difficulty_Options m_xDifficultyOptions;
    float m_fSpawnProtectionTime = 3.0f; // seconds
    bool m_bBulletCamera = true;
    Tovak_Game_Mode_Rules m_xRules;

    std::array<int32_t, TOVAK_NUMBER_OF_PICKUP_CLASSES> m_aiPickupSettings = { 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2 };
    bool m_bCustomWeapons = true; // all pick-ups follow the settings, not only those marked for it

    Tovak_Custom_Rules m_xCustomRules;
    int32_t m_iHitsBetweenIndicators = 0; // that don't show where they came from
    bool m_bExtraKit = false;             // assassination

    Tovak_Mode_Limits m_xLimits;
    Tovak_Dog_Tag_Mode m_eDogTagMode = TOVAK_DOG_TAGS_OFF;
    float m_fRespawnTime = 0.0f; // seconds
    float m_fFriendlyFireScale = 0.0f;
    float m_fRoleShare = 0.0f; // of the players, who get the special role
    int32_t m_iGrenades = 0;   // of a spawn kit
    int32_t m_iKillPoints = 0;
    int32_t m_iDogTagPoints = 0;
    bool m_bEscapeAfterKill = true; // assassination
    bool m_bUnlimitedLives = true;  // of the bodyguards
};

// What manhunt has beyond its block.
struct Tovak_Manhunt_Options
{
    bool operator==( const Tovak_Manhunt_Options& ) const = default;

    int32_t m_iFirstRoleTeam = TOVAK_TEAM_GERMAN;    // the hunters
    int32_t m_iSecondRoleTeam = TOVAK_TEAM_RUSSIAN;  // the hunted
    std::array<float, 2> m_afSpare = { 1.0f, 2.0f }; // without effect
};

// What assassination has beyond its block. A share goes to each of the scorer's team mates.
struct Tovak_Assassination_Options
{
    bool operator==( const Tovak_Assassination_Options& ) const = default;

    int32_t m_iFirstRoleTeam = TOVAK_TEAM_GERMAN;   // the target and its bodyguards
    int32_t m_iSecondRoleTeam = TOVAK_TEAM_RUSSIAN; // the assassins

    float m_fOutsideZoneInterval = 30.0f; // seconds between a bodyguard's awards
    float m_fInsideZoneInterval = 5.0f;
    std::array<float, 2> m_afSpare = { 3.0f, 6.0f }; // without effect
    int32_t m_iOutsideZonePoints = 5;                // per 10 seconds
    int32_t m_iInsideZonePoints = -100;

    int32_t m_iAssassinKilledPoints = 200;
    int32_t m_iAssassinKilledShare = 100;
    int32_t m_iAssassinTagPoints = 200;
    int32_t m_iAssassinTagShare = 100;
    int32_t m_iSurvivingTargetPoints = 100;

    int32_t m_iBodyguardKilledPoints = 100;
    int32_t m_iBodyguardTagPoints = 100;
    int32_t m_iTargetTagPoints = 500;
    int32_t m_iTargetTagShare = 250;
    int32_t m_iEscapePoints = 250;
    int32_t m_iTargetKilledPoints = 500;
    int32_t m_iTargetKilledShare = 250;
    int32_t m_iAssassinGrenades = 4;
};
