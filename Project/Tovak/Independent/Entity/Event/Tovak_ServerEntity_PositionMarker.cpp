/*
 * Enters both kinds of marker in one list and takes them out again. The oriented kind builds the
 * plain one first, so it is listed once, and then puts its own classification over the plain
 * one's.
 */
#include "Entity/Event/Tovak_ServerEntity_PositionMarker.h"

#include "Entity/Tovak_EntityClass.h"

Tovak_ServerEntity_PositionMarker::Tovak_ServerEntity_PositionMarker( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_ActivatableWithPosition( uGuid, bActive )
{
    m_usClassification = TovakEntityClass_PositionMarker;
    s_xMarkerList.Add( this );
}

Tovak_ServerEntity_PositionMarker::~Tovak_ServerEntity_PositionMarker()
{
    s_xMarkerList.Remove( this );
}

Tovak_ServerEntity_PositionOrientationMarker::Tovak_ServerEntity_PositionOrientationMarker( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_PositionMarker( uGuid, bActive )
{
    m_usClassification = TovakEntityClass_PositionOrientationMarker;
}
