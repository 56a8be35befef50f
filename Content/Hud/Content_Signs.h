#pragma once

// Weapons, items and people as flat signs: paper-white, with a second colour and dark lines, and a dark rim that keeps them
// readable on any ground.

#include "Hud/Tovak_HUD_Sheets.h"
#include "Menus/Content_Palette.h"
#include "Toolkit/Content_Image.h"

struct Content_Sign
{
    // As large as fits into the region, in its middle.
    void Paint( Content_Image& xSheet, const Tovak_HUD_Rect& xRegion ) const;

    Mireo_Vector_2 m_xSize; // its shapes lie between the origin and this
    Content_Shape m_xBody;
    Content_Shape m_xAccent = {};
    Content_Shape m_xLines = {};
    Content_Colour m_xAccentColour = CONTENT_BRASS;
};

Content_Sign Content_GetItemSign( Tovak_Item_Type eType ); // a crate for what has no sign of its own; guns point to the right
Content_Sign Content_GetPostureSign( int iPosture );
Content_Sign Content_GetWallHugSign();
Content_Sign Content_GetHeadSign();
Content_Sign Content_GetGrassSign( int iLevel ); // from 0, none, to 3, up to the brow of the head sign's man

void Content_PaintWithRim( Content_Image& xImage, const Content_Shape& xShape, const Content_Colour& xColour, float fRim );
