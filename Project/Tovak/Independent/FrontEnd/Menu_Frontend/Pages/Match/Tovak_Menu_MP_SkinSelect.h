#pragma once

// The character that a player wears in his new team. The game goes on when the server has given it to him.

#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_Page.h"
#include "Game/Tovak_Game_Types.h"

class Tovak_Menu_Gadget_SkinSelector;

class Tovak_Menu_MP_SkinSelect : public Tovak_Menu_MP_Page
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void Update() override;
    void HandleDataElement( int iData ) override;
    void HandleInput( uint32_t uAction ) override;

    Tovak_Team m_eTeam = TOVAK_TEAM_GERMAN; // for the page that leads here to set

private:
    int* FindRememberedSkin() const; // his profile's, for this team; null without a profile
    void RequestSkin();
    bool HasSkinArrived() const;
    void EndWait(); // without the character
    void ShowTeam();
    void ShowWaiting( bool bWaiting );

    Mireo_Menu_Item_Text* m_pxTitle = nullptr;
    Mireo_Menu_Item_Text* m_pxStatus = nullptr;
    Tovak_Menu_Gadget_SkinSelector* m_pxSelector = nullptr;
    float m_fWaitSeconds = 0.0f; // above 0 while the server has still to answer
};
