// Dialogs and the notices of interrupts: each is a page on a layer of its own.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Parts.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Tovak_Core.h"
#include "Core/Tovak_Interrupt.h"
#include "Core/Tovak_Platform_Core.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_InGame_Main.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_Dialog.h"
#include "Game/Tovak_Briefing_Screen.h"
#include "Game/Tovak_Game_Core.h"

#include <string>

namespace
{
// Opens dialogs and interrupt notices as pages on layers of their own, and brings their answers
// back to whoever asked. The start methods put the texts on the dialog's page, leave its number
// and kind in s_xDialogs, and request an operation; Open takes these values up when it pushes the
// layer. Return closes a modal dialog before passing on the answer, but leaves a background dialog
// open. Interrupts raised in play wait in s_xPendingInterrupt and notices in a queue, and both
// survive Clear.
struct InterruptRequest
{
    std::u16string m_xTitle, m_xBody;
    Tovak_Menu_Id m_eDialogMenu;
};

// Not in the menu state: it is there while no menus are, and outlasts their opening.
std::optional<InterruptRequest> s_xPendingInterrupt;

struct Notice
{
    int m_iTitle, m_iBody;
    std::string m_xDetail;

    // QueueNotice uses this to drop a duplicate: two notices are the same only if title, body and
    // detail all agree.
    bool operator==( const Notice& ) const = default;
};

struct Dialogs_State
{
    // Kept here because the operation that opens the dialog may run only after a fade, long after
    // StartDialog has returned.
    int m_iNextDialog = 0; // the number and kind of the dialog that is about to open
    bool m_bNextDialogModal = true;
    std::optional<int> m_iBackgroundLayer;

    std::optional<int> m_iInterruptLayer;
    bool m_bInterruptFromMenus = false; // else the menus were opened for it, over a running game
    bool m_bEndingInterrupt = false;
    Tovak_Menu_Id m_eInterruptReturnMenu = TOVAK_MENU_NONE;
};

Dialogs_State s_xDialogs;

// Dialogs that no page has opened
constexpr int DIALOG_OF_NOTICE = -1, DIALOG_OF_CLOSING = -2;
std::vector<Notice> s_axQueuedNotices; // the oldest first

bool SetDialogTexts( Tovak_Menu_Id eDialogMenu, const Mireo_UnicodeChar* wszTitle, const Mireo_UnicodeChar* wszBody )
{
    // The cast gives null for a missing page as well as for one of another class, so one test
    // covers both.
    auto* const pxDialog = dynamic_cast<Tovak_Menu_Dialog*>( Tovak_Menu_System::FindMenu( eDialogMenu ) );
    if ( !MIREO_VERIFY( pxDialog, "Invalid dialog type" ) )
        return false;

    pxDialog->SetTexts( wszTitle, wszBody );
    return true;
}

void ShowInterrupt( const InterruptRequest& xRequest, bool bFromMenus )
{
    if ( !SetDialogTexts( xRequest.m_eDialogMenu, xRequest.m_xTitle.c_str(), xRequest.m_xBody.c_str() ) )
        return;

    s_xDialogs.m_bInterruptFromMenus = bFromMenus;
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_START_INTERRUPT, xRequest.m_eDialogMenu } );
}

// Tells the interrupt system. False when the interrupt goes on.
bool ReleaseInterrupt( int iHow )
{
    // Abandoning always ends the interrupt, and so does RESOLVE. RESOLVE_IF_POSSIBLE ends it only
    // when CanClearCurrent agrees; with any other value the interrupt goes on and nothing is
    // called.
    if ( iHow == TOVAK_MENU_INTERRUPT_ABANDON )
    {
        Tovak_Interrupt::DismissCurrent();
        return true;
    }
    const bool bResolved = iHow == TOVAK_MENU_INTERRUPT_RESOLVE ||
                           ( iHow == TOVAK_MENU_INTERRUPT_RESOLVE_IF_POSSIBLE && Tovak_Interrupt::CanClearCurrent() );
    if ( bResolved )
        Tovak_Interrupt::ClearCurrent();
    return bResolved;
}

// The road that the player was on can't go on: back to the start of the menus, or out of them.
void AbandonMenus()
{
    // The layers are left backwards but committed, so only what their pages had already accepted
    // reaches the layer below.
    Tovak_Menu_Stack::CloseLayersAbove( 0, true, true );
    Tovak_Menu_Stack::LeaveTopMenu( true );
    // The return page is entered only while no game has started and the open set has that page;
    // otherwise the menus are left.
    if ( !Tovak_Game_Core::IsStarted() && Tovak_Menu_System::FindMenu( s_xDialogs.m_eInterruptReturnMenu ) )
    {
        // The bottom layer stays in use, and a question about discarding its changes may have been
        // closed above without an answer. The flag must not outlive that question.
        Tovak_Menu_Stack::Top().m_bConfirmingCancel = false;
        Tovak_Menu_System::EnterMenu( s_xDialogs.m_eInterruptReturnMenu, true );
        return;
    }
    Tovak_Menu_Stack::Leave( Tovak_Menu_Stack::LEFT_TO_QUIT );
}
}

void Tovak_Menu_System::StartDialog( const Mireo_UnicodeChar* wszTitle, const Mireo_UnicodeChar* wszBody, int iDialog,
                                     Tovak_Menu_Id eDialogMenu )
{
    // A background dialog has to be the top layer when it is closed or switched, so no other
    // dialog may open over it. This is tested first, so that a refused call leaves the texts of
    // the page alone.
    if ( !MIREO_VERIFY( !s_xDialogs.m_iBackgroundLayer, "Background dialog is active, cannot start dialog" ) ||
         !SetDialogTexts( eDialogMenu, wszTitle, wszBody ) )
        return;

    s_xDialogs.m_iNextDialog = iDialog;
    s_xDialogs.m_bNextDialogModal = true;
    DoOperation( { TOVAK_MENU_OP_OPEN_DIALOG, eDialogMenu } );
}

void Tovak_Menu_System::StartDialogById( int iTitleTextID, int iBodyTextID, int iDialog, Tovak_Menu_Id eDialogMenu )
{
    StartDialog( Mireo_LocalisedText::GetText( iTitleTextID ), Mireo_LocalisedText::GetText( iBodyTextID ), iDialog,
                 eDialogMenu );
}

void Tovak_Menu_System::StartBackgroundDialog( const Mireo_UnicodeChar* wszTitle, const Mireo_UnicodeChar* wszBody, int iDialog,
                                               Tovak_Menu_Id eDialogMenu )
{
    if ( !SetDialogTexts( eDialogMenu, wszTitle, wszBody ) )
        return;

    s_xDialogs.m_iNextDialog = iDialog;
    s_xDialogs.m_bNextDialogModal = false;
    // When one is already open, the switch closes it first, so the new dialog stands on the same
    // layer over the same opener.
    const bool bReplacing = s_xDialogs.m_iBackgroundLayer.has_value();
    DoOperation( { bReplacing ? TOVAK_MENU_OP_SWITCH_BACKGROUND_DIALOG : TOVAK_MENU_OP_OPEN_DIALOG, eDialogMenu } );
}

void Tovak_Menu_System::CloseBackgroundDialog()
{
    DoOperation( TOVAK_MENU_OP_CLOSE_BACKGROUND_DIALOG );
}

void Tovak_Menu_System::QueueNotice( int iTitleTextID, int iBodyTextID, std::string_view xDetail )
{
    Notice xNotice = { iTitleTextID, iBodyTextID, std::string( xDetail ) };
    // Compares with waiting notices only: one that has been shown is out of the queue and may be
    // queued again.
    if ( std::ranges::count( s_axQueuedNotices, xNotice ) == 0 )
        s_axQueuedNotices.push_back( std::move( xNotice ) );
}

// Not over another dialog, whose page may be the very one that the notice needs.
void Tovak_Menu_Dialogs::ShowQueuedNotice()
{
    // In each of these cases the notice stays queued for a later call. It has to be tested before
    // the notice is taken out, since StartDialog refuses to open over a background dialog and the
    // text would be lost. The last test keeps a layer free: with 8 layers, nothing opens from
    // layer 7.
    if ( s_axQueuedNotices.empty() || Tovak_Menu_System::IsFading() || Tovak_Menu_Stack::HasLeft() ||
         s_xDialogs.m_iBackgroundLayer || s_xDialogs.m_iInterruptLayer ||
         dynamic_cast<Tovak_Menu_Dialog*>( Tovak_Menu_Stack::GetTopMenu() ) ||
         Tovak_Menu_System::GetCurrentLayer() + 1 == Tovak_Menu_System::MAX_LAYERS )
        return;

    // A copy, because the erase destroys the element in the queue.
    const Notice xNotice = s_axQueuedNotices.front();
    s_axQueuedNotices.erase( s_axQueuedNotices.begin() );
    const Mireo_UnicodeChar* const wszBody = Mireo_LocalisedText::GetText( xNotice.m_iBody );
    std::u16string xBody = wszBody ? wszBody : u"";
    // Each char of the detail becomes one UTF-16 unit, which is right for ASCII text only.
    if ( !xNotice.m_xDetail.empty() )
        xBody.append( u"\n" ).append( xNotice.m_xDetail.begin(), xNotice.m_xDetail.end() );
    Tovak_Menu_System::StartDialog( Mireo_LocalisedText::GetText( xNotice.m_iTitle ), xBody.c_str(), DIALOG_OF_NOTICE,
                                    TOVAK_MENU_DIALOG_OK );
}

void Tovak_Menu_System::AskToClose()
{
    // The first test keeps a second question from opening over the one already on top. A request
    // that comes at a bad moment is not remembered here, so the caller has to ask again.
    if ( Tovak_Menu_Stack::Top().m_iDialog != DIALOG_OF_CLOSING && !IsFading() && !Tovak_Menu_Stack::HasLeft() &&
         !s_xDialogs.m_iBackgroundLayer && GetCurrentLayer() + 1 < MAX_LAYERS )
        Tovak_Menu_InGame_Hub::AskToQuit( DIALOG_OF_CLOSING );
}

void Tovak_Menu_Dialogs::Clear()
{
    // The queued notices and the pending interrupt are kept outside this state and stay as they
    // are.
    s_xDialogs = {};
}

void Tovak_Menu_Dialogs::SetInterruptReturnMenu( Tovak_Menu_Id eMenu )
{
    s_xDialogs.m_eInterruptReturnMenu = eMenu;
}

bool Tovak_Menu_Dialogs::IsBackgroundOpen()
{
    return s_xDialogs.m_iBackgroundLayer.has_value();
}

void Tovak_Menu_Dialogs::OnLayerClosed( int iLayer )
{
    for ( std::optional<int>* const pxLayer : { &s_xDialogs.m_iBackgroundLayer, &s_xDialogs.m_iInterruptLayer } )
    {
        // An empty optional equals no number, so a record is reset only when its own layer closes,
        // whatever closed it.
        if ( *pxLayer == iLayer )
            pxLayer->reset();
    }
}

void Tovak_Menu_Dialogs::Open( Tovak_Menu_Id eDialogMenu )
{
    // Set on the opener's layer, before the push; it also clears a RETURN_FORWARD_IF_ACCEPTED that
    // an earlier interrupt may have left there.
    Tovak_Menu_Stack::Top().m_iOnReturn = TOVAK_MENU_RETURN_STAY;
    Tovak_Menu_Stack::PushLayer();
    Tovak_Menu_Stack::Top().m_iDialog = s_xDialogs.m_iNextDialog;
    // Puts the kind back to modal as it is read, so that one background request marks one layer
    // only. The number and the layer are recorded before EnterMenu, so that they are in place when
    // the page's OnEnter runs.
    if ( !std::exchange( s_xDialogs.m_bNextDialogModal, true ) )
        s_xDialogs.m_iBackgroundLayer = Tovak_Menu_System::GetCurrentLayer();
    Tovak_Menu_System::EnterMenu( eDialogMenu, false );
}

void Tovak_Menu_Dialogs::Return( Tovak_Menu_Answer eAnswer )
{
    // Read before the layer closes; after that, Top is the layer of the opener.
    const int iDialog = Tovak_Menu_Stack::Top().m_iDialog;
    if ( s_xDialogs.m_iBackgroundLayer == Tovak_Menu_System::GetCurrentLayer() )
    {
        // The background dialog is still on top, so its opener is found on the layer below, which
        // exists because the dialog was pushed onto it.
        if ( Tovak_Menu* const pxOpener = Tovak_Menu_System::FindMenu( Tovak_Menu_Stack::FindBelow()->m_eMenu ) )
            pxOpener->HandleBackgroundDialogReturn( iDialog, eAnswer );
        return;
    }

    const bool bDeclined = eAnswer == TOVAK_MENU_ANSWER_DECLINED;
    // An accepted dialog is left forwards, so its options are accepted and then handed down. A
    // declined one is left backwards, and only its unchanged snapshot goes down. A notice ends
    // here, as no page waits for its answer.
    if ( !Tovak_Menu_Stack::CloseTopLayer( bDeclined, true ) || iDialog == DIALOG_OF_NOTICE )
        return;
    if ( iDialog == DIALOG_OF_CLOSING )
        Tovak_Platform_Core::AnswerCloseRequest( !bDeclined );
    else if ( Tovak_Menu* const pxOpener = Tovak_Menu_Stack::GetTopMenu() )
        pxOpener->HandleDialogReturn( iDialog, eAnswer );
}

static bool DropBackgroundDialog()
{
    // Closes the top layer, so the background dialog must be that layer; with anything else above
    // it, nothing is closed.
    if ( !MIREO_VERIFY( s_xDialogs.m_iBackgroundLayer == Tovak_Menu_System::GetCurrentLayer(),
                        "Background dialog has spawned non-background dialog, dialog data corrupt" ) ||
         !Tovak_Menu_Stack::CloseTopLayer( true, true ) )
        return false;

    // CloseTopLayer has already reset m_iBackgroundLayer through OnLayerClosed, so the opener may
    // start another dialog from this call.
    if ( Tovak_Menu* const pxOpener = Tovak_Menu_Stack::GetTopMenu() )
        pxOpener->OnBackgroundDialogClosed();
    return true;
}

void Tovak_Menu_Dialogs::CloseBackground()
{
    if ( MIREO_VERIFY( IsBackgroundOpen(), "Cannot close dialog, no background dialog open" ) )
        DropBackgroundDialog();
}

void Tovak_Menu_Dialogs::SwitchBackground( Tovak_Menu_Id eDialogMenu )
{
    // The new dialog opens only if the old one really went. Open then reads the number and kind
    // that StartBackgroundDialog has left.
    if ( MIREO_VERIFY( IsBackgroundOpen(), "Cannot switch dialog, no background dialog open" ) && DropBackgroundDialog() )
        Open( eDialogMenu );
}

void Tovak_Menu_System::StartInterruptDialog( const Mireo_UnicodeChar* wszTitle, const Mireo_UnicodeChar* wszBody,
                                              Tovak_Menu_Id eDialogMenu )
{
    // Copies the texts, since the request may have to wait after the caller's strings are gone. A
    // null text becomes an empty one, as a string can't be built from null.
    InterruptRequest xRequest{ wszTitle ? wszTitle : u"", wszBody ? wszBody : u"", eDialogMenu };
    if ( AreMenusActive() )
    {
        ShowInterrupt( xRequest, true );
        return;
    }

    const bool bBriefing = Tovak_Core::GetState() == TOVAK_CORE_STATE_BRIEFING;
    MIREO_ASSERT( bBriefing || Tovak_Game_Core::IsStarted(), "Error! Menu system should be initialised" );
    if ( bBriefing || Tovak_Game_Core::IsMapScreenOpen() )
        Tovak_Briefing_Screen::Finish();
    // Only one request can wait; a later one replaces it.
    s_xPendingInterrupt = std::move( xRequest );
}

void Tovak_Menu_System::StartInterruptDialogById( int iTitleTextID, int iBodyTextID, Tovak_Menu_Id eDialogMenu )
{
    StartInterruptDialog( Mireo_LocalisedText::GetText( iTitleTextID ), Mireo_LocalisedText::GetText( iBodyTextID ),
                          eDialogMenu );
}

void Tovak_Menu_System::EndInterrupt()
{
    // ReleaseInterrupt is running and its caller will close the layer, so a second operation must
    // not be requested.
    if ( s_xDialogs.m_bEndingInterrupt )
        return;

    // A notice on the screen needs an operation to close its layer. A request that is still
    // waiting has no layer and is simply dropped.
    if ( s_xDialogs.m_iInterruptLayer )
        DoOperation( { TOVAK_MENU_OP_END_INTERRUPT, TOVAK_MENU_NONE, TOVAK_MENU_INTERRUPT_RESOLVE } );
    else if ( MIREO_VERIFY( s_xPendingInterrupt, "Interrupt cannot exit, because no interrupt is active" ) )
        s_xPendingInterrupt.reset();
}

bool Tovak_Menu_System::IsInterruptPending()
{
    return s_xPendingInterrupt.has_value();
}

void Tovak_Menu_System::ShowPendingInterrupt()
{
    // The request is taken out before it is shown, so it is no longer pending and can't be shown
    // twice. The false records that it came from play, which EndInterrupt needs later.
    if ( const std::optional<InterruptRequest> xRequest = std::exchange( s_xPendingInterrupt, std::nullopt ) )
        ShowInterrupt( *xRequest, false );
}

// A notice that is shown again on layer 2 first closes everything down to layer 1, without
// committing, and then opens on layer 2 anew. The limit is passed by value, so it holds although
// the closing resets m_iInterruptLayer on the way.
void Tovak_Menu_Dialogs::OpenInterrupt( Tovak_Menu_Id eDialogMenu, bool bForwardOnReturn )
{
    // An interrupt that is shown again takes the place of its notice.
    if ( s_xDialogs.m_iInterruptLayer )
        Tovak_Menu_Stack::CloseLayersAbove( *s_xDialogs.m_iInterruptLayer - 1, true, false );

    // Must come before the push, because the setting belongs to the layer under the notice.
    Tovak_Menu_Stack::Top().m_iOnReturn = bForwardOnReturn ? TOVAK_MENU_RETURN_FORWARD_IF_ACCEPTED : TOVAK_MENU_RETURN_STAY;
    Tovak_Menu_Stack::PushLayer();
    s_xDialogs.m_iInterruptLayer = Tovak_Menu_System::GetCurrentLayer();
    Tovak_Menu_System::EnterMenu( eDialogMenu, false );
}

void Tovak_Menu_Dialogs::EndInterrupt( int iHow )
{
    if ( !MIREO_VERIFY( s_xDialogs.m_iInterruptLayer, "Interrupt cannot exit, because no interrupt is active" ) )
        return;

    // The interrupt system answers by calling Tovak_Menu_System::EndInterrupt, which would close a second layer.
    s_xDialogs.m_bEndingInterrupt = true;
    const bool bEnded = ReleaseInterrupt( iHow );
    // Lowered again before any layer closes, so that a page which ends an interrupt on its way out
    // is not ignored.
    s_xDialogs.m_bEndingInterrupt = false;

    // An interrupt that is abandoned, or that came from play, takes the menus down with it. One
    // that was resolved from the menus closes only its notice and what lies above, back to the
    // page it interrupted. If it goes on, the layers stay.
    if ( bEnded && ( iHow == TOVAK_MENU_INTERRUPT_ABANDON || !s_xDialogs.m_bInterruptFromMenus ) )
    {
        if ( iHow == TOVAK_MENU_INTERRUPT_ABANDON && Tovak_Game_Core::IsStarted() )
            Tovak_Game_Core::RequestResume();
        AbandonMenus();
    }
    else if ( bEnded )
    {
        // With the question that the notice may have opened.
        Tovak_Menu_Stack::CloseLayersAbove( *s_xDialogs.m_iInterruptLayer - 1, true, false );
    }

    // Asks for the top page only now, since the closing above may have brought another page to the
    // top.
    if ( s_xDialogs.m_bInterruptFromMenus && Tovak_Menu_Stack::GetTopMenu() )
        Tovak_Menu_Stack::GetTopMenu()->OnInterruptResolved();
}
