/*
 * Checks the two trees that map a key to a small integer handle, one by hash and one by name.
 * ExpectToActLikeAMap runs the same random adds and removes on a tree and on a std::map, with keys
 * picked to crowd the tree in one place. The remaining tests cover what a map cannot show: how
 * handles are given out and reused, which names count as equal, and renaming.
 */
#include "Core/Mireo_HashTree.h"
#include "Core/Mireo_NameTree.h"
#include "Support/Test_Support.h"

#include <map>
#include <random>
#include <set>

namespace
{
// Adds and removes at random, and holds the tree against a map. fnKey makes the key of a number.
template <class Tree, class MakeKey> void ExpectToActLikeAMap( MakeKey fnKey )
{
    constexpr int KEYS = 60;
    Tree xTree( KEYS );
    std::map<int, int> xExpected;
    std::set<int> aiHandlesInUse;
    // The default seed makes the steps the same in each run, so a failure can be repeated.
    std::minstd_rand xRandom;
    for ( int iStep = 0; iStep < 1500; ++iStep )
    {
        const int iKey = xRandom() % KEYS;
        int iHandle = MIREO_INVALID_HANDLE;
        // Two steps in five remove and three look up or add, which keeps about 36 of the 60 keys
        // present. Both branches therefore often meet keys that are there and keys that are not.
        if ( xRandom() % 5 < 2 )
        {
            ASSERT_EQ( xTree.RemoveAndFreeHandle( fnKey( iKey ) ), xExpected.contains( iKey ) );
            if ( const auto xRemoved = xExpected.extract( iKey ) )
                aiHandlesInUse.erase( xRemoved.mapped() );
        }
        else if ( !xTree.Find( fnKey( iKey ), true, iHandle ) )
        {
            // Find returned false, so the key was added: it must be new to the map as well, and
            // its handle must not belong to another key.
            ASSERT_TRUE( xExpected.emplace( iKey, iHandle ).second && aiHandlesInUse.insert( iHandle ).second );
        }

        ASSERT_EQ( xTree.GetCount(), std::ssize( xExpected ) );
        // Looking up all the keys after a step also catches a removal that cuts off other nodes.
        for ( int iOther = 0; iOther < KEYS; ++iOther )
            ASSERT_EQ( xTree.Find( fnKey( iOther ) ), xExpected.contains( iOther ) ? xExpected[iOther] : MIREO_INVALID_HANDLE );
    }
}

int AddName( Mireo_NameTree& xTree, const char* szName )
{
    int iHandle = MIREO_INVALID_HANDLE;
    xTree.Find( szName, true, iHandle );
    return iHandle;
}
}

// These keys are scrambled to small numbers, so that they all meet below one root.
TEST( HashTree, ActsLikeAMap )
{
    constexpr uint32_t UNSCRAMBLE = 0x0E8B2F51;
    // Stops the build if Mireo_ScrambleHash changes, as the keys would otherwise spread out
    // unnoticed and the test would lose its point.
    static_assert( Mireo_ScrambleHash( UNSCRAMBLE ) == 1 );
    ExpectToActLikeAMap<Mireo_HashTree>( []( int iKey ) { return iKey * UNSCRAMBLE; } );
}

TEST( HashTree, HandlesCountUpOrComeFromItsList )
{
    Mireo_HashTree xUnlimited, xOfTwo( 2 );
    int iHandle = 77;
    EXPECT_FALSE( xUnlimited.Find( 5, false, iHandle ) );
    EXPECT_EQ( iHandle, 77 );
    for ( const uint32_t uKey : { 50, 10, 90 } )
    {
        xUnlimited.Find( uKey, true, iHandle );
        xOfTwo.Find( uKey, true, iHandle );
    }
    // The list of two handles ran out at the third key, which sets iHandle to the invalid handle,
    // while the tree without a list went on counting to 2.
    EXPECT_EQ( xUnlimited.Find( 90 ), 2 );
    EXPECT_EQ( iHandle, MIREO_INVALID_HANDLE );
    EXPECT_REPORT( "No more space!" );

    // The refused call leaves the key in the tree, so the plain Remove below still finds it with
    // handle 1.
    EXPECT_FALSE( xUnlimited.RemoveAndFreeHandle( 10 ) );
    EXPECT_REPORT( "not constructed with a Handle List" );
    EXPECT_TRUE( xUnlimited.Remove( 10, iHandle ) );
    EXPECT_EQ( iHandle, 1 );

    xOfTwo.RemoveAll();
    EXPECT_FALSE( xOfTwo.Find( 10, true, iHandle ) );
    EXPECT_EQ( iHandle, 0 );
}

// '[' and '{' differ as the letter cases do, so that these names fall into groups of equal order.
TEST( NameTree, ActsLikeAMapAlsoWhereHashesCollide )
{
    ExpectToActLikeAMap<Mireo_NameTree>( [xName = std::string()]( int iKey ) mutable {
        // Key 13 becomes "graphics\1{[{": 13 / 8 is 1 and its low bits, lowest first, are 1, 0, 1.
        // The string lives in the lambda, so a returned pointer holds just until the next call.
        xName = "graphics\\" + std::to_string( iKey / 8 ) + "[{"[iKey & 1] + "[{"[iKey / 2 & 1] + "[{"[iKey / 4 & 1];
        return xName.c_str();
    } );
}

TEST( NameTree, WhichNamesAreTheSame )
{
    // clang-format off
    constexpr struct { const char *m_szStored, *m_szSought; bool m_bIgnoring, m_bComparing; } axCases[] =
    {
        { "Graphics\\Wall.dds", "gRAPHICS\\wALL.DDS", true,  true  },
        { "wall.dds",           "WALL.tga",           true,  false },
        { "wall.dds",           "wall.",              true,  false },
        { "wall.dds",           "wall",               false, false },
        { "wall",               "wall.dds",           false, false },
        { "wall.dds",           "walls.dds",          false, false },
        { "wall.dds",           "wall.old.dds",       false, false },
        { "",                   nullptr,              true,  true  },
    };
    // clang-format on
    for ( const auto& xCase : axCases )
    {
        Mireo_NameTree xIgnoring( Mireo_NameTree::Extension::Ignore ), xComparing( Mireo_NameTree::Extension::Compare );
        AddName( xIgnoring, xCase.m_szStored );
        AddName( xComparing, xCase.m_szStored );
        // The tree is new for this row, so its one name has handle 0 and a result of 0 means
        // found. The extension starts at the last dot, and a name with a dot differs from one
        // without, so "wall." finds "wall.dds" but "wall" does not.
        EXPECT_EQ( xIgnoring.Find( xCase.m_szSought ) == 0, xCase.m_bIgnoring ) << &xCase - axCases;
        EXPECT_EQ( xComparing.Find( xCase.m_szSought ) == 0, xCase.m_bComparing ) << &xCase - axCases;
    }
}

TEST( NameTree, RenamingKeepsTheHandleAndWalksMeetEveryName )
{
    Mireo_NameTree xTree( 8 );
    for ( const char* szName : { "Root", "Gone", "Old", "Last" } )
        AddName( xTree, szName );
    xTree.RemoveAndFreeHandle( "gone" );
    // "Last" exists already, as case does not count, so this must change nothing. The later rename
    // keeps handle 2 although 1 is free.
    EXPECT_FALSE( xTree.Rename( "Old", "last" ) );
    EXPECT_FALSE( xTree.Rename( "Gone", "New" ) );
    EXPECT_TRUE( xTree.Rename( "old", "New" ) );

    using Entry = std::pair<std::string, int>;
    std::vector<Entry> axMet;
    xTree.ForEach( [&]( const char* szName, int iHandle ) { axMet.emplace_back( szName, iHandle ); } );
    EXPECT_THAT( axMet, testing::UnorderedElementsAre( Entry( "Root", 0 ), Entry( "New", 2 ), Entry( "Last", 3 ) ) );

    EXPECT_STREQ( xTree.FindNodeByHandle( 3 )->m_xName.GetString(), "Last" );
    // The nodes are indexed by handle, with a null pointer at the freed 1, and the list ends at
    // the highest handle in use, not at the capacity of 8.
    EXPECT_THAT( xTree.GetNodesByHandle(), testing::ElementsAre( xTree.FindNodeByHandle( 0 ), nullptr,
                                                                 xTree.FindNodeByHandle( 2 ), xTree.FindNodeByHandle( 3 ) ) );
}
