/*
 * Keeps a client's copy of an objective up to date. Each instance is in the shared list from
 * construction to destruction, and Create sends the first message through the same HandleMessage
 * as later ones.
 */
#include "Entity/Event/Tovak_ClientEntity_EventGame.h"

#include "Entity/Event/Tovak_Message_EventGame.h"
#include "Entity/Tovak_EntityClass.h"
#include "Network/Mireo_Message.h"

Tovak_ClientEntity_EventGame::Tovak_ClientEntity_EventGame()
{
    m_usClassification = TovakEntityClass_GameEvent;
    s_xEventList.Add( this );
}

Tovak_ClientEntity_EventGame::~Tovak_ClientEntity_EventGame()
{
    s_xEventList.Remove( this );
}

void Tovak_ClientEntity_EventGame::Create( const Mireo_Message* pxMessage )
{
    ( new Tovak_ClientEntity_EventGame )->HandleMessage( pxMessage );
}

bool Tovak_ClientEntity_EventGame::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_CLIENTUPDATE )
        return Mireo_ClientEntity::HandleMessage( pxMessage );

    Tovak_Message_EventGame xUpdate;
    // A bad update is reported and changes nothing, but still counts as handled.
    if ( MIREO_VERIFY( pxMessage->Read( xUpdate ) && xUpdate.m_xPosition.IsFinite(), "Invalid game event update" ) )
        xUpdate.Apply( *this, pxMessage->m_fSentTime );
    return true;
}
