/*
 * Remembers GUIDs in two generations. Add writes to the newer only, Contains searches both, and
 * Update ages the newer until, past five seconds, it becomes the older and the previous older one
 * is dropped.
 */
#include "Entity/Mireo_RecentGuids.h"

#include <algorithm>

namespace
{
constexpr float RECENTGUIDS_GENERATION_SECONDS = 5.0f;
constexpr size_t RECENTGUIDS_RESERVE = 1024; // more than go in five seconds of play
}

void Mireo_RecentGuids::Reset()
{
    for ( std::vector<uint32_t>* pauGuids : { &m_auNewer, &m_auOlder } )
    {
        pauGuids->clear();
        pauGuids->reserve( RECENTGUIDS_RESERVE );
    }
    m_fNewerAge = 0.0f;
}

void Mireo_RecentGuids::Update( float fSeconds )
{
    m_fNewerAge += fSeconds;
    if ( m_fNewerAge <= RECENTGUIDS_GENERATION_SECONDS )
        return;

    // Swapping before clearing keeps the storage of both vectors in use.
    m_auOlder.swap( m_auNewer );
    m_auNewer.clear();
    m_fNewerAge = 0.0f;
}

void Mireo_RecentGuids::Add( uint32_t uGuid )
{
    // Inserting in place keeps the order that binary_search relies on, and a GUID already there is
    // not added twice.
    const auto xPlace = std::ranges::lower_bound( m_auNewer, uGuid );
    if ( xPlace == m_auNewer.end() || *xPlace != uGuid )
        m_auNewer.insert( xPlace, uGuid );
}

bool Mireo_RecentGuids::Contains( uint32_t uGuid ) const
{
    return std::ranges::binary_search( m_auNewer, uGuid ) || std::ranges::binary_search( m_auOlder, uGuid );
}
