/*
 * Reads letters from a font file through FreeType and turns their contours into shapes. Measuring
 * and writing share one layout loop, which moves a pen along the base line in texels and traces
 * letters only when a shape is wanted, so widths and letters can't disagree. The face holds one
 * loaded glyph at a time, and even the const methods replace it; that is why two threads must not
 * share an object.
 */
#include "Toolkit/Content_Typeface.h"

#include "Core/Mireo_Assert.h"
#include "Toolkit/Content_Colour.h"

#include <ft2build.h>

#include <freetype/freetype.h>
#include <freetype/ftoutln.h>

#include <string>

// By Content_Face.
static constexpr const char* s_aszTypefaceFiles[] = { "DejaVuSans.ttf", "DejaVuSans-Bold.ttf", "DejaVuSerif.ttf",
                                                      "DejaVuSerif-Bold.ttf" };

struct Content_Typeface::Library
{
    FT_Library m_pxFreeType = nullptr;
    FT_Face m_pxFace = nullptr;
};

namespace
{
// Turns the lines and curves of a TrueType letter into outlines, in the font's units but with y down.
class Content_Typeface_Pen
{
public:
    static Content_Shape Trace( FT_Outline& xOutline )
    {
        // TrueType has only quadratic curves, hence no function for cubic ones. Its contours run
        // clockwise round the ink and anticlockwise round the holes, so they can go to Outline as
        // they are.
        const FT_Outline_Funcs xSteps{ MoveTo, LineTo, CurveTo, nullptr, 0, 0 };
        Content_Typeface_Pen xPen;
        FT_Outline_Decompose( &xOutline, &xSteps, &xPen );
        // The last contour has no MoveTo after it and is added here.
        return xPen.m_xShape.Outline( xPen.m_axCorners );
    }

private:
    static constexpr int LINES_PER_CURVE = 6;

    static Mireo_Vector_2 ToPoint( const FT_Vector* px ) { return { float( px->x ), -float( px->y ) }; }

    // A new contour begins, so the one before is complete; at the first call there is none and
    // nothing is added. Returning 0 tells FreeType to go on.
    static int MoveTo( const FT_Vector* pxTo, void* pPen )
    {
        auto& xPen = *static_cast<Content_Typeface_Pen*>( pPen );
        xPen.m_xShape.Outline( xPen.m_axCorners );
        xPen.m_axCorners.clear();
        return LineTo( pxTo, pPen );
    }

    static int LineTo( const FT_Vector* pxTo, void* pPen )
    {
        static_cast<Content_Typeface_Pen*>( pPen )->m_axCorners.push_back( ToPoint( pxTo ) );
        return 0;
    }

    static int CurveTo( const FT_Vector* pxControl, const FT_Vector* pxTo, void* pPen )
    {
        auto& axCorners = static_cast<Content_Typeface_Pen*>( pPen )->m_axCorners;
        // MoveTo comes first in a contour, so there is a last corner, and it is where the curve
        // begins. The loop therefore starts at 1.
        const Mireo_Vector_2 xFrom = axCorners.back(), xControl = ToPoint( pxControl ), xTo = ToPoint( pxTo );
        for ( int i = 1; i <= LINES_PER_CURVE; ++i )
        {
            const float f = float( i ) / LINES_PER_CURVE;
            // With a start of (0, 0), a control point of (6, 12) and an end of (12, 0), the
            // half-way step mixes (3, 6) and (9, 6) into (6, 6).
            axCorners.push_back( Content_Mix( Content_Mix( xFrom, xControl, f ), Content_Mix( xControl, xTo, f ), f ) );
        }
        return 0;
    }

    Content_Shape m_xShape;
    std::vector<Mireo_Vector_2> m_axCorners;
};
}

Content_Typeface::Content_Typeface( Content_Face eFace ) : m_pxLibrary( std::make_unique<Library>() )
{
    const std::string xPath = std::string( CONTENT_FONT_FOLDER "/" ) + s_aszTypefaceFiles[eFace];
    if ( FT_Init_FreeType( &m_pxLibrary->m_pxFreeType ) != 0 ||
         FT_New_Face( m_pxLibrary->m_pxFreeType, xPath.c_str(), 0, &m_pxLibrary->m_pxFace ) != 0 )
    {
        MIREO_FAIL( "Can't read the font %s", xPath.c_str() );
    }
}

// Has to be defined where Library is complete, or the unique_ptr couldn't delete it.
Content_Typeface::~Content_Typeface()
{
    FT_Done_FreeType( m_pxLibrary->m_pxFreeType ); // and its face
}

float Content_Typeface::GetWidth( std::u16string_view wszText, const Content_Lettering& xLettering ) const
{
    return LayOut( wszText, xLettering, nullptr );
}

Content_Shape Content_Typeface::Write( std::u16string_view wszText, const Content_Lettering& xLettering ) const
{
    Content_Shape xShape;
    LayOut( wszText, xLettering, &xShape );
    return xShape;
}

Content_Shape Content_Typeface::WriteCentred( std::u16string_view wszText, const Content_Lettering& xLettering ) const
{
    return Write( wszText, xLettering ).Move( { -GetWidth( wszText, xLettering ) / 2, 0 } );
}

// Gives the width, and adds the letters to the shape if there is one.
float Content_Typeface::LayOut( std::u16string_view wszText, const Content_Lettering& xLettering, Content_Shape* pxShape ) const
{
    const FT_Face pxFace = m_pxLibrary->m_pxFace;
    if ( !pxFace )
    {
        return 0;
    }
    // From font units to texels: with 2048 units per em and a size of 16, an advance of 1024 units
    // is 8 texels.
    const float fScaleY = xLettering.m_fSize / pxFace->units_per_EM, fScaleX = fScaleY * xLettering.m_fStretch;
    float fPen = 0;
    FT_UInt uPrevious = 0;
    for ( const char16_t cLetter : wszText )
    {
        const FT_UInt uGlyph = FT_Get_Char_Index( pxFace, cLetter );
        // Unscaled loading gives outline and advance in font units, like the kerning below, so no
        // size has to be set on the face.
        if ( FT_Load_Glyph( pxFace, uGlyph, FT_LOAD_NO_SCALE ) != 0 )
        {
            continue;
        }
        FT_Vector xKerning{};
        // Spacing is added before a letter that follows another, so none trails at the end and
        // centring stays true. Index 0 stands for no letter before, and also for a character the
        // font lacks.
        if ( uPrevious != 0 && FT_Get_Kerning( pxFace, uPrevious, uGlyph, FT_KERNING_UNSCALED, &xKerning ) == 0 )
        {
            fPen += float( xKerning.x ) * fScaleX + xLettering.m_fSpacing * xLettering.m_fSize;
        }
        if ( pxShape )
        {
            // Scaling must come before moving, since both work about the origin and the pen is
            // already in texels.
            pxShape->Add( Content_Typeface_Pen::Trace( pxFace->glyph->outline ).Scale( fScaleX, fScaleY ).Move( { fPen, 0 } ) );
        }
        fPen += float( pxFace->glyph->advance.x ) * fScaleX;
        uPrevious = uGlyph;
    }
    return fPen;
}
