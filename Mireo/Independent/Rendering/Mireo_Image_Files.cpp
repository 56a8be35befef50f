// The three kinds of picture file.

#include "Rendering/Mireo_Image.h"

#include "Core/Mireo_RecordCursor.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace
{
using Bytes = std::span<const uint8_t>;
using Level = Mireo_Image::Level;
using Packing = Mireo_Image::Packing;

// ---- What all kinds share ----

// Where the channels lie in a texel. A colour without bits is 0, an alpha without bits 255.
struct ImageFile_Format
{
    uint32_t m_uBits;
    std::array<uint32_t, 4> m_auMasks; // red, green, blue, alpha

    // Lets ImageFile_ConvertTexels recognise the forms it has a short way for, also when the masks
    // came from a file.
    bool operator==( const ImageFile_Format& ) const = default;
};

// One mask for three channels puts the same grey value into each of them.
constexpr ImageFile_Format IMAGEFILE_GREY = { 8, { 0xFF, 0xFF, 0xFF, 0 } };
constexpr ImageFile_Format IMAGEFILE_X1R5G5B5 = { 16, { 0x7C00, 0x03E0, 0x001F, 0 } };
constexpr ImageFile_Format IMAGEFILE_A1R5G5B5 = { 16, { 0x7C00, 0x03E0, 0x001F, 0x8000 } };
constexpr ImageFile_Format IMAGEFILE_R8G8B8 = { 24, { 0xFF0000, 0xFF00, 0xFF, 0 } };
constexpr ImageFile_Format IMAGEFILE_X8R8G8B8 = { 32, { 0xFF0000, 0xFF00, 0xFF, 0 } };
constexpr ImageFile_Format IMAGEFILE_A8R8G8B8 = { 32, { 0xFF0000, 0xFF00, 0xFF, 0xFF000000 } };
constexpr uint32_t IMAGEFILE_OPAQUE = 0xFF000000;

// The first letter goes into the lowest byte, as in a 32-bit number read from the file low byte
// first, so a tag can be compared with a header field directly.
constexpr uint32_t ImageFile_Tag( const char ( &szTag )[5] )
{
    return szTag[0] | szTag[1] << 8 | szTag[2] << 16 | szTag[3] << 24;
}

// Takes 64 bits so that an unsigned 32-bit field and the absolute value of any signed one both
// fit. Later sums rest on this test: at most 8192 * 8192 = 67108864 texels, which an int can hold.
bool ImageFile_IsSize( int64_t iWidth, int64_t iHeight )
{
    return std::min( iWidth, iHeight ) > 0 && std::max( iWidth, iHeight ) <= Mireo_Image::MAX_SIZE;
}

bool ImageFile_IsWholeBytes( uint32_t uBits )
{
    return uBits == 8 || uBits == 16 || uBits == 24 || uBits == 32;
}

uint32_t ImageFile_WidenChannel( uint32_t uTexel, uint32_t uMask )
{
    // Value and mask sit equally high, so no shift is needed. In mask 0x7C00, 0x4000 gives (16384
    // * 255 + 15872) / 31744 = 132. The product needs 64 bits for a mask in the top byte, half the
    // mask rounds to the nearest, and an empty mask must not be divided by.
    return uMask ? static_cast<uint32_t>( ( uint64_t{ uTexel & uMask } * 0xFF + uMask / 2 ) / uMask ) : 0;
}

// The length of auTo decides how much is read: the caller must have that many texels of m_uBits /
// 8 bytes at pucFrom.
void ImageFile_ConvertTexels( const uint8_t* pucFrom, const ImageFile_Format& xFormat, std::span<uint32_t> auTo )
{
    const uint32_t uBytes = xFormat.m_uBits / 8;
    const auto [uRed, uGreen, uBlue, uAlpha] = xFormat.m_auMasks;

    // Nearly all files are in one of these forms.
    if ( xFormat == IMAGEFILE_A8R8G8B8 )
    {
        // The four bytes already lie as 0xAARRGGBB does in the memory of a little-endian machine.
        std::memcpy( auTo.data(), pucFrom, auTo.size_bytes() );
        return;
    }
    const bool bPlainColour = xFormat == IMAGEFILE_R8G8B8 || xFormat == IMAGEFILE_X8R8G8B8;

    for ( uint32_t& uTo : auTo )
    {
        uint32_t uTexel = 0;
        // The lowest byte comes first: 0x30, 0x20, 0x10 make 0x102030.
        for ( uint32_t uByte = 0; uByte < uBytes; ++uByte )
            uTexel |= uint32_t{ *pucFrom++ } << 8 * uByte;

        // Needs the case of its own, as widening with an empty mask would give 0, a clear texel.
        // For plain colour the top byte is now full, so whatever an unused fourth byte holds
        // changes nothing when it is merged in.
        uTo = uAlpha ? ImageFile_WidenChannel( uTexel, uAlpha ) << 24 : IMAGEFILE_OPAQUE;
        uTo |= bPlainColour ? uTexel
                            : ImageFile_WidenChannel( uTexel, uRed ) << 16 | ImageFile_WidenChannel( uTexel, uGreen ) << 8 |
                                  ImageFile_WidenChannel( uTexel, uBlue );
    }
}

Level ImageFile_MakeLevel( int iWidth, int iHeight )
{
    return { iWidth, iHeight, std::vector<uint32_t>( iWidth * iHeight ), {} };
}

// A view into the level's own texels, so writing to it changes the picture. It holds only as long
// as the vector isn't resized.
std::span<uint32_t> ImageFile_GetRow( Level& xLevel, int iRow )
{
    return std::span( xLevel.m_auTexels ).subspan( iRow * xLevel.m_iWidth, xLevel.m_iWidth );
}

// Rows without gaps. Empty when the bytes aren't there.
Level ImageFile_ReadLevel( Mireo_RecordCursor& xFile, const ImageFile_Format& xFormat, int iWidth, int iHeight )
{
    // The bytes are claimed before the level is made, so a short file that states a large size
    // costs no memory. The product starts as size_t and is formed in that type.
    const Bytes aucTexels = xFile.ReadBytes( size_t{ xFormat.m_uBits / 8 } * iWidth * iHeight );
    if ( xFile.HasFailed() )
        return {};
    Level xLevel = ImageFile_MakeLevel( iWidth, iHeight );
    ImageFile_ConvertTexels( aucTexels.data(), xFormat, xLevel.m_auTexels );
    return xLevel;
}

Mireo_Image ImageFile_MakeImage( Level xLevel, bool bBottomRowFirst )
{
    // Swaps each row of the upper half with its mirror row; the middle one of an odd number stays
    // where it is.
    for ( int iRow = 0; bBottomRowFirst && iRow < xLevel.m_iHeight / 2; ++iRow )
        std::ranges::swap_ranges( ImageFile_GetRow( xLevel, iRow ), ImageFile_GetRow( xLevel, xLevel.m_iHeight - 1 - iRow ) );

    std::vector<Level> axLevels;
    // Moved in one by one, because a braced list would copy the texels.
    axLevels.push_back( std::move( xLevel ) );
    return { Packing::None, std::move( axLevels ) };
}

// ---- DDS ----

struct Dds_Header
{
    static constexpr uint32_t SIGNATURE = ImageFile_Tag( "DDS " );
    static constexpr uint32_t SIZE = 124;
    static constexpr uint32_t HAS_LEVEL_COUNT = 0x20000;
    static constexpr uint32_t FORMAT_WITH_ALPHA = 0x1, FORMAT_ALPHA_ONLY = 0x2, FORMAT_TAGGED = 0x4, FORMAT_RGB = 0x40,
                              FORMAT_GREY = 0x20000;
    static constexpr uint32_t SHAPE_CUBE = 0x200, SHAPE_VOLUME = 0x200000;

    uint32_t m_uSignature, m_uSize, m_uFlags, m_uHeight, m_uWidth, m_uLevels;
    uint32_t m_uFormatFlags, m_uFormatTag;
    ImageFile_Format m_xFormat;
    uint32_t m_uShape;

    // The order is that of the file. Fields and skips add up to 128 bytes, the signature's 4 and
    // the 124 of SIZE, so the cursor then stands on the first texel or block.
    void Fields( Mireo_RecordCursor& xRecord )
    {
        xRecord.Field( m_uSignature, m_uSize, m_uFlags, m_uHeight, m_uWidth );
        xRecord.Skip( 8 ); // the pitch, which many tools get wrong, and the depth
        xRecord.Field( m_uLevels );
        xRecord.Skip( 48 );
        xRecord.Field( m_uFormatFlags, m_uFormatTag, m_xFormat.m_uBits, m_xFormat.m_auMasks );
        xRecord.Skip( 4 );
        xRecord.Field( m_uShape );
        xRecord.Skip( 12 );
    }
};

// Nothing means a form that can't be read, while Packing::None means plain texels. A tag goes
// before the other format flags, and the bit count then plays no part.
std::optional<Packing> Dds_GetPacking( const Dds_Header& xHeader )
{
    if ( !( xHeader.m_uFormatFlags & Dds_Header::FORMAT_TAGGED ) )
    {
        constexpr uint32_t uKnown = Dds_Header::FORMAT_RGB | Dds_Header::FORMAT_GREY | Dds_Header::FORMAT_ALPHA_ONLY;
        const bool bKnown = ( xHeader.m_uFormatFlags & uKnown ) && ImageFile_IsWholeBytes( xHeader.m_xFormat.m_uBits );
        return bKnown ? std::optional( Packing::None ) : std::nullopt;
    }
    switch ( xHeader.m_uFormatTag )
    {
    case ImageFile_Tag( "DXT1" ): return Packing::DXT1;
    case ImageFile_Tag( "DXT3" ): return Packing::DXT3;
    case ImageFile_Tag( "DXT5" ): return Packing::DXT5;
    default: return std::nullopt;
    }
}

ImageFile_Format Dds_GetFormat( const Dds_Header& xHeader )
{
    ImageFile_Format xFormat = xHeader.m_xFormat;
    auto& [uRed, uGreen, uBlue, uAlpha] = xFormat.m_auMasks;
    // For grey only the red mask is used; copying it to the others gives three equal channels.
    if ( xHeader.m_uFormatFlags & Dds_Header::FORMAT_GREY )
        uGreen = uBlue = uRed;
    // An alpha mask counts only if a flag vouches for it. Cleared, it makes the texels opaque.
    if ( !( xHeader.m_uFormatFlags & ( Dds_Header::FORMAT_WITH_ALPHA | Dds_Header::FORMAT_ALPHA_ONLY ) ) )
        uAlpha = 0;
    return xFormat;
}

Level Dds_ReadPackedLevel( Mireo_RecordCursor& xFile, Packing ePacking, int iWidth, int iHeight )
{
    // The blocks are kept as they are. Even a level of 1 x 1 takes a whole block, 8 or 16 bytes.
    return { iWidth, iHeight, {}, xFile.ReadArray<uint8_t>( Mireo_Image::CountPackedBytes( ePacking, iWidth, iHeight ) ) };
}

std::optional<Mireo_Image> Dds_Decode( Mireo_RecordCursor xFile )
{
    const auto xHeader = xFile.Read<Dds_Header>();
    const std::optional<Packing> oePacking = Dds_GetPacking( xHeader );
    if ( xHeader.m_uSize != Dds_Header::SIZE || !oePacking || !ImageFile_IsSize( xHeader.m_uWidth, xHeader.m_uHeight ) ||
         ( xHeader.m_uShape & ( Dds_Header::SHAPE_CUBE | Dds_Header::SHAPE_VOLUME ) ) )
        return std::nullopt;

    // Has to follow the size test: with sides above 0 the count is at least 1, as std::clamp needs
    // an upper bound not below the lower.
    const uint32_t uMostLevels = Mireo_Image::CountAllLevels( xHeader.m_uWidth, xHeader.m_uHeight );
    // A stated count of 0 becomes 1, and one of 20 for a picture 256 across becomes 9.
    const uint32_t uLevels =
        xHeader.m_uFlags & Dds_Header::HAS_LEVEL_COUNT ? std::clamp( xHeader.m_uLevels, 1u, uMostLevels ) : 1;
    std::vector<Level> axLevels;
    for ( uint32_t uLevel = 0; uLevel < uLevels; ++uLevel )
    {
        // The shorter side reaches 1 first and stays there: 256 x 64 is 2 x 1 at level 7.
        const int iWidth = std::max( xHeader.m_uWidth >> uLevel, 1u );
        const int iHeight = std::max( xHeader.m_uHeight >> uLevel, 1u );
        // The levels lie one behind the other, and each read moves the shared cursor on to the
        // next.
        axLevels.push_back( *oePacking == Packing::None ? ImageFile_ReadLevel( xFile, Dds_GetFormat( xHeader ), iWidth, iHeight )
                                                        : Dds_ReadPackedLevel( xFile, *oePacking, iWidth, iHeight ) );
    }
    // One test after the loop is enough, since the levels read so far are thrown away with the
    // picture.
    if ( xFile.HasFailed() )
        return std::nullopt;
    return Mireo_Image( *oePacking, std::move( axLevels ) );
}

// ---- BMP ----

struct Bmp_Header
{
    static constexpr uint16_t SIGNATURE = 'B' | 'M' << 8;
    static constexpr uint32_t INFO_START = 14;
    static constexpr uint32_t SHORTEST_INFO = 40, SHORTEST_INFO_WITH_ALPHA = 56;
    static constexpr uint32_t CODING_PLAIN = 0, CODING_MASKS = 3;

    uint32_t m_uTexelStart, m_uInfoSize;
    int32_t m_iWidth, m_iHeight; // a negative height: top row first
    uint16_t m_usBits;
    uint32_t m_uCoding, m_uPaletteSize;
    std::array<uint32_t, 4> m_auMasks;

    // Up to the masks this covers 54 bytes, 14 and the shortest info of 40. Three masks follow a
    // short info directly; from 56 bytes on they are part of the info, with alpha as the fourth.
    void Fields( Mireo_RecordCursor& xRecord )
    {
        xRecord.Skip( 10 ); // signature, file size, spare
        xRecord.Field( m_uTexelStart, m_uInfoSize, m_iWidth, m_iHeight );
        xRecord.Skip( 2 ); // planes
        xRecord.Field( m_usBits, m_uCoding );
        xRecord.Skip( 12 ); // size of the texels, resolution
        xRecord.Field( m_uPaletteSize );
        xRecord.Skip( 4 );
        if ( m_uCoding == CODING_MASKS )
            xRecord.Array( std::span( m_auMasks ).first( m_uInfoSize >= SHORTEST_INFO_WITH_ALPHA ? 4 : 3 ) );
    }

    bool HasPalette() const { return m_usBits == 1 || m_usBits == 4 || m_usBits == 8; }
};

// Always 256 colours, so that no index can miss; those that the file leaves out are black.
std::optional<std::vector<uint32_t>> Bmp_ReadPalette( Mireo_RecordCursor xFile, const Bmp_Header& xHeader )
{
    // 2, 16 or 256 colours for 1, 4 or 8 bits. A stated size of 0 means all of them, and a larger
    // one is cut to that.
    const uint32_t uMostColours = 1 << xHeader.m_usBits;
    const uint32_t uColours = xHeader.m_uPaletteSize ? std::min( xHeader.m_uPaletteSize, uMostColours ) : uMostColours;
    // The cursor is a copy that still stands at the start of the file, so this skip is a place in
    // the file, and the caller's cursor doesn't move.
    xFile.Skip( size_t{ Bmp_Header::INFO_START } + xHeader.m_uInfoSize );
    // The palette is read as a picture one row high, in a form without alpha, so its fourth byte
    // is ignored and every colour is opaque.
    std::vector<uint32_t> auPalette = ImageFile_ReadLevel( xFile, IMAGEFILE_X8R8G8B8, uColours, 1 ).m_auTexels;
    auPalette.resize( 256, IMAGEFILE_OPAQUE );
    return xFile.HasFailed() ? std::nullopt : std::optional( auPalette );
}

// The first texel of a byte lies in its top bits.
void Bmp_LookUpTexels( const uint8_t* pucFrom, uint32_t uBits, const std::vector<uint32_t>& auPalette, std::span<uint32_t> auTo )
{
    // With 4 bits, texel 0 is shifted down by 8 - 4 - 0 = 4 and texel 1 by 8 - 4 - 4 = 0. Counting
    // starts at bit 0 on each call, so each row needs a call of its own.
    for ( size_t u = 0, uBit = 0; u < auTo.size(); ++u, uBit += uBits )
        auTo[u] = auPalette[pucFrom[uBit / 8] >> ( 8 - uBits - uBit % 8 ) & ( ( 1 << uBits ) - 1 )];
}

ImageFile_Format Bmp_GetFormat( const Bmp_Header& xHeader )
{
    if ( xHeader.m_uCoding == Bmp_Header::CODING_MASKS )
        return { xHeader.m_usBits, xHeader.m_auMasks };
    // Without masks the fourth byte of a 32-bit texel is not taken for alpha, and the picture is
    // opaque.
    return xHeader.m_usBits == 16 ? IMAGEFILE_X1R5G5B5 : xHeader.m_usBits == 24 ? IMAGEFILE_R8G8B8 : IMAGEFILE_X8R8G8B8;
}

std::optional<Mireo_Image> Bmp_Decode( Mireo_RecordCursor xFile )
{
    // Peek leaves the cursor at the start of the file, from where both the palette and
    // m_uTexelStart are counted.
    const auto xHeader = xFile.Peek<Bmp_Header>();
    // Widened first, as the lowest 32-bit number has no positive counterpart in 32 bits.
    const int64_t iHeight = std::abs( int64_t{ xHeader.m_iHeight } );
    if ( xHeader.m_uInfoSize < Bmp_Header::SHORTEST_INFO || !ImageFile_IsSize( xHeader.m_iWidth, iHeight ) ||
         ( xHeader.m_uCoding != Bmp_Header::CODING_PLAIN && xHeader.m_uCoding != Bmp_Header::CODING_MASKS ) ||
         ( !xHeader.HasPalette() && !ImageFile_IsWholeBytes( xHeader.m_usBits ) ) )
        return std::nullopt;

    const auto oauPalette = xHeader.HasPalette() ? Bmp_ReadPalette( xFile, xHeader ) : std::nullopt;
    // Five texels of 24 bits are 120 bits: (120 + 31) / 32 = 4 words or 16 bytes, the last of
    // which is padding.
    const size_t uPitch = ( xHeader.m_iWidth * xHeader.m_usBits + 31 ) / 32 * 4; // rows fill whole words
    xFile.Skip( xHeader.m_uTexelStart );
    const Bytes aucRows = xFile.ReadBytes( uPitch * iHeight );
    // The second test catches a palette that was needed but couldn't be read; that failure is
    // noted only in the copy of the cursor given to Bmp_ReadPalette.
    if ( xFile.HasFailed() || xHeader.HasPalette() != oauPalette.has_value() )
        return std::nullopt;

    Level xLevel = ImageFile_MakeLevel( xHeader.m_iWidth, static_cast<int>( iHeight ) );
    for ( int iRow = 0; iRow < iHeight; ++iRow )
    {
        if ( oauPalette )
            Bmp_LookUpTexels( &aucRows[iRow * uPitch], xHeader.m_usBits, *oauPalette, ImageFile_GetRow( xLevel, iRow ) );
        else
            ImageFile_ConvertTexels( &aucRows[iRow * uPitch], Bmp_GetFormat( xHeader ), ImageFile_GetRow( xLevel, iRow ) );
    }
    // A positive height means that the bottom row comes first, so the rows are turned over.
    return ImageFile_MakeImage( std::move( xLevel ), xHeader.m_iHeight > 0 );
}

// ---- TGA ----

struct Tga_Header
{
    static constexpr uint8_t KIND_COLOUR = 2, KIND_GREY = 3, KIND_RUNS = 8; // the last is added to one of the others
    static constexpr uint8_t LAYOUT_ALPHA_BITS = 0x0F, LAYOUT_RIGHT_FIRST = 0x10, LAYOUT_TOP_FIRST = 0x20;

    uint8_t m_ucNameLength, m_ucHasPalette, m_ucKind;
    uint16_t m_usPaletteSize;
    uint8_t m_ucPaletteBits;
    uint16_t m_usWidth, m_usHeight;
    uint8_t m_ucBits, m_ucLayout;

    void Fields( Mireo_RecordCursor& xRecord )
    {
        xRecord.Field( m_ucNameLength, m_ucHasPalette, m_ucKind );
        xRecord.Skip( 2 ); // the palette's first index
        xRecord.Field( m_usPaletteSize, m_ucPaletteBits );
        xRecord.Skip( 4 ); // place on the screen
        xRecord.Field( m_usWidth, m_usHeight, m_ucBits, m_ucLayout );
        // Name and palette vary in length and are passed over, so that the cursor stands on the
        // texels. A name of 5 bytes and 256 colours of 24 bits are 5 + 768 = 773 bytes; 15 bits
        // count as 2 bytes.
        xRecord.Skip( m_ucNameLength + ( m_ucHasPalette ? m_usPaletteSize * ( ( m_ucPaletteBits + 7 ) / 8 ) : 0 ) );
    }
};

std::optional<ImageFile_Format> Tga_GetFormat( const Tga_Header& xHeader )
{
    // Without the run bit, 10 becomes 2 and 11 becomes 3, so the format is the same for plain and
    // coded files.
    const int iKind = xHeader.m_ucKind & ~Tga_Header::KIND_RUNS;
    if ( iKind == Tga_Header::KIND_GREY && xHeader.m_ucBits == 8 )
        return IMAGEFILE_GREY;
    if ( iKind != Tga_Header::KIND_COLOUR )
        return std::nullopt;

    switch ( xHeader.m_ucBits )
    {
    // Here the layout tells whether the top bit is alpha; 32-bit texels are taken to have alpha
    // whatever it says.
    case 16: return xHeader.m_ucLayout & Tga_Header::LAYOUT_ALPHA_BITS ? IMAGEFILE_A1R5G5B5 : IMAGEFILE_X1R5G5B5;
    case 24: return IMAGEFILE_R8G8B8;
    case 32: return IMAGEFILE_A8R8G8B8;
    default: return std::nullopt;
    }
}

// Packets of up to 128 texels, either all alike or each given. One may run on into the next row, but not beyond the picture.
Level Tga_ReadRuns( Mireo_RecordCursor& xFile, const ImageFile_Format& xFormat, int iWidth, int iHeight )
{
    constexpr uint8_t ucAllAlike = 0x80;
    constexpr size_t uLongestPacket = 128;
    const size_t uTexelBytes = xFormat.m_uBits / 8;
    // The least that the packets can take, tested before memory is claimed: 256 x 256 texels need
    // 65536 / 128 = 512 packets, with 24 bits of at least 4 bytes each.
    if ( !xFile.CheckCount( iWidth * iHeight / uLongestPacket, 1 + uTexelBytes ) )
        return {};

    Level xLevel = ImageFile_MakeLevel( iWidth, iHeight );
    for ( std::span<uint32_t> auLeft = xLevel.m_auTexels; !auLeft.empty(); )
    {
        const auto ucPacket = xFile.Read<uint8_t>();
        // The low seven bits hold the count less one: 0x83 is one texel for 4 places, 0x03 is 4
        // texels given in full. A packet thus covers at least one texel, and the loop comes to an
        // end.
        const size_t uTexels = ( ucPacket & ~ucAllAlike ) + 1;
        const size_t uGiven = ucPacket & ucAllAlike ? 1 : uTexels;
        const Bytes aucGiven = xFile.ReadBytes( uGiven * uTexelBytes );
        // Tested before anything is written, as the spans below don't check their bounds.
        if ( uTexels > auLeft.size() )
            xFile.Fail();
        if ( xFile.HasFailed() )
            return {};

        ImageFile_ConvertTexels( aucGiven.data(), xFormat, auLeft.first( uGiven ) );
        // Repeats the texel just converted. When each texel is given, the rest is empty and
        // nothing is filled.
        std::ranges::fill( auLeft.subspan( uGiven, uTexels - uGiven ), auLeft.front() );
        auLeft = auLeft.subspan( uTexels );
    }
    return xLevel;
}

std::optional<Mireo_Image> Tga_Decode( Mireo_RecordCursor xFile )
{
    const auto xHeader = xFile.Read<Tga_Header>();
    const std::optional<ImageFile_Format> oxFormat = Tga_GetFormat( xHeader );
    // With no signature to go by, these tests are also what turns away a file of an unknown kind.
    if ( !oxFormat || xHeader.m_ucHasPalette > 1 || !ImageFile_IsSize( xHeader.m_usWidth, xHeader.m_usHeight ) )
        return std::nullopt;

    // Both readers take the same arguments and report trouble through the cursor, so one test
    // covers either.
    const auto pfnRead = xHeader.m_ucKind & Tga_Header::KIND_RUNS ? Tga_ReadRuns : ImageFile_ReadLevel;
    Level xLevel = pfnRead( xFile, *oxFormat, xHeader.m_usWidth, xHeader.m_usHeight );
    if ( xFile.HasFailed() )
        return std::nullopt;

    if ( xHeader.m_ucLayout & Tga_Header::LAYOUT_RIGHT_FIRST )
        for ( int iRow = 0; iRow < xLevel.m_iHeight; ++iRow )
            std::ranges::reverse( ImageFile_GetRow( xLevel, iRow ) );
    return ImageFile_MakeImage( std::move( xLevel ), !( xHeader.m_ucLayout & Tga_Header::LAYOUT_TOP_FIRST ) );
}
}

std::optional<Mireo_Image> Mireo_Image::Decode( std::span<const uint8_t> aucFile )
{
    // Peeking doesn't move the cursor and the decoders take it by value, so each of them begins at
    // the first byte.
    const Mireo_RecordCursor xFile = Mireo_RecordCursor::Reader( aucFile );
    if ( xFile.Peek<uint32_t>() == Dds_Header::SIGNATURE )
        return Dds_Decode( xFile );
    if ( xFile.Peek<uint16_t>() == Bmp_Header::SIGNATURE )
        return Bmp_Decode( xFile );
    return Tga_Decode( xFile ); // last, for it has no signature
}
