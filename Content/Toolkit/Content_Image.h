#pragma once

// A picture to paint on. Everything is laid over what is there, with smooth edges, and cut off at the picture's border.
// Where a function takes a paint, that is any callable ( float fX, float fY ) -> Content_Colour, asked for the middle of texels.

#include "Toolkit/Content_Colour.h"
#include "Toolkit/Content_Recycler.h"
#include "Toolkit/Content_Shape.h"

#include <concepts>
#include <vector>

template <class T>
concept Content_Paint = std::invocable<T, float, float>;

class Content_Image
{
public:
    // The colour of clear texels shows at the edges of what is painted once the texture is filtered: give them a fitting one.
    Content_Image( int iWidth, int iHeight, const Content_Colour& xColour = {} );

    int GetWidth() const { return m_iWidth; }
    int GetHeight() const { return m_iHeight; }
    Content_Colour& At( int iX, int iY ) { return m_axTexels[size_t( iY ) * m_iWidth + iX]; }
    const Content_Colour& At( int iX, int iY ) const { return m_axTexels[size_t( iY ) * m_iWidth + iX]; }
    Content_Colour Sample( float fX, float fY ) const; // between texels; the border goes on for ever

    void Fill( const Content_Shape& xShape, const Content_Colour& xColour );
    void Fill( const Content_Shape& xShape, Content_Paint auto fnPaint );
    void Fill( Content_Paint auto fnPaint );
    void Erase( const Content_Shape& xShape );
    void Draw( const Content_Image& xOther, int iLeft, int iTop, float fOpacity = 1 );
    void Paste( const Content_Image& xOther, int iLeft, int iTop );                    // replaces, alpha too: for atlases
    void Glow( Mireo_Vector_2 xCentre, float fRadius, const Content_Colour& xColour ); // adds light; the alpha is its strength
    void Blur( int iRadius );

    // Replaces every texel by fnChange( fX, fY, xTexel ).
    void Change( std::invocable<float, float, Content_Colour> auto fnChange );

    Content_Image Cropped( int iLeft, int iTop, int iWidth, int iHeight ) const;
    Content_Image Halved() const;
    Content_Image Resized( int iWidth, int iHeight ) const;

private:
    void ForEachCovered( const Content_Shape& xShape, auto fnTexel );
    void ForEachOverlapped( const Content_Image& xOther, int iLeft, int iTop, auto fnTexel );

    int m_iWidth, m_iHeight;
    std::vector<Content_Colour, Content_Recycler<Content_Colour>> m_axTexels;
};

void Content_Image::ForEachCovered( const Content_Shape& xShape, auto fnTexel )
{
    const Content_Coverage xCoverage = xShape.Cover( m_iWidth, m_iHeight );
    const float* pfShare = xCoverage.m_afShares.data();
    for ( int iY = xCoverage.m_iTop; iY < xCoverage.m_iTop + xCoverage.m_iHeight; ++iY )
    {
        for ( int iX = xCoverage.m_iLeft; iX < xCoverage.m_iLeft + xCoverage.m_iWidth; ++iX, ++pfShare )
        {
            if ( *pfShare > 0 )
            {
                fnTexel( iX, iY, *pfShare );
            }
        }
    }
}

void Content_Image::Fill( const Content_Shape& xShape, Content_Paint auto fnPaint )
{
    ForEachCovered( xShape, [&]( int iX, int iY, float fShare ) {
        const Content_Colour xColour = fnPaint( float( iX ) + 0.5f, float( iY ) + 0.5f );
        Content_Colour& xTexel = At( iX, iY );
        xTexel = Content_Over( xColour.WithAlpha( xColour.a * fShare ), xTexel );
    } );
}

void Content_Image::Fill( Content_Paint auto fnPaint )
{
    Change( [&]( float fX, float fY, const Content_Colour& xTexel ) { return Content_Over( fnPaint( fX, fY ), xTexel ); } );
}

void Content_Image::Change( std::invocable<float, float, Content_Colour> auto fnChange )
{
    Content_Colour* pxTexel = m_axTexels.data();
    for ( int iY = 0; iY < m_iHeight; ++iY )
    {
        for ( int iX = 0; iX < m_iWidth; ++iX, ++pxTexel )
        {
            *pxTexel = fnChange( float( iX ) + 0.5f, float( iY ) + 0.5f, *pxTexel );
        }
    }
}
