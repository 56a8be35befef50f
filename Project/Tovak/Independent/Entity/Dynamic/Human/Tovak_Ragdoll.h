#pragma once

// Between the human skeleton and the nodes of a ragdoll, in both directions. It remembers the last pose, from which a straight
// arm takes its twist.

#include "Animation/Tovak_Human_Bones.h"
#include "Core/Mireo_Maths.h"

#include <array>
#include <memory>

class Mireo_Animation;
class Mireo_Hierarchy;
class Mireo_Ragdoll;

class Tovak_Ragdoll
{
public:
    // From the body as it was last posed, standing there. The whole of it starts with the velocity, and the bone that was hit
    // moves that far in a single step. Null, with a report, for a skin that is no human's.
    std::unique_ptr<Mireo_Ragdoll> Create( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation,
                                           const Mireo_Vector_3& xVelocity, int iHitBone, const Mireo_Animation& xBody );

    void PoseSkeleton( const Mireo_Ragdoll& xRagdoll, Mireo_Animation& xBody );

private:
    struct Arm;
    struct Leg;

    void FollowParents( const Mireo_Hierarchy& xSkin, int iFirstBone, int iLastBone );
    void PoseArm( const Mireo_Ragdoll& xRagdoll, const Mireo_Hierarchy& xSkin, const Arm& xArm );
    void PoseLeg( const Mireo_Ragdoll& xRagdoll, const Leg& xLeg );

    // In the world. A limb runs along its bone's x.
    std::array<Mireo_Vector_3, TOVAK_NUM_HUMAN_BONES> m_axPositions = {};
    std::array<Mireo_Matrix_3x3, TOVAK_NUM_HUMAN_BONES> m_axRotations = {};
};
