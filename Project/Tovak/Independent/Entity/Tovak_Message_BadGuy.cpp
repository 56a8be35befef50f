/*
 * Adds a look target to the human's record and, for soldiers, a flag that tells whether they have
 * a target. Each step calls the same step of the layer beneath before it handles its own field.
 */
#include "Entity/Tovak_Message_BadGuy.h"

#include "Ai/Tovak_AI_System.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_BadGuy.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Network/Mireo_NetMsg.h"

namespace
{
constexpr float NPC_LOOK_TARGET_THRESHOLD = 0.01f; // metres
}

Tovak_Message_NPC Tovak_Message_NPC::Pack( const Tovak_ServerEntity_NPC& xNPC )
{
    return { Tovak_Message_Human::Pack( xNPC ), xNPC.m_xSavedVector };
}

void Tovak_Message_NPC::Apply( Tovak_ClientEntity_NPC& xNPC, float fTime ) const
{
    m_xHuman.Apply( xNPC, fTime );
    // A position with a NaN or infinite part is not passed on to the client.
    if ( m_xLookTarget.IsFinite() )
        xNPC.SetLookTarget( m_xLookTarget, fTime );
}

void Tovak_Message_NPC::RegisterFields( Mireo_NetMsg& xType )
{
    Tovak_Message_Human::RegisterFields( xType );
    // Compared by magnitude with one centimetre, not for any change at all.
    xType.Register( &Tovak_Message_NPC::m_xLookTarget, Mireo_Threshold_Magnitude, NPC_LOOK_TARGET_THRESHOLD );
}

Tovak_Message_BadGuy Tovak_Message_BadGuy::Pack( const Tovak_ServerEntity_BadGuy& xBadGuy )
{
    // His AI system must exist by now. Any bit in the target's flags counts as yes.
    return { .m_xNPC = Tovak_Message_NPC::Pack( xBadGuy ),
             .m_ucHasTarget = xBadGuy.GetAISystem()->GetTargetRecord().m_uFlags != 0 };
}

void Tovak_Message_BadGuy::Apply( Tovak_ClientEntity_BadGuy& xBadGuy, float fTime ) const
{
    m_xNPC.Apply( xBadGuy, fTime );
    xBadGuy.m_bServerFlag = m_ucHasTarget != 0;
}

void Tovak_Message_BadGuy::RegisterFields( Mireo_NetMsg& xType )
{
    Tovak_Message_NPC::RegisterFields( xType );
    xType.Register( &Tovak_Message_BadGuy::m_ucHasTarget, Mireo_Threshold_AnyChange );
}
