// A player of an Internet game, and his body on the server. Both machines live in this one process and take turns: the server's
// body has a GUID of its own, each side's body is out of the world while the other moves, and the test carries the messages.

#include "Animation/Tovak_Animation_Table.h"
#include "Camera/Tovak_Camera_System.h"
#include "Core/Mireo_BitPacker.h"
#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamic_Extents.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_EntityClass.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Input/Mireo_PC_Input.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Network/Mireo_NetMsg.h"
#include "Network/Tovak_Message_Player.h"
#include "Network/Tovak_MsgID.h"
#include "Support/Test_Bytes.h"
#include "Support/Test_EntityWorld.h"
#include "Support/Test_GameFolders.h"
#include "Support/Test_World.h"

#include <deque>

namespace
{
constexpr uint32_t SERVER_BODY = 1007;
constexpr float ONE_WAY_SECONDS = 0.1f;

struct Letter
{
    uint16_t m_usMsgID;
    float m_fSentTime;
    std::vector<uint8_t> m_aucData;
};

std::deque<Letter> s_axUnderWay;

// Watches the messages that are sent and keeps the three kinds that belong to prediction: packages
// for the server, confirmations and corrections for the player. The bytes are copied, so a letter
// doesn't depend on how long the message lives.
void Post( const Mireo_Message* pxMessage )
{
    const uint16_t usMsgID = pxMessage->GetMsgID();
    if ( usMsgID == TOVAK_MSG_PLAYER_UPDATE_PACKAGE || usMsgID == MIREO_MSG_POSITION_CONFIRMED ||
         usMsgID == MIREO_MSG_POSITION_CORRECTION )
        s_axUnderWay.push_back(
            { usMsgID, pxMessage->m_fSentTime, { pxMessage->GetBytes().begin(), pxMessage->GetBytes().end() } } );
}

// m_pxPlayer takes the input and sends commands, m_pxTrue carries them out as the server's body,
// and m_pxShown is the player's own predicted body on the client. Post collects the messages, Run
// keeps them for the one-way time, and Deliver hands them to the entity on the other side. The
// parameter is the frame rate.
class PlayerPrediction : public testing::TestWithParam<int>
{
protected:
    PlayerPrediction()
    {
        m_xLevel.AddFloor( -200, 200, -200, 200 ).AddBox( { 20, 30, -3, 0, 5, 15 } ).Build();
        Mireo_Dynamic_Extents::SetHandler( Tovak_Extents::GetEntityExtents );
        Tovak_Animation_Table::BuildLookupTables();
        Mireo_Input_System::Initialise();
        Tovak_Game_Mode::SetGameModeType( TOVAK_GAME_MODE_DEATHMATCH );
        Mireo_Network::SetPlayingOnInternet( true );
        Test_Clock::Step( 5 );

        Tovak_Game_Profile_Manager::Initialise();
        Tovak_Game_Client::s_aiProfileSlots = { Tovak_Game_Profile_Manager::CreateProfile(), TOVAK_PROFILE_NONE };
        Tovak_Game_Core::Initialise( 1 );
        m_pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
        m_pxTrue = new Tovak_ServerEntity_Player( SERVER_BODY );
        m_pxTrue->Respawn( { 0, -0.01f, 0 }, { 0, 0, 1 }, TovakPosture_Standing );
        m_pxTrue->SetMultiplayerState( TovakPlayer_Playing );
        const Mireo_Message xAnswer( TOVAK_MSG_PLAYER_FACING );
        m_pxTrue->HandleMessage( &xAnswer );

        Mireo_Message* const pxCreate =
            Mireo_Network::CreateMessage( TOVAK_MSG_CLIENTCREATE, Tovak_Message_Player::Pack( *m_pxTrue ) );
        {
            // The guard lives for this block, so that the client's body is created under the
            // player's GUID while SERVER_BODY stays with the server's.
            const Mireo_Entity_System::PendingClientGuid xGuid( m_pxPlayer->GetGuid() );
            m_pxShown = Tovak_ClientEntity_Player::CreateFromMessage( pxCreate );
        }
        Mireo_Network::FreeMessage( pxCreate );

        Mireo_Network::s_pfnObserveMessage = Post;
        // A second of standing still lets the first answers arrive. Corrections from this time go
        // into m_iCorrectionsBefore and don't count in the tests.
        Run( 1.0f );
        Mireo_Reports::Clear(); // of the skins and fonts that this world lacks
        m_iCorrectionsBefore = m_pxPlayer->GetCommandState().m_iCorrections;
    }

    ~PlayerPrediction() override
    {
        // The observer goes first, so that nothing sent during the shutdown is posted. The queue
        // outlives the fixture, and a letter left in it would reach the next test.
        Mireo_Network::s_pfnObserveMessage = nullptr;
        s_axUnderWay.clear();
        Tovak_Game_Core::Shutdown();
        Tovak_Game_Client::s_aiProfileSlots.reset();
        Tovak_Game_Profile_Manager::Shutdown();
        Mireo_Entity_System::Reset();
        Mireo_Network::SetPlayingOnInternet( false );
        Mireo_Input_System::Shutdown();
        Mireo_Dynamic_Extents::SetHandler( nullptr );
    }

    // Switches the process between the two machines. One of the two bodies takes part in
    // collisions at a time, or they would block each other in the same place. The server's turn
    // also sets the health back to 100, so a test that needs another value must set it after Run,
    // which ends on the server's turn.
    void BeServer( bool bServer )
    {
        Mireo_Network::s_bServer = bServer;
        m_pxTrue->SetHealth( bServer ? 100.0f : 0.0f );
        m_pxTrue->GetDynamicObject()->m_bIgnore = !bServer;
        m_pxShown->GetDynamicObject()->m_bIgnore = bServer;
    }

    void Deliver( const Letter& xLetter )
    {
        Mireo_Message xMessage( xLetter.m_usMsgID, 0, xLetter.m_aucData );
        xMessage.m_fSentTime = xLetter.m_fSentTime;
        const bool bPackage = xLetter.m_usMsgID == TOVAK_MSG_PLAYER_UPDATE_PACKAGE;
        BeServer( bPackage );
        // Each package is numbered, lost ones too, so m_fnIsLost picks them by their place in the
        // order of arrival. Confirmations and corrections are not lost.
        if ( !bPackage )
            m_pxPlayer->HandleMessage( &xMessage );
        else if ( !m_fnIsLost( m_iPackages++ ) )
            m_pxTrue->HandleMessage( &xMessage );
    }

    void Run( float fSeconds )
    {
        for ( long iFrames = std::lround( fSeconds * GetParam() ); iFrames > 0; --iFrames )
        {
            Test_Clock::Step( GetParam() );
            Mireo_Input_System::Update();
            // Letters arrive in the order in which they were posted. While m_bHeldUp is set both
            // directions wait, and because the sent times stay as they were, nearly the whole
            // backlog arrives in the first frame afterwards.
            for ( ; !m_bHeldUp && !s_axUnderWay.empty() && s_axUnderWay.front().m_fSentTime + ONE_WAY_SECONDS <= Mireo_Timers::GetNetworkTime();
                  s_axUnderWay.pop_front() )
            {
                Deliver( s_axUnderWay.front() );
            }
            // Delivery leaves the process on whichever side was addressed last, so the side has to
            // be chosen anew before the client moves.
            BeServer( false );
            Tovak_Message_Player::UpdateCommands( *m_pxPlayer );
            BeServer( true );
            Mireo_Network::FlushAllBuffers();
        }
    }

    // No frame passes between the release of the key and the next call, so calls in a row make one
    // unbroken run; a plain Run afterwards lets him stop.
    void RunForwards( float fHeadingDegrees, float fSeconds )
    {
        m_pxPlayer->GetCameraSystem()->m_xView.m_fYaw = Mireo_Maths::DegToRad( fHeadingDegrees );
        Mireo_PC_Input::KeyDown( 'w' );
        Run( fSeconds );
        Mireo_PC_Input::KeyUp( 'w' );
    }

    int CountCorrections() const { return m_pxPlayer->GetCommandState().m_iCorrections - m_iCorrectionsBefore; }

    Test_GameFolders m_xFolders;
    Test_World m_xLevel;
    Test_EntityWorld m_xEntities{ Test_EntityWorld::HOST };
    Tovak_PlayerEntity* m_pxPlayer = nullptr;
    Tovak_ServerEntity_Player* m_pxTrue = nullptr;
    Tovak_ClientEntity_Player* m_pxShown = nullptr;
    std::function<bool( int )> m_fnIsLost = []( int ) { return false; };
    bool m_bHeldUp = false; // what is under way
    int m_iPackages = 0;
    int m_iCorrectionsBefore = 0;
};
INSTANTIATE_TEST_SUITE_P(, PlayerPrediction, testing::Values( 30, 144 ) );
}

TEST_P( PlayerPrediction, HeRunsAheadOfTheServerAndRoundACornerWithoutCorrections )
{
    m_fnIsLost = []( int iPackage ) { return iPackage % 5 < 2; }; // two in a row are made up for
    RunForwards( 0, 0.1f );
    EXPECT_GT( m_pxShown->GetPosition().z, 0.01f );
    // The run has lasted just the one-way time, so the client has moved and the server has not.
    EXPECT_EQ( m_pxTrue->GetPosition().z, 0.0f );

    RunForwards( 0, 1.0f );
    EXPECT_NEAR( m_pxShown->GetVelocity().z, 8.27f, 0.2f ) << "or his legs would not move";
    RunForwards( 80, 6.0f ); // against the house, along it and past its corner
    Run( 2.0f );

    EXPECT_GT( m_pxTrue->GetPosition().x, 21.0f );
    EXPECT_THAT( m_pxShown->GetPosition(), Test_IsNear( m_pxTrue->GetPosition(), 0.002f ) );
    EXPECT_EQ( CountCorrections(), 0 );
}

TEST_P( PlayerPrediction, WhoIsTeleportedIsNotTakenBackByOlderNews )
{
    const float fSentTime = Mireo_Timers::GetNetworkTime() + 0.1f; // the host's clock is ahead
    const auto fnReceive = []( auto& xEntity, uint16_t usMsgID, const auto& xRecord, float fTime ) {
        Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( usMsgID, xRecord );
        pxMessage->m_fSentTime = fTime;
        xEntity.HandleMessage( pxMessage );
        Mireo_Network::FreeMessage( pxMessage );
    };
    fnReceive( *m_pxShown, TOVAK_MSG_TELEPORT, Tovak_Message_Teleport{ { 50, 0, 0 }, { 0, 0, 1 } }, fSentTime );
    fnReceive( *m_pxPlayer, TOVAK_MSG_PLAYER_FACING, Mireo_Vector_3{ 0, 0, 1 }, fSentTime );
    // This update is older than the teleport and still has him at the start, since the server's
    // body was not moved. Taking it would put him back to x = 0. Three frames last at most 0.1
    // seconds, too short for an answer to commands sent after the teleport.
    fnReceive( *m_pxShown, MIREO_MSG_CLIENTUPDATE, Tovak_Message_Player::Pack( *m_pxTrue ), fSentTime - 0.05f );
    for ( int iFrame = 0; iFrame < 3; ++iFrame )
    {
        Run( 1.0f / static_cast<float>( GetParam() ) );
        EXPECT_NEAR( m_pxShown->GetPosition().x, 50.0f, 0.1f ) << iFrame;
    }
}

TEST_P( PlayerPrediction, OneCorrectionMakesUpForWhatOnlyTheServerKnows )
{
    RunForwards( 0, 1.0f );
    m_pxTrue->GetDynamicObject()->SetPosition( m_pxTrue->GetPosition() + Mireo_Vector_3{ -3, 0, 0 } );
    RunForwards( -45, 1.0f ); // while his velocity changes
    Run( 2.0f );
    // Packages sent in the 0.2 seconds before the correction reaches the client also start from
    // the wrong place. They must not bring a correction each.
    EXPECT_EQ( CountCorrections(), 1 );
    EXPECT_LT( m_pxTrue->GetPosition().x, -8.0f );
    EXPECT_THAT( m_pxShown->GetPosition(), Test_IsNear( m_pxTrue->GetPosition(), 0.002f ) );

    // A gap that the packages can't bridge.
    m_fnIsLost = [iFrom = m_iPackages]( int iPackage ) { return iPackage > iFrom + 5 && iPackage < iFrom + 12; };
    // Six packages in a row are lost, iFrom + 6 to iFrom + 11. The number of corrections is left
    // open here; the two bodies have to end in the same place.
    RunForwards( -90, 3.0f );
    Run( 2.0f );
    EXPECT_THAT( m_pxShown->GetPosition(), Test_IsNear( m_pxTrue->GetPosition(), 0.002f ) );
}

TEST_P( PlayerPrediction, TheOthersSeeHimOnHisWayWhenPackagesWereHeldUp )
{
    for ( const float fSeconds : { 0.6f, 0.8f, 0.9f, 1.0f, 1.1f, 1.2f } )
    {
        RunForwards( 0, 1.0f );
        m_bHeldUp = true;
        RunForwards( 0, fSeconds );
        m_bHeldUp = false;
        const float fBefore = m_pxTrue->GetPosition().z;
        for ( int iFrame = 0; iFrame < GetParam() / 2; ++iFrame )
        {
            RunForwards( 0, 1.0f / static_cast<float>( GetParam() ) );
            // Pack gives the place that the other players are shown. It may neither fall more than
            // 2 metres behind where the server's body stood when the packages were let go nor run
            // 2 metres ahead of where it is now.
            const float fSeen = Tovak_Message_Player::Pack( *m_pxTrue ).m_xHuman.m_xActor.m_xObject.m_xObject.m_xPosition.z;
            EXPECT_THAT( fSeen, testing::AllOf( testing::Gt( fBefore - 2 ), testing::Lt( m_pxTrue->GetPosition().z + 2 ) ) )
                << fSeconds << ", frame " << iFrame;
        }
    }
}

TEST_P( PlayerPrediction, ClaimingMoreTimeOrLongerStepsMakesNobodyFaster )
{
    constexpr struct
    {
        TovakPosture m_ePosture;
        float m_fLeast, m_fMost; // metres in two seconds, and one that he may be ahead
    } axCases[] = { { TovakPosture_Standing, 13, 3 * 8.4f }, { TovakPosture_Prone, 1, 3 * 1.5f } };
    for ( const auto& [ePosture, fLeast, fMost] : axCases )
    {
        const float fBefore = m_pxTrue->GetPosition().z;
        m_pxTrue->SetPosture( ePosture, false );
        Tovak_Message_PlayerPackage xPackage;
        xPackage.m_axCommands[0].m_uCount = 4;
        for ( Tovak_Msg_Player_Commands& xCommand : xPackage.m_axCommands[0].m_axCommands )
        {
            xCommand.SetFrameTime( 0.2f );
            xCommand.SetAxes( 2.1f, 0.0f );
            xCommand.m_ePosture = ePosture;
        }
        // Each package claims 4 * 0.2 = 0.8 seconds, so at 30 packages a second he asks for 24
        // seconds of movement in each second. The upper limits allow the two seconds that pass and
        // one more: 3 * 8.4 = 25.2 metres standing.
        for ( int iFrame = 0; iFrame < 2 * GetParam(); ++iFrame )
        {
            Test_Clock::Step( GetParam() );
            Deliver( { TOVAK_MSG_PLAYER_UPDATE_PACKAGE, Mireo_Timers::GetNetworkTime(), Test_Pack( xPackage ) } );
        }
        EXPECT_THAT( m_pxTrue->GetPosition().z - fBefore, testing::AllOf( testing::Gt( fLeast ), testing::Lt( fMost ) ) );
    }
}

TEST_P( PlayerPrediction, WhoTremblesInACornerIsShownStandingUntilHeGetsAway )
{
    m_pxShown->EndPrediction(); // as on a LAN, where he is shown what the server says
    const auto fnShow = [&]( float fPlace ) {
        Tovak_Message_Player xUpdate = Tovak_Message_Player::Pack( *m_pxTrue );
        xUpdate.m_xHuman.m_xActor.m_xObject.m_xObject.m_xPosition = { 0, 0, fPlace };
        Test_Clock::Step( 10 );
        Mireo_Message* const pxUpdate = Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, xUpdate );
        pxUpdate->m_fSentTime = Mireo_Timers::GetNetworkTime();
        m_pxShown->HandleMessage( pxUpdate );
        Mireo_Network::FreeMessage( pxUpdate );
        return m_pxShown->GetLastReportedPosition().z;
    };

    m_pxTrue->m_xPuppetVelocity = { 0, 0, 8 };
    // At 8 metres per second he should cover 0.8 metres between updates a tenth of a second apart;
    // steps of 3 or 4 centimetres mean that something holds him. One turn, from 1.06 down to 0.98,
    // is still shown as it is.
    for ( const float fPlace : { 0.0f, 1.0f, 1.03f, 1.06f, 1.02f, 0.98f } ) // creeping, and turning round
        EXPECT_FLOAT_EQ( fnShow( fPlace ), fPlace );
    fnShow( 1.03f );
    // With the further turns at 0.98 and 1.03 it counts as trembling: he is held at one place, and
    // the same value comes back until he moves farther than this to and fro.
    const float fRest = fnShow( 0.99f );
    for ( const float fPlace : { 1.04f, 0.98f, 1.0f, 1.04f } )
        EXPECT_EQ( fnShow( fPlace ), fRest );
    EXPECT_NEAR( fnShow( 1.1f ), 1.04f, 1e-4f );
    EXPECT_FLOAT_EQ( fnShow( 1.4f ), 1.4f );

    for ( const float fPlace : { 1.35f, 1.4f, 1.35f, 1.4f } )
        fnShow( fPlace );
    m_pxTrue->m_xPuppetVelocity = {};
    fnShow( 1.37f );
    EXPECT_FLOAT_EQ( fnShow( 1.37f ), 1.37f ) << "he has let go";
}

TEST_P( PlayerPrediction, EveryFieldOfTheUpdateCanBeSent )
{
    Mireo_NetMsg* const pxType = new Mireo_NetMsg( MIREO_MSG_CLIENTUPDATE, TovakEntityClass_Player,
                                                   Tovak_Message_Player::GetNumFields(), sizeof( Tovak_Message_Player ) );
    Tovak_Message_Player::RegisterFields( *pxType );
    EXPECT_EQ( pxType->EndRegistration(), sizeof( Tovak_Message_Player ) );

    RunForwards( 170, 1.0f );
    // Set after the run, because BeServer puts it back to 100 in each frame. Rounded down to a
    // whole number on the wire, 0.2 would arrive as 0 and he would be dead.
    m_pxTrue->SetHealth( 0.2f );
    const Tovak_Message_Player xSent = Tovak_Message_Player::Pack( *m_pxTrue );
    Mireo_BitPacker xPacker( 256 );
    for ( const Mireo_NetMsgField& xField : pxType->GetFields() )
    {
        ASSERT_TRUE( xField.CanEncode( reinterpret_cast<const uint8_t*>( &xSent ) ) );
        xField.Encode( reinterpret_cast<const uint8_t*>( &xSent ), xPacker );
    }
    Tovak_Message_Player xReceived;
    Mireo_BitUnpacker xReader( xPacker.GetData() );
    // The bits carry no names, so the fields must be read in the order in which they were written.
    for ( const Mireo_NetMsgField& xField : pxType->GetFields() )
        xField.Decode( xReader, reinterpret_cast<uint8_t*>( &xReceived ) );

    xReceived.Apply( *m_pxShown, Mireo_Timers::GetNetworkTime() );
    EXPECT_FALSE( m_pxShown->IsDead() );
    EXPECT_NEAR( m_pxShown->GetSpeed(), 8.27f, 0.16f );
    EXPECT_EQ( m_pxShown->GetSpawnProtectionIndicator(), 1.0f );
}
