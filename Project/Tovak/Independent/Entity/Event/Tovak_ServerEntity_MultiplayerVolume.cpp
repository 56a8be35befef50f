/*
 * Keeps every zone in one static list and searches it, so that a caller can ask whether a point
 * lies in a zone of some kind, or whether there is one of that kind at all. A zone is in the list
 * from its constructor to its destructor.
 */
#include "Entity/Event/Tovak_ServerEntity_MultiplayerVolume.h"

#include "Entity/Mireo_Entity_System.h"
#include "Entity/Tovak_EntityClass.h"

Tovak_ServerEntity_MultiplayerVolume::Tovak_ServerEntity_MultiplayerVolume( uint32_t uGuid ) : Mireo_ServerEntity( uGuid )
{
    m_usClassification = TovakEntityClass_Volume;
    // A zone does nothing by itself; the two static queries read it.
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
    // A box from 0 to 4 along an axis gives centre 2 and half size 2. The constructor has listed
    // the zone already, but with the default volume.
    pxZone->m_xVolume = { .m_iKind = iKind, .m_xCentre = xBox.GetCentre(), .m_xHalfSize = xBox.GetSize() * 0.5f };
    return pxZone;
}

bool Tovak_ServerEntity_MultiplayerVolume::IsInsideZone( const Mireo_Vector_3& xPosition, int iKind )
{
    return s_xVolumeList.FindIf(
        [&]( const auto& xZone ) { return xZone.m_xVolume.m_iKind == iKind && xZone.m_xVolume.ContainsPoint( xPosition ); } );
}

bool Tovak_ServerEntity_MultiplayerVolume::HasZone( int iKind )
{
    return s_xVolumeList.FindIf( [&]( const auto& xZone ) { return xZone.m_xVolume.m_iKind == iKind; } );
}
