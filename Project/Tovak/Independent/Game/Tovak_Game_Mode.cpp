/*
 * Holds the settings of the game in play and answers the questions of rule that depend on them:
 * teams, opponents, items, limits, cheats and aim help. A current and a previous record are kept,
 * and comparing them shows what has changed since the last store. After Initialise, one of the
 * setters must run before the checked getters are used, or they report a failed check. The mode is
 * turned into a multiplayer type, which picks the row of the team table. Cheats and aim help come
 * from the local player's profile instead, and a networked game has neither.
 */
#include "Game/Tovak_Game_Mode.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Id.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_Mission_System.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Network/Mireo_MsgID.h"
#include "Weapons/Tovak_Item_Type.h"

#include <algorithm>

namespace
{
// clang-format off
constexpr bool s_aabModeTeams[TOVAK_NUMBER_OF_MULTIPLAYER_TYPES][TOVAK_NUMBER_OF_TEAMS] =
{   // neutral  player  German  Russian
    {  true,    true,   true,   true  }, // local
    {  false,   true,   false,  false }, // deathmatch
    {  false,   false,  true,   true  }, // team deathmatch
    {  false,   false,  true,   true  }, // manhunt
    {  false,   false,  true,   true  }, // assassination
};
// clang-format on

// Hunters and bodyguards fight at close range, the hunted and the assassins from afar.
constexpr int s_aiItemsDeniedToFirstRole[] = { TOVAK_ITEM_AMMO_RIFLE,  TOVAK_ITEM_TNT,          TOVAK_ITEM_SPRINGFIELD,
                                               TOVAK_ITEM_NAGAN_SCOPE, TOVAK_ITEM_MAUSER_SCOPE, TOVAK_ITEM_NAGAN,
                                               TOVAK_ITEM_MAUSER };
// Read by IsInteractionAllowed for the team in m_iSecondRoleTeam. An item in neither list is open
// to both roles.
constexpr int s_aiItemsDeniedToSecondRole[] = { TOVAK_ITEM_AMMO_DRUM, TOVAK_ITEM_AMMO_MP40, TOVAK_ITEM_AMMO_BELT,
                                                TOVAK_ITEM_AMMO_DP28, TOVAK_ITEM_MACHGUN,   TOVAK_ITEM_MP40,
                                                TOVAK_ITEM_MG42,      TOVAK_ITEM_DP28,      TOVAK_ITEM_ROCKET_LAUNCHER };

constexpr int s_aiMissionsWithAimHelp[] = { 2, 4, 6 }; // the first three of the full campaign; a game folder may lack some

bool s_bInitialised = false;
// Kept apart from the record, which starts as single player and so looks valid before anyone has
// chosen a mode.
bool s_bGameModeSet = false;
Tovak_Game_Mode_Data s_xCurrentSettings( TOVAK_GAME_MODE_SINGLE_PLAYER );
Tovak_Game_Mode_Data s_xPreviousSettings;

bool Mode_CheckSet()
{
    return MIREO_VERIFY( s_bGameModeSet, "Game Mode Not Set!!!" );
}

// The check only reports. The current record is returned even when no mode is set, so callers get
// a usable reference.
const Tovak_Game_Mode_Data& Mode_GetChecked()
{
    Mode_CheckSet();
    return s_xCurrentSettings;
}

const Tovak_Mode_Options& Mode_GetCheckedBlock()
{
    return Tovak_Game_Options::GetModeOptionsConst( Mode_GetChecked() );
}

Tovak_Multiplayer_Type Mode_GetType()
{
    return Tovak_Game_Mode::GetMultiplayerTypeIndex( Tovak_Game_Mode::GetGameModeType() );
}

bool Mode_Contains( std::span<const int> aiValues, int iValue )
{
    return std::ranges::find( aiValues, iValue ) != aiValues.end();
}

// The profile whose cheats count.
const Tovak_ProfileData* Mode_GetLocalGamesProfile()
{
    // Null in a networked game, which is how name cheats are switched off there; Mode_GetCheats
    // then yields 0.
    return Tovak_Game_Mode::IsGameNetworked() ? nullptr : Tovak_Game_Mode::GetPlayerProfile( 0 );
}

uint32_t Mode_GetCheats()
{
    const Tovak_ProfileData* pxProfile = Mode_GetLocalGamesProfile();
    return pxProfile ? pxProfile->m_uNameCheats : 0;
}
}

void Tovak_Game_Mode::Initialise()
{
    MIREO_ASSERT( !s_bInitialised, "Tried to initialise game mode twice" );
    s_bInitialised = true;
    s_bGameModeSet = false;
}

void Tovak_Game_Mode::Shutdown()
{
    s_bInitialised = false;
    s_bGameModeSet = false;
}

// Goes through Shutdown first, since Initialise asserts when it is called twice. Both records keep
// their contents; the mode merely counts as not set.
void Tovak_Game_Mode::Reset()
{
    Shutdown();
    Initialise();
}

// Changes the type alone: the other options stay as they were, and the previous record is not
// updated.
void Tovak_Game_Mode::SetGameModeType( Tovak_Game_Mode_Type eMode )
{
    s_xCurrentSettings.m_eGameModeType = eMode;
    s_bGameModeSet = true;
}

// Stores the previous record as well, so GetSettingsChanges compares two equal records afterwards.
// ReplaceGameModeData leaves it alone, so there the new settings show up as changes.
void Tovak_Game_Mode::SetGameModeData( const Tovak_Game_Mode_Data& xData )
{
    ReplaceGameModeData( xData );
    StorePreviousSettings();
}

void Tovak_Game_Mode::ReplaceGameModeData( const Tovak_Game_Mode_Data& xData )
{
    s_xCurrentSettings = xData;
    s_bGameModeSet = true;
}

void Tovak_Game_Mode::ApplyServerSettings( const Tovak_Game_Mode_Data& xSent )
{
    // Assigning through the header base copies only the header fields. A plain assignment would
    // also overwrite the local options of the modes that are not being played.
    static_cast<Tovak_Game_Mode_Header&>( s_xCurrentSettings ) = xSent;
    const std::optional<Tovak_Multiplayer_Type> eType = Tovak_Game_Options::FindMultiplayerType( xSent.m_eGameModeType );
    // For an unknown mode the header is still taken over, but no mode block or role options are.
    if ( MIREO_VERIFY( eType, "Unhandled game mode." ) )
    {
        s_xCurrentSettings.m_axModes[*eType] = xSent.m_axModes[*eType];
        s_xCurrentSettings.CopyRoleOptions( xSent );
    }
    StorePreviousSettings();
    s_bGameModeSet = true;
}

bool Tovak_Game_Mode::IsGameModeSet()
{
    return s_bGameModeSet;
}

void Tovak_Game_Mode::StorePreviousSettings()
{
    s_xPreviousSettings = s_xCurrentSettings;
}

Tovak_Game_Mode_Data& Tovak_Game_Mode::GetPreviousSettings()
{
    return s_xPreviousSettings;
}

Tovak_Settings_Changes Tovak_Game_Mode::GetSettingsChanges()
{
    return Tovak_Game_Options::CompareModeRecords( s_xCurrentSettings, s_xPreviousSettings );
}

// Callers may write through this reference. Such edits take effect at once and count as changes
// until StorePreviousSettings runs.
Tovak_Game_Mode_Data& Tovak_Game_Mode::GetGameOptions()
{
    return s_xCurrentSettings;
}

// Does not check that a mode is set, unlike Mode_GetCheckedBlock.
const Tovak_Mode_Options& Tovak_Game_Mode::GetModeOptions()
{
    return Tovak_Game_Options::GetModeOptionsConst( s_xCurrentSettings );
}

Tovak_Game_Mode_Type Tovak_Game_Mode::GetGameModeType()
{
    return Mode_GetChecked().m_eGameModeType;
}

Tovak_Multiplayer_Type Tovak_Game_Mode::GetMultiplayerTypeIndex( Tovak_Game_Mode_Type eMode )
{
    const std::optional<Tovak_Multiplayer_Type> eType = Tovak_Game_Options::FindMultiplayerType( eMode );
    MIREO_ASSERT( eType, "multiplayer Game type not recognised." );
    // An unknown mode is treated as local, so the result can be used as an index into the team
    // table.
    return eType.value_or( TOVAK_MULTIPLAYER_TYPE_LOCAL );
}

bool Tovak_Game_Mode::IsGameNetworked()
{
    return Tovak_Game_Options::IsGameModeNetworked( Mode_GetChecked() );
}

bool Tovak_Game_Mode::IsGameCoop()
{
    return Tovak_Game_Options::IsGameModeCoop( Mode_GetChecked() );
}

bool Tovak_Game_Mode::IsTeamDeathmatch()
{
    return Mode_GetType() == TOVAK_MULTIPLAYER_TYPE_TEAM_DEATHMATCH;
}

bool Tovak_Game_Mode::IsObjectiveMode()
{
    return GetModeOptions().m_xLimits.m_uRoleTurns != 0;
}

int Tovak_Game_Mode::GetMaxPlayers()
{
    return Mode_GetChecked().m_iMaxPlayers;
}

// Manhunt and assassination share the plain scoreboard with deathmatch; a local game gets the
// in-game menu. PauseByType opens the result for the mode menu.
int Tovak_Game_Mode::GetScoreboardMenuId()
{
    switch ( Mode_GetType() )
    {
    case TOVAK_MULTIPLAYER_TYPE_LOCAL: return TOVAK_MENU_INGAME;
    case TOVAK_MULTIPLAYER_TYPE_TEAM_DEATHMATCH: return TOVAK_MENU_MP_TEAM_SCOREBOARD;
    default: return TOVAK_MENU_MP_SCOREBOARD;
    }
}

// The only getter here that turns a missing mode into null, so callers must test the pointer.
const Tovak_Difficulty_Options* Tovak_Game_Mode::GetDifficultyOptions()
{
    return Mode_CheckSet() ? &s_xCurrentSettings.GetDifficultyOptions() : nullptr;
}

int Tovak_Game_Mode::GetRoundTimeLimit()
{
    return Mode_GetCheckedBlock().m_xLimits.m_uTimeLimit;
}

int Tovak_Game_Mode::GetFragLimit()
{
    return Mode_GetCheckedBlock().m_xLimits.m_uFragLimit;
}

uint32_t Tovak_Game_Mode::GetHudOption()
{
    return Mode_GetCheckedBlock().m_xRules.m_uHudFlags;
}

// The number returned is the spawn protection time of the mode's options.
float Tovak_Game_Mode::GetHudOptionFloat()
{
    return Mode_GetCheckedBlock().m_fSpawnProtectionTime;
}

Tovak_Dog_Tag_Mode Tovak_Game_Mode::GetDogTagMode()
{
    return Mode_GetCheckedBlock().m_eDogTagMode;
}

float Tovak_Game_Mode::GetRespawnTime()
{
    return GetModeOptions().m_fRespawnTime;
}

int Tovak_Game_Mode::GetNumberOfTeams()
{
    // Relies on the order of the types: local and deathmatch come before team deathmatch and give
    // 1, the rest give 2.
    return Mode_GetType() >= TOVAK_MULTIPLAYER_TYPE_TEAM_DEATHMATCH ? 2 : 1;
}

bool Tovak_Game_Mode::IsTeamAllowed( int iTeam )
{
    // The range test has to come first, as the team is then used as an index.
    return MIREO_VERIFY( iTeam >= 0 && iTeam < TOVAK_NUMBER_OF_TEAMS, "team not recognised." ) &&
           s_aabModeTeams[Mode_GetType()][iTeam];
}

// In a networked team game the player team counts as German. A team the mode does not allow
// becomes neutral: German in deathmatch, for example.
int Tovak_Game_Mode::GetEffectiveTeam( int iTeam )
{
    if ( iTeam == TOVAK_TEAM_PLAYER && IsGameNetworked() && IsTeamGame() )
        iTeam = TOVAK_TEAM_GERMAN;
    return IsTeamAllowed( iTeam ) ? iTeam : TOVAK_TEAM_NEUTRAL;
}

bool Tovak_Game_Mode::AreOpponents( int iTeamA, int iTeamB )
{
    iTeamA = GetEffectiveTeam( iTeamA );
    iTeamB = GetEffectiveTeam( iTeamB );
    // Deathmatch needs its own case: there both sides come out as the player team or neutral, and
    // comparing them would make no one an opponent. Elsewhere neutral opposes nobody.
    return GetGameModeType() == TOVAK_GAME_MODE_DEATHMATCH ||
           ( iTeamA != iTeamB && iTeamA != TOVAK_TEAM_NEUTRAL && iTeamB != TOVAK_TEAM_NEUTRAL );
}

bool Tovak_Game_Mode::IsInteractionAllowed( int iTeam, int iItemType, int iOwnersTeam )
{
    iTeam = GetEffectiveTeam( iTeam );
    // A team that is not allowed has just become neutral, which the table refuses in every
    // networked mode but accepts in a local game.
    if ( iItemType == TOVAK_ITEM_NULL || ( !IsTeamAllowed( iTeam ) && IsGameNetworked() ) )
        return false;
    if ( !IsTeamGame() )
        return true;
    // Comes before the team deathmatch answer, which would otherwise let players take the tags of
    // their own side.
    if ( iItemType == TOVAK_ITEM_DOGTAG )
        return AreOpponents( iTeam, iOwnersTeam );
    if ( IsTeamDeathmatch() )
        return true;

    const Tovak_Manhunt_Options& xRoles = s_xCurrentSettings.m_xManhunt; // in assassination too
    if ( iTeam == xRoles.m_iFirstRoleTeam )
        return !Mode_Contains( s_aiItemsDeniedToFirstRole, iItemType );
    // A team that has neither role may use everything.
    return iTeam != xRoles.m_iSecondRoleTeam || !Mode_Contains( s_aiItemsDeniedToSecondRole, iItemType );
}

// A local game knows only 0 or 1, and without a profile it is 1. A networked game uses the scale
// from its mode's options.
float Tovak_Game_Mode::GetDamageScale()
{
    if ( IsGameNetworked() )
        return GetModeOptions().m_fFriendlyFireScale;
    const Tovak_ProfileData* pxProfile = GetPlayerProfile( 0 );
    return pxProfile && !pxProfile->m_bFriendlyFire ? 0.0f : 1.0f;
}

// Null until the client has its profile slots, so callers have to test the result.
Tovak_ProfileData* Tovak_Game_Mode::GetPlayerProfile( int iLocalPlayer )
{
    const std::optional<Tovak_Profile_Slots>& aiSlots = Tovak_Game_Client::s_aiProfileSlots;
    return aiSlots ? Tovak_Game_Profile_Manager::GetProfile( Tovak_Game_Options::GetPlayerValue( *aiSlots, iLocalPlayer ) )
                   : nullptr;
}

bool Tovak_Game_Mode::IsCheatFlag1Active()
{
    return Mode_GetCheats() & TOVAK_NAME_CHEAT_EXPLODING_SHOTS;
}

bool Tovak_Game_Mode::IsCheatFlag2Active()
{
    return Mode_GetCheats() & TOVAK_NAME_CHEAT_SILENT_WEAPONS;
}

bool Tovak_Game_Mode::IsCheatFlag4Active()
{
    return Mode_GetCheats() & TOVAK_NAME_CHEAT_EXPLODING_RATS;
}

bool Tovak_Game_Mode::IsCheatFlag8Active()
{
    return Mode_GetCheats() & TOVAK_NAME_CHEAT_ALL_MISSIONS;
}

bool Tovak_Game_Mode::AreCheatsActive()
{
    return Mode_GetCheats() != 0;
}

bool Tovak_Game_Mode::IsDifficultyBonusBlocked()
{
    const Tovak_ProfileData* pxProfile = Mode_GetLocalGamesProfile();
    // Either is enough, so switching the cheats off does not lift the block while
    // m_bCheatsInMission is set.
    return ( pxProfile && pxProfile->m_bCheatsInMission ) || AreCheatsActive();
}

bool Tovak_Game_Mode::IsAutoTargetingAllowed( uint32_t uPlayerGuid )
{
    if ( IsGameNetworked() )
        return false;
    // Any guid other than the first player's is taken as the second local player.
    const Tovak_ProfileData* pxProfile = GetPlayerProfile( uPlayerGuid == MIREO_GUID_PLAYER_START ? 0 : 1 );
    if ( pxProfile && !pxProfile->m_bAimHelp )
        return false;
    const Tovak_Difficulty_Options* pxDifficulty = GetDifficultyOptions();
    // Needs player level 0 and a listed mission: with level 0, mission 4 allows it and mission 5
    // does not. A missing profile does not forbid it, but missing difficulty options do.
    return pxDifficulty && pxDifficulty->m_iPlayerLevel == 0 &&
           Mode_Contains( s_aiMissionsWithAimHelp, Tovak_Mission_System::GetCurrentMission() );
}
