/*
 * Builds a wall with doors and windows out of faces, boxes and pictures. Across, 0 is the middle
 * of the wall; depth is 0 at the outer face, grows inwards and is negative for what stands out.
 * Each method goes through the same openings and adds one layer: the outer skin, the inner skin,
 * the plinth, or the sides and fillings of the holes. An opening without a filling goes right
 * through, while a filled one ends at the recess.
 */
#include "Levels/Content_Facade.h"

#include "Levels/Content_Props.h"

namespace
{
constexpr float FACADE_RECESS = 0.16f; // of a closed door or window
constexpr float FACADE_PLINTH = 0.06f; // how far it stands out
// An unfilled, square-topped opening lower than this from bottom to top is noted as a window.
constexpr float FACADE_LOWEST_DOOR = 1.8f;
// Must be even, so that a joint falls on the crown and each stone belongs to one upper corner of
// the hole.
constexpr int FACADE_ARCH_STONES = 6;

// Faces the inside of an opening, whose edge runs clockwise from one point to the other.
void AddReveal( const Content_Site& xSite, const Content_Finish& xFinish, Mireo_Vector_2 xFrom, Mireo_Vector_2 xTo, float fDepth )
{
    xSite.AddFace( xFinish.Coarse(),
                   { { { xFrom.x, xFrom.y, fDepth }, { xTo.x, xTo.y, fDepth }, { xTo.x, xTo.y, 0 }, { xFrom.x, xFrom.y, 0 } } } );
}

// From the left to the right.
Mireo_Vector_2 GetPointOnArch( const Content_Rectangle& xArea, int iStone )
{
    // A half circle as wide as the hole, touching its top. For a hole from 0 to 2 with its top at
    // 3, the arch starts at (0, 2), peaks at (1, 3) at stone 3 and ends at (2, 2).
    const float fRadius = xArea.GetSize().x / 2, fAngle = Mireo_Maths::Pi * float( iStone ) / FACADE_ARCH_STONES;
    return { xArea.m_fLeft + fRadius * ( 1 - std::cos( fAngle ) ), xArea.m_fTop - fRadius * ( 1 - std::sin( fAngle ) ) };
}

// A wall with square holes, of which the arched ones are rounded off.
void AddPiercedWall( const Content_Site& xSite, const Content_Finish& xFinish, const Content_Rectangle& xWall,
                     std::span<const Content_Opening> axOpenings )
{
    std::vector<Content_Rectangle> axHoles;
    for ( const Content_Opening& xOpening : axOpenings )
    {
        // The reference holds only until the next emplace_back, which may move the vector's
        // contents.
        const Content_Rectangle& xHole = axHoles.emplace_back( xOpening.m_xArea );
        // The wall may be one strip of several, one above the other. Only the strip that contains
        // the arch's top rounds it off, and a top right on the joint belongs to the lower strip.
        if ( !xOpening.m_bArched || xHole.m_fTop <= xWall.m_fBottom || xHole.m_fTop > xWall.m_fTop )
            continue;
        for ( int i = 0; i < FACADE_ARCH_STONES; ++i )
        {
            const Mireo_Vector_2 xFrom = GetPointOnArch( xHole, i ), xTo = GetPointOnArch( xHole, i + 1 );
            // The upper corner of the square hole on the stone's side. It is given twice below,
            // which makes the face a triangle between the arch and that corner.
            const Mireo_Vector_3 xCorner = { 2 * i < FACADE_ARCH_STONES ? xHole.m_fLeft : xHole.m_fRight, xHole.m_fTop, 0 };
            xSite.AddFace( xFinish.Coarse(), { { { xFrom.x, xFrom.y, 0 }, { xTo.x, xTo.y, 0 }, xCorner, xCorner } } );
        }
    }
    xSite.AddWall( xFinish, xWall, 0, axHoles );
}

void NoteWindow( const Content_Site& xSite, const Content_Rectangle& xArea )
{
    // The corners lie halfway into the recess, and are turned into world coordinates in place once
    // they are in the scene's list.
    for ( Mireo_Vector_3& xCorner :
          xSite.GetScene().m_axWindows.emplace_back( Content_Site::GetCorners( xArea, FACADE_RECESS / 2 ) ) )
        xCorner = xSite.ToWorld( xCorner );
}

void AddFilling( const Content_Site& xSite, const Content_Opening& xOpening, const Content_Colour& xPaint )
{
    const Content_Corners axCorners = Content_Site::GetCorners( xOpening.m_xArea, FACADE_RECESS );
    // Fillings are recognised by address, so a copy of the door's picture would be treated as a
    // window.
    if ( xOpening.m_pxFilling == &CONTENT_PICTURE_DOOR )
    {
        constexpr float BEFORE_FRAME = -0.08f;
        const auto [fLeft, fRight, fBottom, fTop] = xOpening.m_xArea;
        Content_AddNailedBoards( xSite.At( { ( fLeft + fRight ) / 2, fBottom, BEFORE_FRAME } ), fRight - fLeft );
        return xSite.AddPicture( { CONTENT_SURFACE_JOINERY, xPaint, CONTENT_SHADING_COARSE }, axCorners, CONTENT_PICTURE_DOOR );
    }

    const bool bLit = xOpening.m_pxFilling == &CONTENT_PICTURE_LIT_WINDOW;
    xSite.AddPicture( bLit ? CONTENT_LAMPLIT : CONTENT_JOINERY.Intangible(), axCorners, *xOpening.m_pxFilling );
    // Shares its corners with the picture above.
    xSite.AddSolid( CONTENT_SURFACE_GLASS, axCorners );
}
}

void Content_Facade::AddOutside( const Content_Site& xSite, const Content_Finish& xFinish, float fBottom, float fTop ) const
{
    AddPiercedWall( xSite, xFinish, { -m_fHalfWidth, m_fHalfWidth, fBottom, fTop }, m_axOpenings );
}

void Content_Facade::AddInside( const Content_Site& xSite, const Content_Finish& xFinish, float fBottom, float fTop ) const
{
    std::vector<Content_Opening> axOpen;
    for ( const auto& [xArea, pxFilling, bArched] : m_axOpenings )
    {
        // The inner wall is seen from behind, so left and right change places: a hole from 1 to 3
        // becomes one from -3 to -1. Filled openings are left out, and the wall is whole there.
        if ( !pxFilling )
            axOpen.push_back( { { -xArea.m_fRight, -xArea.m_fLeft, xArea.m_fBottom, xArea.m_fTop }, nullptr, bArched } );
    }
    // Narrower by the wall's thickness at either end.
    const float fHalfWidth = m_fHalfWidth - m_fThickness;
    AddPiercedWall( xSite.At( { 0, 0, m_fThickness }, 180 ), xFinish, { -fHalfWidth, fHalfWidth, fBottom, fTop }, axOpen );
}

void Content_Facade::AddPlinth( const Content_Site& xSite, float fHeight ) const
{
    constexpr Content_Finish STONE = CONTENT_STONE.Passable(); // or runners would catch on it
    constexpr float BELOW_GROUND = -0.1f, DOORSTEP = 0.45f;
    float fFrom = -m_fHalfWidth;
    // Builds one run from fFrom. The front has the full finish; the narrow top and ends get the
    // coarse one.
    const auto fnBuildTo = [&]( float fTo ) {
        xSite.AddBox( STONE, { fFrom, fTo, BELOW_GROUND, fHeight, -FACADE_PLINTH, 0 }, CONTENT_FRONT );
        xSite.AddBox( STONE.Coarse(), { fFrom, fTo, BELOW_GROUND, fHeight, -FACADE_PLINTH, 0 },
                      CONTENT_TOP | CONTENT_LEFT | CONTENT_RIGHT );
    };
    for ( const Content_Opening& xOpening : m_axOpenings )
    {
        // Openings that start above the plinth don't interrupt it. Those that do must come from
        // left to right, as each run starts where the last such opening ended.
        if ( const auto [fLeft, fRight, fBottom, fTop] = xOpening.m_xArea; fBottom < fHeight )
        {
            fnBuildTo( fLeft );
            fFrom = fRight;
            // The doorstep rises to half the height of the opening's bottom.
            xSite.AddBox( CONTENT_CUT_STONE.Coarse(),
                          { fLeft - 0.15f, fRight + 0.15f, BELOW_GROUND, fBottom / 2, -DOORSTEP, 0 } );
        }
    }
    fnBuildTo( m_fHalfWidth + FACADE_PLINTH ); // round the corner
}

void Content_Facade::AddOpenings( const Content_Site& xSite, const Content_Finish& xFinish ) const
{
    for ( const Content_Opening& xOpening : m_axOpenings )
    {
        const auto [fLeft, fRight, fBottom, fTop] = xOpening.m_xArea;
        const float fDepth = xOpening.m_pxFilling ? FACADE_RECESS : m_fThickness;
        // Where the straight sides end. An arch 1 wide with its top at 2.5 starts at 2.
        const float fShoulder = xOpening.m_bArched ? fTop - ( fRight - fLeft ) / 2 : fTop;
        // Goes round clockwise: down the right side, along the bottom, up the left side and over
        // the top. The order of each pair of points decides which way the face looks.
        AddReveal( xSite, xFinish, { fRight, fShoulder }, { fRight, fBottom }, fDepth );
        AddReveal( xSite, xFinish, { fRight, fBottom }, { fLeft, fBottom }, fDepth );
        AddReveal( xSite, xFinish, { fLeft, fBottom }, { fLeft, fShoulder }, fDepth );
        for ( int i = 0; xOpening.m_bArched && i < FACADE_ARCH_STONES; ++i )
            AddReveal( xSite, xFinish, GetPointOnArch( xOpening.m_xArea, i ), GetPointOnArch( xOpening.m_xArea, i + 1 ), fDepth );
        if ( !xOpening.m_bArched )
            AddReveal( xSite, xFinish, { fLeft, fTop }, { fRight, fTop }, fDepth );
        if ( xOpening.m_pxFilling )
            AddFilling( xSite, xOpening, m_xPaint );
        else if ( !xOpening.m_bArched && fTop - fBottom < FACADE_LOWEST_DOOR )
            NoteWindow( xSite, xOpening.m_xArea );
    }
}
