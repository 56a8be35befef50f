#pragma once

// The main menu: a column of the buttons that make sense now, without gaps, and Quit below it. While it is shown it keeps the
// question to the online service going.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_Main : public Tovak_Menu
{
public:
    void Build() override;

    void OnEnter( bool bBack ) override;
    void RefreshItems() override;
    void UpdateFlagged() override;
    void OnLeave( bool bBack ) override;
    void ExitItems( bool bBack ) override;

    void OnLayerClosed( bool /*bCancelled*/ ) override { ArrangeButtons(); }
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;
    void HandleDataElement( int iData ) override;

private:
    void ArrangeButtons();

    std::vector<Mireo_Menu_Item_Button*> m_apxColumn;
};
