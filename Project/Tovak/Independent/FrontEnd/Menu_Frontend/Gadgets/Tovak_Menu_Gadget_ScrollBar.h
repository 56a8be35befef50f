#pragma once

// Steps a scroll bar with its arrows and the up and down keys, and hides it while there is nothing to scroll.

#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget.h"

class Tovak_Menu_Item_ScrollBar;

class Tovak_Menu_Gadget_ScrollBar : public Tovak_Menu_Gadget
{
public:
    explicit Tovak_Menu_Gadget_ScrollBar( Tovak_Menu_Item_ScrollBar& xBar );

    void Refresh() override;
    void OnMenuEnter() override; // scrolls to the top
    void Update() override;
    bool HandleData( int iData ) override;
    void HandleInput( uint32_t uAction ) override;

private:
    Tovak_Menu_Item_ScrollBar& m_xBar;
};
