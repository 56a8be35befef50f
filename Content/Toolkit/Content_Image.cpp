/*
 * Paints on, blurs and rescales a picture that is held as one array of colours, row after row.
 * Shapes reach the texels as shares of coverage through ForEachCovered, other pictures through
 * ForEachOverlapped, which cuts them off at the border. Blur and Halved take averages, so they
 * weigh colours by alpha first and unweigh the mean afterwards. Resized calls Halved while both
 * sides are at least twice too long, and leaves the rest to Sample.
 */
#include "Toolkit/Content_Image.h"

// In an average a texel counts as much as it is opaque, or clear ones would darken the edges. They count a little all the same,
// so that a wholly clear area keeps its colour.
static constexpr float CONTENT_IMAGE_CLEAR_WEIGHT = 1.0f / 1024;

// The result holds the weight in its alpha and the colour times that weight, so a sum of such
// values carries its total weight along.
static Content_Colour Content_Image_Weigh( const Content_Colour& xColour )
{
    return xColour.WithAlpha( 1 ) * ( xColour.a + CONTENT_IMAGE_CLEAR_WEIGHT );
}

// An opaque white and a clear black texel have a mean weight of about 0.501 and a mean colour of
// about 0.5005. The division gives 0.999, still almost white, and the alpha comes out as 0.5.
static Content_Colour Content_Image_Unweigh( const Content_Colour& xMean )
{
    return ( xMean * ( 1 / xMean.a ) ).WithAlpha( Content_Saturate( xMean.a - CONTENT_IMAGE_CLEAR_WEIGHT ) );
}

Content_Image::Content_Image( int iWidth, int iHeight, const Content_Colour& xColour )
    : m_iWidth( iWidth ), m_iHeight( iHeight ), m_axTexels( size_t( iWidth ) * iHeight, xColour )
{
}

Content_Colour Content_Image::Sample( float fX, float fY ) const
{
    // Middles of texels lie at halves, so half a texel is taken off. In a row of four, 2.25
    // becomes 1.75: three quarters of the way from texel 1 to texel 2. The clamp repeats the
    // border texels outside, and keeps int() from rounding a negative number up.
    fX = std::clamp( fX - 0.5f, 0.0f, float( m_iWidth - 1 ) );
    fY = std::clamp( fY - 0.5f, 0.0f, float( m_iHeight - 1 ) );
    const int iLeft = int( fX ), iRight = std::min( iLeft + 1, m_iWidth - 1 );
    const int iTop = int( fY ), iBottom = std::min( iTop + 1, m_iHeight - 1 );
    const float fAcross = fX - float( iLeft );
    return Content_Mix( Content_Mix( At( iLeft, iTop ), At( iRight, iTop ), fAcross ),
                        Content_Mix( At( iLeft, iBottom ), At( iRight, iBottom ), fAcross ), fY - float( iTop ) );
}

void Content_Image::Fill( const Content_Shape& xShape, const Content_Colour& xColour )
{
    Fill( xShape, [=]( float, float ) { return xColour; } );
}

void Content_Image::Erase( const Content_Shape& xShape )
{
    // Only the alpha shrinks. The colour stays for filtering at the new edge.
    ForEachCovered( xShape, [this]( int iX, int iY, float fShare ) { At( iX, iY ).a *= 1 - fShare; } );
}

void Content_Image::ForEachOverlapped( const Content_Image& xOther, int iLeft, int iTop, auto fnTexel )
{
    // A picture ten wide at iLeft = -3 covers columns 0 to 6 and is read from its column 3 on.
    // Without an overlap the loops don't run.
    for ( int iY = std::max( iTop, 0 ); iY < std::min( iTop + xOther.m_iHeight, m_iHeight ); ++iY )
    {
        for ( int iX = std::max( iLeft, 0 ); iX < std::min( iLeft + xOther.m_iWidth, m_iWidth ); ++iX )
        {
            fnTexel( At( iX, iY ), xOther.At( iX - iLeft, iY - iTop ) );
        }
    }
}

void Content_Image::Draw( const Content_Image& xOther, int iLeft, int iTop, float fOpacity )
{
    ForEachOverlapped( xOther, iLeft, iTop, [=]( Content_Colour& xTexel, const Content_Colour& xNew ) {
        xTexel = Content_Over( xNew.WithAlpha( xNew.a * fOpacity ), xTexel );
    } );
}

void Content_Image::Paste( const Content_Image& xOther, int iLeft, int iTop )
{
    ForEachOverlapped( xOther, iLeft, iTop, []( Content_Colour& xTexel, const Content_Colour& xNew ) { xTexel = xNew; } );
}

void Content_Image::Glow( Mireo_Vector_2 xCentre, float fRadius, const Content_Colour& xColour )
{
    // With an alpha of 0 the light adds nothing to the alpha of the texels that it falls on.
    const Content_Colour xLight = xColour.WithAlpha( 0 ) * xColour.a;
    ForEachCovered( Content_Shape().Circle( xCentre, fRadius ), [&]( int iX, int iY, float ) {
        const Mireo_Vector_2 xWay = Mireo_Vector_2{ float( iX ) + 0.5f, float( iY ) + 0.5f } - xCentre;
        // Cubed, this leaves an eighth of the light halfway out and none at the rim, so the share
        // of coverage isn't needed.
        const float fNearness = Content_Saturate( 1 - xWay.Magnitude() / fRadius );
        At( iX, iY ) = At( iX, iY ) + xLight * ( fNearness * fNearness * fNearness );
    } );
}

// Replaces each texel of one row or column by the mean of its neighbourhood.
static void Content_Image_BlurLine( Content_Colour* pxFirst, int iCount, int iStride, int iRadius )
{
    // Works from a copy, because texels that are already overwritten are still needed when they
    // leave the sum.
    std::vector<Content_Colour> axLine( iCount );
    for ( int i = 0; i < iCount; ++i )
    {
        axLine[i] = pxFirst[size_t( i ) * iStride];
    }
    const auto fnGet = [&]( int i ) { return axLine[std::clamp( i, 0, iCount - 1 )]; };
    Content_Colour xSum;
    // The sum starts one texel short of a full box. Each step then adds the texel ahead, writes
    // the mean and drops the one behind, so the work doesn't grow with the radius. A radius of 0
    // leaves the line as it is.
    for ( int i = -iRadius; i < iRadius; ++i )
    {
        xSum = xSum + fnGet( i );
    }
    for ( int i = 0; i < iCount; ++i )
    {
        xSum = xSum + fnGet( i + iRadius );
        pxFirst[size_t( i ) * iStride] = xSum * ( 1 / float( 2 * iRadius + 1 ) );
        xSum = xSum - fnGet( i - iRadius );
    }
}

void Content_Image::Blur( int iRadius )
{
    std::ranges::transform( m_axTexels, m_axTexels.begin(), Content_Image_Weigh );
    // A radius of 5 is split into 2 and 3, which together reach 5 texels far.
    for ( const int iPassRadius : { iRadius / 2, iRadius - iRadius / 2 } ) // two boxes make a soft peak
    {
        for ( int iY = 0; iY < m_iHeight; ++iY )
        {
            Content_Image_BlurLine( &At( 0, iY ), m_iWidth, 1, iPassRadius );
        }
        for ( int iX = 0; iX < m_iWidth; ++iX )
        {
            Content_Image_BlurLine( &At( iX, 0 ), m_iHeight, m_iWidth, iPassRadius );
        }
    }
    std::ranges::transform( m_axTexels, m_axTexels.begin(), Content_Image_Unweigh );
}

Content_Image Content_Image::Cropped( int iLeft, int iTop, int iWidth, int iHeight ) const
{
    Content_Image xPart( iWidth, iHeight );
    // The negative offset brings ( iLeft, iTop ) to the corner. What lies outside this picture
    // keeps the default colour.
    xPart.Paste( *this, -iLeft, -iTop );
    return xPart;
}

Content_Image Content_Image::Halved() const
{
    Content_Image xHalf( std::max( m_iWidth / 2, 1 ), std::max( m_iHeight / 2, 1 ) );
    // The clamp matters for a side of one texel, which is read twice. Of a longer odd side the
    // last texel is left out.
    const auto fnGet = [this]( int iX, int iY ) {
        return Content_Image_Weigh( At( std::min( iX, m_iWidth - 1 ), std::min( iY, m_iHeight - 1 ) ) );
    };
    xHalf.Change( [&]( float fX, float fY, const Content_Colour& ) {
        const int iX = 2 * int( fX ), iY = 2 * int( fY );
        return Content_Image_Unweigh( ( fnGet( iX, iY ) + fnGet( iX + 1, iY ) + fnGet( iX, iY + 1 ) + fnGet( iX + 1, iY + 1 ) ) *
                                      0.25f );
    } );
    return xHalf;
}

Content_Image Content_Image::Resized( int iWidth, int iHeight ) const
{
    // Sample looks at four texels only, so a large step would skip some. From 1000 to 300 a side
    // is halved once, and the last step is 500 / 300.
    if ( 2 * iWidth <= m_iWidth && 2 * iHeight <= m_iHeight )
    {
        return Halved().Resized( iWidth, iHeight );
    }
    const float fStepX = float( m_iWidth ) / float( iWidth ), fStepY = float( m_iHeight ) / float( iHeight );
    Content_Image xResized( iWidth, iHeight );
    xResized.Change( [&]( float fX, float fY, const Content_Colour& ) { return Sample( fX * fStepX, fY * fStepY ); } );
    return xResized;
}
