/*
 * Draws the line a player is typing in the chat, with its prompt, cursor and dark backdrop, and
 * tells the chat system whether to filter profanity. Install hands three functions to the shared
 * chat system, which holds the text, mode and cursor that are read here. The only state kept here
 * is the backdrop's strength and height: drawing an open line sets both, and updating fades the
 * strength once the line is closed.
 */
#include "Multiplayer/Tovak_Multiplayer_Comms_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "Core/Mireo_Timers.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Menus/Mireo_Menu_Screen.h"
#include "Multiplayer/Mireo_Multiplayer_Comms_System.h"
#include "Rendering/Mireo_Font_System.h"
#include "Rendering/Mireo_PlatformRender.h"

namespace
{
using Chat = Mireo_Multiplayer_Comms_System;

// Above the messages in the lower half, which are centred. Fractions of the screen.
constexpr Mireo_ScreenRectangle CHAT_AREA = { 0.075f, 0.56f, 0.6f, 0.9f };
constexpr float CHAT_TEXT_MARGIN = 0.01f;
constexpr float CHAT_LINE_SPACING = 1.2f;
// The backdrop is gone a quarter of a second after the line closes.
constexpr float CHAT_FADES_A_SECOND = 4.0f;
constexpr float CHAT_BACKDROP_ALPHA = 127.0f;
constexpr uint32_t CHAT_TEXT_COLOUR = 0xFFFFFFFF, CHAT_CURSOR_COLOUR = 0xAA00DDFF;
constexpr int CHAT_FORMAT = MIREO_TEXTFORMAT_RELATIVEPOSITION | MIREO_TEXTFORMAT_WORDWRAP | MIREO_TEXTFORMAT_RECTANGLE;

constexpr int CHAT_PROMPT_TEXTS[] = { 686, 683, 685 }; // by Mireo_ChatMode

// The height is kept because a closed line is no longer laid out, yet its backdrop must keep its
// size while it fades.
struct Chat_Display
{
    float m_fBackdrop = 0.0f; // 1 while a line is open
    float m_fHeight = 0.0f;   // of the last line that was
};
Chat_Display s_xChatDisplay;

void Chat_DrawBackdrop()
{
    // Only the alpha byte is set, so the rectangle is black. At half strength 63.5 is rounded to
    // 64.
    const uint32_t uAlpha = static_cast<uint32_t>( std::lround( s_xChatDisplay.m_fBackdrop * CHAT_BACKDROP_ALPHA ) );
    Mireo_Menu_Screen::DrawRectangle(
        { CHAT_AREA.m_fLeft, CHAT_AREA.m_fTop, CHAT_AREA.m_fRight, CHAT_AREA.m_fTop + s_xChatDisplay.m_fHeight }, uAlpha << 24 );
    Mireo_PlatformRender::FlushScreenQuads(); // quads are drawn in no order
}
}

void Tovak_Multiplayer_Comms_System::Install()
{
    Chat::s_xHooks = { UpdateDisplay, DrawDisplay, IsProfanityFilterOn };
}

// At 60 frames a second each frame takes off about 0.067, so the fade lasts 15 frames.
void Tovak_Multiplayer_Comms_System::UpdateDisplay()
{
    if ( !Chat::IsLineOpen() )
        s_xChatDisplay.m_fBackdrop =
            std::max( s_xChatDisplay.m_fBackdrop - CHAT_FADES_A_SECOND * Mireo_Timers::GetFrameTime(), 0.0f );
}

void Tovak_Multiplayer_Comms_System::DrawDisplay()
{
    if ( !Chat::IsLineOpen() )
    {
        if ( s_xChatDisplay.m_fBackdrop > 0.0f )
            Chat_DrawBackdrop();
        return;
    }

    Mireo_Font_System::SelectFontByName( TOVAK_MENU_FONT );
    const float fScale = Mireo_Menu_Screen::GetTextScale();
    const Mireo_ScreenRectangle xArea = { CHAT_AREA.m_fLeft + CHAT_TEXT_MARGIN, CHAT_AREA.m_fTop,
                                          CHAT_AREA.m_fRight - CHAT_TEXT_MARGIN, CHAT_AREA.m_fBottom };
    // Holds the prompt as well as the typed text, hence twice the size of a line.
    Mireo_UnicodeChar wszLine[2 * Chat::MAX_LINE_SIZE];
    const auto fnDraw = [&]( uint32_t uColour, int iFormat ) {
        Mireo_Font_System::DrawTextInRectangle( wszLine, &xArea, 0.0f, 0.0f, CHAT_LINE_SPACING, fScale, uColour,
                                                CHAT_FORMAT | iFormat );
    };

    const Mireo_UnicodeChar* const wszPrompt = Mireo_LocalisedText::GetText( CHAT_PROMPT_TEXTS[Chat::GetMode()] );
    Mireo_String::Format( wszLine, u"%s%s", wszPrompt, Chat::GetText() );
    // This pass only measures: the backdrop needs the height of the wrapped text, but has to be
    // drawn before the text to lie beneath it.
    fnDraw( CHAT_TEXT_COLOUR, MIREO_TEXTFORMAT_LAYOUTONLY );
    s_xChatDisplay = { 1.0f, Mireo_Font_System::s_fTextEndY - xArea.m_fTop };
    Chat_DrawBackdrop();
    fnDraw( CHAT_TEXT_COLOUR, 0 );
    if ( !Chat::IsCursorShown() )
        return;

    // Cuts the text at the cursor, so that a second layout ends where the cursor belongs. With a
    // prompt of 5 characters and the cursor at 3, index 8 becomes the end. The buffer is spoilt by
    // this, so the visible text must have been drawn already.
    wszLine[std::u16string_view( wszPrompt ).size() + static_cast<size_t>( Chat::GetCursor() )] = 0;
    fnDraw( CHAT_TEXT_COLOUR, MIREO_TEXTFORMAT_LAYOUTONLY );
    // The layout's end is below its last line, so one line's height is taken off to reach the top
    // of that line.
    Mireo_Font_System::PrintWide( Mireo_Font_System::s_fTextEndX,
                                  Mireo_Font_System::s_fTextEndY - CHAT_LINE_SPACING * Mireo_Menu_Screen::GetLineHeight( 1.0f ),
                                  fScale, CHAT_CURSOR_COLOUR, MIREO_TEXTFORMAT_RELATIVEPOSITION, u"|" );
}

// Uses the first player's profile, from the running game or else from the menus. Without a profile
// the filter is on.
bool Tovak_Multiplayer_Comms_System::IsProfanityFilterOn()
{
    const Tovak_ProfileData* pxProfile = nullptr;
    if ( Tovak_Game_Core::IsStarted() )
        pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 );
    else if ( MIREO_VERIFY( Tovak_Menu_System::AreMenusActive(), "Menu system not initialised?" ) )
        pxProfile = Tovak_Game_Profile_Manager::GetProfile( Tovak_Menu_System::GetOptionsForMenu().m_aiProfileIndex[0] );
    return !pxProfile || pxProfile->m_bProfanityFilter;
}
