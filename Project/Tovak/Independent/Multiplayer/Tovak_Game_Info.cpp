#include "Multiplayer/Tovak_Game_Info.h"

#include "Core/Mireo_Assert.h"

#include <cstring>

void Tovak_Game_Info::LogArguments( const char* szFormat, Mireo_FormatArguments axArguments )
{
    constexpr size_t MAX_SIZE = 160;
    char szLine[MAX_SIZE];
    VPrintfToBfr( szLine, szFormat, MAX_SIZE, true, axArguments );
    MIREO_ASSERT( std::strlen( szLine ) < MAX_SIZE - 10, "string too big." );
    if ( s_pfnObserveLog )
        s_pfnObserveLog( szLine );
}
