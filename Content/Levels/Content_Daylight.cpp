/*
 * Works out sunlight, skylight and lamplight for points of a scene and bakes them into vertex
 * colours. The constructor draws the scene's meshes into one depth map for each light direction,
 * and after that the maps are only read. Both Bake methods go through Shade, which adds
 * GetAmbientLight to GetSunlight, and these ask the maps whether light reaches a point. For
 * panels, a grid of samples is taken first and then thinned by Lines. The region's air is held by
 * reference and must outlive the object; the lamps are copied.
 */
#include "Levels/Content_Daylight.h"

#include "Toolkit/Content_Image.h"

namespace
{
// Metres added round the fine ground and above its highest place, so that things just outside can
// still cast shadows inwards.
constexpr float SHADOW_MARGIN = 12, SHADOW_HEIGHT = 34;
constexpr float LAMP_STRENGTH = 2.1f;

constexpr int SKY_DIRECTIONS = 28;
// A sky texel is four times as wide as one of the sun's, and so covers sixteen times the area.
constexpr float SKY_COARSENESS = 4; // of its shadows, against the sun's

constexpr float PANEL_STEP = 0.6f;        // metres between the places where a panel's light is looked at
constexpr float PANEL_TOLERANCE = 0.085f; // of a vertex colour; a line that adds less is left out
constexpr float PANEL_INSET = 0.06f;      // metres; the very edge often lies inside the neighbour
constexpr float PANEL_SOFTNESS = 0.25f, LEAF_SOFTNESS = 0.5f;

float Dot( const Mireo_Vector_3& xA, const Mireo_Vector_3& xB )
{
    return Mireo_Vector_3::DotProduct( xA, xB );
}

// Two unit vectors at right angles to the direction and to each other; the direction must have
// unit length itself. Close to the vertical the helper axis changes, as the cross product with y
// would shrink to nothing there.
std::pair<Mireo_Vector_3, Mireo_Vector_3> GetAxesAcross( const Mireo_Vector_3& xDirection )
{
    const Mireo_Vector_3 xOther = std::abs( xDirection.y ) > 0.99f ? Mireo_Vector_3{ 1, 0, 0 } : Mireo_Vector_3{ 0, 1, 0 };
    const Mireo_Vector_3 xFirst = Mireo_Vector_3::CrossProduct( xDirection, xOther ).Normalised();
    return { xFirst, Mireo_Vector_3::CrossProduct( xDirection, xFirst ) };
}

// A spiral that covers the sky evenly.
Mireo_Vector_3 GetSkyDirection( int iDirection )
{
    constexpr float GOLDEN_ANGLE = 2.39996f;
    // Equal steps in height cut a sphere into equal areas. They run from 0.116 for the first
    // direction to 0.984 for the last, so none lies flat on the horizon. Up is negative y.
    const float fUp = 0.1f + 0.9f * ( float( iDirection ) + 0.5f ) / SKY_DIRECTIONS;
    const Mireo_Vector_2 xOut = Content_Polar( float( iDirection ) * GOLDEN_ANGLE, std::sqrt( 1 - fUp * fUp ) );
    return { xOut.x, -fUp, xOut.y };
}

// Lines across a panel: those that it must have, and further ones between them.
struct Lines
{
    Lines( const std::vector<float>& afNeeded, float fLength, bool bFine )
    {
        for ( size_t u = 0; u < afNeeded.size(); ++u )
        {
            const float fGap = u + 1 < afNeeded.size() ? afNeeded[u + 1] - afNeeded[u] : 0;
            // Places are shares of the length. With 0, 0.5 and 1 needed on 2.4 metres, each gap of
            // 1.2 metres gets two steps, which gives 0, 0.25, 0.5, 0.75 and 1. The last needed
            // line has no gap after it and adds just itself.
            const int iSteps = bFine ? std::max( int( fGap * fLength / PANEL_STEP + 0.5f ), 1 ) : 1;
            for ( int i = 0; i < iSteps; ++i )
            {
                m_afPlaces.push_back( afNeeded[u] + fGap * float( i ) / float( iSteps ) );
                m_abNeeded.push_back( i == 0 );
            }
        }
    }

    // The lines whose colours don't follow from those on either side. fnColour( line, crossing ) gives them.
    std::vector<size_t> Choose( size_t uCrossings, auto fnColour ) const
    {
        // Whether all lines between the two may go: none is needed, and at every crossing the
        // colour mixed from the two ends is close enough. Only red is compared. With 0.2 and 0.6
        // at the ends, a line halfway may go at 0.35, where 0.4 is guessed, but not at 0.3.
        const auto fnCanSpan = [&]( size_t uFrom, size_t uTo ) {
            for ( size_t u = uFrom + 1; u < uTo; ++u )
            {
                const float fShare = ( m_afPlaces[u] - m_afPlaces[uFrom] ) / ( m_afPlaces[uTo] - m_afPlaces[uFrom] );
                for ( size_t uAt = 0; uAt < uCrossings; ++uAt )
                {
                    const float fGuess = Content_Mix( fnColour( uFrom, uAt ).r, fnColour( uTo, uAt ).r, fShare );
                    if ( m_abNeeded[u] || std::abs( fGuess - fnColour( u, uAt ).r ) > PANEL_TOLERANCE )
                        return false;
                }
            }
            return true;
        };
        // Goes greedily from the first line, which always stays, as does the last. A line is kept
        // once the span from the last kept one can't be stretched past it. There must be at least
        // one line.
        std::vector<size_t> auChosen = { 0 };
        for ( size_t u = 1; u < m_afPlaces.size(); ++u )
        {
            if ( u + 1 == m_afPlaces.size() || !fnCanSpan( auChosen.back(), u + 1 ) )
                auChosen.push_back( u );
        }
        return auChosen;
    }

    std::vector<float> GetPlaces( std::span<const size_t> auLines ) const
    {
        std::vector<float> afPlaces;
        for ( const size_t uLine : auLines )
            afPlaces.push_back( m_afPlaces[uLine] );
        return afPlaces;
    }

    // In ascending order, with an entry in m_abNeeded for each.
    std::vector<float> m_afPlaces;
    std::vector<bool> m_abNeeded;
};
}

// The scene as seen from one light direction: for each texel, how far towards the light the
// nearest thing stands. A point is lit if nothing drawn over its texel stands nearer to the light
// than it does.
class Content_Daylight::ShadowMap
{
public:
    ShadowMap( const Mireo_Vector_3& xTowardsLight, const Mireo_AABB& xBox, float fTexel )
        : m_xTowardsLight( xTowardsLight ), m_fTexel( fTexel )
    {
        const auto [xRight, xDown] = GetAxesAcross( xTowardsLight );
        // The axes become the matrix's rows, so that a product with it gives texels across and
        // metres towards the light. With texels of 0.5 metres, a point 3 metres along xRight lands
        // 6 texels along.
        m_xToMap = Mireo_Matrix_3x3::FromColumns( xRight / fTexel, xDown / fTexel, xTowardsLight ).Transposed();
        const Mireo_AABB xCovered = xBox.Transformed( m_xToMap, {} );
        m_xCorner = xCovered.GetMin();
        m_iWidth = int( xCovered.GetSize().x );
        m_iHeight = int( xCovered.GetSize().y );
        // Where nothing is drawn, this lies below every point, which is thus lit.
        m_afNearest.assign( size_t( m_iWidth ) * m_iHeight, -Mireo_Maths::LargeFloat );
    }

    // With a cut-out, the mesh lets light through where that is clear.
    void Draw( const Content_Mesh& xMesh, const Content_Image* pxCutOut )
    {
        for ( const Content_Mesh::Triangle& xTriangle : xMesh.m_axTriangles )
        {
            const Content_Vertex &xA = xMesh.m_axVertices[xTriangle[0]], &xB = xMesh.m_axVertices[xTriangle[1]],
                                 &xC = xMesh.m_axVertices[xTriangle[2]];
            const std::array axCorners = { ToMap( xA.m_xPosition ), ToMap( xB.m_xPosition ), ToMap( xC.m_xPosition ) };
            if ( !pxCutOut )
            {
                DrawTriangle( axCorners, []( float, float ) { return true; } );
                continue;
            }
            DrawTriangle( axCorners, [&]( float fToB, float fToC ) {
                const Mireo_Vector_2 xUV = xA.m_xUV + ( xB.m_xUV - xA.m_xUV ) * fToB + ( xC.m_xUV - xA.m_xUV ) * fToC;
                // The one width serves both directions, which suits a square image. Coordinates
                // beyond 0 to 1 are held at the edge and don't repeat.
                const auto fnTexel = [&]( float f ) { return int( Content_Saturate( f ) * float( pxCutOut->GetWidth() - 1 ) ); };
                return pxCutOut->At( fnTexel( xUV.x ), fnTexel( xUV.y ) ).a > 0;
            } );
        }
    }

    // The point is lifted off its surface, which would else shade itself.
    bool Reaches( const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xNormal ) const
    {
        // The lift grows with the texel, since a coarse map is further off on a slanting surface.
        const Mireo_Vector_3 xPlace = ToMap( xPoint + xNormal * ( 0.8f * m_fTexel ) );
        // Points off the map count as lit. The bounds must be checked before the look-up, which
        // would else read outside the vector.
        return xPlace.x < 0 || xPlace.y < 0 || xPlace.x >= float( m_iWidth ) || xPlace.y >= float( m_iHeight ) ||
               m_afNearest[size_t( xPlace.y ) * m_iWidth + size_t( xPlace.x )] <= xPlace.z;
    }

    const Mireo_Vector_3& GetDirection() const { return m_xTowardsLight; }

private:
    Mireo_Vector_3 ToMap( const Mireo_Vector_3& xPoint ) const { return m_xToMap * xPoint - m_xCorner; }

    // Only the side that faces the light. fnIsOpaque gets the weights of the second and third corner.
    void DrawTriangle( const std::array<Mireo_Vector_3, 3>& axCorners, auto fnIsOpaque )
    {
        const Mireo_Vector_3 xA = axCorners[0], xB = axCorners[1] - xA, xC = axCorners[2] - xA;
        // Twice the signed area in texels. It is negative for a triangle turned away from the
        // light and near zero for one seen edge-on; leaving both out also keeps the divisions
        // below sound.
        const float fArea = xB.x * xC.y - xB.y * xC.x;
        if ( fArea < 1e-4f )
            return;
        const auto [fTop, fBottom] = std::minmax( { xA.y, axCorners[1].y, axCorners[2].y } );
        const float fBStep = xC.y / fArea, fCStep = -xB.y / fArea;
        // Takes the rows whose centres lie within the triangle: from 2.3 to 5.4 these are rows 2
        // to 4, with centres at 2.5 to 4.5.
        for ( int iY = std::max( int( fTop + 0.5f ), 0 ); iY < std::min( int( fBottom + 0.5f ), m_iHeight ); ++iY )
        {
            // The weights in the row's first texel; the triangle is where none of the three is negative.
            const float fX = 0.5f - xA.x, fY = float( iY ) + 0.5f - xA.y;
            const float fB = ( fX * xC.y - fY * xC.x ) / fArea, fC = ( fY * xB.x - fX * xB.y ) / fArea;
            float fFirst = 0, fLast = float( m_iWidth - 1 );
            // Each weight changes evenly along the row, so it bounds the texels on one side. At
            // -1.5 with a step of 0.5 it reaches zero at texel 3. The slack of 0.01 keeps rounding
            // from opening cracks between neighbours. A weight that hardly changes belongs to a
            // level edge, which the choice of rows has already dealt with.
            for ( const auto& [fWeight, fStep] : { std::pair( fB, fBStep ), { fC, fCStep }, { 1 - fB - fC, -fBStep - fCStep } } )
            {
                if ( fStep > 1e-7f )
                    fFirst = std::max( fFirst, -fWeight / fStep - 0.01f );
                else if ( fStep < -1e-7f )
                    fLast = std::min( fLast, -fWeight / fStep + 0.01f );
            }
            // Needed although the loop has its own bounds: int() turns a last texel of -0.5 into
            // 0, and a triangle beside the map would mark its first column.
            if ( fFirst > fLast )
                continue;
            float* const pfRow = &m_afNearest[size_t( iY ) * m_iWidth];
            for ( int iX = int( fFirst + 0.999f ); iX <= int( fLast ); ++iX )
            {
                const float fToB = fB + fBStep * float( iX ), fToC = fC + fCStep * float( iX );
                // Keeping the greatest value makes the order of drawing irrelevant, so Draw may be
                // called again for further meshes.
                if ( fnIsOpaque( fToB, fToC ) )
                    pfRow[iX] = std::max( pfRow[iX], xA.z + xB.z * fToB + xC.z * fToC );
            }
        }
    }

    Mireo_Vector_3 m_xTowardsLight, m_xCorner;
    Mireo_Matrix_3x3 m_xToMap; // to texels, and metres towards the light
    float m_fTexel;
    int m_iWidth, m_iHeight;
    // Row after row, in metres towards the light, counted from m_xCorner.
    std::vector<float> m_afNearest;
};

Content_Daylight::Content_Daylight( const Content_Region& xRegion, const Content_Scene& xScene )
    : m_xAir( xRegion.m_xAir ), m_axLamps( xScene.m_axLamps )
{
    const auto [fWest, fEast, fSouth, fNorth] = xRegion.m_xGround.Grown( SHADOW_MARGIN );
    // The high corner is the least one, as y grows downwards.
    const Mireo_AABB xBox =
        Mireo_AABB::FromMinMax( xRegion.GetWorldPoint( { fWest, fSouth }, xRegion.m_fHighestPlace + SHADOW_HEIGHT ),
                                xRegion.GetWorldPoint( { fEast, fNorth }, 2 * Content_Region::WATER_LEVEL ) );
    Content_Mesh xOpaque, xSprigs;
    // A mesh counts as a whole, by the centre of its box; parts that stick out are cut off in
    // DrawTriangle. Sprigs are gathered apart because they need the cut-out.
    const auto fnAdd = [&]( const Content_Finish& xFinish, const Content_Mesh& xMesh ) {
        if ( xFinish.m_eSurface != CONTENT_SURFACE_WATER && xFinish.m_eShading != CONTENT_SHADING_ALOFT &&
             xBox.ContainsPoint( xMesh.GetBox().GetCentre() ) )
            ( xFinish.m_eSurface == CONTENT_SURFACE_SPRIGS ? xSprigs : xOpaque ).Add( xMesh );
    };
    for ( const Content_Panel& xPanel : xScene.m_axPanels )
        fnAdd( xPanel.m_xFinish, xPanel.MakeMesh() );
    for ( const Content_Piece& xPiece : xScene.m_axPieces )
        fnAdd( xPiece.m_xFinish, xPiece.m_xMesh );

    // The sun's map must come first: GetSunlight takes the front one, and GetAmbientLight skips
    // it.
    m_axMaps.emplace_back( m_xAir.m_xTowardsSun, xBox, xRegion.m_fShadowDetail );
    for ( int i = 0; i < SKY_DIRECTIONS; ++i )
        m_axMaps.emplace_back( GetSkyDirection( i ), xBox, SKY_COARSENESS * xRegion.m_fShadowDetail );
    for ( ShadowMap& xMap : m_axMaps )
        xMap.Draw( xOpaque, nullptr );

    const Content_Image xCutOut = Content_PaintSprigs();
    // Sprigs go into the sun's map alone and take no skylight away.
    m_axMaps.front().Draw( xSprigs, &xCutOut );
}

// Defined here because the vector can only be destroyed where ShadowMap is a complete type.
Content_Daylight::~Content_Daylight() = default;

Content_Colour Content_Daylight::GetSunlight( const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xNormal, float fSoftness ) const
{
    // Offsets within a circle of radius 1, scaled by the softness and laid out in the surface's
    // own plane. If 6 of the 8 are reached and the facing is 0.8, 0.6 of the sunlight arrives.
    constexpr Mireo_Vector_2 TAPS[] = { { 0.9f, 0.35f },  { -0.35f, 0.9f }, { -0.9f, -0.35f }, { 0.35f, -0.9f },
                                        { 0.35f, -0.2f }, { -0.35f, 0.2f }, { 0.2f, 0.45f },   { -0.2f, -0.45f } };
    const float fFacing = Dot( xNormal, m_xAir.m_xTowardsSun );
    if ( fFacing <= 0 )
        return {};
    const auto [xRight, xDown] = GetAxesAcross( xNormal );
    float fReached = 0;
    for ( const Mireo_Vector_2 xTap : TAPS )
        fReached += m_axMaps.front().Reaches( xPoint + ( xRight * xTap.x + xDown * xTap.y ) * fSoftness, xNormal );
    return m_xAir.m_xSunlight * ( fFacing * fReached / std::size( TAPS ) );
}

Content_Colour Content_Daylight::GetAmbientLight( const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xNormal ) const
{
    float fSky = 0;
    for ( const ShadowMap& xMap : std::span( m_axMaps ).subspan( 1 ) )
    {
        const float fFacing = Dot( xNormal, xMap.GetDirection() );
        // The factor 2 makes up for the slant at which most of the sky is seen. A surface that
        // faces straight up in the open gets 1.1, as the directions' mean height is 0.55.
        if ( fFacing > 0 && xMap.Reaches( xPoint, xNormal ) )
            fSky += fFacing * ( 2.0f / SKY_DIRECTIONS );
    }

    // Where little sky is seen, there is little sunlit ground either.
    const float fGround = ( 1 + xNormal.y ) * std::min( 0.25f + 2.2f * fSky, 1.0f );
    // The ground's glow is nothing for a surface facing up, and twice as strong for one facing
    // down as for a wall. It falls to a quarter where no sky is seen and is full from an fSky of
    // about 0.34.
    Content_Colour xLight = m_xAir.m_xLeastLight + m_xAir.m_xSkylight * fSky + m_xAir.m_xGroundGlow * fGround;
    for ( const Content_Lamp& xLamp : m_axLamps )
    {
        // Lamps have no shadow map. Their room, where one is set, is what keeps the light from
        // passing through walls.
        if ( !xPoint.IsWithinDistanceSquared( xLamp.m_xPosition, xLamp.m_fRange * xLamp.m_fRange ) ||
             ( xLamp.m_xRoom && !xLamp.m_xRoom->ContainsPoint( xPoint ) ) )
            continue;
        Mireo_Vector_3 xToLamp = xLamp.m_xPosition - xPoint;
        // Normalise must run before the facing is worked out, as it also gives xToLamp its unit
        // length. The nearness is squared below, so at half the range a quarter of the strength is
        // left.
        const float fNearness = 1 - xToLamp.Normalise() / xLamp.m_fRange;
        const float fFacing = std::max( 0.3f + 0.7f * Dot( xNormal, xToLamp ), 0.12f );
        // Squared, because GetBrightness takes the root of the sum later.
        const auto [fRed, fGreen, fBlue, fAlpha] = CONTENT_LAMP_COLOUR;
        xLight = xLight + Content_Colour{ fRed * fRed, fGreen * fGreen, fBlue * fBlue } *
                              ( LAMP_STRENGTH * fFacing * fNearness * fNearness );
    }
    return xLight;
}

Content_Mesh Content_Daylight::Bake( const Content_Panel& xPanel ) const
{
    const bool bFine = xPanel.m_xFinish.m_eShading == CONTENT_SHADING_FINE;
    const float fWidth = ( xPanel.m_axCorners[1] - xPanel.m_axCorners[0] ).Magnitude();
    // Measured through the middle, as the two sides may differ in length.
    const float fHeight = ( xPanel.GetPoint( { 0.5f, 1 } ) - xPanel.GetPoint( { 0.5f, 0 } ) ).Magnitude();
    const Lines xColumns( xPanel.GetColumns(), fWidth, bFine ), xRows( xPanel.GetRows(), fHeight, bFine );

    // Moves only the place where light is sampled, not the vertex. On 2 metres the ends are looked
    // at from 0.03 and 0.97. The limit of 0.5 is for panels narrower than 0.12 metres, where the
    // clamp's bounds would else cross.
    const auto fnInset = []( float fPlace, float fLength ) {
        const float fInset = std::min( PANEL_INSET / fLength, 0.5f );
        return std::clamp( fPlace, fInset, 1 - fInset );
    };
    const Mireo_Vector_3 xNormal = xPanel.GetNormal();
    std::vector<Content_Colour> axColours;
    for ( const float fRow : xRows.m_afPlaces )
    {
        for ( const float fColumn : xColumns.m_afPlaces )
            axColours.push_back(
                Shade( xPanel.m_xFinish, xPanel.GetPoint( { fnInset( fColumn, fWidth ), fnInset( fRow, fHeight ) } ), xNormal ) );
    }

    const auto fnColour = [&]( size_t uColumn, size_t uRow ) { return axColours[uRow * xColumns.m_afPlaces.size() + uColumn]; };
    // The columns are tested on all rows, but the rows then only on the columns that are left,
    // since no others reach the mesh.
    const std::vector<size_t> auColumns = xColumns.Choose( xRows.m_afPlaces.size(), fnColour );
    const std::vector<size_t> auRows =
        xRows.Choose( auColumns.size(), [&]( size_t uRow, size_t uAt ) { return fnColour( auColumns[uAt], uRow ); } );
    Content_Mesh xMesh = xPanel.MakeMesh( xColumns.GetPlaces( auColumns ), xRows.GetPlaces( auRows ) );
    // Relies on MakeMesh putting out its vertices row by row, as axColours is. With three columns,
    // vertex 7 is column 1 of row 2.
    for ( size_t u = 0; u < xMesh.m_axVertices.size(); ++u )
        xMesh.m_axVertices[u].m_uColour =
            Content_ToArgb( fnColour( auColumns[u % auColumns.size()], auRows[u / auColumns.size()] ) );
    return xMesh;
}

Content_Mesh Content_Daylight::Bake( const Content_Piece& xPiece ) const
{
    Content_Mesh xMesh = xPiece.m_xMesh;
    for ( size_t u = 0; u < xMesh.m_axVertices.size(); ++u )
    {
        Content_Vertex& xVertex = xMesh.m_axVertices[u];
        const Content_Colour xColour = Shade( xPiece.m_xFinish, xVertex.m_xPosition, xVertex.m_xNormal );
        // The tints are either absent or one for each vertex.
        xVertex.m_uColour = Content_ToArgb( xPiece.m_axTints.empty() ? xColour : xColour.Tinted( xPiece.m_axTints[u] ) );
    }
    return xMesh;
}

Content_Colour Content_Daylight::Shade( const Content_Finish& xFinish, const Mireo_Vector_3& xPoint,
                                        const Mireo_Vector_3& xNormal ) const
{
    constexpr float NEUTRAL = 0.5f; // the renderer doubles
    // Stays at 1 for a finish without shading, which leaves just its tint.
    Content_Colour xLight = Content_Grey( 1 );
    if ( xFinish.m_eShading == CONTENT_SHADING_LEAFY )
    {
        // Softer than a flat surface's facing, and never below 0.04, so that leaves turned away
        // from the sun aren't black. Turning upwards adds up to 0.15.
        const float fFacing = std::max( 0.2f + 0.6f * Dot( xNormal, m_xAir.m_xTowardsSun ) - 0.15f * xNormal.y, 0.04f );
        // Looks from half a metre outside, along the normal and towards the sun, or the foliage
        // would shade itself. GetSunlight is given the sun's direction as the normal, so that
        // fFacing alone decides the slant.
        const Mireo_Vector_3 xOutside = xPoint + ( xNormal + m_xAir.m_xTowardsSun ) * LEAF_SOFTNESS;
        xLight = GetAmbientLight( xOutside, xNormal ) + GetSunlight( xOutside, m_xAir.m_xTowardsSun, LEAF_SOFTNESS ) * fFacing;
    }
    else if ( xFinish.m_eShading != CONTENT_SHADING_NONE )
    {
        xLight = GetAmbientLight( xPoint, xNormal ) + GetSunlight( xPoint, xNormal, PANEL_SOFTNESS );
    }
    return GetBrightness( xLight ).Tinted( xFinish.m_xTint ).Lit( NEUTRAL );
}
