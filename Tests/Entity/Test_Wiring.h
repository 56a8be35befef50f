#pragma once

// A world that keeps a log of all messages, and short ways to wire its entities.

#include "Core/Mireo_Timers.h"
#include "Entity/Mireo_StaticMessage_System.h"
#include "Support/Test_EntityWorld.h"
#include "Support/Test_Support.h"

#include <optional>
#include <utility>

class Test_Wiring : public testing::Test
{
protected:
    // GUIDs of no entity: what is sent to them shows only in the log.
    static constexpr uint32_t PROBE = 140000;

    struct Logged
    {
        uint16_t m_usMsgID;
        uint32_t m_uTo, m_uFrom;
        std::vector<uint8_t> m_aucData;
        float m_fTime;
    };

    Test_Wiring()
    {
        Mireo_Network::s_pfnObserveMessage = []( const Mireo_Message* pxMessage ) {
            const std::span aucData = pxMessage->GetBytes();
            s_axLog.push_back( { pxMessage->GetMsgID(), pxMessage->m_uTo, pxMessage->m_uFrom,
                                 std::vector( aucData.begin(), aucData.end() ), Mireo_Timers::GetTotalGameTime() } );
        };
    }
    ~Test_Wiring() override
    {
        Mireo_Network::s_pfnObserveMessage = nullptr;
        s_axLog.clear();
    }

    static uint16_t MakeBlock( const Mireo_StaticMessageBlock& axMessages,
                               Mireo_StaticMessageSet eSet = MIREO_STATICMESSAGE_SET_0 )
    {
        uint16_t usBlockID = MIREO_STATICMESSAGE_EMPTYBLOCK;
        for ( const Mireo_StaticMessage& xMessage : axMessages )
            Mireo_StaticMessage_System::AddMessage( eSet, xMessage, usBlockID );
        return usBlockID;
    }

    static Mireo_StaticMessage Probe( uint32_t uNumber ) { return { MIREO_MSG_TRIGGERED, PROBE + uNumber }; }
    static uint16_t ProbeBlock( uint32_t uNumber ) { return MakeBlock( { Probe( uNumber ) } ); }

    // The numbers of the probes that were reached since the last call, as "1 2 2". Empties the log.
    static std::string TakeProbes()
    {
        std::string xProbes;
        for ( const Logged& xLogged : std::exchange( s_axLog, {} ) )
        {
            if ( xLogged.m_uTo >= PROBE && xLogged.m_uTo <= MIREO_GUID_TOOLS_ENTITYFILE_END )
                xProbes += ( xProbes.empty() ? "" : " " ) + std::to_string( xLogged.m_uTo - PROBE );
        }
        return xProbes;
    }

    // Sends messages without data, and gives the probes that they reach.
    static std::string Send( uint32_t uTo, std::initializer_list<uint16_t> ausMsgIDs )
    {
        for ( uint16_t usMsgID : ausMsgIDs )
            Test_EntityWorld::Send( usMsgID, uTo );
        return TakeProbes();
    }

    static std::string Play( int iFrames )
    {
        Test_EntityWorld::RunFrames( iFrames );
        return TakeProbes();
    }

    static inline std::vector<Logged> s_axLog;
    std::optional<Test_EntityWorld> m_xWorld{ std::in_place };
};
