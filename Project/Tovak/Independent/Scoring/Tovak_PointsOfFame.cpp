#include "Scoring/Tovak_PointsOfFame.h"

#include "Core/Mireo_Assert.h"

const Mireo_UnicodeChar* Tovak_PointsOfFame::GetEventName( int )
{
    return MIREO_PENDING( "name an event" );
}

int Tovak_PointsOfFame::GetBasePoints( int )
{
    return MIREO_PENDING( "give an event's base points" );
}

int Tovak_PointsOfFame::GetDifficultyPoints()
{
    return MIREO_PENDING( "give the difficulty's factor" );
}

int Tovak_PointsOfFame::GetEventCount( int ) const
{
    return MIREO_PENDING( "count the events of a type" );
}

int Tovak_PointsOfFame::GetTotalForEvent( int ) const
{
    return MIREO_PENDING( "sum the points of the events of a type" );
}

int Tovak_PointsOfFame::GetTotal() const
{
    return MIREO_PENDING( "sum the points of all events" );
}
