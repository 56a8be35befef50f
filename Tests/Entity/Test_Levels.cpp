// Entities from a level's file and from saves.

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "Entity/Event/Mireo_ServerEntity_CountedTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_MusicTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_SplitterBlock.h"
#include "Entity/Event/Mireo_ServerEntity_TimeTrigger.h"
#include "Entity/Test_Wiring.h"
#include "LoadAndSave/Mireo_LoadAndSave.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "Support/Test_GameFolders.h"

namespace
{
using System = Mireo_Entity_System;
using Bytes = std::vector<uint8_t>;

// Given by hand and in sequence, so the next number free for the tools is MUSIC + 1.
constexpr uint32_t TIMER = 100000, SPLITTER = 100001, COUNTER = 100002, MUSIC = 100003;

// Every two seconds the timer fires the splitter, which counts one and restarts the timer. At three the music starts and the
// timer is removed.
Bytes WriteLevel()
{
    Mireo_ServerEntity_TimeTrigger xTimer( TIMER, true, 2.0f );
    // A block number is a place in the list handed to WriteStaticMessages below: 0 fires the
    // splitter, 1 counts, 2 restarts the timer, 3 starts the music and removes the timer. Changing
    // the order of that list means changing the numbers here.
    xTimer.m_xBlocks.m_usOnTriggered = 0;
    Mireo_ServerEntity_SplitterBlock xSplitter( SPLITTER, true, 0, { { 1 }, { 2 } } );
    Mireo_ServerEntity_CountedTrigger xCounter( COUNTER, true, 3 );
    xCounter.m_xBlocks.m_usOnTriggered = 3;
    Mireo_ServerEntity_MusicTrigger xMusic( MUSIC, true );

    Mireo_ChunkWriter xFile;
    // The entities exist just to be written. They are gone when the function returns, which leaves
    // their GUIDs free for the level that is loaded from these bytes.
    for ( Mireo_ServerEntity* pxEntity : std::initializer_list<Mireo_ServerEntity*>{ &xTimer, &xSplitter, &xCounter, &xMusic } )
        Mireo_Chunk_Entity::Write( *pxEntity, xFile );
    Mireo_Chunk_Entity::WriteStaticMessages( MIREO_STATICMESSAGE_SET_0,
                                             { { { MIREO_MSG_TRIGGERED, SPLITTER } },
                                               { { MIREO_MSG_TRIGGERED, COUNTER } },
                                               { { MIREO_MSG_ACTIVATE, TIMER } },
                                               { { MIREO_MSG_TRIGGERED, MUSIC }, { MIREO_MSG_DESTRUCT, TIMER } } },
                                             xFile );
    return xFile.Finish();
}

Bytes Save()
{
    Mireo_SaveBlock xBlock;
    EXPECT_TRUE( Mireo_LoadAndSave::SaveEntities( xBlock ) );
    return { xBlock.GetBytes().begin(), xBlock.GetBytes().end() };
}

// Adds a crate of zeros, 44 bytes being a whole crate record. The upper half of the class word is
// filled with junk, so a loader has to go by the lower 16 bits. Returning the writer lets calls be
// nested, the inner crate coming first.
Mireo_ChunkWriter& AddCrate( Mireo_ChunkWriter& xFile, uint32_t uGuid, size_t uRecordSize = 44 )
{
    return xFile.Begin( "ENTI", 0, 0, { uGuid, 0xCDCD0000 | TestEntityClass_Crate } ).Zeros( uRecordSize ).End();
}

std::vector<uint32_t> GetServerGuids()
{
    std::vector<uint32_t> auGuids;
    System::s_xServerEntities.ForEach( [&]( const Mireo_Entity& xEntity ) { auGuids.push_back( xEntity.GetGuid() ); } );
    // Sorted, so that the tests don't depend on the order in which the entities are walked.
    std::ranges::sort( auGuids );
    return auGuids;
}

// Builds levels and saves in memory, loads them into the world of Test_Wiring and compares GUIDs,
// bytes or logged messages. The save hooks are static, so they are emptied after each test.
class Levels : public Test_Wiring
{
protected:
    ~Levels() override { Mireo_LoadAndSave::s_xProjectHooks = {}; }

    static void LoadLevel( const Bytes& aucFile )
    {
        // A failed ASSERT leaves just this helper, not the test that called it.
        ASSERT_TRUE( Mireo_Os::WriteFile( "Level.mro", aucFile.data(), aucFile.size() ) );
        EXPECT_TRUE( Mireo_LoadAndSave::LoadEntitiesFromFile( "Level.mro" ) );
    }

    // What the level of WriteLevel has done, and when.
    static std::vector<std::pair<std::string, float>> TakeStory()
    {
        std::vector<std::pair<std::string, float>> axStory;
        // Takes the log and leaves it empty, so a second playing starts its own story. Messages to
        // the timer, the splitter and the music trigger are passed over.
        for ( const Logged& xLogged : std::exchange( s_axLog, {} ) )
        {
            if ( xLogged.m_uTo == COUNTER || xLogged.m_uTo == MIREO_DEST_ALL_CLIENTS )
                axStory.emplace_back( xLogged.m_usMsgID == MIREO_MSG_MUSIC ? "music" : "count", xLogged.m_fTime );
        }
        return axStory;
    }

    Test_GameFolders m_xFolders;
};
}

TEST_F( Levels, TheWiringRunsOnTimeAtAnyFrameRateAndThroughASave )
{
    for ( const int iRate : { 20, 60, 144 } )
    {
        const auto fnPlay = [&]( bool bSaveAndLoad ) {
            m_xWorld.emplace();
            LoadLevel( WriteLevel() );
            // Three seconds in, the counter stands at one and the timer is halfway to its second
            // beat. That is where a save has the most to lose.
            m_xWorld->RunFrames( 3 * iRate, iRate );
            if ( bSaveAndLoad )
            {
                EXPECT_TRUE( Mireo_LoadAndSave::LoadEntities( Save() ) );
            }
            m_xWorld->RunFrames( 6 * iRate, iRate );
            EXPECT_THAT( GetServerGuids(), testing::ElementsAre( SPLITTER, COUNTER, MUSIC ) );
            return TakeStory();
        };
        // A timer fires on a frame, so each of its two seconds may take one frame more.
        const auto fnAt = [&]( const char* szWhat, float fTime ) {
            // By time t there have been t / 2 beats, each at most one frame late, which makes 0.5
            // * t / rate; the 0.51 leaves a little for rounding. For 6 seconds at 20 frames that
            // is 0.153.
            return testing::Pair( szWhat, testing::FloatNear( fTime, 0.51f * fTime / static_cast<float>( iRate ) ) );
        };

        const auto axStory = fnPlay( false );
        for ( const auto& [xWhat, fTime] : axStory )
            printf( "%3d frames a second: %s at %.3f\n", iRate, xWhat.c_str(), fTime );
        EXPECT_THAT( axStory,
                     testing::ElementsAre( fnAt( "count", 2 ), fnAt( "count", 4 ), fnAt( "count", 6 ), fnAt( "music", 6 ) ) );
        // Compared exactly, without the tolerance above: a save and load in the middle may not
        // shift a beat by even a frame.
        EXPECT_EQ( fnPlay( true ), axStory );
    }
}

TEST_F( Levels, ABadRecordCostsOnlyItsOwnEntity )
{
    const struct
    {
        uint32_t m_uGuid;
        uint16_t m_usClassification;
        size_t m_uSize;
        const char* m_szReport;
    } axCases[] = { { 8, TestEntityClass_Crate, 44, "No entity can have the GUID 8" },
                    { 0xFFFFFFFF, TestEntityClass_Crate, 44, "No entity can have the GUID" },
                    { 100000, TestEntityClass_Crate, 40, "is cut short" },
                    { 100000, MireoEntityClass_TimeTrigger, 24, "is cut short" },
                    { 100000, MireoEntityClass_DamageVolume, 44, "Unknown entity type" },
                    { 100000, MireoEntityClass_OldParticleGenerator, 4, "Old particle generators are deprecated" } };
    for ( const auto& xCase : axCases )
    {
        Mireo_ChunkWriter xFile;
        // The bad record comes first, so the crate behind it shows that loading goes on at the
        // next chunk.
        xFile.Begin( "ENTI", 0, 0, { xCase.m_uGuid, xCase.m_usClassification } ).Zeros( xCase.m_uSize ).End();
        // Four bytes more than a crate needs do no harm in a level. Having no GUID of its own, the
        // crate gets 200000, and gets it again each time round, so a load also starts the
        // numbering afresh.
        LoadLevel( AddCrate( xFile, MIREO_GUID_UNREGISTERED, 48 ).Finish() );
        EXPECT_REPORT( xCase.m_szReport );
        EXPECT_THAT( GetServerGuids(), testing::ElementsAre( 200000 ) );
    }
}

TEST_F( Levels, AJoinedMachineBuildsOnlyWhatTheGameWantsEverywhere )
{
    m_xWorld.emplace( Test_EntityWorld::JOINED );
    LoadLevel( WriteLevel() );
    EXPECT_THAT( GetServerGuids(), testing::IsEmpty() );
    // The records were passed over, but their GUIDs still count as taken.
    EXPECT_EQ( System::NextToolsGuid(), MUSIC + 1 );

    Mireo_ChunkWriter xFile;
    LoadLevel( AddCrate( xFile, 100000 ).Finish() );
    EXPECT_THAT( GetServerGuids(), testing::IsEmpty() );
    // The same crate was left out a moment ago, so it is this answer alone that gets it built on a
    // joined machine.
    System::s_xProjectHooks.m_pfnGetCreateFlags = []( uint16_t usClass ) { return usClass == TestEntityClass_Crate; };
    LoadLevel( xFile.Finish() );
    EXPECT_THAT( GetServerGuids(), testing::ElementsAre( 100000 ) );
}

TEST_F( Levels, ASaveHoldsTheLivingEntitiesThenTheGamesChunks )
{
    // Its record has no fields, and the save is expected to hold nothing of it.
    struct Unsaved : Test_ServerCrate
    {
        Unsaved() : Mireo_ServerEntity( MIREO_GUID_UNREGISTERED ) {}
        void Fields( Mireo_RecordCursor& ) override {}
    };
    ( new Test_ServerCrate )->m_xState.m_fHealth = 42.0f;
    ( new Test_ServerCrate )->MarkForDeletion();
    // Of the three crates just the first is saved: the second is marked for deletion and this one
    // has nothing to write.
    new Unsaved;
    // The writer adds one chunk holding a 7, and the reader accepts nothing else, so a changed
    // value makes the whole load fail.
    Mireo_LoadAndSave::s_xProjectHooks = {
        .m_pfnWriteChunks =
            []( Mireo_SaveBlock& xBlock ) {
                return xBlock.AddChunk( Mireo_ChunkTag( "game" ), 1, []( Mireo_RecordCursor& xChunk ) { xChunk.Write( 7 ); } );
            },
        .m_pfnReadChunk = []( const Mireo_ChunkHeader&, Mireo_RecordCursor& xBody ) { return xBody.Read<int>() == 7; }
    };

    Mireo_ChunkWriter xExpected;
    // The crate's 44 bytes spelt out: 12 + 4 + 12 + 4 + 12, the last number being the health set
    // above.
    xExpected.Begin( "ENTI", 0, 0, { 200000, TestEntityClass_Crate } )
        .Zeros( 12 )
        .Float( 1 )
        .Zeros( 12 )
        .Float( 42 )
        .Zeros( 12 )
        .End();
    Bytes aucSave = Save();
    Bytes aucExpected = xExpected.Begin( "game", 1 ).U32( 7 ).End().Finish();
    aucExpected.resize( xExpected.GetSize() + Mireo_ChunkHeader::SIZE ); // a save ends with a whole header of zeros
    EXPECT_EQ( aucSave, aucExpected );

    // An entity chunk is still recognised with this letter changed: the crate comes back with its
    // health of 42.
    aucSave[1] = 'I';
    ASSERT_TRUE( Mireo_LoadAndSave::LoadEntities( aucSave ) );
    // A few frames for the client half to be made and to receive the health.
    m_xWorld->RunFrames( 6 );
    EXPECT_THAT( GetServerGuids(), testing::ElementsAre( 200000 ) );
    EXPECT_EQ( Test_ClientCrate::Find( 200000 )->m_xState.m_fHealth, 42.0f );

    // The last 16 bytes are the closing header, and the four before them are the game's number.
    // This turns the 7 into an 8, which the hook refuses.
    aucSave.end()[-20] = 8;
    EXPECT_FALSE( Mireo_LoadAndSave::LoadEntities( aucSave ) );
}

TEST_F( Levels, ASaveThatWentWrongSaysSo )
{
    Mireo_SaveBlock xBlock;
    // When the game can't write its chunks the save as a whole has failed.
    Mireo_LoadAndSave::s_xProjectHooks = { .m_pfnWriteChunks = []( Mireo_SaveBlock& ) { return false; } };
    EXPECT_FALSE( Mireo_LoadAndSave::SaveEntities( xBlock ) );
    EXPECT_EQ( xBlock.GetSize(), 8 );

    struct Liar : Test_ServerCrate
    {
        Liar() : Mireo_ServerEntity( MIREO_GUID_UNREGISTERED ) {}
        uint32_t GetChunkSize() override { return m_uClaim; }
        uint32_t m_uClaim = 0;
    } xLiar;
    Mireo_LoadAndSave::s_xProjectHooks = {};
    // A crate writes 44 bytes, so one claim is four too few and the other four too many. Both have
    // to be caught, as the size decides where the next chunk is looked for.
    for ( const uint32_t uClaim : { 40, 48 } )
    {
        xLiar.m_uClaim = uClaim;
        EXPECT_FALSE( Mireo_LoadAndSave::SaveEntities( xBlock ) );
        EXPECT_REPORT( "GetChunkBufferSize returned incorrect value" );
    }
}

TEST_F( Levels, ADamagedSaveLeavesTheWorldAsItIs )
{
    new Test_ServerCrate;
    const Bytes aucSound = Save();
    // Made after the save, so a load that went through would leave one crate. Finding two shows
    // that the world wasn't touched.
    new Test_ServerCrate;
    const auto fnChanged = [&]( size_t uAt, uint8_t ucValue ) {
        Bytes aucSave = aucSound;
        aucSave[uAt] = ucValue;
        return aucSave;
    };
    // The size is stored lowest byte first. The cases make it zero, then 20, then enormous by way
    // of its top byte; the others spoil the tag, cut off the closing header or leave no bytes at
    // all.
    constexpr size_t CHUNK_SIZE_AT = 12;
    for ( const Bytes& aucSave :
          { fnChanged( 0, 'X' ), fnChanged( CHUNK_SIZE_AT, 0 ), fnChanged( CHUNK_SIZE_AT, 20 ),
            fnChanged( CHUNK_SIZE_AT + 3, 0x80 ), Bytes( aucSound.begin(), aucSound.end() - 16 ), Bytes() } )
    {
        EXPECT_FALSE( Mireo_LoadAndSave::LoadEntities( aucSave ) );
        // One report for each, not a string of them from reading on.
        EXPECT_THAT( Test_TakeReports(), testing::SizeIs( 1 ) );
        EXPECT_THAT( GetServerGuids(), testing::SizeIs( 2 ) );
    }
}

TEST_F( Levels, ASaveIsRefusedWhenOneOfItsRecordsIs )
{
    System::s_xProjectHooks.m_pfnCreateEntity = []( uint32_t uGuid, uint16_t, Mireo_RecordCursor xRecord ) {
        // The second crate is given 4 bytes of its 44 and fails, yet the hook returns true. The
        // refusal must therefore come from the record itself, and unlike in a level it costs the
        // whole load.
        const uint32_t uBytes = uGuid == 200001 ? 4 : xRecord.GetBytesLeft();
        Mireo_Chunk_Entity::Create<Test_ServerCrate>( uGuid, xRecord.SubCursor( uBytes ) );
        return true;
    };
    Mireo_ChunkWriter xFile;
    EXPECT_FALSE( Mireo_LoadAndSave::LoadEntities( AddCrate( AddCrate( xFile, 200000 ), 200001 ).Finish() ) );
    EXPECT_REPORT( "The record of entity" );
}

TEST_F( Levels, WhatIsMadeWhileASaveLoadsTakesNoGuidOfALaterRecord )
{
    System::s_xProjectHooks.m_pfnCreateEntity = []( uint32_t uGuid, uint16_t, Mireo_RecordCursor xRecord ) {
        // An extra crate is made before each record is read. The first of them may not take
        // 200001, which a later record still needs, so the extras are expected to get 200002 and
        // 200003.
        new Test_ServerCrate;
        return Mireo_Chunk_Entity::Create<Test_ServerCrate>( uGuid, xRecord ) != nullptr;
    };
    Mireo_ChunkWriter xFile;
    ASSERT_TRUE( Mireo_LoadAndSave::LoadEntities( AddCrate( AddCrate( xFile, 200000 ), 200001 ).Finish() ) );
    EXPECT_THAT( GetServerGuids(), testing::ElementsAre( 200000, 200001, 200002, 200003 ) );
}

TEST_F( Levels, DamagedRecordsAndWiringLoadRunAndSave )
{
    Mireo_Network::s_pfnObserveMessage = nullptr;
    Test_Fuzz( WriteLevel(), 1500, []( std::span<const uint8_t> aucLevel ) {
        Mireo_LoadAndSave::s_xProjectHooks.m_pfnReadChunk = []( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody ) {
            // The header is constant, so the count goes into a copy. It stands at the front of the
            // body and has to be read before the messages that follow it.
            Mireo_ChunkHeader xWithCount = xHeader;
            xBody.Field( xWithCount.m_auExtra[0] );
            return Mireo_Chunk_Entity::LoadStaticMessages( xWithCount, xBody );
        };
        // Starts each run without the messages of the one before. Refusing the bytes is a good
        // outcome too; what does load has to go on working.
        Mireo_StaticMessage_System::Reset();
        if ( !Mireo_LoadAndSave::LoadEntities( aucLevel ) )
            return;

        // 35 frames at 5 a second are 7 seconds, enough for an undamaged timer's three beats even
        // if each comes a frame late: 3 * 2.2 = 6.6.
        Test_EntityWorld::RunFrames( 35, 5 );
        const size_t uEntities = GetServerGuids().size();
        // Whatever odd state the run has led to must survive a save and load with as many entities
        // as before. The count of free messages at the end shows that none was kept along the way.
        ASSERT_TRUE( Mireo_LoadAndSave::LoadEntities( Save() ) );
        ASSERT_EQ( GetServerGuids().size(), uEntities );
        ASSERT_EQ( Mireo_Network::GetNumFreeMessages(), 1000u );
    } );
}
