// What the game does with a message whose client half is missing.

#include "Entity/Test_Wiring.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_Entity_System.h"
#include "Multiplayer/Tovak_Game_Client_State.h"
#include "Network/Tovak_MsgID.h"
#include "Rendering/Mireo_Env_System.h"

namespace
{
constexpr uint32_t SENDER = 100000;

class GameEntities : public Test_Wiring
{
protected:
    GameEntities() { Start( Test_EntityWorld::SINGLE_PLAYER ); }
    // The environment and the client state are global and would otherwise carry over into the next
    // test.
    ~GameEntities() override
    {
        Mireo_Env_System::Reset();
        g_xClientState = {};
    }

    void Start( Test_EntityWorld::Role eRole )
    {
        // Ends the old world before it makes the new one, so a test can call Start again to change
        // its role.
        m_xWorld.emplace( eRole );
        Tovak_Entity_System::InstallHooks();
        Mireo_Env_System::CreateEnvironment( "Empty" );
    }

    static bool Deliver( uint16_t usMsgID, uint16_t usSubID = 0 )
    {
        Mireo_Message xMessage( usMsgID, usSubID );
        xMessage.m_uFrom = SENDER;
        return Mireo_Entity_System::DeliverToClientEntity( &xMessage );
    }

    static bool TakeRequest()
    {
        // Emptying the log makes each call judge only what was sent since the last. The answer is
        // yes only for a single message, a request for creation to the sender; a second message of
        // whatever kind makes it no.
        const std::vector<Logged> axLog = std::exchange( s_axLog, {} );
        return axLog.size() == 1 && axLog[0].m_usMsgID == MIREO_MSG_REQUEST_CLIENTCREATE && axLog[0].m_uTo == SENDER;
    }
};
}

TEST_F( GameEntities, AMessageThatBuildsNothingAsksIsDroppedOrIsReported )
{
    const struct
    {
        // Taken is what delivery returns, and asks means that the sender is requested to create
        // the client half. An impact is taken, asks nothing and reports nothing, so it is dropped
        // silently. The lift's message is refused and reported, while the door's is reported but
        // taken.
        uint16_t m_usMsgID, m_usSubID;
        bool m_bTaken, m_bAsks;
        const char* m_szReport = nullptr;
    } axCases[] = { { MIREO_MSG_CLIENTUPDATE, TovakEntityClass_NPC, true, true },
                    { MIREO_MSG_CLIENTUPDATE, MireoEntityClass_AdvancedLight, true, true },
                    { TOVAK_MSG_PLAYER_POSTURE, 0, true, true },
                    { TOVAK_MSG_IMPACT, TovakEntityClass_NPC, true, false },
                    { TOVAK_MSG_FIRE_NOTIFY, 0, true, false, "Muzzleflash message ignored" },
                    { MIREO_MSG_DOOR_CLIENTCREATE, 0, true, false, "Doors no longer supported" },
                    { MIREO_MSG_LIFT_CLIENTCREATE, 0, false, false, "Lifts no longer supported" },
                    { TOVAK_MSG_CLIENTCREATE, TovakEntityClass_Rat, false, false, "unhandled object Class" },
                    { MIREO_MSG_CLIENTUPDATE, TovakEntityClass_Radio, false, false, "Message not handled" } };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( &xCase - axCases );
        EXPECT_EQ( Deliver( xCase.m_usMsgID, xCase.m_usSubID ), xCase.m_bTaken );
        EXPECT_EQ( TakeRequest(), xCase.m_bAsks );
        if ( xCase.m_szReport )
        {
            EXPECT_REPORT( xCase.m_szReport );
        }
        // The expected report has been dealt with by now, so this catches a second one, or one
        // from a silent case.
        EXPECT_NO_REPORTS();
    }
    EXPECT_EQ( Mireo_Entity_System::s_xClientEntities.GetCount(), 0 );
}

TEST_F( GameEntities, AJoinedMachineBuildsNothingBeforeItIsAdmittedAndOnlyPlayersBeforeItPlays )
{
    Start( Test_EntityWorld::JOINED );
    for ( const bool bAdmitted : { false, true } )
    {
        // Neither round is playing yet. Before admission both updates are taken and dropped; after
        // it only the player's leads to a request.
        g_xClientState.m_bGameJoined = bAdmitted;
        EXPECT_TRUE( Deliver( MIREO_MSG_CLIENTUPDATE, TovakEntityClass_NPC ) );
        EXPECT_FALSE( TakeRequest() );
        EXPECT_TRUE( Deliver( MIREO_MSG_CLIENTUPDATE, TovakEntityClass_Player ) );
        EXPECT_EQ( TakeRequest(), bAdmitted );
    }
}

TEST_F( GameEntities, WithoutALevelEverythingIsDroppedButADestructStillBlocksItsGuid )
{
    Start( Test_EntityWorld::JOINED );
    g_xClientState.m_bGameJoined = true;
    Mireo_Env_System::Reset();
    EXPECT_TRUE( Deliver( MIREO_MSG_CLIENTUPDATE, TovakEntityClass_Player ) );
    EXPECT_FALSE( TakeRequest() );

    // Without a level the destruct is still noted. The same player update that was taken and
    // dropped above is now refused, which shows the block on the guid.
    EXPECT_TRUE( Deliver( MIREO_MSG_DESTRUCT ) );
    EXPECT_FALSE( Deliver( MIREO_MSG_CLIENTUPDATE, TovakEntityClass_Player ) );
}
