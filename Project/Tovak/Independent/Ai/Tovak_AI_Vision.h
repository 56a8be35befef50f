#pragma once

// An actor's eyes. Rays are dear, so only a few actors may look in a frame: the game runs one of two passes in turn, the first
// for looking at players and the second for all else, and each pass picks those whose turn it is.

class Tovak_AI_System;

class Tovak_AI_Vision
{
public:
    static void UpdateFirstPass();
    static void UpdateSecondPass();
    static void ResetFirstPass();
    static void ResetSecondPass();

    explicit Tovak_AI_Vision( Tovak_AI_System& xSystem ) : m_xSystem( xSystem ) {}

    float m_fRange = 90.0f; // metres; a human's follows his view range, a vehicle sets its own

private:
    Tovak_AI_System& m_xSystem;
};
