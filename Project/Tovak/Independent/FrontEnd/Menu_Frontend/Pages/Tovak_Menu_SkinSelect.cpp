#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_SkinSelect.h"

#include "Core/Mireo_LocalisedText.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_SkinSelector.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_HumanModel.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_ProfileSummary.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"

namespace
{
constexpr int SKIN_ELEMENT_NEXT_MODE = 128; // the others are the selector's

// clang-format off
constexpr struct
{
    Tovak_Team m_eTeam;
    int32_t Tovak_ProfileData::*m_piSkin;
    int m_iTitle;
    int m_iNextMode;
} s_axSkinModes[] =
{
    { TOVAK_TEAM_NEUTRAL, &Tovak_ProfileData::m_iSkin,      290, 299 },
    { TOVAK_TEAM_GERMAN,  &Tovak_ProfileData::m_iTeam2Skin, 296, 300 },
    { TOVAK_TEAM_RUSSIAN, &Tovak_ProfileData::m_iTeam3Skin, 297, 298 },
};
static_assert( std::size( s_axSkinModes ) == Tovak_Menu_SkinSelect::NUMBER_OF_MODES );

constexpr Tovak_Menu_Button MakeSkinButton( int iRow, int iTextID, int iElement )
{
    return { PLACE_ROW, iRow, Tovak_Menu_Caption::Localised( iTextID ), Tovak_Menu_Operation::Data( iElement ) };
}

using SkinSelector = Tovak_Menu_Gadget_SkinSelector;
constexpr Tovak_Menu_Button s_axSkinColumn[] =
{
    MakeSkinButton( 1, 747, SkinSelector::DATA_PREVIOUS ),
    MakeSkinButton( 2, 746, SkinSelector::DATA_NEXT ),
    MakeSkinButton( 3, 294, SkinSelector::DATA_ZOOM_IN ),
    MakeSkinButton( 4, 295, SkinSelector::DATA_ZOOM_OUT ),
    MakeSkinButton( 5, 299, SKIN_ELEMENT_NEXT_MODE ),
};

constexpr Tovak_Menu_Button s_axSkinCorners[] =
{   // place          which                   caption              operation                   callbacks
    { PLACE_STANDARD, STANDARD_BUTTON_CANCEL, CAPTION_OF_ITS_TYPE, TOVAK_MENU_OP_CANCEL_LAYER, AS_BACK },
    { PLACE_STANDARD, STANDARD_BUTTON_ACCEPT, CAPTION_OF_ITS_TYPE, TOVAK_MENU_OP_ACCEPT_LAYER, AS_FORWARD },
};
// clang-format on

constexpr Mireo_Vector_2 SKIN_COLUMN_TOP = { 0.25f, 0.25f };
constexpr Mireo_Vector_2 SKIN_MODEL_POSITION = { 0.518f, 0.173f }, SKIN_MODEL_SIZE = { 0.313f, 0.628f };
}

void Tovak_Menu_SkinSelect::Build()
{
    m_pxTitle = Tovak_Menu_System::AddTitle( *this );

    auto* const pxModel = m_pxMenu->Add<Tovak_Menu_Item_HumanModel>( SKIN_MODEL_POSITION, SKIN_MODEL_SIZE );
    pxModel->m_bSelectable = false;
    pxModel->m_bTurning = true;
    m_pxSkinSelector = AddGadget<SkinSelector>( *pxModel );
    m_pxSkinSelector->m_bZoomEnabled = true;

    const std::vector<Mireo_Menu_Item_Button*> apxColumn = AddButtons( s_axSkinColumn );
    for ( Mireo_Menu_Item_Button* const pxButton : apxColumn )
        pxButton->m_xPosition += SKIN_COLUMN_TOP - Mireo_Vector_2{ TOVAK_MENU_COLUMN_CENTRE, Tovak_Menu_GetRowY( 1 ) };
    m_pxModeButton = apxColumn.back();

    const Tovak_Menu_Elements axCorners = AddButtons( s_axSkinCorners );
    Tovak_Menu_Elements axRing = apxColumn;
    axRing.push_back( axCorners.back() );
    LinkUpAndDown( axRing, RING );
    LinkLeftAndRight( axCorners, RING );
    SetFocusedGadget( axCorners.back() );
}

void Tovak_Menu_SkinSelect::OnEnter( bool bBack )
{
    const Tovak_ProfileData& xProfile = Tovak_Menu_System::GetOptionsForMenu().m_xProfile;
    for ( size_t u = 0; u < NUMBER_OF_MODES; ++u )
        m_aiSkin[u] = xProfile.*s_axSkinModes[u].m_piSkin;
    ShowMode( 0 );
    Tovak_Menu_ProfileSummary::SetEditing( true );
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_SkinSelect::OnAccept()
{
    StoreCurrent();
    Tovak_ProfileData& xProfile = Tovak_Menu_System::GetOptionsForMenu().m_xProfile;
    for ( size_t u = 0; u < NUMBER_OF_MODES; ++u )
        xProfile.*s_axSkinModes[u].m_piSkin = m_aiSkin[u];
}

void Tovak_Menu_SkinSelect::HandleDataElement( int iData )
{
    if ( iData == SKIN_ELEMENT_NEXT_MODE )
    {
        StoreCurrent();
        ShowMode( ( m_uMode + 1 ) % NUMBER_OF_MODES );
    }
    else
    {
        m_pxSkinSelector->HandleData( iData );
    }
}

// The selector takes only a character that the mode allows, so what it shows may be stored as it is.
void Tovak_Menu_SkinSelect::ShowMode( size_t uMode )
{
    m_uMode = uMode;
    m_pxTitle->SetText( Mireo_LocalisedText::GetText( s_axSkinModes[uMode].m_iTitle ) );
    m_pxModeButton->SetText( Mireo_LocalisedText::GetText( s_axSkinModes[uMode].m_iNextMode ) );
    m_pxSkinSelector->m_eTeamFilter = s_axSkinModes[uMode].m_eTeam;
    m_pxSkinSelector->SetSkin( m_aiSkin[uMode] );
}

void Tovak_Menu_SkinSelect::StoreCurrent()
{
    m_aiSkin[m_uMode] = m_pxSkinSelector->GetSkin();
}
