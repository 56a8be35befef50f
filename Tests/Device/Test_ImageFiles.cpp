/*
 * Builds DDS, BMP and TGA files in memory by writing a header field by field and appending the
 * caller's bytes unchanged. The two DDS makers differ only in the format words they pass to
 * ImageFiles_MakeDds(). Sizes, level counts and masks go into the header as given, so a test can
 * make them contradict the body.
 */
#include "Device/Test_ImageFiles.h"

#include "Core/Mireo_RecordCursor.h"

namespace
{
Test_Bytes ImageFiles_MakeDds( uint32_t uWidth, uint32_t uHeight, uint32_t uLevels, const std::array<uint32_t, 7>& auFormat,
                               const Test_Bytes& aucBody )
{
    // The cursor is made when the signature is already there and must write on behind it. The
    // header's 124 bytes are 18 words, a format of 8 words and 5 closing words, and the body
    // starts at byte 128.
    Test_Bytes aucFile = { 'D', 'D', 'S', ' ' };
    Mireo_RecordCursor xFile = Mireo_RecordCursor::Writer( aucFile );
    xFile.Write( std::array<uint32_t, 18>{ 124, uLevels > 1 ? 0x21007u : 0x1007u, uHeight, uWidth, 0, 0, uLevels } );
    xFile.Write( 32u );
    xFile.Write( auFormat );
    xFile.Write( std::array<uint32_t, 5>{ 0x1000 } );
    xFile.WriteBytes( aucBody );
    return aucFile;
}
}

Test_Bytes Test_MakePackedDds( const char* szTag, uint32_t uWidth, uint32_t uHeight, uint32_t uLevels, const Test_Bytes& aucBody )
{
    return ImageFiles_MakeDds( uWidth, uHeight, uLevels, { 0x4, Mireo_RecordCursor::Reader( szTag, 4 ).Read<uint32_t>() },
                               aucBody );
}

Test_Bytes Test_MakePlainDds( uint32_t uFormatFlags, uint32_t uBits, std::array<uint32_t, 4> auMasks, uint32_t uWidth,
                              uint32_t uHeight, const Test_Bytes& aucBody )
{
    return ImageFiles_MakeDds( uWidth, uHeight, 1, { uFormatFlags, 0, uBits, auMasks[0], auMasks[1], auMasks[2], auMasks[3] },
                               aucBody );
}

Test_Bytes Test_MakeBmp( uint16_t usBits, int32_t iWidth, int32_t iHeight, const std::vector<uint32_t>& auWords,
                         const Test_Bytes& aucBody )
{
    const auto uWords = static_cast<uint32_t>( auWords.size() );
    // 54 is the file header's 14 bytes and the picture header's 40. Four masks count as part of a
    // longer picture header, 40 + 16 = 56, while three masks or a palette follow one of 40. The
    // body starts at the same sum either way.
    const uint32_t uBodyStart = 54 + 4 * uWords;
    const bool bMasks = usBits > 8 && uWords > 0;

    Test_Bytes aucFile = { 'B', 'M' };
    Mireo_RecordCursor xFile = Mireo_RecordCursor::Writer( aucFile );
    xFile.Write(
        std::array{ uBodyStart + static_cast<uint32_t>( aucBody.size() ), 0u, uBodyStart, bMasks && uWords == 4 ? 56u : 40u } );
    xFile.Write( std::array{ iWidth, iHeight } );
    xFile.Write( std::array<uint16_t, 2>{ 1, usBits } );
    xFile.Write( std::array{ bMasks ? 3u : 0u, 0u, 0u, 0u, bMasks ? 0u : uWords, 0u } );
    xFile.WriteArray( auWords );
    xFile.WriteBytes( aucBody );
    return aucFile;
}

Test_Bytes Test_MakeTga( uint8_t ucKind, uint8_t ucBits, uint8_t ucLayout, uint16_t usWidth, uint16_t usHeight,
                         const Test_Bytes& aucBody )
{
    // The first byte announces an id of 2 bytes. It follows the 18 bytes of the header as 'i' and
    // 'd', so a decoder that doesn't skip it reads its texels 2 bytes too early.
    Test_Bytes aucFile = { 2, 0, ucKind, 0, 0, 0, 0, 0, 0, 0, 0, 0 };
    Mireo_RecordCursor xFile = Mireo_RecordCursor::Writer( aucFile );
    xFile.Write( std::array{ usWidth, usHeight } );
    xFile.Write( std::array<uint8_t, 4>{ ucBits, ucLayout, 'i', 'd' } );
    xFile.WriteBytes( aucBody );
    return aucFile;
}
