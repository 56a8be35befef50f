#pragma once

class Content_Output;

// What goes on behind the menus: a guarded bridge at night.
void Content_WriteFrontEndScene( Content_Output& xOutput );
