#pragma once

// Reads files by handle, at most two at a time. A file is brought into memory whole when it is opened, so reading is copying;
// the bytes of a packed file are decoded on the way. Main thread only. Names are those of Mireo_Os.

#include <cstdint>
#include <optional>
#include <span>

class Mireo_FileDecompress;

enum Mireo_AsyncStatus
{
    MIREO_ASYNC_FAILED,
    MIREO_ASYNC_LOADING,
    MIREO_ASYNC_DONE
};

class Mireo_FileAccess
{
public:
    static constexpr int MAX_OPEN_FILES = 2;

    static void Initialise();
    static void Shutdown(); // reports and closes what is still open

    // MIREO_INVALID_HANDLE for a file that is missing, unreadable or empty. The flags mean nothing on this platform.
    static int OpenFile( const char* szPath, int iFlag = 0 );
    static int OpenFileAsync( const char* szPath ); // can be read once its status says so
    static Mireo_AsyncStatus GetAsyncStatus( int iFileHandle );
    static void CloseFile( int iFileHandle, int iFlag = 0 );

    // For a file whose signature has just been read and names a package: all further reading decodes. Null for a broken package.
    static Mireo_FileDecompress* SetCompressed( int iFileHandle );

    // A read beyond the end is reported, fails and leaves the position where it was.
    static bool ReadBytes( int iFileHandle, void* pDestination, int iNumBytes );
    static bool SkipBytes( int iFileHandle, int iNumBytes ); // may pass the end of a plain file: the next read fails

    // The next bytes, none if so asked, without a copy; valid until this file is viewed again or closed.
    static std::optional<std::span<const uint8_t>> ViewBytes( int iFileHandle, uint32_t uNumBytes );

    // A text that is stored in groups of four bytes, cut after 511 characters; valid until the next call.
    static const char* ReadString( int iFileHandle, int* piLength = nullptr, int* piWordCount = nullptr );

    static const char* GetFileName( int iFileHandle );
    static int64_t GetPosition( int iFileHandle );                 // bytes handed out or skipped
    static void SetPosition( int iFileHandle, int64_t iPosition ); // changes only that count, not what is read next
};
