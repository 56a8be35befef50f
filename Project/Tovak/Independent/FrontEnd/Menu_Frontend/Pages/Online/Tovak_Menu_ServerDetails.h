#pragma once

// What one of the found games tells of itself, and who plays there. The list of games fills the page before it opens it, for the
// browser is gone by then.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_Item_Value;
class Tovak_Menu_ListBox_Shaded;

class Tovak_Menu_ServerDetails : public Tovak_Menu
{
public:
    static constexpr size_t MAX_GAME_NAME_LENGTH = 15;
    static constexpr size_t NUMBER_OF_DETAILS = 9;

    static int FindModeText( int iMode ); // 0 for what is no mode of a network game

    void Build() override;
    void HandleDataElement( int iData ) override;

    void ShowServer( int iServer ); // of the browser's list

private:
    void AddDetails();
    void AddPlayers();
    void ShowPlayers( int iServer );

    std::array<Tovak_Menu_Item_Value*, NUMBER_OF_DETAILS> m_apxValues = {};
    Tovak_Menu_ListBox_Shaded* m_pxPlayers = nullptr;
};
