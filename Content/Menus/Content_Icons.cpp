#include "Menus/Content_Icons.h"

#include "Content_Output.h"
#include "Menus/Content_Palette.h"

// A dark rim keeps a sign readable on any ground.
static Content_Image Content_Icons_PaintWithRim( const Content_Shape& xShape, const Content_Colour& xColour )
{
    Content_Image xImage( Content_Icon::SIZE, Content_Icon::SIZE, CONTENT_INK.WithAlpha( 0 ) );
    for ( int i = 0; i < 8; ++i )
    {
        xImage.Fill( Content_Shape( xShape ).Move( Content_Polar( float( i ) * Mireo_Maths::Pi / 4, 1.3f ) ),
                     CONTENT_INK.WithAlpha( 0.6f ) );
    }
    xImage.Fill( xShape, xColour );
    return xImage;
}

Content_Image Content_Icon::Paint() const
{
    return Content_Icons_PaintWithRim( m_pfnShape().Move( { SIZE / 2, SIZE / 2 } ), m_xColour );
}

static Content_Shape Content_Icons_Sight()
{
    Content_Shape xShape = Content_Shape().Ring( {}, 8, 2 ).Circle( {}, 1.3f );
    for ( int i = 0; i < 4; ++i )
    {
        xShape.Rectangle( 5, -1, 13, 1 ).Turn( Mireo_Maths::Deg90 );
    }
    return xShape;
}

static Content_Shape Content_Icons_Summit()
{
    return Content_Shape().Polygon( { { -13, 11 }, { -3, -4 }, { 2, 3 }, { 5, 0 }, { 13, 11 } } ).Circle( { -3, -9 }, 3 );
}

static Content_Shape Content_Icons_Fort()
{
    Content_Shape xShape = Content_Shape().Rectangle( -11, -4, 11, 11 ).Cut( Content_Shape().Rectangle( -3, 3, 3, 11 ) );
    for ( const float fLeft : { -11.0f, -2.5f, 6.0f } )
    {
        xShape.Rectangle( fLeft, -10, fLeft + 5, -4 );
    }
    return xShape;
}

static Content_Shape Content_Icons_Arrow()
{
    return Content_Shape().Rectangle( -12, -3, 1, 3 ).Polygon( { { 1, -10 }, { 13, 0 }, { 1, 10 } } );
}

static Content_Shape Content_Icons_Rounds()
{
    Content_Shape xShape;
    for ( const float fX : { -8.0f, 0.0f, 8.0f } )
    {
        xShape.Rectangle( fX - 3, -2, fX + 3, 12 ).Taper( { fX, -3 }, { fX, -12 }, 5, 1 );
    }
    return xShape;
}

static Content_Shape Content_Icons_Dashes()
{
    return Content_Shape().Rectangle( -14, -2, -7, 2 ).Rectangle( -4, -2, 3, 2 ).Polygon( { { 6, -6 }, { 14, 0 }, { 6, 6 } } );
}

static Content_Shape Content_Icons_Flag()
{
    return Content_Shape().Rectangle( -10, -12, -7, 13 ).Polygon( { { -7, -11 }, { 12, -11 }, { 7, -4 }, { 12, 3 }, { -7, 3 } } );
}

static Content_Shape Content_Icons_Road()
{
    Content_Shape xShape = Content_Shape().Line( { -11, 12 }, { -5, -12 }, 3 ).Line( { 11, 12 }, { 5, -12 }, 3 );
    return xShape.Rectangle( -1, -11, 1, -6 ).Rectangle( -1, -3, 1, 3 ).Rectangle( -1, 6, 1, 12 );
}

static Content_Shape Content_Icons_Barricade()
{
    Content_Shape xShape = Content_Shape().Rectangle( -14, -1, 14, 1 );
    for ( const float fX : { -7.0f, 7.0f } )
    {
        xShape.Line( { fX - 5, -7 }, { fX + 5, 7 }, 2.5f ).Line( { fX + 5, -7 }, { fX - 5, 7 }, 2.5f );
    }
    return xShape;
}

static Content_Shape Content_Icons_Target()
{
    return Content_Shape().Ring( {}, 10.5f, 3 ).Circle( {}, 4.5f );
}

static Content_Shape Content_Icons_Tick()
{
    return Content_Shape().Stroke( { { -10, 1 }, { -3, 8 }, { 10, -8 } }, 5 );
}

static Content_Shape Content_Icons_Bunker()
{
    return Content_Shape()
        .Polygon( { { -13, 9 }, { -11, -3 }, { -5, -8 }, { 5, -8 }, { 11, -3 }, { 13, 9 } } )
        .Cut( Content_Shape().Rectangle( -7, -1, 7, 2 ) );
}

static Content_Shape Content_Icons_Tank()
{
    return Content_Shape().Rectangle( -13, 1, 11, 9, 4 ).Rectangle( -8, -6, 3, 0, 2 ).Rectangle( 3, -4, 14, -2 );
}

static Content_Shape Content_Icons_WayIn()
{
    return Content_Icons_Arrow()
        .Scale( 0.7f )
        .Move( { -4, 0 } )
        .Stroke( { { 2, -11 }, { 11, -11 }, { 11, 11 }, { 2, 11 } }, 2.5f );
}

static Content_Shape Content_Icons_Dart()
{
    return Content_Shape().Polygon( { { 0, -13 }, { 10, 11 }, { 0, 5 }, { -10, 11 } } );
}

static Content_Shape Content_Icons_Diamond()
{
    return Content_Shape().Rectangle( -8, -8, 8, 8 ).Cut( Content_Shape().Rectangle( -3, -3, 3, 3 ) ).Turn( Mireo_Maths::Pi / 4 );
}

// clang-format off
static constexpr Content_Icon s_axIcons[] =
{
    { "vantage_point.tga",           CONTENT_MOSS,      Content_Icons_Summit },
    { "enemy_strongpoint.tga",       CONTENT_RUST,      Content_Icons_Fort },
    { "firing_point.tga",            CONTENT_MOSS,      Content_Icons_Sight },
    { "arrow.tga",                   CONTENT_PAPER,     Content_Icons_Arrow },
    { "ammo_dump.tga",               CONTENT_BRASS,     Content_Icons_Rounds },
    { "enemy_truckroutes.tga",       CONTENT_RUST,      Content_Icons_Dashes },
    { "enemy_hq.tga",                CONTENT_RUST,      Content_Icons_Flag },
    { "useable_road.tga",            CONTENT_PAPER,     Content_Icons_Road },
    { "barricade.tga",               CONTENT_PAPER,     Content_Icons_Barricade },
    { "Icon_Objective.tga",          CONTENT_LAMPLIGHT, Content_Icons_Target },
    { "Icon_Objective_Complete.tga", CONTENT_MOSS,      Content_Icons_Tick },
    { "Pillbox.tga",                 CONTENT_RUST,      Content_Icons_Bunker },
    { "tank_unit.tga",               CONTENT_RUST,      Content_Icons_Tank },
    { "infiltration.tga",            CONTENT_MOSS,      Content_Icons_WayIn },
    { "PCPlayerArrow.tga",           CONTENT_PAPER,     Content_Icons_Dart },
    { "PCObjectiveArrow.tga",        CONTENT_LAMPLIGHT, Content_Icons_Dart },
    { "G_enemy_position.tga",        CONTENT_STEEL,     Content_Icons_Diamond },
    { "R_enemy_position.tga",        CONTENT_RUST,      Content_Icons_Diamond },
};
// clang-format on

std::span<const Content_Icon> Content_GetIcons()
{
    return s_axIcons;
}

void Content_WritePointers( Content_Output& xOutput )
{
    constexpr Mireo_Vector_2 SIGHT_CENTRE{ 16, 16 }, ARROW_TIP{ 5, 4 }; // where the program takes them to point
    Content_Shape xArrow;
    xArrow.Polygon( { { 0, 0 }, { 15, 14 }, { 8.5f, 14.5f }, { 12, 22 }, { 9, 23.5f }, { 5.5f, 16 }, { 0, 20.5f } } );

    xOutput.WriteTexture( "\\tools\\cursor",
                          Content_Icons_PaintWithRim( Content_Icons_Sight().Move( SIGHT_CENTRE ), CONTENT_PAPER ),
                          CONTENT_TEXTURE_ARGB );
    xOutput.WriteTexture( "\\tools\\arrow", Content_Icons_PaintWithRim( xArrow.Move( ARROW_TIP ), CONTENT_PAPER ),
                          CONTENT_TEXTURE_ARGB );
}
