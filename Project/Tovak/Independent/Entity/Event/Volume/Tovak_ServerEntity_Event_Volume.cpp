#include "Entity/Event/Volume/Tovak_ServerEntity_Event_Volume.h"

#include "Entity/Tovak_EntityRecord.h"

void Tovak_ServerEntity_Event_Volume::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_Event::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    xRecord.Field( m_xBox );
    VolumeFields( xRecord );
}
