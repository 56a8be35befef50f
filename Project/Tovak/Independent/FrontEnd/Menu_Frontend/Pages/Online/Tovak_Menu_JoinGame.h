#pragma once

// The games that can be joined, as the browser finds them while the page is open. They can be sorted by each column.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "Network/Mireo_NetAddress.h"

class Tovak_Menu_ListBox_Divided;
class Tovak_Menu_ListRow_Server;

class Tovak_Menu_JoinGame : public Tovak_Menu
{
public:
    static constexpr size_t NUMBER_OF_COLUMNS = 5;

    ~Tovak_Menu_JoinGame() override; // the menus may be closed with the page open

    void Build() override;
    void OnEnter( bool bBack ) override;
    void Update() override;
    void ExitItems( bool bBack ) override;
    void HandleDataElement( int iData ) override;
    void HandleInput( uint32_t uAction ) override;
    bool RunStandardCallback( Tovak_Menu_Callback eCallback ) override;

private:
    void AddHeadings();
    void UpdateServerList();
    void ShowStatus();
    void ListServers();
    void RestoreSelection();
    bool SelectGame( Mireo_NetAddress xGame ); // false when it isn't listed
    void SortByColumn( int iColumn );
    void JoinSelected( Tovak_Menu_Id eNextPage );
    const Tovak_Menu_ListRow_Server* GetSelectedRow() const;

    Tovak_Menu_ListBox_Divided* m_pxList = nullptr;
    std::vector<Mireo_Menu_Item*> m_apxHeadings;
    Mireo_Menu_Item* m_pxJoinButton = nullptr;

    bool m_bLan = false;
    bool m_bRefresh = false;
    float m_fSearched = 0.0f; // seconds
    Mireo_Menu_Item_Text* m_pxStatus = nullptr;
    uint32_t m_uShownRevision = 0; // of the browser's list
    Mireo_NetAddress m_xSelected;  // the rows move, and the choice stays with its game
    Mireo_NetAddress m_xStandIn;   // selected until that one answers
    std::array<bool, NUMBER_OF_COLUMNS> m_abAscending = {};
};
