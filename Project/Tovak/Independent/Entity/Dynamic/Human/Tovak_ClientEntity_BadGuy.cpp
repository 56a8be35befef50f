/*
 * Makes the client's soldier from a creation message, draws him, and reads creation and later
 * updates by the same path.
 */
#include "Entity/Dynamic/Human/Tovak_ClientEntity_BadGuy.h"

#include "Entity/Tovak_Message_BadGuy.h"
#include "Game/Tovak_Game_Core.h"
#include "Network/Tovak_MsgID.h"

Tovak_ClientEntity_BadGuy* Tovak_ClientEntity_BadGuy::Create( const Mireo_Message* pxMessage )
{
    MIREO_ASSERT( pxMessage->GetMsgID() == TOVAK_MSG_CLIENTCREATE, "pxMessage->GetMsgID() == TOVAK_MSG_CLIENTCREATE" );

    auto* const pxSoldier = new Tovak_ClientEntity_BadGuy;
    // Comes before the test for death, so that a soldier who is already dead on creation goes
    // straight to InstantDeath.
    pxSoldier->HandleMessage( pxMessage );
    pxSoldier->CreateDynamics();
    if ( pxSoldier->IsDead() )
        pxSoldier->InstantDeath();
    return pxSoldier;
}

void Tovak_ClientEntity_BadGuy::Render()
{
    if ( !IsHidden() && !Tovak_Game_Core::IsCutscenePlaying() )
        Tovak_ClientEntity_NPC::Render();
}

bool Tovak_ClientEntity_BadGuy::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !MIREO_VERIFY( pxMessage, "pxMessage" ) )
        return false;
    // Creation and update share one format; whatever else arrives is left to the base class.
    if ( pxMessage->GetMsgID() != MIREO_MSG_CLIENTUPDATE && pxMessage->GetMsgID() != TOVAK_MSG_CLIENTCREATE )
        return Tovak_ClientEntity_NPC::HandleMessage( pxMessage );

    Tovak_Message_BadGuy xUpdate;
    if ( ReadUpdate( *pxMessage, xUpdate ) )
        xUpdate.Apply( *this, pxMessage->m_fSentTime );
    // Also true when ReadUpdate failed and nothing was applied.
    return true;
}
