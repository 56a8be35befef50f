#pragma once

// Mission, player, state, fame and difficulty, with the way to the other two pages. Leaving it forwards after a completed mission
// books the player's progress with its final points; the mission itself was booked when it was completed.

#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Mission_Page.h"

class Tovak_Menu_Item_Value;

class Tovak_Menu_Mission_Summary : public Tovak_Menu_Mission_Page
{
public:
    using Tovak_Menu_Mission_Page::Tovak_Menu_Mission_Page;

    void Build() override;
    void OnEnter( bool bBack ) override;
    void OnAccept() override;
    void OnSuspend() override;
    void HandleDataElement( int iData ) override;
    Tovak_Menu_BackKey GetBackKeyKind() const override;

private:
    Tovak_Menu_Item_Value* AddFigure( int iRow, int iLabel );
    void AddInGameButtons();
    void AddPostMissionButtons();
    void Fill();
    void ShowPlayerName();

    int m_iPlayer = 0;
    Tovak_Menu_Item_Value* m_pxMission = nullptr;
    Tovak_Menu_Item_Value* m_pxPlayerName = nullptr;
    Tovak_Menu_Item_Value* m_pxState = nullptr;
    Tovak_Menu_Item_Value* m_pxFame = nullptr;
    Tovak_Menu_Item_Value* m_pxDifficulty = nullptr;
};
