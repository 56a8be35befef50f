// Aiming, firing, throwing, reloading and changing weapons.

#include "People/Content_ActionPoses.h"

namespace Content_People
{
namespace
{
// The left fist somewhere else on the weapon.
Pose Handling( Pose xPose, const Mireo_Vector_3& xPlace, const Mireo_Quat& xTurn )
{
    return xPose.Grip( { xPlace, xTurn }, OnSide( LEFT, ELBOW_DOWN ) );
}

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
    const float fSeconds = xCue.m_eHeld == HELD_LAUNCHER ? 0.9f : NeedsBothHands( xCue.m_eHeld ) ? 0.5f : 0.4f;
    return Motion( fSeconds, { { 0, AtEase( xCue ) }, { 0.5f, xAway }, { 1, xEmptyHanded } } ).Heard( NOISE_GRIP, 0.5f );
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
}
