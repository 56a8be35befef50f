#pragma once

// Writes a line of chat to everybody, to the team, or to one player.

#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_Page.h"
#include "Multiplayer/Mireo_Multiplayer_Comms_System.h"

class Tovak_Menu_Gadget_TextEntry;
class Tovak_Menu_Gadget_TextOptionSelector;

class Tovak_Menu_MP_Chat : public Tovak_Menu_MP_Page
{
public:
    void Build() override;
    void OnEnter( bool bBack ) override;
    void Update() override;
    void HandleDataElement( int iData ) override;

private:
    void ListPlayers(); // when somebody has come or gone
    Mireo_ChatMode GetMode() const;

    int m_iScope = 0; // among those that this game has
    int m_iAddressee = 0;
    std::vector<uint32_t> m_auPlayers;
    std::vector<const Mireo_UnicodeChar*> m_apwszNames;
    std::array<Mireo_UnicodeChar, Mireo_Multiplayer_Comms_System::MAX_LINE_SIZE> m_awcText{};

    Tovak_Menu_Gadget_TextOptionSelector* m_pxAddressee = nullptr;
    Tovak_Menu_Gadget_TextEntry* m_pxEntry = nullptr;
};
