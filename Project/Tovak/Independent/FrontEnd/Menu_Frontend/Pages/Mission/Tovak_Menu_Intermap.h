#pragma once

// The page over a mission that has just ended. Leaving the menus from here lets the end take its course.

#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_InGame_Main.h"

class Tovak_Menu_Intermap : public Tovak_Menu_InGame_Hub
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void HandleDataElement( int iData ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

private:
    void PlayMusic() const;

    bool m_bFailed = false;
    bool m_bFollowOn = false; // the next mission starts at once
    bool m_bSaveOffered = false;
};
