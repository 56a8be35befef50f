#pragma once

// The description of one kind of update record, so that it can travel field by field (see Mireo_NetMsg_System). Host and client
// register the same one, when the entity system's hook is first asked for it:
//
//     Mireo_NetMsg* pxType = new Mireo_NetMsg( MIREO_MSG_CLIENTUPDATE, usClassification, 2, sizeof( Record ) );
//     pxType->Register( &Record::m_xPosition, Mireo_Threshold_Magnitude, 0.01f );
//     pxType->Register( &Record::m_auSeats, Mireo_Threshold_AnyChange );    // each element of an array is a field
//     pxType->EndRegistration();
//
// From then on it belongs to the registry, until Mireo_NetMsg_System::DeleteAllTypes. Mistakes are reported, and a field that
// can't be used is left out. Bytes outside all fields arrive as 0. Main thread only.

#include "Core/Mireo_HashedList.h"
#include "Core/Mireo_Maths.h"
#include "Network/Mireo_NetMsgField.h"

#include <array>
#include <span>
#include <unordered_map>

// The field type that sends a member just as it is.
// clang-format off
template <class T> inline constexpr Mireo_FieldType Mireo_FieldTypeOf         = NUM_MIREO_NETMSG_FIELD_TYPES;
template <> inline constexpr Mireo_FieldType Mireo_FieldTypeOf<int8_t>         = Mireo_FieldType_char;
template <> inline constexpr Mireo_FieldType Mireo_FieldTypeOf<uint8_t>        = Mireo_FieldType_uchar;
template <> inline constexpr Mireo_FieldType Mireo_FieldTypeOf<int16_t>        = Mireo_FieldType_short;
template <> inline constexpr Mireo_FieldType Mireo_FieldTypeOf<uint16_t>       = Mireo_FieldType_ushort;
template <> inline constexpr Mireo_FieldType Mireo_FieldTypeOf<int32_t>        = Mireo_FieldType_int;
template <> inline constexpr Mireo_FieldType Mireo_FieldTypeOf<uint32_t>       = Mireo_FieldType_uint;
template <> inline constexpr Mireo_FieldType Mireo_FieldTypeOf<float>          = Mireo_FieldType_float;
template <> inline constexpr Mireo_FieldType Mireo_FieldTypeOf<Mireo_Vector_3> = Mireo_FieldType_Vector_3;
template <> inline constexpr Mireo_FieldType Mireo_FieldTypeOf<Mireo_Euler_3>  = Mireo_FieldType_Euler_3;
template <> inline constexpr Mireo_FieldType Mireo_FieldTypeOf<Mireo_Quat>     = Mireo_FieldType_Quat;
// clang-format on

class Mireo_NetMsg
{
public:
    static constexpr uint32_t uMAX_FIELDID = 29;    // the most fields
    static constexpr uint32_t uMAX_DATA_SIZE = 255; // bytes, and one more for each field

    using Data = std::array<uint8_t, uMAX_DATA_SIZE>;

    // What a server remembers of one entity.
    struct SenderRecord
    {
        Data m_aucLastSent = {};
        std::array<uint8_t, uMAX_FIELDID> m_aucRepeatsOwed = {};
        uint32_t m_uNextFullUpdateMSecs = 0;
        uint32_t m_uHeartbeatMSecs = 0;
        bool m_bWroteLastTime = true;
        bool m_bOwesFullUpdate = false;  // a reliable message has gone past the clients' copies: even its least change counts
        uint8_t m_ucFullRepeatsOwed = 0; // the first may be lost, and changes mean nothing to who hasn't had one
    };

    // ---- Registration ----

    // Classification 0 stands for all that have no type of their own.
    Mireo_NetMsg( uint16_t usMsgID, uint16_t usClassification, uint32_t uFields, uint32_t uDataSize );
    ~Mireo_NetMsg();
    Mireo_NetMsg( const Mireo_NetMsg& ) = delete;
    Mireo_NetMsg& operator=( const Mireo_NetMsg& ) = delete;

    // In the order of their offsets. The first takes type, place, size and count from the member.
    template <class Record, class Member>
    void Register( Member Record::*pMember, Mireo_ThresholdType eThreshold, float fThreshold = 0.0f );
    void RegisterField( Mireo_FieldType eType, uint32_t uOffset, uint32_t uStorageBits, uint32_t uCount,
                        Mireo_ThresholdType eThreshold, float fThreshold = 0.0f );
    void RegisterBitField( Mireo_FieldType eType, uint32_t uOffset, uint32_t uStorageBits, uint32_t uSentBits, uint32_t uCount,
                           Mireo_ThresholdType eThreshold, float fThreshold = 0.0f );
    void RegisterCompressedFloatField( Mireo_FieldType eType, uint32_t uOffset, uint32_t uStorageBits, uint32_t uSentBits,
                                       float fMinValue, float fMaxValue, uint32_t uCount, Mireo_ThresholdType eThreshold,
                                       float fThreshold = 0.0f );
    uint32_t EndRegistration(); // where the last field ends, rounded up to a multiple of 4

    // ---- Questions ----

    static Mireo_NetMsg* FindNetMsgObject( uint16_t usMsgID, uint16_t usClassification );

    uint16_t GetMsgID() const { return m_usMsgID; }
    uint16_t GetClassification() const { return m_usClassification; }
    uint32_t GetGuid() const { return MakeKey( m_usMsgID, m_usClassification ); } // its key in the registry
    uint32_t GetDataSize() const { return m_uDataSize; }
    std::span<const Mireo_NetMsgField> GetFields() const { return m_axFields; }
    const Mireo_NetMsgField* GetField( uint32_t uIndex ) const; // null, with a report, when there is none

    // ---- For Mireo_NetMsg_System ----

    static inline Mireo_HashedList<Mireo_NetMsg, 4> s_xRegistry;

    // By the entity's GUID.
    std::unordered_map<uint32_t, SenderRecord> m_xSenderRecords;
    std::unordered_map<uint32_t, Data> m_xReceiverRecords;

private:
    static uint32_t MakeKey( uint16_t usMsgID, uint16_t usClassification )
    {
        return uint32_t{ usMsgID } << 16 | usClassification;
    }

    void AddFields( Mireo_NetMsgField xField, uint32_t uCount );

    static inline uint32_t s_uMaxFields = 0; // that the open registration has announced

    uint16_t m_usMsgID;
    uint16_t m_usClassification;
    uint32_t m_uDataSize; // every field lies within it
    std::vector<Mireo_NetMsgField> m_axFields;
};

template <class Record, class Member>
void Mireo_NetMsg::Register( Member Record::*pMember, Mireo_ThresholdType eThreshold, float fThreshold )
{
    using Element = std::remove_all_extents_t<Member>;
    static_assert( Mireo_FieldTypeOf<Element> != NUM_MIREO_NETMSG_FIELD_TYPES, "no field type sends such a member" );

    const Record xRecord{};
    const auto iOffset = reinterpret_cast<const char*>( &( xRecord.*pMember ) ) - reinterpret_cast<const char*>( &xRecord );
    RegisterField( Mireo_FieldTypeOf<Element>, static_cast<uint32_t>( iOffset ), sizeof( Element ) * uMIREO_NETMSG_BITS_PER_BYTE,
                   sizeof( Member ) / sizeof( Element ), eThreshold, fThreshold );
}
