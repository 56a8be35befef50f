/*
 * Keeps a static object inactive from construction until a trigger message activates it. Null and
 * other messages go to the static object's handler.
 */
#include "Entity/Static/Tovak_ServerEntity_Crater.h"

#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Network/Mireo_Message.h"

Tovak_ServerEntity_Crater::Tovak_ServerEntity_Crater( uint32_t uGuid )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_StaticObject( false ), Tovak_ServerEntity_StaticObject( uGuid )
{
    m_usClassification = TovakEntityClass_Crater;
    SetObjectFlag( OBJECT_SOLID, false ); // a hole can't be broken
    if ( m_pxDynamicObject )
        m_pxDynamicObject->m_bCollisionLayer = true; // it stops players only: soldiers' waypoints don't know of it
    // This is only the starting state; a record read afterwards goes through the static object's
    // fields.
    SetInactive( true );
}

void Tovak_ServerEntity_Crater::Fields( Mireo_RecordCursor& xRecord )
{
    if ( Tovak_OpenRecordPart( xRecord ) )
        Tovak_ServerEntity_StaticObject::Fields( xRecord );
}

bool Tovak_ServerEntity_Crater::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_TRIGGERED )
        return Tovak_ServerEntity_StaticObject::HandleMessage( pxMessage );

    // Nothing here switches it off again, and a second trigger just sets the same state.
    SetInactive( false );
    return true;
}
