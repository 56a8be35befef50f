/*
 * Builds a unit sphere as a list of triangles, once, and hands out that one copy. Rings run from
 * pole to pole, and each quadrant of a ring has one step more than the ring before it until the
 * equator, after which the steps shrink again. Sphere_Build fills the vertices ring by ring, then
 * the indices band by band. Both go through Sphere_GetIndex, so the numbering is decided in one
 * place.
 */
#include "SpecialFX/Mireo_SphereMesh.h"

#include <algorithm>

namespace
{
constexpr int SPHERE_QUADRANTS = 4;
constexpr int SPHERE_EQUATOR = 3; // the number of its ring
constexpr int SPHERE_LAST_RING = 2 * SPHERE_EQUATOR;
constexpr uint32_t SPHERE_COLOUR = 0x3FFFFFFF;

int Sphere_CountQuadrantVertices( int iRing )
{
    return std::min( iRing, SPHERE_LAST_RING - iRing );
}

int Sphere_CountVertices( int iRing )
{
    // A pole has no steps but still needs its one vertex. The rings hold 1, 4, 8, 12, 8, 4 and 1,
    // which makes the 38 of NUMBER_OF_VERTICES.
    return std::max( 1, SPHERE_QUADRANTS * Sphere_CountQuadrantVertices( iRing ) );
}

// The place wraps round the ring.
uint16_t Sphere_GetIndex( int iRing, int iPlace )
{
    // Wrapped before the earlier rings are added: place 12 of the equator is place 0 again, index
    // 1 + 4 + 8 = 13.
    int iIndex = iPlace % Sphere_CountVertices( iRing );
    while ( iRing > 0 )
        iIndex += Sphere_CountVertices( --iRing );
    return static_cast<uint16_t>( iIndex );
}

Mireo_SphereMesh::Vertex Sphere_MakeVertex( int iRing, int iPlace )
{
    const float fFromPole = Mireo_Maths::Deg180 * iRing / SPHERE_LAST_RING;
    const float fAround = Mireo_Maths::Deg360 * iPlace / Sphere_CountVertices( iRing );

    // An exact zero where one is meant: the sign of a rounding error would put a vertex on the other side of the texture's seam.
    const auto fnSnap = []( float fValue ) { return std::abs( fValue ) < 1e-6f ? 0.0f : fValue; };
    const Mireo_Vector_3 xPoint = { fnSnap( std::sin( fFromPole ) * std::cos( fAround ) ),
                                    fnSnap( std::sin( fFromPole ) * std::sin( fAround ) ), fnSnap( std::cos( fFromPole ) ) };

    // Maps an angle of -180 to 180 degrees to 0 to 16. The angles are measured from the y axis,
    // though the rings lie around z.
    const auto fnToTexture = []( float fAngle ) {
        return ( fAngle / Mireo_Maths::Deg360 + 0.5f ) * Mireo_SphereMesh::TEXTURE_REPEATS;
    };
    return { xPoint, SPHERE_COLOUR, { fnToTexture( std::acos( xPoint.y ) ), fnToTexture( std::atan2( xPoint.z, xPoint.x ) ) } };
}

// Between two neighbouring rings, of which the outer is nearer to the equator. Gives where the next band goes.
uint16_t* Sphere_FillBand( uint16_t* pusIndex, int iInnerRing, int iOuterRing )
{
    const auto fnAdd = [&]( uint16_t usA, uint16_t usB, uint16_t usC ) {
        if ( iInnerRing > iOuterRing ) // a mirror image of the upper half
            std::swap( usB, usC );
        pusIndex = std::ranges::copy( std::array{ usA, usB, usC }, pusIndex ).out;
    };

    // A quadrant takes one triangle and two more for each inner step. With 2 steps that is 5, so
    // 20 in the band. At a pole there are no steps, and only the first triangle is left.
    const int iSteps = Sphere_CountQuadrantVertices( iInnerRing );
    for ( int iQuadrant = 0; iQuadrant < SPHERE_QUADRANTS; ++iQuadrant )
    {
        const auto fnInner = [&]( int iStep ) { return Sphere_GetIndex( iInnerRing, iQuadrant * iSteps + iStep ); };
        const auto fnOuter = [&]( int iStep ) { return Sphere_GetIndex( iOuterRing, iQuadrant * ( iSteps + 1 ) + iStep ); };
        fnAdd( fnInner( 0 ), fnOuter( 0 ), fnOuter( 1 ) );
        for ( int iStep = 0; iStep < iSteps; ++iStep )
        {
            fnAdd( fnInner( iStep ), fnOuter( iStep + 1 ), fnInner( iStep + 1 ) );
            fnAdd( fnInner( iStep + 1 ), fnOuter( iStep + 1 ), fnOuter( iStep + 2 ) );
        }
    }
    return pusIndex;
}

Mireo_SphereMesh Sphere_Build()
{
    Mireo_SphereMesh xMesh;
    for ( int iRing = 0; iRing <= SPHERE_LAST_RING; ++iRing )
        for ( int iPlace = 0; iPlace < Sphere_CountVertices( iRing ); ++iPlace )
            xMesh.m_axVertices[Sphere_GetIndex( iRing, iPlace )] = Sphere_MakeVertex( iRing, iPlace );

    uint16_t* pusIndex = xMesh.m_ausIndices.data();
    // The lower bands pass their rings the other way round, since the inner one must be nearer to
    // a pole. Each half writes 12 + 36 + 60 = 108 indices.
    for ( int iRing = 0; iRing < SPHERE_LAST_RING; ++iRing )
        pusIndex = iRing < SPHERE_EQUATOR ? Sphere_FillBand( pusIndex, iRing, iRing + 1 )
                                          : Sphere_FillBand( pusIndex, iRing + 1, iRing );
    return xMesh;
}
}

const Mireo_SphereMesh& Mireo_SphereMesh::Get()
{
    static const Mireo_SphereMesh s_xMesh = Sphere_Build();
    return s_xMesh;
}
