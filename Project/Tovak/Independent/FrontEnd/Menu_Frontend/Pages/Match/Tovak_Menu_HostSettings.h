#pragma once

// The settings of a game that this machine hosts, on five pages that a selector turns. Before the game they go into the layer's
// options; over a running game they wait until it restarts or its match is over.
//
// Each mode keeps its own values. What the player hasn't touched stays exactly as it was stored, also where a row could only show
// it rounded.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "Game/Tovak_Game_Mode_Data.h"

class Tovak_Menu_Gadget_TextEntry;
class Tovak_Menu_OptionsList;
struct Tovak_HostSetting;

class Tovak_Menu_HostSettings : public Tovak_Menu
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void Update() override;
    void OnAccept() override;
    void HandleDataElement( int iData ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;
    void HandleInput( uint32_t uAction ) override;

private:
    // What a row's gadget is bound to.
    struct Value
    {
        int m_iNumber = 0;
        bool m_bFlag = false; // of a switch, in place of the number
        int m_iLoaded = 0;    // as it was first shown
    };
    using Name = std::array<Mireo_UnicodeChar, 16>;
    using Password = std::array<Mireo_UnicodeChar, Tovak_Game_Mode_Data::MAX_PASSWORD_LENGTH + 1>;

    void AddRows();
    void AddRow( const Tovak_HostSetting& xSetting, Value& xValue );
    void AddPageSelector();

    void LoadTexts();
    void LoadValues();
    void StoreTexts();
    void StoreValues();
    void SwitchMode();
    void ShowRows();
    void Accept();

    bool IsInGame() const { return m_eMenuId == TOVAK_MENU_INGAME_HOST_SETTINGS; }
    Tovak_Game_Mode_Data& GetSettings();
    int GetHostProfile() const;
    int GetValue( int iKey ) const;
    bool IsRowWanted( int iKey ) const;

    Tovak_Game_Mode_Data m_xNextSettings; // in a game: a copy, so that cancelling leaves no trace
    std::vector<Value> m_axValues;        // in the order of the table; the gadgets point into it
    int m_iPage = 0;
    int m_iShownPage = 0;
    Name m_wszName{}, m_wszLoadedName{};
    Password m_wszPassword{}, m_wszLoadedPassword{};

    Tovak_Menu_OptionsList* m_pxList = nullptr;
    Tovak_Menu_Gadget* m_pxPageSelector = nullptr;
    Tovak_Menu_Gadget_TextEntry* m_pxName = nullptr;
    Tovak_Menu_Gadget_TextEntry* m_pxPassword = nullptr;
};
