#include "Levels/Content_Relief.h"

#include "Levels/Content_Land.h"
#include "Levels/Content_Rock.h"
#include "Toolkit/Content_Noise.h"

namespace
{
struct Point
{
    Mireo_Vector_3 m_xPosition;
    float m_fOut; // metres from the slope; below 0 that covers it
};

float GetSlope( const Mireo_Vector_3& xNormal )
{
    return Mireo_Vector_2{ xNormal.x, xNormal.z }.Magnitude() / -xNormal.y;
}

// Up to 1; below 0 the slope covers the rock. Blocks stand upright in their beds: so they come out of the slope more and more up
// to an edge, where the next bed begins further back.
float GetShape( const Mireo_Vector_3& xPoint, float fBed )
{
    constexpr float DIP_EAST = 0.14f, DIP_NORTH = -0.1f, FOLDS = 1.2f, BLOCKS = 0.9f;
    constexpr float FAR = 100; // noise wants no numbers below 0
    const float fX = FAR + xPoint.x / fBed, fZ = FAR + xPoint.z / fBed;
    const float fHeight =
        FAR - xPoint.y / fBed + DIP_EAST * fX + DIP_NORTH * fZ + FOLDS * Content_Noise{ 911 }.Smooth( fX / 4, fZ / 4 );
    const float fBlock = Content_Noise{ 912 + uint32_t( fHeight ) }.Cells( BLOCKS * fX, BLOCKS * fZ ).m_fValue;
    return 0.45f * ( fHeight - std::floor( fHeight ) ) + 0.85f * fBlock - 0.3f;
}

// The part of a facet that the slope doesn't hide. Rock is drawn before the ground, so the rest would be painted for nothing.
std::vector<Mireo_Vector_3> GetUncovered( const std::array<Point, 3>& axFacet )
{
    constexpr float SUNK = 0.1f; // metres, so that no gap shows
    std::vector<Mireo_Vector_3> axCorners;
    for ( size_t u = 0; u < axFacet.size(); ++u )
    {
        const Point &xFrom = axFacet[u], &xTo = axFacet[( u + 1 ) % axFacet.size()];
        const float fFrom = xFrom.m_fOut + SUNK, fTo = xTo.m_fOut + SUNK;
        if ( fFrom > 0 )
            axCorners.push_back( xFrom.m_xPosition );
        if ( ( fFrom > 0 ) != ( fTo > 0 ) )
            axCorners.push_back( Content_Mix( xFrom.m_xPosition, xTo.m_xPosition, fFrom / ( fFrom - fTo ) ) );
    }
    return axCorners;
}

class Maker
{
public:
    Maker( const Content_Land& xLand, const Content_Relief& xRelief ) : m_xLand( xLand ), m_xRelief( xRelief ) {}

    // At a cliff's foot normals are gentle, for they are shared with the ground before it: relief would end half way down.
    Point MakePoint( const Mireo_Vector_3& xOnSlope, const Mireo_Vector_3& xNormal, bool bBelowRelief ) const
    {
        constexpr float VERGE = 1.5f, EVERYWHERE = 0.3f;
        const Content_Region& xRegion = m_xLand.GetRegion();
        const Mireo_Vector_2 xPlace = xRegion.GetPlace( xOnSlope );
        const float fSlope = GetSlope( xNormal );
        const float fBesideRoad = Content_SmoothStep( VERGE, 2 * VERGE, xRegion.GetDistanceToRoad( xPlace ) );
        const float fBare =
            Content_SmoothStep( m_xRelief.m_fLeastSlope, m_xRelief.m_fLeastSlope + 0.3f, fSlope ) * fBesideRoad *
            std::max( Content_SmoothStep( 0.05f, 0.4f, xRegion.GetRockShare( xPlace ) ), Content_SmoothStep( 1, 1.3f, fSlope ) );
        const bool bHasSkin = m_xRelief.m_bInReach && bBelowRelief;
        const float fSkin = bHasSkin ? GetSkin( xOnSlope, fBesideRoad ) : -1;
        if ( fBare <= 0 )
            return { xOnSlope + xNormal * fSkin, fSkin };
        const float fShape = GetShape( xOnSlope, m_xRelief.m_fBed ) + fBare - 1 +
                             EVERYWHERE * ( m_xRelief.m_bInReach ? Content_SmoothStep( 1.2f, 1.6f, fSlope ) : 1 );

        // Where the fine ground ends, that of the hills goes on.
        constexpr float SEAM_SHAPE = 0.3f, SEAM_WIDTH = 5;
        const float fFromSeam = std::abs( xRegion.m_xGround.GetDistance( xPlace ) ) / SEAM_WIDTH;
        const float fOut =
            std::max( Content_Mix( SEAM_SHAPE + fBare - 1, fShape * GetMost( xPlace ), Content_Saturate( fFromSeam ) ), fSkin );
        return { xOnSlope + xNormal * fOut, fOut };
    }

    void AddFacet( const Point& xA, const Point& xB, const Point& xC )
    {
        constexpr float REPEAT = 7, COLOUR = 0.6f, CONTRAST = 0.25f, LEVEL = 0.75f;
        if ( std::max( { xA.m_fOut, xB.m_fOut, xC.m_fOut } ) <= 0 )
            return;
        const Mireo_Vector_3 xNormal =
            Mireo_Vector_3::CrossProduct( xB.m_xPosition - xA.m_xPosition, xC.m_xPosition - xA.m_xPosition ).Normalised();
        std::vector<Content_Vertex> axCorners;
        for ( const Mireo_Vector_3& xPoint : GetUncovered( { xA, xB, xC } ) )
        {
            const auto [fX, fY, fZ] = xPoint;
            const Mireo_Vector_2 xAcross = -xNormal.y > LEVEL                              ? Mireo_Vector_2{ fX, fZ }
                                           : std::abs( xNormal.x ) > std::abs( xNormal.z ) ? Mireo_Vector_2{ fZ, fY }
                                                                                           : Mireo_Vector_2{ fX, fY };
            axCorners.push_back( { xPoint, xAcross / REPEAT } );

            // In the shade all faces would be the same.
            const float fLight = 1 + CONTRAST * ( xNormal.x - xNormal.y );
            m_xRock.m_axTints.push_back(
                Content_Mix( Content_Grey( 0.8f ), Content_GetRockTint( xPoint ), COLOUR ).Lit( fLight ) );
        }
        m_xRock.m_xMesh.AddPolygon( axCorners );
    }

    // True when rock hides all of it, and goes on beyond its edges.
    bool AddTriangle( const Content_Vertex& xA, const Content_Vertex& xB, const Content_Vertex& xC )
    {
        const float fSteepestCorner =
            std::max( { GetSlope( xA.m_xNormal ), GetSlope( xB.m_xNormal ), GetSlope( xC.m_xNormal ) } );
        const bool bSnow = !m_xLand.GetRegion().m_xColours.m_bGrit;
        const bool bBelowRelief = bSnow || fSteepestCorner > m_xRelief.m_fLeastSlope + 0.1f;
        std::array<Point, 3> axCorners, axMiddles;
        const std::array apxVertices = { &xA, &xB, &xC };
        for ( size_t u = 0; u < 3; ++u )
        {
            const Content_Vertex &xHere = *apxVertices[u], &xNext = *apxVertices[( u + 1 ) % 3];
            axCorners[u] = MakePoint( xHere.m_xPosition, xHere.m_xNormal.Normalised(), bBelowRelief );
            axMiddles[u] = MakePoint( ( xHere.m_xPosition + xNext.m_xPosition ) / 2,
                                      ( xHere.m_xNormal + xNext.m_xNormal ).Normalised(), bBelowRelief );
        }

        // Where an edge is nearly straight its middle isn't needed, and its neighbour does without it, too.
        std::vector<Point> axOutline;
        size_t uFirstMiddle = 0;
        for ( size_t u = 0; u < 3; ++u )
        {
            axOutline.push_back( axCorners[u] );
            const Mireo_Vector_3 xStraight = ( axCorners[u].m_xPosition + axCorners[( u + 1 ) % 3].m_xPosition ) / 2;
            if ( ( axMiddles[u].m_xPosition - xStraight ).Magnitude() < m_xRelief.m_fEvenness )
                continue;
            uFirstMiddle = uFirstMiddle == 0 ? axOutline.size() : uFirstMiddle;
            axOutline.push_back( axMiddles[u] );
        }
        if ( axOutline.size() == 6 )
        {
            AddFacet( axMiddles[0], axMiddles[1], axMiddles[2] );
            for ( size_t u = 0; u < 3; ++u )
                AddFacet( axMiddles[( u + 2 ) % 3], axCorners[u], axMiddles[u] );
        }
        else // from a middle, if there is any: no facet is a mere line
        {
            std::ranges::rotate( axOutline, axOutline.begin() + ptrdiff_t( uFirstMiddle ) );
            for ( size_t u = 2; u < axOutline.size(); ++u )
                AddFacet( axOutline[0], axOutline[u - 1], axOutline[u] );
        }
        const auto fnIsOut = []( const Point& x ) { return x.m_fOut > 0; };
        return bSnow && m_xRelief.m_bInReach && std::ranges::all_of( axOutline, fnIsOut );
    }

    Content_Piece TakeRock() { return std::move( m_xRock ); }

private:
    static constexpr float EDGE_RISE = 0.6f; // where it rises less, a cliff ends
    static constexpr float CLIFF = 1.3f;     // and where more, it goes on

    // The ground's paint is drawn out down a slope: at least a thin skin covers what is painted as rock, and all that is steep.
    // It goes down into the ground steeply, or from afar light on the one would shine through the other.
    float GetSkin( const Mireo_Vector_3& xOnSlope, float fBesideRoad ) const
    {
        constexpr float THICKNESS = 0.07f, UNEVEN = 0.3f, COVERED = -1.2f; // where one can walk his feet must not sink in
        constexpr float JUST_COVERED = -0.03f;                             // at an edge its back would show from above
        const Mireo_Vector_2 xPlace = m_xLand.GetRegion().GetPlace( xOnSlope );
        const auto [fRise, fFall] = GetSteepest( xPlace );
        const bool bSnow = !m_xLand.GetRegion().m_xColours.m_bGrit;
        if ( !bSnow && fRise < EDGE_RISE && fFall > 1 )
            return JUST_COVERED;

        // By the place alone: were it by triangle, the next one would show the skin's open edge.
        const float fSlope = std::max( fRise, fFall ), fSteep = Content_SmoothStep( 1, 1.3f, fSlope );
        const float fRock = bSnow ? GetRockInSnow( xPlace, fSlope )
                                  : std::max( fSteep, Content_SmoothStep( 0, 0.1f, m_xLand.GetRegion().GetRockShare( xPlace ) ) );
        return Content_Mix( COVERED, THICKNESS + UNEVEN * fSteep * std::max( GetShape( xOnSlope, m_xRelief.m_fBed ), 0.0f ),
                            fBesideRoad * fRock );
    }

    // A single row of points, as on a low bank, would come out of its paint as a strip no wider than a hand, and a single one
    // that stays covered would be a blurred hole. On a cliff even a strip is better than paint.
    float GetRockInSnow( Mireo_Vector_2 xPlace, float fSlope ) const
    {
        constexpr float EDGE_BEND = 0.3f, SHOWS = 0.9f;
        constexpr int ENOUGH = 5; // of nine
        const float fSteep = GetSteepRock( xPlace, Mireo_Maths::LargeFloat ), fRock = GetSteepRock( xPlace, EDGE_BEND );
        if ( fSteep < SHOWS || ( fRock > SHOWS && fSlope > CLIFF ) )
            return fRock;

        const Content_Region& xRegion = m_xLand.GetRegion();
        const float fStep = xRegion.m_fSquareSize / float( 2 * xRegion.m_iCellsOfSquare );
        const float fHeight = m_xLand.GetHeight( xPlace );
        int iShown = 0;
        bool bAtEdge = false;
        for ( const float fEast : { -fStep, 0.0f, fStep } )
        {
            for ( const float fNorth : { -fStep, 0.0f, fStep } )
            {
                const Mireo_Vector_2 xBeside = xPlace + Mireo_Vector_2{ fEast, fNorth };
                const bool bShows = GetSteepRock( xBeside, EDGE_BEND ) > SHOWS;
                iShown += bShows;
                bAtEdge |= !bShows && m_xLand.GetHeight( xBeside ) > fHeight;
            }
        }
        if ( fRock > SHOWS )
            return iShown < ENOUGH ? 0 : fRock;
        return iShown < ENOUGH || bAtEdge ? fRock : fSteep;
    }

    // Where the land falls so much more than it rises there is none: it is a cliff's edge.
    float GetSteepRock( Mireo_Vector_2 xPlace, float fEdgeBend ) const
    {
        const auto [fRise, fFall] = GetSteepest( xPlace );
        const float fSteep = Content_SmoothStep( 0.8f, 0.95f, std::max( fRise, fFall ) );
        if ( fSteep == 0 || fRise < EDGE_RISE || ( fRise < CLIFF && fFall > fRise + fEdgeBend ) )
            return 0;
        return fSteep * Content_SmoothStep( 0.4f, 0.6f, m_xLand.GetRegion().GetRockShare( xPlace ) );
    }

    // How much the land rises and falls to the steepest sides: a cliff's foot and its edge have but one of both.
    std::pair<float, float> GetSteepest( Mireo_Vector_2 xPlace ) const
    {
        constexpr float REACH = 1.5f;
        const float fHeight = m_xLand.GetHeight( xPlace );
        float fLowest = fHeight, fHighest = fHeight;
        for ( int i = 0; i < 8; ++i )
        {
            const float fBeside = m_xLand.GetHeight( xPlace + Content_Polar( Mireo_Maths::Deg360 * float( i ) / 8, REACH ) );
            fLowest = std::min( fLowest, fBeside );
            fHighest = std::max( fHighest, fBeside );
        }
        return { ( fHighest - fHeight ) / REACH, ( fHeight - fLowest ) / REACH };
    }

    // Less where men may stand at its foot, or above its edge.
    float GetMost( Mireo_Vector_2 xPlace ) const
    {
        constexpr float ARMS_LENGTH = 2.5f, CLOSE_BY = 0.3f;
        if ( !m_xRelief.m_bInReach )
            return m_xRelief.m_fMost;
        const float fHeight = m_xLand.GetHeight( xPlace );
        const auto [fRise, fFall] = GetSteepest( xPlace );
        float fGentlest = std::min( fRise, fFall );
        for ( int i = 0; i < 8; ++i )
        {
            const Mireo_Vector_2 xBeside = xPlace + Content_Polar( Mireo_Maths::Deg360 * float( i ) / 8, ARMS_LENGTH );
            if ( m_xLand.GetHeight( xBeside ) < fHeight )
                fGentlest = std::min( fGentlest, GetSlope( m_xLand.GetNormal( xBeside ) ) );
        }
        return Content_Mix( CLOSE_BY, m_xRelief.m_fMost, Content_SmoothStep( 1.2f, 1.6f, fGentlest ) );
    }

    const Content_Land& m_xLand;
    const Content_Relief& m_xRelief;
    Content_Piece m_xRock{ m_xRelief.m_bInReach ? CONTENT_ROCK.Passable() : CONTENT_ROCK.Intangible(), {} };
};
}

std::vector<bool> Content_AddRelief( const Content_Land& xLand, const Content_Mesh& xSlope, const Content_Relief& xRelief )
{
    constexpr float FAR_AWAY = 100; // beyond the fine ground the paint will do
    const Content_Region& xRegion = xLand.GetRegion();
    Maker xMaker( xLand, xRelief );
    std::vector<bool> abHidden;
    for ( const auto [uA, uB, uC] : xSlope.m_axTriangles )
    {
        const Content_Vertex& xA = xSlope.m_axVertices[uA];
        abHidden.push_back( xRegion.m_xGround.GetDistance( xRegion.GetPlace( xA.m_xPosition ) ) < FAR_AWAY &&
                            xMaker.AddTriangle( xA, xSlope.m_axVertices[uB], xSlope.m_axVertices[uC] ) );
    }
    Content_Piece xRock = xMaker.TakeRock();
    if ( !xRock.m_xMesh.m_axTriangles.empty() )
        xLand.GetMiddle().GetScene().Add( std::move( xRock ) );
    return abHidden;
}
