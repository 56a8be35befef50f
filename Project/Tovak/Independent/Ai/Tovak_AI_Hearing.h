#pragma once

// An actor's ears: they turn the audible sounds of Tovak_Sound into stimuli. Only a few may react in one frame; the others hear
// the same sound a frame later. A sound that is masked when it is first met is heard by nobody, unless it is of the loudest
// class, one shot too many from the same place, or a shot right beside him.

#include "Ai/Tovak_AI_Clock.h"
#include "Ai/Tovak_AI_Tuning.h"
#include "Sound/Tovak_Sound.h"

class Tovak_AI_System;
class Tovak_ServerEntity_Actor;
struct Tovak_ImpactData;

class Tovak_AI_Hearing
{
public:
    static void ResetCounters(); // every frame
    static void Reset();         // when a level starts, starts again or is loaded; the marks on the waypoints go too
    static void End();

    explicit Tovak_AI_Hearing( Tovak_AI_System& xSystem ) : m_xSystem( xSystem ) {}

    void Update();

    // Whether a sound of that range, made at that place, reaches him. Walls between indoors and outdoors shorten it.
    static bool IsInEarshot( const Tovak_AI_System& xSystem, const Mireo_Vector_3& xPosition, float fRange,
                             float fThroughWallShare = Tovak_AI_Tuning::THROUGH_WALL_SHARE );

    // An enemy's bullet has struck something, or gone into the sky. Whomever it has come near knows where it came from, though he
    // may not have heard the shot.
    static void NoteBullet( const Tovak_ImpactData& xImpact );

private:
    void Hear( const Tovak_AudibleSound& xSound );
    void HearComradeFire( const Tovak_ServerEntity_Actor& xComrade );
    void MissShot( const Tovak_AudibleSound& xSound ); // a noise covers it

    Tovak_AI_System& m_xSystem;
    uint32_t m_uLastSoundMet = 0; // sounds are numbered as they come
};
