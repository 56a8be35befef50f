// Sitting, sleeping, and getting up from either.

#include "People/Content_ActionPoses.h"

#include "People/Content_Boarding.h"

namespace Content_People
{
namespace
{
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
    return WithGunAlong( LieOnFace().Move( { LYING_HIPS.Horizontal() } ), 0 );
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

// As seen from his seat: at the wheel, or on the ends of the handlebar.
Limb AtTheWheel( const Cue& xCue )
{
    if ( xCue.Says( "motorbike1" ) )
        return { { At( 0.355f, 0.8f, 0.43f ), Turn( -15, 5, -80 ) }, ELBOW_OUT };
    const Mireo_Vector_3 xWheel = xCue.Says( "kubelwagen" ) ? At( 0, 0.69f, 0.41f ) : At( 0, 0.87f, 0.54f );
    return { { xWheel + At( 0.17f, 0, 0 ), Turn( 0, -20, -25 ) }, ELBOW_DOWN };
}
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
}
