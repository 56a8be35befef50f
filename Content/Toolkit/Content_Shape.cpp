/*
 * Builds areas as a flat list of directed edges and works out how much of each texel they cover. A
 * clockwise outline counts as one layer more and an anticlockwise one as a layer less, so adding,
 * cutting and mirroring come down to appending edges or swapping their ends. Cover turns the edges
 * into steps along the rows of a bounding box, then sums each row from left to right and limits
 * the result to 0 to 1. This needs closed outlines, which the transforms keep closed by treating
 * both ends of an edge alike.
 */
#include "Toolkit/Content_Shape.h"

#include "Toolkit/Content_Colour.h"

#include <cmath>

static constexpr int CONTENT_SHAPE_CIRCLE_SIDES = 24; // at least; small shapes are often scaled up afterwards

Mireo_Vector_2 Content_Polar( float fAngle, float fDistance )
{
    return { std::cos( fAngle ) * fDistance, std::sin( fAngle ) * fDistance };
}

Content_Shape& Content_Shape::Outline( std::span<const Mireo_Vector_2> axCorners )
{
    for ( size_t u = 0; u < axCorners.size(); ++u )
    {
        m_axEdges.push_back( { axCorners[u], axCorners[( u + 1 ) % axCorners.size()] } );
    }
    return *this;
}

Content_Shape& Content_Shape::Polygon( std::span<const Mireo_Vector_2> axCorners )
{
    Content_Shape xPolygon;
    float fTwiceArea = 0;
    for ( const Edge& xEdge : xPolygon.Outline( axCorners ).m_axEdges )
    {
        // The sum is positive for clockwise corners with y down: the square (0, 0), (1, 0), (1,
        // 1), (0, 1) gives 2. Heights are measured from the first corner, to lose less to rounding
        // when a small polygon lies far from the origin.
        fTwiceArea += ( xEdge.m_xFrom.x - xEdge.m_xTo.x ) * ( xEdge.m_xFrom.y + xEdge.m_xTo.y - 2 * axCorners[0].y );
    }
    // Cut swaps the ends of the edges, so an anticlockwise polygon also ends up as one layer more.
    return fTwiceArea >= 0 ? Add( xPolygon ) : Cut( xPolygon );
}

Content_Shape& Content_Shape::Polygon( std::initializer_list<Mireo_Vector_2> axCorners )
{
    return Polygon( std::span( axCorners ) );
}

Content_Shape& Content_Shape::Blob( std::initializer_list<Mireo_Vector_2> axCorners )
{
    std::vector<Mireo_Vector_2> axRound = axCorners;
    // Each pass replaces every corner by two, at a quarter and three quarters of the sides, so 4
    // corners become 8 and then 16.
    for ( int iPass = 0; iPass < 2; ++iPass )
    {
        const std::vector<Mireo_Vector_2> axSharp = std::exchange( axRound, {} );
        for ( size_t u = 0; u < axSharp.size(); ++u )
        {
            const Mireo_Vector_2 xNext = axSharp[( u + 1 ) % axSharp.size()];
            axRound.push_back( Content_Mix( axSharp[u], xNext, 0.25f ) );
            axRound.push_back( Content_Mix( axSharp[u], xNext, 0.75f ) );
        }
    }
    return Polygon( axRound );
}

Content_Shape& Content_Shape::Rectangle( float fLeft, float fTop, float fRight, float fBottom, float fCornerRadius )
{
    if ( fCornerRadius <= 0 )
    {
        return Polygon( { { fLeft, fTop }, { fRight, fTop }, { fRight, fBottom }, { fLeft, fBottom } } );
    }
    constexpr int SIDES_PER_CORNER = CONTENT_SHAPE_CIRCLE_SIDES / 4;
    const float fX0 = fLeft + fCornerRadius, fX1 = fRight - fCornerRadius;
    const float fY0 = fTop + fCornerRadius, fY1 = fBottom - fCornerRadius;
    // Starts at the bottom right because angles run clockwise from the right, so the first quarter
    // turn belongs there. Both ends of a quarter are included, 7 points each; the straight sides
    // arise between one corner's last point and the next one's first.
    const Mireo_Vector_2 axCentres[] = { { fX1, fY1 }, { fX0, fY1 }, { fX0, fY0 }, { fX1, fY0 } };
    std::vector<Mireo_Vector_2> axCorners;
    for ( int iCorner = 0; iCorner < 4; ++iCorner )
    {
        for ( int i = 0; i <= SIDES_PER_CORNER; ++i )
        {
            const float fAngle = float( iCorner * SIDES_PER_CORNER + i ) * Mireo_Maths::Deg360 / CONTENT_SHAPE_CIRCLE_SIDES;
            axCorners.push_back( axCentres[iCorner] + Content_Polar( fAngle, fCornerRadius ) );
        }
    }
    return Outline( axCorners );
}

Content_Shape& Content_Shape::Ellipse( Mireo_Vector_2 xCentre, float fRadiusX, float fRadiusY )
{
    // The number of sides grows with the root of the radius: 16 gives 24 + 4 * 8 = 56. It stays a
    // multiple of 4, so that the outermost points on both axes are corners.
    const int iSides = CONTENT_SHAPE_CIRCLE_SIDES + 4 * int( std::sqrt( 4 * std::max( fRadiusX, fRadiusY ) ) );
    std::vector<Mireo_Vector_2> axCorners;
    for ( int i = 0; i < iSides; ++i )
    {
        const Mireo_Vector_2 xWay = Content_Polar( float( i ) * Mireo_Maths::Deg360 / float( iSides ), 1 );
        axCorners.push_back( { xCentre.x + xWay.x * fRadiusX, xCentre.y + xWay.y * fRadiusY } );
    }
    return Outline( axCorners );
}

Content_Shape& Content_Shape::Ring( Mireo_Vector_2 xCentre, float fRadius, float fWidth )
{
    // The disc adds a layer and the hole takes the same one away, so whatever the shape already
    // had in the middle stays as it was.
    return Circle( xCentre, fRadius + fWidth / 2 ).Cut( Content_Shape().Circle( xCentre, fRadius - fWidth / 2 ) );
}

Content_Shape& Content_Shape::Taper( Mireo_Vector_2 xFrom, Mireo_Vector_2 xTo, float fFromWidth, float fToWidth )
{
    const Mireo_Vector_2 xWay = xTo - xFrom;
    const float fLength = xWay.Magnitude();
    // Without a direction there is no side to widen to, and the division below would fail. Stroke
    // still gets a dot from its circles when points coincide.
    if ( fLength == 0 )
    {
        return *this;
    }
    // Half a unit long and at right angles to the way, so that a full width can be multiplied in:
    // from (0, 0) to (10, 0) it is (0, -0.5), and a width of 4 reaches 2 to both sides.
    const Mireo_Vector_2 xSide = Mireo_Vector_2{ xWay.y, -xWay.x } * ( 0.5f / fLength );
    return Polygon( { xFrom + xSide * fFromWidth, xTo + xSide * fToWidth, xTo - xSide * fToWidth, xFrom - xSide * fFromWidth } );
}

Content_Shape& Content_Shape::Stroke( std::span<const Mireo_Vector_2> axPoints, float fWidth )
{
    // Circles and lines overlap at the joints, which does no harm because Cover limits the layers
    // to 1.
    for ( size_t u = 0; u < axPoints.size(); ++u )
    {
        Circle( axPoints[u], fWidth / 2 );
        if ( u > 0 )
        {
            Line( axPoints[u - 1], axPoints[u], fWidth );
        }
    }
    return *this;
}

Content_Shape& Content_Shape::Stroke( std::initializer_list<Mireo_Vector_2> axPoints, float fWidth )
{
    return Stroke( std::span( axPoints ), fWidth );
}

Content_Shape& Content_Shape::Add( const Content_Shape& xOther )
{
    m_axEdges.insert( m_axEdges.end(), xOther.m_axEdges.begin(), xOther.m_axEdges.end() );
    return *this;
}

Content_Shape& Content_Shape::Cut( const Content_Shape& xHole )
{
    for ( const Edge& xEdge : xHole.m_axEdges )
    {
        m_axEdges.push_back( { xEdge.m_xTo, xEdge.m_xFrom } );
    }
    return *this;
}

template <class Function> Content_Shape& Content_Shape::Transform( Function fnPoint )
{
    for ( Edge& xEdge : m_axEdges )
    {
        xEdge = { fnPoint( xEdge.m_xFrom ), fnPoint( xEdge.m_xTo ) };
    }
    return *this;
}

Content_Shape& Content_Shape::Move( Mireo_Vector_2 xBy )
{
    return Transform( [=]( Mireo_Vector_2 x ) { return x + xBy; } );
}

Content_Shape& Content_Shape::Scale( float fX, float fY )
{
    // Only a single negative factor mirrors; two of them make a half turn, which keeps the order
    // of the corners.
    if ( fX * fY < 0 )
    {
        *this = Content_Shape().Cut( *this ); // a mirror turns clockwise into anticlockwise
    }
    return Transform( [=]( Mireo_Vector_2 x ) { return Mireo_Vector_2{ x.x * fX, x.y * fY }; } );
}

Content_Shape& Content_Shape::Turn( float fAngle )
{
    // The images of the two axes. A quarter turn takes (1, 0) to (0, 1), which is clockwise with y
    // down.
    const Mireo_Vector_2 xRight = Content_Polar( fAngle, 1 ), xDown{ -xRight.y, xRight.x };
    return Transform( [=]( Mireo_Vector_2 x ) { return xRight * x.x + xDown * x.y; } );
}

// Notes in one row by how much an edge that runs from fX0 to fX1 there changes the coverage from each texel to the next.
static void Content_Shape_CrossRow( std::span<float> afSteps, float fX0, float fX1, float fHeight )
{
    // Spreads a step over two columns so that the running sum is exact in the texel crossed and
    // complete from the next one on. An edge of full height at 2.25 adds 0.75 to column 2 and 0.25
    // to column 3, giving sums of 0.75, 1, 1.
    const auto fnStep = [&]( int iColumn, float fMeanX, float fShare ) {
        const float fLeftPart = fMeanX - float( iColumn );
        afSteps[iColumn] += fShare * ( 1 - fLeftPart );
        if ( size_t( iColumn + 1 ) < afSteps.size() )
        {
            afSteps[iColumn + 1] += fShare * fLeftPart;
        }
    };
    const float fWidth = float( afSteps.size() );
    const float fLeft = std::min( fX0, fX1 ), fRight = std::max( fX0, fX1 );
    if ( fLeft >= fWidth )
    {
        return;
    }
    // An edge left of the row still covers everything to its right, so it counts in full at column
    // 0. An almost upright one is treated as upright, since the division below would blow up.
    if ( fRight <= 0 || fRight - fLeft < 1e-3f )
    {
        fnStep( int( std::max( fLeft, 0.0f ) ), std::max( fLeft, 0.0f ), fHeight );
        return;
    }
    // A slanting edge shares out its height evenly over its width: from 0.5 to 2.5 at height 1 it
    // is 0.5 per texel, and the sums come to 0.0625, 0.5, 0.9375, 1. The part left of column 0 is
    // booked there whole.
    const float fHeightPerTexel = fHeight / ( fRight - fLeft );
    afSteps[0] += std::max( -fLeft, 0.0f ) * fHeightPerTexel;
    for ( int iColumn = int( std::max( fLeft, 0.0f ) ); float( iColumn ) < std::min( fRight, fWidth ); ++iColumn )
    {
        const float fFrom = std::max( fLeft, float( iColumn ) ), fTo = std::min( fRight, float( iColumn + 1 ) );
        fnStep( iColumn, ( fFrom + fTo ) / 2, ( fTo - fFrom ) * fHeightPerTexel );
    }
}

static std::span<float> Content_Shape_GetRow( Content_Coverage& xCoverage, int iRow )
{
    return std::span( xCoverage.m_afShares ).subspan( size_t( iRow ) * xCoverage.m_iWidth, xCoverage.m_iWidth );
}

static void Content_Shape_CrossRows( Content_Coverage& xCoverage, Mireo_Vector_2 xFrom, Mireo_Vector_2 xTo )
{
    const float fSign = xTo.y < xFrom.y ? 1 : -1; // clockwise, the left side rises
    const float fTop = std::max( std::min( xFrom.y, xTo.y ), 0.0f );
    const float fBottom = std::min( std::max( xFrom.y, xTo.y ), float( xCoverage.m_iHeight ) );
    // Level edges end here too. They change no row's sum, and fnGetX would divide by zero for
    // them.
    if ( fTop >= fBottom )
    {
        return;
    }
    const auto fnGetX = [&]( float fY ) { return Content_Mix( xFrom.x, xTo.x, ( fY - xFrom.y ) / ( xTo.y - xFrom.y ) ); };
    for ( int iRow = int( fTop ); float( iRow ) < fBottom; ++iRow )
    {
        const float fY0 = std::max( fTop, float( iRow ) ), fY1 = std::min( fBottom, float( iRow + 1 ) );
        Content_Shape_CrossRow( Content_Shape_GetRow( xCoverage, iRow ), fnGetX( fY0 ), fnGetX( fY1 ), fSign * ( fY1 - fY0 ) );
    }
}

Content_Coverage Content_Shape::Cover( int iPictureWidth, int iPictureHeight ) const
{
    // Looking at the starts is enough, because in a closed outline every corner is the start of
    // some edge. A shape wholly outside the picture is left without width or height and gives an
    // empty coverage.
    Mireo_Vector_2 xMin{ float( iPictureWidth ), float( iPictureHeight ) }, xMax{};
    for ( const Edge& xEdge : m_axEdges )
    {
        xMin = { std::min( xMin.x, xEdge.m_xFrom.x ), std::min( xMin.y, xEdge.m_xFrom.y ) };
        xMax = { std::max( xMax.x, xEdge.m_xFrom.x ), std::max( xMax.y, xEdge.m_xFrom.y ) };
    }
    Content_Coverage xCoverage;
    xCoverage.m_iLeft = std::max( int( xMin.x ), 0 );
    xCoverage.m_iTop = std::max( int( xMin.y ), 0 );
    xCoverage.m_iWidth = std::min( int( std::ceil( xMax.x ) ), iPictureWidth ) - xCoverage.m_iLeft;
    xCoverage.m_iHeight = std::min( int( std::ceil( xMax.y ) ), iPictureHeight ) - xCoverage.m_iTop;
    if ( xCoverage.m_iWidth <= 0 || xCoverage.m_iHeight <= 0 )
    {
        return {};
    }
    // The new elements are set to zero, which the summing relies on, as a recycled block holds old
    // values.
    xCoverage.m_afShares.resize( size_t( xCoverage.m_iWidth ) * xCoverage.m_iHeight );

    const Mireo_Vector_2 xOrigin{ float( xCoverage.m_iLeft ), float( xCoverage.m_iTop ) };
    for ( const Edge& xEdge : m_axEdges )
    {
        Content_Shape_CrossRows( xCoverage, xEdge.m_xFrom - xOrigin, xEdge.m_xTo - xOrigin );
    }
    // Turns the steps into coverage in place. The sum itself isn't limited, so two layers with one
    // cut out of them still make 2 - 1 = 1, fully covered.
    for ( int iRow = 0; iRow < xCoverage.m_iHeight; ++iRow )
    {
        float fSum = 0;
        for ( float& fShare : Content_Shape_GetRow( xCoverage, iRow ) )
        {
            fSum += fShare;
            fShare = fSum < 1e-3f ? 0 : std::min( fSum, 1.0f ); // the sum's rounding must not tint what lies outside
        }
    }
    return xCoverage;
}
