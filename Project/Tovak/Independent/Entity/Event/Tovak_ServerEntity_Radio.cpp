/*
 * Reads a text reference from its record, after the fields of the event, and sends it to all
 * players whenever the event fires.
 */
#include "Entity/Event/Tovak_ServerEntity_Radio.h"

#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"

Tovak_ServerEntity_Radio::Tovak_ServerEntity_Radio( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event( bActive )
{
    m_usClassification = TovakEntityClass_Radio;
}

void Tovak_ServerEntity_Radio::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_Event::Fields( xRecord );
    if ( Tovak_OpenRecordPart( xRecord ) )
        xRecord.Field( m_xText );
}

bool Tovak_ServerEntity_Radio::Fire()
{
    Tovak_ConsoleMessage_System::SendHashedRecordToAllPlayers( m_xText );
    // Reports success in every case; whether anybody was there to read it isn't asked.
    return true;
}
