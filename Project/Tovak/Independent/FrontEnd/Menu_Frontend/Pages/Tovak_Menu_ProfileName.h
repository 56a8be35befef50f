#pragma once

// Takes the name of the profile that is being made, or another for one that is being edited. No two profiles have the same
// name, whatever its case.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "Game/Tovak_ProfileData.h"

class Tovak_Menu_Gadget_TextEntry;

class Tovak_Menu_ProfileName : public Tovak_Menu
{
public:
    void Build() override;

    void OnEnter( bool bBack ) override;
    void OnAccept() override;

    void HandleDataElement( int iData ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

private:
    using Name = std::array<Mireo_UnicodeChar, Tovak_ProfileData::MAX_NAME_LENGTH + 1>;

    bool IsRenaming() const { return m_eMenuId == TOVAK_MENU_PROFILE_RENAME; }
    Name GetTrimmedEntry() const;

    Name m_wszEntry{};
    Mireo_Menu_Item_Text* m_pxPrompt = nullptr;
    Tovak_Menu_Gadget_TextEntry* m_pxEntry = nullptr;
};
