// Clock, boxes and other programs. Files are in Mireo_Os_Files.cpp, settings and passwords in Mireo_Os_Settings.cpp.

#include "Core/Mireo_Os.h"

#include <SDL.h>

#include <chrono>
#include <ctime>
#include <fstream>
#include <thread>

#include <ifaddrs.h>
#include <malloc.h>
#include <net/if.h>
#include <spawn.h>
#include <unistd.h>

namespace
{
long long GetSteadyCounter()
{
    using Ticks = std::chrono::duration<long long, std::ratio<1, Mireo_Os::COUNTER_FREQUENCY>>;
    // The steady clock doesn't jump when the system's time is changed, so differences between two
    // readings hold. Its zero point means nothing, and fractions of a tick are cut off.
    return std::chrono::duration_cast<Ticks>( std::chrono::steady_clock::now().time_since_epoch() ).count();
}

std::tm GetCalendarTime()
{
    const std::time_t iNow = std::time( nullptr );
    std::tm xTime = {};
    // Fills the caller's own structure, where plain localtime would share one between all threads.
    localtime_r( &iNow, &xTime );
    return xTime;
}

std::string FormatNow( const char* szFormat )
{
    const std::tm xTime = GetCalendarTime();
    char szText[100];
    // strftime gives the length it wrote, or 0 if the text doesn't fit, which makes an empty
    // string.
    return { szText, std::strftime( szText, sizeof( szText ), szFormat, &xTime ) };
}

// The game's texts are Latin-1, but the names of files in them are UTF-8 already.
std::string ToUtf8( std::string_view xText )
{
    std::string xResult;
    for ( size_t u = 0; u < xText.size(); ++u )
    {
        // A continuation byte has 10 as its top two bits. Past the end of the text the answer is
        // no, so a sequence that is cut off isn't read beyond it.
        const auto IsContinued = [&]( size_t uAt ) { return uAt < xText.size() && ( xText[uAt] & 0xC0 ) == 0x80; };
        const unsigned char ucCharacter = xText[u];
        // The length that the first byte promises. 0x80 to 0xC1 can't start a sequence, so they
        // count as single characters.
        const size_t uLength = ucCharacter < 0xC2 ? 1 : ucCharacter < 0xE0 ? 2 : ucCharacter < 0xF0 ? 3 : 4;
        size_t uContinued = 1;
        while ( uContinued < uLength && IsContinued( u + uContinued ) )
            ++uContinued;

        // ASCII and complete sequences are copied as they are. Any other byte is taken as Latin-1
        // and becomes two: 0xE9 turns into 0xC3 0xA9.
        if ( ucCharacter < 0x80 || ( uLength > 1 && uContinued == uLength ) )
        {
            xResult += xText.substr( u, uLength );
            // The loop adds the last step itself.
            u += uLength - 1;
        }
        else
            xResult += { static_cast<char>( 0xC0 | ucCharacter >> 6 ), static_cast<char>( 0x80 | ( ucCharacter & 0x3F ) ) };
    }
    return xResult;
}
}

// Both pointers can be replaced. While the second is set, it answers boxes in place of a window.
long long ( *Mireo_Os::s_pfnGetCounter )() = GetSteadyCounter;
Mireo_Os::Answer ( *Mireo_Os::s_pfnAnswerBox )( const char*, const char* ) = nullptr;

void Mireo_Os::Sleep( int iMilliseconds )
{
    std::this_thread::sleep_for( std::chrono::milliseconds( iMilliseconds ) );
}

long long Mireo_Os::GetWallClockSeconds()
{
    return std::time( nullptr );
}

Mireo_LocalTime Mireo_Os::GetLocalTime()
{
    const std::tm xTime = GetCalendarTime();
    return { xTime.tm_year + 1900, xTime.tm_mon + 1, xTime.tm_mday, xTime.tm_wday, xTime.tm_hour, xTime.tm_min, xTime.tm_sec };
}

std::string Mireo_Os::GetDateText()
{
    return FormatNow( "%A, %B %d, %Y" );
}

std::string Mireo_Os::GetTimeText()
{
    return FormatNow( "%X" );
}

Mireo_Os::Answer Mireo_Os::ShowBox( const char* szCaption, const char* szText, const char* const* pszButtons, int iButtons,
                                    Icon eIcon )
{
    // Written first, so the message is kept even if no window can be shown.
    std::fprintf( stderr, "%s: %s\n", szCaption, szText );
    if ( s_pfnAnswerBox )
        return s_pfnAnswerBox( szCaption, szText );

    std::vector<SDL_MessageBoxButtonData> axButtons;
    // A button's number is its place in the list, and it comes back as the Answer. So the buttons
    // must be in the order of that enum.
    for ( int i = 0; i < iButtons; ++i )
        axButtons.push_back( { i == ANSWER_FIRST ? Uint32{ SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT } : 0, i, pszButtons[i] } );

    // The box only points at these texts, so they need names that last until it closes.
    const std::string xCaption = ToUtf8( szCaption );
    const std::string xText = ToUtf8( szText );
    const Uint32 uIcon = eIcon == ICON_STOP ? SDL_MESSAGEBOX_ERROR : SDL_MESSAGEBOX_WARNING;
    const SDL_MessageBoxData xBox = { .flags = uIcon | SDL_MESSAGEBOX_BUTTONS_LEFT_TO_RIGHT,
                                      .window = SDL_GetKeyboardFocus(),
                                      .title = xCaption.c_str(),
                                      .message = xText.c_str(),
                                      .numbuttons = iButtons,
                                      .buttons = axButtons.data(),
                                      .colorScheme = nullptr };
    int iAnswer = ANSWER_NONE;
    // A box that can't be shown counts as unanswered.
    return SDL_ShowMessageBox( &xBox, &iAnswer ) == 0 ? static_cast<Answer>( iAnswer ) : ANSWER_NONE;
}

bool Mireo_Os::CopyToClipboard( const char* szText )
{
    if ( SDL_SetClipboardText( ToUtf8( szText ).c_str() ) != 0 )
        return false;

    // The text stays in this process until another asks for it, and the caller may be about to stop or to end. So the desktop's
    // clipboard manager gets a moment to fetch its copy.
    constexpr int HANDOVER_STEPS = 25, STEP_MILLISECONDS = 10;
    // Up to 25 times 10 milliseconds, a quarter of a second in which the caller waits. Pumping the
    // events is what lets SDL answer a request for the text.
    for ( int i = 0; i < HANDOVER_STEPS; ++i )
    {
        SDL_PumpEvents();
        Sleep( STEP_MILLISECONDS );
    }
    return true;
}

Mireo_Os::LaunchResult Mireo_Os::Launch( const char* szProgram, const char* szParameter, const char* szFolder )
{
    // For a folder, X_OK asks whether it may be entered. Tested beforehand so that the caller can
    // tell this from a program that fails to start.
    if ( access( szFolder, X_OK ) != 0 )
        return LAUNCH_NO_FOLDER;
    std::string xProgram;
    if ( !FindFile( szProgram, xProgram ) )
        return LAUNCH_NO_PROGRAM;

    posix_spawn_file_actions_t xActions;
    posix_spawn_file_actions_init( &xActions );
    // Changes the folder of the new process only; the game stays in its own.
    posix_spawn_file_actions_addchdir_np( &xActions, szFolder );
    // The list ends at the first null, so a null parameter simply means none.
    char* const aszArguments[] = { xProgram.data(), const_cast<char*>( szParameter ), nullptr };
    // Returns an error number rather than setting errno, and doesn't wait for the program to end.
    const int iError = posix_spawn( nullptr, xProgram.c_str(), &xActions, nullptr, aszArguments, environ );
    posix_spawn_file_actions_destroy( &xActions );
    return iError == 0 ? LAUNCH_STARTED : LAUNCH_FAILED;
}

bool Mireo_Os::IsDebuggerAttached()
{
    std::ifstream xStatus( "/proc/self/status" );
    for ( std::string xWord; xStatus >> xWord; )
    {
        // Linux gives the process ID of the tracer after this word, and 0 when there is none. If
        // the file can't be read, the answer is false.
        if ( xWord == "TracerPid:" )
            return xStatus >> xWord && xWord != "0";
    }
    return false;
}

bool Mireo_Os::IsConnected()
{
    ifaddrs* pxFirst = nullptr;
    if ( getifaddrs( &pxFirst ) != 0 )
        return false;

    bool bConnected = false;
    for ( const ifaddrs* pxEntry = pxFirst; pxEntry && !bConnected; pxEntry = pxEntry->ifa_next )
    {
        // An interface may have no address at all, so the pointer is tested before the family is
        // read.
        const int iFamily = pxEntry->ifa_addr ? pxEntry->ifa_addr->sa_family : AF_UNSPEC;
        // Up and not loopback, in one comparison. This shows that a network interface is in use,
        // not that anything can be reached through it.
        bConnected =
            ( iFamily == AF_INET || iFamily == AF_INET6 ) && ( pxEntry->ifa_flags & ( IFF_UP | IFF_LOOPBACK ) ) == IFF_UP;
    }
    freeifaddrs( pxFirst );
    return bConnected;
}

void Mireo_Os::KeepFreedMemory()
{
    constexpr int iLARGEST_HEAP_BLOCK = 32 << 20; // the most that the C library allows
    // Blocks below 32 MB then come from the heap instead of mappings of their own, which would go
    // back to the system as soon as they are freed.
    mallopt( M_MMAP_THRESHOLD, iLARGEST_HEAP_BLOCK );
    // Up to 64 MB may lie free at the top of the heap before it shrinks, so memory that is freed
    // and soon needed again stays in the process.
    mallopt( M_TRIM_THRESHOLD, 2 * iLARGEST_HEAP_BLOCK );
}

void Mireo_Os::ReturnFreeMemory()
{
    // The counterpart of KeepFreedMemory: gives free pages back at once, with no reserve kept at
    // the top of the heap.
    malloc_trim( 0 );
}
