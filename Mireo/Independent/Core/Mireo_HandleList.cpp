/*
 * Deals handles out of one array that is split at m_iNext: allocating moves the split up,
 * releasing moves it down and puts the handle into the slot that this frees. The tracking list
 * swaps where the plain one overwrites, so the slots below its split hold exactly the handles in
 * use.
 */
#include "Core/Mireo_HandleList.h"

#include "Core/Mireo_Assert.h"

#include <numeric>

Mireo_HandleList::Mireo_HandleList( int iSize ) : m_aiItems( std::max( iSize, 0 ) )
{
    Reset();
}

bool Mireo_HandleList::AllocateHandle( int& iHandle )
{
    iHandle = IsFull() ? MIREO_INVALID_HANDLE : m_aiItems[m_iNext++];
    return iHandle != MIREO_INVALID_HANDLE;
}

void Mireo_HandleList::ReleaseHandle( int iHandle )
{
    if ( m_iNext > 0 && iHandle != MIREO_INVALID_HANDLE )
        m_aiItems[--m_iNext] = iHandle;
}

void Mireo_HandleList::Reset()
{
    std::iota( m_aiItems.begin(), m_aiItems.end(), 0 );
    m_iNext = 0;
}

void Mireo_TrackingHandleList::ReleaseHandle( int iHandle )
{
    const int iIndex = FindActive( iHandle );
    // With 0, 1 and 2 in use, releasing 0 leaves 2, 1 in use and 0 as the next to be given out.
    if ( iIndex >= 0 )
        std::swap( m_aiItems[iIndex], m_aiItems[--m_iNext] );
    else if ( iHandle != MIREO_INVALID_HANDLE )
        MIREO_FAIL( "Handle not found in active list" );
}

int Mireo_TrackingHandleList::GetIteratedHandle( int iIterationIndex ) const
{
    if ( !MIREO_VERIFY( iIterationIndex >= 0 && iIterationIndex < m_iNext, "Bad iteration handle" ) )
        return MIREO_INVALID_HANDLE;
    return m_aiItems[iIterationIndex];
}

int Mireo_TrackingHandleList::FindActive( int iHandle ) const
{
    int iIndex = m_iNext - 1;
    while ( iIndex >= 0 && m_aiItems[iIndex] != iHandle )
        --iIndex;
    return iIndex;
}
