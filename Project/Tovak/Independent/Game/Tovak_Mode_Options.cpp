/*
 * Gives a game mode the options it starts with and settles which custom rules apply. GetDefaults
 * begins with the values of the header, adds what the networked modes share, and then lays one
 * table row over them. The header's short limits thus survive only in the local type.
 */
#include "Game/Tovak_Mode_Options.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"

namespace
{
constexpr uint32_t LIMITS_VERSION = 0;

// What 14 kills with their dog tags are worth, as a round number.
constexpr uint16_t Modes_GetTeamFragLimit( int iKillPoints, int iDogTagPoints )
{
    // For 5 and 2 points this is 14 * 7 = 98, so the step is 10; 98 / 10 is 9 with 8 left over,
    // which is more than 5, and the limit becomes 100.
    const int iPoints = 14 * ( iKillPoints + iDogTagPoints );
    const int iStep = iPoints <= 8 ? 1 : iPoints <= 48 ? 5 : 10;
    return static_cast<uint16_t>( ( iPoints / iStep + ( iPoints % iStep > iStep / 2 ) ) * iStep );
}

// A row for each networked type, in the order of Tovak_Multiplayer_Type from deathmatch on. The
// assert below checks their number, not their order.
struct Modes_NetworkDefaults
{
    Tovak_Mode_Limits m_xLimits;
    Tovak_Dog_Tag_Mode m_eDogTagMode;
    float m_fRespawnTime;
    float m_fRoleShare;
    int m_iKillPoints;
    int m_iDogTagPoints;
};

// clang-format off
constexpr Modes_NetworkDefaults s_axNetworkModeDefaults[] =
{   //  time s  frags                           turns  lives  sudden     dog tags                  respawn s  role share  kill  tag
    { { 900,    50,                             0,     0,     true  },   TOVAK_DOG_TAGS_AND_KILLS,  0.0f,     0.0f,       5,    2 },
    { { 900,    Modes_GetTeamFragLimit( 5, 2 ), 0,     0,     false },   TOVAK_DOG_TAGS_AND_KILLS, 10.0f,     0.0f,       5,    2 },
    { { 300,    0,                              2,     1,     false },   TOVAK_DOG_TAGS_OFF,       10.0f,     1.0f / 3,   1,    1 },
    { { 300,    0,                              1,     1,     false },   TOVAK_DOG_TAGS_AND_KILLS, 45.0f,     1.0f / 3,   0,    0 },
};
// clang-format on
static_assert( std::size( s_axNetworkModeDefaults ) == TOVAK_NUMBER_OF_MULTIPLAYER_TYPES - TOVAK_MULTIPLAYER_TYPE_DEATHMATCH );
}

bool Tovak_Mode_Limits::Fields( Mireo_RecordCursor& xRecord )
{
    // A newer record is turned down before Field runs, so the limits keep their values.
    if ( !MIREO_VERIFY( xRecord.Version( LIMITS_VERSION ) <= LIMITS_VERSION, "Unrecognised chunk version" ) )
        return false;
    xRecord.Field( m_uTimeLimit, m_uFragLimit );
    return !xRecord.HasFailed();
}

// The type must be the local one or one from deathmatch on, as it becomes an index into the table.
Tovak_Mode_Options Tovak_Mode_Options::GetDefaults( Tovak_Multiplayer_Type eType )
{
    Tovak_Mode_Options xMode;
    if ( eType == TOVAK_MULTIPLAYER_TYPE_LOCAL )
    {
        xMode.m_xCustomRules.m_fMovementPenalty = 0.0f;
        return xMode;
    }

    xMode.m_xRules.SetFlagBits8To10( TOVAK_MAP_LARGE );
    xMode.m_xRules.Initialise( TOVAK_SIDES_EVERYBODY );
    xMode.m_fFriendlyFireScale = 0.5f;
    xMode.m_iGrenades = 2;

    const Modes_NetworkDefaults& xRow = s_axNetworkModeDefaults[eType - TOVAK_MULTIPLAYER_TYPE_DEATHMATCH];
    xMode.m_xLimits = xRow.m_xLimits;
    xMode.m_eDogTagMode = xRow.m_eDogTagMode;
    xMode.m_fRespawnTime = xRow.m_fRespawnTime;
    xMode.m_fRoleShare = xRow.m_fRoleShare;
    xMode.m_iKillPoints = xRow.m_iKillPoints;
    xMode.m_iDogTagPoints = xRow.m_iDogTagPoints;

    // Both are on by default in the header, and the table has no column for them.
    if ( eType == TOVAK_MULTIPLAYER_TYPE_ASSASSINATION )
    {
        xMode.m_bCustomWeapons = false;
        xMode.m_bUnlimitedLives = false;
    }
    return xMode;
}

Tovak_Custom_Rules Tovak_Mode_Options::GetRulesInForce() const
{
    // Members not named here, such as the pistol damage of 1 and fire rule 0, take the header's
    // values, so a change there also changes what counts as neutral.
    constexpr Tovak_Custom_Rules xNeutral = { .m_bEnabled = false,
                                              .m_fRifleDamage = 1.0f,
                                              .m_fAutomaticDamage = 1.0f,
                                              .m_fLookResponse = 0.0f,
                                              .m_fMovementPenalty = 0.0f,
                                              .m_bHitReactions = false };
    // Chooses the whole block. The host's own values stay in m_xCustomRules and apply again once
    // it is enabled.
    return m_xCustomRules.m_bEnabled ? m_xCustomRules : xNeutral;
}
