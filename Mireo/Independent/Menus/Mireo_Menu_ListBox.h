#pragma once

// A list with one selected row, and a view of as many rows as fit. The view is worked out whenever it is asked for, so it is
// right before the list was ever drawn. The selected row has the first colour, and the third while the list is highlighted.

#include "Menus/Mireo_Menu_List.h"

class Mireo_Menu_ListBox : public Mireo_Menu_List
{
public:
    void Clear() override;

    void Update() override; // keeps the selection on a selectable row, or on none
    void Render() override;
    void Activate() override; // the selected row; with the pointer, the row under it

    void SetSelectedIndex( int iIndex, bool bRecomputeView = true );          // one that names no row is ignored
    void SelectPrevious( bool bPlaySound = true ) { Step( -1, bPlaySound ); } // past unselectable rows; they stop at the ends
    void SelectNext( bool bPlaySound = true ) { Step( 1, bPlaySound ); }
    void CentreSelection();
    void ScrollTo( int iFirstInView ); // as far as the selected row stays in view; for a list that was filled anew

    int GetSelectedIndex() const { return m_iSelectedItem; } // or NO_ROW
    Mireo_Menu_ListRow* GetSelectedItem() const { return GetItem( m_iSelectedItem ); }
    int GetStartingItem() const { return m_iStartingItem; } // the first row in view
    int GetNumberOfItemsInView() const { return CountRowsFitting( m_iStartingItem ); }
    bool HasMoreRowsThanView() const;

    bool m_bAlwaysShowSelection = false; // else all rows look unselectable while the list isn't highlighted

protected:
    virtual void ActivateRow( Mireo_Menu_ListRow& xRow ) { xRow.Activate(); }
    uint32_t GetRowColour( int iIndex ) const override;
    int GetLastItemInView() const { return m_iStartingItem + GetNumberOfItemsInView() - 1; }

private:
    void Step( int iDirection, bool bPlaySound );
    void ScrollToSelection();
    int CountRowsFitting( int iFirst ) const;
    bool HasSelectableRow() const;

    int m_iStartingItem = 0;
    int m_iSelectedItem = NO_ROW;
};
