#pragma once

class Mireo_Cutscene;

// The level's cutscenes, and those that play.
class Mireo_Cutscene_System
{
public:
    static void Initialise();
    static void Shutdown();
    static void Reset();

    static Mireo_Cutscene* GetCutscene( int iIndex ); // in the order of loading; another index is reported and gives null

    static inline bool s_bCameraCutsceneActive = false; // one that plays holds the camera
};
