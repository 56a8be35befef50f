#pragma once

// The value types for positions, directions, orientations and boxes. All are plain aggregates: "Mireo_Vector_3 x;" is not
// initialised, "x = {}" is zero.
//
// +y points DOWN: a box's MinY is its top, and a floor's normal has a negative y. x is right, z forward; metres and radians.
// Matrices are stored row by row and multiply column vectors: a point v of an object lies at M * v + position in the world.

#include <cmath>
#include <cstdint>

struct Mireo_Matrix_3x3;

struct Mireo_Vector_2
{
    float x, y;

    constexpr Mireo_Vector_2 operator-() const { return { -x, -y }; }
    constexpr Mireo_Vector_2 operator+( const Mireo_Vector_2& xOther ) const { return { x + xOther.x, y + xOther.y }; }
    constexpr Mireo_Vector_2 operator-( const Mireo_Vector_2& xOther ) const { return { x - xOther.x, y - xOther.y }; }
    constexpr Mireo_Vector_2 operator*( float fScale ) const { return { x * fScale, y * fScale }; }
    constexpr Mireo_Vector_2 operator/( float fDivisor ) const { return *this * ( 1.0f / fDivisor ); }
    constexpr Mireo_Vector_2& operator+=( const Mireo_Vector_2& xOther ) { return *this = *this + xOther; }
    constexpr Mireo_Vector_2& operator-=( const Mireo_Vector_2& xOther ) { return *this = *this - xOther; }
    constexpr Mireo_Vector_2& operator*=( float fScale ) { return *this = *this * fScale; }
    constexpr Mireo_Vector_2& operator/=( float fDivisor ) { return *this = *this / fDivisor; }
    constexpr bool operator==( const Mireo_Vector_2& ) const = default;
    friend constexpr Mireo_Vector_2 operator*( float fScale, const Mireo_Vector_2& xVector ) { return xVector * fScale; }

    static constexpr float DotProduct( const Mireo_Vector_2& xA, const Mireo_Vector_2& xB ) { return xA.x * xB.x + xA.y * xB.y; }

    constexpr float MagnitudeSquared() const { return DotProduct( *this, *this ); }
    float Magnitude() const { return std::sqrt( MagnitudeSquared() ); }

    float Normalise(); // returns the former length; a zero vector stays zero
    [[nodiscard]] Mireo_Vector_2 Normalised() const;
};

struct Mireo_Vector_3
{
    float x, y, z;

    constexpr Mireo_Vector_3 operator-() const { return { -x, -y, -z }; }
    constexpr Mireo_Vector_3 operator+( const Mireo_Vector_3& xB ) const { return { x + xB.x, y + xB.y, z + xB.z }; }
    constexpr Mireo_Vector_3 operator-( const Mireo_Vector_3& xB ) const { return { x - xB.x, y - xB.y, z - xB.z }; }
    constexpr Mireo_Vector_3 operator*( float fScale ) const { return { x * fScale, y * fScale, z * fScale }; }
    constexpr Mireo_Vector_3 operator/( float fDivisor ) const { return *this * ( 1.0f / fDivisor ); }
    constexpr Mireo_Vector_3& operator+=( const Mireo_Vector_3& xOther ) { return *this = *this + xOther; }
    constexpr Mireo_Vector_3& operator-=( const Mireo_Vector_3& xOther ) { return *this = *this - xOther; }
    constexpr Mireo_Vector_3& operator*=( float fScale ) { return *this = *this * fScale; }
    constexpr Mireo_Vector_3& operator/=( float fDivisor ) { return *this = *this / fDivisor; }
    constexpr bool operator==( const Mireo_Vector_3& ) const = default;
    friend constexpr Mireo_Vector_3 operator*( float fScale, const Mireo_Vector_3& xVector ) { return xVector * fScale; }

    // Axis 0 is x, 1 is y, 2 is z.
    constexpr float& operator[]( int iAxis ) { return iAxis == 0 ? x : iAxis == 1 ? y : z; }
    constexpr float operator[]( int iAxis ) const { return iAxis == 0 ? x : iAxis == 1 ? y : z; }

    static constexpr float DotProduct( const Mireo_Vector_3& xA, const Mireo_Vector_3& xB )
    {
        return xA.x * xB.x + xA.y * xB.y + xA.z * xB.z;
    }
    static constexpr Mireo_Vector_3 CrossProduct( const Mireo_Vector_3& xA, const Mireo_Vector_3& xB )
    {
        return { xA.y * xB.z - xA.z * xB.y, xA.z * xB.x - xA.x * xB.z, xA.x * xB.y - xA.y * xB.x };
    }

    constexpr float MagnitudeSquared() const { return DotProduct( *this, *this ); }
    float Magnitude() const { return std::sqrt( MagnitudeSquared() ); }
    bool IsFinite() const { return std::isfinite( x ) && std::isfinite( y ) && std::isfinite( z ); }

    // False at exactly that distance.
    constexpr bool IsWithinDistanceSquared( const Mireo_Vector_3& xOther, float fDistanceSquared ) const
    {
        return ( *this - xOther ).MagnitudeSquared() < fDistanceSquared;
    }

    float Normalise(); // returns the former length; a zero vector stays zero
    [[nodiscard]] Mireo_Vector_3 Normalised() const;

    [[nodiscard]] constexpr Mireo_Vector_3 Horizontal() const { return { x, 0.0f, z }; }
    [[nodiscard]] constexpr Mireo_Vector_3 Rotate( const Mireo_Matrix_3x3& xMatrix ) const; // xMatrix * this
};

// An orientation. Its columns are the object's own right, down and forward axes in the world.
struct Mireo_Matrix_3x3
{
    float m[3][3]; // [row][column]

    static constexpr Mireo_Matrix_3x3 FromColumns( const Mireo_Vector_3& xX, const Mireo_Vector_3& xY, const Mireo_Vector_3& xZ )
    {
        return { { { xX.x, xY.x, xZ.x }, { xX.y, xY.y, xZ.y }, { xX.z, xY.z, xZ.z } } };
    }

    constexpr Mireo_Vector_3 GetRow( int iRow ) const { return { m[iRow][0], m[iRow][1], m[iRow][2] }; }
    constexpr Mireo_Vector_3 GetColumn( int iColumn ) const { return { m[0][iColumn], m[1][iColumn], m[2][iColumn] }; }

    constexpr Mireo_Vector_3 operator*( const Mireo_Vector_3& xVector ) const { return xVector.Rotate( *this ); }
    constexpr Mireo_Matrix_3x3 operator*( const Mireo_Matrix_3x3& xOther ) const { return Multiply( xOther ); }
    constexpr bool operator==( const Mireo_Matrix_3x3& ) const = default;

    // From the world's axes into the object's.
    [[nodiscard]] constexpr Mireo_Vector_3 InverseRotate( const Mireo_Vector_3& xVector ) const
    {
        return GetRow( 0 ) * xVector.x + GetRow( 1 ) * xVector.y + GetRow( 2 ) * xVector.z;
    }

    // this * xOther: xOther turns first.
    [[nodiscard]] constexpr Mireo_Matrix_3x3 Multiply( const Mireo_Matrix_3x3& xOther ) const
    {
        return FromColumns( *this * xOther.GetColumn( 0 ), *this * xOther.GetColumn( 1 ), *this * xOther.GetColumn( 2 ) );
    }

    [[nodiscard]] constexpr Mireo_Matrix_3x3 Transposed() const { return FromColumns( GetRow( 0 ), GetRow( 1 ), GetRow( 2 ) ); }
    constexpr Mireo_Matrix_3x3& Transpose() { return *this = Transposed(); }
};

// Roll (z) is applied first, then pitch (x), then heading (y).
struct Mireo_Euler_3
{
    float x, y, z;

    constexpr bool operator==( const Mireo_Euler_3& ) const = default;

    // Looking straight up or down, heading and roll turn about the same axis: all of it is given as roll.
    [[nodiscard]] static Mireo_Euler_3 FromMatrix( const Mireo_Matrix_3x3& xMatrix );
    [[nodiscard]] Mireo_Matrix_3x3 ToMatrix() const;
};

// A rotation, as long as its length is 1. Only Slerp and Normalise see to that.
struct Mireo_Quat
{
    float x, y, z, w;

    [[nodiscard]] static Mireo_Quat FromAxisAngle( float fAngle, const Mireo_Vector_3& xUnitAxis );
    [[nodiscard]] static Mireo_Quat FromMatrix( const Mireo_Matrix_3x3& xMatrix );

    // Along the shorter way: xA at 0, xB at 1.
    [[nodiscard]] static Mireo_Quat Slerp( const Mireo_Quat& xA, const Mireo_Quat& xB, float fT );

    // xB turns first.
    [[nodiscard]] static constexpr Mireo_Quat Multiply( const Mireo_Quat& xA, const Mireo_Quat& xB )
    {
        return { xA.w * xB.x + xA.x * xB.w + xA.y * xB.z - xA.z * xB.y, xA.w * xB.y - xA.x * xB.z + xA.y * xB.w + xA.z * xB.x,
                 xA.w * xB.z + xA.x * xB.y - xA.y * xB.x + xA.z * xB.w, xA.w * xB.w - xA.x * xB.x - xA.y * xB.y - xA.z * xB.z };
    }
    [[nodiscard]] static constexpr Mireo_Quat MultiplyConjugate( const Mireo_Quat& xA, const Mireo_Quat& xB )
    {
        return Multiply( xA, xB.Conjugate() );
    }
    static constexpr float DotProduct( const Mireo_Quat& xA, const Mireo_Quat& xB )
    {
        return xA.x * xB.x + xA.y * xB.y + xA.z * xB.z + xA.w * xB.w;
    }

    constexpr Mireo_Quat operator*( const Mireo_Quat& xOther ) const { return Multiply( *this, xOther ); }
    constexpr bool operator==( const Mireo_Quat& ) const = default;

    [[nodiscard]] constexpr Mireo_Quat Conjugate() const { return { -x, -y, -z, w }; }
    float Normalise(); // returns the former length; zero stays zero

    [[nodiscard]] constexpr Mireo_Matrix_3x3 ToMatrix() const
    {
        return { { { 1 - 2 * ( y * y + z * z ), 2 * ( x * y - z * w ), 2 * ( x * z + y * w ) },
                   { 2 * ( x * y + z * w ), 1 - 2 * ( x * x + z * z ), 2 * ( y * z - x * w ) },
                   { 2 * ( x * z - y * w ), 2 * ( y * z + x * w ), 1 - 2 * ( x * x + y * y ) } } };
    }

    [[nodiscard]] constexpr Mireo_Vector_3 RotateVector( const Mireo_Vector_3& xVector ) const
    {
        const Mireo_Vector_3 xAxis = { x, y, z };
        return 2.0f * ( w * Mireo_Vector_3::CrossProduct( xAxis, xVector ) +
                        Mireo_Vector_3::DotProduct( xAxis, xVector ) * xAxis + ( w * w - 0.5f ) * xVector );
    }
};

// An axis-aligned box; its faces belong to it. To collect points, start from MIREO_EMPTY_AABB.
struct Mireo_AABB
{
    float MinX, MaxX, MinY, MaxY, MinZ, MaxZ;

    static constexpr Mireo_AABB FromMinMax( const Mireo_Vector_3& xMin, const Mireo_Vector_3& xMax )
    {
        return { xMin.x, xMax.x, xMin.y, xMax.y, xMin.z, xMax.z };
    }
    static constexpr Mireo_AABB FromCentre( const Mireo_Vector_3& xCentre, const Mireo_Vector_3& xHalfSize )
    {
        return FromMinMax( xCentre - xHalfSize, xCentre + xHalfSize );
    }

    constexpr bool operator==( const Mireo_AABB& ) const = default;

    constexpr void AddPoint( const Mireo_Vector_3& xPoint ) { Extend( FromMinMax( xPoint, xPoint ) ); }
    constexpr void Translate( const Mireo_Vector_3& xOffset ) { *this = FromMinMax( GetMin() + xOffset, GetMax() + xOffset ); }

    // A bound that is not a number changes nothing.
    constexpr void Extend( const Mireo_AABB& xOther )
    {
        MinX = xOther.MinX < MinX ? xOther.MinX : MinX;
        MaxX = xOther.MaxX > MaxX ? xOther.MaxX : MaxX;
        MinY = xOther.MinY < MinY ? xOther.MinY : MinY;
        MaxY = xOther.MaxY > MaxY ? xOther.MaxY : MaxY;
        MinZ = xOther.MinZ < MinZ ? xOther.MinZ : MinZ;
        MaxZ = xOther.MaxZ > MaxZ ? xOther.MaxZ : MaxZ;
    }

    constexpr Mireo_Vector_3 GetMin() const { return { MinX, MinY, MinZ }; }
    constexpr Mireo_Vector_3 GetMax() const { return { MaxX, MaxY, MaxZ }; }
    constexpr Mireo_Vector_3 GetSize() const { return GetMax() - GetMin(); }
    constexpr Mireo_Vector_3 GetCentre() const { return ( GetMin() + GetMax() ) * 0.5f; }
    constexpr bool IsEmpty() const { return MinX > MaxX || MinY > MaxY || MinZ > MaxZ; }

    // Corners 0 to 7: bits 0, 1 and 2 choose the maximum of x, y and z.
    constexpr Mireo_Vector_3 GetCorner( int iCorner ) const
    {
        return { ( iCorner & 1 ) ? MaxX : MinX, ( iCorner & 2 ) ? MaxY : MinY, ( iCorner & 4 ) ? MaxZ : MinZ };
    }

    constexpr bool Overlaps( const Mireo_AABB& xOther ) const
    {
        return MaxX >= xOther.MinX && MinX <= xOther.MaxX && MaxY >= xOther.MinY && MinY <= xOther.MaxY && MaxZ >= xOther.MinZ &&
               MinZ <= xOther.MaxZ;
    }
    constexpr bool ContainsPoint( const Mireo_Vector_3& xPoint ) const { return Overlaps( FromMinMax( xPoint, xPoint ) ); }

    [[nodiscard]] constexpr Mireo_AABB Grown( float fMargin ) const // on every side
    {
        return { MinX - fMargin, MaxX + fMargin, MinY - fMargin, MaxY + fMargin, MinZ - fMargin, MaxZ + fMargin };
    }

    // The world box of an object whose own box this is: the box around its eight corners.
    [[nodiscard]] Mireo_AABB Transformed( const Mireo_Matrix_3x3& xOrientation, const Mireo_Vector_3& xPosition ) const;
};

class Mireo_Maths
{
public:
    static constexpr float LargeFloat = 1e30f;
    static constexpr float Pi = 3.14159265358979323846f;
    static constexpr float Deg90 = Pi / 2;
    static constexpr float Deg180 = Pi;
    static constexpr float Deg270 = Pi * 1.5f;
    static constexpr float Deg360 = Pi * 2;

    static constexpr float DegToRad( float fDegrees ) { return fDegrees * 0.017453292f; }
    static constexpr float RadToDeg( float fRadians ) { return fRadians * 57.29578f; }

    // Numbers or vectors: exactly xA at 0 and xB at 1.
    template <class T> static constexpr T Lerp( const T& xA, const T& xB, float fT ) { return xA * ( 1.0f - fT ) + xB * fT; }

    // These draw from the main generator of Mireo_Random.
    static float RandomFloatInRange( float fFrom, float fLimit ); // never fLimit itself, unless both are equal
    static int RandomIntInRange( int iFirst, int iLast );         // both included
    static Mireo_Vector_2 RandomPointInUnitDisc();
    static Mireo_Vector_2 RandomUnitVector2();
    static Mireo_Vector_3 RandomUnitVector3();
};

inline constexpr Mireo_Matrix_3x3 MIREO_IDENTITY_3X3 = { { { 1, 0, 0 }, { 0, 1, 0 }, { 0, 0, 1 } } };
inline constexpr Mireo_Quat MIREO_IDENTITY_QUAT = { 0, 0, 0, 1 };
inline constexpr Mireo_AABB MIREO_EMPTY_AABB = { Mireo_Maths::LargeFloat,  -Mireo_Maths::LargeFloat, Mireo_Maths::LargeFloat,
                                                 -Mireo_Maths::LargeFloat, Mireo_Maths::LargeFloat,  -Mireo_Maths::LargeFloat };

inline float Mireo_Vector_2::Normalise()
{
    const float fLength = Magnitude();
    if ( fLength != 0.0f )
        *this /= fLength;
    return fLength;
}

inline Mireo_Vector_2 Mireo_Vector_2::Normalised() const
{
    Mireo_Vector_2 xUnit = *this;
    xUnit.Normalise();
    return xUnit;
}

inline float Mireo_Vector_3::Normalise()
{
    const float fLength = Magnitude();
    if ( fLength != 0.0f )
        *this /= fLength;
    return fLength;
}

inline Mireo_Vector_3 Mireo_Vector_3::Normalised() const
{
    Mireo_Vector_3 xUnit = *this;
    xUnit.Normalise();
    return xUnit;
}

constexpr Mireo_Vector_3 Mireo_Vector_3::Rotate( const Mireo_Matrix_3x3& xMatrix ) const
{
    return { DotProduct( xMatrix.GetRow( 0 ), *this ), DotProduct( xMatrix.GetRow( 1 ), *this ),
             DotProduct( xMatrix.GetRow( 2 ), *this ) };
}
