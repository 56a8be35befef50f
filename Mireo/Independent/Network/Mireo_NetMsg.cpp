/*
 * Builds the descriptions by which update records are cut into fields, and finds them again by
 * message id and classification. The constructor puts the type into the registry at once and
 * announces its number of fields; the Register functions go through AddFields, which appends one
 * field per array element; EndRegistration compares the result with the announcement. Since
 * s_uMaxFields is shared by all types, one registration must be ended before the next is opened.
 */
#include "Network/Mireo_NetMsg.h"

namespace
{
constexpr uint16_t NETMSG_ANY_CLASSIFICATION = 0;
constexpr uint32_t NETMSG_RECORD_ALIGNMENT = 4;
}

Mireo_NetMsg::Mireo_NetMsg( uint16_t usMsgID, uint16_t usClassification, uint32_t uFields, uint32_t uDataSize )
    : m_usMsgID( usMsgID ), m_usClassification( usClassification ), m_uDataSize( uDataSize )
{
    // Then no message fits the type, and all go whole.
    if ( !MIREO_VERIFY( uDataSize + uFields <= uMAX_DATA_SIZE, "message is too big to be registered" ) ||
         !MIREO_VERIFY( uFields <= uMAX_FIELDID, "too many fields" ) )
        m_uDataSize = 0;

    MIREO_ASSERT( s_uMaxFields == 0, "registration already in progress" );
    s_uMaxFields = std::min( uFields, uMAX_FIELDID );
    m_axFields.reserve( s_uMaxFields );
    s_xRegistry.Add( this );
}

Mireo_NetMsg::~Mireo_NetMsg()
{
    s_xRegistry.Remove( this );
}

void Mireo_NetMsg::RegisterField( Mireo_FieldType eType, uint32_t uOffset, uint32_t uStorageBits, uint32_t uCount,
                                  Mireo_ThresholdType eThreshold, float fThreshold )
{
    // The types from CompressedFloat on also need sent bits or a range, which this function can't
    // take.
    if ( !MIREO_VERIFY( eType < Mireo_FieldType_CompressedFloat || eType >= NUM_MIREO_NETMSG_FIELD_TYPES, "invalid case" ) )
        return;

    // Vectors are compared by squared distance, so a threshold of 0.01 is kept as 0.0001. Euler
    // angles are compared axis by axis and keep theirs.
    const bool bIsDistance = eType == Mireo_FieldType_Vector_3 || eType == Mireo_FieldType_CompressedPosition;
    AddFields( { eType, uOffset, uStorageBits, uStorageBits, eThreshold, bIsDistance ? fThreshold * fThreshold : fThreshold },
               uCount );
}

void Mireo_NetMsg::RegisterBitField( Mireo_FieldType eType, uint32_t uOffset, uint32_t uStorageBits, uint32_t uSentBits,
                                     uint32_t uCount, Mireo_ThresholdType eThreshold, float fThreshold )
{
    if ( MIREO_VERIFY( eType == Mireo_FieldType_uint_bits || eType == Mireo_FieldType_int_bits, "invaild field type" ) )
        AddFields( { eType, uOffset, uStorageBits, uSentBits, eThreshold, fThreshold }, uCount );
}

void Mireo_NetMsg::RegisterCompressedFloatField( Mireo_FieldType eType, uint32_t uOffset, uint32_t uStorageBits,
                                                 uint32_t uSentBits, float fMinValue, float fMaxValue, uint32_t uCount,
                                                 Mireo_ThresholdType eThreshold, float fThreshold )
{
    if ( MIREO_VERIFY( eType == Mireo_FieldType_CompressedFloat, "invalid field type" ) )
        AddFields( { eType, uOffset, uStorageBits, uSentBits, eThreshold, fThreshold, fMinValue, fMaxValue }, uCount );
}

void Mireo_NetMsg::AddFields( Mireo_NetMsgField xField, uint32_t uCount )
{
    if ( !MIREO_VERIFY( uCount > 0, "invalid array size" ) || !xField.Validate() )
        return;

    // An array of three uint16_t at offset 4 becomes fields at 4, 6 and 8. Only the offset
    // differs, so one Validate does for all. When an element doesn't fit, those before it stay
    // registered.
    for ( ; uCount > 0; --uCount, xField.m_uOffset = xField.GetEnd() )
    {
        // The offset is tested by itself because GetEnd could wrap round: 0xFFFFFFFC plus 4 bytes
        // gives 0, which would pass as inside.
        if ( !MIREO_VERIFY( m_axFields.size() < s_uMaxFields, "too many fields registered" ) ||
             !MIREO_VERIFY( xField.m_uOffset < m_uDataSize && xField.GetEnd() <= m_uDataSize, "field lies outside the data" ) )
            return;
        m_axFields.push_back( xField );
    }
}

uint32_t Mireo_NetMsg::EndRegistration()
{
    MIREO_ASSERT( m_axFields.size() == s_uMaxFields, "didn't register all fields" );
    s_uMaxFields = 0;

    // The last field ends furthest only if they were registered in the order of their offsets.
    const uint32_t uEnd = m_axFields.empty() ? 0 : m_axFields.back().GetEnd();
    // An end of 10 gives 13 / 4 * 4 = 12. A record of a single byte gives 4 though its size is 1,
    // hence the exception below.
    const uint32_t uRounded = ( uEnd + NETMSG_RECORD_ALIGNMENT - 1 ) / NETMSG_RECORD_ALIGNMENT * NETMSG_RECORD_ALIGNMENT;
    MIREO_ASSERT( uRounded == m_uDataSize || ( uEnd == 1 && m_uDataSize == 1 ),
                  "data offsets and struct size do not match. didn't register all data in struct?" );
    return uRounded;
}

Mireo_NetMsg* Mireo_NetMsg::FindNetMsgObject( uint16_t usMsgID, uint16_t usClassification )
{
    Mireo_NetMsg* const pxType = s_xRegistry.FindObject( MakeKey( usMsgID, usClassification ) );
    return pxType ? pxType : s_xRegistry.FindObject( MakeKey( usMsgID, NETMSG_ANY_CLASSIFICATION ) );
}

const Mireo_NetMsgField* Mireo_NetMsg::GetField( uint32_t uIndex ) const
{
    return MIREO_VERIFY( uIndex < m_axFields.size(), "invalid field index" ) ? &m_axFields[uIndex] : nullptr;
}
