/*
 * Draws the chat from the bottom of the window upwards, asking for the messages afresh on each
 * frame and keeping none itself.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_ChatWindow.h"

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Multiplayer/Mireo_LobbyChat.h"

namespace
{
constexpr int CHATWINDOW_FORMAT = MIREO_TEXTFORMAT_RELATIVEPOSITION | MIREO_TEXTFORMAT_WORDWRAP | MIREO_TEXTFORMAT_RECTANGLE;
constexpr float CHATWINDOW_LINE_SPACING = 1.0f;
}

Tovak_Menu_Item_ChatWindow::Tovak_Menu_Item_ChatWindow( const Mireo_ScreenRectangle& xWindow ) : m_xWindow( xWindow )
{
    Tovak_Menu_System::StyleText( *this, TOVAK_MENU_TEXT_SIZE_SMALL, CHATWINDOW_FORMAT );
    m_xPosition = { xWindow.m_fLeft, xWindow.m_fTop };
    m_bSelectable = false;
}

void Tovak_Menu_Item_ChatWindow::Render()
{
    const FontScope xFont( *this );
    // The top of the line drawn last, from the window's top. In a window 0.3 high, lines of 0.08
    // go to 0.22, 0.14, 0.06 and -0.02; the test comes before the step, so the fourth is still
    // drawn and ends the loop.
    float fY = GetHeight();
    for ( int iLine = 0; iLine < Mireo_LobbyChat::GetNumMessages() && fY >= 0.0f; ++iLine )
    {
        const Mireo_UnicodeChar* const wszLine = Mireo_LobbyChat::GetMessage( iLine );
        // Spacing, scale and format have to be those of DrawLine, or wrapped lines would overlap.
        fY -= Mireo_Font_System::GetTextHeightInRectangle( wszLine, &m_xWindow, CHATWINDOW_LINE_SPACING, GetFontScale(),
                                                           CHATWINDOW_FORMAT );
        // The shadow goes first, so that the text lies over it.
        DrawLine( wszLine, Mireo_Vector_2{ 0.0f, fY } + TOVAK_MENU_SHADOW_OFFSET, TOVAK_MENU_COLOUR_BLACK );
        DrawLine( wszLine, { 0.0f, fY }, GetColour() );
    }
}

void Tovak_Menu_Item_ChatWindow::DrawLine( const Mireo_UnicodeChar* wszLine, const Mireo_Vector_2& xOffset,
                                           uint32_t uColour ) const
{
    Mireo_Font_System::DrawTextInRectangle( wszLine, &m_xWindow, xOffset.x, xOffset.y, CHATWINDOW_LINE_SPACING, GetFontScale(),
                                            uColour, CHATWINDOW_FORMAT );
}
