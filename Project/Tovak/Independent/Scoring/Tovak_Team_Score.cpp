/*
 * Keeps one team's frags and deaths, and refuses to add to them unless the record was made as the
 * server's.
 */
#include "Scoring/Tovak_Team_Score.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"

void Tovak_Team_Score::Fields( Mireo_RecordCursor& xRecord )
{
    // The counts have 32 bits here and 16 in the record: 32767 is the last that fits, and FieldAs
    // would cut 32768.
    MIREO_ASSERT( m_iFragCount >= -32768 && m_iFragCount < 32768, "Frag count out of range for short cast" );
    MIREO_ASSERT( m_iDeathCount >= -32768 && m_iDeathCount < 32768, "Death count out of range for short cast" );
    xRecord.Version( 0 );
    xRecord.Field( m_eTeam );
    xRecord.FieldAs<int16_t>( m_iFragCount );
    xRecord.FieldAs<int16_t>( m_iDeathCount );
}

void Tovak_Team_Score::AddFrags( int iFrags )
{
    if ( MIREO_VERIFY( m_bServer, "Server-only operation" ) )
        m_iFragCount += iFrags;
}

void Tovak_Team_Score::AddDeaths( int iDeaths )
{
    if ( MIREO_VERIFY( m_bServer, "Server-only operation" ) )
        m_iDeathCount += iDeaths;
}
