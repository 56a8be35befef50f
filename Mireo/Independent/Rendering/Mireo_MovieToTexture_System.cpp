/*
 * Keeps a fixed number of movie streams, each bound to a texture and known by a handle that is
 * also its index in the storage. Initialise makes the handle list and the storage; without them
 * the other calls report an error and play nothing. PlayMovie fills the slot of a fresh handle and
 * StopMovie empties it before giving the handle back, so an active handle always has a stream.
 * UpdateAll depends on that pairing when it advances them all.
 */
#include "Rendering/Mireo_MovieToTexture_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_CharString.h"
#include "Core/Mireo_HandleList.h"
#include "Core/Mireo_String.h"
#include "Rendering/Mireo_MovieStream.h"
#include "Rendering/Mireo_TextureManagement.h"

namespace
{
std::unique_ptr<Mireo_TrackingHandleList> s_pxMovieHandles;
std::vector<std::unique_ptr<Mireo_MovieStream>> s_ppxStreamStorage; // by handle; null where it is free

bool CheckMoviesInitialised()
{
    return MIREO_VERIFY( s_pxMovieHandles, "Mireo_MovieToTexture_System not initialised" );
}

bool CheckMovieHandle( int iMovieHandle )
{
    // The order matters: the handle must be known to be valid before it is used as an index, as
    // the vector checks no bounds itself.
    return CheckMoviesInitialised() && MIREO_VERIFY( iMovieHandle != MIREO_INVALID_HANDLE, "Invalid handle" ) &&
           MIREO_VERIFY( s_pxMovieHandles->IsValidHandle( iMovieHandle ) && s_ppxStreamStorage[iMovieHandle], "Invalid handle" );
}

// "\Signs\Neon.tga" plays "FMV\signs\Neon.bik", and "\fmv\Neon.tga" plays "FMV\Neon.bik".
std::string GetTextureMoviePath( const char* szTextureName )
{
    Mireo_CharString xDirectory, xName;
    Mireo_CharString( szTextureName ).SplitPath( &xDirectory, &xName, nullptr );
    std::string xFolder( xDirectory );
    std::ranges::transform( xFolder, xFolder.begin(), Mireo_String::ToLower<char> );
    // The comparison follows the lower-casing, so "\FMV" is recognised too and doesn't become
    // "FMV\fmv".
    return "FMV" + ( xFolder == "\\fmv" ? "" : xFolder ) + "\\" + xName.GetString() + ".bik";
}
}

void Mireo_MovieToTexture_System::Initialise( int iMaxMovies, bool bStartTextureMovies )
{
    if ( !MIREO_VERIFY( !s_pxMovieHandles, "Mireo_MovieToTexture_System already initialised" ) )
        return;

    s_pxMovieHandles = std::make_unique<Mireo_TrackingHandleList>( iMaxMovies );
    s_ppxStreamStorage.resize( s_pxMovieHandles->GetSize() );
    if ( !bStartTextureMovies )
        return;

    for ( int iTextureID = 0; iTextureID < MIREO_MAX_NO_OF_TEXTURES; ++iTextureID )
    {
        // These movies draw on the same iMaxMovies handles as later calls. Their handles aren't
        // kept, but FindMovieByTexture still finds them and StopAll ends them.
        if ( Mireo_TextureManagement::GetTextureFlags( iTextureID ) & MIREO_TEXTURE_FLAG_MOVIE )
            PlayMovie( iTextureID, GetTextureMoviePath( Mireo_TextureManagement::GetTextureName( iTextureID ) ).c_str(), true,
                       false );
    }
}

void Mireo_MovieToTexture_System::Shutdown()
{
    // Must come first, because StopAll needs the handle list.
    StopAll();
    s_pxMovieHandles.reset();
    s_ppxStreamStorage.clear();
}

int Mireo_MovieToTexture_System::PlayMovie( int iTextureID, const char* szPath, bool bLoop, bool bHoldLastFrame )
{
    int iMovieHandle;
    if ( !CheckMoviesInitialised() || !s_pxMovieHandles->AllocateHandle( iMovieHandle ) )
        return MIREO_INVALID_HANDLE;

    s_ppxStreamStorage[iMovieHandle] = Mireo_MovieStream::Open( iTextureID, szPath, bLoop, bHoldLastFrame );
    if ( s_ppxStreamStorage[iMovieHandle] )
        return iMovieHandle;
    // Without this, each movie that fails to open would use up a handle for good.
    s_pxMovieHandles->ReleaseHandle( iMovieHandle );
    return MIREO_INVALID_HANDLE;
}

void Mireo_MovieToTexture_System::StopMovie( int iMovieHandle )
{
    if ( !CheckMovieHandle( iMovieHandle ) )
        return;
    s_ppxStreamStorage[iMovieHandle].reset();
    // The number can now go to another movie, so copies of the old handle must no longer be used.
    s_pxMovieHandles->ReleaseHandle( iMovieHandle );
}

void Mireo_MovieToTexture_System::StopAll()
{
    // StopMovie releases the handle that is being visited, so ForEachActive has to allow that
    // during its walk.
    if ( CheckMoviesInitialised() )
        s_pxMovieHandles->ForEachActive( StopMovie );
}

void Mireo_MovieToTexture_System::UpdateAll()
{
    if ( CheckMoviesInitialised() )
        s_pxMovieHandles->ForEachActive( []( int iMovieHandle ) { s_ppxStreamStorage[iMovieHandle]->Update(); } );
}

bool Mireo_MovieToTexture_System::IsMovieFinished( int iMovieHandle )
{
    // A finished movie keeps its handle and stream until it is stopped.
    return CheckMovieHandle( iMovieHandle ) && s_ppxStreamStorage[iMovieHandle]->IsFinished();
}

const Mireo_MovieStream* Mireo_MovieToTexture_System::FindMovieByTexture( int iTextureID )
{
    if ( !CheckMoviesInitialised() )
        return nullptr;

    for ( const auto& pxStream : s_ppxStreamStorage )
    {
        // If several movies play into one texture, the one with the lowest handle is returned. The
        // pointer is valid only until that movie stops.
        if ( pxStream && pxStream->GetTextureID() == iTextureID )
            return pxStream.get();
    }
    return nullptr;
}
