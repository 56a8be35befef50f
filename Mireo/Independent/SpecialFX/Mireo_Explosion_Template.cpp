/*
 * Reads explosion templates from versioned records and answers questions about their timing. A
 * template's Fields takes the header, the light where the version has one, and then each phase,
 * which in turn reads its generator. SetPhaseCount keeps the number of phases within the fixed
 * array and gives new ones defaults and a name.
 */
#include "SpecialFX/Mireo_Explosion_Template.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"

#include <cstdio>

namespace
{
constexpr int EXPLOSION_VERSION_LIGHT = 6;
}

void Mireo_Explosion_Phase::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    xRecord.Field( m_xGenerator.m_uID );
    m_xGenerator.Fields( xRecord, iVersion );
    xRecord.Field( m_fOffset, m_fStartTime );
    xRecord.FixedText( m_szName );
    MIREO_ASSERT( !xRecord.HasFailed(), "Error reading explosion phase" );
}

void Mireo_Explosion_Template::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    xRecord.Skip( Mireo_Explosion_Phase::NAME_SIZE );
    const int iPhases = static_cast<int>( xRecord.Count( m_iPhases, Mireo_Explosion_Phase::NAME_SIZE ) );
    // Goes into a copy, so the id in the record can't replace the one the template was created
    // with.
    uint32_t uIDAgain = m_uID;
    xRecord.Field( uIDAgain, m_uFlags );
    if ( iVersion >= EXPLOSION_VERSION_LIGHT )
    {
        xRecord.Field( m_fLightIntensity, m_fLightRange, m_fLightRiseTime, m_fLightFallTime );
        // Alpha comes first in the record, before red, green and blue.
        xRecord.Field( m_xLightColour.m_fAlpha, m_xLightColour.m_fRed, m_xLightColour.m_fGreen, m_xLightColour.m_fBlue );
    }

    SetPhaseCount( iPhases );
    for ( Mireo_Explosion_Phase& xPhase : GetPhases() )
        xPhase.Fields( xRecord, iVersion );
    // Phases beyond the array are read into a temporary and dropped, so that the cursor still ends
    // up behind the whole record: of ten phases, the last two go this way. A failed read ends the
    // loop, however large the count.
    for ( int iSurplus = MAX_PHASES; iSurplus < iPhases && !xRecord.HasFailed(); ++iSurplus )
        Mireo_Explosion_Phase().Fields( xRecord, iVersion );
}

void Mireo_Explosion_Template::SetPhaseCount( int iCount )
{
    iCount = std::clamp( iCount, 0, MAX_PHASES );
    // Going from 2 to 4 resets the third and fourth. Shrinking leaves the old data in place, but
    // it is reset if the count grows again.
    for ( int iPhase = m_iPhases; iPhase < iCount; ++iPhase )
    {
        m_axPhases[iPhase] = {};
        std::snprintf( m_axPhases[iPhase].m_szName, Mireo_Explosion_Phase::NAME_SIZE, "Explosion Phase %d", iPhase + 1 );
    }
    m_iPhases = iCount;
}

void Mireo_Explosion_Template::SetPhaseName( const char* szName, int iPhase )
{
    // A name that is too long is cut to fit and still terminated; an index outside the phases in
    // use is ignored.
    if ( iPhase >= 0 && iPhase < m_iPhases )
        std::snprintf( m_axPhases[iPhase].m_szName, Mireo_Explosion_Phase::NAME_SIZE, "%s", szName );
}

float Mireo_Explosion_Template::GetLastEndTime() const
{
    // Without phases the answer is -1, which CatchUp raises to an age of 0.
    float fLast = -1.0f;
    for ( const Mireo_Explosion_Phase& xPhase : GetPhases() )
        fLast = std::max( fLast, xPhase.GetEndTime() );
    return fLast;
}

bool Mireo_Explosion_Template::IsEndless() const
{
    return std::ranges::any_of( GetPhases(), []( const Mireo_Explosion_Phase& xPhase ) {
        return xPhase.m_xGenerator.HasFlag( Mireo_Extended_Particle_Generator_Template::FLAG_LOOPS );
    } );
}
