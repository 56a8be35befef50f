/*
 * Looks menu pictures up by the hash of their file names and draws them, either whole or as pieces
 * that join up with others. An edge is first built as a random run of pieces whose lengths add up
 * to the wanted number of units. It can then be drawn as often as needed, stretched over the given
 * place, without changing its look. Textures are looked up again at each drawing, so a tile shows
 * as soon as it is loaded.
 */
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Tiles.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Tovak_Random.h"
#include "Rendering/Mireo_TiledTextureManagement.h"

#include <algorithm>

namespace
{
// clang-format off
constexpr const char* s_aszMenuTileNames[] =
{
    "dividerh.tga", "dividerv.tga", "buttonstrip.tga", "bar.tga", "camobutton.tga", "camobuttonlong.tga",
    "toggleon.tga", "toggleoff.tga", "arrowon.tga", "arrowoff.tga",
    "Button16.tga", "Button32.tga", "Button64.tga", "Button96.tga", "Buttonend.tga",
    "Frame48.tga", "Frame96.tga", "Frame144.tga", "FrameLC.tga", "FrameRC.tga",
    "bigarrowon.tga", "bigarrowoff.tga", "textcursor.tga",
};
// clang-format on
static_assert( std::size( s_aszMenuTileNames ) == TOVAK_MENU_TILE_COUNT, "one name per tile, in enum order" );

// Compares whole values and not bits: a turn combined with a mirroring, such as 4 | 1 = 5, counts
// as no turn.
int GetQuarterTurns( Tovak_Menu_TileOrientation eOrientation )
{
    return eOrientation == TOVAK_MENU_TILE_TURNED_CLOCKWISE ? 1 : eOrientation == TOVAK_MENU_TILE_TURNED_ANTICLOCKWISE ? -1 : 0;
}
}

const Mireo_TextureTile* Tovak_Menu_Tiles::Find( Tovak_Menu_Tile eTile )
{
    return Mireo_TiledTextureManagement::FindTileData( Mireo_CalculateHashID( s_aszMenuTileNames[eTile] ) );
}

Mireo_ScreenRectangle Tovak_Menu_Tiles::GetCoordinates( const Mireo_TextureTile& xTile )
{
    return { xTile.m_fLeft, xTile.m_fTop, xTile.m_fRight, xTile.m_fBottom };
}

void Tovak_Menu_Tiles::Draw( Tovak_Menu_Tile eTile, const Mireo_ScreenRectangle& xPlace, uint32_t uColour,
                             int iQuarterTurnsClockwise )
{
    if ( const Mireo_TextureTile* pxTile = Find( eTile ) )
        Mireo_Menu_Screen::DrawRectangle( xPlace, uColour, pxTile->m_iTextureID, GetCoordinates( *pxTile ),
                                          iQuarterTurnsClockwise );
}

void Tovak_Menu_Tiles::DrawPiece( Tovak_Menu_Tile eTile, const Mireo_ScreenRectangle& xPlace,
                                  Tovak_Menu_TileOrientation eOrientation )
{
    const Mireo_TextureTile* pxTile = Find( eTile );
    if ( !MIREO_VERIFY( pxTile, "texture tile not found" ) )
        return;

    // The size of one texel in texture coordinates. In a texture 256 wide it is 1/256, so a tile
    // from 0.25 to 0.5 is sampled from 0.25390625 to 0.49609375. The lower limit of 1 keeps a
    // width of zero out of the division.
    const float fTexelU = 1.0f / static_cast<float>( std::max( pxTile->m_uTextureWidth, 1u ) );
    const float fTexelV = 1.0f / static_cast<float>( std::max( pxTile->m_uTextureHeight, 1u ) );
    Mireo_ScreenRectangle xCoordinates = { pxTile->m_fLeft + fTexelU, pxTile->m_fTop + fTexelV, pxTile->m_fRight - fTexelU,
                                           pxTile->m_fBottom - fTexelV };
    if ( eOrientation & TOVAK_MENU_TILE_MIRRORED_TOP_BOTTOM )
        std::swap( xCoordinates.m_fTop, xCoordinates.m_fBottom );
    if ( eOrientation & TOVAK_MENU_TILE_MIRRORED_LEFT_RIGHT )
        std::swap( xCoordinates.m_fLeft, xCoordinates.m_fRight );
    Mireo_Menu_Screen::DrawRectangle( xPlace, 0xFFFFFFFF, pxTile->m_iTextureID, xCoordinates, GetQuarterTurns( eOrientation ) );
}

// Draws kinds by lot and takes those that still fit. With 5 units and kinds of 1, 2 and 3, a 3
// leaves 2; another 3 is then passed over, and a 2 ends the run. Without a kind of one unit, a
// last single unit could never be filled and the loop would not end.
void Tovak_Menu_Edge::Build( int iUnits, std::span<const Piece> axKinds )
{
    // The wanted length is kept even if the pieces run out, because Draw measures against it.
    m_iUnits = iUnits;
    m_uNumberOfPieces = 0;
    while ( iUnits > 0 && MIREO_VERIFY( m_uNumberOfPieces < MAX_PIECES, "Out of space for frame edge" ) )
    {
        const Piece& xKind = axKinds[Tovak_Random::GetInt( 0, static_cast<int>( axKinds.size() ) )];
        if ( xKind.m_iUnits > iUnits )
            continue;
        m_axPieces[m_uNumberOfPieces++] = xKind;
        iUnits -= xKind.m_iUnits;
    }
}

bool Tovak_Menu_Edge::Draw( const Mireo_ScreenRectangle& xPlace, Tovak_Menu_TileOrientation eOrientation ) const
{
    // Turned pieces follow each other downwards, so the same loop moves along top and bottom
    // instead of left and right.
    const bool bUpright = GetQuarterTurns( eOrientation ) != 0;
    const auto pfStart = bUpright ? &Mireo_ScreenRectangle::m_fTop : &Mireo_ScreenRectangle::m_fLeft;
    const auto pfEnd = bUpright ? &Mireo_ScreenRectangle::m_fBottom : &Mireo_ScreenRectangle::m_fRight;

    Mireo_ScreenRectangle xPiece = xPlace;
    int iUnitsDrawn = 0;
    for ( const Piece& xKind : GetPieces() )
    {
        iUnitsDrawn += xKind.m_iUnits;
        // Each end is worked out from the whole place, so rounding errors don't add up: pieces of
        // 3 and 2 units end at 3/5 and at exactly 5/5. The next piece starts at the very same
        // value, which leaves no gap.
        xPiece.*pfEnd =
            std::lerp( xPlace.*pfStart, xPlace.*pfEnd, static_cast<float>( iUnitsDrawn ) / static_cast<float>( m_iUnits ) );
        Tovak_Menu_Tiles::DrawPiece( xKind.m_eTile, xPiece, eOrientation );
        xPiece.*pfStart = xPiece.*pfEnd;
    }
    // An edge of no units has no pieces, never gets to the division above, and counts as complete.
    return iUnitsDrawn >= m_iUnits;
}
