/*
 * Places what matches need in a mission: viewpoints, zones, crates and targets. Each function adds
 * its entity to the mission it is given and then fills it in; a target also brings a zone of its
 * own through Content_AddZone.
 */
#include "Levels/Content_Arena.h"

#include "Animation/Tovak_Animation.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Core/Mireo_HashID.h"
#include "Entity/Event/Tovak_ServerEntity_SpawnPoint.h"
#include "Entity/Static/Tovak_ServerEntity_AssassinationTarget.h"
#include "Entity/Static/Tovak_ServerEntity_StaticObject.h"
#include "Levels/Content_Objects.h"

void Content_AddViewpoint( Content_Mission& x, const Content_Spot& xSpot, float fHeading )
{
    Tovak_ServerEntity_SpawnPoint& xPoint = x.Spawn( xSpot, fHeading );
    // Assigned, not added to, so this replaces any flags that Spawn has set. With an empty team
    // mask the point belongs to no team.
    xPoint.m_uFlags = Tovak_ServerEntity_SpawnPoint::FLAG_VIEWPOINT;
    xPoint.m_uTeamMask = 0;
}

void Content_AddZone( Content_Mission& x, int iKind, const Content_Rectangle& xArea )
{
    const Mireo_AABB xBox = x.Box( xArea );
    // The volume takes half sizes: an area 20 wide becomes 10 to either side of its centre.
    x.Add<Content_Zone>( "" ).m_xVolume = { iKind, xBox.GetCentre(), xBox.GetSize() / 2 };
}

void Content_AddMatchCrate( Content_Mission& x, const Content_Spot& xSpot )
{
    auto& xCrate = x.Add<Tovak_ServerEntity_StaticObject>( "crate" );
    xCrate.SetShape( Mireo_CalculateHashID( CONTENT_SHAPE_CRATE ) );
    x.Place( xCrate, x.Point( xSpot ), 25 );
}

void Content_AddTarget( Content_Mission& x, const char* szName, const Content_Spot& xSpot, float fHeading )
{
    constexpr float ZONE_REACH = 10;
    const auto [fEast, fNorth] = xSpot.GetPlace();
    auto& xTarget = x.Add<Tovak_ServerEntity_AssassinationTarget>( szName );
    xTarget.SetSkinAndAnimation( Mireo_CalculateHashID( Tovak_Animation::GetCharacterSkinName( TOVAK_SKIN_GERMAN_OFFICER2 ) ),
                                 Tovak_Animation_Table::GetAnimHash( TOVAK_ANIM_STAND_MACH_REST ) );
    x.Place( xTarget, x.Footing( xSpot ), fHeading );
    // A rectangle without extent, grown by 10: a man at east 100, north 50 gets a zone from 90 to
    // 110 and from 40 to 60. It is a separate entity and does not follow him.
    Content_AddZone( x, Content_Zone::KIND_GUARD_ZONE, Content_Rectangle{ fEast, fEast, fNorth, fNorth }.Grown( ZONE_REACH ) );
}
