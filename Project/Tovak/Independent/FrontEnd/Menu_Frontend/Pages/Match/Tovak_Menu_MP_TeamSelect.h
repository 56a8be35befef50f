#pragma once

// Both teams of a team deathmatch, and the choice between them. The server decides; then the player chooses his character.

#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_Page.h"
#include "Game/Tovak_Game_Types.h"

class Tovak_Menu_ScoreTable;

class Tovak_Menu_MP_TeamSelect : public Tovak_Menu_MP_Page
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void Update() override;
    void HandleDataElement( int iData ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;
    Tovak_Menu_BackKey GetBackKeyKind() const override { return TOVAK_MENU_BACK_KEY_BACK; } // there is nothing to accept

private:
    void Refresh();
    void RequestTeam( int iTeam );
    void ShowRefusal() const;
    static void ChooseCharacter( Tovak_Team eTeam );

    std::array<Tovak_Menu_ScoreTable*, 2> m_apxTeams{};
    Mireo_Menu_Item_Button* m_pxLeaveButton = nullptr; // the match, or only the page
    float m_fSecondsToRefresh = 0.0f;
    int m_iRequestedTeam = TOVAK_TEAM_NEUTRAL;
    float m_fWaitSeconds = 0.0f; // above 0 while the server has still to answer
};
