/*
 * Passes a light's fields through a record in a fixed order, and takes new settings while keeping
 * where the light was and how far it reached.
 */
#include "Light/Mireo_Light.h"

#include "Core/Mireo_RecordCursor.h"

void Mireo_Light::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xPosition, m_xDirection, m_fRed, m_fGreen, m_fBlue, m_fIntensity, m_fRange, m_fInnerRange, m_fConeDegrees,
                   m_fDarkness, m_xBox, m_uFlags );
    xRecord.Field( m_fBakingValue, m_xPreviousPosition, m_fPreviousRange );
    xRecord.Flag( m_bChanged );
}

void Mireo_Light::Store( const Mireo_LightSettings& xSettings )
{
    // Before the assignment, which overwrites both.
    m_xPreviousPosition = m_xPosition;
    m_fPreviousRange = m_fRange;
    static_cast<Mireo_LightSettings&>( *this ) = xSettings;
    m_bChanged = true;
}
