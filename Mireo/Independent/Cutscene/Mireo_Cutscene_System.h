#pragma once

// The level's cutscenes, and those that play. Files bring them; the level's controllers, and the menus, start them.

#include "Core/Mireo_Maths.h"

#include <memory>
#include <span>

class Mireo_Cutscene;

class Mireo_Cutscene_System
{
public:
    static constexpr int MAX_CUTSCENES = 200;
    static constexpr int MAX_CURRENT_CUTSCENES = 32;

    static void Initialise();
    static void Shutdown();
    static void Reset();

    // The game's own kind of cutscene, if it has one.
    static inline std::unique_ptr<Mireo_Cutscene> ( *s_pfnCreateCutscene )( const char* szName ) = nullptr;
    static std::unique_ptr<Mireo_Cutscene> CreateCutscene( const char* szName );

    // Null, and the cutscene is gone, when the table is full, which is reported, or has that name already.
    static Mireo_Cutscene* StoreCutscene( std::unique_ptr<Mireo_Cutscene> pxCutscene );

    static int FindIndex( const char* szName );        // ignoring case; MIREO_INVALID_HANDLE when there is none
    static Mireo_Cutscene* Find( const char* szName ); // null when there is none
    static Mireo_Cutscene* GetCutscene( int iIndex );  // in the order of loading; another index is reported and gives null
    static std::span<const std::unique_ptr<Mireo_Cutscene>> GetCutscenes();

    // The first that starts by itself with the level and holds the camera, and where its camera starts. Null when there is none.
    static Mireo_Cutscene* FindAutoStartCameraCutscene( Mireo_Vector_3* pxCameraStart = nullptr );
    static bool HasAutoStartCameraCutscene() { return FindAutoStartCameraCutscene() != nullptr; }

    // ---- For tools. Controllers find theirs by name.

    static bool RenameCutscene( const char* szOldName, const char* szNewName ); // false without the old name or with the new
    static void RemoveCutscene( const char* szName );                           // the last one takes over its index
    static void RequestCutsceneProfile( int iIndex ); // its controller starts it, measured; not while one holds the camera

    // ---- Those that play

    static std::span<Mireo_Cutscene* const> GetCurrentCutscenes();
    static void StopAllCutscenes();
    static void PauseSoundTracks( bool bPause ); // with the game
    static void ShowSubtitles();                 // while one holds the camera

    // For Mireo_Cutscene. False when too many play.
    static bool AddCurrentCutscene( Mireo_Cutscene& xCutscene );
    static void RemoveCurrentCutscene( Mireo_Cutscene& xCutscene );

    // One that plays has a soundtrack; one that plays holds the camera.
    static bool IsPlayingSoundTrack() { return s_bPlayingSoundTrack; }
    static inline bool s_bCameraCutsceneActive = false;

    // ---- The bars above and below the picture

    static void SetLetterboxAspect( float fWidth, float fHeight ) { s_fLetterboxAspect = fWidth / fHeight; }
    static float GetLetterboxBarFraction(); // of the screen's height, each
    static bool IsLetterboxActive();
    static void DrawLetterbox();

    static inline void ( *s_pfnDrawCameraEffects )() = nullptr; // the game's, in place of the bars

private:
    static void OnCurrentCutscenesChanged();

    static inline bool s_bPlayingSoundTrack = false;
    static inline float s_fLetterboxAspect = 2.35f;
};
