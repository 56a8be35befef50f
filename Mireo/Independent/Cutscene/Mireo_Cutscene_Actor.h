#pragma once

// One moving participant of a cutscene, which owns it: the camera, its target, a character or a shape.

class Mireo_Cutscene_Actor
{
public:
    bool m_bAttached = false; // it doesn't draw itself: that is left to whoever holds it. Every start clears this.
};
