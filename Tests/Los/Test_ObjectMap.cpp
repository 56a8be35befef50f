/*
 * Checks the map of cells that finds the objects on a ray's way. The tests add, move and delete
 * targets, bring the map up to date, directly or through Look and Shoot, and then compare what
 * rays hit, how often a target was tested and what was reported. In the long random test the same
 * ray is cast again with the map switched off, and both answers must be equal.
 */
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Los/Test_Range.h"

#include <limits>
#include <random>

using ObjectMap = Test_Range;

namespace
{
// The objects' half alone, so that rays may start outside the level.
Mireo_LOS_OutputData CastAtObjects( const Mireo_LOS_InputData& xRay, bool bUsePartition = true )
{
    // A miss leaves the ray's length as the distance and 0 as the entity.
    Mireo_LOS_OutputData xHit = { xRay.m_fMaxLength };
    Tovak_LOS::s_bUsePartition = bUsePartition;
    Tovak_LOS::TestEntities( xRay, xHit, MIREO_GUID_UNREGISTERED, false );
    Tovak_LOS::s_bUsePartition = true;
    return xHit;
}
}

TEST_F( ObjectMap, AgreesWithTryingEveryObjectWhileAThousandComeMoveAndGo )
{
    std::mt19937 xRandom( 1 );
    const auto Pick = [&]( float fLeast, float fMost ) { return std::uniform_real_distribution( fLeast, fMost )( xRandom ); };
    const auto PickPlace = [&]( float fReach ) { return Mireo_Vector_3{ Pick( -fReach, fReach ), 0, Pick( -fReach, fReach ) }; };

    std::array<std::unique_ptr<Test_Target>, 60> apxObjects;
    int iHits = 0;
    for ( int iRound = 0; iRound < 1000; ++iRound )
    {
        const Mireo_AABB xBox = Mireo_AABB::FromCentre( { 0, -1, 0 }, { Pick( 0.05f, 3 ), 1, Pick( 0.05f, 3 ) } );
        // From round 60 on, the new object replaces the one added 60 rounds before. Places within
        // 59 and corners at most 4.25 from them keep all objects inside the map's 64.
        apxObjects[iRound % 60].reset( &Test_Target::Add( TovakEntityClass_Truck, PickPlace( 59 ), xBox ) );
        // Null while the slots fill up. Even rounds turn the object on the spot, odd ones move it
        // as well.
        if ( Test_Target* const pxMoved = apxObjects[xRandom() % 60].get() )
            pxMoved->MoveTo( iRound % 2 ? PickPlace( 59 ) : pxMoved->GetPosition(), Pick( 0, Mireo_Maths::Deg360 ) );
        // The update that follows has to enter everything anew, also what has not moved.
        if ( iRound == 900 )
            Test_Map::Clear();
        Test_Map::Update();

        for ( int iRay = 0; iRay < 4; ++iRay )
        {
            // Starts reach 90 out, so many lie outside the level, but the rays aim into it. Odd
            // ones end at the point aimed at.
            const Mireo_Vector_3 xFrom = PickPlace( 90 ), xWay = PickPlace( 64 ) - xFrom;
            const Mireo_LOS_InputData xRay = { xFrom + Mireo_Vector_3{ 0, -1, 0 }, xWay.Normalised(), NOBODY,
                                               iRay % 2 ? xWay.Magnitude() : MIREO_LOS_MAX_DISTANCE };
            const Mireo_LOS_OutputData xExpected = CastAtObjects( xRay, false );
            ASSERT_EQ( CastAtObjects( xRay ).m_fDistanceToIntersection, xExpected.m_fDistanceToIntersection ) << iRound;
            iHits += xExpected.m_uHitEntity != 0;
        }
    }
    // Of 4000 rays; were nearly all to miss, their agreement would prove little.
    EXPECT_GT( iHits, 1500 );
}

TEST_F( ObjectMap, TestsEachObjectOnceAndNoneBeyondTheHitOrBesideTheRay )
{
    std::vector<Test_Target*> apxBeneath; // in many cells of the way, and too low to be hit
    for ( int iObject = 0; iObject < 70; ++iObject )
        apxBeneath.push_back( &Test_Target::Add( TovakEntityClass_Truck, { 2, 0, 0 }, { 0, 4, -0.5f, 0, -1, 1 } ) );
    const Test_Target &xHit = AddCrate( 8 ), &xBeyond = AddCrate( 11 ), &xBeside = AddCrate( 4, 3 );

    EXPECT_EQ( Look(), xHit.GetGuid() );
    EXPECT_THAT( Shoot(), testing::ElementsAre( xHit.GetGuid() ) );
    // Once by Look and once by Shoot, though each box lies from x = 2 to 6 and so in four cells of
    // the way.
    EXPECT_THAT( apxBeneath, testing::Each( testing::Field( &Test_Target::m_iTimesTested, 2 ) ) );
    EXPECT_EQ( xBeyond.m_iTimesTested + xBeside.m_iTimesTested, 0 );
}

TEST_F( ObjectMap, RaysAtItsEdges )
{
    constexpr float NOT_A_NUMBER = std::numeric_limits<float>::quiet_NaN();
    // The bounds are -64 to 64 in cells of a metre, so z = 64 lies 128 metres in, one cell past
    // the last, and must still be found.
    const struct
    {
        const char* m_szWhat;
        Mireo_Vector_3 m_xObject, m_xStart, m_xDirection;
        bool m_bHit;
    } axCases[] = {
        { "along the near edge", { 10, 0, -64 }, { 0, -1, -64 }, { 1, 0, 0 }, true },
        { "along the far edge", { 10, 0, 64 }, { 20, -1, 64 }, { -1, 0, 0 }, true },
        { "slanting within the last half cell", { 10, 0, 63.9f }, { 0, -1, 63.8f }, { 1, 0, 0.01f }, true },
        { "from outside", { 62, 0, 0 }, { 500, -1, 0 }, { -1, 0, 0 }, true },
        { "from corner to corner", { 59.5f, 0, 60 }, { -64, -1, -64 }, { 1, 0, 1 }, true },
        { "straight down", { 10, 0, 0 }, { 10.5f, -9, 0 }, { 0, 1, 0 }, true },
        { "an object outside", { 70, 0, 0 }, { 0, -1, 0 }, { 1, 0, 0 }, false },
        { "from nowhere", { 10, 0, 0 }, { NOT_A_NUMBER, -1, 0 }, { 1, 0, 0 }, false },
        { "to nowhere", { 10, 0, 0 }, { 0, -1, 0 }, { 1, 0, NOT_A_NUMBER }, false },
    };
    Test_Target& xCrate = AddCrate( 0 );
    for ( const auto& xCase : axCases )
    {
        xCrate.MoveTo( xCase.m_xObject );
        Test_Map::Update();
        EXPECT_EQ( CastAtObjects( { xCase.m_xStart, xCase.m_xDirection.Normalised() } ).m_uHitEntity != 0, xCase.m_bHit )
            << xCase.m_szWhat;
    }
}

TEST_F( ObjectMap, AnObjectTooManyIsReportedAndEnteredWhenAnotherGoes )
{
    Test_Target::Add( TovakEntityClass_BulletVisual, { 2, 0, 0 }, CRATE ); // never entered
    Test_Target* pxOther = nullptr;
    // They fill the map to its last item, all behind the start of the ray: x from -10 down to -41,
    // in rows of 32.
    for ( int iObject = 0; iObject < TOVAK_SPACE_PARTITIONING_MAX_ITEMS; ++iObject )
        pxOther = &AddCrate( -10.0f - iObject % 32, iObject / 32 );
    EXPECT_EQ( Look(), NOBODY );
    EXPECT_NO_REPORTS();

    const uint32_t uLast = AddCrate( 5 ).GetGuid();
    EXPECT_EQ( Look(), NOBODY );
    EXPECT_REPORT( "Unable to create new item." );

    // Frees one item. The crate at 5 gets in at the next update, though it has not been touched
    // since.
    delete pxOther;
    EXPECT_EQ( Look(), uLast );
}

TEST_F( ObjectMap, AnObjectThatFindsTooFewNodesIsEnteredWhenThereIsRoom )
{
    Test_Target& xGround = Test_Target::Add( TovakEntityClass_Train, {}, { -60, 0, -0.1f, 0, -60, 60 } );
    // The first one, some 60 by 120 cells, must have its nodes before the second asks for 50 by
    // 120 more.
    Test_Map::Update();
    const uint32_t uTrain = Test_Target::Add( TovakEntityClass_Train, { 5, 0, 0 }, { 0, 50, -2, 0, -60, 60 } ).GetGuid();
    EXPECT_EQ( Look(), NOBODY );
    EXPECT_REPORT( "Out of memory in object pool." );

    delete &xGround;
    EXPECT_EQ( Look(), uTrain );
}

TEST_F( ObjectMap, ABodyFarFromWhereItIsShownTakesNoCellsBetween )
{
    Test_Target& xCrate = AddCrate( 5 );
    xCrate.GetDynamicObject()->SetPosition( { -60, 0, -60 } );
    // One box round both its places would take about 120 by 120 cells.
    AddCrate( 60, 60 ).GetDynamicObject()->SetPosition( { -60, 0, -60 } );
    EXPECT_EQ( Look(), xCrate.GetGuid() );
    EXPECT_EQ( Test_Map::GetCellList( 30, 30 ), nullptr );
}

TEST_F( ObjectMap, KeepsItsBoundsWhenNewOnesAreOfNoUse )
{
    const uint32_t uCrate = AddCrate( 15 ).GetGuid();
    // The last is 6e38 deep, more than a float can hold.
    for ( const Mireo_AABB& xBounds : { Mireo_AABB{}, MIREO_EMPTY_AABB, Mireo_AABB{ -9, 9, 0, 0, -3e38f, 3e38f } } )
    {
        Tovak_Space_Partitioning_LOS::SetMapBounds( xBounds );
        EXPECT_REPORT( "Map has invalid" );
        EXPECT_EQ( Look(), uCrate );
    }
}

TEST_F( ObjectMap, AFrameAllocatesNothing )
{
    Test_Target& xMan = AddSoldier( 10 );
    AddPane( 5 );
    // Counted after setting up, which may allocate. The loop calls BulletLOSTest itself, as Shoot
    // fills vectors.
    const uint64_t uBefore = Test_CountAllocations();
    for ( int iFrame = 0; iFrame < 20; ++iFrame )
    {
        xMan.MoveTo( { 10, 0, 0.3f * iFrame - 3 } );
        Look();
        Tovak_LOS::BulletLOSTest( DOWN_THE_RANGE, true, true, NOBODY );
    }
    EXPECT_EQ( Test_CountAllocations(), uBefore );
}
