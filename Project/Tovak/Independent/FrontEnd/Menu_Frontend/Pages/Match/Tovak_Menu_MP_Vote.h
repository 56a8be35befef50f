#pragma once

// The pages of a network game on which a player or a map is chosen from a list: every player's votes, and the host's own change
// of the map.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "Multiplayer/Tovak_Multiplayer_Voting_System.h"

class Tovak_Menu_Gadget_OptionSelector;
class Tovak_Menu_Item_Value;
class Tovak_Menu_ListBox;

// A row only chooses, so left and right lead from it to the buttons.
class Tovak_Menu_MP_ListPage : public Tovak_Menu
{
public:
    void Update() override;

protected:
    static constexpr int NOTHING_CHOSEN = -1;

    void BuildList();
    void LinkList( Mireo_Menu_Item* pxBack, Mireo_Menu_Item* pxAction ); // once it is linked up and down
    void AddRow( const Mireo_UnicodeChar* wszText, int iValue );
    void AddMaps( int eExcept ); // those of the running mode first
    int GetChosen() const;

    Tovak_Menu_ListBox* m_pxList = nullptr;

private:
    bool m_bInList = false; // when the page was last updated
};

// Shows the vote that runs, or else offers to call one.
class Tovak_Menu_MP_Vote : public Tovak_Menu_MP_ListPage
{
public:
    void Build() override;
    void RefreshItems() override;
    void Update() override;
    void HandleDataElement( int iData ) override;

private:
    struct View
    {
        bool operator==( const View& ) const = default;

        int m_eKind = TOVAK_VOTING_TYPE_PLAYER; // that of the vote that runs, or the chosen one
        bool m_bRunning = false;
        bool m_bMayVote = true;
    };

    View GetView() const;
    void ShowView();
    void ShowChoice();
    void ShowRunningVote();
    void AddPlayers();

    int m_eVoteKind = TOVAK_VOTING_TYPE_PLAYER;
    View m_xShown;

    Tovak_Menu_Gadget_OptionSelector* m_pxKind = nullptr;
    Mireo_Menu_Item_Text* m_pxHeading = nullptr;
    Mireo_Menu_Item_Text* m_pxHint = nullptr;
    Tovak_Menu_Item_Value* m_pxStarter = nullptr;
    Tovak_Menu_Item_Value* m_pxSubject = nullptr;
    Mireo_Menu_Item_Button* m_pxVote = nullptr;
    Mireo_Menu_Item_Button* m_pxBack = nullptr;
};

class Tovak_Menu_MP_HostMissions : public Tovak_Menu_MP_ListPage
{
public:
    void Build() override;
    void RefreshItems() override;
    void HandleDataElement( int iData ) override;
};
