#pragma once

// The skeleton that all people share, so that every animation fits every skin. Bones are numbered and turned as the game's hit
// tests expect them: X runs along the bone, and knees and elbows point along Z. At rest the arms hang at a slant, halfway between
// where they mostly are and where they reach, which spoils the shoulders least.

#include "Animation/Mireo_Hierarchy.h"

#include <array>

class Content_Mesh;
class Mireo_ChunkWriter;

namespace Content_People
{
// clang-format off
enum Bone
{
    ROOT, PELVIS, WAIST, RIBS, CHEST, NECK, HEAD, BROWS, EYELIDS, JAW, LIPS,
    LEFT_COLLAR,  LEFT_ARM,  LEFT_FOREARM,  LEFT_HAND,  LEFT_FINGERS,
    RIGHT_COLLAR, RIGHT_ARM, RIGHT_FOREARM, RIGHT_HAND, RIGHT_FINGERS,
    LEFT_THIGH,   LEFT_SHIN,  LEFT_FOOT,
    RIGHT_THIGH,  RIGHT_SHIN, RIGHT_FOOT,
    NUMBER_OF_BONES
};
// clang-format on

enum Side
{
    LEFT,
    RIGHT
};
inline constexpr Side BOTH_SIDES[] = { LEFT, RIGHT };

// Metres.
inline constexpr float HIPS_HEIGHT = 1.01f, ANKLE_HEIGHT = 0.09f, THIGH_LENGTH = 0.45f, SHIN_LENGTH = 0.43f, LEG_OFFSET = 0.095f;
inline constexpr float HEEL_LENGTH = 0.07f, FOOT_LENGTH = 0.19f; // both from the ankle
inline constexpr float FOOT_BONE_HEIGHT = 0.12f; // above the ankle, for the game's boxes for shin and foot to meet there
inline constexpr float ARM_LENGTH = 0.28f, FOREARM_LENGTH = 0.28f, PALM_LENGTH = 0.09f;
inline constexpr float HAT_HEIGHT = 1.73f, EYE_RADIUS = 0.013f;

// Figures are easier to describe with heights that count upwards.
constexpr Mireo_Vector_3 At( float fRight, float fUp, float fForward )
{
    return { fRight, -fUp, fForward };
}
inline constexpr Mireo_Vector_3 UP = At( 0, 1, 0 ), DOWN = At( 0, -1, 0 ), FORWARD = At( 0, 0, 1 ), RIGHTWARDS = At( 1, 0, 0 );
inline constexpr float CM = 0.01f;

// Degrees: to the right, nose down, right side down. The roll comes first, the yaw last.
Mireo_Quat Turn( float fYaw, float fPitch = 0, float fRoll = 0 );

// The turn that takes x along a bone, and z as near to a direction as it can be.
Mireo_Quat Along( const Mireo_Vector_3& xBone, const Mireo_Vector_3& xZ );

constexpr float Outwards( Side eSide )
{
    return eSide == RIGHT ? 1 : -1;
}

// These take what is said of the right side to either.
constexpr Bone OnSide( Side eSide, Bone eRight )
{
    if ( eSide == RIGHT || eRight < RIGHT_COLLAR )
        return eRight;
    return Bone( eRight - ( eRight >= RIGHT_THIGH ? RIGHT_THIGH - LEFT_THIGH : RIGHT_COLLAR - LEFT_COLLAR ) );
}
constexpr Mireo_Vector_3 OnSide( Side eSide, const Mireo_Vector_3& x )
{
    return { x.x * Outwards( eSide ), x.y, x.z };
}
constexpr Mireo_BonePose OnSide( Side eSide, const Mireo_BonePose& xPlace )
{
    const auto [fX, fY, fZ, fW] = xPlace.m_xRotation;
    return { OnSide( eSide, xPlace.m_xPosition ), { fX, fY * Outwards( eSide ), fZ * Outwards( eSide ), fW } };
}

using Bones = std::array<Mireo_BonePose, NUMBER_OF_BONES>; // in model space

int GetParent( int iBone );
const Bones& GetRestingBones();

// Where the right arm is at rest, if it is described as hanging straight down from the origin with its thumb forward.
Mireo_BonePose GetRestingArm();

// The hollow of a fist at rest. What it holds has its origin there, its muzzle along z and its grip along y.
Mireo_BonePose GetRestingFist( Side eSide );

// The middle of the right eye's surface.
inline constexpr Mireo_Vector_3 RIGHT_EYE = At( 0.0317f, 1.685f, 0.083f );

// Gives a skin the bones, the markers, and for each bone the box around the vertices that mostly follow it.
void BuildSkeleton( Mireo_Hierarchy& xSkin, const Content_Mesh& xBody );

// Head, trunk, arms and legs of the skins of these names.
void WriteBodyParts( Mireo_ChunkWriter& xFile, std::vector<uint32_t> auSkinHashes );
}
