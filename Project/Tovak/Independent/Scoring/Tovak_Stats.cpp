#include "Scoring/Tovak_Stats.h"

#include "Core/Mireo_Assert.h"

void Tovak_Stats::StartMissionTimer()
{
    MIREO_PENDING( "note the game time as the mission's start" );
}

float Tovak_Stats::GetShareOfShots( Counter ) const
{
    return MIREO_PENDING( "share of shots" );
}

void Tovak_Stats::Reset()
{
    MIREO_PENDING( "reset" );
}

int Tovak_Stats::GetChunkSize() const
{
    return MIREO_PENDING( "get chunk size" );
}

void Tovak_Stats::WriteChunk( Mireo_RecordCursor& ) const
{
    MIREO_PENDING( "write chunk" );
}

bool Tovak_Stats::ReadChunk( Mireo_RecordCursor& )
{
    return MIREO_PENDING( "read chunk" );
}

void Tovak_Stats::Fields( Mireo_RecordCursor& )
{
    MIREO_PENDING( "fields" );
}

void Tovak_Stats::StopMissionTimer()
{
    MIREO_PENDING( "stop mission timer" );
}

bool Tovak_Stats::IsMissionTimerRunning() const
{
    return MIREO_PENDING( "is mission timer running" );
}

uint32_t Tovak_Stats::GetMissionTime() const
{
    return MIREO_PENDING( "get mission time" );
}

void Tovak_Stats::CountShot( Tovak_Item_Type )
{
    MIREO_PENDING( "count shot" );
}

bool Tovak_Stats::RegisterHit( Tovak_Item_Type, uint32_t, Tovak_Body_Region, bool )
{
    return MIREO_PENDING( "register hit" );
}

void Tovak_Stats::ScoreHit( const Tovak_ImpactData&, uint32_t, Tovak_Body_Region )
{
    MIREO_PENDING( "score hit" );
}

void Tovak_Stats::TakeHit( uint32_t )
{
    MIREO_PENDING( "take hit" );
}

void Tovak_Stats::DogtagTaken( const Tovak_ServerEntity_PhysicalObject& )
{
    MIREO_PENDING( "dogtag taken" );
}

void Tovak_Stats::AddAssassinationScore( int )
{
    MIREO_PENDING( "add assassination score" );
}

Tovak_Item_Type Tovak_Stats::GetItemWithMostKills() const
{
    return MIREO_PENDING( "get item with most kills" );
}
