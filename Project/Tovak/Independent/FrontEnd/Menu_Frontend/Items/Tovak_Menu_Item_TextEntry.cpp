/*
 * Shows text while it is being typed, with a caret placed to match. A gadget edits the text, may
 * pass it through FilterText, and then calls PlaceCaret, which stores the index and asks the
 * entry's FindCaret for a point on the screen. In a single line, drawing and caret take their
 * shift from the same GetScroll, so they stay together; in several lines FindCaret scrolls the box
 * itself. Measuring depends on the current font, which is why a FontScope is opened before widths
 * are taken.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_TextEntry.h"

#include "Core/Mireo_Timers.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Tiles.h"
#include "Menus/Mireo_Menu.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TiledTextureManagement.h"

#include <algorithm>

namespace
{
constexpr float CARET_BLINK_SECONDS = 1.0f;
constexpr float CARET_OVERLAP_PIXELS = 2.0f; // it stands in the gap behind the character before it

constexpr float ENTRY_LEAST_CLIP_SIZE = 0.01f;
constexpr float ENTRY_USABLE_SHARE = 0.9f; // of the box; the rest shows what lies beyond the caret
constexpr float ENTRY_LINE_SPACING = 1.15f;
constexpr Mireo_Vector_2 ENTRY_BOX_MARGIN = { 0.008f, 0.004f };
constexpr uint32_t ENTRY_BOX_COLOUR = 0xFF161614;

// No text at all counts as an empty one.
int GetEntryLength( const Mireo_UnicodeChar* wszText )
{
    return wszText ? static_cast<int>( std::char_traits<Mireo_UnicodeChar>::length( wszText ) ) : 0;
}
}

Tovak_Menu_Item_Caret::Tovak_Menu_Item_Caret()
{
    m_bSelectable = false;
    m_bHidden = true;
}

void Tovak_Menu_Item_Caret::Update()
{
    // While the tile can't be found, the sprite keeps the texture it had.
    if ( const Mireo_TextureTile* pxTile = Tovak_Menu_Tiles::Find( TOVAK_MENU_TILE_TEXT_CURSOR ) )
    {
        SetTextures( pxTile->m_iTextureID, pxTile->m_iTextureID );
        SetTextureCoordinates( Tovak_Menu_Tiles::GetCoordinates( *pxTile ) );
    }
    // The remainder carries over, so the rhythm holds across uneven frames: a phase of 0.9 and a
    // step of 0.3 give 0.2, and the caret shows again.
    m_fBlinkPhase = std::fmod( m_fBlinkPhase + Mireo_Timers::GetFrameTime() / CARET_BLINK_SECONDS, 1.0f );
}

void Tovak_Menu_Item_Caret::Render()
{
    if ( m_fBlinkPhase < 0.5f )
        Mireo_Menu_Item_Sprite::Render();
}

// ---- Any entry ----

template <class Entry> Entry* Tovak_Menu_Entry::AddWithCaret( Mireo_Menu& xMenu )
{
    auto* pxCaret = xMenu.Add<Tovak_Menu_Item_Caret>(); // first, to lie in front
    auto* pxEntry = xMenu.Add<Entry>();
    pxEntry->m_pxCaret = pxCaret;
    return pxEntry;
}

void Tovak_Menu_Entry::PlaceCaret( int iCaret, float fWidth, float fHeight, bool bShow )
{
    // Stored before anything else, because FindCaret and the scroll of a single line are worked
    // out from it, even for an entry that has no caret item.
    m_iCaret = std::max( iCaret, 0 );
    if ( !m_pxCaret )
        return;

    // FindCaret gives the middle of the line, but the sprite is placed by its top left corner:
    // hence half the height up, and the overlap, turned from pixels into a share of the screen's
    // width, to the left.
    const Mireo_Vector_2 xToCorner = { CARET_OVERLAP_PIXELS / Mireo_Menu_Screen::GetSize().x, fHeight / 2 };
    m_pxCaret->SetRectangle( FindCaret() - xToCorner, { fWidth, fHeight } );
    m_pxCaret->m_bHidden = !bShow;
}

void Tovak_Menu_Entry::FilterText( Mireo_UnicodeChar* wszText, int& iCaret ) const
{
    if ( !m_pfnFilter || !wszText )
        return;

    // Works in place: iKept can't overtake pwcNext, so no character is overwritten before it is
    // read. The filter gets the index that the character would have in the kept text. With digits
    // refused, "a1b2" and caret 3 become "ab" and caret 2: the 1 stood before the caret and moves
    // it back, the 2 stood behind it and does not.
    int iKept = 0;
    for ( const Mireo_UnicodeChar* pwcNext = wszText; *pwcNext; ++pwcNext )
    {
        if ( m_pfnFilter( *pwcNext, iKept ) )
            wszText[iKept++] = *pwcNext;
        else if ( iKept < iCaret )
            --iCaret;
    }
    wszText[iKept] = 0;
}

// ---- One line ----

Tovak_Menu_Item_TextEntry* Tovak_Menu_Item_TextEntry::Create( Mireo_Menu& xMenu )
{
    return AddWithCaret<Tovak_Menu_Item_TextEntry>( xMenu );
}

void Tovak_Menu_Item_TextEntry::Render()
{
    if ( m_bShowBox && HasClipBox() )
    {
        // The same box is drawn twice, first one pixel larger on each side as the frame, then as
        // the filling over it. Each is flushed, to keep frame, filling and text in that order. The
        // margin lies outside the extents, so the text is still cut to the extents alone.
        const auto fnDraw = [this]( const Mireo_Vector_2& xMargin, uint32_t uColour ) {
            const Mireo_ScreenRectangle& xBox = *m_xExplicitExtents;
            Mireo_Menu_Screen::DrawRectangle(
                { xBox.m_fLeft - xMargin.x, xBox.m_fTop - xMargin.y, xBox.m_fRight + xMargin.x, xBox.m_fBottom + xMargin.y },
                uColour );
            Mireo_PlatformRender::FlushScreenQuads();
        };
        const Mireo_Vector_2 xPixel = { 1.0f / Mireo_Menu_Screen::GetSize().x, 1.0f / Mireo_Menu_Screen::GetSize().y };
        const bool bTyping = m_bHighlighted || ( m_pxGadget && m_pxGadget->IsSelected() );
        fnDraw( ENTRY_BOX_MARGIN + xPixel, bTyping ? TOVAK_MENU_COLOUR_WHITE : TOVAK_MENU_COLOUR_NORMAL );
        fnDraw( ENTRY_BOX_MARGIN, ENTRY_BOX_COLOUR );
    }
    Mireo_Menu_Item_Text::Render();
}

float Tovak_Menu_Item_TextEntry::GetScroll() const
{
    if ( !HasClipBox() || !( m_bHighlighted || ( m_pxGadget && m_pxGadget->IsSelected() ) ) )
        return 0.0f;

    // Returns how far the caret has to move to lie within the usable share. In a box from 0.2 to
    // 0.7, text aligned left may have its caret from 0.2 to 0.65, so a caret at 0.8 gives -0.15.
    // Aligned right, the range is 0.25 to 0.7.
    const FontScope xFont( *this );
    const Mireo_ScreenRectangle& xBox = *m_xExplicitExtents;
    const float fUsable = ENTRY_USABLE_SHARE * xBox.GetWidth();
    if ( Mireo_Menu_Screen::GetTextWidth( GetShownText(), GetTextSize() ) <= fUsable )
        return 0.0f;

    // The caret may go right up to the edge that the text is aligned on.
    const float fLeftmost = xBox.m_fLeft + GetAlignment().x * ( xBox.GetWidth() - fUsable );
    const float fCaretX = GetUnscrolledCaretX();
    return std::clamp( fCaretX, fLeftmost, fLeftmost + fUsable ) - fCaretX;
}

void Tovak_Menu_Item_TextEntry::DrawText( const Mireo_Vector_2& xOffset, uint32_t uColour ) const
{
    if ( !HasClipBox() )
    {
        Mireo_Menu_Item_Text::DrawText( xOffset, uColour );
        return;
    }
    Mireo_Font_System::DrawTextInRectangle( GetShownText(), &*m_xExplicitExtents, xOffset.x + GetScroll(), xOffset.y,
                                            ENTRY_LINE_SPACING, GetFontScale(), uColour,
                                            GetTextFormat() | MIREO_TEXTFORMAT_RECTANGLE );
}

Mireo_Vector_2 Tovak_Menu_Item_TextEntry::FindCaret()
{
    const FontScope xFont( *this );
    // The anchor is the box's top, middle or bottom by alignment; the caret's middle is half a
    // line below it, on it, or half a line above it.
    const float fShareAbove = GetAlignment().y;
    const float fAnchorY =
        HasClipBox() ? std::lerp( m_xExplicitExtents->m_fTop, m_xExplicitExtents->m_fBottom, fShareAbove ) : m_xPosition.y;
    return { GetUnscrolledCaretX() + GetScroll(),
             fAnchorY + ( 0.5f - fShareAbove ) * Mireo_Menu_Screen::GetLineHeight( GetTextSize() ) };
}

bool Tovak_Menu_Item_TextEntry::HasClipBox() const
{
    return m_xExplicitExtents && m_xExplicitExtents->GetWidth() > ENTRY_LEAST_CLIP_SIZE &&
           m_xExplicitExtents->GetHeight() > ENTRY_LEAST_CLIP_SIZE;
}

// The item's font must be in effect.
float Tovak_Menu_Item_TextEntry::GetUnscrolledCaretX() const
{
    // Start of the text plus the width before the caret. Centred in a box from 0.2 to 0.6, a text
    // 0.2 wide starts at 0.4 - 0.1 = 0.3; with 0.05 of it before the caret, the result is 0.35.
    // Measured on the shown text, so a password's caret fits its asterisks.
    const float fShareBefore = GetAlignment().x;
    const float fAnchorX =
        HasClipBox() ? std::lerp( m_xExplicitExtents->m_fLeft, m_xExplicitExtents->m_fRight, fShareBefore ) : m_xPosition.x;
    return fAnchorX - fShareBefore * Mireo_Menu_Screen::GetTextWidth( GetShownText(), GetTextSize() ) +
           Mireo_Menu_Screen::GetTextWidth( GetShownText(), GetTextSize(), m_iCaret );
}

// ---- A password ----

Tovak_Menu_Item_PasswordEntry* Tovak_Menu_Item_PasswordEntry::Create( Mireo_Menu& xMenu )
{
    return AddWithCaret<Tovak_Menu_Item_PasswordEntry>( xMenu );
}

const Mireo_UnicodeChar* Tovak_Menu_Item_PasswordEntry::GetShownText() const
{
    static constexpr int MOST_ASTERISKS = 255;
    static constexpr auto s_awcAsterisks = [] {
        std::array<Mireo_UnicodeChar, MOST_ASTERISKS + 1> awcText{};
        std::fill_n( awcText.begin(), MOST_ASTERISKS, u'*' );
        return awcText;
    }();
    // Points into the tail of one shared row of asterisks: three characters start at index 252 and
    // run to the terminator, which the array's zero initialisation left at 255. Longer texts show
    // 255.
    return &s_awcAsterisks[MOST_ASTERISKS - std::min( GetEntryLength( GetText() ), MOST_ASTERISKS )];
}

// ---- Several lines ----

Tovak_Menu_Item_MultiLineEntry* Tovak_Menu_Item_MultiLineEntry::Create( Mireo_Menu& xMenu )
{
    return AddWithCaret<Tovak_Menu_Item_MultiLineEntry>( xMenu );
}

Mireo_Vector_2 Tovak_Menu_Item_MultiLineEntry::FindCaret()
{
    const FontScope xFont( *this );
    const float fScreenWidth = Mireo_Menu_Screen::GetSize().x;
    const Mireo_UnicodeChar* wszLine = GetText() ? GetText() : u"";
    // Limited to the terminator, so that an index left over from a longer text can't point beyond
    // this one.
    const Mireo_UnicodeChar* pwcCaret = wszLine + std::min( m_iCaret, GetEntryLength( wszLine ) );

    float fLinesAbove = 0.0f;
    float fLinePixels = 0.0f;
    for ( ;; ++fLinesAbove )
    {
        // Walks to the line that holds the caret; fLinePixels is then that line's width, needed
        // for its alignment below. The break without progress keeps the loop from running for ever
        // in a box too narrow for a character.
        const Mireo_UnicodeChar* wszNext =
            Mireo_Font_System::FindLineBreakWithFontScale( wszLine, GetWidth() * fScreenWidth, GetFontScale(), &fLinePixels );
        if ( !wszNext || wszNext == wszLine || !*wszNext || wszNext > pwcCaret )
            break;
        wszLine = wszNext;
    }

    const float fLineStep = GetLineStep();
    const float fLineHeight = Mireo_Menu_Screen::GetLineHeight( GetTextSize() );
    if ( fLineStep > 0.0f )
    {
        // The scroll changes just as far as brings the caret's line into view. With room for 3
        // steps below the first line and 7 lines above the caret, it is held between 4 and 7. The
        // max keeps the lower bound from passing the upper one, which std::clamp demands, in a box
        // lower than a line.
        const float fLinesToLastInView = std::max( GetHeight() - fLineHeight, 0.0f ) / fLineStep;
        SetScroll( std::clamp( GetScroll(), fLinesAbove - fLinesToLastInView, fLinesAbove ) );
    }

    const Mireo_Vector_2 xAlignment = GetAlignment();
    // Text higher than the box starts at its top whatever the alignment, and an empty text counts
    // as one line, so its caret has a place.
    const float fTextTop = xAlignment.y * std::max( GetHeight() - std::max( GetTextHeight(), fLineHeight ), 0.0f );
    const float fLineLeft = xAlignment.x * ( GetWidth() - fLinePixels / fScreenWidth );
    const float fBeforeCaret = Mireo_Menu_Screen::GetTextWidth( wszLine, GetTextSize(), static_cast<int>( pwcCaret - wszLine ) );
    return m_xPosition +
           Mireo_Vector_2{ fLineLeft + fBeforeCaret, fTextTop + ( fLinesAbove - GetScroll() ) * fLineStep + fLineHeight / 2 };
}
