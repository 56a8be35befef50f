#pragma once

// For an account whose profile has no unique nickname yet.

#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_Online.h"

class Tovak_Menu_OnlineChooseNickname : public Tovak_Menu_Online
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void Update() override;
    void HandleDataElement( int iData ) override;

private:
    float m_fSecondsLeft = 0.0f;                // until the request is sent
    Mireo_Menu_Item_Text* m_pxStatus = nullptr; // shown while the nickname is registered
    Tovak_Menu_ListBox* m_pxNicknames = nullptr;
};
