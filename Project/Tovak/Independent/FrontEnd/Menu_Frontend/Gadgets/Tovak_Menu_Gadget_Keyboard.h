#pragma once

// A keyboard on the screen, for typing with the arrow keys or the pointer alone. It puts its keys on the page itself; their
// middles span the rectangle that it is given. Tab goes from letters to accents to symbols, and Shift lasts for one character.

#include "Core/Mireo_Types.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget.h"
#include "Menus/Mireo_Menu_Item.h"

#include <span>

class Tovak_Menu;

class Tovak_Menu_Gadget_Keyboard : public Tovak_Menu_Gadget
{
public:
    static constexpr int ROWS = 4;
    static constexpr int COLUMNS = 11;

    // The buffer's last place is the terminator's. The callback runs when the player has pressed the keyboard's Enter.
    Tovak_Menu_Gadget_Keyboard( Tovak_Menu& xMenu, const Mireo_ScreenRectangle& xPlace, std::span<Mireo_UnicodeChar> awcBuffer,
                                const Mireo_Menu_Callback& xDoneCallback );

    // Where the top and the bottom row lead. A row goes round, so left and right lead nowhere else.
    void SetLinks( Tovak_Menu_Element xUp, Tovak_Menu_Element xDown, Tovak_Menu_Element xLeft,
                   Tovak_Menu_Element xRight ) override;
    void SetHidden( bool bHidden ) override;
    void SetSelectable( bool bSelectable ) override;
    void SetEnabled( bool bEnabled ) override;

    void Refresh() final;
    void OnMenuEnter() override;
    void PressKey( int iKey ); // a character or a Mireo_KeySlot

    bool IsSelected() const override;

    bool m_bSymbolsLocked = false; // Tab does nothing

private:
    class Key;

    void AddKey( Tovak_Menu& xMenu, const Mireo_ScreenRectangle& xPlace, int iRow, int iColumn );
    void MoveCaret( int iBy );
    Key* GetKey( int iRow, int iColumn ) const { return m_apxKeys[iRow * COLUMNS + ( iColumn + COLUMNS ) % COLUMNS]; }

    std::array<Key*, ROWS * COLUMNS> m_apxKeys{};
    std::span<Mireo_UnicodeChar> m_awcBuffer;
    Mireo_Menu_Callback m_xDoneCallback;
    int m_iCaret = 0;
    size_t m_uCharacterSet = 0;
    bool m_bShift = false;
    bool m_bCapsLock = false;
};
