// Between the rounds of a match the level is put back.

#include "Entity/Dynamic/Tovak_ServerEntity_Actor.h"
#include "Entity/Event/Tovak_ServerEntity_AIMiscData.h"
#include "Entity/Tovak_EntityClass.h"
#include "LevelObjects/Test_ProvingLevel.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"
#include "Support/Test_Bytes.h"

#include <map>

namespace
{
using Server = Tovak_Game_Server_Network;

class Rounds : public Test_ProvingLevel
{
protected:
    // All but people and vehicles, which no arena has.
    static std::map<uint32_t, std::vector<uint8_t>> SaveLevel()
    {
        // A map sorted by GUID lets two snapshots be compared whole, whatever order the entities
        // are visited in. Entities already marked for deletion are left out, as they no longer
        // belong to the level.
        std::map<uint32_t, std::vector<uint8_t>> xRecords;
        Mireo_Entity_System::s_xServerEntities.ForEach( [&]( Mireo_ServerEntity& xEntity ) {
            if ( !xEntity.IsMarkedForDeletion() && !dynamic_cast<Tovak_ServerEntity_Actor*>( &xEntity ) )
                xRecords[xEntity.GetGuid()] = Test_Save( xEntity );
        } );
        return xRecords;
    }
};
}

TEST_F( Rounds, WhatIsSpentSwitchedOrGoneIsAsTheLevelMadeIt )
{
    m_xWorld.emplace( Test_EntityWorld::HOST );
    Load( true );
    Tovak_Game_Mode::SetGameModeType( TOVAK_GAME_MODE_DEATHMATCH );
    // The first snapshot is taken after a reset too, so that later ones are compared with what a
    // reset gives and not with what loading gives.
    Server::ResetLevelEntities();
    const auto xLevel = SaveLevel();
    // Guards against a level that came up nearly empty, where all comparisons below would pass for
    // nothing.
    ASSERT_GT( xLevel.size(), 80u );

    for ( const uint16_t usMsgID : { MIREO_MSG_TRIGGERED, MIREO_MSG_DEACTIVATE, MIREO_MSG_DESTRUCT } )
    {
        for ( const auto& [uGuid, aucRecord] : xLevel )
            Test_EntityWorld::Send( usMsgID, uGuid );
        Run( 60 );
        Test_TakeReports();
        const auto xAfterwards = SaveLevel();
        // The message must have changed something, or the restored level would prove nothing.
        EXPECT_NE( xAfterwards, xLevel );

        Server::ResetLevelEntities();
        // Comparing one by one names the entity that differs. An entity too many makes at() throw,
        // and one too few shows in the size below.
        for ( const auto& [uGuid, aucRecord] : SaveLevel() )
        {
            EXPECT_EQ( aucRecord, xLevel.at( uGuid ) ) << uGuid << " after message " << usMsgID;
        }
        EXPECT_EQ( SaveLevel().size(), xLevel.size() );
    }
}

TEST_F( Rounds, TheLevelsFirstMessagesGoOutInEach )
{
    m_xWorld.emplace( Test_EntityWorld::HOST );
    Load();
    std::vector<uint8_t> aucRecord;
    {
        // The starter serves only to make the record. It is destroyed at the end of this block,
        // before Create uses the same GUID again.
        Tovak_ServerEntity_AIMiscData xStarter( MIREO_GUID_TOOLSCREATEDENTITY_START );
        xStarter.m_usStartBlock = ProbeBlock( 1 );
        aucRecord = Test_Save( xStarter );
    }
    Create( MIREO_GUID_TOOLSCREATEDENTITY_START, TovakEntityClass_AIMiscData, aucRecord );
    for ( int iRound = 0; iRound < 3; ++iRound )
    {
        Server::ResetLevelEntities();
        // Exactly "1" in each round means that the start block was sent once per reset, neither
        // skipped nor repeated.
        EXPECT_EQ( TakeProbes(), "1" );
    }
}
