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

Tovak_PointsOfFame::Tovak_PointsOfFame( bool bServer ) : m_bServer( bServer ) {}

Tovak_Fame_Event Tovak_PointsOfFame::GetEventInDisplayOrder( int )
{
    return MIREO_PENDING( "get event in display order" );
}

void Tovak_PointsOfFame::Reset()
{
    MIREO_PENDING( "reset" );
}

int Tovak_PointsOfFame::GetChunkSize() const
{
    return MIREO_PENDING( "get chunk size" );
}

void Tovak_PointsOfFame::WriteChunk( Mireo_RecordCursor& ) const
{
    MIREO_PENDING( "write chunk" );
}

bool Tovak_PointsOfFame::ReadChunk( Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read chunk" );
}

void Tovak_PointsOfFame::Fields( Mireo_RecordCursor& )
{
    MIREO_PENDING( "fields" );
}

void Tovak_PointsOfFame::Update()
{
    MIREO_PENDING( "update" );
}

bool Tovak_PointsOfFame::ScoreKill( const Tovak_Fame_Hit& )
{
    return MIREO_PENDING( "score kill" );
}

void Tovak_PointsOfFame::TakeDamage( float )
{
    MIREO_PENDING( "take damage" );
}

void Tovak_PointsOfFame::ApplySavePenalty()
{
    MIREO_PENDING( "apply save penalty" );
}

void Tovak_PointsOfFame::AddEvent( Tovak_Fame_Event, int, int )
{
    MIREO_PENDING( "add event" );
}
