/*
 * Downloads one https address at a time and keeps the body in a block on the online heap.
 * StartDownload hands the address to the transfer, Update drives it once a frame, and when it ends
 * the result is fixed and the body copied out for GetData. All of it shares s_xHTTP, whose
 * transfer exists exactly while the class is initialised. The block has a raw pointer, so each
 * path that replaces or drops it goes through FreeData.
 */
#include "Multiplayer/Mireo_GameSpy_HTTP.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"
#include "Network/Mireo_GameSpy.h"
#include "Network/Mireo_NetLink.h"
#include "Network/Mireo_NetTransfer.h"

#include <cstring>
#include <memory>

namespace
{
constexpr int HTTP_TIME_LIMIT_MS = 15000;
constexpr float HTTP_UNKNOWN_PROGRESS = -1.0f;

struct HTTP_State
{
    std::unique_ptr<Mireo_NetTransfer> m_pxTransfer; // while it is initialised
    bool m_bGetInProgress = false;
    int m_iResult = Mireo_GameSpy_HTTP::RESULT_DONE;
    float m_fProgress = 0.0f;
    char* m_pcData = nullptr; // on the online heap
    uint32_t m_uDataSize = 0;
};

HTTP_State s_xHTTP;

bool HTTP_IsInitialised()
{
    return MIREO_VERIFY( s_xHTTP.m_pxTransfer, "HTTP not initialised" );
}

// A negative total means that the size isn't known. A total of 0 counts as complete, which also
// avoids dividing by zero. 512 bytes of 2048 give 0.25.
float HTTP_MeasureProgress()
{
    const int64_t lTotal = s_xHTTP.m_pxTransfer->GetTotal();
    if ( lTotal < 0 )
        return HTTP_UNKNOWN_PROGRESS;
    return lTotal > 0 ? static_cast<float>( s_xHTTP.m_pxTransfer->GetReceived() ) / static_cast<float>( lTotal ) : 1.0f;
}

// Update sets RESULT_DONE before it calls this, because a failed allocation here turns the result
// into RESULT_FAILED. An empty body leaves the pointer null and the size 0, and is still a
// success.
void HTTP_KeepData( const std::string& xBody )
{
    Mireo_GameSpy_HTTP::FreeData();
    if ( xBody.empty() )
        return;
    s_xHTTP.m_pcData = static_cast<char*>( Mireo_GameSpy::Alloc( xBody.size() ) );
    if ( !s_xHTTP.m_pcData )
    {
        s_xHTTP.m_iResult = Mireo_GameSpy_HTTP::RESULT_FAILED;
        return;
    }
    s_xHTTP.m_uDataSize = static_cast<uint32_t>( xBody.size() );
    std::memcpy( s_xHTTP.m_pcData, xBody.data(), xBody.size() );
}
}

void Mireo_GameSpy_HTTP::Initialise()
{
    if ( !s_xHTTP.m_pxTransfer )
        s_xHTTP.m_pxTransfer = std::make_unique<Mireo_NetTransfer>();
}

void Mireo_GameSpy_HTTP::Shutdown()
{
    if ( !s_xHTTP.m_pxTransfer )
        return;
    // The block must be freed before the state is overwritten, or its only pointer would be lost.
    s_xHTTP.m_bGetInProgress = false;
    FreeData();
    s_xHTTP = {};
}

void Mireo_GameSpy_HTTP::Update()
{
    if ( !HTTP_IsInitialised() || !s_xHTTP.m_bGetInProgress )
        return;
    const Mireo_NetTransfer::State eState = s_xHTTP.m_pxTransfer->Think();
    // Measured before the state is looked at, so a failed download keeps the progress that it had
    // reached.
    s_xHTTP.m_fProgress = HTTP_MeasureProgress();
    if ( eState == Mireo_NetTransfer::STATE_BUSY )
        return;

    s_xHTTP.m_bGetInProgress = false;
    if ( eState == Mireo_NetTransfer::STATE_DONE )
    {
        s_xHTTP.m_iResult = RESULT_DONE;
        s_xHTTP.m_fProgress = 1.0f;
        HTTP_KeepData( s_xHTTP.m_pxTransfer->GetBody() );
    }
    else
    {
        s_xHTTP.m_iResult = s_xHTTP.m_pxTransfer->IsLineBroken() ? RESULT_BROKEN_LINE : RESULT_FAILED;
    }
}

std::string Mireo_GameSpy_HTTP::GetScoreAddress()
{
    const std::string xAddress = Mireo_Os::GetSetting( "ScoreAddress" );
    return xAddress.empty() ? Mireo_NetLink::GetServiceAddress() + '/' : xAddress;
}

bool Mireo_GameSpy_HTTP::StartDownload( const std::string& xAddress )
{
    if ( !HTTP_IsInitialised() || !MIREO_VERIFY( !s_xHTTP.m_bGetInProgress, "download already in progress" ) )
        return false;
    // A refused address ends at once: nothing is in progress, so HasErrorOccurred is true straight
    // away. The data of the download before it stays.
    if ( !MIREO_VERIFY( xAddress.starts_with( "https://" ), "ghttpGetEx returned an error" ) )
    {
        s_xHTTP.m_iResult = RESULT_REFUSED;
        return false;
    }
    FreeData();
    s_xHTTP.m_pxTransfer->Start( { .m_xAddress = xAddress, .m_xBody = {}, .m_iTimeLimitMs = HTTP_TIME_LIMIT_MS } );
    s_xHTTP.m_bGetInProgress = true;
    s_xHTTP.m_fProgress = HTTP_UNKNOWN_PROGRESS;
    return true;
}

bool Mireo_GameSpy_HTTP::IsDownloadComplete()
{
    return !s_xHTTP.m_bGetInProgress;
}

bool Mireo_GameSpy_HTTP::HasErrorOccurred()
{
    // While a download runs, m_iResult is still that of the one before, hence the first condition.
    return !s_xHTTP.m_bGetInProgress && s_xHTTP.m_iResult != RESULT_DONE;
}

int Mireo_GameSpy_HTTP::GetResult()
{
    return s_xHTTP.m_iResult;
}

float Mireo_GameSpy_HTTP::GetProgress()
{
    return s_xHTTP.m_fProgress;
}

const char* Mireo_GameSpy_HTTP::GetData()
{
    MIREO_ASSERT( !s_xHTTP.m_bGetInProgress, "get is in progress!" );
    return s_xHTTP.m_pcData ? s_xHTTP.m_pcData : "";
}

uint32_t Mireo_GameSpy_HTTP::GetDataSize()
{
    MIREO_ASSERT( !s_xHTTP.m_bGetInProgress, "get is in progress!" );
    return s_xHTTP.m_uDataSize;
}

void Mireo_GameSpy_HTTP::FreeData()
{
    if ( s_xHTTP.m_pcData )
        Mireo_GameSpy::Free( s_xHTTP.m_pcData );
    s_xHTTP.m_pcData = nullptr;
    s_xHTTP.m_uDataSize = 0;
}
