/*
 * Checks sight tests, which ask whether a target can be seen past the level and the objects.
 * TestWorldAndEntities takes the target's GUID and gives it back when the way is free; otherwise
 * it gives the object in the way, or 0 for a wall in reach. Results lie in static data that other
 * tests write to as well, so a test nested in another is tried too.
 */
#include "Los/Test_Range.h"

using Sight = Test_Range;

TEST_F( Sight, WallsObjectsAndPeopleAnswerByLengthAndKindOfQuery )
{
    constexpr uint32_t TARGET = 1234;
    // In the table this means the case's own object, whose GUID is known only once it has been
    // added.
    constexpr uint32_t THE_OBJECT = 1;
    constexpr float UNLIMITED = MIREO_LOS_MAX_DISTANCE;
    constexpr uint16_t MAN = TovakEntityClass_NPC, BOX = MireoEntityClass_StaticObject;
    // A wall blocks only a ray whose length reaches it: with 30 it is hit at 20. Without a limit
    // the distance is still 20, but the target counts as seen.
    const struct
    {
        const char* m_szWhat;
        uint16_t m_usClass;
        float m_fObjectX, m_fLength;
        bool m_bBlockersOnly;
        float m_fDistance;
        bool m_bHitWorld;
        uint32_t m_uEntity;
    } axCases[] = {
        { "nothing in reach", MAN, 15, 10, false, 10, false, TARGET },
        { "a wall in reach", MAN, 25, 30, false, WALL, true, 0 },
        { "a wall, unlimited", MAN, 25, UNLIMITED, false, WALL, false, TARGET },
        { "a man before a wall in reach", MAN, 19, 30, false, 19, false, THE_OBJECT },
        { "a man before a wall, unlimited", MAN, 19, UNLIMITED, false, 19, false, THE_OBJECT },
        { "a man blocks no sight", MAN, 5, 10, true, 10, false, TARGET },
        { "a crate does", BOX, 5, 10, true, 5, false, THE_OBJECT },
        { "any wall in reach will do for blockers", BOX, 5, 30, true, WALL, true, 0 },
    };
    for ( const auto& xCase : axCases )
    {
        const std::unique_ptr<Test_Target> pxObject( &Test_Target::Add( xCase.m_usClass, { xCase.m_fObjectX, 0, 0 }, CRATE ) );
        Test_Map::Update();
        for ( const bool bUsePartition : { false, true } )
        {
            SCOPED_TRACE( std::string( xCase.m_szWhat ) + ( bUsePartition ? "" : ", without the map" ) );
            Tovak_LOS::s_bUsePartition = bUsePartition;
            Mireo_LOS_InputData xRay = DOWN_THE_RANGE;
            xRay.m_fMaxLength = xCase.m_fLength;

            const Mireo_LOS_OutputData& xHit = Tovak_LOS::TestWorldAndEntities( xRay, TARGET, xCase.m_bBlockersOnly );
            EXPECT_NEAR( xHit.m_fDistanceToIntersection, xCase.m_fDistance, 0.001f );
            EXPECT_EQ( xHit.m_bHitWorld, xCase.m_bHitWorld );
            EXPECT_EQ( xHit.m_uHitEntity, xCase.m_uEntity == THE_OBJECT ? pxObject->GetGuid() : xCase.m_uEntity );
        }
    }
}

TEST_F( Sight, PassesTheLookerTheHiddenTheMarkedAndTheDead )
{
    // The first four all stand nearer than the crate at 9, so if one were not passed, its GUID
    // would come back.
    Mireo_LOS_InputData xRay = DOWN_THE_RANGE;
    xRay.m_uIgnoreEntity = AddSoldier( 1 ).GetGuid();
    AddCrate( 3 ).SetVisible( false );
    AddCrate( 5 ).MarkForDeletion();
    AddSoldier( 7 ).m_bDead = true;
    const uint32_t uSeen = AddCrate( 9 ).GetGuid();
    EXPECT_EQ( Look( xRay ), uSeen );
}

TEST_F( Sight, ANestedTestLeavesTheNearestHitAlone )
{
    const Test_Target& xNear = Test_Target::Add( TovakEntityClass_Truck, { 5.1f, 0, 0 }, CRATE );
    Test_Target& xFar = AddCrate( 5.5f );
    Test_Map::Update();
    for ( const float fFarX : { 5.5f, 4.5f } )
    {
        // Its side begins at 0.7 - 0.5 = 0.2, beside the ray at 0.1 but in cells that the ray runs
        // through, so it is tested and not hit. At 4.5 its first cell comes before the near one's.
        xFar.MoveTo( { fFarX, 0, 0.7f } );
        // Writes to the shared output as a nested test would; were the nearest hit kept only
        // there, 7 could come back.
        xFar.m_fnWhenTested = [] { Tovak_LOS::GetClearedOutput( 100.0f ).m_uHitEntity = 7; };
        EXPECT_EQ( Look( { { 0, -1, 0.1f }, { 1, 0, 0 } } ), xNear.GetGuid() );
        EXPECT_NEAR( Tovak_LOS::s_xData.m_fDistanceToIntersection, 5.1f, 0.001f );
    }
    EXPECT_EQ( xFar.m_iTimesTested, 2 );
}

TEST_F( Sight, OneObjectCanBeTestedAloneFromEitherSide )
{
    // Neither the crate at 2 nor the wall at 20 counts, though both stand before him.
    AddCrate( 2 );
    Test_Target& xMan = AddSoldier( 25 );
    EXPECT_TRUE( Tovak_LOS::TestEntity( DOWN_THE_RANGE, xMan.GetGuid() ) );
    EXPECT_NEAR( Tovak_LOS::s_xData.m_fDistanceToIntersection, 24.7f, 0.001f );

    // The bullet that has killed him leaves him at 25.3.
    xMan.m_bDead = true;
    const Mireo_LOS_OutputData* pxExit = nullptr;
    // Looks back from 24.7 + 1 = 25.7 and meets his back at 25.3, after 0.4.
    ASSERT_TRUE( Tovak_LOS::TestEntityFromPoint( { 0, -1, 0 }, { 1, 0, 0 }, 24.7f, 1.0f, xMan.GetGuid(), pxExit ) );
    EXPECT_NEAR( pxExit->m_fDistanceToIntersection, 0.4f, 0.001f );
    EXPECT_EQ( pxExit->m_xHitNormal, ( Mireo_Vector_3{ 1, 0, 0 } ) );
    EXPECT_FALSE( Tovak_LOS::s_bBulletTest );

    // From 27 it looks back to 26 only, which does not reach him, and the pointer is cleared.
    EXPECT_FALSE( Tovak_LOS::TestEntityFromPoint( { 0, -1, 0 }, { 1, 0, 0 }, 26.0f, 1.0f, xMan.GetGuid(), pxExit ) );
    EXPECT_EQ( pxExit, nullptr );

    xMan.MarkForDeletion();
    EXPECT_FALSE( Tovak_LOS::TestEntity( DOWN_THE_RANGE, xMan.GetGuid() ) );
    EXPECT_REPORT( "ClientEntity is NULL" );
}
