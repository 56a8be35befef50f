/*
 * Turns a posed human skeleton into ragdoll nodes, and the moving nodes back into a skeleton pose.
 * Create reads the bone matrices and sets joints, chest and knees as nodes; PoseSkeleton goes the
 * other way, from the trunk outwards to head, arms and legs. Both work on the same two arrays of
 * world positions and rotations, which outlast the call: a bone that gets no new rotation keeps
 * its last one. Bones without nodes of their own hang on their parents as in the rest pose, so a
 * parent has to be posed before them.
 */
#include "Entity/Dynamic/Human/Tovak_Ragdoll.h"

#include "Animation/Mireo_Animation.h"
#include "Core/Mireo_Assert.h"
#include "Dynamics/Mireo_Ragdoll.h"

struct Tovak_Ragdoll::Arm
{
    // The code reaches them as this index plus 1, 2 and 3, so the bone numbers must stay in that
    // order.
    int m_iUpperArm; // forearm, wrist and hand follow it
    Mireo_RagdollNode m_eShoulder, m_eElbow, m_eHand;
    // 1 for the left arm and -1 for the right, which mirrors the y that the upper arm takes from
    // the trunk.
    float m_fSide;
};

struct Tovak_Ragdoll::Leg
{
    int m_iThigh; // shin and foot follow it
    // Hinge 1 lies on the negative y side of the thigh and hinge 2 on the positive, on both legs.
    // PoseLeg relies on it for the sign of its cross products.
    Mireo_RagdollNode m_eHip, m_eHinge1, m_eHinge2, m_eAnkle;
};

namespace
{
using Vector = Mireo_Vector_3;

// Metres.
constexpr float RAGDOLL_KNEE_RADIUS = 0.1f;
constexpr float RAGDOLL_KNEE_CAP_OFFSET = 0.05f; // along thigh and shin
constexpr float RAGDOLL_CHEST_DEPTH = 0.1f;
constexpr float RAGDOLL_HAND_LENGTH = 0.1f;

constexpr float RAGDOLL_STRAIGHT_ARM_COSINE = 0.999f;

Vector Ragdoll_Cross( const Vector& xA, const Vector& xB )
{
    // The two must not be parallel: their product would be zero, with no direction to normalise.
    return Vector::CrossProduct( xA, xB ).Normalised();
}

// The part of it that stands upright on the axis.
Vector Ragdoll_Upright( const Vector& xVector, const Vector& xUnitAxis )
{
    return ( xVector - xUnitAxis * Vector::DotProduct( xVector, xUnitAxis ) ).Normalised();
}

Mireo_Matrix_3x3 Ragdoll_FromXAndZ( const Vector& xX, const Vector& xZ )
{
    // y is z cross x, which makes the frame right-handed. It is a rotation only if x and z have
    // length 1 and stand at right angles.
    return Mireo_Matrix_3x3::FromColumns( xX, Ragdoll_Cross( xZ, xX ), xZ );
}
}

std::unique_ptr<Mireo_Ragdoll> Tovak_Ragdoll::Create( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation,
                                                      const Mireo_Vector_3& xVelocity, int iHitBone,
                                                      const Mireo_Animation& xBody )
{
    const Mireo_TweenStorage* const pxPose = Mireo_Hierarchy_System::GetTweenStorage( xBody.TweenHandle );
    // The arrays have room for exactly this many bones, so any other skin has to be turned away
    // before the matrices are fetched.
    if ( !pxPose || !MIREO_VERIFY( xBody.Skin, "Failed to find skin for ragdoll system" ) ||
         !MIREO_VERIFY( xBody.Skin->NumberOfBones == TOVAK_NUM_HUMAN_BONES,
                        "This skin is incompatible with the ragdoll code at the moment" ) )
        return nullptr;

    Mireo_TweenStorage xPose = *pxPose;
    // A body that has not been posed yet starts from the rest pose.
    if ( !xPose.m_bPoseValid )
        std::ranges::copy( xBody.Skin->BoneRestPose, xPose.m_pxPose );
    xPose.GetBoneMatrices( *xBody.Skin, xPosition, xOrientation, m_axPositions, m_axRotations );

    const auto& axAt = m_axPositions;
    const auto fnKneeCap = [&]( int iShin, int iBone, float fAlong ) {
        // The shin's position is the knee joint. From there the point goes 0.1 metres along the
        // bone's z and 0.05 along its x: back up the thigh, or on down the shin.
        return axAt[iShin] + m_axRotations[iBone] * Vector{ fAlong, 0.0f, RAGDOLL_KNEE_RADIUS };
    };
    // Along each knee's own axis, for thighs turn against the pelvis: askew, the leg couldn't lie down.
    const auto fnHinge = [&]( int iThigh ) { return m_axRotations[iThigh].GetColumn( 1 ).Normalised() * RAGDOLL_KNEE_RADIUS; };
    const Vector xLeftHinge = fnHinge( TOVAK_BONE_LEFT_THIGH ), xRightHinge = fnHinge( TOVAK_BONE_RIGHT_THIGH );
    const Vector xFront = m_axRotations[TOVAK_BONE_ROOT].GetColumn( 0 ).Normalised() * RAGDOLL_CHEST_DEPTH;
    const Vector xToWaist = axAt[TOVAK_BONE_MIDDLE_SPINE] - axAt[TOVAK_BONE_PELVIS];

    Mireo_Ragdoll::NodePositions axNodes;
    axNodes[RAGDOLL_HEAD] = axAt[TOVAK_BONE_HEAD];
    axNodes[RAGDOLL_NECK] = axAt[TOVAK_BONE_NECK];
    axNodes[RAGDOLL_CHEST] = axAt[TOVAK_BONE_CHEST] + xFront;
    // Among the arm nodes A is his right side, but among the leg nodes below A is his left.
    axNodes[RAGDOLL_SHOULDER_A] = axAt[TOVAK_BONE_RIGHT_UPPER_ARM];
    axNodes[RAGDOLL_ELBOW_A] = axAt[TOVAK_BONE_RIGHT_FOREARM];
    axNodes[RAGDOLL_HAND_A] = axAt[TOVAK_BONE_RIGHT_HAND];
    axNodes[RAGDOLL_SHOULDER_B] = axAt[TOVAK_BONE_LEFT_UPPER_ARM];
    axNodes[RAGDOLL_ELBOW_B] = axAt[TOVAK_BONE_LEFT_FOREARM];
    axNodes[RAGDOLL_HAND_B] = axAt[TOVAK_BONE_LEFT_HAND];

    // The waist nodes stand over the thigh joints, as far off as the middle spine is from the
    // pelvis.
    axNodes[RAGDOLL_WAIST_A] = axAt[TOVAK_BONE_LEFT_THIGH] + xToWaist;
    axNodes[RAGDOLL_HIP_A] = axAt[TOVAK_BONE_LEFT_THIGH];
    axNodes[RAGDOLL_KNEE_A_1] = axAt[TOVAK_BONE_LEFT_SHIN] - xLeftHinge;
    axNodes[RAGDOLL_KNEE_A_2] = axAt[TOVAK_BONE_LEFT_SHIN] + xLeftHinge;
    axNodes[RAGDOLL_THIGH_FRONT_A] = fnKneeCap( TOVAK_BONE_LEFT_SHIN, TOVAK_BONE_LEFT_THIGH, -RAGDOLL_KNEE_CAP_OFFSET );
    axNodes[RAGDOLL_SHIN_FRONT_A] = fnKneeCap( TOVAK_BONE_LEFT_SHIN, TOVAK_BONE_LEFT_SHIN, RAGDOLL_KNEE_CAP_OFFSET );
    axNodes[RAGDOLL_ANKLE_A] = axAt[TOVAK_BONE_LEFT_FOOT];

    axNodes[RAGDOLL_WAIST_B] = axAt[TOVAK_BONE_RIGHT_THIGH] + xToWaist;
    axNodes[RAGDOLL_HIP_B] = axAt[TOVAK_BONE_RIGHT_THIGH];
    // The signs are the reverse of the left knee's, so node 1 is on the positive side here.
    // PoseSkeleton makes up for that by passing this pair the other way round.
    axNodes[RAGDOLL_KNEE_B_1] = axAt[TOVAK_BONE_RIGHT_SHIN] + xRightHinge;
    axNodes[RAGDOLL_KNEE_B_2] = axAt[TOVAK_BONE_RIGHT_SHIN] - xRightHinge;
    axNodes[RAGDOLL_THIGH_FRONT_B] = fnKneeCap( TOVAK_BONE_RIGHT_SHIN, TOVAK_BONE_RIGHT_THIGH, -RAGDOLL_KNEE_CAP_OFFSET );
    axNodes[RAGDOLL_SHIN_FRONT_B] = fnKneeCap( TOVAK_BONE_RIGHT_SHIN, TOVAK_BONE_RIGHT_SHIN, RAGDOLL_KNEE_CAP_OFFSET );
    axNodes[RAGDOLL_ANKLE_B] = axAt[TOVAK_BONE_RIGHT_FOOT];

    std::unique_ptr<Mireo_Ragdoll> pxRagdoll = Mireo_Ragdoll::Create( axNodes );
    // Nodes keep their motion as a way per step, so metres a second are multiplied by the step.
    pxRagdoll->InfluenceAllNodes( xVelocity * Mireo_Ragdoll::TIME_STEP );
    pxRagdoll->InfluenceNode( Mireo_Ragdoll::ConvertHitLocationToNode( iHitBone ), xVelocity );
    return pxRagdoll;
}

void Tovak_Ragdoll::PoseSkeleton( const Mireo_Ragdoll& xRagdoll, Mireo_Animation& xBody )
{
    Mireo_TweenStorage* const pxPose = Mireo_Hierarchy_System::GetTweenStorage( xBody.TweenHandle );
    if ( !xBody.Skin || !MIREO_VERIFY( pxPose, "Expected valid tween data" ) )
        return;
    const Mireo_Hierarchy& xSkin = *xBody.Skin;

    const Mireo_Matrix_3x3& xFrame = xRagdoll.GetBodyFrame();
    m_axPositions[TOVAK_BONE_ROOT] =
        ( xRagdoll.GetNodePosition( RAGDOLL_HIP_A ) + xRagdoll.GetNodePosition( RAGDOLL_HIP_B ) ) * 0.5f;
    // Exchanging two columns mirrors the frame, and negating all three mirrors it again, so it
    // stays a rotation.
    m_axRotations[TOVAK_BONE_ROOT] =
        Mireo_Matrix_3x3::FromColumns( -xFrame.GetColumn( 2 ), -xFrame.GetColumn( 1 ), -xFrame.GetColumn( 0 ) );
    FollowParents( xSkin, TOVAK_BONE_PELVIS, TOVAK_BONE_NECK );

    const Vector xUp = ( xRagdoll.GetNodePosition( RAGDOLL_HEAD ) - xRagdoll.GetNodePosition( RAGDOLL_NECK ) ).Normalised();
    // Head and neck nodes give only the way up and not where the face points, so that comes from
    // the trunk: x runs up the head, and z is the part of the trunk's front at right angles to it.
    const Vector xSide = Ragdoll_Cross( m_axRotations[TOVAK_BONE_ROOT].GetColumn( 0 ), xUp );
    m_axPositions[TOVAK_BONE_HEAD] = xRagdoll.GetNodePosition( RAGDOLL_HEAD );
    m_axRotations[TOVAK_BONE_HEAD] = Mireo_Matrix_3x3::FromColumns( xUp, xSide, Ragdoll_Cross( xUp, xSide ) );
    FollowParents( xSkin, TOVAK_BONE_FACE_1, TOVAK_BONE_LEFT_COLLAR );
    FollowParents( xSkin, TOVAK_BONE_RIGHT_COLLAR, TOVAK_BONE_RIGHT_COLLAR );

    PoseArm( xRagdoll, xSkin, { TOVAK_BONE_LEFT_UPPER_ARM, RAGDOLL_SHOULDER_B, RAGDOLL_ELBOW_B, RAGDOLL_HAND_B, 1.0f } );
    PoseArm( xRagdoll, xSkin, { TOVAK_BONE_RIGHT_UPPER_ARM, RAGDOLL_SHOULDER_A, RAGDOLL_ELBOW_A, RAGDOLL_HAND_A, -1.0f } );
    PoseLeg( xRagdoll, { TOVAK_BONE_LEFT_THIGH, RAGDOLL_HIP_A, RAGDOLL_KNEE_A_1, RAGDOLL_KNEE_A_2, RAGDOLL_ANKLE_A } );
    // Knee nodes 2 and 1, in this order, so that hinge 1 is on the negative side as in the left
    // leg.
    PoseLeg( xRagdoll, { TOVAK_BONE_RIGHT_THIGH, RAGDOLL_HIP_B, RAGDOLL_KNEE_B_2, RAGDOLL_KNEE_B_1, RAGDOLL_ANKLE_B } );

    for ( int iBone = 0; iBone < TOVAK_NUM_HUMAN_BONES; ++iBone )
    {
        // The trunk's axes are not quite orthogonal, and a quaternion that isn't of length 1 would scale the skin.
        Mireo_Quat xRotation = Mireo_Quat::FromMatrix( m_axRotations[iBone] );
        xRotation.Normalise();
        pxPose->m_pxPose[iBone] = { m_axPositions[iBone], xRotation };
    }
    // The positions written above are places in the world and not offsets from a parent, which the
    // second flag records.
    pxPose->m_bPoseValid = pxPose->m_bWorldSpace = true;
}

// As in the rest pose.
void Tovak_Ragdoll::FollowParents( const Mireo_Hierarchy& xSkin, int iFirstBone, int iLastBone )
{
    // Goes by rising index, so a parent within the range must have a lower number than its
    // children, and one outside it must be posed already.
    for ( int iBone = iFirstBone; iBone <= iLastBone; ++iBone )
    {
        const int iParent = xSkin.ParentBone[iBone];
        m_axPositions[iBone] = m_axPositions[iParent] + m_axRotations[iParent] * xSkin.BoneRestPose[iBone].m_xPosition;
        m_axRotations[iBone] = m_axRotations[iParent] * xSkin.BoneRestPose[iBone].m_xRotation.ToMatrix();
    }
}

void Tovak_Ragdoll::PoseArm( const Mireo_Ragdoll& xRagdoll, const Mireo_Hierarchy& xSkin, const Arm& xArm )
{
    const int iForearm = xArm.m_iUpperArm + 1, iWrist = xArm.m_iUpperArm + 2, iHand = xArm.m_iUpperArm + 3;
    const Vector& xElbow = xRagdoll.GetNodePosition( xArm.m_eElbow );
    m_axPositions[xArm.m_iUpperArm] = xRagdoll.GetNodePosition( xArm.m_eShoulder );
    m_axPositions[iForearm] = xElbow;

    const Vector xUpperX = ( xElbow - m_axPositions[xArm.m_iUpperArm] ).Normalised();
    const Vector xForearm = ( xRagdoll.GetNodePosition( xArm.m_eHand ) - xElbow ).Normalised();
    const Vector xUpperY = Ragdoll_Upright( m_axRotations[TOVAK_BONE_ROOT].GetColumn( 1 ), xUpperX ) * xArm.m_fSide;

    // The nodes bend the elbow any way. The upper arm turns halfway towards that, or the forearm would stand in the air.
    const Vector xBend = xForearm - xUpperX * Vector::DotProduct( xForearm, xUpperX );
    // The bend is as long as the sine of the elbow's angle. A straight arm has none and follows
    // the trunk alone; where bend and trunk pull at right angles, an elbow at 30 degrees turns the
    // upper arm by about 27, and one at 90 by 45.
    const Vector xUpperZ = Ragdoll_Upright( Vector::CrossProduct( xUpperX, xUpperY ) - xBend, xUpperX );
    m_axRotations[xArm.m_iUpperArm] = Ragdoll_FromXAndZ( xUpperX, xUpperZ );
    // Below about 2.6 degrees of bend the part of the upper arm that is upright on the forearm
    // almost vanishes, and its direction would jump about. The forearm then keeps its last
    // rotation, at first the one from Create.
    if ( Vector::DotProduct( xForearm, xUpperX ) <= RAGDOLL_STRAIGHT_ARM_COSINE )
        m_axRotations[iForearm] = Ragdoll_FromXAndZ( xForearm, Ragdoll_Upright( xUpperX, xForearm ) );

    FollowParents( xSkin, iWrist, iHand );
    // The hand node has given only the forearm's direction; the hand's place comes from the rest
    // pose. The wrist is then set 0.1 metres behind it, so this has to follow FollowParents.
    m_axPositions[iWrist] = m_axPositions[iHand] - m_axRotations[iWrist].GetColumn( 0 ) * RAGDOLL_HAND_LENGTH;
}

void Tovak_Ragdoll::PoseLeg( const Mireo_Ragdoll& xRagdoll, const Leg& xLeg )
{
    const int iShin = xLeg.m_iThigh + 1, iFoot = xLeg.m_iThigh + 2;
    const Vector& xHip = xRagdoll.GetNodePosition( xLeg.m_eHip );
    const Vector& xHinge1 = xRagdoll.GetNodePosition( xLeg.m_eHinge1 );
    const Vector& xHinge2 = xRagdoll.GetNodePosition( xLeg.m_eHinge2 );
    const Vector& xAnkle = xRagdoll.GetNodePosition( xLeg.m_eAnkle );
    const Vector xKnee = ( xHinge1 + xHinge2 ) * 0.5f;

    m_axPositions[xLeg.m_iThigh] = xHip;
    m_axPositions[iShin] = xKnee;
    m_axPositions[iFoot] = xAnkle;
    m_axRotations[xLeg.m_iThigh] =
        Ragdoll_FromXAndZ( ( xKnee - xHip ).Normalised(), Ragdoll_Cross( xHinge1 - xHip, xHinge2 - xHip ) );
    // Seen from the ankle the knee lies the other way than from the hip. The hinges change places
    // in the product, or the shin's z would point opposite to the thigh's.
    m_axRotations[iShin] =
        Ragdoll_FromXAndZ( ( xAnkle - xKnee ).Normalised(), Ragdoll_Cross( xHinge2 - xAnkle, xHinge1 - xAnkle ) );
    // No node tells how the foot turns, so it stays in line with the shin.
    m_axRotations[iFoot] = m_axRotations[iShin];
}
