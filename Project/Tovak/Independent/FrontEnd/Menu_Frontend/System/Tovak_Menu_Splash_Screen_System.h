#pragma once

// Pictures over the whole screen: the splash at start-up, the backgrounds of the pages, the previews of the missions, and the
// loading screen, which presents its own frames while no game frame runs. Pictures are named without their extension. One that
// can't be loaded is drawn without a texture. Main thread only.

#include "Core/Mireo_Types.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Id.h"

// The load group of what only the front end shows; it is dropped when a game starts.
inline constexpr int TOVAK_TEXTURE_GROUP_FRONT_END = 6;

class Tovak_Menu_Splash_Screen_System
{
public:
    // ---- The pictures of the menus ----

    static void PreloadFrontEndTextures(); // the tiles; nothing while a game runs
    static void PreloadTextures();         // backgrounds and previews

    static int GetLevelPreviewTexture( int eMission );
    static int GetSecretPreviewTexture();
    static int GetPhotographTexture(); // lies over a character's model

    static const char* GetBackgroundName( Tovak_Menu_Id eMenu );
    // A negative fade is opaque, but half transparent over a game.
    static void DrawBackground( Tovak_Menu_Id eMenu, float fFade, bool bNoPicture );

    // ---- The splash (_Splash.cpp) ----

    static void PrepareSplash();
    static bool UpdateSplash(); // one step, which draws its own frame; false once it is over
    static void StopSplash();   // ends it early

    // ---- The loading screen (_Loading.cpp). The device runs without multisampling until it is released. ----

    static constexpr float KEEP_PROGRESS = -1.0f;

    static const char* GetLoadingScreenName( int eMission );
    static void StartLoadingScreen( const Mireo_UnicodeChar* wszText ); // the current mission's; without a text, only its picture
    static void RenderLoadingScreen();                                  // the plain picture
    static void SetLoadBarProgress( float fFraction );                  // 0 to 1; presents a frame

    // Chunk files that are read from now on move the bar on to this value, until Mireo_Chunk_Loaders::ClearLoadingBar.
    static void AttachLoadingBar( float fEndValue );

    static void ReleaseLoadingScreen(); // harmless when none is up

private:
    static int LoadPicture( const char* szName, int iLoadGroup ); // gives its texture
    static void ShowLoadingScreen( const char* szPicture, const Mireo_UnicodeChar* wszText );
};
