#pragma once

// What the list box and the scroll list share: rows that the list owns, counted from 0, in a box whose top left corner is the
// item's position. A row takes a whole number of lines.

#include "Menus/Mireo_Menu_Flash.h"
#include "Menus/Mireo_Menu_Item.h"

#include <memory>
#include <vector>

class Mireo_Menu_ListRow
{
public:
    virtual ~Mireo_Menu_ListRow() = default;

    virtual void SetSelectable( bool bSelectable ) { m_bSelectable = bSelectable; }

    // The box runs from the row's top to the list's bottom. What the layout flag means is between a list and its rows.
    virtual void Draw( const Mireo_ScreenRectangle& xBox, bool bLayoutFlag, uint32_t uColour ) = 0;
    virtual void Activate() {}

    virtual int GetLineCount( const Mireo_ScreenRectangle& /*xListBox*/ ) const { return 1; }
    virtual int Compare( const Mireo_Menu_ListRow& /*xOther*/, int /*iKey*/ ) const { return 0; } // -1, 0 or 1
    virtual bool IsSelectable() const { return m_bSelectable; }
    virtual bool IsHidden() const { return false; }

private:
    bool m_bSelectable = true;
};

class Mireo_Menu_List : public Mireo_Menu_Item
{
public:
    static constexpr int NO_ROW = -1;

    void SetSize( float fWidth, float fHeight ) { m_xExtents = { fWidth, fHeight }; }
    void SetLineSpacing( float fLineSpacing ) { m_fLineSpacing = fLineSpacing; }
    void SetFlashing( bool bFlashing, bool bSmooth, float fPeriod ) { m_xFlash.Set( bFlashing, bSmooth, fPeriod ); }

    // The current row has the first or the third, as each kind of list says; the third is also what it flashes to.
    void SetColours( uint32_t uCurrent, uint32_t uSelectable, uint32_t uCurrentOther, uint32_t uUnselectable );

    template <class T, class... Args> T* AddRow( Args&&... xArgs )
    {
        auto pxRow = std::make_unique<T>( std::forward<Args>( xArgs )... );
        T* const pxAdded = pxRow.get();
        AddItem( std::move( pxRow ) );
        return pxAdded;
    }
    void AddItem( std::unique_ptr<Mireo_Menu_ListRow> pxRow, bool bAtFront = false );
    virtual void Clear() { m_apxRows.clear(); }
    void Sort( int iKey, bool bDescending ); // rows that compare equal don't keep their order; indices stay as they are

    int GetNumberOfItems() const { return static_cast<int>( m_apxRows.size() ); }
    Mireo_Menu_ListRow* GetItem( int iIndex ) const;                // null when there is no such row
    virtual float GetLineSpacing() const { return m_fLineSpacing; } // from one line to the next
    float GetWidth() const override { return m_xExtents.x; }
    float GetHeight() const override { return m_xExtents.y; }

protected:
    int GetLineCount( int iIndex ) const; // 0 for a hidden row

    // These two are given the rows in view.
    void DrawRows( int iFirst, int iLast, bool bLayoutFlag );
    int FindRowUnderPointer( int iFirst, int iLast ) const; // NO_ROW below the last

    virtual uint32_t GetRowColour( int iIndex ) const = 0;
    uint32_t GetIdleRowColour( int iIndex ) const;

    uint32_t m_uCurrentColour = 0xFFFFFFFF;
    uint32_t m_uSelectableColour = 0xFF000000;
    uint32_t m_uCurrentOtherColour = 0xFFAAAAAA;
    uint32_t m_uUnselectableColour = 0xFF000000;
    Mireo_Menu_Flash m_xFlash;

private:
    std::vector<std::unique_ptr<Mireo_Menu_ListRow>> m_apxRows;
    Mireo_Vector_2 m_xExtents{};
    float m_fLineSpacing = 0.0f;
};
