#pragma once

// All text on the screen. It keeps up to 16 fonts, of which one is current, and measures and draws 16-bit text in that one as
// screen quads, which show once they are flushed. The first font ever loaded has handle 0 and stands in for any that is missing;
// until there is one, nothing is drawn and every measure is 0. Handles hold until Shutdown or Reset. Drawing allocates nothing.

#include "Core/Mireo_String.h"
#include "Rendering/Mireo_ScreenQuad.h"

#include <climits>
#include <memory>

struct Mireo_Font;
struct Mireo_FontGlyph;

inline constexpr int MIREO_MAX_NO_OF_FONTS = 16;

// A text that begins with this character, a decimal number and this character again is drawn at that many times its size.
inline constexpr Mireo_UnicodeChar MIREO_FONT_SIZE_SPECIAL_CHAR = 0xE000;

// Other bits are ignored: menu items keep flags of their own in the same word.
enum Mireo_TextFormat : int
{
    MIREO_TEXTFORMAT_RELATIVEPOSITION = 0x001, // x, y, the rectangle and the end of the text are fractions of the screen
    MIREO_TEXTFORMAT_CENTRE = 0x004,           // each line, on x or in the rectangle
    MIREO_TEXTFORMAT_RIGHT = 0x008,
    MIREO_TEXTFORMAT_VIEWPORT = 0x010, // the rectangle, or x and y without one, are fractions of the current camera's viewport
    MIREO_TEXTFORMAT_BOTTOM = 0x020,   // the block of lines, on y or in the rectangle
    MIREO_TEXTFORMAT_VERTICALCENTRE = 0x040,
    MIREO_TEXTFORMAT_WORDWRAP = 0x080,
    MIREO_TEXTFORMAT_RECTANGLE = 0x100, // x and y are offsets in the rectangle (x is dropped when wrapping), and it is aligned in
    MIREO_TEXTFORMAT_UPPERCASE = 0x200, // a to z only
    MIREO_TEXTFORMAT_LAYOUTONLY = 0x400,
    MIREO_TEXTFORMAT_FORMATSTRING = 0x800, // the Print functions format their text; without it they draw it as it stands
};

// How the game puts icons (special characters) into text. A hook that is null finds none.
struct Mireo_FontHooks
{
    // At the end of Initialise.
    void ( *m_pfnResolveSpecialCharacters )() = nullptr;

    // Null for an ordinary character, else a glyph as wide as the icon at scale 1. Sets or clears s_bSpecialCharacter.
    const Mireo_FontGlyph* ( *m_pfnGetGlyph )( Mireo_UnicodeChar wcCharacter ) = nullptr;

    // Pixels; 0 for an ordinary character.
    float ( *m_pfnGetWidth )( Mireo_UnicodeChar wcCharacter, float fScale ) = nullptr;

    // y is the top of the line. The scale is without the font's own.
    bool ( *m_pfnDraw )( const Mireo_ScreenRectangle* pxClip, float fX, float fY, float fScale, uint32_t uColour,
                         Mireo_UnicodeChar wcCharacter ) = nullptr;
};

class Mireo_Font_System
{
public:
    static void SetHooks( const Mireo_FontHooks& xHooks ) { s_xHooks = xHooks; } // they outlast Shutdown
    static void Initialise();
    static void Shutdown();
    static void Reset(); // the fonts have to be loaded again

    // A font whose name is known is only counted. False when all slots are taken.
    static bool AddFont( std::unique_ptr<Mireo_Font> pxFont );

    // Names are compared without case and extension.
    static void SelectFont( int iHandle );
    static void SelectFontByName( const char* szName ); // null for the default font
    static int GetFontHandle( const char* szName );     // reported and -1 when it isn't loaded
    static bool IsFontLoaded( const char* szName );
    static int GetCurrentFont() { return s_iCurrentFont; }
    static const Mireo_Font* GetFont( int iHandle ); // null for an empty slot
    static void SetFontScale( int iHandle, float fScale );

    // Measures, in pixels. Each scale is multiplied by the current font's own, unless the function says otherwise.
    static float GetFontHeight();
    static float GetCharacterWidth( Mireo_UnicodeChar wcCharacter, float fScale );
    static float GetCharacterWidth( char cCharacter, float fScale );
    static float GetCharacterSpacing( float fScale ); // the gap after a character; the same at every scale
    static float GetWidthOfString( const Mireo_UnicodeChar* wszStr, float fScale, int iMaxCharacters = INT_MAX ); // first line
    static float GetWidthOfString( const char* szStr, float fScale, int iMaxCharacters = INT_MAX );

    // Where the next line begins; at the terminator after the last. The first form takes the scale as it is.
    static const Mireo_UnicodeChar* FindLineBreak( const Mireo_UnicodeChar* wszText, float fMaxWidth, float fScale,
                                                   float* pfLineWidth );
    static const Mireo_UnicodeChar* FindLineBreakWithFontScale( const Mireo_UnicodeChar* wszText, float fMaxWidth, float fScale,
                                                                float* pfLineWidth );

    // In the units that the flags give the rectangle.
    static float GetTextHeightInRectangle( const Mireo_UnicodeChar* wszText, const Mireo_ScreenRectangle* pxRectangle,
                                           float fLineSpacing, float fScale, int iFlags );

    // Clips to the rectangle; null is the whole screen. The line spacing is in line heights. True when something was drawn.
    static bool DrawTextInRectangle( const Mireo_UnicodeChar* wszText, const Mireo_ScreenRectangle* pxRectangle, float fX,
                                     float fY, float fLineSpacing, float fScale, uint32_t uColour, int iFlags );

    // All of these cut their text after 255 characters, the last two after 254.
    static bool DrawTextInRectangle( const char* szText, const Mireo_ScreenRectangle* pxRectangle, float fX, float fY,
                                     float fLineSpacing, float fScale, uint32_t uColour, int iFlags );

    template <class... Args>
    static bool PrintWide( float fX, float fY, float fScale, uint32_t uColour, int iFlags, const Mireo_UnicodeChar* wszFormat,
                           Args&&... axArguments )
    {
        return PrintBuffered( nullptr, fX, fY, 1.0f, fScale, uColour, iFlags, uPRINT_BUFFER_SIZE, wszFormat, { axArguments... } );
    }

    template <class... Args>
    static bool Print( float fX, float fY, float fScale, uint32_t uColour, int iFlags, const char* szFormat,
                       Args&&... axArguments )
    {
        return PrintBuffered( nullptr, fX, fY, 1.0f, fScale, uColour, iFlags, uPRINT_BUFFER_SIZE, szFormat, { axArguments... } );
    }

    template <class... Args>
    static bool PrintWideUnscaled( float fX, float fY, uint32_t uColour, int iFlags, const Mireo_UnicodeChar* wszFormat,
                                   Args&&... axArguments )
    {
        return PrintBuffered( nullptr, fX, fY, 1.0f, 1.0f, uColour, iFlags, uPRINT_BUFFER_SIZE, wszFormat, { axArguments... } );
    }

    template <class... Args>
    static bool PrintUnscaled( float fX, float fY, uint32_t uColour, int iFlags, const char* szFormat, Args&&... axArguments )
    {
        return PrintBuffered( nullptr, fX, fY, 1.0f, 1.0f, uColour, iFlags, uPRINT_BUFFER_SIZE, szFormat, { axArguments... } );
    }

    template <class... Args>
    static bool PrintWideInRectangle( const Mireo_ScreenRectangle* pxRectangle, float fX, float fY, float fLineSpacing,
                                      float fScale, uint32_t uColour, int iFlags, const Mireo_UnicodeChar* wszFormat,
                                      Args&&... axArguments )
    {
        return PrintBuffered( pxRectangle, fX, fY, fLineSpacing, fScale, uColour, iFlags | MIREO_TEXTFORMAT_RECTANGLE,
                              uPRINT_BUFFER_SIZE - 1, wszFormat, { axArguments... } );
    }

    template <class... Args>
    static bool PrintInRectangle( const Mireo_ScreenRectangle* pxRectangle, float fX, float fY, float fLineSpacing, float fScale,
                                  uint32_t uColour, int iFlags, const char* szFormat, Args&&... axArguments )
    {
        return PrintBuffered( pxRectangle, fX, fY, fLineSpacing, fScale, uColour, iFlags | MIREO_TEXTFORMAT_RECTANGLE,
                              uPRINT_BUFFER_SIZE - 1, szFormat, { axArguments... } );
    }

    static inline float s_fExtraCharacterSpacing = 0.0f; // pixels after every character; who sets it puts it back to 0
    static inline bool s_bSpecialCharacter = false;      // the character just looked up is an icon

    // Where the last text ended, in the units it was placed in: after its last character, and at the top of a further line (of
    // its own first line when it was bottom-aligned).
    static inline float s_fTextEndX = 0.0f;
    static inline float s_fTextEndY = 0.0f;

private:
    friend class Mireo_TextLayout;

    static constexpr size_t uPRINT_BUFFER_SIZE = 256; // characters, with the terminator

    static bool PrintBuffered( const Mireo_ScreenRectangle* pxRectangle, float fX, float fY, float fLineSpacing, float fScale,
                               uint32_t uColour, int iFlags, size_t uBufferSize, const Mireo_UnicodeChar* wszFormat,
                               Mireo_FormatArguments axArguments );
    static bool PrintBuffered( const Mireo_ScreenRectangle* pxRectangle, float fX, float fY, float fLineSpacing, float fScale,
                               uint32_t uColour, int iFlags, size_t uBufferSize, const char* szFormat,
                               Mireo_FormatArguments axArguments );

    static inline Mireo_FontHooks s_xHooks;
    static inline int s_iCurrentFont = 0;
};
