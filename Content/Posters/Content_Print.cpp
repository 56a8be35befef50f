/*
 * Sets the lettering of posters: a typeface turns text into a shape centred on a point of its base
 * line, which is then filled into the image over what is already there. The title adds a shadow
 * beneath the letters and a rule below them, both measured in ems so that they grow with its size.
 */
#include "Posters/Content_Print.h"

#include "Menus/Content_Palette.h"
#include "Toolkit/Content_Noise.h"
#include "Toolkit/Content_Typeface.h"

// A sight with a line to either side; in ems.
static Content_Shape Content_Print_ShapeRule( float fReach )
{
    Content_Shape xRule = Content_Shape().Ring( {}, 0.13f, 0.022f ).Circle( {}, 0.02f );
    for ( const float fSide : { -1.0f, 1.0f } )
    {
        xRule.Taper( { fSide * 0.07f, 0 }, { fSide * fReach, 0 }, 0.024f, 0.008f );
        xRule.Line( { 0, fSide * 0.07f }, { 0, fSide * 0.21f }, 0.022f );
    }
    return xRule;
}

void Content_PrintTitle( Content_Image& xImage, Mireo_Vector_2 xPlace, float fSize )
{
    constexpr std::u16string_view TITLE = u"VANTAR OSKEL";
    const Content_Typeface xTypeface( CONTENT_FACE_SERIF_BOLD );
    const Content_Lettering xLettering{ .m_fSize = fSize, .m_fSpacing = 0.09f, .m_fStretch = 0.78f };
    const Content_Shape xLetters = xTypeface.WriteCentred( TITLE, xLettering ).Move( xPlace );

    xImage.Fill( Content_Shape( xLetters ).Move( Mireo_Vector_2{ 0.02f, 0.035f } * fSize ), CONTENT_INK.WithAlpha( 0.6f ) );
    xImage.Fill( xLetters, [=]( float fX, float fY ) {
        const float fWear = Content_SmoothStep( 0.62f, 0.85f, Content_Noise{}.Fractal( fX / 5, fY / 2.5f, 2 ) );
        // In ems from the base line, negative above it. On the base line fLowness is about 0.79,
        // which gives 55% lamplight; from 0.6 em above it the letters are plain paper.
        const float fLowness = Content_SmoothStep( -0.6f, 0.25f, ( fY - xPlace.y ) / fSize );
        return Content_Mix( CONTENT_PAPER, CONTENT_LAMPLIGHT, 0.7f * fLowness ).WithAlpha( 1 - 0.25f * fWear );
    } );
    const float fReach = xTypeface.GetWidth( TITLE, xLettering ) / fSize / 2;
    // Move comes before Scale, so 0.38 is in ems: at a size of 98 the rule lies about 37 texels
    // below the base line. fReach is half the title's width, so the rule is as wide as the title.
    xImage.Fill( Content_Print_ShapeRule( fReach ).Move( { 0, 0.38f } ).Scale( fSize ).Move( xPlace ), CONTENT_BRASS );
}

void Content_PrintHeading( Content_Image& xImage, std::u16string_view wszText, Mireo_Vector_2 xPlace, float fSize )
{
    const Content_Lettering xLettering{ .m_fSize = fSize, .m_fSpacing = 0.38f, .m_fStretch = 0.9f };
    xImage.Fill( Content_Typeface( CONTENT_FACE_SANS_BOLD ).WriteCentred( wszText, xLettering ).Move( xPlace ),
                 Content_Mix( CONTENT_BRASS, CONTENT_PAPER, 0.5f ) );
}

void Content_PrintLine( Content_Image& xImage, std::u16string_view wszText, Mireo_Vector_2 xPlace, float fSize, float fOpacity )
{
    const Content_Lettering xLettering{ .m_fSize = fSize, .m_fSpacing = 0.01f, .m_fStretch = 0.92f };
    xImage.Fill( Content_Typeface( CONTENT_FACE_SERIF ).WriteCentred( wszText, xLettering ).Move( xPlace ),
                 CONTENT_PAPER.WithAlpha( fOpacity ) );
}
