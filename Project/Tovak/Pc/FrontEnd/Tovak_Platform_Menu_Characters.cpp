/*
 * Loads the menu characters through one asynchronous file handle and a flag that tells whether
 * they arrived. Start opens the file, sleeps until it is read, and calls Poll, which hands the
 * data to the chunk loaders and closes the file through Abort.
 */
#include "FrontEnd/Tovak_Platform_Menu.h"

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"
#include "FileAccess/Mireo_FileAccess.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"

static int s_iCharacterFile = MIREO_INVALID_HANDLE;
static bool s_bCharactersLoaded = false;

void Tovak_Platform_Menu::StartFrontEndCharacterLoad()
{
    if ( !MIREO_VERIFY( s_iCharacterFile == MIREO_INVALID_HANDLE, "File loading already started" ) )
        return;

    // Cleared first, so that a reload that fails doesn't leave the flag of an earlier success.
    s_bCharactersLoaded = false;
    s_iCharacterFile = Mireo_FileAccess::OpenFileAsync( "misc\\MpChars\\FEChars.mro" );
    if ( !MIREO_VERIFY( s_iCharacterFile != MIREO_INVALID_HANDLE, "Invalid handle" ) )
        return;

    // A failed read ends the wait too, since only the loading status keeps it going.
    while ( Mireo_FileAccess::GetAsyncStatus( s_iCharacterFile ) == MIREO_ASYNC_LOADING )
        Mireo_Os::Sleep( 1 );
    PollFrontEndCharacterLoad();
}

void Tovak_Platform_Menu::PollFrontEndCharacterLoad()
{
    if ( s_iCharacterFile == MIREO_INVALID_HANDLE )
        return;

    const Mireo_AsyncStatus eStatus = Mireo_FileAccess::GetAsyncStatus( s_iCharacterFile );
    if ( eStatus == MIREO_ASYNC_LOADING )
        return;

    // The chunks are read only if the file arrived whole; both steps must succeed.
    s_bCharactersLoaded = eStatus == MIREO_ASYNC_DONE && Mireo_Chunk_Loaders::LoadFromHandle( s_iCharacterFile );
    MIREO_ASSERT( s_bCharactersLoaded, "Error in streaming load of MP skins" );
    AbortFrontEndCharacterLoad();
}

void Tovak_Platform_Menu::AbortFrontEndCharacterLoad()
{
    // The handle is invalid after the exchange, so a second call does nothing and a new load may
    // start. The loaded flag stays as it is, which lets Poll close the file this way after a
    // success.
    if ( s_iCharacterFile != MIREO_INVALID_HANDLE )
        Mireo_FileAccess::CloseFile( std::exchange( s_iCharacterFile, MIREO_INVALID_HANDLE ) );
}

bool Tovak_Platform_Menu::AreCharactersAvailable()
{
    return s_bCharactersLoaded || Tovak_Menu_System::AreInGameMenusActive(); // a running game has brought its own
}
