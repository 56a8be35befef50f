/*
 * Checks what game options hold at the start of each mode, how they are stored in records, and how
 * they are edited, compared and shown as text. Many tests build a Tovak_Game_Mode_Data by hand,
 * pass it to the static functions of Tovak_Game_Options and compare the outcome, or the report
 * left behind, with fixed values. The record tests share one edited game: its bytes are pinned at
 * fixed offsets, then spoiled word by word and at random. Tests of the game in play go through the
 * global state of Tovak_Game_Mode instead, so they set a mode before asking it anything.
 */
#include "Game/Test_Records.h"
#include "Game/Tovak_Game_Options.h"
#include "Weapons/Tovak_Item_Type.h"

using testing::ElementsAre;

namespace
{
// Supplies one sample game and the way from it to bytes and back. The helpers are static and keep
// nothing between calls, so a test may spoil the bytes of one MakeEdited game and start again from
// a fresh, equal one.
class Options : public Test_Records
{
protected:
    // Differs from a fresh record in all that the full form carries.
    static Tovak_Game_Mode_Data MakeEdited()
    {
        Tovak_Game_Mode_Data xGame;
        // Has to come before GetModeOptions below, which picks the options block by the game's
        // mode.
        xGame.m_eGameModeType = TOVAK_GAME_MODE_COOP_LOCAL;
        xGame.m_iMission = 13;
        Tovak_Game_Options::SetGameName( xGame, u"Harbour", TOVAK_PROFILE_NONE );
        // Two maps with index 1 as the current one, so mission 40 is up.
        xGame.m_xRotation = { 2, 1, { 39, 40 } };

        Tovak_Mode_Options& xMode = Tovak_Game_Options::GetModeOptions( xGame );
        xMode.m_iDifficulty = TOVAK_DIFFICULTY_CUSTOM;
        xMode.m_xDifficultyOptions.ApplyPreset( 1 );
        // Set after ApplyPreset, which puts both levels at 1 and would overwrite the 3.
        xMode.m_xDifficultyOptions.m_iAILevel = 3;
        xMode.m_eDogTagMode = TOVAK_DOG_TAGS_ONLY;
        // The digits differ from those of the frag limit, so that the packed word 0x561234 in the
        // layout test shows which limit lies in which bits.
        xMode.m_xLimits.m_uTimeLimit = 0x1234;
        xMode.m_xLimits.m_uFragLimit = 0x56;
        xMode.m_xRules.Initialise( TOVAK_SIDES_EVERYBODY );
        return xGame;
    }

    static Test_Bytes Write( const Tovak_Game_Mode_Data& xGame )
    {
        return Test_Write( [&]( Mireo_RecordCursor& xRecord ) { Tovak_Game_Options::WriteModeRecord( xRecord, xGame ); } );
    }

    // Returns false for a refused record, and xGame must then be as it was before the call.
    static bool Read( std::span<const uint8_t> aucBytes, Tovak_Game_Mode_Data& xGame )
    {
        Mireo_RecordCursor xRecord = Mireo_RecordCursor::Reader( aucBytes );
        return Tovak_Game_Options::ReadModeRecord( xRecord, xGame );
    }
};
}

TEST_F( Options, EachModeStartsWithItsOwnBlock )
{
    // The two sets of Hud flags are 0xA7C and 0xC7C. They differ only in 0x600, which lies inside
    // the 0x700 field that SetFlagBits8To10 writes.
    const struct
    {
        Tovak_Game_Mode_Type m_eMode;
        int m_iPlayers, m_iSeconds, m_iFrags;
        uint32_t m_uHudFlags;
        float m_fRespawnTime;
    } axCases[] = {
        { TOVAK_GAME_MODE_SINGLE_PLAYER, 1, 5, 5, 2684, 0 }, { TOVAK_GAME_MODE_COOP_LOCAL, 2, 5, 5, 2684, 0 },
        { TOVAK_GAME_MODE_DEATHMATCH, 8, 900, 50, 3196, 0 }, { TOVAK_GAME_MODE_TEAM_DEATHMATCH, 8, 900, 100, 3196, 10 },
        { TOVAK_GAME_MODE_MANHUNT, 8, 300, 0, 3196, 10 },    { TOVAK_GAME_MODE_ASSASSINATION, 8, 300, 0, 3196, 45 },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( xCase.m_eMode );
        SetMode( xCase.m_eMode );
        EXPECT_EQ( Tovak_Game_Mode::GetMaxPlayers(), xCase.m_iPlayers );
        EXPECT_EQ( Tovak_Game_Mode::GetRoundTimeLimit(), xCase.m_iSeconds );
        EXPECT_EQ( Tovak_Game_Mode::GetFragLimit(), xCase.m_iFrags );
        EXPECT_EQ( Tovak_Game_Mode::GetHudOption(), xCase.m_uHudFlags );
        EXPECT_EQ( Tovak_Game_Mode::GetRespawnTime(), xCase.m_fRespawnTime );
    }

    // This mode has no case of its own in GetModeOptions, which falls back on the local block and
    // reports it, so callers still get a usable reference.
    Tovak_Game_Mode_Data xGame( TOVAK_GAME_MODE_COOP_NETWORK );
    EXPECT_EQ( &Tovak_Game_Options::GetModeOptions( xGame ), &xGame.m_axModes[TOVAK_MULTIPLAYER_TYPE_LOCAL] );
    EXPECT_REPORT( "Unhandled game mode." );
}

TEST_F( Options, PresetsLeaveTheQuickWeaponChangeAlone )
{
    // Both flags start off to tell them apart: the preset puts the wind back to its default but
    // must not touch the quick weapon change.
    Tovak_Difficulty_Options xDifficulty = { .m_bWind = false, .m_bQuickWeaponChange = false };
    xDifficulty.ApplyPreset( 2 );
    const Tovak_Difficulty_Options xExpected = { .m_iPlayerLevel = 2, .m_iAILevel = 2, .m_bQuickWeaponChange = false };
    EXPECT_EQ( xDifficulty, xExpected );
    // Custom stands for values set by hand, so applying it as a preset changes nothing.
    xDifficulty.ApplyPreset( TOVAK_DIFFICULTY_CUSTOM );
    EXPECT_EQ( xDifficulty, xExpected );

    // Nor does a record from before there was one.
    EXPECT_TRUE( Test_ReadFields( Test_Words( { 0x7B19B087, 3, 2, 2, 17, 0xFF } ), xDifficulty ) );
    // The version 3 record above repeats both levels as 2. Even with 0xFF in its last word, the
    // quick weapon change stays off.
    EXPECT_EQ( xDifficulty, xExpected );
}

TEST_F( Options, HudChoicesChangeTheirOwnBitsOnly )
{
    using Rules = Tovak_Game_Mode_Rules;
    // A choice is shifted into its field: 1 in bits 4 to 5 gives 0x10, and 3 in bits 11 to 12
    // gives 0x1800. Bits 8 to 10 instead hold one bit per choice, 0x100 for 0 and 0x400 for 2.
    // Choices out of range still store something valid: 3 becomes 0 in bits 1 to 2, and 7 becomes
    // 2 in bits 8 to 10.
    const struct
    {
        void ( Rules::*m_pfnSet )( int );
        int ( Rules::*m_pfnGet )() const;
        int m_iChoice, m_iReadBack;
        uint32_t m_uMask, m_uBits;
    } axCases[] = {
        { &Rules::SetFlagBits1To2, &Rules::GetMenuChoice, 1, 1, 0x6, 0x2 },
        { &Rules::SetFlagBits1To2, &Rules::GetMenuChoice, 3, 0, 0x6, 0 },
        { &Rules::SetFlagBits4To5, &Rules::GetDogTagSides, 1, 1, 0x30, 0x10 },
        { &Rules::SetFlagBits6To7, &Rules::GetPlayerSides, 6, 2, 0xC0, 0x80 },
        { &Rules::SetFlagBits8To10, &Rules::GetMapSize, 0, 0, 0x700, 0x100 },
        { &Rules::SetFlagBits8To10, &Rules::GetMapSize, 7, 2, 0x700, 0x400 },
        { &Rules::SetFlagBits11To12, &Rules::GetChargeSides, 3, 3, 0x1800, 0x1800 },
    };
    for ( const auto& xCase : axCases )
    {
        // Starting from zero shows that no foreign bit gets set, starting from all ones that the
        // old choice is cleared and the rest kept. With mask 0x6 and bits 0x2, all ones become
        // 0xFFFFFFFB.
        for ( const uint32_t uBefore : { 0u, ~0u } )
        {
            Rules xRules;
            xRules.m_uHudFlags = uBefore;
            ( xRules.*xCase.m_pfnSet )( xCase.m_iChoice );
            EXPECT_EQ( xRules.m_uHudFlags, ( uBefore & ~xCase.m_uMask ) | xCase.m_uBits );
            EXPECT_EQ( ( xRules.*xCase.m_pfnGet )(), xCase.m_iReadBack );
        }
    }
}

TEST_F( Options, MarkersFollowViewSideAndDistance )
{
    SetMode( TOVAK_GAME_MODE_TEAM_DEATHMATCH );
    const Tovak_Player_Marker_Rules& xRules = Tovak_Game_Mode::GetGameOptions().GetMarkerRules();
    // Visibility and opacity are separate answers. A team mate in third person view at 30 counts
    // as shown with opacity 0, while an opponent under the crosshair isn't shown yet has an
    // opacity.
    const struct
    {
        bool m_bOpponent;
        Tovak_Marker_View m_eView;
        float m_fDistance;
        bool m_bCrosshair, m_bOutOfSight, m_bShown;
        float m_fOpacity;
    } axCases[] = {
        { false, TOVAK_MARKER_VIEW_SCOPE, 80, false, false, true, 1 },
        { false, TOVAK_MARKER_VIEW_SCOPE, 100, false, false, false, 0 },
        { false, TOVAK_MARKER_VIEW_THIRD_PERSON, 30, false, true, true, 0 },
        { false, TOVAK_MARKER_VIEW_DEAD, 30, false, true, true, 1 },
        { false, TOVAK_MARKER_VIEW_DEAD, 50, false, true, true, 0 },
        { true, TOVAK_MARKER_VIEW_SCOPE, 80, true, false, false, 0 },
        { true, TOVAK_MARKER_VIEW_SCOPE, 30, true, false, false, 0.625f * 0.5f },
        { true, TOVAK_MARKER_VIEW_SCOPE, 5, true, false, false, 0.5f },
        { true, TOVAK_MARKER_VIEW_BINOCULARS, 30, false, false, false, 0 },
    };
    for ( const auto& x : axCases )
    {
        SCOPED_TRACE( &x - axCases );
        EXPECT_EQ( xRules.GetVisibility( x.m_bOpponent, x.m_eView, x.m_fDistance ).m_bShown, x.m_bShown );
        // The last argument scales the opacity of opponents only: at distance 5 it gives 0.5, at
        // 30 it gives 0.625 * 0.5 = 0.3125, while team mates still reach 1.
        EXPECT_FLOAT_EQ( xRules.GetOpacity( x.m_bOpponent, x.m_eView, x.m_fDistance, x.m_bCrosshair, x.m_bOutOfSight, 0.5f ),
                         x.m_fOpacity );
    }

    // Edits the options of the game in play. xRules isn't fetched again, so its answers must
    // follow the custom rules as they are at the time of the call.
    Tovak_Custom_Rules& xCustom = Tovak_Game_Options::GetModeOptions( Tovak_Game_Mode::GetGameOptions() ).m_xCustomRules;
    xCustom.m_bMarkerUpgrade = true;
    EXPECT_TRUE( xRules.GetVisibility( true, TOVAK_MARKER_VIEW_BINOCULARS, 30 ).m_bShown );
    EXPECT_FALSE( xRules.GetVisibility( true, TOVAK_MARKER_VIEW_SCOPE, 30 ).m_bShown );
    // The upgrade flag stays set here; switching the custom rules off as a whole is enough to
    // cancel it.
    xCustom.m_bEnabled = false;
    EXPECT_FALSE( xRules.GetVisibility( true, TOVAK_MARKER_VIEW_BINOCULARS, 30 ).m_bShown );

    // GetPreset has to recognise what ApplyPreset wrote, for each choice of sides from nobody to
    // everybody.
    for ( int iSides = TOVAK_SIDES_NOBODY; iSides <= TOVAK_SIDES_EVERYBODY; ++iSides )
    {
        Tovak_Player_Marker_Rules xPreset;
        xPreset.ApplyPreset( iSides );
        EXPECT_EQ( xPreset.GetPreset(), iSides );
    }
}

TEST_F( Options, FullFormKeepsItsLayout )
{
    const Tovak_Game_Mode_Data xGame = MakeEdited();
    const Test_Bytes aucBytes = Write( xGame );
    // A game without maps takes 160 bytes, and each of the two maps in the rotation adds a word of
    // 4.
    ASSERT_EQ( aucBytes.size(), 168u );
    EXPECT_EQ( Tovak_Game_Options::GetModeRecordChunkSize( {} ), 160 );
    // The name starts at byte 24 with two UTF-16 units to a word, the first in the low half.
    EXPECT_THAT( Test_GetWords( aucBytes, 0, 7 ), ElementsAre( 3, 2, 4, 13, 2, 0, 'a' << 16 | 'H' ) );
    EXPECT_THAT( Test_GetWords( aucBytes, 76, 11 ),
                 ElementsAre( 0x3F800000, 0, 0x20, 0x7B19B087, 4, 1, 3, 25, 0x64, 0, 0x561234 ) );
    EXPECT_THAT( Test_GetWords( aucBytes, 120, 5 ), ElementsAre( 0, 0x060A060A, 0x03040304, 1, 0x13121212 ) );
    // From byte 148 on come the number of maps, the current index and the missions themselves. The
    // word after them, at 164, is the closing trailer.
    EXPECT_THAT( Test_GetWords( aucBytes, 144, 5 ), ElementsAre( 0, 2, 1, 39, 40 ) );

    Tovak_Game_Mode_Data xRead;
    // Set by hand before reading, so that the comparison shows the record overwriting what the
    // target held.
    xRead.m_axModes[TOVAK_MULTIPLAYER_TYPE_LOCAL].m_bBulletCamera = false;
    EXPECT_TRUE( Read( aucBytes, xRead ) );
    EXPECT_EQ( xRead, xGame );
}

TEST_F( Options, CompactFormKeepsItsLayout )
{
    const Tovak_Game_Mode_Data xGame = MakeEdited();
    const Test_Bytes aucBytes = Test_Write( [&]( auto& xRecord ) { Tovak_Game_Options::WriteCompactRecord( xRecord, xGame ); } );
    // The last six words are the difficulty block, the same words that the full form has from byte
    // 88 on. Mission, name and limits aren't carried, which is why only mode and difficulty are
    // compared below.
    EXPECT_EQ( aucBytes, Test_Words( { 0, 2, 4, 0, 1, 0x7B19B087, 4, 1, 3, 25, 0x64 } ) );

    Tovak_Game_Mode_Data xRead;
    Mireo_RecordCursor xRecord = Mireo_RecordCursor::Reader( aucBytes );
    EXPECT_TRUE( Tovak_Game_Options::ReadCompactRecord( xRecord, xRead ) );
    EXPECT_EQ( xRead.GetGameModeType(), TOVAK_GAME_MODE_COOP_LOCAL );
    EXPECT_EQ( xRead.GetDifficultyOptions(), xGame.GetDifficultyOptions() );
}

TEST_F( Options, ARefusedRecordChangesNothing )
{
    // Each row spoils one word of a good record. Offset 148 holds the number of maps, where 13 is
    // one more than fit, and offset 160 holds the second map.
    const struct
    {
        size_t m_uOffset;
        uint32_t m_uWord;
        const char* m_szReport;
    } axCases[] = {
        { 0, 4, "Unrecognised chunk version" },
        { 4, 3, "Invalid game mode." },
        { 12, 72, "Invalid mission" },
        { 88, 0, "Unrecognised chunk Version" },
        { 112, 1, "Unrecognised chunk version" },
        { 120, 1, "Unrecognised Chunk Version" },
        { 140, 0, "Trailer check failed" },
        { 148, 13, "Out of slots for maps" },
        { 160, ~0u, "Invalid mission" },
        { 164, 0, "Trailer check failed" },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( xCase.m_uOffset );
        Test_Bytes aucBytes = Write( MakeEdited() );
        // The padding leaves room for the 13 maps claimed by one row, which would end at byte 208,
        // so the reader meets the wrong count rather than the end of the data.
        aucBytes.resize( 256 );
        Test_SetWord( aucBytes, xCase.m_uOffset, xCase.m_uWord );
        Tovak_Game_Mode_Data xGame;
        EXPECT_FALSE( Read( aucBytes, xGame ) );
        // Holds even for the trailer at 164, the last word of all, so a reader may not hand over
        // fields before the whole record has passed.
        EXPECT_EQ( xGame, Tovak_Game_Mode_Data() );
        EXPECT_REPORT( xCase.m_szReport );
    }

    // Random damage may be refused. What is accepted must come back equal after being written and
    // read again, so no accepted value may be one that the writer can't express.
    Test_Fuzz( Write( MakeEdited() ), 2000, []( std::span<const uint8_t> aucBytes ) {
        Tovak_Game_Mode_Data xGame, xAgain;
        if ( Read( aucBytes, xGame ) )
        {
            EXPECT_TRUE( Read( Write( xGame ), xAgain ) && xAgain == xGame );
        }
    } );
}

TEST_F( Options, ARunningGameKeepsItsModeAndLimits )
{
    Tovak_Game_Mode_Data xRunning( TOVAK_GAME_MODE_MANHUNT );
    Tovak_Game_Mode_Data xEdited = xRunning;
    EXPECT_FALSE( Tovak_Game_Options::CompareModeRecords( xRunning, xEdited ).m_bAnyChanged );

    // These three may change during play: they count as a change, but leave the second result
    // false.
    xEdited.m_iGamesPerMap = 3;
    xEdited.m_xManhunt.m_iFirstRoleTeam = TOVAK_TEAM_RUSSIAN;
    Tovak_Game_Options::GetModeOptions( xEdited ).m_fRespawnTime = 1.0f;
    const Tovak_Game_Mode_Data xHarmless = xEdited;
    EXPECT_THAT( Tovak_Game_Options::CompareModeRecords( xRunning, xEdited ), testing::FieldsAre( true, false ) );

    // Lives and the dog tag mode are fixed while a game runs, and they turn the second result
    // true.
    Tovak_Game_Options::GetModeOptions( xEdited ).m_xLimits.m_uLives = 9;
    Tovak_Game_Options::GetModeOptions( xEdited ).m_eDogTagMode = TOVAK_DOG_TAGS_ONLY;
    EXPECT_THAT( Tovak_Game_Options::CompareModeRecords( xRunning, xEdited ), testing::FieldsAre( true, true ) );
    // With false as the last argument the harmless edits are taken over and the fixed ones left
    // out, hence the comparison with the copy made in between.
    Tovak_Game_Options::CopyServerOptions( xRunning, xEdited, false );
    EXPECT_EQ( xRunning, xHarmless );

    // Options for another mode don't switch the running one, so GetModeOptions below still picks
    // the manhunt block.
    Tovak_Game_Options::CopyServerOptions( xRunning, Tovak_Game_Mode_Data( TOVAK_GAME_MODE_DEATHMATCH ), false );
    EXPECT_EQ( xRunning.GetGameModeType(), TOVAK_GAME_MODE_MANHUNT );
    EXPECT_EQ( Tovak_Game_Options::GetModeOptions( xRunning ).m_iKillPoints, 5 );
}

TEST_F( Options, AGameStartsWithItsPlayersBulletCamera )
{
    AddProfile( u"Ann" ).m_bBulletCamera = false;
    Tovak_Game_Options xOptions;
    xOptions.m_xServerOptions.m_iMission = 4;
    Tovak_Game_Mode_Data xGame;
    // Does two things: fills xGame, with the bullet camera taken from the player's profile, and
    // passes the mission on to the global mission system.
    xOptions.SetGameModeOptions( xGame );
    EXPECT_FALSE( xGame.IsBulletCameraAllowed() );
    EXPECT_EQ( Tovak_Mission_System::GetCurrentMission(), 4 );
}

TEST_F( Options, NamesAreCutOrReplacedAndLeaveNoTrace )
{
    const int iHost = AddProfile( u"Annabel" ).m_iIndex;
    Tovak_Game_Options xOptions, xOther;
    Tovak_Game_Mode_Data& xGame = xOptions.m_xServerOptions;

    // Of 25 characters the first 19 are kept.
    Tovak_Game_Options::SetGameName( xGame, u"0123456789012345678901234", iHost );
    EXPECT_EQ( std::u16string( xGame.m_wszGameName ), u"0123456789012345678" );
    // A name as short as this gives way to that of the host's profile. Without a host, as with
    // TOVAK_PROFILE_NONE below, there is none to fall back on.
    Tovak_Game_Options::SetGameName( xGame, u"abc", iHost );
    EXPECT_EQ( std::u16string( xGame.m_wszGameName ), u"Annabel" );

    EXPECT_NE( xOptions, xOther );
    // xOptions held 19 characters before its present 7, xOther never did. They must be equal all
    // the same, so neither old characters behind the end nor the host used may count.
    Tovak_Game_Options::SetGameName( xOther.m_xServerOptions, u"Annabel", TOVAK_PROFILE_NONE );
    EXPECT_EQ( xOptions, xOther );
}

TEST_F( Options, ItemsFindTheirPickupSetting )
{
    Tovak_Game_Mode_Data xGame( TOVAK_GAME_MODE_DEATHMATCH );
    // Eleven different values, so that a result names the entry it came from: 10 is the first and
    // 20 the last.
    Tovak_Game_Options::GetModeOptions( xGame ).m_aiPickupSettings = { 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20 };
    EXPECT_EQ( Tovak_Game_Options::GetWeaponPickupSetting( xGame, TOVAK_ITEM_P38 ), 10 );
    EXPECT_EQ( Tovak_Game_Options::GetWeaponPickupSetting( xGame, TOVAK_ITEM_ROCKET ), 20 );
    // A dog tag has no entry but is an expected question, so it gets the default silently. The
    // helmet below is not, and is reported.
    EXPECT_EQ( Tovak_Game_Options::GetWeaponPickupSetting( xGame, TOVAK_ITEM_DOGTAG ), TOVAK_PICKUP_SETTING_DEFAULT );
    EXPECT_NO_REPORTS();
    EXPECT_EQ( Tovak_Game_Options::GetWeaponPickupSetting( xGame, TOVAK_ITEM_HELMET ), TOVAK_PICKUP_SETTING_LAST );
    EXPECT_REPORT( "Unhandled weapon type" );
}

TEST_F( Options, TheRotationHoldsTwelve )
{
    Tovak_Mission_Rotation xRotation;
    // Missions 0 to 11 fill the rotation; the thirteenth call is turned down with a report.
    for ( int iMission = 0; iMission < 13; ++iMission )
        xRotation.Add( iMission );
    EXPECT_REPORT( "Out of slots for maps" );

    // Index 11 is mission 11. Removing an earlier map moves the later ones down by one, so the
    // index must drop to 10 to stay on the same mission.
    xRotation.m_iCurrent = 11;
    xRotation.Remove( 1 );
    EXPECT_EQ( xRotation, ( Tovak_Mission_Rotation{ 11, 10, { 0, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11 } } ) );
}

TEST_F( Options, ShowTheirLimits )
{
    Tovak_Game_Mode_Data xGame( TOVAK_GAME_MODE_MANHUNT );
    // The limit is in seconds: 3725 = 1 * 3600 + 2 * 60 + 5.
    Tovak_Game_Options::GetModeOptions( xGame ).m_xLimits.m_uTimeLimit = 3725;
    EXPECT_EQ( std::u16string( Tovak_Game_Options::GetTimeLimitText( xGame ) ), u"01:02:05" );
    EXPECT_EQ( std::u16string( Tovak_Game_Options::GetFragLimitText( xGame ) ), u"--" );
    // Only the mode has been chosen for this game, so there is no mission to name: dashes are
    // shown and the lookup reports it.
    EXPECT_EQ( std::u16string( Tovak_Game_Options::GetMissionText( xGame ) ), u"--------" );
    EXPECT_REPORT( "Unknown mission." );
}
