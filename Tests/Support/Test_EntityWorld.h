#pragma once

// A game without a level, for as long as this lives: the network, the entity system with the hooks of the crates, and a clock
// that moves only when frames are run. One at a time.

#include "Network/Mireo_Network.h"
#include "Support/Test_Clock.h"
#include "Support/Test_Crate.h"

inline constexpr uint16_t TestEntityClass_Player = MireoEntityClass_FirstOfProject + 2;

class Test_EntityWorld
{
public:
    enum Role
    {
        SINGLE_PLAYER,
        HOST,  // networked, but nobody has joined
        JOINED // networked and no server, but connected to none
    };

    explicit Test_EntityWorld( Role eRole = SINGLE_PLAYER );
    explicit Test_EntityWorld( const Mireo_NetworkSettings& xSettings );
    ~Test_EntityWorld();
    Test_EntityWorld( const Test_EntityWorld& ) = delete;
    Test_EntityWorld& operator=( const Test_EntityWorld& ) = delete;

    // Each frame: the clock, received messages, the entity pass, the network's step.
    static void RunFrames( int iFrames, int iFramesPerSecond = 60 );

    // Routes a message without data, or with one word of it.
    static void Send( uint16_t usMsgID, uint32_t uTo, uint32_t uFrom = MIREO_GUID_UNREGISTERED, uint16_t usSubID = 0 );
    static void SendWord( uint16_t usMsgID, uint32_t uTo, uint32_t uWord );

private:
    Test_Clock m_xClock;
    Mireo_ProjectEntityHooks m_xOuterHooks;
};
