#include "Menus/Mireo_Menu_List.h"

#include "Core/Mireo_Assert.h"
#include "Menus/Mireo_Menu_System.h"
#include "Rendering/Mireo_PlatformRender.h"

#include <algorithm>

void Mireo_Menu_List::SetColours( uint32_t uCurrent, uint32_t uSelectable, uint32_t uCurrentOther, uint32_t uUnselectable )
{
    m_uCurrentColour = uCurrent;
    m_uSelectableColour = uSelectable;
    m_uCurrentOtherColour = uCurrentOther;
    m_uUnselectableColour = uUnselectable;
}

void Mireo_Menu_List::AddItem( std::unique_ptr<Mireo_Menu_ListRow> pxRow, bool bAtFront )
{
    if ( MIREO_VERIFY( pxRow, "invalid item?" ) )
        m_apxRows.insert( bAtFront ? m_apxRows.begin() : m_apxRows.end(), std::move( pxRow ) );
}

// By insertion, which is safe with the rows' comparisons: not all of them are strict orderings. A row goes before its equals,
// but never before an equal first row, so that a heading stays on top.
void Mireo_Menu_List::Sort( int iKey, bool bDescending )
{
    const int iSign = bDescending ? -1 : 1;
    for ( auto xRow = m_apxRows.begin(); xRow != m_apxRows.end(); ++xRow )
    {
        if ( xRow == m_apxRows.begin() )
            continue;
        const auto fnCompare = [&]( const auto& pxOther ) { return iSign * ( *xRow )->Compare( *pxOther, iKey ); };
        const int iToFirst = fnCompare( m_apxRows.front() );
        auto xPlace = m_apxRows.begin() + ( iToFirst < 0 ? 0 : 1 );
        while ( iToFirst > 0 && xPlace != xRow && fnCompare( *xPlace ) > 0 )
            ++xPlace;
        std::rotate( xPlace, xRow, xRow + 1 );
    }
}

Mireo_Menu_ListRow* Mireo_Menu_List::GetItem( int iIndex ) const
{
    return iIndex >= 0 && iIndex < GetNumberOfItems() ? m_apxRows[iIndex].get() : nullptr;
}

int Mireo_Menu_List::GetLineCount( int iIndex ) const
{
    return m_apxRows[iIndex]->IsHidden() ? 0 : m_apxRows[iIndex]->GetLineCount( GetExtents() );
}

void Mireo_Menu_List::DrawRows( int iFirst, int iLast, bool bLayoutFlag )
{
    const float fLineSpacing = GetLineSpacing();
    Mireo_ScreenRectangle xBox = GetExtents();
    for ( int i = iFirst; i <= iLast; ++i )
    {
        if ( !m_apxRows[i]->IsHidden() )
            m_apxRows[i]->Draw( xBox, bLayoutFlag, GetRowColour( i ) );
        xBox.m_fTop = std::min( xBox.m_fTop + static_cast<float>( GetLineCount( i ) ) * fLineSpacing, xBox.m_fBottom );
    }
    Mireo_PlatformRender::FlushScreenQuads();
}

int Mireo_Menu_List::FindRowUnderPointer( int iFirst, int iLast ) const
{
    const Mireo_Vector_2 xPointer = Mireo_Menu_System::GetPointerPosition();
    const float fLineSpacing = GetLineSpacing();
    MIREO_ASSERT( xPointer.x >= m_xPosition.x && xPointer.x <= m_xPosition.x + m_xExtents.x, "X outside listbox?" );
    MIREO_ASSERT( xPointer.y >= m_xPosition.y && xPointer.y <= m_xPosition.y + m_xExtents.y, "Y outside listbox?" );
    MIREO_ASSERT( fLineSpacing > 0.0f, "Line spacing not set" );

    float fBelow = xPointer.y - m_xPosition.y;
    for ( int i = iFirst; i <= iLast; ++i )
    {
        fBelow -= static_cast<float>( GetLineCount( i ) ) * fLineSpacing;
        if ( fBelow < 0.0f )
            return i;
    }
    return NO_ROW;
}

uint32_t Mireo_Menu_List::GetIdleRowColour( int iIndex ) const
{
    return m_apxRows[iIndex]->IsSelectable() ? m_uSelectableColour : m_uUnselectableColour;
}
