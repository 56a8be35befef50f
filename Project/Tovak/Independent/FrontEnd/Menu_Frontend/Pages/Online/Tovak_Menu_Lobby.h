#pragma once

// What the pages inside the online lobby share: the chat of the room, its users, and what becomes of the connection. The lobby is
// open from the choice of a room until it is left backwards, or for a game.

#include "Core/Mireo_Maths.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

class Mireo_Menu_Item_Text;
class Tovak_Menu_Gadget_TextEntry;
class Tovak_Menu_Item_ChatWindow;
class Tovak_Menu_Item_Frame;
class Tovak_Menu_ListBox;

// Says what the player is waiting for, in front of everything else.
struct Tovak_Menu_LobbyStatus
{
    void Add( Tovak_Menu& xMenu, int iText, const Mireo_Vector_2& xPosition );
    void Show( bool bShow ) const;

    Mireo_Menu_Item_Text* m_pxText = nullptr;
    Tovak_Menu_Item_Frame* m_pxFrame = nullptr;
};

class Tovak_Menu_Lobby : public Tovak_Menu
{
public:
    static void Open();  // under the chosen profile's name
    static void Close(); // harmless when it isn't open

    void RefreshItems() override;
    void Update() override;
    void OnLeave( bool bBack ) override;
    void HandleInput( uint32_t uAction ) override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

protected:
    static constexpr Mireo_Vector_2 LIST_POSITION = { 0.1f, 0.47f }, LIST_SIZE = { 0.8f, 0.175f };

    void AddRoom( int iStatusText, int iListHeading ); // what is above the buttons
    void AddFrames();                                  // behind all else
    void SetTitle( const Mireo_UnicodeChar* wszFormat, int iText, const Mireo_UnicodeChar* wszName );
    void SendChat(); // what has been typed
    virtual void JoinStartedGame();

    Tovak_Menu_LobbyStatus m_xStatus;
    Tovak_Menu_Item_ChatWindow* m_pxChat = nullptr;
    Tovak_Menu_ListBox* m_pxUsers = nullptr;
    Tovak_Menu_Gadget_TextEntry* m_pxEntry = nullptr;

private:
    void ListUsers();
    void ActOnState();

    std::array<Mireo_UnicodeChar, 100> m_awcTyped{};
    std::array<Mireo_UnicodeChar, 80> m_awcTitle{};
    Mireo_Menu_Item_Text* m_pxTitle = nullptr;
    Mireo_Menu_Item_Text* m_pxChatHeading = nullptr;
    Mireo_Menu_Item_Text* m_pxEntryHeading = nullptr;
};
