#pragma once

// Elements addressed by handles. The pool grows by a block when it is full, and shrinks only in Clear; elements never move.
// They are constructed with their block and destroyed with it: Allocate gives an element as its last user left it.
// Main thread only.

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HandleList.h"

#include <memory>
#include <new>
#include <vector>

template <class T> class Mireo_Mempool
{
public:
    // for ( auto xAt = xPool.Begin(); !xAt.IsDone(); xPool.Next( xAt ) )
    struct Iterator
    {
        bool IsDone() const { return m_pxElement == nullptr; }

        T* m_pxElement = nullptr;
        int m_iHandle = MIREO_INVALID_HANDLE;
        int m_iBlock = 0;
        int m_iIndex = 0; // in the block's handle list
    };

    constexpr explicit Mireo_Mempool( int iElementsPerBlock ) : m_iElementsPerBlock( iElementsPerBlock ) {}

    // From the newest block that has room. MIREO_INVALID_HANDLE when memory has run out.
    int Allocate()
    {
        int iBlock = GetNumBlocks() - 1;
        while ( iBlock >= 0 && m_axBlocks[iBlock].m_xHandles.IsFull() )
            --iBlock;
        if ( iBlock < 0 )
        {
            if ( !Grow() )
                return MIREO_INVALID_HANDLE;
            iBlock = GetNumBlocks() - 1;
        }

        int iLocalHandle = MIREO_INVALID_HANDLE;
        m_axBlocks[iBlock].m_xHandles.AllocateHandle( iLocalHandle );
        return iBlock * m_iElementsPerBlock + iLocalHandle;
    }

    void Free( int iHandle )
    {
        if ( CheckHandle( iHandle ) )
            m_axBlocks[FindBlockForHandle( iHandle )].m_xHandles.ReleaseHandle( iHandle % m_iElementsPerBlock );
    }

    void Clear() { m_axBlocks.clear(); }

    // Also the element of a handle that was freed. Null, and a report, for a handle outside all blocks.
    T* Get( int iHandle ) const
    {
        return CheckHandle( iHandle ) ? &m_axBlocks[FindBlockForHandle( iHandle )].m_pxElements[iHandle % m_iElementsPerBlock]
                                      : nullptr;
    }

    // Takes any number, and reports nothing.
    bool IsInUse( int iHandle ) const
    {
        const int iBlock = FindBlockForHandle( iHandle );
        return iBlock >= 0 && m_axBlocks[iBlock].m_xHandles.IsActive( iHandle % m_iElementsPerBlock );
    }

    // The elements in use: blocks from the newest to the oldest, in each from the last handle to the first. The element being
    // visited may be freed; freeing one that is still to come makes the walk meet another twice.
    Iterator Begin() const
    {
        Iterator xAt = { .m_iBlock = GetNumBlocks() };
        Next( xAt );
        return xAt;
    }

    void Next( Iterator& xAt ) const
    {
        xAt.m_iIndex = std::min( xAt.m_iIndex, CountInUse( xAt.m_iBlock ) );
        while ( xAt.m_iIndex == 0 && xAt.m_iBlock > 0 )
            xAt.m_iIndex = CountInUse( --xAt.m_iBlock );
        if ( xAt.m_iIndex == 0 )
        {
            xAt = {};
            return;
        }

        const Block& xBlock = m_axBlocks[xAt.m_iBlock];
        const int iLocalHandle = xBlock.m_xHandles.GetIteratedHandle( --xAt.m_iIndex );
        xAt.m_iHandle = xAt.m_iBlock * m_iElementsPerBlock + iLocalHandle;
        xAt.m_pxElement = &xBlock.m_pxElements[iLocalHandle];
    }

    // Calls fnVisit( T& ) in that order.
    template <class Visit> void ForEach( Visit&& fnVisit ) const
    {
        for ( Iterator xAt = Begin(); !xAt.IsDone(); Next( xAt ) )
            fnVisit( *xAt.m_pxElement );
    }

private:
    struct Block
    {
        std::unique_ptr<T[]> m_pxElements;
        Mireo_TrackingHandleList m_xHandles;
    };

    int GetNumBlocks() const { return static_cast<int>( m_axBlocks.size() ); }
    int CountInUse( int iBlock ) const { return iBlock < GetNumBlocks() ? m_axBlocks[iBlock].m_xHandles.GetNumActive() : 0; }

    // Its index, or -1.
    int FindBlockForHandle( int iHandle ) const
    {
        return iHandle >= 0 && iHandle / m_iElementsPerBlock < GetNumBlocks() ? iHandle / m_iElementsPerBlock : -1;
    }

    bool CheckHandle( int iHandle ) const
    {
        return MIREO_VERIFY( iHandle != MIREO_INVALID_HANDLE, "Invalid handle" ) &&
               MIREO_VERIFY( FindBlockForHandle( iHandle ) >= 0, "Handle does not correspond to any in list" );
    }

    bool Grow()
    {
        try
        {
            m_axBlocks.push_back(
                { std::make_unique<T[]>( m_iElementsPerBlock ), Mireo_TrackingHandleList( m_iElementsPerBlock ) } );
            return true;
        }
        catch ( const std::bad_alloc& )
        {
            MIREO_ASSERT( false, "Out of memory!" );
            return false;
        }
    }

    std::vector<Block> m_axBlocks; // oldest first: block n has the handles from n * m_iElementsPerBlock on
    int m_iElementsPerBlock;
};
