#pragma once

// A gadget binds one value to items of its page: it changes the value on keys and arrow clicks, and keeps the items in step.
// The page owns the gadget and drives it; the items belong to the engine's page.

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

class Mireo_Menu_Item;
class Tovak_Menu_Gadget;

enum Tovak_Menu_Direction : int
{
    TOVAK_MENU_DIRECTION_UP,
    TOVAK_MENU_DIRECTION_DOWN,
    TOVAK_MENU_DIRECTION_LEFT,
    TOVAK_MENU_DIRECTION_RIGHT,
    TOVAK_MENU_DIRECTION_COUNT
};

// What can be selected: a gadget, a plain item or nothing.
struct Tovak_Menu_Element
{
    Tovak_Menu_Element( std::nullptr_t = nullptr ) {}
    Tovak_Menu_Element( Tovak_Menu_Gadget* pxGadget ) : m_pxGadget( pxGadget ) {}
    Tovak_Menu_Element( Mireo_Menu_Item* pxItem ) : m_pxItem( pxItem ) {}

    Mireo_Menu_Item* GetItem() const;

    Tovak_Menu_Gadget* m_pxGadget = nullptr;
    Mireo_Menu_Item* m_pxItem = nullptr;
};

// From a list in braces, or from the buttons of a table.
struct Tovak_Menu_Elements : std::vector<Tovak_Menu_Element>
{
    using vector::vector;
    template <class T> Tovak_Menu_Elements( const std::vector<T*>& apxItems ) : vector( apxItems.begin(), apxItems.end() ) {}
};

class Tovak_Menu_Gadget
{
public:
    // The data words of the arrows.
    static constexpr int DATA_PREVIOUS = 0; // up and left
    static constexpr int DATA_NEXT = 1;     // down and right

    explicit Tovak_Menu_Gadget( Mireo_Menu_Item* pxItem = nullptr ) : m_pxItem( pxItem ) {}
    virtual ~Tovak_Menu_Gadget() = default;

    // Set-up
    virtual void SetValueItem( Mireo_Menu_Item* pxItem ) { m_pxValueItem = pxItem; }
    virtual void SetLinks( Tovak_Menu_Element xUp, Tovak_Menu_Element xDown, Tovak_Menu_Element xLeft,
                           Tovak_Menu_Element xRight );
    virtual void SetHidden( bool bHidden ); // these three: of both items and the arrows
    virtual void SetSelectable( bool bSelectable );
    virtual void SetEnabled( bool bEnabled ); // a disabled gadget shows no arrows
    void PlaceArrows();                       // the keys lead away from an arrow as they do from the gadget

    // From the page
    virtual void Refresh() {} // writes the value into the items
    virtual void OnMenuEnter();
    virtual void OnMenuExit() {}
    virtual void OnFocus() {}
    virtual void OnLoseFocus() {}
    virtual void Update();
    virtual bool HandleData( int /*iData*/ ) { return false; } // true when the value changed
    virtual void HandleInput( uint32_t /*uAction*/ ) {}        // while it has the focus

    // Questions
    virtual bool IsSelected() const;
    virtual bool IsArrowLive( Tovak_Menu_Direction /*eDirection*/ ) const { return true; }
    virtual Mireo_Menu_Item* GetValueItem() const { return nullptr; } // the item whose text is the value
    virtual int GetSoundId() const;
    Mireo_Menu_Item* GetItem() const { return m_pxValueItem ? m_pxValueItem : m_pxItem; } // what the arrow keys land on

    Mireo_Menu_Item* m_pxItem;
    Mireo_Menu_Item* m_pxValueItem = nullptr; // in two columns this is the label, and m_pxItem shows the value
    std::array<Mireo_Menu_Item*, TOVAK_MENU_DIRECTION_COUNT> m_apxArrows{};
    bool m_bChanged = false; // since the last Update
    bool m_bHighlightLabel = true;

protected:
    void HandleLeftAndRight( uint32_t uAction ); // those keys do what the arrows do
    bool IsPressed( uint32_t uAction ) const;    // by Return or a click, and not on an arrow, which acts by itself

private:
    std::array<Mireo_Menu_Item*, 2 + TOVAK_MENU_DIRECTION_COUNT> GetAllItems() const; // null where there is none
};
