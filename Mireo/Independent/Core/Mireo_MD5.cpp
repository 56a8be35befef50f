/*
 * Turns input of any length into a 16-byte digest. Update collects bytes in a 64-byte block and
 * has DigestBlock mix each full block into the four state words. Final sends the padding and the
 * length through Update too, which completes the last block, then takes the digest from the state
 * and resets the object.
 */
#include "Core/Mireo_MD5.h"

#include <algorithm>
#include <bit>
#include <cstring>

static_assert( std::endian::native == std::endian::little, "words are taken as they lie in memory" );

namespace
{
// clang-format off
// The whole part of 2^32 * |sin( step + 1 )|.
constexpr uint32_t MD5_SINES[64] =
{
    0xD76AA478, 0xE8C7B756, 0x242070DB, 0xC1BDCEEE, 0xF57C0FAF, 0x4787C62A, 0xA8304613, 0xFD469501,
    0x698098D8, 0x8B44F7AF, 0xFFFF5BB1, 0x895CD7BE, 0x6B901122, 0xFD987193, 0xA679438E, 0x49B40821,
    0xF61E2562, 0xC040B340, 0x265E5A51, 0xE9B6C7AA, 0xD62F105D, 0x02441453, 0xD8A1E681, 0xE7D3FBC8,
    0x21E1CDE6, 0xC33707D6, 0xF4D50D87, 0x455A14ED, 0xA9E3E905, 0xFCEFA3F8, 0x676F02D9, 0x8D2A4C8A,
    0xFFFA3942, 0x8771F681, 0x6D9D6122, 0xFDE5380C, 0xA4BEEA44, 0x4BDECFA9, 0xF6BB4B60, 0xBEBFBC70,
    0x289B7EC6, 0xEAA127FA, 0xD4EF3085, 0x04881D05, 0xD9D4D039, 0xE6DB99E5, 0x1FA27CF8, 0xC4AC5665,
    0xF4292244, 0x432AFF97, 0xAB9423A7, 0xFC93A039, 0x655B59C3, 0x8F0CCC92, 0xFFEFF47D, 0x85845DD1,
    0x6FA87E4F, 0xFE2CE6E0, 0xA3014314, 0x4E0811A1, 0xF7537E82, 0xBD3AF235, 0x2AD7D2BB, 0xEB86D391,
};

// Each round has 16 steps, which take the block's words from the first on, a stride apart.
constexpr struct { int m_iFirstWord, m_iStride, m_aiShifts[4]; } MD5_ROUNDS[4] =
{
    { 0, 1, { 7, 12, 17, 22 } },
    { 1, 5, { 5,  9, 14, 20 } },
    { 5, 3, { 4, 11, 16, 23 } },
    { 0, 7, { 6, 10, 15, 21 } },
};
// clang-format on

constexpr uint32_t MixForRound( int iRound, uint32_t uB, uint32_t uC, uint32_t uD )
{
    switch ( iRound )
    {
    // Here each bit of uB chooses between uC and uD; in the next case uD chooses between uB and
    // uC.
    case 0: return ( uB & uC ) | ( ~uB & uD );
    case 1: return ( uB & uD ) | ( uC & ~uD );
    case 2: return uB ^ uC ^ uD;
    default: return uC ^ ( uB | ~uD );
    }
}
}

Mireo_MD5Digest Mireo_MD5::Digest( const void* pData, size_t uLength )
{
    Mireo_MD5 xContext;
    xContext.Update( pData, uLength );
    return xContext.Final();
}

void Mireo_MD5::Update( const void* pData, size_t uLength )
{
    const uint8_t* pucNext = static_cast<const uint8_t*>( pData );
    // On a new object, 100 bytes digest one block and leave 36. Another 30 then give 28 to fill
    // the block and 2 to start the next. A length of 0 changes nothing.
    while ( uLength > 0 )
    {
        const size_t uFilled = m_uBytes % BLOCK_SIZE;
        const size_t uTaken = std::min( uLength, BLOCK_SIZE - uFilled );
        std::memcpy( m_aucBlock.data() + uFilled, pucNext, uTaken );
        pucNext += uTaken;
        uLength -= uTaken;
        m_uBytes += uTaken;
        if ( m_uBytes % BLOCK_SIZE == 0 )
            DigestBlock();
    }
}

Mireo_MD5Digest Mireo_MD5::Final()
{
    // A one bit, then zeros until the length just fills a block.
    constexpr uint8_t PADDING[BLOCK_SIZE] = { 0x80 };
    // Taken before the padding, because Update counts those bytes as well.
    const uint64_t uBits = m_uBytes * 8;
    // Three bytes get 64 - 11 = 53 bytes of padding, and with the 8 of the length they make 64.
    // For 56 bytes the remainder is 0 and a full 64 are added, so the one bit is never left out.
    Update( PADDING, BLOCK_SIZE - ( m_uBytes + sizeof( uBits ) ) % BLOCK_SIZE );
    Update( &uBits, sizeof( uBits ) );

    const auto aucDigest = std::bit_cast<Mireo_MD5Digest>( m_auState );
    *this = {};
    return aucDigest;
}

void Mireo_MD5::DigestBlock()
{
    const auto auWords = std::bit_cast<std::array<uint32_t, 16>>( m_aucBlock );
    auto [uA, uB, uC, uD] = m_auState;
    for ( int iStep = 0; iStep < 64; ++iStep )
    {
        const auto& xRound = MD5_ROUNDS[iStep / 16];
        // The step need not be counted from the start of its round, since 16 strides vanish in the
        // remainder: step 16 takes word (1 + 80) % 16 = 1, and step 17 word 6.
        const uint32_t uWord = auWords[( xRound.m_iFirstWord + xRound.m_iStride * iStep ) % 16];
        const uint32_t uSum = uA + MixForRound( iStep / 16, uB, uC, uD ) + uWord + MD5_SINES[iStep];
        uA = uD;
        uD = uC;
        uC = uB;
        uB += std::rotl( uSum, xRound.m_aiShifts[iStep % 4] );
    }
    // Adding to the old state chains the blocks, so the digest depends on all of them and on their
    // order.
    m_auState = { m_auState[0] + uA, m_auState[1] + uB, m_auState[2] + uC, m_auState[3] + uD };
}
