#pragma once

// A line to the service through TLS on which anything may be said, sense or not.

#include <cstdint>
#include <string>
#include <string_view>

class Test_RawLine
{
public:
    explicit Test_RawLine( uint16_t usPort ); // waits until it is there
    ~Test_RawLine();
    Test_RawLine( const Test_RawLine& ) = delete;
    Test_RawLine& operator=( const Test_RawLine& ) = delete;

    static std::string MakePost( const char* szPath, const std::string& xBody, const std::string& xHeaders = {} );

    bool Send( std::string_view xBytes ); // false once the service has hung up, or answers before the end
    std::string Receive();                // what has come so far
    int AwaitStatus();                    // of the answer; 0 when it hangs up without one
    int GetSocket() const;

private:
    void* m_pxLine;
};
