#pragma once

// Hands out the handles 0 to n - 1 of a fixed table, at first in rising order; the handle released last is the next one given
// out. The plain list trusts what it gets back. The tracking list checks it, and so it alone knows which handles are in use.

#include "Core/Mireo_Types.h"

#include <algorithm>
#include <type_traits>
#include <vector>

class Mireo_HandleList
{
public:
    explicit Mireo_HandleList( int iSize );
    virtual ~Mireo_HandleList() = default;

    bool AllocateHandle( int& iHandle );       // false and MIREO_INVALID_HANDLE when all are in use
    virtual void ReleaseHandle( int iHandle ); // MIREO_INVALID_HANDLE is ignored
    void Reset();                              // as new

    int GetSize() const { return static_cast<int>( m_aiItems.size() ); }
    int GetNumActive() const { return m_iNext; }
    bool IsFull() const { return m_iNext == GetSize(); }
    bool IsValidHandle( int iHandle ) const { return iHandle >= 0 && iHandle < GetSize(); } // in use or not

protected:
    std::vector<int> m_aiItems; // from m_iNext on, the free handles
    int m_iNext = 0;
};

class Mireo_TrackingHandleList final : public Mireo_HandleList
{
public:
    using Mireo_HandleList::Mireo_HandleList;

    void ReleaseHandle( int iHandle ) override; // one that is not in use is reported; the newest takes its place in the order
    bool IsActive( int iHandle ) const { return FindActive( iHandle ) >= 0; }

    // Walk from GetNumActive() - 1 down to 0: then the handle being visited may be released.
    int GetIteratedHandle( int iIterationIndex ) const;

    // In that order. Gives the last call's result, if calls have one; zero for an empty list.
    template <class Visit> auto ForEachActive( Visit&& fnVisit ) const
    {
        using Result = std::invoke_result_t<Visit, int>;
        if constexpr ( std::is_void_v<Result> )
        {
            for ( int iIndex = m_iNext - 1; iIndex >= 0; iIndex = std::min( iIndex, m_iNext ) - 1 )
                fnVisit( int{ m_aiItems[iIndex] } );
        }
        else
        {
            Result xLast{};
            ForEachActive( [&]( int iHandle ) { xLast = fnVisit( iHandle ); } );
            return xLast;
        }
    }

private:
    int FindActive( int iHandle ) const; // its index, or -1
};
