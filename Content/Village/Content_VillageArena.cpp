#include "Village/Content_VillageArena.h"

#include "Animation/Tovak_Animation.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Core/Mireo_HashID.h"
#include "Entity/Event/Tovak_ServerEntity_MultiplayerVolume.h"
#include "Entity/Event/Tovak_ServerEntity_SpawnPoint.h"
#include "Entity/Static/Tovak_ServerEntity_AssassinationTarget.h"
#include "Entity/Static/Tovak_ServerEntity_PickupObject.h"
#include "Levels/Content_Mission.h"
#include "Levels/Content_Objects.h"
#include "Village/Content_VillageMission.h"

namespace
{
using Zone = Tovak_ServerEntity_MultiplayerVolume;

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

// Nobody enters the game there, but those who wait for it look from there.
void AddViewpoint( Content_Mission& x, const Content_Spot& xSpot, float fHeading )
{
    Tovak_ServerEntity_SpawnPoint& xPoint = x.Spawn( xSpot, fHeading );
    xPoint.m_uFlags = Tovak_ServerEntity_SpawnPoint::FLAG_VIEWPOINT;
    xPoint.m_uTeamMask = 0;
}

void AddZone( Content_Mission& x, int iKind, const Content_Rectangle& xArea )
{
    const Mireo_AABB xBox = x.Box( xArea );
    x.Add<Zone>( "" ).m_xVolume = { iKind, xBox.GetCentre(), xBox.GetSize() / 2 };
}

// He stands still, in a zone that his guards had better keep out of.
void AddTarget( Content_Mission& x, const char* szName, const Content_Spot& xSpot, float fHeading )
{
    constexpr float ZONE_REACH = 10;
    const auto [fEast, fNorth] = xSpot.GetPlace();
    auto& xTarget = x.Add<Tovak_ServerEntity_AssassinationTarget>( szName );
    xTarget.SetSkinAndAnimation( Mireo_CalculateHashID( Tovak_Animation::GetCharacterSkinName( TOVAK_SKIN_GERMAN_OFFICER2 ) ),
                                 Tovak_Animation_Table::GetAnimHash( TOVAK_ANIM_STAND_MACH_REST ) );
    x.Place( xTarget, x.Footing( xSpot ), fHeading );
    AddZone( x, Zone::KIND_GUARD_ZONE, Content_Rectangle{ fEast, fEast, fNorth, fNorth }.Grown( ZONE_REACH ) );
}

void AddSupplies( Content_Mission& x )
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

void AddArena( Content_Mission& x )
{
    Content_AddVillageScenery( x );
    AddSupplies( x );
    AddViewpoint( x, { 2, 16.5f, 13.5f }, 180 ); // the belfry
    AddViewpoint( x, { 12, -11, 3.2f }, -25 );   // the store's roof
    AddZone( x, Zone::KIND_ESCAPE_ZONE, { 50, 58, -8, 4 } );
    AddZone( x, Zone::KIND_ESCAPE_ZONE, { -58, -50, -3, 9 } );
    x.Name( "way_out", x.Footing( { 54, -2 } ) );
    AddTarget( x, "target", { -3, 8 }, 120 );
}
}

std::span<const Content_Start> Content_GetMatchStarts()
{
    return s_axMatchStarts;
}

void Content_PopulateFirstArena( Content_Mission& x )
{
    AddArena( x );
}

void Content_PopulateSecondArena( Content_Mission& x )
{
    AddArena( x );
    AddTarget( x, "target2", { 22, 12 }, 200 );
}
