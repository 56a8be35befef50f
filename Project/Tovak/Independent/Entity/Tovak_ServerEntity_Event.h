#pragma once

// The base of a level's scripted events.

class Tovak_ServerEntity_Event
{
public:
    static void UpdateAll(); // those that ask for it
};
