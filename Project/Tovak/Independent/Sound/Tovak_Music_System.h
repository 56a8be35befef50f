#pragma once

// Chooses the music of a mission by what happens in it.

class Tovak_Music_System
{
public:
    static void Initialise();
    static void Reset();
    static void Update();
};
