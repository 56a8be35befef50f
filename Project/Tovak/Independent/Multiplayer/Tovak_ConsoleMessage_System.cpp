// A console's lines, and the names of keys in them.

#include "Multiplayer/Tovak_ConsoleMessage_System.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Interface/Tovak_TextOverWorld.h"
#include "Menus/Mireo_Menu_Screen.h"
#include "Rendering/Mireo_Font_System.h"
#include "Rendering/Mireo_PlatformRender.h"

namespace
{
constexpr float CONSOLE_TEXT_SIZE = 0.65f;
constexpr float CONSOLE_FADE_SECONDS = 1.0f;
constexpr float CONSOLE_BLINKS_A_SECOND = 4.0f;
constexpr float CONSOLE_SHADOW_OFFSET = 0.0009f; // of the viewport, at a text scale of 1; small text gets more
constexpr uint32_t CONSOLE_BACKGROUND = 0x40000000;
constexpr int CONSOLE_FORMAT = MIREO_TEXTFORMAT_VIEWPORT | MIREO_TEXTFORMAT_WORDWRAP | MIREO_TEXTFORMAT_RECTANGLE;

Mireo_UnicodeChar s_wszExpandedText[Tovak_ConsoleMessage_System::MAX_TEXT_LENGTH + 1];

Mireo_ScreenRectangle Console_FromViewport( const Mireo_ScreenRectangle& xArea )
{
    const Mireo_Viewport& xView = Mireo_Camera::GetCurrentCamera().m_xViewport;
    return { xView.m_fX + xArea.m_fLeft * xView.m_fWidth, xView.m_fY + xArea.m_fTop * xView.m_fHeight,
             xView.m_fX + xArea.m_fRight * xView.m_fWidth, xView.m_fY + xArea.m_fBottom * xView.m_fHeight };
}

// Writes what stands for the character, as far as there is room, and gives its length.
int Console_ExpandCharacter( std::span<Mireo_UnicodeChar> awcRoom, Mireo_UnicodeChar wcCharacter,
                             const Tovak_PlayerEntity& xPlayer )
{
    for ( const Tovak_GlyphFamily eFamily : { TOVAK_GLYPH_TAP, TOVAK_GLYPH_HOLD, TOVAK_GLYPH_BARE } )
    {
        const std::optional<Tovak_Action> eAction = Tovak_PlayerKeyConfig::FindActionOfGlyph( wcCharacter, eFamily );
        if ( !eAction )
            continue;

        const int iKey = xPlayer.GetKey( *eAction );
        const Mireo_UnicodeChar* const wszFormat =
            eFamily == TOVAK_GLYPH_BARE
                ? nullptr
                : Mireo_LocalisedText::GetText( Tovak_PlayerKeyConfig::GetPromptFormat( iKey, eFamily == TOVAK_GLYPH_HOLD ) );
        return Mireo_String::Format( awcRoom, wszFormat ? wszFormat : u"%s", Tovak_PlayerKeyConfig::GetKeyName( iKey, true ) );
    }
    awcRoom[0] = wcCharacter;
    return 1;
}
}

const Mireo_UnicodeChar* Tovak_ConsoleMessage_System::ExpandKeyCodes( const Mireo_UnicodeChar* wszText,
                                                                      const Tovak_PlayerEntity* pxPlayer )
{
    if ( !wszText || !pxPlayer )
        return wszText;

    Mireo_UnicodeChar wszExpanded[MAX_TEXT_LENGTH + 1] = {}; // apart, for the text may be the last answer
    for ( size_t uLength = 0; *wszText && uLength < MAX_TEXT_LENGTH; ++wszText )
        uLength += Console_ExpandCharacter( std::span( wszExpanded ).subspan( uLength ), *wszText, *pxPlayer );
    Mireo_String::Copy( s_wszExpandedText, wszExpanded );
    return s_wszExpandedText;
}

void Tovak_ConsoleMessage_System::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uLines = xRecord.Count( m_iNumberOfLines, sizeof( uint32_t ) );
    for ( uint32_t uLine = 0; uLine < uLines && !xRecord.HasFailed(); ++uLine )
    {
        Line xLine = xRecord.IsReading() ? Line{} : m_axLines[uLine];
        std::u16string xText = xLine.m_wszText;
        xRecord.Text( xText );
        xRecord.Field( xLine.m_fDuration, xLine.m_fDelay, xLine.m_uColour, xLine.m_uStyle );
        if ( xRecord.IsReading() )
            AddLine( xText.c_str(), xLine.m_fDuration, xLine.m_uColour, xLine.m_uStyle, xLine.m_fDelay );
    }
}

void Tovak_ConsoleMessage_System::AddLine( const Mireo_UnicodeChar* wszText, float fDuration, uint32_t uColour, uint32_t uStyle,
                                           float fDelay, int iType )
{
    if ( !wszText )
        return;

    if ( m_iNumberOfLines == MAX_LINES )
    {
        std::shift_left( m_axLines.begin(), m_axLines.end(), 1 );
        --m_iNumberOfLines;
    }
    Line& xLine = m_axLines[m_iNumberOfLines++];
    xLine = { .m_iType = iType,
              .m_fDuration = fDuration,
              .m_fTimeLeft = fDuration,
              .m_fDelay = IsFast() ? 0.0f : fDelay,
              .m_uColour = uColour,
              .m_uStyle = uStyle };
    Mireo_String::Copy( xLine.m_wszText, wszText );
}

void Tovak_ConsoleMessage_System::AddConsoleMessage( int iType, float fDuration, uint32_t uColour, uint32_t uStyle )
{
    if ( iType != TOVAK_CONSOLE_NONE )
        AddLine( GetConsoleMessageText( iType ), fDuration, uColour, uStyle, 0.0f, iType );
}

void Tovak_ConsoleMessage_System::AddTextLine( int iTextID, float fDuration, uint32_t uColour, uint32_t uStyle, float fDelay )
{
    AddLine( Mireo_LocalisedText::GetText( iTextID ), fDuration, uColour, uStyle, fDelay );
}

void Tovak_ConsoleMessage_System::RemoveLine( const Mireo_UnicodeChar* wszText )
{
    if ( !wszText )
        return;

    // Older saved games hold lines with the keys' names.
    Mireo_UnicodeChar wszShown[MAX_TEXT_LENGTH + 1];
    Mireo_String::Copy( wszShown, ExpandKeyCodes( wszText, m_pxPlayer ) );
    RemoveLinesIf(
        [&]( const Line& xLine ) { return std::u16string_view( ExpandKeyCodes( xLine.m_wszText, m_pxPlayer ) ) == wszShown; } );
}

void Tovak_ConsoleMessage_System::RemoveLinesIf( std::predicate<const Line&> auto fnMatches )
{
    const auto axRemoved = std::ranges::remove_if( std::span( m_axLines ).first( m_iNumberOfLines ), fnMatches );
    m_iNumberOfLines -= static_cast<int>( axRemoved.size() );
}

// By the game's time, so that a line outlasts a pause and a bullet camera, during which it isn't shown.
void Tovak_ConsoleMessage_System::Update()
{
    if ( IsFast() && m_iNumberOfLines > m_xLayout.m_iMaxLinesDrawn )
        m_axLines[0].m_fTimeLeft = std::min( m_axLines[0].m_fTimeLeft, m_xLayout.m_fFastTime );

    for ( Line& xLine : std::span( m_axLines ).first( m_iNumberOfLines ) )
    {
        float& fTimer = xLine.m_fDelay > 0.0f ? xLine.m_fDelay : xLine.m_fTimeLeft;
        fTimer = std::max( fTimer - Mireo_Timers::GetGameFrameTime(), 0.0f );
    }
    RemoveLinesIf( []( const Line& xLine ) { return xLine.m_fTimeLeft <= 0.0f; } );
}

void Tovak_ConsoleMessage_System::Render( float fStartY )
{
    m_fLastY = std::max( m_xLayout.m_fTop, fStartY );
    if ( IsEmpty() || ( Tovak_Game_Core::IsPaused() && Tovak_Game_Mode::IsGameNetworked() ) )
        return;

    Mireo_Font_System::SelectFontByName( TOVAK_MENU_FONT );
    for ( Line& xLine : std::span( m_axLines ).first( std::min( m_iNumberOfLines, m_xLayout.m_iMaxLinesDrawn ) ) )
    {
        if ( m_fLastY >= m_xLayout.m_fBottom )
            break;
        if ( xLine.m_fDelay > 0.0f )
            continue;

        if ( !std::exchange( xLine.m_bDrawn, true ) )
            PlayConsoleMessageCue( xLine.m_iType );
        m_fLastY += RenderLine( xLine, m_fLastY );
    }
}

float Tovak_ConsoleMessage_System::Line::GetAlpha() const
{
    float fAlpha = 1.0f;
    if ( m_uStyle & TOVAK_CONSOLE_STYLE_FADE_IN )
        fAlpha = std::min( fAlpha, ( m_fDuration - m_fTimeLeft ) / CONSOLE_FADE_SECONDS );
    if ( m_uStyle & TOVAK_CONSOLE_STYLE_FADE_OUT )
        fAlpha = std::min( fAlpha, m_fTimeLeft / CONSOLE_FADE_SECONDS );

    const bool bBlinks = fAlpha >= 1.0f && ( m_uStyle & TOVAK_CONSOLE_STYLE_BLINK );
    return bBlinks && std::fmod( CONSOLE_BLINKS_A_SECOND * m_fTimeLeft, 1.0f ) < 0.5f ? 0.0f : std::max( fAlpha, 0.0f );
}

float Tovak_ConsoleMessage_System::RenderLine( const Line& xLine, float fY ) const
{
    const float fScale = CONSOLE_TEXT_SIZE * Tovak_GetTextOverWorldScale() * m_xLayout.m_fSizeFactor;
    const int iFormat = ( m_xLayout.m_iTextFlags & ~MIREO_TEXTFORMAT_RELATIVEPOSITION ) | CONSOLE_FORMAT;
    const Mireo_ScreenRectangle xArea = { m_xLayout.m_fLeft, fY, m_xLayout.m_fRight, m_xLayout.m_fBottom };
    const Mireo_UnicodeChar* const wszText = ExpandKeyCodes( xLine.m_wszText, m_pxPlayer );
    const float fHeight = Mireo_Font_System::GetTextHeightInRectangle( wszText, &xArea, 1.0f, fScale, iFormat );
    const uint32_t uAlpha = static_cast<uint32_t>( 255.0f * xLine.GetAlpha() ) << 24;
    if ( uAlpha == 0 )
        return fHeight;

    // Each layer is flushed, for quads are drawn in no order.
    if ( m_xLayout.m_bBackground )
    {
        const float fViewWidth = Mireo_Camera::GetCurrentCamera().m_xViewport.m_fWidth;
        const float fWidth = std::min( Mireo_Menu_Screen::GetTextWidth( wszText, 1.0f ) * fScale /
                                           ( Mireo_Menu_Screen::GetTextScale() * fViewWidth ),
                                       xArea.GetWidth() );
        const float fLeft = xArea.m_fLeft + ( iFormat & MIREO_TEXTFORMAT_CENTRE ? 0.5f * ( xArea.GetWidth() - fWidth ) : 0.0f );
        const float fTop = fY + ( iFormat & MIREO_TEXTFORMAT_VERTICALCENTRE ? 0.5f * ( xArea.GetHeight() - fHeight ) : 0.0f );
        Mireo_Menu_Screen::DrawRectangle( Console_FromViewport( { fLeft, fTop, fLeft + fWidth, fTop + fHeight } ),
                                          CONSOLE_BACKGROUND );
        Mireo_PlatformRender::FlushScreenQuads();
    }
    const float fOffset = CONSOLE_SHADOW_OFFSET / fScale;
    const Mireo_ScreenRectangle xShadow = Mireo_Menu_Screen::Moved( xArea, { fOffset, fOffset } );
    Mireo_Font_System::DrawTextInRectangle( wszText, &xShadow, 0.0f, 0.0f, 1.0f, fScale, uAlpha, iFormat );
    Mireo_PlatformRender::FlushScreenQuads();
    Mireo_Font_System::DrawTextInRectangle( wszText, &xArea, 0.0f, 0.0f, 1.0f, fScale, uAlpha | ( xLine.m_uColour & 0x00FFFFFF ),
                                            iFormat );
    return fHeight;
}
