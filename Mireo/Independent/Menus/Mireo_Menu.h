#pragma once

// One page of items, of which one is selected. It owns them, and they live as long as it does. Items are drawn, and searched for
// the pointer, newest first: what lies in front is added first, and a panel or bar after what it carries.
// Mireo_Menu_System runs the current page, and forgets one that is destroyed.

#include "Menus/Mireo_Menu_Item.h"

#include <memory>
#include <vector>

class Mireo_Menu
{
public:
    using Items = std::vector<std::unique_ptr<Mireo_Menu_Item>>;

    Mireo_Menu() = default;
    Mireo_Menu( const Mireo_Menu& ) = delete;
    Mireo_Menu& operator=( const Mireo_Menu& ) = delete;
    ~Mireo_Menu();

    template <class T, class... Args> T* Add( Args&&... xArgs )
    {
        auto pxItem = std::make_unique<T>( std::forward<Args>( xArgs )... );
        T* const pxAdded = pxItem.get();
        AddItem( std::move( pxItem ) );
        return pxAdded;
    }
    void AddItem( std::unique_ptr<Mireo_Menu_Item> pxItem );

    // Selected when the page becomes current, and at once when it is. Without one, that is the oldest item that the keys may land
    // on. An item of another page is ignored.
    void SetDefaultItem( Mireo_Menu_Item* pxItem );

    // From the menu system
    void Activate();
    void Deactivate() { m_bActive = false; }
    void UpdateItems(); // highlights the selected one first
    void Render();
    void RenderOverlay();

    // Along the selected item's links, past all that aren't eligible.
    void MoveUp() { Move( &Mireo_Menu_Item::m_pxUp ); }
    void MoveDown() { Move( &Mireo_Menu_Item::m_pxDown ); }
    void MoveLeft() { Move( &Mireo_Menu_Item::m_pxLeft ); }
    void MoveRight() { Move( &Mireo_Menu_Item::m_pxRight ); }
    bool SelectItemAt( const Mireo_Vector_2& xPoint ); // false, and no change, when no selectable item shows there
    void ActivateSelected();

    bool IsActive() const { return m_bActive; }
    Mireo_Menu_Item* GetSelectedItem() const { return m_pxSelectedItem; }
    Mireo_Menu_Item* GetDefaultItem() const;
    const Items& GetItems() const { return m_apxItems; } // oldest first

    bool m_bCanLose = false; // one of its items loses something at a press: never at one that was meant for the page before

private:
    void Move( Mireo_Menu_Item* Mireo_Menu_Item::*ppxLink );
    void RenderItems( void ( Mireo_Menu_Item::*pfnRender )() );
    Mireo_Menu_Item* FindItemAt( const Mireo_Vector_2& xPoint, bool bOnTop ) const;

    Items m_apxItems;
    Mireo_Menu_Item* m_pxSelectedItem = nullptr;
    Mireo_Menu_Item* m_pxDefaultItem = nullptr;
    bool m_bActive = false;
};
