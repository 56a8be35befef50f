#include "Support/Test_Folders.h"

#include <cstdlib>
#include <fstream>

std::filesystem::path Test_GetSampleGame()
{
    return std::filesystem::read_symlink( "/proc/self/exe" ).parent_path() / "game";
}

Test_TemporaryFolder::Test_TemporaryFolder()
{
    std::string xPattern = std::filesystem::temp_directory_path() / "vantar-XXXXXX";
    if ( !mkdtemp( xPattern.data() ) )
        throw std::runtime_error( "no temporary folder" );
    m_xPath = xPattern;
}

Test_TemporaryFolder::~Test_TemporaryFolder()
{
    std::error_code xIgnored;
    std::filesystem::remove_all( m_xPath, xIgnored );
}

void Test_TemporaryFolder::Write( const std::filesystem::path& xName, std::span<const uint8_t> aucBytes ) const
{
    std::filesystem::create_directories( ( m_xPath / xName ).parent_path() );
    std::ofstream xFile( m_xPath / xName, std::ios::binary );
    xFile.write( reinterpret_cast<const char*>( aucBytes.data() ), std::ssize( aucBytes ) );
}
