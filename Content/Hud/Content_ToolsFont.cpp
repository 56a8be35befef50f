/*
 * Draws the sheet of the tools font and writes it out as one texture. Codes 1 to 12 get hand-made
 * symbols, '!' to '~' letters from a bold typeface, and the other squares stay empty. Both kinds
 * are drawn about the origin and go through fnPaint, which moves them to the square of their code.
 */
#include "Hud/Content_Hud.h"

#include "Content_Output.h"
#include "Toolkit/Content_Image.h"
#include "Toolkit/Content_Typeface.h"

// A grid of 16 x 16 characters by their codes. In each square of 16 texels a cell of 10 x 14 starts one texel in.
void Content_WriteToolsFont( Content_Output& xOutput )
{
    using Shape = Content_Shape;
    constexpr int COLUMNS = 16, STEP = 16;
    Content_Image xSheet( COLUMNS * STEP, COLUMNS * STEP, Content_Grey( 1, 0 ) );
    const auto fnPaint = [&]( int iCode, Shape xAboutMiddle ) {
        // The cell's middle is 1 + 5 across and 1 + 7 down. For 'A', code 65, the column is 1 and
        // the row 4, so the middle lies at (22, 72).
        xSheet.Fill( xAboutMiddle.Move( { float( iCode % COLUMNS * STEP + 6 ), float( iCode / COLUMNS * STEP + 8 ) } ),
                     Content_Grey( 1 ) );
    };

    const auto fnArrow = []( float fQuarters ) {
        return Shape().Polygon( { { -4, -4.5f }, { 4, 0 }, { -4, 4.5f } } ).Turn( fQuarters * Mireo_Maths::Deg90 );
    };
    // The rails run on to 5, the cell's edge, where they meet those of the next glyph, which cross
    // its whole cell. Mirrored, the same shape closes the box.
    const Shape xBoxEnd = Shape().Rectangle( 3, -6, 4, 6 ).Rectangle( 3, -6, 5, -5 ).Rectangle( 3, 5, 5, 6 );
    const Shape axGlyphs[] = { fnArrow( 2 ),
                               xBoxEnd,
                               Shape().Rectangle( -5, -6, 5, -5 ).Rectangle( -5, 5, 5, 6 ),
                               Shape( xBoxEnd ).Scale( -1, 1 ),
                               fnArrow( 0 ),
                               Shape().Stroke( { { -3.5f, 0 }, { -1, 3 }, { 3.5f, -3 } }, 2 ),
                               Shape().Rectangle( -4, -4, 4, 4 ).Cut( Shape().Rectangle( -3, -2, 3, 3 ) ),
                               Shape().Line( { -3.5f, -3.5f }, { 3.5f, 3.5f }, 2 ).Line( { 3.5f, -3.5f }, { -3.5f, 3.5f }, 2 ),
                               Shape().Rectangle( -4, 2, 4, 4 ),
                               Shape().Circle( {}, 4.5f ),
                               fnArrow( -1 ),
                               fnArrow( 1 ) };
    for ( int i = 0; i < std::ssize( axGlyphs ); ++i )
    {
        // The place in the array sets the code, so new symbols belong at the end.
        fnPaint( i + 1, axGlyphs[i] );
    }

    const Content_Typeface xFace( CONTENT_FACE_SANS_BOLD );
    for ( char16_t cLetter = u'!'; cLetter <= u'~'; ++cLetter )
    {
        // Only letters wider than 9.5 are squeezed: one of 12 gets 0.79, a narrow one keeps its
        // shape.
        const float fStretch = std::min( 1.0f, 9.5f / xFace.GetWidth( { &cLetter, 1 }, { 13 } ) );
        fnPaint( cLetter, xFace.WriteCentred( { &cLetter, 1 }, { 13, 0, fStretch } ).Move( { 0, 4 } ) );
    }
    xOutput.WriteTexture( "\\tools\\font", xSheet, CONTENT_TEXTURE_ARGB, CONTENT_MIPS_NONE );
}
