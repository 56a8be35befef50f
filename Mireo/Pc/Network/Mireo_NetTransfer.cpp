/*
 * Runs one request at a time through a curl easy handle inside a multi handle, moving only when
 * the owner calls Think. Start sets up the request and adds the easy handle; Think lets curl work,
 * OnReceived gathers the answer in m_xBody, and Finish takes the handle out and settles the state.
 * The easy handle is in the multi handle exactly while m_eState is STATE_BUSY. Both handles are
 * made by the first Start and live until the destructor, so that an open connection can be used
 * again.
 */
#include "Network/Mireo_NetTransfer.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"
#include "Network/Mireo_NetLink.h"
#include "Service/Service_Protocol.h"

#include <curl/curl.h>

#include <algorithm>

namespace
{
constexpr long NETTRANSFER_CONNECT_LIMIT_MS = 5000;

// The line was at fault, and may be better the next time.
constexpr CURLcode s_aeBrokenLine[] = {
    CURLE_COULDNT_RESOLVE_HOST, CURLE_COULDNT_CONNECT, CURLE_OPERATION_TIMEDOUT, CURLE_PARTIAL_FILE,
    CURLE_GOT_NOTHING,          CURLE_SEND_ERROR,      CURLE_RECV_ERROR
};
}

Mireo_NetTransfer::~Mireo_NetTransfer()
{
    // The easy handle must leave the multi handle before either is cleaned up. Both cleanups
    // accept null, so an object that was never started can go too.
    Stop();
    curl_easy_cleanup( m_pExchange );
    curl_multi_cleanup( m_pLines );
}

void Mireo_NetTransfer::Start( Order xOrder )
{
    // Must come before the new order moves in: curl still reads the old body straight out of
    // m_xOrder.
    Stop();
    m_xOrder = std::move( xOrder );
    m_xBody.clear();
    m_xLastHeard = std::chrono::steady_clock::now();
    if ( !m_pLines )
        m_pLines = curl_multi_init();
    if ( !m_pExchange )
        m_pExchange = curl_easy_init();

    // Drops the options of the last order, such as its POST body, but keeps open connections.
    // Whatever a request needs must therefore be set again below.
    curl_easy_reset( m_pExchange );
    curl_easy_setopt( m_pExchange, CURLOPT_URL, m_xOrder.m_xAddress.c_str() );
    curl_easy_setopt( m_pExchange, CURLOPT_PROTOCOLS_STR, "https" );
    curl_easy_setopt( m_pExchange, CURLOPT_HTTP_VERSION, static_cast<long>( CURL_HTTP_VERSION_1_1 ) );
    curl_easy_setopt( m_pExchange, CURLOPT_FAILONERROR, 1L );
    curl_easy_setopt( m_pExchange, CURLOPT_CONNECTTIMEOUT_MS, NETTRANSFER_CONNECT_LIMIT_MS );
    curl_easy_setopt( m_pExchange, CURLOPT_TIMEOUT_MS, m_xOrder.m_bEndless ? 0L : static_cast<long>( m_xOrder.m_iTimeLimitMs ) );
    curl_easy_setopt( m_pExchange, CURLOPT_NOSIGNAL, 1L );
    curl_easy_setopt( m_pExchange, CURLOPT_QUICK_EXIT, 1L ); // else dropping it waits for a name that is still looked up
    curl_easy_setopt( m_pExchange, CURLOPT_WRITEFUNCTION, &OnReceived );
    curl_easy_setopt( m_pExchange, CURLOPT_WRITEDATA, this );
    if ( Mireo_NetLink::IsServiceOnThisMachine() )
        curl_easy_setopt( m_pExchange, CURLOPT_PROXY, "" );
    if ( !m_xOrder.m_xBody.empty() )
    {
        // curl doesn't copy the body, which stays in m_xOrder until the next Start. Without the
        // size curl would measure it as a C string and stop at a zero byte.
        curl_easy_setopt( m_pExchange, CURLOPT_POSTFIELDSIZE, static_cast<long>( m_xOrder.m_xBody.size() ) );
        curl_easy_setopt( m_pExchange, CURLOPT_POSTFIELDS, m_xOrder.m_xBody.c_str() );
    }
    SetTrust();
    curl_multi_add_handle( m_pLines, m_pExchange );
    m_eState = STATE_BUSY;
}

// Either the service's own key or a good certificate: never neither.
void Mireo_NetTransfer::SetTrust()
{
    const std::string xKey = Mireo_Os::GetSetting( "OnlineServiceKey" );
    if ( xKey.empty() )
        return;
    curl_easy_setopt( m_pExchange, CURLOPT_PINNEDPUBLICKEY, xKey.c_str() );
    curl_easy_setopt( m_pExchange, CURLOPT_SSL_VERIFYPEER, 0L );
    curl_easy_setopt( m_pExchange, CURLOPT_SSL_VERIFYHOST, 0L );
}

void Mireo_NetTransfer::Stop()
{
    if ( m_eState == STATE_BUSY )
        curl_multi_remove_handle( m_pLines, m_pExchange );
    m_eState = STATE_IDLE;
}

Mireo_NetTransfer::State Mireo_NetTransfer::Think()
{
    if ( m_eState != STATE_BUSY )
        return m_eState;
    int iRunning = 0;
    curl_multi_perform( m_pLines, &iRunning );
    int iLeft = 0;
    // One message is enough, as there is one transfer. Its result is passed by value because
    // removing the handle in Finish may invalidate the message.
    if ( const CURLMsg* const pxMessage = curl_multi_info_read( m_pLines, &iLeft ) )
        return Finish( pxMessage->data.result );

    // Tested after curl has worked, so that bytes which were already waiting renew m_xLastHeard
    // first.
    constexpr std::chrono::seconds SILENCE( Service_Protocol::STREAM_SILENCE_S );
    if ( m_xOrder.m_bEndless && std::chrono::steady_clock::now() - m_xLastHeard > SILENCE )
        return Finish( CURLE_OPERATION_TIMEDOUT );
    return m_eState;
}

Mireo_NetTransfer::State Mireo_NetTransfer::Finish( int iResult )
{
    curl_multi_remove_handle( m_pLines, m_pExchange );
    m_eState = iResult == CURLE_OK ? STATE_DONE : STATE_FAILED;
    // A success isn't in the list and so clears the flag. A status of 503 isn't either: there
    // IsPutOff is true and IsLineBroken false.
    m_bLineBroken = std::ranges::find( s_aeBrokenLine, iResult ) != std::end( s_aeBrokenLine );
    if ( m_eState == STATE_FAILED )
        Mireo_DebugPrintf( "online service: %s\n", curl_easy_strerror( static_cast<CURLcode>( iResult ) ) );
    return m_eState;
}

void Mireo_NetTransfer::Wait( int iMilliseconds )
{
    if ( m_eState == STATE_BUSY )
        curl_multi_poll( m_pLines, nullptr, 0, iMilliseconds, nullptr );
}

// curl calls this from within Think. Taking fewer bytes than offered makes curl fail the transfer:
// with 1,048,000 bytes held, 1,000 more would pass the 1,048,576 allowed. Bytes that the caller
// has taken out no longer count.
size_t Mireo_NetTransfer::OnReceived( char* pcData, size_t uSize, size_t uCount, void* pThis )
{
    auto& xThis = *static_cast<Mireo_NetTransfer*>( pThis );
    const size_t uBytes = uSize * uCount;
    if ( xThis.m_xBody.size() + uBytes > MAX_BODY )
        return 0; // ends it
    xThis.m_xBody.append( pcData, uBytes );
    xThis.m_xLastHeard = std::chrono::steady_clock::now();
    return uBytes;
}

bool Mireo_NetTransfer::IsPutOff() const
{
    constexpr long TOO_MANY_REQUESTS = 429, SERVICE_UNAVAILABLE = 503;
    long lStatus = 0;
    // The status can still be read after Finish, since the easy handle is kept and reset only by
    // the next Start.
    if ( m_eState == STATE_FAILED )
        curl_easy_getinfo( m_pExchange, CURLINFO_RESPONSE_CODE, &lStatus );
    return lStatus == TOO_MANY_REQUESTS || lStatus == SERVICE_UNAVAILABLE;
}

int64_t Mireo_NetTransfer::GetReceived() const
{
    return static_cast<int64_t>( m_xBody.size() );
}

int64_t Mireo_NetTransfer::GetTotal() const
{
    curl_off_t lTotal = -1;
    if ( m_pExchange )
        curl_easy_getinfo( m_pExchange, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &lTotal );
    return lTotal;
}
