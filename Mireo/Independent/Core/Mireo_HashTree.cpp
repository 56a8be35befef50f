/*
 * Finds, adds and removes keys in the shared tree by their scrambled order. Scrambling multiplies
 * by an odd number, so different keys never tie.
 */
#include "Core/Mireo_HashTree.h"

namespace
{
// The order is the whole key.
constexpr auto HASHTREE_NO_TIES = []( const Mireo_HashTreeNode& ) { return 0; };
}

bool Mireo_HashTree::Find( uint32_t uKey, bool bAdd, int& iHandle )
{
    const uint32_t uOrder = Mireo_ScrambleHash( uKey );
    if ( const Mireo_HashTreeNode* pxNode = FindNode( uOrder, HASHTREE_NO_TIES ) )
    {
        iHandle = pxNode->m_iHandle;
        return true;
    }
    if ( bAdd )
    {
        // Taken before the node goes in: without a capacity the handle is the count so far, so
        // after three keys the fourth gets 3.
        iHandle = AllocateHandle();
        AddNode( { uOrder, iHandle }, HASHTREE_NO_TIES );
    }
    return false;
}

int Mireo_HashTree::Find( uint32_t uKey ) const
{
    const Mireo_HashTreeNode* pxNode = FindNode( Mireo_ScrambleHash( uKey ), HASHTREE_NO_TIES );
    return pxNode ? pxNode->m_iHandle : MIREO_INVALID_HANDLE;
}

bool Mireo_HashTree::Remove( uint32_t uKey, int& iHandle )
{
    return RemoveNode( Mireo_ScrambleHash( uKey ), HASHTREE_NO_TIES, iHandle );
}

bool Mireo_HashTree::RemoveAndFreeHandle( uint32_t uKey )
{
    int iHandle = MIREO_INVALID_HANDLE;
    // The list is tested first, so without one the key stays in.
    if ( !MIREO_VERIFY( m_xHandles, "This HashTree was not constructed with a Handle List" ) || !Remove( uKey, iHandle ) )
        return false;
    m_xHandles->ReleaseHandle( iHandle );
    return true;
}
