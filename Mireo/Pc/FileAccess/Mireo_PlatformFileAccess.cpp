/*
 * Reads a whole file into a heap buffer, either before Open returns or on a worker thread. Open
 * finds the size and allocates, Load fills the buffer and sets the status last. The image may be
 * used only once that status is MIREO_ASYNC_DONE.
 */
#include "FileAccess/Mireo_PlatformFileAccess.h"

#include "Core/Mireo_Os.h"

#include <algorithm>
#include <limits>

namespace
{
constexpr size_t ASYNC_PIECE_BYTES = 4096; // small, so that a worker stops promptly
}

std::unique_ptr<Mireo_PlatformFileAccess> Mireo_PlatformFileAccess::Open( const char* szPath, bool bAsynchronous )
{
    size_t uSize = 0;
    Mireo_Os::File pxSource = Mireo_Os::OpenForReading( szPath, uSize );
    if ( !pxSource || uSize == 0 || uSize > std::numeric_limits<uint32_t>::max() )
        return nullptr;

    auto pxFile = std::make_unique<Mireo_PlatformFileAccess>();
    pxFile->m_uSize = uSize;
    pxFile->m_pucImage.reset( new ( std::nothrow ) uint8_t[uSize] );
    if ( !pxFile->m_pucImage )
        return nullptr;

    if ( bAsynchronous )
    {
        // The worker owns the open file but only points to the object, whose destructor therefore
        // has to join it.
        pxFile->m_xWorker = std::jthread( [pxThis = pxFile.get(), pxOwned = std::move( pxSource )]( std::stop_token xStop ) {
            pxThis->Load( pxOwned.get(), ASYNC_PIECE_BYTES, xStop );
        } );
        return pxFile;
    }
    pxFile->Load( pxSource.get(), uSize, {} );
    return pxFile->GetStatus() == MIREO_ASYNC_DONE ? std::move( pxFile ) : nullptr;
}

void Mireo_PlatformFileAccess::Load( FILE* pxFile, size_t uPieceSize, const std::stop_token& xStop )
{
    size_t uLoaded = 0;
    while ( uLoaded < m_uSize && !xStop.stop_requested() )
    {
        const size_t uWanted = std::min( uPieceSize, m_uSize - uLoaded );
        if ( std::fread( &m_pucImage[uLoaded], 1, uWanted, pxFile ) != uWanted )
            break;
        uLoaded += uWanted;
    }
    // A stop or a short read leaves the count below the size and so means failure; a stop after
    // the last piece changes nothing.
    m_eStatus = uLoaded == m_uSize ? MIREO_ASYNC_DONE : MIREO_ASYNC_FAILED;
}
