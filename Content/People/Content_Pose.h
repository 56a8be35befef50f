#pragma once

// A pose as a puppeteer would describe it: where the hips, feet and fists are, and where chest and head face. The joints between
// them follow by themselves, so feet stay planted and hands stay on a weapon however poses are blended.

#include "People/Content_Skeleton.h"

#include <span>

namespace Content_People
{
struct Limb
{
    Mireo_BonePose m_xEnd = {};   // the ankle or the hollow of the fist; unturned, toes or knuckles point forward
    Mireo_Vector_3 m_xJoint = {}; // where knee or elbow points
};

constexpr Limb OnSide( Side eSide, const Limb& xRight )
{
    return { OnSide( eSide, xRight.m_xEnd ), OnSide( eSide, xRight.m_xJoint ) };
}

struct Expression
{
    float m_fMouthOpen = 0, m_fBrowsRaised = 0, m_fEyesShut = 0; // up to 1; a frown is negative
};

struct Pose
{
    // In the model.
    Mireo_Vector_3 m_xHips = At( 0, HIPS_HEIGHT, 0 );
    Mireo_Quat m_xPelvis = MIREO_IDENTITY_QUAT, m_xChest = MIREO_IDENTITY_QUAT, m_xHead = MIREO_IDENTITY_QUAT;
    Limb m_axLegs[2] = {};

    // Of the root, on which all hangs. It changes nothing that is seen; but where the game blends from one place into another it
    // sets only the root there at once, so that must have turned along.
    Mireo_Quat m_xFacing = MIREO_IDENTITY_QUAT;

    // Within GetShoulders, so that the arms go along with the chest.
    Limb m_axArms[2] = {};

    // Where the left fist belongs on what the right one holds, and how far it has left its own place for that.
    Mireo_BonePose m_xGrip = {};
    float m_fGripping = 0;

    float m_fCrane = 0; // degrees by which the neck is stretched forward
    Expression m_xExpression = {};

    // An arm given in the model's axes: from between the shoulders as they are now, or from the origin. The left one lets go.
    Pose& Reach( Side eSide, const Limb& xFromShoulders );
    Pose& ReachTo( Side eSide, const Limb& xInModel );

    Pose& Grip( const Mireo_BonePose& xOnWeapon, const Mireo_Vector_3& xElbow );
    Pose& Bend( const Mireo_Quat& xTurn );                             // the chest, with head and arms
    Pose& Move( const Mireo_BonePose& xPlace );                        // everything
    Pose& Nudge( const Mireo_Vector_3& xBy, const Mireo_Quat& xTurn ); // the right fist, in its own axes

    Mireo_BonePose GetShoulders() const;
    Bones Solve() const;

    static Pose Blend( const Pose& xA, const Pose& xB, float fShare );
};

Pose OnSide( Side eSide, const Pose& xRight );

// How a key pose is approached.
enum Ease
{
    EASE_BOTH,
    EASE_IN, // ever faster, as things fall
    EASE_OUT,
    EASE_NONE,
};

struct KeyPose
{
    float m_fTime;
    Pose m_xPose;
    Ease m_eEase = EASE_BOTH;
};

// By ascending time. The last one is held.
Pose Sequence( std::span<const KeyPose> axKeys, float fTime );
}
