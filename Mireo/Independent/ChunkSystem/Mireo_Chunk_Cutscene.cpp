#include "ChunkSystem/Mireo_Chunk_Cutscene.h"

#include "Core/Mireo_Assert.h"

bool Mireo_Chunk_Cutscene::LoadCutscene( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a cutscene" );
}

bool Mireo_Chunk_Cutscene::LoadActor( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a cutscene's actor" );
}

bool Mireo_Chunk_Cutscene::LoadAttachment( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a cutscene's attachment" );
}

bool Mireo_Chunk_Cutscene::LoadEvent( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a cutscene's event" );
}

bool Mireo_Chunk_Cutscene::LoadTrack( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read a cutscene's track" );
}

void Mireo_Chunk_Cutscene::ForgetCurrent() {}

void Mireo_Chunk_Cutscene::Write( Mireo_Cutscene&, Mireo_ChunkWriter& )
{
    MIREO_PENDING( "write a cutscene" );
}
