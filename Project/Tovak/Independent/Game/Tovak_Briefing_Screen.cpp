#include "Game/Tovak_Briefing_Screen.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Tovak_Platform_Core.h"
#include "Entity/Player/Tovak_PlayerKeyConfig.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Mission_Data.h"
#include "Menus/Mireo_Menu_Screen.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Sound/Mireo_Sound_System.h"
#include "Sound/Mireo_StreamingBackgroundSound_System.h"

#include <algorithm>
#include <cmath>

namespace
{
enum Tovak_Info_Screen
{
    TOVAK_INFO_SCREEN_BRIEFING,
    TOVAK_INFO_SCREEN_INTEL,
    TOVAK_INFO_SCREEN_FINISHED
};

// Places are fractions of the screen.
constexpr Mireo_ScreenRectangle BRIEFING_BOX = { 0.24f, 0.22f, 0.74f, 0.7425f };
constexpr Mireo_Vector_2 MORE_POSITION = { 0.63f, 0.7625f };
constexpr Mireo_Vector_2 SCROLL_HINT_POSITION = { 0.75f, 0.74f };
constexpr Mireo_Vector_2 LEAVE_HINT_POSITION = { 0.75f, 0.85f };

constexpr int TEXT_MORE = 27;
constexpr int TEXT_LEAVE_HINT = 1479;
constexpr int TEXT_SCROLL_HINT = 1480;

constexpr uint32_t BRIEFING_INK = 0xFF725E53;
constexpr float BRIEFING_TEXT_SIZE = 1.1f; // times the menus' text scale
constexpr float MORE_TEXT_SIZE = 1.05f * BRIEFING_TEXT_SIZE;
constexpr float SCROLL_HINT_SCALE = 0.8f; // the same on every screen
constexpr float BRIEFING_LINE_SPACING = 0.85f;
constexpr int BRIEFING_FORMAT = MIREO_TEXTFORMAT_RELATIVEPOSITION | MIREO_TEXTFORMAT_RECTANGLE | MIREO_TEXTFORMAT_WORDWRAP;
constexpr float BRIEFING_AMBIENCE_VOLUME = 0.5f;

struct Tovak_BriefingState
{
    bool m_bOpen = false;
    Tovak_Info_Screen m_eMenuScreen = TOVAK_INFO_SCREEN_BRIEFING;
    int m_iTextPage = 0;
    int m_iLastTextPage = 0; // known once the text has been drawn
    int m_iPaper = MIREO_TEXTURE_NONE;
    Tovak_MapScreenKeys m_xKeys;
};
Tovak_BriefingState s_xBriefing;

bool IsPressed( const Tovak_MapScreenKeys::Pair& aiKeys )
{
    return std::ranges::any_of( aiKeys, Mireo_Input_System::IsKeyPressed );
}

void HandleBriefingKeys()
{
    const Tovak_MapScreenKeys& xKeys = s_xBriefing.m_xKeys;
    MIREO_PENDING( "turn to the intel page" );
    if ( IsPressed( xKeys.m_aiLeaveInFrontEnd ) )
    {
        Mireo_Sound_System::PlayOneShotSound( TOVAK_MENU_SOUND_MOVE, 1.0f );
        Tovak_Briefing_Screen::Finish();
        return;
    }
    const int iStep = IsPressed( xKeys.m_aiScrollDown ) - IsPressed( xKeys.m_aiScrollUp );
    s_xBriefing.m_iTextPage = std::clamp( s_xBriefing.m_iTextPage + iStep, 0, s_xBriefing.m_iLastTextPage );
}

void PrintHint( int iTextID, const Mireo_Vector_2& xPosition, float fScale, int iFormat )
{
    Mireo_Font_System::PrintWide( xPosition.x, xPosition.y, fScale, BRIEFING_INK, iFormat,
                                  Mireo_LocalisedText::GetText( iTextID ) );
}

void RenderBriefingText()
{
    const Mireo_UnicodeChar* const wszText = Tovak_Mission_Data::GetMissionDescription();
    if ( !wszText )
        return;

    const float fTextScale = Mireo_Menu_Screen::GetTextScale();
    const float fScroll = static_cast<float>( s_xBriefing.m_iTextPage ) * BRIEFING_BOX.GetHeight();
    const float fHeight = Mireo_Font_System::GetTextHeightInRectangle( wszText, &BRIEFING_BOX, BRIEFING_LINE_SPACING,
                                                                       BRIEFING_TEXT_SIZE * fTextScale, BRIEFING_FORMAT );
    s_xBriefing.m_iLastTextPage = std::max( static_cast<int>( std::ceil( fHeight / BRIEFING_BOX.GetHeight() ) ) - 1, 0 );
    Mireo_Font_System::DrawTextInRectangle( wszText, &BRIEFING_BOX, 0.0f, -fScroll, BRIEFING_LINE_SPACING,
                                            BRIEFING_TEXT_SIZE * fTextScale, BRIEFING_INK, BRIEFING_FORMAT );

    if ( s_xBriefing.m_iTextPage < s_xBriefing.m_iLastTextPage )
        PrintHint( TEXT_MORE, MORE_POSITION, MORE_TEXT_SIZE * fTextScale, TOVAK_MENU_FORMAT_TOP_LEFT );
    if ( s_xBriefing.m_iLastTextPage > 0 )
        PrintHint( TEXT_SCROLL_HINT, SCROLL_HINT_POSITION, SCROLL_HINT_SCALE, TOVAK_MENU_FORMAT_TOP_LEFT );
}
}

void Tovak_Briefing_Screen::Open()
{
    s_xBriefing = {};
    s_xBriefing.m_bOpen = true;
    Tovak_Platform_Core::SetMapScreenKeys( s_xBriefing.m_xKeys,
                                           Tovak_PlayerKeyConfig::GetDefaultKeyTable()[TOVAK_ACTION_MAP_OR_SCORES] );
    Mireo_StreamingBackgroundSound_System::SetVolumeScale( BRIEFING_AMBIENCE_VOLUME );
    s_xBriefing.m_iPaper = Mireo_TextureManagement::FindOrAddTexture( "\\FrontEnd\\Briefing.dds", MIREO_TEXTURE_GROUP_DEFAULT );
    Mireo_TextureManagement::LoadTextures();
    MIREO_PENDING(
        "set up the objectives, the map and the spoken briefing, and the use during play, with the player's own map key" );
}

void Tovak_Briefing_Screen::Close()
{
    s_xBriefing = {};
    Mireo_StreamingBackgroundSound_System::SetVolumeScale( 1.0f );
}

void Tovak_Briefing_Screen::Update()
{
    if ( !s_xBriefing.m_bOpen )
        return;

    Mireo_Input_System::Update();
    Mireo_Sound_System::Update();
    HandleBriefingKeys();
    if ( !IsFinished() )
        Render();
}

void Tovak_Briefing_Screen::Render()
{
    if ( !s_xBriefing.m_bOpen )
        return;

    Mireo_PlatformRender::BeginFrame();
    Mireo_PlatformRender::SetFullScreenViewport();
    Mireo_Menu_Screen::DrawRectangle( Mireo_Menu_Screen::WHOLE_SCREEN, TOVAK_MENU_COLOUR_WHITE, s_xBriefing.m_iPaper );
    Mireo_PlatformRender::FlushScreenQuads();

    Mireo_Font_System::SelectFontByName( TOVAK_MENU_FONT );
    RenderBriefingText();
    PrintHint( TEXT_LEAVE_HINT, LEAVE_HINT_POSITION, BRIEFING_TEXT_SIZE * Mireo_Menu_Screen::GetTextScale(),
               TOVAK_MENU_FORMAT_TOP_RIGHT );
    Mireo_PlatformRender::EndFrame();
}

void Tovak_Briefing_Screen::Finish()
{
    s_xBriefing.m_eMenuScreen = TOVAK_INFO_SCREEN_FINISHED;
}

bool Tovak_Briefing_Screen::IsFinished()
{
    return s_xBriefing.m_eMenuScreen == TOVAK_INFO_SCREEN_FINISHED;
}

void Tovak_Briefing_Screen::OpenAsMap( const Tovak_PlayerEntity* /*pxPlayer*/ )
{
    MIREO_PENDING( "open on the map, centred on the player" );
    Finish();
}
