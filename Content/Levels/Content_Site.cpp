/*
 * Builds shapes in a site's own axes and hands them to the scene in the world's, whose y runs
 * down. Boxes and beams become eight corners, from which AddBlock makes the sides that are asked
 * for. Flat faces have their texture laid out by MakePanel, unless they show a picture, while
 * MakeRound makes a smooth shape as a single mesh. A site holds its scene by pointer, so the scene
 * must outlive it.
 */
#include "Levels/Content_Site.h"

#include "Toolkit/Content_Noise.h"

#include <numbers>

namespace
{
// In metres: a wooden face narrower than this counts as a single board.
constexpr float BROADEST_BOARD = 0.3f;

// In the order of Content_Sides.
constexpr int s_aaiBlockSides[6][4] = { { 0, 1, 3, 2 }, { 1, 5, 7, 3 }, { 5, 4, 6, 7 },
                                        { 4, 0, 2, 6 }, { 2, 3, 7, 6 }, { 4, 5, 1, 0 } };

// Its x and z, where it runs along its y.
std::pair<Mireo_Vector_3, Mireo_Vector_3> GetAxesOfBeam( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo )
{
    const Mireo_Vector_3 xAlong = ( xTo - xFrom ).Normalised();
    // For a steep beam, up would be nearly parallel and the product next to nothing. With z
    // instead, an upright beam gets the site's own x and z. The two ends must differ.
    const Mireo_Vector_3 xSquareTo = std::abs( xAlong.y ) > 0.95f ? Mireo_Vector_3{ 0, 0, 1 } : Mireo_Vector_3{ 0, 1, 0 };
    const Mireo_Vector_3 xAcross = Mireo_Vector_3::CrossProduct( xAlong, xSquareTo ).Normalised();
    return { xAcross, Mireo_Vector_3::CrossProduct( xAcross, xAlong ) };
}

// From the front round to the right.
Mireo_Vector_3 GetPointAround( Mireo_Vector_2 xRing, float fShare )
{
    // A share of 1 wraps to 0, so that a ring's last point falls exactly on its first; -0.125
    // becomes 0.875.
    const float fAngle = ( fShare - std::floor( fShare ) ) * Mireo_Maths::Deg360;
    return { xRing.x * std::sin( fAngle ), xRing.y, -xRing.x * std::cos( fAngle ) };
}
}

Content_Site Content_Site::At( const Mireo_Vector_3& xOrigin, float fTurn ) const
{
    // Asked of this site, before the turn: the origin is given in the old axes, and the turn goes
    // round the new one.
    Content_Site xSite( *m_pxScene, ToWorld( xOrigin ) );
    xSite.m_fHeading = m_fHeading + fTurn;

    // In double precision, so that quarter turns leave walls exactly upon the world's axes.
    const double dAngle = double( xSite.m_fHeading ) * std::numbers::pi / 180;
    // Taken from the summed heading, not by turning the old direction, so that the rounding of
    // sines does not pile up over nested sites.
    xSite.m_xAhead = { float( std::sin( dAngle ) ), float( std::cos( dAngle ) ) };
    return xSite;
}

Content_Random Content_Site::GetChance() const
{
    // Tenths of a metre, cut off: an origin at x 12.34 and z 5.67 gives 123 * 7919 + 56 = 974093.
    // Height and heading do not count, so sites within the same tenth share their chance.
    return Content_Random( uint32_t( int( m_xOrigin.x * 10 ) * 7919 + int( m_xOrigin.z * 10 ) ) );
}

Mireo_Vector_3 Content_Site::DirectionToWorld( const Mireo_Vector_3& xDirection ) const
{
    // The origin stays out of it, so this serves for normals, too. At a heading of 90 degrees
    // m_xAhead is { 1, 0 }, and the site's z runs along the world's x.
    return { xDirection.x * m_xAhead.y + xDirection.z * m_xAhead.x, -xDirection.y,
             xDirection.z * m_xAhead.y - xDirection.x * m_xAhead.x };
}

Content_Corners Content_Site::GetCorners( const Content_Rectangle& xArea, float fZ )
{
    const auto [fLeft, fRight, fBottom, fTop] = xArea;
    return { { { fLeft, fBottom, fZ }, { fRight, fBottom, fZ }, { fRight, fTop, fZ }, { fLeft, fTop, fZ } } };
}

void Content_Site::AddFace( const Content_Finish& xFinish, const Content_Corners& axCorners ) const
{
    m_pxScene->Add( MakePanel( xFinish, axCorners ) );
}

void Content_Site::AddPicture( const Content_Finish& xFinish, const Content_Corners& axCorners,
                               const Content_Picture& xPicture ) const
{
    m_pxScene->Add( Content_Panel{ xFinish, CornersToWorld( axCorners ), xPicture.GetUVs() } );
}

void Content_Site::AddWall( const Content_Finish& xFinish, const Content_Rectangle& xArea, float fZ,
                            std::span<const Content_Rectangle> axHoles ) const
{
    Content_Panel xPanel = MakePanel( xFinish, GetCorners( xArea, fZ ) );
    // Holes come in the same metres as the area, but a panel wants shares: in a wall from 0 to 4,
    // a window from 1 to 2 becomes 0.25 to 0.5. The area must have width and height, as both
    // divide.
    const auto fnAcross = [&]( float fX ) { return ( fX - xArea.m_fLeft ) / ( xArea.m_fRight - xArea.m_fLeft ); };
    const auto fnUp = [&]( float fY ) { return ( fY - xArea.m_fBottom ) / ( xArea.m_fTop - xArea.m_fBottom ); };
    for ( const auto [fLeft, fRight, fBottom, fTop] : axHoles )
    {
        // Holes wholly above or below are passed over, so one list can serve several storeys.
        // Those off to the side stay, and GetLines moves their lines to the edge.
        if ( fTop > xArea.m_fBottom && fBottom < xArea.m_fTop )
            xPanel.m_axHoles.push_back( { fnAcross( fLeft ), fnAcross( fRight ), fnUp( fBottom ), fnUp( fTop ) } );
    }
    m_pxScene->Add( std::move( xPanel ) );
}

void Content_Site::AddBlock( const Content_Finish& xFinish, const std::array<Mireo_Vector_3, 8>& axCorners,
                             unsigned uSides ) const
{
    for ( const auto& [iA, iB, iC, iD] : s_aaiBlockSides )
    {
        // The lowest bit belongs to the row at hand. CONTENT_ON_WALL lacks the bit 4, and so the
        // third row, the back, is skipped.
        if ( uSides & 1 )
            AddFace( xFinish, { axCorners[iA], axCorners[iB], axCorners[iC], axCorners[iD] } );
        uSides >>= 1;
    }
}

void Content_Site::AddBox( const Content_Finish& xFinish, const Mireo_AABB& xBox, unsigned uSides ) const
{
    std::array<Mireo_Vector_3, 8> axCorners;
    for ( int i = 0; i < 8; ++i )
        axCorners[i] = xBox.GetCorner( i );
    AddBlock( xFinish, axCorners, uSides );
}

void Content_Site::AddBeam( const Content_Finish& xFinish, const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, float fWidth,
                            float fDepth, unsigned uSides ) const
{
    const auto [xAcross, xThrough] = GetAxesOfBeam( xFrom, xTo );
    std::array<Mireo_Vector_3, 8> axCorners;
    // The bits of i follow the numbering of a block: 1 is the right, 2 the far end, 4 the back.
    // Corner 5 lies at xFrom, half a width across and half a depth through.
    for ( int i = 0; i < 8; ++i )
        axCorners[i] =
            ( i & 2 ? xTo : xFrom ) + xAcross * ( i & 1 ? fWidth : -fWidth ) / 2 + xThrough * ( i & 4 ? fDepth : -fDepth ) / 2;
    AddBlock( xFinish, axCorners, uSides );
}

void Content_Site::AddPole( const Content_Finish& xFinish, const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, float fWidth,
                            int iSides, bool bPointed ) const
{
    const float fRadius = 0.6f * fWidth, fLength = ( xTo - xFrom ).Magnitude();
    // An outline turns only about an upright axis, so the pole is made standing at the world's
    // origin and leant over afterwards.
    const Content_Site xOrigin( *m_pxScene, {} );
    Content_Piece xPiece{
        xFinish, bPointed ? xOrigin.MakeRound( xFinish.m_eSurface,
                                               { { fRadius, 0 }, { fRadius, fLength }, { 0, fLength + fRadius / 2 } }, iSides )
                          : xOrigin.MakeRound( xFinish.m_eSurface, { { fRadius, 0 }, { fRadius, fLength } }, iSides )
    };
    const auto [xAcross, xThrough] = GetAxesOfBeam( xFrom, xTo );
    // MakeRound has already turned y over, and the ring at fLength lies at -fLength. So the middle
    // column points from xTo back to xFrom, which brings that ring to xTo. The ends must differ,
    // as their distance divides.
    const Mireo_Matrix_3x3 xLean = Mireo_Matrix_3x3::FromColumns( xAcross, ( xFrom - xTo ) / fLength, xThrough );
    for ( Content_Vertex& xVertex : xPiece.m_xMesh.m_axVertices )
    {
        xVertex.m_xPosition = ToWorld( xFrom + xLean * xVertex.m_xPosition );
        // Turned like the positions, but without xFrom or the origin, which would spoil a
        // direction.
        xVertex.m_xNormal = DirectionToWorld( xLean * xVertex.m_xNormal );
    }
    m_pxScene->Add( std::move( xPiece ) );
}

Content_Mesh Content_Site::MakeRound( Content_Surface eSurface, Outline axOutline, int iSides,
                                      const Content_Picture* pxPicture ) const
{
    constexpr float MARGIN = 0.09f; // of a picture: a lid shows a single row, which must be clear of the neighbours
    const float fRepeat = Content_GetRepeatLength( eSurface );
    const float fGirth = Mireo_Maths::Deg360 * std::ranges::max( axOutline, {}, &Mireo_Vector_2::x ).x;
    // With a texture 2 metres long, a girth of 6.28 gets 3 whole repeats, while one of 0.6 shows
    // 0.3 of the texture and has a seam.
    const float fRepeatsAround = fGirth < fRepeat ? fGirth / fRepeat : std::round( fGirth / fRepeat ); // no seam on what is large
    const float fBottom = axOutline.begin()->y, fTop = std::rbegin( axOutline )->y;

    std::vector<Content_Vertex> axVertices;
    Mireo_Vector_2 xLastRing = *axOutline.begin();
    float fClimbed = 0;
    for ( const Mireo_Vector_2 xRing : axOutline )
    {
        // Measured along the outline rather than upwards, so that slopes and lids are not smeared:
        // rings at { 1, 0 }, { 1, 2 } and { 0, 2 } come to 0, 2 and 3.
        fClimbed += ( xRing - std::exchange( xLastRing, xRing ) ).Magnitude();
        // One vertex more than there are sides: the last shares the first one's position but has
        // the texture's other end. With a shared vertex, the last side would show the whole
        // texture backwards.
        for ( int i = 0; i <= iSides; ++i )
        {
            const float fShare = float( i ) / float( iSides );
            // With a picture, the first and last ring must differ in height, as that difference
            // divides.
            axVertices.push_back( { ToWorld( GetPointAround( xRing, fShare ) ),
                                    pxPicture ? pxPicture->GetUV( fShare, Content_Mix( MARGIN, 1 - MARGIN,
                                                                                       ( fTop - xRing.y ) / ( fTop - fBottom ) ) )
                                              : Mireo_Vector_2{ fShare * fRepeatsAround, -fClimbed / fRepeat } } );
        }
    }
    Content_Mesh xMesh;
    xMesh.AddGrid( axVertices, size_t( iSides ) + 1 );
    return xMesh;
}

void Content_Site::AddRound( const Content_Finish& xFinish, Outline axOutline, int iSides,
                             const Content_Picture* pxPicture ) const
{
    m_pxScene->Add( Content_Piece{ xFinish, MakeRound( xFinish.m_eSurface, axOutline, iSides, pxPicture ) } );
}

void Content_Site::AddFaceted( const Content_Finish& xFinish, Outline axOutline, int iSides,
                               const Content_Picture* pxPicture ) const
{
    // Each pair of neighbouring rings makes a belt of faces; a single ring makes nothing.
    for ( const Mireo_Vector_2* pxRing = axOutline.begin(); pxRing + 1 < axOutline.end(); ++pxRing )
    {
        for ( int i = 0; i < iSides; ++i )
        {
            // Half a face back, so that the first one is centred on the front: of four, it runs
            // from -0.125 to 0.125. The radius reaches to the corners, and the flats lie nearer to
            // the axis.
            const float fFrom = ( float( i ) - 0.5f ) / float( iSides ), fTo = ( float( i ) + 0.5f ) / float( iSides );
            const Content_Corners axCorners = { GetPointAround( pxRing[0], fFrom ), GetPointAround( pxRing[0], fTo ),
                                                GetPointAround( pxRing[1], fTo ), GetPointAround( pxRing[1], fFrom ) };
            // Each face gets the picture for itself, where MakeRound wraps one round the whole.
            pxPicture ? AddPicture( xFinish, axCorners, *pxPicture ) : AddFace( xFinish, axCorners );
        }
    }
}

void Content_Site::AddSolid( Content_Surface eSurface, const Content_Corners& axCorners, uint16_t usFlags ) const
{
    // This goes past Content_Scene::Add: nothing is drawn, and nothing splits corners that are out
    // of plane, so they must be flat.
    m_pxScene->m_axSolids.push_back( { CornersToWorld( axCorners ), eSurface, usFlags } );
}

void Content_Site::AddLamp( const Mireo_Vector_3& xPosition, float fRange, const std::optional<Mireo_AABB>& xRoom ) const
{
    Content_Lamp& xLamp = m_pxScene->m_axLamps.emplace_back( Content_Lamp{ ToWorld( xPosition ), fRange, {} } );
    if ( xRoom )
        xLamp.m_xRoom = BoxToWorld( *xRoom );
}

void Content_Site::AddVault( const Mireo_AABB& xBelow ) const
{
    m_pxScene->m_axVaults.push_back( BoxToWorld( xBelow ) );
}

Mireo_AABB Content_Site::BoxToWorld( const Mireo_AABB& xBox ) const
{
    Mireo_AABB xInWorld = MIREO_EMPTY_AABB;
    // A turn changes which corners are outermost, so all eight count. Turned by 45 degrees, a room
    // 4 metres square gets a box about 5.66 wide, which takes in more than the room.
    for ( int i = 0; i < 8; ++i )
        xInWorld.AddPoint( ToWorld( xBox.GetCorner( i ) ) );
    return xInWorld;
}

Content_Corners Content_Site::CornersToWorld( const Content_Corners& axCorners ) const
{
    return { ToWorld( axCorners[0] ), ToWorld( axCorners[1] ), ToWorld( axCorners[2] ), ToWorld( axCorners[3] ) };
}

// The texture is laid out from the world's origin, so that it runs on from one face to the next in the same plane.
Content_Panel Content_Site::MakePanel( const Content_Finish& xFinish, const Content_Corners& axCorners ) const
{
    Content_Panel xPanel{ xFinish, CornersToWorld( axCorners ), {} };
    const Mireo_Vector_3 xNormal = xPanel.GetNormal(), xFirstEdge = xPanel.m_axCorners[1] - xPanel.m_axCorners[0],
                         xSecondEdge = xPanel.m_axCorners[2] - xPanel.m_axCorners[1];
    const bool bWood = xFinish.m_eSurface == CONTENT_SURFACE_WOOD;
    // On a wall this is level, however its edges slope, and so are the courses of its texture. On
    // what lies nearly flat the product would all but vanish, and the first edge serves instead.
    Mireo_Vector_3 xAcross =
        bWood || std::abs( xNormal.y ) > 0.9f ? xFirstEdge : Mireo_Vector_3::CrossProduct( xNormal, { 0, 1, 0 } );
    // A board of 2 by 0.2 metres, given long edge first, is measured across its short edge, so
    // that V runs along its length. Given short edge first, it is right already.
    if ( bWood && xSecondEdge.Magnitude() < std::min( BROADEST_BOARD, xFirstEdge.Magnitude() ) )
        xAcross = xSecondEdge;
    xAcross.Normalise();
    const Mireo_Vector_3 xDown = Mireo_Vector_3::CrossProduct( xAcross, xNormal );
    for ( int i = 0; i < 4; ++i )
    {
        // One repeat of the texture is 1 in UV.
        const Mireo_Vector_3 xCorner = xPanel.m_axCorners[i] / Content_GetRepeatLength( xFinish.m_eSurface );
        xPanel.m_axUVs[i] = { Mireo_Vector_3::DotProduct( xCorner, xAcross ), Mireo_Vector_3::DotProduct( xCorner, xDown ) };
    }
    return xPanel;
}
