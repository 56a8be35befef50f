#pragma once

// Connects to the lobby of the online service, and lists its group rooms.

#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_Lobby.h"

class Tovak_Menu_Item_Value;

class Tovak_Menu_GroupRoomSelect : public Tovak_Menu
{
public:
    static constexpr size_t NUMBER_OF_COUNTS = 5;

    void Build() override;
    void RefreshItems() override;
    void Update() override;
    void OnLeave( bool bBack ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

private:
    void ShowRooms( bool bShow );
    void ListRooms();
    void ShowCounts();
    void TellWhatFailed();
    int GetSelectedRoom() const; // -1: none

    Tovak_Menu_LobbyStatus m_xStatus;
    Tovak_Menu_ListBox* m_pxList = nullptr;
    std::array<Tovak_Menu_Item_Value*, NUMBER_OF_COUNTS> m_apxCounts = {};
    Mireo_Menu_Item_Button* m_pxBack = nullptr;
    Mireo_Menu_Item_Button* m_pxJoin = nullptr;

    float m_fWaited = 0.0f; // seconds, for the list of rooms
};
