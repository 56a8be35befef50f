// What a level hears of its cutscenes, however they are played.

#include "Core/Mireo_RecordCursor.h"
#include "Cutscene/Mireo_Cutscene.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "Entity/Event/Mireo_ServerEntity_CutsceneController.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Test_Wiring.h"
#include "Support/Test_Bytes.h"

namespace
{
using System = Mireo_Cutscene_System;
using Controller = Mireo_ServerEntity_CutsceneController;

constexpr uint32_t FIRST = 100000, SECOND = 100001;
constexpr uint16_t START = MIREO_MSG_ACTIVATE, STOP = MIREO_MSG_DEACTIVATE;

// "first" holds the camera for a second, says 1 at 0.2 s, 2 at 0.6 s and 3 at its end. "second" does the same with 4, 5 and 6.
class CutsceneRoads : public Test_Wiring
{
protected:
    CutsceneRoads() { System::Initialise(); }
    // The world goes first, so that its controllers are gone before the system and its cutscenes.
    ~CutsceneRoads() override
    {
        m_xWorld.reset();
        System::Shutdown();
    }

    // The order matters: the old world ends before the cutscenes its controllers use are reset,
    // and the new ones are added in a fixed order, so "first" has index 0 and "second" 1. Probes
    // still waiting from before are dropped at the end.
    void BeginWorld( Test_EntityWorld::Role eRole = Test_EntityWorld::SINGLE_PLAYER )
    {
        m_xWorld.reset();
        System::Reset();
        m_xWorld.emplace( eRole );
        AddCutscene( "first", 1 );
        AddCutscene( "second", 4 );
        TakeProbes();
    }

    static Mireo_Cutscene& Get( int iCutscene ) { return *System::GetCutscene( iCutscene ); }

    static void AddMessage( int iCutscene, float fTime, const Mireo_StaticMessageBlock& axMessages )
    {
        static_cast<Mireo_Cutscene_StaticMessageEvent*>( Get( iCutscene ).AddEvent( MCET_StaticMessage, fTime ) )->m_usBlock =
            MakeBlock( axMessages );
    }

    // As a save and a load do: what plays stops, and its controller comes back from its record.
    static void SaveAndLoad()
    {
        Mireo_ServerEntity* const pxSaved = Mireo_Entity_System::FindEntity( FIRST );
        const Test_Bytes aucRecord = Test_Save( *pxSaved );
        // The record is taken while the cutscene still plays. The deletion is flushed before the
        // new controller is made, so that two never share the GUID. The new one is given no name
        // and must get it from the record.
        pxSaved->Destroy();
        Mireo_Entity_System::FlushDeletions();
        EXPECT_TRUE( System::GetCurrentCutscenes().empty() );

        EXPECT_FALSE( Test_Load( *new Controller( FIRST ), aucRecord ).HasFailed() );
    }

private:
    // Uses three probes in a row: uProbe and the next by events, and the third as the end message.
    // The cutscene must be stored before AddMessage can find it by its index.
    static void AddCutscene( const char* szName, uint32_t uProbe )
    {
        Mireo_Cutscene* const pxCutscene = System::StoreCutscene( System::CreateCutscene( szName ) );
        pxCutscene->m_fLength = 1.0f;
        pxCutscene->m_usEndMessageBlock = ProbeBlock( uProbe + 2 );
        pxCutscene->AddActor( MIREO_CUTSCENE_ACTOR_CAMERA, "camera" );
        AddMessage( System::FindIndex( szName ), 0.2f, { Probe( uProbe ) } );
        AddMessage( System::FindIndex( szName ), 0.6f, { Probe( uProbe + 1 ) } );
    }
};
}

TEST_F( CutsceneRoads, EachMessageArrivesOnceAndNothingIsLeftBehind )
{
    // The functions are plain pointers, so the lambdas in the table capture nothing and reach the
    // cutscenes through Get.
    struct Case
    {
        const char* m_szRoad;
        void ( *m_pfnPrepare )();
        void ( *m_pfnAct )();  // 0.4 s after the start
        const char* m_szAfter; // within the next 3 s; before it is 1
    };
    constexpr auto NOTHING = [] {};
    constexpr auto SKIP = [] { Get( 0 ).Skip(); };
    // This replaces the end message of "first", so no 3 is heard on these roads and 4 follows 2.
    constexpr auto CHAIN = [] { Get( 0 ).m_usEndMessageBlock = MakeBlock( { { START, SECOND } } ); };
    const Case axCases[] = {
        { "to its end", NOTHING, NOTHING, "2 3" },
        { "skipped", NOTHING, SKIP, "2 3" },
        { "stopped", NOTHING, [] { Test_EntityWorld::Send( STOP, FIRST ); }, "" },
        { "started while it plays", NOTHING, [] { Test_EntityWorld::Send( START, FIRST ); }, "2 3" },
        { "saved and loaded", NOTHING, SaveAndLoad, "2 3" },
        { "saved again before it goes on", NOTHING,
          [] {
              // The second save is taken before a frame has run since the load, so the place in
              // the cutscene must survive even if it hasn't gone on yet.
              SaveAndLoad();
              SaveAndLoad();
          },
          "2 3" },
        { "stopped by its own message",
          [] {
              // At 0.3 s it comes before the 0.4 s at which the road is taken, so 1 has been said
              // and nothing follows.
              AddMessage( 0, 0.3f, { { STOP, FIRST } } );
          },
          NOTHING, "" },
        { "stopped by its own message while it is skipped",
          [] {
              // Lies between 2 at 0.6 s and the end. The skip sends what is left in order, so 2 is
              // heard, then the stop takes effect and 3 isn't.
              AddMessage( 0, 0.7f, { { STOP, FIRST } } );
          },
          SKIP, "2" },
        { "goes on into the second", CHAIN, NOTHING, "2 4 5 6" },
        { "skipped, but not the second", CHAIN, SKIP, "2 4 5 6" },
        { "both at once",
          [] {
              // "second" starts at 0.3 s, so its 4, 5 and 6 come at 0.5, 0.9 and 1.3 s, among the
              // 2 at 0.6 s and the 3 at 1 s.
              AddMessage( 0, 0.3f, { { START, SECOND } } );
          },
          NOTHING, "4 2 5 3 6" },
    };
    for ( const Case& xCase : axCases )
    {
        SCOPED_TRACE( xCase.m_szRoad );
        BeginWorld();
        new Controller( FIRST, "first" );
        new Controller( SECOND, "second" );
        xCase.m_pfnPrepare();

        EXPECT_EQ( Send( FIRST, { START } ), "" );
        // 24 frames are 0.4 s, and the 180 below are 3 s, enough for both cutscenes one after the
        // other.
        EXPECT_EQ( Play( 24 ), "1" );
        xCase.m_pfnAct();
        EXPECT_EQ( Play( 180 ), xCase.m_szAfter );
        EXPECT_TRUE( System::GetCurrentCutscenes().empty() );
        EXPECT_FALSE( System::s_bCameraCutsceneActive );
        EXPECT_NO_REPORTS();
    }
}

TEST_F( CutsceneRoads, TheCameraIsHeldUntilTheLastHasEnded )
{
    BeginWorld();
    Get( 0 ).Start();
    Get( 1 ).Start();
    // The one that took the camera first ends first, so the flag can't simply be cleared by
    // whoever stops.
    Get( 0 ).Stop();
    EXPECT_TRUE( System::s_bCameraCutsceneActive );
    Get( 1 ).Stop();
    EXPECT_FALSE( System::s_bCameraCutsceneActive );
}

TEST_F( CutsceneRoads, OneThatAsksForItStartsWithTheLevelButNotWithASave )
{
    BeginWorld();
    Get( 0 ).m_uFlags |= MIREO_CUTSCENE_FLAG_AUTOSTART;
    // The name is found in another case too. "second" doesn't ask to start, so no 4 is heard.
    new Controller( FIRST, "FIRST" );
    new Controller( SECOND, "second" );
    EXPECT_EQ( Play( 90 ), "1 2 3" );
    // The flag is still set, but the restored controller must not start a cutscene that had ended
    // before the save.
    SaveAndLoad();
    EXPECT_EQ( Play( 90 ), "" );
}

TEST_F( CutsceneRoads, AJoinedMachineOnlyShowsIt )
{
    BeginWorld( Test_EntityWorld::JOINED );
    Get( 0 ).Start();
    Get( 0 ).Skip();
    EXPECT_FALSE( Get( 0 ).IsPlaying() );
    // In single player the skip would have sent 1, 2 and 3.
    EXPECT_EQ( TakeProbes(), "" );
}

TEST_F( CutsceneRoads, ALoopGoesOnWhereItWouldHaveBeen )
{
    BeginWorld();
    Mireo_Cutscene& xLoop = Get( 0 );
    xLoop.m_uFlags |= MIREO_CUTSCENE_FLAG_LOOP;
    xLoop.Start();
    xLoop.Update( 0.9f );
    // 0.9 + 2.25 = 3.15 s, which is 0.15 s into the fourth round. The rounds passed over don't say
    // 1 and 2 again.
    xLoop.Update( 2.25f );
    EXPECT_NEAR( xLoop.Timer, 0.15f, 1e-4f );
    xLoop.Skip(); // it has no end to go to
    EXPECT_FALSE( xLoop.IsPlaying() );
    EXPECT_EQ( TakeProbes(), "1 2" );
}

TEST_F( CutsceneRoads, ToolsHaveOneMeasuredRenamedAndRemoved )
{
    BeginWorld();
    new Controller( FIRST, "first" );
    new Controller( SECOND, "second" );
    // The request also starts the cutscene: 30 frames are 0.5 s, enough for 4 at 0.2 s but not for
    // 5 at 0.6 s.
    System::RequestCutsceneProfile( 1 );
    EXPECT_EQ( Play( 30 ), "4" );
    ASSERT_TRUE( Get( 1 ).GetProfile() );
    EXPECT_TRUE( Get( 1 ).GetProfile()->m_bOn );
    EXPECT_NEAR( Get( 1 ).GetProfile()->m_uFrames, 30, 1 );
    EXPECT_NEAR( Get( 1 ).GetProfile()->m_fLowestFrameRate, 60.0f, 0.1f );
    System::RequestCutsceneProfile( 0 ); // not while another holds the camera
    // Had the refused request been kept, 1 would be heard here as well.
    EXPECT_EQ( Play( 60 ), "5 6" );
    EXPECT_FALSE( Get( 1 ).GetProfile()->m_bOn );

    // The name is taken, whatever its case, so nothing is renamed. A rename that succeeds keeps
    // the index.
    EXPECT_FALSE( System::RenameCutscene( "first", "SECOND" ) );
    EXPECT_TRUE( System::RenameCutscene( "first", "third" ) );
    EXPECT_EQ( System::FindIndex( "third" ), 0 );

    // What plays and is drawn by its controller is gone, and the last one has its index.
    EXPECT_TRUE( System::RenameCutscene( "third", "first" ) );
    Send( FIRST, { START } );
    System::RemoveCutscene( "first" );
    EXPECT_EQ( System::FindIndex( "second" ), 0 );
    EXPECT_FALSE( System::s_bCameraCutsceneActive );
    EXPECT_EQ( Play( 60 ), "" );
}

TEST_F( CutsceneRoads, AnActorsEventsComeAnew )
{
    BeginWorld();
    Mireo_Cutscene& xCutscene = Get( 0 );
    // The usual length of 1 s would run out in the last step, at 0.7 + 0.1 + 0.2 s.
    xCutscene.m_fLength = 0.0f;
    xCutscene.m_apxEvents[0]->SetTarget( "camera" );
    xCutscene.Start();
    xCutscene.Update( 0.7f );
    EXPECT_EQ( TakeProbes(), "1 2" );
    // The actor's events now count from 0.7 s, so his message at 0.2 s is due at 0.9 s: not yet at
    // 0.8 s, but by 1 s.
    xCutscene.RestartActorEvents( *xCutscene.m_apxActors[0] );
    xCutscene.Update( 0.1f );
    EXPECT_EQ( TakeProbes(), "" );
    xCutscene.Update( 0.2f );
    EXPECT_EQ( TakeProbes(), "1" );
}
