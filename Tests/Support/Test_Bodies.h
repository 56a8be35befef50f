#pragma once

// Skins and animation records built in code, for tests of whatever has a body.
//
//     Test_Bodies xBodies;                                   // first, so that it outlives every Mireo_Animation
//     Mireo_Hierarchy& xSkin = Test_AddChainSkin( "chain", 3 );
//     Test_AddBendAnim( "bend", xSkin, 1, Mireo_Maths::Deg90 );
//     Mireo_Animation xChain( "chain" );

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_Animation_System.h"
#include "Animation/Mireo_HierarchyAnim.h"

inline constexpr int TEST_HUMAN_BONES = 27;

// Runs the animation and body-part systems while it lives. One camera looks along +z from 10 metres before the origin.
class Test_Bodies
{
public:
    Test_Bodies();
    ~Test_Bodies();
    Test_Bodies( const Test_Bodies& ) = delete;
    Test_Bodies& operator=( const Test_Bodies& ) = delete;
};

// Objects advance and are drawn once a frame.
void Test_NextFrame();

// All of these are registered, and live as long as the Test_Bodies.

// Rigid. Bone i starts at x = i and reaches 1 metre along x, in a box 0.2 thick. Marker points: "base" at the start of the
// first, "tip" at the end of the last.
Mireo_Hierarchy& Test_AddChainSkin( const char* szName, int iBones );

// Skinned, with the bones of the game's people: 1.8 metres tall, feet at the origin, arms spread along x. Every bone lies in the
// model's own axes. Marker points: "gun" in the right hand (bone 20), "hel" on the head (bone 6).
Mireo_Hierarchy& Test_AddHumanSkin( const char* szName );

// One second long, like the others. Holds the rest pose.
Mireo_HierarchyAnim& Test_AddRestAnim( const char* szName, const Mireo_Hierarchy& xSkin );

// Drives only that bone: from its rest pose to that many radians about its own axis.
Mireo_HierarchyAnim& Test_AddBendAnim( const char* szName, const Mireo_Hierarchy& xSkin, int iBone, float fAngle,
                                       const Mireo_Vector_3& xAxis = { 0, 0, 1 } );

// Swings those bones to and fro, each in its own way, with 16 keys: as much work as a real motion.
Mireo_HierarchyAnim& Test_AddSwayAnim( const char* szName, const Mireo_Hierarchy& xSkin, int iFirstBone, int iLastBone );
