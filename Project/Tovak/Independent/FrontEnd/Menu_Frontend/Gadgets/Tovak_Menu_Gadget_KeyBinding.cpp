/*
 * Binds a key in three states. A press on the gadget starts the wait, Update polls the keyboard
 * until a key is chosen, and then polls until that key is let go. SetState ties each change of
 * state to the page's input flag and the shown text. The chosen key is written straight to the
 * caller's variable.
 */
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_KeyBinding.h"

#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "Entity/Player/Tovak_PlayerKeyConfig.h"
#include "Menus/Mireo_Menu_Item_Text.h"

static constexpr int TEXT_PRESS_A_KEY = 1218;
static constexpr int TEXT_NO_KEY_BOUND = 908;

// Alt counts when it is let go: with Tab it leads to another window, and then comes up there.
static bool IsKeyChosen( int iKey )
{
    return iKey == MireoKey_LeftAlt || iKey == MireoKey_RightAlt ? Mireo_Input_System::IsKeyReleased( iKey )
                                                                 : Mireo_Input_System::IsKeyPressed( iKey );
}

Tovak_Menu_Gadget_KeyBinding::Tovak_Menu_Gadget_KeyBinding( Mireo_Menu_Item_Text& xText, Tovak_Menu_KeyPage& xPage, int& iKey )
    : Tovak_Menu_Gadget( &xText ), m_xText( xText ), m_xPage( xPage ), m_iKey( iKey )
{
    Refresh();
}

void Tovak_Menu_Gadget_KeyBinding::Refresh()
{
    if ( m_eState == WAITING_FOR_KEY )
        Mireo_String::Copy( m_wszText, Mireo_LocalisedText::GetText( TEXT_PRESS_A_KEY ) );
    else if ( m_iKey == MireoKey_None )
        Mireo_String::Copy( m_wszText, Mireo_LocalisedText::GetText( TEXT_NO_KEY_BOUND ) );
    else
        Mireo_String::Copy( m_wszText, Tovak_PlayerKeyConfig::GetKeyName( m_iKey, false ) );
    m_xText.SetText( m_wszText.data() );
}

// Selected or not: the pointer may have wandered off, and nobody else would give the page its input back.
void Tovak_Menu_Gadget_KeyBinding::Update()
{
    if ( m_eState == WAITING_FOR_KEY )
        TakePressedKey();
    else if ( m_eState == WAITING_FOR_RELEASE && !Mireo_Input_System::IsKeyDown( m_iLastKey ) )
        SetState( IDLE );
    Tovak_Menu_Gadget::Update();
}

void Tovak_Menu_Gadget_KeyBinding::HandleInput( uint32_t uAction )
{
    if ( m_xPage.m_bAcceptInput && IsPressed( uAction ) )
    {
        SetState( WAITING_FOR_KEY );
        m_bChanged = true;
    }
}

void Tovak_Menu_Gadget_KeyBinding::SetState( State eState )
{
    // An idle gadget that is told to leave the page stops here, so it doesn't switch on the input
    // that a waiting one holds back.
    if ( std::exchange( m_eState, eState ) == eState )
        return;
    m_xPage.m_bAcceptInput = eState == IDLE;
    Refresh();
}

void Tovak_Menu_Gadget_KeyBinding::TakePressedKey()
{
    for ( int iKey = MireoKey_None + 1; iKey < MireoKey_Count; ++iKey )
    {
        const int iBindable = Tovak_PlayerKeyConfig::FilterBindableKey( iKey );
        // Escape passes even without a bindable key; the swap is then skipped and the old binding
        // stays.
        if ( !IsKeyChosen( iKey ) || ( iBindable == MireoKey_None && iKey != MireoKey_Escape ) )
            continue;

        if ( iBindable != MireoKey_None )
        {
            // Comes before the assignment, while m_iKey is still the old key. If W is bound here
            // and S elsewhere, choosing S gives W to the other action.
            m_xPage.SwapKey( iBindable, m_iKey );
            m_iKey = iBindable;
        }
        // The raw key, not the filtered one, since Update asks IsKeyDown about it.
        m_iLastKey = iKey;
        SetState( WAITING_FOR_RELEASE );
        return;
    }
}
