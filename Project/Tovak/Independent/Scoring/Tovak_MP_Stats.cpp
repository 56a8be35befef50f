#include "Scoring/Tovak_MP_Stats.h"

#include "Core/Mireo_Assert.h"

const Mireo_UnicodeChar* Tovak_MP_Stats::GetEventName( int )
{
    return MIREO_PENDING( "get event name" );
}

bool Tovak_MP_Stats::IsAssassinEvent( int )
{
    return MIREO_PENDING( "is assassin event" );
}

bool Tovak_MP_Stats::IsBodyguardEvent( int )
{
    return MIREO_PENDING( "is bodyguard event" );
}

void Tovak_MP_Stats::Reset()
{
    MIREO_PENDING( "reset" );
}

void Tovak_MP_Stats::Add( const Tovak_MP_Stats& )
{
    MIREO_PENDING( "add" );
}

void Tovak_MP_Stats::Fields( Mireo_RecordCursor& )
{
    MIREO_PENDING( "fields" );
}

void Tovak_MP_Stats::AddHits( int, int )
{
    MIREO_PENDING( "add hits" );
}

bool Tovak_MP_Stats::RegisterKill( uint32_t, bool )
{
    return MIREO_PENDING( "register kill" );
}

bool Tovak_MP_Stats::ScoreHit( uint32_t )
{
    return MIREO_PENDING( "score hit" );
}

void Tovak_MP_Stats::TakeHit()
{
    MIREO_PENDING( "take hit" );
}

void Tovak_MP_Stats::DogtagTaken( const Tovak_ServerEntity_PhysicalObject& )
{
    MIREO_PENDING( "dogtag taken" );
}

int Tovak_MP_Stats::GetAssassinationScore() const
{
    return MIREO_PENDING( "get assassination score" );
}
