#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_ProfileSummary.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_HumanModel.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox_Profile.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_ProfileSelect.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"

namespace
{
constexpr int SUMMARY_ELEMENT_ACCEPT = 0;

// clang-format off
constexpr Tovak_Menu_Button s_axSummaryColumn[] =
{   // place          which                   caption              operation                                                callbacks
    { PLACE_ROW,      1,                      1,                   { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_PROFILE_RENAME } },
    { PLACE_ROW,      2,                      2,                   { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_SKIN_SELECT } },
    { PLACE_ROW,      3,                      5,                   { TOVAK_MENU_OP_GOTO, TOVAK_MENU_OPTIONS } },
};

constexpr Tovak_Menu_Button s_axSummaryCorners[] =
{
    { PLACE_STANDARD, STANDARD_BUTTON_CANCEL, CAPTION_OF_ITS_TYPE, { TOVAK_MENU_OP_CANCEL_LAYER },                          AS_BACK },
    { PLACE_STANDARD, STANDARD_BUTTON_ACCEPT, CAPTION_OF_ITS_TYPE, { TOVAK_MENU_OP_ACCEPT_LAYER },                          AS_FORWARD },
};
// clang-format on

constexpr float SUMMARY_COLUMN_X = 0.2f;
constexpr float SUMMARY_COLUMN_TOP = 0.25f;
constexpr Mireo_Vector_2 SUMMARY_POSITION = { 0.298f, 0.25f }, SUMMARY_SIZE = { 0.324f, 0.5f }; // the picture's paper
constexpr Tovak_Menu_ListBox_Profile::Headings SUMMARY_HEADINGS = { 405, 406, 407, 408 };
}

void Tovak_Menu_ProfileSummary::SetEditing( bool bEditing )
{
    if ( auto* const pxPage =
             dynamic_cast<Tovak_Menu_ProfileSummary*>( Tovak_Menu_System::FindMenu( TOVAK_MENU_PROFILE_SUMMARY ) ) )
        pxPage->m_bEditing = bEditing;
}

void Tovak_Menu_ProfileSummary::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    m_pxModel = Tovak_Menu_ProfileSelect::AddPortrait( *this );
    m_pxSummaryList = m_pxMenu->Add<Tovak_Menu_ListBox_Profile>( SUMMARY_POSITION, SUMMARY_SIZE, SUMMARY_HEADINGS );

    Tovak_Menu_Elements axRing = AddButtons( s_axSummaryColumn );
    for ( const Tovak_Menu_Element& xButton : axRing )
        xButton.GetItem()->m_xPosition +=
            { SUMMARY_COLUMN_X - TOVAK_MENU_COLUMN_CENTRE, SUMMARY_COLUMN_TOP - Tovak_Menu_GetRowY( 1 ) };

    const Tovak_Menu_Elements axCorners = AddButtons( s_axSummaryCorners );
    axRing.insert( axRing.end(), axCorners.begin(), axCorners.end() );
    LinkUpAndDown( axRing, RING );
    LinkLeftAndRight( axCorners, RING );
    SetFocusedGadget( axCorners.back() );
}

void Tovak_Menu_ProfileSummary::OnEnter( bool bBack )
{
    ShowSummary();
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_ProfileSummary::HandleDataElement( int iData )
{
    if ( MIREO_VERIFY( iData == SUMMARY_ELEMENT_ACCEPT, "Unrecognised data element" ) )
        RunStandardCallback( TOVAK_MENU_CALLBACK_FORWARD );
}

Tovak_Menu_BackKey Tovak_Menu_ProfileSummary::GetBackKeyKind() const
{
    return m_bEditing ? TOVAK_MENU_BACK_KEY_FORWARD : TOVAK_MENU_BACK_KEY_BACK;
}

void Tovak_Menu_ProfileSummary::ShowSummary()
{
    const Tovak_ProfileData& xProfile = Tovak_Menu_System::GetOptionsForMenu().m_xProfile;
    m_pxSummaryList->Show( xProfile );
    m_pxModel->SetCharacter( xProfile.m_iSkin );
}
