#pragma once

// Where players wait for a game to start. Its host may still change the settings and the maps, and then starts it.

#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_Lobby.h"

class Tovak_Menu_StagingRoom : public Tovak_Menu_Lobby
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void RefreshItems() override;
    void Update() override;
    void OnLeave( bool bBack ) override;
    void OnLayerClosed( bool bCancelled ) override;
    void HandleDataElement( int iData ) override;

private:
    void JoinStartedGame() override;
    void ShowGameName();
    void OpenSettings();

    bool m_bIsHost = false;
    bool m_bMapsAreNext = false; // once the settings have been accepted
    Mireo_Menu_Item* m_pxBack = nullptr;
    Mireo_Menu_Item* m_pxSettings = nullptr;
    Mireo_Menu_Item* m_pxStart = nullptr;
};
