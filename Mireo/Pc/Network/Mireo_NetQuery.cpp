/*
 * Writes and reads the datagrams of a server query, and the list of zero-ended keys and values
 * behind their header. One field list serves the header in both directions. A question is padded
 * to full size because WriteAnswer takes its room from the question's length, and ReadAnswer gives
 * nothing unless mark, kind, size and texts all pass. The list functions also work alone, behind
 * other headers.
 */
#include "Network/Mireo_NetQuery.h"

#include "Core/Mireo_RecordCursor.h"

#include <string_view>

namespace
{
enum NetQuery_Kind : uint8_t
{
    NETQUERY_QUESTION = 'Q',
    NETQUERY_ANSWER = 'R'
};

struct NetQuery_Header
{
    void Fields( Mireo_RecordCursor& xRecord )
    {
        xRecord.Field( m_usMark );
        xRecord.Field( m_eKind );
        xRecord.Field( m_uNumber );
    }
    bool Is( NetQuery_Kind eKind ) const { return m_usMark == MARK && m_eKind == eKind; }

    static constexpr uint16_t MARK = 0xFDFE;
    uint16_t m_usMark = MARK;
    NetQuery_Kind m_eKind;
    uint32_t m_uNumber = 0;
};

// UTF-8 as the game's texts have it, in sequences of up to three bytes.
bool IsText( std::string_view xText )
{
    int iFollowing = 0;
    for ( const char c : xText )
    {
        const auto uc = static_cast<uint8_t>( c );
        const bool bFollows = ( uc & 0xC0 ) == 0x80;
        // A following byte must come exactly when one is expected, and lead bytes of four-byte
        // sequences are refused.
        if ( bFollows != ( iFollowing > 0 ) || uc >= 0xF0 )
            return false;
        // For E2 82 AC the count goes 2, 1, 0.
        iFollowing = bFollows ? iFollowing - 1 : uc >= 0xE0 ? 2 : uc >= 0xC0 ? 1 : 0;
    }
    // A text that stops in the middle of a sequence is no text.
    return iFollowing == 0;
}

// Needs a zero byte in xRest, which ReadKeys makes sure of by testing the last one. Without it
// uEnd + 1 would wrap to 0, and nothing would be removed.
std::string_view TakeText( std::string_view& xRest )
{
    const size_t uEnd = xRest.find( '\0' );
    const std::string_view xText = xRest.substr( 0, uEnd );
    xRest.remove_prefix( uEnd + 1 );
    return xText;
}
}

std::string Mireo_NetQuery::EncodeText( std::u16string_view xText )
{
    std::string xBytes;
    for ( const char16_t wc : xText )
    {
        if ( wc < 0x80 )
        {
            xBytes += static_cast<char>( wc );
            continue;
        }
        if ( wc < 0x800 )
        {
            // For 0xE4 this gives C3, and the shared last step below gives A4.
            xBytes += static_cast<char>( 0xC0 | wc >> 6 );
        }
        else
        {
            // For 0x20AC the three bytes are E2, 82 and AC.
            xBytes += static_cast<char>( 0xE0 | wc >> 12 );
            xBytes += static_cast<char>( 0x80 | ( wc >> 6 & 0x3F ) );
        }
        xBytes += static_cast<char>( 0x80 | ( wc & 0x3F ) );
    }
    return xBytes;
}

std::vector<uint8_t> Mireo_NetQuery::WriteQuestion( uint32_t uNumber )
{
    std::vector<uint8_t> aucQuestion;
    Mireo_RecordCursor::Writer( aucQuestion ).Write( NetQuery_Header{ .m_eKind = NETQUERY_QUESTION, .m_uNumber = uNumber } );
    // The added bytes are zeros. They buy room for the answer, which may not be longer than the
    // question.
    aucQuestion.resize( MAX_SIZE );
    return aucQuestion;
}

std::vector<uint8_t> Mireo_NetQuery::WriteAnswer( Bytes aucQuestion, uint32_t uInstance, const Keys& axKeys )
{
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucQuestion );
    const auto xQuestion = xReader.Read<NetQuery_Header>();
    // A question of 200 bytes leaves 200 for the whole answer, header and instance included.
    const size_t uRoom = std::min( aucQuestion.size(), MAX_SIZE );
    std::vector<uint8_t> aucAnswer;
    Mireo_RecordCursor xWriter = Mireo_RecordCursor::Writer( aucAnswer );
    xWriter.Write( NetQuery_Header{ .m_eKind = NETQUERY_ANSWER, .m_uNumber = xQuestion.m_uNumber } );
    xWriter.Write( uInstance );
    // Tested after the fixed part is written, for only then is it known whether that much fits
    // into the room.
    if ( xReader.HasFailed() || !xQuestion.Is( NETQUERY_QUESTION ) || aucAnswer.size() > uRoom )
        return {};

    AppendKeys( aucAnswer, uRoom, axKeys );
    return aucAnswer;
}

void Mireo_NetQuery::AppendKeys( std::vector<uint8_t>& aucDatagram, size_t uMaxSize, const Keys& axKeys )
{
    for ( const auto& [xKey, xValue] : axKeys )
    {
        // The 2 are the zero ends of key and value. The list stops at the first pair that doesn't
        // fit, even if a later, shorter one would.
        if ( aucDatagram.size() + xKey.size() + xValue.size() + 2 > uMaxSize )
            break;
        // Copies up to the first zero, so a zero inside a text cuts it short instead of shifting
        // all later keys and values.
        for ( const char* const szText : { xKey.c_str(), xValue.c_str() } )
            aucDatagram.insert( aucDatagram.end(), szText, szText + std::strlen( szText ) + 1 );
    }
}

std::optional<Mireo_NetQuery::Answer> Mireo_NetQuery::ReadAnswer( Bytes aucDatagram )
{
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucDatagram );
    const auto xHeader = xReader.Read<NetQuery_Header>();
    // Braces evaluate from left to right, so the instance is read after the header and before
    // GetPosition is asked below.
    Answer xAnswer{ xHeader.m_uNumber, xReader.Read<uint32_t>(), {} };
    if ( xReader.HasFailed() || !xHeader.Is( NETQUERY_ANSWER ) || aucDatagram.size() > MAX_SIZE )
        return std::nullopt;

    const std::optional<Keys> xKeys = ReadKeys( aucDatagram.subspan( xReader.GetPosition() ) );
    if ( !xKeys )
        return std::nullopt;
    xAnswer.m_xKeys = { xKeys->begin(), xKeys->end() };
    return xAnswer;
}

std::optional<Mireo_NetQuery::Keys> Mireo_NetQuery::ReadKeys( Bytes aucTexts )
{
    Keys axKeys;
    std::string_view xRest( reinterpret_cast<const char*>( aucTexts.data() ), aucTexts.size() );
    // An empty list is valid. Otherwise the last byte must be zero, which TakeText relies on.
    if ( ( !xRest.empty() && xRest.back() != 0 ) || !IsText( xRest ) )
        return std::nullopt;
    while ( !xRest.empty() )
    {
        const std::string_view xKey = TakeText( xRest );
        // A key without a value spoils the whole list: "a", "b", "c" gives the pair a and b, then
        // c stands alone.
        if ( xRest.empty() )
            return std::nullopt;
        axKeys.emplace_back( xKey, TakeText( xRest ) );
    }
    return axKeys;
}
