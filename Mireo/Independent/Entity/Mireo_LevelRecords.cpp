/*
 * Stores the bytes of each level record under its GUID and compares them later with the entities
 * that exist. The loader fills the shared map through Keep, and it stays filled until Clear. From
 * it BuildLost makes again what is missing on this machine, while TellOfLost goes the other way
 * and has another machine destroy what is missing here.
 */
#include "Entity/Mireo_LevelRecords.h"

#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Mireo_Entity_System.h"
#include "Network/Mireo_Network.h"

#include <map>

namespace
{
struct LevelRecords_Entry
{
    uint16_t m_usClassification;
    std::vector<uint8_t> m_aucRecord;
};

// BuildLost builds in this order, by rising GUID, so a container without order would change the
// order of creation.
std::map<uint32_t, LevelRecords_Entry> s_xLevelRecords; // in the order in which the tools made them
}

void Mireo_LevelRecords::Keep( uint32_t uGuid, uint16_t usClassification, Mireo_RecordCursor xRecord )
{
    // The cursor came by value, so reading it to its end does not move the caller's. A second
    // record for the same GUID replaces the first.
    if ( uGuid != MIREO_GUID_UNREGISTERED && Mireo_Network::IsExternalNetworkActive() )
        s_xLevelRecords[uGuid] = { usClassification, xRecord.ReadArray<uint8_t>( xRecord.GetBytesLeft() ) };
}

void Mireo_LevelRecords::Clear()
{
    s_xLevelRecords.clear();
}

std::optional<Mireo_RecordCursor> Mireo_LevelRecords::Find( uint32_t uGuid )
{
    const auto xFound = s_xLevelRecords.find( uGuid );
    if ( xFound == s_xLevelRecords.end() )
        return std::nullopt;
    return Mireo_RecordCursor::Reader( xFound->second.m_aucRecord );
}

// Of most entities a joined machine has only a client half, which messages build.
void Mireo_LevelRecords::BuildLost()
{
    Mireo_Dynamics_System::DestroyStaticObjectTree(); // while it stands, no static body can be added
    for ( const auto& [uGuid, xEntry] : s_xLevelRecords )
    {
        // On the server only the server half counts: a client half alone does not stop the entity
        // from being built again.
        const bool bThere = Mireo_Entity_System::FindEntity( uGuid ) ||
                            ( !Mireo_Network::IsServer() && Mireo_Entity_System::FindClientEntity( uGuid ) );
        if ( !bThere )
            Mireo_Chunk_Entity::Build( uGuid, xEntry.m_usClassification, Mireo_RecordCursor::Reader( xEntry.m_aucRecord ) );
    }
}

void Mireo_LevelRecords::TellOfLost( int iMachine )
{
    if ( iMachine <= MIREO_LOCAL_MACHINE )
        return;

    for ( const auto& [uGuid, xEntry] : s_xLevelRecords )
    {
        if ( Mireo_Entity_System::FindEntity( uGuid ) )
            continue;

        // Without a message to be had, this entity is passed over and the loop goes on to the
        // next.
        if ( Mireo_Message* const pxMessage = Mireo_Network::AllocateMessage( MIREO_MSG_DESTRUCT ) )
        {
            pxMessage->m_uFrom = uGuid;
            pxMessage->m_uTo = MIREO_DEST_CLIENT_ENTITY;
            pxMessage->m_bReliable = true;
            Mireo_Network::SendToMachine( pxMessage, iMachine );
            Mireo_Network::FreeMessage( pxMessage );
        }
    }
}
