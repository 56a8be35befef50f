/*
 * Moves a crate on the server and mirrors it on the client. Process advances the position by
 * velocity and frame time, and Update sends the whole state as a client update marked with the
 * crate's class. On the client, Create accepts only such a message, makes the object and passes
 * the same message to HandleMessage, so the first update is counted like later ones.
 */
#include "Support/Test_Crate.h"

#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "Core/Mireo_Timers.h"
#include "Network/Mireo_Network.h"

Test_ServerCrate::Test_ServerCrate( uint32_t uGuid ) : Mireo_ServerEntity( uGuid )
{
    m_usClassification = TestEntityClass_Crate;
}

bool Test_ServerCrate::Create( uint32_t uGuid, uint16_t usClassification, Mireo_RecordCursor xRecord )
{
    if ( usClassification != TestEntityClass_Crate )
        return false;
    Mireo_Chunk_Entity::Create<Test_ServerCrate>( uGuid, xRecord );
    return true;
}

Test_ServerCrate* Test_ServerCrate::Find( uint32_t uGuid )
{
    // An entity of another class under this guid gives null, through the cast.
    return dynamic_cast<Test_ServerCrate*>( Mireo_Entity_System::FindEntity( uGuid ) );
}

void Test_ServerCrate::Process()
{
    m_xState.m_xPosition += m_xVelocity * Mireo_Timers::GetGameFrameTime();
}

void Test_ServerCrate::Update()
{
    ++m_iUpdatesSent;
    SendMessage( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, m_xState, m_usClassification ), MIREO_DEST_CLIENT_ENTITY );
}

void Test_ServerCrate::Fields( Mireo_RecordCursor& xRecord )
{
    // The order of the fields here is their order in the record.
    xRecord.Field( m_xState.m_xOrientation, m_xState.m_xPosition, m_xState.m_fHealth, m_xVelocity );
}

bool Test_ClientCrate::Create( const Mireo_Message* pxMessage )
{
    if ( pxMessage->GetMsgID() != MIREO_MSG_CLIENTUPDATE || pxMessage->GetSubID() != TestEntityClass_Crate )
        return false;
    ( new Test_ClientCrate )->HandleMessage( pxMessage );
    return true;
}

Test_ClientCrate* Test_ClientCrate::Find( uint32_t uGuid )
{
    return dynamic_cast<Test_ClientCrate*>( Mireo_Entity_System::FindClientEntity( uGuid ) );
}

bool Test_ClientCrate::HandleMessage( const Mireo_Message* pxMessage )
{
    // Read is tried only on a client update. If it fails, the base class gets the message and the
    // count stays as it was.
    if ( pxMessage->GetMsgID() != MIREO_MSG_CLIENTUPDATE || !pxMessage->Read( m_xState ) )
        return Mireo_Entity_Renderable::HandleMessage( pxMessage );

    ++m_iUpdatesReceived;
    SetNewPositionAndOrientation( m_xState.m_xPosition, m_xState.m_xOrientation, pxMessage->m_fSentTime );
    return true;
}

Mireo_ProjectEntityHooks Test_GetCrateHooks()
{
    return { .m_pfnCreateClientEntity = Test_ClientCrate::Create, .m_pfnCreateEntity = Test_ServerCrate::Create };
}
