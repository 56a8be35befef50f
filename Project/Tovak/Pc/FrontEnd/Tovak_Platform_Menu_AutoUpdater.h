#pragma once

// Asks for a newer version of the game, offers it, and starts the updater, for which the game quits. The updater is a program of
// its own: patches/fpupdate in the game folder. No menu id has this page yet.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "Network/Mireo_GameSpy_Patch.h"

class Tovak_Platform_Menu_AutoUpdater : public Tovak_Menu
{
public:
    void Build() override;
    void RefreshItems() override;
    void Update() override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;
    void HandleDataElement( int iData ) override;

protected:
    virtual bool StartQuery();
    virtual std::optional<Mireo_GameSpy_Patch::Answer> PollQuery() { return Mireo_GameSpy_Patch::Poll(); }

private:
    enum State
    {
        STATE_QUERY,
        STATE_ASKING, // the player; also while a message is shown
        STATE_DONE,
        STATE_LAUNCHED
    };

    void SetState( State eState );
    void ActOnAnswer();
    void Launch();
    void Fail( const char* szReason, bool bTell );

    State m_eState = STATE_DONE;
    float m_fSecondsLeft = 0.0f;
    Mireo_GameSpy_Patch::Answer m_xAnswer;
    Mireo_Menu_Item_Text* m_pxMessage = nullptr;
    Mireo_Menu_Item_Button* m_pxContinue = nullptr;
};
