#pragma once

#include <cstdint>
#include <filesystem>
#include <span>

// The folder that the build wrote the sample game into. Read only: all tests share it.
std::filesystem::path Test_GetSampleGame();

// An empty folder that goes away with the object.
class Test_TemporaryFolder
{
public:
    Test_TemporaryFolder();
    ~Test_TemporaryFolder();
    Test_TemporaryFolder( const Test_TemporaryFolder& ) = delete;
    Test_TemporaryFolder& operator=( const Test_TemporaryFolder& ) = delete;

    const std::filesystem::path& GetPath() const { return m_xPath; }
    void Write( const std::filesystem::path& xName, std::span<const uint8_t> aucBytes ) const; // makes the folders on the way

private:
    std::filesystem::path m_xPath;
};
