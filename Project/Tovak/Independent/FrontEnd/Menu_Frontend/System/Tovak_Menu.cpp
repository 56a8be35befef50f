/*
 * Gives pages their common behaviour: buttons made from table rows, links for the arrow keys, and
 * a visit's default steps. Buttons and gadgets are added while the page is built. OnEnter then
 * notes which gadget is selected, and Update compares that with the present selection in each
 * frame to tell gadgets of a change in focus. Input goes to the lists first and then to the
 * focused gadget. Operations, from buttons, standard callbacks or automatic ones, are left to
 * Tovak_Menu_System.
 */
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Button.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "FrontEnd/Tovak_Platform_Menu.h"
#include "Menus/Mireo_Menu.h"

using Tovak_Menu_Link = Mireo_Menu_Item* Mireo_Menu_Item::*;

// The member pointers let one walk serve both axes. Elements without an item are skipped, and
// their neighbours joined. For A, B, C a chain sets A-B and B-C and clears A's previous link, but
// leaves C's next link as it was; a ring also joins C and A. A single item in a ring leads to
// itself.
static void LinkNeighbours( const Tovak_Menu_Elements& axElements, Tovak_Menu::Linking eLinking, Tovak_Menu_Link ppxPrevious,
                            Tovak_Menu_Link ppxNext )
{
    Mireo_Menu_Item* pxFirst = nullptr;
    Mireo_Menu_Item* pxLast = nullptr;
    for ( const Tovak_Menu_Element& xElement : axElements )
    {
        Mireo_Menu_Item* const pxItem = xElement.GetItem();
        if ( !pxItem )
            continue;

        pxItem->*ppxPrevious = pxLast;
        ( pxLast ? pxLast->*ppxNext : pxFirst ) = pxItem;
        pxLast = pxItem;
    }
    if ( pxFirst && eLinking == Tovak_Menu::RING )
    {
        pxFirst->*ppxPrevious = pxLast;
        pxLast->*ppxNext = pxFirst;
    }
}

static Tovak_Menu_Item_Button* PlaceButton( Tovak_Menu& xMenu, const Tovak_Menu_Button& xButton )
{
    if ( xButton.m_ePlace == PLACE_STANDARD )
        return Tovak_Menu_System::CreateStandardButton( xMenu, Tovak_Menu_StandardButton( xButton.m_iPlace ), false );
    if ( xButton.m_ePlace == PLACE_POSITION )
        return Tovak_Menu_System::CreatePositionedButton( xMenu, Tovak_Menu_ButtonPosition( xButton.m_iPlace ),
                                                          xButton.m_xOperation, nullptr, false );

    auto* const pxButton = xMenu.m_pxMenu->Add<Tovak_Menu_Item_Button>( xButton.m_xOperation );
    Tovak_Menu_System::StyleListText( *pxButton, xMenu, 0, xButton.m_iPlace, STYLE_PLAIN );
    return pxButton;
}

static const Mireo_UnicodeChar* GetCaption( Tovak_Menu_Id eMenu, const Tovak_Menu_Button& xButton )
{
    const int iText = xButton.m_xCaption.m_iText;
    switch ( xButton.m_xCaption.m_eSource )
    {
    case Tovak_Menu_Caption::PAGE: return Tovak_Menu_Text_System::GetMenuText( eMenu, iText );
    case Tovak_Menu_Caption::LOCALISED: return Mireo_LocalisedText::GetText( iText );
    case Tovak_Menu_Caption::STANDARD: return Tovak_Menu_Text_System::GetStandardButtonText( Tovak_Menu_StandardButton( iText ) );
    case Tovak_Menu_Caption::ITS_TYPE: break;
    }
    // Here the place is read as a button type, which holds for PLACE_STANDARD alone:
    // BUTTON_POSITION_RIGHT and STANDARD_BUTTON_CANCEL are both 1, so a positioned button would
    // get the caption of Cancel.
    return Tovak_Menu_Text_System::GetStandardButtonText( Tovak_Menu_StandardButton( xButton.m_iPlace ) );
}

Tovak_Menu::Tovak_Menu() : m_pxMenu( std::make_unique<Mireo_Menu>() ) {}

// Defined here, where Mireo_Menu is a complete type; the header only declares it, and the
// unique_ptr needs the whole class to delete it.
Tovak_Menu::~Tovak_Menu() = default;

std::vector<Mireo_Menu_Item_Button*> Tovak_Menu::AddButtons( std::span<const Tovak_Menu_Button> axButtons )
{
    std::vector<Mireo_Menu_Item_Button*> apxButtons;
    // A button that couldn't be made stays in the result as null, so that indices still match the
    // table.
    for ( const Tovak_Menu_Button& xButton : axButtons )
        apxButtons.push_back( AddButton( xButton ) );
    return apxButtons;
}

Mireo_Menu_Item_Button* Tovak_Menu::AddButton( const Tovak_Menu_Button& xButton )
{
    Tovak_Menu_Item_Button* const pxButton = PlaceButton( *this, xButton );
    if ( !pxButton )
        return nullptr;

    pxButton->SetText( GetCaption( m_eMenuId, xButton ) );
    Tovak_Menu_System::CreateButtonFrame( *pxButton, *this,
                                          xButton.m_ePlace == PLACE_ROW ? TOVAK_MENU_BAR_COLUMN : TOVAK_MENU_BAR_FITTED );
    pxButton->m_xCallback = Tovak_Menu_System::MakeOperation( xButton.m_xOperation );
    pxButton->m_eGoal = xButton.m_eGoal;
    for ( int iCallback = 0; iCallback < TOVAK_MENU_CALLBACK_COUNT; ++iCallback )
    {
        // AS_FORWARD | AS_ACTION_1 is 2 | 4 = 6, which fills slots 1 and 2. Where two buttons name
        // the same callback, the one added later takes it over.
        if ( xButton.m_uCallbacks & 1u << iCallback )
            m_axStandardCallbacks[iCallback] = xButton.m_xOperation;
    }
    return pxButton;
}

void Tovak_Menu::AddGadget( std::unique_ptr<Tovak_Menu_Gadget> pxGadget )
{
    // Put at the front, so the newest gadget is updated first and found first by GetFocusedGadget.
    // The insertion invalidates iterators, so no gadget may be added from within the loops over
    // this vector.
    if ( MIREO_VERIFY( pxGadget, "invalid gadget?" ) )
        m_apxGadgets.insert( m_apxGadgets.begin(), std::move( pxGadget ) );
}

void Tovak_Menu::SetFocusedGadget( Tovak_Menu_Element xElement )
{
    m_pxMenu->SetDefaultItem( xElement.GetItem() );
    // No OnFocus is sent here; OnEnter does that for the gadget it finds selected.
    m_pxFocusedGadget = xElement.m_pxGadget;
}

void Tovak_Menu::LeaveHiddenItem( Tovak_Menu_Element xElement )
{
    if ( const Mireo_Menu_Item* const pxSelected = m_pxMenu->GetSelectedItem(); pxSelected && pxSelected->m_bHidden )
        SetFocusedGadget( xElement );
}

void Tovak_Menu::LinkUpAndDown( const Tovak_Menu_Elements& axElements, Linking eLinking )
{
    LinkNeighbours( axElements, eLinking, &Mireo_Menu_Item::m_pxUp, &Mireo_Menu_Item::m_pxDown );
}

void Tovak_Menu::LinkLeftAndRight( const Tovak_Menu_Elements& axElements, Linking eLinking )
{
    LinkNeighbours( axElements, eLinking, &Mireo_Menu_Item::m_pxLeft, &Mireo_Menu_Item::m_pxRight );
}

void Tovak_Menu::OnEnter( bool /*bBack*/ )
{
    m_pxFocusedGadget = GetFocusedGadget();
    for ( const auto& pxGadget : m_apxGadgets )
        pxGadget->OnMenuEnter();
    // Comes after the loop, so that each gadget has had its OnMenuEnter before one of them gets
    // the focus.
    if ( m_pxFocusedGadget )
        m_pxFocusedGadget->OnFocus();
}

void Tovak_Menu::Update()
{
    if ( Tovak_Menu_Gadget* const pxFocused = GetFocusedGadget(); pxFocused != m_pxFocusedGadget )
    {
        // The old gadget is told first, so two gadgets don't hold the focus at once.
        if ( m_pxFocusedGadget )
            m_pxFocusedGadget->OnLoseFocus();
        if ( pxFocused )
            pxFocused->OnFocus();
        m_pxFocusedGadget = pxFocused;
    }
    for ( const auto& pxGadget : m_apxGadgets )
        pxGadget->Update();
    UpdatePlatform();
    UpdateLists();
}

void Tovak_Menu::UpdatePlatform()
{
    if ( !m_pxProfileLabel )
        return;

    Tovak_Platform_Menu::WriteProfileLabel( m_wszProfileLabel );
    m_pxProfileLabel->SetText( m_wszProfileLabel.data() );
}

void Tovak_Menu::ExitItems( bool /*bBack*/ )
{
    for ( const auto& pxGadget : m_apxGadgets )
        pxGadget->OnMenuExit();
}

void Tovak_Menu::HandleDialogReturn( int iDialog, Tovak_Menu_Answer /*eAnswer*/ )
{
    // Reached when a page opens a dialog but doesn't override this; such a page must handle the
    // answer itself.
    MIREO_FAIL( "Menu didn't handle dialog <%d> returning", iDialog );
}

void Tovak_Menu::HandleInput( uint32_t uAction )
{
    if ( !MoveInList( uAction ) && m_pxFocusedGadget )
        m_pxFocusedGadget->HandleInput( uAction );
}

Tovak_Menu_BackKey Tovak_Menu::GetBackKeyKind() const
{
    // Used without a null check: the catalogue has a row for each id, TOVAK_MENU_NONE included, so
    // m_eMenuId must simply be a real id.
    return Tovak_Menu_Catalogue::Find( m_eMenuId )->m_eBackKey;
}

bool Tovak_Menu::RunStandardCallback( Tovak_Menu_Callback eCallback )
{
    if ( !m_bAcceptInput || !m_axStandardCallbacks[eCallback] )
        return false;

    Tovak_Menu_System::DoOperation( *m_axStandardCallbacks[eCallback] );
    return true;
}

void Tovak_Menu::RunAutoOperationOnEnter()
{
    if ( m_xAutoOperationOnEnter )
        Tovak_Menu_System::DoOperation( *m_xAutoOperationOnEnter );
}

void Tovak_Menu::RunAutoOperationOnExit()
{
    // Put aside while it runs, for it may well leave the page, which would run it again.
    if ( const std::optional<Tovak_Menu_Operation> xOperation = std::exchange( m_xAutoOperationOnExit, std::nullopt ) )
    {
        Tovak_Menu_System::DoOperation( *xOperation );
        // Put back for the next visit. This also replaces an exit operation that was set while the
        // old one ran.
        m_xAutoOperationOnExit = xOperation;
    }
}

Tovak_Menu_Gadget* Tovak_Menu::GetFocusedGadget() const
{
    const auto xFound = std::ranges::find_if( m_apxGadgets, []( const auto& pxGadget ) { return pxGadget->IsSelected(); } );
    return xFound != m_apxGadgets.end() ? xFound->get() : nullptr;
}
