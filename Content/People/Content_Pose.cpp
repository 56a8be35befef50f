/*
 * Turns a pose, which says where hips, hands and feet are and how the trunk and head are turned,
 * into a place for every bone. Solve works outwards from the root, through spine and head to the
 * limbs, because each bone takes its position from a parent that is already in place. Feet are
 * given in the model, but hands in the frame of the shoulders, so that arms go along when the
 * chest turns. The other methods change or mix these few targets, and bones are worked out from
 * the result. Up is negative y throughout.
 */
#include "People/Content_Pose.h"

#include "Toolkit/Content_Colour.h"

namespace Content_People
{
namespace
{
constexpr float LOWEST_JOINT = 0.06f;  // metres: half a knee
constexpr float FULL_STRETCH = 0.996f; // a joint stays bent by 10 degrees, below which keys are coarse
constexpr float SHRUG = 0.045f;        // metres by which a shoulder goes along with its arm

Mireo_Vector_3 GetRestingOffset( int iBone )
{
    // Measured in the parent's own frame, so that it holds however the parent is turned. The root
    // has no parent and must not be asked for.
    const Bones& axRest = GetRestingBones();
    return ( axRest[GetParent( iBone )].Inverse() * axRest[iBone] ).m_xPosition;
}

// Hangs a bone on its parent, which is in place already.
void Attach( Bones& axBones, int iBone, const Mireo_Quat& xRotation )
{
    // The position follows the parent, but the rotation is that in the model and replaces whatever
    // the parent has. If a parent is turned later, its children must be attached again.
    axBones[iBone] = { ( axBones[GetParent( iBone )] * Mireo_BonePose{ GetRestingOffset( iBone ) } ).m_xPosition, xRotation };
}

// The same for a turn away from how it is at rest.
void AttachTurned( Bones& axBones, int iBone, const Mireo_Quat& xTurn )
{
    Attach( axBones, iBone, xTurn * GetRestingBones()[iBone].m_xRotation );
}

Mireo_Vector_3 Across( const Mireo_Vector_3& xDirection, const Mireo_Vector_3& xUnitAxis )
{
    // Takes away the part along the axis, which must have length 1 for this to come out right.
    return ( xDirection - xUnitAxis * Mireo_Vector_3::DotProduct( xDirection, xUnitAxis ) ).Normalised();
}

// A knee or elbow may lie anywhere on a circle. If the place that was asked for is in the ground, it slides round to rest on it.
Mireo_Vector_3 KeepAboveGround( const Mireo_Vector_3& xCentre, float fRadius, const Mireo_Vector_3& xAxis,
                                const Mireo_Vector_3& xWanted )
{
    const Mireo_Vector_3 xUp = Across( UP, xAxis ), xSideways = Mireo_Vector_3::CrossProduct( xAxis, xUp );
    // The least share of "up" that keeps the joint at LOWEST_JOINT. With the centre 0.02 above the
    // ground and a radius of 0.2 straight up, it is 0.04 / 0.2 = 0.2. A centre high above gives
    // less than -1, which any wish meets. The limit of 1 stands for the top of the circle, when
    // even that is too low.
    const float fLeast = std::min( ( LOWEST_JOINT + xCentre.y ) / std::max( -xUp.y * fRadius, 0.001f ), 1.0f );
    if ( Mireo_Vector_3::DotProduct( xWanted, xUp ) >= fLeast )
        return xWanted;
    // The square root makes the direction a unit again, and the sign keeps the joint on the side
    // where it was wanted.
    return xUp * fLeast +
           xSideways * std::copysign( std::sqrt( 1 - fLeast * fLeast ), Mireo_Vector_3::DotProduct( xWanted, xSideways ) );
}

// Places three bones in a row, so that the last comes as near to xEnd as the first two reach.
void SolveLimb( Bones& axBones, int iUpper, const Mireo_BonePose& xEnd, const Mireo_Vector_3& xJointDirection )
{
    // The rotation doesn't matter yet: this is for the position, from which the limb is measured.
    Attach( axBones, iUpper, {} );
    const Mireo_Vector_3 xStart = axBones[iUpper].m_xPosition;
    const float fUpper = GetRestingOffset( iUpper + 1 ).x, fLower = GetRestingOffset( iUpper + 2 ).x;
    Mireo_Vector_3 xAxis = xEnd.m_xPosition - xStart;
    // Normalise gives the old length and leaves a unit axis. The limits keep the triangle
    // possible, and so the square root below real, as long as the two bones differ by less than
    // 0.1.
    const float fReach = std::clamp( xAxis.Normalise(), 0.1f, ( fUpper + fLower ) * FULL_STRETCH );
    // The law of cosines: how far along the axis the joint lies. Two bones of 0.4 and a reach of
    // 0.6 give 0.3, and the joint then stands out by 0.26.
    const float fToJoint = ( fReach * fReach + fUpper * fUpper - fLower * fLower ) / ( 2 * fReach );
    const float fOut = std::sqrt( fUpper * fUpper - fToJoint * fToJoint );
    const Mireo_Vector_3 xOut = KeepAboveGround( xStart + xAxis * fToJoint, fOut, xAxis, Across( xJointDirection, xAxis ) );

    const Mireo_Vector_3 xToJoint = xAxis * fToJoint + xOut * fOut;
    // From the body outwards, as each bone starts where the one before it ends. The last takes the
    // rotation asked for, but stops short of a place that is out of reach.
    Attach( axBones, iUpper, Along( xToJoint, xOut ) );
    Attach( axBones, iUpper + 1, Along( xAxis * fReach - xToJoint, xOut ) );
    Attach( axBones, iUpper + 2, xEnd.m_xRotation );
}

void SolveSpine( Bones& axBones, const Pose& xPose )
{
    axBones[ROOT] = { xPose.m_xHips, xPose.m_xFacing * GetRestingBones()[ROOT].m_xRotation };
    AttachTurned( axBones, PELVIS, xPose.m_xPelvis );
    // Shares out the bend between pelvis and chest, so that the back curves instead of breaking at
    // one joint.
    AttachTurned( axBones, WAIST, Mireo_Quat::Slerp( xPose.m_xPelvis, xPose.m_xChest, 0.45f ) );
    AttachTurned( axBones, RIBS, Mireo_Quat::Slerp( xPose.m_xPelvis, xPose.m_xChest, 0.75f ) );
    AttachTurned( axBones, CHEST, xPose.m_xChest );
}

void SolveHead( Bones& axBones, const Pose& xPose )
{
    AttachTurned( axBones, NECK, Mireo_Quat::Slerp( xPose.m_xChest, xPose.m_xHead, 0.5f ) * Turn( 0, xPose.m_fCrane ) );
    for ( const Bone eBone : { HEAD, BROWS, EYELIDS, LIPS } )
        AttachTurned( axBones, eBone, xPose.m_xHead );

    const Expression& xLook = xPose.m_xExpression;
    AttachTurned( axBones, JAW, xPose.m_xHead * Turn( 0, 11 * xLook.m_fMouthOpen ) );
    // These shifts must come after the bones are attached, which sets their positions anew. They
    // are turned with the head, so that brows still rise along the face when it is tilted.
    axBones[BROWS].m_xPosition += xPose.m_xHead.RotateVector( At( 0, 0.005f * xLook.m_fBrowsRaised, 0 ) );
    axBones[EYELIDS].m_xPosition += xPose.m_xHead.RotateVector( At( 0, 0, 0.012f * xLook.m_fEyesShut ) );
}

void SolveArm( Bones& axBones, Side eSide, const Mireo_BonePose& xShoulders, const Limb& xArm )
{
    const Bones& axRest = GetRestingBones();
    const Bone eCollar = OnSide( eSide, RIGHT_COLLAR ), eArm = OnSide( eSide, RIGHT_ARM ), eHand = OnSide( eSide, RIGHT_HAND );
    const Mireo_Vector_3 xCollar = axRest[eArm].m_xPosition - axRest[eCollar].m_xPosition;
    // How far the hand is from the collar, in lengths of the arm, and always a little upwards.
    // Times SHRUG, an arm at full stretch draws its shoulder some 4.5 centimetres along. The
    // collar has to be placed before the arm that hangs on it.
    const Mireo_Vector_3 xPull = ( xArm.m_xEnd.m_xPosition - xCollar ) / ( ARM_LENGTH + FOREARM_LENGTH ) + UP * 0.8f;
    Attach( axBones, eCollar, xShoulders.m_xRotation * Along( xCollar + xPull * SHRUG, At( 0, 0, -1 ) ) );

    // The pose says where the fist is. The last two factors lead from there to the bone of the
    // hand.
    const Mireo_BonePose xHand = xShoulders * xArm.m_xEnd * GetRestingFist( eSide ).Inverse() * axRest[eHand];
    SolveLimb( axBones, eArm, xHand, xShoulders.m_xRotation.RotateVector( xArm.m_xJoint ) );
    Attach( axBones, eHand + 1, xHand.m_xRotation );
}

Limb operator*( const Mireo_BonePose& xPlace, const Limb& xLimb )
{
    // The joint is a direction, so it is turned but not moved.
    return { xPlace * xLimb.m_xEnd, xPlace.m_xRotation.RotateVector( xLimb.m_xJoint ) };
}

Limb BlendLimbs( const Limb& xA, const Limb& xB, float fShare )
{
    return { Mireo_BonePose::Blend( xA.m_xEnd, xB.m_xEnd, fShare ), Content_Mix( xA.m_xJoint, xB.m_xJoint, fShare ) };
}

float Eased( Ease eEase, float f )
{
    switch ( eEase )
    {
    // Each of these goes from 0 to 1. Halfway, EASE_IN has come to 0.34 and EASE_OUT to 0.75.
    case EASE_BOTH: return Content_SmoothStep( 0, 1, f );
    case EASE_IN: return f * ( 0.35f + 0.65f * f );
    case EASE_OUT: return f * ( 2 - f );
    default: return f;
    }
}
}

Pose& Pose::Reach( Side eSide, const Limb& xFromShoulders )
{
    // The target comes along the axes of the model and is kept relative to the chest. The chest
    // must be turned as wanted before this call, while a later Bend takes the arm along.
    m_axArms[eSide] = Mireo_BonePose{ {}, m_xChest.Conjugate() } * xFromShoulders;
    if ( eSide == LEFT )
        m_fGripping = 0;
    return *this;
}

Pose& Pose::ReachTo( Side eSide, const Limb& xInModel )
{
    // Depends on hips, pelvis and chest as they are now, so these must be set first.
    return Reach( eSide, Mireo_BonePose{ -GetShoulders().m_xPosition } * xInModel );
}

Pose& Pose::Grip( const Mireo_BonePose& xOnWeapon, const Mireo_Vector_3& xElbow )
{
    // Built on the right hand, which must have its place already. Solve works the left hand out
    // anew from m_xGrip, so that it follows when Nudge moves the right one later.
    m_axArms[LEFT] = { m_axArms[RIGHT].m_xEnd * xOnWeapon, m_xChest.Conjugate().RotateVector( xElbow ) };
    m_xGrip = xOnWeapon;
    m_fGripping = 1;
    return *this;
}

Pose& Pose::Bend( const Mireo_Quat& xTurn )
{
    m_xChest = xTurn * m_xChest;
    m_xHead = xTurn * m_xHead;
    return *this;
}

Pose& Pose::Move( const Mireo_BonePose& xPlace )
{
    m_xHips = ( xPlace * Mireo_BonePose{ m_xHips } ).m_xPosition;
    m_xPelvis = xPlace.m_xRotation * m_xPelvis;
    for ( Limb& xLeg : m_axLegs )
        xLeg = xPlace * xLeg;
    // The arms need nothing of their own, since they are kept relative to the shoulders and these
    // follow hips and chest.
    return Bend( xPlace.m_xRotation );
}

Pose& Pose::Nudge( const Mireo_Vector_3& xBy, const Mireo_Quat& xTurn )
{
    // Multiplied from the right, so the shift and turn are in the frame of the hand itself.
    m_axArms[RIGHT].m_xEnd = m_axArms[RIGHT].m_xEnd * Mireo_BonePose{ xBy, xTurn };
    return *this;
}

Mireo_BonePose Pose::GetShoulders() const
{
    const Bones& axRest = GetRestingBones();
    Bones axBones;
    SolveSpine( axBones, *this );
    // What the chest has done since rest, applied to the middle between both arms. Solves the
    // spine on a copy of its own, so that it can be called while a pose is still being made.
    return axBones[CHEST] * axRest[CHEST].Inverse() *
           Mireo_BonePose{ ( axRest[LEFT_ARM].m_xPosition + axRest[RIGHT_ARM].m_xPosition ) / 2 };
}

Bones Pose::Solve() const
{
    Bones axBones;
    SolveSpine( axBones, *this );
    SolveHead( axBones, *this );

    Limb xLeftArm = m_axArms[LEFT];
    // At 1 the left hand is on the weapon, at 0 it is at its own target, and between them it is on
    // its way.
    xLeftArm.m_xEnd = Mireo_BonePose::Blend( xLeftArm.m_xEnd, m_axArms[RIGHT].m_xEnd * m_xGrip, m_fGripping );
    const Mireo_BonePose xShoulders = GetShoulders();
    SolveArm( axBones, LEFT, xShoulders, xLeftArm );
    SolveArm( axBones, RIGHT, xShoulders, m_axArms[RIGHT] );

    for ( const Side eSide : BOTH_SIDES )
    {
        const Mireo_BonePose xInFoot = { At( 0, FOOT_BONE_HEIGHT - ANKLE_HEIGHT, 0 ), GetRestingBones()[RIGHT_FOOT].m_xRotation };
        const Mireo_BonePose xFoot = m_axLegs[eSide].m_xEnd * xInFoot;
        SolveLimb( axBones, OnSide( eSide, RIGHT_THIGH ), xFoot, m_axLegs[eSide].m_xJoint );
    }
    return axBones;
}

Pose Pose::Blend( const Pose& xA, const Pose& xB, float fShare )
{
    Pose xPose;
    xPose.m_xHips = Content_Mix( xA.m_xHips, xB.m_xHips, fShare );
    for ( const auto pxTurn : { &Pose::m_xFacing, &Pose::m_xPelvis, &Pose::m_xChest, &Pose::m_xHead } )
        xPose.*pxTurn = Mireo_Quat::Slerp( xA.*pxTurn, xB.*pxTurn, fShare );
    for ( const Side eSide : BOTH_SIDES )
    {
        xPose.m_axLegs[eSide] = BlendLimbs( xA.m_axLegs[eSide], xB.m_axLegs[eSide], fShare );
        xPose.m_axArms[eSide] = BlendLimbs( xA.m_axArms[eSide], xB.m_axArms[eSide], fShare );
    }
    xPose.m_fGripping = Content_Mix( xA.m_fGripping, xB.m_fGripping, fShare );
    // Whoever grips more has more say about where. From a pose without a grip to one with it, a
    // quarter of the way gives 0.25 / 0.25 = 1: the place is wholly that of the second, as the
    // first has none that counts. If neither grips, this avoids a division by zero.
    xPose.m_xGrip =
        Mireo_BonePose::Blend( xA.m_xGrip, xB.m_xGrip, xPose.m_fGripping > 0 ? xB.m_fGripping * fShare / xPose.m_fGripping : 0 );
    xPose.m_fCrane = Content_Mix( xA.m_fCrane, xB.m_fCrane, fShare );
    for ( const auto pfPart : { &Expression::m_fMouthOpen, &Expression::m_fBrowsRaised, &Expression::m_fEyesShut } )
        xPose.m_xExpression.*pfPart = Content_Mix( xA.m_xExpression.*pfPart, xB.m_xExpression.*pfPart, fShare );
    return xPose;
}

Pose OnSide( Side eSide, const Pose& xRight )
{
    if ( eSide == RIGHT )
        return xRight;
    Pose xPose = xRight;
    xPose.m_xHips.x = -xPose.m_xHips.x;
    for ( const auto pxTurn : { &Pose::m_xPelvis, &Pose::m_xChest, &Pose::m_xHead } )
        xPose.*pxTurn = OnSide( LEFT, Mireo_BonePose{ {}, xPose.*pxTurn } ).m_xRotation;
    // Left and right change places as well as being mirrored. They are read from xRight, because
    // the first line already overwrites one of them in xPose.
    for ( const auto paxLimbs : { &Pose::m_axLegs, &Pose::m_axArms } )
    {
        ( xPose.*paxLimbs )[LEFT] = OnSide( LEFT, ( xRight.*paxLimbs )[RIGHT] );
        ( xPose.*paxLimbs )[RIGHT] = OnSide( LEFT, ( xRight.*paxLimbs )[LEFT] );
    }
    return xPose;
}

Pose Sequence( std::span<const KeyPose> axKeys, float fTime )
{
    // The keys must be in order of time, and there must be at least one. The ease is that of the
    // key being approached: with keys at 0 and 0.5, a time of 0.2 is a share of 0.4, which
    // EASE_OUT makes 0.64. After the last key its pose is held.
    for ( size_t u = 1; u < axKeys.size(); ++u )
    {
        const KeyPose &xFrom = axKeys[u - 1], &xTo = axKeys[u];
        if ( fTime < xTo.m_fTime )
            return Pose::Blend( xFrom.m_xPose, xTo.m_xPose,
                                Eased( xTo.m_eEase, ( fTime - xFrom.m_fTime ) / ( xTo.m_fTime - xFrom.m_fTime ) ) );
    }
    return axKeys.back().m_xPose;
}
}
