/*
 * Runs one menu at a time. SetMenu only notes a request, and the next Update makes the switch,
 * polls keys and axes into action bits, applies at most one action to the menu and then updates
 * its items. The pointer comes in separately through UpdatePointer, and a mode flag tells whether
 * it or the keys were used last. Keys must be set before the Update that first switches to a menu.
 * An action can change or destroy the current menu, so its pointer is read again after each step.
 */
#include "Menus/Mireo_Menu_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_Timers.h"
#include "Menus/Mireo_Menu.h"
#include "Sound/Mireo_Sound_System.h"

#include <bit>
#include <utility>

namespace
{
constexpr float REPEAT_DELAY_SECONDS = 0.65f;
constexpr float REPEAT_INTERVAL_SECONDS = 0.1f;
constexpr float AXIS_THRESHOLD = 0.7f;
constexpr float POINTER_LEAST_MOVE_PIXELS = 0.01f;

// Where a press can lose something, what decides must have been left alone for so long first, most of it in sight of the page. So
// the second half of a double click, and a run of hasty presses, end with the page that they were meant for.
constexpr uint32_t DECIDING_ACTIONS =
    MIREO_MENU_INPUT_SELECT | MIREO_MENU_INPUT_BACK | MIREO_MENU_INPUT_CLICK | MIREO_MENU_INPUT_START;
constexpr float QUIET_SECONDS = 0.5f;

// Click is among them for stepped items, which a held click goes on activating; ApplyActions drops
// the repeats for the others.
constexpr uint32_t REPEATING_ACTIONS = MIREO_MENU_INPUT_UP | MIREO_MENU_INPUT_DOWN | MIREO_MENU_INPUT_LEFT |
                                       MIREO_MENU_INPUT_RIGHT | MIREO_MENU_INPUT_SCROLL_DOWN | MIREO_MENU_INPUT_SCROLL_UP |
                                       MIREO_MENU_INPUT_CLICK;

// The current menu stands apart from the rest, for a static menu's destructor may come after that one's.
Mireo_Menu* s_pxCurrentMenu = nullptr;
// Differs from the current menu only while a switch is due. Null after ForgetMenu, it closes the
// current menu without a successor.
Mireo_Menu* s_pxRequestedMenu = nullptr;

// Of a key or an axis that is held.
struct Mireo_Menu_Repeat
{
    // True at the press, after the delay, and then at every interval.
    bool Advance( bool bNewlyPressed )
    {
        if ( bNewlyPressed )
        {
            *this = {};
            return true;
        }
        m_fHeldSeconds += Mireo_Timers::GetFrameTime();
        // Both times run from the press, so the first repeat waits for the delay alone. With
        // frames of 0.04 seconds it comes at 0.68, and the next ones at 0.80 and 0.92.
        m_fSecondsSinceRepeat += Mireo_Timers::GetFrameTime();
        if ( m_fHeldSeconds <= REPEAT_DELAY_SECONDS || m_fSecondsSinceRepeat <= REPEAT_INTERVAL_SECONDS )
            return false;
        m_fSecondsSinceRepeat = 0.0f;
        return true;
    }

    float m_fHeldSeconds = 0.0f;
    float m_fSecondsSinceRepeat = 0.0f;
};

struct Mireo_Menu_KeyState
{
    uint32_t Poll()
    {
        const bool bDown = Mireo_Input_System::IsKeyDown( m_xKey.m_iKey );
        const bool bPressed = Mireo_Input_System::IsKeyPressed( m_xKey.m_iKey );
        // A key that the input system keeps back counts as not held, and so gives no action, press
        // or hold.
        m_bHeld = bDown && !Mireo_Input_System::IsKeyKept( m_xKey.m_iKey );
        if ( !m_bHeld )
            return 0;
        // A key with several actions acts once per press, even if each of them alone would repeat.
        const bool bRepeats = std::has_single_bit( m_xKey.m_uActions ) && ( m_xKey.m_uActions & REPEATING_ACTIONS );
        return ( bRepeats ? m_xRepeat.Advance( bPressed ) : bPressed ) ? m_xKey.m_uActions : 0;
    }

    Mireo_Menu_Key m_xKey;
    Mireo_Menu_Repeat m_xRepeat{};
    bool m_bHeld = false;
};

struct Mireo_Menu_AxisState
{
    uint32_t Poll()
    {
        const float fValue = Mireo_Input_System::GetAxis( m_xAxis.m_iAxis );
        // A swing from one side straight to the other stays deflected, so it is no new press and
        // waits for the next repeat.
        const bool bWasDeflected = std::exchange( m_bDeflected, std::abs( fValue ) > AXIS_THRESHOLD );
        // Once the axis is let go the flag falls for good, and the next deflection counts as a
        // press. Until then the repeat's times stand still, as Advance isn't reached.
        m_bOfPageBefore &= m_bDeflected;
        if ( m_bOfPageBefore || !m_bDeflected || !m_xRepeat.Advance( !bWasDeflected ) )
            return 0;
        return fValue > 0.0f ? m_xAxis.m_uPositiveActions : m_xAxis.m_uNegativeActions;
    }

    Mireo_Menu_Axis m_xAxis;
    Mireo_Menu_Repeat m_xRepeat{};
    bool m_bDeflected = false;
    bool m_bOfPageBefore = false; // until it was let go
};

// Reset replaces this as a whole, so a field added here is forgotten there without further code.
struct Mireo_Menu_SystemState
{
    std::vector<Mireo_Menu_KeyState> m_axKeys;
    std::vector<Mireo_Menu_AxisState> m_axAxes;
    uint32_t m_uActions = 0;        // of the last Update
    uint32_t m_uPressedActions = 0; // by keys
    uint32_t m_uHeldActions = 0;

    bool m_bPointerMode = false;
    Mireo_Vector_2 m_xPointerPixels{};
    Mireo_Vector_2 m_xPointerScreen{}; // the size of the screen that those pixels are of
};

Mireo_Menu_SystemState s_xMenuState;

void SwitchToRequestedMenu()
{
    if ( s_pxCurrentMenu )
        s_pxCurrentMenu->Deactivate();
    // Set before Activate, so the new menu already finds itself current there. If it asks for yet
    // another menu, that one waits for the next Update.
    s_pxCurrentMenu = s_pxRequestedMenu;
    if ( s_pxRequestedMenu )
        s_pxRequestedMenu->Activate();

    MIREO_ASSERT( !s_xMenuState.m_axKeys.empty(), "Keys not set correctly?" );
    for ( Mireo_Menu_KeyState& xKey : s_xMenuState.m_axKeys )
    {
        const bool bWaits = ( xKey.m_xKey.m_uActions & DECIDING_ACTIONS ) && s_pxCurrentMenu && s_pxCurrentMenu->m_bCanLose;
        // Every key is kept, so one that is still held from the old menu does nothing in the new
        // one; only deciding keys also need the quiet time, and only where something can be lost.
        Mireo_Input_System::KeepKey( xKey.m_xKey.m_iKey, bWaits ? QUIET_SECONDS : 0.0f );
    }
    // KeepKey reaches keys only, so an axis carries its own mark until it is let go.
    for ( Mireo_Menu_AxisState& xAxis : s_xMenuState.m_axAxes )
        xAxis.m_bOfPageBefore = true;
    s_xMenuState.m_bPointerMode = false;
}

void PollActions()
{
    Mireo_Menu_SystemState& x = s_xMenuState;
    x.m_uActions = x.m_uPressedActions = x.m_uHeldActions = 0;
    for ( Mireo_Menu_KeyState& xKey : x.m_axKeys )
    {
        x.m_uActions |= xKey.Poll();
        // Poll must have run first, for it works out whether the key counts as held.
        x.m_uHeldActions |= xKey.m_bHeld ? xKey.m_xKey.m_uActions : 0;
        x.m_uPressedActions |=
            xKey.m_bHeld && Mireo_Input_System::IsKeyPressed( xKey.m_xKey.m_iKey ) ? xKey.m_xKey.m_uActions : 0;
    }
    // Axes add to the actions alone, and are missing from the pressed and held ones.
    for ( Mireo_Menu_AxisState& xAxis : x.m_axAxes )
        x.m_uActions |= xAxis.Poll();
}

// The mode is set before an item is activated, for a list asks it whether to pick the row under the pointer.
void ApplyActions( Mireo_Menu& xMenu, uint32_t uActions )
{
    // The order is the priority: up and select in the same frame only move up.
    static constexpr std::pair<Mireo_Menu_Input, void ( Mireo_Menu::* )()> s_axKeyActions[] = {
        { MIREO_MENU_INPUT_UP, &Mireo_Menu::MoveUp },
        { MIREO_MENU_INPUT_DOWN, &Mireo_Menu::MoveDown },
        { MIREO_MENU_INPUT_LEFT, &Mireo_Menu::MoveLeft },
        { MIREO_MENU_INPUT_RIGHT, &Mireo_Menu::MoveRight },
        { MIREO_MENU_INPUT_SELECT, &Mireo_Menu::ActivateSelected },
    };

    // Back outranks the rest, so a frame with both back and select activates nothing. It isn't
    // handled here, but can be read through GetActions.
    if ( uActions & MIREO_MENU_INPUT_BACK )
        return;
    for ( const auto& [eAction, pfnRun] : s_axKeyActions )
    {
        if ( uActions & eAction )
        {
            s_xMenuState.m_bPointerMode = false;
            ( xMenu.*pfnRun )();
            // Leaves at once, as the call may have destroyed the menu.
            return;
        }
    }
    if ( ( uActions & MIREO_MENU_INPUT_CLICK ) && Mireo_Menu_System::s_bPointerEnabled )
    {
        s_xMenuState.m_bPointerMode = true;
        // Tells a real press from a repeat: holding the click activates an ordinary item once, and
        // a stepped one again after 0.65 seconds and then about every 0.1.
        const bool bPressed = s_xMenuState.m_uPressedActions & MIREO_MENU_INPUT_CLICK;
        if ( xMenu.SelectItemAt( Mireo_Menu_System::GetPointerPosition() ) &&
             ( bPressed || xMenu.GetSelectedItem()->IsStepped() ) )
            xMenu.ActivateSelected();
    }
}

void PlayMenuSound( int iSoundID, float fVolume )
{
    if ( iSoundID != 0 )
        Mireo_Sound_System::PlayOneShotSound( iSoundID, fVolume );
}
}

void Mireo_Menu_System::Reset()
{
    if ( s_pxCurrentMenu )
        s_pxCurrentMenu->Deactivate();
    // The request stays, so it now differs from the current menu and the next Update activates it
    // afresh. SetKeys has to come before that, as the keys are gone too.
    s_pxCurrentMenu = nullptr;
    s_xMenuState = {};
    s_bPointerEnabled = false;
    s_iSelectSound = 0;
    s_iMoveSound = 0;
}

void Mireo_Menu_System::Shutdown()
{
    Reset();
    s_pxRequestedMenu = nullptr;
}

void Mireo_Menu_System::SetKeys( std::span<const Mireo_Menu_Key> axKeys )
{
    // The new entries start with no hold or repeat time, even for a key that was in the old set.
    s_xMenuState.m_axKeys.clear();
    for ( const Mireo_Menu_Key& xKey : axKeys )
        s_xMenuState.m_axKeys.push_back( { xKey } );
}

void Mireo_Menu_System::SetAxes( std::span<const Mireo_Menu_Axis> axAxes )
{
    s_xMenuState.m_axAxes.clear();
    for ( const Mireo_Menu_Axis& xAxis : axAxes )
        s_xMenuState.m_axAxes.push_back( { xAxis } );
}

void Mireo_Menu_System::SetMenu( Mireo_Menu* pxMenu )
{
    // Null is refused and leaves the earlier request standing. Asking for the current menu cancels
    // a pending switch.
    if ( MIREO_VERIFY( pxMenu, "invalid menu ptr" ) )
        s_pxRequestedMenu = pxMenu;
}

void Mireo_Menu_System::ForgetMenu( const Mireo_Menu* pxMenu )
{
    // A menu is often both requested and current, so both are checked. Deactivate isn't called, as
    // the menu is already being destroyed.
    if ( s_pxRequestedMenu == pxMenu )
        s_pxRequestedMenu = nullptr;
    if ( s_pxCurrentMenu == pxMenu )
        s_pxCurrentMenu = nullptr;
}

void Mireo_Menu_System::UpdatePointer( float fPixelX, float fPixelY, bool bUserMoved )
{
    if ( !s_bPointerEnabled )
        return;

    // On a screen of another size the same place has other pixels, and that is no move.
    const Mireo_Vector_2 xPixels = { fPixelX, fPixelY };
    // At the first call the remembered size is still zero, so the position is noted without
    // counting as a move.
    const bool bMoved = s_xMenuState.m_xPointerScreen == Mireo_Menu_Screen::GetSize() &&
                        ( xPixels - s_xMenuState.m_xPointerPixels ).Magnitude() > POINTER_LEAST_MOVE_PIXELS;
    // Stored before the selection below, which reads the position back through GetPointerPosition.
    s_xMenuState.m_xPointerPixels = xPixels;
    s_xMenuState.m_xPointerScreen = Mireo_Menu_Screen::GetSize();
    if ( !bMoved )
        return;

    // Only ever turns the mode on here; a move that the user didn't make still selects what lies
    // under the pointer.
    s_xMenuState.m_bPointerMode |= bUserMoved;
    if ( Mireo_Menu* pxMenu = s_pxCurrentMenu )
    {
        const Mireo_Menu_Item* pxEarlier = pxMenu->GetSelectedItem();
        pxMenu->SelectItemAt( GetPointerPosition() );
        if ( pxMenu->GetSelectedItem() != pxEarlier )
            PlayMoveSound( 1.0f );
    }
}

// The current menu is looked up anew for each step: an activated item may have closed the menus.
void Mireo_Menu_System::Update( bool bAcceptInput )
{
    // Before polling, so the press that led to the switch is already kept back in this frame.
    if ( s_pxRequestedMenu != s_pxCurrentMenu )
        SwitchToRequestedMenu();

    PollActions();
    if ( bAcceptInput && s_pxCurrentMenu )
        ApplyActions( *s_pxCurrentMenu, s_xMenuState.m_uActions );
    // Done each frame, not just on a move, so the selection stays right when items shift under a
    // resting pointer. A key action in this frame has turned the mode off and keeps its own
    // selection.
    if ( bAcceptInput && s_pxCurrentMenu && IsPointerMode() && s_bPointerEnabled )
        s_pxCurrentMenu->SelectItemAt( GetPointerPosition() );
    if ( s_pxCurrentMenu )
        s_pxCurrentMenu->UpdateItems();
}

void Mireo_Menu_System::RenderCurrentMenu()
{
    if ( s_pxCurrentMenu )
        s_pxCurrentMenu->Render();
}

void Mireo_Menu_System::RenderCurrentMenuOverlay()
{
    if ( s_pxCurrentMenu )
        s_pxCurrentMenu->RenderOverlay();
}

void Mireo_Menu_System::PlayMoveSound( float fVolume )
{
    PlayMenuSound( s_iMoveSound, fVolume );
}

void Mireo_Menu_System::PlaySelectSound()
{
    PlayMenuSound( s_iSelectSound, 1.0f );
}

Mireo_Menu* Mireo_Menu_System::GetCurrentMenu()
{
    return s_pxCurrentMenu;
}

uint32_t Mireo_Menu_System::GetActions()
{
    return s_xMenuState.m_uActions;
}

uint32_t Mireo_Menu_System::GetPressedActions()
{
    return s_xMenuState.m_uPressedActions;
}

uint32_t Mireo_Menu_System::GetHeldActions()
{
    return s_xMenuState.m_uHeldActions;
}

bool Mireo_Menu_System::IsPointerMode()
{
    return s_xMenuState.m_bPointerMode;
}

Mireo_Vector_2 Mireo_Menu_System::GetPointerPosition()
{
    // The size stored with the pixels, not the present one, so the place holds when the screen
    // changes: 512 of 1024 stays 0.5. Before any pointer update it is zero, and the top left is
    // given.
    const Mireo_Vector_2& xScreen = s_xMenuState.m_xPointerScreen;
    if ( xScreen.x == 0.0f || xScreen.y == 0.0f )
        return {};
    return { s_xMenuState.m_xPointerPixels.x / xScreen.x, s_xMenuState.m_xPointerPixels.y / xScreen.y };
}
