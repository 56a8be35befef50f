#pragma once

// The level's cutscenes, and those that play.
class Mireo_Cutscene_System
{
public:
    static void Initialise();
    static void Shutdown();
    static void Reset();

    static inline bool s_bCameraCutsceneActive = false; // one that plays holds the camera
};
