#include "Proving/Content_ProvingVehicles.h"

#include "Content_Output.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_ArmouredCar.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_MachineGunNest.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Tank.h"
#include "Network/Mireo_MsgID.h"
#include "Vehicles/Content_Vehicles.h"

namespace
{
constexpr char PROVING_TRACKS_FILE[] = "environments\\test.trk";

constexpr Mireo_Vector_3 s_axProvingTracks[] = { { -32, 0, -16 }, { -16, 0, -16 }, { 0, 0, -16 },   { 16, 0, -16 },
                                                 { 32, 0, -16 },  { 40, 0, -24 },  { 40, 0, -32 },  { 40, 0, -40 },
                                                 { 32, 0, -48 },  { 16, 0, -48 },  { 0, 0, -48 },   { -16, 0, -48 },
                                                 { -32, 0, -48 }, { -40, 0, -40 }, { -40, 0, -32 }, { -40, 0, -24 } };

template <class T>
T& AddWaiting( Content_Mission& x, const std::string& xName, Tovak_Vehicle_Type eType, const Content_Spot& xSpot, float fHeading,
               std::initializer_list<Content_Spot> axRoute = {} )
{
    T& xVehicle = x.Add<T>( xName );
    Content_PlaceVehicle( x, xVehicle, eType, xSpot, fHeading, axRoute );
    xVehicle.SetInactive( true );
    return xVehicle;
}

template <class T> void AddInLane( Content_Mission& x, const std::string& xName, Tovak_Vehicle_Type eType, float fNorth )
{
    AddWaiting<T>( x, xName, eType, { -26, fNorth }, 90, { { 0, fNorth }, { 26, fNorth } } );
}
}

void Content_WriteProvingTracks( Content_Output& xOutput )
{
    xOutput.Write( PROVING_TRACKS_FILE, Content_MakeTrackRing( s_axProvingTracks ) );
}

void Content_AddProvingVehicles( Content_Mission& x )
{
    AddWaiting<Tovak_ServerEntity_Truck>( x, "truck", TOVAK_VEHICLE_OPEL, { -24, -16 }, 90,
                                          { { 2, -16 }, { 28, -16 }, { 40, -26 }, { 40, -38 }, { 28, -48 }, { 2, -48 } } );

    x.Needs( PROVING_TRACKS_FILE );
    auto& xTank = AddWaiting<Tovak_ServerEntity_Tank>( x, "tank", TOVAK_VEHICLE_TIGER, { -16, -48 }, 270 );
    xTank.m_bShellsPlayers = true;
    xTank.SetDrumsFitted( true );

    AddWaiting<Tovak_ServerEntity_Tank>( x, "patroller", TOVAK_VEHICLE_TIGER, { -40, 140 }, 0,
                                         { { -40, 160 }, { -40, 180 }, { -40, 200 } } )
        .m_bDrivesOnNetwork = false;

    AddInLane<Tovak_ServerEntity_Car>( x, "car", TOVAK_VEHICLE_KUBELWAGEN, -24 );
    AddInLane<Tovak_ServerEntity_Motorbike>( x, "motorbike", TOVAK_VEHICLE_MOTORBIKE1, -28 );
    AddInLane<Tovak_ServerEntity_Halftrack>( x, "halftrack", TOVAK_VEHICLE_GHALFTRACK, -32 );
    AddInLane<Tovak_ServerEntity_Launcher>( x, "launcher", TOVAK_VEHICLE_BM13, -36 );
    AddInLane<Tovak_ServerEntity_ArmouredCar>( x, "armoured", TOVAK_VEHICLE_GERMAN_ARMOUREDCAR, -40 );
    AddInLane<Tovak_ServerEntity_Train>( x, "train", TOVAK_VEHICLE_TRAIN, -54 );
    AddWaiting<Tovak_ServerEntity_TaxiPlane>( x, "plane", TOVAK_VEHICLE_TAXIPLANE, { -36, 60 }, 0,
                                              { { -36, 90 }, { -36, 120 } } );
    AddWaiting<Tovak_ServerEntity_Artillery>( x, "gun", TOVAK_VEHICLE_AAGUN, { 20, -8 }, 90 );

    auto& xNest = x.Add<Tovak_ServerEntity_MachineGunNest>( "nest" );
    Content_PlaceNest( x, xNest, { 8, -9 }, 0 );
    xNest.SetWeaponTarget( MIREO_GUID_PLAYER_START );
    xNest.SetInactive( true );
}
