/*
 * Moves through a ring of skin numbers, passing over those that the game or the team filter rules
 * out. A step searches with FindAllowed and hands what it finds to SetSkin, which is also the
 * page's way in and puts the skin on the model. Zooming changes only the model and leaves
 * m_bChanged alone.
 */
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_SkinSelector.h"

#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_HumanModel.h"
#include "Menus/Mireo_Menu_System.h"

#include <algorithm>

static constexpr int NUMBER_OF_SKINS = 127;
static constexpr float SKIN_ZOOM_STEP = 0.25f;
static constexpr float SKIN_ZOOM_MIN = 1.0f;
static constexpr float SKIN_ZOOM_MAX = 3.0f;

Tovak_Menu_Gadget_SkinSelector::Tovak_Menu_Gadget_SkinSelector( Tovak_Menu_Item_HumanModel& xModel )
    : Tovak_Menu_Gadget( &xModel ), m_xModel( xModel )
{
}

void Tovak_Menu_Gadget_SkinSelector::SetSkin( int iSkin )
{
    m_iSkin = std::clamp( iSkin, 0, NUMBER_OF_SKINS - 1 );
    // Looks ahead for an allowed skin, then back from there, which gives the nearest one below if
    // there is one: with 7 and 12 allowed, 10 finds 12 and then 7. If only 12 is allowed, the
    // search back finds no other and 12 stays. If none is, the skin asked for stays.
    if ( !IsAllowed( m_iSkin ) )
        m_iSkin = FindAllowed( FindAllowed( m_iSkin, 1 ), -1 );
    m_xModel.SetCharacter( m_iSkin );
}

bool Tovak_Menu_Gadget_SkinSelector::HandleData( int iData )
{
    switch ( iData )
    {
    case DATA_PREVIOUS: return Step( -1 );
    case DATA_NEXT: return Step( 1 );
    case DATA_ZOOM_IN: return Zoom( SKIN_ZOOM_STEP );
    case DATA_ZOOM_OUT: return Zoom( -SKIN_ZOOM_STEP );
    default: MIREO_FAIL( "unhandled data passed to skin selector gadget" ); return false;
    }
}

void Tovak_Menu_Gadget_SkinSelector::HandleInput( uint32_t uAction )
{
    if ( uAction == MIREO_MENU_INPUT_UP )
        HandleData( DATA_ZOOM_IN );
    else if ( uAction == MIREO_MENU_INPUT_DOWN )
        HandleData( DATA_ZOOM_OUT );
    else
        HandleLeftAndRight( uAction );
}

bool Tovak_Menu_Gadget_SkinSelector::IsAllowed( int iSkin ) const
{
    return Tovak_Animation::IsSkinValidForMultiplayer( iSkin ) && Tovak_Animation::IsSkinValidForTeam( iSkin, m_eTeamFilter );
}

int Tovak_Menu_Gadget_SkinSelector::FindAllowed( int iFrom, int iWay ) const
{
    // 126 steps reach every other skin once and never the starting one.
    for ( int iSteps = 1; iSteps < NUMBER_OF_SKINS; ++iSteps )
    {
        const int iUnwrapped = iFrom + iWay * iSteps;
        // The added 127 keeps the remainder from going negative: one back from 0 is -1, which
        // becomes 126. A start within 0 to 126 is needed for this.
        const int iSkin = ( iUnwrapped + NUMBER_OF_SKINS ) % NUMBER_OF_SKINS;
        // The two differ once the search has passed an end.
        if ( iSkin != iUnwrapped && !m_bWrap )
            break;
        if ( IsAllowed( iSkin ) )
            return iSkin;
    }
    return iFrom;
}

bool Tovak_Menu_Gadget_SkinSelector::Step( int iWay )
{
    const int iFound = FindAllowed( m_iSkin, iWay );
    // Getting the start back means that nothing was found.
    if ( iFound == m_iSkin )
        return false;

    SetSkin( iFound );
    m_bChanged = true;
    return true;
}

bool Tovak_Menu_Gadget_SkinSelector::Zoom( float fBy )
{
    const float fBefore = m_xModel.m_fZoom;
    if ( m_bZoomEnabled )
        m_xModel.m_fZoom = std::clamp( fBefore + fBy, SKIN_ZOOM_MIN, SKIN_ZOOM_MAX );
    // From 2.75 a step in gives 3; the next is clamped to 3 again and returns false, as does any
    // while zooming is off.
    return m_xModel.m_fZoom != fBefore;
}
