/*
 * Computes four small lighting textures from formulas and writes them without mipmaps. Each call
 * hands a painter to WriteShading, which runs it over the texels in coordinates about the middle;
 * two of the painters share one radial falloff, one as grey and the other as alpha.
 */
#include "Effects/Content_Shading.h"

#include "Content_Output.h"
#include "Toolkit/Content_Image.h"

#include <cmath>

namespace
{
constexpr int SHADING_SIZE = 64;

// Paints by coordinates that run from -1 in the first texel to 1 in the last.
void WriteShading( Content_Output& xOutput, const char* szName, Content_Colour ( *pfnPaint )( float fX, float fY ) )
{
    // Texel centres run from 0.5 to 63.5, so ( 1 - 64 ) / 63 gives -1 and ( 127 - 64 ) / 63 gives
    // 1.
    const auto Centred = []( float fTexel ) { return ( 2 * fTexel - SHADING_SIZE ) / ( SHADING_SIZE - 1 ); };
    Content_Image xImage( SHADING_SIZE, SHADING_SIZE );
    xImage.Change( [&]( float fX, float fY, Content_Colour ) { return pfnPaint( Centred( fX ), Centred( fY ) ); } );
    xOutput.WriteTexture( szName, xImage, CONTENT_TEXTURE_ARGB, CONTENT_MIPS_NONE );
}

// 1 in the middle, and 0 all along the border, which clamping carries outwards for ever.
float GetFalloff( float fX, float fY )
{
    // The edges are given in reverse, so the value sinks with distance; a corner, 1.41 away, is
    // past the end and stays 0.
    return Content_SmoothStep( 1, 0, std::hypot( fX, fY ) );
}
}

void Content_WriteShading( Content_Output& xOutput )
{
    WriteShading( xOutput, "\\graphicnovel\\expattenuation.dds",
                  []( float fX, float fY ) { return Content_Grey( GetFalloff( fX, fY ) ); } );
    WriteShading( xOutput, "\\graphicnovel\\shadow.dds",
                  []( float fX, float fY ) { return Content_Grey( 0, GetFalloff( fX, fY ) ); } );
    WriteShading( xOutput, "\\graphicnovel\\shader.dds", []( float fX, float ) { return Content_Grey( ( fX + 1 ) / 2 ); } );
    WriteShading( xOutput, "\\graphicnovel\\specularshader.dds",
                  []( float, float fY ) { return Content_Grey( Content_SmoothStep( 0, 1, fY ) ); } );
}
