#pragma once

// Plays movies into ordinary textures, so that whatever is drawn with one shows the movie. Whoever shows movies calls UpdateAll
// once per frame. While a movie plays it takes the place of its id's picture; afterwards the id has none. Main thread only.

class Mireo_MovieStream;

class Mireo_MovieToTexture_System
{
public:
    // With bStartTextureMovies, every texture that is flagged as a movie gets its looping film from the folder "FMV".
    static void Initialise( int iMaxMovies, bool bStartTextureMovies );
    static void Shutdown();

    // Gives a handle; MIREO_INVALID_HANDLE, and the texture stays as it is, when none is free or the movie doesn't open.
    static int PlayMovie( int iTextureID, const char* szPath, bool bLoop, bool bHoldLastFrame );
    static void StopMovie( int iMovieHandle );
    static void StopAll();

    static void UpdateAll();

    static bool IsMovieFinished( int iMovieHandle );                      // never for one that loops or holds its last frame
    static const Mireo_MovieStream* FindMovieByTexture( int iTextureID ); // null when none plays into it
};
