#pragma once

// Text logs in the user folder, such as "logfiles\network.txt". Every write opens and closes its file, so a log survives a crash
// up to its last line. A missing folder is made; a file that can't be written is skipped without a word. Formatted texts are cut
// after 1,023 characters. Main thread only.

class Mireo_PlatformLogfile
{
public:
    static bool Start( const char* szFileName ); // empties the file and writes its header

    // Adds a line with the time. The first for a file in this run starts it.
    static void Print( const char* szFileName, const char* szFormat, ... );

    // Add the text as it is.
    static void PrintRaw( const char* szFileName, const char* szFormat, ... );
    static void AppendText( const char* szFileName, const char* szText );
};
