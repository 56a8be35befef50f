#pragma once

// Where a datagram comes from or goes to, and how a host's name becomes such an address.

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>

// IPv4, in this machine's byte order.
struct Mireo_NetAddress
{
    static constexpr uint32_t ANY = 0;
    static constexpr uint32_t LOOPBACK = 0x7F000001;
    static constexpr uint32_t LOOPBACK_BROADCAST = 0x7FFFFFFF; // all sockets of this machine with the port

    uint32_t m_uIP = ANY;
    uint16_t m_usPort = 0;

    bool operator==( const Mireo_NetAddress& ) const = default;
    std::string ToText() const; // "127.0.0.1:3658"
};

// Finds the address of "host:port" without blocking: numbers are done at once, a name on a thread of its own. It may be dropped
// at any time.
class Mireo_NetLookup
{
public:
    explicit Mireo_NetLookup( const std::string& xHostAndPort );

    bool IsDone() const { return m_pxAnswer->m_bDone; }
    Mireo_NetAddress GetAddress() const { return { m_pxAnswer->m_uIP, m_usPort }; } // zeros for what was not found

private:
    struct Answer
    {
        std::atomic<uint32_t> m_uIP = Mireo_NetAddress::ANY;
        std::atomic<bool> m_bDone = false;
    };

    std::shared_ptr<Answer> m_pxAnswer = std::make_shared<Answer>();
    uint16_t m_usPort = 0;
};
