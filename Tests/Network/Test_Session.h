#pragma once

// This program as one machine of a game, on a port that is free. Its clock moves only when a test runs frames, so nothing times
// out however slow the machine is. All that reaches a handler or a player's object is kept.

#include "Network/Mireo_GameSpy_GT2.h"
#include "Network/Mireo_MessageHeader.h"
#include "Network/Mireo_NetworkedObject.h"
#include "Support/Test_Bytes.h"
#include "Support/Test_EntityWorld.h"
#include "Test_Peer.h"

inline constexpr int TEST_GAME_VERSION = 3;
inline constexpr uint16_t TEST_MSG_NOTE = 0x8023;
inline constexpr uint16_t TEST_MSG_END = 0x8024; // what was sent before it has arrived

struct Test_Message
{
    std::string m_xReceiver; // "server", "client", or a player's GUID
    Mireo_MessageHeader m_xHeader;
    std::vector<uint8_t> m_aucData;
    bool m_bReliable = false;

    Mireo_Message Get() const { return m_xHeader.ToMessage( m_aucData.data(), m_bReliable ); }
};

class Test_Session
{
public:
    static void Host( uint32_t uMaxPlayers = 8, uint32_t uMaxMachines = 8, uint32_t uLocalPlayers = 1 );
    static void Join( uint16_t usPort );
    static void PlayAlone( uint32_t uLocalPlayers = 1 );
    static void End(); // forgets the password too

    static void Keep( std::string xReceiver, const Mireo_Message& xMessage );
    static size_t Count( uint16_t usMsgID );

    static inline std::vector<Test_Message> s_axDelivered;
};

class Test_Player final : public Mireo_NetworkedObject
{
    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void Render() override {}
    void UpdateCamera() override {}
    void SendCommands() override {}
};

std::vector<uint8_t> Test_PackMessage( uint16_t usMsgID, uint32_t uTo, uint32_t uFrom, std::span<const uint8_t> aucData = {},
                                       float fTime = 0.0f );

// What a peer has received, batches taken apart.
std::vector<Test_Message> Test_Unpack( const Test_Peer& xPeer );

// Reliably, through the router.
void Test_Send( uint16_t usMsgID, uint32_t uTo, uint32_t uFrom = MIREO_GUID_UNREGISTERED, std::span<const uint8_t> aucData = {} );
