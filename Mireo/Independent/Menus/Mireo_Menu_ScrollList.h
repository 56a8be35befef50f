#pragma once

// A list whose rows may be hidden, with a focus that wraps round and a view that can be scrolled away from it. The last row in
// view may reach past the box. The focused row has the first colour while the list is highlighted, and else the third.
// All indices are NO_ROW where there is no such row.

#include "Menus/Mireo_Menu_List.h"

class Mireo_Menu_ScrollList : public Mireo_Menu_List
{
public:
    // The shares of all shown rows that lie before the view, and in it.
    struct Thumb
    {
        float m_fPosition = 0.0f;
        float m_fSize = 1.0f;
    };

    void Clear() override;

    void Update() override; // moves focus and view off rows that have become unselectable or hidden
    void Render() override;
    void Activate() override; // the focused row; with the pointer, the row under it

    // These give the focus. A row that isn't selectable hands it on to the next that is.
    virtual int SetFocus( int iIndex, bool bEnsureVisible );
    int FocusPrevious( bool bPlaySound = true ) { return StepFocus( -1, bPlaySound ); }
    int FocusNext( bool bPlaySound = true ) { return StepFocus( 1, bPlaySound ); }
    int PageUp() { return TurnPage( -1 ); } // NO_ROW, and no change, at the end
    int PageDown() { return TurnPage( 1 ); }

    // These give the first row in view.
    int SetFirstVisible( int iIndex );
    int ScrollUp( bool bPlaySound = true ) { return Scroll( -1, bPlaySound ); }
    int ScrollDown( bool bPlaySound = true ) { return Scroll( 1, bPlaySound ); }

    bool EnsureVisible( int iIndex ); // false for a hidden row

    int GetFocusIndex() const { return m_iFocus; }
    Mireo_Menu_ListRow* GetFocusedItem() const { return GetItem( m_iFocus ); }
    int GetFirstVisible() const { return m_iFirstVisible; }
    int GetLastVisible() const { return m_iLastVisible; }
    int GetLinesInView() const { return m_iLinesInView; }
    Thumb GetThumb() const;

    bool IsRowHidden( int iIndex ) const;     // an index that names no row is reported, and hidden
    bool IsRowSelectable( int iIndex ) const; // and shown
    bool IsRowInView( int iIndex ) const { return iIndex != NO_ROW && iIndex >= m_iFirstVisible && iIndex <= m_iLastVisible; }

    // From NO_ROW a search begins at the list's first or last row.
    int GetNextSelectable( int iFrom, bool bWrap ) const { return Find( SELECTABLE, iFrom, 1, bWrap ); }
    int GetPreviousSelectable( int iFrom, bool bWrap ) const { return Find( SELECTABLE, iFrom, -1, bWrap ); }
    int GetNextShown( int iFrom, bool bWrap ) const { return Find( SHOWN, iFrom, 1, bWrap ); }
    int GetPreviousShown( int iFrom, bool bWrap ) const { return Find( SHOWN, iFrom, -1, bWrap ); }

protected:
    uint32_t GetRowColour( int iIndex ) const override;

private:
    enum Wanted
    {
        SHOWN,
        SELECTABLE
    };

    // A direction is 1 for down and -1 for up.
    int StepFocus( int iDirection, bool bPlaySound );
    int Scroll( int iDirection, bool bPlaySound );
    int TurnPage( int iDirection );
    void LayOut( int iFrom, int iDirection );
    int Find( Wanted eWanted, int iFrom, int iDirection, bool bWrap ) const;
    int FindShownNear( int iIndex ) const;
    int GetViewEnd( int iDirection ) const { return iDirection > 0 ? m_iLastVisible : m_iFirstVisible; }

    int m_iFocus = NO_ROW;
    int m_iFirstVisible = NO_ROW;
    int m_iLastVisible = NO_ROW;
    int m_iLinesInView = 0;
};
