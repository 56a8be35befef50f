#include "Content_Game.h"

#include "Core/Mireo_Assert.h"

#include <filesystem>

bool Content_WriteGame( const char* /*szTextFolder*/, const char* szGameFolder )
{
    MIREO_PENDING( "write the files of the sample game" );
    return std::filesystem::create_directories( szGameFolder );
}
