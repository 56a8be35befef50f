#pragma once

// Somebody at the keys and the mouse of one engine menu, at a hundred frames a second. Needs no window.

#include "Core/Mireo_Maths.h"
#include "Support/Test_Clock.h"

class Mireo_Menu;

class Test_MenuPlayer
{
public:
    explicit Test_MenuPlayer( Mireo_Menu& xMenu ); // it is current from the first frame on
    ~Test_MenuPlayer();

    static void RunFrames( int iFrames = 1 );
    static void WaitForMenu();                         // until a new one takes every key, whatever can be lost on it
    static void Tap( int iKey );                       // a frame with the key down, and one with it up
    static void Point( const Mireo_Vector_2& xPlace ); // fractions of the screen; takes a frame
    static void Click( const Mireo_Vector_2& xPlace );

private:
    Test_Clock m_xClock;
};
