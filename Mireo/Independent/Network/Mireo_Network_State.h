#pragma once

// What the source files of Mireo_Network share. Nobody else includes this.

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HandleList.h"
#include "Network/Mireo_MessageBuffer.h"
#include "Network/Mireo_Network.h"
#include "Network/Mireo_PeerCheck.h"

#include <vector>

struct Mireo_NetworkMachine
{
    uint32_t m_uMaxNumberOfPlayers = 0;
    std::vector<uint32_t> m_auPlayerGuids;
    uint32_t m_uQueuedMessages = 0;
    uint32_t m_uReceivedMessages = 0; // in all
    Mireo_PeerCheck m_xCheck;
};

// All that lives from Initialise to Shutdown.
struct Mireo_NetworkSession
{
    bool m_bInitialised = false;
    bool m_bHasLocalPlayers = false;
    bool m_bStarted = false;
    bool m_bPlayerGuidsReceived = false;
    bool m_bJoining = false;
    bool m_bConnected = false;
    float m_fSendTimer = 0.0f;

    Mireo_MessageHandler m_pfnServerHandler = nullptr;
    Mireo_MessageHandler m_pfnClientHandler = nullptr;

    uint32_t m_uMaxNumberOfPlayers = 0;
    std::vector<uint32_t> m_auPlayerGuids; // of all machines, in the order added
    uint32_t m_uFirstPlayerGuid = MIREO_GUID_UNREGISTERED;
    uint32_t m_uNextLocalGuid = MIREO_GUID_UNREGISTERED;
    uint32_t m_uNextRemoteGuid = MIREO_GUID_UNREGISTERED;

    Mireo_TrackingHandleList m_xMachineHandles{ 0 };
    std::vector<Mireo_NetworkMachine> m_axMachines;
    std::vector<Mireo_MachineBuffers> m_axBuffers; // only in a networked game; a client has those for the server

    std::vector<Mireo_Message*> m_apxReceived; // newest last; those from m_uNextReceived on are waiting
    size_t m_uNextReceived = 0;

    std::vector<Mireo_SessionRecord> m_axRecords;

    bool CheckInitialised() const { return MIREO_VERIFY( m_bInitialised, "network not initialised" ); }
    int FindMachine( uint32_t uPlayer ) const;
    void DropReceivedMessages( int iMachine );
};

extern Mireo_NetworkSession g_xNetworkSession;
