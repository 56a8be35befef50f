#pragma once

// The way into all network pages. It passes on at once for a LAN game, or when the service is known to be up; otherwise it asks
// the service, and goes on or, after a message, back.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "Network/Mireo_GameSpy_Available.h"

class Tovak_Platform_Menu_OnlineCheck : public Tovak_Menu
{
public:
    void Build() override;

    void OnEnter( bool bBack ) override;
    void RefreshItems() override;
    void Update() override;
    void UpdateFlagged() override;
    void OnLeave( bool bBack ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

private:
    enum State
    {
        STATE_WAITING,
        STATE_TELLING, // why it can't go on
        STATE_TOLD
    };

    void ActOnAnswer();

    State m_eState = STATE_WAITING;
    Mireo_Availability m_eAnswer = MIREO_AVAILABILITY_UNKNOWN;
    Mireo_Menu_Item_Text* m_pxTextItem = nullptr;
    Mireo_Menu_Item_Button* m_pxNextButton = nullptr; // for who doesn't want to wait
};
