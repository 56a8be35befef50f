/*
 * Packs bytes into Huffman packages, and checks and unpacks them. Packing counts the bytes, builds
 * a tree just for its code lengths, limits these to eleven bits and writes the stream; the header
 * comes last because it holds the stream's size. A package stores how many codes each length has
 * and the order of the bytes, not the codes themselves, so both directions derive them with
 * GetCodes and must agree on it. Unpacking begins with HuffmanPackage::Read, whose tests the later
 * steps rely on.
 */
#include "FileAccess/Mireo_Huffman.h"

#include "ChunkSystem/Mireo_ChunkHeader.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "FileAccess/Mireo_FileDecompress.h"

#include <algorithm>
#include <cstring>
#include <limits>

namespace
{
constexpr int MAX_LENGTH = HuffmanPackage::MAX_CODE_LENGTH;
constexpr int NUM_SYMBOLS = HuffmanPackage::NUM_SYMBOLS;
constexpr int WORD_BITS = 32;
// At 11 bits a byte, 1073741823 bytes make a stream of about 1.48 billion, below the 2147483647
// that the header's field can hold.
constexpr size_t MAX_SOURCE_SIZE = std::numeric_limits<int32_t>::max() / 2; // its worst stream still has a 32-bit size

struct Mireo_HuffItem
{
    int m_iSymbol;
    uint32_t m_uCount;
};
using Mireo_HuffItems = std::array<Mireo_HuffItem, NUM_SYMBOLS>;
using Mireo_HuffDepthCounts = std::array<int, MAX_LENGTH + 1>; // by depth, the root's 0 included

// How much of the code space one code of that length takes.
constexpr int GetShare( int iLength )
{
    // Length 1 takes 1024 of the 2048 places, length 11 takes one.
    return HuffmanPackage::CODE_SPACE >> iLength;
}

// Rarest first. The end symbol comes before the unused bytes: the header can leave out only the first item.
Mireo_HuffItems PerformSymbolCensus( std::span<const uint8_t> aucSource )
{
    Mireo_HuffItems axItems = { { { HuffmanPackage::END_SYMBOL, 0 } } };
    for ( int iByte = 0; iByte < HuffmanPackage::END_SYMBOL; ++iByte )
        axItems[1 + iByte] = { iByte, 0 };
    for ( const uint8_t ucByte : aucSource )
        ++axItems[1 + ucByte].m_uCount;
    // The sort must be stable: the end symbol counts 0 and starts in front, so it stays ahead of
    // the bytes that never occur.
    std::ranges::stable_sort( axItems, {}, &Mireo_HuffItem::m_uCount );
    return axItems;
}

// Of the tree only the number of leaves at each depth matters. Leaves that lie too deep count as of the greatest length.
Mireo_HuffDepthCounts MakeHuffTreeFromHuffItems( const Mireo_HuffItems& axItems )
{
    // 257 leaves need 256 branches to join them, 513 nodes in all; the last one made is the root.
    constexpr int NUM_NODES = 2 * NUM_SYMBOLS - 1; // the leaves, then the branches in the order of their making
    uint32_t auWeights[NUM_NODES] = {};
    int aiParents[NUM_NODES] = {};
    std::ranges::transform( axItems, auWeights, &Mireo_HuffItem::m_uCount );

    // Leaves and branches both come in order of weight, so the lightest node is the first that is left of either.
    int iNextLeaf = 0;
    int iNextBranch = NUM_SYMBOLS;
    for ( int iNew = NUM_SYMBOLS; iNew < NUM_NODES; ++iNew )
    {
        for ( int iChild = 0; iChild < 2; ++iChild )
        {
            // With iNextBranch at iNew no finished branch is left, and the test keeps the new node
            // from becoming its own child. A tie goes to the leaf, which keeps the tree shallower.
            const bool bLeaf =
                iNextLeaf < NUM_SYMBOLS && ( iNextBranch == iNew || auWeights[iNextLeaf] <= auWeights[iNextBranch] );
            const int iLightest = bLeaf ? iNextLeaf++ : iNextBranch++;
            auWeights[iNew] += auWeights[iLightest];
            aiParents[iLightest] = iNew;
        }
    }

    int aiDepths[NUM_NODES] = {};
    // A parent is made after its children and so has the higher index. Going down from the root,
    // its depth is ready when a child asks for it.
    for ( int iNode = NUM_NODES - 2; iNode >= 0; --iNode )
        aiDepths[iNode] = aiDepths[aiParents[iNode]] + 1;

    Mireo_HuffDepthCounts aiCounts = {};
    for ( int iLeaf = 0; iLeaf < NUM_SYMBOLS; ++iLeaf )
        ++aiCounts[std::min( aiDepths[iLeaf], MAX_LENGTH )];
    return aiCounts;
}

// The leaves that were lifted to the greatest length overfill the code space: others go down to make room, and what is then
// spare lifts some again.
void LimitCodeLengths( Mireo_HuffDepthCounts& aiCounts )
{
    // Places left in the code space; below zero, the codes don't fit.
    int iSpare = HuffmanPackage::CODE_SPACE;
    for ( int iDepth = 1; iDepth <= MAX_LENGTH; ++iDepth )
        iSpare -= aiCounts[iDepth] * GetShare( iDepth );

    const auto fnMove = [&]( int iFrom, int iTo, int iWanted ) {
        const int iMoved = std::min( iWanted, aiCounts[iFrom] );
        aiCounts[iFrom] -= iMoved;
        aiCounts[iTo] += iMoved;
        iSpare += iMoved * ( GetShare( iFrom ) - GetShare( iTo ) );
    };

    // A code sent down to 11 bits frees its share less one. When 4 places are missing at length 9,
    // each move frees 4 - 1 = 3, so two are wanted and 2 places become spare. The loop ends in
    // time, since all 257 codes at 11 bits would take only 257 of the 2048 places.
    for ( int iFrom = MAX_LENGTH - 1; iSpare < 0; --iFrom )
    {
        const int iGain = GetShare( iFrom ) - GetShare( MAX_LENGTH );
        fnMove( iFrom, MAX_LENGTH, ( -iSpare + iGain - 1 ) / iGain );
    }
    for ( int iTo = 1; iTo < MAX_LENGTH; ++iTo )
    {
        // Rounding down keeps the spare from going below zero. With 2 places spare, one code can
        // rise from 10 bits to 9, which costs 4 - 2 = 2.
        for ( int iFrom = iTo + 1; iFrom <= MAX_LENGTH; ++iFrom )
            fnMove( iFrom, iTo, iSpare / ( GetShare( iTo ) - GetShare( iFrom ) ) );
    }
}

HuffmanPackage ChooseCode( std::span<const uint8_t> aucSource )
{
    const Mireo_HuffItems axItems = PerformSymbolCensus( aucSource );
    Mireo_HuffDepthCounts aiCounts = MakeHuffTreeFromHuffItems( axItems );
    LimitCodeLengths( aiCounts );

    HuffmanPackage xHeader;
    // Both copies leave out entry 0: no leaf lies at the root, and the first item is the end
    // symbol, which GetCodes adds by itself.
    std::copy( aiCounts.begin() + 1, aiCounts.end(), xHeader.CodeCounts );
    std::transform( axItems.begin() + 1, axItems.end(), xHeader.Symbols,
                    []( const Mireo_HuffItem& xItem ) { return static_cast<uint8_t>( xItem.m_iSymbol ); } );
    return xHeader;
}

// Gives the number of bytes written.
size_t Encode( std::span<const uint8_t> aucSource, const HuffmanPackage& xHeader, uint8_t* pucStream )
{
    auto axCodes = xHeader.GetCodes();
    // Sorted by symbol, the array can be indexed with the symbol itself.
    std::ranges::sort( axCodes, {}, &HuffmanPackage::Code::m_usSymbol );

    size_t uWritten = 0;
    uint64_t uWaitingBits = 0;
    int iWaiting = 0;

    const auto fnWriteWord = [&] {
        const uint32_t uWord = static_cast<uint32_t>( uWaitingBits );
        std::memcpy( pucStream + uWritten, &uWord, sizeof( uWord ) );
        uWritten += sizeof( uWord );
        uWaitingBits >>= WORD_BITS;
        iWaiting -= WORD_BITS;
    };
    const auto fnPut = [&]( int iSymbol ) {
        // Fewer than 32 bits are waiting here and a code adds at most 11, so the 64 bits can't
        // overflow.
        uWaitingBits |= uint64_t{ axCodes[iSymbol].m_usBits } << iWaiting;
        iWaiting += axCodes[iSymbol].m_ucLength;
        if ( iWaiting >= WORD_BITS )
            fnWriteWord();
    };

    for ( const uint8_t ucByte : aucSource )
        fnPut( ucByte );
    fnPut( HuffmanPackage::END_SYMBOL );
    // The last word goes out whole, its unused upper bits zero, so the size stays the multiple of
    // four that HasPossibleSizes demands.
    if ( iWaiting > 0 )
        fnWriteWord();
    return uWritten;
}

// Canonical codes are counted with their first bit on top, but the stream is filled from bit 0:
// 110 becomes 011.
uint16_t ReverseBits( unsigned int uBits, int iCount )
{
    unsigned int uReversed = 0;
    for ( int i = 0; i < iCount; ++i )
        uReversed = uReversed << 1 | ( uBits >> i & 1 );
    return static_cast<uint16_t>( uReversed );
}

// Exactly 257 codes fill the array in GetCodes without running past it, and shares that fit the
// code space keep the codes distinct and within 11 bits. The sums are 64 bits wide because a count
// from a file may be anything an int32_t holds, times up to 1024.
bool HasPossibleCode( const HuffmanPackage& xHeader )
{
    int64_t iCodes = 0;
    int64_t iUsed = 0;
    for ( int iLength = 1; iLength <= MAX_LENGTH; ++iLength )
    {
        const int64_t iCount = xHeader.CodeCounts[iLength - 1];
        if ( iCount < 0 )
            return false;
        iCodes += iCount;
        iUsed += iCount * GetShare( iLength );
    }
    return iCodes == NUM_SYMBOLS && iUsed <= HuffmanPackage::CODE_SPACE;
}

bool HasPossibleSizes( const HuffmanPackage& xHeader, size_t uBytesAfterHeader )
{
    const int64_t iStreamSize = xHeader.CompressedDataSize;
    const int64_t iMostDecoded = iStreamSize * 8; // no code is shorter than a bit
    // The size must be known to be positive before it is cast to unsigned. A stream of 4 bytes can
    // give 32 bytes at most.
    return iStreamSize > 0 && iStreamSize % sizeof( uint32_t ) == 0 && static_cast<size_t>( iStreamSize ) <= uBytesAfterHeader &&
           xHeader.UncompressedDataSize > 0 && xHeader.UncompressedDataSize <= iMostDecoded;
}
}

bool HuffmanPackage::HasSignature( std::span<const uint8_t> aucPackage )
{
    return Mireo_BeginsWithSignature( aucPackage, SIGNATURE );
}

std::optional<HuffmanPackage> HuffmanPackage::Read( std::span<const uint8_t> aucPackage )
{
    if ( !MIREO_VERIFY( aucPackage.size() >= HEADER_SIZE && HasSignature( aucPackage ), "Not a Huffman package" ) )
        return std::nullopt;

    HuffmanPackage xHeader;
    // The 308 bytes behind the signature are 8 of sizes, 44 of code counts and 256 byte values.
    Mireo_RecordCursor xRecord = Mireo_RecordCursor::Reader( &aucPackage[SIGNATURE.size()], HEADER_SIZE - SIGNATURE.size() );
    xHeader.Fields( xRecord );
    if ( !MIREO_VERIFY( HasPossibleSizes( xHeader, aucPackage.size() - HEADER_SIZE ), "Huffman package has impossible sizes" ) ||
         !MIREO_VERIFY( HasPossibleCode( xHeader ), "Huffman package has impossible code counts" ) )
        return std::nullopt;
    return xHeader;
}

// Serves reading and writing alike, as the cursor decides the direction. The order of the calls is
// the stored layout.
void HuffmanPackage::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( CompressedDataSize );
    xRecord.Field( UncompressedDataSize );
    for ( int32_t& iCount : CodeCounts )
        xRecord.Field( iCount );
    for ( uint8_t& ucSymbol : Symbols )
        xRecord.Field( ucSymbol );
}

// Codes count upwards within a length and gain a zero bit on the way to the next. One code of 1
// bit and two of 2 bits would give 0, 10 and 11, so none is the beginning of another.
std::array<HuffmanPackage::Code, NUM_SYMBOLS> HuffmanPackage::GetCodes() const
{
    std::array<Code, NUM_SYMBOLS> axCodes = {};
    unsigned int uNextCode = 0;
    int iRank = 0;
    for ( int iLength = 1; iLength <= MAX_CODE_LENGTH; ++iLength, uNextCode <<= 1 )
    {
        for ( int i = 0; i < CodeCounts[iLength - 1]; ++i, ++iRank, ++uNextCode )
        {
            // Symbols runs from rarest to commonest, so rank 0 takes entry 255. Rank 256 has no
            // entry left and is the end code.
            const uint16_t usSymbol = iRank < END_SYMBOL ? Symbols[END_SYMBOL - 1 - iRank] : END_SYMBOL;
            axCodes[iRank] = { usSymbol, ReverseBits( uNextCode, iLength ), static_cast<uint8_t>( iLength ) };
        }
    }
    return axCodes;
}

size_t HuffmanGetWorstSize( size_t uSourceSize )
{
    // The 1 is for the end code. 100 bytes need at most 101 * 11 = 1111 bits, which is 35 words,
    // so the result is 316 + 140 = 456.
    const size_t uWords = ( ( uSourceSize + 1 ) * MAX_LENGTH + WORD_BITS - 1 ) / WORD_BITS;
    return HuffmanPackage::HEADER_SIZE + uWords * sizeof( uint32_t );
}

size_t HuffmanCompression( std::span<const uint8_t> aucSource, std::span<uint8_t> aucPackage )
{
    if ( !MIREO_VERIFY( !aucSource.empty() && aucSource.size() <= MAX_SOURCE_SIZE, "Invalid source in HuffmanCompression()" ) ||
         !MIREO_VERIFY( aucPackage.size() >= HuffmanGetWorstSize( aucSource.size() ), "Huffman package buffer is too small" ) )
        return 0;

    HuffmanPackage xHeader = ChooseCode( aucSource );
    xHeader.UncompressedDataSize = static_cast<int32_t>( aucSource.size() );
    // Encode needs the code counts and symbols that ChooseCode has set, and only its result tells
    // the stream's size, so the fields are written after it.
    xHeader.CompressedDataSize = static_cast<int32_t>( Encode( aucSource, xHeader, &aucPackage[HuffmanPackage::HEADER_SIZE] ) );

    uint8_t* pucFields = std::ranges::copy( HuffmanPackage::SIGNATURE, aucPackage.data() ).out;
    Mireo_RecordCursor xRecord =
        Mireo_RecordCursor::Writer( pucFields, HuffmanPackage::HEADER_SIZE - HuffmanPackage::SIGNATURE.size() );
    xHeader.Fields( xRecord );
    return HuffmanPackage::HEADER_SIZE + xHeader.CompressedDataSize;
}

std::vector<uint8_t> HuffmanCompression( std::span<const uint8_t> aucSource )
{
    std::vector<uint8_t> aucPackage( HuffmanGetWorstSize( aucSource.size() ) );
    // A failure gives 0 here and so an empty vector.
    aucPackage.resize( HuffmanCompression( aucSource, aucPackage ) );
    return aucPackage;
}

bool HuffmanDecompressToBuffer( std::span<const uint8_t> aucPackage, std::span<uint8_t> aucBuffer )
{
    Mireo_FileDecompress xDecoder;
    // The order matters: GetSize means something only after Start has read the header. A buffer
    // may be larger than needed, as Decode stops at the end of the data.
    return MIREO_VERIFY( aucPackage.data(), "NULL Huffman Package ptr" ) && xDecoder.Start( aucPackage ) &&
           MIREO_VERIFY( aucBuffer.size() >= xDecoder.GetSize(), "Invalid decompression buffer" ) &&
           xDecoder.Decode( aucBuffer ) == xDecoder.GetSize();
}

std::optional<std::vector<uint8_t>> HuffmanDecompress( std::span<const uint8_t> aucPackage )
{
    const std::optional<HuffmanPackage> xHeader = HuffmanPackage::Read( aucPackage );
    if ( !xHeader )
        return std::nullopt;
    std::vector<uint8_t> aucBytes( xHeader->UncompressedDataSize );
    if ( !HuffmanDecompressToBuffer( aucPackage, aucBytes ) )
        return std::nullopt;
    return aucBytes;
}
