#pragma once

// The pointer that the mouse moves over menus and maps.

class Mireo_Cursor
{
public:
    static void MoveBy( float fCountsX, float fCountsY ); // by the input system, once per poll
};
