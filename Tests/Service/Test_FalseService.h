#pragma once

// Stands where the online service should be, with a key that the settings trust, and says whatever the test wants.

#include "Support/Test_Folders.h"
#include "Support/Test_Variables.h"

#include <atomic>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

struct ssl_ctx_st;
struct ssl_st;

class Test_FalseService
{
public:
    Test_FalseService();
    ~Test_FalseService();
    Test_FalseService( const Test_FalseService& ) = delete;
    Test_FalseService& operator=( const Test_FalseService& ) = delete;

    void SetAnswer( const std::string& xAnswer ); // to every request from now on, but for the lobby's stream
    bool HasStream();                             // somebody has entered the lobby
    void Say( const std::string& xBytes );        // there
    void EndStream();

private:
    void Listen();
    void Serve( int iSocket );
    void Answer( ssl_st* pxLine, std::string_view xRequest );

    Test_TemporaryFolder m_xFolder;
    Test_Settings m_xSettings;
    ssl_ctx_st* m_pxIdentity = nullptr;
    int m_iListener = -1;
    std::mutex m_xMutex; // of the next two
    std::string m_xAnswer = "{}";
    ssl_st* m_pxStream = nullptr;
    std::atomic<bool> m_bEnd = false;
    std::vector<std::thread> m_axThreads;
    std::thread m_xListening;
};
