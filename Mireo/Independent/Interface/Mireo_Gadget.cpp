/*
 * Carries out the behaviour and drawing of the tool controls. Update places a gadget, tests the
 * pointer and, if the gadget is visible and enabled, calls Process, which changes the bound value
 * and reports it through NoteChange; Render picks a colour from the state left by that and calls
 * Draw. Focus, hot key claims and delayed callbacks are shared through Mireo_Overlay_System. Typed
 * text stays in the field until focus is lost, and only then reaches the bound value.
 */
#include "Interface/Mireo_Gadget.h"

#include "Core/Mireo_Timers.h"
#include "Interface/Mireo_Cursor.h"
#include "Interface/Mireo_Overlay_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_ToolsText.h"

namespace
{
using Input = Mireo_Input_System;

constexpr uint32_t GADGET_ALPHA = 0xFF000000;
constexpr float GADGET_REPEAT_DELAY = 0.2f, GADGET_REPEAT_INTERVAL = 0.05f; // seconds
constexpr double GADGET_LARGE_STEP = 10.0;
// Caps the cells of a number field, and with them the characters that can be typed, however wide
// the limits print.
constexpr size_t GADGET_WIDEST_NUMBER = 10;
constexpr float GADGET_SHORTEST_BAR = 0.1f, GADGET_SHORTEST_THUMB = 0.5f;
constexpr int GADGET_ICONS_ACROSS = 25;
// 25 steps come to 0.9765625, so the grid ends short of the texture's right and lower edges.
constexpr float GADGET_ICON_STEP = 0.0390625f; // of the texture
constexpr Mireo_Vector_2 GADGET_ICON_SIZE = { 1.9f, 1.357f };
constexpr uint32_t GADGET_ICON_DIMMED = 0x808080;

// Stores what the format can show. With "%.2f", 3.14159 is set, printed as "3.14" and set again
// from that. The second Set clamps once more, since rounding can leave the range: with a maximum
// of 0.126, the text "0.13" goes back to 0.126.
void Gadget_CommitNumber( const Mireo_BoundNumber& xNumber, const std::string& xText )
{
    char* pcEnd = nullptr;
    const double dTyped = std::strtod( xText.c_str(), &pcEnd );
    // strtod has read nothing, so the old value stays. Text after a valid start is ignored: "12-3"
    // gives 12.
    if ( pcEnd == xText.c_str() )
        return;
    xNumber.Set( dTyped );
    xNumber.Set( std::strtod( xNumber.Format( xNumber.m_xValue.m_fnGet() ).c_str(), nullptr ) );
}
}

std::string Mireo_BoundNumber::Format( double dValue ) const
{
    char szText[Mireo_Gadget_TextEdit::MAX_LENGTH];
    // Rounds where a cast would cut off, so a colour channel a hair below 51/255 still shows as
    // 51.
    if ( m_bWhole )
        Mireo_String::Format( szText, m_szFormat, std::lrint( dValue ) );
    else
        Mireo_String::Format( szText, m_szFormat, dValue );
    return szText;
}

// The overlay system holds a plain pointer to the focused gadget, which must not outlive it. Drop
// the focus before destruction: by now the derived part is gone, and a call of OnFocusLost would
// reach the empty base version, losing any typed text.
Mireo_Gadget::~Mireo_Gadget()
{
    if ( !MIREO_VERIFY( Mireo_Overlay_System::GetFocus() != this,
                        "Keyboard focus should have been lost before this gadget was destroyed" ) )
        Mireo_Overlay_System::SetFocus( nullptr );
}

void Mireo_Gadget::Update( Mireo_Vector_2 xOrigin, bool bTakesPointer, bool bDialogEnabled )
{
    m_xPlace = xOrigin + m_xPosition;
    // Cleared before Process, so the colour for a change lasts until the next Update.
    m_bActed = false;
    m_bPointerOver = bTakesPointer && m_bIsVisible && Mireo_Cursor::IsInTextRect( m_xPlace, m_xSize.x, m_xSize.y );
    if ( m_bIsVisible && m_bIsEnabled && bDialogEnabled )
        Process();
}

void Mireo_Gadget::Render( uint32_t uAlpha, bool bDialogEnabled ) const
{
    // The first match wins: disabled, then just acted, then under the pointer.
    if ( m_bIsVisible )
        Draw( uAlpha | ( !m_bIsEnabled || !bDialogEnabled ? COLOUR_DISABLED
                         : m_bActed                       ? COLOUR_ACTED
                         : m_bPointerOver                 ? COLOUR_HIGHLIGHTED
                                                          : COLOUR_ENABLED ) );
}

void Mireo_Gadget::NoteChange()
{
    m_bActed = true;
    if ( m_pbChanged )
        *m_pbChanged = true;
    // Scheduled because Mireo_Dialog::Update is still walking its gadgets; a callback run here
    // could change that list under the loop.
    if ( m_fnCallback )
        Mireo_Overlay_System::ScheduleCallback( m_fnCallback );
}

// Scales cells by the size of a text cell. xRegion is in fractions of the texture, and the quad
// wants it as a corner with width and height. The flushes on both sides give the quad a batch of
// its own.
void Mireo_Gadget::DrawBox( Mireo_Vector_2 xPlace, Mireo_Vector_2 xSize, uint32_t uColour, int iTexture,
                            const Mireo_ScreenRectangle& xRegion )
{
    constexpr float fWIDTH = Mireo_ToolsText::fCELL_WIDTH, fHEIGHT = Mireo_ToolsText::fCELL_HEIGHT;
    Mireo_ScreenQuad xQuad;
    xQuad.m_iTextureID = iTexture;
    xQuad.SetColour( uColour );
    xQuad.SetTextureCoordinates( xRegion.m_fLeft, xRegion.m_fTop, xRegion.GetWidth(), xRegion.GetHeight() );
    xQuad.SetRectangle( xPlace.x * fWIDTH, xPlace.y * fHEIGHT, xSize.x * fWIDTH, xSize.y * fHEIGHT );
    Mireo_PlatformRender::FlushScreenQuads();
    Mireo_PlatformRender::DrawScreenQuad( xQuad );
    Mireo_PlatformRender::FlushScreenQuads();
}

void Mireo_Gadget::DrawText( Mireo_Vector_2 xPlace, uint32_t uColour, const char* szText )
{
    // The text goes in as an argument, so a percent sign in a label is printed and not read as a
    // format.
    Mireo_ToolsText::Print( xPlace.x, xPlace.y, uColour, 0, "%s", szText );
}

void Mireo_Gadget_Button::Process()
{
    // ClaimHotKey comes last in the chain, so the key is claimed only when the combination is
    // really pressed; a click needs no claim.
    if ( !IsClicked() && !( m_xHotKey && m_xHotKey->IsPressed() && Mireo_Overlay_System::ClaimHotKey() ) )
        return;
    // Runs before NoteChange, so the value is already new when the change is reported.
    if ( m_fnClick )
        m_fnClick();
    NoteChange();
}

void Mireo_Gadget_Button::Draw( uint32_t uColour ) const
{
    const bool bHighlighted = m_fnIsHighlighted && m_fnIsHighlighted();
    // Replaces the state colour but keeps the alpha, so a chosen list line stays highlighted even
    // when disabled.
    DrawText( m_xPlace, bHighlighted ? ( uColour & GADGET_ALPHA ) | COLOUR_HIGHLIGHTED : uColour, m_fnText().c_str() );
}

Mireo_Gadget_CheckBox::Mireo_Gadget_CheckBox( const Mireo_Binding<bool>& xValue )
    : Mireo_Gadget_Button(
          [] {
              return std::string{ MireoGlyph_BoxLeft, MireoGlyph_BoxMiddle, MireoGlyph_BoxRight };
          },
          3.0f, [xValue] { xValue.m_fnSet( !xValue.m_fnGet() ); } ),
      m_fnIsSet( xValue.m_fnGet )
{
}

void Mireo_Gadget_CheckBox::Draw( uint32_t uColour ) const
{
    // The leading space puts the tick over the middle one of the three box glyphs.
    constexpr char szTICK[] = { ' ', MireoGlyph_Tick, 0 };
    Mireo_Gadget_Button::Draw( uColour );
    if ( m_fnIsSet() )
        DrawText( m_xPlace, uColour, szTICK );
}

// Steps at once on a press, then repeats while held. At 0.03 seconds a frame, the next step comes
// on the seventh frame after the press (0.2 - 0.21 is below 0), then one on every second frame.
// The timer is set and not added to, so there is at most one step a frame. With both buttons down,
// the right one counts.
void Mireo_Gadget_StepButton::Process()
{
    const bool bLarge = Input::IsKeyDown( MireoKey_MouseRight );
    if ( !m_bPointerOver || !( bLarge || Input::IsKeyDown( MireoKey_MouseLeft ) ) )
    {
        // Keeps the full delay ready, so a button already held when the pointer slides on waits
        // before it repeats.
        m_fSecondsToRepeat = GADGET_REPEAT_DELAY;
        return;
    }

    const bool bPressed = Input::IsKeyPressed( bLarge ? MireoKey_MouseRight : MireoKey_MouseLeft );
    m_fSecondsToRepeat -= Mireo_Timers::GetFrameTime();
    // Shift turns the repeat off: each step then needs a press of its own.
    if ( !bPressed && ( m_fSecondsToRepeat > 0.0f || Input::IsKeyDown( MireoKey_Shift ) ) )
        return;
    m_fSecondsToRepeat = bPressed ? GADGET_REPEAT_DELAY : GADGET_REPEAT_INTERVAL;
    m_xNumber.Set( m_xNumber.m_xValue.m_fnGet() + m_dStep * ( bLarge ? GADGET_LARGE_STEP : 1.0 ) );
    NoteChange();
}

void Mireo_Gadget_StepButton::Draw( uint32_t uColour ) const
{
    const char szGlyph[] = { m_dStep > 0.0 ? MireoGlyph_Increase : MireoGlyph_Decrease, 0 };
    DrawText( m_xPlace, uColour, szGlyph );
}

Mireo_Gadget_TextEdit::Mireo_Gadget_TextEdit( Mireo_Binding<std::string> xText, int iMaxLength, std::string xAccepted )
    : Mireo_Gadget( { 0.0f, 1.0f } ), m_xText( std::move( xText ) ), m_uMaxLength( std::clamp( iMaxLength, 1, MAX_LENGTH ) ),
      m_xAccepted( std::move( xAccepted ) )
{
    // Set here because the base is constructed before m_uMaxLength has been clamped.
    m_xSize.x = static_cast<float>( m_uMaxLength );
}

void Mireo_Gadget_TextEdit::Process()
{
    if ( IsClicked() )
    {
        Mireo_Overlay_System::SetFocus( this );
        // Having a value in m_xTyped is what marks the field as being edited. It is read after
        // SetFocus, so it includes whatever a loss of focus has just handed over.
        m_xTyped = m_xText.m_fnGet().substr( 0, m_uMaxLength );
    }
    if ( !m_xTyped )
        return;

    const char cTyped = GetTypedCharacter();
    // At most one of these edits happens in a frame. A character that is refused or does not fit
    // falls through to the other keys.
    if ( cTyped && m_xTyped->size() < m_uMaxLength && ( m_xAccepted.empty() || m_xAccepted.find( cTyped ) != std::string::npos ) )
        m_xTyped->push_back( cTyped );
    else if ( Input::IsKeyPressed( MireoKey_Backspace ) && !m_xTyped->empty() )
        m_xTyped->pop_back();
    else if ( Input::IsKeyPressed( MireoKey_Escape ) )
        m_xTyped.reset();

    // Escape has emptied m_xTyped, so OnFocusLost finds nothing to store. Enter leaves it filled,
    // and giving up the focus hands it over.
    if ( !m_xTyped || Input::IsKeyPressed( MireoKey_Enter ) )
        Mireo_Overlay_System::SetFocus( nullptr );
}

void Mireo_Gadget_TextEdit::OnFocusLost()
{
    if ( !m_xTyped )
        return;
    // The exchange empties m_xTyped before the setter runs, so the same text cannot be handed over
    // twice.
    m_xText.m_fnSet( *std::exchange( m_xTyped, std::nullopt ) );
    NoteChange();
}

char Mireo_Gadget_TextEdit::GetTypedCharacter()
{
    // The two strings match by position: a comma with Shift gives "<", a minus gives "_".
    constexpr std::string_view xPLAIN = ",-.;=[]\\ ", xSHIFTED = "<_>:+{}\\ ";
    const bool bShift = Input::IsKeyDown( MireoKey_Shift );
    int iKey = 0;
    // Only the lowest key code pressed in this poll counts.
    while ( iKey < MireoKey_Count && !Input::IsKeyPressed( iKey ) )
        ++iKey;

    if ( iKey >= 'a' && iKey <= 'z' )
        return static_cast<char>( bShift ? iKey - 'a' + 'A' : iKey );
    if ( iKey >= '0' && iKey <= '9' )
        return static_cast<char>( iKey );
    if ( iKey >= MireoKey_Keypad0 && iKey <= MireoKey_Keypad9 )
        return static_cast<char>( '0' + iKey - MireoKey_Keypad0 );
    // Codes above '~' are shut out because the cast to char could turn them into a listed sign:
    // 300 would become a comma.
    if ( const size_t uSign = xPLAIN.find( static_cast<char>( iKey ) ); iKey <= '~' && uSign != std::string_view::npos )
        return ( bShift ? xSHIFTED : xPLAIN )[uSign];
    return iKey == MireoKey_KeypadPlus ? '+' : iKey == MireoKey_KeypadMinus ? '-' : iKey == MireoKey_KeypadPoint ? '.' : 0;
}

void Mireo_Gadget_TextEdit::Draw( uint32_t uColour ) const
{
    // Halves the alpha and drops the colour: 0xFFFFFFFF gives 0x7F000000, a half-transparent
    // black.
    DrawBox( m_xPlace, m_xSize, ( uColour >> 1 ) & 0x7F000000 );
    // Cutting after the '_' is added keeps a full field within its box, at the cost of the caret.
    DrawText( m_xPlace, uColour, ( m_xTyped ? *m_xTyped + '_' : m_xText.m_fnGet() ).substr( 0, m_uMaxLength ).c_str() );
}

// Takes the wider of the two printed limits: -5 to 100 with "%.1f" gives 5 cells, for "100.0".
Mireo_Gadget_NumberEdit::Mireo_Gadget_NumberEdit( const Mireo_BoundNumber& xNumber )
    : Mireo_Gadget_TextEdit( { [xNumber] { return xNumber.Format( xNumber.m_xValue.m_fnGet() ); },
                               [xNumber]( const std::string& xText ) { Gadget_CommitNumber( xNumber, xText ); } },
                             static_cast<int>( std::min( std::max( xNumber.Format( xNumber.m_fnMin() ).size(),
                                                                   xNumber.Format( xNumber.m_fnMax() ).size() ),
                                                         GADGET_WIDEST_NUMBER ) ),
                             xNumber.m_bWhole ? "0123456789-" : "0123456789-." )
{
}

Mireo_Gadget_Bar::Mireo_Gadget_Bar( const float& fValue, float fMin, float fMax, float fWidth )
    : Mireo_Gadget( { fWidth, 1.0f } ), m_fValue( fValue ), m_fMin( fMin ),
      m_fMax( MIREO_VERIFY( fMin < fMax, "Min<Max" ) ? fMax : fMin + 1.0f )
{
}

void Mireo_Gadget_Bar::Draw( uint32_t uColour ) const
{
    // A value of 30 in 20 to 60 fills a quarter, or 2 cells of 8.
    const float fShare = std::clamp( ( m_fValue - m_fMin ) / ( m_fMax - m_fMin ), 0.0f, 1.0f );
    DrawBox( m_xPlace, { std::max( fShare * m_xSize.x, GADGET_SHORTEST_BAR ), m_xSize.y }, uColour );
}

void Mireo_Gadget_ScrollBar::Draw( uint32_t uColour ) const
{
    const auto fMax = static_cast<float>( m_fnMax() );
    // The thumb is to the bar as the visible rows are to all rows. Four rows with a largest offset
    // of 6 give 16 / 10 = 1.6 cells; at offset 3 it starts at 0.5 * 2.4 = 1.2. With nothing to
    // scroll it fills the bar.
    const float fThumb = std::max( m_xSize.y * m_xSize.y / ( m_xSize.y + fMax ), GADGET_SHORTEST_THUMB );
    const float fShare = fMax > 0.0f ? static_cast<float>( m_iOffset ) / fMax : 0.0f;
    DrawBox( m_xPlace + Mireo_Vector_2{ 0.0f, fShare * ( m_xSize.y - fThumb ) }, { m_xSize.x, fThumb }, uColour );
}

Mireo_Gadget_Image::Mireo_Gadget_Image( int iTexture, int iIcon, bool& bSet )
    : Mireo_Gadget( GADGET_ICON_SIZE ), m_iTexture( iTexture ), m_pbSet( &bSet )
{
    if ( !MIREO_VERIFY( iIcon >= 0 && iIcon < GADGET_ICONS_ACROSS * GADGET_ICONS_ACROSS, "Icon index out of range" ) )
        iIcon = 0;
    // Icon 27 is in column 2 of row 1, so it starts at 0.078125 across and 0.0390625 down.
    const float fU = static_cast<float>( iIcon % GADGET_ICONS_ACROSS ) * GADGET_ICON_STEP;
    const float fV = static_cast<float>( iIcon / GADGET_ICONS_ACROSS ) * GADGET_ICON_STEP;
    m_xRegion = { fU, fV, fU + GADGET_ICON_STEP, fV + GADGET_ICON_STEP };
}

Mireo_Gadget_Image::Mireo_Gadget_Image( int iTexture, Mireo_Vector_2 xTextureSize, const Mireo_ScreenRectangle& xTexels )
    : Mireo_Gadget( { xTexels.GetWidth() - 1.0f, xTexels.GetHeight() - 1.0f } ),
      m_iTexture( iTexture ), m_xRegion{ xTexels.m_fLeft / xTextureSize.x, xTexels.m_fTop / xTextureSize.y,
                                         xTexels.m_fRight / xTextureSize.x, xTexels.m_fBottom / xTextureSize.y }
{
    // The base was given a size in pixels; this turns it into cells in place.
    Mireo_ToolsText::PixelsToCells( m_xSize.x, m_xSize.y );
}

void Mireo_Gadget_Image::Process()
{
    if ( !IsClicked() )
        return;
    if ( m_pbSet )
        *m_pbSet = !*m_pbSet;
    NoteChange();
}

void Mireo_Gadget_Image::Draw( uint32_t uColour ) const
{
    // Ignores the colour that Render chose, except for its alpha: the bound flag decides first,
    // then the gadget's own m_bIsEnabled.
    const uint32_t uTint = m_pbSet && *m_pbSet ? COLOUR_ACTED : m_bIsEnabled ? COLOUR_ENABLED : GADGET_ICON_DIMMED;
    DrawBox( m_xPlace, m_xSize, ( uColour & GADGET_ALPHA ) | uTint, m_iTexture, m_xRegion );
}
