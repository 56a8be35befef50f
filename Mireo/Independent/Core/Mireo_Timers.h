#pragma once

// The clocks of the game, in seconds. Update measures a frame, once at its end; in between, every answer stays the same.
// Movement, animation, effects and AI go by the game frame time, menus by the frame time. Main thread only.

class Mireo_Timers
{
public:
    static void Initialise();
    static void Shutdown() {} // the counter needs no closing
    static void Reset();      // between levels; the frame counter and the milliseconds run on
    static void Update();

    static float GetFrameRate();        // at least 5, so that a stall is no leap in the game
    static float GetAverageFrameRate(); // of the last ten frames
    static float GetFrameTime();        // 1 / frame rate
    static float GetPreviousFrameTime();
    static float GetGameFrameTime(); // times the time scale
    static float GetTotalRealTime(); // the sum of frame times since Reset
    static float GetTotalGameTime();
    static int GetFrameCounter();
    static int GetMSecsSinceStart(); // stalls count in full

    // 0 pauses. It shows in the game frame time from the next Update on.
    static float GetTimeScale() { return s_fTimeScale; }
    static void SetTimeScale( float fTimeScale ) { s_fTimeScale = fTimeScale; }

    // Runs in real time, and follows the host's clock. The first sample, or a forced one, sets it; later ones only make it run
    // slower or faster for a while, never backwards.
    static float GetNetworkTime();
    static float GetNetworkOffset(); // how far it is still ahead of the host
    static bool IsNetworkTimeValid();
    static void SetNetworkTime( float fHostTime, bool bForce = false );
    static void ResetNetworkTime(); // the next sample sets it

private:
    static inline float s_fTimeScale = 1.0f;
};
