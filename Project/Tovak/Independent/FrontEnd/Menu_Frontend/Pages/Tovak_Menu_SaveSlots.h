#pragma once

// The sixteen save slots of the first player's profile, with the details of the selected one: to save over a paused game or
// between missions, and to load there or in the front end. What can be loaded begins with the quick save, when there is one. The
// platform does the work, and answers with a dialog.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "LoadAndSave/Tovak_Save_Game_Info.h"

class Tovak_Menu_Item_Value;
class Tovak_Menu_ListBox;
struct Tovak_ProfileData;

class Tovak_Menu_SaveSlots : public Tovak_Menu
{
public:
    void RefreshItems() override;
    void Update() override;

protected:
    static constexpr int ELEMENT_CHOSEN = 0;

    void BuildPage( Tovak_Menu_Caption xAction, bool bSaves );
    static Tovak_ProfileData* GetProfile();
    int GetSelectedSlot() const;                                                                   // or TOVAK_QUICK_SAVE_SLOT
    const Tovak_Save_Game_Info* FindSelectedInfo() const { return FindInfo( GetSelectedSlot() ); } // null: the slot is empty
    static bool RefuseWithoutSaves( int iDialog ); // true: he has none, and is being told

private:
    const Tovak_Save_Game_Info* FindInfo( int iSlot ) const;
    void AddSlot( int iSlot );
    Tovak_Menu_Item_Value* AddDetail( int iLabelText, int iRow );
    void ShowSlot();

    bool m_bSaves = false; // else it loads
    std::optional<Tovak_Save_Game_Info> m_xQuickSave;

    Tovak_Menu_ListBox* m_pxSlotList = nullptr;
    std::vector<Mireo_Menu_Item_Text*> m_apxDetails; // labels and values
    Tovak_Menu_Item_Value* m_pxMission = nullptr;
    Tovak_Menu_Item_Value* m_pxSavesLeft = nullptr;
    Tovak_Menu_Item_Value* m_pxDifficulty = nullptr;
    Tovak_Menu_Item_Value* m_pxFame = nullptr;
    Mireo_Menu_Item_Text* m_pxEmptyNotice = nullptr;
};

class Tovak_Menu_SaveGame : public Tovak_Menu_SaveSlots
{
public:
    explicit Tovak_Menu_SaveGame( bool bEndOfMission ) : m_bEndOfMission( bEndOfMission ) {}

    void Build() override;
    void OnEnter( bool bBack ) override;
    void HandleDataElement( int iData ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

private:
    void AskToOverwrite( const Tovak_Save_Game_Info& xInfo );

    const bool m_bEndOfMission; // the next mission starts from the save
};

class Tovak_Menu_LoadGame : public Tovak_Menu_SaveSlots
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void HandleDataElement( int iData ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;
};

class Tovak_Menu_FrontendLoadGame : public Tovak_Menu_SaveSlots
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void HandleDataElement( int iData ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;
};
