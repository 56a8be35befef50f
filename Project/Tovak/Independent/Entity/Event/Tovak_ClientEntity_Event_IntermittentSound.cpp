/*
 * Turns each valid update into a sound played at once at the place it names. HandleMessage stores
 * position and loudness first, because Play reads both from the entity, and the classification
 * decides the range.
 */
#include "Entity/Event/Tovak_ClientEntity_Event_IntermittentSound.h"

#include "Core/Mireo_Assert.h"
#include "Entity/Event/Tovak_Message_IntermittentSound.h"
#include "Entity/Tovak_EntityClass.h"
#include "Network/Mireo_Message.h"
#include "Sound/Tovak_Sound.h"

namespace
{
// Metres. The player must hear what covers his shot, wherever it does so.
constexpr float MASKING_SOUND_INNER_RANGE = 100.0f;
constexpr float MASKING_SOUND_OUTER_RANGE = 600.0f;
}

void Tovak_ClientEntity_Event_IntermittentSound::Create( const Mireo_Message* pxMessage )
{
    auto* const pxSound = new Tovak_ClientEntity_Event_IntermittentSound;
    // Must be set before the message is handled: Play asks IsMasking, which goes by this, and the
    // first update may already carry a sound.
    pxSound->m_usClassification = pxMessage->GetSubID();
    pxSound->HandleMessage( pxMessage );
}

bool Tovak_ClientEntity_Event_IntermittentSound::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_CLIENTUPDATE )
        return Mireo_ClientEntity::HandleMessage( pxMessage );

    Tovak_Message_IntermittentSound xUpdate;
    // A NaN volume fails both comparisons, so it is refused along with those outside 0 to 1.
    if ( !MIREO_VERIFY( pxMessage->Read( xUpdate ) && xUpdate.m_xPosition.IsFinite() && xUpdate.m_fVolume >= 0.0f &&
                            xUpdate.m_fVolume <= 1.0f,
                        "Invalid intermittent sound update" ) )
        return true;

    m_xPosition.Set( xUpdate.m_xPosition, pxMessage->m_fSentTime );
    m_bLoud = xUpdate.IsLoud();
    // An id of 0 means no sound; position and loudness are still taken over.
    if ( xUpdate.GetSoundID() != 0 )
        Play( xUpdate.GetSoundID(), xUpdate.m_fVolume );
    return true;
}

void Tovak_ClientEntity_Event_IntermittentSound::Play( int iSoundID, float fVolume ) const
{
    // For a loud sound the minimum equals the volume, so distance can't make it quieter: at 0.8
    // both are 0.8.
    Tovak_SoundParams xParams = { .m_fVolume = fVolume, .m_fMinimumVolume = IsLoud() ? fVolume : 0.0f };
    if ( IsMasking() )
    {
        xParams.m_fInnerRange = MASKING_SOUND_INNER_RANGE;
        xParams.m_fOuterRange = MASKING_SOUND_OUTER_RANGE;
    }
    Tovak_Sound::PlaySoundAtPosition( iSoundID, m_xPosition.Get(), xParams );
}

bool Tovak_ClientEntity_Event_IntermittentSound::IsMasking() const
{
    return m_usClassification == TovakEntityClass_MaskingSound;
}
