#include "Entity/Player/Tovak_PlayerEntity.h"

#include "Core/Mireo_LocalisedText.h"
#include "Core/Tovak_Platform_Core.h"
#include "Entity/Event/Tovak_BulletCamera.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerConsoles.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Hud/Tovak_HUD_Item.h"
#include "Interface/Tovak_Action_Prompt.h"
#include "Multiplayer/Tovak_Game_Client_Network.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Client.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Rendering/Mireo_Font_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "SpecialFX/Mireo_Extended_Particle_Rain_System.h"
#include "SpecialFX/Mireo_Weather_System.h"

namespace
{
constexpr int BANNER_TEXT_SECONDS_TO_WAIT = 1160;
constexpr int BANNER_TEXT_JOIN = 1162;
constexpr int BANNER_TEXT_RESPAWN = 1163;
constexpr int BANNER_TEXT_CHOOSE_TEAM = 1164;
constexpr float BANNER_SHORTEST_WAIT_SHOWN = 6.0f; // seconds

// Fractions of the screen's height.
constexpr float BANNER_TOP = 0.1f;
constexpr float BANNER_HEIGHT = 0.035f;
constexpr uint32_t BANNER_BOX_COLOUR = 0xAF000000;
constexpr uint32_t BANNER_TEXT_COLOUR = 0xFFFFFFFF;

void Banner_Draw( const Tovak_PlayerEntity& xPlayer, int iText, int iNumber = 0 )
{
    const Mireo_UnicodeChar* const wszFormat = Mireo_LocalisedText::GetText( iText );
    Mireo_Font_System::SelectFontByName( TOVAK_MENU_FONT );
    if ( !wszFormat || Mireo_Font_System::GetFontHeight() <= 0.0f )
        return;

    Mireo_UnicodeChar wszFilled[Tovak_ConsoleMessage_System::MAX_TEXT_LENGTH + 1];
    Mireo_String::Format( wszFilled, wszFormat, iNumber );
    const Mireo_UnicodeChar* const wszText = Tovak_ConsoleMessage_System::ExpandKeyCodes( wszFilled, &xPlayer );

    const float fTop = BANNER_TOP * Mireo_PlatformRender::GetScreenHeight();
    const float fHeight = BANNER_HEIGHT * Mireo_PlatformRender::GetScreenHeight();
    const float fScale = fHeight / Mireo_Font_System::GetFontHeight();
    const float fBoxWidth = Mireo_Font_System::GetWidthOfString( wszText, fScale ) + fHeight;
    const float fCentre = Mireo_PlatformRender::GetHalfScreenWidth();

    Mireo_ScreenQuad xBox;
    xBox.SetRectangle( fCentre - fBoxWidth / 2, fTop, fBoxWidth, fHeight );
    xBox.SetColour( BANNER_BOX_COLOUR );
    Mireo_PlatformRender::DrawScreenQuad( xBox );
    Mireo_Font_System::PrintWide( fCentre, fTop, fScale, BANNER_TEXT_COLOUR, MIREO_TEXTFORMAT_CENTRE, wszText );
}
}

void Tovak_PlayerEntity::Render()
{
    if ( !m_pxCameraSystem )
        return;

    const bool bNetworked = Tovak_Game_Mode::IsGameNetworked();
    const bool bPaused = Tovak_Game_Core::IsPaused();
    const bool bCutscene = Tovak_Game_Core::IsCutscenePlaying();
    if ( !bNetworked )
        SendFieldOfView();

    if ( !bCutscene )
    {
        if ( bNetworked && !bPaused )
            DrawMultiplayerTexts();
        if ( !bPaused && IsHudShown() )
            m_pxHUD->Render();
        m_pxActionPrompt->HudPass();
        if ( !Tovak_BulletCamera::IsRunning() && ( bNetworked || !bPaused ) )
            m_pxConsoles->Render( m_pxActionPrompt->GetNextLine() );
    }
    if ( bPaused && !bCutscene )
        return;
    Mireo_Weather_System::SetCameraLensDrops( IsInFirstPersonMode() && Tovak_Platform_Core::AreScreenEffectsWanted(),
                                              GetCameraIndex() );
    if ( m_pxRain )
        DrawRain();
}

// His server half looks for targets as far as he can see them.
void Tovak_PlayerEntity::SendFieldOfView()
{
    const float fFieldOfView = 2.0f * std::atan( std::tan( Tovak_Game_Core::GetFieldOfView() / 2 ) / GetZoomFactor() );
    if ( GetClientEntity() && std::exchange( m_xState.m_fFieldOfView, fFieldOfView ) != fFieldOfView )
        SendToBody( Mireo_Network::CreateMessage( TOVAK_MSG_PLAYER_FOV, fFieldOfView ) );
}

bool Tovak_PlayerEntity::IsHudShown() const
{
    if ( !m_pxHUD || Tovak_BulletCamera::IsRunning() )
        return false;

    const Tovak_ClientEntity_Player* const pxBody = GetClientEntity();
    return !Tovak_Game_Mode::IsGameNetworked() ||
           ( pxBody && !pxBody->IsDead() && !pxBody->IsHidden() && Tovak_Game_Client_Network::IsGamePlaying() );
}

void Tovak_PlayerEntity::DrawMultiplayerTexts() const
{
    const Tovak_MultiplayerPlayerState eState = GetMultiplayerState();
    const bool bWatching = eState == TovakPlayer_Spectate || eState == TovakPlayer_Deadcam;
    const Tovak_ClientEntity_Player* const pxBody = GetClientEntity();
    if ( !pxBody || !Tovak_Game_Client_Network::IsGamePlaying() )
        return;

    if ( !IsAlive() && ( bWatching || eState == TovakPlayer_Respawning ) )
        DrawRespawnText( *pxBody );
    else if ( IsAlive() && bWatching )
        UpdateTeamNotice( *pxBody );
}

void Tovak_PlayerEntity::DrawRespawnText( const Tovak_ClientEntity_Player& xBody ) const
{
    if ( m_xState.m_bRespawnRefused || !Tovak_Game_Mode::IsTeamAllowed( xBody.GetTeam() ) )
        return;

    const float fSecondsLeft = Tovak_Game_Mode::GetRespawnTime() - xBody.GetDeadTime();
    if ( fSecondsLeft <= 0.0f )
        Banner_Draw( *this, BANNER_TEXT_RESPAWN );
    else if ( fSecondsLeft >= BANNER_SHORTEST_WAIT_SHOWN )
        Banner_Draw( *this, BANNER_TEXT_SECONDS_TO_WAIT, static_cast<int>( fSecondsLeft ) );
}

void Tovak_PlayerEntity::UpdateTeamNotice( const Tovak_ClientEntity_Player& xBody ) const
{
    if ( Tovak_Game_Mode::IsTeamAllowed( xBody.GetTeam() ) )
    {
        if ( !Tovak_Game_Client_Network::GetStrategy().HasEscaped( xBody ) )
            Banner_Draw( *this, BANNER_TEXT_JOIN );
    }
    else if ( Tovak_Game_Mode::IsTeamDeathmatch() )
    {
        Banner_Draw( *this, BANNER_TEXT_CHOOSE_TEAM );
        Tovak_Game_Core::RequestTeamSelectMenu( TOVAK_PAUSE_REQUEST_OPEN );
    }
}

void Tovak_PlayerEntity::DrawRain()
{
    m_pxRain->m_xReferencePosition = GetPosition();
    m_pxRain->Update();
}
