#include "Menus/Content_Tiles.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Content_Output.h"
#include "Menus/Content_Icons.h"
#include "Menus/Content_Palette.h"

namespace
{
constexpr const char* TILES_TEXTURE = "\\frontend\\menugfx.dds";
constexpr int TILES_TEXTURE_SIZE = 512;
constexpr int TILES_BLEED = 4; // texels by which each tile's border is carried on, so that filtering finds no neighbour

constexpr Content_Colour TILES_LINE = CONTENT_BRASS.WithAlpha( 0.85f );
constexpr Content_Colour TILES_FAINT_LINE = CONTENT_BRASS.WithAlpha( 0.28f );

// A frame's unit is 0.05 of the screen. From the outside inwards: nothing, the dark band with its two lines, and from 0.9 of
// the unit on the program's own fill.
constexpr int FRAME_UNIT = 40;
constexpr float FRAME_BAND = 16, FRAME_LINE = 20, FRAME_INNER_LINE = 25, FRAME_FILL = 36, FRAME_CHAMFER = 9;

// A bar's strips and caps, at twice their size on a screen of 1024 by 768. The program's fill reaches 3 texels into a strip and
// 4 into a cap.
constexpr int BAR_UNIT = 32, BAR_STRIP_HEIGHT = 19, BAR_CAP_WIDTH = 24, BAR_CAP_HEIGHT = 102;
constexpr float BAR_LINE = 13, BAR_FILL = 16, BAR_CAP_FILL = 20;

struct Content_Tile
{
    const char* m_szName;
    int m_iWidth, m_iHeight;
    int m_iTrimmed; // texels that the program leaves out on every side when it draws this tile
    void ( *m_pfnPaint )( Content_Image& xTile );
};

class Content_Tiles_Sheet
{
public:
    void Add( const char* szName, const Content_Image& xTile, int iTrimmed )
    {
        const int iWidth = xTile.GetWidth() + 2 * TILES_BLEED, iHeight = xTile.GetHeight() + 2 * TILES_BLEED;
        if ( m_iX + iWidth > TILES_TEXTURE_SIZE )
        {
            m_iX = 0;
            m_iY = m_iBottom;
        }
        Content_Image xPadded( iWidth, iHeight );
        xPadded.Change(
            [&]( float fX, float fY, Content_Colour ) { return xTile.Sample( fX - TILES_BLEED, fY - TILES_BLEED ); } );
        m_xImage.Paste( xPadded, m_iX, m_iY );

        const int iUnused = TILES_BLEED - iTrimmed;
        m_axPlaces.push_back( { szName, { m_iX + iUnused, m_iY + iUnused, m_iX + iWidth - iUnused, m_iY + iHeight - iUnused } } );
        m_iX += iWidth;
        m_iBottom = std::max( m_iBottom, m_iY + iHeight );
    }

    void Write( Content_Output& xOutput ) const
    {
        if ( m_iBottom > TILES_TEXTURE_SIZE )
        {
            xOutput.Fail( "the tiles don't fit their texture" );
        }
        Mireo_ChunkWriter xFile;
        xFile.Begin( "TEXT", 3, 0, { 1 } ).String( TILES_TEXTURE ).End();
        xFile.Begin( "TTXT", 1, 0, { m_axPlaces.size() } ).String( TILES_TEXTURE );
        for ( const Place& xPlace : m_axPlaces )
        {
            for ( const int iSide : xPlace.m_aiSides )
            {
                xFile.Float( float( iSide ) / TILES_TEXTURE_SIZE );
            }
            xFile.U32( TILES_TEXTURE_SIZE ).U32( TILES_TEXTURE_SIZE ).String( xPlace.m_szName );
        }
        xOutput.Write( "graphics/frontend/menugfx.mro", xFile.End().Finish() );
        xOutput.WriteTexture( TILES_TEXTURE, m_xImage, CONTENT_TEXTURE_ARGB );
    }

private:
    struct Place
    {
        const char* m_szName;
        std::array<int, 4> m_aiSides; // left, top, right, bottom
    };

    Content_Image m_xImage{ TILES_TEXTURE_SIZE, TILES_TEXTURE_SIZE };
    std::vector<Place> m_axPlaces;
    int m_iX = 0, m_iY = 0, m_iBottom = 0;
};
}

static Content_Shape Content_Tiles_Band( const Content_Image& xTile, float fTop, float fBottom )
{
    return Content_Shape().Rectangle( 0, fTop, float( xTile.GetWidth() ), fBottom );
}

static void Content_Tiles_PaintFrameEdge( Content_Image& xTile )
{
    xTile.Fill( Content_Tiles_Band( xTile, FRAME_BAND, FRAME_FILL ), CONTENT_PANEL );
    xTile.Fill( Content_Tiles_Band( xTile, FRAME_LINE, FRAME_LINE + 1.5f ), TILES_LINE );
    xTile.Fill( Content_Tiles_Band( xTile, FRAME_INNER_LINE, FRAME_INNER_LINE + 1 ), TILES_FAINT_LINE );
}

// What lies between two depths of the top left corner, which is cut off at a slant.
static Content_Shape Content_Tiles_Corner( float fOuter, float fInner )
{
    const auto fnWithin = []( float fDepth ) {
        const float fSlant = fDepth < FRAME_FILL ? FRAME_CHAMFER - ( fDepth - FRAME_LINE ) * 0.59f : 0, fEnd = 2 * FRAME_UNIT;
        return Content_Shape().Polygon(
            { { fDepth + fSlant, fDepth }, { fEnd, fDepth }, { fEnd, fEnd }, { fDepth, fEnd }, { fDepth, fDepth + fSlant } } );
    };
    return fnWithin( fOuter ).Cut( fnWithin( fInner ) );
}

template <bool bRight> static void Content_Tiles_PaintFrameCorner( Content_Image& xTile )
{
    const auto fnFill = [&]( Content_Shape xShape, const Content_Colour& xColour ) {
        xTile.Fill( bRight ? xShape.Scale( -1, 1 ).Move( { 2 * FRAME_UNIT, 0 } ) : xShape, xColour );
    };
    fnFill( Content_Tiles_Corner( FRAME_BAND, FRAME_FILL ), CONTENT_PANEL );
    fnFill( Content_Tiles_Corner( FRAME_LINE, FRAME_LINE + 1.5f ), TILES_LINE );
    fnFill( Content_Tiles_Corner( FRAME_INNER_LINE, FRAME_INNER_LINE + 1 ), TILES_FAINT_LINE );
}

static void Content_Tiles_PaintBarStrip( Content_Image& xTile )
{
    xTile.Fill( Content_Tiles_Band( xTile, BAR_LINE, BAR_FILL ), TILES_LINE );
}

static void Content_Tiles_PaintBarCap( Content_Image& xTile )
{
    constexpr float MIDDLE = BAR_CAP_HEIGHT / 2.0f;
    const auto fnPoint = []( float fTip, float fTop, float fRight ) {
        const float fBottom = BAR_CAP_HEIGHT - fTop, fShoulder = fTip + 16;
        return Content_Shape().Polygon(
            { { fTip, MIDDLE }, { fShoulder, fTop }, { fRight, fTop }, { fRight, fBottom }, { fShoulder, fBottom } } );
    };
    xTile.Fill( fnPoint( 3.5f, BAR_FILL, BAR_CAP_FILL ), CONTENT_PANEL );
    xTile.Fill( fnPoint( 1, BAR_LINE, BAR_CAP_WIDTH ).Cut( fnPoint( 4, BAR_FILL, BAR_CAP_WIDTH ) ), TILES_LINE );
}

// Points to the left. White, for the program colours it.
template <bool bPressed> static void Content_Tiles_PaintArrow( Content_Image& xTile )
{
    Content_Shape xArrow;
    if ( bPressed )
    {
        xArrow.Polygon( { { 0.08f, 0.5f }, { 0.92f, 0.1f }, { 0.92f, 0.9f } } );
    }
    else
    {
        xArrow.Polygon( { { 0.08f, 0.5f }, { 0.92f, 0.1f }, { 0.92f, 0.3f }, { 0.5f, 0.5f }, { 0.92f, 0.7f }, { 0.92f, 0.9f } } );
    }
    xTile.Change( []( float, float, Content_Colour ) { return Content_Grey( 1, 0 ); } );
    xTile.Fill( xArrow.Scale( float( xTile.GetWidth() ), float( xTile.GetHeight() ) ), Content_Grey( 1 ) );
}

static void Content_Tiles_PaintPlate( Content_Image& xTile )
{
    const auto fnWithin = [&]( float fDepth ) {
        return Content_Shape().Rectangle( fDepth, fDepth, float( xTile.GetWidth() ) - fDepth,
                                          float( xTile.GetHeight() ) - fDepth );
    };
    xTile.Fill( fnWithin( 1 ), CONTENT_PANEL );
    xTile.Fill( fnWithin( 1 ).Cut( fnWithin( 2.5f ) ), TILES_LINE );
}

static void Content_Tiles_PaintToggleOn( Content_Image& xTile )
{
    Content_Tiles_PaintPlate( xTile );
    xTile.Fill( Content_Shape().Stroke( { { 9, 17 }, { 14, 22 }, { 23, 10 } }, 4 ), CONTENT_LAMPLIGHT );
}

static void Content_Tiles_PaintDivider( Content_Image& xTile )
{
    xTile.Fill( []( float, float ) { return TILES_FAINT_LINE; } );
}

// The program draws dividers and the caret up to eight pixels wide: only their middle is painted.
static void Content_Tiles_PaintUpright( Content_Image& xTile, float fShare, const Content_Colour& xColour )
{
    const float fWidth = float( xTile.GetWidth() );
    xTile.Change( [&]( float, float, Content_Colour ) { return xColour.WithAlpha( 0 ); } );
    xTile.Fill(
        Content_Shape().Rectangle( fWidth * ( 1 - fShare ) / 2, 0, fWidth * ( 1 + fShare ) / 2, float( xTile.GetHeight() ) ),
        xColour );
}

static void Content_Tiles_PaintUprightDivider( Content_Image& xTile )
{
    Content_Tiles_PaintUpright( xTile, 0.35f, CONTENT_BRASS.WithAlpha( 0.55f ) );
}

static void Content_Tiles_PaintCaret( Content_Image& xTile )
{
    Content_Tiles_PaintUpright( xTile, 0.6f, Content_Grey( 1 ) );
}

static void Content_Tiles_PaintWhite( Content_Image& xTile )
{
    xTile.Fill( []( float, float ) { return Content_Grey( 1 ); } );
}

// clang-format off
static constexpr Content_Tile s_axTiles[] =
{   //                       width           height            trimmed
    { "Buttonend.tga",       BAR_CAP_WIDTH,  BAR_CAP_HEIGHT,   1, Content_Tiles_PaintBarCap },
    { "bigarrowon.tga",      48,             96,               0, Content_Tiles_PaintArrow<true> },
    { "bigarrowoff.tga",     48,             96,               0, Content_Tiles_PaintArrow<false> },
    { "FrameLC.tga",         2 * FRAME_UNIT, 2 * FRAME_UNIT,   1, Content_Tiles_PaintFrameCorner<false> },
    { "FrameRC.tga",         2 * FRAME_UNIT, 2 * FRAME_UNIT,   1, Content_Tiles_PaintFrameCorner<true> },
    { "dividerv.tga",        4,              64,               0, Content_Tiles_PaintUprightDivider },
    { "Frame48.tga",         FRAME_UNIT,     FRAME_UNIT,       1, Content_Tiles_PaintFrameEdge },
    { "Frame96.tga",         2 * FRAME_UNIT, FRAME_UNIT,       1, Content_Tiles_PaintFrameEdge },
    { "Frame144.tga",        3 * FRAME_UNIT, FRAME_UNIT,       1, Content_Tiles_PaintFrameEdge },
    { "Button16.tga",        BAR_UNIT,       BAR_STRIP_HEIGHT, 1, Content_Tiles_PaintBarStrip },
    { "Button32.tga",        2 * BAR_UNIT,   BAR_STRIP_HEIGHT, 1, Content_Tiles_PaintBarStrip },
    { "Button64.tga",        4 * BAR_UNIT,   BAR_STRIP_HEIGHT, 1, Content_Tiles_PaintBarStrip },
    { "Button96.tga",        6 * BAR_UNIT,   BAR_STRIP_HEIGHT, 1, Content_Tiles_PaintBarStrip },
    { "dividerh.tga",        64,             4,                0, Content_Tiles_PaintDivider },
    { "bar.tga",             64,             16,               0, Content_Tiles_PaintWhite },
    { "textcursor.tga",      6,              24,               0, Content_Tiles_PaintCaret },
    { "buttonstrip.tga",     128,            16,               0, Content_Tiles_PaintPlate },
    { "camobutton.tga",      96,             32,               0, Content_Tiles_PaintPlate },
    { "camobuttonlong.tga",  192,            32,               0, Content_Tiles_PaintPlate },
    { "toggleon.tga",        32,             32,               0, Content_Tiles_PaintToggleOn },
    { "toggleoff.tga",       32,             32,               0, Content_Tiles_PaintPlate },
    { "arrowon.tga",         16,             32,               0, Content_Tiles_PaintArrow<true> },
    { "arrowoff.tga",        16,             32,               0, Content_Tiles_PaintArrow<false> },
};
// clang-format on

void Content_WriteTiles( Content_Output& xOutput )
{
    Content_Tiles_Sheet xSheet;
    for ( const Content_Tile& xTile : s_axTiles )
    {
        Content_Image xImage( xTile.m_iWidth, xTile.m_iHeight );
        xTile.m_pfnPaint( xImage );
        xSheet.Add( xTile.m_szName, xImage, xTile.m_iTrimmed );
    }
    for ( const Content_Icon& xIcon : Content_GetIcons() )
    {
        xSheet.Add( xIcon.m_szTile, xIcon.Paint(), 0 );
    }
    xSheet.Write( xOutput );

    // The menus load two more lists of tiles, but ask for none that isn't above.
    for ( const char* szName : { "graphics/frontend/servers1.mro", "graphics/frontend/servers2.mro" } )
    {
        xOutput.Write( szName, Mireo_ChunkWriter().Finish() );
    }
}
