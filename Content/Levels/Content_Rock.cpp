#include "Levels/Content_Rock.h"

#include "Toolkit/Content_Noise.h"
#include "Toolkit/Content_Shape.h"

// The beds dip to one side, and all is drawn out here and pushed together there: so the texture comes back nowhere in a row.
static Mireo_Vector_2 Content_Rock_GetWander( const Mireo_Vector_3& xPoint )
{
    constexpr float FOLD_SIZE = 30, FOLD_DEPTH = 8, DIP_EAST = 0.14f, DIP_NORTH = -0.09f;
    const float fAlong = ( xPoint.x + 0.7f * xPoint.z ) / FOLD_SIZE, fDown = ( xPoint.y - 0.4f * xPoint.x ) / FOLD_SIZE;
    return { FOLD_DEPTH * Content_Noise{ 891 }.Smooth( fAlong, fDown ),
             FOLD_DEPTH * Content_Noise{ 895 }.Smooth( fAlong, fDown ) + DIP_EAST * xPoint.x + DIP_NORTH * xPoint.z };
}

Content_Colour Content_GetRockTint( const Mireo_Vector_3& xPoint )
{
    const auto [fX, fY, fZ] = xPoint;
    const Mireo_Vector_2 xWander = Content_Rock_GetWander( xPoint );
    const float fBed = Content_Noise{ 901 }.Fractal( ( fY + xWander.y ) / 9, ( fX + fZ ) / 70, 2 ) - 0.5f;
    const float fPatch = Content_Noise{ 902 }.Fractal( ( fX - 0.6f * fZ ) / 24, ( fY + 0.5f * fZ ) / 24, 2 ) - 0.5f;
    const float fRun = Content_Noise{ 903 }.Fractal( ( fX + fZ ) / 7, ( fX - fZ ) / 7 + fY / 60, 2 );
    const float fWet = Content_SmoothStep( 0.55f, 0.72f, fRun ) * Content_SmoothStep( -0.1f, 0.1f, fPatch );
    return Content_Mix( Content_Rgb( 0xE8F0FF ), Content_Rgb( 0xFFF4E0 ), 0.5f + 2 * fPatch )
        .Lit( ( 0.86f + 0.9f * fBed + 0.5f * fPatch ) * ( 1 - 0.5f * fWet ) );
}

Content_Cliff::Content_Cliff() : m_xFace( Content_PaintRock().Halved() ) {}

Content_Colour Content_Cliff::GetFace( const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xNormal ) const
{
    const Mireo_Vector_2 xWander = Content_Rock_GetWander( xPoint );
    const auto fnSample = [&]( Mireo_Vector_2 xPlace ) {
        const Mireo_Vector_2 xTexel =
            ( xPlace + xWander ) * ( float( m_xFace.GetWidth() ) / Content_GetRepeatLength( CONTENT_SURFACE_ROCK ) );
        const int iX = int( std::floor( xTexel.x ) ), iY = int( std::floor( xTexel.y ) ), iWrap = m_xFace.GetWidth() - 1;
        const auto fnRow = [&]( int iRow ) {
            return Content_Mix( m_xFace.At( iX & iWrap, iRow & iWrap ), m_xFace.At( ( iX + 1 ) & iWrap, iRow & iWrap ),
                                xTexel.x - float( iX ) );
        };
        return Content_Mix( fnRow( iY ), fnRow( iY + 1 ), xTexel.y - float( iY ) );
    };
    Content_Colour xSum = Content_Grey( 0, 0 );
    float fWeights = 0;
    const auto [fX, fY, fZ] = xPoint;
    for ( const auto& [fFacing, xPlace] : { std::pair( std::abs( xNormal.x ), Mireo_Vector_2{ fZ, fY } ),
                                            { std::abs( xNormal.z ), Mireo_Vector_2{ fX, fY } },
                                            { 0.8f * std::abs( xNormal.y ), Mireo_Vector_2{ fX, fZ } } } )
    {
        if ( fFacing < 0.3f )
            continue;
        const Content_Colour xFace = fnSample( xPlace );
        const float fWeight = std::pow( fFacing * ( 0.5f + xFace.g ), 10.0f );
        xSum = xSum + xFace * fWeight;
        fWeights += fWeight;
    }
    const Content_Colour xFace = xSum * ( 1 / fWeights );
    return xFace.Tinted( Content_GetRockTint( xPoint ) );
}

void Content_WrapInRock( std::span<Content_Vertex, 3> axCorners, float fFineness )
{
    const Mireo_Vector_3& xFoot = axCorners[0].m_xPosition;
    const auto [fEast, fDown, fNorth] =
        Mireo_Vector_3::CrossProduct( axCorners[1].m_xPosition - xFoot, axCorners[2].m_xPosition - xFoot );
    const bool bFromAbove = std::abs( fDown ) > 1.6f * std::hypot( fEast, fNorth );
    for ( Content_Vertex& xCorner : axCorners )
    {
        const auto& [fX, fY, fZ] = xCorner.m_xPosition;
        const Mireo_Vector_2 xPlace =
            bFromAbove ? Mireo_Vector_2{ fX, fZ } : Mireo_Vector_2{ std::abs( fEast ) > std::abs( fNorth ) ? fZ : fX, fY };
        xCorner.m_xUV = ( xPlace + Content_Rock_GetWander( xCorner.m_xPosition ) ) *
                        ( fFineness / Content_GetRepeatLength( CONTENT_SURFACE_ROCK ) );
    }
}

void Content_AddCrag( const Content_Site& xSite, Mireo_Vector_2 xHalfSize, float fHeight, const Content_Colour& xCover )
{
    constexpr int SIDES = 7;
    constexpr float FOOTING = 1.5f;
    constexpr float FINENESS = 2.5f; // one may stand right beside it
    constexpr struct
    {
        float m_fRadius, m_fHeight, m_fCovered;
    } axRINGS[] = { { 1.08f, 0, 0 }, { 0.92f, 0.48f, 0 }, { 0.6f, 0.86f, 0.75f }, { 0, 1, 1 } };

    const Mireo_Vector_3 xFoot = xSite.ToWorld( {} );
    Content_Random xRandom( uint32_t( int( xFoot.x * 10 ) * 7919 + int( xFoot.z * 10 ) ) );
    const Mireo_Vector_2 xSummit = { 0.2f * xRandom.Between( -1, 1 ), 0.2f * xRandom.Between( -1, 1 ) };
    std::array<std::array<Mireo_Vector_3, SIDES>, std::size( axRINGS )> aaxRings;
    for ( size_t uRing = 0; uRing < aaxRings.size(); ++uRing )
    {
        const auto [fRadius, fUp, fCovered] = axRINGS[uRing];
        for ( int i = 0; i < SIDES; ++i )
        {
            const Mireo_Vector_2 xOut =
                xSummit * fUp + Content_Polar( Mireo_Maths::Deg360 * ( float( i ) + xRandom.Between( -0.3f, 0.3f ) ) / SIDES,
                                               fRadius * xRandom.Between( 0.82f, 1.1f ) );
            const float fRough = fRadius > 0 ? xRandom.Between( 0.85f, 1.15f ) : 1;
            aaxRings[uRing][i] = { xOut.x * xHalfSize.x, fUp > 0 ? fHeight * fUp * fRough : -FOOTING, xOut.y * xHalfSize.y };
        }
    }

    Content_Piece xPiece{ CONTENT_ROCK, {} };
    const float fShade = xRandom.Between( 0.9f, 1.1f );
    const auto fnAdd = [&]( std::initializer_list<std::pair<size_t, int>> axPlaces ) {
        std::vector<Content_Vertex> axCorners;
        for ( const auto& [uRing, iSide] : axPlaces )
        {
            axCorners.push_back( { xSite.ToWorld( aaxRings[uRing][iSide % SIDES] ) } );
            xPiece.m_axTints.push_back(
                Content_Mix( Content_Grey( fShade ), Content_CoverRock( xCover ), axRINGS[uRing].m_fCovered ) );
        }
        Content_WrapInRock( std::span<Content_Vertex, 3>( axCorners ), FINENESS );
        xPiece.m_xMesh.AddPolygon( axCorners );
    };
    for ( int i = 1; i + 1 < SIDES; ++i )
        fnAdd( { { 0, 0 }, { 0, i + 1 }, { 0, i } } ); // it may stand out of a steep slope
    for ( int i = 0; i < SIDES; ++i )
    {
        for ( size_t uRing = 0; uRing + 1 < aaxRings.size(); ++uRing )
        {
            fnAdd( { { uRing, i }, { uRing, i + 1 }, { uRing + 1, i } } );
            if ( axRINGS[uRing + 1].m_fRadius > 0 )
                fnAdd( { { uRing, i + 1 }, { uRing + 1, i + 1 }, { uRing + 1, i } } );
        }
    }
    xSite.GetScene().Add( std::move( xPiece ) );
}

void Content_AddBoulder( const Content_Site& xSite )
{
    Content_AddCrag( xSite, { 1.2f, 1.05f }, 1.05f );
    Content_AddCrag( xSite.At( { 1.1f, 0, -0.5f }, 25 ), { 0.8f, 0.7f }, 0.55f );
}
