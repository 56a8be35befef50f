#pragma once

// The base of the pages about the player's online account. What he types stands in fields that they share, and is gone when the
// menus close.

#include "Core/Mireo_Maths.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "Multiplayer/Mireo_GameSpy_GP.h"

class Mireo_Menu_Item_TextBox;
class Tovak_Menu_Gadget_TextEntry;
class Tovak_Menu_ListBox;
struct Tovak_ProfileData;

class Tovak_Menu_Online : public Tovak_Menu
{
public:
    // The number of the dialog that asks for a field.
    enum Field : int
    {
        EMAIL,
        NICKNAME,
        PASSWORD,
        PASSWORD_AGAIN,
        NUMBER_OF_FIELDS
    };

    ~Tovak_Menu_Online() override { ClearAccount(); }

    void Update() override;
    void HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer ) override;

protected:
    using Text = std::array<Mireo_UnicodeChar, Mireo_GameSpy_GP::NICKNAME_SIZE>;

    // For Build
    Mireo_Menu_Item_Text* AddLine( int iText, const Mireo_Vector_2& xPosition = { 0.5f, 0.505f }, float fSize = 1.3f );
    void AddHeading( int iText );
    void AddEntry( Field eField, int iRow, std::span<Mireo_UnicodeChar> awcBuffer, Mireo_Menu_Item* pxForwardItem );
    Tovak_Menu_ListBox* AddNicknameList( const Mireo_Vector_2& xPosition, const Mireo_Vector_2& xSize );

    // Asks for free nicknames like that one, and lists them when they have come.
    static void RequestNicknames( Tovak_Menu_ListBox& xList );
    static void ListNicknames( Tovak_Menu_ListBox& xList );

    static Tovak_ProfileData* GetProfile(); // of the player whose account it is
    static void ClearAccount();
    static void StoreAccount( Tovak_ProfileData& xProfile );

    std::array<Tovak_Menu_Gadget_TextEntry*, NUMBER_OF_FIELDS> m_apxEntries = {};

    static inline std::array<Mireo_UnicodeChar, Mireo_GameSpy_GP::EMAIL_SIZE> s_wszEmail = {};
    static inline Text s_wszNickname = {}, s_wszPassword = {};
};
