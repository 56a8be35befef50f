#include "Levels/Content_Rock.h"

#include "Toolkit/Content_Noise.h"
#include "Toolkit/Content_Shape.h"

// The beds dip to one side, and all is drawn out here and pushed together there: so the texture comes back nowhere in a row.
static Mireo_Vector_2 Content_Rock_GetWander( const Mireo_Vector_3& xPoint )
{
    constexpr float FOLD_SIZE = 30, FOLD_DEPTH = 5, DIP_EAST = 0.14f, DIP_NORTH = -0.09f;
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
    return Content_Mix( Content_Rgb( 0xE8F0FF ), Content_Rgb( 0xFFF4E0 ), 0.5f + 2 * fPatch )
        .Lit( 0.86f + 0.9f * fBed + 0.5f * fPatch );
}

Content_Cliff::Content_Cliff() : m_axFaces{ Content_PaintCliff() }
{
    while ( m_axFaces.back().GetWidth() > 16 )
        m_axFaces.push_back( m_axFaces.back().Halved() );
}

Content_Colour Content_Cliff::GetFace( const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xNormal, float fTexel ) const
{
    // Metres along the slope's contour and up it; the wander hides where the picture begins again. Who looks along a wall sees it
    // pushed together: beds that are wider than high still are rock then, where round patches would be upright streaks.
    constexpr float REPEAT_ALONG = 80, REPEAT_UP = 40;
    size_t uFace = 0;
    while ( uFace + 1 < m_axFaces.size() && REPEAT_UP / float( m_axFaces[uFace].GetHeight() ) < 0.75f * fTexel )
        ++uFace;
    const Content_Image& xPicture = m_axFaces[uFace];
    const Mireo_Vector_2 xWander = Content_Rock_GetWander( xPoint );
    const auto fnSample = [&]( Mireo_Vector_2 xPlace ) {
        const float fX = ( xPlace.x + xWander.x ) * float( xPicture.GetWidth() ) / REPEAT_ALONG,
                    fY = ( xPlace.y + xWander.y ) * float( xPicture.GetHeight() ) / REPEAT_UP;
        const int iX = int( std::floor( fX ) ), iY = int( std::floor( fY ) ), iWrap = xPicture.GetWidth() - 1;
        const auto fnRow = [&]( int iRow ) {
            return Content_Mix( xPicture.At( iX & iWrap, iRow & iWrap ), xPicture.At( ( iX + 1 ) & iWrap, iRow & iWrap ),
                                fX - float( iX ) );
        };
        return Content_Mix( fnRow( iY ), fnRow( iY + 1 ), fY - float( iY ) );
    };
    Content_Colour xSum = Content_Grey( 0, 0 );
    float fWeights = 0;
    const auto [fX, fY, fZ] = xPoint;
    for ( const auto& [fFacing, xPlace] : { std::pair( std::abs( xNormal.x ), Mireo_Vector_2{ fZ, fY } ),
                                            { std::abs( xNormal.z ), Mireo_Vector_2{ fX, fY } },
                                            { 0.8f * std::abs( xNormal.y ), Mireo_Vector_2{ 2 * fX, fZ } } } )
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

namespace
{
// A plane that a rock has broken along. Points are a site's.
struct Rock_Cut
{
    Mireo_Vector_3 m_xNormal; // outwards
    float m_fOut;             // from the site's origin

    Rock_Cut( const Mireo_Vector_3& xNormal, const Mireo_Vector_3& xThrough )
        : m_xNormal( xNormal.Normalised() ), m_fOut( Mireo_Vector_3::DotProduct( m_xNormal, xThrough ) )
    {
    }
    float GetDistance( const Mireo_Vector_3& xPoint ) const { return Mireo_Vector_3::DotProduct( m_xNormal, xPoint ) - m_fOut; }
    float GetHeight( Mireo_Vector_2 xPlace ) const
    {
        return ( m_fOut - m_xNormal.x * xPlace.x - m_xNormal.z * xPlace.y ) / m_xNormal.y;
    }
};

std::vector<Mireo_Vector_3> Rock_Clip( const std::vector<Mireo_Vector_3>& axCorners, const Rock_Cut& xCut )
{
    std::vector<Mireo_Vector_3> axKept;
    for ( size_t u = 0; u < axCorners.size(); ++u )
    {
        const Mireo_Vector_3 &xFrom = axCorners[u], &xTo = axCorners[( u + 1 ) % axCorners.size()];
        const float fFrom = xCut.GetDistance( xFrom ), fTo = xCut.GetDistance( xTo );
        if ( fFrom <= 0 )
            axKept.push_back( xFrom );
        if ( ( fFrom < 0 && fTo > 0 ) || ( fFrom > 0 && fTo < 0 ) )
            axKept.push_back( xFrom + ( xTo - xFrom ) * ( fFrom / ( fFrom - fTo ) ) );
    }
    return axKept;
}

// Snow on a rock lies higher than its flat top, which comes first, and hangs over the edge, here more and there less. It is only
// seen: from above a white top without relief would look like a piece missing.
class Rock_Cover
{
public:
    Rock_Cover( const Content_Site& xSite, std::span<const Rock_Cut> axCuts, Mireo_Vector_2 xHalfSize )
        : m_xSite( xSite ), m_xTop( axCuts.front() ), m_axSides( axCuts.subspan( 1 ) ), m_xHalfSize( xHalfSize ),
          m_fSize( std::min( xHalfSize.x, xHalfSize.y ) )
    {
    }

    void Add( const Content_Finish& xFinish ) const
    {
        constexpr Row ROWS[] = { { 1, 1, -0.1f }, { 0.8f, 1, 0.85f }, { 0.15f, 1, 0.85f }, { 0, 0.75f, 0.95f }, { 0, 0, 1 } };
        std::vector<Content_Vertex> axVertices;
        for ( const Row& xRow : ROWS )
        {
            for ( int i = 0; i <= COLUMNS; ++i )
            {
                const Mireo_Vector_3 xPoint = GetPoint( xRow, GetWayOut( FindColumn( xRow, float( i % COLUMNS ) ) ) );
                axVertices.push_back( { m_xSite.ToWorld( xPoint ),
                                        Mireo_Vector_2{ xPoint.x, xPoint.z } / Content_GetRepeatLength( xFinish.m_eSurface ) } );
            }
        }
        Content_Piece xCover{ xFinish.Intangible(), {} };
        xCover.m_xMesh.AddGrid( axVertices, COLUMNS + 1 );
        m_xSite.GetScene().Add( std::move( xCover ) );
    }

private:
    static constexpr int COLUMNS = 24;

    struct Row
    {
        float m_fDown, m_fOut, m_fThickness; // shares
    };
    struct Rim
    {
        float m_fReach; // to where the sides lie so far below the top's plane
        const Rock_Cut* m_pxSide;
    };

    // Closer to each other where a long rock bends more.
    Mireo_Vector_2 GetWayOut( float fColumn ) const
    {
        const Mireo_Vector_2 xRound = Content_Polar( Mireo_Maths::Deg360 * fColumn / COLUMNS, 1 );
        return Mireo_Vector_2{ xRound.x * m_xHalfSize.x, xRound.y * m_xHalfSize.y }.Normalised();
    }

    // A corner of the rock has a column of its own, or it would stick out between two.
    float FindColumn( const Row& xRow, float fColumn ) const
    {
        constexpr int HALVINGS = 12;
        const auto fnGetSide = [&]( float fAt ) { return FindRim( xRow, GetWayOut( fAt ) ).m_pxSide; };
        float fBefore = fColumn - 0.5f, fAfter = fColumn + 0.5f;
        const Rock_Cut* const pxBefore = fnGetSide( fBefore );
        if ( fnGetSide( fAfter ) == pxBefore )
            return fColumn;
        for ( int iHalving = 0; iHalving < HALVINGS; ++iHalving )
        {
            fColumn = ( fBefore + fAfter ) / 2;
            ( fnGetSide( fColumn ) == pxBefore ? fBefore : fAfter ) = fColumn;
        }
        return fColumn;
    }

    Mireo_Vector_3 GetPoint( const Row& xRow, Mireo_Vector_2 xOut ) const
    {
        const Mireo_Vector_2 xPlace = xOut * ( xRow.m_fOut * FindRim( xRow, xOut ).m_fReach );
        const float fHeight = m_xTop.GetHeight( xPlace ) - GetDrop( xRow, xOut ) + ( 1 - xRow.m_fDown ) * GetThickness( xRow );
        return { xPlace.x, fHeight, xPlace.y };
    }

    Rim FindRim( const Row& xRow, Mireo_Vector_2 xOut ) const
    {
        const float fThickness = GetThickness( xRow ), fDrop = GetDrop( xRow, xOut );
        Rim xRim{ std::numeric_limits<float>::max(), nullptr };
        for ( const Rock_Cut& xSide : m_axSides )
        {
            const float fAbove = xSide.GetHeight( {} ) - m_xTop.GetHeight( {} );
            const float fFall = fAbove - ( xSide.GetHeight( xOut ) - m_xTop.GetHeight( xOut ) ); // on each metre
            const float fReach = ( fAbove + fThickness / xSide.m_xNormal.y + fDrop ) / fFall;
            if ( fFall > 0 && fReach < xRim.m_fReach )
                xRim = { fReach, &xSide };
        }
        return xRim;
    }

    float GetDrop( const Row& xRow, Mireo_Vector_2 xOut ) const
    {
        constexpr float LEAST = 0.06f, UNEVEN = 0.36f; // of the rock's size
        const Mireo_Vector_3 xFoot = m_xSite.ToWorld( {} );
        const float fUneven = Content_Noise{ 911 }.Smooth( xFoot.x + 1.5f * xOut.x, xFoot.z + 1.5f * xOut.y );
        return xRow.m_fDown * ( LEAST + UNEVEN * fUneven ) * m_fSize;
    }

    float GetThickness( const Row& xRow ) const
    {
        constexpr float THICKNESS = 0.09f; // of the rock's size
        return xRow.m_fThickness * THICKNESS * m_fSize;
    }

    const Content_Site& m_xSite;
    const Rock_Cut& m_xTop;
    std::span<const Rock_Cut> m_axSides;
    Mireo_Vector_2 m_xHalfSize;
    float m_fSize;
};
}

// That of the top comes first.
static std::vector<Rock_Cut> Content_Rock_MakeCuts( Mireo_Vector_2 xHalfSize, float fHeight, Content_Random& xRandom )
{
    constexpr int SIDES = 7, SHOULDERS = 5;
    std::vector<Rock_Cut> axCuts = { { { xRandom.Between( -0.2f, 0.2f ), 1, xRandom.Between( -0.2f, 0.2f ) },
                                       { 0, fHeight, 0 } } };
    const auto fnCut = [&]( int iSide, int iSides, float fUp, float fOut, float fAtHeight ) {
        const Mireo_Vector_2 xOut =
            Content_Polar( Mireo_Maths::Deg360 * ( float( iSide ) + xRandom.Between( -0.3f, 0.3f ) ) / float( iSides ), 1 );
        const Mireo_Vector_2 xFacing = Mireo_Vector_2{ xOut.x / xHalfSize.x, xOut.y / xHalfSize.y }.Normalised();
        axCuts.push_back( { { xFacing.x, fUp, xFacing.y },
                            { xOut.x * xHalfSize.x * fOut, fAtHeight * fHeight, xOut.y * xHalfSize.y * fOut } } );
    };
    // A tall one with the sides of a low one would be a pyramid.
    constexpr float MOST_LEAN = 0.45f, MOST_LOST = 0.5f; // on each side, up to its top
    const float fMostLean = std::min( MOST_LEAN, MOST_LOST * std::min( xHalfSize.x, xHalfSize.y ) / fHeight );
    for ( int i = 0; i < SIDES; ++i )
    {
        const float fUp = xRandom.Between( 0.05f, MOST_LEAN ) * fMostLean / MOST_LEAN;
        fnCut( i, SIDES, fUp, xRandom.Between( 0.78f, 0.9f ), 0 );
    }
    for ( int i = 0; i < SHOULDERS; ++i )
    {
        const float fUp = xRandom.Between( 0.6f, 0.95f ); // too steep to be walked up
        fnCut( i, SHOULDERS, fUp, xRandom.Between( 0.6f, 0.8f ), 0.88f );
    }
    return axCuts;
}

// What is left between the cuts; its bottom is open, and lies so far below the site.
static void Content_Rock_AddBlock( const Content_Site& xSite, std::span<const Rock_Cut> axCuts, float fFooting,
                                   Content_Random& xRandom, const std::optional<Content_Finish>& xCover )
{
    constexpr float COVERED = 0.75f; // how far a face looks up that holds a cover
    Content_Piece xRock{ CONTENT_ROCK, {} }, xTop{ xCover.value_or( CONTENT_ROCK ), {} };
    const float fShade = xRandom.Between( 0.88f, 1.08f );
    for ( const Rock_Cut& xCut : axCuts )
    {
        // Along the face's contour, and up it.
        const Mireo_Vector_3 xAlong = Mireo_Vector_3::CrossProduct( Mireo_Vector_3{ 0, 1, 0 }, xCut.m_xNormal ).Normalised(),
                             xUp = Mireo_Vector_3::CrossProduct( xCut.m_xNormal, xAlong );
        constexpr float WIDE = 50;
        const Mireo_Vector_3 xFoot = xCut.m_xNormal * xCut.m_fOut;
        std::vector<Mireo_Vector_3> axFace = { xFoot - ( xAlong + xUp ) * WIDE, xFoot - ( xAlong - xUp ) * WIDE,
                                               xFoot + ( xAlong + xUp ) * WIDE, xFoot + ( xAlong - xUp ) * WIDE };
        for ( const Rock_Cut& xOther : axCuts )
        {
            if ( &xOther != &xCut )
                axFace = Rock_Clip( axFace, xOther );
        }
        axFace = Rock_Clip( axFace, { { 0, -1, 0 }, { 0, -fFooting, 0 } } );
        if ( axFace.size() < 3 )
            continue;

        const bool bCovered = xCover && xCut.m_xNormal.y > COVERED;
        const Mireo_Vector_2 xShift{ xRandom.Between( 0, 1 ), xRandom.Between( 0, 1 ) };
        Content_Piece& xPiece = bCovered ? xTop : xRock;
        std::vector<Content_Vertex> axCorners;
        for ( const Mireo_Vector_3& xPoint : axFace )
        {
            const Mireo_Vector_2 xPlace{ Mireo_Vector_3::DotProduct( xPoint, xAlong ),
                                         -Mireo_Vector_3::DotProduct( xPoint, xUp ) };
            axCorners.push_back(
                { xSite.ToWorld( xPoint ), xShift + xPlace / Content_GetRepeatLength( xPiece.m_xFinish.m_eSurface ) } );
            xPiece.m_axTints.push_back( Content_Grey( bCovered ? 1 : fShade ) );
        }
        xPiece.m_xMesh.AddPolygon( axCorners );
    }
    for ( Content_Piece* pxPiece : { &xRock, &xTop } )
    {
        if ( !pxPiece->m_xMesh.m_axTriangles.empty() )
            xSite.GetScene().Add( std::move( *pxPiece ) );
    }
}

void Content_AddCrag( const Content_Site& xSite, Mireo_Vector_2 xHalfSize, float fHeight,
                      const std::optional<Content_Finish>& xCover )
{
    constexpr float TALL = 3; // such a rock is several, leaning on each other
    Content_Random xRandom = xSite.GetChance();
    const Mireo_Vector_2 xMiddle = fHeight < TALL ? xHalfSize : xHalfSize * 0.8f;
    const float fFooting = 1.5f + 1.5f * std::max( xMiddle.x, xMiddle.y ); // it may stand on a slope, with all its parts
    const std::vector<Rock_Cut> axCuts = Content_Rock_MakeCuts( xMiddle, fHeight, xRandom );
    Content_Rock_AddBlock( xSite, axCuts, fFooting, xRandom, xCover );
    if ( xCover ) // those beside it are mostly inside it: what lay on theirs would come out of its walls in white splinters
        Rock_Cover( xSite, axCuts, xMiddle ).Add( *xCover );
    for ( const float fSide : { -1.0f, 1.0f } )
    {
        if ( fHeight < TALL )
            continue;
        const Mireo_Vector_3 xBeside{ fSide * xHalfSize.x * xRandom.Between( 0.3f, 0.38f ), 0,
                                      xHalfSize.y * xRandom.Between( -0.25f, 0.25f ) };
        const float fTurn = xRandom.Between( -35, 35 ), fShare = xRandom.Between( 0.48f, 0.56f ),
                    fLower = xRandom.Between( 0.45f, 0.75f );
        Content_Rock_AddBlock( xSite.At( xBeside, fTurn ), Content_Rock_MakeCuts( xHalfSize * fShare, fHeight * fLower, xRandom ),
                               fFooting, xRandom, {} );
    }
}

// The smaller one stands close: nobody may be led into a notch between them that is too narrow for his body.
void Content_AddBoulder( const Content_Site& xSite )
{
    Content_AddCrag( xSite, { 1.2f, 1.05f }, 1.05f );
    Content_AddCrag( xSite.At( { 0.75f, 0, -0.3f }, 25 ), { 0.8f, 0.7f }, 0.55f );
}
