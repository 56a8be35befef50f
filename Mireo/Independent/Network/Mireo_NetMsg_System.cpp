// The system's life, and a server's side of it.

#include "Network/Mireo_NetMsg_System.h"

#include "Core/Mireo_BitPacker.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Mireo_Entity_System.h"
#include "Network/Mireo_MessageHeader.h"
#include "Network/Mireo_NetMsg.h"
#include "Network/Mireo_NetMsg_Package.h"
#include "Network/Mireo_Network.h"

#include <bitset>
#include <optional>
#include <utility>

namespace
{
using Package = Mireo_NetMsg_Package;
using NetMsg_FieldSet = std::bitset<Mireo_NetMsg::uMAX_FIELDID>;

constexpr uint8_t NETMSG_REPEATS = 3;
// The count is written into a single byte, so a package ends at 255 entries, time offsets
// included.
constexpr uint32_t NETMSG_MAX_ENTRIES = ( 1u << Package::COUNT_BITS ) - 1;
constexpr uint32_t NETMSG_ENTRY_OVERHEAD_BYTES = 10; // a time offset, the longest header, the end mark and the last bit

// Entities that appear together would have their full updates together for ever: so each 200 bytes of them beat 0.1 s earlier.
constexpr uint32_t NETMSG_STAGGER_HEADER_BYTES = 11;
constexpr uint32_t NETMSG_STAGGER_BYTES = 200;
constexpr uint32_t NETMSG_STAGGER_STEP_MSECS = 100;
constexpr uint32_t NETMSG_STAGGER_MAX_MSECS = 2000;

uint32_t GetNetMsgMSecs()
{
    return static_cast<uint32_t>( Mireo_Timers::GetMSecsSinceStart() );
}

uint32_t RoundToMSecs( float fSeconds )
{
    return static_cast<uint32_t>( std::lrint( fSeconds * Package::MSECS_PER_SECOND ) );
}

// Those that have changed, and those that did a short while ago.
NetMsg_FieldSet ChooseFields( const Mireo_NetMsg& xType, Mireo_NetMsg::SenderRecord& xRecord, const uint8_t* pucData )
{
    // A field that changes once and then rests is chosen four times: the change sets the count to
    // 3, and the next three calls take it to 2, 1 and 0.
    NetMsg_FieldSet xChosen;
    for ( size_t uField = 0; const Mireo_NetMsgField& xField : xType.GetFields() )
    {
        uint8_t& ucRepeatsOwed = xRecord.m_aucRepeatsOwed[uField];
        // Tested before the count is looked at, so that a change during the repeats is still
        // noticed and starts them again at 3.
        const bool bChanged = xField.TestForChange( pucData, xRecord.m_aucLastSent.data() );
        xChosen[uField++] = bChanged || ucRepeatsOwed > 0;

        if ( bChanged )
            ucRepeatsOwed = NETMSG_REPEATS;
        else if ( ucRepeatsOwed > 0 )
            --ucRepeatsOwed;
    }
    return xChosen;
}

// The client halves will show a state that the clients' copies don't hold: the next entries put them right, and must not say "was
// idle", which would show the old state again. They owe no more than has changed, or one crowded package would crowd the next.
void NoteWholeMessage( const Mireo_NetMsg& xType, Mireo_NetMsg::SenderRecord& xRecord, const Mireo_Message& xMessage )
{
    xRecord.m_bOwesFullUpdate |= xMessage.m_bReliable;
    xRecord.m_bWroteLastTime = true;
    for ( size_t uField = 0; const Mireo_NetMsgField& xField : xType.GetFields() )
    {
        if ( xField.TestForChange( xMessage.GetBytes().data(), xRecord.m_aucLastSent.data() ) )
            xRecord.m_aucRepeatsOwed[uField] = NETMSG_REPEATS;
        ++uField;
    }
}

// Tells whether this entry has to hold all fields: for the heartbeat, for a debt from
// OweFullUpdates or NoteWholeMessage, or for the repeats that a new record owes. Call it once for
// an entry, for it uses up what it finds.
bool TakeFullUpdateIfDue( Mireo_NetMsg::SenderRecord& xRecord, bool bChanged )
{
    // By their difference, for the first may be due before the clock began.
    const bool bHeartbeat = static_cast<int32_t>( GetNetMsgMSecs() - xRecord.m_uNextFullUpdateMSecs ) >= 0;
    // Moves on from the due time, not from now, so that the stagger given at the start is kept. A
    // record that missed several heartbeats catches up by one at each call.
    if ( bHeartbeat )
        xRecord.m_uNextFullUpdateMSecs += xRecord.m_uHeartbeatMSecs;
    const bool bRepeat = bChanged && xRecord.m_ucFullRepeatsOwed > 0;
    if ( bRepeat )
        --xRecord.m_ucFullRepeatsOwed;
    // The exchange comes first because the || stops at the first true: a heartbeat that falls due
    // now then settles the debt as well.
    return std::exchange( xRecord.m_bOwesFullUpdate, false ) || bHeartbeat || bRepeat;
}

// Fills one package over several frames. Begin opens it or marks a new frame, Add appends entries,
// and Send closes it and hands it to the network. After Send nothing is taken until the next
// Begin.
class NetMsg_Sender
{
public:
    void Begin();
    bool Add( const Mireo_Message& xMessage );
    void Send();

private:
    Mireo_NetMsg::SenderRecord& FindOrAddRecord( Mireo_NetMsg& xType, const Mireo_Message& xMessage );
    uint32_t AdvanceStagger( uint32_t uDataSize );
    bool CanTake( const Mireo_NetMsg& xType, const Mireo_Message& xMessage );
    bool CheckRoom( const Mireo_NetMsg& xType );

    void WriteTimeOffset();
    void WriteHeader( const Mireo_Message& xMessage );
    void WriteAllFields( const Mireo_NetMsg& xType, const uint8_t* pucData );
    void WriteChosenFields( const Mireo_NetMsg& xType, const uint8_t* pucData, NetMsg_FieldSet xChosen );
    bool WriteBit( bool bValue );

    Mireo_BitPacker m_xPacker{ uMIREO_NETMSG_UPDATE_PACKAGE_MAX_SIZE };
    bool m_bOpen = false;
    float m_fPackageTime = 0.0f;
    uint32_t m_uEntries = 0;        // with the time offsets
    bool m_bNeedTimeOffset = false; // the last entry is of an earlier frame
    bool m_bHasBeenFull = false;

    uint32_t m_uStaggerMSecs = 0;
    uint32_t m_uStaggerBytes = 0;
};

// Holds a sender from Initialise to Shutdown; without one, AddUpdateMessage answers false and
// leaves the message to its caller.
std::optional<NetMsg_Sender> s_xNetMsgSender;

void NetMsg_Sender::Begin()
{
    if ( !std::exchange( m_bOpen, true ) )
    {
        m_uEntries = 0;
        m_xPacker.Reset();
        // Leaves room for the count, which is not known before Send.
        m_xPacker.SkipBytes( Package::COUNT_BITS / uMIREO_NETMSG_BITS_PER_BYTE );
    }

    // With entries from an earlier frame the package keeps its time, and this frame's entries need
    // an offset. An empty package takes the new time instead: opened at 5.000 and first filled at
    // 5.033, it is stamped 5.033, and an entry at 5.066 gets an offset of 33 ms.
    m_bNeedTimeOffset = m_uEntries > 0;
    if ( m_uEntries == 0 )
        m_fPackageTime = Mireo_Timers::GetNetworkTime();
}

// True means that nothing is left to do, even when the record had nothing new and no entry was
// written. Every false leaves the message to the caller.
bool NetMsg_Sender::Add( const Mireo_Message& xMessage )
{
    if ( xMessage.m_uFrom < MIREO_GUID_PLAYER_START || !Mireo_MessageHeader( xMessage ).CanTravel() )
        return false;

    Mireo_NetMsg* const pxType = Package::FindOrRegisterType( xMessage.GetMsgID(), xMessage.GetSubID() );
    if ( !pxType || !MIREO_VERIFY( xMessage.GetDataSize() == pxType->GetDataSize(),
                                   "netmsg data size and mireo message data size do not match. Full updates will be sent" ) )
        return false;

    const uint8_t* const pucData = xMessage.GetBytes().data();
    Mireo_NetMsg::SenderRecord& xRecord = FindOrAddRecord( *pxType, xMessage );
    // Asked before ChooseFields and TakeFullUpdateIfDue, which use up repeats and debts: those
    // would be lost with a refused message.
    if ( !CanTake( *pxType, xMessage ) )
    {
        NoteWholeMessage( *pxType, xRecord, xMessage );
        return false;
    }

    const NetMsg_FieldSet xChosen = ChooseFields( *pxType, xRecord, pucData );
    const bool bFull = TakeFullUpdateIfDue( xRecord, xChosen.any() );
    // Stores whether this call writes and fetches whether the last one did. Write, rest, write:
    // the third call finds false and marks its entry as was idle.
    const bool bWasIdle = !std::exchange( xRecord.m_bWroteLastTime, bFull || xChosen.any() );
    if ( !xRecord.m_bWroteLastTime )
        return true;

    WriteHeader( xMessage );
    if ( bFull )
        WriteAllFields( *pxType, pucData );
    else
        WriteChosenFields( *pxType, pucData, xChosen );
    WriteBit( bWasIdle );
    return true;
}

Mireo_NetMsg::SenderRecord& NetMsg_Sender::FindOrAddRecord( Mireo_NetMsg& xType, const Mireo_Message& xMessage )
{
    const auto [xAt, bIsNew] = xType.m_xSenderRecords.try_emplace( xMessage.m_uFrom );
    Mireo_NetMsg::SenderRecord& xRecord = xAt->second;
    if ( bIsNew )
    {
        std::ranges::copy( xMessage.GetBytes(), xRecord.m_aucLastSent.begin() );
        xRecord.m_uHeartbeatMSecs =
            RoundToMSecs( Mireo_Entity_System::GetHeartbeat( xType.GetMsgID(), xType.GetClassification() ) );
        // Already due, so the first entry is a full one, and the stagger moves the later ones. At
        // 10000 ms with a stagger of 300 and a heartbeat of 5000, it was due at 9700 and is due
        // again at 14700.
        xRecord.m_uNextFullUpdateMSecs = GetNetMsgMSecs() - AdvanceStagger( xType.GetDataSize() );
        xRecord.m_ucFullRepeatsOwed = NETMSG_REPEATS;
    }
    return xRecord;
}

// Records of 29 bytes count as 40, so four get the current step and the fifth moves on by 100 ms.
// After 2000 ms the steps begin again at 0, which makes 21 of them.
uint32_t NetMsg_Sender::AdvanceStagger( uint32_t uDataSize )
{
    m_uStaggerBytes += uDataSize + NETMSG_STAGGER_HEADER_BYTES;
    if ( m_uStaggerBytes >= NETMSG_STAGGER_BYTES )
    {
        m_uStaggerBytes = 0;
        m_uStaggerMSecs = m_uStaggerMSecs < NETMSG_STAGGER_MAX_MSECS ? m_uStaggerMSecs + NETMSG_STAGGER_STEP_MSECS : 0;
    }
    return m_uStaggerMSecs;
}

bool NetMsg_Sender::CanTake( const Mireo_NetMsg& xType, const Mireo_Message& xMessage )
{
    // Nothing reliable, for a package may be lost.
    return m_bOpen && !xMessage.m_bReliable && CheckRoom( xType ) &&
           std::ranges::all_of( xType.GetFields(), [&]( const Mireo_NetMsgField& xField ) {
               return xField.CanEncode( xMessage.GetBytes().data() );
           } );
}

// A full package is no fault: every level begins with some. It only costs bytes, which the log tells once a game.
bool NetMsg_Sender::CheckRoom( const Mireo_NetMsg& xType )
{
    // A byte for the index of each field.
    const size_t uMostBytes = xType.GetDataSize() + xType.GetFields().size() + NETMSG_ENTRY_OVERHEAD_BYTES;
    // Reckons with the longest entry, as the fields aren't chosen yet: 40 bytes in 12 fields may
    // need 62, which fit while the package holds 961 or less. A pending time offset counts as an
    // entry, so at 254 there is room for one more but not for both.
    const bool bHasRoom = m_xPacker.GetData().size() + uMostBytes < uMIREO_NETMSG_UPDATE_PACKAGE_MAX_SIZE &&
                          m_uEntries + m_bNeedTimeOffset < NETMSG_MAX_ENTRIES;
    if ( !bHasRoom && !std::exchange( m_bHasBeenFull, true ) )
        Mireo_DebugPrintf( "no room for update package\n" );
    return bHasRoom;
}

void NetMsg_Sender::WriteTimeOffset()
{
    constexpr uint32_t MAX_MSECS = ( 1u << Package::TIME_OFFSET_BITS ) - 1;
    const float fOffset = Mireo_Timers::GetNetworkTime() - m_fPackageTime;
    MIREO_ASSERT( fOffset >= 0.0f, "negative time offset" );
    if ( fOffset <= 0.0f )
        return;

    WriteBit( true );
    Mireo_MessageHeader::WriteMsgID( Package::TIME_OFFSET_ID, m_xPacker );
    m_xPacker.Pack( std::min( RoundToMSecs( fOffset ), MAX_MSECS ), Package::TIME_OFFSET_BITS );
    ++m_uEntries;
}

void NetMsg_Sender::WriteHeader( const Mireo_Message& xMessage )
{
    // Left until an entry follows, so a frame without changes costs no bits.
    if ( std::exchange( m_bNeedTimeOffset, false ) )
        WriteTimeOffset();

    const uint16_t usPlayerClass = Mireo_NetMsg_System::GetPlayerEntityClass();
    MIREO_ASSERT(
        usPlayerClass != MireoEntityClass_NotSet,
        "player entity classification not set. You need to call Mireo_NetMsg_System::SetPlayerEntityClassForProject()" );

    if ( WriteBit( xMessage.GetMsgID() != MIREO_MSG_CLIENTUPDATE ) )
        Mireo_MessageHeader::WriteMsgID( xMessage.GetMsgID(), m_xPacker );
    if ( WriteBit( xMessage.GetSubID() != usPlayerClass ) )
        Mireo_MessageHeader::WriteSubID( xMessage.GetSubID(), m_xPacker );

    const uint32_t uPlayer = xMessage.m_uFrom - MIREO_GUID_PLAYER_START;
    // The first 32 guids from MIREO_GUID_PLAYER_START on fit in five bits; the next one, with
    // uPlayer at 32, is written out.
    if ( WriteBit( uPlayer >= 1u << Package::PLAYER_BITS ) )
        Mireo_MessageHeader::WriteGuid( xMessage.m_uFrom, m_xPacker );
    else
        m_xPacker.Pack( uPlayer, Package::PLAYER_BITS );
    ++m_uEntries;
}

void NetMsg_Sender::WriteAllFields( const Mireo_NetMsg& xType, const uint8_t* pucData )
{
    m_xPacker.Pack( Package::FULL_UPDATE, Package::FIELD_INDEX_BITS );
    for ( const Mireo_NetMsgField& xField : xType.GetFields() )
        xField.Encode( pucData, m_xPacker );
}

void NetMsg_Sender::WriteChosenFields( const Mireo_NetMsg& xType, const uint8_t* pucData, NetMsg_FieldSet xChosen )
{
    for ( uint32_t uField = 0; uField < xType.GetFields().size(); ++uField )
    {
        if ( !xChosen[uField] )
            continue;
        m_xPacker.Pack( uField, Package::FIELD_INDEX_BITS );
        xType.GetFields()[uField].Encode( pucData, m_xPacker );
    }
    m_xPacker.Pack( Package::END_OF_FIELDS, Package::FIELD_INDEX_BITS );
}

bool NetMsg_Sender::WriteBit( bool bValue )
{
    m_xPacker.Pack( bValue, 1 );
    return bValue;
}

void NetMsg_Sender::Send()
{
    // Closes the package even when it is empty, so that the next Begin starts afresh.
    if ( !std::exchange( m_bOpen, false ) || m_uEntries == 0 )
        return;

    // On the stack, so that an empty pool can't lose it.
    m_xPacker.SetByte( 0, static_cast<uint8_t>( m_uEntries ) );
    Mireo_Message xPackage( MIREO_MSG_UPDATE_PACKAGE, 0, m_xPacker.GetData() );
    xPackage.m_uTo = MIREO_DEST_REMOTE_CLIENTS;
    xPackage.m_uFrom = MIREO_FROM_SERVER;
    xPackage.m_fSentTime = m_fPackageTime;
    Mireo_Network::SendMessage( &xPackage, false, false );
}
}

void Mireo_NetMsg_System::Initialise()
{
    MIREO_ASSERT( !s_xNetMsgSender, "system already initialised" );
    s_xNetMsgSender.emplace();
}

void Mireo_NetMsg_System::Shutdown()
{
    s_xNetMsgSender.reset();
    DeleteAllTypes();
}

void Mireo_NetMsg_System::DeleteAllTypes()
{
    Mireo_NetMsg::s_xRegistry.ForEach( []( Mireo_NetMsg& xType ) { delete &xType; } );
}

void Mireo_NetMsg_System::RemoveEntity( uint32_t uGuid )
{
    // An entity may have records in several types; erasing a guid that a type doesn't know does
    // nothing. Should the guid return, it starts with a new record and a full update.
    Mireo_NetMsg::s_xRegistry.ForEach( [uGuid]( Mireo_NetMsg& xType ) {
        xType.m_xSenderRecords.erase( uGuid );
        xType.m_xReceiverRecords.erase( uGuid );
    } );
}

void Mireo_NetMsg_System::BeginPackage()
{
    if ( s_xNetMsgSender )
        s_xNetMsgSender->Begin();
}

bool Mireo_NetMsg_System::AddUpdateMessage( const Mireo_Message* pxMessage )
{
    return s_xNetMsgSender && s_xNetMsgSender->Add( *pxMessage );
}

void Mireo_NetMsg_System::SendPackage()
{
    if ( s_xNetMsgSender )
        s_xNetMsgSender->Send();
}

void Mireo_NetMsg_System::OweFullUpdates()
{
    // Marks the debt and writes nothing. Each record pays when its next message is taken, even an
    // unchanged one; a refused message leaves the debt standing.
    Mireo_NetMsg::s_xRegistry.ForEach( []( Mireo_NetMsg& xType ) {
        for ( auto& [uGuid, xRecord] : xType.m_xSenderRecords )
            xRecord.m_bOwesFullUpdate = true;
    } );
}
