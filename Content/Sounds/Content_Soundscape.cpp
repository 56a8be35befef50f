/*
 * Collects the standing sounds, background and music of a level, and writes them as three chunks
 * in a fixed order.
 */
#include "Sounds/Content_Soundscape.h"

#include "ChunkSystem/Mireo_Chunk_MetaMusic.h"
#include "ChunkSystem/Mireo_Chunk_Phonons.h"
#include "ChunkSystem/Mireo_Chunk_StreamingBackgroundSound.h"

Mireo_PhononSettings& Content_Soundscape::AddPhonon( int iSoundID, const Mireo_Vector_3& xPosition, float fInnerRange,
                                                     float fOuterRange )
{
    constexpr uint32_t FIRST_GUID = 100000;
    // The GUID follows from the number of phonons so far: 100000, then 100001. Phonons must
    // therefore only be appended; after a removal, the next one could repeat a GUID in use.
    m_axPhonons.push_back( { .m_uGuid = FIRST_GUID + uint32_t( m_axPhonons.size() ),
                             .m_eSoundID = iSoundID,
                             .m_xPosition = xPosition,
                             .m_fInnerRange = fInnerRange,
                             .m_fOuterRange = fOuterRange,
                             .m_bRepeat = true } );
    return m_axPhonons.back();
}

void Content_Soundscape::Write( Mireo_ChunkWriter& xFile )
{
    Mireo_Chunk_Phonons::Write( xFile, m_axPhonons );
    Mireo_Chunk_StreamingBackgroundSound::Write( xFile, m_xBackground );
    Mireo_Chunk_MetaMusic::Write( xFile, m_axTracks );
}
