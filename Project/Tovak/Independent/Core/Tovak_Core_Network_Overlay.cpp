// The figures in the corner of a game's picture.

#include "Core/Tovak_Core_Network.h"

#include "Core/Mireo_Timers.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "Game/Tovak_Game_Mode.h"
#include "Menus/Mireo_Menu_Screen.h"
#include "Network/Mireo_Network.h"
#include "Rendering/Mireo_Font_System.h"
#include "Rendering/Mireo_PlatformRender.h"

namespace
{
// The right edge is shared by all lines, which grow to the left from it; the height is that of the
// first line only.
constexpr Mireo_Vector_2 OVERLAY_TOP_RIGHT = { 0.965f, 0.625f };                // fractions of the screen
// Added to the edges of the text, so negative left and top values widen the box. They are divided
// by the screen's size first: -2 pixels on a screen 640 wide are -0.003125.
constexpr Mireo_ScreenRectangle OVERLAY_MARGINS = { -2.0f, -1.0f, 2.0f, 2.0f }; // pixels
constexpr uint32_t OVERLAY_BACKGROUND = 0x80000000;

// Moves fY on to the next line.
template <class... Args> void DrawStatsLine( float& fY, const Mireo_UnicodeChar* wszFormat, Args... axValues )
{
    Mireo_UnicodeChar wszLine[128];
    Mireo_String::Format( wszLine, wszFormat, axValues... );

    // Selected before the measuring, so that the box is sized for the font that prints the line.
    Mireo_Font_System::SelectFontByName( TOVAK_MENU_FONT );
    const Mireo_Vector_2 xScreen = Mireo_Menu_Screen::GetSize();
    const float fX = OVERLAY_TOP_RIGHT.x;
    Mireo_Menu_Screen::DrawRectangle(
        { fX - Mireo_Menu_Screen::GetTextWidth( wszLine, 1.0f ) + OVERLAY_MARGINS.m_fLeft / xScreen.x,
          fY + OVERLAY_MARGINS.m_fTop / xScreen.y, fX + OVERLAY_MARGINS.m_fRight / xScreen.x,
          fY + Mireo_Menu_Screen::GetLineHeight( 1.0f ) + OVERLAY_MARGINS.m_fBottom / xScreen.y },
        OVERLAY_BACKGROUND );
    // The box has to reach the screen before the text, or it could be drawn over it.
    Mireo_PlatformRender::FlushScreenQuads();
    Mireo_Font_System::PrintWide( fX, fY, Mireo_Menu_Screen::GetTextScale(), TOVAK_MENU_COLOUR_WHITE,
                                  MIREO_TEXTFORMAT_RELATIVEPOSITION | MIREO_TEXTFORMAT_RIGHT, wszLine );
    // Taken from where the printed text ended, so a figure that is switched off leaves no gap.
    fY = Mireo_Font_System::s_fTextEndY;
}
}

void Tovak_Core_Network::RenderNetworkStats()
{
    float fY = OVERLAY_TOP_RIGHT.y;
    if ( s_bShowFrameRate )
        DrawStatsLine( fY, u"FPS: %.1f", Mireo_Timers::GetAverageFrameRate() );
    // The frame rate above is shown in local games as well; the figures below need a connection.
    if ( !Tovak_Game_Mode::IsGameNetworked() )
        return;

    // The ping is in seconds: 0.045 is shown as 45 ms.
    if ( s_bShowLatency )
        DrawStatsLine( fY, u"Latency: %.0f ms", 1000.0f * Mireo_Network::GetServerPing() );
    if ( s_bShowBandwidth )
    {
        // Both pairs are read once, before either line is drawn, so that the figures in and out
        // belong to the same reading.
        const Mireo_Bandwidth xNow = Mireo_Network::GetBandwidth();
        const Mireo_Bandwidth xMost = Mireo_Network::GetMaxBandwidth();
        DrawStatsLine( fY, u"bytes/sec in: %d (max %d)", xNow.m_uReceived, xMost.m_uReceived );
        DrawStatsLine( fY, u"    out: %d (max %d)", xNow.m_uSent, xMost.m_uSent );
    }
}
