/*
 * Keeps one mission and steps it through a ring in which each mission has a single place.
 * SetMission and HandleData both search with FindOpen, the first going round the ends, the second
 * stopping there. What is open depends on the profile and the mode mask, so OnMenuEnter reads the
 * mask before it chooses. SetMission doesn't touch the items; a Refresh has to follow.
 */
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_MissionSelector.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_Mission_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Sprite.h"
#include "Menus/Mireo_Menu_Item_Text.h"
#include "Menus/Mireo_Menu_System.h"

// The order of stepping is two passes over the table: the first takes the plain missions, the second the variants.
static constexpr int NUMBER_OF_STEPPING_PLACES = 2 * TOVAK_NUMBER_OF_MISSIONS;

// With 20 missions, mission 5 has place 5 if it is plain and place 25 if it is a variant.
static int GetSteppingPlace( int eMission )
{
    const bool bVariant = Tovak_Mission_System::GetMissionFlags( eMission ) & TOVAK_MISSION_VARIANT;
    return bVariant ? TOVAK_NUMBER_OF_MISSIONS + eMission : eMission;
}

Tovak_Menu_Gadget_MissionSelector::Tovak_Menu_Gadget_MissionSelector( Mireo_Menu_Item_Sprite& xPreview,
                                                                      Mireo_Menu_Item_Text& xLabel )
    : Tovak_Menu_Gadget( &xPreview ), m_xPreview( xPreview ), m_xLabel( xLabel )
{
}

void Tovak_Menu_Gadget_MissionSelector::SetMission( int eMission )
{
    if ( !Tovak_Mission_System::IsMission( eMission ) )
        m_eMission = TOVAK_MISSION_NULL;
    else
        m_eMission = IsOpen( eMission ) ? eMission : FindOpen( eMission, 1, true );
}

void Tovak_Menu_Gadget_MissionSelector::Refresh()
{
    int iTextureID = MIREO_TEXTURE_NONE;
    if ( m_eMission == Tovak_Mission_System::SECRET_MISSION )
        iTextureID = Tovak_Menu_Splash_Screen_System::GetSecretPreviewTexture();
    else if ( m_eMission != TOVAK_MISSION_NULL )
        iTextureID = Tovak_Menu_Splash_Screen_System::GetLevelPreviewTexture( m_eMission );

    m_xPreview.SetTextures( iTextureID, iTextureID );
    m_xLabel.SetText( m_eMission != TOVAK_MISSION_NULL ? Tovak_Menu_Text_System::GetMissionName( m_eMission ) : nullptr );
}

void Tovak_Menu_Gadget_MissionSelector::OnMenuEnter()
{
    const Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    m_uModeMask = xOptions.m_xServerOptions.GetGameModeType();
    // The default, which stays in a networked game, without a profile, or when the campaign has
    // been finished.
    SetMission( 0 );

    // Who has reached the end of the campaign is offered its beginning again.
    if ( !Tovak_Game_Options::IsGameModeNetworked( xOptions.m_xServerOptions ) )
    {
        // Looks in the first profile of the options, while IsOpen goes by m_iProfile. SetMission
        // may therefore still move on from the mission found here.
        const int eFurthest = FindFurthest( xOptions.m_aiProfileIndex[0] );
        if ( eFurthest != TOVAK_MISSION_NULL && eFurthest < Tovak_Mission_System::FindLastMission( TOVAK_MISSION_PLATFORM_PC ) )
            SetMission( eFurthest );
    }
    Tovak_Menu_Gadget::OnMenuEnter();
}

void Tovak_Menu_Gadget_MissionSelector::OnFocus()
{
    Refresh();
    PlaceArrows();
}

bool Tovak_Menu_Gadget_MissionSelector::HandleData( int iData )
{
    if ( !MIREO_VERIFY( iData == DATA_PREVIOUS || iData == DATA_NEXT, "unexpected data sent to mission selector gadget" ) )
        return false;

    const int eFound = FindOpen( m_eMission, iData == DATA_NEXT ? 1 : -1, false );
    // The same mission back means that there is no other that way, so there is neither a sound nor
    // a change to report.
    if ( eFound == m_eMission )
        return false;

    m_eMission = eFound;
    m_bChanged = true;
    Refresh();
    return true;
}

bool Tovak_Menu_Gadget_MissionSelector::IsSelected() const
{
    const Mireo_Menu* const pxMenu = Mireo_Menu_System::GetCurrentMenu();
    return pxMenu && pxMenu->GetSelectedItem() == &m_xPreview;
}

Mireo_Menu_Item* Tovak_Menu_Gadget_MissionSelector::GetValueItem() const
{
    return &m_xLabel;
}

// Indexes the profile's table unchecked, so the mission must be valid. SetMission tests it
// beforehand, and FindOpen makes its own by a modulo.
bool Tovak_Menu_Gadget_MissionSelector::IsOpen( int eMission ) const
{
    const Tovak_ProfileData* const pxProfile = Tovak_Game_Profile_Manager::GetProfile( m_iProfile );
    return ( !pxProfile || pxProfile->m_abMissionOpen[eMission] ) &&
           Tovak_Mission_System::IsMissionAvailableInMode( eMission, m_uModeMask );
}

int Tovak_Menu_Gadget_MissionSelector::FindOpen( int eFrom, int iWay, bool bWrap ) const
{
    // The null mission has no place in the ring to start from.
    if ( eFrom == TOVAK_MISSION_NULL )
        return eFrom;

    const int iStart = GetSteppingPlace( eFrom );
    // Starts at 1 and ends before a full round, so each other place is looked at once and the
    // start isn't.
    for ( int iSteps = 1; iSteps < NUMBER_OF_STEPPING_PLACES; ++iSteps )
    {
        const int iUnwrapped = iStart + iWay * iSteps;
        // Adding one round keeps the left side positive. With 20 missions the ring has 40 places,
        // and 5 steps back from place 3 give -2, which becomes 38.
        const int iPlace = ( iUnwrapped + NUMBER_OF_STEPPING_PLACES ) % NUMBER_OF_STEPPING_PLACES;
        if ( iPlace != iUnwrapped && !bWrap )
            break;

        const int eMission = iPlace % TOVAK_NUMBER_OF_MISSIONS;
        // A mission turns up at two places but belongs to one. With 20 missions, place 25 stands
        // for mission 5, and is skipped if that one is plain.
        if ( GetSteppingPlace( eMission ) == iPlace && IsOpen( eMission ) )
            return eMission;
    }
    return eFrom;
}

int Tovak_Menu_Gadget_MissionSelector::FindFurthest( int iProfile ) const
{
    const Tovak_ProfileData* const pxProfile = Tovak_Game_Profile_Manager::GetProfile( iProfile );
    // Goes down the table, so the first hit is the furthest. Variants count by their place in the
    // table, not in the stepping order, and without a profile the loop doesn't run.
    for ( int eMission = TOVAK_NUMBER_OF_MISSIONS - 1; pxProfile && eMission >= 0; --eMission )
    {
        if ( pxProfile->m_abMissionOpen[eMission] && Tovak_Mission_System::IsMissionAvailableInMode( eMission, m_uModeMask ) )
            return eMission;
    }
    return TOVAK_MISSION_NULL;
}
