/*
 * Holds a colour as four floats and converts it to and from 32 bits, with alpha in the top byte,
 * then red, green and blue.
 */
#pragma once

#include <cmath>
#include <cstdint>

// Each channel 0 to 1.
struct Mireo_Colour
{
    float m_fRed = 0.0f;
    float m_fGreen = 0.0f;
    float m_fBlue = 0.0f;
    float m_fAlpha = 0.0f;

    static Mireo_Colour FromARGB( uint32_t uColour )
    {
        const auto FromByte = [uColour]( int iShift ) { return static_cast<float>( uColour >> iShift & 0xFF ) / 255.0f; };
        return { FromByte( 16 ), FromByte( 8 ), FromByte( 0 ), FromByte( 24 ) };
    }

    uint32_t ToARGB() const
    {
        // Rounds to the nearest step: 0.5 gives 127.5 and so 128. Nothing is clamped, so the
        // channels must be within 0 to 1.
        const auto ToByte = []( float fChannel ) { return static_cast<uint32_t>( std::lrint( fChannel * 255.0f ) ); };
        return ( ToByte( m_fAlpha ) << 24 ) + ( ToByte( m_fRed ) << 16 ) + ( ToByte( m_fGreen ) << 8 ) + ToByte( m_fBlue );
    }
};
