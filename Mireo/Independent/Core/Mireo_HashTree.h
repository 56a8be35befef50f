#pragma once

// Finds handles by 32-bit keys, such as hash ids. Where the handles come from: Mireo_HandleTree. Main thread only.

#include "Core/Mireo_HandleTree.h"
#include "Core/Mireo_HashID.h"

struct Mireo_HashTreeNode
{
    uint32_t m_uOrder; // the key, scrambled
    int m_iHandle;
};

class Mireo_HashTree : public Mireo_HandleTree<Mireo_HashTreeNode>
{
public:
    Mireo_HashTree() = default;
    explicit Mireo_HashTree( int iCapacity ) : Mireo_HandleTree( iCapacity ) {}

    // True, and the handle, when the key was there. Else bAdd adds it and gives its new handle: MIREO_INVALID_HANDLE, with a
    // report, beyond the capacity. Without bAdd the handle is left alone.
    bool Find( uint32_t uKey, bool bAdd, int& iHandle );
    int Find( uint32_t uKey ) const; // MIREO_INVALID_HANDLE when it isn't there

    bool Remove( uint32_t uKey, int& iHandle ); // the handle stays in use
    bool RemoveAndFreeHandle( uint32_t uKey );  // only with a capacity
};
