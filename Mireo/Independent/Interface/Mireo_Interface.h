#pragma once

// The tool interface, for looking at values and tuning them while the program runs: overlays and a menu bar, laid out in text
// cells. The game never starts it, and it allocates as it pleases. Whoever does calls Update after the input's and Render last
// in a frame, draws the cursor, and leaves mouse and keys alone while IsActive. Main thread only.

#include "Core/Mireo_Maths.h"

class Mireo_Interface
{
public:
    static constexpr float MENUBAR_ROWS = 2.0f;

    static void Initialise(); // loads its pictures in the current load group
    static void Shutdown();

    static void Update();
    static bool IsActive();
    static void Render();

    // For its parts.
    static Mireo_Vector_2 GetScreenSize();
    static bool IsEitherButtonPressed();
    static void DrawFog( Mireo_Vector_2 xPlace, Mireo_Vector_2 xSize, uint32_t uAlpha ); // the alpha is in the top byte
};
