/*
 * Reads the part of the record that volume events share, then lets the derived class read the
 * rest.
 */
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_Volume.h"

#include "Entity/Tovak_EntityRecord.h"

void Tovak_ServerEntity_Event_Volume::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_Event::Fields( xRecord );
    const uint32_t uVersion = xRecord.Version( VERSION_WITH_LEAVES );
    // A version above the newest has an unknown layout, so the record fails before the box is
    // read.
    if ( xRecord.HasFailed() || uVersion > VERSION_WITH_LEAVES )
        return xRecord.Fail();

    xRecord.Field( m_xBox );
    VolumeFields( xRecord, uVersion );
}
