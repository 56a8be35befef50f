#pragma once

// Vectors in expectations: EXPECT_THAT( xPosition, Test_IsNear( { 1, 0, 2 }, 0.01f ) )

#include "Core/Mireo_Maths.h"

#include <gmock/gmock.h>

#include <ostream>

inline void PrintTo( const Mireo_Vector_3& xVector, std::ostream* pxOut )
{
    *pxOut << "(" << xVector.x << ", " << xVector.y << ", " << xVector.z << ")";
}

MATCHER_P2( Test_IsWithin, fTolerance, xOf, "" )
{
    return ( arg - xOf ).Magnitude() <= fTolerance;
}

inline testing::Matcher<Mireo_Vector_3> Test_IsNear( const Mireo_Vector_3& xExpected, float fTolerance = 1e-4f )
{
    return Test_IsWithin( fTolerance, xExpected );
}
