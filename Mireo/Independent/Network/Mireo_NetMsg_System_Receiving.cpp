// A client's side of the update packages.

#include "Network/Mireo_NetMsg_System.h"

#include "Core/Mireo_BitPacker.h"
#include "Entity/Mireo_Entity_System.h"
#include "Network/Mireo_Message.h"
#include "Network/Mireo_MessageHeader.h"
#include "Network/Mireo_NetMsg.h"
#include "Network/Mireo_NetMsg_Package.h"

#include <utility>

namespace
{
using Package = Mireo_NetMsg_Package;

constexpr float NETMSG_IDLE_SECONDS = 0.1f;          // from one update to the next
constexpr size_t NETMSG_MAX_RECEIVER_RECORDS = 4096; // of one type; a level has far fewer entities

// The base part is what SummarisePackage hands out; the rest serves ReadEntry and ApplyEntry.
struct NetMsg_Entry : Mireo_NetMsg_EntrySummary
{
    Mireo_NetMsg* m_pxType = nullptr;
    Mireo_NetMsg::Data m_aucData = {}; // the client's copy of the record, with the entry's fields in it
    bool m_bWasIdle = false;
};

// Takes a package apart, and changes nothing.
class NetMsg_Reader
{
public:
    explicit NetMsg_Reader( std::span<const uint8_t> aucPackage );

    bool ReadEntry( NetMsg_Entry& xEntry ); // false after the last, and for one that is damaged
    float GetTimeOffset() const { return m_fTimeOffset; }

private:
    bool ReadBit() { return m_xUnpacker.Unpack( 1 ) != 0; }
    uint32_t ReadIndex() { return m_xUnpacker.Unpack( Package::FIELD_INDEX_BITS ); }

    void ReadTimeOffset( NetMsg_Entry& xEntry );
    bool ReadUpdate( NetMsg_Entry& xEntry );
    bool ReadFields( NetMsg_Entry& xEntry );
    void CheckEnd() const;

    Mireo_BitUnpacker m_xUnpacker;
    // Stays 0 for a package that the constructor refuses, and ReadEntry then ends at once.
    uint32_t m_uEntriesLeft = 0;
    float m_fTimeOffset = 0.0f; // seconds after the package's time
};

NetMsg_Reader::NetMsg_Reader( std::span<const uint8_t> aucPackage ) : m_xUnpacker( aucPackage )
{
    if ( MIREO_VERIFY( !aucPackage.empty(), "no data / zero data size" ) &&
         MIREO_VERIFY( aucPackage.size() <= uMIREO_NETMSG_UPDATE_PACKAGE_MAX_SIZE, "too much data received" ) )
        m_uEntriesLeft = m_xUnpacker.Unpack( Package::COUNT_BITS );
}

bool NetMsg_Reader::ReadEntry( NetMsg_Entry& xEntry )
{
    if ( m_uEntriesLeft == 0 )
        return false;

    const uint32_t uFirstBit = m_xUnpacker.GetNumBitsRead();
    // The caller uses one entry for the whole loop, so what the last one held must go.
    xEntry = {};
    xEntry.m_usMsgID = ReadBit() ? Mireo_MessageHeader::ReadMsgID( m_xUnpacker ) : uint16_t{ MIREO_MSG_CLIENTUPDATE };
    if ( xEntry.m_usMsgID == Package::TIME_OFFSET_ID )
        ReadTimeOffset( xEntry );
    else if ( !ReadUpdate( xEntry ) )
        return false;
    // Catches bits that ran out in a time offset or at the end of an update, such as in the was
    // idle bit.
    if ( m_xUnpacker.HasFailed() )
        return false;

    xEntry.m_uBits = m_xUnpacker.GetNumBitsRead() - uFirstBit;
    if ( --m_uEntriesLeft == 0 )
        CheckEnd();
    return true;
}

// Replaces the offset rather than adding to it, for each counts from the package's time: 33 ms and
// then 66 ms gives 0.066 s, not 0.099 s.
void NetMsg_Reader::ReadTimeOffset( NetMsg_Entry& xEntry )
{
    xEntry.m_bTimeOffset = true;
    m_fTimeOffset = static_cast<float>( m_xUnpacker.Unpack( Package::TIME_OFFSET_BITS ) ) / Package::MSECS_PER_SECOND;
}

bool NetMsg_Reader::ReadUpdate( NetMsg_Entry& xEntry )
{
    xEntry.m_usSubID = ReadBit() ? Mireo_MessageHeader::ReadSubID( m_xUnpacker ) : Mireo_NetMsg_System::GetPlayerEntityClass();
    xEntry.m_uGuid = ReadBit() ? Mireo_MessageHeader::ReadGuid( m_xUnpacker )
                               : MIREO_GUID_PLAYER_START + m_xUnpacker.Unpack( Package::PLAYER_BITS );
    // Checked before the type is looked up, so that ids read past the end register nothing.
    if ( m_xUnpacker.HasFailed() || !MIREO_VERIFY( xEntry.m_uGuid >= MIREO_GUID_PLAYER_START, "update of no entity" ) )
        return false;

    // Without the type nobody knows where the next entry begins.
    xEntry.m_pxType = Package::FindOrRegisterType( xEntry.m_usMsgID, xEntry.m_usSubID );
    if ( !MIREO_VERIFY( xEntry.m_pxType, "failed to register message on client" ) )
        return false;

    // Starts from the copy that is held, so fields the entry leaves out keep their last values. An
    // unknown entity starts from zeros, which ApplyEntry accepts with a full update alone.
    const auto& xRecords = xEntry.m_pxType->m_xReceiverRecords;
    if ( const auto xRecord = xRecords.find( xEntry.m_uGuid ); xRecord != xRecords.end() )
        xEntry.m_aucData = xRecord->second;
    if ( !ReadFields( xEntry ) )
        return false;

    xEntry.m_bWasIdle = ReadBit();
    return true;
}

bool NetMsg_Reader::ReadFields( NetMsg_Entry& xEntry )
{
    // The first index decides the form: 31 brings all values without indices, anything else is a
    // field's index and is followed by its value, up to the mark 30.
    uint32_t uIndex = ReadIndex();
    xEntry.m_bFullUpdate = uIndex == Package::FULL_UPDATE;
    if ( xEntry.m_bFullUpdate )
    {
        for ( const Mireo_NetMsgField& xField : xEntry.m_pxType->GetFields() )
            xField.Decode( m_xUnpacker, xEntry.m_aucData.data() );
        return true;
    }

    MIREO_ASSERT( uIndex != Package::END_OF_FIELDS, "first field is end of data?" );
    for ( ; uIndex != Package::END_OF_FIELDS; uIndex = ReadIndex() )
    {
        // Checked before each field, for once the bits run out an index means nothing. A 31 is
        // valid in first place only.
        if ( m_xUnpacker.HasFailed() || !MIREO_VERIFY( uIndex != Package::FULL_UPDATE, "full update value found mid-data" ) )
            return false;
        // A type with 12 fields has nothing at the indices 12 to 29, and such an index ends the
        // package.
        const Mireo_NetMsgField* const pxField = xEntry.m_pxType->GetField( uIndex );
        if ( !pxField )
            return false;
        pxField->Decode( m_xUnpacker, xEntry.m_aucData.data() );
    }
    return true;
}

// The last byte is filled up with zeros: 69 bits take 9 bytes and leave 3. The size is tested
// first, so Peek is asked for 7 bits at most.
void NetMsg_Reader::CheckEnd() const
{
    const uint32_t uBitsLeft = m_xUnpacker.GetNumBitsRemaining();
    MIREO_ASSERT( uBitsLeft < uMIREO_NETMSG_BITS_PER_BYTE && m_xUnpacker.Peek( uBitsLeft ) == 0,
                  "ProcessPacketOnClient read unexpected amount of data" );
}

// Looks at the merged record, not just at the fields that came.
bool HoldsOnlyFiniteNumbers( const NetMsg_Entry& xEntry )
{
    return std::ranges::all_of( xEntry.m_pxType->GetFields(),
                                [&]( const Mireo_NetMsgField& xField ) { return xField.IsFinite( xEntry.m_aucData.data() ); } );
}

// A record goes with its client half, but a host may name any number of entities that never get one.
bool MakeRoomForRecord( Mireo_NetMsg& xType )
{
    auto& xRecords = xType.m_xReceiverRecords;
    // The walk over all records is put off until the limit is reached. If every one of the 4096
    // still has its client entity, the new one is refused.
    if ( xRecords.size() >= NETMSG_MAX_RECEIVER_RECORDS )
        std::erase_if( xRecords, []( const auto& xRecord ) { return !Mireo_Entity_System::FindClientEntity( xRecord.first ); } );
    return MIREO_VERIFY( xRecords.size() < NETMSG_MAX_RECEIVER_RECORDS, "too many replicated entities" );
}

// Data has one size for all types; the message gets as many bytes as this type describes.
Mireo_Message MakeUpdateMessage( const NetMsg_Entry& xEntry, const Mireo_NetMsg::Data& aucData, float fTime )
{
    const Mireo_NetMsg& xType = *xEntry.m_pxType;
    Mireo_Message xMessage( xType.GetMsgID(), xType.GetClassification(), std::span( aucData ).first( xType.GetDataSize() ) );
    xMessage.m_uTo = MIREO_DEST_CLIENT_ENTITY;
    xMessage.m_uFrom = xEntry.m_uGuid;
    xMessage.m_fSentTime = fTime;
    return xMessage;
}

void ApplyEntry( const NetMsg_Entry& xEntry, float fTime )
{
    // Changes mean nothing until the whole record is known; the entity's next heartbeat brings it.
    auto& xRecords = xEntry.m_pxType->m_xReceiverRecords;
    // Asked before the [] below, which adds a record for an unknown guid.
    const bool bIsKnown = xRecords.contains( xEntry.m_uGuid );
    // The order matters: MakeRoomForRecord may erase records, so it is reached for a new entity
    // with a full and finite update alone.
    if ( !MIREO_VERIFY( HoldsOnlyFiniteNumbers( xEntry ), "update of entity %d is not finite", xEntry.m_uGuid ) ||
         !( bIsKnown || ( xEntry.m_bFullUpdate && MakeRoomForRecord( *xEntry.m_pxType ) ) ) )
        return;

    // Both messages hold copies: a delivery may be the end of the entity, and so of its record.
    const Mireo_NetMsg::Data aucBefore = std::exchange( xRecords[xEntry.m_uGuid], xEntry.m_aucData );
    // For an unknown entity this holds zeros and isn't delivered. With an fTime of 5.066 it is
    // stamped 4.966.
    const Mireo_Message xBefore = MakeUpdateMessage( xEntry, aucBefore, fTime - NETMSG_IDLE_SECONDS );
    const Mireo_Message xNow = MakeUpdateMessage( xEntry, xEntry.m_aucData, fTime );

    // So that it sets off from where it stood just now, not from where it stood when it was last heard of.
    if ( bIsKnown && xEntry.m_bWasIdle )
        Mireo_Entity_System::DeliverToClientEntity( &xBefore );
    Mireo_Entity_System::DeliverToClientEntity( &xNow );
}
}

void Mireo_NetMsg_System::ProcessPacketOnClient( std::span<const uint8_t> aucPackage, float fPackageTime )
{
    NetMsg_Reader xReader( aucPackage );
    // An update is applied before the next entry is read, so a second one for the same entity
    // builds on the first. What came before a damaged entry stays delivered.
    for ( NetMsg_Entry xEntry; xReader.ReadEntry( xEntry ); )
    {
        if ( !xEntry.m_bTimeOffset )
            ApplyEntry( xEntry, fPackageTime + xReader.GetTimeOffset() );
    }
}

uint32_t Mireo_NetMsg_System::SummarisePackage( std::span<const uint8_t> aucPackage,
                                                std::span<Mireo_NetMsg_EntrySummary> axSummaries )
{
    uint32_t uEntries = 0;
    NetMsg_Reader xReader( aucPackage );
    for ( NetMsg_Entry xEntry; xReader.ReadEntry( xEntry ); )
    {
        if ( !MIREO_VERIFY( uEntries < axSummaries.size(), "array too small to receive summary data for all messages" ) )
            break;
        // Copies the base part alone. As no record is stored, each entry is read against the
        // copies held before the package.
        axSummaries[uEntries++] = xEntry;
    }
    return uEntries;
}
