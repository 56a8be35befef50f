#pragma once

// Asks for the player's online account: before a mission, whose score is then reported, or to see the scores of all. Without a
// connection, and for a profile that has said so, there is nothing to ask, and it passes on.

#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_Online.h"

class Tovak_Menu_OnlineAccount : public Tovak_Menu_Online
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void HandleDataElement( int iData ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

private:
    void ShowChoices( bool bViewingScores );
    void FillIn();
    void UseAccount();
    static void GoOnWithout();

    Mireo_Menu_Item_Button* m_pxNoAccount = nullptr;
    Mireo_Menu_Item_Button* m_pxCreate = nullptr;
    Mireo_Menu_Item_Button* m_pxScoresOnly = nullptr;
    Mireo_Menu_Item_Button* m_pxContinue = nullptr;
};
