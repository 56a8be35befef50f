#pragma once

// The keys of the player's actions, eight to a page. Actions without a row keep theirs, but leaning takes the keys of the next
// and the previous item.

#include "Entity/Player/Tovak_PlayerKeyConfig.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_KeyBinding.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Numbers.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_OptionPage.h"

class Tovak_Menu_Controls final : public Tovak_Menu_KeyPage, public Tovak_Menu_Paged
{
public:
    explicit Tovak_Menu_Controls( bool bInGame ) : m_xProfile( bInGame ) {}

    void Build() override;
    void OnEnter( bool bBack ) override;
    void Update() override;
    void OnAccept() override;
    void HandleDataElement( int iData ) override;

    void SetPage( int iPage ) override;
    void SwapKey( int iKey, int iReplacement ) override;

private:
    void AddThrowRows();

    Tovak_Menu_EditedProfile m_xProfile;
    Tovak_PlayerKeyConfig m_xEdited;
    std::vector<Tovak_Menu_Gadget*> m_apxBindings;
    std::vector<Mireo_Menu_Item_Text*> m_apxThrowTexts; // on the last page; they only tell
    Mireo_Menu_Item_Text* m_pxThrowKey = nullptr;
    Mireo_Menu_Item_Text* m_pxPowerThrowKey = nullptr;
};
