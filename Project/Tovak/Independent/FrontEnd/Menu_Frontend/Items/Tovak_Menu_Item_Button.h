#pragma once

// A button that runs an operation of the menu system. While the page that it leads to doesn't exist in the open set, the menu
// system makes it a dead end: it keeps its place, but is dim, and neither the keys nor the pointer select it.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Operation.h"
#include "Menus/Mireo_Menu_Item_Button.h"

#include <optional>

class Tovak_Menu_Item_Button : public Mireo_Menu_Item_Button
{
public:
    explicit Tovak_Menu_Item_Button( Tovak_Menu_Operation xOperation );

    void SetDeadEnd( bool bDeadEnd );
    void Activate() override;

    std::optional<Tovak_Menu_Operation> GetOperation() const; // none when it has been given a callback of another kind
    uint32_t GetColour() const override;

    Tovak_Menu_Id m_eGoal = TOVAK_MENU_NONE; // see Tovak_Menu_Button

private:
    bool m_bDeadEnd = false;
};
