/*
 * Runs the level's triggers, events and bodies on the proving level and checks what they do from
 * outside. Blocks are wired to numbered probes, and Run and Send return the probes that fired, in
 * order, as a string; 60 frames make a second. The record tests save one entity of each class and
 * build it again whole, cut short, altered or damaged. The others add entities by hand, often save
 * and load them halfway, and then look at the client halves. A level must be loaded before
 * entities are added, and a reloaded entity is reached through the reference that SaveAndLoad
 * returns.
 */
#include "Damage/Tovak_Damage_Message.h"
#include "Entity/Event/Tovak_ClientEntity_EventGame.h"
#include "Entity/Event/Tovak_ServerEntity_AIMiscData.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Firepoint.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Game.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Goal.h"
#include "Entity/Event/Tovak_ServerEntity_Event_IntermittentSound.h"
#include "Entity/Event/Tovak_ServerEntity_ProximityTrigger.h"
#include "Entity/Event/Tovak_ServerEntity_RandomTrigger.h"
#include "Entity/Event/Tovak_ServerEntity_TimeObject.h"
#include "Entity/Event/Volume/Tovak_ClientEntity_SmokeManager.h"
#include "Entity/Event/Volume/Tovak_ClientEntity_Wind.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_BuildingVolume.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_AirLock.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_SmokeManager.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Wind.h"
#include "Entity/Static/Tovak_ClientEntity_Building.h"
#include "Entity/Static/Tovak_Message_StaticObject.h"
#include "Entity/Static/Tovak_ServerEntity_AirLockDoor.h"
#include "Entity/Static/Tovak_ServerEntity_Building.h"
#include "Entity/Static/Tovak_ServerEntity_PlantedObject.h"
#include "Entity/Tovak_EntityClass.h"
#include "LevelObjects/Test_ProvingLevel.h"
#include "Levels/Content_Objects.h"
#include "Network/Tovak_MsgID.h"
#include "Support/Test_Bytes.h"

#include <cstring>
#include <fstream>
#include <map>
#include <set>

using testing::ElementsAre;

namespace
{
// People, vehicles and teams have tests of their own, and so have the engine's events.
bool IsLevelObject( uint16_t usClass )
{
    // The two lists work in opposite ways. An engine class counts only if it is listed here, while
    // a project class counts unless it is listed in OTHERS. A new project class is therefore
    // tested by the record tests without any change here.
    constexpr int OF_ENGINE[] = { MireoEntityClass_StaticObject, MireoEntityClass_PickupObject, MireoEntityClass_Glass,
                                  MireoEntityClass_DestructibleLight, MireoEntityClass_AdvancedLight };
    constexpr int OTHERS[] = { TovakEntityClass_NPC,
                               TovakEntityClass_Rat,
                               TovakEntityClass_Tank,
                               TovakEntityClass_Truck,
                               TovakEntityClass_Train,
                               TovakEntityClass_Motorbike,
                               TovakEntityClass_Car,
                               TovakEntityClass_Halftrack,
                               TovakEntityClass_TaxiPlane,
                               TovakEntityClass_Launcher,
                               TovakEntityClass_ArmouredCar,
                               TovakEntityClass_Artillery,
                               TovakEntityClass_MachineGunNest,
                               TovakEntityClass_Team,
                               TovakEntityClass_ManoeuvreAdvance,
                               TovakEntityClass_ManoeuvreRush,
                               TovakEntityClass_ManoeuvreRushFire,
                               TovakEntityClass_ManoeuvreFire,
                               TovakEntityClass_ManoeuvreRegroup };
    return usClass < MireoEntityClass_FirstOfProject ? std::ranges::count( OF_ENGINE, usClass ) > 0
                                                     : std::ranges::count( OTHERS, usClass ) == 0;
}

// The GUID for entities built from records. One test also uses it as a group member that does not
// exist.
constexpr uint32_t SOME_GUID = 130000;

class LevelObjects : public Test_ProvingLevel
{
protected:
    // One of each class of the proving level, which is empty afterwards.
    std::map<uint16_t, std::vector<uint8_t>> TakeRecords()
    {
        Load( true );
        std::map<uint16_t, std::vector<uint8_t>> xRecords;
        Mireo_Entity_System::s_xServerEntities.ForEach( [&]( Mireo_ServerEntity& xEntity ) {
            // Keyed by class, so a later entity of the same class replaces the record of an
            // earlier one.
            if ( IsLevelObject( xEntity.GetClassification() ) )
                xRecords[xEntity.GetClassification()] = Test_Save( xEntity );
        } );
        Clear();
        return xRecords;
    }

    // Those that stand in the sample game's levels.
    static std::set<uint16_t> ListClassesOfLevels()
    {
        std::set<uint16_t> xClasses;
        for ( const auto& xEntry : std::filesystem::directory_iterator( Test_GetSampleGame() / "environments" ) )
        {
            if ( xEntry.path().extension() != ".ent" )
                continue;
            std::ifstream xFile( xEntry.path(), std::ios::binary );
            xFile.seekg( MIREO_FILE_SIGNATURE_SIZE );
            // Reads the head of each chunk together with the first 8 bytes of its body, and ends
            // when a full head can no longer be read.
            for ( std::array<char, Mireo_ChunkHeader::SIZE + 8> acHead; xFile.read( acHead.data(), acHead.size() ); )
            {
                uint32_t auWords[acHead.size() / 4];
                std::memcpy( auWords, acHead.data(), acHead.size() );
                // The first word is the tag, the second the size of the chunk, and the low 16 bits
                // of the sixth are the class of the entity.
                if ( auWords[0] == Mireo_Chunk_Entity::TAG )
                    xClasses.insert( uint16_t( auWords[5] ) );
                // The size includes the header, and the head has already been read, so only the
                // difference is skipped. Both are made signed because a chunk smaller than the
                // head needs a step backwards.
                xFile.seekg( long( auWords[1] ) - long( acHead.size() ), std::ios::cur );
            }
        }
        return xClasses;
    }

    static Tovak_ServerEntity_PickupObject& AddMovable( const Mireo_Vector_3& xPosition )
    {
        auto& xPickup = AddAt<Tovak_ServerEntity_PickupObject>( xPosition );
        xPickup.SetItemType( TOVAK_ITEM_MEDKIT );
        return xPickup;
    }
};
}

// ---- Records ----

// So every kind runs in the real program, where the driver's scripts use it.
TEST_F( LevelObjects, EveryKindOfEntityStandsInSomeLevelOrIsMadeInPlay )
{
    // These classes need not stand in a level. An entry whose class the factory does not know
    // fails the test, just as a known class that is found neither here nor in a level does.
    const std::set<uint16_t> xMadeInPlay = {
        TovakEntityClass_Player,
        TovakEntityClass_PlayerState,
        TovakEntityClass_Rock,
        TovakEntityClass_StickGrenade,
        TovakEntityClass_PineappleGrenade,
        TovakEntityClass_SmokeGrenade,
        TovakEntityClass_TBomb,
        TovakEntityClass_TNT,
        TovakEntityClass_Rocket,
        TovakEntityClass_Shell,
        TovakEntityClass_ReloadableRocket,
        TovakEntityClass_Dropped_Object,
    };
    Load();
    const std::set<uint16_t> xInLevels = ListClassesOfLevels();
    // Covers 1 to 0xFF and then 0x8000 to 0x80FF, jumping over the range between.
    for ( int iClass = 1; iClass < 0x8100; iClass = iClass == 0xFF ? 0x8000 : iClass + 1 )
    {
        // Drops the reports of the previous class, so that the text below belongs to this one
        // alone.
        Test_TakeReports();
        Create( SOME_GUID, uint16_t( iClass ), {} ); // an empty record makes nothing
        const std::string xReports = testing::PrintToString( Test_TakeReports() );
        // A class is known if none of these three refusals was reported. A known class also
        // complains about the empty record, but in other words.
        const bool bKnown = xReports.find( "Unknown entity type" ) == xReports.npos &&
                            xReports.find( "no longer supported" ) == xReports.npos &&
                            xReports.find( "deprecated" ) == xReports.npos;
        EXPECT_EQ( bKnown, xInLevels.contains( uint16_t( iClass ) ) || xMadeInPlay.contains( uint16_t( iClass ) ) )
            << std::hex << iClass << ' ' << xReports;
    }
}

TEST_F( LevelObjects, EveryClassComesBackFromItsRecordAndFromNoShorterOne )
{
    // Sizes for classes whose records have a fixed length. A class that is not in the table is
    // compared with its own size below, which always holds.
    const std::map<uint16_t, size_t> xFixedSizes = {
        { TovakEntityClass_GameEvent, 68 },      { TovakEntityClass_VolumeTrigger, 64 }, { TovakEntityClass_SpawnPoint, 56 },
        { TovakEntityClass_PositionMarker, 60 }, { TovakEntityClass_Volume, 48 },        { TovakEntityClass_Radio, 92 },
        { TovakEntityClass_Angrifier, 288 },     { MireoEntityClass_PickupObject, 148 }, { MireoEntityClass_AdvancedLight, 312 }
    };
    const auto xRecords = TakeRecords();
    // Compares numbers of classes, not the classes themselves: a kind that is added to the sample
    // levels must be added to the proving level too.
    EXPECT_EQ( std::ssize( xRecords ), std::ranges::count_if( ListClassesOfLevels(), IsLevelObject ) );
    for ( const auto& [usClass, aucRecord] : xRecords )
    {
        SCOPED_TRACE( testing::Message() << std::hex << usClass );
        EXPECT_EQ( aucRecord.size() % 4, 0u );
        EXPECT_EQ( aucRecord.size(), xFixedSizes.contains( usClass ) ? xFixedSizes.at( usClass ) : aucRecord.size() );

        Mireo_ServerEntity* const pxEntity = Create( SOME_GUID, usClass, aucRecord );
        ASSERT_TRUE( pxEntity );
        EXPECT_EQ( pxEntity->GetClassification(), usClass );
        EXPECT_EQ( pxEntity->GetChunkSize(), aucRecord.size() );
        // The record must come back byte for byte, so whatever is loaded must also be saved, in
        // the same order.
        EXPECT_EQ( Test_Save( *pxEntity ), aucRecord );
        EXPECT_NO_REPORTS();
        Clear();

        // Tries every shorter length in steps of a word, from nothing up to one word less than the
        // whole. Each must give exactly one report and no entity, so loading has to stop at the
        // first missing word.
        for ( size_t uSize = 0; uSize < aucRecord.size(); uSize += 4 )
        {
            EXPECT_FALSE( Create( SOME_GUID, usClass, std::span( aucRecord ).first( uSize ) ) ) << uSize;
            EXPECT_THAT( Test_TakeReports(), ElementsAre( testing::HasSubstr( "cut short" ) ) ) << uSize;
        }
        EXPECT_EQ( Mireo_Entity_System::s_xClientEntities.GetCount(), 0 );
    }
}

TEST_F( LevelObjects, ARecordThatIsTooNewOrOutOfRangeMakesOneReportAndNothingElse )
{
    const auto xRecords = TakeRecords();
    // Each case overwrites one word of a good record at the given byte offset. The rest stays
    // valid, so the single report can come from that word alone. Whoever changes the layout of a
    // record must move the offsets here.
    const struct
    {
        const char* m_szWhat;
        uint16_t m_usClass;
        size_t m_uOffset;
        uint32_t m_uWord;
    } axCases[] = { { "event version", TovakEntityClass_GameEvent, 24, 1 },
                    { "own version", TovakEntityClass_GameEvent, 44, 1 },
                    { "kind", TovakEntityClass_GameEvent, 48, 7 },
                    { "subject", TovakEntityClass_VolumeTrigger, 28, 13 },
                    { "damage block", TovakEntityClass_Explosion, 48, 44 },
                    { "members", TovakEntityClass_GroupGoalGoTo, 48, 0x7FFFFFFF },
                    { "item", MireoEntityClass_PickupObject, 24, 40 },
                    { "body's version", MireoEntityClass_StaticObject, 4, 8 },
                    { "team", MireoEntityClass_StaticObject, 8, 4 },
                    { "pane's width", MireoEntityClass_Glass, 4, std::bit_cast<uint32_t>( 101.0f ) } };
    for ( const auto& xCase : axCases )
    {
        std::vector<uint8_t> aucRecord = xRecords.at( xCase.m_usClass );
        std::memcpy( &aucRecord[xCase.m_uOffset], &xCase.m_uWord, sizeof( xCase.m_uWord ) );
        EXPECT_FALSE( Create( SOME_GUID, xCase.m_usClass, aucRecord ) ) << xCase.m_szWhat;
        EXPECT_EQ( Test_TakeReports().size(), 1u ) << xCase.m_szWhat;
    }
}

TEST_F( LevelObjects, DamagedRecordsCanBePlayed )
{
    // Nothing is expected of the damaged records but that they can be made, triggered and run.
    // Create may well refuse one, and the messages then go to a GUID without an entity. Clear
    // frees the GUID for the next round.
    for ( const auto& [usClass, aucRecord] : TakeRecords() )
    {
        Test_Fuzz( aucRecord, 40, [usClass = usClass]( std::span<const uint8_t> aucDamaged ) {
            Create( SOME_GUID, usClass, aucDamaged );
            Send( SOME_GUID, { MIREO_MSG_ACTIVATE, MIREO_MSG_TRIGGERED } );
            Run( 7 );
            Clear();
        } );
    }
}

TEST_F( LevelObjects, AJoinedMachineBuildsOnlyGlassSpawnPointsAndVolumes )
{
    // Replaces the fixture's world by one that has joined a game, which has to happen before the
    // level is loaded.
    m_xWorld.emplace( Test_EntityWorld::JOINED );
    Load( true );

    std::set<uint16_t> xServerHalves, xClientHalves;
    Mireo_Entity_System::s_xServerEntities.ForEach( [&]( auto& xHalf ) { xServerHalves.insert( xHalf.GetClassification() ); } );
    Mireo_Entity_System::s_xClientEntities.ForEach( [&]( auto& xHalf ) { xClientHalves.insert( xHalf.GetClassification() ); } );
    // The sets are ordered, so the classes are listed here from low to high.
    EXPECT_THAT( xServerHalves, ElementsAre( 6, 0x803A, 0x804D, 0x8052 ) );
    EXPECT_THAT( xClientHalves, ElementsAre( 6, 0x804D ) );

    // Its own copy of a pane is out of the way once the pane has broken.
    const uint32_t uPane = Mireo_Entity_System::s_xClientEntities
                               .FindIf( []( auto& xHalf ) { return xHalf.GetClassification() == MireoEntityClass_Glass; } )
                               ->GetGuid();
    const uint8_t aucBreak[8] = {};
    const Mireo_Message xBreak( MIREO_MSG_GLASS_BREAK, 0, aucBreak );
    // The message is handed straight to the client half and no frame is run, so the pane must be
    // gone as soon as this call returns.
    Mireo_Entity_System::FindClientEntity( uPane )->HandleMessage( &xBreak );
    EXPECT_FALSE( Mireo_Entity_System::FindEntity( uPane ) );
}

// ---- Triggers ----

TEST_F( LevelObjects, TriggersNoticeAnObjectComingAndGoing )
{
    Load();
    Tovak_ServerEntity_PickupObject& xObject = AddMovable( { 10, 0, 0 } );
    // Wires a trigger to the object: probe n when it comes and n + 10 when it goes.
    const auto fnWire = [&]( auto& xTrigger, uint32_t uProbe, bool bStaysActive ) -> auto&
    {
        xTrigger.m_xSubject = { TOVAK_TRIGGER_OBJECT, xObject.GetGuid() };
        xTrigger.m_xBlocks.m_usOnTriggered = ProbeBlock( uProbe );
        xTrigger.m_xBlocks.m_usOnUntriggered = ProbeBlock( uProbe + 10 );
        xTrigger.m_bStaysActive = bStaysActive;
        return xTrigger;
    };
    // The box does not stay active, so it fires once and never tells that the object has left. The
    // ball does both, again and again.
    auto& xOnce = fnWire( Add<Tovak_ServerEntity_VolumeTrigger>( true ), 1, false );
    xOnce.m_xBox = { -2, 2, -1, 1, -2, 2 };
    auto* pxBall = &fnWire( Add<Tovak_ServerEntity_ProximityTrigger>( true ), 2, true );
    pxBall->m_fRadius = 2;

    const auto fnMove = [&]( const Mireo_Vector_3& xTo ) {
        xObject.SetPosition( xTo );
        return Run( 3 );
    };
    EXPECT_EQ( Run( 3 ), "" );
    // { 2, 0, 2 } lies exactly on the edges of the box, which belong to it, but 2.83 from the
    // centre of the ball, whose radius is 2. The next point is 1.41 away.
    EXPECT_EQ( fnMove( { 2, 0, 2 } ), "1" ); // the corner of the box, outside the ball
    EXPECT_EQ( fnMove( { 1, 0, 1 } ), "2" );
    pxBall = &SaveAndLoad( *pxBall );
    // The ball was saved with the object inside and must remember that, or it would fire a second
    // time here.
    EXPECT_EQ( Run( 3 ), "" );
    // An inactive object counts as gone although it has not moved. The box stays silent, as it is
    // already spent.
    xObject.SetInactive( true );
    EXPECT_EQ( Run( 3 ), "12" );
    xObject.SetInactive( false );
    EXPECT_EQ( Run( 3 ), "2" );
    Send( xOnce.GetGuid(), { MIREO_MSG_RESET_TRIGGER } );
    // The object is still inside the box, so a reset trigger fires again without any movement.
    EXPECT_EQ( Run( 3 ), "1" );
}

TEST_F( LevelObjects, OneChargeServesOneTriggerOfItsKind )
{
    Load();
    using Trigger = Tovak_ServerEntity_VolumeTrigger;
    // Two triggers of the same kind and one of another share a box. Both TNT triggers play the
    // same probe, so a second one firing would show as "10 10".
    for ( const Tovak_Trigger_Kind eKind : { TOVAK_TRIGGER_TNT, TOVAK_TRIGGER_TNT, TOVAK_TRIGGER_BOMB } )
    {
        Trigger& xTrigger = Add<Trigger>( true );
        xTrigger.m_xSubject.m_eKind = eKind;
        xTrigger.m_xBox = { -2, 2, -1, 1, -2, 2 };
        xTrigger.m_xBlocks.m_usOnTriggered = ProbeBlock( eKind );
    }

    // The box ends at x = 2. A charge one unit outside must still count.
    constexpr Mireo_Vector_3 PLANTED_FROM_OUTSIDE = { 3, 0, 0 };
    auto* const pxCharge = Tovak_ServerEntity_PlantedObject::Create( TOVAK_ITEM_TNT, MIREO_GUID_UNREGISTERED,
                                                                     PLANTED_FROM_OUTSIDE, MIREO_IDENTITY_3X3 );
    EXPECT_EQ( Run( 2 ), "" );
    // Planting alone uses up no trigger; only arming does, after which one TNT trigger is left
    // waiting.
    EXPECT_EQ( Trigger::GetTypeCounter( TOVAK_TRIGGER_TNT ), 2 );
    pxCharge->Arm();
    EXPECT_EQ( Run( 2 ), "10" );
    SaveAndLoad( *pxCharge );
    // The charge keeps across the save that it has served a trigger. Otherwise the second TNT
    // trigger would take it now.
    EXPECT_EQ( Run( 2 ), "" );
    EXPECT_EQ( Trigger::GetTypeCounter( TOVAK_TRIGGER_TNT ), 1 );
    // This one takes an item rather than a kind of trigger. The bomb trigger is still waiting,
    // while no trigger waits for a rock.
    EXPECT_TRUE( Trigger::IsTypeCounterPositive( TOVAK_ITEM_BOMB ) );
    EXPECT_FALSE( Trigger::IsTypeCounterPositive( TOVAK_ITEM_ROCK ) );
}

TEST_F( LevelObjects, ATriggerLearnsThatEitherOfItsChargesHasGoneOff )
{
    Load();
    using Charge = Tovak_ServerEntity_PlantedObject;
    // Both charges lie in the box of one trigger. Each is set off first in turn, so the result may
    // not depend on which of them the trigger noticed.
    for ( const size_t uFirst : { 0, 1 } )
    {
        auto& xTrigger = Add<Tovak_ServerEntity_VolumeTrigger>( true );
        xTrigger.m_xSubject.m_eKind = TOVAK_TRIGGER_TNT;
        xTrigger.m_xBox = { -40, 2, -1, 1, -2, 2 };
        xTrigger.m_bStaysActive = true;
        xTrigger.m_xBlocks.m_usOnUntriggered = ProbeBlock( 1 );

        constexpr float OUT_OF_REACH = -30; // of the other's blast
        std::array<Charge*, 2> apxCharges = {};
        for ( size_t u = 0; const float fX : { 0.0f, OUT_OF_REACH } )
        {
            apxCharges[u] = Charge::Create( TOVAK_ITEM_TNT, MIREO_GUID_UNREGISTERED, { fX, 0, 0 }, MIREO_IDENTITY_3X3 );
            apxCharges[u++]->Arm();
        }
        // Only the going is wired to a probe, so the arming shows nothing.
        EXPECT_EQ( Run( 2 ), "" );
        apxCharges[uFirst]->Kill();
        EXPECT_EQ( Run( 2 ), "1" ) << uFirst;
        // The trigger goes before the other charge is cancelled, so that the cancelling cannot
        // play a probe into the next pass.
        delete &xTrigger;
        apxCharges[1 - uFirst]->Cancel();
        Run( 2 );
    }
}

TEST_F( LevelObjects, TimedTriggersKeepTheirTimesAcrossASave )
{
    Load();
    auto* pxLine = &Add<Tovak_ServerEntity_TimeObject>( true );
    // The steps are given out of order on purpose and must run by their times.
    pxLine->m_axSteps = { { 1.05f, ProbeBlock( 2 ) }, { 0.25f, ProbeBlock( 1 ) } };
    pxLine->m_xBlocks.m_usOnTriggered = ProbeBlock( 3 );
    // Half a second has passed, so only the step at 0.25 s has run. After the load the clock goes
    // on from there: a restarted one would play "1" again in the next 30 frames. The trigger's own
    // block follows the last step.
    EXPECT_EQ( Run( 30 ), "1" );
    pxLine = &SaveAndLoad( *pxLine );
    EXPECT_EQ( Run( 30 ), "" );
    EXPECT_EQ( Run( 120 ), "2 3" );
    // Activating a finished line starts it from the beginning.
    Send( pxLine->GetGuid(), { MIREO_MSG_ACTIVATE } );
    EXPECT_EQ( Run( 30 ), "1" );
    delete pxLine;

    for ( const bool bRepeats : { false, true } )
    {
        auto& xRandom = Add<Tovak_ServerEntity_RandomTrigger>( bRepeats, true );
        xRandom.m_fMinSeconds = 1.0f;
        xRandom.m_fMaxSeconds = 1.2f;
        xRandom.m_xBlocks.m_usOnTriggered = ProbeBlock( 4 );
        // 55 frames are 0.92 s, less than the shortest wait. With 20 more it is 1.25 s, more than
        // the longest, so the trigger must have fired if the load kept its time.
        EXPECT_EQ( Run( 55 ), "" );
        SaveAndLoad( xRandom );
        EXPECT_EQ( Run( 20 ), "4" );
        // The first firing comes between frames 60 and 72, the second between 120 and 144 and a
        // third not before 180. This run ends at 155, so a repeating trigger fires exactly once in
        // it.
        EXPECT_EQ( Run( 80 ), bRepeats ? "4" : "" );
    }
}

// ---- Events ----

TEST_F( LevelObjects, TheFirstMessagesGoOutOnce )
{
    Load();
    using Starter = Tovak_ServerEntity_AIMiscData;
    auto& xStarter = Add<Starter>();
    xStarter.m_usStartBlock = ProbeBlock( 1 );
    const auto fnStart = [&] {
        Starter::StartLevel();
        return Run( 1 );
    };
    EXPECT_EQ( fnStart(), "1" );
    EXPECT_EQ( fnStart(), "" );
    SaveAndLoad( xStarter );
    // That the start has been made is part of the record, so loading a saved level does not send
    // the first messages again.
    EXPECT_EQ( fnStart(), "" );
}

TEST_F( LevelObjects, AnObjectiveIsSettledOnceAndItsClientHalfKnows )
{
    Load();
    auto& xObjective = Add<Tovak_ServerEntity_Event_Game>( false, TOVAK_GOAL_OTHER_OBJECTIVE, 7 );
    xObjective.m_xBlocks.m_usOnTriggered = ProbeBlock( 1 );
    xObjective.m_xBlocks.m_usOnUntriggered = ProbeBlock( 2 );
    // No frame has run yet, so the events are updated by hand before the client's entry is looked
    // up. The reference to its flags is kept, and later changes are read through it.
    Tovak_ServerEntity_Event::UpdateAll();
    const auto& xKnown = Tovak_ClientEntity_EventGame::s_xEventList.FindObject( xObjective.GetGuid() )->GetFlags();

    // The objective is not active yet, so it ignores the trigger.
    EXPECT_EQ( Send( xObjective.GetGuid(), { MIREO_MSG_TRIGGERED } ), "" );
    // The first result counts: once it has failed, the completion that follows is ignored. A reset
    // makes it open again, and then the completion wins over the later failure.
    EXPECT_EQ( Send( xObjective.GetGuid(), { MIREO_MSG_ACTIVATE, MIREO_MSG_UNTRIGGERED, MIREO_MSG_TRIGGERED } ), "2" );
    Run( 7 );
    EXPECT_TRUE( xKnown.m_bVisible && xKnown.m_bFailed && !xKnown.m_bCompleted && xKnown.m_iOrder == 7 );
    EXPECT_EQ( Send( xObjective.GetGuid(),
                     { MIREO_MSG_RESET_TRIGGER, MIREO_MSG_TRIGGERED, MIREO_MSG_TRIGGERED, MIREO_MSG_UNTRIGGERED } ),
               "1" );
    Run( 7 );
    EXPECT_TRUE( xKnown.m_bVisible && !xKnown.m_bFailed && xKnown.m_bCompleted );
    EXPECT_FALSE( xObjective.IsMarkerShown() );
}

TEST_F( LevelObjects, AGoalIsGivenAgainAfterALoadUntilItIsReported )
{
    // Stands in for a person who takes orders. It notes the size of each message, understood or
    // not, and leaves the decoding to the goal's own CopyGoalData.
    struct Soldier : Tovak_ServerEntity_PhysicalObject
    {
        // Mireo_ServerEntity is a virtual base, so the most derived class has to construct it.
        explicit Soldier( uint32_t uGuid ) : Mireo_ServerEntity( uGuid ) {}
        void Update() override {}
        bool HandleMessage( const Mireo_Message* pxMessage ) override
        {
            m_auSizes.push_back( pxMessage->GetDataSize() );
            using Goal = Tovak_ServerEntity_Event_Goal;
            return Goal::CopyGoalData( Goal::GetKindOfMessage( *pxMessage ), *pxMessage, m_xOrder );
        }
        std::vector<uint32_t> m_auSizes;
        GenericGoalData m_xOrder;
    };
    Load();
    Soldier &xFirst = Add<Soldier>(), &xSecond = Add<Soldier>();
    for ( const TovakGoalKind eKind : { TovakGoalKind_Halt, TovakGoalKind_ChangeTeam } )
    {
        auto& xGoal = Add<Tovak_ServerEntity_Event_Goal>( eKind );
        xGoal.m_uOwnerGuid = xFirst.GetGuid();
        // Deactivated at once, so that neither goal is given again by the later updates and
        // disturbs the sizes that are counted below.
        Send( xGoal.GetGuid(), { MIREO_MSG_ACTIVATE, MIREO_MSG_DEACTIVATE } );
    }
    EXPECT_TRUE( xFirst.m_xOrder.ChangesTeam() );

    auto* pxGoal = &Add<Tovak_ServerEntity_Event_GroupGoal>( TovakGoalKind_GoTo );
    // The member in the middle does not exist, and the one after it must still get the order.
    pxGoal->m_auMembers = { xFirst.GetGuid(), SOME_GUID, xSecond.GetGuid() };
    pxGoal->m_xPosition = { 1, 2, 3 };
    pxGoal->m_fSeconds = 4;
    pxGoal->m_xBlocks.m_usOnTriggered = ProbeBlock( 1 );
    Send( pxGoal->GetGuid(), { MIREO_MSG_ACTIVATE } );
    pxGoal = &SaveAndLoad( *pxGoal );
    // Activating gave the goal once, and this update after the load gives it again because no one
    // has reported it done.
    Tovak_ServerEntity_Event::UpdateAll();
    EXPECT_TRUE( xSecond.m_xOrder.m_bValid && xSecond.m_xOrder.m_xPosition.z == 3 && xSecond.m_xOrder.m_fSeconds == 4 );

    // The order carries the GUID of its goal, which is how a soldier reports back. One report
    // settles it for the whole group, and the second is ignored.
    EXPECT_EQ( Send( xSecond.m_xOrder.m_uGoalGuid, { MIREO_MSG_TRIGGERED, MIREO_MSG_TRIGGERED } ), "1" );
    Tovak_ServerEntity_Event::UpdateAll();
    // The two single goals came first, with 28 and 40 bytes. The group goal was given on
    // activation and after the load, 36 bytes each. The update just above adds nothing, as the
    // goal is settled.
    EXPECT_THAT( xFirst.m_auSizes, ElementsAre( 28, 40, 36, 36 ) );
    Send( pxGoal->GetGuid(), { MIREO_MSG_RESET_TRIGGER } );
    // A reset gives the goal anew at once, without waiting for an update.
    EXPECT_EQ( xFirst.m_auSizes.size(), 5u );

    Test_EntityWorld::SendWord( TOVAK_MSG_GOALUPDATE, xFirst.GetGuid(), TovakGoalKind_Hold );
    EXPECT_REPORT( "Error, goal not understood" );
    // A message that is not understood leaves the earlier order as it was.
    EXPECT_EQ( xFirst.m_xOrder.m_eKind, TovakGoalKind_GoTo );
}

TEST_F( LevelObjects, AMaskingSoundCoversItsRangeWhileItRuns )
{
    Load();
    using Sound = Tovak_ServerEntity_Event_MaskingSound;
    Sound& xGuns = Add<Sound>();
    xGuns.m_fMinPause = xGuns.m_fMaxPause = 1;
    xGuns.m_fLength = 0.5f;
    xGuns.m_fRange = 50;

    std::string xMasked;
    for ( int iStep = 0; iStep < 12; ++iStep )
    {
        // The samples fall at 0.13 s and every quarter of a second after that, clear of the
        // changes. The sound pauses for 1 s and lasts 0.5 s, so it runs from 1 to 1.5 s, which
        // covers samples five and six, and again from 2.5 to 3 s.
        Run( iStep == 0 ? 8 : 15 );
        xMasked += Sound::IsMasked( { 49, 0, 0 } ) ? '#' : '.';
        EXPECT_FALSE( Sound::IsMasked( { 51, 0, 0 } ) );
    }
    EXPECT_EQ( xMasked, "....##....##" );
}

TEST_F( LevelObjects, AFirepointIsHeldByOneAndRunsOut )
{
    Load();
    using Firepoint = Tovak_ServerEntity_Event_Firepoint;
    Firepoint &xNear = Add<Firepoint>(), &xFar = Add<Firepoint>();
    xFar.m_xPosition = { 5, 0, 0 };
    constexpr Mireo_Vector_3 AHEAD = { 0, 0, 50 };
    // Neither point serves a target behind it. For one ahead, the nearer of the two is chosen.
    EXPECT_EQ( Firepoint::FindFree( {}, -AHEAD ), nullptr );
    EXPECT_EQ( Firepoint::FindFree( {}, AHEAD ), &xNear );
    EXPECT_TRUE( xNear.Reserve( 1000, 0.5f ) && !xNear.Reserve( 1001, 0.5f ) );
    // Someone who does not hold the point cannot release it, so it stays taken in the loop below.
    xNear.Release( 1001 );
    for ( int iFrame = 0; iFrame < 32; ++iFrame )
    {
        // Half a second is 30 frames. The last three passes are left unchecked, so the reservation
        // may end a frame early or late, but after 32 frames it must be over.
        EXPECT_TRUE( iFrame > 28 || Firepoint::FindFree( {}, AHEAD ) == &xFar );
        Run( 1 );
        Firepoint::UpdateAll();
    }
    EXPECT_TRUE( xNear.IsFree() && xFar.GetNavigationNode() >= 0 );
}

TEST_F( LevelObjects, WindAndSmokeReachTheirClientHalves )
{
    Load();
    EXPECT_EQ( Tovak_ClientEntity_Wind::GetWindVector(), Mireo_Vector_3{} );
    // Strength may vary between limits and the direction may wander. The vertical part of the
    // direction, 5, is dropped, leaving a wind along x.
    Tovak_ServerEntity_Wind::SetWind( 0.2f, 0.4f, 1.0f, { 3, 5, 0 } );
    std::set<int> xStrengths;
    for ( int iSample = 0; iSample < 60; ++iSample )
    {
        Run( 60 );
        const Mireo_Vector_3 xWind = Tovak_ClientEntity_Wind::GetWindVector();
        // 0.93 allows the direction to stray about 21 degrees from x.
        EXPECT_TRUE( xWind.y == 0 && xWind.Normalised().x > 0.93f && xWind.Magnitude() > 0.18f && xWind.Magnitude() <= 1 );
        // Sorts the strengths into steps of 0.05. At least three different ones must turn up in a
        // minute, or the wind would be standing still.
        xStrengths.insert( int( xWind.Magnitude() * 20 ) );
    }
    EXPECT_GE( xStrengths.size(), 3u );

    auto& xSmoke = Add<Tovak_ServerEntity_SmokeManager>();
    xSmoke.m_fChangeSpeed = 0.5f;
    Send( xSmoke.GetGuid(), { MIREO_MSG_ACTIVATE } );
    // The alpha rises by 0.5 a second: 0.5 after one second, and held at 1 after two and a half.
    Run( 60 );
    auto& xShown = dynamic_cast<Tovak_ClientEntity_SmokeManager&>( *Mireo_Entity_System::FindClientEntity( xSmoke.GetGuid() ) );
    EXPECT_NEAR( xShown.GetCurrentAlpha(), 0.5f, 0.02f );
    Run( 90 );
    EXPECT_EQ( xShown.GetCurrentAlpha(), 1.0f );
    Send( xSmoke.GetGuid(), { MIREO_MSG_DEACTIVATE, MIREO_MSG_RESET_TRIGGER } );
    Run( 30 );
    // Neither message makes the smoke fade again.
    EXPECT_EQ( xShown.GetCurrentAlpha(), 1.0f );
}

TEST_F( LevelObjects, ATurnedVolumeKnowsItsInside )
{
    Load();
    // The sizes are half lengths, and the turn of 45 degrees lays the long axis along { 1, 0, -1
    // }. The first point is 2.83 along that axis, within 4. The second is as far along the short
    // one, where only 1 is allowed.
    Add<Tovak_ServerEntity_BuildingVolume>().m_xVolume = {
        0, { 10, 0, 0 }, { 4, 1, 1 }, Mireo_Quat::FromAxisAngle( Mireo_Maths::Deg90 / 2, { 0, 1, 0 } )
    };
    EXPECT_TRUE( Tovak_ServerEntity_BuildingVolume::IsPointInside( { 12, 0, -2 } ) );
    EXPECT_FALSE( Tovak_ServerEntity_BuildingVolume::IsPointInside( { 12, 0, 2 } ) );
}

// ---- Bodies ----

TEST_F( LevelObjects, AClientObjectTakesEqualAndNewerRecordsButNoLateOnes )
{
    Load();
    auto& xCrate = AddAt<Tovak_ServerEntity_StaticObject>( { 5, 0, 5 }, CONTENT_SHAPE_CRATE );
    Run( 7 );
    Tovak_ClientEntity_PhysicalObject& xShown = *Tovak_ClientEntity_PhysicalObject::FindByGuid( xCrate.GetGuid() );

    const struct
    {
        float m_fTime;
        // Inactive on the server means hidden on the client. The record of 9.5 comes after that of
        // 10 and is ignored, so the object stays hidden. A second record of 10 is taken, since an
        // equal time is not late.
        bool m_bInactive, m_bHidden;
    } axCases[] = { { 10, true, true }, { 9.5f, false, true }, { 10, false, false }, { 11, true, true } };
    for ( const auto& xCase : axCases )
    {
        xCrate.SetInactive( xCase.m_bInactive );
        Tovak_Message_StaticObject::Pack( xCrate ).Apply( xShown, xCase.m_fTime );
        EXPECT_EQ( xShown.IsHidden(), xCase.m_bHidden ) << xCase.m_fTime;
    }
}

TEST_F( LevelObjects, ABuildingLosesThePartThatIsHitTwice )
{
    Load();
    auto& xHouse = AddAt<Tovak_ServerEntity_Building>( { 20, 0, 20 } );
    xHouse.GetDynamicObject()->SetOrientationFromDirection( { 0, 0, -1 } );
    // Asks for probe 1 when part 1 is gone; the states for lost parts are counted up from that of
    // the first.
    xHouse.AddStateMessage( { Tovak_ServerEntity_Building::DAMAGE_STATE_FIRST_PART_GONE + 1, ProbeBlock( 1 ) } );
    Run( 7 );
    auto& xShown = dynamic_cast<Tovak_ClientEntity_Building&>( *Mireo_Entity_System::FindClientEntity( xHouse.GetGuid() ) );
    // Sends a ray through the left bay at a given height. What it meets on the client shows how
    // much of the bay still stands.
    const auto fnRayHits = [&]( float fHeight ) {
        Mireo_LOS_OutputData xOutput;
        return xShown.LineCheck( { { 23, -fHeight, 0 }, { 0, 0, 1 } }, xOutput );
    };

    // It is turned round, so its left bay is in the east.
    float fDistance = 0;
    const int iPart = xHouse.FindNearestPart( { 23, -5, 16 }, fDistance );
    EXPECT_EQ( iPart, 1 );
    EXPECT_NEAR( fDistance, 1.35f, 0.01f );
    EXPECT_TRUE( fnRayHits( 5.4f ) );

    const Tovak_ImpactData xBlast = { .m_usFlags = TOVAK_IMPACT_BUILDING_BLAST, .m_sBone = int16_t( iPart ) };
    xHouse.ApplyDamage( xBlast, MIREO_GUID_UNREGISTERED );
    // The first blast damages the part: the bay is lower than 5.4 but still higher than 3.5, and
    // no message goes out yet.
    EXPECT_EQ( Run( 7 ), "" );
    EXPECT_TRUE( !fnRayHits( 5.4f ) && fnRayHits( 3.5f ) );
    // The second blast removes the part and the third finds it gone already, so the probe must
    // fire once and not twice.
    for ( int iBlast = 0; iBlast < 2; ++iBlast )
        xHouse.ApplyDamage( xBlast, MIREO_GUID_UNREGISTERED );
    EXPECT_EQ( Run( 7 ), "1" );
    EXPECT_TRUE( !fnRayHits( 3.5f ) && fnRayHits( 2 ) );
    // A part that is gone is no longer found, so the same point now belongs to its neighbour.
    EXPECT_EQ( xHouse.FindNearestPart( { 23, -5, 16 }, fDistance ), 0 );
}

TEST_F( LevelObjects, AnAirLockNeverHasBothDoorsOpen )
{
    Load();
    using Door = Tovak_ServerEntity_AirLockDoor;
    auto& xLock = Add<Tovak_ServerEntity_Event_AirLock>();
    Door* apxDoors[] = { &AddAt<Door>( { 20, 0, 0 }, CONTENT_SHAPE_GATE ), &AddAt<Door>( { 20, 0, 4 }, CONTENT_SHAPE_GATE ) };
    for ( const int iDoor : { 0, 1 } )
    {
        // A door opens by moving 2 along x, which the positions of the client halves show below:
        // 22 is open and 20 is shut.
        apxDoors[iDoor]->m_xOffset = { 2, 0, 0 };
        xLock.m_auDoorGuids[iDoor] = apxDoors[iDoor]->GetGuid();
    }

    // Each trigger changes sides: it shuts the open door and then opens the other. The check runs
    // after every frame, because an overlap might last just one.
    for ( const int iOpening : { 0, 1, 0 } )
    {
        Send( xLock.GetGuid(), { MIREO_MSG_TRIGGERED } );
        for ( int iFrame = 0; iFrame < 130; ++iFrame )
        {
            Run( 1 );
            ASSERT_TRUE( apxDoors[0]->IsShut() || apxDoors[1]->IsShut() );
            // Saves the first door in the middle of its movement. The lock knows its doors by
            // GUID, so it finds the new one, but the pointer here has to be replaced.
            if ( iFrame == 30 )
                apxDoors[0] = &SaveAndLoad( *apxDoors[0] );
        }
        EXPECT_TRUE( apxDoors[iOpening]->IsOpen() );
        for ( const int iDoor : { 0, 1 } )
        {
            const auto* pxShown = Tovak_ClientEntity_PhysicalObject::FindByGuid( apxDoors[iDoor]->GetGuid() );
            EXPECT_NEAR( pxShown->GetPosition().x, iDoor == iOpening ? 22 : 20, 0.001f );
        }
    }

    // Triggered twice, as by one who stands in the way and then steps back.
    for ( const int iFrames : { 30, 130 } )
    {
        Send( xLock.GetGuid(), { MIREO_MSG_TRIGGERED } );
        Run( iFrames );
    }
    // The second trigger turns the change round halfway, so the first door, which was open before,
    // is open again. Had it been ignored, the other one would stand open.
    EXPECT_TRUE( apxDoors[0]->IsOpen() && apxDoors[1]->IsShut() );
}

TEST_F( LevelObjects, ALevelAtRestSendsAndAllocatesNothing )
{
    Load();
    for ( int i = 0; i < 100; ++i )
    {
        // Rows are 2 apart along z, and each has two static objects and a movable one with a
        // trigger around the first.
        const Mireo_Vector_3 xPlace = { 20, 0, 2.0f * float( i ) };
        AddAt<Tovak_ServerEntity_StaticObject>( xPlace, CONTENT_SHAPE_CRATE );
        AddAt<Tovak_ServerEntity_StaticObject>( xPlace + Mireo_Vector_3{ 2, 0, 0 }, CONTENT_SHAPE_BARREL );
        AddMovable( xPlace + Mireo_Vector_3{ 4, 0, 0 } );
        Add<Tovak_ServerEntity_VolumeTrigger>( true ).m_xBox = Mireo_AABB::FromCentre( xPlace, { 1, 1, 1 } );
    }
    Run( 20 );
    // Three objects in each of 100 rows; the triggers have no client halves.
    EXPECT_EQ( Mireo_Entity_System::s_xClientEntities.GetCount(), 300 );

    // Static, because a lambda that is passed as a plain function pointer cannot capture anything.
    static int s_iMessages = 0;
    Mireo_Network::s_pfnObserveMessage = []( const Mireo_Message* ) { ++s_iMessages; };
    // Counting starts after the 20 frames above, in which the new entities may still send and
    // allocate.
    const uint64_t uAllocations = Test_CountAllocations();
    Run( 120 );
    EXPECT_EQ( Test_CountAllocations(), uAllocations );
    EXPECT_EQ( s_iMessages, 0 );
}
