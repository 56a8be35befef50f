#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_DialogTextEntry.h"

#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_TextEntry.h"
#include "FrontEnd/Tovak_Platform_Menu.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"

// The body is the entry's caption, in the row above it.
static constexpr int ENTRY_ROW = 2;
static constexpr Mireo_Vector_2 CAPTION_POSITION = { 0.15f, 0.19f };
static constexpr Mireo_Vector_2 CAPTION_SIZE = { 0.7f, 0.06f };
static constexpr Mireo_Vector_2 ENTRY_FRAME_POSITION = { 0.1f, 0.13f };
static constexpr Mireo_Vector_2 ENTRY_FRAME_SIZE = { 0.8f, 0.25f };

void Tovak_Menu_DialogTextEntry::Build()
{
    AddTitleAndBody( CAPTION_POSITION, CAPTION_SIZE );
    const std::vector<Mireo_Menu_Item_Button*> apxButtons = AddOwnButtons();
    Mireo_Menu_Item_Button* const pxAccept = apxButtons.back();

    Tovak_Menu_Gadget* const pxEntry = Tovak_Platform_Menu::CreateTextEntryGadget(
        *this, Tovak_Menu_Item_TextEntry::Create( *m_pxMenu ), ENTRY_ROW, pxAccept, m_wszEntry, false );
    pxEntry->SetLinks( nullptr, pxAccept, nullptr, nullptr );
    for ( Mireo_Menu_Item_Button* const pxButton : apxButtons )
        pxButton->m_pxUp = pxEntry->GetItem();

    m_pxFrame = m_pxMenu->Add<Tovak_Menu_Item_Frame>( ENTRY_FRAME_POSITION, ENTRY_FRAME_SIZE );
}

void Tovak_Menu_DialogTextEntry::OnEnter( bool bBack )
{
    m_wszEntry = s_wszText;
    Tovak_Menu_Dialog::OnEnter( bBack );
}

void Tovak_Menu_DialogTextEntry::OnExit()
{
    m_wszEntry = {}; // it may have been a password
    Tovak_Menu_Dialog::OnExit();
}
