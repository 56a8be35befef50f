/*
 * Has a scripted line spoken when the event fires; line and speaker come from the level's record.
 */
#include "Entity/Event/Tovak_ServerEntity_Event_AISpeech.h"

#include "Ai/Tovak_AI_Speech.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"

Tovak_ServerEntity_Event_AISpeech::Tovak_ServerEntity_Event_AISpeech( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event( bActive )
{
    m_usClassification = TovakEntityClass_AISpeech;
}

void Tovak_ServerEntity_Event_AISpeech::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_Event::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    // The limits leave out only negative numbers; whether such a line exists isn't checked here.
    Tovak_CheckedField( xRecord, m_iLine, 0, INT32_MAX );
    xRecord.Field( m_uSpeakerGuid );
}

bool Tovak_ServerEntity_Event_AISpeech::Fire()
{
    // Reports success whatever comes of the speech, as no result is looked at.
    Tovak_AI_Speech::SayScripted( m_iLine, m_uSpeakerGuid );
    return true;
}
