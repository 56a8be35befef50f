#include "Scoring/Tovak_Team_Score.h"

#include "Core/Mireo_Assert.h"

void Tovak_Team_Score::Fields( Mireo_RecordCursor& )
{
    MIREO_PENDING( "fields" );
}

void Tovak_Team_Score::AddFrags( int )
{
    MIREO_PENDING( "add frags" );
}

void Tovak_Team_Score::AddDeaths( int )
{
    MIREO_PENDING( "add deaths" );
}
