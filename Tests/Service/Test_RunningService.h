#pragma once

// The real service on this machine, for one test: a process of its own, with an empty data folder. While it lives, the program's
// settings name it.

#include "Network/Mireo_NetLink.h"
#include "Support/Test_Folders.h"
#include "Support/Test_Support.h"
#include "Support/Test_Variables.h"

#include <sys/types.h>

class Test_RunningService
{
public:
    explicit Test_RunningService( const std::vector<std::string>& axOptions = {} );
    ~Test_RunningService();

    void Stop();  // and wait for its end
    void Start(); // anew, with the same data, on any port

    const std::filesystem::path& GetData() const { return m_xData.GetPath(); }
    uint16_t GetPort() const { return m_usPort; }
    long GetPeakMemory() const; // kB

    Test_Settings m_xSettings;

private:
    std::vector<std::string> m_axOptions;
    Test_TemporaryFolder m_xData;
    pid_t m_iProcess = -1;
    uint16_t m_usPort = 0;
};

// The answer to one question, which must come.
Service_Json::Json Test_Ask( Mireo_NetLink& xLink, const std::string& xPath, const Service_Json::Json& xQuestion );
// The next event of a link that listens, likewise. Null when the line is broken.
Service_Json::Json Test_AwaitEvent( Mireo_NetLink& xLink );
// Tries again and again, for as long as a busy machine may take; false when it never comes true.
[[nodiscard]] bool Test_Await( const std::function<bool()>& fnDone );
