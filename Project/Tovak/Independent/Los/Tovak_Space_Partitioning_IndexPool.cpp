#include "Los/Tovak_Space_Partitioning_IndexPool.h"

#include "Core/Mireo_Assert.h"

#include <utility>

void Tovak_Space_Partitioning_IndexPool::PushFront( uint16_t usValue, uint16_t& usHead )
{
    const uint16_t usIndex = AllocNode();
    if ( usIndex != NO_NODE )
        m_xNodes[usIndex] = { usValue, std::exchange( usHead, usIndex ) };
}

void Tovak_Space_Partitioning_IndexPool::RemoveValue( uint16_t usValue, uint16_t& usHead )
{
    for ( uint16_t* pusLink = &usHead; *pusLink != NO_NODE; pusLink = &m_xNodes[*pusLink].m_usNext )
    {
        const Node xNode = m_xNodes[*pusLink];
        if ( xNode.m_usValue == usValue )
            return FreeNode( std::exchange( *pusLink, xNode.m_usNext ) );
    }
    MIREO_FAIL( "Can't find intem in list." );
}

uint16_t Tovak_Space_Partitioning_IndexPool::AllocNode()
{
    if ( !MIREO_VERIFY( m_iNumberOfNodesUsed < TOVAK_SPACE_PARTITIONING_MAX_NODES, "Out of memory in object pool." ) )
        return NO_NODE;

    const auto usNeverUsed = static_cast<uint16_t>( m_iNumberOfNodesUsed++ );
    return m_usFreeNodes == NO_NODE ? usNeverUsed : std::exchange( m_usFreeNodes, m_xNodes[m_usFreeNodes].m_usNext );
}

void Tovak_Space_Partitioning_IndexPool::FreeNode( uint16_t usIndex )
{
    m_xNodes[usIndex].m_usNext = std::exchange( m_usFreeNodes, usIndex );
    --m_iNumberOfNodesUsed;
}
