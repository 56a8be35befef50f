/*
 * Looks up a pair of sounds by key in a loaded table and plays a sound once at a point in the
 * world. The getters give 0 when there is no table or no entry, and Play takes 0 as silence, so a
 * result can be passed on unchecked.
 */
#include "Sound/Mireo_MaterialSound_System.h"

#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Types.h"
#include "Sound/Mireo_Sound_System.h"

namespace
{
constexpr float MATERIAL_SOUND_OUTER_RANGE = 20.0f; // metres
constexpr float MATERIAL_SOUND_INNER_RANGE = 2.0f;
constexpr float MATERIAL_SOUND_LOWEST_PITCH = 0.9f;
constexpr float MATERIAL_SOUND_HIGHEST_PITCH = 1.1f;
}

// The order of the fields is their order in the record.
void Mireo_MaterialSound::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_uKey, m_iFirstSoundID, m_iSecondSoundID );
}

const Mireo_MaterialSound* Mireo_MaterialSound_System::Find( uint32_t uKey )
{
    if ( !s_axTable )
        return nullptr;
    // The first entry wins if a key occurs twice. The pointer is into the table, so it holds only
    // as long as the table does.
    const auto xFound = std::ranges::find( *s_axTable, uKey, &Mireo_MaterialSound::m_uKey );
    return xFound != s_axTable->end() ? &*xFound : nullptr;
}

int Mireo_MaterialSound_System::GetFirstSound( uint32_t uKey )
{
    const Mireo_MaterialSound* pxEntry = Find( uKey );
    return pxEntry ? pxEntry->m_iFirstSoundID : 0;
}

int Mireo_MaterialSound_System::GetSecondSound( uint32_t uKey )
{
    const Mireo_MaterialSound* pxEntry = Find( uKey );
    return pxEntry ? pxEntry->m_iSecondSoundID : 0;
}

void Mireo_MaterialSound_System::Play( int iSoundID, const Mireo_Vector_3& xPosition )
{
    if ( iSoundID == 0 )
        return;
    int iHandle =
        Mireo_Sound_System::Create3DSound( iSoundID, xPosition, MATERIAL_SOUND_OUTER_RANGE, MATERIAL_SOUND_INNER_RANGE, true );
    if ( iHandle == MIREO_INVALID_HANDLE )
        return;

    // A new pitch for each sound, up to a tenth lower or higher, keeps repeated ones from sounding
    // alike. It is set before the sound starts.
    Mireo_Sound_System::SetSoundPitch(
        iHandle, Mireo_Maths::RandomFloatInRange( MATERIAL_SOUND_LOWEST_PITCH, MATERIAL_SOUND_HIGHEST_PITCH ) );
    Mireo_Sound_System::PlaySound( iHandle, false );
    // The handle is given up here and not returned, so a caller can't stop or move the sound.
    Mireo_Sound_System::FinishedWithSound( iHandle );
}
