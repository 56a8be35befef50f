#pragma once

// What men have built at the pass. All of it is old, of stone, and lies under snow.

#include "Levels/Content_Site.h"

inline constexpr float CONTENT_TOLL_PLATFORM = 9; // metres above the tower's foot; stairs lead up outside
inline constexpr float CONTENT_PASS_TOWER_TOP = 30 + CONTENT_TOLL_PLATFORM;
inline constexpr float CONTENT_TOLL_TIP = 17;                               // of the mast on its roof
inline constexpr Mireo_Vector_3 CONTENT_SIGNAL_MAST = { 1.2f, 6.5f, 1.2f }; // its top, from the post's middle

void Content_AddSnowGallery( const Content_Site& xSite ); // a roof over the road against avalanches, open to the back
void Content_AddViaduct( const Content_Site& xSite );     // from the left to the right, about its deck's middle
void Content_AddTollTower( const Content_Site& xSite );
void Content_AddSignalPost( const Content_Site& xSite );
