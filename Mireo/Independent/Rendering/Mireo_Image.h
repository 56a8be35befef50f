#pragma once

// A picture read from the bytes of a file, with the smaller levels that the file brings. The kind of file is told by its
// contents:
//
//   DDS   DXT1, DXT3, DXT5; 8 to 32 bits with channel masks, also grey or alpha alone; no cubes or volumes
//   BMP   1, 4 and 8 bits with a palette; 16, 24 and 32 bits; not run-length coded
//   TGA   8 bits grey; 16, 24 and 32 bits; plain or run-length coded
//
// Any bytes are safe to hand in: every size is checked against the bytes that are there before memory is taken for it.

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

class Mireo_Image
{
public:
    static constexpr int MAX_SIZE = 8192; // texels across

    enum class Packing
    {
        None,
        DXT1,
        DXT3,
        DXT5,
    };

    struct Level
    {
        int m_iWidth = 0;
        int m_iHeight = 0;
        std::vector<uint32_t> m_auTexels; // 0xAARRGGBB, top row first; empty while packed
        std::vector<uint8_t> m_aucBlocks; // while packed
    };

    static std::optional<Mireo_Image> Decode( std::span<const uint8_t> aucFile ); // nothing for a damaged or unknown file

    // From the largest level on, each half the size of the one before.
    Mireo_Image( Packing ePacking, std::vector<Level> axLevels ) : m_ePacking( ePacking ), m_axLevels( std::move( axLevels ) ) {}

    void DropLevelsAbove( int iSize ); // that are larger across, but never the last one
    void Unpack();
    void CompleteLevels(); // down to 1 x 1, each the mean of the one before; unpacks the picture if any is missing

    Packing GetPacking() const { return m_ePacking; }
    int GetWidth() const { return m_axLevels.front().m_iWidth; }
    int GetHeight() const { return m_axLevels.front().m_iHeight; }
    int GetLevelCount() const { return static_cast<int>( m_axLevels.size() ); }
    const Level& GetLevel( int iLevel ) const { return m_axLevels[iLevel]; }

    static int CountAllLevels( int iWidth, int iHeight );
    static size_t CountPackedBytes( Packing ePacking, int iWidth, int iHeight );

private:
    Packing m_ePacking;
    std::vector<Level> m_axLevels;
};
