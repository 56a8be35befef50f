#pragma once

// An allocator for texels and samples. The system maps every large block afresh, which costs more than painting it; so blocks
// that are given back are kept for the next picture, until the program ends. Any thread may call.

#include <cstddef>

void* Content_TakeBlock( size_t uBytes );
void Content_ReturnBlock( void* pBlock, size_t uBytes );

template <class T> struct Content_Recycler
{
    using value_type = T;

    Content_Recycler() = default;
    template <class Other> Content_Recycler( const Content_Recycler<Other>& ) {}

    T* allocate( size_t uCount ) { return static_cast<T*>( Content_TakeBlock( uCount * sizeof( T ) ) ); }
    void deallocate( T* pxBlock, size_t uCount ) { Content_ReturnBlock( pxBlock, uCount * sizeof( T ) ); }
    bool operator==( const Content_Recycler& ) const = default;
};
