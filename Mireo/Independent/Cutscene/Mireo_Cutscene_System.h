#pragma once

#include <span>

class Mireo_Cutscene;

// The level's cutscenes, and those that play.
class Mireo_Cutscene_System
{
public:
    static void Initialise();
    static void Shutdown();
    static void Reset();

    static Mireo_Cutscene* GetCutscene( int iIndex ); // in the order of loading; another index is reported and gives null
    static std::span<Mireo_Cutscene* const> GetCurrentCutscenes(); // those that play

    static bool IsPlayingSoundTrack();

    static void SetLetterboxAspect( float fWidth, float fHeight ) { s_fLetterboxAspect = fWidth / fHeight; }
    static inline float s_fLetterboxAspect = 2.35f;
    static inline void ( *s_pfnDrawCameraEffects )() = nullptr; // the game's, over the picture of one that holds the camera

    static inline bool s_bCameraCutsceneActive = false; // one that plays holds the camera
};
