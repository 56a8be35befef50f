#pragma once

// The small pictures that frames, bars, arrows, dividers and the caret are made of.

#include "Menus/Mireo_Menu_Screen.h"

#include <array>
#include <span>

struct Mireo_TextureTile;

enum Tovak_Menu_Tile : int
{
    TOVAK_MENU_TILE_DIVIDER_HORIZONTAL,
    TOVAK_MENU_TILE_DIVIDER_VERTICAL,
    TOVAK_MENU_TILE_BUTTON_STRIP,
    TOVAK_MENU_TILE_BAR,
    TOVAK_MENU_TILE_BUTTON,
    TOVAK_MENU_TILE_BUTTON_LONG,
    TOVAK_MENU_TILE_TOGGLE_ON,
    TOVAK_MENU_TILE_TOGGLE_OFF,
    TOVAK_MENU_TILE_SMALL_ARROW_ON,
    TOVAK_MENU_TILE_SMALL_ARROW_OFF,
    TOVAK_MENU_TILE_STRIP_1, // of a button bar, by their length in units
    TOVAK_MENU_TILE_STRIP_2,
    TOVAK_MENU_TILE_STRIP_4,
    TOVAK_MENU_TILE_STRIP_6,
    TOVAK_MENU_TILE_BAR_END, // the left one
    TOVAK_MENU_TILE_EDGE_1,  // of a frame's top, likewise
    TOVAK_MENU_TILE_EDGE_2,
    TOVAK_MENU_TILE_EDGE_3,
    TOVAK_MENU_TILE_CORNER_LEFT,
    TOVAK_MENU_TILE_CORNER_RIGHT,
    TOVAK_MENU_TILE_ARROW_ON, // they point left
    TOVAK_MENU_TILE_ARROW_OFF,
    TOVAK_MENU_TILE_TEXT_CURSOR,
    TOVAK_MENU_TILE_COUNT
};

// The mirrorings are bits.
enum Tovak_Menu_TileOrientation : int
{
    TOVAK_MENU_TILE_AS_STORED = 0,
    TOVAK_MENU_TILE_MIRRORED_TOP_BOTTOM = 1,
    TOVAK_MENU_TILE_MIRRORED_LEFT_RIGHT = 2,
    TOVAK_MENU_TILE_MIRRORED_BOTH = 3,
    TOVAK_MENU_TILE_TURNED_CLOCKWISE = 4,
    TOVAK_MENU_TILE_TURNED_ANTICLOCKWISE = 8
};

class Tovak_Menu_Tiles
{
public:
    static const Mireo_TextureTile* Find( Tovak_Menu_Tile eTile ); // null while it isn't loaded
    static Mireo_ScreenRectangle GetCoordinates( const Mireo_TextureTile& xTile );

    // Draws nothing while the tile isn't loaded.
    static void Draw( Tovak_Menu_Tile eTile, const Mireo_ScreenRectangle& xPlace, uint32_t uColour = 0xFFFFFFFF,
                      int iQuarterTurnsClockwise = 0 );

    // For tiles that meet others: without their outermost texels. A missing one is reported.
    static void DrawPiece( Tovak_Menu_Tile eTile, const Mireo_ScreenRectangle& xPlace, Tovak_Menu_TileOrientation eOrientation );
};

// A run of tiles of differing lengths in a random order, so that no two look alike. It stays as it is until it is built again.
class Tovak_Menu_Edge
{
public:
    static constexpr int MAX_PIECES = 20; // what needs more is reported and cut short

    struct Piece
    {
        Tovak_Menu_Tile m_eTile;
        int m_iUnits;
    };

    void Build( int iUnits, std::span<const Piece> axKinds ); // one kind must be a single unit long

    // From left to right; turned pieces from top to bottom. False when they don't reach the end.
    bool Draw( const Mireo_ScreenRectangle& xPlace, Tovak_Menu_TileOrientation eOrientation ) const;

    std::span<const Piece> GetPieces() const { return std::span( m_axPieces ).first( m_uNumberOfPieces ); }

private:
    std::array<Piece, MAX_PIECES> m_axPieces{};
    size_t m_uNumberOfPieces = 0;
    int m_iUnits = 0;
};
