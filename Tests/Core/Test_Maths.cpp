/*
 * Compares different routes to the same result: angles, matrices and quaternions for one rotation,
 * and two ways of turning a box. Rounded results are compared within a tolerance. Quaternions are
 * compared through their matrices, because q and -q describe the same rotation.
 */
#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Support/Test_Support.h"

namespace
{
constexpr float MATHS_TOLERANCE = 1e-5f;
constexpr Mireo_Vector_3 X_AXIS = { 1, 0, 0 }, Y_AXIS = { 0, 1, 0 }, Z_AXIS = { 0, 0, 1 };

// Small turns, and nearly half turns about each axis: every way of taking a quaternion from a matrix.
constexpr Mireo_Euler_3 SAMPLE_ANGLES[] = { { 0, 0, 0 },           { 0.3f, -0.8f, 0.5f }, { 0.2f, 3.0f, 2.9f },
                                            { -0.2f, 3.0f, 0.1f }, { 0.1f, 0.3f, -3.0f }, { -1.4f, -2.0f, 1.0f } };

void ExpectNear( const Mireo_Vector_3& xActual, const Mireo_Vector_3& xExpected )
{
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
        EXPECT_NEAR( xActual[iAxis], xExpected[iAxis], MATHS_TOLERANCE ) << "axis " << iAxis;
}

void ExpectNear( const Mireo_Matrix_3x3& xActual, const Mireo_Matrix_3x3& xExpected )
{
    for ( int iRow = 0; iRow < 3; ++iRow )
        ExpectNear( xActual.GetRow( iRow ), xExpected.GetRow( iRow ) );
}
}

TEST( Maths, NormalisingGivesTheFormerLengthAndLeavesZeroAlone )
{
    // Sides of 3 and 4 give a length of exactly 5. A zero vector has no direction, and dividing by
    // its length would give NaN.
    Mireo_Vector_3 xVector = { 3, 0, 4 }, xZero = {};
    EXPECT_EQ( xVector.Normalise(), 5.0f );
    ExpectNear( xVector, { 0.6f, 0, 0.8f } );
    EXPECT_EQ( xZero.Normalise(), 0.0f );
    EXPECT_EQ( xZero, Mireo_Vector_3{} );
}

TEST( Maths, QuarterTurnsGoTheAgreedWay )
{
    EXPECT_EQ( Mireo_Vector_3::CrossProduct( X_AXIS, Y_AXIS ), Z_AXIS );
    // Quarter turns pin down the signs: a positive heading takes Z to X, a positive pitch takes Z
    // to -Y.
    ExpectNear( Mireo_Euler_3{ 0, Mireo_Maths::Deg90, 0 }.ToMatrix() * Z_AXIS, X_AXIS );
    ExpectNear( Mireo_Euler_3{ Mireo_Maths::Deg90, 0, 0 }.ToMatrix() * Z_AXIS, -Y_AXIS );
    ExpectNear( Mireo_Quat::FromAxisAngle( Mireo_Maths::Deg90, Y_AXIS ).RotateVector( Z_AXIS ), X_AXIS );
}

TEST( Maths, AnglesMatricesAndQuaternionsDescribeTheSameRotation )
{
    constexpr Mireo_Vector_3 xPoint = { 1, -2, 0.5f };
    for ( const Mireo_Euler_3& xAngles : SAMPLE_ANGLES )
    {
        SCOPED_TRACE( &xAngles - SAMPLE_ANGLES );
        const Mireo_Matrix_3x3 xMatrix = xAngles.ToMatrix();
        const Mireo_Quat xPitch = Mireo_Quat::FromAxisAngle( xAngles.x, X_AXIS );
        const Mireo_Quat xHeading = Mireo_Quat::FromAxisAngle( xAngles.y, Y_AXIS );
        const Mireo_Quat xRoll = Mireo_Quat::FromAxisAngle( xAngles.z, Z_AXIS );
        // Applied to a vector, the rightmost factor acts first: roll, then pitch, then heading.
        const Mireo_Quat xAll = xHeading * xPitch * xRoll;

        ExpectNear( xAll.ToMatrix(), xMatrix );
        ExpectNear( xHeading.ToMatrix() * xPitch.ToMatrix() * xRoll.ToMatrix(), xMatrix );
        ExpectNear( Mireo_Quat::FromMatrix( xMatrix ).ToMatrix(), xMatrix );
        ExpectNear( xAll.RotateVector( xPoint ), xMatrix * xPoint );

        const Mireo_Euler_3 xBack = Mireo_Euler_3::FromMatrix( xMatrix );
        // The angles can be compared one by one since the sample pitches stay within a quarter
        // turn and the others within half a turn; beyond that, several sets describe one rotation.
        ExpectNear( { xBack.x, xBack.y, xBack.z }, Mireo_Vector_3{ xAngles.x, xAngles.y, xAngles.z } );
        ExpectNear( xMatrix.InverseRotate( xMatrix * xPoint ), xPoint );
        ExpectNear( xMatrix.Transposed() * xMatrix, MIREO_IDENTITY_3X3 );
        // Multiplying by the conjugate of the roll takes it off again.
        ExpectNear( Mireo_Quat::MultiplyConjugate( xAll, xRoll ).ToMatrix(), ( xHeading * xPitch ).ToMatrix() );
    }
}

TEST( Maths, AnglesKeepAnOrientationThatLooksStraightUpOrDown )
{
    for ( const float fPitch : { Mireo_Maths::Deg90, -Mireo_Maths::Deg90 } )
    {
        // At a pitch of 90 degrees heading and roll turn about the same line, so only their
        // combination can be recovered. With the heading set to 0, the 0.7 and 0.2 become a roll
        // of -0.5 at +90 degrees and of 0.9 at -90.
        const Mireo_Matrix_3x3 xMatrix = Mireo_Euler_3{ fPitch, 0.7f, 0.2f }.ToMatrix();
        const Mireo_Euler_3 xAngles = Mireo_Euler_3::FromMatrix( xMatrix );
        EXPECT_EQ( xAngles.x, fPitch );
        EXPECT_EQ( xAngles.y, 0.0f );
        ExpectNear( xAngles.ToMatrix(), xMatrix );
    }
}

TEST( Maths, SlerpTurnsEvenlyTheShorterWay )
{
    // The whole turn, and where a quarter of the way is.
    const std::pair<float, float> axCases[] = {
        { 2.0f, 0.5f }, { Mireo_Maths::Deg360 - 2.0f, -0.5f }, { 0.04f, 0.01f }, { 0, 0 }
    };
    for ( const auto& [fTurn, fQuarter] : axCases )
    {
        // A turn of 360 degrees less 2 radians is shorter backwards, so a quarter of it is -0.5.
        // For 0.04 and 0 the sine that slerp usually divides by is tiny or zero.
        const Mireo_Quat xBlend = Mireo_Quat::Slerp( MIREO_IDENTITY_QUAT, Mireo_Quat::FromAxisAngle( fTurn, Y_AXIS ), 0.25f );
        ExpectNear( xBlend.ToMatrix(), Mireo_Euler_3{ 0, fQuarter, 0 }.ToMatrix() );
    }
}

TEST( Maths, ABoxCollectsPointsAndOwnsItsFaces )
{
    // An empty box takes its first point as both minimum and maximum on each axis. NaN and another
    // empty box must leave it unchanged.
    Mireo_AABB xBox = MIREO_EMPTY_AABB;
    xBox.AddPoint( { 1, 2, 3 } );
    EXPECT_EQ( xBox, ( Mireo_AABB{ 1, 1, 2, 2, 3, 3 } ) );
    xBox.AddPoint( { 0, 4, 6 } );
    xBox.AddPoint( { NAN, NAN, NAN } );
    xBox.Extend( MIREO_EMPTY_AABB );
    EXPECT_EQ( xBox, ( Mireo_AABB{ 0, 1, 2, 4, 3, 6 } ) );
    EXPECT_FALSE( xBox.ContainsPoint( { NAN, 3, 4 } ) );

    // The box measures 1 by 2 by 3 and each step is one full side, so the neighbour touches a face
    // exactly. Half a step from the centre lies on that face and still belongs to the box.
    for ( const Mireo_Vector_3& xStep : { X_AXIS, -X_AXIS, Y_AXIS * 2, Y_AXIS * -2, Z_AXIS * 3, Z_AXIS * -3 } )
    {
        Mireo_AABB xNeighbour = xBox;
        xNeighbour.Translate( xStep );
        EXPECT_TRUE( xBox.Overlaps( xNeighbour ) );
        EXPECT_TRUE( xBox.ContainsPoint( xBox.GetCentre() + xStep * 0.5f ) );

        xNeighbour.Translate( xStep.Normalised() * 0.5f );
        EXPECT_FALSE( xBox.Overlaps( xNeighbour ) );
        EXPECT_FALSE( xBox.ContainsPoint( xBox.GetCentre() + xStep * 0.51f ) );
        EXPECT_EQ( Mireo_Platform_Maths::BoxDistanceSquared( xBox, xNeighbour ), 0.25f );
    }
    // 3 away in x, 4 in y and level in z: 9 + 16 = 25.
    EXPECT_EQ( Mireo_Platform_Maths::DistanceSquaredToBox( xBox, { -3, -2, 4 } ), 25.0f );
    EXPECT_EQ( Mireo_Platform_Maths::DistanceSquaredToBox( xBox, xBox.GetCentre() ), 0.0f );
}

TEST( Maths, BothWaysOfTurningABoxAgree )
{
    constexpr Mireo_AABB xBox = { -1, 2, 0, 1, 3, 5 };
    constexpr Mireo_Vector_3 xPosition = { 3, 2, 1 };
    for ( const Mireo_Euler_3& xAngles : SAMPLE_ANGLES )
    {
        const Mireo_AABB xByCorners = xBox.Transformed( xAngles.ToMatrix(), xPosition );
        const Mireo_AABB xByCentre = Mireo_Platform_Maths::TransformBoundingBox( xBox, xAngles.ToMatrix() );
        // Only the first way adds the position, so it is added by hand to the second.
        ExpectNear( xByCorners.GetMin(), xByCentre.GetMin() + xPosition );
        ExpectNear( xByCorners.GetMax(), xByCentre.GetMax() + xPosition );
    }
}

TEST( Maths, AMatrixFromADirectionHasNoRoll )
{
    const Mireo_Matrix_3x3 xLook = Mireo_Euler_3{ 0.4f, 2.5f, 0 }.ToMatrix();
    ExpectNear( Mireo_Platform_Maths::MatrixFromDirection( xLook * Z_AXIS * 7 ), xLook );
    // Straight up leaves the heading open, so one fixed answer is expected; its last column is the
    // direction.
    ExpectNear( Mireo_Platform_Maths::MatrixFromDirection( Y_AXIS ), Mireo_Matrix_3x3::FromColumns( -X_AXIS, Z_AXIS, Y_AXIS ) );
    EXPECT_EQ( Mireo_Platform_Maths::MatrixFromDirection( {} ), MIREO_IDENTITY_3X3 );
}
