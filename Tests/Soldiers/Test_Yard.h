#pragma once

// A server that shows nothing, on a floor with a table, a wall and a row of waypoints.

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Core/Mireo_Random.h"
#include "Core/Tovak_Random.h"
#include "Damage/Tovak_Damage_System.h"
#include "Dynamics/Mireo_Dynamic_Extents.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Tovak_Extents.h"
#include "Game/Tovak_Game_Mode.h"
#include "Support/Test_EntityWorld.h"
#include "Support/Test_Support.h"
#include "Support/Test_World.h"

class Test_Yard : public testing::Test
{
protected:
    using Soldier = Tovak_ServerEntity_BadGuy;

    static constexpr Mireo_Vector_3 UNDER_TABLE = { -10, 0, -10 }; // 1.5 m of room
    static constexpr Mireo_Vector_3 ON_SLOPE = { -25, -4, -10 };   // of 39 degrees
    static constexpr Mireo_Vector_3 BEHIND_WALL = { 8, 0, 0 };     // it is high, 2 m wide, and 10 m away along +z
    static constexpr float WAYPOINT_SPACING = 4.0f;                // along +x, from the origin; they touch
    static constexpr int NUM_WAYPOINTS = 6;

    Test_Yard()
    {
        m_xLevel.AddFloor( -50, 50, -50, 50 )
            .AddBox( { -11, -9, -1.6f, -1.5f, -11, -9 } )
            .AddBox( { 7, 9, -3, 0, 10, 10.3f } )
            .AddRamp( { -30, -20, -8, 0, -15, -5 } )
            .Build();
        Mireo_Random::Initialise(); // the same draws whatever ran before
        Tovak_Random::Seed( 0, 0 );
        Mireo_Dynamic_Extents::SetHandler( Tovak_Extents::GetEntityExtents );
        Tovak_Animation_Table::BuildLookupTables();
        Tovak_Game_Mode::SetGameModeType( TOVAK_GAME_MODE_SINGLE_PLAYER );
        Tovak_Damage_System::Initialise();

        std::vector<Mireo_AI_Waypoint> axWaypoints;
        std::vector<Mireo_AI_Link> axLinks;
        for ( int iWaypoint = 0; iWaypoint < NUM_WAYPOINTS; ++iWaypoint )
        {
            axWaypoints.push_back( { .m_xPosition = { iWaypoint * WAYPOINT_SPACING, 0, 0 }, .m_fRadius = WAYPOINT_SPACING / 2 } );
            if ( iWaypoint > 0 )
                axLinks.push_back( { iWaypoint - 1, iWaypoint } );
        }
        Mireo_AI_Navigation_System::SetData( Mireo_AI_Navigation_Data::FromLists( axWaypoints, axLinks ) );
    }

    ~Test_Yard() override
    {
        Tovak_Damage_System::End();
        Mireo_Entity_System::Reset();
        Mireo_AI_Navigation_System::Shutdown();
        Mireo_Dynamic_Extents::SetHandler( nullptr );
    }

    // He looks along +z. No player is near, so his AI sleeps until something happens to him.
    static Soldier& AddSoldier( const Mireo_Vector_3& xFeet = {}, int ePosture = TOVAK_HUMAN_POSTURE_STAND )
    {
        Soldier& xSoldier = *new Soldier( MIREO_GUID_UNREGISTERED );
        xSoldier.Place( xFeet - Mireo_Vector_3{ 0, 0.01f, 0 }, { 0, 0, 1 }, ePosture );
        return xSoldier;
    }

    static void Run( float fSeconds, int iFramesPerSecond = 60 )
    {
        for ( long lFrames = std::max( std::lround( fSeconds * iFramesPerSecond ), 1L ); lFrames > 0; --lFrames )
        {
            Test_EntityWorld::RunFrames( 1, iFramesPerSecond );
            Tovak_Damage_System::Update();
            Mireo_Dynamics_System::Update();
        }
    }

    // As the damage system does it: first the health, then his reaction.
    static void Hit( Soldier& xSoldier, Tovak_ImpactData xImpact )
    {
        xSoldier.ApplyDamage( xImpact.m_fDamage );
        if ( xSoldier.IsDestroyed() )
            xImpact.m_usFlags |= TOVAK_IMPACT_KILLING;
        xSoldier.ApplyDamage( xImpact, MIREO_GUID_UNREGISTERED );
    }

private:
    static void Ignore( const Mireo_Message* ) {}

    Test_World m_xLevel;
    Test_EntityWorld m_xEntities{ Mireo_NetworkSettings{
        .m_pfnServerHandler = Ignore, .m_pfnClientHandler = Ignore, .m_uLocalPlayers = 0 } };
};
