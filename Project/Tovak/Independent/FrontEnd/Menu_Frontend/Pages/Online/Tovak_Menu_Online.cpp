/*
 * Gives the account pages their common parts: labelled text entries, the list of suggested
 * nicknames, and the passage of texts between the shared fields and the player's profile. An entry
 * writes into a static buffer, so what is typed on one page can be read by the next. Suggestions
 * are asked for once and then looked for on every frame until they replace the waiting row. Update
 * drives the service, so a page with its own Update has to call this one too.
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_Online.h"

#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_OptionPage.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Tovak_Platform_Menu.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Menus/Mireo_Menu.h"

namespace
{
constexpr int ONLINE_TEXT_WAIT = 790;
constexpr float ONLINE_NICKNAME_SIZE = 1.0f;

// What a field is called, and the title of the dialog that asks for it.
constexpr int s_aiOnlineFieldTexts[Tovak_Menu_Online::NUMBER_OF_FIELDS] = { 767, 766, 768, 773 };

// The service is sent 8-bit texts.
bool Online_IsPlain( Mireo_UnicodeChar wcCharacter, int /*iIndex*/ )
{
    // Both ends count: the space (0x20) and the tilde (0x7E) pass, while 0x7F and an accented
    // letter such as 0xE9 are refused.
    return wcCharacter >= 0x20 && wcCharacter <= 0x7E;
}
}

// ---- Layout ----

Mireo_Menu_Item_Text* Tovak_Menu_Online::AddLine( int iText, const Mireo_Vector_2& xPosition, float fSize )
{
    return Tovak_Menu_System::AddText( *this, Mireo_LocalisedText::GetText( iText ), xPosition, fSize, TOVAK_MENU_FORMAT_CENTRE );
}

void Tovak_Menu_Online::AddHeading( int iText )
{
    Tovak_Menu_System::AddTitle( *this )->SetText( Mireo_LocalisedText::GetText( iText ) );
    Tovak_Menu_System::AddOnlineLogo( *this );
}

// The field's number does three jobs: it finds the label, it is the id of the dialog that asks for
// the text, and it is the slot in m_apxEntries. HandleDialogReturn relies on the last two being
// equal.
void Tovak_Menu_Online::AddEntry( Field eField, int iRow, std::span<Mireo_UnicodeChar> awcBuffer, Mireo_Menu_Item* pxForwardItem )
{
    const bool bPassword = eField == PASSWORD || eField == PASSWORD_AGAIN;
    Tovak_Menu_Item_TextEntry* const pxText =
        bPassword ? Tovak_Menu_Item_PasswordEntry::Create( *m_pxMenu ) : Tovak_Menu_Item_TextEntry::Create( *m_pxMenu );
    pxText->m_pfnFilter = Online_IsPlain;
    Tovak_Menu_Gadget_TextEntry* const pxEntry =
        Tovak_Platform_Menu::CreateTextEntryGadget( *this, pxText, iRow, pxForwardItem, awcBuffer, true );
    const int iText = s_aiOnlineFieldTexts[eField];
    Tovak_Menu_OptionRows::SetLabel( *pxEntry, iText );
    pxEntry->SetPrompt( eField, iText, iText );
    m_apxEntries[eField] = pxEntry;
}

Tovak_Menu_ListBox* Tovak_Menu_Online::AddNicknameList( const Mireo_Vector_2& xPosition, const Mireo_Vector_2& xSize )
{
    return m_pxMenu->Add<Tovak_Menu_ListBox>( xPosition, xSize, ONLINE_NICKNAME_SIZE );
}

// ---- A visit ----

void Tovak_Menu_Online::Update()
{
    // The service has its turn first, so what a derived page asks of it after this call is up to
    // date for the frame.
    Mireo_GameSpy_GP::Update();
    Tovak_Menu::Update();
}

void Tovak_Menu_Online::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    // Ids from 0 to 3 belong to the fields, so a page numbers its own dialogs from
    // NUMBER_OF_FIELDS on. A field that the page hasn't added is null here, and its id goes to the
    // base class.
    if ( iDialog >= 0 && iDialog < NUMBER_OF_FIELDS && m_apxEntries[iDialog] )
        m_apxEntries[iDialog]->TakePromptedText( eAnswer );
    else
        Tovak_Menu::HandleDialogReturn( iDialog, eAnswer );
}

// ---- Nicknames that are free ----

void Tovak_Menu_Online::RequestNicknames( Tovak_Menu_ListBox& xList )
{
    Mireo_GameSpy_GP::SuggestUniqueNicks( s_wszNickname.data() );
    xList.Clear();
    // Being unselectable is what marks this row as the waiting one; ListNicknames looks for just
    // that.
    xList.AddRow<Tovak_Menu_ListRow_Text>( Mireo_LocalisedText::GetText( ONLINE_TEXT_WAIT ) )->SetSelectable( false );
}

void Tovak_Menu_Online::ListNicknames( Tovak_Menu_ListBox& xList )
{
    const std::vector<std::u16string>* const paxNames = Mireo_GameSpy_GP::GetSuggestedNicks();
    const Mireo_Menu_ListRow* const pxFirst = xList.GetItem( 0 );
    // Nothing to do before the names have come, with an empty list, or when the first row is
    // selectable, which means that names already stand there. This makes the call harmless on
    // every frame.
    if ( !paxNames || !pxFirst || pxFirst->IsSelectable() )
        return;
    xList.Clear();
    for ( const std::u16string& xName : *paxNames )
        xList.AddRow<Tovak_Menu_ListRow_Text>( xName.c_str() )->m_fSize = ONLINE_NICKNAME_SIZE;
}

// ---- The account ----

Tovak_ProfileData* Tovak_Menu_Online::GetProfile()
{
    // The account is that of the first player. The result is tested for null before use, as there
    // may be no profile.
    return Tovak_Game_Profile_Manager::GetProfile( Tovak_Menu_System::GetOptionsForMenu().m_aiProfileIndex[0] );
}

// The fields are static, so this empties them for all the account pages at once, also when one of
// those pages is destroyed. Whole arrays are zeroed, not just the first character.
void Tovak_Menu_Online::ClearAccount()
{
    s_wszEmail = {};
    s_wszNickname = {};
    s_wszPassword = {};
}

void Tovak_Menu_Online::StoreAccount( Tovak_ProfileData& xProfile )
{
    // In an 8-bit format %S takes a 16-bit text; FillIn on the account page uses it the other way
    // round. Typed characters have passed Online_IsPlain, so each fits in 8 bits.
    Mireo_String::Format( xProfile.m_szEmail, "%S", s_wszEmail.data() );
    Mireo_String::Format( xProfile.m_szNickname, "%S", s_wszNickname.data() );
    Mireo_String::Format( xProfile.m_szPassword, "%S", s_wszPassword.data() );
    // Changes the profile in memory and doesn't save it. The page shown after a successful login
    // does that.
    xProfile.m_eOnlineAccount = TOVAK_ONLINE_ACCOUNT_STORED;
}
