#pragma once

// Decodes a Huffman package (Mireo_Huffman.h) piece by piece, each call going on where the last one stopped.

#include "FileAccess/Mireo_Huffman.h"

class Mireo_FileDecompress
{
public:
    // The package's bytes must outlive the decoder. False, with a report, for a header that can't be true.
    bool Start( std::span<const uint8_t> aucPackage );

    // Gives the number of bytes decoded: fewer than asked for at the end of the data and, with a report, of a damaged stream.
    size_t Decode( std::span<uint8_t> aucDestination );

    size_t GetSize() const { return m_uSize; }         // of all that the package decodes to
    size_t GetPosition() const { return m_uPosition; } // how much of that has been decoded

private:
    struct Entry
    {
        uint8_t m_ucLength; // 0: the end code, or no code at all
        uint8_t m_ucByte;
    };

    size_t DecodeInGroups( std::span<uint8_t> aucDestination );
    size_t DecodeSingly( std::span<uint8_t> aucDestination );

    std::array<Entry, HuffmanPackage::CODE_SPACE> m_axTable = {}; // by the next 11 bits of the stream
    std::span<const uint8_t> m_aucStream;
    size_t m_uBitsRead = 0;
    size_t m_uSize = 0;
    size_t m_uPosition = 0;
};
