#pragma once

// The machine's half of Mireo_FileAccess: one file's image in memory. The image is a copy, not a mapping, which would crash
// the game when another program shortened the file.

#include "FileAccess/Mireo_FileAccess.h"

#include <atomic>
#include <cstdio>
#include <thread>

class Mireo_PlatformFileAccess
{
public:
    // Null for a file that is missing, empty, unreadable or too large. An asynchronous one is read by a thread of its own,
    // which destroying the object stops.
    static std::unique_ptr<Mireo_PlatformFileAccess> Open( const char* szPath, bool bAsynchronous );

    bool IsAsynchronous() const { return m_xWorker.joinable(); }
    Mireo_AsyncStatus GetStatus() const { return m_eStatus; }

    // The whole file, once it is loaded.
    std::span<const uint8_t> GetImage() const { return { m_pucImage.get(), m_uSize }; }

private:
    void Load( FILE* pxFile, size_t uPieceSize, const std::stop_token& xStop );

    std::unique_ptr<uint8_t[]> m_pucImage;
    size_t m_uSize = 0;
    std::atomic<Mireo_AsyncStatus> m_eStatus = MIREO_ASYNC_LOADING;
    std::jthread m_xWorker; // last, so that it has stopped before the image is freed
};
