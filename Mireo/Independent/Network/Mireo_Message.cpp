/*
 * Gives access to a message's bytes for writing; CopyData goes through GetWriter, whose room is 0
 * for borrowed data.
 */
#include "Network/Mireo_Message.h"

#include "Core/Mireo_Assert.h"

void* Mireo_Message::GetData()
{
    MIREO_ASSERT( m_bAllocatedOwnData, "returning non-const ptr to data we don't own" );
    return const_cast<uint8_t*>( m_aucData.data() );
}

void Mireo_Message::CopyData( std::span<const uint8_t> aucBytes )
{
    if ( !aucBytes.empty() )
        GetWriter().WriteBytes( aucBytes );
}
