/*
 * Keeps a small table of open files and hands out bytes from each one's image in memory. A handle
 * is an index into that table, looked up through GetFile, or through GetLoadedFile where the image
 * must be complete. Reads test how many bytes are left before they move anything, then take them
 * straight from the image or, after SetCompressed, from the decoder. Two positions run side by
 * side: where the next byte comes from, and the count that callers see, which SetPosition changes
 * alone.
 */
#include "FileAccess/Mireo_FileAccess.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Types.h"
#include "FileAccess/Mireo_FileDecompress.h"
#include "FileAccess/Mireo_PlatformFileAccess.h"

#include <algorithm>
#include <cstring>
#include <string>
#include <vector>

namespace
{
constexpr size_t MAX_FILE_NAME_LENGTH = 256;
constexpr int STRING_GROUP_BYTES = 4;
constexpr int STRING_BUFFER_BYTES = 512;
constexpr size_t SKIP_PIECE_BYTES = 1024;

// One slot of the table. The decoder reads from the image that the platform file holds, so the two
// belong together; assigning an empty value drops both and frees the slot.
struct Mireo_OpenFile
{
    bool IsOpen() const { return m_pxPlatformFile != nullptr; }

    std::unique_ptr<Mireo_PlatformFileAccess> m_pxPlatformFile; // null: the handle is free
    std::string m_xName;
    int64_t m_iPosition = 0;     // as callers count it
    uint64_t m_uRawPosition = 0; // in the image of a plain file; 64 bits, so that no skip wraps it round

    std::unique_ptr<Mireo_FileDecompress> m_pxDecoder; // null for a plain file
    std::vector<uint8_t> m_aucDecoded;                 // what was last viewed of a packed one
};

Mireo_OpenFile g_axOpenFiles[Mireo_FileAccess::MAX_OPEN_FILES];

// A handle that is out of range or whose slot is free is reported and gives null, so callers need
// only test the pointer.
Mireo_OpenFile* GetFile( int iFileHandle )
{
    const bool bValidHandle =
        iFileHandle >= 0 && iFileHandle < Mireo_FileAccess::MAX_OPEN_FILES && g_axOpenFiles[iFileHandle].IsOpen();
    return MIREO_VERIFY( bValidHandle, "Invalid file handle." ) ? &g_axOpenFiles[iFileHandle] : nullptr;
}

// For whatever touches the image: before the status is MIREO_ASYNC_DONE there is none to rely on.
Mireo_OpenFile* GetLoadedFile( int iFileHandle )
{
    Mireo_OpenFile* pxFile = GetFile( iFileHandle );
    if ( !pxFile ||
         !MIREO_VERIFY( pxFile->m_pxPlatformFile->GetStatus() == MIREO_ASYNC_DONE, "Asyncronous loading hasn't finished yet" ) )
        return nullptr;
    return pxFile;
}

int Open( const char* szPath, bool bAsynchronous )
{
    Mireo_OpenFile* pxFile = std::ranges::find_if_not( g_axOpenFiles, &Mireo_OpenFile::IsOpen );
    if ( !MIREO_VERIFY( pxFile != std::end( g_axOpenFiles ), "Too many files open" ) )
    {
        if ( !bAsynchronous )
            Mireo_DebugPrintf( "Unable to open file \"%s\" (too many files open.)\n", szPath );
        return MIREO_INVALID_HANDLE;
    }

    // If this fails the pointer stays null, which is what marks a slot as free, so there is
    // nothing to undo.
    pxFile->m_pxPlatformFile = Mireo_PlatformFileAccess::Open( szPath, bAsynchronous );
    if ( !pxFile->m_pxPlatformFile )
        return MIREO_INVALID_HANDLE;
    pxFile->m_xName = std::string_view( szPath ).substr( 0, MAX_FILE_NAME_LENGTH );
    return static_cast<int>( pxFile - g_axOpenFiles );
}

// A packed file is measured in decoded bytes, a plain one in bytes of its image. The sum is made
// in 64 bits, so a position that was skipped far past the end fails the test instead of wrapping
// round.
bool HasBytesLeft( const Mireo_OpenFile& xFile, uint32_t uNumBytes )
{
    const Mireo_FileDecompress* pxDecoder = xFile.m_pxDecoder.get();
    const uint64_t uPosition = pxDecoder ? pxDecoder->GetPosition() : xFile.m_uRawPosition;
    const uint64_t uSize = pxDecoder ? pxDecoder->GetSize() : xFile.m_pxPlatformFile->GetImage().size();
    return MIREO_VERIFY( uPosition + uNumBytes <= uSize,
                         "Reading beyond end of file %s. Position %u; file size %u; attempting to read %u.",
                         xFile.m_xName.c_str(), static_cast<uint32_t>( uPosition ), static_cast<uint32_t>( uSize ), uNumBytes );
}

void AdvancePlain( Mireo_OpenFile& xFile, uint32_t uNumBytes )
{
    xFile.m_uRawPosition += uNumBytes;
    xFile.m_iPosition += uNumBytes;
}

// HasBytesLeft must have agreed first, since subspan doesn't check its range.
std::span<const uint8_t> TakePlain( Mireo_OpenFile& xFile, uint32_t uNumBytes )
{
    const std::span<const uint8_t> aucBytes = xFile.m_pxPlatformFile->GetImage().subspan( xFile.m_uRawPosition, uNumBytes );
    AdvancePlain( xFile, uNumBytes );
    return aucBytes;
}

bool Decode( Mireo_OpenFile& xFile, std::span<uint8_t> aucDestination )
{
    const size_t uDecoded = xFile.m_pxDecoder->Decode( aucDestination );
    // The count moves by what was really decoded, even when that is less than was asked for and
    // the answer is false.
    xFile.m_iPosition += uDecoded;
    return uDecoded == aucDestination.size();
}
}

void Mireo_FileAccess::Initialise()
{
    for ( Mireo_OpenFile& xFile : g_axOpenFiles )
        xFile = {};
}

void Mireo_FileAccess::Shutdown()
{
    for ( unsigned int u = 0; u < MAX_OPEN_FILES; ++u )
    {
        MIREO_ASSERT( !g_axOpenFiles[u].IsOpen(), "File with handle %u wasn't closed.", u );
        g_axOpenFiles[u] = {};
    }
}

int Mireo_FileAccess::OpenFile( const char* szPath, int /*iFlag*/ )
{
    return Open( szPath, false );
}

int Mireo_FileAccess::OpenFileAsync( const char* szPath )
{
    return Open( szPath, true );
}

Mireo_AsyncStatus Mireo_FileAccess::GetAsyncStatus( int iFileHandle )
{
    const Mireo_OpenFile* pxFile = GetFile( iFileHandle );
    if ( !MIREO_VERIFY( pxFile, "No file open with specified handle." ) )
        return MIREO_ASYNC_FAILED;
    MIREO_ASSERT( pxFile->m_pxPlatformFile->IsAsynchronous(), "This file isn't being loadad asyncronously" );
    return pxFile->m_pxPlatformFile->GetStatus();
}

void Mireo_FileAccess::CloseFile( int iFileHandle, int /*iFlag*/ )
{
    if ( Mireo_OpenFile* pxFile = GetFile( iFileHandle ) )
        *pxFile = {};
}

Mireo_FileDecompress* Mireo_FileAccess::SetCompressed( int iFileHandle )
{
    Mireo_OpenFile* pxFile = GetLoadedFile( iFileHandle );
    if ( !pxFile )
        return nullptr;
    // A second call is reported and gives the decoder that is already there. If the start fails
    // the decoder stays null, and the file goes on being read as a plain one.
    if ( MIREO_VERIFY( !pxFile->m_pxDecoder, "You've already called SetCompressed() for this file." ) )
    {
        auto pxDecoder = std::make_unique<Mireo_FileDecompress>();
        // Decoding begins at the front of the image, header included, wherever reading had got to.
        // The callers' count simply goes on: after 8 signature bytes and 100 decoded ones it is
        // 108.
        if ( pxDecoder->Start( pxFile->m_pxPlatformFile->GetImage() ) )
            pxFile->m_pxDecoder = std::move( pxDecoder );
    }
    return pxFile->m_pxDecoder.get();
}

bool Mireo_FileAccess::ReadBytes( int iFileHandle, void* pDestination, int iNumBytes )
{
    Mireo_OpenFile* pxFile = GetLoadedFile( iFileHandle );
    // The sign is tested first because HasBytesLeft takes the number unsigned, where -1 would be
    // 4294967295.
    if ( !pxFile || !MIREO_VERIFY( iNumBytes > 0, "Invalid number of bytes requested." ) || !HasBytesLeft( *pxFile, iNumBytes ) )
        return false;
    if ( pxFile->m_pxDecoder )
        return Decode( *pxFile, { static_cast<uint8_t*>( pDestination ), static_cast<size_t>( iNumBytes ) } );
    std::memcpy( pDestination, TakePlain( *pxFile, iNumBytes ).data(), iNumBytes );
    return true;
}

bool Mireo_FileAccess::SkipBytes( int iFileHandle, int iNumBytes )
{
    Mireo_OpenFile* pxFile = GetFile( iFileHandle );
    if ( !pxFile || !MIREO_VERIFY( iNumBytes > 0, "Invalid number of bytes specified." ) )
        return false;
    if ( !pxFile->m_pxDecoder )
    {
        // This needs no image, so a plain file can be skipped through while it is still loading.
        AdvancePlain( *pxFile, iNumBytes );
        return true;
    }

    // Codes differ in length, so the only way past packed bytes is to decode them. A skip of 2500
    // goes in pieces of 1024, 1024 and 452.
    uint8_t aucScratch[SKIP_PIECE_BYTES];
    for ( size_t uLeft = iNumBytes; uLeft > 0; )
    {
        const size_t uPiece = std::min( uLeft, SKIP_PIECE_BYTES );
        if ( !Decode( *pxFile, { aucScratch, uPiece } ) )
            return false;
        uLeft -= uPiece;
    }
    return true;
}

std::optional<std::span<const uint8_t>> Mireo_FileAccess::ViewBytes( int iFileHandle, uint32_t uNumBytes )
{
    Mireo_OpenFile* pxFile = GetLoadedFile( iFileHandle );
    if ( !pxFile || !HasBytesLeft( *pxFile, uNumBytes ) )
        return std::nullopt;
    if ( !pxFile->m_pxDecoder )
        return TakePlain( *pxFile, uNumBytes );

    // Resizing may move the buffer, which is why an earlier view of this file ends here.
    pxFile->m_aucDecoded.resize( uNumBytes );
    if ( !Decode( *pxFile, pxFile->m_aucDecoded ) )
        return std::nullopt;
    return pxFile->m_aucDecoded;
}

const char* Mireo_FileAccess::ReadString( int iFileHandle, int* piLength, int* piWordCount )
{
    static char s_szText[STRING_BUFFER_BYTES];

    int iBytes = 0;
    bool bEnded = false;
    // Whole groups are consumed, up to the one that holds a zero. A text of four letters takes two
    // groups, as its zero lies in the second: the length is 4 and the word count 2.
    while ( !bEnded && iBytes < STRING_BUFFER_BYTES && ReadBytes( iFileHandle, &s_szText[iBytes], STRING_GROUP_BYTES ) )
    {
        bEnded = std::memchr( &s_szText[iBytes], 0, STRING_GROUP_BYTES );
        iBytes += STRING_GROUP_BYTES;
    }
    // A full buffer loses its last character to this zero. After a failed read it goes right
    // behind the groups that came through, so a failure at once gives an empty text.
    s_szText[std::min( iBytes, STRING_BUFFER_BYTES - 1 )] = 0;

    if ( piLength )
        *piLength = static_cast<int>( std::strlen( s_szText ) );
    if ( piWordCount )
        *piWordCount = iBytes / STRING_GROUP_BYTES;
    return s_szText;
}

const char* Mireo_FileAccess::GetFileName( int iFileHandle )
{
    const Mireo_OpenFile* pxFile = GetFile( iFileHandle );
    return pxFile ? pxFile->m_xName.c_str() : "";
}

int64_t Mireo_FileAccess::GetPosition( int iFileHandle )
{
    const Mireo_OpenFile* pxFile = GetFile( iFileHandle );
    return pxFile ? pxFile->m_iPosition : 0;
}

void Mireo_FileAccess::SetPosition( int iFileHandle, int64_t iPosition )
{
    if ( Mireo_OpenFile* pxFile = GetFile( iFileHandle ) )
        pxFile->m_iPosition = iPosition;
}
