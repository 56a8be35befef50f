#include "Pass/Content_PassMission.h"

#include "Ai/Tovak_AI_Team.h"
#include "Core/Mireo_HashID.h"
#include "Entity/Dynamic/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Dynamic/Tovak_ServerEntity_Tank.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Angrifier.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Game.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Goal.h"
#include "Entity/Event/Tovak_ServerEntity_Event_WindVolume.h"
#include "Entity/Event/Tovak_ServerEntity_PositionMarker.h"
#include "Entity/Event/Tovak_ServerEntity_Wind.h"
#include "Entity/Tovak_ServerEntity_VolumeTrigger.h"
#include "Levels/Content_Mission.h"
#include "Pass/Content_PassBuildings.h"
#include "Pass/Content_PassLand.h"
#include "Vehicles/Content_Vehicles.h"

namespace
{
using Event = Content_Mission::Event;

constexpr float TOWER_TOP = 30 + CONTENT_TOLL_PLATFORM;
constexpr Content_Rectangle GALLERY = { -27, 7, -39, -30 };
constexpr Content_Rectangle HUT_GROUND = { -128, -102, -34, -10 };
constexpr int SEATS = 6;

struct Posts
{
    Event m_xSecondDead, m_xAllDead, m_xMarksmanDead;
};

struct Column
{
    std::vector<uint32_t> m_auMen;
    std::vector<Event> m_axDead;
    std::vector<Event> m_axTrucksWrecked;
};

Posts AddPosts( Content_Mission& x )
{
    auto& xFirst = x.Soldier( "signal1", CONTENT_RIFLEMAN, { 4, 32 }, 200 );
    auto& xSecond = x.Soldier( "signal2", CONTENT_RIFLEMAN, { 78, 34.5f }, 220 );
    auto& xThird = x.Soldier( "signal3", CONTENT_RIFLEMAN, { 142, 29, TOWER_TOP }, 250 );
    for ( auto* const pxMan : { &xFirst, &xSecond, &xThird } )
        pxMan->m_abAIFlag[TOVAK_AIFLAG_NO_CHASE] = true;

    auto& xMarksman = x.Soldier( "marksman", CONTENT_MARKSMAN, { 144.5f, 31, TOWER_TOP }, 270 );
    xMarksman.m_abAIFlag[TOVAK_AIFLAG_NO_CHASE] = true;

    const std::array axDead = { x.Dead( xFirst ), x.Dead( xSecond ), x.Dead( xThird ) };
    return { x.Count( 2, axDead ), x.Count( 3, axDead ), x.Dead( xMarksman ) };
}

void AddGuards( Content_Mission& x )
{
    x.Soldier( "guard1", CONTENT_RIFLEMAN, { -24, -33 }, 300 );
    x.Soldier( "guard2", CONTENT_GUNNER, { 6, -35 }, 90 );
    auto& xRound1 = x.Soldier( "guard3", CONTENT_GUNNER, { -20, -34 }, 90 );
    x.Patrol( xRound1, { { { 4, -34 }, 4 }, { { -22, -34 }, 6 } } );
    auto& xRound2 = x.Soldier( "guard4", CONTENT_RIFLEMAN, { -10, -20 }, 0 );
    x.Patrol( xRound2, { { { -3, 2 }, 6 }, { { -11, -22 }, 5 } } );
}
}

void Content_PopulatePassMission( Content_Mission& x )
{
    const Posts xPosts = AddPosts( x );
    AddGuards( x );
    auto& xSignals = x.Objective( "signals", TOVAK_GOAL_OBJECTIVE, { 78, 35 }, true );
    x.When( xPosts.m_xAllDead, { x.Trigger( xSignals ) } );
    x.CompleteWhenAllDone( 3 );
    Content_AddPassScenery( x );
}

void Content_AddPassScenery( Content_Mission& x )
{
    x.Name( "ledge", x.Footing( { -138, 51 } ) );
    x.Name( "hut", x.Footing( { -116, -15 } ) );
    x.Name( "gallery", x.Footing( { -10, -34 } ) );
    x.Name( "bridge", x.Footing( { 28, -34, CONTENT_PASS_BRIDGE.y } ) );
    x.Name( "gorge", x.Footing( { 35, 10 } ) );
    x.Name( "post1", x.Footing( { 5, 31.5f } ) );
    x.Name( "post2", x.Footing( { 78, 34.5f } ) );
    x.Name( "toll", x.Footing( { 143, 31, TOWER_TOP } ) );
}
