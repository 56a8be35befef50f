/*
 * Sets the default reverb from the header, then gives modules their own reverb types from an array
 * with one entry for each module.
 */
#include "ChunkSystem/Mireo_Chunk_ModuleReverb.h"

#include "ChunkSystem/Mireo_ModuleIndexConversion.h"
#include "Core/Mireo_RecordCursor.h"
#include "Sound/Mireo_ModuleReverb_System.h"

static constexpr int MIREO_CHUNK_MODULEREVERB_VERSION = 0;

bool Mireo_Chunk_ModuleReverb::Load( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    if ( !MIREO_VERIFY( xHeader.m_iVersion <= MIREO_CHUNK_MODULEREVERB_VERSION, "Unknown chunk version" ) )
        return false;

    Mireo_ModuleReverb_System::SetDefaultReverb( static_cast<int>( xHeader.m_auExtra[1] ) );
    const std::vector<int32_t> aiTypes = xBody.ReadArray<int32_t>( xHeader.m_auExtra[0] );
    // Without entries the default, already set above, is all the chunk brings.
    if ( aiTypes.empty() )
        return true;

    // If the count differs from the level's, Convert gives MIREO_NO_MODULE for each entry and no
    // type is set.
    const Mireo_ModuleIndexConversion xConversion( xHeader.m_auExtra[0] );
    Mireo_ModuleReverb_System::AllocateModuleReverbs( Mireo_Module_System::GetNumberOfModules() );
    for ( uint32_t uEntry = 0; uEntry < aiTypes.size(); ++uEntry )
    {
        if ( const int iModule = xConversion.Convert( uEntry ); iModule != MIREO_NO_MODULE )
            Mireo_ModuleReverb_System::SetModuleReverb( iModule, aiTypes[uEntry] );
    }
    return true;
}
