/*
 * Holds camera settings for boxes of the level and finds them by point. Each volume is in a static
 * list for as long as it exists. FindAt skips inactive ones and stops at the first match, so where
 * two overlap the order of the list decides.
 */
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_CameraVolume.h"

#include "Core/Mireo_RecordCursor.h"
#include "Entity/Tovak_EntityClass.h"

Tovak_ServerEntity_Event_CameraVolume::Tovak_ServerEntity_Event_CameraVolume( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event_Volume( bActive )
{
    m_usClassification = TovakEntityClass_CameraVolume;
    s_xVolumeList.Add( this );
}

Tovak_ServerEntity_Event_CameraVolume::~Tovak_ServerEntity_Event_CameraVolume()
{
    s_xVolumeList.Remove( this );
}

void Tovak_ServerEntity_Event_CameraVolume::VolumeFields( Mireo_RecordCursor& xRecord, uint32_t /*uVersion*/ )
{
    xRecord.Field( m_xViewVector, m_fHeight );
}

const Tovak_ServerEntity_Event_CameraVolume* Tovak_ServerEntity_Event_CameraVolume::FindAt( const Mireo_Vector_3& xPoint )
{
    return s_xVolumeList.FindIf( [&]( const auto& xVolume ) { return xVolume.IsInside( xPoint ); } );
}
