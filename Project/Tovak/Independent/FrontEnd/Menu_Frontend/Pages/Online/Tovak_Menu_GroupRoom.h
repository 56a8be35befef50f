#pragma once

// A group room of the lobby: its chat, and the games that are played or prepared there. The player goes step by step from the
// room to its games and to one of them; Back leads the same way.

#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_Lobby.h"
#include "Network/Mireo_NetAddress.h"

class Tovak_Menu_Item_Value;
class Tovak_Menu_ListBox_Divided;
class Tovak_Menu_ListRow_Server;

class Tovak_Menu_GroupRoom : public Tovak_Menu_Lobby
{
public:
    static constexpr size_t NUMBER_OF_DETAILS = 6;

    enum Mode
    {
        TOVAK_MENU_GRF_BUTTONS = 1, // the chat and the games are seen
        TOVAK_MENU_GRF_CHAT,
        TOVAK_MENU_GRF_GAMES,  // one is to be chosen
        TOVAK_MENU_GRF_SERVERS // the chosen one, in detail
    };

    void Build() override;
    void OnEnter( bool bBack ) override;
    void RefreshItems() override;
    void Update() override;
    void UpdateFlagged() override;
    void OnLeave( bool bBack ) override;
    void HandleDataElement( int iData ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

private:
    void AddDetails();
    void SetMode( Mode eMode );
    void ListGames();
    void ShowDetails();
    void GoBack();
    void JoinSelected();
    const Tovak_Menu_ListRow_Server* GetSelectedRow() const;

    Mode m_eCurrentMode = TOVAK_MENU_GRF_BUTTONS;
    std::vector<Mireo_Menu_Item_Button*> m_apxButtons; // as in their table
    Mireo_Menu_Item* m_pxBack = nullptr;
    Tovak_Menu_ListBox_Divided* m_pxGames = nullptr;
    Mireo_NetAddress m_xSelected;                // the rows move, and the choice stays with its game
    std::vector<Mireo_NetAddress> m_axAnnounced; // in the chat, on this visit to the room
    std::array<Tovak_Menu_Item_Value*, NUMBER_OF_DETAILS> m_apxValues = {};
    std::vector<Mireo_Menu_Item*> m_apxDetails; // those and their labels
};
