#include "Sawmill/Content_SawmillArena.h"

#include "Levels/Content_Arena.h"
#include "Sawmill/Content_SawmillBuildings.h"
#include "Sawmill/Content_SawmillNight.h"
#include "Sawmill/Content_SawmillPlan.h"

namespace
{
// One side comes along the road by the brook, the other from between the barracks and the bluff.
// clang-format off
constexpr Content_Start s_axSawmillMatchStarts[] =
{
    { {  91.5f,     15 }, 260, TOVAK_TEAM_GERMAN }, { { -67.5f,      0 },  90, TOVAK_TEAM_RUSSIAN },
    { {  67.5f,      9 }, 355, TOVAK_TEAM_GERMAN }, { {    -46,   2.5f },  95, TOVAK_TEAM_RUSSIAN },
    { {  63.5f,     20 }, 230, TOVAK_TEAM_GERMAN }, { { -55.5f,      0 },  90, TOVAK_TEAM_RUSSIAN },
    { {  58.5f,     30 }, 230, TOVAK_TEAM_GERMAN }, { {    -80,    -12 },  85, TOVAK_TEAM_RUSSIAN },
    { {     76,  25.5f }, 245, TOVAK_TEAM_GERMAN }, { {    -56,     -9 },  85, TOVAK_TEAM_RUSSIAN },
    { {  51.5f,     22 }, 235, TOVAK_TEAM_GERMAN }, { {    -78,    -24 },  75, TOVAK_TEAM_RUSSIAN },
    { {  78.5f,     12 }, 260, TOVAK_TEAM_GERMAN }, { { -79.5f,      0 },  90, TOVAK_TEAM_RUSSIAN },
    { {     68,     28 }, 240, TOVAK_TEAM_GERMAN }, { {    -68,    -12 },  80, TOVAK_TEAM_RUSSIAN },
    { {  -6.5f,    -24 }, 105, TOVAK_TEAM_PLAYER }, { { -24.5f,  12.5f }, 110, TOVAK_TEAM_PLAYER },
    { {     94,  13.5f }, 270, TOVAK_TEAM_PLAYER }, { { -39.5f,      6 }, 100, TOVAK_TEAM_PLAYER },
    { {    108,    -36 }, 230, TOVAK_TEAM_PLAYER }, { {    108,  38.5f }, 245, TOVAK_TEAM_PLAYER },
    { {  60.5f,      8 }, 285, TOVAK_TEAM_PLAYER }, { {     76,  23.5f }, 245, TOVAK_TEAM_PLAYER },
    { {   0.5f,  17.5f },  70, TOVAK_TEAM_PLAYER }, { { -79.5f,      0 },  90, TOVAK_TEAM_PLAYER },
};

constexpr Content_Supply s_axMatchSupplies[] =
{
    { "mauser",    TOVAK_ITEM_MAUSER,            { -15,    6.2f },                             40 },
    { "pistol",    TOVAK_ITEM_LUGER,             {  -6.9f, 14.8f, 0.12f },                     10 },
    { "mp40",      TOVAK_ITEM_MP40,              {  62,     9, 0.3f },                         70 },
    { "mg42",      TOVAK_ITEM_MG42,              {  47,     6 },                              270 },
    { "launcher",  TOVAK_ITEM_ONESHOT_LAUNCHER,  {  91,    32.4f },                            30 },
    { "stick",     TOVAK_ITEM_STICK_GRENADE,     { -11,   -19, 0.06f },                         0 },
    { "wire",      TOVAK_ITEM_TRIPWIRE_GRENADE,  {  28,   -17 },                                0 },
    { "medkit",    TOVAK_ITEM_MEDKIT,            {  -0.5f, -20.3f, 0.06f },                    70 },
    { "bandage",   TOVAK_ITEM_BANDAGE,           {  64.8f, 11.6f, 0.3f },                       0 },
    { "rounds",    TOVAK_ITEM_AMMO_RIFLE,        {   0,    -5 },                                0 },
    { "magazines", TOVAK_ITEM_AMMO_MP40,         {  33,   -12 },                                0 },
    { "belt",      TOVAK_ITEM_AMMO_BELT,         {  73,   -17 },                                0 },
};
// clang-format on
}

std::span<const Content_Start> Content_GetSawmillMatchStarts()
{
    return s_axSawmillMatchStarts;
}

void Content_PopulateSawmillArena( Content_Mission& x )
{
    Content_AddSawmillScenery( x, CONTENT_AMBIENCE_ROOM );
    x.Pickups( s_axMatchSupplies );
    const float fPlatform = x.GetLand().GetHeight( CONTENT_WATER_TOWER ) + CONTENT_WATER_TOWER_PLATFORM;
    x.Pickup( "scope", TOVAK_ITEM_MAUSER_SCOPE, { 15.9f, 31, fPlatform }, 90 );
    Content_AddMatchCrate( x, { 6, -2 } );

    Content_AddViewpoint( x, { CONTENT_WATER_TOWER.x - 2.2f, CONTENT_WATER_TOWER.y - 2.1f, CONTENT_WATER_TOWER_PLATFORM }, 190 );
    Content_AddViewpoint( x, { 88, 30 }, 240 ); // the bluff
    Content_AddZone( x, Content_Zone::KIND_ESCAPE_ZONE, { 106, 118, -40, -24 } );
    Content_AddZone( x, Content_Zone::KIND_ESCAPE_ZONE, { -118, -104, -20, -4 } );
    x.Name( "way_out", x.Footing( { 110, CONTENT_LOCK.y } ) );
    Content_AddTarget( x, "target", { 2.9f, 15.9f }, 20 ); // both behind the mill
    Content_AddTarget( x, "target2", { 29, 15 }, 60 );
}
