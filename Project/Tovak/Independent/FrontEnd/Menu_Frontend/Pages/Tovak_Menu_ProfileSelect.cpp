/*
 * Lets a player choose, create, edit or delete a profile, in seven variants that s_axKinds tells
 * apart by menu id. OnEnter sets up the pages that follow, fills the sorted list and may pass
 * straight on. From then on m_iProfile, the manager's index of the highlighted profile, is what
 * the buttons act on. New and Edit open layers: HandleDataElement notes the request, OnSuspend
 * prepares the working profile for it, and OnLayerClosed stores the result or drops it. OnAccept
 * records the choice in the options and applies the profile's settings.
 */
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_ProfileSelect.h"

#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "Core/Tovak_Core_Network.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_HumanModel.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox_Profile.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_ProfileSummary.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Menus/Mireo_Menu_Item_TextBox.h"
#include "Sound/Mireo_Sound_System.h"

#include <algorithm>
#include <numeric>

// What sets one variant of the page apart. Build points m_pxKind at the row for its menu id, and
// the other methods ask that row instead of testing the id.
struct Tovak_Menu_ProfileSelect_Kind
{
    Tovak_Menu_Id m_eId;
    int m_iTitle;
    unsigned int m_uTraits;
    Tovak_Menu_Id m_eAfterTransit; // where the transit page leads from here
    Tovak_Menu_Caption m_xSelectCaption;
    Tovak_Menu_Operation m_xSelect;
};

namespace
{
using Profiles = Tovak_Game_Profile_Manager;

// A new profile takes two layers: ELEMENT_NEW goes with the check for room, ELEMENT_CREATE with
// the name that is asked for afterwards.
enum ProfileSelect_Element
{
    ELEMENT_NEW,
    ELEMENT_EDIT,
    ELEMENT_DELETE,
    ELEMENT_CREATE
};

// The id carries what is to happen after a deletion; AskToDelete picks it and HandleDialogReturn
// acts on it.
enum ProfileSelect_Dialog
{
    DIALOG_DELETE_AND_LEAVE = 1,
    DIALOG_DELETE_AND_STAY = 2
};

enum ProfileSelect_Trait : unsigned int
{
    SKIPS = 1 << 0,   // it is passed when a profile is chosen already
    CREATES = 1 << 1, // it has a button for a new profile
    MANAGES = 1 << 2, // nobody is about to play: any profile may be deleted, and that leaves the page
    IS_WIDE = 1 << 3  // its details are a little wider
};

// The transit page is shared, so this works only after PrepareRoad has told it where to lead.
constexpr Tovak_Menu_Operation GO_ON = { TOVAK_MENU_OP_GOTO, TOVAK_MENU_PC_TRANSIT };
constexpr Tovak_Menu_Operation GO_TO_ACCOUNT = { TOVAK_MENU_OP_GOTO, TOVAK_MENU_ONLINE_ACCOUNT };
constexpr Tovak_Menu_Operation GO_TO_RECORDS = { TOVAK_MENU_OP_GOTO, TOVAK_MENU_RECORDS_CHOICE };
constexpr Tovak_Menu_Operation GO_TO_NETWORK =
    Tovak_Menu_Operation::Conditional( TOVAK_MENU_CONDITION_INTERNET_GAME, TOVAK_MENU_PC_TRANSIT, TOVAK_MENU_MP_ENTRY );

// The element and the return flag travel in one integer, so the element ids must stay clear of the
// flag's bits.
constexpr Tovak_Menu_Operation OpenAbove( Tovak_Menu_Id eMenu, int iElement )
{
    return { TOVAK_MENU_OP_DATA_PUSH_LAYER, eMenu, iElement | TOVAK_MENU_RETURN_FORWARD_IF_ACCEPTED };
}
constexpr Tovak_Menu_Operation CHECK_ROOM = OpenAbove( TOVAK_MENU_PROFILE_CREATE, ELEMENT_NEW );
constexpr Tovak_Menu_Operation CREATE = OpenAbove( TOVAK_MENU_PROFILE_NAME, ELEMENT_CREATE );
constexpr Tovak_Menu_Operation EDIT = OpenAbove( TOVAK_MENU_PROFILE_SUMMARY, ELEMENT_EDIT );

// clang-format off
constexpr Tovak_Menu_ProfileSelect_Kind s_axKinds[] =
{   // id                               title traits                     after the transit page            the select button
    { TOVAK_MENU_PROFILE_SELECT_SINGLE,  7,   SKIPS | CREATES,           TOVAK_MENU_MISSION_SELECT,        2,                      GO_TO_ACCOUNT },
    { TOVAK_MENU_PROFILE_SELECT_MANAGE,  5,   SKIPS | CREATES | MANAGES, TOVAK_MENU_MAIN,                  4,                      EDIT },
    { TOVAK_MENU_PROFILE_SELECT_ONLINE,  6,   SKIPS,                     TOVAK_MENU_ONLINE_MISSION_SCORES, STANDARD_BUTTON_ACCEPT, GO_TO_RECORDS },
    { TOVAK_MENU_PROFILE_SELECT_COOP1,   8,   SKIPS | CREATES,           TOVAK_MENU_PROFILE_SELECT_COOP2,  2,                      GO_ON },
    { TOVAK_MENU_PROFILE_SELECT_COOP2,   9,           CREATES,           TOVAK_MENU_MISSION_SELECT,        2,                      GO_ON },
    { TOVAK_MENU_PROFILE_SELECT_NETWORK, 7,   SKIPS | CREATES | IS_WIDE, TOVAK_MENU_GROUP_ROOM_SELECT,     2,                      GO_TO_NETWORK },
    { TOVAK_MENU_PROFILE_SELECT_RECORD,  14,  CREATES | MANAGES | IS_WIDE, TOVAK_MENU_MAIN,                  15,                     GO_ON },
};

// While the player is on the road from a page, Back leads from one menu to another.
constexpr struct
{
    // PrepareRoad applies the rows whose m_eRoad is its own menu. TOVAK_MENU_MISSION_SELECT is
    // listed for two roads, so its way back is that of whichever of those pages was entered last.
    Tovak_Menu_Id m_eRoad, m_eFrom, m_eTo;
} s_axWaysBack[] =
{
    { TOVAK_MENU_PROFILE_SELECT_SINGLE,  TOVAK_MENU_MISSION_SELECT, TOVAK_MENU_PROFILE_SELECT_SINGLE },
    { TOVAK_MENU_PROFILE_SELECT_SINGLE,  TOVAK_MENU_ONLINE_ACCOUNT, TOVAK_MENU_PROFILE_SELECT_SINGLE },
    { TOVAK_MENU_PROFILE_SELECT_ONLINE,  TOVAK_MENU_PC_TRANSIT,     TOVAK_MENU_RECORDS_CHOICE },
    { TOVAK_MENU_PROFILE_SELECT_ONLINE,  TOVAK_MENU_ONLINE_ACCOUNT, TOVAK_MENU_RECORDS_CHOICE },
    { TOVAK_MENU_PROFILE_SELECT_COOP2,   TOVAK_MENU_MISSION_SELECT, TOVAK_MENU_PROFILE_SELECT_COOP2 },
    { TOVAK_MENU_PROFILE_SELECT_NETWORK, TOVAK_MENU_MP_ENTRY,       TOVAK_MENU_PROFILE_SELECT_NETWORK },
};
// clang-format on

constexpr int PAGE_TEXT_NEW = 1;
constexpr int PAGE_TEXT_DELETE = 3;
constexpr int TEXT_CHARACTER = 298;
constexpr int TEXT_DELETE_TITLE = 469;
constexpr int TEXT_DELETE_BODY = 470;
constexpr int TEXT_UNREADABLE = 1435;
constexpr int TEXT_DAMAGED = 1699;
constexpr int TEXT_NOT_DELETED_TITLE = 1691;
constexpr int TEXT_NOT_DELETED_BODY = 1692;
constexpr Tovak_Menu_ListBox_Profile::Headings DETAILS_HEADINGS = { 419, 422, 421, 420 };

// These lie on the papers and the photograph of the background picture.
constexpr Mireo_Vector_2 LIST_POSITION = { 0.08f, 0.25f }, LIST_SIZE = { 0.235f, 0.5f };
constexpr Mireo_Vector_2 DETAILS_POSITION = { 0.335f, 0.25f }, DETAILS_SIZE = { 0.287f, 0.5f },
                         WIDE_DETAILS_SIZE = { 0.3f, 0.5f };
constexpr Mireo_Vector_2 NOTICE_POSITION = { 0.335f, 0.35f }, NOTICE_SIZE = { 0.287f, 0.5f };
constexpr uint32_t NOTICE_COLOUR = 0xFF4F4F4F;
constexpr Mireo_Vector_2 PORTRAIT_POSITION = { 0.675f, 0.25f }, PORTRAIT_SIZE = { 0.248f, 0.5f };
constexpr float LIST_TEXT_SIZE = 1.0f;

// Dereferences without a test, so the index must be that of an existing profile. Where m_iProfile
// may be TOVAK_PROFILE_NONE, callers ask GetProfile first.
const Tovak_ProfileData& GetListed( int iProfile )
{
    return *Profiles::GetProfile( iProfile );
}

bool IsNamedBefore( int iProfile, int iOther )
{
    return Mireo_String::CompareIgnoreCase( GetListed( iProfile ).m_wszName, GetListed( iOther ).m_wszName ) < 0;
}

// As the list and the questions call it.
const Mireo_UnicodeChar* GetListedName( int iProfile )
{
    return GetListed( iProfile ).m_bValid ? GetListed( iProfile ).m_wszName : Mireo_LocalisedText::GetText( TEXT_DAMAGED );
}

// What there is one of on a machine follows the first player.
void ApplyMachineSettings( Tovak_ProfileData& xProfile )
{
    Mireo_Sound_System::SetCategoryVolume( MIREO_SOUND_CATEGORY_MASTER, xProfile.m_fSoundVolume );
    Mireo_Sound_System::SetCategoryVolume( MIREO_SOUND_CATEGORY_MUSIC, xProfile.m_fMusicVolume );
    xProfile.m_xGraphics.ApplyToDeviceOrTell();
    Tovak_Core_Network::s_bShowLatency = xProfile.m_bShowLatency;
    Tovak_Core_Network::s_bShowBandwidth = xProfile.m_bShowNetStats;
}
}

// ---- Layout ----

void Tovak_Menu_ProfileSelect::Build()
{
    // An id without a row falls back to the first one, so that m_pxKind can be used without a test
    // from here on.
    const auto xKind = std::ranges::find( s_axKinds, m_eMenuId, &Tovak_Menu_ProfileSelect_Kind::m_eId );
    const bool bKnown =
        MIREO_VERIFY( xKind != std::end( s_axKinds ), "Unknown type of profile select screen, update this switch" );
    m_pxKind = bKnown ? xKind : s_axKinds;

    Tovak_Menu_System::AddTitle( *this )->SetText( Tovak_Menu_Text_System::GetMenuText( m_eMenuId, m_pxKind->m_iTitle ) );
    m_pxModel = AddPortrait( *this );
    // The lists come before the buttons, because BuildButtons links m_pxProfileList with them;
    // both need m_pxKind.
    BuildLists();
    BuildButtons();
    SetFocusedGadget( m_pxProfileList );
}

// Uses nothing of this page but the menu it is given, so another menu can show the same portrait
// in the same place.
Tovak_Menu_Item_HumanModel* Tovak_Menu_ProfileSelect::AddPortrait( Tovak_Menu& xMenu )
{
    auto* const pxModel = xMenu.m_pxMenu->Add<Tovak_Menu_Item_HumanModel>( PORTRAIT_POSITION, PORTRAIT_SIZE );
    pxModel->SetCaption( Mireo_LocalisedText::GetText( TEXT_CHARACTER ) );
    pxModel->m_bSelectable = false;
    return pxModel;
}

void Tovak_Menu_ProfileSelect::BuildLists()
{
    m_pxProfileList = m_pxMenu->Add<Tovak_Menu_ListBox>( LIST_POSITION, LIST_SIZE, LIST_TEXT_SIZE );
    m_pxProfileList->SetColours( TOVAK_MENU_COLOUR_INK, TOVAK_MENU_COLOUR_FADED_INK, TOVAK_MENU_COLOUR_RED_INK,
                                 TOVAK_MENU_COLOUR_NORMAL );
    m_pxProfileList->SetFlashing( true, true, TOVAK_MENU_FLASH_SECONDS );
    m_pxProfileList->m_bAlwaysShowSelection = true; // the buttons act on it
    Tovak_Menu_System::AddListScrollBar( *this, *m_pxProfileList );

    m_pxDetailsList = m_pxMenu->Add<Tovak_Menu_ListBox_Profile>(
        DETAILS_POSITION, m_pxKind->m_uTraits & IS_WIDE ? WIDE_DETAILS_SIZE : DETAILS_SIZE, DETAILS_HEADINGS );
    // The other pages have no notice, which is why ShowDetails tests m_pxNotice for null.
    if ( !( m_pxKind->m_uTraits & MANAGES ) )
        return;

    m_pxNotice =
        Tovak_Menu_System::AddMessage( *this, Mireo_LocalisedText::GetText( TEXT_UNREADABLE ), NOTICE_POSITION, NOTICE_SIZE );
    m_pxNotice->SetColours( NOTICE_COLOUR, NOTICE_COLOUR, NOTICE_COLOUR );
    m_pxNotice->SetShadow( false ); // on light paper it would blur the letters
}

// Unless the page manages profiles, Delete is for unreadable ones only, and stands in the place of the button that chooses one.
void Tovak_Menu_ProfileSelect::BuildButtons()
{
    const bool bManages = m_pxKind->m_uTraits & MANAGES;
    Mireo_Menu_Item* const pxBack = AddButton( TOVAK_MENU_BACK_BUTTON );
    Mireo_Menu_Item* const pxNew =
        m_pxKind->m_uTraits & CREATES
            ? AddButton( { PLACE_POSITION, bManages ? BUTTON_POSITION_CENTRE_LEFT : BUTTON_POSITION_CENTRE, PAGE_TEXT_NEW,
                           CHECK_ROOM, AS_ACTION_2 } )
            : nullptr;
    // On a page that doesn't manage, this lies exactly where the select button does. That works
    // because ShowDetails makes at most one of the two available there: Select for a readable
    // profile, Delete for an unreadable one.
    m_pxDeleteButton = AddButton( { PLACE_POSITION, bManages ? BUTTON_POSITION_CENTRE_RIGHT : BUTTON_POSITION_RIGHT,
                                    PAGE_TEXT_DELETE, Tovak_Menu_Operation::Data( ELEMENT_DELETE ), AS_ACTION_3 } );
    // It answers to two callbacks. OnEnter uses ACTION_1 to press it on the player's behalf, which
    // still works where FORWARD is replaced below.
    m_pxSelectButton = AddButton(
        { PLACE_POSITION, BUTTON_POSITION_RIGHT, m_pxKind->m_xSelectCaption, m_pxKind->m_xSelect, AS_FORWARD | AS_ACTION_1 } );
    // Must follow the button above, which claims the same callback. On the managing page Select
    // opens the editor, so without this an accepted edit or a deletion would run forward into the
    // editor again instead of leaving through the transit page.
    if ( bManages )
        m_axStandardCallbacks[TOVAK_MENU_CALLBACK_FORWARD] = GO_ON;

    LinkLeftAndRight( { pxBack, m_pxProfileList, pxNew, m_pxDeleteButton, m_pxSelectButton }, RING );
    AddList( *m_pxProfileList, nullptr ); // a row only chooses
}

// ---- A visit ----

void Tovak_Menu_ProfileSelect::OnEnter( bool bBack )
{
    m_eRequest = REQUEST_NONE;
    Tovak_Menu_ProfileSummary::SetEditing( false );
    PrepareRoad();
    FillList();
    Tovak_Menu::OnEnter( bBack );

    const Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    // Coming forward, a player with nothing to choose goes straight to New where the page has it.
    // Coming back, or without New, the page is left, so that Back doesn't lead into making a
    // profile again.
    if ( !HasChoice() )
    {
        const bool bCreate = ( m_pxKind->m_uTraits & CREATES ) && !bBack;
        RunStandardCallback( bCreate ? TOVAK_MENU_CALLBACK_ACTION_2 : TOVAK_MENU_CALLBACK_BACK );
    }
    else if ( ( m_pxKind->m_uTraits & SKIPS ) && xOptions.m_bProfileChosen )
    {
        // FillList has highlighted the latest profile, which needn't be the chosen one, and the
        // callback acts on the highlighted one. A skipped page is passed in both directions; going
        // forward on Back would return the player to where he came from.
        Highlight( xOptions.m_aiProfileIndex[GetPlayer()] );
        RunStandardCallback( bBack ? TOVAK_MENU_CALLBACK_BACK : TOVAK_MENU_CALLBACK_ACTION_1 );
    }
}

void Tovak_Menu_ProfileSelect::Update()
{
    Tovak_Menu::Update();
    // The list box changes its selection by itself, so the page compares after each update as well
    // as after each input.
    SyncSelection();
}

void Tovak_Menu_ProfileSelect::OnAccept()
{
    const Tovak_ProfileData* const pxProfile = Profiles::GetProfile( m_iProfile );
    if ( !pxProfile ) // it has just been deleted
        return;

    Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    xOptions.m_aiProfileIndex[GetPlayer()] = m_iProfile;
    xOptions.m_iChosenPlayer = GetPlayer();
    // Only the first player's choice sets this. The second player's leaves it as it was, which |=
    // ensures.
    xOptions.m_bProfileChosen |= GetPlayer() == 0;
    xOptions.m_iSaveLoadPurpose = TOVAK_PURPOSE_PROFILE_CHOSEN;
    Profiles::SaveProfileOrTell( m_iProfile );

    Tovak_Game_Core::SetPlayerKeyConfig( GetPlayer(), pxProfile->m_xKeys );
    // Taken from index 0 even when the second player is the one accepting, whereas the keys above
    // are set for each player separately.
    if ( Tovak_ProfileData* const pxFirstPlayer = Profiles::GetProfile( xOptions.m_aiProfileIndex[0] ) )
        ApplyMachineSettings( *pxFirstPlayer );
}

// ---- Layers and dialogs above ----

void Tovak_Menu_ProfileSelect::OnSuspend()
{
    Tovak_ProfileData& xEdited = Tovak_Menu_System::GetOptionsForMenu().m_xProfile;
    if ( m_eRequest == REQUEST_CREATE )
        xEdited.InitialiseNew();
    else if ( m_eRequest == REQUEST_EDIT )
        xEdited.CopyFromManager( m_iProfile );
}

// After an accepted layer the menu system runs the forward callback, unless the page has opened the next layer.
void Tovak_Menu_ProfileSelect::OnLayerClosed( bool bCancelled )
{
    // Cleared before anything else, because opening the next layer below sets a new request that
    // must survive.
    const Request eRequest = std::exchange( m_eRequest, REQUEST_NONE );
    if ( bCancelled )
    {
        Tovak_Menu_System::RevertOptionsForMenu();
        // The revert may have undone what PrepareRoad wrote to the same options, so it is written
        // again.
        PrepareRoad();
        // In these cases OnEnter went into the layer without stopping here, or there is nothing to
        // show. A cancel therefore goes back past this page too.
        if ( Tovak_Menu_System::GetOptionsForMenu().m_bProfileChosen || !HasChoice() )
            RunStandardCallback( TOVAK_MENU_CALLBACK_BACK );
    }
    else if ( eRequest == REQUEST_ROOM )
    {
        // There is room, so the name is asked for next. This opens a second layer, and the method
        // runs again when that one closes.
        Tovak_Menu_System::DoOperation( CREATE );
    }
    else
    {
        // The new or changed name may alter the order, so the list is refilled before the stored
        // profile is highlighted. The forward callback that follows then takes this profile and
        // not the latest one.
        const int iStored = Profiles::StoreProfile( Tovak_Menu_System::GetOptionsForMenu().m_xProfile );
        FillList();
        Highlight( iStored );
    }
}

void Tovak_Menu_ProfileSelect::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    if ( !MIREO_VERIFY( iDialog == DIALOG_DELETE_AND_LEAVE || iDialog == DIALOG_DELETE_AND_STAY,
                        "Unrecognised dialog input number" ) ||
         eAnswer != TOVAK_MENU_ANSWER_ACCEPTED || !Profiles::GetProfile( m_iProfile ) )
        return;

    // A failed deletion leaves the list and the highlight as they were, so a notice is enough.
    if ( !DeleteHighlighted() )
        return Tovak_Menu_System::QueueNotice( TEXT_NOT_DELETED_TITLE, TEXT_NOT_DELETED_BODY );
    if ( iDialog == DIALOG_DELETE_AND_LEAVE )
    {
        Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
        // DeleteHighlighted has set m_iProfile to TOVAK_PROFILE_NONE, so OnAccept returns early on
        // the way out and doesn't mark a profile as chosen again.
        xOptions.m_aiProfileIndex[0] = 0;
        xOptions.m_bProfileChosen = false;
        RunStandardCallback( TOVAK_MENU_CALLBACK_FORWARD );
        return;
    }
    FillList();
    // For the second player one remaining profile isn't enough, as the first player holds it.
    if ( !HasChoice() )
        RunStandardCallback( TOVAK_MENU_CALLBACK_BACK );
}

// ---- Input ----

void Tovak_Menu_ProfileSelect::HandleDataElement( int iData )
{
    switch ( iData )
    {
    case ELEMENT_NEW: m_eRequest = REQUEST_ROOM; break;
    case ELEMENT_EDIT: m_eRequest = REQUEST_EDIT; break;
    case ELEMENT_CREATE: m_eRequest = REQUEST_CREATE; break;
    case ELEMENT_DELETE:
        // Delete stays available on a managing page even with nothing highlighted, so the profile
        // is checked before its name is put into the question.
        if ( Profiles::GetProfile( m_iProfile ) )
            AskToDelete();
        break;
    }
}

void Tovak_Menu_ProfileSelect::HandleInput( uint32_t uAction )
{
    Tovak_Menu::HandleInput( uAction );
    SyncSelection();
}

void Tovak_Menu_ProfileSelect::AskToDelete()
{
    Mireo_UnicodeChar wszTitle[80];
    Mireo_String::Format( wszTitle, Mireo_LocalisedText::GetText( TEXT_DELETE_TITLE ), GetListedName( m_iProfile ) );
    Tovak_Menu_System::StartDialog( wszTitle, Mireo_LocalisedText::GetText( TEXT_DELETE_BODY ),
                                    m_pxKind->m_uTraits & MANAGES ? DIALOG_DELETE_AND_LEAVE : DIALOG_DELETE_AND_STAY,
                                    TOVAK_MENU_DIALOG_YES_NO );
}

// ---- The steps of all that ----

// Tells the options who is choosing, and the pages that several roads share which one the player is on.
void Tovak_Menu_ProfileSelect::PrepareRoad() const
{
    Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    xOptions.m_bChoosingPlayer2 = GetPlayer() == 1;
    xOptions.m_bChoosingToPlay = !( m_pxKind->m_uTraits & MANAGES );

    Tovak_Menu_System::SetTransit( m_eMenuId, m_pxKind->m_eAfterTransit );
    for ( const auto& [eRoad, eFrom, eTo] : s_axWaysBack )
    {
        // A menu that can't be found is passed over, and rows of other roads leave their menus
        // untouched.
        if ( Tovak_Menu* const pxFrom = Tovak_Menu_System::FindMenu( eFrom ); pxFrom && eRoad == m_eMenuId )
            pxFrom->m_eBackMenu = eTo;
    }
}

// By name; the one that was played last is highlighted, and an unreadable one only when there is no other.
void Tovak_Menu_ProfileSelect::FillList()
{
    // m_aiListed turns a row into the manager's index. With Zoe, Ann and Max stored as 0, 1 and 2
    // it becomes 1, 2, 0, so the top row stands for profile 1. The stable sort keeps equal names
    // in the manager's order.
    m_aiListed.resize( Profiles::GetNumberOfProfiles() );
    std::iota( m_aiListed.begin(), m_aiListed.end(), 0 );
    std::ranges::stable_sort( m_aiListed, IsNamedBefore );

    // The second player sees the first one's profile in the list but can't select it. For the
    // first player no row is taken.
    const int iTaken = GetPlayer() == 1 ? Tovak_Menu_System::GetOptionsForMenu().m_aiProfileIndex[0] : TOVAK_PROFILE_NONE;
    int iLatest = TOVAK_PROFILE_NONE;
    m_pxProfileList->Clear();
    for ( const int iProfile : m_aiListed )
    {
        auto* const pxRow = m_pxProfileList->AddRow<Tovak_Menu_ListRow_Text>( GetListedName( iProfile ) );
        pxRow->m_fSize = LIST_TEXT_SIZE;
        pxRow->m_iFormat = TOVAK_MENU_FORMAT_TOP_LEFT | MIREO_TEXTFORMAT_WORDWRAP;
        pxRow->SetSelectable( iProfile != iTaken );
        // Pairs compare their first members first, and false is less than true. A readable profile
        // saved last year thus outranks an unreadable one saved today; among equals in that
        // respect the later save wins, and on a tie the one listed first.
        const auto fnGetRank = []( int i ) {
            return std::pair( GetListed( i ).m_bValid, GetListed( i ).m_xLastSaved.GetMoment() );
        };
        if ( iProfile != iTaken && ( iLatest == TOVAK_PROFILE_NONE || fnGetRank( iProfile ) > fnGetRank( iLatest ) ) )
            iLatest = iProfile;
    }
    Highlight( iLatest );
}

void Tovak_Menu_ProfileSelect::Highlight( int iProfile )
{
    m_iProfile = iProfile;
    // A profile that isn't listed gives the index after the last row, which is 0 for an empty
    // list.
    m_pxProfileList->SetSelectedIndex( int( std::ranges::find( m_aiListed, iProfile ) - m_aiListed.begin() ) );
    ShowDetails();
}

void Tovak_Menu_ProfileSelect::SyncSelection()
{
    const Mireo_Menu_ListRow* const pxRow = m_pxProfileList->GetSelectedItem();
    // With no row, or a taken one, m_iProfile keeps its value, so the buttons don't act on a
    // profile that may not be chosen.
    if ( !pxRow || !pxRow->IsSelectable() )
        return;

    // Rows and m_aiListed must be filled and cleared together, or this index would point at the
    // wrong profile or past the end.
    const int iSelected = m_aiListed[m_pxProfileList->GetSelectedIndex()];
    // This runs on each update, so the details are rebuilt only when the selection has really
    // changed.
    if ( std::exchange( m_iProfile, iSelected ) != iSelected )
        ShowDetails();
}

void Tovak_Menu_ProfileSelect::ShowDetails()
{
    // There are three cases: a readable profile fills the details and allows Select, an unreadable
    // one brings up the notice and allows Delete, and with none both flags are false and the
    // details stay empty.
    const Tovak_ProfileData* const pxProfile = Profiles::GetProfile( m_iProfile );
    const bool bSound = pxProfile && pxProfile->m_bValid;
    const bool bUnreadable = pxProfile && !pxProfile->m_bValid;

    m_pxDetailsList->Clear();
    if ( bSound )
        m_pxDetailsList->Show( *pxProfile );
    // For a skin that fails the test, or with no profile, the portrait keeps the character it
    // showed before.
    if ( pxProfile && Tovak_Animation::IsSkinValidForMultiplayer( pxProfile->m_iSkin ) )
        m_pxModel->SetCharacter( pxProfile->m_iSkin );

    if ( m_pxNotice )
        m_pxNotice->m_bHidden = !bUnreadable;
    m_pxSelectButton->SetAvailable( bSound );
    m_pxDeleteButton->SetAvailable( bUnreadable || ( m_pxKind->m_uTraits & MANAGES ) );
    // Comes after the availability is set, because the button that has the focus may be one that
    // has just gone.
    LeaveHiddenItem( m_pxProfileList );
}

// The last profile takes the place of the deleted one, and whoever has chosen it follows it there.
bool Tovak_Menu_ProfileSelect::DeleteHighlighted()
{
    if ( !Profiles::DeleteProfile( m_iProfile ) )
        return false;
    // Must follow the deletion, when the new count equals the old index of the last profile. If 1
    // of 4 is deleted, the count is 3 and profile 3 has moved to 1, so each player's 3 becomes 1.
    // If the last one is deleted, 3 is replaced by 3 and nothing changes.
    std::ranges::replace( Tovak_Menu_System::GetOptionsForMenu().m_aiProfileIndex, Profiles::GetNumberOfProfiles(), m_iProfile );
    // The old indices no longer fit the manager. The list stays empty until FillList is called,
    // which HandleDialogReturn does when the page stays open.
    m_aiListed.clear();
    m_pxProfileList->Clear();
    Highlight( TOVAK_PROFILE_NONE );
    return true;
}

bool Tovak_Menu_ProfileSelect::HasChoice() const
{
    // Each player needs a profile of his own: player 0 needs at least one to exist, player 1 at
    // least two.
    return Profiles::GetNumberOfProfiles() > GetPlayer();
}
