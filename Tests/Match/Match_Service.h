#pragma once

// The real online service, for a match whose players meet there. It runs by itself, so the match waits for it after every step.

#include "Support/Test_Folders.h"

#include <string>

#include <sys/types.h>

class Match_Service
{
public:
    Match_Service() = default;
    ~Match_Service() { Kill(); }
    Match_Service( const Match_Service& ) = delete;

    void Start( const std::string& xOptions ); // a second time with the same data, on the same port
    void Kill();
    void Freeze( bool bFreeze ); // it neither answers nor closes a line
    void WaitUntilIdle() const;  // it has answered all that it has heard
    bool IsRunning() const { return m_iProcess > 0; }

    void TellPlayer( const std::filesystem::path& xHome ) const; // where it is; he may be running

private:
    Test_TemporaryFolder m_xData;
    std::string m_xSettings;
    pid_t m_iProcess = 0;
};
