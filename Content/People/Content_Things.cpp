// Every long weapon has its fore-end 24 cm before the fist, where the left hand goes, and its sights about 10 cm above it.

#include "People/Content_Skeleton.h"
#include "People/Content_Workbench.h"

namespace Content_People
{
namespace
{
// clang-format off
Workbench Trigger()
{
    // Sizes are in centimetres, as x, up and forward, and a box takes its full size about its
    // centre. The bar runs from z 0.5 to 8.5, and the upright at 8.3 closes the guard in front.
    // Each step returns a reference to the temporary bench, so a chain must be returned by value.
    return Workbench().Box( BLUED, At( 0, -0.8f, 4.5f ), { 0.9f, 0.5f, 8 } ).Box( BLUED, At( 0, 1.4f, 8.3f ), { 0.9f, 4.8f, 0.5f } );
}

Workbench PistolGrip()
{
    // The grip is 10.5 cm tall and turns by 14 degrees about its own centre, so the trigger stays
    // where it is.
    return Trigger().Box( BAKELITE, At( 0, -1, 0 ), { 2.8f, 10.5f, 4.4f }, 14 );
}

// It hangs in a slack bow below the gun.
Workbench Sling( Workbench xGun, float fFront )
{
    // A slice gives forward, up, half width and half height. Squareness 0 makes a flat strap, 0.5
    // cm thick and 2 cm tall. The third slice lies halfway to fFront: with 46 it is at 23, and the
    // end meets the rifle's band at 47. Slices must run forward, so fFront has to stay well in
    // front of the fist.
    return xGun.Carve( LEATHER, { { -22, -8.5f, 0.25f, 1 }, { -6, -11, 0.25f, 1.2f }, { fFront * 0.5f, -7, 0.25f, 1.2f }, { fFront, 2.5f, 0.25f, 1 } }, 0 );
}

// Gives back a bench and not a finished thing, so that the scoped rifle can add to it.
template <Stuff WOOD> Workbench Rifle()
{
    // The wood runs from 29 cm behind the fist to 60 before it, and the butt plate overlaps its
    // end. The barrel starts at z 2 and is 78 long, so it ends at 80, where the muzzle is; change
    // these together. The bolt's last ring has radius 0, which rounds off the knob without a lid.
    return Sling( Trigger(), 46 )
        .Carve( WOOD, { { -29, -3.6f, 2.0f, 6.2f }, { -12, -1.4f, 1.9f, 3.9f }, { -3, 0.4f, 1.6f, 2.0f }, { 6, 2.9f, 2.1f, 2.6f }, { 22, 3.6f, 2.0f, 2.3f }, { 60, 4.7f, 1.4f, 1.6f } } )
        .Box( BLUED, At( 0, -3.6f, -29.3f ), { 3.6f, 12, 0.8f } )
        .Lathe( BLUED, At( 0, 5.6f, 2 ), FORWARD, { { 0, 1.3f }, { 20, 1.5f }, { 24, 1.0f }, { 78, 0.75f } }, 6 )
        .Box( BLUED, At( 0, 4.6f, 47 ), { 3.6f, 4.6f, 1.6f } )
        .Box( BLUED, At( 0, 6.9f, 78 ), { 0.4f, 1.6f, 1.4f } )
        .Lathe( STEEL, At( 0, 6, 6 ), At( 1, -0.5f, 0 ), { { 0, 0.4f }, { 4, 0.4f }, { 5, 1 }, { 6, 0 } }, 4 )
        .Muzzle( 5.6f, 80 );
}

// The wood is a template argument, so that each kind is a function without parameters, which the
// table can point to directly.
template <Stuff WOOD> Thing ScopedRifle()
{
    // The scope ends at z 27 with a flat lid; the glass reaches 27.1 so that it shows in front of
    // that lid. The mounts span heights 6.5 to 9.5, and so sink into both the barrel below and the
    // thin part of the tube above.
    return Rifle<WOOD>()
        .Lathe( BLUED, At( 0, 10.2f, -1 ), FORWARD, { { 0, 1.7f }, { 5, 1.7f }, { 7, 1.2f }, { 20, 1.2f }, { 23, 1.9f }, { 28, 1.9f } } )
        .Rod( GLASS, At( 0, 10.2f, 26 ), At( 0, 10.2f, 27.1f ), 1.5f )
        .Box( STEEL, At( 0, 8, 8 ), { 1.2f, 3, 1.5f } )
        .Box( STEEL, At( 0, 8, 17 ), { 1.2f, 3, 1.5f } );
}

Thing StickMagazineGun()
{
    // The barrel starts 6 cm behind the fist and is 56 long, which puts its end at the muzzle, 50.
    // The magazine's top, at height 3, is buried in the fore-end, and the thin rod leads back to
    // the butt plate at -27.5.
    return PistolGrip()
        .Carve( BAKELITE, { { -4, 3.6f, 1.8f, 1.6f }, { 28, 3.6f, 2.0f, 1.9f } } )
        .Lathe( BLUED, At( 0, 6, -6 ), FORWARD, { { 0, 1.9f }, { 37, 1.9f }, { 39, 0.9f }, { 56, 0.9f } } )
        .Box( BLUED, At( 0, -7, 17 ), { 2.2f, 20, 3.4f } )
        .Box( BLUED, At( 0, 8, 48 ), { 0.6f, 2.8f, 1.5f } )
        .Rod( BLUED, At( 0, 3.5f, -4 ), At( 0, 0, -27 ), 0.7f, 4 )
        .Box( BLUED, At( 0, -3, -27.5f ), { 3, 10, 1 } )
        .Muzzle( 6, 50 );
}

// Like the rifle's stock, but it ends 28 cm before the fist; the drum gun and the machine guns
// build on it.
Workbench ShortStock( Stuff eWood )
{
    return Trigger().Carve( eWood, { { -28, -3.4f, 2.0f, 5.8f }, { -12, -1.2f, 1.9f, 3.7f }, { -3, 0.4f, 1.6f, 2.0f }, { 6, 2.9f, 2.1f, 2.5f }, { 28, 3.2f, 2.0f, 2.0f } } );
}

Thing DrumGun()
{
    // The barrel ends at 3 + 52 = 55, the muzzle. The drum is a short rod along z, 4.5 cm thick,
    // whose upper edge at height 3 goes into the wood.
    return ShortStock( BEECH )
        .Lathe( BLUED, At( 0, 6, 3 ), FORWARD, { { 0, 1.9f }, { 26, 1.9f }, { 27, 1.5f }, { 52, 1.5f } } )
        .Rod( BLUED, At( 0, -4, 13 ), At( 0, -4, 17.5f ), 7, 10 )
        .Box( BLUED, At( 0, 8.3f, 52 ), { 0.6f, 2, 1.5f } )
        .Muzzle( 6, 55 );
}

// It has no magazine yet: the table adds one at the left side or on top, which is why this returns
// a bench.
Workbench MachineGun( Stuff eStock )
{
    // The receiver ends at z 29 and the barrel starts at 28, so no gap shows between them. The
    // barrel's 60 cm end at the muzzle, 88. The two steel legs are folded back beneath it, and
    // spread from 1.2 to 2.5 cm off the middle.
    return ShortStock( eStock )
        .Box( BLUED, At( 0, 6.4f, 14 ), { 4.8f, 5, 30 } )
        .Lathe( BLUED, At( 0, 6, 28 ), FORWARD, { { 0, 2.2f }, { 44, 2.2f }, { 45, 1.0f }, { 54, 1.0f }, { 60, 1.9f } } )
        .Rod( STEEL, At( 1.2f, 4.6f, 70 ), At( 2.5f, 2, 38 ), 0.5f, 4 )
        .Rod( STEEL, At( -1.2f, 4.6f, 70 ), At( -2.5f, 2, 38 ), 0.5f, 4 )
        .Muzzle( 6, 88 );
}

// fBarrel is the muzzle's distance before the fist, not the barrel's length. It must exceed 10,
// where the visible barrel begins inside the slide; the front sight and the muzzle follow it.
Thing Pistol( float fBarrel )
{
    return PistolGrip()
        .Box( BLUED, At( 0, 4.6f, 3.5f ), { 2.5f, 3.4f, 14 } )
        .Rod( BLUED, At( 0, 5.2f, 10 ), At( 0, 5.2f, fBarrel ), 0.8f )
        .Box( BLUED, At( 0, 6.3f, fBarrel - 0.8f ), { 0.3f, 1, 1 } )
        .Muzzle( 5.2f, fBarrel );
}

// The tube reaches fBack behind the fist and fFront before it. With 45 and 36 it is 81 cm long,
// from -45 to 36.
Thing Launcher( Stuff ePaint, float fRadius, float fBack, float fFront )
{
    // The axis lies one radius above 3.5, so the underside has the same height over the fist for
    // any calibre: radius 2.4 puts the axis at 5.9, and 4.4 at 7.9. The muzzle must use the same
    // sum.
    return PistolGrip()
        .Lathe( ePaint, At( 0, 3.5f + fRadius, -fBack ), FORWARD, { { 0, fRadius * 1.25f }, { 6, fRadius }, { fBack + fFront, fRadius } } )
        .Box( BLUED, At( -fRadius, 6 + 2 * fRadius, 14 ), { 0.5f, 9, 2 } )
        .Muzzle( 3.5f + fRadius, fFront );
}

// fRadius is that of the head alone; the shaft keeps 1.8. A head of 4 fits within the launcher
// tube of 4.4, while one of 7 is far wider than the tube of 2.4.
Thing Rocket( float fRadius )
{
    return Workbench().Lathe( OLIVE_PAINT, At( 0, 0, -18 ), FORWARD, { { 0, 1.8f }, { 20, 1.8f }, { 31, fRadius }, { 36, fRadius }, { 46, 1.5f } } );
}

Thing Knife()
{
    // The blade starts at z 6, inside the guard that reaches from 5.5 to 6.1, and its last slice
    // has no size, so it ends in a point.
    return Workbench()
        .Rod( BAKELITE, At( 0, 0, -5.5f ), At( 0, 0, 5.5f ), 1.3f )
        .Box( BLUED, At( 0, 0, 5.8f ), { 1.2f, 5, 0.6f } )
        .Carve( STEEL, { { 6, 0, 0.25f, 1.3f }, { 18, 0, 0.2f, 1.2f }, { 23, 0.6f, 0, 0 } }, 0 );
}

Thing EggGrenade()
{
    // The body is turned downward from height 4 to -4.5, so that the fist closes around it.
    return Workbench()
        .Lathe( CAST_IRON, At( 0, 4, 0 ), DOWN, { { 0, 1.3f }, { 2, 2.7f }, { 6, 2.9f }, { 8.5f, 1.6f } } )
        .Rod( STEEL, At( 0, 4, 0 ), At( 0, 6.5f, 0 ), 0.9f )
        .Box( STEEL, At( 0, 3, -2.3f ), { 1, 7, 0.3f }, 22 );
}

Thing StickGrenade( Stuff eHead )
{
    // The handle ends and the head begins at height 12.
    Thing xGrenade = Workbench().Rod( BEECH, At( 0, -10, 0 ), At( 0, 12, 0 ), 1.4f ).Rod( eHead, At( 0, 12, 0 ), At( 0, 21, 0 ), 3, 8 );
    // In metres, unlike the sizes above: this is the 12 cm at which the head begins, and must move
    // with it. Setting it gives the thing its second bone.
    xGrenade.m_fHeadHeight = 0.12f;
    return xGrenade;
}

Thing Charge()
{
    // The strap is 0.4 cm wider and deeper than the block, so it stands out by 0.2 on each side
    // and does not coincide with its faces.
    return Workbench()
        .Box( SAND_PAINT, At( 0, 0, 3 ), { 6, 14, 9 } )
        .Box( LEATHER, At( 0, 0, 3 ), { 6.4f, 2, 9.4f } )
        .Rod( BRASS, At( 0, 7, 3 ), At( 0, 10, 3 ), 1.2f );
}

// Six sticks and their fuse, as on its sign; large enough to be hit from afar.
Thing Dynamite()
{
    Workbench xBench;
    // Sticks of radius 3.8 stand 7.2 apart across and 6.4 ahead, both less than their thickness of
    // 7.6, so they overlap and leave no gaps.
    for ( const float fRight : { -3.6f, 3.6f } )
        for ( const float fAhead : { 5.6f, 12.0f, 18.4f } )
            xBench.Rod( BLOOD, At( fRight, -15, fAhead ), At( fRight, 15, fAhead ), 3.8f, 8 );
    // The sticks fill 7.4 cm to either side and z 1.8 to 22.2. The bands reach 7.6 and 1.7 to
    // 22.3, just enough to enclose them; they must grow with the sticks.
    for ( const float fUp : { -7.5f, 7.5f } )
        xBench.Box( CANVAS, At( 0, fUp, 12 ), { 15.2f, 1.8f, 20.6f } );
    // The two pieces of fuse share the point at height 20, so they join. The leather rod is the
    // handle, on the side towards the fist.
    return xBench.Rod( BLUED, At( 0, 14, 12 ), At( 0, 20, 13 ), 0.7f, 5 )
        .Rod( BLUED, At( 0, 20, 13 ), At( 1, 23, 18 ), 0.7f, 5 )
        .Rod( LEATHER, At( 0, -8, 1 ), At( 0, 8, 1 ), 1 );
}

// They hang from the fist along its z.
Thing Bucket()
{
    // One profile makes both the inside and the outside: from the inner floor at 20 back to the
    // rim at 0, across its edge, and on to the outer bottom at 24. Running backward turns the
    // inner wall's faces inward, and the first ring's lid becomes the floor, seen through the
    // opening. The two rods go from the fist to the rim.
    return Workbench()
        .Lathe( STEEL, At( 0, 0, 11 ), FORWARD, { { 20, 9.5f }, { 0, 12 }, { 0, 12.5f }, { 24, 9.5f } }, 10 )
        .Rod( BLUED, {}, At( 0, 12, 11 ), 0.4f, 4 )
        .Rod( BLUED, {}, At( 0, -12, 11 ), 0.4f, 4 );
}

Thing Crate()
{
    // The band is deeper than the box, from z 0.5 to 27.5 against 3 to 27, and so stands out
    // towards the fist.
    return Workbench().Box( BEECH, At( 0, 0, 15 ), { 20, 38, 24 } ).Box( LEATHER, At( 0, 0, 14 ), { 20.6f, 3, 27 } );
}

// Held from below, knuckles up: so they look along the fist's y.
Thing Binoculars()
{
    Workbench xBench;
    // Both barrels lie left of the origin or nearly so, with their middle at -5, where the bridge
    // is: the right fist holds the right one.
    for ( const float fRight : { -1.8f, -8.2f } )
    {
        xBench.Lathe( BAKELITE, At( fRight, 0, -8 ), FORWARD, { { 0, 1.5f }, { 3, 1.5f }, { 3.5f, 2.6f }, { 9, 2.6f }, { 14, 2.2f } } );
        xBench.Rod( GLASS, At( fRight, 0, 5 ), At( fRight, 0, 6.1f ), 1.8f );
    }
    // Built along z like the other things, then tilted as a whole. The turn must come last, since
    // it moves only what is already on the bench.
    return xBench.Box( BLUED, At( -5, 0.5f, -2 ), { 4, 1.4f, 5 } ).Move( {}, Turn( 0, 80 ) );
}

Thing FirstAidTin()
{
    // The linen is 0.3 cm taller and deeper than the tin, so its stripe shows on the top, the
    // bottom, the front and the back.
    return Workbench().Box( OLIVE_PAINT, {}, { 16, 6, 11 } ).Box( LINEN, {}, { 4, 6.3f, 11.3f } );
}

Thing Cartridges( int iCount )
{
    Workbench xBench;
    // The row is centred on the origin: five cartridges stand at -2.6, -1.3, 0, 1.3 and 2.6.
    // Halving as a float keeps an even count centred too.
    for ( int i = 0; i < iCount; ++i )
        xBench.Lathe( BRASS, At( 1.3f * ( float( i ) - float( iCount - 1 ) / 2 ), 0, -4 ), FORWARD, { { 0, 0.6f }, { 5.5f, 0.55f }, { 8, 0 } }, 4 );
    // The clip grows with the count and is a little wider than the spacing: 6.75 cm for five.
    return xBench.Box( STEEL, At( 0, 0, -3.5f ), { 1.35f * float( iCount ), 1.4f, 0.8f } );
}

// The patch of ground on which a man stands in the menus.
Thing Knoll()
{
    // The first two rings have the same height, so the flat top is part of the grid, with a share
    // of the panel, and lies at height 0. Both stones start above the ground and are turned
    // downward into it, so that their undersides are hidden.
    return Workbench()
        .Lathe( TURF, {}, DOWN, { { 0, 0 }, { 0, 40 }, { 3, 62 }, { 10, 76 } }, 14 )
        .Lathe( STONE, At( 42, 8, -22 ), At( 0.2f, -1, 0.1f ), { { 0, 4 }, { 4, 10 }, { 12, 12 } }, 6 )
        .Lathe( STONE, At( -45, 3, 26 ), At( -0.1f, -1, 0.3f ), { { 0, 2 }, { 3, 6 }, { 8, 7 } }, 6 );
}

Thing Headphones()
{
    Workbench xBench;
    for ( const Side eSide : BOTH_SIDES )
    {
        // OnSide mirrors both ends, so one set of numbers serves both ears.
        xBench.Rod( BAKELITE, OnSide( eSide, At( 7.5f, -6, -1 ) ), OnSide( eSide, At( 10.5f, -6, -1 ) ), 3.6f, 8 );
        xBench.Rod( STEEL, OnSide( eSide, At( 10, -4, -1 ) ), OnSide( eSide, At( 8.2f, 6.5f, -1 ) ), 0.5f, 4 );
        // The upper end lies in the middle and is not mirrored, so the halves of the band meet
        // there.
        xBench.Rod( STEEL, OnSide( eSide, At( 8.2f, 6.5f, -1 ) ), At( 0, 10.2f, -1 ), 0.5f, 4 );
    }
    return xBench;
}

// Returns a bench, because the larger packs with a roll on top add that roll afterwards.
Workbench Pack( Stuff eStuff, float fHalfWidth, float fHalfHeight, float fDepth )
{
    // The first slice lies 1 cm inside the wearer's back, so that no gap opens. The straps follow
    // the pack's size: a half width of 13 puts them 5.2 cm off the middle, half sunk into the
    // outer face.
    return Workbench()
        .Carve( eStuff, { { -1, 0, fHalfWidth * 0.9f, fHalfHeight * 0.9f }, { fDepth * 0.6f, 0, fHalfWidth, fHalfHeight }, { fDepth, -1, fHalfWidth * 0.8f, fHalfHeight * 0.75f } }, 0.7f )
        .Box( LEATHER, At( -fHalfWidth * 0.4f, -1, fDepth ), { 1.6f, fHalfHeight * 1.4f, 0.6f } )
        .Box( LEATHER, At( fHalfWidth * 0.4f, -1, fDepth ), { 1.6f, fHalfHeight * 1.4f, 0.6f } );
}

Thing Radio()
{
    // The dark panel stands half a centimetre out of the case, and the aerial rises to 80 cm.
    return Workbench()
        .Box( OLIVE_PAINT, At( 0, 0, 6.5f ), { 26, 32, 14 } )
        .Box( BAKELITE, At( 0, 6, 13.5f ), { 18, 10, 1 } )
        .Rod( BLUED, At( 9, 16, 7 ), At( 10, 80, 10 ), 0.4f, 4 );
}

// Only the iris: the white is painted on the face.
template <Stuff IRIS> Thing Eye()
{
    // EYE_RADIUS is in metres, hence the 100. The iris starts 0.03 cm in front of the eyeball, so
    // that it does not flicker against the painted white, and bulges to a tip at 0.16.
    return Workbench().Lathe( IRIS, FORWARD * ( EYE_RADIUS * 100 ), FORWARD, { { 0.03f, 0.5f }, { 0.16f, 0 } } );
}

// The cock on the church: it turns about its rod, and its beak is its muzzle.
Thing Vane()
{
    // The upright rod must stay on the origin, since the vane turns about it. The bird's slices
    // run from the tail at -26 to the beak at 32, and its leg reaches up to height 10, into the
    // body.
    return Workbench()
        .Rod( BLUED, At( 0, -20, 0 ), At( 0, 8, 0 ), 2.2f )
        .Rod( BRASS, At( 0, 0, -62 ), At( 0, 0, 66 ), 1.4f, 4 )
        .Lathe( BRASS, At( 0, 0, 62 ), FORWARD, { { 0, 6 }, { 16, 0 } }, 4 )
        .Carve( BRASS, { { -58, 0, 0.5f, 9 }, { -40, 0, 0.5f, 6 } }, 0 )
        .Carve( BRASS, { { -26, 34, 1, 12 }, { -16, 26, 1.6f, 13 }, { -4, 17, 3, 9 }, { 10, 19, 3, 10 }, { 18, 30, 1.8f, 9 }, { 23, 40, 1.8f, 5 }, { 32, 39, 0.4f, 0.6f } }, 0.3f )
        .Box( BRASS, At( 0, 47, 22 ), { 0.8f, 6, 8 } )
        .Rod( BRASS, {}, At( 0, 10, 2 ), 1.2f, 4 )
        .Muzzle( 0, 66 );
}

// What is to be turned hangs on its muzzle.
Thing Pivot()
{
    // The muzzle is 1 cm along z from the middle of the rod.
    return Workbench().Rod( BLUED, At( 0, -2, 0 ), At( 0, 2, 0 ), 2, 4 ).Muzzle( 0, 1 );
}

// It streams along z from its pole.
Thing Pennant()
{
    // The slices' heights swing between -2 and 3, which gives the cloth its wave, while it tapers
    // from 48 cm tall to 4 over its 190.
    return Workbench().Carve( BLOOD, { { 0, 0, 0.8f, 24 }, { 60, 2, 0.8f, 20 }, { 120, -2, 0.6f, 13 }, { 190, 3, 0.3f, 2 } }, 0 );
}

// A captureless lambda converts to this function pointer only if it returns exactly Thing. Those
// that end in a bench therefore need "-> Thing", while those that call a function returning Thing
// do not. A maker with parameters needs a lambda as well.
constexpr ThingMaker s_axThings[] =
{
    { "springfield",            ScopedRifle<WALNUT> },
    { "nagan_scope mauser_scope", ScopedRifle<BEECH> },
    { "nagan",                  []() -> Thing { return Rifle<BEECH>(); } },
    { "mauser",                 []() -> Thing { return Rifle<WALNUT>(); } },
    { "machgun",                DrumGun },
    { "MP40",                   StickMagazineGun },
    { "MG42",                   []() -> Thing { return MachineGun( BAKELITE ).Rod( OLIVE_PAINT, At( -7, 2, 10 ), At( -7, 2, 19 ), 5.5f, 8 ); } },
    { "dp28",                   []() -> Thing { return MachineGun( BEECH ).Rod( BLUED, At( 0, 9, 26 ), At( 0, 11, 26 ), 12, 12 ); } },
    { "P38",                    [] { return Pistol( 17 ); } },
    { "luger",                  [] { return Pistol( 20 ); } },
    { "Knife",                  Knife },
    { "rocketlauncher1",        [] { return Launcher( SAND_PAINT, 2.4f, 45, 36 ); } },
    { "rocketlauncher2",        [] { return Launcher( OLIVE_PAINT, 4.4f, 65, 70 ); } },
    { "FaustRocket",            [] { return Rocket( 7 ); } },
    { "schreckrocket",          [] { return Rocket( 4 ); } },
    { "Pineapple tripbomb",     EggGrenade },
    { "stickgrenade",           [] { return StickGrenade( OLIVE_PAINT ); } },
    { "smokegrenade",           [] { return StickGrenade( STEEL ); } },
    { "tbomb",                  Charge },
    { "tnt",                    Dynamite },
    { "tripbomb_stake",         []() -> Thing { return Workbench().Lathe( BEECH, At( 0, 16, 0 ), DOWN, { { 0, 1.4f }, { 20, 1.4f }, { 28, 0 } }, 6 ); } },
    { "Rock",                   []() -> Thing { return Workbench().Carve( STONE, { { -3.5f, 0, 1.2f, 1.5f }, { -1.5f, 0.3f, 2.6f, 3.2f }, { 2, -0.3f, 2.9f, 2.6f }, { 3.8f, 0.4f, 1.2f, 1 } }, 0.2f ); } },
    { "bucket",                 Bucket },
    { "foodcrate",              Crate },
    { "Binoculars",             Binoculars },
    { "smallmedkit",            FirstAidTin },
    { "bandage",                []() -> Thing { return Workbench().Rod( LINEN, At( -4, 0, 0 ), At( 4, 0, 0 ), 2.6f, 8 ); } },
    { "dogtag",                 []() -> Thing { return Workbench().Rod( STEEL, {}, UP * 0.3f, 2.5f, 8 ); } },
    { "landscape",              Knoll },
    { "ammo_belt",              [] { return Cartridges( 14 ); } },
    { "ammo_rifle",             [] { return Cartridges( 5 ); } },
    { "ammo_drum",              []() -> Thing { return Workbench().Rod( BLUED, {}, UP * 4.5f, 7, 10 ); } },
    { "ammo_dp28",              []() -> Thing { return Workbench().Rod( BLUED, {}, UP * 2, 12, 12 ); } },
    { "ammo_mp40",              []() -> Thing { return Workbench().Box( BLUED, {}, { 3.4f, 2.2f, 22 } ); } },
    { "ammo_pistol",            []() -> Thing { return Workbench().Box( BLUED, {}, { 3, 1.4f, 11 } ); } },
    { "gcap ghat",              []() -> Thing { return Workbench().Hat( GREY_CAP, FIELD_CAP ); } },
    { "ghat2",                  []() -> Thing { return Workbench().Hat( GREY_PEAKED_CAP, PEAKED_CAP ); } },
    { "ghelm ghelm2 sshelm",    []() -> Thing { return Workbench().Hat( GREY_HELMET, RIMMED_HELMET ); } },
    { "rcap rcap2 rhat",        []() -> Thing { return Workbench().Hat( EARTH_CAP, SIDE_CAP ); } },
    { "rhat3 ncap1 ncap2 ncap3 ncap4", []() -> Thing { return Workbench().Hat( EARTH_PEAKED_CAP, PEAKED_CAP ); } },
    { "rhelm1 rhelm2 rhelm3",   []() -> Thing { return Workbench().Hat( EARTH_HELMET, ROUND_HELMET ); } },
    { "rfurhat rhat1 rhat2 rhat4", []() -> Thing { return Workbench().Hat( FUR, FUR_HAT ); } },
    { "rhood",                  []() -> Thing { return Workbench().Hat( WOOL, WOOL_CAP ); } },
    { "headphones",             Headphones },
    { "vane",                   Vane },
    { "pennant",                Pennant },
    { "pivot",                  Pivot },
    { "rfpack1 rfpack2 rfpack4 rfpack5", []() -> Thing { return Pack( CANVAS, 4.5f, 6.5f, 5 ); } },
    { "rfpack6 rfpack8 rfpack9", []() -> Thing { return Pack( LEATHER, 5, 6, 4 ); } },
    { "backpack rback1 rback2 rback3 rback4 rback5 rback6 gback1 gback2", []() -> Thing { return Pack( CANVAS, 13, 15, 12 ); } },
    { "rback7 rback8 rback9 rback10 rback11 rback12 rback13 gback3 gback4",
                                []() -> Thing { return Pack( CANVAS, 13, 13, 10 ).Rod( STONE, At( -18, 16, 4 ), At( 18, 16, 4 ), 5, 8 ); } },
    { "backpackradio",          Radio },
    { "eye_green",              Eye<GREEN_IRIS> },
    { "eye_blue",               Eye<BLUE_IRIS> },
    { "eye_brown",              Eye<BROWN_IRIS> },
    { "eye_olive",              Eye<OLIVE_IRIS> },
    { "gore_entry_small",       []() -> Thing { return Workbench().Lathe( BLOOD, At( 0, 0, -0.6f ), FORWARD, { { 0, 0 }, { 0.6f, 2 }, { 1.2f, 0 } }, 6 ); } },
};

// fLength is measured from the butt at z -29 along a slightly rising axis. So 109 ends near z 80
// and height 6, where the full rifle has its muzzle, and 117 near 88 as for the machine guns. It
// must exceed 40, the place of the middle ring. Four sides suffice, and no muzzle is set.
Thing FarGun( Stuff eStuff, float fLength )
{
    return Workbench().Lathe( eStuff, At( 0, -3, -29 ), At( 0, 9, fLength ), { { 0, 4.6f }, { 40, 3.0f }, { fLength, 1.2f } }, 4 );
}

// Template arguments again, so that each hat is a plain function for the table.
template <Stuff STUFF, Headwear HEADWEAR> Thing FarHat()
{
    return Workbench().Hat( STUFF, HEADWEAR, DISTANT );
}

// Adjacent literals are joined without a blank, so the one that ends the first line must stay, or
// "rback13" and "gback1" would become one name.
constexpr char PACKS[] = "backpack rback1 rback2 rback3 rback4 rback5 rback6 rback7 rback8 rback9 rback10 rback11 rback12 rback13 "
                         "gback1 gback2 gback3 gback4";

// The levels of one thing stand in the order of their distances.
constexpr FarThingMaker s_axFarThings[] =
{
    { "far_rifle",          "springfield nagan_scope mauser_scope nagan mauser", 14, [] { return FarGun( WALNUT, 109 ); } },
    { "far_machine_pistol", "machgun MP40",                                      14, [] { return FarGun( BLUED, 82 ); } },
    { "far_machine_gun",    "MG42 dp28",                                         14, [] { return FarGun( BLUED, 117 ); } },
    { "far_grey_cap",       "gcap ghat ghat2",                                   18, FarHat<GREY_CAP, FIELD_CAP> },
    { "far_grey_helmet",    "ghelm ghelm2 sshelm",                               18, FarHat<GREY_HELMET, RIMMED_HELMET> },
    { "far_earth_cap",      "rcap rcap2 rhat rhat3 ncap1 ncap2 ncap3 ncap4 rhood", 18, FarHat<WOOL, WOOL_CAP> },
    { "far_earth_helmet",   "rhelm1 rhelm2 rhelm3",                              18, FarHat<EARTH_HELMET, ROUND_HELMET> },
    { "far_fur_hat",        "rfurhat rhat1 rhat2 rhat4",                         18, FarHat<FUR, FUR_HAT> },
    { "far_pack",           PACKS,                                               14, []() -> Thing { return Workbench().Box( CANVAS, At( 0, 0, 5 ), { 24, 27, 11 } ); } },
    { "unseen",             "eye_green eye_blue eye_brown eye_olive",            8,  nullptr },
    { "unseen",             "gore_entry_small",                                  19, nullptr },
};
// clang-format on
}

// The span refers to a constant table that lasts as long as the program. Check m_pfnMake before
// calling it: it is null for what goes unseen.
std::span<const FarThingMaker> GetFarThings()
{
    return s_axFarThings;
}

// Here each entry has a maker.
std::span<const ThingMaker> GetThings()
{
    return s_axThings;
}
}
