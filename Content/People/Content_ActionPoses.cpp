#include "People/Content_ActionPoses.h"

namespace Content_People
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

// Halfway between standing and kneeling, with both feet off their places.
Pose Sinking( const Cue& xCue )
{
    Pose xPose = Pose::Blend( Armed( xCue, STANDING ), Armed( xCue, CROUCHED ), 0.5f );
    xPose.m_axLegs[LEFT] = Plant( At( -0.17f, 0.05f, 0.27f ), -8 );
    xPose.m_axLegs[RIGHT] = Plant( At( 0.13f, 0.04f, -0.3f ), 14, 35 );
    return xPose.Bend( Turn( 0, 8 ) );
}

// Onto one leg, whose side of the hips rises; the other knee gives. Feet and neck stay where they are: a knife that is led to the
// middle of his back must find it.
Pose Leaning( Pose xPose, Side eOn )
{
    xPose.m_xHips += At( 0.06f * Outwards( eOn ), -0.012f, 0 );
    xPose.m_xPelvis = Turn( 0, 0, -6 * Outwards( eOn ) ) * xPose.m_xPelvis;
    return xPose.Bend( Turn( 0, 0, -7 * Outwards( eOn ) ) );
}

Pose Looking( Pose xPose, float fYaw, float fPitch )
{
    xPose.m_xHead = Turn( fYaw * 0.75f, fPitch ) * xPose.m_xHead;
    return xPose.Bend( Turn( fYaw / 4 ) );
}

Pose WithBothArms( Pose xPose, const Limb& xRight )
{
    return xPose.Reach( LEFT, OnSide( LEFT, xRight ) ).Reach( RIGHT, xRight );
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

Motion BackAndForth( float fSeconds, const Pose& xOne, const Pose& xOther, float fTurnAt )
{
    return Motion( fSeconds, { { 0, xOne }, { fTurnAt, xOther, fTurnAt < 0.4f ? EASE_OUT : EASE_BOTH }, { 1, xOne } } );
}
}
