#include "Pass/Content_PassArena.h"

#include "Levels/Content_Arena.h"
#include "Pass/Content_PassBuildings.h"
#include "Pass/Content_PassLand.h"
#include "Pass/Content_PassMission.h"

namespace
{
// One side comes from the hut in the west, the other from the hollow below the toll tower; they meet at the bridge.
// clang-format off
constexpr Content_Start s_axArenaStarts[] =
{
    { {     60,   9.5f }, 195, TOVAK_TEAM_GERMAN }, { {    -84,      0 }, 120, TOVAK_TEAM_RUSSIAN },
    { {     78,     -7 }, 225, TOVAK_TEAM_GERMAN }, { {    -76, -16.5f }, 105, TOVAK_TEAM_RUSSIAN },
    { {     75,  14.5f }, 165, TOVAK_TEAM_GERMAN }, { {    -90,    -21 }, 100, TOVAK_TEAM_RUSSIAN },
    { {     64,     27 }, 210, TOVAK_TEAM_GERMAN }, { {   -101,   5.5f }, 115, TOVAK_TEAM_RUSSIAN },
    { {    103,     22 }, 225, TOVAK_TEAM_GERMAN }, { {    -85, -11.5f }, 110, TOVAK_TEAM_RUSSIAN },
    { {     60,  18.5f }, 190, TOVAK_TEAM_GERMAN }, { { -102.5f,    -12 }, 105, TOVAK_TEAM_RUSSIAN },
    { {  81.5f,     23 }, 210, TOVAK_TEAM_GERMAN }, { { -78.5f,     12 }, 130, TOVAK_TEAM_RUSSIAN },
    { {     91,     22 }, 215, TOVAK_TEAM_GERMAN }, { { -74.5f,  -5.5f }, 130, TOVAK_TEAM_RUSSIAN },
    { { -30.5f,  26.5f }, 145, TOVAK_TEAM_PLAYER }, { {  88.5f,  40.5f }, 220, TOVAK_TEAM_PLAYER },
    { { -27.5f, -40.5f }, 100, TOVAK_TEAM_PLAYER }, { {     -2,  42.5f }, 215, TOVAK_TEAM_PLAYER },
    { {     40,     28 }, 205, TOVAK_TEAM_PLAYER }, { {     10,   4.5f }, 180, TOVAK_TEAM_PLAYER },
    { {  18.2f,    -44 }, 350, TOVAK_TEAM_PLAYER }, { {     78,     -7 }, 225, TOVAK_TEAM_PLAYER },
    { {    122,    -17 }, 265, TOVAK_TEAM_PLAYER }, { {    -90,    -14 }, 100, TOVAK_TEAM_PLAYER },
};
// clang-format on

// Each group of weapons lies somewhere between the two sides.
void AddSupplies( Content_Mission& x )
{
    constexpr Content_Supply axTHINGS[] = {
        { "medkit", TOVAK_ITEM_MEDKIT, { 5, 32 } },
        { "medkit2", TOVAK_ITEM_MEDKIT, { -116, -22, 12.3f } },
        { "rounds", TOVAK_ITEM_AMMO_RIFLE, { -10, -33 } },
        { "rounds2", TOVAK_ITEM_AMMO_RIFLE, { 78, 34.5f } },
        { "marksman", TOVAK_ITEM_NAGAN_SCOPE, { 143, 29, CONTENT_PASS_TOWER_TOP } },
        { "rifle", TOVAK_ITEM_MAUSER, { -48, -4 } },
        { "machine_pistol", TOVAK_ITEM_MACHGUN, { 28, -34, CONTENT_PASS_BRIDGE.y } },
        { "machine_gun", TOVAK_ITEM_DP28, { 34, 12 } },
        { "pistol", TOVAK_ITEM_P38, { 56, -30 } },
        { "grenade", TOVAK_ITEM_STICK_GRENADE, { -14, -36 } },
        { "launcher", TOVAK_ITEM_ROCKET_LAUNCHER, { 30, -60 } },
        { "charge", TOVAK_ITEM_TNT, { -114, -21, 12.3f } },
    };
    x.Pickups( axTHINGS );
    Content_AddMatchCrate( x, { -2, -30.8f } );
}
}

std::span<const Content_Start> Content_GetPassMatchStarts()
{
    return s_axArenaStarts;
}

void Content_PopulatePassArena( Content_Mission& x )
{
    Content_AddPassScenery( x );
    AddSupplies( x );
    Content_AddViewpoint( x, { 142, 31, CONTENT_PASS_TOWER_TOP }, 250 );
    Content_AddViewpoint( x, { -139, 48 }, 100 );
    Content_AddZone( x, Content_Zone::KIND_ESCAPE_ZONE, { -150, -136, -48, -30 } );
    Content_AddZone( x, Content_Zone::KIND_ESCAPE_ZONE, { 136, 150, 6, 22 } );
    x.Name( "way_out", x.Footing( { 142, 14 } ) );
    Content_AddTarget( x, "target", { 48.5f, -42.5f }, 30 ); // behind the rocks at the bridge
}
