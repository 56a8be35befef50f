#pragma once

// The one font of menus and HUD.

class Content_Output;

void Content_WriteFont( Content_Output& xOutput );

bool Content_IsInFont( char16_t cLetter );
