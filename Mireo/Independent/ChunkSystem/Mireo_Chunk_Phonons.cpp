/*
 * Creates a level's phonons from a chunk and writes them back, both through
 * Mireo_PhononSettings::Fields, so one list of fields defines the layout for each version.
 */
#include "ChunkSystem/Mireo_Chunk_Phonons.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Core/Mireo_Assert.h"
#include "Sound/Mireo_Phonon.h"

bool Mireo_Chunk_Phonons::Load( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    const uint32_t uCount = xHeader.m_auExtra[0];
    if ( uCount == 0 )
        return true;
    if ( !MIREO_VERIFY( xHeader.m_iVersion <= MIREO_PHONON_CHUNK_VERSION, "unknown phonon chunk version, please abort" ) ||
         !MIREO_VERIFY( xHeader.m_iVersion >= MIREO_PHONON_CHUNK_MIN_VERSION, "incompatible phonon chunk version" ) )
        return false;

    // The size of a record depends on the version, so default settings are run through a metering
    // cursor first. Its position is then the bytes one phonon needs, and the count can be checked
    // before AllocatePhonons uses it.
    Mireo_RecordCursor xMeter = Mireo_RecordCursor::Meter();
    Mireo_PhononSettings().Fields( xMeter, xHeader.m_iVersion );
    if ( !xBody.CheckCount( uCount, xMeter.GetPosition() ) )
        return false;

    Mireo_Phonon::AllocatePhonons( uCount );
    for ( uint32_t u = 0; u < uCount; ++u )
    {
        Mireo_PhononSettings xSettings;
        xSettings.Fields( xBody, xHeader.m_iVersion );
        Mireo_Phonon::CreatePhonon( xSettings );
    }
    return true;
}

void Mireo_Chunk_Phonons::Write( Mireo_ChunkWriter& xFile, std::span<Mireo_PhononSettings> axPhonons )
{
    xFile.Begin( "PHON", MIREO_PHONON_CHUNK_VERSION, 0, { axPhonons.size() } );
    for ( Mireo_PhononSettings& xPhonon : axPhonons )
        xPhonon.Fields( xFile.GetCursor(), MIREO_PHONON_CHUNK_VERSION );
    xFile.End();
}
