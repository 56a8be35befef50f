/*
 * Builds the meshes of a level's separate objects from boxes, beams and turned outlines, and
 * writes each as a shape with its collision and, if it breaks, its fragments. The table s_axShapes
 * drives it all: a row gives a name, the function that makes the thing, and what is left of it.
 * WriteShape runs that function twice on an empty scene, for plain and for full detail, and takes
 * the collision from the plain one. Some makers alter what they last added to the scene, so the
 * order of calls within them matters. Remains and pieces are rows of the same table, found by the
 * hash of their names.
 */
#include "Levels/Content_Objects.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Content_Output.h"
#include "Entity/Event/Tovak_ClientEntity_BulletCam.h"
#include "Entity/Object/Mireo_ClientEntity_Glass.h"
#include "Entity/Static/Tovak_BuildingParts.h"
#include "Levels/Content_Modules.h"
#include "Levels/Content_Props.h"
#include "Shapes/Mireo_Shape.h"
#include "SpecialFX/Mireo_Fragment_System.h"
#include "Toolkit/Content_Image.h"
#include "Toolkit/Content_Noise.h"
#include "Toolkit/Content_Shape.h"

namespace
{
// ---- Wooden things, and what is left of them ----

void AddBoard( const Content_Site& xSite, Content_Detail )
{
    xSite.AddBox( CONTENT_PLANKS, { -0.06f, 0.06f, -0.01f, 0.01f, -0.3f, 0.3f }, CONTENT_ALL_SIDES );
}

// Each board is turned 67 degrees further than the one before, so that no two of the seven are
// parallel: the last stands at 402, which is 42. Its far end is also 0.02 higher each time, from
// 0.03 up to 0.15, so that they lie over each other as a heap.
void AddBrokenBoards( const Content_Site& xSite, Content_Detail )
{
    constexpr int BOARDS = 7;
    for ( int i = 0; i < BOARDS; ++i )
    {
        const float fStep = float( i );
        xSite.Turned( 67 * fStep )
            .AddBeam( CONTENT_PLANKS, { 0.05f * fStep - 0.1f, 0.01f, -0.45f }, { 0.2f, 0.03f + 0.02f * fStep, 0.4f }, 0.13f,
                      0.02f, CONTENT_ALL_SIDES );
    }
}

// The lantern's iron and four thin posts, without panes or flame. The turn comes before the shift,
// so one corner's offset serves for all four.
void AddDarkLantern( const Content_Site& xSite, Content_Detail eDetail )
{
    constexpr float CORNER = 0.1f;
    Content_AddLanternIron( xSite, eDetail );
    for ( const float fTurn : { 0.0f, 90.0f, 180.0f, 270.0f } )
        xSite.Turned( fTurn )
            .At( { CORNER, 0, CORNER } )
            .AddRound( CONTENT_JOINERY, { { 0.008f, 0 }, { 0.008f, 0.3f } }, 4, &CONTENT_PICTURE_BLACK_IRON );
}

void AddGate( const Content_Site& xSite, Content_Detail eDetail )
{
    xSite.AddBox( CONTENT_PLANKS, { -1, 1, 0.05f, 2.4f, -0.04f, 0.04f }, CONTENT_ALL_SIDES );

    // People stay away from it: their hands and rifles would come through.
    for ( const float fTurn : { 0.0f, 180.0f } )
        xSite.Turned( fTurn ).AddSolid( CONTENT_SURFACE_WOOD,
                                        Content_Site::GetCorners( { -1, 1, 0.05f, 2.4f }, -CONTENT_GATE_DISTANCE ),
                                        MIREO_POLY_BARRIER );
    // The collision is made from the plain scene, so the barriers have to be added before this
    // return.
    if ( eDetail == CONTENT_DETAIL_PLAIN )
        return;
    for ( const float fHeight : { 0.38f, 2.08f } ) // their grain runs across the planks'
        xSite.AddBeam( CONTENT_PLANKS, { -0.98f, fHeight, 0 }, { 0.98f, fHeight, 0 }, 0.16f, 0.16f, CONTENT_ALL_SIDES );
    // Slightly thinner than the rails, 0.14 against 0.16, so that their faces don't lie in one
    // plane where they cross.
    xSite.AddBeam( CONTENT_PLANKS, { -0.85f, 0.46f, 0 }, { 0.85f, 2.0f, 0 }, 0.14f, 0.14f );
}

void AddGateAcross( const Content_Site& xSite, Content_Detail eDetail )
{
    AddGate( xSite.Turned( 90 ), eDetail );
}

// ---- A store of three bays and a chimney, which shells take apart ----

void AddStone( const Content_Site& xSite, Content_Detail )
{
    xSite.AddBox( CONTENT_STONE, { -0.2f, 0.2f, -0.1f, 0.1f, -0.12f, 0.12f }, CONTENT_ALL_SIDES );
}

// Walls with a coping; of a ruined one only stumps of different heights are left.
template <bool bRUINED> void AddBay( const Content_Site& xSite, const Mireo_AABB& xBay )
{
    constexpr float WALL = 0.4f, COPING = 0.15f;
    constexpr int STUMPS = 4;
    if ( !bRUINED )
    {
        xSite.AddBox( CONTENT_STONE, xBay, CONTENT_AROUND );
        // Grown to all sides and then cut off at the top of the wall. The first part is 3 high, so
        // its coping reaches from 3 to 3.15, and that is where the parts above it start in
        // s_axBuildingParts. A change to COPING must be followed there.
        Mireo_AABB xCoping = xBay.Grown( COPING );
        xCoping.MinY = xBay.MaxY;
        return xSite.AddBox( CONTENT_STONE, xCoping, CONTENT_ALL_SIDES );
    }

    const Mireo_Vector_3 xSize = xBay.GetSize();
    for ( int i = 0; i < STUMPS; ++i )
    {
        const auto fnHeight = [&]( int iSeed ) {
            // A mixed-up order without chance. With seed 0 the four stumps have 0.3, 0.69, 0.43
            // and 0.82 of the full height; each wall has another seed, so that no two look alike.
            return xBay.MinY + xSize.y * ( 0.3f + 0.13f * float( ( i * 3 + iSeed ) % 5 ) );
        };
        const float fX = xBay.MinX + xSize.x * float( i ) / STUMPS, fZ = xBay.MinZ + xSize.z * float( i ) / STUMPS;
        const float fNextX = fX + xSize.x / STUMPS, fNextZ = fZ + xSize.z / STUMPS;
        xSite.AddBox( CONTENT_STONE, { fX, fNextX, xBay.MinY, fnHeight( 0 ), xBay.MinZ, xBay.MinZ + WALL } );
        xSite.AddBox( CONTENT_STONE, { fX, fNextX, xBay.MinY, fnHeight( 2 ), xBay.MaxZ - WALL, xBay.MaxZ } );
        // The side walls are drawn in by 0.01, so that their outer faces don't coincide with the
        // ends of the front and back walls at the corners.
        xSite.AddBox( CONTENT_STONE,
                      { xBay.MinX + 0.01f, xBay.MinX + WALL, xBay.MinY, fnHeight( 1 ), fZ + 0.01f, fNextZ - 0.01f } );
        xSite.AddBox( CONTENT_STONE,
                      { xBay.MaxX - WALL, xBay.MaxX - 0.01f, xBay.MinY, fnHeight( 3 ), fZ + 0.01f, fNextZ - 0.01f } );
    }
}

// Bodies collide with the first alone, so the others stand on it.
constexpr Mireo_AABB s_axBuildingParts[TOVAK_NUMBER_OF_BUILDING_PARTS] = { { -4, 4, 0, 3, -2.5f, 2.5f },
                                                                           { -4, -1.2f, 3.15f, 5.5f, -2.5f, 2.5f },
                                                                           { 1.2f, 4, 3.15f, 5.5f, -2.5f, 2.5f },
                                                                           { -0.6f, 0.6f, 3.15f, 7.5f, -0.6f, 0.6f } };

// What an avalanche leaves on 9 metres of a road: ragged lumps, with the road between them, as a sheet of snow would end in a
// sharp edge. Men wade through it, and lie on the ground below: it is low enough for them and their guns to be seen. Its origin
// lies in the ground, and with it its flat shadow.
void AddSnowHeaps( const Content_Site& xSite, Content_Detail eDetail )
{
    constexpr float FOOT = CONTENT_SNOW_HEAPS_DEPTH;
    constexpr int LUMPS = 45;
    const int iSides = eDetail == CONTENT_DETAIL_FULL ? 7 : 4;
    const float fRepeat = Content_GetRepeatLength( CONTENT_SURFACE_SNOW );
    // The seed is fixed and the number of draws doesn't depend on the detail, so the lumps of the
    // plain shape lie where those of the full one do. A draw for one detail alone would move all
    // that come after it.
    Content_Random xRandom( 403 );
    for ( int i = 0; i < LUMPS; ++i )
    {
        const float fOut = xRandom.Between( 0, 1 ), fTurn = xRandom.Between( 0, 360 );
        // A lump at the very middle can be up to 0.5 larger and one at the rim not at all. Sizes
        // thus run from 0.15 to 0.85, and heights above the ground from 0.08 to 0.22.
        const float fLarger = 0.5f * ( 1 - fOut ); // in the middle
        const float fSize = xRandom.Between( 0.15f, 0.35f ) + xRandom.Between( 0, fLarger ), fHeight = 0.05f + 0.2f * fSize;
        // The outline starts 0.1 below the ground, so that the lump's lower edge is hidden in it.
        xSite.Turned( fTurn )
            .At( { 0, 0, 5 * fOut } )
            .AddRound( { CONTENT_SURFACE_SNOW },
                       { { 1.2f * fSize, FOOT - 0.1f }, { 0.75f * fSize, FOOT + 0.8f * fHeight }, { 0, FOOT + fHeight } },
                       iSides );

        // The lump just added is the last piece of the scene. Its vertices are changed in place,
        // before the next round adds another.
        for ( Content_Vertex& xVertex : xSite.GetScene().m_axPieces.back().m_xMesh.m_axVertices )
        {
            // Wrapped round something so flat, the texture would be streaks that run to its top.
            const auto [fX, fY, fZ] = xVertex.m_xPosition;
            xVertex.m_xUV = Mireo_Vector_2{ fX, fZ } / fRepeat;

            // The shift depends on the place alone, so vertices that share a place move together
            // and no gap opens at a seam. Dividing by the size makes small lumps as ragged as
            // large ones.
            const auto fnShift = [&]( uint32_t uSeed ) {
                return fSize * ( Content_Noise{ uSeed }.Smooth( 2 * fX / fSize, 2 * fZ / fSize ) - 0.5f );
            };
            xVertex.m_xPosition = { fX + fnShift( 404 ), fY, fZ + fnShift( 405 ) };
        }
    }
}

// Slabs of a vault, on 9 metres of a road. They lean on the wall in its back: men get past them, and no truck.
void AddFallenSlabs( const Content_Site& xSite, Content_Detail )
{
    // Each beam goes from its foot to its upper end. The feet lie at or below 0, so that the
    // slanting ends are sunk in the road instead of leaving a wedge of air under them.
    constexpr struct
    {
        Mireo_Vector_3 m_xFrom, m_xTo;
        float m_fWidth, m_fDepth;
    } axSLABS[] = {
        { { -3.2f, -0.3f, -1.6f }, { -2.7f, 2.7f, -3.9f }, 2.1f, 0.5f },
        { { -0.6f, -0.2f, -1.9f }, { -1.1f, 1.5f, -3.8f }, 1.3f, 0.5f },
        { { 1, -0.1f, -2.9f }, { 0.4f, 0.9f, -3.4f }, 0.8f, 0.9f },
        { { 2.9f, -0.3f, -1.4f }, { 2.4f, 2.2f, -3.9f }, 1.7f, 0.5f },
        { { 4, 0, -3.3f }, { 4.4f, 0.6f, -2.9f }, 0.7f, 0.8f },
    };
    for ( const auto& [xFrom, xTo, fWidth, fDepth] : axSLABS )
        xSite.AddBeam( CONTENT_STONE, xFrom, xTo, fWidth, fDepth, CONTENT_ALL_SIDES );
}

// The table holds plain function pointers, which can't carry a part's number, so it is a template
// argument. A ruin takes the same box as the whole part and so stands exactly in its place.
template <int iPART, bool bRUINED> void AddBuildingPart( const Content_Site& xSite, Content_Detail )
{
    AddBay<bRUINED>( xSite, s_axBuildingParts[iPART] );
}

// ---- The others ----

void AddCrater( const Content_Site& xSite, Content_Detail eDetail )
{
    // From the rim inwards, as radius and height: the outer edge is sunk by 0.02, the wall is
    // highest at a radius of 1.5, and the middle is nearly level with the ground.
    xSite.AddRound( { CONTENT_SURFACE_SCORCHED },
                    { { 2.3f, -0.02f }, { 1.8f, 0.2f }, { 1.5f, 0.26f }, { 1.1f, 0.1f }, { 0, 0.02f } },
                    eDetail == CONTENT_DETAIL_FULL ? 18 : 9 );
}

// Turns what was last added from standing upright to pointing along z.
void PointForward( const Content_Site& xSite )
{
    // Changes only the last piece, so it has to follow each AddRound directly. In the scene (0,
    // -0.2, 0) becomes (0, 0, 0.2). One sign is turned to make this a rotation and not a mirror
    // image, which would turn the triangles inside out. The normals go along, or the light would
    // fall on it as if it still stood.
    for ( Content_Vertex& xVertex : xSite.GetScene().m_axPieces.back().m_xMesh.m_axVertices )
    {
        for ( Mireo_Vector_3* pxVector : { &xVertex.m_xPosition, &xVertex.m_xNormal } )
            *pxVector = { pxVector->x, pxVector->z, -pxVector->y };
    }
}

// An empty case, of that length and with that neck in tenths of a millimetre; it lies on its side.
template <int LENGTH, int NECK> void AddCasing( const Content_Site& xSite, Content_Detail )
{
    // Half a length in metres: 570 tenths of a millimetre make 0.0285, and a neck of 85 has a
    // radius of 0.00425.
    constexpr float HALF = LENGTH / 20000.0f, RADIUS = 0.006f, MOUTH = NECK / 20000.0f;
    // The last point goes back down inside the mouth, so that the case looks hollow. The points
    // given twice stand at the sharp edge of the base.
    xSite.AddRound( { CONTENT_SURFACE_BRASS },
                    { { 0, -HALF },
                      { RADIUS, -HALF },
                      { RADIUS, -HALF },
                      { RADIUS, 0.5f * HALF },
                      { MOUTH, 0.7f * HALF },
                      { MOUTH, HALF },
                      { 0, 0.6f * HALF } },
                    5 );
    PointForward( xSite );
}

// Its ring is its origin, and it hangs from a fist as a bucket does.
void AddHandLamp( const Content_Site& xSite, Content_Detail )
{
    constexpr float RING_HEIGHT = 0.47f, SIZE = 0.7f; // of a street lamp's
    // The ring is brought to the origin first, since turning and scaling leave the origin where it
    // is. The other way round, the shift would have to be scaled too.
    Content_AddLantern( xSite.At( { 0, -RING_HEIGHT, 0 } ), CONTENT_DETAIL_PLAIN );
    // Panels alone are turned and scaled here; a piece added to the plain lantern would keep its
    // old size and stay upright.
    for ( Content_Panel& xPanel : xSite.GetScene().m_axPanels )
    {
        for ( Mireo_Vector_3& xCorner : xPanel.m_axCorners )
            xCorner = Mireo_Vector_3{ xCorner.x, -xCorner.z, xCorner.y } * SIZE;
    }
}

// Seen from any side, one of these faces does for the whole cone. Each is cut small, for it widens, and a large triangle would
// pull its picture askew.
void AddBeam( const Content_Site& xSite, Content_Detail )
{
    constexpr float LENGTH = 30, FROM = 0.24f, TO = 3.4f;
    constexpr int COLUMNS = 4, ROWS = 5;
    Content_Piece xPiece{ { CONTENT_SURFACE_BEAM }, {} };
    // Each face goes through the axis, from one side of the cone to the other. Two that are 180
    // degrees apart share a plane but are wound opposite ways, so the plane has a front on both
    // sides.
    for ( const float fTurn : { 0.0f, 45.0f, 90.0f, 135.0f, 180.0f, 225.0f, 270.0f, 315.0f } )
    {
        const Mireo_Vector_2 xAcross = Content_Polar( Mireo_Maths::DegToRad( fTurn ), 1 );
        std::vector<Content_Vertex> axVertices;
        for ( int i = 0; i < ( COLUMNS + 1 ) * ( ROWS + 1 ); ++i )
        {
            // Five vertices in each of six rows. Number 9 is the last of the second row: fSide is
            // 1 and fAlong 0.2, which puts it 6 along the beam and 0.24 + 0.2 * 3.16 = 0.872 from
            // the axis.
            const float fSide = 2 * float( i % ( COLUMNS + 1 ) ) / COLUMNS - 1, fAlong = float( i / ( COLUMNS + 1 ) ) / ROWS;
            const float fOut = fSide * Content_Mix( FROM, TO, fAlong );
            // The texture's coordinates stop short of its borders, at 0.01 and 0.99 across, so
            // that filtering doesn't bring in the opposite edge.
            axVertices.push_back(
                { { xAcross.x * fOut, xAcross.y * fOut, LENGTH * fAlong }, { 0.5f + 0.49f * fSide, 0.99f * fAlong } } );
        }
        xPiece.m_xMesh.AddGrid( axVertices, COLUMNS + 1 );
    }
    xSite.GetScene().Add( std::move( xPiece ) );
}

// The housing of a searchlight, which shines along z from its middle.
void AddDrum( const Content_Site& xSite, Content_Detail )
{
    constexpr float RADIUS = 0.36f, RIM = 0.4f, BACK = -0.26f, FRONT = 0.32f;
    // The outline goes up the outside, over the thicker rim and back down the inside to a second
    // bottom, so that one looks into a hollow drum from the front. The rim and both bottoms are
    // one piece, which the single call of PointForward needs.
    xSite.AddRound( CONTENT_JOINERY.Intangible(),
                    { { 0, BACK - 0.04f },
                      { RADIUS - 0.05f, BACK },
                      { RADIUS - 0.05f, BACK },
                      { RADIUS, BACK + 0.06f },
                      { RADIUS, FRONT - 0.07f },
                      { RIM, FRONT - 0.07f },
                      { RIM, FRONT },
                      { RADIUS - 0.03f, FRONT },
                      { RADIUS - 0.04f, BACK + 0.1f },
                      { 0, BACK + 0.02f } },
                    14, &CONTENT_PICTURE_BLACK_IRON );
    PointForward( xSite );
}

void AddBulb( const Content_Site& xSite, Content_Detail )
{
    constexpr Content_Finish WHITE = { CONTENT_SURFACE_JOINERY, { 1.1f, 1.3f, 1.8f, 1 }, CONTENT_SHADING_NONE, false };
    constexpr Content_Picture PANE = { 336, 24, 32, 40 }; // of the lantern
    // 0.7 is about the sine of 45 degrees, so the points at OBLIQUE lie on the same circle as the
    // others and the outline is half of an octagon.
    constexpr float RADIUS = 0.25f, OBLIQUE = 0.7f * RADIUS;
    xSite.AddRound( WHITE, { { 0, -RADIUS }, { OBLIQUE, -OBLIQUE }, { RADIUS, 0 }, { OBLIQUE, OBLIQUE }, { 0, RADIUS } }, 10,
                    &PANE );
}

void AddSocket( const Content_Site& xSite, Content_Detail )
{
    // It starts at -0.25, where the outline of the bulb starts too, so that what is left stays in
    // the place where the bulb was fixed.
    xSite.AddRound( CONTENT_BLACK_IRON, { { 0, -0.25f }, { 0.07f, -0.25f }, { 0.05f, -0.1f }, { 0, -0.1f } }, 6 );
}

void AddTankShell( const Content_Site& xSite, Content_Detail eDetail )
{
    // Centred on its origin, 0.4 from base to tip and 0.088 across.
    xSite.AddRound(
        { CONTENT_SURFACE_IRON },
        { { 0, -0.2f }, { 0.044f, -0.2f }, { 0.044f, -0.2f }, { 0.044f, 0 }, { 0.032f, 0.1f }, { 0.014f, 0.17f }, { 0, 0.2f } },
        eDetail == CONTENT_DETAIL_FULL ? 10 : 5 );
    PointForward( xSite );
}

// Half as large again as life. Its tip is its origin, and it points along z. One sees it from behind as it flies: its open base
// with the lead in it, and the groove that held it in its case.
void AddBullet( const Content_Site& xSite, Content_Detail eDetail )
{
    const int iSides = eDetail == CONTENT_DETAIL_FULL ? 20 : 5;
    // The outline starts inside the base, goes round its edge and ends at the tip. The base itself
    // stays open. The points at a radius of 0.0049 are the groove, 0.0007 deep.
    xSite.AddRound( { CONTENT_SURFACE_BRASS, { 1.0f, 0.74f, 0.56f, 1 } },
                    { { 0.0032f, -0.048f },
                      { 0.0032f, -0.050f },
                      { 0.0032f, -0.050f },
                      { 0.0044f, -0.050f },
                      { 0.0044f, -0.050f },
                      { 0.0056f, -0.043f },
                      { 0.0056f, -0.034f },
                      { 0.0056f, -0.034f },
                      { 0.0049f, -0.0335f },
                      { 0.0049f, -0.0315f },
                      { 0.0056f, -0.031f },
                      { 0.0056f, -0.031f },
                      { 0.0056f, -0.027f },
                      { 0.0048f, -0.018f },
                      { 0.0032f, -0.009f },
                      { 0.0010f, -0.001f },
                      { 0, 0 } },
                    iSides );
    PointForward( xSite );
    // The lead has another finish and so is a piece of its own, which needs its own PointForward.
    // It lies 0.002 inside the base's edge, and has the radius and number of sides of the opening
    // so as to fill it.
    xSite.AddRound( CONTENT_BLACK_IRON, { { 0, -0.048f }, { 0.0032f, -0.048f } }, iSides );
    PointForward( xSite );
}

struct Shape
{
    const char* m_szName;
    void ( *m_pfnAdd )( const Content_Site&, Content_Detail );
    // The whole collision mesh gets this one surface, whatever finishes the maker uses for its
    // parts.
    Content_Surface m_eSurface;
    uint32_t m_uPlainFromMetres; // 0: it has one level of detail
    uint32_t m_uFlags = 0;

    // If it breaks.
    const char* m_szRemains = nullptr;
    // Also a name from this table. It is written once, with m_iPieces as its number.
    const char* m_szPiece = nullptr;
    int m_iPieces = 0;
};

// A name that one row refers to and another defines is a constant, as the two are tied together by
// its hash alone.
constexpr const char* BOARD = "Objects/crate/board.mro";
constexpr const char* BOARDS = "Objects/crate/boards.mro";
constexpr const char* DARK_LAMP = "Objects/lamp/dark.mro";
constexpr const char* SOCKET = "Objects/lamp/socket.mro";
constexpr const char* STONE = "Objects/building/stone.mro";
// The lowest part of the building leaves no ruin, so the numbers are one apart: the first of these
// belongs to part 1.
constexpr const char* s_aszRuins[] = { "Objects/building/ruin1.mro", "Objects/building/ruin2.mro", "Objects/building/ruin3.mro" };
constexpr uint32_t INTANGIBLE = MIREO_SHAPE_DATA_FLAGS_NO_COLLISION;

// clang-format off
constexpr Shape s_axShapes[] =
{   // name                        maker                      surface                plain  flags       remains        pieces
    { CONTENT_SHAPE_CRATE,         Content_AddCrate,          CONTENT_SURFACE_JOINERY,  20, 0,          BOARDS,        BOARD, 8 },
    { CONTENT_SHAPE_SHELLS,        Content_AddShells,         CONTENT_SURFACE_JOINERY,  20, 0,          BOARDS,        BOARD, 8 },
    { CONTENT_SHAPE_BARREL,        Content_AddBarrel,         CONTENT_SURFACE_JOINERY,  15, 0,          BOARDS,        BOARD, 8 },
    { CONTENT_SHAPE_LAMP,          Content_AddLantern,        CONTENT_SURFACE_FLAME,    10, 0,          DARK_LAMP },
    { CONTENT_SHAPE_HAND_LAMP,     AddHandLamp,               CONTENT_SURFACE_FLAME,     0, INTANGIBLE },
    { CONTENT_SHAPE_BEAM,          AddBeam,                   CONTENT_SURFACE_BEAM,      0, INTANGIBLE },
    { CONTENT_SHAPE_SEARCHLIGHT,   AddDrum,                   CONTENT_SURFACE_JOINERY,   0, INTANGIBLE },
    { CONTENT_SHAPE_BULB,          AddBulb,                   CONTENT_SURFACE_FLAME,     0, 0,          SOCKET },
    { CONTENT_SHAPE_BELL,          Content_AddBell,           CONTENT_SURFACE_BRASS,    30, INTANGIBLE },
    { CONTENT_SHAPE_CRATER,        AddCrater,                 CONTENT_SURFACE_SCORCHED, 30, INTANGIBLE },
    { CONTENT_SHAPE_SNOW_HEAPS,    AddSnowHeaps,              CONTENT_SURFACE_SNOW,     30, INTANGIBLE },
    { CONTENT_SHAPE_FALLEN_SLABS,  AddFallenSlabs,            CONTENT_SURFACE_MASONRY,   0 },
    { CONTENT_SHAPE_GATE,          AddGate,                   CONTENT_SURFACE_WOOD,     30 },
    { CONTENT_SHAPE_GATE_ACROSS,   AddGateAcross,             CONTENT_SURFACE_WOOD,     30 },
    { BOARD,                       AddBoard,                  CONTENT_SURFACE_WOOD,      0 },
    { BOARDS,                      AddBrokenBoards,           CONTENT_SURFACE_WOOD,      0, INTANGIBLE },
    { DARK_LAMP,                   AddDarkLantern,            CONTENT_SURFACE_JOINERY,   0, INTANGIBLE },
    { SOCKET,                      AddSocket,                 CONTENT_SURFACE_IRON,      0, INTANGIBLE },
    { STONE,                       AddStone,                  CONTENT_SURFACE_MASONRY,   0 },
    { g_aszTovakBuildingShapes[0], AddBuildingPart<0, false>, CONTENT_SURFACE_MASONRY,   0, 0,          nullptr,       STONE, 16 },
    { g_aszTovakBuildingShapes[1], AddBuildingPart<1, false>, CONTENT_SURFACE_MASONRY,   0, 0,          s_aszRuins[0], STONE, 12 },
    { g_aszTovakBuildingShapes[2], AddBuildingPart<2, false>, CONTENT_SURFACE_MASONRY,   0, 0,          s_aszRuins[1], STONE, 12 },
    { g_aszTovakBuildingShapes[3], AddBuildingPart<3, false>, CONTENT_SURFACE_MASONRY,   0, 0,          s_aszRuins[2], STONE, 8 },
    { s_aszRuins[0],               AddBuildingPart<1, true>,  CONTENT_SURFACE_MASONRY,   0 },
    { s_aszRuins[1],               AddBuildingPart<2, true>,  CONTENT_SURFACE_MASONRY,   0 },
    { s_aszRuins[2],               AddBuildingPart<3, true>,  CONTENT_SURFACE_MASONRY,   0 },
    { Tovak_ClientEntity_BulletCam::BULLET_SHAPE_NAME, AddBullet, CONTENT_SURFACE_BRASS, 0 },
    { "Objects/bullets/riflebullet.mro",  AddCasing<570, 85>,  CONTENT_SURFACE_BRASS, 0 },
    { "Objects/bullets/pistolbullet.mro", AddCasing<190, 110>, CONTENT_SURFACE_BRASS, 0 },
    { "Objects/bullets/machbullet.mro",   AddCasing<250, 90>,  CONTENT_SURFACE_BRASS, 0 },
    { "Objects/Shell/Shell.mro",          AddTankShell,        CONTENT_SURFACE_IRON,  0 },
};
// clang-format on

Content_Scene MakeScene( const Shape& xShape, Content_Detail eDetail )
{
    // Each call starts with an empty scene. That is what lets a maker such as AddHandLamp change
    // all panels in it without touching anything else.
    Content_Scene xScene;
    xShape.m_pfnAdd( Content_Site( xScene, {} ), eDetail );
    return xScene;
}

Content_Mesh MakeMesh( const Content_Scene& xScene )
{
    // Joins everything visible into one mesh. The scene's solids aren't part of it; WriteShape
    // deals with them.
    Content_Mesh xMesh;
    for ( const Content_Panel& xPanel : xScene.m_axPanels )
        xMesh.Add( xPanel.MakeMesh() );
    for ( const Content_Piece& xPiece : xScene.m_axPieces )
        xMesh.Add( xPiece.m_xMesh );
    return xMesh;
}

// The key of its fragments is its own name.
void WriteFragments( Mireo_ChunkWriter& xFile, const Shape& xShape )
{
    // A crate has two entries, its broken boards and eight single ones; a lamp has only its
    // remains, and the lowest part of the building only its stones. The number of entries goes
    // before them.
    std::vector<Mireo_FragmentPiece> axPieces;
    if ( xShape.m_szRemains )
        axPieces.push_back( { Mireo_CalculateHashID( xShape.m_szRemains ), {}, Mireo_FragmentPiece::FLAG_REMAINS } );
    if ( xShape.m_szPiece )
        axPieces.push_back( { Mireo_CalculateHashID( xShape.m_szPiece ), {}, 0, xShape.m_iPieces } );
    xFile.Begin( "FRAG" ).Field( Mireo_CalculateHashID( xShape.m_szName ), uint32_t( axPieces.size() ) ).Array( axPieces ).End();
}

void WriteShape( Mireo_ChunkWriter& xFile, const Shape& xShape )
{
    const uint32_t uHashID = Mireo_CalculateHashID( xShape.m_szName );
    const bool bBreaks = xShape.m_szRemains || xShape.m_szPiece;
    // Made once and used twice, for the collision and for the lower detail, so that bullets and
    // bodies meet the simpler form.
    const Content_Scene xPlainScene = MakeScene( xShape, CONTENT_DETAIL_PLAIN );
    const Content_Mesh xPlain = MakeMesh( xPlainScene );
    Content_Scene xSolid;
    // The collision is what one sees, plus the barriers, which have no visible counterpart. Other
    // solids of the scene are left out, as the mesh already stands for them.
    xSolid.Add( Content_Piece{ { xShape.m_eSurface }, xPlain } );
    std::ranges::copy_if( xPlainScene.m_axSolids, std::back_inserter( xSolid.m_axSolids ),
                          []( const Content_Solid& x ) { return x.m_usFlags & MIREO_POLY_BARRIER; } );

    std::optional<Content_LowerDetail> xLower;
    // A distance of 0 leaves this empty, and the full shape is then used from near and far.
    if ( xShape.m_uPlainFromMetres > 0 )
        xLower.emplace( xPlain, xShape.m_uPlainFromMetres );
    // The last value is the key of the fragments. It must be the same hash that WriteFragments
    // puts into its chunk, and is 0 for what doesn't break.
    Content_WriteShape( xFile, xShape.m_szName, Content_MakeCollisionMesh( xSolid.m_axSolids ),
                        MakeMesh( MakeScene( xShape, CONTENT_DETAIL_FULL ) ), xShape.m_eSurface, xLower, bBreaks ? uHashID : 0 );
    if ( xShape.m_uFlags != 0 )
        xFile.Begin( "SHPD" ).Field( uHashID, xShape.m_uFlags ).End();
    if ( bBreaks )
        WriteFragments( xFile, xShape );
}

void WriteBreakingSounds( Mireo_ChunkWriter& xFile )
{
    constexpr int32_t GLASS = 6066, WOOD = 4308, NONE = 0;
    constexpr std::pair<uint32_t, int32_t> axSounds[] = {
        { Mireo_ClientEntity_Glass::SOUND_KEY, GLASS },          { Mireo_CalculateHashID( CONTENT_SHAPE_LAMP ), GLASS },
        { Mireo_CalculateHashID( CONTENT_SHAPE_BULB ), GLASS },  { Mireo_CalculateHashID( CONTENT_SHAPE_CRATE ), WOOD },
        { Mireo_CalculateHashID( CONTENT_SHAPE_SHELLS ), WOOD }, { Mireo_CalculateHashID( CONTENT_SHAPE_BARREL ), WOOD }
    };
    // The number of records comes first and is taken from the table itself, so a further sound
    // needs nothing but its row. Each record has three fields, the last of them NONE.
    xFile.Begin( "SHSN", 0, 0, { std::size( axSounds ) } );
    for ( const auto& [uKey, iSoundID] : axSounds )
        xFile.Field( uKey, iSoundID, NONE );
    xFile.End();
}
}

// A new object needs a row in s_axShapes, and one in WriteBreakingSounds if it is to be heard when
// it breaks.
void Content_WriteObjectShapes( Mireo_ChunkWriter& xFile )
{
    for ( const Shape& xShape : s_axShapes )
        WriteShape( xFile, xShape );
    WriteBreakingSounds( xFile );
}

// Clear, with two streaks of reflected sky and dirt along its edges. The pane's own colour tints it.
void Content_WritePaneTexture( Content_Output& xOutput )
{
    constexpr int SIZE = 64;
    Content_Image xImage( SIZE, SIZE );
    xImage.Change( []( float fX, float fY, Content_Colour ) {
        // Adding part of fY makes the streaks slant: the place where this is 0.55 moves from x =
        // 35.2 in the first row to about -3 at the far edge.
        const float fAcross = ( fX + 0.6f * fY ) / SIZE;
        // The limits are given the wrong way round on purpose, so that the value falls with
        // distance: 1 up to 0.04 from the streak's middle and 0 from 0.12 on. The second streak is
        // narrower and has 0.6 of the strength.
        const float fStreaks = Content_SmoothStep( 0.12f, 0.04f, std::abs( fAcross - 0.55f ) ) +
                               0.6f * Content_SmoothStep( 0.04f, 0.01f, std::abs( fAcross - 0.78f ) );
        // The distance to the nearest of the four borders: full dirt within 1 pixel, none from 4
        // on.
        const float fEdge = Content_SmoothStep( 4, 1, std::min( { fX, fY, SIZE - fX, SIZE - fY } ) );
        // The second value is the opacity: 0.55 for plain glass, 0.9 in the main streak and 1 at
        // an edge without a streak, where the grey also falls to 0.6.
        return Content_Grey( 1 - 0.4f * fEdge, 0.55f + 0.35f * fStreaks + 0.45f * fEdge );
    } );
    // DXT5 keeps a graded opacity, which the soft streaks and edges need.
    xOutput.WriteTexture( CONTENT_PANE_TEXTURE, xImage, CONTENT_TEXTURE_DXT5 );
}
