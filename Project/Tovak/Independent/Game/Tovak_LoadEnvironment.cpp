/*
 * Chooses, reads and identifies the current level, whose path s_szLevelFileName most of these
 * functions share. LoadCurrentLevel strips the quotes from the path, has LoadEnvironment read the
 * level and set it up, and only then takes the digest and resets the mission's state. A mission's
 * level has to be chosen before that, or the path that was current is loaded again. The entity
 * file is found by giving the level's path another extension.
 */
#include "Game/Tovak_LoadEnvironment.h"

#include "Animation/Tovak_Animation.h"
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_CharString.h"
#include "Core/Mireo_Os.h"
#include "Core/Tovak_Platform_Core.h"
#include "Entity/Mireo_StaticMessage_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_State.h"
#include "Game/Tovak_Mission_System.h"
#include "Multiplayer/Tovak_Game_Info.h"
#include "Rendering/Mireo_Env_System.h"
#include "Rendering/Mireo_Module_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Shapes/Mireo_Shape_System.h"
#include "Sound/Mireo_Sound_System.h"
#include "Sound/Mireo_StreamingBackgroundSound_System.h"

namespace
{
constexpr const char* DEFAULT_LEVEL_FILE = "\"Environments\\test\\test.mro\"";
constexpr const char* COOP_CHARACTERS_FILE = "misc\\MpChars\\CoChars.mro";
constexpr int TEXT_NOT_LOADED = 1693, TEXT_LEVEL_NOT_LOADED = 1028;

// Passes the result through, so that a load can be logged inside a condition or a return.
bool LogLoadResult( bool bLoaded )
{
    Tovak_Game_Info::Log( "LOADENV: LoadMireoFile returned %s", bLoaded ? "TRUE" : "FALSE" );
    return bLoaded;
}

// Keeps the folder: Environments\test\test.mro becomes Environments\test\test. A bare file name
// gets no backslash, which would make it a path from the root.
std::string RemoveExtension( const char* szFileName )
{
    Mireo_CharString xDirectory, xName;
    Mireo_CharString( szFileName ).SplitPath( &xDirectory, &xName, nullptr );
    const std::string xFolder = xDirectory.GetString();
    return ( xFolder.empty() ? xFolder : xFolder + '\\' ) + xName.GetString();
}

bool ReadLevelFile( const char* szFileName )
{
    const bool bLoadedFile = LogLoadResult( Mireo_Chunk_Loaders::LoadFile( szFileName ) );
    MIREO_ASSERT( bLoadedFile, "failed to load environment, will try .mro extension" );

    std::string xName = RemoveExtension( szFileName );
    Tovak_Game_Info::Log( "LOADENV: Filename set to \"%s\"", xName );
    if ( bLoadedFile )
        return true;

    // The extension is replaced, not added to: a\b.lev is tried again as a\b.mro.
    xName += ".mro";
    Tovak_Game_Info::Log( "LOADENV: Attempting to load \"%s\"", xName );
    return LogLoadResult( Mireo_Chunk_Loaders::LoadFile( xName.c_str() ) );
}

// One digest runs over both files, the level file first, so a change in either gives another
// edition. A file that can't be read adds nothing and isn't reported.
Mireo_MD5Digest DigestLevelFiles( const std::string& xLevelFile )
{
    Mireo_MD5 xDigest;
    for ( const std::string& xPath : { xLevelFile, RemoveExtension( xLevelFile.c_str() ) + ".ent" } )
    {
        std::vector<uint8_t> aucFile;
        if ( Mireo_Os::ReadFile( xPath.c_str(), aucFile ) )
            xDigest.Update( aucFile.data(), aucFile.size() );
    }
    return xDigest.Final();
}

// Called only when the level file has been read whole and holds an environment. Free memory is
// given back last, after the loaders have run.
void SetUpLoadedLevel()
{
    Tovak_Game_Info::Log( "LOADENV: Initialising module system" );
    Mireo_Module_System::CreateModules();
    Tovak_Game_Info::Log( "LOADENV: Loading .mod files" );
    Mireo_Module_System::LoadModuleFile();
    Tovak_Game_Info::Log( "LOADENV: Initialising animations" );
    Tovak_Animation::Initialise();
    Tovak_Game_Info::Log( "LOADENV: Loading all shapes" );
    Mireo_Shape_System::RefreshShapes();
    Tovak_Game_Info::Log( "LOADENV: Loading textures" );
    Mireo_TextureManagement::LoadTextures();
    Mireo_PlatformRender::WarmUp();
    Mireo_Os::ReturnFreeMemory();
}
}

bool Tovak_LoadEnvironment::ChooseLevelOfMission( int eMission )
{
    const char* const szLevelName = Tovak_Mission_System::GetLevelFileName( eMission );
    // Without a name the level that was current before stays current.
    if ( !MIREO_VERIFY( szLevelName && szLevelName[0], "No level filename" ) )
        return false;

    s_szLevelFileName = Tovak_Platform_Core::GetEnvironmentFileName( szLevelName );
    return true;
}

bool Tovak_LoadEnvironment::LoadEnvironment( const char* szFileName )
{
    // Music and ambient sounds are still off on return, whether the load works or not.
    Mireo_StreamingBackgroundSound_System::SetVolumeScale( 0.0f );
    Tovak_Game_Info::Log( "LOADENV: Background sound muted" );
    Mireo_Sound_System::s_bAmbientSoundsSuppressed = true;
    Tovak_Game_Info::Log( "LOADENV: Phonons disabled" );

    const bool bRead = ReadLevelFile( szFileName );
    const std::string& xDamaged = Mireo_Chunk_Loaders::GetDamagedFile();
    // A load can return true and still have met a damaged file, so both are checked. The
    // environment is looked for last, so that its report appears only when the files themselves
    // were read.
    if ( bRead && xDamaged.empty() &&
         MIREO_VERIFY( Mireo_Env_System::GetEnvironment(), "\"%s\" holds no environment", szFileName ) )
    {
        SetUpLoadedLevel();
        return true;
    }
    // The damaged file may be another than the one asked for, so the player is told its name when
    // there is one.
    Tovak_Menu_System::QueueNotice( TEXT_NOT_LOADED, TEXT_LEVEL_NOT_LOADED, xDamaged.empty() ? szFileName : xDamaged );
    Tovak_Game_Info::Log( "LOADENV: Shutting down loading screen" );
    Tovak_Menu_Splash_Screen_System::ReleaseLoadingScreen();
    Tovak_Game_Info::Log( "LOADENV: Killing loading bar" );
    Mireo_Chunk_Loaders::ClearLoadingBar();
    // Only a line in the log: the program goes on, and the caller gets false.
    Tovak_Game_Info::Log( "LOADENV: Unhandled case of load failed... executing Crash(Now, true)" );
    return false;
}

bool Tovak_LoadEnvironment::LoadCurrentLevel()
{
    if ( s_szLevelFileName.empty() )
        s_szLevelFileName = DEFAULT_LEVEL_FILE;
    Tovak_Game_Info::Log( "LOADENV: DefaultFileToLoad \"%s\"", s_szLevelFileName );
    // The bare path is stored back, because the digest and LoadEntityFile build file names from
    // it. With ab in quotes the second quote is at 3, so 3 - 1 = 2 characters are kept from
    // position 1. If the second quote is absent, all the rest is kept.
    if ( s_szLevelFileName.starts_with( '"' ) )
        s_szLevelFileName = s_szLevelFileName.substr( 1, s_szLevelFileName.find( '"', 1 ) - 1 );

    if ( !LogLoadResult( LoadEnvironment( s_szLevelFileName.c_str() ) ) )
        return false;

    s_aucEdition = DigestLevelFiles( s_szLevelFileName );
    // The result isn't looked at: the level counts as loaded without these characters too.
    if ( Tovak_Game_Mode::IsGameCoop() )
        Mireo_Chunk_Loaders::LoadFile( COOP_CHARACTERS_FILE );
    Tovak_Game_Info::Log( "LOADENV: Resetting mission flags" );
    Tovak_Mission_State::Reset();
    return true;
}

bool Tovak_LoadEnvironment::LoadEntityFile()
{
    // The file brings them. The other set is the cutscenes'.
    Mireo_StaticMessage_System::SetBlocks( MIREO_STATICMESSAGE_SET_0, {} );
    // Relies on the path having lost its quotes, which LoadCurrentLevel sees to.
    const std::string xName = RemoveExtension( s_szLevelFileName.c_str() ) + ".ent";
    const bool bRead = Mireo_Chunk_Loaders::LoadFile( xName.c_str() ) && Mireo_Chunk_Loaders::GetDamagedFile().empty();
    // Unlike in LoadEnvironment, the loading screen and its bar are left as they are.
    if ( !MIREO_VERIFY( bRead, "The entities in %s can't be read", xName.c_str() ) )
        Tovak_Menu_System::QueueNotice( TEXT_NOT_LOADED, TEXT_LEVEL_NOT_LOADED, xName );
    return bRead;
}

Mireo_MD5Digest Tovak_LoadEnvironment::GetEdition( int eMission )
{
    // Works from the mission's own path and leaves s_szLevelFileName alone, so it can be asked
    // about a level that isn't loaded.
    return DigestLevelFiles( Tovak_Platform_Core::GetEnvironmentFileName( Tovak_Mission_System::GetLevelFileName( eMission ) ) );
}

void Tovak_LoadEnvironment::LevelPathField( Mireo_RecordCursor& xRecord )
{
    char szPath[32];
    Mireo_String::Copy( szPath, s_szLevelFileName.c_str() );
    // A read fills only the local copy, which is dropped on return.
    xRecord.FixedText( szPath );
}
