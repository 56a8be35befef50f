/*
 * Reads this class's one version word from a record and passes a client update on to the physical
 * object's ApplyUpdate.
 */
#include "Entity/Object/Mireo_ClientEntity_StaticObject.h"

namespace
{
constexpr uint32_t STATIC_OBJECT_VERSION = 0;
}

void Mireo_ClientEntity_StaticObject::ReadChunk( Mireo_RecordCursor& xRecord )
{
    // This also moves the cursor past the word, so a derived class must call it in the record's
    // order.
    const uint32_t uVersion = xRecord.Version( STATIC_OBJECT_VERSION );
    MIREO_ASSERT( uVersion <= STATIC_OBJECT_VERSION,
                  "xData.m_iVersion == Mireo_ServerEntity_StaticObject::ChunkData::CURRENT_VERSION" );
}

bool Mireo_ClientEntity_StaticObject::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_CLIENTUPDATE )
        return false;

    if ( Mireo_Message_PhysicalObject_Update xUpdate; ReadUpdate( *pxMessage, xUpdate ) )
        ApplyUpdate( xUpdate, pxMessage->m_fSentTime );
    // True even when the record couldn't be read.
    return true;
}
