#include "Pass/Content_PassColumn.h"

#include "Ai/Tovak_AI_Team.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_SimpleVehicle.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Tank.h"
#include "Entity/Event/Mireo_ServerEntity_CountedTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_TimeTrigger.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Angrifier.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Explosion.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Goal.h"
#include "Entity/Event/Tovak_ServerEntity_ProximityTrigger.h"
#include "Entity/Static/Tovak_ServerEntity_Crater.h"
#include "Entity/Tovak_ServerEntity_VolumeTrigger.h"
#include "Levels/Content_Objects.h"
#include "Network/Mireo_MsgID.h"
#include "Pass/Content_PassLand.h"
#include "Vehicles/Content_Vehicles.h"

namespace
{
using Event = Content_Mission::Event;

constexpr int MEN_OF_TRUCK = 6;

// A truck and those who sit in it.
struct Truck
{
    Tovak_ServerEntity_Truck* m_pxTruck;
    std::vector<Tovak_ServerEntity_BadGuy*> m_apxMen;
};

// Until they could be seen they cost nothing.
void Man( Content_Mission& x, Tovak_ServerEntity_Vehicle& xVehicle, const std::vector<Tovak_ServerEntity_BadGuy*>& apxCrew,
          Event xWakes )
{
    xVehicle.SetInactive( true );
    Content_ManVehicle( x, xVehicle, apxCrew );
    x.When( xWakes, { x.Activate( xVehicle ) } );
    for ( const Tovak_ServerEntity_BadGuy* const pxMan : apxCrew )
        x.When( xWakes, { x.Activate( *pxMan ) } );
}

void Drive( Content_Mission& x, const Tovak_ServerEntity_Vehicle& xVehicle, Event xWhen )
{
    x.When( xWhen, { x.Activate( x.Order( TovakGoalKind_Patrol, xVehicle ) ) } );
}

// They wait side by side in the yard of the toll tower.
constexpr float YARD_HEADING = 180;

// It stops at the next point of its way, also when its driver is shot; so none is far from the last.
Truck AddTruck( Content_Mission& x, const std::string& xName, const Content_Spot& xSpot, const Content_Spot& xEnd, Event xWakes )
{
    Truck xTruck = { &x.Add<Tovak_ServerEntity_Truck>( xName ), {} };
    Content_PlaceVehicle( x, *xTruck.m_pxTruck, TOVAK_VEHICLE_OPEL, xSpot, YARD_HEADING,
                          { { xSpot.m_fEast - 0.6f, 16.2f },
                            { 134, 14.6f },
                            { 119, 9 },
                            { 113, -4 },
                            { 119, -20 },
                            { 106, -33 },
                            { 84, -38 },
                            { 69, -36.2f },
                            { 54, -34.6f },
                            { 42, -34.3f, CONTENT_PASS_BRIDGE.y },
                            { 30, -34.1f, CONTENT_PASS_BRIDGE.y },
                            { 19, -34, CONTENT_PASS_BRIDGE.y },
                            { 9, -34 },
                            { -10, -34.3f, 14.6f },
                            { -34, -34.3f },
                            { -54, -35.7f },
                            xEnd } );
    xTruck.m_pxTruck->m_fCruisingSpeed = 6.5f;
    constexpr int FROM_PATH_TO_LEDGE = 250; // percent: one of them sees whoever waits for them there
    for ( int iSeat = 0; iSeat < MEN_OF_TRUCK; ++iSeat )
    {
        const bool bGunner = iSeat % 3 == 2; // one goes by the road, one by the goat path
        auto& xMan = x.Soldier( xName + "_man" + std::to_string( iSeat + 1 ), bGunner ? CONTENT_GUNNER : CONTENT_RIFLEMAN, xSpot,
                                YARD_HEADING );
        if ( iSeat == 1 )
            xMan.m_iViewRange = FROM_PATH_TO_LEDGE;
        if ( bGunner )
            xMan.GetWeaponSystem()->AddItems( TOVAK_ITEM_STICK_GRENADE, 2 ); // against who never leaves his rock
        xTruck.m_apxMen.push_back( &xMan );
    }
    Man( x, *xTruck.m_pxTruck, xTruck.m_apxMen, xWakes );
    return xTruck;
}

// From where it stops it is seen from the hut, and shells whoever moves near the bridge. Its turret turns to shots from the
// overlook, too, but its crew doesn't see that far yet.
Tovak_ServerEntity_Tank& AddTank( Content_Mission& x, Event xWakes, Event xComing )
{
    constexpr Content_Spot YARD = { 150.6f, 20.2f }; // clear of the roadblock, with room for who gets out of the truck beside it
    constexpr int AS_FAR_AS_THE_BRIDGE = 70;
    constexpr float ALL_ROUND = 180;
    auto& xTank = x.Add<Tovak_ServerEntity_Tank>( "tank" );
    // Round the trucks, which still stand there when the column has been warned, and their men before them.
    Content_PlaceVehicle( x, xTank, TOVAK_VEHICLE_TIGER, YARD, YARD_HEADING,
                          { { 150.2f, 15.6f },
                            { 148.4f, 12.2f },
                            { 144.6f, 10.6f },
                            { 138, 10.4f },
                            { 129, 10.8f },
                            { 119, 9 },
                            { CONTENT_PASS_BEND.x, CONTENT_PASS_BEND.z } } );
    xTank.m_bDrivesOnNetwork = false;
    xTank.m_bShellsPlayers = true;
    xTank.SetAccuracyType( 0 ); // there is time to take cover, or to fire again
    xTank.m_fCruisingSpeed = 5;
    xTank.m_iViewRange = AS_FAR_AS_THE_BRIDGE;
    xTank.m_xVision.SetAngles( ALL_ROUND, ALL_ROUND ); // its side is towards the first post, where its guns don't point
    xTank.SetDrumsFitted( true );
    Man( x, xTank, { &x.Soldier( "tank_driver", CONTENT_GUNNER, YARD, YARD_HEADING ) }, xWakes );
    Drive( x, xTank, xComing );
    return xTank;
}

struct Losses
{
    std::vector<Event> m_axDown, m_axWounded; // by man
    std::vector<Event> m_axWrecked;           // by truck
};

void WatchTruck( Content_Mission& x, const Truck& xTruck, Losses& xLosses, std::vector<Event>& axHalted )
{
    xLosses.m_axWrecked.push_back( x.Dead( *xTruck.m_pxTruck ) );

    // The second would drive into the first.
    auto& xDisabled = x.Add<Mireo_ServerEntity_CountedTrigger>( "", CONTENT_AWAKE, 1 );
    xTruck.m_pxTruck->m_uNotifyGuid = xDisabled.GetGuid();
    axHalted.push_back( x.Triggered( xDisabled ) );
    for ( Tovak_ServerEntity_BadGuy* const pxMan : xTruck.m_apxMen )
    {
        xLosses.m_axDown.push_back( x.Down( *pxMan ) );
        xLosses.m_axWounded.push_back( x.Wounded( *pxMan ) );
    }

    // Nobody stands beside the road without their noticing.
    constexpr float NOTICED = 14;
    auto& xNear = x.Add<Tovak_ServerEntity_ProximityTrigger>( "", true );
    xNear.m_uCentreGuid = xTruck.m_pxTruck->GetGuid();
    xNear.m_fRadius = NOTICED;
    axHalted.push_back( x.Triggered( xNear ) );
}

Event VehicleIn( Content_Mission& x, const Content_Rectangle& xArea )
{
    auto& xRoad = x.Add<Tovak_ServerEntity_VolumeTrigger>( "", true );
    xRoad.m_xBox = x.Box( xArea );
    xRoad.m_xSubject.m_eKind = TOVAK_TRIGGER_ANY_VEHICLE;
    return x.Triggered( xRoad );
}

// They climb out and go for the hut. When the first of them has come to the end of a leg, or something has held them up for too
// long, all of them go on to the next. The last order is given again, for whoever has lost it. None is given any more once this
// has ended.
void Attack( Content_Mission& x, const std::vector<uint32_t>& auMen, Event xNext, Event xEnds,
             std::span<const Content_Spot> axWay )
{
    constexpr float LONGEST_LEG = 70;
    xNext = x.GetOut( auMen, xNext );
    for ( size_t u = 0; u <= axWay.size(); ++u )
    {
        auto& xOrder = x.Add<Tovak_ServerEntity_Event_GroupGoal>( "", TovakGoalKind_GoTo );
        xOrder.m_xPosition = x.Footing( axWay[std::min( u, axWay.size() - 1 )] );
        xOrder.m_auMembers = auMen;
        x.When( xNext, { x.Activate( xOrder ) } );
        x.When( xEnds, { x.Destroy( xOrder ) } );
        xNext = x.Any( { x.Triggered( xOrder ), x.After( xNext, LONGEST_LEG ) } );
    }
}

// Half of each truck's men take the road. The others climb to the first post, follow the goat path to the ledge, and come down on
// the hut from there.
void SendMen( Content_Mission& x, std::span<const Truck> axTrucks, Content_PassColumn& xColumn )
{
    const std::vector<uint32_t> auManoeuvres = { x.Add<Tovak_AI_Team_Manoeuvre_Rush_Fire>( "" ).GetGuid(),
                                                 x.Add<Tovak_AI_Team_Manoeuvre_Advance>( "" ).GetGuid(),
                                                 x.Add<Tovak_AI_Team_Manoeuvre_Fire>( "" ).GetGuid(),
                                                 x.Add<Tovak_AI_Team_Manoeuvre_Rush>( "" ).GetGuid(),
                                                 x.Add<Tovak_AI_Team_Manoeuvre_Regroup>( "" ).GetGuid() };

    constexpr Content_Spot axBY_ROAD[] = { { -44, -32 }, { -108, -28 }, { CONTENT_PASS_HUT.x, CONTENT_PASS_HUT.y, 12.3f } };
    constexpr Content_Spot axBY_PATH[] = { { 5, 14 }, { -12, 34 }, { -84, 45 }, { -139, 52 }, { -114, -12 } };
    const std::array<std::span<const Content_Spot>, 2> aaxWays = { axBY_ROAD, axBY_PATH };

    // Unless the trucks have brought them to the hut.
    auto& xOnFoot = x.Add<Mireo_ServerEntity_TimeTrigger>( "", false, 0.2f );
    x.When( xColumn.m_xAttack, { x.Activate( xOnFoot ) } );
    const Event xAtHut = x.After( xColumn.m_xThrough, 0.1f );
    x.When( xAtHut, { x.Deactivate( xOnFoot ) } );

    // One truck drives on to the hut, whatever becomes of the other.
    auto& xAllOnFoot = x.Add<Mireo_ServerEntity_CountedTrigger>( "", CONTENT_AWAKE, 1 );
    x.When( x.Triggered( xOnFoot ), { x.Trigger( xAllOnFoot ) } );
    x.When( xColumn.m_xPastGallery, { x.Deactivate( xAllOnFoot ) } );
    auto& xMen = x.Add<Tovak_AI_Team>( "" ); // without any manoeuvre: only the compass asks for it
    xColumn.m_pxMen = &xMen;
    for ( size_t uWay = 0; uWay < aaxWays.size(); ++uWay )
    {
        auto& xTeam = x.Add<Tovak_AI_Team>( "" );
        xTeam.m_auManoeuvreGuids = auManoeuvres;
        for ( const Truck& xTruck : axTrucks )
            for ( size_t uSeat = uWay; uSeat < xTruck.m_apxMen.size(); uSeat += aaxWays.size() )
                xTeam.m_auMemberGuids.push_back( xTruck.m_apxMen[uSeat]->GetGuid() );
        Attack( x, xTeam.m_auMemberGuids, x.Triggered( xOnFoot ), xColumn.m_xFewLeft, aaxWays[uWay] );
        Attack( x, xTeam.m_auMemberGuids, xAtHut, xColumn.m_xFewLeft, aaxWays[uWay].last( 1 ) );
        xMen.m_auMemberGuids.insert( xMen.m_auMemberGuids.end(), xTeam.m_auMemberGuids.begin(), xTeam.m_auMemberGuids.end() );
    }
    xColumn.m_xOnFoot = x.Triggered( xAllOnFoot );
}

// Who can't reach the tank, or has nothing left to do so, only has to wait: the guns of our own column sweep the road, from the
// bridge up to the yard, until they have found the tank. Gives the event that they have burnt it, and not he.
Event Bombard( Content_Mission& x, Event xReady, Tovak_ServerEntity_Tank& xTank )
{
    auto& xByGuns = x.Add<Mireo_ServerEntity_CountedTrigger>( "", CONTENT_ASLEEP, 1 );
    x.When( x.Dead( xTank ), { x.Trigger( xByGuns ) } );

    constexpr float BLAST = 0.3f;
    constexpr float WARNING = 30, PAUSE = 0.9f; // enough to run off the road, or to find the tank and aim a rocket
    float fSeconds = WARNING;
    for ( const Content_Spot& xSpot : { Content_Spot{ 86, -40 },
                                        { 101, -32 },
                                        { 121, -21 },
                                        { 109, -9 },
                                        { 118, 4 },
                                        { 131, 16 },
                                        { 144, 12 },
                                        { 149, 19 } } )
    {
        const Event xFalls = x.Before( x.After( xReady, fSeconds += PAUSE ), x.Dead( xTank ) );
        x.When( xFalls, { x.Activate( xByGuns ) } );
        x.When( x.After( xFalls, BLAST ), { x.Deactivate( xByGuns ) } );
        Content_AddPassBlast( x, x.Point( xSpot ), TOVAK_BLOCK_DEMOLITION, xFalls );
        Content_AddPassRemains( x, CONTENT_SHAPE_CRATER, x.Point( xSpot ), 0, xFalls );
    }

    auto& xGotAway = x.Add<Mireo_ServerEntity_TimeTrigger>( "", false, fSeconds + 3 );
    x.When( xReady, { x.Activate( xGotAway ) } );
    x.When( x.Dead( xTank ), { x.Deactivate( xGotAway ) } );
    x.When( x.Triggered( xGotAway ), { x.Activate( xByGuns ), x.Destroy( xTank ) } );
    return x.Triggered( xByGuns );
}

void SendTank( Content_Mission& x, Event xWakes, Content_PassColumn& xColumn )
{
    // It follows so closely that whoever has waited for it at the post sees it come. The guns leave it to him until nobody else
    // is left: then he has time to look, and it has come down to the road.
    constexpr float FOLLOWS = 4, SEEN = 12, ON_ROAD = 16;
    const Event xAttack = xColumn.m_xAttack, xNobodyLeft = xColumn.m_xNobodyLeft;
    Tovak_ServerEntity_Tank& xTank = AddTank( x, xWakes, x.After( xAttack, FOLLOWS ) );
    xColumn.m_pxTank = &xTank;
    const Event xDead = x.Dead( xTank );
    const Event xOnlyTank = x.Before( x.All( { x.After( xNobodyLeft, 1 ), x.After( xAttack, ON_ROAD ) } ), xDead );
    xColumn.m_xOnlyTank = xOnlyTank;
    xColumn.m_xTankComes = x.Before( x.After( xAttack, SEEN ), xDead );
    x.Say( xColumn.m_xTankComes, "pass_tank", { xOnlyTank, xDead } );
    x.Say( xOnlyTank, "pass_only_tank", { xDead } );
    xColumn.m_xTankShelled = Bombard( x, xOnlyTank, xTank );
    xColumn.m_xTankBurnt = x.Before( x.After( xDead, 0.1f ), xColumn.m_xTankShelled );

    // On the overlook he has enough to do with the men. It looks for him there once they are down, or he has hit it.
    constexpr float OVERLOOK_IN_SIGHT = 425;
    auto& xHunts = x.Add<Tovak_ServerEntity_Event_Angrifier>( "" );
    xHunts.m_xChange.m_fViewRange = OVERLOOK_IN_SIGHT;
    xHunts.m_auActorGuids = { xTank.GetGuid() };
    x.When( x.Any( { x.Hit( xTank ), xOnlyTank } ), { x.Trigger( xHunts ) } );

    // Whoever is the last, man or tank, one is told of it: they may have fallen far away.
    xColumn.m_xBeaten = x.All( { xNobodyLeft, xDead } );
    x.Say( x.All( { xColumn.m_xTankBurnt, x.Before( xNobodyLeft, xDead ) } ), "pass_tank_burns" );
    x.Say( xColumn.m_xTankShelled, "pass_tank_shelled" );
    x.Say( x.All( { xColumn.m_xBeaten, x.Before( xDead, xNobodyLeft ) } ), "pass_last_man" );
}

// Only of one whom he has shot himself: the blast leaves others, whom nobody sees.
void TellOfWounded( Content_Mission& x, std::span<const Event> axWounded, const Content_PassColumn& xColumn )
{
    constexpr float BLAST_IS_OVER = 15;
    auto& xShot = x.Add<Mireo_ServerEntity_CountedTrigger>( "", CONTENT_ASLEEP, 1 );
    x.When( x.After( xColumn.m_xAttack, BLAST_IS_OVER ), { x.Activate( xShot ) } );
    for ( const Event xWounded : axWounded )
        x.When( xWounded, { x.Trigger( xShot ) } );
    x.Say( x.Triggered( xShot ), "soldier_wounded", { xColumn.m_xNobodyLeft } );
}
}

void Content_AddPassBlast( Content_Mission& x, const Mireo_Vector_3& xGround, Tovak_DamageBlock_Type eBlock, Event xWhen,
                           Tovak_Item_Type eSetOffWith )
{
    auto& xBlast = x.Add<Tovak_ServerEntity_Event_Explosion>( "" );
    xBlast.m_eBlock = eBlock;
    xBlast.m_eWeaponType = eSetOffWith;
    xBlast.m_xPosition = xGround - Mireo_Vector_3{ 0, 0.6f, 0 };
    x.When( xWhen, { x.Trigger( xBlast ) } );
}

void Content_AddPassRemains( Content_Mission& x, const char* szShape, const Mireo_Vector_3& xGround, float fHeading, Event xWhen )
{
    auto& xRemains = x.Add<Tovak_ServerEntity_Crater>( "" );
    xRemains.SetShape( Mireo_CalculateHashID( szShape ) );
    x.Place( xRemains, xGround, fHeading );
    x.When( xWhen, { x.Trigger( xRemains ) } );
}

Content_PassColumn Content_AddPassColumn( Content_Mission& x, Event xComing, Event xCollapsed )
{
    // Nobody west of the gorge sees into the yard.
    const Event xWakes = x.Any( { xComing, x.PlayerIn( x.Box( { 48, 160, -96, 96 } ) ) } );
    constexpr float TRUCKS_NORTH = 20.4f; // the men climb down between the tailgates and the tower
    const std::array axTrucks = { AddTruck( x, "truck1", { 142.8f, TRUCKS_NORTH }, { -112, -39.5f }, xWakes ),
                                  AddTruck( x, "truck2", { 146.4f, TRUCKS_NORTH }, { -74, -37 }, xWakes ) };
    Drive( x, *axTrucks[0].m_pxTruck, x.After( xComing, 2 ) );
    Drive( x, *axTrucks[1].m_pxTruck, x.After( xComing, 11 ) );

    Losses xLosses;
    std::vector<Event> axHalted;
    for ( const Truck& xTruck : axTrucks )
        WatchTruck( x, xTruck, xLosses, axHalted );
    const auto& [axDown, axWounded, axWrecked] = xLosses;
    axHalted.push_back( x.PlayerIn( x.Box( { 128, 160, 0, 42 } ) ) ); // nobody walks up to where they wait
    axHalted.insert( axHalted.end(), axWrecked.begin(), axWrecked.end() );
    axHalted.push_back( x.Any( axDown ) );
    Content_PassColumn xColumn = {};
    xColumn.m_xNobodyLeft = x.All( axDown );
    const Event xFewLeft = xColumn.m_xFewLeft = x.Count( int( axDown.size() ) - 4, axDown );

    // They go on as long as they can: until the gallery has come down before them or on them, or somebody attacks them, or they
    // are through.
    xColumn.m_xAtBridge = VehicleIn( x, { 44, 64, -44, -26 } );
    axHalted.push_back( x.All( { xCollapsed, xColumn.m_xAtBridge } ) );
    xColumn.m_xPastGallery = VehicleIn( x, { -60, -36, -44, -28 } );
    xColumn.m_xThrough = VehicleIn( x, { -104, -84, -48, -30 } );
    axHalted.push_back( xColumn.m_xThrough );
    constexpr float LONGEST_DRIVE = 90;
    axHalted.push_back( x.After( xComing, LONGEST_DRIVE ) );
    xColumn.m_xAttack = x.Any( axHalted );
    SendMen( x, axTrucks, xColumn );
    for ( const Truck& xTruck : axTrucks )
        x.When( xColumn.m_xAttack, { x.Activate( x.Order( TovakGoalKind_Hold, *xTruck.m_pxTruck ) ) } );

    xColumn.m_xOneLeft = x.Count( int( axDown.size() ) - 1, axDown );
    for ( const Truck& xTruck : axTrucks )
        x.Hunt( xTruck.m_apxMen, x.After( xFewLeft, 5 ) ); // he needn't search the whole pass for the last ones
    x.Say( x.After( xColumn.m_xOnFoot, 3 ), "pass_attack", { xColumn.m_xOneLeft } );
    TellOfWounded( x, axWounded, xColumn );
    x.Say( x.After( xFewLeft, 30 ), "pass_last", { xColumn.m_xOneLeft } );
    x.Say( x.After( xColumn.m_xOneLeft, 1 ), "pass_one_man", { xColumn.m_xNobodyLeft } );

    SendTank( x, xWakes, xColumn );
    xColumn.m_xStopped = x.Any( { x.All( axWrecked ), xColumn.m_xNobodyLeft } );

    return xColumn;
}
