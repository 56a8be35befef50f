#pragma once

// The cross and the ranging ticks in a scope. They are made of rows and columns of pixels, so that they are sharp on any screen.

class Tovak_HUD_Reticle
{
public:
    static void Draw( int iRifle ); // queues untextured quads, in the current camera's viewport
};
