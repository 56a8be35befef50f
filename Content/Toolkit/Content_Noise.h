#pragma once

// Chance that is the same in every run and on every thread: all of it follows from the seed.

#include <cstdint>

constexpr uint32_t Content_Scramble( uint32_t u )
{
    u = ( u ^ u >> 16 ) * 0x7FEB352Du;
    u = ( u ^ u >> 15 ) * 0x846CA68Bu;
    return u ^ u >> 16;
}

// 0 to below 1, unrelated from one cell to the next.
constexpr float Content_CellValue( int iX, int iY, uint32_t uSeed )
{
    return float( Content_Scramble( uint32_t( iX ) * 0x9E3779B1u + uint32_t( iY ) * 0x85EBCA77u + uSeed * 0xC2B2AE3Du ) >> 8 ) /
           ( 1 << 24 );
}

// Compilers differ in the order in which they work out a call's arguments: draw once per statement, or inside braces.
class Content_Random
{
public:
    explicit Content_Random( uint32_t uSeed ) : m_uSeed( uSeed ) {}

    float Between( float fLow, float fHigh ) { return fLow + ( fHigh - fLow ) * Content_CellValue( m_iDrawn++, 0, m_uSeed ); }
    int Below( int iCount ) { return int( Between( 0, float( iCount ) ) ) % iCount; }
    bool Chance( float fProbability ) { return Between( 0, 1 ) < fProbability; }

private:
    uint32_t m_uSeed;
    int m_iDrawn = 0;
};

// Patterns with features about one unit across. With a period they repeat after that many units, for textures that tile:
//     Content_Noise{ SEED, 8, 8 }.Fractal( fU * 8, fV * 8, 4 )
struct Content_Noise
{
    uint32_t m_uSeed = 0;
    int m_iPeriodX = 0, m_iPeriodY = 0; // 0: never repeats

    struct Cell
    {
        float m_fDistance; // to the nearest of points scattered one to a unit square
        float m_fBorder;   // how much further the second nearest is: 0 on the cracks between the cells
        float m_fValue;    // 0 to 1, the same all over the cell
    };

    float Smooth( float fX, float fY ) const;                // 0 to 1
    float Fractal( float fX, float fY, int iOctaves ) const; // 0 to 1, mostly near 0.5; each octave is twice as fine
    Cell Cells( float fX, float fY ) const;                  // cobbles, cracks, pebbles
};
