#pragma once

// The HUD's pictures, in the colours of the menus. Each thing is painted where Tovak_HUD_Sheets says that it lies.

class Content_Image;
class Content_Output;
struct Tovak_HUD_Rect;

void Content_WriteHudSheets( Content_Output& xOutput );
void Content_WriteOptics( Content_Output& xOutput ); // the scopes and the binoculars
void Content_WriteToolsFont( Content_Output& xOutput );

void Content_PaintHeartPanel( Content_Image& xImage, const Tovak_HUD_Rect& xTexels );
