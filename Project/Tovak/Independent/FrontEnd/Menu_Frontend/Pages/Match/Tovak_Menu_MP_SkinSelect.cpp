/*
 * Lets the player turn through the characters of his team on a model and asks the server for the
 * one he accepts. RequestSkin starts a wait of four seconds, in which input is ignored and the
 * status line shows. Update looks at the player's body in the game to see whether the character
 * has arrived, and then closes the menus. If the time runs out first, EndWait gives the choice
 * back, for the team that the player is in by then. The page that leads here must set m_eTeam
 * before it opens.
 */
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_SkinSelect.h"

#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_SkinSelector.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_HumanModel.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_ProfileData.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Multiplayer/Tovak_Game_Client.h"

namespace
{
// HandleDataElement tests for this first, so it must differ from the numbers that the selector
// understands.
constexpr int SKIN_ELEMENT_ACCEPT = 4; // the others are the selector's

constexpr int SKINS_TEXT_FIRST_TEAM = 296, SKINS_TEXT_SECOND_TEAM = 297, SKINS_TEXT_WAITING = 1499;
constexpr float SKIN_ANSWER_SECONDS = 4.0f;

constexpr Mireo_Vector_2 SKINS_MODEL_POSITION = { 0.518f, 0.173f }, SKINS_MODEL_SIZE = { 0.3f, 0.6f };
constexpr Mireo_Vector_2 SKIN_FRAME_POSITION = { 0.468f, 0.123f }, SKIN_FRAME_SIZE = { 0.4f, 0.7f };
constexpr Mireo_Vector_2 SKIN_COLUMN = { 0.3f, 0.25f };

// clang-format off
constexpr Tovak_Menu_Button s_axSkinButtons[] =
{   // place     which  caption                               operation
    { PLACE_ROW, 1,     Tovak_Menu_Caption::Localised( 747 ), Tovak_Menu_Operation::Data( Tovak_Menu_Gadget::DATA_PREVIOUS ) },
    { PLACE_ROW, 2,     Tovak_Menu_Caption::Localised( 746 ), Tovak_Menu_Operation::Data( Tovak_Menu_Gadget::DATA_NEXT ) },
    { PLACE_ROW, 3,     Tovak_Menu_Caption::Localised( 294 ), Tovak_Menu_Operation::Data( Tovak_Menu_Gadget_SkinSelector::DATA_ZOOM_IN ) },
    { PLACE_ROW, 4,     Tovak_Menu_Caption::Localised( 295 ), Tovak_Menu_Operation::Data( Tovak_Menu_Gadget_SkinSelector::DATA_ZOOM_OUT ) },
};
// clang-format on
constexpr Tovak_Menu_Button s_xSkinAccept = { PLACE_STANDARD, STANDARD_BUTTON_ACCEPT, CAPTION_OF_ITS_TYPE,
                                              Tovak_Menu_Operation::Data( SKIN_ELEMENT_ACCEPT ), AS_FORWARD };

// Null while there is no local player or he has no client entity yet, so each caller has to test
// it.
const Tovak_ClientEntity_Player* Skin_GetBody()
{
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    return pxPlayer ? pxPlayer->GetClientEntity() : nullptr;
}
}

void Tovak_Menu_MP_SkinSelect::Build()
{
    m_pxTitle = Tovak_Menu_System::AddTitle( *this );
    m_pxStatus = AddStatusLine();
    m_pxStatus->SetText( Mireo_LocalisedText::GetText( SKINS_TEXT_WAITING ) );

    Tovak_Menu_Elements axRing = AddButtons( s_axSkinButtons );
    // All rows move by the same amount and keep their distances. An item at the centre of row 1
    // would land on 0.3, 0.25.
    for ( const Tovak_Menu_Element& xButton : axRing )
        xButton.GetItem()->m_xPosition += SKIN_COLUMN - Mireo_Vector_2{ TOVAK_MENU_COLUMN_CENTRE, Tovak_Menu_GetRowY( 1 ) };
    // Added after the move, so it keeps its standard place. As the last of the ring it also gets
    // the focus below.
    axRing.push_back( AddButton( s_xSkinAccept ) );
    LinkUpAndDown( axRing, RING );
    SetFocusedGadget( axRing.back() );

    auto* const pxModel = m_pxMenu->Add<Tovak_Menu_Item_HumanModel>( SKINS_MODEL_POSITION, SKINS_MODEL_SIZE );
    pxModel->m_bSelectable = false;
    pxModel->m_bTurning = true;
    m_pxSelector = AddGadget<Tovak_Menu_Gadget_SkinSelector>( *pxModel );
    m_pxSelector->m_bZoomEnabled = true;
    m_pxSelector->SetEnabled( false ); // the buttons drive it
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( SKIN_FRAME_POSITION, SKIN_FRAME_SIZE );
}

void Tovak_Menu_MP_SkinSelect::OnEnter( bool bBack )
{
    Tovak_Menu::OnEnter( bBack );
    // Reads m_eTeam anew on each entry, since the player may come back here for the other team.
    ShowTeam();
    ShowWaiting( false );
}

void Tovak_Menu_MP_SkinSelect::Update()
{
    Tovak_Menu::Update();
    if ( Tovak_Menu_System::IsFading() )
        return;
    // The wait must be part of the test: a player who already wears the shown character would
    // otherwise be sent off before he could choose. Arrival is tested ahead of the countdown, so
    // an answer in the last frame still counts.
    if ( !Tovak_Game_Mode::IsTeamDeathmatch() || ( m_fWaitSeconds > 0.0f && HasSkinArrived() ) )
        return Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_LEAVE_ALL );
    // The time is taken off only while a wait runs, and EndWait sets it to 0. With 0.01 left and a
    // frame of 0.016 it falls to -0.006 and the wait ends once.
    if ( m_fWaitSeconds > 0.0f && ( m_fWaitSeconds -= Mireo_Timers::GetFrameTime() ) <= 0.0f )
        EndWait();
}

// The server refuses the characters of a team that is full. It may also have moved him while he was choosing.
void Tovak_Menu_MP_SkinSelect::EndWait()
{
    ShowWaiting( false );
    const Tovak_ClientEntity_Player* const pxBody = Skin_GetBody();
    // Still in the same team, or without a body: he stays on the page and can choose again.
    if ( !pxBody || pxBody->GetTeam() == m_eTeam )
        return;
    if ( !Tovak_Game_Mode::IsTeamAllowed( pxBody->GetTeam() ) ) // the choice of teams comes again by itself
        return Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_LEAVE_ALL );
    // Comes before ShowTeam, which takes the title, the filter and the remembered character from
    // it.
    m_eTeam = pxBody->GetTeam();
    ShowTeam();
}

void Tovak_Menu_MP_SkinSelect::HandleDataElement( int iData )
{
    // The selector must not move during the wait, because HasSkinArrived compares the body with
    // the character that it shows.
    if ( m_fWaitSeconds > 0.0f )
        return;
    if ( iData == SKIN_ELEMENT_ACCEPT )
        RequestSkin();
    else
        m_pxSelector->HandleData( iData );
}

void Tovak_Menu_MP_SkinSelect::HandleInput( uint32_t uAction )
{
    if ( m_fWaitSeconds <= 0.0f )
        Tovak_Menu_MP_Page::HandleInput( uAction );
}

int* Tovak_Menu_MP_SkinSelect::FindRememberedSkin() const
{
    Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 );
    if ( !pxProfile )
        return nullptr;
    // Each team has its own field, and the pointer leads into the profile itself: RequestSkin
    // writes through it and ShowTeam reads.
    return m_eTeam == TOVAK_TEAM_GERMAN ? &pxProfile->m_iTeam2Skin : &pxProfile->m_iTeam3Skin;
}

void Tovak_Menu_MP_SkinSelect::RequestSkin()
{
    // Without a profile the character is still asked for, but not remembered. It is saved before
    // the server has answered.
    if ( int* const piRemembered = FindRememberedSkin() )
    {
        *piRemembered = m_pxSelector->GetSkin();
        Tovak_Game_Profile_Manager::SaveProfileOrTell( Tovak_Game_Mode::GetPlayerProfile( 0 )->m_iIndex );
    }
    // The request carries the multiplayer index, while the profile, the selector and
    // HasSkinArrived work with the skin's own number.
    Tovak_Game_Client::RequestNewSkin( int( Tovak_Animation::GetMultiplayerSkinIndex( m_pxSelector->GetSkin() ) ) );
    m_fWaitSeconds = SKIN_ANSWER_SECONDS;
    ShowWaiting( true );
}

bool Tovak_Menu_MP_SkinSelect::HasSkinArrived() const
{
    const Tovak_ClientEntity_Player* const pxBody = Skin_GetBody();
    return pxBody && pxBody->GetSkinType() == m_pxSelector->GetSkin() && Tovak_Game_Mode::IsTeamAllowed( pxBody->GetTeam() );
}

void Tovak_Menu_MP_SkinSelect::ShowTeam()
{
    m_pxTitle->SetText(
        Mireo_LocalisedText::GetText( m_eTeam == TOVAK_TEAM_GERMAN ? SKINS_TEXT_FIRST_TEAM : SKINS_TEXT_SECOND_TEAM ) );
    m_pxSelector->m_eTeamFilter = m_eTeam;
    const int* const piRemembered = FindRememberedSkin();
    // The remembered number may be missing or not fit this team; then the team's first character
    // is shown.
    const bool bValid = piRemembered && Tovak_Animation::IsSkinValidForMultiplayer( *piRemembered ) &&
                        Tovak_Animation::IsSkinValidForTeam( *piRemembered, m_eTeam );
    m_pxSelector->SetSkin( bValid ? *piRemembered : Tovak_Animation::GetFirstSkinOfTeam( m_eTeam ) );
}

void Tovak_Menu_MP_SkinSelect::ShowWaiting( bool bWaiting )
{
    // Only the end of a wait touches the time. Its start is RequestSkin's, which sets the seconds
    // itself.
    if ( !bWaiting )
        m_fWaitSeconds = 0.0f;
    m_pxStatus->m_bHidden = !bWaiting;
    m_pxSelector->SetHidden( bWaiting );
}
