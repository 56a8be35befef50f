/*
 * Composes whole-body poses out of a few numbers for hips, chest, head and the ends of the limbs.
 * Stance gives the bare posture; Carry, Aim and AimFromHip take such a pose by value, turn the
 * chest, place the right fist and let the left one grip what it holds. The chest has to be set
 * before the arms, since Reach and ReachTo store them relative to the shoulders as they are at
 * that moment. Sides are mostly described for the right and mirrored. The dead, the sitting and
 * the carried have poses of their own that start from nothing.
 */
#include "People/Content_Stances.h"

namespace Content_People
{
namespace
{
// Up is negative y, so an upright pelvis gives -1 and one tipped by more than 60 degrees counts as
// lying. On the elbows, at 86 degrees, it gives -0.07.
bool IsLying( const Pose& xPose )
{
    return xPose.m_xPelvis.RotateVector( At( 0, 1, 0 ) ).y > -0.5f;
}

// Palm up under the fore-end, which all long weapons have in the same place.
Pose& Support( Pose& xPose, const Mireo_Vector_3& xElbow )
{
    // In the axes of the right fist: 24 cm ahead of it and 3 cm above. The elbow is taken as for a
    // right arm and mirrored here, so callers pass it unmirrored.
    return xPose.Grip( { At( 0, 0.03f, 0.24f ), Turn( 38, -22, -68 ) }, OnSide( LEFT, xElbow ) );
}

// The left shoulder comes forward, as far as a man who lies on his elbows can bring it.
void Blade( Pose& xPose, float fDegrees )
{
    // Upright, the chest turns about its own spine. Lying, that axis is nearly level and the turn
    // would roll him onto his side, so it goes about the vertical instead, and just a third as
    // far: 42 degrees become 14.
    xPose.m_xChest = IsLying( xPose ) ? Turn( fDegrees / 3 ) * xPose.m_xChest : xPose.m_xChest * Turn( fDegrees );
}

// The hips are 8 mm below HIPS_HEIGHT, which leaves the knees a little slack. The arms are left
// for Stance to place.
Pose Stand()
{
    Pose xPose = { .m_xHips = At( 0, 1.002f, -0.01f ), .m_xChest = Turn( 0, 3 ) };
    xPose.m_axLegs[LEFT] = Plant( At( -0.135f, 0, 0.05f ), -8 );
    xPose.m_axLegs[RIGHT] = Plant( At( 0.145f, 0, -0.07f ), 17 );
    return xPose;
}

// On the right knee, sitting on that heel: so low that the camera behind a player looks over his head.
Pose Kneel()
{
    Pose xPose = { .m_xHips = At( 0, 0.345f, -0.12f ), .m_xChest = Turn( 0, 20 ), .m_xHead = Turn( 0, 2 ) };
    xPose.m_axLegs[LEFT] = Plant( At( -0.2f, 0, 0.4f ), -8 );
    // Plant points the knee where the foot points; with the hips this low it has to stick up
    // instead.
    xPose.m_axLegs[LEFT].m_xJoint = At( -0.35f, 1, 0.6f );
    // Pitched by 150 degrees, the toes point back and down, beneath the man who sits on the heel.
    xPose.m_axLegs[RIGHT] = { { At( 0.09f, 0.1f, -0.15f ), Turn( 25, 150 ) }, At( 0.5f, -0.2f, 1 ) };
    return xPose;
}

// Stretched out behind, on its instep. The camera looks along it from the heel, where a boot that points outwards fills the
// picture.
Limb TrailLeg( float fOut, float fBack )
{
    // For the right leg; the left one is the mirror image. fBack counts from the model's origin,
    // not from the hips.
    return { { At( fOut, 0.08f, -fBack ), Turn( -4, 96 ) * Turn( 14, 56 ) }, At( 1, -0.5f, 0 ) };
}

// With his legs apart, and askew behind his gun: from the front one would else see half a man who sticks in the ground.
Pose LieOnElbows()
{
    const Mireo_Quat xChest = Turn( 0, 63 );
    Pose xPose = { .m_xHips = LYING_HIPS, .m_xPelvis = Turn( 0, 86 ), .m_xChest = xChest };
    // Remembered before the body is turned askew, so that the shoulders can be brought back to
    // this place afterwards.
    const Mireo_Vector_3 xShoulders = xPose.GetShoulders().m_xPosition;
    xPose.m_axLegs[LEFT] = OnSide( LEFT, TrailLeg( 0.17f, 1.09f ) );
    xPose.m_axLegs[RIGHT] = TrailLeg( 0.12f, 1.09f );
    xPose.Move( { {}, Turn( LYING_ASKEW ) } );

    // Move has turned the chest as well; it is set anew so that it faces straight ahead while hips
    // and legs stay askew.
    xPose.m_xChest = xChest;
    xPose.m_xHead = Turn( 0, 10 );
    // Shifts the whole body level with the ground until the shoulders are where they were. The
    // arms follow last, as they depend on the final shoulders.
    xPose.Move( { ( xShoulders - xPose.GetShoulders().m_xPosition ).Horizontal() } );
    for ( const Side eSide : BOTH_SIDES )
        xPose.ReachTo( eSide, OnSide( eSide, Limb{ { At( 0.1f, 0.06f, 0.56f ), Turn( -22, 0, -25 ) }, ELBOW_DOWN } ) );
    return xPose;
}

Pose CarryLying( Pose xPose, Held eHeld )
{
    // Reach and Support return the local pose by reference; returning it by value copies it in
    // time.
    if ( NeedsBothHands( eHeld ) )
        return Support( xPose.Reach( RIGHT, { { At( 0.15f, -0.14f, 0.29f ), Turn( -32, -6, -25 ) }, ELBOW_OUT } ), ELBOW_DOWN );
    return xPose.Reach( RIGHT, { { At( 0.13f, -0.17f, 0.36f ), Turn( -15, -14, -15 ) }, ELBOW_DOWN } );
}

// How the limbs of the dead lie, in degrees outwards from the line of the body: 0 points to the feet, 180 past the head. Who falls
// on his face needs a thigh that points further out than its shin, or the knee would turn over as he comes down.
struct Sprawl
{
    // Indexed by Side, so the left half comes first.
    struct Half
    {
        float m_fArm, m_fForearm, m_fThigh, m_fShin;
    } m_axHalves[2];
    float m_fTwist; // of the chest
};

// clang-format off
constexpr Sprawl s_axOnBack[] =
{   // left:  arm  forearm thigh shin    right: arm  forearm thigh shin   twist
    {       { { 115, 165,   16,   14 },        {  75,  25,    28,  -12 } },  -7 },
    {       { {  35,  10,   45,  -28 },        { 125, 170,     6,    4 } },  10 },
    {       { {  95,  85,   14,   20 },        {  85, 130,    18,   10 } },   0 },
    {       { {  22,  30,    5,   -4 },        {  40,  12,    50,  -35 } }, -12 },
    {       { { 130,  95,   38,  -20 },        {  28,  45,   -12,   16 } },   8 },
};
// iWay picks the row: 0 to 3 here, 0 to 4 in the table above. LieDead does not check it, so a
// caller has to keep to the range that goes with bOnBack.
constexpr Sprawl s_axOnFace[] =
{
    {       { { 150, 172,   10,    8 },        { 120, 170,    20,   14 } },   6 },
    {       { {  30,  16,   16,   12 },        { 100, 125,    55,  -12 } }, -10 },
    {       { {  75, 150,   48,   -5 },        { 160, 178,    10,    6 } },  12 },
    {       { {  30,  48,    4,    2 },        {  24,  10,    28,   22 } },   0 },
};
// clang-format on

// The throwing arm is drawn back, and the other one, unless it holds a weapon, points the way.
Pose WindUp( Pose xPose, Side eSide )
{
    // The sign brings the shoulder opposite the throwing arm forward.
    Blade( xPose, 30 * Outwards( eSide ) );
    // A left-handed throw leaves the right arm its weapon, and a lying man keeps his left arm
    // where it was.
    if ( eSide == RIGHT && !IsLying( xPose ) )
        xPose.Reach( LEFT, { { At( -0.16f, -0.1f, 0.52f ), Turn( 10, -10, 50 ) }, OnSide( LEFT, ELBOW_DOWN ) } );
    return xPose.Reach( eSide, OnSide( eSide, Limb{ { At( 0.33f, 0.27f, -0.2f ), Turn( 15, -105 ) }, At( 1, -0.6f, 0.2f ) } ) );
}
}

// The foot tips about its toes when pitched down and about its heel when pitched up, so that point
// stays on the ground. Pitched by 30 degrees, the ankle rises from 9 cm to 0.09 * 0.87 + 0.19 *
// 0.5 = 17 cm and moves 7 cm forward, while the toes remain 19 cm ahead. Without pitch the pivot
// cancels out.
Limb Plant( const Mireo_Vector_3& xOnGround, float fYaw, float fPitch )
{
    const Mireo_Vector_3 xPivot = At( 0, 0, fPitch > 0 ? FOOT_LENGTH : -HEEL_LENGTH );
    const Mireo_BonePose xAnkle = Mireo_BonePose{ xOnGround, Turn( fYaw ) } * Mireo_BonePose{ xPivot, Turn( 0, fPitch ) } *
                                  Mireo_BonePose{ At( 0, ANKLE_HEIGHT, 0 ) - xPivot };
    return { xAnkle, Turn( fYaw ).RotateVector( At( 0, 0, 1 ) ) };
}

// Upper arm and forearm are laid end to end from the shoulder, counted from between the shoulders.
// A swing brings the whole arm forward, a bend just the forearm: with 0 and 60 it points 96 - 60 =
// 36 degrees below the horizontal and 60 / 5 = 12 degrees inwards.
Limb Dangle( float fSwing, float fBend )
{
    const Mireo_Vector_3 xUpperArm = Turn( 0, 6 - fSwing, -11 ).RotateVector( At( 0, -ARM_LENGTH, 0 ) );
    const Mireo_Quat xForearm = Turn( -fBend / 5, 96 - fSwing - fBend );
    return { { GetRestingArm().m_xPosition.x * At( 1, 0, 0 ) + xUpperArm +
                   xForearm.RotateVector( At( 0, 0, FOREARM_LENGTH + 0.075f ) ),
               xForearm },
             ELBOW_BACK + At( 0, -0.3f, 0 ) };
}

Pose Stance( Posture ePosture )
{
    // This one has placed its arms already; letting them dangle would lift them off the ground.
    if ( ePosture == PRONE )
        return LieOnElbows();
    Pose xPose = ePosture == CROUCHED ? Kneel() : Stand();
    for ( const Side eSide : BOTH_SIDES )
        xPose.Reach( eSide, OnSide( eSide, ePosture == CROUCHED ? Dangle( 5, 60 ) : Dangle() ) );
    return xPose;
}

Pose Carry( Pose xPose, Held eHeld )
{
    // Empty hands stay as the stance or movement has them.
    if ( eHeld == HELD_NOTHING )
        return xPose;
    if ( IsLying( xPose ) )
        return CarryLying( xPose, eHeld );
    switch ( eHeld )
    {
    case HELD_RIFLE:
    case HELD_LAUNCHER:
        // The chest turns first, so that the reach below starts from the shoulders' final place.
        // The negative yaw lays the weapon across the body with its muzzle to the left.
        Blade( xPose, 8 );
        return Support( xPose.Reach( RIGHT, { { At( 0.13f, -0.33f, 0.23f ), Turn( -58, -27, -12 ) }, At( 1, -0.3f, -0.6f ) } ),
                        ELBOW_DOWN );
    case HELD_MACHINE_PISTOL:
        Blade( xPose, 12 );
        return Support( xPose.Reach( RIGHT, { { At( 0.12f, -0.29f, 0.21f ), Turn( -50, 6, -14 ) }, At( 1, -0.3f, -0.7f ) } ),
                        ELBOW_DOWN );
    // A pitch of 88 degrees turns z downwards, along the hanging arm.
    case HELD_BUCKET: return xPose.Reach( RIGHT, { { At( 0.34f, -0.61f, 0.02f ), Turn( 0, 88 ) }, ELBOW_BACK } );
    default: return xPose.Reach( RIGHT, Dangle( 0, 60 ) );
    }
}

Pose Aim( Pose xPose, Held eHeld )
{
    // Leaning forward lowers the eyes against the shoulders.
    const float fLean = xPose.m_xChest.RotateVector( At( 0, 1, 0 ) ).z;
    // fLean is the sine of the chest's forward tilt. Kneeling at 20 degrees gives 0.34, and the
    // sights go 1.2 cm down and 2.7 cm forward with the eyes.
    const Mireo_Vector_3 xWithEyes = At( 0, -0.035f * fLean, 0.08f * fLean );
    switch ( eHeld )
    {
    case HELD_RIFLE:
    case HELD_MACHINE_PISTOL:
        Blade( xPose, 42 );
        xPose.m_xHead = Turn( 6, 13, 17 );
        // The further he leans, the less the neck has to stretch: about 31 degrees standing at a
        // tilt of 3, about 3 lying at a tilt of 63.
        xPose.m_fCrane = 33 - 34 * fLean;
        // No turn is given, so the weapon points straight ahead whatever the chest does.
        xPose.Reach( RIGHT, { { At( 0.095f, 0.108f, 0.26f ) + xWithEyes }, ELBOW_OUT } );
        return Support( xPose, At( 0.15f, -1, 0 ) );
    case HELD_LAUNCHER:
        Blade( xPose, 32 );
        xPose.m_xHead = Turn( 4, 4, 4 );
        return Support( xPose.Reach( RIGHT, { { At( 0.16f, 0.04f, 0.2f ) + xWithEyes }, ELBOW_DOWN } ), ELBOW_DOWN );
    case HELD_PISTOL:
        Blade( xPose, 10 );
        xPose.m_xHead = Turn( 0, 5, 5 );
        xPose.m_fCrane = 14 - 20 * fLean;
        // Lying, the pistol is held 12.5 cm lower against the shoulders.
        xPose.Reach( RIGHT, { { At( 0.045f, IsLying( xPose ) ? 0.04f : 0.165f, 0.56f ) + xWithEyes }, ELBOW_DOWN } );
        return xPose.Grip( { At( -0.012f, -0.035f, 0.012f ), Turn( 18, 5, -20 ) }, OnSide( LEFT, ELBOW_DOWN ) );
    case HELD_BINOCULARS:
        xPose.m_xHead = Turn( 0 );
        xPose.m_fCrane = -12 * fLean;
        xPose.Reach( RIGHT, { { At( 0.05f, 0.252f, 0.19f ) + xWithEyes * 1.1f, Turn( 0, -80 ) }, At( 0.7f, -1, 0.2f ) } );
        // The left fist sits 10 cm beside the right one. This elbow is already that of the left
        // arm and is not mirrored.
        return xPose.Grip( { At( -0.1f, 0, 0 ) }, At( -0.7f, -1, 0.2f ) );
    case HELD_GRENADE: return WindUp( xPose, RIGHT );
    // The right hand is first given its one-handed hold, then the left one throws; the right arm
    // goes along as WindUp turns the chest.
    case HELD_ROCK: return WindUp( Carry( xPose, HELD_PISTOL ), LEFT );
    default: return Carry( xPose, eHeld );
    }
}

Pose AimFromHip( Pose xPose )
{
    Blade( xPose, 36 );
    return Support( xPose.Reach( RIGHT, { { At( 0.17f, -0.26f, 0.13f ) }, At( 0.8f, -0.2f, -1 ) } ), ELBOW_DOWN );
}

// A pitch of 90 degrees puts the head towards +z and the feet towards -z. The head is first turned
// 68 degrees to its right and then laid down, so that he rests on a cheek.
Pose LieOnFace()
{
    Pose xPose = { .m_xHips = At( 0, 0.125f, 0 ),
                   .m_xPelvis = Turn( 0, 90 ),
                   .m_xChest = Turn( 6, 90 ),
                   .m_xHead = Turn( 10, 100 ) * Turn( 68 ) };
    xPose.m_axLegs[LEFT] = OnSide( LEFT, TrailLeg( 0.16f, 0.91f ) );
    xPose.m_axLegs[RIGHT] = TrailLeg( 0.24f, 0.76f );
    xPose.ReachTo( LEFT, { { At( -0.2f, 0.05f, 0.93f ), Turn( 25, 0, 90 ) }, At( -1, 0, -0.4f ) } );
    return xPose.ReachTo( RIGHT, { { At( 0.5f, 0.035f, 0.62f ), Turn( 10, 0, -90 ) }, At( 1, 0, -0.6f ) } );
}

// The other way round than on the face: here the feet point towards +z, which is why LieDead needs
// fToFeet.
Pose LieOnBack()
{
    Pose xPose = { .m_xHips = At( 0, 0.115f, 0 ),
                   .m_xPelvis = Turn( 0, -90 ),
                   .m_xChest = Turn( -7, -90 ),
                   .m_xHead = Turn( -10, -92 ) * Turn( -38 ) };
    xPose.m_axLegs[LEFT] = { { At( -0.24f, 0.075f, 0.89f ), Turn( -8, -90 ) * Turn( -35, 25 ) }, At( -0.6f, 1, 0 ) };
    xPose.m_axLegs[RIGHT] = { { At( 0.14f, 0.07f, 0.78f ), Turn( -15, -90 ) * Turn( 60, 25 ) }, At( 1, 0.45f, 0 ) };
    xPose.ReachTo( LEFT, { { At( -0.58f, 0.055f, -0.7f ), Turn( -160, 0, 90 ) }, At( -1, 0, 0.8f ) } );
    return xPose.ReachTo( RIGHT, { { At( 0.55f, 0.055f, 0.02f ), Turn( 25, 0, 90 ) }, At( 1, 0, -0.8f ) } );
}

// Takes hips and pelvis from the plain lying pose, and the head unless the twist calls for the
// other cheek. Chest, arms and legs are laid anew from the chosen row.
Pose LieDead( bool bOnBack, int iWay )
{
    constexpr float FIST_HEIGHT = 0.05f, FOOT_HEIGHT = 0.075f;
    const Sprawl& xSprawl = bOnBack ? s_axOnBack[iWay] : s_axOnFace[iWay];
    const float fToFeet = bOnBack ? 1 : -1;
    Pose xPose = bOnBack ? LieOnBack() : LieOnFace();
    // Set before the loop, as the arms start from the shoulders this gives.
    xPose.m_xChest = Turn( xSprawl.m_fTwist, -90 * fToFeet );
    if ( xSprawl.m_fTwist < 0 && !bOnBack )
        xPose.m_xHead = Turn( -10, 100 ) * Turn( -68 );

    for ( const Side eSide : BOTH_SIDES )
    {
        // A bone lying flat, in model space. On the back a right thigh of 28 degrees goes 0.21 m
        // to the right and 0.40 towards the feet at +z; on the face both signs flip, so outwards
        // stays outwards.
        const auto Bone = [&]( float fDegrees, float fLength ) {
            return Turn( fDegrees * fToFeet * Outwards( eSide ) ).RotateVector( At( 0, 0, fToFeet * fLength ) );
        };
        const auto Lay = [&]( const Mireo_BonePose& xStart, const Mireo_Vector_3& xUpper, const Mireo_Vector_3& xLower,
                              float fHeight, const Mireo_Quat& xTurn ) {
            // The height of the start is dropped, so hand or foot ends at fHeight however high
            // shoulder or hip may be.
            const Mireo_Vector_3 xEnd = xStart.m_xPosition.Horizontal() + xUpper + xLower + UP * fHeight;
            // Upper minus lower direction points to where the joint sticks out from the line
            // between the ends. For a straight limb it is zero, and the small share of UP still
            // gives a direction.
            return Limb{ { xEnd, xTurn }, xUpper.Normalised() - xLower.Normalised() + UP * 0.15f };
        };
        const Sprawl::Half& xHalf = xSprawl.m_axHalves[eSide];
        // Makes the knuckles continue the forearm. On the face angles count from -z, so 170
        // degrees becomes a yaw of 10, nearly straight past the head.
        const float fForearm = ( bOnBack ? xHalf.m_fForearm : 180 - xHalf.m_fForearm ) * Outwards( eSide );
        const float fShin = xHalf.m_fShin * fToFeet * Outwards( eSide );

        const Mireo_BonePose xShoulder = OnSide( eSide, Mireo_BonePose{ At( GetRestingArm().m_xPosition.x, 0, 0 ) } );
        // The palm is added because an arm ends in the fist; the leg below ends at the ankle.
        xPose.ReachTo( eSide, Lay( xPose.GetShoulders() * xShoulder, Bone( xHalf.m_fArm, ARM_LENGTH ),
                                   Bone( xHalf.m_fForearm, FOREARM_LENGTH + PALM_LENGTH ), FIST_HEIGHT,
                                   Turn( fForearm, 0, 90 * fToFeet * Outwards( eSide ) ) ) );
        const Mireo_BonePose xHip = { xPose.m_xHips + OnSide( eSide, At( LEG_OFFSET, 0, 0 ) ) };
        xPose.m_axLegs[eSide] = Lay( xHip, Bone( xHalf.m_fThigh, THIGH_LENGTH ), Bone( xHalf.m_fShin, SHIN_LENGTH ), FOOT_HEIGHT,
                                     bOnBack ? Turn( fShin, -90 ) * Turn( 45 * Outwards( eSide ), 25 )
                                             : Turn( fShin, 96 ) * Turn( 14 * Outwards( eSide ), 56 ) );
    }
    return xPose;
}

Pose Sit()
{
    Pose xPose = { .m_xHips = At( 0, 0.56f, -0.1f ), .m_xChest = Turn( 0, 6 ) };
    for ( const Side eSide : BOTH_SIDES )
    {
        // Just the foot is taken from Plant; the knee has to point up as well as forward.
        xPose.m_axLegs[eSide] = OnSide( eSide, Limb{ Plant( At( 0.16f, 0, 0.4f ), 8 ).m_xEnd, At( 0.15f, 1, 1 ) } );
        xPose.ReachTo( eSide, OnSide( eSide, Limb{ { At( 0.13f, 0.62f, 0.27f ), Turn( -10, 15, -80 ) }, ELBOW_BACK } ) );
    }
    return xPose;
}

// Bent over the carrier: the pelvis is nearly level with its head end to the rear, the chest hangs
// down behind, and the legs hang in front.
Pose HangOverShoulder()
{
    Pose xPose = { .m_xHips = At( -0.25f, 1.6f, 0.1f ),
                   .m_xPelvis = Turn( 180, 80 ),
                   .m_xChest = Turn( 180, 150 ),
                   .m_xHead = Turn( 180, 175 ) };
    for ( const Side eSide : BOTH_SIDES )
    {
        // He faces backwards, so his right side is on the model's left: with the hips at -0.25 the
        // right leg hangs at -0.35 and the left at -0.15.
        const float fRight = xPose.m_xHips.x - 0.1f * Outwards( eSide );
        xPose.m_axLegs[eSide] = { { At( fRight, 0.76f, 0.36f ), Turn( 180, 45 ) }, At( 0, 0, -1 ) };
        xPose.ReachTo( eSide, { { At( fRight - 0.08f * Outwards( eSide ), 0.76f, -0.28f ), Turn( 180, 90 ) },
                                At( -Outwards( eSide ), 0, 1 ) } );
    }
    return xPose;
}
}
