#include "Menus/Mireo_Menu_Flash.h"

#include "Core/Mireo_Timers.h"

#include <algorithm>
#include <cmath>

namespace
{
uint32_t BlendChannels( uint32_t uFrom, uint32_t uTo, float fShare )
{
    uint32_t uColour = 0;
    for ( const int iShift : { 0, 8, 16, 24 } )
    {
        const float fChannel =
            std::lerp( static_cast<float>( uFrom >> iShift & 0xFF ), static_cast<float>( uTo >> iShift & 0xFF ), fShare );
        uColour |= static_cast<uint32_t>( std::lrint( fChannel ) ) << iShift;
    }
    return uColour;
}
}

void Mireo_Menu_Flash::Set( bool bFlashing, bool bSmooth, float fPeriod )
{
    m_bFlashing = bFlashing;
    m_bSmooth = bSmooth;
    m_fRate = 1.0f / std::max( fPeriod, SHORTEST_PERIOD );
}

uint32_t Mireo_Menu_Flash::GetColour( uint32_t uRestingColour, uint32_t uFlashColour, float fTime ) const
{
    if ( !m_bFlashing )
        return uRestingColour;

    const float fPhase = m_fRate * fTime;
    if ( m_bSmooth )
        return BlendChannels( uRestingColour, uFlashColour, std::abs( std::sin( fPhase ) ) );
    return fPhase - std::floor( fPhase ) < 0.5f ? uFlashColour : uRestingColour;
}

uint32_t Mireo_Menu_Colours::Get( bool bHighlighted, const Mireo_Menu_Flash& xFlash ) const
{
    if ( !bHighlighted )
        return m_uNormal;
    return xFlash.GetColour( m_uHighlighted, m_uFlash,
                             xFlash.IsSmooth() ? Mireo_Timers::GetTotalRealTime() : Mireo_Timers::GetTotalGameTime() );
}
