/*
 * Keeps a focus and a view as row indices that move independently: scrolling leaves the focus
 * alone, while stepping and paging bring the view along. Searches for a row go through Find, which
 * skips hidden or unselectable ones, and a new view is worked out by LayOut from one of its ends.
 * Update lays the view out again from its first row, so it follows rows that were added, hidden or
 * shown since.
 */
#include "Menus/Mireo_Menu_ScrollList.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Menus/Mireo_Menu_System.h"

#include <algorithm>

namespace
{
constexpr float SCROLL_LIST_SLACK = 0.0001f; // of the screen's height, for rounding
}

void Mireo_Menu_ScrollList::Clear()
{
    Mireo_Menu_List::Clear();
    m_iFocus = m_iFirstVisible = m_iLastVisible = NO_ROW;
    m_iLinesInView = 0;
}

void Mireo_Menu_ScrollList::Update()
{
    if ( GetNumberOfItems() == 0 )
        return;
    // Wraps, so a focus on the last row can go to the top; it becomes NO_ROW when no row is
    // selectable.
    if ( m_iFocus != NO_ROW && !IsRowSelectable( m_iFocus ) )
        m_iFocus = GetNextSelectable( m_iFocus, true );
    SetFirstVisible( std::max( m_iFirstVisible, 0 ) );
}

void Mireo_Menu_ScrollList::Render()
{
    // For a list that is drawn before its first Update.
    if ( m_iFirstVisible == NO_ROW && GetNumberOfItems() > 0 )
        SetFirstVisible( 0 );
    if ( m_iFirstVisible != NO_ROW )
        DrawRows( m_iFirstVisible, m_iLastVisible, false );
}

void Mireo_Menu_ScrollList::Activate()
{
    if ( !m_bEnabled )
        return;
    if ( Mireo_Menu_System::IsPointerMode() && m_iLinesInView > 0 )
    {
        const int iRow = FindRowUnderPointer( m_iFirstVisible, m_iLastVisible );
        // A click beside the rows must not activate the row that has the focus.
        if ( iRow == NO_ROW )
            return;
        m_iFocus = iRow;
    }
    if ( Mireo_Menu_ListRow* pxRow = GetFocusedItem() )
        pxRow->Activate();
}

int Mireo_Menu_ScrollList::SetFocus( int iIndex, bool bEnsureVisible )
{
    if ( iIndex == NO_ROW || GetNumberOfItems() == 0 )
        return m_iFocus = NO_ROW;

    m_iFocus = IsRowSelectable( iIndex ) ? iIndex : GetNextSelectable( iIndex, true );
    if ( bEnsureVisible && m_iFocus != NO_ROW )
        EnsureVisible( m_iFocus );
    return m_iFocus;
}

int Mireo_Menu_ScrollList::SetFirstVisible( int iIndex )
{
    if ( GetNumberOfItems() == 0 || !MIREO_VERIFY( GetItem( iIndex ), "Invalid item." ) )
        return m_iFirstVisible;

    // The result can differ from the index asked for, and the view stays as it was if all rows are
    // hidden.
    const int iShown = FindShownNear( iIndex );
    if ( iShown != NO_ROW )
        LayOut( iShown, 1 );
    return m_iFirstVisible;
}

bool Mireo_Menu_ScrollList::EnsureVisible( int iIndex )
{
    if ( IsRowHidden( iIndex ) )
        return false;
    if ( m_iFirstVisible == NO_ROW )
        SetFirstVisible( 0 );
    // A row above the view becomes its first, one below it its last, so the view moves no further
    // than it must.
    if ( !IsRowInView( iIndex ) )
        LayOut( iIndex, iIndex < m_iFirstVisible ? 1 : -1 );
    return true;
}

Mireo_Menu_ScrollList::Thumb Mireo_Menu_ScrollList::GetThumb() const
{
    float fShown = 0.0f, fBefore = 0.0f, fInView = 0.0f;
    // Hidden rows count nowhere: with 10 shown rows, 2 before the view and 5 in it, the thumb is
    // at 0.2 with size 0.5.
    for ( int i = GetNextShown( NO_ROW, false ); i != NO_ROW; i = GetNextShown( i, false ) )
    {
        ++fShown;
        fBefore += i < m_iFirstVisible ? 1.0f : 0.0f;
        fInView += IsRowInView( i ) ? 1.0f : 0.0f;
    }
    return fShown > 0.0f ? Thumb{ fBefore / fShown, fInView / fShown } : Thumb{};
}

bool Mireo_Menu_ScrollList::IsRowHidden( int iIndex ) const
{
    // The order matters: an empty list is hidden without a report, and the row is read only once
    // it is known to exist.
    return GetNumberOfItems() == 0 || !MIREO_VERIFY( GetItem( iIndex ), "Invalid item." ) || GetItem( iIndex )->IsHidden();
}

bool Mireo_Menu_ScrollList::IsRowSelectable( int iIndex ) const
{
    return !IsRowHidden( iIndex ) && GetItem( iIndex )->IsSelectable();
}

uint32_t Mireo_Menu_ScrollList::GetRowColour( int iIndex ) const
{
    if ( iIndex != m_iFocus )
        return GetIdleRowColour( iIndex );
    if ( !m_bHighlighted )
        return m_uCurrentOtherColour;
    const bool bPulses = m_xFlash.IsFlashing() && m_xFlash.IsSmooth();
    return m_xFlash.GetColour( bPulses ? m_uSelectableColour : m_uCurrentColour, m_uCurrentOtherColour,
                               Mireo_Timers::GetTotalGameTime() );
}

int Mireo_Menu_ScrollList::StepFocus( int iDirection, bool bPlaySound )
{
    // Taken before a missing focus is set to the first row, so that gaining a focus is heard too.
    const int iEarlier = m_iFocus;
    if ( m_iFocus == NO_ROW && SetFocus( 0, true ) == NO_ROW )
        return NO_ROW;

    // With just one selectable row the search comes back to it, which scrolls it into view without
    // a sound.
    const int iRow = Find( SELECTABLE, m_iFocus, iDirection, true );
    if ( iRow != NO_ROW )
        SetFocus( iRow, true );
    if ( bPlaySound && m_iFocus != iEarlier )
        Mireo_Menu_System::PlayMoveSound();
    return m_iFocus;
}

int Mireo_Menu_ScrollList::Scroll( int iDirection, bool bPlaySound )
{
    // Without a view its end is NO_ROW, and the search would start from an end of the list
    // instead.
    const int iRow = m_iFirstVisible == NO_ROW ? NO_ROW : Find( SHOWN, GetViewEnd( iDirection ), iDirection, false );
    if ( iRow != NO_ROW )
    {
        // The found row becomes the end of the view that it was beyond: where 2 to 6 were in view,
        // 7 comes in and 3 to 7 are.
        LayOut( iRow, -iDirection );
        if ( bPlaySound )
            Mireo_Menu_System::PlayMoveSound();
    }
    return m_iFirstVisible;
}

int Mireo_Menu_ScrollList::TurnPage( int iDirection )
{
    const int iRow = Find( SELECTABLE, GetViewEnd( iDirection ), iDirection, false );
    if ( iRow == NO_ROW )
        return NO_ROW;
    // Paging down puts the found row first, paging up puts it last; being in view already, it
    // needs no EnsureVisible.
    LayOut( iRow, iDirection );
    return SetFocus( iRow, false );
}

// Makes the row one end of the view, and adds rows in the direction until one sticks out of the box.
void Mireo_Menu_ScrollList::LayOut( int iFrom, int iDirection )
{
    int iTo = iFrom;
    m_iLinesInView = GetLineCount( iFrom );
    // In a box of four lines, one-line rows from row 2 down give rows 2 to 6: four lines still
    // fit, so a fifth is added and ends the loop. The slack keeps rounding from deciding such an
    // exact fit.
    while ( static_cast<float>( m_iLinesInView ) * GetLineSpacing() <= GetHeight() + SCROLL_LIST_SLACK &&
            GetItem( iTo + iDirection ) )
    {
        iTo += iDirection;
        m_iLinesInView += GetLineCount( iTo );
    }
    m_iFirstVisible = std::min( iFrom, iTo );
    m_iLastVisible = std::max( iFrom, iTo );
}

int Mireo_Menu_ScrollList::Find( Wanted eWanted, int iFrom, int iDirection, bool bWrap ) const
{
    const int iRows = GetNumberOfItems();
    // NO_ROW must be -1 for the way down, where the first step then lands on row 0; the way up
    // starts one past the last row.
    int iRow = iFrom == NO_ROW && iDirection < 0 ? iRows : iFrom;
    // As many steps as rows, so a wrapped search tries its starting row last: from 3 of 5 rows it
    // goes 4, 0, 1, 2, 3. It ends even if nothing matches.
    for ( int iSteps = 0; iSteps < iRows; ++iSteps )
    {
        iRow += iDirection;
        if ( !GetItem( iRow ) )
        {
            if ( !bWrap )
                break;
            iRow = iDirection > 0 ? 0 : iRows - 1;
        }
        if ( eWanted == SHOWN ? !IsRowHidden( iRow ) : IsRowSelectable( iRow ) )
            return iRow;
    }
    return NO_ROW;
}

// The row itself, else the next that is shown, else the one before.
int Mireo_Menu_ScrollList::FindShownNear( int iIndex ) const
{
    if ( !IsRowHidden( iIndex ) )
        return iIndex;
    const int iNext = GetNextShown( iIndex, false );
    return iNext != NO_ROW ? iNext : GetPreviousShown( iIndex, false );
}
