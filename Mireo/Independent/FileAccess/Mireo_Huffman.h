#pragma once

// Packs bytes with a Huffman code, for resource files, profiles and saved games, and unpacks whole packages.
// Mireo_FileDecompress unpacks piece by piece.
//
//     0    "MireoCmp"
//     8    size of the stream, size of what it decodes to
//     16   how many codes there are of 1, 2 ... 11 bits; 257 in all
//     60   the 256 byte values, rarest first
//     316  the stream: 32-bit words, filled from bit 0 upwards
//
// Codes are canonical: the shortest goes to the last byte value of the list, and the one that is left over ends the stream.

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

class Mireo_RecordCursor;

// A package's header.
struct HuffmanPackage
{
    static constexpr std::string_view SIGNATURE = "MireoCmp";
    static constexpr size_t HEADER_SIZE = 316;
    static constexpr int MAX_CODE_LENGTH = 11;
    static constexpr int CODE_SPACE = 1 << MAX_CODE_LENGTH;
    static constexpr int END_SYMBOL = 256;
    static constexpr int NUM_SYMBOLS = 257;

    struct Code
    {
        uint16_t m_usSymbol;
        uint16_t m_usBits; // the first in bit 0
        uint8_t m_ucLength;
    };

    static bool HasSignature( std::span<const uint8_t> aucPackage ); // in any case

    // Reports and refuses a header that can't be true of these bytes, so the sizes of one that it gives are safe to allocate.
    // More bytes may follow the package.
    static std::optional<HuffmanPackage> Read( std::span<const uint8_t> aucPackage );

    void Fields( Mireo_RecordCursor& xRecord );     // all but the signature
    std::array<Code, NUM_SYMBOLS> GetCodes() const; // shortest first; the last is the end code

    int32_t CompressedDataSize = 0;
    int32_t UncompressedDataSize = 0;
    int32_t CodeCounts[MAX_CODE_LENGTH] = {};
    uint8_t Symbols[END_SYMBOL] = {};
};

// The source must hold at least one byte; if not, that is reported and nothing is made.
std::vector<uint8_t> HuffmanCompression( std::span<const uint8_t> aucSource );

// Into a buffer of at least HuffmanGetWorstSize bytes; gives the size of the package, 0 on failure.
size_t HuffmanCompression( std::span<const uint8_t> aucSource, std::span<uint8_t> aucPackage );
size_t HuffmanGetWorstSize( size_t uSourceSize );

// A broken package, or a buffer that is too small, is reported and gives false or nothing.
bool HuffmanDecompressToBuffer( std::span<const uint8_t> aucPackage, std::span<uint8_t> aucBuffer );
std::optional<std::vector<uint8_t>> HuffmanDecompress( std::span<const uint8_t> aucPackage );
