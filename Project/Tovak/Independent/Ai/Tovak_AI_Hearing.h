#pragma once

// An actor's ears: they turn the audible sounds of Tovak_Sound into stimuli. Only a few may react in one frame; the others hear
// the same sound a frame later.

class Tovak_AI_Hearing
{
public:
    static void ResetCounters(); // every frame
    static void Reset();         // when a level starts, starts again or is loaded; the corpse marks of the waypoints go too
    static void End();
};
