#pragma once

// One of the programs of a match: a vantar-driver with a home of its own, which moves only in its turns.

#include "Match/Match_Channel.h"
#include "Match/Match_Relay.h"

#include <filesystem>
#include <string>
#include <vector>

#include <sys/types.h>

class Match_Player
{
public:
    static constexpr int STEPS_PER_SECOND = 30; // as on a slow machine; a match takes half as long as with 60

    struct Setting
    {
        std::filesystem::path m_xHome, m_xOut;
        uint32_t m_uSeed;
        std::vector<std::string> m_axProgramOptions;
    };

    Match_Player( const std::string& xName, uint32_t uAddress ); // the one from which he joins hosts
    ~Match_Player() { Kill(); }
    Match_Player( const Match_Player& ) = delete;

    // Each but Kill and Freeze is followed by Wait, so that several players can be at work together.
    void Start( const Setting& xSetting );
    void GiveTurn(); // one that is frozen only counts it
    void GiveLine( int iNumber, const std::string& xWords );
    void GiveEnd();
    void Wait(); // until he stands still
    void Freeze( int iSteps ) { m_iFrozenSteps = iSteps; }
    void Kill();

    bool IsRunning() const { return m_iProcess > 0; }
    bool IsIdle() const { return m_bIdle && m_iFrozenSteps == 0; }
    bool HasPassed() const { return m_bPassed; } // when he has ended: by himself, and with status 0
    const std::string& GetName() const { return m_xName; }
    uint16_t GetGamePort() const { return m_usGamePort; }
    void ShowLog() const; // all that his program had to say: reports, and what the sanitisers found

    std::vector<std::string> m_axPrinted; // since the last GiveLine
    Match_Relay m_xRelay;

private:
    void Send( Match_Channel::Kind eKind, const std::string& xText );
    void End( int iStatus );

    std::string m_xName;
    std::filesystem::path m_xLog;
    uint16_t m_usGamePort;
    pid_t m_iProcess = 0;
    int m_iSocket = -1;
    bool m_bIdle = false;
    bool m_bAsked = false; // an answer is due
    bool m_bPassed = false;
    int m_iFrozenSteps = 0;
    int m_iMissedSteps = 0;
};
