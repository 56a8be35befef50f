#include "Support/Test_Support.h"

#include <cstdlib>
#include <cstring>
#include <random>

std::vector<std::string> Test_TakeReports()
{
    std::vector<std::string> axTexts;
    for ( const Mireo_Report& xReport : Mireo_Reports::GetFailures() )
        axTexts.push_back( xReport.m_xMessage + " (" + xReport.m_szExpression + ")" );
    Mireo_Reports::Clear();
    return axTexts;
}

static void Test_Damage( std::vector<uint8_t>& aucBytes, std::mt19937& xRandom )
{
    // Limits of counts and sizes, then infinity, not-a-number and the largest float.
    static constexpr uint32_t s_auExtremes[] = { 0,        1,          15,         255,        0xFFFF,     0x10000,   0x7FFFFFFF,
                                                 1u << 31, 0xFFFFFFF0, 0xFFFFFFFF, 0x7F800000, 0x7FC00000, 0x7F7FFFFF };
    if ( aucBytes.empty() )
        return;

    // Headers come first and decide most, so half of the damage lies near the start.
    const size_t uRange = xRandom() % 2 ? aucBytes.size() : std::min<size_t>( aucBytes.size(), 256 );
    const size_t uAt = xRandom() % uRange;
    const size_t uWord = uAt & ~size_t( 3 );
    switch ( xRandom() % 8 )
    {
    case 0: aucBytes.resize( uAt ); break;
    case 1:
    case 2: aucBytes[uAt] ^= uint8_t( 1 << xRandom() % 8 ); break;
    case 3: aucBytes[uAt] = uint8_t( xRandom() ); break;
    case 4: {
        const size_t uLength = std::min<size_t>( aucBytes.size() - uAt, xRandom() % 64 );
        const std::vector<uint8_t> aucStretch( aucBytes.begin() + uAt, aucBytes.begin() + uAt + uLength );
        aucBytes.insert( aucBytes.begin() + uAt, aucStretch.begin(), aucStretch.end() );
        break;
    }
    default:
        std::memcpy( &aucBytes[uWord], &s_auExtremes[xRandom() % std::size( s_auExtremes )],
                     std::min<size_t>( 4, aucBytes.size() - uWord ) );
    }
}

void Test_Fuzz( std::span<const uint8_t> aucSound, int iRounds, const std::function<void( std::span<const uint8_t> )>& fnRead )
{
    const char* const szFactor = std::getenv( "VANTAR_FUZZ" );
    const long long llRounds = iRounds * ( szFactor ? std::max( 1LL, std::atoll( szFactor ) ) : 1 );

    // Checks stay fired from round to round, which keeps the output short.
    std::mt19937 xRandom( 1 );
    for ( long long llRound = 0; llRound < llRounds && !testing::Test::HasFailure(); ++llRound )
    {
        std::vector<uint8_t> aucBytes( aucSound.begin(), aucSound.end() );
        for ( unsigned uLeft = 1 + xRandom() % 3; uLeft > 0; --uLeft )
            Test_Damage( aucBytes, xRandom );
        aucBytes.shrink_to_fit(); // a read behind the end must meet the sanitiser
        fnRead( aucBytes );
    }
    Mireo_Reports::Clear();
}
