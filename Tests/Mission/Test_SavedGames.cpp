// No saved game is ever lost or half written.

#include "ChunkSystem/Tovak_Chunk_Loader.h"
#include "Game/Test_Records.h"
#include "Game/Tovak_Mission_State.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"
#include "LoadAndSave/Tovak_Platform_Save_Game.h"
#include "LoadAndSave/Tovak_Save_Game.h"
#include "Support/Test_GameFolders.h"

#include <csignal>
#include <random>
#include <set>
#include <thread>

#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>

namespace
{
// The damage test spells this 3 out in the file names IgSp3.sav and RsSp3.sav, so the two must
// change together.
constexpr int SLOT = 3;
constexpr int MISSION = 2;
// Cannot be mistaken for a save, since the tests number theirs from 1 upwards.
constexpr int NOT_LOADED = -1;

// Each save has a number, which is its fame and the seed of its world. Every third is one between missions, without a world.
class SavedGames : public Test_Records
{
protected:
    SavedGames()
    {
        Tovak_Chunk_Loader::Register();
        SetMode( TOVAK_GAME_MODE_SINGLE_PLAYER );
        Tovak_Core_Save_Data::Initialise();
        AddProfile( u"Ilka" );
    }
    ~SavedGames() override { Tovak_Core_Save_Data::Shutdown(); }

    static bool HasWorld( int iNumber ) { return iNumber % 3 != 0; }
    static Test_Bytes GetBytes( const Mireo_SaveBlock* pxBlock )
    {
        return { pxBlock->GetBytes().begin(), pxBlock->GetBytes().end() };
    }

    // The same number and m_uWorldBytes give the same bytes, because the C++ standard fixes the
    // sequence of mt19937. Load relies on this to rebuild the world it expects, so m_uWorldBytes
    // must not change between a save and its load.
    Mireo_SaveBlock MakeWorld( int iNumber ) const
    {
        Test_Bytes aucNoise( m_uWorldBytes );
        std::ranges::generate( aucNoise, std::mt19937( iNumber ) );
        Mireo_SaveBlock xWorld;
        EXPECT_TRUE( xWorld.AddChunk( Tovak_Mission_State::CHUNK_TAG, 0, [&]( auto& xBody ) { xBody.WriteBytes( aucNoise ); } ) &&
                     xWorld.AddEndMark() );
        return xWorld;
    }

    // Continuity goes into the restart block before either kind of save is given that block. The
    // number is handed over last and comes back in Load as the fame of the slot.
    bool Save( int iNumber ) const
    {
        EXPECT_TRUE( Tovak_Core_Save_Data::StoreContinuityInRestartBlock() );
        Mireo_SaveBlock* const pxRestart = Tovak_Core_Save_Data::GetRestartBlock();
        Mireo_SaveBlock xWorld = MakeWorld( iNumber );
        return HasWorld( iNumber ) ? Tovak_Save_Game::SaveInGame( pxRestart, &xWorld, MISSION, 0, SLOT, iNumber )
                                   : Tovak_Save_Game::SaveIntermission( pxRestart, MISSION, 0, SLOT, iNumber );
    }

    // The number of the save in the slot, whose world must be its own.
    int Load() const
    {
        if ( !Tovak_Platform_Save_Game::LoadGame( 0, SLOT, TOVAK_GAME_MODE_SINGLE_PLAYER ) )
            return NOT_LOADED;

        const int iNumber = Tovak_Game_Profile_Manager::GetProfile( 0 )->GetSaveSlotInfo( SLOT )->m_iPointsOfFame;
        const Mireo_SaveBlock xWorld = MakeWorld( iNumber );
        // A save between missions has no world, so the quick save block is not compared for it.
        EXPECT_TRUE( !HasWorld( iNumber ) || GetBytes( Tovak_Core_Save_Data::GetQuickSaveBlock() ) == GetBytes( &xWorld ) );
        return iNumber;
    }

    // Drops the profiles in memory and enumerates them again, so that the answer rests on the
    // files. The kill test needs this because another process made the saves.
    int LoadNextDay() const
    {
        Tovak_Game_Profile_Manager::ClearAll();
        Tovak_Game_Profile_Manager::EnumerateProfiles();
        return Load();
    }

    std::set<std::string> GetFileNames() const
    {
        std::set<std::string> xNames;
        for ( const auto& xEntry : std::filesystem::recursive_directory_iterator( m_xFolders.m_xUser.GetPath() ) )
            xNames.insert( xEntry.path().filename() );
        return xNames;
    }

    Test_GameFolders m_xFolders;
    size_t m_uWorldBytes = 200;
};

// While it lives no file grows beyond that size.
class FullDisk
{
public:
    // Writing beyond RLIMIT_FSIZE raises SIGXFSZ, which by default ends the process. With the
    // signal ignored the write fails with an error instead, much as on a full disk.
    explicit FullDisk( rlim_t uBytes ) : m_pfnOldHandler( std::signal( SIGXFSZ, SIG_IGN ) )
    {
        getrlimit( RLIMIT_FSIZE, &m_xOldLimit );
        // Only the soft limit is lowered. Keeping the hard one lets the destructor raise the limit
        // again without privileges.
        const rlimit xLimit = { uBytes, m_xOldLimit.rlim_max };
        setrlimit( RLIMIT_FSIZE, &xLimit );
    }
    ~FullDisk()
    {
        // The limit goes first, so that no write can meet it once the old handler is back.
        setrlimit( RLIMIT_FSIZE, &m_xOldLimit );
        std::signal( SIGXFSZ, m_pfnOldHandler );
    }

private:
    void ( *m_pfnOldHandler )( int );
    rlimit m_xOldLimit;
};
}

TEST_F( SavedGames, AKillAtAnyMomentLeavesTheOlderSaveOrTheNewer )
{
    using Clock = std::chrono::steady_clock;
    ASSERT_TRUE( Save( 1 ) );
    const Clock::time_point xStart = Clock::now();
    ASSERT_TRUE( Save( 2 ) );
    // Up to three times the length of save 2, so that kills can fall into a child's first save or
    // into later ones.
    std::uniform_int_distribution<Clock::rep> xDelays( 0, 3 * ( Clock::now() - xStart ).count() );
    std::mt19937 xRandom;

    // The number of the save that the child has begun; all before it have succeeded.
    void* const pShared = mmap( nullptr, sizeof( std::atomic_int ), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0 );
    // The mapping is shared, so the parent sees the child's increments; ordinary memory would
    // become the child's own copy at the fork.
    std::atomic_int& iBegun = *new ( pShared ) std::atomic_int;
    for ( int iKill = 0, iOlder = 2; iKill < 100; ++iKill )
    {
        iBegun = iOlder;
        const pid_t iChild = fork();
        ASSERT_GE( iChild, 0 );
        if ( iChild == 0 )
        {
            // The number rises before its save starts. A child killed while iBegun is 7 has
            // finished 6 and may or may not have finished 7.
            while ( Save( ++iBegun ) )
                continue;
            _exit( 1 );
        }
        int iStatus = 0;
        // The delay counts from the child's first save and not from the fork. The waitpid ends the
        // wait if the child dies before that.
        while ( iBegun == iOlder && waitpid( iChild, &iStatus, WNOHANG ) == 0 )
            std::this_thread::yield();
        std::this_thread::sleep_for( Clock::duration( xDelays( xRandom ) ) );
        kill( iChild, SIGKILL );
        // Waits until the child is gone, so that it cannot write while the files are being loaded.
        waitpid( iChild, &iStatus, 0 );
        ASSERT_TRUE( WIFSIGNALED( iStatus ) ) << "a save has failed among the remains of kill " << iKill - 1;

        // Whatever survived is where the next child starts, so damage left by one kill would also
        // show in later rounds.
        iOlder = LoadNextDay();
        ASSERT_THAT( iOlder, testing::AnyOf( iBegun - 1, iBegun + 0 ) ) << "kill " << iKill;
    }
    munmap( pShared, sizeof( std::atomic_int ) );
}

TEST_F( SavedGames, AFullDiskLeavesTheOlderSaveAndNoLitter )
{
    const struct
    {
        const char* m_szWhatFails;
        size_t m_uWorldBytes;
        rlim_t m_uRoom;
        int m_iOlder, m_iNewer;
        // Holds for the three cases that name no report, in which the world fits and the profile
        // does not.
        const char* m_szReport = "could not save Tovak Profile Data";
    } axCases[] = {
        { "everything", 200, 0, 1, 2, "Unable to save game" },
        { "the world, half way", 400'000, 200'000, 1, 2, "Unable to save game" },
        { "the profile alone", 8, 640, 1, 2 },
        { "the profile, for a save of the other kind", 8, 640, 1, 3 },
        { "the profile, over a save of the other kind", 8, 640, 3, 4 },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( xCase.m_szWhatFails );
        m_uWorldBytes = xCase.m_uWorldBytes;
        ASSERT_TRUE( Save( xCase.m_iOlder ) );
        const std::set<std::string> xFiles = GetFileNames();
        const int iSaves = Tovak_Game_Profile_Manager::GetProfile( 0 )->m_iSavesInMission;

        // The temporary FullDisk lives until the end of this full expression, so the limit covers
        // the save and is lifted before the checks below.
        const bool bSaved = ( FullDisk( xCase.m_uRoom ), Save( xCase.m_iNewer ) );
        EXPECT_FALSE( bSaved );
        EXPECT_REPORT( xCase.m_szReport );
        EXPECT_EQ( Tovak_Game_Profile_Manager::GetProfile( 0 )->m_iSavesInMission, iSaves );
        EXPECT_EQ( GetFileNames(), xFiles );
        // Once with the profile still in memory and once with it read anew, as a failed save could
        // spoil either.
        EXPECT_EQ( Load(), xCase.m_iOlder );
        EXPECT_EQ( LoadNextDay(), xCase.m_iOlder );
    }
}

TEST_F( SavedGames, ADamagedFileLeavesTheRunningMissionItsBlocks )
{
    ASSERT_TRUE( Save( 1 ) );
    // Differs from the saved world 1, so a block that a refused load has overwritten would show.
    const Mireo_SaveBlock xRunning = MakeWorld( 7 );
    for ( const char* szFile : { "\\IgSp3.sav", "\\RsSp3.sav" } )
    {
        const std::string xPath = Tovak_Game_Profile_Manager::GetFolderPath( 0 ) + szFile;
        Test_Bytes aucSound;
        ASSERT_TRUE( Mireo_Os::ReadFile( xPath.c_str(), aucSound ) );

        // Damage to a byte without meaning is harmless: then Load has checked the world.
        int iRefused = 0;
        Test_Fuzz( aucSound, 100, [&]( std::span<const uint8_t> aucDamaged ) {
            ASSERT_TRUE( Mireo_Os::WriteFile( xPath.c_str(), aucDamaged.data(), aucDamaged.size() ) );
            *Tovak_Core_Save_Data::GetQuickSaveBlock() = MakeWorld( 7 );
            *Tovak_Core_Save_Data::GetRestartBlock() = MakeWorld( 7 );
            if ( Load() != NOT_LOADED )
                return;
            ++iRefused;
            EXPECT_TRUE( GetBytes( Tovak_Core_Save_Data::GetQuickSaveBlock() ) == GetBytes( &xRunning ) );
            EXPECT_TRUE( GetBytes( Tovak_Core_Save_Data::GetRestartBlock() ) == GetBytes( &xRunning ) );
        } );
        // Keeps the test from passing because nearly all damage was accepted and the blocks were
        // hardly ever compared.
        EXPECT_GT( iRefused, 50 );
        ASSERT_TRUE( Mireo_Os::WriteFile( xPath.c_str(), aucSound.data(), aucSound.size() ) );
        EXPECT_EQ( Load(), 1 );
    }
}
