// What each operation does, and which of them wait for the fade or for the player's confirmation.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Parts.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Core.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Button.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_Mission_System.h"
#include "Menus/Mireo_Menu.h"
#include "Multiplayer/Mireo_GameSpy_GP.h"
#include "Sound/Mireo_Music.h"
#include "Sound/Mireo_Sound_System.h"

namespace
{
constexpr int TEXT_DISCARD_CHANGES_TITLE = 435;
constexpr int TEXT_DISCARD_CHANGES_BODY = 436;
constexpr int DIALOG_DISCARD_CHANGES = 0;

constexpr float FADE_LEVELS_PER_SECOND = 5.0f; // 0.2 seconds to black, and 0.2 back
constexpr float FADE_START = -1.0f;            // the level runs through 0, which is black,
constexpr float FADE_END = 1.0f;               // to this, where it rests

// The waiting operation is set together with FADE_START and taken out by Cut. The default state,
// at FADE_END with nothing waiting, means that no fade is on.
struct Fade_State
{
    float m_fLevel = FADE_END;
    std::optional<Tovak_Menu_Operation> m_xWaiting; // runs at black
};

Fade_State s_xFade;
int s_iLastOperationData = 0;

bool IsNetworkGame( const Tovak_Game_Options& xOptions )
{
    return xOptions.m_xServerOptions.IsLANGame() || xOptions.m_xServerOptions.IsInternetGame();
}

bool PlaysAloneWithOnlineProfile( const Tovak_Game_Options& xOptions )
{
    const Tovak_ProfileData* const pxProfile = Tovak_Game_Profile_Manager::GetProfile( xOptions.m_aiProfileIndex[0] );
    return pxProfile && pxProfile->m_eOnlineAccount == TOVAK_ONLINE_ACCOUNT_STORED &&
           Tovak_Game_Mode::GetGameModeType() == TOVAK_GAME_MODE_SINGLE_PLAYER;
}

// The condition comes from the target field of a conditional operation, which therefore names no
// page there.
bool Holds( int iCondition )
{
    const Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    switch ( iCondition )
    {
    case TOVAK_MENU_CONDITION_NEVER: return false;
    case TOVAK_MENU_CONDITION_NETWORK_GAME: return IsNetworkGame( xOptions );
    case TOVAK_MENU_CONDITION_DEATHMATCH: return xOptions.m_xServerOptions.m_eGameModeType == TOVAK_GAME_MODE_DEATHMATCH;
    case TOVAK_MENU_CONDITION_ONLINE_PROFILE: return PlaysAloneWithOnlineProfile( xOptions );
    case TOVAK_MENU_CONDITION_ONLINE_SCORE:
        return PlaysAloneWithOnlineProfile( xOptions ) && Tovak_Core::s_bLastMissionCompleted &&
               Mireo_GameSpy_GP::IsLoggedIn() && // he may have skipped that
               Tovak_Mission_System::GetOperationNumber( Tovak_Mission_System::GetCurrentMission() ) >=
                   0; // the number of its score table
    // Only a networked game may ask this. A LAN game answers false quietly, any other kind also
    // trips the assertion.
    case TOVAK_MENU_CONDITION_INTERNET_GAME:
        if ( xOptions.m_xServerOptions.IsInternetGame() )
            return true;
        MIREO_ASSERT( xOptions.m_xServerOptions.IsLANGame(), "Not a networked game" );
        return false;
    default: MIREO_FAIL( "Condition handler error" ); return false;
    }
}

Tovak_Menu_Id GetGameSetupMenu()
{
    return IsNetworkGame( Tovak_Menu_System::GetOptionsForMenu() ) ? TOVAK_MENU_HOST_SETTINGS : TOVAK_MENU_DIFFICULTY;
}

// The page that the operation would enter now; nothing when it enters none.
std::optional<Tovak_Menu_Id> GetDestination( Tovak_Menu_Operation xOperation )
{
    switch ( xOperation.GetCode() )
    {
    case TOVAK_MENU_OP_BACK: return Tovak_Menu_Stack::Top().m_eBackMenu;
    case TOVAK_MENU_OP_NEXT: return Tovak_Menu_Stack::Top().m_eNextMenu;
    case TOVAK_MENU_OP_GOTO:
    case TOVAK_MENU_OP_GOTO_BACK:
    case TOVAK_MENU_OP_DATA_GOTO:
    case TOVAK_MENU_OP_PUSH_LAYER:
    case TOVAK_MENU_OP_DATA_PUSH_LAYER:
    case TOVAK_MENU_OP_OPEN_DIALOG:
    case TOVAK_MENU_OP_START_INTERRUPT:
    case TOVAK_MENU_OP_SWITCH_BACKGROUND_DIALOG: return xOperation.GetTarget();
    // With data other than 0 there is no destination, and Execute then does nothing for this
    // operation.
    case TOVAK_MENU_OP_GAME_SETUP: return xOperation.GetData() == 0 ? std::optional( GetGameSetupMenu() ) : std::nullopt;
    case TOVAK_MENU_OP_CONDITIONAL: {
        // The low byte is the page if the condition holds, the high byte the page if it does not.
        // Data 0x0503 leads to page 3 or to page 5. A byte equal to TOVAK_MENU_NONE means staying
        // here, and data 0 as a whole means the game setup page.
        const int iMenu = Holds( xOperation.GetTarget() ) ? xOperation.GetDataLowByte() : xOperation.GetDataHighByte();
        if ( xOperation.GetData() == 0 )
            return GetGameSetupMenu();
        return iMenu != TOVAK_MENU_NONE ? std::optional( Tovak_Menu_Id( iMenu ) ) : std::nullopt;
    }
    default: return std::nullopt;
    }
}

// A transit page shows nothing, so what counts is the page behind it; but a data element may yet choose that one.
Tovak_Menu_Id LookPastTransit( Tovak_Menu_Id eMenu, Tovak_Menu_Op eCode )
{
    if ( eCode == TOVAK_MENU_OP_DATA_GOTO || eCode == TOVAK_MENU_OP_DATA_PUSH_LAYER )
        return eMenu;

    // A chain without a circle can't have more steps than there are pages, so the count bounds the
    // walk. An unknown page ends it too and is returned as it is, for the caller's own lookup to
    // reject.
    for ( int iStep = 0; iStep < TOVAK_MENU_COUNT; ++iStep )
    {
        const Tovak_Menu* const pxMenu = Tovak_Menu_System::FindMenu( eMenu );
        if ( !pxMenu || !pxMenu->IsTransit() )
            return eMenu;
        eMenu = pxMenu->m_eNextMenu;
    }
    return TOVAK_MENU_NONE; // a circle
}

// Asked before the present page is left.
bool CanEnter( Tovak_Menu_Id eMenu, Tovak_Menu_Op eCode )
{
    eMenu = LookPastTransit( eMenu, eCode );
    return MIREO_VERIFY( Tovak_Menu_System::FindMenu( eMenu ), "NULL MENU (%d)", eMenu );
}

// Lets MarkDeadEnds judge a button without running its operation. An operation that enters no page
// is not a dead end.
bool LeadsNowhere( Tovak_Menu_Operation xOperation )
{
    const auto fnIsMissing = [xOperation]( int iMenu ) {
        return !Tovak_Menu_System::FindMenu( LookPastTransit( Tovak_Menu_Id( iMenu ), xOperation.GetCode() ) );
    };

    // The page may change the answer to a condition while it is shown.
    if ( xOperation.GetCode() == TOVAK_MENU_OP_CONDITIONAL && xOperation.GetData() != 0 )
        return fnIsMissing( xOperation.GetDataLowByte() ) && fnIsMissing( xOperation.GetDataHighByte() );

    const std::optional<Tovak_Menu_Id> eDestination = GetDestination( xOperation );
    return eDestination && fnIsMissing( *eDestination );
}

bool IsDeadEnd( const Tovak_Menu_Item_Button& xButton )
{
    // A button's goal is checked by itself, without looking past transit pages; its operation is
    // judged separately, and either one missing is enough.
    if ( xButton.m_eGoal != TOVAK_MENU_NONE && !Tovak_Menu_System::FindMenu( xButton.m_eGoal ) )
        return true;
    const std::optional<Tovak_Menu_Operation> xOperation = xButton.GetOperation();
    return xOperation && LeadsNowhere( *xOperation );
}

// Operations listed as false take effect at once. An answer to a dialog fades only when no
// background dialog is open.
bool Fades( Tovak_Menu_Op eCode )
{
    switch ( eCode )
    {
    case TOVAK_MENU_OP_DATA:
    case TOVAK_MENU_OP_LEAVE_ALL:
    case TOVAK_MENU_OP_ACCEPT_ALL:
    case TOVAK_MENU_OP_START_INTERRUPT:
    case TOVAK_MENU_OP_END_INTERRUPT: return false;
    case TOVAK_MENU_OP_DIALOG_RETURN: return !Tovak_Menu_Dialogs::IsBackgroundOpen();
    default: return true;
    }
}

void Navigate( Tovak_Menu_Id eMenu, bool bBack )
{
    // The old page must be left first, while it is still the top one; EnterMenu then puts the new
    // page in its place.
    Tovak_Menu_Stack::LeaveTopMenu( bBack );
    Tovak_Menu_System::EnterMenu( eMenu, bBack );
    if ( bBack )
        Mireo_Sound_System::PlayOneShotSound( TOVAK_MENU_SOUND_BACK, 1.0f );
}

// False when the page has moved on by itself.
bool SendDataElement( int iData )
{
    // The handler may itself start an operation. Comparing the move count before and after shows
    // this, and the caller then drops its own navigation instead of leaving a page that the player
    // has only just reached.
    const unsigned int uMoves = Tovak_Menu_Stack::GetMoves();
    if ( Tovak_Menu* const pxMenu = Tovak_Menu_Stack::GetTopMenu() )
        pxMenu->HandleDataElement( iData );
    return Tovak_Menu_Stack::GetMoves() == uMoves;
}

void OpenLayer( Tovak_Menu_Id eMenu, int iData )
{
    // Kept on the layer that stays below, for CloseLayer to read later. Only the high byte counts:
    // with data 0x0105, DATA_PUSH_LAYER sends element 5 to the page and keeps 0x0100 here.
    Tovak_Menu_Stack::Top().m_iOnReturn = iData & 0xFF00;
    // Before PushLayer, because afterwards the top menu would belong to the new layer.
    if ( Tovak_Menu* const pxMenu = Tovak_Menu_Stack::GetTopMenu() )
        pxMenu->OnSuspend();
    Tovak_Menu_Stack::PushLayer();
    Tovak_Menu_System::EnterMenu( eMenu, false );
}

void CloseLayer( bool bCancelled )
{
    // After a successful close, the top menu is the page that had opened the layer. If nothing was
    // closed or no page is there, nobody is left to tell.
    if ( !Tovak_Menu_Stack::CloseTopLayer( bCancelled, !bCancelled ) || !Tovak_Menu_Stack::GetTopMenu() )
        return;

    Tovak_Menu& xBelow = *Tovak_Menu_Stack::GetTopMenu();
    // Read before OnLayerClosed, which may open another layer and so overwrite it.
    const int iOnReturn = Tovak_Menu_Stack::Top().m_iOnReturn;
    const unsigned int uMoves = Tovak_Menu_Stack::GetMoves();
    xBelow.OnLayerClosed( bCancelled );

    // The callback would act on whatever page this one has opened meanwhile.
    if ( Tovak_Menu_Stack::GetMoves() != uMoves )
        return;
    // The stored wish must match the way the layer was closed. A layer that was to go forward on
    // acceptance does nothing further when it is cancelled.
    if ( bCancelled && iOnReturn == TOVAK_MENU_RETURN_BACK_IF_CANCELLED )
        xBelow.RunStandardCallback( TOVAK_MENU_CALLBACK_BACK );
    else if ( !bCancelled && iOnReturn == TOVAK_MENU_RETURN_FORWARD_IF_ACCEPTED )
        xBelow.RunStandardCallback( TOVAK_MENU_CALLBACK_FORWARD );
}

void LeaveAll()
{
    // Marked first, because DoOperation ignores everything once HasLeft is true. Operations that
    // pages send while they are being closed therefore have no effect. AcceptAll relies on the
    // same order.
    Tovak_Menu_Stack::Leave( Tovak_Menu_Stack::LEFT_TO_QUIT );
    Tovak_Menu_Stack::CloseLayersAbove( 0, true, true );
    Tovak_Menu_Stack::LeaveTopMenu( true );
}

void AcceptAll()
{
    Tovak_Menu_Stack::Leave( Tovak_Menu_Stack::LEFT_FOR_GAME );
    Tovak_Menu_Stack::CloseLayersAbove( 0, false, true );
    Tovak_Menu_Stack::LeaveTopMenu( false );
    // The bottom layer is committed after its page has been left, so that anything the page still
    // writes on leaving is included.
    Tovak_Menu_Stack::CommitLayer();
    Mireo_Music::Stop( 0.0f );
}

// True when the layer is not to be cancelled now.
bool AskBeforeCancelling()
{
    const Tovak_Menu_Layer* const pxBelow = Tovak_Menu_Stack::FindBelow();
    if ( !MIREO_VERIFY( pxBelow, "Cannot Down Layer From Bottom" ) )
        return true;

    Tovak_Menu_Layer& xLayer = Tovak_Menu_Stack::Top();
    // Nothing was changed in this layer, so there is nothing to lose and no need to ask.
    if ( xLayer.m_xWorkingOptions == pxBelow->m_xWorkingOptions )
        return false;

    // The flag keeps a second cancel from opening a second dialog. It stays on this layer, which
    // lies below the dialog, and that is where AnswerDialog looks for it.
    if ( !std::exchange( xLayer.m_bConfirmingCancel, true ) )
    {
        Tovak_Menu_System::StartDialogById( TEXT_DISCARD_CHANGES_TITLE, TEXT_DISCARD_CHANGES_BODY, DIALOG_DISCARD_CHANGES,
                                            TOVAK_MENU_DIALOG_YES_NO );
    }
    return true;
}

// The flag on the layer below tells the dialog about discarding changes from all others, whose
// answers go to Tovak_Menu_Dialogs.
void AnswerDialog( Tovak_Menu_Answer eAnswer )
{
    Tovak_Menu_Layer* const pxBelow = Tovak_Menu_Stack::FindBelow();
    if ( !pxBelow || !pxBelow->m_bConfirmingCancel )
    {
        Tovak_Menu_Dialogs::Return( eAnswer );
        return;
    }
    if ( !MIREO_VERIFY( Tovak_Menu_Stack::Top().m_iDialog == DIALOG_DISCARD_CHANGES, "Unknown dialog returned" ) )
        return;

    // Cleared before any layer is closed, so that after a refusal the next cancel can ask again,
    // and because pxBelow may not outlive the closing.
    pxBelow->m_bConfirmingCancel = false;
    Tovak_Menu_Stack::CloseTopLayer( eAnswer == TOVAK_MENU_ANSWER_DECLINED, false );
    // Called directly and not as a CANCEL_LAYER operation, which would find the options still
    // different and ask once more.
    if ( eAnswer != TOVAK_MENU_ANSWER_DECLINED )
        CloseLayer( true );
}

// Operations that read eDestination without testing it rely on GetDestination giving a page for
// their code. A new operation of that sort needs its case there too. Those in the first group may
// come without a page and then do nothing.
void Execute( Tovak_Menu_Operation xOperation, std::optional<Tovak_Menu_Id> eDestination )
{
    switch ( xOperation.GetCode() )
    {
    case TOVAK_MENU_OP_GOTO:
    case TOVAK_MENU_OP_NEXT:
    case TOVAK_MENU_OP_CONDITIONAL:
    case TOVAK_MENU_OP_GAME_SETUP:
        if ( eDestination )
            Navigate( *eDestination, false );
        break;
    case TOVAK_MENU_OP_BACK:
    case TOVAK_MENU_OP_GOTO_BACK: Navigate( *eDestination, true ); break;
    case TOVAK_MENU_OP_DATA: SendDataElement( xOperation.GetData() ); break;
    case TOVAK_MENU_OP_DATA_GOTO:
        // Checked again with the plain GOTO code. DoOperation could not look past a transit page
        // for DATA_GOTO, as the element just sent may have decided where it leads; now the whole
        // chain can be followed.
        if ( SendDataElement( xOperation.GetData() ) && CanEnter( *eDestination, TOVAK_MENU_OP_GOTO ) )
            Navigate( *eDestination, false );
        break;
    case TOVAK_MENU_OP_LEAVE_ALL: LeaveAll(); break;
    case TOVAK_MENU_OP_ACCEPT_ALL: AcceptAll(); break;
    case TOVAK_MENU_OP_CANCEL_LAYER: CloseLayer( true ); break;
    case TOVAK_MENU_OP_ACCEPT_LAYER: CloseLayer( false ); break;
    case TOVAK_MENU_OP_PUSH_LAYER: OpenLayer( *eDestination, xOperation.GetData() ); break;
    case TOVAK_MENU_OP_DATA_PUSH_LAYER:
        if ( SendDataElement( xOperation.GetDataLowByte() ) && CanEnter( *eDestination, TOVAK_MENU_OP_PUSH_LAYER ) )
            OpenLayer( *eDestination, xOperation.GetData() );
        break;
    case TOVAK_MENU_OP_OPEN_DIALOG: Tovak_Menu_Dialogs::Open( *eDestination ); break;
    case TOVAK_MENU_OP_DIALOG_RETURN: AnswerDialog( Tovak_Menu_Answer( xOperation.GetData() ) ); break;
    case TOVAK_MENU_OP_START_INTERRUPT: Tovak_Menu_Dialogs::OpenInterrupt( *eDestination, xOperation.GetData() != 0 ); break;
    case TOVAK_MENU_OP_END_INTERRUPT: Tovak_Menu_Dialogs::EndInterrupt( xOperation.GetData() ); break;
    case TOVAK_MENU_OP_CLOSE_BACKGROUND_DIALOG: Tovak_Menu_Dialogs::CloseBackground(); break;
    case TOVAK_MENU_OP_SWITCH_BACKGROUND_DIALOG: Tovak_Menu_Dialogs::SwitchBackground( *eDestination ); break;
    case TOVAK_MENU_OP_COUNT: break;
    }
}
}

// Every operation passes through here, and a faded one does so twice: once when it is chosen,
// which only stores it, and again from Cut at black, which carries it out. All the checks are thus
// repeated against the state of that later moment.
void Tovak_Menu_System::DoOperation( Tovak_Menu_Operation xOperation )
{
    const Tovak_Menu_Op eCode = xOperation.GetCode();
    if ( eCode >= TOVAK_MENU_OP_COUNT )
    {
        MIREO_FAIL( "Unhandled operation, update this switch" );
        MIREO_FAIL( "Unhandled Operation" );
        return;
    }

    // Interrupts come and go at any moment. What the player has just chosen was meant for the page that he saw.
    if ( eCode == TOVAK_MENU_OP_START_INTERRUPT || eCode == TOVAK_MENU_OP_END_INTERRUPT )
        Tovak_Menu_Fade::Cut();
    if ( !AreMenusActive() || Tovak_Menu_Stack::HasLeft() )
        return;

    s_iLastOperationData = xOperation.GetData();
    // The question comes before the fade, so the page does not go dark if the player still has to
    // answer.
    if ( eCode == TOVAK_MENU_OP_CANCEL_LAYER && AskBeforeCancelling() )
        return;

    const std::optional<Tovak_Menu_Id> eDestination = GetDestination( xOperation );
    if ( eDestination && !CanEnter( *eDestination, eCode ) )
        return;

    // A page that has not been updated yet is left without a fade. IsFading also stays true while
    // the picture comes back, so an operation given then is carried out at once.
    if ( Fades( eCode ) && Tovak_Menu_Stack::Top().m_bUpdated && !IsFading() && s_bTransitionsEnabled )
    {
        s_xFade = { FADE_START, xOperation };
        // Counts the stored operation as a move already, so that SendDataElement and CloseLayer
        // notice that a handler has started one.
        Tovak_Menu_Stack::NoteMove();
        return;
    }
    Execute( xOperation, eDestination );
}

// ---- The fade

void Tovak_Menu_Fade::Clear()
{
    // A waiting operation is dropped here without being run.
    s_xFade = {};
    s_iLastOperationData = 0;
}

void Tovak_Menu_Fade::Update()
{
    // At 0.05 seconds a frame the level goes from -1 to -0.75 and reaches black on the fourth
    // frame. A single frame of 0.5 seconds would give 1.5, capped at 1, but Cut then sets the
    // level back to 0, so the new page still fades in from black.
    s_xFade.m_fLevel = std::min( s_xFade.m_fLevel + FADE_LEVELS_PER_SECOND * Mireo_Timers::GetFrameTime(), FADE_END );
    if ( s_xFade.m_fLevel >= 0.0f )
        Cut();
}

void Tovak_Menu_Fade::Cut()
{
    // Emptied before it is run, so that a Cut reached from within DoOperation can't run it again.
    // With nothing waiting, the level is left alone.
    if ( const std::optional<Tovak_Menu_Operation> xOperation = std::exchange( s_xFade.m_xWaiting, std::nullopt ) )
    {
        // Level 0 still counts as fading, and this makes DoOperation execute the operation instead
        // of starting another fade.
        s_xFade.m_fLevel = 0.0f;
        Tovak_Menu_System::DoOperation( *xOperation );
    }
}

bool Tovak_Menu_Fade::IsGoingDark()
{
    return s_xFade.m_xWaiting.has_value();
}

float Tovak_Menu_Fade::GetOpacity()
{
    const float fDistance = std::abs( s_xFade.m_fLevel );
    // A smooth curve that is flat at both ends: distance 1 gives opacity 0, 0.5 gives 1 - 0.25 * 2
    // = 0.5, and 0 gives full black. The absolute value makes both halves of the fade mirror each
    // other.
    return 1.0f - fDistance * fDistance * ( 3.0f - 2.0f * fDistance );
}

void Tovak_Menu_Stack::MarkDeadEnds( Tovak_Menu& xTopMenu )
{
    for ( const std::unique_ptr<Mireo_Menu_Item>& pxItem : xTopMenu.m_pxMenu->GetItems() )
    {
        // Items that are not buttons give a null pointer and are passed over. The mark is written
        // either way, so an old one goes away once the button leads somewhere again.
        if ( auto* const pxButton = dynamic_cast<Tovak_Menu_Item_Button*>( pxItem.get() ) )
            pxButton->SetDeadEnd( IsDeadEnd( *pxButton ) );
    }
}

Mireo_Menu_Callback Tovak_Menu_System::MakeOperation( Tovak_Menu_Operation xOperation )
{
    // A callback carries a single int, so the whole operation travels as its packed word and is
    // rebuilt from the same bits when the callback fires.
    return { []( int iWord ) { DoOperation( Tovak_Menu_Operation( uint32_t( iWord ) ) ); }, int( xOperation.m_uWord ) };
}

bool Tovak_Menu_System::IsFading()
{
    // True in both halves of the fade, whereas IsGoingDark covers only the part before black.
    return s_xFade.m_fLevel < FADE_END;
}

bool Tovak_Menu_System::IsQuitRequested()
{
    return Tovak_Menu_Stack::GetLeft() == Tovak_Menu_Stack::LEFT_TO_QUIT;
}

bool Tovak_Menu_System::IsGameStartRequested()
{
    return Tovak_Menu_Stack::GetLeft() == Tovak_Menu_Stack::LEFT_FOR_GAME;
}

int Tovak_Menu_System::GetLastOperationData()
{
    return s_iLastOperationData;
}
