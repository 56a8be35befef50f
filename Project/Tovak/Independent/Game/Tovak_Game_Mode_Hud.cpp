// The colours and texts by which the HUD shows players, items and areas in each mode.

#include "Game/Tovak_Game_Mode.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_String.h"
#include "Core/Mireo_Timers.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Weapons/Tovak_Item_Type.h"

#include <cmath>

namespace
{
constexpr uint32_t MODE_NOT_SHOWN = 0;
constexpr uint32_t MODE_OPAQUE = 0xFF000000;
// Alphas are joined by | to colours of six digits, whose top byte is 0: a dead German's 0x80000000
// | 0x008000 gives 0x80008000.
constexpr uint32_t MODE_ALPHA_DEAD = 0x80000000;
constexpr uint32_t MODE_ALPHA_DIMMED = 0xA0000000;

// One colour for each side. Any team that is neither German nor Russian gets m_uOther.
struct Mode_TeamColours
{
    uint32_t m_uGerman;
    uint32_t m_uRussian;
    uint32_t m_uOther;

    uint32_t Of( int iTeam ) const
    {
        return iTeam == TOVAK_TEAM_GERMAN ? m_uGerman : iTeam == TOVAK_TEAM_RUSSIAN ? m_uRussian : m_uOther;
    }
};

// Those of six digits get their alpha later.
// clang-format off
//                                                  German      Russian     other
constexpr Mode_TeamColours MODE_PLAYER_COLOURS  = {   0x008000,   0xC00000,   0x000000 };
// Complete with alpha, so these are returned as they stand. The 0 for other teams hides their dog
// tags, while the 0 in MODE_PLAYER_COLOURS turns black once an alpha is joined to it.
constexpr Mode_TeamColours MODE_DOG_TAG_COLOURS = { 0xFF00FF00, 0xFFFF0000, MODE_NOT_SHOWN };
constexpr Mode_TeamColours MODE_LOCAL_COLOURS   = { 0xC8546F40, 0xC8A36A32, 0xC85E708A };
constexpr Mode_TeamColours MODE_NETWORK_COLOURS = { 0xFF80FF80, 0xFFFF8080, MODE_NOT_SHOWN };

constexpr uint32_t MODE_WHITE                   =   0xFFFFFF;
constexpr uint32_t MODE_SECOND_ROLE_ROW         =   0xFF8080;
constexpr uint32_t MODE_DEATHMATCH_OPPONENT     =   0x800000;
constexpr uint32_t MODE_DEATHMATCH_CHARGE       =   0xFFFF00;
constexpr uint32_t MODE_DEATHMATCH_OWN_DOG_TAG  = 0xFF000000;
constexpr uint32_t MODE_DEATHMATCH_DOG_TAG      = 0xFF0000FF;
constexpr uint32_t MODE_DEATHMATCH_PICKUP       = 0xFF4040FF;
constexpr uint32_t MODE_AREA_NO_BODYGUARDS      = 0xB0800000;
constexpr uint32_t MODE_AREA_MARKED             = 0xFFFF80FF;
// clang-format on

Mireo_UnicodeChar s_wszModeScoreText[80];

// Between half and fully opaque.
uint32_t Mode_GetPulsingAlpha()
{
    // The absolute value folds the sine's negative half up, so there are two pulses to each of its
    // periods. At 0 the sum is 127, or 0x7F000000 after the shift; at 1 it is 255, or 0xFF000000.
    // It can't exceed 255, so nothing is lost in the shift.
    const float fPulse = std::abs( std::sin( 2.0f * Mireo_Timers::GetTotalRealTime() ) );
    return static_cast<uint32_t>( 127 + std::lrint( fPulse * 128.0f ) ) << 24;
}

// Dog tags and placed charges go by whose they are, and bMayPickUp has no say in them. Everything
// else needs both the flag and the local player's right to take it.
bool Mode_IsPickupShown( int iItemType, bool bMayPickUp, bool bOpponent )
{
    const uint32_t uFlags = Tovak_Game_Mode::GetHudOption();
    switch ( iItemType )
    {
    case TOVAK_ITEM_DOGTAG: return uFlags & ( bOpponent ? TOVAK_HUD_OPPONENT_DOG_TAGS : TOVAK_HUD_TEAM_DOG_TAGS );
    case TOVAK_ITEM_NULL: return uFlags & ( bOpponent ? TOVAK_HUD_OPPONENT_CHARGES : TOVAK_HUD_TEAM_CHARGES );
    default: return bMayPickUp && ( uFlags & TOVAK_HUD_PICKUPS );
    }
}

// Formats what pfnGetValue tells of a player. The dashes and underscores are literals and leave
// the shared buffer alone; a number overwrites the text of the previous call.
const Mireo_UnicodeChar* Mode_GetRoleText( int ( *pfnGetValue )( uint32_t ), uint32_t uPlayerGuid )
{
    // The limit on lives governs both texts: without one, the role turns read as dashes too, and
    // the client isn't asked.
    if ( Tovak_Game_Mode::GetModeOptions().m_xLimits.m_uLives == 0 )
        return u"---";
    const int iValue = pfnGetValue( uPlayerGuid );
    // Must come before the formatting, or a player without a value would show a negative number.
    if ( iValue < 0 )
        return u"__";
    Mireo_String::Format( s_wszModeScoreText, u"%d", iValue );
    return s_wszModeScoreText;
}
}

uint32_t Tovak_Game_Mode::GetPlayerMarkerColour( int iTeam, bool bOpponent, bool bDead, bool bHidden, bool bSelf )
{
    // The player's own marker needs no flag, but bHidden removes even that one.
    if ( bHidden || ( !bSelf && !( GetHudOption() & ( bOpponent ? TOVAK_HUD_OPPONENTS : TOVAK_HUD_TEAM_MATES ) ) ) )
        return MODE_NOT_SHOWN;
    // The mode may count a team as another one. The check below and the colour must both use the
    // result, so this comes first.
    iTeam = GetEffectiveTeam( iTeam );
    if ( !IsTeamAllowed( iTeam ) )
        return MODE_NOT_SHOWN;

    const uint32_t uAlpha = bDead ? MODE_ALPHA_DEAD : MODE_OPAQUE;
    // Deathmatch is handled before the team colours because sides mean nothing in it: the player
    // himself is white and everybody else dark red. A dead opponent gets 0x80000000 | 0x800000 =
    // 0x80800000.
    if ( GetGameModeType() == TOVAK_GAME_MODE_DEATHMATCH )
        return uAlpha | ( bSelf ? MODE_WHITE : MODE_DEATHMATCH_OPPONENT );
    // In a mode without teams the failed check is reported and the bare alpha is returned, which
    // draws black rather than hiding the marker.
    return MIREO_VERIFY( IsTeamGame(), "unhandled game mode." ) ? uAlpha | MODE_PLAYER_COLOURS.Of( iTeam ) : uAlpha;
}

uint32_t Tovak_Game_Mode::GetPickupMarkerColour( int iOwnersTeam, int iItemType, bool bMayPickUp, bool bOpponent, bool bHidden,
                                                 bool bOwn )
{
    if ( bHidden || !Mode_IsPickupShown( iItemType, bMayPickUp, bOpponent ) )
        return MODE_NOT_SHOWN;
    iOwnersTeam = GetEffectiveTeam( iOwnersTeam );
    const bool bDogTag = iItemType == TOVAK_ITEM_DOGTAG;
    // Only a dog tag depends on its owner's team here. Weapons and charges stay visible even if
    // that team doesn't take part.
    if ( bDogTag && !IsTeamAllowed( iOwnersTeam ) )
        return MODE_NOT_SHOWN;

    if ( GetGameModeType() == TOVAK_GAME_MODE_DEATHMATCH )
    {
        // The one place where bOwn counts: in a deathmatch a player's own dog tag is black and all
        // others are blue.
        if ( bDogTag )
            return bOwn ? MODE_DEATHMATCH_OWN_DOG_TAG : MODE_DEATHMATCH_DOG_TAG;
        // Placed charges pulse in yellow here, so that they stand out from the steady blue of the
        // pickups. In team games both are plain white.
        return iItemType == TOVAK_ITEM_NULL ? Mode_GetPulsingAlpha() | MODE_DEATHMATCH_CHARGE : MODE_DEATHMATCH_PICKUP;
    }
    if ( !MIREO_VERIFY( IsTeamGame(), "unhandled game mode." ) )
        return MODE_OPAQUE;
    // The side shows in the colour of dog tags only; other items have passed Mode_IsPickupShown
    // and are white whoever owns them.
    return bDogTag ? MODE_DOG_TAG_COLOURS.Of( iOwnersTeam ) : MODE_OPAQUE | MODE_WHITE;
}

uint32_t Tovak_Game_Mode::GetTeamColour( int iTeam, bool bOpponent )
{
    iTeam = GetEffectiveTeam( iTeam );
    if ( !IsTeamAllowed( iTeam ) )
        return MODE_NOT_SHOWN;

    switch ( GetGameModeType() )
    {
    case TOVAK_GAME_MODE_SINGLE_PLAYER:
    case TOVAK_GAME_MODE_COOP_LOCAL: return MODE_LOCAL_COLOURS.Of( iTeam );
    // Every player has the same colour, as there are no sides to tell apart.
    case TOVAK_GAME_MODE_DEATHMATCH: return MODE_OPAQUE | MODE_WHITE;
    case TOVAK_GAME_MODE_TEAM_DEATHMATCH: return MODE_NETWORK_COLOURS.Of( iTeam );
    case TOVAK_GAME_MODE_MANHUNT:
    case TOVAK_GAME_MODE_ASSASSINATION: // the second role lives by not being seen
        return bOpponent && iTeam == GetGameOptions().m_xManhunt.m_iSecondRoleTeam ? MODE_NOT_SHOWN
                                                                                   : MODE_NETWORK_COLOURS.Of( iTeam );
    // Network co-op has no case above, so it is reported and gets no colour.
    default: MIREO_FAIL( "Unhandled game type." ); return MODE_NOT_SHOWN;
    }
}

uint32_t Tovak_Game_Mode::GetScoreRowColour( int iTeam, bool bDimmed )
{
    iTeam = GetEffectiveTeam( iTeam );
    const Tovak_Game_Mode_Data& xGame = GetGameOptions();
    // Each of the two modes keeps its own second role team. The mode is tested along with the
    // team, since both blocks are present in every record.
    const bool bSecondRole =
        ( xGame.m_eGameModeType == TOVAK_GAME_MODE_MANHUNT && iTeam == xGame.m_xManhunt.m_iSecondRoleTeam ) ||
        ( xGame.m_eGameModeType == TOVAK_GAME_MODE_ASSASSINATION && iTeam == xGame.m_xAssassination.m_iSecondRoleTeam );
    // An alpha is joined in either way, so a row is never hidden, whatever its team. A dimmed row
    // of the second role gets 0xA0000000 | 0xFF8080 = 0xA0FF8080.
    return ( bDimmed ? MODE_ALPHA_DIMMED : MODE_OPAQUE ) | ( bSecondRole ? MODE_SECOND_ROLE_ROW : MODE_WHITE );
}

uint32_t Tovak_Game_Mode::GetMapAreaColour( int iTeam, int iAreaType )
{
    if ( GetGameModeType() != TOVAK_GAME_MODE_ASSASSINATION )
        return MODE_NOT_SHOWN;

    switch ( iAreaType )
    {
    case TOVAK_MAP_AREA_PLAIN:
    case TOVAK_MAP_AREA_UNMARKED: return MODE_NOT_SHOWN;
    case TOVAK_MAP_AREA_NO_BODYGUARDS:
        // The second role's own team doesn't get to see these areas; the others see them in a
        // translucent dark red.
        return iTeam == GetGameOptions().m_xAssassination.m_iSecondRoleTeam ? MODE_NOT_SHOWN : MODE_AREA_NO_BODYGUARDS;
    case TOVAK_MAP_AREA_MARKED: return MODE_AREA_MARKED;
    default: MIREO_FAIL( "Invalid Mpa Area Type." ); return MODE_NOT_SHOWN;
    }
}

const Mireo_UnicodeChar* Tovak_Game_Mode::GetRoleTurnsText( uint32_t uPlayerGuid )
{
    return Mode_GetRoleText( Tovak_Game_Client::GetRoleTurns, uPlayerGuid );
}

const Mireo_UnicodeChar* Tovak_Game_Mode::GetLivesText( uint32_t uPlayerGuid )
{
    return Mode_GetRoleText( Tovak_Game_Client::GetLivesLeft, uPlayerGuid );
}
