#include "Levels/Content_Plants.h"

#include "Toolkit/Content_Noise.h"
#include "Toolkit/Content_Shape.h"

namespace
{
constexpr Content_Finish PLANT_BARK = { CONTENT_SURFACE_WOOD, { 0.62f, 0.62f, 0.6f, 1 }, CONTENT_SHADING_COARSE };

// So high a trunk's foot narrows: above any step, also where the ground rises to it. Else whoever brushes past climbs it.
constexpr float PLANT_FOOT_HEIGHT = 1.0f; // metres

// Lengths are shares of the height.
struct Species
{
    float m_fCrownRadius, m_fCrownHalfHeight;
    float m_fTrunkRadius; // 0: no trunk
    int m_iBoughs;
    float m_fBoughRadius;
    Content_Colour m_xTint;
};

// clang-format off
constexpr Species s_axSpecies[] = // by Content_Species
{   // crown         trunk  boughs     tint
    { 0.38f, 0.37f, 0.036f, 30, 0.20f, { 1.0f, 1.02f, 1.00f, 1 } },
    { 0.48f, 0.33f, 0.036f, 18, 0.25f, { 1.10f, 1.08f, 1.00f, 1 } },
    { 0.12f, 0.44f, 0.018f, 28, 0.10f, { 0.90f, 0.96f, 1.00f, 1 } },
    { 0.70f, 0.62f, 0,      12, 0.51f, { 1.00f, 1.05f, 1.00f, 1 } },
};
// clang-format on

Content_Finish GetLeafy( Content_Surface eSurface, const Content_Colour& xTint )
{
    return { eSurface, xTint, CONTENT_SHADING_LEAFY, false };
}

// The normals point away from the plant's heart, so that it is lit as one round body and not as so many cards.
void AddVertex( Content_Mesh& xMesh, const Content_Site& xSite, const Mireo_Vector_3& xPoint, Mireo_Vector_2 xUV,
                const Mireo_Vector_3& xHeart )
{
    xMesh.m_axVertices.push_back( { xSite.ToWorld( xPoint ), xUV, xSite.DirectionToWorld( xPoint - xHeart ).Normalised() } );
}

// Seen from both sides.
void AddCard( Content_Mesh& xMesh, const Content_Site& xSite, const Content_Corners& axCorners, const Content_Picture& xPicture,
              const Mireo_Vector_3& xHeart )
{
    const auto u = uint32_t( xMesh.m_axVertices.size() );
    AddVertex( xMesh, xSite, axCorners[0], xPicture.GetUV( 0, 1 ), xHeart );
    AddVertex( xMesh, xSite, axCorners[1], xPicture.GetUV( 1, 1 ), xHeart );
    if ( axCorners[2] == axCorners[3] )
    {
        AddVertex( xMesh, xSite, axCorners[2], xPicture.GetUV( 0.5f, 0 ), xHeart );
        xMesh.m_axTriangles.insert( xMesh.m_axTriangles.end(), { { u, u + 1, u + 2 }, { u + 2, u + 1, u } } );
        return;
    }
    AddVertex( xMesh, xSite, axCorners[2], xPicture.GetUV( 1, 0 ), xHeart );
    AddVertex( xMesh, xSite, axCorners[3], xPicture.GetUV( 0, 0 ), xHeart );
    xMesh.m_axTriangles.insert( xMesh.m_axTriangles.end(),
                                { { u, u + 1, u + 3 }, { u + 3, u + 1, u + 2 }, { u + 3, u + 2, u }, { u, u + 2, u + 1 } } );
}

// The same with a middle that stands out: from wherever one looks, only a part is seen from the edge and drawn out into streaks.
void AddDome( Content_Mesh& xMesh, const Content_Site& xSite, const Content_Corners& axCorners, const Mireo_Vector_3& xMiddle,
              const Content_Picture& xPicture, const Mireo_Vector_3& xHeart )
{
    const auto uMiddle = uint32_t( xMesh.m_axVertices.size() );
    AddVertex( xMesh, xSite, xMiddle, xPicture.GetUV( 0.5f, 0.5f ), xHeart );
    for ( uint32_t u = 0; u < 4; ++u )
    {
        AddVertex( xMesh, xSite, axCorners[u], xPicture.GetUV( u == 1 || u == 2 ? 1.0f : 0.0f, u < 2 ? 1.0f : 0.0f ), xHeart );
        const uint32_t uHere = uMiddle + 1 + u, uNext = uMiddle + 1 + ( u + 1 ) % 4;
        xMesh.m_axTriangles.insert( xMesh.m_axTriangles.end(), { { uHere, uNext, uMiddle }, { uMiddle, uNext, uHere } } );
    }
}

void AddCrossedCards( const Content_Site& xSite, const Content_Picture& xPicture, const Content_Corners& axCorners,
                      const Content_Colour& xTint )
{
    Content_Piece xPiece{ GetLeafy( CONTENT_SURFACE_SPRIGS, xTint ), {} };
    const float fFirstTurn = xSite.GetChance().Between( 0, 180 );
    for ( const float fTurn : { fFirstTurn, fFirstTurn + 90 } )
        AddCard( xPiece.m_xMesh, xSite.Turned( fTurn ), axCorners, xPicture, { 0, -axCorners[1].x, 0 } );
    xSite.GetScene().Add( std::move( xPiece ) );
}

// Leaves that nobody sees through, between two heights.
Mireo_AABB GetLeaves( const Content_Site& xSite, float fHalfWidth, float fBottom, float fTop )
{
    const Mireo_Vector_3 xFoot = xSite.ToWorld( {} );
    return Mireo_AABB::FromMinMax( xFoot - Mireo_Vector_3{ fHalfWidth, fTop, fHalfWidth },
                                   xFoot + Mireo_Vector_3{ fHalfWidth, -fBottom, fHalfWidth } );
}

void AddTrunk( const Content_Site& xSite, float fRadius, float fHeight, float fSpread )
{
    xSite.AddRound(
        PLANT_BARK,
        { { 1.5f * fRadius, -0.4f }, { fRadius, PLANT_FOOT_HEIGHT }, { 0.75f * fRadius, 0.7f * fHeight }, { 0, 1.3f * fHeight } },
        5 );

    // Those of an orchard are thin, and hang where a man's head is.
    const Content_Finish xBough = fRadius > 0.25f ? PLANT_BARK : PLANT_BARK.Intangible();
    for ( const float fTurn : { 0.0f, 130.0f, 235.0f } )
    {
        if ( fSpread > 0.4f * fHeight )
            xSite.Turned( fTurn ).AddPole( xBough, { 0, 0.42f * fHeight, 0 }, { 0.4f * fSpread, 0.9f * fHeight, 0 },
                                           0.8f * fRadius, 3, true );
    }
}

// Of a tree; a bush is nothing but its crown.
struct Crown
{
    bool m_bOfTree;
    float m_fRadius, m_fHalfHeight;
    Mireo_Vector_3 m_xHeart;
};

// The leaves inside a tree's crown: nobody sees through them.
void AddCore( const Content_Site& xSite, const Crown& xCrown, const Content_Colour& xTint )
{
    constexpr float SHARE = 0.54f; // of the crown
    const float fRadius = xCrown.m_fRadius, fHalf = xCrown.m_fHalfHeight, fHeart = xCrown.m_xHeart.y;
    const float fWide = SHARE * fRadius, fHigh = ( 1 - ( 1 - SHARE ) * std::min( fRadius / fHalf, 1.0f ) ) * fHalf;
    xSite.At( xCrown.m_xHeart )
        .AddRound( GetLeafy( CONTENT_SURFACE_LEAVES, xTint ),
                   { { 0, -0.9f * fHigh },
                     { 0.8f * fWide, -0.6f * fHigh },
                     { fWide, 0 },
                     { 0.7f * fWide, 0.65f * fHigh },
                     { 0, fHigh } },
                   7 );
    xSite.GetScene().m_axCrowns.push_back( GetLeaves( xSite, 0.8f * fWide, fHeart - 0.75f * fHigh, fHeart + 0.6f * fHigh ) );
}

// They follow each other round the crown, and down from its top, where fUp is 1, to its foot, where that is -1.
void AddBough( Content_Mesh& xMesh, const Content_Site& xSite, const Crown& xCrown, int iBough, float fUp, float fUsualSize,
               Content_Random& xRandom )
{
    constexpr float GOLDEN_ANGLE = 2.39996f, FOLD = 0.6f;
    const float fRadius = xCrown.m_fRadius, fHalf = xCrown.m_fHalfHeight, fLevel = std::sqrt( 1 - fUp * fUp );
    const Mireo_Vector_2 xOut = Content_Polar( float( iBough ) * GOLDEN_ANGLE, fLevel * xRandom.Between( 0.5f, 0.85f ) );
    const Mireo_Vector_3 xMiddle = xCrown.m_xHeart + Mireo_Vector_3{ xOut.x * fRadius, 0.85f * fUp * fHalf, xOut.y * fRadius };

    // Partly turned from the heart: so some stand out of the outline, and some cover the core. Those at the top and the bottom
    // lie along the crown, or from some sides they would stick out of it like blades. A bush's reach the ground, and lie along
    // its outline: it has no core that would fill it where all of them are seen from the edge.
    const float fSize = fUsualSize * xRandom.Between( 0.85f, 1.2f );
    const float fMostTurn = xCrown.m_bOfTree ? 0.9f : 0.5f;
    const Mireo_Vector_2 xAlong =
        Content_Polar( float( iBough ) * GOLDEN_ANGLE + Mireo_Maths::Deg90 + xRandom.Between( -fMostTurn, fMostTurn ), fSize );
    const float fLean =
        xRandom.Between( -0.3f, 0.3f ) + ( xCrown.m_bOfTree ? 0.9f * std::atan2( fUp * fRadius, fLevel * fHalf ) : 0.4f * fUp );
    const Mireo_Vector_3 xRight = { xAlong.x, 0, xAlong.y };
    const Mireo_Vector_3 xUp = { -xAlong.y * std::sin( fLean ), fSize * std::cos( fLean ), xAlong.x * std::sin( fLean ) };

    // Corners are folded in: of a flat card somebody close by would see the edge, a green blade.
    const Mireo_Vector_3 xIn = Mireo_Vector_3::CrossProduct( xRight, xUp ).Normalised() * ( FOLD * fSize );
    const Mireo_Vector_3 xLow = xMiddle - xUp, xHigh = xMiddle + xUp;
    if ( xCrown.m_bOfTree )
        AddDome( xMesh, xSite, { xLow - xRight + xIn, xLow + xRight + xIn, xHigh + xRight + xIn, xHigh - xRight + xIn }, xMiddle,
                 CONTENT_PICTURE_BOUGH, xCrown.m_xHeart );
    else
        AddCard( xMesh, xSite, { xLow - xRight + xIn, xLow + xRight, xHigh + xRight + xIn, xHigh - xRight },
                 CONTENT_PICTURE_BOUGH, xCrown.m_xHeart );
}
}

void Content_AddTree( const Content_Site& xSite, Content_Species eSpecies, float fHeight )
{
    const Species& xSpecies = s_axSpecies[eSpecies];
    Content_Random xRandom = xSite.GetChance();
    const float fHalf = xSpecies.m_fCrownHalfHeight * fHeight;
    const Crown xCrown = { xSpecies.m_fTrunkRadius > 0, xSpecies.m_fCrownRadius * fHeight, fHalf, { 0, fHeight - fHalf, 0 } };
    const Content_Colour xTint =
        xSpecies.m_xTint.Tinted( { xRandom.Between( 0.92f, 1.14f ), xRandom.Between( 0.95f, 1.08f ), 1 } );

    if ( xCrown.m_bOfTree )
    {
        AddTrunk( xSite.Turned( xRandom.Between( 0, 360 ) ), xSpecies.m_fTrunkRadius * fHeight, xCrown.m_xHeart.y,
                  xCrown.m_fRadius );
        AddCore( xSite, xCrown, xTint );
    }
    else
    {
        constexpr float SPRIGS = 1.3f; // they stand so high above its heart
        xSite.GetScene().m_axThickets.push_back( GetLeaves( xSite, xCrown.m_fRadius, 0, SPRIGS * fHeight ) );
    }

    Content_Piece xBoughs{ GetLeafy( CONTENT_SURFACE_SPRIGS, xTint ), {} };
    for ( int i = 0; i < xSpecies.m_iBoughs; ++i )
    {
        const float fUp = 0.98f - 1.8f * ( float( i ) + 0.5f ) / float( xSpecies.m_iBoughs );
        AddBough( xBoughs.m_xMesh, xSite, xCrown, i, fUp, xSpecies.m_fBoughRadius * fHeight, xRandom );
    }
    xSite.GetScene().Add( std::move( xBoughs ) );
}

void Content_AddSpruce( const Content_Site& xSite, float fHeight )
{
    constexpr float SLENDERNESS = 0.25f;
    constexpr float FOOT = -0.7f; // on a slope one looks under a trunk that ends at the ground
    const float fHalfWidth = SLENDERNESS * fHeight;
    const Mireo_Vector_3 xTip = { 0, fHeight, 0 };
    AddCrossedCards( xSite, CONTENT_PICTURE_SPRUCE, { { { -fHalfWidth, FOOT, 0 }, { fHalfWidth, FOOT, 0 }, xTip, xTip } },
                     Content_Grey( xSite.GetChance().Between( 0.9f, 1.2f ) ) );
}

// The boughs of all but young ones begin above a man's head, and above the eye that looks at him from behind. They hang in three
// cards.
void Content_AddConifer( const Content_Site& xSite, float fHeight )
{
    constexpr float ABOVE_EYES = 2.6f, LEAST_CROWN = 2.9f; // metres
    constexpr float BARE = 0.14f, SLENDERNESS = 0.22f, TRUNK = 0.016f;
    // As it is seen, for a third of the triangles.
    xSite.AddRound( PLANT_BARK.Intangible(), { { 1.3f * TRUNK * fHeight, -0.4f }, { 0, 0.9f * fHeight } }, 5 );
    xSite.GetScene().AddSolids( { PLANT_BARK, xSite.MakeRound( PLANT_BARK.m_eSurface,
                                                               { { 1.6f * TRUNK * fHeight, -0.4f },
                                                                 { TRUNK * fHeight, PLANT_FOOT_HEIGHT },
                                                                 { 0.3f * TRUNK * fHeight, 0.8f * fHeight } },
                                                               5 ) } );
    const float fHalfWidth = SLENDERNESS * fHeight,
                fFoot = std::max( BARE * fHeight, std::min( fHeight - LEAST_CROWN, ABOVE_EYES ) );
    const Mireo_Vector_3 xTip = { 0, fHeight, 0 };
    Content_Random xRandom = xSite.GetChance();
    Content_Piece xPiece{ GetLeafy( CONTENT_SURFACE_SPRIGS, Content_Grey( xRandom.Between( 0.9f, 1.2f ) ) ), {} };
    const float fFirstTurn = xRandom.Between( 0, 180 );
    for ( const float fTurn : { fFirstTurn, fFirstTurn + 60, fFirstTurn + 120 } )
        AddCard( xPiece.m_xMesh, xSite.Turned( fTurn ), { { { -fHalfWidth, fFoot, 0 }, { fHalfWidth, fFoot, 0 }, xTip, xTip } },
                 CONTENT_PICTURE_SPRUCE, { 0, fFoot - fHalfWidth, 0 } );
    xSite.GetScene().Add( std::move( xPiece ) );

    // As far as nobody sees through the cards, whose rims are ragged. Across its corners a box is wider.
    struct Leaves
    {
        float m_fFrom, m_fTo, m_fHalfWidth; // shares of the crown
    };
    const float fCrown = fHeight - fFoot;
    for ( const auto& [fFrom, fTo, fShare] : { Leaves{ 0.08f, 0.35f, 0.42f }, { 0.35f, 0.68f, 0.24f } } )
        xSite.GetScene().m_axCrowns.push_back(
            GetLeaves( xSite, fShare * fHalfWidth, fFoot + fFrom * fCrown, fFoot + fTo * fCrown ) );
}

void Content_AddGrove( const Content_Site& xSite, const Mireo_Vector_3& xLeft, const Mireo_Vector_3& xRight, float fHaze )
{
    constexpr Content_Colour NEAR_TINT = { 0.95f, 1, 1.05f, 1 }, HAZY_TINT = { 1.9f, 1.65f, 2, 1 };
    const Mireo_Vector_3 xUp = {
        0, ( xRight - xLeft ).Horizontal().Magnitude() * CONTENT_PICTURE_GROVE.m_fHeight / CONTENT_PICTURE_GROVE.m_fWidth, 0
    };
    const Content_Colour xTint =
        Content_Mix( NEAR_TINT, HAZY_TINT, fHaze ).Lit( xSite.At( xLeft ).GetChance().Between( 0.9f, 1.05f ) );
    xSite.AddPicture( { CONTENT_SURFACE_SPRIGS, xTint, CONTENT_SHADING_NONE, false },
                      { xLeft, xRight, xRight + xUp, xLeft + xUp }, CONTENT_PICTURE_GROVE );
}

void Content_AddTuft( const Content_Site& xSite, const Content_Picture& xPicture, float fWidth, float fHeight )
{
    constexpr float FOOT = 0.3f; // of its width: the straight feet of wide cards would lie on water as a cross
    Content_Corners axCorners = Content_Site::GetCorners( { -fWidth / 2, fWidth / 2, -CONTENT_TUFT_ROOTS * fWidth, fHeight }, 0 );
    axCorners[0].x *= FOOT;
    axCorners[1].x *= FOOT;
    AddCrossedCards( xSite, xPicture, axCorners, Content_Grey( 1.1f ) );
}
