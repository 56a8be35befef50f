#pragma once

// Update packages: what has changed in the entities' update records, sent to all clients ten times a second.
//
// A server offers every message for a client half to the open package. Of a record that a Mireo_NetMsg describes, the package
// takes the fields that have changed, and repeats each in the next three, for packages may be lost; every few seconds, and first
// of all, it takes the whole record. A client keeps a copy of each record, and hands it to the client half as an ordinary
// message. Whatever the package doesn't take is sent whole, so nothing is lost when it is full. Main thread only.

#include <cstdint>
#include <span>

class Mireo_Message;

inline constexpr uint32_t uMIREO_NETMSG_UPDATE_PACKAGE_MAX_SIZE = 1024; // bytes

struct Mireo_NetMsg_EntrySummary
{
    uint16_t m_usMsgID = 0; // this and the next two are 0 for a time offset
    uint16_t m_usSubID = 0;
    uint32_t m_uGuid = 0;
    uint32_t m_uBits = 0;
    bool m_bFullUpdate = false;
    bool m_bTimeOffset = false;
};

class Mireo_NetMsg_System
{
public:
    // ---- Life ----

    static void Initialise(); // in network games only
    static void Shutdown();
    static void DeleteAllTypes();               // they are registered again when they are needed
    static void RemoveEntity( uint32_t uGuid ); // forgets what was last sent or received of it

    // Entries of this class have the shortest header. Both sides must name the same.
    static void SetPlayerEntityClassForProject( uint16_t usClassification ) { s_usEntityClassificationPlayer = usClassification; }
    static uint16_t GetPlayerEntityClass() { return s_usEntityClassificationPlayer; }

    // ---- On a server ----

    static void BeginPackage();                                     // every frame
    static bool AddUpdateMessage( const Mireo_Message* pxMessage ); // false: the caller is to send it whole
    static void SendPackage();                                      // on the network's tick
    static void OweFullUpdates();                                   // of every record, as soon as there is room

    // ---- On a client ----

    // The bytes may be anything: the first entry that makes no sense is reported, and ends the package.
    static void ProcessPacketOnClient( std::span<const uint8_t> aucPackage, float fPackageTime );

    // For finding out what the traffic consists of. Gives the number of summaries written, and delivers nothing.
    static uint32_t SummarisePackage( std::span<const uint8_t> aucPackage, std::span<Mireo_NetMsg_EntrySummary> axSummaries );

private:
    static inline uint16_t s_usEntityClassificationPlayer = 0;
};
