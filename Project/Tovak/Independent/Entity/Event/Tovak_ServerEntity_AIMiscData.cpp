/*
 * Sends one block at the start of a level. The constructor puts the single instance in a static
 * pointer, through which StartLevel finds it, and a saved flag keeps the block from going out
 * again.
 */
#include "Entity/Event/Tovak_ServerEntity_AIMiscData.h"

#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "Core/Mireo_Assert.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"

#include <utility>

Tovak_ServerEntity_AIMiscData::Tovak_ServerEntity_AIMiscData( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_Activatable( bActive )
{
    m_usClassification = TovakEntityClass_AIMiscData;
    s_pxInstance = this;
}

Tovak_ServerEntity_AIMiscData::~Tovak_ServerEntity_AIMiscData()
{
    if ( s_pxInstance == this )
        s_pxInstance = nullptr;
}

void Tovak_ServerEntity_AIMiscData::Create( uint32_t uGuid, Mireo_RecordCursor xRecord )
{
    // Tested before anything is made, because the constructor would overwrite the pointer to the
    // first.
    if ( MIREO_VERIFY( !s_pxInstance, "Error: created twice" ) )
        Mireo_Chunk_Entity::Create<Tovak_ServerEntity_AIMiscData>( uGuid, xRecord );
}

void Tovak_ServerEntity_AIMiscData::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Activatable::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    Tovak_FlagWord( xRecord, { &m_bSent } );
    xRecord.Field( m_usStartBlock );
    xRecord.Skip( sizeof( uint16_t ) );
}

void Tovak_ServerEntity_AIMiscData::StartLevel()
{
    // The exchange sets the flag before the block goes out, so a call to StartLevel from within
    // the sending would do nothing.
    if ( s_pxInstance && !std::exchange( s_pxInstance->m_bSent, true ) )
        s_pxInstance->SendBlock( s_pxInstance->m_usStartBlock );
}
