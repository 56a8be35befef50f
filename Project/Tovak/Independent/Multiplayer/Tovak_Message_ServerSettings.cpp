/*
 * Describes, field by field, the record that tells a client the settings of the running game. The
 * same functions serve reading and writing through the cursor, so the order of the calls is the
 * layout of the record and both sides must agree on it. The header goes first, since its game mode
 * decides which options follow. Values out of range fail the cursor, which the caller can then
 * see. The options fill a block of fixed size whatever the mode.
 */
#include "Multiplayer/Tovak_Message_ServerSettings.h"

#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Mission_System.h"
#include "Game/Tovak_Record_Parts.h"

namespace
{
// Every mode's options are filled up to this size. It must grow with the longest of them, because
// the rest to skip is an unsigned difference and would wrap to a huge number if the options were
// longer.
constexpr size_t SETTINGS_OPTIONS_SIZE = 336; // those of assassination, the longest

bool Settings_IsMissionOrNull( int eMission )
{
    return eMission == TOVAK_MISSION_NULL || Tovak_Mission_System::IsMission( eMission );
}

// The current index may equal the count: with 3 missions, 0 to 3 pass, and an empty rotation
// passes with 0. The count is tested first, so that GetMissions is only called once it is known to
// be within MAX_MISSIONS. The missions themselves are checked only when reading.
void Settings_RotationFields( Mireo_RecordCursor& xRecord, Tovak_Mission_Rotation& xRotation )
{
    xRecord.Field( xRotation.m_iCount, xRotation.m_iCurrent, xRotation.m_aiMissions );
    if ( xRotation.m_iCount < 0 || xRotation.m_iCount > Tovak_Mission_Rotation::MAX_MISSIONS || xRotation.m_iCurrent < 0 ||
         xRotation.m_iCurrent > xRotation.m_iCount ||
         ( xRecord.IsReading() && !std::ranges::all_of( xRotation.GetMissions(), Tovak_Mission_System::IsMission ) ) )
        xRecord.Fail();
}

// The skipped bytes keep the later fields at their places, so a field added or removed here must
// be matched by its skip.
void Settings_HeaderFields( Mireo_RecordCursor& xRecord, Tovak_Game_Mode_Header& xHeader )
{
    xRecord.FixedText( xHeader.m_wszGameName );
    xRecord.ByteFlag( xHeader.m_bPasswordNeeded );
    xRecord.Skip( 1 );
    xRecord.Skip( sizeof( xHeader.m_wszPassword ) ); // it stays with the host
    xRecord.ByteFlag( xHeader.m_bHostSwitch );
    xRecord.Skip( 3 );
    xRecord.Field( xHeader.m_iMaxPlayers, xHeader.m_iGamesPerMap );
    Settings_RotationFields( xRecord, xHeader.m_xRotation );
    xRecord.Field( xHeader.m_iMission );
    xRecord.ByteFlag( xHeader.m_bReserved );
    xRecord.ByteFlag( xHeader.m_bInternetGame );
    xRecord.ByteFlag( xHeader.m_bLANGame );
    xRecord.Skip( 1 );
    xRecord.Field( xHeader.m_eGameModeType );

    // Unlike the rotation's missions, these are checked when writing too. A null mission is
    // allowed, but the mode must be a real one, because the options after the header are chosen by
    // it.
    if ( !Tovak_IsGameMode( xHeader.m_eGameModeType ) || !Settings_IsMissionOrNull( xHeader.m_iMission ) ||
         xHeader.m_iMaxPlayers < 1 || xHeader.m_iMaxPlayers > Tovak_Game_Mode_Header::MAX_PLAYERS )
        xRecord.Fail();
}

void Settings_DifficultyFields( Mireo_RecordCursor& xRecord, Tovak_Difficulty_Options& xDifficulty )
{
    Tovak_BoundedField( xRecord, xDifficulty.m_iPlayerLevel, 0, TOVAK_DIFFICULTY_CUSTOM );
    Tovak_BoundedField( xRecord, xDifficulty.m_iAILevel, 0, Tovak_Difficulty_Options::MAX_LEVEL );
    // The order of this list is the order in the record, whatever the order of the members in the
    // struct.
    for ( bool* const pbFlag :
          { &xDifficulty.m_bWideBlast, &xDifficulty.m_bSpare, &xDifficulty.m_bBulletDrop, &xDifficulty.m_bWind,
            &xDifficulty.m_bScopeSway, &xDifficulty.m_bHeartRate, &xDifficulty.m_bQuickWeaponChange } )
        xRecord.ByteFlag( *pbFlag );
    xRecord.Skip( 1 );
    xRecord.Field( xDifficulty.m_iBreathSeconds );
}

// The marker modes of all rows come before the distances of all rows, so the two loops can't be
// merged. With two rows the record holds four modes, then four distances, each time team mate
// before opponent.
void Settings_RulesFields( Mireo_RecordCursor& xRecord, Tovak_Game_Mode_Rules& xRules )
{
    Tovak_Player_Marker_Rules& xMarkers = xRules.m_xMarkers;
    xRecord.Field( xRules.m_iMenuValue );
    for ( Tovak_Player_Marker_Rules::Row& xRow : xMarkers.m_axRows )
    {
        Tovak_BoundedField( xRecord, xRow.m_xTeamMate.m_eMode, TOVAK_MARKER_NEVER, TOVAK_MARKER_THROUGH_WALLS );
        Tovak_BoundedField( xRecord, xRow.m_xOpponent.m_eMode, TOVAK_MARKER_NEVER, TOVAK_MARKER_THROUGH_WALLS );
    }
    for ( Tovak_Player_Marker_Rules::Row& xRow : xMarkers.m_axRows )
        xRecord.Field( xRow.m_xTeamMate.m_fDistance, xRow.m_xOpponent.m_fDistance );
    xRecord.ByteFlag( xMarkers.m_bFadeTeamMates );
    xRecord.ByteFlag( xMarkers.m_bFadeOpponents );
    xRecord.Skip( 2 );
    xRecord.Field( xRules.m_uHudFlags );
}

// Two more flags of these rules, m_bMarkerUpgrade and m_bHitReactions, are not here:
// Settings_ModeFields passes them after the hit indicator setting.
void Settings_CustomRulesFields( Mireo_RecordCursor& xRecord, Tovak_Custom_Rules& xRules )
{
    xRecord.ByteFlag( xRules.m_bEnabled );
    xRecord.Skip( 3 );
    // The spare values lie between the used ones and are passed along to keep the places of those
    // behind them.
    xRecord.Field( xRules.m_fRifleDamage, xRules.m_fAutomaticDamage, xRules.m_fPistolDamage, xRules.m_fOtherDamage,
                   xRules.m_fLookResponse, xRules.m_iFireRule, xRules.m_afSpare[0], xRules.m_fLookPenalty, xRules.m_afSpare[1],
                   xRules.m_fMovementPenalty );
}

void Settings_LimitsFields( Mireo_RecordCursor& xRecord, Tovak_Mode_Limits& xLimits )
{
    xRecord.Field( xLimits.m_uTimeLimit, xLimits.m_uFragLimit, xLimits.m_uRoleTurns, xLimits.m_uLives );
    xRecord.Flag( xLimits.m_bSuddenDeath );
}

// The options that all modes share. They come first in the options block, and manhunt and
// assassination add their own behind them.
void Settings_ModeFields( Mireo_RecordCursor& xRecord, Tovak_Mode_Options& xMode )
{
    Tovak_BoundedField( xRecord, xMode.m_iDifficulty, 0, TOVAK_DIFFICULTY_CUSTOM );
    Settings_DifficultyFields( xRecord, xMode.m_xDifficultyOptions );
    xRecord.Field( xMode.m_fSpawnProtectionTime );
    xRecord.ByteFlag( xMode.m_bBulletCamera );
    xRecord.Skip( 3 );
    Settings_RulesFields( xRecord, xMode.m_xRules );
    for ( int32_t& iSetting : xMode.m_aiPickupSettings )
        Tovak_BoundedField( xRecord, iSetting, 0, TOVAK_PICKUP_SETTING_LAST );
    xRecord.ByteFlag( xMode.m_bCustomWeapons );
    xRecord.Skip( 3 );

    Settings_CustomRulesFields( xRecord, xMode.m_xCustomRules );
    // This setting belongs to the mode, but its place is between the two parts of the custom
    // rules.
    xRecord.Field( xMode.m_iHitsBetweenIndicators );
    xRecord.ByteFlag( xMode.m_xCustomRules.m_bMarkerUpgrade );
    xRecord.ByteFlag( xMode.m_xCustomRules.m_bHitReactions );
    xRecord.ByteFlag( xMode.m_bExtraKit );
    xRecord.Skip( 1 );

    Settings_LimitsFields( xRecord, xMode.m_xLimits );
    Tovak_BoundedField( xRecord, xMode.m_eDogTagMode, TOVAK_DOG_TAGS_OFF, TOVAK_DOG_TAGS_ONLY );
    xRecord.Field( xMode.m_fRespawnTime, xMode.m_fFriendlyFireScale, xMode.m_fRoleShare, xMode.m_iGrenades, xMode.m_iKillPoints,
                   xMode.m_iDogTagPoints );
    xRecord.ByteFlag( xMode.m_bEscapeAfterKill );
    xRecord.ByteFlag( xMode.m_bUnlimitedLives );
    xRecord.Skip( 2 );
}

// Takes the two teams by reference, because manhunt and assassination keep them in different
// structs but begin their own options with them alike.
void Settings_RoleTeamFields( Mireo_RecordCursor& xRecord, int32_t& iFirstRoleTeam, int32_t& iSecondRoleTeam )
{
    for ( int32_t* const piTeam : { &iFirstRoleTeam, &iSecondRoleTeam } )
        Tovak_BoundedField( xRecord, *piTeam, TOVAK_TEAM_GERMAN, TOVAK_TEAM_RUSSIAN );
}

void Settings_AssassinationFields( Mireo_RecordCursor& xRecord, Tovak_Assassination_Options& xOptions )
{
    Settings_RoleTeamFields( xRecord, xOptions.m_iFirstRoleTeam, xOptions.m_iSecondRoleTeam );
    xRecord.Field( xOptions.m_fOutsideZoneInterval, xOptions.m_fInsideZoneInterval, xOptions.m_afSpare );
    xRecord.Field( xOptions.m_iOutsideZonePoints, xOptions.m_iInsideZonePoints, xOptions.m_iAssassinKilledPoints,
                   xOptions.m_iAssassinKilledShare, xOptions.m_iAssassinTagPoints, xOptions.m_iAssassinTagShare,
                   xOptions.m_iSurvivingTargetPoints, xOptions.m_iBodyguardKilledPoints, xOptions.m_iBodyguardTagPoints,
                   xOptions.m_iTargetTagPoints, xOptions.m_iTargetTagShare, xOptions.m_iEscapePoints,
                   xOptions.m_iTargetKilledPoints, xOptions.m_iTargetKilledShare, xOptions.m_iAssassinGrenades );
}
}

// A failure in the header ends the work at once, since the mode read there may be no valid one and
// picks everything that follows.
void Tovak_Message_ServerSettings::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xState );
    xRecord.Skip( 2 );
    Settings_HeaderFields( xRecord, m_xMode );
    if ( xRecord.HasFailed() )
        return;

    // Taken after the header, so that only the options count towards the fixed size.
    const uint32_t uOptionsStart = xRecord.GetPosition();
    const std::optional<Tovak_Multiplayer_Type> eType = Tovak_Game_Options::FindMultiplayerType( m_xMode.m_eGameModeType );
    // A game mode without a multiplayer type of its own uses the options of the local type.
    Settings_ModeFields( xRecord, m_xMode.m_axModes[eType.value_or( TOVAK_MULTIPLAYER_TYPE_LOCAL )] );
    if ( m_xMode.m_eGameModeType == TOVAK_GAME_MODE_MANHUNT )
    {
        Settings_RoleTeamFields( xRecord, m_xMode.m_xManhunt.m_iFirstRoleTeam, m_xMode.m_xManhunt.m_iSecondRoleTeam );
        xRecord.Field( m_xMode.m_xManhunt.m_afSpare );
    }
    else if ( m_xMode.m_eGameModeType == TOVAK_GAME_MODE_ASSASSINATION )
    {
        Settings_AssassinationFields( xRecord, m_xMode.m_xAssassination );
    }
    // If the options took 300 bytes, 36 are skipped, so the record ends at the same place in every
    // mode. After a failure the position is no longer used.
    if ( !xRecord.HasFailed() )
        xRecord.Skip( SETTINGS_OPTIONS_SIZE - ( xRecord.GetPosition() - uOptionsStart ) );
}
