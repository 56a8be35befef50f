#pragma once

// Variables of the process's environment, changed for as long as an object lives.

#include "Support/Test_Support.h"

#include <cstdlib>
#include <map>
#include <optional>

class Test_ScopedVariable
{
public:
    Test_ScopedVariable( const char* szName, const std::string& xValue ) : m_szName( szName )
    {
        if ( const char* szOld = std::getenv( szName ) )
            m_xOld = szOld;
        setenv( szName, xValue.c_str(), true );
    }
    ~Test_ScopedVariable() { m_xOld ? setenv( m_szName, m_xOld->c_str(), true ) : unsetenv( m_szName ); }

private:
    const char* m_szName;
    std::optional<std::string> m_xOld;
};

// An empty settings file, in place of the user's.
class Test_Settings
{
public:
    void Set( const std::string& xKey, const std::string& xValue )
    {
        m_xValues[xKey] = xValue;
        std::vector<uint8_t> aucFile;
        for ( const auto& [xName, xText] : m_xValues )
        {
            const std::string xLine = xName + '=' + xText + '\n';
            aucFile.insert( aucFile.end(), xLine.begin(), xLine.end() );
        }
        m_xFolder.Write( "vantar-oskel/settings", aucFile );
    }

private:
    Test_TemporaryFolder m_xFolder;
    Test_ScopedVariable m_xConfig{ "XDG_CONFIG_HOME", m_xFolder.GetPath() };
    std::map<std::string, std::string> m_xValues;
};

// An empty keyring in a file, in place of the user's.
class Test_Keyring
{
    Test_TemporaryFolder m_xFolder;
    Test_ScopedVariable m_xBackend{ "SECRET_BACKEND", "file" };
    Test_ScopedVariable m_xPath{ "SECRET_FILE_TEST_PATH", m_xFolder.GetPath() / "keyring" };
    Test_ScopedVariable m_xKey{ "SECRET_FILE_TEST_PASSWORD", "test" };
};
