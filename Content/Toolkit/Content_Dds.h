#pragma once

// Pictures as .dds files.

#include <cstdint>
#include <vector>

class Content_Image;

enum Content_TextureFormat
{
    CONTENT_TEXTURE_ARGB, // 4 bytes a texel, exact: lettering, icons, ramps
    CONTENT_TEXTURE_DXT1, // half a byte, opaque
    CONTENT_TEXTURE_DXT5, // one byte, with alpha
};

enum Content_Mips
{
    CONTENT_MIPS_ALL,
    CONTENT_MIPS_NONE,     // for what is never drawn much smaller than it is
    CONTENT_MIPS_OF_CARDS, // the smallest are a little darker: a card that is seen edge-on would be a bright thread in spruces
    CONTENT_MIPS_OF_GRAIN, // each smaller one is fainter: on a slope that is seen along, the grain would be long streaks
};

std::vector<uint8_t> Content_EncodeDds( const Content_Image& xImage, Content_TextureFormat eFormat,
                                        Content_Mips eMips = CONTENT_MIPS_ALL );
