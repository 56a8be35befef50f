/*
 * Turns a negotiation message into a datagram and back. Both directions run through one list of
 * fields, so the order written and the order read can't drift apart.
 */
#include "Network/Mireo_NatMessage.h"

#include "Core/Mireo_RecordCursor.h"

namespace
{
void NatMessage_Fields( Mireo_NatMessage& xMessage, Mireo_RecordCursor& xRecord )
{
    // When reading, Field overwrites uc, and any byte that differs from the expected one fails the
    // record.
    for ( const char c : std::string_view( Mireo_NatMessage::FIRST_BYTES ) )
    {
        uint8_t uc = static_cast<uint8_t>( c );
        xRecord.Field( uc );
        if ( uc != static_cast<uint8_t>( c ) )
            xRecord.Fail();
    }
    xRecord.Field( xMessage.m_eStep, xMessage.m_uCookie, xMessage.m_uToken, xMessage.m_xAddress.m_uIP,
                   xMessage.m_xAddress.m_usPort );
}
}

std::vector<uint8_t> Mireo_NatMessage::Write() const
{
    std::vector<uint8_t> aucDatagram;
    Mireo_RecordCursor xWriter = Mireo_RecordCursor::Writer( aucDatagram );
    // Field needs something it can write to, so this const method hands it a copy.
    Mireo_NatMessage xCopy = *this;
    NatMessage_Fields( xCopy, xWriter );
    return aucDatagram;
}

std::optional<Mireo_NatMessage> Mireo_NatMessage::Read( std::span<const uint8_t> aucDatagram )
{
    Mireo_NatMessage xMessage{};
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucDatagram );
    NatMessage_Fields( xMessage, xReader );
    // Bytes left over are refused as well as missing ones: the length must match exactly.
    return xReader.HasFailed() || xReader.GetBytesLeft() > 0 ? std::nullopt : std::optional( xMessage );
}
