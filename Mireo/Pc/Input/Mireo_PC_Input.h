#pragma once

// Gathers what the window reports of keys and mouse between two polls, and reads the controller. A key that goes down and up
// again between two polls is seen down by one of them. Main thread only.

#include "Core/Mireo_Maths.h"

struct Mireo_InputFrame;

class Mireo_PC_Input
{
public:
    static void Initialise();
    static void Shutdown();
    static void Clear();

    // From the window.
    static void KeyDown( int iSlot );
    static void KeyUp( int iSlot );
    static void MoveMouse( int iCountsX, int iCountsY );
    static void PointAt( const Mireo_Vector_2& xPlace ); // in fractions of the screen: there the pointer of a free mouse goes
    static void TurnWheel( int iNotches );               // forward positive; however many, the next poll sees one press
    static void NoteTyping();                            // the window holds characters that no poll has taken

    // Fills an empty frame.
    static void Poll( Mireo_InputFrame& xFrame );
};
