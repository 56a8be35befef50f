#pragma once

// The 3-D scene behind the front end: the environment "frontend" and its first cutscene. A game without one shows pictures only.
// Its entities, and the local network that they talk through, outlast Stop: the engine's reset and the next game replace them.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Id.h"

class Mireo_Cutscene;

class Tovak_Menu_Scene
{
public:
    static void SetUpCamera();

    // Request when the front end is entered; the splash, or else the menus' first frame, loads it; the next frame starts it.
    static void Request();
    static void Load(); // nothing unless it is requested
    static void Start();
    static void Stop();

    static void UpdateAndRender();             // inside a frame's drawing
    static void ShowPlayerModel( bool bShow ); // on the current page; any other shows it

    static bool IsWaitingToLoad() { return s_eStage == STAGE_REQUESTED; }
    static bool IsWaitingToStart() { return s_eStage == STAGE_LOADED; }
    static bool IsRunning() { return s_eStage == STAGE_RUNNING; }

private:
    static void UpdateCutscene();

    enum Stage
    {
        STAGE_NONE,
        STAGE_REQUESTED,
        STAGE_LOADED,
        STAGE_RUNNING
    };
    static inline Stage s_eStage = STAGE_NONE;
    static inline Mireo_Cutscene* s_pxCutscene = nullptr; // never null while it runs
    static inline Tovak_Menu_Id s_ePageWithoutPlayer = TOVAK_MENU_NONE;
};
