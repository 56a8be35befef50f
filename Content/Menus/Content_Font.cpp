#include "Menus/Content_Font.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Content_Output.h"
#include "Core/Mireo_Types.h"
#include "Toolkit/Content_Image.h"
#include "Toolkit/Content_Typeface.h"

namespace
{
struct Content_Font_Page
{
    char16_t m_cFirst, m_cLast;
};

// All lie on one texture. Players can type those of the first two and the last.
constexpr Content_Font_Page s_axFontPages[] = { { u' ', u'~' }, { u'\u00A0', u'ÿ' }, { u'–', u'…' }, { u'€', u'€' } };

constexpr const char* FONT_TEXTURE = "\\fonts\\vantar2_36_Bold.dds";
constexpr int FONT_TEXTURE_WIDTH = 1024, FONT_TEXTURE_HEIGHT = 256;
constexpr size_t FONT_NAME_BYTES = 100;

// Lists space their rows at 0.8 of the height, and buttons centre it: so the capitals stand in the middle, with room around.
constexpr int FONT_HEIGHT = 48, FONT_BASE_LINE = 36;
constexpr Content_Lettering FONT_LETTERING{ .m_fSize = 35, .m_fStretch = 0.8f };
constexpr int FONT_GAP = 4; // texels between letters, so that none shows in its neighbour at half the size

// Paints letters into the texture, in rows.
class Content_Font_Sheet
{
public:
    void Add( char16_t cLetter, Mireo_ChunkWriter& xFile )
    {
        const std::u16string_view wszLetter( &cLetter, 1 );
        const int iWidth = int( m_xTypeface.GetWidth( wszLetter, FONT_LETTERING ) + 1.25f );
        if ( m_iX + iWidth + FONT_GAP > FONT_TEXTURE_WIDTH )
        {
            m_iX = FONT_GAP;
            m_iY += FONT_HEIGHT + FONT_GAP / 2;
        }
        Content_Image xCell( iWidth, FONT_HEIGHT, Content_Grey( 1, 0 ) );
        xCell.Fill( m_xTypeface.WriteCentred( wszLetter, FONT_LETTERING ).Move( { float( iWidth ) / 2, FONT_BASE_LINE } ),
                    Content_Grey( 1 ) );
        m_xImage.Paste( xCell, m_iX, m_iY );

        xFile.Float( float( m_iX ) / FONT_TEXTURE_WIDTH ).Float( float( m_iY ) / FONT_TEXTURE_HEIGHT );
        xFile.Float( float( iWidth ) ).U32( cLetter );
        m_iX += iWidth + FONT_GAP;
    }

    bool HasOverflowed() const { return m_iY + FONT_HEIGHT > FONT_TEXTURE_HEIGHT; }
    const Content_Image& GetImage() const { return m_xImage; }

private:
    Content_Typeface m_xTypeface{ CONTENT_FACE_SANS_BOLD };
    Content_Image m_xImage{ FONT_TEXTURE_WIDTH, FONT_TEXTURE_HEIGHT, Content_Grey( 1, 0 ) };
    int m_iX = FONT_GAP, m_iY = FONT_GAP;
};
}

void Content_WriteFont( Content_Output& xOutput )
{
    Content_Font_Sheet xSheet;
    Mireo_ChunkWriter xFile;
    xFile.Begin( "FONT", 3 ).FixedString( "vantar2_36_Bold.fnt", FONT_NAME_BYTES );
    xFile.U32( FONT_HEIGHT ).U32( std::size( s_axFontPages ) );
    for ( const auto [cFirst, cLast] : s_axFontPages )
    {
        xFile.FixedString( FONT_TEXTURE, FONT_NAME_BYTES ).I32( MIREO_TEXTURE_NONE ).U32( 0 ).U16( cFirst ).U16( cLast );
        xFile.U32( FONT_TEXTURE_WIDTH ).U32( FONT_TEXTURE_HEIGHT ).U32( cLast - cFirst + 1 );
        for ( char16_t cLetter = cFirst; cLetter <= cLast; ++cLetter )
        {
            xSheet.Add( cLetter, xFile );
        }
    }
    if ( xSheet.HasOverflowed() )
    {
        xOutput.Fail( "the letters don't fit their texture" );
    }
    xOutput.Write( "fonts/vantar2_36_Bold.mro", xFile.End().Finish() );
    xOutput.WriteTexture( FONT_TEXTURE, xSheet.GetImage(), CONTENT_TEXTURE_ARGB );
}

bool Content_IsInFont( char16_t cLetter )
{
    return std::ranges::any_of(
        s_axFontPages, [=]( Content_Font_Page xPage ) { return xPage.m_cFirst <= cLetter && cLetter <= xPage.m_cLast; } );
}
