/*
 * Turns the measures of a body into texels and back, so that a mesh can look up the place that was
 * painted for it. Panel does the sums for the mesh. Canvas paints one panel on an image of its
 * own, which PasteInto then lays on the sheet.
 */
#include "People/Content_Panel.h"

namespace Content_People
{
Mireo_Vector_2 Panel::GetScale() const
{
    // The second scale is negative where heights fall from top to bottom: the head has 200 / 25 =
    // 8 texels across and 264 / -34 = -7.8 along.
    return { float( m_iWidth - 2 * MARGIN ) / m_fRound, float( m_iHeight - 2 * MARGIN ) / ( m_fAtBottom - m_fAtTop ) };
}

Mireo_Vector_2 Panel::GetUV( float fShareRound, float fAlong ) const
{
    // A place beyond either end takes the paint at that end instead of a neighbour's. The share
    // round isn't held back like this.
    const float fShareAlong = Content_Saturate( ( fAlong - m_fAtTop ) / ( m_fAtBottom - m_fAtTop ) );
    return Mireo_Vector_2{ float( m_iLeft + MARGIN ) + fShareRound * float( m_iWidth - 2 * MARGIN ),
                           float( m_iTop + MARGIN ) + fShareAlong * float( m_iHeight - 2 * MARGIN ) } /
           float( m_iSheetSize );
}

Canvas::Canvas( const Panel& xPanel, const Content_Colour& xColour )
    : m_xPanel( xPanel ), m_xScale( xPanel.GetScale() ), m_xImage( xPanel.m_iWidth, xPanel.m_iHeight, xColour )
{
}

void Canvas::Fill( Content_Shape xShape, const Content_Colour& xColour )
{
    m_xImage.Fill( ToTexels( xShape ), xColour );
}

void Canvas::Band( float fFrom, float fTo, const Content_Colour& xColour )
{
    // Reaches a whole panel's width past both edges, so that the margins are painted too.
    Fill( Content_Shape().Rectangle( -m_xPanel.m_fRound, std::min( fFrom, fTo ), 2 * m_xPanel.m_fRound, std::max( fFrom, fTo ) ),
          xColour );
}

void Canvas::Blush( Mireo_Vector_2 xCentre, float fRadiusX, float fRadiusY, const Content_Colour& xColour )
{
    Content_Shape xArea;
    xArea.Rectangle( xCentre.x - fRadiusX, xCentre.y - fRadiusY, xCentre.x + fRadiusX, xCentre.y + fRadiusY );
    m_xImage.Fill( ToTexels( xArea ), [&]( float fX, float fY ) {
        const Mireo_Vector_2 xOff = ToMeasures( fX, fY ) - xCentre;
        const float fOut = Mireo_Vector_2{ xOff.x / fRadiusX, xOff.y / fRadiusY }.Magnitude();
        return xColour.WithAlpha( xColour.a * Content_SmoothStep( 1, 0.1f, fOut ) );
    } );
}

Content_Shape& Canvas::ToTexels( Content_Shape& xShape ) const
{
    // The margin is in texels and so comes after the scaling. ToMeasures undoes these steps in
    // reverse.
    return xShape.Move( { 0, -m_xPanel.m_fAtTop } ).Scale( m_xScale.x, m_xScale.y ).Move( { Panel::MARGIN, Panel::MARGIN } );
}
}
