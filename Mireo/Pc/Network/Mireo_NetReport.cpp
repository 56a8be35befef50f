/*
 * Turns a report into a datagram and back. Report_Fields walks the fixed part for both directions,
 * so a change of order there changes writer and reader together; the keys follow as a list in the
 * form of the server query.
 */
#include "Network/Mireo_NetReport.h"

#include "Core/Mireo_RecordCursor.h"

namespace
{
constexpr uint16_t REPORT_MARK = 0xFDFE;

void Report_Fields( Mireo_NetReport& xReport, Mireo_RecordCursor& xRecord )
{
    // A writer sends this value. A reader overwrites it with what came in, so only then can the
    // comparison fail.
    uint16_t usMark = REPORT_MARK;
    xRecord.Field( usMark );
    if ( usMark != REPORT_MARK )
        xRecord.Fail();
    xRecord.Field( xReport.m_eKind, xReport.m_uToken, xReport.m_uNumber, xReport.m_xAddress.m_uIP, xReport.m_xAddress.m_usPort );
}
}

std::vector<uint8_t> Mireo_NetReport::Write() const
{
    std::vector<uint8_t> aucDatagram;
    Mireo_RecordCursor xWriter = Mireo_RecordCursor::Writer( aucDatagram );
    // The shared field list needs an object that it may change, which a const method doesn't have.
    Mireo_NetReport xCopy = *this;
    Report_Fields( xCopy, xWriter );
    Mireo_NetQuery::AppendKeys( aucDatagram, Mireo_NetQuery::MAX_SIZE, m_axKeys );
    return aucDatagram;
}

std::optional<Mireo_NetReport> Mireo_NetReport::Read( Mireo_NetQuery::Bytes aucDatagram )
{
    Mireo_NetReport xReport;
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucDatagram );
    Report_Fields( xReport, xReader );
    std::optional<Mireo_NetQuery::Keys> xKeys;
    if ( !xReader.HasFailed() )
        xKeys = Mireo_NetQuery::ReadKeys( aucDatagram.subspan( xReader.GetPosition() ) );
    if ( !xKeys )
        return std::nullopt;
    xReport.m_axKeys = std::move( *xKeys );
    return xReport;
}

uint32_t Mireo_NetReport::GetDigest( Mireo_NetQuery::Bytes aucReport )
{
    // The product wraps at 32 bits, as the hash wants it. For no bytes this start value is the
    // digest.
    uint32_t uDigest = 2166136261; // FNV-1a
    for ( const uint8_t ucByte : aucReport )
        uDigest = ( uDigest ^ ucByte ) * 16777619;
    return uDigest;
}
