/*
 * Walks through chunk files: checks the signature, then reads one chunk after another until the
 * end tag. ReadChunk finds the loader of a tag, gives it the header and a cursor over just that
 * chunk's body, and then judges how much was read. A loader may itself load another file, so the
 * nesting depth and the current handle are restored after each one. The loading bar and the total
 * size follow the outermost file alone.
 */
#include "ChunkSystem/Mireo_Chunk_Loaders.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Types.h"
#include "FileAccess/Mireo_FileAccess.h"
#include "FileAccess/Mireo_FileDecompress.h"
#include "Menus/Mireo_ProgressBar.h"
#include "Rendering/Mireo_PlatformRender.h"

#include <utility>

namespace
{
struct Mireo_LoadingBar
{
    Mireo_ProgressBar* m_pxBar = nullptr;
    void ( *m_pfnRedraw )( float fProgress ) = nullptr;
    float m_fInitialValue = 0.0f;
    float m_fEndValue = 1.0f;
};

Mireo_ChunkLoader* s_pfnUnknownChunkCallback = nullptr;
Mireo_LoadingBar s_xLoadingBar;
// Stays 0 until SetTotalLoadSize is called, and while it is 0 the bar isn't moved.
float s_fTotalLoadSize = 0.0f; // bytes
int s_iNestingDepth = -1;      // 0 in the outermost file
int s_iCurrentHandle = MIREO_INVALID_HANDLE;
std::string s_xDamagedFile;

void UpdateLoadingBar( int iHandle )
{
    const Mireo_LoadingBar& xLoading = s_xLoadingBar;
    // The position in a nested file says nothing about the total, so only the outermost one moves
    // the bar.
    if ( !xLoading.m_pxBar || s_iNestingDepth != 0 || s_fTotalLoadSize == 0.0f )
        return;

    const float fRead = static_cast<float>( Mireo_FileAccess::GetPosition( iHandle ) ) / s_fTotalLoadSize;
    // From 0.2 to 0.6 with half of the bytes read: 0.2 + 0.5 * 0.4 = 0.4.
    float fProgress = xLoading.m_fInitialValue + fRead * ( xLoading.m_fEndValue - xLoading.m_fInitialValue );
    MIREO_ASSERT( fProgress >= 0.0f && fProgress <= 1.0f, "invalid progress" );
    fProgress = std::clamp( fProgress, 0.0f, 1.0f );

    // A redraw presents a whole frame, so it waits until the bar has visibly moved.
    if ( !xLoading.m_pxBar->SetPercentage( fProgress ) )
        return;
    Mireo_PlatformRender::BeginFrame();
    if ( xLoading.m_pfnRedraw )
        xLoading.m_pfnRedraw( fProgress );
    xLoading.m_pxBar->Render();
    Mireo_PlatformRender::EndFrame();
}

// Leaves the file at its first chunk, and decoding if it is packed.
bool ReadSignature( int iHandle )
{
    uint8_t aucSignature[MIREO_FILE_SIGNATURE_SIZE];
    if ( !Mireo_FileAccess::ReadBytes( iHandle, aucSignature, sizeof( aucSignature ) ) ||
         !MIREO_VERIFY( Mireo_HasFileSignature( aucSignature ), "\"%s\" isn't an Mireo file.",
                        Mireo_FileAccess::GetFileName( iHandle ) ) )
        return false;
    if ( !HuffmanPackage::HasSignature( aucSignature ) )
        return true;

    // The inner signature is taken past the file's count of bytes, which has the outer one: positions are those of a plain file.
    Mireo_FileDecompress* pxDecoder = Mireo_FileAccess::SetCompressed( iHandle );
    return pxDecoder && MIREO_VERIFY( pxDecoder->Decode( aucSignature ) == sizeof( aucSignature ), "Error reading file" );
}

uint32_t GetHeaderSize( int iExtraWords )
{
    return Mireo_ChunkHeader::SIZE + iExtraWords * sizeof( uint32_t );
}

// All of it but the tag, which has been read.
bool ReadHeader( int iHandle, int iExtraWords, Mireo_ChunkHeader& xHeader )
{
    constexpr uint32_t TAG_SIZE = sizeof( xHeader.m_uTag );
    const uint32_t uSize = GetHeaderSize( iExtraWords );

    // The tag read earlier takes the first word, so that Fields gets the header in one piece. The
    // array has room for the most extra words a row may ask for; only uSize bytes of it are used.
    uint32_t auWords[Mireo_ChunkHeader::SIZE / TAG_SIZE + Mireo_ChunkHeader::MAX_EXTRA_WORDS] = { xHeader.m_uTag };
    if ( !Mireo_FileAccess::ReadBytes( iHandle, &auWords[1], uSize - TAG_SIZE ) )
        return false;
    Mireo_RecordCursor xRecord = Mireo_RecordCursor::Reader( auWords, uSize );
    xHeader.Fields( xRecord, iExtraWords );
    return true;
}

void ReportUnknown( const char* szTag )
{
    MIREO_FAIL( "ERROR: Unknown chunk type '%s'.", szTag );
    Mireo_DebugPrintf( "Error: Unknown chunk type! '%s'.\n", szTag );
}

// Also used for a chunk whose stated size is smaller than its own header.
void ReportReadTooMuch( const char* szTag, uint32_t uRead, uint32_t uSize )
{
    MIREO_FAIL( "Read too much while processing chunk '%s' . Read %u bytes , was expecting %u bytes", szTag, uRead, uSize );
}

void ReportReadTooLittle( const char* szTag, uint32_t uRead, uint32_t uSize, uint32_t uChunkStart )
{
    Mireo_DebugPrintf( "Error reading chunk '%s'. (bChunkReadCompletely = true).\n"
                       "Read %u bytes , was expecting to read %u bytes. File pos = %u.\n",
                       szTag, uRead, uSize, uChunkStart );
    MIREO_FAIL( "Error reading chunk '%s'. Read %u bytes , was expecting to read %u bytes.", szTag, uRead, uSize );
}

void ReportCutShort( const char* szTag, uint32_t uRead, uint32_t uSize )
{
    MIREO_FAIL( "Error skipping to end of chunk '%s'. Read %u bytes , needed to read %u bytes.", szTag, uRead, uSize );
}
}

bool Mireo_Chunk_Loaders::LoadFile( const char* szPath )
{
    return LoadFileWithFlag( szPath, 0 );
}

bool Mireo_Chunk_Loaders::LoadFileWithFlag( const char* szPath, int iFlag )
{
    // Cleared before opening as well, or a file that can't be opened would leave the name from an
    // earlier load standing. A nested load keeps the name found so far.
    if ( s_iNestingDepth < 0 )
        s_xDamagedFile.clear();
    const int iHandle = Mireo_FileAccess::OpenFile( szPath, iFlag );
    if ( iHandle == MIREO_INVALID_HANDLE )
        return false;
    const bool bLoaded = LoadFromHandle( iHandle );
    Mireo_FileAccess::CloseFile( iHandle, iFlag );
    return bLoaded;
}

bool Mireo_Chunk_Loaders::LoadFromHandle( int iHandle )
{
    // For each outermost file the range starts where the bar now stands, so several files in a row
    // carry it on instead of jumping back.
    if ( ++s_iNestingDepth == 0 && s_xLoadingBar.m_pxBar )
        s_xLoadingBar.m_fInitialValue = s_xLoadingBar.m_pxBar->GetPercentage();
    if ( s_iNestingDepth == 0 )
        s_xDamagedFile.clear();
    // Put back below, so that GetCurrentFileName names the outer file again once a nested one is
    // done.
    const int iOuterHandle = std::exchange( s_iCurrentHandle, iHandle );

    const bool bLoaded = ReadChunks( iHandle );

    s_iCurrentHandle = iOuterHandle;
    --s_iNestingDepth;
    return bLoaded;
}

const std::string& Mireo_Chunk_Loaders::GetDamagedFile()
{
    return s_xDamagedFile;
}

void Mireo_Chunk_Loaders::SetUnknownChunkCallback( Mireo_ChunkLoader* pfnCallback )
{
    s_pfnUnknownChunkCallback = pfnCallback;
}

void Mireo_Chunk_Loaders::SetLoadingBar( Mireo_ProgressBar* pxBar, float fEndValue, void ( *pfnRedraw )( float fProgress ) )
{
    const float fInitialValue = pxBar ? pxBar->GetPercentage() : 0.0f;
    MIREO_ASSERT( fInitialValue >= 0.0f && fInitialValue <= 1.0f, "invalid initial value" );
    MIREO_ASSERT( fEndValue >= 0.0f && fEndValue <= 1.0f, "invalid end value" );
    s_xLoadingBar = { pxBar, pfnRedraw, fInitialValue, fEndValue };
}

void Mireo_Chunk_Loaders::ClearLoadingBar()
{
    s_xLoadingBar = {};
}

void Mireo_Chunk_Loaders::SetTotalLoadSize( uint32_t uBytes )
{
    s_fTotalLoadSize = static_cast<float>( uBytes );
}

const char* Mireo_Chunk_Loaders::GetCurrentFileName()
{
    return Mireo_FileAccess::GetFileName( s_iCurrentHandle );
}

// The answer tells only whether the file had the signature. One that breaks off later still gives
// true, and GetDamagedFile then has the name.
bool Mireo_Chunk_Loaders::ReadChunks( int iHandle )
{
    if ( !MIREO_VERIFY( iHandle != MIREO_INVALID_HANDLE, "Invalid file handle." ) )
        return false;

    const bool bChunkFile = ReadSignature( iHandle );
    bool bReading = bChunkFile, bAtEnd = false;
    while ( bReading && !bAtEnd )
    {
        uint32_t uTag;
        bReading = MIREO_VERIFY( Mireo_FileAccess::ReadBytes( iHandle, &uTag, sizeof( uTag ) ), "Error reading file" );
        // The end tag stands alone, with no header to read after it.
        bAtEnd = bReading && uTag == MIREO_CHUNK_TAG_END;
        bReading = bReading && ( bAtEnd || ReadChunk( iHandle, uTag ) );
        UpdateLoadingBar( iHandle );
    }
    // The first file to break off keeps its place: a nested one is noted before the file that
    // loaded it.
    if ( !bAtEnd && s_xDamagedFile.empty() )
        s_xDamagedFile = Mireo_FileAccess::GetFileName( iHandle );
    return bChunkFile;
}

// False when the file can't be read any further.
bool Mireo_Chunk_Loaders::ReadChunk( int iHandle, uint32_t uTag )
{
    const uint32_t uChunkStart = static_cast<uint32_t>( Mireo_FileAccess::GetPosition( iHandle ) - sizeof( uTag ) );
    // A tag without an engine row goes to the game's callback, with no extra words in its header.
    // The callback may be null, which counts as not read.
    const Row xGameRow = { uTag, 0, s_pfnUnknownChunkCallback };
    const Row* pxEngineRow = FindRow( uTag );
    const Row& xRow = pxEngineRow ? *pxEngineRow : xGameRow;

    Mireo_ChunkHeader xHeader = { .m_uTag = uTag };
    if ( !ReadHeader( iHandle, xRow.m_iExtraWords, xHeader ) )
        return false;
    const std::string xTag = xHeader.GetTagText();
    const uint32_t uHeaderSize = GetHeaderSize( xRow.m_iExtraWords );
    // Has to come before the subtraction below, which is unsigned: a size of 0 would wrap to a
    // huge body.
    if ( xHeader.m_uSize < uHeaderSize )
    {
        ReportReadTooMuch( xTag.c_str(), uHeaderSize, xHeader.m_uSize );
        return false;
    }

    // The whole body is taken before the loader runs, so the next chunk starts in the right place
    // however little the loader reads.
    const std::optional<std::span<const uint8_t>> aucBody = Mireo_FileAccess::ViewBytes( iHandle, xHeader.m_uSize - uHeaderSize );
    if ( !aucBody )
    {
        ReportCutShort( xTag.c_str(), uHeaderSize, xHeader.m_uSize );
        return false;
    }

    Mireo_RecordCursor xBody = Mireo_RecordCursor::Reader( *aucBody );
    const bool bReadCompletely = xRow.m_pfnLoad && xRow.m_pfnLoad( xHeader, xBody );
    const uint32_t uRead = uHeaderSize + xBody.GetPosition(); // of a failed cursor: up to the field that failed
    // A failed cursor ends the file whatever the loader answered. Loaders that want to lose just
    // their own object read with a copy.
    if ( xBody.HasFailed() )
    {
        ReportReadTooMuch( xTag.c_str(), uRead + xBody.GetBytesRefused(), xHeader.m_uSize );
        return false;
    }

    // A loader that returns false has given the chunk up, so unread bytes are worth a report only
    // after true. Neither case stops the file.
    if ( bReadCompletely && uRead < xHeader.m_uSize )
        ReportReadTooLittle( xTag.c_str(), uRead, xHeader.m_uSize, uChunkStart );
    if ( !bReadCompletely && !pxEngineRow )
        ReportUnknown( xTag.c_str() );
    return true;
}

bool Mireo_Chunk_Loaders::LoadFileInfoChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    MIREO_ASSERT( xHeader.m_iVersion <= MIREO_CHUNK_FILEINFO_VERSION, "Unknown chunk version" );
    const uint32_t uTotal = xBody.Read<uint32_t>();
    // A nested file has its own size, which would spoil the bar of the outermost one.
    if ( s_iNestingDepth == 0 )
        SetTotalLoadSize( uTotal );
    return true;
}
