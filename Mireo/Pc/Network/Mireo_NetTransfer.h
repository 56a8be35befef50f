#pragma once

// One HTTPS exchange at a time, on a line that stays open for the next. Nothing but Wait blocks. The online service may be known
// by its key alone: see the settings in Mireo_NetLink.h.

#include <chrono>
#include <cstdint>
#include <string>

class Mireo_NetTransfer
{
public:
    enum State
    {
        STATE_IDLE,
        STATE_BUSY,
        STATE_DONE,
        STATE_FAILED // no line, a wrong key, silence, too long an answer, or an HTTP status of 400 and up
    };

    struct Order
    {
        std::string m_xAddress;
        std::string m_xBody;     // sent by POST; empty: a GET
        bool m_bEndless = false; // fails after silence only, and is read from GetBody() as it comes
        int m_iTimeLimitMs = 10000;
    };

    Mireo_NetTransfer() = default;
    ~Mireo_NetTransfer();
    Mireo_NetTransfer( const Mireo_NetTransfer& ) = delete;
    Mireo_NetTransfer& operator=( const Mireo_NetTransfer& ) = delete;

    void Start( Order xOrder ); // drops what was on its way
    void Stop();
    State Think();
    void Wait( int iMilliseconds ); // until something comes, or for that long; Think takes it

    std::string& GetBody() { return m_xBody; }          // the caller may take bytes out
    bool IsLineBroken() const { return m_bLineBroken; } // after a failure: another try may help
    bool IsPutOff() const;                              // likewise: later. The other side has too much to do, or we ask too often
    int64_t GetReceived() const;
    int64_t GetTotal() const; // -1 while unknown

private:
    static constexpr size_t MAX_BODY = 1024 * 1024;

    static size_t OnReceived( char* pcData, size_t uSize, size_t uCount, void* pThis );
    void SetTrust();
    State Finish( int iResult );

    Order m_xOrder;
    std::string m_xBody;
    void* m_pLines = nullptr;    // curl's multi handle, which keeps the line
    void* m_pExchange = nullptr; // and its easy handle
    State m_eState = STATE_IDLE;
    bool m_bLineBroken = false;
    std::chrono::steady_clock::time_point m_xLastHeard;
};
