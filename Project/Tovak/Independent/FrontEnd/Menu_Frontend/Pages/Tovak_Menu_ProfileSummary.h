#pragma once

// Shows the profile that is being made or edited (the options' m_xProfile), and leads to its name, its character and its options.
// It is on a layer of its own: accepting hands the profile to the page below, which stores it.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Tovak_Menu_Item_HumanModel;
class Tovak_Menu_ListBox_Profile;

class Tovak_Menu_ProfileSummary : public Tovak_Menu
{
public:
    // Once the player has been to a page that edits the profile, Escape keeps his changes.
    static void SetEditing( bool bEditing );

    void Build() override;
    void OnEnter( bool bBack ) override;
    void OnLayerClosed( bool /*bCancelled*/ ) override { ShowSummary(); }
    void HandleDataElement( int iData ) override;
    Tovak_Menu_BackKey GetBackKeyKind() const override;

private:
    void ShowSummary();

    Tovak_Menu_ListBox_Profile* m_pxSummaryList = nullptr;
    Tovak_Menu_Item_HumanModel* m_pxModel = nullptr;
    bool m_bEditing = false;
};
