// Counts the calls of operator new.

#include "Support/Test_Allocations.h"

#include <cstdlib>
#include <new>

static thread_local uint64_t s_uAllocations = 0;

uint64_t Test_CountAllocations()
{
    return s_uAllocations;
}

#ifdef __SANITIZE_ADDRESS__

#include <dlfcn.h>

// Both hand over to the sanitiser, so that it goes on checking new against delete.
void* operator new( size_t uSize )
{
    static const auto s_pfnNext = reinterpret_cast<void* (*)( size_t )>( dlsym( RTLD_NEXT, "_Znwm" ) );
    ++s_uAllocations;
    return s_pfnNext( uSize );
}

void* operator new[]( size_t uSize )
{
    static const auto s_pfnNext = reinterpret_cast<void* (*)( size_t )>( dlsym( RTLD_NEXT, "_Znam" ) );
    ++s_uAllocations;
    return s_pfnNext( uSize );
}

#else

void* operator new( size_t uSize )
{
    ++s_uAllocations;
    if ( void* const pMemory = std::malloc( uSize ? uSize : 1 ) )
        return pMemory;
    throw std::bad_alloc();
}

#endif
