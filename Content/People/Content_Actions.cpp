#include "People/Content_Actions.h"

#include "People/Content_Boarding.h"

#include "Toolkit/Content_Colour.h"

namespace Content_People
{
namespace
{
float Swing( float fCycles )
{
    return std::sin( fCycles * Mireo_Maths::Deg360 );
}

// Whole-body animations whose names tell of no weapon are played with any, most often a long one.
Held GetHeldOrGun( const Cue& xCue )
{
    return xCue.m_eHeld == HELD_NOTHING ? HELD_MACHINE_PISTOL : xCue.m_eHeld;
}

Pose AtEase( const Cue& xCue )
{
    return Carry( Stance( xCue.m_ePosture ), xCue.m_eHeld );
}

Pose Armed( const Cue& xCue, Posture ePosture )
{
    return Carry( Stance( ePosture ), GetHeldOrGun( xCue ) );
}

Pose Aiming( const Cue& xCue )
{
    const bool bFromHip = xCue.Says( "hipaim" ) || xCue.Says( "hipfire" ) || xCue.Says( "hip" );
    return bFromHip ? AimFromHip( Stance( xCue.m_ePosture ) ) : Aim( Stance( xCue.m_ePosture ), xCue.m_eHeld );
}

// Onto one leg, whose side of the hips rises; the other knee gives. Feet and neck stay where they are: a knife that is led to the
// middle of his back must find it.
Pose Leaning( Pose xPose, Side eOn )
{
    xPose.m_xHips += At( 0.06f * Outwards( eOn ), -0.012f, 0 );
    xPose.m_xPelvis = Turn( 0, 0, -6 * Outwards( eOn ) ) * xPose.m_xPelvis;
    return xPose.Bend( Turn( 0, 0, -7 * Outwards( eOn ) ) );
}

Pose Looking( Pose xPose, float fYaw, float fPitch = 0 )
{
    xPose.m_xHead = Turn( fYaw * 0.75f, fPitch ) * xPose.m_xHead;
    return xPose.Bend( Turn( fYaw / 4 ) );
}

Pose WithBothArms( Pose xPose, const Limb& xRight )
{
    return xPose.Reach( LEFT, OnSide( LEFT, xRight ) ).Reach( RIGHT, xRight );
}

// The left fist somewhere else on the weapon.
Pose Handling( Pose xPose, const Mireo_Vector_3& xPlace, const Mireo_Quat& xTurn )
{
    return xPose.Grip( { xPlace, xTurn }, OnSide( LEFT, ELBOW_DOWN ) );
}

// A fist at the belt: it follows the chest, so it serves in every posture.
Pose AtBelt( Pose xPose, Side eSide, float fOut, float fForward )
{
    xPose.m_axArms[eSide] = OnSide( eSide, Limb{ { At( fOut, -0.38f, fForward ), Turn( -20, 70 ) }, At( 0.8f, 0, -1 ) } );
    if ( eSide == LEFT )
        xPose.m_fGripping = 0;
    return xPose;
}

Motion Breathe( const Pose& xPose )
{
    return Motion( 4, [xPose]( float fTime ) {
        Pose xNow = xPose;
        xNow.m_xHips += At( 0.006f * Swing( fTime ), 0.002f * Swing( fTime + 0.25f ), 0 );
        for ( Limb& xArm : xNow.m_axArms )
            xArm.m_xEnd.m_xPosition.y -= 0.007f * Swing( fTime + 0.2f );
        return xNow;
    } );
}

Motion BackAndForth( float fSeconds, const Pose& xOne, const Pose& xOther, float fTurnAt = 0.5f )
{
    return Motion( fSeconds, { { 0, xOne }, { fTurnAt, xOther, fTurnAt < 0.4f ? EASE_OUT : EASE_BOTH }, { 1, xOne } } );
}

// ---- Weapons ----

// How a gun is loaded.
struct Feed
{
    Mireo_Vector_3 m_xWell;     // where the rounds go in
    float m_fClearance;         // upwards from there
    float m_fHeldOut;           // metres before the shoulders
    float m_fCant, m_fHandRoll; // of the gun, and of the left fist on it
    float m_fSeconds;
};
constexpr Feed FEED_IN_GRIP = { At( 0, -0.08f, -0.01f ), -0.11f, 0.32f, 20, -20, 1.7f };
constexpr Feed FEED_FROM_ABOVE = { At( -0.02f, 0.1f, 0.13f ), 0.07f, 0.24f, -20, 60, 2.4f };
constexpr Feed FEED_FROM_BELOW = { At( 0, -0.07f, 0.17f ), -0.11f, 0.24f, 20, -20, 2.4f };

// Seconds into a throw at which the game lets the thing go.
float GetReleaseTime( const Cue& xCue )
{
    if ( xCue.m_eHeld == HELD_ROCK )
        return xCue.m_ePosture == PRONE ? 0.35f : 0.5f;
    return xCue.m_ePosture == PRONE ? 0.3f : xCue.Says( "2nd" ) ? 0.55f : 0.85f;
}

Motion Throw( const Cue& xCue )
{
    const Side eSide = xCue.m_eHeld == HELD_ROCK ? LEFT : RIGHT;
    const Pose xRest = Carry( Stance( xCue.m_ePosture ), HELD_PISTOL );
    const auto Swung = [&]( float fTwist, const Mireo_Vector_3& xFist, float fPitch ) {
        Pose xPose = xRest;
        if ( xCue.m_ePosture != PRONE )
            xPose.m_xChest = xPose.m_xChest * Turn( fTwist * Outwards( eSide ), -fTwist / 2 );
        return xPose.Reach( eSide, OnSide( eSide, Limb{ { xFist, Turn( 0, fPitch, -40 ) }, ELBOW_OUT } ) );
    };
    const Pose xDrawnBack = Aiming( xCue ).Bend( xCue.m_ePosture == PRONE ? Turn( 0, -5 ) : Turn( 18 * Outwards( eSide ), -12 ) );

    // Seconds. The body hears of a throw only with the next update; and before a motion of the whole body runs, the game blends
    // into its beginning.
    constexpr float LATE_START = 0.1f, BLEND = 0.1f, SWING = 0.17f, FOLLOW_THROUGH = 0.21f, RECOVERY = 0.3f;
    const bool bWholeBody = !xCue.Says( "2nd" );
    const float fRelease = GetReleaseTime( xCue ) - LATE_START - ( bWholeBody ? BLEND : 0 );
    const float fSeconds = fRelease + FOLLOW_THROUGH + RECOVERY;
    return Motion( fSeconds, { { 0, Aiming( xCue ) },
                               { ( fRelease - SWING ) / fSeconds, xDrawnBack },
                               { fRelease / fSeconds, Swung( -8, At( 0.25f, 0.36f, 0.15f ), -50 ), EASE_IN },
                               { 1 - RECOVERY / fSeconds, Swung( -28, At( 0.05f, -0.16f, 0.58f ), 25 ), EASE_OUT },
                               { 1, xRest } } );
}

Pose Recoiling( Pose xPose, float fStrength )
{
    xPose.m_xChest = Turn( 0, -2 * fStrength ) * xPose.m_xChest;
    return xPose.Nudge( At( 0, 0.004f, -0.018f ) * fStrength, Turn( 0, -fStrength ) );
}

// ---- Going down ----

Pose OnAllFours( const Cue& xCue )
{
    Pose xPose = {
        .m_xHips = At( 0, 0.5f, -0.2f ), .m_xPelvis = Turn( 0, 62 ), .m_xChest = Turn( 0, 82 ), .m_xHead = Turn( 0, 35 )
    };
    for ( const Side eSide : BOTH_SIDES )
        xPose.m_axLegs[eSide] = OnSide( eSide, Limb{ Plant( At( 0.14f, 0, -0.8f ), 5, 72 ).m_xEnd, At( 0.25f, -1, 0.6f ) } );
    xPose.ReachTo( LEFT, { { At( -0.2f, 0.04f, 0.38f ), Turn( 10, 25, 80 ) }, At( -0.6f, 0, -1 ) } );
    return xPose.ReachTo(
        RIGHT,
        { { At( 0.22f, GetHeldOrGun( xCue ) == HELD_LAUNCHER ? 0.3f : 0.22f, 0.42f ), Turn( -15, -5, -30 ) }, ELBOW_BACK } );
}

// Halfway between standing and kneeling, with both feet off their places.
Pose Sinking( const Cue& xCue )
{
    Pose xPose = Pose::Blend( Armed( xCue, STANDING ), Armed( xCue, CROUCHED ), 0.5f );
    xPose.m_axLegs[LEFT] = Plant( At( -0.17f, 0.05f, 0.27f ), -8 );
    xPose.m_axLegs[RIGHT] = Plant( At( 0.13f, 0.04f, -0.3f ), 14, 35 );
    return xPose.Bend( Turn( 0, 8 ) );
}

// What lets go of its weapon.
Limb FlungOpen( float fOut, float fUp, float fForward )
{
    return { { At( fOut, fUp, fForward ), Turn( 35, 15, -25 ) }, ELBOW_OUT };
}

// The knees give way and meet the ground, then the rest follows.
std::vector<KeyPose> FallForward( const Pose& xOnGround )
{
    Pose xKneeling = {
        .m_xHips = At( 0, 0.5f, 0.3f ), .m_xPelvis = Turn( 0, 26 ), .m_xChest = Turn( 8, 48 ), .m_xHead = Turn( 10, 40 )
    };
    for ( const Side eSide : BOTH_SIDES )
        xKneeling.m_axLegs[eSide] = OnSide( eSide, Limb{ Plant( At( 0.14f, 0, -0.24f ), 8, 72 ).m_xEnd, At( 0.2f, -0.6f, 1 ) } );
    const Pose xLying = Pose( xOnGround ).Move( { At( 0, 0, 0.62f ) } );
    return { { 0.42f, WithBothArms( xKneeling, { { At( 0.32f, -0.3f, 0.3f ), Turn( 0, 10, -50 ) }, ELBOW_BACK } ), EASE_IN },
             { 0.84f, xLying, EASE_IN },
             { 0.92f, Pose( xLying ).Bend( Turn( 0, -4 ) ), EASE_OUT },
             { 1, xLying } };
}

// He sits down hard, and the arms fly up as the back follows.
std::vector<KeyPose> FallBack( const Pose& xOnGround )
{
    Pose xSitting = {
        .m_xHips = At( 0, 0.17f, -0.52f ), .m_xPelvis = Turn( 0, -52 ), .m_xChest = Turn( -6, -46 ), .m_xHead = Turn( -8, -8 )
    };
    for ( const Side eSide : BOTH_SIDES )
        xSitting.m_axLegs[eSide] = OnSide( eSide, Limb{ Plant( At( 0.16f, 0, 0.12f ), 14, -30 ).m_xEnd, At( 0.3f, 1, 0.3f ) } );
    const Pose xLying = Pose( xOnGround ).Move( { At( 0, 0, -0.62f ) } );
    return { { 0.5f, WithBothArms( xSitting, { { At( 0.48f, 0.08f, 0.3f ), Turn( 30, -35, 20 ) }, ELBOW_DOWN } ), EASE_IN },
             { 0.82f, xLying, EASE_NONE },
             { 0.91f, Pose( xLying ).Bend( Turn( 0, 5 ) ), EASE_OUT },
             { 1, xLying } };
}

// ---- Asleep ----

// Degrees by which he has rolled over, from lying on his face.
constexpr float ON_HIS_SIDE = 95, ON_HIS_BACK = 180;

// For he won't have time to look for it.
Pose WithGunAlong( Pose xPose, float fOnSide )
{
    xPose.m_axArms[RIGHT] = { { At( 0.27f - 0.2f * fOnSide, -0.42f, -0.02f + 0.22f * fOnSide ), Turn( 0, 90 ) }, ELBOW_BACK };
    return xPose;
}

// The head is forward, and the knees are drawn up so far.
Pose LieAsleep( float fRoll, float fDrawnUp )
{
    const Mireo_Quat xTurn = Turn( 0, 0, fRoll ) * Turn( 0, 90 );
    const float fOnSide = std::sin( Mireo_Maths::DegToRad( fRoll ) );
    Pose xPose = { .m_xHips = At( 0, 0.115f + 0.055f * fOnSide, -0.2f ),
                   .m_xPelvis = xTurn,
                   .m_xChest = xTurn * Turn( 0, 25 * fOnSide ),
                   .m_xHead = xTurn * Turn( -20, 15 * fOnSide ) };
    for ( const Side eSide : BOTH_SIDES )
    {
        const Mireo_BonePose xAnkle = { At( 0.1f * Outwards( eSide ), fDrawnUp - 0.87f, -0.03f - 0.2f * fDrawnUp ),
                                        Turn( 0, 35 ) };
        xPose.m_axLegs[eSide] = { Mireo_BonePose{ xPose.m_xHips, xTurn } * xAnkle, xTurn.RotateVector( FORWARD ) };
    }
    return WithGunAlong( AtBelt( xPose, LEFT, 0.08f, 0.17f ), fOnSide );
}

Pose LieAsleepOnFace()
{
    return WithGunAlong( LieOnFace().Move( { Stance( PRONE ).m_xHips.Horizontal() } ), 0 );
}

Motion TurnOver( float fSeconds, const Pose& xOneWay, const Pose& xOtherWay )
{
    constexpr float BREATH = 4.2f; // seconds
    const std::vector<KeyPose> axKeys = {
        { 0, xOneWay }, { 0.5f, xOneWay }, { 0.56f, xOtherWay }, { 0.94f, xOtherWay }, { 1, xOneWay }
    };
    Motion xSleep( fSeconds, [=]( float fTime ) {
        Pose xPose = Sequence( axKeys, fTime );
        xPose.m_xHips.y -= 0.007f * ( 1 + Swing( std::round( fSeconds / BREATH ) * fTime ) );
        xPose.m_xExpression.m_fEyesShut = 1;
        return xPose;
    } );
    xSleep.m_uBones |= LAYER_EYELIDS;
    return xSleep;
}

// ---- On watch ----

// The gun hangs from the right hand, and the left one is free.
Pose OnWatch()
{
    return Stance( STANDING ).Reach( RIGHT, Dangle( 0, 54 ) );
}

Pose WithFreeHand( const Mireo_Vector_3& xFromShoulders, const Mireo_Quat& xTurn, const Mireo_Vector_3& xElbow )
{
    return OnWatch().Reach( LEFT, OnSide( LEFT, Limb{ { xFromShoulders, xTurn }, xElbow } ) );
}

Pose HandAtMouth()
{
    return WithFreeHand( At( 0.04f, 0.12f, 0.2f ), Turn( -35, -65 ), ELBOW_DOWN );
}
}

Motion Rest( const Cue& xCue )
{
    const bool bOnShow = xCue.Says( "frontend" ) || ( xCue.Says( "pose" ) && xCue.m_eHeld == HELD_NOTHING );
    const Pose xPose = bOnShow ? Carry( Stance( xCue.m_ePosture ), HELD_RIFLE ) : AtEase( xCue );
    return Breathe( Looking( xPose, xCue.m_fHeading * 0.7f, xCue.Says( "lookdown" ) ? 35 : 0 ) );
}

Motion Go( const Cue& xCue )
{
    return Travel( xCue.m_ePosture, xCue.m_ePace, xCue.m_fHeading, xCue.m_eHeld );
}

Motion Limp( const Cue& xCue )
{
    const Side eSide = xCue.Says( "left" ) ? LEFT : RIGHT;
    return xCue.Says( "leg" ) ? Hobble( eSide ) : Stagger( xCue.Says( "arm" ) ? 11 * Outwards( eSide ) : 0 );
}

Motion Pivot( const Cue& xCue )
{
    return Shuffle( xCue.m_ePosture, xCue.m_eHeld );
}

// The game keeps his box off the wall; he leans against it with his back or a shoulder.
Motion Hug( const Cue& xCue )
{
    const bool bLeft = xCue.Says( "hugleft" ), bRight = xCue.Says( "hugright" );
    const Mireo_Vector_3 xToWall = bLeft ? At( -0.08f, 0, 0 ) : bRight ? At( 0.08f, 0, 0 ) : At( 0, 0, -0.13f );
    const Mireo_Quat xLean = bLeft ? Turn( -8, 0, -4 ) : bRight ? Turn( 8, 0, 4 ) : Turn( 0, -5 );
    Motion xMotion = xCue.Says( "rest" ) ? Rest( xCue ) : Go( xCue );
    xMotion.m_fnPose = [fnUpright = xMotion.m_fnPose, xToWall, xLean]( float fTime ) {
        return fnUpright( fTime ).Move( { xToWall } ).Bend( xLean );
    };
    return xMotion;
}

// He changes from leg to leg as he looks about, so that men who stand together are seldom alike. Every third time he looks his
// gun over instead.
Motion StandAbout( const Pose& xRest, float fFirst, int iVariant )
{
    const Side eFirst = fFirst < 0 ? LEFT : RIGHT;
    const Pose xOnOne = Leaning( xRest, eFirst ), xOnOther = Leaning( xRest, eFirst == LEFT ? RIGHT : LEFT );
    if ( iVariant == 3 )
    {
        const Pose xDown = Looking( xOnOne, -12, 30 );
        const Pose xRaised = Pose( xDown ).Nudge( At( 0, 0.07f, 0.03f ), Turn( 0, -8, 14 ) );
        return Motion( 8, { { 0, xRest },
                            { 0.12f, xOnOne },
                            { 0.25f, xRaised },
                            { 0.5f, xRaised },
                            { 0.62f, xDown },
                            { 0.75f, Looking( xOnOther, 25 ) },
                            { 0.9f, xOnOther },
                            { 1, xRest } } );
    }
    return Motion( 8, { { 0, xRest },
                        { 0.1f, xOnOne },
                        { 0.2f, Looking( xOnOne, fFirst, -3 ) },
                        { 0.42f, Looking( xOnOne, fFirst, -3 ) },
                        { 0.55f, xOnOther },
                        { 0.65f, Looking( xOnOther, -0.8f * fFirst, 4 ) },
                        { 0.85f, Looking( xOnOther, -0.8f * fFirst, 4 ) },
                        { 1, xRest } } );
}

// He treads from one foot on to the other, and blows into his fist.
Motion KeepWarm( const Cue& )
{
    return Motion( 5, [xHunched = HandAtMouth().Bend( Turn( 0, 9 ) )]( float fTime ) {
        Pose xPose = xHunched;
        const float fTread = Swing( 5 * fTime );
        xPose.m_xHips += At( -0.035f * fTread, -0.012f, 0 );
        xPose.m_axLegs[fTread > 0 ? RIGHT : LEFT].m_xEnd.m_xPosition.y -= 0.11f * std::abs( fTread );
        return xPose;
    } );
}

Motion Smoke( const Cue& )
{
    const Pose xRest = Leaning( OnWatch(), RIGHT ), xDraws = Leaning( HandAtMouth(), RIGHT );
    const Pose xBreathesOut = Looking( xRest, -20, -14 );
    return Motion(
        6,
        { { 0, xRest }, { 0.15f, xDraws }, { 0.36f, xDraws }, { 0.52f, xBreathesOut }, { 0.72f, xBreathesOut }, { 1, xRest } } );
}

Motion StretchBack( const Cue& )
{
    const Pose xBack = WithFreeHand( At( 0.3f, 0.4f, 0.02f ), Turn( 0, -100 ), ELBOW_OUT ).Bend( Turn( -8, -13 ) );
    return Motion( 6, { { 0, OnWatch() },
                        { 0.22f, xBack },
                        { 0.45f, Pose( xBack ).Bend( Turn( 14, 0, -5 ) ) },
                        { 0.62f, OnWatch() },
                        { 0.8f, Looking( Leaning( OnWatch(), LEFT ), 30 ) },
                        { 1, OnWatch() } } );
}

// Under the rim of his helmet.
Motion ScratchNeck( const Cue& )
{
    const Pose xAtNeck = WithFreeHand( At( 0.1f, 0.13f, -0.06f ), Turn( -30, -120 ), At( 1, 0.3f, 0.6f ) );
    return Motion( 5, [=]( float fTime ) {
        const float fThere = Content_SmoothStep( 0, 0.2f, fTime ) * Content_SmoothStep( 0.85f, 0.6f, fTime );
        Pose xPose = Pose::Blend( OnWatch(), Looking( xAtNeck, 12, 20 ), fThere );
        xPose.m_axArms[LEFT].m_xEnd.m_xPosition.y += 0.02f * fThere * Swing( 8 * fTime );
        return xPose;
    } );
}

Motion LookAbout( const Cue& xCue )
{
    const Pose xRest = xCue.Says( "suspicious" ) ? Armed( xCue, xCue.m_ePosture ) : AtEase( xCue );
    const float fFirst = xCue.m_iVariant % 2 ? 55 : -60;
    if ( xCue.m_ePosture == STANDING && !xCue.Says( "suspicious" ) )
        return StandAbout( xRest, fFirst, xCue.m_iVariant );
    const Pose xOneWay = Looking( xRest, fFirst, -3 ), xOtherWay = Looking( xRest, -0.8f * fFirst, 4 );
    return Motion(
        5, { { 0, xRest }, { 0.15f, xOneWay }, { 0.35f, xOneWay }, { 0.6f, xOtherWay }, { 0.8f, xOtherWay }, { 1, xRest } } );
}

// The game takes a fifth of a second to blend into the beginning, and the camera is on its way by then. So he begins on his way,
// too: else the player sees himself float up before he kneels, and sink out of the picture as he rises.
Motion ChangePosture( const Cue& xCue )
{
    constexpr float STEP = 0.22f, LAST_STEP = 0.36f; // seconds
    const Posture eFrom = xCue.m_ePosture, eTo = xCue.Says( "toprone" ) ? PRONE : xCue.Says( "tocrouch" ) ? CROUCHED : STANDING;
    const Pose axWay[] = { Armed( xCue, STANDING ), Sinking( xCue ), Armed( xCue, CROUCHED ), OnAllFours( xCue ),
                           Armed( xCue, PRONE ) };
    const int iSteps = 2 * std::abs( eTo - eFrom ), iDirection = eTo > eFrom ? 1 : -1;
    const float fSeconds = STEP * float( iSteps - 2 ) + LAST_STEP;
    std::vector<KeyPose> axKeys;
    for ( int i = 1; i < iSteps; ++i )
        axKeys.push_back( { STEP * float( i - 1 ) / fSeconds, axWay[2 * eFrom + iDirection * i], EASE_NONE } );
    axKeys.push_back( { 1, axWay[2 * eTo], EASE_OUT } );
    return Motion( fSeconds, axKeys ).Heard( NOISE_FIRST_CHANGE_OF_POSTURE << ( 2 * eFrom + eTo - ( eTo > eFrom ) ), 0.2f );
}

Motion Land( const Cue& xCue )
{
    Pose xLow = AtEase( xCue ).Bend( Turn( 0, 18 ) );
    xLow.m_xHips += At( 0, xCue.m_ePosture == STANDING ? -0.24f : -0.05f, -0.06f );
    return BackAndForth( 0.6f, AtEase( xCue ), xLow, 0.3f );
}

Motion TakeAim( const Cue& xCue )
{
    return Motion( 0.25f, { { 0, Aiming( xCue ) } } ); // the game fades it in
}

Motion Fire( const Cue& xCue )
{
    const Pose xAim = Aiming( xCue );
    switch ( xCue.m_eHeld )
    {
    case HELD_GRENADE:
    case HELD_ROCK: return Throw( xCue );
    case HELD_MACHINE_PISTOL: return BackAndForth( 0.12f, xAim, Recoiling( xAim, 0.6f ), 0.3f );
    case HELD_PISTOL:
        return BackAndForth( 0.3f, xAim, Pose( xAim ).Nudge( At( 0, 0.03f, -0.035f ), Turn( 0, -16 ) ), 0.15f )
            .Heard( NOISE_KNIFE, 0.1f );
    default: return BackAndForth( 0.55f, xAim, Recoiling( xAim, 2.5f ), 0.1f ).Heard( NOISE_BOLT, 0.6f );
    }
}

// The weapon hangs on the right fist, so the left one does the work: out with the old, to the belt, in with the new, and cock it.
Motion Reload( const Cue& xCue )
{
    const Feed& xFeed = xCue.m_eHeld == HELD_PISTOL  ? FEED_IN_GRIP
                        : xCue.m_eHeld == HELD_RIFLE ? FEED_FROM_ABOVE
                                                     : FEED_FROM_BELOW;
    const bool bLying = xCue.m_ePosture == PRONE;
    const Limb xOnItsSide = { { At( 0.15f, -0.1f, 0.3f ), Turn( -20, -12, 65 ) }, ELBOW_DOWN };
    const Limb xBeforeChest = { { At( 0.09f, -0.24f, xFeed.m_fHeldOut ), Turn( -35, -24, xFeed.m_fCant ) }, ELBOW_OUT };
    const Pose xHeld = Looking( AtEase( xCue ), 0, 22 ).Reach( RIGHT, bLying ? xOnItsSide : xBeforeChest );

    const Mireo_Quat xTurn = Turn( 50, 5, xFeed.m_fHandRoll );
    const Pose xAtWell = Handling( xHeld, xFeed.m_xWell, xTurn );
    const Pose xClear = Handling( xHeld, xFeed.m_xWell + At( -0.02f, xFeed.m_fClearance, 0 ), xTurn );
    const Pose xAtBolt = Handling( xHeld, At( -0.03f, 0.07f, 0.11f ), Turn( 60, 0, 40 ) );
    const Pose xCocked = Handling( xHeld, At( -0.03f, 0.07f, 0.02f ), Turn( 70, 0, 40 ) );
    return Motion( xFeed.m_fSeconds,
                   { { 0, AtEase( xCue ) },
                     { 0.125f, xAtWell },
                     { 0.2f, xClear },
                     { 0.35f, bLying ? AtBelt( xHeld, LEFT, 0.34f, -0.02f ) : AtBelt( xHeld, LEFT, 0.1f, 0.19f ) },
                     { 0.525f, xClear },
                     { 0.6f, xAtWell },
                     { 0.725f, xAtBolt },
                     { 0.8f, xCocked },
                     { 1, AtEase( xCue ) } } )
        .Heard( NOISE_RELOAD, 0.45f )
        .Heard( NOISE_BOLT, 0.74f );
}

// Over the shoulder or into the belt, where the game takes it from him halfway through. Whatever it was, the empty hand ends in
// the same place, from which the next weapon's motion starts.
Motion PutAway( const Cue& xCue )
{
    const Pose xEmptyHanded = AtBelt( Stance( xCue.m_ePosture ), RIGHT, 0.26f, 0.04f );
    Pose xAway = AtBelt( Stance( xCue.m_ePosture ), RIGHT, 0.24f, -0.06f );
    if ( NeedsBothHands( xCue.m_eHeld ) )
        xAway.m_axArms[RIGHT] = { { At( 0.27f, 0.16f, -0.02f ), Turn( 0, -115 ) }, At( 1, -0.8f, 0.3f ) };
    return Motion( 0.7f, { { 0, AtEase( xCue ) }, { 0.5f, xAway }, { 1, xEmptyHanded } } ).Heard( NOISE_GRIP, 0.5f );
}

Motion TakeOut( const Cue& xCue )
{
    return PutAway( xCue ).Reversed();
}

Motion Discard( const Cue& xCue )
{
    return Motion(
        0.5f,
        { { 0, AtEase( xCue ) },
          { 1, Stance( xCue.m_ePosture ).Reach( RIGHT, { { At( 0.42f, -0.2f, 0.42f ), Turn( 20, 5, -60 ) }, ELBOW_BACK } ) } } );
}

// One step to the side, from behind a corner.
Motion LeanOut( const Cue& xCue )
{
    const Side eSide = xCue.m_fHeading > 0 ? RIGHT : LEFT;
    const Pose xIn = AtEase( xCue );
    Pose xOut = xIn;
    xOut.m_xHips += OnSide( eSide, At( 0.27f, xCue.m_ePosture == STANDING ? -0.1f : 0, 0 ) );
    xOut.m_axLegs[eSide].m_xEnd.m_xPosition += OnSide( eSide, At( 0.36f, 0, 0 ) );
    if ( xCue.Says( "rest" ) )
        return Breathe( xOut );

    Pose xStepping = Pose::Blend( xIn, xOut, 0.5f );
    xStepping.m_axLegs[eSide].m_xEnd.m_xPosition.y -= 0.07f;
    const Motion xStep( 0.5f, { { 0, xIn }, { 0.5f, xStepping, EASE_IN }, { 1, xOut, EASE_OUT } } );
    return xCue.Says( "out" ) ? xStep : xStep.Reversed();
}

Motion Flinch( const Cue& xCue )
{
    const Pose xBefore = xCue.Says( "aim" ) ? Aiming( xCue ) : xCue.Says( "motorbike1" ) ? Sit() : Armed( xCue, xCue.m_ePosture );
    const float fTwist = xCue.Says( "larm" ) ? -24 : xCue.Says( "rarm" ) ? 24 : 5, fForward = xCue.Says( "f" ) ? 1 : -1;
    const float fBow = xCue.Says( "player" ) ? 20 : 13; // only his upper body takes part
    Pose xStruck = Pose( xBefore ).Bend( Turn( -fTwist * fForward, fBow * fForward ) );
    xStruck.m_xHead = xStruck.m_xHead * Turn( 0, 14 );
    if ( xCue.m_ePosture == STANDING )
        xStruck.m_xHips += At( 0, xCue.Says( "lleg" ) || xCue.Says( "rleg" ) ? -0.14f : -0.04f, 0.05f * fForward );
    if ( xCue.m_ePosture != STANDING || xCue.Says( "player" ) )
        return BackAndForth( 0.55f, xBefore, xStruck, 0.2f );

    // Whichever way the bullet has pushed him, he doubles up, and is still bent when he goes on: it has to be seen from 100 metres.
    Pose xDoubledUp = Pose( xBefore ).Bend( Turn( -fTwist, 38 ) );
    xDoubledUp.m_xHips += At( 0, -0.2f, -0.08f );
    return Motion( 0.7f, { { 0, xBefore },
                           { 0.15f, xStruck, EASE_OUT },
                           { 0.5f, xDoubledUp },
                           { 1, Pose::Blend( xBefore, xDoubledUp, 0.6f ) } } );
}

// To either side he twists round as he falls. It begins with the blow: the game blends into that from however he was, within a
// fifth of a second.
Motion Die( const Cue& xCue )
{
    if ( xCue.m_ePosture == PRONE )
    {
        const Pose xStruck = Stance( PRONE ).Bend( Turn( 12, -14, 8 ) );
        const Pose xCollapsed = LieDead( false, xCue.m_iVariant ).Move( { xStruck.m_xHips.Horizontal() } );
        return Motion( 0.6f, { { 0, xStruck }, { 0.8f, xCollapsed, EASE_IN } } );
    }

    const bool bOnBack =
        xCue.m_fHeading == 180 || ( xCue.m_fHeading != 0 && ( xCue.m_iVariant == 1 || xCue.m_ePosture == CROUCHED ) );
    const float fSideways = xCue.m_ePosture == CROUCHED ? 0.5f : 0.8f; // his legs are in the way
    const float fYaw = std::remainder( xCue.m_fHeading + ( bOnBack ? 180 : 0 ), 360.0f ) * fSideways +
                       30 * Swing( 0.3f * float( xCue.m_iVariant ) );
    const float fPush = bOnBack ? -1 : 1, fTwist = xCue.m_iVariant % 2 ? 12 : -12;
    const bool bHead = xCue.Says( "head" );

    // The knees give, and the hips go with the push. A head that is hit goes first, else it is left behind.
    Pose xStruck = Stance( xCue.m_ePosture ).Bend( Turn( fYaw / 4 + fTwist, fPush * ( bHead ? 20 : 30 ) ) );
    xStruck.m_xHead = xStruck.m_xHead * Turn( 0, fPush * ( bHead ? 40 : -25 ) );
    xStruck.m_xHips += Turn( fYaw ).RotateVector( At( 0, xCue.m_ePosture == CROUCHED ? 0.06f : -0.12f, 0.14f * fPush ) );
    if ( xCue.m_ePosture == STANDING && bOnBack )
        xStruck.m_axLegs[RIGHT] = Plant( At( 0.16f, 0.05f, -0.22f ), 17, 10 );
    xStruck.Reach( RIGHT, FlungOpen( 0.44f, -0.2f, 0.3f ) ).Reach( LEFT, OnSide( LEFT, FlungOpen( 0.36f, -0.08f, 0.36f ) ) );

    // Who knelt lies as none does who stood.
    const int iWay = xCue.m_ePosture == CROUCHED ? 1 + std::abs( int( xCue.m_fHeading ) ) / 90 : xCue.m_iVariant;
    const Pose xLying = OnSide( xCue.m_fHeading < 0 ? LEFT : RIGHT, LieDead( bOnBack, iWay ) );
    std::vector<KeyPose> axKeys = { { 0, xStruck } };
    for ( const KeyPose& xKey : bOnBack ? FallBack( xLying ) : FallForward( xLying ) )
        axKeys.emplace_back( xKey ).m_xPose.Move( { {}, Turn( fYaw ) } );
    if ( xCue.m_ePosture == CROUCHED && !bOnBack )
        axKeys.erase( axKeys.begin() + 1 ); // he is on his knee already
    return Motion( xCue.m_ePosture == STANDING ? 0.82f : 0.66f, axKeys ).Heard( NOISE_FALL, 0.78f );
}

Motion LieWounded( const Cue& xCue )
{
    const Pose xStill = Die( xCue ).m_fnPose( 1 );
    Pose xStirring = Pose( xStill ).Bend( Turn( -6, -12 ) );
    xStirring.m_axLegs[RIGHT].m_xEnd.m_xPosition.z += 0.15f;
    return BackAndForth( 3, xStill, xStirring );
}

// He stirs once more, and his limbs come to rest another way.
Motion DieWounded( const Cue& xCue )
{
    const Motion xStirring = LieWounded( xCue );
    const Pose xStill = xStirring.m_fnPose( 0 );
    const Pose xAtRest = LieDead( false, 2 ).Move( { xStill.m_xHips.Horizontal() } );
    return Motion( 1.3f, { { 0, xStill }, { 0.4f, xStirring.m_fnPose( 0.5f ) }, { 1, xAtRest } } );
}

// He stands in a tank's hatch at first, climbs out of it, reels, and falls.
Motion BurnToDeath( const Cue& )
{
    const Limb xOnRim = { { At( 0.4f, -0.42f, 0.12f ), Turn( 0, 70 ) }, ELBOW_BACK };
    const Limb xFlungUp = { { At( 0.3f, 0.42f, 0.2f ), Turn( 0, -80 ) }, ELBOW_OUT };
    const Limb xFlungOut = { { At( 0.58f, -0.05f, -0.05f ), Turn( 70 ) }, ELBOW_BACK };
    const Limb xBeforeFace = { { At( 0.09f, 0.16f, 0.24f ), Turn( -15, -85 ) }, At( 0.6f, -1, 0.3f ) };
    constexpr Mireo_BonePose BESIDE_HATCH = { At( 0, 0, 0.35f ) };

    const auto Screaming = []( Pose xPose ) {
        xPose.m_xExpression = { 1, -1, 0.8f };
        return xPose;
    };
    const auto InHatch = [&]( float fDepth, float fStoop ) {
        return Screaming( WithBothArms( Stance( STANDING ).Bend( Turn( 0, fStoop ) ), xOnRim ) ).Move( { At( 0, -fDepth, 0 ) } );
    };
    const auto Reeling = [&]( Side eSide, float fPitch, const Limb& xArm, const Limb& xOther ) {
        Pose xPose = Leaning( Stance( STANDING ), eSide ).Bend( Turn( 26 * Outwards( eSide ), fPitch, -10 * Outwards( eSide ) ) );
        xPose.m_xHips += At( 0.05f * Outwards( eSide ), -0.06f, 0 );
        xPose.m_axLegs[eSide] = OnSide( eSide, Plant( At( 0.2f, 0, 0.22f ), 15 ) );
        const Side eOther = eSide == LEFT ? RIGHT : LEFT;
        return Screaming( xPose.Reach( eSide, OnSide( eSide, xArm ) ).Reach( eOther, OnSide( eOther, xOther ) ) )
            .Move( BESIDE_HATCH );
    };

    std::vector<KeyPose> axKeys = { { 0, InHatch( 1.25f, 0 ) },
                                    { 0.1f, InHatch( 0.75f, 15 ), EASE_OUT },
                                    { 0.175f, InHatch( 0.3f, 40 ) },
                                    { 0.25f, Pose( Screaming( Cower( Cue( "crouch" ) ).m_fnPose( 0 ) ) ).Move( BESIDE_HATCH ) },
                                    { 0.325f, Reeling( RIGHT, -18, xFlungUp, xFlungOut ), EASE_OUT },
                                    { 0.4f, Reeling( LEFT, 20, xFlungOut, xBeforeFace ) },
                                    { 0.475f, Reeling( RIGHT, 24, xBeforeFace, xFlungOut ) },
                                    { 0.55f, Reeling( LEFT, -20, xFlungUp, xFlungUp ) },
                                    { 0.625f, Reeling( RIGHT, 16, xFlungOut, xBeforeFace ) },
                                    { 0.675f, Reeling( LEFT, 28, xBeforeFace, xBeforeFace ) } };
    constexpr float FALLS_AT = 0.6f, FALLS_FOR = 0.3f; // its own keys begin halfway
    for ( KeyPose& xKey : FallForward( LieOnFace() ) )
        axKeys.push_back( { FALLS_AT + FALLS_FOR * xKey.m_fTime, xKey.m_xPose.Move( BESIDE_HATCH ), xKey.m_eEase } );
    const Pose xLying = axKeys.back().m_xPose;
    axKeys.push_back( { 0.925f, Pose( xLying ).Bend( Turn( -6, -14 ) ) } );
    axKeys.push_back( { 1, xLying } );
    return Motion( 8, axKeys );
}

Motion Surrender( const Cue& xCue )
{
    return Breathe( WithBothArms( Stance( xCue.m_ePosture ),
                                  { { At( 0.38f, 0.38f, 0.1f ), Turn( 0, -90 ) * Turn( 0, 0, -80 ) }, ELBOW_OUT } ) );
}

Motion Cower( const Cue& xCue )
{
    Pose xPose = Looking( Stance( xCue.m_ePosture ).Bend( Turn( 0, 24 ) ), 0, 20 );
    xPose.m_xHips += At( 0, xCue.m_ePosture == STANDING ? -0.13f : 0, -0.07f );
    return Breathe( WithBothArms( xPose, { { At( 0.11f, 0.23f, 0.23f ), Turn( -15, -85 ) }, At( 0.4f, -1, 0.6f ) } ) );
}

Motion Beckon( const Cue& xCue )
{
    const Pose xRest = Carry( Stance( xCue.m_ePosture ), HELD_PISTOL );
    const Pose xFar = Pose( xRest ).Reach( LEFT, { { At( -0.3f, 0.18f, 0.52f ), Turn( -5, -35 ) }, OnSide( LEFT, ELBOW_DOWN ) } );
    const Pose xNear = Pose( xRest ).Reach( LEFT, { { At( -0.3f, 0.36f, 0.14f ), Turn( 0, -100 ) }, At( -0.6f, -0.6f, 1 ) } );
    return Motion( 1.6f, { { 0, xRest }, { 0.25f, xNear }, { 0.4f, xFar }, { 0.55f, xNear }, { 0.7f, xFar }, { 1, xRest } } );
}

// He kneels down for it, and at the end he is on his way up. His hand is still where he has worked: there the game puts the
// charge.
static Motion OnOneKnee( const Cue& xCue, const Motion& xWork )
{
    constexpr float DOWN = 0.24f, UP = 0.16f; // of the time
    const Pose xWorking = xWork.m_fnPose( 0 );
    const std::vector<KeyPose> axDown = { { 0, AtEase( xCue ) }, { 0.45f, Sinking( xCue ), EASE_IN }, { 1, xWorking, EASE_OUT } };
    Pose xRising = Sinking( xCue ).Bend( Turn( 0, 22 ) );
    xRising.ReachTo( RIGHT, { xWorking.GetShoulders() * xWorking.m_axArms[RIGHT].m_xEnd, ELBOW_OUT } );
    return Motion( xWork.m_fSeconds, [=]( float fTime ) {
        if ( fTime < DOWN )
            return Sequence( axDown, fTime / DOWN );
        const float fUp = ( fTime - 1 + UP ) / UP;
        return fUp < 0 ? xWork.m_fnPose( ( fTime - DOWN ) / ( 1 - DOWN - UP ) )
                       : Pose::Blend( xWorking, xRising, Content_SmoothStep( 0, 1, fUp ) );
    } );
}

// Both hands are busy with something in front of him: on the ground, unless he stands.
Motion Work( const Cue& xCue )
{
    const Posture ePosture =
        xCue.m_ePosture == STANDING && ( xCue.Says( "plant" ) || xCue.Says( "inject" ) ) ? CROUCHED : xCue.m_ePosture;
    const Pose xBent =
        Looking( Stance( ePosture ).Bend( Turn( 0, ePosture == CROUCHED ? 42 : 5 ) ), 0, ePosture == CROUCHED ? 0 : 22 );
    Motion xWork( 2, [xBent, ePosture]( float fTime ) {
        Pose xPose = xBent;
        for ( const Side eSide : BOTH_SIDES )
        {
            const float fPhase = 2 * fTime + ( eSide == LEFT ? 0.35f : 0 );
            const Mireo_Vector_3 xPlace = ePosture == CROUCHED ? At( 0.08f, -0.5f, 0.22f ) : At( 0.08f, -0.2f, 0.36f );
            const Mireo_BonePose xFist = { xPlace + At( 0.02f * Swing( fPhase ), 0.02f * Swing( fPhase + 0.25f ), 0 ),
                                           Turn( -25, ePosture == CROUCHED ? 55 : 0, -30 + 15 * Swing( fPhase ) ) };
            xPose.Reach( eSide, OnSide( eSide, Limb{ xFist, ELBOW_OUT } ) );
        }
        return xPose;
    } );
    if ( ePosture != xCue.m_ePosture )
        xWork = OnOneKnee( xCue, xWork );
    if ( xCue.Says( "plant" ) )
        return xWork.Heard( NOISE_PLANT, 0.7f );
    return xCue.Says( "loot" ) || xCue.Says( "searchbody" ) ? xWork.Heard( NOISE_RUMMAGE, 0.2f ).Heard( NOISE_RUMMAGE, 0.7f )
                                                            : xWork;
}

Motion PickUp( const Cue& xCue )
{
    const Side eSide = xCue.Says( "lefthand" ) ? LEFT : RIGHT;
    const bool bLying = xCue.m_ePosture == PRONE;
    const Pose xRest = Carry( Stance( xCue.m_ePosture ), HELD_PISTOL );
    const Limb xArm = { { bLying ? At( 0.2f, -0.22f, 0.55f ) : At( 0.16f, -0.58f, 0.2f ), Turn( 0, bLying ? 15 : 65, -70 ) },
                        ELBOW_OUT };
    return BackAndForth( 0.8f, xRest, Pose( xRest ).Bend( Turn( 0, bLying ? 4 : 45 ) ).Reach( eSide, OnSide( eSide, xArm ) ) );
}

// As seen from his seat: at the wheel, or on the ends of the handlebar.
static Limb AtTheWheel( const Cue& xCue )
{
    if ( xCue.Says( "motorbike1" ) )
        return { { At( 0.355f, 0.8f, 0.43f ), Turn( -15, 5, -80 ) }, ELBOW_OUT };
    const Mireo_Vector_3 xWheel = xCue.Says( "kubelwagen" ) ? At( 0, 0.69f, 0.41f ) : At( 0, 0.87f, 0.54f );
    return { { xWheel + At( 0.17f, 0, 0 ), Turn( 0, -20, -25 ) }, ELBOW_DOWN };
}

Motion SitStill( const Cue& xCue )
{
    Pose xPose = Sit();
    if ( xCue.Says( "driver" ) )
    {
        xPose.Bend( Turn( 0, 8 ) );
        for ( const Side eSide : BOTH_SIDES )
            xPose.ReachTo( eSide, OnSide( eSide, AtTheWheel( xCue ) ) );
    }
    return Breathe( xPose );
}

// A driver falls on to his wheel. The others fold up over their knees: above the side of a lorry a hanging head looks alive.
Motion SitDying( const Cue& xCue )
{
    const bool bFolds = xCue.Says( "passenger" );
    Pose xSlumped = Looking( Sit().Bend( Turn( 0, bFolds ? 72 : 34, xCue.m_iVariant % 2 ? 12 : -10 ) ), 15, 25 );
    xSlumped.m_xPelvis = Turn( 0, bFolds ? 25 : 0 );
    return Motion(
        1.1f, { { 0, Sit() }, { 0.2f, Sit().Bend( Turn( 0, -12 ) ), EASE_OUT }, { 0.9f, WithBothArms( xSlumped, Dangle() ) } } );
}

// In three bunks they lie unalike, and turn over now and then.
Motion Sleep( const Cue& xCue )
{
    const Pose xOnSide = LieAsleep( ON_HIS_SIDE, 0.4f );
    if ( xCue.Says( "1" ) )
        return TurnOver( 23, LieAsleep( ON_HIS_BACK, 0.03f ), LieAsleep( ON_HIS_SIDE + 15, 0.3f ) );
    if ( xCue.Says( "2" ) )
        return TurnOver( 31, xOnSide, LieAsleep( ON_HIS_SIDE + 35, 0.2f ) );
    return TurnOver( 27, LieAsleepOnFace(), xOnSide );
}

// From a seat or a bed; or, for one who enters, on to it.
Motion GetUp( const Cue& xCue )
{
    if ( const std::optional<Motion> xClimb = ClimbInOrOut( xCue.m_xName ) )
        return *xClimb;
    const Pose xInBed = WithBothArms( LieOnBack(), { { At( 0.07f, 0.16f, 0.3f ), Turn( -65, 0, -90 ) }, At( 1, -0.3f, 0 ) } );
    Pose xRising = Pose::Blend( Sit(), Stance( STANDING ), 0.4f ).Bend( Turn( 0, 30 ) );
    const Motion xRise =
        xCue.Says( "bunkbed" )
            ? Motion( 2.2f, { { 0, xInBed }, { 0.5f, Sit() }, { 0.75f, xRising, EASE_IN }, { 1, Stance( STANDING ), EASE_OUT } } )
            : Motion( 1.2f, { { 0, Sit() }, { 0.5f, xRising, EASE_IN }, { 1, Stance( STANDING ), EASE_OUT } } );
    return xCue.Says( "enter" ) ? xRise.Reversed() : xRise;
}

// The carrier and his load play these together.
static Motion LiftOrPutDown( const Cue& xCue, Motion xLifting )
{
    if ( xCue.Says( "drop" ) )
        xLifting.m_fSeconds = 1.4f;
    return xCue.Says( "lift" ) ? xLifting : xLifting.Reversed();
}

static Motion Stoop()
{
    return Motion( 1.9f,
                   { { 0, Stance( STANDING ) }, { 0.4f, Work( Cue( "crouch" ) ).m_fnPose( 0 ) }, { 1, Stance( STANDING ) } } );
}

// He hangs on the carrier's chest, so to lie still on the ground he must undo what that does.
Motion BeCarried( const Cue& xCue )
{
    const Pose xLying = LieOnFace().Move( { At( 0, 0, 0.6f ), Turn( -110 ) } );
    if ( !xCue.Says( "lift" ) && !xCue.Says( "drop" ) && !xCue.Says( "lower" ) )
        return Motion( 1, { { 0, xCue.Says( "down" ) ? xLying : HangOverShoulder() } } );

    const Motion xCarrier = Stoop();
    return LiftOrPutDown(
        xCue, Motion( xCarrier.m_fSeconds, [=]( float fTime ) {
            const Mireo_BonePose xChest = xCarrier.m_fnPose( fTime ).GetShoulders() * Pose().GetShoulders().Inverse();
            return Pose::Blend( xLying, HangOverShoulder().Move( xChest ), Content_SmoothStep( 0.35f, 1, fTime ) )
                .Move( xChest.Inverse() );
        } ) );
}

Motion Lift( const Cue& xCue )
{
    return xCue.Says( "ready" ) ? Rest( xCue )
                                : LiftOrPutDown( xCue, Stoop() ).Heard( xCue.Says( "lift" ) ? NOISE_LIFT : NOISE_FALL, 0.5f );
}

Motion Blink( const Cue& )
{
    Pose xShut = Stance( STANDING );
    xShut.m_xExpression.m_fEyesShut = 1;
    Motion xBlink( 0.2f, { { 0, Stance( STANDING ) }, { 0.2f, xShut }, { 0.7f, xShut }, { 1, Stance( STANDING ) } } );
    xBlink.m_uBones = LAYER_EYELIDS;
    return xBlink;
}

Motion MakeFace( const Cue& xCue )
{
    const bool bLoud = xCue.Says( "shout" ) || xCue.Says( "scream" ), bSpeaking = xCue.Says( "speaking" );
    const bool bStartled = xCue.Says( "scared" ) || xCue.Says( "surprised" );
    Motion xFace( 0.9f, [=]( float fTime ) {
        const float fSyllable = ( 1 + Swing( 3 * fTime ) ) / 2;
        Pose xPose = Stance( STANDING );
        xPose.m_xExpression = { bLoud       ? 0.7f + 0.3f * fSyllable
                                : bSpeaking ? 0.5f * fSyllable
                                : bStartled ? 0.5f
                                            : 0,
                                bStartled   ? 1.0f
                                : bSpeaking ? 0.0f
                                            : -1.0f };
        return xPose;
    } );
    xFace.m_uBones = LAYER_FACE;
    return xFace;
}
}
