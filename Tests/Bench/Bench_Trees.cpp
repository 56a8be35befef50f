#include "Bench/Bench.h"
#include "Core/Mireo_HashTree.h"
#include "Core/Mireo_NameTree.h"

#include <gtest/gtest.h>

#include <map>
#include <random>
#include <strings.h>

namespace
{
constexpr int TREE_LOOKUPS = 100000;
constexpr int TREE_SIZES[] = { 16, 250, 1024 }; // fonts, textures, animations

struct Bench_LessIgnoringCase
{
    using is_transparent = void;
    static const char* Text( const std::string& xText ) { return xText.c_str(); }
    static const char* Text( const char* szText ) { return szText; }
    bool operator()( const auto& xA, const auto& xB ) const { return strcasecmp( Text( xA ), Text( xB ) ) < 0; }
};

// Sorted and numbered in a row: the worst order for a tree that is never balanced.
std::vector<std::string> MakeNames( int iCount )
{
    std::vector<std::string> axNames;
    for ( int iName = 0; iName < iCount; ++iName )
        axNames.push_back( "\\graphics\\village\\wall_" + std::to_string( 1000 + iName ) + ".dds" );
    return axNames;
}

// fnFind gives the number of a key; they are asked for in no order.
template <class Find> void MeasureLookups( const char* szWhat, int iKeys, Find fnFind )
{
    std::minstd_rand xRandom;
    std::vector<int> aiWanted( TREE_LOOKUPS );
    for ( int& iWanted : aiWanted )
        iWanted = xRandom() % iKeys;

    int iWrong = 0;
    Bench_Measure( ( "100,000 of " + std::to_string( iKeys ) + " in " + szWhat ).c_str(), 15, [&] {
        for ( const int iWanted : aiWanted )
            iWrong += fnFind( iWanted ) != iWanted;
    } );
    EXPECT_EQ( iWrong, 0 );
}
}

TEST( Bench, HashTree )
{
    for ( const int iSize : TREE_SIZES )
    {
        std::vector<uint32_t> auKeys;
        Mireo_HashTree xTree( iSize );
        std::map<uint32_t, int> xMap;
        std::unordered_map<uint32_t, int> xTable;
        for ( const std::string& xName : MakeNames( iSize ) )
        {
            const uint32_t uKey = auKeys.emplace_back( Mireo_CalculateHashIDNoExtension( xName ) );
            xTree.Find( uKey, true, xMap[uKey] );
            xTable[uKey] = xMap[uKey];
        }
        MeasureLookups( "Mireo_HashTree", iSize, [&]( int iKey ) { return xTree.Find( auKeys[iKey] ); } );
        MeasureLookups( "std::map", iSize, [&]( int iKey ) { return xMap.find( auKeys[iKey] )->second; } );
        MeasureLookups( "std::unordered_map", iSize, [&]( int iKey ) { return xTable.find( auKeys[iKey] )->second; } );
    }
}

TEST( Bench, NameTree )
{
    for ( const int iSize : TREE_SIZES )
    {
        const std::vector<std::string> axNames = MakeNames( iSize );
        Mireo_NameTree xTree( iSize );
        std::map<std::string, int, Bench_LessIgnoringCase> xMap;
        for ( const std::string& xName : axNames )
            xTree.Find( xName.c_str(), true, xMap[xName] );
        MeasureLookups( "Mireo_NameTree", iSize, [&]( int iName ) { return xTree.Find( axNames[iName].c_str() ); } );
        MeasureLookups( "std::map", iSize, [&]( int iName ) { return xMap.find( axNames[iName].c_str() )->second; } );
    }
}
