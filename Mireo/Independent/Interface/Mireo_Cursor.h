#pragma once

// The pointer that the mouse moves over menus and maps. There is one for the whole program. It never leaves the screen, and keeps
// its place on it when the screen changes size. Main thread only.

#include "Core/Mireo_Maths.h"

enum Mireo_CursorShape : int
{
    MireoCursor_Crosshair,
    MireoCursor_Arrow,
    MireoCursor_Count
};

class Mireo_Cursor
{
public:
    static void Initialise(); // centres it, and loads its pictures in the current load group

    // By the input system, once per poll.
    static void MoveBy( float fCountsX, float fCountsY );
    static void MoveTo( const Mireo_Vector_2& xPosition );

    static void SetShape( Mireo_CursorShape eShape );
    static void Draw(); // over all that is drawn so far

    static Mireo_Vector_2 GetPosition(); // fractions of the screen
    static void GetPixelPosition( int& iX, int& iY );

    // For the tool interface, in its text cells.
    static void LatchMove(); // the moves since the last call become the one that GetTextMove gives
    static Mireo_Vector_2 GetTextPosition();
    static Mireo_Vector_2 GetTextMove();
    static bool IsInTextRect( Mireo_Vector_2 xOrigin, float fWidth, float fHeight ); // its edges belong to it

    static constexpr float COUNTS_ACROSS_SCREEN = 512.0f; // of the mouse, in width as in height
};
