/*
 * Builds the vehicles' models in code from boxes, rods, turned profiles and carved bodies, one
 * function to a vehicle, and hands them all out through MakeModels. Each function starts a Model
 * with its game type and paint, fills Workbenches with parts, adds these to joints and sets the
 * marks, seats and solid boxes that the vehicle needs. At takes right, up and ahead, and points
 * are the whole vehicle's even for parts on a joint. A joint has to be made before anything can
 * hang on it, as Joint returns the number that parts, marks and further joints take. AddLorry and
 * SteeringWheel hold what several vehicles share.
 */
#include "Vehicles/Content_VehicleShapes.h"

namespace Content_Vehicles
{
namespace
{
// Joints that are used without a call of Joint. The others are made by the functions below and
// hang on HULL, directly or through one another.
constexpr int CHASSIS = Model::CHASSIS, HULL = Model::HULL;
constexpr Mireo_Vector_3 AHEAD = At( 0, 0, 1 ), UPWARDS = At( 0, 1, 0 );
constexpr float SQUARE = 0.9f;

// With its column. A plate in place of the rim would shield the driver's chest.
Workbench SteeringWheel( const Mireo_Vector_3& xHub, const Mireo_Vector_3& xFoot )
{
    constexpr float RADIUS = 18;
    // Has to stay even: the spoke joins corner 0 to corner STRETCHES / 2, which is opposite only
    // then.
    constexpr int STRETCHES = 10;
    // At right angles to the column, so the rim is tilted as the column is. It has length 1, and
    // the rim is round, only while hub and foot have the same sideways place, as in all the calls
    // here.
    const Mireo_Vector_3 xUp = Mireo_Vector_3::CrossProduct( ( xFoot - xHub ).Normalised(), At( 1, 0, 0 ) );
    // Corner i of the rim, on a circle round the hub. With 10 stretches the corners are 36 degrees
    // apart, and corner 10 falls on corner 0 again, which closes the ring without a special case.
    const auto fnRim = [&]( int i ) {
        const float fAngle = Mireo_Maths::Deg360 * float( i ) / STRETCHES;
        return xHub + ( At( std::cos( fAngle ), 0, 0 ) + xUp * std::sin( fAngle ) ) * RADIUS;
    };
    Workbench x;
    // The column, then one spoke right across the wheel, 36 long.
    x.Rod( BLUED, xHub, xFoot, 1.5f, 4 ).Rod( BLUED, fnRim( 0 ), fnRim( STRETCHES / 2 ), 1, 4 );
    for ( int i = 0; i < STRETCHES; ++i )
        x.Rod( BAKELITE, fnRim( i ), fnRim( i + 1 ), 1.5f, 4 );
    return x;
}

// clang-format off

// Frame, bonnet and a cab without glass, which the truck and the launcher share.
void AddLorry( Model& x, Stuff ePaint )
{
    // A Box has its middle and its whole size: the frame, at -50 and 730 long, ends at 315, where
    // the bumper's back is. A Carve has stations from back to front, each with its place along the
    // vehicle, the height of its middle, half its width and half its height.
    x.Add( HULL, Workbench()
        .Box( BLUED, At( 0, 78, -50 ), { 90, 18, 730 } )
        .Box( BEECH, At( 0, 95, -205 ), { 80, 17, 420 } )
        .Box( BLUED, At( 0, 72, 320 ), { 210, 13, 10 } )
        .Carve( ePaint, { { 175, 135, 62, 45 }, { 290, 130, 46, 42 }, { 312, 124, 36, 36 } }, 0.7f )
        .Box( BLUED, At( 0, 124, 313 ), { 50, 56, 4 } )
        .Box( ePaint, At( 0, 124, 314 ), { 4, 60, 5 } )
        .Box( ePaint, At( 0, 155, 312 ), { 60, 6, 8 } )
        .Box( ePaint, At( 0, 96, 100 ), { 196, 10, 160 } )
        .Box( ePaint, At( 0, 140, 176 ), { 196, 84, 10 } )
        .Box( ePaint, At( 0, 174, 22 ), { 196, 150, 6 } )
        .Carve( ePaint, { { 18, 252, 98, 7 }, { 150, 253, 98, 8 }, { 178, 248, 92, 3 } }, SQUARE )
        .Box( ePaint, At( 0, 215, 173 ), { 6, 70, 5 }, -6 )
        .Box( LEATHER, At( 0, 124, 56 ), { 180, 46, 62 } )
        .Carve( BLUED, { { 200, 133, 60, 10 }, { 270, 131, 50, 10 } }, SQUARE ) );
    // The hub is above and behind the foot, so that the wheel leans towards the driver on seat 0,
    // who has the same sideways place, -48.
    x.Add( HULL, SteeringWheel( At( -48, 185, 129 ), At( -48, 150, 172 ) ) );
    // Parts of a pair are given for the right side alone, at positive x. Five plates make the
    // mudguard, bent round the wheel at 245: a positive angle lowers a plate's front end and a
    // negative one raises it, so they go from 65 at the front through 0 on top to -46 behind.
    x.AddPair( HULL, Workbench()
        .Box( ePaint, At( 95, 215, 172 ), { 7, 70, 7 }, -6 )
        .Box( ePaint, At( 95, 174, 36 ), { 6, 150, 26 } )
        .Box( ePaint, At( 86, 71, 303 ), { 46, 4, 38 }, 65 )
        .Box( ePaint, At( 86, 97, 282 ), { 46, 4, 38 }, 33 )
        .Box( ePaint, At( 86, 108, 246 ), { 46, 4, 42 } )
        .Box( ePaint, At( 86, 97, 210 ), { 46, 4, 38 }, -33 )
        .Box( ePaint, At( 86, 74, 182 ), { 46, 4, 42 }, -46 )
        .Box( BLUED, At( 100, 62, 105 ), { 24, 4, 125 } )
        .Rod( BLUED, At( 44, 74, 62 ), At( 98, 61, 62 ), 2.5f, 4 )
        .Rod( BLUED, At( 44, 74, 148 ), At( 98, 61, 148 ), 2.5f, 4 )
        .Box( BLUED, At( 38, 60, -225 ), { 8, 20, 210 } )
        .Rod( BLUED, At( 94, 172, 172 ), At( 122, 172, 176 ), 1, 4 )
        .Box( BLUED, At( 124, 172, 176 ), { 14, 20, 3 } )
        .Lathe( ePaint, At( 72, 113, 272 ), AHEAD, { { 0, 3 }, { 8, 11 }, { 16, 12 } } )
        .Rod( LINEN, At( 72, 113, 288 ), At( 72, 113, 290 ), 10, 8 ) );
    // The doors are no pair, since each needs a joint of its own to open by itself. The hinge is
    // at the front edge: the panel's middle is at 110 and it is 120 long, so it ends at 170.
    x.Add( x.Joint( LEFT_DOOR, HULL, At( -96, 140, 170 ) ), Workbench().Box( ePaint, At( -96, 138, 110 ), { 5, 78, 120 } ).Box( STEEL, At( -100, 160, 62 ), { 3, 3, 14 } ) );
    x.Add( x.Joint( RIGHT_DOOR, HULL, At( 96, 140, 170 ) ), Workbench().Box( ePaint, At( 96, 138, 110 ), { 5, 78, 120 } ).Box( STEEL, At( 100, 160, 62 ), { 3, 3, 14 } ) );
    x.Axle( "frontwheel", 86, 245, true ).Axle( "backwheel", 92, -270 );
    // A seat's first point is well below the cushion, not on it: here 100, while the cushion's top
    // is at 124 + 23 = 147. The second is on the ground beside the vehicle. Keep the difference
    // when a cushion moves, or the man sinks in or floats.
    x.Seat( 0, At( -48, 100, 72 ), At( -165, 0, 90 ) ).Seat( 1, At( 48, 100, 72 ), At( 165, 0, 90 ) );
    x.Solid( At( 0, 110, -45 ), { 226, 190, 755 } ).Fumes( At( 0, 175, 200 ), At( 55, 55, -400 ), 92, -320 );
}

Model Truck()
{
    Model x( TOVAK_VEHICLE_OPEL, OLIVE_PAINT );
    AddLorry( x, OLIVE_PAINT );
    // The bed reaches from -420 to 10, and the sides, posts and tailgate below are set to these
    // ends.
    x.Add( HULL, Workbench().Box( BEECH, At( 0, 108, -205 ), { 228, 10, 430 } ).Box( OLIVE_PAINT, At( 0, 150, 8 ), { 228, 76, 6 } ) );
    // The canvas has a joint to itself, apart from the hoops, which stay on HULL. Its half width
    // of 114 is that of the bed, 228 across.
    x.Add( x.Joint( BURNS, HULL, {} ), Workbench().Carve( CANVAS, { { -110, 236, 114, 54 }, { -50, 234, 113, 53 }, { 10, 236, 114, 54 } }, 0.8f ) );
    // Hoops under the canvas: their tops, at 282, are below its top at 236 + 54 = 290, and all
    // three are between its ends at -110 and 10.
    for ( const float fForward : { -104.0f, -50.0f, 4.0f } )
    {
        x.Add( HULL, Workbench().Box( BLUED, At( 0, 282, fForward ), { 160, 4, 4 } ) );
        x.AddPair( HULL, Workbench().Rod( BLUED, At( 80, 282, fForward ), At( 108, 256, fForward ), 2, 4 ).Rod( BLUED, At( 108, 256, fForward ), At( 110, 180, fForward ), 2, 4 ) );
    }
    // Boards 20 high at steps of 24, which leaves gaps of 4 between them.
    for ( const float fUp : { 124.0f, 148.0f, 172.0f } )
        x.AddPair( HULL, Workbench().Box( OLIVE_PAINT, At( 112, fUp, -205 ), { 4, 20, 430 } ) );
    for ( const float fForward : { -412.0f, -310.0f, -210.0f, -110.0f, 0.0f } )
        x.AddPair( HULL, Workbench().Box( BLUED, At( 115, 145, fForward ), { 4, 82, 7 } ) );
    x.AddPair( HULL, Workbench().Box( BEECH, At( 91, 156, -260 ), { 42, 5, 300 } ).Box( OLIVE_PAINT, At( 92, 102, -270 ), { 44, 4, 120 } ) );
    // Hinged at its foot: the gate's middle is at 146 and it is 68 high, so its lower edge is at
    // 112.
    x.Add( x.Joint( TAILGATE, HULL, At( 0, 112, -420 ) ), Workbench().Box( OLIVE_PAINT, At( 0, 146, -420 ), { 224, 68, 5 } ) );
    x.AddPair( HULL, Workbench().Box( BLOOD, At( 92, 100, -420 ), { 12, 8, 4 } ).Box( BLUED, At( 92, 77, -345 ), { 40, 54, 2 } ) );
    x.Add( HULL, Workbench().Rod( BLUED, At( 68, 65, -110 ), At( 92, 65, -110 ), 40, 12 ).Rod( OLIVE_PAINT, At( 90, 65, -110 ), At( 94, 65, -110 ), 24, 10 ) );
    x.Mark( "fueltanks", HULL, At( -88, 67, -70 ) );
    // Seats 0 and 1 are in the cab, from AddLorry, so the benches begin with 2. Even numbers sit
    // on the left and odd ones on the right.
    for ( int iSeat = 2; iSeat < 8; ++iSeat )
    {
        const float fSide = iSeat % 2 ? 1.0f : -1.0f;
        // The whole-number division gives both men of a row the same 1, 2 or 3. Seat 5 is on the
        // right in row 2, at -90 - 170 = -260, and its place on the ground is 60 to the right
        // behind the tailgate, so that no two men share one. The two sides are turned opposite
        // ways by a quarter.
        x.Seat( iSeat, At( fSide * 76, 113, -90.0f - 85.0f * float( iSeat / 2 ) ), At( fSide * 30 * float( iSeat / 2 ), 0, -500 ), fSide * -90 );
    }
    return x;
}

Model Launcher()
{
    Model x( TOVAK_VEHICLE_BM13, OLIVE_PAINT );
    AddLorry( x, OLIVE_PAINT );
    // A second rear axle, ahead of the one at -270 that AddLorry has made; it needs a name of its
    // own.
    x.Axle( "backwheelm", 92, -165 ).Add( HULL, Workbench().Box( OLIVE_PAINT, At( 0, 104, -205 ), { 210, 10, 420 } )
        .Rod( BLUED, At( -101, 286, -40 ), At( 101, 286, -40 ), 4, 4 ) );
    // The posts hold the rails up at two heights, 215 at the back and 290 in front, which is what
    // a slope of 15 degrees needs over the 280 between them.
    x.AddPair( HULL, Workbench().Rod( BLUED, At( 70, 108, -320 ), At( 70, 215, -320 ), 6 ).Rod( BLUED, At( 70, 108, -160 ), At( 70, 290, -40 ), 6 ) );
    // Four places to a side, 28 apart; as the first is 14 from the middle, the eight rails are
    // evenly spaced across it too. The rockets have the rails' slope and lie on top: at -240 a
    // rail's middle is at about 241 and the rocket's at 255, which is half the rail's height, 7,
    // and the rocket's radius, 7. Change the angle and both ends of the rod have to follow.
    for ( const float fRight : { 14.0f, 42.0f, 70.0f, 98.0f } )
        x.AddPair( HULL, Workbench().Box( BLUED, At( fRight, 265, -150 ), { 6, 14, 520 }, -15 ).Rod( STEEL, At( fRight, 216, -385 ), At( fRight, 255, -240 ), 7 ) );
    return x;
}

Model Tank()
{
    constexpr Stuff PAINT = OLIVE_PAINT;
    Model x( TOVAK_VEHICLE_TIGER, PAINT );
    // Tracks is not given these sizes, so they are set before it, as the other models do with
    // their wheels and tracks.
    x.m_fTrackLength = 690;
    x.m_fTrackHeight = 112;
    x.m_fTrackWidth = 70;
    x.Tracks( 152, -40, 7 );
    x.Add( HULL, Workbench()
        .Box( PAINT, At( 0, 85, -45 ), { 228, 80, 630 } )
        .Box( PAINT, At( 0, 156, -80 ), { 350, 66, 580 } )
        .Box( PAINT, At( 0, 122, 252 ), { 228, 10, 100 }, 16 )
        .Box( PAINT, At( 0, 82, 284 ), { 228, 66, 24 }, 22 )
        .Box( BLUED, At( -70, 164, 212 ), { 56, 22, 6 } )
        .Rod( PAINT, At( 70, 160, 208 ), At( 70, 160, 222 ), 17, 8 ) );
    x.AddPair( HULL, Workbench()
        .Box( PAINT, At( 156, 121, -40 ), { 82, 4, 670 } )
        .Box( BLUED, At( 105, 190, -280 ), { 90, 4, 130 } )
        .Rod( PAINT, At( 95, 188, 160 ), At( 95, 195, 160 ), 28, 10 )
        .Rod( BLUED, At( 60, 120, -378 ), At( 60, 212, -378 ), 13, 8 )
        .Box( PAINT, At( 60, 148, -394 ), { 40, 62, 4 } )
        .Rod( BLUED, At( 178, 168, -300 ), At( 178, 168, 120 ), 2.5f, 4 )
        .Rod( BEECH, At( 120, 192, 20 ), At( 120, 192, 150 ), 2.5f, 4 )
        .Box( BLUED, At( 120, 192, 168 ), { 22, 3, 30 } )
        .Box( PAINT, At( 170, 116, 318 ), { 54, 4, 60 }, 24 )
        .Box( PAINT, At( 170, 116, -398 ), { 54, 4, 50 }, -24 )
        .Rod( BLUED, At( 150, 198, 196 ), At( 150, 198, 210 ), 9, 8 ) );

    // A chain: the turret turns the mantlet, the mantlet raises the barrel, and the barrel alone
    // slides back. A part moves with the joint it is added to and with those above it.
    const int iTurret = x.Joint( TURRET, HULL, At( 0, 190, 0 ) ), iMantlet = x.Joint( BARREL, iTurret, At( 0, 240, 105 ) );
    // The hatch hangs on the turret. Its hinge is at the back edge of the lid, whose middle is at
    // -48 and radius 33, so at about -82.
    const int iBarrel = x.Joint( RECOILS, iMantlet, At( 0, 240, 105 ) ), iHatch = x.Joint( HATCH, iTurret, At( -48, 303, -82 ) );
    x.Add( iTurret, Workbench()
        .Lathe( PAINT, At( 0, 189, -15 ), UPWARDS, { { 0, 124 }, { 84, 120 }, { 92, 100 } }, 12 )
        .Box( PAINT, At( 0, 232, 62 ), { 176, 82, 100 } )
        .Box( PAINT, At( 0, 240, -152 ), { 140, 48, 44 } )
        .Box( BLUED, At( 0, 265, -152 ), { 136, 3, 40 } )
        .Rod( PAINT, At( -48, 278, -48 ), At( -48, 301, -48 ), 40, 10 )
        .Rod( BLUED, At( -48, 288, -48 ), At( -48, 293, -48 ), 41, 10 )
        .Rod( PAINT, At( 52, 280, -20 ), At( 52, 287, -20 ), 26, 8 ) );
    for ( const float fForward : { -62.0f, -26.0f, 10.0f } )
        x.AddPair( iTurret, Workbench().Box( PAINT, At( 118, 238, fForward ), { 20, 54, 26 } ) ); // spare links
    x.Add( iHatch, Workbench().Rod( PAINT, At( -48, 301, -48 ), At( -48, 307, -48 ), 33, 10 ) );
    x.Add( iMantlet, Workbench().Box( PAINT, At( 0, 238, 118 ), { 160, 66, 22 } ).Rod( PAINT, At( 0, 240, 125 ), At( 0, 240, 215 ), 17, 8 ) );
    // The profile has pairs of distance along the axis and radius; the step from 8 to 14 is the
    // thick end of the barrel. It stops at 150 + 325 = 475, and the dark disc comes out 1 beyond
    // it to show as the bore.
    x.Add( iBarrel, Workbench().Lathe( PAINT, At( 0, 240, 150 ), AHEAD, { { 0, 12 }, { 150, 10 }, { 285, 8 }, { 288, 14 }, { 325, 14 } } )
                               .Rod( BLUED, At( 0, 240, 474 ), At( 0, 240, 476 ), 8, 8 ) );
    // The inner call makes the joint that turns, and its number is the parent of the one that
    // pitches. Both have the same pivot, where the gun enters the hull.
    const int iGun = x.Joint( GUN_PITCHES, x.Joint( GUN_TURNS, HULL, At( 70, 160, 218 ) ), At( 70, 160, 218 ) );
    x.Add( iGun, Workbench().Rod( BLUED, At( 70, 160, 218 ), At( 70, 160, 275 ), 3 ) );

    // The muzzle's mark is on the mantlet and not on the barrel, so it follows the aim but stays
    // in place in the recoil. It is at 480, just clear of the barrel's end at 475.
    x.Mark( "muz", iMantlet, At( 0, 240, 480 ) ).Mark( "muz2", iGun, At( 70, 160, 278 ) ).Mark( "escape", iTurret, At( -48, 283, -48 ) );
    x.Mark( "drum", HULL, At( -20, 218, -330 ) ).Mark( "viewer", HULL, At( -70, 164, 215 ) ).Mark( "exhaust2", HULL, At( -60, 218, -384 ), Turn( 180, -60 ) );
    // All five sit at one point inside the hull. Only their places on the ground differ: even
    // seats on the left, odd ones on the right, each row 90 further back, so seat 4 is at -260 and
    // -180.
    for ( int iSeat = 0; iSeat < 5; ++iSeat )
        x.Seat( iSeat, At( 0, 60, 0 ), At( iSeat % 2 ? 260 : -260, 0, -90 * float( iSeat / 2 ) ) );
    // Hull and turret as two boxes that meet at a height of 190, for 100 + 90 and 235 - 45 are the
    // same.
    x.Solid( At( 0, 100, -45 ), { 376, 180, 690 } ).Solid( At( 0, 235, -10 ), { 230, 90, 250 } );
    return x.Fumes( At( 0, 200, -220 ), At( 60, 218, -384 ), 152, -380 );
}

Model ArmouredCar()
{
    constexpr Stuff PAINT = SAND_PAINT;
    Model x( TOVAK_VEHICLE_GERMAN_ARMOUREDCAR, PAINT );
    x.m_fWheelRadius = 52;
    // Four axles, evenly spaced about the middle; the two in front are made as the front axles of
    // the other vehicles are.
    x.Axle( "frontwheel", 88, 215, true ).Axle( "frontwheelm", 88, 90, true ).Axle( "backwheelm", 88, -90 ).Axle( "backwheel", 88, -215 );
    x.Add( HULL, Workbench()
        .Carve( PAINT, { { -325, 125, 50, 28 }, { -250, 125, 84, 60 }, { 120, 128, 86, 70 }, { 215, 115, 76, 48 }, { 330, 105, 42, 14 } }, 0.8f )
        .Box( BLUED, At( 0, 186, -190 ), { 80, 8, 110 }, -2 )
        .Rod( STEEL, At( 60, 180, -100 ), At( 60, 315, -120 ), 1, 4 )
        .Rod( BLUED, At( 0, 140, -322 ), At( 0, 140, -338 ), 46, 12 )
        .Rod( PAINT, At( 0, 140, -336 ), At( 0, 140, -341 ), 28, 10 ) );
    x.AddPair( HULL, Workbench()
        .Box( PAINT, At( 84, 135, 96 ), { 6, 62, 54 } )
        .Box( BLUED, At( 89, 140, 78 ), { 3, 3, 12 } )
        .Box( OLIVE_PAINT, At( 90, 134, -150 ), { 20, 36, 28 } )
        .Box( OLIVE_PAINT, At( 90, 134, -184 ), { 20, 36, 28 } )
        .Box( PAINT, At( 86, 113, 0 ), { 36, 6, 540 } )
        .Box( PAINT, At( 86, 99, 288 ), { 36, 6, 50 }, 38 )
        .Box( PAINT, At( 86, 99, -288 ), { 36, 6, 50 }, -38 )
        .Box( OLIVE_PAINT, At( 92, 92, 0 ), { 22, 40, 62 } )
        .Box( BLUED, At( 28, 178, 168 ), { 30, 8, 10 }, 20 )
        .Rod( LINEN, At( 72, 126, 262 ), At( 72, 126, 274 ), 9, 8 ) );
    // The gun hangs on the turret and so turns with it. There is no joint for recoil here, and the
    // muzzle's mark can be on the gun itself.
    const int iTurret = x.Joint( TURRET, HULL, At( 0, 195, 20 ) ), iGun = x.Joint( BARREL, iTurret, At( 0, 224, 72 ) );
    x.Add( iTurret, Workbench().Lathe( PAINT, At( 0, 192, 20 ), UPWARDS, { { 0, 74 }, { 58, 52 } } ).Rod( PAINT, At( 0, 250, 8 ), At( 0, 257, 8 ), 28, 8 ) );
    // The barrel ends at 88 + 95 = 183, and the mark is at 186, just in front.
    x.Add( iGun, Workbench().Box( PAINT, At( 0, 224, 80 ), { 44, 26, 20 } ).Lathe( BLUED, At( 0, 224, 88 ), AHEAD, { { 0, 6 }, { 40, 6 }, { 42, 3 }, { 95, 3 } } ) );
    x.Mark( "muz", iGun, At( 0, 224, 186 ) ).Seat( 0, At( 0, 55, 60 ), At( -170, 0, 0 ) );
    return x.Solid( At( 0, 105, 0 ), { 204, 180, 650 } ).Fumes( At( 0, 190, -170 ), At( 70, 120, -305 ), 88, -270 );
}

// Four barrels on a cross.
Model AntiAircraftGun()
{
    // Degrees; a negative pitch points upwards, as with the launcher's rails. The barrels are
    // modelled already raised.
    constexpr float RAISED = -40;
    Model x( TOVAK_VEHICLE_AAGUN, OLIVE_PAINT );
    // The cross is on CHASSIS and the mount, shield and seats are on HULL, so that the gun can
    // move while its feet stay.
    x.Add( CHASSIS, Workbench().Box( OLIVE_PAINT, At( 0, 14, 0 ), { 370, 18, 30 } ).Box( OLIVE_PAINT, At( 0, 14, 0 ), { 30, 18, 370 } ) );
    x.AddPair( CHASSIS, Workbench().Rod( BLUED, At( 175, 0, 0 ), At( 175, 30, 0 ), 18, 8 ) );
    x.Add( HULL, Workbench().Lathe( OLIVE_PAINT, At( 0, 22, -10 ), UPWARDS, { { 0, 70 }, { 14, 120 }, { 20, 120 } }, 12 )
                            .Box( OLIVE_PAINT, At( 0, 100, 10 ), { 56, 120, 64 } ).Box( BLUED, At( 0, 136, 0 ), { 76, 44, 44 } ).Box( LEATHER, At( 0, 86, -98 ), { 40, 6, 36 } )
                            .Rod( OLIVE_PAINT, At( 0, 40, -98 ), At( 0, 84, -98 ), 4 ) );
    x.AddPair( HULL, Workbench().Box( OLIVE_PAINT, At( 92, 115, 62 ), { 78, 140, 3 }, -14 ).Box( LEATHER, At( 88, 86, -42 ), { 36, 6, 36 } )
                                .Rod( OLIVE_PAINT, At( 88, 40, -42 ), At( 88, 84, -42 ), 4 )
                                .Rod( BLUED, At( 20, 115, 36 ), At( 70, 115, 62 ), 3, 4 )
                                .Rod( BLUED, At( 26, 120, -40 ), At( 26, 120, -15 ), 2, 4 )
                                .Rod( BLUED, At( 24, 120, -40 ), At( 28, 120, -40 ), 16, 8 ) );

    // One joint for all four barrels, so they recoil together.
    const int iBarrels = x.Joint( RECOILS, HULL, At( 0, 150, 10 ) );
    // One name for each turn of the loop below; a fifth barrel would need a fifth name.
    const char* const aszMuzzles[] = { "muz", "muz1", "muz2", "muz3" };
    for ( int i = 0; i < 4; ++i )
    {
        // The lowest bit picks the side and the next one the row: 0 and 1 are the lower left and
        // right, 2 and 3 the upper ones, 32 higher and 22 further back.
        const Mireo_Vector_3 xBreech = At( i % 2 ? 40 : -40, i / 2 ? 160 : 128, i / 2 ? -14 : 8 ), xAim = Turn( 0, RAISED ).RotateVector( AHEAD );
        // Begins 40 behind the breech point and is 255 long, so it ends 215 in front of it. The
        // mark, at 218, is just clear of that and has the same pitch.
        x.Add( iBarrels, Workbench().Lathe( BLUED, xBreech - xAim * 40, xAim, { { 0, 10 }, { 85, 10 }, { 90, 4.5f }, { 235, 3.5f }, { 255, 7 } }, 6 ) );
        x.Mark( aszMuzzles[i], iBarrels, xBreech + xAim * 218, Turn( 0, RAISED ) );
    }
    x.Seat( 0, At( 0, 42, -88 ), At( 0, 0, -250 ) ).Seat( 1, At( 88, 42, -32 ), At( 240, 0, -70 ) ).Seat( 2, At( -88, 42, -32 ), At( -240, 0, -70 ) );
    return x.Solid( At( 0, 90, 0 ), { 250, 170, 220 } ).Mark( "smoke", HULL, At( 0, 130, 0 ) );
}

// A tripod; the gun is the one that soldiers carry.
Model Nest()
{
    // The legs meet here and the gun turns about it; it pitches about a point 8 higher.
    constexpr Mireo_Vector_3 HEAD = At( 0, 84, 0 );
    Model x( TOVAK_VEHICLE_NULL, OLIVE_PAINT );
    x.Add( HULL, Workbench().Rod( OLIVE_PAINT, HEAD, At( 0, 0, 70 ), 2.2f ).Rod( BLUED, At( 0, 72, 0 ), At( 0, 88, 0 ), 5 ).Box( OLIVE_PAINT, At( -18, 9, 8 ), { 11, 18, 34 } ) );
    // The back legs. The braces join the middles of the legs: halfway from the head to a back foot
    // is 14, 42, -35, and halfway to the front foot is 0, 42, 35.
    x.AddPair( HULL, Workbench().Rod( OLIVE_PAINT, HEAD, At( 28, 0, -70 ), 2.2f ).Rod( BLUED, At( 14, 42, -35 ), At( 0, 42, 35 ), 1.2f, 4 ).Box( BLUED, At( 28, 1, -70 ), { 9, 2, 9 } ) );
    const int iCradle = x.Joint( GUN_PITCHES, x.Joint( GUN_TURNS, HULL, HEAD ), At( 0, 92, 0 ) );
    x.Add( iCradle, Workbench().Box( OLIVE_PAINT, At( 0, 90, 0 ), { 10, 7, 56 } ).Box( OLIVE_PAINT, At( -12, 94, 4 ), { 14, 13, 16 } ) );
    // Where the carried gun goes. The mark is on the cradle, so the gun turns and pitches with it.
    return x.Mark( "gun", iCradle, At( 0, 94, -16 ) );
}

Model Car()
{
    Model x( TOVAK_VEHICLE_KUBELWAGEN, SAND_PAINT );
    x.m_fWheelRadius = 35;
    x.m_fWheelWidth = 20;
    x.Axle( "frontwheel", 82, 135, true ).Axle( "backwheel", 82, -125 );
    // Nose and tail are two carvings, for a single list of stations would run a body across the
    // open seats between -125 and 85.
    x.Add( HULL, Workbench().Box( BLUED, At( 0, 32, 0 ), { 140, 8, 330 } ).Box( SAND_PAINT, At( 0, 142, 88 ), { 142, 4, 4 } )
        .Carve( SAND_PAINT, { { 85, 72, 70, 38 }, { 205, 58, 58, 18 } }, SQUARE ).Carve( SAND_PAINT, { { -205, 58, 60, 20 }, { -125, 70, 70, 36 } }, SQUARE )
        .Rod( BLUED, At( 0, 92, 145 ), At( 0, 108, 149 ), 32, 10 )
        .Box( LEATHER, At( 0, 56, -92 ), { 130, 12, 48 } ).Box( LEATHER, At( 0, 82, -118 ), { 130, 46, 9 }, -10 )
        .Carve( CANVAS, { { -150, 108, 68, 11 }, { -128, 110, 68, 13 } }, SQUARE ) );
    x.Add( HULL, SteeringWheel( At( -34, 97, 53 ), At( -34, 80, 88 ) ) );
    x.AddPair( HULL, Workbench().Box( SAND_PAINT, At( 70, 122, 88 ), { 4, 40, 4 } ).Box( LEATHER, At( 34, 49, 0 ), { 50, 26, 48 } ).Box( LEATHER, At( 34, 82, -28 ), { 50, 48, 8 }, -10 )
        .Box( SAND_PAINT, At( 73, 60, -20 ), { 3, 4, 200 } ).Box( SAND_PAINT, At( 73, 80, -20 ), { 3, 4, 200 } ).Box( BLUED, At( 73, 68, -20 ), { 3, 64, 3 } )
        .Rod( LINEN, At( 60, 84, 188 ), At( 60, 84, 208 ), 8, 8 ).Box( SAND_PAINT, At( 70, 68, -20 ), { 4, 70, 212 } ).Box( SAND_PAINT, At( 84, 75, 135 ), { 30, 4, 84 } ).Box( SAND_PAINT, At( 84, 75, -125 ), { 30, 4, 84 } ) );
    // Odd seats are on the right, and from 2 on they are in the back row. Seat 0 is thus at -34,
    // behind the steering wheel.
    for ( int iSeat = 0; iSeat < 4; ++iSeat )
        x.Seat( iSeat, At( iSeat % 2 ? 34 : -34, 30, iSeat / 2 ? -80 : 10 ), At( iSeat % 2 ? 150 : -150, 0, iSeat / 2 ? -70 : 30 ) );
    return x.Solid( At( 0, 65, 0 ), { 190, 100, 410 } ).Fumes( At( 0, 100, -150 ), At( 40, 35, -205 ), 82, -160 );
}

Model Motorbike()
{
    Model x( TOVAK_VEHICLE_MOTORBIKE1, OLIVE_PAINT );
    x.m_fWheelRadius = 33;
    x.m_fWheelWidth = 12;
    // The motorbike's own middle is at -45 and the sidecar's at 40, so nothing here is a pair, and
    // its wheels are made one by one.
    x.Wheel( "frontwheel", -45, 100, true ).Wheel( "backwheel", -45, -55 ).Wheel( "sidewheel", 86, -35 );
    x.Add( HULL, Workbench().Box( BLUED, At( -45, 40, 20 ), { 36, 30, 56 } ).Rod( OLIVE_PAINT, At( -45, 78, 10 ), At( -45, 84, 62 ), 14, 8 )
        .Box( LEATHER, At( -45, 72, -25 ), { 28, 8, 64 } ).Rod( BLUED, At( -45, 33, 100 ), At( -45, 106, 66 ), 4 ).Rod( BLUED, At( -72, 106, 60 ), At( -18, 106, 60 ), 2 )
        .Rod( BLUED, At( -18, 106, 60 ), At( -8, 104, 34 ), 2 ).Rod( BLUED, At( -72, 106, 60 ), At( -82, 104, 34 ), 2 )
        .Rod( LINEN, At( -45, 92, 74 ), At( -45, 92, 92 ), 9, 8 ).Rod( BLUED, At( -66, 28, 20 ), At( -66, 30, -95 ), 4 ).Box( OLIVE_PAINT, At( -45, 69, -55 ), { 14, 4, 66 } )
        .Box( OLIVE_PAINT, At( -45, 69, 100 ), { 14, 4, 50 }, -12 ).Rod( BLUED, At( -30, 34, 15 ), At( 30, 34, 15 ), 3, 4 )
        .Rod( BLUED, At( -45, 98, 70 ), At( -45, 64, -60 ), 3.5f, 4 ).Rod( BLUED, At( -45, 92, 70 ), At( -45, 40, 44 ), 3.5f, 4 ).Rod( BLUED, At( -54, 70, -45 ), At( -54, 33, -55 ), 2, 4 ) );
    // Stations have no sideways place and a carving is made about the middle line, so the sidecar
    // is moved to the right afterwards.
    x.Add( HULL, Workbench().Carve( OLIVE_PAINT, { { -85, 50, 22, 18 }, { -40, 48, 32, 26 }, { 50, 46, 30, 24 }, { 105, 40, 10, 8 } } ).Move( At( 40, 0, 0 ) ) );
    x.Mark( "cap", HULL, At( -58, 82, 36 ) ).Seat( 0, At( -45, 26, -5 ), At( -135, 0, 0 ) ).Seat( 1, At( 40, 14, -25 ), At( 150, 0, 0 ) );
    return x.Solid( At( 10, 55, 20 ), { 165, 80, 220 } ).Fumes( At( -45, 80, 20 ), At( -60, 25, -80 ), 45, -85 );
}

Model Halftrack()
{
    Model x( TOVAK_VEHICLE_GHALFTRACK, SAND_PAINT );
    x.m_fTrackLength = 400;
    x.m_fTrackHeight = 88;
    x.m_fTrackWidth = 34;
    x.Axle( "frontwheel", 88, 245, true ).Tracks( 92, -95, 5 );
    x.Add( HULL, Workbench().Box( SAND_PAINT, At( 0, 72, -80 ), { 146, 50, 480 } ).Box( SAND_PAINT, At( 0, 160, 128 ), { 180, 70, 8 }, -25 )
                            .Carve( SAND_PAINT, { { 135, 108, 80, 46 }, { 320, 98, 56, 32 } }, 0.7f )
                            .Box( BLUED, At( 0, 72, 324 ), { 190, 12, 10 } ).Box( BLUED, At( 0, 100, 321 ), { 70, 40, 4 } ) );
    x.Add( HULL, SteeringWheel( At( -45, 139, 103 ), At( -45, 124, 136 ) ) );
    x.AddPair( HULL, Workbench().Box( LEATHER, At( 66, 122, -140 ), { 48, 8, 300 } ).Box( LEATHER, At( 45, 111, 50 ), { 44, 30, 44 } ).Box( LEATHER, At( 45, 146, 26 ), { 44, 44, 7 } )
                                .Box( BLUED, At( 42, 168, 130 ), { 46, 14, 4 }, -25 ).Box( SAND_PAINT, At( 86, 100, 245 ), { 40, 4, 100 } )
                                .Rod( BLUED, At( 72, 100, 290 ), At( 72, 122, 302 ), 2, 4 ).Rod( LINEN, At( 72, 128, 300 ), At( 72, 128, 308 ), 9, 8 ).Box( SAND_PAINT, At( 92, 142, -90 ), { 6, 92, 450 } ).Box( SAND_PAINT, At( 92, 96, -80 ), { 44, 4, 470 } ) );
    // The hinge is at the foot of the gate, as on the truck.
    x.Add( x.Joint( TAILGATE, HULL, At( 0, 98, -316 ) ), Workbench().Box( SAND_PAINT, At( 0, 142, -316 ), { 184, 90, 6 } ) );
    // Rows of two, 100 apart, from 55 in front to -245, where seat 6 is alone on the left. On the
    // ground they stand in a line behind the tailgate, from -120 to 120 in steps of 40, so seat 3
    // is in the middle.
    for ( int iSeat = 0; iSeat < 7; ++iSeat )
        x.Seat( iSeat, At( iSeat % 2 ? 45 : -45, 80, 55 - 100 * float( iSeat / 2 ) ), At( 40 * float( iSeat - 3 ), 0, -420 ) );
    return x.Solid( At( 0, 100, 0 ), { 222, 170, 650 } ).Fumes( At( 0, 150, 200 ), At( -85, 70, 150 ), 92, -300 );
}

Model Plane()
{
    Model x( TOVAK_VEHICLE_TAXIPLANE, OLIVE_PAINT );
    x.m_fWheelRadius = 55;
    // Two wheels under the wings and a single one below the tail.
    x.Axle( "frontwheel", 210, 360 ).Wheel( "backwheel", 0, -680 );
    x.Add( HULL, Workbench().Carve( OLIVE_PAINT, { { -780, 140, 14, 24 }, { -200, 205, 88, 100 }, { 450, 240, 98, 118 }, { 700, 245, 62, 62 } } )
        .Box( OLIVE_PAINT, At( 0, 160, 300 ), { 2300, 26, 320 }, -5 ).Box( OLIVE_PAINT, At( 0, 165, -700 ), { 660, 10, 140 } ).Box( OLIVE_PAINT, At( 0, 270, -710 ), { 10, 240, 140 } ) );
    x.AddPair( HULL, Workbench().Rod( BLUED, At( 330, 185, 360 ), At( 330, 190, 560 ), 56, 10 ).Rod( BLUED, At( 190, 55, 360 ), At( 190, 160, 340 ), 7 ) );
    // Only the first entry spells out its type; the list takes it from there for the others. Each
    // rotor has a joint and a mark at the same point, 6 in front of the nose at 700 or the engine
    // at 560.
    for ( const auto& [szName, xAt] : { std::pair{ "frontrotor", At( 0, 245, 706 ) }, { "leftrotor", At( -330, 190, 566 ) }, { "rightrotor", At( 330, 190, 566 ) } } )
        x.Mark( szName, x.Joint( ROTOR, HULL, xAt ), xAt );
    x.Mark( "glass", HULL, At( 0, 350, 470 ) ).Mark( "doorglass", HULL, At( -60, 240, 0 ) ).Seat( 0, At( 0, 225, 460 ), At( -200, 0, 0 ) );
    // Covers the body but not the wings, which are 2300 across while this is 200 wide.
    return x.Solid( At( 0, 190, -30 ), { 200, 340, 1480 } ).Mark( "smoke", HULL, At( 0, 300, 500 ) );
}

// An engine and two wagons.
Model Train()
{
    Model x( TOVAK_VEHICLE_TRAIN, BLUED );
    // The floor under engine and wagons is one piece from -2310 to 1470, the same length as the
    // solid box below.
    x.Add( HULL, Workbench().Box( BLUED, At( 0, 95, -420 ), { 240, 30, 3780 } ).Rod( BLUED, At( 0, 205, 620 ), At( 0, 205, 1420 ), 92, 12 )
        .Rod( BLUED, At( 0, 290, 1330 ), At( 0, 348, 1330 ), 26, 8 ).Box( OLIVE_PAINT, At( 0, 220, 470 ), { 290, 230, 310 } ) );
    // Wagons 1200 long, with a gap of 100 between them. The roofs reach 10 beyond each end and 5
    // beyond each side.
    for ( const float fForward : { -380.0f, -1680.0f } )
        x.Add( HULL, Workbench().Box( WALNUT, At( 0, 215, fForward ), { 290, 210, 1200 } ).Carve( BLUED, { { fForward - 610, 322, 150, 22 }, { fForward + 610, 322, 150, 22 } } ) );
    // Rods with their middle as high as their radius, 52, so they stand on the ground. The last
    // four are 430 before and behind the middles of the wagons: -380 + 430 = 50.
    for ( const float fForward : { 1250.0f, 1000.0f, 750.0f, 500.0f, 50.0f, -810.0f, -1250.0f, -2110.0f } )
        x.Add( CHASSIS, Workbench().Rod( STEEL, At( -85, 52, fForward ), At( 85, 52, fForward ), 52, 10 ) );
    for ( int iSeat = 0; iSeat < 4; ++iSeat )
        x.Seat( iSeat, At( iSeat % 2 ? 70 : -70, 120, iSeat / 2 ? 400 : 520 ), At( iSeat % 2 ? 230 : -230, 0, iSeat / 2 ? 400 : 520 ) );
    return x.Solid( At( 0, 175, -420 ), { 300, 320, 3780 } ).Fumes( At( 0, 300, 900 ), At( 0, 350, 1330 ), 85, 700 );
}
// clang-format on
}

std::vector<Model> MakeModels()
{
    // A vehicle has to be in this list to be written. The order is free, but no two may have the
    // same type, since the file's name comes from it.
    return { Truck(),     Launcher(),  Tank(),  ArmouredCar(), AntiAircraftGun(), Nest(), Car(),
             Motorbike(), Halftrack(), Plane(), Train() };
}
}
