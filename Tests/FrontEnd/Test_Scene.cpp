// The 3-D scene behind the front end, on the whole engine.

#include "Camera/Mireo_Camera.h"
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_Cutscene.h"
#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Timers.h"
#include "Cutscene/Mireo_Cutscene.h"
#include "Entity/Event/Mireo_ServerEntity_TimeTrigger.h"
#include "Entity/Mireo_Entity_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Scene.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Tovak_Platform_Menu.h"
#include "Menus/Mireo_Menu_System.h"
#include "Mesh/Mireo_CollisionMesh.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_Server.h"
#include "Support/Test_Drawing.h"
#include "Support/Test_Engine.h"

namespace
{
using Scene = Tovak_Menu_Scene;

// The ids under which WriteScene stores the two entities and the tests look them up again.
constexpr uint32_t TIMER = 100000, VICTIM = 100001;

// Matches exactly one report with this text, so a second report of whatever kind fails the test as
// well.
auto IsOnlyTheMissingCutscene()
{
    return testing::ElementsAre( testing::HasSubstr( "Invalid cutscene index." ) );
}

class MenuScene : public testing::Test
{
protected:
    // Loads what the menus need before a scene can be entered: the font first, then the main text
    // table, then the two files of text pages.
    MenuScene()
    {
        Test_LoadSampleFont();
        Mireo_LocalisedText::Initialise( "Text\\English.mro", 0 );
        Mireo_LocalisedText::SetPageResetGroup( PAGERESETGROUP_PERMANENT ); // as in the game: they outlast the scene's level
        for ( const char* szFile : { "Text\\SM_Eng.mro", "Text\\PC_Text_Eng.mro" } )
            Mireo_Chunk_Loaders::LoadFile( szFile );
    }
    // The body runs before the members are destroyed, so the menus, the availability check, the
    // network and the font hooks are all shut down while the engine still exists.
    ~MenuScene() override
    {
        Tovak_Menu_System::Exit();
        Tovak_Platform_Menu::CancelAvailabilityCheck();
        Mireo_Network::Shutdown();
        Mireo_Font_System::SetHooks( {} );
    }

    // A floor, a timer that, as soon as it runs, has another entity removed, and a camera that flies along x without an end.
    static void WriteScene( bool bCutscene )
    {
        Mireo_ServerEntity_TimeTrigger xTimer( TIMER, true ), xVictim( VICTIM );
        // Points the timer at static message set 0, which is written below and holds one message:
        // destroy VICTIM. Its disappearance is how a test sees that the scene's entities were
        // updated and their messages delivered.
        xTimer.m_xBlocks.m_usOnTriggered = 0;

        Mireo_CollisionMesh xFloor;
        // One square of 10 by 10 at height 0, made of four corners and a single face that uses
        // them in order.
        xFloor.Create( { { { 0, 0, 0 }, { 10, 0, 0 }, { 10, 0, 10 }, { 0, 0, 10 } }, { { 0, 1, 2, 3 } }, {}, {} } );

        constexpr uint32_t REGION = 0, REQUIRED_REGIONS = 1, FLAGS = 0;
        Mireo_ChunkWriter xFile;
        xFile.Begin( "EMOD", 6, 0, { 1 } ).String( "frontend" );
        xFile.String( "floor" ).Field( Mireo_Vector_3{}, REGION, REQUIRED_REGIONS, FLAGS );
        // The mesh writes itself through the cursor of the sized part just opened, so EndSized may
        // follow only when it is done.
        xFloor.Write( xFile.BeginSized().GetCursor() );
        xFile.EndSized().End();
        Mireo_Chunk_Entity::Write( xTimer, xFile );
        Mireo_Chunk_Entity::Write( xVictim, xFile );
        Mireo_Chunk_Entity::WriteStaticMessages( MIREO_STATICMESSAGE_SET_0, { { { MIREO_MSG_DESTRUCT, VICTIM } } }, xFile );
        if ( bCutscene )
        {
            Mireo_Cutscene xFlight( "flight" );
            xFlight.m_uFlags = MIREO_CUTSCENE_FLAG_LOOP | MIREO_CUTSCENE_FLAG_LENGTH_FROM_TRACKS;
            Mireo_Cutscene_Track& xPath = xFlight.AddActor( MIREO_CUTSCENE_ACTOR_CAMERA, "camera" )->m_axTracks.emplace_back();
            // The path runs from x = 1 to x = 2, so a camera that lies strictly between the two
            // must have been moved by the cutscene.
            xPath.SetPoints( std::array<Mireo_Vector_3, 2>{ { { 1, 0, 0 }, { 2, 0, 0 } } } );
            Mireo_Chunk_Cutscene::Write( xFlight, xFile );
        }
        // ASSERT_TRUE leaves the function with a plain return, which is why WriteScene has to be
        // void.
        ASSERT_TRUE( xFile.Save( "frontend.mro" ) );
    }

    // The timers go first, so that the update and the drawing work with this frame's time.
    static void RunFrame()
    {
        Mireo_Timers::Update();
        Tovak_Menu_System::Update();
        Tovak_Menu_System::Render();
    }

private:
    // Built before the constructor's body and destroyed after the destructor's, so the engine is
    // there for the whole life of the fixture.
    Test_Engine m_xEngine;
};
}

// Follows the scene through its stages. Entering only asks for it, the first frame loads it and
// misses the cutscene, and the second gives up starting it while the menu stays.
TEST_F( MenuScene, OneWithoutACutsceneIsReportedAndTheMenusGoOn )
{
    WriteScene( false );
    Tovak_Menu_System::EnterFrontEnd( TOVAK_MENU_MAIN );
    EXPECT_TRUE( Scene::IsWaitingToLoad() );
    EXPECT_NO_REPORTS();

    RunFrame();
    EXPECT_THAT( Test_TakeReports(), IsOnlyTheMissingCutscene() );
    EXPECT_TRUE( Scene::IsWaitingToStart() );
    EXPECT_NE( Mireo_Entity_System::FindEntity( TIMER ), nullptr );

    RunFrame();
    EXPECT_FALSE( Scene::IsWaitingToStart() || Scene::IsRunning() );
    EXPECT_NE( Mireo_Menu_System::GetCurrentMenu(), nullptr );
    Tovak_Menu_System::ShowPlayerModel( false );
    RunFrame();
    // The timer would have removed this entity had the scene been updated, so its presence shows
    // that the entities stand still.
    EXPECT_NE( Mireo_Entity_System::FindEntity( VICTIM ), nullptr ) << "a scene that doesn't run was updated";
}

TEST_F( MenuScene, ItPlaysWithoutAControllerAndItsEntitiesTalkThroughALocalServer )
{
    WriteScene( true );
    Tovak_Menu_System::EnterFrontEnd( TOVAK_MENU_MAIN );
    // The handler is set although no outside network is active, so messages to the server are
    // handled in this process. The timer's message depends on that.
    EXPECT_EQ( Mireo_Network::GetServerMessageHandler(), &Tovak_Server::HandleServerMessage );
    EXPECT_FALSE( Mireo_Network::IsExternalNetworkActive() );
    RunFrame();
    // The entity must be there after loading, or its absence further down would prove nothing.
    ASSERT_NE( Mireo_Entity_System::FindEntity( VICTIM ), nullptr );

    // The scene needs a frame to start; the others let the timer run, its message arrive and the
    // camera move.
    for ( int iFrame = 0; iFrame < 3; ++iFrame )
        RunFrame();
    EXPECT_TRUE( Scene::IsRunning() );
    EXPECT_EQ( Mireo_Entity_System::FindEntity( VICTIM ), nullptr );
    EXPECT_GT( Mireo_Camera::GetCamera( 0 ).m_xPosition.x, 1.0f );
    EXPECT_LT( Mireo_Camera::GetCamera( 0 ).m_xPosition.x, 2.0f );
    EXPECT_NO_REPORTS();
}

TEST_F( MenuScene, TheMenusMayBeLeftAtAnyStageAndEnteredAgain )
{
    WriteScene( false );
    // The numbers are the stages at which he leaves: 0 while the scene waits to load, 1 while it
    // waits to start, 2 after it was given up. The last 1 goes through loading once more after all
    // of these.
    for ( const int iFrames : { 0, 1, 2, 1 } )
    {
        Tovak_Menu_System::EnterFrontEnd( TOVAK_MENU_MAIN );
        for ( int iFrame = 0; iFrame < iFrames; ++iFrame )
            RunFrame();
        // The cutscene is missed while loading, which takes a frame, so leaving at once gives no
        // report and staying longer gives no second one.
        EXPECT_THAT( Test_TakeReports(), testing::SizeIs( iFrames > 0 ? 1 : 0 ) ) << "the missing cutscene, and nothing else";

        Tovak_Menu_System::Exit();
        EXPECT_FALSE( Scene::IsWaitingToLoad() || Scene::IsWaitingToStart() || Scene::IsRunning() ) << iFrames;
        // Leaving the menus ends the scene's stages; after this reset its entities must be gone
        // too, so that the next pass finds only what it loads itself.
        Mireo_Core::Reset();
        EXPECT_EQ( Mireo_Entity_System::FindEntity( TIMER ), nullptr );
        EXPECT_NO_REPORTS();
    }
}
