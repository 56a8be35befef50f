#include "ChunkSystem/Mireo_Chunk_Entity.h"

#include "Core/Mireo_Assert.h"

bool Mireo_Chunk_Entity::Load( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "create the entity of a record" );
}

bool Mireo_Chunk_Entity::LoadStaticMessages( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a set of static messages" );
}
