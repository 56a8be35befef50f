#pragma once

// Who a player is in network games: a character for games without teams, and one for each team. The page shows one of the three
// at a time, and edits a copy of them.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_Gadget_SkinSelector;

class Tovak_Menu_SkinSelect : public Tovak_Menu
{
public:
    static constexpr size_t NUMBER_OF_MODES = 3;

    void Build() override;
    void OnEnter( bool bBack ) override;
    void OnAccept() override;
    void HandleDataElement( int iData ) override;

private:
    void ShowMode( size_t uMode );
    void StoreCurrent();

    Mireo_Menu_Item_Text* m_pxTitle = nullptr;
    Mireo_Menu_Item_Button* m_pxModeButton = nullptr; // leads to the next mode, and names it
    Tovak_Menu_Gadget_SkinSelector* m_pxSkinSelector = nullptr;
    std::array<int, NUMBER_OF_MODES> m_aiSkin = {};
    size_t m_uMode = 0;
};
