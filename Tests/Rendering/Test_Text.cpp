/*
 * Tests fonts from loading to pixels: reading the three versions of the font chunk, finding fonts
 * by name, measuring and wrapping text, and placing it on the screen. Most tests use a made-up
 * font of solid blocks with round widths, so that expected positions can be added up by hand. The
 * first fixture checks widths, line breaks and the end position that printing leaves in static
 * members. The second draws into a small window and looks for the box of pixels that aren't black.
 * Fonts, scales, spacing and language are global state, so the order of calls within a test
 * matters.
 */
#include "Camera/Mireo_Camera.h"
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Core/Mireo_LocalisedText.h"
#include "Rendering/Mireo_Font.h"
#include "Rendering/Mireo_Font_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Rendering/Mireo_ToolsText.h"
#include "Support/Test_Drawing.h"
#include "Support/Test_Render.h"

#include <climits>

namespace
{
using Fonts = Mireo_Font_System;
using testing::ElementsAre;

// Solid blocks 20 high: a space is 5 wide, a hyphen 4, a small letter 10, all else 12. A space is not drawn.
std::unique_ptr<Mireo_Font> MakeBlockFont( const std::string& xName = "\\fonts\\blocks" )
{
    // The page covers the codes from the space to 0xFF, and the loop adds a glyph for each in that
    // order.
    Mireo_FontPage xPage = { "", MIREO_TEXTURE_NONE, {}, u' ', u'\xFF', 256, 256 };
    for ( Mireo_UnicodeChar wc = xPage.m_wcFirst; wc <= xPage.m_wcLast; ++wc )
        xPage.m_axGlyphs.push_back( { 0, 0,
                                      wc == u' '                 ? 5.0f
                                      : wc == u'-'               ? 4.0f
                                      : wc >= u'a' && wc <= u'z' ? 10.0f
                                                                 : 12.0f,
                                      wc } );
    return std::make_unique<Mireo_Font>( Mireo_Font{ 0, 20, { xPage }, xName, 1, true } );
}

// Left, top, right and bottom of what is not black; the last two lie just outside.
std::array<int, 4> FindInk( const Test_Picture& xPicture )
{
    // A picture that is all black leaves these values as they are, and the tests for text that is
    // only laid out expect just that.
    std::array<int, 4> aiBox = { INT_MAX, INT_MAX, 0, 0 };
    for ( int iY = 0; iY < xPicture.m_iHeight; ++iY )
        for ( int iX = 0; iX < xPicture.m_iWidth; ++iX )
            if ( xPicture.At( iX, iY ) != BLACK )
                aiBox = { std::min( aiBox[0], iX ), std::min( aiBox[1], iY ), std::max( aiBox[2], iX + 1 ), iY + 1 };
    return aiBox;
}

class Text : public testing::Test
{
protected:
    // Each line and its width: "one :30|two:30".
    static std::string Wrap( const Mireo_UnicodeChar* wszText, float fMaxWidth )
    {
        std::string xLines;
        // Ends only because each call returns a place beyond the one it was given, even when not
        // one character fits.
        while ( *wszText )
        {
            // A width that is never set would show up as -1 in the result.
            float fWidth = -1;
            const Mireo_UnicodeChar* wszNext = Fonts::FindLineBreak( wszText, fMaxWidth, 1, &fWidth );
            xLines +=
                std::string( wszText, wszNext ) + ":" + std::to_string( static_cast<int>( fWidth ) ) + ( *wszNext ? "|" : "" );
            wszText = wszNext;
        }
        return xLines;
    }

    // Two pages: A to C, and three codes far apart. A glyph is as wide as the low byte of its code.
    static std::vector<uint8_t> WritePagedFont( int iVersion )
    {
        // Version 2 writes only the first page and version 3 both, hence the iVersion - 1 below.
        const std::vector<uint16_t> aausPages[] = { { 'A', 'B', 'C' }, { 0x104, 0x120, 0x2030 } };
        Mireo_ChunkWriter xFile;
        xFile.Begin( "FONT", iVersion ).FixedString( "Paged.v.fnt", 100 ).U32( 17 ).U32( iVersion - 1 );
        for ( const auto& ausCodes : std::span( aausPages, iVersion - 1 ) )
        {
            xFile.FixedString( "\\fonts\\page.dds", 100 )
                .I32( 77 )
                .U32( 0xDEAD )
                .U16( ausCodes.front() )
                .U16( ausCodes.back() )
                .U32( 64 )
                .U32( 32 );
            // Version 2 stores glyphs for consecutive codes and needs no count. Version 3 may
            // leave gaps between first and last, so it stores a count, and with each glyph its
            // code.
            if ( iVersion == 3 )
                xFile.U32( 3 );
            for ( const uint16_t usCode : ausCodes )
            {
                xFile.Float( 0 ).Float( 0 ).Float( usCode & 0xFF );
                // The upper half is filled to show that only the lower 16 bits count as the code.
                if ( iVersion == 3 )
                    xFile.U32( 0xCDCD0000 | usCode );
            }
        }
        xFile.End();
        return xFile.Finish();
    }

    static std::vector<uint8_t> WriteSinglePageFont()
    {
        Mireo_ChunkWriter xFile;
        xFile.Begin( "FONT", 1 ).U32( 12 ).U16( 1 ).U16( 0 ).Float( 127.6f ).Float( 64 ).FixedString( "Old.bmp", 256 );
        // Glyphs start at code 1 here, so there are 255 of them.
        for ( int iCode = 1; iCode <= 255; ++iCode )
            xFile.Float( 0 ).Float( 0 ).Float( iCode == 'A' ? 10 : 5 );
        xFile.End();
        return xFile.Finish();
    }

    Test_DrawingSystems m_xSystems;
};

TEST_F( Text, WithoutAFontNothingHappens )
{
    EXPECT_FALSE( Fonts::Print( 0, 0, 1, WHITE, 0, "text" ) );
    EXPECT_EQ( Fonts::GetWidthOfString( u"text", 1 ), 0 );
    // Without a font the whole text counts as one line of no width, however small the limit.
    EXPECT_EQ( Wrap( u"some text", 10 ), "some text:0" );
}

TEST_F( Text, FontsAreFoundByNameAndTheFirstStandsInForAMissingOne )
{
    // Takes up every handle, so that the new name further down finds none free.
    for ( int i = 0; i < MIREO_MAX_NO_OF_FONTS; ++i )
        ASSERT_TRUE( Fonts::AddFont( MakeBlockFont( "\\fonts\\f" + std::to_string( i ) ) ) );
    // Names are compared without regard to case, so this is f3 again: it succeeds without needing
    // a handle and only raises the use count.
    EXPECT_TRUE( Fonts::AddFont( MakeBlockFont( "\\fonts\\F3" ) ) );
    EXPECT_EQ( Fonts::GetFont( 3 )->m_uUseCount, 1u );
    EXPECT_FALSE( Fonts::AddFont( MakeBlockFont( "\\fonts\\late" ) ) );
    EXPECT_REPORT( "invalid handle for new font" );
    EXPECT_FALSE( Fonts::IsFontLoaded( "\\fonts\\late" ) );

    // Neither case nor the extension matters. The overlong name after it is reported and leaves
    // font 5 selected.
    Fonts::SelectFontByName( "\\FONTS\\f5.fnt" );
    Fonts::SelectFontByName( std::string( 251, 'x' ).c_str() );
    EXPECT_REPORT( "filename too long" );
    EXPECT_EQ( Fonts::GetCurrentFont(), 5 );

    Fonts::SelectFont( Fonts::GetFontHandle( "\\fonts\\late" ) );
    // The first report comes from looking up the name and the second from selecting the handle
    // that this gave. Font 0 is then used.
    EXPECT_THAT( Test_TakeReports(),
                 ElementsAre( testing::HasSubstr( "late' not loaded" ), testing::HasSubstr( "No font available" ) ) );
    EXPECT_EQ( Fonts::GetCurrentFont(), 0 );
}

TEST_F( Text, EveryKindOfFontChunkIsRead )
{
    m_xSystems.LoadChunks( WriteSinglePageFont() );
    EXPECT_EQ( Fonts::GetFontHandle( "\\fonts\\old" ), 0 );
    // The file gives the space a width of 5, but it comes back as 9, so for this version the
    // stored width isn't used as it stands.
    EXPECT_EQ( Fonts::GetCharacterWidth( ' ', 1 ), 9 );
    // The file holds 127.6, which is rounded and not cut off.
    EXPECT_EQ( Fonts::GetFont( 0 )->m_axPages[0].m_uTextureWidth, 128u );
    EXPECT_EQ( Fonts::GetCharacterWidth( u'\x100', 1 ), 0 ); // the page's last character, which has no glyph
    EXPECT_REPORT( "Undefined character (256) (0x100)" );

    for ( const int iVersion : { 2, 3 } )
    {
        // Empties the list, so that the next font gets handle 0 again.
        Fonts::Reset();
        m_xSystems.LoadChunks( WritePagedFont( iVersion ) );
        EXPECT_TRUE( Fonts::IsFontLoaded( "\\fonts\\paged" ) );
        EXPECT_EQ( Fonts::GetFont( 0 )->m_axPages[0].m_iTextureID, Mireo_TextureManagement::FindTexture( "\\fonts\\page.dds" ) );
        EXPECT_EQ( Fonts::GetFontHeight(), 17 );
        // The widths are the codes themselves, 65 and 67.
        EXPECT_EQ( Fonts::GetWidthOfString( u"AC", 1 ), 'A' + 'C' );
    }
    // The version 3 font is still loaded. The widths are 4, 32 and 48, and the carriage return
    // adds nothing and isn't reported as undefined.
    EXPECT_EQ( Fonts::GetWidthOfString( u"\u0104\u0120\u2030\r", 1 ), 0x04 + 0x20 + 0x30 );
    EXPECT_NO_REPORTS();
    // Lies between the second page's first and last codes but has no glyph, so being in range
    // isn't enough.
    EXPECT_EQ( Fonts::GetCharacterWidth( u'\u0121', 1 ), 0 );
    EXPECT_REPORT( "Undefined character" );
}

TEST_F( Text, DamagedFontsDoNoHarm )
{
    for ( const std::vector<uint8_t>& aucSound : { WriteSinglePageFont(), WritePagedFont( 2 ), WritePagedFont( 3 ) } )
    {
        // There is nothing to compare: the test passes if loading and printing get through each
        // damaged file.
        Test_Fuzz( aucSound, 200, [&]( std::span<const uint8_t> aucFile ) {
            m_xSystems.LoadChunks( aucFile );
            // Wrapping and bottom alignment make it measure the text as well as draw it, with
            // codes inside, between and beyond the pages.
            Fonts::PrintWide( 0, 0, 1, WHITE, MIREO_TEXTFORMAT_WORDWRAP | MIREO_TEXTFORMAT_BOTTOM,
                              u"AB C\u0100\u0120\u2030\uFFFF" );
            // Fonts and textures both go, so that each damaged file starts from nothing.
            Fonts::Reset();
            Mireo_TextureManagement::RemoveAllTextures();
        } );
    }
}

TEST_F( Text, WidthsFollowScalesAndSpacing )
{
    Fonts::AddFont( MakeBlockFont() );
    Fonts::SetFontScale( 0, 2 );
    Fonts::s_fExtraCharacterSpacing = 2.6f;
    // Each glyph is scaled by 0.25 * 2, to 5 and 6. The spacing is rounded from 2.6 to 3, isn't
    // scaled, and follows the last glyph too. Measuring stops at the line's end, so the b doesn't
    // count.
    EXPECT_EQ( Fonts::GetWidthOfString( "a\xE9\nb", 0.25f ), 5 + 3 + 6 + 3 );
    // The last argument limits the number of characters: two of them, each 10 * 2 + 3.
    EXPECT_EQ( Fonts::GetWidthOfString( u"abc", 1, 2 ), 2 * 23 );

    float fWidth = 0;
    Fonts::FindLineBreakWithFontScale( u"a", 100, 1, &fWidth );
    EXPECT_EQ( fWidth, 23 );
    // The plain FindLineBreak leaves out the font's own scale: 10 + 3, where the call above gave
    // 10 * 2 + 3.
    EXPECT_EQ( Wrap( u"a", 100 ), "a:13" );
}

TEST_F( Text, LinesBreakAtSpacesAndHyphensOrElseInsideAWord )
{
    Fonts::AddFont( MakeBlockFont() );
    // The space at the break stays with the first line but isn't part of its width.
    EXPECT_EQ( Wrap( u"one two", 45 ), "one :30|two:30" );
    // A line that fits exactly is not broken.
    EXPECT_EQ( Wrap( u"one two", 65 ), "one two:65" );
    // A newline belongs to the line it ends and has no width, so an empty line is 0 wide.
    EXPECT_EQ( Wrap( u"a\n\nb", 100 ), "a\n:10|\n:0|b:10" );
    EXPECT_EQ( Wrap( u"ab-cde", 45 ), "ab-:24|cde:30" );
    // A break inside a word reserves 4 for a hyphen. Three letters need 34, while four would need
    // 44, one more than there is.
    EXPECT_EQ( Wrap( u"abcdef", 43 ), "abc:34|def:30" );
    // A 1 is not parted from the word before it. With it the line would be 52 wide, so the break
    // moves back to before bc. The 3 in the next line gets no such treatment.
    EXPECT_EQ( Wrap( u"a bc 1 d", 50 ), "a :10|bc 1 :37|d:10" );
    EXPECT_EQ( Wrap( u"a bc 3 d", 50 ), "a bc :35|3 d:27" );
    // CARD is held to the word before it in the same way: together with "a b " it would need 78,
    // so b moves down with it.
    EXPECT_EQ( Wrap( u"a b CARD c", 70 ), "a :10|b CARD :63|c:10" );
    // Even when nothing fits, a line takes one character, or wrapping would never end. Its width
    // is given as 0.
    EXPECT_EQ( Wrap( u"ab", 3 ), "a:0|b:0" );

    Mireo_LocalisedText::Initialise( "text\\english.mro", 6 );
    // In this language a line is filled to the last character that fits, whatever spaces and
    // hyphens came before. The characters take 39, and the room for a hyphen is still counted in
    // the 43.
    EXPECT_EQ( Wrap( u"a b-cde", 45 ), "a b-c:43|de:20" );
    Mireo_LocalisedText::Shutdown();
}

TEST_F( Text, PrintingFormatsOnlyWhenAskedAndCutsLongTexts )
{
    Fonts::AddFont( MakeBlockFont() );
    const Mireo_ScreenRectangle xWide = { 0, 0, 10000, 100 };
    // Without the format flag the text is taken literally: a percent sign of 12 and an s of 10.
    Fonts::PrintUnscaled( 0, 0, WHITE, 0, "%s", "abc" );
    EXPECT_EQ( Fonts::s_fTextEndX, 22 );
    Fonts::PrintWideUnscaled( 0, 0, WHITE, MIREO_TEXTFORMAT_FORMATSTRING, u"%s", u"abc" );
    EXPECT_EQ( Fonts::s_fTextEndX, 30 );
    Fonts::PrintInRectangle( &xWide, 0, 0, 1, 1, WHITE, MIREO_TEXTFORMAT_FORMATSTRING, "%s", "%s" ); // what came in is no format
    EXPECT_EQ( Fonts::s_fTextEndX, 22 );

    const std::string xLong( 300, 'a' );
    Fonts::PrintInRectangle( &xWide, 0, 0, 1, 1, WHITE, 0, xLong.c_str() );
    // Printing keeps 254 characters of the 300, and the direct call below keeps 255. The rectangle
    // is wide enough not to cut either.
    EXPECT_EQ( Fonts::s_fTextEndX, 2540 );
    Fonts::DrawTextInRectangle( xLong.c_str(), &xWide, 0, 0, 1, 1, WHITE, 0 );
    EXPECT_EQ( Fonts::s_fTextEndX, 2550 );
}

TEST_F( Text, BadRectanglesAndPrefixesAreReported )
{
    Fonts::AddFont( MakeBlockFont() );
    const Mireo_ScreenRectangle xEmpty = { 5, 5, 5, 50 }, xInsideOut = { 50, 5, 5, 50 };
    // An empty rectangle is a normal case that draws nothing and isn't reported. One whose left
    // side is beyond its right is.
    EXPECT_FALSE( Fonts::DrawTextInRectangle( u"a", &xEmpty, 0, 0, 1, 1, WHITE, 0 ) );
    EXPECT_NO_REPORTS();
    EXPECT_EQ( Fonts::GetTextHeightInRectangle( u"a", &xInsideOut, 1, 1, 0 ), 0 );
    EXPECT_REPORT( "Invalid Rectangle" );
    // The escape takes four digits, so this is U+E000 followed by a 2. The closing U+E000 of the
    // size prefix is missing, which is reported, but the size still counts: 2 * 20.
    EXPECT_EQ( Fonts::GetTextHeightInRectangle( u"\uE0002", nullptr, 1, 1, 0 ), 40 );
    EXPECT_REPORT( "Expected MIREO_FONT_SIZE_SPECIAL_CHAR" );
}

class DrawnText : public Test_Render
{
protected:
    DrawnText() : Test_Render( 200, 160 ) {}
    // The viewport is global, and one of the tests changes it.
    ~DrawnText() override { Mireo_Camera::SetViewport( {} ); }

    Test_DrawingSystems m_xSystems;
};

TEST_F( DrawnText, TheFlagsPlaceIt )
{
    constexpr int FRACTIONS = MIREO_TEXTFORMAT_RELATIVEPOSITION, VIEW = MIREO_TEXTFORMAT_VIEWPORT,
                  BOX = MIREO_TEXTFORMAT_RECTANGLE, MIDDLE = MIREO_TEXTFORMAT_CENTRE | MIREO_TEXTFORMAT_VERTICALCENTRE,
                  END = MIREO_TEXTFORMAT_RIGHT | MIREO_TEXTFORMAT_BOTTOM, WRAP = MIREO_TEXTFORMAT_WORDWRAP,
                  UPPER = MIREO_TEXTFORMAT_UPPERCASE;
    const Mireo_ScreenRectangle xBox = { 20, 30, 100, 130 }, xNarrow = { 20, 30, 63, 130 }, xHalf = { 0.5f, 0.5f, 1, 1 };
    // Lines are 30 apart at the spacing of 1.5. The first case inks 60 to 80 and 90 to 110, is 50
    // high, and ends at 60 + 2 * 30 = 120. Text aligned to the bottom ends at its top instead. The
    // long text is cut at the box, and its layout stops with the letter that crosses the right
    // edge, at 15 + 9 * 10 = 105. Positions given as fractions also return fractions: 110 of 160
    // rows is 0.6875.
    const struct
    {
        const Mireo_UnicodeChar* m_wszText;
        const Mireo_ScreenRectangle* m_pxRectangle;
        float m_fX, m_fY;
        int m_iFlags;
        std::array<int, 4> m_aiInk;
        float m_fEndX, m_fEndY, m_fHeight;
    } axCases[] = {
        // clang-format off
        { u"abc\nd",                nullptr,   50,   60,   0,                {  50,  60,  80, 110 },  60,    120,     50      },
        { u"abc\nd",                nullptr,   50,   60,   MIDDLE,           {  35,  35,  65,  85 },  55,    95,      50      },
        { u"abc\nd",                nullptr,   50,   60,   END,              {  20,  10,  50,  60 },  50,    10,      50      },
        { u"ab",                    nullptr,   50,   60,   END | UPPER,      {  26,  40,  50,  60 },  50,    40,      20      },
        { u"\uE0001.5\uE000ab",     nullptr,   0,    0,    0,                {   0,   0,  30,  30 },  30,    45,      30      },
        { u"ab",                    &xBox,     5,    6,    BOX,              {  25,  36,  45,  56 },  45,    66,      20      },
        { u"ab",                    &xBox,     0,    0,    BOX | MIDDLE,     {  50,  70,  70,  90 },  70,    100,     20      },
        { u"ab",                    &xBox,     0,    0,    BOX | END,        {  80, 110, 100, 130 },  100,   110,     20      },
        { u"abcdefghijkl",          &xBox,     15,   20,   0,                {  20,  30, 100,  40 },  105,   50,      20      },
        { u"abcde",                 &xNarrow,  9,    0,    BOX | WRAP,       {  20,  30,  54,  80 },  40,    90,      50      },
        { u"ab",                    nullptr,   0.5f, 0.5f, FRACTIONS,        { 100,  80, 120, 100 },  0.6f,  0.6875f, 0.125f  },
        { u"ab",                    &xHalf,    0.1f, 0,    FRACTIONS | BOX,  { 120,  80, 140, 100 },  0.7f,  0.6875f, 0.125f  },
        { u"ab",                    nullptr,   0.5f, 0.5f, VIEW,             { 100, 120, 120, 140 },  0.6f,  0.875f,  0.25f   },
        { u"ab",                    &xHalf,    10,   0,    VIEW | BOX,       { 110, 120, 130, 140 },  0.65f, 0.875f,  0.25f   },
        // clang-format on
    };
    Fonts::AddFont( MakeBlockFont() );
    // The lower half of the window. The viewport cases are measured in it: halfway down is row 80
    // + 40 = 120, and the end at row 150 is 70/80 = 0.875.
    Mireo_Camera::SetViewport( 1, 0.5f, 0, 0.5f );

    constexpr float fSPACING = 1.5f;
    for ( const auto& x : axCases )
    {
        // Layout alone must return false and draw nothing, yet leave the same end position and
        // height as drawing does.
        for ( const bool bDraw : { true, false } )
        {
            SCOPED_TRACE( testing::Message() << "case " << &x - axCases << ( bDraw ? ", drawn" : ", laid out" ) );
            const int iFlags = x.m_iFlags | ( bDraw ? 0 : MIREO_TEXTFORMAT_LAYOUTONLY );
            const std::array<int, 4> aiInk = FindInk( DrawFrame( [&] {
                EXPECT_EQ( Fonts::DrawTextInRectangle( x.m_wszText, x.m_pxRectangle, x.m_fX, x.m_fY, fSPACING, 1, WHITE, iFlags ),
                           bDraw );
            } ) );
            EXPECT_EQ( aiInk, ( bDraw ? x.m_aiInk : std::array{ INT_MAX, INT_MAX, 0, 0 } ) );
            EXPECT_FLOAT_EQ( Fonts::s_fTextEndX, x.m_fEndX );
            EXPECT_FLOAT_EQ( Fonts::s_fTextEndY, x.m_fEndY );
            EXPECT_FLOAT_EQ( Fonts::GetTextHeightInRectangle( x.m_wszText, x.m_pxRectangle, fSPACING, 1, iFlags ), x.m_fHeight );
        }
    }
}

TEST_F( DrawnText, ARightAlignedLineEndsOnItsEdgeAtAnyScale )
{
    Fonts::AddFont( MakeBlockFont() );
    // At 0.36 a letter is 3.6 wide. If letters were rounded to 4 one by one while the line was
    // measured as 72, twenty of them would end 8 pixels past the edge.
    for ( const float fScale : { 0.36f, 0.45f, 0.74f } )
    {
        const Test_Picture xPicture =
            DrawFrame( [=] { Fonts::Print( 180, 0, fScale, WHITE, MIREO_TEXTFORMAT_RIGHT, "aaaaaaaaaaaaaaaaaaaa" ); } );
        EXPECT_NEAR( FindInk( xPicture )[2], 180, 1 ) << fScale;
    }
}

TEST_F( DrawnText, JapaneseIsLiftedAndGetsNoHyphens )
{
    Fonts::AddFont( MakeBlockFont() );
    Mireo_LocalisedText::Initialise( "text\\english.mro", 6 );
    const Mireo_ScreenRectangle xNarrow = { 20, 10, 63, 130 };
    const Test_Picture xPicture =
        DrawFrame( [&] { Fonts::PrintWideInRectangle( &xNarrow, 0, 20, 1, 1, WHITE, MIREO_TEXTFORMAT_WORDWRAP, u"abcde" ); } );
    Mireo_LocalisedText::Shutdown();
    // The box's top and the offset give 30, and the text is lifted by 3. Its first line ends at 20
    // + 30 = 50, where a hyphen would have taken it to 54.
    EXPECT_THAT( FindInk( xPicture ), ElementsAre( 20, 27, 50, 67 ) );
}

TEST_F( DrawnText, ToolsTextUsesTheToolsFontWhenAsked )
{
    Fonts::AddFont( MakeBlockFont() );
    // This font must be there before LoadToolsFont, and it gets handle 1. Its scale of 2 tells it
    // from the first font in the picture.
    Fonts::AddFont( MakeBlockFont( "\\fonts\\Arial_9" ) );
    Fonts::SetFontScale( 1, 2 );
    Mireo_ToolsText::LoadToolsFont();
    const Test_Picture xPicture =
        DrawFrame( [] { Mireo_ToolsText::Print( 10, 1, WHITE, MIREO_TOOLSTEXT_CENTRE | MIREO_TOOLSTEXT_USE_FONT, "ab" ); } );
    // Column 10 is x = 100 and row 1 is y = 14. Two letters of 20 centred there reach from 80 to
    // 120, and they are 40 high.
    EXPECT_THAT( FindInk( xPicture ), ElementsAre( 80, 14, 120, 54 ) );
}

TEST_F( DrawnText, AtItsOwnSizeAGlyphShowsItsTexelsExactlyEvenWhenCut )
{
    std::vector<uint32_t> auChequers( 8 * 8 );
    // Every lit texel has its own grey, so a shift by any number of texels would show. The
    // brightest is 190 + 63 = 253, which still fits in a byte.
    for ( int i = 0; i < 8 * 8; ++i )
        auChequers[i] = ( i + i / 8 ) % 2 ? BLACK : BLACK | 0x010101 * ( 190 + i );
    // The glyph starts at texel (2, 1) and is 5 wide. The font's height of 6 gives its rows.
    const Mireo_FontPage xPage = { "", Test_AddTexture( 8, auChequers ), { { 0.25f, 0.125f, 5, u'a' } }, u'a', u'a', 8, 8 };
    Fonts::AddFont( std::make_unique<Mireo_Font>( Mireo_Font{ 0, 6, { xPage }, "\\fonts\\chequers" } ) );

    const Mireo_ScreenRectangle xClip = { 11, 22, 14, 100 };
    // The position is rounded to (10, 20), so that texels fall on whole pixels. The clip then
    // takes off one column on the left, one on the right and two rows at the top.
    const Test_Picture xPicture = DrawFrame( [&] { Fonts::DrawTextInRectangle( u"a", &xClip, 10.3f, 19.8f, 1, 1, WHITE, 0 ); } );
    for ( int iY = 19; iY < 28; ++iY )
    {
        for ( int iX = 9; iX < 16; ++iX )
        {
            const bool bShown = iX >= 11 && iX < 14 && iY >= 22 && iY < 26;
            // Pixel (10, 20) would show texel (2, 1), hence the offsets of 8 and 19. Clipping must
            // not shift the rest.
            EXPECT_THAT( xPicture.At( iX, iY ), Test_IsColour( bShown ? auChequers[( iY - 19 ) * 8 + iX - 8] : BLACK ) )
                << iX << "," << iY;
        }
    }
}

TEST_F( DrawnText, AnIconTakesItsOwnWidthInTheLine )
{
    Test_LoadSampleFont();
    const float fLetter = Fonts::GetCharacterWidth( u'i', 1 ), fIcon = Fonts::GetCharacterWidth( TEST_FIRST_ICON, 1 );
    const Mireo_UnicodeChar wszText[] = { u'i', TEST_FIRST_ICON, u'i', 0 };

    // The letters are black, and the icon keeps its colours.
    const std::array<int, 4> aiInk = FindInk( DrawFrame( [&] { Fonts::PrintWide( 50, 40, 1, BLACK, 0, wszText ); } ) );
    EXPECT_EQ( Fonts::s_fTextEndX, 50 + 2 * fLetter + fIcon );
    // Only the icon leaves ink on the black picture, so the middle of the ink is the middle of the
    // icon, one letter's width into the line.
    EXPECT_NEAR( ( aiInk[0] + aiInk[2] ) / 2.0, 50 + fLetter + fIcon / 2, 2 );
    // The ink must also be a good part of the icon's width, not just a few stray pixels.
    EXPECT_GT( aiInk[2] - aiInk[0], fIcon / 2 );
}

TEST( TextPage, IsDrawnInFewCallsAndWithoutAllocating )
{
    for ( const auto& [iWidth, iHeight] : { std::pair{ 640, 480 }, { 1024, 768 }, { 1920, 1080 } } )
    {
        SCOPED_TRACE( iWidth );
        // Declared before the drawing systems, so that it is also destroyed after them.
        const Test_RenderWindow xWindow( iWidth, iHeight );
        const Test_DrawingSystems xSystems;
        Test_LoadSampleFont();
        const auto DrawPage = [] {
            Mireo_PlatformRender::BeginFrame();
            Test_DrawMenuPictures();
            Test_DrawMenuText();
            Mireo_PlatformRender::EndFrame();
        };
        DrawPage(); // the first frame builds the device's programs

        const uint64_t uAllocations = Test_CountAllocations();
        DrawPage();
        // The second frame has to do without the heap. The picture is kept only after this
        // comparison, so its own allocations don't count.
        EXPECT_EQ( Test_CountAllocations(), uAllocations );
        EXPECT_LE( Mireo_PlatformRender::GetNumberOfDrawCalls(), 6u );
        Test_KeepPicture( Test_Picture::FromScreen(), "text-" + std::to_string( iWidth ) );
    }
}
}
