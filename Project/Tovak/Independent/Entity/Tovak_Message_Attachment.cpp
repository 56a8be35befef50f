/*
 * Registers the attachment record's members, all but the three padding bytes, with an any-change
 * threshold; GetNumFields counts every array element, so both must be changed together.
 */
#include "Entity/Tovak_Message_Attachment.h"

#include "Network/Mireo_NetMsg.h"

void Tovak_Message_Attachment::RegisterFields( Mireo_NetMsg& xType )
{
    xType.Register( &Tovak_Message_Attachment::m_auModels, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_Attachment::m_uHumanFlags, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_Attachment::m_usGoreBits, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_Attachment::m_ucHeldItem, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_Attachment::m_aucEyeColours, Mireo_Threshold_AnyChange );
}
