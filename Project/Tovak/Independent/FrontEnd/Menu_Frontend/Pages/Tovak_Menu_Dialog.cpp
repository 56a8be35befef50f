/*
 * Builds the dialogs and notices, which share one layout and differ by menu id in their buttons,
 * widths and scroll bar. SetTexts has to come before OnEnter, which puts the texts on a stack;
 * OnExit takes them off and shows those of the visit below, so one page can be open several times
 * over. Most buttons return an answer or end an interrupt directly, while giving up goes through
 * HandleDataElement and, during a game, asks first. The sized kind also fits its frame to the text
 * on entering.
 */
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_Dialog.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Button.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_ScrollBar.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_TextBox.h"
#include "Menus/Mireo_Menu_System.h"

#include <cmath>

namespace
{
constexpr int TEXT_THIRD_ANSWER = 451;
constexpr int TEXT_QUIT_TITLE = 1286;
constexpr int TEXT_QUIT_BODY = 1287;
constexpr int TEXT_CONFIRM = 1482;
constexpr int TEXT_CUSTOM_YES = 1664;

// Both are 0 but never meet: this one arrives in HandleDataElement, DIALOG_QUIT in
// HandleDialogReturn.
constexpr int DATA_GIVE_UP = 0;
constexpr int DIALOG_QUIT = 0;

constexpr Mireo_Vector_2 SCREEN_CENTRE = { 0.5f, 0.5f };
// Level with the body, which is 0.4 high and centred, and so runs from 0.3 to 0.7.
constexpr Mireo_Vector_2 SCROLL_BAR_POSITION = { 0.85f, 0.3f };
constexpr Mireo_Vector_2 SCROLL_BAR_SIZE = { 0.025f, 0.4f };
constexpr float BODY_HEIGHT = 0.4f;
constexpr float FRAME_HEIGHT = 0.5f;

constexpr Tovak_Menu_Operation DECLINE = { TOVAK_MENU_OP_DIALOG_RETURN, TOVAK_MENU_NONE, TOVAK_MENU_ANSWER_DECLINED };
constexpr Tovak_Menu_Operation ACCEPT = { TOVAK_MENU_OP_DIALOG_RETURN, TOVAK_MENU_NONE, TOVAK_MENU_ANSWER_ACCEPTED };
constexpr Tovak_Menu_Operation THIRD = { TOVAK_MENU_OP_DIALOG_RETURN, TOVAK_MENU_NONE, TOVAK_MENU_ANSWER_THIRD };
constexpr Tovak_Menu_Operation GIVE_UP = Tovak_Menu_Operation::Data( DATA_GIVE_UP );
constexpr Tovak_Menu_Operation ABANDON = { TOVAK_MENU_OP_END_INTERRUPT, TOVAK_MENU_NONE, TOVAK_MENU_INTERRUPT_ABANDON };
constexpr Tovak_Menu_Operation RESOLVE = { TOVAK_MENU_OP_END_INTERRUPT, TOVAK_MENU_NONE,
                                           TOVAK_MENU_INTERRUPT_RESOLVE_IF_POSSIBLE };

constexpr Tovak_Menu_Caption CONFIRM = Tovak_Menu_Caption::Localised( TEXT_CONFIRM );
constexpr Tovak_Menu_Caption OTHER = Tovak_Menu_Caption::Localised( TEXT_THIRD_ANSWER );
constexpr Tovak_Menu_Caption CUSTOM_YES = Tovak_Menu_Caption::Localised( TEXT_CUSTOM_YES );

struct DialogButton
{
    // The menu that gets the button. A menu with several buttons has several rows, and one without
    // a row gets none from this table.
    Tovak_Menu_Id m_eDialog;
    Tovak_Menu_Button m_xButton;
};

// clang-format off
constexpr DialogButton s_axButtons[] =
{   // From left to right; the last one has the focus.
    { TOVAK_MENU_DIALOG_OK,            { PLACE_STANDARD, STANDARD_BUTTON_OK,     CAPTION_OF_ITS_TYPE, ACCEPT } },
    { TOVAK_MENU_DIALOG_YES_NO,        { PLACE_STANDARD, STANDARD_BUTTON_NO,     CAPTION_OF_ITS_TYPE, DECLINE } },
    { TOVAK_MENU_DIALOG_YES_NO,        { PLACE_STANDARD, STANDARD_BUTTON_YES,    CAPTION_OF_ITS_TYPE, ACCEPT } },
    { TOVAK_MENU_DIALOG_TEXT_ENTRY,    { PLACE_STANDARD, STANDARD_BUTTON_CANCEL, CAPTION_OF_ITS_TYPE, DECLINE, AS_BACK } },
    { TOVAK_MENU_DIALOG_TEXT_ENTRY,    { PLACE_STANDARD, STANDARD_BUTTON_ACCEPT, CAPTION_OF_ITS_TYPE, ACCEPT,  AS_FORWARD } },
    { TOVAK_MENU_DIALOG_CONFIRM,       { PLACE_STANDARD, STANDARD_BUTTON_CANCEL, CAPTION_OF_ITS_TYPE, DECLINE } },
    { TOVAK_MENU_DIALOG_CONFIRM,       { PLACE_STANDARD, STANDARD_BUTTON_NEXT,   CONFIRM,             ACCEPT } },
    { TOVAK_MENU_DIALOG_THREE_CHOICE,  { PLACE_STANDARD, STANDARD_BUTTON_CANCEL, CAPTION_OF_ITS_TYPE, DECLINE } },
    { TOVAK_MENU_DIALOG_THREE_CHOICE,  { PLACE_POSITION, BUTTON_POSITION_CENTRE, OTHER,               THIRD } },
    { TOVAK_MENU_DIALOG_THREE_CHOICE,  { PLACE_STANDARD, STANDARD_BUTTON_NEXT,   CONFIRM,             ACCEPT } },
    { TOVAK_MENU_DIALOG_YES_NO_CUSTOM, { PLACE_STANDARD, STANDARD_BUTTON_NO,     CAPTION_OF_ITS_TYPE, DECLINE } },
    { TOVAK_MENU_DIALOG_YES_NO_CUSTOM, { PLACE_STANDARD, STANDARD_BUTTON_YES,    CUSTOM_YES,          ACCEPT } },
    { TOVAK_MENU_DIALOG_QUESTION,      { PLACE_STANDARD, STANDARD_BUTTON_NO,     CAPTION_OF_ITS_TYPE, DECLINE } },
    { TOVAK_MENU_DIALOG_QUESTION,      { PLACE_STANDARD, STANDARD_BUTTON_YES,    CAPTION_OF_ITS_TYPE, ACCEPT } },
    { TOVAK_MENU_NOTICE_A,             { PLACE_STANDARD, STANDARD_BUTTON_CANCEL, CAPTION_OF_ITS_TYPE, GIVE_UP } },
    { TOVAK_MENU_NOTICE_B,             { PLACE_STANDARD, STANDARD_BUTTON_CANCEL, CAPTION_OF_ITS_TYPE, GIVE_UP } },
    { TOVAK_MENU_NOTICE_C,             { PLACE_STANDARD, STANDARD_BUTTON_CANCEL, CAPTION_OF_ITS_TYPE, GIVE_UP } },
    { TOVAK_MENU_NOTICE_D,             { PLACE_STANDARD, STANDARD_BUTTON_OK,     CAPTION_OF_ITS_TYPE, RESOLVE } },
    { TOVAK_MENU_DIALOG_SIZED,         { PLACE_STANDARD, STANDARD_BUTTON_OK,     CAPTION_OF_ITS_TYPE, RESOLVE } },
};
// clang-format on

bool IsNotice( Tovak_Menu_Id eMenu )
{
    // Relies on the order of the ids: whatever comes after TOVAK_MENU_NOTICE_A counts as a notice,
    // and so gets no scroll bar.
    return eMenu >= TOVAK_MENU_NOTICE_A;
}

float GetFrameWidth( Tovak_Menu_Id eMenu )
{
    // The two wide ones are tested first, so that IsNotice can't give them the narrower frame.
    return eMenu == TOVAK_MENU_DIALOG_SIZED || eMenu == TOVAK_MENU_NOTICE_E ? 0.9f : IsNotice( eMenu ) ? 0.7f : 0.75f;
}

// Gives the top left corner of a box in the middle of the screen: a size of 0.75 by 0.5 gives
// 0.125 and 0.25.
Mireo_Vector_2 GetCentredCorner( const Mireo_Vector_2& xSize )
{
    return { SCREEN_CENTRE.x - xSize.x / 2, SCREEN_CENTRE.y - xSize.y / 2 };
}
}

void Tovak_Menu_Dialog::Build()
{
    const Mireo_Vector_2 xBodySize = { m_eMenuId == TOVAK_MENU_NOTICE_E ? 0.7f : 0.6f, BODY_HEIGHT };
    AddTitleAndBody( GetCentredCorner( xBodySize ), xBodySize );

    // May be empty, as for TOVAK_MENU_NOTICE_E, which has no row in the table; then there is
    // nothing to focus.
    const std::vector<Mireo_Menu_Item_Button*> apxButtons = AddOwnButtons();
    if ( !apxButtons.empty() )
        SetFocusedGadget( apxButtons.back() );
    m_pxMenu->m_bCanLose = apxButtons.size() > 1; // "Yes" is chosen at first, and what it is about may be past undoing

    // These two end by themselves, once their cause has gone.
    if ( m_eMenuId == TOVAK_MENU_NOTICE_B || m_eMenuId == TOVAK_MENU_NOTICE_C )
        Tovak_Menu_System::CreateStandardButton( *this, STANDARD_BUTTON_OK, true )->m_bSelectable = false;
    // Comes after the buttons, since AddScrollBar links the bar to the menu's default item.
    if ( !IsNotice( m_eMenuId ) )
        AddScrollBar();

    const Mireo_Vector_2 xFrameSize = { GetFrameWidth( m_eMenuId ), FRAME_HEIGHT };
    m_pxFrame = m_pxMenu->Add<Tovak_Menu_Item_Frame>( GetCentredCorner( xFrameSize ), xFrameSize );
}

void Tovak_Menu_Dialog::AddTitleAndBody( const Mireo_Vector_2& xPosition, const Mireo_Vector_2& xSize )
{
    m_pxTitle = Tovak_Menu_System::AddTitle( *this );
    m_pxBody = m_pxMenu->Add<Mireo_Menu_Item_TextBox>();
    Tovak_Menu_System::StyleTextBox( *m_pxBody );
    m_pxBody->m_xPosition = xPosition;
    m_pxBody->SetBoxSize( xSize.x, xSize.y );
    // The text is only read; the selection has to stay with the buttons.
    m_pxBody->m_bSelectable = false;
}

std::vector<Mireo_Menu_Item_Button*> Tovak_Menu_Dialog::AddOwnButtons()
{
    std::vector<Mireo_Menu_Item_Button*> apxButtons;
    for ( const DialogButton& xRow : s_axButtons )
    {
        if ( xRow.m_eDialog == m_eMenuId )
            apxButtons.push_back( AddButton( xRow.m_xButton ) );
    }
    // Linked in the order of the table, which is why its rows must run from left to right.
    LinkLeftAndRight( apxButtons, CHAIN );
    return apxButtons;
}

void Tovak_Menu_Dialog::AddScrollBar()
{
    auto* const pxBar = m_pxMenu->Add<Tovak_Menu_Item_TextScrollBar>( *m_pxBody );
    m_pxScrollBar = Tovak_Menu_System::SetUpScrollBar( *this, *pxBar, SCROLL_BAR_POSITION, SCROLL_BAR_SIZE );

    // The pointer may leave the selection on it.
    Mireo_Menu_Item* const pxButton = m_pxMenu->GetDefaultItem();
    // Left and right lead back to the button. Up and down need no link, as HandleInput turns them
    // into scrolling.
    m_pxScrollBar->SetLinks( nullptr, nullptr, pxButton, pxButton );
    m_pxScrollBar->Refresh();
}

void Tovak_Menu_Dialog::SetTexts( const Mireo_UnicodeChar* wszTitle, const Mireo_UnicodeChar* wszBody )
{
    // A null title or body becomes an empty text. The items are then given the strings in
    // m_xTexts, not the caller's, which needn't outlive the call.
    m_xTexts = { wszTitle ? wszTitle : u"", wszBody ? wszBody : u"" };
    m_pxTitle->SetText( m_xTexts.m_xTitle.c_str() );
    m_pxBody->SetText( m_xTexts.m_xBody.c_str() );
}

void Tovak_Menu_Dialog::OnEnter( bool bBack )
{
    // Each visit keeps its own texts. If a second dialog opens on this page over the first, the
    // stack holds both, and the first can be shown again later.
    m_axVisits.push_back( m_xTexts );
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_Dialog::OnExit()
{
    // Takes off the visit that ends. With A below and B on top, B goes and the texts of A return;
    // after the last visit the old texts simply stay.
    if ( !m_axVisits.empty() )
        m_axVisits.pop_back();
    if ( !m_axVisits.empty() )
        SetTexts( m_axVisits.back().m_xTitle.c_str(), m_axVisits.back().m_xBody.c_str() );
}

void Tovak_Menu_Dialog::HandleInput( uint32_t uAction )
{
    // With a scroll bar, up and down press its arrows instead of moving the selection, wherever
    // that is. Notices have no bar, so their input goes to the base class.
    if ( m_pxScrollBar && ( uAction == MIREO_MENU_INPUT_UP || uAction == MIREO_MENU_INPUT_SCROLL_UP ) )
        m_pxScrollBar->m_apxArrows[TOVAK_MENU_DIRECTION_UP]->Activate();
    else if ( m_pxScrollBar && ( uAction == MIREO_MENU_INPUT_DOWN || uAction == MIREO_MENU_INPUT_SCROLL_DOWN ) )
        m_pxScrollBar->m_apxArrows[TOVAK_MENU_DIRECTION_DOWN]->Activate();
    else
        Tovak_Menu::HandleInput( uAction );
}

void Tovak_Menu_Dialog::HandleDataElement( int iData )
{
    if ( !MIREO_VERIFY( iData == DATA_GIVE_UP, "Unhandled data element" ) )
        return;

    // Giving up would end a running game, so the player is asked first, and his answer comes to
    // HandleDialogReturn. With no game started there is nothing to lose, and the interrupt is
    // abandoned at once.
    if ( Tovak_Game_Core::IsStarted() )
        Tovak_Menu_System::StartDialogById( TEXT_QUIT_TITLE, TEXT_QUIT_BODY, DIALOG_QUIT, TOVAK_MENU_DIALOG_YES_NO );
    else
        Tovak_Menu_System::DoOperation( ABANDON );
}

void Tovak_Menu_Dialog::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    // Answers to other questions belong to the base class. After a "No" to quitting nothing is
    // done, and the notice stays as it was.
    if ( iDialog != DIALOG_QUIT )
        Tovak_Menu::HandleDialogReturn( iDialog, eAnswer );
    else if ( eAnswer != TOVAK_MENU_ANSWER_DECLINED )
        Tovak_Menu_System::DoOperation( ABANDON );
}

// Fits the height of the frame to the text, so the texts must have been set before the page is
// entered.
void Tovak_Menu_DialogSized::OnEnter( bool bBack )
{
    // Whole units above and below the middle: half the text, and the border. A longer text is cut off by its box.
    constexpr float UNIT = Tovak_Menu_Item_Frame::UNIT;
    const float fTextHeight = std::min( m_pxBody->GetTextHeight(), BODY_HEIGHT );
    // Half the text and one unit of border, with half a unit added before rounding so that it
    // never comes out too small. A text 3 units high gives 1.5 + 1 + 0.5 = 3 units each way, a
    // frame of 6. Without text 1.5 is rounded to 2, which is also the least allowed.
    const float fUnits = std::max( 2.0f, std::round( ( fTextHeight / 2 + UNIT ) / UNIT + 0.5f ) );

    m_pxFrame->SetSize( m_pxFrame->GetWidth(), 2 * fUnits * UNIT );
    // The top edge moves with the height to keep the frame centred; the width, and with it x,
    // stays as Build set it.
    m_pxFrame->m_xPosition.y = SCREEN_CENTRE.y - fUnits * UNIT;
    Tovak_Menu_Dialog::OnEnter( bBack );
}
