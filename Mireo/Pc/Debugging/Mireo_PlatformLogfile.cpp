/*
 * Appends text to log files, opening and closing the file for each piece. Print and PrintRaw
 * format their arguments and end in AppendText, which does the writing. Print also looks the
 * file's name up in a set kept for the whole run, and has Start write the header when the name is
 * new.
 */
#include "Debugging/Mireo_PlatformLogfile.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_NameTree.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_String.h"

#include <cstdarg>

namespace
{
constexpr int LOG_TEXT_SIZE = 1024;

Mireo_NameTree& GetStartedLogs()
{
    // Built on the first call, so it is ready whatever the order in which static objects are
    // constructed.
    static Mireo_NameTree s_xStarted( Mireo_NameTree::Extension::Compare );
    return s_xStarted;
}

bool IsLogName( const char* logfilename )
{
    return MIREO_VERIFY( logfilename, "Log filename is NULL" );
}

void CreateLogFolder( const char* szFileName )
{
    // A bare name such as "network.txt" has no folder part, and then there is nothing to make.
    Mireo_CharString xFolder;
    Mireo_CharString( szFileName ).SplitPath( &xFolder, nullptr, nullptr );
    if ( !xFolder.IsEmpty() )
        Mireo_Os::CreateFolder( xFolder.GetString() );
}

std::string GetLogTime()
{
    return Mireo_Os::GetDateText() + " " + Mireo_Os::GetTimeText();
}

std::string FormatLogText( const char* szFormat, va_list xArguments )
{
    char szText[LOG_TEXT_SIZE];
    VPrintfToBfr( szText, szFormat, sizeof( szText ), true, xArguments );
    return szText;
}
}

bool Mireo_PlatformLogfile::Start( const char* szFileName )
{
    if ( !IsLogName( szFileName ) )
        return false;

    CreateLogFolder( szFileName );
    const std::string xHeader = "Mireo Logfile \"" + std::string( szFileName ) + "\", opened " + GetLogTime() + "\n\n";
    return Mireo_Os::WriteFile( szFileName, xHeader.data(), xHeader.size() );
}

void Mireo_PlatformLogfile::Print( const char* szFileName, const char* szFormat, ... )
{
    if ( !IsLogName( szFileName ) )
        return;

    int iHandle;
    if ( !GetStartedLogs().Find( szFileName, true, iHandle ) )
        Start( szFileName );

    va_list xArguments;
    va_start( xArguments, szFormat );
    // The temporary string lives until the whole statement ends, so its characters stay valid
    // throughout the call.
    AppendText( szFileName, ( FormatLogText( szFormat, xArguments ) + "\t(" + GetLogTime() + ")\n\n" ).c_str() );
    va_end( xArguments );
}

void Mireo_PlatformLogfile::PrintRaw( const char* szFileName, const char* szFormat, ... )
{
    va_list xArguments;
    va_start( xArguments, szFormat );
    // A null name is caught in AppendText, after the formatting.
    AppendText( szFileName, FormatLogText( szFormat, xArguments ).c_str() );
    va_end( xArguments );
}

void Mireo_PlatformLogfile::AppendText( const char* szFileName, const char* szText )
{
    if ( !IsLogName( szFileName ) )
        return;

    CreateLogFolder( szFileName );
    if ( FILE* const pxFile = Mireo_Os::OpenForAppending( szFileName ) )
    {
        // The text is already formatted, so it isn't used as a format again: a percent sign in it
        // stays as it is.
        std::fputs( szText, pxFile );
        std::fclose( pxFile );
    }
}
