/*
 * Keeps a ring of text lines and draws the newest of them in a rectangle, fading each out as its
 * time ends. Adding and drawing both go through WithFont, which selects the list's font and hands
 * over the rectangle in pixels. The time left in a line is also its state: zero means finished or
 * unused, above zero it counts down, and below zero the line stays for ever.
 */
#include "Interface/Tovak_Message_List.h"

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "Menus/Mireo_Menu_Screen.h"
#include "Rendering/Mireo_PlatformRender.h"

namespace
{
class Tovak_Game_Message_List final : public Tovak_Message_List
{
public:
    Tovak_Game_Message_List()
        : Tovak_Message_List( { .m_xPlace = { 0.0f, 0.0f, 1.0f, 0.15f },
                                .m_szFont = TOVAK_MENU_FONT,
                                .m_uBackgroundColour = 0,
                                .m_uTextColour = TOVAK_MENU_COLOUR_WHITE,
                                .m_iFormat = MIREO_TEXTFORMAT_WORDWRAP,
                                .m_iVisibleLines = 5,
                                .m_iRingSize = 12,
                                .m_fLifetime = 60.0f,
                                .m_uChannels = 1 } )
    {
    }

    void Render() override {} // the players' consoles have that part of the screen
};

Tovak_Game_Message_List s_xGameMessageList;
}

// One shared bit is enough: with m_uChannels at 1, a request of 3 gets the list and a request of 2
// gets null.
Tovak_Message_List* Tovak_Message_List::Get( uint32_t uChannels )
{
    return uChannels & s_xGameMessageList.m_xSettings.m_uChannels ? &s_xGameMessageList : nullptr;
}

// Fills each line character by character, without regard to words, and goes on with the rest of
// the text. An empty text still adds one empty line. If WithFont cannot use the font, the text is
// dropped.
void Tovak_Message_List::AddLines( std::u16string_view xText )
{
    WithFont( [&]( const Mireo_ScreenRectangle& xPixels ) {
        // Zero cannot be stored as it is, since a line with no time left counts as finished.
        const float fLifetime = m_xSettings.m_fLifetime > 0.0f ? m_xSettings.m_fLifetime : -1.0f;
        do
        {
            size_t uLength = 0;
            for ( float fWidth = 0.0f; uLength < xText.size(); ++uLength )
            {
                // Widths are measured at scale 1, while Render prints at 0.7 to 1, so a line that
                // fits here also fits there.
                fWidth += Mireo_Font_System::GetCharacterWidth( xText[uLength], 1.0f );
                // One character is taken even when it is wider than the rectangle; otherwise
                // nothing would be removed from the text and the loop would never end.
                if ( fWidth > xPixels.GetWidth() && uLength > 0 )
                    break;
            }
            m_axLines[m_iNextLine] = { std::u16string( xText.substr( 0, uLength ) ), m_xSettings.m_uTextColour, fLifetime,
                                       fLifetime };
            m_iNextLine = ( m_iNextLine + 1 ) % std::ssize( m_axLines );
            xText.remove_prefix( uLength );
        } while ( !xText.empty() );
    } );
}

void Tovak_Message_List::ClearAll()
{
    std::ranges::fill( m_axLines, Line() );
    m_iNextLine = 0;
}

void Tovak_Message_List::UpdateTimers( float fSeconds )
{
    for ( Line& xLine : m_axLines )
    {
        // Lines that stay for ever are passed over, and the others stop at exactly zero, because a
        // negative rest would make them stay for ever.
        if ( xLine.m_fTimeLeft > 0.0f )
            xLine.m_fTimeLeft = std::max( xLine.m_fTimeLeft - fSeconds, 0.0f );
    }
}

// From the top down, the oldest first.
void Tovak_Message_List::Render()
{
    if ( !m_xSettings.m_bEnabled )
        return;

    WithFont( [&]( const Mireo_ScreenRectangle& xPixels ) {
        if ( m_xSettings.m_uBackgroundColour >> 24 != 0 )
        {
            Mireo_ScreenQuad xQuad;
            xQuad.SetRectangle( xPixels.m_fLeft, xPixels.m_fTop, xPixels.GetWidth(), xPixels.GetHeight() );
            xQuad.SetColour( m_xSettings.m_uBackgroundColour );
            Mireo_PlatformRender::DrawScreenQuad( xQuad );
            Mireo_PlatformRender::FlushScreenQuads();
        }

        // The rows are placed here in pixels, so flags that would place the text in another way
        // are taken out of the settings.
        constexpr int PLACING = MIREO_TEXTFORMAT_RELATIVEPOSITION | MIREO_TEXTFORMAT_VIEWPORT | MIREO_TEXTFORMAT_BOTTOM;
        const int iFormat = ( m_xSettings.m_iFormat & ~PLACING ) | MIREO_TEXTFORMAT_VERTICALCENTRE;
        const float fLineHeight = xPixels.GetHeight() / static_cast<float>( m_xSettings.m_iVisibleLines );
        Mireo_ScreenRectangle xRow = { xPixels.m_fLeft, xPixels.m_fTop, xPixels.m_fRight, xPixels.m_fTop + fLineHeight };
        for ( int iAge = GetNumberOfShownLines() - 1; iAge >= 0; --iAge )
        {
            Mireo_Font_System::PrintWideInRectangle( &xRow, 0.0f, 0.0f, 1.0f, fLineHeight / Mireo_Font_System::GetFontHeight(),
                                                     GetLine( iAge ).GetFadedColour(), iFormat, GetLine( iAge ).m_xText.c_str() );
            xRow = Mireo_Menu_Screen::Moved( xRow, { 0.0f, fLineHeight } );
        }
    } );
}

// The fade takes the last third of the lifetime, but 0.3 to 2 seconds. With a lifetime of 60 the
// third is 20, cut to 2, so with 1 second left an alpha of 255 becomes 127.
uint32_t Tovak_Message_List::Line::GetFadedColour() const
{
    constexpr float FADING_SHARE = 1.0f / 3, SHORTEST_FADE = 0.3f, LONGEST_FADE = 2.0f;
    if ( m_fTimeLeft < 0.0f )
        return m_uColour;
    const float fShare = std::min( m_fTimeLeft / std::clamp( m_fLifetime * FADING_SHARE, SHORTEST_FADE, LONGEST_FADE ), 1.0f );
    return static_cast<uint32_t>( static_cast<float>( m_uColour >> 24 ) * fShare ) << 24 | ( m_uColour & 0xFFFFFF );
}

// Counts from the newest line back to the first finished one. The ring size is a limit too, since
// a greater age would come round to the newest lines again.
int Tovak_Message_List::GetNumberOfShownLines() const
{
    int iLines = 0;
    while ( iLines < std::min( m_xSettings.m_iVisibleLines, m_xSettings.m_iRingSize ) && GetLine( iLines ).m_fTimeLeft != 0.0f )
        ++iLines;
    return iLines;
}

// The size is added to keep the index from going negative: in a ring of 12 with m_iNextLine at 0,
// age 0 gives 11 and age 11 gives 0. Ages must be below the ring size.
const Tovak_Message_List::Line& Tovak_Message_List::GetLine( int iAge ) const
{
    return m_axLines[( m_iNextLine - 1 - iAge + std::ssize( m_axLines ) ) % std::ssize( m_axLines )];
}

void Tovak_Message_List::WithFont( const std::function<void( const Mireo_ScreenRectangle& )>& fnWork ) const
{
    constexpr float TIGHTEST = 0.7f; // of the height that the lines take at the font's own size
    const int iEarlierFont = Mireo_Font_System::GetCurrentFont();
    // Nothing is done unless there is also an earlier font to go back to.
    if ( !Mireo_Font_System::GetFont( iEarlierFont ) || !Mireo_Font_System::IsFontLoaded( m_xSettings.m_szFont ) )
        return;

    Mireo_Font_System::SelectFontByName( m_xSettings.m_szFont );
    const auto [fWidth, fHeight] = Mireo_Menu_Screen::GetSize();
    const Mireo_ScreenRectangle& xPlace = m_xSettings.m_xPlace;
    // The font must be selected by now, as its height sets the limits. With 5 lines of 30 pixels
    // the height stays within 105 to 150, whatever share of the screen is asked for.
    const float fFull = static_cast<float>( m_xSettings.m_iVisibleLines ) * Mireo_Font_System::GetFontHeight();
    fnWork( Mireo_Menu_Screen::Box(
        { xPlace.m_fLeft * fWidth, xPlace.m_fTop * fHeight },
        { xPlace.GetWidth() * fWidth, std::clamp( xPlace.GetHeight() * fHeight, TIGHTEST * fFull, fFull ) } ) );
    Mireo_Font_System::SelectFont( iEarlierFont );
}
