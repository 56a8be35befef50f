/*
 * Shows an arrow beside a gadget and sends it a fixed data word when activated. The owner decides
 * the rest: its answer to HandleData lights the arrow for a moment, IsArrowLive says whether there
 * is anywhere to go, and its value item can lend the colour.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Arrow.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Tiles.h"
#include "Menus/Mireo_Menu_Item_Text.h"

#include <algorithm>

namespace
{
constexpr float ARROW_PRESSED_SECONDS = 0.1f;
// Indexed by direction, so the order must follow that of the enumeration.
constexpr int s_aiArrowQuarterTurns[TOVAK_MENU_DIRECTION_COUNT] = { 1, -1, 0, 2 }; // clockwise, from pointing left
}

Tovak_Menu_Item_Arrow::Tovak_Menu_Item_Arrow( Tovak_Menu_Gadget& xOwner, Tovak_Menu_Direction eDirection, int iData )
    : m_xOwner( xOwner ), m_eDirection( eDirection ), m_iData( iData )
{
    // The direction is an index into the table of turns, so an unknown one is replaced.
    if ( !MIREO_VERIFY( eDirection >= 0 && eDirection < TOVAK_MENU_DIRECTION_COUNT, "unknown arrow direction" ) )
        m_eDirection = TOVAK_MENU_DIRECTION_LEFT;
}

void Tovak_Menu_Item_Arrow::SetExtents( const Mireo_ScreenRectangle& xExtents )
{
    m_xPosition = { xExtents.m_fLeft, xExtents.m_fTop };
    SetSize( xExtents.GetWidth(), xExtents.GetHeight() );
}

void Tovak_Menu_Item_Arrow::Update()
{
    // Stops at 0: with frames of 0.03 seconds, 0.1 runs out in the fourth.
    m_fPressedSeconds = std::max( m_fPressedSeconds - Mireo_Timers::GetFrameTime(), 0.0f );
}

void Tovak_Menu_Item_Arrow::Render()
{
    Tovak_Menu_Tiles::Draw( IsPressed() ? TOVAK_MENU_TILE_ARROW_ON : TOVAK_MENU_TILE_ARROW_OFF, GetExtents(), GetColour(),
                            s_aiArrowQuarterTurns[m_eDirection] );
}

void Tovak_Menu_Item_Arrow::Activate()
{
    // An arrow that changes nothing doesn't light up. A repeated press starts the time afresh
    // instead of adding to it.
    if ( m_xOwner.HandleData( m_iData ) )
        m_fPressedSeconds = ARROW_PRESSED_SECONDS;
}

uint32_t Tovak_Menu_Item_Arrow::GetColour() const
{
    // Comes before the highlight, so a dead arrow doesn't react to it.
    if ( !m_xOwner.IsArrowLive( m_eDirection ) )
        return m_xColours.m_uNormal;

    // Null when the owner has no value item or one that isn't text; the arrow then uses its own
    // colours.
    const auto* pxValue = dynamic_cast<const Mireo_Menu_Item_Text*>( m_xOwner.GetValueItem() );
    if ( !m_bHighlighted && m_bFollowOwner && pxValue )
        return pxValue->GetInverseColour();
    return m_xColours.Get( m_bHighlighted, m_xFlash );
}
