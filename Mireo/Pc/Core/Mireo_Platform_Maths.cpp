/*
 * Draws random numbers, directions and vectors, turns boxes and builds orientations. The vector
 * functions let their direction function choose first and then scale its result by a random
 * length, so the order of draws is part of what a given generator state yields. Only the spare
 * Gaussian value outlives a call; it has no lock, and reseeding the generator leaves it in place.
 */
#include "Core/Mireo_Platform_Maths.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Random.h"

#include <optional>
#include <utility>

namespace
{
// Compared with a squared length: directions shorter than 0.001 are refused.
constexpr float SEGMENT_MIN_LENGTH_SQUARED = 1e-6f;

std::optional<float> s_xSpareGaussian;

Mireo_Vector_3 AbsoluteComponents( const Mireo_Vector_3& xVector )
{
    return { std::abs( xVector.x ), std::abs( xVector.y ), std::abs( xVector.z ) };
}

// Made of the two largest components, which can't both be small.
Mireo_Vector_3 UnitPerpendicular( const Mireo_Vector_3& xVector )
{
    // The smallest component is dropped, the other two swap places and one changes sign, so the
    // dot product is 0: (3, 4, 0) gives (0.8, -0.6, 0).
    const Mireo_Vector_3 xSize = AbsoluteComponents( xVector );
    if ( xSize.x <= xSize.y && xSize.x <= xSize.z )
        return Mireo_Vector_3{ 0.0f, xVector.z, -xVector.y }.Normalised();
    if ( xSize.y <= xSize.z )
        return Mireo_Vector_3{ xVector.z, 0.0f, -xVector.x }.Normalised();
    return Mireo_Vector_3{ xVector.y, -xVector.x, 0.0f }.Normalised();
}
}

float Mireo_Platform_Maths::RandomUnit()
{
    return Mireo_Random::ToUnit( Mireo_Random::GetValue() );
}

float Mireo_Platform_Maths::RandomGaussian()
{
    if ( s_xSpareGaussian )
        return *std::exchange( s_xSpareGaussian, std::nullopt );

    for ( ;; )
    {
        const Mireo_Vector_2 xPoint = Mireo_Maths::RandomPointInUnitDisc();
        const float fSquare = xPoint.MagnitudeSquared();
        // At 0 the logarithm and the division break down; above 1 the root would be of a negative
        // number.
        if ( fSquare > 0.0f && fSquare < 1.0f )
        {
            // The polar method: one point gives two independent values. For (0.5, 0.5) the square
            // is 0.5 and the scale about 1.67, so both are about 0.83.
            const float fScale = std::sqrt( -2.0f * std::log( fSquare ) / fSquare );
            s_xSpareGaussian = xPoint.y * fScale;
            return xPoint.x * fScale;
        }
    }
}

Mireo_Vector_2 Mireo_Platform_Maths::RandomVectorInSegment( const Mireo_Vector_2& xDirection, float fMaxAngle, float fMinAngle,
                                                            float fMaxLength, float fMinLength )
{
    const Mireo_Vector_2 xChosen = ChooseRandomDirectionInSegment( xDirection, fMaxAngle, fMinAngle );
    return xChosen * Mireo_Maths::RandomFloatInRange( fMinLength, fMaxLength );
}

Mireo_AABB Mireo_Platform_Maths::TransformBoundingBox( const Mireo_AABB& xBox, const Mireo_Matrix_3x3& xMatrix )
{
    const Mireo_Vector_3 xHalfSize = xBox.GetSize() * 0.5f;
    Mireo_Vector_3 xTurnedHalfSize = {};
    // Some corner has the signs that make all three terms positive, hence the absolute values.
    // Half sizes (2, 1, 0) turned by 45 degrees about z reach 0.71 * 2 + 0.71 * 1, about 2.12,
    // along x.
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
        xTurnedHalfSize[iAxis] = Mireo_Vector_3::DotProduct( AbsoluteComponents( xMatrix.GetRow( iAxis ) ), xHalfSize );
    return Mireo_AABB::FromCentre( xMatrix * xBox.GetCentre(), xTurnedHalfSize );
}

Mireo_Matrix_3x3 Mireo_Platform_Maths::MatrixFromDirection( const Mireo_Vector_3& xDirection )
{
    Mireo_Vector_3 xForward = xDirection;
    if ( xForward.Normalise() == 0.0f )
        return MIREO_IDENTITY_3X3;

    // The cross product of the y axis and the forward vector. Its y is 0, which keeps roll out.
    Mireo_Vector_3 xRight = { xForward.z, 0.0f, -xForward.x };
    // Straight up or down leaves no sideways part. This choice makes the middle column (0, 0, 1)
    // in both cases.
    if ( xRight.Normalise() == 0.0f )
        xRight = Mireo_Vector_3{ -xForward.y, 0.0f, 0.0f }.Normalised();
    return Mireo_Matrix_3x3::FromColumns( xRight, Mireo_Vector_3::CrossProduct( xForward, xRight ), xForward );
}

Mireo_Vector_2 ChooseRandomDirectionInSegment( const Mireo_Vector_2& xDirection, float fMaxAngle, float fMinAngle )
{
    if ( !MIREO_VERIFY( xDirection.MagnitudeSquared() >= SEGMENT_MIN_LENGTH_SQUARED,
                        "ChooseRandomDirectionInSegment() used with zero starting vector" ) )
        return xDirection;

    const float fTurn = Mireo_Maths::RandomFloatInRange( fMinAngle, fMaxAngle );
    // The top bit picks the side: bounds of 0.2 and 0.5 give -0.5 to -0.2 or 0.2 to 0.5, never the
    // gap between.
    const float fAngle = static_cast<int32_t>( Mireo_Random::GetValue() ) < 0 ? fTurn : -fTurn;
    const Mireo_Vector_2 xSideways = { -xDirection.y, xDirection.x };
    return ( xDirection * std::cos( fAngle ) + xSideways * std::sin( fAngle ) ).Normalised();
}

Mireo_Vector_3 ChooseRandomDirectionInCone( const Mireo_Vector_3& xDirection, float fMaxAngle, float fMinAngle )
{
    const Mireo_Vector_3 xAxis = xDirection.Normalised();
    if ( fMinAngle > fMaxAngle )
        return xAxis;

    const Mireo_Vector_3 xSide = UnitPerpendicular( xAxis );
    const Mireo_Vector_2 xAround = Mireo_Maths::RandomUnitVector2();
    // A unit vector square to the axis, at a random place around it.
    const Mireo_Vector_3 xOutwards = xSide * xAround.x + Mireo_Vector_3::CrossProduct( xAxis, xSide ) * xAround.y;

    // Equal steps of the cosine cut bands of equal area from a sphere.
    const float fCosine =
        std::clamp( Mireo_Maths::RandomFloatInRange( std::cos( fMaxAngle ), std::cos( fMinAngle ) ), -1.0f, 1.0f );
    // The root is the sine: a cosine of 0.8 takes 0.6 outwards and 0.8 along the axis, length 1.
    // Without the clamp, rounding past 1 could make it NaN.
    return xOutwards * std::sqrt( 1.0f - fCosine * fCosine ) + xAxis * fCosine;
}

Mireo_Vector_3 ChooseRandomVectorInCone( const Mireo_Vector_3& xDirection, float fMaxAngle, float fMinAngle, float fMaxLength,
                                         float fMinLength )
{
    const Mireo_Vector_3 xChosen = ChooseRandomDirectionInCone( xDirection, fMaxAngle, fMinAngle );
    // The length takes no account of the cone widening, so end points lie denser near the tip.
    return xChosen * Mireo_Maths::RandomFloatInRange( fMinLength, fMaxLength );
}
