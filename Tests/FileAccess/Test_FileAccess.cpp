/*
 * Checks opening, reading, skipping and loading in the background, on small files written to a
 * test folder. FileAccess initialises the module before each test. FileReading builds on it and
 * runs its tests twice, on a plain and on a packed file, so that the same calls must give the same
 * text and positions whichever way the bytes are stored. Read turns a refused read into the text
 * "(failed)", and the reports are then checked for the reason.
 */
#include "Core/Mireo_Types.h"
#include "FileAccess/Mireo_FileAccess.h"
#include "FileAccess/Mireo_Huffman.h"
#include "Support/Test_GameFolders.h"

using namespace std::literals;

namespace
{
std::string Read( int iHandle, int iCount )
{
    std::string xText( iCount, '?' );
    return Mireo_FileAccess::ReadBytes( iHandle, xText.data(), iCount ) ? xText : "(failed)";
}

class FileAccess : public testing::Test, public Test_GameFolders
{
protected:
    void SetUp() override { Mireo_FileAccess::Initialise(); }
    void TearDown() override { Mireo_FileAccess::Shutdown(); }
};

// The parameter: whether the file is packed. Either way it is open, behind eight bytes that were read.
class FileReading : public FileAccess, public testing::WithParamInterface<bool>
{
protected:
    void Open( const std::string& xContent )
    {
        // A package begins with eight bytes of its own, "MireoCmp", so the plain file gets eight
        // as well. After the read below both stand at position 8 with xContent next, and the
        // packed one is switched to decoding from there.
        m_xData.Write( "file",
                       GetParam() ? HuffmanCompression( Test_ToBytes( xContent ) ) : Test_ToBytes( "12345678" + xContent ) );
        m_iHandle = Mireo_FileAccess::OpenFile( "file" );
        Read( m_iHandle, 8 );
        if ( GetParam() )
            Mireo_FileAccess::SetCompressed( m_iHandle );
    }
    void TearDown() override { Mireo_FileAccess::CloseFile( m_iHandle ); }

    int m_iHandle = MIREO_INVALID_HANDLE;
};
INSTANTIATE_TEST_SUITE_P( PlainAndPacked, FileReading, testing::Bool() );
}

TEST_F( FileAccess, HasTwoHandles )
{
    m_xData.Write( "a", Test_ToBytes( "first" ) );
    m_xData.Write( "b", Test_ToBytes( "second" ) );
    m_xData.Write( "empty", {} );
    // A missing or empty file is an ordinary answer, not an error: no handle, and no report
    // either.
    EXPECT_EQ( Mireo_FileAccess::OpenFile( "missing" ), MIREO_INVALID_HANDLE );
    EXPECT_EQ( Mireo_FileAccess::OpenFile( "empty" ), MIREO_INVALID_HANDLE );
    // Found although the case differs. GetFileName later gives back "B", the name as it was asked
    // for, not as it is on disk.
    ASSERT_EQ( Mireo_FileAccess::OpenFile( "A" ), 0 );
    ASSERT_EQ( Mireo_FileAccess::OpenFile( "B" ), 1 );
    EXPECT_NO_REPORTS();

    EXPECT_EQ( Mireo_FileAccess::OpenFile( "a" ), MIREO_INVALID_HANDLE );
    EXPECT_REPORT( "Too many files open" );
    EXPECT_EQ( Read( 0, 5 ), "first" );
    EXPECT_STREQ( Mireo_FileAccess::GetFileName( 1 ), "B" );

    Mireo_FileAccess::CloseFile( 0 );
    // One below the range, one just closed, and one past the two handles.
    for ( const int iHandle : { -1, 0, 2 } )
    {
        EXPECT_EQ( Read( iHandle, 1 ), "(failed)" );
        EXPECT_REPORT( "Invalid file handle." );
    }
    // The freed handle is given out again, while 1 still belongs to the other file.
    ASSERT_EQ( Mireo_FileAccess::OpenFile( "b" ), 0 );
    EXPECT_EQ( Read( 0, 6 ), "second" );

    Mireo_FileAccess::CloseFile( 0 );
    Mireo_FileAccess::Shutdown();
    EXPECT_REPORT( "File with handle 1 wasn't closed." );
}

TEST_P( FileReading, ReadsUpToTheEndAndNoFurther )
{
    Open( "abc" + std::string( 2500, '-' ) + "defg" );
    EXPECT_EQ( Read( m_iHandle, 3 ), "abc" );
    EXPECT_TRUE( Mireo_FileAccess::SkipBytes( m_iHandle, 2500 ) );

    // Four bytes are left, so a read of five must fail as a whole and not move the position:
    // "defg" is still there for the last read.
    EXPECT_EQ( Read( m_iHandle, 5 ), "(failed)" );
    EXPECT_REPORT( "Reading beyond end of file file." );
    EXPECT_EQ( Read( m_iHandle, 0 ), "(failed)" );
    EXPECT_REPORT( "Invalid number of bytes requested." );
    // Counts unpacked bytes in a packed file too: the eight in front, 3 read and 2500 skipped.
    EXPECT_EQ( Mireo_FileAccess::GetPosition( m_iHandle ), 8 + 2503 );
    EXPECT_EQ( Read( m_iHandle, 4 ), "defg" );
}

TEST_P( FileReading, SkipsNeverWrapRoundToTheStart )
{
    Open( "abcd" );
    // Two skips from position 8 come to 4294967302, which is 6 in 32 bits: a place inside the
    // plain file's 12 bytes, where the read below would succeed. The plain file accepts the skips
    // and fails on reading, while the packed one refuses them at once.
    for ( int i = 0; i < 2; ++i )
        EXPECT_EQ( Mireo_FileAccess::SkipBytes( m_iHandle, INT32_MAX ), !GetParam() );
    EXPECT_EQ( Read( m_iHandle, 1 ), "(failed)" );
    EXPECT_REPORT( "Reading beyond end of file" );
}

TEST_P( FileReading, ReadsStringsInGroupsOfFour )
{
    // The s suffix keeps the zeros inside the text. A string takes whole groups of four bytes with
    // its terminator, so "abcd" needs two. Of the 516 x's, one call consumes 128 groups, or 512
    // bytes, and returns 511 characters; the remaining four make the last string.
    Open( "abc\0abcd\0\0\0\0"s + std::string( 516, 'x' ) );
    const std::pair<std::string, int> axStrings[] = {
        { "abc", 1 }, { "abcd", 2 }, { std::string( 511, 'x' ), 128 }, { "xxxx", 1 }
    };
    for ( const auto& [xText, iWords] : axStrings )
    {
        int iLength = 0, iWordCount = 0;
        EXPECT_EQ( Mireo_FileAccess::ReadString( m_iHandle, &iLength, &iWordCount ), xText );
        EXPECT_EQ( iLength, std::ssize( xText ) );
        EXPECT_EQ( iWordCount, iWords );
    }
    EXPECT_REPORT( "Reading beyond end of file" ); // the last has no terminator
}

TEST_F( FileAccess, LoadsInTheBackground )
{
    // Large enough that loading takes a while. As there are just two handles, the five rounds
    // below also show that closing gives the handle back during a load.
    constexpr int SIZE = 4000000;
    m_xData.Write( "large", Test_ToBytes( std::string( SIZE, '-' ) + "end" ) );

    // Closed while the worker is still at it.
    for ( int i = 0; i < 5; ++i )
        Mireo_FileAccess::CloseFile( Mireo_FileAccess::OpenFileAsync( "large" ) );

    const int iHandle = Mireo_FileAccess::OpenFileAsync( "large" );
    while ( Mireo_FileAccess::GetAsyncStatus( iHandle ) == MIREO_ASYNC_LOADING )
        Mireo_Os::Sleep( 1 );
    EXPECT_EQ( Mireo_FileAccess::GetAsyncStatus( iHandle ), MIREO_ASYNC_DONE );
    // The last three bytes prove that the file was loaded to its end.
    Mireo_FileAccess::SkipBytes( iHandle, SIZE );
    EXPECT_EQ( Read( iHandle, 3 ), "end" );
    Mireo_FileAccess::CloseFile( iHandle );
}

TEST_F( FileAccess, AFileThatEndsEarlyFailsAndCannotBeRead )
{
    // The kernel's own files claim a whole page, and hold a line.
    const char* szShort = "/sys/devices/system/cpu/online";
    // Not every system has this file or gives it that size, and without the false size there is
    // nothing to test.
    if ( !std::filesystem::exists( szShort ) || std::filesystem::file_size( szShort ) < 4096 )
        GTEST_SKIP();
    EXPECT_EQ( Mireo_FileAccess::OpenFile( szShort ), MIREO_INVALID_HANDLE );

    // Unlike OpenFile, this returns a handle before the failure is known. The failure shows in the
    // status, and the handle must still be closed.
    const int iHandle = Mireo_FileAccess::OpenFileAsync( szShort );
    while ( Mireo_FileAccess::GetAsyncStatus( iHandle ) == MIREO_ASYNC_LOADING )
        Mireo_Os::Sleep( 1 );
    EXPECT_EQ( Mireo_FileAccess::GetAsyncStatus( iHandle ), MIREO_ASYNC_FAILED );
    EXPECT_EQ( Read( iHandle, 1 ), "(failed)" );
    EXPECT_REPORT( "loading hasn't finished" );
    Mireo_FileAccess::CloseFile( iHandle );
}
