#include "Entity/Event/Mireo_ClientEntity_SoundController.h"

#include "Core/Mireo_RecordCursor.h"
#include "Entity/Event/Mireo_ServerEntity_SoundController.h"
#include "Network/Mireo_Message.h"
#include "Sound/Mireo_Phonon.h"

static Mireo_PhononData* SoundController_FindPhonon( uint32_t uPhononID )
{
    Mireo_PhononData* const pxPhonon = Mireo_Phonon::FindPhonon( uPhononID );
    MIREO_ASSERT( pxPhonon, "failed to find phonon" );
    return pxPhonon;
}

void Mireo_ClientEntity_SoundController::CreateFromRecord( uint32_t uGuid, Mireo_RecordCursor xRecord )
{
    xRecord.Skip( sizeof( uint32_t ) ); // the version of the activatable
    const bool bOn = xRecord.ReadFlag();
    uint32_t uPhononID = 0;
    Mireo_ServerEntity_SoundController::PhononFields( xRecord, uPhononID );
    if ( !xRecord.HasFailed() )
        new Mireo_ClientEntity_SoundController( uGuid, uPhononID, bOn );
}

Mireo_ClientEntity_SoundController::Mireo_ClientEntity_SoundController( uint32_t uGuid, uint32_t uPhononID, bool bOn )
    : Mireo_ClientEntity( uGuid ), m_uPhononID( uPhononID )
{
    m_usClassification = MireoEntityClass_SoundController;
    SetOn( bOn );
}

bool Mireo_ClientEntity_SoundController::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage )
        return false;

    switch ( pxMessage->GetMsgID() )
    {
    case MIREO_MSG_ACTIVATE: SetOn( true ); return true;
    case MIREO_MSG_DEACTIVATE: SetOn( false ); return true;
    case MIREO_MSG_TRIGGERED:
        if ( Mireo_PhononData* const pxPhonon = SoundController_FindPhonon( m_uPhononID ) )
            Mireo_Phonon::Restart( *pxPhonon );
        return true;
    default: return Mireo_ClientEntity::HandleMessage( pxMessage );
    }
}

void Mireo_ClientEntity_SoundController::SetOn( bool bOn )
{
    if ( !bOn && Mireo_Phonon::GetNumberOfPhonons() == 0 )
        return;
    if ( Mireo_PhononData* const pxPhonon = SoundController_FindPhonon( m_uPhononID ) )
        bOn ? Mireo_Phonon::Enable( *pxPhonon ) : Mireo_Phonon::Disable( *pxPhonon );
}

void Mireo_ClientEntity_SoundController::SetParameters( const Mireo_Vector_3& xPosition )
{
    if ( Mireo_PhononData* const pxPhonon = SoundController_FindPhonon( m_uPhononID ) )
        Mireo_Phonon::SetPosition( *pxPhonon, xPosition );
}
