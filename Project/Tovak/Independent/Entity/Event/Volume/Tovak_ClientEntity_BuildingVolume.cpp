/*
 * Keeps each client half of a building volume in one static list from its constructor to its
 * destructor, so that the point test can ask them all without needing an instance.
 */
#include "Entity/Event/Volume/Tovak_ClientEntity_BuildingVolume.h"

#include "Entity/Tovak_EntityClass.h"

Tovak_ClientEntity_BuildingVolume::Tovak_ClientEntity_BuildingVolume( uint32_t uGuid, const Tovak_OrientedVolume& xVolume )
    : Mireo_ClientEntity( uGuid ), m_xVolume( xVolume )
{
    m_usClassification = TovakEntityClass_BuildingVolume;
    s_xVolumeList.Add( this );
}

Tovak_ClientEntity_BuildingVolume::~Tovak_ClientEntity_BuildingVolume()
{
    s_xVolumeList.Remove( this );
}

bool Tovak_ClientEntity_BuildingVolume::IsPointInside( const Mireo_Vector_3& xPoint )
{
    return s_xVolumeList.FindIf( [&]( const auto& xHalf ) { return xHalf.m_xVolume.ContainsPoint( xPoint ); } );
}
