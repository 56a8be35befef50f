#pragma once

// MD5 digests (RFC 1321). They show damage and tell records apart; they don't stand up to an attacker.

#include <array>
#include <cstddef>
#include <cstdint>

using Mireo_MD5Digest = std::array<uint8_t, 16>;

class Mireo_MD5
{
public:
    static Mireo_MD5Digest Digest( const void* pData, size_t uLength );
    static bool Compare( const Mireo_MD5Digest& aucA, const Mireo_MD5Digest& aucB ) { return aucA == aucB; }

    // The same in pieces. After Final the object is as new.
    void Update( const void* pData, size_t uLength );
    Mireo_MD5Digest Final();

private:
    static constexpr size_t BLOCK_SIZE = 64;

    void DigestBlock();

    std::array<uint32_t, 4> m_auState = { 0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476 };
    uint64_t m_uBytes = 0;
    std::array<uint8_t, BLOCK_SIZE> m_aucBlock = {};
};
