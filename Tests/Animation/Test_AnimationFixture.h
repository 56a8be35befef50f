#pragma once

#include "Core/Mireo_HashID.h"
#include "Core/Mireo_LOS_Data.h"
#include "Support/Test_Bodies.h"
#include "Support/Test_Support.h"
#include "Support/Test_Vectors.h"

inline constexpr float QUARTER_TURN = Mireo_Maths::Deg90;

// As near as packed keys get.
MATCHER_P3( IsAt, fX, fY, fZ, "" )
{
    return ( arg - Mireo_Vector_3{ float( fX ), float( fY ), float( fZ ) } ).Magnitude() < 0.01f;
}

inline float DegreesBetween( const Mireo_Quat& xA, const Mireo_Quat& xB )
{
    const Mireo_Quat xTurn = Mireo_Quat::MultiplyConjugate( xA, xB );
    return Mireo_Maths::RadToDeg( 2 *
                                  std::atan2( Mireo_Vector_3{ xTurn.x, xTurn.y, xTurn.z }.Magnitude(), std::abs( xTurn.w ) ) );
}

// A chain of three bones along x, with "rest", and "bend", which turns its middle bone a quarter down: the tip goes from
// (3, 0, 0) to (1, 2, 0).
class AnimationTest : public testing::Test
{
protected:
    // One frame at the origin: the step first, then the pose.
    static void Step( Mireo_Animation& xObject, float fStep = 0 )
    {
        Test_NextFrame();
        xObject.m_bAdvanceBeforePose = true;
        xObject.Update( {}, MIREO_IDENTITY_3X3, fStep, MIREO_POSE_ALWAYS );
    }

    static void Hold( Mireo_Animation& xObject, const char* szAnimation, float fTime = 0 )
    {
        xObject.PlayPrimaryFromTimeByName( szAnimation, fTime, fTime, 0, 0 );
        Step( xObject );
    }

    static Mireo_Vector_3 Marker( const Mireo_Animation& xObject, const char* szMarker )
    {
        Mireo_Vector_3 xPosition = {};
        EXPECT_TRUE( xObject.GetMarkerPointPosition( szMarker, &xPosition ) ) << szMarker;
        return xPosition;
    }

    Test_Bodies m_xBodies;
    Mireo_Hierarchy& m_xChain = Test_AddChainSkin( "chain", 3 );
    Mireo_HierarchyAnim& m_xRest = Test_AddRestAnim( "rest", m_xChain );
    Mireo_HierarchyAnim& m_xBend = Test_AddBendAnim( "bend", m_xChain, 1, QUARTER_TURN );
};
