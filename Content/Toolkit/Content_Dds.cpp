/*
 * Encodes a picture, and on request its chain of smaller copies, as a DDS file in memory.
 * Content_EncodeDds settles the number of levels, writes the header and then lets
 * Content_Dds_WriteLevels call itself from the largest level to the smallest. A level goes out
 * either as rows of ARGB texels or as blocks of 4 by 4; for a block's colours two ends are chosen,
 * each texel is given a step between them, and the ends are then adjusted to the block's mean.
 * Header and levels must be given the same format and level count, since the header alone tells a
 * reader how the data is laid out.
 */
#include "Toolkit/Content_Dds.h"

#include "Core/Mireo_RecordCursor.h"
#include "Toolkit/Content_Image.h"

#include <array>
#include <bit>

namespace
{
constexpr int DDS_BLOCK_SIDE = 4;
using Content_Dds_Block = std::array<Content_Colour, DDS_BLOCK_SIDE * DDS_BLOCK_SIDE>;

constexpr uint32_t DDS_HEADER_BYTES = 124, DDS_PIXEL_FORMAT_BYTES = 32;
constexpr uint32_t DDS_HAS_BASICS = 0x1007, DDS_HAS_PITCH = 0x8, DDS_HAS_MIP_COUNT = 0x20000, DDS_HAS_LINEAR_SIZE = 0x80000;
constexpr uint32_t DDS_PIXELS_ARGB = 0x41, DDS_PIXELS_NAMED = 0x4;
constexpr uint32_t DDS_IS_TEXTURE = 0x1000, DDS_IS_MIP_CHAIN = 0x400008;
}

// The magic word and 31 words of header make 128 bytes. Both branches for the pixel format must
// write seven words, or the words that follow would shift. Height comes before width.
static void Content_Dds_WriteHeader( Mireo_RecordCursor& xFile, const Content_Image& xImage, Content_TextureFormat eFormat,
                                     int iLevels )
{
    const auto fnWords = [&]( std::initializer_list<uint32_t> auWords ) { xFile.WriteArray( auWords ); };
    const bool bPlain = eFormat == CONTENT_TEXTURE_ARGB;
    const uint32_t uWidth = xImage.GetWidth(), uHeight = xImage.GetHeight();
    // Sides are rounded up to whole blocks: 10 by 6 texels are 3 by 2 blocks, 48 bytes in DXT1 and
    // 96 in DXT5. The header gives this size for the largest level alone.
    const uint32_t uBlockBytes = ( uWidth + 3 ) / 4 * ( ( uHeight + 3 ) / 4 ) * ( eFormat == CONTENT_TEXTURE_DXT1 ? 8 : 16 );
    const uint32_t uFields = DDS_HAS_BASICS | DDS_HAS_MIP_COUNT | ( bPlain ? DDS_HAS_PITCH : DDS_HAS_LINEAR_SIZE );

    xFile.WriteArray( std::string_view( "DDS " ) );
    fnWords( { DDS_HEADER_BYTES, uFields, uHeight, uWidth, bPlain ? 4 * uWidth : uBlockBytes, 0, uint32_t( iLevels ) } );
    fnWords( { 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, DDS_PIXEL_FORMAT_BYTES } );
    if ( bPlain )
    {
        // 32 bits a texel, and the masks for red, green, blue and alpha; they must agree with the
        // order in Content_ToArgb.
        fnWords( { DDS_PIXELS_ARGB, 0, 32, 0x00FF0000, 0x0000FF00, 0x000000FF, 0xFF000000 } );
    }
    else
    {
        fnWords( { DDS_PIXELS_NAMED } );
        xFile.WriteArray( std::string_view( eFormat == CONTENT_TEXTURE_DXT1 ? "DXT1" : "DXT5" ) );
        fnWords( { 0, 0, 0, 0, 0 } );
    }
    fnWords( { DDS_IS_TEXTURE | ( iLevels > 1 ? DDS_IS_MIP_CHAIN : 0 ), 0, 0, 0, 0 } );
}

// Alpha is left out, so it has no say in the choice of colours.
static float Content_Dds_Dot( const Content_Colour& xA, const Content_Colour& xB )
{
    return xA.r * xB.r + xA.g * xB.g + xA.b * xB.b;
}

// fRounding: 0 rounds down, 0.5 to the nearest, almost 1 up.
static uint16_t Content_Dds_Pack( const Content_Colour& xColour, float fRounding )
{
    // fRounding must stay below 1: a full channel then gives 31.999, cut to 31, where 32 would
    // spill into the neighbouring bits.
    const auto fnChannel = [=]( float f, float fSteps ) { return int( Content_Saturate( f ) * fSteps + fRounding ); };
    return uint16_t( fnChannel( xColour.r, 31 ) << 11 | fnChannel( xColour.g, 63 ) << 5 | fnChannel( xColour.b, 31 ) );
}

static Content_Colour Content_Dds_Unpack( uint16_t uColour )
{
    return { float( uColour >> 11 ) / 31, float( uColour >> 5 & 63 ) / 63, float( uColour & 31 ) / 31, 0 };
}

// The two colours between which all of a block's lie, as nearly as may be.
static std::pair<uint16_t, uint16_t> Content_Dds_ChooseEnds( const Content_Dds_Block& axBlock )
{
    Content_Colour xMean;
    for ( const Content_Colour& xTexel : axBlock )
    {
        xMean = xMean + xTexel * ( 1.0f / std::tuple_size_v<Content_Dds_Block> );
    }
    // The first end is the texel furthest from the mean. The second is the one that lies furthest
    // the other way, along the line from the first through the mean.
    const auto fnFurthest = [&]( auto fnMeasure ) { return *std::ranges::max_element( axBlock, {}, fnMeasure ); };
    const Content_Colour xFirst =
        fnFurthest( [&]( const Content_Colour& x ) { return Content_Dds_Dot( x - xMean, x - xMean ); } );
    const Content_Colour xSecond = fnFurthest( [&]( const Content_Colour& x ) { return Content_Dds_Dot( x, xMean - xFirst ); } );

    // In an even block both would be rounded alike, and a sky would show bands. The steps on either side leave room between.
    constexpr float EVEN_SPREAD = 0.07f, INSET = 1.0f / 16;
    if ( Content_Dds_Dot( xFirst - xSecond, xFirst - xSecond ) < EVEN_SPREAD * EVEN_SPREAD )
    {
        // A mean of 0.5 in red is 15.5 steps and gives the ends 16 and 15. Both come out equal
        // where the mean sits on a step in each channel.
        return { Content_Dds_Pack( xMean, 0.999f ), Content_Dds_Pack( xMean, 0 ) };
    }
    // Each end moves a sixteenth of the way towards the other: 0 and 1 become 0.0625 and 0.9375,
    // in red the steps 2 and 29.
    const uint16_t uFirst = Content_Dds_Pack( Content_Mix( xFirst, xSecond, INSET ), 0.5f );
    const uint16_t uSecond = Content_Dds_Pack( Content_Mix( xSecond, xFirst, INSET ), 0.5f );
    return { std::max( uFirst, uSecond ), std::min( uFirst, uSecond ) };
}

// Moves the ends of one channel by a step where that brings the block's mean nearer. Channels that are each only rounded would
// leave patches of pink and green on a snowfield or a grey rock.
static void Content_Dds_Settle( uint16_t& uHigh, uint16_t& uLow, int iShift, int iSteps, float fMean, float fTowardsLow )
{
    constexpr float PRICE = 0.05f; // of a move, in steps of the mean
    // iSteps is both the highest step and the mask of the channel's bits. The old steps are kept
    // apart because uHigh and uLow change during the search, which must stay within one step of
    // where it began.
    const int iHigh = uHigh >> iShift & iSteps, iLow = uLow >> iShift & iSteps;
    float fLeast = Mireo_Maths::LargeFloat;
    for ( int iNewHigh = std::max( iHigh - 1, 0 ); iNewHigh <= std::min( iHigh + 1, iSteps ); ++iNewHigh )
    {
        for ( int iNewLow = std::max( iLow - 1, 0 ); iNewLow <= std::min( iLow + 1, iSteps ); ++iNewLow )
        {
            // With ends 16 and 15, halfway between them and a mean of 17.05 steps, staying costs
            // 1.55. Moving both up costs 0.55 and a price of 0.1, and wins. The price keeps ends
            // where they are when a move gains next to nothing.
            const float fError =
                std::abs( Content_Mix( float( iNewHigh ), float( iNewLow ), fTowardsLow ) - fMean * float( iSteps ) ) +
                PRICE * float( std::abs( iNewHigh - iHigh ) + std::abs( iNewLow - iLow ) );
            if ( fError < fLeast )
            {
                fLeast = fError;
                uHigh = uint16_t( ( uHigh & ~( iSteps << iShift ) ) | iNewHigh << iShift );
                uLow = uint16_t( ( uLow & ~( iSteps << iShift ) ) | iNewLow << iShift );
            }
        }
    }
}

static uint64_t Content_Dds_PackColours( const Content_Dds_Block& axBlock )
{
    // Steps run evenly from the high end to the low one, but the format numbers both ends first, 0
    // and 1, and then the colours between.
    constexpr uint64_t auCodeOfStep[] = { 0, 2, 3, 1 };
    auto [uHigh, uLow] = Content_Dds_ChooseEnds( axBlock );
    std::array<int, std::tuple_size_v<Content_Dds_Block>> aiSteps = {};
    Content_Colour xMean;
    float fTowardsLow = 0;
    const Content_Colour xHigh = Content_Dds_Unpack( uHigh ), xWay = Content_Dds_Unpack( uLow ) - xHigh;
    // Scaled so that the dot product below is 0 at the high end and 1 at the low one. Equal ends
    // would divide by zero; with 0 each texel gets step 0.
    const Content_Colour xMeasure = xWay * ( uHigh == uLow ? 0 : 1 / Content_Dds_Dot( xWay, xWay ) );
    for ( size_t u = 0; u < axBlock.size(); ++u )
    {
        aiSteps[u] = int( Content_Saturate( Content_Dds_Dot( axBlock[u] - xHigh, xMeasure ) ) * 3 + 0.5f );
        // Grows to the block's average place between the ends: eight texels at step 0 and eight at
        // step 3 give 0.5.
        fTowardsLow += float( aiSteps[u] ) / ( 3 * axBlock.size() );
        xMean = xMean + axBlock[u] * ( 1.0f / axBlock.size() );
    }
    // The steps are not chosen again after this, as fTowardsLow holds for these steps only.
    Content_Dds_Settle( uHigh, uLow, 11, 31, Content_Saturate( xMean.r ), fTowardsLow );
    Content_Dds_Settle( uHigh, uLow, 5, 63, Content_Saturate( xMean.g ), fTowardsLow );
    Content_Dds_Settle( uHigh, uLow, 0, 31, Content_Saturate( xMean.b ), fTowardsLow );

    // The other order would mean a block with holes.
    const bool bTurned = uHigh < uLow;
    uint64_t uCodes = 0;
    // With equal ends the codes stay 0, which is the first colour in either mode of the format.
    for ( size_t u = 0; uHigh != uLow && u < axBlock.size(); ++u )
    {
        uCodes |= auCodeOfStep[bTurned ? 3 - aiSteps[u] : aiSteps[u]] << 2 * u;
    }
    return uCodes << 32 | uint64_t( std::min( uHigh, uLow ) ) << 16 | std::max( uHigh, uLow );
}

static uint64_t Content_Dds_PackAlphas( const Content_Dds_Block& axBlock )
{
    // The higher alpha is stored first, which gives six values between the ends; codes 0 and 1 are
    // again the ends themselves.
    constexpr uint64_t auCodeOfStep[] = { 0, 2, 3, 4, 5, 6, 7, 1 };
    const auto [xLow, xHigh] = std::ranges::minmax( axBlock, {}, &Content_Colour::a );
    const int iLow = Content_ToByte( xLow.a ), iHigh = Content_ToByte( xHigh.a ), iRange = iHigh - iLow;
    uint64_t uCodes = 0;
    for ( size_t u = 0; iRange > 0 && u < axBlock.size(); ++u )
    {
        // Rounded to the nearest step in whole numbers: between 200 and 60 an alpha of 100 gives
        // (700 + 70) / 140 = 5, code 6. An even block skips the loop, and with it the division by
        // zero.
        uCodes |= auCodeOfStep[( ( iHigh - Content_ToByte( axBlock[u].a ) ) * 7 + iRange / 2 ) / iRange] << 3 * u;
    }
    return uCodes << 16 | uint64_t( iLow << 8 | iHigh );
}

static Content_Dds_Block Content_Dds_GetBlock( const Content_Image& xImage, int iLeft, int iTop )
{
    Content_Dds_Block axBlock;
    for ( int i = 0; i < std::ssize( axBlock ); ++i )
    {
        // Beyond the right and lower edges the last texel is repeated, which fills the blocks of
        // levels smaller than 4 by 4.
        axBlock[i] = xImage.At( std::min( iLeft + i % DDS_BLOCK_SIDE, xImage.GetWidth() - 1 ),
                                std::min( iTop + i / DDS_BLOCK_SIDE, xImage.GetHeight() - 1 ) );
    }
    return axBlock;
}

static void Content_Dds_WriteTexels( Mireo_RecordCursor& xFile, const Content_Image& xImage )
{
    std::vector<uint32_t> auRow( xImage.GetWidth() );
    for ( int iY = 0; iY < xImage.GetHeight(); ++iY )
    {
        // Relies on the texels of a row lying side by side in the image.
        std::ranges::transform( std::span( &xImage.At( 0, iY ), auRow.size() ), auRow.begin(), Content_ToArgb );
        xFile.WriteArray( auRow );
    }
}

static void Content_Dds_WriteBlocks( Mireo_RecordCursor& xFile, const Content_Image& xImage, bool bAlpha )
{
    std::vector<unsigned long long> auRow;
    for ( int iY = 0; iY < xImage.GetHeight(); iY += DDS_BLOCK_SIDE )
    {
        auRow.clear();
        for ( int iX = 0; iX < xImage.GetWidth(); iX += DDS_BLOCK_SIDE )
        {
            const Content_Dds_Block axBlock = Content_Dds_GetBlock( xImage, iX, iY );
            if ( bAlpha )
            {
                // In DXT5 the eight bytes of alpha come before those of colour.
                auRow.push_back( Content_Dds_PackAlphas( axBlock ) );
            }
            auRow.push_back( Content_Dds_PackColours( axBlock ) );
        }
        xFile.WriteArray( auRow );
    }
}

static void Content_Dds_WriteLevels( Mireo_RecordCursor& xFile, const Content_Image& xImage, Content_TextureFormat eFormat,
                                     int iLevels, Content_Mips eMips )
{
    constexpr int SHADY_LEVELS = 5;
    if ( eFormat == CONTENT_TEXTURE_ARGB )
    {
        Content_Dds_WriteTexels( xFile, xImage );
    }
    else
    {
        Content_Dds_WriteBlocks( xFile, xImage, eFormat == CONTENT_TEXTURE_DXT5 );
    }
    if ( iLevels > 1 )
    {
        Content_Image xHalf = xImage.Halved();
        // iLevels counts the levels left, this one included, so the last five are darkened. Each
        // is made from the one before, and the loss adds up: of 256 texels, the level of 16 has
        // 0.95 of its light and that of 1 about 0.77.
        if ( eMips == CONTENT_MIPS_OF_CARDS && iLevels <= SHADY_LEVELS + 1 )
        {
            xHalf.Change( []( float, float, const Content_Colour& xTexel ) { return xTexel.Lit( 0.95f ); } );
        }
        else if ( eMips == CONTENT_MIPS_OF_GRAIN )
        {
            const Content_Colour xMean = xHalf.Resized( 1, 1 ).At( 0, 0 );
            // The mean stays and the contrast shrinks by a quarter at each level, to about 0.42 at
            // the third, besides what halving takes.
            xHalf.Change( [&]( float, float, const Content_Colour& xTexel ) { return Content_Mix( xMean, xTexel, 0.75f ); } );
        }
        Content_Dds_WriteLevels( xFile, xHalf, eFormat, iLevels - 1, eMips );
    }
}

std::vector<uint8_t> Content_EncodeDds( const Content_Image& xImage, Content_TextureFormat eFormat, Content_Mips eMips )
{
    const unsigned uLongestSide = std::max( xImage.GetWidth(), xImage.GetHeight() );
    // Counted by the longest side, down to 1: 256 and 300 both give 9 levels.
    const int iLevels = eMips == CONTENT_MIPS_NONE ? 1 : int( std::bit_width( uLongestSide ) );
    std::vector<uint8_t> aucFile;
    Mireo_RecordCursor xFile = Mireo_RecordCursor::Writer( aucFile );
    Content_Dds_WriteHeader( xFile, xImage, eFormat, iLevels );
    Content_Dds_WriteLevels( xFile, xImage, eFormat, iLevels, eMips );
    return aucFile;
}
