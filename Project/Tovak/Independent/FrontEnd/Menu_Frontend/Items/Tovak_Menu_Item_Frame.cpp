/*
 * Fits a border of tiles round a panel of two colours. Setting the size rounds it to whole units
 * and builds the pattern of the four edges; drawing only places the pieces, so the pattern stays
 * the same from frame to frame. The corners take two units at each end of a side, and the edges
 * fill what is left between them. The panel is drawn first and the tiles over it.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"

#include "Core/Mireo_Assert.h"

#include <algorithm>

namespace
{
constexpr float FRAME_CORNER = 2 * Tovak_Menu_Item_Frame::UNIT;
constexpr float FRAME_BACKGROUND_INSET = 0.045f; // the tiles are clear from there on

constexpr Tovak_Menu_Edge::Piece s_axFramePieces[] = {
    { TOVAK_MENU_TILE_EDGE_1, 1 },
    { TOVAK_MENU_TILE_EDGE_2, 2 },
    { TOVAK_MENU_TILE_EDGE_3, 3 },
};

float ToFrameUnits( float fLength )
{
    return std::rint( fLength / Tovak_Menu_Item_Frame::UNIT );
}

// The tolerance is a part of a unit, needed because 0.05 has no exact float. A length of 0.52 is
// 10.4 units, 0.4 from the nearest whole, so it is reported and becomes 0.5.
bool IsWholeFrameUnits( float fLength )
{
    return std::abs( fLength / Tovak_Menu_Item_Frame::UNIT - ToFrameUnits( fLength ) ) <= 1e-4f;
}

bool AreFrameTilesLoaded()
{
    return Tovak_Menu_Tiles::Find( TOVAK_MENU_TILE_CORNER_RIGHT ) &&
           std::ranges::all_of( s_axFramePieces, &Tovak_Menu_Tiles::Find, &Tovak_Menu_Edge::Piece::m_eTile );
}
}

Tovak_Menu_Item_Frame::Tovak_Menu_Item_Frame( const Mireo_Vector_2& xPosition, const Mireo_Vector_2& xSize )
    : Tovak_Menu_Item_Frame()
{
    m_xPosition = xPosition;
    SetSize( xSize.x, xSize.y );
}

void Tovak_Menu_Item_Frame::SetSize( float fWidth, float fHeight )
{
    MIREO_ASSERT( fWidth >= 0.0f && fHeight >= 0.0f, "Height or width invalid" );
    if ( fWidth <= 0.0f || fHeight <= 0.0f )
        return;

    MIREO_ASSERT( IsWholeFrameUnits( fWidth ), "Frame width not a multiple of 0.05" );
    MIREO_ASSERT( IsWholeFrameUnits( fHeight ), "Frame Height not a multiple of 0.05" );
    m_fWidth = ToFrameUnits( fWidth ) * UNIT;
    m_fHeight = ToFrameUnits( fHeight ) * UNIT;
    BuildEdges();
}

void Tovak_Menu_Item_Frame::BuildEdges()
{
    // A frame of 0.5 by 0.3 has 6 units across and 2 down between its corners. Rounding comes
    // before the cast, which alone could cut 5.9999 to 5.
    const int iUnitsAcross = static_cast<int>( ToFrameUnits( m_fWidth - 2 * FRAME_CORNER ) );
    const int iUnitsDown = static_cast<int>( ToFrameUnits( m_fHeight - 2 * FRAME_CORNER ) );
    m_xTop.Build( iUnitsAcross, s_axFramePieces );
    m_xBottom.Build( iUnitsAcross, s_axFramePieces );
    m_xRight.Build( iUnitsDown, s_axFramePieces );
    m_xLeft.Build( iUnitsDown, s_axFramePieces );
}

void Tovak_Menu_Item_Frame::SetBackground( uint32_t uLeftColour, uint32_t uRightColour )
{
    m_uLeftColour = uLeftColour;
    m_uRightColour = uRightColour;
}

void Tovak_Menu_Item_Frame::Render()
{
    // One missing tile leaves out the whole frame, panel included, rather than a part of it.
    if ( m_fWidth <= 0.0f || !MIREO_VERIFY( AreFrameTilesLoaded(), "Tiled Texture info not found" ) )
        return;
    DrawBackground();
    DrawCorners();
    DrawEdges();
}

void Tovak_Menu_Item_Frame::DrawBackground() const
{
    const auto [fLeft, fTop, fRight, fBottom] = GetExtents();
    const float fMiddle = ( fLeft + fRight ) / 2;
    constexpr float INSET = FRAME_BACKGROUND_INSET;
    // The inset is a little less than a unit, so the panel reaches 0.005 under the edge tiles.
    Mireo_Menu_Screen::DrawRectangle( { fLeft + INSET, fTop + INSET, fMiddle, fBottom - INSET }, m_uLeftColour );
    Mireo_Menu_Screen::DrawRectangle( { fMiddle, fTop + INSET, fRight - INSET, fBottom - INSET }, m_uRightColour );
}

void Tovak_Menu_Item_Frame::DrawCorners() const
{
    const auto [fLeft, fTop, fRight, fBottom] = GetExtents();
    const auto fnDraw = []( const Mireo_ScreenRectangle& xPlace, Tovak_Menu_TileOrientation eOrientation ) {
        Tovak_Menu_Tiles::DrawPiece( TOVAK_MENU_TILE_CORNER_RIGHT, xPlace, eOrientation );
    };
    // The stored tile is the top right corner; mirroring gives the other three.
    fnDraw( { fLeft, fTop, fLeft + FRAME_CORNER, fTop + FRAME_CORNER }, TOVAK_MENU_TILE_MIRRORED_LEFT_RIGHT );
    fnDraw( { fRight - FRAME_CORNER, fTop, fRight, fTop + FRAME_CORNER }, TOVAK_MENU_TILE_AS_STORED );
    fnDraw( { fLeft, fBottom - FRAME_CORNER, fLeft + FRAME_CORNER, fBottom }, TOVAK_MENU_TILE_MIRRORED_BOTH );
    fnDraw( { fRight - FRAME_CORNER, fBottom - FRAME_CORNER, fRight, fBottom }, TOVAK_MENU_TILE_MIRRORED_TOP_BOTTOM );
}

void Tovak_Menu_Item_Frame::DrawEdges() const
{
    const auto [fLeft, fTop, fRight, fBottom] = GetExtents();
    const float fFromX = fLeft + FRAME_CORNER, fToX = fRight - FRAME_CORNER;
    const float fFromY = fTop + FRAME_CORNER, fToY = fBottom - FRAME_CORNER;

    // The results are kept first, as && on the calls themselves would skip the second edge when
    // the first one failed.
    const bool bTop = m_xTop.Draw( { fFromX, fTop, fToX, fTop + UNIT }, TOVAK_MENU_TILE_AS_STORED );
    const bool bBottom = m_xBottom.Draw( { fFromX, fBottom - UNIT, fToX, fBottom }, TOVAK_MENU_TILE_MIRRORED_TOP_BOTTOM );
    MIREO_ASSERT( bTop && bBottom, "Frame width not filled" );

    // The stored piece is a top edge: a clockwise turn brings its outer side to the right, an
    // anticlockwise one to the left.
    const bool bRight = m_xRight.Draw( { fRight - UNIT, fFromY, fRight, fToY }, TOVAK_MENU_TILE_TURNED_CLOCKWISE );
    const bool bLeft = m_xLeft.Draw( { fLeft, fFromY, fLeft + UNIT, fToY }, TOVAK_MENU_TILE_TURNED_ANTICLOCKWISE );
    MIREO_ASSERT( bRight && bLeft, "Frame height not filled" );
}
