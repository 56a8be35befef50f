/*
 * Lets the player pick a mission with a selector that is built around a preview button, a name and
 * two arrows. On entry the selector gets the first player's profile, and OnAccept writes the
 * chosen mission to the menu options. Clicking the preview sends a data operation that runs the
 * same forward callback as the Next button is marked with. The button in the middle goes through
 * the transit page instead, which OnEnter has directed to the saved games.
 */
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_MissionSelect.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_MissionSelector.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"

namespace
{
// The one value that the preview sends and HandleDataElement accepts.
constexpr int ELEMENT_MISSION_CHOSEN = 0;

// clang-format off
constexpr Tovak_Menu_Button s_axMissionButtons[] =
{   // place          which                   caption              operation                                      callbacks
    TOVAK_MENU_BACK_BUTTON,
    { PLACE_POSITION, BUTTON_POSITION_CENTRE, 1,                   { TOVAK_MENU_OP_GOTO, TOVAK_MENU_PC_TRANSIT }, AS_ACTION_2 },
    { PLACE_STANDARD, STANDARD_BUTTON_NEXT,   CAPTION_OF_ITS_TYPE, { TOVAK_MENU_OP_GOTO, TOVAK_MENU_DIFFICULTY }, AS_FORWARD },
};
// clang-format on

constexpr float MISSION_TITLE_X = 0.1f;
constexpr Mireo_Vector_2 PREVIEW_POSITION = { 0.25195313f, 0.20507813f }, PREVIEW_SIZE = { 0.49609375f, 0.49609375f };

// The name and its strips lie just under the preview, which ends at about 0.701.
constexpr Mireo_Vector_2 MISSION_NAME_POSITION = { 0.5f, 0.7392578f };
constexpr Mireo_Vector_2 INNER_STRIP_POSITION = { 0.25683594f, 0.71484375f }, INNER_STRIP_SIZE = { 0.486328125f, 0.048828125f };
// Shares the preview's left edge and width, so it sticks out by about 0.005 on either side of the
// inner strip.
constexpr Mireo_Vector_2 OUTER_STRIP_POSITION = { PREVIEW_POSITION.x, INNER_STRIP_POSITION.y };
constexpr Mireo_Vector_2 OUTER_STRIP_SIZE = { PREVIEW_SIZE.x, 0.0537109375f };
constexpr uint32_t OUTER_STRIP_COLOUR = 0x7F000000;

constexpr Mireo_Vector_2 MISSION_ARROW_SIZE = { 0.05f, 0.1588785f };
constexpr float MISSION_ARROW_GAP = 0.02f;
// Centres the arrows on the preview's height: 0.205 + ( 0.496 - 0.159 ) / 2 is about 0.374.
constexpr float MISSION_ARROW_TOP = PREVIEW_POSITION.y + ( PREVIEW_SIZE.y - MISSION_ARROW_SIZE.y ) / 2;
// The left arrow's own width must be taken off too, since positions are left edges: it starts at
// about 0.182, and the right one at about 0.768.
constexpr Mireo_Vector_2 LEFT_ARROW_POSITION = { PREVIEW_POSITION.x - MISSION_ARROW_GAP - MISSION_ARROW_SIZE.x,
                                                 MISSION_ARROW_TOP };
constexpr Mireo_Vector_2 RIGHT_ARROW_POSITION = { PREVIEW_POSITION.x + PREVIEW_SIZE.x + MISSION_ARROW_GAP, MISSION_ARROW_TOP };
}

void Tovak_Menu_MissionSelect::Build()
{
    Mireo_Menu_Item_Text* const pxTitle = Tovak_Menu_System::AddTitle( *this );
    pxTitle->SetTextFormat( TOVAK_MENU_FORMAT_LEFT );
    pxTitle->m_xPosition.x = MISSION_TITLE_X;
    Tovak_Menu_System::CreateMenuTitle( *this );
    // One item serves as both, so a text set through either pointer shows in the same place.
    m_pxProfileLabel = m_pxHelpText;
    // Must come before the buttons are linked, for their links point to the selector's item.
    BuildSelector();

    const std::vector<Mireo_Menu_Item_Button*> apxButtons = AddButtons( s_axMissionButtons );
    LinkLeftAndRight( apxButtons, RING );
    // The selector lies above and below each button at once, so both directions lead to it; from
    // the selector both lead back to Next, the last button.
    for ( Mireo_Menu_Item_Button* const pxButton : apxButtons )
        pxButton->m_pxUp = pxButton->m_pxDown = m_pxMissionSelector->GetItem();
    m_pxMissionSelector->SetLinks( apxButtons.back(), apxButtons.back(), nullptr, nullptr );
    SetFocusedGadget( m_pxMissionSelector );
}

void Tovak_Menu_MissionSelect::BuildSelector()
{
    // The button has no action of its own: its operation comes back to HandleDataElement.
    auto* const pxPreview = m_pxMenu->Add<Mireo_Menu_Item_SpriteButton>(
        Tovak_Menu_System::MakeOperation( Tovak_Menu_Operation::Data( ELEMENT_MISSION_CHOSEN ) ) );
    pxPreview->SetRectangle( PREVIEW_POSITION, PREVIEW_SIZE );

    // Made without a text and handed to the selector along with the preview.
    Mireo_Menu_Item_Text* const pxName = Tovak_Menu_System::AddText( *this, nullptr, MISSION_NAME_POSITION,
                                                                     TOVAK_MENU_TEXT_SIZE_BUTTON, TOVAK_MENU_FORMAT_CENTRE );
    pxName->SetColours( TOVAK_MENU_COLOUR_HIGHLIGHTED, TOVAK_MENU_COLOUR_HIGHLIGHTED, TOVAK_MENU_COLOUR_HIGHLIGHTED );
    Tovak_Menu_System::AddStrip( *this, INNER_STRIP_POSITION, INNER_STRIP_SIZE, TOVAK_MENU_COLOUR_PANEL );
    Tovak_Menu_System::AddStrip( *this, OUTER_STRIP_POSITION, OUTER_STRIP_SIZE, OUTER_STRIP_COLOUR );

    m_pxMissionSelector = AddGadget<Tovak_Menu_Gadget_MissionSelector>( *pxPreview, *pxName );
    // Creates the arrows that the next lines move into place, so it can't come after them.
    Tovak_Menu_System::CreateGadgetArrows( *m_pxMissionSelector, *this );
    m_pxMissionSelector->m_apxArrows[TOVAK_MENU_DIRECTION_LEFT]->SetExtents(
        Mireo_Menu_Screen::Box( LEFT_ARROW_POSITION, MISSION_ARROW_SIZE ) );
    m_pxMissionSelector->m_apxArrows[TOVAK_MENU_DIRECTION_RIGHT]->SetExtents(
        Mireo_Menu_Screen::Box( RIGHT_ARROW_POSITION, MISSION_ARROW_SIZE ) );
}

void Tovak_Menu_MissionSelect::OnEnter( bool bBack )
{
    Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    // Both lines prepare for the middle button. It only knows the transit page, so the purpose and
    // the destination must be set before it can be pressed, and again on each visit, as these
    // settings are shared.
    xOptions.m_iSaveLoadPurpose = TOVAK_PURPOSE_LOADING;
    Tovak_Menu_System::SetTransit( m_eMenuId, TOVAK_MENU_LOAD_GAME );

    // Done on each entry and not in Build, because another profile may have been chosen since the
    // page was built.
    m_pxMissionSelector->SetProfile( xOptions.m_aiProfileIndex[0] );
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_MissionSelect::OnAccept()
{
    // The mission is kept among the server options, whatever kind of game is being set up.
    Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions.m_iMission = m_pxMissionSelector->GetMission();
}

void Tovak_Menu_MissionSelect::HandleDataElement( int iData )
{
    // Any other value is reported and otherwise ignored.
    if ( MIREO_VERIFY( iData == ELEMENT_MISSION_CHOSEN, "Invalid data - update this switch/system" ) )
        RunStandardCallback( TOVAK_MENU_CALLBACK_FORWARD );
}
