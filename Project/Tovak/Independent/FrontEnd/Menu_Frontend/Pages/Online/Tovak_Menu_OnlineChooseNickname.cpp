/*
 * Lets the player register a unique nickname and shows free ones to copy from. The page is either
 * being typed in or registering, and whether m_pxStatus is hidden tells which. The button starts a
 * short countdown, at whose end Update sends the request, waits for the answer and changes page. A
 * refusal enters this same page again, so OnEnter has to restore the typing state and ask for new
 * suggestions.
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_OnlineChooseNickname.h"

#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Timers.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"

namespace
{
constexpr int NICKNAME_TEXT_FREE_NICKNAMES = 782, NICKNAME_TEXT_REGISTERING = 783, NICKNAME_TEXT_TITLE = 784,
              NICKNAME_TEXT_EXPLANATION = 785, NICKNAME_TEXT_REGISTER = 786;

constexpr Tovak_Menu_Button s_axNicknameButtons[] = { TOVAK_MENU_BACK_BUTTON,
                                                      { PLACE_POSITION, BUTTON_POSITION_RIGHT,
                                                        Tovak_Menu_Caption::Localised( NICKNAME_TEXT_REGISTER ),
                                                        Tovak_Menu_Operation::Data( 0 ), AS_FORWARD } };

constexpr int NICKNAME_ROW = 3;
constexpr float NICKNAME_START_SECONDS = 0.2f, NICKNAME_OFFER_SIZE = 1.0f;
constexpr Mireo_Vector_2 NICKNAME_EXPLANATION_POSITION = { 0.2f, 0.2f }, NICKNAME_EXPLANATION_SIZE = { 0.6f, 0.15f };
constexpr Mireo_Vector_2 NICKNAME_LIST_POSITION = { 0.3f, 0.525f }, NICKNAME_LIST_SIZE = { 0.5f, 0.275f };
constexpr Mireo_Vector_2 NICKNAME_FRAME_POSITION = { 0.225f, 0.45f }, NICKNAME_FRAME_SIZE = { 0.6f, 0.4f };
}

void Tovak_Menu_OnlineChooseNickname::Build()
{
    // Shares its row with the text entry: one of the two is hidden whenever the other is shown.
    m_pxStatus = AddLine( NICKNAME_TEXT_REGISTERING, { TOVAK_MENU_COLUMN_CENTRE, Tovak_Menu_GetRowY( NICKNAME_ROW ) } );
    AddHeading( NICKNAME_TEXT_TITLE );
    Tovak_Menu_System::AddMessage( *this, Mireo_LocalisedText::GetText( NICKNAME_TEXT_EXPLANATION ),
                                   NICKNAME_EXPLANATION_POSITION, NICKNAME_EXPLANATION_SIZE );
    const std::vector<Mireo_Menu_Item_Button*> apxButtons = AddButtons( s_axNicknameButtons );
    AddEntry( NICKNAME, NICKNAME_ROW, s_wszNickname, apxButtons.back() );
    LinkUpAndDown( { m_apxEntries[NICKNAME], apxButtons.back(), apxButtons.front() }, RING );
    LinkLeftAndRight( apxButtons, RING );

    AddLine( NICKNAME_TEXT_FREE_NICKNAMES, { TOVAK_MENU_COLUMN_CENTRE, Tovak_Menu_GetRowY( NICKNAME_ROW + 1 ) },
             NICKNAME_OFFER_SIZE );
    m_pxNicknames = AddNicknameList( NICKNAME_LIST_POSITION, NICKNAME_LIST_SIZE );
    m_pxNicknames->m_bSelectable = false; // to read, not to choose from
    m_pxNicknames->SetColours( TOVAK_MENU_COLOUR_NORMAL, TOVAK_MENU_COLOUR_NORMAL, TOVAK_MENU_COLOUR_NORMAL,
                               TOVAK_MENU_COLOUR_NORMAL );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( NICKNAME_FRAME_POSITION, NICKNAME_FRAME_SIZE );
}

void Tovak_Menu_OnlineChooseNickname::OnEnter( bool bBack )
{
    // Undoes what HandleDataElement did, which matters when a refused nickname leads back here.
    m_pxStatus->m_bHidden = true;
    m_apxEntries[NICKNAME]->SetHidden( false );
    // The suggestions are made from the shared nickname: the one typed for the login at first,
    // later the one that was refused.
    RequestNicknames( *m_pxNicknames );
    SetFocusedGadget( m_apxEntries[NICKNAME] );
    Tovak_Menu::OnEnter( bBack );
}

// One button sends data, so its value needn't be looked at.
void Tovak_Menu_OnlineChooseNickname::HandleDataElement( int /*iData*/ )
{
    // A visible status means that a registration is under way, and a second press must not start
    // the countdown afresh.
    if ( !m_pxStatus->m_bHidden )
        return;
    m_pxStatus->m_bHidden = false;
    m_apxEntries[NICKNAME]->SetHidden( true );
    m_fSecondsLeft = NICKNAME_START_SECONDS;
}

void Tovak_Menu_OnlineChooseNickname::Update()
{
    Tovak_Menu_Online::Update();
    // Goes on during a registration too; once the names are listed it changes nothing.
    ListNicknames( *m_pxNicknames );
    if ( m_pxStatus->m_bHidden )
        return;

    // While the status is shown there are two stages: a positive time counts down to the request,
    // and after that the answer is awaited.
    if ( m_fSecondsLeft > 0.0f )
    {
        // Subtracting and testing in one step sends the request once. With frames of 0.06 seconds,
        // 0.2 becomes 0.14, 0.08, 0.02 and then -0.04, when it is sent; the next frame finds no
        // time left and waits for the answer.
        if ( ( m_fSecondsLeft -= Mireo_Timers::GetFrameTime() ) <= 0.0f )
            Mireo_GameSpy_GP::RegisterUniqueNick( s_wszNickname.data() );
    }
    else if ( !Mireo_GameSpy_GP::IsPending() && !Tovak_Menu_System::IsFading() )
    {
        // Back here when it is taken, with others that are free.
        const bool bRegistered = Mireo_GameSpy_GP::HasUniqueNickname();
        // The status stays visible while the page fades out, so without the test for fading above
        // this would be asked for again on each of those frames.
        Tovak_Menu_System::DoOperation(
            { TOVAK_MENU_OP_GOTO, bRegistered ? TOVAK_MENU_ONLINE_LOGGED_IN : TOVAK_MENU_ONLINE_CHOOSE_NICKNAME } );
    }
}
