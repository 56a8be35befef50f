// Waypoints, their chunks, and the ways over them.

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Navigation.h"
#include "Ai/Tovak_AI_Route.h"
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_Navigation.h"
#include "ChunkSystem/Tovak_Chunk_Loader.h"
#include "ChunkSystem/Tovak_Chunk_Navdata.h"
#include "Support/Test_GameFolders.h"

using testing::ElementsAre;

namespace
{
using Navigation = Mireo_AI_Navigation_System;

//     3 - 4 - 5       6 lies above 0, and is linked to nothing; 0 and 1 overlap, the others only touch or don't
//     |       |
//     0 - 1 - 2
Mireo_AI_Navigation_Data MakeRing()
{
    const Mireo_AI_Waypoint axWaypoints[] = { { { 0, 0, 0 }, 3 }, { { 4, 0, 0 }, 2 }, { { 8, 0, 0 }, 2 }, { { 0, 0, 6 }, 1 },
                                              { { 4, 0, 7 }, 1 }, { { 8, 0, 6 }, 1 }, { { 0, -5, 0 }, 3 } };
    const Mireo_AI_Link axLinks[] = { { 0, 1 }, { 1, 2 }, { 0, 3 }, { 3, 4 }, { 4, 5 }, { 5, 2 }, { 1, 0 } };
    const Mireo_AI_CoverPoint axCover[] = { { { 9, 0, 1 }, { 1, 0, 0 }, 2, MIREO_AI_COVER_CROUCH } };
    return Mireo_AI_Navigation_Data::FromLists( axWaypoints, axLinks, axCover );
}

std::vector<int16_t> FindWay( int iFrom, int iTo, Mireo_AI_Path* pxPath = nullptr, size_t uRoom = 16 )
{
    std::vector<int16_t> asWay( uRoom );
    const Mireo_AI_Path xPath = Mireo_AI_Path_Search::Find( iFrom, iTo, Tovak_AI_Navigation::GetPenalty, asWay );
    asWay.resize( xPath.m_iLength );
    if ( pxPath )
        *pxPath = xPath;
    return asWay;
}

class Waypoints : public testing::Test, public Test_GameFolders
{
protected:
    Waypoints() { Navigation::SetData( MakeRing() ); }
    ~Waypoints() override
    {
        Navigation::Shutdown();
        Tovak_AI_Navigation::Destroy();
    }

    static std::vector<uint8_t> MakeFile()
    {
        Mireo_ChunkWriter xFile;
        Mireo_Chunk_Navigation::Write( xFile, MakeRing() );
        const uint16_t ausFlags[] = { 0, TOVAK_WAYPOINT_AVOID, 0, 0, 0, 0, TOVAK_WAYPOINT_INDOORS };
        Tovak_Chunk_Navdata::WriteChunk( xFile, ausFlags );
        return xFile.Finish();
    }

    void Load( std::span<const uint8_t> aucFile )
    {
        Tovak_Chunk_Loader::Register();
        m_xData.Write( "level", aucFile );
        Mireo_Chunk_Loaders::LoadFile( "level" );
    }

    // As a soldier would, in small steps; gives every place on the way.
    static std::vector<Mireo_Vector_3> Walk( Mireo_Vector_3 xAt, const Mireo_Vector_3& xTo )
    {
        Tovak_AI_Route xRoute;
        EXPECT_TRUE( xRoute.Plan( xAt, xTo, true, nullptr ) );
        std::vector<Mireo_Vector_3> axPlaces;
        while ( axPlaces.size() < 2000 && !( xRoute.IsOnLastLeg() && ( xRoute.GetDestination() - xAt ).Magnitude() < 0.1f ) )
        {
            xRoute.Advance( xAt );
            axPlaces.push_back( xAt += ( xRoute.GetSteeringPoint() - xAt ).Normalised() * 0.05f );
        }
        EXPECT_LT( ( xAt - xTo ).Magnitude(), 0.1f );
        return axPlaces;
    }
};
}

TEST_F( Waypoints, APointBelongsToTheNearestThatHoldsIt )
{
    const std::pair<Mireo_Vector_3, int> axCases[] = { { { -3, 0, 0 }, 0 },     { { -3.01f, 0, 0 }, -1 }, { { 2.1f, 0, 0 }, 1 },
                                                       { { 2, 0, 0 }, 0 },      { { 6, 0, 0 }, 1 },       { { 0, -1, 0 }, 0 },
                                                       { { 0, -2.5f, 0 }, -1 }, { { 0, -4.5f, 0 }, 6 } };
    for ( const auto& [xPoint, iWaypoint] : axCases )
        EXPECT_EQ( Navigation::FindWaypoint( xPoint ), iWaypoint ) << xPoint.x << " " << xPoint.y;

    int aiNearest[3];
    ASSERT_EQ( Navigation::FindNearestWaypoints( { 3, 0, 4.5f }, 10, aiNearest ), 3 );
    EXPECT_THAT( aiNearest, ElementsAre( 4, 3, 0 ) );
    EXPECT_EQ( Navigation::FindNearestWaypoint( { 30, 0, 0 }, 10 ), MIREO_AI_NO_WAYPOINT );
}

TEST_F( Waypoints, TheWayIsTheCheapestOrLeadsAsNearAsItCan )
{
    Mireo_AI_Path xPath;
    EXPECT_THAT( FindWay( 0, 2 ), ElementsAre( 0, 1, 2 ) );
    EXPECT_THAT( FindWay( 2, 2 ), ElementsAre( 2 ) );
    EXPECT_THAT( FindWay( 2, 7 ), ElementsAre() );

    EXPECT_THAT( FindWay( 2, 6, &xPath ), ElementsAre( 2, 1, 0 ) );
    EXPECT_TRUE( xPath.m_bPartial );
    EXPECT_THAT( FindWay( 0, 2, &xPath, 2 ), ElementsAre( 0, 1 ) );
    EXPECT_TRUE( xPath.m_bCut && !xPath.m_bPartial );

    Tovak_AI_Navigation::BlockConnection( 2, 1 );
    EXPECT_THAT( FindWay( 0, 2 ), ElementsAre( 0, 3, 4, 5, 2 ) );

    int16_t asNear[8];
    ASSERT_EQ( Mireo_AI_Path_Search::FindInRange( 0, 8.5f, asNear ), 4 );
    EXPECT_THAT( std::span( asNear, 4 ), ElementsAre( 0, 1, 3, 2 ) );
}

TEST_F( Waypoints, AWalkerLeavesTheCirclesOnlyOnTheLineOfALink )
{
    for ( const Mireo_Vector_3& xPlace : Walk( { 2.5f, 0, -1 }, { 0.5f, 0, 6.5f } ) )
        EXPECT_TRUE( Navigation::IsInsideWaypoint( xPlace ) || std::abs( xPlace.x ) < 0.13f ) << xPlace.x << " " << xPlace.z;

    // Where the circles allow it, he goes straight.
    EXPECT_NEAR( Walk( { -1, 0, 1 }, { 4, 0, 1 } ).size() * 0.05f, 5.0f, 0.15f );
}

TEST_F( Waypoints, HeCutsNoCornerFromOneFlightOfAStairToTheNext )
{
    // Up to a landing, and back over where he began.
    const Mireo_AI_Waypoint axStair[] = { { { 0, 0, 0 }, 1.2f, 0.7f },
                                          { { 2, -0.8f, 0 }, 1.2f, 0.7f },
                                          { { 4, -1.6f, 0 }, 1.2f, 0.7f },
                                          { { 2, -2.4f, 0.3f }, 1.2f, 0.7f },
                                          { { 0, -3.2f, 0.3f }, 1.2f, 0.7f } };
    const Mireo_AI_Link axLinks[] = { { 0, 1 }, { 1, 2 }, { 2, 3 }, { 3, 4 } };
    Navigation::SetData( Mireo_AI_Navigation_Data::FromLists( axStair, axLinks ) );

    EXPECT_GT( std::ranges::max( Walk( { -0.5f, 0, 0 }, { 0, -3.2f, 0.3f } ), {}, &Mireo_Vector_3::x ).x, 2.8f );
}

TEST_F( Waypoints, BothChunksComeBackAsTheyWereWritten )
{
    Navigation::Initialise();
    Load( MakeFile() );

    ASSERT_EQ( Navigation::GetNumWaypoints(), 7 );
    EXPECT_EQ( Navigation::GetConnections( 0 ).size(), 2u );
    EXPECT_THAT( Navigation::GetCoverIndices( 2 ), ElementsAre( 0 ) );
    EXPECT_EQ( Navigation::GetCoverPoint( 0 )->m_ucKinds, MIREO_AI_COVER_CROUCH );
    EXPECT_EQ( Tovak_AI_Navigation::GetFlags( 6 ), TOVAK_WAYPOINT_INDOORS );
    EXPECT_THAT( FindWay( 0, 2 ), ElementsAre( 0, 3, 4, 5, 2 ) );
}

TEST_F( Waypoints, ADamagedChunkIsRefusedWhole )
{
    constexpr size_t CHUNK = MIREO_FILE_SIGNATURE_SIZE, BODY = CHUNK + 24, CONNECTIONS = BODY + 7 * 28;
    const struct
    {
        size_t m_uOffset;
        uint32_t m_uWord;
        const char* m_szReport;
    } axCases[] = { { CHUNK + 8, 8, "version" },  { CHUNK + 16, 40000, "Damaged" }, { CHUNK + 16, 8, "Damaged" },
                    { CHUNK + 20, 0, "Damaged" }, { BODY + 12, 0, "Damaged" },      { CONNECTIONS, 7, "Damaged" } };

    for ( const auto& [uOffset, uWord, szReport] : axCases )
    {
        std::vector<uint8_t> aucFile = MakeFile();
        std::memcpy( &aucFile[uOffset], &uWord, sizeof( uWord ) );
        Navigation::SetData( MakeRing() );
        Load( aucFile );
        EXPECT_REPORT( szReport ) << uOffset;
        EXPECT_EQ( Navigation::GetNumWaypoints(), 0 ) << uOffset;
    }

    Test_Fuzz( MakeFile(), 300, [this]( std::span<const uint8_t> aucFile ) {
        Load( aucFile );
        FindWay( Navigation::FindNearestWaypoint( {}, 10 ), Navigation::GetNumWaypoints() - 1 );
    } );
}
