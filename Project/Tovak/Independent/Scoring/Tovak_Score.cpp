/*
 * Folds a player's list of fame events into a sum and a count for each kind, and totals the sums.
 */
#include "Scoring/Tovak_Score.h"

#include <numeric>

Tovak_Score::Tovak_Score( const Tovak_PointsOfFame& xFame, const Tovak_Stats& xStats ) : m_xStats( xStats )
{
    for ( const Tovak_PointOfFameEvent& xEvent : xFame.GetEvents() )
    {
        m_aiPoints[xEvent.m_eType] += xEvent.m_iPoints;
        ++m_aiEvents[xEvent.m_eType];
    }
}

int Tovak_Score::GetTotal() const
{
    return std::accumulate( m_aiPoints.begin(), m_aiPoints.end(), 0 );
}
