/*
 * Sets up the network and the entity system for a chosen role, and steps them frame by frame on
 * the test clock. The constructor for a role only turns it into settings and leaves the work to
 * the other one. Send and SendWord both end in Route, which fills in the addresses and passes the
 * message to the network.
 */
#include "Support/Test_EntityWorld.h"

#include "Entity/Mireo_StaticMessage_System.h"
#include "Network/Mireo_NetMsg_System.h"
#include "Support/Test_Support.h"

#include <utility>

namespace
{
Mireo_NetworkSettings GetWorldSettings( Test_EntityWorld::Role eRole )
{
    const Mireo_MessageHandler pfnIgnore = []( const Mireo_Message* ) {};
    // Single player counts as a server too, only without networking.
    const bool bServer = eRole != Test_EntityWorld::JOINED;
    return { .m_bNetworked = eRole != Test_EntityWorld::SINGLE_PLAYER,
             .m_bServer = bServer,
             .m_pfnServerHandler = bServer ? pfnIgnore : nullptr,
             .m_pfnClientHandler = pfnIgnore };
}

void Route( Mireo_Message* pxMessage, uint32_t uTo, uint32_t uFrom )
{
    pxMessage->m_uTo = uTo;
    pxMessage->m_uFrom = uFrom;
    Mireo_Network::SendMessage( pxMessage );
}
}

Test_EntityWorld::Test_EntityWorld( Role eRole ) : Test_EntityWorld( GetWorldSettings( eRole ) )
{
    if ( eRole == JOINED )
    {
        EXPECT_REPORT( "Should be joining a server" );
    }
}

// The clock is the first member, so it is already in control when the timers start. The crate
// hooks are in place before the entity system is initialised.
Test_EntityWorld::Test_EntityWorld( const Mireo_NetworkSettings& xSettings )
    : m_xOuterHooks( std::exchange( Mireo_Entity_System::s_xProjectHooks, Test_GetCrateHooks() ) )
{
    Mireo_Timers::Initialise();
    Mireo_Entity_System::Initialise();
    Mireo_StaticMessage_System::Initialise();
    Mireo_NetMsg_System::SetPlayerEntityClassForProject( TestEntityClass_Player );
    Mireo_Network::Initialise( xSettings );
}

Test_EntityWorld::~Test_EntityWorld()
{
    Mireo_Entity_System::Shutdown();
    Mireo_StaticMessage_System::Shutdown();
    Mireo_Network::Shutdown();
    // The outer hooks return only after the entity system has shut down with those of the crates.
    Mireo_Entity_System::s_xProjectHooks = m_xOuterHooks;
}

void Test_EntityWorld::RunFrames( int iFrames, int iFramesPerSecond )
{
    for ( int iFrame = 0; iFrame < iFrames; ++iFrame )
    {
        // Steps the clock first, so that movement in this frame's entity pass uses the new frame
        // time.
        Test_Clock::Step( iFramesPerSecond );
        Mireo_Network::DispatchReceivedMessages();
        Mireo_Entity_System::Update();
        Mireo_Network::Update();
    }
}

void Test_EntityWorld::Send( uint16_t usMsgID, uint32_t uTo, uint32_t uFrom, uint16_t usSubID )
{
    Route( Mireo_Network::AllocateMessage( usMsgID, 0, usSubID ), uTo, uFrom );
}

void Test_EntityWorld::SendWord( uint16_t usMsgID, uint32_t uTo, uint32_t uWord )
{
    Route( Mireo_Network::CreateMessage( usMsgID, uWord ), uTo, MIREO_GUID_UNREGISTERED );
}
