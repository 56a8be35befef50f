#include "Village/Content_VillageArena.h"

#include "Core/Mireo_HashID.h"
#include "Entity/Static/Tovak_ServerEntity_PickupObject.h"
#include "Entity/Static/Tovak_ServerEntity_StaticObject.h"
#include "Levels/Content_Arena.h"
#include "Levels/Content_Objects.h"
#include "Village/Content_VillageBell.h"
#include "Village/Content_VillageMission.h"

namespace
{
// The target and his guards come from the north, the assassins from the south. A point rests for some seconds after each use, and
// one side may hold all eight players.
// clang-format off
constexpr Content_Start s_axMatchStarts[] =
{
    { { -17,   44 }, 165, TOVAK_TEAM_GERMAN }, { { -6.5f, -51 },  14, TOVAK_TEAM_RUSSIAN },
    { {   1,   45 }, 180, TOVAK_TEAM_GERMAN }, { { -30,   -49 },  30, TOVAK_TEAM_RUSSIAN },
    { {  20,   42 }, 200, TOVAK_TEAM_GERMAN }, { {  17,   -54 }, -10, TOVAK_TEAM_RUSSIAN },
    { {  47,   36 }, 240, TOVAK_TEAM_GERMAN }, { {  26,   -48 }, -25, TOVAK_TEAM_RUSSIAN },
    { { -44,   30 }, 120, TOVAK_TEAM_GERMAN }, { { -18,   -51 },  20, TOVAK_TEAM_RUSSIAN },
    { { -30,   44 }, 150, TOVAK_TEAM_GERMAN }, { {   6,   -52 },   0, TOVAK_TEAM_RUSSIAN },
    { {  10,   46 }, 190, TOVAK_TEAM_GERMAN }, { { -42,   -46 },  40, TOVAK_TEAM_RUSSIAN },
    { {  27,   46 }, 215, TOVAK_TEAM_GERMAN }, { {  38,   -50 }, -35, TOVAK_TEAM_RUSSIAN },
};
// clang-format on

void AddArenaSupplies( Content_Mission& x )
{
    x.Pickup( "medkit", TOVAK_ITEM_MEDKIT, { 11.2f, -12.6f, 0.3f }, 70 );
    x.Pickup( "rounds", TOVAK_ITEM_AMMO_RIFLE, { 0, -8 } );
    x.Pickup( "drum", TOVAK_ITEM_AMMO_DRUM, { -13, 22 } );
    x.Pickup( "mauser", TOVAK_ITEM_MAUSER, { -12, 2 }, 40 );
    x.Pickup( "nagan", TOVAK_ITEM_NAGAN, { 22, 0.5f }, 120 );

    auto& xCrate = x.Add<Tovak_ServerEntity_StaticObject>( "crate" );
    xCrate.SetShape( Mireo_CalculateHashID( CONTENT_SHAPE_CRATE ) );
    x.Place( xCrate, x.Point( { 6, 2 } ), 25 );
}
}

std::span<const Content_Start> Content_GetMatchStarts()
{
    return s_axMatchStarts;
}

void Content_PopulateVillageArena( Content_Mission& x )
{
    Content_AddVillageScenery( x );
    Content_AddSilentBell( x );
    AddArenaSupplies( x );
    Content_AddViewpoint( x, { 2, 16.5f, 13.5f }, 180 ); // the belfry
    Content_AddViewpoint( x, { 12, -11, 3.2f }, -25 );   // the store's roof
    Content_AddZone( x, Content_Zone::KIND_ESCAPE_ZONE, { 50, 58, -8, 4 } );
    Content_AddZone( x, Content_Zone::KIND_ESCAPE_ZONE, { -58, -50, -3, 9 } );
    x.Name( "way_out", x.Footing( { 54, -2 } ) );
    Content_AddTarget( x, "target", { -3, 8 }, 120 );
}
