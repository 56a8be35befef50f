// The rules of the network modes on the server: roles, teams, kits, who wins, and votes. There is no other machine, and no level
// but a floor.

#include "Animation/Tovak_Animation_Table.h"
#include "Dynamics/Mireo_Dynamic_Extents.h"
#include "Entity/Event/Tovak_ServerEntity_SpawnPoint.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_MultiplayerVolume.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Static/Tovak_ServerEntity_AssassinationTarget.h"
#include "Entity/Static/Tovak_ServerEntity_PickupObject.h"
#include "Entity/Tovak_Extents.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Spawn_System.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server_Assassination.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server_Manhunt.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server_TeamDeathmatch.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"
#include "Multiplayer/Tovak_Game_Server_State.h"
#include "Multiplayer/Tovak_Match_Console.h"
#include "Multiplayer/Tovak_Multiplayer_Voting_System.h"
#include "Network/Mireo_MessageRecords.h"
#include "Network/Tovak_MsgID.h"
#include "Network/Tovak_Server.h"
#include "Scoring/Tovak_MP_Stats.h"
#include "Scoring/Tovak_Score_System.h"
#include "Scoring/Tovak_Team_Score.h"
#include "Support/Test_EntityWorld.h"
#include "Support/Test_GameFolders.h"
#include "Support/Test_World.h"

#include <set>

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
std::vector<std::pair<int, uint32_t>> s_axLines; // the console's numbered ones, and to whom they went

// Hooked in by the fixture to overhear the network layer. The id is tested before Read, so only
// console lines are read, and one whose Read fails is left out.
void Listen( const Mireo_Message* pxMessage )
{
    if ( Tovak_Message_Console xLine; pxMessage->GetMsgID() == TOVAK_MSG_CONSOLE && pxMessage->Read( xLine ) )
        s_axLines.push_back( { xLine.m_iType, pxMessage->m_uFrom } );
}

// The state that the rules work on is global, so a test calls Play to set it up before it uses
// them, and the destructor clears it for the next one.
class MatchRules : public testing::Test
{
protected:
    MatchRules()
    {
        m_xLevel.AddFloor( -100, 100, -100, 100 ).Build();
        Mireo_Dynamic_Extents::SetHandler( Tovak_Extents::GetEntityExtents );
        Tovak_Animation_Table::BuildLookupTables();
        Mireo_Network::s_pfnObserveMessage = Listen;

        // Nothing has client halves here.
        Mireo_Entity_System::s_xProjectHooks.m_pfnCreateClientEntity = []( const Mireo_Message* pxMessage ) {
            return pxMessage->GetMsgID() != MIREO_MSG_DESTRUCT;
        };
    }

    ~MatchRules() override
    {
        Mireo_Network::s_pfnObserveMessage = nullptr;
        s_axLines.clear();
        Tovak_Score_System::ShutdownServer();
        g_xServerState = {};
        Mireo_Entity_System::Reset();
        Mireo_Dynamic_Extents::SetHandler( nullptr );
    }

    // A match that is being played.
    Tovak_Mode_Options& Play( Tovak_Game_Mode_Type eMode, uint32_t uPlayers )
    {
        Tovak_Game_Mode::SetGameModeData( Tovak_Game_Mode_Data( eMode ) );
        g_xServerState = {};
        g_xServerState.m_bInitialised = g_xServerState.m_bNetwork = true;
        g_xServerState.m_eMatchState = TOVAK_MATCH_PLAYING;
        g_xServerState.m_fElapsedTime = 20.0f;
        Tovak_Score_System::InitialiseServer();
        for ( uint32_t uPlayer = 0; uPlayer < uPlayers; ++uPlayer )
            AddPlayer( MIREO_GUID_PLAYER_START + uPlayer );
        Tovak_Game_Server_Network::ResetLeaders();
        Tovak_Game_Server_Network::ResetAnnouncements();
        // Returned by reference, so that a test can change a limit or a share in place once the
        // players are there.
        return Tovak_Game_Options::GetModeOptions( Tovak_Game_Mode::GetGameOptions() );
    }

    // Makes both halves of a player, the record in the client list and the entity in the world,
    // under one guid; the helpers below expect to find both. The entity comes from new and is not
    // held here: it is looked up by its guid.
    static Tovak_ServerEntity_Player& AddPlayer( uint32_t uPlayer )
    {
        Tovak_Client_Record xClient;
        xClient.m_uGuid = uPlayer;
        xClient.m_bActive = true;
        Mireo_String::Format( xClient.m_wszName, u"Player %d", uPlayer );
        g_xServerState.m_xClients.AddClient( xClient );
        return *new Tovak_ServerEntity_Player( uPlayer );
    }

    // The number is the distance from MIREO_GUID_PLAYER_START and not a place in a list: a player
    // added as START + 6 is number 6. He must exist, as the result of the search is used without a
    // test for null.
    static Tovak_ServerEntity_Player& GetPlayer( int iPlayer )
    {
        return *Tovak_ServerEntity_Player::FindByGuid( MIREO_GUID_PLAYER_START + static_cast<uint32_t>( iPlayer ) );
    }

    static Tovak_Client_Record& GetClient( int iPlayer )
    {
        return *g_xServerState.m_xClients.FindClientInfo( GetPlayer( iPlayer ).GetGuid(), true );
    }

    // One digit for the team of each active client, in the order of the list. Five Germans and a
    // Russian give "222223", so 2 is German and 3 is Russian; in the modes with roles, 3 is the
    // hunted or the assassin. Each active client needs an entity here.
    static std::string GetTeams()
    {
        std::string xTeams;
        for ( const Tovak_Client_Record& xClient : g_xServerState.m_xClients.GetActiveClients() )
            xTeams += static_cast<char>( '0' + Tovak_ServerEntity_Player::FindByGuid( xClient.m_uGuid )->m_eTeam );
        return xTeams;
    }

    // The numbers of the lines, each once.
    static std::set<int> TakeLines()
    {
        std::set<int> aiLines;
        // The exchange leaves the list empty, so each call tells only of what was said since the
        // last one. The set also drops the order and the number of hearers.
        for ( const auto& [iType, uPlayer] : std::exchange( s_axLines, {} ) )
            aiLines.insert( iType );
        return aiLines;
    }

    Test_GameFolders m_xFolders;
    Test_World m_xLevel;
    Test_EntityWorld m_xWorld{ Test_EntityWorld::HOST };
};
}

// ---- Roles and teams

TEST( MatchTables, AShareOfThePlayersHasTheSpecialRole )
{
    using Roles = Tovak_Game_Mode_Strategy_Server_Roles;
    // The product is rounded, with halves going to the even number: 5 * 0.5 = 2.5 gives 2, but 7 *
    // 0.5 = 3.5 gives 4. A single player still gets the role, although 0.25 would round to none.
    constexpr struct
    {
        int m_iPlayers;
        float m_fShare;
        int m_iExpected;
    } axCases[] = { { 0, 0.25f, 0 }, { 1, 0.25f, 1 }, { 8, 0.25f, 2 }, { 5, 0.5f, 2 }, { 7, 0.5f, 4 }, { 5, 1.0f / 3, 2 } };
    for ( const auto& [iPlayers, fShare, iExpected] : axCases )
        EXPECT_EQ( Roles::GetNumberOfTurns( iPlayers, fShare ), iExpected ) << iPlayers;
}

TEST( MatchTables, ATeamChangeMustNotMakeTheTeamsMoreUneven )
{
    // The counts are those before the change, and from 0 a player is added without leaving either
    // side. In these rows a change is allowed if the sizes then differ by two at most: joining the
    // Germans at 1:0 makes 2:0 and is allowed, at 2:0 it makes 3:0 and is not. A move between the
    // teams shifts the gap by two, so from Russian to German 2:2 becomes 3:1 and passes, while 3:2
    // would become 4:1.
    constexpr struct
    {
        int m_eFrom, m_eTo, m_iGermans, m_iRussians;
        bool m_bAllowed;
    } axCases[] = {
        { 0, 2, 2, 0, false }, { 0, 2, 1, 0, true },  { 0, 3, 1, 2, true },  { 0, 3, 1, 3, false },
        { 3, 2, 2, 2, true },  { 3, 2, 3, 2, false }, { 2, 3, 2, 3, false }, { 2, 3, 3, 2, true },
    };
    for ( const auto& [eFrom, eTo, iGermans, iRussians, bAllowed] : axCases )
        EXPECT_EQ( Tovak_Game_Mode_Strategy_Server_TeamDeathmatch::IsChangeAllowed( eFrom, eTo, iGermans, iRussians ), bAllowed )
            << eFrom << " to " << eTo << " at " << iGermans << ":" << iRussians;
}

TEST( MatchTables, AboutHalfOfTheVotersMustSayYes )
{
    constexpr int MOST_VOTERS = 12;
    // One digit for each number of voters from 1 to 12, which works as long as no answer exceeds
    // 9.
    const auto fnNeeded = []( Tovak_Vote_Type eVote ) {
        std::string xNeeded;
        for ( int iVoters = 1; iVoters <= MOST_VOTERS; ++iVoters )
            xNeeded += static_cast<char>( '0' + Tovak_Multiplayer_Voting_System::GetRequiredVotes( eVote, iVoters ) );
        return xNeeded;
    };
    // Half of the voters, rounded up: 5 need 3 and 12 need 6. The map vote differs only at two
    // voters, where both must agree.
    EXPECT_EQ( fnNeeded( TOVAK_VOTING_TYPE_PLAYER ), "112233445566" );
    EXPECT_EQ( fnNeeded( TOVAK_VOTING_TYPE_MAP ), "122233445566" );
}

TEST_F( MatchRules, EverybodyIsHuntedInTurn )
{
    Play( TOVAK_GAME_MODE_MANHUNT, 4 ).m_fRoleShare = 0.5f;
    Tovak_Game_Mode_Strategy_Server_Manhunt xRules;
    xRules.OnWarmUp();
    EXPECT_EQ( GetTeams(), "3322" );
    // In the next game the turn goes to the two who have had none.
    ++g_xServerState.m_iGameNumber;
    xRules.OnWarmUp();
    EXPECT_EQ( GetTeams(), "2233" );

    // One who leaves and comes back is no worse off than the others, and no better.
    g_xServerState.m_xClients.RemoveClient( GetPlayer( 1 ).GetGuid() );
    // The record goes before the entity, because the guid to remove is read from the entity.
    delete &GetPlayer( 1 );
    xRules.OnPlayerJoined( AddPlayer( MIREO_GUID_PLAYER_START + 6 ) );
    EXPECT_EQ( GetClient( 6 ).m_iRoleTurns, 0 );
}

TEST_F( MatchRules, AManhuntEndsWithTheLastLifeOfTheHunted )
{
    Play( TOVAK_GAME_MODE_MANHUNT, 3 ).m_xLimits.m_uLives = 2;
    Tovak_Game_Mode_Strategy_Server_Manhunt xRules;
    xRules.OnWarmUp();
    ASSERT_EQ( GetTeams(), "322" );

    const uint32_t uHunted = GetPlayer( 0 ).GetGuid(), uHunter = GetPlayer( 1 ).GetGuid();
    // The killer comes first and the victim second. The hunted kills a hunter, which costs him
    // nothing, and then loses the first of his two lives.
    xRules.OnPlayerKilled( uHunted, uHunter );
    xRules.OnPlayerKilled( uHunter, uHunted );
    EXPECT_TRUE( xRules.CanRespawn( uHunted ) && !xRules.IsGameOver() );
    xRules.OnPlayerKilled( uHunter, uHunted );
    // The hunted has no life left, and that ends the game. The hunter has fallen too but may still
    // come back, so his death does not count against the limit.
    EXPECT_TRUE( !xRules.CanRespawn( uHunted ) && xRules.CanRespawn( uHunter ) && xRules.IsGameOver() );
    EXPECT_EQ( TakeLines(), ( std::set<int>{ TOVAK_CONSOLE_HUNTED_IS_OUT, TOVAK_CONSOLE_HUNTED_YOU_ARE_OUT } ) );

    xRules.OnWarmUp();
    EXPECT_TRUE( xRules.CanRespawn( uHunted ) );
}

TEST_F( MatchRules, AReadyPlayerEntersOnlyWhenHeWatches )
{
    Play( TOVAK_GAME_MODE_DEATHMATCH, 2 );
    for ( const int iPlayer : { 0, 1 } )
    {
        GetPlayer( iPlayer ).m_eTeam = TOVAK_TEAM_PLAYER;
        GetPlayer( iPlayer ).SetMultiplayerState( iPlayer == 0 ? TovakPlayer_Playing : TovakPlayer_Spectate );
        Tovak_Game_Server_Network::AddReadyPlayer( GetPlayer( iPlayer ).GetGuid() );
    }
    EXPECT_EQ( GetPlayer( 0 ).GetMultiplayerState(), TovakPlayer_Playing );
    EXPECT_EQ( GetPlayer( 1 ).GetMultiplayerState(), TovakPlayer_Respawning );
}

TEST_F( MatchRules, UnevenTeamsAreEvenedOutAfterAWarning )
{
    Play( TOVAK_GAME_MODE_TEAM_DEATHMATCH, 6 );
    for ( int iPlayer = 0; iPlayer < 6; ++iPlayer )
        GetPlayer( iPlayer ).m_eTeam = iPlayer < 5 ? TOVAK_TEAM_GERMAN : TOVAK_TEAM_RUSSIAN;

    Tovak_Game_Mode_Strategy_Server_TeamDeathmatch xRules;
    // Plays the given time in frames of a tenth of a second, with one update of the rules for each
    // step of the clock.
    const auto fnRun = [&]( int iSeconds ) {
        for ( int iFrames = iSeconds * 10; iFrames > 0; --iFrames )
        {
            Test_Clock::Step( 10 );
            xRules.Update();
        }
    };
    // By 27 seconds there is only the warning and nobody has moved; the change comes by 31. Two
    // Germans then go over, and 5:1 becomes 3:3.
    fnRun( 27 );
    EXPECT_EQ( TakeLines(), std::set<int>{ TOVAK_CONSOLE_TEAMS_UNEVEN } );
    EXPECT_EQ( GetTeams(), "222223" );
    fnRun( 4 );
    EXPECT_EQ( TakeLines(), ( std::set<int>{ TOVAK_CONSOLE_TEAMS_EVENED_OUT, TOVAK_CONSOLE_YOU_ARE_RUSSIAN } ) );
    EXPECT_EQ( Tovak_Score_System::CountServerPlayersOfTeam( TOVAK_TEAM_RUSSIAN ), 3 );
}

TEST_F( MatchRules, AnAssassinKillsTakesTheTagAndEscapes )
{
    Play( TOVAK_GAME_MODE_ASSASSINATION, 3 );
    Tovak_Game_Mode_Strategy_Server_Assassination xRules;
    xRules.OnWarmUp();
    ASSERT_EQ( GetTeams(), "322" );
    Tovak_ServerEntity_Player& xAssassin = GetPlayer( 0 );
    xAssassin.SetMultiplayerState( TovakPlayer_Playing );
    Tovak_ServerEntity_MultiplayerVolume::Create( Mireo_AABB::FromCentre( { 50, 0, 0 }, { 5, 5, 5 } ),
                                                  Tovak_ServerEntity_MultiplayerVolume::KIND_ESCAPE_ZONE );
    auto& xTarget = *new Tovak_ServerEntity_AssassinationTarget( 100001 );
    const auto fnRun = [&]( float fSeconds ) {
        // 0.1 seconds is a single frame, so a line expected from fnRun( 0.1f ) must be there by
        // the next update.
        for ( int iFrames = static_cast<int>( fSeconds * 10 ); iFrames > 0; --iFrames )
        {
            Test_Clock::Step( 10 );
            xRules.Update();
        }
        return TakeLines();
    };

    xTarget.SetHealth( 0.0f );
    // Here the victim comes first and the killer second, the other way round from OnPlayerKilled.
    xRules.OnTargetKilled( xTarget.GetGuid(), xAssassin.GetGuid() );
    EXPECT_EQ( fnRun( 0.1f ), ( std::set<int>{ TOVAK_CONSOLE_YOU_KILLED_TARGET, TOVAK_CONSOLE_TARGET_KILLED } ) );

    // While its tag lies there the way out is shut.
    Tovak_ServerEntity_PickupObject* pxTag = nullptr;
    // Keeps the last pickup of the list, here the tag of the target, and stays null if there is
    // none; the assertion then stops the test before the tag is used.
    Tovak_ServerEntity_PickupObject::s_xPickupList.ForEach( [&]( auto& xPickup ) { pxTag = &xPickup; } );
    ASSERT_TRUE( pxTag && pxTag->RemoveDogtag() );
    EXPECT_TRUE( xRules.HandlePickup( xAssassin.GetGuid(), *pxTag ) );
    EXPECT_EQ( fnRun( 0.1f ), ( std::set<int>{ TOVAK_CONSOLE_YOUR_DOGTAG_POINTS, TOVAK_CONSOLE_TARGETS_DEAD_ESCAPE,
                                               TOVAK_CONSOLE_TARGETS_DEAD_STOP_THEM } ) );

    xAssassin.SetPosition( { 50, 0, 0 } );
    EXPECT_EQ( fnRun( 0.1f ), ( std::set<int>{ TOVAK_CONSOLE_YOU_ESCAPED, TOVAK_CONSOLE_ASSASSIN_ESCAPED } ) );
    // For the kill, the tag and the escape together: 1250.
    EXPECT_EQ( xAssassin.GetMPStats()->GetScore(), 500 + 500 + 250 );
    EXPECT_EQ( xAssassin.GetMultiplayerState(), TovakPlayer_Spectate );
    EXPECT_FALSE( xRules.CanRespawn( xAssassin.GetGuid() ) || xRules.IsGameOver() );
    fnRun( 1.5f );

    // One who comes now is the next assassin; when he falls there is time for his tag too.
    Tovak_ServerEntity_Player& xLate = AddPlayer( MIREO_GUID_PLAYER_START + 3 );
    xRules.OnPlayerJoined( xLate );
    ASSERT_EQ( GetTeams(), "3223" );
    fnRun( 0.1f );
    // With the killer first, it is the new assassin who falls. After one more second the round
    // still runs, after four it is over, so the wait ends somewhere in between.
    xRules.OnPlayerKilled( GetPlayer( 1 ).GetGuid(), xLate.GetGuid() );
    fnRun( 1.0f );
    EXPECT_FALSE( xRules.IsGameOver() );
    fnRun( 3.0f );
    EXPECT_TRUE( xRules.IsGameOver() );
}

TEST_F( MatchRules, ARoundShorterThanTheWaitForAnotherLifeCanBeEntered )
{
    Play( TOVAK_GAME_MODE_ASSASSINATION, 2 ).m_fRespawnTime = 60.0f;
    g_xServerState.m_fTimeLimit = 60.0f;
    Tovak_Game_Mode_Strategy_Server_Assassination xRules;
    xRules.OnWarmUp();
    // The 60 seconds for another life are more than the 40 left of the round, which are its 60
    // less the 20 that Play puts on the clock. That may not keep out a player who has not fallen
    // yet.
    EXPECT_TRUE( xRules.CanRespawn( GetPlayer( 1 ).GetGuid() ) );
}

TEST_F( MatchRules, BodyguardsEarnPointsOnPatrolAndLoseSomeNearTheTarget )
{
    Play( TOVAK_GAME_MODE_ASSASSINATION, 2 );
    Tovak_Game_Mode_Strategy_Server_Assassination xRules;
    xRules.OnWarmUp();
    auto* const pxTarget = new Tovak_ServerEntity_AssassinationTarget( 100001 );
    Tovak_ServerEntity_MultiplayerVolume::Create( Mireo_AABB::FromCentre( {}, { 10, 5, 10 } ),
                                                  Tovak_ServerEntity_MultiplayerVolume::KIND_GUARD_ZONE );
    Tovak_ServerEntity_Player& xBodyguard = GetPlayer( 1 );
    xBodyguard.SetMultiplayerState( TovakPlayer_Playing );
    // The score adds up over the calls: 15, then -35, -85 and -135, where it stays. The position
    // is set once and the time is then played at ten frames a second.
    const auto fnScoreAfter = [&]( float fX, int iSeconds ) {
        xBodyguard.SetPosition( { fX, 0, 0 } );
        for ( int iFrames = iSeconds * 10; iFrames > 0; --iFrames )
        {
            Test_Clock::Step( 10 );
            xRules.Update();
        }
        return xBodyguard.GetMPStats()->GetScore();
    };
    EXPECT_EQ( fnScoreAfter( 20, 31 ), 15 );
    EXPECT_EQ( fnScoreAfter( 0, 1 ), 15 - 50 ) << "half a second after he has come too close";
    EXPECT_EQ( fnScoreAfter( 0, 5 ), 15 - 100 );

    pxTarget->SetHealth( 0.0f );
    EXPECT_EQ( fnScoreAfter( 0, 5 ), 15 - 150 ) << "near a dead one, too";
    // On the same spot 31 seconds brought 15 points at first; with the target dead they bring
    // nothing.
    EXPECT_EQ( fnScoreAfter( 20, 31 ), 15 - 150 );
}

// ---- Spawn points

TEST_F( MatchRules, APlayerEntersFarFromHisEnemiesAndOutOfTheirView )
{
    Play( TOVAK_GAME_MODE_DEATHMATCH, 2 );
    Tovak_ServerEntity_Player& xEnemy = GetPlayer( 1 );
    const auto fnAddPoint = []( uint32_t uGuid, float fX ) {
        auto* const pxPoint = new Tovak_ServerEntity_SpawnPoint( uGuid );
        pxPoint->m_xPosition = { fX, 0, 0 };
        return pxPoint;
    };
    // Both points are 30 from the origin, so an enemy standing there leaves the distance even and
    // only his view can tip the choice.
    const Tovak_ServerEntity_SpawnPoint* const pxWest = fnAddPoint( 100001, -30 );
    fnAddPoint( 100002, 30 );

    const auto fnCountWest = [&]( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection ) {
        xEnemy.SetPositionAndDirection( xPosition, xDirection );
        int iWest = 0;
        for ( int iDraw = 0; iDraw < 200; ++iDraw )
            iWest += Tovak_Game_Spawn_System::ChooseSpawnPointForActor( GetPlayer( 0 ) ) == pxWest;
        return iWest;
    };
    EXPECT_EQ( fnCountWest( { -30, 0, 0 }, { 0, 0, 1 } ), 0 ) << "he stands on it";
    // He looks along z, at right angles to both points, so about 100 of the 200 draws should go
    // west. With even odds the spread is about 7, which puts the bounds more than five spreads
    // away and keeps chance from failing the test.
    EXPECT_THAT( fnCountWest( { 0, 0, 0 }, { 0, 0, 1 } ), testing::AllOf( testing::Gt( 60 ), testing::Lt( 140 ) ) );
    EXPECT_GT( fnCountWest( { 0, 0, 0 }, { 1, 0, 0 } ), 180 ) << "he looks at the other";
}

// ---- Scores

TEST_F( MatchRules, TheOutcomeFollowsTheScores )
{
    constexpr uint32_t WON = TOVAK_OUTCOME_WON, LOST = TOVAK_OUTCOME_LOST, DRAW = TOVAK_OUTCOME_DRAW, BEST = TOVAK_OUTCOME_BEST,
                       SOLE = BEST | TOVAK_OUTCOME_SOLE_BEST, TIE = BEST | TOVAK_OUTCOME_SUDDEN_DEATH;
    // A limit of 0 means none: 50 points do not end that match. At 10:10 with the limit at 10 the
    // match is over and a draw, unless sudden death keeps it going. A player who is behind in a
    // running match has no bits at all, and the best one has SOLE only if nobody shares his score.
    constexpr struct
    {
        uint16_t m_uLimit;
        bool m_bSuddenDeath;
        int m_iFirst, m_iSecond;
        bool m_bOver;
        uint32_t m_uFirst, m_uSecond;
    } axCases[] = {
        //       sudden   scores   over     outcomes
        { 10, false, 5, 3, false, SOLE, 0 },     { 10, false, 5, 5, false, BEST, BEST }, { 10, false, 12, 3, true, WON, LOST },
        { 10, false, 10, 10, true, DRAW, DRAW }, { 10, true, 10, 10, false, TIE, TIE },  { 0, false, 50, 10, false, SOLE, 0 },
    };
    for ( const auto& [uLimit, bSuddenDeath, iFirst, iSecond, bOver, uFirst, uSecond] : axCases )
    {
        Tovak_Mode_Options& xOptions = Play( TOVAK_GAME_MODE_DEATHMATCH, 2 );
        xOptions.m_xLimits = { .m_uTimeLimit = 0, .m_uFragLimit = uLimit, .m_bSuddenDeath = bSuddenDeath };
        GetPlayer( 0 ).GetMPStats()->AddHits( -1, iFirst );
        GetPlayer( 1 ).GetMPStats()->AddHits( -1, iSecond );

        EXPECT_EQ( Tovak_Game_Server_Network::IsGameOver(), bOver ) << iFirst << ":" << iSecond;
        EXPECT_EQ( Tovak_Game_Server_Network::GetPlayerOutcome( *GetPlayer( 0 ).GetMPStats() ), uFirst )
            << iFirst << ":" << iSecond;
        EXPECT_EQ( Tovak_Game_Server_Network::GetPlayerOutcome( *GetPlayer( 1 ).GetMPStats() ), uSecond )
            << iFirst << ":" << iSecond;
        EXPECT_EQ( TakeLines().contains( TOVAK_CONSOLE_SUDDEN_DEATH ), bSuddenDeath && iFirst == iSecond );
        // The next pass adds players under the same guids, so the old entities and scores have to
        // go first.
        Mireo_Entity_System::Reset();
        Tovak_Score_System::ShutdownServer();
    }
}

TEST_F( MatchRules, ATieAtTheTimeLimitPlaysOnUntilOneLeads )
{
    Play( TOVAK_GAME_MODE_DEATHMATCH, 2 ).m_xLimits = { .m_uTimeLimit = 60, .m_uFragLimit = 0, .m_bSuddenDeath = true };
    g_xServerState.m_fTimeLimit = 60.0f;
    EXPECT_FALSE( Tovak_Game_Server_Network::IsGameOver() );
    g_xServerState.m_fElapsedTime = 60.0f;
    // Asking has a side effect: the first call at the time limit sends out the sudden death lines,
    // and the second may not repeat them.
    EXPECT_FALSE( Tovak_Game_Server_Network::IsGameOver() );
    EXPECT_FALSE( Tovak_Game_Server_Network::IsGameOver() );
    EXPECT_EQ( s_axLines.size(), 2u ); // each player is told once

    GetPlayer( 1 ).GetMPStats()->AddHits( -1, 1 );
    EXPECT_TRUE( Tovak_Game_Server_Network::IsGameOver() );
}

TEST_F( MatchRules, LeadersAndLimitsAreAnnouncedOnce )
{
    Play( TOVAK_GAME_MODE_DEATHMATCH, 2 ).m_xLimits = { .m_uTimeLimit = 400, .m_uFragLimit = 25 };
    g_xServerState.m_fTimeLimit = 400.0f;
    // Unlike TakeLines it keeps order and repeats, so a line sent to both players shows up twice.
    // UpdateAnnouncements runs twice on purpose: the second call must add nothing.
    const auto fnLinesAfter = []( int iPlayer, int iPoints ) {
        GetPlayer( iPlayer ).GetMPStats()->AddHits( -1, iPoints );
        Tovak_Game_Server_Network::UpdateAnnouncements();
        Tovak_Game_Server_Network::UpdateAnnouncements();
        std::vector<int> aiLines;
        for ( const auto& [iType, uPlayer] : std::exchange( s_axLines, {} ) )
            aiLines.push_back( iType );
        return aiLines;
    };
    EXPECT_THAT( fnLinesAfter( 0, 2 ), ElementsAre( TOVAK_CONSOLE_YOU_LEAD ) );
    EXPECT_THAT( fnLinesAfter( 1, 2 ), ElementsAre( TOVAK_CONSOLE_LEAD_SHARED, TOVAK_CONSOLE_LEAD_SHARED ) );
    // The second player now has 5 points, which leaves 20 of the limit of 25. Both players hear
    // that before the new leader hears of his lead.
    EXPECT_THAT( fnLinesAfter( 1, 3 ),
                 ElementsAre( TOVAK_CONSOLE_20_POINTS_LEFT, TOVAK_CONSOLE_20_POINTS_LEFT, TOVAK_CONSOLE_YOU_LEAD ) );
    EXPECT_THAT( fnLinesAfter( 0, 8 ), ElementsAre( TOVAK_CONSOLE_LEAD_LOST, TOVAK_CONSOLE_YOU_LEAD ) );
    // 400 - 101 = 299 seconds are left, just under five minutes; before, with 20 on the clock,
    // there were 380.
    g_xServerState.m_fElapsedTime = 101.0f;
    EXPECT_THAT( fnLinesAfter( 0, 0 ), ElementsAre( TOVAK_CONSOLE_5_MINUTES_LEFT, TOVAK_CONSOLE_5_MINUTES_LEFT ) );
    EXPECT_THAT( fnLinesAfter( 0, 1 ), IsEmpty() );
}

TEST_F( MatchRules, AMatchIsCompleteWhenEverybodyHasHadHisTurns )
{
    Play( TOVAK_GAME_MODE_MANHUNT, 2 ).m_xLimits.m_uRoleTurns = 2;
    GetClient( 0 ).m_iRoleTurns = 2;
    GetClient( 1 ).m_iRoleTurns = 1;
    EXPECT_FALSE( Tovak_Game_Server_Network::IsMatchComplete() );
    GetClient( 1 ).m_iRoleTurns = 2;
    EXPECT_TRUE( Tovak_Game_Server_Network::IsMatchComplete() );
    // With the clients reset there are no turns to count, and that must not pass for a complete
    // match.
    g_xServerState.m_xClients.ResetAll();
    EXPECT_FALSE( Tovak_Game_Server_Network::IsMatchComplete() );
}

// ---- Who is there

TEST_F( MatchRules, WhoConnectsAndNeverJoinsLosesHisPlace )
{
    // Static because the observer is a plain function pointer: the lambda that fills the list can
    // capture nothing.
    static std::vector<uint32_t> s_auLeft;
    Play( TOVAK_GAME_MODE_DEATHMATCH, 0 );
    g_xServerState.m_eMatchState = TOVAK_MATCH_NONE;
    // Far beyond the 125 seconds waited below, so that this time-out is not what removes anybody.
    g_xServerState.m_fClientTimeOut = 1000.0f;
    AddPlayer( Mireo_Network::AddPlayer( MIREO_LOCAL_MACHINE ) );
    const uint32_t uGuest = Mireo_Network::AddPlayer( Mireo_Network::AddMachine( 1 ) );
    AddPlayer( uGuest );
    // The outsider is known to the network but gets no client record, which is what sets him apart
    // from the guest.
    const uint32_t uOutsider = Mireo_Network::AddPlayer( Mireo_Network::AddMachine( 1 ) );

    const auto fnMayChat = []( uint32_t uPlayer ) {
        Mireo_Message xLine( MIREO_MSG_CHAT_ALL );
        xLine.m_uFrom = uPlayer;
        return Tovak_Server::MayClientSend( xLine );
    };
    EXPECT_TRUE( fnMayChat( uGuest ) );
    EXPECT_FALSE( fnMayChat( uOutsider ) ) << "nobody could vote him out";

    Mireo_Network::s_pfnObserveMessage = []( const Mireo_Message* pxMessage ) {
        if ( Mireo_Message_PlayerLeft xLeft; pxMessage->GetMsgID() == MIREO_MSG_PLAYER_LEFT && pxMessage->Read( xLeft ) )
            s_auLeft.push_back( xLeft.m_uPlayer );
    };
    const auto fnWait = []( int iSeconds ) {
        for ( int iFrames = iSeconds * 10; iFrames > 0; --iFrames )
        {
            Test_Clock::Step( 10 );
            Tovak_Game_Server_Network::Update();
        }
    };
    fnWait( 100 );
    EXPECT_THAT( s_auLeft, IsEmpty() ) << "he may have a slow machine";
    fnWait( 25 );
    // He goes between 100 and 125 seconds, and the guest stays. The message may be seen more than
    // once; Each would be content with an empty list, hence the check for that.
    EXPECT_THAT( s_auLeft, testing::AllOf( testing::Not( IsEmpty() ), testing::Each( uOutsider ) ) );
    EXPECT_REPORT( "ping of invalid connection requested" ); // nobody is behind these machines
}

// ---- Votes

TEST_F( MatchRules, AVoteIsTakenOnlyFromWhoMayCastIt )
{
    using Votes = Tovak_Multiplayer_Voting_System;
    Play( TOVAK_GAME_MODE_DEATHMATCH, 1 );
    const int iFirst = Mireo_Network::AddMachine( 1 ), iSecond = Mireo_Network::AddMachine( 1 );
    const uint32_t uHost = Mireo_Network::AddPlayer( MIREO_LOCAL_MACHINE ), uAnn = Mireo_Network::AddPlayer( iFirst ),
                   uBob = Mireo_Network::AddPlayer( iSecond );
    for ( const uint32_t uPlayer : { uHost, uAnn, uBob, 1006u, 1007u } ) // the last two play elsewhere
        Votes::AddVoter( uPlayer );

    // uFrom is the player the message claims and iMachine is where it came from, so the two can be
    // made to disagree.
    const auto fnAsk = []( Tovak_MsgID eMsgID, uint32_t uFrom, int iMachine, uint32_t uValue ) {
        Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( eMsgID, uValue );
        pxMessage->m_uFrom = uFrom;
        pxMessage->m_iSourceMachine = iMachine;
        Votes::HandleRequest( *pxMessage );
        Mireo_Network::FreeMessage( pxMessage );
    };
    fnAsk( TOVAK_MSG_START_KICK_VOTE, uAnn, iSecond, uBob ); // in another's name
    // Also refused are votes on the host, on oneself and on a guid that is not among the voters.
    fnAsk( TOVAK_MSG_START_KICK_VOTE, uAnn, iFirst, uHost );
    fnAsk( TOVAK_MSG_START_KICK_VOTE, uAnn, iFirst, uAnn );
    fnAsk( TOVAK_MSG_START_KICK_VOTE, uAnn, iFirst, 5000 );
    EXPECT_FALSE( Votes::IsVoteActive( TOVAK_VOTING_TYPE_PLAYER ) );
    fnAsk( TOVAK_MSG_START_MAP_VOTE, uAnn, iFirst, 2 ); // of the campaign
    fnAsk( TOVAK_MSG_START_MAP_VOTE, uAnn, iFirst, 70000 );
    EXPECT_FALSE( Votes::IsVoteActive( TOVAK_VOTING_TYPE_MAP ) );

    fnAsk( TOVAK_MSG_START_KICK_VOTE, uAnn, iFirst, uBob );
    EXPECT_EQ( Votes::GetState().m_uKickTarget, uBob );
    fnAsk( TOVAK_MSG_START_KICK_VOTE, uBob, iSecond, uAnn ); // one at a time
    fnAsk( TOVAK_MSG_CAST_VOTE, uAnn, iFirst, TOVAK_VOTING_TYPE_PLAYER );
    fnAsk( TOVAK_MSG_CAST_VOTE, uBob, iFirst, TOVAK_VOTING_TYPE_PLAYER );
    EXPECT_EQ( Votes::GetState().m_uKickTarget, uBob );
    EXPECT_FALSE( Votes::HasVoted( TOVAK_VOTING_TYPE_PLAYER, uBob ) );

    // One yes of five is not enough, and a minute is all the time there is.
    const auto fnIsRunningAfter = []( int iSeconds ) {
        for ( int iFrames = iSeconds * 10; iFrames > 0; --iFrames )
        {
            Test_Clock::Step( 10 );
            Votes::Update();
        }
        return Votes::IsVoteActive( TOVAK_VOTING_TYPE_PLAYER );
    };
    EXPECT_TRUE( fnIsRunningAfter( 59 ) );
    // When the time is up the votes are wiped too, and Ann can start the same vote again.
    EXPECT_FALSE( fnIsRunningAfter( 2 ) || Votes::HasVoted( TOVAK_VOTING_TYPE_PLAYER, uAnn ) );

    fnAsk( TOVAK_MSG_START_KICK_VOTE, uAnn, iFirst, uBob );
    EXPECT_TRUE( fnIsRunningAfter( 1 ) );
    // The vote ends with its target, although only about a second of its minute has passed.
    Votes::RemoveVoter( uBob );
    EXPECT_FALSE( fnIsRunningAfter( 1 ) ) << "he has left by himself";
    // The voters are kept by the voting system and the fixture does not reset them, so they are
    // taken out here.
    Votes::ClearVoters();
    Mireo_Reports::Clear(); // of the announcements, for which this world has no texts
}
