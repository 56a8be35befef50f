/*
 * Edits the name in the working profile of the menu's options. OnEnter puts the present name into
 * the entry, HandleDataElement compares the trimmed entry with the stored profiles, and OnAccept
 * writes it to the working profile. Accept therefore sends a data element instead of moving on
 * directly, so that a name in use can stop it with a dialog. One class serves both new and
 * existing profiles: a rename accepts its layer, while a new profile goes on to the next page.
 */
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_ProfileName.h"

#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_ProfileSummary.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Tovak_Platform_Menu.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"

namespace
{
// Both ids are 0 without a clash, as elements arrive in HandleDataElement and dialogs in
// HandleDialogReturn.
constexpr int NAME_ELEMENT_ACCEPT = 0;
constexpr int DIALOG_NAME_IN_USE = 0;

// clang-format off
constexpr Tovak_Menu_Button s_axNameButtons[] =
{   // place          which                   caption              operation                                          callbacks
    { PLACE_STANDARD, STANDARD_BUTTON_CANCEL, CAPTION_OF_ITS_TYPE, { TOVAK_MENU_OP_CANCEL_LAYER },                    AS_BACK },
    { PLACE_STANDARD, STANDARD_BUTTON_ACCEPT, CAPTION_OF_ITS_TYPE, Tovak_Menu_Operation::Data( NAME_ELEMENT_ACCEPT ), AS_FORWARD },
};
// clang-format on

constexpr int PROFILE_TEXT_NAME_PROMPT = 426;
constexpr int PROFILE_TEXT_NAME_HINT = 427;
constexpr int PROFILE_TEXT_FIRST_PLAYERS_NAME = 428;
constexpr int PROFILE_TEXT_SECOND_PLAYERS_NAME = 429;
constexpr int PROFILE_TEXT_NAME_IN_USE_TITLE = 430;
constexpr int PROFILE_TEXT_NAME_IN_USE_BODY = 431;

constexpr int NAME_ENTRY_ROW = 4;
constexpr float NAME_PROMPT_Y = 0.335f;
constexpr Mireo_Vector_2 NAME_HINT_POSITION = { TOVAK_MENU_COLUMN_CENTRE, 0.525f };
constexpr Mireo_Vector_2 NAME_FRAME_POSITION = { 0.15f, 0.25f }, NAME_FRAME_SIZE = { 0.7f, 0.35f };

int GetPromptText( const Tovak_Game_Options& xOptions )
{
    if ( !xOptions.m_bChoosingToPlay )
        return PROFILE_TEXT_NAME_PROMPT;
    return xOptions.m_bChoosingPlayer2 ? PROFILE_TEXT_SECOND_PLAYERS_NAME : PROFILE_TEXT_FIRST_PLAYERS_NAME;
}

// The profile's own index is left out, so that it may keep its name or change only the case: Ann
// may become ANN unless another profile is called ann.
bool IsNameOfAnother( const Mireo_UnicodeChar* wszName, int iOwnIndex )
{
    for ( int i = 0; i < Tovak_Game_Profile_Manager::GetNumberOfProfiles(); ++i )
    {
        if ( i != iOwnIndex &&
             Mireo_String::CompareIgnoreCase( Tovak_Game_Profile_Manager::GetProfile( i )->m_wszName, wszName ) == 0 )
            return true;
    }
    return false;
}
}

void Tovak_Menu_ProfileName::Build()
{
    m_pxPrompt = Tovak_Menu_System::AddTitle( *this );
    m_pxPrompt->m_xPosition.y = NAME_PROMPT_Y;
    Tovak_Menu_System::AddText( *this, Mireo_LocalisedText::GetText( PROFILE_TEXT_NAME_HINT ), NAME_HINT_POSITION,
                                TOVAK_MENU_TEXT_SIZE_SMALL, TOVAK_MENU_FORMAT_CENTRE );

    // The buttons come in the order of s_axNameButtons, so back() is Accept and front() is Cancel.
    // Reordering that table would swap their parts here.
    const std::vector<Mireo_Menu_Item_Button*> apxButtons = AddButtons( s_axNameButtons );
    Mireo_Menu_Item_Button* const pxAccept = apxButtons.back();
    Tovak_Menu_Item_TextEntry* const pxText = Tovak_Menu_Item_TextEntry::Create( *m_pxMenu );
    // Accept must exist before this call, which takes it as an argument. m_wszEntry is the text
    // that GetTrimmedEntry reads later.
    m_pxEntry = Tovak_Platform_Menu::CreateTextEntryGadget( *this, pxText, NAME_ENTRY_ROW, pxAccept, m_wszEntry, false );
    // Steady, to be read while typing.
    pxText->SetColours( TOVAK_MENU_COLOUR_NORMAL, TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_WHITE );
    LinkUpAndDown( { m_pxEntry, pxAccept, apxButtons.front() }, RING );
    LinkLeftAndRight( apxButtons, RING );

    m_pxMenu->Add<Tovak_Menu_Item_Frame>( NAME_FRAME_POSITION, NAME_FRAME_SIZE );
}

void Tovak_Menu_ProfileName::OnEnter( bool bBack )
{
    const Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    // A rename keeps the title that AddTitle gave it in Build.
    if ( !IsRenaming() )
        m_pxPrompt->SetText( Mireo_LocalisedText::GetText( GetPromptText( xOptions ) ) );
    Tovak_Menu_ProfileSummary::SetEditing( IsRenaming() );

    m_pxEntry->SetText( xOptions.m_xProfile.m_wszName );
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_ProfileName::OnAccept()
{
    Tovak_ProfileData& xProfile = Tovak_Menu_System::GetOptionsForMenu().m_xProfile;
    // GetTrimmedEntry returns a temporary array, which lives until the end of this statement. Its
    // data() may be passed on here but not kept in a pointer.
    xProfile.SetName( GetTrimmedEntry().data() );
    // Follows SetName, since the flags are to be those of the new name.
    xProfile.CheckNameFlags();
}

void Tovak_Menu_ProfileName::HandleDataElement( int iData )
{
    if ( iData != NAME_ELEMENT_ACCEPT )
        return;

    // The profile's index keeps a rename from colliding with itself. When the name is taken no
    // operation is run, so the player stays on the page to change it.
    if ( IsNameOfAnother( GetTrimmedEntry().data(), Tovak_Menu_System::GetOptionsForMenu().m_xProfile.m_iIndex ) )
        Tovak_Menu_System::StartDialogById( PROFILE_TEXT_NAME_IN_USE_TITLE, PROFILE_TEXT_NAME_IN_USE_BODY, DIALOG_NAME_IN_USE,
                                            TOVAK_MENU_DIALOG_OK );
    else
        Tovak_Menu_System::DoOperation( IsRenaming() ? TOVAK_MENU_OP_ACCEPT_LAYER : TOVAK_MENU_OP_NEXT );
}

void Tovak_Menu_ProfileName::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    // The notice of a name in use has only an OK, which calls for no action. Other dialogs go to
    // the base class.
    if ( iDialog != DIALOG_NAME_IN_USE )
        Tovak_Menu::HandleDialogReturn( iDialog, eAnswer );
}

Tovak_Menu_ProfileName::Name Tovak_Menu_ProfileName::GetTrimmedEntry() const
{
    // Works on a copy, so that trimming leaves the text in the entry alone. The trimmed text may
    // begin inside that copy, hence the second array, which starts with the first letter kept. If
    // TrimWide gives null, the zeroed array stands for an empty name.
    Name awcEntry = m_wszEntry, awcTrimmed{};
    if ( const Mireo_UnicodeChar* const wszTrimmed = Mireo_String::TrimWide( awcEntry.data(), Mireo_String::TRIM_BOTH ) )
        Mireo_String::Copy( awcTrimmed, wszTrimmed );
    return awcTrimmed;
}
