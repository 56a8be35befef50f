/*
 * Lets the host put together the maps that a game plays in turn. OnEnter copies the rotation from
 * the menu's options into m_xRotation, the two side buttons edit only that copy, and ShowRotation
 * rebuilds the right list from it after each edit. OnAccept writes the copy back, so the options
 * keep their old rotation until then. One class serves three menu ids, which differ in their back
 * and accept buttons.
 */
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MissionRotation.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Mission_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Menus/Mireo_Menu_System.h"

namespace
{
enum Rotation_Element
{
    ROTATION_ACCEPT,
    ROTATION_ADD,
    ROTATION_REMOVE
};

constexpr int TEXT_MAPS = 1202;

// Entry 0 is the side with the available maps and entry 1 the chosen ones; Build passes these
// indices to AddSide. The first frame ends where the second begins, at 0.00625 + 0.5 = 0.50625.
constexpr struct
{
    float m_fMiddle;
    float m_fFrameLeft;
    int m_iHeading;
    int m_iButton;
    Rotation_Element m_eElement;
} s_axSides[] = { { 0.25f, 0.00625f, 1490, 1208, ROTATION_ADD }, { 0.75f, 0.50625f, 1491, 1209, ROTATION_REMOVE } };

constexpr float FRAME_TOP = 0.1f, HEADING_Y = 0.17f, RULE_Y = 0.195f, LIST_TOP = 0.2f, BUTTON_Y = 0.68f;
constexpr Mireo_Vector_2 ROTATION_FRAME_SIZE = { 0.5f, 0.65f }, ROTATION_LIST_SIZE = { 0.3875f, 0.44f };
constexpr float RULE_HEIGHT = 0.002f;
constexpr uint32_t ROTATION_RULE_COLOUR = 0xFF6F6F64;

constexpr uint32_t ROTATION_MODES = TOVAK_GAME_MODES_NETWORKED & ~TOVAK_GAME_MODES_COOP;

constexpr Tovak_Menu_Button Rotation_Accept( Tovak_Menu_StandardButton eType, Tovak_Menu_Op eOperation )
{
    return { PLACE_STANDARD, eType, CAPTION_OF_ITS_TYPE, eOperation, AS_FORWARD };
}

constexpr struct
{
    Tovak_Menu_Id m_eMenu;
    Tovak_Menu_Button m_xBack;
    Tovak_Menu_Button m_xAccept;
} s_axRotationPages[] = {
    { TOVAK_MENU_MISSION_ROTATION, TOVAK_MENU_BACK_BUTTON, Rotation_Accept( STANDARD_BUTTON_START, TOVAK_MENU_OP_ACCEPT_ALL ) },
    { TOVAK_MENU_INTERNET_MISSION_ROTATION, TOVAK_MENU_BACK_BUTTON, Rotation_Accept( STANDARD_BUTTON_NEXT, TOVAK_MENU_OP_NEXT ) },
    { TOVAK_MENU_STAGING_MISSION_ROTATION,
      { PLACE_STANDARD, STANDARD_BUTTON_CANCEL, CAPTION_OF_ITS_TYPE, TOVAK_MENU_OP_CANCEL_LAYER, AS_BACK },
      Rotation_Accept( STANDARD_BUTTON_ACCEPT, TOVAK_MENU_OP_ACCEPT_LAYER ) },
};

void Rotation_AddRow( Tovak_Menu_ListBox& xList, int eMission )
{
    auto* const pxRow = xList.AddRow<Tovak_Menu_ListRow_Text>( Tovak_Mission_System::GetMissionNameText( eMission ) );
    pxRow->m_iFormat = TOVAK_MENU_FORMAT_TOP_CENTRE;
    pxRow->m_bShadow = true;
    // The mission has to travel with the row, because the left list is sorted by mode and a row's
    // place there does not give its mission.
    pxRow->m_iValue = eMission;
}

// Null if no row is selected. The cast relies on Rotation_AddRow being the only source of rows in
// both lists.
Tovak_Menu_ListRow_Text* Rotation_GetSelectedRow( const Tovak_Menu_ListBox& xList )
{
    return static_cast<Tovak_Menu_ListRow_Text*>( xList.GetSelectedItem() );
}
}

// ---- Layout

void Tovak_Menu_MissionRotation::Build()
{
    Mireo_Menu_Item_Text* const pxTitle = Tovak_Menu_System::AddTitle( *this );
    pxTitle->SetText( m_wszTitle.data() );
    pxTitle->SetTextSize( TOVAK_MENU_TEXT_SIZE_SMALL );
    m_xAvailable = AddSide( 0 );
    m_xChosen = AddSide( 1 );

    // The result is used without a test for the end, so a menu id that this class serves must have
    // an entry in the table.
    const auto& xPage = *std::ranges::find( s_axRotationPages, m_eMenuId, []( const auto& x ) { return x.m_eMenu; } );
    Mireo_Menu_Item* const pxBack = AddButton( xPage.m_xBack );
    m_pxAccept = AddButton( xPage.m_xAccept );
    for ( const auto& xSide : s_axSides )
        m_pxMenu->Add<Tovak_Menu_Item_Frame>( Mireo_Vector_2{ xSide.m_fFrameLeft, FRAME_TOP }, ROTATION_FRAME_SIZE );

    LinkLeftAndRight( { pxBack, m_xAvailable.m_pxButton, m_xChosen.m_pxButton, m_pxAccept }, CHAIN );
    // The pointer may have left the focus on a list.
    m_xAvailable.m_pxList->SetLinks( nullptr, nullptr, pxBack, m_xAvailable.m_pxButton );
    // The lists get no links for up and down, since HandleInput spends those keys on moving
    // through the rows.
    m_xChosen.m_pxList->SetLinks( nullptr, nullptr, m_xChosen.m_pxButton, m_pxAccept );
    SetFocusedGadget( m_pxAccept );
}

Tovak_Menu_MissionRotation::Side Tovak_Menu_MissionRotation::AddSide( int iSide )
{
    // The names bind by position, so they must follow the order of the members in s_axSides.
    const auto& [fMiddle, fFrameLeft, iHeading, iButton, eElement] = s_axSides[iSide];
    Tovak_Menu_System::AddText( *this, Mireo_LocalisedText::GetText( iHeading ), { fMiddle, HEADING_Y },
                                TOVAK_MENU_TEXT_SIZE_COMPACT, TOVAK_MENU_FORMAT_CENTRE );
    // The list is centred on its side: 0.25 - 0.3875 / 2 = 0.05625 for the left one, which then
    // reaches to 0.44375.
    const float fLeft = fMiddle - ROTATION_LIST_SIZE.x / 2;
    Tovak_Menu_System::AddStrip( *this, { fLeft, RULE_Y }, { ROTATION_LIST_SIZE.x, RULE_HEIGHT }, ROTATION_RULE_COLOUR );

    auto* const pxList =
        m_pxMenu->Add<Tovak_Menu_ListBox>( Mireo_Vector_2{ fLeft, LIST_TOP }, ROTATION_LIST_SIZE, TOVAK_MENU_TEXT_SIZE_SMALL );
    pxList->SetFlashing( true, true, TOVAK_MENU_FLASH_SECONDS );
    pxList->m_bAlwaysShowSelection = true; // the button acts on it
    Tovak_Menu_System::AddListScrollBar( *this, *pxList );

    Mireo_Menu_Item_Button* const pxButton =
        AddButton( { PLACE_ROW, 1, Tovak_Menu_Caption::Localised( iButton ), Tovak_Menu_Operation::Data( eElement ) } );
    // Replaces the position that came with PLACE_ROW, so that the button stands under its own
    // list.
    pxButton->m_xPosition = { fMiddle, BUTTON_Y };
    return { pxList, pxButton };
}

// ---- The lists

void Tovak_Menu_MissionRotation::OnEnter( bool bBack )
{
    const Tovak_Game_Mode_Data& xGame = Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions;
    Mireo_String::Format( m_wszTitle, u"%s %s", Tovak_Game_Options::GetGameModeTypeName( xGame.m_eGameModeType ),
                          Mireo_LocalisedText::GetText( TEXT_MAPS ) );
    // The rows must be there before the rotation is filled, as an empty rotation takes its maps
    // from them.
    AddAvailableMissions();

    // A new host plays all that there are.
    m_xRotation = xGame.m_xRotation;
    m_xRotation.m_iCurrent = 0;
    const int iOffered = std::min( m_xAvailable.m_pxList->GetNumberOfItems(), Tovak_Mission_Rotation::MAX_MISSIONS );
    // Runs only if the saved rotation is empty, which is why it tests that one and not the growing
    // copy. With 5 rows and room for more, rows 0 to 4 are added; with more rows than
    // MAX_MISSIONS, it stops at that limit.
    for ( int iRow = 0; m_xRotation.m_iCount < iOffered && xGame.m_xRotation.m_iCount == 0; ++iRow )
        m_xRotation.Add( static_cast<Tovak_Menu_ListRow_Text*>( m_xAvailable.m_pxList->GetItem( iRow ) )->m_iValue );
    ShowRotation();
    Tovak_Menu::OnEnter( bBack );
}

// Two passes over the missions put the maps of the chosen game mode before the rest, and the
// second takes only what the first left out.
void Tovak_Menu_MissionRotation::AddAvailableMissions()
{
    const uint32_t uMode = Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions.m_eGameModeType;
    m_xAvailable.m_pxList->Clear();
    for ( const bool bOfThisMode : { true, false } )
    {
        for ( int eMission = 0; eMission < TOVAK_NUMBER_OF_MISSIONS; ++eMission )
        {
            if ( Tovak_Mission_System::IsMissionAvailableInMode( eMission, ROTATION_MODES ) &&
                 Tovak_Mission_System::IsMissionAvailableInMode( eMission, uMode ) == bOfThisMode )
                Rotation_AddRow( *m_xAvailable.m_pxList, eMission );
        }
    }
    m_xAvailable.m_pxList->SetSelectedIndex( 0 );
}

// Brings the right list and the three buttons into line with m_xRotation, so it has to follow each
// change to it.
void Tovak_Menu_MissionRotation::ShowRotation()
{
    m_xChosen.m_pxList->Clear();
    for ( const int eMission : m_xRotation.GetMissions() )
        Rotation_AddRow( *m_xChosen.m_pxList, eMission );
    // The last row becomes the selected one, so a map just added is in view and repeated removals
    // take maps from the end. An empty rotation gives -1.
    m_xChosen.m_pxList->SetSelectedIndex( m_xRotation.m_iCount - 1 );

    m_xAvailable.m_pxButton->SetAvailable( m_xRotation.m_iCount < Tovak_Mission_Rotation::MAX_MISSIONS );
    m_xChosen.m_pxButton->SetAvailable( m_xRotation.m_iCount > 0 );
    m_pxAccept->SetAvailable( m_xRotation.m_iCount > 0 );
}

void Tovak_Menu_MissionRotation::OnLeave( bool /*bBack*/ )
{
    // The rows are needed only while the page is open: OnEnter fills both lists again, and
    // OnAccept reads m_xRotation instead.
    m_xAvailable.m_pxList->Clear();
    m_xChosen.m_pxList->Clear();
}

void Tovak_Menu_MissionRotation::OnAccept()
{
    Tovak_Game_Mode_Data& xGame = Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions;
    xGame.m_xRotation = m_xRotation;
    // Needs at least one map in the rotation; RunStandardCallback holds back the forward callback
    // until there is one.
    xGame.m_iMission = m_xRotation.m_aiMissions[0];
}

// ---- Events

void Tovak_Menu_MissionRotation::HandleDataElement( int iData )
{
    if ( iData == ROTATION_ACCEPT )
    {
        RunStandardCallback( TOVAK_MENU_CALLBACK_FORWARD );
    }
    else if ( iData == ROTATION_ADD )
    {
        if ( const Tovak_Menu_ListRow_Text* const pxRow = Rotation_GetSelectedRow( *m_xAvailable.m_pxList ) )
            m_xRotation.Add( pxRow->m_iValue );
        ShowRotation();
    }
    else if ( MIREO_VERIFY( iData == ROTATION_REMOVE, "Unhandled data element" ) )
    {
        // The row's index is also the place in the rotation, because ShowRotation adds the rows in
        // that order.
        m_xRotation.Remove( m_xChosen.m_pxList->GetSelectedIndex() );
        ShowRotation();
    }
}

void Tovak_Menu_MissionRotation::HandleInput( uint32_t uAction )
{
    const Mireo_Menu_Item* const pxSelected = m_pxMenu->GetSelectedItem();
    // With the focus on a list or its button, up, down and scrolling move that list and do not
    // reach the base class. Other actions, and those made on the back or accept button, go on to
    // it.
    for ( const Side& xSide : { m_xAvailable, m_xChosen } )
    {
        if ( pxSelected != xSide.m_pxList && pxSelected != xSide.m_pxButton )
            continue;
        if ( uAction == MIREO_MENU_INPUT_UP || uAction == MIREO_MENU_INPUT_SCROLL_UP )
            return xSide.m_pxList->SelectPrevious();
        if ( uAction == MIREO_MENU_INPUT_DOWN || uAction == MIREO_MENU_INPUT_SCROLL_DOWN )
            return xSide.m_pxList->SelectNext();
    }
    Tovak_Menu::HandleInput( uAction );
}

bool Tovak_Menu_MissionRotation::RunStandardCallback( Tovak_Menu_Callback eCallback )
{
    // With an empty rotation the forward callback is answered with true at once, and the base
    // class does not get to run it.
    const bool bRefused = eCallback == TOVAK_MENU_CALLBACK_FORWARD && m_xRotation.m_iCount == 0;
    return bRefused || Tovak_Menu::RunStandardCallback( eCallback );
}
