#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_Options.h"

#include "Core/Tovak_Core_Network.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Numbers.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_ProfileSummary.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Menus/Mireo_Menu_Item_Button.h"

namespace
{
constexpr int OPTIONS_ELEMENT_TUTORIAL = 0;

// clang-format off
constexpr Tovak_Menu_Button s_axOptionsButtons[] =
{   // place     row caption                               operation
    { PLACE_ROW, 1,  4,                                     { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_CONTROL_SETTINGS } },
    { PLACE_ROW, 2,  3,                                     { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_CONTROLS } },
    { PLACE_ROW, 3,  5,                                     { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_GAME_SETTINGS } },
    { PLACE_ROW, 4,  2,                                     { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_PC_DISPLAY } },
    { PLACE_ROW, 5,  1,                                     { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_AUDIO } },
    { PLACE_ROW, 6,  Tovak_Menu_Caption::Localised( 1502 ), { TOVAK_MENU_OP_PUSH_LAYER, TOVAK_MENU_DISPLAY } },
    { PLACE_ROW, 7,  10,                                    Tovak_Menu_Operation::Data( OPTIONS_ELEMENT_TUTORIAL ) },

    // Forwards: going back would drop all that the pages have accepted.
    { PLACE_STANDARD, STANDARD_BUTTON_BACK, CAPTION_OF_ITS_TYPE, TOVAK_MENU_OP_NEXT, AS_BACK },
};

constexpr struct
{
    int m_iRow, m_iText;
    bool Tovak_ProfileData::*m_pbSetting;
} s_axGameSwitches[Tovak_Menu_GameSettings::NUMBER_OF_SWITCHES] =
{
    {  2, 1, &Tovak_ProfileData::m_bFriendlyFire },
    {  3, 2, &Tovak_ProfileData::m_bPointsMessages },
    {  4, 3, &Tovak_ProfileData::m_bCameraTilt },
    {  5, 4, &Tovak_ProfileData::m_bSubtitles },
    {  6, 5, &Tovak_ProfileData::m_bBulletCamera },
    {  7, 7, &Tovak_ProfileData::m_bAimHelp },
    {  9, 8, &Tovak_ProfileData::m_bSmallHud },
    { 10, 9, &Tovak_ProfileData::m_bScreenEffects },
};
// clang-format on

constexpr int OPTIONS_HINTS_ROW = 8, OPTIONS_HINTS_TEXT = 6;
constexpr int s_aiHintTexts[Tovak_ProfileData::NUMBER_OF_HINT_LEVELS] = { 1541, 1542, 1543 };
constexpr Tovak_Menu_Gadget_Toggle::TextIDs OPTIONS_NO_YES = { 380, 379 };
constexpr float OPTIONS_SENSITIVITY_STEP = 0.05f;

// With room between the arrows for a percentage, and for every word that these pages offer.
Tovak_Menu_OptionRows Options_BeginRows( Tovak_Menu& xPage )
{
    const auto fnWidest = []( std::span<const int> aiTextIDs ) {
        return Tovak_Menu_Text_System::GetWidestText( aiTextIDs, TOVAK_MENU_TEXT_SIZE_COMPACT );
    };
    constexpr const Mireo_UnicodeChar* awszNUMBER[] = { u"100.00%" };
    return { xPage, Tovak_Menu_OptionRows::WIDE_MARGIN,
             std::max( { fnWidest( Tovak_Menu_OptionRows::OFF_ON ), fnWidest( s_aiHintTexts ),
                         Tovak_Menu_Text_System::GetWidestString( awszNUMBER, TOVAK_MENU_TEXT_SIZE_COMPACT ) } ) };
}
}

// ---- The hub ----

void Tovak_Menu_Options::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    const Tovak_Menu_Elements axButtons = AddButtons( s_axOptionsButtons );
    LinkUpAndDown( axButtons, RING );
    SetFocusedGadget( axButtons.front() );
}

void Tovak_Menu_Options::OnLayerClosed( bool bCancelled )
{
    if ( !bCancelled )
        Tovak_Menu_ProfileSummary::SetEditing( true );
}

void Tovak_Menu_Options::HandleDataElement( int iData )
{
    if ( iData == OPTIONS_ELEMENT_TUTORIAL )
        Tovak_Menu_System::PlayTutorial( true );
}

// ---- Sound ----

void Tovak_Menu_Audio::Build()
{
    Tovak_Menu_OptionRows xRows = Options_BeginRows( *this );
    xRows.Add<Tovak_Menu_Gadget_Volume>( 2, 1, m_xEdited.m_fSound, MIREO_SOUND_CATEGORY_MASTER );
    xRows.Add<Tovak_Menu_Gadget_Volume>( 3, 2, m_xEdited.m_fMusic, MIREO_SOUND_CATEGORY_MUSIC );
    xRows.Finish( xRows.ACCEPT_AND_CANCEL, 0.13f, 0.5f );
}

void Tovak_Menu_Audio::OnEnter( bool bBack )
{
    m_xKept = m_xEdited = { m_xProfile.Get().m_fSoundVolume, m_xProfile.Get().m_fMusicVolume };
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_Audio::OnAccept()
{
    m_xKept = m_xEdited;
    m_xProfile.Get().m_fSoundVolume = m_xEdited.m_fSound;
    m_xProfile.Get().m_fMusicVolume = m_xEdited.m_fMusic;
    m_xProfile.Save();
}

void Tovak_Menu_Audio::ExitItems( bool bBack )
{
    ApplyKeptVolumes();
    Tovak_Menu::ExitItems( bBack );
}

void Tovak_Menu_Audio::ApplyKeptVolumes()
{
    if ( const std::optional<Volumes> xKept = std::exchange( m_xKept, std::nullopt ) )
    {
        Mireo_Sound_System::SetCategoryVolume( MIREO_SOUND_CATEGORY_MUSIC, xKept->m_fMusic );
        Mireo_Sound_System::SetCategoryVolume( MIREO_SOUND_CATEGORY_MASTER, xKept->m_fSound );
    }
}

// ---- Game ----

void Tovak_Menu_GameSettings::Build()
{
    Tovak_Menu_OptionRows xRows = Options_BeginRows( *this );
    for ( size_t u = 0; u < NUMBER_OF_SWITCHES; ++u )
    {
        const auto& xSwitch = s_axGameSwitches[u];
        xRows.Add<Tovak_Menu_Gadget_Toggle>( xSwitch.m_iRow, xSwitch.m_iText, m_abSwitches[u], xRows.OFF_ON );
        if ( xSwitch.m_iRow + 1 == OPTIONS_HINTS_ROW )
            xRows.Add<Tovak_Menu_Gadget_OptionSelector>( OPTIONS_HINTS_ROW, OPTIONS_HINTS_TEXT, m_iHintLevel, s_aiHintTexts );
    }
    xRows.Finish( xRows.ACCEPT_AND_CANCEL, 0.13f, 0.65f );
}

void Tovak_Menu_GameSettings::OnEnter( bool bBack )
{
    const Tovak_ProfileData& xProfile = m_xProfile.Get();
    for ( size_t u = 0; u < NUMBER_OF_SWITCHES; ++u )
        m_abSwitches[u] = xProfile.*s_axGameSwitches[u].m_pbSetting;
    m_iHintLevel = xProfile.m_iHintLevel;
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_GameSettings::OnAccept()
{
    Tovak_ProfileData& xProfile = m_xProfile.Get();
    for ( size_t u = 0; u < NUMBER_OF_SWITCHES; ++u )
        xProfile.*s_axGameSwitches[u].m_pbSetting = m_abSwitches[u];
    xProfile.m_iHintLevel = m_iHintLevel;
    if ( !m_xProfile.IsInGame() || !Tovak_Game_Mode::GetPlayerProfile( 0 ) )
        return;

    m_xProfile.Save();
    if ( !Tovak_Game_Mode::IsGameNetworked() )
        Tovak_Game_Mode::GetGameOptions().m_axModes[TOVAK_MULTIPLAYER_TYPE_LOCAL].m_bBulletCamera = xProfile.m_bBulletCamera;
    if ( Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 ) )
        pxPlayer->RebuildHUD();
}

// ---- Mouse ----

void Tovak_Menu_ControlSettings::Build()
{
    Tovak_Menu_OptionRows xRows = Options_BeginRows( *this );
    xRows.Add<Tovak_Menu_Gadget_Toggle>( 2, 1, m_xEdited.m_bInvertLook, xRows.OFF_ON );
    xRows.Add<Tovak_Menu_Gadget_Percentage>( 3, 4, m_xEdited.m_fLookSensitivity, OPTIONS_SENSITIVITY_STEP, true )
        ->SetLimits( Tovak_Control_Settings::MIN_SENSITIVITY, 1.0f );
    xRows.Finish( xRows.ACCEPT_AND_CANCEL, 0.15f, 0.55f );
}

void Tovak_Menu_ControlSettings::OnEnter( bool bBack )
{
    m_xEdited = m_xProfile.Get().m_xControls;
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_ControlSettings::OnAccept()
{
    m_xProfile.Get().m_xControls = m_xEdited;
    m_xProfile.Save();
}

// ---- Online ----

void Tovak_Menu_OptionToggles::Build()
{
    Tovak_Menu_OptionRows xRows = Options_BeginRows( *this );
    Tovak_Menu_Gadget* pxFocused = xRows.Add<Tovak_Menu_Gadget_Toggle>( 3, 3, m_bProfanityFilter, OPTIONS_NO_YES );
    if ( !m_xProfile.IsInGame() )
        pxFocused = xRows.Add<Tovak_Menu_Gadget_Toggle>( 4, 4, m_bUseAccount, xRows.OFF_ON );
    xRows.Finish( xRows.ACCEPT_AND_CANCEL, 0.2f, 0.5f );
    SetFocusedGadget( pxFocused );
}

void Tovak_Menu_OptionToggles::OnEnter( bool bBack )
{
    m_bProfanityFilter = m_xProfile.Get().m_bProfanityFilter;
    m_bUseAccount = m_xProfile.Get().m_eOnlineAccount != TOVAK_ONLINE_ACCOUNT_DECLINED;
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_OptionToggles::OnAccept()
{
    Tovak_ProfileData& xProfile = m_xProfile.Get();
    xProfile.m_bProfanityFilter = m_bProfanityFilter;
    if ( !m_bUseAccount )
        xProfile.m_eOnlineAccount = TOVAK_ONLINE_ACCOUNT_DECLINED;
    else if ( xProfile.m_eOnlineAccount == TOVAK_ONLINE_ACCOUNT_DECLINED )
        xProfile.m_eOnlineAccount = xProfile.m_szNickname[0] ? TOVAK_ONLINE_ACCOUNT_STORED : TOVAK_ONLINE_ACCOUNT_NOT_ASKED;

    // The network's two displays have no rows. In a game the profile follows what is shown, before one the other way round.
    if ( m_xProfile.IsInGame() )
    {
        xProfile.m_bShowLatency = Tovak_Core_Network::s_bShowLatency;
        xProfile.m_bShowNetStats = Tovak_Core_Network::s_bShowBandwidth;
    }
    Tovak_Core_Network::s_bShowLatency = xProfile.m_bShowLatency;
    Tovak_Core_Network::s_bShowBandwidth = xProfile.m_bShowNetStats;
    m_xProfile.Save();
}
