#include "Core/Mireo_Os.h"

#include "Core/Mireo_Os_Paths.h"

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <filesystem>
#include <memory>
#include <optional>

#include <dirent.h>
#include <fcntl.h>
#include <signal.h>
#include <strings.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace
{
constexpr char FILES_BESIDE_SUFFIX[] = ".new";

struct Mireo_OsFolders
{
    std::string m_xData;
    std::string m_xUser;
};

Mireo_OsFolders ChooseFolders( std::string xData, std::string xUser )
{
    std::error_code xError;
    if ( xData.empty() )
        xData = Mireo_GetEnvironment( "VANTAR_DATA" );
    xData = xData.empty() ? fs::current_path( xError ) : fs::absolute( xData, xError );

    if ( xUser.empty() )
        xUser = Mireo_GetEnvironment( "VANTAR_HOME" );
    if ( xUser.empty() )
        xUser = access( xData.c_str(), W_OK ) == 0 ? xData : Mireo_GetOwnFolder( "XDG_DATA_HOME", ".local/share" );
    xUser = fs::absolute( xUser, xError );
    fs::create_directories( xUser, xError );
    return { xData, xUser };
}

// Not a plain variable: a check may fail, and be logged, while the program's static objects are constructed.
std::optional<Mireo_OsFolders>& GetChosenFolders()
{
    static std::optional<Mireo_OsFolders> s_xFolders;
    return s_xFolders;
}

const Mireo_OsFolders& GetFolders()
{
    std::optional<Mireo_OsFolders>& xFolders = GetChosenFolders();
    if ( !xFolders )
        xFolders = ChooseFolders( "", "" );
    return *xFolders;
}

// Sorted, since the system lists them in any order.
std::vector<std::string> ListEntries( const fs::path& xFolder )
{
    std::vector<std::string> axNames;
    std::error_code xError;
    for ( fs::directory_iterator xEntry( xFolder, xError ), xEnd; xEntry != xEnd; xEntry.increment( xError ) )
        axNames.push_back( xEntry->path().filename() );
    std::ranges::sort( axNames );
    return axNames;
}

// The entry as the folder spells it, of several the first in order; as it was asked for when there is none. Music begins in play,
// so this makes no list of the folder.
std::string GetSpelling( const fs::path& xFolder, const std::string& xName )
{
    if ( access( ( xFolder / xName ).c_str(), F_OK ) == 0 )
        return xName;

    std::string xSpelling;
    const std::unique_ptr<DIR, int ( * )( DIR* )> pxEntries( opendir( xFolder.c_str() ), closedir );
    while ( const dirent* const pxEntry = pxEntries ? readdir( pxEntries.get() ) : nullptr )
    {
        if ( strcasecmp( pxEntry->d_name, xName.c_str() ) == 0 && ( xSpelling.empty() || pxEntry->d_name < xSpelling ) )
            xSpelling = pxEntry->d_name;
    }
    return xSpelling.empty() ? xName : xSpelling;
}

// The path that a name stands for below a folder, whether or not it exists. Empty for a name that is refused: no call of the
// system accepts that.
fs::path Resolve( const std::string& xFolder, const char* szName )
{
    if ( !szName )
        return {};
    std::string xName = szName;
    fs::path xPath = xName.starts_with( '/' ) ? "/" : xFolder;
    std::ranges::replace( xName, '\\', '/' );

    bool bNamesSomething = false;
    for ( const fs::path& xStep : fs::path( xName ).relative_path() )
    {
        if ( xStep == ".." )
            return {};
        if ( xStep.empty() || xStep == "." )
            continue;
        xPath /= GetSpelling( xPath, xStep );
        bNamesSomething = true;
    }
    return bNamesSomething ? xPath : fs::path();
}

fs::path ResolveInUserFolder( const char* szName )
{
    return Resolve( GetFolders().m_xUser, szName );
}

// The process that writes this file beside another, or was ended before it had done so; 0 for any other file.
pid_t GetWriter( std::string_view xName )
{
    const size_t uId = xName.find_last_not_of( "0123456789" ) + 1;
    pid_t iWriter = 0;
    if ( xName.substr( 0, uId ).ends_with( FILES_BESIDE_SUFFIX ) )
        std::from_chars( xName.data() + uId, xName.data() + xName.size(), iWriter );
    return iWriter;
}

bool WriteAll( int iFile, const char* pcData, size_t uSize )
{
    while ( uSize > 0 )
    {
        const ssize_t iWritten = TEMP_FAILURE_RETRY( write( iFile, pcData, uSize ) );
        if ( iWritten <= 0 )
            return false;
        pcData += iWritten;
        uSize -= iWritten;
    }
    return true;
}

// Writes beside the old file and renames, so that a crash or a full disk leaves the old file or the new one.
bool ReplaceFile( const std::string& xPath, const void* pData, size_t uSize )
{
    // The process id keeps two copies of the program that share a folder out of each other's way.
    const std::string xBeside = xPath + FILES_BESIDE_SUFFIX + std::to_string( getpid() );
    const int iFile = open( xBeside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_NOFOLLOW | O_CLOEXEC, 0666 );
    if ( iFile < 0 )
        return false;

    const bool bOnDisk = WriteAll( iFile, static_cast<const char*>( pData ), uSize ) && fsync( iFile ) == 0;
    if ( close( iFile ) == 0 && bOnDisk && rename( xBeside.c_str(), xPath.c_str() ) == 0 )
        return true;
    unlink( xBeside.c_str() );
    return false;
}
}

std::string Mireo_GetEnvironment( const char* szVariable )
{
    const char* szValue = std::getenv( szVariable );
    return szValue ? szValue : "";
}

std::string Mireo_GetOwnFolder( const char* szVariable, const char* szBelowHome )
{
    const std::string xBase = Mireo_GetEnvironment( szVariable );
    return ( xBase.empty() ? fs::path( Mireo_GetEnvironment( "HOME" ) ) / szBelowHome : fs::path( xBase ) ) / "vantar-oskel";
}

void Mireo_Os::SetFolders( const std::string& xDataFolder, const std::string& xUserFolder )
{
    GetChosenFolders() = ChooseFolders( xDataFolder, xUserFolder );
}

const std::string& Mireo_Os::GetDataFolder()
{
    return GetFolders().m_xData;
}

const std::string& Mireo_Os::GetUserFolder()
{
    return GetFolders().m_xUser;
}

// On a file system without locks nobody can have it.
bool Mireo_Os::TakeUserFolder()
{
    const int iFolder = open( GetUserFolder().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC ); // stays open
    return iFolder < 0 || flock( iFolder, LOCK_EX | LOCK_NB ) == 0 || errno != EWOULDBLOCK;
}

bool Mireo_Os::FindFile( const char* szName, std::string& xPath )
{
    for ( const std::string* pxFolder : { &GetUserFolder(), &GetDataFolder() } )
    {
        const fs::path xCandidate = Resolve( *pxFolder, szName );
        std::error_code xError;
        if ( fs::is_regular_file( xCandidate, xError ) )
        {
            xPath = xCandidate;
            return true;
        }
    }
    return false;
}

Mireo_Os::File Mireo_Os::OpenForReading( const char* szName, size_t& uSize )
{
    std::string xPath;
    File pxFile( FindFile( szName, xPath ) ? std::fopen( xPath.c_str(), "rbe" ) : nullptr );
    struct stat xStatus;
    if ( !pxFile || fstat( fileno( pxFile.get() ), &xStatus ) != 0 )
        return nullptr;
    uSize = xStatus.st_size;
    return pxFile;
}

bool Mireo_Os::ReadFile( const char* szName, std::vector<unsigned char>& xData )
{
    size_t uSize = 0;
    const File pxFile = OpenForReading( szName, uSize );
    xData.resize( uSize );
    if ( pxFile && ( uSize == 0 || std::fread( xData.data(), uSize, 1, pxFile.get() ) == 1 ) )
        return true;
    xData.clear();
    return false;
}

bool Mireo_Os::WriteFile( const char* szName, const void* pData, size_t uSize )
{
    const fs::path xPath = ResolveInUserFolder( szName );
    return !xPath.empty() && ReplaceFile( xPath, pData, uSize );
}

FILE* Mireo_Os::OpenForAppending( const char* szName )
{
    return std::fopen( ResolveInUserFolder( szName ).c_str(), "ae" );
}

bool Mireo_Os::RenameFile( const char* szName, const char* szNewName )
{
    return rename( ResolveInUserFolder( szName ).c_str(), ResolveInUserFolder( szNewName ).c_str() ) == 0;
}

bool Mireo_Os::DeleteFile( const char* szName )
{
    return unlink( ResolveInUserFolder( szName ).c_str() ) == 0;
}

bool Mireo_Os::CreateFolder( const char* szName )
{
    const fs::path xPath = ResolveInUserFolder( szName );
    std::error_code xError;
    fs::create_directories( xPath, xError );
    return fs::is_directory( xPath, xError );
}

bool Mireo_Os::RemoveFolder( const char* szName )
{
    const fs::path xFolder = ResolveInUserFolder( szName );
    for ( const std::string& xName : ListEntries( xFolder ) )
    {
        if ( GetWriter( xName ) != 0 )
            unlink( ( xFolder / xName ).c_str() );
    }
    return rmdir( xFolder.c_str() ) == 0;
}

void Mireo_Os::RemoveUnfinishedFiles( const char* szFolder )
{
    const fs::path xFolder = ResolveInUserFolder( szFolder );
    for ( const std::string& xName : ListEntries( xFolder ) )
    {
        const pid_t iWriter = GetWriter( xName );
        if ( iWriter != 0 && kill( iWriter, 0 ) != 0 && errno == ESRCH )
            unlink( ( xFolder / xName ).c_str() );
    }
}

std::vector<std::string> Mireo_Os::ListFolders( const char* szName )
{
    const fs::path xFolder = ResolveInUserFolder( szName );
    std::vector<std::string> axNames = ListEntries( xFolder );
    std::error_code xError;
    std::erase_if( axNames, [&]( const std::string& xName ) { return !fs::is_directory( xFolder / xName, xError ); } );
    return axNames;
}
