#pragma once

// What a match of this mode is about. The game opens it for a player who has joined: from here he enters the match.

#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_Page.h"

class Mireo_Menu_Item_TextBox;

class Tovak_Menu_MP_GameInfo : public Tovak_Menu_MP_Page
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void Update() override;
    void HandleDataElement( int iData ) override;
    void HandleInput( uint32_t uAction ) override;

private:
    void Enter();
    void ShowState();

    bool m_bEntered = false;

    Mireo_Menu_Item_TextBox* m_pxText = nullptr;
    Mireo_Menu_Item_Text* m_pxStatus = nullptr;
    Tovak_Menu_Gadget* m_pxScrollBar = nullptr;
    Mireo_Menu_Item_Button* m_pxEnterButton = nullptr;
    Mireo_Menu_Item_Button* m_pxLeaveButton = nullptr; // the match, or only the page
};
