#pragma once

// Picture files round texel bytes that a test spells out. Nothing here checks that the header tells the truth.

#include "Support/Test_Bytes.h"

#include <array>

Test_Bytes Test_MakePackedDds( const char* szTag, uint32_t uWidth, uint32_t uHeight, uint32_t uLevels,
                               const Test_Bytes& aucBody );
Test_Bytes Test_MakePlainDds( uint32_t uFormatFlags, uint32_t uBits, std::array<uint32_t, 4> auMasks, uint32_t uWidth,
                              uint32_t uHeight, const Test_Bytes& aucBody );

// The words are the palette, or above 8 bits the channel masks.
Test_Bytes Test_MakeBmp( uint16_t usBits, int32_t iWidth, int32_t iHeight, const std::vector<uint32_t>& auWords,
                         const Test_Bytes& aucBody );
Test_Bytes Test_MakeTga( uint8_t ucKind, uint8_t ucBits, uint8_t ucLayout, uint16_t usWidth, uint16_t usHeight,
                         const Test_Bytes& aucBody );
