/*
 * Draws a scroll bar and turns a click on it into a jump. The base class works in shares of the
 * bar's height: Activate hands a share to JumpTo, and Render asks GetThumb where the thumb lies.
 * The derived bars translate these into the lines of a text box, the selection of a list box or
 * the focus of a scroll list. They hold no scroll position themselves but ask their target through
 * a reference, so the thumb follows changes made elsewhere, and the target has to outlive its bar.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_ScrollBar.h"

#include "Core/Mireo_Assert.h"
#include "Menus/Mireo_Menu_Item_TextBox.h"
#include "Menus/Mireo_Menu_ListBox.h"
#include "Menus/Mireo_Menu_ScrollList.h"
#include "Menus/Mireo_Menu_System.h"

#include <algorithm>

namespace
{
constexpr uint32_t SCROLL_TROUGH_COLOUR = 0xFF000000;
constexpr uint32_t SCROLL_THUMB_COLOUR = 0xFF888888;
constexpr float SCROLL_THUMB_INSET = 0.0015f;
constexpr float SCROLL_TEXT_THUMB_HEIGHT = 0.06f;

// The share is cut down to a whole row. Of 10 rows, 0.25 gives row 2; 1.0 would give 10, one past
// the end, and is lowered to 9. With no rows the result is -1.
int GetRowAtShare( const Mireo_Menu_List& xList, float fShare )
{
    return std::min( static_cast<int>( fShare * static_cast<float>( xList.GetNumberOfItems() ) ), xList.GetNumberOfItems() - 1 );
}
}

void Tovak_Menu_Item_ScrollBar::Render()
{
    const Mireo_ScreenRectangle xBar = GetExtents();
    Mireo_Menu_Screen::DrawRectangle( xBar, SCROLL_TROUGH_COLOUR );
    // Without a thumb the empty trough is all that shows. The thumb's offset counts from the top
    // of the bar, so the bar's own top is added to it here.
    if ( const std::optional<Thumb> xThumb = GetThumb() )
    {
        const float fTop = xBar.m_fTop + xThumb->m_fOffset;
        Mireo_Menu_Screen::DrawRectangle(
            { xBar.m_fLeft + SCROLL_THUMB_INSET, fTop, xBar.m_fRight - SCROLL_THUMB_INSET, fTop + xThumb->m_fHeight },
            SCROLL_THUMB_COLOUR );
    }
}

void Tovak_Menu_Item_ScrollBar::Activate()
{
    // A press without a pointer has no place on the bar to jump to, and a bar without height would
    // make the division below meaningless.
    if ( !Mireo_Menu_System::IsPointerMode() || GetHeight() <= 0.0f )
        return;

    const Mireo_Vector_2 xPointer = Mireo_Menu_System::GetPointerPosition();
    MIREO_ASSERT( Mireo_Menu_Screen::Contains( GetExtents(), xPointer ), "Mouse pointer outside scrollbar?" );
    // A bar at y 0.2 with a height of 0.5, clicked at y 0.45, jumps to the share 0.5.
    JumpTo( std::clamp( ( xPointer.y - m_xPosition.y ) / GetHeight(), 0.0f, 1.0f ) );
}

Tovak_Menu_Item_ScrollBar::Thumb Tovak_Menu_Item_ScrollBar::GetListThumb( float fShareBefore, float fShareInView ) const
{
    return { GetHeight() * fShareBefore + SCROLL_THUMB_INSET, GetHeight() * ( fShareInView - 2 * SCROLL_THUMB_INSET ) };
}

// ---- Beside a text box ----

void Tovak_Menu_Item_TextScrollBar::ScrollToTop()
{
    m_xTextArea.SetScroll( 0.0f );
}

bool Tovak_Menu_Item_TextScrollBar::HasSomethingToScroll() const
{
    return m_xTextArea.GetMaxScroll() > 0.0f;
}

bool Tovak_Menu_Item_TextScrollBar::Scroll( float fLines )
{
    const float fEarlier = m_xTextArea.GetScroll();
    m_xTextArea.SetScroll( fEarlier + fLines );
    // The text box may limit what it is given, so the scroll is read back: at either end it is
    // unchanged, and the step counts as having done nothing.
    return m_xTextArea.GetScroll() != fEarlier;
}

void Tovak_Menu_Item_TextScrollBar::JumpTo( float fShare )
{
    m_xTextArea.SetScroll( fShare * m_xTextArea.GetMaxScroll() );
}

std::optional<Tovak_Menu_Item_ScrollBar::Thumb> Tovak_Menu_Item_TextScrollBar::GetThumb() const
{
    // The thumb has a fixed height here, so it travels over the rest of the bar. On a bar 0.5
    // high, scroll 5 of 10 gives 0.44 * 5 / 10 = 0.22, and at the greatest scroll the thumb ends
    // flush with the bar. The early return also keeps zero out of the division.
    const float fMaxScroll = m_xTextArea.GetMaxScroll();
    if ( fMaxScroll <= 1.0f )
        return std::nullopt;
    return Thumb{ ( GetHeight() - SCROLL_TEXT_THUMB_HEIGHT ) * m_xTextArea.GetScroll() / fMaxScroll, SCROLL_TEXT_THUMB_HEIGHT };
}

// ---- Beside a list box ----

bool Tovak_Menu_Item_ListBoxScrollBar::StepForward()
{
    const int iEarlier = m_xListBox.GetSelectedIndex();
    m_xListBox.SelectNext();
    return m_xListBox.GetSelectedIndex() != iEarlier;
}

bool Tovak_Menu_Item_ListBoxScrollBar::StepBack()
{
    const int iEarlier = m_xListBox.GetSelectedIndex();
    m_xListBox.SelectPrevious();
    return m_xListBox.GetSelectedIndex() != iEarlier;
}

void Tovak_Menu_Item_ListBoxScrollBar::ScrollToTop()
{
    m_xListBox.SetSelectedIndex( m_xListBox.GetSelectedIndex() );
}

bool Tovak_Menu_Item_ListBoxScrollBar::HasSomethingToScroll() const
{
    return m_xListBox.HasMoreRowsThanView();
}

void Tovak_Menu_Item_ListBoxScrollBar::JumpTo( float fShare )
{
    if ( m_xListBox.GetNumberOfItems() == 0 )
        return;
    // Selected first, since the centring works on the selection.
    m_xListBox.SetSelectedIndex( GetRowAtShare( m_xListBox, fShare ) );
    m_xListBox.CentreSelection();
}

std::optional<Tovak_Menu_Item_ScrollBar::Thumb> Tovak_Menu_Item_ListBoxScrollBar::GetThumb() const
{
    // With 40 rows, 10 of them above the view and 8 in it, the shares are 0.25 and 0.2. An empty
    // list returns before it would divide by zero.
    const float fRows = static_cast<float>( m_xListBox.GetNumberOfItems() );
    if ( fRows == 0.0f )
        return std::nullopt;
    return GetListThumb( static_cast<float>( m_xListBox.GetStartingItem() ) / fRows,
                         static_cast<float>( m_xListBox.GetNumberOfItemsInView() ) / fRows );
}

// ---- Beside a scroll list ----

bool Tovak_Menu_Item_ScrollListScrollBar::StepForward()
{
    // Taken before the move, as FocusNext changes the focus and returns the index to compare with.
    const int iEarlier = m_xList.GetFocusIndex();
    return m_xList.FocusNext() != iEarlier;
}

bool Tovak_Menu_Item_ScrollListScrollBar::StepBack()
{
    const int iEarlier = m_xList.GetFocusIndex();
    return m_xList.FocusPrevious() != iEarlier;
}

void Tovak_Menu_Item_ScrollListScrollBar::ScrollToTop()
{
    m_xList.SetFirstVisible( 0 );
}

bool Tovak_Menu_Item_ScrollListScrollBar::HasSomethingToScroll() const
{
    return m_xList.GetThumb().m_fSize < 1.0f;
}

void Tovak_Menu_Item_ScrollListScrollBar::JumpTo( float fShare )
{
    m_xList.SetFocus( GetRowAtShare( m_xList, fShare ), true );
}

std::optional<Tovak_Menu_Item_ScrollBar::Thumb> Tovak_Menu_Item_ScrollListScrollBar::GetThumb() const
{
    if ( m_xList.GetNumberOfItems() == 0 )
        return std::nullopt;
    // The list already gives its thumb as shares of the whole, so there is no dividing by rows as
    // for a list box.
    const Mireo_Menu_ScrollList::Thumb xShares = m_xList.GetThumb();
    return GetListThumb( xShares.m_fPosition, xShares.m_fSize );
}
