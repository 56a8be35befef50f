// The village as the program loads it. Places are metres east of its middle, above it, and north of it.

#include "Ai/Mireo_AI_Navigation_System.h"
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "ChunkSystem/Tovak_Chunk_Loader.h"
#include "Core/Mireo_LOS.h"
#include "Rendering/Mireo_Env_System.h"
#include "Rendering/Mireo_Material_System.h"
#include "Support/Test_Engine.h"
#include "Support/Test_GameTemplates.h"
#include "Support/Test_World.h"
#include "Village/Content_Village.h"

#include <set>

namespace
{
Mireo_Vector_3 At( const Mireo_Vector_3& xPlace )
{
    return g_xContentVillage.GetWorldPoint( { xPlace.x, xPlace.z }, xPlace.y );
}

class Village : public testing::Test, private Test_GameTemplates, private Test_Engine
{
protected:
    Village()
    {
        Tovak_Chunk_Loader::Register();
        Load( "environments\\mp_01a.pc" );
    }

    void Load( const char* szLevel )
    {
        m_xWorld.reset();
        Mireo_Core::Reset();
        m_xWorld.emplace().m_iFramesPerSecond = 30;
        EXPECT_TRUE( Mireo_Chunk_Loaders::LoadFile( szLevel ) );
        ForgetGameChunks();
    }

    // Straight towards a place, whatever its height, for as long as that should take and a little more.
    void WalkTo( Mireo_Dynamic_Object& xMan, const Mireo_Vector_3& xGoal )
    {
        constexpr float SPEED = 3, NEAR_ENOUGH = 0.15f;
        const auto fnGetWay = [&] { return ( xGoal - xMan.GetPosition() ).Horizontal(); };
        const float fSeconds = 1 + 2 * fnGetWay().Magnitude() / SPEED;
        for ( int i = int( fSeconds * float( m_xWorld->m_iFramesPerSecond ) ); i > 0 && fnGetWay().Magnitude() > NEAR_ENOUGH;
              --i )
        {
            xMan.SetDriveVelocity( fnGetWay().Normalised() * SPEED );
            m_xWorld->Step();
        }
        m_xWorld->Walk( xMan, {}, 0.3f );
    }

    std::optional<Test_World> m_xWorld;
};
}

TEST_F( Village, WhoStartsStandsOnTheGroundAndFacesNoWall )
{
    for ( const bool bMission : { false, true } )
    {
        if ( bMission )
            Load( "environments\\level01a.pc" );
        const Mireo_Env& xEnvironment = *Mireo_Env_System::GetEnvironment();
        ASSERT_GE( xEnvironment.GetNumberOfStartPositions(), 4 );
        std::vector<Mireo_Dynamic_Object*> apxMen;
        for ( int i = 0; i < xEnvironment.GetNumberOfStartPositions(); ++i )
            apxMen.push_back( &m_xWorld->AddSoldier( xEnvironment.GetStartPosition( i ) - Mireo_Vector_3{ 0, 5, 0 } ) );
        m_xWorld->RunFor( 2 );

        for ( int i = 0; const Mireo_Dynamic_Object* pxMan : apxMen )
        {
            SCOPED_TRACE( ( bMission ? "mission " : "match " ) + std::to_string( i ) );
            const Mireo_Vector_3 xStart = xEnvironment.GetStartPosition( i );
            EXPECT_TRUE( pxMan->m_bOnGround );
            EXPECT_LT( ( pxMan->GetPosition() - xStart ).Magnitude(), 0.25f );
            EXPECT_GT( pxMan->GetPosition().y, xStart.y );
            const Mireo_Vector_3 xEyes = xStart - Mireo_Vector_3{ 0, 1.6f, 0 };
            const Mireo_Vector_3 xAhead = xEnvironment.GetStartOrientation( i++ ).GetColumn( 2 );
            EXPECT_GT( Mireo_LOS::TestStaticLOS( { xEyes, xAhead } ).m_fDistanceToIntersection, 9 ) << "he faces a wall";
        }
    }
}

TEST_F( Village, RaysFindWhatThingsAreMadeOf )
{
    constexpr Mireo_Vector_3 DOWN = { 0, 1, 0 }, NORTH = { 0, 0, 1 }, EAST = { 1, 0, 0 };
    const struct
    {
        const char* m_szWhat;
        Mireo_Vector_3 m_xFrom, m_xDirection;
        float m_fDistance;
        Content_GameMaterial m_eMaterial;
    } axCases[] = {
        { "the square, where four modules meet", { 0, 30, 0 }, DOWN, 30, CONTENT_GAME_MATERIAL_STONE },
        { "the tower, from there", { 0, 5, 0 }, NORTH, 14.9f, CONTENT_GAME_MATERIAL_STONE },
        { "grass", { 20, 2, -19 }, DOWN, 2, CONTENT_GAME_MATERIAL_EARTH },
        { "the brook's bed, through the water", { 35, 2, -37 }, DOWN, 3.0f, CONTENT_GAME_MATERIAL_WATER },
        { "the flat roof", { 10.5f, 10, -12.5f }, DOWN, 6.8f, CONTENT_GAME_MATERIAL_STONE },
        { "the inn's wall", { -18.9f, 2, 0 }, NORTH, 5.25f, CONTENT_GAME_MATERIAL_STONE },
        { "the inn's back wall, through a window", { -22.2f, 2, 0 }, NORTH, 12.4f, CONTENT_GAME_MATERIAL_STONE },
        { "the inn's floor", { -20, 2, 7 }, DOWN, 1.7f, CONTENT_GAME_MATERIAL_WOOD },
        { "a closed window", { -4.4f, 2, 11 }, NORTH, 2.16f, CONTENT_GAME_MATERIAL_GLASS },
        { "the barn", { -33, 3, 25 }, EAST, 2, CONTENT_GAME_MATERIAL_WOOD },
        { "sandbags", { 6, 2, 1.5f }, DOWN, 1.1f, CONTENT_GAME_MATERIAL_EARTH },
        { "the bell", { 2, 15, 18 }, -DOWN, 1.2f, CONTENT_GAME_MATERIAL_METAL },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( xCase.m_szWhat );
        const Mireo_LOS_OutputData& xHit = Mireo_LOS::TestStaticLOS( { At( xCase.m_xFrom ), xCase.m_xDirection } );
        EXPECT_NEAR( xHit.m_fDistanceToIntersection, xCase.m_fDistance, 0.02f );
        const Mireo_Material* pxMaterial = Mireo_Material_System::GetMaterial( xHit.m_sMaterialID );
        EXPECT_EQ( pxMaterial ? pxMaterial->m_uGameMaterial : 0, xCase.m_eMaterial );
    }
}

TEST_F( Village, AManGetsWhereHeShouldAndNoFurther )
{
    const struct
    {
        const char* m_szWhat;
        std::vector<Mireo_Vector_3> m_axRoute;      // he ends at the last place,
        std::optional<Mireo_Vector_3> m_xStop = {}; // or is stopped here
    } axCases[] = {
        { "over the bridge", { { 0, 0.2f, -43 }, { 0, 0, -28 } } },
        { "through the brook", { { 10, 0.2f, -42.5f }, { 10, 0, -27 } } },
        { "up the kerb and the inn's stairs",
          { { -20, 0, 1 }, { -20, 0, 9 }, { -22.7f, 0, 10.5f }, { -22.7f, 0, 11.8f }, { -17, 3.2f, 11.8f } } },
        { "onto the flat roof", { { 5.9f, 0, -9 }, { 5.9f, 0, -15.1f }, { 10, 3.2f, -15.1f } } },
        { "up to the bell",
          { { 2, 0, 12 },
            { 2, 0, 16 },
            { 4, 0, 16 },
            { 4, 0, 20 },
            { 0, 0, 20 },
            { 0, 0, 16 },
            { 4, 0, 16 },
            { 4, 0, 20 },
            { 0, 0, 20 },
            { 0, 13.5f, 17 } } },
        { "through the barn", { { -20, 0, 27 }, { -33, 0, 27 } } },
        { "against the churchyard's wall", { { 6.5f, 0, 9.5f }, { 6.5f, 0, 12 } }, { { 6.5f, 0, 10.05f } } },
    };
    for ( const auto& [szWhat, axRoute, xStop] : axCases )
    {
        Mireo_Dynamic_Object& xMan = m_xWorld->AddSoldier( At( axRoute.front() ) );
        for ( const Mireo_Vector_3& xPlace : axRoute )
            WalkTo( xMan, At( xPlace ) );
        EXPECT_THAT( xMan.GetPosition(), Test_IsNear( At( xStop.value_or( axRoute.back() ) ), 0.2f ) ) << szWhat;
    }

    // Even from the top of the wall round the land he can't leave.
    Mireo_Dynamic_Object& xMan = m_xWorld->AddSoldier( At( { 55.6f, 5, -20 } ) );
    m_xWorld->RunFor( 1.5f );
    WalkTo( xMan, At( { 60, 0, -20 } ) );
    EXPECT_LT( xMan.GetPosition().x, At( { CONTENT_PLAY_REACH, 0, 0 } ).x );
}

TEST_F( Village, AManCanWalkEveryLinkOfTheWaypoints )
{
    using Navigation = Mireo_AI_Navigation_System;
    constexpr float NEAR_ENOUGH = 0.5f;
    std::set<int> xReached = { Navigation::FindWaypoint( At( { 0, 0, 0 } ) ) };
    Mireo_Dynamic_Object& xMan = m_xWorld->AddSoldier( {} );
    xMan.m_bSkipFlaggedPolys = true; // the level's edge stops no soldier: the truck's men may come by the road
    for ( std::vector aiOpen( xReached.begin(), xReached.end() ); !aiOpen.empty(); )
    {
        const int iFrom = aiOpen.back();
        aiOpen.pop_back();
        for ( const Mireo_AI_Connection& xLink : Navigation::GetConnections( iFrom ) )
        {
            const Mireo_Vector_3 xFrom = Navigation::GetWaypoint( iFrom )->m_xPosition;
            const Mireo_Vector_3 xTo = Navigation::GetWaypoint( xLink.m_usWaypoint )->m_xPosition;
            for ( const float fLift : { 0.02f, 0.3f } ) // his box is wider than a tread, but a bough may hang low
            {
                xMan.SetPosition( xFrom - Mireo_Vector_3{ 0, fLift, 0 } );
                WalkTo( xMan, xTo );
                if ( xMan.GetPosition().IsWithinDistanceSquared( xTo, NEAR_ENOUGH * NEAR_ENOUGH ) )
                    break;
            }
            EXPECT_THAT( xMan.GetPosition(), Test_IsNear( xTo, NEAR_ENOUGH ) )
                << "from " << xFrom.x << ' ' << xFrom.y << ' ' << xFrom.z;
            if ( xReached.insert( xLink.m_usWaypoint ).second )
                aiOpen.push_back( xLink.m_usWaypoint );
        }
    }
    EXPECT_EQ( std::ssize( xReached ), Navigation::GetNumWaypoints() );
}
