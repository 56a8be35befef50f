/*
 * Builds both halves of a building volume from one record and keeps the server halves in a static
 * list for the point test. A volume has no work per frame, so it leaves the update list.
 */
#include "Entity/Event/Volume/Tovak_ServerEntity_BuildingVolume.h"

#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "Entity/Event/Volume/Tovak_ClientEntity_BuildingVolume.h"
#include "Entity/Tovak_EntityClass.h"

Tovak_ServerEntity_BuildingVolume::Tovak_ServerEntity_BuildingVolume( uint32_t uGuid ) : Mireo_ServerEntity( uGuid )
{
    m_usClassification = TovakEntityClass_BuildingVolume;
    RemoveFromUpdateList();
    s_xVolumeList.Add( this );
}

Tovak_ServerEntity_BuildingVolume::~Tovak_ServerEntity_BuildingVolume()
{
    s_xVolumeList.Remove( this );
}

void Tovak_ServerEntity_BuildingVolume::Create( uint32_t uGuid, Mireo_RecordCursor xRecord )
{
    // The client half is made only if the server half was, and gets the same GUID and box, so that
    // both answer alike.
    if ( const auto* pxServerHalf = Mireo_Chunk_Entity::Create<Tovak_ServerEntity_BuildingVolume>( uGuid, xRecord ) )
        new Tovak_ClientEntity_BuildingVolume( pxServerHalf->GetGuid(), pxServerHalf->m_xVolume );
}

bool Tovak_ServerEntity_BuildingVolume::IsPointInside( const Mireo_Vector_3& xPoint )
{
    return s_xVolumeList.FindIf( [&]( const auto& xHalf ) { return xHalf.m_xVolume.ContainsPoint( xPoint ); } );
}
