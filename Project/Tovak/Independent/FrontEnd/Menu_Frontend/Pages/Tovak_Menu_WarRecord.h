#pragma once

// The first player's best points of fame, a row for each operation: missions that run straight on into the next count together.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_ListBox;

class Tovak_Menu_WarRecord : public Tovak_Menu
{
public:
    void Build() override;
    void RefreshItems() override;

private:
    Tovak_Menu_ListBox* m_pxRecordList = nullptr;
};
