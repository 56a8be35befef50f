// Dialogs and the notices of interrupts: each is a page on a layer of its own.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_State.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Tovak_Core.h"
#include "Core/Tovak_Interrupt.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_Dialog.h"
#include "Game/Tovak_Briefing_Screen.h"
#include "Game/Tovak_Game_Core.h"

#include <string>

namespace
{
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

    bool operator==( const Notice& ) const = default;
};

constexpr int DIALOG_OF_NOTICE = -1;
std::vector<Notice> s_axQueuedNotices; // the oldest first

bool SetDialogTexts( Tovak_Menu_Id eDialogMenu, const Mireo_UnicodeChar* wszTitle, const Mireo_UnicodeChar* wszBody )
{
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

    g_xMenuState.m_bInterruptFromMenus = bFromMenus;
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_START_INTERRUPT, xRequest.m_eDialogMenu } );
}

// Tells the interrupt system. False when the interrupt goes on.
bool ReleaseInterrupt( int iHow )
{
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
    g_xMenuState.CloseLayersAbove( 0, true, true );
    g_xMenuState.LeaveTopMenu( true );
    if ( !Tovak_Game_Core::IsStarted() && Tovak_Menu_System::FindMenu( g_xMenuState.m_eInterruptReturnMenu ) )
    {
        g_xMenuState.Top().m_bConfirmingCancel = false;
        Tovak_Menu_System::EnterMenu( g_xMenuState.m_eInterruptReturnMenu, true );
        return;
    }
    g_xMenuState.m_bQuitRequested = true;
}
}

void Tovak_Menu_System::StartDialog( const Mireo_UnicodeChar* wszTitle, const Mireo_UnicodeChar* wszBody, int iDialog,
                                     Tovak_Menu_Id eDialogMenu )
{
    if ( !MIREO_VERIFY( !g_xMenuState.m_iBackgroundDialogLayer, "Background dialog is active, cannot start dialog" ) ||
         !SetDialogTexts( eDialogMenu, wszTitle, wszBody ) )
        return;

    g_xMenuState.m_iNextDialog = iDialog;
    g_xMenuState.m_bNextDialogModal = true;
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

    g_xMenuState.m_iNextDialog = iDialog;
    g_xMenuState.m_bNextDialogModal = false;
    const bool bReplacing = g_xMenuState.m_iBackgroundDialogLayer.has_value();
    DoOperation( { bReplacing ? TOVAK_MENU_OP_SWITCH_BACKGROUND_DIALOG : TOVAK_MENU_OP_OPEN_DIALOG, eDialogMenu } );
}

void Tovak_Menu_System::CloseBackgroundDialog()
{
    DoOperation( TOVAK_MENU_OP_CLOSE_BACKGROUND_DIALOG );
}

void Tovak_Menu_System::QueueNotice( int iTitleTextID, int iBodyTextID, std::string_view xDetail )
{
    Notice xNotice = { iTitleTextID, iBodyTextID, std::string( xDetail ) };
    if ( std::ranges::count( s_axQueuedNotices, xNotice ) == 0 )
        s_axQueuedNotices.push_back( std::move( xNotice ) );
}

// Not over another dialog, whose page may be the very one that the notice needs.
void Tovak_Menu_State::ShowQueuedNotice()
{
    if ( s_axQueuedNotices.empty() || Tovak_Menu_System::IsFading() || HasLeft() || m_iBackgroundDialogLayer ||
         m_iInterruptLayer || dynamic_cast<Tovak_Menu_Dialog*>( GetTopMenu() ) || m_iLayer + 1 == Tovak_Menu_System::MAX_LAYERS )
        return;

    const Notice xNotice = s_axQueuedNotices.front();
    s_axQueuedNotices.erase( s_axQueuedNotices.begin() );
    const Mireo_UnicodeChar* const wszBody = Mireo_LocalisedText::GetText( xNotice.m_iBody );
    std::u16string xBody = wszBody ? wszBody : u"";
    if ( !xNotice.m_xDetail.empty() )
        xBody.append( u"\n" ).append( xNotice.m_xDetail.begin(), xNotice.m_xDetail.end() );
    Tovak_Menu_System::StartDialog( Mireo_LocalisedText::GetText( xNotice.m_iTitle ), xBody.c_str(), DIALOG_OF_NOTICE,
                                    TOVAK_MENU_DIALOG_OK );
}

void Tovak_Menu_State::OpenDialog( Tovak_Menu_Id eDialogMenu )
{
    Top().m_iOnReturn = TOVAK_MENU_RETURN_STAY;
    PushLayer();
    Top().m_iDialog = m_iNextDialog;
    if ( !std::exchange( m_bNextDialogModal, true ) )
        m_iBackgroundDialogLayer = m_iLayer;
    Tovak_Menu_System::EnterMenu( eDialogMenu, false );
}

void Tovak_Menu_State::ReturnFromDialog( Tovak_Menu_Answer eAnswer )
{
    const int iDialog = Top().m_iDialog;
    if ( m_iBackgroundDialogLayer == m_iLayer )
    {
        if ( Tovak_Menu* const pxOpener = Tovak_Menu_System::FindMenu( m_axLayers[m_iLayer - 1].m_eMenu ) )
            pxOpener->HandleBackgroundDialogReturn( iDialog, eAnswer );
    }
    else if ( CloseTopLayer( eAnswer == TOVAK_MENU_ANSWER_DECLINED, true ) && GetTopMenu() && iDialog != DIALOG_OF_NOTICE )
    {
        GetTopMenu()->HandleDialogReturn( iDialog, eAnswer );
    }
}

static bool DropBackgroundDialog( Tovak_Menu_State& xState )
{
    if ( !MIREO_VERIFY( xState.m_iBackgroundDialogLayer == xState.m_iLayer,
                        "Background dialog has spawned non-background dialog, dialog data corrupt" ) ||
         !xState.CloseTopLayer( true, true ) )
        return false;

    if ( Tovak_Menu* const pxOpener = xState.GetTopMenu() )
        pxOpener->OnBackgroundDialogClosed();
    return true;
}

void Tovak_Menu_State::CloseBackgroundDialog()
{
    if ( MIREO_VERIFY( m_iBackgroundDialogLayer, "Cannot close dialog, no background dialog open" ) )
        DropBackgroundDialog( *this );
}

void Tovak_Menu_State::SwitchBackgroundDialog( Tovak_Menu_Id eDialogMenu )
{
    if ( MIREO_VERIFY( m_iBackgroundDialogLayer, "Cannot switch dialog, no background dialog open" ) &&
         DropBackgroundDialog( *this ) )
        OpenDialog( eDialogMenu );
}

void Tovak_Menu_System::StartInterruptDialog( const Mireo_UnicodeChar* wszTitle, const Mireo_UnicodeChar* wszBody,
                                              Tovak_Menu_Id eDialogMenu )
{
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
    s_xPendingInterrupt = std::move( xRequest );
}

void Tovak_Menu_System::StartInterruptDialogById( int iTitleTextID, int iBodyTextID, Tovak_Menu_Id eDialogMenu )
{
    StartInterruptDialog( Mireo_LocalisedText::GetText( iTitleTextID ), Mireo_LocalisedText::GetText( iBodyTextID ),
                          eDialogMenu );
}

void Tovak_Menu_System::EndInterrupt()
{
    if ( g_xMenuState.m_bEndingInterrupt )
        return;

    if ( g_xMenuState.m_iInterruptLayer )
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
    if ( const std::optional<InterruptRequest> xRequest = std::exchange( s_xPendingInterrupt, std::nullopt ) )
        ShowInterrupt( *xRequest, false );
}

void Tovak_Menu_State::OpenInterrupt( Tovak_Menu_Id eDialogMenu, bool bForwardOnReturn )
{
    // An interrupt that is shown again takes the place of its notice.
    if ( m_iInterruptLayer )
        CloseLayersAbove( *m_iInterruptLayer - 1, true, false );

    Top().m_iOnReturn = bForwardOnReturn ? TOVAK_MENU_RETURN_FORWARD_IF_ACCEPTED : TOVAK_MENU_RETURN_STAY;
    PushLayer();
    m_iInterruptLayer = m_iLayer;
    Tovak_Menu_System::EnterMenu( eDialogMenu, false );
}

void Tovak_Menu_State::EndInterrupt( int iHow )
{
    if ( !MIREO_VERIFY( m_iInterruptLayer, "Interrupt cannot exit, because no interrupt is active" ) )
        return;

    // The interrupt system answers by calling Tovak_Menu_System::EndInterrupt, which would close a second layer.
    m_bEndingInterrupt = true;
    const bool bEnded = ReleaseInterrupt( iHow );
    m_bEndingInterrupt = false;

    if ( bEnded && ( iHow == TOVAK_MENU_INTERRUPT_ABANDON || !m_bInterruptFromMenus ) )
    {
        if ( iHow == TOVAK_MENU_INTERRUPT_ABANDON && Tovak_Game_Core::IsStarted() )
            Tovak_Game_Core::RequestResume();
        AbandonMenus();
    }
    else if ( bEnded )
    {
        CloseLayersAbove( *m_iInterruptLayer - 1, true, false ); // with the question that the notice may have opened
    }

    if ( m_bInterruptFromMenus && GetTopMenu() )
        GetTopMenu()->OnInterruptResolved();
}
