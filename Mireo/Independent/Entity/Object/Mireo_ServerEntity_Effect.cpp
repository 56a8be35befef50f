#include "Entity/Object/Mireo_ServerEntity_Effect.h"

#include "Entity/Object/Mireo_EffectRecords.h"

// What still runs ends first, also if it was deactivated meanwhile: the record knows nothing of it.
bool Mireo_ServerEntity_Effect::ResetForMultiplayer()
{
    m_bActive = true;
    OnUntriggered();
    return Mireo_ServerEntity_Activatable::ResetForMultiplayer();
}

Mireo_Message_Effect Mireo_ServerEntity_Effect::Describe( Command eCommand ) const
{
    return { .m_xEffect = { m_uTemplateID, m_xPosition, m_xOrientation.GetColumn( 2 ) },
             .m_uGuid = GetGuid(),
             .m_bStop = eCommand == COMMAND_STOP,
             .m_bCreateOnly = eCommand == COMMAND_CREATE_ONLY };
}
