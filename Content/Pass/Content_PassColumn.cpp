#include "Pass/Content_PassColumn.h"

#include "Ai/Tovak_AI_Team.h"
#include "Entity/Dynamic/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Dynamic/Tovak_ServerEntity_SimpleVehicle.h"
#include "Entity/Dynamic/Tovak_ServerEntity_Tank.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Explosion.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Goal.h"
#include "Entity/Event/Tovak_ServerEntity_PositionMarker.h"
#include "Entity/Tovak_ServerEntity_VolumeTrigger.h"
#include "Vehicles/Content_Vehicles.h"

namespace
{
using Event = Content_Mission::Event;

constexpr int MEN_OF_TRUCK = 6;
constexpr float CREW_SETTLES = 2; // seconds before a vehicle can be told to drive

// A truck and those who sit in it.
struct Truck
{
    Tovak_ServerEntity_Truck* m_pxTruck;
    std::vector<Tovak_ServerEntity_BadGuy*> m_apxMen;
};

void Board( Content_Mission& x, Tovak_ServerEntity_Vehicle& xVehicle, int iSeat, Tovak_ServerEntity_BadGuy& xMan, Event xComing )
{
    xVehicle.SetSeatOccupant( xMan.GetGuid(), iSeat );
    xMan.SetInactive( true );
    x.When( xComing, { x.Activate( xMan ) } );
}

void Drive( Content_Mission& x, Tovak_ServerEntity_Vehicle& xVehicle, Event xComing )
{
    auto& xGoal = x.Add<Tovak_ServerEntity_Event_Goal>( "", TovakGoalKind_Patrol );
    xGoal.m_uOwnerGuid = xVehicle.GetGuid();
    xVehicle.SetInactive( true );
    x.When( xComing, { x.Activate( xVehicle ) } );
    x.When( x.After( xComing, CREW_SETTLES ), { x.Activate( xGoal ) } );
}

Truck AddTruck( Content_Mission& x, const std::string& xName, const Content_Spot& xSpot, const Content_Spot& xEnd, Event xComing )
{
    Truck xTruck = { &x.Add<Tovak_ServerEntity_Truck>( xName ), {} };
    Content_PlaceVehicle( x, *xTruck.m_pxTruck, TOVAK_VEHICLE_OPEL, xSpot, 285,
                          { { 134, 15 },
                            { 119, 9 },
                            { 113, -4 },
                            { 119, -20 },
                            { 106, -33 },
                            { 84, -38 },
                            { 60, -35 },
                            { 44, -34, 15.3f },
                            { 12, -34, 15.3f },
                            { -10, -34.3f, 14.6f },
                            { -34, -34.3f },
                            xEnd } );
    xTruck.m_pxTruck->m_fCruisingSpeed = 8;
    for ( int iSeat = 0; iSeat < MEN_OF_TRUCK; ++iSeat )
    {
        auto& xMan = x.Soldier( xName + "_man" + std::to_string( iSeat + 1 ), iSeat % 3 == 2 ? CONTENT_GUNNER : CONTENT_RIFLEMAN,
                                { 136 + 2.0f * float( iSeat ), 20 }, 270 );
        Board( x, *xTruck.m_pxTruck, iSeat, xMan, xComing );
        xTruck.m_apxMen.push_back( &xMan );
    }
    Drive( x, *xTruck.m_pxTruck, xComing );
    return xTruck;
}

Tovak_ServerEntity_Tank& AddTank( Content_Mission& x, Event xComing )
{
    auto& xTank = x.Add<Tovak_ServerEntity_Tank>( "tank" );
    Content_PlaceVehicle( x, xTank, TOVAK_VEHICLE_TIGER, { 150, 14 }, 285,
                          { { 134, 15 }, { 119, 9 }, { 113, -4 }, { 119, -20 }, { 106, -33 }, { 84, -38 }, { 58, -35 } } );
    xTank.m_bDrivesOnNetwork = false;
    xTank.m_bShellsPlayers = true;
    xTank.m_fCruisingSpeed = 5;
    xTank.SetDrumsFitted( true );
    Board( x, xTank, 0, x.Soldier( "tank_driver", CONTENT_GUNNER, { 148, 20 }, 270 ), xComing );
    Drive( x, xTank, xComing );
    return xTank;
}

// They fight on their way, and together when they know where he is.
void Attack( Content_Mission& x, const Truck& xTruck, const Content_Spot& xSpot, Event xAttack,
             const std::vector<uint32_t>& auManoeuvres )
{
    auto& xMarker = x.Add<Tovak_ServerEntity_PositionMarker>( "" );
    xMarker.m_xPosition = x.Footing( xSpot );
    auto& xGoal = x.Add<Tovak_ServerEntity_Event_GroupGoal>( "", TovakGoalKind_GoTo );
    auto& xTeam = x.Add<Tovak_AI_Team>( "" );
    xGoal.m_uMarkerGuid = xMarker.GetGuid();
    xGoal.m_eMode = TovakGoalMode_FightOnTheWay;
    xTeam.m_auManoeuvreGuids = auManoeuvres;
    for ( const Tovak_ServerEntity_BadGuy* const pxMan : xTruck.m_apxMen )
    {
        xGoal.m_auMembers.push_back( pxMan->GetGuid() );
        xTeam.m_auMemberGuids.push_back( pxMan->GetGuid() );
    }
    x.When( xAttack, { x.Activate( xGoal ) } );
}
}

Content_PassColumn Content_AddPassColumn( Content_Mission& x, Event xComing, Event xCollapsed )
{
    const std::array axTrucks = { AddTruck( x, "truck1", { 146, 14.6f }, { -76, -37 }, xComing ),
                                  AddTruck( x, "truck2", { 151, 14.2f }, { -58, -36 }, x.After( xComing, 9 ) ) };
    std::vector<Event> axDead, axWrecked;
    for ( const auto& [pxTruck, apxMen] : axTrucks )
    {
        axWrecked.push_back( x.Dead( *pxTruck ) );
        for ( Tovak_ServerEntity_BadGuy* const pxMan : apxMen )
            axDead.push_back( x.Dead( *pxMan ) );
    }
    const Event xNobodyLeft = x.Count( int( axDead.size() ), axDead );

    // Those whom the gallery has not buried come on foot; so do all when the road has been blocked before them, or is open.
    auto& xThrough = x.Add<Tovak_ServerEntity_VolumeTrigger>( "", true );
    xThrough.m_xBox = x.Box( { -80, -50, -46, -28 } );
    xThrough.m_xSubject.m_eKind = TOVAK_TRIGGER_ANY_VEHICLE;
    const Event xAttack =
        x.Count( 1, std::array{ x.After( x.All( { xComing, xCollapsed } ), 5 ), x.After( x.Triggered( xThrough ), 4 ) } );

    const std::vector<uint32_t> auManoeuvres = { x.Add<Tovak_AI_Team_Manoeuvre_Rush_Fire>( "" ).GetGuid(),
                                                 x.Add<Tovak_AI_Team_Manoeuvre_Advance>( "" ).GetGuid(),
                                                 x.Add<Tovak_AI_Team_Manoeuvre_Fire>( "" ).GetGuid(),
                                                 x.Add<Tovak_AI_Team_Manoeuvre_Rush>( "" ).GetGuid(),
                                                 x.Add<Tovak_AI_Team_Manoeuvre_Regroup>( "" ).GetGuid() };
    Attack( x, axTrucks[0], { -108, -28 }, xAttack, auManoeuvres );
    Attack( x, axTrucks[1], { -114, -12 }, xAttack, auManoeuvres );

    Tovak_ServerEntity_Tank& xTank = AddTank( x, x.After( xAttack, 12 ) );
    return { x.Count( 1, std::array{ x.Count( int( axWrecked.size() ), axWrecked ), xNobodyLeft } ), xAttack,
             x.All( { xNobodyLeft, x.Dead( xTank ) } ) };
}
