/*
 * Owns the open overlays in a vector ordered from front to back, and shares out the pointer, the
 * keyboard focus, hot keys and the tooltip among them. An update removes closed overlays, handles
 * keys, moves the overlays, and gives the pointer to the first one that lies under it; a scheduled
 * callback comes last. Bringing an overlay to the front shifts the indices, so a click does that
 * after the loop over them. While the menu bar is open the update stops early and the overlays
 * stand still.
 */
#include "Interface/Mireo_Overlay_System.h"

#include "Interface/Mireo_Cursor.h"
#include "Interface/Mireo_Interface.h"
#include "Rendering/Mireo_ToolsText.h"

namespace
{
constexpr uint32_t OVERLAYS_OPAQUE = 0xFF000000, OVERLAYS_BEHIND = 0x7F000000;
constexpr float OVERLAYS_MINIMISED_ROWS = 2.0f;
constexpr size_t OVERLAYS_SWITCHER_ROWS = 3; // about the chosen one
constexpr Mireo_Vector_2 OVERLAYS_TOOLTIP_OFFSET = { 16 / Mireo_ToolsText::fCELL_WIDTH, 16 / Mireo_ToolsText::fCELL_HEIGHT };
constexpr size_t OVERLAYS_TOOLTIP_COLUMNS = 40;

struct Overlays_State
{
    Mireo_Gadget* m_pxFocus = nullptr;
    std::vector<std::unique_ptr<Mireo_Overlay>> m_apxOpen;
    std::optional<size_t> m_xSwitcherPosition;
    std::function<void()> m_fnCallback;
    std::string m_xTooltip;
    bool m_bMenubarOpen = false;
    bool m_bHotKeyClaimed = false;
    bool m_bInputTaken = false;
};
Overlays_State s_xOverlays;
}

void Mireo_Overlay_System::Reset()
{
    // While the gadget still exists, as it is told of its loss.
    SetFocus( nullptr );
    s_xOverlays = {};
}

Mireo_Overlay* Mireo_Overlay_System::Open( std::unique_ptr<Mireo_Overlay> pxOverlay )
{
    // Closed overlays keep their places until the next update; when the list is full they go now.
    if ( s_xOverlays.m_apxOpen.size() == MAX_OVERLAYS )
        PurgeClosed();
    if ( !MIREO_VERIFY( s_xOverlays.m_apxOpen.size() < MAX_OVERLAYS, "Too many overlays open" ) )
        return nullptr;
    pxOverlay->Open( { 0.0f, GetBackgroundTop() - OVERLAYS_MINIMISED_ROWS } );
    return s_xOverlays.m_apxOpen.emplace_back( std::move( pxOverlay ) ).get();
}

Mireo_Overlay* Mireo_Overlay_System::Find( int iKey )
{
    const auto xFound = std::ranges::find_if(
        s_xOverlays.m_apxOpen, [iKey]( const auto& pxOverlay ) { return pxOverlay->m_iKey == iKey && !pxOverlay->m_bClosed; } );
    return xFound != s_xOverlays.m_apxOpen.end() ? xFound->get() : nullptr;
}

Mireo_Overlay* Mireo_Overlay_System::GetFront()
{
    return s_xOverlays.m_apxOpen.empty() ? nullptr : s_xOverlays.m_apxOpen.front().get();
}

void Mireo_Overlay_System::Update( bool bMenubarOpen )
{
    Overlays_State& xState = s_xOverlays;
    PurgeClosed();
    xState.m_bMenubarOpen = bMenubarOpen;
    xState.m_bHotKeyClaimed = xState.m_bInputTaken = false;
    xState.m_xTooltip.clear();
    if ( bMenubarOpen )
        return Mireo_Cursor::SetShape( MireoCursor_Arrow );

    HandleKeys();
    const bool bPressed = Mireo_Interface::IsEitherButtonPressed();
    // Before the overlays update, so that a gadget which takes the focus at this press keeps it.
    if ( bPressed || ( GetFront() && GetFront()->IsMinimised() ) )
        SetFocus( nullptr );
    MoveOverlays();

    std::optional<size_t> xUnderPointer;
    for ( size_t u = 0; u < xState.m_apxOpen.size(); ++u )
    {
        if ( !xUnderPointer && xState.m_apxOpen[u]->IsUnderPointer() )
            xUnderPointer = u;
        xState.m_apxOpen[u]->Update( xUnderPointer == u );
    }
    if ( xUnderPointer && bPressed )
        BringToFront( *xUnderPointer );
    Mireo_Cursor::SetShape( xUnderPointer ? MireoCursor_Arrow : MireoCursor_Crosshair );
    xState.m_bInputTaken =
        xUnderPointer || Mireo_Cursor::GetTextPosition().y > GetBackgroundTop() || xState.m_pxFocus || xState.m_xSwitcherPosition;

    // The slot is emptied before the call, so the callback may schedule another, for a later
    // update. The loop is over by now and the list may change.
    if ( xState.m_fnCallback )
        std::exchange( xState.m_fnCallback, nullptr )();
}

void Mireo_Overlay_System::PurgeClosed()
{
    const auto fnIsClosed = []( const auto& pxOverlay ) { return pxOverlay->m_bClosed; };
    if ( std::ranges::none_of( s_xOverlays.m_apxOpen, fnIsClosed ) )
        return;
    // Both are dropped whichever overlay goes: the gadget could be in it, and the index could
    // point past the end or at another overlay.
    SetFocus( nullptr );
    s_xOverlays.m_xSwitcherPosition.reset();
    std::erase_if( s_xOverlays.m_apxOpen, fnIsClosed );
}

float Mireo_Overlay_System::GetBackgroundTop()
{
    // The bottom of the screen is the answer without a background overlay; with two, at rows 40
    // and 45, it is 40.
    float fTop = Mireo_Interface::GetScreenSize().y;
    for ( const auto& pxOverlay : s_xOverlays.m_apxOpen )
        fTop = pxOverlay->m_bBackground ? std::min( fTop, pxOverlay->m_xPlace.y ) : fTop;
    return fTop;
}

void Mireo_Overlay_System::HandleKeys()
{
    auto& apxOpen = s_xOverlays.m_apxOpen;
    std::optional<size_t>& xPosition = s_xOverlays.m_xSwitcherPosition;
    const bool bControl = Mireo_Input_System::IsKeyDown( MireoKey_Control );
    if ( bControl && Mireo_Input_System::IsKeyPressed( 'm' ) )
    {
        // Minimised ones stay so; a second Ctrl+M brings nothing back.
        for ( const auto& pxOverlay : apxOpen )
            pxOverlay->SetMinimised( pxOverlay->IsMinimised() || !( pxOverlay->m_bPinned || pxOverlay->m_bBackground ) );
    }

    if ( apxOpen.size() < 2 || std::ranges::any_of( apxOpen, &Mireo_Overlay::m_bPinned ) )
    {
        xPosition.reset();
    }
    else if ( bControl && Mireo_Input_System::IsKeyPressed( MireoKey_Tab ) )
    {
        // The first Tab picks index 1, the overlay behind the front one; with three open the next
        // picks are 2, 0 and 1. Tab leaves the order as it is: the choice comes to the front when
        // Ctrl is released.
        xPosition = ( xPosition.value_or( 0 ) + 1 ) % apxOpen.size();
        SetFocus( nullptr );
    }
    else if ( !bControl && xPosition )
    {
        apxOpen[*xPosition]->SetMinimised( false );
        BringToFront( *xPosition );
        xPosition.reset();
    }
}

void Mireo_Overlay_System::MoveOverlays()
{
    // Minimised overlays line up from the left in the order of the list, just above the
    // background.
    Mireo_Vector_2 xFree = { 0.0f, GetBackgroundTop() - OVERLAYS_MINIMISED_ROWS };
    for ( const auto& pxOverlay : s_xOverlays.m_apxOpen )
    {
        const float fWidth = pxOverlay->IsMinimised() ? pxOverlay->GetSize().x : 0.0f;
        // On a screen of 80 columns three of 30 go to 0, 30 and, two rows higher, 0 again. The
        // first test keeps one that is wider than the screen from leaving an empty row below it.
        if ( xFree.x > 0.0f && xFree.x + fWidth > Mireo_Interface::GetScreenSize().x )
            xFree = { 0.0f, xFree.y - OVERLAYS_MINIMISED_ROWS };
        pxOverlay->Move( xFree );
        xFree.x += fWidth;
    }
}

void Mireo_Overlay_System::BringToFront( size_t uIndex )
{
    const auto xOverlay = s_xOverlays.m_apxOpen.begin() + static_cast<ptrdiff_t>( uIndex );
    // Index 2 of A B C D gives C A B D: the others keep their order.
    std::rotate( s_xOverlays.m_apxOpen.begin(), xOverlay, xOverlay + 1 );
}

void Mireo_Overlay_System::Render()
{
    const Mireo_Vector_2 xScreen = Mireo_Interface::GetScreenSize();
    if ( const float fTop = GetBackgroundTop(); fTop < xScreen.y )
        Mireo_Interface::DrawFog( { 0.0f, fTop }, { xScreen.x, xScreen.y - fTop }, OVERLAYS_OPAQUE );

    for ( size_t u = s_xOverlays.m_apxOpen.size(); u-- > 0; )
    {
        const Mireo_Overlay& xOverlay = *s_xOverlays.m_apxOpen[u];
        xOverlay.Render( xOverlay.m_bBackground || ( u == 0 && !s_xOverlays.m_bMenubarOpen ) ? OVERLAYS_OPAQUE
                                                                                             : OVERLAYS_BEHIND );
    }
    if ( s_xOverlays.m_xSwitcherPosition )
        RenderSwitcher();
    if ( !s_xOverlays.m_xTooltip.empty() )
        RenderTooltip();
}

void Mireo_Overlay_System::RenderSwitcher()
{
    const auto& apxOpen = s_xOverlays.m_apxOpen;
    Mireo_Vector_2 xSize = { 0.0f, OVERLAYS_SWITCHER_ROWS };
    for ( const auto& pxOverlay : apxOpen )
        xSize.x = std::max( xSize.x, static_cast<float>( pxOverlay->GetName().size() ) );

    const Mireo_Vector_2 xPlace = ( Mireo_Interface::GetScreenSize() - xSize ) / 2;
    Mireo_Interface::DrawFog( xPlace - Mireo_Vector_2{ 1.0f, 1.0f }, xSize + Mireo_Vector_2{ 2.0f, 2.0f }, OVERLAYS_OPAQUE );
    for ( size_t uRow = 0; uRow < OVERLAYS_SWITCHER_ROWS; ++uRow )
    {
        // The size is added so that the subtraction can't pass below zero: with four open and 0
        // chosen, the first row shows ( 0 + 4 + 0 - 1 ) % 4 = 3. With two open, the first and last
        // rows show the same one.
        const size_t uIndex =
            ( *s_xOverlays.m_xSwitcherPosition + apxOpen.size() + uRow - OVERLAYS_SWITCHER_ROWS / 2 ) % apxOpen.size();
        const uint32_t uColour =
            uRow == OVERLAYS_SWITCHER_ROWS / 2 ? Mireo_Gadget::COLOUR_HIGHLIGHTED : Mireo_Gadget::COLOUR_ENABLED;
        Mireo_Gadget::DrawText( { xPlace.x, xPlace.y + static_cast<float>( uRow ) }, OVERLAYS_OPAQUE | uColour,
                                apxOpen[uIndex]->GetName().c_str() );
    }
}

void Mireo_Overlay_System::RenderTooltip()
{
    const std::string& xText = s_xOverlays.m_xTooltip;
    // Rounded up: 95 characters make 3 rows of 40 columns, 12 make one row of 12. The text must
    // not be empty, which Render sees to, or this would divide by zero.
    const size_t uColumns = std::min( xText.size(), OVERLAYS_TOOLTIP_COLUMNS ),
                 uRows = ( xText.size() + uColumns - 1 ) / uColumns;
    const Mireo_Vector_2 xSize = { static_cast<float>( uColumns ), static_cast<float>( uRows ) };
    const Mireo_Vector_2 xWanted = Mireo_Cursor::GetTextPosition() + OVERLAYS_TOOLTIP_OFFSET,
                         xLast = Mireo_Interface::GetScreenSize() - xSize;
    const Mireo_Vector_2 xPlace = { std::min( xWanted.x, xLast.x ), std::min( xWanted.y, xLast.y ) };

    Mireo_Interface::DrawFog( xPlace, xSize, OVERLAYS_OPAQUE );
    for ( size_t uRow = 0; uRow < uRows; ++uRow )
        Mireo_Gadget::DrawText( { xPlace.x, xPlace.y + static_cast<float>( uRow ) },
                                OVERLAYS_OPAQUE | Mireo_Gadget::COLOUR_ENABLED,
                                xText.substr( uRow * uColumns, uColumns ).c_str() );
}

bool Mireo_Overlay_System::HasTakenInput()
{
    return s_xOverlays.m_bInputTaken;
}

void Mireo_Overlay_System::SetFocus( Mireo_Gadget* pxGadget )
{
    // The new holder is in place before the old one is told, and setting the same gadget again
    // tells nobody.
    if ( Mireo_Gadget* const pxBefore = std::exchange( s_xOverlays.m_pxFocus, pxGadget ); pxBefore && pxBefore != pxGadget )
        pxBefore->OnFocusLost();
}

const Mireo_Gadget* Mireo_Overlay_System::GetFocus()
{
    return s_xOverlays.m_pxFocus;
}

bool Mireo_Overlay_System::ClaimHotKey()
{
    // The first to ask gets true, later ones false until an update clears the claim. While a
    // gadget has the focus the claim isn't used up.
    return !s_xOverlays.m_pxFocus && !std::exchange( s_xOverlays.m_bHotKeyClaimed, true );
}

void Mireo_Overlay_System::ScheduleCallback( std::function<void()> fnCallback )
{
    // There is one slot: a later callback replaces one that is still waiting.
    s_xOverlays.m_fnCallback = std::move( fnCallback );
}

void Mireo_Overlay_System::SetTooltip( const std::string& xText )
{
    s_xOverlays.m_xTooltip = xText;
}
