/*
 * Supplies what turns the village into a map for matches: the starting points of the teams, and a
 * function that fills a level with scenery, supplies, viewpoints, escape zones and a target. The
 * village's level writer takes both when it writes the arena. The scenery comes from the same
 * function that the mission's side declares, so a change there may show in matches too.
 */
#include "Village/Content_VillageArena.h"

#include "Levels/Content_Arena.h"
#include "Village/Content_VillageBell.h"
#include "Village/Content_VillageMission.h"

namespace
{
// The target and his guards come from the north, the assassins from the south. A point rests for some seconds after each use, and
// one side may hold all eight players.
// clang-format off
constexpr Content_Start s_axMatchStarts[] =
{
    { {    -17,     41 }, 155, TOVAK_TEAM_GERMAN }, { {     -6, -46.5f },   5, TOVAK_TEAM_RUSSIAN },
    { {     -4,  47.5f }, 175, TOVAK_TEAM_GERMAN }, { { -28.5f, -54.5f },  30, TOVAK_TEAM_RUSSIAN },
    { {  13.5f,     46 }, 210, TOVAK_TEAM_GERMAN }, { {  23.5f,    -54 }, 355, TOVAK_TEAM_RUSSIAN },
    { {  41.5f,     39 }, 225, TOVAK_TEAM_GERMAN }, { {  25.5f, -46.5f }, 330, TOVAK_TEAM_RUSSIAN },
    { {    -29,     38 },  95, TOVAK_TEAM_GERMAN }, { {    -19,    -46 },  20, TOVAK_TEAM_RUSSIAN },
    { { -24.5f,  45.5f }, 150, TOVAK_TEAM_GERMAN }, { {  -1.5f, -53.5f },   0, TOVAK_TEAM_RUSSIAN },
    { {   6.5f,     45 }, 190, TOVAK_TEAM_GERMAN }, { { -40.5f,    -46 },  50, TOVAK_TEAM_RUSSIAN },
    { {     31,     42 }, 215, TOVAK_TEAM_GERMAN }, { {     32,    -52 }, 330, TOVAK_TEAM_RUSSIAN },
    { {     28,  13.5f }, 255, TOVAK_TEAM_PLAYER }, { { -31.5f, -28.5f },  50, TOVAK_TEAM_PLAYER },
    { {    -37,     -6 }, 345, TOVAK_TEAM_PLAYER }, { {  25.5f,     49 }, 235, TOVAK_TEAM_PLAYER },
    { {    -34,     23 }, 135, TOVAK_TEAM_PLAYER }, { {     12,     23 }, 275, TOVAK_TEAM_PLAYER },
    { {  41.5f,  -9.5f }, 320, TOVAK_TEAM_PLAYER }, { {      7,  -6.5f }, 300, TOVAK_TEAM_PLAYER },
    { {      9, -38.5f }, 345, TOVAK_TEAM_PLAYER }, { {    -11,  32.5f }, 160, TOVAK_TEAM_PLAYER },
};
// clang-format on

void AddArenaSupplies( Content_Mission& x )
{
    // A third number in a spot is its height, here 0.3 m; the other pickups leave it out.
    x.Pickup( "medkit", TOVAK_ITEM_MEDKIT, { 11.2f, -12.6f, 0.3f }, 70 );
    x.Pickup( "rounds", TOVAK_ITEM_AMMO_RIFLE, { 0, -8 } );
    x.Pickup( "drum", TOVAK_ITEM_AMMO_DRUM, { -13, 22 } );
    x.Pickup( "mauser", TOVAK_ITEM_MAUSER, { -12, 2 }, 40 );
    x.Pickup( "nagan", TOVAK_ITEM_NAGAN, { 22, 0.5f }, 120 );
    Content_AddMatchCrate( x, { 6, 2 } );
}
}

// The list holds eight starts for the German team in the north, eight for the Russian in the
// south, and ten for TOVAK_TEAM_PLAYER spread between. The span stays valid throughout, as the
// array is static.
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
    // The two zones lie across the high street at its eastern and western ends of the village. The
    // place named way_out, at (54, -2), is inside the eastern one, so the two should be moved
    // together.
    Content_AddZone( x, Content_Zone::KIND_ESCAPE_ZONE, { -58, -50, -3, 9 } );
    x.Name( "way_out", x.Footing( { 54, -2 } ) );
    Content_AddTarget( x, "target", { 10.9f, 21.1f }, 300 ); // behind the church
}
