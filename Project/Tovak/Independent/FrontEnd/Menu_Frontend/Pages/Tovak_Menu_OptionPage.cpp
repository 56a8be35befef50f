#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_OptionPage.h"

#include "Core/Mireo_LocalisedText.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"

Tovak_ProfileData& Tovak_Menu_EditedProfile::Get() const
{
    Tovak_ProfileData* const pxStored = m_bInGame ? Tovak_Game_Mode::GetPlayerProfile( 0 ) : nullptr;
    return pxStored ? *pxStored : Tovak_Menu_System::GetOptionsForMenu().m_xProfile;
}

void Tovak_Menu_EditedProfile::Save() const
{
    if ( const Tovak_ProfileData* const pxStored = m_bInGame ? Tovak_Game_Mode::GetPlayerProfile( 0 ) : nullptr )
        Tovak_Game_Profile_Manager::SaveProfileOrTell( pxStored->m_iIndex );
}

Tovak_Menu_OptionRows::Tovak_Menu_OptionRows( Tovak_Menu& xPage, float fMargin, float fValueWidth )
    : m_xPage( xPage ), m_fMargin( fMargin ), m_fValueWidth( fValueWidth )
{
}

void Tovak_Menu_OptionRows::SetLabel( Tovak_Menu_Gadget& xGadget, int iTextID )
{
    static_cast<Mireo_Menu_Item_Text*>( xGadget.GetItem() )->SetText( Mireo_LocalisedText::GetText( iTextID ) );
}

void Tovak_Menu_OptionRows::AddButton( const Tovak_Menu_Button& xButton )
{
    m_axRing.push_back( m_xPage.AddButton( xButton ) );
}

void Tovak_Menu_OptionRows::Finish( std::span<const Tovak_Menu_Button> axButtons, float fPanelTop, float fPanelHeight,
                                    float fPanelWidth )
{
    Tovak_Menu_System::AddTitle( m_xPage );
    const Tovak_Menu_Elements axBottomLine = m_xPage.AddButtons( axButtons );
    m_axRing.insert( m_axRing.end(), axBottomLine.begin(), axBottomLine.end() );
    Tovak_Menu::LinkUpAndDown( m_axRing, Tovak_Menu::RING );
    Tovak_Menu::LinkLeftAndRight( Tovak_Menu_Elements( axBottomLine.rbegin(), axBottomLine.rend() ), Tovak_Menu::RING );
    m_xPage.SetFocusedGadget( m_axRing.front() );
    m_xPage.m_pxMenu->Add<Tovak_Menu_Item_Frame>( Mireo_Vector_2{ TOVAK_MENU_COLUMN_CENTRE - fPanelWidth / 2, fPanelTop },
                                                  Mireo_Vector_2{ fPanelWidth, fPanelHeight } );
}

Mireo_Menu_Item_Text& Tovak_Menu_OptionRows::AddValueText()
{
    return *m_xPage.m_pxMenu->Add<Mireo_Menu_Item_Text>();
}

void Tovak_Menu_OptionRows::Place( Tovak_Menu_Gadget& xGadget, int iRow, int iText )
{
    Tovak_Menu_System::SetUpListGadget( xGadget, m_xPage, iText, iRow, STYLE_COMPACT | STYLE_TWO_COLUMNS | STYLE_FRAME );
    Tovak_Menu_System::MoveGadgetApart( xGadget, m_fMargin );
    if ( m_fValueWidth > 0.0f )
        Tovak_Menu_System::CreateGadgetArrows( xGadget, m_xPage, m_fValueWidth );
    m_axRing.push_back( &xGadget );
}
