#pragma once

// The poses that all motions start from: how the body stands, kneels and lies, and how the arms hold each kind of thing.
//
// The game lays any upper body over any legs, standing or crouched, and bones are stored within their parents. So the pelvis is
// upright and faces forward in all of those, and the spine does all the leaning: a weapon then points the same way over all legs.

#include "People/Content_Pose.h"

namespace Content_People
{
enum Posture
{
    STANDING,
    CROUCHED,
    PRONE,
};

enum Held
{
    HELD_NOTHING,
    HELD_RIFLE,
    HELD_MACHINE_PISTOL,
    HELD_PISTOL,
    HELD_GRENADE,
    HELD_ROCK, // in the left hand, while the right one keeps its weapon
    HELD_LAUNCHER,
    HELD_BINOCULARS,
    HELD_BUCKET,
};

constexpr bool NeedsBothHands( Held eHeld )
{
    return eHeld == HELD_RIFLE || eHeld == HELD_MACHINE_PISTOL || eHeld == HELD_LAUNCHER;
}

// Elbows of the right arm.
inline constexpr Mireo_Vector_3 ELBOW_BACK = At( 0.35f, 0, -1 ), ELBOW_DOWN = At( 0.45f, -1, -0.25f ),
                                ELBOW_OUT = At( 1, -0.55f, -0.3f );

// Of one who lies straight on his elbows, as he crawls. At rest he lies so many degrees askew, with his legs to the left.
inline constexpr Mireo_Vector_3 LYING_HIPS = At( 0, 0.125f, -0.2f );
inline constexpr float LYING_ASKEW = 15;

// A foot whose sole would stand at xOnGround, rolled up on to its toes or, for a negative pitch, back on to its heel.
Limb Plant( const Mireo_Vector_3& xOnGround, float fYaw, float fPitch = 0 );

// The right arm hanging, swung forward by some degrees and bent by some more; from between the shoulders.
Limb Dangle( float fSwing = 0, float fBend = 16 );

// With empty hands.
Pose Stance( Posture ePosture );

// These change only the upper body.
Pose Carry( Pose xPose, Held eHeld );
Pose Aim( Pose xPose, Held eHeld );
Pose AimFromHip( Pose xPose );

// With the hips over the origin and the head forward for a man on his face, backward for one on his back.
Pose LieOnFace();
Pose LieOnBack();

// With his limbs as they happened to fall: from 0 on there are five ways on his back, and four on his face.
Pose LieDead( bool bOnBack, int iWay );

Pose Sit();
Pose HangOverShoulder(); // of somebody who stands at the origin
}
