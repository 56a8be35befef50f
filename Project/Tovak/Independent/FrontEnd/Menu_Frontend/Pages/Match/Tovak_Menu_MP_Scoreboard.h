#pragma once

// The scores of a match: of all players, or in team deathmatch of both teams. Other views show the game's facts, and in
// assassination the totals of all rounds and the player's own deeds. When a game has ended it is also where he says that he is
// ready for the next one, which begins when all are, or when the time is over.

#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_Page.h"

class Tovak_Menu_InfoTable;
class Tovak_Menu_Item_Frame;
class Tovak_Menu_ScoreTable;
class Tovak_Menu_StatsTable;

class Tovak_Menu_MP_Scoreboard : public Tovak_Menu_MP_Page
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void Update() override;
    void HandleDataElement( int iData ) override;

private:
    enum View
    {
        VIEW_OWN_POINTS,
        VIEW_SCORES,
        VIEW_TOTALS,
        VIEW_INFO,
        NUMBER_OF_VIEWS
    };

    static constexpr int MAX_VIEW_BUTTONS = NUMBER_OF_VIEWS - 1;

    void AddTeamTables();
    void AddTables();
    void AddButtons();

    void Refresh();
    void ShowView( View eView );
    void ShowButtons();
    void UpdateReadyButton();
    void UpdateCountdown();

    bool IsTeamPage() const { return m_eMenuId == TOVAK_MENU_MP_TEAM_SCOREBOARD; }
    bool HasView( View eView ) const;
    static bool HasGameEnded();

    View m_eView = VIEW_SCORES;
    std::vector<View> m_aeOtherViews; // by the view buttons that are shown
    bool m_bReady = false;
    float m_fSecondsToRefresh = 0.0f;

    Mireo_Menu_Item_Text* m_pxTitle = nullptr;
    Mireo_Menu_Item_Text* m_pxCountdown = nullptr;
    Mireo_Menu_Item_Button* m_pxReadyButton = nullptr;
    std::vector<Mireo_Menu_Item_Button*> m_apxViewButtons; // a set for one other view, for two, and for three

    std::vector<Tovak_Menu_ScoreTable*> m_apxScores; // one, or two teams'
    Tovak_Menu_Item_Frame* m_pxTeamFrame = nullptr;
    Tovak_Menu_ScoreTable* m_pxTotals = nullptr;
    Tovak_Menu_StatsTable* m_pxOwnPoints = nullptr;
    Tovak_Menu_InfoTable* m_pxInfo = nullptr;
    std::array<Mireo_UnicodeChar, 80> m_wszCountdown{};
};
