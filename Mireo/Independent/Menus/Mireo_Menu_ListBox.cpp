#include "Menus/Mireo_Menu_ListBox.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Menus/Mireo_Menu_System.h"

#include <algorithm>

void Mireo_Menu_ListBox::Clear()
{
    Mireo_Menu_List::Clear();
    m_iStartingItem = 0;
    m_iSelectedItem = NO_ROW;
}

void Mireo_Menu_ListBox::Update()
{
    if ( !HasSelectableRow() )
    {
        m_iSelectedItem = NO_ROW;
        return;
    }
    if ( m_iSelectedItem == NO_ROW )
        m_iSelectedItem = 0;
    if ( !GetSelectedItem()->IsSelectable() )
        Step( m_iSelectedItem + 1 < GetNumberOfItems() ? 1 : -1, true );
}

void Mireo_Menu_ListBox::Render()
{
    DrawRows( m_iStartingItem, GetLastItemInView(), false );
}

void Mireo_Menu_ListBox::Activate()
{
    if ( !m_bEnabled )
        return;
    if ( Mireo_Menu_System::IsPointerMode() )
    {
        const int iRow = FindRowUnderPointer( m_iStartingItem, GetLastItemInView() );
        if ( iRow == NO_ROW )
            return;
        m_iSelectedItem = iRow;
    }
    if ( Mireo_Menu_ListRow* pxRow = GetSelectedItem() )
        ActivateRow( *pxRow );
}

void Mireo_Menu_ListBox::SetSelectedIndex( int iIndex, bool bRecomputeView )
{
    if ( !GetItem( iIndex ) )
        return;
    m_iSelectedItem = iIndex;
    if ( bRecomputeView )
    {
        m_iStartingItem = std::clamp( iIndex - CountRowsFitting( 0 ) + 1, 0, iIndex );
        ScrollToSelection();
    }
}

void Mireo_Menu_ListBox::CentreSelection()
{
    const int iInView = GetNumberOfItemsInView();
    if ( !MIREO_VERIFY( m_iSelectedItem >= m_iStartingItem && m_iSelectedItem <= m_iStartingItem + iInView,
                        "Item not in view?" ) )
        return;
    m_iStartingItem = std::clamp( m_iSelectedItem - iInView / 2, 0, GetNumberOfItems() - iInView );
    ScrollToSelection();
}

void Mireo_Menu_ListBox::ScrollTo( int iFirstInView )
{
    if ( !GetSelectedItem() )
        return;
    m_iStartingItem = std::clamp( iFirstInView, 0, std::max( GetNumberOfItems() - CountRowsFitting( 0 ), 0 ) );
    ScrollToSelection();
}

bool Mireo_Menu_ListBox::HasMoreRowsThanView() const
{
    const int iLastInView = GetLastItemInView();
    for ( int i = 0; i < GetNumberOfItems(); ++i )
    {
        if ( ( i < m_iStartingItem || i > iLastInView ) && !GetItem( i )->IsHidden() )
            return true;
    }
    return false;
}

uint32_t Mireo_Menu_ListBox::GetRowColour( int iIndex ) const
{
    if ( !m_bHighlighted && !m_bAlwaysShowSelection )
        return m_uUnselectableColour;
    if ( iIndex != m_iSelectedItem )
        return GetIdleRowColour( iIndex );
    if ( m_xFlash.IsFlashing() )
        return m_xFlash.GetColour( m_uCurrentColour, m_uCurrentOtherColour, Mireo_Timers::GetTotalGameTime() );
    return m_bHighlighted ? m_uCurrentOtherColour : m_uCurrentColour;
}

// The view follows every step, so a heading above the first selectable row comes back into it.
void Mireo_Menu_ListBox::Step( int iDirection, bool bPlaySound )
{
    if ( !GetItem( m_iSelectedItem + iDirection ) || !HasSelectableRow() )
        return;

    const int iEarlier = m_iSelectedItem;
    do
    {
        if ( !GetItem( m_iSelectedItem + iDirection ) )
            iDirection = -iDirection;
        m_iSelectedItem += iDirection;
        ScrollToSelection();
    } while ( !GetSelectedItem()->IsSelectable() );

    if ( bPlaySound && m_iSelectedItem != iEarlier )
        Mireo_Menu_System::PlayMoveSound();
}

// By as few rows as bring all of the selected row's lines into the box.
void Mireo_Menu_ListBox::ScrollToSelection()
{
    m_iStartingItem = std::min( m_iStartingItem, m_iSelectedItem );
    int iLines = 0;
    for ( int i = m_iStartingItem; i <= m_iSelectedItem; ++i )
        iLines += GetLineCount( i );
    while ( m_iStartingItem < m_iSelectedItem && static_cast<float>( iLines ) * GetLineSpacing() >= GetHeight() )
        iLines -= GetLineCount( m_iStartingItem++ );
}

// A row is in view when its first line is.
int Mireo_Menu_ListBox::CountRowsFitting( int iFirst ) const
{
    if ( GetWidth() <= 0.0f )
        return 0;

    const float fLineSpacing = GetLineSpacing();
    int iLines = 0;
    int iRow = iFirst;
    while ( iRow < GetNumberOfItems() && static_cast<float>( iLines + 1 ) * fLineSpacing < GetHeight() )
        iLines += GetLineCount( iRow++ );
    return iRow - iFirst;
}

bool Mireo_Menu_ListBox::HasSelectableRow() const
{
    for ( int i = 0; i < GetNumberOfItems(); ++i )
    {
        if ( GetItem( i )->IsSelectable() )
            return true;
    }
    return false;
}
