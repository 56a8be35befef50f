#pragma once

// Pictures over the whole screen: the splash, the backgrounds of the pages, and the loading screen.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Id.h"

class Tovak_Menu_Splash_Screen_System
{
public:
    static void PreloadFrontEndTextures();
    static void PreloadTextures();
    static void PrepareSplash();
    static bool UpdateSplash(); // one step, which draws its own frame; false once it is over
    static void StopSplash();   // when the menus are closed before that
    static void DrawBackground( Tovak_Menu_Id eMenu, float fFade, bool bNoPicture ); // a negative fade is opaque
};
