#pragma once

// The small signs that stand in texts and on maps, and the mouse pointers.

#include "Toolkit/Content_Image.h"

#include <span>

class Content_Output;

struct Content_Icon
{
    static constexpr int SIZE = 32; // texels

    const char* m_szTile;
    Content_Colour m_xColour;
    Content_Shape ( *m_pfnShape )(); // about the origin, within 13 texels of it

    Content_Image Paint() const;
};

std::span<const Content_Icon> Content_GetIcons();

void Content_WritePointers( Content_Output& xOutput );
