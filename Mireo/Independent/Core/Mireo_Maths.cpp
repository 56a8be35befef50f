/*
 * Converts between Euler angles, matrices and quaternions, blends rotations, moves boxes into the
 * world and draws random values. The conversions expect pure rotations, without scale. Euler_3's
 * two conversions rely on the same order of turns, so a change to one needs the same change in the
 * other. Random discs and directions come from drawing points until one fits, so the number of
 * draws differs from call to call.
 */
#include "Core/Mireo_Maths.h"

#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Random.h"

namespace
{
// Rotations this close (about 4 degrees) are blended linearly: the sine that Slerp divides by gets too small.
constexpr float SLERP_LINEAR_COSINE = 0.99945068359375f;

// A shorter random vector would give a coarse direction.
constexpr float RANDOM_DIRECTION_MIN_LENGTH_SQUARED = 0.01f;

// Stretches 0 to 1 onto -1 to 1: 0.25 becomes -0.5.
float RandomCoordinate()
{
    return 2.0f * Mireo_Platform_Maths::RandomUnit() - 1.0f;
}
}

Mireo_Euler_3 Mireo_Euler_3::FromMatrix( const Mireo_Matrix_3x3& xMatrix )
{
    const auto& m = xMatrix.m;
    const float fSinPitch = -m[1][2];
    // Comparing with >= also catches a sine that rounding has pushed past 1, for which asin has no
    // answer. Only the difference of roll and heading can be told here: heading 30 and roll 50
    // degrees come back as roll 20. Looking the other way it is their sum, 80.
    if ( fSinPitch >= 1.0f )
        return { Mireo_Maths::Deg90, 0.0f, -std::atan2( m[0][1], m[2][1] ) };
    if ( fSinPitch <= -1.0f )
        return { -Mireo_Maths::Deg90, 0.0f, -std::atan2( m[2][0], m[0][0] ) };
    // Both terms of each atan2 carry the cosine of the pitch, which is positive here and cancels
    // out.
    return { std::asin( fSinPitch ), std::atan2( m[0][2], m[2][2] ), std::atan2( m[1][0], m[1][1] ) };
}

// The product heading * pitch * roll, multiplied out. Row 1 holds the sine of the pitch alone in
// its last element, which is where FromMatrix starts.
Mireo_Matrix_3x3 Mireo_Euler_3::ToMatrix() const
{
    const float fSinX = std::sin( x ), fCosX = std::cos( x );
    const float fSinY = std::sin( y ), fCosY = std::cos( y );
    const float fSinZ = std::sin( z ), fCosZ = std::cos( z );
    return { { { fSinX * fSinY * fSinZ + fCosY * fCosZ, fSinX * fSinY * fCosZ - fCosY * fSinZ, fCosX * fSinY },
               { fCosX * fSinZ, fCosX * fCosZ, -fSinX },
               { fSinX * fCosY * fSinZ - fSinY * fCosZ, fSinY * fSinZ + fSinX * fCosY * fCosZ, fCosX * fCosY } } };
}

// Uses half the angle because a quaternion acts twice on the vector it turns. Half a turn about y
// gives { 0, 1, 0, 0 }. An axis of another length gives a quaternion that is no rotation.
Mireo_Quat Mireo_Quat::FromAxisAngle( float fAngle, const Mireo_Vector_3& xUnitAxis )
{
    const Mireo_Vector_3 xVector = xUnitAxis * std::sin( fAngle * 0.5f );
    return { xVector.x, xVector.y, xVector.z, std::cos( fAngle * 0.5f ) };
}

// Starts from the largest component, so that nothing is divided by a small number.
Mireo_Quat Mireo_Quat::FromMatrix( const Mireo_Matrix_3x3& xMatrix )
{
    const auto& m = xMatrix.m;
    const float fTrace = m[0][0] + m[1][1] + m[2][2];
    if ( fTrace > 0.0f )
    {
        // For a rotation the trace is 4 * w * w - 1, so this root is 2 * w. The differences below
        // are 4 * w times x, y and z, and the scale reduces them to the components. The identity
        // has trace 3, root 2 and w = 1.
        const float fRoot = std::sqrt( fTrace + 1.0f );
        const float fScale = 0.5f / fRoot;
        return { ( m[2][1] - m[1][2] ) * fScale, ( m[0][2] - m[2][0] ) * fScale, ( m[1][0] - m[0][1] ) * fScale, fRoot * 0.5f };
    }

    int i = m[1][1] > m[0][0] ? 1 : 0;
    if ( m[2][2] > m[i][i] )
        i = 2;
    // The axes follow in cyclic order, which gives w its right sign. Half a turn about y has the
    // diagonal -1, 1, -1: i is 1, the root is 2 and y becomes 1.
    const int j = ( i + 1 ) % 3;
    const int k = ( j + 1 ) % 3;

    const float fRoot = std::sqrt( m[i][i] - ( m[j][j] + m[k][k] ) + 1.0f );
    const float fScale = 0.5f / fRoot;
    Mireo_Vector_3 xVector = {};
    xVector[i] = fRoot * 0.5f;
    xVector[j] = ( m[j][i] + m[i][j] ) * fScale;
    xVector[k] = ( m[k][i] + m[i][k] ) * fScale;
    return { xVector.x, xVector.y, xVector.z, ( m[k][j] - m[j][k] ) * fScale };
}

Mireo_Quat Mireo_Quat::Slerp( const Mireo_Quat& xA, const Mireo_Quat& xB, float fT )
{
    const float fDot = DotProduct( xA, xB );
    // A quaternion and its negative are the same rotation, so the angle is measured to whichever
    // of the two is nearer.
    const float fCosine = std::abs( fDot );

    float fWeightA = 1.0f - fT;
    float fWeightB = fT;
    if ( fCosine < SLERP_LINEAR_COSINE )
    {
        const float fAngle = std::acos( fCosine );
        const float fSine = std::sin( fAngle );
        // The weights on the right are still the linear ones. Halfway across 60 degrees, both
        // become sin 30 / sin 60, about 0.577.
        fWeightA = std::sin( fWeightA * fAngle ) / fSine;
        fWeightB = std::sin( fWeightB * fAngle ) / fSine;
    }
    // Blends towards the negative of xB, which keeps to the shorter way. At 1 the result is then
    // -xB, the same rotation.
    if ( fDot <= 0.0f )
        fWeightB = -fWeightB;

    Mireo_Quat xResult = { fWeightA * xA.x + fWeightB * xB.x, fWeightA * xA.y + fWeightB * xB.y,
                           fWeightA * xA.z + fWeightB * xB.z, fWeightA * xA.w + fWeightB * xB.w };
    // The linear weights cut across the arc and give a length below 1.
    xResult.Normalise();
    return xResult;
}

float Mireo_Quat::Normalise()
{
    const float fLength = std::sqrt( DotProduct( *this, *this ) );
    if ( fLength != 0.0f )
        *this = { x / fLength, y / fLength, z / fLength, w / fLength };
    return fLength;
}

Mireo_AABB Mireo_AABB::Transformed( const Mireo_Matrix_3x3& xOrientation, const Mireo_Vector_3& xPosition ) const
{
    Mireo_AABB xBox = MIREO_EMPTY_AABB;
    for ( int iCorner = 0; iCorner < 8; ++iCorner )
        xBox.AddPoint( xOrientation * GetCorner( iCorner ) );
    xBox.Translate( xPosition );
    return xBox;
}

float Mireo_Maths::RandomFloatInRange( float fFrom, float fLimit )
{
    const float fValue = fFrom + Mireo_Platform_Maths::RandomUnit() * ( fLimit - fFrom );
    // The sum can round up to the limit even when the random part is below 1; the result then
    // steps back to the nearest float on fFrom's side. A range that runs downwards works too.
    const bool bRoundedToLimit = fFrom < fLimit ? fValue >= fLimit : fValue <= fLimit;
    return bRoundedToLimit ? std::nextafter( fLimit, fFrom ) : fValue;
}

int Mireo_Maths::RandomIntInRange( int iFirst, int iLast )
{
    const int64_t iValue = Mireo_Random::GetValue() >> 1;
    // Counted in 64 bits, since the full range of int has more choices than an int can hold. From
    // 3 to 7 there are 5, and a value of 13 gives 3 + 3 = 6. A reversed range gives iFirst.
    const int64_t iChoices = int64_t{ iLast } - iFirst + 1;
    return iChoices > 0 ? static_cast<int>( iFirst + iValue % iChoices ) : iFirst;
}

Mireo_Vector_2 Mireo_Maths::RandomPointInUnitDisc()
{
    for ( ;; )
    {
        const Mireo_Vector_2 xPoint = { RandomCoordinate(), RandomCoordinate() };
        if ( xPoint.MagnitudeSquared() <= 1.0f )
            return xPoint;
    }
}

Mireo_Vector_2 Mireo_Maths::RandomUnitVector2()
{
    for ( ;; )
    {
        const Mireo_Vector_2 xPoint = RandomPointInUnitDisc();
        if ( xPoint.MagnitudeSquared() >= RANDOM_DIRECTION_MIN_LENGTH_SQUARED )
            return xPoint.Normalised();
    }
}

// Points outside the unit ball are drawn again, because the corners of the cube would otherwise
// make diagonal directions more frequent. Roughly half of the points are kept.
Mireo_Vector_3 Mireo_Maths::RandomUnitVector3()
{
    for ( ;; )
    {
        const Mireo_Vector_3 xPoint = { RandomCoordinate(), RandomCoordinate(), RandomCoordinate() };
        const float fLengthSquared = xPoint.MagnitudeSquared();
        if ( fLengthSquared >= RANDOM_DIRECTION_MIN_LENGTH_SQUARED && fLengthSquared <= 1.0f )
            return xPoint.Normalised();
    }
}
