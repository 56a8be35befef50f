#pragma once

// All players, by their best score in one mission. After that mission it first reports the player's own.

#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_OnlineScores.h"

class Tovak_Menu_MissionScores : public Tovak_Menu_PagedScores
{
public:
    void SetMission( int iMission ) { m_iThisMissionNumber = iMission; } // its operation's number; not needed after the mission

    void Build() override;
    void OnEnter( bool bBack ) override;
    void Update() override;
    void OnLeave( bool bBack ) override;
    void HandleDataElement( int iData ) override;

private:
    std::string MakeQuestion( const char* szAbout, int iValue, int iRows ) const override;
    void TakePage( const std::string& xPage ) override;
    void TellOfFailure() override;
    void Leave() override;

    void ReportScore();
    void AwaitReport();
    void TakeOwnScore( const std::vector<Tovak_OnlineScore>& axScores );
    void AddNewScore( std::vector<Tovak_OnlineScore>& axScores ) const;
    void ShowButtons( bool bShow );
    void ShowEvents();

    int m_iThisMissionNumber = 0;
    bool m_bOwnScoreKnown = false;                // else it is what is being fetched
    std::optional<Tovak_OnlineScore> m_xNewScore; // of the mission that has just ended

    Mireo_Menu_Item_Text* m_pxReport = nullptr; // whether the score was sent; only after the mission
    bool m_bReporting = false;                  // it is on its way
    bool m_bSent = false;
    float m_fReportSecondsLeft = 0.0f;
    std::vector<Mireo_Menu_Item_Button*> m_apxTableButtons;
    Mireo_Menu_Item_Button* m_pxOwnButton = nullptr; // one of them, in the front end
};
