#pragma once

// An area to be painted, in texels, y down; the texel (0, 0) reaches from 0 to 1. A shape is the union of its parts:
//     xImage.Fill( Content_Shape().Rectangle( 0, 8, 16, 20 ).Polygon( { { -2, 8 }, { 8, 0 }, { 18, 8 } } ), xColour );

#include "Core/Mireo_Maths.h"
#include "Toolkit/Content_Recycler.h"

#include <initializer_list>
#include <span>
#include <vector>

// The point at a distance from the origin; angles are radians, 0 to the right, clockwise.
Mireo_Vector_2 Content_Polar( float fAngle, float fDistance );

// How much of each texel a shape covers, 0 to 1, row by row within the part of the picture that it touches.
struct Content_Coverage
{
    int m_iLeft = 0, m_iTop = 0, m_iWidth = 0, m_iHeight = 0;
    std::vector<float, Content_Recycler<float>> m_afShares;
};

class Content_Shape
{
public:
    Content_Shape& Polygon( std::span<const Mireo_Vector_2> axCorners ); // in either order
    Content_Shape& Polygon( std::initializer_list<Mireo_Vector_2> axCorners );
    Content_Shape& Blob( std::initializer_list<Mireo_Vector_2> axCorners ); // a polygon with its corners worn round
    Content_Shape& Rectangle( float fLeft, float fTop, float fRight, float fBottom, float fCornerRadius = 0 );
    Content_Shape& Ellipse( Mireo_Vector_2 xCentre, float fRadiusX, float fRadiusY );
    Content_Shape& Circle( Mireo_Vector_2 xCentre, float fRadius ) { return Ellipse( xCentre, fRadius, fRadius ); }
    Content_Shape& Ring( Mireo_Vector_2 xCentre, float fRadius, float fWidth ); // the radius is that of the line's middle
    Content_Shape& Line( Mireo_Vector_2 xFrom, Mireo_Vector_2 xTo, float fWidth ) { return Taper( xFrom, xTo, fWidth, fWidth ); }
    Content_Shape& Taper( Mireo_Vector_2 xFrom, Mireo_Vector_2 xTo, float fFromWidth, float fToWidth );
    Content_Shape& Stroke( std::span<const Mireo_Vector_2> axPoints, float fWidth ); // with round joints and ends
    Content_Shape& Stroke( std::initializer_list<Mireo_Vector_2> axPoints, float fWidth );
    Content_Shape& Outline( std::span<const Mireo_Vector_2> axCorners ); // as it is: clockwise adds, anticlockwise makes a hole

    Content_Shape& Add( const Content_Shape& xOther );
    Content_Shape& Cut( const Content_Shape& xHole ); // takes away one layer: parts that overlap there need as many cuts

    // All about the origin, and of everything added so far.
    Content_Shape& Move( Mireo_Vector_2 xBy );
    Content_Shape& Scale( float fX, float fY ); // a negative factor mirrors
    Content_Shape& Scale( float fFactor ) { return Scale( fFactor, fFactor ); }
    Content_Shape& Turn( float fAngle );

    Content_Coverage Cover( int iPictureWidth, int iPictureHeight ) const;

private:
    struct Edge
    {
        Mireo_Vector_2 m_xFrom, m_xTo;
    };

    template <class Function> Content_Shape& Transform( Function fnPoint );

    std::vector<Edge> m_axEdges;
};
