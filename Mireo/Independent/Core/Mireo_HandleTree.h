#pragma once

// What Mireo_HashTree and Mireo_NameTree share: binary trees from keys to handles, which are never balanced. Two things keep them
// shallow. Keys are ordered by a scrambled hash, so it does no harm when they arrive sorted or numbered in a row; and the top
// bits of that order choose one of many roots, which saves the first eight steps of every search.
//
// A tree that is built with a capacity takes its handles from a list of that many. One without gives a new key the number of keys
// it held before, so an owner that removes keys must move the last handle into the gap.

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HandleList.h"

#include <array>
#include <climits>
#include <optional>
#include <vector>

// Odd, so that different hashes stay different; the golden ratio spreads neighbours most evenly.
constexpr uint32_t Mireo_ScrambleHash( uint32_t uHash )
{
    return uHash * 0x9E3779B1u;
}

// A Node has m_uOrder and m_iHandle. Nodes of equal order are told apart by a Tie: a function of a node that gives 0 for the one
// sought, and else the side (below or above 0) on which to go on.
template <class Node> class Mireo_HandleTree
{
public:
    int GetCount() const { return static_cast<int>( m_axSlots.size() - m_aiFreeSlots.size() ); }
    int GetCapacity() const { return m_xHandles ? m_xHandles->GetSize() : INT_MAX; }

    // Every handle is free again as well.
    void RemoveAll()
    {
        m_axSlots.clear();
        m_aiFreeSlots.clear();
        m_aiRoots.fill( NO_SLOT );
        if ( m_xHandles )
            m_xHandles->Reset();
    }

protected:
    Mireo_HandleTree() { RemoveAll(); }
    explicit Mireo_HandleTree( int iCapacity ) : m_xHandles( std::in_place, iCapacity ) { RemoveAll(); }

    template <class Tie> const Node* FindNode( uint32_t uOrder, Tie fnTie ) const
    {
        const int iSlot = FindLink( *this, uOrder, fnTie );
        return iSlot == NO_SLOT ? nullptr : &m_axSlots[iSlot].m_xNode;
    }

    int AllocateHandle()
    {
        int iHandle = GetCount();
        const bool bSuccess = !m_xHandles || m_xHandles->AllocateHandle( iHandle );
        MIREO_ASSERT( bSuccess, "No more space!" );
        return iHandle;
    }

    // Of a key that is not there yet.
    template <class Tie> void AddNode( Node xNode, Tie fnTie )
    {
        if ( m_aiFreeSlots.empty() )
        {
            m_aiFreeSlots.push_back( static_cast<int>( m_axSlots.size() ) );
            m_axSlots.emplace_back();
        }
        const int iSlot = m_aiFreeSlots.back();
        m_aiFreeSlots.pop_back();
        FindLink( *this, xNode.m_uOrder, fnTie ) = iSlot;
        m_axSlots[iSlot] = { std::move( xNode ), { NO_SLOT, NO_SLOT } };
    }

    template <class Tie> bool RemoveNode( uint32_t uOrder, Tie fnTie, int& iHandle )
    {
        int& iLink = FindLink( *this, uOrder, fnTie );
        if ( iLink == NO_SLOT )
            return false;

        // One subtree takes the node's place, and the other is hung below its nearest end. They take turns, so that many removals
        // don't deepen one side.
        const int iSlot = iLink;
        const int iRisingSide = GetCount() % 2 == 0 ? GREATER : LESS;
        const int iHungSide = iRisingSide == GREATER ? LESS : GREATER;
        iLink = m_axSlots[iSlot].m_aiChildren[iRisingSide];
        int* piEnd = &iLink;
        while ( *piEnd != NO_SLOT )
            piEnd = &m_axSlots[*piEnd].m_aiChildren[iHungSide];
        *piEnd = m_axSlots[iSlot].m_aiChildren[iHungSide];

        iHandle = m_axSlots[iSlot].m_xNode.m_iHandle;
        m_axSlots[iSlot] = {};
        m_aiFreeSlots.push_back( iSlot );
        return true;
    }

    // Each root's tree in turn; in it, a node comes after its two subtrees.
    std::vector<Node*> ListNodes()
    {
        std::vector<Node*> apxNodes;
        std::vector<int> aiWaiting( m_aiRoots.begin(), m_aiRoots.end() );
        while ( !aiWaiting.empty() )
        {
            const int iSlot = aiWaiting.back();
            aiWaiting.pop_back();
            if ( iSlot == NO_SLOT )
                continue;
            apxNodes.push_back( &m_axSlots[iSlot].m_xNode );
            aiWaiting.push_back( m_axSlots[iSlot].m_aiChildren[LESS] );
            aiWaiting.push_back( m_axSlots[iSlot].m_aiChildren[GREATER] );
        }
        std::ranges::reverse( apxNodes );
        return apxNodes;
    }

    std::optional<Mireo_HandleList> m_xHandles;

private:
    static constexpr int ROOT_BITS = 8;
    static constexpr int NO_SLOT = -1;
    static constexpr int LESS = 0, GREATER = 1;

    struct Slot
    {
        Node m_xNode;
        int m_aiChildren[2];
    };

    // The link that holds the node, or the empty one where it belongs; const for a const tree.
    template <class Tree, class Tie> static auto& FindLink( Tree& xTree, uint32_t uOrder, Tie fnTie )
    {
        auto* piLink = &xTree.m_aiRoots[uOrder >> ( 32 - ROOT_BITS )];
        while ( *piLink != NO_SLOT )
        {
            auto& xSlot = xTree.m_axSlots[*piLink];
            bool bGreater = uOrder > xSlot.m_xNode.m_uOrder;
            if ( uOrder == xSlot.m_xNode.m_uOrder )
            {
                const int iSide = fnTie( xSlot.m_xNode );
                if ( iSide == 0 )
                    break;
                bGreater = iSide > 0;
            }
            piLink = &xSlot.m_aiChildren[bGreater];
        }
        return *piLink;
    }

    std::vector<Slot> m_axSlots;
    std::vector<int> m_aiFreeSlots;
    std::array<int, 1 << ROOT_BITS> m_aiRoots;
};
