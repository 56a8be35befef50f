#pragma once

// Lists the stored profiles, and lets a player choose, make or delete one. Seven pages are of this class; the id says who is
// choosing and where the choice leads. Most are passed without being shown once the first player has chosen.
//
// A profile is made or edited in the options' m_xProfile, on layers above: the check for room, then the name and the summary.
// When the last of them is accepted the profile is stored, and is the page's choice.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "Game/Tovak_Game_Types.h"

class Mireo_Menu_Item_TextBox;
class Tovak_Menu_Item_HumanModel;
class Tovak_Menu_ListBox;
class Tovak_Menu_ListBox_Profile;
struct Tovak_Menu_ProfileSelect_Kind;

class Tovak_Menu_ProfileSelect : public Tovak_Menu
{
public:
    void Build() override;

    void OnEnter( bool bBack ) override;
    void Update() override;
    void OnAccept() override; // makes the choice

    void OnSuspend() override;
    void OnLayerClosed( bool bCancelled ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

    void HandleDataElement( int iData ) override;
    void HandleInput( uint32_t uAction ) override;

    // The profile pages' picture of the character.
    static Tovak_Menu_Item_HumanModel* AddPortrait( Tovak_Menu& xMenu );

private:
    // What the layer above is for.
    enum Request
    {
        REQUEST_NONE,
        REQUEST_ROOM,
        REQUEST_CREATE,
        REQUEST_EDIT
    };

    void BuildLists();
    void BuildButtons();

    void PrepareRoad() const;
    void FillList();
    void Highlight( int iProfile );
    void SyncSelection();
    void ShowDetails();
    void AskToDelete();
    bool DeleteHighlighted();

    int GetPlayer() const { return m_eMenuId == TOVAK_MENU_PROFILE_SELECT_COOP2 ? 1 : 0; }
    bool HasChoice() const; // a profile that the other player hasn't taken

    const Tovak_Menu_ProfileSelect_Kind* m_pxKind = nullptr;
    Request m_eRequest = REQUEST_NONE;
    int m_iProfile = TOVAK_PROFILE_NONE; // the highlighted one
    std::vector<int> m_aiListed;         // the profile of each row

    Tovak_Menu_ListBox* m_pxProfileList = nullptr;
    Tovak_Menu_ListBox_Profile* m_pxDetailsList = nullptr;
    Mireo_Menu_Item_TextBox* m_pxNotice = nullptr; // only where profiles are managed
    Tovak_Menu_Item_HumanModel* m_pxModel = nullptr;
    Mireo_Menu_Item_Button* m_pxSelectButton = nullptr;
    Mireo_Menu_Item_Button* m_pxDeleteButton = nullptr;
};
