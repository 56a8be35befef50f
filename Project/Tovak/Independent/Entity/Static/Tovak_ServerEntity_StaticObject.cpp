/*
 * Gives a level object its physics block and reports its state to the client halves. Update and
 * SendCreateMessage both go through SendState, which packs the same record under a different
 * message number.
 */
#include "Entity/Static/Tovak_ServerEntity_StaticObject.h"

#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Static/Tovak_Message_StaticObject.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"

Tovak_ServerEntity_StaticObject::Tovak_ServerEntity_StaticObject( uint32_t uGuid, MIREO_DYNAMIC_BLOCK_TYPE eBlock )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_StaticObject( false )
{
    Mireo_Dynamics_System::CreateBlock( m_pxDynamicObject, eBlock );
    // The pointer may still be null after CreateBlock; SetCarriesWheels allows for that too.
    if ( m_pxDynamicObject )
        m_pxDynamicObject->m_bKeepFlag400 = true;
    SetObjectFlag( OBJECT_SOLID, true );
    AddToUpdateList( false );
}

void Tovak_ServerEntity_StaticObject::SetCarriesWheels( bool bCarries )
{
    m_uGameFlags = bCarries ? m_uGameFlags | FLAG_CARRIES_WHEELS : m_uGameFlags & ~FLAG_CARRIES_WHEELS;
    // Without a block that has a collision object the flag is kept all the same, but the object
    // stays off the list.
    SetInActiveObjectList( bCarries && m_pxDynamicObject && m_pxDynamicObject->GetCollisionObject() );
}

void Tovak_ServerEntity_StaticObject::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_StaticObject::Fields( xRecord );
    Tovak_ServerEntity_PhysicalObject::Fields( xRecord );
}

void Tovak_ServerEntity_StaticObject::ReadChunk( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_PhysicalObject::ReadChunk( xRecord );
    // The record holds the flag but not the place in the active list, so that is made anew from
    // it.
    SetCarriesWheels( m_uGameFlags & FLAG_CARRIES_WHEELS );
}

void Tovak_ServerEntity_StaticObject::Update()
{
    SendState( MIREO_MSG_CLIENTUPDATE, m_usClassification );
}

void Tovak_ServerEntity_StaticObject::SendCreateMessage()
{
    SendState( TOVAK_MSG_CLIENTCREATE, m_usClassification );
}

void Tovak_ServerEntity_StaticObject::SendState( uint16_t usMsgID, uint16_t usSubID )
{
    // Without an external network it sends at once; with one, nothing goes out until the game is
    // in progress.
    if ( !Mireo_Network::IsExternalNetworkActive() || Tovak_Game_Server_Network::IsGameInProgress() )
        SendClientUpdate( Mireo_Network::CreateMessage( usMsgID, Tovak_Message_StaticObject::Pack( *this ), usSubID ) );
}

bool Tovak_ServerEntity_StaticObject::HandleMessage( const Mireo_Message* pxMessage )
{
    return Tovak_ServerEntity_PhysicalObject::HandleMessage( pxMessage );
}

void Tovak_ServerEntity_StaticObject::Kill()
{
    // The object is silent between changes, so its end has to ask for an update of its own.
    RequestOneUpdate();
    Tovak_ServerEntity_PhysicalObject::Kill();
}
