/*
 * Finds the part of a sheet that shows a given item, wind frame or radar icon. Weapons come from
 * tables searched by type, while wind frames and item cells are worked out from a regular grid. A
 * picked-up thing is looked for among the weapons first and falls back to the grid of items. Radar
 * icons take two steps: a type gives an icon number, and that number gives a cell. Nothing here
 * keeps state, so calls may come in any order.
 */
#include "Hud/Tovak_HUD_Sheets.h"

#include "Core/Mireo_Assert.h"
#include "Weapons/Tovak_Inventory.h"

#include <algorithm>
#include <span>

namespace
{
// The type is the search key. Types may share a region, as the scoped and plain rifles do, but a
// second row for the same type would not be reached.
struct Sheets_Row
{
    Tovak_Item_Type m_eType;
    Tovak_HUD_Picture m_xPicture;
};

// Edges rather than sizes, so an icon may span several cells: { 0, 1, 3, 2 } is three wide and one
// high.
struct Sheets_Cell
{
    float m_fLeft, m_fTop, m_fRight, m_fBottom; // in eighths of the sheet
};

// clang-format off
constexpr Sheets_Row SHEETS_WEAPONS[] =
{   //                                                     u           v           width       height        drawn width, height
    { TOVAK_ITEM_ONESHOT_LAUNCHER,  { TOVAK_SHEET_GUNS,  { 0.4296875f, 0.7070313f, 0.2851563f, 0.125f     }, 0.1425781f, 0.0833333f } },
    { TOVAK_ITEM_STICK_GRENADE,     { TOVAK_SHEET_GUNS,  { 0.4648438f, 0.5078125f, 0.171875f,  0.0507813f }, 0.0859375f, 0.0338542f } },
    { TOVAK_ITEM_SMOKE_GRENADE,     { TOVAK_SHEET_GUNS,  { 0.4648438f, 0.5078125f, 0.171875f,  0.0507813f }, 0.0859375f, 0.0338542f } },
    { TOVAK_ITEM_PINEAPPLE_GRENADE, { TOVAK_SHEET_GUNS,  { 0.6953125f, 0.4726563f, 0.0625f,    0.0976563f }, 0.03125f,   0.0651042f } },
    { TOVAK_ITEM_KNIFE,             { TOVAK_SHEET_GUNS,  { 0.484375f,  0.3984375f, 0.1757813f, 0.0664063f }, 0.0878906f, 0.0442708f } },
    { TOVAK_ITEM_TNT,               { TOVAK_SHEET_GUNS,  { 0.828125f,  0.390625f,  0.1386719f, 0.1855469f }, 0.0585938f, 0.0911458f } },
    { TOVAK_ITEM_SPRINGFIELD,       { TOVAK_SHEET_GUNS,  { 0.03125f,   0.8945313f, 0.3789063f, 0.0898438f }, 0.1894531f, 0.0598958f } },
    { TOVAK_ITEM_NAGAN_SCOPE,       { TOVAK_SHEET_GUNS,  { 0.03125f,   0.7851563f, 0.3789063f, 0.0859375f }, 0.1894531f, 0.0572917f } },
    { TOVAK_ITEM_NAGAN,             { TOVAK_SHEET_GUNS,  { 0.03125f,   0.7851563f, 0.3789063f, 0.0859375f }, 0.1894531f, 0.0572917f } },
    { TOVAK_ITEM_MAUSER_SCOPE,      { TOVAK_SHEET_GUNS,  { 0.0507813f, 0.6796875f, 0.3632813f, 0.0820313f }, 0.1816406f, 0.0546875f } },
    { TOVAK_ITEM_MAUSER,            { TOVAK_SHEET_GUNS,  { 0.0507813f, 0.6796875f, 0.3632813f, 0.0820313f }, 0.1816406f, 0.0546875f } },
    { TOVAK_ITEM_LUGER,             { TOVAK_SHEET_GUNS,  { 0.8007813f, 0.6132813f, 0.1484375f, 0.0820313f }, 0.0742188f, 0.0546875f } },
    { TOVAK_ITEM_P38,               { TOVAK_SHEET_GUNS,  { 0.7734375f, 0.7421875f, 0.1679688f, 0.078125f  }, 0.0839844f, 0.0520833f } },
    { TOVAK_ITEM_MACHGUN,           { TOVAK_SHEET_GUNS,  { 0.453125f,  0.6015625f, 0.2773438f, 0.0898438f }, 0.1386719f, 0.0598958f } },
    { TOVAK_ITEM_MP40,              { TOVAK_SHEET_GUNS,  { 0.1367188f, 0.3945313f, 0.3046875f, 0.1289063f }, 0.1523438f, 0.09375f   } },
    { TOVAK_ITEM_MG42,              { TOVAK_SHEET_GUNS,  { 0.015625f,  0.5429688f, 0.4179688f, 0.09375f   }, 0.2089844f, 0.0625f    } },
    { TOVAK_ITEM_DP28,              { TOVAK_SHEET_GUNS,  { 0.4453125f, 0.8554688f, 0.4335938f, 0.1171875f }, 0.2167969f, 0.0859375f } },
    { TOVAK_ITEM_ROCKET_LAUNCHER,   { TOVAK_SHEET_GUNS,  { 0.015625f,  0.2773438f, 0.4179688f, 0.09375f   }, 0.2089844f, 0.0625f    } },
};

// Ammunition shows a gun that uses it.
constexpr Sheets_Row SHEETS_PICKED_UP_WEAPONS[] =
{
    { TOVAK_ITEM_AMMO_PISTOL,       { TOVAK_SHEET_GUNS,  { 0.7734375f, 0.7421875f, 0.1679688f, 0.078125f  }, 0.4479167f, 0.7142857f } },
    { TOVAK_ITEM_P38,               { TOVAK_SHEET_GUNS,  { 0.7734375f, 0.7421875f, 0.1679688f, 0.078125f  }, 0.4479167f, 0.7142857f } },
    { TOVAK_ITEM_AMMO_RIFLE,        { TOVAK_SHEET_GUNS,  { 0.03125f,   0.8945313f, 0.3789063f, 0.0898438f }, 1.0104166f, 0.8214286f } },
    { TOVAK_ITEM_SPRINGFIELD,       { TOVAK_SHEET_GUNS,  { 0.03125f,   0.8945313f, 0.3789063f, 0.0898438f }, 1.0104166f, 0.8214286f } },
    { TOVAK_ITEM_AMMO_DRUM,         { TOVAK_SHEET_GUNS,  { 0.453125f,  0.6015625f, 0.2773438f, 0.0898438f }, 0.7395833f, 0.8214286f } },
    { TOVAK_ITEM_MACHGUN,           { TOVAK_SHEET_GUNS,  { 0.453125f,  0.6015625f, 0.2773438f, 0.0898438f }, 0.7395833f, 0.8214286f } },
    { TOVAK_ITEM_AMMO_MP40,         { TOVAK_SHEET_GUNS,  { 0.1367188f, 0.3828125f, 0.3046875f, 0.140625f  }, 0.8125f,    1.2857143f } },
    { TOVAK_ITEM_MP40,              { TOVAK_SHEET_GUNS,  { 0.1367188f, 0.3828125f, 0.3046875f, 0.140625f  }, 0.8125f,    1.2857143f } },
    { TOVAK_ITEM_AMMO_BELT,         { TOVAK_SHEET_GUNS,  { 0.015625f,  0.5429688f, 0.4179688f, 0.09375f   }, 1.1145834f, 0.8571429f } },
    { TOVAK_ITEM_MG42,              { TOVAK_SHEET_GUNS,  { 0.015625f,  0.5429688f, 0.4179688f, 0.09375f   }, 1.1145834f, 0.8571429f } },
    { TOVAK_ITEM_AMMO_DP28,         { TOVAK_SHEET_GUNS,  { 0.4453125f, 0.8554688f, 0.4335938f, 0.1289063f }, 1.15625f,   1.1785715f } },
    { TOVAK_ITEM_DP28,              { TOVAK_SHEET_GUNS,  { 0.4453125f, 0.8554688f, 0.4335938f, 0.1289063f }, 1.15625f,   1.1785715f } },
    { TOVAK_ITEM_ONESHOT_LAUNCHER,  { TOVAK_SHEET_GUNS,  { 0.4296875f, 0.7070313f, 0.2851563f, 0.125f     }, 0.7604167f, 1.1428572f } },
    { TOVAK_ITEM_STICK_GRENADE,     { TOVAK_SHEET_GUNS,  { 0.4648438f, 0.5078125f, 0.171875f,  0.0507813f }, 0.4583333f, 0.4642857f } },
    { TOVAK_ITEM_SMOKE_GRENADE,     { TOVAK_SHEET_GUNS,  { 0.4648438f, 0.5078125f, 0.171875f,  0.0507813f }, 0.4583333f, 0.4642857f } },
    { TOVAK_ITEM_PINEAPPLE_GRENADE, { TOVAK_SHEET_GUNS,  { 0.6953125f, 0.4726563f, 0.0625f,    0.0976563f }, 0.1666667f, 0.8928571f } },
    { TOVAK_ITEM_KNIFE,             { TOVAK_SHEET_GUNS,  { 0.484375f,  0.3984375f, 0.1757813f, 0.0664063f }, 0.46875f,   0.6071429f } },
    { TOVAK_ITEM_NAGAN_SCOPE,       { TOVAK_SHEET_GUNS,  { 0.03125f,   0.7851563f, 0.3789063f, 0.0859375f }, 1.0104166f, 0.7857143f } },
    { TOVAK_ITEM_NAGAN,             { TOVAK_SHEET_GUNS,  { 0.03125f,   0.7851563f, 0.3789063f, 0.0859375f }, 1.0104166f, 0.7857143f } },
    { TOVAK_ITEM_MAUSER_SCOPE,      { TOVAK_SHEET_GUNS,  { 0.0507813f, 0.6796875f, 0.3632813f, 0.0820313f }, 0.96875f,   0.75f      } },
    { TOVAK_ITEM_MAUSER,            { TOVAK_SHEET_GUNS,  { 0.0507813f, 0.6796875f, 0.3632813f, 0.0820313f }, 0.96875f,   0.75f      } },
    { TOVAK_ITEM_LUGER,             { TOVAK_SHEET_GUNS,  { 0.8007813f, 0.6132813f, 0.1484375f, 0.0820313f }, 0.3958333f, 0.75f      } },
    { TOVAK_ITEM_ROCKET_LAUNCHER,   { TOVAK_SHEET_GUNS,  { 0.015625f,  0.2773438f, 0.4179688f, 0.09375f   }, 1.1145834f, 0.8571429f } },
    { TOVAK_ITEM_ROCKET,            { TOVAK_SHEET_GUNS,  { 0.015625f,  0.2773438f, 0.4179688f, 0.09375f   }, 1.1145834f, 0.8571429f } },
};

// The position in this table is the icon's number, used by GetPickupRadarIcon and the RADAR_
// constants. Inserting or moving a row changes the meaning of those numbers, and the assertion
// below checks the count but not the order.
constexpr Sheets_Cell SHEETS_RADAR_CELLS[] =
{
    { 0, 0, 1, 1 }, { 1, 0, 2, 1 }, { 2, 0, 3, 1 }, { 3, 0, 4, 1 }, { 4, 0.0078f, 5, 1 },
    { 5, 0.0078f, 6, 1 }, { 6, 0, 7, 1 }, { 7, 0, 8, 1 }, { 0, 1, 3, 2 }, { 3, 1, 5, 2 },
    { 5, 1, 7, 2 }, { 7, 1, 8, 2 }, { 0, 2, 4, 3 }, { 4, 2, 8, 3 }, { 0, 3, 4, 4 },
    { 4, 3, 7, 4 }, { 7, 3, 8, 4 }, { 0, 4, 3, 5 }, { 3, 4, 4, 5 }, { 5, 4, 6, 5 },
    { 6, 4, 7, 5 }, { 7, 4, 8, 5 }, { 0, 5, 1, 6 }, { 1, 5, 2, 6 }, { 2, 5, 3, 6 },
    { 6, 7, 7, 8 }, { 4, 6, 6, 8 }, { 0, 0, 8, 8 }, { 7, 7, 8, 8 },
};
// clang-format on
static_assert( std::size( SHEETS_RADAR_CELLS ) == Tovak_HUD_Sheets::RADAR_ICONS );

// The unit in which the wind frames are measured, and the inset of the radar icons.
constexpr float SHEETS_TEXEL = 1.0f / 1024;
constexpr float SHEETS_PICKED_UP_ITEM_WIDTH = 0.38f;

// A type without a row gives a default picture, whose sheet is TOVAK_SHEET_NONE. Callers tell a
// miss by that sheet, so a row must not use it itself.
Tovak_HUD_Picture Sheets_Find( std::span<const Sheets_Row> axRows, Tovak_Item_Type eType )
{
    const auto xRow = std::ranges::find( axRows, eType, &Sheets_Row::m_eType );
    return xRow != axRows.end() ? xRow->m_xPicture : Tovak_HUD_Picture{};
}

// The sheet of items is four cells by four: column 2, row 1 starts at 0.5, 0.25.
constexpr Tovak_HUD_Rect Sheets_ItemCell( float fColumn, float fRow )
{
    return { fColumn / 4, fRow / 4, 0.25f, 0.25f };
}
}

Tovak_HUD_Rect Tovak_HUD_Sheets::GetWindDirection( int iFrame, bool bSplitScreen )
{
    // The split-screen picture is half as high, so the same rows are twice the fraction of it.
    const float fHeight = 18 * SHEETS_TEXEL * ( bSplitScreen ? 2.0f : 1.0f );
    // Three frames to a row, 130 units apart and 128 wide, which leaves a gap of 2. Frame 5 is in
    // column 2 of row 1: it starts at 260/1024 across and 18/1024 down, or 36/1024 down for a
    // split screen.
    return { static_cast<float>( iFrame % 3 ) * 130 * SHEETS_TEXEL, static_cast<float>( iFrame / 3 ) * fHeight, 0.125f, fHeight };
}

Tovak_HUD_Rect Tovak_HUD_Sheets::GetWindStrength( int iFrame, bool bSplitScreen )
{
    const float fRow = SHEETS_TEXEL * ( bSplitScreen ? 2.0f : 1.0f );
    // Frame 0 lies apart from the others, at 851. The rest stand side by side from 392, each 27
    // wide: frame 1 starts at 392 and frame 16 at 797.
    const float fLeft = iFrame == 0 ? 851.0f : static_cast<float>( ( iFrame - 1 ) * 27 + 392 );
    // Only the vertical values use fRow, as the two kinds of picture differ in height alone. Frame
    // 1 starts 32/1024 down, or 64/1024 for a split screen.
    return { fLeft * SHEETS_TEXEL, ( iFrame == 0 ? 2.0f : 32.0f ) * fRow, 27 * SHEETS_TEXEL, 30 * fRow };
}

int Tovak_HUD_Sheets::GetRifleIndex( Tovak_Item_Type eType )
{
    // The index is the distance from the first scoped rifle in the enumeration. The types from
    // TOVAK_ITEM_SPRINGFIELD to TOVAK_ITEM_MAUSER_SCOPE must therefore be three in a row, in the
    // order of RIFLES and LENSES. Other types give -1, which must not be used as an index.
    return eType >= TOVAK_ITEM_SPRINGFIELD && eType <= TOVAK_ITEM_MAUSER_SCOPE ? eType - TOVAK_ITEM_SPRINGFIELD : NO_RIFLE;
}

Tovak_HUD_Picture Tovak_HUD_Sheets::GetWeapon( Tovak_Item_Type eType )
{
    return Sheets_Find( SHEETS_WEAPONS, eType );
}

Tovak_HUD_Picture Tovak_HUD_Sheets::GetPickup( Tovak_Item_Type eType )
{
    // This table goes first because its sizes suit a picked-up thing: a P38 is 0.4479167 wide here
    // but 0.0839844 in GetWeapon. TNT has no row here, so it goes on to its cell among the items.
    if ( const Tovak_HUD_Picture xWeapon = Sheets_Find( SHEETS_PICKED_UP_WEAPONS, eType ); xWeapon.m_eSheet != TOVAK_SHEET_NONE )
        return xWeapon;

    // GetItem has cells for these two, so their type is replaced by TOVAK_ITEM_NULL to get the
    // default cell instead.
    const bool bNeverListed = eType == TOVAK_ITEM_BINOCULARS || eType == TOVAK_ITEM_ROCK;
    // The dog tag is handled here because GetItem has no case for it and would give the default
    // cell.
    const Rect xCell = eType == TOVAK_ITEM_DOGTAG ? Sheets_ItemCell( 2, 2 ) : GetItem( bNeverListed ? TOVAK_ITEM_NULL : eType );
    return { TOVAK_SHEET_ITEMS, xCell, SHEETS_PICKED_UP_ITEM_WIDTH, 1.0f };
}

// Gives a region of TOVAK_SHEET_ITEMS only, so a caller must name the sheet itself. A type without
// a case gets the last cell, which starts at 0.75, 0.75.
Tovak_HUD_Rect Tovak_HUD_Sheets::GetItem( Tovak_Item_Type eType )
{
    switch ( eType )
    {
    case TOVAK_ITEM_BOMB: return Sheets_ItemCell( 0, 0 );
    case TOVAK_ITEM_MEDKIT: return Sheets_ItemCell( 1, 0 );
    case TOVAK_ITEM_ROCK: return Sheets_ItemCell( 2, 0 );
    case TOVAK_ITEM_BINOCULARS: return Sheets_ItemCell( 0, 1 );
    case TOVAK_ITEM_TNT: return Sheets_ItemCell( 1, 1 );
    case TOVAK_ITEM_TRIPWIRE_GRENADE: return Sheets_ItemCell( 2, 1 );
    case TOVAK_ITEM_BANDAGE: return Sheets_ItemCell( 0, 2 );
    default: return Sheets_ItemCell( 3, 3 );
    }
}

Tovak_HUD_Rect Tovak_HUD_Sheets::GetRadarIcon( int iIcon )
{
    // A bad number is replaced before the table is read, so it shows the icon for other things
    // rather than reading past the end.
    if ( !MIREO_VERIFY( iIcon >= 0 && iIcon < RADAR_ICONS, "Bad radar icon type" ) )
        iIcon = RADAR_OTHER;
    const Sheets_Cell& xCell = SHEETS_RADAR_CELLS[iIcon];
    // Start and size change by the same amount, so the left and top edges move in by 1/1024 while
    // the right and bottom ones stay. Icon 8 runs from 1/1024 to 0.375 across, which leaves out
    // the edge next to its neighbours.
    return { xCell.m_fLeft / 8 + SHEETS_TEXEL, xCell.m_fTop / 8 + SHEETS_TEXEL,
             ( xCell.m_fRight - xCell.m_fLeft ) / 8 - SHEETS_TEXEL, ( xCell.m_fBottom - xCell.m_fTop ) / 8 - SHEETS_TEXEL };
}

// The plain numbers are positions in SHEETS_RADAR_CELLS. Types that share an icon share a return,
// as the medkit and the bandage do.
int Tovak_HUD_Sheets::GetPickupRadarIcon( Tovak_Item_Type eType )
{
    switch ( eType )
    {
    case TOVAK_ITEM_NULL: return RADAR_CHARGE;
    case TOVAK_ITEM_AMMO_RIFLE: return 0;
    case TOVAK_ITEM_ROCKET: return 1;
    case TOVAK_ITEM_STICK_GRENADE: return 2;
    case TOVAK_ITEM_MEDKIT:
    case TOVAK_ITEM_BANDAGE: return 3;
    case TOVAK_ITEM_PINEAPPLE_GRENADE: return 6;
    case TOVAK_ITEM_TNT: return 7;
    case TOVAK_ITEM_MP40: return 8;
    case TOVAK_ITEM_MACHGUN: return 9;
    case TOVAK_ITEM_P38: return 10;
    case TOVAK_ITEM_DP28: return 12;
    case TOVAK_ITEM_MG42: return 13;
    case TOVAK_ITEM_ROCKET_LAUNCHER: return 14;
    case TOVAK_ITEM_ONESHOT_LAUNCHER: return 15;
    case TOVAK_ITEM_DOGTAG: return 21;
    default:
        // The check covers just the types without a case of their own. A rifle gets the general
        // icon 17, three cells wide, and the rest get RADAR_OTHER.
        MIREO_ASSERT( Tovak_Inventory::IsValidType( eType ), "Invalid pickup type." );
        return Tovak_Inventory::IsRifle( eType ) ? 17 : RADAR_OTHER;
    }
}
