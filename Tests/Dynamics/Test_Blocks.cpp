#include "Dynamics/Mireo_Dynamics_System.h"
#include "Support/Test_Support.h"
#include "Support/Test_World.h"

using Dynamics = Mireo_Dynamics_System;
using testing::ElementsAre;

namespace
{
const Mireo_Collision_Box PLANK( -2, 2, -0.5f, 0, -0.1f, 0.1f );
const Mireo_Collision_Box CUBE( -0.5f, 0.5f, -1, 0, -0.5f, 0.5f );

class Blocks : public testing::Test, public Test_World
{
protected:
    static std::vector<int> Count()
    {
        std::vector<int> aiCounts;
        for ( int iType = 0; iType < MIREO_NUMBER_OF_DYNAMIC_BLOCK_TYPES; ++iType )
            aiCounts.push_back( Dynamics::GetNumberOfUsedBlocks( static_cast<MIREO_DYNAMIC_BLOCK_TYPE>( iType ) ) );
        return aiCounts;
    }

    static bool IsFreeAt( float fX ) { return Dynamics::CanPlaceCollisionObjectAt( { fX, 0, 0 }, CUBE ); }
};
}

TEST_F( Blocks, OnlyTheBoxesOfObstaclesTurn )
{
    for ( const auto eType :
          { MIREO_DYNAMIC_BLOCK_DYNAMIC, MIREO_DYNAMIC_BLOCK_STATIC, MIREO_DYNAMIC_BLOCK_MOVER, MIREO_DYNAMIC_BLOCK_EXTERNAL } )
    {
        SCOPED_TRACE( eType );
        const bool bObstacle = eType == MIREO_DYNAMIC_BLOCK_STATIC || eType == MIREO_DYNAMIC_BLOCK_EXTERNAL;
        Mireo_Dynamic_Object& xBlock = AddBlock( eType, { NAN, 1e30f, 0 }, &PLANK );
        EXPECT_EQ( xBlock.GetId(), eType << 24 );
        xBlock.SetOrientationFromDirection( { 1, 0, 0 } );
        xBlock.SetPosition( { 10, 0, 0 } );
        EXPECT_THAT( xBlock.GetWorldBox().GetMax(),
                     Test_IsNear( bObstacle ? Mireo_Vector_3{ 10.1f, 0, 2 } : Mireo_Vector_3{ 12, 0, 0.1f } ) );

        xBlock.SetOwnPolygons( true );
        EXPECT_EQ( xBlock.m_bOwnPolygons, bObstacle );
        xBlock.SetRotatedBounds( false );
        xBlock.SetCollisionObject( nullptr );
        EXPECT_REPORT( "Null collision object!" );
        EXPECT_THAT( xBlock.GetWorldBox().GetMax(), Test_IsNear( { 12, 0, 0.1f } ) );
    }
}

TEST_F( Blocks, AChangeOfTypeKeepsFourFlagsAndAReusedBlockIsLikeNew )
{
    Mireo_Dynamic_Object* pxBlock = &AddSoldier( { 5, 0, 0 } );
    Mireo_Dynamic_Object* const pxFirst = pxBlock;
    pxBlock->m_bIgnore = pxBlock->m_bNoDynamicCollision = pxBlock->m_bKeepFlag400 = true;
    pxBlock->SetVelocity( { 1, 2, 3 } );
    pxBlock->SetIgnoreId( 7 );
    Dynamics::CreateBlock( pxBlock, MIREO_DYNAMIC_BLOCK_DYNAMIC );
    EXPECT_EQ( pxBlock->GetPosition().x, 5 );

    Dynamics::CreateBlock( pxBlock, MIREO_DYNAMIC_BLOCK_EXTERNAL );
    EXPECT_THAT( Count(), ElementsAre( 0, 0, 0, 1 ) );
    Dynamics::CreateBlock( pxBlock, MIREO_DYNAMIC_BLOCK_DYNAMIC );
    ASSERT_EQ( pxBlock, pxFirst );
    EXPECT_TRUE( pxBlock->m_bIgnore && pxBlock->m_bCanStep && pxBlock->m_bNoDynamicCollision && pxBlock->m_bKeepFlag400 );
    EXPECT_FALSE( pxBlock->m_bWalker );
    EXPECT_EQ( pxBlock->GetVelocity(), Mireo_Vector_3{} );
    EXPECT_EQ( pxBlock->GetIgnoreId(), MIREO_NO_DYNAMIC_ID );
    EXPECT_EQ( pxBlock->GetWorldBox(), ( Mireo_AABB{ -0.3f, 0.3f, -1.8f, 0, -0.3f, 0.3f } ) );

    Dynamics::CreateBlock( pxBlock, MIREO_NUMBER_OF_DYNAMIC_BLOCK_TYPES );
    EXPECT_REPORT( "Invalid dynamics block type" );
    EXPECT_EQ( pxBlock, nullptr );
    EXPECT_THAT( Count(), ElementsAre( 0, 0, 0, 0 ) );
    EXPECT_EQ( Dynamics::GetNumberOfUsedBlocks( MIREO_DYNAMIC_BLOCK_NONE ), 0 );
}

TEST_F( Blocks, NobodyGoesOnIgnoringADestroyedBlock )
{
    Mireo_Dynamic_Object* pxThrower = &AddSoldier( {} );
    Mireo_Dynamic_Object& xGrenade = AddBlock( MIREO_DYNAMIC_BLOCK_DYNAMIC, {} );
    xGrenade.SetIgnoreId( pxThrower->GetId() );
    Dynamics::DestroyBlock( pxThrower );
    Dynamics::DestroyBlock( pxThrower );
    EXPECT_EQ( xGrenade.GetIgnoreId(), MIREO_NO_DYNAMIC_ID );
    EXPECT_THAT( Count(), ElementsAre( 1, 0, 0, 0 ) );
}

TEST_F( Blocks, StaticBlocksAreSolidWhereTheyAreNow )
{
    Mireo_Dynamic_Object* pxFirst = &AddBlock( MIREO_DYNAMIC_BLOCK_STATIC, {}, &CUBE );
    EXPECT_FALSE( IsFreeAt( 0.5f ) );
    Mireo_Dynamic_Object& xSecond = AddBlock( MIREO_DYNAMIC_BLOCK_STATIC, { 10, 0, 0 }, &CUBE );
    EXPECT_FALSE( IsFreeAt( 11 ) );
    Step();

    EXPECT_TRUE( IsFreeAt( 12 ) );
    xSecond.SetCollisionObject( &PLANK );
    EXPECT_FALSE( IsFreeAt( 12 ) );
    Dynamics::DestroyBlock( pxFirst );
    EXPECT_TRUE( IsFreeAt( 0.5f ) );
    Dynamics::Reset();
    EXPECT_TRUE( IsFreeAt( 12 ) );
}

TEST_F( Blocks, NoStaticBlockIsAddedAfterAFrameHasSeenOne )
{
    Step();
    Mireo_Dynamic_Object* pxStatic = &AddBlock( MIREO_DYNAMIC_BLOCK_STATIC, {} );
    Mireo_Dynamic_Object* pxOther = &AddBlock( MIREO_DYNAMIC_BLOCK_EXTERNAL, {} );
    Step();
    Dynamics::CreateBlock( pxStatic, MIREO_DYNAMIC_BLOCK_STATIC );
    EXPECT_NE( pxStatic, nullptr );
    EXPECT_NO_REPORTS();

    Dynamics::CreateBlock( pxOther, MIREO_DYNAMIC_BLOCK_STATIC );
    EXPECT_REPORT( "Static objects should only be created at startup or in the first entity update." );
    EXPECT_EQ( pxOther, nullptr );
    EXPECT_THAT( Count(), ElementsAre( 0, 1, 0, 0 ) );

    Dynamics::Reset();
    Dynamics::CreateBlock( pxOther, MIREO_DYNAMIC_BLOCK_STATIC );
    EXPECT_NE( pxOther, nullptr );
}

TEST_F( Blocks, FullListsAreReportedAndHoldWhatFits )
{
    for ( int i = 0; i < MIREO_MAX_NUMBER_OF_COLLISION_OBJECTS + 2; ++i )
    {
        AddBlock( MIREO_DYNAMIC_BLOCK_STATIC, {} );
        AddBlock( MIREO_DYNAMIC_BLOCK_EXTERNAL, {} );
    }
    Dynamics::SetQueryBox( CUBE.m_xAABB );
    Dynamics::FillStaticListAll();
    EXPECT_REPORT( "Static object collision list is full." );
    Dynamics::FillExternalListAll();
    EXPECT_REPORT( "External control object collision list is full!" );

    Dynamics::StartTriangleList();
    Dynamics::GatherStaticListTriangles();
    EXPECT_EQ( Dynamics::GetGatheredTriangles().size(), 12u * MIREO_MAX_NUMBER_OF_COLLISION_OBJECTS );
    Dynamics::GatherExternalListTriangles();
    EXPECT_EQ( std::ssize( Dynamics::GetGatheredTriangles() ), MIREO_MAX_NUMBER_OF_COLLISION_POLYS );
    EXPECT_REPORT( "Collision triangle list is full" );
}
