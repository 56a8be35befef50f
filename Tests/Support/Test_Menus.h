#pragma once

// All that the menu system needs, with the sample game's files and a window, at fifty frames a second. No set of menus is open
// at first; the menus are left, and the game's options reset, at the end.

#include "Core/Mireo_Keys.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Support/Test_Clock.h"
#include "Support/Test_Drawing.h"
#include "Support/Test_Render.h"

class Test_Menus : public Test_Render
{
protected:
    static constexpr int FRAMES_PER_SECOND = 50;

    Test_Menus();
    ~Test_Menus() override;

    static void RunFrames( int iFrames = 1 );                                 // without drawing
    static void Settle();                                                     // until the page takes input
    static void Tap( int iKey );                                              // and settles
    static void Press( const std::string& xText, int iKey = MireoKey_Enter ); // taps the key on the item with this text
    static void Type( std::string_view xText );                               // ASCII, a character a frame
    static std::vector<int> GetStack();                                       // the page of each layer, from the bottom

private:
    Test_DrawingSystems m_xSystems;
    Test_Clock m_xClock;
};
