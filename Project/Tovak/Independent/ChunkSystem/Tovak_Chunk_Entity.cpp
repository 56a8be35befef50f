#include "ChunkSystem/Tovak_Chunk_Entity.h"

#include "Core/Mireo_Assert.h"
#include "Entity/Tovak_EntityClass.h"

bool Tovak_Chunk_Entity::CreateEntity( uint32_t, uint16_t, Mireo_RecordCursor )
{
    return MIREO_PENDING( "create the game's entity of a record" );
}

bool Tovak_Chunk_Entity::GetCreateFlags( uint16_t usClassification )
{
    return usClassification == MireoEntityClass_Glass || usClassification == TovakEntityClass_SpawnPoint ||
           usClassification == TovakEntityClass_BuildingVolume || usClassification == TovakEntityClass_Volume;
}
