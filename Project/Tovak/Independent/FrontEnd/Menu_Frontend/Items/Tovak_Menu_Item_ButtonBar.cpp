/*
 * Draws a panel, two end pieces and two tiled strips behind a text. The bar asks the text for its
 * place on each Update and again on each Render, so nobody has to report a change. Unless it is of
 * the fixed kind, its width comes from a record that bars can share and that only grows, so a
 * column settles on its widest text. A new width builds the strips' pattern afresh; otherwise the
 * old one is drawn again.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_ButtonBar.h"

#include "Core/Mireo_Assert.h"
#include "Menus/Mireo_Menu_Item_Text.h"

#include <algorithm>

namespace
{
constexpr Mireo_Vector_2 BAR_FIRST_SIZE = { 0.1f, 0.04f };
constexpr Mireo_Vector_2 BAR_END_SIZE = { 0.01171875f, 0.0667f };
constexpr float BAR_STRIP_HEIGHT = 0.0125f;
constexpr float BAR_BACKGROUND_MARGIN = 0.002f; // reaches under the strips and ends

constexpr Tovak_Menu_Edge::Piece s_axBarPieces[] = {
    { TOVAK_MENU_TILE_STRIP_1, 1 },
    { TOVAK_MENU_TILE_STRIP_2, 2 },
    { TOVAK_MENU_TILE_STRIP_4, 4 },
    { TOVAK_MENU_TILE_STRIP_6, 6 },
};
}

// The text is held by reference, so it has to outlive the bar.
Tovak_Menu_Item_ButtonBar::Tovak_Menu_Item_ButtonBar( Mireo_Menu_Item_Text& xText, Tovak_Menu_BarKind eKind )
    : m_xText( xText ), m_eKind( eKind )
{
    m_bSelectable = false;
    m_xPosition = xText.m_xPosition;
    SetSize( BAR_FIRST_SIZE.x, BAR_FIRST_SIZE.y );
    xText.SetExtentsItem( this );
}

void Tovak_Menu_Item_ButtonBar::SetSize( float fWidth, float fHeight )
{
    MIREO_ASSERT( fWidth >= 0.0f && fHeight >= 0.0f, "Height or width invalid" );
    // The assert lets 0 through; the bar then keeps its former size and pattern.
    if ( fWidth <= 0.0f || fHeight <= 0.0f )
        return;

    m_iUnits = GetUnits( fWidth );
    m_fHeight = fHeight;
    BuildEdges();
}

void Tovak_Menu_Item_ButtonBar::BuildEdges()
{
    m_xTop.Build( m_iUnits, s_axBarPieces );
    m_xBottom.Build( m_iUnits, s_axBarPieces );
}

void Tovak_Menu_Item_ButtonBar::Render()
{
    // Repeated here, since the text may have moved, or another bar raised the shared record, after
    // this bar's Update.
    FollowText();
    if ( m_xText.m_bHidden )
        return;

    const auto [fLeft, fTop, fRight, fBottom] = GetExtents();
    constexpr float MARGIN = BAR_BACKGROUND_MARGIN;
    Mireo_Menu_Screen::DrawRectangle( { fLeft - MARGIN, fTop - MARGIN, fRight + MARGIN, fBottom + MARGIN },
                                      TOVAK_MENU_COLOUR_PANEL );

    const float fEndTop = m_xPosition.y - BAR_END_SIZE.y / 2, fEndBottom = m_xPosition.y + BAR_END_SIZE.y / 2;
    Tovak_Menu_Tiles::DrawPiece( TOVAK_MENU_TILE_BAR_END, { fLeft - BAR_END_SIZE.x, fEndTop, fLeft, fEndBottom },
                                 TOVAK_MENU_TILE_AS_STORED );
    Tovak_Menu_Tiles::DrawPiece( TOVAK_MENU_TILE_BAR_END, { fRight, fEndTop, fRight + BAR_END_SIZE.x, fEndBottom },
                                 TOVAK_MENU_TILE_MIRRORED_LEFT_RIGHT );

    const bool bTop = m_xTop.Draw( { fLeft, fTop - BAR_STRIP_HEIGHT, fRight, fTop }, TOVAK_MENU_TILE_AS_STORED );
    const bool bBottom =
        m_xBottom.Draw( { fLeft, fBottom, fRight, fBottom + BAR_STRIP_HEIGHT }, TOVAK_MENU_TILE_MIRRORED_TOP_BOTTOM );
    MIREO_ASSERT( bTop && bBottom, "Frame width not filled" );
}

Mireo_ScreenRectangle Tovak_Menu_Item_ButtonBar::GetExtents() const
{
    const Mireo_Vector_2 xSize = { GetWidth(), m_fHeight };
    return Mireo_Menu_Screen::Box( GetCentre() - xSize / 2, xSize );
}

void Tovak_Menu_Item_ButtonBar::FollowText()
{
    // Texts 0.21 and 0.15 wide in one column are 12.6 and 9 units, so the record becomes 13 and
    // both bars take it. The comparison keeps the pattern from being rebuilt every frame.
    if ( m_eKind != TOVAK_MENU_BAR_FIXED )
    {
        *m_piRecordedUnits = std::max( *m_piRecordedUnits, GetUnits( m_xText.GetWidth() ) );
        if ( *m_piRecordedUnits != m_iUnits )
            SetSize( float( *m_piRecordedUnits ) * UNIT, m_fHeight );
    }
    // Last, because the centre depends on the width just set.
    m_xPosition = GetCentre();
}

// Aligned on the text's position as the text is, so that a column's edges are straight.
Mireo_Vector_2 Tovak_Menu_Item_ButtonBar::GetCentre() const
{
    // An alignment of 0 puts the centre half a bar's width right of the text's position, 0.5 right
    // on it, and 1 as far to the left. The height is the text's, so the bar is centred on the
    // text.
    const Mireo_Vector_2 xAlignment = m_xText.GetAlignment();
    return m_xText.m_xPosition +
           Mireo_Vector_2{ ( 0.5f - xAlignment.x ) * GetWidth(), ( 0.5f - xAlignment.y ) * m_xText.GetHeight() };
}
