#pragma once

// What the engine asks of the operating system: files, settings, passwords, the clock and boxes. It knows nothing of the game
// and never reports a failure itself, so the assertion handler may use it. Any thread may call once the folders are set.
//
// File names: '\' and '/' are alike, repeats collapse, letter case doesn't matter, and ".." is refused. A name that begins with
// '/' is a path of the machine. Any other, also one that begins with '\', is looked for in the user folder and then in the data
// folder; whatever is written or removed lies in the user folder.

#include <cstdio>
#include <memory>
#include <string>
#include <vector>

struct Mireo_LocalTime
{
    int m_iYear;    // all four digits
    int m_iMonth;   // 1 .. 12
    int m_iDay;     // 1 .. 31
    int m_iWeekday; // 0 is Sunday
    int m_iHour;
    int m_iMinute;
    int m_iSecond;
};

class Mireo_Os
{
public:
    struct FileCloser
    {
        void operator()( FILE* pxFile ) const { std::fclose( pxFile ); }
    };
    using File = std::unique_ptr<FILE, FileCloser>;

    // An empty text stands for the usual folder, and so does a program that never calls this.
    //   data: $VANTAR_DATA, else the working folder
    //   user: $VANTAR_HOME, else the data folder if it is writable, else $XDG_DATA_HOME/vantar-oskel; made when it is missing
    static void SetFolders( const std::string& xDataFolder, const std::string& xUserFolder );
    static const std::string& GetDataFolder();
    static const std::string& GetUserFolder();

    // Two copies of the program would overwrite what the other has written there. False: another has it, and keeps it till it
    // ends.
    static bool TakeUserFolder();

    static bool FindFile( const char* szName, std::string& xPath ); // plain files only: no folder, pipe or device
    static File OpenForReading( const char* szName, size_t& uSize );
    static bool ReadFile( const char* szName, std::vector<unsigned char>& xData );
    static bool WriteFile( const char* szName, const void* pData, size_t uSize ); // all of it, or the old file stays
    static FILE* OpenForAppending( const char* szName );                          // the caller closes it
    static bool RenameFile( const char* szName, const char* szNewName );          // at once, over any file of that name
    static bool DeleteFile( const char* szName );
    static bool CreateFolder( const char* szName );                    // with those above it; an existing one is fine
    static bool RemoveFolder( const char* szName );                    // an empty one, but for what a killed WriteFile left
    static void RemoveUnfinishedFiles( const char* szFolder );         // that too; none of a program that still runs
    static std::vector<std::string> ListFolders( const char* szName ); // in the user folder; sorted, without "." and ".."

    // From $XDG_CONFIG_HOME/vantar-oskel/settings, one "Key=value" a line, in UTF-8. The game never writes it.
    static std::string GetSetting( const char* szKey ); // empty when missing

    // Kept in the user's keyring; without a keyring nothing is remembered.
    static bool StorePassword( const char* szOwner, const char* szPassword ); // an empty password erases
    static std::string LoadPassword( const char* szOwner );

    static constexpr long long COUNTER_FREQUENCY = 1000000; // ticks a second
    static long long ( *s_pfnGetCounter )();                // never runs backwards; tests and the driver replace it
    static void Sleep( int iMilliseconds );
    static long long GetWallClockSeconds(); // since 1970
    static Mireo_LocalTime GetLocalTime();
    static std::string GetDateText(); // of now, in the form of the locale
    static std::string GetTimeText();

    enum Answer
    {
        ANSWER_NONE = -1, // the box could not be shown, or was closed
        ANSWER_FIRST,
        ANSWER_SECOND,
        ANSWER_THIRD
    };
    enum Icon
    {
        ICON_STOP,
        ICON_QUESTION
    };
    // Waits for the answer. The text goes to the error output as well.
    static Answer ShowBox( const char* szCaption, const char* szText, const char* const* pszButtons, int iButtons,
                           Icon eIcon = ICON_STOP );
    static Answer ( *s_pfnAnswerBox )( const char* szCaption, const char* szText ); // when set, it answers and no box is shown
    static bool CopyToClipboard( const char* szText );                              // 8-bit text (Latin-1)

    enum LaunchResult
    {
        LAUNCH_NO_PROGRAM = 2,
        LAUNCH_NO_FOLDER = 3,
        LAUNCH_FAILED = 31,
        LAUNCH_STARTED = 33
    };
    // Starts a program in a folder, with one argument or (null) none. No shell sees the texts.
    static LaunchResult Launch( const char* szProgram, const char* szParameter, const char* szFolder );
    static bool IsDebuggerAttached();
    static bool IsConnected(); // a network other than the machine's own loop is up

    // For start-up. A software driver takes and frees megabytes in every frame; if the heap hands them back to the system each
    // time, the frame takes several times as long.
    static void KeepFreedMemory();

    // Hands the gaps in the heap back to the system; it takes milliseconds. Each load of a level leaves tens of megabytes of
    // them.
    static void ReturnFreeMemory();
};
