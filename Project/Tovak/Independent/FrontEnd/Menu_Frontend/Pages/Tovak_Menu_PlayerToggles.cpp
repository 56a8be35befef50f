/*
 * Shows the first player's hidden modes as off/on rows, followed by buttons for an action of the
 * player, a quick save and a quick load. OnEnter copies the player's flags into m_abToggles, the
 * rows edit that copy, and OnAccept carries the differences back to the player. The buttons arrive
 * in HandleDataElement, which closes all the menus unless a save fails or the element is unknown.
 */
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_PlayerToggles.h"

#include "Entity/Event/Tovak_BulletCamera.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_OptionPage.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"
#include "Menus/Mireo_Menu.h"

namespace
{
enum Toggles_Element
{
    TOGGLES_TO_START,
    TOGGLES_QUICK_SAVE,
    TOGGLES_QUICK_LOAD
};

constexpr int TOGGLES_TEXT_NOT_SAVED = 601; // a title; the body is the next text

// Entry i belongs to m_abToggles[i] and to the row that Build makes for it, so a change of order
// here must be matched in the page's texts.
constexpr TovakHiddenMode s_aeToggledModes[Tovak_Menu_PlayerToggles::NUMBER_OF_TOGGLES] = {
    TovakHiddenMode_Invulnerable, TovakHiddenMode_UnlimitedAmmo, TovakHiddenMode_UnlimitedExplosives, TovakHiddenMode_Unheard,
    TovakHiddenMode_Unseen
};

constexpr Tovak_Menu_Button s_axTogglesCorners[] = {
    { PLACE_STANDARD, STANDARD_BUTTON_ACCEPT, CAPTION_OF_ITS_TYPE, TOVAK_MENU_OP_NEXT, AS_FORWARD },
    { PLACE_STANDARD, STANDARD_BUTTON_CANCEL, CAPTION_OF_ITS_TYPE, TOVAK_MENU_OP_BACK, AS_BACK }
};

// Unlike the key's, this save isn't counted.
bool Toggles_QuickSave()
{
    // The tests run from left to right, so QuickSave isn't tried in a networked game or during a
    // bullet camera. Either refusal looks to the caller like a failed save and gives the same
    // notice.
    return !Tovak_Game_Mode::IsGameNetworked() && !Tovak_BulletCamera::IsRunning() && Tovak_Core_Save_Data::QuickSave();
}
}

void Tovak_Menu_PlayerToggles::Build()
{
    Tovak_Menu_OptionRows xRows(
        *this, 0.0f, Tovak_Menu_Text_System::GetWidestText( Tovak_Menu_OptionRows::OFF_ON, TOVAK_MENU_TEXT_SIZE_COMPACT ) );
    // The toggles use rows 1 to 5 with texts 2 to 6, so the buttons below go on with row 6 and
    // text 7.
    for ( int i = 0; i < std::ssize( m_abToggles ); ++i )
        xRows.Add<Tovak_Menu_Gadget_Toggle>( i + 2, i + 1, m_abToggles[i], xRows.OFF_ON );
    xRows.AddButton( { PLACE_ROW, 6, 7, Tovak_Menu_Operation::Data( TOGGLES_TO_START ) } );
    xRows.AddButton( { PLACE_ROW, 7, 8, Tovak_Menu_Operation::Data( TOGGLES_QUICK_SAVE ) } );
    xRows.AddButton( { PLACE_ROW, 8, 9, Tovak_Menu_Operation::Data( TOGGLES_QUICK_LOAD ) } );
    xRows.Finish( s_axTogglesCorners, 0.15f, 0.4f, 0.8f );
    m_pxMenu->m_bCanLose = true; // a quick load asks nothing here
}

void Tovak_Menu_PlayerToggles::OnEnter( bool bBack )
{
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    // & binds tighter than &&, so without a player no flags are read and each toggle shows off.
    for ( size_t u = 0; u < NUMBER_OF_TOGGLES; ++u )
        m_abToggles[u] = pxPlayer && pxPlayer->GetHiddenModes() & s_aeToggledModes[u];
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_PlayerToggles::OnAccept()
{
    Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    for ( size_t u = 0; pxPlayer && u < NUMBER_OF_TOGGLES; ++u )
    {
        // ToggleFlag flips a mode, so it may only be called where the row and the player differ.
        // The cast turns whichever bit is set into true; a bare 4 would not equal true.
        if ( m_abToggles[u] != bool( pxPlayer->GetHiddenModes() & s_aeToggledModes[u] ) )
            pxPlayer->ToggleFlag( s_aeToggledModes[u] );
    }
}

void Tovak_Menu_PlayerToggles::HandleDataElement( int iData )
{
    switch ( iData )
    {
    case TOGGLES_TO_START:
        if ( Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 ) )
            pxPlayer->RequestAction();
        break;
    case TOGGLES_QUICK_SAVE:
        // Returning here skips the operation at the end, so the page stays open under the notice.
        if ( !Toggles_QuickSave() )
            return Tovak_Menu_System::QueueNotice( TOGGLES_TEXT_NOT_SAVED, TOGGLES_TEXT_NOT_SAVED + 1 );
        break;
    case TOGGLES_QUICK_LOAD: Tovak_Game_Core::QuickLoad(); break;
    default: return;
    }
    Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_LEAVE_ALL );
}
