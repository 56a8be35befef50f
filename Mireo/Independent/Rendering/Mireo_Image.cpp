/*
 * Turns DXT blocks into 32-bit texels and builds the smaller levels of a picture. Unpacking walks
 * a level's bytes through one pointer, which each half block read moves on, and cuts the blocks to
 * the level's edges. Halving works on texels only, so the whole picture is unpacked before a level
 * is added. The packing and the two arrays of every level have to change together, for the packing
 * alone tells which array is filled. All of this relies on at least one level, and on packed
 * levels that hold as many bytes as CountPackedBytes gives.
 */
#include "Rendering/Mireo_Image.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>

namespace
{
// A packed picture is made of blocks of 4 x 4 texels: 8 bytes of alpha (not in DXT1), then 8 bytes of colour.
constexpr int IMAGE_BLOCK_SIZE = 4;
constexpr int IMAGE_BLOCK_TEXELS = IMAGE_BLOCK_SIZE * IMAGE_BLOCK_SIZE;
constexpr uint32_t IMAGE_OPAQUE = 0xFF000000;

using Image_Block = std::array<uint32_t, IMAGE_BLOCK_TEXELS>;

int Image_CountBlocks( int iTexels )
{
    // Rounds up, as a block at the edge is stored whole: 4 texels take 1 block, 5 take 2.
    return ( iTexels + IMAGE_BLOCK_SIZE - 1 ) / IMAGE_BLOCK_SIZE;
}

uint64_t Image_TakeHalfBlock( const uint8_t*& pucNext )
{
    uint64_t uBits;
    // Copied because the bytes may not be aligned for a 64-bit read. The first byte has to end up
    // lowest, as on a little-endian machine, for the shifts in the unpacking functions to fit. The
    // caller sees to it that 8 bytes are left.
    std::memcpy( &uBits, pucNext, sizeof( uBits ) );
    pucNext += sizeof( uBits );
    return uBits;
}

// From 5, 6 and 5 bits; the top bits are repeated below, so that full stays full.
uint32_t Image_WidenColour( uint32_t uColour )
{
    // A red of 31 becomes 248 | 7 = 255, one of 16 becomes 128 | 4 = 132.
    const uint32_t uRed = uColour >> 11, uGreen = uColour >> 5 & 0x3F, uBlue = uColour & 0x1F;
    return IMAGE_OPAQUE | ( uRed << 3 | uRed >> 2 ) << 16 | ( uGreen << 2 | uGreen >> 4 ) << 8 | ( uBlue << 3 | uBlue >> 2 );
}

// uStep steps of uSteps on the way from one value to the other.
uint32_t Image_Mix( uint32_t uFrom, uint32_t uTo, uint32_t uStep, uint32_t uSteps )
{
    return ( uFrom * ( uSteps - uStep ) + uTo * uStep ) / uSteps;
}

uint32_t Image_MixColours( uint32_t uFrom, uint32_t uTo, uint32_t uStep, uint32_t uSteps )
{
    uint32_t uMixed = IMAGE_OPAQUE;
    for ( const int iShift : { 0, 8, 16 } )
        uMixed |= Image_Mix( uFrom >> iShift & 0xFF, uTo >> iShift & 0xFF, uStep, uSteps ) << iShift;
    return uMixed;
}

// Two colours and a 2-bit choice for each texel. In DXT1, rising order of the two makes the fourth choice a hole.
Image_Block Image_UnpackColours( uint64_t uBits, bool bMayHaveHoles )
{
    const uint32_t uFirst = uBits & 0xFFFF, uSecond = uBits >> 16 & 0xFFFF;
    const uint32_t uFrom = Image_WidenColour( uFirst ), uTo = Image_WidenColour( uSecond );
    // The packed 16-bit values are compared, not the widened colours. With holes the third choice
    // lies halfway between the two and the fourth is 0, clear black; otherwise they lie at one and
    // two thirds.
    const bool bHoles = bMayHaveHoles && uFirst <= uSecond;
    const uint32_t auChoices[] = { uFrom, uTo, Image_MixColours( uFrom, uTo, 1, bHoles ? 2 : 3 ),
                                   bHoles ? 0 : Image_MixColours( uFrom, uTo, 2, 3 ) };
    Image_Block auBlock;
    for ( int i = 0; i < IMAGE_BLOCK_TEXELS; ++i )
        auBlock[i] = auChoices[uBits >> ( 32 + 2 * i ) & 3];
    return auBlock;
}

void Image_SetAlpha( uint32_t& uTexel, uint32_t uAlpha )
{
    uTexel = ( uTexel & ~IMAGE_OPAQUE ) | uAlpha << 24;
}

// DXT3: 4 bits for each texel.
void Image_UnpackPlainAlpha( uint64_t uBits, Image_Block& auBlock )
{
    for ( int i = 0; i < IMAGE_BLOCK_TEXELS; ++i )
        Image_SetAlpha( auBlock[i], ( uBits >> 4 * i & 0xF ) * 0x11 );
}

// DXT5: two values and a 3-bit choice for each texel. Rising order of the two makes the last choices 0 and 255.
void Image_UnpackMixedAlpha( uint64_t uBits, Image_Block& auBlock )
{
    const uint32_t uFrom = uBits & 0xFF, uTo = uBits >> 8 & 0xFF;
    uint32_t auChoices[] = { uFrom, uTo, 0, 0, 0, 0, 0, 0xFF };
    // Seven steps fill choices 2 to 7 and overwrite the preset 0 and 255; five fill only 2 to 5
    // and leave those two standing. From 100 to 200 is rising, so choice 2 is (100 * 4 + 200) / 5
    // = 120.
    const uint32_t uSteps = uFrom > uTo ? 7 : 5;
    for ( uint32_t uStep = 1; uStep < uSteps; ++uStep )
        auChoices[uStep + 1] = Image_Mix( uFrom, uTo, uStep, uSteps );
    for ( int i = 0; i < IMAGE_BLOCK_TEXELS; ++i )
        Image_SetAlpha( auBlock[i], auChoices[uBits >> ( 16 + 3 * i ) & 7] );
}

Image_Block Image_TakeBlock( const uint8_t*& pucNext, Mireo_Image::Packing ePacking )
{
    if ( ePacking == Mireo_Image::Packing::DXT1 )
        return Image_UnpackColours( Image_TakeHalfBlock( pucNext ), true );

    const uint64_t uAlphaBits = Image_TakeHalfBlock( pucNext );
    // The alpha comes first in the bytes but is applied last, since unpacking the colours makes
    // every texel opaque.
    Image_Block auBlock = Image_UnpackColours( Image_TakeHalfBlock( pucNext ), false );
    ( ePacking == Mireo_Image::Packing::DXT3 ? Image_UnpackPlainAlpha : Image_UnpackMixedAlpha )( uAlphaBits, auBlock );
    return auBlock;
}

void Image_UnpackLevel( Mireo_Image::Level& xLevel, Mireo_Image::Packing ePacking )
{
    const std::vector<uint8_t> aucBlocks = std::exchange( xLevel.m_aucBlocks, {} );
    const uint8_t* pucNext = aucBlocks.data();
    xLevel.m_auTexels.resize( xLevel.m_iWidth * xLevel.m_iHeight );
    for ( int iTop = 0; iTop < xLevel.m_iHeight; iTop += IMAGE_BLOCK_SIZE )
    {
        for ( int iLeft = 0; iLeft < xLevel.m_iWidth; iLeft += IMAGE_BLOCK_SIZE )
        {
            const Image_Block auBlock = Image_TakeBlock( pucNext, ePacking );
            // In a level 6 texels wide the second block gives only 2 columns. Its other texels are
            // dropped, though its bytes are used up.
            const int iColumns = std::min( IMAGE_BLOCK_SIZE, xLevel.m_iWidth - iLeft );
            const int iRows = std::min( IMAGE_BLOCK_SIZE, xLevel.m_iHeight - iTop );
            for ( int iRow = 0; iRow < iRows; ++iRow )
                std::copy_n( &auBlock[iRow * IMAGE_BLOCK_SIZE], iColumns,
                             &xLevel.m_auTexels[( iTop + iRow ) * xLevel.m_iWidth + iLeft] );
        }
    }
}

// Two channels at a time, each with room above it for the sum.
uint32_t Image_Average( uint32_t uA, uint32_t uB, uint32_t uC, uint32_t uD )
{
    // The 2 in each channel rounds to the nearest: 0, 0, 1, 1 gives (2 + 2) / 4 = 1. A sum is at
    // most 1022 and fits its 16 bits; the mask after the shift removes what slides down from the
    // channel above.
    constexpr uint32_t uMask = 0x00FF00FF, uRounding = 0x00020002;
    const uint32_t uLow = ( uA & uMask ) + ( uB & uMask ) + ( uC & uMask ) + ( uD & uMask ) + uRounding;
    const uint32_t uHigh = ( uA >> 8 & uMask ) + ( uB >> 8 & uMask ) + ( uC >> 8 & uMask ) + ( uD >> 8 & uMask ) + uRounding;
    return ( uLow >> 2 & uMask ) | ( uHigh >> 2 & uMask ) << 8;
}

Mireo_Image::Level Image_Halve( const Mireo_Image::Level& xLarge )
{
    Mireo_Image::Level xSmall = { std::max( xLarge.m_iWidth / 2, 1 ), std::max( xLarge.m_iHeight / 2, 1 ), {}, {} };
    xSmall.m_auTexels.resize( xSmall.m_iWidth * xSmall.m_iHeight );

    // With one column or row the neighbour is the texel itself, counted twice, so nothing is read
    // outside the level. From an odd width such as 5, columns 0 to 3 are used.
    const int iRight = xLarge.m_iWidth > 1 ? 1 : 0;
    const int iBelow = xLarge.m_iHeight > 1 ? xLarge.m_iWidth : 0;
    uint32_t* puTo = xSmall.m_auTexels.data();
    for ( int iY = 0; iY < xSmall.m_iHeight; ++iY )
    {
        const uint32_t* puFrom = &xLarge.m_auTexels[2 * iY * xLarge.m_iWidth];
        for ( int iX = 0; iX < 2 * xSmall.m_iWidth; iX += 2 )
            *puTo++ = Image_Average( puFrom[iX], puFrom[iX + iRight], puFrom[iX + iBelow], puFrom[iX + iBelow + iRight] );
    }
    return xSmall;
}
}

void Mireo_Image::DropLevelsAbove( int iSize )
{
    // The search stops before the last level and then returns that one, which is why it is kept.
    // Sizes 1024, 512 and 256 with a limit of 500 leave 256.
    const auto xFirstKept = std::find_if( m_axLevels.begin(), m_axLevels.end() - 1, [=]( const Level& xLevel ) {
        return std::max( xLevel.m_iWidth, xLevel.m_iHeight ) <= iSize;
    } );
    m_axLevels.erase( m_axLevels.begin(), xFirstKept );
}

void Mireo_Image::Unpack()
{
    if ( m_ePacking == Packing::None )
        return;
    for ( Level& xLevel : m_axLevels )
        Image_UnpackLevel( xLevel, m_ePacking );
    m_ePacking = Packing::None;
}

void Mireo_Image::CompleteLevels()
{
    while ( GetLevelCount() < CountAllLevels( GetWidth(), GetHeight() ) )
    {
        // Does its work in the first round only. A packed picture with all its levels never gets
        // here and stays packed.
        Unpack();
        m_axLevels.push_back( Image_Halve( m_axLevels.back() ) );
    }
}

int Mireo_Image::CountAllLevels( int iWidth, int iHeight )
{
    // Halving rounds down, so the larger side's bit count is the number of levels: 256 has 9 bits
    // and 9 levels, and so has 300, by way of 150, 75, 37, 18, 9, 4, 2 and 1.
    return static_cast<int>( std::bit_width( static_cast<unsigned>( std::max( iWidth, iHeight ) ) ) );
}

size_t Mireo_Image::CountPackedBytes( Packing ePacking, int iWidth, int iHeight )
{
    const size_t uBlockBytes = ePacking == Packing::DXT1 ? 8 : 16;
    return uBlockBytes * Image_CountBlocks( iWidth ) * Image_CountBlocks( iHeight );
}
