/*
 * Checks the table of missions, the objectives built from a mission's goals, and the way a mission
 * ends. The campaign is walked mission by mission through the static mission system. The objective
 * tests create goals and read back the list made from them, using texts that are only numbers, so
 * a result names the text it came from. The tests of the end step a test clock and count frames
 * until the outcome counts. Current mission and mission state are static, and an outcome once set
 * holds until it is reset.
 */
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "Core/Mireo_Timers.h"
#include "Game/Test_Records.h"
#include "Game/Tovak_Mission_Data.h"
#include "Game/Tovak_Mission_Goal.h"
#include "Game/Tovak_Mission_State.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "Support/Test_Clock.h"
#include "Support/Test_GameFolders.h"

#include <list>

using testing::ElementsAre;

namespace
{
using System = Tovak_Mission_System;
using State = Tovak_Mission_State;
using Missions = Test_Records;

// Every mission text is its own number.
class MissionTexts : public Test_Records, public Test_GameFolders
{
protected:
    // Builds the text system without the game's files: an empty block is saved as the table, and
    // the report about what it lacks is cleared so that a test sees only its own. Then one page is
    // filled with the numbers 0 to 999.
    MissionTexts()
    {
        Mireo_SaveBlock xEmpty;
        EXPECT_TRUE( xEmpty.AddEndMark() && xEmpty.SaveFile( "texts", false ) );
        Mireo_LocalisedText::Initialise( "texts", 0 );
        Mireo_Reports::Clear(); // it misses the main table

        Mireo_LocalisedTextPage* pxPage =
            Mireo_LocalisedText::CreatePage( Mireo_CalculateHashID( "TOVAK_MISSION" ), TEXTS, TEXTS * sizeof( u"999" ) );
        for ( int iText = 0; iText < TEXTS; ++iText )
        {
            // Each text has its own four characters of the page's buffer, three digits and the end
            // mark, so text 41 starts at character 164. The size given to CreatePage is in bytes,
            // the offset here in characters.
            const auto awcText = std::span( pxPage->m_awcBuffer ).subspan( iText * std::size( u"999" ), std::size( u"999" ) );
            Mireo_String::Format( awcText, u"%d", iText );
            Mireo_LocalisedText::AddPageText( pxPage, iText, awcText.data() );
        }
    }
    ~MissionTexts() override { Mireo_LocalisedText::Shutdown(); }

    // "order:title" of each.
    static std::vector<std::string> ListObjectives()
    {
        std::vector<std::string> axList;
        // GetObjective gives null past the last objective, which ends the list.
        for ( int i = 0; const Tovak_Mission_Objective* pxObjective = Tovak_Mission_Data::GetObjective( i ); ++i )
        {
            char szLine[16];
            Mireo_String::Format( szLine, "%d:%S", pxObjective->m_pxGoal->m_iOrder, pxObjective->m_pwszTitle );
            axList.push_back( szLine );
        }
        return axList;
    }

    // More than this would need a fourth digit, for which the buffer has no room.
    static constexpr int TEXTS = 1000;
    // Creating a goal here is all it takes for the objectives to include it, and destroying it
    // takes it out again. A list builds its elements in place and never moves them, so each goal
    // keeps its address.
    std::list<Tovak_Mission_Goal> m_axGoals;
};

// Frames of a tenth of a second.
class MissionEnd : public testing::Test
{
protected:
    // The state is static, and an outcome left behind would win over the first one of the next
    // test.
    ~MissionEnd() override { State::Reset(); }

    static int CountFramesToTheEnd()
    {
        int iFrames = 0;
        // Stops after 100 frames, so a mission that never ends fails the comparison and doesn't
        // hang the test.
        for ( ; !State::HasMissionEnded() && iFrames < 100; ++iFrames )
        {
            Test_Clock::Step( 10 );
            State::Update();
        }
        return iFrames;
    }

    Test_Clock m_xClock;
};
}

TEST_F( Missions, TheCampaignLeadsFromTheFirstToTheLast )
{
    std::vector<int> aiPlayed, aiFromMenus;
    // The outer loop goes through the missions that can be chosen in the menus, the inner one
    // follows each to those that come straight after it in play.
    for ( int eMission = System::GetFirstSelectableMission( TOVAK_GAME_MODE_SINGLE_PLAYER ); eMission != TOVAK_MISSION_NULL; )
    {
        aiFromMenus.push_back( eMission );
        for ( int eNext = eMission; eNext != TOVAK_MISSION_NULL; eNext = System::GetDirectNextMission() )
        {
            // GetDirectNextMission takes no argument and goes by the current mission, so that has
            // to be set before the loop's step asks for the next.
            System::SetCurrentMissionId( aiPlayed.emplace_back( eNext ) );
            // Ends the test if the missions ever lead round in a circle.
            ASSERT_LT( aiPlayed.size(), 72u );
        }
        // Asked from the last mission played, not from the one chosen. Mission 4, which has others
        // after it, leads nowhere by this call, as checked below.
        eMission = System::GetNextSelectableMission( aiPlayed.back(), TOVAK_GAME_MODE_SINGLE_PLAYER );
    }
    EXPECT_THAT( aiFromMenus, ElementsAre( 2, 4, 8, 13, 14, 17, 23, 31 ) );
    EXPECT_EQ( aiPlayed.size(), 27u );
    EXPECT_EQ( aiPlayed.back(), System::FindLastMission( TOVAK_MISSION_PLATFORM_PC ) );
    EXPECT_EQ( System::FindLastVariantMission( TOVAK_MISSION_PLATFORM_PC ), 3 );
    EXPECT_EQ( System::GetNextSelectableMission( 4, TOVAK_GAME_MODE_SINGLE_PLAYER ), TOVAK_MISSION_NULL );

    // Starting from no mission, advancing alone must give the same 27 missions in the same order
    // as the walk above.
    System::SetCurrentMissionId( TOVAK_MISSION_NULL );
    for ( const int eMission : aiPlayed )
    {
        System::AdvanceMission( TOVAK_MISSION_PLATFORM_PC );
        EXPECT_EQ( System::GetCurrentMission(), eMission );
    }
}

TEST_F( Missions, OnlySomeMapsAreMadeForThePC )
{
    const auto List = []( uint32_t uModes ) {
        std::vector<int> aiMaps;
        for ( int eMission = 0; eMission < TOVAK_NUMBER_OF_MISSIONS; ++eMission )
        {
            if ( System::IsMissionAvailableInMode( eMission, uModes ) )
                aiMaps.push_back( eMission );
        }
        return aiMaps;
    };
    EXPECT_THAT( List( TOVAK_GAME_MODE_DEATHMATCH ), ElementsAre( 39, 40, 45, 50, 51, 55, 63, 71 ) );
    EXPECT_THAT( List( TOVAK_GAME_MODE_ASSASSINATION ), ElementsAre( 40 ) );
}

TEST_F( Missions, IdsOutsideTheTableAreReported )
{
    // No mission is a valid state, so it gives no name and no report, unlike the ids below.
    EXPECT_EQ( System::GetLevelFileName( TOVAK_MISSION_NULL ), nullptr );
    EXPECT_NO_REPORTS();
    // The number of missions is itself the first id past the end, since the ids start at 0.
    for ( const int eMission : { -2, TOVAK_NUMBER_OF_MISSIONS } )
    {
        System::SetCurrentMission( eMission );
        EXPECT_EQ( System::GetCurrentMission(), TOVAK_MISSION_NULL );
        EXPECT_EQ( System::GetMissionNameTextId( eMission ), 919 );
        EXPECT_REPORT( "Invalid mission" );
        // Every mode is asked for at once, so only the id can be the reason for the refusal.
        EXPECT_FALSE( System::IsMissionAvailableInMode( eMission, ~0u ) );
        EXPECT_REPORT( "Invalid Mission" );
    }
}

TEST_F( MissionTexts, CaptionsNameTheOperationInTheCampaignOnly )
{
    // The texts are their own numbers: 944 is the operation and 913 the mission. Map 39 belongs to
    // no operation, so its caption starts with the line break.
    EXPECT_EQ( std::u16string( System::GetLoadingCaption( 2 ) ), u"944:\n913" );
    EXPECT_EQ( std::u16string( System::GetLoadingCaption( 39 ) ), u"\n955" );
}

TEST_F( MissionTexts, GroupsComeFirstAndEqualOrdersShareATitle )
{
    m_axGoals.emplace_back( TOVAK_GOAL_OBJECTIVE, 9 ).m_bCompleted = true;
    m_axGoals.emplace_back( TOVAK_GOAL_OTHER_OBJECTIVE, 2 );
    m_axGoals.emplace_back( Tovak_Goal_Kind( 1 ), 1 );
    m_axGoals.emplace_back( TOVAK_GOAL_OBJECTIVE_GROUP, 30 );
    m_axGoals.emplace_back( TOVAK_GOAL_OBJECTIVE, 2 );
    // The group of 2 accounts for the first two entries of the list, 2:43 and 2:44. The group of
    // 30 adds no entry, and neither does the goal of kind 1.
    m_axGoals.emplace_back( TOVAK_GOAL_OBJECTIVE_GROUP, 2 ).m_bCompleted = true;
    System::SetCurrentMission( 2 );

    EXPECT_THAT( ListObjectives(), ElementsAre( "2:43", "2:44", "2:45", "2:45", "9:46" ) );
    // A description comes 30 texts after its title, here 46 + 30 = 76, which leaves room for
    // thirty titles.
    EXPECT_EQ( std::u16string( Tovak_Mission_Data::GetObjective( 4 )->m_pwszDescription ), u"76" );
    EXPECT_EQ( std::u16string( Tovak_Mission_Data::GetMissionDescription() ), u"41" );
    // The two entries of the group have order 2 as well, but are passed over in favour of the
    // objective at index 2.
    EXPECT_EQ( Tovak_Mission_Data::FindObjectiveByOrder( 2 ), 2 );
    EXPECT_EQ( Tovak_Mission_Data::GetNumberOfCompletedObjectives(), 1 );

    // Destroys the group of 2. The list changes without the mission being set again, and the
    // titles of the others stay as they were.
    m_axGoals.pop_back();
    EXPECT_THAT( ListObjectives(), ElementsAre( "2:45", "2:45", "9:46" ) );
}

TEST_F( MissionTexts, ThereAreThirtyObjectivesAtMost )
{
    m_axGoals.emplace_back( TOVAK_GOAL_OBJECTIVE, 1 );
    m_axGoals.emplace_back( TOVAK_GOAL_OBJECTIVE_GROUP, 29 );
    m_axGoals.emplace_back( TOVAK_GOAL_OBJECTIVE_GROUP, 5 );
    System::SetCurrentMission( 2 );

    ASSERT_EQ( ListObjectives().size(), 30u );
    // The group of 29 leaves room for one entry of the group of 5. It stands at index 29, and its
    // title is 43 + 29 = 72.
    EXPECT_EQ( ListObjectives().back(), "5:72" );
    // Groups are listed first and have filled all thirty places, so the objective created before
    // them is left out, and looking for it is reported.
    EXPECT_EQ( Tovak_Mission_Data::FindObjectiveByOrder( 1 ), -1 );
    EXPECT_REPORT( "Objective not found" );
}

TEST_F( MissionEnd, TheFirstOutcomeCountsOnceItsDelayIsOver )
{
    State::SetMissionFailed( State::NO_MESSAGE, State::USUAL_DELAY );
    // Comes second and is ignored, although its delay of 0 would have ended the mission at once.
    State::SetMissionCompleted( State::NO_MESSAGE, 0.0f );
    // While the delay runs the mission is ending, but it doesn't count as failed yet.
    EXPECT_TRUE( State::IsMissionEnding() && !State::IsMissionFailed() );
    // The usual delay depends on the outcome: about 20 frames, or 2 seconds, after a failure, and
    // 10 frames, or 1 second, after a success.
    EXPECT_NEAR( CountFramesToTheEnd(), 20, 1 );
    EXPECT_TRUE( State::IsMissionFailed() && !State::IsMissionCompleted() );

    State::Reset();
    State::SetMissionCompleted( State::NO_MESSAGE, State::USUAL_DELAY );
    State::SetMissionFailed( State::NO_MESSAGE, 0.0f );
    EXPECT_NEAR( CountFramesToTheEnd(), 10, 1 );
    EXPECT_TRUE( State::IsMissionCompleted() && !State::IsMissionFailed() );
}

TEST_F( MissionEnd, QuittingDoesNotWaitAndOnlyAServerLoads )
{
    State::SetEndedByServer( State::NO_MESSAGE, 5.0f );
    // There is no server here, so the request is reported and changes nothing.
    State::RequestLoad();
    EXPECT_REPORT( "Server only function!" );
    EXPECT_FALSE( State::HasMissionEnded() );
    // Takes effect without an update and in spite of the 5 seconds that are still to run.
    State::RequestQuitMission();
    EXPECT_TRUE( State::HasMissionEnded() );
}

TEST_F( MissionEnd, DelayAndMessageAreSaved )
{
    // Leaves out the signature at the start of the block, so that what remains is the chunk alone.
    const auto Save = [] {
        Mireo_SaveBlock xBlock;
        EXPECT_TRUE( State::WriteChunk( xBlock ) );
        return Test_Bytes( xBlock.GetBytes().begin() + MIREO_FILE_SIGNATURE_SIZE, xBlock.GetBytes().end() );
    };
    State::SetMissionFailed( 77, 2.0f );
    const Test_Bytes aucChunk = Save();
    // The chunk has 8 words, hence the size of 32 bytes, which includes its header. 0x40000000 is
    // 2.0 as a float, the delay, and 77 is the message.
    EXPECT_EQ( aucChunk, Test_Words( { Mireo_ChunkTag( "smis" ), 32, 0, 0, 0x12345678, 0x40000000, 77, 0 } ) );

    State::Reset();
    // ReadChunk takes the body only, so the header is skipped here.
    Mireo_RecordCursor xBody = Mireo_RecordCursor::Reader( std::span( aucChunk ).subspan( Mireo_ChunkHeader::SIZE ) );
    EXPECT_TRUE( State::ReadChunk( xBody ) );
    EXPECT_EQ( Save(), aucChunk );
    // Delay and message have come back, as the equal bytes show, but the outcome isn't part of the
    // chunk, and without it the mission goes on.
    EXPECT_FALSE( State::IsMissionEnding() );
}
