#pragma once

// A base for entities that come and go during play: so many of them are made without an allocation, and any more as usual. It
// serves T and its derived classes that are no larger than uSLACK bytes more. Main thread only.

#include <array>
#include <cstddef>
#include <functional>
#include <new>
#include <sanitizer/asan_interface.h>

template <class T, size_t uCOUNT, size_t uSLACK = 0> class Tovak_Recycled
{
public:
    static void* operator new( size_t uSize )
    {
        auto& xStore = GetStore();
        if ( uSize > sizeof( xStore.m_axSlots[0] ) || ( xStore.m_uNumFree == 0 && xStore.m_uNumTouched == uCOUNT ) )
            return ::operator new( uSize );

        void* const pSlot =
            xStore.m_uNumFree > 0 ? xStore.m_apFree[--xStore.m_uNumFree] : &xStore.m_axSlots[xStore.m_uNumTouched++];
        ASAN_UNPOISON_MEMORY_REGION( pSlot, sizeof( xStore.m_axSlots[0] ) );
        return pSlot;
    }

    static void operator delete( void* pObject )
    {
        auto& xStore = GetStore();
        if ( std::less<void*>{}( pObject, xStore.m_axSlots.data() ) ||
             !std::less<void*>{}( pObject, xStore.m_axSlots.data() + uCOUNT ) )
            return ::operator delete( pObject );

        ASAN_POISON_MEMORY_REGION( pObject, sizeof( xStore.m_axSlots[0] ) ); // so that the sanitiser still sees a late use
        xStore.m_apFree[xStore.m_uNumFree++] = pObject;
    }

private:
    // In a function, where T is complete.
    static auto& GetStore()
    {
        struct Slot
        {
            alignas( std::max_align_t ) std::byte m_aucBytes[sizeof( T ) + uSLACK];
        };
        static struct
        {
            std::array<Slot, uCOUNT> m_axSlots;
            std::array<void*, uCOUNT> m_apFree;
            size_t m_uNumFree;
            size_t m_uNumTouched;
        } s_xStore;
        return s_xStore;
    }
};
