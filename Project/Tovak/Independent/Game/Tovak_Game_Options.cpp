/*
 * Carries game settings between the menus' options, the host's settings and the record of a
 * running game. SetGameModeOptions and CopyFromGameModeData move a whole record out and back.
 * CopyServerOptions can also move a part, and then spares just what CompareModeRecords counts as
 * changed limits: mode, limits and dog tags. Functions that need the options of a mode find the
 * block through the record's m_eGameModeType, so that field must be right before a block is read
 * or written.
 */
#include "Game/Tovak_Game_Options.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_String.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_Mission_System.h"
#include "Network/Mireo_GameSpy_GT2.h"
#include "Weapons/Tovak_Inventory.h"

#include <algorithm>
#include <tuple>

namespace
{
// The position in this table is the index that GetGameTypeIndex and SetGameTypeIndex exchange with
// their callers. Another order would change the meaning of every index.
constexpr Tovak_Game_Mode_Type s_aeModesOfHostSettings[] = { TOVAK_GAME_MODE_DEATHMATCH, TOVAK_GAME_MODE_TEAM_DEATHMATCH,
                                                             TOVAK_GAME_MODE_ASSASSINATION, TOVAK_GAME_MODE_MANHUNT };

bool Options_IsNoMode( Tovak_Game_Mode_Type eMode )
{
    return eMode == TOVAK_GAME_MODE_INVALID || eMode == TOVAK_GAME_MODE_NONE;
}

bool Options_CheckMode( Tovak_Game_Mode_Type eMode )
{
    // The first check stops the second, so a record without a mode gives one report, not two.
    return MIREO_VERIFY( !Options_IsNoMode( eMode ), "Invalid game mode." ) &&
           MIREO_VERIFY( Tovak_IsGameMode( eMode ), "game mode not handled." );
}

// Network co-op has no entry in FindMultiplayerType, so it is reported as well and shares the
// block of the local modes.
Tovak_Multiplayer_Type Options_GetBlockIndex( const Tovak_Game_Mode_Data& xGame )
{
    const std::optional<Tovak_Multiplayer_Type> eType = Tovak_Game_Options::FindMultiplayerType( xGame.m_eGameModeType );
    MIREO_ASSERT( eType, "Unhandled game mode." );
    return eType.value_or( TOVAK_MULTIPLAYER_TYPE_LOCAL );
}

// Returns one of two existing texts and copies nothing, so the result lives only as long as the
// argument or the profile. "Fox" has 3 characters and gives way to the profile's name; without a
// profile it stays. The profile's name isn't measured.
const Mireo_UnicodeChar* Options_ChooseGameName( const Mireo_UnicodeChar* wszName, int iHostProfile )
{
    const Tovak_ProfileData* pxHost = Tovak_Game_Profile_Manager::GetProfile( iHostProfile );
    return pxHost && std::u16string_view( wszName ).size() < Tovak_Game_Options::MIN_GAME_NAME_LENGTH ? pxHost->m_wszName
                                                                                                      : wszName;
}

// With zeros behind it. The text may be the field itself.
template <size_t uSIZE>
void Options_SetText( Mireo_UnicodeChar ( &wszField )[uSIZE], const Mireo_UnicodeChar* wszText, size_t uLongest )
{
    // The detour through a cleared buffer lets the text be the field itself, and the whole field
    // is then overwritten. "Fox" written over "Foxhole" leaves none of the old letters behind its
    // end.
    Mireo_UnicodeChar wszCut[uSIZE] = {};
    WCopyToBfr( wszCut, wszText, uLongest + 1 );
    std::ranges::copy( wszCut, wszField );
}
}

void Tovak_Game_Options::SetGameModeOptions( Tovak_Game_Mode_Data& xGame ) const
{
    xGame = m_xServerOptions;
    // The bullet camera of the local modes is the first player's personal choice, so his profile
    // overrides the server options. This must follow the assignment above, which would undo it.
    // Without a profile the value from the server options stays.
    if ( const Tovak_ProfileData* pxProfile = Tovak_Game_Profile_Manager::GetProfile( m_aiProfileIndex[0] ) )
        xGame.m_axModes[TOVAK_MULTIPLAYER_TYPE_LOCAL].m_bBulletCamera = pxProfile->m_bBulletCamera;
    Tovak_Mission_System::SetCurrentMissionId( xGame.m_iMission );
    MIREO_ASSERT( !( xGame.IsInternetGame() && xGame.IsLANGame() ), "Can't be both internet and lan game" );
}

void Tovak_Game_Options::CopyFromGameModeData( const Tovak_Game_Mode_Data& xGame )
{
    // Takes the blocks of all modes, including a bullet camera setting that SetGameModeOptions
    // took from a profile.
    m_xServerOptions = xGame;
    Tovak_Mission_System::SetCurrentMissionId( xGame.m_iMission );
}

int Tovak_Game_Options::GetPlayerValue( const Tovak_Profile_Slots& aiSlots, int iPlayerNum )
{
    if ( iPlayerNum == 1 )
        return aiSlots[1];
    // Any other number is reported and treated as the first player.
    MIREO_ASSERT( iPlayerNum == 0, "Unrecognised player number!" );
    return aiSlots[0];
}

void Tovak_Game_Options::CopyServerOptions( Tovak_Game_Mode_Data& xTo, const Tovak_Game_Mode_Data& xFrom, bool bCopyAll )
{
    if ( bCopyAll )
    {
        xTo = xFrom;
        return;
    }

    // Remembered because the header that is copied next contains the mode as well.
    const Tovak_Game_Mode_Type eMode = xTo.m_eGameModeType;
    // The cast limits the assignment to the fields of the header; the blocks and role options of
    // xTo aren't touched.
    static_cast<Tovak_Game_Mode_Header&>( xTo ) = xFrom;
    // Must be back in place before GetModeOptions, which would otherwise pick the block of xFrom's
    // mode and leave the running one unchanged.
    xTo.m_eGameModeType = eMode;

    Tovak_Mode_Options& xBlock = GetModeOptions( xTo );
    // A copy, so that the limits and dog tag mode of the running game can be put into it before it
    // replaces the block. If a deathmatch is running and the host has chosen manhunt, the
    // deathmatch block takes over manhunt's options except for these two.
    Tovak_Mode_Options xNew = GetModeOptionsConst( xFrom );
    xNew.m_xLimits = xBlock.m_xLimits;
    xNew.m_eDogTagMode = xBlock.m_eDogTagMode;
    xBlock = xNew;
    // Role options make sense only between records of the same mode. CopyRoleOptions checks xTo
    // alone.
    if ( xFrom.m_eGameModeType == eMode )
        xTo.CopyRoleOptions( xFrom );
}

Tovak_Settings_Changes Tovak_Game_Options::CompareModeRecords( const Tovak_Game_Mode_Data& xCurrent,
                                                               const Tovak_Game_Mode_Data& xPrevious )
{
    const Tovak_Mode_Options& xNow = GetModeOptionsConst( xCurrent );
    const Tovak_Mode_Options& xBefore = GetModeOptionsConst( xPrevious );
    // The first result compares whole records, so a change in the block of a mode that isn't
    // played counts there but not in the second. If the modes differ, the second is true already
    // and the comparison of two unrelated blocks no longer matters.
    return { .m_bAnyChanged = xCurrent != xPrevious,
             .m_bLimitsChanged = xCurrent.m_eGameModeType != xPrevious.m_eGameModeType || xNow.m_xLimits != xBefore.m_xLimits ||
                                 xNow.m_eDogTagMode != xBefore.m_eDogTagMode };
}

Tovak_Mode_Options& Tovak_Game_Options::GetModeOptions( Tovak_Game_Mode_Data& xGame )
{
    return xGame.m_axModes[Options_GetBlockIndex( xGame )];
}

const Tovak_Mode_Options& Tovak_Game_Options::GetModeOptionsConst( const Tovak_Game_Mode_Data& xGame )
{
    return xGame.m_axModes[Options_GetBlockIndex( xGame )];
}

std::optional<Tovak_Multiplayer_Type> Tovak_Game_Options::FindMultiplayerType( Tovak_Game_Mode_Type eMode )
{
    switch ( eMode )
    {
    case TOVAK_GAME_MODE_SINGLE_PLAYER:
    case TOVAK_GAME_MODE_COOP_LOCAL: return TOVAK_MULTIPLAYER_TYPE_LOCAL;
    case TOVAK_GAME_MODE_DEATHMATCH: return TOVAK_MULTIPLAYER_TYPE_DEATHMATCH;
    case TOVAK_GAME_MODE_TEAM_DEATHMATCH: return TOVAK_MULTIPLAYER_TYPE_TEAM_DEATHMATCH;
    case TOVAK_GAME_MODE_MANHUNT: return TOVAK_MULTIPLAYER_TYPE_MANHUNT;
    case TOVAK_GAME_MODE_ASSASSINATION: return TOVAK_MULTIPLAYER_TYPE_ASSASSINATION;
    // No report here, so a caller can use the empty result as a question; Options_GetBlockIndex
    // adds the report.
    default: return std::nullopt;
    }
}

bool Tovak_Game_Options::IsGameModeNetworked( const Tovak_Game_Mode_Data& xGame )
{
    // Modes are tested as bits against a mask. The check comes first, so that an invalid value
    // answers false whatever bits it has.
    return Options_CheckMode( xGame.m_eGameModeType ) && ( xGame.m_eGameModeType & TOVAK_GAME_MODES_NETWORKED );
}

bool Tovak_Game_Options::IsGameModeCoop( const Tovak_Game_Mode_Data& xGame )
{
    return Options_CheckMode( xGame.m_eGameModeType ) && ( xGame.m_eGameModeType & TOVAK_GAME_MODES_COOP );
}

int Tovak_Game_Options::GetWeaponPickupSetting( const Tovak_Game_Mode_Data& xGame, int iItemType )
{
    const Tovak_Pickup_Class eClass = Tovak_Inventory::GetInfo( Tovak_Item_Type{ iItemType } ).m_ePickupClass;
    // Items of a pickup class follow the host's setting for that class in the block of the current
    // mode. The rest have fixed answers: the default for dog tags, the last setting for a used
    // launcher, and the same with a report for anything else.
    if ( eClass != TOVAK_PICKUP_NONE )
        return GetModeOptionsConst( xGame ).m_aiPickupSettings[eClass];
    if ( iItemType == TOVAK_ITEM_DOGTAG )
        return TOVAK_PICKUP_SETTING_DEFAULT;
    MIREO_ASSERT( iItemType == TOVAK_ITEM_USED_LAUNCHER, "Unhandled weapon type." );
    return TOVAK_PICKUP_SETTING_LAST;
}

int Tovak_Game_Options::GetGameTypeIndex( const Tovak_Game_Mode_Data& xGame )
{
    const Tovak_Game_Mode_Type eMode = xGame.m_eGameModeType;
    MIREO_ASSERT( Tovak_IsGameMode( eMode ) || Options_IsNoMode( eMode ), "Game mode not handled" );
    const auto peFound = std::ranges::find( s_aeModesOfHostSettings, eMode );
    // Manhunt gives 3. A mode that isn't in the table, such as single player, gives 0 like
    // deathmatch, so passing the result to SetGameTypeIndex would turn it into a deathmatch.
    return peFound == std::end( s_aeModesOfHostSettings ) ? 0 : static_cast<int>( peFound - s_aeModesOfHostSettings );
}

void Tovak_Game_Options::SetGameTypeIndex( Tovak_Game_Mode_Data& xGame, int iIndex )
{
    const bool bKnown = MIREO_VERIFY( iIndex >= 0 && iIndex < std::ssize( s_aeModesOfHostSettings ), "Unhandled game type" );
    // An index out of range is reported and becomes deathmatch. Only the mode changes; the player
    // count and the blocks stay.
    xGame.m_eGameModeType = s_aeModesOfHostSettings[bKnown ? iIndex : 0];
}

void Tovak_Game_Options::SetGameName( Tovak_Game_Mode_Data& xGame, const Mireo_UnicodeChar* wszName, int iHostProfile )
{
    // The substitute goes through the same cut, so a long profile name is shortened to 19
    // characters too.
    Options_SetText( xGame.m_wszGameName, Options_ChooseGameName( wszName, iHostProfile ), xGame.MAX_GAME_NAME_LENGTH );
}

void Tovak_Game_Options::GetGameName( const Tovak_Game_Mode_Data& xGame, std::span<Mireo_UnicodeChar> awcName, int iHostProfile )
{
    // The choice is made again on reading, since a record may hold a short name that never went
    // through SetGameName; a new one holds none at all.
    Mireo_String::Copy( awcName, Options_ChooseGameName( xGame.m_wszGameName, iHostProfile ) );
}

void Tovak_Game_Options::SetPassword( Tovak_Game_Mode_Data& xGame, const Mireo_UnicodeChar* wszPassword, bool bNeeded )
{
    Options_SetText( xGame.m_wszPassword, wszPassword, xGame.MAX_PASSWORD_LENGTH );
    // The text is kept in the record even when no password is needed; only this flag tells the
    // difference.
    xGame.m_bPasswordNeeded = bNeeded;

    char szPassword[Tovak_Game_Mode_Data::MAX_PASSWORD_LENGTH + 1] = {};
    // Made from the field and not from the argument, so that the record and the transport start
    // from the same shortened text. It must therefore follow Options_SetText.
    if ( bNeeded )
        Mireo_String::Format( szPassword, "%S", xGame.m_wszPassword );
    Mireo_GameSpy_GT2::SetPassword( szPassword );
}

void Tovak_Game_Options::GetPassword( const Tovak_Game_Mode_Data& xGame, std::span<Mireo_UnicodeChar> awcPassword )
{
    Mireo_String::Copy( awcPassword, xGame.m_wszPassword );
}

bool Tovak_Game_Options::operator==( const Tovak_Game_Options& xOther ) const
{
    // Ties references, so nothing is copied, and one list serves both sides. A new field takes no
    // part in the comparison until it is added here.
    const auto Compared = []( const Tovak_Game_Options& x ) {
        return std::tie( x.m_xServerOptions, x.m_bJoinRequested, x.m_aiProfileIndex, x.m_bProfileChosen, x.m_bChoosingToPlay,
                         x.m_xProfile, x.m_iChosenPlayer, x.m_iSaveLoadPurpose, x.m_iGroupRoom, x.m_iCurrentServer,
                         x.m_iOnlineRequest, x.m_bViewingOnlineScores );
    };
    return Compared( *this ) == Compared( xOther );
}
