/*
 * Keeps the zones of a network game in a static list and tells whether a position lies in one of a
 * given kind. A zone gets its box from a record through Fields, or at run time from Create.
 * CreateDefaultGuardZone gathers spawn points into a box and passes it to Create.
 */
#include "Entity/Event/Volume/Tovak_ServerEntity_MultiplayerVolume.h"

#include "Core/Mireo_Assert.h"
#include "Entity/Event/Tovak_ServerEntity_SpawnPoint.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Tovak_EntityClass.h"

// Added on both sides of each axis, so a single spawn point still gives a zone of 10 by 40 by 10.
static constexpr Mireo_Vector_3 VOLUME_DEFAULT_ZONE_MARGIN = { 5.0f, 20.0f, 5.0f };

Tovak_ServerEntity_MultiplayerVolume::Tovak_ServerEntity_MultiplayerVolume( uint32_t uGuid ) : Mireo_ServerEntity( uGuid )
{
    m_usClassification = TovakEntityClass_Volume;
    RemoveFromUpdateList();
    s_xVolumeList.Add( this );
}

Tovak_ServerEntity_MultiplayerVolume::~Tovak_ServerEntity_MultiplayerVolume()
{
    s_xVolumeList.Remove( this );
}

// With a GUID of the level's range: a joined machine may not think up others, and the zone outlives a warm-up.
Tovak_ServerEntity_MultiplayerVolume* Tovak_ServerEntity_MultiplayerVolume::Create( const Mireo_AABB& xBox, int iKind )
{
    auto* const pxZone = new Tovak_ServerEntity_MultiplayerVolume( Mireo_Entity_System::NextToolsGuid() );
    // The orientation is not given and keeps its default, the identity, so the zone is as upright
    // as the box.
    pxZone->m_xVolume = { .m_iKind = iKind, .m_xCentre = xBox.GetCentre(), .m_xHalfSize = xBox.GetSize() * 0.5f };
    return pxZone;
}

void Tovak_ServerEntity_MultiplayerVolume::CreateDefaultGuardZone()
{
    MIREO_FAIL( "Can't find any multiplayer volumes for assassination mode. cerating default volumes." );
    // Starting from the empty box keeps the origin out of the zone. If no spawn point qualifies,
    // the box stays empty and no zone is made.
    Mireo_AABB xBox = MIREO_EMPTY_AABB;
    Tovak_ServerEntity_SpawnPoint::s_xSpawnPointList.ForEach( [&]( const Tovak_ServerEntity_SpawnPoint& xPoint ) {
        if ( xPoint.IsInDefaultGuardZone() )
            xBox.AddPoint( xPoint.m_xPosition );
    } );
    if ( !xBox.IsEmpty() )
        Create( Mireo_AABB::FromMinMax( xBox.GetMin() - VOLUME_DEFAULT_ZONE_MARGIN, xBox.GetMax() + VOLUME_DEFAULT_ZONE_MARGIN ),
                KIND_GUARD_ZONE );
}

bool Tovak_ServerEntity_MultiplayerVolume::IsInsideZone( const Mireo_Vector_3& xPosition, int iKind )
{
    // Zones of another kind are passed over before the point is turned into their frame.
    return s_xVolumeList.FindIf(
        [&]( const auto& xZone ) { return xZone.m_xVolume.m_iKind == iKind && xZone.m_xVolume.ContainsPoint( xPosition ); } );
}
