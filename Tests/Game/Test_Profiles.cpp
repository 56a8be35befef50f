/*
 * Checks that player profiles survive being written, read, damaged, renamed and deleted. Profiles
 * live in the static Tovak_Game_Profile_Manager; tests add them there, save them to folders under
 * Prof and call Restart, which drops the memory and lists what the disk gives back. Layout tests
 * skip the disk and compare or patch the raw bytes at fixed offsets. Save slots, the stored
 * password and the graphics options that belong to a profile are covered as well, the last partly
 * against a real device.
 */
#include "ChunkSystem/Tovak_Chunk_Loader.h"
#include "ChunkSystem/Tovak_Chunk_Profile.h"
#include "Core/Mireo_Keys.h"
#include "Core/Mireo_Random.h"
#include "Core/Mireo_String.h"
#include "Game/Test_Records.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "LoadAndSave/Tovak_Platform_Save_Game.h"
#include "LoadAndSave/Tovak_Save_Game.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Support/Test_GameFolders.h"
#include "Support/Test_Render.h"
#include "Support/Test_Variables.h"

using testing::ElementsAre;

namespace
{
using Manager = Tovak_Game_Profile_Manager;

// Offsets in the profile data.
constexpr size_t FLAGS = 40, PASSWORD = 134, OPEN_MISSIONS = 456, PREFERENCES = 544, SOUND = 920, GRAPHICS = 940, CONTROLS = 976,
                 KEYS = 1004, SLOTS = 1224;
// Where the profile data starts in an unpacked file. The offsets above are added to it, so the
// version of the preferences lies at 28 + 544 + 4 = 576. The word just before the data is its
// size.
constexpr size_t DATA_IN_FILE = 28;

// Joins the record helpers with game folders on disk, since a profile is both a record and a file.
class Profiles : public Test_Records, public Test_GameFolders
{
protected:
    Profiles() { Tovak_Chunk_Loader::Register(); }
    // The callback is static state and would otherwise outlast the fixture.
    ~Profiles() override { Mireo_Chunk_Loaders::SetUnknownChunkCallback( nullptr ); }

    // Every setting differs from its default.
    static Tovak_ProfileData& AddPlayedProfile()
    {
        // Refers to the profile inside the manager, not to a copy, so the changes below are what a
        // later save writes. Restart ends its life.
        Tovak_ProfileData& x = AddProfile( u"Kelvod" );
        x.m_iSkin = 43;
        x.m_fSoundVolume = 0.5f;
        x.m_fMusicVolume = 0.25f;
        x.m_xGraphics = { 1, 3, 70, 8, 1920, 1080, 5, false, true, false, false };
        x.m_xControls = { 2, 0.25f, 0.5f, 1.0f, 2.0f, true, true, false };
        x.m_xKeys.m_aiKeys[TOVAK_ACTION_FIRE] = 'k';
        // Flipped rather than set, so that each flag differs from its default whichever way that
        // is.
        for ( bool* pbFlag : { &x.m_bPointsMessages, &x.m_bCameraTilt, &x.m_bSubtitles, &x.m_bFriendlyFire, &x.m_bAimHelp,
                               &x.m_bSmallHud, &x.m_bBulletCamera, &x.m_bScreenEffects, &x.m_bShowLatency, &x.m_bShowNetStats,
                               &x.m_bProfanityFilter, &x.m_bSpareFlag, &x.m_bCheatsInMission } )
            *pbFlag = !*pbFlag;
        x.m_iHintLevel = 2;
        x.m_aiBestFame[2] = 1500;
        x.m_abMissionOpen[4] = true;
        x.m_iSavesInMission = 3;
        x.m_eOnlineAccount = TOVAK_ONLINE_ACCOUNT_DECLINED;
        // Slot 3 of the local coop mode is number 19 overall, as the 16 single player slots come
        // first.
        x.FillSaveSlot( 3, MakeInfo( x, TOVAK_SAVE_IN_GAME, 3, TOVAK_GAME_MODE_COOP_LOCAL ), { 11, 12 } );
        return x;
    }

    static Tovak_Save_Game_Info MakeInfo( const Tovak_ProfileData& xProfile, Tovak_Save_Kind eKind, int iSlot,
                                          Tovak_Game_Mode_Type eMode = TOVAK_GAME_MODE_SINGLE_PLAYER )
    {
        // FillSaveInfo isn't told the mode and takes it from the global one. The mode stays set
        // after the call.
        SetMode( eMode );
        return Tovak_Save_Game::FillSaveInfo( eKind, 4, xProfile.m_iIndex, iSlot, 900 ).value();
    }

    static void WriteSave( int iProfile, Tovak_Save_Game_Info xInfo, Tovak_Save_Kind eKind )
    {
        // Has to precede both the chunk and the path, which are made from the info. xInfo is a
        // copy, so a caller can write several kinds of file from one info.
        xInfo.m_eKind = eKind;
        Test_Bytes aucFile = Test_ToBytes( MIREO_FILE_SIGNATURE );
        Mireo_RecordCursor xRecord = Mireo_RecordCursor::Writer( aucFile );
        Tovak_Save_Game::WriteInfoChunk( xRecord, xInfo );
        // The save goes into the profile's own folder, so callers save the profile first to have
        // one.
        const std::string xPath = Tovak_Platform_Save_Game::GetFilePath( Manager::GetFolderPath( iProfile ), xInfo );
        EXPECT_TRUE( Mireo_Os::WriteFile( xPath.c_str(), aucFile.data(), aucFile.size() ) );
    }

    static Test_Bytes Write( const Tovak_ProfileData& xProfile )
    {
        return Test_Write( [&]( Mireo_RecordCursor& xRecord ) { xProfile.WriteToChunkBuffer( xRecord ); } );
    }

    static Tovak_ProfileData Read( std::span<const uint8_t> aucData )
    {
        Tovak_ProfileData xProfile;
        // Starts from a new profile, so that what an older record doesn't carry has a sensible
        // value. There is no result to check here; m_bValid in the profile tells whether the data
        // was accepted.
        xProfile.InitialiseNew();
        Mireo_RecordCursor xRecord = Mireo_RecordCursor::Reader( aucData );
        xProfile.ReadFromChunkBuffer( xRecord );
        return xProfile;
    }

    // Not packed, so that its bytes can be found.
    static Test_Bytes MakeFile( int iProfile )
    {
        Mireo_SaveBlock xBlock;
        EXPECT_TRUE( Tovak_Chunk_Profile::WriteProfileChunk( xBlock, iProfile ) && xBlock.AddEndMark() );
        // Copied out, because the bytes belong to the block and end with it.
        return { xBlock.GetBytes().begin(), xBlock.GetBytes().end() };
    }

    static std::vector<std::u16string> Restart()
    {
        // The order matters: shutting down finishes saves still under way and forgets the
        // profiles, so that the listing afterwards can only come from the disk.
        Manager::Shutdown();
        Manager::Initialise();
        Manager::EnumerateProfiles();
        std::vector<std::u16string> axNames;
        // GetProfile returns null past the last profile, which ends the loop. A damaged profile
        // keeps its place in the list and appears as a question mark.
        for ( int iIndex = 0; const Tovak_ProfileData* pxProfile = Manager::GetProfile( iIndex ); ++iIndex )
        {
            EXPECT_EQ( pxProfile->m_iIndex, iIndex );
            axNames.push_back( pxProfile->m_bValid ? pxProfile->m_wszName : u"?" );
        }
        return axNames;
    }

    static long CountOpen( const Tovak_ProfileData& xProfile ) { return std::ranges::count( xProfile.m_abMissionOpen, true ); }
};

using ProfileGraphics = Test_Render;
}

TEST_F( Profiles, NamesSwitchHiddenModesOn )
{
    // Upper and lower case don't matter, but kelvod has to be the whole name, while vey42 also
    // works as a beginning. The modes are bits and add up: Vey42Dornwik gives 8 + 2 = 10.
    const std::tuple<const char16_t*, uint32_t, long> axCases[] = {
        { u"Ann", 0, 1 },  { u"KELVOD", 1, 1 }, { u"kelvods", 0, 1 },        { u"felquiz", 4, 1 },
        { u"vey4", 0, 1 }, { u"vey42", 8, 28 }, { u"Vey42Dornwik", 10, 28 }, { u"vey42xxxxxxxxxxx", 8, 28 },
    };
    for ( const auto& [wszName, uModes, iOpen] : axCases )
    {
        const Tovak_ProfileData& xProfile = AddProfile( wszName );
        SCOPED_TRACE( xProfile.m_iIndex );
        EXPECT_EQ( xProfile.m_uNameCheats, uModes );
        EXPECT_EQ( CountOpen( xProfile ), iOpen );
        // Mission 2 is the one that is open for any of these names.
        EXPECT_TRUE( xProfile.m_abMissionOpen[2] && xProfile.m_bValid );
    }
}

TEST_F( Profiles, AnEditIsNoticedButNotWhatLiesBehindTheName )
{
    const Tovak_ProfileData& xStored = AddProfile( u"Ann" );
    Tovak_ProfileData xCopy;
    xCopy.CopyFromManager( 0 );
    // The longer name leaves characters behind the end of the shorter one set next. The comparison
    // must ignore them, or a profile would look edited after its name was changed back.
    xCopy.SetName( u"Annabel" );
    EXPECT_NE( xCopy, xStored );
    xCopy.SetName( u"Ann" );
    EXPECT_EQ( xCopy, xStored );
    xCopy.m_xKeys.m_aiKeys[TOVAK_ACTION_POWER_THROW] = 'p';
    EXPECT_NE( xCopy, xStored );
}

TEST_F( Profiles, KeepTheirLayout )
{
    const Test_Bytes aucData = Write( AddPlayedProfile() );
    // 1332 bytes: up to SLOTS the size is fixed, then follow the number of used slots and 104
    // bytes for the one in use.
    ASSERT_EQ( aucData.size(), 544u + 464 + 220 + 104 );
    EXPECT_THAT( Test_GetWords( aucData, 0, 4 ), ElementsAre( 0x706C53C3, 9, 0, 1 ) );
    EXPECT_THAT( Test_GetWords( aucData, FLAGS, 3 ), ElementsAre( 0b011'1010'1110'0010, 2, 2 ) );
    EXPECT_THAT( Test_GetWords( aucData, PREFERENCES, 3 ), ElementsAre( 0x49AFB12E, 7, 'e' << 16 | 'K' ) );
    EXPECT_THAT( Test_GetWords( aucData, PREFERENCES + 60, 7 ), ElementsAre( 43, 2, 36, 7, 3, 1, 0 ) );
    // Two arrays of 32 numbers start at byte 88 of the preferences, one entry per slot. This is
    // slot 19 in the second array, the 12 given to FillSaveSlot.
    EXPECT_THAT( Test_GetWords( aucData, PREFERENCES + 88 + ( 32 + 19 ) * 4, 1 ), ElementsAre( 12 ) );
    EXPECT_THAT( Test_GetWords( aucData, SOUND, 5 ), ElementsAre( 0x5850FF5D, 1, 0x3F000000, 0x3E800000, 1 ) );
    // The last word packs the flags in its low bits and the 5 above them: 5 << 4 | 2 = 0x52.
    EXPECT_THAT( Test_GetWords( aucData, GRAPHICS, 9 ), ElementsAre( 0x6ACAC205, 1, 1, 3, 70, 8, 1920, 1080, 0x52 ) );
    EXPECT_THAT( Test_GetWords( aucData, CONTROLS, 7 ), ElementsAre( 3, 2, 0x3E800000, 0x3F000000, 0x3F800000, 0x40000000, 3 ) );
    // The version is followed by 54 keys, which makes the 220 bytes up to SLOTS.
    EXPECT_THAT( Test_GetWords( aucData, KEYS, 6 ), ElementsAre( 3, 2, 1, 0, 0, 'w' ) );
    // One slot is in use, number 19 = 16 + 3, and its info has version 4.
    EXPECT_THAT( Test_GetWords( aucData, SLOTS, 5 ), ElementsAre( 1, 19, 0x66B218F7, 4, 1 ) );
    EXPECT_THAT( Test_GetWords( aucData, SLOTS + 28, 7 ), ElementsAre( 6, 4, 3, 900, 4, 2, 2 ) );
    EXPECT_STREQ( reinterpret_cast<const char*>( &aucData[SLOTS + 16 + 56] ), "IgCl3.sav" );
}

TEST_F( Profiles, AreThereAfterARestart )
{
    const Tovak_ProfileData& xPlayed = AddPlayedProfile();
    ASSERT_TRUE( Manager::SaveProfile( 0 ) );
    // Copied after saving, because the save gives the profile the signature that names its folder,
    // and before Restart, which invalidates xPlayed.
    const Tovak_ProfileData xSaved = xPlayed;
    EXPECT_THAT( Mireo_Os::ListFolders( "Prof" ), ElementsAre( xSaved.m_szSignature ) );

    ASSERT_THAT( Restart(), ElementsAre( u"Kelvod" ) );
    EXPECT_EQ( *Manager::GetProfile( 0 ), xSaved );
    EXPECT_EQ( Write( *Manager::GetProfile( 0 ) ), Write( xSaved ) ); // also what edits don't compare
    EXPECT_FALSE( Manager::GetProfile( 0 )->m_bTutorialPending );

    // Listing again must not add the same folder a second time.
    Manager::EnumerateProfiles();
    EXPECT_EQ( Manager::GetNumberOfProfiles(), 1 );
}

TEST_F( Profiles, EditedProgressStartsAgainByTheStoredName )
{
    Test_Bytes aucData = Write( AddPlayedProfile() );
    // Opens one more mission behind the profile's back. The reader notices that the progress no
    // longer fits and starts it afresh, while the rest of the profile stays valid.
    aucData[OPEN_MISSIONS + 31] = 1;
    const Tovak_ProfileData xRead = Read( aucData );
    EXPECT_EQ( CountOpen( xRead ), 1 );
    EXPECT_EQ( xRead.m_aiBestFame[2], 0 );
    // The hidden modes follow from the name Kelvod again, not from the stored progress.
    EXPECT_EQ( xRead.m_uNameCheats, TOVAK_NAME_CHEAT_EXPLODING_SHOTS );
    EXPECT_TRUE( xRead.m_bValid );
}

TEST_F( Profiles, OlderVersionsAreRead )
{
    Test_Bytes aucData = Write( AddPlayedProfile() );
    // Swaps uBytes at uOffset for the given words, which may be fewer or none; everything behind
    // them moves.
    const auto Replace = [&]( size_t uOffset, size_t uBytes, const std::vector<uint32_t>& auWords ) {
        const Test_Bytes aucNew = Test_Words( auWords );
        aucData.insert( aucData.erase( aucData.begin() + uOffset, aucData.begin() + uOffset + uBytes ), aucNew.begin(),
                        aucNew.end() );
    };

    // From the end to the start, so that the offsets hold.
    Replace( SLOTS + 104, 4, {} );
    // Takes a word out of the slot info, as does the line before; version 2 has neither of them.
    Replace( SLOTS + 52, 4, {} );
    Replace( SLOTS + 12, 4, { 2 } );
    // Version 1 has 46 keys instead of 54, so the last eight go.
    Replace( KEYS + 4 + 46 * 4, 8 * 4, {} );
    Replace( KEYS, 4, { 1 } );
    // The older form is a word shorter. Its 99 must turn up in none of the settings compared
    // below.
    Replace( CONTROLS, 28, { 2, 1, 0x3E800000, 0, 99, 1 } );
    Replace( GRAPHICS + 4, 4, { 0 } );
    // The oldest sound block has neither tag nor version and starts right away with the volume.
    Replace( SOUND, 20, { 0x3F000000, 0 } );
    Replace( 4, 12, { 8, 0 } );

    const Tovak_ProfileData x = Read( aucData );
    ASSERT_TRUE( x.m_bValid );
    EXPECT_EQ( x.m_uNameCheats, 0u );
    EXPECT_TRUE( x.m_bSmallHud && x.m_bScreenEffects && !x.m_bSubtitles );
    EXPECT_EQ( x.m_aiBestFame[2], 1500 );
    EXPECT_EQ( x.m_fSoundVolume, 0.5f );
    // Version 0 knows only the low flag bits of the last word, so the 5 packed above them reads as
    // 0.
    EXPECT_EQ( x.m_xGraphics, Tovak_Graphics_Options( 1, 3, 70, 8, 1920, 1080, 0, false, true, false, false ) );
    EXPECT_EQ( x.m_xControls, Tovak_Control_Settings( 1, 0.25f, 0, 0, 0, true, false, false ) );
    // The y is the last key that the record carried; the eight missing actions stay without a key.
    EXPECT_THAT( std::span( x.m_xKeys.m_aiKeys ).last( 9 ), ElementsAre( 'y', 0, 0, 0, 0, 0, 0, 0, 0 ) );
    EXPECT_EQ( x.GetSaveSlotInfo( 3, TOVAK_GAME_MODE_COOP_LOCAL )->m_iDifficulty, 3 );

    // A version word and 53 keys, each one past the highest valid key. Such keys are read as none,
    // and the action that version 2 lacks gets the right mouse button.
    std::vector<uint32_t> auKeys( 54, MireoKey_Count );
    auKeys[0] = 2;
    const Test_Bytes aucKeys = Test_Words( auKeys );
    Mireo_RecordCursor xRecord = Mireo_RecordCursor::Reader( aucKeys );
    Tovak_PlayerKeyConfig xKeys;
    EXPECT_TRUE( xKeys.ReadChunk( xRecord ) );
    EXPECT_THAT( std::span( xKeys.m_aiKeys ).last( 2 ), ElementsAre( MireoKey_None, MireoKey_MouseRight ) );
}

TEST_F( Profiles, ADamagedFileIsNeverWrittenOver )
{
    AddPlayedProfile();
    const Test_Bytes aucSound = MakeFile( 0 );
    // Each row spoils one word: the version of the file's chunk at 16, the data size just before
    // the data, then a version or a count inside it. The good values are one below those written
    // for the data, the preferences and the keys.
    const struct
    {
        size_t m_uOffset;
        uint32_t m_uWord;
        const char* m_szReport;
        std::vector<std::u16string> m_axListed;
    } axCases[] = {
        { 16, 7, "please delete your prof directory", { u"?" } },
        { 16, 9, "Unrecognised chunk version", { u"?" } },
        { DATA_IN_FILE - 4, 600, "Incorrect size read", { u"?" } },
        { DATA_IN_FILE + 4, 10, "Unrecognised chunkbuffer version", { u"?" } },
        { DATA_IN_FILE + PREFERENCES + 4, 8, "Unrecognised chunk version", { u"?" } },
        { DATA_IN_FILE + KEYS, 4, "Invalid chunk version in player entity", { u"?" } },
        { DATA_IN_FILE + SLOTS, ~0u, "Incorrect size read", { u"?" } },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( xCase.m_uOffset );
        Test_Bytes aucFile = aucSound, aucAfter;
        Test_SetWord( aucFile, xCase.m_uOffset, xCase.m_uWord );
        m_xUser.Write( "Prof/A1/prof.prf", aucFile );
        EXPECT_EQ( Restart(), xCase.m_axListed );
        EXPECT_REPORT( xCase.m_szReport );

        // Saving everything succeeds because it passes over the damaged profile, but saving that
        // one by name fails. Either way the player's file keeps its bytes.
        EXPECT_TRUE( Manager::SaveAllProfiles() );
        EXPECT_FALSE( Manager::SaveProfile( 0 ) );
        EXPECT_TRUE( Mireo_Os::ReadFile( "Prof/A1/prof.prf", aucAfter ) && aucAfter == aucFile );
    }
    m_xUser.Write( "Prof/A1/prof.prf", std::span( aucSound ).first( 20 ) );
    // Files being written carry the process number in their name. 5000000 is higher than any that
    // Linux gives out, while the parent process is sure to be alive during the test.
    const std::string xKilled = "Prof/A1/prof.prf.new5000000", xRunning = "Prof/A1/prof.prf.new" + std::to_string( getppid() );
    m_xUser.Write( xKilled, aucSound ); // by a program that no longer runs
    m_xUser.Write( xRunning, aucSound );
    EXPECT_THAT( Restart(), ElementsAre( u"?" ) );
    // What the cut file reports doesn't matter here, so the reports are dropped.
    Test_TakeReports();
    std::string xFound;
    // Listing clears away what a dead process left behind but leaves a file that another may still
    // be writing.
    EXPECT_FALSE( Mireo_Os::FindFile( xKilled.c_str(), xFound ) );
    EXPECT_TRUE( Mireo_Os::FindFile( xRunning.c_str(), xFound ) );
    // A damaged profile can still be deleted, and its folder goes with all that is in it.
    EXPECT_TRUE( Manager::DeleteProfile( 0 ) );
    EXPECT_THAT( Mireo_Os::ListFolders( "Prof" ), testing::IsEmpty() );
}

TEST_F( Profiles, AnyDataGivesAProfileThatIsSafeToUse )
{
    Test_Fuzz( Write( AddPlayedProfile() ), 1500, []( std::span<const uint8_t> aucData ) {
        const Tovak_ProfileData xRead = Read( aucData );
        EXPECT_LE( std::u16string_view( xRead.m_wszName ).size(), 20u );
        EXPECT_THAT( xRead.m_xKeys.m_aiKeys, testing::Each( testing::AllOf( testing::Ge( 0 ), testing::Lt( MireoKey_Count ) ) ) );
        // Not compared with the input, since the reader replaces bad values. What it settled on
        // must then be stable: writing, reading and writing again gives the same bytes.
        EXPECT_EQ( Write( Read( Write( xRead ) ) ), Write( xRead ) );
    } );
}

TEST_F( Profiles, BelongToTheFolderTheyAreFoundIn )
{
    Tovak_ProfileData& xProfile = AddProfile( u"Ann" );
    // The stored signature points outside the profile folder. It must lose against the name of the
    // folder in which the file was found.
    Mireo_String::Copy( xProfile.m_szSignature, "..\\Text" );
    xProfile.m_bSignatureSet = true;
    // Only 0a and B are folders that a profile can have: a short hexadecimal name directly below
    // Prof. The others hold the same good file and must still be left out.
    for ( const char* szFolder : { "Prof/0a", "Prof/B", "Prof/backup", "Prof/0123456789ABCDEF", "Prof", "Text" } )
        m_xUser.Write( std::filesystem::path( szFolder ) / "prof.prf", MakeFile( 0 ) );

    ASSERT_THAT( Restart(), ElementsAre( u"Ann", u"Ann" ) );
    EXPECT_EQ( Manager::GetProfileFilePath( 0 ), "Prof\\0a\\prof.prf" );
    EXPECT_EQ( Manager::GetFolderPath( 1 ), "Prof\\B" );

    // The file itself is fine and loads, but loading it outside the listing adds no profile.
    EXPECT_TRUE( Mireo_Chunk_Loaders::LoadFile( "Text\\prof.prf" ) );
    EXPECT_EQ( Manager::GetNumberOfProfiles(), 2 );
}

TEST_F( Profiles, ThirtyTwoFitAndEachGetsItsOwnFolder )
{
    for ( int iIndex = 0; iIndex < Manager::MAX_PROFILES; ++iIndex )
    {
        ASSERT_EQ( Manager::CreateProfile(), iIndex );
        // Has no folder yet, as that is drawn on the first save.
        const Tovak_ProfileData xBeforeSaving = *Manager::GetProfile( iIndex );
        Mireo_Random::Initialise(); // so that all draw the same signature first
        EXPECT_TRUE( Manager::SaveProfile( iIndex ) );
        // Storing the older copy must keep the folder that the save has drawn. Otherwise saving
        // everything below would draw new ones and leave more than 32.
        EXPECT_EQ( Manager::StoreProfile( xBeforeSaving ), iIndex );
    }
    EXPECT_EQ( Manager::CreateProfile(), TOVAK_PROFILE_NONE );
    EXPECT_TRUE( Manager::SaveAllProfiles() );
    EXPECT_EQ( Mireo_Os::ListFolders( "Prof" ).size(), 32u );

    // A thirty-third profile on the disk is passed over instead of overrunning the list.
    m_xUser.Write( "Prof/F/prof.prf", MakeFile( 0 ) );
    EXPECT_EQ( Restart().size(), 32u );
}

TEST_F( Profiles, DeletingTakesTheSavesAlongAndMovesTheLastUp )
{
    for ( const char16_t* wszName : { u"Ann", u"Bob", u"Cy" } )
        EXPECT_TRUE( Manager::SaveProfile( AddProfile( wszName ).m_iIndex ) );
    WriteSave( 0, MakeInfo( *Manager::GetProfile( 0 ), TOVAK_SAVE_IN_GAME, 15 ), TOVAK_SAVE_RESTART );
    // Carries index 2, which ceases to exist with the deletion below, when the last profile moves
    // into the gap.
    const Tovak_ProfileData xStaleCopy = *Manager::GetProfile( 2 );

    Manager::DeleteProfile( 0 );
    EXPECT_EQ( std::u16string( Manager::GetProfile( 0 )->m_wszName ), u"Cy" );
    EXPECT_EQ( Manager::GetProfile( 0 )->m_iIndex, 0 );
    // Turned down, because writing to index 2 would bring back a profile that now lives at 0.
    EXPECT_EQ( Manager::StoreProfile( xStaleCopy ), TOVAK_PROFILE_NONE );
    Manager::DeleteProfile( 2 );
    EXPECT_REPORT( "Profile with specified index didn't exist" );

    EXPECT_EQ( Mireo_Os::ListFolders( "Prof" ).size(), 2u );
    // The folders have random names, so the order of the listing isn't known.
    EXPECT_THAT( Restart(), testing::UnorderedElementsAre( u"Bob", u"Cy" ) );
}

TEST_F( Profiles, TheLastOfManySavesInTheBackgroundStays )
{
    Tovak_ProfileData& xProfile = AddProfile( u"Ann" );
    // The loop leaves 20 in memory, but the last value saved was 19, so only the final save can
    // have produced what is read back.
    for ( xProfile.m_iTeam2Skin = 1; xProfile.m_iTeam2Skin < 20; ++xProfile.m_iTeam2Skin )
        Manager::SaveProfileOrTell( 0 );
    ASSERT_THAT( Restart(), ElementsAre( u"Ann" ) );
    EXPECT_EQ( Manager::GetProfile( 0 )->m_iTeam2Skin, 19 );
}

TEST_F( Profiles, AFailedSaveSaysSo )
{
    // With a plain file called Prof no folder can be made there, so the save must fail.
    m_xUser.Write( "Prof", Test_ToBytes( "a file in the folder's place" ) );
    AddProfile( u"Ann" );
    EXPECT_FALSE( Manager::SaveAllProfiles() );
    EXPECT_REPORT( "could not save Tovak Profile Data" );
}

TEST_F( Profiles, SlotsCountOnceAndNeedTheirFiles )
{
    Tovak_ProfileData& xProfile = AddProfile( u"Ann" );
    ASSERT_TRUE( Manager::SaveProfile( 0 ) );
    // An in-game save needs its own file and the one for a restart, an intermission save only its
    // own. A fame that differs from the file's, as with 901, is no reason to drop the slot.
    const struct
    {
        Tovak_Save_Kind m_eKind;
        std::vector<Tovak_Save_Kind> m_aeFiles;
        int m_iFameInProfile;
        bool m_bKept;
    } axSlots[] = {
        { TOVAK_SAVE_IN_GAME, { TOVAK_SAVE_IN_GAME, TOVAK_SAVE_RESTART }, 900, true },
        { TOVAK_SAVE_IN_GAME, { TOVAK_SAVE_IN_GAME }, 900, false },
        { TOVAK_SAVE_INTERMISSION, { TOVAK_SAVE_INTERMISSION }, 900, true },
        { TOVAK_SAVE_INTERMISSION, { TOVAK_SAVE_INTERMISSION }, 901, true }, // damaged: loading tells the player
        { TOVAK_SAVE_INTERMISSION, {}, 900, false },
    };
    for ( int iSlot = 0; const auto& xSlot : axSlots )
    {
        Tovak_Save_Game_Info xInfo = MakeInfo( xProfile, xSlot.m_eKind, iSlot );
        for ( const Tovak_Save_Kind eFile : xSlot.m_aeFiles )
            WriteSave( 0, xInfo, eFile );
        xProfile.FillSaveSlot( iSlot, xInfo );
        // Changed after the files were written, so that profile and file can disagree.
        xInfo.m_iPointsOfFame = xSlot.m_iFameInProfile;
        xProfile.FillSaveSlot( iSlot++, xInfo );
    }
    // Each slot was filled twice, but a refill doesn't count as another save: 5, not 10.
    EXPECT_EQ( xProfile.m_iNumberOfSaves, 5 );

    xProfile.ValidateSaveSlots();
    for ( int iSlot = 0; iSlot < std::ssize( axSlots ); ++iSlot )
        EXPECT_EQ( xProfile.IsSaveSlotUsed( iSlot, TOVAK_GAME_MODE_SINGLE_PLAYER ), axSlots[iSlot].m_bKept ) << iSlot;
    xProfile.EmptySaveSlot( 0, TOVAK_GAME_MODE_SINGLE_PLAYER );
    EXPECT_FALSE( xProfile.IsSaveSlotUsed( 0, TOVAK_GAME_MODE_SINGLE_PLAYER ) );
    // Asking for the info of a slot that was never filled gives null and a report, so callers
    // check IsSaveSlotUsed first.
    EXPECT_EQ( xProfile.GetSaveSlotInfo( 0, TOVAK_GAME_MODE_COOP_LOCAL ), nullptr );
    EXPECT_REPORT( "Slot is empty" );
}

TEST_F( Profiles, ThePasswordLivesInTheKeyringOnly )
{
    const Test_Keyring xKeyring;
    AddProfile( u"Ann" ).m_eOnlineAccount = TOVAK_ONLINE_ACCOUNT_STORED;
    Test_Bytes aucFile = MakeFile( 0 );
    // Puts the password where older files had it, in plain text.
    std::ranges::copy( "sesame", &aucFile[DATA_IN_FILE + PASSWORD] );
    m_xUser.Write( "Prof/A1/prof.prf", aucFile );

    Restart();
    // Loading has moved the password out of the data, so what would be saved now has zeros in its
    // place.
    EXPECT_THAT( Test_GetWords( Write( *Manager::GetProfile( 0 ) ), PASSWORD, 2 ), ElementsAre( 0, 0 ) );
    EXPECT_TRUE( Manager::SaveProfile( 0 ) );
    Restart();
    // The saved file no longer has it, so it must have come from the keyring.
    EXPECT_STREQ( Manager::GetProfile( 0 )->m_szPassword, "sesame" );

    Manager::DeleteProfile( 0 );
    // The entry goes by the folder's name and is removed with the profile.
    EXPECT_EQ( Mireo_Os::LoadPassword( "A1" ), "" );
}

TEST_F( Profiles, UnknownTagsAreNamed )
{
    Mireo_RecordCursor xBody = Mireo_RecordCursor::Reader( nullptr, 0 );
    EXPECT_FALSE( Tovak_Chunk_Loader::LoadChunk( { Mireo_ChunkTag( "abcd" ) }, xBody ) );
    // The tag is a little-endian word: a is 0x61 and ends up in the lowest byte.
    EXPECT_REPORT( "Chunk type = 64636261 (abcd)" );
}

TEST( GraphicsOptions, FitANewPlayersScreenAndMachine )
{
    // With a graphics card the screen's own size is used. Without one a smaller size of the same
    // shape is chosen, such as 1024 x 576 for 1152 x 648, unless the screen is as small as 800 x
    // 600. An unknown screen gives 1024 x 768.
    const struct
    {
        int m_iScreenWidth, m_iScreenHeight;
        bool m_bGraphicsCard;
        int m_iWidth, m_iHeight;
    } axCases[] = {
        { 1920, 1080, true, 1920, 1080 }, { 1920, 1080, false, 1280, 720 }, { 1280, 960, true, 1280, 960 },
        { 1280, 960, false, 1024, 768 },  { 1152, 648, false, 1024, 576 },  { 800, 600, false, 800, 600 },
        { 0, 0, true, 1024, 768 },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( testing::Message() << xCase.m_iScreenWidth << " x " << xCase.m_iScreenHeight );
        Tovak_Graphics_Options xOptions;
        xOptions.FitToScreen( xCase.m_iScreenWidth, xCase.m_iScreenHeight, xCase.m_bGraphicsCard );
        EXPECT_EQ( std::pair( xOptions.m_iWidth, xOptions.m_iHeight ), std::pair( xCase.m_iWidth, xCase.m_iHeight ) );
    }
}

TEST_F( ProfileGraphics, ReachTheDeviceAsFarAsItCan )
{
    Tovak_Graphics_Options xBefore, xAfter;
    // Kept to put the device back at the end, as it is shared with other tests.
    xBefore.ReadFromDevice();

    // Asks for more than a device can give: an anisotropy of 1000 and an upright 600 x 800.
    Tovak_Graphics_Options xWanted = { 0, 4, 37, 1000, 600, 800, 0, false };
    ASSERT_TRUE( xWanted.ApplyToDevice() );
    // ApplyToDevice writes the level it settled on back into xWanted, which may be less than the 4
    // asked for.
    EXPECT_TRUE( Mireo_Direct3D::IsMultiSampleTypeSupported( xWanted.m_iAntialiasing ) );
    EXPECT_THAT( ( std::array{ Mireo_Direct3D::GetSkinShadows(), Mireo_Direct3D::GetHierarchyShadows(),
                               Mireo_Direct3D::GetObjectShadows() } ),
                 testing::Each( 0 ) );
    xAfter.ReadFromDevice();
    const int iAnisotropy = static_cast<int>( Mireo_Direct3D::GetMaxAnisotropy() );
    // The anisotropy is cut to the device's maximum and the odd size becomes 640 x 480. The glow
    // is taken from xAfter itself and so isn't checked.
    EXPECT_EQ( xAfter,
               Tovak_Graphics_Options( 0, xWanted.m_iAntialiasing, 37, iAnisotropy, 640, 480, 0, false, false, xAfter.m_bGlow ) );

    ASSERT_TRUE( xBefore.ApplyToDevice() );
}
