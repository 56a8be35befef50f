/*
 * Stores the fog's settings and, with each change, renews what is derived from them: the packed
 * colour and the inverse range. Readers can then fetch these without computing them.
 */
#include "Rendering/Mireo_Fog.h"

#include "Core/Mireo_Assert.h"

void Mireo_Fog::SetColour( float fRed, float fGreen, float fBlue )
{
    MIREO_ASSERT( fRed >= 0 && fRed <= 1.0f, "Invalid colour value" );
    MIREO_ASSERT( fGreen >= 0 && fGreen <= 1.0f, "Invalid colour value" );
    MIREO_ASSERT( fBlue >= 0 && fBlue <= 1.0f, "Invalid colour value" );
    s_xColour = { fRed, fGreen, fBlue, 0.0f };
    s_uColourARGB = s_xColour.ToARGB();
}

void Mireo_Fog::SetColour( const Mireo_Colour& xColour )
{
    SetColour( xColour.m_fRed, xColour.m_fGreen, xColour.m_fBlue );
}

void Mireo_Fog::SetNear( float fDistance )
{
    s_fNear = fDistance;
    UpdateInverseRange();
}

void Mireo_Fog::SetFar( float fDistance )
{
    s_fFar = fDistance;
    UpdateInverseRange();
}

void Mireo_Fog::SetBlendFactor( float fFactor )
{
    // NaN fails this test as well and becomes 0.
    if ( !MIREO_VERIFY( fFactor >= 0.0f, "Invalid blend factor" ) )
        fFactor = 0.0f;
    if ( !MIREO_VERIFY( fFactor <= 1.0f, "Invalid blend factor" ) )
        fFactor = 1.0f;
    s_fBlendFactor = fFactor;
}

void Mireo_Fog::UpdateInverseRange()
{
    // Near 50 and far 250 give 1 / 200 = 0.005. Equal distances would divide by zero, and they are
    // equal at the start, when both are 0.
    s_fInverseRange = s_fFar == s_fNear ? 1.0f : 1.0f / ( s_fFar - s_fNear );
}
