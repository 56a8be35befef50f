#include "Pass/Content_PassArena.h"

#include "Core/Mireo_HashID.h"
#include "Entity/Static/Tovak_ServerEntity_PickupObject.h"
#include "Entity/Static/Tovak_ServerEntity_StaticObject.h"
#include "Levels/Content_Arena.h"
#include "Levels/Content_Objects.h"
#include "Pass/Content_PassBuildings.h"
#include "Pass/Content_PassLand.h"
#include "Pass/Content_PassMission.h"

namespace
{
// The target and his guards hold the gallery and the bridge's western end. The assassins come from both ends of the pass: half of
// them down from the ledge and the hut, half from the toll tower.
// clang-format off
constexpr Content_Start s_axArenaStarts[] =
{
    { {  -8,  -14 }, 180, TOVAK_TEAM_GERMAN }, { { -84,    2 }, 100, TOVAK_TEAM_RUSSIAN },
    { {  10,  -12 }, 200, TOVAK_TEAM_GERMAN }, { {  84,  -10 }, 250, TOVAK_TEAM_RUSSIAN },
    { { -30,   -8 }, 150, TOVAK_TEAM_GERMAN }, { { -76,   26 }, 120, TOVAK_TEAM_RUSSIAN },
    { {   2,   12 }, 190, TOVAK_TEAM_GERMAN }, { {  92,   14 }, 240, TOVAK_TEAM_RUSSIAN },
    { { -22,   10 }, 170, TOVAK_TEAM_GERMAN }, { { -92,  -44 },  80, TOVAK_TEAM_RUSSIAN },
    { { -40,  -20 }, 110, TOVAK_TEAM_GERMAN }, { {  96,  -44 }, 290, TOVAK_TEAM_RUSSIAN },
    { { -34,  -46 },  60, TOVAK_TEAM_GERMAN }, { { -98,  -14 },  90, TOVAK_TEAM_RUSSIAN },
    { { -14,   22 }, 170, TOVAK_TEAM_GERMAN }, { {  88,   20 }, 230, TOVAK_TEAM_RUSSIAN },
};
// clang-format on

// Each group of weapons lies somewhere between the two sides.
void AddSupplies( Content_Mission& x )
{
    constexpr struct
    {
        const char* m_szName;
        Tovak_Item_Type m_eItem;
        Content_Spot m_xSpot;
    } axTHINGS[] = {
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
    for ( const auto& [szName, eItem, xSpot] : axTHINGS )
        x.Pickup( szName, eItem, xSpot );

    auto& xCrate = x.Add<Tovak_ServerEntity_StaticObject>( "crate" );
    xCrate.SetShape( Mireo_CalculateHashID( CONTENT_SHAPE_CRATE ) );
    x.Place( xCrate, x.Point( { -2, -30.8f } ), 25 );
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
    Content_AddTarget( x, "target", { -18, -33 }, 0 );
}
