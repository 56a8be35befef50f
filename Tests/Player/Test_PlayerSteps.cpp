// What a command does to a body among walls.

#include "Dynamics/Mireo_Dynamic_Extents.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Player/Tovak_WallRecognition.h"
#include "Entity/Tovak_Extents.h"
#include "Game/Tovak_Game_Mode.h"
#include "Network/Tovak_Message_Player.h"
#include "Support/Test_Support.h"
#include "Support/Test_World.h"

namespace
{
// A value for the axis, not a speed. In the open a unit gives about 4 metres per second, so this
// makes 8.27.
constexpr float RUN = 2.067f;
constexpr float WALL_X = 30.0f; // the wall faces -x
constexpr float TREE_X = -20.0f;
constexpr float LEDGE_Z = 30.0f;
constexpr float LOFT_X = -17.0f; // its edge, above another ledge
constexpr float STAIRS_X = 50.0f;

// One body among boxes, moved by executing commands directly. Hold repeats the same command once a
// frame, and m_xState carries what has to last from one frame to the next.
class PlayerSteps : public testing::TestWithParam<int>
{
protected:
    PlayerSteps()
    {
        Tovak_Game_Mode::Initialise();
        Tovak_Game_Mode::SetGameModeType( TOVAK_GAME_MODE_SINGLE_PLAYER );
        Mireo_Dynamic_Extents::SetHandler( Tovak_Extents::GetEntityExtents );
        // The y axis points down, so heights are negative. The second box makes a corner with the
        // wall at x = 30, z = 20, the ledges are 0.45 and 0.3 metres high, and the loft hangs 2
        // metres above the floor over part of the lower ledge.
        m_xWorld.AddFloor( -60, 60, -60, 60 )
            .AddBox( { WALL_X, WALL_X + 1, -3, 0, -20, 20 } )
            .AddBox( { 20, WALL_X, -3, 0, 20, 21 } )
            .AddBox( { -10, -5, -0.45f, 0, LEDGE_Z, 40 } )
            .AddBox( { -25, -12, -0.3f, 0, LEDGE_Z, 40 } )
            .AddBox( { LOFT_X, -12, -2.2f, -2, 20, 40 } );
        AddTree();
        // Twenty steps of 0.3 by 0.5 metres lead up towards +z. The last is the landing, 6 metres
        // high, from z = 10 to 20.
        for ( int i = 1; i <= 20; ++i )
            m_xWorld.AddBox( { STAIRS_X - 1, STAIRS_X + 1, -0.3f * i, 0, 0.5f * i, i < 20 ? 0.5f * ( i + 1 ) : 20.0f } );
        m_xWorld.Build();
        m_xWorld.m_iFramesPerSecond = GetParam();
        m_pxBody = &m_xWorld.AddSoldier( {} );
    }
    ~PlayerSteps() override
    {
        Mireo_Dynamic_Extents::SetHandler( nullptr );
        Tovak_Game_Mode::Shutdown();
    }

    // Its foot spreads: a ledge that is low enough to be climbed, with no room on top.
    void AddTree()
    {
        static constexpr std::pair<float, float> axRings[] = { { 0.0f, 0.6f },
                                                               { -0.45f, 0.45f },
                                                               { -4.0f, 0.3f } }; // height, radius
        constexpr int SIDES = 7;
        const auto fnCorner = []( int iRing, int iSide ) {
            const float fAngle = Mireo_Maths::Deg360 * iSide / SIDES;
            const auto& [fY, fRadius] = axRings[iRing];
            return Mireo_Vector_3{ TREE_X + fRadius * std::sin( fAngle ), fY, fRadius * std::cos( fAngle ) };
        };
        for ( int iRing = 0; iRing < 2; ++iRing )
        {
            for ( int iSide = 0; iSide < SIDES; ++iSide )
                m_xWorld.AddPolygon( { fnCorner( iRing, iSide + 1 ), fnCorner( iRing, iSide ), fnCorner( iRing + 1, iSide ),
                                       fnCorner( iRing + 1, iSide + 1 ) } );
        }
    }

    // Forgets the earlier movement and gives the body 0.2 seconds to settle from a centimetre
    // above the floor. The rules and the commanded posture stay as they were, so a case that needs
    // others has to set them.
    void PutAt( float fX, float fZ )
    {
        m_pxBody->SetPosition( { fX, -0.01f, fZ } );
        m_xState = {};
        Hold( 0, 0, 0, 0.2f );
    }

    void Hold( float fWalk, float fStrafe, float fYawDegrees, float fSeconds )
    {
        m_xCommand.SetAxes( fWalk, fStrafe );
        m_xCommand.SetOrient( 0.0f, Mireo_Maths::DegToRad( fYawDegrees ) );
        m_xRules.m_fSeconds = 1.0f / GetParam();
        m_xWorld.RunFor( fSeconds,
                         [&] { Tovak_Message_Player::ExecuteCommand( 1000, *m_pxBody, m_xCommand, m_xRules, m_xState ); } );
    }

    float MeasureSpeed( float fWalk, float fStrafe, float fYawDegrees )
    {
        Hold( fWalk, fStrafe, fYawDegrees, 1.0f );
        const Mireo_Vector_3 xStart = m_pxBody->GetPosition();
        Hold( fWalk, fStrafe, fYawDegrees, 0.5f );
        return ( m_pxBody->GetPosition() - xStart ).Magnitude() / 0.5f;
    }

    Test_World m_xWorld;
    Mireo_Dynamic_Object* m_pxBody = nullptr;
    Tovak_Msg_Player_Commands m_xCommand;
    Tovak_MoveRules m_xRules;
    Tovak_MoveState m_xState;
};
INSTANTIATE_TEST_SUITE_P(, PlayerSteps, testing::Values( 30, 144 ) );
}

TEST_P( PlayerSteps, RoofAndLoadLimitTheSpeed )
{
    // In the open the limit is 9: RUN with 1.9 sideways would give about 4 * 2.81 = 11.2. The roof
    // lowers it evenly to 5, hence 7 at a factor of 0.5. A load sets 6, and under a roof the lower
    // of the two limits counts.
    constexpr struct
    {
        float m_fWalk, m_fStrafe, m_fIndoors;
        bool m_bCarrying;
        float m_fSpeed;
    } axCases[] = { { RUN, 0, 0, false, 8.27f }, { -1.414f, 0, 0, false, 5.62f }, { 0, 1.523f, 0, false, 6.04f },
                    { RUN, 1.9f, 0, false, 9 },  { RUN, 0, 1, false, 5 },         { RUN, 0, 0.5f, false, 7 },
                    { RUN, 0, 0, true, 6 },      { RUN, 0, 1, true, 5 } };
    for ( const auto& [fWalk, fStrafe, fIndoors, bCarrying, fSpeed] : axCases )
    {
        m_xRules.m_fIndoorFactor = fIndoors;
        m_xRules.m_bCarrying = bCarrying;
        PutAt( 0, 0 );
        EXPECT_NEAR( MeasureSpeed( fWalk, fStrafe, 0 ), fSpeed, 0.08f );
    }
}

TEST_P( PlayerSteps, HeStartsAndStopsAlikeAtEveryFrameRate )
{
    PutAt( 0, 0 );
    Hold( RUN, 0, 0, 2.0f );
    // Two seconds at full speed would be 16.5 metres, so getting up to speed costs about 3.4.
    // After the release he glides another 2.25.
    EXPECT_NEAR( m_pxBody->GetPosition().z, 13.15f, 0.15f );
    Hold( 0, 0, 0, 1.0f );
    EXPECT_NEAR( m_pxBody->GetPosition().z, 15.4f, 0.1f );
}

TEST_P( PlayerSteps, WhoRunsDownstairsAndLetsGoStopsThere )
{
    m_pxBody->SetPosition( { STAIRS_X, -6.01f, 15 } );
    Hold( RUN, 0, 180, 1.5f );
    const float fLetGo = m_pxBody->GetPosition().z;
    // The landing ends at z = 10, so below 9 he is on the steps when he lets go. The 2.4 metres
    // allowed below are hardly more than he glides on level ground.
    EXPECT_LT( fLetGo, 9 );
    Hold( 0, 0, 180, 1.5f );
    EXPECT_GT( m_pxBody->GetPosition().z, fLetGo - 2.4f );
}

TEST_P( PlayerSteps, WhoCrawlsAtATreeAndLetsGoComesToRest )
{
    m_pxBody->SetCollisionObject( Tovak_Extents::GetBox( TOVAK_BOX_PRONE ) );
    // The tries go across the foot of the tree, from 0.75 metres on one side to 0.725 on the
    // other, and crawl longer each time, so that he lets go at different points of the contact.
    for ( int iTry = 0; iTry < 60; ++iTry )
    {
        PutAt( TREE_X - 0.75f + 0.025f * iTry, -1.5f );
        Hold( 0.36f, 0, 0, 1.0f + 0.02f * iTry );
        Hold( 0, 0, 0, 1.0f );
        const Mireo_Vector_3 xRest = m_pxBody->GetPosition();
        Hold( 0, 0, 0, 0.15f );
        EXPECT_THAT( m_pxBody->GetPosition(), Test_IsNear( xRest, 0.01f ) ) << iTry;
    }
}

TEST_P( PlayerSteps, ABystanderHoldsHimOffButDoesNotSlowHimDown )
{
    const auto pxBystander = std::make_unique<Tovak_ServerEntity_BadGuy>( 2000 );
    pxBystander->Place( {}, { 0, 0, 1 } );
    PutAt( 0, 0.8f );
    EXPECT_THAT( m_pxBody->GetPosition().z, testing::AllOf( testing::Gt( 1.01f ), testing::Lt( 1.12f ) ) );

    PutAt( 0.7f, -8 );
    Hold( RUN, 0, 0, 1.5f );
    // He passes 0.7 metres to the side, inside the distance at which he is held off. Unhindered he
    // would cover about 9 metres in 1.5 seconds and reach z = 1, so he may lose half a metre at
    // most.
    EXPECT_GT( m_pxBody->GetPosition().z, 0.5f );
}

TEST_P( PlayerSteps, WhoMeetsALedgeSlowlyCanStillRunUpIt )
{
    PutAt( -7, LEDGE_Z - 0.32f );
    Hold( 0.08f, 0, 0, 0.3f );
    Hold( RUN, 0, 0, 0.5f );
    EXPECT_LT( m_pxBody->GetPosition().y, -0.44f );
    EXPECT_GT( m_pxBody->GetPosition().z, LEDGE_Z );
}

TEST_P( PlayerSteps, HeClimbsALedgeAslantFromBesideALowCeiling )
{
    for ( const float fBeside : { 0.31f, 0.33f, 0.36f, 0.4f } )
    {
        // He runs 30 degrees away from the ceiling and drifts 0.58 metres sideways per metre
        // forwards. The 0.1 metres allow for the drift on the way to the ledge.
        PutAt( LOFT_X - fBeside + 0.1f, LEDGE_Z - 0.5f );
        Hold( RUN, 0, -30, 1.0f );
        EXPECT_GT( m_pxBody->GetPosition().z, LEDGE_Z ) << fBeside;
    }
}

TEST_P( PlayerSteps, TwoBystandersAndAWallDontHoldHim )
{
    const auto pxLeft = std::make_unique<Tovak_ServerEntity_BadGuy>( 2000 );
    const auto pxRight = std::make_unique<Tovak_ServerEntity_BadGuy>( 2001 );
    const Mireo_Vector_3 xHim = { WALL_X - 0.32f, 0, 0 };
    const Mireo_Vector_3 axBESIDE_HIM[][2] = { { { -0.09f, 0, 0.83f }, { -0.52f, 0, -0.75f } },
                                               { { -0.48f, 0, 0.71f }, { -0.50f, 0, -0.69f } } };
    for ( const auto& [xLeft, xRight] : axBESIDE_HIM )
    {
        pxLeft->Place( xHim + xLeft, { 0, 0, 1 } );
        pxRight->Place( xHim + xRight, { 0, 0, 1 } );

        // The bystanders stand 1.64 and 1.40 metres apart, less than twice the metre at which one
        // holds him off, so both push at him while the wall blocks a third side. One of the eight
        // directions that leads out is enough.
        int iWaysOut = 0;
        for ( float fHeading = -180; fHeading < 180; fHeading += 45 )
        {
            PutAt( xHim.x, xHim.z );
            Hold( RUN, 0, fHeading, 1.0f );
            iWaysOut += ( m_pxBody->GetPosition() - xHim ).Magnitude() > 1.5f;
        }
        EXPECT_GT( iWaysOut, 0 ) << "between them are " << ( xLeft - xRight ).Magnitude() << " m";
    }
}

TEST_P( PlayerSteps, AWireLeadsHimBackWhenItIsPaidOut )
{
    PutAt( 0, 2 );
    m_xRules.m_xTether = Mireo_Vector_3{};
    // He faces where the wire begins, at the origin, so walking backwards takes him away from it.
    // Twelve seconds at 2 metres per second would bring him to z = 26; the wire keeps him near 15.
    Hold( -0.5f, 0, 0, 12.0f );
    EXPECT_NEAR( m_pxBody->GetPosition().z, 15.25f, 0.3f );
    EXPECT_LT( m_pxBody->GetOrientation().GetColumn( 2 ).z, -0.99f ) << "he faces where it begins, whatever the command says";
    EXPECT_NEAR( MeasureSpeed( 0, 1.5f, 0 ), 2.0f, 0.1f );
}

TEST_P( PlayerSteps, AfterADirectorHeTurnsSlowlyTheShortWay )
{
    Hold( 0, 0, 150, 0.1f );
    m_xRules.m_bLimitedTurn = true;
    // From 150 to -120.5 it is 89.5 degrees up through 180, or 270.5 the other way. A sixth of a
    // second at 270 degrees per second gives 45, so he is at 195, which reads as -165.
    Hold( 0, 0, -30.5f - 90, 1.0f / 6 );
    EXPECT_NEAR( Mireo_Maths::RadToDeg( Mireo_Euler_3::FromMatrix( m_pxBody->GetOrientation() ).y ), 150 + 45 - 360, 0.5f );
}

TEST_P( PlayerSteps, PushingAgainstAWallEndsInHuggingItUnlessHeFacesIt )
{
    constexpr struct
    {
        float m_fWalk, m_fStrafe, m_fYaw;
        TovakPosture m_ePosture;
        TovakWallHug m_eHug;
    } axCases[] = {
        { -1, 0, -90, TovakPosture_Standing, TovakWallHug_Behind }, { 0, 1, 0, TovakPosture_Crouched, TovakWallHug_Right },
        { 0, -1, 180, TovakPosture_Standing, TovakWallHug_Left },   { 1, 0, 90, TovakPosture_Standing, TovakWallHug_None },
        { -1, 0, -90, TovakPosture_Prone, TovakWallHug_None },      { RUN, 0.6f, 0, TovakPosture_Standing, TovakWallHug_None }
    };
    for ( const auto& [fWalk, fStrafe, fYaw, ePosture, eHug] : axCases )
    {
        PutAt( WALL_X - 0.5f, -15 );
        m_xCommand.m_ePosture = ePosture;
        Hold( fWalk, fStrafe, fYaw, 0.45f );
        // Pushing for 0.45 seconds, part of which goes on reaching the wall, is too short; 0.2
        // more are enough.
        EXPECT_EQ( m_xState.m_eWallHug, TovakWallHug_None );
        Hold( fWalk, fStrafe, fYaw, 0.2f );
        EXPECT_EQ( Tovak_WallRecognition::GetStandingHug( m_xState.m_eWallHug ), eHug ) << fWalk << " " << fStrafe << " " << fYaw;
    }

    m_xState.m_eWallHug = TovakWallHug_Right;
    EXPECT_NEAR( MeasureSpeed( RUN, 0, 0 ), 2.5f, 0.05f );
}

TEST_P( PlayerSteps, InACornerTheNearerWallCounts )
{
    const auto fnFind = []( float fX, float fZ ) { return Tovak_WallRecognition::RecogniseWall( { fX, -1, fZ }, 1000, 4, 16 ); };
    EXPECT_FALSE( fnFind( 10, 0 ) );

    // The run of rays that hit the east wall goes over the first ray.
    const auto xEast = fnFind( WALL_X - 1.0f, 18.5f );
    ASSERT_TRUE( xEast );
    EXPECT_NEAR( xEast->m_fDistance, 1.0f, 0.01f );
    EXPECT_NEAR( xEast->m_xStart.x, xEast->m_xEnd.x, 0.01f );

    // Here the north wall is 0.8 metres away and the east wall 1.5. At the place before, it was
    // 1.5 to the north and 1 to the east.
    const auto xNorth = fnFind( WALL_X - 1.5f, 19.2f );
    ASSERT_TRUE( xNorth );
    EXPECT_NEAR( xNorth->m_fDistance, 0.8f, 0.05f );
}
