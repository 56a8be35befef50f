#pragma once

// Update packages: what has changed in the entities' update records, sent to the clients ten times a second.

#include <cstdint>
#include <span>

class Mireo_Message;

inline constexpr uint32_t uMIREO_NETMSG_UPDATE_PACKAGE_MAX_SIZE = 1024; // bytes

class Mireo_NetMsg_System
{
public:
    static void Initialise();
    static void Shutdown();
    static void SetPlayerEntityClassForProject( uint16_t usClassification );
    static void RemoveEntity( uint32_t uGuid ); // forgets what was last sent or received of it

    static void BeginPackage();
    static bool AddUpdateMessage( const Mireo_Message* pxMessage ); // false: the caller is to send it whole
    static void SendPackage();

    static void ProcessPacketOnClient( std::span<const uint8_t> aucPackage, float fPackageTime );
};
