#include "Dynamics/Mireo_Dynamic_Extents.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Support/Test_Support.h"
#include "Support/Test_World.h"

#include <random>

using Dynamics = Mireo_Dynamics_System;

namespace
{
const Mireo_Collision_Box CRATE( -0.25f, 0.25f, -0.5f, 0, -0.25f, 0.25f );
const Mireo_Collision_Box BALL( -0.1f, 0.1f, -0.2f, 0, -0.1f, 0.1f );
const Mireo_Collision_Box PLATFORM( -2, 2, 0, 0.2f, -2, 2 );
constexpr Mireo_AABB HOUSE = { 2, 8, -3, 0, -10, 10 };
constexpr Mireo_Vector_3 EAST = { 3, 0, 0 }; // a soldier's pace
constexpr float CONTACT = 0.005f;            // a body stops no further than this from what it meets

class Street : public testing::Test, public Test_World
{
protected:
    Street() { AddFloor( -30, 30, -30, 30 ); }

    Mireo_Dynamic_Object& AddBall( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xVelocity, float fBounce )
    {
        Mireo_Dynamic_Object& xBall = AddBlock( MIREO_DYNAMIC_BLOCK_DYNAMIC, xPosition, &BALL );
        xBall.m_bFreeBody = true;
        xBall.SetVelocity( xVelocity );
        xBall.SetBounce( fBounce );
        return xBall;
    }
};

// The parameter: frames a second.
class Movement : public Street, public testing::WithParamInterface<int>
{
protected:
    Movement() { m_iFramesPerSecond = GetParam(); }
};
INSTANTIATE_TEST_SUITE_P( FrameRates, Movement, testing::Values( 30, 60, 144, 1000 ) );
}

TEST_P( Movement, ADroppedBoxComesToRestOnARoofAndNeverMovesAgain )
{
    AddBox( HOUSE ).Build();
    Mireo_Dynamic_Object& xCrate = AddBlock( MIREO_DYNAMIC_BLOCK_DYNAMIC, { 5, -8, 0 }, &CRATE );
    RunFor( 0.9f );
    EXPECT_FALSE( xCrate.m_bOnGround );
    RunFor( 0.2f );
    EXPECT_TRUE( xCrate.m_bOnFlatGround );
    const Mireo_Vector_3 xAtRest = xCrate.GetPosition();
    EXPECT_THAT( xAtRest, Test_IsNear( { 5, -3, 0 }, CONTACT ) );
    RunFor( 1 );
    EXPECT_EQ( xCrate.GetPosition(), xAtRest );
    EXPECT_EQ( xCrate.GetVelocity(), Mireo_Vector_3{} );
}

TEST_P( Movement, ABallRollsOffAPitchedRoofAndStopsInTheStreet )
{
    AddBox( HOUSE ).AddRamp( { 2, 4, -5.5f, -3, -10, 10 } ).Build();
    Mireo_Dynamic_Object& xBall = AddBall( { 3.5f, -6, 0 }, {}, 0.3f );
    RunFor( 3.5f );
    const Mireo_Vector_3 xAtRest = xBall.GetPosition();
    EXPECT_LT( xAtRest.x, 2 );
    EXPECT_NEAR( xAtRest.y, 0, CONTACT );
    RunFor( 0.5f );
    EXPECT_THAT( xBall.GetPosition(), Test_IsNear( xAtRest, 0.002f ) );
}

TEST_P( Movement, WhatHasComeToRestOnAHillsideStaysThere )
{
    AddRamp( { 2, 10, -2, 0, -2, 2 } ).Build();
    Mireo_Dynamic_Object& xBall = AddBall( { 6, -2, 0 }, { 1, 0, 0 }, 0.3f );
    RunFor( 2 );
    const Mireo_Vector_3 xAtRest = xBall.GetPosition();
    EXPECT_GT( xAtRest.x, 5 );
    RunFor( 5 );
    EXPECT_THAT( xBall.GetPosition(), Test_IsNear( xAtRest, 0.002f ) );
}

TEST_P( Movement, AFallGathersSpeedHoweverShortTheFrames )
{
    Build();
    Mireo_Dynamic_Object& xCrate = AddBlock( MIREO_DYNAMIC_BLOCK_DYNAMIC, { 0, -40, 0 }, &CRATE );
    Mireo_Dynamic_Object& xMan = AddSoldier( { 5, -40, 0 } );
    RunFor( 1.5f );
    EXPECT_NEAR( xCrate.GetVelocity().y, 1.5f * GRAVITY, 0.01f );
    EXPECT_NEAR( xMan.GetVelocity().y, 3 * GRAVITY, 0.01f );
}

TEST_P( Movement, ASoldierClimbsKerbsStairsAndRampsButNoWalls )
{
    AddBox( { 2, 20, -0.3f, 0, -1, 1 } );
    AddStairs( { 2, 4.4f, -1.6f, 0, 2, 4 }, 8 ).AddBox( { 4.4f, 20, -1.6f, 0, 2, 4 } );
    AddRamp( { 2, 5, -1.5f, 0, 5, 7 } ).AddBox( { 5, 20, -1.5f, 0, 5, 7 } );
    AddBox( { 2, 20, -0.6f, 0, 8, 10 } );
    AddBox( { 2, 20, -1.5f, 0, 11, 13 } );
    AddBox( { 2, 20, -0.3f, 0, 14, 16 } ).AddBox( { 2, 20, -3, -2, 14, 16 } ).Build(); // a kerb without headroom
    const struct
    {
        float m_fZ, m_fLeastX, m_fMostX, m_fY;
        bool m_bBlocked;
    } axLanes[] = { { 0, 7.5f, 8.2f, -0.3f, false }, { 3, 5.5f, 8.2f, -1.6f, false }, { 6, 6.5f, 8.2f, -1.5f, false },
                    { 9, 1.69f, 1.7f, 0, true },     { 12, 1.69f, 1.7f, 0, true },    { 15, 1.69f, 1.7f, 0, false } };

    for ( const auto& xLane : axLanes )
    {
        SCOPED_TRACE( xLane.m_fZ );
        Mireo_Dynamic_Object& xMan = AddSoldier( { 0.6f, 0, xLane.m_fZ } );
        Walk( xMan, EAST, xLane.m_fY == 0 ? 0.5f : 2.5f );
        EXPECT_GE( xMan.GetPosition().x, xLane.m_fLeastX );
        EXPECT_LE( xMan.GetPosition().x, xLane.m_fMostX );
        EXPECT_NEAR( xMan.GetPosition().y, xLane.m_fY, CONTACT );
        EXPECT_NEAR( xMan.GetPosition().z, xLane.m_fZ, CONTACT );
        EXPECT_EQ( xMan.m_bBlockedByWall, xLane.m_bBlocked );
        xMan.m_bIgnore = true;
    }
}

TEST_P( Movement, AWalkerStaysOnStairsAndSlopesAsHeRunsDownAndFallsOffAWall )
{
    AddStairs( { 2, 6, -3, 0, -1, 1 }, 15 ).AddBox( { 6, 20, -3, 0, -1, 1 } );
    AddRamp( { 2, 6, -3, 0, 2, 4 } ).AddBox( { 6, 20, -3, 0, 2, 4 } );
    AddBox( { 6, 20, -0.7f, 0, 5, 7 } ).Build();
    for ( const auto& [fZ, fTopY] : { std::pair{ 0.0f, -3.0f }, { 3.0f, -3.0f }, { 6.0f, -0.7f } } )
    {
        SCOPED_TRACE( fZ );
        Mireo_Dynamic_Object& xMan = AddSoldier( { 8, fTopY - 0.001f, fZ } );
        RunFor( 0.1f );
        bool bFell = false;
        RunFor( 1.5f, [&] {
            bFell |= !xMan.m_bOnGround;
            xMan.SetDriveVelocity( { -6, 0, 0 } );
        } );
        EXPECT_EQ( bFell, fZ == 6 );
        EXPECT_NEAR( xMan.GetPosition().y, 0, CONTACT );
        EXPECT_LT( xMan.GetPosition().x, 1 );
        xMan.m_bIgnore = true;
    }
}

TEST_P( Movement, ASoldierWhoLeansOnTheWallOfAStaircaseGetsUpIt )
{
    AddStairs( { 2, 4.4f, -1.6f, 0, -2, 2 }, 8 ).AddBox( { 4.4f, 20, -1.6f, 0, -2, 2 } );
    AddBox( { -10, 20, -5, 0, 0.5f, 1 } ).AddBox( { -10, 20, -5, 0, -1, -0.5f } ).Build();
    for ( const float fLean : { 0.06f, 0.3f, 0.9f, -0.3f } )
    {
        Mireo_Dynamic_Object& xMan = AddSoldier( { 1.3f, 0, std::copysign( 0.195f, fLean ) } );
        Walk( xMan, { 3, 0, fLean }, 2 );
        EXPECT_NEAR( xMan.GetPosition().y, -1.6f, CONTACT ) << fLean;
        xMan.m_bIgnore = true;
    }
}

TEST_P( Movement, ASoldierSlidesAlongAHouse )
{
    AddBox( HOUSE ).Build();
    Mireo_Dynamic_Object& xMan = AddSoldier( { 1, 0, 0 } );
    Walk( xMan, { 2, 0, 2 }, 2 );
    EXPECT_THAT( xMan.GetPosition(), Test_IsNear( { 1.7f, 0, 4 }, 0.03f ) );
}

TEST_P( Movement, ASoldierWhoSlidIntoThePitBetweenAFenceAndSteepSlopesGetsOutAlongTheFence )
{
    AddBox( { -1, 0, -9, 0, -9, 9 } );
    for ( const float fZ : { -9.0f, 9.0f } ) // 50 degrees steep, and 19 along the fence
    {
        std::vector<Mireo_Vector_3> axSlope = { { 0, 0, 0 }, { 5, -6, 0 }, { 5, -9, fZ }, { 0, -3, fZ } };
        if ( fZ < 0 )
            std::ranges::reverse( axSlope );
        AddPolygon( axSlope );
    }
    Build();
    for ( const float fPace : { 3.0f, -3.0f } )
    {
        Mireo_Dynamic_Object& xMan = AddSoldier( { 1.5f, -3, 0 } );
        RunFor( 2 );
        Walk( xMan, { 0, 0, fPace }, 2 );
        EXPECT_GT( std::abs( xMan.GetPosition().z ), 4 );
    }
}

TEST_P( Movement, ASoldierStepsOffARoofAndLands )
{
    AddBox( HOUSE ).Build();
    Mireo_Dynamic_Object& xMan = AddSoldier( { 7, -3, 0 } );
    Walk( xMan, EAST, 0.7f );
    EXPECT_FALSE( xMan.m_bOnGround );
    Walk( xMan, EAST, 0.8f );
    RunFor( 0.05f );
    EXPECT_TRUE( xMan.m_bOnFlatGround );
    EXPECT_THAT( xMan.GetPosition(), Test_IsNear( { 11.5f, 0, 0 }, 0.05f ) );
}

TEST_P( Movement, ASoldierWhoseNewPostureTouchesAWallWalksAwayOrAlongButNotInto )
{
    AddWall( 2, -10, 0, 3 ).AddWall( 2, 0, 10, 3, { MIREO_POLY_DOUBLE_SIDED } ).Build();
    const Mireo_Collision_Box xProne( -0.4f, 0.4f, -0.5f, 0, -0.4f, 0.4f );
    const std::pair<Mireo_Vector_3, Mireo_Vector_3> axCases[] = { { { -2, 0, 0 }, { -1, 0, 0 } },
                                                                  { { 0, 0, 2 }, { 0, 0, 1 } },
                                                                  { { 2, 0, 0 }, {} } };
    for ( const float fZ : { -5.0f, 5.0f } )
    {
        for ( const auto& [xVelocity, xWay] : axCases )
        {
            const Mireo_Vector_3 xStart = { 1.61f, 0, fZ };
            Mireo_Dynamic_Object& xMan = AddSoldier( xStart );
            xMan.SetCollisionObject( &xProne );
            Walk( xMan, xVelocity, 0.5f );
            EXPECT_THAT( xMan.GetPosition(), Test_IsNear( xStart + xWay, 0.011f ) );
            xMan.m_bIgnore = true;
        }
    }
}

TEST_F( Street, AMillingCrowdNeverGetsIntoAnything )
{
    AddBox( { -7, -6, -5, 0, -7, 7 } )
        .AddBox( { 6, 7, -5, 0, -7, 7 } )
        .AddBox( { -7, 7, -5, 0, -7, -6 } )
        .AddBox( { -7, 7, -5, 0, 6, 7 } );
    AddStairs( { 0, 3, -1.5f, 0, -5, -2 }, 6 ).AddRamp( { 0, 4, -2, 0, 2, 5 } ).AddBox( { -3, -1, -0.3f, 0, -2, 2 } ).Build();
    AddBlock( MIREO_DYNAMIC_BLOCK_STATIC, { 2, -0.8f, 0 }, &PLATFORM ).SetOrientationFromEuler( { 0.2f, 0.5f, 0 } );

    struct Man
    {
        Mireo_Dynamic_Object* m_pxBody;
        Mireo_Vector_3 m_xVelocity = {};
    };
    std::vector<Man> axMen;
    for ( int iMan = 0; iMan < 8; ++iMan )
        axMen.push_back( { &AddSoldier( { -4.5f, 0, iMan - 4.0f } ) } );
    std::mt19937 xRandom( 3 );
    std::uniform_real_distribution<float> xSpeed( -4, 4 );
    for ( int iLeg = 0; iLeg < 12; ++iLeg )
    {
        for ( Man& xMan : axMen )
            xMan.m_xVelocity = { xSpeed( xRandom ), 0, xSpeed( xRandom ) };
        RunFor( 1.5f, [&] {
            for ( const auto& [pxBody, xVelocity] : axMen )
            {
                pxBody->SetDriveVelocity( xVelocity );
                ASSERT_TRUE( Dynamics::CanPlaceDynamicObjectAt( *pxBody, pxBody->GetPosition(), *pxBody->GetCollisionObject() ) );
                ASSERT_TRUE( ( Mireo_AABB{ -6, 6, -4, 0, -6, 6 }.ContainsPoint( pxBody->GetPosition() ) ) );
            }
        } );
    }
}

TEST_F( Street, OnlyAWallWellAboveTheMiddleBlocksALevelMove )
{
    AddBox( { 1, 2, -0.6f, 0, -1, 1 } ).AddBox( { 1, 2, -1.5f, 0, 4, 6 } ).Build();
    for ( const float fZ : { 0.0f, 5.0f } )
    {
        Mireo_Dynamic_Object& xMan = AddSoldier( { 0, 0, fZ } );
        Dynamics::MoveDynamicObjectBy( xMan, { 1, 0, 0 } );
        EXPECT_NEAR( xMan.GetPosition().x, 0.7f, 0.01f );
        EXPECT_EQ( xMan.m_bBlockedByWall, fZ == 5 );
    }
}

TEST_F( Street, ABodyThatIsNoWalkerIsUpAStepAtOnceAndAWalkerMayTurnBack )
{
    AddBox( { 2, 20, -0.45f, 0, -10, 10 } ).Build();
    Mireo_Dynamic_Object& xRat = AddSoldier( { 1.69f, 0, 0 } );
    Mireo_Dynamic_Object& xMan = AddSoldier( { 1.69f, 0, 5 } );
    xRat.m_bWalker = false;
    xRat.SetDriveVelocity( EAST );
    Walk( xMan, EAST, 0.05f );
    EXPECT_LT( xRat.GetPosition().y, -0.45f );
    EXPECT_TRUE( xMan.m_bSteppingUp );
    EXPECT_THAT( xMan.GetPosition().y, testing::AllOf( testing::Lt( -0.1f ), testing::Gt( -0.2f ) ) );

    Walk( xMan, -EAST, 0.5f );
    EXPECT_FALSE( xMan.m_bSteppingUp );
    EXPECT_THAT( xMan.GetPosition(), Test_IsNear( { 0.2f, 0, 5 }, 0.06f ) );
}

TEST_F( Street, AWalkerTakesAKerbSidewaysWhenAWallIsInHisStraightWay )
{
    AddBox( { 2, 20, -0.3f, 0, -10, 10 } ).AddBox( { -10, 20, -3, 0, 0.42f, 1 } ).Build();
    auto& xMan = static_cast<Mireo_DynamicBlock_Dynamic&>( AddSoldier( { 1.695f, 0, 0 } ) );
    Walk( xMan, { 1, 0, 1 }, 1.0f / 60 );
    ASSERT_TRUE( xMan.m_bSteppingUp );
    EXPECT_THAT( xMan.m_xStepTarget, Test_IsNear( { 1.7f + 0.179f, -0.35f, 0.005f - 0.089f }, CONTACT ) );
}

TEST_F( Street, AWalkerGetsNowhereUpASteepSlopeAndStaysOnTheGroundDownAGentleOne )
{
    AddRamp( { 2, 5, -4.5f, 0, -2, 2 } ).AddRamp( { 0, 20, -3, 0, 3, 7 } ).Build();
    Mireo_Dynamic_Object& xClimber = AddSoldier( { 1, 0, 0 } );
    Walk( xClimber, EAST, 3 );
    EXPECT_GT( xClimber.GetPosition().y, -0.5f );

    Mireo_Dynamic_Object& xMan = AddSoldier( { 18, -2.75f, 5 } );
    RunFor( 0.2f );
    int iFramesInAir = 0;
    RunFor( 4, [&] {
        iFramesInAir = xMan.m_bOnGround ? 0 : iFramesInAir + 1;
        EXPECT_LT( iFramesInAir, 3 );
        xMan.SetDriveVelocity( -EAST );
    } );
    EXPECT_NEAR( xMan.GetPosition().x, 6, 0.5f );
}

TEST_F( Street, ASlopeIsGroundUpTo63DegreesAndFlatGroundUpTo45 )
{
    const struct
    {
        float m_fRise; // a metre
        bool m_bGround, m_bFlat;
    } axCases[] = { { 0.84f, true, true }, { 1.43f, true, false }, { 2.2f, false, false } }; // 40, 55 and 66 degrees
    for ( float fZ = 0; const auto& xCase : axCases )
        AddRamp( { 2, 6, -4 * xCase.m_fRise, 0, fZ - 1, fZ + 1 } ), fZ += 3;
    Build();
    for ( float fZ = 0; const auto& xCase : axCases )
    {
        Mireo_Dynamic_Object& xBall = AddBall( { 4, -2 * xCase.m_fRise - 1, std::exchange( fZ, fZ + 3 ) }, {}, 0 );
        xBall.SetDisplacement( { 0, 1.1f, 0 } );
        Dynamics::MoveDynamicObject( xBall );
        EXPECT_EQ( bool( xBall.m_bOnGround ), xCase.m_bGround ) << xCase.m_fRise;
        EXPECT_EQ( bool( xBall.m_bOnFlatGround ), xCase.m_bFlat ) << xCase.m_fRise;
    }
}

TEST_F( Street, AFreeBodyReboundsFromHardContactsAndSlidesToAStop )
{
    Build();
    for ( const auto& [fSpeed, fAfterwards] : { std::pair{ 5.0f, -2.5f }, { 0.04f, 0.0f } } )
    {
        Mireo_Dynamic_Object& xBall = AddBall( { fSpeed, -0.01f, 5 }, { 0, fSpeed, 0 }, 0.5f );
        xBall.SetDisplacement( { 0, 0.1f, 0 } );
        Dynamics::MoveDynamicObject( xBall );
        EXPECT_FLOAT_EQ( xBall.GetVelocity().y, fAfterwards );
    }

    Mireo_Dynamic_Object& xPuck = AddBall( { 0, -0.001f, 0 }, { 8, 0, 0 }, 0 );
    RunFor( 0.1f );
    EXPECT_NEAR( xPuck.GetVelocity().x, 8 - 5 * 4 * GRAVITY / 60, 0.01f ); // it touches down in the first frame
    RunFor( 0.15f );
    EXPECT_EQ( xPuck.GetVelocity().x, 0 );
}

TEST_F( Street, AMoveEndsAfterThirtySweepsAndSkipsNoThinWall )
{
    AddWall( 5, 5, 10, 3 ).Build();
    Mireo_Vector_3 xEnd;
    Dynamics::TestMove( CRATE, { 0, -1, 0 }, { 10, 0, 0 }, xEnd );
    EXPECT_THAT( xEnd, Test_IsNear( { 9, -1, 0 }, 0.001f ) );
    Mireo_Dynamic_Object& xBall = AddBall( { 3, -1, 7 }, { 170, 0, 0 }, 0 );
    Step();
    EXPECT_NEAR( xBall.GetPosition().x, 4.9f, 0.02f );
}

TEST_F( Street, FlagsAndIdsSayWhatIsInABodysWay )
{
    using Block = Mireo_Dynamic_Object;
    const struct
    {
        MIREO_DYNAMIC_BLOCK_TYPE m_eType;
        void ( *m_pfnSetUp )( Block& xMan, Block& xOther );
        bool m_bPasses;
    } axCases[] = {
        { MIREO_DYNAMIC_BLOCK_DYNAMIC, []( Block&, Block& ) {}, false },
        { MIREO_DYNAMIC_BLOCK_MOVER, []( Block&, Block& ) {}, false },
        { MIREO_DYNAMIC_BLOCK_DYNAMIC, []( Block& xMan, Block& ) { xMan.m_bNoDynamicCollision = true; }, true },
        { MIREO_DYNAMIC_BLOCK_STATIC, []( Block& xMan, Block& ) { xMan.m_bNoDynamicCollision = true; }, false },
        { MIREO_DYNAMIC_BLOCK_DYNAMIC, []( Block& xMan, Block& xOther ) { xOther.SetIgnoreId( xMan.GetId() ); }, true },
        { MIREO_DYNAMIC_BLOCK_EXTERNAL, []( Block& xMan, Block& xOther ) { xMan.SetIgnoreId( xOther.GetId() ); }, true },
        { MIREO_DYNAMIC_BLOCK_STATIC, []( Block&, Block& xOther ) { xOther.m_bIgnore = true; }, true },
        { MIREO_DYNAMIC_BLOCK_EXTERNAL, []( Block&, Block& xOther ) { xOther.m_bNoDynamicCollision = true; }, true },
        { MIREO_DYNAMIC_BLOCK_STATIC, []( Block&, Block& xOther ) { xOther.m_bCollisionLayer = true; }, true },
        { MIREO_DYNAMIC_BLOCK_EXTERNAL, []( Block&, Block& xOther ) { xOther.m_bCollisionLayer = true; }, true },
        { MIREO_DYNAMIC_BLOCK_EXTERNAL,
          []( Block& xMan, Block& xOther ) { xMan.m_bCollisionLayer = xOther.m_bCollisionLayer = true; }, false },
    };
    Build();
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( &xCase - axCases );
        Block& xMan = AddSoldier( {} );
        xCase.m_pfnSetUp( xMan, AddBlock( xCase.m_eType, { 2, -0.001f, 0.1f } ) );
        Walk( xMan, EAST, 1 );
        EXPECT_NEAR( xMan.GetPosition().x, xCase.m_bPasses ? 3 : 1.4f, CONTACT );
        Dynamics::Reset();
    }
}

TEST_F( Street, BarriersStopOnlyThoseWhoDontSkipThem )
{
    AddWall( 1, -10, 10, 3, { MIREO_POLY_NO_DYNAMICS } ).AddWall( 2, -10, 10, 3, { MIREO_POLY_BARRIER } ).Build();
    for ( const bool bSkips : { false, true } )
    {
        Mireo_Dynamic_Object& xMan = AddSoldier( { 0, 0, bSkips ? 5.0f : 0.0f } );
        xMan.m_bSkipFlaggedPolys = bSkips;
        Walk( xMan, EAST, 1 );
        EXPECT_NEAR( xMan.GetPosition().x, bSkips ? 3 : 1.7f, CONTACT );
    }
}

TEST_F( Street, WhenTheirFloorBreaksTwoMenWhoTouchFallButABoxRestsOnAnother )
{
    Build();
    Mireo_Dynamic_Object* pxFloor = &AddBlock( MIREO_DYNAMIC_BLOCK_STATIC, { 0, -1, 0 }, &PLATFORM );
    Mireo_Dynamic_Object& xOne = AddSoldier( { 0, -1, 0 } );
    Mireo_Dynamic_Object& xOther = AddSoldier( { 0.59f, -1, 0 } );
    AddBlock( MIREO_DYNAMIC_BLOCK_DYNAMIC, { 9, -0.01f, 0 }, &CRATE );
    Mireo_Dynamic_Object& xUpper = AddBlock( MIREO_DYNAMIC_BLOCK_DYNAMIC, { 9, -0.6f, 0 }, &CRATE );
    RunFor( 0.5f );
    EXPECT_NEAR( xOne.GetPosition().y, -1, CONTACT );
    EXPECT_NEAR( xUpper.GetPosition().y, -0.5f, CONTACT );
    EXPECT_TRUE( xUpper.m_bOnGround );

    Dynamics::DestroyBlock( pxFloor );
    RunFor( 1 );
    EXPECT_NEAR( xOne.GetPosition().y, 0, CONTACT );
    EXPECT_NEAR( xOther.GetPosition().y, 0, CONTACT );
}

TEST_F( Street, AMoverCarriesItsRidersUpAndDownAndStopsAboveAHead )
{
    Build();
    Mireo_Dynamic_Object& xLift = AddBlock( MIREO_DYNAMIC_BLOCK_MOVER, { 0, -2.5f, 0 }, &PLATFORM );
    Mireo_Dynamic_Object& xRider = AddSoldier( { 0, -2.5f, 0 } );
    Mireo_Dynamic_Object& xCargo = AddBlock( MIREO_DYNAMIC_BLOCK_EXTERNAL, { 1, -2.501f, 0 }, &CRATE );
    Mireo_Dynamic_Object& xBelow = AddSoldier( {} );
    const auto fnExpectAllAt = [&]( float fY ) {
        EXPECT_NEAR( xLift.GetPosition().y, fY, 0.051f );
        EXPECT_NEAR( xRider.GetPosition().y, xLift.GetPosition().y, 0.031f );
        EXPECT_NEAR( xCargo.GetPosition().y, xLift.GetPosition().y, CONTACT );
        EXPECT_TRUE( xRider.m_bOnGround );
    };

    xLift.SetDriveVelocity( { 0, -0.05f, 0 } );
    RunFor( 1 );
    fnExpectAllAt( -5.5f );
    xLift.SetDriveVelocity( { 0, 0.05f, 0 } );
    RunFor( 2 );
    fnExpectAllAt( -2 );
    EXPECT_TRUE( xLift.m_bCollided );

    xBelow.m_bIgnore = true;
    RunFor( 1 );
    EXPECT_NEAR( xLift.GetPosition().y, 1, 0.06f );
    EXPECT_NEAR( xRider.GetPosition().y, 0, 0.051f ); // left behind on the street
}

TEST_F( Street, AGateThatRisesLeavesBehindWhoStandsInItsFoot )
{
    static const Mireo_Collision_Box GATE( -2, 2, -4, 0, -0.5f, 0.5f );
    Build();
    Mireo_Dynamic_Object& xGate = AddBlock( MIREO_DYNAMIC_BLOCK_MOVER, {}, &GATE );
    Mireo_Dynamic_Object& xMan = AddSoldier( { 0, 0, 0.6f } ); // as a game saved before the gate was as thick has him
    xGate.SetDriveVelocity( { 0, -0.05f, 0 } );
    RunFor( 1 );
    EXPECT_LT( xGate.GetPosition().y, -2 );
    EXPECT_NEAR( xMan.GetPosition().y, 0, CONTACT );
}

TEST_F( Street, AMoverThatSlidesStopsBeforeAMan )
{
    Build();
    Mireo_Dynamic_Object& xDoor = AddBlock( MIREO_DYNAMIC_BLOCK_MOVER, { 4, 0, 0 }, &CRATE );
    Mireo_Dynamic_Object& xMan = AddSoldier( {} );
    xDoor.SetDriveVelocity( { -0.05f, 0, 0 } );
    RunFor( 2 );
    EXPECT_TRUE( xDoor.m_bCollided );
    EXPECT_FALSE( xDoor.GetWorldBox().Overlaps( xMan.GetWorldBox() ) );

    xMan.m_bIgnore = true;
    RunFor( 1 );
    EXPECT_LT( xDoor.GetPosition().x, 0 );
}

TEST_F( Street, OnlyHisOwnDataMovesAnInternetPlayer )
{
    Build();
    Mireo_Dynamic_Object& xPlayer = AddSoldier( {} );
    xPlayer.m_bIsInternetPlayer = true;
    xPlayer.SetDriveVelocity( EAST );
    RunFor( 1 );
    Dynamics::UpdateInternetPlayer( xPlayer, 0.1f );
    xPlayer.m_bIgnore = true;
    Dynamics::UpdateInternetPlayer( xPlayer, 0.1f );
    EXPECT_NEAR( xPlayer.GetPosition().x, 0.3f, CONTACT );
    EXPECT_NO_REPORTS();

    Dynamics::UpdateDynamicObject( xPlayer, 0.1f );
    EXPECT_REPORT( "UpdateDynamicObject passed object to ignore" );
    EXPECT_FALSE( Dynamics::MoveObject( AddBlock( MIREO_DYNAMIC_BLOCK_EXTERNAL, {} ), true ) );
    EXPECT_REPORT( "non-dynamic object" );
}

TEST_F( Street, MotionThatIsNoNumberIsDropped )
{
    Build();
    Mireo_Dynamic_Object& xMan = AddSoldier( {} );
    for ( const float fBad : { NAN, INFINITY, 1e30f } )
    {
        xMan.SetVelocity( { fBad, 0, 0 } );
        xMan.SetDriveVelocity( { 0, 0, fBad } );
        Step();
        Dynamics::MoveDynamicObjectBy( xMan, { 0, fBad, 0 } );
        Dynamics::UpdateDynamicObject( xMan, fBad );
        EXPECT_REPORT( "not finite" );
        EXPECT_THAT( xMan.GetPosition(), Test_IsNear( {}, CONTACT ) );
        EXPECT_TRUE( xMan.GetVelocity().IsFinite() );
    }
}

TEST_F( Street, ASimulatedWalkTellsWhetherTheGoalIsReachedAndHowFarItFell )
{
    AddBox( HOUSE ).Build();
    const auto fnGetFall = []( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xGoal ) {
        float fFall = -1;
        return Dynamics::SimulateWalk( xStart, xGoal, 0.3f, 1.0f / 30, fFall, *Mireo_Dynamic_Extents::GetDefault() ) ? fFall : -1;
    };
    EXPECT_EQ( fnGetFall( {}, { -10, 0, 3 } ), 0 );
    EXPECT_NEAR( fnGetFall( { 7, -3, 0 }, { 15, 0, 0 } ), 1.3f, 0.2f ); // the time of a double-gravity fall, at single gravity
    EXPECT_EQ( fnGetFall( {}, { 10, 0, 0 } ), -1 );
    EXPECT_EQ( fnGetFall( {}, { -25, 0, 0 } ), -1 );
}

TEST_F( Street, AFrameAllocatesNothing )
{
    AddStairs( { 1, 3, -1, 0, -2, 2 }, 5 ).Build();
    Mireo_Dynamic_Object& xBarrel = AddBlock( MIREO_DYNAMIC_BLOCK_STATIC, { 4, 0, 0 } );
    AddBlock( MIREO_DYNAMIC_BLOCK_STATIC, { 4, 0, 3 } );
    Mireo_Dynamic_Object& xMan = AddSoldier( {} );
    Step();

    const uint64_t uBefore = Test_CountAllocations();
    xBarrel.SetCollisionObject( &CRATE );
    Walk( xMan, EAST, 2 );
    EXPECT_EQ( Test_CountAllocations(), uBefore );
}
