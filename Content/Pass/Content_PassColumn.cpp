#include "Pass/Content_PassColumn.h"

#include "Ai/Tovak_AI_Team.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_SimpleVehicle.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Tank.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Explosion.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Goal.h"
#include "Entity/Static/Tovak_ServerEntity_Crater.h"
#include "Entity/Tovak_ServerEntity_VolumeTrigger.h"
#include "Levels/Content_Objects.h"
#include "Network/Mireo_MsgID.h"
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
                            { 54, -34.6f },
                            { 9, -34 },
                            { -10, -34.3f, 14.6f },
                            { -34, -34.3f },
                            xEnd } );
    xTruck.m_pxTruck->m_fCruisingSpeed = 6.5f;
    for ( int iSeat = 0; iSeat < MEN_OF_TRUCK; ++iSeat )
    {
        auto& xMan = x.Soldier( xName + "_man" + std::to_string( iSeat + 1 ), iSeat % 3 == 2 ? CONTENT_GUNNER : CONTENT_RIFLEMAN,
                                { 136 + 2.0f * float( iSeat ), 20 }, 270 );
        if ( iSeat == 2 )
            xMan.GetWeaponSystem()->AddItems( TOVAK_ITEM_STICK_GRENADE, 1 ); // against who never leaves his rock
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
                          { { 134, 15 }, { 119, 9 }, { 113, -4 }, { 119, -20 }, { 106, -33 }, { 88, -37.4f } } );
    xTank.m_bDrivesOnNetwork = false;
    xTank.m_bShellsPlayers = true;
    xTank.m_fCruisingSpeed = 5;
    xTank.SetDrumsFitted( true );
    Board( x, xTank, 0, x.Soldier( "tank_driver", CONTENT_GUNNER, { 148, 20 }, 270 ), xComing );
    Drive( x, xTank, xComing );
    return xTank;
}

// They climb out and go for the hut, and fight on their way. Said again for whoever was held up.
void Attack( Content_Mission& x, const std::vector<uint32_t>& auMen, Event xAttack, const Content_Spot& xGoal )
{
    for ( const float fSeconds : { 0.1f, 14.0f, 30.0f, 50.0f } )
    {
        auto& xOrder = x.Add<Tovak_ServerEntity_Event_GroupGoal>( "", TovakGoalKind_GoTo );
        xOrder.m_xPosition = x.Footing( xGoal );
        xOrder.m_auMembers = auMen;
        x.When( x.After( xAttack, fSeconds ), { x.Activate( xOrder ) } );
    }
}

// Who can't reach the tank, or has nothing left to do so, only has to wait: the guns of our own column sweep the road beyond the
// bridge, wherever on it the tank stands.
void Bombard( Content_Mission& x, Event xReady, const Tovak_ServerEntity_Tank& xTank )
{
    constexpr float WARNING = 14, PAUSE = 0.7f; // enough to run from the middle of the road
    x.When( xReady, { x.Radio( "pass_guns" ) } );
    float fSeconds = WARNING;
    for ( const Content_Spot& xSpot :
          { Content_Spot{ 88, -38 }, { 97, -36 }, { 107, -32 }, { 118, -18 }, { 115, 2 }, { 136, 17 } } )
    {
        Content_AddPassShell( x, x.Point( xSpot ), TOVAK_BLOCK_LETHAL, x.After( xReady, fSeconds += PAUSE ) );
    }
    x.When( x.After( xReady, fSeconds + 3 ), { x.Destroy( xTank ) } ); // should it have got away
}
}

void Content_AddPassShell( Content_Mission& x, const Mireo_Vector_3& xGround, Tovak_DamageBlock_Type eBlock, Event xWhen )
{
    auto& xBlast = x.Add<Tovak_ServerEntity_Event_Explosion>( "" );
    xBlast.m_eBlock = eBlock;
    xBlast.m_xPosition = xGround - Mireo_Vector_3{ 0, 0.6f, 0 };
    auto& xCrater = x.Add<Tovak_ServerEntity_Crater>( "" );
    xCrater.SetShape( Mireo_CalculateHashID( CONTENT_SHAPE_CRATER ) );
    x.Place( xCrater, xGround );
    x.When( xWhen, { x.Trigger( xBlast ), x.Trigger( xCrater ) } );
}

Content_PassColumn Content_AddPassColumn( Content_Mission& x, Event xComing, Event xCollapsed )
{
    const std::array axTrucks = { AddTruck( x, "truck1", { 146, 14.6f }, { -112, -39.5f }, xComing ),
                                  AddTruck( x, "truck2", { 151, 14.2f }, { -74, -37 }, x.After( xComing, 11 ) ) };
    std::vector<Event> axDead, axWrecked, axHalted;
    for ( const auto& [pxTruck, apxMen] : axTrucks )
    {
        axWrecked.push_back( x.Dead( *pxTruck ) );
        axHalted.insert( axHalted.end(), { x.Dead( *pxTruck ), x.Dead( *apxMen.front() ) } ); // he drives
        for ( Tovak_ServerEntity_BadGuy* const pxMan : apxMen )
            axDead.push_back( x.Dead( *pxMan ) );
    }
    const Event xNobodyLeft = x.Count( int( axDead.size() ), axDead );

    // They go on as long as they can: until the gallery has come down before them or on them, or something else stops a truck, or
    // they are through.
    const auto fnVehicleIn = [&]( const Content_Rectangle& xArea ) {
        auto& xRoad = x.Add<Tovak_ServerEntity_VolumeTrigger>( "", true );
        xRoad.m_xBox = x.Box( xArea );
        xRoad.m_xSubject.m_eKind = TOVAK_TRIGGER_ANY_VEHICLE;
        return x.Triggered( xRoad );
    };
    axHalted.push_back( x.All( { xCollapsed, fnVehicleIn( { 44, 64, -44, -26 } ) } ) );
    axHalted.push_back( fnVehicleIn( { -104, -84, -48, -30 } ) );
    constexpr float LONGEST_DRIVE = 90;
    axHalted.push_back( x.After( xComing, LONGEST_DRIVE ) );
    const Event xAttack = x.Count( 1, axHalted );

    const std::vector<uint32_t> auManoeuvres = { x.Add<Tovak_AI_Team_Manoeuvre_Rush_Fire>( "" ).GetGuid(),
                                                 x.Add<Tovak_AI_Team_Manoeuvre_Advance>( "" ).GetGuid(),
                                                 x.Add<Tovak_AI_Team_Manoeuvre_Fire>( "" ).GetGuid(),
                                                 x.Add<Tovak_AI_Team_Manoeuvre_Rush>( "" ).GetGuid(),
                                                 x.Add<Tovak_AI_Team_Manoeuvre_Regroup>( "" ).GetGuid() };
    constexpr Content_Spot axGOALS[] = { { -108, -28 }, { -114, -12 } }; // by the road, and from above
    for ( size_t u = 0; u < axTrucks.size(); ++u )
    {
        auto& xTeam = x.Add<Tovak_AI_Team>( "" );
        xTeam.m_auManoeuvreGuids = auManoeuvres;
        for ( const Tovak_ServerEntity_BadGuy* const pxMan : axTrucks[u].m_apxMen )
            xTeam.m_auMemberGuids.push_back( pxMan->GetGuid() );
        Attack( x, xTeam.m_auMemberGuids, xAttack, axGOALS[u] );
        x.When( xAttack, { x.Activate( x.Order( TovakGoalKind_Hold, *axTrucks[u].m_pxTruck ) ) } );
    }

    // The last ones come for the player, so that he needn't search the whole pass for them. Said again, for an order to go for
    // the hut may still follow the first.
    const Event xFewLeft = x.Count( int( axDead.size() ) - 4, axDead );
    for ( const Truck& xTruck : axTrucks )
        for ( const Tovak_ServerEntity_BadGuy* const pxMan : xTruck.m_apxMen )
            for ( const float fSeconds : { 5.0f, 55.0f } )
                x.When( x.After( xFewLeft, fSeconds ),
                        { x.Activate( x.Order( TovakGoalKind_Follow, *pxMan, MIREO_GUID_PLAYER_START ) ) } );

    Tovak_ServerEntity_Tank& xTank = AddTank( x, x.After( xAttack, 12 ) );

    Bombard( x, x.After( xNobodyLeft, 9 ), xTank );
    return { x.Count( 1, std::array{ x.Count( int( axWrecked.size() ), axWrecked ), xNobodyLeft } ), xAttack,
             x.All( { xNobodyLeft, x.Dead( xTank ) } ) };
}
