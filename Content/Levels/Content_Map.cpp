/*
 * Draws the paper map of a level's land and the sheet of icons, and hands both to the output as
 * textures. Map_Sheet paints its whole picture while it is constructed, layer upon layer from the
 * ground up, so the order of the calls there decides what hides what. The region's places and the
 * world's points both reach the sheet through ToTexel, and lengths in metres through one common
 * scale. The relief, the woods and the buildings are worked out from the land and its scene, the
 * rest from the region's lists.
 */
#include "Levels/Content_Map.h"

#include "Content_Output.h"
#include "Game/Tovak_Mission_Map.h"
#include "Levels/Content_Land.h"
#include "Toolkit/Content_Image.h"
#include "Toolkit/Content_Noise.h"

namespace
{
// The land is surveyed on a coarser grid than the sheet, 192 by 192 heights instead of 1024 by
// 1024, and the sheet samples from that.
constexpr int MAP_SIZE = 1024, MAP_SURVEY_SIZE = 192;
constexpr float MAP_CONTOUR_STEP = 3, MAP_GROVE_WIDTH = 12; // metres

constexpr Content_Colour MAP_PAPER = Content_Rgb( 0xE2D6B4 ), MAP_CONTOUR = Content_Rgb( 0xA88C60 ),
                         MAP_INK = Content_Rgb( 0x40342A );
constexpr Content_Colour MAP_ROAD = Content_Rgb( 0xF6EED6 ), MAP_WATER = Content_Rgb( 0x84A8B8 ),
                         MAP_FIELD = Content_Rgb( 0xC8B070 );
constexpr Content_Colour MAP_WOOD = Content_Rgb( 0x6E8C58 ), MAP_ROOF = Content_Rgb( 0x9C5440 );

class Map_Sheet
{
public:
    // The scale comes from the width alone, so circles and strokes are true only for a square
    // area, with corner B at the greater x. An area 512 m wide gives 2 texels a metre.
    Map_Sheet( const Content_Land& xLand, const Tovak_Mission_Map& xMap )
        : m_xLand( xLand ), m_xRegion( xLand.GetRegion() ), m_xMap( xMap ),
          m_fTexelsAMetre( MAP_SIZE / ( xMap.m_xCornerB.x - xMap.m_xCornerA.x ) )
    {
        PaintRelief();
        PaintWoods();
        for ( const Content_Field& xField : m_xRegion.m_axFields )
            m_xImage.Fill( Area( xField.m_xArea ), MAP_FIELD.WithAlpha( 0.45f ) );
        PaintCourses( m_xRegion.m_axWaters, 0, MAP_WATER );
        // The dark edges of all roads go down before any surface, so the second pass clears the
        // ink out of the junctions. A road with a half width of 3 m is inked 6.9 m wide and then
        // covered for 6 m, which leaves 0.45 m of edge on either side.
        PaintCourses( m_xRegion.m_axRoads, 0.45f, MAP_INK.WithAlpha( 0.7f ) );
        PaintCourses( m_xRegion.m_axRoads, 0, MAP_ROAD );
        for ( const Content_Rectangle& xPaved : m_xRegion.m_axPavedAreas )
            m_xImage.Fill( Area( xPaved ), MAP_ROAD );
        PaintScene();
    }

    const Content_Image& GetImage() const { return m_xImage; }

private:
    Mireo_Vector_2 ToTexel( const Mireo_Vector_3& xWorld ) const { return m_xMap.ToPicture( xWorld ) * MAP_SIZE; }
    Mireo_Vector_2 ToTexel( Mireo_Vector_2 xPlace ) const { return ToTexel( m_xRegion.GetWorldPoint( xPlace, 0 ) ); }

    Content_Shape Area( const Content_Rectangle& xArea ) const
    {
        // Two opposite corners are enough only while the region's axes run parallel to the edges
        // of the sheet.
        const Mireo_Vector_2 xFrom = ToTexel( Mireo_Vector_2{ xArea.m_fLeft, xArea.m_fTop } ),
                             xTo = ToTexel( Mireo_Vector_2{ xArea.m_fRight, xArea.m_fBottom } );
        return Content_Shape().Rectangle( xFrom.x, xFrom.y, xTo.x, xTo.y );
    }

    // Contours, and light from the north-west.
    void PaintRelief()
    {
        constexpr float TO_SURVEY = float( MAP_SURVEY_SIZE ) / MAP_SIZE;
        Content_Image xHeights( MAP_SURVEY_SIZE, MAP_SURVEY_SIZE ), xRelief = xHeights;
        // The channels hold metres here, not shades, so the image must keep values beyond 1 as
        // they are.
        xHeights.Change( [&]( float fX, float fY, Content_Colour ) {
            return Content_Grey(
                m_xLand.GetHeight( m_xRegion.GetPlace( m_xMap.ToWorld( Mireo_Vector_2{ fX, fY } / MAP_SURVEY_SIZE ) ) ) );
        } );
        // Differences across two survey texels, halved and scaled by 0.1875, give the rise in
        // metres for one texel of the sheet. The results travel as a colour: height in red, slope
        // in green, light in blue. It reads xHeights and writes xRelief, so no neighbour has
        // changed before it is read.
        xRelief.Change( [&]( float fX, float fY, Content_Colour ) {
            const Mireo_Vector_2 xRise = Mireo_Vector_2{ xHeights.Sample( fX + 1, fY ).r - xHeights.Sample( fX - 1, fY ).r,
                                                         xHeights.Sample( fX, fY + 1 ).r - xHeights.Sample( fX, fY - 1 ).r } *
                                         ( TO_SURVEY / 2 );
            const float fStain = 0.05f * Content_Noise{ 601 }.Fractal( fX / 20, fY / 20, 3 );
            return Content_Colour{ xHeights.Sample( fX, fY ).r, xRise.Magnitude(),
                                   0.97f + fStain + 0.35f * ( xRise.x + xRise.y ) };
        } );
        m_xImage.Change( [&]( float fX, float fY, Content_Colour ) {
            const auto [fHeight, fSlope, fLight, fAlpha] = xRelief.Sample( fX * TO_SURVEY, fY * TO_SURVEY );
            // The remainder is the height to the nearest of 1.5, 4.5, 7.5 m and so on; divided by
            // the slope it becomes texels, so a line is as wide on steep ground as on gentle. At 5
            // m, rising 0.5 m a texel, that is 0.5 / 0.5, one texel. The half step keeps level
            // ground at height 0 from becoming one large line, and the small addend prevents a
            // division by zero.
            const float fTexelsToLine =
                std::abs( std::remainder( fHeight - MAP_CONTOUR_STEP / 2, MAP_CONTOUR_STEP ) ) / ( fSlope + 1e-4f );
            return Content_Mix( MAP_PAPER.Lit( fLight ), MAP_CONTOUR, 0.6f * Content_SmoothStep( 1.2f, 0.3f, fTexelsToLine ) );
        } );
    }

    void PaintCourses( std::span<const Content_Course> axCourses, float fMargin, const Content_Colour& xColour )
    {
        for ( const auto& [axPlaces, fHalfWidth] : axCourses )
        {
            std::vector<Mireo_Vector_2> axTexels;
            for ( const Mireo_Vector_2 xPlace : axPlaces )
                axTexels.push_back( ToTexel( xPlace ) );
            m_xImage.Fill( Content_Shape().Stroke( axTexels, 2 * ( fHalfWidth + fMargin ) * m_fTexelsAMetre ), xColour );
        }
    }

    // A row of far trees, as rounded crowns of different sizes.
    void AddGrove( Content_Shape& xWoods, const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo ) const
    {
        // One step for every 4.8 m, with a crown at both ends: 25 m give 5 steps and 6 crowns. The
        // row must be longer than one step, or the division below is by zero; PaintWoods passes
        // only rows of more than 12 m.
        const int iCrowns = int( ( xTo - xFrom ).Horizontal().Magnitude() / ( 0.4f * MAP_GROVE_WIDTH ) );
        for ( int iCrown = 0; iCrown <= iCrowns; ++iCrown )
        {
            const Mireo_Vector_2 xCentre = ToTexel( xFrom + ( xTo - xFrom ) * ( float( iCrown ) / float( iCrowns ) ) );
            const float fSize = 0.6f + 0.4f * Content_Noise{ 602 }.Fractal( xCentre.x / 8, xCentre.y / 8, 1 );
            xWoods.Circle( xCentre, fSize * MAP_GROVE_WIDTH * m_fTexelsAMetre );
        }
    }

    // Below the roads, which they would hide.
    void PaintWoods()
    {
        const Content_Scene& xScene = m_xLand.GetMiddle().GetScene();
        // All trees are gathered into one shape and filled once, so the translucent green is laid
        // on in a single wash and not once for each tree.
        Content_Shape xWoods;
        for ( const Content_Piece& xPiece : xScene.m_axPieces )
        {
            const Mireo_AABB xBox = xPiece.m_xMesh.GetBox();
            if ( xPiece.m_xFinish.m_eSurface == CONTENT_SURFACE_SPRIGS && xBox.GetSize().y > 1.5f )
                xWoods.Circle( ToTexel( xBox.GetCentre() ), 0.35f * xBox.GetSize().x * m_fTexelsAMetre );
        }
        for ( const Content_Panel& xPanel : xScene.m_axPanels )
        {
            const auto& [xA, xB, xC, xD] = xPanel.m_axCorners;
            if ( xPanel.m_xFinish.m_eSurface == CONTENT_SURFACE_SPRIGS && ( xB - xA ).Horizontal().Magnitude() > MAP_GROVE_WIDTH )
                AddGrove( xWoods, xA, xB );
        }
        m_xImage.Fill( xWoods, MAP_WOOD.WithAlpha( 0.55f ) );
    }

    // Whatever else stands up from the land, seen from above: walls, then roofs.
    void PaintScene()
    {
        constexpr float KNEE = 0.5f, EAVES = 2.4f, LEAST_WALL = 1.5f;
        Content_Shape xWalls, xRoofs;
        for ( const Content_Panel& xPanel : m_xLand.GetMiddle().GetScene().m_axPanels )
        {
            if ( !xPanel.m_xFinish.m_bSolid || xPanel.m_xFinish.m_eSurface == CONTENT_SURFACE_SPRIGS )
                continue;
            const auto& [xA, xB, xC, xD] = xPanel.m_axCorners;
            // World y grows downwards, so the height is the origin's y less the corner's. Corner C
            // speaks for the whole panel: with the origin at 10, C at 4 and the ground 2 m high,
            // it stands 4 m above the ground.
            const float fHeight = m_xRegion.m_xOrigin.y - xC.y - m_xLand.GetHeight( m_xRegion.GetPlace( xC ) );
            // A negative y points up, so this takes panels that face the sky above the eaves.
            // Others, even low ones that face up, may count as walls.
            if ( xPanel.GetNormal().y < -0.2f && fHeight > EAVES )
                xRoofs.Polygon( { ToTexel( xA ), ToTexel( xB ), ToTexel( xC ), ToTexel( xD ) } );
            else if ( fHeight > KNEE && ( xB - xA ).Horizontal().Magnitude() > LEAST_WALL )
                xWalls.Line( ToTexel( xA ), ToTexel( xB ), 0.9f );
        }
        m_xImage.Fill( xWalls, MAP_INK.WithAlpha( 0.75f ) );
        m_xImage.Fill( xRoofs, MAP_ROOF );
    }

    const Content_Land& m_xLand;
    const Content_Region& m_xRegion;
    const Tovak_Mission_Map& m_xMap;
    const float m_fTexelsAMetre;
    Content_Image m_xImage{ MAP_SIZE, MAP_SIZE };
};
}

void Content_WriteMap( Content_Output& xOutput, const Content_Land& xLand, int eMission )
{
    const Tovak_Mission_Map& xMap = Tovak_Mission_Map::Get( eMission );
    // The sheet is a temporary that lives until this statement ends, so the image may be passed by
    // reference, but not kept.
    xOutput.WriteTexture( xMap.m_szBitmap, Map_Sheet( xLand, xMap ).GetImage(), CONTENT_TEXTURE_DXT1 );
}

// White: the screen gives them their colours. It counts in texels of a sheet of 128. They grow with the zoom, so each keeps well
// within its cell.
void Content_WriteMapIcons( Content_Output& xOutput )
{
    constexpr int FINENESS = 4;
    Content_Shape xIcons;
    xIcons.Polygon( { { 23, 15 }, { 28, 29 }, { 23, 26 }, { 18, 29 } } );                                     // a player
    xIcons.Ring( { 66.5f, 21.5f }, 6, 1.2f ).Stroke( { { 63.5f, 21.5f }, { 66, 24 }, { 70, 18.5f } }, 1.3f ); // done, and chosen
    xIcons.Ring( { 107.5f, 21.5f }, 6, 1.4f ).Circle( { 107.5f, 21.5f }, 1.8f );                              // open, and chosen
    xIcons.Circle( { 122, 51 }, 2.6f );
    for ( const float fTip : { 65.0f, 74.0f } ) // what is chosen lies that way; an arrow would be taken for the player
        xIcons.Stroke( { { 107.5f, fTip + 8 }, { 112, fTip }, { 116.5f, fTip + 8 } }, 2.4f );
    for ( const float fHand : { 0.0f, 1.0f, 2.0f } )
    {
        // Each pass shifts and tilts its strokes a little, so that the three differ: the first
        // long one falls from 68.5 to 66.5, the second from 77 to 76, and the third is level at
        // 85.5.
        const float fY = 67.5f + 9 * fHand, fX = 27 * fHand;
        xIcons.Taper( { 2, fY + 1 - fHand / 2 }, { 72 + 4 * fHand, fY - 1 + fHand / 2 }, 1.6f, 0.7f );
        xIcons.Stroke( { { fX + 2, 108 + fHand }, { fX + 5, 114 }, { fX + 11, 99 + fHand } }, 2 );
    }
    // The empty ground is white too, only transparent, so that filtered edges don't turn dark. The
    // shapes are thus in the alpha alone.
    Content_Image xSheet( 128 * FINENESS, 128 * FINENESS, Content_Grey( 1 ).WithAlpha( 0 ) );
    xSheet.Fill( xIcons.Scale( FINENESS ), Content_Grey( 1 ) );
    xOutput.WriteTexture( "\\HUD\\maps\\mapicons.tga", xSheet, CONTENT_TEXTURE_DXT5 );
}
