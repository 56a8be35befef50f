#pragma once

// What entities, systems and machines say to each other. A message comes from Mireo_Network's pool, or stands on the stack when
// it only borrows its data. A received one may have any size and content: take its data with Read.

#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Types.h"
#include "Network/Mireo_MsgID.h"

#include <span>

// The record of a message is a field of Mireo_RecordCursor. Update records, whose members are replicated by their offsets, have
// no list of fields and travel as they lie in memory: they must hold neither pointers nor padding.
template <class T>
concept Mireo_ListedRecord = Mireo_PlainField<T> || requires( T xRecord, Mireo_RecordCursor xCursor )
{
    xRecord.Fields( xCursor );
};

class Mireo_Message
{
public:
    Mireo_Message() = default;
    explicit Mireo_Message( uint16_t usMsgID, uint16_t usSubID = 0, std::span<const uint8_t> aucBorrowed = {} )
        : m_usMsgID( usMsgID ), m_usSubID( usSubID ), m_aucData( aucBorrowed )
    {
    }

    uint16_t GetMsgID() const { return m_usMsgID; }
    uint16_t GetSubID() const { return m_usSubID; }
    uint32_t GetDataSize() const { return static_cast<uint32_t>( m_aucData.size() ); }
    std::span<const uint8_t> GetBytes() const { return m_aucData; }
    void* GetData();                                    // for writing; reports a block that the message does not own
    void CopyData( std::span<const uint8_t> aucBytes ); // into its own data

    Mireo_RecordCursor GetReader() const { return Mireo_RecordCursor::Reader( m_aucData ); }
    Mireo_RecordCursor GetWriter() { return Mireo_RecordCursor::Writer( GetData(), m_bAllocatedOwnData ? GetDataSize() : 0 ); }

    // False when the data is not exactly one such record, or when a listed float is not finite.
    template <class Record> [[nodiscard]] bool Read( Record& xRecord ) const;
    template <class Record> void Write( const Record& xRecord ); // into its own data, which must be large enough
    template <class Record> static uint32_t GetRecordSize( const Record& xRecord );

    uint32_t m_uTo = MIREO_GUID_UNREGISTERED; // a Mireo_MsgDestination or a GUID
    uint32_t m_uFrom = MIREO_GUID_UNREGISTERED;
    float m_fSentTime = 0.0f; // seconds of the network clock
    int m_iSourceMachine = 0; // on a server: the machine that it came from, which no peer can forge
    bool m_bReliable = false;

private:
    friend class Mireo_MessagePool;

    template <class Record> static void WriteRecord( Mireo_RecordCursor& xCursor, const Record& xRecord );

    bool m_bAllocatedOwnData = false;
    uint16_t m_usMsgID = MIREO_MSG_NONE;
    uint16_t m_usSubID = 0;
    std::span<const uint8_t> m_aucData;
};

template <class Record> bool Mireo_Message::Read( Record& xRecord ) const
{
    Mireo_RecordCursor xReader = GetReader();
    if constexpr ( Mireo_ListedRecord<Record> )
    {
        xReader.Field( xRecord );
    }
    else
    {
        static_assert( std::is_trivially_copyable_v<Record> );
        xReader.Bytes( &xRecord, sizeof( Record ) );
    }
    return !xReader.HasFailed() && !xReader.HasReadNonFinite() && xReader.GetBytesLeft() == 0;
}

template <class Record> void Mireo_Message::Write( const Record& xRecord )
{
    Mireo_RecordCursor xWriter = GetWriter();
    WriteRecord( xWriter, xRecord );
}

template <class Record> uint32_t Mireo_Message::GetRecordSize( const Record& xRecord )
{
    Mireo_RecordCursor xMeter = Mireo_RecordCursor::Meter();
    WriteRecord( xMeter, xRecord );
    return xMeter.GetPosition();
}

template <class Record> void Mireo_Message::WriteRecord( Mireo_RecordCursor& xCursor, const Record& xRecord )
{
    if constexpr ( Mireo_ListedRecord<Record> )
    {
        xCursor.Write( xRecord );
    }
    else
    {
        static_assert( std::is_trivially_copyable_v<Record> && !std::is_pointer_v<Record> );
        xCursor.Bytes( const_cast<Record*>( &xRecord ), sizeof( Record ) );
    }
}
