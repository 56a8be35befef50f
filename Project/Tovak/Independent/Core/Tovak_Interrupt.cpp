/*
 * Watches for conditions that must interrupt the player and hands their dialogs to the menu
 * system. Raise puts a kind into the queue; Update makes the front one current when there is none,
 * and Activate opens its dialog. Poll then raises each enabled kind whose condition holds and ends
 * the current one when its condition has passed. A dialog that is answered ends through Clear or
 * DismissCurrent, and all these ways meet in DeactivateCurrent. Kinds not handled here are passed
 * to Tovak_Platform_Interrupt. The shared state is usable only between Initialise and Shutdown.
 */
#include "Core/Tovak_Interrupt.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Tovak_Platform_Interrupt.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"

#include <algorithm>

namespace
{
// Enough for every kind at once: of the nine ids two are refused by IsValid, and AddToQueue takes
// no kind twice, so at most seven can wait.
constexpr size_t MAX_QUEUED_INTERRUPTS = 8;
constexpr float NEAR_ORIGIN_DISTANCE = 5.0f;

enum Tovak_Interrupt_Text : int
{
    TEXT_NOTICE_TITLE = 1,
    TEXT_BLANK = 95,
    TEXT_MESSAGE_BOX_TITLE = 314,
    TEXT_CONNECTION_LOST = 1013,
    TEXT_PLATFORM_CHECK_FAILED = 1014,
    TEXT_CONTROLLER_MISSING = 1193,
    TEXT_FIRST_CONTROLLER_MISSING = 1194,
    TEXT_SECOND_CONTROLLER_MISSING = 1195
};

struct Tovak_InterruptState
{
    std::array<bool, TOVAK_INTERRUPT_COUNT> m_abEnabled{};
    std::array<Tovak_Interrupt_Id, MAX_QUEUED_INTERRUPTS> m_aeQueue{}; // in the order of arrival
    size_t m_uQueued = 0;
    Tovak_Interrupt_Id m_eCurrent = TOVAK_INTERRUPT_NONE;

    // Only this part of the array counts. The slots behind it hold zeros or old entries, and zero
    // is TOVAK_INTERRUPT_CHAT_LOST, so a search through the whole array could find kinds that
    // nobody has raised.
    std::span<Tovak_Interrupt_Id> GetQueue() { return std::span( m_aeQueue ).first( m_uQueued ); }
};

bool s_bInterruptsInitialised = false;
Tovak_InterruptState s_xInterrupts;

bool IsValid( Tovak_Interrupt_Id eKind )
{
    // Before Initialise no kind exists, so every call that checks its kind does nothing.
    // TOVAK_INTERRUPT_NONE, being -1, fails the range check below and never becomes an index.
    const bool bExists = s_bInterruptsInitialised && eKind != TOVAK_INTERRUPT_UNUSED_5 && eKind != TOVAK_INTERRUPT_UNUSED_6;
    return MIREO_VERIFY( eKind >= 0 && eKind < TOVAK_INTERRUPT_COUNT, "Invalid interrupt value" ) &&
           MIREO_VERIFY( bExists, "NULL Interrupt" );
}

void AddToQueue( Tovak_Interrupt_Id eKind )
{
    if ( MIREO_VERIFY( s_xInterrupts.m_uQueued < MAX_QUEUED_INTERRUPTS, "Interrupt queue overflow" ) &&
         !Tovak_Interrupt::IsQueued( eKind ) )
        s_xInterrupts.m_aeQueue[s_xInterrupts.m_uQueued++] = eKind;
}

// Harmless when it isn't there.
void RemoveFromQueue( Tovak_Interrupt_Id eKind )
{
    const std::span<Tovak_Interrupt_Id> aeQueue = s_xInterrupts.GetQueue();
    // The others move up in their order, and the size of the leftover tail is taken off the count.
    // With 2, 7, 3 queued, removing 7 leaves 2, 3 and a tail of one, so the count falls from 3 to
    // 2.
    s_xInterrupts.m_uQueued -= std::ranges::remove( aeQueue, eKind ).size();
}

bool CheckControllerIsInUse()
{
    return MIREO_VERIFY( Tovak_Game_Core::IsStarted(), "We should not be checking for a PS2 controller if game is not running" );
}

void Activate( Tovak_Interrupt_Id eKind )
{
    switch ( eKind )
    {
    case TOVAK_INTERRUPT_CHAT_LOST:
        Tovak_Menu_System::StartInterruptDialogById( TEXT_NOTICE_TITLE, TEXT_CONNECTION_LOST, TOVAK_MENU_NOTICE_A );
        break;
    case TOVAK_INTERRUPT_PLATFORM_CHECK:
        Tovak_Menu_System::StartInterruptDialogById( TEXT_CONNECTION_LOST, TEXT_PLATFORM_CHECK_FAILED, TOVAK_MENU_NOTICE_C );
        break;
    case TOVAK_INTERRUPT_FIRST_CONTROLLER:
        if ( CheckControllerIsInUse() )
        {
            const int iText = Tovak_Game_Mode::IsGameCoop() ? TEXT_FIRST_CONTROLLER_MISSING : TEXT_CONTROLLER_MISSING;
            Tovak_Menu_System::StartInterruptDialogById( TEXT_NOTICE_TITLE, iText, TOVAK_MENU_NOTICE_E );
        }
        break;
    case TOVAK_INTERRUPT_SECOND_CONTROLLER:
        if ( CheckControllerIsInUse() &&
             MIREO_VERIFY( Tovak_Game_Mode::IsGameCoop(),
                           "We should not be checking for a PS2 controller in port 2 if not in Coop mode" ) )
            Tovak_Menu_System::StartInterruptDialogById( TEXT_NOTICE_TITLE, TEXT_SECOND_CONTROLLER_MISSING, TOVAK_MENU_NOTICE_E );
        break;
    case TOVAK_INTERRUPT_MESSAGE_BOX:
        // The pointer is read when the box opens, which may be long after the request, and again
        // by ReactivateCurrent, so the text must stay valid until the box has closed.
        Tovak_Menu_System::StartInterruptDialog( Mireo_LocalisedText::GetText( TEXT_MESSAGE_BOX_TITLE ),
                                                 Tovak_Interrupt::s_pwszMessageBoxText, TOVAK_MENU_DIALOG_SIZED );
        break;
    case TOVAK_INTERRUPT_NEAR_ORIGIN:
        Tovak_Menu_System::StartInterruptDialogById( TEXT_BLANK, TEXT_BLANK, TOVAK_MENU_NOTICE_C );
        break;
    default: Tovak_Platform_Interrupt::Activate( eKind );
    }
}

// The menus answer by clearing the current interrupt, so there must be none by then.
void DeactivateCurrent()
{
    // The request is dropped together with the box, or Poll would find the condition still met and
    // raise it again.
    if ( std::exchange( s_xInterrupts.m_eCurrent, TOVAK_INTERRUPT_NONE ) == TOVAK_INTERRUPT_MESSAGE_BOX )
        Tovak_Interrupt::s_bMessageBoxRequested = false;
    Tovak_Menu_System::EndInterrupt();
}

void Poll( Tovak_Interrupt_Id eKind )
{
    // The lobby's has no condition: it is raised directly, and lasts until the player answers.
    if ( !s_xInterrupts.m_abEnabled[eKind] || eKind == TOVAK_INTERRUPT_CHAT_LOST )
        return;

    // Raised again in every frame while the condition holds; Raise and AddToQueue ignore a kind
    // that is already current or queued.
    if ( Tovak_Interrupt::IsConditionMet( eKind ) )
        Tovak_Interrupt::Raise( eKind );
    else if ( eKind == s_xInterrupts.m_eCurrent )
        DeactivateCurrent();
}

bool IsMessageBoxWanted()
{
    // What keeps the player from playing comes first.
    constexpr Tovak_Interrupt_Id aeMoreUrgent[] = { TOVAK_INTERRUPT_START_UP_CHECK, TOVAK_INTERRUPT_FIRST_CONTROLLER,
                                                    TOVAK_INTERRUPT_SECOND_CONTROLLER };
    // The request stays set while something more urgent holds or no game has started, so the box
    // is put off, not lost.
    return std::ranges::none_of( aeMoreUrgent, Tovak_Interrupt::IsConditionMet ) && Tovak_Game_Core::IsStarted() &&
           Tovak_Interrupt::s_bMessageBoxRequested && !Tovak_Game_Mode::IsGameNetworked();
}

bool IsPlayerNearOrigin()
{
    // There is no player to ask for before the game has started.
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::IsStarted() ? Tovak_Game_Core::GetPlayer( 0 ) : nullptr;
    return pxPlayer && pxPlayer->GetPosition().Magnitude() < NEAR_ORIGIN_DISTANCE;
}
}

void Tovak_Interrupt::Initialise()
{
    MIREO_ASSERT( !s_bInterruptsInitialised, "System already initialised!" );
    s_xInterrupts = {};
    s_bInterruptsInitialised = true;
}

void Tovak_Interrupt::Shutdown()
{
    MIREO_ASSERT( s_bInterruptsInitialised, "System not initialised!" );
    s_xInterrupts = {};
    s_bInterruptsInitialised = false;
}

bool Tovak_Interrupt::IsInitialised()
{
    return s_bInterruptsInitialised;
}

void Tovak_Interrupt::Update()
{
    // The next one must wait until the current one has ended, so at most one dialog opens in a
    // call.
    if ( !IsInterruptActive() && s_xInterrupts.m_uQueued > 0 )
    {
        s_xInterrupts.m_eCurrent = s_xInterrupts.m_aeQueue.front();
        RemoveFromQueue( s_xInterrupts.m_eCurrent );
        Activate( s_xInterrupts.m_eCurrent );
    }
    // Polled after the activation: a kind whose condition has passed while it waited is ended in
    // the same call that made it current.
    for ( int iKind = 0; iKind < TOVAK_INTERRUPT_COUNT; ++iKind )
        Poll( Tovak_Interrupt_Id( iKind ) );
}

void Tovak_Interrupt::Enable( Tovak_Interrupt_Id eKind, bool bOn )
{
    // Poll skips disabled kinds, so a current one that was disabled would no longer end with its
    // condition. DismissCurrent therefore ends it first.
    if ( !IsValid( eKind ) || !MIREO_VERIFY( bOn || eKind != s_xInterrupts.m_eCurrent, "Cannot disable current interrupt" ) )
        return;

    s_xInterrupts.m_abEnabled[eKind] = bOn;
    // Update doesn't look at the flags when it takes the next kind, so a disabled one must not
    // stay in the queue.
    if ( !bOn )
        RemoveFromQueue( eKind );
}

void Tovak_Interrupt::EnableMenuInterrupts()
{
    Enable( TOVAK_INTERRUPT_CHAT_LOST, true );
    Enable( TOVAK_INTERRUPT_MESSAGE_BOX, true );
}

void Tovak_Interrupt::DisableAll()
{
    // Only the flags are reset. Kinds already queued are still shown in their turn, and the
    // current one no longer ends by itself but has to be cleared or dismissed.
    s_xInterrupts.m_abEnabled = {};
}

void Tovak_Interrupt::Raise( Tovak_Interrupt_Id eKind )
{
    // The kind must be valid before it is used as an index.
    if ( IsValid( eKind ) && eKind != s_xInterrupts.m_eCurrent && s_xInterrupts.m_abEnabled[eKind] )
        AddToQueue( eKind );
}

void Tovak_Interrupt::Remove( Tovak_Interrupt_Id eKind )
{
    if ( IsValid( eKind ) )
        RemoveFromQueue( eKind );
}

// Does nothing to a kind that is enabled and only waiting: it keeps its place in the queue. Remove
// is the call for that.
void Tovak_Interrupt::Clear( Tovak_Interrupt_Id eKind )
{
    if ( !IsValid( eKind ) || !MIREO_VERIFY( CanClear( eKind ), "Cannot clear this interrupt" ) )
        return;

    // Also when DisableAll has caught it, or it would block the queue for good.
    if ( eKind == s_xInterrupts.m_eCurrent )
        DeactivateCurrent();
    else if ( !s_xInterrupts.m_abEnabled[eKind] )
        RemoveFromQueue( eKind );
}

bool Tovak_Interrupt::CanClear( Tovak_Interrupt_Id eKind )
{
    // A current kind can be cleared only once its condition has passed. The message box is the
    // exception, for its condition is the request itself, which closing it resets. The lobby's
    // condition is never met, so it can always be cleared.
    return IsValid( eKind ) &&
           ( eKind != s_xInterrupts.m_eCurrent || eKind == TOVAK_INTERRUPT_MESSAGE_BOX || !IsConditionMet( eKind ) );
}

void Tovak_Interrupt::ClearCurrent()
{
    // Without a current interrupt the kind would be TOVAK_INTERRUPT_NONE, which Clear would report
    // as invalid.
    if ( IsInterruptActive() )
        Clear( s_xInterrupts.m_eCurrent );
}

bool Tovak_Interrupt::CanClearCurrent()
{
    return !IsInterruptActive() || CanClear( s_xInterrupts.m_eCurrent );
}

Tovak_Interrupt_Id Tovak_Interrupt::DismissCurrent()
{
    // Kept because DeactivateCurrent resets it. The order below matters too: Enable refuses to
    // disable the current kind. The caller gets the kind, or TOVAK_INTERRUPT_NONE, and can enable
    // it again later.
    const Tovak_Interrupt_Id eKind = s_xInterrupts.m_eCurrent;
    if ( eKind != TOVAK_INTERRUPT_NONE )
    {
        DeactivateCurrent();
        Enable( eKind, false );
    }
    return eKind;
}

void Tovak_Interrupt::ReactivateCurrent()
{
    // Opens the dialog once more without touching the queue or the current kind.
    if ( IsInterruptActive() )
        Activate( s_xInterrupts.m_eCurrent );
}

bool Tovak_Interrupt::IsInterruptActive()
{
    return s_xInterrupts.m_eCurrent != TOVAK_INTERRUPT_NONE;
}

bool Tovak_Interrupt::IsQueued( Tovak_Interrupt_Id eKind )
{
    // The current kind has left the queue and doesn't count.
    return IsValid( eKind ) && std::ranges::count( s_xInterrupts.GetQueue(), eKind ) > 0;
}

bool Tovak_Interrupt::IsConditionMet( Tovak_Interrupt_Id eKind )
{
    if ( !IsValid( eKind ) )
        return false;

    switch ( eKind )
    {
    // Never met, which lets Clear end it whenever the player answers.
    case TOVAK_INTERRUPT_CHAT_LOST: return false;
    case TOVAK_INTERRUPT_MESSAGE_BOX: return IsMessageBoxWanted();
    case TOVAK_INTERRUPT_NEAR_ORIGIN: return IsPlayerNearOrigin();
    default: return Tovak_Platform_Interrupt::IsConditionMet( eKind );
    }
}
