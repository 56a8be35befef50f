#pragma once

// The nodes of many short lists of 16-bit values. A list is the index of its first node. When all nodes are taken, a new value is
// reported and left out.

#include <cstdint>

inline constexpr int TOVAK_SPACE_PARTITIONING_MAX_NODES = 9000;

class Tovak_Space_Partitioning_IndexPool
{
public:
    static constexpr uint16_t NO_NODE = 0xFFFF; // also the empty list

    struct Node
    {
        uint16_t m_usValue = 0;
        uint16_t m_usNext = NO_NODE;
    };

    void PushFront( uint16_t usValue, uint16_t& usHead );
    void RemoveValue( uint16_t usValue, uint16_t& usHead ); // the first that holds it

    int GetNumberOfFreeNodes() const { return TOVAK_SPACE_PARTITIONING_MAX_NODES - m_iNumberOfNodesUsed; }
    const Node* NodeAt( uint16_t usIndex ) const { return usIndex == NO_NODE ? nullptr : &m_xNodes[usIndex]; }

private:
    uint16_t AllocNode();
    void FreeNode( uint16_t usIndex );

    int m_iNumberOfNodesUsed = 0; // while no node is on the free list, also the first that was never used
    uint16_t m_usFreeNodes = NO_NODE;
    Node m_xNodes[TOVAK_SPACE_PARTITIONING_MAX_NODES];
};

static_assert( TOVAK_SPACE_PARTITIONING_MAX_NODES <= Tovak_Space_Partitioning_IndexPool::NO_NODE );
