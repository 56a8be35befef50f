#include "ChunkSystem/Mireo_Chunk_ModuleReverb.h"

#include "Core/Mireo_Assert.h"

bool Mireo_Chunk_ModuleReverb::Load( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read the modules' reverb" );
}
