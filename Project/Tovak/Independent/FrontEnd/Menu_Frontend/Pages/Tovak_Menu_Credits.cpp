/*
 * Puts the credits together from a run of localised texts and scrolls them through a text box
 * without end. RefreshItems builds the text and starts from the top; Update moves the position by
 * the current speed and wraps it at either end. A push from the keys sets the speed and a hold
 * time, and once that is spent Update goes back to the normal speed.
 */
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_Credits.h"

#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Timers.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Menus/Mireo_Menu_Item_TextBox.h"
#include "Menus/Mireo_Menu_System.h"

#include <algorithm>

namespace
{
constexpr int CREDITS_FIRST_TEXT = 1545, CREDITS_LAST_TEXT = 1653;

// These get an empty line before them.
constexpr int s_aiCreditsHeadings[] = {
    1545, 1546, 1548, 1550, 1552, 1554, 1556, 1558, 1560, 1562, 1567, 1572, 1582, 1590, 1601,
    1604, 1609, 1611, 1613, 1615, 1617, 1626, 1627, 1629, 1632, 1635, 1637, 1649, 1652, 1653
};

// As many as the box has, and a little more, so that they come in from below and leave it empty.
constexpr size_t CREDITS_LINES_BEFORE = 10, CREDITS_LINES_AFTER = 12;

constexpr float CREDITS_SPEED = 2.0f; // lines a second
constexpr float CREDITS_PUSHED_SPEED = 6.0f;
constexpr float CREDITS_PUSH_SECONDS = 1.0f;

constexpr float CREDITS_TEXT_SIZE = 1.495f;
constexpr Mireo_Vector_2 CREDITS_POSITION = { 0.2f, 0.25f }, CREDITS_SIZE = { 0.6f, 0.5f };
constexpr Mireo_Vector_2 CREDITS_PANEL_POSITION = { 0.15f, 0.2f }, CREDITS_PANEL_SIZE = { 0.7f, 0.6f };

std::u16string Credits_BuildText()
{
    // The empty lines at the start and at the end make the jump from one end to the other
    // invisible.
    std::u16string xText( CREDITS_LINES_BEFORE, u'\n' );
    for ( int iText = CREDITS_FIRST_TEXT; iText <= CREDITS_LAST_TEXT; ++iText )
    {
        const Mireo_UnicodeChar* const wszLine = Mireo_LocalisedText::GetText( iText );
        // A number without a text is skipped, together with the empty line it would get as a
        // heading.
        if ( !wszLine )
            continue;
        // The search needs s_aiCreditsHeadings in ascending order; a number out of place might not
        // be found and would lose its empty line.
        if ( std::ranges::binary_search( s_aiCreditsHeadings, iText ) )
            xText += u'\n';
        xText.append( wszLine ) += u'\n';
    }
    return xText.append( CREDITS_LINES_AFTER, u'\n' );
}
}

void Tovak_Menu_Credits::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    m_pxText = Tovak_Menu_System::AddMessage( *this, nullptr, CREDITS_POSITION, CREDITS_SIZE );
    m_pxText->SetTextSize( CREDITS_TEXT_SIZE );
    SetFocusedGadget( AddButton( TOVAK_MENU_BACK_BUTTON ) );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( CREDITS_PANEL_POSITION, CREDITS_PANEL_SIZE );
}

void Tovak_Menu_Credits::RefreshItems()
{
    // Kept in a member, because the box is given a pointer into it.
    m_xText = Credits_BuildText();
    m_pxText->SetText( m_xText.c_str() );
    // The speed needs no reset: with no hold time left, the next Update sets it.
    m_fPosition = m_fHoldTime = 0.0f;
}

void Tovak_Menu_Credits::Update()
{
    Tovak_Menu::Update();
    m_fHoldTime -= Mireo_Timers::GetFrameTime();
    if ( m_fHoldTime <= 0.0f )
        m_fSpeed = CREDITS_SPEED;

    // Wraps by adding or taking off the whole length, which keeps the fraction of a line. With an
    // end of 120, 120.03 becomes 0.03, and -0.1, after a push upwards, becomes 119.9.
    const float fEnd = m_pxText->GetMaxScroll();
    m_fPosition += m_fSpeed * Mireo_Timers::GetFrameTime();
    if ( m_fPosition < 0.0f )
        m_fPosition += fEnd;
    else if ( m_fPosition > fEnd )
        m_fPosition -= fEnd;
    m_pxText->SetScroll( m_fPosition );
}

void Tovak_Menu_Credits::HandleInput( uint32_t uAction )
{
    if ( uAction == MIREO_MENU_INPUT_UP )
        Push( -CREDITS_PUSHED_SPEED );
    else if ( uAction == MIREO_MENU_INPUT_DOWN )
        Push( CREDITS_PUSHED_SPEED );
    else
        Tovak_Menu::HandleInput( uAction );
}

// A key pressed again starts the second anew, and the opposite key turns the direction at once.
void Tovak_Menu_Credits::Push( float fLinesPerSecond )
{
    m_fSpeed = fLinesPerSecond;
    m_fHoldTime = CREDITS_PUSH_SECONDS;
}
