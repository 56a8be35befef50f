// The fonts, the current one, and measures in it. Placing and drawing are in Mireo_Font_System_Print.cpp.

#include "Rendering/Mireo_Font_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_NameTree.h"
#include "Rendering/Mireo_TextLayout.h"

#include <array>
#include <cmath>
#include <cstring>
#include <optional>
#include <type_traits>

namespace
{
constexpr int DEFAULT_FONT = 0;
constexpr size_t MAX_FONT_NAME_LENGTH = 250;

// A font's handle is its index here, and the name tree below maps the name to it. Both are emptied
// together, since a handle in the tree must have a font in its slot.
std::array<std::unique_ptr<Mireo_Font>, MIREO_MAX_NO_OF_FONTS> s_ppxFontStorage;
std::optional<Mireo_NameTree> s_pxFontFilenameTree;

// Gives the invalid handle for a null name, for an unknown one, and while there is no tree.
int FindFont( const char* szName )
{
    if ( !s_pxFontFilenameTree || !szName )
        return MIREO_INVALID_HANDLE;

    // The tree ignores an extension only where the stored name has one, and a font's has none.
    char szStem[MAX_FONT_NAME_LENGTH + 1] = {};
    // Copies up to the first dot, so "title.fnt" is looked up as "title". The buffer is zeroed and
    // one longer than the limit, so the copy is always terminated.
    std::memcpy( szStem, szName, std::min( std::strcspn( szName, "." ), MAX_FONT_NAME_LENGTH ) );
    return s_pxFontFilenameTree->Find( szStem );
}

// In the current font, if there is one.
std::optional<Mireo_TextLayout> GetMeasure( float fScale, bool bWithFontScale = true )
{
    const Mireo_Font* pxFont = Mireo_Font_System::GetFont( Mireo_Font_System::GetCurrentFont() );
    if ( !pxFont )
        return std::nullopt;
    // The layout gets the scale twice, with and without the font's own: a scale of 2 in a font
    // scaled by 0.5 gives 1 and 2. Without the font scale both are 2.
    return Mireo_TextLayout( *pxFont, bWithFontScale ? fScale * pxFont->m_fScale : fScale, fScale, 0 );
}

template <class Char> float MeasureFirstLine( const Char* pxText, float fScale, int iMaxCharacters )
{
    const std::optional<Mireo_TextLayout> xMeasure = GetMeasure( fScale );
    float fWidth = 0.0f;
    // Stops at the limit, the end or a line break, whichever comes first; without a font the width
    // stays 0. The unsigned cast matters for plain char: where char is signed, 0xE9 would be
    // negative and turn into another character.
    for ( int i = 0; xMeasure && i < iMaxCharacters && pxText[i] && pxText[i] != '\n'; ++i )
        fWidth += xMeasure->GetAdvance( static_cast<std::make_unsigned_t<Char>>( pxText[i] ) );
    return fWidth;
}

// Gives the place where the next line starts, which a caller can pass in again as the text. The
// width is optional, and is 0 when there is no text or no font.
const Mireo_UnicodeChar* BreakLine( const std::optional<Mireo_TextLayout>& xMeasure, const Mireo_UnicodeChar* wszText,
                                    float fMaxWidth, float* pfLineWidth )
{
    Mireo_TextLayout::Line xLine = {};
    if ( wszText && xMeasure )
        xLine = xMeasure->WrapLine( wszText, fMaxWidth );
    else if ( wszText )
        xLine.m_wszNext = wszText + std::char_traits<Mireo_UnicodeChar>::length( wszText ); // the caller's loop must end

    if ( pfLineWidth )
        *pfLineWidth = xLine.m_fWidth;
    return xLine.m_wszNext;
}
}

void Mireo_Font_System::Initialise()
{
    s_pxFontFilenameTree.emplace( MIREO_MAX_NO_OF_FONTS );
    // Runs once the new tree exists. Reset comes through here too, so the hook is called again
    // whenever the fonts have been thrown away.
    if ( s_xHooks.m_pfnResolveSpecialCharacters )
        s_xHooks.m_pfnResolveSpecialCharacters();
}

void Mireo_Font_System::Shutdown()
{
    // Destroys the fonts, so pointers from GetFont and all handles end here.
    s_ppxFontStorage = {};
    s_pxFontFilenameTree.reset();
    s_iCurrentFont = DEFAULT_FONT;
}

void Mireo_Font_System::Reset()
{
    Shutdown();
    Initialise();
}

bool Mireo_Font_System::AddFont( std::unique_ptr<Mireo_Font> pxFont )
{
    int iHandle = FindFont( pxFont->m_xName.c_str() );
    // A font that is already there stays, with its handle and its scale. Only its count rises, and
    // the newly delivered one is destroyed on return.
    if ( iHandle != MIREO_INVALID_HANDLE )
    {
        ++s_ppxFontStorage[iHandle]->m_uUseCount;
        return true;
    }

    // A taken last slot means that all are taken. The name is then not added to the tree, the
    // handle stays the invalid one from the search above, and the font is refused.
    if ( s_pxFontFilenameTree && !s_ppxFontStorage.back() ) // slots fill in order, and are never freed one by one
        s_pxFontFilenameTree->Find( pxFont->m_xName.c_str(), true, iHandle );
    if ( !MIREO_VERIFY( iHandle >= 0, "s_pxFontFilenameTree supplied an invalid handle for new font!" ) )
        return false;
    s_ppxFontStorage[iHandle] = std::move( pxFont );
    return true;
}

void Mireo_Font_System::SelectFont( int iHandle )
{
    const bool bLoaded = MIREO_VERIFY(
        GetFont( iHandle ), "ERROR - No font available for selection with that handle!\nTrying to revert to default font." );
    // The default is slot 0, whether or not it holds a font. If it is empty, the measuring
    // functions return 0.
    s_iCurrentFont = bLoaded ? iHandle : DEFAULT_FONT;
}

// A name that is too long is reported and leaves the current font as it is, while an unknown one
// goes through SelectFont and ends at the default.
void Mireo_Font_System::SelectFontByName( const char* szName )
{
    if ( !szName )
        SelectFont( DEFAULT_FONT );
    else if ( MIREO_VERIFY( std::strlen( szName ) <= MAX_FONT_NAME_LENGTH, "Error in font file: filename too long" ) )
        SelectFont( FindFont( szName ) );
}

// Reports a missing font; IsFontLoaded asks the same without a report.
int Mireo_Font_System::GetFontHandle( const char* szName )
{
    const int iHandle = FindFont( szName );
    MIREO_ASSERT( iHandle != MIREO_INVALID_HANDLE, "font '%s' not loaded", szName );
    return iHandle;
}

bool Mireo_Font_System::IsFontLoaded( const char* szName )
{
    return FindFont( szName ) != MIREO_INVALID_HANDLE;
}

const Mireo_Font* Mireo_Font_System::GetFont( int iHandle )
{
    // The range test lets callers pass on the result of a failed search and get null, as they do
    // for an empty slot.
    return iHandle >= 0 && iHandle < MIREO_MAX_NO_OF_FONTS ? s_ppxFontStorage[iHandle].get() : nullptr;
}

void Mireo_Font_System::SetFontScale( int iHandle, float fScale )
{
    // The scale is kept in the font itself, so it holds for all users of the handle until Reset.
    if ( GetFont( iHandle ) )
        s_ppxFontStorage[iHandle]->m_fScale = fScale;
}

float Mireo_Font_System::GetFontHeight()
{
    const Mireo_Font* pxFont = GetFont( s_iCurrentFont );
    // Includes the font's own scale but none of the caller's: 20 texels at a font scale of 0.5
    // give 10.
    return pxFont ? pxFont->m_fHeight * pxFont->m_fScale : 0.0f;
}

float Mireo_Font_System::GetCharacterWidth( Mireo_UnicodeChar wcCharacter, float fScale )
{
    const std::optional<Mireo_TextLayout> xMeasure = GetMeasure( fScale );
    return xMeasure ? xMeasure->GetCharacterWidth( wcCharacter ) : 0.0f;
}

float Mireo_Font_System::GetCharacterWidth( char cCharacter, float fScale )
{
    // Goes through unsigned char so that codes above 127 do not become negative.
    return GetCharacterWidth( Mireo_UnicodeChar{ static_cast<unsigned char>( cCharacter ) }, fScale );
}

float Mireo_Font_System::GetCharacterSpacing( float )
{
    // The same at every scale, as the parameter is not used. Rounded to a whole number: 1.4 gives
    // 1.
    return std::rint( s_fExtraCharacterSpacing );
}

float Mireo_Font_System::GetWidthOfString( const Mireo_UnicodeChar* wszStr, float fScale, int iMaxCharacters )
{
    // Only the first line counts: "ab\ncd" has the width of "ab".
    return MIREO_VERIFY( wszStr, "Null pointer passed to GetWidthOfString" ) ? MeasureFirstLine( wszStr, fScale, iMaxCharacters )
                                                                             : 0.0f;
}

float Mireo_Font_System::GetWidthOfString( const char* szStr, float fScale, int iMaxCharacters )
{
    return MIREO_VERIFY( szStr, "Null pointer passed to GetWidthOfString" ) ? MeasureFirstLine( szStr, fScale, iMaxCharacters )
                                                                            : 0.0f;
}

const Mireo_UnicodeChar* Mireo_Font_System::FindLineBreak( const Mireo_UnicodeChar* wszText, float fMaxWidth, float fScale,
                                                           float* pfLineWidth )
{
    // Leaves out the font's own scale, unlike FindLineBreakWithFontScale. In a font scaled by 0.5,
    // a scale of 2 measures at 2 here and at 1 there, so the two can break the same text at
    // different places.
    return BreakLine( GetMeasure( fScale, false ), wszText, fMaxWidth, pfLineWidth );
}

const Mireo_UnicodeChar* Mireo_Font_System::FindLineBreakWithFontScale( const Mireo_UnicodeChar* wszText, float fMaxWidth,
                                                                        float fScale, float* pfLineWidth )
{
    return BreakLine( GetMeasure( fScale ), wszText, fMaxWidth, pfLineWidth );
}
