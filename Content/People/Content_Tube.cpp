/*
 * Turns a row of rings into a closed mesh at a chosen detail. Make first lists the angles around
 * the tube and the rings that this detail still has, then places one vertex for each pair, ring by
 * ring, and joins them as a grid. Each row begins and ends at the back, at -180 and 180 degrees,
 * so the seam has two vertices in one place. At least one ring must remain at the detail asked
 * for, as the lids look at the first and last.
 */
#include "People/Content_Tube.h"

namespace Content_People
{
namespace
{
// From -180 to 180.
std::vector<float> ListAngles( const Tube& xTube, Detail eDetail )
{
    std::vector<float> afAngles;
    const int iHalf = xTube.m_afAngles.empty() ? xTube.m_aiSides[eDetail] / 2 : int( xTube.m_afAngles.size() ) - 1;
    for ( int i = -iHalf; i <= iHalf; ++i )
    {
        // Eight sides give nine angles in steps of 45. Given angles are mirrored, so theirs should
        // begin at 0, which is used once.
        afAngles.push_back( xTube.m_afAngles.empty() ? 180 * float( i ) / float( iHalf )
                                                     : std::copysign( xTube.m_afAngles[std::abs( i )], float( i ) ) );
    }
    return afAngles;
}

// Fewer sides enclose less: a coarse tube is made wider, or a man would grow thin as he walks away.
float GetFattening( const Tube& xTube, Detail eDetail )
{
    // The area of a regular polygon, but for a constant factor. Eight sides give 5.66 and four
    // give 4, so four are widened by 1.19.
    const auto GetArea = [&]( Detail eOne ) {
        const auto fSides = float( xTube.m_aiSides[eOne] );
        return fSides * std::sin( Mireo_Maths::Deg360 / fSides );
    };
    return xTube.m_afAngles.empty() ? std::sqrt( GetArea( NEAR ) / GetArea( eDetail ) ) : 1;
}

std::vector<Ring> ListRings( const Tube& xTube, Detail eDetail )
{
    std::vector<Ring> axRings;
    for ( const Ring& xRing : xTube.m_axRings )
    {
        // A crease goes in twice, so that the skin before and after it has vertices of its own.
        if ( xRing.m_eCoarsest >= eDetail )
            axRings.insert( axRings.end(), xRing.m_bCrease ? 2 : 1, xRing );
    }
    return axRings;
}
}

Content_Mesh Tube::Make( Detail eDetail ) const
{
    const std::vector<float> afAngles = ListAngles( *this, eDetail );
    const float fFattening = GetFattening( *this, eDetail );
    std::vector<Content_Vertex> axVertices;
    const std::vector<Ring> axRings = ListRings( *this, eDetail );
    for ( const Ring& xRing : axRings )
    {
        for ( const float fDegrees : afAngles )
        {
            const float fSine = std::sin( Mireo_Maths::DegToRad( fDegrees ) ),
                        fCosine = std::cos( Mireo_Maths::DegToRad( fDegrees ) );
            // At 45 degrees and full squareness this is 1.41, which pushes the point out to the
            // rectangle's corner; at 0 and 90 it is 1.
            const float fToSquare = Content_Mix( 1.0f, 1 / std::max( std::abs( fSine ), std::abs( fCosine ) ), m_fSquareness );
            const Mireo_Vector_3 xInRing = { fSine * xRing.m_fHalfWidth, 0,
                                             fCosine * ( fCosine > 0 ? xRing.m_fFront : xRing.m_fBack ) };

            Content_Vertex& xVertex = axVertices.emplace_back();
            xVertex.m_xPosition = ( xRing.m_xPlace * Mireo_BonePose{ xInRing * fToSquare * fFattening } ).m_xPosition;
            xVertex.m_xUV = m_xPanel.GetUV( std::abs( fDegrees ) / 180, xRing.m_fAlong );
            xVertex.m_xBinding = xRing.m_xBinding;
            if ( m_fnTouchUp )
                m_fnTouchUp( xVertex, xRing, std::abs( fDegrees ) );
        }
    }
    Content_Mesh xMesh;
    xMesh.AddGrid( axVertices, afAngles.size() );

    const auto iCorners = std::ssize( afAngles ) - 1;
    // Takes the first ring backward, so that its lid faces away from the tube, and leaves out the
    // vertex that repeats the seam.
    if ( axRings.front().m_fHalfWidth > 0 && !m_bHiddenStart )
        xMesh.AddPolygon( std::vector( axVertices.rend() - iCorners, axVertices.rend() ) );
    if ( axRings.back().m_fHalfWidth > 0 && !m_bHiddenEnd )
        xMesh.AddPolygon( std::span( axVertices ).last( iCorners ) );
    return xMesh;
}
}
