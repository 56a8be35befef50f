/*
 * Builds flat signs out of simple shapes and paints them onto a texture sheet. The builders and
 * the Content_Get functions return a Content_Sign in units of its own, with y growing downwards;
 * nothing is drawn until Paint is called on it. Paint fits those units to a region, then lays down
 * rim, accent, body and lines in that order, so the body hides the accent wherever they overlap.
 * Content_PaintWithRim gives the same kind of rim to a single shape that is already in place.
 */
#include "Hud/Content_Signs.h"

namespace
{
using Shape = Content_Shape;

// The margin must stay wider than the rim, which reaches outwards from the scaled shapes: of its 4
// texels 2.2 are used and 1.8 stay free. Neither grows with the sign, so large and small ones have
// equal rims.
constexpr float SIGN_RIM = 2.2f, SIGN_MARGIN = 4; // texels

// clang-format off
Content_Sign Content_Signs_Rifle( float fWoodEnd, float fScopeFrom, float fScopeTo )
{
    Content_Sign x{ { 100, 21 }, Shape().Rectangle( 27, 8, 50, 11.5f ).Rectangle( 50, 8.4f, 100, 10.2f ).Rectangle( 96.5f, 6.3f, 98, 9 ) };
    x.m_xBody.Ring( { 32, 15 }, 2.3f, 0.9f ).Line( { 30, 9 }, { 28, 13 }, 1.3f ).Rectangle( 36, 13, 45, 16, 1 );
    x.m_xAccent.Polygon( { { 0, 12 }, { 17, 11.3f }, { 20, 12.4f }, { 27, 10.4f }, { fWoodEnd, 9.8f }, { fWoodEnd, 12 }, { 48, 14.3f },
                           { 28, 14.5f }, { 22, 16.5f }, { 18, 16.3f }, { 1, 21 } } );
    x.m_xLines.Rectangle( 62, 8.4f, 63, 13.4f ).Rectangle( fWoodEnd - 5, 8.4f, fWoodEnd - 4, 12.3f );
    // The tube ends in wider pieces, 5 and 6 units long, so a scope has to be longer than 11 to
    // show any tube between them. The shortest in use, 28 to 47, leaves 8.
    x.m_xBody.Rectangle( fScopeFrom, 2.6f, fScopeTo, 5 ).Rectangle( fScopeFrom, 1.8f, fScopeFrom + 5, 5.8f, 0.6f );
    // The two mounts do not move with the scope, so its span has to reach across both, from 32 to
    // 43.
    x.m_xBody.Rectangle( fScopeTo - 6, 1.5f, fScopeTo, 6.1f, 0.6f ).Rectangle( 32, 1, 34, 8 ).Rectangle( 41, 4, 43, 8 );
    return x;
}

Content_Sign Content_Signs_Pistol( bool bSilenced )
{
    Content_Sign x{ { bSilenced ? 58.0f : 46.0f, 27 }, Shape().Rectangle( 4, 2, 25, 8.5f, 1.5f ).Rectangle( 25, 3, 45, 6 ).Ring( { 20, 11 }, 3.6f, 1.3f ) };
    bSilenced ? x.m_xBody.Rectangle( 36, 1.3f, 58, 7.7f, 1 ) : x.m_xBody.Rectangle( 42, 0.5f, 44, 3 ).Circle( { 9, 2.5f }, 2.5f );
    x.m_xAccent.Polygon( { { 7, 8.5f }, { 17, 8.5f }, { 11, 27 }, { 0, 26 } } );
    x.m_xLines.Rectangle( 14, 4, 22, 5 );
    return x;
}

Content_Sign Content_Signs_DrumGun()
{
    Content_Sign x{ { 80, 26 }, Shape().Rectangle( 25, 2.5f, 80, 8, 1 ).Rectangle( 75, 0, 77, 3 ).Circle( { 45, 16.5f }, 9.3f ).Ring( { 29, 13 }, 2.6f, 1 ) };
    x.m_xAccent.Polygon( { { 0, 7 }, { 18, 7 }, { 25, 5.5f }, { 38, 7 }, { 37, 11.5f }, { 22, 12.5f }, { 1, 18 } } );
    x.m_xLines.Ring( { 45, 16.5f }, 6, 0.8f ).Circle( { 45, 16.5f }, 1.3f );
    for ( const float fX : { 53.0f, 60.0f, 67.0f } )
    {
        x.m_xLines.Rectangle( fX, 4.3f, fX + 5, 6.2f, 0.9f );
    }
    return x;
}

Content_Sign Content_Signs_StickGun()
{
    Content_Sign x{ { 80, 33 }, Shape().Rectangle( 22, 3, 58, 9, 1.5f ).Rectangle( 58, 4.6f, 80, 7.2f ).Rectangle( 75, 1, 77.5f, 5 ) };
    x.m_xBody.Rectangle( 48, 9, 53, 33 ).Stroke( { { 23, 8 }, { 1.5f, 10 }, { 1.5f, 18 } }, 1.8f ).Ring( { 33, 13 }, 3, 1.1f );
    x.m_xAccent.Polygon( { { 23, 8 }, { 47, 8 }, { 47, 11.5f }, { 30, 11.5f }, { 26, 23 }, { 20, 22 } } );
    x.m_xLines.Rectangle( 36, 5, 46, 6 ).Rectangle( 50, 15, 51, 31 );
    return x;
}

Content_Sign Content_Signs_MachineGun( bool bPan )
{
    Content_Sign x{ { 100, 23 }, Shape().Rectangle( 18, 5, 84, 11, 1 ).Rectangle( 84, 6.8f, 95, 9.2f ).Taper( { 94, 8 }, { 99, 8 }, 3, 4.5f ) };
    x.m_xBody.Line( { 77, 11 }, { 71, 22 }, 1.3f ).Line( { 77, 11 }, { 83, 22 }, 1.3f ).Rectangle( 80, 2, 81.5f, 5 ).Ring( { 33, 13 }, 2.5f, 1 );
    bPan ? x.m_xBody.Rectangle( 31, 0.8f, 59, 4.2f, 1.2f ) : x.m_xBody.Rectangle( 39, 11, 49, 20, 2 ).Rectangle( 30, 3, 48, 5 );
    x.m_xAccent.Polygon( { { 0, 5 }, { 8, 6.5f }, { 18, 5.5f }, { 18, 10.5f }, { 9, 12 }, { 1, 17 } } ).Taper( { 27, 12.5f }, { 24, 19 }, 4, 4.5f );
    for ( int i = 0; i < 5; ++i )
    {
        // Slots of 3.5 at steps of 5.5: the first spans 55 to 58.5, the fifth 77 to 80.5. A sixth
        // would reach 86 and stick out of the wide part, which ends at 84.
        x.m_xLines.Rectangle( 55 + 5.5f * float( i ), 7, 58.5f + 5.5f * float( i ), 9, 1 );
    }
    return x;
}

Content_Sign Content_Signs_OneShotLauncher()
{
    return { { 80, 22 }, Shape().Rectangle( 0, 9, 54, 14, 1 ).Rectangle( 38, 0, 40, 9 ).Line( { 38, 7.5f }, { 25, 5.5f }, 1.4f ),
             Shape().Polygon( { { 52, 9 }, { 64, 3.5f }, { 69, 3.5f }, { 80, 9 }, { 80, 14 }, { 69, 19.5f }, { 64, 19.5f }, { 52, 14 } } ),
             Shape().Rectangle( 66, 3.5f, 67, 19.5f ).Rectangle( 6, 9, 7, 14 ) };
}

Content_Sign Content_Signs_RocketLauncher()
{
    return { { 100, 22 }, Shape().Rectangle( 4, 6, 98, 13 ).Rectangle( 0, 4.5f, 5, 14.5f, 1 ).Rectangle( 95, 5, 100, 14, 1 ).Rectangle( 66, 0, 69, 19, 1 ),
             Shape().Polygon( { { 26, 13 }, { 42, 13 }, { 38, 17 }, { 29, 20 } } ).Taper( { 55, 14 }, { 53, 20 }, 3.5f, 3.5f ),
             Shape().Rectangle( 5, 9, 64, 9.8f ) };
}

Content_Sign Content_Signs_Grenade()
{
    return { { 20, 32 }, Shape().Rectangle( 6.5f, 1, 11.5f, 10, 1 ).Stroke( { { 11, 2.5f }, { 16, 6 }, { 19, 17 } }, 1.8f ).Ring( { 3.6f, 4.5f }, 2.6f, 1 ),
             Shape().Ellipse( { 9, 20.5f }, 8.5f, 11.3f ),
             Shape().Rectangle( 1.5f, 15, 16.5f, 16 ).Rectangle( 0.5f, 20, 17.5f, 21 ).Rectangle( 1.5f, 25, 16.5f, 26 ).Rectangle( 5.5f, 10.5f, 6.5f, 30.5f ).Rectangle( 11.5f, 10.5f, 12.5f, 30.5f ) };
}

Content_Sign Content_Signs_Charge( bool bClock )
{
    // The empty shapes keep the places of accent and lines, since an aggregate is filled in order
    // and the colour comes last. The two straps are body and so cross over the sticks, which are
    // accent.
    Content_Sign x{ { 40, 44 }, Shape().Rectangle( 2, 19, 38, 23 ).Rectangle( 2, 33, 38, 37 ), {}, {}, CONTENT_RUST };
    for ( const float fX : { 3.0f, 14.7f, 26.4f } )
    {
        x.m_xAccent.Rectangle( fX, 11, fX + 10.6f, 44, 2 );
    }
    if ( bClock )
    {
        // The dial hides the sticks behind it because it is body; its ring and hands have to be
        // lines to come out on top of it.
        x.m_xBody.Circle( { 20, 27 }, 11.5f ).Stroke( { { 8, 11 }, { 12, 5 }, { 28, 5 }, { 32, 11 } }, 1.6f );
        x.m_xLines.Ring( { 20, 27 }, 10, 1 ).Stroke( { { 20, 20 }, { 20, 27 }, { 25, 30 } }, 1.6f );
    }
    else
    {
        x.m_xBody.Stroke( { { 20, 11 }, { 21, 5 }, { 26, 2 }, { 32, 3 } }, 1.8f );
    }
    return x;
}

Content_Sign Content_Signs_Binoculars()
{
    Content_Sign x{ { 44, 36 }, Shape().Rectangle( 17, 10, 27, 20 ) };
    // The halves mirror each other about 22, the middle of the sign. With a radius of 10 their
    // round ends just touch 0, 44 and the bottom at 36, so larger ones need a larger size.
    for ( const float fX : { 10.0f, 34.0f } )
    {
        x.m_xBody.Polygon( { { fX - 5, 6 }, { fX + 5, 6 }, { fX + 9.5f, 26 }, { fX - 9.5f, 26 } } ).Circle( { fX, 26 }, 10 );
        x.m_xAccent.Rectangle( fX - 4, 0, fX + 4, 6, 1 );
        x.m_xLines.Circle( { fX, 26 }, 6.5f );
    }
    return x;
}

Shape Content_Signs_Figure( Mireo_Vector_2 xHead, Mireo_Vector_2 xShoulder, Mireo_Vector_2 xHip, Mireo_Vector_2 xHand )
{
    // The elbow hangs 5 below the middle of the arm: a shoulder at (15, 16) and a hand at (31, 13)
    // put it at (23, 19.5). Legs are left to the callers, as they differ most between postures.
    const Mireo_Vector_2 xElbow = ( xShoulder + xHand ) / 2 + Mireo_Vector_2{ 0, 5 };
    return Shape().Circle( xHead, 4.6f ).Taper( xShoulder, xHip, 10, 8 ).Stroke( { xShoulder, xElbow, xHand }, 3.8f );
}
// clang-format on
}

static void Content_Signs_PaintRim( Content_Image& xImage, const Content_Shape& xShape, float fRim )
{
    for ( int i = 0; i < 8; ++i )
    {
        // Each pass moves a fresh copy, so the offsets do not add up: the eight lie fRim away from
        // the shape, 45 degrees apart.
        xImage.Fill( Shape( xShape ).Move( Content_Polar( float( i ) * Mireo_Maths::Pi / 4, fRim ) ),
                     CONTENT_INK.WithAlpha( 0.4f ) );
    }
}

void Content_PaintWithRim( Content_Image& xImage, const Content_Shape& xShape, const Content_Colour& xColour, float fRim )
{
    // The rim has to come first, as its copies also cover the inside of the shape; the fill then
    // leaves ink only around it. fRim is in texels of the image, so the shape must be scaled and
    // placed beforehand.
    Content_Signs_PaintRim( xImage, xShape, fRim );
    xImage.Fill( xShape, xColour );
}

void Content_Sign::Paint( Content_Image& xSheet, const Tovak_HUD_Rect& xRegion ) const
{
    // The width serves for both axes, so a region's fractions presume a square sheet.
    const float fSheet = float( xSheet.GetWidth() );
    // The tighter axis decides. On a sheet 512 wide, a region of 0.25 by 0.125 leaves 120 by 56
    // texels within the margins; a rifle of 100 by 21 would allow 1.2 and 2.67, so it gets 1.2. A
    // region has to measure more than 8 texels both ways, or the scale falls to zero or below.
    const float fScale =
        std::min( ( xRegion.w * fSheet - 2 * SIGN_MARGIN ) / m_xSize.x, ( xRegion.h * fSheet - 2 * SIGN_MARGIN ) / m_xSize.y );
    const Mireo_Vector_2 xMiddle = Mireo_Vector_2{ xRegion.x + xRegion.w / 2, xRegion.y + xRegion.h / 2 } * fSheet;
    // Scaling works from the origin, so the sign's middle goes there first and to the region's
    // middle last. The shape is taken by value, which leaves the sign unchanged for another
    // painting.
    const auto fnPlaced = [&]( Shape xShape ) { return xShape.Move( m_xSize / -2 ).Scale( fScale ).Move( xMiddle ); };

    // Lines get no rim, so they should lie on the body or the accent.
    Content_Signs_PaintRim( xSheet, fnPlaced( Shape( m_xBody ).Add( m_xAccent ) ), SIGN_RIM );
    xSheet.Fill( fnPlaced( m_xAccent ), m_xAccentColour );
    xSheet.Fill( fnPlaced( m_xBody ), CONTENT_PAPER );
    xSheet.Fill( fnPlaced( m_xLines ), CONTENT_INK.WithAlpha( 0.8f ) );
}

// clang-format off
Content_Sign Content_GetItemSign( Tovak_Item_Type eType )
{
    switch ( eType )
    {
    case TOVAK_ITEM_SPRINGFIELD: return Content_Signs_Rifle( 88, 26, 58 );
    case TOVAK_ITEM_NAGAN_SCOPE: return Content_Signs_Rifle( 90, 28, 47 );
    case TOVAK_ITEM_MAUSER_SCOPE: return Content_Signs_Rifle( 82, 25, 52 );
    case TOVAK_ITEM_LUGER: return Content_Signs_Pistol( false );
    case TOVAK_ITEM_P38: return Content_Signs_Pistol( true );
    case TOVAK_ITEM_MACHGUN: return Content_Signs_DrumGun();
    case TOVAK_ITEM_MP40: return Content_Signs_StickGun();
    case TOVAK_ITEM_MG42: return Content_Signs_MachineGun( false );
    case TOVAK_ITEM_DP28: return Content_Signs_MachineGun( true );
    case TOVAK_ITEM_ROCKET:
    case TOVAK_ITEM_ONESHOT_LAUNCHER: return Content_Signs_OneShotLauncher();
    case TOVAK_ITEM_ROCKET_LAUNCHER: return Content_Signs_RocketLauncher();
    case TOVAK_ITEM_PINEAPPLE_GRENADE: return Content_Signs_Grenade();
    case TOVAK_ITEM_TNT: return Content_Signs_Charge( false );
    case TOVAK_ITEM_BOMB: return Content_Signs_Charge( true );
    case TOVAK_ITEM_BINOCULARS: return Content_Signs_Binoculars();
    case TOVAK_ITEM_STICK_GRENADE:
        return { { 50, 12 }, Shape().Rectangle( 35, 0, 50, 12, 1.5f ).Rectangle( 0, 3, 3, 9, 1 ), Shape().Taper( { 4, 6 }, { 35, 6 }, 5.5f, 4.2f ), Shape().Rectangle( 38, 0, 39, 12 ) };
    case TOVAK_ITEM_KNIFE:
        return { { 50, 14 }, Shape().Polygon( { { 18, 4 }, { 42, 4 }, { 50, 6 }, { 42, 10 }, { 18, 10 } } ).Rectangle( 16, 0, 18.5f, 14, 1 ),
                 Shape().Rectangle( 0, 3.5f, 16, 10.5f, 2.5f ), Shape().Rectangle( 21, 6, 38, 6.8f ) };
    case TOVAK_ITEM_MEDKIT:
        return { { 44, 40 }, Shape().Rectangle( 18.5f, 13, 25.5f, 33 ).Rectangle( 12, 19.5f, 32, 26.5f ).Stroke( { { 15, 7 }, { 16, 2 }, { 28, 2 }, { 29, 7 } }, 2.4f ),
                 Shape().Rectangle( 1, 7, 43, 39, 4 ), {}, CONTENT_MOSS.Lit( 0.8f ) };
    case TOVAK_ITEM_BANDAGE:
        return { { 44, 36 }, Shape().Circle( { 16, 18 }, 14 ).Polygon( { { 16, 26 }, { 44, 26 }, { 41, 29 }, { 44, 32 }, { 16, 32 } } ), {},
                 Shape().Ring( { 16, 18 }, 9, 0.9f ).Circle( { 16, 18 }, 3.6f ) };
    case TOVAK_ITEM_ROCK:
        // The body is the stone's bright face. It shares three corners with the outline, (7, 15),
        // (16, 6) and (30, 8), so these have to be changed in both.
        return { { 44, 36 }, Shape().Polygon( { { 7, 15 }, { 16, 6 }, { 30, 8 }, { 25, 17 }, { 14, 19 } } ),
                 Shape().Polygon( { { 4, 24 }, { 7, 15 }, { 16, 6 }, { 30, 8 }, { 40, 19 }, { 36, 30 }, { 14, 32 } } ),
                 Shape().Stroke( { { 25, 17 }, { 29, 24 }, { 36, 30 } }, 0.8f ), CONTENT_STEEL };
    case TOVAK_ITEM_TRIPWIRE_GRENADE:
        return { { 46, 36 }, Shape().Rectangle( 7, 4, 13, 12, 1 ).Line( { 13, 7 }, { 43, 13 }, 1.2f ).Taper( { 43, 10 }, { 43, 34 }, 3.6f, 1.5f ),
                 Shape().Ellipse( { 10, 23 }, 9, 12 ), Shape().Rectangle( 2, 18, 18, 19 ).Rectangle( 2, 26, 18, 27 ).Rectangle( 9.5f, 12, 10.5f, 35 ) };
    case TOVAK_ITEM_DOGTAG:
        return { { 40, 40 }, Shape().Ellipse( { 20, 27 }, 18, 12 ), Shape().Stroke( { { 8, 2 }, { 20, 17 }, { 32, 2 } }, 1.8f ),
                 Shape().Circle( { 20, 19 }, 1.6f ).Rectangle( 10, 24, 30, 25.6f ).Rectangle( 10, 29, 30, 30.6f ) };
    case TOVAK_ITEM_AMMO_RIFLE:
        return { { 26, 30 }, Shape().Taper( { 6, 10 }, { 6, 1 }, 6, 1.5f ).Taper( { 20, 10 }, { 20, 1 }, 6, 1.5f ), Shape().Rectangle( 2, 11, 10, 30 ).Rectangle( 16, 11, 24, 30 ) };
    default:
        return { { 44, 36 }, Shape().Rectangle( 2, 3, 42, 9 ).Rectangle( 2, 27, 42, 33 ), Shape().Rectangle( 4, 9, 40, 27 ), Shape().Line( { 6, 25 }, { 38, 11 }, 1.2f ) };
    }
}

Content_Sign Content_GetPostureSign( int iPosture )
{
    // All three postures are 64 high with the feet near 61. Where the height limits the scale, the
    // men therefore come out equally large and on the same ground, with heads at 5, 23 and 47. The
    // lying one is 100 wide and shrinks in a region too narrow for that.
    if ( iPosture == 0 )
    {
        // One stroke draws both legs, from foot to knee to hip and down again. Its middle point is
        // the hip given to the figure, which joins the legs to the trunk.
        return { { 52, 64 }, Content_Signs_Figure( { 17, 5 }, { 15, 16 }, { 15, 33 }, { 31, 13 } ).Stroke( { { 21, 61 }, { 20, 47 }, { 15, 33 }, { 11, 47 }, { 7, 61 } }, 5.5f ),
                 Shape().Taper( { 19, 13 }, { 51, 11 }, 4, 1.5f ) };
    }
    if ( iPosture == 1 )
    {
        return { { 56, 64 }, Content_Signs_Figure( { 21, 23 }, { 18, 33 }, { 14, 48 }, { 35, 31 } ).Stroke( { { 28, 61 }, { 29, 47 }, { 14, 49 }, { 17, 61 }, { 3, 61 } }, 5.5f ),
                 Shape().Taper( { 23, 31 }, { 55, 29 }, 4, 1.5f ) };
    }
    // Any value other than 0 and 1 ends up here.
    return { { 100, 64 }, Content_Signs_Figure( { 65, 47 }, { 57, 56 }, { 36, 59 }, { 77, 54 } ).Stroke( { { 36, 60 }, { 19, 61 }, { 3, 60 } }, 5.5f ),
             Shape().Taper( { 66, 53 }, { 99, 52 }, 4, 1.5f ) };
}

Content_Sign Content_GetWallHugSign()
{
    return { { 50, 64 }, Content_Signs_Figure( { 27, 8 }, { 26, 19 }, { 25, 35 }, { 36, 25 } ).Stroke( { { 33, 61 }, { 31, 48 }, { 25, 35 }, { 24, 48 }, { 23, 61 } }, 5.5f ),
             Shape().Rectangle( 6, 0, 18, 20 ).Rectangle( 6, 21.5f, 18, 42 ).Rectangle( 6, 43.5f, 18, 64 ).Taper( { 34, 34 }, { 39, 3 }, 4, 1.5f ) };
}

Content_Sign Content_GetHeadSign()
{
    // The face is body and covers the middle of the cap's brim, which is accent. The dark bar from
    // 13 to 31 draws the brim's lower edge again, about as wide as the face is at that height.
    return { { 44, 46 }, Shape().Ellipse( { 22, 19 }, 9, 11 ).Polygon( { { 3, 45 }, { 6, 36 }, { 17, 32 }, { 27, 32 }, { 38, 36 }, { 41, 45 } } ),
             Shape().Ellipse( { 22, 11 }, 12, 10 ).Rectangle( 7, 13, 37, 17, 2 ), Shape().Rectangle( 13, 15, 31, 17 ) };
}
// clang-format on

Content_Sign Content_GetGrassSign( int iLevel )
{
    constexpr int BLADES = 12;
    // The height equals that of the head sign, so at equal scale the grass can be compared with
    // the man: level 3 puts the tips around 46 - 39 = 7.
    constexpr float WIDTH = 60, HEIGHT = 46, STEP = WIDTH / BLADES;
    Content_Sign x{ { WIDTH, HEIGHT }, {}, {}, {}, CONTENT_MOSS };
    // At level 0 no blade is added, but the sign keeps its size, by which Paint divides.
    for ( int i = 0; iLevel > 0 && i < BLADES; ++i )
    {
        // Varies the blades without chance, so the sign is the same each time: -3, 2, 0, -2, 3, 1,
        // -1, and then again from the start.
        const float fX = STEP * ( float( i ) + 0.5f ), fUneven = float( i * 5 % 7 ) - 3;
        const float fTop = HEIGHT - 13 * float( iLevel ) + 0.8f * fUneven;
        // The same number leans the tip and shifts its height. At level 2 the second blade stands
        // at 7.5 and ends at (9.5, 21.6). Feet 1.5 steps wide overlap, which closes the row at the
        // ground.
        x.m_xAccent.Taper( { fX, HEIGHT }, { fX + fUneven, fTop }, 1.5f * STEP, 1 );
    }
    return x;
}
