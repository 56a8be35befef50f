#pragma once

// An empty data folder and an empty user folder, which the engine's file names stand for while the object lives.

#include "Core/Mireo_Os.h"
#include "Support/Test_Support.h"

class Test_GameFolders
{
public:
    Test_GameFolders() { Mireo_Os::SetFolders( m_xData.GetPath(), m_xUser.GetPath() ); }
    ~Test_GameFolders() { Mireo_Os::SetFolders( m_xOldData, m_xOldUser ); }

    Test_TemporaryFolder m_xData;
    Test_TemporaryFolder m_xUser;

private:
    std::string m_xOldData = Mireo_Os::GetDataFolder();
    std::string m_xOldUser = Mireo_Os::GetUserFolder();
};

inline std::vector<uint8_t> Test_ToBytes( std::string_view xText )
{
    return { xText.begin(), xText.end() };
}
