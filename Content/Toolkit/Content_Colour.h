#pragma once

// A colour as it is stored in a texture: 0 to 1 in each channel, not multiplied by its alpha. Values outside that range may
// arise while painting; they are cut off when the picture is written.

#include <algorithm>
#include <cstdint>

struct Content_Colour
{
    float r = 0, g = 0, b = 0, a = 0;

    constexpr Content_Colour WithAlpha( float fAlpha ) const { return { r, g, b, fAlpha }; }
    constexpr Content_Colour Lit( float fLight ) const { return { r * fLight, g * fLight, b * fLight, a }; }
    constexpr Content_Colour Tinted( const Content_Colour& x ) const { return { r * x.r, g * x.g, b * x.b, a }; }

    // All four channels alike, for sums and averages.
    constexpr Content_Colour operator+( const Content_Colour& x ) const { return { r + x.r, g + x.g, b + x.b, a + x.a }; }
    constexpr Content_Colour operator-( const Content_Colour& x ) const { return { r - x.r, g - x.g, b - x.b, a - x.a }; }
    constexpr Content_Colour operator*( float f ) const { return { r * f, g * f, b * f, a * f }; }
};

constexpr Content_Colour Content_Rgb( uint32_t uRgb, float fAlpha = 1 )
{
    return { float( uRgb >> 16 & 0xFF ) / 255, float( uRgb >> 8 & 0xFF ) / 255, float( uRgb & 0xFF ) / 255, fAlpha };
}

constexpr Content_Colour Content_Grey( float fLevel, float fAlpha = 1 )
{
    return { fLevel, fLevel, fLevel, fAlpha };
}

constexpr float Content_Saturate( float f )
{
    return std::min( std::max( f, 0.0f ), 1.0f );
}

// For numbers, points and colours: xFrom at 0, xTo at 1.
template <class T> constexpr T Content_Mix( const T& xFrom, const T& xTo, float fShare )
{
    return xFrom + ( xTo - xFrom ) * fShare;
}

// 0 at fFrom, 1 at fTo, level at both ends and beyond them. fFrom may be the greater.
constexpr float Content_SmoothStep( float fFrom, float fTo, float fValue )
{
    const float f = Content_Saturate( ( fValue - fFrom ) / ( fTo - fFrom ) );
    return f * f * ( 3 - 2 * f );
}

// What is seen when xTop lies on xBottom.
constexpr Content_Colour Content_Over( const Content_Colour& xTop, const Content_Colour& xBottom )
{
    if ( xBottom.a >= 1 )
    {
        return Content_Mix( xBottom, xTop.WithAlpha( 1 ), xTop.a );
    }
    const float fAlpha = xTop.a + xBottom.a * ( 1 - xTop.a );
    return fAlpha > 0 ? Content_Mix( xBottom, xTop, xTop.a / fAlpha ).WithAlpha( fAlpha ) : xBottom;
}

constexpr uint8_t Content_ToByte( float fChannel )
{
    return uint8_t( Content_Saturate( fChannel ) * 255 + 0.5f );
}

constexpr uint32_t Content_ToArgb( const Content_Colour& x )
{
    return uint32_t( Content_ToByte( x.a ) ) << 24 | Content_ToByte( x.r ) << 16 | Content_ToByte( x.g ) << 8 |
           Content_ToByte( x.b );
}
