#pragma once

// The shots, hits and kills of the player whom the summary shows, and his favourite weapon.

#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Mission_Page.h"

class Tovak_Menu_ListBox;

class Tovak_Menu_Mission_Statistics : public Tovak_Menu_Mission_Page
{
public:
    using Tovak_Menu_Mission_Page::Tovak_Menu_Mission_Page;

    void Build() override;
    void OnEnter( bool bBack ) override;
    void Update() override;

private:
    void Fill();

    Tovak_Menu_ListBox* m_pxList = nullptr;
    Mireo_Menu_Item_Text* m_pxFavouriteWeapon = nullptr;
};
